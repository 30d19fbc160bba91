#include "shared/spelling/UserWords.h"
#include "rtl/system/SharedFiles.h"
#include "rtl/text/TextFile.h"

// Some programs keep other things under such a name.
static bool IsWordList(const TTextFile& file) { return file.Text.find(L'\0') == file.Text.npos; }

static TStringList WordsOf(const TTextFile& file) {
    TStringList words;
    words.SetCaseSensitive(true);
    if (!IsWordList(file)) return words;
    auto lines = SplitLines(file.Text);
    RemoveEmptyLines(lines);
    words.Assign(lines);
    return words;
}

static TTextFile LoadOrNew(const std::wstring& fileName) {
    return FileExists(fileName) ? TTextFile::Load(fileName) : TTextFile::New();
}

// Who only writes hears nothing of a file that can't be read now; who teaches a word does.
TUserWords::TUserWords(std::wstring fileName) : FileName(std::move(fileName)) {
    try {
        Words = WordsOf(LoadOrNew(FileName));
    } catch (const EError&) {}
}

// Another host may have changed the file since it was read.
template <class F> void TUserWords::Change(F change) {
    const TSharedFilesLock alone;
    auto file = LoadOrNew(FileName);
    auto words = WordsOf(file);
    change(words);
    if (!IsWordList(file)) {
        SetAside(FileName);
        file = TTextFile::New();
    }
    file.Text = words.Text();
    file.Save(FileName);
    Words = std::move(words);
}

void TUserWords::Add(const std::wstring& word) {
    Change([&](auto& words) {
        if (words.IndexOf(word) < 0) words.Add(word);
    });
}

void TUserWords::Replace(const std::wstring& word, const std::wstring& by) {
    Change([&](auto& words) { words.SetValue(word, by); });
}

void TUserWords::SetAll(const TLines& lines) {
    Change([&](auto& words) { words.Assign(lines); });
}
