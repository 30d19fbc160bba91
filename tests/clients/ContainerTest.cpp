// The controls in Wine's own container, and what COM itself relies on.
#include "ControlSite.h"
#include "LWQVSHost.h"
#include "NewUser.h"
#include "rtl/settings/Registry.h"
#include "support/OwnDesktop.h"
#include <gtest/gtest.h>
#include <thread>

template <class F> static F* Exported(const wchar_t* library, const char* name) {
    return reinterpret_cast<F*>(reinterpret_cast<void*>(GetProcAddress(GetModuleHandleW(library), name)));
}

static void ServeMessages() {
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

template <class CoClass> static TComPtr<IUnknown> Create(IUnknown* outer = nullptr) {
    TComPtr<IUnknown> control;
    CoCreateInstance(__uuidof(CoClass), outer, CLSCTX_INPROC_SERVER, IID_IUnknown, control.OutVoid());
    return control;
}

static HWND MakeContainer(const wchar_t* progId) {
    return CreateWindowW(L"AtlAxWin100", progId, WS_OVERLAPPEDWINDOW | WS_VISIBLE, 40, 40, 300, 300, nullptr, nullptr,
                         nullptr, nullptr);
}

class Container : public testing::Test {
protected:
    static void SetUpTestSuite() {
        TakeOwnDesktop();
        TRegistryStore(L"Software\\Loomwright\\LWQVS\\3.0").WriteString(L"", L"JumpStart", L"1");   // no browser opens
    }
    Container() {
        OleInitialize(nullptr);
        LoadLibraryW(L"atl100.dll");
        Exported<BOOL WINAPI()>(L"atl100.dll", "AtlAxWinInit")();
    }
    ~Container() {
        ServeMessages();
        EXPECT_EQ(Exported<HRESULT WINAPI()>(L"LWQVSHost.dll", "DllCanUnloadNow")(), S_OK)
            << "an object was left behind";
        OleUninitialize();
    }
};

TEST_F(Container, ShowsTheExplorerAndHearsOfItsFocus) {
    HWND frame = MakeContainer(L"LWQVSHost.LWQVSHostForm");
    SetForegroundWindow(frame);
    TComPtr<IUnknown> control;
    Exported<HRESULT WINAPI(HWND, IUnknown**)>(L"atl100.dll", "AtlAxGetControl")(frame, control.Out());
    auto form = control.As<ILWQVSHostForm>();
    ASSERT_TRUE(form);
    VARIANT_BOOL visible = VARIANT_FALSE;
    form->get_Visible(&visible);
    EXPECT_EQ(visible, VARIANT_TRUE);

    std::vector<DISPID> events;
    struct TSink : TComObject<TImplements<IDispatch>> {
        explicit TSink(std::vector<DISPID>& events) : Events(events) {}
        STDMETHODIMP GetTypeInfoCount(UINT*) override { return E_NOTIMPL; }
        STDMETHODIMP GetTypeInfo(UINT, LCID, ITypeInfo**) override { return E_NOTIMPL; }
        STDMETHODIMP GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID*) override { return E_NOTIMPL; }
        STDMETHODIMP Invoke(DISPID id, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override {
            Events.push_back(id);
            return S_OK;
        }
        std::vector<DISPID>& Events;
    };
    TComPtr<IEnumConnectionPoints> points;
    TComPtr<IConnectionPoint> point, another;
    DWORD cookie;
    control.As<IConnectionPointContainer>()->EnumConnectionPoints(points.Out());
    ASSERT_EQ(points->Next(1, point.Out(), nullptr), S_OK);
    EXPECT_EQ(points->Next(1, another.Out(), nullptr), S_FALSE);
    ASSERT_EQ(point->Advise(Make<TSink>(events)->Identity(), &cookie), S_OK);

    control.As<IOleObject>()->DoVerb(OLEIVERB_UIACTIVATE, nullptr, nullptr, 0, nullptr, nullptr);
    ServeMessages();
    EXPECT_EQ(events, std::vector<DISPID>{205});
    point->Unadvise(cookie);

    // The form outlives the container's window, and the next container shows it again.
    HWND window = nullptr;
    control.As<IOleInPlaceObject>()->GetWindow(&window);
    DestroyWindow(frame);
    EXPECT_TRUE(IsWindow(window));
    HWND next = MakeContainer(L"");
    TComPtr<IUnknown> site;
    Exported<HRESULT WINAPI(IUnknown*, HWND, IUnknown**)>(L"atl100.dll", "AtlAxAttachControl")(control, next,
                                                                                               site.Out());
    EXPECT_TRUE(IsChild(next, window) && IsWindowVisible(window));
    DestroyWindow(next);
}

TEST_F(Container, MayAskAgainAndWrongly) {
    HWND frame = CreateWindowW(L"STATIC", L"", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 40, 40, 300, 300, nullptr, nullptr,
                               nullptr, nullptr);
    auto site = Make<TControlSite>(frame);
    site->Show(Create<LWQVSHostForm>().As<IOleObject>());
    site->Focus();
    ServeMessages();
    site->As<IOleInPlaceObject>()->UIDeactivate();
    EXPECT_FALSE(site->IsActive());
    site->Focus();   // which it still has
    EXPECT_TRUE(site->IsActive());

    auto form = site->As<ILWQVSHostForm>();
    EXPECT_EQ(form->get_Visible(nullptr), E_POINTER);
    EXPECT_EQ(form->get_Active(nullptr), E_POINTER);
    HRESULT result = S_OK;
    std::thread([&] { result = form->EditorCommand(0); }).join();
    EXPECT_EQ(result, RPC_E_WRONG_THREAD);
    site->Close();
    DestroyWindow(frame);
}

TEST_F(Container, MayActivateTheControlWhileItIsTold) {
    struct TEager : TControlSite {
        using TControlSite::TControlSite;
        STDMETHODIMP OnInPlaceActivate() override { return Again(OLEIVERB_SHOW); }
        STDMETHODIMP OnUIActivate() override { return Refuses ? E_FAIL : Again(OLEIVERB_UIACTIVATE); }
        HRESULT Again(LONG verb) { return As<IOleObject>()->DoVerb(verb, nullptr, this, 0, nullptr, nullptr); }
        bool Refuses = false;
    };
    HWND frame = CreateWindowW(L"STATIC", L"", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 40, 40, 300, 300, nullptr, nullptr,
                               nullptr, nullptr);
    auto site = Make<TEager>(frame);
    site->Show(Create<LWQVSHostForm>().As<IOleObject>());
    site->Refuses = true;
    EXPECT_EQ(site->Again(OLEIVERB_UIACTIVATE), E_FAIL);
    EXPECT_FALSE(site->IsActive());
    site->Refuses = false;
    EXPECT_EQ(site->Again(OLEIVERB_UIACTIVATE), S_OK);
    EXPECT_TRUE(site->IsActive());
    site->Close();
    DestroyWindow(frame);
}

TEST_F(Container, MayTakeTheControlInAndAnswerForIt) {
    struct TOuter : TComObject<TImplements<IPersist>> {
        STDMETHODIMP GetClassID(CLSID*) override { return E_NOTIMPL; }
        TComPtr<IUnknown> Inner;
    };
    auto outer = Make<TOuter>();
    outer->Inner = Create<LWQVSToolWindow>(outer->Identity());
    auto tools = outer->Inner.As<ITLWQVSToolWindow>();
    ASSERT_TRUE(tools);
    EXPECT_EQ(tools.As<IUnknown>(), outer->Identity());
}

TEST_F(Container, MayForgetToSayGoodByeToTheToolbars) {
    TRegistryStore layout(L"Software\\Loomwright\\LWQVS\\3.0\\EditorTools\\VS2008");
    for (bool disconnects : {true, false}) {
        layout.EraseSection(L"");
        auto tools = Create<LWQVSToolWindow>().As<ITLWQVSToolWindow>();
        ASSERT_EQ(tools->Connect(), S_OK);
        if (disconnects) {
            EXPECT_EQ(tools->Disconnect(), S_OK);
            EXPECT_TRUE(FAILED(tools->Connect()));
        }
        tools = {};
        EXPECT_TRUE(layout.Exists()) << disconnects;
    }
}

static HWND EndPoint() { return FindWindowW(nullptr, L"LWQ_COMM_ENDPOINT"); }   // there while the product runs
static TComPtr<IUnknown> LastControl;
static void CALLBACK LetGoOfIt(HWND, UINT, UINT_PTR timer, DWORD) {
    const HWND dialog = GetActiveWindow();
    if (!dialog) return;
    KillTimer(nullptr, timer);
    LastControl = {};
    EXPECT_TRUE(EndPoint());
    PostMessageW(dialog, WM_CLOSE, 0, 0);
}

TEST_F(Container, MayLetGoOfTheLastControlWhileACommandAsks) {
    constexpr LONG options = 5;
    LastControl = Create<LWQVSHostForm>();
    auto commands = Create<LWQVSEditorCommands>().As<ILWQVSEditorCommands>();
    ASSERT_TRUE(commands);
    SetTimer(nullptr, 0, 50, LetGoOfIt);
    EXPECT_EQ(commands->ExecuteCommand(options), S_OK);
    EXPECT_FALSE(LastControl);
    EXPECT_FALSE(EndPoint());
}

// The last one with the product: after a host has disconnected, commands are ignored.
TEST_F(Container, FindsTheSettingsSavedWhileItStillHoldsAControl) {
    const TNewUser user;
    THost host;
    TRegistryStore options(L"Software\\Loomwright\\LWQVS\\3.0\\Options");
    const auto held = Create<LWQVSToolWindow>();
    ASSERT_FALSE(options.Exists());
    host.Perform({{}, L"show explorer", {}, {}});   // it was there: now it goes
    EXPECT_TRUE(options.Exists());
}

// Hosts are built against the order of the operations and their dispatch ids.
TEST(TypeLibrary, KeepsTheIdsOfItsInterfaces) {
    auto ids = [](REFIID face) {
        std::vector<MEMBERID> found;
        auto info = TypeInfoOf(face);
        TYPEATTR* attributes;
        info->GetTypeAttr(&attributes);
        for (UINT i = 0; i < attributes->cFuncs; i++) {
            FUNCDESC* function;
            info->GetFuncDesc(i, &function);
            if (function->memid < 0x10000) found.push_back(function->memid);   // those above are IDispatch's own
            info->ReleaseFuncDesc(function);
        }
        info->ReleaseTypeAttr(attributes);
        return found;
    };
    std::vector<MEMBERID> client = {201, 101, 108, 102, 103, 104, 105, 106, 107};
    for (int id = 202; id <= 229; id++)
        client.push_back(id);
    EXPECT_EQ(ids(__uuidof(ILWQVSClient)), client);
    EXPECT_EQ(ids(__uuidof(ILWQVSHostForm)),
              (std::vector<MEMBERID>{201, 201, 209, 202, 203, 204, 205, 206, 207, 208, 210, 211, 212}));
    EXPECT_EQ(ids(__uuidof(ITLWQVSToolWindow)), (std::vector<MEMBERID>{201, 201, 209, 202, 203, 204}));
    EXPECT_EQ(ids(__uuidof(IVSSourceIndexerForm)), (std::vector<MEMBERID>{201, 201, 209, 202, 203, 204}));
}
