#include "options/HostOptions.h"
#include "options/KnownModulesForm.h"
#include "options/pages/Pages.h"
#include "session/MainOptions.h"
#include "shared/settings/Tips.h"

using namespace option_rows;

static void HostVersion(TOptionsForm& page, const TOptionRow& row) {
    page.Add(page.Make<TLabel>(row.Caption + HostOptions().Version()));
}

static constexpr TOptionRow Rows[] = {
    {Group, L"Synchronization (Reparsing)"},
    {Delay,
     L"Modified Refresh Delay:",
     L"ModifiedSyncDelay",
     {50, 10000, 50},
     L"How long you have to stop typing until the explorer shows what you have changed."},
    {Delay,
     L"General Refresh Delay:",
     L"GeneralSyncDelay",
     {50, 2000, 50},
     L"How soon the explorer follows when another file comes to the front."},
    {Group, L"Parsing"},
    {Check,
     L"Persistent Module Information",
     L"PersistentModuleInfo",
     {},
     L"The types of all files that were read are still known the next time you start Visual Studio."},
    {Button<ShowKnownModulesDialog>, L"Edit modules...", L"", {}, L"Which of these files count."},
    {Group, L"Track entity at cursor position"},
    {Check,
     L"Auto Locate Entity in Explorer",
     L"AutoSyncExplorer",
     {},
     L"The explorer selects the type and the member in which you are editing."},
    {Delay, L"Track Interval:", L"EntityTrackInterval", {20, 2000, 20}, L"How soon the explorer follows the cursor."},

    {NextColumn},
    {Group, L"Miscellaneous"},
    {Check,
     L"Scroll to preceding &comment",
     L"ScrollToDoc",
     {},
     L"When you go to a member, the comment above it is seen, too."},
    {Check, L"Show &Tip window at startup", L"TipsAtStartup", {}, L"The explorer shows a tip when it opens."},
    {Check, L"Tip output &Message at startup", L"MessageTip", {}, L"Writes a tip to the output window when it opens."},
    {Check,
     L"Select default Class",
     L"SelectDefaultClass",
     {},
     L"When a file comes to the front, its first class is selected in the explorer."},
    {Text, L"Main menu &caption", L"MainMenuCaption", {}, L"The name of the product's menu in Visual Studio."},
    {HostVersion, L"Visual Studio Client version: "},
    {Group, L"Surround templates"},
    {Number,
     L"Show &recently used templates",
     L"SurroundMRUSize",
     {0, 9},
     L"How many of the templates that you used last are repeated at the top of their menu."},
};

namespace {
class TLWQGeneralOptionsForm : public TOptionsForm {
public:
    explicit TLWQGeneralOptionsForm(TPageControl& owner) : TOptionsForm(owner, {L"General", L"General"}, Rows) {
        Of(L"MainMenuCaption").Visible = HostOptions().IntegrationOptions();
    }

    // Without its caption the menu could not be found again.
    void Leave() override {
        auto& caption = Of<TEdit>(L"MainMenuCaption");
        if (!caption.Visible) return;
        caption.Text = Trim(*caption.Text);
        if (caption.Text->empty()) caption.Refuse(L"Menu caption cannot be empty");
    }

protected:
    std::vector<TPersistent*> Objects() override {
        std::vector<TPersistent*> objects{&MainOptions(), &TipsStore()};
        if (auto* host = HostOptions().IntegrationOptions()) objects.push_back(host);
        return objects;
    }
};
}

void AddGeneralPage(TOptionPages& pages) { pages.Add<TLWQGeneralOptionsForm>(); }
