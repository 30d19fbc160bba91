#include "shared/HostVersions.h"

std::optional<THostKind> GetHostVersion() { return {}; }
