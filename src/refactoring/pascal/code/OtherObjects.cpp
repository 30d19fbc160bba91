#include "refactoring/pascal/code/OtherObjects.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"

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

// Of a variable, a parameter, a member or a class itself; empty: nobody knows.
static std::wstring TypeOf(const std::wstring& name, const TOrvelEditor& editor, TProcItem& routine) {
    const auto* type = routine.DeclOrSelf().GetOwnerClass();
    const TPascalParamDetector detector(editor, routine, type);
    if (detector.IsKnownName(name)) return detector.GetExpressionType(name);
    for (int level = 0; type && level < 100; level++, type = AncestorOf(*type))   // somebody may have written a circle
        if (auto* member = dynamic_cast<TMemberItem*>(TOrvelEditor::FindMember(*type, name)))
            return member->GetDataName();
    std::wstring moduleName;
    const bool isType = editor.GetModule().FindItemByName(name, ClassKinds) ||
                        editor.FindType(name, ClassKinds, moduleName);
    return isType ? name : std::wstring();
}

// Surely: what may be an alias, a pointer or a type parameter is none.
static bool IsOther(const std::wstring& typeName, const TClassItem& type, bool inClass, const TLines& declaredHere) {
    auto& module = *type.GetModule();
    const auto name = type.GetLanguage().Validator().RemoveGenericSuffix(typeName);
    if (IsWeakTypeGuess(name) || !type.GetLanguage().Validator().IsValidIdentifier(name)) return false;
    const auto* other = dynamic_cast<const TClassItem*>(module.FindItemByName(name, ClassKinds));
    if (!other) return !IsUsed(declaredHere, name);
    for (int level = 0; inClass && other && level < 100; level++, other = AncestorOf(*other))
        if (type.SameName(other->Name)) return false;
    return inClass;
}

std::vector<TTextPos> UsesOfOtherObjects(const TOrvelEditor& editor, const TClassItem& type, const std::wstring& member,
                                         bool inClass) {
    std::vector<TTextPos> uses;
    const auto declaredHere = NamesDeclaredIn(editor.Lines(), 0, editor.LineCount());
    TCodeReader reader(editor.Lines(), lanPascal, {}, {tkComment, tkDirective});
    std::wstring before, object, last;   // the three tokens above it
    while (reader.Next() != tkEnd) {
        const bool isUse = last == L"." && before != L"." && reader.IsWord(member);
        auto* routine = isUse ? dynamic_cast<TProcItem*>(
                                    FindChildItemAt(editor.GetModule(), reader.Start().Line, reader.Start().Column))
                              : nullptr;
        const auto typeName = routine ? TypeOf(object, editor, *routine) : std::wstring();
        if (IsOther(typeName, type, inClass, declaredHere) && !IsTypeParameter(typeName, *routine))
            uses.push_back(reader.Start());
        before = std::exchange(object, std::exchange(last, reader.Token()));
    }
    return uses;
}
