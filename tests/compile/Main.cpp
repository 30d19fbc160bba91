// Is source that compiles read whole, and does it still compile after a command? Runs the commands at random places of real
// sources, with sensible answers in their dialogs, and lets a compiler judge what comes out.
//
// compilesweep [--places N] [--only OPERATION,...] [--seed TEXT] [--known] [--save FOLDER] [--run] [-COMPILEROPTION...]
//     FOLDER|FILE|@LIST...
// tries each command at N places. --known shows and counts known faults, too. --save keeps the sources of what broke, with their
// places marked: such a file alone, named OPERATION-anything, runs that operation there and shows what it does.
// --results FOLDER asks no compiler: it writes what was said and changed at each place to FOLDER/OPERATION/NUMBER.
//
// compilesweep --run PROGRAM also runs the program, whose source is this one file, before and after each command: it must print
// the same. In Pascal that is a unit which does all when it is initialized.
#include "Compilers.h"
#include "Jobs.h"
#include "Operations.h"
#include "Reading.h"
#include <cstdio>
#include <fstream>
#include <map>
#include <regex>
#include <unistd.h>

namespace {
enum TOutcome { ouCompiles, ouCrashed = Crashed, ouUnchanged, ouNoPlace, ouUnfinished, ouKnown, ouBroken };

struct TOptions {
    size_t Places = 7;
    std::string Only, Seed, SaveFolder, ResultsFolder;
    bool ShowsKnown = false, Runs = false;
    std::vector<std::string> ForCompiler, Files;
};

TOptions ReadOptions(int count, char** arguments) {
    TOptions options;
    for (int i = 1; i < count; i++) {
        const std::string argument = arguments[i];
        auto value = [&] { return std::string(i + 1 < count ? arguments[++i] : ""); };
        if (argument == "--places")
            options.Places = std::stoul(value());
        else if (argument == "--only")
            options.Only = value();
        else if (argument == "--seed")
            options.Seed = value();
        else if (argument == "--save")
            options.SaveFolder = value();
        else if (argument == "--results")
            options.ResultsFolder = value();
        else if (argument == "--known")
            options.ShowsKnown = true;
        else if (argument == "--run")
            options.Runs = true;
        else if (argument.starts_with("-"))
            options.ForCompiler.push_back(argument);
        else if (argument.starts_with("@")) {
            std::ifstream list(argument.substr(1));
            for (std::string line; std::getline(list, line);)
                options.Files.push_back(std::filesystem::absolute(line));
        } else if (std::filesystem::is_directory(argument)) {
            for (auto& entry : std::filesystem::recursive_directory_iterator(argument))
                if (entry.is_regular_file()) options.Files.push_back(std::filesystem::absolute(entry.path()));
        } else
            options.Files.push_back(std::filesystem::absolute(argument));
    }
    std::ranges::sort(options.Files);
    return options;
}

bool Matches(const std::string& text, const std::string& pattern) {
    return std::regex_search(text, std::regex(pattern, std::regex::icase));
}
bool HasMark(const std::string& file) {
    const auto text = TTextFile::Load(file).Text;
    return text.find_first_of(L"¦«") != text.npos;
}

// The sources of one language, and what the commands make of them
class TSweep {
public:
    TSweep(TSourceLanguageKind language, const TOptions& options)
        : Language(language), Options(options), Table(language == lanCSharp ? CSharpTable() : PascalTable()) {
        for (auto& file : options.Files)
            if (Matches(file, language == lanCSharp ? "(?!AssemblyInfo)\\b\\w+\\.cs$" : "\\.(pas|pp)$"))
                Files.push_back(file);
        if (!options.ResultsFolder.empty()) return;
        if (language == lanCSharp)
            Compiler = std::make_unique<TCSharpCompiler>(options.ForCompiler, Files);
        else
            Compiler = std::make_unique<TPascalCompiler>(options.ForCompiler);
    }

    // Whether all is well
    bool Run() {
        if (Files.empty()) return true;
        if (Options.Runs && Compiler) Compiler->RunToo(Files[0]);
        if (Files.size() == 1 && HasMark(Files[0])) return RunCase();
        if (Compiler) ReadAll();
        if (Language == lanCSharp) CountFilesWithWords(Files);
        if (Compiler)
            RunOperations();
        else
            WriteResults();
        return !Failures;
    }

private:
    struct TJob {
        const TOperation* Operation;
        size_t Number;   // of those of the operation
    };

    std::wstring ModuleName(const std::string& file) const {
        return Wide(Language == lanCSharp ? file : TPath(file).replace_extension(".pas").string());
    }

    // Tells where the parser's model of files that compile can't be right.
    void ReadAll() {
        auto read = [&](size_t i) {
            const auto source = Compiler->Load(Files[i]);
            const auto faults = ReadingFaults(source.Text, Language);
            if (faults.empty() || !Compiler->Errors(Files[i], source).empty()) return ouCompiles;
            for (auto& fault : faults)
                printf("%s: %s\n", Files[i].c_str(), fault.c_str());
            return ouBroken;
        };
        DoJobs(Files.size(), read, [&](size_t i, int result, const std::string& output) {
            if (result == ouCompiles) return;
            Failures++;
            if (result == Crashed) printf("CRASHED reading %s\n", Files[i].c_str());
            printf("%s", output.c_str());
        });
        printf("%zu files were read, %d not as they should\n", Files.size(), Failures);
    }

    std::vector<TJob> Jobs() const {
        std::vector<TJob> jobs;
        for (auto& operation : Table.Operations)
            if (Options.Only.empty() ||
                ("," + Options.Only + ",").find("," + std::string(operation.Name) + ",") != std::string::npos)
                for (size_t i = 0; i < Options.Places; i++)
                    jobs.push_back({&operation, i});
        return jobs;
    }

    void RunOperations() {
        const auto jobs = Jobs();
        std::map<std::string, std::map<int, int>> counts;
        DoJobs(
            jobs.size(), [&](size_t i) { return TryFiles(jobs[i]); },
            [&](size_t i, int result, const std::string& output) {
                counts[jobs[i].Operation->Name][result]++;
                if (result == ouBroken || result == Crashed || (result == ouKnown && Options.ShowsKnown))
                    printf("%s%s\n", result == Crashed ? "CRASHED " : "", output.c_str());
            });
        Report(counts);
    }

    void WriteResults() {
        const auto jobs = Jobs();
        const auto folder = TPath(Options.ResultsFolder) / (Language == lanCSharp ? "C#" : "Pascal");
        DoJobs(
            jobs.size(), [&](size_t i) { return TryFiles(jobs[i]); },
            [&](size_t i, int result, const std::string& output) {
                if (result == ouNoPlace) return;
                const auto kept = folder / jobs[i].Operation->Name / std::to_string(jobs[i].Number);
                std::filesystem::create_directories(kept.parent_path());
                std::ofstream(kept) << output << (result == Crashed ? "CRASHED\n" : "");
            });
    }

    void Report(const std::map<std::string, std::map<int, int>>& counts) {
        std::map<int, int> sums;
        printf("%-24s %9s %9s %9s %9s %9s\n", "", "compile", "unchanged", "to finish", "known", "broke");
        auto line = [](const std::string& name, std::map<int, int> of) {
            printf("%-24s %9d %9d %9d %9d %9d\n", name.c_str(), of[ouCompiles], of[ouUnchanged], of[ouUnfinished],
                   of[ouKnown], of[ouBroken] + of[ouCrashed]);
        };
        for (auto& [name, its] : counts) {
            for (auto& [outcome, count] : its)
                sums[outcome] += count;
            if (!Options.Only.empty() || its.contains(ouBroken) || its.contains(ouCrashed) || its.contains(ouKnown))
                line(name, its);
        }
        line("all", sums);
        if (!sums[ouCompiles]) {
            printf("nothing compiles\n");
            Failures++;
        }
        Failures += sums[ouBroken] + sums[ouCrashed] + (Options.ShowsKnown ? sums[ouKnown] : 0);
    }

    // The order in which a command tries the files depends on their names alone: a file that is new changes few places.
    int TryFiles(const TJob& job) {
        const auto seed = Options.Seed + job.Operation->Name + std::to_string(job.Number);
        std::vector<std::pair<size_t, std::string>> order;
        for (auto& file : Files)
            order.emplace_back(std::hash<std::string>()(seed + TPath(file).filename().string()), file);
        std::ranges::sort(order);
        order.resize(std::min<size_t>(order.size(), 30));
        for (auto& [hash, file] : order) {
            const auto outcome = Try(*job.Operation, file, unsigned(hash));
            if (outcome != ouNoPlace) return outcome;
        }
        return ouNoPlace;
    }

    int Try(const TOperation& operation, const std::string& file, unsigned seed) {
        auto source = Compiler ? Compiler->Load(file) : TTextFile::Load(file);
        SetSeed(seed);
        OpenModule(ModuleName(file), source.Text);
        source.Text = Host.Text();   // without marks
        Answers = operation.Answers ? operation.Answers : Table.UsualAnswers;
        HasNoAnswer = false;
        Said.clear();
        Place.clear();
        std::wstring marked;
        alarm(120);   // what takes longer hangs
        const auto fault = Do(operation, marked);
        alarm(0);
        if (HasNoAnswer) return ouNoPlace;
        auto changed = source;
        changed.Text = Host.Text();
        if (!Compiler) {
            Show(operation, file, fault.empty() ? std::vector<std::string>() : std::vector{fault}, changed.Text);
            return ouCompiles;
        }
        if (fault.empty() && changed.Text == Found && !IsCase) return ouUnchanged;
        auto errors = fault.empty() ? Compiler->Errors(file, changed) : std::vector{fault};
        if (errors.empty() && !IsCase) return ouCompiles;
        const bool compiledBefore = !fault.empty() || IsCase || Compiler->Errors(file, source).empty();
        if (!compiledBefore) return ouNoPlace;

        Show(operation, file, errors, changed.Text);
        if (!Options.SaveFolder.empty())
            Save(marked, std::string(operation.Name) + "-" + TPath(file).filename().string());
        if (errors.empty()) return ouCompiles;
        if (Options.Runs && fault.empty())   // what doesn't compile tells the user what is left to do
            std::erase_if(errors, [](auto& error) { return !error.starts_with(TCompiler::PrintsElse); });
        EraseAllowed(errors, operation, Table.Unfinished);
        if (errors.empty()) return ouUnfinished;
        EraseAllowed(errors, operation, Table.KnownFaults);
        return errors.empty() ? ouKnown : ouBroken;
    }

    // Tells what is wrong with the command itself.
    static std::string Do(const TOperation& operation, std::wstring& marked) {
        bool isRefused = false;
        try {
            operation.Go();
            marked = Host.MarkedText();
            operation.Do.Run();
        } catch (const ENoPlace&) {
            HasNoAnswer = true;
        } catch (const EAbort&) {
            isRefused = true;
        } catch (const EError& error) {
            isRefused = true;
            Say(L"refused: " + error.Message());
        } catch (const std::exception& error) {
            return error.what();
        }
        if (Host.IsUpdating()) return "the edit was left open";
        if (isRefused && Host.Text() != Found) return "what was refused has changed the source";
        return {};
    }

    static void EraseAllowed(std::vector<std::string>& errors, const TOperation& operation,
                             const std::vector<TAllowed>& allowed) {
        for (auto& each : allowed)
            if (std::regex_match(operation.Name, std::regex(each.Operations)))
                std::erase_if(errors, [&](auto& error) { return Matches(error, each.Errors); });
    }

    void Show(const TOperation& operation, const std::string& file, const std::vector<std::string>& errors,
              const std::wstring& changed) const {
        printf("%s in %s at %s\n%s", operation.Name, file.c_str(), Utf8(Place).c_str(), Said.c_str());
        for (auto& error : errors)
            printf("  %s\n", error.c_str());
        ShowChange(changed);
    }

    void ShowChange(const std::wstring& changed) const {   // by the last step
        const TWorkFolder work;
        const auto before = work.Path / "before", after = work.Path / "after";
        TTextFile{Found}.Save(before);
        TTextFile{changed}.Save(after);
        const auto lines = SplitLines(
            Wide(RunProgram({"diff", "-U2", "--label=before", "--label=after", "--strip-trailing-cr", before, after})
                     .Output));
        const size_t most = Compiler ? 80
                                     : lines.size();   // the rest of a whole class that was pasted tells nothing new
        for (auto& line : std::span(lines).first(std::min(lines.size(), most)))
            printf("%s\n", Utf8(line).c_str());
    }

    void Save(const std::wstring& marked, const std::string& name) const {
        std::filesystem::create_directories(Options.SaveFolder);
        const auto kept = TPath(Options.SaveFolder) / name;
        TTextFile{marked}.Save(kept);
        printf("kept as %s\n", kept.c_str());
    }

    // A small source, named after the operation or command that is done at its mark
    bool RunCase() {
        const TPath file = Files[0];
        const auto name = file.stem().string();
        const auto wanted = name.substr(0, name.find('-'));
        IsCase = IsMarked = true;
        for (auto& operation : Table.Operations)
            if (wanted == operation.Name) return Try(operation, file, 1) != ouBroken;
        const auto command = Wide(wanted);
        return Try({wanted.c_str(), [] {}, [&] { Command(command); }}, file, 1) != ouBroken;
    }

    const TSourceLanguageKind Language;
    const TOptions& Options;
    const TLanguageTable& Table;
    std::unique_ptr<TCompiler> Compiler;   // none: only the results are wanted
    std::vector<std::string> Files;
    int Failures = 0;
    bool IsCase = false;
};
}

int main(int count, char** arguments) {
    const auto options = ReadOptions(count, arguments);
    const auto product = StartProduct();
    SetCSharpLanguageMode(clmCSharp4);
    bool isWell = true;
    for (auto language : {lanPascal, lanCSharp})
        isWell &= TSweep(language, options).Run();
    return isWell ? 0 : 1;
}
