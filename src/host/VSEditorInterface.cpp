#include "host/VSEditorInterface.h"
#include "host/VSClient.h"
#include "rtl/settings/Values.h"
#include "rtl/text/StrUtils.h"
#include "rtl/text/Words.h"

std::wstring TVSModLinkEditorInterface::GetModuleCode() {
    return VSClient().GetModuleCode(Link.GetFileName()).value_or(L"");
}
std::wstring TVSModLinkEditorInterface::GetCodeLines(int first, int last) {
    return VSClient().GetCodeLines(first, last);
}

bool TVSModLinkEditorInterface::GetEditorOptions(TSourceLanguageKind language, TEditorInterfaceOptions& options) {
    TStringList values;
    values.SetText(VSClient().GetClientData(language == lanCSharp ? cdCSharpEditor : cdOtherEditor));
    constexpr int largestIndent = 60;   // that the host's own options take
    const int indent = IntegerDef(values.Value(L"IndentSize"), 0);
    if (indent > 0 && indent <= largestIndent) options.IndentSize = indent;
    options.InsertTabs = TextToBoolDef(values.Value(L"InsertTabs"), options.InsertTabs);
    return values.Count() > 0;
}

std::optional<TTextPos> TVSModLinkEditorInterface::GetCursorPos() { return VSClient().GetCursorPos(); }
std::optional<TTextPos> TVSModLinkEditorInterface::GetVirtualCursorPos() { return VSClient().GetVirtualCursorPos(); }
void TVSModLinkEditorInterface::SetCursorPos(TTextPos pos) { VSClient().SetCursorPos(pos); }
void TVSModLinkEditorInterface::SetVirtualCursorPos(TTextPos pos) { VSClient().SetVirtualCursorPos(pos); }
std::optional<TTextRange> TVSModLinkEditorInterface::GetSelRect() { return VSClient().GetSelRect(); }
std::optional<TTextRange> TVSModLinkEditorInterface::GetVirtualSelRect() { return VSClient().GetVirtualSelRect(); }
bool TVSModLinkEditorInterface::SetSelRect(TTextRange range) { return VSClient().SetSelRect(range); }
bool TVSModLinkEditorInterface::SetVirtualSelRect(TTextRange range) { return VSClient().SetVirtualSelRect(range); }

std::wstring TVSModLinkEditorInterface::GetSelText() {
    auto host = VSClient();
    if (auto text = host.GetSelText(); !text.empty()) return text;
    auto caret = host.GetCursorPos();
    if (!caret) return {};
    auto lines = SplitLines(host.GetCodeLines(caret->Line, caret->Line));
    return lines.empty() ? L"" : std::wstring(WordAt(lines[0], size_t(caret->Column)).Word);
}

std::optional<TScreenPoint> TVSModLinkEditorInterface::GetCaretScreenPos() {
    if (!IsVSTextEditorFocused()) return {};
    GUITHREADINFO thread{.cbSize = sizeof thread};
    if (!GetGUIThreadInfo(GetCurrentThreadId(), &thread) || !thread.hwndCaret) return {};
    POINT below{thread.rcCaret.left, thread.rcCaret.bottom};
    ClientToScreen(thread.hwndCaret, &below);
    return TScreenPoint{int(below.x), int(below.y)};
}

void TVSModLinkEditorInterface::SelectLines(int first, int last) { VSClient().SelectLines(first, last); }
void TVSModLinkEditorInterface::SetScrollPos(int topLine, TTextPos caret) { VSClient().SetScrollPos(topLine, caret); }
void TVSModLinkEditorInterface::SetVirtualScrollPos(int topLine, TTextPos caret) {
    VSClient().SetVirtualScrollPos(topLine, caret);
}

void TVSModLinkEditorInterface::CopySelection() { VSClient().CopySelection(); }
void TVSModLinkEditorInterface::CutSelection() { VSClient().CutSelection(); }
void TVSModLinkEditorInterface::PasteSelection() { VSClient().PasteSelection(); }
void TVSModLinkEditorInterface::DropBookmark(TTextPos pos, int id) { VSClient().DropBookMark(pos.Line, id); }

void TVSModLinkEditorInterface::FocusEditor() {
    if (IsHostBlocked()) return;
    VSClient().FocusEditor();
}

void TVSModLinkEditorInterface::FocusEditorKeepControl() {
    const HWND active = GetFocus();
    FocusEditor();
    if (IsWindowVisible(active) && IsWindowEnabled(active)) SetFocus(active);
}

bool TVSModLinkEditorInterface::IsEditorFocused() { return IsVSTextEditorFocused(); }

bool TVSModLinkEditorInterface::OpenModule(const std::wstring& fileName) {
    if (!VSClient().OpenModule(fileName)) return false;
    Link.ModuleOpened(fileName);
    return true;
}

void TVSModLinkEditorInterface::CloseCurModule() { VSClient().CloseCurModule(); }
