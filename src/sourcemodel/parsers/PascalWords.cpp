#include "sourcemodel/parsers/PascalWords.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Text.h"
#include <algorithm>
#include <array>
#include <utility>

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

// A place of its own for each word, so that a word of a source is compared with one of them at most.
constexpr unsigned PlaceOf(std::wstring_view word) {
    auto letter = [](wchar_t c) { return unsigned(c | 0x20); };
    return (15 * letter(word[0]) + 16 * letter(word[2]) + 4 * letter(word.back()) + unsigned(word.size())) % 128;
}

constexpr auto Places = [] {
    std::array<TEntry, 128> places{};
    for (auto& entry : Words) {
        auto& place = places[PlaceOf(entry.Text)];
        if (place.Word) throw "two words share a place: take other factors";
        place = entry;
    }
    return places;
}();
}

TPascalWord PascalWordOf(std::wstring_view word) {
    if (word.size() < 3) return pwNone;
    const TEntry& entry = Places[PlaceOf(word)];
    return SameText(entry.Text, word) ? entry.Word : pwNone;
}

std::vector<std::wstring_view> FirstWords(std::wstring_view comment) {
    std::vector<std::wstring_view> words;
    for (size_t at = 0, end; at < comment.size() && words.size() < 3; at = end) {
        for (end = at; end < comment.size() && IsIdentChar(comment[end]);)
            end++;
        if (end > at) words.push_back(comment.substr(at, end - at));
        const bool isGeneric = end > at && end < comment.size() && comment[end] == '<';
        end = isGeneric ? std::min(comment.find('>', end), comment.size() - 1) + 1 : end + 1;
    }
    return words;
}

bool IsSectionHeadline(std::wstring_view comment) {
    static constexpr std::pair<std::wstring_view, std::wstring_view> headlines[] = {
        {L"Private", L"declarations"},   {L"Protected", L"declarations"},  {L"Public", L"declarations"},
        {L"Published", L"declarations"}, {L"Private", L"Deklarationen"},   {L"Protected", L"Deklarationen"},
        {L"Public", L"Deklarationen"},   {L"Published", L"Deklarationen"}, {L"Déclarations", L"privées"},
        {L"Déclarations", L"protégées"}, {L"Déclarations", L"publiques"},  {L"Déclarations", L"publiées"}};
    const auto words = FirstWords(comment);
    return words.size() == 2 && std::ranges::any_of(headlines, [&](auto& each) {
               return SameText(words[0], each.first) && SameText(words[1], each.second);
           });
}
