#include "wizards/strings/IdentEditForm.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include <set>

TLWIdentEditForm::TLWIdentEditForm(const TStringTokenList& tokens, const TUsedNames& usedNames, std::wstring moduleName,
                                   TEditorInterface& editor)
    : TDialog(L"Convert strings"),
      MakeConstAction(
          *this, L"Make \"const\"", 'C', [this] { SetConversion(stConst); }, TPicture::ToConstant),
      UnlocalizeAction(
          *this, L"Mark Line Unlocalized", 'U', [this] { SetConversion(stUnlocalized); }, TPicture::Comment),
      CustomMarkAction(
          *this, L"Custom Mark Line", 'M', [this] { SetConversion(stCustomMark); }, TPicture::Hint),
      RenameAction(
          *this, L"Rename identifier", kF2, [this] { List.EditLabel(); }, TPicture::Rename),
      ExcludeAction(
          *this, L"Exclude (do not convert)", kDelete, [this] { Exclude(); }, TPicture::Remove),
      SelectAllAction(*this, L"Select All", kCtrl | 'A', [this] { List.SelectAll(); }),
      ScrollUpAction(
          *this, L"Scroll Editor Up", kCtrl | kAlt | kUp, [this] { ShowLine(-1); }, TPicture::MoveUp),
      ScrollDownAction(
          *this, L"Scroll Editor Down", kCtrl | kAlt | kDown, [this] { ShowLine(1); }, TPicture::MoveDown),
      Tokens(tokens), UsedNames(usedNames), ModuleName(std::move(moduleName)), Editor(editor) {
    Name = L"TLWIdentEditForm";
    List.Name = L"Strings";
    Ok.Text = L"Convert";
    ScopeLabel.Font = {.Bold = true};
    ScopeLabel.Cut = TLabel::TCut::End;
    OptionsButton.Visible = TStringOptionsPage::Get().Exists();
    OptionsButton.OnClick = [this] { EditOptions(); };

    List.Lines = 16;
    List.MultiSelect = true;
    List.EmptyText = L"No strings";
    List.SortBy = 3;
    List.Menu = {MakeConstAction, UnlocalizeAction, CustomMarkAction, Line,
                 RenameAction,    ExcludeAction,    SelectAllAction,  Line,
                 ScrollUpAction,  ScrollDownAction};
    List.OnRename = [this](const std::wstring& name) { Rename(name); };
    List.OnDoubleClick = [this] {
        const auto now = TokenOf(List.ItemIndex).Conversion;
        SetConversion(now == stCustomMark ? stConst : TSectionType(now + 1));
    };
    List.OnChange = [this] {
        ShowTimer.SetEnabled(false);
        if (List.Marked().size() < 2)
            ShowLine(0);
        else
            ShowTimer.SetEnabled(true);
    };
    ShowTimer.SetInterval(750);
    Layout = Column(ToolBar, List, ScopeLabel);
    ShowScope();
    ShowRows();
    if (!Tokens.empty()) List.Mark({0}, 0);
}

void TLWIdentEditForm::ShowScope() {
    auto& options = ResStrOptions();
    switch (options.DefaultStringScope) {
    case risModuleInterface: ScopeLabel.Text = L"Place Strings in Module interface"; return;
    case risFile: ScopeLabel.Text = L"Place Strings in File: " + *options.DefaultStringFile; return;
    default: ScopeLabel.Text = L"Place Strings in Module implementation";
    }
}

void TLWIdentEditForm::ShowRows() {
    static constexpr TPicture pictures[] = {TPicture::ToResourceString, TPicture::ToConstant, TPicture::Comment,
                                            TPicture::Hint};
    std::vector<int> shown;   // in the order that the user has chosen
    for (int row = 0; row < List.RowCount(); row++)
        shown.push_back(List.EntryOf(row).Item);
    if (shown.empty())
        for (int i = 0; i < int(Tokens.size()); i++)
            shown.push_back(i);
    std::vector<TListView::TRow> rows;
    for (int i : shown) {
        auto& token = Tokens[size_t(i)];
        TListView::TRow row{token.Identifier, token.TokenText, std::to_wstring(token.Line() + 1)};
        row.Picture = pictures[token.Conversion];
        row.Item = i;
        rows.push_back(std::move(row));
    }
    List.Rows = std::move(rows);
}

void TLWIdentEditForm::Update() {
    const bool any = !List.Marked().empty();
    for (auto* action : {&MakeConstAction, &UnlocalizeAction, &CustomMarkAction})
        action->Enabled = any;
    RenameAction.Enabled = ScrollUpAction.Enabled = ScrollDownAction.Enabled = List.ItemIndex >= 0;
    ExcludeAction.Enabled = any || List.ItemIndex >= 0;
    TDialog::Update();
}

void TLWIdentEditForm::SetConversion(TSectionType conversion) {
    for (int row : List.Marked())
        TokenOf(row).Conversion = conversion;
    ShowRows();
}

void TLWIdentEditForm::Rename(const std::wstring& name) {
    LanguageOfKind(lanPascal).Validator().ValidateName(ckVar, name);
    TokenOf(List.ItemIndex).Identifier = name;
    ShowRows();
}

void TLWIdentEditForm::Exclude() {
    auto excluded = List.Marked();
    if (excluded.empty()) excluded = {*List.ItemIndex};
    auto rows = *List.Rows;
    for (auto row = excluded.rbegin(); row != excluded.rend(); ++row)
        rows.erase(rows.begin() + *row);
    const int next = std::min(excluded.front(), int(rows.size()) - 1);
    List.Rows = std::move(rows);
    if (next >= 0) List.Mark({next}, next);
    ShowLine(0);
}

void TLWIdentEditForm::ShowLine(int scrolledBy) {
    if (List.ItemIndex < 0) return;
    const int line = TokenOf(List.ItemIndex).Line();
    TopLine = std::max(scrolledBy ? TopLine + scrolledBy : line - ResStrOptions().ScrollOffset, 0);
    Editor.SelectLinesAt(line, line, TopLine);
}

void TLWIdentEditForm::EditOptions() {
    bool isOtherFilter = false;
    {
        TStringScanFilter::TObserver observer(ResStrOptions().ScanFilter, [&](auto) { isOtherFilter = true; });
        TStringOptionsPage::Get().Show(L"StringScanFilterOptions");
    }
    ShowScope();
    const auto question = isOtherFilter ? L"Changed string scan filter requires rescanning.\r\n"
                                          L"Rescanning reverts changes made in this dialog\r\nRescan now?"
                                        : L"Reflect changed settings?";
    if (Prompts().Ask({question, {TAnswer::Ok, TAnswer::Cancel}}) != TAnswer::Ok) return;
    if (isOtherFilter) return Close(mrYes);
    MakeIdentifiers(Tokens, UsedNames, ModuleName);
    ShowRows();
}

void TLWIdentEditForm::Accept() {
    auto used = UsedNames;
    for (int row = 0; row < List.RowCount(); row++) {
        auto& token = TokenOf(row);
        if (token.Conversion != stConst) continue;   // the others need no name
        if (used.IsTaken(token.Identifier, token.TokenText)) {
            List.Mark({row}, row);
            List.Reveal(row);
            List.Refuse(Format(L"Duplicate Identifier \"%s\"", token.Identifier));
        }
        used.Add(token.Identifier);
    }
}

TStringTokenList TLWIdentEditForm::Chosen() const {
    std::set<int> left;
    for (auto& row : *List.Rows)
        left.insert(row.Item);
    TStringTokenList chosen;
    for (int i : left)
        chosen.push_back(Tokens[size_t(i)]);
    return chosen;
}

TStringAnswer EditStringTokens(TStringTokenList& list, const TUsedNames& used, const std::wstring& moduleName,
                               TEditorInterface& editor) {
    TLWIdentEditForm form(list, used, moduleName, editor);
    const auto selection = editor.GetSelRect();
    const auto caret = editor.GetCursorPos();
    const int result = form.ShowModal();
    if (caret) editor.SetCursorPos(*caret);   // the form has shown other places
    if (selection) editor.SetSelRect(*selection);
    if (result == mrYes) return TStringAnswer::Rescan;
    if (result != mrOk) return TStringAnswer::Cancel;
    list = form.Chosen();
    return TStringAnswer::Convert;
}
