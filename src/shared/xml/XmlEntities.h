#pragma once
#include <string>
#include <string_view>

// "a<b" becomes "a&lt;b", and back. Attributes also escape line breaks and other control characters.
std::wstring XmlEscape(std::wstring_view text, bool escapeControls);
std::wstring CharReference(wchar_t);                      // of a control character or a blank
std::wstring XmlDecodeEntities(std::wstring_view text);   // a "&" that begins nothing known is text

// The length of the reference with which the text begins if its name is none of the five known ones; else 0.
size_t UnknownReference(std::wstring_view text);
