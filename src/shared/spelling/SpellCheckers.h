#pragma once
#include "rtl/system/Observers.h"
#include "rtl/system/Services.h"
#include "shared/spelling/SpellingOptions.h"
#include "shared/spelling/UserWords.h"
#include <set>

class TSpellingDictionary;

// Knows how words are written. The dictionary is read by another thread when it is needed first; until then, and when there
// is none, every word is right.
class TLWQSpellChecker : public TService<TLWQSpellChecker> {
public:
    TLWQSpellChecker();
    ~TLWQSpellChecker();

    TSpellingOptions Options;
    TSubject<> OnChange;   // some words are right now that were wrong before, or wrong that were right

    struct TMistake {
        size_t Start, End;
        bool IsRepeated;   // the word is right, but stands there twice
        size_t CorrectedFrom(
            std::wstring_view text) const;   // with a repeated word goes what parts it from the first one
        bool operator==(const TMistake&) const = default;
    };
    // Those that touch the part between the two places. The whole text tells what is written there.
    std::vector<TMistake> FindMistakes(std::wstring_view text, size_t from, size_t to);
    bool IsRight(std::wstring_view word);
    TLines Suggestions(const std::wstring& word);   // the best one first

    void IgnoreAll(const std::wstring& word);                           // until the host ends
    void Add(const std::wstring& word);                                 // to the user's own words
    void Learn(const std::wstring& word, const std::wstring& chosen);   // it is the first suggestion from now on
    void AutoCorrect(const std::wstring& word, const std::wstring& by);
    std::wstring Correction(std::wstring_view typed);   // that the user wants without being asked; empty: none

    TLines OwnWords();
    void SetOwnWords(const TLines&);
    void OptionsChanged() { OnChange.Notify(); }

    // The user may put others beside American English, which takes the place of one that is missing or damaged.
    static std::wstring AmericanEnglish();   // its file
    static TLines Dictionaries();            // the names of all
    bool Load();                             // at once; false: there is no dictionary
    bool Choose(const std::wstring& name);   // false: it can't be read

private:
    struct TLoading;
    std::vector<TPath> FilesToTry() const;
    bool IsLoaded();
    void Unload();
    bool MakesWait(std::chrono::milliseconds since);   // then it is no longer used
    void StopLoading();
    void TakeOver(std::unique_ptr<TSpellingDictionary>);
    bool Knows(std::wstring_view word) const;
    bool IsConcatenated(std::wstring_view word) const;
    TUserWords& Custom();
    TUserWords& Learnt();

    std::unique_ptr<TSpellingDictionary> Dictionary;
    std::wstring TooSlow;                // the name of one that made the user wait
    std::shared_ptr<TLoading> Loading;   // that another thread does now
    std::set<std::wstring, std::less<>> Ignored;
    std::optional<TUserWords> CustomWords, LearntWords;   // once they were needed
};
inline TLWQSpellChecker& SpellChecker() { return TLWQSpellChecker::Get(); }
