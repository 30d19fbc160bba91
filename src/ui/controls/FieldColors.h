#pragma once
#include "ui/Control.h"

// A field that has colours of its own also derives from this.
class TFieldColors {
public:
    TProperty<TColor, TAspect::Color> Fore, Back;   // -1: the usual one

protected:
    explicit TFieldColors(TControl& field) : Fore(field, -1), Back(field, -1) {}
    virtual ~TFieldColors() = default;
};
