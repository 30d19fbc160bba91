#include "refactoring/dialogs/RenameScopeForm.h"
#include "sourcemodel/languages/KindCaptions.h"

TLWQPascalRRScopeForm::TLWQPascalRRScopeForm(TRenameScopeData& data)
    : TDialog(L"RippleRename renamed " + std::wstring(KindCaption(data.MemberKind, lanPascal))),
      Explanation(*this, L"RippleRename replaces all identifiers with Former Name,\r\n"
                         L"not just references to the member. Use only for uncommon names.\r\n"
                         L"Change default scope or disable feature on RippleRename tab."),
      Scope(*this, L"Replace Scope", {L"In methods for &class: " + data.BaseClass, L"In entire &module"}), Data(data) {
    Name = L"TLWQPascalRRScopeForm";
    Ok.Text = L"&Yes";
    Cancel.Text = L"&No";
    Replace.Text = data.FormerName;
    With.Text = data.NewName;
    Replace.ReadOnly = With.ReadOnly = true;
    const bool hasClass = !data.BaseClass.empty();
    Scope.Buttons[0]->Enabled = IncludeProlog.Enabled = hasClass;
    Scope.ItemIndex = data.RenameScope == mrsModule || !hasClass ? 1 : 0;
    PlainText.Checked = data.PlainText;
    IncludeProlog.Checked = data.IncludeProlog;
    OptionsGroup.Layout = Column(PlainText, IncludeProlog);
    Layout = Column(Replace, With, Scope, OptionsGroup, Explanation);
    Focused = &Ok;   // nothing can be typed into the fields
}

void TLWQPascalRRScopeForm::Accept() {
    Data.RenameScope = Scope.ItemIndex == 0 ? mrsClass : mrsModule;
    Data.PlainText = PlainText.Checked;
    Data.IncludeProlog = IncludeProlog.Checked;
}

bool EditRenameScope(TEditable& object) {
    auto& data = static_cast<TRenameScopeData&>(object);
    TLWQPascalRRScopeForm form(data);
    if (form.ShowModal() == mrOk) return true;
    data.RenameScope = mrsNone;
    return false;
}
