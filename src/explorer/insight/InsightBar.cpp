/*
 * Shows the attributes of the selected entities in a toolbar and turns what the user enters into
 * changes of their source. A provider gives the selection, TakeSelection condenses it into Shown,
 * and the fields, buttons, menus and frames are filled from there. In the other direction, Prepare
 * brings the selection up to date before the user works with the bar, and Apply runs a change only
 * if the entities are still those shown. OnDone tells the owner that the bar has finished with the
 * keys. The navigation part changes no source and only moves the editor.
 */
#include "explorer/insight/InsightBar.h"
#include "commands/ToolServices.h"
#include "engine/editor/ItemLists.h"
#include "engine/editor/ModuleEditor.h"
#include "engine/editor/TemplateCommands.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "session/EntityTracker.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/CodeText.h"

TInsightBar::TInsightBar(TControl& owner, const IEntityInsightProvider& provider)
    : TToolBar(owner, {}), Source(&provider) {
    NamePanel.Layout = Column(EntityName);
    TypePanel.Layout = Column(Type);
    EntityName.Chars = Type.Chars = 1;   // their panels know better
    EntityName.DropDownCount = 32;
    SetItems(MakeItems());

    EntityName.Hint = L"@Rename|Rename selected entities.\r\nPress Enter to commit changes.";
    EntityName.Cue = L"name...";
    EntityName.OnCommit = [this] { Rename(); };
    EntityName.OnEnter = [this] {
        Prepare();
        EntityName.SelectAll();
    };
    EntityName.OnExit = [this] { ShowName(); };
    EntityName.OnDropDown = [this] { FillNavigation(); };
    EntityName.OnChange = [this] { Navigate(); };
    EntityName.OnChosen = [this] {   // what he types next belongs into the entity's source, not into its name
        EntityName.Modified = false;
        OnDone();
    };

    Type.Hint = L"@(Return) Type|Change (return) type for selected entities.\r\nPress Enter to commit changes.";
    Type.Cue = L"(return) type...";
    Type.AllowsVoid = true;
    Type.Children().back()->Hint = L"@void|Set type name void";   // the button that suggests a type
    Type.Suggest = [] { return std::wstring(L"void"); };
    Type.OnCommit = Type.OnWizard = Type.OnAccept = [this] { ChangeType(); };
    Type.OnEnter = [this] { Prepare(); };
    Type.OnExit = [this] { ShowType(); };
}

TMenu TInsightBar::MakeItems() {
    SelectionSource.Name = L"ProviderType";
    EntityType.Name = L"EntityType";
    NameAction.Name = L"NameBtn";
    TypeAction.Name = L"TypeNameBtn";
    Parameters.Name = L"Params";
    Parameters.Picture = TPicture::ChangeParameters;
    TMenu items;
    items.emplace_back(SelectionSource);
    items.emplace_back(EntityType);
    items.push_back(Line);
    items.emplace_back(NamePanel, &NameAction);
    items.push_back(AddChoices(L"Visibility", L"Change visibility", &TEntityInsight::Visibility));
    items.emplace_back(TypePanel, &TypeAction);
    items.emplace_back(Parameters);
    items.push_back(AddChoices(L"Binding", L"Change binding", &TEntityInsight::Binding));
    items.push_back(AddChoices(L"CallConvention", L"Change calling convention", &TEntityInsight::CallConvention));
    items.push_back(AddChoices(L"FieldKind", L"Change field type", &TEntityInsight::FieldKind));
    items.push_back(AddSwitch(L"NewModifier", L"Toggle new", &TEntityInsight::New));
    items.push_back(AddSwitch(L"UnsafeModifier", L"Toggle unsafe", &TEntityInsight::Unsafe));
    // This and the OnOpen below go to the item added last, so they have to follow their own
    // push_back directly.
    items.back().Hidden = true;
    items.push_back(AddChoices(L"AddCodeSnippet", L"Add code snippet", &TEntityInsight::Snippet));
    // Replaces the OnOpen that AddChoices has set, since the snippets are read when the menu opens
    // and not from Shown.
    items.back().OnOpen = [this](TMenu& menu) { FillSnippets(menu); };
    return items;
}

TItem TInsightBar::AddChoices(const wchar_t* name, const wchar_t* caption,
                              TInsightAttribute TEntityInsight::*attribute) {
    // The empty event marks a button that only opens a menu; ShowButtons tells it from a switch by
    // OnExecute and never checks it.
    auto& button = Buttons.emplace_back(*this, caption, TEvent<>(), attribute);
    button.Action.Name = name;
    TItem item(button.Action);
    // The attribute is kept as a member pointer and read on opening, so the menu shows the choices
    // of the present selection.
    item.OnOpen = [this, attribute](TMenu& menu) {
        const auto& value = Shown.*attribute;
        for (auto& choice : value.Choices) {
            const bool isNew = !choice.Checked || !value.Uniform;   // else Undo Last would have nothing to give back
            auto& entry = menu.emplace_back(choice.Caption, [this, isNew, apply = choice.Apply] {
                if (isNew) Apply(apply);
            });
            entry.Action->Picture = choice.Picture;
            entry.Action->Checked = choice.Checked;
            entry.Action->IsRadio = true;
        }
    };
    return item;
}

TItem TInsightBar::AddSwitch(const wchar_t* name, const wchar_t* caption,
                             TInsightAttribute TEntityInsight::*attribute) {
    const auto turnOver = [this, attribute] {
        // A copy, so that the change survives if Shown is replaced while Apply runs. A switch has
        // its change in the first choice, from which ShowButtons also takes the checked state.
        const auto apply = (Shown.*attribute).Choices.front().Apply;
        Apply(apply);
    };
    auto& button = Buttons.emplace_back(*this, caption, turnOver, attribute);
    button.Action.Name = name;
    return button.Action;
}

// The user may have changed his snippets meanwhile.
void TInsightBar::FillSnippets(TMenu& menu) {
    auto* type = CodeSnippets(Shown.Language).FindSnippetType(MethodSnippets);
    // Without a snippet type for this language the menu stays empty.
    if (!type) return;
    for (auto& name : type->GetSnippetNames())
        if (!SameText(name, L"Default method body"))
            menu.emplace_back(name, [this, name] {
                Apply([&](auto& editor, auto& items) { editor.ApplyMethodSnippet(items, name); });
            });
    menu.push_back(Line);
    menu.emplace_back(L"Edit implementation snippets...", [type] { type->Edit(); });
}

// What is shown

void TInsightBar::SetProvider(const IEntityInsightProvider& provider) {
    // Has to come before the assignment. Another provider clears the flag, so that TakeSelection
    // reads the entities again even if both providers have the same selection.
    IsUpToDate &= Source == &provider;
    Source = &provider;
    ShowSelection();
}

void TInsightBar::ShowSelection() {
    // Measured before the buttons change, because the form is arranged again only if their total
    // length has become another.
    const int length = FullLength();
    ShowFields(!TakeSelection());
    ShowSource();
    TToolBar::Update();
    if (FullLength() != length) Form().Rearrange();
}

// Returns whether the entities are others than before, not whether anything was read again. After
// a parse the same entities may have new attributes; then Shown is replaced and the result is
// still false, which lets ShowFields keep what is being typed.
bool TInsightBar::TakeSelection() {
    auto items = Source->Selection();
    if (IsUpToDate && items == Selected) return false;
    Selected = std::move(items);
    IsUpToDate = true;
    const auto former = std::exchange(Shown, TEntityInsight(Selected));
    // The designer can only take the permission away. Asking for the first item relies on
    // CanRename being false when nothing is selected.
    if (Shown.CanRename) Shown.CanRename = FrontModule().Designer().WhyItKeepsItsName(*Selected.front()).empty();
    ShowButtons();
    return former.Entities != Shown.Entities;
}

void TInsightBar::MarkStale() { EntityName.Fore = Type.Fore = Color(TShade::Grey); }

void TInsightBar::FitType(int width) {
    // What the other items leave over for the type field. With a width of 900, a full length of
    // 700 and a type panel of 200, the room is 400; the panel's present width cancels out, so
    // setting it doesn't alter the next result.
    const int room = width - FullLength() + TypePanel.Need().Width;
    if (room == std::exchange(TypeRoom, room)) return;
    const int least = 75;
    // The room is in pixels and the width in units of 96 dpi: 400 pixels at 192 dpi give 200. The
    // clamp needs Most to be at least 75.
    TypePanel.Width = std::clamp(room * 96 / Desktop->Dpi, least, TypePanel.Most);
}

// What the user is typing stays, as long as it is about the same entities.
void TInsightBar::ShowFields(bool sameEntities) {
    const auto isTyping = [=, this](const TTextControl& field) {
        return sameEntities && Form().HasFocus && field.IsFocused() && field.Modified;
    };
    if (!sameEntities) Type.SetLanguage(Shown.Language);
    if (!isTyping(EntityName)) ShowName();
    if (!isTyping(Type)) ShowType();
}

void TInsightBar::ShowName() {
    const bool edits = EntityName.IsFocused() && Form().HasFocus;
    // While it is edited the field holds the bare name, because Rename compares the text with
    // Shown.Name. Otherwise it shows the qualified one.
    EntityName.Text = edits ? Shown.Name : Shown.QualifiedName;
    EntityName.ReadOnly = !Shown.CanRename;
    // Takes back the grey of MarkStale.
    EntityName.Fore = -1;
    EntityName.Modified = false;
}

void TInsightBar::ShowType() {
    static constexpr TColor different = 0xA6CAF0;   // among the entities
    Type.Enabled = Shown.HasType;
    Type.Text = Shown.Type;
    Type.Back = Shown.SameType ? -1 : different;
    Type.Fore = -1;
    Type.Modified = false;
}

void TInsightBar::ShowButtons() {
    for (auto& [action, attribute] : Buttons) {
        auto& value = Shown.*attribute;
        action.Visible = value.Visible;
        action.Enabled = value.Enabled;
        action.Picture = value.Picture;
        action.Hint = value.Hint;
        // Only a switch has OnExecute, and its first choice says whether it is on.
        action.Checked = action.OnExecute && !value.Choices.empty() && value.Choices.front().Checked;
    }
    Parameters.Visible = Parameters.Enabled = Shown.HasParameters;
    EntityType.Enabled = !Shown.Entities.empty();
    EntityType.Picture = Shown.KindPicture;
    EntityType.Hint = L"@Entity declaration|" + Shown.Summary;
}

void TInsightBar::ShowSource() {
    SelectionSource.Visible = MainOptions().IsEntityInsightHidden();
    SelectionSource.Picture = Source->IsEditor() ? TPicture::AtCursor : TPicture::Explorer;
    SelectionSource.Hint = Format(L"@Selection source|Entity Insight is linked to %s.",
                                  Source->IsEditor() ? L"entity at editor cursor position"
                                                     : L"(multiple) selection in Explorer Members view");
}

// What differs among the entities has a frame.
void TInsightBar::Paint(TCanvas& canvas) const {
    TToolBar::Paint(canvas);
    const auto frame = [&](const TAction& action) {
        const auto r = PlaceOf(action);
        // An action without a place in the bar has no width and gets no frame. The frame lies one
        // pixel inside: a button 22 wide gets one of 20.
        if (r.Width) canvas.Outline({r.Left + 1, r.Top + 1, r.Width - 2, r.Height - 2}, Color(TShade::Grey));
    };
    for (auto& [action, attribute] : Buttons)
        if (!(Shown.*attribute).Uniform) frame(action);
    if (!Shown.SameParameters) frame(Parameters);
}

// What the user changes

void TInsightBar::Prepare() {
    ExplorerWindow().TakeName();
    Source->Prepare();
    ShowSelection();
}

void TInsightBar::Press(TPoint at, TKey held) {
    // Before the press is handled, so that the menu or switch it reaches works on the current
    // selection.
    Prepare();
    TToolBar::Press(at, held);
}

void TInsightBar::Enter() {
    Prepare();
    TToolBar::Enter();
}

// The module may have to be parsed first, and then there are new entities. They must be those that the user has seen.
void TInsightBar::Apply(const TInsightChange& change) {
    // Copied before Prepare, which may lead to a new Shown. The comparison below would otherwise
    // be between the new entities and themselves.
    const auto seen = Shown.Entities;
    if (seen.empty()) return;
    Source->Prepare();
    const auto items = Source->Selection();
    // Throws before anything has been changed. The change then gets the items just fetched, since
    // those in Selected may belong to an earlier parse.
    if (TEntityInsight(items).Entities != seen)
        throw EZERavuvException(L"Entities to be modified out of sync with current selection");
    change(FrontModule().GetEntityInsightEditor(), items);
}

template <class T> bool TInsightBar::TField<T>::Key(TKey key) {
    if (key == kEnter) {
        const bool isTaken = T::Key(key);   // what an open list offers; who chose it there has committed it
        if (!isTaken || this->Modified) OnCommit();
        return true;
    }
    if (T::Key(key)) return true;
    if (key != kEscape) return false;
    // Has to be cleared before ShowSelection, or ShowFields would take the text for one still
    // being typed and leave it there.
    this->Modified = false;
    Bar.ShowSelection();
    Bar.LeaveField();
    // Escape counts as used only if there is somewhere to return to.
    return bool(Bar.OnDone);
}

// Nothing has changed.
void TInsightBar::LeaveField() {
    OnDone();
    ShowName();   // with its class again, if the focus has gone
}

void TInsightBar::Rename() {
    // The former name is copied, since Shown may be replaced during Apply while the change still
    // needs it.
    const std::wstring name = Trim(*EntityName.Text), former = Shown.Name;
    if (!Shown.CanRename || name == former) return LeaveField();
    Apply([&](auto&, auto& items) {
        items.front()->ValidateRename(former, name);
        FrontModule().GetModuleEditor().RenameEntity(*items.front(), former, name);
    });
    // Not reached if the name is refused by an exception, so the field isn't marked as finished
    // and OnDone isn't called.
    EntityName.Modified = false;
    OnDone();
}

// A Pascal routine without a result has no type; "void" only says so.
void TInsightBar::ChangeType() {
    std::wstring type = Trim(*Type.Text);
    // The same text is no change only if the entities share that type. If they differ, entering it
    // gives the type to all of them.
    if (!Shown.HasType || (type == Shown.Type && Shown.SameType)) return LeaveField();
    if (Shown.Language != lanCSharp && SameText(type, L"void")) type.clear();
    // Both checks come before Apply, so a text that is no type leaves the source as it was. The
    // history takes only types that went through.
    if (const auto fault = FaultInDeclaration(type, Shown.Language); !fault.empty()) throw EZERavuvException(fault);
    if (!LanguageOfKind(Shown.Language).Validator().IsDataType(type))
        throw EZERavuvException(Format(L"\"%s\" is not a type", type));
    Apply([&](auto& editor, auto& items) { editor.ChangeType(items, type); });
    Type.AddToHistory();
    Type.Modified = false;
    OnDone();
}

void TInsightBar::EditParameters() {
    TParamWizardData data(Shown.Parameters, Shown.Language);
    data.Mode = {};   // it begins with none of them
    // Cancelling changes nothing and only gives the keys back. Otherwise Apply checks after the
    // dialog that the entities are still the same.
    if (!data.Edit()) return OnDone();
    Apply([&](auto&, auto& items) { ChangeParameters(FrontModule().GetModuleEditor(), items, data); });
    OnDone();
}

void TInsightBar::NextField() {
    TControl* const fields[] = {&EntityName, &Type};
    // From the buttons, or from a control that is not in the list, the search begins at the name.
    // From the name it goes on to the type, and from the type it ends in OnDone. Fields that can't
    // be used are passed over, so with a disabled type Tab leaves the bar after the name.
    const auto now = Form().KeyBar ? std::end(fields) : std::ranges::find(fields, Form().Focused);
    const auto from = now == std::end(fields) ? std::begin(fields) : now + 1;
    const auto next = std::find_if(from, std::end(fields), [](auto* field) { return field->Usable(); });
    if (next == std::end(fields)) return OnDone();
    (*next)->Enter();
}

// Going to entities

void TInsightBar::FillNavigation() {
    auto items = Source->NavigationItems();
    // A declaration and its body both become the body here. Sorting puts such equal pointers side
    // by side, which std::unique needs to remove them.
    for (auto*& item : items)
        if (auto* routine = dynamic_cast<TProcItem*>(item)) item = &routine->ImplOrSelf();
    std::erase_if(items, [](auto* item) { return item->LineNr < 0; });
    SortByPosition(items);
    items.erase(std::unique(items.begin(), items.end()), items.end());
    TLines names;
    NavigationLines.clear();
    for (auto* item : items) {
        names.push_back(item->Name);
        // Runs parallel to the names, so that Navigate can use the index of the chosen item for
        // both.
        NavigationLines.push_back(item->GetFirstLine());
    }
    // Kept and put back, so that filling the list doesn't cost the user the text in the field.
    const std::wstring text = EntityName.Text;
    EntityName.Items = names;
    EntityName.Text = text;
}

void TInsightBar::Navigate() {
    const int index = EntityName.ItemIndex;
    if (index < 0 || size_t(index) >= NavigationLines.size()) return;   // the user is typing
    const int line = NavigationLines[size_t(index)];
    FrontModule().EditorInterface().SetScrollPos(std::max(0, line - 2), {line, 0});
}

void TInsightBar::GoToEntity() {
    Source->Prepare();
    const auto items = Source->Selection();
    if (items.empty()) return;
    auto* routine = dynamic_cast<TProcItem*>(items.front());
    // A routine is shown at its body if it has one, otherwise at its declaration.
    auto& item = routine ? routine->ImplOrSelf() : *items.front();
    // The view begins at the item's first line, while the caret goes to LineNr. ItemStartPos
    // counts from 1, so 5 becomes column 4, and 0 stays at 0.
    FrontModule().EditorInterface().SetScrollPos(item.GetFirstLine(),
                                                 {item.LineNr, std::max(0, item.ItemStartPos - 1)});
}
