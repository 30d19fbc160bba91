// The cursors: those of the system, and arrows with a picture beside them. And the product's icon.
#include "ui/win/Window.h"

// Draws into a square of pixels and makes an icon or a cursor of it.
template <class F> static HICON MakeIcon(int size, bool isIcon, F draw) {
    BITMAPINFO info{.bmiHeader = {.biSize = sizeof(BITMAPINFOHEADER),
                                  .biWidth = size,
                                  .biHeight = -size,
                                  .biPlanes = 1,
                                  .biBitCount = 32}};
    void* bits;
    HDC memory = CreateCompatibleDC(nullptr);
    HBITMAP colours = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    auto before = SelectObject(memory, colours);
    draw(memory, static_cast<DWORD*>(bits));
    SelectObject(memory, before);
    DeleteDC(memory);
    HBITMAP mask = CreateBitmap(size, size, 1, 1, nullptr);
    ICONINFO parts{.fIcon = isIcon, .xHotspot = 0, .yHotspot = 0, .hbmMask = mask, .hbmColor = colours};
    HICON icon = CreateIconIndirect(&parts);
    DeleteObject(mask);
    DeleteObject(colours);
    return icon;
}

HICON ProductIcon() {
    static const HICON icon = MakeIcon(Desktop->PictureSize(), true,
                                       [](HDC dc, DWORD*) { DrawPicture(dc, {}, TPicture::Product, true); });
    return icon;
}

static HCURSOR ArrowWith(TPicture picture) {
    const int arrow = 12, size = 2 * Desktop->PictureSize();
    return MakeIcon(size, false, [=](HDC dc, DWORD* pixels) {
        DrawPicture(dc, {size / 2 - 4, size / 2 - 4}, picture, true);
        GdiFlush();
        for (int y = 0; y < arrow; y++)
            for (int x = 0; x <= y; x++) {
                bool edge = !x || x == y || y == arrow - 1;
                pixels[y * size + x] = edge ? 0xFF000000 : 0xFFFFFFFF;
            }
    });
}

HCURSOR CursorOf(TMouseCursor cursor) {
    static constexpr struct {
        int System;
        TPicture Picture;
    } kinds[] = {{32512, {}},
                 {32644, {}},
                 {32645, {}},
                 {32512, {}},
                 {32648, {}},
                 {32649, {}},
                 {32646, {}},
                 {0, TPicture::Copy},
                 {0, TPicture::AddInterface},
                 {0, TPicture::Creational}};
    static HCURSOR made[std::size(kinds)];
    auto& kind = kinds[int(cursor)];
    auto& found = made[int(cursor)];
    if (!found) found = kind.System ? LoadCursorW(nullptr, MAKEINTRESOURCEW(kind.System)) : ArrowWith(kind.Picture);
    return found;
}
