#include "sourcemodel/parsers/PascalWords.h"
#include "rtl/Text.h"
#include <algorithm>
#include <array>

namespace {
struct TEntry {
    std::wstring_view Text;
    TPascalWord Word;
};
constexpr TEntry Words[] = {
    {L"abstract", pwAbstract},
    {L"asm", pwAsm},
    {L"assembly", pwAssembly},
    {L"begin", pwBegin},
    {L"case", pwCase},
    {L"class", pwClass},
    {L"const", pwConst},
    {L"constructor", pwConstructor},
    {L"delegate", pwDelegate},
    {L"destructor", pwDestructor},
    {L"dispinterface", pwDispInterface},
    {L"end", pwEnd},
    {L"ensure", pwEnsure},
    {L"enum", pwEnum},
    {L"event", pwEvent},
    {L"finalization", pwFinalization},
    {L"finalizer", pwFinalizer},
    {L"flags", pwFlags},
    {L"function", pwFunction},
    {L"implementation", pwImplementation},
    {L"initialization", pwInitialization},
    {L"interface", pwInterface},
    {L"invariants", pwInvariants},
    {L"label", pwLabel},
    {L"method", pwMethod},
    {L"object", pwObject},
    {L"operator", pwOperator},
    {L"packed", pwPacked},
    {L"partial", pwPartial},
    {L"private", pwPrivate},
    {L"procedure", pwProcedure},
    {L"property", pwProperty},
    {L"protected", pwProtected},
    {L"public", pwPublic},
    {L"published", pwPublished},
    {L"record", pwRecord},
    {L"require", pwRequire},
    {L"resourcestring", pwResourceString},
    {L"sealed", pwSealed},
    {L"static", pwStatic},
    {L"strict", pwStrict},
    {L"threadvar", pwThreadVar},
    {L"try", pwTry},
    {L"type", pwType},
    {L"unsafe", pwUnsafe},
    {L"uses", pwUses},
    {L"var", pwVar},
};
static_assert(std::ranges::is_sorted(Words, {}, &TEntry::Text));

// Where the words with each first letter begin.
constexpr auto FirstWords = [] {
    std::array<uint8_t, 27> first{};
    for (auto& entry : Words) first[entry.Text[0] - 'a' + 1]++;
    for (int i = 1; i < 27; i++) first[i] += first[i - 1];
    return first;
}();
}

TPascalWord PascalWordOf(std::wstring_view word) {
    if (word.size() < 3) return pwNone;
    unsigned letter = unsigned(word[0] | 0x20) - 'a';
    if (letter >= 26) return pwNone;
    for (int i = FirstWords[letter]; i < FirstWords[letter + 1]; i++)
        if (SameText(Words[i].Text, word)) return Words[i].Word;
    return pwNone;
}
