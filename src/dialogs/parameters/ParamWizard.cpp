#include "dialogs/parameters/ParamWizard.h"
#include "dialogs/parameters/ParamClipboard.h"
#include "dialogs/TypeSuggestions.h"
#include "rtl/text/Format.h"
#include "shared/settings/InputHistories.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/TypeHistories.h"
#include "sourcemodel/tokens/CodeText.h"

TLWParamWizardFrame::TLWParamWizardFrame(TForm& form)
    : TPanel(static_cast<TControl&>(form)),
      AddAction(
          form, L"Add", kCtrl | kInsert, [this] { AddParam({}, {}); }, TPicture::Add),
      InsertAction(form, L"Insert", 0, [this] { Insert(std::max(0, *ListView.ItemIndex), NewParam({}, {})); }),
      RenameAction(*this, L"Rename", kF2, [this] { NameEdit.SetFocus(); }),
      DuplicateAction(
          form, L"Duplicate", kCtrl | 'D',
          [this] { Insert(ListView.ItemIndex + 1, Params[size_t(*ListView.ItemIndex)].Param); }, TPicture::Copy),
      DeleteAction(
          form, L"Delete", kCtrl | kDelete, [this] { Delete(); }, TPicture::Remove),
      MoveUpAction(
          form, L"Up", kCtrl | kUp, [this] { MoveTo(ListView.ItemIndex - 1); }, TPicture::MoveUp, L"Move Up"),
      MoveDownAction(
          form, L"Down", kCtrl | kDown, [this] { MoveTo(ListView.ItemIndex + 1); }, TPicture::MoveDown, L"Move Down"),
      FocusListAction(form, L"Focus List", kCtrl | 'L', [this] { ListView.SetFocus(); }),
      SuggestAction(form, L"Suggest", kCtrl | kAlt | 'H', [this] { TypeEdit.RunWizard(); }),
      CutAction(
          *this, L"Cut", kCtrl | 'X',
          [this] {
              CopyAction.Execute();
              Delete();
          },
          TPicture::Cut),
      CopyAction(
          *this, L"Copy", kCtrl | 'C', [this] { CopyParamsToClipboard(ListOf(ListView.Marked())); }, TPicture::Copy),
      PasteAction(
          *this, L"Paste", kCtrl | 'V', [this] { Paste(); }, TPicture::Paste) {
    Layout = Row(Column(ToolBar, ListView, RenameBox), ParamGroup);
    ParamGroup.Layout = Column(ParamSpecCombo, NameEdit, TypeEdit, DefaultEdit);
    NameEdit.Chars = TypeEdit.Chars = DefaultEdit.Chars = 27;

    ListView.HasHeader = ListView.SortsByClick = false;
    ListView.MultiSelect = ListView.CanDrag = true;
    ListView.Lines = 4;
    ListView.Menu = {AddAction,  InsertAction, RenameAction, DuplicateAction, DeleteAction,   Line, CutAction,
                     CopyAction, PasteAction,  Line,         MoveUpAction,    MoveDownAction, Line, FocusListAction};
    ListView.OnChange = [this] { ShowFields(); };
    ListView.OnDoubleClick = [this] { RenameAction.Execute(); };
    ListView.OnDragOver = [this](TDrag& drag) { drag.May = drag.Row >= 0 && drag.Row != ListView.ItemIndex; };
    ListView.OnDrop = [this](TDrag& drag) { MoveTo(drag.Row); };

    ParamSpecCombo.OnChange = [this] {
        Change([this](TParam& param) { param.Modifier = ParamSpecCombo.GetModifier(); });
    };
    TypeEdit.OnChange = [this] { Change([this](TParam& param) { param.TypeName = Trim(*TypeEdit.Text); }); };
    DefaultEdit.OnChange = [this] { Change([this](TParam& param) { param.DefaultValue = Trim(*DefaultEdit.Text); }); };
    NameEdit.OnChange = [this] { ChangeName(); };
    NameEdit.OnChosen = [this](const TParam& param) { TakeParam(param); };
    TypeEdit.Suggest = [this] {
        ListView.Mark({*ListView.ItemIndex}, ListView.ItemIndex);
        return SuggestedType(Trim(*NameEdit.Text), Language);
    };
    TypeEdit.OnWizard = [this] {
        if (Language != lanPascal || TypeEdit.GetDataType() != dtString) return;
        ParamSpecCombo.SetModifier(pmConst);
        Happened(ParamSpecCombo.OnChange);
    };
}

bool TLWParamWizardFrame::TRows::Key(TKey key) {
    if (key == kInsert) Frame.AddAction.Execute();
    if (key == kDelete) Frame.DeleteAction.Execute();
    if (key == kInsert || key == kDelete) return true;
    const bool moves = key == (kCtrl | kUp) || key == (kCtrl | kDown);   // the parameter, not the focus
    return !moves && TListView::Key(key);
}

void TLWParamWizardFrame::SetLanguage(TSourceLanguageKind language) {
    Language = language;
    ParamSpecCombo.SetLanguage(language);
    NameEdit.SetLanguage(language);
    TypeEdit.SetLanguage(language);
}

// Loading and the result

// For each parameter the place where its group begins.
static std::vector<int> GroupsIn(const std::wstring& text, TSourceLanguageKind language) {
    std::vector<int> groups;
    if (language == lanCSharp) return groups;
    size_t start = 0;
    auto endGroup = [&](size_t end) {
        const TParamList group(text.substr(start, end - start), language);
        groups.insert(groups.end(), group.Items.size(), int(start));
        start = end + 1;
    };
    int depth = 0;
    auto tokens = CreateCodeTokenizer(text, language);
    while (tokens->NextToken() != tkEnd) {
        if (tokens->IsAny(L"([")) depth++;
        if (tokens->IsAny(L")]")) depth--;
        if (!depth && tokens->Is(';')) endGroup(tokens->GetTextOffset() - 1);
    }
    endGroup(text.size());
    return groups;
}

void TLWParamWizardFrame::LoadParams(const std::wstring& text) {
    Params.clear();
    LoadedNames.clear();
    LoadedText.clear();
    const TParamList list(text, Language);
    list.CheckNoAttributes();
    const auto groups = GroupsIn(text, Language);
    for (auto& param : list.Items) {
        const int place = int(Params.size());
        Params.push_back({param, place, groups.empty() ? -1 : groups[size_t(place)]});
        LoadedNames.push_back(param.Name);
    }
    LoadedText = text;
    LoadedAs = WrittenText();
    ShowRows(Params.empty() ? -1 : 0);
}

std::wstring TLWParamWizardFrame::ParamsText() const {
    const auto text = WrittenText();
    return text == LoadedAs ? LoadedText : text;
}

// Neighbours of one type are written together, unless the source has them apart.
std::wstring TLWParamWizardFrame::WrittenText() const {
    std::wstring text;
    TParamList group(Language);
    for (size_t i = 0; i < Params.size(); i++) {
        group.Items.push_back(Params[i].Param);
        const int own = Params[i].Group, next = i + 1 < Params.size() ? Params[i + 1].Group : -1;
        const bool goesOn = i + 1 < Params.size() && (own < 0 || next < 0 || own == next);
        if (goesOn) continue;
        text += (text.empty() ? L"" : L"; ") + group.GetDeclaration();
        group.Items.clear();
    }
    return text;
}

TParamList TLWParamWizardFrame::ListOf(const std::vector<int>& rows) const {
    TParamList list(Language);
    for (int row : rows)
        list.Items.push_back(Params[size_t(row)].Param);
    return list;
}

TParamList TLWParamWizardFrame::AllParams() const {
    TParamList list(Language);
    for (auto& row : Params)
        list.Items.push_back(row.Param);
    return list;
}

// Rows and fields

std::wstring TLWParamWizardFrame::TRow::Text(TSourceLanguageKind language) const {
    TParamList alone(language);
    alone.Items = {Param};
    return alone.GetDeclaration();
}

void TLWParamWizardFrame::ShowRows(int current) {
    std::vector<TListView::TRow> rows;
    for (auto& row : Params)
        rows.push_back({row.Text(Language)});
    ListView.Rows = std::move(rows);
    ListView.Mark(current < 0 ? std::vector<int>() : std::vector{current}, current);
    ShowFields();
}

void TLWParamWizardFrame::ShowFields() {
    const int row = ListView.ItemIndex;
    const TParam param = row < 0 ? TParam() : Params[size_t(row)].Param;
    ParamSpecCombo.SetModifier(param.Modifier);
    NameEdit.Text = param.Name;
    TypeEdit.Text = param.TypeName;
    DefaultEdit.Text = param.DefaultValue;
}

// Of all selected parameters.
template <class F> void TLWParamWizardFrame::Change(F change) {
    const auto rows = ListView.Marked();
    for (int row : rows)
        change(Params[size_t(row)].Param);
    ListView.Rows.Edit([&](auto& shown) {
        for (int row : rows)
            shown[size_t(row)][0] = Params[size_t(row)].Text(Language);
    });
    Happened(OnChange);
}

void TLWParamWizardFrame::ChangeName() {
    const bool typesNext = TakeColon(NameEdit);
    const int row = ListView.ItemIndex;
    ListView.Mark({row}, row);   // several can't have one name
    Change([this](TParam& param) { param.Name = Trim(*NameEdit.Text); });
    if (typesNext) TypeEdit.RunWizard();
}

void TLWParamWizardFrame::TakeParam(const TParam& chosen) {
    const int row = ListView.ItemIndex;
    ListView.Mark({row}, row);
    Change([&](TParam& param) { param = chosen; });
    ShowFields();
}

// Commands

static constexpr wchar_t NewName[] = L"NewParam";

std::wstring TLWParamWizardFrame::UniqueName(const std::wstring& wanted) const {
    const bool isValid = LanguageOfKind(Language).Validator().IsValidName(ckVar, wanted);
    const auto base = isValid ? wanted : std::wstring(NewName);
    const auto list = AllParams();
    auto name = base;
    for (int number = 1; list.IndexOf(name) >= 0; number++)
        name = base + std::to_wstring(number);
    return name;
}

void TLWParamWizardFrame::Insert(int row, TParam param) {
    param.Name = UniqueName(param.Name);
    Params.insert(Params.begin() + row, {param});
    ShowRows(row);
    Update();   // before the first parameter the fields were disabled, and took no focus
    NameEdit.SetFocus();
    NameEdit.SelectAll();
    Happened(OnChange);
}

TParam TLWParamWizardFrame::NewParam(const std::wstring& name, const std::wstring& typeName) const {
    return {.Name = name, .TypeName = typeName.empty() ? DataTypeName(Language, dtInteger) : typeName};
}

void TLWParamWizardFrame::AddParam(const std::wstring& name, const std::wstring& typeName) {
    Insert(int(Params.size()), NewParam(name, typeName));
}

void TLWParamWizardFrame::SelectAndRename(const std::wstring& name) {
    const int row = AllParams().IndexOf(name);
    if (row >= 0) ShowRows(row);
    NameEdit.SetFocus();
    NameEdit.SelectAll();
}

void TLWParamWizardFrame::Delete() {
    const auto rows = ListView.Marked();
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        Params.erase(Params.begin() + *row);
    ShowRows(std::min(rows.front(), int(Params.size()) - 1));
    Happened(OnChange);
}

void TLWParamWizardFrame::MoveTo(int row) {
    auto moved = std::move(Params[size_t(*ListView.ItemIndex)]);
    Params.erase(Params.begin() + ListView.ItemIndex);
    Params.insert(Params.begin() + row, std::move(moved));
    ShowRows(row);
    Happened(OnChange);
}

void TLWParamWizardFrame::Paste() {
    TParamList list(Language);
    PasteParamsFromClipboard(list);
    for (auto& param : list.Items)
        Insert(int(Params.size()), param);
}

// Rules

void TLWParamWizardFrame::Update() {
    const int row = ListView.ItemIndex, last = int(Params.size()) - 1;
    const bool works = Usable(), hasRow = works && row >= 0, hasRows = works && !ListView.Marked().empty();
    const bool inList = ListView.IsFocused();
    AddAction.Enabled = InsertAction.Enabled = FocusListAction.Enabled = works;
    RenameAction.Enabled = DuplicateAction.Enabled = SuggestAction.Enabled = hasRow;
    MoveUpAction.Enabled = hasRow && row > 0;
    MoveDownAction.Enabled = hasRow && row < last;
    DeleteAction.Enabled = hasRows;
    CutAction.Enabled = CopyAction.Enabled = hasRows && inList;
    PasteAction.Enabled = works && inList && CanPasteParams();

    for (TControl* field : std::initializer_list<TControl*>{&ParamSpecCombo, &NameEdit, &TypeEdit})
        field->Enabled = row >= 0;
    DefaultEdit.Enabled = row >= 0 && TParamList(Language).SupportsDefault();
    RenameBox.Enabled = RenameAllowed && !LoadedNames.empty();
    TPanel::Update();
}

// Checks

static int IndexOfUnknownType(const TParamList& list) {
    const auto unknown = std::ranges::find(list.Items, L"var", &TParam::TypeName);
    return unknown == list.Items.end() ? -1 : int(unknown - list.Items.begin());
}

static std::wstring AskForType(const std::wstring& name) {
    return Format(L"The type of %s can't be read in the code: please enter it in place of \"var\"", name);
}

void CheckTypeIsKnown(TTextControl& type, const std::wstring& name) {
    if (*type.Text == L"var") type.Refuse(AskForType(name));
}

void CheckTypesAreKnown(TTextControl& parameters, TSourceLanguageKind language) {
    TParamList list(language);
    try {
        list.Parse(parameters.Text);
    } catch (const EError&) {
        return;   // it was so before
    }
    const int unknown = IndexOfUnknownType(list);
    if (unknown >= 0) parameters.Refuse(AskForType(list.Items[size_t(unknown)].Name));
}

// Empty: there is none.
static std::wstring FaultIn(const TParam& param, TSourceLanguageKind language) {
    const bool isReference = param.Modifier == pmOut || param.Modifier == pmRef || param.Modifier == pmVar;
    if (isReference && !param.DefaultValue.empty())
        return Format(L"Optional parameters cannot have \"%s\" modifier", ParamModifierToText(param.Modifier));
    if (language == lanPascal && param.Modifier == pmNone && param.TypeName.empty())
        return Format(L"%s needs a type: only \"const\", \"var\" and \"out\" can do without", param.Name);
    if (language == lanCSharp && param.TypeName == L"void") return L"Void parameters are not allowed";
    return {};
}

void CheckNewParams(TTextControl& parameters, TSourceLanguageKind language) {
    for (auto& param : TParamList(parameters.Text, language).Items)
        if (const auto fault = FaultIn(param, language); !fault.empty()) parameters.Refuse(fault);
}

void TLWParamWizardFrame::Refuse(int row, TTextControl& field, const std::wstring& why) {
    ShowRows(row);
    field.Refuse(why);
}

void TLWParamWizardFrame::Validate() {
    if (WrittenText() != LoadedAs) CheckParams();
    if (const int row = IndexOfUnknownType(AllParams()); row >= 0)
        Refuse(row, TypeEdit, AskForType(Params[size_t(row)].Param.Name));
    try {
        Renames();
    } catch (const EError& error) {
        RenameBox.Checked = false;
        RenameBox.Refuse(error.Message());
    }
}

void TLWParamWizardFrame::CheckParams() {
    auto& validator = LanguageOfKind(Language).Validator();
    const auto list = AllParams();
    const int count = int(list.Items.size());
    const auto checkCode = [this](int row, TTextControl& field, const std::wstring& code) {
        if (const auto fault = FaultInDeclaration(code, Language); !fault.empty()) Refuse(row, field, fault);
    };
    for (int i = 0; i < count; i++) {
        auto& param = list.Items[size_t(i)];
        const bool isLoaded = std::ranges::count(LoadedNames, param.Name);   // extracted code may need "Result"
        if (!isLoaded && !validator.IsValidName(ckVar, param.Name))
            Refuse(i, NameEdit, Format(L"\"%s\" is not a valid identifier", param.Name));
        const int current = ListView.ItemIndex;   // rather the one that was just renamed than the other one
        if (list.IndexOf(param.Name) < i)
            Refuse(current == list.IndexOf(param.Name) ? current : i, NameEdit,
                   Format(L"Duplicate parameter name %s not allowed", param.Name));
        const bool isOptional = !param.DefaultValue.empty(), isLast = i + 1 == count;
        const bool hasNext = !isLast && list.Items[size_t(i) + 1].Modifier != pmParams;
        if (const auto fault = FaultIn(param, Language); !fault.empty())
            Refuse(i, isOptional ? static_cast<TTextControl&>(ParamSpecCombo) : TypeEdit, fault);
        if (isOptional && hasNext && list.Items[size_t(i) + 1].DefaultValue.empty())
            Refuse(i, DefaultEdit, L"Optional parameters must be last");
        if (param.Modifier == pmParams && !isLast)
            Refuse(i, ParamSpecCombo, L"Single parameters variable must be last in list");
        if (param.Modifier == pmThis && i > 0)
            Refuse(i, ParamSpecCombo, L"\"this\" modifier only allowed for first parameter");
        checkCode(i, TypeEdit, param.TypeName);
        checkCode(i, DefaultEdit, param.DefaultValue);
        // What is typed must be read again as the same parameter.
        const auto text = Params[size_t(i)].Text(Language);
        try {
            if (TParamList(text, Language).Items == std::vector{param}) continue;
        } catch (const EError&) {}
        Refuse(i, param.DefaultValue.empty() ? TypeEdit : DefaultEdit, L"Illegal parameter list:\r\n" + text);
    }
}

TDictionary TLWParamWizardFrame::Renames() const {
    TDictionary renames;
    if (!RenameAllowed || !RenameBox.Checked) return renames;
    auto& language = LanguageOfKind(Language);
    for (auto& row : Params) {
        if (row.Loaded < 0) continue;
        auto& former = LoadedNames[size_t(row.Loaded)];
        auto& name = row.Param.Name;
        if (name == former) continue;
        const bool isTaken = std::ranges::any_of(LoadedNames,
                                                 [&](auto& each) { return language.SameIdentifier(each, name); });
        if (isTaken && !language.SameIdentifier(name, former))
            throw EZERavuvException(L"Cannot handle cyclic renamed parameter names\r\n"
                                    L"Disabled Propagating Renamed Parameter in Code");
        renames.Add(former, name);
    }
    return renames;
}

void TLWParamWizardFrame::SaveHistories() const {
    const int mostParams = 200;
    for (auto& row : Params) {
        RememberVarType(row.Param.Name, row.Param.TypeName, Language);
        RememberTypeName(row.Param.TypeName, Language);
        AddHistoryEntry(row.Text(Language), ParamHistory(Language), mostParams);
    }
}
