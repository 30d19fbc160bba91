#include "dialogs/documentation/DocEdits.h"
#include "dialogs/documentation/DocParser.h"
#include "ui/pictures/ImageLists.h"

static TLWQDocItem& Comment(TDocItem& item) { return static_cast<TLWQDocItem&>(item); }

TDocEdits::TDocEdits(TControl& owner)
    : OneLinerEdit(owner, L"&One liner"), DocMemo(owner, {}),
      CutAction(
          owner, L"Cut", kCtrl | 'X', [this] { Focused().CutToClipboard(); }, CommandPicture(29)),
      CopyAction(
          owner, L"Copy", kCtrl | 'C', [this] { Focused().CopyToClipboard(); }, CommandPicture(30)),
      PasteAction(
          owner, L"Paste", kCtrl | 'V', [this] { Focused().PasteFromClipboard(); }, CommandPicture(31)),
      SelectAllAction(owner, L"Select all", kCtrl | 'A', [this] { Focused().SelectAll(); }),
      UndoAction(
          owner, L"Undo", kCtrl | 'Z', [this] { Focused().Undo(); }, CommandPicture(66)) {
    DocMemo.Rich = true;
    OneLinerEdit.Label->Hint =
        L"@One liner|LWQ optionally distinguishes two separate comments per entity: \r\nDocumentation and One Liner. "
        L"Comment type recognition is based \r\non comment signature. If One Liners are enabled, the One Liner "
        L"\r\nsignature should be different from the documentation signature.";
    UseFont();
}

void TDocEdits::Show(TDocItem* documentation, TDocItem* oneLiner) {
    Documentation = documentation;
    OneLiner = oneLiner;
    DocMemo.Text = documentation ? Comment(*documentation).GetText() : std::wstring();
    OneLinerEdit.Text = oneLiner ? Comment(*oneLiner).GetText() : std::wstring();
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

void TDocEdits::UseFont() {
    auto& options = DocumentationOptions();
    const TFont font = options.DefaultFont ? TFont() : TFont{options.FontName, options.FontSize};
    DocMemo.Font = font;
    OneLinerEdit.Font = font;
    DocMemo.WordWrap = options.WordWrap;
}

// Commands

TTextControl& TDocEdits::Focused() { return OneLinerEdit.IsFocused() ? OneLinerEdit : static_cast<TEdit&>(DocMemo); }

void TDocEdits::Update() {
    auto& edit = Focused();
    const bool isSelected = HasFocus() && edit.Selection->Start != edit.Selection->End, types = edit.Types();
    CopyAction.Enabled = isSelected;
    CutAction.Enabled = isSelected && types;
    PasteAction.Enabled = HasFocus() && types;
    SelectAllAction.Enabled = types;
    UndoAction.Enabled = HasFocus() && types && edit.CanUndo();
}

TMenu TDocEdits::TextMenu() { return {CutAction, CopyAction, PasteAction, SelectAllAction, Line, UndoAction}; }
