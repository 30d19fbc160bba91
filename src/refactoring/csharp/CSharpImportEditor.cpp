#include "refactoring/csharp/CSharpImportEditor.h"
#include "refactoring/csharp/CSharpInterfaceWizard.h"
#include "refactoring/TypeParameters.h"
#include "rtl/text/Format.h"

TCSharpImportEditor::TCSharpImportEditor(TLines text, TCSharpModuleEditor& owner)
    : TCSharpModuleEditor(nullptr, nullptr), Owner(owner), Text(std::move(text)) {
    OwnRenameOptions.WarnTypeParamRename = false;
    OwnRenameOptions.PlainText = false;   // a type's name can be a word of its messages
    InsertingTemplate = owner.InsertingTemplate;
    HoldsPart = true;
    Parse();
    OnGetModule = [this] { return Explorer->ModuleItem.get(); };
    SetSynchronizer(Writer);
    EditorInterface = &Buffer;
    Writer.OnChange = [this] {
        if (Text != ParsedText) Parse();
    };
}

void TCSharpImportEditor::Parse() {
    Explorer = NewExplorer(lanCSharp);
    Explorer->ReadsPart = HoldsPart;
    Explorer->Explore(JoinLines(Text));
    ParsedText = Text;
}

// What it holds

static TCodeItem* FindFirst(const TCodeItem& item, TCodeItems kinds) {
    for (auto& child : item.Children) {
        if (kinds.Has(child->Kind)) return child.get();
        if (auto* found = FindFirst(*child, kinds)) return found;
    }
    return nullptr;
}

TClassItem& TCSharpImportEditor::FirstType() const {
    auto* type = FindFirst(GetModule(), ClassKinds);
    if (!type) throw EZERavuvException(L"Operation cancelled: No type found to copy");
    return static_cast<TClassItem&>(*type);
}

const TDelegateItem* TCSharpImportEditor::SingleDelegate() const {
    auto& module = GetModule();
    return module.GetChildCount() == 1 ? dynamic_cast<TDelegateItem*>(module.GetFirstChild()) : nullptr;
}

TCodeItem* TCSharpImportEditor::FirstDeclaration() const {
    return FindFirst(GetModule(), ClassKinds + TCodeItems{ckDelegate, ckEnum});
}

// For the target

// Members that get bodies, or lose them, need lines of their own.
void TCSharpImportEditor::PartMembers() {
    auto& type = FirstType();
    if (!type.BlockPos || type.BadFormat) RaiseBadFormat(&type);
    std::vector<TTextPos> starts{{type.BlockPos->CloseLine, type.BlockPos->CloseColumn - 2}};
    for (auto& child : type.Children)
        if (!child->HasProlog()) starts.push_back({child->LineNr, child->ItemStartPos - 1});
    std::sort(starts.begin(), starts.end(), std::greater());
    for (auto [line, column] : starts) {
        const auto text = GetSourceLine(line);
        if (column <= 0 || IsBlank(text.substr(0, size_t(column)))) continue;
        Text[size_t(line)] = TrimRight(text.substr(0, size_t(column)));
        Text.insert(Text.begin() + line + 1, text.substr(size_t(column)));
    }
    Parse();
}

TClassItem& TCSharpImportEditor::ImportType(TClassItem& target) {
    SourceName = FirstType().Name;
    if (FirstType().ClassKind() != target.ClassKind()) PartMembers();
    if (const auto arguments = TypeArguments(FirstType(), Owner.InterfaceName); !arguments.empty())
        RenameInItem(FirstType(), arguments);
    auto& type = FirstType();
    if (!Owner.InterfaceName.empty()) type.Name = Owner.InterfaceName;
    const auto name = type.Name;
    if (target.SupportsInterfaces() && type.IsInterface()) {
        if (IsStatic(target))
            throw EZERavuvException(Format(L"%s is static, and can implement no interface", target.Name));
        HasImplementedInterface = true;
        TEditBracket edit(*this);
        TCSharpInterfaceWizard(*this, Owner, target, type).GenerateMembers();
        Owner.AddInterface(target, name);
    } else if (name != target.Name) {
        RenameEntity(type, name, target.Name);
    }
    if (FirstType().ClassKind() != target.ClassKind()) BecomePartOf(target);
    return FirstType();
}

static bool FitsInterface(const TCodeItem& member) {
    auto* method = dynamic_cast<const TMethodItem*>(&member);
    const bool isCallable = method ? method->MethodKind == mkMethod : TCodeItems{ckProperty, ckEvent}.Has(member.Kind);
    const bool isExplicit = bool(CSharp().Validator().SplitQualifiedName(member.Name));
    return isCallable && !isExplicit && !member.GetModifiers().Has(mdStatic);
}

// The others couldn't even be read in it.
void TCSharpImportEditor::LeaveOutWhatNoInterfaceHolds() {
    TEditBracket edit(*this);
    TItemList others;
    for (auto& child : FirstType().Children)
        if (!FitsInterface(*child) && !child->BadFormat) others.push_back(child.get());
    for (auto* item : others)
        Owner.LeftOut.push_back(item->Name);
    DeleteEntityList(others);
}

// An interface gets the name of the type that implements it, for what new bodies say of their place.
void TCSharpImportEditor::BecomePartOf(const TClassItem& target) {
    const auto kind = target.ClassKind();
    const bool isImplementation = FirstType().IsInterface();
    if (kind == clInterface) LeaveOutWhatNoInterfaceHolds();
    {
        TEditBracket edit(*this);
        auto& type = FirstType();
        const auto heading = GetEditInfo(type).Declaration;
        if (!heading) RaiseBadFormat(&type);
        ReplaceTextRange(*heading, std::wstring(ClassKindToText(kind, lanCSharp)) + L" " + target.Name);
    }
    TEditBracket edit(*this);
    TItemList members;
    for (auto& child : FirstType().Children)
        if (dynamic_cast<TMemberItem*>(child.get()) && !child->BadFormat) members.push_back(child.get());
    for (size_t i = members.size(); i--;)
        FitMember(static_cast<TMemberItem&>(*members[i]), kind, isImplementation);
}

static TVisibility VisibilityInStruct(TVisibility visibility) {
    if (visibility == scStrictProtected) return scStrictPrivate;
    return visibility == scProtected ? scPrivate : visibility;
}

void TCSharpImportEditor::FitMember(TMemberItem& member, TClassKind kind, bool isImplementation) {
    const bool isExplicit = bool(Language().Validator().SplitQualifiedName(member.Name));
    auto visibility = kind == clRecord ? VisibilityInStruct(member.Visibility) : member.Visibility;
    if (isImplementation) visibility = isExplicit ? scDefault : scPublic;
    auto mask = VisibilityModifiers;
    if (visibility == scStrictPrivate) mask = mask + mdOverride;   // its new type inherits nothing of that kind
    BatchModify({&member}, VisibilityToModifiers(visibility), mask);

    if (auto* method = dynamic_cast<TMethodItem*>(&member)) return RegenerateMethodBody(*method, *method, true);
    if (auto* event = dynamic_cast<TEventItem*>(&member)) {
        TEventItem wanted;
        wanted.DetachedOwner = event->Parent;
        wanted.Assign(*event);
        if (kind == clInterface) wanted.UsesAddRemove = false;
        if (isExplicit) wanted.UsesAddRemove = true;   // the compiler wants that
        RegenerateEventAccessors(*event, wanted, true);
    } else if (auto* property = dynamic_cast<TPropertyItem*>(&member)) {
        if (kind == clInterface) return RemoveAccessorCode(*property);
        TPropertyItem wanted;
        wanted.DetachedOwner = property->Parent;
        wanted.Assign(*property);
        if (isImplementation) wanted.SetDirective(prAutoImplemented, false);
        wanted.GetLinksAs<TCSharpPropertyLinks>().AssignMatching(
            &dynamic_cast<TCSharpPropertyLinks&>(property->GetLinks()));
        RegenerateAccessors(*property, wanted, true);
        FitAccessorVisibilities(*property);
    }
}

void TCSharpImportEditor::SetTopLevelVisibility(TCodeItem& type) {
    const bool isNested = (type.GetModifiers() * TModifiers{mdPrivate, mdProtected}) && type.Kind != ckUses;
    if (isNested) BatchModify({&type}, mdInternal, VisibilityModifiers);
}
