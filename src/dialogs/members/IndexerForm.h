#pragma once
#include "controls/TypeNameEdit.h"
#include "controls/Visibilities.h"
#include "dialogs/EntityDialogs.h"
#include "engine/EditData.h"
#include "refactoring/templates/MethodCombo.h"

// A new indexer, whose code a template may give.
class TLWQIndexerForm : public TDialog {
public:
    explicit TLWQIndexerForm(TIndexerTemplateInfo&);
    void StoreToItem(TIndexerTemplateInfo&);
    static constexpr wchar_t PageCaption[] = L"Indexer";

    TEdit NameEdit{*this, L"&Name"};
    THistoryCombo ArrayEdit{*this, L"&Parameters", L"PropArray"};
    TTypeNameEdit TypeEdit{*this, L"&Type"};
    TVisibilityCombo VisibilityCombo{*this, L"&Visibility"};
    TCheckBox DefaultArrayBox{*this, L"Default &array property"};
    TGroupBox ImplementationGroup{*this, L"Indexer Implementation"};
    TComboBox ImplementationCombo{ImplementationGroup, L"Implementation Template"};

    struct TAccessor : TGroupBox {
        TAccessor(TControl& owner, const wchar_t* text, const wchar_t* created);
        TComboBox BindingCombo{*this, L"Binding", {L"Non Virtual", L"Virtual", L"Override"}};
        TVisibilityCombo VisibilityCombo{*this, L"Visibi&lity"};
        TCheckBox CreatedBox;   // says whether there will be one
        void SetBinding(TBindingKind);
    } Getter{ImplementationGroup, L"Read Method / getter", L"Create &getter"},
        Setter{ImplementationGroup, L"Write Method / setter", L"Create &setter"};

    TGroupBox CreationGroup{ImplementationGroup, L"Template initialization and finalization code"};
    TMethodCombo ConstructorCombo{CreationGroup, L"&constructor"}, DestructorCombo{CreationGroup, L"&destructor"};

    void Update() override;
    void Accept() override;

private:
    void Load(TIndexerTemplateInfo&);
    const TIndexerImplementation& Template() const {
        return Templates[size_t(std::max(0, *ImplementationCombo.ItemIndex))];
    }
    bool HasTemplate() const { return ImplementationCombo.ItemIndex > 0; }
    void ChooseTemplate();

    const TIndexerTemplateInfo& Item;
    const TSourceLanguageKind Language;
    std::vector<TIndexerImplementation> Templates;   // the first one is none: accessors get their usual code
};
