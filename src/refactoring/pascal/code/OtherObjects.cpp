#include "refactoring/pascal/code/OtherObjects.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/pascal/code/Statements.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"
#include <tuple>

static const TClassItem* AncestorOf(const TClassItem& type) {   // in its module
    auto* ancestor = dynamic_cast<const TClassItem*>(type.GetModule()->FindItemByName(type.Ancestor, type.Kind));
    return ancestor == &type ? nullptr : ancestor;
}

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

// Of a variable, a parameter, a member or a class itself; empty: nobody knows.
static std::wstring TypeOf(const std::wstring& name, const TOrvelEditor& editor, TProcItem& routine) {
    const auto* type = routine.DeclOrSelf().GetOwnerClass();
    const TPascalParamDetector detector(editor, routine, type);
    if (detector.IsKnownName(name)) return detector.GetExpressionType(name);
    if (auto* member = dynamic_cast<TMemberItem*>(FindMember(type, name))) return member->GetDataName();
    std::wstring moduleName;
    const bool isType = editor.GetModule().FindItemByName(name, ClassKinds) ||
                        editor.FindType(name, ClassKinds, moduleName);
    return isType ? name : std::wstring();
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

// Of the object whose member a name is below "with"; empty: none is known to have one.
static std::wstring TypeInWith(const TClassItem& owner, const std::wstring& member, const TOrvelEditor& editor,
                               TProcItem& routine, TTextPos pos) {
    const TTextPos begin{routine.BeginLineValue, routine.BeginPos - 1};
    if (routine.BeginPos < 1 || pos < begin) return {};
    const auto statements = StatementsAround(editor.Lines(), begin, pos);
    for (auto statement = statements.rbegin(); statement != statements.rend(); ++statement) {
        if (!statement->Is(L"with") || statement->Part != TStatementReader::spBranch) continue;
        const TPascalParamDetector detector(editor, routine, routine.DeclOrSelf().GetOwnerClass());
        const auto objects = ObjectsOfWith(editor, statement->Start);
        for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
            const auto typeName = detector.GetExpressionType(*object);
            auto* type = dynamic_cast<TClassItem*>(editor.GetModule().FindItemByName(typeName, ClassKinds));
            if (Descends(type, owner) || FindMember(type, member)) return typeName;   // the owner's has its new name
        }
    }
    return {};
}

// Surely: what may be an alias, a pointer or a type parameter is none.
static bool IsOther(const std::wstring& typeName, const TClassItem& type, const std::wstring& member, bool inClass,
                    const TLines& declaredHere) {
    auto& module = *type.GetModule();
    const auto name = type.GetLanguage().Validator().RemoveGenericSuffix(typeName);
    if (IsWeakTypeGuess(name) || !type.GetLanguage().Validator().IsValidIdentifier(name)) return false;
    const auto* other = dynamic_cast<const TClassItem*>(module.FindItemByName(name, ClassKinds));
    if (!other) return !IsUsed(declaredHere, name);
    return !Descends(other, type) && (inClass || !FindMember(other, member));
}

namespace {
// The tokens above one: before "Count" they are "FList" and ".", and "TList" and "." in "TList(Each).Count" or "(Each as TList).Count".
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

std::vector<TTextPos> UsesOfOtherObjects(const TOrvelEditor& editor, const TClassItem& type, const std::wstring& member,
                                         bool inClass) {
    std::vector<TTextPos> uses;
    const auto declaredHere = NamesDeclaredIn(editor.Lines(), 0, editor.LineCount());
    TCodeReader reader(editor.Lines(), lanPascal, {}, {tkComment, tkDirective});
    for (TTokensAbove above; reader.Next() != tkEnd; above.Add(reader.Token())) {
        if (!reader.IsWord(member)) continue;
        const auto pos = reader.Start();
        auto* routine = dynamic_cast<TProcItem*>(FindChildItemAt(editor.GetModule(), pos.Line, pos.Column));
        if (!routine) continue;
        std::wstring typeName;
        if (above.Last != L".")
            typeName = TypeInWith(type, member, editor, *routine, pos);
        else if (above.Before != L".")
            typeName = TypeOf(above.Object, editor, *routine);
        if (IsOther(typeName, type, member, inClass, declaredHere) && !IsTypeParameter(typeName, *routine))
            uses.push_back(pos);
    }
    return uses;
}
