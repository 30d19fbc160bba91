#include "engine/csharp/VariableUses.h"
#include "engine/editor/CopyBuffer.h"
#include "engine/editor/NewParameters.h"
#include "engine/editor/PrologEditor.h"
#include "engine/text/CodeIndent.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/services/Preferences.h"

// The dialog of an entity works on a copy. What differs afterwards is written, and nothing else.

bool TCSharpModuleEditor::EditCopy(TCodeItem& item, TCodeItem& copy) {
    TLWQPrologEditor prolog(*this, copy);
    if (!copy.Edit()) return false;
    if (!prolog.IsModified()) return true;
    prolog.Reformat(TLWQPrologEditor::LineIndent);
    ReplaceProlog(item, prolog.GetPrologLines());
    return true;
}

void TCSharpModuleEditor::WriteChange(TCodeItem& item, const TCodeItem& wanted) {
    const auto declaration = GetEditInfo(item).Declaration;   // as long as the item is what the text says
    item.AssignData(wanted);
    if (!declaration) return;
    ReplaceDeclaration(item, *declaration);
    UpdateBlock(item);
}

void TCSharpModuleEditor::WriteAndPropagate(TCodeItem& item, const TCodeItem& wanted) {
    const auto oldName = item.Name;
    WriteChange(item, wanted);
    Select(item);
    if (oldName != item.Name) RenamePropagate(item, oldName, item.Name);
}

void TCSharpModuleEditor::EditType(TClassItem& type) {
    if (Designer->HasDesigner() && Designer->IsDesignClass(type.Name))
        throw EZERavuvException(Format(L"Cannot edit Component %s", type.Name));
    TClassItem copy(type.ClassKind());
    copy.DetachedOwner = type.Parent;
    copy.Assign(type);
    if (!EditCopy(type, copy)) return;
    EditResult.SetEntityLine(type.LineNr);
    EditResult.SetCursor(type.LineNr, type.LineNr, -1);
    WriteAndPropagate(type, copy);
}

void TCSharpModuleEditor::EditDelegate(TDelegateItem& type) {
    TDelegateItem copy;
    copy.DetachedOwner = type.Parent;
    copy.Assign(type);
    if (!EditCopy(type, copy)) return;
    WriteAndPropagate(type, copy);
    EditResult.SetCursor(type.LineNr, type.LineNr, -1);
}

void TCSharpModuleEditor::EditField(TFieldItem& field) {
    if (Designer->IsComponentField(field))
        throw EZERavuvException(
            Format(L"Cannot edit Component %s", field.Name) +
            (Designer->GetCapabilities().Has(dcEditComponents) ? L"\rOnly renaming is allowed." : L""));
    TFieldEditInfo copy(field.Parent, *Designer);
    copy.Assign(field);
    if (!EditCopy(field, copy)) return;
    GenerateCreationalCode(copy.Creational);
    WriteAndPropagate(field, copy);
    EditResult.SetCursor(field.LineNr, field.LineNr, -1);
}

void TCSharpModuleEditor::EditEvent(TEventItem& event) {
    TEventInfoItem copy;
    copy.DetachedOwner = event.Parent;
    copy.Assign(event);
    PrepareDispatch(copy, *event.Parent);
    if (!EditCopy(event, copy)) return;
    CreateDispatchMethod(*event.Parent, copy);
    if (event.RequiresAccessorBodies() != copy.RequiresAccessorBodies()) RegenerateEventAccessors(event, copy);
    WriteAndPropagate(event, copy);
}

// ": base(x)" stands only behind a constructor.
void TCSharpModuleEditor::DeleteConstructorCall(TMethodItem& method) {
    const auto info = GetEditInfo(method);
    if (!info.Initializer || !info.Declaration) return;
    AskToGoOn(
        Format(L"Only constructors can have \"%s\": it will be removed.\r\nContinue?", TextIn(*info.Initializer)));
    const auto head = info.Declaration->End;
    const bool isNext = IsBlank(TextIn({head, info.Initializer->Start}));
    DeleteTextRange({isNext ? head : info.Initializer->Start, info.Initializer->End});
    Reread(method);
}

void TCSharpModuleEditor::EditMethod(TMethodItem& method) {
    if (auto* property = dynamic_cast<TPropertyItem*>(method.Parent)) return EditEntity(*property);
    if (Designer->IsEventHandler(method))
        throw EZERavuvException(Format(L"Cannot edit (wired) Event Handler method %s", method.Name));
    TMethodInfoItem copy(Options.AppendMembers() ? imAppend : imSorted, mdEdit);
    copy.DetachedOwner = method.Parent;
    copy.Assign(method);
    if (!EditCopy(method, copy)) return;
    CheckNewParameters(*this, method, copy.Parameters);
    const auto parts = PartsOf(method);
    const TItemList otherParts(parts.begin() + 1, parts.end());
    const bool isExplained = std::ranges::any_of(parts, [](auto* part) { return part->BlockPos || part->HasProlog(); });
    if (isExplained && ConfirmParamRename(copy.ParamRenames))
        for (auto* part : parts)
            RenameParameters(static_cast<TProcItem&>(*part), copy.ParamRenames);
    if (method.MethodKind == mkConstructor && copy.MethodKind != mkConstructor) DeleteConstructorCall(method);
    if (Language().Validator().SplitGenericName(copy.Name).GenericPart.empty()) {
        RemoveConstraints(method);
        copy.TypeConstraints = std::wstring();
    }
    if (method.BlockPos && copy.RequiresBody()) {
        InsertIntoBlock(method, MethodBody(copy), true);
        if (CallsBaseConstructor(method, copy.ImplementationSnippet)) CallBaseConstructor(method, method.Parameters);
    }
    if (method.RequiresBody() != copy.RequiresBody()) RegenerateMethodBody(method, copy);
    WriteAndPropagate(method, copy);
    if (!copy.HasDirective(pdPartial)) return;
    for (auto* part : otherParts)
        part->Name = copy.Name;
    WriteParameters(otherParts, copy.Parameters);
}

void TCSharpModuleEditor::ProposeAccessors(TPropertyItem& copy, const TPropertyItem& property) {
    auto& links = copy.GetLinksAs<TCSharpPropertyEditLinks>();
    auto& type = *property.Parent;
    const bool takesBodies = Language().ClassifierOfItemKind(type.Kind).MembersRequireBodies;
    if (takesBodies && !property.RequiresAccessorBodies())
        links.HasStateField = GetPreferences().PropStateField;   // when it gets bodies now
    if (links.HasStateField) {                                   // the code that the user prefers works on it
        links.GetterSnippet = GetPreferences().PropReadSnippet;
        links.SetterSnippet = GetPreferences().PropWriteSnippet;
    }
    if (links.Read.Kind == rwNone && links.Write.Kind == rwNone && ConfirmPropertyCompletion(property.Name))
        InitPropertyLinks(copy, type);
}

static bool Sets(const TLines& code, const std::wstring& name) {
    return std::ranges::any_of(TCSharpUses(code, {}).All,
                               [&](auto& use) { return use.Name == name && use.Kind == TCSharpUse::Changes; });
}

void TCSharpModuleEditor::EditProperty(TPropertyItem& property) {
    auto& former = dynamic_cast<TCSharpPropertyLinks&>(property.GetLinks());
    auto& type = *property.Parent;
    TPropertyEditInfo copy(&type, *Designer);
    copy.Assign(property);
    auto& links = copy.GetLinksAs<TCSharpPropertyEditLinks>();
    links.AssignMatching(&former);
    ProposeAccessors(copy, property);
    if (!EditCopy(property, copy)) return;
    auto* field = former.StateField;
    const bool getsSetter = former.Write.Kind == rwNone && links.Write.Kind != rwNone && copy.RequiresAccessorBodies();
    if (field && getsSetter && field->Directives.Has(foReadOnly) && Sets(SetterLines(copy), field->Name))
        throw EZERavuvException(Format(L"The field %s is readonly, and only constructors can set it", field->Name));
    GenerateCreationalCode(copy.Creational);

    if (field && links.HasStateField && RenameOptions().RenameStateField) RefuseClash(*field, copy.GetStateFieldName());
    RegenerateAccessors(property, copy);
    WriteAndPropagate(property, copy);
    FitAccessorVisibilities(property);
    if (field && links.HasStateField)
        UpdateStateField(*field, property);
    else if (field && !IsUsedOutside(*field, {field}))
        DeleteEntityLines(*field);
    else if (!field && links.HasStateField && copy.RequiresAccessorBodies())
        CreateStateField(type, property);
}

void TCSharpModuleEditor::EditEntity(TCodeItem& item) {
    if (!dynamic_cast<TPropertyItem*>(&item)) RefuseBadFormat(item);
    TEditBracket edit(*this);
    if (auto* field = dynamic_cast<TFieldItem*>(&item)) return EditField(*field);
    if (auto* method = dynamic_cast<TMethodItem*>(&item)) return EditMethod(*method);
    if (auto* event = dynamic_cast<TEventItem*>(&item)) return EditEvent(*event);
    if (auto* property = dynamic_cast<TPropertyItem*>(&item)) return EditProperty(*property);
    if (auto* type = dynamic_cast<TClassItem*>(&item)) return EditType(*type);
    if (auto* type = dynamic_cast<TDelegateItem*>(&item)) return EditDelegate(*type);
    TCustomCSModuleEditor::EditEntity(item);
}

bool TCSharpModuleEditor::IsRenameOnly(const TCodeItem& item) const {
    return TCodeItems{ckNameSpace, ckEnum, ckEnumValue}.Has(item.Kind) || TCustomCSModuleEditor::IsRenameOnly(item);
}

// For others

std::optional<TTextRange> TCSharpModuleEditor::GetMethodBodyRange() {
    if (!Synchronizer().EnsureModuleCurrent()) return {};
    auto* method = dynamic_cast<TMethodItem*>(EntityAtCursor(false));
    if (!method || !method->BlockPos || !method->RequiresBody()) return {};
    const auto& block = *method->BlockPos;
    if (block.CloseLine <= block.OpenLine + 1) return {};
    return TTextRange{{block.OpenLine + 1, 0}, {block.CloseLine, 0}};
}

TLines TCSharpModuleEditor::GetRefTypeAsCode(const std::wstring& moduleName, const std::wstring& typeName,
                                             TCodeItems kinds) {
    const auto text = ModuleTexts().LoadFileText(moduleName);
    auto explorer = NewExplorer(lanCSharp);
    explorer->Explore(text);
    auto* type = explorer->ModuleItem->FindItemByArityName(typeName, kinds);
    if (!type || type->BadFormat || type->LineNr < 0) throw EAbort();
    const auto all = SplitLines(text);
    TLines lines(all.begin() + type->GetFirstLine(), all.begin() + std::min(type->GetEndLine() + 1, int(all.size())));
    RemoveCodeIndent(lines, lanCSharp, Options.IndentWidth());
    lines.insert(lines.begin(), WriteCopyBufferHeader({copyMembers, lanCSharp}));
    return lines;
}
