#include "host/VSServices.h"
#include "host/VSClient.h"
#include "rtl/text/Format.h"

bool TVSModuleTexts::IsOpenInHost(const std::wstring& fileName) {
    try {
        return VSClient().IsBufferedModule(fileName);
    } catch (const std::exception&) {
        return true;   // whoever reads it will hear what is wrong
    }
}
std::optional<std::wstring> TVSModuleTexts::ReadTextFromHost(const std::wstring& fileName) {
    return VSClient().GetModuleCode(fileName);
}

// Whoever has the file open must not find another text below it.
bool TVSModuleTexts::WriteTextToHost(const std::wstring& fileName, const std::wstring& text) {
    auto host = VSClient();
    if (!host.IsBufferedModule(fileName)) return false;
    auto& front = FrontModule();
    if (front.Synchronizer().IsUpdating() && SameText(front.GetFileName(), fileName)) {
        front.Synchronizer().ReplaceCode(text);
        return true;
    }
    if (!host.BeginEdit(false, fileName)) throw EZERavuvException(Format(L"%s cannot be changed.", fileName));
    host.ReplaceCode(text);
    return true;
}

void TLWQVSMessageServer::AddMessageEx(const std::wstring& category, const std::wstring& text) {
    VSClient().AddOutputMessage(FormatMessageLine(category, text));
}
void TLWQVSMessageServer::ShowMessages() { VSClient().ShowOutputMessages(); }

TSet<TIDEService> TVSIDEServices::AvailableServices() const {
    TSet<TIDEService> services{isFind, isFindInFiles};
    return Host == hkVS2003 ? services : services + TSet<TIDEService>{isFindReferences, isRename};
}

static TClientDataTarget RequestFor(TIDEService service) {
    switch (service) {
    case isFind: return cdFind;
    case isFindInFiles: return cdFindInFiles;
    case isRename: return cdRename;
    default: return cdFindReferences;
    }
}

void TVSIDEServices::Run(TIDEService service, TCodeItem* entity, TEditorInterface& editor) {
    if (!AvailableServices().Has(service)) return TLWQIDEServices::Run(service, entity, editor);
    editor.FocusEditor();
    SelectEntityName(entity, editor);
    VSClient().SetClientData(RequestFor(service));
}

TLines TLWQVSUseUnitsServices::GetProjectFiles() { return VSClient().GetProjectFiles(); }
void TLWQVSUseUnitsServices::OpenFile(const std::wstring& fileName) { VSClient().OpenModule(fileName); }

TExplorerWindow& TVSEditorToolsDataModule::GetExplorer() {
    VSClient().ForceVisible(htExplorer);
    return TEditorToolsDataModule::GetExplorer();
}

void TVSEditorToolsDataModule::CatchUp() {
    VSClient().ForceSynchronization();
    TEditorToolsDataModule::CatchUp();
}
