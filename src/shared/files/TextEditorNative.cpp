#include "shared/files/TextEditor.h"

TPath PlainEditor() { return "/usr/bin/editor"; }
