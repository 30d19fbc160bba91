#include "dialogs/documentation/DocEdits.h"
#include "controls/spelling/SpellingForm.h"
#include "controls/spelling/SpellingOptionsForm.h"
#include "dialogs/documentation/DocParser.h"

static TLWQDocItem& Comment(TDocItem& item) { return static_cast<TLWQDocItem&>(item); }

TDocEdits::TDocEdits(TControl& owner, std::function<TDocMacros()> describe)
    : OneLinerEdit(owner, L"&One liner"), DocMemo(owner, {}),
      CutAction(
          owner, L"Cut", kCtrl | 'X', [this] { Focused().CutToClipboard(); }, TPicture::Cut),
      CopyAction(
          owner, L"Copy", kCtrl | 'C', [this] { Focused().CopyToClipboard(); }, TPicture::Copy),
      PasteAction(
          owner, L"Paste", kCtrl | 'V', [this] { Focused().PasteFromClipboard(); }, TPicture::Paste),
      SelectAllAction(owner, L"Select all", kCtrl | 'A', [this] { Focused().SelectAll(); }),
      UndoAction(
          owner, L"Undo", kCtrl | 'Z', [this] { Focused().Undo(); }, TPicture::Undo),
      DefaultTemplateAction(
          owner, L"Default template", 0, [this] { Insert(Describe().DefaultTemplate()); }, TPicture::ParameterWizard),
      ParamListAction(
          owner, L"Parameter List", 0, [this] { Insert(L"system.Parameter_List"); }, TPicture::ChangeParameters),
      MenuToolsAction(
          owner, L"Tools", 0, [this] { Insert({}, CaretOnScreen(DocMemo)); }, TPicture::Surround),
      SpellCheckAction(
          owner, L"Check Spelling", 0, [this] { CheckSpelling(); }, TPicture::CheckSpelling),
      SpellingOptionsAction(owner, L"Spelling Options...", 0, ShowSpellingOptions),
      ToolsAction(
          owner, L"Surround with Template", 0, [this] { Insert({}, BelowButton()); }, TPicture::Surround),
      Describe(std::move(describe)) {
    const std::pair<TAction*, const wchar_t*> names[] = {
        {&CutAction, L"CutAction"},
        {&CopyAction, L"CopyAction"},
        {&PasteAction, L"PasteAction"},
        {&SelectAllAction, L"SelectAllAction"},
        {&UndoAction, L"UndoAction"},
        {&DefaultTemplateAction, L"DefaultTemplateAction"},
        {&ParamListAction, L"ParamListAction"},
        {&ToolsAction, L"ToolsAction"},
        {&MenuToolsAction, L"MenuToolsAction"},
        {&SpellCheckAction, L"SpellCheckAction"},
        {&SpellingOptionsAction, L"SpellingOptionsAction"},
    };
    for (auto& [action, name] : names)
        action->Name = name;
    DocMemo.OnCheck = [this] { CheckSpelling(); };
    DocMemo.OnOptions = ShowSpellingOptions;
    OneLinerEdit.Label->Hint =
        L"@One liner|LWQ optionally distinguishes two separate comments per entity: \r\nDocumentation and One Liner. "
        L"Comment type recognition is based \r\non comment signature. If One Liners are enabled, the One Liner "
        L"\r\nsignature should be different from the documentation signature.";
    UseFont();
}

// The caret stays where somebody types: after saving, he goes on.
static void SetText(TEdit& edit, const std::wstring& text) {
    if (text != *edit.Text) {
        const bool types = edit.IsFocused() && edit.Form().HasFocus;
        const auto caret = types ? edit.CaretPos() : TTextPos();
        edit.Text = text;
        edit.SetCaretPos(caret);
    }
    edit.Modified = false;
}

void TDocEdits::Show(TDocItem* documentation, TDocItem* oneLiner) {
    Documentation = documentation;
    OneLiner = oneLiner;
    SetText(DocMemo, documentation ? Comment(*documentation).GetText() : std::wstring());
    SetText(OneLinerEdit, oneLiner ? Comment(*oneLiner).GetText() : std::wstring());
    DocMemo.ReadOnly = !documentation;
    OneLinerEdit.ReadOnly = !oneLiner;
}

void TDocEdits::Check() {
    auto check = [](TTextControl& edit, const TDocItem* item) {
        if (!item || !edit.Modified) return;
        edit.SetFocus();
        static_cast<const TLWQDocItem*>(item)->CheckText(*edit.Text);
    };
    check(OneLinerEdit, OneLiner);
    check(DocMemo, Documentation);
}

void TDocEdits::Store() {
    if (Documentation && DocMemo.Modified) Comment(*Documentation).SetText(*DocMemo.Text);
    if (OneLiner && OneLinerEdit.Modified) Comment(*OneLiner).SetText(*OneLinerEdit.Text);
}

// The set of characters stands behind the name, as in the system's own list of fonts: "Arial,161".
static TFont ChosenFont() {
    auto& options = DocumentationOptions();
    const int anySet = 1;
    std::wstring face = options.FontName;
    if (options.FontCharSet != anySet) face += L"," + std::to_wstring(*options.FontCharSet);
    return {face, options.FontSize};
}

void TDocEdits::UseFont(const TFont& usual) {
    auto& options = DocumentationOptions();
    const TFont font = options.DefaultFont ? usual : ChosenFont();
    DocMemo.Font = font;
    OneLinerEdit.Font = font;
    if (DocMemo.WordWrap == *options.WordWrap) return;
    DocMemo.WordWrap = options.WordWrap;
    if (!DocMemo.Window) return;
    DocMemo.ReleaseWindows();   // an edit wraps as it was made
    DocMemo.Parent()->Changed(TAspect::Children);
}

// Commands

TTextControl& TDocEdits::Focused() {
    return OneLinerEdit.IsFocused() ? OneLinerEdit : static_cast<TTextControl&>(DocMemo);
}

TMenu TDocEdits::TextMenu(const TMenu& ofWindow) {
    TMenu menu{
        DefaultTemplateAction, ParamListAction, MenuToolsAction, Line, SpellCheckAction, Line, CutAction, CopyAction,
        PasteAction,           SelectAllAction};
    menu.insert(menu.end(), ofWindow.begin(), ofWindow.end());
    menu.insert(menu.end(), {UndoAction, Line, SpellingOptionsAction});
    return menu;
}

void TDocEdits::Update() {
    auto& edit = Focused();
    const bool isSelected = HasFocus() && edit.Selection->Start != edit.Selection->End, types = edit.Types();
    CopyAction.Enabled = isSelected;
    CutAction.Enabled = isSelected && types;
    PasteAction.Enabled = HasFocus() && types;
    SelectAllAction.Enabled = types;
    UndoAction.Enabled = HasFocus() && types && edit.CanUndo();
    for (auto* action : {&DefaultTemplateAction, &ParamListAction, &MenuToolsAction, &ToolsAction, &SpellCheckAction})
        action->Enabled = DocMemo.Types();
}

void TDocEdits::CheckSpelling() {
    std::vector<TTextControl*> edits{&DocMemo};
    if (OneLinerEdit.Usable() && OneLinerEdit.Types()) edits.insert(edits.begin(), &OneLinerEdit);
    ::CheckSpelling(edits);
}

void TDocEdits::Insert(const std::wstring& name, std::optional<TScreenPoint> point) {
    InsertDocTemplate(DocMemo, Describe(), name, point);
}

TScreenPoint TDocEdits::BelowButton() const {
    const auto below = Desktop->Below(*Bar);
    return {below.X + Bar->PlaceOf(ToolsAction).Left, below.Y};
}
