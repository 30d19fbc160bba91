/*
 * Checks the model of arbitrary bytes read as C# text.
 */
#include "Checks.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    CheckExplorer(Wide({data, size}), lanCSharp);
    return 0;
}
