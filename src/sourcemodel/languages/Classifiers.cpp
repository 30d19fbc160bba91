#include "sourcemodel/languages/Classifiers.h"
#include "rtl/settings/EnumTables.h"
#include "sourcemodel/languages/CSharpKinds.h"
#include <array>

static constexpr TCodeItemKind ItemKinds[] = {ckNone,          ckClass,  ckInterface,    ckRecord, ckObject,
                                              ckDispInterface, ckHelper, ckRecordHelper, ckModule};
static_assert(HasEach<TClassKind>(ItemKinds));

TClassKind ItemKindToClassKind(TCodeItemKind kind) {
    for (int i = clClass; i <= clModule; i++)
        if (ItemKinds[i] == kind) return TClassKind(i);
    return clUndefined;
}

TCodeItemKind ClassKindToItemKind(TClassKind kind) { return ItemKinds[kind]; }

std::wstring_view ClassKindToText(TClassKind kind, TSourceLanguageKind language) {
    static constexpr std::wstring_view words[] = {L"",       L"class",         L"interface",    L"record",
                                                  L"object", L"dispinterface", L"class helper", L"record helper",
                                                  L"module"};
    static_assert(HasEach<TClassKind>(words));
    return kind == clRecord && language == lanCSharp ? L"struct" : words[kind];
}

TClassKind TextToClassKind(std::wstring_view text, TSourceLanguageKind language) {
    for (int i = clClass; i <= clModule; i++)
        if (SameText(text, ClassKindToText(TClassKind(i), language))) return TClassKind(i);
    return clUndefined;
}

std::wstring_view ClassDirectiveToText(TClassDirective directive) {
    static constexpr std::wstring_view words[] = {L"abstract", L"pureabstract", L"sealed",  L"new",    L"unsafe",
                                                  L"packed",   L"static",       L"partial", L"forward"};
    static_assert(HasEach<TClassDirective>(words));
    return words[directive];
}

std::wstring_view ClassAbstractSealedText(TClassDirectives directives) {
    for (auto directive : {cldAbstract, cldSealed})
        if (directives.Has(directive)) return ClassDirectiveToText(directive);
    return {};
}

bool TClassifierKind::IsDefaultAncestor(std::wstring_view name) const {
    return name.empty() || name == OmittedAncestor;
}

static constexpr TMethodKinds PlainMethods{mkProcedure, mkFunction, mkMethod};
static constexpr TMethodKinds AllMethods = PlainMethods + TMethodKinds{mkConstructor, mkDestructor, mkOperator};
static constexpr TCodeItems InterfaceMembers{ckMethod, ckProperty, ckEvent};
static constexpr TCodeItems Members = InterfaceMembers + TCodeItems{ckField};
static constexpr TCodeItems Types = DelegateKinds + TCodeItems{ckEnum, ckClass, ckInterface, ckRecord};
static constexpr TCodeItems CSharpTypes = Types + TCodeItems{ckUnhandledType};
static constexpr TVisibilities CSharpVisibilities{scDefault,         scStrictPrivate, scPrivate,
                                                  scStrictProtected, scProtected,     scPublic};
static constexpr TVisibilities TopLevelVisibilities{scDefault, scPrivate, scPublic};   // of types in namespaces

using TKinds = std::array<TClassifierKind, clModule + 1>;

static TKinds PlainKinds(TSourceLanguageKind language, TClassifierKind plain) {
    TKinds kinds;
    for (int i = clUndefined; i <= clModule; i++) {
        kinds[size_t(i)] = plain;
        kinds[size_t(i)].ClassKind = TClassKind(i);
        kinds[size_t(i)].ItemKind = ItemKinds[i];
        kinds[size_t(i)].KindText = ClassKindToText(TClassKind(i), language);
        kinds[size_t(i)].BindingKinds = bkStatic;
        kinds[size_t(i)].MethodKinds = PlainMethods;
    }
    return kinds;
}

static TKinds ChromeKinds() {
    TKinds kinds = PlainKinds(lanPascal, {});
    for (auto kind : {clHelper, clRecordHelper}) {
        auto& helper = kinds[kind];
        helper.ChildKinds = {ckMethod, ckProperty};
        helper.MethodKinds = AllMethods;
        helper.Visibilities = CSharpVisibilities + TVisibilities{scPublished};
        helper.MembersRequireBodies = helper.HasMemberVisibility = helper.SupportsClassMethods = true;
    }

    auto& record = kinds[clRecord];
    record.ChildKinds = Members;
    record.FieldKinds = {fkInstance, fkStatic};
    record.BindingKinds = {bkStatic, bkOverride};
    record.MethodKinds = AllMethods;
    record.Visibilities = CSharpVisibilities + TVisibilities{scPublished};
    record.MembersRequireBodies = record.SupportsInterfaces = record.HasMemberVisibility = true;
    record.AllowsPacking = record.SupportsClassMethods = true;

    auto& type = kinds[clClass];
    type.ChildKinds = Members + TCodeItems{ckResClause};
    type.FieldKinds = record.FieldKinds;
    type.BindingKinds = {bkStatic, bkVirtual, bkAbstract, bkOverride, bkDynamic, bkMessage};
    type.MethodKinds = AllMethods;
    type.Visibilities = record.Visibilities;
    type.DefaultAncestor = L"System.object";
    type.MembersRequireBodies = type.SupportsInheritance = type.SupportsInterfaces = true;
    type.HasMemberVisibility = type.AllowsStyle = type.SupportsClassMethods = type.SupportsReintroduce = true;

    auto& interface = kinds[clInterface];
    interface.ChildKinds = InterfaceMembers;
    interface.Visibilities = scDefault;
    interface.SupportsInheritance = true;

    auto& module = kinds[clModule];
    module.ChildKinds = Types + TCodeItems{ckUses, ckProcedure};
    module.Visibilities = {scStrictPrivate, scPublic};
    module.MembersRequireBodies = module.HasMemberVisibility = true;
    return kinds;
}

static TKinds CSharpKinds() {
    TKinds kinds = PlainKinds(lanCSharp, {.Visibilities = scDefault});
    for (auto& kind : kinds)
        kind.OmittedAncestor = L"System.Object";

    for (auto kind : {clClass, clRecord}) {
        auto& type = kinds[kind];
        type.ChildKinds = CSharpTypes + Members;
        type.FieldKinds = {fkInstance, fkStatic, fkConst};
        type.AllowsNestedTypes = type.MembersRequireBodies = type.SupportsInterfaces = type.HasMemberVisibility = true;
    }
    auto& type = kinds[clClass];
    type.BindingKinds = {bkStatic, bkVirtual, bkAbstract, bkOverride};
    type.MethodKinds = AllMethods;
    type.Visibilities = CSharpVisibilities;
    type.DefaultAncestor = L"System.Object";
    type.SupportsInheritance = true;

    auto& record = kinds[clRecord];
    record.BindingKinds = {bkStatic, bkOverride};
    record.MethodKinds = AllMethods - TMethodKinds{mkDestructor};
    record.Visibilities = {scDefault, scStrictPrivate, scPrivate, scPublic};

    auto& interface = kinds[clInterface];
    interface.ChildKinds = InterfaceMembers;
    interface.SupportsInheritance = interface.MultipleAncestors = true;

    auto& module = kinds[clModule];
    module.ChildKinds = CSharpTypes + TCodeItems{ckUses, ckNameSpace};
    module.Visibilities = TopLevelVisibilities;
    module.HasMemberVisibility = true;
    return kinds;
}

const TClassifierKind& ChromeClassifier(TClassKind kind) {
    static const TKinds kinds = ChromeKinds();
    return kinds[kind];
}

static TKinds DelphiKinds() {
    TKinds kinds = ChromeKinds();
    for (auto& kind : kinds)
        kind.MethodKinds = kind.MethodKinds - TMethodKinds{mkMethod};
    kinds[clClass].DefaultAncestor = L"TObject";
    auto& record = kinds[clRecord];
    record.Visibilities = {scDefault, scStrictPrivate, scPrivate, scPublic};
    record.BindingKinds = bkStatic;
    record.MethodKinds = record.MethodKinds - TMethodKinds{mkDestructor};
    return kinds;
}

const TClassifierKind& DelphiClassifier(TClassKind kind) {
    static const TKinds kinds = DelphiKinds();
    return kinds[kind];
}

const TClassifierKind& CSharpClassifier(TClassKind kind) {
    static const TKinds kinds = CSharpKinds();
    return kinds[kind];
}

const TClassifierKind& CSharpStaticClassifier() {
    static const TClassifierKind kind = [] {
        auto type = CSharpClassifier(clClass);
        type.FieldKinds = {fkStatic, fkConst};
        type.BindingKinds = {};
        type.MethodKinds = PlainMethods + TMethodKinds{mkConstructor};
        type.Visibilities = {scDefault, scStrictPrivate, scPrivate, scPublic};
        return type;
    }();
    return kind;
}

const TClassifierKind& NameSpaceClassifier(TSourceLanguageKind language) {
    static const TClassifierKind pascal{.ItemKind = ckNameSpace, .KindText = L"namespace"};
    static const TClassifierKind csharp{.ItemKind = ckNameSpace,
                                        .KindText = L"namespace",
                                        .ChildKinds = CSharpTypes + TCodeItems{ckUses, ckNameSpace},
                                        .Visibilities = TopLevelVisibilities,
                                        .HasMemberVisibility = true};
    return language == lanCSharp ? csharp : pascal;
}

const TClassifierKind& EnumClassifier() {
    static const TClassifierKind kind{.ItemKind = ckEnum,
                                      .KindText = L"enum",
                                      .ChildKinds = ckEnumValue,
                                      .Visibilities = scDefault};
    return kind;
}
