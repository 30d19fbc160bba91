// How long the host waits for a command, from its call to the finished edit, in a module of 10,000 lines.
#include "Host.h"
#include "rtl/text/Format.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

static TLines LongModule() {
    TLines lines = {L"class Long {"};
    while (lines.size() < 9999)
        for (auto line : {L"    public int Method%d(string name) {", L"        int sum = 2 * name.Length;",
                          L"        return sum;", L"    }"})
            lines.push_back(Format(line, int(lines.size())));
    lines[5002].insert(8, L"$$");   // the caret
    lines.push_back(L"}");
    return lines;
}

// The stand-in's editor is slower than that of a real host, so what it takes for itself is told apart.
static void Measure(THost& host, const wchar_t* command) {
    using TClock = TEditorClient::TTimer;
    auto milliseconds = [](TClock::duration time) { return std::chrono::duration<double, std::milli>(time).count(); };
    std::vector<std::pair<double, double>> times;   // in all, and in the host
    for (int run = 0; run < 40; run++) {
        const auto start = TClock::now();
        const auto spent = TEditorClient::TimeSpent;
        host.Perform({{}, command, {}, {}});
        times.emplace_back(milliseconds(TClock::now() - start), milliseconds(TEditorClient::TimeSpent - spent));
        host.Perform({{}, L"command 6", {}, {}});
    }
    std::ranges::sort(times);
    for (auto [name, at] : {std::pair{"best", size_t(0)}, {"median", times.size() / 2}})
        std::printf("%ls, %s: %.1f ms, of which the host's editor takes %.1f ms\n", command, name, times[at].first,
                    times[at].second);
}

int main() try {
    Check(OleInitialize(nullptr));
    THost host;
    host.Perform({{}, L"open Long.cs", LongModule(), {}});
    for (auto command : {L"command 85", L"command 8", L"command 84"})
        Measure(host, command);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
