#include "wizards/blocks/Parentheses.h"
#include "engine/text/CodeReader.h"
#include <algorithm>

namespace {

struct TToken {
    TTokenKind Kind;
    std::wstring Text;
    TTextRange Place;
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
    bool IsStatementHead(size_t closing) const;
    size_t OpeningOf(size_t closing) const;
    size_t ClosingOf(size_t opening) const;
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
    while (reader.Next() != tkEnd && reader.Start() < body.End)
        Add({reader->TokenKind, std::wstring(reader.Token()), reader.Range()});
    JoinTypeArguments();
}

void TExpressionFinder::Add(TToken token) {
    const bool isArrow = token.IsAnyOf(L">") && !Tokens.empty() && Tokens.back().IsAnyOf(L"=") &&
                         Tokens.back().Place.End == token.Place.Start;
    if (isArrow) {   // of a lambda expression
        Tokens.back().Text += token.Text;
        Tokens.back().Place.End = token.Place.End;
    } else {
        Tokens.push_back(std::move(token));
    }
}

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
        Tokens[i - 1].Place.End = Tokens[end].Place.End;
        Tokens.erase(Tokens.begin() + std::ptrdiff_t(i), Tokens.begin() + std::ptrdiff_t(end) + 1);
        i--;
    }
}

// Where expressions end

static bool IsIn(std::wstring_view text, std::initializer_list<std::wstring_view> words, bool caseSensitive = true) {
    return std::ranges::any_of(words, [=](auto word) { return SameString(text, word, caseSensitive); });
}

static bool IsCSharpStop(const TToken& token) {
    if (token.Kind == tkSymbol)
        return IsIn(token.Text, {L"=", L"+=", L"-=", L"*=", L"/=", L"%=", L"&=", L"|=", L"^=", L"<<=", L">>=", L"=>",
                                 L"?", L":", L"{", L"}", L";"});
    return token.Kind == tkWord && CSharp().IsReservedWord(token.Text) &&
           !IsIn(token.Text,
                 {L"true",   L"false",  L"null",   L"this",  L"base",  L"new",    L"as",     L"is",    L"sizeof",
                  L"typeof", L"object", L"string", L"char",  L"bool",  L"byte",   L"sbyte",  L"short", L"ushort",
                  L"int",    L"uint",   L"long",   L"ulong", L"float", L"double", L"decimal"});
}

static bool IsPascalStop(const TToken& token) {
    if (token.Kind == tkSymbol) return token.Text[0] == ':' || token.Text[0] == ';';
    return token.Kind == tkWord && Chrome().IsReservedWord(token.Text) &&
           !IsIn(token.Text,
                 {L"true", L"false", L"nil", L"self", L"result", L"inherited", L"new", L"and", L"as", L"div", L"in",
                  L"is", L"mod", L"not", L"or", L"shl", L"shr", L"xor"},
                 false);
}

bool TExpressionFinder::IsStop(const TToken& token) const {
    return Language == lanCSharp ? IsCSharpStop(token) : IsPascalStop(token);
}

size_t TExpressionFinder::OpeningOf(size_t closing) const {
    int open = 0;
    for (size_t i = closing;; i--) {
        if (Tokens[i].IsAnyOf(L")]}")) open++;
        if (Tokens[i].IsAnyOf(L"([{")) open--;
        if (open == 0 || i == 0) return i;
    }
}

size_t TExpressionFinder::ClosingOf(size_t opening) const {
    int open = 0;
    for (size_t i = opening; i < Tokens.size(); i++) {
        if (Tokens[i].IsAnyOf(L"([{")) open++;
        if (Tokens[i].IsAnyOf(L")]}")) open--;
        if (open == 0) return i;
    }
    return Tokens.size() - 1;
}

// Behind the ")" of "if (...)" a statement begins.
bool TExpressionFinder::IsStatementHead(size_t closing) const {
    const size_t opening = OpeningOf(closing);
    return Language == lanCSharp && opening > 0 &&
           IsIn(Tokens[opening - 1].Text,
                {L"if", L"while", L"for", L"foreach", L"switch", L"lock", L"using", L"fixed"});
}

size_t TExpressionFinder::StartBefore(size_t token) const {
    size_t start = token;
    while (start > 0) {
        auto& before = Tokens[start - 1];
        const bool isBracketed = before.IsAnyOf(L")]") ||
                                 (before.IsAnyOf(L"}") && Tokens[start].IsAnyOf(L"."));   // new T { A = 1 }.Run()
        if (isBracketed) {
            if (IsStatementHead(start - 1)) break;
            start = OpeningOf(start - 1);
        } else if (IsStop(before) || before.IsAnyOf(L"([,")) {
            break;
        } else {
            start--;
        }
    }
    return start;
}

size_t TExpressionFinder::EndFrom(size_t start, size_t token) const {
    size_t end = token;
    while (end < Tokens.size()) {
        auto& next = Tokens[end];
        const auto created = [](auto& before) { return before.Text == L"new"; };
        const bool isInitializer = next.IsAnyOf(L"{") && std::any_of(Tokens.begin() + std::ptrdiff_t(start),
                                                                     Tokens.begin() + std::ptrdiff_t(end), created);
        if (next.IsAnyOf(L"([") || isInitializer)
            end = ClosingOf(end) + 1;
        else if (IsStop(next) || next.IsAnyOf(L")],"))
            break;
        else
            end++;
    }
    return end;
}

std::optional<TTextRange> TExpressionFinder::ExpressionAt(TTextPos caret) const {
    const auto at = std::ranges::find_if(Tokens, [=](auto& token) { return caret < token.Place.End; });
    if (at == Tokens.end()) return {};
    const auto token = size_t(at - Tokens.begin());
    const size_t start = StartBefore(token), end = EndFrom(start, token);
    if (start == end) return {};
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
        return TTextRange{{block.OpenLine, block.OpenColumn}, {block.CloseLine, block.CloseColumn + 1}};
    }
    auto* routine = dynamic_cast<TProcItem*>(item);
    if (!routine || routine->ImplRef || routine->BeginPos < 1) return {};
    return TTextRange{{routine->GetBeginLine(), routine->BeginPos - 1},
                      {routine->GetBodyEndLine(), routine->BodyEndPos}};
}

void SelectExpression(TModuleEditor& editor) {
    const auto caret = editor.EditorInterface->GetCursorPos();
    const auto body = BodyAt(editor);
    if (!caret || !body || *caret < body->Start || body->End < *caret) return;
    if (const auto expression = TExpressionFinder(editor, *body).ExpressionAt(*caret))
        editor.EditorInterface->SetSelRect(*expression);
}
