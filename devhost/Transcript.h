#pragma once
#include "rtl/text/Strings.h"
#include <functional>
#include <utility>

// A conversation with the stand-in host, as a text file:
//
//     # What is shown here.
//     > open Order.cs            a verb is performed (HostVerbs.cpp lists them)
//     >| class Order { }         and may come with lines of text
//     > look explorer
//     Order.cs                   what it answers
//
// The next verb waits for the answer, and who looks does so until he sees what is written: nothing speaks of time.
class TTranscript {
public:
    struct TStep {
        TLines Before;       // comments and empty lines
        std::wstring Line;   // what to do
        TLines Text;
        TLines Answer;
        bool Looks() const { return Line.starts_with(L"look") || Line.starts_with(L"text"); }
    };
    enum TMode { Plays, Writes };   // expects the written answers, or takes those that come
    explicit TTranscript(const TLines& lines, TMode = Plays);

    void Say(const std::wstring& line);   // the host answers
    // Often, while nothing else is to do; false: at the end
    bool Next(const std::function<void(const TStep&)>& perform);

    bool AsWritten = true;
    bool AtEnd = false;      // all steps were performed
    TLines Played() const;   // the transcript with the answers that came

private:
    void LookFor(const TStep&, const std::function<void(const TStep&)>& perform);
    bool IsAnswered(const TStep&);
    void Judge(TStep&);

    const TMode Mode;
    const int Patience;   // another answer than the written one counts once so many calls have brought no more
    std::vector<TStep> Steps;
    TLines After;
    size_t At = 0;       // the step to come
    TLines Answer;       // to the one before
    TLines Seen;         // by who looks
    TLines SoFar;        // both, when they were last compared with what is written
    int Unchanged = 0;   // calls since then
    bool Looking = false;
};
