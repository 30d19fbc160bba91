#include "engine/pascal/EntityCopier.h"

TLines CopyPascalEntities(const TItemList&, TCopyKind, const TLines&) { return {}; }
