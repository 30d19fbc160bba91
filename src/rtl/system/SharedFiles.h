#pragma once
#include <cstdint>

// Held from reading to writing by whoever changes a file that all hosts of a user share: else one would write over what
// another has just saved. A host that hangs is no reason to lose the changes of this one, so it waits for some seconds only.
class TSharedFilesLock {
public:
    TSharedFilesLock();
    ~TSharedFilesLock();
    TSharedFilesLock(const TSharedFilesLock&) = delete;

private:
    const std::intptr_t Handle;
    bool IsHeld = false;
};
