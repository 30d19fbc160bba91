#include "wizards/templates/TemplateEditorForm.h"
#include "refactoring/templates/Macros.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "ui/InputBox.h"

static constexpr int LeastIndent = -1, GreatestIndent = 5;

TLWSnippetEditorForm::TLWSnippetEditorForm(TTemplateStore kind)
    : TDialog(L""), Store(kind),
      RecentlyUsed(*this, L"S&how recently used templates", 0, 9, MainOptions().SurroundMRUSize),
      InsertBar(*this, {InsertCursor, InsertMacro, TItem(L"Macros", {}, MacroMenu())}) {
    Name = L"TLWSnippetEditorForm";
    Text = Format(L"Edit %s", Store.DisplayName());
    if (kind == tsAttributes) PrefixLabel.Text = L"Attribute code";
    for (auto* memo : {&Prefix, &Postfix}) {
        memo->Lines = 7;
        memo->Chars = 60;
        memo->WordWrap = false;
    }

    for (auto* combo : {&Language, &Style, &Indent})
        combo->Grows = false;

    List.Name = L"List";
    List.Lines = 20;
    List.SortsByClick = false;
    List.Menu = {AddSnippet, AddFolder, Rename, Delete, Line, MoveUp, MoveDown};
    List.OnChange = [this] { SelectionChanged(); };
    List.OnEdit = [this](bool& may) { may = Selected != &Store.Root; };
    List.OnRename = [this](const std::wstring& name) {
        if (IsBlank(name)) throw EZERavuvException(L"Empty snippet name not allowed");
        Selected->Name = Trim(name);
        List.Rows.Edit([this](auto& rows) { rows[size_t(*List.ItemIndex)][0] = Selected->Name; });
    };
    List.CanDrag = true;
    List.OnDragOver = [this](TDrag& drag) { drag.May = drag.Row >= 0 && !Selected->Holds(*Nodes[size_t(drag.Row)]); };
    List.OnDrop = [this](TDrag& drag) { Drop(*Nodes[size_t(drag.Row)]); };

    for (TControl* field : std::initializer_list<TControl*>{&Prefix, &Postfix, &Language, &Style, &Indent})
        field->OnChange = [this] { Modified = true; };
    for (auto* box : {&WordSelect, &CorrectQuotes, &SelectEntity})
        box->OnClick = [this] { Modified = true; };

    auto button = [this](TAction& action) -> TControl& {
        auto& made = *Buttons.emplace_back(std::make_unique<TButton>(*this, L""));
        made.Action = &action;
        return made;
    };
    Layout = Row(Column(List, Row(button(AddSnippet), button(AddFolder), button(Rename), button(Delete)),
                        Row(button(MoveUp), button(MoveDown), Space), Row(RecentlyUsed, Space)),
                 Column(InsertBar, PrefixLabel, Prefix, PostfixLabel, Postfix, Row(Language, Style, Indent, Space),
                        Row(WordSelect, CorrectQuotes, SelectEntity, Space)));
    FillList(Store.Root);
}

// The list

void TLWSnippetEditorForm::AddRows(TEmbraceSnippetNode& node, int depth) {
    auto* snippet = dynamic_cast<TEmbraceSnippet*>(&node);
    TListView::TRow row{node.Name, snippet ? LanguageOf(*snippet) : L""};
    row.Picture = snippet ? TPicture::Region : TPicture::Group;
    row.Indent = depth;
    List.Rows.Edit([&](auto& rows) { rows.push_back(std::move(row)); });
    Nodes.push_back(&node);
    for (auto& child : node.Children())
        AddRows(*child, depth + 1);
}

int TLWSnippetEditorForm::RowOf(const TEmbraceSnippetNode& node) const {
    return int(std::ranges::find(Nodes, &node) - Nodes.begin());
}

void TLWSnippetEditorForm::FillList(const TEmbraceSnippetNode& selected) {
    List.Rows = {};
    Nodes.clear();
    AddRows(Store.Root, 0);
    List.ItemIndex = RowOf(selected);
    List.Reveal(List.ItemIndex);
    Show(*Nodes[size_t(*List.ItemIndex)]);
}

// A template with a fault stays selected; OK says what is wrong with it.
void TLWSnippetEditorForm::SelectionChanged() {
    const int row = List.ItemIndex;
    List.ItemIndex = RowOf(*Selected);
    try {
        StoreEntered();
    } catch (const EZERavuvException&) {
        return;
    }
    if (row < 0) return;
    List.ItemIndex = row;
    Show(*Nodes[size_t(row)]);
}

// The fields

void TLWSnippetEditorForm::Show(TEmbraceSnippetNode& node) {
    Selected = &node;
    const auto* snippet = SelectedSnippet();
    const TSurroundTemplateData none, &data = snippet ? snippet->Data : none;
    Prefix.Text = JoinStrings(SplitLines(data.Prefix), L"\r\n");
    Postfix.Text = JoinStrings(SplitLines(data.Postfix), L"\r\n");
    Language.ItemIndex = snippet ? snippet->Language : lanUndefined;
    Style.ItemIndex = data.Style;
    Indent.ItemIndex = std::clamp(data.Indent, LeastIndent, GreatestIndent) - LeastIndent;
    WordSelect.Checked = data.WordSelect;
    CorrectQuotes.Checked = data.CorrectQuotes;
    SelectEntity.Checked = data.SelectEntity;
    Modified = false;
}

void TLWSnippetEditorForm::Update() {
    const bool isSnippet = SelectedSnippet();
    const bool surrounds = isSnippet && Store.Kind != tsAttributes;
    Prefix.Enabled = Language.Enabled = isSnippet;
    Postfix.Visible = PostfixLabel.Visible = Store.Kind != tsAttributes;
    Postfix.Enabled = Style.Enabled = surrounds;
    Indent.Enabled = surrounds && Style.ItemIndex == stsDefault;
    if (!Indent.Enabled) Indent.ItemIndex = -LeastIndent;

    WordSelect.Visible = surrounds && Style.ItemIndex == stsSingleLine;
    CorrectQuotes.Visible = surrounds && Style.ItemIndex == stsMultiLine;
    SelectEntity.Visible = *Indent.Enabled;
    for (auto* box : {&WordSelect, &CorrectQuotes, &SelectEntity})
        if (!box->Visible) box->Checked = false;

    auto* folder = Selected->Parent();
    Rename.Enabled = Delete.Enabled = folder;
    MoveUp.Enabled = folder && Selected->Index() > 0;
    MoveDown.Enabled = folder && Selected->Index() + 1 < folder->Children().size();
    const bool isTyping = (Focused == &Prefix || Focused == &Postfix) && Focused->Enabled;
    for (auto& item : InsertBar.Items)
        item.Action->Enabled = isTyping;
    TDialog::Update();
}

TSurroundTemplateData TLWSnippetEditorForm::Entered() const {
    TSurroundTemplateData data;
    data.Prefix = JoinLines(SplitLines(*Prefix.Text));
    data.Postfix = JoinLines(SplitLines(*Postfix.Text));
    data.Indent = Indent.ItemIndex + LeastIndent;
    data.Style = TSurroundTemplateStyle(*Style.ItemIndex);
    data.WordSelect = WordSelect.Checked;
    data.CorrectQuotes = CorrectQuotes.Checked;
    data.SelectEntity = SelectEntity.Checked;
    return data;
}

static void Check(const TSurroundTemplateData& data) {
    if (data.Prefix.empty() && data.Postfix.empty())
        throw EZERavuvException(L"No prefix or postfix snippet code defined");
    if (data.Style == stsDefault) return;
    if (SplitLines(data.Prefix).size() > 1 || SplitLines(data.Postfix).size() > 1)
        throw EZERavuvException(L"Multiple snippet lines not allowed in single line template");
    if (data.Indent > 0) throw EZERavuvException(L"Indent must be 0 for single line template");
}

void TLWSnippetEditorForm::StoreEntered() {
    auto* snippet = SelectedSnippet();
    if (!snippet || !Modified) return;
    const auto data = Entered();
    Check(data);
    snippet->Data = data;
    snippet->Language = TSourceLanguageKind(*Language.ItemIndex);
    List.Rows.Edit([&](auto& rows) { rows[size_t(RowOf(*snippet))][1] = LanguageOf(*snippet); });
    Modified = false;
}

void TLWSnippetEditorForm::Accept() {
    StoreEntered();
    Store.Save();
    MainOptions().SurroundMRUSize = RecentlyUsed.Value();
}

// Changes of the tree

void TLWSnippetEditorForm::Add(std::unique_ptr<TEmbraceSnippetNode> node) {
    StoreEntered();
    auto& folder = SelectedSnippet() ? *Selected->Parent() : *Selected;
    FillList(folder.Add(std::move(node)));
    List.EditLabel();
}

void TLWSnippetEditorForm::DeleteSelected() {
    auto& folder = *Selected->Parent();
    const size_t index = Selected->Index();
    folder.Remove(*Selected);
    const auto& rest = folder.Children();
    FillList(rest.empty() ? folder : *rest[std::min(index, rest.size() - 1)]);
}

void TLWSnippetEditorForm::MoveSelected(int step) {
    StoreEntered();
    MoveTo(*Selected->Parent(), Selected->Index() + size_t(step));
}

void TLWSnippetEditorForm::MoveTo(TEmbraceSnippetNode& parent, size_t index) {
    parent.Insert(Selected->Parent()->Remove(*Selected), index);
    FillList(*Selected);
}

void TLWSnippetEditorForm::Drop(TEmbraceSnippetNode& target) {
    StoreEntered();
    const bool isFolder = !dynamic_cast<TEmbraceSnippet*>(&target);
    MoveTo(isFolder ? target : *target.Parent(), isFolder ? 0 : target.Index());
}

// Insertions

TMenu TLWSnippetEditorForm::MacroMenu() {
    TMenu menu;
    for (auto& name : Store.MacroNames())
        menu.emplace_back(name, [=, this] { Insert(L"<!" + name + L"!>"); });
    menu.push_back(Line);
    menu.emplace_back(L"Custom Macro", [this] { InsertCustomMacro(); });
    menu.push_back(Line);
    menu.emplace_back(L"Cancel", [] {});
    return menu;
}

void TLWSnippetEditorForm::Insert(const std::wstring& text) {
    auto* memo = dynamic_cast<TMemo*>(Focused);
    if (!memo || !memo->Enabled) throw EZERavuvException(L"No memo focused to insert text into");
    memo->Insert(text);
}

void TLWSnippetEditorForm::InsertCustomMacro() {
    TInputBox box(L"Custom macro", L"&Macro Identifier", L"ident");
    box.OnAccept = [this](const std::wstring& name) {
        if (!IsValidMacroName(name))
            throw EZERavuvException(Format(
                L"\"%s\" is not a valid macro identifier name\r\nMacro names can only contain letters and numbers.",
                name));
        if (IndexOfText(Store.MacroNames(), name) >= 0)
            throw EZERavuvException(Format(L"\"%s\" is a predefined macro\r\nand cannot be redeclared.", name));
    };
    if (box.ShowModal() == mrOk) Insert(L"<!" + *box.Value.Text + L"!>");
}

bool EditTemplates(TTemplateStore kind) { return TLWSnippetEditorForm(kind).ShowModal() == mrOk; }
