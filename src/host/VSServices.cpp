#include "host/VSServices.h"
#include "host/VSClient.h"
#include "host/VSSynchronizer.h"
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

// To check a file out may bring a newer text.
static bool ChangeTextInHost(const TVSClient& host, const std::wstring& fileName, const TModuleTexts::TChange& change) {
    const auto text = host.BeginEdit(false, fileName);
    if (!text) throw EZERavuvException(Format(L"%s cannot be changed.", fileName));
    const auto changed = change(*text);
    if (changed == *text) return false;
    host.ReplaceCode(changed);
    return true;
}

// Whoever has the file open must not find another text below it.
bool TVSModuleTexts::ChangeModuleText(const std::wstring& fileName, const TChange& change) {
    const auto host = VSClient();
    const bool isOpen = host.IsBufferedModule(fileName);
    if (!(isOpen ? ChangeTextInHost(host, fileName, change) : TModuleTexts::ChangeModuleText(fileName, change)))
        return false;
    if (auto* session = dynamic_cast<TVSModLinkSynchronizer*>(&FrontModule().Synchronizer()))
        session->OtherWasChanged(fileName);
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

std::wstring TVSHostOptions::Version() { return VSClient().GetClientData(cdHostVersion); }

static TLines SplitFields(std::wstring_view line) {
    TLines fields(1);
    bool quoted = false;
    for (wchar_t c : line) {
        if (c == '"')
            quoted = !quoted;
        else if (c == '=' && !quoted)
            fields.emplace_back();
        else
            fields.back() += c;
    }
    return fields;
}

// A line for each command: its name, its own key and the one that it has. A quoted field may hold "=".
std::vector<THostOptions::TKeyBinding> TVSHostOptions::KeyBindings() {
    std::vector<TKeyBinding> bindings;
    for (auto& line : SplitLines(VSClient().GetClientData(cdCommands)))
        if (auto fields = SplitFields(line); fields.size() == 3) bindings.push_back({fields[0], fields[1], fields[2]});
    return bindings;
}
void TVSHostOptions::RemoveKeyBindings() { VSClient().SetClientData(cdClearKeyBindings); }
void TVSHostOptions::EraseCommands() { VSClient().SetClientData(cdEraseCommands); }

TLines TLWQVSUseUnitsServices::GetProjectFiles() { return VSClient().GetProjectFiles(); }
void TLWQVSUseUnitsServices::OpenFile(const std::wstring& fileName) { VSClient().OpenModule(fileName); }

TExplorerWindow& TVSEditorToolsDataModule::GetExplorer() {
    VSClient().ForceVisible(htExplorer);
    return TEditorToolsDataModule::GetExplorer();
}

void TVSEditorToolsDataModule::CatchUp() {
    if (FrontModule().Synchronizer().IsUpdating()) RefuseSecondCommand();
    VSClient().ForceSynchronization();
    const auto front = VSClient().GetTopModule();   // the host may not have told yet
    if (!front.empty()) TopModuleTracker().SetTopModule(front);
    TEditorToolsDataModule::CatchUp();
}
