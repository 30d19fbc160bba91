/*
 * Selects the expression around the caret, or else the word that the caret is in; it changes no
 * text. BodyAt finds the code block that holds the caret, and TExpressionFinder reads its tokens
 * into a list. From the token at the caret it walks back and forth until something ends the
 * expression, jumping over bracketed parts as a whole. The walk needs the list in its final form,
 * with lambda arrows and type arguments already joined, because it works with token indexes.
 */
#include "wizards/blocks/Parentheses.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/CodeReader.h"
#include <algorithm>

namespace {

struct TToken {
    TTokenKind Kind;
    std::wstring Text;
    TTextRange Place;
    bool IsMember = false;   // it follows a point, so it is a name in any case
    // Only single-character symbols match, so ">>" is not found by asking for ">" and has to be
    // compared by its text.
    bool IsAnyOf(std::wstring_view symbols) const {
        return Kind == tkSymbol && Text.size() == 1 && symbols.find(Text[0]) != symbols.npos;
    }
};

// The tokens of a body, and the expression around one of them.
class TExpressionFinder {
public:
    TExpressionFinder(const TModuleEditor&, const TTextRange& body);
    std::optional<TTextRange> ExpressionAt(TTextPos caret) const;

private:
    void Add(TToken);
    size_t TypeArgumentsEnd(size_t opening) const;   // the place of its ">"; the same one: it compares
    void JoinTypeArguments();

    bool IsStop(const TToken&) const;   // it stands between expressions, and is part of none
    bool HasNeighbours(size_t start, size_t end) const;
    bool IsStatementHead(size_t closing) const;
    size_t PartnerOf(size_t bracket) const;   // the outermost token: it has none
    size_t StartBefore(size_t token) const;
    size_t EndFrom(size_t start, size_t token) const;

    const TSourceLanguageKind Language;
    std::vector<TToken> Tokens;
};

}

// Reading

TExpressionFinder::TExpressionFinder(const TModuleEditor& editor, const TTextRange& body)
    : Language(editor.LanguageId()) {
    TCodeReader reader(editor.Lines(), Language, body.Start, {tkComment, tkDirective});
    // A token that starts at or behind body.End is not read.
    while (reader.Next() != tkEnd && reader.Start() < body.End)
        Add({reader->TokenKind, std::wstring(reader.Token()), reader.Range()});
    // This has to wait for the complete list, as it looks ahead from a "<" to the token behind the
    // matching ">".
    JoinTypeArguments();
}

void TExpressionFinder::Add(TToken token) {
    // The two symbols must touch: "=>" becomes one token, "= >" stays two. Otherwise the "=" and
    // the ">" would be judged separately.
    const bool isArrow = token.IsAnyOf(L">") && !Tokens.empty() && Tokens.back().IsAnyOf(L"=") &&
                         Tokens.back().Place.End == token.Place.Start;
    if (isArrow) {   // of a lambda expression
        Tokens.back().Text += token.Text;
        Tokens.back().Place.End = token.Place.End;
    } else {
        token.IsMember = !Tokens.empty() && Tokens.back().IsAnyOf(L".");
        Tokens.push_back(std::move(token));
    }
}

// A "<" opens type arguments if only words and a few symbols stand before the matching ">" and a
// bracket or punctuation follows it. In "Map<string, List<int>>()" the count goes 1, 2 and, at the
// ">>", 0, and "(" follows, so the ">>" is the end. In "a < b + c" the "+" ends the search and the
// "<" remains a comparison.
size_t TExpressionFinder::TypeArgumentsEnd(size_t opening) const {
    int open = 0;
    for (size_t i = opening; i + 1 < Tokens.size(); i++) {
        auto& token = Tokens[i];
        if (token.IsAnyOf(L"<")) open++;
        if (token.IsAnyOf(L">")) open--;
        if (token.Text == L">>") open -= 2;
        if (open <= 0) return Tokens[i + 1].IsAnyOf(L"()[]{}:;,.") ? i : opening;
        if (token.Kind != tkWord && !token.IsAnyOf(L"<>,.[]?")) return opening;
    }
    return opening;
}

// "Map<string, int>" is one word.
void TExpressionFinder::JoinTypeArguments() {
    for (size_t i = 1; i < Tokens.size(); i++) {
        if (!Tokens[i].IsAnyOf(L"<") || Tokens[i - 1].Kind != tkWord) continue;
        const size_t end = TypeArgumentsEnd(i);
        if (end == i) continue;
        // Only the place grows. The text stays the bare name, so the later tests for reserved
        // words see "Map".
        Tokens[i - 1].Place.End = Tokens[end].Place.End;
        Tokens.erase(Tokens.begin() + std::ptrdiff_t(i), Tokens.begin() + std::ptrdiff_t(end) + 1);
        // The erased tokens have made room at i for the token behind them; with the i++ of the
        // loop it is examined next.
        i--;
    }
}

// Where expressions end

static bool IsIn(std::wstring_view text, std::initializer_list<std::wstring_view> words, bool caseSensitive = true) {
    return std::ranges::any_of(words, [=](auto word) { return SameString(text, word, caseSensitive); });
}

// Words that stand before or between operands
static bool IsOperator(std::wstring_view word, TSourceLanguageKind language) {
    // These would otherwise be stops, as reserved words are. Being listed, they keep "not a and b"
    // in one expression.
    if (language == lanCSharp) return IsIn(word, {L"as", L"is", L"new", L"sizeof", L"typeof"});
    return IsIn(
        word,
        {L"and", L"as", L"div", L"in", L"inherited", L"is", L"mod", L"new", L"not", L"or", L"shl", L"shr", L"xor"},
        false);
}

// Reserved words that are operands
static bool IsOperand(std::wstring_view word, TSourceLanguageKind language) {
    // The type names are here because they can begin an operand, as in "int.Parse(s)", or stand in
    // a cast.
    if (language == lanCSharp)
        return IsIn(word, {L"true", L"false", L"null",  L"this",  L"base",   L"object", L"string",
                           L"char", L"bool",  L"byte",  L"sbyte", L"short",  L"ushort", L"int",
                           L"uint", L"long",  L"ulong", L"float", L"double", L"decimal"});
    return IsIn(word, {L"true", L"false", L"nil", L"self", L"result"}, false);
}

bool TExpressionFinder::IsStop(const TToken& token) const {
    // A name behind a point is never a stop, even if it is spelled like a reserved word.
    if (token.Kind == tkWord)
        return !token.IsMember && LanguageOfKind(Language).IsReservedWord(token.Text) &&
               !IsOperator(token.Text, Language) && !IsOperand(token.Text, Language);
    if (token.Kind != tkSymbol) return false;
    // Looking at the first character covers ":=" as well as ":". In C# whole symbols are compared,
    // so "=" is a stop but "==" is not.
    if (Language != lanCSharp) return token.Text[0] == ':' || token.Text[0] == ';';
    return IsIn(token.Text, {L"=", L"+=", L"-=", L"*=", L"/=", L"%=", L"&=", L"|=", L"^=", L"<<=", L">>=", L"=>", L"?",
                             L":", L"{", L"}", L";"});
}

// "int count", or two names of which each stands in another branch of a conditional directive.
bool TExpressionFinder::HasNeighbours(size_t start, size_t end) const {
    for (size_t i = start + 1; i < end; i++) {
        auto &before = Tokens[i - 1], &name = Tokens[i];
        const bool mayBeType = before.IsAnyOf(L"]") || (before.Kind == tkWord && !IsOperator(before.Text, Language));
        if (mayBeType && name.Kind == tkWord && !IsOperator(name.Text, Language)) return true;
    }
    return false;
}

// Walks forward from an opening bracket and backward from a closing one until the count returns to
// 0; the three kinds count alike. In "(a[0])" the walk from the last ")" counts -1, -2, -1 and
// reaches 0 at the first "(".
size_t TExpressionFinder::PartnerOf(size_t bracket) const {
    const bool isOpening = Tokens[bracket].IsAnyOf(L"([{");
    const size_t last = isOpening ? Tokens.size() - 1 : 0;
    int open = 0;
    size_t i = bracket;
    for (;; isOpening ? i++ : i--) {
        if (Tokens[i].IsAnyOf(L"([{")) open++;
        if (Tokens[i].IsAnyOf(L")]}")) open--;
        if (open == 0 || i == last) return i;
    }
}

// Behind the ")" of "if (...)" a statement begins.
bool TExpressionFinder::IsStatementHead(size_t closing) const {
    const size_t opening = PartnerOf(closing);
    return Language == lanCSharp && opening > 0 &&
           IsIn(Tokens[opening - 1].Text,
                {L"if", L"while", L"for", L"foreach", L"switch", L"lock", L"using", L"fixed"});
}

// Gives the index of the expression's first token. From "Bar" in "x = Foo(a, b).Bar" it jumps from
// the ")" to its "(", so the comma between them doesn't end the walk, and stops behind the "=".
// The token at the caret itself is not tested.
size_t TExpressionFinder::StartBefore(size_t token) const {
    size_t start = token;
    while (start > 0) {
        auto& before = Tokens[start - 1];
        const bool isBracketed = before.IsAnyOf(L")]") ||
                                 (before.IsAnyOf(L"}") && Tokens[start].IsAnyOf(L"."));   // new T { A = 1 }.Run()
        if (isBracketed) {
            if (IsStatementHead(start - 1)) break;
            start = PartnerOf(start - 1);
        } else if (IsStop(before) || before.IsAnyOf(L"([,")) {
            break;
        } else {
            start--;
        }
    }
    return start;
}

// Gives the index behind the last token, starting with the token at the caret. If that is itself a
// stop, the result equals token and the expression consists of what precedes it.
size_t TExpressionFinder::EndFrom(size_t start, size_t token) const {
    size_t end = token;
    while (end < Tokens.size()) {
        auto& next = Tokens[end];
        const auto created = [](auto& before) { return before.Text == L"new"; };
        const bool isInitializer = next.IsAnyOf(L"{") && std::any_of(Tokens.begin() + std::ptrdiff_t(start),
                                                                     Tokens.begin() + std::ptrdiff_t(end), created);
        // This comes before the test for stops because "{" is one in C#. After a "new" within the
        // expression it opens an initializer, which is jumped over.
        if (next.IsAnyOf(L"([") || isInitializer)
            end = PartnerOf(end) + 1;
        else if (IsStop(next) || next.IsAnyOf(L")],"))
            break;
        else
            end++;
    }
    return end;
}

std::optional<TTextRange> TExpressionFinder::ExpressionAt(TTextPos caret) const {
    // Takes the first token that ends behind the caret. In "a + b;" a caret directly behind "b"
    // finds the ";", and the walk back still yields "a + b".
    const auto at = std::ranges::find_if(Tokens, [=](auto& token) { return caret < token.Place.End; });
    if (at == Tokens.end()) return {};
    const auto token = size_t(at - Tokens.begin());
    const size_t start = StartBefore(token), end = EndFrom(start, token);
    const bool isOpen = end == Tokens.size();   // a bracket has no partner: the body's last token is no part of it
    // start equals end where nothing precedes a closing token, as with the caret between the
    // brackets of "Foo()".
    if (start == end || isOpen || HasNeighbours(start, end)) return {};
    return TTextRange{Tokens[start].Place.Start, Tokens[end - 1].Place.End};
}

// The code around the caret

static std::optional<TTextRange> BodyAt(TModuleEditor& editor) {
    auto* item = editor.EntityAtCursor(false);
    if (!item) return {};
    if (editor.LanguageId() == lanCSharp) {
        const bool hasCode = item->Kind == ckProperty || dynamic_cast<TProcItem*>(item);
        if (!hasCode || !item->BlockPos) return {};
        const auto& block = *item->BlockPos;
        // The range includes both braces; the + 1 puts its end behind the closing one.
        return TTextRange{{block.OpenLine, block.OpenColumn}, {block.CloseLine, block.CloseColumn + 1}};
    }
    auto* routine = dynamic_cast<TProcItem*>(item);
    // A BeginPos below 1 would give a negative column in the range below.
    if (!routine || routine->ImplRef || routine->BeginPos < 1) return {};
    return TTextRange{{routine->GetBeginLine(), routine->BeginPos - 1},
                      {routine->GetBodyEndLine(), routine->BodyEndPos}};
}

static std::optional<TTextRange> ExpressionAt(TModuleEditor& editor, TTextPos caret) {
    const auto body = BodyAt(editor);
    // The bounds are checked first, so the body is not read into tokens for a caret outside it.
    if (!body || caret < body->Start || body->End < caret) return {};
    const auto range = TExpressionFinder(editor, *body).ExpressionAt(caret);
    const bool isFurtherDown = range && caret.Line < range->Start.Line;   // the caret stands behind a statement
    return isFurtherDown ? std::nullopt : range;
}

// Where there is no expression, parentheses at least tear no word apart.
static std::optional<TTextRange> WordAround(const TModuleEditor& editor, TTextPos caret) {
    const auto word = GetTokenAt(editor, caret, false);
    // Both comparisons are strict: for a word from column 4 to 8 the columns 5 to 7 count, while a
    // caret at either edge splits nothing.
    const bool isInside = word && word->Start < caret && caret < word->End;
    return isInside ? word : std::nullopt;
}

// The expression has priority over the word. If there is neither, or no caret position, the
// selection stays as it is.
void SelectExpression(TModuleEditor& editor) {
    const auto caret = editor.EditorInterface->GetCursorPos();
    if (!caret) return;
    auto range = ExpressionAt(editor, *caret);
    if (!range) range = WordAround(editor, *caret);
    if (range) editor.EditorInterface->SetSelRect(*range);
}
