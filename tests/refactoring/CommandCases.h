#pragma once
#include "engine/Engine.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "rtl/text/TextFile.h"
#include "rtl/text/Words.h"
#include "shared/EditorFactory.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/Preferences.h"
#include "sourcemodel/services/SortingOpts.h"
#include "support/KeptOptions.h"
#include "support/ParsedModule.h"
#include <gtest/gtest.h>
#include <list>
#include <map>
#include <mutex>

// Runs the cases of a text file: what each command makes of a source.
//
//     = class A {              the source of the cases that follow; its lines begin with "= "
//     = ¦}                     the caret; a selection stands between « and »
//     > method A               a command and its arguments
//     ~ Name=Run               what the user enters in its dialog; "~ Cancel" closes it
//     ~ Yes                    what he answers to questions
//     ~ CompactBlocks=False    an option
//     + ...                    what the command did: lines that came, lines that went, and those around them
//
// Each result must have no parse messages, and Undo must give the former text back. With the environment variable WRITE
// set, the results are written into the file instead: look at them.
template <class TEditor> class TCommandCases {
public:
    using TArguments = std::vector<std::wstring>;
    std::map<std::wstring, std::function<void(const TArguments&)>> Commands;

    explicit TCommandCases(TSourceLanguageKind language) : Language(language), M(language, L"") {
        for (int kind = ekNone + 1; kind <= ekInterfaceWizardOptions; kind++)
            EditorFactory().RegisterEditor(TEditorKind(kind), [this](TEditable& object) { return Dialog(object); });
        M.Editor.Options.AddToDoItem = false;
        M.Editor.Options.UseTabs = false;
        M.Editor.Options.BlockIndention = 4;
    }
    ~TCommandCases() {
        for (int kind = ekNone + 1; kind <= ekInterfaceWizardOptions; kind++)
            EditorFactory().UnregisterEditor(TEditorKind(kind));
    }

    void Run(const char* fileName) {
        auto file = TTextFile::Load(fileName);
        const auto lines = SplitLines(file.Text);
        TLines written;
        for (size_t i = 0; i < lines.size();) {
            if (lines[i].starts_with(L"= ") || lines[i] == L"=") {
                std::wstring source;
                for (; i < lines.size() && lines[i].starts_with(L"="); i++) {
                    source += (lines[i].size() > 2 ? lines[i].substr(2) : L"") + L"\n";
                    written.push_back(lines[i]);
                }
                Source = source;
                continue;
            }
            if (!lines[i].starts_with(L"> ")) {
                written.push_back(lines[i++]);
                continue;
            }
            const size_t first = i;
            const auto command = lines[i++];
            Entered.clear();
            written.push_back(command);
            for (; i < lines.size() && lines[i].starts_with(L"~ "); i++) {
                Entered.push_back(lines[i].substr(2));
                written.push_back(lines[i]);
            }
            TLines expected;
            for (; i < lines.size() && !lines[i].empty() && !lines[i].starts_with(L"> ") && !lines[i].starts_with(L"=");
                 i++)
                expected.push_back(lines[i]);
            const auto result = RunCase(command.substr(2));
            if (!std::getenv("WRITE")) {
                EXPECT_EQ(Utf8(JoinLines(result, L"\n")), Utf8(JoinLines(expected, L"\n")))
                    << fileName << ":" << first + 1 << ": " << Utf8(command);
            }
            written.insert(written.end(), result.begin(), result.end());
        }
        if (!std::getenv("WRITE")) return;
        file.Text = JoinLines(written, L"\n");
        file.Save(fileName);
    }

    TCodeItem& Item(const std::wstring& name) { return M.Item(name); }
    TEditor& Editor() { return M.Editor; }

private:
    struct TUser : TPrompts {
        explicit TUser(TCommandCases& cases) : Cases(cases) {}
        TCommandCases& Cases;
        void ShowMessage(const std::wstring& text) override { Cases.Say(L"message: " + text); }
        void ShowError(const std::wstring& text) override { Cases.Say(L"error: " + text); }
        TAnswer Ask(const TQuestion& question) override {
            Cases.Say(L"question: " + question.Text);
            return Cases.Answer();
        }
    };
    struct TOutput : TLWQMessageServer {
        explicit TOutput(TCommandCases& cases) : Cases(cases) {}
        TCommandCases& Cases;
        void AddMessageEx(const std::wstring&, const std::wstring& text) override { Cases.Say(L"output: " + text); }
    };

    void Say(std::wstring text) {
        for (auto& line : SplitLines(text))
            Said.push_back(L"* " + line);
    }
    TAnswer Answer() {
        static const std::pair<const wchar_t*, TAnswer> answers[] = {{L"Ok", TAnswer::Ok},
                                                                     {L"Yes", TAnswer::Yes},
                                                                     {L"No", TAnswer::No},
                                                                     {L"Cancel", TAnswer::Cancel}};
        for (auto entered = Entered.begin(); entered != Entered.end(); ++entered)
            for (auto& [text, answer] : answers)
                if (*entered == text) {
                    Entered.erase(entered);
                    return answer;
                }
        return TAnswer::Ok;
    }
    // Fields and options are set by their names.
    void Enter(TPersistent& object) {
        for (auto& line : Entered)
            for (auto& property : object.Published())
                if (size_t end = line.find(L'='); end != line.npos && property.Name == line.substr(0, end))
                    property.Set(line.substr(end + 1));
    }
    bool Dialog(TEditable& object) {
        Enter(object);
        if (OnDialog) OnDialog(object, Entered);
        return std::find(Entered.begin(), Entered.end(), L"Cancel") == Entered.end();
    }

    TLines RunCase(const std::wstring& commandLine) {
        Said.clear();
        TArguments arguments;
        for (auto word : SplitWords(commandLine))
            arguments.emplace_back(word);
        const auto name = arguments.front();
        arguments.erase(arguments.begin());
        std::list<TKeptOptions> kept;
        TPersistent* const all[] = {&M.Editor.Options, &M.Editor.Options.GetRippleRenameOptions(),
                                    &PreferencesOf(Language), &SortingOptionsOf(Language)};
        for (auto* options : all) {
            kept.emplace_back(*options);
            Enter(*options);
        }
        M.Host.SetCursorPos({});
        M.Open(Source);
        const auto before = M.Host.Text();
        try {
            Commands.at(name)(arguments);
        } catch (const EAbort&) {
            Say(L"aborted");
        } catch (const EError& error) {
            Say(L"refused: " + error.Message());
        }
        EXPECT_FALSE(M.Editor.IsEditing());
        const auto after = M.Host.Text();
        const auto former = MessagesOf(before);
        for (auto& message : MessagesOf(after))
            if (std::find(former.begin(), former.end(), message) == former.end()) Say(L"parser: " + message);
        if (after != before) {
            M.Host.UndoLast();
            EXPECT_EQ(M.Host.Text(), before) << "after Undo";
        }
        auto result = Said;
        const auto changes = Difference(SplitLines(before), SplitLines(after));
        result.insert(result.end(), changes.begin(), changes.end());
        return result;
    }

    TLines MessagesOf(const std::wstring& text) const {
        auto explorer = NewExplorer(Language);
        explorer->Explore(text);
        TLines messages;
        for (auto& message : explorer->Messages.Messages) {
            auto words = message.Text;
            std::erase_if(words, [](wchar_t c) { return c >= L'0' && c <= L'9'; });   // they may stand elsewhere now
            messages.push_back(words);
        }
        return messages;
    }

    static TLines Difference(const TLines& a, const TLines& b) {
        std::vector<std::vector<int>> common(a.size() + 1, std::vector<int>(b.size() + 1));
        for (size_t i = a.size(); i--;)
            for (size_t j = b.size(); j--;)
                common[i][j] = a[i] == b[j] ? common[i + 1][j + 1] + 1 : std::max(common[i + 1][j], common[i][j + 1]);
        TLines all;
        for (size_t i = 0, j = 0; i < a.size() || j < b.size();)
            if (i < a.size() && j < b.size() && a[i] == b[j]) {
                all.push_back(L"  " + a[i++]);
                j++;
            } else if (j == b.size() || (i < a.size() && common[i + 1][j] >= common[i][j + 1]))
                all.push_back(L"- " + a[i++]);
            else
                all.push_back(L"+ " + b[j++]);
        TLines shown;
        auto changed = [&](size_t i) { return i < all.size() && all[i][0] != L' '; };
        for (size_t i = 0; i < all.size(); i++) {
            if (changed(i) || changed(i + 1) || (i && changed(i - 1)))
                shown.push_back(all[i]);
            else if (!shown.empty() && shown.back() != L"  ...")
                shown.push_back(L"  ...");
        }
        if (!shown.empty() && shown.back() == L"  ...") shown.pop_back();
        return shown;
    }

    struct TRegistered {
        TRegistered() {
            static std::once_flag once;
            std::call_once(once, RegisterEngine);
        }
    } Registered;
    const TSourceLanguageKind Language;
    TUser User{*this};
    TOutput Output{*this};
    TSnippetTemplates Templates;
    std::wstring Source;
    TLines Entered, Said;

public:
    std::function<void(TEditable&, const TLines& entered)> OnDialog;   // for what has no name

private:
    TParsedModule<TEditor> M;
};
