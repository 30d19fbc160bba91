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
    explicit TTranscript(const TLines& lines);
    int Patience = 200;   // calls of Next until an answer is taken as it is

    void Say(const std::wstring& line);   // the host answers
    // Often, while nothing else is to do; false: at the end
    bool Next(const std::function<void(const TStep&)>& perform);

    bool AsWritten = true;
    TLines Played() const;   // the transcript with the answers that came

private:
    void Judge(TStep& step);

    std::vector<TStep> Steps;
    TLines After;
    size_t At = 0;   // the step to come
    TLines Answer;   // to the one before
    TLines Seen;     // by who looks
    bool Looking = false;
    int Waited = 0;
};
