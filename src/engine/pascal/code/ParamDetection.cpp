#include "engine/pascal/code/ParamDetection.h"
#include "engine/text/CodeReader.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/HungarianTypes.h"

std::wstring SimpleType(std::wstring_view name) { return DataTypeName(lanPascal, DataTypeOfName(lanPascal, name)); }
static std::wstring DefaultType() { return SimpleType(L"Integer"); }

bool IsWeakTypeGuess(const std::wstring& typeName) { return typeName.empty() || SameText(typeName, L"Integer"); }

TLines CallArguments(const TLines& source, TTextPos pos) {
    TCodeReader reader(source, lanPascal, {pos.Line, 0});
    auto isBeforePos = [&] { return reader.End() < pos || (reader.End() == pos && reader->TokenKind != tkWord); };
    while (reader.Next() != tkEnd && isBeforePos()) {}
    auto isName = [&] {   // of Delphi and Chrome both; and "inherited Run(A)" is a call
        const bool isReserved = Chrome().IsReservedWord(reader.Token()) && Delphi().IsReservedWord(reader.Token());
        return reader->TokenKind == tkWord && (!isReserved || reader.IsWord(L"inherited"));
    };
    while (isName() || NoCode.Has(reader->TokenKind))
        reader.Next();
    if (!reader.Is(L"(")) return {};

    TLines arguments;
    TCursor from = reader->Here;
    int depth = 0;   // of brackets inside the argument
    while (reader.Next() != tkEnd && reader->TokenKind != tkInvalid) {
        const bool ends = reader.Is(L";") || (!depth && reader.Is(L")"));
        if (ends || (!depth && reader.Is(L","))) {
            auto argument = OneLine(TextBetween(from, reader->Start), lanPascal);
            if (!argument.empty()) arguments.push_back(argument);
            from = reader->Here;
        }
        if (ends) break;
        if (reader->IsAny(L"([")) depth++;
        if (reader->IsAny(L")]")) depth--;
    }
    return arguments.size() > 9 ? TLines() : arguments;
}

// Known names

TPascalParamDetector::TPascalParamDetector(const TPascalModuleEditor& editor, const TProcItem& routine,
                                           const TCodeItem* context)
    : Module(editor.GetModule()), Context(context) {
    const TProcItem* inner = nullptr;
    for (auto* outer = &routine; outer; outer = dynamic_cast<const TProcItem*>(outer->Parent)) {
        try {
            for (auto& param : outer->NewParamList().Items)
                AddKnown(param.Name, param.TypeName, param.Modifier);
        } catch (const EError&) {}   // somebody is still typing them
        const auto copy = editor.ParseRoutineCopy(*outer, std::exchange(inner, outer));
        for (auto& child : copy->Children) {
            auto* field = dynamic_cast<const TFieldItem*>(child.get());
            auto* nested = dynamic_cast<const TProcItem*>(child.get());
            if (field && field->FieldKind == fkResourceString)
                AddKnown(field->Name, SimpleType(L"string"), pmConst);
            else if (field)
                AddKnown(field->Name, field->GetDataName());
            else if (nested && nested->GetDataType() != dtVoid)
                AddKnown(nested->Name, nested->GetDataName());
        }
        const TProcItem* declared = outer->DeclRef ? outer->DeclRef : outer;   // a body may leave out the type
        if (outer->HasResult()) AddKnown(L"Result", declared->GetDataName());
    }
}

void TPascalParamDetector::AddKnown(const std::wstring& names, std::wstring typeName, TParamModifier modifier) {
    TLines list;
    Chrome().Validator().SplitNameList(names, list);
    if (typeName.empty()) typeName = DefaultType();
    for (auto& name : list)
        Known.Items.push_back({modifier, name, typeName, {}});
}

// Types of expressions

namespace {
// Follows an expression from name to name, as in List[I].Owner.Count, and keeps what it is and how it could be called.
class TExpression {
public:
    TExpression(const std::wstring& text, const TParamList& known, const TModuleItem& module, const TCodeItem* context)
        : Reader(SplitLines(text), lanPascal, {}, NoCode), Text(text), Known(known), Module(module), Context(context) {}
    TParam Infer();   // without a type where nobody can tell it

private:
    TParam InferOperand(bool isFirst = false);   // the next one
    void ReadChain();
    void ReadFirstName();
    void TakeContext();
    void FindInScope(const std::wstring& name);
    void FindMember(const std::wstring& name);
    void FindElement();
    const TCodeItem* FindType(TCodeItems kinds) const;   // of what is read so far
    bool TakeItem(const TCodeItem* item);
    void GuessByPrefix(const std::wstring& name);
    void SkipBrackets();
    void FindCreatedType();
    bool IsReserved() const { return Module.GetLanguage().IsReservedWord(Reader.Token()); }
    bool IsOperator() const;

    TCodeReader Reader;
    const std::wstring& Text;
    const TParamList& Known;
    const TModuleItem& Module;
    const TCodeItem* Context;
    TParam Result;
    bool IsArrayProperty = false;   // the brackets that follow belong to its name
};
}

// "A = B" and "(A = B) or C", but not "F(A = B)", nor the "<" of TList<T>.
static bool IsComparison(const TLines& text) {
    TCodeReader reader(text, lanPascal, {}, NoCode);
    int depth = 0, argumentDepth = 0;   // of the brackets around arguments; 0: there are none
    bool afterOperand = false, afterLess = false;
    while (reader.Next() != tkEnd) {
        const bool isWord = reader->TokenKind == tkWord, isReserved = isWord && Chrome().IsReservedWord(reader.Token());
        const bool opens = reader->IsAny(L"(["), closes = reader->IsAny(L")]");
        if (std::exchange(afterLess, false)) {
            if (!isWord && !reader->IsAny(L",.>")) return true;
            afterLess = !reader.Is(L">");
            continue;
        }
        if (opens) depth++;
        if (opens && !argumentDepth && (afterOperand || reader.Is(L"["))) argumentDepth = depth;
        if (closes && depth == argumentDepth) argumentDepth = 0;
        if (closes) depth--;
        afterOperand = closes || (isWord && !isReserved);
        if (argumentDepth) continue;
        afterLess = reader.Is(L"<");
        for (auto* symbol : {L"=", L"<>", L">", L"<=", L">="})
            if (reader.Is(symbol)) return true;
        if (reader.IsWord(L"in") || reader.IsWord(L"is")) return true;
    }
    return afterLess;
}

static bool IsWholeNumber(const std::wstring& typeName) { return DataTypeOfName(lanPascal, typeName) < dtBoolean; }

static bool IsSmallNumber(const std::wstring& typeName) {
    static constexpr std::wstring_view names[] = {L"Byte", L"ShortInt", L"SmallInt", L"Word"};
    return std::ranges::any_of(names, [&](auto name) { return SameText(name, typeName); });
}

// What an operand makes of those before it, which are a whole number or unknown.
static std::wstring TypeWithOperand(const std::wstring& former, std::wstring_view sign, const std::wstring& operand) {
    const int place = DataTypeOfName(lanPascal, operand);
    const bool isText = place >= dtString && place < dtPointer;
    if (isText) return sign == L"+" ? SimpleType(L"string") : former;   // P - Start is a number
    const bool isNamed = place == dtUserDefined && Chrome().Validator().IsValidDottedName(operand);
    if (isNamed && former.empty()) return operand;   // with a number it may be one of 0..9
    const bool isRealOrBoolean = place < dtUserDefined && !IsWholeNumber(operand);
    if (isRealOrBoolean) return operand;
    if (sign == L"/") return SimpleType(L"Extended");
    if (SameText(operand, L"Int64")) return operand;
    return IsSmallNumber(former) ? SimpleType(L"Integer") : former;   // Red shl 16 is no Byte
}

bool TExpression::IsOperator() const {
    static constexpr std::wstring_view words[] = {L"and", L"div", L"mod", L"or", L"shl", L"shr", L"xor"};
    return Reader->IsAny(L"+-*/") || std::ranges::any_of(words, [&](auto word) { return Reader.IsWord(word); });
}

// Where the first operand tells little, those behind it may tell more: Sum + Count * Price
TParam TExpression::Infer() {
    auto param = InferOperand(true);
    while ((param.TypeName.empty() || IsWholeNumber(param.TypeName)) && IsOperator()) {
        const std::wstring sign(Reader.Token());
        const auto operand = InferOperand().TypeName;
        if (!Reader.Is(L"^")) param.TypeName = TypeWithOperand(param.TypeName, sign, operand);   // P^.Price is no P
    }
    return IsComparison(SplitLines(Text)) ? TParam{pmNone, {}, SimpleType(L"Boolean"), {}} : param;
}

TParam TExpression::InferOperand(bool isFirst) {
    Result = {};
    Reader.Next();
    if (Reader.Is(L"-") || Reader.IsWord(L"not")) Reader.Next();
    if (Reader->TokenKind == tkString) return {pmConst, {}, SimpleType(L"string"), {}};
    if (Reader->TokenKind == tkNumber) {
        const auto number = Reader.Token();
        const bool isReal = !number.starts_with(L'$') && number.find_first_of(L".eE") != number.npos;
        Reader.Next();
        return {pmNone, {}, SimpleType(isReal ? L"Extended" : L"Integer"), {}};
    }
    if (Reader->TokenKind != tkWord) return Result;
    ReadChain();
    if (Reader.IsWord(L"as")) {
        std::wstring name;
        if (Reader->ReadDottedName(name)) Result.TypeName = name;
    } else if (isFirst && IsWeakTypeGuess(Result.TypeName))
        FindCreatedType();   // which reads the whole expression
    return Result;
}

void TExpression::ReadChain() {
    if (Reader.IsWord(L"True") || Reader.IsWord(L"False"))
        Result.TypeName = SimpleType(L"Boolean");
    else if (Reader.IsWord(L"Format") || Reader.IsWord(L"string"))
        Result.TypeName = SimpleType(L"string");
    else
        ReadFirstName();
    if (Reader->TokenKind != tkEnd) Reader.Next();
    for (;;) {
        if (Reader.Is(L"(")) {
            SkipBrackets();
            IsArrayProperty = false;
        } else if (Reader.Is(L"[")) {
            SkipBrackets();
            if (!std::exchange(IsArrayProperty, false)) FindElement();
        } else if (Reader.Is(L".")) {
            Reader.Next();
            if (Reader->TokenKind != tkWord) return;
            FindMember(std::wstring(Reader.Token()));
            Reader.Next();
        } else
            return;
    }
}

void TExpression::SkipBrackets() {
    int depth = 0;
    do {
        if (Reader->IsAny(L"([")) depth++;
        if (Reader->IsAny(L")]")) depth--;
        Reader.Next();
    } while (depth > 0 && Reader->TokenKind != tkEnd);
}

void TExpression::ReadFirstName() {
    if (Reader.IsWord(L"Self")) return TakeContext();
    const bool isInherited = Reader.IsWord(L"inherited");
    if (isInherited) Reader.Next();
    const bool isResult = Reader.IsWord(L"Result") && Known.IndexOf(L"Result") >= 0;
    const bool isPointer = *Reader->Here.At == L'^';   // to something else than its own type
    const bool isName = isInherited ? Reader->TokenKind == tkWord : !IsReserved() || (isResult && !isPointer);
    if (!isName) return;
    const std::wstring name(Reader.Token());
    Result.Name = name;
    const int known = isInherited ? -1 : Known.IndexOf(name);
    if (known < 0) return FindInScope(name);

    auto& param = Known.Items[size_t(known)];
    Result.TypeName = param.TypeName;
    Result.Modifier = param.Modifier;
    std::wstring newName = name, typeName;
    if (LookupHungarianType(lanPascal, newName, typeName, true) && SameText(typeName, param.TypeName))
        Result.Name = newName;
    if (isResult) Result.Name.clear();   // no parameter can be called so
}

void TExpression::TakeContext() {
    if (!Context) return;
    auto* type = dynamic_cast<const TClassItem*>(Context);
    Result.Name = type ? type->GetInstanceName() : std::wstring();
    Result.TypeName = Context->Name;
}

// Fields that are declared together are one item.
static const TCodeItem* ChildNamed(const TCodeItem& item, const std::wstring& name) {
    for (auto& child : item.Children) {
        if (SameText(child->GetScopedName(), name)) return child.get();
        if (child->Kind != ckField) continue;
        TLines names;
        Chrome().Validator().SplitNameList(child->Name, names);
        if (std::any_of(names.begin(), names.end(), [&](auto& one) { return SameText(one, name); })) return child.get();
    }
    return nullptr;
}

void TExpression::FindInScope(const std::wstring& name) {
    for (auto* scope = Context; scope; scope = scope->Parent)
        if (auto* item = ChildNamed(*scope, name)) {
            if (!TakeItem(item)) break;
            return;
        }
    if (DataTypeOfName(lanPascal, name) < dtChar)   // Int64(Count), but Char(65) + Name is a string
        Result = {pmNone, {}, name, {}};
    else
        GuessByPrefix(name);
}

const TCodeItem* TExpression::FindType(TCodeItems kinds) const {
    return Result.TypeName.empty() ? nullptr : Module.FindItemByArityName(Result.TypeName, kinds);
}

void TExpression::FindMember(const std::wstring& name) {
    Result.Name = name;
    Result.Modifier = pmNone;
    IsArrayProperty = false;
    auto* type = FindType(TPascalModuleEditor::TypeKinds);
    if (!TakeItem(type ? ChildNamed(*type, name) : nullptr)) GuessByPrefix(name);
}

bool TExpression::TakeItem(const TCodeItem* item) {
    if (!item) return false;
    if (TPascalModuleEditor::TypeKinds.Has(item->Kind)) {
        Result.Name.clear();
        Result.TypeName = item->Name;
        return true;
    }
    auto* member = dynamic_cast<const TMemberItem*>(item);
    if (!member) return false;
    Result.TypeName = member->GetDataName();
    auto* property = dynamic_cast<const TPropertyItem*>(member);
    IsArrayProperty = property && property->HasDirective(prArray);
    return true;
}

void TExpression::GuessByPrefix(const std::wstring& name) {
    Result.Name = name;
    Result.TypeName.clear();
    LookupHungarianType(lanPascal, Result.Name, Result.TypeName, true);
}

void TExpression::FindElement() {
    for (auto* list : {L"TStrings", L"TStringList", L"IStringList"})
        if (SameText(Result.TypeName, list)) {
            Result = {pmConst, {}, SimpleType(L"string"), {}};
            return;
        }
    auto* type = FindType(ClassKinds);
    Result.TypeName.clear();
    if (!type) return;
    for (auto& child : type->Children) {
        auto* property = dynamic_cast<const TPropertyItem*>(child.get());
        if (!property || !property->HasDirective(prArray) || !property->HasDirective(prDefaultArray)) continue;
        Result.TypeName = property->GetDataName();
        return;
    }
}

// The type in "TFoo.Create", "new TFoo" or "x as TFoo", wherever these stand.
void TExpression::FindCreatedType() {
    TCodeReader reader(SplitLines(Text), lanPascal, {}, NoCode);
    std::wstring last;   // the word before
    bool afterDot = false;
    while (reader.Next() != tkEnd) {
        if (reader.IsWord(L"new") && !afterDot) {
            const TCursor from = reader->Here;
            while (reader.Next() != tkEnd && !reader.Is(L"(") && !reader.Is(L"[") && !reader.Is(L";")) {}
            if (const auto name = OneLine(TextBetween(from, reader->Start), lanPascal); !name.empty())
                Result.TypeName = name;
            return;
        }
        if (reader.IsWord(L"as")) {
            if (reader.Next() != tkWord) return;
            const std::wstring name(reader.Token());
            reader.Next();
            if (reader.Is(L";") || reader->TokenKind != tkSymbol) Result.TypeName = name;
            return;
        }
        if (afterDot && reader.IsWord(L"Create")) {
            if (!last.empty()) Result.TypeName = last;
            return;
        }
        afterDot = reader.Is(L".");
        if (reader->TokenKind == tkWord) last = reader.Token();
    }
}

std::wstring TPascalParamDetector::GetExpressionType(const std::wstring& text) const {
    const auto typeName = GetKnownType(text);
    return typeName.empty() ? DefaultType() : typeName;
}

std::wstring TPascalParamDetector::GetKnownType(const std::wstring& text) const {
    return TExpression(text, Known, Module, Context).Infer().TypeName;
}

TParamList TPascalParamDetector::BuildParams(const TLines& arguments) const {
    TParamList params(lanPascal);
    for (auto& argument : arguments) {
        auto param = TExpression(argument, Known, Module, Context).Infer();
        if (param.TypeName.empty()) param.TypeName = DefaultType();
        for (int number = 0; param.Name.empty() || params.IndexOf(param.Name) >= 0; number++)
            param.Name = L"Value" + (number ? std::to_wstring(number) : std::wstring());
        params.Items.push_back(std::move(param));
    }
    return params;
}

std::unique_ptr<TPascalParamDetector> TPascalModuleEditor::CreateParamDetector(TCodeItem* container,
                                                                               TProcItem& routine) {
    return std::make_unique<TPascalParamDetector>(*this, routine, container);
}
