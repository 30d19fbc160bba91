#include "dialogs/members/CSModifiersFrame.h"
#include "dialogs/EntityDialogs.h"
#include "rtl/text/Format.h"

static TLines BindingNames(bool changes) {
    TLines names{L"Non Virtual", L"Virtual",           L"Override",       L"Static",
                 L"Abstract",    L"Override Abstract", L"Override Sealed"};
    if (changes) names.emplace_back(L"Unchanged");
    return names;
}

TLWQCSModifiersFrame::TLWQCSModifiersFrame(TControl& owner, bool changes)
    : TPanel(owner), BindingGroup(*this, L"&Binding kind", BindingNames(changes), changes ? cbOverrideSealed : 0, 2) {
    for (auto* box : {&NewBox, &ExternBox, &UnsafeBox})
        box->AllowGrayed = box->Grayed = changes;
    DirectivesGroup.Layout = Column(NewBox, ExternBox, UnsafeBox);
    Layout = Row(BindingGroup, DirectivesGroup);
    BindingGroup.OnChange = [this] {
        if (IsOverrideBinding()) NewBox.Checked = false;
        if (IsAbstractBinding()) ExternBox.Checked = false;
        Happened(OnChange);
    };
}

void TLWQCSModifiersFrame::SetModifiers(TModifiers modifiers) {
    SetBinding(ModifiersToCSharpBinding(modifiers));
    NewBox.Checked = modifiers.Has(mdNew);
    ExternBox.Checked = modifiers.Has(mdExtern);
    UnsafeBox.Checked = modifiers.Has(mdUnsafe);
}

TModifiers TLWQCSModifiersFrame::GetModifiers() const {
    auto modifiers = CSharpBindingToModifiers(GetBinding());
    modifiers.Set(mdNew, NewBox.Checked);
    modifiers.Set(mdExtern, ExternBox.Checked);
    modifiers.Set(mdUnsafe, UnsafeBox.Checked);
    return modifiers;
}

void TLWQCSModifiersFrame::UpdateBindingOptions(const TClassifierKind& type, TMethodKind kind, bool mayBeStatic) {
    auto allowed = type.BindingKinds;
    if (kind == mkConstructor || kind == mkDestructor) allowed = bkStatic;
    if (kind == mkOperator) allowed = {};
    const bool isPlain = !type.IsInterfaceKind();
    const bool isStatic = isPlain && mayBeStatic && kind != mkDestructor;
    const std::pair<TCSharpBinding, bool> offered[] = {
        {cbNonVirtual, allowed.Has(bkStatic)},
        {cbVirtual, allowed.Has(bkVirtual)},
        {cbOverride, allowed.Has(bkOverride)},
        {cbStatic, isStatic},
        {cbAbstract, allowed.Has(bkAbstract)},
        {cbOverrideAbstract, allowed.Has(bkAbstract) && allowed.Has(bkOverride)},
        {cbOverrideSealed, allowed.Has(bkOverride) && allowed.Has(bkVirtual)}};   // structs have no descendants
    for (auto& [binding, may] : offered)
        BindingGroup.Buttons[size_t(binding) - 1]->Enabled = may;
    Allow(NewBox, NormalizeMethodKind(kind) == mkMethod && !IsOverrideBinding());
    Allow(ExternBox, !IsAbstractBinding() && type.MembersRequireBodies);
    Allow(UnsafeBox, isPlain);
}

void TLWQCSModifiersFrame::CheckVisibility(TControl& field, TVisibility visibility, const TClassifierKind& type,
                                           const wchar_t* members) const {
    const bool isPrivate = visibility == scStrictPrivate || (visibility == scDefault && !type.IsInterfaceKind());
    const auto binding = GetBinding();
    if (isPrivate && binding != cbNonVirtual && binding != cbStatic)
        field.Refuse(Format(L"Private %s cannot be virtual, override or abstract", std::wstring(members)));
}
