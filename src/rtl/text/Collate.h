#pragma once
#include <string_view>

// As the user's language sorts texts, without case. For what people read; names in sources have CompareText.
int CompareLocaleText(std::wstring_view a, std::wstring_view b);
