#include "refactoring/pascal/code/OtherObjects.h"
#include "engine/pascal/code/InlineVariables.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"
#include "sourcemodel/services/NamedTypes.h"
#include <tuple>

// T in the members of TList<T>
static bool IsTypeParameter(const std::wstring& name, const TCodeItem& member) {
    auto& validator = member.GetLanguage().Validator();
    for (auto* item = &member; item; item = item->Parent)
        if (IsUsed(UsedIdentifiers(validator.SplitGenericName(item->Name).GenericPart, lanPascal), name)) return true;
    return false;
}

static constexpr int MostAncestors = 100;   // somebody may have written a circle

static bool Descends(const TClassItem* type, const TClassItem& ancestor) {   // or is the same
    for (int level = 0; type && level < MostAncestors; level++, type = AncestorOf(*type))
        if (ancestor.SameName(type->Name)) return true;
    return false;
}

static TCodeItem* FindMember(const TClassItem* type, const std::wstring& name) {   // also an inherited one
    for (int level = 0; type && level < MostAncestors; level++, type = AncestorOf(*type))
        if (auto* member = TOrvelEditor::FindMember(*type, name)) return member;
    return nullptr;
}

// Empty: it is a type parameter, and nobody knows which type that is.
static std::wstring KnownTypeOf(const TMemberItem& member) {
    const auto typeName = member.GetDataName();
    return IsTypeParameter(typeName, member) ? std::wstring() : typeName;
}

static TLines ObjectsOfWith(const std::wstring& head) {   // with First, Second
    TLines objects;
    TCodeReader reader({head}, lanPascal);
    reader.Next();
    int from = reader.End().Column;
    for (int depth = 0; reader.Next() != tkEnd;) {
        if (reader->IsAny(L"([")) depth++;
        if (reader->IsAny(L")]")) depth--;
        if (depth > 0 || !reader.Is(L",")) continue;
        objects.push_back(Trim(head.substr(size_t(from), size_t(reader.Start().Column - from))));
        from = reader.End().Column;
    }
    objects.push_back(Trim(head.substr(size_t(from))));
    return objects;
}

// (Sender as TButton)
static std::wstring WithoutBrackets(const std::wstring& expression) {
    if (!expression.starts_with(L'(')) return expression;
    int depth = 0;
    for (size_t i = 0; i + 1 < expression.size(); i++) {
        if (expression[i] == L'(') depth++;
        if (expression[i] == L')') depth--;
        if (!depth) return expression;   // there are none around all of it
    }
    return Trim(expression.substr(1, expression.size() - 2));
}

namespace {
// Tells the types of objects in a routine. Nothing is read twice, as a name can stand there a thousand times.
class TObjectTypes {
public:
    TObjectTypes(const TOrvelEditor& editor, TProcItem& routine)
        : Routine(routine), Editor(editor), Type(routine.DeclOrSelf().GetOwnerClass()),
          Detector(editor, routine, Type ? static_cast<const TCodeItem*>(Type) : &editor.GetModule()) {
        if (routine.BeginPos > 0) Body.emplace(editor.Lines(), TTextPos{routine.BeginLineValue, routine.BeginPos - 1});
    }
    TProcItem& Routine;

    void MoveTo(TTextPos);   // no place above the last one
    std::wstring TypeOf(const std::wstring& name);

    struct TOwner {
        std::wstring TypeName;     // empty: none is known to have the member
        bool MayBeOther = false;   // an object of a class that stands elsewhere
    };
    TOwner OwnerInWith(const TClassItem& type, const std::wstring& member);

private:
    const TOrvelEditor& Editor;
    const TClassItem* Type;
    const TPascalParamDetector Detector;
    std::optional<TInlineVariableReader> Body;
};
}

void TObjectTypes::MoveTo(TTextPos pos) {
    if (Body) Body->MoveTo(pos);
}

// Of a variable, a parameter, a member or a class itself; empty: nobody knows.
std::wstring TObjectTypes::TypeOf(const std::wstring& name) {
    if (auto* variable = Body ? Body->Find(name) : nullptr)
        return variable->Type.empty() ? Detector.GetExpressionType(variable->Value) : variable->Type;
    if (Detector.IsKnownName(name)) return Detector.GetExpressionType(name);
    if (auto* member = dynamic_cast<TMemberItem*>(FindMember(Type, name))) return KnownTypeOf(*member);
    std::wstring moduleName;
    const bool isType = Editor.GetModule().FindItemByName(name, ClassKinds) ||
                        Editor.FindType(name, ClassKinds, moduleName);
    return isType ? name : std::wstring();
}

// Of the object whose member a name is below "with"
TObjectTypes::TOwner TObjectTypes::OwnerInWith(const TClassItem& owner, const std::wstring& member) {
    TOwner found;
    if (!Body) return found;
    auto& around = Body->Around();
    for (auto statement = around.rbegin(); statement != around.rend(); ++statement) {
        if (!statement->Is(L"with") || statement->Part != TStatementReader::spBranch) continue;
        const auto objects = ObjectsOfWith(Body->HeadOf(*statement));
        for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
            auto typeName = TypeOf(*object);
            if (typeName.empty()) typeName = Detector.GetExpressionType(WithoutBrackets(*object));
            auto* type = dynamic_cast<TClassItem*>(FindNamedType(Editor.GetModule(), typeName, ClassKinds));
            if (!type) found.MayBeOther = true;
            if (!Descends(type, owner) && !FindMember(type, member)) continue;   // the owner's has its new name
            found.TypeName = typeName;
            return found;
        }
    }
    return found;
}

// Surely: what may be an alias, a pointer or a type parameter is none.
static bool IsOther(const std::wstring& typeName, const TClassItem& type, const std::wstring& member, bool inClass,
                    const TLines& declaredHere) {
    auto& names = type.GetLanguage().Validator();
    const auto name = names.RemoveGenericSuffix(typeName);
    if (IsWeakTypeGuess(name) || !names.IsValidDottedName(name)) return false;
    const auto* other = dynamic_cast<const TClassItem*>(FindNamedType(*type.GetModule(), typeName, ClassKinds));
    if (!other) return !IsUsed(declaredHere, names.UnqualifiedName(name));
    return !Descends(other, type) && (inClass || !FindMember(other, member));
}

namespace {
// The tokens above one. Before "Count" they are "FList" and "."; in "TList(Each).Count" and "(Each as TList).Count" they
// are "TList" and ".".
struct TTokensAbove {
    std::wstring Before, Object, Last;
    void Add(std::wstring_view token) {
        Before = std::exchange(Object, std::exchange(Last, std::wstring(token)));
        if (token == L"(") Open.emplace_back(Before, Object);
        if (token != L")" || Open.empty()) return;
        if (SameText(Before, L"as"))
            Last = std::exchange(Object, {});
        else
            std::tie(Object, Last) = Open.back();
        Open.pop_back();
    }

private:
    std::vector<std::pair<std::wstring, std::wstring>> Open;   // brackets: the two tokens above each
};
}

void SpareOtherObjects(const TOrvelEditor& editor, const TClassItem& type, const std::wstring& member, bool inClass,
                       TRename& rename) {
    std::optional<TObjectTypes> types;   // in the routine of the last use
    const auto declaredHere = NamesDeclaredIn(editor.Lines(), 0, editor.LineCount());
    TCodeReader reader(editor.Lines(), lanPascal, {}, {tkComment, tkDirective});
    for (TTokensAbove above; reader.Next() != tkEnd; above.Add(reader.Token())) {
        if (!reader.IsWord(member)) continue;
        const auto pos = reader.Start();
        auto* routine = dynamic_cast<TProcItem*>(FindChildItemAt(editor.GetModule(), pos.Line, pos.Column));
        if (!routine) continue;
        if (!types || &types->Routine != routine) types.emplace(editor, *routine);
        types->MoveTo(pos);
        TObjectTypes::TOwner owner;
        if (above.Last != L".")
            owner = types->OwnerInWith(type, member);
        else if (above.Before != L".")
            owner.TypeName = types->TypeOf(above.Object);
        if (IsOther(owner.TypeName, type, member, inClass, declaredHere) &&
            !IsTypeParameter(owner.TypeName, routine->DeclOrSelf()))
            rename.Others.insert(pos);
        else if (owner.MayBeOther)
            rename.Doubts.insert(pos);
    }
}
