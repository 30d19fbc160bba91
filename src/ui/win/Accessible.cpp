// What those hear who listen to the screen: a view's rows and a toolbar's buttons, which have no windows, and the names of
// fields that only a grey text explains. All else Windows tells by itself.
#include "rtl/text/Strings.h"
#include "ui/Actions.h"
#include "ui/controls/Labels.h"
#include "ui/controls/Texts.h"
#include "ui/win/Window.h"
#include <oleacc.h>

namespace {
// Counts who holds it, and gives itself as its one interface.
template <class T> class TCounted : public T {
public:
    STDMETHODIMP QueryInterface(REFIID id, void** out) override {
        if (!out) return E_POINTER;
        const bool isKnown = id == __uuidof(T) || id == IID_IUnknown || IsBase(id);
        *out = isKnown ? this : nullptr;
        if (!isKnown) return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    STDMETHODIMP_(ULONG) AddRef() override { return ULONG(InterlockedIncrement(&Holders)); }
    STDMETHODIMP_(ULONG) Release() override {
        const LONG left = InterlockedDecrement(&Holders);
        if (!left) delete this;
        return ULONG(left);
    }

protected:
    virtual ~TCounted() = default;
    virtual bool IsBase(REFIID) const { return false; }

private:
    LONG Holders = 1;
};

// Of several selected rows
class TParts : public TCounted<IEnumVARIANT> {
public:
    explicit TParts(std::vector<int> parts, size_t next = 0) : Parts(std::move(parts)), At(next) {}
    STDMETHODIMP Next(ULONG count, VARIANT* parts, ULONG* fetched) override {
        if (!parts) return E_POINTER;
        ULONG given = 0;
        for (; given < count && At < Parts.size(); At++) {
            parts[given].vt = VT_I4;
            parts[given++].lVal = Parts[At] + 1;
        }
        if (fetched) *fetched = given;
        return given == count ? S_OK : S_FALSE;
    }
    STDMETHODIMP Skip(ULONG count) override {
        const size_t skipped = std::min<size_t>(count, Parts.size() - At);
        At += skipped;
        return skipped == count ? S_OK : S_FALSE;
    }
    STDMETHODIMP Reset() override {
        At = 0;
        return S_OK;
    }
    STDMETHODIMP Clone(IEnumVARIANT** out) override {
        if (!out) return E_POINTER;
        *out = new (std::nothrow) TParts(Parts, At);
        return *out ? S_OK : E_OUTOFMEMORY;
    }

private:
    const std::vector<int> Parts;
    size_t At;
};

std::wstring NameOf(const TControl& control) {
    if (control.Label) return Plain(control.Label->Text);
    if (auto* painted = dynamic_cast<const TPaintedControl*>(&control)) return painted->SpokenName;
    auto* edit = dynamic_cast<const TTextControl*>(&control);
    return edit ? edit->Cue : L"";
}

long StateOf(const TPart& part, TPart::TRole role, bool hasKeys) {
    long state = part.Place.Height ? 0 : STATE_SYSTEM_INVISIBLE | STATE_SYSTEM_OFFSCREEN;
    if (!part.Enabled) state |= STATE_SYSTEM_UNAVAILABLE;
    if (role != TPart::Button) state |= STATE_SYSTEM_SELECTABLE | STATE_SYSTEM_FOCUSABLE;
    if (part.Selected) state |= STATE_SYSTEM_SELECTED;
    if (part.Checked) state |= STATE_SYSTEM_CHECKED;
    if (part.Expanded) state |= *part.Expanded ? STATE_SYSTEM_EXPANDED : STATE_SYSTEM_COLLAPSED;
    if (hasKeys) state |= STATE_SYSTEM_FOCUSED;
    return state;
}

// A client may hold it longer than the control lives.
class TAccessible : public TCounted<IAccessible> {
public:
    explicit TAccessible(HWND window) : Window(window) {
        CreateStdAccessibleObject(window, OBJID_CLIENT, IID_IAccessible, reinterpret_cast<void**>(&Usual));
    }

    // The control itself; what isn't answered here Windows knows
    STDMETHODIMP get_accParent(IDispatch** parent) override { return Usual ? Usual->get_accParent(parent) : E_FAIL; }
    STDMETHODIMP get_accChildCount(long* count) override {
        if (!count) return E_POINTER;
        auto* control = Painted();
        if (!control && Usual) return Usual->get_accChildCount(count);
        *count = control ? control->PartCount() : 0;
        return S_OK;
    }
    STDMETHODIMP get_accChild(VARIANT, IDispatch** child) override {   // the parts are no objects
        if (!child) return E_POINTER;
        *child = nullptr;
        return S_FALSE;
    }
    STDMETHODIMP get_accFocus(VARIANT* focus) override {
        if (!focus) return E_POINTER;
        auto* control = Painted();
        const int part = control ? control->PartWithKeys() : -1;
        if (part < 0) return Usual ? Usual->get_accFocus(focus) : E_FAIL;
        *focus = PartNumber(part);
        return S_OK;
    }
    STDMETHODIMP get_accSelection(VARIANT* selection) override {
        if (!selection) return E_POINTER;
        *selection = {};
        return Answer([&](TPaintedControl& control) {
            const auto selected = control.SelectedParts();
            if (selected.size() == 1) *selection = PartNumber(selected.front());
            if (selected.size() < 2) return;
            selection->punkVal = new TParts(selected);
            selection->vt = VT_UNKNOWN;
        });
    }
    STDMETHODIMP accHitTest(long x, long y, VARIANT* hit) override {
        if (!hit) return E_POINTER;
        POINT at{x, y};
        ScreenToClient(Window, &at);
        auto* control = Painted();
        const int part = control ? control->PartUnder({int(at.x), int(at.y)}) : -1;
        if (part < 0) return Usual ? Usual->accHitTest(x, y, hit) : E_FAIL;
        *hit = PartNumber(part);
        return S_OK;
    }

    // The control or one of its parts
    STDMETHODIMP get_accName(VARIANT child, BSTR* name) override {
        if (!name) return E_POINTER;
        *name = nullptr;
        auto* control = Control();
        if (!control) return CO_E_OBJNOTCONNECTED;
        if (IsWhole(child)) return Give(NameOf(*control), name);
        return AnswerFor(child, [&](const TPart& part, TPart::TRole, bool) { Give(part.Name, name); });
    }
    STDMETHODIMP get_accRole(VARIANT child, VARIANT* role) override {
        if (!role) return E_POINTER;
        if (IsWhole(child)) return RoleOfWhole(child, role);
        static constexpr long roles[] = {ROLE_SYSTEM_LISTITEM, ROLE_SYSTEM_OUTLINEITEM, ROLE_SYSTEM_PUSHBUTTON};
        return Answer([&](TPaintedControl& control) { *role = Number(roles[*control.PartRole()]); });
    }
    STDMETHODIMP get_accState(VARIANT child, VARIANT* state) override {
        if (!state) return E_POINTER;
        if (IsWhole(child)) return Usual ? Usual->get_accState(child, state) : E_FAIL;
        return AnswerFor(child, [&](const TPart& part, TPart::TRole role, bool hasKeys) {
            *state = Number(StateOf(part, role, hasKeys));
        });
    }
    STDMETHODIMP accLocation(long* left, long* top, long* width, long* height, VARIANT child) override {
        if (!left || !top || !width || !height) return E_POINTER;
        if (IsWhole(child)) return Usual ? Usual->accLocation(left, top, width, height, child) : E_FAIL;
        return AnswerFor(child, [&](const TPart& part, TPart::TRole, bool) {
            POINT corner{part.Place.Left, part.Place.Top};
            ClientToScreen(Window, &corner);
            *left = corner.x;
            *top = corner.y;
            *width = part.Place.Width;
            *height = part.Place.Height;
        });
    }
    STDMETHODIMP accNavigate(long direction, VARIANT from, VARIANT* to) override {
        if (!to) return E_POINTER;
        *to = {};
        if (IsWhole(from) && direction != NAVDIR_FIRSTCHILD && direction != NAVDIR_LASTCHILD)
            return Usual ? Usual->accNavigate(direction, from, to) : E_FAIL;
        return Answer([&](TPaintedControl& control) {
            const int count = control.PartCount();
            const bool isBack = direction == NAVDIR_PREVIOUS || direction == NAVDIR_UP || direction == NAVDIR_LEFT;
            const int next = direction == NAVDIR_FIRSTCHILD  ? 0
                             : direction == NAVDIR_LASTCHILD ? count - 1
                                                             : int(from.lVal) - 1 + (isBack ? -1 : 1);
            if (next >= 0 && next < count) *to = PartNumber(next);
        });
    }
    STDMETHODIMP get_accDefaultAction(VARIANT child, BSTR* action) override {
        if (!action) return E_POINTER;
        *action = nullptr;
        if (IsWhole(child)) return S_FALSE;
        return Answer([&](TPaintedControl& control) {
            Give(control.PartRole() == TPart::Button ? L"Press" : L"Double Click", action);
        });
    }
    // As the mouse does it, once the client has its answer: a dialog may open.
    STDMETHODIMP accDoDefaultAction(VARIANT child) override {
        if (IsWhole(child)) return S_FALSE;
        if (const HRESULT result = Select(child); result != S_OK) return result;
        return AnswerFor(child, [&](const TPart& part, TPart::TRole role, bool) {
            const TRect& r = part.Place;
            const LPARAM at = MAKELPARAM(r.Left + r.Width / 2, r.Top + r.Height / 2);
            if (!r.Height || !part.Enabled) return;
            PostMessageW(Window, role == TPart::Button ? WM_LBUTTONDOWN : WM_LBUTTONDBLCLK, MK_LBUTTON, at);
            PostMessageW(Window, WM_LBUTTONUP, 0, at);
        });
    }
    STDMETHODIMP accSelect(long flags, VARIANT child) override {
        if (IsWhole(child)) return Usual ? Usual->accSelect(flags, child) : E_FAIL;
        if (flags & SELFLAG_TAKEFOCUS && TakesInput()) SetFocus(Window);
        return Select(child);
    }

    // What there's nothing to say about
    STDMETHODIMP get_accValue(VARIANT child, BSTR* value) override {
        if (!value) return E_POINTER;
        *value = nullptr;
        return Painted() || !Usual ? S_FALSE : Usual->get_accValue(child, value);
    }
    STDMETHODIMP get_accDescription(VARIANT, BSTR* text) override { return Nothing(text); }
    STDMETHODIMP get_accHelp(VARIANT, BSTR* text) override { return Nothing(text); }
    STDMETHODIMP get_accHelpTopic(BSTR* file, VARIANT, long*) override { return Nothing(file); }
    STDMETHODIMP get_accKeyboardShortcut(VARIANT child, BSTR* key) override {
        if (!key) return E_POINTER;
        *key = nullptr;
        return IsWhole(child) && Usual ? Usual->get_accKeyboardShortcut(child, key) : S_FALSE;
    }
    STDMETHODIMP put_accName(VARIANT, BSTR) override { return E_NOTIMPL; }
    STDMETHODIMP put_accValue(VARIANT, BSTR) override { return E_NOTIMPL; }
    STDMETHODIMP GetTypeInfoCount(UINT* count) override {
        if (!count) return E_POINTER;
        *count = 0;
        return S_OK;
    }
    STDMETHODIMP GetTypeInfo(UINT, LCID, ITypeInfo**) override { return E_NOTIMPL; }
    STDMETHODIMP GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID*) override { return E_NOTIMPL; }
    STDMETHODIMP Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override {
        return E_NOTIMPL;
    }

private:
    ~TAccessible() override {
        if (Usual) Usual->Release();
    }
    bool IsBase(REFIID id) const override { return id == IID_IDispatch; }

    static bool IsWhole(const VARIANT& child) { return child.vt != VT_I4 || child.lVal == CHILDID_SELF; }
    static VARIANT Number(long number) {
        VARIANT value{};
        value.vt = VT_I4;
        value.lVal = number;
        return value;
    }
    static VARIANT PartNumber(int part) { return Number(part + 1); }   // 0 is the control
    static HRESULT Give(std::wstring_view text, BSTR* out) {
        if (text.empty()) return S_FALSE;
        *out = SysAllocStringLen(text.data(), UINT(text.size()));
        return *out ? S_OK : E_OUTOFMEMORY;
    }
    static HRESULT Nothing(BSTR* text) {
        if (!text) return E_POINTER;
        *text = nullptr;
        return S_FALSE;
    }

    TControl* Control() const {   // null: it has gone, or is about to
        auto* native = TNative::Of(Window);
        return native && !native->Control.Form().Dying ? &native->Control : nullptr;
    }
    TPaintedControl* Painted() const { return dynamic_cast<TPaintedControl*>(Control()); }
    // The mouse doesn't reach what stands behind an open dialog, and a second command must not begin there.
    bool TakesInput() const { return IsWindowEnabled(Window) && IsWindowEnabled(GetAncestor(Window, GA_ROOT)); }

    template <class F> HRESULT Answer(F answer) const {
        auto* control = Painted();
        if (!control) return CO_E_OBJNOTCONNECTED;
        try {
            answer(*control);
            return S_OK;
        } catch (...) {
            return E_FAIL;
        }
    }
    template <class F> HRESULT AnswerFor(const VARIANT& child, F answer) const {
        auto* control = Painted();
        if (control && (child.lVal < 1 || child.lVal > control->PartCount())) return E_INVALIDARG;
        const int part = int(child.lVal) - 1;
        return Answer(
            [&](TPaintedControl& its) { answer(its.PartAt(part), *its.PartRole(), part == its.PartWithKeys()); });
    }
    HRESULT RoleOfWhole(const VARIANT& whole, VARIANT* role) const {
        auto* control = Painted();
        if (!control) return Usual ? Usual->get_accRole(whole, role) : E_FAIL;
        static constexpr long roles[] = {ROLE_SYSTEM_LIST, ROLE_SYSTEM_OUTLINE, ROLE_SYSTEM_TOOLBAR};
        *role = Number(roles[*control->PartRole()]);
        return S_OK;
    }
    HRESULT Select(const VARIANT& child) const {
        auto* control = Painted();
        if (control && (child.lVal < 1 || child.lVal > control->PartCount())) return E_INVALIDARG;
        if (control && !TakesInput()) return E_ACCESSDENIED;
        return Answer([&](TPaintedControl& its) {
            const auto hold = its.Form().Hold;
            const auto held = hold ? hold() : nullptr;   // the choice may close the form
            its.SelectPart(int(child.lVal) - 1);
        });
    }

    const HWND Window;
    IAccessible* Usual = nullptr;
};
}

LRESULT TellAccessible(const TNative& native, WPARAM wanted) {
    auto* painted = dynamic_cast<const TPaintedControl*>(&native.Control);
    auto* edit = dynamic_cast<const TTextControl*>(&native.Control);
    const bool hasParts = painted && painted->PartRole();
    const bool isUnnamed = edit && !edit->Label && !edit->Cue.empty();
    if (!hasParts && !isUnnamed) return 0;
    auto* object = new (std::nothrow) TAccessible(native.Handle);
    if (!object) return 0;
    const LRESULT result = LresultFromObject(IID_IAccessible, wanted, object);
    object->Release();
    return result;
}
