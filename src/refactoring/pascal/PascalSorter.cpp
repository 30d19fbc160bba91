#include "refactoring/pascal/PascalSorter.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/SortingOpts.h"
#include <map>
#include <tuple>

namespace {
struct TBlock {   // members that stay together
    TItemList Members;
    TLines Lines;
    bool IsOpen = false;   // a directive in it waits for its partner
    size_t Head = 0;       // its lines up to the one that begins its region
};

struct TRegion {
    int First, Last;   // the lines of its directives
};

// The section in which the next member would stand
struct TSectionState {
    TVisibility Visibility = scDefault;
    TCodeSectionKind Section = cskVar;
    bool AfterField = true;
    std::map<TVisibility, std::wstring> Words;   // the lines that begin sections, with their comments
};

class TPascalSorter {
public:
    // What stands between two places of a class: all of its body, or a region
    TPascalSorter(const TModuleEditor& editor, const TClassItem& type, TTextPos from, int end)
        : Editor(editor), Type(type), From(from), End(end) {}
    void Read();
    TLines Write(const TItemList& members, bool reformat);

private:
    void ReadDirectives();
    int LastLine(const TCodeItem&) const;   // with the comment behind it
    void TakeGap(int end);
    const TRegion* RegionOf(const TBlock&) const;   // null: it isn't one
    void AddBlock(const TBlock&);
    void AddRegion(const TBlock&, const TRegion&, const TItemList& members, bool reformat);
    void AddSections(const TCodeItem& member);
    void Append(const TLines& lines) { Lines.insert(Lines.end(), lines.begin(), lines.end()); }
    TLines Reformatted(const TBlock&) const;

    const TModuleEditor& Editor;
    const TClassItem& Type;
    const TTextPos From;
    const int End;
    std::map<int, int> Depths;      // of directives, behind the lines that have one
    std::vector<TRegion> Regions;   // that stand in no other directive
    std::vector<TBlock> Blocks;
    TLines Rest;       // behind the last member
    size_t Head = 0;   // of the region that begins in it

    TLines Lines;   // that have been written
    TSectionState State;
};
}

void TPascalSorter::ReadDirectives() {
    TCodeReader reader(Editor.Lines(), lanPascal, From);
    int depth = 0, region = -1;
    while (reader.Next() != tkEnd && reader.Start().Line < End) {
        if (reader->TokenKind != tkDirective) continue;
        const auto text = reader.Token().substr(reader.Token().find(L'$') + 1);
        auto begins = [=](std::wstring_view word) { return SameText(text.substr(0, word.size()), word); };
        const int line = reader.End().Line;
        if (depth == 0) region = begins(L"region") ? line : -1;
        if (begins(L"if") && !begins(L"ifend")) depth++;
        if (begins(L"region")) depth++;
        if (begins(L"endif") || begins(L"ifend") || begins(L"endregion")) depth--;
        if (depth == 0 && region >= 0 && line > region) Regions.push_back({region, line});
        Depths[line] = depth;
    }
}

const TRegion* TPascalSorter::RegionOf(const TBlock& block) const {
    const int first = block.Members.front()->GetFirstLine(), last = LastLine(*block.Members.back());
    for (auto& region : Regions)
        if (region.First < first && last < region.Last) return &region;
    return nullptr;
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
    const int top = From.Column ? From.Line + 1 : From.Line;
    const int first = Blocks.empty() ? top : LastLine(*Blocks.back().Members.back()) + 1;
    TLines lines;
    Head = 0;
    for (int line = first; line < end; line++) {
        auto* item = FindChildItemAtLine(Editor.GetModule(), line);
        const bool isSection = item && (item->Kind == ckVisibility || item->Kind == ckCodeSection) &&
                               item->LineNr == line;
        const bool wasOpen = !Blocks.empty() && Blocks.back().IsOpen;
        const auto text = Editor.GetSourceLine(line);
        if (!isSection || wasOpen)
            lines.push_back(text);
        else if (item->Kind == ckVisibility)
            State.Words.try_emplace(item->Visibility, text);
        else if (const auto comment = Trim(text.substr(std::min(text.size(), size_t(item->EndPos)))); !comment.empty())
            lines.push_back(text.substr(0, LeadingWhiteSpaceCount(text)) + comment);
        if (std::any_of(Regions.begin(), Regions.end(), [=](auto& region) { return region.First == line; }))
            Head = lines.size();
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
        if (TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}.Has(child->Kind) &&
            child->LineNr >= From.Line && child->LineNr < End)
            members.push_back(child.get());
    SortByPosition(members);
    for (auto* member : members) {
        const int first = member->GetFirstLine(), end = LastLine(*member) + 1;
        const bool sharesLine = !Blocks.empty() && LastLine(*Blocks.back().Members.back()) >= first;
        if (!sharesLine) TakeGap(first);
        if (!sharesLine && (Blocks.empty() || !Blocks.back().IsOpen)) Blocks.emplace_back().Head = Head;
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
    TakeGap(End);
}

void TPascalSorter::AddSections(const TCodeItem& member) {
    const auto indent = Spaces(Type.Indention);
    const bool isField = member.Kind == ckField;
    if (member.Visibility != State.Visibility || (isField && !State.AfterField)) {
        State.Visibility = member.Visibility;
        State.Section = cskVar;
        auto word = std::exchange(State.Words[State.Visibility], L"");   // with its comment, once
        if (word.empty()) word = indent + std::wstring(Type.GetLanguage().VisibilityToText(State.Visibility));
        if (State.Visibility != scDefault)
            Lines.push_back(word);
        else
            LWQMsgSrv().AddMessageFmt(L"Unable to change to default visibility (%s.%s). Check resorted source!",
                                      Type.Name, member.Name);
    }
    State.AfterField = isField;
    auto* field = dynamic_cast<const TFieldItem*>(&member);
    if (!field || FieldKindToSectionKind(field->FieldKind) == State.Section) return;
    State.Section = FieldKindToSectionKind(field->FieldKind);
    Lines.push_back(indent + std::wstring(CodeSectionKindToText(State.Section)));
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
    Append(block.Lines);
    const auto& last = *block.Members.back();
    State.Visibility = last.Visibility;
    State.AfterField = last.Kind == ckField;
    if (auto* field = dynamic_cast<const TFieldItem*>(&last)) State.Section = FieldKindToSectionKind(field->FieldKind);
}

void TPascalSorter::AddRegion(const TBlock& block, const TRegion& region, const TItemList& members, bool reformat) {
    Append({block.Lines.begin(), block.Lines.begin() + std::ptrdiff_t(block.Head)});
    TPascalSorter inner(Editor, Type, {region.First + 1, 0}, region.Last);
    inner.State = State;
    inner.Read();
    Append(inner.Write(members, reformat));
    Lines.push_back(Editor.GetSourceLine(region.Last));
    State = inner.State;
}

TLines TPascalSorter::Write(const TItemList& members, bool reformat) {
    const auto& options = SortingOptionsOf(lanPascal);
    const bool regionsAreLast = options.RegionPosition == rspRegionsBottom;
    auto place = [&](const TBlock& block) {
        const bool isRegion = RegionOf(block);
        const bool hasNoWord = block.Members.front()->Visibility ==
                               scDefault;   // it must stand above all that have one
        return std::tuple(
            !hasNoWord, isRegion == regionsAreLast,
            std::find_first_of(members.begin(), members.end(), block.Members.begin(), block.Members.end()));
    };
    std::stable_sort(Blocks.begin(), Blocks.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
    for (auto& block : Blocks) {
        auto* region = RegionOf(block);
        if (region && options.SortInRegions) {
            AddRegion(block, *region, members, reformat);
            continue;
        }
        if (reformat) block.Lines = Reformatted(block);
        AddBlock(block);
    }
    Append(Rest);
    return Lines;
}

TLines SortPascalClass(const TModuleEditor& editor, const TClassItem& type, const TItemList& members, bool reformat) {
    TPascalSorter sorter(editor, type, {type.GetHeaderEndLine(), type.HeaderEndPos}, type.GetEndLine());
    sorter.Read();
    return sorter.Write(members, reformat);
}
