#pragma once
#include "options/OptionRows.h"
#include "rtl/settings/Properties.h"
#include "ui/Forms.h"
#include <deque>

// A page of the options dialog. Its table says what is on it; only special rules are code.
class TOptionsForm : public TPage, public TPersistent {
public:
    struct TAbout {
        const wchar_t *Caption, *Name;
        const wchar_t* Group = L"";   // it hangs below this one in the tree: a page of that name, or a mere word
    };
    TOptionsForm(TPageControl& owner, TAbout about, std::span<const TOptionRow> rows = {});
    ~TOptionsForm() override;

    const TAbout About;

    virtual void LoadOptions();    // into the controls
    virtual void Accept() {}       // refuses what can't be applied
    virtual void Leave() {}        // the same, also when the dialog is cancelled
    virtual void ApplyChanges();   // from the controls
    std::vector<TPublished> Published() override { return Properties; }

    template <class T = TControl> T& Of(std::wstring_view option) const {
        return dynamic_cast<T&>(*Known.at(std::wstring(option)));
    }
    bool IsChecked(std::wstring_view option) const { return Of<TCheckBox>(option).Checked; }
    void Enable(std::wstring_view option, bool enabled) const { Of(option).Enabled = enabled; }
    void Hide(std::wstring_view option) const { Of(option).Visible = false; }
    int Chosen(std::wstring_view option) const { return Of<TComboBox>(option).ItemIndex; }

    const auto& Options() const { return Known; }   // by their names, each with its control

    // For those who make the controls
    void NextColumn();
    void BeginGroup(const wchar_t* caption);
    TControl& Here() { return CurrentGroup ? *CurrentGroup : *this; }   // in which the next control stands
    void Add(const TBox&);                                              // to it
    void AddBesideLast(const TBox&);
    template <class T, class... A> T& Make(A&&... arguments) {
        return MakeIn<T>(Here(), std::forward<A>(arguments)...);
    }
    template <class T, class... A> T& MakeIn(TControl& owner, A&&... arguments) {
        auto made = std::make_unique<T>(owner, std::forward<A>(arguments)...);
        auto& control = *made;
        Controls.push_back(std::move(made));
        return control;
    }
    void Know(const TOptionRow&, TControl&);   // by its option, and gives it its hint
    void Publish(TPublished property) { Properties.push_back(std::move(property)); }
    void PublishFlag(const TOptionRow&, TCheckBox&, bool whenChecked);

    TBox Body() const override { return {true, Columns}; }

    // There are many pages, and only one is seen: the others cost nothing.
    TNeed Need() const override;
    void Place(TRect) override;

protected:
    void AddRows(std::span<const TOptionRow>);
    virtual std::vector<TPersistent*> Objects() { return {}; }   // whose options stand here

private:
    struct TFlag {
        const wchar_t* Element;
        TCheckBox& Box;
        bool WhenChecked;
    };
    struct TFlags {
        std::vector<TFlag> Boxes;
        TLines Others;   // elements without a box, which are kept
    };
    TBox& CurrentColumn();
    static std::wstring SetOf(const TFlags&);
    static void ShowSet(TFlags&, std::wstring_view elements);

    std::deque<std::unique_ptr<TControl>> Controls;
    std::map<std::wstring, TControl*, TNoCase> Known;
    std::map<std::wstring, TFlags, TNoCase> Sets;
    std::vector<TPublished> Properties;
    std::vector<TBox> Columns{Column()};
    TControl* CurrentGroup = nullptr;
    mutable TNeed Needed;   // when it was seen last
};

namespace option_rows {
template <void (*Execute)()> void Button(TOptionsForm& page, const TOptionRow& row) {
    auto& button = page.Make<TButton>(row.Caption);
    button.Hint = row.Hint;
    button.OnClick = Execute;
    page.Add(button);
}
}
