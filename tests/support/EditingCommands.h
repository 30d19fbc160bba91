/*
 * Lists editing commands for Pascal and C# as tables of a name, the effect allowed on the text and
 * a function that runs the command on one item. A tool can walk a table, put the caret at an item,
 * call Run and hold the text before and after against the effect. TAgreeingUser answers the
 * dialogs meanwhile. An item that doesn't suit a command may end it with EAbort or leave the text
 * as it is, and a tool has to expect both.
 */
#pragma once
#include "engine/csharp/CSharpEditor.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TextCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "ParsedModule.h"
#include "shared/EditorFactory.h"

// The commands that change entities, for tools that run them all on sources of any kind.

enum TEffect : uint8_t {
    efMoves,      // all code is there afterwards
    efRemoves,    // all code that is there afterwards was there before
    efAdds,       // all code that was there before is there afterwards
    efRewrites,   // code changes, but no directive does
    efNothing,    // the user has changed nothing
    efReplaces,   // whole declarations may go, with the directives in them
    efComments    // lines become comments, directives among them
};

// A user who confirms everything and gives names where dialogs ask for them.
class TAgreeingUser : TPrompts, TEngineDialogs {
public:
    TAgreeingUser() {
        // Takes the place of the dialog for routines: returning true accepts it, and what he types
        // goes straight into the item. The function captures nothing, so it reads the static
        // IsTyping.
        EditorFactory().RegisterEditor(ekProcedure, [](TEditable& item) {
            if (!IsTyping) return true;
            auto& routine = static_cast<TProcData&>(item);
            routine.Name = L"Fresh";
            routine.Parameters = L"a: Integer";
            if (routine.ShowPublic) routine.SetIsPublic(!routine.IsPublic());
            return true;
        });
    }
    // AcceptEntity sets it to false and nothing here sets it back, so a tool sets it before a
    // command that should type.
    static inline bool IsTyping = true;   // otherwise he accepts what the dialogs say
    ~TAgreeingUser() override { EditorFactory().UnregisterEditor(ekProcedure); }

private:
    void ShowMessage(const std::wstring&) override {}
    TAnswer Ask(const TQuestion& question) override {
        // Ok wins where it is offered; otherwise the answer is Yes, without a look at whether that
        // is offered.
        return question.Answers.Has(TAnswer::Ok) ? TAnswer::Ok : TAnswer::Yes;
    }
    bool EditLocalVarData(TLocalVarData& data) override {
        data.Name = L"fresh";
        data.TypeName = L"Integer";
        return true;
    }
    bool RenameLocal(TLWQRenameLocalData& data) override {
        if (!data.Item->GetLanguage().Validator().IsValidIdentifier(data.Text)) return false;   // "property"
        data.Scope = data.DefaultScope;
        data.NewName = data.Text + L"2";
        return true;
    }
};

template <class TEditor> struct TEditingCommand {
    const char* Name;
    TEffect Effect;
    // A plain function pointer, so the lambdas in the tables must not capture anything.
    void (*Run)(TEditor&, TCodeItem&);   // the caret stands at the item
};

// A<T> becomes A2<T>.
inline void AddNumber(TCodeItem& item) {
    auto& name = item.Name;
    // Without a type parameter find gives npos, and the minimum makes that the end of the name:
    // Foo becomes Foo2. In List<T> the end is 4, and List2<T> results.
    const size_t end = std::min(name.find(L'<'), name.size());
    if (StructuralKinds.Has(item.Kind) || !item.GetLanguage().Validator().IsValidDottedName(name.substr(0, end)))
        throw EAbort();   // an operator, say
    // Changes the item in the model, not the text; the caller has the editor write it.
    name.insert(end, L"2");
}

inline const TEditingCommand<TPascalModuleEditor> PascalCommands[] = {
    {"DeleteItem", efRemoves, [](auto& editor, auto& item) { editor.DeleteItem(item); }},
    {"DeleteMembers", efRemoves, [](auto& editor, auto& item) { DeleteMembers(editor, {&item}); }},
    {"Cut", efRemoves,
     [](auto& editor, auto& item) {
         CutToStrings(editor, {copyModule, &editor.GetModule(), {&item}});
     }},
    {"MoveUp", efMoves, [](auto& editor, auto&) { editor.MoveUp(); }},
    {"MoveDown", efMoves, [](auto& editor, auto&) { editor.MoveDown(); }},
    {"OrderImplementations", efMoves,
     [](auto& editor, auto&) { editor.RearrangeMembers(&editor.GetModule(), ImplementationsInDeclarationOrder); }},
    {"AddProcedure", efAdds, [](auto& editor, auto& item) { editor.AddProcedure(&item); }},
    {"AddLocalVariable", efAdds,
     [](auto& editor, auto& item) {
         if (auto* routine = dynamic_cast<TProcItem*>(&item))
             editor.EditorInterface->SetCursorPos({std::max(routine->GetBeginLine(), 0), 0});
         editor.AddLocalVariable();
     }},
    {"Paste", efAdds,
     [](auto& editor, auto& item) {
         auto& module = editor.GetModule();
         // The item is copied and pasted at itself, so its code should be there twice afterwards
         // and nothing should be lost.
         PasteLines(editor, &item, &module, CopyToStrings(editor, {copyModule, &module, {&item}}));
     }},
    {"CommentOutItem", efComments, [](auto& editor, auto& item) { CommentOutItem(editor, item); }},
    {"EditEntity", efReplaces, [](auto& editor, auto& item) { editor.EditEntity(item); }},
    {"AcceptEntity", efNothing,
     [](auto& editor, auto& item) {
         // With typing off the dialog is accepted as it comes up, and so the text must come out
         // unchanged.
         TAgreeingUser::IsTyping = false;
         editor.EditEntity(item);
     }},
    {"AcceptDeclaration", efNothing, [](auto& editor, auto& item) { editor.RewriteDeclaration(item); }},
    {"RewriteDeclaration", efRewrites,
     [](auto& editor, auto& item) {
         // The new name has to be in the model first, since RewriteDeclaration gets nothing but
         // the item. AcceptDeclaration makes the same call without a new name and must change
         // nothing.
         AddNumber(item);
         editor.RewriteDeclaration(item);
     }},
    {"SyncDeclarationImplementation", efRewrites, [](auto& editor, auto&) { editor.SyncDeclarationImplementation(); }},
    {"MoveToImplementation", efReplaces,
     [](auto& editor, auto& item) { editor.ChangeMemberVisibility(&editor.GetModule(), {&item}, scStrictPrivate); }},
    {"MoveToInterface", efRewrites,
     [](auto& editor, auto& item) { editor.ChangeMemberVisibility(&editor.GetModule(), {&item}, scPublic); }},
    {"RenameLocal", efRewrites,
     [](auto& editor, auto& item) {
         if (!StructuralKinds.Has(item.Kind)) editor.RenameLocal();
     }},
    {"AddUnitsToUses", efRewrites, [](auto& editor, auto&) { editor.AddUnitsToUses(true, L"NewUnit", true); }},
    {"NormalizeUsesAtCursor", efRewrites, [](auto& editor, auto&) { editor.NormalizeUsesAtCursor(false); }},
};

// A shorter choice than for Pascal, with the same names and effects, so a tool can treat both
// tables alike.
inline const TEditingCommand<TCustomCSModuleEditor> CSharpCommands[] = {
    {"DeleteMembers", efRemoves, [](auto& editor, auto& item) { DeleteMembers(editor, {&item}); }},
    {"MoveUp", efMoves, [](auto& editor, auto&) { editor.MoveUp(); }},
    {"MoveDown", efMoves, [](auto& editor, auto&) { editor.MoveDown(); }},
    {"AddLocalVariable", efAdds, [](auto& editor, auto&) { editor.AddLocalVariable(); }},
    {"CommentOutItem", efComments, [](auto& editor, auto& item) { CommentOutItem(editor, item); }},
    {"RewriteDeclaration", efRewrites,
     [](auto& editor, auto& item) {
         AddNumber(item);
         editor.RewriteDeclaration(item);
     }},
    {"AcceptDeclaration", efNothing, [](auto& editor, auto& item) { editor.RewriteDeclaration(item); }},
};
