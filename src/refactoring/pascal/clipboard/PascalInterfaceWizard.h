#pragma once
#include "refactoring/InterfaceWizard.h"

class TOrvelEditor;

// A method that must be called otherwise in the class gets a clause: procedure IFoo.Run = DoRun;
class TPascalInterfaceWizard : public TLWQInterfaceWizard {
public:
    TPascalInterfaceWizard(TOrvelEditor&, TClassItem& type, TClassItem& interfaceCopy);

private:
    std::vector<TMappedMember> ExplicitMembers(TCodeItemKind) const override;
    TMemberAction ActionForNew(TMemberItem&) const override;
    TMemberAction ActionForKnown(const TMemberMapItem&) const override;
    bool Serves(TMemberItem& classMember, TMemberItem& interfaceMember) const override;
    void Correct(const TMemberMapItem&) override;
    bool ImplementExplicitly(TMemberItem&) override;
    void RemoveFromCopy(const TItemList&) override;
    TMemberAction Separately(const TMemberItem&) const;

    TOrvelEditor& Owner;
};
