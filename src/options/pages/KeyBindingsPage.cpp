#include "options/HostOptions.h"
#include "options/pages/Pages.h"

static constexpr TOptionRow Rows[] = {
    {option_rows::Note, L"Keyboard shortcuts for Loomwright Source Atlas Commands"},
};
static constexpr TOptionRow HelpRows[] = {
    {option_rows::Explain,
     L"To change or remove keybindings for Source Atlas commands, use the Visual Studio\r\nTools | Options | "
     L"Environment | Keyboard dialog."},
};

namespace {
// The keys of the product's commands in the host, which keeps them itself.
class TLWQVSAboutForm : public TOptionsForm {
public:
    explicit TLWQVSAboutForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Key bindings", L"KeyBindings"}, Rows),
          Bindings(
              Make<TListView>(std::vector<TListView::TColumn>{{L"Command", 40}, {L"Default", 20}, {L"Assigned", 20}})) {
        Bindings.Lines = 18;
        Add(Bindings);
        Add(Row(Clear, Erase, Space));
        AddRows(HelpRows);
        Clear.OnClick = [this] {
            if (!Confirms(L"Removing bindings clears keyboard shortcuts\r\nbut does not erase LWQ commands",
                          mtConfirmation))
                return;
            HostOptions().RemoveKeyBindings();
            LoadOptions();
        };
        Erase.OnClick = [this] {
            if (!Confirms(
                    L"Erase LWQ commands should only be used prior to\r\nuninstalling or to reset to default values\r\n"
                    L"After erasing commands, shut down Visual Studio\r\nand either uninstall Loomwright Source "
                    L"Atlas\r\n"
                    L"or restart Visual Studio to restore default commands.",
                    mtWarning))
                return;
            HostOptions().EraseCommands();
            LoadOptions();
        };
    }

    void LoadOptions() override {
        std::vector<TListView::TRow> rows;
        for (auto& binding : HostOptions().KeyBindings())
            rows.push_back({binding.Command, binding.Default, binding.Assigned});
        Bindings.Rows = std::move(rows);
    }

private:
    static bool Confirms(const wchar_t* question, TMsgDlgType kind) {
        return Prompts().Ask({.Text = question, .Answers = {TAnswer::Ok, TAnswer::Cancel}, .Kind = kind}) ==
               TAnswer::Ok;
    }
    TListView& Bindings;
    TButton Clear{*this, L"Remove all shortcuts"}, Erase{*this, L"Erase Commands - uninstall or restore defaults"};
};
}

void AddKeyBindingsPage(TOptionPages& pages) { pages.Add<TLWQVSAboutForm>(); }
