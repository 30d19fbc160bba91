// Runs the text tools and the string wizard on source files, and tells where the code says something else afterwards.
// wizardsweep FILE...
#include "engine/editor/TemplateCommands.h"
#include "engine/editor/TextCommands.h"
#include "engine/Engine.h"
#include "engine/pascal/PascalEditor.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/StrUtils.h"
#include "rtl/text/TextFile.h"
#include "shared/EditorFactory.h"
#include "sourcemodel/tokens/CodeText.h"
#include "support/OwnFolders.h"
#include "support/ParsedModule.h"
#include "wizards/CodeWizards.h"
#include "wizards/strings/IdentEditForm.h"
#include "wizards/strings/ModuleResStrWizard.h"
#include "wizards/strings/ResStrScopeForm.h"
#include "wizards/strings/ResStrWizards.h"
#include "wizards/text/TextTools.h"
#include "wizards/Wizards.h"
#include <cstdio>

namespace {
// Totals over all files. Main prints them at the end, and Failures decides the exit code.
int Strings = 0, Changes = 0, Failures = 0;

// Thrown by the comparisons, and caught together with the exceptions of the tools themselves, so
// that both are printed and counted the same way.
struct EFault : std::runtime_error {
    using runtime_error::runtime_error;
};

// Blanks at the ends of lines say nothing in directives.
std::wstring TrimmedLines(std::wstring_view text) {
    auto lines = SplitLines(text);
    for (auto& line : lines)
        line = Trim(line);
    return JoinLines(lines);
}

// Reads both texts token by token in step. Comments are skipped and blanks between tokens are not
// compared, so a tool may change both. Language decides how strictly words are compared.
void CheckSameCode(const std::wstring& before, const std::wstring& after, TSourceLanguageKind language) {
    auto a = CreateCodeTokenizer(before, language), b = CreateCodeTokenizer(after, language);
    a->SkipKinds = b->SkipKinds = {tkComment};
    while (a->NextToken() == b->NextToken() && a->TokenKind != tkEnd) {
        // Pascal does not tell Begin from begin, and the tool for reserved words changes just
        // that. Strings and the words of C# must keep their case.
        const bool mayChangeCase = language == lanPascal && a->TokenKind == tkWord;
        const bool same = a->TokenKind == tkDirective ? TrimmedLines(a->TokenText()) == TrimmedLines(b->TokenText())
                                                      : SameString(a->TokenText(), b->TokenText(), !mayChangeCase);
        if (!same) break;
    }
    // Only two texts that end together are the same. If one has a token more, the kinds differ in
    // the loop and just one reader is at tkEnd; after a break neither is.
    if (a->TokenKind != tkEnd || b->TokenKind != tkEnd)
        throw EFault("the code has changed in line " + std::to_string(a->GetLineNr()) + ": " + Utf8(a->TokenText()));
}

// Explores the text afresh and counts errors only, not warnings. The number is meant for comparing
// two texts, as a source file may have errors of its own.
int ParseErrors(const std::wstring& text) {
    auto explorer = NewExplorer(lanPascal);
    explorer->Explore(text);
    return int(std::ranges::count(explorer->Messages.Messages, msgError, [](auto& message) { return message.Kind; }));
}

// Takes the declarations out, and puts their values in the place of their names that follow.
std::wstring WithoutConstants(const std::wstring& text, const TStringTokenList& constants) {
    // Literals has for each chosen name the token as it stood in the source, declared the value
    // read from the section. If SHello stands for 'Hello', a later SHello becomes 'Hello' again,
    // and the result can be compared with the source. A value declared in several strings is
    // joined: 'ab' + 'cd' gives abcd.
    std::map<std::wstring, std::wstring> literals, declared;
    for (auto& constant : constants)
        literals[constant.Identifier] = constant.TokenText;
    std::wstring result, name;
    bool isDeclaring = false;
    size_t behind = 0;
    auto reader = CreateCodeTokenizer(text, lanPascal);
    while (reader->NextToken() != tkEnd) {
        const std::wstring token(reader->TokenText());
        // GetTextOffset is the place behind the token: with an offset of 20 and a token of 5
        // characters, the token starts at 15.
        const size_t start = reader->GetTextOffset() - token.size();
        // Copies what lies between the last token and this one. Within the section nothing is
        // copied, so it vanishes with its blanks.
        if (!isDeclaring) result += text.substr(behind, start - behind);
        behind = reader->GetTextOffset();
        if (token == L"// START resource string wizard section")
            isDeclaring = true;
        else if (token == L"// END resource string wizard section")
            isDeclaring = false;
        else if (isDeclaring && reader->TokenKind == tkWord)
            name = token;
        else if (isDeclaring && reader->TokenKind == tkString)
            declared[name] += UnquotePascalString(token);
        else if (!isDeclaring && literals.contains(token)) {
            // Declared fills while the text is read, so a name that is used above its section is
            // not in it yet.
            if (!declared.contains(token)) throw EFault("used before it is declared: " + Utf8(token));
            // Values are compared without their quotes, since the same value may be written in
            // another way or split up.
            if (declared[token] != UnquotePascalString(literals[token]))
                throw EFault("has another value: " + Utf8(token));
            result += literals[token];
        } else if (!isDeclaring)
            result += token;
    }
    return result + text.substr(behind);
}

// One run of a tool: a fresh module, the tool, then three checks: same code, no new parse errors
// in Pascal, and Undo gives the source back. The first fault ends the run, so a call adds at most
// 1 to Failures.
template <class TTool, class TEditor>
void Try(const char* name, const std::string& file, const std::wstring& text, TSourceLanguageKind language) {
    try {
        TParsedModule<TEditor> m{language, text};
        TStringTokenList constants;
        // Stands in for the user when the tool shows its dialog. Chosen is read after Accept, so
        // it has what the form took over. The cast to a reference throws for any other form, which
        // then counts as a failure. Tools without a dialog leave constants empty, and their text
        // is compared directly.
        Desktop->User = [&](TForm& form) {
            form.Accept();
            constants = dynamic_cast<TLWIdentEditForm&>(form).Chosen();
            form.ModalResult = mrOk;
        };
        TTool(m.Editor).Execute();
        const auto after = m.Host.Text();
        Strings += int(constants.size());
        CheckSameCode(text, constants.empty() ? after : WithoutConstants(after, constants), language);
        if (language == lanPascal && ParseErrors(after) > ParseErrors(text))
            throw EFault("the parser finds a new error");
        // A tool that found nothing to do leaves nothing to undo, but the text must be equal in
        // that case too.
        if (m.Host.CanUndo()) m.Host.UndoLast();
        if (m.Host.Text() != text) throw EFault("Undo gives something else back");
    } catch (const std::exception& error) {
        printf("%s: %s: %s\n", file.c_str(), name, error.what());
        Failures++;
    }
}

// The tokens without comments, as a list that can be searched, sorted and edited; layout is lost,
// so only the code is compared.
TLines TokensOf(const std::wstring& text, TSourceLanguageKind language) {
    TLines tokens;
    auto reader = CreateCodeTokenizer(text, language);
    reader->SkipKinds = {tkComment};
    while (reader->NextToken() != tkEnd)
        tokens.emplace_back(reader->TokenText());
    return tokens;
}

// The declaration goes, and its value takes the place of its name.
TLines WithoutConstant(TLines tokens, const std::wstring& name, const std::wstring& value, size_t count) {
    // The first place of the name is taken for its declaration, which holds where a name must be
    // declared before its use.
    auto declared = std::ranges::find(tokens, name);
    const TLines field{name, L"=", value, L";"};   // in a class of C# it may stand behind its use
    const auto inClass = std::search(tokens.begin(), tokens.end(), field.begin(), field.end());
    // In "const int X = 5;" the match starts at X, and const stands two tokens before it. The test
    // for more than 1 keeps inClass[-2] within the list.
    if (inClass != tokens.end() && inClass - tokens.begin() > 1 && inClass[-2] == L"const") declared = inClass;
    // From the name on there must be at least four tokens, name, "=", value and ";", before they
    // may be looked at.
    if (declared == tokens.end() || tokens.end() - declared < 4 || declared[1] != L"=" || declared[2] != value)
        throw EFault("is not declared before its use: " + Utf8(name));
    auto end = declared + 4;
    // Count is the number of tokens before the change, and putting the value for the name keeps
    // the number. So the range grows to the front until the rest fits: if 100 tokens became 107
    // with "public const int X = 5;", taking out four leaves 103, and three steps back reach
    // public.
    while (declared != tokens.begin() && tokens.size() - size_t(end - declared) > count)
        --declared;   // "const", or "public const int"
    tokens.erase(declared, end);
    std::ranges::replace(tokens, name, value);
    return tokens;
}

// Some literals and numbers of a file, one after the other.
template <class TEditor>
void TryConstants(const std::string& file, const std::wstring& text, TSourceLanguageKind language) {
    const auto source = SplitLines(text);
    std::vector<TTextRange> places;
    TValueReader reader(source, language);
    while (reader.Next() != tkEnd)
        if (reader.IsValue() && (reader->TokenKind == tkString || reader->TokenKind == tkNumber))
            places.push_back(reader.Range());
    const auto before = TokensOf(text, language);
    // One module serves all places of the file, so each turn has to leave it with the original
    // text.
    TParsedModule<TEditor> m{language, text};
    for (size_t i = 0; i < 6 && i < places.size(); i++) {
        // Spreads up to six places evenly over the file: 20 places give the indexes 0, 3, 6, 10,
        // 13 and 16, while 4 places are all taken.
        const auto place = places[i * places.size() / std::min<size_t>(6, places.size())];
        const auto at = file + ":" + std::to_string(place.Start.Line + 1);
        try {
            std::wstring name, value;
            // The wizard may ask in a dialog or have a field edited; either way the name it gives
            // the constant lands in the name of this turn. The handlers refer to that variable, so
            // they are set anew each time.
            Desktop->User = [&](TForm& form) {
                auto& dialog = dynamic_cast<TLWResStrScopeForm&>(form);
                name = dialog.IdentifierEdit.Text;
                form.Accept();
                form.ModalResult = mrOk;
            };
            EditorFactory().RegisterEditor(ekField, [&](TEditable& item) {
                name = static_cast<TFieldItem&>(item).Name;
                return true;
            });
            // The text has changed in the turn before, by the wizard and by Undo, so the module is
            // brought up to date before the cursor is used.
            m.Host.EnsureModuleCurrent();
            m.Host.SetCursorPos(place.Start);
            // Read before the wizard runs, while the cursor is still at the literal; afterwards
            // its text is needed to find the declaration.
            const auto token = StringTokenAtCursor(m.Editor, source, stConst);
            TConvertConstWizard(m.Editor).Execute();
            Strings++;
            const auto after = WithoutConstant(TokensOf(m.Host.Text(), language), name, token.Text, before.size());
            if (!std::ranges::equal(before, after)) throw EFault("the code has changed");
        } catch (const std::exception& error) {
            printf("%s: constant: %s\n", at.c_str(), error.what());
            Failures++;
        }
        // Stands behind the catch, so that a change is also taken back when a check has failed.
        if (m.Host.CanUndo()) m.Host.UndoLast();
        // The places were found in the original text. If it does not come back, they no longer
        // fit, and the rest of the file is left out.
        if (m.Host.Text() != text) {
            printf("%s: constant: Undo gives something else back\n", at.c_str());
            return;
        }
    }
}

// Tokens may be added anywhere, but none of the wanted ones may be missing or change its order: "a
// := b;" is found in "a := (b);", but not in "b := a;".
bool HasAllInOrder(const TLines& tokens, const TLines& wanted) {
    auto next = wanted.begin();
    for (auto& token : tokens)
        if (next != wanted.end() && token == *next) ++next;
    return next == wanted.end();
}

// For the message: the first line of the new text that differs from the former one, or nothing if
// the new text only stops earlier.
std::string FirstNewLine(const std::wstring& before, const std::wstring& after) {
    const auto former = SplitLines(before), now = SplitLines(after);
    const auto different = std::ranges::mismatch(former, now).in2;
    return different == now.end() ? "" : Utf8(*different);
}

// Around some assignments of a file: blocks and parentheses leave its code as it is, and what changes sides is still there.
template <class TEditor>
void TryAssignments(const std::string& file, const std::wstring& text, TSourceLanguageKind language) {
    constexpr size_t most = 12;
    std::vector<TTextPos> places;
    // Comments and directives are skipped, so an operator in them is no assignment. The place kept
    // is the one behind the operator.
    TCodeReader reader(SplitLines(text), language, {}, {tkComment, tkDirective});
    while (reader.Next() != tkEnd)
        if (reader.Is(language == lanCSharp ? L"=" : L":=")) places.push_back(reader.End());
    const auto before = TokensOf(text, language);
    // Reversing an assignment keeps its tokens but not their order, so both sides are compared
    // sorted.
    auto sorted = before;
    std::ranges::sort(sorted);

    TParsedModule<TEditor> m{language, text};
    // Does one change and takes it back. An exception from run counts as a refusal, which is
    // allowed, but then the text must be exactly as before. If the change was made, isSound judges
    // the new tokens.
    const auto check = [&](const char* name, const TTextPos& place, auto run, auto isSound) {
        const auto tell = [&](const std::string& fault) {
            printf("%s:%d: %s: %s\n", file.c_str(), place.Line + 1, name, fault.c_str());
            Failures++;
        };
        m.Host.EnsureModuleCurrent();
        bool isRefused = false;
        try {
            run();
            Changes++;
        } catch (const std::exception&) {
            isRefused = true;
        }
        const auto after = TokensOf(m.Host.Text(), language);
        if (isRefused ? m.Host.Text() != text : !isSound(after))
            tell("the code has changed: " + FirstNewLine(text, m.Host.Text()));
        if (m.Host.CanUndo()) m.Host.UndoLast();
        if (m.Host.Text() == text) return;
        tell("Undo gives something else back");
        // Opens the source anew when Undo has not brought it back, so the next change starts from
        // the text in which the places were found.
        m.Open(text);
    };
    const auto addsOnly = [&](const TLines& after) { return HasAllInOrder(after, before); };
    for (size_t i = 0; i < std::min(most, places.size()); i++) {
        const auto place = places[i * places.size() / std::min(most, places.size())];
        // One column behind the end of the operator: in "x := y" the operator ends at column 4,
        // and the caret goes to 5, the start of y.
        const auto caret = [&] { m.Host.SetCursorPos({place.Line, place.Column + 1}); };
        // At most two tokens more: one opening and one closing parenthesis.
        check(
            "parentheses", place,
            [&] {
                caret();
                SurroundWithTemplate(m.Editor, L"ParenthesesWizard");
            },
            [&](auto& after) { return addsOnly(after) && after.size() <= before.size() + 2; });
        check(
            "reverse", place,
            [&] {
                caret();
                ReverseAssignment(m.Editor);
            },
            [&](auto after) {
                std::ranges::sort(after);
                return after == sorted;
            });
        check(
            "try finally", place,
            [&] {
                // Selects two whole lines, from the start of the assignment's line to the start of
                // the second line below. The template brings its own words, so the number of new
                // tokens has no limit here.
                m.Host.SetSelRect({{place.Line, 0}, {place.Line + 2, 0}});
                SurroundWithTemplate(m.Editor, L"TryFinallyWizard");
            },
            addsOnly);
    }
}

template <class TEditor>
void TryTextTools(const std::string& file, const std::wstring& text, TSourceLanguageKind language) {
    Try<TExpandTabsWizard, TEditor>("expand tabs", file, text, language);
    Try<TOptimalFillTabsWizard, TEditor>("fill tabs", file, text, language);
    Try<TTrimWhiteSpaceWizard, TEditor>("trim", file, text, language);
}
}

int main(int count, char** files) {
    RegisterEngine();
    RegisterWizards();
    // Declared before the stores and the wizard tools, so the folders are there when these are
    // made and go only after them.
    const TOwnFolders folders;
    TCodeSnippetStores snippets;
    TCodeWizardTools wizards;
    // A question of this tool would come to the handler in Try, which knows only the form for
    // identifiers and would throw.
    ResWordFmtOptions().DontAskMeAgain = true;
    for (int i = 1; i < count; i++) {
        const std::string file = files[i];
        std::wstring text;
        try {
            // Splitting and joining gives all lines the same ends, so that a later comparison with
            // the host's text does not fail because of the line ends of the file.
            text = JoinLines(SplitLines(TTextFile::Load(file).Text));
        } catch (const EError& error) {
            printf("%s: %s\n", file.c_str(), error.what());
            continue;
        }
        // Whatever does not end in ".cs" is taken for Pascal. The reserved words and the resource
        // strings are tried only there, as those tools and checks are for Pascal.
        if (file.ends_with(".cs")) {
            TryTextTools<TCustomCSModuleEditor>(file, text, lanCSharp);
            TryConstants<TCSharpModuleEditor>(file, text, lanCSharp);
            TryAssignments<TCSharpModuleEditor>(file, text, lanCSharp);
            continue;
        }
        TryTextTools<TPascalModuleEditor>(file, text, lanPascal);
        TryConstants<TPascalModuleEditor>(file, text, lanPascal);
        TryAssignments<TOrvelEditor>(file, text, lanPascal);
        Try<TFormatReservedWordsWizard, TPascalModuleEditor>("reserved words", file, text, lanPascal);
        Try<TModuleResStrWizard, TPascalModuleEditor>("strings", file, text, lanPascal);
    }
    printf("%d files, %d strings, %d changed assignments, %d faults\n", count - 1, Strings, Changes, Failures);
    return Failures > 0;
}
