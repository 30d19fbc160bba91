#pragma once
#include "com/ComObject.h"
#include "rtl/system/Files.h"
#include <functional>

// Receives the parameterless events of a control, by their names in its type library.
class TEventSink : public TComObject<TImplements<IDispatch>> {
public:
    explicit TEventSink(std::function<void(const std::wstring&)> receive) : Receive(std::move(receive)) {}
    STDMETHODIMP GetTypeInfoCount(UINT* count) override { return AnswerWith(count, 0); }
    STDMETHODIMP GetTypeInfo(UINT, LCID, ITypeInfo**) override { return E_NOTIMPL; }
    STDMETHODIMP GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID*) override { return E_NOTIMPL; }
    STDMETHODIMP Invoke(DISPID id, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override {
        return Answer([&] {
            TBstr name;
            Check(Events->GetDocumentation(id, name.Out(), nullptr, nullptr, nullptr));
            Receive(TextOf(name));
        });
    }
    TComPtr<ITypeInfo> Events;

private:
    std::function<void(const std::wstring&)> Receive;
};

// The library as it ships, beside the folder of the programs; each version of the host has a folder in that one.
inline std::wstring ProductLibrary() {
    return (TPath(ModulePath()).parent_path().parent_path().parent_path() / L"ship" / L"LWQVSHost.dll").wstring();
}

// Creates an object straight from a library file: nothing needs to be registered.
template <class I> TComPtr<I> CreateFrom(const std::wstring& library, REFCLSID id) {
    HMODULE module = LoadLibraryW(library.c_str());
    if (!module) throw EError(L"Cannot load " + library);
    auto classObject = reinterpret_cast<HRESULT(WINAPI*)(REFCLSID, REFIID, void**)>(
        reinterpret_cast<void*>(GetProcAddress(module, "DllGetClassObject")));
    TComPtr<IClassFactory> factory;
    TComPtr<I> object;
    Check(classObject(id, IID_IClassFactory, factory.OutVoid()));
    Check(factory->CreateInstance(nullptr, __uuidof(I), object.OutVoid()));
    return object;
}

// A small container: shows one ActiveX control in the whole of a window.
class TControlSite
    : public TComObject<TImplements<IOleClientSite, IOleInPlaceSite, IOleInPlaceFrame, IOleControlSite>> {
public:
    explicit TControlSite(HWND pane) : Pane(pane) {}
    std::function<void(bool back)> OnTab;   // the user has tabbed out of the control

    void Show(TComPtr<IOleObject> control) {
        Control = std::move(control);
        Check(Control->SetClientSite(this));
        if (auto state = Control.As<IPersistStreamInit>()) Check(state->InitNew());
        Check(Control->DoVerb(OLEIVERB_INPLACEACTIVATE, nullptr, this, 0, Pane, nullptr));
    }
    void Close() {
        Control->Close(OLECLOSE_NOSAVE);
        Control->SetClientSite(nullptr);
        Control = {};
    }
    void Listen(TComPtr<TEventSink> sink) {
        IID events;
        TComPtr<IConnectionPoint> point;
        DWORD cookie;
        Check(Control.As<IProvideClassInfo2>()->GetGUID(GUIDKIND_DEFAULT_SOURCE_DISP_IID, &events));
        Check(Control.As<IConnectionPointContainer>()->FindConnectionPoint(events, point.Out()));
        sink->Events = TypeInfoOf(events);
        Check(point->Advise(sink->Identity(), &cookie));
    }
    void Focus(MSG* key = nullptr) { Check(Control->DoVerb(OLEIVERB_UIACTIVATE, key, this, 0, Pane, nullptr)); }
    void Resize() {
        RECT area = Area();
        Control.As<IOleInPlaceObject>()->SetObjectRects(&area, &area);
    }
    bool IsActive() const { return Active; }
    bool TakesKey(MSG& message) { return Active && Active->TranslateAccelerator(&message) == S_OK; }
    template <class I> TComPtr<I> As() const { return Control.As<I>(); }

    // IOleClientSite
    STDMETHODIMP SaveObject() override { return S_OK; }
    STDMETHODIMP GetMoniker(DWORD, DWORD, IMoniker**) override { return E_NOTIMPL; }
    STDMETHODIMP GetContainer(IOleContainer** out) override {
        *out = nullptr;
        return E_NOINTERFACE;
    }
    STDMETHODIMP ShowObject() override { return S_OK; }
    STDMETHODIMP OnShowWindow(BOOL) override { return S_OK; }
    STDMETHODIMP RequestNewObjectLayout() override { return E_NOTIMPL; }

    // IOleInPlaceSite
    STDMETHODIMP GetWindow(HWND* out) override { return AnswerWith(out, Pane); }
    STDMETHODIMP ContextSensitiveHelp(BOOL) override { return E_NOTIMPL; }
    STDMETHODIMP CanInPlaceActivate() override { return S_OK; }
    STDMETHODIMP OnInPlaceActivate() override { return S_OK; }
    STDMETHODIMP OnUIActivate() override { return S_OK; }
    STDMETHODIMP GetWindowContext(IOleInPlaceFrame** frame, IOleInPlaceUIWindow** document, LPRECT area, LPRECT clip,
                                  LPOLEINPLACEFRAMEINFO info) override {
        *frame = TComPtr<IOleInPlaceFrame>(this).Detach();
        *document = nullptr;
        *area = *clip = Area();
        *info = {sizeof *info, FALSE, GetAncestor(Pane, GA_ROOT), nullptr, 0};
        return S_OK;
    }
    STDMETHODIMP Scroll(SIZE) override { return E_NOTIMPL; }
    STDMETHODIMP OnUIDeactivate(BOOL) override { return S_OK; }
    STDMETHODIMP OnInPlaceDeactivate() override { return S_OK; }
    STDMETHODIMP DiscardUndoState() override { return S_OK; }
    STDMETHODIMP DeactivateAndUndo() override { return S_OK; }
    STDMETHODIMP OnPosRectChange(LPCRECT) override { return S_OK; }

    // IOleInPlaceFrame
    STDMETHODIMP GetBorder(LPRECT) override { return INPLACE_E_NOTOOLSPACE; }
    STDMETHODIMP RequestBorderSpace(LPCBORDERWIDTHS) override { return INPLACE_E_NOTOOLSPACE; }
    STDMETHODIMP SetBorderSpace(LPCBORDERWIDTHS) override { return S_OK; }
    STDMETHODIMP SetActiveObject(IOleInPlaceActiveObject* object, LPCOLESTR) override {
        return AnswerWith(&Active, object);
    }
    STDMETHODIMP InsertMenus(HMENU, LPOLEMENUGROUPWIDTHS) override { return E_NOTIMPL; }
    STDMETHODIMP SetMenu(HMENU, HOLEMENU, HWND) override { return S_OK; }
    STDMETHODIMP RemoveMenus(HMENU) override { return S_OK; }
    STDMETHODIMP SetStatusText(LPCOLESTR) override { return S_OK; }
    STDMETHODIMP EnableModeless(BOOL) override { return S_OK; }
    STDMETHODIMP TranslateAccelerator(LPMSG, WORD) override { return S_FALSE; }

    // IOleControlSite
    STDMETHODIMP OnControlInfoChanged() override { return S_OK; }
    STDMETHODIMP LockInPlaceActive(BOOL) override { return S_OK; }
    STDMETHODIMP GetExtendedControl(IDispatch**) override { return E_NOTIMPL; }
    STDMETHODIMP TransformCoords(POINTL*, POINTF*, DWORD) override { return E_NOTIMPL; }
    STDMETHODIMP TranslateAccelerator(MSG* message, DWORD) override {
        if (message->message != WM_KEYDOWN || message->wParam != VK_TAB || !OnTab) return S_FALSE;
        OnTab(GetKeyState(VK_SHIFT) < 0);
        return S_OK;
    }
    STDMETHODIMP OnFocus(BOOL) override { return S_OK; }
    STDMETHODIMP ShowPropertyFrame() override { return E_NOTIMPL; }

private:
    RECT Area() const {
        RECT area;
        GetClientRect(Pane, &area);
        return area;
    }

    HWND Pane;
    TComPtr<IOleObject> Control;
    TComPtr<IOleInPlaceActiveObject> Active;
};
