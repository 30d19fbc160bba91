#include "options/MailProgram.h"
#include "options/pages/Pages.h"
#include "rtl/system/DateText.h"
#include "rtl/text/Format.h"
#include "shared/Maker.h"
#include "shared/settings/UsageLog.h"

namespace {
class TLWQUsageReportForm : public TOptionsForm {
public:
    explicit TLWQUsageReportForm(TPageControl& owner) : TOptionsForm(owner, {L"Usage report", L"UsageReport"}) {
        using enum TListView::TAlign;
        static const std::vector<TListView::TColumn> columns{{L"Operation", 40},
                                                             {L"Total", 12, Right},
                                                             {L"Generic", 12, Right},
                                                             {L"Pascal", 12, Right},
                                                             {L"C#", 12, Right}};
        List = &Make<TListView>(columns);
        List->Lines = 20;
        List->OwnerSorts = true;
        List->SortBy = 2;
        List->OnColumnClick = [this] { Fill(); };
        Reset.Hint = L"Counts from 0 again.";
        Reset.OnClick = [this] {
            UsageLogger().RestartCounting();
            Fill();
        };
        Send.Hint = L"@Send Usage Report|How often commands are used helps to improve them. The mail holds just what "
                    L"you see here, "
                    L"and is shown before it is sent. Neither your address nor your name is kept with it.";
        Send.OnClick = SendReport;
        Add(Row(Since, Space, Reset, Send));
        Add(*List);
    }

    void LoadOptions() override { Fill(); }

private:
    // The most used ones first
    void Fill() {
        std::vector<TListView::TRow> rows;
        for (auto& entry : UsageLogger().Entries()) {
            TListView::TRow row{entry.Category + L"::" + entry.Caption, std::to_wstring(entry.Total())};
            for (int counter : entry.Counters)
                row.push_back(std::to_wstring(counter));
            rows.push_back(std::move(row));
        }
        const auto column = size_t(abs(List->SortBy)) - 1;
        const bool backwards = List->SortBy < 0;
        std::ranges::stable_sort(rows, [=](auto& a, auto& b) {
            int order = column ? IntegerDef(b[column], 0) - IntegerDef(a[column], 0) : 0;
            if (!order) order = CompareText(a[0], b[0]);
            return backwards ? order > 0 : order < 0;
        });
        List->Rows = std::move(rows);
        Since.Text = L"Last reset on " + ShortDate(UsageLogger().StartDate());
    }

    static void SendReport() {
        if (Prompts().Ask({L"Send usage data by email to Loomwright Tools?", {TAnswer::Ok, TAnswer::Cancel}}) !=
            TAnswer::Ok)
            return;
        const size_t longest = 255;
        const auto subject = ProductTitle() + L" " + ProductVersionText() + L" usage data";
        if (!MailProgram().Send({subject.substr(0, longest), SupportAddress, UsageLogger().GetReportText()}))
            throw EZERavuvException(
                Format(L"Your mail program can't be reached. The report was not sent to %s.", SupportAddress));
    }

    TLabel Since{*this, L""};
    TButton Reset{*this, L"Reset"}, Send{*this, L"Send..."};
    TListView* List;
};
}

void AddUsagePage(TOptionPages& pages) { pages.Add<TLWQUsageReportForm>(); }
