/*
 * Runs one editing command on one item of a Pascal module made from the input. The first byte
 * picks the command, the second the item, and the rest is the source text. A command that throws
 * EError must leave the text as it was, and after any command the editor must have ended its edit.
 * What a user would enter in dialogs comes from TDialogs and Describe.
 */
#include "../tests/support/ParsedModule.h"
#include "Checks.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/Engine.h"
#include "engine/pascal/PascalEditor.h"
#include "shared/EditorFactory.h"

// Commands at an item of any text, however odd: they change it, or refuse and leave it as it was.
namespace {
using TEditor = TPascalModuleEditor;
// The command byte is taken modulo the size of this table: with 18 entries, 20 picks the third,
// AddProcedure. Adding or moving entries therefore changes what a stored input does.
void (*const Commands[])(TEditor&, TCodeItem&) = {
    [](TEditor& e, TCodeItem& item) { e.DeleteItem(item); },
    [](TEditor& e, TCodeItem& item) { e.EditEntity(item); },
    [](TEditor& e, TCodeItem& item) { e.AddProcedure(&item); },
    [](TEditor& e, TCodeItem& item) { e.ChangeMemberVisibility(&e.GetModule(), {&item}, scStrictPrivate); },
    [](TEditor& e, TCodeItem& item) { e.ChangeMemberVisibility(&e.GetModule(), {&item}, scPublic); },
    [](TEditor& e, TCodeItem&) { e.SyncDeclarationImplementation(); },
    [](TEditor& e, TCodeItem&) { e.RearrangeMembers(&e.GetModule(), ImplementationsInDeclarationOrder); },
    [](TEditor& e, TCodeItem& item) {
        CutToStrings(e, {copyModule, &e.GetModule(), {&item}});
    },
    [](TEditor& e, TCodeItem& item) {
        // The item is copied and pasted back at itself, so the pasted code meets its own original.
        PasteLines(e, &item, &e.GetModule(), CopyToStrings(e, {copyModule, &e.GetModule(), {&item}}));
    },
    [](TEditor& e, TCodeItem& item) {
        // The model is changed first and the text then rewritten from it, so Foo becomes Foo2.
        item.Name += L"2";
        e.RewriteDeclaration(item);
    },
    [](TEditor& e, TCodeItem&) { e.MoveUp(); },
    [](TEditor& e, TCodeItem&) { e.MoveDown(); },
    [](TEditor& e, TCodeItem&) { e.RenameLocal(); },
    [](TEditor& e, TCodeItem&) { e.NavigateEntity(true); },
    [](TEditor& e, TCodeItem&) { e.AddLocalVariable(); },
    [](TEditor& e, TCodeItem&) { e.AddUnitsToUses(true, L"New.Unit", true); },
    [](TEditor& e, TCodeItem&) { e.NormalizeUsesAtCursor(false); },
    [](TEditor& e, TCodeItem& item) { CommentOutItem(e, item); },
};

bool Describe(TEditable& item) {
    // The cast relies on this being registered for ekProcedure alone.
    auto& routine = static_cast<TProcData&>(item);
    routine.Name = L"Fresh";
    routine.Parameters = L"a: Integer";
    if (routine.ShowPublic) routine.SetIsPublic(!routine.IsPublic());
    return true;
}

struct TDialogs : TEngineDialogs {
    bool EditLocalVarData(TLocalVarData& data) override {
        data.Name = L"fresh";
        data.TypeName = L"Integer";
        return true;
    }
};

void Run(const std::wstring& text, unsigned char command, unsigned char index) {
    TParsedModule<TEditor> module(lanPascal, text);
    auto& [host, model, editor] = module;
    TItemList items;
    for (auto& child : model->Children) {
        items.push_back(child.get());
        for (auto& member : child->Children)
            items.push_back(member.get());
    }
    // Only children of the module and their members were gathered. Those without a line go, since
    // the caret is about to be put on the item's line.
    std::erase_if(items, [](auto* item) { return item->LineNr < 0; });
    if (items.empty()) return;
    auto& item = *items[index % items.size()];
    // Commands that ignore their item, such as MoveUp, learn of it only through the caret. A start
    // position of 5 becomes column 4, and 0 stays 0 instead of turning negative.
    host.Caret = TTextPos{item.LineNr, std::max(item.ItemStartPos - 1, 0)};
    const auto before = host.Text();
    try {
        Commands[command % std::size(Commands)](editor, item);
    } catch (const EError&) {
        Check(host.Text() == before, "a refused command changes nothing");
    }
    // Holds after a refusal too, so a command that throws must still close the edit it began.
    Check(!editor.IsEditing(), "nothing stays open");
}
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    RegisterEngine();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    if (size < 2) return 0;
    static TDialogs dialogs;
    EditorFactory().RegisterEditor(ekProcedure, Describe);
    // One kind of line end. A lone CR that comes to stand before a lone LF makes one line of two, and the user is told so.
    const auto text = JoinLines(SplitLines(Wide({data + 2, size - 2})));
    // EError is dealt with in Run. Of the logic errors only those with the text below are let
    // pass; others, std::out_of_range among them, are thrown on and end the run.
    try {
        Run(text, static_cast<unsigned char>(data[0]), static_cast<unsigned char>(data[1]));
    } catch (const std::logic_error& error) {
        // Half a construct means something else once its other half has moved.
        if (!std::string_view(error.what()).starts_with("the model has")) throw;
    }
    return 0;
}
