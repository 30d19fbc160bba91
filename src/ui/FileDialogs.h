#pragma once
#include "rtl/system/Services.h"
#include "rtl/text/Strings.h"
#include "ui/Desktop.h"

struct TFileQuestion {
    std::wstring Title, FileName, Extension;   // the extension that a name without one gets
    TLines Filter;                             // a text and a pattern, and so on
    std::wstring Folder = {};                  // where to begin; empty: where the user was
    int* FilterIndex = nullptr;                // of these pairs, from 1: the one to begin with, and then the chosen one
};

// The system's dialogs that ask for a file, a folder or a colour. Nothing: cancelled.
struct TFileDialogs : TService<TFileDialogs> {
    virtual ~TFileDialogs() = default;
    virtual std::optional<std::wstring> Open(const TFileQuestion&) { return {}; }
    virtual std::optional<std::wstring> Save(const TFileQuestion&) { return {}; }   // asks before it overwrites
    virtual std::optional<std::wstring> Folder(const std::wstring& /*title*/, const std::wstring& /*now*/) {
        return {};
    }
    virtual std::optional<TColor> Color(TColor /*now*/) { return {}; }
};
inline TFileDialogs& FileDialogs() { return TFileDialogs::Get(); }
