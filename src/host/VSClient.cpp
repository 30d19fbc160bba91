#include "host/VSClient.h"
#include "ui/win/Window.h"

std::optional<std::wstring> TVSClient::GetModuleCode(const std::wstring& name) const {
    TBstr code;
    if (!Valid(&I::GetModuleCode, TBstr(name), code.Out())) return {};
    return TextOf(code);
}

static std::wstring& EditedModule() {
    static std::wstring name;
    return name;
}

std::optional<std::wstring> TVSClient::BeginEdit(bool allowReadOnly, const std::wstring& name) const {
    TBstr code;
    EditedModule().clear();
    if (!Valid(&I::BeginEdit, ToVariant(allowReadOnly), TBstr(name), code.Out())) return {};
    EditedModule() = name;
    return TextOf(code);
}

bool TVSClient::IsEditing(const std::wstring& name) const { return SameText(EditedModule(), name); }

HWND TVSClient::GetParentWnd() const {
    LONG window = 0;
    Call(&I::GetParentWnd, &window);
    return HWND(LongToHandle(window));
}

static std::vector<TVSConnection*>& Connections() {
    static auto& connections = *new std::vector<TVSConnection*>;   // for as long as the process
    return connections;
}

TVSConnection::TVSConnection(ILWQVSClient* host) : Client(host) {
    Connections().push_back(this);
    EditedModule().clear();   // the next change goes to a host that was not asked to begin
}

TVSConnection::~TVSConnection() {
    std::erase(Connections(), this);
    EditedModule().clear();
}

TVSClient VSClient() { return Connections().empty() ? TVSClient() : Connections().back()->Client; }

bool IsHostBlocked() { return MainWindow() && !IsWindowEnabled(MainWindow()); }

bool IsVSTextEditorFocused() {
    wchar_t name[128];
    HWND focus = GetFocus();
    return focus && GetClassNameW(focus, name, 128) && SameText(name, L"VsTextEditPane");
}
