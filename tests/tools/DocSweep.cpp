// docsweep FILE...: adds a word to the documentation of every entity of these sources, without one-liners and with them.
// Says where anything else changes, or where the text is read back as another one.
#include "dialogs/documentation/DocParser.h"
#include "engine/editor/PrologEditor.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/TextFile.h"
#include "support/ParsedModule.h"
#include <cstdio>
#include <ctime>

// Checks that writing documentation leaves the code alone and that it reads back as written. Each
// file is parsed twice, once for each one-liner mode, and its tokens without comments and its
// declarations are kept as the measure. For a sample of entities, main appends a word to the
// documentation, replaces the prolog, parses again and compares with both. Then it reads the
// prolog back and opens the original text again, so each entity starts from the same state.
static TLines CodeOf(const std::wstring& text, TSourceLanguageKind language) {
    const auto lines = SplitLines(text);
    TLines code;
    TCodeReader reader(lines, language, {}, {tkComment});
    while (reader.Next() != tkEnd)
        code.emplace_back(reader.Token());
    return code;
}

// Parents come before their children and the order follows the tree, so an index finds the same
// entity again after another parse. Items with a negative line are left out, but their children
// are still visited.
static void CollectEntities(const TCodeItem& parent, TItemList& items) {
    for (auto& child : parent.Children) {
        if (child->LineNr >= 0 && EntityKinds.Has(child->Kind)) items.push_back(child.get());
        CollectEntities(*child, items);
    }
}
static std::wstring Described(const TItemList& items) {
    std::wstring text;
    for (auto* item : items)
        text += item->GetDeclaration() + L"\n";
    return text;
}

int main(int argc, char** argv) {
    // The last one counts messages, so one entity can add several.
    int count = 0, shared = 0, changed = 0;
    // Two runs for each file: 2 and 3 both give argv[1], first without one-liners, then with them.
    for (int run = 2; run < 2 * argc; run++) {
        const char* name = argv[run / 2];
        const TPath file = name;
        const auto language = file.extension() == ".cs" ? lanCSharp : lanPascal;
        const bool hasOneLiners = run % 2;
        DocumentationOptions().GetProfile(language).OneLinerMode = hasOneLiners ? olmBeforeDoc : olmDisabled;
        std::wstring text;
        try {
            text = TTextFile::Load(file).Text;
        } catch (const EUnsupportedTextEncoding&) {
            continue;
        }
        TParsedModule<TModuleEditor> module(language, text);
        const auto original = module.Host.Text();
        const auto code = CodeOf(original, language);
        TItemList items;
        CollectEntities(*module.Module, items);
        const auto described = Described(items);
        // Takes at most twenty entities, spread over the file: 100 items give a step of 6 and so
        // 17 entities, fewer than 20 items are all taken.
        for (size_t index = 0; index < items.size(); index += 1 + items.size() / 20) {
            auto* item = items[index];
            {
                // The block ends this read-only bracket before the one for writing begins. Nothing
                // is changed yet, so "continue" may skip the reopening below.
                TEditBracket edit(module.Editor, emReadOnly);
                if (!CanHaveProlog(*item, module.Editor.GetSourceLine(item->LineNr))) {
                    shared++;
                    continue;
                }
            }
            count++;
            const int line = item->LineNr + 1;
            const auto entity = Utf8(item->Name);   // the item goes with the next parse
            // Takes the item by reference, so the second call reads the entity of the new parse.
            const auto read = [&](TLWQDocParser& parser) {
                parser.Read(*item, TBasePrologEditor(module.Editor, *item).GetPrologLines(), 2);
            };
            auto tell = [&](const char* what, const std::wstring& more = {}) {
                changed++;
                printf("%s:%d: %s: %s\n%s\n", name, line, entity.c_str(), what, Utf8(more).c_str());
            };
            std::wstring typed, oneLiner;
            try {
                TEditBracket edit(module.Editor);
                TLWQDocParser parser;
                read(parser);
                typed = parser.Documentation.GetText();
                typed += typed.empty() ? L"added" : L" added";
                parser.Documentation.SetText(typed);
                oneLiner = parser.OneLiner.GetText();
                // Without one-liners the text is set back as it was read, and must come back the
                // same.
                if (hasOneLiners) oneLiner += oneLiner.empty() ? L"short" : L" short";
                parser.OneLiner.SetText(oneLiner);
                TLines prolog;
                parser.Write(*item, prolog, module.Editor.EntityIndent(*item), 2);
                module.Editor.ReplaceProlog(*item, prolog);
            } catch (const EError& error) {
                tell("refused", Wide(error.what()));
            }
            module.Host.EnsureModuleCurrent();
            // The old pointers belong to the former parse and must not be used any more.
            items.clear();
            CollectEntities(*module.Module, items);
            if (CodeOf(module.Host.Text(), language) != code) tell("code has changed");
            if (Described(items) != described) {
                tell("entities have changed");
            } else {
                // The index is good only because the declarations are the same as before.
                item = items[index];
                TEditBracket edit(module.Editor);
                TLWQDocParser parser;
                read(parser);
                if (parser.Documentation.GetText() != typed)
                    tell("another text", L"--- " + typed + L"\n+++ " + parser.Documentation.GetText());
                if (parser.OneLiner.GetText() != oneLiner)
                    tell("another one-liner", L"--- " + oneLiner + L"\n+++ " + parser.OneLiner.GetText());
            }
            // The list is collected again too, as the loop goes on with its size and its pointers.
            module.Open(text);
            items.clear();
            CollectEntities(*module.Module, items);
        }
    }
    printf("%d entities, %d share their line, %d changed wrongly\n", count, shared, changed);
    return changed != 0;
}
