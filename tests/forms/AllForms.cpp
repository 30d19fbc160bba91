#include "forms/AllForms.h"
#include "samples/AddField.h"
#include "samples/ControlsForm.h"
#include "samples/Explorer.h"
#include "ui/report/ReportForms.h"

template <class T> std::unique_ptr<TForm> Make() { return std::make_unique<T>(); }

static TTextOutDialog& Report() {
    static TTextOutDialog report;
    return report;
}

const std::vector<TFormEntry>& AllForms() {
    static const std::vector<TFormEntry> forms{
        {"AddField", Make<TAddFieldDialog>},
        {"Controls", Make<TControlsForm>},
        {"Explorer", [] { return std::unique_ptr<TForm>(std::make_unique<TExplorer>(SampleProject())); }},
        {"PrintSettings", [] { return std::unique_ptr<TForm>(std::make_unique<TPrintSettingsForm>(Report())); }},
        {"TextDestination", [] { return std::unique_ptr<TForm>(std::make_unique<TTextDestinationForm>(Report())); }},
        {"TextPreview", [] { return std::unique_ptr<TForm>(std::make_unique<TTextPreviewForm>(L"Header", L"Report")); }},
    };
    return forms;
}
