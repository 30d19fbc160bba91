#include "shared/spelling/SpellCheckers.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Letters.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/spelling/ProseWords.h"
#include "shared/spelling/SpellingDictionary.h"
#include <algorithm>
#include <thread>

struct TLWQSpellChecker::TLoading {
    std::mutex Lock;
    bool Wanted = true;
    std::unique_ptr<TSpellingDictionary> Result;
};

TLWQSpellChecker::TLWQSpellChecker() = default;

TLWQSpellChecker::~TLWQSpellChecker() { StopLoading(); }

// The dictionary

std::wstring TLWQSpellChecker::DictionaryName() { return ExtractFilePath(Folders().ThisModule()) + L"en_US.dic"; }

bool TLWQSpellChecker::IsLoaded() {
    if (Dictionary) return true;
    if (Loading || !TSpellingDictionary::Exists(DictionaryName())) return false;
    Loading = std::make_shared<TLoading>();
    std::thread([this, loading = Loading, name = DictionaryName()] {
        try {
            loading->Result = std::make_unique<TSpellingDictionary>(name);
        } catch (const std::exception&) {
            return;   // as if there were none
        }
        std::lock_guard lock(loading->Lock);
        if (!loading->Wanted) return;
        MainThread().Post([this, loading] {
            if (loading->Wanted) TakeOver(std::move(loading->Result));
        });
    }).detach();
    return false;
}

void TLWQSpellChecker::StopLoading() {
    const auto stopped = std::exchange(Loading, nullptr);
    if (!stopped) return;
    std::lock_guard lock(stopped->Lock);
    stopped->Wanted = false;
}

bool TLWQSpellChecker::Load() {
    if (Dictionary) return true;
    if (!TSpellingDictionary::Exists(DictionaryName())) return false;
    TakeOver(std::make_unique<TSpellingDictionary>(DictionaryName()));
    return true;
}

void TLWQSpellChecker::TakeOver(std::unique_ptr<TSpellingDictionary> loaded) {
    if (Dictionary) return;   // somebody could not wait
    for (auto& line : Custom().All())
        if (line.find(L'=') == line.npos) loaded->Add(line);
    Dictionary = std::move(loaded);
    OnChange.Notify();
}

// Words

bool TLWQSpellChecker::Knows(std::wstring_view word) const { return Ignored.contains(word) || Dictionary->Knows(word); }

static bool IsLowerLetter(wchar_t c) { return UpperLetter(c) != c; }
static bool IsUpperLetter(wchar_t c) { return LowerLetter(c) != c; }

// A dictionary says nothing about Russian or Chinese words.
static bool IsOfOtherScript(std::wstring_view word) {
    const wchar_t lastLatin = 0x24F, apostrophe = 0x2019;
    return std::ranges::any_of(word, [=](wchar_t c) { return c > lastLatin && c != apostrophe; });
}

// Words like these: "TOrderList", "XMLReader2". Whatever is no small letter begins a new part.
bool TLWQSpellChecker::IsConcatenated(std::wstring_view word) const {
    size_t partStart = 0;
    for (size_t i = 1; i < word.size(); i++) {
        if (IsLowerLetter(word[i])) continue;
        if (!Knows(word.substr(partStart, i - partStart))) return false;
        partStart = i;
    }
    return partStart && Knows(word.substr(partStart));
}

// "THe" for "The": the shift key was held too long.
static std::wstring WithoutSecondCapital(std::wstring_view word) {
    const bool isDual = word.size() > 2 && IsUpperLetter(word[0]) && IsUpperLetter(word[1]) &&
                        std::ranges::all_of(word.substr(2), IsLowerLetter);
    if (!isDual) return {};
    std::wstring plain(word);
    plain[1] = LowerLetter(plain[1]);
    return plain;
}

bool TLWQSpellChecker::IsRight(std::wstring_view word) {
    if (!IsLoaded() || Knows(word) || IsOfOtherScript(word)) return true;
    if (Options.IgnoreUpcase && std::ranges::none_of(word, IsLowerLetter)) return true;
    if (Options.IgnoreNumbers && std::ranges::any_of(word, [](wchar_t c) { return IsA(c, chDigit); })) return true;
    if (!Options.ConcatenatedWords) return false;
    if (const auto plain = WithoutSecondCapital(word); Options.DualCaps && !plain.empty() && Knows(plain)) return false;
    if (word.ends_with(L"'s")) word.remove_suffix(2);
    return IsConcatenated(word);
}

size_t TLWQSpellChecker::TMistake::CorrectedFrom(std::wstring_view text) const {
    size_t from = Start;
    while (IsRepeated && from > 0 && text[from - 1] <= L' ')
        from--;
    return from;
}

std::vector<TLWQSpellChecker::TMistake> TLWQSpellChecker::FindMistakes(std::wstring_view text, size_t from, size_t to) {
    std::vector<TMistake> mistakes;
    if (text.empty() || !IsLoaded()) return mistakes;
    for (TProseWords words(text, Options); words.Next() && words.Start < to;) {
        if (words.End < from) continue;
        const bool isAbbreviation = Options.Abbreviations && words.EndsWithPeriod() &&
                                    Knows(text.substr(words.Start, words.End + 1 - words.Start));
        const bool isRight = isAbbreviation || IsRight(words.Word());
        const bool isRepeated = isRight && words.IsRepeated && Options.RepeatedWords && !Ignored.contains(words.Word());
        if (!isRight || isRepeated) mistakes.push_back({words.Start, words.End, isRepeated});
    }
    return mistakes;
}

TLines TLWQSpellChecker::Suggestions(const std::wstring& word) {
    if (!IsLoaded()) return {};
    TLines found = Dictionary->Similar(word);
    for (auto& better : {WithoutSecondCapital(word), Learnt().Replacement(word)}) {
        if (better.empty() || !IsRight(better)) continue;
        std::erase(found, better);
        found.insert(found.begin(), better);
    }
    return found;
}

// What the user teaches

TUserWords& TLWQSpellChecker::Custom() {
    if (!CustomWords) CustomWords.emplace(ProductAppDataDir() + L"custom_sp.adu");
    return *CustomWords;
}

TUserWords& TLWQSpellChecker::Learnt() {
    if (!LearntWords) LearntWords.emplace(ProductAppDataDir() + L"learning_sp.adl");
    return *LearntWords;
}

void TLWQSpellChecker::IgnoreAll(const std::wstring& word) {
    Ignored.insert(word);
    OnChange.Notify();
}

void TLWQSpellChecker::Add(const std::wstring& word) {
    Custom().Add(word);
    if (Dictionary) Dictionary->Add(word);
    OnChange.Notify();
}

void TLWQSpellChecker::Learn(const std::wstring& word, const std::wstring& chosen) { Learnt().Replace(word, chosen); }
void TLWQSpellChecker::AutoCorrect(const std::wstring& word, const std::wstring& by) { Custom().Replace(word, by); }
std::wstring TLWQSpellChecker::Correction(std::wstring_view typed) { return Custom().Replacement(typed); }

TLines TLWQSpellChecker::OwnWords() { return Custom().All(); }

// What the dictionary was taught can't be taken back: it is read anew.
void TLWQSpellChecker::SetOwnWords(const TLines& words) {
    Custom().SetAll(words);
    StopLoading();
    Dictionary.reset();
    OnChange.Notify();
}
