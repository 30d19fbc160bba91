#pragma once
#include "controls/Visibilities.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/HintDirectives.h"

class TClassItem;

// A class, interface, record or another type with members, in both languages.
class TLWClassEditorForm : public TDialog {
public:
    explicit TLWClassEditorForm(const TClassItem&);
    void StoreToItem(TClassItem&);

    TEdit NameEdit{*this, L"&Name"};
    TNamesCombo AncestorBox{*this, L"&Ancestor"};
    TNamesCombo InfoEdit{*this, L"&Interfaces"};   // or the GUID of an interface, or what a helper is for
    TVisibilityCombo VisibilityCombo{*this, L"&Visibility"};
    TComboBox DirectiveCombo{*this, L"&Style", {L"Normal", L"Abstract", L"Sealed"}};
    TCheckBox PartialBox{*this, L"&Partial"}, StaticBox{*this, L"S&tatic"};
    TCheckBox PackedBox{*this, L"&Declare as Packed"};               // in Pascal
    TCheckBox ForwardBox{*this, L"Add new &forward declaration"};    // there, too
    THintDirsButton HintDirsBtn{*this};                              // in Pascal
    TCheckBox NewBox{*this, L"Ne&w"}, UnsafeBox{*this, L"Unsafe"};   // in C#

    void Accept() override;

private:
    void Load();
    bool IsHelper() const;
    bool HasInterfaces() const;
    void CheckTypes(TEditCombo&, const std::wstring& loaded, bool several, const wchar_t* invalid,
                    const wchar_t* duplicate);
    void CheckStyle();
    int Style() const;   // as the item has it

    const TClassItem& Item;
    const bool IsCSharp, IsNested;
    std::wstring LoadedAncestors;
    TVisibility LoadedVisibility = scDefault;
};
