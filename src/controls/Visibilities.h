#pragma once
#include "sourcemodel/languages/Languages.h"
#include "ui/controls/Controls.h"

constexpr TVisibilities AllVisibilities{scDefault,   scStrictPrivate, scPrivate,   scStrictProtected,
                                        scProtected, scPublic,        scPublished, scAutomated};

// The visibilities that a picker offers, in the order of its entries and in the words of a language.
class TOfferedVisibilities {
public:
    explicit TOfferedVisibilities(std::function<void()> onLanguageChange);
    bool SetLanguage(TSourceLanguage&);   // false: it had that one
    void SetTracking(bool tracks) { Tracker->Enabled = Tracks = tracks; }
    TLines Offer(TVisibilities allowed);       // and returns their texts
    int IndexOf(TVisibility) const;            // or of the nearest one; -1: there is none
    TVisibility operator[](int index) const;   // scDefault: no such entry

private:
    void Track();
    std::function<void()> OnLanguageChange;
    TSourceLanguage* Language = &Chrome();
    std::vector<TVisibility> Offered;
    bool Tracks = true;
    std::optional<TSourceLanguage::TObserver> Tracker;
};

// Buttons for all visibilities of a language, of which some may be disabled.
class TVisibilitySelector : public TRadioGroup {
public:
    explicit TVisibilitySelector(TControl& owner, std::wstring text = L"Visibility");
    TVisibility GetVisibility() const { return Offered[ItemIndex]; }   // scDefault: none is chosen
    void SetVisibility(TVisibility);                                   // or the nearest one, even a disabled one
    void SetLanguage(TSourceLanguage&);
    void EnableVisibilities(TVisibilities);

private:
    void UpdateItems();
    TVisibilities Allowed = AllVisibilities;
    TOfferedVisibilities Offered{[this] { UpdateItems(); }};
};

// A list of those visibilities of a language that are allowed.
class TVisibilityCombo : public TComboBox {
public:
    // "other" is an entry before them, such as "unchanged"; it counts as scDefault.
    TVisibilityCombo(TControl& owner, std::wstring label, const std::wstring& other = {});
    TVisibility GetVisibility() const { return Offered[ItemIndex - int(Others.size())]; }
    void SetVisibility(TVisibility);   // or the nearest allowed one
    void SetLanguage(TSourceLanguage&);
    void SetEnabledVisibilities(TVisibilities);
    void SetTrackLanguageChanges(bool tracks) { Offered.SetTracking(tracks); }

private:
    void UpdateItems();
    const TLines Others;
    TVisibilities Allowed = AllVisibilities;
    TOfferedVisibilities Offered{[this] { UpdateItems(); }};
};
