#include "ui/MessageDialog.h"
#include "rtl/system/Services.h"
#include <algorithm>

static const wchar_t* const Captions[] = {L"",     L"OK",  L"Cancel", L"&Abort",     L"&Retry",     L"&Ignore",
                                          L"&Yes", L"&No", L"&All",   L"N&o to All", L"Yes to &All"};
static const wchar_t* const Titles[] = {L"Warning", L"Error", L"Information", L"Confirm"};

TMessageDialog::TMessageDialog(const std::wstring& message, TMsgDlgType type, const std::vector<int>& results,
                               const std::wstring& checkCaption, const std::wstring& caption)
    : TForm(caption.empty() ? Titles[type] : caption), Icon(*this, type), Message(*this, message),
      Check(*this, checkCaption.empty() ? L"Don't ask me again" : checkCaption) {
    const int longest = 70;
    if (message.size() > longest) Message.Chars = longest;
    TBox buttons = Row(Check, Space);
    bool cancels = std::count(results.begin(), results.end(), mrCancel);
    for (int result : results) {
        auto& button = *Buttons.emplace_back(std::make_unique<TButton>(*this, Captions[result], result));
        button.IsDefault = result == results[0];
        button.IsCancel = (result == mrNo && !cancels) || results.size() == 1;   // Escape always leaves it
        buttons.Add(button);
    }
    Link.Visible = false;
    Layout = Column(Row(Icon, Column(Message, Link)), buttons);
    Focused = Buttons[0].get();
}

void TMessageDialog::SetLink(const std::wstring& address) {
    Link.Text = address;
    Link.Visible = true;
    Link.OnClick = [address] { Programs().Open(address); };
}

int CondMessageDlg(const std::wstring& message, TMsgDlgType type, const std::vector<int>& results, bool& checked,
                   const std::wstring& checkCaption, const std::wstring& caption) {
    TMessageDialog dialog(message, type, results, checkCaption, caption);
    dialog.Check.Checked = checked;
    int result = dialog.ShowModal();
    checked = dialog.Check.Checked;
    return result;
}
