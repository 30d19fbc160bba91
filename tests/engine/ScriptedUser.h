#pragma once
#include "support/ParsedModule.h"
#include <gtest/gtest.h>

// A user who gives the answers that are waiting, and keeps what he was asked.
struct TScriptedUser : TPrompts {
    std::vector<TAnswer> Answers;
    TLines Seen;
    bool Checks = false;   // the box "Don't ask me again"

    void ShowMessage(const std::wstring& text) override { Seen.push_back(text); }
    TAnswer Ask(const TQuestion& question) override {
        Seen.push_back(question.Text);
        if (question.DontAskAgain) *question.DontAskAgain = Checks;
        if (Answers.empty()) throw std::logic_error("nobody expected a question");
        auto answer = Answers.front();
        Answers.erase(Answers.begin());
        EXPECT_TRUE(question.Answers.Has(answer));
        return answer;
    }
};

// What a refused command tells the user; empty: it was not refused.
template <class F> std::wstring ErrorOf(F f) {
    try {
        f();
    } catch (const EZERavuvException& e) {
        return e.Message();
    }
    return L"";
}
