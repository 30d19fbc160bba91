#pragma once
#include "ui/Keys.h"
#include <windows.h>
#include <string_view>

// Mouse and keyboard as a person uses them. The system decides which window gets what, with all that lies between the
// windows: the focus, the captured mouse, hooks, the host's own keys.
namespace Hand {
void Move(POINT onScreen);
void Press();   // the left button
void Release();
void Click(POINT);
void DoubleClick(POINT);
void Drag(POINT from, POINT to);
void Key(TKey);
void Type(std::wstring_view text);   // by the keys that stand for its characters
void Hesitate();                     // long enough for what happens by itself, where nothing should
}
