/*
 * Runs the product with a test editor and a scripted person. StartProduct builds the tool;
 * OpenModule and UserTypes then put text into Host, and NextStep brings the front module up to
 * date and keeps the result in Found. Edits by the product reach Host through TWriter, its dialogs
 * go to AnswerForm, and its popup menus are settled by a draw from Rand. What the person meets on
 * the way is gathered in Said. This state is global, so it carries over from one step to the next.
 */
#include "Person.h"
#include "product/Product.h"
#include "shared/MessageServer.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/OwnFolders.h"
#include <random>

TEditor& Host = *new TEditor;   // the product owns it
std::string Said;
TAnswers Answers;
bool HasNoAnswer = false;
std::wstring Found;

static std::wstring OpenFile;   // which the disk need not have
static std::mt19937 Random;
void SetSeed(unsigned seed) { Random.seed(seed); }
// The result lies in 0 to count - 1: a draw of 17 with count 5 gives 2. A count of 0 returns 0
// without a draw, which avoids a division by zero.
int Rand(size_t count) { return count ? int(Random() % count) : 0; }

void Say(const std::wstring& text) {
    std::wstring line = text;
    // Line breaks become blanks too, so each call adds exactly one line: "a\nb" is kept as "a b".
    for (auto& c : line)
        if (c < L' ') c = L' ';
    Said += "  " + Utf8(line) + "\n";
}

std::wstring TEditor::GetModuleFileName() { return FrontModule().GetFileName(); }
void TEditor::CutSelection() {
    TTestEditor::CutSelection();
    FrontModule().MarkModified();
}
void TEditor::PasteSelection() {
    TTestEditor::PasteSelection();
    FrontModule().MarkModified();
}

namespace {
// Writes to the editor and tells the front module.
struct TWriter : TEditSynchronizer {
    bool EnsureModuleCurrent() override { return Host.EnsureModuleCurrent() && FrontModule().EnsureModuleCurrent(); }
    const TLines& BeginUpdate(TEditMode mode) override {
        // Read before Host.BeginUpdate, after which it could no longer tell an outer update from a
        // nested one. The module hears of the outermost one only.
        const bool begins = !Host.IsUpdating();
        if (begins) Host.EnsureModuleCurrent();
        auto& lines = Host.BeginUpdate(mode);
        if (begins) FrontModule().EditBegun();
        return lines;
    }
    void EndUpdate() override {
        Host.EndUpdate();
        // While an outer update is still open, the module isn't told yet.
        if (Host.IsUpdating()) return;
        FrontModule().MarkModified();
        FrontModule().EditEnded();
    }
    void CancelUpdate() override {
        if (!Host.IsUpdating()) return;
        Host.CancelUpdate();
        FrontModule().MarkModified();
        FrontModule().EditCancelled();
    }
    void RevertUpdate() override { Host.RevertUpdate(); }
    bool IsUpdating() const override { return Host.IsUpdating(); }
    const TLines& GetLines() const override { return Host.GetLines(); }
    void DeleteLines(int line, int count) override { Host.DeleteLines(line, count); }
    void InsertLines(int line, const TLines& lines) override { Host.InsertLines(line, lines); }
    void InsertText(int line, int column, const std::wstring& text) override { Host.InsertText(line, column, text); }
    void ReplaceCode(const std::wstring& text) override { Host.ReplaceCode(text); }
    bool CanUndo() const override { return Host.CanUndo(); }
    void ClearUndo() override { Host.ClearUndo(); }
    void UndoLast() override {
        Host.UndoLast();
        FrontModule().MarkModified();
    }
};

struct TTexts : TModuleTexts {
    bool IsOpenInHost(const std::wstring& file) override { return file == OpenFile; }
    std::optional<std::wstring> ReadTextFromHost(const std::wstring& file) override {
        if (!IsOpenInHost(file)) return {};
        return Host.Text();
    }
};

struct TOutput : TLWQMessageServer {
    void AddMessageEx(const std::wstring&, const std::wstring& text) override { Say(L"output: " + text); }
};

// Fills the form through Answers, lets it update, then confirms it. Answers must be set before a
// dialog opens, since calling an empty std::function throws. After ENoPlace or an EError the form
// may have no result yet, and the last line then cancels it. HasNoAnswer stays true until a caller
// clears it.
void AnswerForm(TForm& form) {
    Say(L"dialog: " + *form.Text);
    try {
        Answers(form);
        form.UpdateAll();
        form.Close(mrOk);
    } catch (const ENoPlace&) {
        HasNoAnswer = true;
    } catch (const EError& error) {
        Say(L"dialog refuses: " + error.Message());
    }
    if (!form.ModalResult) form.ModalResult = mrCancel;
}

struct TPerson : TPrompts {
    TPerson() { Desktop->User = AnswerForm; }
    void ShowError(const std::wstring& text) override { Say(L"error: " + text); }
    void ShowMessage(const std::wstring& text) override { Say(L"message: " + text); }
    TAnswer Ask(const TQuestion& question) override {
        Say(L"question: " + question.Text);
        // Tested first, so a question that offers both Ok and No is declined if it ends this way.
        if (question.Text.ends_with(L"anyway?"))   // it wouldn't compile
            return question.Answers.Has(TAnswer::No) ? TAnswer::No : TAnswer::Cancel;
        return question.Answers.Has(TAnswer::Ok) ? TAnswer::Ok : TAnswer::Yes;
    }
};

// Gathers the enabled entries that have no submenu, at any depth. A disabled entry hides its whole
// submenu. The "Edit " and "View " test drops only the entry itself; what lies in a submenu of
// that name is still gathered.
void Collect(const TMenu& menu, std::vector<TAction*>& actions) {
    for (auto& entry : menu) {
        if (!entry.Action || !entry.Action->Enabled) continue;
        Collect(entry.Menu, actions);
        const bool leavesSource = entry.Action->Text.starts_with(L"Edit ") || entry.Action->Text.starts_with(L"View ");
        if (entry.Menu.empty() && !leavesSource) actions.push_back(entry.Action);
    }
}
struct TMenus : TDesktop {   // he takes any entry, but for those that show or change what there is to choose
    TAction* PopupOnScreen(std::optional<TPoint>, const TMenu& menu) override {
        std::vector<TAction*> actions;
        Collect(menu, actions);
        if (actions.empty()) return nullptr;
        auto* action = actions[size_t(Rand(actions.size()))];
        Say(L"menu: " + action->Text);
        return action;
    }
};

// Members are built in the order declared and destroyed in reverse, so Explorer comes after
// Product and goes before it.
struct TTool {
    const TOwnFolders Folders;
    TTexts Texts;
    const TPerson Person;
    TOutput Output;
    const TProduct Product{TProductHost{
        .Kind = hkVS2008,
        .MakeModuleLink =
            [](TModuleEditors editors) {
                return std::make_unique<TLWQModuleLink>(std::unique_ptr<TEditorInterface>(&Host),
                                                        std::make_unique<TWriter>(), std::move(editors));
            },
        .MakeCommands = [] { return std::make_unique<TEditorToolsDataModule>(); },
    }};
    TLWExplorerForm Explorer;
};
TTool* Tool;
}

std::shared_ptr<void> StartProduct() {
    static TMenus menus;
    // Must precede the making of TTool, because the constructor of TPerson writes to
    // Desktop->User. Tool doesn't own the object, so Explorer() is valid only while the caller
    // holds the returned pointer.
    Desktop = &menus;
    auto tool = std::make_shared<TTool>();
    Tool = tool.get();
    return tool;
}
TLWExplorerForm& Explorer() { return Tool->Explorer; }

void OpenModule(const std::wstring& name, const std::wstring& text) {
    // The last option is true if a line after the first starts with a tab, as in "a\n\tb". Text
    // and OpenFile are set before the attach, so that a read through TTexts during it finds the
    // new text.
    Host.Options = {4, 80, text.find(L"\n\t") != text.npos};
    Host.UserSets(text);
    OpenFile = name;
    FrontModule().AttachToFile(name);
    UserTypes(text);
}

void UserTypes(const std::wstring& text) {
    Host.UserSets(text);
    NextStep();
}
void NextStep() {
    FrontModule().RefreshModule();
    FrontModule().EnsureModuleCurrent();
    MainThread().Run();
    // Taken last, to include what the calls above changed in the text.
    Found = Host.Text();
}

void Enter(TTextControl& edit, const std::wstring& text) {
    if (!edit.ReadOnly) edit.Type(text);
}
void ConfirmOnly(TForm&) {}
// Appends to the first edit labelled "Name", so "Count" becomes "CountFresh", and stops there even
// if that edit is read-only. Without such an edit the form is confirmed as it stands.
void EnterOtherName(TForm& form) {
    for (auto* control : form.All())
        if (auto* edit = dynamic_cast<TEdit*>(control); edit && edit->Label && Plain(*edit->Label->Text) == L"Name")
            return Enter(*edit, *edit->Text + L"Fresh");
}
