#include "controls/TypeNameEdit.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/TypeHistories.h"

const TLines& TTypeNames::GetTypeNames(TSourceLanguageKind language) { return TypeNamesHistory(language); }

TTypeNameEdit::TTypeNameEdit(TControl& owner, std::wstring label, TSourceLanguageKind language, std::wstring wizardHint)
    : TDropDownEdit(owner, std::move(label), std::move(wizardHint)) {
    Cue = L"void";
    SetLanguage(language);
}

void TTypeNameEdit::SetLanguage(TSourceLanguageKind language) {
    Language = language;
    CaseSensitive = LanguageOfKind(language).CaseSensitive;
    TypeNames().Invalidate(language);
}

int TTypeNameEdit::GetDataType() const { return DataTypeOfName(Language, Text); }

void TTypeNameEdit::SetDataType(int index) {
    bool isVoid = index == dtVoid && Language == lanCSharp;
    Text = isVoid ? L"void" : DataTypeName(Language, index);
}

void TTypeNameEdit::AddToHistory() const {
    RememberTypeName(Text, Language);
    TypeNames().Invalidate(Language);
}

std::wstring TTypeNameEdit::Suggestion() {
    if (Suggest) return Suggest();
    return std::wstring(LanguageOfKind(Language).GetClassifier(clClass).DefaultAncestor);
}

std::optional<TEditText> TTypeNameEdit::Complete(const TEditText& text, wchar_t typed) const {
    static const TLines voidAlone{L"void"};
    auto completed = TDropDownEdit::Complete(text, typed);
    bool mayBeVoid = !completed && AllowsVoid && Language == lanCSharp;
    return mayBeVoid ? CompleteTyped(text, typed, voidAlone, true) : completed;
}
