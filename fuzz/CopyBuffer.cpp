/*
 * Reads a copy header from arbitrary lines and checks that at most one line is taken away, and
 * that a header written anew reads back with the same kind.
 */
#include "engine/editor/CopyBuffer.h"
#include "Checks.h"

// Whatever the clipboard holds, it is pasted or refused.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    auto lines = SplitLines(Wide({data, size}));
    auto given = lines;
    auto header = ReadCopyBufferHeader(lines);
    Check(lines.size() + (header ? 1 : 0) == given.size(), "only a header is removed");
    if (!header) return 0;
    lines.insert(lines.begin(), WriteCopyBufferHeader(*header));
    auto again = ReadCopyBufferHeader(lines);
    Check(again && again->CopyKind == header->CopyKind, "a header is written as it is read");
    return 0;
}
