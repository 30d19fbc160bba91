#include "ui/report/ReportForms.h"
#include "shared/settings/FormStates.h"
#include "ui/FileDialogs.h"
#include "ui/report/Printer.h"

static const wchar_t EncodingName[] = L"Utf8Encoding";

TTextDestinationForm::TTextDestinationForm(TTextOutDialog& settings)
    : TDialog(settings.Title.empty() ? L"Report destination" : settings.Title), Settings(settings) {
    Name = L"TTextDestinationForm";
    Layout = Column(Destination, Encoding);
    if (!settings.EnabledDestinations) throw EError(L"No destination left to select from");
    for (auto destination : {tdPrinter, tdFile, tdClipboard, tdWindow}) {
        bool enabled = settings.EnabledDestinations.Has(destination);
        Destination.Buttons[destination]->Enabled = enabled;
        if (enabled) Destination.ItemIndex = destination;
    }
    if (settings.EnabledDestinations.Has(settings.Destination)) Destination.ItemIndex = settings.Destination;
    Encoding.ItemIndex = settings.Utf8Encoding;
    OnClose = [this] {
        FormStateStore().CustomState(Name).SetValue(EncodingName, Encoding.ItemIndex == 1 ? L"True" : L"False");
    };
}

// Each destination has its own question; without an answer the dialog stays open.
void TTextDestinationForm::Accept() {
    auto destination = TTextDestination(*Destination.ItemIndex);
    if (destination == tdPrinter && Settings.EditPrintOptions && TPrintSettingsForm(Settings).ShowModal() != mrOk)
        throw EAbort();
    if (destination == tdFile) {
        TPath folder = TPath(Settings.FileName).parent_path();
        std::error_code error;
        auto file = FileDialogs().Save(
            {.Title = L"Select output file",
             .FileName = std::filesystem::is_directory(folder, error) ? Settings.FileName : L"",
             .Extension = L"txt",
             .Filter = {L"Text files (*.txt)", L"*.txt", L"All files (*.*)", L"*.*"}});
        if (!file) throw EAbort();
        Settings.FileName = *file;
    }
    Settings.Destination = destination;
    Settings.Utf8Encoding = Encoding.ItemIndex == 1;
}

bool TTextOutDialog::Execute() { return TTextDestinationForm(*this).ShowModal() == mrOk; }

static int IndexIn(const TLines& items, const std::wstring& item) {
    auto found = std::find(items.begin(), items.end(), item);
    return found == items.end() ? -1 : int(found - items.begin());
}

TPrintSettingsForm::TPrintSettingsForm(TPrintSettings& settings) : TDialog(L"Print options"), Settings(settings) {
    TLines fonts = Printer().Fonts(), sizes;
    if (IndexIn(fonts, settings.FontName) < 0) fonts.push_back(settings.FontName);
    for (int size = 6; size <= 24; size++)
        sizes.push_back(std::to_wstring(size));
    FontName.Items = fonts;
    FontName.ItemIndex = IndexIn(fonts, settings.FontName);
    FontSize.Items = sizes;
    FontSize.ItemIndex = IndexIn(sizes, std::to_wstring(settings.FontSize));
    Header.Text = settings.Header;
    Header.MaxLength = 255;
    Margin.SetValue(settings.Margin);
    PageNumbers.Checked = settings.PageNumbers;
    PrintHeaders.Checked = settings.PrintHeaders;
    SetUp.OnClick = [] { Printer().SetUp(); };
    SamplePanel.Layout = Column(Sample);
    Layout = Column(Row(FontName, FontSize), SamplePanel, Header, Margin, Row(PageNumbers, PrintHeaders),
                    Row(SetUp, Space));
}

void TPrintSettingsForm::Update() {
    Sample.Font = {.Face = FontName.Text, .Points = std::max(6, int(wcstol(FontSize.Text->c_str(), nullptr, 10)))};
}

void TPrintSettingsForm::Accept() {
    Settings = {FontName.Text,       int(wcstol(FontSize.Text->c_str(), nullptr, 10)),
                Header.Text,         Margin.Value(),
                PageNumbers.Checked, PrintHeaders.Checked};
}

TTextPreviewForm::TTextPreviewForm(std::wstring header, std::wstring printerTitle)
    : TForm(L"Print preview"), Header(std::move(header)), PrinterTitle(std::move(printerTitle)) {
    Memo.WordWrap = false;
    Memo.ReadOnly = true;
    Memo.Chars = 80;
    Memo.Lines = 25;
    Print.OnClick = [this] {
        if (auto stream = ExecuteTextOutDialog(Header, PrinterTitle)) stream->WriteTextLines(Memo.Text);
    };
    Layout = Column(Memo, Row(Space, Print, CloseButton));
}

namespace {
// What is written to it appears when it ends, if the window is still open then.
class TPreviewStream : public TStringsText {
public:
    explicit TPreviewStream(const std::shared_ptr<TTextPreviewForm>& form) : TStringsText(Written), Form(form) {}
    ~TPreviewStream() override {
        if (auto form = Form.lock()) form->Memo.Text = JoinStrings(Written, L"\r\n");
    }

private:
    TLines Written;
    std::weak_ptr<TTextPreviewForm> Form;
    TBusy Busy;
};
}

std::unique_ptr<TTextStream> OpenPreview(const std::wstring& header, const std::wstring& printerTitle) {
    // Those that are open when the process ends go with it: the desktop that they would tell is gone then.
    static auto& open = *new std::vector<std::shared_ptr<TTextPreviewForm>>;
    std::erase_if(open, [](auto& form) { return form->ModalResult != mrNone; });   // closed since
    open.push_back(std::make_shared<TTextPreviewForm>(header, printerTitle));
    open.back()->Show();
    return std::make_unique<TPreviewStream>(open.back());
}
