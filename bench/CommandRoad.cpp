/*
 * Measures the way of one editor command from its dispatch to the changed text, on a host that
 * holds a generated C# module as lines in memory. The host object joins a tracker, a cache and a
 * line synchronizer; its constructor fills the text first and then makes the module the top one.
 * Each iteration runs the same command on the text that the last one left.
 */
#include "commands/EditorToolsDataModule.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include <benchmark/benchmark.h>

// A host whose front editor shows a long module.
class TLongModule : public TModuleTexts {
public:
    explicit TLongModule(int64_t lineCount) {
        Text = {L"namespace Company.Product {"};
        // The size is tested once for each block of ten lines: for 10,000 it goes 1, 11, 21 up to
        // 10,001, and the closing brace makes 10,002. The number in a type's name is the size
        // before its block, so no two are the same.
        while (int64_t(Text.size()) < lineCount) {
            auto number = std::to_wstring(Text.size());
            for (auto line : {L"  /// <summary>What it is for.</summary>", L"  public class Type", L"  {",
                              L"    private int number;", L"    public void Run(string name)", L"    {",
                              L"      if (name != null) number = name.Length;", L"    }", L"  }", L""})
                Text.push_back(line + (std::wstring_view(line).ends_with(L"Type") ? number : L""));
        }
        Text.push_back(L"}");
        // The host reports each change before a session ends.
        Writer->OnChange = [this] {
            // The flag flips with each call: an odd call opens a session, an even one marks the
            // module as modified and closes it.
            if ((Editing = !Editing)) return Tracker.Link().EditBegun();
            Cache.MarkModuleModified(*Cache.FindByFileName(File));
            Tracker.Link().EditEnded();
        };
        Tracker.SetTopModule(File);
        Tracker.Attach();
        Tracker.Link().IsModuleCurrent();
    }
    bool IsOpenInHost(const std::wstring& name) override { return name == File; }
    std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return JoinLines(Text); }

    struct TBuffer : TEditorInterface {
        std::optional<TTextPos> GetCursorPos() override { return TTextPos{5003, 8}; }
    };
    const std::wstring File = L"Long.cs";
    TLines Text;
    bool Editing = false;
    TModuleCache Cache;
    // The tracker's link takes ownership of this pointer. It must be declared after Text, which it
    // writes to, and before Tracker, which receives it.
    TStringsSynchronizer* Writer = new TStringsSynchronizer(Text);
    TTopModuleTracker Tracker{
        std::make_unique<TLWQModuleLink>(std::make_unique<TBuffer>(), std::unique_ptr<TEditSynchronizer>(Writer))};
    TCurrentEntityTracker Entities;
    TEditorToolsDataModule Commands;
};

// From the host's call to a changed buffer whose module is parsed again.
static void DuplicateLines(benchmark::State& state) {
    TLongModule host(state.range());
    auto lines = host.Text.size();
    for (auto _ : state) host.Commands.ExecuteCommand(85);
    // Each run has to add exactly one line; otherwise the time would belong to a command that did
    // something else or nothing.
    if (host.Text.size() != lines + state.iterations()) state.SkipWithError("the module was not changed");
}
BENCHMARK(DuplicateLines)->Arg(10'000)->Unit(benchmark::kMillisecond);
