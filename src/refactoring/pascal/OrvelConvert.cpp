#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/EntityCopier.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/code/OtherObjects.h"
#include "refactoring/pascal/code/VariableUses.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/ParamLists.h"
#include "sourcemodel/services/PascalRecords.h"
#include "sourcemodel/services/Preferences.h"

// Members that become members of another kind.

static constexpr wchar_t WrongConversion[] = L"Invalid conversion for this Classifier type";
static constexpr TCodeItems Convertible{ckProcedure, ckField, ckMethod, ckProperty, ckEvent};

TConversionKinds TOrvelEditor::GetConversionKinds() const { return {Convertible, Convertible, true}; }

void TOrvelEditor::ConvertMembers(TCodeItem& container, const TItemList& members, TCodeItemKind target) {
    auto* type = dynamic_cast<TClassItem*>(&container);
    if (members.empty() || !type) return;
    const bool areFields = std::all_of(members.begin(), members.end(),
                                       [](auto* item) { return item->Kind == ckField; });
    if (areFields && target == ckProperty) return ConvertFieldsToProperties(*type, members);
    if (members.size() > 1) NotImplemented(L"Converting multiple members");
    ConvertMember(*type, *members[0], target);
}

static void CheckFieldName(const TCodeItem& field, const std::wstring& conversion) {   // A, B: Integer;
    if (!field.GetLanguage().Validator().IsValidIdentifier(field.Name))
        throw EZERavuvException(Format(L"Cannot convert %s.\r\nNormalize field name before converting", conversion));
}

// Types that only a field can describe
static void CheckField(const TFieldItem& field, TCodeItemKind target) {
    CheckFieldName(field, Format(L"field \"%s\" to %s", field.Name, target == ckMethod ? L"method" : L"property"));
    if (const auto hints = field.GetHintDirectives())
        throw EZERavuvException(Format(L"Cannot convert field \"%s\": it is marked \"%s\".", field.Name,
                                       HintDirectivesToText(hints, L", ")));
    TCodeReader type(SplitLines(field.GetDataName()), lanPascal, {}, {tkComment, tkDirective});
    while (type.Next() != tkEnd) {
        for (auto* part : {L"record", L"packed", L"function", L"procedure", L"array", L"set", L"file", L"class", L"(",
                           L"[", L"..", L"^"})
            if (SameText(type.Token(), part))
                throw EZERavuvException(Format(L"Cannot convert field \"%s\": its type has no name.", field.Name));
    }
}

void TOrvelEditor::CheckConversion(const TClassItem& type, const TCodeItem& member, TCodeItemKind target) const {
    auto* field = dynamic_cast<const TFieldItem*>(&member);
    auto* method = dynamic_cast<const TMethodItem*>(&member);
    const bool isHandler = method && (Designer->IsWiredEventHandler(*method) ||
                                      (HandlerGuard() == dgEventHandlers && Designer->IsEventHandler(*method)));
    if ((field && Designer->IsComponentField(*field)) || isHandler)
        throw EZERavuvException(L"Conversion of Components and (wired) Event Handlers not allowed\r\n"
                                L"Use Refactoring \"Copy To...\" instead");
    if (member.Kind == ckResClause) throw EZERavuvException(L"Method resolution clauses cannot be converted");
    if (!Convertible.Has(member.Kind) || !Convertible.Has(target))
        throw EZERavuvException(Format(L"Unsupported member conversion (code: %d)", int(member.Kind)));
    if (field && field->FieldKind == fkConst) throw EZERavuvException(L"Constants cannot be converted");
    if (field) CheckField(*field, target);
    auto* property = dynamic_cast<const TPropertyItem*>(&member);
    if (property && property->GetDataName().empty())
        throw EZERavuvException(
            Format(L"Cannot convert property \"%s\": an ancestor declares its type.", property->Name));
    if (target != ckProcedure && !type.Classifier().ChildKinds.Has(target)) throw EZERavuvException(WrongConversion);
    if (method && target != ckProcedure && !(method->HasResult() && !method->GetDataName().empty()))
        throw EZERavuvException(target == ckField ? L"Only function type methods can be converted to fields"
                                                  : L"Only function type methods can be converted to properties");
}

void TOrvelEditor::ConvertMember(TClassItem& type, TCodeItem& member, TCodeItemKind target) {
    CheckConversion(type, member, target);
    auto* routine = dynamic_cast<TProcData*>(&member);
    if (member.Kind == target && !(routine && routine->IsNestedProc())) throw EAbort();
    CheckNotBadFormat(member);   // a part of it would be lost
    if (member.Kind != ckProcedure && member.LineNr < 0) RaiseBadFormat(&member);
    TEditBracket edit(*this);
    if (target == ckProcedure || member.Kind == ckProcedure) {
        const TEntityCopy copy{member.Kind == ckProcedure ? copyModule : copyMembers, member.Parent, {&member}};
        auto& place = target == ckProcedure ? static_cast<TCodeItem&>(GetModule()) : type;
        PasteLines(*this, &place, &place, CopyToStrings(*this, copy));
        return DeleteMembers(*this, {&member});
    }
    if (auto* field = dynamic_cast<TFieldItem*>(&member))
        return target == ckMethod ? ConvertFieldToMethod(type, *field) : ConvertFieldsToProperties(type, {field});
    if (auto* method = dynamic_cast<TMethodItem*>(&member))
        return target == ckField ? ConvertMethodToField(type, *method) : ConvertMethodToProperty(type, *method);
    auto& property = static_cast<TPropertyItem&>(member);
    target == ckField ? ConvertPropertyToField(type, property) : ConvertPropertyToMethod(type, property);
}

static bool Confirms(const wchar_t* question) {
    return Prompts().Ask({question, {TAnswer::Yes, TAnswer::No}}) == TAnswer::Yes;
}

// Fields

void TOrvelEditor::ConvertFieldsToProperties(TClassItem& type, const TItemList& members) {
    if (!type.Classifier().ChildKinds.Has(ckProperty)) throw EZERavuvException(WrongConversion);
    auto fields = members;
    std::erase_if(fields, [&](auto* item) {
        auto& field = static_cast<TFieldItem&>(*item);
        return field.FieldKind == fkConst || Designer->IsComponentField(field);
    });
    if (fields.empty())
        throw EZERavuvException(L"No fields left to convert.\r\nComponents and consts cannot be converted");
    for (auto* field : fields)
        CheckField(static_cast<TFieldItem&>(*field), ckProperty);
    const auto options = AskFieldToPropertyOptions(type.ClassKind());
    if (!options) return;
    TEditBracket edit(*this);
    for (auto* field : fields)
        ConvertFieldToProperty(type, static_cast<TFieldItem&>(*field), *options);
}

// Box.Place.Offset(2, 3);
static bool ChangesByMethod(const TOrvelEditor& editor, TProcItem& routine, const TFieldItem& field) {
    const auto* type = routine.DeclOrSelf().GetOwnerClass();
    const bool isOfOther = !type || (type != field.Parent && TOrvelEditor::FindMember(*type, field.Name));
    const bool isMember = !isOfOther && !editor.DeclaresLocal(routine, field.Name);   // when it stands alone
    const TVariableUses uses(editor.TextIn({{routine.LineNr, 0}, {routine.GetEndLine() + 1, 0}}), editor.Language());
    return std::ranges::any_of(uses.Calls, [&](auto& call) {
        const auto names = SplitDelimited(call.Object, L'.');
        const auto place = std::ranges::find_if(names, [&](auto& name) { return SameText(name, field.Name); });
        return call.IsStatement && place != names.end() && (isMember || place != names.begin());
    });
}

// What a function gives is a copy of a record, and nobody sees what a method does to that.
void TOrvelEditor::AskForCopies(const TFieldItem& field, const TFieldToPropertyOptions& options) const {
    const bool givesCopy = options.ReadAccess == rwMethod || !IsDelphi();   // which takes the field itself otherwise
    if (!givesCopy || !IsPascalRecord(GetModule(), field.GetDataName())) return;
    const auto& items = GetModule().Children;
    const auto changing = std::ranges::find_if(items, [&](auto& item) {
        auto* routine = dynamic_cast<TProcItem*>(item.get());
        if (!routine || routine->BeginPos < 1) return false;
        const bool isRenamed = options.RippleRenameField && routine->DeclOrSelf().Parent == field.Parent;
        return !isRenamed && ChangesByMethod(*this, *routine, field);
    });
    if (changing != items.end())
        AskToGoOn(Format(L"%s calls a method of %s, which would change a copy only.\r\nConvert it anyway?",
                         (*changing)->Name, field.Name));
}

void TOrvelEditor::ConvertFieldToProperty(TClassItem& type, TFieldItem& field, const TFieldToPropertyOptions& options) {
    auto& preferences = GetPreferences();
    const std::wstring oldName = field.Name;
    const auto stripped = preferences.StripStateFieldPrefix(oldName);
    const bool hasPrefix = stripped != oldName && IsFreeWord(stripped);   // unlike FType
    const auto fieldName = hasPrefix ? oldName : preferences.StateFieldName(oldName);
    const auto newName = hasPrefix ? stripped : fieldName;
    field.CheckNameClash(oldName, newName);
    if (fieldName != oldName) AskForCopies(field, options);
    auto& property = type.Add<TPropertyItem>();
    property.SetDataName(field.GetDataName());
    property.Name = hasPrefix ? stripped : oldName;
    property.Visibility = Adjusted(type, options.PropertyVisibility);
    property.SetStatic(field.FieldKind == fkStatic);
    auto& links = property.GetLinksAs<TPascalPropertyEditLinks>();
    links.Read.Kind = options.ReadAccess;
    links.Write.Kind = options.WriteAccess;
    links.HasStateField = true;
    links.ReadVisibility = links.WriteVisibility = Preferred(type, preferences.AccessVisibility());
    links.SetterValueIsConst = preferences.PropConstWriteParam;
    links.SetterValueName = preferences.SetterParam();
    links.GetterSnippet = L"Read Code";
    links.SetterSnippet = L"Write Code";
    NameAccessors(property);

    const auto visibility = field.Visibility;
    field.Name = fieldName;
    field.Visibility = Adjusted(type, options.FieldVisibility);
    if (field.Visibility != visibility)
        MoveMember(type, field);
    else
        RewriteDeclaration(field);
    if (fieldName != oldName) RenameInSpecs(type, oldName, fieldName);   // no property can read another one
    if (options.RippleRenameField && fieldName != oldName) {
        const auto& ripple = GetRippleRenameOptions();
        TRename rename(oldName, fieldName, ripple.PlainText, ripple.IncludeProlog);
        SpareOtherObjects(*this, type, oldName, true, rename);
        RenameInMethodsOfClass(type, rename);
    }
    AddAccessors(type, property);
    WriteMember(type, property);
    EditResult.AddEntityLine(field.LineNr);
}

// Those above it, and below these what stands behind it
static TLines CommentsAround(const TOrvelEditor& editor, const TCodeItem& item) {
    auto comments = PrologLines(item, editor.Lines());
    for (auto& comment : CommentsBehind(item, editor.Lines()))
        for (auto& line : SplitLines(Spaces(editor.EntityIndent(item)) + comment))
            comments.push_back(line);
    return comments;
}

// Whoever takes the place of a member gets its comments, too.
static void AddComments(TOrvelEditor& editor, TCodeItem& item, const TLines& comments) {
    if (comments.empty()) return;
    auto prolog = PrologLines(item, editor.Lines());
    prolog.insert(prolog.end(), comments.begin(), comments.end());
    editor.ReplaceProlog(item, prolog);
}

void TOrvelEditor::ReplaceMember(TClassItem& type, TMemberItem& old, TMemberItem& member) {
    const auto prolog = CommentsAround(*this, old);
    const std::wstring name = old.Name;
    member.Name = name;
    old.Name = L"_m.a.g.i.c.deleted_";   // it must not be found any more
    DeleteEntityLines(old);
    WriteMember(type, member, prolog);
}

void TOrvelEditor::ConvertFieldToMethod(TClassItem& type, TFieldItem& field) {
    auto& method = type.Add<TMethodItem>();
    method.MethodKind = mkFunction;
    method.SetDataName(field.GetDataName());
    method.Visibility = field.Visibility;
    if (field.FieldKind != fkInstance) SetDirectives(method, {pdClassMethod, pdStatic});
    ReplaceMember(type, field, method);
    if (method.RequiresBody()) InsertMethodBody(type, method, GetNewMethodBody(method));
}

// Methods

void TOrvelEditor::ConvertMethodToField(TClassItem& type, TMethodItem& method) {
    auto& field = type.Add<TFieldItem>();
    field.SetDataName(method.GetDataName());
    field.FieldKind = method.IsClassMethod() ? fkStatic : fkInstance;
    field.Visibility = Adjusted(type, method.Visibility <= scProtected ? method.Visibility : scStrictPrivate);
    RemoveImplementation(method);
    ReplaceMember(type, method, field);
}

void TOrvelEditor::ConvertMethodToProperty(TClassItem& type, TMethodItem& method) {
    const auto& prefix = GetPreferences().ReadMethodPrefix;
    const std::wstring oldName = method.Name;
    const bool hasPrefix = !prefix.empty() && oldName.starts_with(prefix) &&
                           IsFreeWord(oldName.substr(prefix.size()));   // unlike GetType
    const auto getter = hasPrefix ? oldName : TPropertyItem().ReadMethodNameFor(oldName);
    const auto name = hasPrefix ? oldName.substr(prefix.size()) : oldName;
    method.TCodeItem::CheckNameClash(oldName, hasPrefix ? name : getter);
    for (auto& other : type.Children)
        if (other.get() != &method && SameText(other->Name, name))   // an overload
            throw EZERavuvException(Format(L"\"%s\" already exists", name));
    auto params = method.NewParamList();
    for (auto& param : params.Items)
        param.DefaultValue.clear();
    auto& property = type.Add<TPropertyItem>();
    property.Name = name;
    property.SetDataName(method.GetDataName());
    property.ArrayStr = params.GetDeclaration();
    property.SetDirective(prArray, !method.Parameters.empty());
    property.SetStatic(method.IsClassMethod());
    property.ReadSpec = getter;
    property.Visibility = Adjusted(
        type, method.Visibility == scPrivate || method.Visibility == scPublished ? method.Visibility : scPublic);
    TMethodItem accessor;
    accessor.AssignData(method);
    if (method.IsClassMethod() && IsDelphi() && method.GetBindingKind() == bkStatic)
        SetDirectives(accessor, method.Directives + TMethodDirectives{pdStatic});
    accessor.Name = getter;
    accessor.Visibility = Preferred(type, GetPreferences().AccessVisibility());
    TakeChanges(method, accessor, nullptr);
    if (!hasPrefix) SyncImplementations(method);
    WriteMember(type, property);
}

// Properties

// What only the property uses, but for the one that takes its place
static TItemList AccessMembersOf(TOrvelEditor& editor, TPropertyItem& property, const TCodeItem* successor) {
    TItemList members{&property};
    editor.AddAccessMembers(members, false);
    std::erase(members, successor);
    editor.SpareUsedMembers(members, {&property});
    members.erase(members.begin());
    return members;
}

// What it reads may be a function that stays, or an expression of Chrome: the field would have no value. Who is asked
// whether the function goes as well knows that.
static void AskToDropValue(TPropertyItem& property, const TFieldItem* state, const TItemList& leaving) {
    const bool isName = property.GetLanguage().Validator().IsValidDottedName(property.ReadSpec);
    const bool isAutomatic = SameText(property.ReadSpec, L"read");   // Chrome keeps the value itself
    const auto* getter = static_cast<TPropertyLinks&>(property.GetLinks()).Read.Item;
    const bool keepsValue = property.ReadSpec.empty() || isAutomatic || (isName && state);
    if (keepsValue || Contains(leaving, getter)) return;
    AskToGoOn(Format(L"%s reads \"%s\", which a field cannot. Continue anyway?", property.Name, property.ReadSpec));
}

// Of a member that the type inherits. What another module declares is known by its name alone.
static bool IsInheritedMethod(const TClassItem& type, const std::wstring& name) {
    const TClassItem* ancestor = &type;
    for (int level = 0; level < 100; level++) {   // somebody may have written a circle
        ancestor = AncestorOf(*ancestor);
        if (!ancestor) break;
        if (auto* member = TOrvelEditor::FindMember(*ancestor, name)) return member->Kind != ckField;
    }
    const auto& preferences = PreferencesOf(lanPascal);
    return name.starts_with(preferences.ReadMethodPrefix) || name.starts_with(preferences.WriteMethodPrefix);
}

// The field that holds the property's value, whatever its name; null: there is none.
static TFieldItem* FieldBehind(const TClassItem& type, TPropertyItem& property) {
    for (const auto& [name, automatic] :
         {std::pair(property.ReadSpec, L"read"), std::pair(property.WriteSpec, L"write")}) {
        if (!property.GetLanguage().Validator().IsValidDottedName(name) || SameText(name, automatic)) continue;
        auto* member = TOrvelEditor::FindMember(type, name);
        if (member ? member->Kind != ckField : IsInheritedMethod(type, name)) continue;
        if (!member)
            throw EZERavuvException(
                Format(L"Cannot convert property \"%s\" to field.\r\nIts value is kept in %s, which "
                       L"cannot get the property's name",
                       property.Name, name));
        CheckFieldName(*member, Format(L"property \"%s\" to field", property.Name));
        return static_cast<TFieldItem*>(member);
    }
    return static_cast<TPropertyLinks&>(property.GetLinks()).StateField;
}

void TOrvelEditor::ConvertPropertyToField(TClassItem& type, TPropertyItem& property) {
    static_cast<TPropertyLinks&>(property.GetLinks()).Update();
    auto* state = FieldBehind(type, property);
    const auto members = AccessMembersOf(*this, property, state);
    AskToDropValue(property, state, members);
    const bool deletes = !members.empty() && Confirms(L"Delete property's read/write access methods?");
    const std::wstring name = property.Name;
    const auto visibility = property.Visibility;
    if (state) {
        const auto comments = CommentsAround(*this, property);
        property.Name = L"_m.a.g.i.c.deleted_";
        property.ReadSpec = property.WriteSpec = L"";
        DeleteEntityLines(property);
        const std::wstring oldName = state->Name;
        state->Name = name;
        RewriteDeclaration(*state);
        AddComments(*this, *state, comments);
        EditResult.AddEntityLine(state->LineNr);
        if (deletes) DeleteMembers(*this, members);
        return RippleRenameField(*state, oldName, name);
    }
    auto& field = type.Add<TFieldItem>();
    field.SetDataName(property.GetDataName());
    field.FieldKind = property.IsStatic() ? fkStatic : fkInstance;
    field.Visibility = Adjusted(type, visibility <= scProtected ? visibility : scStrictPrivate);
    ReplaceMember(type, property, field);
    if (deletes) DeleteMembers(*this, members);
}

// "Result := FOwner.Size;" where the property reads that and it stays. Empty: the user has to say it.
static std::wstring ReadingBody(TPropertyItem& property, const TItemList& leaving) {
    const auto& read = static_cast<TPropertyLinks&>(property.GetLinks()).Read;
    const bool isAutomatic = SameText(property.ReadSpec, L"read");   // Chrome keeps the value itself
    if (property.ReadSpec.empty() || isAutomatic || Contains(leaving, read.Item) || property.HasDirective(prIndex))
        return {};
    const bool isArray = property.HasDirective(prArray);
    return Format(isArray ? L"Result := %s(%s);" : L"Result := %s;", property.ReadSpec,
                  ArgumentListOf(property.ArrayStr, lanPascal));
}

void TOrvelEditor::ConvertPropertyToMethod(TClassItem& type, TPropertyItem& property) {
    if (property.UsesAddRemove) throw EZERavuvException(L"Cannot convert multicast event to method");
    auto& links = static_cast<TPropertyLinks&>(property.GetLinks());
    links.Update();
    auto* getter = links.Read.Method;
    const auto members = AccessMembersOf(*this, property, getter);
    const bool deletes = !members.empty() && Confirms(L"Delete property's write access method/ and or state field?");
    if (!getter) {
        const auto body = ReadingBody(property, deletes ? members : TItemList());
        auto& method = type.Add<TMethodItem>();
        method.MethodKind = mkFunction;
        method.SetDataName(property.GetDataName());
        method.Parameters = property.ArrayStr;
        method.Visibility = property.Visibility;
        if (property.IsStatic()) SetDirectives(method, {pdClassMethod, pdStatic});
        ReplaceMember(type, property, method);
        if (method.RequiresBody()) InsertMethodBody(type, method, body.empty() ? GetNewMethodBody(method) : body);
    } else {
        const auto comments = CommentsAround(*this, property);
        TMethodItem changed;
        changed.AssignData(*getter);
        changed.Name = property.Name;
        changed.Visibility = property.Visibility;
        property.Name = L"_m.a.g.i.c.deleted_";
        property.ReadSpec = property.WriteSpec = L"";
        DeleteEntityLines(property);
        TakeChanges(*getter, changed, nullptr);
        AddComments(*this, *getter, comments);
        SyncImplementations(*getter);
    }
    if (deletes) DeleteMembers(*this, members);
}
