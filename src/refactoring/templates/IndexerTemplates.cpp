#include "refactoring/templates/IndexerTemplates.h"
#include "rtl/text/Letters.h"
#include "rtl/text/StrUtils.h"
#include "rtl/text/TextFile.h"
#include "rtl/text/Words.h"
#include "shared/files/DirectoryScanner.h"
#include "shared/files/Paths.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/Tokenizers.h"

std::wstring IndexersFolder() { return SharedDataDir() + L"Indexers"; }

static void SetPart(TIndexerImplementation& indexer, std::wstring_view definition) {
    static const struct {
        std::wstring_view Key;
        std::wstring TIndexerImplementation::*Code;
    } parts[] = {{L"getter", &TIndexerImplementation::GetterCode},
                 {L"setter", &TIndexerImplementation::SetterCode},
                 {L"ctor", &TIndexerImplementation::CtorCode},
                 {L"dtor", &TIndexerImplementation::DtorCode}};
    std::wstring key, value;
    SplitNameValue(definition, key, value);
    if (SameText(key, L"description")) indexer.Description = value;
    for (auto& part : parts)
        if (SameText(key, part.Key)) indexer.*part.Code = DecodeLineBreaks(value);
}

static TIndexerImplementation ReadTemplate(const std::wstring& path, TSourceLanguageKind language) {
    static constexpr std::wstring_view mark = L"//LW#:";
    TIndexerImplementation indexer;
    indexer.FileName = path;
    auto text = TTextFile::Load(path).Text;
    auto tokenizer = CreateCodeTokenizer(text, language);
    while (tokenizer->NextToken() == tkComment)
        if (auto comment = tokenizer->TokenText(); StartsText(mark, comment))
            SetPart(indexer, comment.substr(mark.size()));
    if (tokenizer->TokenKind == tkEnd) indexer.FileName.clear();   // it brings no members
    return indexer;
}

std::vector<TIndexerImplementation> LoadIndexerTemplates(TSourceLanguageKind language) {
    TLines files;
    TDirectoryScanner scanner;
    scanner.Recursive = false;
    scanner.Extension = language == lanCSharp ? L".cs" : L".pas";
    scanner.OnFile = [&](const std::wstring& path) {
        files.push_back(path);
        return true;
    };
    scanner.Scan(IndexersFolder());
    std::ranges::stable_sort(files, [](auto& a, auto& b) { return CompareLetters(a, b) < 0; });

    std::vector<TIndexerImplementation> indexers;
    for (auto& path : files) {
        try {
            indexers.push_back(ReadTemplate(path, language));
        } catch (const EError&) {}   // the others are still of use
    }
    return indexers;
}
