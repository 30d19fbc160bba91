#pragma once
#include "shared/EngineDefs.h"
#include "shared/text/Dictionary.h"
#include "ui/controls/Buttons.h"
#include <optional>

// Lists settings of its dialog that the user has named and kept: a click applies them again, as if he had made each choice.
class TPresetsButton : public TButton {
public:
    TPresetsButton(TControl& owner, std::wstring dialogType);   // by which the presets file knows the dialog

    std::function<TDictionary()> Current;
    std::function<void(const TDictionary&)> Apply;

private:
    TMenu Presets() const;
    void Create() const;
    const std::wstring DialogType;
};

// A visibility as presets name it. Nothing: there is no such.
std::optional<TVisibility> VisibilityNamed(std::wstring_view word);
