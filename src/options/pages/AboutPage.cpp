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
// Source as a map: blocks of code, and the streets between them. What the product is called stands beside it.
class TProductPicture : public TPaintedControl {
public:
    using TPaintedControl::TPaintedControl;
    TNeed Need() const override { return {TitleWidth() + Desktop->Scaled(200), Desktop->Scaled(124), true}; }
    std::wstring Reading() const override { return Title + L"\r\n" + Version; }
    void Paint(TCanvas& canvas) const override {
        const int left = Desktop->Scaled(22), middle = Area.Height / 2;
        canvas.Gradient({0, 0, Area.Width, Area.Height}, 0x2F5F96, 0x0F2138);
        PaintMap(canvas, 2 * left + TitleWidth());
        canvas.Text({left, 0, TitleWidth(), middle + Desktop->Scaled(14)}, Title, TitleFont, 0xFFFFFF);
        canvas.Text({left, middle, TitleWidth(), Desktop->Scaled(40)}, Version, {.Points = 9}, 0xC9D8EA);
    }

private:
    int TitleWidth() const { return Desktop->Measure(Title, TitleFont).Width; }

    static TColor GroundOf(int column, int block) {
        static constexpr TColor amber = 0xF2B84B, green = 0x8FD3A8, blue = 0xA9C7E8, usual = 0x24486F;
        if (column == 1 && block == 3) return blue;
        if (column == 3 && block == 1) return amber;
        if (column == 5 && block == 0) return green;
        return Mix(0xFFFFFF, usual, 10 + (7 * column + 5 * block) % 14);
    }

    void PaintMap(TCanvas& canvas, int left) const {
        static constexpr struct {
            int Width, Split;   // where its upper half is divided, in percent; the lower one the other way round
        } columns[] = {{46, 34}, {30, 60}, {58, 26}, {40, 46}, {26, 70}, {52, 38}, {36, 22}, {44, 54}};
        const int street = Desktop->Scaled(4), margin = Desktop->Scaled(10), half = Area.Height / 2 - margin;
        for (int column = 0; left < Area.Width; column++) {
            const auto [points, split] = columns[size_t(column) % std::size(columns)];
            const int width = Desktop->Scaled(points);
            const int edges[] = {0, half * split / 100, half, half + half * (100 - split) / 100, 2 * half};
            for (int block = 0; block < 4; block++)
                PaintBlock(canvas, {left, margin + edges[block], width, edges[block + 1] - edges[block] - street},
                           GroundOf(column, block));
            left += width + street;
        }
    }

    static void PaintBlock(TCanvas& canvas, TRect r, TColor ground) {
        static constexpr int lengths[] = {90, 60, 80, 45};   // of the lines, in percent
        const int step = Desktop->Scaled(6);
        canvas.Fill(r, ground);
        for (int line = 0; (line + 2) * step <= r.Height; line++)
            canvas.Fill({r.Left + step, r.Top + (line + 1) * step, (r.Width - 2 * step) * lengths[line % 4] / 100,
                         Desktop->Scaled(2)},
                        Mix(ReadableOn(ground), ground, 45));
    }

    const std::wstring Title = ProductTitle(), Version = ProductVersionText();
    const TFont TitleFont{.Points = 18};
};

class TLWQAboutForm : public TOptionsForm {
public:
    explicit TLWQAboutForm(TPageControl& owner) : TOptionsForm(owner, {L"About", L"About"}) {
        Home.OnClick = [] { OpenProductWebPage(); };
        Mail.OnClick = [] { MailLoomwright(); };
        Add(Column(Picture, Home, Mail, Notice));
    }

private:
    static void MailLoomwright() {
        const auto mail = Format(L"mailto:%s?subject=Loomwright Source Atlas information (%s)", InfoAddress,
                                 VersionForMails());
        if (!Programs().Open(mail))
            throw EZERavuvException(
                L"Unable to use default \"mailto:\" command.\r\nUse your mail program to reach Loomwright Tools");
    }

    TProductPicture Picture{*this};
    TLinkLabel Home{*this, HomePage}, Mail{*this, InfoAddress};
    TLabel Notice{*this, Format(L"Copyright 2003-%d Loomwright Tools. All rights reserved.", ThisYear())};
};
}

void AddAboutPage(TOptionPages& pages) { pages.Add<TLWQAboutForm>(); }
