#include "shared/files/VersionRes.h"
#include "rtl/text/Format.h"

std::wstring TVersionNumbers::Text() const { return Format(L"Version %d.%d%d build %d", Major, Minor, Release, Build); }
