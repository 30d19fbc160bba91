// The compiler's thread library asks for a function that Windows XP lacks, and the loader would refuse us there.
#include <windows.h>

static ULONGLONG WINAPI TickCount() { return GetTickCount(); }

#ifdef _WIN64
#define IMPORT_OF(name) "__imp_" name
#else
#define IMPORT_OF(name) "__imp__" name "@0"
#endif
extern "C" const void* const ImportedTickCount __asm__(IMPORT_OF("GetTickCount64"))
    __attribute__((used)) = reinterpret_cast<void*>(&TickCount);
