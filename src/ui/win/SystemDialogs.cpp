// What the system asks and prints for us.
#include "ui/FileDialogs.h"
#include "ui/report/Printer.h"
#include "ui/win/Window.h"
#include <commdlg.h>
#include <set>
#include <shlobj.h>

namespace {

class TSystemFileDialogs : public TFileDialogs {
    std::optional<std::wstring> Open(const TFileQuestion& question) override {
        return Ask(question, GetOpenFileNameW, OFN_FILEMUSTEXIST | OFN_HIDEREADONLY);
    }
    std::optional<std::wstring> Save(const TFileQuestion& question) override {
        return Ask(question, GetSaveFileNameW, OFN_OVERWRITEPROMPT | OFN_HIDEREADONLY | OFN_PATHMUSTEXIST);
    }

    static std::optional<std::wstring> Ask(const TFileQuestion& question, BOOL(WINAPI* dialog)(OPENFILENAMEW*),
                                           DWORD flags) {
        std::wstring filter, file(32768, 0);
        for (auto& part : question.Filter)
            filter += part + L'\0';
        question.FileName.copy(file.data(), file.size() - 1);
        OPENFILENAMEW info{.lStructSize = sizeof info, .hwndOwner = GetActiveWindow()};
        info.lpstrFilter = filter.c_str();
        if (question.FilterIndex) info.nFilterIndex = DWORD(*question.FilterIndex);
        info.lpstrFile = file.data();
        info.nMaxFile = DWORD(file.size());
        info.lpstrInitialDir = question.Folder.empty() ? nullptr : question.Folder.c_str();
        info.lpstrTitle = question.Title.c_str();
        info.lpstrDefExt = question.Extension.c_str();
        info.Flags = flags | OFN_NOCHANGEDIR | OFN_EXPLORER;
        if (!dialog(&info)) return {};
        if (question.FilterIndex) *question.FilterIndex = int(info.nFilterIndex);
        return std::wstring(file.c_str());
    }

    std::optional<std::wstring> Folder(const std::wstring& title, const std::wstring& now) override {
        BROWSEINFOW info{.hwndOwner = GetActiveWindow(),
                         .lpszTitle = title.c_str(),
                         .ulFlags = BIF_RETURNONLYFSDIRS | BIF_USENEWUI};
        info.lpfn = Begin;
        info.lParam = LPARAM(now.c_str());
        auto* chosen = SHBrowseForFolderW(&info);
        wchar_t path[MAX_PATH] = L"";
        bool good = chosen && SHGetPathFromIDListW(chosen, path);
        CoTaskMemFree(chosen);
        return good ? std::optional<std::wstring>(path) : std::nullopt;
    }
    static int CALLBACK Begin(HWND window, UINT message, LPARAM, LPARAM now) {
        if (message == BFFM_INITIALIZED) SendMessageW(window, BFFM_SETSELECTIONW, true, now);
        return 0;
    }

    std::optional<TColor> Color(TColor now) override {
        static COLORREF own[16]{};   // that the user has mixed
        CHOOSECOLORW info{.lStructSize = sizeof info, .hwndOwner = GetActiveWindow()};
        info.rgbResult = Rgb(now);
        info.lpCustColors = own;
        info.Flags = CC_RGBINIT | CC_FULLOPEN | CC_ANYCOLOR;
        if (!ChooseColorW(&info)) return {};
        return GetRValue(info.rgbResult) << 16 | GetGValue(info.rgbResult) << 8 | GetBValue(info.rgbResult);
    }
};

class TSystemPrinter : public TPrinter {
public:
    ~TSystemPrinter() override {
        if (Dc) DeleteDC(Dc);
    }

private:
    bool IsPrinting() const override { return Printing; }
    void BeginJob(const std::wstring& title) override {
        DOCINFOW info{.cbSize = sizeof info, .lpszDocName = title.c_str()};
        if (!Device() || StartDocW(Dc, &info) <= 0) throw EError(L"The printer cannot be used");
        Printing = true;
        StartPage(Dc);
    }
    void EndJob() override {
        EndPage(Dc);
        EndDoc(Dc);
        Printing = false;
    }
    void NewPage() override {
        EndPage(Dc);
        StartPage(Dc);
    }
    void SetFont(const std::wstring& name, int points) override {
        LOGFONTW f{.lfHeight = -MulDiv(points, GetDeviceCaps(Device(), LOGPIXELSY), 72), .lfCharSet = DEFAULT_CHARSET};
        f.lfFaceName[name.copy(f.lfFaceName, LF_FACESIZE - 1)] = 0;
        DeleteObject(SelectObject(Dc, CreateFontIndirectW(&f)));
    }
    TSize PageSize() const override { return {GetDeviceCaps(Device(), HORZRES), GetDeviceCaps(Device(), VERTRES)}; }
    TSize Measure(const std::wstring& text) const override {
        SIZE size{};
        GetTextExtentPoint32W(Device(), text.c_str(), int(text.size()), &size);
        return {int(size.cx), int(size.cy)};
    }
    void Text(TPoint at, const std::wstring& text) override {
        TextOutW(Device(), at.X, at.Y, text.c_str(), int(text.size()));
    }

    void SetUp() override { Choose(PD_PRINTSETUP); }
    HDC Device() const {
        if (!Dc) const_cast<TSystemPrinter*>(this)->Choose(PD_RETURNDEFAULT);
        return Dc;
    }
    void Choose(DWORD how) {
        PRINTDLGW info{.lStructSize = sizeof info, .hwndOwner = GetActiveWindow(), .Flags = how | PD_RETURNDC};
        if (!PrintDlgW(&info)) return;
        if (Dc) DeleteDC(Dc);
        Dc = info.hDC;
        GlobalFree(info.hDevMode);
        GlobalFree(info.hDevNames);
    }

    TLines Fonts() const override {
        std::set<std::wstring, TNoCase> names;
        LOGFONTW any{.lfCharSet = DEFAULT_CHARSET};
        HDC dc = GetDC(nullptr);
        EnumFontFamiliesExW(dc, &any, AddFont, LPARAM(&names), 0);
        ReleaseDC(nullptr, dc);
        return {names.begin(), names.end()};
    }
    static int CALLBACK AddFont(const LOGFONTW* font, const TEXTMETRICW*, DWORD, LPARAM names) {
        if (font->lfFaceName[0] != L'@')
            reinterpret_cast<std::set<std::wstring, TNoCase>*>(names)->insert(font->lfFaceName);
        return 1;
    }

    HDC Dc = nullptr;
    bool Printing = false;
};
}

void UseSystemDialogs() {
    static TSystemFileDialogs files;
    static TSystemPrinter printer;
}
