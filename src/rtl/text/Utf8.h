#pragma once
#include <string>
#include <string_view>

// Text is a std::wstring of UTF-16 units on every platform.
std::wstring Wide(std::string_view utf8);
std::string Utf8(std::wstring_view text);
