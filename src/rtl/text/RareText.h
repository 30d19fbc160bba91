#pragma once
#include <memory>
#include <string>

// A text that most of its owners leave empty; then it costs them a pointer. It reads like any other text.
class TRareText {
public:
    TRareText() = default;
    TRareText(std::wstring text) : Text(text.empty() ? nullptr : std::make_unique<std::wstring>(std::move(text))) {}
    TRareText(const wchar_t* text) : TRareText(std::wstring(text)) {}
    TRareText(const TRareText& other) : TRareText(other.Get()) {}
    TRareText(TRareText&&) = default;
    TRareText& operator=(const TRareText& other) { return *this = other.Get(); }
    TRareText& operator=(TRareText&&) = default;
    TRareText& operator+=(std::wstring_view text) { return *this = Get() + std::wstring(text); }
    void clear() { Text.reset(); }

    const std::wstring& Get() const {
        static const std::wstring none;
        return Text ? *Text : none;
    }
    operator const std::wstring&() const { return Get(); }
    operator std::wstring_view() const { return Get(); }
    bool empty() const { return !Text; }

    friend bool operator==(const TRareText& a, std::wstring_view b) { return a.Get() == b; }
    friend std::wstring operator+(std::wstring a, const TRareText& b) { return a += b.Get(); }
    friend std::wstring operator+(const TRareText& a, std::wstring_view b) { return a.Get() + std::wstring(b); }

private:
    std::unique_ptr<std::wstring> Text;   // null when empty
};
