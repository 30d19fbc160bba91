/*
 * Derives the code of a "finally" part from the statement that comes before the block. Two sources
 * feed it, both read from a user's text file: pairs of words, where the first is replaced by the
 * second within the statement, and a template for destroying the variable that a Pascal statement
 * assigns to. FinallyCode decides which source is asked first.
 */
#include "wizards/blocks/FinallyCode.h"
#include "rtl/system/Services.h"
#include "rtl/text/Chars.h"
#include "rtl/text/StrUtils.h"
#include "shared/files/DefaultFiles.h"
#include "shared/files/Paths.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/CodeText.h"

// The user's file

static std::wstring PairsFileName() { return SharedDataDir() + L"TryFinallyWizard.txt"; }

static std::wstring PairsSection(TSourceLanguageKind language) {
    return std::wstring(LanguageDisplayName(language)) + L".TryWizard";
}

static TLines Pairs(TSourceLanguageKind language) { return ReadUserSection(PairsFileName(), PairsSection(language)); }

void EditTryFinallyPairs() {
    for (auto language : {lanCSharp, lanPascal})
        Pairs(language);
    Programs().Open(PairsFileName());
}

// What ends a statement

// A word ends where letters meet others, and so does a symbol.
static bool IsWholeWord(std::wstring_view text, size_t at, size_t length) {
    const auto parts = [&](size_t behind) { return IsIdentChar(text[behind - 1]) != IsIdentChar(text[behind]); };
    const size_t end = at + length;
    return (at == 0 || parts(at)) && (end == text.size() || parts(end));
}

static size_t FindWord(std::wstring_view text, std::wstring_view word, bool caseSensitive) {
    for (size_t at = 0; at + word.size() <= text.size(); at++) {
        const auto part = text.substr(at, word.size());
        const bool isSame = caseSensitive ? part == word : SameText(part, word);
        if (isSame && IsWholeWord(text, at, word.size())) return at;
    }
    return text.npos;
}

// The first pair whose left word occurs wins, so the order in the file matters. Only the first
// occurrence is replaced and the rest is kept: with BeginUpdate=EndUpdate, "List.BeginUpdate;"
// becomes "List.EndUpdate;".
static std::optional<std::wstring> Counterpart(std::wstring_view statement, TSourceLanguageKind language) {
    for (auto& pair : Pairs(language)) {
        std::wstring start, end;
        if (!SplitNameValue(pair, start, end) || start.empty()) continue;
        const size_t at = FindWord(statement, start, language == lanCSharp);
        if (at != statement.npos) return std::wstring(statement).replace(at, start.size(), end);
    }
    return {};
}

// "List := TStringList.Create(Owner);"
static bool IsConstruction(const std::wstring& statement) {
    const auto tokens = CreateCodeTokenizer(statement, lanPascal);
    while (!tokens->TokenIsSymbol(L":="))
        if (tokens->NextToken() == tkEnd) return false;
    bool isMember = false;
    while (tokens->NextToken() != tkEnd) {
        if (tokens->TokenKind == tkWord && SameText(tokens->TokenText(), L"Create")) return isMember;
        isMember = tokens->Is('.');
    }
    return false;
}

// Two words, such as "for i" or "var List"
static bool HasKeyword(std::wstring_view variable) {
    size_t end = 0;
    while (end < variable.size() && IsIdentChar(variable[end]))
        end++;
    // What follows the first word tells the cases apart: "for i" leaves "i", but "Items[0]" leaves
    // "[0]" and "List" leaves nothing, so these two are plain variables.
    const auto rest = TrimView(variable.substr(end));
    return end && !rest.empty() && IsIdentChar(rest[0]);
}

// What is assigned to: of "var List: TStringList := ..." it is "List". Empty: no variable that can be freed.
static std::wstring AssignedVariable(std::wstring_view statement) {
    static constexpr std::wstring_view var = L"var";
    const size_t assignment = statement.find(L":=");
    if (assignment == statement.npos) return {};
    auto variable = TrimView(statement.substr(0, assignment));
    if (!HasKeyword(variable)) return std::wstring(variable);
    // HasKeyword has found a second word, so there is a character behind "var" to look at. It must
    // not continue the word, or "various" would pass as "var". Other keywords, such as "for", give
    // no variable.
    if (!StartsText(var, variable) || IsIdentChar(variable[var.size()])) return {};
    variable.remove_prefix(var.size());
    return Trim(variable.substr(0, variable.find(L':')));
}

static std::wstring Destruction(std::wstring_view statement) {
    const auto variable = AssignedVariable(statement);
    if (variable.empty()) return {};
    const TStringList section = ReadUserSection(PairsFileName(), PairsSection(lanPascal) + L".Destruction");
    auto code = section.Value(L"Code");
    static constexpr std::wstring_view instance = L"__instance__";
    // Each placeholder is replaced, whatever its case.
    for (size_t at = 0; at + instance.size() <= code.size(); at++) {
        if (!SameText(std::wstring_view(code).substr(at, instance.size()), instance)) continue;
        code.replace(at, instance.size(), variable);
        // Together with the at++ of the loop this moves just past the inserted name, so the name
        // itself is not searched. It is not empty here, so the subtraction cannot wrap.
        at += variable.size() - 1;
    }
    return code;
}

std::wstring FinallyCode(const std::wstring& statement, TSourceLanguageKind language) {
    // Constructions come before the pairs, so that a pair's word among the constructor's arguments
    // doesn't decide. Other Pascal assignments, such as "List := GetList;", reach Destruction only
    // if no pair matches. C# knows the pairs alone.
    if (language == lanPascal && IsConstruction(statement)) return Trim(Destruction(statement));
    if (auto code = Counterpart(statement, language)) return Trim(*code);
    return language == lanPascal ? Trim(Destruction(statement)) : std::wstring();
}
