// What the stand-in can do, each by its name.
#include "Host.h"
#include "Picture.h"
#include "rtl/settings/Registry.h"
#include "SeenWindows.h"
#include <algorithm>
#include <commdlg.h>

const THost::TVerb THost::Verbs[] = {
    // Files and the editor. In a text "$$" stands for the caret and "[|...|]" for what is selected.
    {L"open", &THost::Open},   // FILE, with its text if it is new; without FILE it asks
    {L"text", &THost::Text},   // says the text of the front file
    {L"save", &THost::Save},
    {L"close", &THost::Close},
    {L"undo", &THost::Undo},
    {L"readonly", &THost::ReadOnly},     // the front file; once more: no longer
    {L"bookmarks", &THost::Bookmarks},   // says their lines
    {L"caret", &THost::Caret},           // LINE COLUMN, both from 1, as the status bar tells them
    {L"edit", &THost::Edit},             // LINE TEXT: another program writes this line there

    // The product
    {L"command", &THost::Command},          // NUMBER
    {L"passivate", &THost::Passivate},      // the commands
    {L"indexer", &THost::IndexerCommand},   // NUMBER of one of its own commands
    {L"request", &THost::Request},          // TEXT of another program
    {L"show", &THost::ShowPane},            // PANE: opens or closes the control there
    {L"autohide", &THost::AutoHide},        // a control closes when it gives the focus back; once more: no longer

    // The user
    {L"look", &THost::Look},         // PANE: says what is seen there; without PANE, in the active window
    {L"focus", &THost::FocusPane},   // PANE: explorer, tools, editor, second, indexer, output
    {L"next", &THost::Next},         // or "next back"
    {L"click", &THost::Click},       // TEXT of a control, of a toolbar's button or of a row; or PANE: TEXT
    {L"menu", &THost::Menu},         // TEXT of the same, which gets a right click
    {L"mouse", &THost::Mouse},       // X Y in the active window's picture; then right, double, or to X Y
    {L"type", &THost::Type},         // TEXT
    {L"key", &THost::Key},           // NAME, like Shift+Tab
    {L"picture", &THost::Picture},   // FILE.png: what is seen of the active window, see scripts/try

    // Trouble, and what went over the boundary
    {L"refuse", &THost::Refuse},       // OPERATION answers that it can't
    {L"fail", &THost::Fail},           // OPERATION TEXT
    {L"allow", &THost::Allow},         // OPERATION works again
    {L"when", &THost::When},           // OPERATION VERB...: does it in the middle of the next such call
    {L"forget", &THost::Forget},       // VERB...: does it, and never reports what that changes in a text
    {L"busy", &THost::Busy},           // changes are reported only when the product asks; once more: no longer
    {L"latetabs", &THost::LateTabs},   // that another file is in front is not even reported then; once more: no longer
    {L"atonce", &THost::AtOnce},       // changes are reported at once, in the middle of a call; once more: no longer
    {L"logoff", &THost::LogOff},   // SECTION: the user's session ends; says the lines that the product has kept there
    {L"vanish", &THost::Vanish},   // the program ends at once, and still holds the controls
    {L"calls", &THost::Calls},     // OPERATIONS: says which of these, or of all, were called since the last time
    {L"give", &THost::Give},       // INDEX with the client data that the product will read
    {L"received", &THost::Received},   // INDEX: says the client data that the product has sent
};

ACCEL KeyNamed(std::wstring_view name) {
    struct TName {
        std::wstring_view Text;
        int Value;
    };
    static constexpr TName modifiers[] = {{L"Ctrl+", FCONTROL}, {L"Shift+", FSHIFT}, {L"Alt+", FALT}};
    static constexpr TName keys[] = {{L"Tab", VK_TAB},       {L"Enter", VK_RETURN},  {L"Escape", VK_ESCAPE},
                                     {L"Space", VK_SPACE},   {L"Delete", VK_DELETE}, {L"Backspace", VK_BACK},
                                     {L"Insert", VK_INSERT}, {L"Home", VK_HOME},     {L"End", VK_END},
                                     {L"PageUp", VK_PRIOR},  {L"PageDown", VK_NEXT}, {L"Left", VK_LEFT},
                                     {L"Up", VK_UP},         {L"Right", VK_RIGHT},   {L"Down", VK_DOWN}};
    ACCEL key{FVIRTKEY, 0, 0};
    std::wstring_view rest = name;
    for (auto& [text, flag] : modifiers)
        if (rest.starts_with(text)) {
            key.fVirt |= flag;
            rest.remove_prefix(text.size());
        }
    if (rest.size() == 1) key.key = rest[0];
    if (rest.size() > 1 && rest[0] == L'F') key.key = WORD(VK_F1 - 1 + wcstol(rest.data() + 1, nullptr, 10));
    for (auto& [text, code] : keys)
        if (rest == text) key.key = WORD(code);
    return key.key ? key : throw EError(L"Unknown key " + std::wstring(name));
}

namespace {

std::wstring AskFileName(HWND owner) {
    wchar_t name[MAX_PATH] = L"";
    OPENFILENAMEW ask{.lStructSize = sizeof ask,
                      .hwndOwner = owner,
                      .lpstrFilter = L"Sources\0*.cs;*.pas\0All files\0*.*\0",
                      .lpstrFile = name,
                      .nMaxFile = MAX_PATH,
                      .Flags = OFN_FILEMUSTEXIST | OFN_NOCHANGEDIR};
    return GetOpenFileNameW(&ask) ? name : throw EAbort();
}

// The first word of a line, and the rest.
std::pair<std::wstring, std::wstring> FirstWord(const std::wstring& line) {
    auto space = std::min(line.find(L' '), line.size());
    return {line.substr(0, space), line.substr(std::min(space + 1, line.size()))};
}

// Takes a mark out of the text and says where it stood.
std::optional<TTextPos> TakeMark(TLines& lines, std::wstring_view mark) {
    for (int line = 0; line < int(lines.size()); line++)
        if (auto at = lines[line].find(mark); at != std::wstring::npos) {
            lines[line].erase(at, mark.size());
            return TTextPos{line, int(at)};
        }
    return {};
}

}

// A transcript knows the folder of the new files by this name only.
static constexpr std::wstring_view ScratchName = L"%SCRATCH%";
static void ReplaceAll(std::wstring& text, std::wstring_view what, std::wstring_view by) {
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
}

void THost::Say(const std::wstring& said) {
    std::wstring line = said;
    ReplaceAll(line, Scratch().wstring(), ScratchName);
    if (Player) Player->Say(line);
    Write(line);
}

void THost::Perform(const TStep& step) {
    auto [name, about] = FirstWord(step.Line);
    ReplaceAll(about, ScratchName, Scratch().wstring());
    auto verb = std::ranges::find(Verbs, name, &TVerb::Name);
    try {
        if (verb == std::end(Verbs)) throw EError(L"Unknown verb");
        (this->*verb->Do)(about, step);
    } catch (const EAbort&) {
    } catch (const std::exception& error) {
        Say(L"failed: " + Wide(error.what()));
    }
}

// Files and the editor

void THost::Open(const std::wstring& name, const TStep& step) {
    if (step.Text.empty()) return void(Editors.Open(name.empty() ? AskFileName(Window) : name));
    auto lines = step.Text;
    auto start = TakeMark(lines, L"[|"), end = TakeMark(lines, L"|]"), caret = TakeMark(lines, L"$$");
    auto file = Scratch() / name;
    MakeFolders(file.parent_path());
    SaveBytes(file, Utf8(JoinLines(lines)));
    auto& editor = Editors.Open(file);
    if (start && end)
        editor.Select({*start, *end});
    else if (caret)
        editor.Select({*caret, *caret});
}

void THost::Text(const std::wstring&, const TStep&) {
    auto* front = Editors.Front();
    if (!front) return;
    auto lines = SplitLines(front->Text());
    auto [start, end] = front->Selection();
    lines.resize(std::max<size_t>(lines.size(), end.Line + 1));
    if (start != end) {
        lines[end.Line].insert(end.Column, L"|]");
        lines[start.Line].insert(start.Column, L"[|");
    } else
        lines[end.Line].insert(end.Column, L"$$");
    for (auto& line : lines)
        Say(L"| " + line);
}

void THost::Save(const std::wstring&, const TStep&) {
    if (Editors.Front()) Editors.Front()->Save();
}
void THost::Undo(const std::wstring&, const TStep&) {
    if (Editors.Front()) Editors.Front()->Undo();
}

void THost::Close(const std::wstring&, const TStep&) { Editors.CloseFront(); }

void THost::ReadOnly(const std::wstring&, const TStep&) {
    if (auto* front = Editors.Front()) front->SetReadOnly(!front->ReadOnly());
}

void THost::Bookmarks(const std::wstring&, const TStep&) {
    if (auto* front = Editors.Front())
        for (auto [number, line] : front->Bookmarks)
            Say(std::to_wstring(number) + L": line " + std::to_wstring(line + 1));
}

void THost::Caret(const std::wstring& lineAndColumn, const TStep&) {
    auto [line, column] = FirstWord(lineAndColumn);
    const TTextPos pos{std::stoi(line) - 1, std::stoi(column) - 1};
    if (auto* front = Editors.Front()) front->Select({pos, pos});
}

void THost::Edit(const std::wstring& lineAndText, const TStep&) {
    auto [line, text] = FirstWord(lineAndText);
    const TTextPos start{std::stoi(line) - 1, 0};
    if (auto* front = Editors.Front()) front->Replace({start, start}, text + L"\r\n");
}

// The product

// By way of the explorer, or, when there is none, of the commands object.
void THost::Command(const std::wstring& id, const TStep&) {
    for (auto& pane : Panes)
        if (auto form = pane.Form) return Check(form->EditorCommand(std::stoi(id)));
    Check(CreateFrom<ILWQVSEditorCommands>(ProductLibrary(), __uuidof(LWQVSEditorCommands))
              ->ExecuteCommand(std::stoi(id)));
}

void THost::IndexerCommand(const std::wstring& id, const TStep&) {
    if (!Panes[Indexer].Site) OpenPane(Panes[Indexer]);   // which takes the focus only if the command wants it
    Check(Panes[Indexer].Site->As<IVSSourceIndexerForm>()->Command(std::stoi(id)));
}

void THost::Passivate(const std::wstring&, const TStep&) {
    Check(CreateFrom<ILWQVSEditorCommands>(ProductLibrary(), __uuidof(LWQVSEditorCommands))->Passivate());
}

// In the user's code page, as old programs do.
void THost::Request(const std::wstring& text, const TStep&) {
    HWND endPoint = FindWindowW(nullptr, L"LWQ_COMM_ENDPOINT");
    if (!endPoint) throw EError(L"Nobody takes requests");
    SendMessageA(endPoint, WM_SETTEXT, 0, LPARAM(ToAnsi(text).c_str()));
}

void THost::ShowPane(const std::wstring& name, const TStep&) {
    auto& pane = PaneNamed(name);
    if (!pane.Tool) throw EError(name + L" is always there");
    if (pane.Site)
        ClosePane(pane);
    else
        OpenPane(pane);
}

void THost::AutoHide(const std::wstring&, const TStep&) { Hides = !Hides; }

// The user

void THost::Look(const std::wstring& name, const TStep&) {
    for (HWND window : WindowsIn(name.empty() ? GetActiveWindow() : PaneNamed(name).Window)) {
        if (window == Panes[Output].Window) continue;   // what is said goes there
        for (auto& line : Described(window))
            Say(line);
    }
}

void THost::FocusPane(const std::wstring& name, const TStep&) { FocusOn(PaneNamed(name)); }
void THost::Next(const std::wstring& back, const TStep&) { Walk(!back.empty()); }

namespace {

// The innermost window at a place of the screen, as the mouse would find it.
HWND WindowAt(HWND outer, POINT place) {
    for (;;) {
        POINT inside = place;
        ScreenToClient(outer, &inside);
        HWND found = ChildWindowFromPointEx(outer, inside, CWP_SKIPINVISIBLE | CWP_SKIPDISABLED);
        if (!found || found == outer) return outer;
        outer = found;
    }
}

void PostMouse(HWND window, UINT message, WPARAM keys, POINT place) {
    SetCursorPos(place.x, place.y);
    ScreenToClient(window, &place);
    PostMessageW(window, message, keys, MAKELPARAM(place.x, place.y));
}

// What the window has painted itself: 0 where nothing reads so.
LRESULT PaintedPlace(HWND window, const std::wstring& text) {
    if (ClassOf(window) != FormClass) return 0;
    const ATOM atom = GlobalAddAtomW(text.c_str());
    const LRESULT place = SendMessageW(window, PlaceOfText, atom, 0);
    GlobalDeleteAtom(atom);
    return place;
}

TSeenPlace PlaceIn(HWND parent, const std::wstring& text) {
    for (HWND window : WindowsIn(parent)) {
        const bool isControl = Plain(WindowText(window)) == text;
        const LRESULT painted = isControl ? MAKELRESULT(5, 5) : PaintedPlace(window, text);
        if (!painted) continue;
        POINT place{LOWORD(painted), HIWORD(painted)};
        ClientToScreen(window, &place);
        return {window, place};
    }
    throw EError(L"Nothing reads so");
}

}

TSeenPlace THost::PlaceOf(const std::wstring& text) {
    for (auto& pane : Panes)
        if (const auto mark = pane.Name + L": "; text.starts_with(mark))
            return PlaceIn(pane.Window, text.substr(mark.size()));
    return PlaceIn(GetActiveWindow(), text);
}

void THost::Click(const std::wstring& text, const TStep&) {
    const auto found = PlaceOf(text);
    PostMouse(found.Window, WM_LBUTTONDOWN, MK_LBUTTON, found.Place);
    PostMouse(found.Window, WM_LBUTTONUP, 0, found.Place);
}

void THost::Menu(const std::wstring& text, const TStep&) {
    const auto found = PlaceOf(text);
    PostMouse(found.Window, WM_RBUTTONDOWN, MK_RBUTTON, found.Place);
    PostMouse(found.Window, WM_RBUTTONUP, 0, found.Place);
}

void THost::Mouse(const std::wstring& placeAndHow, const TStep&) {
    const HWND active = GetActiveWindow();
    RECT frame;
    GetWindowRect(active, &frame);
    auto placeIn = [&](const std::wstring& x, const std::wstring& y) {
        return POINT{frame.left + std::stoi(x), frame.top + std::stoi(y)};
    };
    auto words = SplitDelimited(placeAndHow);
    words.resize(5);
    const auto place = placeIn(words[0], words[1]);
    const auto& how = words[2];
    const HWND above = GetAncestor(WindowFromPoint(place), GA_ROOT);   // one that opened without becoming active
    const bool isOurs = above && GetWindowThreadProcessId(above, nullptr) == GetCurrentThreadId();
    const HWND window = WindowAt(isOurs ? above : active, place);

    PostMouse(window, WM_MOUSEMOVE, 0, place);
    if (how == L"right") {
        PostMouse(window, WM_RBUTTONDOWN, MK_RBUTTON, place);
        return PostMouse(window, WM_RBUTTONUP, 0, place);
    }
    PostMouse(window, WM_LBUTTONDOWN, MK_LBUTTON, place);
    if (how == L"double") {
        PostMouse(window, WM_LBUTTONUP, 0, place);
        PostMouse(window, WM_LBUTTONDBLCLK, MK_LBUTTON, place);
    }
    const auto end = how == L"to" ? placeIn(words[3], words[4]) : place;
    if (how == L"to") PostMouse(window, WM_MOUSEMOVE, MK_LBUTTON, end);
    PostMouse(window, WM_LBUTTONUP, 0, end);
}

void THost::Type(const std::wstring& text, const TStep&) {
    for (wchar_t c : text)
        PostMessageW(GetFocus(), WM_CHAR, c, 1);
}

void THost::Key(const std::wstring& name, const TStep&) {
    ACCEL key = KeyNamed(name);
    BYTE held[256] = {};   // until the next step
    if (key.fVirt & FSHIFT) held[VK_SHIFT] = 0x80;
    if (key.fVirt & FCONTROL) held[VK_CONTROL] = 0x80;
    if (key.fVirt & FALT) held[VK_MENU] = 0x80;
    SetKeyboardState(held);
    constexpr LPARAM once = 1, altIsHeld = 1 << 29;
    if (key.fVirt & FALT)
        PostMessageW(GetFocus(), WM_SYSKEYDOWN, key.key, once | altIsHeld);
    else
        PostMessageW(GetFocus(), WM_KEYDOWN, key.key, once);
}

void THost::Picture(const std::wstring& file, const TStep&) { SavePicture(GetActiveWindow(), file); }

// Trouble

std::string THost::Operation(std::wstring name) {
    DISPID id;
    wchar_t* text = name.data();
    if (FAILED(Client->GetIDsOfNames(IID_NULL, &text, 1, LOCALE_USER_DEFAULT, &id)))
        throw EError(L"No operation " + name);
    return Utf8(name);
}

void THost::Refuse(const std::wstring& operation, const TStep&) { Client->Troubles[Operation(operation)] = {}; }
void THost::Fail(const std::wstring& operationAndText, const TStep&) {
    auto [operation, text] = FirstWord(operationAndText);
    Client->Troubles[Operation(operation)] = {true, text};
}
void THost::Allow(const std::wstring& operation, const TStep&) { Client->Troubles.erase(Utf8(operation)); }

void THost::When(const std::wstring& operationAndVerb, const TStep& step) {
    auto [operation, verb] = FirstWord(operationAndVerb);
    Client->Meanwhile[Operation(operation)] = [this, meanwhile = TStep{{}, verb, step.Text, {}}] {
        Say(L"meanwhile: " + meanwhile.Line);
        Perform(meanwhile);
    };
}

void THost::Forget(const std::wstring& verb, const TStep& step) {
    Forgets = true;
    Perform({{}, verb, step.Text, {}});
    Forgets = false;
}

void THost::Busy(const std::wstring&, const TStep&) { HoldsNews = !HoldsNews; }
void THost::LateTabs(const std::wstring&, const TStep&) { HoldsTabs = !HoldsTabs; }
void THost::Vanish(const std::wstring&, const TStep&) { ExitProcess(Player && !Player->AsWritten ? 1 : 0); }

void THost::LogOff(const std::wstring& section, const TStep&) {
    SendMessageW(FindWindowW(nullptr, L"LWQ_COMM_ENDPOINT"), WM_ENDSESSION, TRUE, 0);
    for (auto& line : TRegistryStore(L"Software\\Loomwright\\LWQVS\\3.0").ReadStrings(section))
        Say(L"| " + line);   // an empty one would be none in a transcript
}

void THost::AtOnce(const std::wstring&, const TStep&) { TellsAtOnce = !TellsAtOnce; }

void THost::Calls(const std::wstring& operations, const TStep&) {
    for (auto& call : std::exchange(Client->Calls, {}))
        if (operations.empty() || operations.find(Wide(call)) != operations.npos) Say(Wide(call));
}

void THost::Give(const std::wstring& index, const TStep& step) {
    Client->Data[std::stoi(index)] = JoinLines(step.Text);
}
void THost::Received(const std::wstring& index, const TStep&) {
    for (auto& line : SplitLines(Client->Received[std::stoi(index)]))
        Say(line);
}

// Panes and focus

THost::TPane& THost::PaneNamed(const std::wstring& name) {
    auto found = std::ranges::find(Panes, name, &TPane::Name);
    return found == std::end(Panes) ? throw EError(L"Unknown pane " + name) : *found;
}

THost::TPane* THost::PaneOf(HWND window) {
    for (auto& pane : Panes)
        if (window && (window == pane.Window || IsChild(pane.Window, window))) return &pane;
    return nullptr;
}

void THost::FocusOn(TPane& pane, MSG* key) {
    if (auto site = pane.Site)
        site->Focus(key);
    else
        SetFocus(pane.Window);
}

// The product gives the focus back. With auto hide on, its control goes while it is still in that call.
void THost::FocusEditor() {
    auto* pane = PaneOf(GetFocus());
    FocusOn(Panes[Editor]);
    if (Hides && pane && pane->Site) ClosePane(*pane);
}

void THost::ShowTool(int tool) {
    auto& pane = Panes[tool == htIndexer ? Indexer : Explorer];
    if (!pane.Site) OpenPane(pane);
    FocusOn(pane);
}

void THost::Walk(bool back) {
    auto* pane = PaneOf(GetFocus());
    int at = pane ? int(pane - Panes) : int(Editor);
    do
        at = (at + (back ? PaneCount - 1 : 1)) % PaneCount;
    while (!IsWindowVisible(Panes[at].Window));
    MSG tab{.message = WM_KEYDOWN, .wParam = VK_TAB};
    FocusOn(Panes[at], &tab);
}

void THost::SayFocus() {
    HWND focus = GetFocus();
    if (focus == std::exchange(Focused, focus) || !focus) return;
    auto* pane = PaneOf(focus);
    if (pane && !pane->Site) return Say(L"focus: " + pane->Name);
    Say(L"focus: " + (pane ? pane->Name : WindowText(GetAncestor(focus, GA_ROOT))) + L", " + NameOf(focus));
}
