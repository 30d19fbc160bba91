#include "refactoring/pascal/order/PascalSorter.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/parsers/PascalWords.h"
#include "sourcemodel/services/PascalCodeItemSort.h"
#include "sourcemodel/services/SortingOpts.h"
#include "sourcemodel/tokens/CodeText.h"
#include <map>
#include <set>
#include <tuple>

namespace {
// What the word is that begins a section. Delphi has two for some visibilities.
using TWord = std::pair<TVisibility, int>;

struct TSection {
    const TCodeItem* Item = nullptr;   // null: what stands above the first word
    std::wstring Line;                 // of its word, with the comments there; empty: it has none, or is written
    TLines Headline;                   // { Private declarations }
    TLines Tail;                       // what stands below its last member
    TWord Word() const { return Item ? TWord{PlainVisibility(*Item), RankOfSection(*Item)} : TWord{scDefault, 0}; }
};

struct TBlock {   // members that stay together
    TItemList Members;
    TLines Lines;
    TWord Word, LastWord;   // of the sections in which it begins and ends
    size_t Head = 0;        // its lines up to the one that begins its region
    size_t Declaration = 0;
    bool IsOpen = false;          // a directive in it waits for its partner
    bool BringsWord = false;      // it begins with a section of its own
    bool BringsSection = false;   // or with "var", "const" and the like
    bool HidesWord = false;       // whether a section begins in it depends on a condition
    bool HidesSection = false;
};

struct TRegion {
    int First, Last;   // the lines of its directives
};

// Of directives that are open behind a line
struct TDepth {
    int All = 0, Conditionals = 0;
};

struct TComment {
    TTextPos Behind;   // the code before it, or another comment
    TTextPos Start, End;
};

// The section in which the next member would stand
struct TSectionState {
    std::optional<TWord> Word = TWord{scDefault, 0};   // none: nobody knows
    TCodeSectionKind Section = cskVar;
    bool AfterField = true;
};

class TPascalSorter {
public:
    // What stands between two places of a class: all of its body, or a region
    TPascalSorter(const TOrvelEditor& editor, const TClassItem& type, TTextPos from, int end)
        : Editor(editor), Type(type), From(from), End(end), NextLine(from.Column ? from.Line + 1 : from.Line) {}
    void Read();
    TLines Write(const TItemList& members, bool reformat);

private:
    void ReadTokens();
    void ReadDirective(const TCodeReader&, int& region);
    TDepth DepthBehind(int line) const;
    int LastLine(const TCodeItem&) const;   // with the comments behind it
    void TakeLines(int end);
    bool IsHeadline(int line) const;
    void TakeVisibility(const TCodeItem&);
    void TakeCodeSection(const TCodeItem&);
    void TakeMember(TCodeItem&);
    void EndTail();
    TBlock& OpenBlock() { return !Blocks.empty() && Blocks.back().IsOpen ? Blocks.back() : Begun; }
    TBlock& BlockFor(const TCodeItem& member);

    const TRegion* RegionOf(const TBlock&) const;   // null: it isn't one
    void Order(const TItemList& members);
    void AddBlock(const TBlock&);
    void AddRegion(const TBlock&, const TRegion&, const TItemList& members, bool reformat);
    void BeginSection(TWord);
    TWord WordFor(const TBlock&) const;
    void WriteWord(TWord);
    void AddVoidSections(std::optional<TWord> before);
    void EndSections(TWord);
    void Append(const TLines& lines) { Lines.insert(Lines.end(), lines.begin(), lines.end()); }
    void Reformat(TBlock&) const;
    void IndentLike(const std::wstring& declaration, TLineSpan lines) const;

    const TOrvelEditor& Editor;
    const TClassItem& Type;
    const TTextPos From;
    const int End;
    std::map<int, TDepth> Depths;   // behind the lines that have a directive
    std::vector<TRegion> Regions;   // that stand in no other directive
    std::vector<TComment> Comments;

    int NextLine;      // the first that is not taken yet
    int LastEnd = 0;   // behind the last member
    TLines Pending;    // for the next member
    TBlock Begun;      // what is known of its block
    std::vector<TSection> Sections;
    std::vector<TBlock> Blocks;

    TLines Lines;   // that have been written
    TSectionState State;
};
}

// Reading

void TPascalSorter::ReadTokens() {
    TCodeReader reader(Editor.Lines(), lanPascal, From);
    int region = -1;
    TTextPos before = From;
    while (reader.Next() != tkEnd && reader.Start().Line < End) {
        if (reader->TokenKind == tkComment) Comments.push_back({before, reader.Start(), reader.End()});
        if (reader->TokenKind == tkDirective) ReadDirective(reader, region);
        before = reader.End();
    }
}

void TPascalSorter::ReadDirective(const TCodeReader& reader, int& region) {
    const auto text = reader.Token().substr(reader.Token().find(L'$') + 1);
    auto begins = [=](std::wstring_view word) { return SameText(text.substr(0, word.size()), word); };
    const int line = reader.End().Line;
    auto depth = Depths.empty() ? TDepth{} : Depths.rbegin()->second;
    if (depth.All == 0) region = begins(L"region") ? line : -1;
    const bool closes = begins(L"endif") || begins(L"ifend"), opens = begins(L"if") && !closes;
    depth.Conditionals += int(opens) - int(closes);
    depth.All += int(opens || begins(L"region")) - int(closes || begins(L"endregion"));
    if (depth.All == 0 && region >= 0 && line > region) Regions.push_back({region, line});
    Depths[line] = depth;
}

TDepth TPascalSorter::DepthBehind(int line) const {
    const auto next = Depths.upper_bound(line);
    return next == Depths.begin() ? TDepth{} : std::prev(next)->second;
}

int TPascalSorter::LastLine(const TCodeItem& member) const {
    TTextPos end{member.GetEndLine(), member.EndPos};
    auto comment = std::ranges::lower_bound(Comments, end, {}, &TComment::Behind);
    for (; comment != Comments.end() && comment->Behind == end && comment->Start.Line == end.Line; ++comment)
        end = comment->End;
    return end.Line;
}

const TRegion* TPascalSorter::RegionOf(const TBlock& block) const {
    const int first = block.Members.front()->GetFirstLine(), last = LastLine(*block.Members.back());
    for (auto& region : Regions)
        if (region.First < first && last < region.Last) return &region;
    return nullptr;
}

// What stands between two members belongs to the lower one, unless a directive of the upper one is open.
void TPascalSorter::TakeLines(int end) {
    for (; NextLine < end; NextLine++) {
        auto& block = OpenBlock();
        auto& lines = block.IsOpen ? block.Lines : Pending;
        lines.push_back(Editor.GetSourceLine(NextLine));
        if (block.IsOpen) block.IsOpen = block.HidesWord || DepthBehind(NextLine).All;
        const bool beginsRegion = std::ranges::any_of(Regions, [&](auto& each) { return each.First == NextLine; });
        if (beginsRegion) Begun.Head = Pending.size();
    }
}

bool TPascalSorter::IsHeadline(int line) const {
    const auto isHere = [=](auto& comment) { return comment.Start.Line == line && comment.End.Line == line; };
    return std::ranges::any_of(Comments, isHere) && IsSectionHeadline(Editor.GetSourceLine(line));
}

// Whoever follows a section that only exists on a condition stays below it.
void TPascalSorter::TakeVisibility(const TCodeItem& item) {
    TakeLines(item.LineNr);
    const TDepth before = DepthBehind(item.LineNr - 1), behind = DepthBehind(item.LineNr);
    auto& block = OpenBlock();
    if (before.Conditionals || behind.Conditionals || NextLine > item.LineNr) {
        block.HidesWord = true;
        return;
    }
    if (before.All) {   // it stays in its region
        block.BringsWord = block.BringsWord || block.Members.empty();
        Sections.push_back({.Item = &item});
        return;
    }
    if (!Blocks.empty()) Blocks.back().IsOpen = false;
    EndTail();
    Sections.push_back({.Item = &item, .Line = Editor.GetSourceLine(item.LineNr)});
    for (NextLine = item.LineNr + 1; IsHeadline(NextLine); NextLine++)
        Sections.back().Headline.push_back(Editor.GetSourceLine(NextLine));
}

void TPascalSorter::EndTail() {
    auto& tail = Sections.back().Tail;
    tail.insert(tail.end(), Pending.begin(), Pending.end());
    Pending.clear();
    Begun = {};
}

void TPascalSorter::TakeCodeSection(const TCodeItem& item) {
    TakeLines(item.LineNr);
    const TDepth before = DepthBehind(item.LineNr - 1), behind = DepthBehind(item.LineNr);
    auto& block = OpenBlock();
    if (before.All || behind.All || block.IsOpen || NextLine > item.LineNr) {
        block.BringsSection = block.BringsSection || block.Members.empty();
        block.HidesSection = block.HidesSection || before.Conditionals || behind.Conditionals;
        return;
    }
    const auto text = Editor.GetSourceLine(item.LineNr);
    const auto comment = Trim(text.substr(std::min(text.size(), size_t(item.EndPos))));
    if (!comment.empty()) Pending.push_back(text.substr(0, LeadingWhiteSpaceCount(text)) + comment);
    NextLine = item.LineNr + 1;
}

TBlock& TPascalSorter::BlockFor(const TCodeItem& member) {
    const bool sharesLine = !Blocks.empty() && member.GetFirstLine() < LastEnd;
    TakeLines(member.GetFirstLine());
    if (sharesLine || OpenBlock().IsOpen) return Blocks.back();
    Begun.Lines = std::exchange(Pending, {});
    Begun.Word = Sections.back().Word();
    Begun.Declaration = Begun.Lines.size() + size_t(std::max(0, member.LineNr - NextLine));
    return Blocks.emplace_back(std::exchange(Begun, {}));
}

void TPascalSorter::TakeMember(TCodeItem& member) {
    auto& block = BlockFor(member);
    block.Members.push_back(&member);
    block.LastWord = Sections.back().Word();
    LastEnd = LastLine(member) + 1;
    for (; NextLine < LastEnd; NextLine++)
        block.Lines.push_back(Editor.GetSourceLine(NextLine));
    block.IsOpen = block.HidesWord || DepthBehind(NextLine - 1).All;
}

void TPascalSorter::Read() {
    ReadTokens();
    TItemList items;
    Sections.emplace_back();
    for (auto& child : Type.Children) {
        const bool isAbove = child->LineNr >= 0 && child->LineNr < From.Line;
        auto*& section = Sections.front().Item;
        if (isAbove && child->Kind == ckVisibility && (!section || section->LineNr < child->LineNr))
            section = child.get();
        if (child->LineNr >= NextLine && child->LineNr < End) items.push_back(child.get());
    }
    SortByPosition(items);
    for (auto* item : items)
        if (item->Kind == ckVisibility)
            TakeVisibility(*item);
        else if (item->Kind == ckCodeSection)
            TakeCodeSection(*item);
        else if (TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}.Has(item->Kind))
            TakeMember(*item);
    TakeLines(End);
    EndTail();
}

// Writing

void TPascalSorter::WriteWord(TWord word) {
    State = {.Word = word};
    if (word.first == scDefault) return;
    auto isOf = [=](auto& section) { return section.Word() == word; };
    auto section = std::ranges::find_if(Sections, [=](auto& each) { return isOf(each) && !each.Line.empty(); });
    if (section != Sections.end()) {
        Lines.push_back(std::exchange(section->Line, {}));
        return Append(std::exchange(section->Headline, {}));
    }
    section = std::ranges::find_if(Sections, isOf);
    Lines.push_back(Spaces(Type.Indention) + section->Item->GetSignature());
}

void TPascalSorter::BeginSection(TWord word) {
    AddVoidSections(word);
    WriteWord(word);
}

// What stood above the first word can only have that of its new place.
TWord TPascalSorter::WordFor(const TBlock& block) const {
    const bool isMoved = block.Word.first == scDefault && State.Word && State.Word->first != scDefault;
    if (!isMoved) return block.Word;
    LWQMsgSrv().AddMessageFmt(L"Unable to change to default visibility (%s.%s). Check resorted source!", Type.Name,
                              block.Members.front()->Name);
    return *State.Word;
}

// Those that have no member any more that is to come. Comments stay when two sections become one.
void TPascalSorter::EndSections(TWord word) {
    for (auto& section : Sections) {
        if (section.Word() != word) continue;
        if (const auto line = std::exchange(section.Line, {}); !line.empty()) {
            const auto comment = Trim(line.substr(std::min(line.size(), size_t(section.Item->EndPos))));
            if (!comment.empty()) Lines.push_back(line.substr(0, LeadingWhiteSpaceCount(line)) + comment);
        }
        Append(std::exchange(section.Headline, {}));
        Append(std::exchange(section.Tail, {}));
    }
}

// Somebody has written them to be filled.
void TPascalSorter::AddVoidSections(std::optional<TWord> before) {
    std::set<TWord> words;
    for (auto& section : Sections)
        if (!section.Line.empty() || !section.Tail.empty()) words.insert(section.Word());
    for (auto& block : Blocks)
        for (auto word : {block.Word, block.LastWord})
            words.erase(word);
    for (auto word : words) {
        if (before && word >= *before) return;
        WriteWord(word);
        EndSections(word);
    }
}

void TPascalSorter::AddBlock(const TBlock& block) {
    const auto& first = *block.Members.front();
    auto* field = dynamic_cast<const TFieldItem*>(&first);
    const TWord word = WordFor(block);
    const bool needsWord = State.Word != word || (field && !State.AfterField);
    if (needsWord && !block.BringsWord) BeginSection(word);
    const auto section = field ? FieldKindToSectionKind(field->FieldKind) : State.Section;
    if (section != State.Section && !block.BringsWord && !block.BringsSection)
        Lines.push_back(Spaces(Type.Indention) + std::wstring(CodeSectionKindToText(section)));
    Append(block.Lines);

    const auto& last = *block.Members.back();
    State = {.Word = block.LastWord.first == scDefault ? word : block.LastWord,
             .Section = section,
             .AfterField = last.Kind == ckField};
    if (auto* lastField = dynamic_cast<const TFieldItem*>(&last))
        State.Section = FieldKindToSectionKind(lastField->FieldKind);
    if (block.HidesWord) State.Word.reset();
    if (block.HidesSection || block.BringsSection) State.Section = cskUndefined;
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

// Only the layout changes: what the model doesn't know of a declaration stays.
void TPascalSorter::Reformat(TBlock& block) const {
    if (block.Members.size() > 1) return;
    auto& member = *block.Members[0];
    const size_t count = size_t(member.GetHeaderEndLine() - member.LineNr) + 1;
    const auto first = block.Lines.begin() + std::ptrdiff_t(block.Declaration), end = first + std::ptrdiff_t(count);
    TLines written(first, end);
    const auto behind = written.back().substr(std::min(written.back().size(), size_t(member.HeaderEndPos)));
    written.back().resize(written.back().size() - behind.size());
    member.Indention = Type.Indention + Editor.Options.BlockIndention;
    auto declaration = Editor.GetDeclarationLines(member);
    if (!SameCode(JoinStrings(written, L"\r\n"), JoinStrings(declaration, L"\r\n"), lanPascal)) return;
    declaration.back() += behind;
    block.Lines.insert(block.Lines.erase(first, end), declaration.begin(), declaration.end());
    const size_t above = size_t(member.LineNr - member.GetFirstLine());
    IndentLike(declaration[0], std::span(block.Lines).subspan(block.Declaration - above, above));
}

// The comments and attributes above a member. Those with lines further to the left than the first one have their own layout.
void TPascalSorter::IndentLike(const std::wstring& declaration, TLineSpan lines) const {
    const int width = Editor.Options.IndentWidth();
    if (lines.empty() || MinIndent(lines, width) < IndentColumns(lines[0], width)) return;
    RemoveCommonIndent(lines, width);
    IndentLines(lines, IndentColumns(declaration, width));
}

void TPascalSorter::Order(const TItemList& members) {
    std::map<const TCodeItem*, size_t> places;
    for (auto* member : members)
        places.emplace(member, places.size());
    const auto withWord = std::ranges::find_if(members, [](auto* each) { return each->Visibility != scDefault; });
    const size_t firstWithWord = size_t(withWord - members.begin());
    const bool regionsAreLast = SortingOptionsOf(lanPascal).RegionPosition == rspRegionsBottom;
    auto place = [&](const TBlock& block) {
        size_t first = members.size();
        for (auto* member : block.Members)
            if (const auto own = places.find(member); own != places.end()) first = std::min(first, own->second);
        const bool isRegion = RegionOf(block);
        // It stands above all that have one, unless the user has moved it.
        const bool hasNoWord = block.Word.first == scDefault && first < firstWithWord;
        return std::tuple(!hasNoWord, isRegion == regionsAreLast, first);
    };
    std::vector<std::pair<std::tuple<bool, bool, size_t>, size_t>> order;
    for (size_t i = 0; i < Blocks.size(); i++)
        order.push_back({place(Blocks[i]), i});
    std::ranges::sort(order);
    std::vector<TItemList> groups;
    for (auto& each : order)
        groups.push_back(Blocks[each.second].Members);
    std::vector<TBlock> sorted;
    for (size_t group : OrderBelowNeeds(groups, members))
        sorted.push_back(std::move(Blocks[order[group].second]));
    Blocks = std::move(sorted);
}

TLines TPascalSorter::Write(const TItemList& members, bool reformat) {
    Order(members);
    std::map<TWord, size_t> toCome;
    for (auto& block : Blocks)
        for (auto word : {block.Word, block.LastWord})
            toCome[word]++;
    if (!toCome.contains(Sections.front().Word())) Append(std::exchange(Sections.front().Tail, {}));
    for (auto& block : Blocks) {
        auto* region = RegionOf(block);
        if (region && SortingOptionsOf(lanPascal).SortInRegions) {
            AddRegion(block, *region, members, reformat);
        } else {
            if (reformat) Reformat(block);
            AddBlock(block);
        }
        for (auto word : {block.Word, block.LastWord})
            if (--toCome[word] == 0) EndSections(word);
    }
    AddVoidSections({});
    return Lines;
}

TLines SortPascalClass(const TOrvelEditor& editor, const TClassItem& type, const TItemList& members, bool reformat) {
    TPascalSorter sorter(editor, type, editor.BodyStart(type), type.GetEndLine());
    sorter.Read();
    return sorter.Write(members, reformat);
}
