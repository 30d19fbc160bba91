#pragma once
#include "refactoring/InterfaceWizard.h"
#include "sourcemodel/parsers/ModuleExplorer.h"

class TCSharpImportEditor;
class TCSharpModuleEditor;

class TCSharpInterfaceWizard : public TLWQInterfaceWizard {
public:
    // The class belongs to the owner, the interface to the pasted text.
    TCSharpInterfaceWizard(TCSharpImportEditor& text, TCSharpModuleEditor& owner, TClassItem& type,
                           TClassItem& interfaceCopy);

private:
    void FindRelatives();
    std::vector<TClassItem*> TypesNamed(const std::wstring& arityName);   // also in other modules
    bool HasRelativeWith(TMemberItem&) const;
    std::vector<TMappedMember> ExplicitMembers(TCodeItemKind) const override;
    TMemberAction ActionForNew(TMemberItem&) const override;
    TMemberAction ActionForKnown(const TMemberMapItem&) const override;
    bool Serves(TMemberItem& classMember, TMemberItem& interfaceMember) const override;
    void Correct(const TMemberMapItem&) override;
    void CorrectMethod(TMethodItem&, const TMethodItem& wanted);
    void CorrectProperty(TPropertyItem&, TPropertyItem& wanted);
    bool ImplementExplicitly(TMemberItem&) override;
    void RemoveFromCopy(const TItemList&) override;

    TCSharpImportEditor& Text;
    TCSharpModuleEditor& Owner;
    std::vector<std::unique_ptr<TModuleExplorer>> OtherModules;
    std::vector<TClassItem*> Relatives;   // the other halves of a partial class, and those that it inherits from
};
