#pragma once
#include "rtl/settings/Properties.h"

// How the user wants his texts to be checked.
struct TSpellingOptions : TPersistent {
    std::wstring Dictionary = L"en_US";   // the name of its files
    bool LiveSpelling = true;             // mistakes are underlined while he types
    bool IgnoreUpcase = false;
    bool IgnoreNumbers = false;
    bool IgnoreHTML = true;
    bool IgnoreQuoted = false;
    bool Abbreviations = true;
    bool RepeatedWords = true;
    bool DualCaps = true;
    bool ConcatenatedWords = true;

    std::vector<TPublished> Published() override {
        using T = TSpellingOptions;
        return Publish<&T::Dictionary, &T::LiveSpelling, &T::IgnoreUpcase, &T::IgnoreNumbers, &T::IgnoreHTML,
                       &T::IgnoreQuoted, &T::Abbreviations, &T::RepeatedWords, &T::DualCaps, &T::ConcatenatedWords>(
            this);
    }
};
