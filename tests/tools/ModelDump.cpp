// Prints the code model of source files, an item per line, in the order of its tree:
// file, first line with its comments and attributes, first line, last line, kind, visibility, full name, declaration. Lines count from 1; 0 is no place.
// modeldump [--messages] [--time] FILE...
#include "rtl/text/TextFile.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <chrono>
#include <cstdio>
#ifdef _WIN32
#include <fcntl.h>
#include <io.h>
#endif

// A tab parts the fields of an output line and a line break ends it, so neither may stay inside a
// field. A declaration that spans three lines thus still gives one line; "\r\n" becomes two
// blanks.
static std::wstring Field(std::wstring text) {
    for (wchar_t& c : text)
        if (c == '\t' || c == '\r' || c == '\n') c = ' ';
    return text;
}

static void PrintLine(const std::string& file, int prolog, int first, int last, std::wstring_view kind,
                      std::wstring_view visibility, const std::wstring& name, const std::wstring& text) {
    std::string rest = Utf8(std::wstring(kind) + L'\t' + std::wstring(visibility) + L'\t' + Field(name) + L'\t' +
                            Field(text));
    printf("%s\t%d\t%d\t%d\t%s\n", file.c_str(), prolog, first, last, rest.c_str());
}

// Writes the item before its children and goes down by recursion, so a reader gets the tree from
// top to bottom. The depth is not printed; only the full name tells where an item belongs.
static void PrintItem(const std::string& file, const TCodeItem& item) {
    std::wstring_view visibility = item.Visibility == scDefault ? L""
                                                                : item.GetLanguage().VisibilityToText(item.Visibility);
    int last = item.LineNr < 0 ? 0 : item.GetEndLine() + 1;
    PrintLine(file, item.GetFirstLine() + 1, item.LineNr + 1, last, ValueNames<TCodeItemKind>()[item.Kind].substr(2),
              visibility, item.Name.empty() ? L"" : item.GetFullName(), item.GetDeclaration());
    for (auto& child : item.Children)
        PrintItem(file, *child);
}

int main(int count, char** arguments) {
#ifdef _WIN32
    // In text mode Windows would write "\n" as "\r\n"; in binary mode the output is the same on
    // each platform.
    _setmode(_fileno(stdout), _O_BINARY);
#endif
    SetCSharpLanguageMode(clmCSharp5);
    bool messages = false, time = false;
    size_t bytes = 0;
    int failures = 0;
    std::chrono::duration<double> spent{};
    // An option takes effect when its turn comes: --messages holds only for the files behind it,
    // while --time is looked at after the last file and may stand anywhere.
    for (std::string file : std::vector<std::string>(arguments + 1, arguments + count)) {
        if (file == "--messages")
            messages = true;
        else if (file == "--time")
            time = true;
        else
            try {
                auto text = TTextFile::Load(file).Text;
                const bool isCSharp = LanguageOfFile(Wide(file)) == lanCSharp;   // Pascal has many extensions
                auto explorer = NewExplorer(isCSharp ? lanCSharp : lanPascal);
                // Only Explore is between the two readings of the clock; loading and printing are
                // not part of the time.
                auto start = std::chrono::steady_clock::now();
                explorer->Explore(text);
                spent += std::chrono::steady_clock::now() - start;
                bytes += std::filesystem::file_size(file);
                PrintItem(file, *explorer->ModuleItem);
                for (auto& message : explorer->Messages.Messages) {
                    // The kind of a message is the index here, so the order must be that of its
                    // enumeration.
                    constexpr std::wstring_view kinds[] = {L"Error", L"Warning", L"Info"};
                    if (messages)
                        PrintLine(file, message.Line, message.Line, message.Line, kinds[message.Kind], L"", L"",
                                  message.Text);
                }
            } catch (const std::exception& error) {
                fprintf(stderr, "%s: %s\n", file.c_str(), error.what());
                failures++;
            }
    }
    if (time) fprintf(stderr, "%zu bytes in %.4f s\n", bytes, spent.count());
    return failures ? 1 : 0;
}
