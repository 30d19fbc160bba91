#include "host/VSEditorInterface.h"
#include "host/VSClient.h"
#include "rtl/Values.h"
#include "rtl/Words.h"
#include "shared/StrUtils.h"
#include "ui/win/Window.h"

std::wstring TVSEditorInterface::GetModuleCode() { return VSClient().GetModuleCode(Link.GetFileName()).value_or(L""); }
std::wstring TVSEditorInterface::GetCodeLines(int first, int last) { return VSClient().GetCodeLines(first, last); }

bool TVSEditorInterface::GetEditorOptions(TSourceLanguageKind language, TEditorInterfaceOptions& options) {
    TStringList values;
    values.SetText(VSClient().GetClientData(language == lanCSharp ? cdCSharpEditor : cdOtherEditor));
    options.IndentSize = IntegerDef(values.Value(L"IndentSize"), options.IndentSize);
    options.InsertTabs = TextToBoolDef(values.Value(L"InsertTabs"), options.InsertTabs);
    return values.Count() > 0;
}

std::optional<TTextPos> TVSEditorInterface::GetCursorPos() { return VSClient().GetCursorPos(); }
std::optional<TTextPos> TVSEditorInterface::GetVirtualCursorPos() { return VSClient().GetVirtualCursorPos(); }
void TVSEditorInterface::SetCursorPos(TTextPos pos) { VSClient().SetCursorPos(pos); }
void TVSEditorInterface::SetVirtualCursorPos(TTextPos pos) { VSClient().SetVirtualCursorPos(pos); }
std::optional<TTextRange> TVSEditorInterface::GetSelRect() { return VSClient().GetSelRect(); }
std::optional<TTextRange> TVSEditorInterface::GetVirtualSelRect() { return VSClient().GetVirtualSelRect(); }
bool TVSEditorInterface::SetSelRect(TTextRange range) { return VSClient().SetSelRect(range); }
bool TVSEditorInterface::SetVirtualSelRect(TTextRange range) { return VSClient().SetVirtualSelRect(range); }

std::wstring TVSEditorInterface::GetSelText() {
    auto host = VSClient();
    if (auto text = host.GetSelText(); !text.empty()) return text;
    auto caret = host.GetCursorPos();
    if (!caret) return {};
    auto lines = SplitLines(host.GetCodeLines(caret->Line, caret->Line));
    return lines.empty() ? L"" : std::wstring(WordAt(lines[0], size_t(caret->Column)).Word);
}

void TVSEditorInterface::SelectLines(int first, int last) { VSClient().SelectLines(first, last); }
void TVSEditorInterface::SetScrollPos(int topLine, TTextPos caret) { VSClient().SetScrollPos(topLine, caret); }
void TVSEditorInterface::SetVirtualScrollPos(int topLine, TTextPos caret) { VSClient().SetVirtualScrollPos(topLine, caret); }

void TVSEditorInterface::CopySelection() { VSClient().CopySelection(); }
void TVSEditorInterface::CutSelection() { VSClient().CutSelection(); }
void TVSEditorInterface::PasteSelection() { VSClient().PasteSelection(); }
void TVSEditorInterface::DropBookmark(TTextPos pos, int id) { VSClient().DropBookMark(pos.Line, id); }

void TVSEditorInterface::FocusEditor() {
    if (MainWindow() && !IsWindowEnabled(MainWindow())) return;   // a dialog of ours is open
    VSClient().FocusEditor();
}

bool TVSEditorInterface::IsEditorFocused() { return IsVSTextEditorFocused(); }

bool TVSEditorInterface::OpenModule(const std::wstring& fileName) {
    if (!VSClient().OpenModule(fileName)) return false;
    Link.ModuleOpened(fileName);
    return true;
}

void TVSEditorInterface::CloseCurModule() { VSClient().CloseCurModule(); }
