/*
 * Works the host at random, one step for each tick of a timer on the main thread, until the wanted
 * number of steps is done. A step either performs a verb of the host or posts input to a window,
 * and which one is drawn from a seeded source of chance. After a command the next steps compare
 * the texts, undo the command and compare again; what differs is logged and counted as a fault. A
 * second thread watches that the ticks go on, and ends the process when they stop.
 */
#include "RandomUser.h"
#include "commands/CommandTable.h"
#include "rtl/text/Format.h"
#include "SeenWindows.h"
#include "support/Crashes.h"
#include <cstdio>
#include <thread>

// A timer's callback gets no pointer of ours, so Tick finds the user here. That allows one
// TRandomUser at a time.
static TRandomUser* TheUser;
static constexpr int UndoLast = 6, SelectAndCut = 20, SelectAndPaste = 22;   // commands

TRandomUser::TRandomUser(const TOptions& options) : Options(options), Chance(options.Seed) {
    TheUser = this;
    // The user works on copies, written as UTF-8 into the folder. They keep only the file's name,
    // so of two sources with the same name the later one replaces the earlier.
    for (auto& source : Chance.Sources(Options.Sources, 14)) {
        const TPath copy = Options.Folder / source.filename();
        SaveBytes(copy, Utf8(TTextFile::Load(source).Text));
        Files.push_back(copy.wstring());
    }
    if (Options.IsToldAtOnce) Do(L"atonce");
}

TRandomUser::~TRandomUser() { TheUser = nullptr; }

int TRandomUser::Work() {
    HANDLE mainThread;
    // GetCurrentThread gives a pseudo handle that means whichever thread uses it. The watcher
    // needs a real one, or it would suspend itself.
    DuplicateHandle(GetCurrentProcess(), GetCurrentThread(), GetCurrentProcess(), &mainThread, 0, FALSE,
                    DUPLICATE_SAME_ACCESS);
    // EndOfStack is called here, while still on the main thread, and not in the watcher. The
    // jthread stops and joins when Work returns, so closing the panes below is watched as well.
    std::jthread watcher(
        [=, this, end = crashes::EndOfStack()](const std::stop_token& stop) { WatchForHangs(mainThread, end, stop); });
    TTranscript answers({});
    Host.Player = &answers;
    const auto timer = SetTimer(nullptr, 0, USER_TIMER_MINIMUM, Tick);
    Host.Run();
    KillTimer(nullptr, timer);
    Host.Client->Troubles.clear();   // nobody is left who could answer a question
    for (auto& pane : Host.Panes)
        Host.ClosePane(pane);
    if (!Host.ComesToRest()) Faults++;
    // Say would otherwise go on writing to answers, which ends with this method.
    Host.Player = nullptr;
    Log(Format(L"END, %d faults", Faults));
    return Faults;
}

void CALLBACK TRandomUser::Tick(HWND, UINT, UINT_PTR, DWORD) {
    // The message loops of modal dialogs and menus dispatch this timer too. So steps go on while a
    // command is still waiting inside its dialog.
    if (TheUser) TheUser->TakeStep();
}

static bool IsInMenu() {
    GUITHREADINFO info{.cbSize = sizeof info};
    return GetGUIThreadInfo(GetCurrentThreadId(), &info) && info.flags & (GUI_INMENUMODE | GUI_POPUPMENUMODE);
}

static bool IsInDialog(HWND host) {
    const HWND active = GetActiveWindow();
    return !IsWindowEnabled(host) || (active && active != host && GetWindow(active, GW_OWNER));
}

void TRandomUser::TakeStep() {
    LastStep = GetTickCount();
    // Key leaves Ctrl, Shift or Alt held in this thread's keyboard state. Without this they would
    // also count for later clicks and letters.
    BYTE released[256] = {};
    SetKeyboardState(released);
    const bool isInside = IsInMenu() || IsInDialog(Host.Window);
    // Steps beyond the limit are taken as long as a dialog or menu is open, so that the run ends
    // in the host's own window.
    if (Step >= Options.Steps && !isInside) return PostQuitMessage(0);
    // Such a tick has renewed LastStep but does not count in Step: a full queue is no hang, only
    // missing ticks are.
    if (HIWORD(GetQueueStatus(QS_POSTMESSAGE))) return;   // the last step is not done yet
    Step++;
    if (!IsWindowVisible(GetActiveWindow())) {   // back from a window that is gone, or from another program
        // If a dialog is open, this is the dialog and not the host's window behind it.
        const HWND popup = GetLastActivePopup(Host.Window);
        SetForegroundWindow(IsWindowVisible(popup) ? popup : Host.Window);
    }
    try {
        if (isInside)
            WorkInDialog();
        else
            WorkInHost();
    } catch (const std::exception& error) {
        // Perform reports the failures of verbs itself. This is for what is called without it,
        // such as FocusOn, and it is not counted as a fault.
        Log(L"refused: " + Wide(error.what()));
    }
}

void TRandomUser::WatchForHangs(HANDLE mainThread, const void* const* endOfStack, const std::stop_token& stop) const {
    constexpr DWORD patience = 60'000;
    constexpr UINT hangs = 98;
    while (GetTickCount() - LastStep < patience) {
        if (stop.stop_requested()) return;
        Sleep(100);
    }
    Log(L"HANG");
    // The registers of a thread can be read reliably only while it stands still.
    SuspendThread(mainThread);
    CONTEXT context{};
    context.ContextFlags = CONTEXT_FULL;
    GetThreadContext(mainThread, &context);
    crashes::PrintCallers(context, endOfStack);
    std::fflush(stdout);
    // Ends without destructors, which would wait for the thread that hangs. The exit code 98 tells
    // a hang from a dialog that could not be left, which gives 97.
    TerminateProcess(GetCurrentProcess(), hangs);
}

void TRandomUser::Log(const std::wstring& what) const {   // at once: he may be gone in the next moment
    std::printf("%d> %s\n", Step.load(), Utf8(what).c_str());
    std::fflush(stdout);
}

void TRandomUser::Do(const std::wstring& line) {
    // Logged before it is done, so that the last line names the culprit if the process dies in it.
    Log(line);
    Host.Perform({{}, line, {}, {}});
}

// In the host's window

void TRandomUser::WorkInHost() {
    StepsInDialog = 0;
    // Comes before any other choice, since another edit between a command and its check would
    // spoil the comparison.
    if (UndoesCommand()) return;
    auto* front = Host.Editors.Front();
    // One roll decides, and the limits below add up: 0 and 1 open a file, 2 closes one, 3 to 17
    // select (15 in 100), 18 to 55 run a command (38 in 100).
    const int choice = Chance.Below(100);
    if (!front || choice < 2) return Do(L"open " + Chance.AnyOf(Files));
    if (choice < 3) return Do(L"close");
    if (choice < 18) return Select(*front);
    if (choice < 56) return RunCommand(*front);
    if (choice < 64) {
        Do(L"focus editor");
        return choice < 62 ? Type(Chance.Code()) : Press(Chance.AnyOf({L"Delete", L"Backspace", L"Enter", L"Down"}));
    }
    if (choice < 66) return Do(L"undo");
    if (choice < 67) return Do(L"save");
    if (choice < 68) return Do(Chance.AnyOf({L"show second", L"show indexer", L"show tools", L"show explorer"}));
    if (choice < 97) return WorkInPane();
    if (choice < 98) return Do(L"indexer " + std::to_wstring(Chance.Below(14)));
    // With Fails set the last two in a hundred always end here, so the lines below are for runs
    // without it.
    if (Options.Fails) return MakeTrouble();
    if (Chance.OneIn(5)) return Do(Chance.AnyOf({L"readonly", L"passivate", L"busy"}));
    if (Options.Hides && Chance.OneIn(5)) Do(L"autohide");
}

void TRandomUser::Select(const TEditor& front) {
    const auto text = front.Text();
    const int length = int(text.size());
    // No editor lets its user go between the two letters of a line's end, as the window of the stand-in would.
    auto before = [&](int place) { return text.substr(0, size_t(place)).ends_with(L'\r') ? place - 1 : place; };
    // In "ab\r\ncd" place 3 lies between the two letters and becomes 2, while 4 stays. The + 1
    // lets the caret stand behind the last letter, and also serves an empty text.
    const int start = before(Chance.Below(length + 1));
    const int end = Chance.OneIn(3) ? before(std::min(length, start + Chance.Below(Chance.OneIn(2) ? 30 : 600)))
                                    : start;
    Log(Format(L"select %d to %d in %s", start, end, front.File.filename().wstring()));
    front.Send(EM_SETSEL, WPARAM(start), end);
}

void TRandomUser::MakeTrouble() {
    static const TLines operations = {L"InsertLines", L"DeleteLines",  L"ReplaceCode",  L"BeginEdit", L"GetModuleCode",
                                      L"OpenModule",  L"GetCursorPos", L"SetCursorPos", L"ShowError", L"GetTopModule"};
    // Troubles add up over the steps until this clears them all. While there is one, UndoesCommand
    // drops its check.
    if (Chance.OneIn(3)) {
        Log(L"all operations work again");
        return Host.Client->Troubles.clear();
    }
    const auto& operation = Chance.AnyOf(operations);
    Do(Chance.OneIn(2) ? L"refuse " + operation : L"fail " + operation + L" Out of memory");
}

void TRandomUser::WorkInPane() {
    static const TLines keys = {L"Ctrl+E", L"Ctrl+M", L"Ctrl+P", L"Ctrl+I",    L"Ctrl+L",    L"Ctrl+X", L"Ctrl+C",
                                L"Ctrl+V", L"Ctrl+N", L"Ctrl+H", L"Ctrl+A",    L"Ctrl+F",    L"Ctrl+1", L"Delete",
                                L"Insert", L"F2",     L"F5",     L"Alt+Enter", L"Backspace", L"Enter",  L"Down",
                                L"Up",     L"Home",   L"End",    L"Left",      L"Right",     L"Tab",    L"Space"};
    // The explorer is listed twice and so gets two picks in five.
    auto& pane =
        Host.Panes[Chance.AnyOf({THost::Explorer, THost::Explorer, THost::Second, THost::Indexer, THost::Tools})];
    if (!pane.Site) return;
    if (Chance.OneIn(2)) {
        const auto windows = UsableWindowsIn(pane.Window);
        if (!windows.empty()) Click(Chance.AnyOf(windows));
        return;
    }
    // Mostly the focus stays where it is. Keys and letters go to whatever has it, which may be the
    // editor or another pane.
    if (Chance.OneIn(3)) Host.FocusOn(pane);
    if (Chance.OneIn(4)) return Type(Chance.Name());
    Press(Chance.AnyOf(keys));
}

// Commands

static const std::vector<int>& CommandsOfHosts() {
    static const std::vector<int> ids = [] {
        std::vector<int> found;
        for (auto& command : EditorCommandTable())
            if (command.Ids.First >= 0) found.push_back(command.Ids.First);
        return found;
    }();
    return ids;
}

void TRandomUser::RunCommand(const TEditor& front) {
    // One in twenty is any number below 130, whether the table has such a command or not.
    const int id = Chance.OneIn(20) ? Chance.Below(130) : Chance.AnyOf(CommandsOfHosts());
    const bool leavesUndoToEditor = id == UndoLast || id == SelectAndCut || id == SelectAndPaste;
    if (!leavesUndoToEditor) {
        // Must be kept before Do, which may not return until later ticks have worked through the
        // command's dialogs. The texts of all open files are taken, to notice changes in the wrong
        // one.
        Done = TDone{id, front.File.wstring(), {}};
        for (auto& editor : Host.Editors.Opened())
            Done->Texts[editor->File.wstring()] = editor->Text();
    }
    SaveBytes(Options.Folder / L"last.txt", Utf8(front.Text()));   // should this command be the one
    Do(L"command " + std::to_wstring(id));
}

bool TRandomUser::UndoesCommand() {
    if (!Done) return false;
    // Done is emptied first, so each early return below gives up the check. A check takes two
    // calls: if command 30 turns "a" into "ab", the first call sends command 6 and puts Done back
    // with IsUndone, and the second expects "a" again. Only WorkInHost calls this, so open dialogs
    // are finished first.
    auto done = *std::exchange(Done, {});
    auto* front = Host.Editors.Front();
    const bool mayFail = !Host.Client->Troubles.empty();   // then the user is told, and can try again
    const bool isConnected = Host.Panes[THost::Explorer].Form ||
                             Host.Panes[THost::Second].Form;   // else no command runs
    if (!front || front->File.wstring() != done.File || mayFail || !isConnected) return false;
    const auto& before = done.Texts[done.File];
    const auto text = front->Text();
    if (done.IsUndone) {
        if (text == before) return false;
        const auto name = Format(L"undo%d", ++Faults);
        Log(Format(L"UNDO DIFFERS after command %d, see %s-*.txt", done.Command, name));
        SaveBytes(Options.Folder / (name + L"-before.txt"), Utf8(before));
        SaveBytes(Options.Folder / (name + L"-undone.txt"), Utf8(text));
        return false;
    }
    // Runs before the undo is sent. Files that were opened since the command have no earlier text
    // and are passed over.
    for (auto& editor : Host.Editors.Opened()) {
        const auto known = done.Texts.find(editor->File.wstring());
        if (editor.get() == front || known == done.Texts.end() || known->second == editor->Text()) continue;
        Log(Format(L"ANOTHER FILE HAS CHANGED with command %d: %s", done.Command, known->first));
        Faults++;
    }
    if (text == before) return false;
    done.IsUndone = true;
    Done = std::move(done);
    // Sent by Do and not by RunCommand, which would pick a command of its own.
    Do(L"command " + std::to_wstring(UndoLast));
    return true;
}

// In dialogs and menus

void TRandomUser::WorkInDialog() {
    constexpr int enough = 40, stuck = 500;
    constexpr UINT cannotLeave = 97;
    static const TLines menuKeys = {L"Down", L"Down", L"Down", L"Up", L"Right", L"Enter", L"Left"};
    static const TLines keys = {L"Down",  L"Up",  L"Home",  L"End",    L"PageDown",  L"PageUp",    L"Left",
                                L"Right", L"Tab", L"Space", L"Delete", L"Insert",    L"F2",        L"Enter",
                                L"Tab",   L"F4",  L"Tab",   L"Ctrl+A", L"Shift+Tab", L"Backspace", L"Shift+Down"};
    const HWND active = GetActiveWindow();
    // Counts every step since the last one in the host's window, over nested dialogs and menus
    // too. From the 41st on the user mainly tries to leave, and the 501st ends the process.
    const bool hasEnough = ++StepsInDialog > enough;
    if (StepsInDialog == 1) Log(L"dialog '" + WindowText(active) + L"'");
    if (StepsInDialog > stuck) {
        Log(L"STUCK in '" + WindowText(active) + L"'");
        TerminateProcess(GetCurrentProcess(), cannotLeave);
    }
    if (IsInMenu()) return Press(hasEnough || Chance.OneIn(6) ? L"Escape" : Chance.AnyOf(menuKeys));

    // The same roll runs through all the lines below, and a button that isn't there passes it on.
    // With a roll of 10 and none of the named buttons, the first limit that fits is 23, so Escape
    // is pressed. After enough steps 30 to 59 fall through to WM_CLOSE in the same way, and 70 or
    // more click anywhere.
    const int choice = Chance.Below(100);
    if (hasEnough) {
        if (choice < 30) return Press(L"Escape");
        if (choice < 60 && ClickOneOf({L"Cancel", L"Close", L"No", L"OK"})) return;
        if (choice < 70) return void(PostMessageW(active, WM_CLOSE, 0, 0));
    }
    if (choice < 14 && ClickOneOf({L"OK", L"Yes", L"Close"})) return;
    if (choice < 21 && ClickOneOf({L"Cancel", L"No", L"Close"})) return;
    if (choice < 23) return Press(L"Escape");
    if (choice < 45) return Type(Chance.Name());
    if (choice < 65) return Press(Chance.AnyOf(keys));
    const auto windows = UsableWindowsIn(active);
    if (!windows.empty()) Click(Chance.AnyOf(windows));
}

void TRandomUser::Type(const std::wstring& text) { Do(L"type " + text); }

bool TRandomUser::ClickOneOf(const std::set<std::wstring>& captions) {
    // The order of the windows decides, not that of the captions. The verb then looks the caption
    // up again in the active window.
    for (HWND window : UsableWindowsIn(GetActiveWindow())) {
        const auto caption = Plain(WindowText(window));
        if (ClassOf(window) != L"Button" || !captions.contains(caption)) continue;
        Do(L"click " + caption);
        return true;
    }
    return false;
}

void TRandomUser::Click(HWND window) {
    // Of the ten kinds 0, 1 and 2 are special, and 3 to 9 are simple clicks.
    enum { Right, Drag, Double, Kinds = 10 };   // mostly it is a simple click
    RECT area;
    GetClientRect(window, &area);
    const POINT from{Chance.Below(area.right), Chance.Below(area.bottom)};
    const POINT to{Chance.Below(area.right), Chance.Below(area.bottom)};
    const int kind = Chance.Below(Kinds);
    Log(Format(L"click '%s' at %d,%d (%d)", Plain(WindowText(window)).substr(0, 60), from.x, from.y, kind));
    POINT onScreen = from;
    ClientToScreen(window, &onScreen);
    // The messages are posted straight to the window, even if another covers it. The cursor is
    // moved along for code that asks where it is.
    SetCursorPos(onScreen.x, onScreen.y);
    auto post = [&](UINT message, WPARAM keys, POINT at) {
        PostMessageW(window, message, keys, MAKELPARAM(at.x, at.y));
    };
    post(WM_MOUSEMOVE, 0, from);
    if (kind == Right) {
        post(WM_RBUTTONDOWN, MK_RBUTTON, from);
        return post(WM_RBUTTONUP, 0, from);
    }
    post(WM_LBUTTONDOWN, MK_LBUTTON, from);
    if (kind == Drag) {
        post(WM_MOUSEMOVE, MK_LBUTTON, {(from.x + to.x) / 2, (from.y + to.y) / 2});
        post(WM_MOUSEMOVE, MK_LBUTTON, to);
    }
    post(WM_LBUTTONUP, 0, kind == Drag ? to : from);
    // Windows reports a double click as down, up, double click, up; the first two have been posted
    // already.
    if (kind == Double) {
        post(WM_LBUTTONDBLCLK, MK_LBUTTON, from);
        post(WM_LBUTTONUP, 0, from);
    }
}
