#include "engine/editor/TemplateCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/TypeParameters.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

// Accessors

static TCSharpPropertyLinks& LinksOf(TPropertyItem& property) {
    return dynamic_cast<TCSharpPropertyLinks&>(property.GetLinks());
}
static TCSharpPropertyEditLinks& CSharpEditLinksOf(TPropertyItem& property) {
    return property.GetLinksAs<TCSharpPropertyEditLinks>();
}

TDictionary TCSharpModuleEditor::PropertyMacros(const TPropertyItem& property) const {
    auto macros = GetClassNameMacros(property);
    macros.Add(L"PropertyName", property.Name);
    macros.Add(L"PropertyType", property.GetDataName());
    macros.Add(L"FieldName", property.GetStateFieldName());
    if (property.HasDirective(prArray)) {
        macros.Add(L"PropIndexCallParams", property.GetArrayParamsText());
        macros.Add(L"PropIndexType", TypeListOf(property.ArrayStr, lanCSharp));
    }
    return macros;
}

TLines TCSharpModuleEditor::OneAccessor(const wchar_t* keyword, const TLines& body) const {
    if (CSharpOptions().CompactProperties && body.size() <= 1)
        return {Format(L"%s { %s }", keyword, body.empty() ? L"" : Trim(body[0]))};
    TLines lines{keyword};
    AddBlock(lines, body);
    return lines;
}

TLines TCSharpModuleEditor::AccessorBody(TPropertyItem& property, const wchar_t* category,
                                         std::wstring TCSharpPropertyEditLinks::*snippet,
                                         TLines TCSharpCodeLinks::*code) const {
    auto* links = dynamic_cast<TCSharpPropertyEditLinks*>(&property.GetLinks());
    if (links && !(links->*snippet).empty()) return SnippetLines(category, links->*snippet, PropertyMacros(property));
    auto* codeLinks = dynamic_cast<TCSharpCodeLinks*>(links);
    return codeLinks ? codeLinks->*code : TLines();
}

TLines TCSharpModuleEditor::GetterLines(TPropertyItem& property) const {
    return OneAccessor(L"get", AccessorBody(property, GetterSnippets, &TCSharpPropertyEditLinks::GetterSnippet,
                                            &TCSharpCodeLinks::Getter));
}

static bool IsTypeParameter(const std::wstring& typeName, const TCodeItem* around) {
    for (; around; around = around->Parent)
        if (const auto names = TypeParametersOf(*around); std::ranges::find(names, typeName) != names.end())
            return true;
    return false;
}

TLines TCSharpModuleEditor::SetterLines(TPropertyItem& property) const {
    auto* links = dynamic_cast<TCSharpPropertyEditLinks*>(&property.GetLinks());
    const bool compares = links && links->SetterSnippet == L"Ext. Write Code";
    if (compares && IsTypeParameter(property.GetDataName(), property.GetOwnerItem()))   // T may have no "!="
        links->SetterSnippet = L"Write Code";
    return OneAccessor(L"set", AccessorBody(property, SetterSnippets, &TCSharpPropertyEditLinks::SetterSnippet,
                                            &TCSharpCodeLinks::Setter));
}

TLines TCSharpModuleEditor::AccessorLines(TPropertyItem& property) const {
    auto& links = LinksOf(property);
    TLines lines;
    if (links.Read.Kind != rwNone) lines = GetterLines(property);
    if (links.Write.Kind == rwNone) return lines;
    const auto setter = SetterLines(property);
    if (!lines.empty() && setter.size() > 1 && CSharpOptions().EmptyLineBeforeSetter) lines.emplace_back();
    lines.insert(lines.end(), setter.begin(), setter.end());
    return lines;
}

std::wstring TCSharpModuleEditor::AccessorsText(TPropertyItem& property) const {
    auto& links = LinksOf(property);
    return std::wstring(L"{ ") + (links.Read.Kind != rwNone ? L"get; " : L"") +
           (links.Write.Kind != rwNone ? L"set; " : L"") + L"}";
}

// Properties

void TCSharpModuleEditor::InitPropertyLinks(TPropertyItem& property, const TCodeItem& container) const {
    auto& preferences = GetPreferences();
    auto& classifier = Language().ClassifierOfItemKind(container.Kind);
    auto& links = CSharpEditLinksOf(property);
    links.Read.Kind = preferences.DefaultReadAccess == rwMethod ? rwMethod : rwNone;
    links.Write.Kind = preferences.DefaultWriteAccess == rwMethod ? rwMethod : rwNone;
    links.HasStateField = preferences.PropStateField && classifier.ChildKinds.Has(ckField);
    if (!classifier.MembersRequireBodies) return;
    links.GetterSnippet = preferences.PropReadSnippet;
    links.SetterSnippet = preferences.PropWriteSnippet;
}

void TCSharpModuleEditor::CreateStateField(TCodeItem& container, TPropertyItem& property) {
    const auto name = property.GetStateFieldName();
    if (auto* known = container.FindChildByScopedName(name)) {
        auto* field = dynamic_cast<TFieldItem*>(known);
        if (!field)
            LWQMsgSrv().AddMessageFmt(L"Cannot create property state field: a %s %s already exists",
                                      KindCaption(known->Kind, lanCSharp), name);
        else if (field->GetDataName() != property.GetDataName())
            LWQMsgSrv().AddMessageFmt(
                L"Cannot create property state field: a field %s with a different type already exists", name);
        return;
    }
    TFieldItem field;
    field.DetachedOwner = &container;
    field.Name = name;
    field.Visibility = GetPreferences().StateFieldVisibility();
    field.SetDataName(property.GetDataName());
    field.FieldKind = property.IsStatic() ? fkStatic : fkInstance;
    InsertField(container, field, {});
}

TLines TCSharpModuleEditor::PropertyLines(TPropertyItem& property) const {
    TLines lines{property.GetDeclaration()};
    if (property.RequiresAccessorBodies())
        AddBlock(lines, AccessorLines(property));
    else
        lines[0] += L" " + AccessorsText(property);
    return lines;
}

TPropertyItem& TCSharpModuleEditor::InsertProperty(TCodeItem& container, TPropertyItem& description,
                                                   const TLines& prolog) {
    PrepareContainer(container);
    description.Visibility = FittingVisibility(description.Visibility, container);
    const bool hasBodies = description.RequiresAccessorBodies();
    if (hasBodies && LinksOf(description).HasStateField) CreateStateField(container, description);
    auto lines = prolog;
    const auto code = PropertyLines(description);
    lines.insert(lines.end(), code.begin(), code.end());
    auto& property = InsertEntity(container, NewMemberLine(container, description), lines,
                                  hasBodies ? gpAround : gpNone);
    Select(property);
    return static_cast<TPropertyItem&>(Checked(property, description));
}

void TCSharpModuleEditor::AddProperty(TClassItem& container, const std::wstring& name) {
    TEditBracket edit(*this);
    TPropertyEditInfo property(&container, *Designer);
    property.Name = NewMemberName(name, container, L"NewProperty");
    property.SetDataName(DataTypeName(lanCSharp, dtInteger));
    property.Visibility = FittingVisibility(scPublic, container);
    property.SetStatic(IsStatic(container));
    InitPropertyLinks(property, container);
    const auto prolog = EditNew(property);
    if (!prolog) return;
    GenerateCreationalCode(property.Creational);
    const int line = InsertProperty(container, property, *prolog).LineNr;
    EditResult.SetCursor(line, line, -1);
}

// Indexers

void TCSharpModuleEditor::AddIndexer(TClassItem& type) {
    const bool takesBodies = type.Classifier().MembersRequireBodies;
    if (!takesBodies || IsStatic(type) || TCodeItems{ckHelper, ckRecordHelper}.Has(type.Kind))
        throw EZERavuvException(L"Classifier does not support indexer implementation.");
    TEditBracket edit(*this);
    TIndexerTemplateInfo indexer(&type, *Designer);
    indexer.Name = L"this";
    indexer.SetDataName(DataTypeName(lanCSharp, dtInteger));
    indexer.Visibility = FittingVisibility(scPublic, type);
    indexer.Directives = {prArray, prDefaultArray};
    indexer.ArrayStr = L"int index";
    auto& links = CSharpEditLinksOf(indexer);
    links.Read.Kind = links.Write.Kind = rwMethod;
    const auto prolog = EditNew(indexer);
    if (!prolog) return;

    const auto macros = PropertyMacros(indexer);
    for (auto& member : indexer.Creational.Members)
        for (auto* code : {&member.ConstructionCode, &member.DestructionCode})
            *code = TrimRight(Templates().ExpandMacros(*code, macros));
    GenerateCreationalCode(indexer.Creational);
    const auto toDo = Options.AddToDoItem ? GetToDoText(*this, type.Name + L"." + indexer.Name) : std::wstring();
    auto codeOrToDo = [&](const std::wstring& code) { return code.empty() ? toDo : code; };
    const TBackgroundSnippet getter(lanCSharp, GetterSnippets, L"Indexer Implementation",
                                    codeOrToDo(indexer.Implementation.GetterCode));
    const TBackgroundSnippet setter(lanCSharp, SetterSnippets, L"Indexer Implementation",
                                    codeOrToDo(indexer.Implementation.SetterCode));
    links.GetterSnippet = getter.GetName();
    links.SetterSnippet = setter.GetName();
    const int line = InsertProperty(type, indexer, *prolog).LineNr;
    EditResult.SetCursor(line, line, -1);
    if (!indexer.Implementation.FileName.empty())
        InsertClassTemplate(*this, &type, indexer.Implementation.FileName, macros);
}

// Events

void TCSharpModuleEditor::PrepareDispatch(TEventInfoItem& event, const TCodeItem& container) const {
    const bool isVirtual = ClassifierOf(container).BindingKinds.Has(bkVirtual);
    event.DispatchBinding = isVirtual ? GetPreferences().EventDispatchBinding : bkStatic;
    event.DispatchVisibility = FittingVisibility(GetPreferences().EventDispatchVisibility, container);
}

TLines TCSharpModuleEditor::EventAccessorLines() const {
    TLines lines;
    for (auto* keyword : {L"add", L"remove"}) {
        lines.emplace_back(keyword);
        AddBlock(lines, {});
    }
    return lines;
}

TLines TCSharpModuleEditor::EventLines(const TEventItem& event) const {
    TLines lines{event.GetDeclaration()};
    if (event.RequiresAccessorBodies()) AddBlock(lines, EventAccessorLines());
    return lines;
}

void TCSharpModuleEditor::AddEvent(TClassItem& container, const std::wstring& name, const TDelegateItem* type) {
    TEditBracket edit(*this);
    TEventInfoItem event;
    event.DetachedOwner = &container;
    event.SetDataName(L"EventHandler");
    std::wstring wanted = name;
    if (type && name.empty()) {
        wanted = L"On" + HandlerNameOf(type->Name);
        event.SetDataName(type->Name);
    }
    event.Name = NewMemberName(wanted, container, L"NewEvent");
    event.Visibility = FittingVisibility(scPublic, container);
    event.SetStatic(IsStatic(container));
    PrepareDispatch(event, container);
    const auto prolog = EditNew(event);
    if (!prolog) return;

    event.Visibility = FittingVisibility(event.Visibility, container);
    PrepareContainer(container);
    const bool dispatches = CreateDispatchMethod(container, event);
    auto lines = *prolog;
    const auto code = EventLines(event);
    lines.insert(lines.end(), code.begin(), code.end());
    auto& added = InsertEntity(container, NewMemberLine(container, event), lines, gpNone);
    Select(added);
    if (!dispatches) EditResult.SetCursor(added.LineNr, added.LineNr, -1);
}

// What fires an event calls it with itself as the sender; a static one has none.
static std::wstring TakeSender(std::wstring& parameters, const std::wstring& self) {
    TParamList list(parameters, lanCSharp);
    auto arguments = list.GetArgumentList();
    if (list.Items.empty()) return arguments;
    auto& sender = list.Items[0];
    if (!SameText(sender.Name, L"sender") || !SameText(sender.TypeName, L"object")) return arguments;
    arguments.replace(0, std::min(arguments.size(), arguments.find(L',')), self);
    list.Items.erase(list.Items.begin());
    parameters = list.GetDeclaration();
    return arguments;
}

bool TCSharpModuleEditor::CreateDispatchMethod(TCodeItem& container, const TEventInfoItem& event) {
    auto& classifier = ClassifierOf(container);
    if (!event.CreateDispatch || !classifier.ChildKinds.Has(ckMethod)) return false;
    TMethodItem method;
    method.DetachedOwner = &container;
    method.Name = event.DispatchName;
    method.MethodKind = mkMethod;
    method.Visibility = event.DispatchVisibility;
    method.SetBindingKind(classifier.BindingKinds.Has(event.DispatchBinding) ? event.DispatchBinding : bkStatic);
    if (event.IsStatic()) method.SetDirective(pdStatic, true);
    const std::wstring self = event.IsStatic() ? L"null" : L"this";
    std::wstring arguments = self;
    if (auto type = CodeItemModel().FindGlobalDelegate(event.GetDataName(), lanCSharp)) {
        method.Parameters = type->Parameters;
        method.SetDataName(type->GetDataName());
        arguments = TakeSender(method.Parameters, self);
    } else if (const auto type = ArgumentsOfHandler(event.GetDataName()); !type.empty()) {
        method.Parameters = type + L" e";
        arguments = self + L", e";
    }
    const auto indent = Spaces(Options.BlockIndention);
    TLines body{Format(L"if (%s != null)", event.Name)};
    if (method.GetDataName() == L"void")
        body.push_back(indent + Format(L"%s(%s);", event.Name, arguments));
    else
        body.insert(body.end(), {indent + Format(L"return %s(%s);", event.Name, arguments), L"else",
                                 indent + L"return null; // TODO: provide default value"});
    if (event.RequiresAccessorBodies()) body = ToDoLines(method);   // only they know where the handlers are kept
    const int line = InsertMethod(container, method, {}, body).LineNr;
    EditResult.SetCursor(line, line, -1);
    return true;
}

// A property becomes methods

void TCSharpModuleEditor::CreateAccessMethod(TClassItem& type, const TPropertyItem& property,
                                             const TPropertyAccess& access, const TLines& prolog) {
    if (!access.Method) return;
    const auto accessor = access.Method->Name;
    TMethodItem method;
    method.DetachedOwner = &type;
    method.MethodKind = mkMethod;
    method.HintDirectives = property.HintDirectives;
    method.SetModifiers(access.Method->GetModifiers());
    method.Name = type.UniqueChildName(accessor + L"_" + Language().Validator().UnqualifiedName(property.Name));
    method.Parameters = property.ArrayStr;
    if (accessor == L"set")
        method.Parameters += (method.Parameters.empty() ? L"" : L", ") + property.GetDataName() + L" value";
    else
        method.SetDataName(property.GetDataName());
    TLines body;
    if (access.Method->BlockPos)
        body = BlockBody(*access.Method);
    else if (property.HasDirective(prAutoImplemented))
        body = {Format(accessor == L"set" ? L"%s = value;" : L"return %s;", property.GetStateFieldName())};
    auto comments = prolog;
    if (access.Method->BlockPos && FindOverlappingEntities(*access.Method).empty()) {
        const auto own = CommentsAround(*access.Method);
        comments.insert(comments.end(), own.begin(), own.end());
    }
    const int line = InsertMethod(type, method, comments, body).LineNr;
    EditResult.SetCursor(line, line, -1);
}

void TCSharpModuleEditor::BreakupProperty(TPropertyItem& property) {
    RefuseBadFormat(property);
    auto& type = dynamic_cast<TClassItem&>(*property.Parent);
    TEditBracket edit(*this);
    CheckOwnLines({&property});
    const TMarked replaced(Replaced, property);
    const auto prolog = CommentsAround(property);
    if (property.HasDirective(prAutoImplemented)) CreateStateField(type, property);
    const auto& links = LinksOf(property);
    const auto getter = links.Read, setter = links.Write;
    CreateAccessMethod(type, property, getter, prolog);
    CreateAccessMethod(type, property, setter, prolog);
    DeleteEntityLines(property);
    EditResult.MarkDeletion();
}
