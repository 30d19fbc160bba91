#pragma once
#include "rtl/text/Text.h"
#include <cstdint>
#include <optional>

// The hosts that the product works in.
enum THostKind : uint8_t { hkVS2003, hkVS2005, hkVS2008, hkVS2010 };

std::wstring HostVersionName(THostKind);    // "VS2003"
std::wstring HostRegistryRoot(THostKind);   // the host's own settings, below either root
std::optional<THostKind> HostKindOf(std::wstring_view program, int majorVersion);   // by its file name and resource
std::optional<THostKind> GetHostVersion();                                          // of this process; none: not served
