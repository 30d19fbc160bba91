#include "engine/editor/EntityLines.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/services/ParamLists.h"
#include "sourcemodel/services/Preferences.h"

// Classes that take the place of a method or of its parameters, and what a form designer has selected.

// Method objects

// The class that the method becomes, with its owner in a field.
TClassItem& TOrvelEditor::AddMethodObject(const TClassItem& description, const TLines& prolog, TMethodItem& method) {
    const std::wstring owner = method.GetOwnerClass()->Name;
    InsertNewType(description, {}, prolog);
    auto& type = *static_cast<TClassItem*>(GetModule().FindItemByName(description.Name, ckClass));
    auto& field = type.Add<TFieldItem>();
    field.Name = L"FOwner";
    field.SetDataName(owner);
    field.Visibility = Adjusted(type, Language().GetPrivateVisibility());
    WriteMember(type, field);
    auto& constructor = type.Add<TMethodItem>();
    constructor.Name = L"Create";
    constructor.MethodKind = mkConstructor;
    constructor.Parameters = L"Owner: " + owner;
    constructor.Visibility = Adjusted(type, scPublic);
    WriteMember(type, constructor);
    InsertMethodBody(type, constructor, L"inherited Create;\r\nFOwner := Owner;");
    auto& copy = type.Add<TMethodItem>();
    copy.AssignData(method);
    copy.Visibility = Adjusted(type, scPublic);
    SetDirectives(copy, {});
    WriteMember(type, copy);
    PasteImplementation(type, copy, *method.ImplRef, Lines(), {{}, Conditionals()});
    return type;
}

void TOrvelEditor::ReplaceMethodWithMethodObject(TMethodItem& method) {
    if (!method.ImplRef) throw EZERavuvException(L"No method (implementation) found.");
    if (method.MethodKind == mkConstructor || method.MethodKind == mkDestructor || method.MethodKind == mkOperator)
        throw EZERavuvException(
            Format(L"%s is a constructor, destructor or operator, which can't be replaced by an object", method.Name));
    if (method.IsClassMethod())
        throw EZERavuvException(
            Format(L"%s is a class method, and only a method of instances can be replaced by an object", method.Name));
    TEditBracket edit(*this);
    auto& owner = *method.GetOwnerClass();
    TClassItem item(clClass);
    item.DetachedOwner = &GetModule();
    item.Name = GetModule().UniqueChildName(Language().Validator().RemoveGenericSuffix(owner.Name) + method.Name);
    item.Ancestor = DefaultAncestor(clClass);
    item.Visibility = IsDelphi() ? scDefault : scPrivate;
    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;
    item.Indention = Options.BlockIndention;
    prolog->Reformat(TBasePrologEditor::ItemIndent);
    const auto& type = AddMethodObject(item, prolog->GetPrologLines(), method);

    const bool hasResult = method.HasResult() && !method.GetDataName().empty();
    const auto call = Format(L"%sInstance.%s%s;", hasResult ? L"Result := " : L"", method.Name,
                             method.GetParenthesizedParams());
    const auto step = Spaces(Options.BlockIndention);
    InsertStatements(*method.ImplRef,
                     Format(L"Instance := %s.Create(Self);\r\ntry\r\n%s%s\r\nfinally\r\n%1:sInstance.Free;\r\nend;\r\n"
                            L"EXIT;\r\n// TODO:",
                            type.Name, step, call),
                     bpBegin);
    InsertLocalDeclaration(method, cskVar, {L"Instance: " + type.Name + L";"});
    EditResult.AddEntityLine(type.LineNr);
}

// Parameter objects

// A property for each parameter, with its field.
static void AddParameterMembers(TClassItem& type, const TParamList& params) {
    auto& preferences = PreferencesOf(lanPascal);
    for (auto& param : params.Items) {
        if (param.TypeName.empty()) continue;   // "var Buffer" can't be kept
        auto& field = type.Add<TFieldItem>();
        field.Name = type.UniqueChildName(preferences.StateFieldName(param.Name));
        field.SetDataName(param.TypeName);
        field.Visibility = scStrictPrivate;
        auto& property = type.Add<TPropertyItem>();
        property.Name = param.Name;
        property.SetDataName(param.TypeName);
        property.ReadSpec = property.WriteSpec = field.Name;
        property.Visibility = scPublic;
    }
}

static const TCodeItem* TypeAround(const TCodeItem& item) {   // null: it is the module's own
    const TCodeItem* type = item.GetOwnerClass();
    while (type && type->Parent->Kind != ckModule)
        type = type->Parent;
    return type && type->LineNr >= 0 ? type : nullptr;
}

void TOrvelEditor::IntroduceParameterObject(TProcItem* routine) {
    if (!routine) throw EZERavuvException(L"Introduce Parameter Object only operates on methods or procedures");
    auto& declaration = routine->DeclOrSelf();
    auto params = declaration.NewParamList();
    params.CheckNoAttributes();
    TEditBracket edit(*this);
    TClassItem members(clClass);
    members.Name = L"TParams";
    AddParameterMembers(members, params);
    TItemList items;
    for (auto& child : members.Children)
        items.push_back(child.get());
    const int line = AddType(clClass, CopyMembers(members, items), DefaultAncestor(clClass), TypeAround(declaration));
    if (line < 0) return;
    auto& type = static_cast<TClassItem&>(*FindChildItemAtLine(GetModule(), line));
    const auto firstDefault = std::find_if(params.Items.begin(), params.Items.end(),
                                           [](auto& param) { return !param.DefaultValue.empty(); });
    const auto place = firstDefault - params.Items.begin();   // behind it none can do without
    for (auto* half : {&declaration, declaration.ImplRef}) {
        if (!half || half->LineNr < 0) continue;
        auto list = half->NewParamList();
        const auto at = std::min(place, std::ptrdiff_t(list.Items.size()));   // it may say less
        list.Items.insert(list.Items.begin() + at, {pmNone, type.GetInstanceName(), type.Name, {}});
        half->Parameters = list.GetDeclaration();
        RewriteDeclaration(*half);
    }
}

// The form designer

void TOrvelEditor::InsertComponentName() {
    const std::wstring refusal = L"LW Source Atlas: cannot insert component name";
    if (!Designer->GetCapabilities().Has(dcSelectComponents))
        throw EZERavuvException(refusal + L"\r\nNo component selected in designer.");
    const auto names = Designer->GetSelectedComponents();
    if (names.empty()) throw EZERavuvException(refusal + L"\r\nNo (single) component selected");
    const auto text = Trim(JoinStrings(names, L" "));
    if (text.empty()) throw EZERavuvException(refusal + L".\r\nUnnamed component selected");
    Synchronizer().EnsureModuleCurrent();
    const auto caret = EditorInterface->GetCursorPos();
    if (!caret) return;
    TEditBracket edit(*this, emTextOnly);
    Synchronizer().InsertText(caret->Line, caret->Column, text);
}
