#include "sourcemodel/tokens/LanguageMode.h"
#include <atomic>

static std::atomic<TCSharpLanguageMode> Mode = clmCSharp4;

TCSharpLanguageMode CSharpLanguageMode() { return Mode; }
void SetCSharpLanguageMode(TCSharpLanguageMode mode) { Mode = mode; }

std::recursive_mutex& ParsingLock() {
    static std::recursive_mutex lock;
    return lock;
}
