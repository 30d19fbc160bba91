#include "refactoring/pascal/code/OtherObjects.h"
#include "engine/pascal/code/InlineVariables.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/NamedTypes.h"
#include <set>
#include <tuple>

using TWords = std::set<std::wstring, TNoCase>;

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
    TObjectTypes(const TOrvelEditor& editor, TProcItem& routine, const TWords& namedAboveUses)
        : Routine(routine), Editor(editor), NamedAboveUses(namedAboveUses), Type(routine.DeclOrSelf().GetOwnerClass()),
          Detector(editor, routine, Type ? static_cast<const TCodeItem*>(Type) : &editor.GetModule()) {
        if (routine.BeginPos > 0) Body.emplace(editor.Lines(), TTextPos{routine.BeginLineValue, routine.BeginPos - 1});
    }
    TProcItem& Routine;

    void MoveTo(TTextPos);   // no place above the last one
    std::wstring TypeOfPath(const std::wstring& path);

    struct TOwner {
        std::wstring TypeName;     // empty: none is known to have the member
        bool MayBeOther = false;   // an object of a class that stands elsewhere
    };
    TOwner OwnerInWith(const std::wstring& member, const TClassItem* renamed = {});   // whose member has its new name

private:
    std::wstring TypeOf(const std::wstring& name);
    std::wstring TypeIn(const std::wstring& className, const std::wstring& name) const;
    TClassItem* ClassNamed(const std::wstring& typeName) const;
    bool IsStranger(const std::wstring& typeName) const;

    const TOrvelEditor& Editor;
    const TWords& NamedAboveUses;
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
    auto& declaration = Routine.DeclOrSelf();
    if (SameText(name, L"Result") && declaration.HasResult()) return declaration.GetDataName();
    if (auto* member = dynamic_cast<TMemberItem*>(FindMember(Type, name))) return KnownTypeOf(*member);
    std::wstring moduleName;
    const bool isType = Editor.GetModule().FindItemByName(name, ClassKinds) ||
                        Editor.FindType(name, ClassKinds, moduleName);
    return isType ? name : std::wstring();
}

TClassItem* TObjectTypes::ClassNamed(const std::wstring& typeName) const {   // of this module
    return dynamic_cast<TClassItem*>(FindNamedType(Editor.GetModule(), typeName, ClassKinds));
}

// Of a member; empty: the class stands elsewhere, or has none that is called so.
std::wstring TObjectTypes::TypeIn(const std::wstring& className, const std::wstring& name) const {
    auto* member = dynamic_cast<TMemberItem*>(FindMember(ClassNamed(className), name));
    return member ? KnownTypeOf(*member) : std::wstring();
}

// A type that can't know the classes here, so that nothing of its objects is one of them.
bool TObjectTypes::IsStranger(const std::wstring& typeName) const {
    auto& names = Editor.Language().Validator();
    const bool isSimple = DataTypeOfName(lanPascal, typeName) != dtUserDefined;   // or an OleVariant
    return isSimple || StartsText(L"System.", typeName) ||
           NamedAboveUses.contains(names.UnqualifiedName(names.RemoveGenericSuffix(typeName)));
}

// Of "Box.List"; empty: nobody knows. What belongs to a stranger counts as the stranger itself.
std::wstring TObjectTypes::TypeOfPath(const std::wstring& path) {
    const auto names = SplitDelimited(path, L'.');
    if (names.empty()) return {};   // somebody is still typing
    const bool isSelf = Type && names.size() > 1 && SameText(names[0], L"Self");
    auto typeName = isSelf ? Type->Name : TypeIn(OwnerInWith(names[0]).TypeName, names[0]);
    if (typeName.empty()) typeName = TypeOf(names[0]);
    if (names.size() == 1) return typeName;
    size_t known = 1;
    for (; known < names.size() && ClassNamed(typeName); known++)
        typeName = TypeIn(typeName, names[known]);
    const bool isElement = known < names.size() && typeName.ends_with(L'>');   // perhaps a TBox of a TList<TBox>
    return ClassNamed(typeName) || (IsStranger(typeName) && !isElement) ? typeName : std::wstring();
}

// Of the object whose member a name is below "with"
TObjectTypes::TOwner TObjectTypes::OwnerInWith(const std::wstring& member, const TClassItem* renamed) {
    TOwner found;
    if (!Body) return found;
    auto& around = Body->Around();
    for (auto statement = around.rbegin(); statement != around.rend(); ++statement) {
        if (!statement->Is(L"with") || statement->Part != TStatementReader::spBranch) continue;
        const auto objects = ObjectsOfWith(Body->HeadOf(*statement));
        for (auto object = objects.rbegin(); object != objects.rend(); ++object) {
            auto typeName = TypeOf(*object);
            if (typeName.empty()) typeName = Detector.GetExpressionType(WithoutBrackets(*object));
            auto* type = ClassNamed(typeName);
            if (!type) found.MayBeOther = true;
            const bool hasNewName = renamed && Descends(type, *renamed);
            if (!hasNewName && !FindMember(type, member)) continue;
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
// The tokens above one, where a path of names counts as one. Before "Count" they are "Box.List" and "."; in
// "TList(Each).Count" and "(Each as TList).Count" they are "TList" and ".", in "Lists[0].Count" "Lists.[]" and ".".
struct TTokensAbove {
    std::wstring Before, Object, Last;
    void Add(std::wstring_view token) {
        const bool opens = token == L"(" || token == L"[";
        const bool closes = token == L")" || token == L"]";
        if (Last == L"." && !opens && !closes) {
            Last = Object + L"." + std::wstring(token);
            Object = std::exchange(Before, {});
            return;
        }
        Before = std::exchange(Object, std::exchange(Last, std::wstring(token)));
        if (opens) Open.emplace_back(Before, Object);
        if (!closes || Open.empty()) return;
        if (token == L")" && SameText(Before, L"as"))
            Last = std::exchange(Object, {});
        else
            std::tie(Object, Last) = Open.back();
        if (token == L"]") Last += L".[]";
        Open.pop_back();
    }

private:
    std::vector<std::pair<std::wstring, std::wstring>> Open;   // brackets: the two tokens above each
};
}

// Two units can use each other only in their implementations: no type that is named above the second "uses" knows this
// unit. Chrome has no such order.
static int LineOfSecondUses(const TOrvelEditor& editor) {
    if (!editor.IsDelphi()) return 0;
    const auto* uses = editor.GetModule().ModuleType == mtUnit ? editor.FindUsesClause(false) : nullptr;
    return uses ? uses->LineNr : editor.LineCount();
}

void SpareOtherObjects(const TOrvelEditor& editor, const TClassItem& type, const std::wstring& member, bool inClass,
                       TRename& rename) {
    const int lineOfUses = LineOfSecondUses(editor);
    TWords namedAboveUses;
    std::optional<TObjectTypes> types;   // in the routine of the last use
    const auto declaredHere = NamesDeclaredIn(editor.Lines(), 0, editor.LineCount());
    TCodeReader reader(editor.Lines(), lanPascal, {}, {tkComment, tkDirective});
    for (TTokensAbove above; reader.Next() != tkEnd; above.Add(reader.Token())) {
        const auto pos = reader.Start();
        if (pos.Line < lineOfUses && reader->TokenKind == tkWord) namedAboveUses.emplace(reader.Token());
        if (!reader.IsWord(member)) continue;
        auto* routine = dynamic_cast<TProcItem*>(FindChildItemAt(editor.GetModule(), pos.Line, pos.Column));
        if (!routine) continue;
        if (!types || &types->Routine != routine) types.emplace(editor, *routine, namedAboveUses);
        types->MoveTo(pos);
        TObjectTypes::TOwner owner;
        if (above.Last != L".")
            owner = types->OwnerInWith(member, &type);
        else
            owner.TypeName = types->TypeOfPath(above.Object);
        if (IsOther(owner.TypeName, type, member, inClass, declaredHere) &&
            !IsTypeParameter(owner.TypeName, routine->DeclOrSelf()))
            rename.Others.insert(pos);
        else if (owner.MayBeOther)
            rename.Doubts.insert(pos);
    }
}

static bool HasWith(const TLines& source, const TTextRange& body) {
    TCodeReader reader(source, lanPascal, body.Start, NoCode);
    while (reader.Next() != tkEnd && reader.Start() < body.End)
        if (reader.IsWord(L"with")) return true;
    return false;
}

static TWords NamesBehindDots(const TLines& source) {
    TWords names;
    TCodeReader reader(source, lanPascal, {}, NoCode);
    for (bool isMember = false; reader.Next() != tkEnd; isMember = reader.Is(L"."))
        if (isMember) names.emplace(reader.Token());
    return names;
}

void TOrvelEditor::SpareMembersInWith(const TProcItem& routine, TRename& rename) const {
    const TTextRange body{{routine.GetHeaderEndLine(), routine.HeaderEndPos}, {routine.GetEndLine(), routine.EndPos}};
    if (!HasWith(Lines(), body)) return;
    const auto members = NamesBehindDots(Lines());   // any other name is a variable's, whatever the object
    const TWords strangers;
    std::optional<TObjectTypes> types;   // in the routine of the last use, which may be a local one
    std::wstring hidden;                 // the new name, where an object has such a member
    TCodeReader reader(Lines(), lanPascal, body.Start, NoCode);
    for (bool isMember = false; reader.Next() != tkEnd && reader.Start() < body.End; isMember = reader.Is(L".")) {
        const int index = isMember || reader->TokenKind != tkWord ? -1 : rename.Names.IndexOf(reader.Token());
        if (index < 0) continue;
        const auto pos = reader.Start();
        auto* user = dynamic_cast<TProcItem*>(FindChildItemAt(GetModule(), pos.Line, pos.Column));
        if (!user) continue;
        if (!types || &types->Routine != user) types.emplace(*this, *user, strangers);
        types->MoveTo(pos);
        auto& [name, newName] = rename.Names[size_t(index)];
        const auto owner = types->OwnerInWith(name);
        if (!owner.TypeName.empty())
            rename.Others.insert(pos);
        else if (!types->OwnerInWith(newName).TypeName.empty())
            hidden = newName;
        else if (owner.MayBeOther && members.contains(name))
            rename.Doubts.insert(pos);
    }
    if (!hidden.empty())
        AskToGoOn(Format(L"Below \"with\" the name %s would mean a member of the object.\r\nUse it anyway?", hidden));
}
