#include "rtl/text/Letters.h"
#include <array>
#include <cstdint>

// Lower-case letters, each Step-th from First to Last, and how far away their capitals are.
static constexpr struct {
    uint16_t First, Last, Step;
    int16_t ToUpper;
} Ranges[] = {
    {'a', 'z', 1, -32},     {0xE0, 0xF6, 1, -32},   {0xF8, 0xFE, 1, -32},    {0xFF, 0xFF, 1, 121},
    {0x101, 0x12F, 2, -1},  {0x133, 0x137, 2, -1},  {0x13A, 0x148, 2, -1},   {0x14B, 0x177, 2, -1},
    {0x17A, 0x17E, 2, -1},  {0x1A1, 0x1A5, 2, -1},  {0x1B0, 0x1B0, 1, -1},   {0x1CE, 0x1DC, 2, -1},
    {0x1F9, 0x21F, 2, -1},  {0x3AC, 0x3AC, 1, -38}, {0x3AD, 0x3AF, 1, -37},  {0x3B1, 0x3C1, 1, -32},
    {0x3C3, 0x3CB, 1, -32}, {0x3CC, 0x3CC, 1, -64}, {0x3CD, 0x3CE, 1, -63},  {0x430, 0x44F, 1, -32},
    {0x450, 0x45F, 1, -80}, {0x461, 0x481, 2, -1},  {0x48B, 0x4BF, 2, -1},   {0x4C2, 0x4CE, 2, -1},
    {0x4D1, 0x52F, 2, -1},  {0x561, 0x586, 1, -48}, {0x1E01, 0x1E95, 2, -1}, {0x1EA1, 0x1EFF, 2, -1},
};

using TCaseTable = std::array<uint16_t, 0x1F00>;
static constexpr TCaseTable TableOf(bool upper) {
    TCaseTable table{};
    for (int c = 0; c < int(table.size()); c++)
        table[size_t(c)] = uint16_t(c);
    for (auto& range : Ranges)
        for (int c = range.First; c <= range.Last; c += range.Step) {
            int capital = c + range.ToUpper;
            if (upper)
                table[size_t(c)] = uint16_t(capital);
            else
                table[size_t(capital)] = uint16_t(c);
        }
    return table;
}
static constinit const TCaseTable Upper = TableOf(true), Lower = TableOf(false);

wchar_t UpperLetter(wchar_t c) { return size_t(c) < Upper.size() ? wchar_t(Upper[size_t(c)]) : c; }
wchar_t LowerLetter(wchar_t c) { return size_t(c) < Lower.size() ? wchar_t(Lower[size_t(c)]) : c; }

std::wstring LowerLetters(std::wstring text) {
    for (wchar_t& c : text)
        c = LowerLetter(c);
    return text;
}

int CompareLetters(std::wstring_view a, std::wstring_view b) {
    for (size_t i = 0; i < a.size() && i < b.size(); i++)
        if (int order = UpperLetter(a[i]) - UpperLetter(b[i])) return order;
    return int(a.size()) - int(b.size());
}
