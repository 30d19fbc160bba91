#pragma once
#include "ui/Forms.h"

// Every form of the product, with some content. One test looks for faults in all of them; "show NAME" shows one.
struct TFormEntry {
    const char* Name;
    std::unique_ptr<TForm> (*Make)();
};
const std::vector<TFormEntry>& AllForms();
