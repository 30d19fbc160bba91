#include "com/FormControl.h"
#include "ui/win/Window.h"

// Keys that move or edit inside a child window and must not reach the host's own key bindings.
static bool IsEditingKey(const MSG& message, const TControl* focused) {
    if (message.message != WM_KEYDOWN || GetKeyState(VK_MENU) < 0) return false;
    if (GetKeyState(VK_CONTROL) < 0)   // in a list they are meant for the editor
        return dynamic_cast<const TTextControl*>(focused) &&
               std::wstring_view(L"ACVXYZ").find(wchar_t(message.wParam)) != std::wstring_view::npos;
    return (message.wParam >= VK_PRIOR && message.wParam <= VK_DOWN) || message.wParam == VK_DELETE ||
           message.wParam == VK_BACK;
}

// As OLE numbers them; the compiler's headers lack its names.
static DWORD KeyModifiers() {
    constexpr std::pair<int, DWORD> modifiers[] = {{VK_SHIFT, 1}, {VK_CONTROL, 2}, {VK_MENU, 4}};
    DWORD held = 0;
    for (auto [key, flag] : modifiers)
        if (GetKeyState(key) < 0) held |= flag;
    return held;
}

// The form

HWND TFormControl::Window() const { return Form ? HandleOf(*Form) : nullptr; }

void TFormControl::SetForm(std::shared_ptr<TForm> form) {
    if (Form) {
        Form->OnFocus = {};
        Form->OnTabOut = {};
        Form->Hold = {};   // a dying control can't be held
        Park();
    }
    Form = std::move(form);
    if (!Form) return;
    // A handler of the form may make the container let go of the control, and the control of the form.
    Form->Hold = [this, form = std::weak_ptr(Form)] {
        struct THeld {
            TComPtr<IOleObject> Control;
            std::shared_ptr<TForm> Form;
        };
        return std::make_shared<THeld>(THeld{this, form.lock()});
    };
    Form->OnFocus = [this, own = Form->OnFocus](bool inside) {
        own(inside);
        MainThread().Post([this, held = TComPtr<IOleObject>(this)] { FollowFocus(); });
    };
    Form->OnTabOut = [this](bool forward) { TabOut(forward); };
    if (Place) ShowForm();
}

void TFormControl::ShowForm() {
    HWND parent;
    Check(Place->GetWindow(&parent));
    if (Window())
        SetParent(Window(), parent);
    else
        ShowInside(*Form, parent);
    SetObjectRects(&Area, &Area);
    SetVisible(!Hidden);
}

// The container may now destroy its own window.
void TFormControl::Park() {
    if (!Window()) return;
    ShowWindow(Window(), SW_HIDE);
    SetParent(Window(), HWND_MESSAGE);
}

void TFormControl::SetVisible(bool visible) {
    Hidden = !visible;
    if (Place && Window()) ShowWindow(Window(), visible ? SW_SHOWNA : SW_HIDE);
}

bool TFormControl::IsVisible() const { return Place && Window() && !Hidden; }

// Shown in place

// A container may activate the control again while it is told that it becomes active.
void TFormControl::Announce(const std::function<HRESULT()>& tell) {
    struct TWhile {
        bool& Flag;
        ~TWhile() { Flag = false; }
    } announcing{Announcing = true};
    Check(tell());
}

void TFormControl::Activate() {
    if (Place || Announcing) return;
    auto place = Site.As<IOleInPlaceSite>();
    if (!place || place->CanInPlaceActivate() != S_OK)
        throw EComError(E_FAIL, L"The container shows no controls in place");
    RECT clip;
    OLEINPLACEFRAMEINFO info{.cb = sizeof info};
    TComPtr<IOleInPlaceFrame> frame;
    TComPtr<IOleInPlaceUIWindow> document;
    Announce([&] { return place->OnInPlaceActivate(); });
    Check(place->GetWindowContext(frame.Out(), document.Out(), &Area, &clip, &info));
    Place = place;
    if (Form) ShowForm();
    Site->ShowObject();
}

void TFormControl::ActivateUi() {
    if (!Place || Frame || Announcing) return;
    RECT bounds, clip;
    OLEINPLACEFRAMEINFO info{.cb = sizeof info};
    TComPtr<IOleInPlaceUIWindow> document;
    Announce([place = Place] { return place->OnUIActivate(); });
    if (!Place) return;   // meanwhile it was taken down
    Check(Place->GetWindowContext(Frame.Out(), document.Out(), &bounds, &clip, &info));
    if (Frame) Frame->SetActiveObject(this, L"LWQ");
    if (document) document->SetActiveObject(this, L"LWQ");
}

STDMETHODIMP TFormControl::UIDeactivate() {
    return Answer([&] {
        if (!Frame) return;
        std::exchange(Frame, {})->SetActiveObject(nullptr, nullptr);
        Place->OnUIDeactivate(FALSE);
    });
}

STDMETHODIMP TFormControl::InPlaceDeactivate() {
    return Answer([&] {
        if (!Place) return;
        UIDeactivate();
        Park();
        std::exchange(Place, {})->OnInPlaceDeactivate();
    });
}

STDMETHODIMP TFormControl::SetObjectRects(LPCRECT place, LPCRECT) {
    Area = *place;
    if (Window()) MoveWindow(Window(), Area.left, Area.top, Area.right - Area.left, Area.bottom - Area.top, TRUE);
    return S_OK;
}

STDMETHODIMP TFormControl::DoVerb(LONG verb, LPMSG message, IOleClientSite*, LONG, HWND, LPCRECT) {
    return Answer([&] {
        switch (verb) {
        case OLEIVERB_SHOW:
        case OLEIVERB_INPLACEACTIVATE: Activate(); return S_OK;
        case OLEIVERB_PRIMARY:
        case OLEIVERB_UIACTIVATE:
            Activate();
            Focus(message);
            ActivateUi();   // the focus may have been there all the time
            return S_OK;
        case OLEIVERB_HIDE: return InPlaceDeactivate();
        default: return OLEOBJ_S_INVALIDVERB;
        }
    });
}

// Focus and keys

static TControl* TabStop(TForm& form, bool last) {
    TControl* found = nullptr;
    for (auto* control : form.All())
        if (control->TabStop() && control->Usable() && (last || !found)) found = control;
    return found;
}

// By Tab the focus comes to the first or last control, otherwise back to where it was.
void TFormControl::Focus(const MSG* message) {
    if (!Window()) return;
    bool byTab = message && message->message == WM_KEYDOWN && message->wParam == VK_TAB;
    if (byTab || !Form->Focused) Form->Focused = TabStop(*Form, byTab && GetKeyState(VK_SHIFT) < 0);
    SetFocus(Window());
}

// The focus has come to rest after moving from or to one of the form's windows.
void TFormControl::FollowFocus() {
    bool inside = Window() && IsChild(Window(), GetFocus());
    if (inside == std::exchange(HasFocus, inside)) return;
    if (inside) ActivateUi();
    if (auto site = Site.As<IOleControlSite>()) site->OnFocus(inside);
    FocusMoved();
}

// Tab has passed either end: the container may take the focus, or it goes round.
void TFormControl::TabOut(bool forward) {
    auto site = Site.As<IOleControlSite>();
    MSG message{.hwnd = GetFocus(), .message = WM_KEYDOWN, .wParam = VK_TAB, .lParam = 1};
    if (site && site->TranslateAccelerator(&message, KeyModifiers()) == S_OK) return;
    if (auto* next = Form ? TabStop(*Form, !forward) : nullptr) next->SetFocus();
}

// The container offers what the form has not used before.
STDMETHODIMP TFormControl::TranslateAccelerator(LPMSG message) {
    return Answer([&] {
        if (!Window() || !IsChild(Window(), message->hwnd)) return S_FALSE;
        if (IsEditingKey(*message, Form->KeyControl())) {
            TranslateMessage(message);
            DispatchMessageW(message);
            return S_OK;
        }
        auto site = Site.As<IOleControlSite>();
        return site ? site->TranslateAccelerator(message, KeyModifiers()) : S_FALSE;
    });
}

// The container's view of the object

STDMETHODIMP TFormControl::Close(DWORD) {
    HRESULT result = InPlaceDeactivate();
    if (Advisers) Advisers->SendOnClose();
    return result;
}

STDMETHODIMP TFormControl::Advise(IAdviseSink* sink, DWORD* cookie) {
    return Answer([&] {
        if (!Advisers) Check(CreateOleAdviseHolder(Advisers.Out()));
        return Advisers->Advise(sink, cookie);
    });
}

STDMETHODIMP TFormControl::Draw(DWORD, LONG, void*, DVTARGETDEVICE*, HDC, HDC target, LPCRECTL bounds, LPCRECTL,
                                BOOL(CALLBACK*)(ULONG_PTR), ULONG_PTR) {
    RECT area{bounds->left, bounds->top, bounds->right, bounds->bottom};   // a picture for design mode
    FillRect(target, &area, GetSysColorBrush(COLOR_BTNFACE));
    FrameRect(target, &area, GetSysColorBrush(COLOR_BTNSHADOW));
    return S_OK;
}
