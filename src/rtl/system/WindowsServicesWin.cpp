#include "rtl/system/WindowsServices.h"
#include <windows.h>

#include <shellapi.h>
#include <shlobj.h>

struct TMessageBoxes : TPrompts {
    std::wstring ProductName;

    void ShowError(const std::wstring& text) override { Show(text, ProductName, MB_ICONERROR); }
    void ShowMessage(const std::wstring& text) override { Show(text, ProductName, MB_ICONINFORMATION); }
    void ShowWarning(const std::wstring& text) override { Show(text, ProductName, MB_ICONWARNING); }
    TAnswer Ask(const TQuestion& question) override {
        static constexpr UINT icons[] = {MB_ICONWARNING, MB_ICONERROR, MB_ICONINFORMATION, MB_ICONQUESTION};
        auto& caption = question.Caption.empty() ? ProductName : question.Caption;
        // Who answers the warning of a loss with Enter, before he has read it, loses nothing.
        const bool warnsOfLoss = question.Kind == mtWarning && question.Answers == TSet{TAnswer::Yes, TAnswer::No};
        const UINT usual = warnsOfLoss ? MB_DEFBUTTON2 : MB_DEFBUTTON1;
        switch (Show(question.Text, caption, ButtonsFor(question.Answers) | icons[question.Kind] | usual)) {
        case IDOK: return TAnswer::Ok;
        case IDYES: return TAnswer::Yes;
        case IDNO: return TAnswer::No;
        default: return TAnswer::Cancel;
        }
    }

private:
    static UINT ButtonsFor(TSet<TAnswer> answers) {
        bool cancel = answers.Has(TAnswer::Cancel);
        if (answers.Has(TAnswer::No)) return cancel ? MB_YESNOCANCEL : MB_YESNO;
        return cancel ? MB_OKCANCEL : MB_OK;
    }

    static int Show(const std::wstring& text, const std::wstring& caption, UINT kind) {
        const HWND focus = GetFocus();
        const int answer = MessageBoxW(GetActiveWindow(), text.c_str(), caption.c_str(), kind | MB_TASKMODAL);
        if (IsWindowVisible(focus))
            SetFocus(focus);   // the host would keep it, and what is typed next would stand in the source
        return answer;
    }
};

struct TSystemSounds : TSounds {
    void Signal() override { MessageBeep(MB_OK); }
    void Tone(int hertz, std::chrono::milliseconds length) override { Beep(DWORD(hertz), DWORD(length.count())); }
};

struct TSystemClipboard : TClipboard {
    std::optional<std::wstring> Text() override {
        auto bytes = Read(CF_UNICODETEXT);
        if (!bytes) return {};
        auto* chars = reinterpret_cast<const wchar_t*>(bytes->data());
        return std::wstring(chars, wcsnlen(chars, bytes->size() / sizeof(wchar_t)));
    }
    std::optional<std::string> Data(const std::wstring& format) override {
        return Read(RegisterClipboardFormatW(format.c_str()));
    }

    void SetText(const std::wstring& text, const TFormats& others) override {
        if (!Open()) throw EInvalidOperation(L"Cannot open clipboard");
        EmptyClipboard();
        bool set = Write(CF_UNICODETEXT, text.c_str(), (text.size() + 1) * sizeof(wchar_t));
        for (auto& [name, bytes] : others)
            if (!Write(RegisterClipboardFormatW(name.c_str()), bytes.data(), bytes.size())) set = false;
        CloseClipboard();
        if (!set) throw EInvalidOperation(L"Cannot write to the clipboard");
    }

private:
    static std::optional<std::string> Read(UINT format) {
        if (!Open()) return {};
        std::optional<std::string> bytes;
        HANDLE data = GetClipboardData(format);
        if (auto* start = data ? static_cast<const char*>(GlobalLock(data)) : nullptr) {
            bytes.emplace(start, GlobalSize(data));
            GlobalUnlock(data);
        }
        CloseClipboard();
        return bytes;
    }

    static bool Write(UINT format, const void* bytes, size_t size) {
        HGLOBAL data = GlobalAlloc(GMEM_MOVEABLE, std::max<size_t>(size, 1));
        if (!data) return false;
        memcpy(GlobalLock(data), bytes, size);
        GlobalUnlock(data);
        if (SetClipboardData(format, data)) return true;
        GlobalFree(data);   // else it belongs to the clipboard
        return false;
    }

    static bool Open() {
        for (int tries = 0; tries < 10; tries++) {
            if (OpenClipboard(GetActiveWindow())) return true;
            Sleep(10);   // other programs hold it for moments
        }
        return false;
    }
};

struct TSystemPrograms : TPrograms {
    bool Open(const std::wstring& documentOrUrl) override {
        return reinterpret_cast<std::intptr_t>(ShellExecuteW(GetActiveWindow(), nullptr, documentOrUrl.c_str(), nullptr,
                                                             nullptr, SW_SHOWNORMAL)) > 32;
    }

    bool Run(const TPath& program, const std::wstring& parameters) override {
        HANDLE process = Start(program, parameters, SW_SHOWNORMAL);
        if (process) CloseHandle(process);
        return process;
    }

    std::optional<int> RunAndWait(const TPath& program, const std::wstring& parameters,
                                  std::chrono::milliseconds time) override {
        HANDLE process = Start(program, parameters, SW_HIDE);
        if (!process) return {};
        DWORD code = 0;
        bool ended = WaitFor(process, DWORD(time.count())) && GetExitCodeProcess(process, &code);
        CloseHandle(process);
        return ended ? std::optional(int(code)) : std::nullopt;
    }

private:
    // Windows are painted meanwhile; what the user types and clicks has to wait.
    static bool WaitFor(HANDLE process, DWORD time) {
        const DWORD start = GetTickCount();
        for (DWORD passed = 0; passed < time; passed = GetTickCount() - start) {
            const DWORD end = MsgWaitForMultipleObjects(1, &process, FALSE, time - passed, QS_PAINT | QS_SENDMESSAGE);
            if (end == WAIT_OBJECT_0) return true;
            MSG message;
            while (PeekMessageW(&message, nullptr, WM_PAINT, WM_PAINT, PM_REMOVE))
                DispatchMessageW(&message);
        }
        return false;
    }

    static HANDLE Start(const TPath& program, const std::wstring& parameters, int show) {
        if (!program.is_absolute()) return nullptr;   // a bare name is looked for where others may put files
        SHELLEXECUTEINFOW info{sizeof info};
        info.fMask = SEE_MASK_NOCLOSEPROCESS | SEE_MASK_FLAG_NO_UI;
        info.lpFile = program.c_str();
        info.lpParameters = parameters.c_str();
        info.nShow = show;
        return ShellExecuteExW(&info) ? info.hProcess : nullptr;
    }
};

extern "C" IMAGE_DOS_HEADER __ImageBase;   // the linker's: where this module begins

struct TSystemFolders : TFolders {
    std::wstring AppData() override { return Folder(CSIDL_APPDATA); }
    std::wstring LocalAppData() override { return Folder(CSIDL_LOCAL_APPDATA); }
    std::wstring ProgramFiles() override { return Folder(CSIDL_PROGRAM_FILES); }
    std::wstring ThisModule() override {
        std::wstring path(MAX_PATH, 0);
        auto module = reinterpret_cast<HMODULE>(&__ImageBase);
        while (GetModuleFileNameW(module, path.data(), DWORD(path.size())) == path.size())
            path.resize(path.size() * 2);
        return path.c_str();
    }

private:
    static std::wstring Folder(int id) {
        wchar_t path[MAX_PATH] = {};
        SHGetFolderPathW(nullptr, id, nullptr, SHGFP_TYPE_CURRENT, path);
        return path;
    }
};

struct TWindowsServices::TAll {
    TMessageBoxes Prompts;
    TSystemSounds Sounds;
    TSystemClipboard Clipboard;
    TSystemPrograms Programs;
    TSystemFolders Folders;
};

TWindowsServices::TWindowsServices(std::wstring productName) : All(std::make_unique<TAll>()) {
    All->Prompts.ProductName = std::move(productName);
}
TWindowsServices::~TWindowsServices() = default;
