#include "refactoring/pascal/PascalSorter.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include <map>

namespace {
struct TBlock {   // members that stay together
    TItemList Members;
    TLines Lines;
    bool IsOpen = false;   // a directive in it waits for its partner
};

class TPascalSorter {
public:
    TPascalSorter(const TModuleEditor& editor, const TClassItem& type) : Editor(editor), Type(type) {}
    void Read();
    TLines Write(const TItemList& members, bool reformat);

private:
    void ReadDirectives();
    int LastLine(const TCodeItem&) const;   // with the comment behind it
    void TakeGap(int end);
    void AddBlock(const TBlock&);
    void AddSections(const TCodeItem& member);
    TLines Reformatted(const TBlock&) const;

    const TModuleEditor& Editor;
    const TClassItem& Type;
    std::map<int, int> Depths;                   // of directives, behind the lines that have one
    std::map<TVisibility, std::wstring> Words;   // the lines of the sections, with their comments
    std::vector<TBlock> Blocks;
    TLines Rest;   // behind the last member

    TLines Lines;   // that have been written
    TVisibility Visibility = scDefault;
    TCodeSectionKind Section = cskVar;
    bool AfterField = true;
};
}

void TPascalSorter::ReadDirectives() {
    TCodeReader reader(Editor.Lines(), lanPascal, {Type.GetHeaderEndLine(), Type.HeaderEndPos});
    int depth = 0;
    while (reader.Next() != tkEnd && reader.Start().Line < Type.GetEndLine()) {
        if (reader->TokenKind != tkDirective) continue;
        const auto text = reader.Token().substr(reader.Token().find(L'$') + 1);
        auto begins = [=](std::wstring_view word) { return SameText(text.substr(0, word.size()), word); };
        if (begins(L"if") && !begins(L"ifend")) depth++;
        if (begins(L"region")) depth++;
        if (begins(L"endif") || begins(L"ifend") || begins(L"endregion")) depth--;
        Depths[reader.End().Line] = depth;
    }
}

int TPascalSorter::LastLine(const TCodeItem& member) const {
    TTextPos end{member.GetEndLine(), member.EndPos};
    TCodeReader reader(Editor.Lines(), lanPascal, end);
    while (reader.Next() == tkComment && reader.Start().Line == end.Line)
        end = reader.End();
    return end.Line;
}

// The lines up to the next member, which begins a block of its own unless a directive is open.
void TPascalSorter::TakeGap(int end) {
    const int first = Blocks.empty() ? Type.GetHeaderEndLine() + 1 : LastLine(*Blocks.back().Members.back()) + 1;
    TLines lines;
    for (int line = first; line < end; line++) {
        auto* item = FindChildItemAtLine(Editor.GetModule(), line);
        const bool isSection = item && (item->Kind == ckVisibility || item->Kind == ckCodeSection) &&
                               item->LineNr == line;
        const bool wasOpen = !Blocks.empty() && Blocks.back().IsOpen;
        if (item && isSection && item->Kind == ckVisibility)
            Words.try_emplace(item->Visibility, Editor.GetSourceLine(line));
        if (!isSection || wasOpen) lines.push_back(Editor.GetSourceLine(line));
        auto depth = Depths.find(line);
        if (depth == Depths.end()) continue;
        if (wasOpen && depth->second == 0) {   // what held the block together has ended
            auto& block = Blocks.back();
            block.Lines.insert(block.Lines.end(), lines.begin(), lines.end());
            block.IsOpen = false;
            lines.clear();
        }
    }
    Rest = lines;
}

void TPascalSorter::Read() {
    ReadDirectives();
    TItemList members;
    for (auto& child : Type.Children)
        if (TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}.Has(child->Kind) && child->LineNr >= 0)
            members.push_back(child.get());
    SortByPosition(members);
    for (auto* member : members) {
        const int first = member->GetFirstLine(), end = LastLine(*member) + 1;
        const bool sharesLine = !Blocks.empty() && LastLine(*Blocks.back().Members.back()) >= first;
        if (!sharesLine) TakeGap(first);
        if (!sharesLine && (Blocks.empty() || !Blocks.back().IsOpen)) Blocks.emplace_back();
        auto& block = Blocks.back();
        if (!sharesLine) {
            auto own = Editor.CopyLines(first, end);
            if (TOrvelEditor::LacksSemicolon(*member, Editor.Lines()))
                own[size_t(member->GetEndLine() - first)].insert(size_t(member->EndPos), L";");
            block.Lines.insert(block.Lines.end(), Rest.begin(), Rest.end());
            block.Lines.insert(block.Lines.end(), own.begin(), own.end());
        }
        block.Members.push_back(member);
        auto depth = Depths.lower_bound(end);
        block.IsOpen = depth != Depths.begin() && std::prev(depth)->second > 0;
        Rest.clear();
    }
    TakeGap(Type.GetEndLine());
}

void TPascalSorter::AddSections(const TCodeItem& member) {
    const auto indent = Spaces(Type.Indention);
    const bool isField = member.Kind == ckField;
    if (member.Visibility != Visibility || (isField && !AfterField)) {
        Visibility = member.Visibility;
        Section = cskVar;
        auto word = std::exchange(Words[Visibility], L"");   // with its comment, once
        if (word.empty()) word = indent + std::wstring(Type.GetLanguage().VisibilityToText(Visibility));
        if (Visibility != scDefault)
            Lines.push_back(word);
        else
            LWQMsgSrv().AddMessageFmt(L"Unable to change to default visibility (%s.%s). Check resorted source!",
                                      Type.Name, member.Name);
    }
    AfterField = isField;
    auto* field = dynamic_cast<const TFieldItem*>(&member);
    if (!field || FieldKindToSectionKind(field->FieldKind) == Section) return;
    Section = FieldKindToSectionKind(field->FieldKind);
    Lines.push_back(indent + std::wstring(CodeSectionKindToText(Section)));
}

TLines TPascalSorter::Reformatted(const TBlock& block) const {
    if (block.Members.size() > 1) return block.Lines;
    auto lines = PrologLines(*block.Members[0], Editor.Lines());
    block.Members[0]->Indention = Type.Indention + Editor.Options.BlockIndention;
    const auto declaration = Editor.GetDeclarationLines(*block.Members[0]);
    lines.insert(lines.end(), declaration.begin(), declaration.end());
    return lines;
}

void TPascalSorter::AddBlock(const TBlock& block) {
    AddSections(*block.Members.front());
    Lines.insert(Lines.end(), block.Lines.begin(), block.Lines.end());
    const auto& last = *block.Members.back();
    Visibility = last.Visibility;
    AfterField = last.Kind == ckField;
    if (auto* field = dynamic_cast<const TFieldItem*>(&last)) Section = FieldKindToSectionKind(field->FieldKind);
}

TLines TPascalSorter::Write(const TItemList& members, bool reformat) {
    auto place = [&](const TBlock& block) {
        return std::find_first_of(members.begin(), members.end(), block.Members.begin(), block.Members.end());
    };
    std::stable_sort(Blocks.begin(), Blocks.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
    for (auto& block : Blocks) {
        if (reformat) block.Lines = Reformatted(block);
        AddBlock(block);
    }
    Lines.insert(Lines.end(), Rest.begin(), Rest.end());
    return Lines;
}

TLines SortPascalClass(const TModuleEditor& editor, const TClassItem& type, const TItemList& members, bool reformat) {
    TPascalSorter sorter(editor, type);
    sorter.Read();
    return sorter.Write(members, reformat);
}
