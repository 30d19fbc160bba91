#include "sourcemodel/languages/CSharpModifiers.h"
#include "sourcemodel/languages/CSharpKinds.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/tokens/LanguageMode.h"

std::wstring_view ModifierToText(TModifier modifier) {
    static constexpr std::wstring_view words[] = {L"abstract", L"extern",  L"new",       L"override", L"readonly",
                                                  L"sealed",   L"static",  L"unsafe",    L"virtual",  L"volatile",
                                                  L"internal", L"private", L"protected", L"public",   L"async"};
    static_assert(HasEach<TModifier>(words));
    return words[modifier];
}

TModifiers VisibilityToModifiers(TVisibility visibility) {
    static constexpr TModifiers modifiers[] = {{},       mdPrivate, mdInternal, mdProtected, {mdInternal, mdProtected},
                                               mdPublic, mdPublic,  mdPublic};
    static_assert(HasEach<TVisibility>(modifiers));
    return modifiers[visibility];
}

TVisibility ModifiersToVisibility(TModifiers m) {
    if (m.Has(mdPublic)) return scPublic;
    if (m.Has(mdPrivate)) return scStrictPrivate;
    if (m.Has(mdInternal)) return m.Has(mdProtected) ? scProtected : scPrivate;
    return m.Has(mdProtected) ? scStrictProtected : scDefault;
}

TCSharpBinding ModifiersToCSharpBinding(TModifiers m) {
    if (m.Has(mdAbstract)) return m.Has(mdOverride) ? cbOverrideAbstract : cbAbstract;
    if (m.Has(mdSealed)) return cbOverrideSealed;
    if (m.Has(mdVirtual)) return cbVirtual;
    if (m.Has(mdOverride)) return cbOverride;
    return m.Has(mdStatic) ? cbStatic : cbNonVirtual;
}

TModifiers CSharpBindingToModifiers(TCSharpBinding binding) {
    static constexpr TModifiers modifiers[] = {
        {}, {}, mdVirtual, mdOverride, mdStatic, mdAbstract, {mdAbstract, mdOverride}, {mdSealed, mdOverride}};
    static_assert(HasEach<TCSharpBinding>(modifiers));
    return modifiers[binding];
}

void NormalizeModifiers(TModifiers& m) {
    auto binding = ModifiersToCSharpBinding(m);
    if (m.Has(mdPrivate) && binding != cbStatic) binding = cbNonVirtual;
    m = m * (VisibilityModifiers + TModifiers{mdExtern, mdNew, mdUnsafe, mdAsync}) + CSharpBindingToModifiers(binding);
    if (m.Has(mdOverride)) m = m - mdNew;
    if (m.Has(mdAbstract)) m = m - mdExtern;
}

// What the items say with directives of their own

template <class E> struct TDirectiveModifier {
    E Directive;
    TModifiers Modifier;   // none: it is written otherwise, or Pascal's
};

template <class E, size_t N>
static TModifiers ToModifiers(TSet<E> directives, const TDirectiveModifier<E> (&table)[N]) {
    TModifiers modifiers;
    for (auto& row : table)
        if (directives.Has(row.Directive)) modifiers = modifiers + row.Modifier;
    return modifiers;
}

template <class E, size_t N>
static TSet<E> ToDirectives(TModifiers modifiers, const TDirectiveModifier<E> (&table)[N]) {
    TSet<E> directives;
    for (auto& row : table)
        if (modifiers * row.Modifier) directives = directives + row.Directive;
    return directives;
}

static constexpr TDirectiveModifier<TClassDirective> ClassTable[] = {
    {cldSealed, mdSealed}, {cldAbstract, mdAbstract}, {cldReintroduce, mdNew},
    {cldUnsafe, mdUnsafe}, {cldStatic, mdStatic},     {cldPureAbstract, {}},
    {cldPacked, {}},       {cldPartial, {}},          {cldForward, {}}};
static_assert(HasEach<TClassDirective>(ClassTable));

TModifiers TClassItem::GetModifiers() const { return TCodeItem::GetModifiers() + ToModifiers(Directives, ClassTable); }

void TClassItem::SetModifiers(TModifiers modifiers) {
    TCodeItem::SetModifiers(modifiers);
    if (modifiers.Has(mdSealed)) modifiers = modifiers - mdAbstract;
    Directives = Directives * TClassDirectives{cldPacked, cldPartial} + ToDirectives(modifiers, ClassTable);
}

void TClassItem::FilterModifiers(TModifiers& modifiers) const {
    TModifiers allowed = VisibilityModifiers + TModifiers{mdAbstract, mdNew, mdSealed, mdUnsafe};
    if (CSharpLanguageMode() >= clmCSharp2) allowed = allowed + mdStatic;
    modifiers = modifiers * allowed;
}

static constexpr TDirectiveModifier<TDelegateDirective> DelegateTable[] = {{doReintroduce, mdNew},
                                                                           {doUnsafe, mdUnsafe}};

TModifiers TDelegateItem::GetModifiers() const {
    return TCodeItem::GetModifiers() + ToModifiers(Directives, DelegateTable);
}

void TDelegateItem::SetModifiers(TModifiers modifiers) {
    TCodeItem::SetModifiers(modifiers);
    Directives = ToDirectives(modifiers, DelegateTable);
}

void TDelegateItem::FilterModifiers(TModifiers& modifiers) const {
    modifiers = modifiers * (VisibilityModifiers + TModifiers{mdNew, mdUnsafe});
}

TModifiers TEnumItem::GetModifiers() const {
    return TCodeItem::GetModifiers() + (Directives.Has(eoReintroduce) ? TModifiers(mdNew) : TModifiers());
}

void TEnumItem::SetModifiers(TModifiers modifiers) {
    TCodeItem::SetModifiers(modifiers);
    Directives = modifiers.Has(mdNew) ? TEnumDirectives(eoReintroduce) : TEnumDirectives();
}

void TEnumItem::FilterModifiers(TModifiers& modifiers) const { modifiers = modifiers * (VisibilityModifiers + mdNew); }

static constexpr TDirectiveModifier<TFieldDirective> FieldTable[] = {
    {foReadOnly, mdReadOnly}, {foReintroduce, mdNew}, {foVolatile, mdVolatile}, {foUnsafe, mdUnsafe}};
static_assert(HasEach<TFieldDirective>(FieldTable));

TModifiers TFieldItem::GetModifiers() const {
    return TCodeItem::GetModifiers() + ToModifiers(Directives, FieldTable) +
           (FieldKind == fkStatic ? TModifiers(mdStatic) : TModifiers());
}

void TFieldItem::SetModifiers(TModifiers modifiers) {
    TCodeItem::SetModifiers(modifiers);
    if (FieldKind != fkConst) FieldKind = modifiers.Has(mdStatic) ? fkStatic : fkInstance;
    Directives = ToDirectives(modifiers, FieldTable);
}

void TFieldItem::FilterModifiers(TModifiers& modifiers) const {
    const TModifiers own = FieldKind == fkConst ? TModifiers(mdNew)
                                                : TModifiers{mdNew, mdReadOnly, mdStatic, mdUnsafe, mdVolatile};
    modifiers = modifiers * (VisibilityModifiers + own);
}

static constexpr TDirectiveModifier<TMethodDirective> MethodTable[] = {{pdStatic, mdStatic},
                                                                       {pdVirtual, mdVirtual},
                                                                       {pdOverride, mdOverride},
                                                                       {pdAbstract, mdAbstract},
                                                                       {pdReintroduce, mdNew},
                                                                       {pdExternal, mdExtern},
                                                                       {pdSealed, mdSealed},
                                                                       {pdUnsafe, mdUnsafe},
                                                                       {pdAsync, mdAsync},
                                                                       {pdPartial, {}},
                                                                       {pdForward, {}},
                                                                       {pdOverload, {}},
                                                                       {pdInline, {}},
                                                                       {pdDelayed, {}},
                                                                       {pdDynamic, {}},
                                                                       {pdMessage, {}},
                                                                       {pdClassMethod, {}},
                                                                       {pdLocked, {}},
                                                                       {pdEmpty, {}}};
static_assert(HasEach<TMethodDirective>(MethodTable));

TModifiers TMethodItem::GetModifiers() const {
    return TCodeItem::GetModifiers() + ToModifiers(Directives, MethodTable);
}

// "partial" is no modifier of the set, so it stays.
void TMethodItem::SetModifiers(TModifiers modifiers) {
    TCodeItem::SetModifiers(modifiers);
    Directives = Directives * TMethodDirectives(pdPartial) + ToDirectives(modifiers, MethodTable);
}

bool ImplementsExplicitly(const TCodeItem& item) {
    constexpr TCodeItems kinds{ckMethod, ckProperty, ckEvent};
    return kinds.Has(item.Kind) && bool(CSharp().Validator().SplitQualifiedName(item.Name));
}

static constexpr TModifiers VirtualModifiers{mdAbstract, mdSealed, mdVirtual};   // make no sense in a struct

void TMethodItem::FilterModifiers(TModifiers& m) const {
    auto owner = GetOwnerItem() ? GetOwnerItem()->Kind : ckClass;
    const bool isAccessor = owner == ckProperty || owner == ckEvent;
    if (isAccessor) m = {};
    if (owner == ckInterface) m = m * TModifiers(mdNew);
    if (isAccessor || owner == ckInterface) return;

    // A partial method is private and doesn't say so.
    bool partial = HasDirective(pdPartial) && CSharpLanguageMode() >= clmCSharp3;
    bool saysPrivate = m.Has(mdPrivate);
    if (partial) m = m - VisibilityModifiers + mdPrivate;

    constexpr TModifiers lowLevel{mdExtern, mdUnsafe};
    if (ImplementsExplicitly(*this))
        m = m * (lowLevel + mdAsync);
    else if (MethodKind == mkConstructor)
        m = m * (lowLevel + (m.Has(mdStatic) ? TModifiers(mdStatic) : VisibilityModifiers));
    else if (MethodKind == mkDestructor)
        m = m * lowLevel;
    else if (MethodKind == mkOperator)
        m = m * lowLevel + TModifiers{mdStatic, mdPublic};
    else {
        if (owner == ckRecord) m = m - VirtualModifiers;
        if (CSharpLanguageMode() < clmCSharp5) m = m - mdAsync;
        NormalizeModifiers(m);
    }
    if (partial && !saysPrivate) m = m - mdPrivate;
}

static constexpr TDirectiveModifier<TPropertyDirective> PropertyTable[] = {{prReintroduce, mdNew},
                                                                           {prStatic, mdStatic},
                                                                           {prVirtual, mdVirtual},
                                                                           {prOverride, mdOverride},
                                                                           {prAbstract, mdAbstract},
                                                                           {prExternal, mdExtern},
                                                                           {prSealed, mdSealed},
                                                                           {prUnsafe, mdUnsafe},
                                                                           {prArray, {}},
                                                                           {prDefaultArray, {}},
                                                                           {prIndex, {}},
                                                                           {prStored, {}},
                                                                           {prReadOnly, {}},
                                                                           {prWriteOnly, {}},
                                                                           {prAutoImplemented, {}},
                                                                           {prNotify, {}}};
static_assert(HasEach<TPropertyDirective>(PropertyTable));

// What no item keeps would be gone from the source when another modifier changes.
template <class E, size_t N> static constexpr TModifiers ModifiersIn(const TDirectiveModifier<E> (&table)[N]) {
    TModifiers modifiers;
    for (auto& row : table)
        modifiers = modifiers + row.Modifier;
    return modifiers;
}
static constexpr bool EachIsKept() {
    const auto kept = VisibilityModifiers + ModifiersIn(ClassTable) + ModifiersIn(FieldTable) +
                      ModifiersIn(MethodTable) + ModifiersIn(PropertyTable);
    for (int i = 0; i < ModifierCount; i++)
        if (!kept.Has(TModifier(i))) return false;
    return true;
}
static_assert(EachIsKept());

TModifiers TPropertyItem::GetModifiers() const {
    return TCodeItem::GetModifiers() + ToModifiers(Directives, PropertyTable);
}

void TPropertyItem::SetModifiers(TModifiers modifiers) {
    TCodeItem::SetModifiers(modifiers);
    for (auto& row : PropertyTable)
        if (row.Modifier) SetDirective(row.Directive, bool(modifiers * row.Modifier));
}

void TPropertyItem::FilterModifiers(TModifiers& m) const {
    auto owner = GetOwnerItem() ? GetOwnerItem()->Kind : ckNone;
    if (owner == ckInterface) {
        m = m * TModifiers(mdNew);
        return;
    }
    m = m - mdAsync;
    if (ImplementsExplicitly(*this)) m = m * TModifiers{mdExtern, mdUnsafe};
    if (IsIndexer()) m = m - mdStatic;
    if (owner == ckRecord) m = m - VirtualModifiers;
    NormalizeModifiers(m);
}
