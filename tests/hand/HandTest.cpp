// People at work in the stand-in host: real clicks and keys, and nothing is known but what can be seen. Real input reaches only
// the desktop that the user has, so this program stays there; other tests take their own.
#include "Hand.h"
#include "rtl/system/Files.h"
#include "rtl/text/Strings.h"
#include "ui/views/List.h"
#include "ui/win/Window.h"
#include <gtest/gtest.h>

static std::wstring TextIn(HWND window) {   // also in another program
    std::wstring text(size_t(SendMessageW(window, WM_GETTEXTLENGTH, 0, 0)) + 1, 0);
    text.resize(size_t(SendMessageW(window, WM_GETTEXT, text.size(), LPARAM(text.data()))));
    return text;
}

static std::wstring ClassOf(HWND window) {
    wchar_t name[100];
    return {name, size_t(GetClassNameW(window, name, 100))};
}

// A busy machine can be slow, but not for ever.
static bool Comes(const std::function<bool()>& seen) {
    const DWORD patience = 20000, began = GetTickCount();
    while (!seen()) {
        if (GetTickCount() - began > patience) return false;
        Sleep(20);
    }
    return true;
}

// The host with a file open, for somebody who uses the product for the first time.
class AtWork : public testing::Test {
protected:
    void Open(const char* name, const char* source) {
        File = std::filesystem::temp_directory_path() / (std::to_string(GetCurrentProcessId()) + name);
        SaveBytes(File, source);
        wchar_t program[MAX_PATH];
        GetModuleFileNameW(nullptr, program, MAX_PATH);
        const auto host = TPath(program).parent_path() / L"vs9" / L"devenv.exe";
        std::wstring command = L"\"" + host.wstring() + L"\" /new \"" + File.wstring() + L"\"";
        STARTUPINFOW start{.cb = sizeof start};
        ASSERT_TRUE(
            CreateProcessW(nullptr, command.data(), nullptr, nullptr, false, 0, nullptr, nullptr, &start, &Host));
        ASSERT_TRUE(Comes([&] { return (Main = FindWindowW(L"StandInHost", nullptr)); }));
        ASSERT_TRUE(Comes([&] { return Editor() && FindRow(L"Module Search").Window; }));
    }

    ~AtWork() {
        PostMessageW(Main, WM_CLOSE, 0, 0);
        DWORD result = 1;
        EXPECT_EQ(WaitForSingleObject(Host.hProcess, 20000), DWORD(WAIT_OBJECT_0)) << "the host doesn't end";
        GetExitCodeProcess(Host.hProcess, &result);
        EXPECT_EQ(result, 0u);
        TerminateProcess(Host.hProcess, 1);
        std::filesystem::remove(File);
    }

    // What is seen

    static std::vector<HWND> All(HWND outer) {
        std::vector<HWND> windows;
        EnumChildWindows(outer, Add, LPARAM(&windows));
        return windows;
    }
    static BOOL CALLBACK Add(HWND window, LPARAM windows) {
        if (IsWindowVisible(window)) reinterpret_cast<std::vector<HWND>*>(windows)->push_back(window);
        return true;
    }

    static HWND FindChild(HWND outer, std::wstring_view text) {   // null: it isn't there
        for (HWND window : outer ? All(outer) : std::vector<HWND>())
            if (Plain(TextIn(window)) == text) return window;
        return nullptr;
    }

    HWND Editor() const {
        for (HWND window : All(Main))
            if (ClassOf(window) == L"VsTextEditPane") return window;
        return nullptr;
    }
    std::string Source() const { return Utf8(TextIn(Editor())); }

    struct TRowPlace {
        HWND Window = nullptr;
        int Row = 0, Indent = 0;
    };
    // Of a list of ours, whose text has a line for each row
    TRowPlace FindRow(std::wstring_view text) const {
        for (HWND window : All(Main)) {
            if (ClassOf(window) != FormClass) continue;
            const auto lines = SplitLines(TextIn(window));
            for (size_t row = 0; row < lines.size(); row++)
                if (Trim(lines[row]) == text) return {window, int(row), int(lines[row].find(text))};
        }
        return {};
    }
    POINT Row(std::wstring_view text) const {
        const auto found = FindRow(text);
        EXPECT_TRUE(found.Window) << Utf8(text);
        POINT at{45 + 8 * found.Indent, RowHeight() * found.Row + RowHeight() / 2};
        ClientToScreen(found.Window, &at);
        return at;
    }
    static int RowHeight() {
        UseWindows();
        TForm form(L"");
        return TListView(form, {{L"", 1}}).RowHeight();
    }

    // In the middle of a window, or so far from its left end
    static POINT In(HWND window, LONG fromLeft = -1) {
        RECT r;
        EXPECT_TRUE(GetWindowRect(window, &r));
        return {fromLeft < 0 ? (r.left + r.right) / 2 : r.left + fromLeft, (r.top + r.bottom) / 2};
    }
    static HWND Uppermost(const std::vector<HWND>& windows) {
        return *std::ranges::min_element(windows, {}, [](HWND window) { return In(window).y; });
    }
    // Of the toolbar above the list of members
    POINT ToolButton(int number) const {
        RECT tree, members;
        GetWindowRect(FindRow(L"Module Search").Window, &tree);
        GetWindowRect(FindRow(L"count: int;").Window, &members);
        std::vector<HWND> bars;
        const int splitter = 15;   // at most so high
        for (HWND window : All(Main)) {
            const POINT at = In(window);
            RECT r;
            GetClientRect(window, &r);
            const bool isBetween = at.x < tree.right && at.y > tree.bottom && at.y < members.top;
            const bool isBar = ClassOf(window) == FormClass && !GetWindow(window, GW_CHILD) && r.bottom > splitter;
            if (isBetween && isBar) bars.push_back(window);
        }
        const HWND bar = Uppermost(bars);
        RECT r;
        GetClientRect(bar, &r);
        return In(bar, r.bottom * (2 * number + 1) / 2);   // they are as wide as high
    }

    // Above the editor
    HWND NameField() const {
        auto lists = All(Main);
        std::erase_if(lists, [](HWND window) { return ClassOf(window) != L"ComboBox"; });
        return Uppermost(lists);
    }

    // Behind this text in the editor
    POINT Behind(const char* text) const {
        const auto place = Source().find(text) + strlen(text);
        const auto last = SendMessageW(Editor(), EM_POSFROMCHAR, place - 1, 0);
        POINT at{LOWORD(last) + 6, HIWORD(last) + 6};
        ClientToScreen(Editor(), &at);
        return at;
    }
    std::string LineOfCaret() const {
        DWORD caret = 0;
        SendMessageW(Editor(), EM_GETSEL, 0, LPARAM(&caret));
        const auto source = Source();
        const auto start = source.substr(0, caret).rfind('\n') + 1;
        return source.substr(start, source.find('\r', start) - start);
    }
    void ExpectCaretIn(const std::string& line) const {
        EXPECT_TRUE(Comes([&] { return LineOfCaret() == line; })) << LineOfCaret() << "\nis not\n" << line;
    }
    void ExpectSource(const std::string& part) const {
        EXPECT_TRUE(Comes([&] { return Source().find(part) != std::string::npos; })) << part << "\nis not in\n"
                                                                                     << Source();
    }

    PROCESS_INFORMATION Host{};
    HWND Main = nullptr;
    TPath File;
};

static const char Order[] = "class Order\r\n"
                            "{\r\n"
                            "    int count;\r\n"
                            "\r\n"
                            "    void Run()\r\n"
                            "    {\r\n"
                            "        int left;\r\n"
                            "    }\r\n"
                            "}\r\n"
                            "\r\n"
                            "class Stock\r\n"
                            "{\r\n"
                            "}\r\n";

TEST_F(AtWork, ClicksTheSelectedClassAndTypesOnInTheEditor) {
    Open("Order.cs", Order);
    Hand::Click(Behind("int left;"));
    Hand::Click(Row(L"Order"));
    Hand::Click(Behind("int left;"));
    Hand::Hesitate();   // a name would be edited now
    Hand::Type(L"more");
    ExpectSource("int left;more");
}

TEST_F(AtWork, GoesWhereHeClicksAlsoRightAfterTyping) {
    Open("Order.cs", Order);
    Hand::Click(Behind("int left;"));
    ExpectCaretIn("        int left;");
    Hand::Hesitate();   // the explorer follows
    Hand::Click(Row(L"Order"));
    ExpectCaretIn("class Order");
    Hand::Click(Behind("int left;"));
    Hand::Type(L" ");
    ExpectSource("int left; ");
    Hand::Click(Row(L"count: int;"));
    ExpectCaretIn("    int count;");
}

TEST_F(AtWork, AddsAMethodByTheToolbar) {
    Open("Order.cs", Order);
    Hand::Click(Row(L"count: int;"));
    Hand::Click(ToolButton(1));
    HWND choice = nullptr;
    ASSERT_TRUE(Comes([&] { return (choice = FindChild(FindWindowW(FormClass, L"Add Order method"), L"Static")); }));
    Hand::Type(L"Ship");
    Hand::Click(In(choice));
    Hand::Key(kEnter);
    ExpectSource("static void Ship()");
}

TEST_F(AtWork, RenamesTheNameThatHeHasSelected) {
    Open("Sum.cs", "class Sum\r\n{\r\n    int Add(int more) { return Twice(more); }\r\n}\r\n");
    POINT name = Behind("Twice(more");
    name.x -= 12;
    Hand::DoubleClick(name);
    Hand::Key(kCtrl | 'R');
    ASSERT_TRUE(Comes([] {   // he types when it is in front, not when it is only made
        const HWND form = FindWindowW(FormClass, L"Rename in Scope");
        return form && GetForegroundWindow() == form;
    }));
    Hand::Type(L"count");
    Hand::Key(kEnter);
    ExpectSource("int Add(int count) { return Twice(count); }");
}

TEST_F(AtWork, GoesToAMemberByAKeyWithAltAndTypes) {
    Open("Order.cs", Order);
    Hand::Click(Row(L"count: int;"));
    Hand::Key(kAlt | kEnter);
    Hand::Type(L"long");
    ExpectSource("longint count;");
}

TEST_F(AtWork, KeepsWhatHeDocumentsAfterEscape) {
    Open("Order.cs", Order);
    Hand::Click(Behind("int left;"));
    Hand::Hesitate();   // the explorer follows
    const auto windows = All(Main);
    const HWND pane = *std::ranges::find(windows, L"RichEdit20W", ClassOf);
    Hand::Click(In(pane));
    Hand::Type(L"runs.");
    Hand::Key(kEscape);
    Hand::Click(Behind("int left;"));
    Hand::Key(kEnter);
    Hand::Type(L"int more;");
    ExpectSource("int left;\r\nint more;");
    EXPECT_EQ(TextIn(pane), L"runs.");
}

TEST_F(AtWork, ChoosesAMemberAboveTheEditorAndTypes) {
    Open("Order.cs", Order);
    Hand::Click(Behind("int left;"));
    Hand::Hesitate();   // the list follows
    const HWND list = NameField();
    RECT r;
    GetClientRect(list, &r);
    Hand::Click(In(list, r.right - 8));
    ASSERT_TRUE(Comes([&] { return SendMessageW(list, CB_GETDROPPEDSTATE, 0, 0); }));
    Hand::Key(kDown);
    Hand::Key(kEnter);
    Hand::Hesitate();
    Hand::Type(L"more");
    ExpectSource("more");
    Hand::Key(kEnter);
    ExpectSource("more\r\n");
}

TEST_F(AtWork, LeavesTheNameAboveTheEditorAsItWas) {
    Open("Order.cs", Order);
    Hand::Click(Behind("int left;"));
    Hand::Hesitate();   // the name follows
    Hand::Click(In(NameField(), 30));
    Hand::Click(Behind("int count;"));
    EXPECT_TRUE(Comes([&] { return TextIn(NameField()) == L"Order.count"; })) << Utf8(TextIn(NameField()));
}

TEST_F(AtWork, DragsAMemberToAnotherClassButNothingBySlipping) {
    Open("Order.cs", Order);
    const POINT stock = Row(L"Stock");
    Hand::Drag({stock.x, stock.y - 5}, {stock.x, stock.y - 11});   // that is over the class above
    Hand::Hesitate();
    ExpectSource("class Stock\r\n");
    Hand::Click(Row(L"Order"));
    Hand::Hesitate();
    Hand::Drag(Row(L"count: int;"), stock);
    ExpectSource("class Stock\r\n{\r\n    int count;\r\n");
}
