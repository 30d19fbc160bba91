#include "shared/spelling/SpellingDictionary.h"
#include "rtl/system/Errors.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Utf8.h"
#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <hunspell/hunspell.hxx>
#include <map>

// It opens its files with this. The user's folder may have any name.
void myopen(std::ifstream& stream, const char* path, std::ios_base::openmode mode) {
    stream.open(TPath(Wide(path)), mode);
}

static TPath RulesBeside(TPath words) { return words.replace_extension(L".aff"); }

// What reads the files believes them. It makes as many places for words as the first line says: too few, and each word is
// looked for among thousands; billions, and the host has no memory left.
static std::string LoadWords(const TPath& file) {
    const int64_t mostBytes = 32 << 20;   // the largest languages need half of it
    for (auto& each : {file, RulesBeside(file)})
        if (const auto times = TimesOf(each); !times || times->Size > mostBytes)
            throw EError(L"This is no dictionary: " + each.wstring());
    auto bytes = LoadBytes(file);
    const std::string_view mark = "\xEF\xBB\xBF";
    if (bytes.starts_with(mark)) bytes.erase(0, mark.size());
    const size_t places = strtoul(bytes.c_str(), nullptr, 10);
    const size_t lines = size_t(std::ranges::count(bytes, '\n'));
    const size_t leastPlaces = 1000, mostInOne = 100;
    const bool isCounted = places && places < size_t(mostBytes) && lines / (places + leastPlaces) < mostInOne;
    if (!isCounted) throw EError(L"This is no dictionary: " + file.wstring());
    return bytes;
}

// Latin with all its accents, or a block of 256 characters
static int ScriptOf(wchar_t c) {
    const wchar_t endOfLatin = 0x250, moreLatin = 0x1E00;
    const int block = c & 0xFF00;
    return c < endOfLatin || block == moreLatin ? 0 : block;
}

// That of most letters. Behind a word may stand flags.
static int MainScript(const std::wstring& words) {
    std::map<int, int> letters;
    for (size_t at = 0; at < words.size(); at = words.find(L'\n', at)) {
        for (at++; at < words.size() && words[at] > L' ' && words[at] != L'/'; at++)
            if (IsIdentStart(words[at])) letters[ScriptOf(words[at])]++;
    }
    return letters.empty() ? 0 : std::ranges::max_element(letters, {}, [](auto& each) { return each.second; })->first;
}

static std::unique_ptr<Hunspell> Open(const TPath& words) {
    return std::make_unique<Hunspell>(Utf8(RulesBeside(words).wstring()).c_str(), Utf8(words.wstring()).c_str());
}

TSpellingDictionary::TSpellingDictionary(const TPath& words) : TSpellingDictionary(words, LoadWords(words)) {}
TSpellingDictionary::TSpellingDictionary(const TPath& words, std::string_view bytes)
    : File(words), Words(Open(words)), Bytes(Words->get_dict_encoding()), Script(MainScript(Bytes.Text(bytes))) {}
TSpellingDictionary::~TSpellingDictionary() = default;

bool TSpellingDictionary::Exists(const TPath& words) { return FileExists(words) && FileExists(RulesBeside(words)); }

bool TSpellingDictionary::Covers(std::wstring_view word) const {
    return std::ranges::all_of(word, [this](wchar_t c) { return !IsIdentStart(c) || ScriptOf(c) == Script; });
}

bool TSpellingDictionary::Knows(std::wstring_view word) const {
    const auto bytes = Bytes.Bytes(word);
    return bytes ? Words->spell(*bytes) : Unwritable.contains(word);
}

TLines TSpellingDictionary::Similar(std::wstring_view word) const {
    const size_t longest = 40;   // each letter more can double the time
    TLines similar;
    if (const auto bytes = Bytes.Bytes(word); bytes && word.size() <= longest)
        for (auto& found : Words->suggest(*bytes))
            similar.push_back(Bytes.Text(found));
    return similar;
}

void TSpellingDictionary::Add(const std::wstring& word) {
    if (const auto bytes = Bytes.Bytes(word))
        Words->add(*bytes);
    else
        Unwritable.insert(word);
}
