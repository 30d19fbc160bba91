#pragma once
#include "ui/Keys.h"

// A key that types a character can't be that of a command: nobody could type the character any more.
bool TypesCharacter(TKey);
