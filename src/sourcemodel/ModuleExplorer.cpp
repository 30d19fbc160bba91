#include "sourcemodel/ModuleExplorer.h"
#include "sourcemodel/ModuleParser.h"

TModuleExplorer::TModuleExplorer(TSourceLanguageKind language)
    : Language(language), Settings(ExplorerOptions(language).Get()),
      MetricsHandler(TParseServices::Get().NewMetricsHandler(language)) {}

bool TModuleExplorer::Explore(const std::wstring& text, bool fragment) {
    ModuleItem = std::make_unique<TModuleItem>();
    ModuleItem->SetLanguage(&LanguageOfKind(Language));
    Messages.Messages.clear();
    MetricsHandler->ClearMessages();
    try {
        DoExplore(text, fragment);
    } catch (EParseAborted) { return false; }
    ModuleItem->LinkItemsAndRegions();
    if (fragment) return true;
    TParseServices::Get().ExtractDesignInfo(*ModuleItem, text);
    MetricsHandler->AnalyzeModule(*ModuleItem, text);
    return true;
}
