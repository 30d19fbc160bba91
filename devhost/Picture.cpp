/*
 * Copies a window's rectangle from the screen into a bitmap and has GDI+ write that as PNG. As the
 * pixels come from the screen, whatever covers the window is in the picture too.
 */
#include "Picture.h"
#include "rtl/text/Text.h"
#include <algorithm>
#include <gdiplus.h>
#include <objidl.h>

namespace {

// GDI+ wants to be started and ended.
struct TGdiPlus {
    TGdiPlus() {
        Gdiplus::GdiplusStartupInput input;
        Gdiplus::GdiplusStartup(&Token, &input, nullptr);
    }
    ~TGdiPlus() { Gdiplus::GdiplusShutdown(Token); }
    ULONG_PTR Token = 0;
};

constexpr CLSID PngEncoder = {0x557CF406, 0x1A04, 0x11D3, {0x9A, 0x73, 0x00, 0x00, 0xF8, 0x1E, 0xF3, 0x2E}};

}

void SavePicture(HWND window, const TPath& file) {
    RECT area;
    GetWindowRect(window, &area);
    const int width = area.right - area.left, height = area.bottom - area.top;
    HDC screen = GetDC(nullptr), memory = CreateCompatibleDC(screen);
    HBITMAP bitmap = CreateCompatibleBitmap(screen, width, height);
    HGDIOBJ former = SelectObject(memory, bitmap);
    BitBlt(memory, 0, 0, width, height, screen, area.left, area.top, SRCCOPY);
    // GDI+ must not get a bitmap that is still selected into a device context.
    SelectObject(memory, former);
    DeleteDC(memory);
    ReleaseDC(nullptr, screen);

    TGdiPlus started;
    // The temporary Bitmap is gone at the end of this statement, before the destructor of started
    // shuts GDI+ down.
    const bool saved = Gdiplus::Bitmap(bitmap, nullptr).Save(file.c_str(), &PngEncoder, nullptr) == Gdiplus::Ok;
    DeleteObject(bitmap);
    if (!saved) throw EError(L"Cannot write " + file.wstring());
}
