#pragma once
#include "rtl/text/TextFile.h"
#include "shared/EngineDefs.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>
#include <unistd.h>

// Processor time: others may work on this machine.
inline double CpuSeconds(int who) {
    rusage usage;
    getrusage(who, &usage);
    return double(usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) +
           double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e6;
}

// Real sources to measure with, and the time that ctags needs for them: the files below the folders that the
// environment variables CSHARP_SOURCES and PASCAL_SOURCES name.
struct TSources {
    std::vector<std::string> Files;
    std::vector<std::wstring> Texts;
    size_t Bytes = 0;
    double CtagsSeconds = 0;

    TSources(const char* variable, const char* language, std::vector<std::string> extensions) {
        const char* folder = getenv(variable);
        if (!folder) return;
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            auto& path = entry.path();
            if (std::count(extensions.begin(), extensions.end(), path.extension()) && entry.is_regular_file())
                Add(path);
        }
        CtagsSeconds = Ctags(language, Files) - Ctags(language, {});
    }

private:
    void Add(const std::filesystem::path& path) {
        try {
            Texts.push_back(TTextFile::Load(path).Text);
        } catch (EError&) {
            return;
        }
        Files.push_back(path.string());
        Bytes += std::filesystem::file_size(path);
    }

    // Not "-f /dev/null": ctags stops there at the first file it wants to read again.
    static double Ctags(const std::string& language, const std::vector<std::string>& files) {
        auto list = std::filesystem::temp_directory_path() / ("ctags" + std::to_string(getpid()));
        std::ofstream out(list);
        for (auto& file : files)
            out << file << '\n';
        out.close();
        std::string command = "ctags --language-force=" + language + " --sort=no -f - -L " + list.string() +
                              " >/dev/null 2>&1";
        double best = 1e9;
        for (int run = 0; run < 5; run++) {
            double start = CpuSeconds(RUSAGE_CHILDREN);
            if (system(command.c_str())) return 0;
            best = std::min(best, CpuSeconds(RUSAGE_CHILDREN) - start);
        }
        std::filesystem::remove(list);
        return best;
    }
};

inline const TSources& Sources(TSourceLanguageKind language) {
    static const TSources cSharp("CSHARP_SOURCES", "C#", {".cs"}), pascal("PASCAL_SOURCES", "Pascal", {".pas", ".pp"});
    return language == lanCSharp ? cSharp : pascal;
}

// Does the work in each iteration; the counter "ctags" says how many times as fast as ctags the best one is.
template <class F> void Measure(benchmark::State& state, TSourceLanguageKind language, F work) {
    auto& sources = Sources(language);
    if (sources.Files.empty()) return state.SkipWithError("no sources");
    double best = 1e9;
    for (auto _ : state) {
        double start = CpuSeconds(RUSAGE_SELF);
        work(sources);
        best = std::min(best, CpuSeconds(RUSAGE_SELF) - start);
    }
    state.SetBytesProcessed(int64_t(sources.Bytes * state.iterations()));
    state.counters["ctags"] = sources.CtagsSeconds / best;
}
