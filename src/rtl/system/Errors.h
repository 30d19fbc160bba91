#pragma once
#include "rtl/text/Utf8.h"
#include <stdexcept>

// The base of all errors. Its message is meant for the user; whoever passes an error on may add to it.
struct EError : std::runtime_error {
    explicit EError(std::wstring_view message) : std::runtime_error(Utf8(message)) {}
    std::wstring Message() const { return Wide(what()); }
    void SetMessage(std::wstring_view message) { std::runtime_error::operator=(std::runtime_error(Utf8(message))); }
};

// Ends what the user started and shows nothing: catch it before EError where errors are shown.
struct EAbort : EError {
    explicit EAbort(std::wstring_view message = L"Operation aborted") : EError(message) {}
};

// What the product itself refuses.
struct EZERavuvException : EError {
    using EError::EError;
};

// A text that is no value of the wanted kind.
struct EConvertError : EError {
    using EError::EError;
};

struct EInvalidOperation : EError {
    using EError::EError;
};

struct EListError : EError {
    using EError::EError;
};
struct EStringListError : EListError {
    using EListError::EListError;
};

struct EInOutError : EError {
    using EError::EError;
};
struct EFOpenError : EInOutError {
    using EInOutError::EInOutError;
};
