// The entry points of an in-process server, all driven by the class table.
#include "com/ComObject.h"
#include <shlwapi.h>
#include <vector>

namespace {

// Makes objects of one row of the class table.
class TClassFactory final : public TComObject<TImplements<IClassFactory>> {
public:
    explicit TClassFactory(const TComClass& row) : Row(row) {}

    STDMETHODIMP CreateInstance(IUnknown* outer, REFIID id, void** out) override {
        return Answer([&] {
            *out = nullptr;
            if (outer && id != IID_IUnknown) return CLASS_E_NOAGGREGATION;
            IUnknown* object = Row.Create(outer);
            HRESULT found = object->QueryInterface(id, out);
            object->Release();
            return found;
        });
    }
    STDMETHODIMP LockServer(BOOL lock) override {
        TServerLock::Count += lock ? 1 : -1;
        return S_OK;
    }

private:
    const TComClass& Row;
    TServerLock Lock;
};

std::wstring IdText(REFGUID id) {
    wchar_t text[40];
    return {text, size_t(StringFromGUID2(id, text, 40) - 1)};
}

TLIBATTR AttributesOf(ITypeLib* library) {
    TLIBATTR* attributes;
    Check(library->GetLibAttr(&attributes));
    TLIBATTR copy = *attributes;
    library->ReleaseTLibAttr(attributes);
    return copy;
}

std::wstring LibraryKey(const TLIBATTR& library) { return L"TypeLib\\" + IdText(library.guid); }

// Proxies look for the type library under locale 0, whatever its own.
std::wstring NeutralKey(const TLIBATTR& library) {
    return LibraryKey(library) + L"\\1.0\\0\\" + (sizeof(void*) == 8 ? L"win64" : L"win32");
}

struct TRegistryValue {
    std::wstring Key, Name, Value;
};

// What the registry says about a class, below HKEY_CLASSES_ROOT.
struct TRegistration {
    std::wstring ProgId, ClassKey;
    std::vector<TRegistryValue> Values;

    TRegistration(const TComClass& row, ITypeLib* library, const TLIBATTR& attributes) {
        TBstr libraryName, name, description;
        Check(library->GetDocumentation(-1, libraryName.Out(), nullptr, nullptr, nullptr));
        Check(TypeInfoOf(row.Id)->GetDocumentation(MEMBERID_NIL, name.Out(), description.Out(), nullptr, nullptr));
        std::wstring id = IdText(row.Id), path = ModulePath(), title = TextOf(description);
        ProgId = TextOf(libraryName) + L"." + TextOf(name);
        ClassKey = L"CLSID\\" + id;
        Values = {
            {ProgId, L"", title},
            {ProgId + L"\\CLSID", L"", id},
            {ClassKey, L"", title},
            {ClassKey + L"\\ProgID", L"", ProgId},
            {ClassKey + L"\\InprocServer32", L"", path},
            {ClassKey + L"\\InprocServer32", L"ThreadingModel", L"Apartment"},
            {ClassKey + L"\\TypeLib", L"", IdText(attributes.guid)},
            {ClassKey + L"\\Version", L"",
             std::to_wstring(attributes.wMajorVerNum) + L"." + std::to_wstring(attributes.wMinorVerNum)},
        };
        if (!row.MiscStatus) return;
        Values.push_back({ClassKey + L"\\Control", L"", L""});
        Values.push_back({ClassKey + L"\\MiscStatus", L"", L"0"});
        Values.push_back({ClassKey + L"\\MiscStatus\\1", L"", std::to_wstring(row.MiscStatus)});
        Values.push_back({ClassKey + L"\\ToolboxBitmap32", L"", path + L"," + std::to_wstring(row.ToolboxBitmap)});
    }
};

void Write(const TRegistryValue& entry) {
    auto& [key, name, value] = entry;
    Check(HRESULT_FROM_WIN32(SHSetValueW(HKEY_CLASSES_ROOT, key.c_str(), name.c_str(), REG_SZ, value.c_str(),
                                         DWORD((value.size() + 1) * sizeof(wchar_t)))));
}

}

STDAPI DllGetClassObject(REFCLSID id, REFIID face, void** out) {
    return Answer([&] {
        *out = nullptr;
        for (auto& row : ComClasses)
            if (row.Id == id) return Make<TClassFactory>(row)->QueryInterface(face, out);
        return CLASS_E_CLASSNOTAVAILABLE;
    });
}

STDAPI DllCanUnloadNow() { return TServerLock::Count ? S_FALSE : S_OK; }

STDAPI DllRegisterServer() {
    return Answer([] {
        auto library = TypeLibrary();
        auto attributes = AttributesOf(library);
        Check(RegisterTypeLib(library, ModulePath().data(), nullptr));
        Write({NeutralKey(attributes), L"", ModulePath()});
        for (auto& row : ComClasses)
            for (auto& entry : TRegistration(row, library, attributes).Values)
                Write(entry);
    });
}

STDAPI DllUnregisterServer() {
    return Answer([] {
        auto library = TypeLibrary();
        auto attributes = AttributesOf(library);
        for (auto& row : ComClasses) {
            TRegistration entries(row, library, attributes);
            SHDeleteKeyW(HKEY_CLASSES_ROOT, entries.ProgId.c_str());
            SHDeleteKeyW(HKEY_CLASSES_ROOT, entries.ClassKey.c_str());
        }
        // First our own key, and what is above it unless the library of the other word size needs it.
        SHDeleteKeyW(HKEY_CLASSES_ROOT, NeutralKey(attributes).c_str());
        SHDeleteEmptyKeyW(HKEY_CLASSES_ROOT, (LibraryKey(attributes) + L"\\1.0\\0").c_str());
        Check(UnRegisterTypeLib(attributes.guid, attributes.wMajorVerNum, attributes.wMinorVerNum, attributes.lcid,
                                attributes.syskind));
    });
}
