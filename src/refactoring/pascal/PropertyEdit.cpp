#include "engine/editor/PropertyLinks.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "sourcemodel/services/Preferences.h"
#include "sourcemodel/tokens/CodeText.h"

// Editing a property or event: its accessors and its state field follow.

namespace {
class TPropertyEdit {
public:
    TPropertyEdit(TOrvelEditor& editor, TPropertyItem& property, TPropertyItem& copy)
        : Editor(editor), Property(property), Copy(copy), Type(*property.GetOwnerClass()),
          Old(static_cast<TPascalPropertyLinks&>(property.GetLinks())),
          New(copy.GetLinksAs<TPascalPropertyEditLinks>()) {
        Old.Update();
        New.Update();
        StateField = Old.StateField;
    }
    bool Ask();   // false: the user changed his mind
    void Write(TBasePrologEditor&);

private:
    bool Uses(const std::wstring& name) const;   // the property, or another one
    void CheckNames() const;
    void UpdateAccessor(TAccessor);
    void ApplySnippet(TMethodItem&, const wchar_t* type, const std::wstring& snippet);
    bool NeedsStateField() const { return New.HasStateField || New.Read.Kind == rwField || New.Write.Kind == rwField; }
    void UpdateStateField();
    const TPropertyAccess& OldAccess(TAccessor accessor) const { return accessor == acRead ? Old.Read : Old.Write; }
    const TPropertyAccess& NewAccess(TAccessor accessor) const { return accessor == acRead ? New.Read : New.Write; }

    TOrvelEditor& Editor;
    TPropertyItem &Property, &Copy;
    TClassItem& Type;
    TPascalPropertyLinks& Old;
    TPascalPropertyEditLinks& New;
    TFieldItem* StateField;
};
}

bool TPropertyEdit::Ask() {
    auto& preferences = Editor.GetPreferences();
    const auto visibility = Editor.Language().ValidVisibility(
        Editor.Language().FromPreferences(preferences.AccessVisibility()), Type.Classifier().Visibilities);
    if (New.Read.Kind != rwMethod) New.ReadVisibility = visibility;
    if (New.Write.Kind != rwMethod) New.WriteVisibility = visibility;
    const bool isRedeclared = Copy.HasDirective(prOverride) || Copy.GetDataName().empty();
    const bool isBare = New.Read.Kind == rwNone && New.Write.Kind == rwNone && !isRedeclared &&
                        Type.ClassKind() != clDispInterface;
    if (isBare && Copy.Kind == ckProperty && Editor.ConfirmPropertyCompletion(Copy.Name))
        Editor.InitPropertyLinks(Type, New);
    return Copy.Edit();
}

bool TPropertyEdit::Uses(const std::wstring& name) const {
    return std::any_of(Type.Children.begin(), Type.Children.end(), [&](auto& child) {
        auto* other = dynamic_cast<const TPropertyItem*>(child.get());
        if (other == &Property) other = &Copy;
        return other && (SameText(other->ReadSpec, name) || SameText(other->WriteSpec, name));
    });
}

// Before anything is written
void TPropertyEdit::CheckNames() const {
    if (Copy.Name == Property.Name) return;
    Property.CheckNameClash(Property.Name, Copy.Name);
    auto check = [](const TMemberItem* member, const std::wstring& name) {
        if (member && member->Name != name) member->CheckNameClash(member->Name, name);
    };
    if (New.Read.Kind == rwMethod) check(Old.Read.Method, Copy.GetReadMethodName());
    if (New.Write.Kind == rwMethod) check(Old.Write.Method, Copy.GetWriteMethodName());
    if (New.HasStateField) check(StateField, Copy.GetStateFieldName());
}

void TPropertyEdit::Write(TBasePrologEditor& prolog) {
    CheckNames();
    const std::wstring oldName = Property.Name;
    TOrvelEditor::NameAccessors(Copy);
    const auto reads = std::exchange(Property.ReadSpec, Copy.ReadSpec);   // new members go above what names them
    const auto writes = std::exchange(Property.WriteSpec, Copy.WriteSpec);
    UpdateStateField();
    for (auto accessor : {acWrite, acRead})
        UpdateAccessor(accessor);
    Property.ReadSpec = reads;
    Property.WriteSpec = writes;
    Editor.TakeChanges(Property, Copy, &prolog);
    const bool isLeft = StateField && !NeedsStateField();   // by the property; other code may still use it
    if (isLeft && !Editor.IsUsedOutside(*StateField, {StateField})) Editor.DeleteEntityLines(*StateField);
    Editor.CompleteUsesForItem(Property, Type.IsPublic());
    Editor.RippleRenameMember(Property, oldName, Editor.GetRippleRenameOptions().PropertyRenameScope, Property.Name);
}

void TPropertyEdit::UpdateAccessor(TAccessor accessor) {
    auto* method = OldAccess(accessor).Method;
    if (NewAccess(accessor).Kind != rwMethod) {
        if (method && !Uses(method->Name)) Editor.DeleteAccessMethod(*method);
        return;
    }
    if (!method) return void(Editor.AddAccessor(Type, Copy, accessor));

    const auto before = method->GetDeclaration();
    const std::wstring oldName = method->Name;
    const auto oldParams = method->NewParamList();
    Editor.AssignAccessorFromProperty(Copy, *method, accessor);
    const auto& snippet = accessor == acRead ? New.GetterSnippet : New.SetterSnippet;
    if (!snippet.empty() && method->ImplRef && !Copy.UsesAddRemove)
        ApplySnippet(*method, accessor == acRead ? GetterSnippets : SetterSnippets, snippet);
    else if (!SameCode(method->GetDeclaration(), before, lanPascal))
        Editor.RenameParametersInBody(*method, oldParams);
    if (SameCode(method->GetDeclaration(), before, lanPascal)) return;
    Editor.RewriteAccessor(*method);
    Editor.EnsureAccessorBody(*method);
    Editor.RippleRenameMember(*method, oldName, Editor.GetRippleRenameOptions().MethodRenameScope, method->Name);
}

// In place of all statements
void TPropertyEdit::ApplySnippet(TMethodItem& method, const wchar_t* type, const std::wstring& snippet) {
    const auto macros = Editor.GetAccessorMacros(Copy);
    Editor.ReplaceStatements(*method.ImplRef, JoinLines(ExpandCodeSnippet(Editor, type, snippet, &macros)));
}

void TPropertyEdit::UpdateStateField() {
    if (!NeedsStateField()) return;
    if (!StateField) return Editor.AddStateField(Type, Copy);
    TFieldItem changed;
    changed.AssignData(*StateField);
    Editor.AssignStateFieldFromProperty(Copy, changed);
    const std::wstring oldName = StateField->Name;
    Editor.TakeChanges(*StateField, changed, nullptr);
    Editor.RippleRenameField(*StateField, oldName, StateField->Name);
    Editor.RenameInAccessors(Old, {oldName, StateField->Name, Editor.GetRippleRenameOptions().PlainText});
}

void TOrvelEditor::EditProperty(TPropertyItem& property) {
    auto& type = *property.GetOwnerClass();
    std::unique_ptr<TPropertyItem> copy;
    TCreationalWizardData* creational = nullptr;
    if (property.Kind == ckEvent) {
        copy = std::make_unique<TEventItem>();
        copy->DetachedOwner = &type;
    } else {
        auto info = std::make_unique<TPropertyEditInfo>(&type, *Designer);
        creational = &info->Creational;
        copy = std::move(info);
    }
    copy->Assign(property);
    TPropertyEdit command(*this, property, *copy);
    auto prolog = CreatePrologEditor(*copy);
    if (!command.Ask()) return;
    if (creational) GenerateCreationalCode(*creational);
    command.Write(*prolog);
}
