#include "engine/editor/EntityCommands.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/editor/TextCommands.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/services/NamedTypes.h"
#include "ui/InputBox.h"
#include <list>

// Adding

void AddMember(TModuleEditor& editor, TCodeItemKind kind) {
    editor.AddMemberToClass(editor.ClassAtCursorFor(kind), kind, {});
}
void AddIndexerAtCursor(TModuleEditor& editor) {
    ClassEditorOf(&editor).AddIndexer(editor.ClassAtCursorFor(ckProperty));
}

void AddOperatorsAtCursor(TModuleEditor& editor) {
    auto& item = editor.ClassAtCursorFor(ckMethod);
    if (!item.Classifier().MethodKinds.Has(mkOperator)) throw EZERavuvException(WrongClassifier);
    editor.AddOperators(item);
}

void InsertItems(TModuleEditor& editor, TClassItem& item, TCodeItem& container) {
    if (!item.SupportsInterfaces()) return;
    TEditBracket edit(editor);
    TItemList members;
    for (auto& child : container.Children)
        if (child->Kind >= ckField && child->Kind <= ckResClause) members.push_back(child.get());
    DropEntities(editor, container, item, members, false, 1);
    editor.EditResult.SetEntityLine(item.LineNr);
    editor.EditResult.SetCursor(item.LineNr, item.LineNr, -1);
}

// Of IList<string> the members of IList<T>, and the class says that it implements IList<string>.
void InsertInterfaceMembers(TModuleEditor& editor, TClassItem& item, const std::wstring& interfaceName) {
    if (!item.SupportsInterfaces()) return;
    TEditBracket edit(editor);
    struct TNaming {
        std::wstring& Name;
        ~TNaming() { Name.clear(); }
    } naming{editor.InterfaceName};
    editor.InterfaceName = interfaceName;
    if (auto* known = FindNamedType(editor.GetModule(), interfaceName, ckInterface))
        return InsertItems(editor, item, *known);
    std::wstring moduleName;
    if (!editor.FindType(interfaceName, ckInterface, moduleName))
        throw EZERavuvException(Format(L"interface %s not found in parsed modules", interfaceName));
    const auto declared = editor.Language().Validator().UnqualifiedArityName(interfaceName);
    PasteLines(editor, &item, &item, editor.GetRefTypeAsCode(moduleName, declared, ckInterface));
}

// Editing and deleting

static TCodeItem& Required(TCodeItem* item, const wchar_t* message) {
    if (!item) throw EZERavuvException(message);
    return *item;
}

static void AskForName(TModuleEditor& editor, TCodeItem& item) {
    editor.Designer->CheckRename(item);
    TEditBracket edit(editor);   // the item stays valid while the user thinks
    const std::wstring former = item.Name;
    TInputBox box(L"Rename", L"&Name", former);
    box.OnAccept = [&](const std::wstring& name) {
        if (Trim(name) != former) item.ValidateRename(former, Trim(name));
    };
    if (box.ShowModal() != mrOk) throw EAbort();
    const auto name = Trim(*box.Value.Text);
    if (name != former) editor.RenameEntity(item, former, name);
}

void EditEntityAtCursor(TModuleEditor& editor) {
    auto& item = Required(editor.EntityAtCursor(true), L"Nothing to edit at this position");
    if (editor.IsRenameOnly(item)) return AskForName(editor, item);
    editor.EditEntity(item);
}
void DeleteEntityAtCursor(TModuleEditor& editor) {
    editor.DeleteItem(Required(editor.EntityAtCursor(true), L"Nothing to delete at this position"));
}
void CommentEntityAtCursor(TModuleEditor& editor) {
    editor.CommentMembers({&Required(editor.EntityAtCursor(true), L"Nothing to delete at this position")});
}

void DeleteEntity(TModuleEditor& editor, TCodeItem& item) {
    TEditBracket edit(editor);
    editor.DeleteEntityList({&item}, TModuleEditor::dlWithConditionals);
    editor.EditResult.MarkDeletion();
}

void DeleteMembers(TModuleEditor& editor, TItemList items) {
    TEditBracket edit(editor);
    editor.ValidateDeleteMembers(items);
    TItemList all;
    for (auto* item : items) {
        AddOnce(all, item);
        if (auto* routine = dynamic_cast<TProcItem*>(item)) {
            AddOnce(all, routine->DeclRef);
            for (auto* body : routine->DeclOrSelf().Bodies())
                AddOnce(all, body);
        }
    }
    editor.DeleteEntityList(all, TModuleEditor::dlWithConditionals);
    editor.EditResult.MarkDeletion();
}

void DeleteSelectedMembers(TModuleEditor& editor, const TItemList& items) {
    if (items.empty()) return;
    TEditBracket edit(editor);   // the items stay valid while the user thinks
    TQuestion question{Format(L"Delete selected members (%d)", items.size()), {TAnswer::Ok, TAnswer::Cancel}};
    if (Prompts().Ask(question) != TAnswer::Ok) throw EAbort();
    DeleteMembers(editor, items);
}

void CommentOutItem(TModuleEditor& editor, TCodeItem& item) {
    if (item.LineNr < 0) return;
    editor.CheckOwnLines({&item});
    TEditBracket edit(editor);
    TLines lines;
    const auto text = Templates().ExpandMacros(editor.Options.CommentEntityText, {{L"Location", item.Name}});
    const auto title = CommentTitle(editor, TrimRight(text));
    if (!title.empty()) lines.push_back(title);
    auto own = OwnLines(item, editor.Conditionals());
    int first = own.Start.Line, end = own.End.Line;
    std::ranges::move(CommentedLines(editor, first, end), std::back_inserter(lines));
    editor.ReplaceLines(first, end - first, lines, rtKeep, &item);
}

void ConvertMemberAtCursor(TModuleEditor& editor, TCodeItemKind target) {
    auto caption = [&](TCodeItemKind kind) { return std::wstring(KindCaption(kind, editor.LanguageId())); };
    auto* item = editor.EntityAtCursor(false);
    auto* owner = item ? dynamic_cast<TClassItem*>(item->Parent) : nullptr;
    if (!owner)
        throw EZERavuvException(Format(L"No class member found at this position to convert to %s", caption(target)));
    auto kinds = editor.GetConversionKinds();
    if (item->Kind == target || !kinds.FromKinds.Has(item->Kind))
        throw EZERavuvException(Format(L"Converting %s into %s not supported", caption(item->Kind), caption(target)));
    if (!kinds.ToKinds.Has(target))
        throw EZERavuvException(Format(L"Converting members into %s not supported.", caption(target)));
    if (!owner->Classifier().ChildKinds.Has(target))
        throw EZERavuvException(
            Format(L"Converting %s into %s not supported in this context", caption(item->Kind), caption(target)));
    RefactoringEditorOf(&editor).ConvertMember(*owner, *item, target);
}

// Moving

static void MoveItem(TModuleEditor& editor, TCodeItem* item, TCodeItem* neighbour) {
    TEditBracket edit(editor);
    auto caret = editor.EditorInterface->GetCursorPos();
    int offset = caret ? caret->Line - item->LineNr : 0;
    MoveEntities(editor, {item}, neighbour);
    int line = editor.EditResult.FirstEntityLine();
    if (caret && line >= 0) editor.EditResult.SetCursor(line, line + offset, caret->Column);
}

void MoveItemUp(TModuleEditor& editor, TCodeItem* item) {
    if (item) MoveItem(editor, item, item->GetPrevSibling());
}

void MoveItemDown(TModuleEditor& editor, TCodeItem* item) {
    if (item) MoveItem(editor, item, item->GetNextSibling());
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

// A region that holds nothing else goes along.
static TTextRange LinesToMove(const TModuleEditor& editor, const TCodeItem& item) {
    auto lines = editor.EntityLines(item);
    const auto& conditionals = editor.Conditionals();
    auto* region = editor.GetModule().FindRegionAtLine(item.LineNr);
    for (; region && region->Parent; region = region->Parent) {
        const int first = region->BeginLine, end = region->LastLine() + 1;
        const bool hasOthers = conditionals.HasCode(first, lines.Start.Line) ||
                               conditionals.HasCode(lines.End.Line, end);
        if (hasOthers || conditionals.CutBy(first, end)) break;
        lines = {{first, 0}, {editor.IsBlankLine(end) ? end + 1 : end, 0}};
    }
    return lines;
}

// Regions stay beside each other.
static int LineOutsideRegions(const TModuleEditor& editor, int line, const TCodeItem& target, const TTextRange& moved,
                              bool up) {
    const auto branches = editor.Conditionals().BranchesAt(line);
    auto* region = editor.GetModule().FindRegionAtLine(target.LineNr);
    for (; region && region->Parent && !region->Contains(moved.Start.Line, moved.Start.Line); region = region->Parent) {
        const int outside = up ? region->BeginLine : region->LastLine() + 1;
        if (editor.Conditionals().BranchesAt(outside) == branches) line = outside;
    }
    return line;
}

static bool IsLastOfItsType(const TCodeItem& item) {
    return ClassKinds.Has(item.Parent->Kind) &&
           std::ranges::none_of(item.Parent->Children, [&](auto& other) { return other->LineNr > item.LineNr; });
}

static TItemList OrderAfterMove(const TItemList& items, TCodeItem& target, bool up) {
    TItemList members;
    for (auto& child : target.Parent->Children)
        if (child->LineNr >= 0 && !Contains(items, child.get())) members.push_back(child.get());
    SortByPosition(members);
    members.insert(std::ranges::find(members, &target) + !up, items.begin(), items.end());
    return members;
}

void MoveEntities(TModuleEditor& editor, TItemList items, TCodeItem* target) {
    if (!target) throw EZERavuvException(L"No entity found in this direction");
    std::erase(items, target);
    if (items.empty()) throw EZERavuvException(L"Nothing to move");
    RemoveContainedItems(items);
    bool up = MovesUp(items, *target);
    for (auto* item : items)
        editor.ValidateMove(item, target);
    if (target->Parent) editor.ValidateOrder(*target->Parent, OrderAfterMove(items, *target, up));
    editor.CheckOwnLines(items);
    editor.CheckOwnLines({target});
    TEditBracket edit(editor);
    editor.PrepareMove(*target);

    TLines block;
    std::vector<int> offsets;   // of the declarations in it
    std::list<std::pair<TLineMarker, int>> taken;
    for (auto* item : items) {
        const auto [start, end] = LinesToMove(editor, *item);
        offsets.push_back(int(block.size()) + item->LineNr - start.Line);
        if (!taken.empty() && taken.back().first.Line + taken.back().second == start.Line)
            taken.back().second += end.Line - start.Line;
        else
            taken.emplace_back(std::piecewise_construct, std::forward_as_tuple(editor, start.Line),
                               std::forward_as_tuple(end.Line - start.Line));
        block.insert(block.end(), editor.Lines().begin() + start.Line, editor.Lines().begin() + end.Line);
    }
    int last = editor.LineCount() - 1;
    if (items.back()->GetEndLine() >= last && !editor.IsBlankLine(last)) block.emplace_back();

    auto& own = taken.front();
    if (up && taken.size() == 1 && IsLastOfItsType(*items.back()) && !IsBlank(block.back()) &&
        editor.IsBlankLine(own.first.Line - 1)) {   // which parted it from its neighbour
        own.first.Line--;
        own.second++;
        block.emplace_back();
    }

    auto lineFor = [&](auto* item) { return LineForMove(*item, *target, up ? drUp : drDown, editor.Conditionals()); };
    int line = lineFor(items[0]);
    if (std::any_of(items.begin(), items.end(), [&](auto* item) { return lineFor(item) != line; }))
        throw EZERavuvException(L"Entities of different branches cannot move together");
    if (const auto moved = LinesToMove(editor, *items[0]); moved.Start.Line < editor.EntityLines(*items[0]).Start.Line)
        line = LineOutsideRegions(editor, line, *target, moved, up);
    if (!up && IsLastOfItsType(*target) && IsBlank(block.back()) && !editor.IsBlankLine(line)) {
        std::rotate(block.begin(), block.end() - 1, block.end());   // it parts them from the target now
        for (int& offset : offsets)
            offset++;
    } else if (!up && line < last && editor.IsBlankLine(line))
        line++;
    else if (!up && line >= last && !editor.IsBlankLine(line)) {
        block.emplace(block.begin());
        for (int& offset : offsets)
            offset++;
        if (line >= editor.LineCount() && IsBlank(block.back()))
            block.pop_back();   // it parted them from what followed
    }
    for (auto* item : items)
        LeaveSource(*item);
    editor.InsertLines(line, block, rtKeep);   // first, so that nothing is lost when the host stops here
    TLineMarker inserted(editor, line);
    for (auto& [marker, count] : taken)
        editor.DeleteSourceLines(marker.Line, count);
    for (int offset : offsets)
        editor.EditResult.AddEntityLine(inserted.Line + offset);
}

static void Show(TEditorInterface& editor, TCodeItem* item) {
    if (item && item->LineNr >= 0)
        editor.SetScrollPos(item->GetFirstLine(), {item->LineNr, std::max(item->ItemStartPos - 1, 0)});
}

void GotoNextEntity(TModuleEditor& editor) {
    auto* item = editor.EntityAtCursor(false);
    if (!item || !item->Parent) return;
    auto* next = item->GetNextSibling();
    Show(*editor.EditorInterface, next ? next : item->Parent->GetNextSibling());
}

void GotoPreviousEntity(TModuleEditor& editor) {
    auto* item = editor.EntityAtCursor(false);
    if (!item || !item->Parent) return;
    auto* previous = item->GetPrevSibling();
    Show(*editor.EditorInterface, previous || item->Parent->Kind == ckModule ? previous : item->Parent);
}

// Favourites and the place to return to

void ToggleFavorites(TModuleEditor& editor, const TItemList& items) {
    if (editor.OnBeforeFavoritesChange) editor.OnBeforeFavoritesChange();
    TItemList entities;
    for (auto* item : items) {
        auto* entity = FindEntityItem(item);
        auto* routine = dynamic_cast<TProcItem*>(entity);
        AddOnce(entities, routine ? &routine->DeclOrSelf() : entity);
    }
    for (auto* entity : entities)
        entity->IsFavorite = !entity->IsFavorite;
    if (!entities.empty() && editor.OnFavoritesChanged) editor.OnFavoritesChanged();
}

void ToggleFavoriteAtCursor(TModuleEditor& editor) {
    if (!editor.Synchronizer().EnsureModuleCurrent()) throw EAbort();
    ToggleFavorites(editor, {&Required(editor.EntityAtCursor(true), L"Nothing to edit at this position")});
}

void KeepCursorEntity(TModuleEditor& editor) {
    if (editor.EditResult.RestorePoint) return;
    if (auto* item = editor.EntityAtCursor(false)) editor.EditResult.RestorePoint = RestorePoints().Create(*item);
}
