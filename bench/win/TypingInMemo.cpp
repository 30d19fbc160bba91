// How long a key press takes in a long documentation text, with and without the underlining of mistakes.
#include "controls/spelling/SpelledMemo.h"
#include "rtl/system/WindowsServices.h"
#include "support/ShippedFolder.h"
#include "ui/win/Window.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

static std::wstring LongText(size_t size) {
    std::wstring text;
    while (text.size() < size)
        text += L"Finds the <see cref=\"Customer\"/> by his nmae, or by some of his WordsLikeThis; the rest is "
                L"documentaton.\r\n";
    return text;
}

// In milliseconds, until the window shows it
static double KeyPress(TMemo& memo) {
    HWND window = HandleOf(memo);
    std::vector<double> times;
    for (wchar_t key :
         std::wstring_view(L"as some of his friends have called him since they were children in the same street; ")) {
        const auto start = std::chrono::steady_clock::now();
        SendMessageW(window, WM_CHAR, key, 1);
        UpdateWindow(window);
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    return times[times.size() / 2];
}

int main() {
    TWindowsServices services(L"Typing");
    const TShippedFolder shipped(Folders().ThisModule());
    UseWindows();
    TLWQSpellChecker checker;
    if (!checker.Load()) return std::puts("no dictionary"), 1;
    for (size_t size : {1'000, 10'000, 100'000}) {
        TDialog form(L"Typing");
        TSpelledMemo memo(form, {});
        memo.Lines = 30;
        memo.Text = LongText(size);
        form.Layout = Column(memo);
        Desktop->User = [&](TForm& shown) {
            const int middle = int(size / 2);
            memo.Selection = {middle, middle};
            for (bool live : {false, true, false, true}) {
                checker.Options.LiveSpelling = live;
                std::printf("%zu characters, %s: %.2f ms\n", size, live ? "underlined" : "plain", KeyPress(memo));
            }
            shown.ModalResult = mrCancel;
        };
        form.ShowModal();
    }
}
