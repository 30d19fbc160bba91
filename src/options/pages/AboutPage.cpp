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
// Source as the explorer sees it: entities with what stands in them. The version stands beside it.
class TProductPicture : public TPaintedControl {
public:
    using TPaintedControl::TPaintedControl;
    TNeed Need() const override { return {Desktop->Scaled(360), Desktop->Scaled(88), true}; }
    std::wstring Reading() const override { return Version; }
    void Paint(TCanvas& canvas) const override {
        static constexpr TColor light = 0x3D6FA8, dark = 0x12284A, white = 0xFFFFFF;
        static constexpr struct {
            int Depth, Length;
            TColor Color;
        } entities[] = {{0, 64, 0xF2B84B}, {1, 46, 0x8FD3A8}, {2, 58, 0xA9C7E8}, {2, 34, 0xA9C7E8}, {1, 52, 0x8FD3A8}};
        const auto scaled = [](int size) { return Desktop->Scaled(size); };
        canvas.Gradient({0, 0, Area.Width, Area.Height}, light, dark);
        int top = scaled(14);
        for (auto& entity : entities) {
            const int left = scaled(16 + 14 * entity.Depth);
            canvas.Fill({left, top, scaled(8), scaled(8)}, entity.Color);
            canvas.Fill({left + scaled(13), top + scaled(2), scaled(entity.Length), scaled(4)}, white);
            top += scaled(13);
        }
        canvas.Text({scaled(150), 0, Area.Width - scaled(160), Area.Height}, Version, {.Bold = true}, white);
    }

private:
    const std::wstring Version = ProductVersionText();
};

class TLWQAboutForm : public TOptionsForm {
public:
    explicit TLWQAboutForm(TPageControl& owner) : TOptionsForm(owner, {L"About", L"About"}) {
        Title.Font = {.Points = 14, .Bold = true};
        Home.OnClick = [] { OpenProductWebPage(); };
        Mail.OnClick = [] { MailLoomwright(); };
        Add(Column(Title, Picture, Home, Mail, Notice));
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
    TProductPicture Picture{*this};
    TLinkLabel Home{*this, HomePage}, Mail{*this, InfoAddress};
    TLabel Notice{*this, Format(L"Copyright 2003-%d Loomwright Tools. All rights reserved.", ThisYear())};
};
}

void AddAboutPage(TOptionPages& pages) { pages.Add<TLWQAboutForm>(); }
