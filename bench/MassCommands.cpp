/*
 * Measures editor commands that are given all members of a generated module, in sizes from 500 to
 * 8,000. Measure opens the text anew for each iteration, collects the members and times only the
 * command. MeasurePascal and MeasureCSharp choose editor and text for it, and the benchmarks below
 * add nothing but the command. The sizes are passed on so that the library can fit a growth curve
 * to the times.
 */
#include "engine/csharp/CSharpEditor.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "support/ParsedModule.h"
#include <benchmark/benchmark.h>

// Commands on many members at once: their time must grow with the number of members, not with its square.

namespace {
std::wstring PascalUnit(int count) {
    std::wstring declarations, implementations;
    for (int i = 0; i < count; i++) {
        // Declaration and implementation share this head, so that they match; only the declaration
        // gets the directive "overload". The first one is "procedure P0(Value: Integer);".
        const auto head = L"procedure P" + std::to_wstring(i) + L"(Value: Integer);";
        declarations += head + L" overload;\r\n";
        implementations += head + L"\r\nbegin\r\n  Run(Value);\r\nend;\r\n\r\n";
    }
    return L"unit A;\r\n\r\ninterface\r\n\r\n" + declarations + L"\r\nimplementation\r\n\r\n" + implementations +
           L"end.\r\n";
}

std::wstring CSharpClass(int count) {
    std::wstring members;
    for (int i = 0; i < count; i++)
        members += L"  void M" + std::to_wstring(i) + L"(int value)\r\n  {\r\n    Run(value);\r\n  }\r\n\r\n";
    return L"class A\r\n{\r\n" + members + L"}\r\n";
}

// Answers each question with Ok, so that a command that asks goes on without a user.
struct TYes : TPrompts {
    void ShowMessage(const std::wstring&) override {}
    TAnswer Ask(const TQuestion&) override { return TAnswer::Ok; }
};

template <class TEditor, class F>
void Measure(benchmark::State& state, TSourceLanguageKind language, const std::wstring& text, F command) {
    const TYes user;
    TParsedModule<TEditor> module(language, text);
    for (auto _ : state) {
        state.PauseTiming();
        // The commands change the text, so each iteration needs the original again: a second
        // deletion would find nothing left to delete.
        module.Open(text);
        // The C# methods lie in the class, the first child of the module; the Pascal procedures
        // belong to the module itself.
        auto& owner = language == lanCSharp ? *module.Module->Children[0] : *module.Module;
        // The pointers lead into the model that was just opened. The next Open makes a new one, so
        // the list has to be built again each time.
        TItemList members;
        for (auto& child : owner.Children)
            if (child->Kind == ckMethod || (child->Kind == ckProcedure && child->IsPublic()))
                members.push_back(child.get());
        state.ResumeTiming();
        command(module.Editor, owner, members);
    }
    state.SetComplexityN(state.range(0));
}

template <class F> void MeasurePascal(benchmark::State& state, F command) {
    Measure<TPascalModuleEditor>(state, lanPascal, PascalUnit(int(state.range(0))), command);
}
template <class F> void MeasureCSharp(benchmark::State& state, F command) {
    Measure<TCustomCSModuleEditor>(state, lanCSharp, CSharpClass(int(state.range(0))), command);
}
}

static void MoveToImplementation(benchmark::State& state) {
    MeasurePascal(state, [](auto& editor, auto& owner, auto& members) {
        editor.ChangeMemberVisibility(&owner, members, scStrictPrivate);
    });
}
static void OrderImplementations(benchmark::State& state) {
    MeasurePascal(state, [](auto& editor, auto& owner, auto&) {
        editor.RearrangeMembers(&owner, [](auto& container, auto& items, auto& implementations, auto& parts) {
            // PascalUnit writes the implementations in the order of their declarations, so that
            // order alone would leave nothing to move. Turning it round gives the command real
            // work.
            ImplementationsInDeclarationOrder(container, items, implementations, parts);
            std::reverse(implementations.begin(), implementations.end());
            return true;
        });
    });
}
static void DeletePascal(benchmark::State& state) {
    MeasurePascal(state, [](auto& editor, auto&, auto& members) { DeleteMembers(editor, members); });
}
static void DeleteCSharp(benchmark::State& state) {
    MeasureCSharp(state, [](auto& editor, auto&, auto& members) { DeleteMembers(editor, members); });
}
static void CommentOut(benchmark::State& state) {
    MeasureCSharp(state, [](auto& editor, auto&, auto& members) {
        // One bracket spans the whole loop instead of one for each member, and it closes before
        // the clock stops.
        TEditBracket edit(editor);
        for (auto* member : members)
            CommentOutItem(editor, *member);
    });
}
static void RewriteCSharp(benchmark::State& state) {
    MeasureCSharp(state, [](auto& editor, auto&, auto& members) {
        TEditBracket edit(editor);
        for (auto* member : members) {
            // The name changes in the model first, and the declaration is then rewritten from it.
            // M1 becomes M12 while the old M12 still waits for its turn to become M122.
            member->Name += L"2";
            editor.RewriteDeclaration(*member);
        }
    });
}
static void CopyAndPaste(benchmark::State& state) {
    MeasurePascal(state, [](auto& editor, auto& owner, auto& members) {
        // The copies go back into the unit they came from, so it ends up with each procedure
        // twice.
        PasteLines(editor, &owner, &owner, CopyToStrings(editor, {copyModule, &owner, members}));
    });
}
static void MoveMany(benchmark::State& state) {
    MeasureCSharp(state, [](auto& editor, auto&, auto& members) {
        // The first member is the target and must not be among those that move: of 500, 499 are
        // moved. The list needs at least one member.
        const TItemList moved(members.begin() + 1, members.end());
        MoveEntities(editor, moved, members[0]);
    });
}

// The library takes both ends and the powers of four between them: 500, 1024, 4096 and 8000. The
// short minimum time keeps the large sizes from running for long.
#define MASS_COMMAND(name)                                                                                             \
    BENCHMARK(name)->RangeMultiplier(4)->Range(500, 8000)->Complexity()->Unit(benchmark::kMillisecond)->MinTime(0.01)
MASS_COMMAND(MoveToImplementation);
MASS_COMMAND(OrderImplementations);
MASS_COMMAND(DeletePascal);
MASS_COMMAND(DeleteCSharp);
MASS_COMMAND(CommentOut);
MASS_COMMAND(RewriteCSharp);
MASS_COMMAND(CopyAndPaste);
MASS_COMMAND(MoveMany);
