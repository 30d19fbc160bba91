#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/CopyBuffer.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/EntityCopier.h"
#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/CodeItemSort.h"

// Copying and cutting. Members go as text: a small unit with a class that holds them, which the parser can read when it is pasted.

static constexpr TCodeItems MemberKinds{ckField, ckMethod, ckProperty, ckEvent, ckResClause, ckVariantSection};

namespace {
class TPascalMemberCopier {
public:
    TPascalMemberCopier(const TOrvelEditor& editor, const TClassItem& type, std::wstring name)
        : Editor(editor), Type(type), Name(std::move(name)), Indent(editor.EntityIndent(type)) {}
    TLines Copy(TItemList members);

private:
    void AddLine(int indent, std::wstring_view text) { Lines.push_back(Spaces(indent) + std::wstring(text)); }
    void Add(const TCodeItem& item, const std::wstring& declaration, int indent, const TSharedConditions*);
    void AddSections(const TCodeItem& member);
    void AddImplementation(const TMethodImplItem&, const TSharedConditions&);

    const TOrvelEditor& Editor;
    const TClassItem& Type;
    const std::wstring Name;   // of the class in the text
    const int Indent;
    TVisibility Visibility = scDefault;
    TCodeSectionKind Section = cskVar;
    TLines Lines;
};
}

void TPascalMemberCopier::Add(const TCodeItem& item, const std::wstring& declaration, int indent,
                              const TSharedConditions* conditions) {
    TEntityText text(item, Editor.Lines(), Editor.Conditionals(), Editor.Options.IndentWidth());
    if (conditions) text.Conditions = conditions->Around(item, Editor.Lines());
    if (item.Kind != ckVariantSection) text.SetDeclaration(declaration);
    text.SetIndent(indent);
    const auto lines = text.WithConditions();
    Lines.insert(Lines.end(), lines.begin(), lines.end());
}

void TPascalMemberCopier::AddSections(const TCodeItem& member) {
    if (member.Visibility != Visibility) {
        Visibility = member.Visibility;
        Section = cskVar;
        if (Visibility != scDefault) AddLine(Indent, Type.GetLanguage().VisibilityToText(Visibility));
    }
    auto* field = dynamic_cast<const TFieldItem*>(&member);
    if (!field || FieldKindToSectionKind(field->FieldKind) == Section) return;
    Section = FieldKindToSectionKind(field->FieldKind);
    AddLine(Indent, CodeSectionKindToText(Section));
}

// Its declaration and its body have the same conditions.
void TPascalMemberCopier::AddImplementation(const TMethodImplItem& method, const TSharedConditions& conditions) {
    for (auto& branch : conditions.Of(*method.DeclRef))
        conditions.CheckKeeps(method, branch.Of->Text);
    const auto own = conditions.Of(method);
    const bool isLost = std::ranges::any_of(
        own, [&](auto& branch) { return conditions.Loses(*method.DeclRef, branch.Of->Text); });
    TMethodImplItem copy;
    copy.Assign(method);
    copy.BaseClass = Name;
    Add(method, TPascalModuleEditor::DeclarationCode(copy), Editor.EntityIndent(method),
        isLost ? nullptr : &conditions);
    Lines.emplace_back();
}

TLines TPascalMemberCopier::Copy(TItemList members) {
    SortItems(members, CompareVisibilityKindName);
    TClassItem heading(Type.ClassKind());
    heading.Assign(Type);
    heading.Name = Name;
    Lines = {
        WriteCopyBufferHeader({copyMembers, lanPascal}), L"unit _LW_Copy_Buffer_;", L"", L"interface", L"", L"type"};
    AddLine(Indent, heading.GetDeclaration());
    TItemList bodies;
    for (auto* member : members)
        if (auto* method = dynamic_cast<const TMethodItem*>(member)) AddOnce(bodies, method->ImplRef);
    auto all = members;
    all.insert(all.end(), bodies.begin(), bodies.end());
    const TSharedConditions conditions(all, Editor.Conditionals());
    conditions.CheckBranches();
    for (auto* member : members) {
        AddSections(*member);
        if (member->LineNr >= 0)
            Add(*member, member->GetDeclaration(), 2 * Indent, &conditions);
        else
            AddLine(2 * Indent, member->GetDeclaration());   // it has only an implementation
    }
    AddLine(Indent, L"end;");
    Lines.insert(Lines.end(), {L"", L"implementation", L""});
    SortItems(bodies, CompareKindName);
    for (auto* body : bodies)
        AddImplementation(static_cast<const TMethodImplItem&>(*body), conditions);
    Lines.emplace_back(L"end.");
    return Lines;
}

TLines TOrvelEditor::CopyMembers(const TClassItem& type, TItemList members, const std::wstring& name) const {
    std::erase_if(members, [](auto* item) { return !MemberKinds.Has(item->Kind); });
    if (members.empty()) throw EAbort();   // the clipboard keeps what it has
    for (auto* member : members) {
        auto* method = dynamic_cast<const TMethodItem*>(member);
        if (method && method->Bodies().size() > 1)   // one for each branch of a conditional, which stands around them
            throw EZERavuvException(Format(L"%s has more than one implementation and can't be copied", method->Name));
    }
    const auto ownName = Language().Validator().SplitQualifiedName(type.Name).Name;
    return TPascalMemberCopier(*this, type, name.empty() ? ownName : name).Copy(members);
}

TCodeItem* TOrvelEditor::FindMember(const TClassItem& type, const std::wstring& name) {
    for (auto& member : type.Children) {
        TLines names;
        type.GetLanguage().Validator().SplitNameList(member->Name, names);
        if (IsUsed(names, name)) return member.get();
    }
    return nullptr;
}

void TOrvelEditor::AddNamedMembers(TItemList& items) const {
    for (auto* item : TItemList(items)) {
        auto* property = dynamic_cast<TPropertyItem*>(item);
        auto* type = property ? property->GetOwnerClass() : nullptr;
        if (!type) continue;
        auto& links = static_cast<TPropertyLinks&>(property->GetLinks());
        links.Update();
        for (TCodeItem* member : {links.Read.Item, links.Write.Item, static_cast<TCodeItem*>(links.StateField)})
            AddOnce(items, member);
        for (auto& name : {property->ReadSpec, property->WriteSpec, property->StorageStr}) {
            auto* member = FindMember(*type, name.substr(0, name.find(L'.')));   // "FPoint.X"
            const bool hasOverload = member && std::ranges::any_of(
                                                   items, [&](auto* other) { return other->SameName(member->Name); });
            if (!hasOverload) AddOnce(items, member);
        }
    }
}

TLines TOrvelEditor::WriteCopyText(const TEntityCopy& wanted) {
    auto copy = wanted;
    auto* type = dynamic_cast<TClassItem*>(copy.Container);
    if (copy.CopyKind == copyClass && type) CheckNestedClassCopy(*type);
    if (copy.CopyKind == copyMembers) CheckCopyMixture(copy);
    if (copy.CopyKind != copyMembers || !type) return TPascalModuleEditor::WriteCopyText(copy);
    TLines text;
    {
        TEditBracket edit(*this, emReadOnly);
        if (!copy.IsComplete) AddNamedMembers(copy.Items);
        text = CopyMembers(*type, copy.Items);
    }
    return text;
}

// Cut and copy

static TEntityCopy EntityToCopy(TOrvelEditor& editor) {
    constexpr TCodeItems ofModule{ckUses, ckLWTag, ckVar};
    constexpr TCodeItems anywhere = DelegateKinds + TCodeItems{ckUnhandledType, ckProcedure, ckMethodImpl};
    constexpr TCodeItems members{ckField, ckMethod, ckProperty, ckEvent, ckResClause, ckVariantSection};
    auto* local = dynamic_cast<TProcData*>(editor.EntityAtCursor(false));
    if (local && local->IsNestedProc()) return {copyProcedure, &editor.GetModule(), {local}};
    const auto [entity, container] = editor.GetCursorItems();
    if (!entity) throw EAbort();
    if (ofModule.Has(entity->Kind)) return {copyModule, &editor.GetModule(), {entity}};
    if (anywhere.Has(entity->Kind))
        return {container->Kind == ckModule ? copyModule : copyMembers, container, {entity}};
    if (ClassKinds.Has(entity->Kind)) return {copyClass, entity, {entity}};
    if (members.Has(entity->Kind)) return {copyMembers, entity->Parent, {entity}};
    throw EAbort();
}

void TOrvelEditor::CopyEntity() { CopyToClipboard(*this, EntityToCopy(*this)); }
void TOrvelEditor::CutEntity() { CutToClipboard(*this, EntityToCopy(*this)); }

void TOrvelEditor::ValidateCut(TEntityCopy& copy) {
    if (auto* type = dynamic_cast<TClassItem*>(copy.Container); type && copy.CopyKind == copyClass) {
        if (Designer->IsDesignClass(type->Name))
            throw EZERavuvException(Format(L"Cannot delete designer class %s", type->Name));
        CheckNestedClassCopy(*type);
    }
    if (copy.CopyKind != copyMembers || !copy.Container || !ClassKinds.Has(copy.Container->Kind))
        return TPascalModuleEditor::ValidateCut(copy);
    TModuleEditor::ValidateCut(copy);
    const auto chosen = copy.Items;
    AddAccessMembers(copy.Items, true);
    if (Options.DeleteAccessMembers) {
        auto all = copy.Items;
        AddNamedMembers(all);
        SpareUsedMembers(all, copy.Items);
        copy.Items = all;
    }
    copy.IsComplete = true;         // what stays is not doubled
    for (auto* item : copy.Items)   // the property needs it in its new place
        if (!Contains(chosen, item) && IsUsedOutside(*item, copy.Items))
            LWQMsgSrv().AddMessageEx(
                GetModule().FileName,
                Format(L"%s was cut together with its property, though other code still uses it", item->Name));
    CheckCopyMixture(copy);
    FilterDesignerItems(copy.Items, HandlerGuard());
    PartFromSections(copy.Items);
}

void TOrvelEditor::CheckNestedClassCopy(const TCodeItem& item) {
    if (ClassKinds.Has(item.Kind) && item.Parent && item.Parent->Kind != ckModule)
        throw EZERavuvException(L"Cannot cut/copy nested classes.");
}

// Nested types alone are copied like those of the module.
void TOrvelEditor::CheckCopyMixture(TEntityCopy& copy) {
    size_t types = 0;
    for (auto* item : copy.Items) {
        CheckNestedClassCopy(*item);
        if (TypeKinds.Has(item->Kind)) types++;
    }
    if (types && types < copy.Items.size())
        throw EZERavuvException(L"Cannot cut/copy mixture of members and nested types.");
    if (types) copy.CopyKind = copyModule;
}

void TOrvelEditor::DeleteCutEntities(const TEntityCopy& copy) {
    auto* type = dynamic_cast<TClassItem*>(copy.Container);
    if (copy.CopyKind == copyClass && type) return DeleteClass(*type);
    auto rest = copy;
    if (copy.CopyKind == copyMembers) ClearWiredEventHandlers(rest.Items);
    if (!rest.Items.empty() || copy.Items.empty()) TPascalModuleEditor::DeleteCutEntities(rest);
}
