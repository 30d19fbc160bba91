#pragma once
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/languages/CSharpModifiers.h"
#include "sourcemodel/model/Members.h"
#include "ui/Forms.h"

// How a C# member is bound, and its other modifiers but the visibility.
class TLWQCSModifiersFrame : public TPanel {
public:
    // "changes": of several members, and what is not chosen stays as it is at each of them
    explicit TLWQCSModifiersFrame(TControl& owner, bool changes = false);
    TModifiers GetModifiers() const;
    void SetModifiers(TModifiers);
    TCSharpBinding GetBinding() const {
        return BindingGroup.ItemIndex < cbOverrideSealed ? TCSharpBinding(BindingGroup.ItemIndex + 1) : cbUnchanged;
    }
    void SetBinding(TCSharpBinding binding) { BindingGroup.ItemIndex = binding - 1; }
    bool IsAbstractBinding() const { return CSharpBindingToModifiers(GetBinding()).Has(mdAbstract); }
    bool IsOverrideBinding() const { return CSharpBindingToModifiers(GetBinding()).Has(mdOverride); }
    // Refuses one at the field that says it. "members" are all of the member's kind.
    void CheckVisibility(TControl& field, TVisibility, const TClassifierKind&, const wchar_t* members) const;
    void UpdateBindingOptions(const TClassifierKind&, TMethodKind, bool mayBeStatic = true);

    TRadioGroup BindingGroup;
    TGroupBox DirectivesGroup{*this, L"Options"};
    TCheckBox NewBox{DirectivesGroup, L"New"}, ExternBox{DirectivesGroup, L"External"},
        UnsafeBox{DirectivesGroup, L"&Unsafe"};
};
