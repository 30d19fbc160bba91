#include "engine/csharp/LocalVariables.h"
#include "engine/csharp/Statements.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Members.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/ParamLists.h"
#include <algorithm>

namespace {
// Follows a body token by token, and forgets what can't be seen any more.
class TLocalsReader {
public:
    TLocalsReader(const TLines& source, TTextPos body, TTextPos pos);
    std::vector<TLocalVariable> Read();

private:
    struct TToken {
        TTokenKind Kind;
        std::wstring Text;
        TTextPos Start;
        bool IsOfTypes = false;   // a comma that ends no value: new Pair<int, Order>(...)
        bool OpensBlock = false;
    };
    struct TScoped : TLocalVariable {
        size_t DeclaredAt;   // its token
        size_t Depth;        // the number of brackets around it
    };

    bool Is(size_t i, std::wstring_view text) const {
        return i < Tokens.size() && Tokens[i].Text == text && !Tokens[i].IsOfTypes;
    }
    bool IsName(size_t i) const;
    bool EndsDeclarator(size_t i) const;
    size_t BehindBrackets(size_t open) const;
    size_t BehindType(size_t i) const;       // 0: there is none
    size_t BehindGroup(size_t open) const;   // (...)
    bool OpensBlock(size_t brace) const;
    bool IsLabel(size_t colon) const;
    size_t EndOfValue(size_t i) const;
    size_t NextDeclarator(size_t name) const;   // of: int a = 1, b
    std::wstring TypeOfValue(size_t first) const;
    std::wstring TextOf(size_t first, size_t end) const;

    void ReadWord(size_t i);
    void ReadClause(size_t i);   // of a query
    void ReadSymbol(size_t i);
    void ReadDeclaration(size_t first, bool isOfStatement);
    bool IsFixed(size_t first) const;
    void ReadParameters(size_t open, size_t close);   // of a function in the body
    void EndStatement(size_t next);
    void Add(std::wstring type, size_t name, bool hasValue, bool isOfStatement, bool isFixed = false);

    std::vector<TToken> Tokens;
    std::vector<size_t> Open;   // brackets
    size_t LastOpen = 0;        // that has been closed
    size_t Statement = 0;       // where it begins
    std::vector<TScoped> Locals;
    bool IsOrdering = false;   // in: orderby a, b
};
}

TLocalsReader::TLocalsReader(const TLines& source, TTextPos body, TTextPos pos) {
    TCodeReader reader(source, lanCSharp, body, {tkComment, tkDirective});
    TCSharpTypeArguments types;
    while (reader.Next() != tkEnd && reader.Start() < pos) {
        const bool isOfTypes = types.Have(reader) && reader.Is(L",");
        Tokens.push_back({reader->TokenKind, std::wstring(reader.Token()), reader.Start(), isOfTypes});
    }
}

std::vector<TLocalVariable> TLocalsReader::Read() {
    for (size_t i = 0; i < Tokens.size(); i++)
        Tokens[i].Kind == tkWord ? ReadWord(i) : ReadSymbol(i);
    return {Locals.begin(), Locals.end()};
}

bool TLocalsReader::IsName(size_t i) const {
    return i < Tokens.size() && Tokens[i].Kind == tkWord && !CSharp().IsReservedWord(Tokens[i].Text);
}

static bool CanBeType(const std::wstring& word) {
    const bool isBuiltIn = word == L"object" || DataTypeOfName(lanCSharp, word) < dtUserDefined;
    return word != L"await" && (isBuiltIn || !CSharp().IsReservedWord(word));
}

size_t TLocalsReader::BehindBrackets(size_t open) const {
    ptrdiff_t depth = 0;
    for (size_t i = open; i < Tokens.size(); i++) {
        auto& text = Tokens[i].Text;
        if (text == L";" || text == L"{" || text == L"(") return 0;   // "<" was an operator
        depth += std::ranges::count(text, L'<') + std::ranges::count(text, L'[');
        depth -= std::ranges::count(text, L'>') + std::ranges::count(text, L']');
        if (depth <= 0) return i + 1;
    }
    return 0;
}

// Map<int, Order>.Entry[]
size_t TLocalsReader::BehindType(size_t i) const {
    if (i >= Tokens.size() || Tokens[i].Kind != tkWord || !CanBeType(Tokens[i].Text)) return 0;
    for (i++; i < Tokens.size();) {
        if ((Is(i, L".") || Is(i, L"::")) && IsName(i + 1))
            i += 2;
        else if (Is(i, L"?") || Is(i, L"*"))
            i++;
        else if (Is(i, L"<") || (Is(i, L"[") && (Is(i + 1, L"]") || Is(i + 1, L","))))
            i = BehindBrackets(i);
        else
            return i;
        if (!i) return 0;
    }
    return 0;
}

bool TLocalsReader::EndsDeclarator(size_t i) const {
    return i >= Tokens.size() || Is(i, L"=") || Is(i, L",") || Is(i, L";") || Is(i, L")") || Is(i, L"in");
}

size_t TLocalsReader::BehindGroup(size_t open) const {
    int depth = 0;
    for (size_t i = open; i < Tokens.size(); i++) {
        depth += Is(i, L"(") || Is(i, L"[") || Is(i, L"{");
        depth -= Is(i, L")") || Is(i, L"]") || Is(i, L"}");
        if (depth <= 0) return i + 1;
    }
    return Tokens.size();
}

// Others are those of objects: new Order(1) { ... }   new[] { ... }   int[,] all = { { ... }, { ... } }
bool TLocalsReader::OpensBlock(size_t brace) const {
    if (Open.empty()) return true;
    const size_t head = Is(brace - 1, L")") && LastOpen ? LastOpen - 1 : brace - 1;
    if (Tokens[head].Kind == tkWord) return CSharp().IsReservedWord(Tokens[head].Text) && !Is(head, L"new");
    if (Is(head, L"{") || Is(head, L"}")) return Tokens[Open.back()].OpensBlock;
    return Is(head, L";") || Is(head, L":") || (Is(head, L">") && Is(head - 1, L"="));
}

// case 1:   default:   again:
bool TLocalsReader::IsLabel(size_t colon) const {
    const bool isNamed = colon == Statement + 1 && Tokens[Statement].Kind == tkWord;
    return Is(colon, L":") && (isNamed || Is(Statement, L"case"));
}

size_t TLocalsReader::EndOfValue(size_t i) const {
    for (int depth = 0; i < Tokens.size(); i++) {
        if (depth == 0 && (Is(i, L";") || Is(i, L","))) return i;
        depth += Is(i, L"(") || Is(i, L"[") || Is(i, L"{");
        depth -= Is(i, L")") || Is(i, L"]") || Is(i, L"}");
        if (depth < 0) break;
    }
    return Tokens.size();
}

size_t TLocalsReader::NextDeclarator(size_t name) const {
    const size_t end = EndOfValue(name + 1);
    return Is(end, L",") ? end + 1 : Tokens.size();
}

// Of a value that names it: new List<int>(), new Order { Total = 1 }, x as Order, "text"
std::wstring TLocalsReader::TypeOfValue(size_t first) const {
    const size_t end = EndOfValue(first);
    if (end == first + 1 && Tokens[first].Kind == tkString) return Tokens[first].Text[0] == '\'' ? L"char" : L"string";
    if (end == first + 1 && (Is(first, L"true") || Is(first, L"false"))) return L"bool";
    if (end > first + 2 && Is(end - 2, L"as") && IsName(end - 1)) return Tokens[end - 1].Text;
    if (!Is(first, L"new")) return {};
    size_t behind = BehindType(first + 1);
    if (!behind) return {};
    const auto type = TextOf(first + 1, behind) + (Is(behind, L"[") ? L"[]" : L"");
    if (!Is(behind, L"{")) behind = BehindGroup(behind);   // its arguments
    if (Is(behind, L"{")) behind = BehindGroup(behind);
    return EndsDeclarator(behind) ? type : L"";
}

std::wstring TLocalsReader::TextOf(size_t first, size_t end) const {
    std::wstring text;
    for (size_t i = first; i < end; i++)
        text += Tokens[i].Text + (Tokens[i].Text == L"," ? L" " : L"");
    return text;
}

void TLocalsReader::Add(std::wstring type, size_t name, bool hasValue, bool isOfStatement, bool isFixed) {
    std::erase_if(Locals, [&](auto& known) { return known.Name == Tokens[name].Text; });   // of another "catch"
    Locals.push_back(
        {{std::move(type), Tokens[name].Text, !hasValue, hasValue, isFixed, isOfStatement, Tokens[name].Start},
         name,
         Open.size()});
}

// Of the declaration that begins there
bool TLocalsReader::IsFixed(size_t first) const {
    static const TLines headings{L"fixed", L"foreach", L"using"};
    const bool isInHeading = first > 1 && Is(first - 1, L"(");
    return Is(first, L"const") || (isInHeading && std::ranges::binary_search(headings, Tokens[first - 2].Text));
}

// int a = 1, b;   foreach (Order order in orders)
void TLocalsReader::ReadDeclaration(size_t first, bool isOfStatement) {
    const bool isFixed = IsFixed(first);
    if (Is(first, L"const")) first++;
    size_t name = BehindType(first);
    const auto type = TextOf(first, name);
    while (name && IsName(name) && EndsDeclarator(name + 1)) {
        const auto ofValue = type == L"var" && Is(name + 1, L"=") ? TypeOfValue(name + 2) : std::wstring();
        Add(ofValue.empty() ? type : ofValue, name, Is(name + 1, L"=") || Is(name + 1, L"in") || Is(name + 1, L")"),
            isOfStatement, isFixed);
        name = NextDeclarator(name);
    }
}

void TLocalsReader::ReadParameters(size_t open, size_t close) {
    for (size_t first = open + 1, i = first; i <= close; i++) {
        if (i != close && !Is(i, L",")) continue;
        if (Is(first, L"ref") || Is(first, L"out")) first++;
        if (i > first && IsName(i - 1)) Add(i - 1 > first ? TextOf(first, i - 1) : L"var", i - 1, true, true);
        first = i + 1;
    }
}

// from x in all   join Order x in orders   let x = 1   into x
void TLocalsReader::ReadClause(size_t i) {
    static const TLines declaring{L"from", L"into", L"join", L"let"};
    IsOrdering = Is(i, L"orderby") && !EndsDeclarator(i + 1);
    if (!std::ranges::binary_search(declaring, Tokens[i].Text)) return;
    const size_t behindType = Is(i, L"into") ? 0 : BehindType(i + 1);
    const bool hasType = behindType && IsName(behindType);
    const size_t name = hasType ? behindType : i + 1;
    if (IsName(name) && (Is(i, L"into") || EndsDeclarator(name + 1)))
        Add(hasType ? TextOf(i + 1, name) : L"var", name, true, true, true);
}

void TLocalsReader::ReadWord(size_t i) {
    static const TLines clauses{L"from", L"group", L"into", L"join", L"let", L"orderby", L"select", L"where"};
    if (i && Is(i - 1, L".")) return;
    if (std::ranges::binary_search(clauses, Tokens[i].Text)) ReadClause(i);
    for (auto& local : Locals)
        if (local.Name == Tokens[i].Text && local.DeclaredAt != i) local.MayLackValue = false;
}

void TLocalsReader::EndStatement(size_t next) {
    if (Is(next, L"else") || Is(next, L"catch") || Is(next, L"finally")) return;
    std::erase_if(Locals, [&](auto& local) { return local.IsOfStatement && local.Depth >= Open.size(); });
}

void TLocalsReader::ReadSymbol(size_t i) {
    static const TLines headings{L"catch", L"fixed", L"for", L"foreach", L"using"};
    const bool isFunction = i && Is(i - 1, L")") && LastOpen && Is(LastOpen - 1, L"delegate");
    if (Is(i, L"{") && isFunction) ReadParameters(LastOpen, i - 1);   // delegate (int a) { ... }
    if (i > 1 && Is(i, L">") && Is(i - 1, L"="))                      // a => ...   (a, b) => ...
        Is(i - 2, L")") ? ReadParameters(LastOpen, i - 2) : Add(L"var", i - 2, true, true);
    if (i && Is(i, L"(") && std::ranges::binary_search(headings, Tokens[i - 1].Text)) ReadDeclaration(i + 1, true);

    if (Is(i, L"{")) Tokens[i].OpensBlock = OpensBlock(i);
    if (Is(i, L"(") || Is(i, L"[") || Is(i, L"{")) Open.push_back(i);
    if ((Is(i, L")") || Is(i, L"]") || Is(i, L"}")) && !Open.empty()) {
        LastOpen = Open.back();
        Open.pop_back();
        std::erase_if(Locals, [&](auto& local) { return local.Depth > Open.size(); });
    }
    const bool endsStatement = Is(i, L";") || (Is(i, L"}") && Tokens[LastOpen].OpensBlock);
    if (endsStatement || (Is(i, L",") && !IsOrdering)) EndStatement(i + 1);
    if (!endsStatement && !Tokens[i].OpensBlock && !IsLabel(i)) return;
    Statement = i + 1;
    ReadDeclaration(Statement, false);
}

std::vector<TLocalVariable> CSharpLocalsAt(const TLines& source, TTextPos body, TTextPos pos) {
    return TLocalsReader(source, body, pos).Read();
}

TLines CSharpNamesAt(const TLines& source, const TProcItem& method, TTextPos pos) {
    TLines names;
    try {
        for (auto& parameter : method.NewParamList().Items)
            names.push_back(parameter.Name);
    } catch (const EError&) {}   // they can't be read
    if (!method.BlockPos || source.empty()) return names;
    for (auto& local : CSharpLocalsAt(source, {method.BlockPos->OpenLine, method.BlockPos->OpenColumn - 1}, pos))
        names.push_back(local.Name);
    return names;
}
