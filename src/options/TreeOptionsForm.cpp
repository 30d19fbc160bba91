#include "options/TreeOptionsForm.h"
#include "options/pages/Pages.h"
#include "rtl/text/Format.h"
#include "session/DocumentationOptions.h"
#include "session/TopModuleTracker.h"
#include "shared/files/FileUtil.h"
#include "shared/Maker.h"

static std::wstring LastPage;   // that was open when the user pressed OK

// Where a screen is low the tree scrolls, or the buttons would stand below the screen.
static int LinesOf(const TTreeView& tree) {
    const int all = 30, fewest = 18, besides = 6;   // besides it are the title and the buttons
    int lines = all;
    for (auto& area : Desktop->WorkAreas())
        lines = std::min(lines, area.Height / tree.RowHeight() - besides);
    return std::max(lines, fewest);
}

TTreeOptionsForm::TTreeOptionsForm(TSave save)
    : TForm(ProductTitle() + L" properties"), Save(std::move(save)), OptionPages(MakeOptionPages(Pages)) {
    Name = L"TTreeOptionsForm";
    SharedMnemonics = L"PST";   // on some pages two captions have them, and Alt goes from one to the other
    Pages.HasTabs = false;
    for (auto* page : Pages.Pages)
        page->HasTab = false;   // else its window would offer to scroll them
    Tree.Chars = 30;
    Tree.Lines = LinesOf(Tree);
    Tree.OnChange = [this] { Pages.PageIndex = Tree.Selected->Item; };
    Apply.OnClick = [this] {
        Accept();
        CheckPages(&TOptionsForm::Leave);
        ApplyAll();
    };
    OnCloseQuery = [this] { CheckPages(&TOptionsForm::Leave); };
    BuildTree();

    const auto folder = ExtractFilePath(Folders().ThisModule());
    for (auto& [caption, file] :
         {std::pair(L"User Manual", L"lwqmanual.pdf"), std::pair(L"Features Jumpstart", L"lwq_featurestart.htm"),
          std::pair(L"Jumpstart", L"lwqvsjumpstart.html")})
        if (FileExists(TPath(folder + file))) AddLink(caption, folder + file);
    AddLink(L"Feature Request", DiscussionPage);

    TBox buttons = Row();
    for (auto& link : Links)
        buttons.Add(*link);
    for (auto& box : {Space, TBox(Ok), TBox(Cancel), TBox(Apply)})
        buttons.Add(box);
    Layout = Column(Row(Tree, Pages), buttons);
}
TTreeOptionsForm::~TTreeOptionsForm() = default;

// Tree

// A group that is named like a page is that page's own node.
TTreeNode& TTreeOptionsForm::NodeOf(TTreeNode& parent, const std::wstring& name) {
    for (auto& node : parent.Nodes)
        if (SameText(node.Key, name)) return node;
    auto page = std::ranges::find_if(OptionPages, [&](auto& one) { return SameText(one->About.Name, name); });
    const bool isWord = page == OptionPages.end();
    auto& node = parent.Add(isWord ? name : *(*page)->Text);
    node.Key = name;
    node.Item = isWord ? 0 : int(std::ranges::find(Pages.Pages, page->get()) - Pages.Pages.begin());
    node.Expanded = true;
    return node;
}

void TTreeOptionsForm::BuildTree() {
    for (auto& page : OptionPages) {
        const std::wstring group = page->About.Group;
        NodeOf(group.empty() ? Tree.Root : NodeOf(Tree.Root, group), page->About.Name);
    }
    Tree.Changed(TAspect::Items);
    Show(*OptionPages.front());
}

const TOptionsForm* TTreeOptionsForm::Page() const { return dynamic_cast<TOptionsForm*>(Pages.Page()); }

void TTreeOptionsForm::Show(const TOptionsForm& page) {
    const std::wstring group = page.About.Group;
    Tree.Selected = &NodeOf(group.empty() ? Tree.Root : NodeOf(Tree.Root, group), page.About.Name);
    Pages.PageIndex = Tree.Selected->Item;
}

static std::wstring WithoutBlanks(std::wstring_view text) {
    std::wstring visible(text);
    std::erase_if(visible, [](wchar_t c) { return c <= ' '; });
    return visible;
}

void TTreeOptionsForm::ShowPage(std::wstring_view name) {
    for (auto& page : OptionPages)
        if (SameText(WithoutBlanks(page->About.Name), WithoutBlanks(name))) return Show(*page);
}

// Options

void TTreeOptionsForm::LoadOptions() {
    for (auto& page : OptionPages)
        page->LoadOptions();
}

// The user sees the page and the field that are wrong.
void TTreeOptionsForm::CheckPages(void (TOptionsForm::*check)()) {
    for (auto& page : OptionPages) {
        try {
            ((*page).*check)();
        } catch (...) {
            Show(*page);
            if (Focused) Focused->SetFocus();
            throw;
        }
    }
}

void TTreeOptionsForm::Accept() { CheckPages(&TOptionsForm::Accept); }

// One page that fails costs no other, and observers hear of all changes at once.
void TTreeOptionsForm::ApplyAll() {
    TLines lost;
    auto apply = [&] {
        for (auto& page : OptionPages) {
            try {
                page->ApplyChanges();
            } catch (const std::exception& error) {
                lost.push_back(page->Text + L": " + Wide(error.what()));
            }
        }
    };
    MainOptions().Update([&] { DocumentationOptions().Update(apply); });
    for (auto& group : Save())
        lost.push_back(group);
    TopModuleTracker().Attach();   // the front file may be one that is read now
    if (!lost.empty()) Prompts().ShowError(L"Some settings could not be kept.\r\n\r\n" + JoinStrings(lost, L"\r\n"));
}

void TTreeOptionsForm::AddLink(const std::wstring& caption, const std::wstring& target) {
    auto& link = *Links.emplace_back(std::make_unique<TLinkLabel>(*this, caption));
    link.Hint = L"Go to: " + target;
    link.OnClick = [target] {
        if (!Programs().Open(target))
            throw EZERavuvException(
                Format(L"Unable to open \"%s\"\r\n\r\nThis is usually caused by a missing file, \r\n"
                       L"an unavailable internet connection\r\nor the application required to "
                       L"open the document is not found.",
                       target));
    };
}

bool ShowOptionsDialog(const std::wstring& page, TTreeOptionsForm::TSave save) {
    TTreeOptionsForm form(std::move(save));
    {
        TBusy busy;
        form.LoadOptions();
        form.ShowPage(LastPage);
        form.ShowPage(page);
    }
    if (form.ShowModal() != mrOk) return false;
    form.ApplyAll();
    LastPage = form.Page() ? form.Page()->About.Name : L"";
    return true;
}
