#pragma once
#include "controls/TypeNameEdit.h"
#include "controls/Visibilities.h"
#include "dialogs/creational/CreationalWizardFrame.h"
#include "dialogs/DialogPresets.h"
#include "dialogs/EntityDialogs.h"
#include "engine/editor/PropertyLinks.h"
#include "refactoring/templates/SnippetCombo.h"

// How a property is read, or written: by a field, by a method of its own, or by something else.
class TPropertyAccessPanel : public TPanel {
public:
    TPropertyAccessPanel(TControl& owner, bool reads);
    const bool Reads;
    TRadioGroup AccessGroup;
    TEditCombo SpecEdit{AccessGroup, L"Specifier"};
    TGroupBox MethodGroup;
    TSnippetCombo SnippetCombo;
    TComboBox BindingCombo{MethodGroup, L"Binding", {L"Non Virtual", L"Virtual", L"Abstract", L"Override"}};
    TVisibilityCombo VisibilityCombo{MethodGroup, L"Visibility"};

    TRWAccessEx Access() const { return TRWAccessEx(std::max(0, *AccessGroup.ItemIndex)); }
    TBindingKind Binding() const;   // of its method
    bool HasMethod = false;         // there is one already
    bool UsesFieldName() const;     // in its code
    TRWAccessEx LoadedAccess = rwNone;
    TVisibility LoadedVisibility = scDefault;
};

// A property of a Pascal type.
class TLWPropertyEditorForm : public TDialog {
public:
    explicit TLWPropertyEditorForm(TPropertyItem&);
    void StoreToItem(TPropertyItem&);

    TPageControl PageControl{*this};
    TPage StandardSheet{PageControl, L"Property"};
    TEdit NameEdit{StandardSheet, L"&Name"};
    TPresetsButton PresetsBtn{*this, L"property-dialog"};
    TTypeNameEdit TypeEdit{StandardSheet, L"&Type"};
    TCheckBox ArrayBox{StandardSheet, L"&array property"}, DefaultArrayBox{StandardSheet, L"&Default array property"};
    THistoryCombo ArrayEdit{StandardSheet, {}, L"PropArray"};
    TPropertyAccessPanel Read{StandardSheet, true}, Write{StandardSheet, false};
    TCheckBox StateFieldBox{StandardSheet, L"Create and maintain additional &State Field"};
    THistoryCombo WriteParEdit{Write.MethodGroup, L"&Write param name", L"PropWriteParam"};
    TCheckBox ConstParBox{Write.MethodGroup, L"const write param."};
    TVisibilitySelector VisibilitySelector{StandardSheet, L"&Visibility"};
    TGroupBox BindingGroup{StandardSheet, L"&Binding", true};
    TRadioGroup BindingKindGroup{
        BindingGroup, L"Kind", {L"Non-Virtual", L"Virtual", L"Virtual Abstract", L"Override"}, -1, 2};
    TCheckBox FinalBox{BindingGroup, L"Final"}, ReintroduceBox{BindingGroup, L"Reintroduce"},
        StaticBox{BindingGroup, L"C&lass Property (Static)"}, IsNotifiedBox{BindingGroup, L"Notify"};
    TEdit NotifyEdit{BindingGroup, {}};
    TEditCombo ImplementsEdit{BindingGroup, L"Implements"};
    TCreationalWizardFrame CreationalWizard;
    TBox Body() const override { return Column(Layout, Row(PresetsBtn, Space, Ok, Cancel)); }

    void Update() override;
    void Accept() override;

private:
    void Load();
    void LoadAccess(TPropertyAccessPanel&, const TPropertyAccess&, const std::wstring& spec,
                    const std::wstring& method);
    void UpdateAccess(TPropertyAccessPanel&, const std::wstring& loadedSpec, const std::wstring& method);
    void ChangeAccess(TPropertyAccessPanel&);
    void ChangeWriteParam();
    void ChooseSnippet(TPropertyAccessPanel&);
    void ProposeSpec(TPropertyAccessPanel&);
    void ChangeAccessorBinding(TPropertyAccessPanel&);
    TLines AccessorsInType(bool reads) const;
    void ChangeArray();
    TDictionary CurrentSettings() const;
    void ApplyPreset(const TDictionary&);
    void CheckSnippets();
    void CheckVisibilities();
    bool UsesStateField() const;
    void DropWordsRuledOut(TPropertyItem&) const;   // by what the user has chosen
    bool Extracts() const { return EditLinks && EditLinks->EditMode == pdExtract; }
    TDescribedMember Described() const;
    std::wstring NewName() const { return Trim(*NameEdit.Text); }

    TPropertyItem& Item;
    TPascalPropertyLinks& Links;
    TPascalPropertyEditLinks* const EditLinks;   // null: only the declaration is described
    const TClassifierKind& Classifier;
    TBindingKind LoadedBinding = bkStatic;
    TVisibility LoadedVisibility = scDefault;
};
