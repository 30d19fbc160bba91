// dialogsweep FILE...: every entity of these sources goes through its dialog untouched, and then once more for each of a
// few changes. Says where its declaration differs by anything else than that change.
#include "dialogs/Described.h"
#include "dialogs/Dialogs.h"
#include "dialogs/members/CSMethodForm.h"
#include "dialogs/members/CSPropertyForm.h"
#include "dialogs/members/EventForm.h"
#include "dialogs/members/FieldForm.h"
#include "dialogs/members/MethodForm.h"
#include "dialogs/members/ProcedureForm.h"
#include "dialogs/members/PropertyForm.h"
#include "dialogs/types/ClassForm.h"
#include "dialogs/types/DelegateForm.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/TextFile.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <cstdio>

namespace {

// Plays a user who edits single entities in their dialogs and checks what becomes of the
// declaration. TSweep::File parses a source and hands each well-formed entity with each entry of
// Changes to Try. Try opens the dialog on a copy, lets Desktop->User make the change and confirm,
// and compares the declarations from before and after with Difference and Renamed. The prompts
// keep the last message, so that a complaint or a question counts against the dialog as well. The
// totals in TSweep run over all files and decide the exit status.
struct TSilent : TPrompts {
    std::wstring Last;
    void ShowError(const std::wstring& text) override { Last = text; }
    TAnswer Ask(const TQuestion& question) override {
        Last = L"asks: " + question.Text;
        return TAnswer::Cancel;
    }
};

constexpr wchar_t NewName[] = L"Xyzzy";

// One change that a user makes: false where this dialog, or this entity, has nothing of the kind. What the declaration
// has more or less then is one of these words, or another one in the place of a former one.
struct TChange {
    const char* Name;
    // Where it returns false, Try drops the result without counting a dialog.
    bool (*Make)(TForm&);
    TLines Words;
};

// A cast that fails gives false and passes on to the next one. The change is compiled for each of
// these dialog classes, so callers test with "if constexpr" which controls a class has.
template <class F> bool InDialogs(TForm& form, F change) {
    auto in = [&](auto* dialog) { return dialog && change(*dialog); };
    return in(dynamic_cast<TLWMethodEditorForm*>(&form)) || in(dynamic_cast<TLWCSMethodEditorForm*>(&form)) ||
           in(dynamic_cast<TLWPropertyEditorForm*>(&form)) || in(dynamic_cast<TLWCSPropertyEditorForm*>(&form)) ||
           in(dynamic_cast<TLWFieldEditorForm*>(&form)) || in(dynamic_cast<TLWEventEditorForm*>(&form)) ||
           in(dynamic_cast<TLWClassEditorForm*>(&form)) || in(dynamic_cast<TLWDelegateEditorForm*>(&form)) ||
           in(dynamic_cast<TLWProcedureEditorForm*>(&form));
}

bool TypeInto(TTextControl& edit, const wchar_t* text) {
    // An empty text or "void" means that there is nothing to replace: a change must not give an
    // entity a type that it didn't have.
    if (!edit.Usable() || edit.Text->empty() || *edit.Text == L"void") return false;
    edit.Type(text);
    return true;
}

bool Rename(TForm& form) {
    return InDialogs(form, [](auto& dialog) {
        if constexpr (requires { dialog.EventNameEdit; })
            return TypeInto(dialog.EventNameEdit, NewName);
        else
            return TypeInto(dialog.NameEdit, NewName);
    });
}

bool ChangeType(TForm& form) {
    return InDialogs(form, [](auto& dialog) {
        if constexpr (requires { dialog.TypeEdit; })
            return TypeInto(dialog.TypeEdit, NewName);
        else if constexpr (requires { dialog.DataNameCombo; })
            return TypeInto(dialog.DataNameCombo, NewName);
        else
            return false;
    });
}

bool MakePublic(TForm& form) {
    auto pick = [](auto& picker) {
        if (!picker.Usable() || picker.GetVisibility() == scPublic) return false;
        picker.SetVisibility(scPublic);
        // Read back, because a picker that doesn't take the value has made no change.
        return picker.GetVisibility() == scPublic;
    };
    return InDialogs(form, [&](auto& dialog) {
        if constexpr (requires { dialog.VisibilitySelector; })
            return pick(dialog.VisibilitySelector);
        else if constexpr (requires { dialog.VisibilityCombo; })
            return pick(dialog.VisibilityCombo);
        else
            return false;
    });
}

// Another state of its "Unsafe" box.
bool ChangeModifier(TForm& form) {
    for (auto* control : form.All()) {
        auto* box = dynamic_cast<TCheckBox*>(control);
        if (!box || Plain(box->Text) != L"Unsafe" || !box->Usable()) continue;
        // The click may add the word or take it away, so Try has to accept it on either side.
        box->Click();
        return true;
    }
    return false;
}

// The first entry has no words, so any difference is a fault there. "unsafe;" is needed because
// "A;" against "A; unsafe;" leaves the word with its semicolon.
const TChange Changes[] = {
    {"untouched", [](TForm&) { return true; }, {}},
    {"name", Rename, {NewName}},
    {"type", ChangeType, {NewName}},
    {"visibility", MakePublic, {L"public"}},
    {"modifier", ChangeModifier, {L"unsafe", L"unsafe;"}},
};

// What is left of both texts without their common beginning and end, by whole words.
std::pair<std::wstring, std::wstring> Difference(const std::wstring& a, const std::wstring& b) {
    auto goesOn = [](const std::wstring& text, size_t at) {   // a word does, at this place
        return at > 0 && at < text.size() && iswalnum(wint_t(text[at - 1])) && iswalnum(wint_t(text[at]));
    };
    size_t start = 0, end = 0;
    const size_t most = std::min(a.size(), b.size());
    while (start < most && a[start] == b[start])
        start++;
    // Goes back to the beginning of a word: "private A" and "public A" share the "p", but the
    // result has to be "private" and "public", not "rivate" and "ublic".
    while (goesOn(a, start) || goesOn(b, start))
        start--;
    // The limit keeps the common end from overlapping the common beginning in the shorter text;
    // otherwise the lengths below would wrap around.
    while (end < most - start && a[a.size() - 1 - end] == b[b.size() - 1 - end])
        end++;
    while (end && (goesOn(a, a.size() - end) || goesOn(b, b.size() - end)))
        end--;
    return {Trim(a.substr(start, a.size() - end - start)), Trim(b.substr(start, b.size() - end - start))};
}

void ReplaceAll(std::wstring& text, const std::wstring& what, const std::wstring& by) {
    // Goes on behind the inserted text, so a replacement that contains the searched text isn't
    // replaced again. An empty search text changes nothing.
    for (size_t at = 0; !what.empty() && (at = FindText(what, text, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
}

// The members that a property names follow its own name; its type doesn't.
std::wstring Renamed(std::wstring text, const std::wstring& name, const std::wstring& typeName) {
    const std::wstring kept = L"\1";
    // Hides the type while the name is replaced: "property Color: Color" becomes "property
    // Color\1", then "property Xyzzy\1", and at last "property Xyzzy: Color".
    ReplaceAll(text, L": " + typeName, kept);
    ReplaceAll(text, name, NewName);
    ReplaceAll(text, kept, L": " + typeName);
    return text;
}

std::wstring TypeOf(const TCodeItem& item) {
    auto* member = dynamic_cast<const TMemberItem*>(&item);
    auto* delegate = dynamic_cast<const TDelegateItem*>(&item);
    return member ? member->GetDataName() : delegate ? delegate->GetDataName() : std::wstring();
}

class TSweep {
public:
    void File(const char* name);
    // Dialogs counts the changes that were really made, not the dialogs opened.
    int Dialogs = 0, Faults = 0;

private:
    void Try(TCodeItem&, const TChange&, const char* file);
    TSilent Prompts;
    TCodeSnippetStores Snippets;
    TDesignerInterface Designer;
};

// The dialog works on the copy, while name and type for the comparison come from the item. A
// change passes if nothing differs, if one expected word was added, removed or replaced, or if the
// whole declaration follows the new name.
void TSweep::Try(TCodeItem& item, const TChange& change, const char* file) {
    auto* method = dynamic_cast<TMethodItem*>(&item);
    if (method && method->MethodKind == mkOperator && change.Make == Rename) return;   // it has no name of its own
    const auto copy = Described(item, Designer);
    if (!copy || copy->EditorKind() == ekNone) return;
    const auto before = copy->GetDeclaration();
    bool makes = false;
    Desktop->User = [&](TForm& form) {
        if (form.ModalResult) return;
        makes = change.Make(form);
        if (makes) Guard([&] { form.Close(mrOk); });
        // A dialog that didn't close, or had nothing to change, is cancelled here, so that Edit
        // returns.
        if (!form.ModalResult) form.ModalResult = mrCancel;
    };
    Prompts.Last.clear();
    const bool confirmed = copy->Edit();
    if (!makes) return;
    Dialogs++;
    const auto [former, now] = Difference(before, copy->GetDeclaration());
    // If something was only removed, there is no new text, and the removed word is the one to look
    // up.
    const bool isWord = std::ranges::find(change.Words, now.empty() ? former : now) != change.Words.end();
    // Only a single word may have been replaced, except for a type, which can have spaces, as in
    // "array of Integer".
    const bool isAlone = isWord && (former.find(L' ') == former.npos || former == TypeOf(item));
    const bool isSame = former.empty() && now.empty();
    const bool isRenamed = SameText(copy->GetDeclaration(), Renamed(before, item.Name, TypeOf(item)));
    // These two refusals are the dialog's own rule for names, so they pass whatever else was
    // found.
    const bool isFixed = Prompts.Last == L"Constructors must be named Create" ||
                         Prompts.Last == L"Finalizers must be named Finalize";
    if (isFixed || (confirmed && Prompts.Last.empty() && (isSame || isAlone || isRenamed))) return;
    Faults++;
    // LineNr counts from zero, the report from one.
    printf("%s:%d: %s: %s\n    %s\n    %s\n", file, item.LineNr + 1, change.Name, Utf8(Prompts.Last).c_str(),
           Utf8(before).c_str(), confirmed ? Utf8(copy->GetDeclaration()).c_str() : "refused");
}

void TSweep::File(const char* name) {
    const TPath file = name;
    auto explorer = NewExplorer(file.extension() == ".cs" ? lanCSharp : lanPascal);
    try {
        explorer->Explore(TTextFile::Load(file).Text);
    } catch (const EUnsupportedTextEncoding&) {
        return;
    }
    // These pointers lead into the explorer's module, so the explorer has to live until the loop
    // is done.
    std::vector<TCodeItem*> items;
    explorer->ModuleItem->CollectItems(items, EntityKinds, true);
    for (auto* item : items)
        for (auto& change : Changes)
            if (!item->BadFormat) Try(*item, change, name);
}

}

int main(int argc, char** argv) {
    // Both registrations come before the first dialog is opened.
    RegisterPropertyLinks();
    RegisterDialogs();
    TSweep sweep;
    for (int i = 1; i < argc; i++)
        sweep.File(argv[i]);
    printf("%d dialogs, %d of them with something else than the change\n", sweep.Dialogs, sweep.Faults);
    return sweep.Faults != 0;
}
