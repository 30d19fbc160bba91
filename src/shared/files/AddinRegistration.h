#pragma once
#include "shared/files/HostVersions.h"

// Takes the product out of the list of add-ins that a host loads. What the user has no right to change stays.
void RemoveAddinRegistration(THostKind);
