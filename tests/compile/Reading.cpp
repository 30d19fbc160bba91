/*
 * Checks how well a source text is read and returns the faults as lines of text. The constructor
 * of TReading does all the work: it explores the text, reports the errors, walks the item tree and
 * finally looks for routines that the tree lacks. The walk must come before that search, because
 * it fills IsOfItem.
 */
#include "Reading.h"
#include "engine/text/CodeReader.h"
#include "sourcemodel/parsers/ModuleExplorer.h"

namespace {
class TReading {
public:
    TReading(const std::wstring& text, TSourceLanguageKind language)
        : Lines(SplitLines(text)), Language(language), IsOfItem(Lines.size() + 1) {
        // Lines is declared before IsOfItem, whose size depends on it.
        const auto explorer = NewExplorer(language);
        explorer->Explore(text);
        for (auto& message : explorer->Messages.Messages)
            if (message.Kind == msgError && message.Text.find(L"variant records") == message.Text.npos)
                Tell(message.Line, message.Text);
        Check(*explorer->ModuleItem);
        FindLostRoutines();
    }
    std::vector<std::string> Faults;

private:
    void Tell(int line, const std::wstring& what) {   // counted from 1
        // A line number outside the text gives a fault with no code instead of a bad index.
        const auto code = line > 0 && line <= int(Lines.size()) ? Trim(Lines[size_t(line - 1)]) : L"";
        Faults.push_back("line " + std::to_string(line) + ": " + Utf8(what + L": " + code));
    }

    void Check(const TCodeItem& item) {
        if (auto* field = dynamic_cast<const TFieldItem*>(&item))
            if (field->GetDataName().empty() && field->FieldKind != fkConst)
                Tell(item.LineNr + 1, L"a field without a type");
        if (item.LineNr >= 0 && item.LineNr < int(Lines.size())) IsOfItem[size_t(item.LineNr)] = true;
        for (auto& child : item.Children)
            Check(*child);
    }

    // The heading of a routine begins an item.
    void FindLostRoutines() {
        if (Language != lanPascal) return;
        TCodeReader reader(Lines, Language, {}, {tkComment, tkDirective});
        int line = -1;
        while (reader.Next() != tkEnd) {
            // Only the first token of a line counts, so "procedure" further along a line is no
            // fault. Starting from -1 lets the very first token qualify.
            const bool isFirst = reader.Start().Line != line;
            line = reader.Start().Line;
            if (isFirst && !IsOfItem[size_t(line)] &&
                (reader.IsWord(L"procedure") || reader.IsWord(L"function") || reader.IsWord(L"constructor") ||
                 reader.IsWord(L"destructor")))
                Tell(line + 1, L"a lost routine");
        }
    }

    const TLines Lines;
    const TSourceLanguageKind Language;
    std::vector<bool> IsOfItem;   // the lines on which items begin
};
}

std::vector<std::string> ReadingFaults(const std::wstring& text, TSourceLanguageKind language) {
    return TReading(text, language).Faults;
}
