#include "engine/editor/ClipboardCommands.h"
#include "engine/text/Conditionals.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/csharp/FileHead.h"
#include "refactoring/TypeParameters.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/Preferences.h"
#include "ui/Forms.h"

// A method that becomes a class of its own

// A class with the method, which knows the object that it worked on.
TLines TCSharpModuleEditor::MethodObjectText(const TMethodItem& method, const std::wstring& name) const {
    const auto& owner = method.GetOwnerClass()->Name;
    TLines constructor{Format(L"public %s(%s Owner)", Language().Validator().RemoveGenericSuffix(name), owner)};
    AddBlock(constructor, {L"owner = Owner;"});
    TLines lines{WriteCopyBufferHeader({copyMembers, lanCSharp}), L"class " + name, L"{",
                 Format(L"private readonly %s owner;", owner)};
    for (auto& part : {constructor, EntityText(method)})
        lines.insert(lines.end(), part.begin(), part.end());
    lines.emplace_back(L"}");
    return lines;
}

void TCSharpModuleEditor::ReplaceMethodWithMethodObject(TMethodItem& method) {
    auto* owner = method.GetOwnerClass();
    if (!method.BlockPos || method.Parent != owner) throw EZERavuvException(L"No method (implementation) found.");
    if (method.MethodKind != mkMethod)
        throw EZERavuvException(
            Format(L"%s is a constructor, destructor or operator, which can't be replaced by an object", method.Name));
    if (method.HasDirective(pdStatic))
        throw EZERavuvException(
            Format(L"%s is static, and only a method of instances can be replaced by an object", method.Name));
    TEditBracket edit(*this);
    auto& container = *owner->Parent;   // where the owner can be seen
    const auto ownerName = Language().Validator().SplitGenericName(owner->Name);
    TClassItem type(clClass);
    type.DetachedOwner = &container;
    const auto methodName = Language().Validator().RemoveGenericSuffix(method.Name);
    type.Name = container.UniqueChildName(ownerName.Name + methodName + ownerName.GenericPart);
    const bool isHidden = ClassKinds.Has(container.Kind) && owner->Visibility != scPublic;
    type.Visibility = isHidden ? owner->Visibility : scPrivate;   // it hands on its owner
    type.TypeConstraints = owner->TypeConstraints;
    const auto prolog = EditNew(type);
    if (!prolog) return;
    TakeTypeParameters(type, *owner, owner->Name);   // the user may have left them out

    const auto text = MethodObjectText(method, type.Name);
    auto& added = static_cast<TClassItem&>(InsertType(container, type, *prolog, TypeLines(type)));
    EditResult.SetEntityLine(added.LineNr);
    PasteLines(*this, &added, &added, text);
    constexpr TModifiers bindings{mdAbstract, mdNew, mdOverride, mdSealed, mdVirtual};
    if (auto* moved = added.FindChild(method.Name, ckMethod))
        BatchModify({moved}, mdPublic, VisibilityModifiers + bindings);

    const auto call = Format(L"instance.%s(%s);", method.Name, ArgumentListOf(method.Parameters, lanCSharp));
    TLines lines{Format(L"%s instance = new %s(this);", type.Name, type.Name)};
    if (method.GetDataName() == L"void")
        lines.insert(lines.end(), {call, L"return;"});
    else
        lines.push_back(L"return " + call);
    lines.emplace_back(L"// TODO:");
    InsertIntoBlock(method, lines, false);
}

// Using directives

bool TCSharpModuleEditor::HasDirective(const TCodeItem& container, const TCodeItem& directive) {
    return std::any_of(container.Children.begin(), container.Children.end(), [&](auto& child) {
        return child->Kind == ckUses && child->GetDeclaration() == directive.GetDeclaration();
    });
}

void TCSharpModuleEditor::UseNamespace(const std::wstring& name) {
    Language().Validator().ValidateQualifiedName(name);
    if (!Synchronizer().EnsureModuleCurrent()) throw EAbort();
    TEditBracket edit(*this);
    auto& container = GetPreferences().UsingInModule ? GetModule() : TypeContainer(EntityAtCursor(true));
    TUsesClause directive;
    directive.DetachedOwner = &container;
    directive.UsesList = name;
    if (HasDirective(container, directive)) return;   // it is there already
    PrepareContainer(container);

    int line = 0;
    for (auto& child : container.Children)
        if (child->Kind == ckUses) line = std::max(line, child->GetEndLine() + 1);
    for (auto& branch : Conditionals().BranchesAt(line))   // one that is for directives only
        if (line > 0 && !Conditionals().HasCode(line, branch.Of->Last())) {
            line = branch.Of->Last() + 1;
            break;
        }
    if (!line) {
        line = container.BlockPos ? container.BlockPos->OpenLine + 1 : LineBelowFileHead(Lines());
        if (line > 0 && !container.BlockPos && IsBlankLine(line)) line++;
    }
    InsertEntity(container, line, {directive.GetDeclaration()}, gpNone);
    EditResult.Clear();
}

void TCSharpModuleEditor::UseUnit() {
    TDialog box(L"Use namespace (preliminary version)");
    TEdit name(box, L"&namespace");
    name.Text = L"System";
    box.Layout = Column(name);
    if (box.ShowModal() == mrOk) UseNamespace(Trim(*name.Text));
}
