// How long the explorer takes from loading the library until it is painted, for a user who has settings of all kinds; and a
// small form of ours in a library of its own, which is what Windows and our controls take anyway. Each start is a process.
// Run it and Wine's server on one processor (taskset -c 1): otherwise waking that up is what is measured on many a virtual
// machine.
#include "ControlSite.h"
#include "EditorClient.h"
#include "rtl/settings/Registry.h"
#include "rtl/system/WindowsServices.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/KnownModules.h"
#include <algorithm>
#include <commctrl.h>
#include <cstdio>
#include <process.h>

namespace {

using TTimer = std::chrono::steady_clock;

// His settings are a key and a folder that all these processes share.
class TBenchUser {
public:
    TBenchUser() {
        RegCreateKeyExW(HKEY_CURRENT_USER, Name, 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &Key, nullptr);
        RegOverridePredefKey(HKEY_CURRENT_USER, Key);
    }
    ~TBenchUser() {
        RegOverridePredefKey(HKEY_CURRENT_USER, nullptr);
        RegCloseKey(Key);
    }
    static TPath Folder() { return std::filesystem::temp_directory_path() / "start-bench"; }
    static void Begin() {
        TRegistryStore folders(L"Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders");
        folders.WriteString(L"", L"AppData", (Folder() / "Roaming").wstring());
        folders.WriteString(L"", L"Local AppData", (Folder() / "Local").wstring());
        TRegistryStore(L"Software\\Loomwright\\LWQVS\\3.0").WriteString(L"", L"JumpStart", L"1");
    }
    static void Forget() {
        TRegistryStore(Name).EraseSection(L"");
        std::error_code ignored;
        std::filesystem::remove_all(Folder(), ignored);
    }

private:
    static constexpr const wchar_t* Name = L"Software\\StandInHost\\Start";
    HKEY Key = nullptr;
};

struct TFrame : THostServices {
    HWND Window = CreateWindowW(L"STATIC", L"", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 300, 700, nullptr, nullptr,
                                nullptr, nullptr);
    void Say(const std::wstring&) override {}
    void FocusEditor() override {}
    void DeliverNews() override {}
    void ShowTool(int) override {}
    HWND MainWindow() override { return Window; }
};

double TimeUntilPainted(TTimer::time_point start) {
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {   // it asks for painting last
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return std::chrono::duration<double, std::milli>(TTimer::now() - start).count();
}

double StartBareForm() {
    TFrame frame;
    const auto start = TTimer::now();
    const auto library = TPath(ModulePath()).parent_path().parent_path() / "pane.dll";
    auto open = reinterpret_cast<HWND (*)(HWND)>(
        reinterpret_cast<void*>(GetProcAddress(LoadLibraryW(library.c_str()), "OpenPane")));
    MoveWindow(open(frame.Window), 0, 0, 300, 700, TRUE);
    return TimeUntilPainted(start);
}

double StartProduct() {
    TBenchUser user;
    TFrame frame;
    TEditors editors{
        CreateWindowW(L"SysTabControl32", L"", WS_CHILD, 0, 0, 9, 9, frame.Window, nullptr, nullptr, nullptr)};
    editors.OnSwitch = [] {};
    auto client = Make<TEditorClient>(editors, frame);
    const auto start = TTimer::now();
    auto site = Make<TControlSite>(frame.Window);
    site->Show(CreateFrom<IOleObject>(ProductLibrary(), __uuidof(LWQVSHostForm)));
    auto form = site->As<ILWQVSHostForm>();
    Check(form->Connect(client));
    const auto time = TimeUntilPainted(start);
    Check(form->Disconnect());
    site->Close();
    return time;
}

// The first start leaves all options; many modules that the user had open add to them.
void PrepareUser() {
    StartProduct();
    TBenchUser user;
    TWindowsServices services{L""};
    TKnownModulesCache modules;
    modules.CacheName = L"VS2008";
    modules.Load();
    for (int i = 0; i < 5000; i++) {
        auto& module = modules.Modules(lanCSharp)
                           .try_emplace(Format(L"C:\\Sources\\Module%d.cs", i), TKnownModule{TCachedTypeList(true)})
                           .first->second;
        module.Types.Assign({{Format(L"Class%d", i), ckClass}});
    }
    modules.SaveIfAny();
}

double Median(std::vector<double> times) {
    std::ranges::sort(times);
    return times[times.size() / 2];
}

}

// A child tells its time as its exit code, in hundredths of a millisecond.
int main(int count, char** arguments) try {
    InitCommonControls();
    Check(OleInitialize(nullptr));
    if (count > 1) return int(100 * (arguments[1] == std::string_view("bare") ? StartBareForm() : StartProduct()));

    {
        TBenchUser user;
        TBenchUser::Begin();
    }
    PrepareUser();
    auto run = [&](const char* what) { return double(_spawnl(_P_WAIT, arguments[0], "devenv", what, nullptr)) / 100; };
    std::vector<double> bare, product;
    for (int i = 0; i < 15; i++) {
        bare.push_back(run("bare"));
        product.push_back(run("product"));
    }
    TBenchUser::Forget();
    std::printf("bare form: %.1f ms, explorer: %.1f ms\n", Median(bare), Median(product));
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
