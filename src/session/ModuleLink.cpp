#include "session/ModuleLink.h"
#include "rtl/text/Indents.h"

TLWQModuleLink::TLWQModuleLink(std::unique_ptr<TEditorInterface> buffer, std::unique_ptr<TEditSynchronizer> writer,
                               TModuleEditors editors)
    : Buffer(std::move(buffer)), Writer(std::move(writer)), Editors(std::move(editors)) {
    for (auto* editor : {Editors.Pascal.get(), Editors.CSharp.get()}) {
        editor->OnGetModule = [this] { return &GetModuleItem(); };
        editor->SetSynchronizer(*Writer);
        editor->EditorInterface = Buffer.get();
        editor->Designer = FormDesigner.get();
        editor->OnBeforeFavoritesChange = [this] { Notify(meFavoritesChanging); };
        editor->OnFavoritesChanged = [this] { Notify(meFavoritesChanged); };
    }
}

TLWQModuleLink::~TLWQModuleLink() {
    if (Module) Module->ResetEditLock(this);
}

TModuleItem& TLWQModuleLink::GetModuleItem() const { return Module ? Module->ModuleItem() : Nothing; }

// A form in two files: Form1.cs, and Form1.Designer.cs with what the designer writes

static constexpr std::wstring_view CodeEnd = L".cs", DesignEnd = L".Designer.cs";

static bool EndsWith(std::wstring_view file, std::wstring_view end) {
    return file.size() > end.size() && SameText(file.substr(file.size() - end.size()), end);
}

void TLWQModuleLink::FindOtherHalf() {
    const auto file = GetFileName();
    if (OtherHalf || !EndsWith(file, CodeEnd)) return;
    const bool isDesign = EndsWith(file, DesignEnd);
    const auto form = file.substr(0, file.size() - (isDesign ? DesignEnd : CodeEnd).size());
    OtherHalf = ModuleCache().FindOrAdd(form + std::wstring(isDesign ? CodeEnd : DesignEnd));
}

TModuleItem* TLWQModuleLink::GetOtherHalf() const {
    if (!OtherHalf) return nullptr;
    KnownOther = &ModuleCache().GetParsedModule(*OtherHalf);
    return &OtherHalf->ModuleItem();
}

TModuleDesignInfo* TLWQModuleLink::DesignInfo() const {
    if (auto* own = GetModuleItem().DesignInfo()) return own;
    auto* other = EndsWith(GetFileName(), DesignEnd) ? nullptr : GetOtherHalf();
    return other ? other->DesignInfo() : nullptr;
}

static const TMessagesItem& NoMessages() {
    static const TMessagesItem none;
    return none;
}

const TMessagesItem& TLWQModuleLink::GetParseMessages() const { return Module ? Module->Messages() : NoMessages(); }
const TMessagesItem& TLWQModuleLink::GetMetricsMessages() const {
    return Module ? Module->MetricsMessages() : NoMessages();
}

TModuleEditor& TLWQModuleLink::GetModuleEditor() {
    return GetLanguage().Kind == lanCSharp ? *Editors.CSharp : *Editors.Pascal;
}

void TLWQModuleLink::AttachToFile(const std::wstring& fileName) {
    if (Writer->IsUpdating())
        NextFile = fileName;
    else
        AttachTo(fileName.empty() ? nullptr : ModuleCache().FindOrAdd(fileName));
}

void TLWQModuleLink::AttachTo(TModulePtr next) {
    if (next == Module) return;
    struct TWhile {
        bool& Flag;
        ~TWhile() { Flag = false; }
    } attaching{Attaching = true};

    Writer->ClearUndo();   // it belongs to the module that is left
    Notify(meDetaching);
    if (Module) Module->ResetEditLock(this);
    Writer->CancelUpdate();
    Module = std::move(next);
    OtherHalf = nullptr;
    KnownOther = nullptr;
    if (Module) {
        ModuleCache().MoveToFront(*Module);
        Nothing.SetLanguage(&Module->ModuleItem().GetLanguage());
    }
    Refreshed();
    Notify(meStateChange);
    Attaching = false;
    Notify(meAttached);
}

void TLWQModuleLink::Refreshed() {
    Known = &GetModuleItem();
    FindOtherHalf();
    try {
        Notify(meRefreshed);
    } catch (...) {
        Known = nullptr;   // who failed may still hold the former one, and hears of this one again
        throw;
    }
    auto language = GetLanguage().Kind;
    if (Module && std::exchange(LastLanguage, language) != language) Notify(meLanguageChange);
}

void TLWQModuleLink::ModuleOpened(const std::wstring& fileName) {
    AttachToFile(fileName);
    Notify(meOpened);
}

bool TLWQModuleLink::EnsureModuleCurrent() {
    if (!Module) return false;
    if (State() == msNoText) MarkModified();   // perhaps it can be read now
    return ModuleCache().EnsureModuleCurrent(*Module);
}

void TLWQModuleLink::MarkModified() {
    if (Module) ModuleCache().MarkModuleModified(*Module);
}

void TLWQModuleLink::RefreshModule() {
    if (!Module) return;
    MarkModified();
    ModuleCache().EnsureModuleCurrent(*Module);
}

void TLWQModuleLink::ModuleStateChanged(TModuleInfo& module) {
    const bool isNewHalf = &module == OtherHalf.get() && module.IsCurrent() && KnownOther != &module.ModuleItem();
    if (isNewHalf && KnownOther) Refreshed();
    if (&module != Module.get()) return;
    if (module.State() == msRemoved) return Detach();
    if (Known != &module.ModuleItem())
        Refreshed();   // even if the text has changed since: the former model is freed now
    Notify(meStateChange);
}

void TLWQModuleLink::EditBegun() {
    if (Module) Module->LockForEdit(this);
    GetModuleEditor().EditResult.Clear();
    Notify(meEditBegun);
}

void TLWQModuleLink::EditEnded() {
    if (Module) Module->UnlockForEdit(this);
    SessionIsOver(meEditEnded);
}

void TLWQModuleLink::EditCancelled() {
    if (Module) Module->ResetEditLock(this);
    MarkModified();   // half of the changes may be in its model, and the host has nothing to report
    SessionIsOver(meEditCancelled);
}

void TLWQModuleLink::SessionIsOver(TModuleEvent event) {
    EnsureModuleCurrent();
    Notify(event);
    if (auto next = std::exchange(NextFile, {})) AttachToFile(*next);
}

void TLWQModuleLink::GoToEditedPlace() {
    auto& result = GetModuleEditor().EditResult;
    if (result.RestorePoint) return result.RestorePoint->Return();
    if (!result.Flags.Has(erCursor)) return;
    int top = result.TopLine;
    auto* item = FindChildItemAtLine(GetModuleItem(), top);
    if (item && item->LineNr == top) top = item->GetFirstLine();   // the comments above it
    if (result.Cursor.Column >= 0)
        Buffer->SetScrollPos(top, result.Cursor);
    else
        GoToCode(top, result.Cursor.Line);
}

void TLWQModuleLink::GoToCode(int top, int line) {
    const auto lines = SplitLines(Buffer->GetCodeLines(line, line));
    const std::wstring code = lines.empty() ? L"" : lines.front();
    const TTextPos start{line, int(LeadingWhiteSpaceCount(code))};
    Buffer->SetScrollPos(top, start);
    if (GetModuleEditor().Options.IsToDoLine(code)) Buffer->SetSelRect({start, {line, int(code.size())}});
}
