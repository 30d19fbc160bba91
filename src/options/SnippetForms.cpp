#include "options/SnippetForms.h"
#include "rtl/settings/EnumTables.h"
#include "shared/EditorFactory.h"

// The tree

TLWCodeSnippetsFrame::TLWCodeSnippetsFrame(TControl& owner) : TPanel(owner) {
    Tree.Chars = 40;
    Tree.Lines = 18;
    Tree.DoubleClickExpands = false;
    Tree.OnActivate = [this] { Edit.Execute(); };
    Tree.OnEdit = [this](bool& may) { may = Rename.Enabled; };
    Tree.OnRename = [this](const std::wstring& name) {
        const auto chosen = Chosen();
        chosen.Type->RenameSnippet(*chosen.Snippet, name);
        Fill(chosen.Snippet);
    };
    Tree.Menu = {Add, Edit, Rename, Duplicate, Delete, Line, MoveUp, MoveDown};
    Layout = Column(Tools, Tree);
}

void TLWCodeSnippetsFrame::ShowStore(TSourceLanguageKind language) {
    for (auto& type : CodeSnippets(language).SnippetTypes())
        Types.push_back(type.get());
    Fill();
}

void TLWCodeSnippetsFrame::ShowSnippetType(TSourceLanguageKind language, std::wstring_view typeName) {
    if (auto* type = CodeSnippets(language).FindSnippetType(typeName)) Types = {type};
    Fill();
}

static TPicture PictureOf(TSnippetState state) {
    static constexpr TPicture pictures[] = {TPicture::Region, TPicture::Edit, TPicture::ReadOnly};
    static_assert(HasEach<TSnippetState>(pictures));
    return pictures[state];
}

void TLWCodeSnippetsFrame::Fill(const TCodeSnippet* selected) {
    TTreeNode* found = nullptr;
    Tree.Refill([&] {
        for (size_t i = 0; i < Types.size(); i++) {
            auto& type = Tree.Root.Add(Types[i]->Name, {.Picture = TPicture::Group, .Item = int(i)});
            type.Expanded = true;
            for (auto& snippet : Types[i]->Snippets()) {
                auto& node = type.Add(snippet->Name,
                                      {.Picture = PictureOf(snippet->State), .Item = int(type.Nodes.size())});
                if (snippet.get() == selected) found = &node;
            }
        }
    });
    if (found) Tree.Selected = found;
}

TLWCodeSnippetsFrame::TChosen TLWCodeSnippetsFrame::Chosen() const {
    auto* node = *Tree.Selected;
    if (!node) return {};
    if (node->Parent == &Tree.Root) return {Types[size_t(node->Item)]};
    auto* type = Types[size_t(node->Parent->Item)];
    return {type, type->Snippets()[size_t(node->Item)].get(), size_t(node->Item)};
}

void TLWCodeSnippetsFrame::Update() {
    const auto chosen = Chosen();
    const bool isCustom = chosen.Snippet && chosen.Snippet->State == ssCustom;
    Add.Enabled = chosen.Type;
    Edit.Enabled = Duplicate.Enabled = chosen.Snippet;
    Rename.Enabled = Delete.Enabled = isCustom;
    MoveUp.Enabled = chosen.Snippet && chosen.Index > 0;
    MoveDown.Enabled = chosen.Snippet && chosen.Index + 1 < chosen.Type->Snippets().size();
    TPanel::Update();
}

void TLWCodeSnippetsFrame::Added(const TCodeSnippet* snippet) {
    if (snippet) Fill(snippet);
}

void TLWCodeSnippetsFrame::EditChosen() {
    const auto chosen = Chosen();
    if (chosen.Type->EditSnippet(*chosen.Snippet)) Fill(chosen.Snippet);
}

void TLWCodeSnippetsFrame::DeleteChosen() {
    const auto chosen = Chosen();
    chosen.Type->DeleteSnippet(*chosen.Snippet);
    auto& rest = chosen.Type->Snippets();   // it is never empty: those that are built in can't be deleted
    Fill(rest[std::min(chosen.Index, rest.size() - 1)].get());
}

void TLWCodeSnippetsFrame::MoveChosen(int by) {
    const auto chosen = Chosen();
    chosen.Type->MoveSnippet(chosen.Index, chosen.Index + size_t(by));
    Fill(chosen.Snippet);
}

TLWCodeSnippetTypeForm::TLWCodeSnippetTypeForm(const TCodeSnippetType& type) : TForm(L"Edit Code Snippets") {
    Name = L"TLWCodeSnippetTypeForm";
    Frame.ShowSnippetType(type.Language, type.Name);
    CloseButton.IsDefault = true;
    Layout = Column(Note, Frame, Row(Space, CloseButton));
}

// One snippet

TLWCodeSnippetForm::TLWCodeSnippetForm(TCodeSnippet& snippet) : TDialog(L"Edit Code Snippet"), Snippet(snippet) {
    Name = L"TLWCodeSnippetForm";
    SnippetType.ReadOnly = true;
    SnippetType.Text = snippet.Type.Name;
    SnippetName.Text = snippet.Name;
    Override.Checked = snippet.IsOverridden();
    Code.Text = snippet.Code;
    Code.Lines = 12;
    Code.Chars = 60;
    Code.WantTabs = true;
    Code.WordWrap = false;
    for (auto& macro : snippet.Type.MacroNames)
        Macros.DropDown.emplace_back(macro, [this, macro] {
            Code.Insert(L"<!" + macro + L"!>");
            Code.SetFocus();
        });
    Macros.DropDown.push_back(Line);
    Macros.DropDown.emplace_back(L"Cancel", TEvent<>());
    Layout = Column(SnippetType, SnippetName, Code, Override, Row(MacroLabel, Macros), TabNote);
    SnippetName.SetFocus();
}

TSnippetState TLWCodeSnippetForm::ChosenState() const {
    if (Snippet.State == ssCustom) return ssCustom;
    return Override.Checked ? ssOverride : ssPredefined;
}

void TLWCodeSnippetForm::Update() {
    const bool isPredefined = ChosenState() == ssPredefined;
    SnippetName.ReadOnly = ChosenState() != ssCustom;
    Override.Enabled = ChosenState() != ssCustom;
    Code.ReadOnly = isPredefined;
    Macros.Enabled = !isPredefined;
    Ok.Enabled = !isPredefined || Snippet.IsOverridden();
    TDialog::Update();
}

static void AskWhether(const std::wstring& question) {
    if (Prompts().Ask({.Text = question, .Answers = {TAnswer::Ok, TAnswer::Cancel}, .Kind = mtWarning}) != TAnswer::Ok)
        throw EAbort();
}

// Tabs become as many blanks as the user's own code has.
static bool IsIndentedByBlanks(const std::wstring& line) {
    const size_t text = line.find_first_not_of(L'\t');
    return text != line.npos && line[text] == L' ';
}

void TLWCodeSnippetForm::Accept() {
    SnippetName.Text = Trim(*SnippetName.Text);
    Snippet.CheckName(SnippetName.Text);
    if (IsBlank(*Code.Text)) AskWhether(L"Empty code fragment defined. Accept anyway?");
    if (std::ranges::any_of(SplitLines(*Code.Text), IsIndentedByBlanks))
        AskWhether(L"Use TABs to indent code. TABs are auto expanded when applying the snippet.\r\nAccept anyway?");
    if (ChosenState() == ssPredefined && Snippet.IsOverridden())
        Prompts().ShowMessage(L"Modified predefined code is restored only after restarting.");
}

void TLWCodeSnippetForm::Store() const {
    Snippet.Name = SnippetName.Text;
    Snippet.Code = Code.Text;
    Snippet.SetOverridden(Override.Checked);
}

static bool EditCodeSnippet(TEditable& edited) {
    TLWCodeSnippetForm form(static_cast<TCodeSnippet&>(edited));
    if (form.ShowModal() != mrOk) return false;
    form.Store();
    return true;
}

static bool EditCodeSnippetType(TEditable& edited) {
    TLWCodeSnippetTypeForm(static_cast<TCodeSnippetType&>(edited)).ShowModal();
    return true;
}

void RegisterSnippetDialogs() {
    EditorFactory().RegisterEditor(ekCodeSnippet, EditCodeSnippet);
    EditorFactory().RegisterEditor(ekCodeSnippetType, EditCodeSnippetType);
}
