#include "shared/text/Dictionary.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Strings.h"
#include "rtl/text/StrUtils.h"
#include <algorithm>

int TDictionary::IndexOf(std::wstring_view name) const {
    auto at = std::find_if(begin(), end(), [&](auto& pair) { return SameText(pair.Name, name); });
    return at == end() ? -1 : int(at - begin());
}

std::wstring TDictionary::Value(std::wstring_view name) const {
    int i = IndexOf(name);
    return i < 0 ? L"" : at(size_t(i)).Value;
}

int TDictionary::ValueAsInt(std::wstring_view name) const { return int(IntegerOf(Value(name))); }

int TDictionary::ValueAsIntDef(std::wstring_view name, int def) const { return IntegerDef(Value(name), def); }

bool TDictionary::ValueAsBoolDef(std::wstring_view name, bool def) const { return TextToBoolDef(Value(name), def); }

void TDictionary::AddIfNotEmpty(std::wstring_view name, std::wstring_view value) {
    if (!value.empty()) Add(name, value);
}

void TDictionary::SetValue(std::wstring_view name, std::wstring_view value) {
    if (int i = IndexOf(name); i >= 0)
        at(size_t(i)).Value = value;
    else
        Add(name, value);
}

void TDictionary::Remove(std::wstring_view name) {
    if (int i = IndexOf(name); i >= 0) erase(begin() + i);
}

std::wstring TDictionary::Text() const {
    std::wstring text;
    for (auto& pair : *this)
        text += pair.Name + L'=' + pair.Value + L"\r\n";
    return text;
}

void TDictionary::SetText(std::wstring_view text) {
    clear();
    for (std::wstring_view line : SplitLines(text))
        if (size_t end = line.find(L'='); end != line.npos) Add(line.substr(0, end), line.substr(end + 1));
}
