#include "host/HostPrompts.h"
#include "host/VSClient.h"
#include "ui/MessageDialog.h"
#include <algorithm>

void THostPrompts::ShowError(const std::wstring& text) {
    if (!IsMainThread()) return MainThread().Post([text] { Prompts().ShowError(text); });
    if (!VSClient().IsNull())
        ShowInHost(L"LWQ:: " + text + (text.empty() || text.ends_with(L'.') ? L"" : L"."));
    else if (std::ranges::find(Waiting, text) == Waiting.end())
        Waiting.push_back(text);
}

// Whoever shows errors is the last to catch them: nothing may leave here.
void THostPrompts::ShowInHost(const std::wstring& text) {
    try {
        VSClient().ShowError(text);
    } catch (const std::exception&) {
        Boxes.ShowError(text);
    }
}

static int MessageWithLink(const TQuestion& question, const std::vector<int>& results) {
    TMessageDialog dialog(question.Text, question.Kind, results, {}, question.Caption);
    dialog.SetLink(question.Link);
    dialog.Check.Visible = false;
    return dialog.ShowModal();
}

TAnswer THostPrompts::Ask(const TQuestion& question) {
    if (!question.DontAskAgain && question.Link.empty()) return Boxes.Ask(question);
    static constexpr std::pair<TAnswer, int> buttons[] = {{TAnswer::Ok, mrOk},
                                                          {TAnswer::Yes, mrYes},
                                                          {TAnswer::No, mrNo},
                                                          {TAnswer::Cancel, mrCancel}};
    std::vector<int> results;
    for (auto [answer, result] : buttons)
        if (question.Answers.Has(answer)) results.push_back(result);
    const int chosen = question.Link.empty() ? CondMessageDlg(question.Text, question.Kind, results,
                                                              *question.DontAskAgain, {}, question.Caption)
                                             : MessageWithLink(question, results);
    for (auto [answer, result] : buttons)
        if (result == chosen) return answer;
    return TAnswer::Cancel;
}

void THostPrompts::HostConnected() {
    for (auto& text : std::exchange(Waiting, {}))
        ShowError(text);
}
