/*
 * Plays a script against a host that performs the verbs and answers through Say. Each call of Next
 * first settles the step before, comparing what was said and seen with what is written, and only
 * then starts another. The answers that came replace the written ones, so Played gives back the
 * conversation as it really went.
 */
#include "Transcript.h"
#include <cstdio>

static void Print(const std::wstring& line) {
    std::puts(Utf8(line).c_str());
    std::fflush(stdout);
}

TTranscript::TTranscript(const TLines& lines, TMode mode) : Mode(mode), Patience(mode == Writes ? 40 : 200) {
    // Comments and empty lines gather in After until the next verb takes them; those behind the
    // last verb stay there and end up at the end of Played.
    for (auto& line : lines)
        if (line.starts_with(L"> "))
            Steps.push_back({std::exchange(After, {}), line.substr(2), {}, {}});
        else if (line.empty() || line.starts_with(L"# "))
            After.push_back(line);
        else if (Steps.empty())
            throw EError(L"A transcript begins with \"> \" and a verb, not with: " + line);
        else if (line.starts_with(L">|"))
            Steps.back().Text.push_back(line.substr(std::min<size_t>(3, line.size())));
        else
            Steps.back().Answer.push_back(line);
}

void TTranscript::Say(const std::wstring& line) {
    (Looking ? Seen : Answer).push_back(line);
    if (!Looking) Print(line);
}

void TTranscript::LookFor(const TStep& step, const std::function<void(const TStep&)>& perform) {
    Seen.clear();
    Looking = true;
    perform(step);
    Looking = false;
}

bool TTranscript::IsAnswered(const TStep& step) {
    auto all = Answer;   // what happened, and what is seen now
    all.insert(all.end(), Seen.begin(), Seen.end());
    // When writing, silence is not accepted at once even if no answer is written: the host gets
    // its 40 calls to say something.
    const bool mayComeYet = Mode == Writes && all.empty();
    if (all == step.Answer && !mayComeYet) return true;
    // Any change starts the count again, so a wrong answer is judged only after 200 calls in a
    // row, or 40 when writing, have found it the same.
    Unchanged = all == SoFar ? Unchanged + 1 : 0;
    SoFar = std::move(all);
    return Unchanged >= Patience;
}

bool TTranscript::Next(const std::function<void(const TStep&)>& perform) {
    if (At) {
        auto& last = Steps[At - 1];
        if (last.Looks()) LookFor(last, perform);
        if (!IsAnswered(last)) return true;
        Judge(last);
    }
    AtEnd = At == Steps.size();
    if (AtEnd) return false;
    auto& next = Steps[At];
    // Moves on before the verb is performed: a dialog that it opens may call Next from within, and
    // that call must find this step as the last one.
    At++;
    Print(L"> " + next.Line);
    // May open a dialog and return only when later steps have closed it
    if (!next.Looks()) perform(next);
    return true;
}

void TTranscript::Judge(TStep& step) {
    for (auto& line : Seen)
        Print(line);
    Answer.insert(Answer.end(), Seen.begin(), Seen.end());
    Seen.clear();
    if (Answer != step.Answer) {
        AsWritten = false;
        for (auto& line : step.Answer)
            Print(L"! expected: " + line);
        if (step.Answer.empty()) Print(L"! expected no answer");
    }
    step.Answer = std::exchange(Answer, {});
    SoFar.clear();
    Unchanged = 0;
}

TLines TTranscript::Played() const {
    TLines lines;
    auto add = [&](const TLines& more, const wchar_t* mark = L"") {
        for (auto& line : more)
            lines.push_back(mark + line);
    };
    for (auto& step : Steps) {
        add(step.Before);
        lines.push_back(L"> " + step.Line);
        add(step.Text, L">| ");
        add(step.Answer);
    }
    add(After);
    return lines;
}
