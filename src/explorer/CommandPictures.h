#pragma once
#include "ui/Pictures.h"

TPicture CommandPicture(int number);   // of the command with this number; the number also tells its texts
