// show: lists the forms. show NAME [DPI [FILE [THEME]]]: shows one, or takes pictures of its pages: FILE.bmp, FILE-2.bmp ...
#include "forms/AllForms.h"
#include "rtl/system/WindowsServices.h"
#include "shared/settings/Themes.h"
#include "ui/win/Window.h"
#include <cstring>

// What the screen shows of the window.
static void SavePicture(HWND window, const char* file) {
    RECT r;
    GetWindowRect(window, &r);
    LONG width = r.right - r.left, height = r.bottom - r.top;
    BITMAPINFO info{.bmiHeader = {.biSize = sizeof(BITMAPINFOHEADER),
                                  .biWidth = width,
                                  .biHeight = height,
                                  .biPlanes = 1,
                                  .biBitCount = 32}};
    HDC screen = GetDC(nullptr);
    HDC memory = CreateCompatibleDC(screen);
    void* pixels = nullptr;
    HBITMAP bitmap = CreateDIBSection(screen, &info, DIB_RGB_COLORS, &pixels, nullptr, 0);
    SelectObject(memory, bitmap);
    BitBlt(memory, 0, 0, width, height, screen, r.left, r.top, SRCCOPY);
    GdiFlush();
    const DWORD size = DWORD(width * height * 4), start = sizeof(BITMAPFILEHEADER) + sizeof(BITMAPINFOHEADER);
    BITMAPFILEHEADER header{.bfType = 0x4D42, .bfSize = start + size, .bfOffBits = start};
    if (FILE* out = fopen(file, "wb")) {
        fwrite(&header, sizeof header, 1, out);
        fwrite(&info.bmiHeader, sizeof info.bmiHeader, 1, out);
        fwrite(pixels, size, 1, out);
        fclose(out);
    }
}

static void Paint() {
    MSG message;
    for (DWORD start = GetTickCount(); GetTickCount() - start < 600;)
        if (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
}

// "NAME.bmp", and "NAME-2.bmp" for its second page.
static void SavePages(TForm& form, const std::string& file) {
    Paint();
    SavePicture(HandleOf(form), (file + ".bmp").c_str());
    for (auto* control : form.All())
        if (auto* pages = dynamic_cast<TPageControl*>(control))
            for (int page = 1; page < int(pages->Pages.size()); page++) {
                pages->Select(page);
                Paint();
                SavePicture(HandleOf(form), (file + "-" + std::to_string(page + 1) + ".bmp").c_str());
            }
}

int main(int argc, char** argv) {
    TWindowsServices services(L"Forms");
    UseWindows();
    for (auto& entry : AllForms()) {
        if (argc < 2)
            puts(entry.Name);
        else if (!strcmp(argv[1], entry.Name)) {
            if (argc > 2) Desktop->Dpi = atoi(argv[2]);
            if (argc > 3)
                Desktop->User = [=](TForm& form) {
                    SavePages(form, argv[3]);
                    form.ModalResult = mrCancel;
                };
            if (argc > 4) SetThemeByDisplayName(ThemeDisplayName(std::wstring(argv[4], argv[4] + strlen(argv[4]))));
            entry.Make()->ShowModal();
        }
    }
}
