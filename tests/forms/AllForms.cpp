#include "forms/AllForms.h"
#include "samples/AddField.h"
#include "samples/ControlsForm.h"
#include "samples/Explorer.h"

template <class T> std::unique_ptr<TForm> Make() { return std::make_unique<T>(); }

const std::vector<TFormEntry>& AllForms() {
    static const std::vector<TFormEntry> forms{
        {"AddField", Make<TAddFieldDialog>},
        {"Controls", Make<TControlsForm>},
        {"Explorer", [] { return std::unique_ptr<TForm>(std::make_unique<TExplorer>(SampleProject())); }},
    };
    return forms;
}
