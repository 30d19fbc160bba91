#include "explorer/ExplorerForm.h"
#include "explorer/Explorers.h"
#include "explorer/hints/MetricsNode.h"
#include "explorer/insight/InsightProviders.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "session/history/HistoryManager.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"
#include "sourcemodel/services/NamedTypes.h"

// From the editor to the explorer

// The user is about to change what he has selected in the explorer: that stays selected.
static bool IsUsedFromEditorBar() {
    return MainOptions().IsEntityInsightHidden() && EntityInsightController().HasFocus();
}

void TLWExplorerForm::ShowLocation(const TCurrentEntityInfo& info) {
    ModuleName.Text = info.FileName;
    ModuleName.Hint = info.FileName;
    if (info.State == esFound) Location.Text = info.DisplayPath;
    if (info.State == esNone) Location.Text = info.FileName.empty() ? L"" : L"no entity at this position";
    Location.Enabled = info.State == esFound;
    Location.Hint = info.State == esFound ? info.DisplayPath + L"\r\nClick to locate this entity - Double Click to Edit"
                                          : L"";
    const bool follows = MainOptions().AutoSyncExplorer && !Active && !IsUsedFromEditorBar();
    if (info.State == esFound && follows) LocateEditorPos(TLocate::Auto, info.Item);
    UpdateAll();
}

static TCodeItem* DeclarationOf(TCodeItem* item) {
    auto* routine = dynamic_cast<TProcItem*>(item);
    return routine ? &routine->DeclOrSelf() : item;
}

static TCodeItem* ContainerOf(TCodeItem* item) {
    while (item && !ContainerKinds.Has(item->Kind))
        item = DeclarationOf(item)->GetOwnerItem();
    return item;
}

// A host that can't say where it is gets an error only when the user wants to go there.
static std::optional<TTextPos> FindCaret(bool isWanted) try {
    return FrontModule().EditorInterface().GetCursorPos();
} catch (const std::exception&) {
    if (isWanted) throw;
    return {};
}

void TLWExplorerForm::LocateEditorPos(TLocate how, TCodeItem* entity) {
    if (!FrontModule().HasCurrentModule()) return;
    if (how == TLocate::Auto && ShowsMessages() && IsOfLiveMetrics(*Chosen()->Item)) return;   // he works through them
    KeepUp();
    auto& module = FrontModule().GetModuleItem();
    if (!entity) {
        auto caret = FindCaret(how == TLocate::Command);
        if (!caret) return;
        entity = FindChildItemAt(module, caret->Line, caret->Column);
    }
    entity = entity ? DeclarationOf(entity) : &module;
    auto* container = ContainerOf(entity);
    if (!container || !SelectNodeOf(*container)) return;
    if (entity == container) {
        Members.SelectNone();
        if (how == TLocate::Command) Contents.SetFocus();
        return;
    }

    if (how == TLocate::Command) {   // what the user asks for has to be seen
        Search.Text = L"";
        auto* member = entity;   // or the one below which it stands, like an accessor below its property
        while (DeclarationOf(member->GetOwnerItem()) != container)
            member = DeclarationOf(member->GetOwnerItem());
        auto& state = ExplorerFormState();
        state.Update([&] {
            state.MemberFilter = *state.MemberFilter + member->Kind;
            state.VisibilityFilter = *state.VisibilityFilter + member->Visibility;
        });
        FillMembers();
    }
    while (entity && entity != container && !Members.SelectItem(*entity))
        entity = DeclarationOf(entity->GetOwnerItem());
    if (how == TLocate::Command) Members.SetFocus();
}

// Of several members the one that says most has the focus: a property before its accessors and its field.
static int RankOf(const TCodeItem* item) {
    if (item->Kind == ckEvent) return ckProperty;
    return item->Kind == ckResClause ? ckField - 1 : item->Kind;
}

void TLWExplorerForm::ApplyEditResult() {
    auto& result = FrontModule().GetModuleEditor().EditResult;
    if (!result.RestorePoint) SelectEdited(result);   // else the user stays where he is
    if (Explorers().Last() == this) FrontModule().GoToEditedPlace();
    if (HasFocus() && Focused == &Search) Members.SetFocus();   // else the user is in the editor
}

void TLWExplorerForm::SelectEdited(const TEditResult& result) {
    const bool wasFound = Chosen() && Chosen()->Kind == nkModuleSearch;
    auto endSearch = [&] {   // it would go on in this type alone
        if (wasFound && Chosen()->Kind != nkModuleSearch) ClearSearch();
    };
    if (result.Flags.Has(erModule))
        SelectNodeOf(FrontModule().GetModuleItem());
    else if (auto* entity = result.GetEntity())
        SelectNodeOf(*entity);
    endSearch();
    if (!result.Flags.Has(erMembers)) return;
    std::vector<TCodeItem*> items;
    for (auto* item : result.GetEntities())
        items.push_back(DeclarationOf(item));
    const bool inMembers = HasFocus() && Focused == &Members;
    if (items.empty()) {
        if (inMembers && result.Flags.Has(erDeletion) && Members.Current() < 0) Members.SelectNext();
        return;
    }
    std::ranges::stable_sort(items, std::greater(), RankOf);
    auto& first = *items.front();
    const bool isType = items.size() == 1 && ContainerKinds.Has(first.Kind);
    auto* container = isType && !inMembers ? &first : ContainerOf(first.GetOwnerItem());
    if (container) SelectNodeOf(*container);
    endSearch();
    Members.SelectItems(items);
}

// From the explorer to the editor

void TLWExplorerForm::GoToPlace(int top, TTextPos caret, TFocus focus) {
    FrontModule().EditorInterface().SetScrollPos(top, caret);
    if (focus == TFocus::ToEditor) FocusEditor();
}

int ColumnIn(const TCodeItem& item, int line) {
    if (line == item.LineNr) return std::max(0, item.ItemStartPos - 1);
    const auto lines = SplitLines(FrontModule().EditorInterface().GetCodeLines(line, line));
    return lines.empty() ? 0 : int(LeadingWhiteSpaceCount(lines.front()));
}

void TLWExplorerForm::GoToLine(const TCodeItem& item, int line, TFocus focus) {
    if (item.LineNr < 0) return;
    const int top = MainOptions().ScrollToDoc ? item.GetFirstLine() : item.LineNr;
    const bool goesIntoBody = focus == TFocus::ToEditor && line != item.LineNr;
    if (!goesIntoBody) return GoToPlace(top, {line, ColumnIn(item, line)}, focus);
    FrontModule().GoToCode(top, line);
    FocusEditor();
}

void TLWExplorerForm::GoToChosen(TFocus focus) {
    EnsureCurrent();   // he may come from typing
    auto* node = Chosen();
    if (!node || !FrontModule().HasCurrentModule()) return;
    if (node->Kind == nkItem && (node->Item->Kind != ckModule || focus == TFocus::ToEditor)) {
        NavigationHistory().AddCodeItem(node->Item);
        return GoToLine(*node->Item, std::max(0, node->Item->LineNr), focus);
    }
    if (node->Kind == nkRegion) return GoToPlace(node->Region->BeginLine, {node->Region->BeginLine, 0}, focus);
    if (focus == TFocus::ToEditor && (node->Kind == nkAncestor || node->Kind == nkInterface))
        LocateClass(Contents.Selected->Text, ClassKindToItemKind(node->ReferredKind));
}

int BodyLine(const TProcItem& routine) {
    if (routine.BlockPos) return std::min(routine.BlockPos->OpenLine + 1, routine.BlockPos->CloseLine);
    return std::min(routine.GetBeginLine() + 1, routine.GetBodyEndLine());
}

void TLWExplorerForm::GoToMember(bool implementation, TFocus focus) {
    EnsureCurrent();
    if (!FrontModule().HasCurrentModule()) return;
    if (auto* message = Members.FocusedMessage()) {
        const TTextPos place{std::max(0, message->Line - 1), std::max(0, message->Column - 1)};
        return GoToPlace(place.Line, place, focus);
    }
    auto* member = Members.Focused();
    if (!member) return;
    if (focus == TFocus::ToEditor || Members.IsClicked()) NavigationHistory().AddCodeItem(member);
    auto* routine = dynamic_cast<TProcItem*>(member);
    if (!routine || !implementation) return GoToLine(*member, member->LineNr, focus);
    auto& body = routine->ImplOrSelf();
    GoToLine(body, std::max(body.LineNr, BodyLine(body)), focus);
}

static std::wstring NotFound(const std::wstring& type) {
    auto text = Format(L"%s not found in parsed modules\r\nIf you open the module containing %0:s, next time\r\n"
                       L"Loomwright Source Atlas will be able to locate it for you.",
                       type);
    if (!ModuleCache().PersistentModuleInfo)
        text += L"\r\nIf you enable Persistent Module Information (General Options tab)\r\n"
                L"this information will be available in the next session again.";
    return text;
}

void TLWExplorerForm::LocateClass(const std::wstring& name, TCodeItemKind kind, const std::wstring& member) {
    // What a class names first may be an interface, and nobody could tell when it was read.
    const auto kinds = kind == ckClass ? TCodeItems{ckClass, ckInterface} : TCodeItems(kind);
    auto* type = FindNamedType(FrontModule().GetModuleItem(), name, kinds);
    if (!type) {
        const auto* other = ReadNamedType(FrontModule().GetModuleItem(), name, kinds);
        if (!other) throw EZERavuvException(NotFound(FrontModule().GetLanguage().Validator().UnqualifiedName(name)));
        const auto file = other->GetModuleFileName(), arityName = other->GetArityName(), scope = ScopeOf(*other);
        if (!FrontModule().EditorInterface().OpenModule(file))
            throw EZERavuvException(Format(L"%s could not be opened", file));
        TopModuleTracker().SetTopModule(file);
        TopModuleTracker().Attach();
        EnsureCurrent();
        type = FindTypeIn(FrontModule().GetModuleItem(), arityName, scope, kinds);
    }
    if (!type || !SelectNodeOf(*type)) return;
    GoToChosen(TFocus::Stays);
    auto* sameMember = member.empty() ? nullptr : type->FindChild(member, EntityKinds);
    if (sameMember && Members.SelectItem(*sameMember)) GoToMember(false, TFocus::Stays);
}

void TLWExplorerForm::GoTo(TCodeItem& member) {
    auto& declaration = *DeclarationOf(&member);
    auto* container = ContainerOf(declaration.GetOwnerItem());
    if (container && SelectNodeOf(*container)) Members.SelectItem(declaration);
    auto* routine = dynamic_cast<TProcItem*>(&member);
    if (!routine) return GoToLine(member, member.LineNr, TFocus::Stays);
    auto& body = routine->ImplOrSelf();
    GoToLine(body, std::max(body.LineNr, BodyLine(body)), TFocus::Stays);
}

void TLWExplorerForm::SelectModule() {
    SelectNodeOf(FrontModule().GetModuleItem());
    GoToChosen(TFocus::Stays);
}
