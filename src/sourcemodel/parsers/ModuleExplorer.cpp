#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/parsers/ChromeExplorers.h"
#include "sourcemodel/parsers/CSharpDesignInfo.h"
#include "sourcemodel/parsers/CSharpParser.h"

TModuleExplorer::TModuleExplorer(TSourceLanguageKind language)
    : Language(language), Settings(ExplorerOptions(language).Get()),
      MetricsHandler(TParseServices::Get().NewMetricsHandler(language)) {}

void TModuleExplorer::Begin() {
    ModuleItem = std::make_unique<TModuleItem>();
    ModuleItem->ResetHeader();
    ModuleItem->SetLanguage(&LanguageOfKind(Language));
    Messages.ClearMessages();
    MetricsHandler->ClearMessages();
}

bool TModuleExplorer::Explore(const std::wstring& text, bool fragment) {
    Begin();
    try {
        DoExplore(text, fragment);
    } catch (EParseAborted) {
        return false;
    }
    ModuleItem->LinkItemsAndRegions();
    if (fragment) return true;
    if (Language == lanCSharp) ReadDesignInfo(*ModuleItem, text);
    MetricsHandler->AnalyzeModule(*ModuleItem, text);
    return true;
}

std::unique_ptr<TModuleExplorer> NewExplorer(TSourceLanguageKind language) {
    if (language == lanCSharp) return std::make_unique<TCSharpModuleExplorer>();
    if (language == lanPascal) return std::make_unique<TChromeModuleExplorer>();
    throw EAbort();
}
