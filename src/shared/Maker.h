#pragma once
#include <string>

// How users reach the maker.
inline constexpr wchar_t HomePage[] = L"https://www.loomwright.example/";
inline constexpr wchar_t DiscussionPage[] = L"https://forum.loomwright.example/";
inline constexpr wchar_t InfoAddress[] = L"info@loomwright.example";
inline constexpr wchar_t SupportAddress[] = L"support@loomwright.example";

void OpenProductWebPage(const std::wstring& page = {});   // of the product's site

std::wstring ProductTitle();         // Loomwright Source Atlas
std::wstring ProductVersionText();   // Version 3.05 build 123; empty: the program has none
