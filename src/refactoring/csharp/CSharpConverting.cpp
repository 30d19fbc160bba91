#include "engine/csharp/LocalVariables.h"
#include "engine/editor/EntityLines.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "refactoring/csharp/Structs.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include "session/MainOptions.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/services/Preferences.h"

// Members that become members of another kind

static constexpr wchar_t InvalidConversion[] = L"Invalid conversion for this Classifier type";

static std::wstring Caption(TCodeItemKind kind) { return std::wstring(KindCaption(kind, lanCSharp)); }

static TCSharpPropertyLinks& LinksOf(TCodeItem& property) {
    return dynamic_cast<TCSharpPropertyLinks&>(static_cast<TPropertyItem&>(property).GetLinks());
}

TConversionKinds TCSharpModuleEditor::GetConversionKinds() const {
    constexpr TCodeItems kinds{ckField, ckMethod, ckProperty};
    return {kinds, kinds, true};
}

static void CheckMethodHasValue(const TCodeItem& member, const wchar_t* message) {
    auto& method = static_cast<const TMethodItem&>(member);
    if (method.MethodKind != mkMethod || method.GetDataName() == L"void") throw EZERavuvException(message);
}

static void CheckFitsIndexer(const TMethodItem& method) {
    const TParamList parameters(method.Parameters, lanCSharp);
    const bool handsBack = std::any_of(parameters.Items.begin(), parameters.Items.end(), [](auto& parameter) {
        return parameter.Modifier == pmRef || parameter.Modifier == pmOut;
    });
    if (handsBack || method.HasDirective(pdStatic))
        throw EZERavuvException(L"An indexer cannot be static, nor have ref or out parameters");
}

// T Read<T>() and int IList.Count
static void CheckNameFits(const TCodeItem& member, TCodeItemKind target) {
    auto& names = CSharp().Validator();
    const bool isGeneric = !names.SplitGenericName(names.UnqualifiedName(member.Name)).GenericPart.empty();
    if (isGeneric && target != ckMethod) throw EZERavuvException(L"Only methods can have type parameters");
    if (names.SplitQualifiedName(member.Name) && target == ckField)
        throw EZERavuvException(L"A field cannot implement a member of an interface");
}

// Only methods can share a name. One with parameters becomes an indexer, which has none of its own.
static void CheckNameIsFree(const TCodeItem& container, const TCodeItem& member, TCodeItemKind target) {
    auto* method = dynamic_cast<const TMethodItem*>(&member);
    if (method && target == ckProperty && !method->Parameters.empty()) return;
    for (auto& other : container.Children) {
        const bool areMethods = other->Kind == ckMethod && target == ckMethod;
        if (other.get() != &member && other->Name == member.Name && !areMethods)
            throw EZERavuvException(Format(L"\"%s\" already exists", member.Name));
    }
}

void TCSharpModuleEditor::CheckConversion(const TCodeItem& container, TCodeItem& member, TCodeItemKind target) const {
    RefuseBadFormat(member);
    if (dynamic_cast<TPropertyItem*>(member.Parent))
        throw EZERavuvException(L"Cannot convert property access methods. Use Convert property to Method or Breakup "
                                L"Property instead.");
    auto* field = dynamic_cast<TFieldItem*>(&member);
    auto* method = dynamic_cast<TMethodItem*>(&member);
    const bool isHandler = method && Designer->IsEventHandler(*method);
    if ((field && Designer->IsComponentField(*field)) ||
        (isHandler &&
         (MainOptions().DesignerRestrictions->Has(drDeleteMethod) || Designer->IsWiredEventHandler(*method))))
        throw EZERavuvException(L"Conversion of Components and (wired) Event Handlers not allowed\r\n"
                                L"Use Refactoring \"Copy To...\" instead");
    const auto kinds = GetConversionKinds();
    if (!kinds.FromKinds.Has(member.Kind) || !kinds.ToKinds.Has(target))
        throw EZERavuvException(
            Format(L"Unsupported member conversion. Cannot convert %s to %s", Caption(member.Kind), Caption(target)));
    if (field && field->FieldKind == fkConst) throw EZERavuvException(L"Constants cannot be converted");
    if (!Language().ClassifierOfItemKind(container.Kind).ChildKinds.Has(target))
        throw EZERavuvException(InvalidConversion);
    if (member.Kind == target) throw EAbort();
    CheckNameFits(member, target);
    if (member.Kind != ckField || target != ckProperty) CheckNameIsFree(container, member, target);
    if (method && target == ckField) CheckMethodHasValue(member, L"Only non-void methods can be converted to fields");
    if (method && target == ckProperty)
        CheckMethodHasValue(member, L"Only non-void methods can be converted to properties");
    if (method && target == ckProperty && !method->Parameters.empty()) CheckFitsIndexer(*method);
    if (member.Kind == ckProperty && target == ckMethod && LinksOf(member).Read.Kind == rwNone)
        throw EZERavuvException(L"Cannot convert property without read access method to method.");
    CheckOwnLines({&member});
}

// With all of a conditional that stands only around its attributes.
TLines TCSharpModuleEditor::PrologOf(const TCodeItem& item) const {
    int first = item.GetFirstLine();
    while (auto* cut = Conditionals().CutBy(first, item.LineNr)) {
        if (cut->First() >= first) break;
        first = Conditionals().CommentAbove(cut->First());
    }
    auto lines = CopyLines(first, item.LineNr);
    RemoveCodeIndent(lines, lanCSharp, Options.IndentWidth());
    return lines;
}

// The comments of a member that goes, for the one that takes its place: also those before its block and behind it.
TLines TCSharpModuleEditor::CommentsAround(const TCodeItem& item) const {
    auto lines = PrologOf(item);
    auto add = [&](const TCodeReader& reader) {
        if (reader->TokenKind != tkComment) return;
        for (auto& line : SplitLines(std::wstring(reader.Token())))
            lines.push_back(Trim(line));
    };
    if (const auto& block = item.BlockPos) {
        TCodeReader reader(Lines(), lanCSharp, {item.LineNr, 0});
        while (reader.Next() != tkEnd && reader.Start() < TTextPos{block->OpenLine, block->OpenColumn})
            add(reader);
    }
    const TTextPos end{item.GetEndLine(), std::max(item.EndPos, 0)};
    TCodeReader behind(Lines(), lanCSharp, end);
    while (behind.Next() != tkEnd && behind.Start().Line == end.Line)
        add(behind);
    return lines;
}

// What both kinds of members can have alike
static void TakeData(TMemberItem& target, TMemberItem& source) {
    target.DetachedOwner = source.Parent;
    target.Name = source.Name;
    target.SetDataName(source.GetDataName());
    target.HintDirectives = source.HintDirectives;
    auto modifiers = source.GetModifiers();
    target.FilterModifiers(modifiers);
    target.SetModifiers(modifiers);
}

void TCSharpModuleEditor::ReplaceMember(TCodeItem& former, const TCodeItem& added) {
    EditResult.SetCursor(added.GetFirstLine(), added.LineNr, -1);
    DeleteEntityLines(former);
    EditResult.MarkDeletion();
}

// return size;   size = value;   if (size != value) size = value;
static bool OnlyHandsOn(const TLines& code, const std::wstring& fieldName) {
    std::wstring text;
    TCodeReader reader(code, lanCSharp);
    while (reader.Next() != tkEnd)
        if (!reader.IsWord(L"this") && !reader->IsAny(L".(){}")) text.append(reader.Token()) += L' ';
    const auto change = fieldName + L" = value ; ";
    return text == L"return " + fieldName + L" ; " || text == change ||
           text == L"if " + fieldName + L" != value " + change;
}

// The names in "return size;" and "size = value;"
static TLines NamesHandedOn(const TLines& code) {
    TLines names, last(3);   // the tokens before the current one
    TCodeReader reader(code, lanCSharp, {}, {tkComment, tkDirective});
    while (reader.Next() != tkEnd) {
        if (reader.IsWord(L"this") || reader.Is(L".")) continue;
        if (reader.Is(L";") && last[1] == L"return") names.push_back(last[2]);
        if (reader.Is(L";") && last[1] == L"=" && last[2] == L"value") names.push_back(last[0]);
        last.erase(last.begin());
        last.emplace_back(reader.Token());
    }
    return names;
}

// The field that its accessors name, whatever the user's options call one.
TFieldItem* TCSharpModuleEditor::FieldBehind(const TPropertyItem& property) const {
    if (property.IsIndexer()) return nullptr;
    for (auto& accessor : property.Children) {
        if (!accessor->BlockPos) continue;
        for (auto& name : NamesHandedOn(BlockBody(*accessor))) {
            auto* field = dynamic_cast<TFieldItem*>(property.Parent->FindChild(name, ckField));
            if (field && field->FieldKind != fkConst && field->GetDataName() == property.GetDataName()) return field;
        }
    }
    return nullptr;
}

// A field has a value and no code.
void TCSharpModuleEditor::AskToDropCode(TMemberItem& member, const TFieldItem* field) const {
    bool hasCode = member.BlockPos && HoldsSomething(member);
    if (member.Kind == ckProperty)
        hasCode = std::any_of(member.Children.begin(), member.Children.end(), [&](auto& accessor) {
            return accessor->BlockPos && HoldsSomething(*accessor) &&
                   !(field && OnlyHandsOn(BlockBody(*accessor), field->Name));
        });
    if (hasCode)
        AskToGoOn(
            Format(L"Remove %s %s implementation?", member.Kind == ckProperty ? L"property" : L"method", member.Name));
}

void TCSharpModuleEditor::ConvertToField(TClassItem& container, TMemberItem& member) {
    auto* property = dynamic_cast<TPropertyItem*>(&member);
    auto* known = property ? FieldBehind(*property) : nullptr;
    if (known) RefuseBadFormat(*known);
    TFieldItem field;
    TakeData(field, member);
    AskToDropCode(member, known);
    if (!known) return ReplaceMember(member, InsertField(container, field, CommentsAround(member)));

    const auto oldName = known->Name;
    if (!known->HasProlog() && member.HasProlog()) {
        auto prolog = PrologOf(member);
        IndentCode(prolog, lanCSharp, EntityIndent(*known));
        ReplaceProlog(*known, prolog);
    }
    DeleteEntityLines(member);
    field.Initializer = known->Initializer;
    field.Directives = field.Directives + known->Directives;
    WriteChange(*known, field);
    RenamePropagate(*known, oldName, known->Name, true);
    EditResult.SetCursor(known->GetFirstLine(), known->LineNr, -1);
    Select(*known);
    EditResult.MarkDeletion();
}

void TCSharpModuleEditor::ConvertToMethod(TClassItem& container, TMemberItem& member) {
    const auto prolog = CommentsAround(member);
    TMethodItem method;
    TakeData(method, member);
    method.MethodKind = mkMethod;
    auto* property = dynamic_cast<TPropertyItem*>(&member);
    if (!property) {
        auto value = static_cast<TFieldItem&>(member).Initializer;
        if (value.starts_with(L'{'))
            value = L"new " + member.GetDataName() + L" " + value;   // only fields can do without
        const auto body = value.empty() ? MethodBody(method) : SplitLines(L"return " + value + L";");
        return ReplaceMember(member, InsertMethod(container, method, prolog, body));
    }

    auto& links = LinksOf(member);
    if (property->IsIndexer()) method.Name = container.UniqueChildName(L"NewMethod");
    method.Parameters = property->ArrayStr;
    const auto* getter = links.Read.Method;
    auto body = getter && getter->BlockPos ? BlockBody(*getter) : MethodBody(method);
    const auto* setter = links.Write.Method;
    if (setter && setter->BlockPos && HoldsSomething(*setter))
        AskToGoOn(Format(L"Remove set accessor of property %s?", member.Name));
    TItemList leaving{links.StateField};
    if (setter) leaving.push_back(links.Write.Method);
    auto* field = links.StateField && !IsUsedOutside(*links.StateField, leaving) ? links.StateField : nullptr;
    const auto answer = field ? Prompts().Ask({L"Delete property state field?", {TAnswer::Yes, TAnswer::No}})
                              : TAnswer::No;
    if (answer == TAnswer::Cancel) throw EAbort();
    auto& added = InsertMethod(container, method, prolog, body);
    if (answer == TAnswer::Yes) DeleteEntityLines(*field);
    ReplaceMember(member, added);
}

void TCSharpModuleEditor::ConvertToProperty(TClassItem& container, TMethodItem& method) {
    TPropertyItem property;
    TakeData(property, method);
    if (!method.Parameters.empty()) {
        property.SetDirective(prArray, true);
        property.ArrayStr = method.Parameters;
        property.Name = L"this";
    }
    auto& links = property.GetLinksAs<TCSharpCodeLinks>();
    links.Read.Kind = rwMethod;
    if (method.BlockPos) links.Getter = BlockBody(method);
    ReplaceMember(method, InsertProperty(container, property, CommentsAround(method)));
}

void TCSharpModuleEditor::ConvertMember(TClassItem& container, TCodeItem& member, TCodeItemKind target) {
    TEditBracket edit(*this);
    CheckConversion(container, member, target);
    PrepareContainer(container);
    const TMarked replaced(Replaced, member);
    if (target == ckField) return ConvertToField(container, static_cast<TMemberItem&>(member));
    if (target == ckMethod) return ConvertToMethod(container, static_cast<TMemberItem&>(member));
    if (auto* method = dynamic_cast<TMethodItem*>(&member)) return ConvertToProperty(container, *method);
    CheckDeclaredAlone(member);
    const auto options = AskFieldToPropertyOptions(container.ClassKind());
    if (!options) throw EAbort();
    EncapsulateField(container, static_cast<TFieldItem&>(member), *options);
}

// Of the field's comments only what documents it: attributes belong to the field.
static TLines CommentsOf(TLines prolog) {
    std::erase_if(prolog, [](auto& line) { return !Trim(line).starts_with(L"//"); });
    return prolog;
}

// int width, height;
void TCSharpModuleEditor::CheckDeclaredAlone(const TCodeItem& field) const {
    TCSharpEditInfo info;
    if (!ExtractCSharpEditInfo(info, field, JoinLines(Lines())))
        throw EZERavuvException(Format(L"%s shares its declaration with other fields", field.Name));
}

// Where the property can't take its place: it may have no setter, it can't be passed by reference, it gives copies of
// structs (Bounds.Inflate(2, 2)), and constructors of structs can't use it before all fields are set.
void TCSharpModuleEditor::UseFieldItself(const TCodeItem& container, const TFieldItem& field,
                                         const std::wstring& propertyName, bool hasSetter) {
    const TCSharpStructs structs(*this);
    const TCSharpUses uses(Lines(), BlockRange(container).Start);
    const auto owner = field.FieldKind == fkStatic ? container.Name : L"this";
    const bool isNamedLikeType = Language().Validator().UnqualifiedName(field.GetDataName()) == propertyName;
    for (auto use = uses.All.rbegin(); use != uses.All.rend(); ++use) {   // from the last one, as those behind it move
        if (use->Name != propertyName) continue;
        auto* method = dynamic_cast<TMethodItem*>(FindChildItemAt(GetModule(), use->Pos.Line, use->Pos.Column));
        const bool isInBody = method && method->BlockPos && use->Pos >= BlockRange(*method).Start;
        if (!isInBody || method->GetOwnerClass() != &container) continue;
        const bool isOfType = isNamedLikeType && !use->IsOfThis && use->Kind != TCSharpUse::Changes;   // Color.Red
        const bool buildsStruct = container.Kind == ckRecord && method->MethodKind == mkConstructor && !isOfType;
        const bool isPossible = use->Kind == TCSharpUse::Changes ? hasSetter && !use->IsByReference
                                                                 : !structs.Changes(*use, field.GetDataName());
        if (isPossible && !buildsStruct) continue;
        const auto locals = use->IsOfThis ? TLines() : CSharpNamesAt(Lines(), *method, use->Pos);
        auto isLocal = [&](auto& name) { return std::ranges::find(locals, name) != locals.end(); };
        if (isLocal(propertyName)) continue;
        const TTextPos end{use->Pos.Line, use->Pos.Column + int(propertyName.size())};
        ReplaceTextRange({use->Pos, end}, isLocal(field.Name) ? owner + L"." + field.Name : field.Name);
    }
}

void TCSharpModuleEditor::EncapsulateField(TCodeItem& container, TFieldItem& field,
                                           const TFieldToPropertyOptions& options) {
    auto& preferences = GetPreferences();
    const auto oldName = field.Name;
    const auto propertyName = preferences.StripStateFieldPrefix(oldName);
    const auto fieldName = LengthOfFieldMark(oldName) ? oldName : preferences.StateFieldName(propertyName);

    TPropertyItem property;
    TakeData(property, field);
    property.Visibility = options.PropertyVisibility;

    TFieldItem wanted;
    wanted.DetachedOwner = &container;
    wanted.AssignData(field);
    if (fieldName != oldName) wanted.Name = container.UniqueChildName(fieldName);
    wanted.Visibility = options.FieldVisibility;
    WriteChange(field, wanted);
    const bool hasSetter = options.WriteAccess != rwNone && !field.Directives.Has(foReadOnly);
    const bool keepsName = propertyName == oldName;   // what uses the field uses the property then
    if (field.Name != oldName && (options.RippleRenameField || !keepsName))
        RenameInItem(container, {{oldName, field.Name}});
    else if (field.Name != oldName)
        UseFieldItself(container, field, oldName, hasSetter);
    EditResult.AddEntityLine(field.LineNr);

    property.Name = container.UniqueChildName(propertyName);
    auto& links = property.GetLinksAs<TCSharpCodeLinks>();
    links.Read.Kind = rwMethod;
    links.Getter = {Format(L"return %s;", field.Name)};
    if (hasSetter) {
        links.Write.Kind = rwMethod;
        links.Setter = {Format(L"%s = value;", field.Name)};
    }
    auto& added = InsertProperty(container, property, CommentsOf(PrologOf(field)));
    EditResult.SetCursor(added.LineNr, added.LineNr, -1);
}

void TCSharpModuleEditor::EncapsulateFields(TClassItem& container, TItemList fields) {
    if (!container.Classifier().ChildKinds.Has(ckProperty)) throw EZERavuvException(InvalidConversion);
    std::erase_if(fields, [&](auto* item) {
        auto& field = static_cast<TFieldItem&>(*item);
        return field.FieldKind == fkConst || Designer->IsComponentField(field);
    });
    if (fields.empty())
        throw EZERavuvException(L"No fields left to convert.\r\nComponents and consts cannot be converted");
    for (auto* field : fields)
        CheckDeclaredAlone(*field);
    const auto options = AskFieldToPropertyOptions(container.ClassKind());
    if (!options) throw EAbort();
    PrepareContainer(container);
    for (auto* field : fields) {
        const TMarked replaced(Replaced, *field);
        EncapsulateField(container, static_cast<TFieldItem&>(*field), *options);
    }
}

// Whatever can't be converted is told before the first change, so that an error never leaves half of one behind.
void TCSharpModuleEditor::ConvertMembers(TCodeItem& container, const TItemList& members, TCodeItemKind target) {
    auto* type = dynamic_cast<TClassItem*>(&container);
    if (!type) throw EZERavuvException(InvalidConversion);
    TEditBracket edit(*this);
    TItemList fields, others;
    for (auto* member : members)
        (member->Kind == ckField && target == ckProperty ? fields : others).push_back(member);
    auto isRefused = [&](auto* member) {
        try {
            CheckConversion(container, *member, target);
            return false;
        } catch (const EAbort&) {
        } catch (const EZERavuvException& error) {
            Prompts().ShowError(error.Message());
        }
        return true;
    };
    std::erase_if(others, isRefused);
    if (!fields.empty()) EncapsulateFields(*type, fields);
    for (auto* member : others)
        ConvertMember(*type, *member, target);
}
