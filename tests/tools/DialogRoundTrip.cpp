// dialogroundtrip [--items N] FILE...: edits entities of these sources in their dialogs, one control at a
// time, and opens each dialog again on the source that came out: it has to say what the user saw when he confirmed it.
// A control that is changed and changed back leaves all bodies as they were, and the fields that they use.
#include "dialogs/Dialogs.h"
#include "engine/Engine.h"
#include "engine/text/CodeReader.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/MemberSorters.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "rtl/text/TextFile.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/ParsedModule.h"
#include <cstdio>
#include <map>
#include <set>

namespace {

// Answers each question at once, with Ok where it is offered and otherwise with Yes, so that no
// run waits for somebody. Last keeps the latest error or question for the reports.
struct TSilent : TPrompts {
    std::wstring Last;
    void ShowError(const std::wstring& text) override { Last = text; }
    void ShowMessage(const std::wstring&) override {}
    TAnswer Ask(const TQuestion& question) override {
        Last = L"asks: " + question.Text;
        return question.Answers.Has(TAnswer::Ok) ? TAnswer::Ok : TAnswer::Yes;
    }
} Silent;

// Whatever file is asked for, the answer is the text that Read gives. Sweep has to set Read before
// a dialog asks.
struct TOpenText : TModuleTexts {
    std::function<std::wstring()> Read;
    std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return Read(); }
} OpenText;

// C# tells an interface from a class only by its name.
std::wstring NewNameFor(const std::wstring& control) { return control == L"Interfaces" ? L"IXy" : L"Xy"; }

std::wstring NameOf(TControl& control) {
    if (control.Label) return Plain(*control.Label->Text);
    return Plain(*control.Text);
}

// Those that say something of new code alone, or of the wizard's current row.
bool IsOfEntity(TControl& control, const std::wstring& name) {
    static const std::set<std::wstring> others{L"Add code",
                                               L"Add ToDo item",
                                               L"Insertion position",
                                               L"Read Code",
                                               L"Write Code",
                                               L"Replace Read Code",
                                               L"Replace Write Code",
                                               L"Method visibility",
                                               L"Binding",
                                               L"Create new Dispatch Method",
                                               L"const write param.",
                                               L"Write param name",
                                               L"Create and maintain additional State Field",
                                               L"Add new forward declaration",
                                               L"Propagate renamed parameters",
                                               L"Field"};
    // Looks at the control itself and then at all that it lies in, so one of these captions rules
    // out its whole contents.
    for (TControl* around = &control; around; around = around->Parent())
        if (*around->Text == L"Creational Wizard" || *around->Text == L"Documentation") return false;
    return !others.contains(name);
}

// What one control says, as text that can be compared between two openings of a dialog.
struct TState {
    std::wstring Name, Value;
    bool Usable;
};

// Reads the dialog in the order of its controls. CheckOpenedAgain compares two such lists place by
// place, so the order matters as much as the names.
std::vector<TState> StateOf(TForm& form) {
    std::vector<TState> states;
    for (auto* control : form.All()) {
        auto name = NameOf(*control);
        // A radio button is told by its group, and memos are not compared.
        if (dynamic_cast<TRadioButton*>(control) || dynamic_cast<TMemo*>(control)) continue;
        std::wstring value;
        if (auto* box = dynamic_cast<TCheckBox*>(control))
            value = *box->Checked ? L"yes" : L"no";
        else if (auto* group = dynamic_cast<TRadioGroup*>(control))
            value = group->ItemIndex < 0 ? L"none" : Plain(*group->Buttons[size_t(*group->ItemIndex)]->Text);
        else if (auto* edit = dynamic_cast<TTextControl*>(control))
            value = *edit->Text;
        else
            continue;
        // A control without a name goes by the last one recorded: after "Type" comes "Type+", and
        // another one after that is "Type++".
        if (name.empty() && !states.empty()) name = states.back().Name + L"+";
        if (IsOfEntity(*control, name)) states.push_back({name, value, control->Usable()});
    }
    return states;
}

// One thing that can be done in a dialog, and what takes it back.
struct TAct {
    std::wstring What;
    std::function<void()> Do, Undo;
};

std::function<void()> Clicks(TControl& control) {
    return [&control] {
        // Asked when the act is done, not when it is listed, as an act before it may have disabled
        // the control.
        if (control.Usable()) Guard([&] { control.Click(); });
    };
}

// Lists what can be done with one control, each act with its way back. The functions refer to the
// control, so they are good only while its form exists.
std::vector<TAct> ActsOn(TControl& control, const std::wstring& name) {
    std::vector<TAct> acts;
    // A second click on a check box takes back the first.
    if (auto* box = dynamic_cast<TCheckBox*>(&control)) return {{name, Clicks(*box), Clicks(*box)}};
    if (auto* group = dynamic_cast<TRadioGroup*>(&control)) {
        // The selection from before any act is what Undo clicks again. With none selected, Undo
        // does nothing, as no click brings that state back.
        const int former = group->ItemIndex;
        for (auto& button : group->Buttons)
            if (button->Usable() && !button->Checked)
                acts.push_back({name + L"=" + Plain(*button->Text), Clicks(*button),
                                former < 0 ? [] {} : Clicks(*group->Buttons[size_t(former)])});
        return acts;
    }
    // One that can be typed in is left to the text case below.
    if (auto* combo = dynamic_cast<TComboBox*>(&control); combo && !combo->Types()) {
        // Index and pointer are captured by value, since the functions run after this one has
        // returned.
        auto select = [combo](int index) { return [=] { Guard([&] { combo->Select(index); }); }; };
        for (int i = 0; i < int(combo->Items->size()); i++)
            if (i != combo->ItemIndex)
                acts.push_back({name + L"=" + combo->Items->at(size_t(i)), select(i), select(combo->ItemIndex)});
        return acts;
    }
    auto* edit = dynamic_cast<TTextControl*>(&control);
    if (!edit) return acts;
    auto type = [edit](const std::wstring& text) { return [=] { Guard([&] { edit->Type(text); }); }; };
    // The present text is read here, while the acts are listed, so Undo types what stood there
    // before Do.
    return {{name + L":", type(NewNameFor(name)), type(*edit->Text)}};
}

// An act is known by its place in this list. Edit opens the dialog anew for each one and relies on
// the same text giving the same order.
std::vector<TAct> ActsIn(TForm& form) {
    std::vector<TAct> all;
    for (auto* control : form.All()) {
        const auto name = NameOf(*control);
        if (!control->Usable() || !IsOfEntity(*control, name)) continue;
        if (dynamic_cast<TRadioButton*>(control) || dynamic_cast<TMemo*>(control)) continue;
        auto acts = ActsOn(*control, name);
        std::ranges::move(acts, std::back_inserter(all));
    }
    return all;
}

// In Chrome a property without accessors has a field that nobody sees.
bool MeansTheSame(const std::wstring& said, const std::wstring& is) {
    // Holds in one direction only: a "None" that comes back as "Field" is well, a "Field" that
    // comes back as "None" is a fault.
    return said == is || (said == L"None" && is == L"Field");
}

int ErrorsIn(const std::wstring& text, TSourceLanguageKind language) {
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    int errors = 0;
    for (auto& message : explorer->Messages.Messages)
        if (message.Kind == msgError) errors++;
    return errors;
}

// Gathers the entities that are tried, parents before their children. Accessors of properties and
// events, method implementations and badly formed items are left out, but what lies in them is
// still visited.
void Collect(const TCodeItem& parent, TItemList& items) {
    for (auto& child : parent.Children) {
        const bool isAccessor = parent.Kind == ckProperty || parent.Kind == ckEvent;
        if (!isAccessor && child->LineNr >= 0 && child->Kind != ckMethodImpl && EntityKinds.Has(child->Kind) &&
            !child->BadFormat)
            items.push_back(child.get());
        Collect(*child, items);
    }
}

std::map<std::string, int> Seen;
int Runs = 0, Changes = 0, FaultCount = 0;

void Report(const std::string& key, const std::string& detail) {
    // Each case is counted but only the first two are printed, as one cause may show at many
    // entities. The counts come at the end of main.
    if (++Seen[key] <= 2) printf("%s\n%s\n", key.c_str(), detail.c_str());
}

void ReportFault(const std::string& key, const std::string& detail) {
    FaultCount++;
    Report(key, detail);
}

// Compares lines by their content, not by their place: a line that only moved is not shown, nor
// one that lost one of several equal copies. At most 8 lines are given for each side.
std::string LinesThatDiffer(const std::wstring& before, const std::wstring& after) {
    auto a = SplitLines(before), b = SplitLines(after);
    std::multiset<std::wstring> inA(a.begin(), a.end()), inB(b.begin(), b.end());
    std::string text;
    int count = 0;
    for (auto& line : a)
        if (!inB.contains(line) && count++ < 8) text += "    - " + Utf8(line) + "\n";
    count = 0;
    for (auto& line : b)
        if (!inA.contains(line) && count++ < 8) text += "    + " + Utf8(line) + "\n";
    return text;
}

// What the user did in the dialog of one entity, and what came of it.
struct TRun {
    std::wstring Name, Title, What, Result;   // the name is that from before
    std::vector<TState> Said;                 // when he confirmed it
    TCodeItemKind Kind = ckNone;
    int Line = 0;
    bool Acted = false;   // false: there are not so many acts
};

// Does act number "number" in the dialog of one entity and confirms it, with the act taken back
// first where takesBack says so. The answers of the user are in the function given to the Desktop,
// which runs while EditEntity shows its forms.
template <class TEditor>
TRun Edit(TParsedModule<TEditor>& module, const std::wstring& text, size_t index, size_t number, bool takesBack) {
    // Each run starts from the original text, so the index means the same entity each time.
    module.Open(text);
    TItemList items;
    Collect(*module.Module, items);
    auto& item = *items[index];
    TRun run;
    // Copied now, since the command may have the text parsed again, and items do not outlive that.
    run.Name = item.Name;
    run.Kind = item.Kind;
    run.Line = item.LineNr;
    Desktop->User = [&](TForm& form) {
        if (form.ModalResult) return;
        // The title is set by the first dialog, so any form that comes with one is a later one. It
        // is just confirmed.
        if (!run.Title.empty()) {   // one that the command shows afterwards
            Guard([&] { form.Close(mrOk); });
            // A form that does not accept Ok is cancelled, as it would stay open otherwise.
            if (!form.ModalResult) form.ModalResult = mrCancel;
            return;
        }
        run.Title = form.Name;
        const auto acts = ActsIn(form);
        // A number past the last act leaves Acted false and the form is cancelled; Sweep ends its
        // loop by that.
        run.Acted = number < acts.size();
        if (run.Acted) {
            run.What = acts[number].What;
            acts[number].Do();
            // Lets the other controls follow the act before they are read or the act is taken
            // back.
            form.UpdateAll();
            if (takesBack) {
                run.What += L" and back";
                acts[number].Undo();
                form.UpdateAll();
            }
            // Read before closing: this is what the user saw when he confirmed, and what the
            // dialog has to say when opened again.
            run.Said = StateOf(form);
            Guard([&] { form.Close(mrOk); });
        }
        // Reached without an act or when Ok was refused. A refusal then shows in Sweep as an
        // unchanged text, with the reason in Silent.Last.
        if (!form.ModalResult) form.ModalResult = mrCancel;
    };
    // Otherwise a report could give the message of a former run.
    Silent.Last.clear();
    module.Host.SetCursorPos({run.Line, 0});
    Guard([&] { module.Editor.EditEntity(item); });
    run.Result = module.Host.Text();
    return run;
}

// The outcome is appended to this, so equal acts with equal outcomes in the same dialog are
// counted together, whatever the entity.
std::string KeyOf(const TRun& run) { return Utf8(run.Title + L" " + run.What + L" -> "); }

// Reads Silent.Last, so it has to be called before another dialog can put something else there.
std::string PlaceOf(const std::string& file, const std::wstring& before, const TRun& run) {
    return file + ":" + std::to_string(run.Line + 1) + " " + Utf8(Silent.Last) + "\n" +
           LinesThatDiffer(before, run.Result);
}

// The name as confirmed in the dialog, which may differ from run.Name; empty if the dialog has no
// such control.
std::wstring NameIn(const std::vector<TState>& states) {
    for (auto& state : states)
        if (state.Name == L"Name") return state.Value;
    return {};
}

template <class TEditor>
void CheckOpenedAgain(TParsedModule<TEditor>& module, const TRun& run, const std::string& where) {
    // Searched by the confirmed name, as the act may have renamed the entity.
    const auto name = NameIn(run.Said);
    module.Open(run.Result);
    TItemList now;
    Collect(*module.Module, now);
    TCodeItem* again = nullptr;
    for (auto* each : now)
        if ((each->Kind == run.Kind || ClassKinds.Has(run.Kind) || DelegateKinds.Has(run.Kind)) && each->Name == name &&
            (!again || std::abs(each->LineNr - run.Line) < std::abs(again->LineNr - run.Line)))
            again = each;
    // For this kind the line will do when the name finds nothing.
    if (!again && run.Kind == ckResClause)
        for (auto* each : now)
            if (each->LineNr == run.Line) again = each;
    if (!again) return ReportFault(KeyOf(run) + "the entity is gone", where);

    std::vector<TState> is;
    Desktop->User = [&](TForm& form) {
        // Only the first dialog is read, and each one is cancelled, so the text stays as it is.
        if (is.empty()) is = StateOf(form);
        form.ModalResult = mrCancel;
    };
    Guard([&] { module.Editor.EditEntity(*again); });
    const auto& said = run.Said;
    // Stops at the end of the shorter list, and skips places where the names differ or the control
    // was disabled when it was confirmed.
    for (size_t place = 0; place < std::min(said.size(), is.size()); place++)
        if (said[place].Usable && said[place].Name == is[place].Name &&
            !MeansTheSame(said[place].Value, is[place].Value))
            ReportFault(KeyOf(run) + Utf8(said[place].Name),
                        "  said '" + Utf8(said[place].Value) + "', is '" + Utf8(is[place].Value) + "' at " + where);
}

// The code of all routines, and the fields that it names.
struct TCodeOfModule {
    std::vector<std::wstring> Bodies;
    std::set<std::wstring> UsedFields;
};

// Gives the range from begin to end of a body, with the columns turned from counting from 1 to
// counting from 0. An empty range means that there is no body, and CodeOf passes over it.
TTextRange BodyOf(const TProcItem& routine) {
    if (auto& block = routine.BlockPos; block && routine.IsCSharp())
        return {{block->OpenLine, block->OpenColumn - 1}, {block->CloseLine, block->CloseColumn - 1}};
    if (routine.BeginPos <= 0) return {};
    return {{routine.BeginLineValue, routine.BeginPos - 1}, {routine.GetBodyEndLine(), routine.BodyEndPos - 1}};
}

void ForEachItem(const TCodeItem& parent, const std::function<void(const TCodeItem&)>& use) {
    for (auto& child : parent.Children) {
        use(*child);
        ForEachItem(*child, use);
    }
}

// As it is where "former" is called "name"
TCodeOfModule CodeOf(const std::wstring& text, TSourceLanguageKind language, const std::wstring& former = {},
                     const std::wstring& name = {}) {
    // Reduces the text to what CheckUnharmed compares. Identifiers that are the same as "former"
    // are written as "name", so the original can be read as if the entity had been renamed
    // already.
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    const auto lines = SplitLines(text);
    TCodeOfModule code;
    std::set<std::wstring> words;
    ForEachItem(*explorer->ModuleItem, [&](auto& item) {
        auto* routine = dynamic_cast<const TProcItem*>(&item);
        const auto range = routine ? BodyOf(*routine) : TTextRange();
        if (range.IsEmpty()) return;
        std::wstring body;
        TCodeReader reader(lines, language, range.Start);
        while (reader.Next() != tkEnd && reader.Start() < range.End) {
            const std::wstring word(
                explorer->ModuleItem->GetLanguage().SameIdentifier(reader.Token(), former) ? name : reader.Token());
            // Tokens are joined by single blanks, so another indentation or line break does not
            // make another body.
            body += word + L" ";
            words.insert(word);
        }
        code.Bodies.push_back(body);
    });
    // A second pass, as a field can stand before the bodies that use it; the words of all of them
    // have to be known first.
    ForEachItem(*explorer->ModuleItem, [&](auto& item) {
        if (item.Kind != ckField) return;
        TLines names;
        // One field item can declare several names, and each is looked up for itself.
        item.GetLanguage().Validator().SplitNameList(item.Name, names);
        for (auto& name : names)
            if (words.contains(name)) code.UsedFields.insert(name);
    });
    return code;
}

// One control may change the entity's name, too, and its uses follow.
void CheckUnharmed(const std::wstring& original, TSourceLanguageKind language, const TRun& run,
                   const std::string& where) {
    const auto before = CodeOf(original, language), after = CodeOf(run.Result, language);
    // The third reading is the original with the new name in it. A body may come out as it was or
    // with just this renaming.
    const auto renamed = CodeOf(original, language, run.Name, NameIn(run.Said));
    // A set, as neither the order of the routines nor additional ones matter.
    const std::set<std::wstring> bodies(after.Bodies.begin(), after.Bodies.end());
    // Both lists come from the original text, so the same index means the same routine in each.
    for (size_t i = 0; i < before.Bodies.size(); i++)
        if (!bodies.contains(before.Bodies[i]) && !bodies.contains(renamed.Bodies[i]))
            return ReportFault(KeyOf(run) + "another body", where);
    // Each field that a body used before still has to be declared and used; new ones are welcome.
    if (!std::ranges::includes(after.UsedFields, before.UsedFields)) ReportFault(KeyOf(run) + "a field is gone", where);
}

template <class TEditor>
void Sweep(const std::string& file, const std::wstring& text, TSourceLanguageKind language, size_t wanted) {
    TParsedModule<TEditor> module(language, text);
    // Refers to the module of this sweep, so the next sweep has to set it again before its dialogs
    // open.
    OpenText.Read = [&] { return module.Host.Text(); };
    const auto original = module.Host.Text();
    // Errors that the file had from the start are not blamed on a dialog.
    const int errors = ErrorsIn(original, language);
    TItemList all;
    Collect(*module.Module, all);
    const size_t entities = all.size(), tried = std::min(wanted, entities);
    // Spreads the tries over the file: 8 of 20 entities are those at 0, 2, 5, 7, 10, 12, 15 and
    // 17. Without entities the loop does not run, so nothing is divided by 0. The inner loop has
    // no bound of its own; it ends when Edit finds no act of that number.
    for (size_t i = 0; i < tried; i++)
        for (size_t act = 0;; act++) {
            const size_t index = i * entities / tried;
            const auto back = Edit(module, text, index, act, true);
            if (!back.Acted) break;
            // Confirming a dialog may well rewrite something even when the act was taken back, so
            // only bodies and used fields are checked.
            if (back.Result != original) CheckUnharmed(original, language, back, PlaceOf(file, original, back));

            const auto run = Edit(module, text, index, act, false);
            Runs++;
            // Made here, while Silent.Last still belongs to this run.
            const auto where = PlaceOf(file, original, run);
            // An unchanged text is no fault. It is counted under "nothing" or with the reason of
            // the refusal.
            if (run.Result == original) {
                Report(KeyOf(run) + (Silent.Last.empty() ? "nothing" : "refused: " + Utf8(Silent.Last)), where);
                continue;
            }
            Changes++;
            // Compared with the count from before. A result with new errors is not opened again,
            // as its entities could not be relied on.
            if (ErrorsIn(run.Result, language) > errors)
                ReportFault(KeyOf(run) + "a parser error", where);
            else
                CheckOpenedAgain(module, run, where);
        }
}
}

int main(int count, char** arguments) {
    SetCSharpLanguageMode(clmCSharp5);
    RegisterEngine();
    RegisterDialogs();
    TCodeSnippetStores snippets;
    TSnippetTemplates snippetTexts;
    TMemberSorters sorters;
    size_t wanted = 8;
    // As the arguments are taken in order, --items holds only for the files after it; those before
    // it get 8 entities.
    for (int i = 1; i < count; i++) {
        const std::string file = arguments[i];
        if (file == "--items") {
            wanted = std::stoul(arguments[++i]);
            continue;
        }
        std::wstring text;
        try {
            text = TTextFile::Load(file).Text;
        } catch (const EError&) {
            // A file that cannot be loaded is passed over without a word.
            continue;
        }
        if (LanguageOfFile(Wide(file)) == lanCSharp)
            Sweep<TCSharpModuleEditor>(file, text, lanCSharp, wanted);
        else
            Sweep<TOrvelEditor>(file, text, lanPascal, wanted);
    }
    printf("\n%d dialogs, %d changes, %d faults\n", Runs, Changes, FaultCount);
    // Lists all outcomes with their counts, also those that are no faults and those whose details
    // were not printed.
    for (auto& [key, times] : Seen)
        printf("%6d %s\n", times, key.c_str());
    // Faults alone make the exit code 1; refused acts do not.
    return FaultCount != 0;
}
