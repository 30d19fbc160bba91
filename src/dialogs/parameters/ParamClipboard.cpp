#include "dialogs/parameters/ParamClipboard.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "rtl/text/Strings.h"
#include "rtl/text/TextFile.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/CodeText.h"

static constexpr std::wstring_view LanguageMark = L"//Language=";

static const wchar_t* FormatOf(TSourceLanguageKind language) {
    return language == lanCSharp ? L"LWQ_CSHARP_PARAMETERS" : L"LWQ_PASCAL_PARAMETERS";
}

static std::optional<std::string> FormattedData() {
    for (auto language : {lanPascal, lanCSharp})
        if (auto data = Clipboard().Data(FormatOf(language))) return data;
    return {};
}

void CopyParamsToClipboard(const TParamList& list) {
    const auto text = OneLine(list.GetDeclaration(), list.Language);
    const auto block = JoinLines({std::wstring(LanguageMark).append(LanguageDisplayName(list.Language)), text});
    Clipboard().SetText(text, {{FormatOf(list.Language), ToAnsi(block) + '\0'}});
}

bool CanPasteParams() { return Clipboard().Text() || FormattedData(); }

static std::wstring ParamsIn(const std::string& data, TSourceLanguageKind wanted) {
    const auto lines = SplitLines(FromAnsi(data.substr(0, data.find('\0'))));
    const bool isWhole = lines.size() == 2 && lines[0].starts_with(LanguageMark);
    if (!isWhole) throw EZERavuvException(L"Invalid parameter format");
    const auto language = LanguageKindFromName(lines[0].substr(LanguageMark.size()));
    if (language != wanted)
        throw EZERavuvException(
            Format(L"Cannot convert %s parameters to %s", LanguageDisplayName(language), LanguageDisplayName(wanted)));
    return lines[1];
}

void PasteParamsFromClipboard(TParamList& list) {
    const auto text = Clipboard().Text();
    if (auto data = FormattedData()) {
        const auto params = ParamsIn(*data, list.Language);
        const bool isWhole = text && ToAnsi(*text) == ToAnsi(params);   // the same with all its letters
        return list.Parse(isWhole ? *text : params);
    }
    if (!text) throw EAbort();
    const auto question = Format(L"Paste plain text as %s parameter list?", LanguageDisplayName(list.Language));
    if (Prompts().Ask({question, {TAnswer::Ok, TAnswer::Cancel}}) != TAnswer::Ok) throw EAbort();
    auto params = OneLine(*text, list.Language);
    CheckParamListText(params, list.Language);
    list.Parse(params);
}
