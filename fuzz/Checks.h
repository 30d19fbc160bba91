/*
 * Walks what the tokenizers and explorers make of a text and checks the rules that hold for any
 * input. A broken rule is printed to stderr and aborts the process, which a fuzzer counts as a
 * find. CheckTokenizers and CheckExplorer are the entries; the latter also shifts lines and asks
 * for declarations without comparing the results, so there only a crash or an exception tells.
 */
#pragma once
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "sourcemodel/tokens/PascalTokenizer.h"
#include <cstdio>
#include <cstdlib>

// What must hold for any text. The fuzzers call these, and a test runs them over the inputs that once found something.

inline void Check(bool holds, const char* what) {
    if (holds) return;
    fprintf(stderr, "not so: %s\n", what);
    abort();
}

// Reads to the end with invalid input allowed. The text between Before and Start is what was
// passed over ahead of a token, so blanks are all that may go missing between tokens.
template <class T> void CheckTokens(const std::wstring& text, bool numbers) {
    T tokenizer(text);
    tokenizer.AllowInvalid = true;
    tokenizer.SeparateNumbers = numbers;
    int line = 1;
    while (tokenizer.NextToken()) {
        Check(!tokenizer.TokenText().empty(), "tokens have text");
        // Tokens may share a line, but none may step back to an earlier one.
        Check(tokenizer.Start.At >= tokenizer.Before.At && tokenizer.Start.Line >= line, "tokens are in order");
        Check(tokenizer.Start.Column() > 0 && tokenizer.Here.Column() > 0, "columns count from 1");
        for (auto& c : TextBetween(tokenizer.Before, tokenizer.Start))
            Check(IsA(c, chBlank | chStop), "only blanks are passed over");
        line = tokenizer.Start.Line;
    }
    Check(tokenizer.Here.At == text.data() + text.size(), "all of the text is read");
}

inline void CheckTokenizers(const std::wstring& text) {
    for (bool numbers : {false, true}) {
        CheckTokens<TCSharpTokenizer>(text, numbers);
        CheckTokens<TPascalTokenizer>(text, numbers);
        CheckTokens<TPlainTextTokenizer>(text, numbers);
    }
    for (auto language : {lanPascal, lanCSharp}) {
        // Making one line of a line already made must change nothing. NormalizeCode only has to
        // get through; its result is dropped.
        std::wstring line = OneLine(text, language);
        Check(OneLine(line, language) == line, "one line stays as it is");
        NormalizeCode(text, language);
    }
}

inline void CheckItems(const TCodeItem& item, int lines) {
    for (int line : {item.LineNr, item.PrologLine})
        Check(line >= -1 && line < lines, "lines lie in the text");
    Check(item.GetEndLine() >= item.LineNr && item.GetEndLine() < lines, "items end where they begin, or below");
    for (auto& child : item.Children) {
        Check(child->Parent == &item, "children know their parent");
        bool inside = child->LineNr >= item.LineNr && child->GetEndLine() <= item.GetEndLine();
        Check(inside || child->LineNr < 0, "children lie in their parent");   // some exist only in the model
        CheckItems(*child, lines);
    }
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    if (!routine) return;
    Check(!routine->ImplRef || routine->ImplRef->DeclRef == routine, "an implementation knows its declaration");
    if (!routine->DeclRef) return;
    // ImplRef names a single routine, yet several may point to the same declaration, so the way
    // back is looked up in Bodies.
    const auto bodies = routine->DeclRef->Bodies();
    Check(std::find(bodies.begin(), bodies.end(), routine) != bodies.end(), "a declaration knows its implementations");
}

inline void CheckRegions(const TSourceRegion& region) {
    for (auto& inner : region.Regions) {
        // Only nesting is checked; regions side by side are not compared with each other.
        Check(region.Contains(inner->BeginLine, inner->LastLine()), "regions lie in each other");
        CheckRegions(*inner);
    }
}

inline void CheckExplorer(const std::wstring& text, TSourceLanguageKind language) {
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    auto& module = *explorer->ModuleItem;
    CheckItems(module, module.GetEndLine() + 1);
    CheckRegions(module.RootRegion);
    module.ShiftLinesDown(nullptr, 0, 1);
    for (auto* item : module.AllItems())
        item->GetDeclaration();
}
