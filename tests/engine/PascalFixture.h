#pragma once
#include "engine/pascal/PascalEditor.h"
#include "ScriptedUser.h"
#include "shared/EditorFactory.h"

// A Pascal module in the host's editor, and a user who answers the procedure dialog.
class TPascalFixture : public testing::Test {
protected:
    TPascalFixture() {
        Editor.Options.AddToDoItem = false;
        EditorFactory().RegisterEditor(ekProcedure, [this](TEditable& item) {
            if (Dialog) Dialog(static_cast<TProcData&>(item));
            return bool(Dialog);
        });
        EditorFactory().RegisterEditor(ekRenameScope,
                                       [](TEditable&) { return false; });   // other places keep the former name
    }
    ~TPascalFixture() override {
        EditorFactory().UnregisterEditor(ekProcedure);
        EditorFactory().UnregisterEditor(ekRenameScope);
        Editor.Options.AddToDoItem = true;
    }
    // The text after a command on the named item.
    template <class F> std::wstring After(const wchar_t* text, std::wstring_view name, F command) {
        M.Open(text);
        command(M.Item(name));
        return M.Host.Text();
    }

    TScriptedUser User;
    std::function<void(TProcData&)> Dialog;   // what the user enters; none: he cancels
    TParsedModule<TPascalModuleEditor> M{lanPascal, L""};
    TPascalModuleEditor& Editor = M.Editor;
};
