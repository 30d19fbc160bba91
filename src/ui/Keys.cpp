#include "rtl/text/Strings.h"
#include "ui/Desktop.h"
#include "ui/ShortCuts.h"

static const std::pair<TKey, std::wstring_view> HeldNames[] = {{kShift, L"Shift+"}, {kCtrl, L"Ctrl+"}, {kAlt, L"Alt+"}};

// Those that type no character.
static const std::pair<TKey, std::wstring_view> KeyNames[] = {
    {kBack, L"BkSp"},      {kTab, L"Tab"},        {12, L"Clear"},        {kEnter, L"Enter"}, {19, L"Pause"},
    {20, L"Caps Lock"},    {kEscape, L"Esc"},     {kSpace, L"Space"},    {kPageUp, L"PgUp"}, {kPageDown, L"PgDn"},
    {kEnd, L"End"},        {kHome, L"Home"},      {kLeft, L"Left"},      {kUp, L"Up"},       {kRight, L"Right"},
    {kDown, L"Down"},      {44, L"PrtSc"},        {kInsert, L"Ins"},     {kDelete, L"Del"},  {93, L"Menu"},
    {kMultiply, L"Num *"}, {kAdd, L"Num +"},      {kSubtract, L"Num -"}, {110, L"Num Del"},  {111, L"Num /"},
    {144, L"Num Lock"},    {145, L"Scroll Lock"}, {166, L"Back"},        {167, L"Forward"}};

static std::wstring NameOf(TKey key) {
    const TKey numPad = 96, lastF = kF1 + 23;
    for (auto& [named, name] : KeyNames)
        if (key == named) return std::wstring(name);
    if (key >= kF1 && key <= lastF) return L"F" + std::to_wstring(key - kF1 + 1);
    if (key >= numPad && key < numPad + 10) return L"Num " + std::to_wstring(key - numPad);
    bool isPlain = (key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z');
    wchar_t typed = isPlain ? wchar_t(key) : Desktop->CharOf(key);
    return typed ? std::wstring(1, typed) : std::wstring();
}

std::wstring KeyText(TKey key) {
    std::wstring text;
    for (auto& [flag, name] : HeldNames)
        if (key & flag) text += name;
    key &= 0xFF;
    bool isChar = key == '/' || key == '=';   // so some settings have them
    std::wstring name = isChar ? std::wstring(1, wchar_t(key)) : NameOf(key);
    return name.empty() ? name : text + name;
}

// Takes "Ctrl+" and the like from the beginning of the text. 0: there is none.
static TKey TakeHeld(std::wstring_view& text) {
    for (auto& [flag, name] : HeldNames)
        if (SameText(text.substr(0, name.size()), name)) {
            text.remove_prefix(name.size());
            return flag;
        }
    return 0;
}

TKey KeyOf(std::wstring_view text) {
    TKey held = 0;
    while (TKey flag = TakeHeld(text))
        held |= flag;
    if (text.empty()) return 0;
    for (TKey key = kBack; key < 0xFF; key++)
        if (SameText(text, NameOf(key))) return held | key;
    return 0;
}

std::wstring ShortCutToStoredText(TKey key) {
    return key ? L"#" + std::to_wstring(key) + L";" + KeyText(key) : std::wstring();
}

TKey StoredTextToShortCut(std::wstring_view text) {
    if (!text.starts_with(L'#')) return KeyOf(text);
    std::wstring number(text.substr(1, text.find(L';') - 1));
    wchar_t* end;
    long key = wcstol(number.c_str(), &end, 10);
    return *end || key < 0 || key > 0xFFFF ? 0 : TKey(key);
}

bool TypesCharacter(TKey key) {
    const TKey plain = key & 0xFF, numPad = 96, numPadEnd = 111, altGr = kCtrl | kAlt;
    const TKey held = key & altGr;
    if (held == altGr) return Desktop->CharOf(key);
    if (held) return false;
    const bool isLetter = (plain >= '0' && plain <= '9') || (plain >= 'A' && plain <= 'Z');
    const bool isOnPad = plain >= numPad && plain <= numPadEnd;
    return plain == kSpace || isLetter || isOnPad || Desktop->CharOf(plain) > L' ';
}
