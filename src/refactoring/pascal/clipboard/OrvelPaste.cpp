#include "engine/editor/PropertyLinks.h"
#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "refactoring/pascal/clipboard/PascalInterfaceWizard.h"
#include "refactoring/pascal/order/MemberPlacement.h"
#include "refactoring/TypeParameters.h"
#include "rtl/text/Format.h"
#include "rtl/text/StrUtils.h"
#include "shared/MessageServer.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/services/CodeItemSort.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/PascalCodeItemSort.h"
#include "sourcemodel/services/Preferences.h"

// Pasting members into a class.

// Fits a method to what the class can hold.
static void FitDirectives(TOrvelEditor& editor, TClassKind kind, TMethodItem& method) {
    constexpr TMethodDirectives ofImplementations{pdForward,  pdExternal, pdUnsafe,      pdInline,
                                                  pdVirtual,  pdDynamic,  pdAbstract,    pdMessage,
                                                  pdOverride, pdStatic,   pdReintroduce, pdClassMethod};
    const auto directives = method.Directives;
    if (kind == clInterface || kind == clDispInterface) {
        editor.SetDirectives(method, directives - ofImplementations);
        if (method.MethodKind == mkOperator) method.MethodKind = mkFunction;
    }
    if (kind == clRecord) {
        auto fitting = directives - TMethodDirectives{pdForward, pdExternal, pdAbstract, pdReintroduce,
                                                      pdVirtual, pdDynamic,  pdMessage};
        if (method.IsClassMethod() && method.MethodKind != mkOperator) fitting = fitting + pdStatic;
        editor.SetDirectives(method, fitting);
    }
}

static size_t CountParameters(const TMethodItem& method) try {
    return method.NewParamList().Items.size();
} catch (const EError&) {
    return 0;   // they can't be read
}

// Whether an ancestor in this module declares a method that this one can override. A generic ancestor has other types.
static bool OverridesAncestor(const TClassItem& type, const TMethodItem& method) {
    const TClassItem* ancestor = &type;
    for (int level = 0; level < 100; level++) {   // somebody may have written a circle
        ancestor = AncestorOf(*ancestor);
        if (!ancestor) return false;
        bool unique = false;
        auto* known = ancestor->FindMethodOverload(method.Name, method.Parameters, unique);
        if (!known || CountParameters(*known) != CountParameters(method)) continue;
        // "reintroduce" hides what is above it, but a copy of the method that says so overrides that one.
        const bool hides = method.HasDirective(pdReintroduce) && !known->HasDirective(pdReintroduce);
        return !hides && known->GetBindingKind() != bkStatic && known->GetBindingKind() != bkMessage;
    }
    return false;
}

void TOrvelEditor::FitMethod(const TClassItem& target, TMethodItem& method, const TPasteSettings& settings) {
    FitDirectives(*this, target.ClassKind(), method);
    if (!target.Classifier().BindingKinds.Has(bkOverride) || target.ClassKind() == clRecord) return;
    const bool isVirtual = TSet<TBindingKind>{bkVirtual, bkDynamic}.Has(method.GetBindingKind());
    const bool overrides = settings.Options.Has(paOverrideMethods) ? isVirtual : OverridesAncestor(target, method);
    if (!overrides) return;
    auto directives = method.Directives - TMethodDirectives{pdVirtual, pdDynamic, pdAbstract, pdReintroduce};
    SetDirectives(method, directives + pdOverride);
}

namespace {
class TPascalMemberPaster {
public:
    TPascalMemberPaster(TOrvelEditor& editor, TClassItem& target, TLines lines, const TPasteSettings& settings)
        : Editor(editor), Target(target), Settings(settings), Source(editor.Language(), std::move(lines)) {
        Source.IsTemplate = editor.InsertingTemplate;
    }
    void Paste();

private:
    TClassItem* SourceClass() const;
    bool CanPaste(const TPropertyItem&) const;
    bool StaysInAncestor(const TCodeItem&) const;
    TItemList Pastable() const;
    TDictionary NewNames() const;
    std::wstring FreeName(const std::wstring& name, const TDictionary& taken) const;
    void ImplementInterface();
    TVisibility VisibilityOf(const TCodeItem&) const;
    bool HasOtherOverloads(const TCodeItem& method) const;   // the target does
    void PasteMember(const TCodeItem&);
    void GiveAccessors(TPropertyItem&);
    std::wstring FormerName(const std::wstring& name) const;   // before it got a new one here
    bool BringsBody(const TCodeItem& method) const;
    void PasteBody(const TMethodItem& source, TMethodItem&);
    void FitProperty(TPropertyItem&) const;

    TOrvelEditor& Editor;
    TClassItem& Target;
    const TPasteSettings& Settings;
    TPascalImportEditor Source;
    std::optional<TSharedConditions> Conditions;   // that the members bring with them
    TDictionary Renamed;
    bool Implements = false;   // an interface, whose members the class gets
};
}

// The one with members, or an interface of which the class has all.
TClassItem* TPascalMemberPaster::SourceClass() const {
    TClassItem* empty = nullptr;
    for (auto* item : Source.Module().AllItems()) {
        if (!ClassKinds.Has(item->Kind)) continue;
        auto* type = static_cast<TClassItem*>(item);
        if (!type->Children.empty()) return type;
        if (!empty && type->IsInterface()) empty = type;
    }
    if (!empty) throw EZERavuvException(L"No members found to insert");
    return empty;
}

// What nobody could compile there. An interface has no fields that its properties could name, and a property without a type
// shows that of an ancestor under its own name only.
bool TPascalMemberPaster::CanPaste(const TPropertyItem& property) const {
    if (property.GetDataName().empty() && Target.FindChildByScopedName(property.Name)) return false;
    if (Target.ClassKind() != clInterface || !Editor.IsDelphi()) return true;
    auto isMethod = [&](const std::wstring& accessor) {
        return accessor.empty() || SourceClass()->FindChild(accessor, ckMethod) || Target.FindChild(accessor, ckMethod);
    };
    return isMethod(property.ReadSpec) && isMethod(property.WriteSpec);
}

// What a redeclared property names stays in its ancestor, and so does the field that its accessors keep.
bool TPascalMemberPaster::StaysInAncestor(const TCodeItem& member) const {
    if (!Settings.Options.Has(paOverrideProperties)) return false;
    SourceClass()->EnsurePropertyLinks();
    auto* accessor = dynamic_cast<const TMemberItem*>(&member);
    if (accessor && accessor->PropRef) return true;
    return std::ranges::any_of(SourceClass()->Children, [&](auto& child) {
        auto* property = dynamic_cast<const TPropertyItem*>(child.get());
        return property && NamesMember(*property, member);
    });
}

// A class can hold constants, though nobody is offered to add one.
TItemList TPascalMemberPaster::Pastable() const {
    auto& classifier = Target.Classifier();
    const bool hasObjects = !Target.IsInterface();   // which it can make and destroy
    TItemList members;
    for (auto& child : SourceClass()->Children) {
        if (StaysInAncestor(*child)) continue;
        const bool isPart = child->Kind == ckVariantSection && Target.Kind == ckRecord && !Target.HasVariantPart();
        const bool isMember =
            (TCodeItems{ckField, ckMethod, ckProperty, ckEvent} * classifier.ChildKinds).Has(child->Kind) ||
            (child->Kind == ckResClause && Target.SupportsInterfaces());
        auto* property = dynamic_cast<const TPropertyItem*>(child.get());
        if (property && isMember && !CanPaste(*property)) {
            LWQMsgSrv().AddMessageFmt(L"%s.%s: the property needs other accessors here", Target.Name, property->Name);
            Editor.LeftOut.push_back(property->Name);
            continue;
        }
        auto* method = dynamic_cast<const TMethodItem*>(child.get());
        const bool isOfObjects = method && TSet<TMethodKind>{mkConstructor, mkDestructor}.Has(method->MethodKind);
        if ((isMember && (hasObjects || !isOfObjects)) || isPart)
            members.push_back(child.get());
        else if (!StructuralKinds.Has(child->Kind))
            Editor.LeftOut.push_back(child->Name);
    }
    SortItems(members, CompareVisibilityKindName);
    return members;
}

// "A, B: Integer" has two.
static TLines NamesOf(const TCodeItem& member) {
    if (member.Kind != ckField) return {member.GetScopedName()};
    TLines names;
    member.GetLanguage().Validator().SplitNameList(member.Name, names);
    return names;
}

static bool HasMember(const TClassItem& type, const std::wstring& name) {
    return std::ranges::any_of(type.Children, [&](auto& child) {
        return std::ranges::any_of(NamesOf(*child), [&](auto& each) { return SameText(each, name); });
    });
}

std::wstring TPascalMemberPaster::FreeName(const std::wstring& name, const TDictionary& taken) const {
    auto isTaken = [&](const std::wstring& text) {
        return HasMember(Target, text) || HasMember(*SourceClass(), text) ||
               std::any_of(taken.begin(), taken.end(), [&](auto& pair) { return SameText(pair.Value, text); });
    };
    const auto [plain, generic, count] = Target.GetLanguage().Validator().SplitGenericName(name);
    const auto base = SplitTrailingNumber(plain).Number >= 0 ? SplitTrailingNumber(plain).Base : plain;
    for (int number = 1;; number++)
        if (auto free = base + std::to_wstring(number); !isTaken(free + generic)) return free + generic;
}

// Which stay behind: a call can mean one of them.
bool TPascalMemberPaster::HasOtherOverloads(const TCodeItem& method) const {
    auto isPasted = [&](const TProcItem& other) {
        return other.DuplicateCode(SourceClass(), other.Name) > mdupOverload;
    };
    return std::any_of(Target.Children.begin(), Target.Children.end(), [&](auto& child) {
        auto* other = dynamic_cast<const TMethodItem*>(child.get());
        return other && SameText(other->Name, method.Name) && !isPasted(*other);
    });
}

// What has to be called otherwise in its new class. The accessors of a property follow it.
TDictionary TPascalMemberPaster::NewNames() const {
    auto& type = *SourceClass();
    auto& names = Target.GetLanguage().Validator();
    TDictionary renames;
    auto add = [&](const std::wstring& oldName, const std::wstring& newName) {
        const auto from = names.RemoveGenericSuffix(oldName), to = names.RemoveGenericSuffix(newName);
        if (!SameText(from, to) && !renames.Contains(from)) renames.Add(from, to);
    };
    add(type.Name, Target.Name);
    type.UpdatePropertyLinks();
    for (auto& child : type.Children) {
        auto* property = dynamic_cast<TPropertyItem*>(child.get());
        if (!property || property->GetDataName().empty() || property->CanMoveTo(&Target)) continue;
        const auto name = FreeName(property->Name, renames);
        auto& links = static_cast<TPropertyLinks&>(property->GetLinks());
        if (links.Read.Method) add(links.Read.Method->Name, property->ReadMethodNameFor(name));
        if (links.Write.Method) add(links.Write.Method->Name, property->WriteMethodNameFor(name));
        if (links.StateField) add(links.StateField->Name, PreferencesOf(lanPascal).StateFieldName(name));
        add(property->Name, name);
    }
    for (auto& child : type.Children) {
        const bool isClash = child->Kind == ckMethod && !child->CanMoveTo(&Target) && !HasOtherOverloads(*child);
        for (auto& name : NamesOf(*child))
            if (!renames.Contains(names.RemoveGenericSuffix(name)) &&
                (isClash || (child->Kind == ckField && HasMember(Target, name))))
                add(name, FreeName(name, renames));
    }
    return renames;
}

// The members that the class still needs are left.
void TPascalMemberPaster::ImplementInterface() {
    Source.Rename(TypeArguments(*SourceClass(), Editor.InterfaceName));
    auto& interface = *SourceClass();
    if (!Editor.InterfaceName.empty()) interface.Name = Editor.InterfaceName;
    const std::wstring name = interface.Name;
    TPascalInterfaceWizard(Editor, Target, interface).GenerateMembers();
    for (auto& member : interface.Children)
        if (member->Kind != ckMethod && HasChildNamed(Target, member->Name)) member->Name = FreeName(member->Name, {});
    if (Target.ImplementsInterface(name)) return;
    auto interfaces = Target.GetInterfaceList();
    interfaces.push_back(name);
    Target.SetInterfaceList(interfaces);
    if (Target.Ancestor.empty() && Target.Kind == ckClass) Target.Ancestor = Editor.DefaultAncestor(clClass);
    Editor.RewriteDeclaration(Target);
}

TVisibility TPascalMemberPaster::VisibilityOf(const TCodeItem& source) const {
    if (source.Kind == ckResClause) return source.Visibility;
    if (Implements && Editor.Options.ImplementInterfaceVisibility != scDefault)
        return Editor.Options.ImplementInterfaceVisibility;
    if (Settings.GetOverrideVisibility()) return Settings.GetVisibility();
    // What Chrome calls "assembly" has the place of Delphi's "strict private". A copy says "unit" wherever it comes from, and
    // so only such a word tells that it is Chrome's.
    const bool isOfChrome = std::ranges::any_of(
        SourceClass()->Children, [](auto& section) { return section->Kind == ckVisibility && !section->Name.empty(); });
    const bool isOfOtherDialect = isOfChrome == Editor.IsDelphi();
    return isOfOtherDialect ? Delphi().FromPreferences(source.Visibility) : source.Visibility;
}

void TPascalMemberPaster::FitProperty(TPropertyItem& property) const {
    if (Settings.Options.Has(paOverrideProperties)) {
        property.SetDataName({});
        property.ReadSpec = property.WriteSpec = property.ArrayStr = property.IndexStr = {};
        property.WordsBefore.clear();
        property.Directives = Editor.IsDelphi() ? TPropertyDirectives{} : prOverride;
    }
    for (auto& child : Target.Children) {
        auto* other = dynamic_cast<const TPropertyItem*>(child.get());
        if (other && other != &property && other->HasDirective(prDefaultArray))
            property.SetDirective(prDefaultArray, false);   // a class has only one
    }
    if (!Target.IsInterface()) return;
    for (auto directive : {prStored, prStatic, prOverride})
        property.SetDirective(directive, false);
    property.WordsBefore.clear();
    if (property.GetDataName().empty()) property.SetDataType(0);
    if (Target.ClassKind() != clInterface || Editor.IsDelphi()) return;
    if (!property.ReadSpec.empty()) property.ReadSpec = L"read";   // Chrome's interfaces name no accessors
    if (!property.WriteSpec.empty()) property.WriteSpec = L"write";
}

static std::unique_ptr<TCodeItem> NewItem(TCodeItemKind kind) {
    switch (kind) {
    case ckField: return std::make_unique<TFieldItem>();
    case ckMethod: return std::make_unique<TMethodItem>();
    case ckEvent: return std::make_unique<TEventItem>();
    case ckResClause: return std::make_unique<TResClauseItem>();
    case ckVariantSection: return std::make_unique<TRecordVariantSection>();
    default: return std::make_unique<TPropertyItem>();
    }
}

// "property Size: Integer read write;" of an interface has no methods that the class could get for it.
void TPascalMemberPaster::GiveAccessors(TPropertyItem& property) {
    const bool isArray = property.HasDirective(prArray),
               isOpen = property.ReadSpec.empty() && property.WriteSpec.empty();
    const bool reads = isOpen || !property.ReadSpec.empty(), writes = isOpen || !property.WriteSpec.empty();
    auto& links = property.GetLinksAs<TPascalPropertyEditLinks>();
    Editor.InitPropertyLinks(Target, links);
    auto choose = [&](TRWAccessEx& access, bool isWanted) {
        if (access != rwMethod) access = rwField;
        if (isArray) access = rwMethod;
        if (!isWanted) access = rwNone;
    };
    choose(links.Read.Kind, reads);
    choose(links.Write.Kind, writes);
    if (isArray) {
        links.HasStateField = false;
        links.GetterSnippet = links.SetterSnippet = L"";
    }
    TOrvelEditor::NameAccessors(property);
    Editor.AddAccessors(Target, property);
}

void TPascalMemberPaster::PasteMember(const TCodeItem& source) {
    const bool clashes = source.Kind == ckMethod && !Implements && !source.CanMoveTo(&Target);
    const auto name = clashes ? FreeName(source.Name, Renamed) : source.Name;
    auto& item = Target.AddChild(NewItem(source.Kind));
    item.AssignData(source);
    item.SetLanguage(nullptr);   // Chrome's and Delphi's declarations have other words
    item.Name = name;
    item.Visibility = Target.GetLanguage().ValidVisibility(VisibilityOf(source), Target.Classifier().Visibilities);
    auto* method = dynamic_cast<TMethodItem*>(&item);
    if (method) {
        Editor.FitMethod(Target, *method, Settings);
        const bool isNew = clashes || std::any_of(Renamed.begin(), Renamed.end(),
                                                  [&](auto& pair) { return SameText(pair.Value, method->Name); });
        if (isNew) Editor.SetDirectives(*method, method->Directives - TMethodDirectives{pdOverride, pdOverload});
        const bool isOverload = Target.FindChild(method->Name, ckMethod) != method;
        if (isOverload) {
            Editor.MakeOverloadSiblings(*method);
            Editor.MakeOverloads({method});
        }
    }
    if (auto* property = dynamic_cast<TPropertyItem*>(&item)) {
        FitProperty(*property);
        if (Implements && property->Kind == ckProperty) GiveAccessors(*property);
    }

    const int indent = Editor.GetMemberIndention(Target, item.Kind);
    const int line = TMemberPlacement(Editor, Target).LineOf(item);
    if (source.LineNr < 0) {
        item.Indention = indent;
        Editor.InsertItemDeclaration(item, line);
    } else {
        TEntityText text(source, Source.Lines(), Source.Conditionals(), Editor.Options.IndentWidth());
        const bool getsNewBody = method && method->RequiresBody() && !BringsBody(source);   // which has no condition
        if (!getsNewBody) text.Conditions = Conditions->Around(source, Source.Lines());
        if (item.Kind != ckVariantSection) text.SetDeclaration(item.GetDeclaration());
        text.SetIndent(indent);
        Editor.InsertEntityText(item, line, text);
    }
    Editor.EditResult.AddEntityLine(item.LineNr);
    if (method && method->RequiresBody()) PasteBody(static_cast<const TMethodItem&>(source), *method);
}

std::wstring TPascalMemberPaster::FormerName(const std::wstring& name) const {
    for (auto& [from, to] : Renamed)
        if (SameText(to, name)) return from;
    return name;
}

bool TPascalMemberPaster::BringsBody(const TCodeItem& method) const {
    return static_cast<const TMethodItem&>(method).ImplRef && !Settings.Options.Has(paClearImplementations);
}

void TPascalMemberPaster::PasteBody(const TMethodItem& source, TMethodItem& method) {
    if (Settings.Options.Has(paClearImplementations)) {
        const bool hasResult = method.HasResult() && !method.GetDataName().empty();
        const auto call = Format(L"%sinherited %s%s;", hasResult ? L"Result := " : L"", FormerName(method.Name),
                                 method.GetParenthesizedParams());
        const bool calls = Settings.Options.Has(paInheritedCall) && !source.HasDirective(pdAbstract);
        Editor.InsertMethodBody(Target, method, calls ? call : L"");
        return;
    }
    if (!source.ImplRef) {
        Editor.InsertMethodBody(Target, method, Editor.GetNewMethodBody(method));
        return;
    }
    Editor.PasteImplementation(Target, method, *source.ImplRef, Source.Lines(), *Conditions);
}

void TPascalMemberPaster::Paste() {
    Implements = &Settings == &DefaultPasteSettings() && SourceClass()->IsInterface() && Target.SupportsInterfaces();
    if (Implements)
        ImplementInterface();
    else
        Source.Rename(Renamed = NewNames(), Target.GetLanguage().Validator().RemoveGenericSuffix(SourceClass()->Name));
    const auto members = Pastable();
    if (members.empty() && !Implements) throw EZERavuvException(L"No members found to insert");
    auto all = members;
    for (auto* member : members)
        if (auto* method = dynamic_cast<TMethodItem*>(member)) AddOnce(all, method->ImplRef);
    Conditions.emplace(all, Source.Conditionals());
    Editor.EnsureClassBlock(Target);
    for (auto* member : members)
        PasteMember(*member);
    if (Implements) Editor.PlaceInterfaceAbove(Target, SourceClass()->Name);
    Editor.EditResult.SetEntityLine(Target.LineNr);
    TLines types;
    for (auto* member : members)
        for (auto& name : TPascalModuleEditor::CollectReferencedTypeNames(*member))
            types.push_back(name);
    Editor.CompleteUsesClause(types, Target.IsPublic());
}

void TOrvelEditor::PasteMembersIntoClass(TClassItem* type, TLines lines, const TPasteSettings& settings) {
    if (!type) throw EAbort();
    TEditBracket edit(*this);
    TPascalMemberPaster(*this, *type, std::move(lines), settings).Paste();
}

// With all that its text holds
void TOrvelEditor::PasteImplementation(const TClassItem& type, TMethodItem& method, const TProcItem& source,
                                       const TLines& lines, const TSharedConditions& conditions) {
    TMethodImplItem heading;
    heading.AssignData(source);
    heading.SetLanguage(&Language());
    heading.Name = method.Name;
    heading.BaseClass = type.GetFullName();
    heading.SetClassMethod(method.IsClassMethod());
    const int place = GetMethodImplInsertLine(&type, method);
    TEntityText text(source, lines, conditions.Conditionals, Options.IndentWidth());
    text.Conditions = conditions.Around(source, lines);
    text.SetDeclaration(DeclarationCode(heading));
    text.SetIndent(0);
    if (!source.DeclRef) text.TakeProlog();   // the declaration has it
    const int line = NeedsGap(place - 1) ? place + 1 : place;
    if (line > place) InsertLines(place, {L""});
    auto& implementation = GetModule().Add<TMethodImplItem>();
    implementation.AssignData(heading);
    implementation.BaseClass = heading.BaseClass;
    implementation.RefBaseClass = type.GetFullArityName();
    implementation.DeclRef = &method;
    method.ImplRef = &implementation;
    InsertEntityText(implementation, line, text);
    const int behind = line + int(text.WithConditions().size());
    if (NeedsGap(behind)) InsertLines(behind, {L""});
}
