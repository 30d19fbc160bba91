#pragma once
#include "refactoring/InterfaceWizard.h"

class TCSharpImportEditor;
class TCSharpModuleEditor;

class TCSharpInterfaceWizard : public TLWQInterfaceWizard {
public:
    // The class belongs to the owner, the interface to the pasted text.
    TCSharpInterfaceWizard(TCSharpImportEditor& text, TCSharpModuleEditor& owner, TClassItem& type,
                           TClassItem& interfaceCopy);

private:
    std::vector<TMappedMember> ExplicitMembers(TCodeItemKind) const override;
    TMemberAction ActionForNew(const TMemberItem&) const override;
    TMemberAction ActionForKnown(const TMemberMapItem&) const override;
    bool Serves(TMemberItem& classMember, TMemberItem& interfaceMember) const override;
    void Correct(const TMemberMapItem&) override;
    void CorrectMethod(TMethodItem&, const TMethodItem& wanted);
    void CorrectProperty(TPropertyItem&, TPropertyItem& wanted);
    bool ImplementExplicitly(TMemberItem&) override;
    void RemoveFromCopy(const TItemList&) override;

    TCSharpImportEditor& Text;
    TCSharpModuleEditor& Owner;
};
