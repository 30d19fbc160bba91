#include "rtl/system/WindowsServices.h"
#include <windows.h>

#include <shellapi.h>
#include <shlobj.h>

struct TMessageBoxes : TPrompts {
    std::wstring ProductName;

    void ShowError(const std::wstring& text) override { Show(text, ProductName, MB_ICONERROR); }
    void ShowMessage(const std::wstring& text) override { Show(text, ProductName, MB_ICONINFORMATION); }
    TAnswer Ask(const TQuestion& question) override {
        auto& caption = question.Caption.empty() ? ProductName : question.Caption;
        switch (Show(question.Text, caption, ButtonsFor(question.Answers) | MB_ICONQUESTION)) {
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
        return MessageBoxW(GetActiveWindow(), text.c_str(), caption.c_str(), kind | MB_TASKMODAL);
    }
};

struct TSystemSounds : TSounds {
    void Signal() override { MessageBeep(MB_OK); }
    void Tone(int hertz, std::chrono::milliseconds length) override { Beep(DWORD(hertz), DWORD(length.count())); }
};

struct TSystemClipboard : TClipboard {
    std::optional<std::wstring> Text() override {
        if (!Open()) return {};
        std::optional<std::wstring> text;
        if (HANDLE data = GetClipboardData(CF_UNICODETEXT))
            if (auto chars = static_cast<const wchar_t*>(GlobalLock(data))) {
                text.emplace(chars, wcsnlen(chars, GlobalSize(data) / sizeof(wchar_t)));
                GlobalUnlock(data);
            }
        CloseClipboard();
        return text;
    }

    void SetText(const std::wstring& text) override {
        HGLOBAL data = GlobalAlloc(GMEM_MOVEABLE, (text.size() + 1) * sizeof(wchar_t));
        if (!data) throw std::bad_alloc();
        memcpy(GlobalLock(data), text.c_str(), (text.size() + 1) * sizeof(wchar_t));
        GlobalUnlock(data);
        bool open = Open(), set = open && EmptyClipboard() && SetClipboardData(CF_UNICODETEXT, data);
        if (open) CloseClipboard();
        if (set) return;
        GlobalFree(data);   // else it belongs to the clipboard
        throw EInvalidOperation(L"Cannot open clipboard");
    }

private:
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

    bool RunAndWait(const TPath& program, const std::wstring& parameters, std::chrono::milliseconds time) override {
        if (!program.is_absolute()) return false;   // a bare name is looked for where others may put files
        SHELLEXECUTEINFOW info{sizeof info};
        info.fMask = SEE_MASK_NOCLOSEPROCESS | SEE_MASK_FLAG_NO_UI;
        info.lpFile = program.c_str();
        info.lpParameters = parameters.c_str();
        info.nShow = SW_HIDE;
        if (!ShellExecuteExW(&info) || !info.hProcess) return false;
        bool ended = WaitForSingleObject(info.hProcess, DWORD(time.count())) == WAIT_OBJECT_0;
        CloseHandle(info.hProcess);
        return ended;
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
