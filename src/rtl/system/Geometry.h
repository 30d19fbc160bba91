#pragma once

struct TPoint {
    int X = 0, Y = 0;
    bool operator==(const TPoint&) const = default;
};
struct TSize {
    int Width = 0, Height = 0;
    bool operator==(const TSize&) const = default;
};
struct TRect {
    int Left = 0, Top = 0, Width = 0, Height = 0;
    bool operator==(const TRect&) const = default;
    bool Holds(TPoint p) const { return p.X >= Left && p.X < Left + Width && p.Y >= Top && p.Y < Top + Height; }
};
