#pragma once
// The product with its real dialogs but without windows, one open module, and the person who answers.
#include "explorer/ExplorerForm.h"
#include "support/TestEditor.h"

struct TEditor : TTestEditor {
    std::wstring GetModuleFileName() override;
    void CutSelection() override;
    void PasteSelection() override;
};
extern TEditor& Host;

// Starts the product, which lives as long as this is held.
[[nodiscard]] std::shared_ptr<void> StartProduct();
TLWExplorerForm& Explorer();
template <class T> T& FindInExplorer() {
    for (auto* control : Explorer().All())
        if (auto* found = dynamic_cast<T*>(control)) return *found;
    throw std::logic_error("no such control");
}
void OpenModule(const std::wstring& name, const std::wstring& text);
void UserTypes(const std::wstring& text);   // all of the module's text
void NextStep();                            // what happened becomes the text that the next command finds
extern std::wstring Found;                  // by the last one

struct ENoPlace {};   // the source has none for this command

// What the person was told and asked, a line for each
extern std::string Said;
void Say(const std::wstring& text);

// What is entered in dialogs; all are confirmed then.
using TAnswers = std::function<void(TForm&)>;
extern TAnswers Answers;
extern bool HasNoAnswer;   // ENoPlace was thrown in a dialog
void Enter(TTextControl& edit, const std::wstring& text);
void ConfirmOnly(TForm&);
void EnterOtherName(TForm&);
template <class T, class F> TAnswers In(F fill) {   // in forms of this type
    return [fill](TForm& form) {
        if (auto* wanted = dynamic_cast<T*>(&form)) fill(*wanted);
    };
}

// Chance, the same for the same seed
void SetSeed(unsigned seed);
int Rand(size_t count);
