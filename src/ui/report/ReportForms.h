#pragma once
#include "ui/Forms.h"
#include "ui/report/Report.h"

class TTextDestinationForm : public TDialog {
public:
    explicit TTextDestinationForm(TTextOutDialog& settings);
    TTextOutDialog& Settings;
    TRadioGroup Destination{*this, L"Destination", {L"&Printer", L"&File", L"Clip&board", L"Pre&view"}};
    TComboBox Encoding{*this, L"File &Encoding:", {L"ANSI", L"Utf-8"}};

    void Update() override { Encoding.Enabled = Destination.ItemIndex == tdFile; }
    void Accept() override;
};

class TPrintSettingsForm : public TDialog {
public:
    explicit TPrintSettingsForm(TPrintSettings& settings);
    TPrintSettings& Settings;
    TComboBox FontName{*this, L"&Font:"}, FontSize{*this, L"&Size:"};
    THintPanel SamplePanel{*this};
    TLabel Sample{SamplePanel, L"Sample text"};
    TEdit Header{*this, L"Pa&ge Header:"};
    TSpinEdit Margin{*this, L"&Margin:", 0, 40};
    TCheckBox PageNumbers{*this, L"Page &Numbers"}, PrintHeaders{*this, L"Page &Headers"};
    TButton SetUp{*this, L"&Printer..."};

    void Update() override;
    void Accept() override;
};

class TTextPreviewForm : public TForm {
public:
    TTextPreviewForm(std::wstring header, std::wstring printerTitle);
    const std::wstring Header, PrinterTitle;
    TMemo Memo{*this, L""};
    TButton Print{*this, L"&Print"}, CloseButton{*this, L"&Close", mrCancel};
};
std::unique_ptr<TTextStream> OpenPreview(const std::wstring& header, const std::wstring& printerTitle);
