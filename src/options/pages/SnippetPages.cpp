#include "options/pages/Pages.h"
#include "options/SnippetForms.h"

static constexpr TOptionRow Rows[] = {
    {option_rows::Explain, L"Changes are immediate and cannot be undone"},
};

namespace {
// Nothing is applied here: the user has changed the snippets themselves.
class TSnippetsPage : public TOptionsForm {
public:
    TSnippetsPage(TPageControl& owner, TAbout about, TSourceLanguageKind language) : TOptionsForm(owner, about, Rows) {
        auto& frame = Make<TLWCodeSnippetsFrame>();
        frame.ShowStore(language);
        Add(frame);
    }
};

class TPascalCodeSnippetsForm : public TSnippetsPage {
public:
    explicit TPascalCodeSnippetsForm(TPageControl& owner)
        : TSnippetsPage(owner, {L"Code Snippets", L"PascalCode Snippets", L"Pascal"}, lanPascal) {}
};

class TCSharpCodeSnippetsForm : public TSnippetsPage {
public:
    explicit TCSharpCodeSnippetsForm(TPageControl& owner)
        : TSnippetsPage(owner, {L"Code Snippets", L"C#Code Snippets", L"C#"}, lanCSharp) {}
};
}

void AddSnippetPages(TOptionPages& pages) {
    pages.Add<TPascalCodeSnippetsForm>();
    pages.Add<TCSharpCodeSnippetsForm>();
}
