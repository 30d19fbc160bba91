#include "shared/files/VersionRes.h"

TVersionRes::TVersionRes(const TPath&) { throw ENoVersionResource(); }
std::wstring TVersionRes::GetStringValue(const std::wstring&) const { return {}; }
