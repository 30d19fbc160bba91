#pragma once
#include "controls/TypeNameEdit.h"
#include "controls/Visibilities.h"
#include "dialogs/creational/CreationalWizardFrame.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/members/CSModifiersFrame.h"
#include "engine/editor/PropertyLinks.h"
#include "refactoring/templates/SnippetCombo.h"
#include "ui/toolbars/Panels.h"

// A property or indexer of a C# type.
class TLWCSPropertyEditorForm : public TDialog {
public:
    explicit TLWCSPropertyEditorForm(TPropertyItem&);
    void StoreToItem(TPropertyItem&);

    TPageControl PageControl{*this};
    TPage StandardSheet{PageControl, L"Property"};
    TGroupBox SignatureGroup{StandardSheet, L"Signature"};
    TEdit NameEdit{SignatureGroup, L"&Name"};
    TTypeNameEdit TypeEdit{SignatureGroup, L"&Type", lanCSharp};
    TCheckBox ArrayBox{SignatureGroup, L"&Indexer"};
    THistoryCombo ArrayEdit{SignatureGroup, {}, L"CSPropArray"};
    TVisibilitySelector VisibilitySelector{StandardSheet, L"&Visibility"};
    TGroupBox AccessorsGroup{StandardSheet, L"Accessors"};
    TCheckBox AutoImplementedBox{AccessorsGroup, L"Auto implemented property"},
        StateFieldBox{AccessorsGroup, L"&Field"};
    THintImage AutoImplementedHint{
        AccessorsGroup,
        L"@Auto implemented property|If enabled, a C# version 3 auto implemented property is generated.\r\n"
        L"Auto implemented properties have an implicit (hidden) state field\r\n"
        L"and require a get and set access."};
    TLabel AccessCodeLbl{AccessorsGroup, L"Add access code"};
    TCheckBox GetBox{AccessorsGroup, L"&get"}, SetBox{AccessorsGroup, L"&set"};
    TSnippetCombo GetterCombo, SetterCombo;
    TLWQCSModifiersFrame ModifiersFrame{StandardSheet};
    TCreationalWizardFrame CreationalWizard;

    void Update() override;
    void Accept() override;

private:
    void Load();
    void ChangeArray();
    void ChooseSnippets();
    bool HasBodies() const;
    bool Extracts() const { return EditLinks && EditLinks->EditMode == pdExtract; }
    TModifiers Modifiers() const;
    TDescribedMember Described() const;

    TPropertyItem& Item;
    TCSharpPropertyLinks& Links;
    TCSharpPropertyEditLinks* const EditLinks;   // null: only the declaration is described
    const TClassifierKind& Classifier;
    bool HadGetter = false, HadSetter = false;
    TModifiers LoadedModifiers;
};
