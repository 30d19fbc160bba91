// Reference-counted COM objects, put together from pieces:
//
//     class TClock : public TComObject<TLateBound<IClock>, TImplements<IPersist>> { ... };
//
// A piece is a set of interfaces that knows which of them answers an interface id.
#pragma once
#include "com/ComServer.h"

// The interface that I extends and that clients may ask for by its own id.
template <class I> struct TExtends { using Base = I; };
template <> struct TExtends<IOleInPlaceObject> { using Base = IOleWindow; };
template <> struct TExtends<IOleInPlaceSite> { using Base = IOleWindow; };
template <> struct TExtends<IOleInPlaceFrame> { using Base = IOleInPlaceUIWindow; };
template <> struct TExtends<IViewObject2> { using Base = IViewObject; };
template <> struct TExtends<IPersistStreamInit> { using Base = IPersist; };
template <> struct TExtends<IProvideClassInfo2> { using Base = IProvideClassInfo; };

// A piece that implements the listed interfaces.
template <class... Interfaces> class TImplements : public Interfaces... {
public:
    void* Find(REFIID id) {
        void* found = nullptr;
        ((found = found ? found : FindIn<Interfaces>(id)), ...);
        return found;
    }

private:
    template <class I> void* FindIn(REFIID id) {
        bool known = id == __uuidof(I) || id == __uuidof(typename TExtends<I>::Base);
        return known ? static_cast<I*>(this) : nullptr;
    }
};

// A piece for an interface of the type library that scripts can call by name.
// A dual interface brings IDispatch itself; for any other, add IDispatch as the second argument.
template <class I, class... Dispatch> class TLateBound : public TImplements<I, Dispatch...> {
public:
    void* Find(REFIID id) { return id == IID_IDispatch ? AsDispatch() : TImplements<I, Dispatch...>::Find(id); }

    STDMETHODIMP GetTypeInfoCount(UINT* count) override { return AnswerWith(count, 1); }
    STDMETHODIMP GetTypeInfo(UINT index, LCID, ITypeInfo** out) override {
        return index ? DISP_E_BADINDEX : Answer([&] { *out = TComPtr(Info()).Detach(); });
    }
    STDMETHODIMP GetIDsOfNames(REFIID, LPOLESTR* names, UINT count, LCID, DISPID* ids) override {
        return Answer([&] { return Info()->GetIDsOfNames(names, count, ids); });
    }
    STDMETHODIMP Invoke(DISPID id, REFIID, LCID, WORD flags, DISPPARAMS* arguments, VARIANT* result, EXCEPINFO* error,
                        UINT* badArgument) override {
        return Answer(
            [&] { return Info()->Invoke(static_cast<I*>(this), id, flags, arguments, result, error, badArgument); });
    }

private:
    IDispatch* AsDispatch() { return this; }
    static ITypeInfo* Info() {
        static ITypeInfo* const info = TypeInfoOf(__uuidof(I)).Detach();   // kept until the process ends
        return info;
    }
};

// A COM object: counts references, finds its interfaces, and may belong to an outer object.
template <class... Pieces> class TComObject : public Pieces..., public TImplements<ISupportErrorInfo> {
public:
    STDMETHODIMP QueryInterface(REFIID id, void** out) override { return Outer->QueryInterface(id, out); }
    STDMETHODIMP_(ULONG) AddRef() override { return Outer->AddRef(); }
    STDMETHODIMP_(ULONG) Release() override { return Outer->Release(); }
    STDMETHODIMP InterfaceSupportsErrorInfo(REFIID) override { return S_OK; }

    IUnknown* Identity() { return &Own; }   // with the one reference the object was born with

protected:
    explicit TComObject(IUnknown* outer = nullptr) : Outer(outer ? outer : &Own) {}
    virtual ~TComObject() = default;

private:
    // Counts and finds for the object itself; all its other interfaces ask the outer object.
    class TIdentity final : public IUnknown {
    public:
        explicit TIdentity(TComObject& object) : Object(object) {}
        STDMETHODIMP QueryInterface(REFIID id, void** out) override {
            if (!out) return E_POINTER;
            *out = id == IID_IUnknown ? this : Object.Find(id);
            if (!*out) return E_NOINTERFACE;
            static_cast<IUnknown*>(*out)->AddRef();
            return S_OK;
        }
        STDMETHODIMP_(ULONG) AddRef() override { return ++Count; }
        STDMETHODIMP_(ULONG) Release() override {
            ULONG left = --Count;
            if (!left) {
                Count = 1;   // a reference taken while dying does no harm
                delete &Object;
            }
            return left;
        }

    private:
        TComObject& Object;
        std::atomic<ULONG> Count = 1;
    };

    void* Find(REFIID id) {
        void* found = nullptr;
        ((found = found ? found : Pieces::Find(id)), ...);
        return found ? found : TImplements<ISupportErrorInfo>::Find(id);
    }

    TIdentity Own{*this};
    IUnknown* Outer;
};

// A new object, held by the returned reference alone.
template <class T, class... A> TComPtr<T> Make(A&&... arguments) {
    TComPtr<T> object(new T(std::forward<A>(arguments)...));
    object->Release();   // the reference it was born with
    return object;
}
