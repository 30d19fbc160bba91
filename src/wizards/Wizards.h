#pragma once

// The commands of this folder that run by their names. At start-up.
void RegisterWizards();
