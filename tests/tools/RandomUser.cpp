// Somebody who uses the whole product at random, without windows: what he finds, the sanitizers tell. He also looks whether
// "Undo last operation" brings back what a command has changed. The same seed does the same.
// randomuser [--meanwhile] SEED STEPS FOLDER
// FOLDER has C# and Pascal files, which are only read. --meanwhile: another program writes into the text while a dialog is open.
#include "explorer/ExplorerForm.h"
#include "rtl/text/Format.h"
#include "shared/Timers.h"
#include "support/Chance.h"
#include "support/WholeProduct.h"
#include <cstdio>

namespace {

// Time passes when he does something.
struct TSlowClock : TClock {
    // Starts at 0 and grows only in Rest, by an amount drawn from the seed, so the time that
    // passes does not depend on the speed of the machine.
    std::chrono::milliseconds Passed{};
    std::chrono::milliseconds Ticks() override { return Passed; }
};

class TRandomUser : public TDesktop, public TPrompts {
public:
    TRandomUser(unsigned seed, bool isDisturbed) : Chance(seed), IsDisturbed(isDisturbed) {}
    ~TRandomUser() override { Desktop = Former; }

    // Goes on until Step reaches the limit. Run counts the steps inside dialogs too, so one turn
    // of the loop may use up several. The product is declared before the explorer form and so is
    // destroyed after it; Files points into the product and is valid only while this method runs.
    int Use(const TPath& sources, int steps) {   // how many commands were undone wrongly
        TWholeProduct product;
        Files = &product.Files;
        TLWExplorerForm explorer;
        explorer.Bounds = {0, 0, 300, 900};
        explorer.Rearrange();
        // Open draws from Known, and the other actions need a text in front, so both must happen
        // before the first Do.
        Known = Chance.Sources(sources, 8);
        Open();
        while (Step < steps) {
            Step++;
            Do(explorer);
            Rest();
        }
        return WrongUndos;
    }

    void Run(TForm& form) override;
    TAction* Popup(TControl&, TPoint, const TMenu& menu) override { return Choose(menu); }
    TAction* PopupOnScreen(std::optional<TPoint>, const TMenu& menu) override { return Choose(menu); }
    void ShowError(const std::wstring& text) override { Log(L"  error: " + text); }
    void ShowMessage(const std::wstring& text) override { Log(L"  message: " + text); }
    TAnswer Ask(const TQuestion&) override;

private:
    void Log(const std::wstring& what) const {   // at once: he may be gone in the next moment
        std::printf("%d> %s\n", Step, Utf8(what).c_str());
        std::fflush(stdout);
    }
    void Do(TForm& explorer);
    void Open();
    void MoveCaret();
    void Type();
    void RunCommand();
    void Rest();
    void WriteMeanwhile();

    void UseForm(TForm&);
    void UseControl(TControl&);
    void UseRows(TRowView&);
    TAction* Choose(const TMenu&);

    TChance Chance;
    const bool IsDisturbed;
    // Makes this object the desktop while it is being constructed and keeps the one before, which
    // the destructor puts back. From then on dialogs, menus and questions come to the overrides
    // above.
    TDesktop* const Former = std::exchange(Desktop, this);
    TSlowClock Clock;
    TOpenFiles* Files = nullptr;
    std::vector<TPath> Known;
    // OpenDialogs is the depth of nested calls of Run, not a total.
    int Step = 0, OpenDialogs = 0, WrongUndos = 0;
};

// In the editor

void TRandomUser::Do(TForm& explorer) {
    // Out of 100 draws about 4 open a file, 21 move the caret, 35 run a command, 10 type, 3 load
    // the front file from the disk again, and 27 use the explorer form: 4 to 24 are 21 numbers, 25
    // to 59 are 35.
    const int choice = Chance.Below(100);
    if (choice < 4)
        Open();
    else if (choice < 25)
        MoveCaret();
    else if (choice < 60)
        RunCommand();
    else if (choice < 70)
        Type();
    else if (choice < 73)
        Files->SetFront(SplitLines(TTextFile::Load(Files->FrontName).Text));
    else
        UseForm(explorer);
}

void TRandomUser::Open() {
    const auto& file = Chance.AnyOf(Known);
    Log(L"open " + file.wstring());
    Files->Open(file.wstring(), SplitLines(TTextFile::Load(file).Text));
}

void TRandomUser::MoveCaret() {
    // Needs at least one line in the front text, which Rest sees to. The line is held at the last
    // one, so a count of 40 may reach past the end. The column may equal the length of the line,
    // which is the place behind its last character.
    auto anyPlaceFrom = [&](int first, int count) {
        const int line = std::min(first + Chance.Below(count), int(Files->Front.size()) - 1);
        return TTextPos{line, Chance.Below(int(Files->Front[size_t(line)].size()) + 1)};
    };
    const auto start = anyPlaceFrom(0, int(Files->Front.size()));
    // One time in three something is selected, over up to 1, 4 or 40 lines. The end may be drawn
    // in the line of the start but before it: with a start at 5.8 and an end at 5.3, max takes 5.8
    // and the selection is empty instead of backwards.
    const auto end = Chance.OneIn(3) ? std::max(start, anyPlaceFrom(start.Line, Chance.AnyOf({1, 4, 40}))) : start;
    Files->Select({start, end});
    Log(Format(L"select %d.%d to %d.%d", start.Line, start.Column, end.Line, end.Column));
}

// Writes straight into the lines of the front file, so the module has to be told with
// MarkModified. The caret may stand behind the end of its line: in a line of 3 characters with the
// caret at column 10 the code goes in at 3.
void TRandomUser::Type() {
    auto& line = Files->Front[size_t(Files->Caret.Line)];
    const auto& code = Chance.Code();
    Log(L"type " + code);
    line.insert(std::min(line.size(), size_t(Files->Caret.Column)), code);
    FrontModule().MarkModified();
}

void TRandomUser::RunCommand() {
    auto& action = Chance.AnyOf(EditorToolsDataModule().LWQActions);
    Log(std::wstring(L"command ") + action.Command.Name);
    // Name and text are copied before the command, because it may change the text or bring another
    // file to the front.
    const auto file = Files->FrontName;
    const auto before = Files->Front;
    Guard([&] { EditorToolsDataModule().Execute(action); });
    // Undo can be judged only if there is something to undo, the same file is still in front and
    // its text did change. Otherwise the comparison with the former text would say nothing about
    // this command.
    const bool canUndo = FrontModule().Synchronizer().CanUndo() && Files->FrontName == file && Files->Front != before;
    // With --meanwhile, lines of the other program may have come in during the command, so the
    // former text is no measure any more.
    if (!canUndo || IsDisturbed || !Chance.OneIn(3)) return;
    Log(L"undo");
    FrontModule().Synchronizer().UndoLast();
    if (Files->Front == before) return;
    Log(L"UNDO HAS LEFT SOMETHING ELSE");
    WrongUndos++;
}

// What a message loop does in a moment in which nothing else happens.
void TRandomUser::Rest() {
    Clock.Passed += std::chrono::milliseconds(Chance.AnyOf({10, 100, 1000, 6000}));
    // MoveCaret and Type index the lines without asking whether there are any, so an empty text
    // gets one empty line.
    if (Files->Front.empty()) Files->Front = {L""};
    const int last = int(Files->Front.size()) - 1;
    if (const int line = std::clamp(Files->Caret.Line, 0, last); line != Files->Caret.Line)   // as hosts do
        Files->Select({{line, 0}, {line, 0}});
    MainThread().Run();
    Guard([] { TimerPool().Tick(); });
    if (Chance.OneIn(3)) Guard([] { FrontModule().EnsureModuleCurrent(); });   // instead of the parser's thread
    MainThread().Run();
    // While a dialog is open, its command is still running, so the actions are not updated then.
    if (!OpenDialogs && Chance.OneIn(5)) EditorToolsDataModule().Update();
}

void TRandomUser::WriteMeanwhile() {
    // One more than the number of lines, so that the new line may also go behind the last one.
    const int line = Chance.Below(int(Files->Front.size()) + 1);
    Log(Format(L"  meanwhile a new line %d", line));
    Files->Front.insert(Files->Front.begin() + line, L"// new");
    FrontModule().MarkModified();
}

// In forms

void TRandomUser::Run(TForm& form) {
    // Calls may nest: what is done in a dialog can open the next one, which comes back here. At
    // most 7 steps are made in each, and from the sixth open dialog on none, so that the nesting
    // comes to an end; such a dialog is closed at once.
    OpenDialogs++;
    Log(L" dialog '" + form.Text + L"'");
    for (int left = Chance.Below(8); left > 0 && !form.ModalResult && OpenDialogs < 6; left--) {
        Step++;
        UseForm(form);
        if (IsDisturbed && Chance.OneIn(15)) WriteMeanwhile();
        Rest();
    }
    // It may refuse what stands in it.
    for (int tries = 0; !form.ModalResult && tries < 20; tries++)
        Guard([&] { form.Close(tries < 3 && !Chance.OneIn(4) ? mrOk : mrCancel); });
    // The first three tries mostly say OK, the other 17 cancel. If the form still has no result,
    // it is set here, so that the caller of Run gets an answer and the loop in Use can go on.
    if (!form.ModalResult) form.ModalResult = mrCancel;
    OpenDialogs--;
}

void TRandomUser::UseForm(TForm& form) {
    static constexpr TKey keys[] = {kTab,        kShift | kTab, kEnter,      kEscape,     kF2,         kAlt | kEnter,
                                    kCtrl | 'E', kCtrl | 'M',   kCtrl | 'P', kCtrl | 'X', kCtrl | 'C', kCtrl | 'V',
                                    kCtrl | 'A', kCtrl | 'L',   kDelete,     kInsert,     kUp,         kDown,
                                    kLeft,       kRight,        kHome,       kEnd,        kBack,       kSpace};
    auto controls = form.All();
    std::erase_if(controls, [](auto* control) { return !control->Usable(); });
    if (controls.empty()) return;
    if (Chance.OneIn(4)) {
        const TKey key = Chance.AnyOf(keys);
        Log(L"  key " + KeyText(key));
        // Only the modifiers are held: for kCtrl | 'E' that is kCtrl. They are released
        // afterwards, or the next clicks would count as clicks with Ctrl.
        HeldKeys = key & (kShift | kCtrl | kAlt);
        Guard([&] { form.Key(key); });
        HeldKeys = 0;
        return;
    }
    auto& control = *Chance.AnyOf(controls);
    Log(L"  uses '" + control.Text + L"'");
    Guard([&] { UseControl(control); });
}

// The first type that fits decides, so a row view is used by its rows even if it is of one of the
// later types too. The calls follow what a person causes: enter the control first, then type,
// choose or click.
void TRandomUser::UseControl(TControl& control) {
    if (auto* rows = dynamic_cast<TRowView*>(&control)) return UseRows(*rows);
    if (auto* text = dynamic_cast<TTextControl*>(&control)) {
        text->Enter();
        if (Chance.OneIn(2)) text->SelectAll();
        for (wchar_t letter : Chance.Name())
            if (!text->Char(letter)) text->Insert({letter});
    } else if (auto* combo = dynamic_cast<TComboBox*>(&control)) {
        combo->Enter();
        combo->Opened();
        // An empty list has no index to draw.
        if (!combo->Items->empty()) combo->Select(Chance.Below(int(combo->Items->size())));
        combo->Closed(true);
    } else if (auto* painted = dynamic_cast<TPaintedControl*>(&control)) {
        const TPoint at{Chance.Below(painted->Bounds->Width), Chance.Below(painted->Bounds->Height)};
        if (painted->ClickFocuses()) painted->Enter();
        painted->Press(at, 0);
        painted->Release(at);
        if (Chance.OneIn(8)) painted->PopupMenu(at);
    } else {
        control.Enter();
        control.Click();
    }
}

void TRandomUser::UseRows(TRowView& rows) {
    rows.Enter();
    if (!rows.RowCount()) return;
    const int row = Chance.Below(rows.RowCount());
    // Scrolling comes before LabelRect, so that the place that is pressed belongs to the row as it
    // is shown now.
    rows.ScrollTo(row);
    const auto label = rows.LabelRect(row);
    const TPoint from{label.Left + 2, label.Top + 2};
    rows.Press(from, 0);
    TPoint to = from;
    // One time in six the press becomes a drag to any place within 300 by 500, which may be
    // outside the rows. Otherwise press and release are at the same point and make a click.
    if (Chance.OneIn(6)) {
        to = {Chance.Below(300), Chance.Below(500)};
        rows.Move(to, true);
    }
    rows.Release(to);
    if (Chance.OneIn(6)) rows.PopupMenu(from);
}

static void CollectUsable(const TMenu& menu, std::vector<TAction*>& actions) {
    for (auto& item : menu) {
        // An entry with a submenu is not chosen itself; the recursion takes its entries instead.
        // The order is that of the menu, so the same draw finds the same action again.
        if (item.Action && item.Menu.empty() && item.Action->Enabled && item.Action->Visible)
            actions.push_back(item.Action);
        CollectUsable(item.Menu, actions);
    }
}

TAction* TRandomUser::Choose(const TMenu& menu) {
    std::vector<TAction*> actions;
    CollectUsable(menu, actions);
    // No action means that the menu was closed without a choice, which also happens one time in
    // six when there is one.
    if (actions.empty() || Chance.OneIn(6)) return nullptr;
    auto* action = Chance.AnyOf(actions);
    Log(L"  menu: " + action->Text);
    return action;
}

TAnswer TRandomUser::Ask(const TQuestion& question) {
    Log(L"  asked: " + question.Text);
    // Time goes on while the question stands there: timers and waiting work may run before the
    // answer.
    Rest();
    // Each offered answer gets an even chance in turn. With Yes, No and Cancel offered, Yes comes
    // in 1/2 of the cases, No in 1/4 and Cancel in the remaining 1/4.
    for (auto answer : {TAnswer::Ok, TAnswer::Yes, TAnswer::No})
        if (question.Answers.Has(answer) && Chance.OneIn(2)) return answer;
    return question.Answers.Has(TAnswer::Cancel) ? TAnswer::Cancel : TAnswer::No;
}

}

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    // std::erase returns how many words it has removed, so the option may stand anywhere, and
    // exactly three words must be left.
    const bool isDisturbed = std::erase(words, "--meanwhile");
    if (words.size() != 3) {
        std::puts("randomuser [--meanwhile] SEED STEPS FOLDER");
        return 2;
    }
    DebugOptions().CreateThread = false;   // the parser's thread would make each run another one
    const int wrong = TRandomUser(unsigned(std::stoi(words[0])), isDisturbed).Use(words[2], std::stoi(words[1]));
    std::printf("randomuser: %d commands were undone wrongly\n", wrong);
    return wrong ? 1 : 0;
}
