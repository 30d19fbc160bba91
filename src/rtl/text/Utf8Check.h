#pragma once
#include <string_view>

// Wide understands the bytes: Utf8 makes the same ones of its text.
bool IsUtf8(std::string_view bytes);
