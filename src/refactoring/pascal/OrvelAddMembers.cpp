#include "engine/editor/EntityCommands.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/code/ParamDetection.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/TypeParameters.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "session/MainOptions.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

// Adding members to a class.

void TOrvelEditor::AddMemberToClass(TClassItem& type, TCodeItemKind kind, const std::wstring& name) {
    switch (kind) {
    case ckField: return AddField(type, name);
    case ckMethod: return AddMethod(type, name);
    case ckProperty: return AddProperty(type, name);
    case ckEvent: return AddEvent(type, name);
    case ckResClause: return AddResolutionClause(type);
    default: NotImplemented();
    }
}

// What the code at the caret says

std::wstring TOrvelEditor::ProposeMemberName(const std::wstring& name, const TCodeItem& container,
                                             const std::wstring& defaultName) const {
    auto proposed = name.empty() ? Trim(GetSelectedWord()) : name;
    std::wstring moduleName;
    const bool isType = name.empty() &&
                        (DataTypeOfName(lanPascal, proposed) != dtUserDefined ||
                         GetModule().FindItemByName(proposed, TypeKinds) || FindType(proposed, TypeKinds, moduleName));
    if (!IsFreeWord(proposed) || isType || SameText(proposed, container.Name)) proposed = defaultName;
    return container.UniqueChildName(proposed);
}

TVisibility TOrvelEditor::VisibilityAtCursor(const TClassItem& type, TVisibility other) const {
    const int line = EditorInterface->GetCursorPos().value_or(TTextPos{-1}).Line;
    const bool isInside = type.LineNr >= 0 && line >= type.GetHeaderEndLine() && line <= type.GetEndLine();
    const TCodeItem* nearest = nullptr;
    for (auto& child : type.Children)
        if (isInside && child->LineNr >= 0 && child->LineNr <= line && (!nearest || child->LineNr >= nearest->LineNr))
            nearest = child.get();
    if (nearest) return nearest->Visibility;
    return IsPlainRecord(type) ? scDefault : other;
}

static TMethodImplItem* ImplementationAtCursor(TOrvelEditor& editor, const TClassItem& type) {
    const auto caret = editor.EditorInterface->GetCursorPos();
    auto* item = caret ? FindChildItemAtLine(editor.GetModule(), caret->Line) : nullptr;
    while (item && item->Parent && dynamic_cast<TProcItem*>(item->Parent))
        item = item->Parent;
    auto* body = dynamic_cast<TMethodImplItem*>(item);
    return body && SameText(body->RefBaseClass, type.GetFullArityName()) ? body : nullptr;
}

namespace {
// The assignment at the caret, inside a routine.
struct TAssignmentAtCursor {
    explicit TAssignmentAtCursor(TOrvelEditor& editor) : Statement(editor.Lines()) {
        auto* routine = editor.CursorInRoutineBody();
        if (!routine) return;
        Caret = *editor.EditorInterface->GetCursorPos();
        Detector = editor.CreateParamDetector(editor.GetCursorItems().Container, *routine);
        Statement.Analyze(Caret.Line);
    }
    TTextPos Caret;
    std::unique_ptr<TPascalParamDetector> Detector;   // null: the caret is in no routine
    TPascalAssignmentAnalyzer Statement;
};
}

void TOrvelEditor::GuessField(TFieldItem& field, const std::wstring& name) {
    auto& type = *field.GetOwnerItem();
    field.Name = name;
    field.SetDataType(0);
    try {
        const TAssignmentAtCursor at(*this);
        const auto& statement = at.Statement;
        if (at.Detector && statement.HasAssignment && !statement.HasFor) {
            auto caret = at.Caret;
            const bool isNew = name.empty() && !EditorInterface->HasSelection() &&
                               !at.Detector->IsKnownName(statement.Target) &&
                               ProposeMemberName(statement.Target, type, {}) == statement.Target;
            if (isNew) {
                field.Name = statement.Target;
                caret = statement.Statement.Start;
            }
            const bool takesValue = statement.IsBeforeAssignment(caret);
            field.SetDataName(at.Detector->GetExpressionType(takesValue ? statement.Value : statement.Target));
        }
    } catch (const EError&) {}   // the user says it himself
    field.Name = ProposeMemberName(field.Name, type, GetPreferences().StateFieldPrefix + L"Field");
}

void TOrvelEditor::GuessProperty(TPropertyItem& property) {
    property.SetDataType(0);
    try {
        const TAssignmentAtCursor at(*this);
        const auto& statement = at.Statement;
        if (!at.Detector || !statement.HasValue) return;
        const bool isInValue = statement.IsInValue(at.Caret);
        property.SetDataName(at.Detector->GetExpressionType(isInValue ? statement.Target : statement.Value));
    } catch (const EError&) {}
}

// Fields

void TOrvelEditor::AddField(TClassItem& type, const std::wstring& name) {
    TEditBracket edit(*this);
    TFieldEditInfo item(&type, *Designer);
    GuessField(item, name);
    item.Visibility = Preferred(type, IsPlainRecord(type) ? scPublic : GetPreferences().StateFieldVisibility());
    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;
    item.Visibility = Adjusted(type, item.Visibility);
    EnsureClassBlock(type);
    GenerateCreationalCode(item.Creational);
    WriteMember(type, item, *prolog);
    CompleteUsesForItem(item, type.IsPublic());
}

// Methods

void TOrvelEditor::AddMethod(TClassItem& type, const std::wstring& name, const TDelegateItem* delegate) {
    TEditBracket edit(*this);
    TMethodInfoItem item(Options.AppendMembers() ? imAppend : imSorted);
    item.CurrentMethod = ImplementationAtCursor(*this, type);
    item.DetachedOwner = &type;
    const bool isHandler = delegate && name.empty();
    item.Visibility = isHandler ? Preferred(type, GetPreferences().EventhandlerVisibility)
                                : VisibilityAtCursor(type, Options.AddMethodVisibility);
    if (isHandler)
        TakeSignature(item, *delegate);
    else
        GuessRoutineSignature(item);
    item.Visibility = Adjusted(type, item.Visibility);
    item.Name = ProposeMemberName(isHandler ? HandlerNameOf(delegate->Name) : name, type, L"NewMethod");
    if (type.IsInterface()) item.CallConvention = GetPreferences().IntfCallConvention;
    item.ImplementationSnippet = L"Default method body";
    item.AddToDoItem = Options.AddToDoItem;

    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;
    item.Visibility = Adjusted(type, item.Visibility);
    if (type.ClassKind() == clClass) Options.AddMethodVisibility = item.Visibility;
    WriteNewMethod(type, item, *prolog);
}

void TOrvelEditor::WriteNewMethod(TClassItem& type, TMethodInfoItem& item, TBasePrologEditor& prolog) {
    if (item.MarkOverload) {
        MakeOverloadSiblings(item);
        MakeOverloads({&item});
    }
    WriteMember(type, item, prolog);
    EditResult.SetEntityLine(type.LineNr);
    if (item.RequiresBody()) DropMethodBookmark(InsertMethodBody(type, item, GetNewMethodBody(item)));
    CompleteUsesForItem(item, type.IsPublic());
}

// Into the new body
void TOrvelEditor::DropMethodBookmark(int line) {
    EditorInterface->DropBookmark({line + 2, 0}, MainOptions().AddMethodBookmark);
}

void TOrvelEditor::AddFactoryMethod(TClassItem* type) {
    if (!type || type->Kind != ckClass) throw EZERavuvException(L"Unable to create factory method in this classifier");
    TEditBracket edit(*this);
    TMethodItem item;
    item.DetachedOwner = type;
    item.Name = type->UniqueChildName(L"Create" + type->GetNameWithoutPrefix(true));
    item.SetClassMethod(true);
    item.MethodKind = mkFunction;
    item.SetDataName(type->Name);
    item.Visibility = Adjusted(*type, scPublic);
    std::wstring arguments;
    if (auto* constructor = dynamic_cast<TMethodItem*>(type->FindChild(L"Create", ckMethod))) {
        item.Parameters = constructor->Parameters;
        arguments = constructor->GetParenthesizedParams();
    }
    WriteMember(*type, item);
    InsertMethodBody(*type, item, Format(L"Result := %s.Create%s;", type->Name, arguments));
}

void TOrvelEditor::ApplyMethodSnippet(const TItemList& members, const std::wstring& snippet) {
    TEditBracket edit(*this);
    auto methods = members;
    SortByPosition(methods);
    for (auto item = methods.rbegin(); item != methods.rend(); ++item) {
        auto* method = dynamic_cast<TMethodItem*>(*item);
        auto* type = method ? method->GetOwnerClass() : nullptr;
        if (!type || !method->RequiresBody()) continue;
        TMethodInfoItem info(imSorted, mdEdit);
        info.Assign(*method);
        info.DetachedOwner = type;
        info.ImplementationSnippet = snippet;
        const auto body = GenerateMethodImplementation(info);
        if (!method->ImplRef)
            InsertMethodBody(*type, *method, body);
        else if (!IsBlank(body))
            InsertStatements(*method->ImplRef, body, bpEnd);
    }
}

// Properties

void TOrvelEditor::NameAccessors(TPropertyItem& property) {
    auto& links = static_cast<const TPropertyLinks&>(property.GetLinks());
    auto take = [&](TRWAccessEx access, std::wstring& spec, const std::wstring& method) {
        if (access == rwCustom) return;
        std::wstring name;
        if (access == rwField) name = property.GetStateFieldName();
        if (access == rwMethod) name = method;
        if (!SameText(spec, name)) spec = name;
    };
    take(links.Read.Kind, property.ReadSpec, property.GetReadMethodName());
    take(links.Write.Kind, property.WriteSpec, property.GetWriteMethodName());
}

void TOrvelEditor::AddProperty(TClassItem& type, const std::wstring& name) {
    TEditBracket edit(*this);
    TPropertyEditInfo item(&type, *Designer);
    item.Name = ProposeMemberName(name, type, L"NewProperty");
    GuessProperty(item);
    item.Visibility = Adjusted(type, VisibilityAtCursor(type, Options.AddPropertyVisibility));
    InitPropertyLinks(type, item.GetLinksAs<TPascalPropertyEditLinks>());
    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;
    item.Visibility = Adjusted(type, item.Visibility);
    if (type.ClassKind() == clClass) Options.AddPropertyVisibility = item.Visibility;
    EnsureClassBlock(type);
    GenerateCreationalCode(item.Creational);
    WriteNewProperty(type, item, *prolog);
}

void TOrvelEditor::WriteNewProperty(TClassItem& type, TPropertyItem& item, TBasePrologEditor& prolog) {
    NameAccessors(item);
    AddAccessors(type, item);
    WriteMember(type, item, prolog);
    CompleteUsesForItem(item, type.IsPublic());
}

void TOrvelEditor::BreakupProperty(TPropertyItem& property) { DeleteEntity(*this, property); }

void TOrvelEditor::AddIndexer(TClassItem& type) {
    if (type.ClassKind() != clClass && type.ClassKind() != clRecord)
        throw EZERavuvException(L"Classifier does not support indexer implementation.");
    TEditBracket edit(*this);
    TIndexerTemplateInfo item(&type, *Designer);
    item.Name = type.UniqueChildName(L"Items");
    item.SetDataType(0);
    item.Visibility = Adjusted(type, scPublic);
    item.SetDirective(prArray, true);
    item.SetDirective(prDefaultArray, true);
    item.ArrayStr = L"Index: Integer";
    auto& links = item.GetLinksAs<TPascalPropertyEditLinks>();
    links.SetterValueIsConst = true;
    links.SetterValueName = GetPreferences().SetterParam();
    links.Read.Kind = links.Write.Kind = rwMethod;
    links.ReadVisibility = links.WriteVisibility = Preferred(type, GetPreferences().AccessVisibility());
    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;

    item.Visibility = Adjusted(type, item.Visibility);
    EnsureClassBlock(type);
    const auto macros = GetAccessorMacros(item);
    auto& code = item.Implementation;
    for (auto& member : item.Creational.Members)
        for (auto* statements : {&member.ConstructionCode, &member.DestructionCode})
            *statements = TrimRight(Templates().ExpandMacros(*statements, macros));
    GenerateCreationalCode(item.Creational);
    const TBackgroundSnippet getter(lanPascal, GetterSnippets, L"Indexer Implementation", code.GetterCode);
    const TBackgroundSnippet setter(lanPascal, SetterSnippets, L"Indexer Implementation", code.SetterCode);
    links.GetterSnippet = getter.GetName();
    links.SetterSnippet = setter.GetName();
    WriteNewProperty(type, item, *prolog);
    if (!code.FileName.empty()) InsertClassTemplate(*this, &type, code.FileName, macros);
}

// Events

void TOrvelEditor::AddEvent(TClassItem& type, const std::wstring& name, const TDelegateItem* delegate) {
    TEditBracket edit(*this);
    const bool isOfType = delegate && name.empty();
    TEventInfoItem item;
    item.DetachedOwner = &type;
    item.SetDataName(isOfType ? delegate->Name : IsDelphi() ? L"TNotifyEvent" : L"EventHandler");
    item.Name = ProposeMemberName(isOfType ? L"On" + HandlerNameOf(delegate->Name) : name, type, L"OnEvent");
    item.Visibility = Adjusted(type, LastEventVisibility);
    auto& preferences = GetPreferences();
    auto& links = item.GetLinksAs<TPascalPropertyEditLinks>();
    links.SetterValueIsConst = preferences.PropConstWriteParam;
    links.SetterValueName = preferences.SetterParam();
    const bool isVirtual = type.Classifier().BindingKinds.Has(bkVirtual);
    item.DispatchBinding = isVirtual ? preferences.EventDispatchBinding : bkStatic;
    item.DispatchVisibility = Preferred(type, preferences.EventDispatchVisibility);

    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;
    item.Visibility = Adjusted(type, item.Visibility);
    if (type.ClassKind() == clClass || type.ClassKind() == clRecord) LastEventVisibility = item.Visibility;
    const bool isBare = links.Read.Kind == rwNone && links.Write.Kind == rwNone;
    if (IsDelphi() && isBare)   // Delphi's events are properties, which need something to read
        links.Read.Kind = links.Write.Kind = type.IsInterface() ? rwMethod : rwField;
    NameAccessors(item);
    AddAccessors(type, item);
    AddEventDispatchMethod(type, item);
    WriteMember(type, item, *prolog);
    EditResult.SetEntityLine(type.LineNr);
    CompleteUsesForItem(item, type.IsPublic());
}

// The sender of an event is who fires it, so the method needs no parameter for it.
static std::wstring DispatchArguments(TMethodItem& method) {
    try {
        auto params = method.NewParamList();
        auto arguments = params.GetArgumentList();
        if (params.Items.empty()) return {};
        auto& first = params.Items[0];
        const bool isSender = SameText(first.Name, L"Sender") &&
                              (SameText(first.TypeName, L"TObject") || SameText(first.TypeName, L"System.object") ||
                               SameText(first.TypeName, L"object"));
        if (isSender) {
            arguments.replace(0, first.Name.size(), L"Self");
            params.Items.erase(params.Items.begin());
            method.Parameters = params.GetDeclaration();
        }
        return L"(" + arguments + L")";
    } catch (const EError&) {
        return method.GetParenthesizedParams();
    }
}

void TOrvelEditor::AddEventDispatchMethod(TClassItem& type, const TEventInfoItem& event) {
    if (!event.CreateDispatch || !type.Classifier().ChildKinds.Has(ckField)) return;
    auto& method = type.Add<TMethodItem>();
    method.Name = event.DispatchName;
    method.Visibility = Adjusted(type, event.DispatchVisibility);
    const bool canBind = type.Classifier().BindingKinds.Has(event.DispatchBinding);
    method.SetBindingKind(canBind ? event.DispatchBinding : bkStatic);
    std::wstring arguments = L"(Self)";
    auto delegate = CodeItemModel().FindGlobalDelegate(event.GetDataName(), lanPascal);
    if (delegate) {
        TakeSignature(method, *delegate);
        arguments = DispatchArguments(method);
    } else if (const auto handled = IsDelphi() ? L"" : ArgumentsOfHandler(event.GetDataName()); !handled.empty()) {
        method.Parameters = L"E: " + handled;
        arguments = L"(Self, E)";
    }
    if (auto* known = type.FindChild(method.Name, ckMethod); known && known != &method) {
        MakeOverloadSiblings(method);
        MakeOverloads({&method});
    }
    WriteMember(type, method);
    const auto& handler = event.ReadSpec.empty() ? event.Name : event.ReadSpec;
    const auto call = handler + arguments;
    const auto indent = Spaces(Options.BlockIndention);
    const bool hasResult = method.HasResult() && !method.GetDataName().empty();
    const auto body = hasResult
                          ? Format(L"if Assigned(%s) then\r\n%sResult := %s\r\nelse\r\n%1:sResult := ; // TODO: %3:s",
                                   handler, indent, call, L"provide default value")
                          : Format(L"if Assigned(%s) then %s;", handler, call);
    if (method.RequiresBody()) InsertMethodBody(type, method, body);
    CompleteUsesForItem(method, type.IsPublic());
}

// Method resolution clauses

// The first method of the first interface that has no clause yet.
static std::wstring NewClauseName(const TClassItem& type, const TModuleItem& module) {
    const auto interfaces = type.GetInterfaceList();
    if (interfaces.empty()) return type.UniqueChildName(L"IUnknown._AddRef");
    if (auto* interface = module.FindChild(interfaces[0], ckInterface))
        for (auto& member : interface->Children) {
            const auto name = interfaces[0] + L"." + member->Name;
            if (member->Kind == ckMethod && !type.FindChildByScopedName(name)) return name;
        }
    return type.UniqueChildName(interfaces[0] + L".NotFound");
}

void TOrvelEditor::AddResolutionClause(TClassItem& type) {
    TEditBracket edit(*this);
    TResClauseItem item;
    item.DetachedOwner = &type;
    item.Name = NewClauseName(type, GetModule());
    if (!item.Edit()) return;
    WriteMember(type, item);
    EnsureResClauseTarget(type, item);
}

void TOrvelEditor::EnsureResClauseTarget(TClassItem& type, const TResClauseItem& clause) {
    if (clause.ImplMethod.empty() || type.FindChild(clause.ImplMethod, ckMethod)) return;
    const TQuestion question{Format(L"Implementing method \"%s\" not found.\r\nCreate it?", clause.ImplMethod),
                             {TAnswer::Yes, TAnswer::No}};
    if (Prompts().Ask(question) != TAnswer::Yes) return;
    TMethodInfoItem item(Options.AppendMembers() ? imAppend : imSorted);
    item.DetachedOwner = &type;
    if (auto* method = clause.FindInterfaceMethod(clause.GetInterfaceName(), clause.GetMethodName()))
        item.AssignData(*method);
    else if (clause.MethodKind == mkFunction)
        item.SetDataType(0);
    item.Name = type.UniqueChildName(clause.ImplMethod);
    item.MethodKind = clause.MethodKind;
    item.Visibility = Adjusted(type, scPublic);
    item.AddToDoItem = Options.AddToDoItem;
    item.ImplementationSnippet = L"Default method body";
    auto prolog = CreatePrologEditor(item);
    if (item.Edit()) WriteNewMethod(type, item, *prolog);
}
