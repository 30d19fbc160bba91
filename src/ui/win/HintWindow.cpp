#include "ui/views/Hint.h"
#include "ui/win/Window.h"

namespace {

// One hint is offered at a time, and shown when the mouse has rested for a moment.
class THintWindow {
public:
    void Offer(TControl& over, const THint& hint) {
        if (hint.Text.empty() && Over && Over != &over) return;   // the other one's hint stays
        if (Over == &over && hint.Place == Hint.Place && hint.Text == Hint.Text) return;
        Close();
        if (hint.Text.empty()) return;
        Over = &over;
        Hint = hint;
        Timer = SetTimer(nullptr, 0, hint.AtOnce ? 100 : 500, Open);
    }

    // Whoever clicks or types has read it: it comes again when the mouse has been elsewhere.
    void Dismiss() {
        if (Timer) KillTimer(nullptr, Timer);
        Timer = 0;
        if (View) View->Window.reset();
        View.reset();
    }

    static THintWindow& Only() {
        static THintWindow only;
        return only;
    }

private:
    void Close() {
        Dismiss();
        Over = nullptr;
        Hint = {};
    }

    static void CALLBACK Open(HWND, UINT, UINT_PTR timer, DWORD) {
        KillTimer(nullptr, timer);
        auto& self = Only();
        if (timer == self.Timer) Guard([&] { self.Show(); });
    }

    // Below the mouse, or exactly over the text that was cut off.
    void Show() {
        Timer = 0;
        HWND window = HandleOf(*Over);
        if (!window || !IsWindowVisible(window)) return Close();
        View = std::make_unique<THintView>(*Over, Hint);
        TNeed need = View->Need();
        POINT p;
        GetCursorPos(&p);
        p.y += GetSystemMetrics(SM_CYCURSOR) * 2 / 3;
        if (Hint.Covers) {
            p = {Hint.Place.Left - Gap(), Hint.Place.Top + (Hint.Place.Height - need.Height) / 2};
            ClientToScreen(window, &p);
        }
        if (Hint.Beside) {
            p = {Hint.Place.Left + Hint.Place.Width, Hint.Place.Top};
            ClientToScreen(window, &p);
        }
        MONITORINFO monitor{.cbSize = sizeof monitor};
        GetMonitorInfoW(MonitorFromPoint(p, MONITOR_DEFAULTTONEAREST), &monitor);
        if (Hint.Beside && p.x + need.Width > monitor.rcWork.right) p.x -= Hint.Place.Width + need.Width;
        p.x = std::max(monitor.rcWork.left, std::min<LONG>(p.x, monitor.rcWork.right - need.Width));
        if (p.y + need.Height > monitor.rcWork.bottom) p.y -= need.Height + GetSystemMetrics(SM_CYCURSOR);
        View->Window = MakePainted(*View, window);
        SetWindowPos(HandleOf(*View), HWND_TOPMOST, p.x, p.y, need.Width, need.Height, SWP_NOACTIVATE | SWP_SHOWWINDOW);
    }

    TControl* Over = nullptr;
    THint Hint;
    UINT_PTR Timer = 0;
    std::unique_ptr<THintView> View;
};
}

void OfferHint(TControl& over, const THint& hint) { THintWindow::Only().Offer(over, hint); }
void DismissHint() { THintWindow::Only().Dismiss(); }
