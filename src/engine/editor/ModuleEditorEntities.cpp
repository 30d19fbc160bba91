#include "engine/editor/ModuleEditor.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/model/CodeItemModel.h"
#include <list>
#include <set>

// Finding, adding, editing, deleting and moving whole entities.

static constexpr wchar_t WrongClassifier[] = L"Operation not allowed on this classifier type";

TCodeItem* TModuleEditor::EntityAtCursor(bool implementationToDeclaration) {
    Writer->EnsureModuleCurrent();
    auto caret = EditorInterface->GetCursorPos();
    if (!caret) throw EAbort();
    auto* item = FindChildItemAt(GetModule(), caret->Line, caret->Column);
    if (!item || item->Kind <= ckModule) return nullptr;
    auto* routine = dynamic_cast<TProcItem*>(item);
    return routine && implementationToDeclaration ? &routine->DeclOrSelf() : item;
}

TEntityAt TModuleEditor::GetCursorItems() {
    Writer->EnsureModuleCurrent();
    auto caret = EditorInterface->GetCursorPos();
    if (!caret) throw EAbort();
    return FindEntityAt(GetModule(), caret->Line, caret->Column);
}

TClassItem& TModuleEditor::ClassAtCursor(TCodeItems kinds) {
    auto* container = dynamic_cast<TClassItem*>(GetCursorItems().Container);
    if (!container || !kinds.Has(container->Kind)) throw EZERavuvException(WrongClassifier);
    return *container;
}

TClassItem& TModuleEditor::ClassAtCursorFor(TCodeItemKind memberKind) {
    auto& item = ClassAtCursor();
    if (!item.Classifier().ChildKinds.Has(memberKind)) throw EZERavuvException(WrongClassifier);
    return item;
}

static TItemList ChildrenInOrder(const TCodeItem& container, TCodeItems kinds, TVisibilities visibilities) {
    TItemList items;
    for (auto& child : container.Children)
        if (child->LineNr >= 0 && kinds.Has(child->Kind) && visibilities.Has(child->Visibility))
            items.push_back(child.get());
    SortByPosition(items);
    return items;
}

TCodeItem* TModuleEditor::FindFirstChild(const TCodeItem& container, TCodeItems kinds, TVisibilities visibilities) {
    auto items = ChildrenInOrder(container, kinds, visibilities);
    return items.empty() ? nullptr : items.front();
}

TCodeItem* TModuleEditor::FindLastChild(const TCodeItem& container, TCodeItems kinds, TVisibilities visibilities) {
    auto items = ChildrenInOrder(container, kinds, visibilities);
    return items.empty() ? nullptr : items.back();
}

TCodeItem& TModuleEditor::RenameScopeContainer(TCodeItem& item) const {
    static const TCodeItems kinds[] = {ckMethod, ClassKinds + ckEnum, ckModule};
    for (auto* scope = &item; scope; scope = scope->Parent)
        if (kinds[Options.DefaultRenameScope].Has(scope->Kind)) return *scope;
    return item;
}

bool TModuleEditor::FindType(const std::wstring& name, TCodeItems kinds, std::wstring& moduleName) {
    moduleName = CodeItemModel().FindDeclaringModule(GetModule().GetLanguageKind(), name, kinds, false);
    return !moduleName.empty();
}

TLines TModuleEditor::CollectIdentifiers(const TTextRange& range) const {
    auto& language = Language();
    auto before = [&](const std::wstring& a, const std::wstring& b) { return language.CompareIdentifiers(a, b) < 0; };
    std::set<std::wstring, decltype(before)> words(before);
    TCodeReader reader(Lines(), TCodeReader::PlainText, range.Start);
    while (reader.Next() != tkEnd && reader.Start() < range.End)
        if (reader->TokenKind == tkWord && !language.IsReservedWord(reader.Token())) words.emplace(reader.Token());
    return {words.begin(), words.end()};
}

TDictionary TModuleEditor::GetClassNameMacros(const TCodeItem& member) const {
    auto* owner = member.GetOwnerClass();
    if (!owner) return {};
    return {{L"Classname", owner->Name}, {L"TrimmedClassName", owner->GetNameWithoutPrefix(false)}};
}

// Adding

void TModuleEditor::AddMember(TCodeItemKind kind) { AddMemberToClass(ClassAtCursorFor(kind), kind, {}); }
void TModuleEditor::AddIndexerAtCursor() { ClassEditorOf(this).AddIndexer(ClassAtCursorFor(ckProperty)); }

void TModuleEditor::AddOperatorsAtCursor() {
    auto& item = ClassAtCursorFor(ckMethod);
    if (!item.Classifier().MethodKinds.Has(mkOperator)) throw EZERavuvException(WrongClassifier);
    AddOperators(item);
}

void TModuleEditor::InsertItems(TClassItem& item, TCodeItem& container) {
    if (!item.SupportsInterfaces()) return;
    TEditBracket edit(*this);
    TItemList members;
    for (auto& child : container.Children)
        if (child->Kind >= ckField && child->Kind <= ckResClause) members.push_back(child.get());
    DropEntities(container, item, members, false, 1);
    EditResult.SetEntityLine(item.LineNr);
    EditResult.SetCursor(item.LineNr, item.LineNr, -1);
}

void TModuleEditor::InsertInterfaceMembers(TClassItem& item, const std::wstring& interfaceName) {
    if (!item.SupportsInterfaces()) return;
    TEditBracket edit(*this);
    if (auto* known = GetModule().FindItemByArityName(interfaceName, ckInterface)) return InsertItems(item, *known);
    std::wstring moduleName;
    if (!FindType(interfaceName, ckInterface, moduleName))
        throw EZERavuvException(Format(L"interface %s not found in parsed modules", interfaceName));
    PasteLines(&item, &item, GetRefTypeAsCode(moduleName, interfaceName, ckInterface));
}

// Editing and deleting

static TCodeItem& Required(TCodeItem* item, const wchar_t* message) {
    if (!item) throw EZERavuvException(message);
    return *item;
}

void TModuleEditor::EditEntityAtCursor() {
    EditEntity(Required(EntityAtCursor(true), L"Nothing to edit at this position"));
}
void TModuleEditor::DeleteEntityAtCursor() {
    DeleteItem(Required(EntityAtCursor(true), L"Nothing to delete at this position"));
}
void TModuleEditor::CommentEntityAtCursor() {
    CommentMembers({&Required(EntityAtCursor(true), L"Nothing to delete at this position")});
}

void TModuleEditor::DeleteEntity(TCodeItem& item) {
    TEditBracket edit(*this);
    DeleteEntityLines(item);
    EditResult.MarkDeletion();
}

void TModuleEditor::DeleteMembers(TItemList items) {
    TEditBracket edit(*this);
    ValidateDeleteMembers(items);
    TItemList all;
    for (auto* item : items) {
        AddOnce(all, item);
        if (auto* routine = dynamic_cast<TProcItem*>(item))
            AddOnce(all, routine->DeclRef), AddOnce(all, routine->ImplRef);
    }
    DeleteEntityList(all);
    EditResult.MarkDeletion();
}

void TModuleEditor::DeleteSelectedMembers(const TItemList& items) {
    if (items.empty()) return;
    TEditBracket edit(*this);   // the items stay valid while the user thinks
    TQuestion question{Format(L"Delete selected members (%d)", items.size()), {TAnswer::Ok, TAnswer::Cancel}};
    if (Prompts().Ask(question) != TAnswer::Ok) throw EAbort();
    DeleteMembers(items);
}

std::wstring TModuleEditor::CommentedLine(const std::wstring& line) const {
    auto text = ExpandLeadingTabs(line, Options.IndentWidth());
    return text.replace(0, LeadingWhiteSpaceCount(text) < 2 ? 0 : 2, L"//");
}

static std::wstring TrimRight(std::wstring text) {
    while (!text.empty() && text.back() <= L' ')
        text.pop_back();
    return text;
}

void TModuleEditor::CommentOutItem(TCodeItem& item) {
    if (item.LineNr < 0) return;
    CheckOwnLines({&item});
    TEditBracket edit(*this);
    TLines lines;
    auto title = TrimRight(Templates().ExpandMacros(Options.CommentEntityText, {{L"Location", item.Name}}));
    if (!title.empty()) lines.push_back(title);
    int first = item.GetFirstLine(), end = item.GetEndLine() + 1;
    for (int line = first; line < end; line++)
        lines.push_back(CommentedLine(GetSourceLine(line)));
    ReplaceLines(first, end - first, lines, rtKeep, &item);
}

void TModuleEditor::ConvertMemberAtCursor(TCodeItemKind target) {
    auto caption = [&](TCodeItemKind kind) { return std::wstring(KindCaption(kind, LanguageId())); };
    auto* item = EntityAtCursor(false);
    auto* owner = item ? dynamic_cast<TClassItem*>(item->Parent) : nullptr;
    if (!owner)
        throw EZERavuvException(Format(L"No class member found at this position to convert to %s", caption(target)));
    auto kinds = GetConversionKinds();
    if (item->Kind == target || !kinds.FromKinds.Has(item->Kind))
        throw EZERavuvException(Format(L"Converting %s into %s not supported", caption(item->Kind), caption(target)));
    if (!kinds.ToKinds.Has(target))
        throw EZERavuvException(Format(L"Converting members into %s not supported.", caption(target)));
    if (!owner->Classifier().ChildKinds.Has(target))
        throw EZERavuvException(
            Format(L"Converting %s into %s not supported in this context", caption(item->Kind), caption(target)));
    RefactoringEditorOf(this).ConvertMember(*owner, *item, target);
}

// Moving

void TModuleEditor::MoveItem(TCodeItem* item, TCodeItem* neighbour) {
    TEditBracket edit(*this);
    auto caret = EditorInterface->GetCursorPos();
    int offset = caret ? caret->Line - item->LineNr : 0;
    MoveEntities({item}, neighbour);
    int line = EditResult.FirstEntityLine();
    if (caret && line >= 0) EditResult.SetCursor(line, line + offset, caret->Column);
    EditResult.KeepScroll = true;
}

void TModuleEditor::MoveItemUp(TCodeItem* item) {
    if (item) MoveItem(item, item->GetPrevSibling());
}

void TModuleEditor::MoveItemDown(TCodeItem* item) {
    if (item) MoveItem(item, item->GetNextSibling());
}

static bool MovesUp(const TItemList& items, const TCodeItem& target) {
    bool up = false, down = false;
    for (auto* item : items) {
        up = up || item->GetFirstLine() > target.GetFirstLine();
        down = down || item->GetEndLine() < target.GetEndLine();
    }
    if (up == down)
        throw EZERavuvException(L"Entities surrounding target entity.\rUnable to determine insertion position.");
    return up;
}

void TModuleEditor::MoveEntities(TItemList items, TCodeItem* target) {
    if (!target) throw EZERavuvException(L"No entity found in this direction");
    std::erase(items, target);
    if (items.empty()) throw EZERavuvException(L"Nothing to move");
    RemoveContainedItems(items);
    bool up = MovesUp(items, *target);
    for (auto* item : items)
        ValidateMove(item, target);
    CheckOwnLines(items);
    CheckOwnLines({target});
    TEditBracket edit(*this);

    TLines block;
    std::vector<int> offsets;   // of the declarations in it
    std::list<std::pair<TLineMarker, int>> taken;
    for (auto* item : items) {
        auto [start, end] = EntityLines(*item);
        offsets.push_back(int(block.size()) + item->LineNr - start.Line);
        taken.emplace_back(std::piecewise_construct, std::forward_as_tuple(*this, start.Line),
                           std::forward_as_tuple(end.Line - start.Line));
        block.insert(block.end(), Lines().begin() + start.Line, Lines().begin() + end.Line);
    }
    int last = LineCount() - 1;
    if (items.back()->GetEndLine() >= last && !IsBlankLine(last)) block.emplace_back();

    int line = up ? target->GetFirstLine() : target->GetEndLine() + 1;
    if (!up && line < last && IsBlankLine(line))
        line++;
    else if (!up && line >= last && !IsBlankLine(line)) {
        block.emplace(block.begin());
        for (int& offset : offsets)
            offset++;
    }
    for (auto* item : items)
        LeaveSource(*item);
    InsertLines(line, block, rtKeep);   // first, so that nothing is lost when the host stops here
    TLineMarker inserted(*this, line);
    for (auto& [marker, count] : taken)
        DeleteSourceLines(marker.Line, count);
    for (int offset : offsets)
        EditResult.AddEntityLine(inserted.Line + offset);
}

static void Show(TEditorInterface& editor, TCodeItem* item) {
    if (item && item->LineNr >= 0)
        editor.SetScrollPosQuiet(item->GetFirstLine(), {item->LineNr, std::max(item->ItemStartPos - 1, 0)});
}

void TModuleEditor::GotoNextEntity() {
    auto* item = EntityAtCursor(false);
    if (!item || !item->Parent) return;
    auto* next = item->GetNextSibling();
    Show(*EditorInterface, next ? next : item->Parent->GetNextSibling());
}

void TModuleEditor::GotoPreviousEntity() {
    auto* item = EntityAtCursor(false);
    if (!item || !item->Parent) return;
    auto* previous = item->GetPrevSibling();
    Show(*EditorInterface, previous || item->Parent->Kind == ckModule ? previous : item->Parent);
}

// Favourites and the place to return to

void TModuleEditor::ToggleFavorites(const TItemList& items) {
    TItemList entities;
    for (auto* item : items)
        AddOnce(entities, FindEntityItem(item));
    for (auto* entity : entities)
        entity->IsFavorite = !entity->IsFavorite;
    if (!entities.empty() && OnFavoritesChanged) OnFavoritesChanged();
}

void TModuleEditor::ToggleFavoriteAtCursor() {
    if (!Writer->EnsureModuleCurrent()) throw EAbort();
    if (OnBeforeFavoritesChange) OnBeforeFavoritesChange();
    ToggleFavorites({&Required(EntityAtCursor(true), L"Nothing to edit at this position")});
}

void TModuleEditor::KeepCursorEntity() {
    if (EditResult.RestorePoint) return;
    if (auto* item = EntityAtCursor(false))
        EditResult.RestorePoint = ExplorerServices().CreateRestorePoint(GetModule().GetModuleFileName(), *item);
}
