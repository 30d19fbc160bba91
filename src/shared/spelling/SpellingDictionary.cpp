#include "shared/spelling/SpellingDictionary.h"
#include "rtl/text/Utf8.h"
#include <fstream>
#include <hunspell/hunspell.hxx>

// It opens its files with this. The user's folder may have any name.
void myopen(std::ifstream& stream, const char* path, std::ios_base::openmode mode) {
    stream.open(TPath(Wide(path)), mode);
}

static TPath RulesBeside(TPath words) { return words.replace_extension(L".aff"); }

TSpellingDictionary::TSpellingDictionary(const TPath& words)
    : Words(std::make_unique<Hunspell>(Utf8(RulesBeside(words).wstring()).c_str(), Utf8(words.wstring()).c_str())) {}
TSpellingDictionary::~TSpellingDictionary() = default;

bool TSpellingDictionary::Exists(const TPath& words) { return FileExists(words) && FileExists(RulesBeside(words)); }

bool TSpellingDictionary::Knows(std::wstring_view word) const { return Words->spell(Utf8(word)); }

TLines TSpellingDictionary::Similar(std::wstring_view word) const {
    TLines similar;
    for (auto& found : Words->suggest(Utf8(word)))
        similar.push_back(Wide(found));
    return similar;
}

void TSpellingDictionary::Add(std::wstring_view word) { Words->add(Utf8(word)); }
