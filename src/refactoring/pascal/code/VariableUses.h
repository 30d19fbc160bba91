#pragma once
#include "rtl/text/Strings.h"
#include "shared/text/TextPlaces.h"
#include <map>

class TSourceLanguage;

// What code can do to the variables that it names: the sharpest of these holds.
enum TVariableUse : uint8_t {
    vuRead,
    vuPassed,    // a call gets it, and may change it
    vuFilled,    // a field or element of it changes
    vuAssigned   // it is another value afterwards, also when it is an object
};

class TVariableUses {
public:
    TVariableUses(const std::wstring& code, const TSourceLanguage&);   // Delphi or Chrome
    TVariableUse operator[](const std::wstring& name) const {
        const auto found = Uses.find(name);
        return found == Uses.end() ? vuRead : found->second;
    }
    struct TCall {
        std::wstring Object;   // whose method runs: "Box.Place" of "Box.Place.Offset(2, 3)"
        bool IsStatement;      // which is there for what it changes
    };
    std::vector<TCall> Calls;
    struct TArgument {
        std::wstring Variable;
        bool IsPart;           // only a field or element of it
        bool IsCast;           // "PByte(P)", if that is no call
        std::wstring Callee;   // "Box.Place.Offset"
        size_t Index;          // among the arguments
        bool IsLast;
        TTextRange Range;   // in the code
    };
    std::vector<TArgument> Arguments;
    bool RunsMethodOf(const std::wstring& name) const;   // or of one of its parts
    void Add(const std::wstring& name, TVariableUse use) { Uses[name] = std::max(Uses[name], use); }

private:
    std::map<std::wstring, TVariableUse, TNoCase> Uses;
};
