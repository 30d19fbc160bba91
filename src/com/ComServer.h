// The server around the COM objects: its table of classes, its type library and its life time.
// The entry points that Windows calls (DllGetClassObject and its siblings) are in EntryPoints.cpp.
#pragma once
#include "com/Com.h"
#include <atomic>
#include <span>

// An object that clients hold. While there is one, COM must not unload the library.
struct TServerLock {
    TServerLock() { ++Count; }
    TServerLock(const TServerLock&) = delete;
    ~TServerLock() { --Count; }
    static inline std::atomic<long> Count = 0;
};

// One row of the class table. Names and descriptions come from the type library.
struct TComClass {
    const CLSID& Id;
    IUnknown* (*Create)(IUnknown* outer);
    DWORD MiscStatus;    // OLEMISC flags of a form control; 0: a plain object
    int ToolboxBitmap;   // resource id, form controls only
};
extern const std::span<const TComClass> ComClasses;   // the library fills it in

// Needs exist before the object and go after it.
template <class T, class... Needs> struct TServed final : TServerLock, Needs..., T {
    explicit TServed(IUnknown* outer) : T(outer) {}
    static IUnknown* Create(IUnknown* outer) { return (new TServed(outer))->Identity(); }
};

template <class CoClass, class T> TComClass PlainObject() { return {__uuidof(CoClass), TServed<T>::Create, 0, 0}; }
template <class CoClass, class T, class... Needs> TComClass FormControl() {
    return {__uuidof(CoClass), TServed<T, Needs...>::Create, OLEMISC_SIMPLEFRAME | OLEMISC_ACTSLIKELABEL, 1};
}

// The program or library that this code is linked into, and the type library among its resources.
std::wstring ModulePath();
void KeepModuleLoaded();   // until the process ends, whatever COM asks for
TComPtr<ITypeLib> TypeLibrary();
TComPtr<ITypeInfo> TypeInfoOf(REFGUID id);
