// Small values for talking COM: references, strings, and errors that travel as exceptions.
#pragma once
#include "rtl/text/Text.h"
#include <windows.h>
#include <ole2.h>
#include <olectl.h>
#include <utility>

// A counted reference to a COM interface.
template <class T> class TComPtr {
public:
    TComPtr() = default;
    TComPtr(T* object) : Object(object) {
        if (Object) Object->AddRef();
    }
    TComPtr(const TComPtr& other) : TComPtr(other.Object) {}
    TComPtr(TComPtr&& other) noexcept : Object(other.Detach()) {}
    ~TComPtr() {
        if (Object) Object->Release();
    }
    TComPtr& operator=(TComPtr other) noexcept {
        std::swap(Object, other.Object);
        return *this;
    }

    T* operator->() const {
        SetErrorInfo(0, nullptr);   // the text of an earlier error must not explain this call
        return Object;
    }
    operator T*() const { return Object; }

    T** Out() {   // where a call may store a new reference
        *this = {};
        return &Object;
    }
    void** OutVoid() { return reinterpret_cast<void**>(Out()); }
    T* Detach() { return std::exchange(Object, nullptr); }   // gives the reference away

    // The object's other face; empty when it has none.
    template <class U> TComPtr<U> As() const {
        TComPtr<U> face;
        if (Object) Object->QueryInterface(__uuidof(U), face.OutVoid());
        return face;
    }

private:
    T* Object = nullptr;
};

// An automation string.
class TBstr {
public:
    TBstr() = default;
    explicit TBstr(std::wstring_view text) : Text(SysAllocStringLen(text.data(), UINT(text.size()))) {
        if (!Text) throw std::bad_alloc();
    }
    TBstr(const TBstr&) = delete;
    ~TBstr() { SysFreeString(Text); }

    operator BSTR() const { return Text; }
    BSTR* Out() {
        SysFreeString(std::exchange(Text, nullptr));
        return &Text;
    }
    BSTR Detach() { return std::exchange(Text, nullptr); }

private:
    BSTR Text = nullptr;
};

inline std::wstring TextOf(BSTR text) { return {text ? text : L"", SysStringLen(text)}; }
constexpr VARIANT_BOOL ToVariant(bool value) { return value ? VARIANT_TRUE : VARIANT_FALSE; }

// A failed call: its result code and the text that came with it.
struct EComError : EError {
    EComError(HRESULT code, std::wstring_view text) : EError(text), Code(code) {}
    HRESULT Code;
};

void Check(HRESULT result);           // throws EComError, with the callee's own text when there is one
HRESULT ReportException() noexcept;   // makes the exception being handled a result code and a text for the caller

// The whole of an interface method that only stores a value, mostly for its caller.
template <class T, class V> HRESULT AnswerWith(T* out, V&& value) noexcept {
    if (!out) return E_POINTER;
    *out = std::forward<V>(value);
    return S_OK;
}

// Runs the body of an interface method: no exception leaves it. S_OK unless the body says otherwise.
template <class F> HRESULT Answer(F body) noexcept {
    try {
        if constexpr (std::is_void_v<decltype(body())>) {
            body();
            return S_OK;
        } else
            return body();
    } catch (...) {
        return ReportException();
    }
}
