#include "options/pages/Pages.h"
#include "rtl/text/Format.h"
#include "shared/files/VersionRes.h"
#include "shared/Maker.h"
#include "ui/toolbars/Panels.h"
#include <ctime>

// Never before the product was made, whatever the clock says.
static int ThisYear() {
    const auto now = std::chrono::system_clock::to_time_t(Clock().Now());
    const int firstYear = 2003;
    return std::max(firstYear, 1900 + std::localtime(&now)->tm_year);
}

static std::wstring VersionForMails() {
    try {
        const auto version = TVersionRes(Folders().ThisModule()).File;
        return Format(L"LWQ %d.%d%d build %d", version.Major, version.Minor, version.Release, version.Build);
    } catch (const ENoVersionResource&) {
        return L"LWQ - no version info";
    }
}

namespace {
class TLWQAboutForm : public TOptionsForm {
public:
    explicit TLWQAboutForm(TPageControl& owner) : TOptionsForm(owner, {L"About", L"About"}) {
        Title.Font = {.Points = 14, .Bold = true};
        Home.OnClick = [] { OpenProductWebPage(); };
        Mail.OnClick = [] { MailLoomwright(); };
        Add(Column(Title, Version, Home, Mail, Notice));
    }

private:
    static void MailLoomwright() {
        const auto mail = Format(L"mailto:%s?subject=Loomwright Source Atlas information (%s)", InfoAddress,
                                 VersionForMails());
        if (!Programs().Open(mail))
            throw EZERavuvException(
                L"Unable to use default \"mailto:\" command.\r\nUse your mail program to reach Loomwright Tools");
    }

    TLabel Title{*this, ProductTitle()};
    TLabel Version{*this, ProductVersionText()};
    TLinkLabel Home{*this, HomePage}, Mail{*this, InfoAddress};
    TLabel Notice{*this, Format(L"Copyright 2003-%d Loomwright Tools. All rights reserved.", ThisYear())};
};
}

void AddAboutPage(TOptionPages& pages) { pages.Add<TLWQAboutForm>(); }
