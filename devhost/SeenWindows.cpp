/*
 * Turns live windows into what a person could read off the screen: a name for each, a walk over
 * the visible ones and the lines that stand for them in a transcript. A window that holds other
 * visible windows describes itself as nothing, except a combo box, so text is told by the
 * innermost control and not again by what encloses it.
 */
#include "SeenWindows.h"
#include "Editor.h"

std::wstring ClassOf(HWND window) {
    wchar_t name[100];
    return {name, size_t(GetClassNameW(window, name, 100))};
}

static bool IsSwitch(HWND button) {
    // The low style bits hold the kind as a number and not as flags, so it has to be compared
    // whole.
    LONG kind = GetWindowLongW(button, GWL_STYLE) & BS_TYPEMASK;
    return kind != BS_PUSHBUTTON && kind != BS_DEFPUSHBUTTON && kind != BS_GROUPBOX && kind != BS_OWNERDRAW;
}

static std::wstring LabelOf(HWND window) {
    // A label is found by order alone: it must be the sibling just before its control. With no
    // sibling there GetClassNameW returns 0, so the class, and with it the label, is empty.
    HWND label = GetWindow(window, GW_HWNDPREV);
    return ClassOf(label) == L"Static" ? Plain(WindowText(label)) : L"";
}

// What the product paints reads as its lines, whatever they look like.
std::wstring NameOf(HWND window) {
    auto text = Plain(WindowText(window)), label = LabelOf(window);
    if (ClassOf(window) == L"Button") return text;
    if (!label.empty()) return label;
    return ClassOf(window) == L"ui.form" ? L"list" : ClassOf(window);   // also an empty one
}

std::vector<HWND> WindowsIn(HWND parent) {
    std::vector<HWND> found;
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (!IsWindowVisible(window)) continue;
        found.push_back(window);
        // A window comes before those inside it, and a hidden one is left out with all it holds. A
        // combo box counts as one control, so its inner edit field is not listed.
        auto inner = ClassOf(window) == L"ComboBox" ? std::vector<HWND>() : WindowsIn(window);
        found.insert(found.end(), inner.begin(), inner.end());
    }
    return found;
}

TLines Described(HWND window) {
    auto text = WindowText(window), kind = ClassOf(window);
    auto off = IsWindowEnabled(window) ? L"" : L" (disabled)";
    if (kind == L"Static" || (kind != L"ComboBox" && !WindowsIn(window).empty())) return {};
    if (kind == L"Button" && IsSwitch(window))
        return {(SendMessageW(window, BM_GETCHECK, 0, 0) ? L"[x] " : L"[ ] ") + Plain(text) + off};
    if (kind == L"Button") return {L"[" + Plain(text) + L"]" + off};
    if (kind == L"Edit" || kind == L"ComboBox") return {LabelOf(window) + L" " + text + off};
    return SplitLines(text);
}

std::vector<HWND> UsableWindowsIn(HWND parent) {
    auto windows = WindowsIn(parent);
    std::erase_if(windows, [](HWND window) { return !IsWindowEnabled(window); });
    return windows;
}
