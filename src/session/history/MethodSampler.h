#pragma once
#include "session/EntityTracker.h"

// Puts a routine into the history once the caret has been in it for a while.
class TMethodSampler {
private:
    void Sample(const TCurrentEntityInfo&);

    std::wstring Path;   // of the routine where the caret is; empty: it is in none
    std::chrono::milliseconds Since{};
    bool Added = false;
    TSubject<const TCurrentEntityInfo&>::TObserver Observer{CurrentEntityTracker().OnEntityEvaluated,
                                                            [this](auto& entity) { Sample(entity); }};
};
