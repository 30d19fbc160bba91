#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/system/Geometry.h"
#include "shared/text/Dictionary.h"

// What is kept of a form from one run of the host to the next.
struct TFormState {
    std::optional<TRect> Bounds;   // without a size when the form's is fixed; none: it was never shown
    int Dpi = 0;                   // of the screen that this size was for; 0: nobody knows
    TDictionary Custom;            // settings of the form's own
};

// The states of all forms, by a name that is usually that of the form's class.
class TFormStateStore {
public:
    // Where the form goes now; nothing: it stays where it is, because no place is stored or that place is no longer
    // on a screen. WorkAreas are those of all screens, which have this resolution.
    std::optional<TRect> RestoreForm(const std::wstring& name, const TRect& form, bool sizeable,
                                     const std::vector<TRect>& workAreas, int dpi = 96) const;
    void SaveForm(const std::wstring& name, const TRect& form, bool sizeable, int dpi = 96);

    TDictionary& CustomState(const std::wstring& name);
    void RestoreProperties(const std::wstring& name, TPersistent& form, const TLines& properties) const;
    void SaveProperties(const std::wstring& name, TPersistent& form, const TLines& properties);

    // Each section of the store is a state.
    void LoadFromStore(const TStore&);
    void SaveToStore(TStore&) const;

private:
    std::map<std::wstring, TFormState, TNoCase> States;
};
TFormStateStore& FormStateStore();
