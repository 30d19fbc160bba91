// The cursors: those of the system, and arrows with a picture beside them. And the product's icon.
#include "ui/win/Window.h"
#include <algorithm>
#include <array>
#include <span>

namespace {
using TPixel = std::array<uint8_t, 4>;   // blue, green, red, opacity

// A square to draw on, whose pixels can be read.
class TSquare {
public:
    TSquare(int size, uint8_t colour) : Size(size), Dc(CreateCompatibleDC(nullptr)) {
        BITMAPINFO info{.bmiHeader = {.biSize = sizeof(BITMAPINFOHEADER),
                                      .biWidth = size,
                                      .biHeight = -size,
                                      .biPlanes = 1,
                                      .biBitCount = 32}};
        void* bits;
        Bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
        Before = SelectObject(Dc, Bitmap);
        Pixels = {static_cast<TPixel*>(bits), size_t(size) * size_t(size)};
        std::fill(Pixels.begin(), Pixels.end(), TPixel{colour, colour, colour, 0});
    }
    ~TSquare() {
        SelectObject(Dc, Before);
        DeleteObject(Bitmap);
        DeleteDC(Dc);
    }
    const int Size;
    const HDC Dc;
    HBITMAP Bitmap;
    std::span<TPixel> Pixels;

private:
    HGDIOBJ Before;
};
}

// Some cursors don't tell how opaque they are, but it shows on two backgrounds. The colours stay multiplied by that.
static void DrawCursor(TSquare& square, HCURSOR cursor) {
    TSquare light(square.Size, 255);
    for (HDC dc : {square.Dc, light.Dc})
        DrawIconEx(dc, 0, 0, cursor, 0, 0, 0, nullptr, DI_NORMAL);
    GdiFlush();
    for (size_t i = 0; i < square.Pixels.size(); i++)
        square.Pixels[i][3] = uint8_t(255 - (light.Pixels[i][0] - square.Pixels[i][0]));
}

// Icons and cursors take plain colours, not those multiplied by their opacity.
static HICON MakeIcon(const TSquare& square, ICONINFO info) {
    GdiFlush();
    for (auto& [blue, green, red, opacity] : square.Pixels)
        for (uint8_t* colour : {&blue, &green, &red})
            if (opacity) *colour = uint8_t(std::min(255, *colour * 255 / opacity));
    info.hbmMask = CreateBitmap(square.Size, square.Size, 1, 1, nullptr);
    info.hbmColor = square.Bitmap;
    HICON icon = CreateIconIndirect(&info);
    DeleteObject(info.hbmMask);
    return icon;
}

HICON ProductIcon() {
    static const HICON icon = [] {
        TSquare square(Desktop->PictureSize(), 0);
        DrawPicture(square.Dc, {}, TPicture::Product, true);
        return MakeIcon(square, {.fIcon = true});
    }();
    return icon;
}

// The user's own arrow, with a picture beside it.
static HCURSOR ArrowWith(TPicture picture) {
    HCURSOR arrow = LoadCursorW(nullptr, IDC_ARROW);
    ICONINFO info{};
    GetIconInfo(arrow, &info);
    DeleteObject(info.hbmMask);
    DeleteObject(info.hbmColor);

    const int middle = GetSystemMetrics(SM_CXCURSOR) / 2;
    TSquare square(middle + Desktop->PictureSize(), 0);
    DrawCursor(square, arrow);
    DrawPicture(square.Dc, {middle, middle}, picture, true);
    return MakeIcon(square, info);
}

HCURSOR CursorOf(TMouseCursor cursor) {
    static const struct {
        TMouseCursor Cursor;
        LPCWSTR System;   // null: an arrow with this picture
        TPicture Picture;
    } kinds[] = {
        {TMouseCursor::Arrow, IDC_ARROW},
        {TMouseCursor::SizeAcross, IDC_SIZEWE},
        {TMouseCursor::SizeDown, IDC_SIZENS},
        {TMouseCursor::Drop, IDC_ARROW},
        {TMouseCursor::NoDrop, IDC_NO},
        {TMouseCursor::Hand, IDC_HAND},
        {TMouseCursor::Move, IDC_SIZEALL},
        {TMouseCursor::DropCopy, nullptr, TPicture::Copy},
        {TMouseCursor::AddInterface, nullptr, TPicture::AddInterface},
        {TMouseCursor::AddInterfaceWizard, nullptr, TPicture::Creational},
        {TMouseCursor::Busy, IDC_WAIT},
    };
    static HCURSOR made[std::size(kinds)];
    auto& found = made[size_t(cursor)];
    if (found) return found;
    auto& kind = kinds[size_t(cursor)];   // they stand in the order of the enumeration
    found = kind.System ? LoadCursorW(nullptr, kind.System) : ArrowWith(kind.Picture);
    return found;
}
