#include "Checks.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    CheckTokenizers(Wide({data, size}));
    return 0;
}
