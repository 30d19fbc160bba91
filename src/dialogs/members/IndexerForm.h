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
    TComboBox ImplementationCombo{*this, L"&Implementation Template"};

    struct TAccessor : TGroupBox {
        TAccessor(TControl& owner, const wchar_t* text);
        TComboBox BindingCombo{*this, L"Binding", {L"Non Virtual", L"Virtual", L"Override"}};
        TVisibilityCombo VisibilityCombo{*this, L"Method visibility"};
    } Getter{*this, L"Read Method / getter"}, Setter{*this, L"Write Method / setter"};

    TGroupBox CreationGroup{*this, L"Template initialization and finalization code"};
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
