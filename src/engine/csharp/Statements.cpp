#include "engine/csharp/Statements.h"

namespace {
using TPlace = TCSharpExpressionPlace;

// Reads a body statement by statement, and remembers where it was when it came to the expression.
class TCSharpStatementReader {
public:
    TCSharpStatementReader(const TLines& source, TTextPos body, TTextPos expression)
        : Reader(source, lanCSharp, body, {tkComment, tkDirective}), Wanted(expression) {}
    TPlace Read();

private:
    struct TGroup {   // in parentheses, brackets or an initializer
        std::wstring Guard;
        bool HasChoice = false;     // "?", to which a ":" belongs
        bool HasQuery = false;      // from x in list
        bool HasDelegate = false;   // whose body follows
        bool IsFunction = false;    // x => ...
    };

    void Next();
    void Note();
    bool Is(std::wstring_view token) const { return Reader->TokenKind != tkString && Reader.Token() == token; }
    template <class... T> bool IsAny(T... tokens) const { return (Is(tokens) || ...); }
    bool EndsBlock() const { return Reader->TokenKind == tkEnd || Is(L"}"); }

    void Block();
    void Statement(bool isEmbedded, TPlace::TEvaluation ofCondition);
    void Embedded(bool isElse = false);
    void Content(TPlace::TEvaluation ofCondition);
    void Sections();
    void Try();
    void Header(TPlace::TEvaluation = TPlace::Once);
    void ForHeader();
    void Code(std::wstring_view end);
    void CodeToken();
    void FollowOperators();
    void FunctionBody();

    TCodeReader Reader;
    const TTextPos Wanted;
    TTextPos Last;   // the end of the token before the current one
    std::wstring Before;

    TPlace Current, Found;
    std::vector<TGroup> Groups{1};   // around the current token, in its statement
    bool IsFound = false;
    int Depth = 0;
};
}

TPlace TCSharpStatementReader::Read() {
    Reader.Next();
    Current.Statement.Start = Reader.Start();
    Block();
    return Found;
}

void TCSharpStatementReader::Next() {
    if (!IsFound && Reader.End() > Wanted) Note();
    Last = Reader.End();
    Before = Reader.Token();
    Reader.Next();
}

void TCSharpStatementReader::Note() {
    IsFound = true;
    Found = Current;
    for (auto& group : Groups) {
        if (!group.Guard.empty()) Found.Guard = group.Guard;
        if (group.IsFunction) Found.Evaluation = TPlace::InFunction;
    }
}

// Statements

void TCSharpStatementReader::Block() {
    if (Is(L"{")) Next();
    while (!EndsBlock())
        Statement(false, TPlace::Once);
    if (Is(L"}")) Next();
}

void TCSharpStatementReader::Statement(bool isEmbedded, TPlace::TEvaluation ofCondition) {
    constexpr int deepest = 500;   // the stack is finite
    const auto outer = std::exchange(Current, {{Reader.Start(), {}}, isEmbedded, Last, Reader.Start()});
    if (isEmbedded) Current.Outermost = outer.Outermost;
    const auto groups = std::exchange(Groups, std::vector<TGroup>(1));
    if (++Depth > deepest)
        Next();
    else
        Content(ofCondition);
    Depth--;
    if (IsFound && Found.Statement.Start == Current.Statement.Start) Found.Statement.End = Last;
    Current = outer;
    Groups = groups;
}

void TCSharpStatementReader::Embedded(bool isElse) {
    if (Is(L"{")) return Block();
    if (!EndsBlock()) Statement(true, isElse ? TPlace::InElseIf : TPlace::Once);
}

void TCSharpStatementReader::Content(TPlace::TEvaluation ofCondition) {
    if (Is(L"{")) return Block();
    if (Is(L"switch")) return Sections();
    if (Is(L"try")) return Try();
    if (Is(L"for")) {
        ForHeader();
        return Embedded();
    }
    if (Is(L"if")) {
        Header(ofCondition);
        Embedded();
        if (!Is(L"else")) return;
        Next();
        return Embedded(true);
    }
    if (Is(L"do")) {
        Next();
        Embedded();
        if (Is(L"while")) Header(TPlace::InLoop);
        return Code(L";");
    }
    if (IsAny(L"while", L"foreach", L"using", L"lock", L"fixed")) {
        Header(Is(L"while") ? TPlace::InLoop : TPlace::Once);
        return Embedded();
    }
    if (IsAny(L"checked", L"unchecked", L"unsafe", L"else")) {
        Next();
        if (Is(L"{")) return Block();
    }
    Code(L";");
}

// Labels belong to the whole "switch": nothing can be declared between them.
void TCSharpStatementReader::Sections() {
    Header();
    if (Is(L"{")) Next();
    while (!EndsBlock())
        if (IsAny(L"case", L"default"))
            Code(L":");
        else
            Statement(false, TPlace::Once);
    if (Is(L"}")) Next();
}

void TCSharpStatementReader::Try() {
    do {
        Next();
        while (!EndsBlock() && !Is(L"{"))
            CodeToken();   // catch (IOException e)
        if (Is(L"{")) Block();
    } while (IsAny(L"catch", L"finally"));
}

void TCSharpStatementReader::Header(TPlace::TEvaluation evaluation) {
    Next();
    if (!Is(L"(")) return;
    Current.Evaluation = evaluation;
    CodeToken();
    Code(L")");
    Current.Evaluation = TPlace::Once;
    Groups.resize(1);
}

void TCSharpStatementReader::ForHeader() {
    Next();
    if (!Is(L"(")) return;
    CodeToken();
    Code(L";");
    Current.Evaluation = TPlace::InLoop;
    Code(L";");
    Code(L")");
    Current.Evaluation = TPlace::Once;
    Groups.resize(1);
}

// Expressions

// Up to the end, and behind it
void TCSharpStatementReader::Code(std::wstring_view end) {
    const size_t around = Groups.size();
    while (Reader->TokenKind != tkEnd) {
        const bool isHere = Groups.size() <= around;
        if (isHere && Is(L"}")) return;   // the code isn't complete
        const bool isLabel = isHere && around == 1 && Is(L":") && !Groups.back().HasChoice;
        if ((isHere && Is(end)) || isLabel || Is(L";")) break;
        CodeToken();
    }
    Next();
    Groups.resize(around);
}

void TCSharpStatementReader::CodeToken() {
    FollowOperators();
    auto& group = Groups.back();
    if (Is(L"{") && (group.HasDelegate || (group.IsFunction && Before == L">"))) return FunctionBody();
    if (IsAny(L"(", L"[", L"{"))
        Groups.emplace_back();
    else if (IsAny(L")", L"]", L"}") && Groups.size() > 1)
        Groups.pop_back();
    Next();
}

void TCSharpStatementReader::FunctionBody() {
    Groups.back().HasDelegate = Groups.back().IsFunction = false;
    Block();
}

void TCSharpStatementReader::FollowOperators() {
    auto& group = Groups.back();
    const bool isTypeMark = IsAny(L">", L",", L")", L"]", L";", L"[", L"=");   // int?
    if (Before == L"?" && !isTypeMark) {
        group.Guard = L"?";
        group.HasChoice = true;
    }
    if (IsAny(L"&&", L"||", L"??")) group.Guard = Reader.Token();   // the left side is evaluated, and what ends here
    if (Is(L"=") || Is(L"in")) group.Guard.clear();
    if (Is(L">") && Before == L"=") group.IsFunction = true;
    if (Is(L",") && !group.HasQuery) group = {};
    if (Is(L"delegate")) group.HasDelegate = true;
    if (group.HasQuery && IsAny(L"from", L"where", L"select", L"let", L"orderby", L"join", L"group"))
        group.IsFunction = true;
    if (Is(L"from")) group.HasQuery = true;
}

TPlace CSharpExpressionAt(const TLines& source, TTextPos body, TTextPos expression) {
    return TCSharpStatementReader(source, body, expression).Read();
}

// How closely an operator binds; 0: it is none. Of a choice that is its ":", as "?" can also belong to a type.
static int BindingOf(std::wstring_view token) {
    static constexpr std::pair<std::wstring_view, int> operators[] = {
        {L":", 1},  {L"??", 2}, {L"||", 3}, {L"&&", 4}, {L"|", 5},  {L"^", 6},  {L"&", 7},   {L"==", 8},  {L"!=", 8},
        {L"<", 9},  {L">", 9},  {L"<=", 9}, {L">=", 9}, {L"is", 9}, {L"as", 9}, {L"<<", 10}, {L">>", 10}, {L"+", 11},
        {L"-", 11}, {L"*", 12}, {L"/", 12}, {L"%", 12}, {L"!", 13}, {L"~", 13}, {L".", 14},  {L"->", 14}};
    const auto found = std::ranges::find(operators, token, &std::pair<std::wstring_view, int>::first);
    return found == std::end(operators) ? 0 : found->second;
}

// Behind those that begin with this "<"; before all when it is an operator, and a value stands behind the ">".
static TTextPos EndOfTypeArguments(TCodeReader& reader) {
    static const TLines ofTypes{L",", L".", L"::", L"<", L">", L">>", L"?", L"[", L"]"};
    static const TLines behind{L"!=", L"&&", L"(",  L")", L",", L".", L":",  L";",
                               L"==", L"?",  L"??", L"[", L"]", L"{", L"||", L"}"};
    const auto isOfTypes = [&] {
        return reader->TokenKind == tkWord || std::ranges::binary_search(ofTypes, reader.Token());
    };
    constexpr int deepest = 20;   // or many "<" without a ">" would take forever
    for (int depth = 0; depth < deepest && isOfTypes(); reader.Next()) {
        depth += reader.Is(L"<") - reader.Is(L">") - 2 * reader.Is(L">>");
        if (depth > 0) continue;
        const auto end = reader.End();
        reader.Next();
        return depth == 0 && std::ranges::binary_search(behind, reader.Token()) ? end : TTextPos();
    }
    return {};
}

bool TCSharpTypeArguments::Have(TCodeReader& reader) {
    if (reader.Is(L"<")) {
        const TTokenPlace open = *reader.operator->();
        End = std::max(End, EndOfTypeArguments(reader));
        reader->GoBack(open);
    }
    return reader.Start() < End;
}

bool IsCSharpCondition(const TLines& source, const TTextRange& expression) {
    static const TLines ofConditions{L"!=", L"&&", L"<", L"<=", L"==", L">", L">=", L"is", L"||"};
    static const TLines others{L"?", L"??", L"from"};   // a == b ? 1 : 2   from x in all where x == 1
    TCodeReader reader(source, lanCSharp, expression.Start, NoCode);
    int depth = 0;
    bool tells = false;
    TCSharpTypeArguments types;
    while (reader.Next() != tkEnd && reader.Start() < expression.End) {
        if (reader->IsAny(L"([{")) depth++;
        if (reader->IsAny(L")]}")) depth--;
        if (types.Have(reader) || depth > 0) continue;
        const bool isOfCondition = std::ranges::binary_search(ofConditions, reader.Token());
        const bool assigns = reader.Token().ends_with(L'=') && !isOfCondition;   // also x => x == 1
        if (assigns || std::ranges::binary_search(others, reader.Token())) return false;
        const bool negates = reader.Is(L"!") && reader.Start() == expression.Start;
        tells |= isOfCondition || negates;
    }
    return tells;
}

bool IsPartOfCSharpExpression(const TLines& source, TTextPos body, const TTextRange& selection) {
    constexpr int lastRegroupable = 7, ofCast = 13, ofMember = 14;   // a && (b && c)
    int depth = 0, before = 0, loosest = ofMember;                   // of the operators before it, and in it
    bool afterOperand = false;
    TCSharpTypeArguments types;
    std::wstring last;
    TCodeReader reader(source, lanCSharp, body, {tkComment, tkDirective});
    while (reader.Next() != tkEnd && reader.Start() < selection.End) {
        if (reader.Start() < selection.Start) {
            const bool isArrow = reader.Is(L">") && last == L"=";   // x => x == 1
            before = reader.Is(L")") ? ofCast : isArrow ? 0 : BindingOf(reader.Token());
            last = reader.Token();
            continue;
        }
        const int binding = types.Have(reader) ? 0 : BindingOf(reader.Token());
        if (reader->IsAny(L"([{")) depth++;
        if (binding && !depth && afterOperand) loosest = std::min(loosest, binding);
        if (reader->IsAny(L")]}")) depth--;
        afterOperand = !binding;
    }
    const bool isStatement = CSharpExpressionAt(source, body, selection.Start).Statement.Start >= selection.Start;
    if (isStatement) before = 0;   // if (a) «b += c * 2;»
    const bool leavesLeft = before > loosest || (before == loosest && before > lastRegroupable);
    return leavesLeft || BindingOf(reader.Token()) > loosest;
}

bool HasPartOfCSharpBlock(const TLines& source, TTextPos body, const TTextRange& selection) {
    static const TLines inner{L"case", L"catch", L"else", L"finally", L"while"};   // also a loop's own
    TCodeReader reader(source, lanCSharp, selection.Start, {tkComment, tkDirective});
    auto statement = [&] { return CSharpExpressionAt(source, body, reader.Start()).Statement.Start; };
    auto isInner = [&] { return reader->TokenKind == tkWord && std::ranges::binary_search(inner, reader.Token()); };
    const auto first = CSharpExpressionAt(source, body, selection.Start);
    const bool isInOther = first.IsEmbedded || first.Statement.Start < selection.Start;   // if (a) «Add(1); Close();»
    int depth = 0;
    for (std::wstring last; reader.Next() != tkEnd && reader.Start() < selection.End; last = reader.Token()) {
        if (isInOther && reader.Start() >= first.Statement.End) return true;
        depth += reader->IsAny(L"([{") - reader->IsAny(L")]}");
        const bool isDefault = last == L"default" && reader.Is(L":");
        if (depth < 0 || (depth == 0 && (isInner() || isDefault) && statement() < selection.Start)) return true;
    }
    if (reader.Is(L";")) reader.Next();
    return depth > 0 || (isInner() && statement() >= selection.Start && statement() < selection.End);
}
