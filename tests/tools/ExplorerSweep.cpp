// Runs every command of the explorer on source files, in the whole product, and changes something in each dialog. Tells
// where the parser finds a new error afterwards, where a refused command has changed something, and where Undo Last gives
// something else back.
// explorersweep [--only COMMAND] [--show] [--save FOLDER] FILE...
// --show tells what was refused, too. The damaged texts are saved.
#include "explorer/ExplorerForm.h"
#include "rtl/text/TextFile.h"
#include "support/WholeProduct.h"
#include <cstdio>

namespace {

// Tries the explorer's commands on real sources, with a user who agrees to everything. TAgreeing
// answers each dialog by clicking a box or lengthening a text, and confirms it. TSweep opens a
// file, picks a few nodes and members, and for each command compares text and parser errors before
// and after. Then it undoes the change and puts the original text back, so that no run depends on
// the one before. Counts are kept by command over all files, and the damages decide the exit
// status.
struct TAgreeing : TPrompts {
    TAgreeing() {
        Desktop->User = [this](TForm& form) {
            try {
                ChangeSomething(form);
                form.Close(mrOk);
            } catch (const EError&) {   // what it proposes isn't complete
                form.ModalResult = mrCancel;
            }
        };
    }
    // The handler holds a pointer to this object, so it must not outlive it.
    ~TAgreeing() override { Desktop->User = {}; }
    // Each time another box; where there is none, a text
    void ChangeSomething(TForm& form) {
        std::vector<TCheckBox*> boxes;
        TTextControl* text = nullptr;
        for (auto* control : form.All()) {
            if (!control->Usable()) continue;
            if (auto* box = dynamic_cast<TCheckBox*>(control)) boxes.push_back(box);
            if (auto* edit = dynamic_cast<TTextControl*>(control); edit && edit->Types() && !text) text = edit;
        }
        if (!boxes.empty())
            boxes[Dialogs++ % boxes.size()]->Click();
        else if (text)
            text->Type(*text->Text + L"2");
    }
    size_t Dialogs = 0;
    void ShowError(const std::wstring&) override {}
    void ShowMessage(const std::wstring&) override {}
    TAnswer Ask(const TQuestion& question) override {
        return question.Answers.Has(TAnswer::Ok) ? TAnswer::Ok : TAnswer::Yes;
    }
};

struct TCounts {
    // One run can count as refused and as changed, if the refused command has left another text.
    int Runs = 0, Changes = 0, Refusals = 0, Damages = 0;
};

class TSweep {
public:
    std::string Wanted;   // what the names of the commands contain
    bool ShowsRefusals = false;
    std::string SaveFolder;   // empty: nothing is saved

    void Sweep(const std::string& file) {
        File = file;
        Original = SplitLines(TTextFile::Load(file).Text);
        Product.Files.Open(Wide(file), Original);
        Refresh();
        const int nodes = Tree().RowCount();
        // The first, middle and last node; a small tree gives the same one again, an empty one
        // gives -1 or 0, which SelectNode ignores.
        for (int node : {0, nodes / 2, nodes - 1}) {
            SelectNode(node);
            const int members = Members().RowCount();
            TryAll(node, {members / 2});
            // Nine members give rows 1, 4 and 8. With three or fewer, rows would coincide.
            if (members > 3) TryAll(node, {1, members / 2, members - 1});
        }
    }

    int Report() const {
        int damages = 0;
        for (auto& [name, counts] : Counts) {
            printf("%-36s %6d runs, %6d changes, %6d refused, %4d damages\n", name.c_str(), counts.Runs, counts.Changes,
                   counts.Refusals, counts.Damages);
            damages += counts.Damages;
        }
        return damages;
    }

private:
    template <class T> T& Find() {
        for (auto* control : Form.All())
            if (auto* found = dynamic_cast<T*>(control)) return *found;
        throw std::logic_error("no such control");
    }
    TTreeView& Tree() { return Find<TTreeView>(); }
    TMembersList& Members() { return Find<TMembersList>(); }

    void Refresh() {
        FrontModule().RefreshModule();
        FrontModule().EnsureModuleCurrent();
        MainThread().Run();
    }
    void SelectNode(int row) {
        if (row >= 0 && row < Tree().RowCount()) Tree().Pick(row);
    }
    // Each error carries the text of its line instead of the number, so one that has merely moved
    // isn't taken for a new one.
    std::vector<std::string> Errors() const {
        std::vector<std::string> errors;
        const auto& lines = Product.Files.Front;
        for (auto& message : FrontModule().GetParseMessages().Messages) {
            if (message.Kind != msgError) continue;
            const auto line = size_t(std::max(0, message.Line - 1));   // may be the one below the last
            errors.push_back(Utf8(message.Text + L": " + (line < lines.size() ? lines[line] : L"")));
        }
        return errors;
    }

    void TryAll(int node, const std::vector<int>& rows) {
        // These are left out of the sweep; undoing is tried by Undo after each change.
        static constexpr std::wstring_view elsewhere[] = {L"ExcludeModuleAction", L"CloseModuleAction",
                                                          L"PropertiesAction", L"UndoLastAction"};
        for (auto part : {epForm, epContents, epMembers})
            for (auto& command : ExplorerCommands(part))
                if (std::ranges::find(elsewhere, command.Name) == std::end(elsewhere))
                    Try(Utf8(command.Name), node, rows, [&] { Form.Run(command); });
        // These calls take an argument, so they go directly to the form. All values share one name
        // in the report.
        for (auto visibility : {scStrictPrivate, scPublic})
            Try("Change Visibility", node, rows, [&] { Form.ChangeVisibility(visibility); });
        for (auto kind : {ckField, ckMethod, ckProperty, ckProcedure})
            Try("Convert Member", node, rows, [&] { Form.ConvertMembers(kind); });
        Try("Break up Property", node, rows, [&] { Form.BreakupProperty(); });
    }

    void Try(const std::string& name, int node, const std::vector<int>& rows, const std::function<void()>& run) {
        // An empty Wanted is found in every name.
        if (name.find(Wanted) == std::string::npos) return;
        SelectNode(node);
        // Set anew for each run, so the mode of a former command doesn't stay. Only names that
        // begin with "Move" and have no "To" get rmDeclarations.
        Form.SetRearrangeMode(name.starts_with("Move") && name.find("To") == name.npos ? rmDeclarations : rmOff);
        // Rows are in ascending order, so checking the last one is enough. An empty list gets no
        // mark.
        if (rows.back() < Members().RowCount()) Members().Mark(rows, rows.front());
        const auto errors = Errors();
        auto& counts = Counts[name];
        counts.Runs++;
        std::string damage;
        try {
            run();
        } catch (const EError& error) {
            counts.Refusals++;
            if (Product.Files.Front != Original) damage = "a refused command has changed the text";
            if (ShowsRefusals) printf("%s: %s: refused: %s\n", File.c_str(), name.c_str(), error.what());
        } catch (const std::exception& error) {
            // Anything but an EError isn't a refusal and counts as damage.
            damage = error.what();
        }
        // The text is parsed again and waiting work is done before anything is compared.
        FrontModule().EnsureModuleCurrent();
        MainThread().Run();
        if (Product.Files.Front == Original && damage.empty()) return;
        counts.Changes++;
        for (auto& error : Errors())
            if (damage.empty() && Errors().size() > errors.size() && !std::ranges::count(errors, error))
                damage = "new error: " + error;
        // Has to come before Undo, which puts the original text back. Damage that only Undo finds
        // is therefore not saved.
        if (!damage.empty() && !SaveFolder.empty())
            TTextFile{JoinLines(Product.Files.Front)}.Save(SaveFolder + "/" + std::to_string(++Saved));
        Undo(damage);
        if (damage.empty()) return;
        counts.Damages++;
        const auto* chosen = *Tree().Selected;
        // Tells the first marked row and how many rows there were, so rows 1, 4 and 8 read "row 1
        // of 3".
        printf("%s: %s at %s, row %d of %d: %s\n", File.c_str(), name.c_str(),
               chosen ? Utf8(chosen->Text).c_str() : "nothing", rows.front(), int(rows.size()), damage.c_str());
    }

    void Undo(std::string& damage) {
        try {
            FrontModule().GetModuleEditor().UndoLast();
        } catch (const std::exception& error) {
            // The first damage is kept, as later ones may only follow from it.
            if (damage.empty()) damage = std::string("Undo Last: ") + error.what();
        }
        if (Product.Files.Front != Original && damage.empty()) damage = "Undo Last gives something else back";
        // Put back by force after the comparison, so a failed undo can't spoil the next run.
        Product.Files.Front = Original;
        Refresh();
    }

    // Declared before the product and the form, so it is there before they are made and until they
    // are gone.
    const TAgreeing User;
    TWholeProduct Product;
    TLWExplorerForm Form;

    std::string File;
    TLines Original;
    // Runs on over all files, so that no saved text overwrites another of the same sweep.
    int Saved = 0;
    std::map<std::string, TCounts> Counts;
};
}

int main(int count, char** arguments) {
    TSweep sweep;
    // Arguments take effect in their order: an option holds only for the files after it.
    for (int i = 1; i < count; i++) {
        const std::string argument = arguments[i];
        if (argument == "--only")
            sweep.Wanted = arguments[++i];
        else if (argument == "--save")
            sweep.SaveFolder = arguments[++i];
        else if (argument == "--show")
            sweep.ShowsRefusals = true;
        else
            sweep.Sweep(argument);
    }
    return sweep.Report() ? 1 : 0;
}
