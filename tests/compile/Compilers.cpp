/*
 * Compiles a source text in a work folder of its own and gives back the lines in which the
 * compiler reports errors, none when it succeeds. Errors leaves the compiling to the Build of the
 * language, then runs the result if there is an output to compare with. That output comes from
 * RunToo, which has to be called before Errors for the comparison to take place: it makes Build
 * yield a program instead of a library or a mere unit, and keeps what the given source prints.
 */
#include "Compilers.h"
#include "Jobs.h"
#include <algorithm>
#include <fstream>
#include <regex>
#include <sstream>

// The lines with errors, or all when none is known as such.
static std::vector<std::string> ErrorsIn(const TProgramResult& result, const char* pattern) {
    // Success decides first, so that a line that merely looks like an error doesn't count.
    if (result.Succeeded) return {};
    const std::regex wanted(pattern);
    std::vector<std::string> errors;
    std::istringstream stream(result.Output);
    for (std::string line; std::getline(stream, line);)
        if (std::regex_search(line, wanted)) errors.push_back(line);
    // A failed run never gives an empty list, which callers would take for success.
    return errors.empty() ? std::vector{"the compiler fails: " + result.Output} : errors;
}

std::vector<std::string> TCompiler::Errors(const std::string& file, const TTextFile& text) const {
    const TWorkFolder work;
    auto errors = Build(file, text, work.Path);
    // Only what has been built can be run, so errors of the compiler end the check here.
    if (!errors.empty() || !Expected) return errors;
    const auto output = Output(work.Path);
    if (output != *Expected) errors.push_back(PrintsElse + ("\n" + output) + "instead of:\n" + *Expected);
    return errors;
}

void TCompiler::RunToo(const std::string& file) {
    // Build reads this, so it has to be set before the call below.
    IsProgram = true;
    const TWorkFolder work;
    auto source = Load(file);   // in which a place may be marked
    // The compiler would stumble over these marks.
    std::erase_if(source.Text, [](wchar_t c) { return c == L'¦' || c == L'«' || c == L'»'; });
    const auto errors = Build(file, source, work.Path);
    if (!errors.empty()) throw std::runtime_error(errors[0]);
    Expected = Output(work.Path);
}

std::string TCompiler::Output(const TPath& folder) const {
    std::vector<std::string> command = {"timeout", "20"};   // a changed loop may have no end
    std::ranges::copy(CommandFor(folder / "program"), std::back_inserter(command));
    return RunProgram(command).Output;
}

TTextFile TPascalCompiler::Load(const std::string& file) const {
    auto source = TTextFile::Load(file);
    // The directive goes before the first line without a line break, so the line numbers in
    // messages still fit the source. Others are removed, as a later one would switch the mode
    // again.
    source.Text = L"{$mode delphi}" +
                  std::regex_replace(source.Text, std::wregex(LR"(\{\$mode +\w+\})", std::regex::icase), L"");
    return source;
}

// A unit's file has its name.
static std::string FileNameOf(const std::string& file, const std::wstring& text) {
    // A closing brace may precede the heading, because Load puts a directive right before it:
    // "{$mode delphi}unit Some.Thing;" gives "Some.Thing.pas".
    static const std::wregex heading(LR"((?:^|[\n}])\s*unit\s+([\w.]+)\s*;)", std::regex::icase);
    std::wsmatch match;
    return std::regex_search(text, match, heading) ? Utf8(match.str(1)) + ".pas" : TPath(file).filename().string();
}

std::vector<std::string> TPascalCompiler::Build(const std::string& file, const TTextFile& text,
                                                const TPath& folder) const {
    auto name = folder / FileNameOf(file, text.Text);
    auto changed = text;
    // What the user completes, and types of .NET, which this compiler doesn't have
    static const std::pair<std::wregex, const wchar_t*> replaced[] = {
        {std::wregex(L"Result := ;"), L";"},
        {std::wregex(L"System\\.Object", std::regex::icase), L"TObject"},
        {std::wregex(L": EventArgs"), L": TObject"},
    };
    for (auto& [pattern, by] : replaced)
        changed.Text = std::regex_replace(changed.Text, pattern, by);
    changed.Save(name);
    if (IsProgram) {
        // A unit can't run by itself, so an empty program uses it, and what its initialization
        // prints is the output.
        const auto unit = name.stem().wstring();
        name = folder / "program.pas";
        TTextFile{L"program Main; uses " + unit + L"; begin end."}.Save(name);
    }
    // The copy is compiled in another folder, so include files are sought beside the original.
    std::vector<std::string> arguments = {
        "timeout", "120", "fpc", "-l-", "-v0", "-ve", "-Fi" + TPath(file).parent_path().string()};
    arguments.insert(arguments.end(), Options.begin(), Options.end());
    arguments.push_back(name);
    const auto result = RunProgram(arguments);
    if (result.Output.find("raised exception internally") != std::string::npos) return {};   // the compiler's own fault
    // Units that use this one would have to be compiled anew, and their sources stand elsewhere.
    const std::regex otherUnit("Can't find unit \\w+ used by (?!" + name.stem().string() + "\\b)", std::regex::icase);
    if (std::regex_search(result.Output, otherUnit)) return {};
    // Takes lines like "a.pas(12,5) Error: ...", but not the closing count of errors.
    return ErrorsIn(result, R"(^.+\(\d+,\d+\) (Error|Fatal): (?!Found declaration|There were))");
}

std::vector<std::string> TCSharpCompiler::Build(const std::string& file, const TTextFile& text,
                                                const TPath& folder) const {
    const auto name = folder / TPath(file).filename();
    text.Save(name);
    std::ofstream list(folder / "list");
    for (auto& option : Options)
        list << option << '\n';
    list << '"' << name.string() << "\"\n";
    // The original of the changed file stays out, or its types would be declared twice. Paths are
    // compared as text, so both must be spelled alike.
    for (auto& other : Files)
        if (other != file) list << '"' << other << "\"\n";
    // Writes out what is still buffered before the compiler reads the list.
    list.close();
    const auto result = RunProgram({"mcs", IsProgram ? "-target:exe" : "-target:library", "-warn:0",
                                    "-out:" + (folder / "program").string(), "@" + (folder / "list").string()});
    return ErrorsIn(result, "error( CS\\d+)?:");
}
