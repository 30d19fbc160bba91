#include "refactoring/pascal/code/OtherObjects.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/pascal/code/Statements.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"
#include "sourcemodel/services/NamedTypes.h"
#include <tuple>

// T in the methods of TList<T>
static bool IsTypeParameter(const std::wstring& name, TProcItem& routine) {
    auto& validator = routine.GetLanguage().Validator();
    for (const TCodeItem* item = &routine.DeclOrSelf(); item; item = item->Parent)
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

// with First, Second do
static TLines ObjectsOfWith(const TOrvelEditor& editor, TTextPos start) {
    TLines objects;
    TCodeReader reader(editor.Lines(), lanPascal, start, {tkComment, tkDirective});
    reader.Next();
    TTextPos from = reader.End();
    for (int depth = 0; reader.Next() != tkEnd;) {
        if (reader->IsAny(L"([")) depth++;
        if (reader->IsAny(L")]")) depth--;
        const bool ends = reader.IsWord(L"do");
        if (!ends && (depth > 0 || !reader.Is(L","))) continue;
        objects.push_back(Trim(editor.TextIn({from, reader.Start()})));
        from = reader.End();
        if (ends) break;
    }
    return objects;
}

namespace {
// Tells the types of objects in a routine. Nothing is read twice, as a name can stand there a thousand times.
class TObjectTypes {
public:
    TObjectTypes(const TOrvelEditor& editor, TProcItem& routine)
        : Routine(routine), Editor(editor), Type(routine.DeclOrSelf().GetOwnerClass()), Detector(editor, routine, Type),
          Statements(editor.Lines(), {routine.BeginLineValue, std::max(routine.BeginPos - 1, 0)}),
          IsInBody(routine.BeginPos > 0 && Statements.Next()) {}
    TProcItem& Routine;

    std::wstring TypeOf(const std::wstring& name) const;
    std::wstring TypeInWith(const TClassItem& owner, const std::wstring& member,
                            TTextPos);   // no place above the last one

private:
    const TOrvelEditor& Editor;
    const TClassItem* Type;
    const TPascalParamDetector Detector;
    TStatementReader Statements;
    bool IsInBody;
};
}

// Of a variable, a parameter, a member or a class itself; empty: nobody knows.
std::wstring TObjectTypes::TypeOf(const std::wstring& name) const {
    if (Detector.IsKnownName(name)) return Detector.GetExpressionType(name);
    if (auto* member = dynamic_cast<TMemberItem*>(FindMember(Type, name))) return member->GetDataName();
    std::wstring moduleName;
    const bool isType = Editor.GetModule().FindItemByName(name, ClassKinds) ||
                        Editor.FindType(name, ClassKinds, moduleName);
    return isType ? name : std::wstring();
}

// Of the object whose member a name is below "with"; empty: none is known to have one.
std::wstring TObjectTypes::TypeInWith(const TClassItem& owner, const std::wstring& member, TTextPos pos) {
    while (IsInBody && Statements.Token().Start() < pos)
        IsInBody = Statements.Next();
    auto& around = Statements.Around();
    for (auto statement = around.rbegin(); statement != around.rend(); ++statement) {
        if (!statement->Is(L"with") || statement->Part != TStatementReader::spBranch) continue;
        const auto objects = ObjectsOfWith(Editor, statement->Start);
        for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
            const auto typeName = Detector.GetExpressionType(*object);
            auto* type = dynamic_cast<TClassItem*>(Editor.GetModule().FindItemByName(typeName, ClassKinds));
            if (Descends(type, owner) || FindMember(type, member)) return typeName;   // the owner's has its new name
        }
    }
    return {};
}

// Surely: what may be an alias, a pointer or a type parameter is none.
static bool IsOther(const std::wstring& typeName, const TClassItem& type, const std::wstring& member, bool inClass,
                    const TLines& declaredHere) {
    const auto name = type.GetLanguage().Validator().RemoveGenericSuffix(typeName);
    if (IsWeakTypeGuess(name) || !type.GetLanguage().Validator().IsValidIdentifier(name)) return false;
    const auto* other = dynamic_cast<const TClassItem*>(FindNamedType(*type.GetModule(), typeName, ClassKinds));
    if (!other) return !IsUsed(declaredHere, name);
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

std::set<TTextPos> UsesOfOtherObjects(const TOrvelEditor& editor, const TClassItem& type, const std::wstring& member,
                                      bool inClass) {
    std::set<TTextPos> uses;
    std::optional<TObjectTypes> types;   // in the routine of the last use
    const auto declaredHere = NamesDeclaredIn(editor.Lines(), 0, editor.LineCount());
    TCodeReader reader(editor.Lines(), lanPascal, {}, {tkComment, tkDirective});
    for (TTokensAbove above; reader.Next() != tkEnd; above.Add(reader.Token())) {
        if (!reader.IsWord(member)) continue;
        const auto pos = reader.Start();
        auto* routine = dynamic_cast<TProcItem*>(FindChildItemAt(editor.GetModule(), pos.Line, pos.Column));
        if (!routine) continue;
        if (!types || &types->Routine != routine) types.emplace(editor, *routine);
        std::wstring typeName;
        if (above.Last != L".")
            typeName = types->TypeInWith(type, member, pos);
        else if (above.Before != L".")
            typeName = types->TypeOf(above.Object);
        if (IsOther(typeName, type, member, inClass, declaredHere) && !IsTypeParameter(typeName, *routine))
            uses.insert(pos);
    }
    return uses;
}
