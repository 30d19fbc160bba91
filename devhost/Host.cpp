#include "Host.h"
#include "Commands.h"
#include "rtl/text/Format.h"
#include <algorithm>
#include <commctrl.h>
#include <windowsx.h>

namespace {

constexpr int ToolsHeight = 54, CaptionHeight = 22, Gap = 4, FirstItem = 1000;
THost* TheHost;

HWND MakeFrame(WNDPROC proc) {
    WNDCLASSW frame{.lpfnWndProc = proc,
                    .hIcon = LoadIconW(nullptr, IDI_APPLICATION),
                    .hCursor = LoadCursorW(nullptr, IDC_ARROW),
                    .hbrBackground = HBRUSH(COLOR_BTNFACE + 1),
                    .lpszClassName = L"StandInHost"};
    RegisterClassW(&frame);
    HWND made = CreateWindowW(frame.lpszClassName, L"Stand-in host", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, 10, 10,
                              1000, 680, nullptr, nullptr, nullptr, nullptr);
    if (!made) throw EError(L"Windows gives the host no window");   // nobody else would ever end the program
    return made;
}

HFONT TextFont() {
    NONCLIENTMETRICSW metrics{.cbSize = sizeof metrics};
    SystemParametersInfoW(SPI_GETNONCLIENTMETRICS, sizeof metrics, &metrics, 0);
    return CreateFontIndirectW(&metrics.lfMessageFont);
}

// The caption of the pane with the focus stands out.
LRESULT PaintCaption(HDC dc, bool active) {
    static const HBRUSH plain = CreateSolidBrush(RGB(214, 220, 229));
    static const HBRUSH strong = CreateSolidBrush(RGB(52, 86, 139));
    SetTextColor(dc, active ? RGB(255, 255, 255) : RGB(60, 66, 77));
    SetBkMode(dc, TRANSPARENT);
    return LRESULT(active ? strong : plain);
}

}

THost::THost()
    : Window(MakeFrame(Proc)), Status(Child(STATUSCLASSNAMEW, L"", SBARS_SIZEGRIP)),
      Editors(Child(WC_TABCONTROLW, L"", WS_CLIPSIBLINGS)) {
    auto tool = [this](const wchar_t* name, const CLSID& id, const wchar_t* caption) {
        return TPane{name,
                     &id,
                     Child(L"STATIC", L"", WS_CLIPCHILDREN),
                     *caption ? Child(L"STATIC", caption, SS_CENTERIMAGE) : nullptr,
                     {},
                     {}};
    };
    Panes[Explorer] = tool(L"explorer", __uuidof(LWQVSHostForm), L"  Explorer");
    Panes[Second] = tool(L"second", __uuidof(LWQVSHostForm), L"  Explorer");
    Panes[Tools] = tool(L"tools", __uuidof(LWQVSToolWindow), L"");
    Panes[Indexer] = tool(L"indexer", __uuidof(VSSourceIndexerForm), L"  Source indexer");
    Panes[Editor].Name = L"editor";
    Panes[Output] = {L"output",
                     nullptr,
                     Child(L"EDIT", L"", ES_MULTILINE | ES_READONLY | WS_VSCROLL),
                     Child(L"STATIC", L"  Output", SS_CENTERIMAGE),
                     {},
                     {}};
    Client = Make<TEditorClient>(Editors, *this);
    Client->Data[0] = L"Stand-in 1.0";
    Client->Data[2] = Client->Data[3] = L"IndentSize=4\r\nInsertTabs=False\r\n";
    Editors.OnOpen = [this](auto& file) { Tell(&ILWQVSHostForm::ModuleOpened, file); };
    Editors.OnClose = [this](auto& file) { Tell(&ILWQVSHostForm::ModuleClosed, file); };
    Editors.OnSwitch = [this] {
        auto* front = Editors.Front();
        Panes[Editor].Window = front ? front->Window : nullptr;
        Tell(&ILWQVSHostForm::TopModuleChange, front ? front->File.wstring() : L"");
    };
    TheHost = this;
    MakeMenu();
    ShowWindow(Window, SW_SHOW);
    SetForegroundWindow(Window);
    Perform({{}, L"show explorer", {}, {}});
}

TPath THost::Scratch() {
    static const TPath folder = [] {
        auto made = std::filesystem::temp_directory_path() / (L"stand-in-" + std::to_wstring(GetCurrentProcessId()));
        MakeFolders(made);
        return made;
    }();
    return folder;
}

THost::~THost() {
    for (auto& pane : Panes)
        ClosePane(pane);
    TheHost = nullptr;
    DestroyWindow(Window);
}

HWND THost::Child(const wchar_t* windowClass, const wchar_t* text, DWORD style) {
    static HFONT font = TextFont();
    HWND child = CreateWindowW(windowClass, text, WS_CHILD | WS_VISIBLE | style, 0, 0, 0, 0, Window, nullptr, nullptr,
                               nullptr);
    SendMessageW(child, WM_SETFONT, WPARAM(font), FALSE);
    return child;
}

void THost::MakeMenu() {
    HMENU bar = CreateMenu();
    HMENU menu = nullptr;
    std::wstring title;
    std::vector<ACCEL> keys;
    for (auto& item : MenuItems) {
        WORD id = WORD(FirstItem + (&item - MenuItems));
        if (title != item.Menu) {
            title = item.Menu;
            menu = CreatePopupMenu();
            AppendMenuW(bar, MF_POPUP, UINT_PTR(menu), item.Menu);
        }
        AppendMenuW(menu, MF_STRING, id, (item.Text + std::wstring(L"\t") + item.Key).c_str());
        if (!*item.Key) continue;
        keys.push_back(KeyNamed(item.Key));
        keys.back().cmd = id;
    }
    SetMenu(Window, bar);
    Keys = CreateAcceleratorTableW(keys.data(), int(keys.size()));
}

// Panes

void THost::Place(TPane& pane, RECT area) {
    int caption = pane.Caption ? CaptionHeight : 0, width = area.right - area.left;
    if (pane.Caption) MoveWindow(pane.Caption, area.left, area.top, width, caption, TRUE);
    MoveWindow(pane.Window, area.left, area.top + caption, width, area.bottom - area.top - caption, TRUE);
    if (pane.Site) pane.Site->Resize();
}

void THost::Arrange() {
    SendMessageW(Status, WM_SIZE, 0, 0);
    RECT area, status;
    GetClientRect(Window, &area);
    GetWindowRect(Status, &status);
    area.bottom -= status.bottom - status.top;
    for (auto& pane : Panes)
        if (pane.Tool)
            for (HWND window : {pane.Window, pane.Caption})
                if (window) ShowWindow(window, pane.Site ? SW_SHOW : SW_HIDE);

    RECT bottom = area;
    area.bottom -= BottomHeight();
    bottom.top = area.bottom + Gap;
    if (Panes[Indexer].Site) {
        int middle = area.right / 3;
        Place(Panes[Indexer], {middle + Gap, bottom.top, bottom.right, bottom.bottom});
        bottom.right = middle;
    }
    Place(Panes[Output], bottom);
    if (Panes[Explorer].Site) {
        Place(Panes[Explorer], {0, 0, SideWidth, area.bottom});
        area.left = SideWidth + Gap;
    }
    if (Panes[Second].Site) {
        Place(Panes[Second], {area.right - SideWidth, 0, area.right, area.bottom});
        area.right -= SideWidth + Gap;
    }
    if (Panes[Tools].Site) {
        Place(Panes[Tools], {area.left, 0, area.right, ToolsHeight});
        area.top = ToolsHeight + Gap;
    }
    Editors.Arrange(area);
}

// The gaps beside and below the explorer can be dragged, to see the product in panes of any size.
void THost::BeginDrag(POINT at) {
    RECT output;
    GetWindowRect(Panes[Output].Caption, &output);
    MapWindowPoints(nullptr, Window, reinterpret_cast<POINT*>(&output), 2);
    const bool isBelow = at.y >= output.top - Gap && at.y < output.top;
    const bool isBeside = at.x >= SideWidth && at.x < SideWidth + Gap;
    if (!isBelow && !isBeside) return;
    DragsSideways = !isBelow;
    DraggedTo = at;
    SetCapture(Window);
}

void THost::Drag(POINT to) {
    if (DragsSideways)
        SideWidth = std::max(0, SideWidth + int(to.x - DraggedTo.x));
    else
        BottomHeight() = std::max(CaptionHeight, BottomHeight() - int(to.y - DraggedTo.y));
    DraggedTo = to;
    Arrange();
    RedrawWindow(Window, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);   // panes have overlapped
}

void THost::OpenPane(TPane& pane) {
    pane.Site = Make<TControlSite>(pane.Window);
    pane.Site->OnTab = [this](bool back) { Walk(back); };
    pane.Site->Show(CreateFrom<IOleObject>(ProductLibrary(), *pane.Tool));
    pane.Site->Listen(Make<TEventSink>([this, &pane](const std::wstring& event) {
        Say(pane.Name + L": " + event);
        if (Hides && event == L"OnDeactivate") ClosePane(pane);   // while the control is still telling us
    }));
    Arrange();
    try {
        if (auto form = pane.Site->As<ILWQVSHostForm>()) {
            Check(form->Connect(Client));
            pane.Form = form;
        }
        if (auto tools = pane.Site->As<ITLWQVSToolWindow>()) Check(tools->Connect());
        if (auto indexer = pane.Site->As<IVSSourceIndexerForm>()) Check(indexer->Connect());
    } catch (...) {
        std::exchange(pane.Site, {})->Close();
        Arrange();
        throw;
    }
}

void THost::ClosePane(TPane& pane) {
    if (!pane.Site) return;
    if (PaneOf(GetFocus()) == &pane) FocusOn(Panes[Editor]);
    auto site = std::exchange(pane.Site, {});
    if (auto form = std::exchange(pane.Form, {})) Check(form->Disconnect());
    if (auto tools = site->As<ITLWQVSToolWindow>()) Check(tools->Disconnect());
    if (auto indexer = site->As<IVSSourceIndexerForm>()) Check(indexer->Disconnect());
    site->Close();
    Arrange();
}

// Messages

LRESULT CALLBACK THost::Proc(HWND window, UINT message, WPARAM w, LPARAM l) {
    return TheHost ? TheHost->Message(message, w, l) : DefWindowProcW(window, message, w, l);
}

LRESULT THost::Message(UINT message, WPARAM w, LPARAM l) {
    switch (message) {
    case WM_SIZE: Arrange(); break;
    case WM_LBUTTONDOWN: BeginDrag({GET_X_LPARAM(l), GET_Y_LPARAM(l)}); break;
    case WM_MOUSEMOVE:
        if (GetCapture() == Window) Drag({GET_X_LPARAM(l), GET_Y_LPARAM(l)});
        break;
    case WM_LBUTTONUP: ReleaseCapture(); break;
    case WM_SETFOCUS: FocusOn(Panes[Editor]); return 0;
    case WM_DESTROY: PostQuitMessage(0); break;
    case WM_TIMER: Tick(); break;
    case WM_NOTIFY:
        if (reinterpret_cast<NMHDR*>(l)->code == UINT(TCN_SELCHANGE)) Editors.Show(TabCtrl_GetCurSel(Editors.Tabs));
        break;
    case WM_CTLCOLORSTATIC:
        if (HWND(l) == Panes[Output].Window || Editors.Of(HWND(l))) return LRESULT(GetSysColorBrush(COLOR_WINDOW));
        return PaintCaption(HDC(w), Active && HWND(l) == Active->Caption);
    case WM_COMMAND:
        if (!l) {
            Choose(MenuItems[LOWORD(w) - FirstItem].Line);
            return 0;
        }
        if (auto* editor = Editors.Of(HWND(l)); editor && HIWORD(w) == EN_CHANGE) {
            editor->Changed();
            Client->Data[4] = Format(L"%d.%d.%s", editor->Send(EM_GETFIRSTVISIBLELINE), editor->Selection().End.Line,
                                     editor->File.wstring());   // where the user has typed last
            if (!Forgets) Tell(&ILWQVSHostForm::ModuleModified, editor->File.wstring());
            if (TellsAtOnce) DeliverNews();
        }
        break;
    }
    return DefWindowProcW(Window, message, w, l);
}

void THost::Serve(MSG& message) {
    if (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST)
        for (auto& pane : Panes)
            if (auto site = pane.Site; site && site->TakesKey(message)) return;
    bool isTab = message.message == WM_KEYDOWN && message.wParam == VK_TAB;
    if (isTab && message.hwnd == Panes[Output].Window) return Walk(GetKeyState(VK_SHIFT) < 0);
    if (TranslateAcceleratorW(Window, Keys, &message)) return;
    auto* doubleClicked = message.message == WM_LBUTTONDBLCLK ? Editors.Of(message.hwnd) : nullptr;
    const auto place = doubleClicked ? doubleClicked->Selection().End : TTextPos();   // by the first click
    TranslateMessage(&message);
    DispatchMessageW(&message);
    if (!doubleClicked) return;
    ReleaseCapture();                     // or a mouse that still moves would select up to where it is
    doubleClicked->SelectNameAt(place);   // an edit window selects all up to the next blank
}

void THost::Run() {
    for (MSG message; GetMessageW(&message, nullptr, 0, 0) > 0;) {
        for (auto& editor : Editors.Opened())
            editor->BeginStep();
        Serve(message);
        if (!HIWORD(GetQueueStatus(QS_ALLINPUT & ~QS_TIMER))) Idle();   // a player's timer does not count
    }
}

void THost::Idle() {
    if (!HoldsNews) DeliverNews();
    ForEachForm([](auto& form) { form.ApplicationIdle(); });
    if (auto* pane = PaneOf(GetFocus()); pane != std::exchange(Active, pane))
        for (auto& changed : Panes)
            InvalidateRect(changed.Caption, nullptr, TRUE);
    auto* front = Editors.Front();
    auto caret = front ? front->ToVirtual(front->Selection().End) : TTextPos();
    auto where = front ? Format(L"  %s     Ln %d   Col %d", front->File.filename().wstring(), caret.Line + 1,
                                caret.Column + 1)
                       : L"  Ready";
    if (where != WindowText(Status)) SetWindowTextW(Status, where.c_str());
}

// The product hears of changes when the host has nothing else to do, or when it asks.
void THost::Tell(TTell tell, const std::wstring& file) {
    std::pair news(tell, file);
    if (News.empty() || News.back() != news) News.push_back(news);
}

void THost::DeliverNews() {
    for (auto& [tell, file] : std::exchange(News, {})) {
        if (HoldsTabs && tell == TTell(&ILWQVSHostForm::TopModuleChange))
            News.emplace_back(tell, file);
        else
            ForEachForm([&](auto& form) { (form.*tell)(TBstr(file)); });
    }
}

// Transcripts

void THost::Choose(const std::wstring& line) {
    Say((Player ? L"menu: " : L"> ") + line);
    Perform({{}, line, {}, {}});
}

void THost::Write(const std::wstring& line) {
    constexpr int most = 20000;   // the pane takes some more, and becomes slow with longer texts
    if (GetWindowTextLengthW(Panes[Output].Window) > most) SetWindowTextW(Panes[Output].Window, L"");
    SendMessageW(Panes[Output].Window, EM_SETSEL, WPARAM(-1), -1);
    SendMessageW(Panes[Output].Window, EM_REPLACESEL, FALSE, LPARAM((line + L"\r\n").c_str()));
}

bool THost::Play(TTranscript& transcript) {
    Player = &transcript;
    SetTimer(Window, 1, USER_TIMER_MINIMUM, nullptr);
    Run();
    KillTimer(Window, 1);
    if (!transcript.AtEnd) Player->Say(L"failed: the window was closed before the end");
    Player = nullptr;
    for (auto& pane : Panes)
        ClosePane(pane);
    return ComesToRest() && transcript.AtEnd;
}

// Timers tick when no other message is waiting, also while a dialog is open.
void THost::Tick() {
    BYTE released[256] = {};
    SetKeyboardState(released);
    SayFocus();
    const bool isOver = Player->AtEnd || !Player->Next([this](auto& step) {
        if (&step != std::exchange(Played, &step)) Write(L"> " + step.Line);   // who looks does so several times
        Perform(step);
    });
    if (!isOver) return;
    EndMenu();   // one that is still open swallows the next message: then it comes again
    PostQuitMessage(0);
}

// Without controls COM may unload the library.
bool THost::ComesToRest() {
    auto unused = reinterpret_cast<HRESULT(WINAPI*)()>(
        reinterpret_cast<void*>(GetProcAddress(GetModuleHandleW(L"LWQVSHost.dll"), "DllCanUnloadNow")));
    for (int tries = 0; tries < 100; tries++) {
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);)
            Serve(message);
        if (unused() == S_OK) return true;
        Sleep(10);
    }
    Say(L"failed: an object was left behind");
    return false;
}
