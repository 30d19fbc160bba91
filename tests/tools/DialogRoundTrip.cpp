// dialogroundtrip [--items N] FILE...: edits entities of these sources in their dialogs, one control at a
// time, and opens each dialog again on the source that came out: it has to say what the user saw when he confirmed it.
#include "dialogs/Dialogs.h"
#include "engine/Engine.h"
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

struct TSilent : TPrompts {
    std::wstring Last;
    void ShowError(const std::wstring& text) override { Last = text; }
    void ShowMessage(const std::wstring&) override {}
    TAnswer Ask(const TQuestion& question) override {
        Last = L"asks: " + question.Text;
        return question.Answers.Has(TAnswer::Ok) ? TAnswer::Ok : TAnswer::Yes;
    }
} Silent;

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
    for (TControl* around = &control; around; around = around->Parent())
        if (*around->Text == L"Creational Wizard" || *around->Text == L"Documentation") return false;
    return !others.contains(name);
}

struct TState {
    std::wstring Name, Value;
    bool Usable;
};

std::vector<TState> StateOf(TForm& form) {
    std::vector<TState> states;
    for (auto* control : form.All()) {
        auto name = NameOf(*control);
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
        if (name.empty() && !states.empty()) name = states.back().Name + L"+";
        if (IsOfEntity(*control, name)) states.push_back({name, value, control->Usable()});
    }
    return states;
}

// The things that can be done in this dialog, by a number; false: there are not so many.
bool Act(TForm& form, int wanted, std::wstring& what) {
    int number = 0;
    for (auto* control : form.All()) {
        const auto name = NameOf(*control);
        if (!control->Usable() || !IsOfEntity(*control, name)) continue;
        if (dynamic_cast<TRadioButton*>(control) || dynamic_cast<TMemo*>(control)) continue;
        if (auto* box = dynamic_cast<TCheckBox*>(control)) {
            if (number++ != wanted) continue;
            what = name;
            Guard([&] { box->Click(); });
            return true;
        }
        if (auto* group = dynamic_cast<TRadioGroup*>(control)) {
            for (auto& button : group->Buttons) {
                if (!button->Usable() || button->Checked || number++ != wanted) continue;
                what = name + L"=" + Plain(*button->Text);
                Guard([&] { button->Click(); });
                return true;
            }
            continue;
        }
        auto* combo = dynamic_cast<TComboBox*>(control);
        if (combo && !combo->Types()) {
            for (int i = 0; i < int(combo->Items->size()); i++) {
                if (i == combo->ItemIndex || number++ != wanted) continue;
                what = name + L"=" + combo->Items->at(size_t(i));
                Guard([&] { combo->Select(i); });
                return true;
            }
            continue;
        }
        if (auto* edit = dynamic_cast<TTextControl*>(control)) {
            if (number++ != wanted) continue;
            what = name + L":";
            Guard([&] { edit->Type(NewNameFor(name)); });
            return true;
        }
    }
    return false;
}

// In Chrome a property without accessors has a field that nobody sees.
bool MeansTheSame(const std::wstring& said, const std::wstring& is) {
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
    if (++Seen[key] <= 2) printf("%s\n%s\n", key.c_str(), detail.c_str());
}

void ReportFault(const std::string& key, const std::string& detail) {
    FaultCount++;
    Report(key, detail);
}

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

template <class TEditor>
void Sweep(const std::string& file, const std::wstring& text, TSourceLanguageKind language, size_t wanted) {
    TParsedModule<TEditor> module(language, text);
    OpenText.Read = [&] { return module.Host.Text(); };
    const auto original = module.Host.Text();
    const int errors = ErrorsIn(original, language);
    TItemList all;
    Collect(*module.Module, all);
    for (size_t i = 0; i < std::min(wanted, all.size()); i++) {
        const size_t index = i * all.size() / std::min(wanted, all.size());
        for (int action = 0;; action++) {
            module.Open(text);
            TItemList items;
            Collect(*module.Module, items);
            auto& item = *items[index];
            const auto kind = item.Kind;
            const int line = item.LineNr;
            std::wstring what, title;
            std::vector<TState> said;
            bool acted = false;
            Desktop->User = [&](TForm& form) {
                if (form.ModalResult) return;
                if (!title.empty()) {   // one that the command shows afterwards
                    Guard([&] { form.Close(mrOk); });
                    if (!form.ModalResult) form.ModalResult = mrCancel;
                    return;
                }
                title = form.Name;
                acted = Act(form, action, what);
                if (acted) {
                    form.UpdateAll();
                    said = StateOf(form);
                    Guard([&] { form.Close(mrOk); });
                }
                if (!form.ModalResult) form.ModalResult = mrCancel;
            };
            Silent.Last.clear();
            module.Host.SetCursorPos({line, 0});
            Guard([&] { module.Editor.EditEntity(item); });
            if (!acted) break;
            Runs++;
            const auto result = module.Host.Text();
            const auto key = Utf8(title + L" " + what + L" -> ");
            const auto where = file + ":" + std::to_string(line + 1) + " " + Utf8(Silent.Last) + "\n" +
                               LinesThatDiffer(original, result);
            if (result == original) {
                Report(key + (Silent.Last.empty() ? "nothing" : "refused: " + Utf8(Silent.Last)), where);
                continue;
            }
            Changes++;
            if (ErrorsIn(result, language) > errors) {
                ReportFault(key + "a parser error", where);
                continue;
            }
            std::wstring name;
            for (auto& state : said)
                if (state.Name == L"Name" && name.empty()) name = state.Value;
            module.Open(result);
            TItemList now;
            Collect(*module.Module, now);
            TCodeItem* again = nullptr;
            for (auto* each : now)
                if ((each->Kind == kind || ClassKinds.Has(kind) || DelegateKinds.Has(kind)) && each->Name == name &&
                    (!again || std::abs(each->LineNr - line) < std::abs(again->LineNr - line)))
                    again = each;
            if (!again && kind == ckResClause)
                for (auto* each : now)
                    if (each->LineNr == line) again = each;
            if (!again) {
                ReportFault(key + "the entity is gone", where);
                continue;
            }
            std::vector<TState> is;
            title.clear();
            Desktop->User = [&](TForm& form) {
                if (is.empty()) is = StateOf(form);
                form.ModalResult = mrCancel;
            };
            Guard([&] { module.Editor.EditEntity(*again); });
            for (size_t place = 0; place < std::min(said.size(), is.size()); place++)
                if (said[place].Usable && said[place].Name == is[place].Name &&
                    !MeansTheSame(said[place].Value, is[place].Value))
                    ReportFault(key + Utf8(said[place].Name), "  said '" + Utf8(said[place].Value) + "', is '" +
                                                                  Utf8(is[place].Value) + "' at " + where);
        }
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
            continue;
        }
        if (LanguageOfFile(Wide(file)) == lanCSharp)
            Sweep<TCSharpModuleEditor>(file, text, lanCSharp, wanted);
        else
            Sweep<TOrvelEditor>(file, text, lanPascal, wanted);
    }
    printf("\n%d dialogs, %d changes, %d faults\n", Runs, Changes, FaultCount);
    for (auto& [key, times] : Seen)
        printf("%6d %s\n", times, key.c_str());
    return FaultCount != 0;
}
