/*
 * Finds the item or code where a command is tried, puts the caret or selection there, and runs
 * commands of the editor or the explorer on it. Type and Member build steps that pick an item and
 * pass it to At, which leaves it in Item and a readable text in Place for the steps that follow.
 * IsMarked holds until the first At, which keeps the caret where the mark has put it and clears
 * the flag, so later picks of the same operation go by chance. ENoPlace says that this source has
 * nothing to try.
 */
#include "Operations.h"
#include "commands/EditorToolsDataModule.h"
#include "controls/TypeNameEdit.h"
#include "explorer/views/SelectTargetForm.h"

bool IsMarked = false;
TCodeItem* Item = nullptr;
std::wstring Place;

bool Any(TCodeItem&) { return true; }
// Null gives false, so the parent of an item can be passed unchecked. A forward declaration is no
// type here.
bool IsType(TCodeItem* item) {
    auto* type = dynamic_cast<TClassItem*>(item);
    return type && !type->ForwardDecl;
}

static void Collect(TCodeItem& parent, TCodeItems kinds, TItemList& items) {
    for (auto& child : parent.Children) {
        // Children are searched even when the item itself doesn't qualify, so nested ones are
        // found, too.
        if (child->LineNr >= 0 && kinds.Has(child->Kind) && !child->BadFormat) items.push_back(child.get());
        Collect(*child, kinds, items);
    }
}
// Chance goes by names and lines: that a parser finds one item more changes few places.
TCodeItem& PickItem(TCodeItems kinds, const TFilter& fits) {
    TItemList items;
    auto& module = FrontModule().GetModuleItem();
    if (!IsMarked)
        Collect(module, kinds, items);
    else   // those around the mark, the innermost first
        for (auto* item = module.FindItemAt(Host.Caret->Line, Host.Caret->Column); item; item = item->Parent)
            if (kinds.Has(item->Kind)) items.push_back(item);
    std::erase_if(items, [&](auto* item) { return !fits(*item); });
    if (items.empty()) throw ENoPlace();
    if (IsMarked) return *items.front();
    // One random number salts the hashes of all items and the smallest hash wins. A random index
    // would shift whenever the number of items changes.
    const auto seed = std::to_wstring(Rand(INT_MAX));
    return **std::ranges::min_element(items, {}, [&](auto* item) {
        return std::hash<std::wstring>()(seed + item->Name + std::to_wstring(item->LineNr));
    });
}
TGo Type(TCodeItems kinds, TFilter fits) {
    return [=] { At(PickItem(kinds, [&](auto& item) { return IsType(&item) && fits(item); })); };
}
TGo Member(TCodeItems kinds, TFilter fits) {
    // The filter runs only after the parent has proved to be a type, so filters may use
    // item.Parent.
    return [=] { At(PickItem(kinds, [&](auto& item) { return IsType(item.Parent) && fits(item); })); };
}

static void ChooseInExplorer(TCodeItem& item) {   // a type, or a member and its type
    const bool isType = IsType(&item);
    Explorer().EnsureCurrent();
    Explorer().Explore(isType ? item : *item.Parent);
    MainThread().Run();
    auto& members = FindInExplorer<TMembersList>();
    members.SelectItems(isType ? TItemList{} : TItemList{&item});
    if (!isType && members.SelectedItems().empty()) throw std::logic_error("the explorer doesn't show the member");
}
void At(TCodeItem& item) {
    // On a marked source the caret stays at the mark. The maximum keeps a start position of 0 from
    // becoming column -1.
    if (!std::exchange(IsMarked, false)) Host.SetCursorPos({item.LineNr, std::max(item.ItemStartPos - 1, 0)});
    if (IsType(&item) || IsType(item.Parent)) ChooseInExplorer(item);
    Item = &item;
    Place = item.Name + L", line " + std::to_wstring(item.LineNr + 1);
}
void At(TCodeItem& body, TTextRange range) {
    if (!std::exchange(IsMarked, false)) {
        if (range.IsEmpty())
            Host.SetCursorPos(range.Start);
        else
            Host.SetSelRect(range);
    }
    Item = &body;
    const auto text = Trim(Host.GetSelText());
    Place = body.Name + L", line " + std::to_wstring(Host.Caret->Line + 1) + L": " +
            text.substr(0, text.find_first_of(L"\r\n"));
}

bool IsWordChar(wchar_t c) { return iswalnum(wint_t(c)) || c == L'_'; }
// Counts whole words, and case matters: "Total" occurs twice in "Total := SubTotal + Total", as
// the one in SubTotal follows a word character. The word must not be empty, because the search
// advances by its length.
int CountWord(const std::wstring& text, const std::wstring& word) {
    int count = 0;
    for (size_t at = 0; (at = text.find(word, at)) != text.npos; at += word.size())
        if ((!at || !IsWordChar(text[at - 1])) &&
            (at + word.size() >= text.size() || !IsWordChar(text[at + word.size()])))
            count++;
    return count;
}
// A line of three blanks gives 3, an empty one 0.
int IndentOf(const std::wstring& line) { return int(std::min(line.find_first_not_of(L" \t"), line.size())); }

void Command(std::wstring_view name) {
    if (auto* action = EditorToolsDataModule().FindAction(std::wstring(name)))
        return EditorToolsDataModule().Execute(*action);
    for (auto part : {epForm, epContents, epMembers})
        for (auto& command : ExplorerCommands(part))
            if (name == command.Name) {
                // A command that is disabled here only means another place; a name that nobody
                // knows is an error.
                if (!command.Enabled(Explorer().Selection())) throw ENoPlace();
                return Explorer().Run(command);
            }
    throw std::logic_error("no such command");
}
void Rename() {
    const auto name = Item->Name + L"Fresh";
    if (IsType(Item))
        FindInExplorer<TTreeView>().OnRename(name);
    else
        FindInExplorer<TMembersList>().OnRename(name);
}
void BreakupProperty() { Explorer().BreakupProperty(); }
void ChangeType(const TLines& types) {
    Explorer().UpdateAll();
    auto& field = FindInExplorer<TTypeNameEdit>();
    if (!field.Usable()) throw ENoPlace();
    const auto type = types[size_t(Rand(types.size()))];
    Say(L"type: " + type);
    field.Enter();
    field.Type(type);
    field.Key(kEnter);
}
void CutAndPaste() {
    Command(L"LWQCutEntityAction");
    NextStep();
    Command(L"LWQPasteEntityAction");
}
void CutAndPasteElsewhere() {
    // Names are copied before the cut, since Item may not outlive it.
    const auto type = Item->Parent->Name;
    const auto from = Place;
    Command(L"LWQCutEntityAction");
    NextStep();
    Member(AllMembers, [&](auto& other) { return other.Parent->Name == type; })();
    Place = from + L" behind " + Place;
    Command(L"LWQPasteEntityAction");
}
void CopyAndPaste() {
    Command(L"LWQCopyEntityAction");
    Command(L"LWQPasteEntityAction");
}
void CommentTwice() {
    Command(L"LWQCommentSelectionAction");
    NextStep();
    Command(L"LWQCommentSelectionAction");
}

const TAnswers SelectOtherClass = In<TLWSelectTargetForm>([](auto& form) {
    std::vector<int> rows;
    for (int row = 0; row < form.Tree.RowCount(); row++) {
        form.Tree.Pick(row);
        auto* type = form.SelectedTarget();
        if (type && type->Kind == ckClass && type->Name != Item->Parent->Name && !type->BadFormat) rows.push_back(row);
    }
    // Pick throws ENoPlace when the tree offers no other class.
    form.Tree.Pick(Pick(rows));
    Place += L" to " + form.SelectedTarget()->Name;
});
