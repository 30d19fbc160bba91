#pragma once
#include "rtl/system/Services.h"

// The services of a running product: real message boxes, clipboard, folders and programs, for as long as it lives.
class TWindowsServices {
public:
    explicit TWindowsServices(std::wstring productName);   // the caption of its message boxes
    ~TWindowsServices();

private:
    struct TAll;
    std::unique_ptr<TAll> All;
};
