#pragma once
#include "options/OptionsForm.h"

// The options dialog: the pages hang in a tree.
class TTreeOptionsForm : public TForm {
public:
    // Saves all settings, and tells which ones could not be kept.
    using TSave = std::function<TLines()>;
    explicit TTreeOptionsForm(TSave save);
    ~TTreeOptionsForm();

    void LoadOptions();
    void ShowPage(std::wstring_view name);   // whatever its case and blanks; an unknown one changes nothing
    void ApplyAll();
    void Accept() override;

    const TSave Save;
    TTreeView Tree{*this};
    TPageControl Pages{*this};
    TButton Ok{*this, L"OK", mrOk}, Cancel{*this, L"Cancel", mrCancel}, Apply{*this, L"Apply"};
    TPage Nothing{Pages, L""};   // is seen while the tree shows a mere word
    std::vector<std::unique_ptr<TOptionsForm>> OptionPages;
    const TOptionsForm* Page() const;   // null: nothing

private:
    void BuildTree();
    TTreeNode& NodeOf(TTreeNode& parent, const std::wstring& name);
    void Show(const TOptionsForm&);
    void AddLink(const std::wstring& caption, const std::wstring& target);
    void CheckPages(void (TOptionsForm::*check)());

    std::vector<std::unique_ptr<TLinkLabel>> Links;
};

// True: closed with OK.
bool ShowOptionsDialog(const std::wstring& page, TTreeOptionsForm::TSave save);
