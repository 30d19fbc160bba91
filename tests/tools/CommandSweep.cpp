// Runs the editing commands at entities of source files and tells where one damages its file: a conditional directive
// loses its partner, a line gets into another branch or out of its own, a comment is gone, the parser finds a new error,
// Undo gives something else back.
// commandsweep [--items N] [--only COMMAND] [--refusals] [--save FOLDER] [--show COMMAND] FILE...
// N entities of each file, those beside conditionals and long comments first. The damaged texts are saved, beside what they
// were, and all that the shown command changes.
#include "engine/Engine.h"
#include "engine/text/Conditionals.h"
#include "refactoring/MemberSorters.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "rtl/text/TextFile.h"
#include "support/CSharpEditorCommands.h"
#include "support/OrvelCommands.h"
#include <cstdio>
#include <ctime>
#include <map>
#include <set>

namespace {
// What a command must not lose of a text.
class TContent {
public:
    // Takes the text apart into multisets that can be compared without regard to order:
    // directives, code tokens with their branches, and comments. Parser errors are only counted.
    TContent(const std::wstring& text, TSourceLanguageKind language) {
        const auto lines = SplitLines(text);
        const TConditionals conditionals(lines, language);
        AreMatched = conditionals.AreMatched;
        for (auto& each : conditionals.Items)
            if (each.Text.starts_with(L"#") || each.Text.starts_with(L"{$") || each.Text.starts_with(L"(*$"))
                Directives.insert(each.Text + L" has " + std::to_wstring(each.Directives.size()));
        TCodeReader reader(lines, language, {}, {tkComment, tkDirective});
        while (reader.Next() != tkEnd) {
            std::wstring path;
            // The branches around a token are put before it: "Run" in branch 1 of "#if X" is kept
            // as "#if X1: Run". If it gets into another branch, the old entry is missing and a new
            // one appears.
            for (auto& branch : conditionals.BranchesAt(reader.Start().Line))
                path += branch.Of->Text + std::to_wstring(branch.Number) + L": ";
            Code.insert(path.append(reader.Token()));
        }
        // A second pass, as the first reader leaves comments out.
        TCodeReader comments(lines, language);
        while (comments.Next() != tkEnd)
            if (comments->TokenKind == tkComment) AddComment(comments.Token());
        auto explorer = NewExplorer(language);
        explorer->Explore(text);
        for (auto& message : explorer->Messages.Messages)
            if (message.Kind == msgError) Errors++;
    }

    // Judges the text after a command by what its effect allows, and returns the first damage
    // found or an empty string. It is asked only when the text has changed, so efNothing is a
    // damage at once.
    std::string Damage(const TContent& after, TEffect effect) const {
        auto includes = [](auto& all, auto& some) {
            // Needs sorted ranges, which multisets are, and respects repetition: a token that was
            // there twice has to be there twice again.
            return std::includes(all.begin(), all.end(), some.begin(), some.end());
        };
        if (effect == efNothing) return "it should have changed nothing";
        if (!after.AreMatched) return "a directive has lost its partner";
        const bool mayLose = effect == efRemoves || effect == efReplaces || effect == efComments;
        if (!mayLose && !includes(after.Directives, Directives)) return "directives are gone";
        // Only commands that add or replace may bring in a conditional that was not there in this
        // form.
        if (effect != efAdds && effect != efReplaces && !includes(Directives, after.Directives))
            return "a conditional has changed";
        const bool keepsComments = effect == efAdds || effect == efMoves;   // others change names in them
        if (!mayLose &&
            (after.Comments.size() < Comments.size() || (keepsComments && !includes(after.Comments, Comments))))
            return "a comment is gone";
        // A renamed identifier both gains and loses an entry. So efMoves allows neither, efRemoves
        // only losses and efAdds only gains; the other effects are not held to the code tokens.
        const bool gains = !includes(Code, after.Code), loses = !includes(after.Code, Code);
        if ((gains && (effect == efMoves || effect == efRemoves)) || (loses && (effect == efMoves || effect == efAdds)))
            return "code has changed, or its branch";
        // Only the number counts, so a file that had errors before can still be swept.
        return after.Errors > Errors ? "the parser finds a new error" : "";
    }

    bool AreMatched;

private:
    void AddComment(std::wstring_view text) {
        std::wstring words(text);
        std::erase_if(words, [](wchar_t c) { return c <= L' '; });   // its lines may be indented otherwise
        Comments.insert(words);
    }
    std::multiset<std::wstring> Code, Directives, Comments;
    int Errors = 0;
};

struct TCounts {
    int Runs = 0, Changes = 0, Refusals = 0, Damages = 0;
};
std::map<std::string, TCounts> Counts;

void Collect(const TCodeItem& parent, TItemList& items) {
    for (auto& child : parent.Children) {
        // An item without a line is left out, but its children are still visited. The order
        // depends on the tree alone, so an index finds the same entity after each parse of the
        // same text.
        if (child->LineNr >= 0) items.push_back(child.get());
        Collect(*child, items);
    }
}

// As many as wanted, spread over the file, and those beside directives first. By their places, as each parse makes new ones.
std::vector<size_t> ChooseItems(const TItemList& items, const TConditionals& conditionals, size_t wanted) {
    std::vector<size_t> beside, others;
    for (size_t i = 0; i < items.size(); i++) {
        const int first = items[i]->GetFirstLine() - 3, end = items[i]->GetEndLine() + 3;
        const bool isBeside = std::any_of(conditionals.Items.begin(), conditionals.Items.end(), [=](auto& each) {
            return std::any_of(each.Directives.begin(), each.Directives.end(),
                               [=](int line) { return line >= first && line <= end; });
        });
        (isBeside ? beside : others).push_back(i);
    }
    std::vector<size_t> chosen;
    for (auto* from : {&beside, &others}) {
        // The others only fill up what those beside directives have left of the wanted number.
        const size_t count = std::min(wanted - chosen.size(), from->size());
        for (size_t i = 0; i < count; i++)
            chosen.push_back((*from)[i * from->size() / count]);
    }
    return chosen;
}

std::string SaveFolder;   // empty: nothing is saved
std::string Shown;        // the command whose changes are saved even when all is well
bool ShowsRefusals = false;
std::string Wanted;   // what the names of the commands contain

void SaveTexts(const std::wstring& before, const std::wstring& after) {
    // Counts on through all files of a run, so no pair of texts overwrites another of the same
    // run.
    static int number = 0;
    const auto name = SaveFolder + "/" + std::to_string(++number);
    TTextFile{before}.Save(name + "-before");
    TTextFile{after}.Save(name + "-after");
    printf("  saved as %s-...\n", name.c_str());
}

template <class TEditor, size_t N> void Sweep(const std::string& file, const std::wstring& text,
                                              TSourceLanguageKind language,
                                              const TEditingCommand<TEditor> (&commands)[N], size_t wanted) {
    const TContent before(text, language);
    // Where directives have no partner from the start, a lost one could not be told.
    if (!before.AreMatched) return;
    TParsedModule<TEditor> module(language, text);
    // Later results are read from the host, too, so host text is compared with host text.
    const auto original = module.Host.Text();
    TItemList items;
    Collect(*module.Module, items);
    for (size_t index : ChooseItems(items, TConditionals(SplitLines(text), language), wanted))
        for (auto& command : commands) {
            if (std::string(command.Name).find(Wanted) == std::string::npos) continue;
            // Each command starts from the unchanged text. This parses anew, so the items have to
            // be collected again before the index is used.
            module.Open(text);
            items.clear();
            Collect(*module.Module, items);
            auto& item = *items[index];
            const auto place = Utf8(item.Name) + ", line " + std::to_string(item.LineNr + 1);
            // LineNr counts from 0 and ItemStartPos from 1; a position of 0 is held at column 0.
            module.Host.SetCursorPos({item.LineNr, std::max(item.ItemStartPos - 1, 0)});
            auto& counts = Counts[command.Name];
            counts.Runs++;
            std::string damage;
            TAgreeingUser::IsTyping = true;
            const auto start = std::clock();   // of the processor: others work here, too
            try {
                command.Run(module.Editor, item);
            } catch (const EError& error) {
                // A refusal is a proper outcome as long as the text stays as it was; other
                // exceptions count as damage.
                counts.Refusals++;
                if (ShowsRefusals)
                    printf("%s: %s at %s: refused: %s\n", file.c_str(), command.Name, place.c_str(), error.what());
                if (module.Host.Text() != original) damage = "a refused command changed the text";
            } catch (const std::exception& error) {
                damage = error.what();
            }
            const double spent = double(std::clock() - start) / CLOCKS_PER_SEC;
            // Takes the place of a damage found before, and keeps the content from being compared
            // below.
            if (spent > 2) damage = "it took " + std::to_string(spent) + " s";
            const auto result = module.Host.Text();
            if (result != original) {
                counts.Changes++;
                if (damage.empty()) damage = before.Damage({result, language}, command.Effect);
                // Undone even when a damage is known already; a failing undo is then what gets
                // reported.
                module.Host.UndoLast();
                if (module.Host.Text() != original) damage = "Undo gives something else back";
            }
            // A sound change is saved only for the shown command; damaged texts are saved further
            // down.
            if (damage.empty() && command.Name == Shown && result != original) SaveTexts(original, result);
            if (damage.empty()) continue;
            counts.Damages++;
            printf("%s: %s at %s: %s\n", file.c_str(), command.Name, place.c_str(), damage.c_str());
            if (!SaveFolder.empty()) SaveTexts(original, result);
        }
}
}

int main(int count, char** arguments) {
    SetCSharpLanguageMode(clmCSharp5);
    RegisterEngine();
    // Has to live through all sweeps, as the commands may ask the user.
    const TAgreeingUser user;
    TCodeSnippetStores snippets;
    TSnippetTemplates snippetTexts;
    TMemberSorters sorters;
    size_t wanted = 20;
    // Arguments are taken in order, so an option holds for the files after it: in "a.pas --items 5
    // b.pas" the first file still gets 20 entities.
    for (int i = 1; i < count; i++) {
        const std::string file = arguments[i];
        if (file == "--items") {
            wanted = std::stoul(arguments[++i]);
            continue;
        }
        if (file == "--show") {
            Shown = arguments[++i];
            continue;
        }
        if (file == "--refusals") {
            ShowsRefusals = true;
            continue;
        }
        if (file == "--only") {
            Wanted = arguments[++i];
            continue;
        }
        if (file == "--save") {
            SaveFolder = arguments[++i];
            continue;
        }
        std::wstring text;
        try {
            text = TTextFile::Load(file).Text;
        } catch (const EError& error) {
            // Goes on with the next file; the exit code does not tell of it.
            printf("%s: %s\n", file.c_str(), error.what());
            continue;
        }
        if (LanguageOfFile(Wide(file)) == lanCSharp)
            Sweep(file, text, lanCSharp, CSharpEditorCommands, wanted);
        else {
            // Each set of commands has its own editor type, so a Pascal file is swept once for
            // each.
            Sweep(file, text, lanPascal, PascalCommands, wanted);
            Sweep(file, text, lanPascal, OrvelCommands, wanted);
        }
    }
    int damages = 0;
    for (auto& [name, counts] : Counts) {
        printf("%-30s %6d runs, %6d changes, %6d refused, %4d damages\n", name.c_str(), counts.Runs, counts.Changes,
               counts.Refusals, counts.Damages);
        // Refusals are only listed; damages alone make the exit code 1.
        damages += counts.Damages;
    }
    return damages ? 1 : 0;
}
