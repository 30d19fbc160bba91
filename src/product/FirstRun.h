#pragma once
#include <string>

// Opens the page that introduces the product, when it comes with the library. Settings remember that it was shown.
void ShowFirstRunPage(const std::wstring& rootKey);
