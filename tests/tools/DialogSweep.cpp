// dialogsweep FILE...: every entity of these sources goes through its dialog untouched. Says what is another one then.
#include "dialogs/Described.h"
#include "dialogs/Dialogs.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/TextFile.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "ui/Forms.h"
#include <cstdio>

struct TSilent : TPrompts {
    std::wstring Last;
    void ShowError(const std::wstring& text) override { Last = text; }
    TAnswer Ask(const TQuestion& question) override {
        Last = L"asks: " + question.Text;
        return TAnswer::Cancel;
    }
};

int main(int argc, char** argv) {
    TSilent prompts;
    TCodeSnippetStores snippets;
    TDesignerInterface designer;
    RegisterPropertyLinks();
    RegisterDialogs();
    Desktop->User = [](TForm& form) {
        Guard([&] { form.Close(mrOk); });
        if (!form.ModalResult) form.ModalResult = mrCancel;
    };
    int count = 0, changed = 0;
    for (int i = 1; i < argc; i++) {
        const TPath file = argv[i];
        auto explorer = NewExplorer(file.extension() == ".cs" ? lanCSharp : lanPascal);
        try {
            explorer->Explore(TTextFile::Load(file).Text);
        } catch (const EUnsupportedTextEncoding&) {
            continue;
        }
        std::vector<TCodeItem*> items;
        explorer->ModuleItem->CollectItems(items, EntityKinds, true);
        for (auto* item : items) {
            auto copy = Described(*item, designer);
            if (!copy || item->BadFormat || copy->EditorKind() == ekNone) continue;
            const auto before = copy->GetDeclaration();
            prompts.Last.clear();
            const bool confirmed = copy->Edit();
            count++;
            if (confirmed && prompts.Last.empty() && copy->GetDeclaration() == before) continue;
            changed++;
            printf("%s:%d: %s\n    %s\n    %s\n", argv[i], item->LineNr + 1, Utf8(prompts.Last).c_str(),
                   Utf8(before).c_str(), confirmed ? Utf8(copy->GetDeclaration()).c_str() : "refused");
        }
    }
    printf("%d entities, %d of them changed or refused\n", count, changed);
    return changed != 0;
}
