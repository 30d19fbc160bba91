#pragma once
#include "rtl/text/Text.h"
#include <vector>

struct TNameValue {
    std::wstring Name, Value;
    bool operator==(const TNameValue&) const = default;
};

// Names with their values, in the order in which they came: the attributes of an XML element, the fields of a preset.
// Names are compared without case. Adding checks nothing; a name found twice has its first value.
class TDictionary : public std::vector<TNameValue> {
public:
    using std::vector<TNameValue>::vector;

    int IndexOf(std::wstring_view name) const;   // -1: not there
    bool Contains(std::wstring_view name) const { return IndexOf(name) >= 0; }
    std::wstring Value(std::wstring_view name) const;   // empty: not there
    int ValueAsInt(std::wstring_view name) const;       // raises EConvertError
    int ValueAsIntDef(std::wstring_view name, int def) const;
    bool ValueAsBoolDef(std::wstring_view name, bool def) const;

    void Add(std::wstring_view name, std::wstring_view value) { push_back({std::wstring(name), std::wstring(value)}); }
    void AddIfNotEmpty(std::wstring_view name, std::wstring_view value);
    void AddBool(std::wstring_view name, bool value) { Add(name, value ? L"True" : L"False"); }
    void AddInt(std::wstring_view name, int value) { Add(name, std::to_wstring(value)); }
    void SetValue(std::wstring_view name, std::wstring_view value);
    void Remove(std::wstring_view name);

    std::wstring Text() const;   // a line name=value for each
    void SetText(std::wstring_view);
};
