#include "refactoring/templates/TypePresetsForm.h"
#include "refactoring/templates/TypeNames.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/DataTypes.h"

TLWTypePresetsForm::TLWTypePresetsForm(TSourceLanguageKind language, const TLines& typeNames)
    : TDialog(L"Types Presets") {
    Name = L"TLWTypePresetsForm";
    Language.Text = Format(L"Language: %s", LanguageDisplayName(language));
    Names.Text = JoinLines(typeNames);
    Count.Chars = 20;   // its number grows
    Names.Lines = 14;
    Names.WordWrap = false;
    Defaults.OnClick = [=, this] { Names.Text = JoinLines(TTypePresetStore::DefaultPresets(language)); };
    Layout = Column(Language, Row(Names, Column(Defaults, Space)), Count);
}

void TLWTypePresetsForm::Update() { Count.Text = Format(L"%d types", TypeNames().size()); }

void TLWTypePresetsForm::Accept() {
    auto names = TypeNames();
    TTypePresetStore::Normalize(names);
    Names.Text = JoinLines(names);
}

bool EditTypePresets(TLines& typeNames, TSourceLanguageKind language) {
    TLWTypePresetsForm form(language, typeNames);
    if (form.ShowModal() != mrOk) return false;
    typeNames = form.TypeNames();
    return true;
}
