#pragma once
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"

// Has one of each control.
class TControlsForm : public TDialog {
public:
    TPageControl Pages{*this};
    TPage Fields{Pages, L"Fields"}, Choices{Pages, L"Choices"}, Hidden{Pages, L"Hidden"}, Lists{Pages, L"Lists"};

    TLines Words{L"Customer", L"CustomerList", L"Invoice"};
    TEdit Edit{Fields, L"&Edit:"};
    TEditCombo Combo{Fields, L"E&ditable:", Words};
    THistoryCombo History{Fields, L"&History:", L"Sample"};
    TComboBox List{Fields, L"&List:", Words};
    TSpinEdit Spin{Fields, L"&Number:", 0, 40, 7};
    THotKeyEdit HotKey{Fields, L"&Shortcut:"};
    TMemo Memo{Fields, L"&Memo:"};
    TMemo Rich{Fields, L"&Rich text:"};

    TLabel Wrapped{Choices, L"A label with a long text that has to go on in a second line, where its sentence ends."};
    TLabel File{Choices, L"C:\\Projects\\Customers & Orders\\Implementation\\Storage\\CustomerRepository.cs"};
    TCheckBox Check{Choices, L"&Check box"}, Third{Choices, L"&Third state"};
    TRadioGroup Radio{
        Choices, L"Radio group", {L"&private", L"pr&otected", L"p&ublic", L"pu&blished", L"&internal"}, 1, 2};
    TGroupBox Options{Choices, L"&More options", true};
    TCheckBox First{Options, L"&First"}, Second{Options, L"Secon&d"};
    TGroupBox Disabled{Choices, L"Not for this language"};
    TCheckBox Checked{Disabled, L"A check box", true};
    TEdit Field{Disabled, L"A field:"};
    TPictureView Picture{Disabled, TPicture::Class};
    TButton WithPicture{Choices, L"&Add"}, DropDown{Choices, L"Pre&sets"}, OnlyPicture{Choices, L""};
    TLinkLabel Link{Choices, L"Show the docum&entation"};
    TAction Preset{*this, L"Preset", 0, [this] { Check.Checked = true; }};

    TListView Members{Lists, {{L"Name", 20}, {L"Type", 14}, {L"Line", 8, TListView::TAlign::Right}}};

    TControlsForm();
};
