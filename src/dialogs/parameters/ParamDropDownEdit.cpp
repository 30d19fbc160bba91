#include "dialogs/parameters/ParamDropDownEdit.h"
#include "shared/settings/InputHistories.h"
#include "sourcemodel/services/DataTypes.h"

TLines& ParamHistory(TSourceLanguageKind language) {
    return HistoryManager().GetHistory(std::wstring(LanguageDisplayName(language)) + L"Parameters");
}

static std::optional<TParam> ParamIn(const std::wstring& declaration, TSourceLanguageKind language) {
    try {
        const TParamList list(declaration, language);
        if (!list.Items.empty()) return list.Items[0];
    } catch (const EError&) {}   // the history is a file that anybody can edit
    return {};
}

TParamDropDownEdit::TParamDropDownEdit(TControl& owner, std::wstring label)
    : TDropDownEdit(owner, std::move(label), L"") {
    Completes = false;
    ByName = false;
    SetWizardButton(false);
}

void TParamDropDownEdit::SetLanguage(TSourceLanguageKind language) {
    Language = language;
    CaseSensitive = language == lanCSharp;
}

const TLines& TParamDropDownEdit::Names() {
    KnownNames.clear();
    Declarations.clear();
    for (auto& declaration : ParamHistory(Language)) {
        const auto param = ParamIn(declaration, Language);
        if (!param) continue;
        KnownNames.push_back(param->Name);
        Declarations.push_back(declaration);
    }
    return KnownNames;
}

void TParamDropDownEdit::AcceptText(const std::wstring& declaration) {
    CloseDropDown();
    if (const auto param = ParamIn(declaration, Language)) Happened([&] { OnChosen(*param); });
}
