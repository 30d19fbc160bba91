#pragma once
#include "controls/Visibilities.h"
#include "dialogs/EntityDialogs.h"
#include "dialogs/members/CSModifiersFrame.h"
#include "engine/EditData.h"
#include "ui/toolbars/Panels.h"

// An event of a type, in both languages, and a new method that fires it.
class TLWEventEditorForm : public TDialog {
public:
    explicit TLWEventEditorForm(const TEventInfoItem&);
    void StoreToItem(TEventInfoItem&);

    TGroupBox EventGroup{*this, L"Event Declaration"};
    TEdit NameEdit{EventGroup, L"&Name"};
    TEditCombo DataNameCombo{EventGroup, L"Delegate &type name"};
    TVisibilityCombo VisibilitySelector{EventGroup, L"&Visibility"};
    TCheckBox StaticBox{EventGroup, L"&Class Property (Static)"};          // in Pascal
    TCheckBox MulticastBox{EventGroup, L"add/&remove accessor methods"};   // in C#
    TLWQCSModifiersFrame ModifiersFrame{EventGroup};                       // there, too

    TGroupBox DispatchGroup{*this, L"&Dispatch Method", true};
    TCheckBox HasDispatchBox{DispatchGroup, L"&Create new Dispatch Method"};
    THintImage DispatchHint{DispatchGroup,
                            L"@Create new Dispatch Method|Enabling this option inserts a new Event Dispatch Method.\r\n"
                            L"Event Dispatch Methods are commonly used to fire events,\r\nFor example:\r\n\r\n"
                            L"procedure Click;\r\nbegin\r\n  if Assigned(FOnClick) then FOnClick(Self);\r\nend;"};
    TEdit DispatchNameEdit{DispatchGroup, L"N&ame"};
    TButton CopyBtn{DispatchGroup, {}};
    TVisibilityCombo DispatchVisibilitySelector{DispatchGroup, L"Vi&sibility"};
    TComboBox DispatchBindingBox{DispatchGroup, L"&Binding", {L"Non Virtual", L"Virtual", L"Dynamic"}};

    void Update() override;
    void Accept() override;

private:
    void Load();
    std::wstring DispatchName() const;   // derived from that of the event
    void CheckDispatch();
    const TEventInfoItem& Item;
    const TSourceLanguageKind Language;
    const TClassifierKind& Classifier;
    TModifiers Modifiers() const;
    TModifiers LoadedModifiers;
    TVisibility LoadedVisibility = scDefault;
};
