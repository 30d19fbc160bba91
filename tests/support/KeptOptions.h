#pragma once
#include "rtl/settings/Properties.h"

// Puts an object's options back when the test ends: the next test of the program finds them as they come.
class TKeptOptions {
public:
    explicit TKeptOptions(TPersistent& options) : Options(options), Former(options.Published().size()) {
        auto published = options.Published();
        for (size_t i = 0; i < published.size(); i++)
            Former[i] = published[i].Get();
    }
    ~TKeptOptions() {
        auto published = Options.Published();
        for (size_t i = 0; i < published.size(); i++)
            if (published[i].Set) published[i].Set(Former[i]);
    }
    TKeptOptions(const TKeptOptions&) = delete;

private:
    TPersistent& Options;
    std::vector<std::wstring> Former;
};
