#include "controls/FilterBars.h"
#include "options/pages/Pages.h"
#include "session/history/HistoryOptions.h"

using namespace option_rows;

static constexpr TCodeItems Delegates{ckDelegate, ckFunctionPointer, ckMethodReference};   // one button stands for them
static constexpr TCodeItems Types{ckDelegate, ckEnum,          ckClass,  ckInterface,   ckRecord,
                                  ckObject,   ckDispInterface, ckHelper, ckRecordHelper};
static constexpr TCodeItems Members = TCodeItemFilter::MemberKinds + ckProcedure;

static constexpr TOptionRow Rows[] = {
    {Group, L"Sampling"},
    {Check,
     L"Add method at cursor position to history.",
     L"AddSampledMethods",
     {},
     L"Methods in which you stay for a while can be found in the history."},
    {Number,
     L"&Sampling Threshold (sec.)",
     L"SamplingThreshold",
     {1, 60},
     L"How many seconds you have to stay in a method until it is added."},
    {Group, L"Options"},
    {Number,
     L"&Max. number of Entities in History",
     L"HistoryLimit",
     {10, 1000, 50},
     L"When there are more, the oldest ones go."},
    {Number,
     L"&Days to keep unused Favorites",
     L"ExpirationDays",
     {0, 180, 5},
     L"Favorites of files that you have not opened for so long are forgotten."},
    {Number,
     L"&History Drop Down Count",
     L"DropDownCount",
     {1, 40, 2},
     L"How many entries the menus of the history show."},
    {Check,
     L"Auto &Validate History",
     L"AutoValidate",
     {},
     L"What no longer exists leaves the history before you see it. Changed files may be read again for that."},
    {Group, L"Entities automatically added to History"},
};

namespace {
class TLWQHistoryOptionsForm : public TOptionsForm {
public:
    explicit TLWQHistoryOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"History", L"History"}, Rows), TypesBar(AddBar(L"Types - selected in explorer", Types)),
          MembersBar(AddBar(L"Members - selected in explorer", Members)) {
        Publish(Property(
            L"Filter", [this] { return Filter(); }, [this](TCodeItems kinds) { SetFilter(kinds); }));
    }
    void Update() override { Enable(L"SamplingThreshold", IsChecked(L"AddSampledMethods")); }

protected:
    std::vector<TPersistent*> Objects() override { return {&HistoryOptions()}; }

private:
    TCodeItemFilter& AddBar(const wchar_t* caption, TCodeItems kinds) {
        auto& bar = Make<TCodeItemFilter>(kinds);
        Add(Make<TLabel>(caption));
        Add(bar);
        for (auto& item : bar.Items)   // it says what is kept, not what is shown
            if (item.Action) ReplaceText(item.Action->Hint, L"|Show ", L"|");
        return bar;
    }
    static void ReplaceText(std::wstring& text, std::wstring_view from, std::wstring_view to) {
        if (const size_t at = text.find(from); at != text.npos) text.replace(at, from.size(), to);
    }

    TCodeItems Filter() const {
        const auto kinds = TypesBar.Kinds() + MembersBar.Kinds();
        return kinds.Has(ckDelegate) ? kinds + Delegates : kinds;
    }
    void SetFilter(TCodeItems kinds) const {
        if (kinds * Delegates) kinds = kinds + Delegates;
        TypesBar.SetKinds(kinds * Types);
        MembersBar.SetKinds(kinds * Members);
    }

    TCodeItemFilter &TypesBar, &MembersBar;
};
}

void AddHistoryPage(TOptionPages& pages) { pages.Add<TLWQHistoryOptionsForm>(); }
