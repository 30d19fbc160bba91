#include "engine/editor/EntityCommands.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/editor/TextCommands.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/Preferences.h"

// One attribute of several entities at once.

// From the last one upwards, so that each stands where the model says.
void TOrvelEditor::RewriteMemberDeclarations(TItemList items) {
    TEditBracket edit(*this);
    SortByPosition(items);
    for (auto item = items.rbegin(); item != items.rend(); ++item)
        if ((*item)->LineNr >= 0)
            RewriteDeclaration(**item);
        else if (auto* method = dynamic_cast<TMethodItem*>(*item))
            DeclareMethod(*method, Language().GetPrivateVisibility());
}

void TOrvelEditor::SetCallConvention(const TItemList& members, TCallConvention convention) {
    TItemList changed;
    for (auto* item : members) {
        auto* routine = dynamic_cast<TProcItem*>(item);
        if (!routine || routine->CallConvention == convention) continue;
        SetWordAfter(*routine, std::wstring(CallConventionToText(routine->CallConvention)), false);
        if (convention != ccDefault) SetWordAfter(*routine, std::wstring(CallConventionToText(convention)), true);
        routine->CallConvention = convention;
        changed.push_back(routine);
    }
    if (!changed.empty()) RewriteMemberDeclarations(changed);
}

void TOrvelEditor::SetHintDirectives(const TItemList& members, THintDirectives hints) {
    TItemList changed;
    for (auto* item : members) {
        if (item->HintDirectives == hints) continue;
        for (auto hint : {hdDeprecated, hdPlatform, hdLibrary, hdExperimental})
            if (item->HintDirectives.Has(hint) != hints.Has(hint))
                SetWordAfter(*item, std::wstring(HintDirectiveToText(hint)), hints.Has(hint));
        item->HintDirectives = hints;
        changed.push_back(item);
    }
    if (!changed.empty()) RewriteMemberDeclarations(changed);
}

// Fields

// A constant has a value and needs no type, a variable the other way round.
static void CompleteField(TFieldItem& field) {
    const auto& type = field.GetDataName();
    auto isOneOf = [&](std::initializer_list<const wchar_t*> names) {
        return std::any_of(names.begin(), names.end(), [&](auto* name) { return SameText(name, type); });
    };
    const auto& value = field.Initializer;
    if (field.FieldKind == fkConst && value.empty()) {
        field.Initializer = L"0";
        if (isOneOf({L"string", L"WideString", L"AnsiString"})) field.Initializer = L"''";
        if (isOneOf({L"Boolean"})) field.Initializer = L"False";
        if (type.starts_with(L'T') || (type.starts_with(L'I') && !isOneOf({L"Integer"}))) field.Initializer = L"nil";
    } else if (field.FieldKind != fkConst && type.empty()) {
        const bool isText = value.starts_with(L'\'') || value.starts_with(L'#');
        const bool isNumber = !value.empty() && value[0] >= L'0' && value[0] <= L'9';
        field.SetDataName(isText ? L"string" : L"Integer");
        if (SameText(value, L"True") || SameText(value, L"False")) field.SetDataName(L"Boolean");
        if (isNumber && value.find_first_of(L".eE") != value.npos) field.SetDataName(L"Double");
    }
}

void TOrvelEditor::SetFieldKind(const TItemList& members, TFieldKind kind) {
    TItemList fields;
    for (auto* item : members)
        if (auto* field = dynamic_cast<TFieldItem*>(item); field && field->FieldKind != kind) fields.push_back(field);
    if (fields.empty()) return;
    auto& type = OwnerOf(fields, L"Cannot change field in multiple classes at once");
    for (auto* item : fields)
        if (IsDelphi() && static_cast<TFieldItem*>(item)->FieldKind == fkConst)
            throw EZERavuvException(Format(L"%s has a value, which only constants can have here", item->Name));
    TEditBracket edit(*this);
    for (auto* item : fields) {
        auto& field = static_cast<TFieldItem&>(*item);
        field.FieldKind = kind;
        CompleteField(field);
        MoveMember(type, field);
        EditResult.SetCursor(std::max(field.LineNr - 3, 0), field.LineNr, -1);
    }
}

// Methods

void TOrvelEditor::SetDirectives(TProcItem& routine, TMethodDirectives directives) {
    static constexpr std::pair<TMethodDirective, const wchar_t*> words[] = {{pdDynamic, L"dynamic"},
                                                                            {pdInline, L"inline"},
                                                                            {pdMessage, L"message"},
                                                                            {pdOverload, L"overload"},
                                                                            {pdStatic, L"static"}};
    for (auto [directive, word] : words)
        if (directives.Has(directive) != routine.HasDirective(directive))
            SetWordAfter(routine, word, directives.Has(directive) && IsDelphi());
    routine.Directives = directives;
}

void TOrvelEditor::SetMethodDirectives(const TItemList& members, TMethodDirectives values, TMethodDirectives mask) {
    // What a descendant can replace is neither static nor inline.
    const bool isReplaceable(values * TMethodDirectives{pdVirtual, pdDynamic, pdOverride});
    if (isReplaceable) mask = mask + TMethodDirectives{pdStatic, pdInline};
    TItemList changed;
    for (auto* item : members) {
        auto* routine = dynamic_cast<TProcItem*>(item);
        if (!routine || routine->Directives * mask == values) continue;
        SetDirectives(*routine, routine->Directives - mask + values);
        changed.push_back(routine);
    }
    if (changed.empty()) return;
    TEditBracket edit(*this);
    for (auto* item : changed)
        if (auto* method = dynamic_cast<TMethodItem*>(item)) {
            EnsureAccessorBody(*method);
            if (mask.Has(pdClassMethod)) SyncImplementations(*method);
        }
    RewriteMemberDeclarations(changed);
}

void TOrvelEditor::EnsureAccessorBody(TMethodItem& method) {
    if (!method.RequiresBody())
        RemoveImplementation(method);
    else if (!method.ImplRef)
        InsertMethodBody(*method.GetOwnerClass(), method, GetNewMethodBody(method));
}

// One that the method doesn't need any more. Types that only other compilers know keep theirs.
void TOrvelEditor::RemoveImplementation(TMethodItem& method) {
    if (!method.ImplRef || !method.GetOwnerClass()->Classifier().MembersRequireBodies) return;
    auto& implementation = *method.ImplRef;
    method.ImplRef = nullptr;
    if (BodyHasCode(implementation)) {
        const TQuestion question{Format(L"Remove method %s implementation?", method.Name), {TAnswer::Yes, TAnswer::No}};
        if (Prompts().Ask(question) != TAnswer::Yes) {
            CommentOutItem(*this, implementation);
            return EditResult.SetCursor(implementation.LineNr, implementation.LineNr, -1);
        }
    }
    DeleteEntityLines(implementation);
}

// Types of members

static void TakeType(TCodeItem& item, const std::wstring& typeName) {
    auto take = [&](auto& routine) {
        if (!routine.HasResult() && !typeName.empty()) routine.MethodKind = mkFunction;
        if (routine.MethodKind == mkFunction && typeName.empty()) routine.MethodKind = mkProcedure;
        routine.SetDataName(typeName);
    };
    if (auto* routine = dynamic_cast<TProcItem*>(&item))
        take(*routine);
    else if (auto* delegate = dynamic_cast<TDelegateItem*>(&item))
        take(*delegate);
    else if (auto* member = dynamic_cast<TMemberItem*>(&item))
        member->SetDataName(typeName);
}

void TOrvelEditor::ChangeType(const TItemList& members, const std::wstring& typeName) {
    if (members.empty()) return;
    for (auto* item : members)
        if (typeName.empty() && TCodeItems{ckField, ckProperty, ckEvent}.Has(item->Kind))
            throw EZERavuvException(
                Format(L"Unable to assign void type to %s", std::wstring(KindCaption(item->Kind, lanPascal))));
    TEditBracket edit(*this);
    auto items = members;
    AddAccessMembers(items, false);
    FilterDesignerItems(items, dgWiredHandlers);
    struct TWriter {
        TPropertyItem* Property;
        TMethodItem* Method;
    };
    std::vector<TWriter> writers;
    for (auto* item : items)
        if (auto* property = dynamic_cast<TPropertyItem*>(item))
            if (auto* method = static_cast<TPropertyLinks&>(property->GetLinks()).Write.Method; Contains(items, method))
                writers.push_back({property, method});
    std::erase_if(items, [&](auto* item) {
        return std::any_of(writers.begin(), writers.end(), [=](auto& writer) { return writer.Method == item; });
    });
    auto follow = [](TMethodItem& method) {
        for (auto* body : method.Bodies())
            CopyDeclarationToImplementation(method, *body);
    };
    for (auto* item : items) {
        TakeType(*item, typeName);
        auto* method = dynamic_cast<TMethodItem*>(item);
        if (method) follow(*method);
    }
    for (auto& [property, method] : writers) {
        AssignWriterSignature(*property, *method);
        follow(*method);
        items.push_back(method);
    }
    for (auto* item : TItemList(items))
        if (auto* method = dynamic_cast<TMethodItem*>(item))
            for (auto* body : method->Bodies())
                AddOnce(items, body);
    RewriteMemberDeclarations(items);
    CompleteUsesForType(typeName, members[0]->GetOwnerClass() && members[0]->GetOwnerClass()->IsPublic());
}

// Where no module tells, the name has to.
bool TOrvelEditor::NamesInterface(const std::wstring& written) const {
    const auto isKnown = [&](TCodeItemKind kind) {
        return FindNamedType(GetModule(), written, kind) || !FindNamedTypeElsewhere(GetModule(), written, kind).empty();
    };
    if (isKnown(ckClass)) return false;
    if (isKnown(ckInterface)) return true;
    return GetPreferences().HasInterfacePrefix(Language().Validator().UnqualifiedName(written));
}

void TOrvelEditor::PartInterfaces(TClassItem& type) const {
    if (type.Kind != ckClass || !NamesInterface(type.Ancestor)) return;
    auto interfaces = type.GetInterfaceList();
    interfaces.insert(interfaces.begin(), std::exchange(type.Ancestor, {}));
    type.SetInterfaceList(interfaces);
}

void TOrvelEditor::ChangeAncestor(TClassItem& type, const std::wstring& name) {
    TEditBracket edit(*this);
    EnsureClassBlock(type);
    PartInterfaces(type);
    type.ChangeAncestor(name);
    RewriteDeclaration(type);
    EditResult.SetEntityLine(type.LineNr);
    CompleteUsesForItem(type, type.IsPublic());
}

// "const" without a constant doesn't compile.
void TOrvelEditor::CommentVoidSections(const TItemList& comments) {
    for (auto* item : comments) {
        auto* section = item->GetPrevSibling();
        while (section && section->Kind == ckField)
            section = Contains(comments, section) ? section->GetPrevSibling() : nullptr;
        auto* next = item->GetNextSibling();
        while (next && next->Kind == ckField && Contains(comments, next))
            next = next->GetNextSibling();
        const bool isVoid = section && section->Kind == ckCodeSection && (!next || next->Kind != ckField);
        const int line = isVoid ? section->LineNr : 0;
        if (isVoid && !TrimView(GetSourceLine(line)).starts_with(L"//"))
            ReplaceLines(line, 1, CommentedLines(*this, line, line + 1), rtKeep);
    }
}

void TOrvelEditor::CommentMembers(const TItemList& members) {
    TEditBracket edit(*this);
    auto items = members;
    std::erase_if(items, [](auto* item) { return ClassKinds.Has(item->Kind); });
    ValidateDeleteMembers(items);
    TItemList halves;
    for (auto* item : items) {
        AddOnce(halves, item);
        if (auto* routine = dynamic_cast<TProcItem*>(item)) {
            AddOnce(halves, routine->DeclRef);
            AddOnce(halves, routine->ImplRef);
        }
    }
    CheckOwnLines(halves);
    for (auto* item : halves)
        CommentOutItem(*this, *item);
    CommentVoidSections(halves);
    EditResult.MarkDeletion();
}
