#pragma once
#include "engine/editor/EditorTools.h"

// What a class still lacks of an interface. The interface is a copy whose members will be pasted: those that need no new
// code leave it.

enum TMemberAction : uint8_t {
    maNone,
    maThroughAccessors,   // a Pascal property is there when its accessors are
    maCorrect,            // the class member gets the signature of the interface
    maConflict,           // another member has the name
    maImplement,
    maImplementExplicitly   // under a name of its own, or one with that of the interface
};
enum TMemberMatch : uint8_t { mmNone, mmByName, mmByMapping };

struct TMemberMapItem {
    TMemberItem *ClassMember = nullptr, *InterfaceMember = nullptr;
    TMemberAction Action = maNone;
    TMemberMatch Match = mmNone;
};

class TLWQInterfaceWizard : public TModuleEditorTool {
public:
    TLWQInterfaceWizard(TModuleEditor& editor, TClassItem& type, TClassItem& interfaceCopy)
        : TModuleEditorTool(editor), Type(type), Interface(interfaceCopy), InterfaceName(interfaceCopy.Name) {}
    void GenerateMembers();   // asks first, when the user wants that

    const std::wstring& GetInterfaceName() const { return InterfaceName; }
    const std::vector<TMemberMapItem>& Map() const { return Items; }
    void BuildMaps();   // again when an option has changed
    TModuleEditorOptions& Options() const { return Editor.Options; }

protected:
    struct TMappedMember {
        TMemberItem* Member;
        std::wstring Name;   // of the interface member that it implements
    };
    virtual std::vector<TMappedMember> ExplicitMembers(TCodeItemKind) const = 0;
    virtual TMemberAction ActionForNew(TMemberItem&) const = 0;
    virtual TMemberAction ActionForKnown(const TMemberMapItem&) const = 0;                   // it doesn't serve yet
    virtual bool Serves(TMemberItem& classMember, TMemberItem& interfaceMember) const = 0;   // as it is
    virtual void Correct(const TMemberMapItem&) = 0;
    virtual bool ImplementExplicitly(TMemberItem&) = 0;   // false: the member leaves the copy
    virtual void RemoveFromCopy(const TItemList&) = 0;
    void Report(const TMemberItem&, const std::wstring& message) const;

    TClassItem &Type, &Interface;

private:
    void MapMembers(TCodeItemKind);
    void Decide(TMemberMapItem&) const;
    bool NeedsDialog() const;

    const std::wstring InterfaceName;
    std::vector<TMemberMapItem> Items;
};

// The dialog shows the map, and sets the editor's options.
class TLWQInterfaceWizardOptions : public TEditable {
public:
    explicit TLWQInterfaceWizardOptions(TLWQInterfaceWizard& wizard) : Wizard(wizard) {}
    TEditorKind EditorKind() const override { return ekInterfaceWizardOptions; }
    std::vector<TPublished> Published() override;
    TLWQInterfaceWizard& Wizard;
};
