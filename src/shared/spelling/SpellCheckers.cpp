/*
 * Checks words against one dictionary, together with the words the user ignores or has added. The
 * first question starts a thread that reads the dictionary and hands it to the main thread, where
 * TakeOver adds the user's words and notifies observers; Load does the same at once for callers
 * that can't wait. FindMistakes walks through a text and asks IsRight about each word it needs. A
 * dictionary that takes too long is unloaded and passed over from then on, in favour of American
 * English.
 */
#include "shared/spelling/SpellCheckers.h"
#include "rtl/system/Threads.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Letters.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/spelling/ProseWords.h"
#include "shared/spelling/SpellingDictionary.h"
#include <algorithm>

// Shared by the checker and its thread, so it outlives whichever ends first. The lock guards
// Wanted, which tells whether the checker still exists and wants the result.
struct TLWQSpellChecker::TLoading {
    std::mutex Lock;
    bool Wanted = true;
    std::unique_ptr<TSpellingDictionary> Result;
};

TLWQSpellChecker::TLWQSpellChecker() = default;

TLWQSpellChecker::~TLWQSpellChecker() { StopLoading(); }

// The dictionary

static TPath FileOfDictionary(const std::wstring& name) {
    return ExtractFilePath(Folders().ThisModule()) + name + L".dic";
}

std::wstring TLWQSpellChecker::AmericanEnglish() { return FileOfDictionary(TSpellingOptions().Dictionary).wstring(); }

TLines TLWQSpellChecker::Dictionaries() {
    TLines names;
    for (auto& entry : ListFolder(TPath(AmericanEnglish()).parent_path())) {
        const TPath file(entry.Name);
        const auto name = file.stem().wstring();
        // The extension alone isn't enough: a name is listed if TSpellingDictionary finds its
        // dictionary too.
        if (SameText(file.extension().wstring(), L".dic") && TSpellingDictionary::Exists(FileOfDictionary(name)))
            names.push_back(name);
    }
    std::ranges::sort(names);
    return names;
}

std::vector<TPath> TLWQSpellChecker::FilesToTry() const {
    std::vector<TPath> files{AmericanEnglish()};
    // The chosen one goes first and American English stays behind it as a substitute. One that was
    // too slow is left out.
    if (Options.Dictionary != TooSlow) files.insert(files.begin(), FileOfDictionary(Options.Dictionary));
    std::erase_if(files, [](auto& file) { return !TSpellingDictionary::Exists(file); });
    return files;
}

static std::unique_ptr<TSpellingDictionary> FirstSound(const std::vector<TPath>& files) {
    for (auto& file : files) {
        try {
            // A constructor that throws leads on to the next file; after the last one the result
            // is null.
            return std::make_unique<TSpellingDictionary>(file);
        } catch (const std::exception&) {}   // as if there were none
    }
    return {};
}

bool TLWQSpellChecker::IsLoaded() {
    if (Dictionary) return true;
    // Loading stays set even when no file could be read, so the attempt isn't repeated for every
    // word. Unload clears it and permits another.
    if (Loading) return false;
    const auto files = FilesToTry();
    if (files.empty()) return false;
    Loading = std::make_shared<TLoading>();
    std::thread([this, loading = Loading, files] {
        Shielded([&] { loading->Result = FirstSound(files); });
        if (!loading->Result) return;
        TellSurely([&] {
            // The destructor takes the same lock. Either it comes first and nothing is posted, or
            // the call is posted and finds Wanted false when it runs, before it touches the
            // checker.
            std::lock_guard lock(loading->Lock);
            if (!loading->Wanted) return;
            MainThread().Post([this, loading] {
                if (loading->Wanted) TakeOver(std::move(loading->Result));
            });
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

// A thread that is still reading isn't stopped; TakeOver discards its result because a dictionary
// is there by then.
bool TLWQSpellChecker::Load() {
    if (Dictionary) return true;
    auto loaded = FirstSound(FilesToTry());
    if (!loaded) return false;
    TakeOver(std::move(loaded));
    return true;
}

bool TLWQSpellChecker::Choose(const std::wstring& name) {
    Options.Dictionary = name;
    // Choosing a dictionary gives it another chance, even if it was too slow before.
    TooSlow.clear();
    Unload();
    // Load also succeeds with American English in place of the chosen one, so the file is
    // compared.
    return Load() && Dictionary->File == FileOfDictionary(name);
}

void TLWQSpellChecker::Unload() {
    StopLoading();
    Dictionary.reset();
}

// Rules for compound words can be such that a single one takes seconds.
bool TLWQSpellChecker::MakesWait(std::chrono::milliseconds since) {
    // American English is kept however long it takes, as there is nothing to replace it.
    if (Clock().Ticks() - since < std::chrono::seconds(2) || Dictionary->File == AmericanEnglish()) return false;
    // Set before unloading, so that the next reading skips this dictionary. Whoever gets true must
    // not use Dictionary any more: it is null.
    TooSlow = Options.Dictionary;
    Unload();
    return true;
}

void TLWQSpellChecker::TakeOver(std::unique_ptr<TSpellingDictionary> loaded) {
    if (Dictionary) return;   // somebody could not wait
    // Lines with "=" are replacements rather than words. The others are added before the
    // dictionary is put in use, so no check misses them.
    for (auto& line : Custom().All())
        if (line.find(L'=') == line.npos) loaded->Add(line);
    Dictionary = std::move(loaded);
    OnChange.Notify();
}

// Words

bool TLWQSpellChecker::Knows(std::wstring_view word) const { return Ignored.contains(word) || Dictionary->Knows(word); }

// A character counts as small if it has a different capital, so digits and apostrophes are neither
// small nor capital.
static bool IsLowerLetter(wchar_t c) { return UpperLetter(c) != c; }
static bool IsUpperLetter(wchar_t c) { return LowerLetter(c) != c; }

// Words like these: "TOrderList", "XMLReader2". Whatever is no small letter begins a new part.
bool TLWQSpellChecker::IsConcatenated(std::wstring_view word) const {
    // "TOrderList" is cut at 1 and 6 into "T", "Order" and "List", and each part must be known. If
    // partStart is still 0 at the end, the word has no parts and isn't a concatenated one.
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
    // Asked first, because Knows needs a dictionary. A word that the dictionary doesn't cover
    // isn't held against the user.
    if (!IsLoaded() || Knows(word) || !Dictionary->Covers(word)) return true;
    if (Options.IgnoreUpcase && std::ranges::none_of(word, IsLowerLetter)) return true;
    if (Options.IgnoreNumbers && std::ranges::any_of(word, [](wchar_t c) { return IsA(c, chDigit); })) return true;
    if (!Options.ConcatenatedWords) return false;
    // Must come before the split into parts, which could accept "THe" as "T" and "He".
    if (const auto plain = WithoutSecondCapital(word); Options.DualCaps && !plain.empty() && Knows(plain)) return false;
    // Otherwise the apostrophe would begin a part of its own.
    if (word.ends_with(L"'s")) word.remove_suffix(2);
    return IsConcatenated(word);
}

size_t TLWQSpellChecker::TMistake::CorrectedFrom(std::wstring_view text) const {
    // In "is the the" the second "the" starts at 7 and this gives 6, so deleting from there leaves
    // "is the".
    size_t from = Start;
    while (IsRepeated && from > 0 && text[from - 1] <= L' ')
        from--;
    return from;
}

std::vector<TLWQSpellChecker::TMistake> TLWQSpellChecker::FindMistakes(std::wstring_view text, size_t from, size_t to) {
    std::vector<TMistake> mistakes;
    if (text.empty() || !IsLoaded()) return mistakes;
    const auto start = Clock().Ticks();
    // The walk begins at the start of the text even for a later part, since repeated words and
    // skipped passages depend on what stands before them.
    for (TProseWords words(text, Options); words.Next() && words.Start < to;) {
        // The dictionary is gone then, so what was found with it is dropped as well.
        if (MakesWait(start)) return {};
        // A word that ends exactly at from still touches the part and is checked.
        if (words.End < from) continue;
        // The period is looked up with the word: "etc." may be known where "etc" is not.
        const bool isAbbreviation = Options.Abbreviations && words.EndsWithPeriod() &&
                                    Knows(text.substr(words.Start, words.End + 1 - words.Start));
        const bool isRight = isAbbreviation || IsRight(words.Word());
        // A misspelt word that is repeated is reported once, as misspelt.
        const bool isRepeated = isRight && words.IsRepeated && Options.RepeatedWords && !Ignored.contains(words.Word());
        if (!isRight || isRepeated) mistakes.push_back({words.Start, words.End, isRepeated});
    }
    return mistakes;
}

TLines TLWQSpellChecker::Suggestions(const std::wstring& word) {
    if (!IsLoaded()) return {};
    const auto start = Clock().Ticks();
    TLines found = Dictionary->Similar(word);
    // The list is a copy of its own and outlives the dictionary; the steps below would need one
    // again.
    if (MakesWait(start)) return found;
    // Each goes to the front in turn, so the learnt replacement ends up before the corrected
    // capital. Erasing it first avoids a duplicate.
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
    // Without a dictionary nothing is lost: TakeOver adds the user's words when one arrives.
    if (Dictionary) Dictionary->Add(word);
    OnChange.Notify();
}

// Learnt choices just rank suggestions, while automatic corrections share the store of the user's
// own words, where TakeOver skips them.
void TLWQSpellChecker::Learn(const std::wstring& word, const std::wstring& chosen) { Learnt().Replace(word, chosen); }
void TLWQSpellChecker::AutoCorrect(const std::wstring& word, const std::wstring& by) { Custom().Replace(word, by); }
std::wstring TLWQSpellChecker::Correction(std::wstring_view typed) { return Custom().Replacement(typed); }

TLines TLWQSpellChecker::OwnWords() { return Custom().All(); }

// What the dictionary was taught can't be taken back: it is read anew.
void TLWQSpellChecker::SetOwnWords(const TLines& words) {
    Custom().SetAll(words);
    // The next question starts the reading, and TakeOver then adds the new list.
    Unload();
    OnChange.Notify();
}
