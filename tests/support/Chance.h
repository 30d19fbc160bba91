/*
 * Makes random picks from one seeded generator: numbers, names, scraps of code and source files.
 * Numbers is the shared state, so a run repeats itself only if the same calls come in the same
 * order; one more draw changes what follows. Name and Code pick from their lists through AnyOf,
 * which goes through Below.
 */
#pragma once
#include "rtl/text/TextFile.h"
#include <algorithm>
#include <random>

// What somebody does who tries the product at random. The same seed does the same.
class TChance {
public:
    explicit TChance(unsigned seed) : Numbers(seed) {}

    // A count of 0 or less gives 0 and draws no number, so OneIn(0) is true and leaves the
    // sequence as it was.
    int Below(int count) { return count <= 0 ? 0 : int(Numbers() % unsigned(count)); }
    bool OneIn(int count) { return Below(count) == 0; }
    // The container must not be empty: Below(0) gives 0, and element 0 would be read.
    template <class T> auto& AnyOf(T& all) { return all[size_t(Below(int(std::size(all))))]; }
    // Returns a copy, because the list's array may be gone once the call is over.
    template <class T> auto AnyOf(std::initializer_list<T> all) { return std::data(all)[Below(int(all.size()))]; }

    const std::wstring& Name() {   // for a field of a dialog: some are none
        static const TLines names = {L"Foo",   L"Count", L"integer",   L"string", L"x",     L"",      L"a b", L"1x",
                                     L"class", L"TList", L"List<int>", L"A,B,C",  L"%s %d", L"{0}",   L"*",   L"(",
                                     L"-1",    L"0",     L"int a",     L"\"q\"",  L"begin", L"\x4E2D"};
        return AnyOf(names);
    }
    const std::wstring& Code() {   // half typed, mostly
        static const TLines code = {L"begin",
                                    L"end;",
                                    L"{",
                                    L"}",
                                    L"(*",
                                    L"*)",
                                    L"//",
                                    L"/*",
                                    L"\"",
                                    L"'",
                                    L";",
                                    L" ",
                                    L"class",
                                    L"int i;",
                                    L"(",
                                    L")",
                                    L"x",
                                    L"<",
                                    L"=",
                                    L"#if X",
                                    L"{$IFDEF X}",
                                    L"type",
                                    L"procedure Foo;"};
        return AnyOf(code);
    }

    // Some of the C# and Pascal files below the folder. Long ones would make him slow.
    std::vector<TPath> Sources(const TPath& folder, size_t count) {
        constexpr size_t longest = 60'000;
        std::vector<TPath> files;
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (auto kind = entry.path().extension(); (kind == ".cs" || kind == ".pas") && entry.file_size() < longest)
                files.push_back(entry.path());
        // A directory is walked in no particular order, so the paths are sorted first; otherwise
        // the same seed could pick other files.
        std::ranges::sort(files);
        std::ranges::shuffle(files, Numbers);
        files.resize(std::min(files.size(), count));
        // Comes after the cut to count, so that few files are loaded; the result can therefore be
        // shorter than count.
        std::erase_if(files, [](auto& file) { return !IsText(file); });
        return files;
    }

private:
    static bool IsText(const TPath& file) {
        try {
            // Loaded just to see whether the encoding is supported; other exceptions go on to the
            // caller.
            TTextFile::Load(file);
            return true;
        } catch (const EUnsupportedTextEncoding&) {
            return false;
        }
    }

    std::mt19937 Numbers;
};
