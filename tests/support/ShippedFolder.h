#pragma once
#include "rtl/system/Services.h"

// For a program that stands in another folder of the build and wants what ships beside the library:
// TShippedFolder shipped(Folders().ThisModule());
struct TShippedFolder : TFolders {
    explicit TShippedFolder(const TPath& program)
        : Library(program.parent_path().parent_path() / "ship" / "LWQVSHost.dll") {}
    std::wstring ThisModule() override { return Library.wstring(); }
    const TPath Library;
};
