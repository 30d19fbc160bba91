#include "shared/files/HostVersions.h"

std::optional<THostKind> GetHostVersion() { return {}; }
