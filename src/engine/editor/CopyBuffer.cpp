#include "engine/editor/CopyBuffer.h"
#include "shared/text/Dictionary.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/PascalTokenizer.h"

static constexpr std::wstring_view Markers[] = {L"//LWWIN:CLASSCOPY",     L"//LWWIN:MEMBERSCOPY",
                                                L"//LWWIN:MODULECOPY",    L"//LWWIN:PROCEDURECOPY",
                                                L"//LWWIN:NAMESPACECOPY", L"//LWWIN:ENUMCOPY"};

std::wstring WriteCopyBufferHeader(TCopyBufferHeader header) {
    std::wstring line(Markers[header.CopyKind]);
    if (header.Language == lanPascal) return line;
    return line + L";" + JoinDelimited({L"Language=" + std::wstring(LanguageDisplayName(header.Language))});
}

bool TextStartsWithUnit(const TLines& lines) {
    auto text = JoinLines(lines);
    TPascalTokenizer tokenizer(text);
    tokenizer.AllowInvalid = true;
    tokenizer.SkipKinds = {tkComment, tkDirective};
    return tokenizer.NextIsIdent() && SameText(tokenizer.TokenText(), L"unit");
}

static TSourceLanguageKind LanguageOf(TCopyKind kind, std::wstring_view pairs, const TLines& text) {
    for (auto& pair : SplitDelimited(pairs))
        if (size_t end = pair.find(L'=');
            end != pair.npos && SameText(std::wstring_view(pair).substr(0, end), L"Language"))
            return LanguageKindFromName(std::wstring_view(pair).substr(end + 1));
    return kind == copyProcedure || TextStartsWithUnit(text) ? lanPascal : lanUndefined;
}

std::optional<TCopyBufferHeader> ReadCopyBufferHeader(TLines& lines) {
    if (lines.empty()) return {};
    auto line = lines[0];
    std::erase_if(line, [](wchar_t c) { return c <= L' '; });
    size_t end = std::min(line.size(), line.find(L';'));
    auto pairs = std::wstring_view(line).substr(std::min(line.size(), end + 1));
    for (auto& marker : Markers) {
        if (!SameText(std::wstring_view(line).substr(0, end), marker)) continue;
        auto kind = TCopyKind(&marker - Markers);
        lines.erase(lines.begin());
        return TCopyBufferHeader{kind, LanguageOf(kind, pairs, lines)};
    }
    return {};
}
