#include "engine/csharp/Statements.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/NewParameters.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/Conditionals.h"
#include "refactoring/csharp/CSharpImportEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/TypeParameters.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

// Types

int TCSharpModuleEditor::AddType(TCodeItem* near, TClassKind kind, const TLines& members,
                                 const std::wstring& ancestor) {
    if (kind == clUndefined) return -1;
    TEditBracket edit(*this);
    TClassItem type(kind);
    type.Ancestor = ancestor;
    return AddTypeTo(TypeContainer(near), type, members);
}

// The class that copied members come from, when they use its type parameters.
const TClassItem* TCSharpModuleEditor::GenericSource(const TCSharpImportEditor& import, const TClassItem& type) {
    auto& from = import.FirstType();
    std::wstring code;
    for (auto& member : from.Children)
        code += member->GetDeclaration() + L" ";
    if (!type.IsInterface() && from.BlockPos) code += JoinLines(import.BlockBody(from));
    return UsesTypeParametersOf(from, code) ? &from : nullptr;
}

int TCSharpModuleEditor::AddTypeTo(TCodeItem& container, TClassItem& type, const TLines& members) {
    type.DetachedOwner = &container;
    auto name = GetSelectedWord();
    if (!Language().Validator().IsValidIdentifier(name)) name = type.GetTypePrefix() + L"Default";
    type.Name = container.UniqueChildName(name);
    auto* base = dynamic_cast<TClassItem*>(GetModule().FindItemByName(type.Ancestor, type.Kind));
    if (base && type.SupportsInterfaces()) type.Interfaces = base->Interfaces;
    if (base) type.Visibility = FittingVisibility(base->Visibility, container);   // nobody else can inherit from it
    std::optional<TCSharpImportEditor> import;
    auto* source = members.empty() ? nullptr : GenericSource(import.emplace(members, *this), type);
    if (source && !source->TypeConstraints.empty())   // which may name what others don't see
        type.Visibility = FittingVisibility(source->Visibility, container);
    const auto prolog = EditNew(type);
    if (!prolog) return -1;
    if (base) TakeTypeParameters(type, *base, type.AncestorText());
    if (source) TakeTypeParameters(type, *source, source->Name);

    if (type.Classifier().IsDefaultAncestor(type.Ancestor)) type.Ancestor.clear();
    auto& added = static_cast<TClassItem&>(InsertType(container, type, *prolog, TypeLines(type)));
    EditResult.SetEntityLine(added.LineNr);
    if (!members.empty()) PasteLines(*this, &added, &added, members);
    EditResult.SetCursor(added.LineNr, added.LineNr, -1);
    return added.LineNr;
}

void TCSharpModuleEditor::AddTypeAtCursor(TClassKind kind) {
    auto* container = GetCursorItems().Container;
    AddType(container, kind, {}, std::wstring(Language().GetClassifier(kind).DefaultAncestor));
}

void TCSharpModuleEditor::AddDescendantAtCursor() {
    auto& base = ClassAtCursor({ckClass, ckInterface});
    TEditBracket edit(*this);
    TClassItem type(base.ClassKind());
    type.Ancestor = base.Name;
    AddTypeTo(*base.Parent, type, {});
}

void TCSharpModuleEditor::ChangeAncestor(TClassItem& type, const std::wstring& name) {
    RefuseBadFormat(type);
    TEditBracket edit(*this);
    type.ChangeAncestor(name);
    RewriteDeclaration(type);
    EditResult.SetEntityLine(type.LineNr);
    EditResult.SetCursor(type.LineNr, type.LineNr, -1);
}

// Delegates

void TCSharpModuleEditor::AddNewDelegate(TCodeItem& container, TDelegateItem& description) {
    TDelegateItem proposed;
    proposed.Assign(description);
    const auto prolog = EditNew(description);
    if (!prolog) return;
    TakeTypeParameters(description, proposed, description.GetDataName() + L" " + description.Parameters);
    auto& added = InsertType(container, description, *prolog, HeadingLines(description));
    Select(added);
    EditResult.SetCursor(added.LineNr, added.LineNr, -1);
}

void TCSharpModuleEditor::AddDelegate(TCodeItem* near) {
    TEditBracket edit(*this);
    const bool takesDelegates = near && Language().ClassifierOfItemKind(near->Kind).ChildKinds.Has(ckDelegate);
    auto& container = takesDelegates ? *near : TypeContainer(near);
    TDelegateItem description;
    description.DetachedOwner = &container;
    description.MethodKind = mkMethod;
    description.Name = container.UniqueChildName(L"NewDelegate");
    AddNewDelegate(container, description);
}

void TCSharpModuleEditor::AddDelegateAtCursor() { AddDelegate(GetCursorItems().Container); }

// That of an extension method
static std::wstring WithoutThis(const std::wstring& parameters) {
    TParamList list(parameters, lanCSharp);
    if (list.Items.empty() || list.Items[0].Modifier != pmThis) return parameters;
    list.Items[0].Modifier = pmNone;
    return list.GetDeclaration();
}

static bool NamesTypeOf(const std::wstring& signature, const TCodeItem& type) {
    const auto names = UsedIdentifiers(signature, lanCSharp);
    constexpr TCodeItems types = ClassKinds + TCodeItems{ckDelegate, ckEnum};
    return std::ranges::any_of(type.Children, [&](auto& child) {
        return types.Has(child->Kind) && std::ranges::find(names, child->Name) != names.end();
    });
}

void TCSharpModuleEditor::DelegateFromMethod(TCodeItem* near, TProcItem& method) {
    TEditBracket edit(*this);
    const auto signature = method.GetDataName() + L" " + method.Parameters;
    auto* owner = method.GetOwnerItem();
    const bool isLocal = owner && NamesTypeOf(signature, *owner);   // it can be seen only there
    auto& container = isLocal ? *owner : TypeContainer(near);
    auto& names = Language().Validator();
    TDelegateItem description;
    description.DetachedOwner = &container;
    description.MethodKind = mkMethod;
    if (isLocal)
        description.Visibility = method.Visibility;
    else if (owner && owner->Parent == &container && owner->Visibility != scPublic)
        description.Visibility = owner->Visibility;   // the signature may name it
    description.Parameters = WithoutThis(method.Parameters);
    description.SetDataName(method.GetDataName());
    TLines typeParameters;
    for (const TCodeItem* item = &method; item && item != &container; item = item->Parent) {
        if (item != &method && !UsesTypeParametersOf(*item, signature)) continue;
        const auto own = TypeParametersOf(*item);
        typeParameters.insert(typeParameters.begin(), own.begin(), own.end());
        description.TypeConstraints = Trim(item->TypeConstraints + L" " + description.TypeConstraints);
    }
    const auto name = names.RemoveGenericSuffix(names.UnqualifiedName(method.Name)) + L"Event";
    description.Name = container.UniqueChildName(
        typeParameters.empty() ? name : name + L"<" + JoinStrings(typeParameters, L", ") + L">");
    AddNewDelegate(container, description);
}

void TCSharpModuleEditor::DelegateFromMethodAtCursor() {
    auto* method = dynamic_cast<TMethodItem*>(EntityAtCursor(true));
    if (!method) throw EZERavuvException(L"Only procedure and method signatures can be used to create delegates");
    DelegateFromMethod(nullptr, *method);
}

// Members

void TCSharpModuleEditor::AddMemberToClass(TClassItem& container, TCodeItemKind kind, const std::wstring& name) {
    switch (kind) {
    case ckField: return AddField(container, name);
    case ckMethod: return AddMethod(container, name);
    case ckProperty: return AddProperty(container, name);
    case ckEvent: return AddEvent(container, name);
    default: NotImplemented();
    }
}

void TCSharpModuleEditor::AddField(TClassItem& container, const std::wstring& name) {
    TEditBracket edit(*this);
    TFieldEditInfo field(&container, *Designer);
    field.Name = NewMemberName(name, container, GetPreferences().StateFieldName(L"NewField"));
    field.Visibility = FittingVisibility(scStrictPrivate, container);
    if (IsStatic(container)) field.FieldKind = fkStatic;
    field.SetDataName(DataTypeName(lanCSharp, dtInteger));
    if (auto caret = EditorInterface->GetCursorPos()) {
        const auto line = GetSourceLine(caret->Line);
        const auto type = GuessCSharpValueType(line.substr(std::min(line.size(), size_t(caret->Column))));
        if (!type.empty()) field.SetDataName(type);
    }
    const auto prolog = EditNew(field);
    if (!prolog) return;
    GenerateCreationalCode(field.Creational);
    InsertField(container, field, *prolog);
}

// The wizard for constants brings the field that it has made.
void TCSharpModuleEditor::AddMethodFromInfo(TCodeItem& container, TMemberItem& member, const TLines& prolog) {
    if (auto* field = dynamic_cast<TFieldItem*>(&member)) InsertField(container, *field, prolog);
}

// Where the user goes on to write: at the "TODO", or else in the last line of the body, behind what is inherited.
static TTextPos PlaceToWrite(const TCSharpModuleEditor& editor, const TCodeItem& method) {
    const int begin = method.LineNr, end = method.GetEndLine();
    for (int line = begin; line < end; line++)
        if (editor.Options.IsToDoLine(editor.GetSourceLine(line))) return {line, -1};
    const int last = end - 1 > begin ? end - 1 : end;
    const auto code = editor.GetSourceLine(last);
    return {last, Trim(code).starts_with(L"base.") ? int(code.size()) : -1};
}

void TCSharpModuleEditor::AddMethod(TClassItem& container, const std::wstring& name, const TDelegateItem* signature) {
    TEditBracket edit(*this);
    TMethodInfoItem method(Options.AppendMembers() ? imAppend : imSorted);
    method.DetachedOwner = &container;
    method.MethodKind = mkMethod;
    if (EditorInterface->GetCursorPos())
        if (const auto at = GetCursorItems(); at.Container == &container) method.CurrentMethod = at.Entity;
    method.Visibility = FittingVisibility(Options.AddMethodVisibility, container);
    method.SetDirective(pdStatic, IsStatic(container));
    std::wstring wanted = name;
    if (signature && name.empty()) {   // it handles the event of that type
        wanted = HandlerNameOf(signature->Name);
        method.Parameters = signature->Parameters;
        method.SetDataName(signature->GetDataName());
        method.Visibility = FittingVisibility(scStrictPrivate, container);
    }
    method.Name = NewMemberName(wanted, container, L"NewMethod");
    method.AddToDoItem = Options.AddToDoItem;
    method.ImplementationSnippet = L"Default method body";
    const auto prolog = EditNew(method);
    if (!prolog) return;

    auto& added = InsertMethod(container, method, *prolog, MethodBody(method));
    if (container.ClassKind() == clClass) Options.AddMethodVisibility = method.Visibility;
    const auto caret = PlaceToWrite(*this, added);
    EditResult.SetCursor(added.LineNr, caret.Line, caret.Column);
    EditorInterface->DropBookmark({added.LineNr + 1, 0}, MainOptions().AddMethodBookmark);
}

void TCSharpModuleEditor::AddFactoryMethod(TClassItem* type) {
    if (!type || type->Kind != ckClass) throw EZERavuvException(L"Unable to create factory method in this classifier");
    TEditBracket edit(*this);
    TMethodItem method;
    method.DetachedOwner = type;
    method.MethodKind = mkMethod;
    method.Visibility = scPublic;
    method.SetDirective(pdStatic, true);
    method.SetDataName(type->Name);
    method.Name = type->UniqueChildName(L"Create" + type->GetNameWithoutPrefix(true));
    InsertMethod(*type, method, {}, {Format(L"return new %s();", type->Name)});
}

void TCSharpModuleEditor::ApplyMethodSnippet(const TItemList& items, const std::wstring& snippet) {
    TEditBracket edit(*this);
    for (auto* item : items) {
        auto* method = dynamic_cast<TMethodItem*>(item);
        if (!method || !method->BlockPos || !method->RequiresBody()) continue;
        InsertIntoBlock(*method, SnippetLines(MethodSnippets, snippet, MethodMacros(*method)), true);
        if (CallsBaseConstructor(*method, snippet)) CallBaseConstructor(*method, method->Parameters);
    }
}

void TCSharpModuleEditor::AddParameter() { RunParamWizard(*this, pwAdd, ckMethod); }

// Constructors and destructors

// The statement of the body with its first "return"
static std::optional<TTextPos> FirstToLeaveBlock(const TLines& source, const TTextRange& block) {
    TCodeReader reader(source, lanCSharp, block.Start, {tkComment, tkDirective});
    while (reader.Next() != tkEnd && reader.Start() < block.End) {
        if (!reader.IsWord(L"return")) continue;
        const auto place = CSharpExpressionAt(source, block.Start, reader.Start());
        if (place.Evaluation != TCSharpExpressionPlace::InFunction) return place.Outermost;
    }
    return {};
}

// Above what may end the constructor before
void TCSharpModuleEditor::InsertConstruction(TMethodItem& constructor, TLines lines) {
    if (lines.empty()) return;
    const auto leaves = FirstToLeaveBlock(Lines(), BlockRange(constructor));
    if (!leaves) return InsertIntoBlock(constructor, std::move(lines), true);
    const int column = leaves->Column;
    if (!IsBlank(GetSourceLine(leaves->Line).substr(0, size_t(column)))) {
        ReplaceTextRange({*leaves, *leaves}, JoinStrings(lines, L" ") + L" ");
        return Reread(constructor);
    }
    IndentCode(lines, lanCSharp, LineIndent(leaves->Line));
    ConvertCodeIndent(lines, lanCSharp, Options.IndentWidth(), Options.UseTabs);
    InsertLines(Conditionals().CommentAbove(leaves->Line), lines, rtKeep);
}

void TCSharpModuleEditor::GenerateCreationalCode(TCreationalWizardData& data) {
    auto* type = data.GetClassItem();
    if (!type) return;
    TEditBracket edit(*this);
    const auto construction = SplitLines(data.GetConstructionCode()),
               destruction = SplitLines(data.GetDestructionCode());
    if (data.IsNewConstructor()) {
        TMethodItem method;
        method.AssignData(*data.Constructor);
        method.DetachedOwner = type;
        method.Name = Language().Validator().RemoveGenericSuffix(type->Name);
        method.MethodKind = mkConstructor;
        if (IsStatic(*type)) method.SetModifiers(mdStatic);
        data.AddConstructorParams(method);
        auto& added = InsertMethod(*type, method, {}, construction);
        if (!IsBlank(data.Constructor->Parameters)) CallBaseConstructor(added, data.Constructor->Parameters);
    } else if (data.Constructor && data.Constructor->BlockPos) {
        CheckNewParameters(*this, *data.Constructor, data);
        InsertConstruction(*data.Constructor, construction);
        const auto parameters = data.Constructor->Parameters;
        data.AddConstructorParams(*data.Constructor);
        if (data.Constructor->Parameters != parameters) RewriteDeclaration(*data.Constructor);
    }
    if (data.IsNewDestructor()) {
        TMethodItem method;
        method.DetachedOwner = type;
        method.Name = Language().Validator().RemoveGenericSuffix(type->Name);
        method.MethodKind = mkDestructor;
        InsertMethod(*type, method, {}, destruction);
    } else if (data.Destructor && data.Destructor->BlockPos) {
        InsertIntoBlock(*data.Destructor, destruction, false);
    }
}
