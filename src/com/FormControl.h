#pragma once
#include "com/EventSource.h"
#include "ui/Forms.h"

// An ActiveX control that shows one of our forms inside the window of a foreign container. The form's windows are made
// when a container first shows them; put out of sight, they wait for the next container.
class TFormControl : public TImplements<IOleObject, IOleControl, IOleInPlaceObject, IOleInPlaceActiveObject,
                                        IViewObject2, IPersistStreamInit, IPersistStorage, IPersistPropertyBag,
                                        IProvideClassInfo2, IConnectionPointContainer> {
public:
    // IOleObject
    STDMETHODIMP SetClientSite(IOleClientSite* site) override { return AnswerWith(&Site, site); }
    STDMETHODIMP GetClientSite(IOleClientSite** out) override { return AnswerWith(out, TComPtr(Site).Detach()); }
    STDMETHODIMP SetHostNames(LPCOLESTR, LPCOLESTR) override { return S_OK; }
    STDMETHODIMP Close(DWORD) override;
    STDMETHODIMP SetMoniker(DWORD, IMoniker*) override { return E_NOTIMPL; }
    STDMETHODIMP GetMoniker(DWORD, DWORD, IMoniker**) override { return E_NOTIMPL; }
    STDMETHODIMP InitFromData(IDataObject*, BOOL, DWORD) override { return E_NOTIMPL; }
    STDMETHODIMP GetClipboardData(DWORD, IDataObject**) override { return E_NOTIMPL; }
    STDMETHODIMP DoVerb(LONG verb, LPMSG message, IOleClientSite*, LONG, HWND, LPCRECT) override;
    STDMETHODIMP EnumVerbs(IEnumOLEVERB**) override { return OLE_S_USEREG; }
    STDMETHODIMP Update() override { return S_OK; }
    STDMETHODIMP IsUpToDate() override { return S_OK; }
    STDMETHODIMP GetUserClassID(CLSID* id) override { return AnswerWith(id, ClassId); }
    STDMETHODIMP GetUserType(DWORD kind, LPOLESTR* name) override { return OleRegGetUserType(ClassId, kind, name); }
    STDMETHODIMP SetExtent(DWORD aspect, SIZEL* size) override {
        return aspect == DVASPECT_CONTENT ? AnswerWith(&Extent, *size) : DV_E_DVASPECT;
    }
    STDMETHODIMP GetExtent(DWORD aspect, SIZEL* size) override {
        return aspect == DVASPECT_CONTENT ? AnswerWith(size, Extent) : DV_E_DVASPECT;
    }
    STDMETHODIMP Advise(IAdviseSink*, DWORD*) override;
    STDMETHODIMP Unadvise(DWORD cookie) override { return Advisers ? Advisers->Unadvise(cookie) : OLE_E_NOCONNECTION; }
    STDMETHODIMP EnumAdvise(IEnumSTATDATA** out) override {
        return Advisers ? Advisers->EnumAdvise(out) : AnswerWith(out, nullptr);
    }
    STDMETHODIMP GetMiscStatus(DWORD aspect, DWORD* flags) override {
        return OleRegGetMiscStatus(ClassId, aspect, flags);
    }
    STDMETHODIMP SetColorScheme(LOGPALETTE*) override { return E_NOTIMPL; }

    // IOleControl
    STDMETHODIMP GetControlInfo(CONTROLINFO* info) override {
        return AnswerWith(info, CONTROLINFO{sizeof *info, nullptr, 0, 0});
    }
    STDMETHODIMP OnMnemonic(MSG*) override { return S_OK; }
    STDMETHODIMP OnAmbientPropertyChange(DISPID) override { return S_OK; }
    STDMETHODIMP FreezeEvents(BOOL) override { return S_OK; }

    // IOleInPlaceObject and IOleInPlaceActiveObject
    STDMETHODIMP GetWindow(HWND* out) override {
        *out = Window();
        return *out ? S_OK : E_FAIL;
    }
    STDMETHODIMP ContextSensitiveHelp(BOOL) override { return E_NOTIMPL; }
    STDMETHODIMP InPlaceDeactivate() override;
    STDMETHODIMP UIDeactivate() override;
    STDMETHODIMP SetObjectRects(LPCRECT place, LPCRECT clip) override;
    STDMETHODIMP ReactivateAndUndo() override { return E_NOTIMPL; }
    STDMETHODIMP TranslateAccelerator(LPMSG) override;
    STDMETHODIMP OnFrameWindowActivate(BOOL) override { return S_OK; }
    STDMETHODIMP OnDocWindowActivate(BOOL) override { return S_OK; }
    STDMETHODIMP ResizeBorder(LPCRECT, IOleInPlaceUIWindow*, BOOL) override { return S_OK; }
    STDMETHODIMP EnableModeless(BOOL) override { return S_OK; }

    // IViewObject2
    STDMETHODIMP Draw(DWORD, LONG, void*, DVTARGETDEVICE*, HDC, HDC, LPCRECTL, LPCRECTL, BOOL(CALLBACK*)(ULONG_PTR),
                      ULONG_PTR) override;
    STDMETHODIMP GetColorSet(DWORD, LONG, void*, DVTARGETDEVICE*, HDC, LOGPALETTE**) override { return S_FALSE; }
    STDMETHODIMP Freeze(DWORD, LONG, void*, DWORD*) override { return E_NOTIMPL; }
    STDMETHODIMP Unfreeze(DWORD) override { return E_NOTIMPL; }
    STDMETHODIMP SetAdvise(DWORD, DWORD, IAdviseSink* sink) override { return AnswerWith(&ViewSink, sink); }
    STDMETHODIMP GetAdvise(DWORD*, DWORD*, IAdviseSink** sink) override {
        return AnswerWith(sink, TComPtr(ViewSink).Detach());
    }
    STDMETHODIMP GetExtent(DWORD aspect, LONG, DVTARGETDEVICE*, SIZEL* size) override {
        return GetExtent(aspect, size);
    }

    // IPersistStreamInit, IPersistStorage, IPersistPropertyBag: a form keeps nothing in its container.
    STDMETHODIMP GetClassID(CLSID* id) override { return GetUserClassID(id); }
    STDMETHODIMP IsDirty() override { return S_FALSE; }
    STDMETHODIMP InitNew() override { return S_OK; }
    STDMETHODIMP Load(IStream*) override { return S_OK; }
    STDMETHODIMP Save(IStream*, BOOL) override { return S_OK; }
    STDMETHODIMP GetSizeMax(ULARGE_INTEGER* size) override { return AnswerWith(&size->QuadPart, 0); }
    STDMETHODIMP InitNew(IStorage*) override { return S_OK; }
    STDMETHODIMP Load(IStorage*) override { return S_OK; }
    STDMETHODIMP Save(IStorage*, BOOL) override { return S_OK; }
    STDMETHODIMP SaveCompleted(IStorage*) override { return S_OK; }
    STDMETHODIMP HandsOffStorage() override { return S_OK; }
    STDMETHODIMP Load(IPropertyBag*, IErrorLog*) override { return S_OK; }
    STDMETHODIMP Save(IPropertyBag*, BOOL, BOOL) override { return S_OK; }

    // IProvideClassInfo2
    STDMETHODIMP GetClassInfo(ITypeInfo** out) override {
        return Answer([&] { *out = TypeInfoOf(ClassId).Detach(); });
    }
    STDMETHODIMP GetGUID(DWORD kind, GUID* id) override {
        return kind == GUIDKIND_DEFAULT_SOURCE_DISP_IID ? AnswerWith(id, EventsId) : E_INVALIDARG;
    }

    // IConnectionPointContainer
    STDMETHODIMP EnumConnectionPoints(IEnumConnectionPoints** out) override {
        return Answer([&] { *out = Make<TConnectionPoints>(&Events).Detach(); });
    }
    STDMETHODIMP FindConnectionPoint(REFIID id, IConnectionPoint** out) override {
        *out = nullptr;
        if (id != EventsId) return CONNECT_E_NOCONNECTION;
        return AnswerWith(out, TComPtr<IConnectionPoint>(&Events).Detach());
    }

protected:
    TFormControl(REFCLSID classId, REFIID events) : Events(*this, events), ClassId(classId), EventsId(events) {}
    ~TFormControl() { SetForm({}); }

    // What the control shows from now on; without a form it is empty. The former one goes, but not before it has handled
    // its message: the host may take a control down while the user clicks in it.
    void SetForm(std::shared_ptr<TForm> form);
    void SetVisible(bool visible);
    bool IsVisible() const;

    TEventSource Events;
    bool HasFocus = false;
    virtual void FocusMoved() {}   // into the form or out of it, see HasFocus

private:
    HWND Window() const;   // the form's; null before a container has shown it
    void Announce(const std::function<HRESULT()>& tell);
    void Activate();
    void ShowForm();
    void Park();
    void ActivateUi();
    void Focus(const MSG* message);
    void FollowFocus();
    void TabOut(bool forward);

    std::shared_ptr<TForm> Form;
    bool Hidden = false;
    const CLSID ClassId;
    const IID EventsId;
    SIZEL Extent = {8000, 12000};   // in hundredths of a millimetre
    RECT Area{};
    TComPtr<IOleClientSite> Site;
    TComPtr<IOleInPlaceSite> Place;    // empty while no container shows the form
    TComPtr<IOleInPlaceFrame> Frame;   // set while the form has the container's user interface
    bool Announcing = false;
    TComPtr<IOleAdviseHolder> Advisers;
    TComPtr<IAdviseSink> ViewSink;
};

template <class CoClass, class EventInterface> struct TFormControlOf : TFormControl {
    TFormControlOf() : TFormControl(__uuidof(CoClass), __uuidof(EventInterface)) {}
};

// What the library's controls have in common for their host: the same properties, the same two events.
template <class CoClass, class I, class EventInterface, DISPID Activated, DISPID Deactivated> class TToolControl
    : public TComObject<TLateBound<I>, TFormControlOf<CoClass, EventInterface>> {
public:
    STDMETHODIMP get_Visible(VARIANT_BOOL* value) override { return AnswerWith(value, ToVariant(this->IsVisible())); }
    STDMETHODIMP put_Visible(VARIANT_BOOL value) override {
        return Answer([&] { this->SetVisible(value); });
    }
    STDMETHODIMP get_Active(VARIANT_BOOL* value) override { return AnswerWith(value, ToVariant(this->HasFocus)); }

protected:
    explicit TToolControl(IUnknown* outer) : TToolControl::TComObject(outer) {}
    void FocusMoved() override { this->Events.Fire(this->HasFocus ? Activated : Deactivated); }
};
