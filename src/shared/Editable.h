#pragma once
#include "rtl/settings/Properties.h"

// An object that a dialog can edit. Which one, its editor kind tells.
class TEditable : public TPersistent {
public:
    virtual int EditorKind() const { return 0; }
    bool Edit();   // in its dialog; true: the user confirmed
};
