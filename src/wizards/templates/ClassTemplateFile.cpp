#include "wizards/templates/ClassTemplateFile.h"
#include "refactoring/templates/Macros.h"
#include "rtl/text/StrUtils.h"
#include "rtl/text/TextFile.h"
#include "wizards/templates/TemplateParamsForm.h"

static TDictionary DeclaredMacros(const TLines& lines) {
    static constexpr std::wstring_view mark = L"DEFINEMACRO:";
    TDictionary declared;
    for (std::wstring_view line : lines) {
        const size_t at = line.find(mark);
        std::wstring name, description;
        if (at == line.npos || !SplitNameValue(line.substr(at + mark.size()), name, description)) continue;
        if (description.empty())
            declared.Remove(name);   // a later line takes the declaration back
        else
            declared.SetValue(name, description);
    }
    return declared;
}

TLines ExpandTemplateFile(const std::wstring& fileName, const TDictionary& macros) {
    const auto text = TTextFile::Load(fileName).Text;
    auto values = DeclaredMacros(SplitLines(text));
    if (!values.empty() && !AskTemplateParams(values)) throw EAbort();
    for (auto& [name, value] : macros)
        if (!value.empty() && !values.Contains(name)) values.Add(name, value);
    return SplitLines(ExpandMacros(text, values, TUnknownMacros::Vanish));
}
