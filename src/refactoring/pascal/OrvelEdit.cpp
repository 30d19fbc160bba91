#include "engine/editor/NewParameters.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "sourcemodel/tokens/CodeText.h"

// Editing entities: a dialog changes a copy, and the source follows. What the user leaves alone stays as he wrote it.

bool TOrvelEditor::IsRenameOnly(const TCodeItem& item) const {
    return item.Kind == ckUnhandledType || TPascalModuleEditor::IsRenameOnly(item);
}

void TOrvelEditor::EditEntity(TCodeItem& item) {
    static constexpr TCodeItems members{ckField, ckMethod, ckProperty, ckEvent, ckResClause};
    if (item.BadFormat && members.Has(item.Kind)) RaiseBadFormat(&item);   // the dialog would show a part of it
    TEditBracket edit(*this);
    if (auto* field = dynamic_cast<TFieldItem*>(&item)) return EditField(*field);
    if (auto* property = dynamic_cast<TPropertyItem*>(&item)) return EditProperty(*property);
    if (auto* clause = dynamic_cast<TResClauseItem*>(&item)) return EditResClause(*clause);
    if (auto* type = dynamic_cast<TClassItem*>(&item)) return EditClass(*type);
    if (auto* delegate = dynamic_cast<TDelegateItem*>(&item)) return EditDelegate(*delegate);
    if (item.Kind == ckMethod) return EditMethod(static_cast<TMethodItem&>(item));
    TPascalModuleEditor::EditEntity(item);
}

static void RefuseEditing(const wchar_t* text, const std::wstring& name, bool mayRename) {
    throw EZERavuvException(Format(text, name) + (mayRename ? L"\r\nOnly renaming is allowed." : L""));
}

// Types

// The visibility that a type has by its place isn't written.
static void HidePlace(TCodeItem& copy) {
    if (copy.Visibility == scStrictPrivate) copy.Visibility = scDefault;
}

void TOrvelEditor::EditClass(TClassItem& type) {
    if (type.Kind == ckClass && Designer->IsDesignClass(type.Name))
        RefuseEditing(L"Cannot edit designer class %s.", type.Name,
                      Designer->GetCapabilities().Has(dcRenameClassesOnly));
    const auto visibility = type.Visibility;
    const std::wstring oldName = type.Name;
    TClassItem copy(type.ClassKind());
    copy.Assign(type);
    copy.DetachedOwner = type.Parent;
    copy.ForwardDecl = false;
    PartInterfaces(copy);
    HidePlace(copy);
    auto prolog = CreatePrologEditor(copy);
    if (!copy.Edit()) return;
    if (copy.Name != oldName) type.CheckNameClash(oldName, copy.Name);

    prolog->Reformat(TBasePrologEditor::LineIndent);
    if (prolog->IsModified()) ReplaceProlog(type, prolog->GetPrologLines());
    const auto newName = std::exchange(copy.Name, oldName);
    if (copy.Visibility == scDefault || type.Parent->Kind != ckModule) copy.Visibility = visibility;
    if (!SameCode(copy.GetDeclaration(), type.GetDeclaration(), lanPascal)) {
        EnsureClassBlock(type);
        type.AssignData(copy);
        RewriteDeclaration(type);
        CompleteUsesForItem(type, type.IsPublic());
    }
    if (newName != oldName) RenameClass(type, oldName, newName);
    if (copy.ForwardDecl && type.Parent->Kind == ckModule) InsertForwardDeclaration(type, GetForwardDeclarationLine());
    EditResult.SetEntityLine(type.LineNr);
    EditResult.AddEntityLine(type.LineNr);
}

void TOrvelEditor::EditDelegate(TDelegateItem& delegate) {
    TDelegateItem copy;
    copy.Assign(delegate);
    copy.AssignData(delegate);
    copy.DetachedOwner = delegate.Parent;
    HidePlace(copy);
    auto prolog = CreatePrologEditor(copy);
    if (!copy.Edit()) return;
    prolog->Reformat(TBasePrologEditor::LineIndent);
    if (prolog->IsModified()) ReplaceProlog(delegate, prolog->GetPrologLines());
    if (copy.Visibility == scDefault) copy.Visibility = delegate.Visibility;
    const std::wstring oldName = delegate.Name;
    const auto declaration = delegate.GetDeclaration();
    delegate.AssignData(copy);
    if (!SameCode(delegate.GetDeclaration(), declaration, lanPascal)) RewriteDeclaration(delegate);
    if (delegate.Name != oldName) RippleRenameType(oldName, delegate.Name);
    EditResult.SelectModule();
    EditResult.AddEntityLine(delegate.LineNr);
    CompleteUsesForItem(delegate, delegate.IsPublic());
}

// Members

// The member says what its copy says, in the section where that belongs.
void TOrvelEditor::TakeChanges(TMemberItem& member, const TMemberItem& copy, TBasePrologEditor* prolog) {
    auto& type = *member.GetOwnerClass();
    auto* field = dynamic_cast<TFieldItem*>(&member);
    const auto visibility = member.Visibility;
    const auto kind = field ? field->FieldKind : fkInstance;
    if (prolog) {
        prolog->Reformat(TBasePrologEditor::LineIndent);
        if (prolog->IsModified()) ReplaceProlog(member, prolog->GetPrologLines());
    }
    const auto declaration = member.GetDeclaration();
    member.AssignData(copy);
    if (copy.Visibility != visibility) member.Visibility = Adjusted(type, copy.Visibility);
    if (member.Visibility != visibility || (field && field->FieldKind != kind)) return MoveMember(type, member);
    if (!SameCode(member.GetDeclaration(), declaration, lanPascal)) RewriteDeclaration(member);
    EditResult.AddEntityLine(member.LineNr);
}

void TOrvelEditor::EditField(TFieldItem& field) {
    auto& type = *field.GetOwnerClass();
    if (Designer->IsComponentField(field))
        RefuseEditing(L"Cannot edit Component %s", field.Name, Designer->GetCapabilities().Has(dcEditComponents));
    TFieldEditInfo copy(&type, *Designer);
    copy.Assign(field);
    const std::wstring oldName = field.Name;
    auto prolog = CreatePrologEditor(copy);
    if (!copy.Edit()) return;
    GenerateCreationalCode(copy.Creational);
    TakeChanges(field, copy, prolog.get());
    CompleteUsesForItem(field, type.IsPublic());
    RippleRenameField(field, oldName, field.Name);
}

void TOrvelEditor::EditResClause(TResClauseItem& clause) {
    auto& type = *clause.GetOwnerClass();
    TResClauseItem copy;
    copy.Assign(clause);
    copy.DetachedOwner = &type;
    if (!copy.Edit()) return;
    TakeChanges(clause, copy, nullptr);
    EnsureResClauseTarget(type, clause);
}

// {$I Name} and {$INCLUDE Name}, but not {$I+}
static bool IncludesFiles(const TLines& lines) {
    TCodeReader reader(lines, lanPascal, {}, {tkComment});
    while (reader.Next() != tkEnd) {
        if (reader->TokenKind != tkDirective) continue;
        auto directive = reader.Token();
        directive.remove_prefix(directive.find(L'$') + 1);
        const auto word = directive.substr(0, directive.find_first_of(L" \t"));
        if (word.size() < directive.size() && (SameText(word, L"I") || SameText(word, L"INCLUDE"))) return true;
    }
    return false;
}

void TOrvelEditor::EditMethod(TMethodItem& method) {
    auto& type = *method.GetOwnerClass();
    if (Designer->IsEventHandler(method) &&
        (MainOptions().DesignerRestrictions->Has(drEditMethod) || Designer->IsWiredEventHandler(method)))
        return EditorInterface->FocusEditorKeepControl();
    TMethodInfoItem copy(Options.AppendMembers() ? imAppend : imSorted, mdEdit);
    copy.Assign(method);
    copy.DetachedOwner = &type;
    if (method.LineNr < 0) copy.Visibility = Adjusted(type, Language().GetPrivateVisibility());
    const bool mayStandElsewhere = !method.ImplRef && IncludesFiles(Lines());
    if (copy.RequiresBody() && !method.ImplRef && !mayStandElsewhere)
        copy.ImplementationSnippet = L"Default method body";
    const auto heading = copy.GetDeclaration();
    const std::wstring oldName = method.Name;
    auto prolog = CreatePrologEditor(copy);
    if (!copy.Edit()) return;

    CheckNewParameters(*this, method, copy.Parameters);
    if (copy.MarkOverload) {
        TItemList others;
        type.CollectItemsNamed(copy.Name, others, ckMethod, false);
        std::erase(others, &method);
        MakeOverloads(others);
        copy.SetOverload(true);   // which is written below
        SetWordAfter(copy, L"overload", IsDelphi());
    }
    if (ConfirmParamRename(copy.ParamRenames)) RenameParameterUses(method, copy.ParamRenames);
    if (method.LineNr < 0) {
        method.AssignData(copy);
        method.SetStub(false);
        WriteMember(type, method, *prolog);
    } else
        TakeChanges(method, copy, prolog.get());

    if (!method.RequiresBody())
        RemoveImplementation(method);
    else if (!method.ImplRef) {
        if (!mayStandElsewhere || !copy.ImplementationSnippet.empty())
            InsertMethodBody(type, method, GetNewMethodBody(copy));
    } else {
        if (!SameCode(copy.GetDeclaration(), heading, lanPascal)) SyncImplementations(method);
        InsertStatements(*method.ImplRef, GenerateMethodImplementation(copy), bpEnd);
    }
    CompleteUsesForItem(method, type.IsPublic());
    RippleRenameMember(method, oldName, GetRippleRenameOptions().MethodRenameScope, method.Name);
}
