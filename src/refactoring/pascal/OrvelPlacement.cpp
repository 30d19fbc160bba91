/*
 * Finds the line where a new member, section, method body or type belongs in Pascal source. The
 * searches for members also edit: they split source lines and add section headings until the place
 * is a line of its own, so a line number fetched before such a call can be stale after it. A
 * member goes beside its own kind first, then beside the kinds that should precede or follow it,
 * then to the start of its section, which is created if need be. Method bodies and types are
 * placed by their neighbours too, but within the limits that the module's sections set.
 */
#include "engine/editor/EntityLines.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/services/PascalCodeItemSort.h"

// Where new members, implementations and types go.

static constexpr TTokenKinds NoCode{tkComment, tkDirective};

// Lines of their own

bool TOrvelEditor::StartsItsLine(TTextPos start) const {
    // Reads from column 0 and skips comments and directives, so a comment in front doesn't count.
    // In "a: Integer; b: Byte;" the start of b is column 12, but the first token is at 0, hence
    // false. In a line without code before the start, the reader arrives at the start or later.
    TCodeReader reader(Lines(), lanPascal, {start.Line, 0}, NoCode);
    reader.Next();
    return reader.Start() >= start;
}

// Returns the line where text can be inserted directly above the item. ItemStartPos counts from 1
// and columns from 0, hence the subtraction. The item's first line and the conditionals are asked
// for only after the split, which can move both.
int TOrvelEditor::SplitBefore(const TCodeItem& item) {
    const TTextPos start{item.LineNr, std::max(item.ItemStartPos - 1, 0)};
    if (!StartsItsLine(start)) SplitLine(start);
    return LineOutside(item.GetFirstLine(), drUp, *item.Parent, Conditionals());
}

// Declarations that the model doesn't know, such as pointer types, stay with what they follow.
int TOrvelEditor::SplitAfter(const TCodeItem& item) {
    // EndPos is, as a column counted from 0, the place just behind the item. ItemStartPos counts
    // from 1, so a sibling that begins right there still compares as greater: behind an item with
    // EndPos 2, it has ItemStartPos 3.
    const TTextPos end{item.GetEndLine(), item.EndPos};
    const TCodeItem* next = nullptr;
    for (auto& sibling : item.Parent->Children) {
        const bool follows = TTextPos{sibling->LineNr, sibling->ItemStartPos} > end && sibling->LineNr >= 0;
        // Takes the nearest sibling by position, because Children needn't be in source order:
        // sections and members made here are added to it without regard to their place.
        if (follows && (!next || CompareItemPositions(*sibling, *next) < 0)) next = sibling.get();
    }
    TCodeReader reader(Lines(), lanPascal, end, NoCode);
    reader.Next();
    if (reader.Is(L";")) reader.Next();
    auto* type = dynamic_cast<const TClassItem*>(item.Parent);
    const auto behind = next ? TTextPos{next->LineNr, next->ItemStartPos - 1} : type ? ClosingWord(*type) : TTextPos{};
    // Code that begins before the next known item, or before the closing word, is a declaration
    // missing from the model. Splitting right behind the item would separate the two, so the new
    // text goes below both. Without a next item this returns the line of "end" as it is, which
    // therefore has to stand in its own line, as EnsureClassBlock arranges.
    if (reader.Start() < behind && !reader.IsWord(L"end")) return next ? SplitBefore(*next) : behind.Line;
    const int line = SplitBehind(end);   // which changes what Conditionals() refers to
    return LineOutside(line, drDown, *item.Parent, Conditionals());
}

// True for a field that is ended by the "end" of its type alone, as in "record X: Integer end".
// The range check comes first because the character at EndPos - 1 is read: EndPos has to lie
// between 1 and the length of the line.
bool TOrvelEditor::LacksSemicolon(const TCodeItem& item, const TLines& lines) {
    const TTextPos end{item.GetEndLine(), item.EndPos};
    if (item.Kind != ckField || end.Column < 1 || end.Column > int(lines[size_t(end.Line)].size())) return false;
    if (lines[size_t(end.Line)][size_t(end.Column) - 1] == ';') return false;
    TCodeReader reader(lines, lanPascal, end, NoCode);
    return reader.Next() != tkEnd && reader.IsWord(L"end");
}

// Comments in the line belong to what stands before them, and so do words between directives: {$IFDEF X} inline; {$ENDIF}
int TOrvelEditor::SplitBehind(TTextPos end, std::optional<int> indent) {
    // Returns the line below the item, and splits only if code remains behind it. Comments
    // directly behind the position are passed over first. If one of them ends in a later line,
    // end.Line moves along and the loop goes on in that line.
    end.Column = std::min(end.Column, int(GetSourceLine(end.Line).size()));
    auto& all = Conditionals().Items;
    // Only a conditional that opens and closes in this line ties the words inside it to the item.
    // In "X; {$IFDEF A} inline; {$ENDIF} Y: Byte;" the end moves behind the first directive,
    // "inline" sets hasCode, the second directive takes it in and resets the flag, and Y then
    // causes the split in front of it.
    const bool holdsConditional = std::any_of(
        all.begin(), all.end(), [&](auto& each) { return each.First() == end.Line && each.Last() == end.Line; });
    bool hasCode = false;
    TCodeReader reader(Lines(), lanPascal, end);
    while (reader.Next() != tkEnd && reader.Start().Line == end.Line) {
        const bool isDirective = reader->TokenKind == tkDirective;
        if (!NoCode.Has(reader->TokenKind))
            hasCode = true;
        else if (!hasCode || (isDirective && holdsConditional)) {
            end = reader.End();
            hasCode = false;
        }
    }
    if (hasCode) SplitLine(end, indent);
    return end.Line + 1;
}

// Classes

TTextPos TOrvelEditor::ClosingWord(const TClassItem& type) const {
    // Takes the last "end" in the body, not the first, since nested types have one of their own.
    // Without any, the result is the position behind the type.
    const TTextPos behind{type.GetEndLine(), type.EndPos};
    TTextPos word = behind;
    TCodeReader reader(Lines(), lanPascal, {type.GetHeaderEndLine(), type.HeaderEndPos}, NoCode);
    while (reader.Next() != tkEnd && reader.End() <= behind)
        if (reader.IsWord(L"end")) word = reader.Start();
    return word;
}

// A member added behind a field without a semicolon would run into it. The semicolon goes in at
// EndPos, and the increment makes the field include it: with EndPos 10 it lands in column 10 and
// EndPos becomes 11.
void TOrvelEditor::CloseLastField(const TCodeItem& type) {
    for (auto& child : type.Children)
        if (LacksSemicolon(*child, Lines())) {
            const int line = child->GetEndLine();
            ReplaceLine(line, GetSourceLine(line).insert(size_t(child->EndPos++), L";"));
        }
}

// Prepares a type for new members: afterwards it has a body, its "end" begins a line and nothing
// follows the heading in its line. Types that exist only as stubs, aren't in the source, are
// malformed or whose end lies beyond the text of its line are turned down before anything is
// edited.
void TOrvelEditor::EnsureClassBlock(TClassItem& type) {
    const bool isEndless = type.EndPos > int(GetSourceLine(type.GetEndLine()).size());
    if (type.Stub() || type.LineNr < 0 || type.BadFormat || isEndless) RaiseBadFormat(&type);
    UpdateItemIndention(type);
    if (!type.Normalized) return AddClassEnd(type);
    CloseLastField(type);
    // The closing word is looked up after the fields are closed, because an added semicolon can
    // shift it. The body's start comes last: working from the bottom up leaves the positions above
    // untouched.
    if (const auto end = ClosingWord(type); !StartsItsLine(end)) SplitLine(end, type.Indention);
    SplitBehind(BodyStart(type), type.Indention + Options.BlockIndention);
}

void TOrvelEditor::GiveSectionsOwnLines(TClassItem& type) {
    // The indention is read once, before the splits change which members begin a line. For each
    // heading the end position is read after SplitBefore, which may just have moved it.
    const int indent = GetMemberIndention(type);
    for (auto& child : type.Children) {
        if (!TCodeItems{ckVisibility, ckCodeSection}.Has(child->Kind) || child->LineNr < 0) continue;
        SplitBefore(*child);
        SplitBehind({child->GetEndLine(), child->EndPos}, indent);
    }
}

// TFoo = class(TBar);
void TOrvelEditor::AddClassEnd(TClassItem& type) {
    const int line = SplitBehind({type.GetEndLine(), type.EndPos});   // in its own branch of a conditional
    type.Normalized = true;
    RewriteDeclaration(type);
    TLines lines{Spaces(type.Indention) + L"end;"};
    if (NeedsGap(line)) lines.emplace_back();
    InsertLines(line, lines, rtConvert, &type);
    type.EndLineValue = line;
    type.EndPos = int(GetSourceLine(line).size());
}

int TOrvelEditor::GetMemberIndention(const TClassItem& type) const {
    auto* member = FindFirstChild(type, {ckField, ckMethod, ckProperty, ckEvent, ckResClause},
                                  Language().GetVisibilities());
    // A member that shares its line with other code would yield the indention of that line, for
    // instance the heading's, so it's no model for new ones. Then one block below the type is
    // used: 2 + 2 = 4 for a type at 2 with a BlockIndention of 2.
    if (member && StartsItsLine({member->LineNr, member->ItemStartPos - 1})) return EntityIndent(*member);
    return EntityIndent(type) + Options.BlockIndention;
}

// Runs

static const TCodeItem* LastOf(const TItemList& items, const std::function<bool(const TCodeItem&)>& fits) {
    auto found = std::find_if(items.rbegin(), items.rend(), [&](auto* item) { return fits(*item); });
    return found == items.rend() ? nullptr : *found;
}

static const TCodeItem* LastOf(const TItemList& items, TCodeItems kinds) {
    return LastOf(items, [=](auto& item) { return kinds.Has(item.Kind); });
}

static const TCodeItem* FirstOf(const TItemList& items, TCodeItems kinds) {
    // Hands over a reversed copy, in which the last match is the first one of the original list.
    return LastOf({items.rbegin(), items.rend()}, kinds);
}

// In the last run of items that fit, behind the last one that doesn't come after the new one.
TOrvelEditor::TNeighbour TOrvelEditor::FindNeighbour(const TItemList& items, const TFits& fits, const TCompare& compare,
                                                     bool append) {
    // Walks up from the last fitting item until one is found that the new item may follow. With A,
    // C, E and a new D, E compares negative and is kept with IsBefore false, then C ends the
    // search with true: below C. A new item smaller than all ends above the first of the run.
    // Equal names compare as 0, so an overload goes below its namesake. With append the last item
    // wins at once. If nothing fits, Item stays unset, which callers test.
    auto item = std::find_if(items.rbegin(), items.rend(), [&](auto* each) { return fits(*each); });
    TNeighbour neighbour;
    for (; item != items.rend() && fits(**item) && !neighbour.IsBefore; ++item)
        neighbour = {*item, append || compare(**item) >= 0};
    return neighbour;
}

// Members

// Those of one visibility; a nested type has that of its section. Delphi has two words for some: new members go to a section
// with the plain one if there is any.
static TItemList MembersOf(const TClassItem& type, TVisibility visibility) {
    TItemList all, plain, others;
    for (auto& child : type.Children)
        if (child->LineNr >= 0) all.push_back(child.get());
    SortByPosition(all);
    // What stands above the first heading counts as plain and has the default visibility, except
    // that members other than types are filed by their own one.
    bool isPlain = true;
    TVisibility section = scDefault;
    for (auto* item : all) {
        // The state is updated before the heading itself is filed, so a heading is part of the
        // list for its visibility. SectionStart and GetPropertyInsertLine rely on finding it
        // there.
        if (item->Kind == ckVisibility) {
            isPlain = item->Name.empty();
            section = item->Visibility;
        }
        const bool isType = TPascalModuleEditor::TypeKinds.Has(item->Kind);
        if ((isType ? section : item->Visibility) == visibility) (isPlain ? plain : others).push_back(item);
    }
    return plain.empty() ? others : plain;
}

// It ends the record.
void TOrvelEditor::RefuseVariantPart(const TClassItem& type, TVisibility visibility) {
    if (type.HasVariantPart())
        throw EZERavuvException(Format(L"%s has a variant part: add the section \"%s\" above it first", type.Name,
                                       std::wstring(type.GetLanguage().VisibilityToText(visibility))));
}

int TOrvelEditor::InsertVisibilitySection(TClassItem& type, TVisibility visibility) {
    // Returns the line below the new heading, or -1 if the visibility is the default one or the
    // type can't have it. Callers then have to do without a heading.
    if (visibility == scDefault || !type.Classifier().Visibilities.Has(visibility)) return -1;
    TVisibilities greater;
    for (int v = visibility + 1; v <= scAutomated; v++)
        greater = greater + TVisibility(v);
    // Sections are kept in the order of the enumeration: the new one goes above the first with a
    // greater visibility, otherwise directly above "end". Only the latter would be behind a
    // variant part, so only then is that refused, and before anything is edited.
    auto* next = FindFirstChild(type, ckVisibility, greater);
    if (!next) RefuseVariantPart(type, visibility);
    const int line = next ? SplitBefore(*next) : ClosingWord(type).Line;
    auto& section = type.Add<TVisibilityItem>();
    section.Visibility = visibility;
    section.Indention = next ? EntityIndent(*next) : EntityIndent(type);
    return InsertItemDeclaration(section, line) + 1;
}

int TOrvelEditor::InsertCodeSection(TClassItem& type, int line, TVisibility visibility, TCodeSectionKind kind) {
    auto& section = type.Add<TCodeSectionItem>(kind);
    section.Visibility = visibility;
    section.Indention = EntityIndent(type);
    return InsertItemDeclaration(section, line) + 1;
}

int TOrvelEditor::SectionStart(TClassItem& type, const TItemList& members, TVisibility visibility) {
    // Directly below an existing heading, else below a new one, else at the top of the body when
    // InsertVisibilitySection gives -1.
    if (auto* section = LastOf(members, ckVisibility)) return SplitAfter(*section);
    const int line = InsertVisibilitySection(type, visibility);
    return line >= 0 ? line : SplitBehind(BodyStart(type));
}

static bool IsSection(const TCodeItem& item, TSet<TCodeSectionKind> kinds) {
    auto* section = dynamic_cast<const TCodeSectionItem*>(&item);
    return section && kinds.Has(section->SectionKind);
}
static constexpr TSet<TCodeSectionKind> FieldSections{cskVar, cskClassVar, cskConst};

// What a declaration in this line would be
static TCodeSectionKind SectionAt(const TClassItem& type, int line) {
    const TCodeItem* last = nullptr;
    for (auto& child : type.Children)
        if (TCodeItems{ckVisibility, ckCodeSection}.Has(child->Kind) && child->LineNr >= 0 && child->LineNr < line &&
            (!last || last->LineNr < child->LineNr))
            last = child.get();
    auto* section = dynamic_cast<const TCodeSectionItem*>(last);
    return section ? section->SectionKind : cskVar;
}

int TOrvelEditor::GetFieldInsertLine(TClassItem& type, TFieldKind kind, const std::wstring& name,
                                     TVisibility visibility) {
    const auto members = MembersOf(type, visibility);
    auto isLike = [=](auto& item) {
        auto* field = dynamic_cast<const TFieldItem*>(&item);
        return field && field->FieldKind == kind;
    };
    auto byName = [&](auto& item) { return CompareText(name, item.Name); };
    if (auto found = FindNeighbour(members, isLike, byName, Options.AppendMembers()); found.Item) return LineAt(found);

    const auto section = FieldKindToSectionKind(kind);
    // A section of the right kind may exist without a field of this kind in it, and then needs no
    // second heading. After this point, whatever field or section is found is of another kind, so
    // placing a field behind it takes a heading of its own.
    if (auto* own = LastOf(members, [=](auto& item) { return IsSection(item, section); })) return SplitAfter(*own);
    auto* last = LastOf(members, ckField);
    if (!last) last = LastOf(members, [](auto& item) { return IsSection(item, FieldSections); });
    auto* next = last ? nullptr : FirstOf(members, {ckMethod, ckProperty, ckEvent, ckResClause});
    if (!last && !next) last = LastOf(members, TypeKinds + ckCodeSection);
    if (last) return InsertCodeSection(type, SplitAfter(*last), visibility, section);
    const int line = next ? SplitBefore(*next) : SectionStart(type, members, visibility);
    // Above the first method or at the start of a section, a plain field needs no heading, as
    // SectionAt gives cskVar there. A class variable in the same place gets one.
    return SectionAt(type, line) == section ? line : InsertCodeSection(type, line, visibility, section);
}

static int CompareMethodOrder(TMethodKind kind, const std::wstring& name, const TMethodItem& other) {
    // Negative if the new method comes first. The kind outweighs the name, so names are compared
    // only between methods that ProcedureMethodKind puts on one level.
    const int kinds = ProcedureMethodKind(kind) - ProcedureMethodKind(other.MethodKind);
    return kinds ? kinds : CompareText(name, other.Name);
}

int TOrvelEditor::GetMethodInsertLine(TClassItem& type, TVisibility visibility, TMethodKind kind,
                                      const std::wstring& name) {
    const auto members = MembersOf(type, visibility);
    auto isMethod = [](auto& item) { return item.Kind == ckMethod; };
    // The cast holds because FindNeighbour compares an item only after isMethod has accepted it.
    auto inOrder = [&](auto& item) { return CompareMethodOrder(kind, name, static_cast<const TMethodItem&>(item)); };
    if (auto found = FindNeighbour(members, isMethod, inOrder, Options.AppendMembers()); found.Item)
        return LineAt(found);
    if (auto* next = FirstOf(members, {ckProperty, ckEvent})) return SplitBefore(*next);
    if (auto* last = LastOf(members, TypeKinds + TCodeItems{ckField, ckResClause})) return SplitAfter(*last);
    if (auto* last = LastOf(members, [](auto& item) { return IsSection(item, FieldSections); }))
        return SplitAfter(*last);
    return SectionStart(type, members, visibility);
}

int TOrvelEditor::GetPropertyInsertLine(TClassItem& type, TVisibility visibility, TCodeItemKind kind,
                                        const std::wstring& name) {
    const auto members = MembersOf(type, visibility);
    auto isLike = [=](auto& item) { return item.Kind == kind; };
    auto byName = [&](auto& item) { return CompareText(name, item.Name); };
    if (auto found = FindNeighbour(members, isLike, byName, Options.AppendMembers()); found.Item) return LineAt(found);
    // Properties stand above events, so the first event is the limit for a property without others
    // of its kind. A new event has no such limit and goes behind the last member.
    auto* event = kind == ckProperty ? FirstOf(members, ckEvent) : nullptr;
    if (event) return SplitBefore(*event);
    // Since headings are among these kinds, an existing section is used even when it's empty.
    constexpr TCodeItems earlier{ckVisibility, ckField, ckMethod, ckProperty, ckEvent, ckResClause};
    if (auto* last = LastOf(members, TypeKinds + earlier)) return SplitAfter(*last);
    if (auto* last = LastOf(members, [](auto& item) { return IsSection(item, FieldSections); }))
        return SplitAfter(*last);
    return SectionStart(type, members, visibility);
}

int TOrvelEditor::GetResClauseInsertLine(TClassItem& type, TVisibility visibility) {
    const auto members = MembersOf(type, visibility);
    if (auto* last = LastOf(members, ckResClause)) return SplitAfter(*last);
    if (auto* last = LastOf(members, ckField)) return SplitAfter(*last);
    if (auto* next = FirstOf(members, {ckCodeSection, ckMethod, ckProperty, ckEvent})) return SplitBefore(*next);
    return SectionStart(type, members, visibility);
}

// Any kind not named here is placed like a property. A variant section goes right above "end",
// because nothing may follow it in a record.
int TOrvelEditor::LineByKind(TClassItem& type, const TCodeItem& member) {
    if (auto* field = dynamic_cast<const TFieldItem*>(&member))
        return GetFieldInsertLine(type, field->FieldKind, field->Name, field->Visibility);
    if (auto* method = dynamic_cast<const TMethodItem*>(&member))
        return GetMethodInsertLine(type, method->Visibility, method->MethodKind, method->Name);
    if (member.Kind == ckResClause) return GetResClauseInsertLine(type, member.Visibility);
    if (member.Kind == ckVariantSection) return ClosingWord(type).Line;
    return GetPropertyInsertLine(type, member.Visibility, member.Kind, member.Name);
}

static const TCodeItem* LastSection(const TClassItem& type, int line) {
    const TCodeItem* last = nullptr;
    for (auto& child : type.Children)
        if (child->Kind == ckVisibility && child->LineNr >= 0 && child->LineNr < line &&
            (!last || last->LineNr < child->LineNr))
            last = child.get();
    return last;
}

TVisibility TOrvelEditor::VisibilityAt(const TClassItem& type, int line) {
    auto* section = LastSection(type, line);
    return section ? section->Visibility : scDefault;
}

static const TCodeItem* FirstPropertyNaming(const TClassItem& type, const TCodeItem& member) {
    // The topmost one by line counts, as the member has to be above all properties that name it.
    const TCodeItem* first = nullptr;
    for (auto& child : type.Children) {
        auto* property = dynamic_cast<const TPropertyItem*>(child.get());
        if (property && property->LineNr >= 0 && NamesMember(*property, member) &&
            (!first || property->LineNr < first->LineNr))
            first = property;
    }
    return first;
}

// Delphi wants a property below the members that it names.
int TOrvelEditor::GetMemberInsertLine(TClassItem& type, const TCodeItem& member) {
    auto* property = IsDelphi() ? FirstPropertyNaming(type, member) : nullptr;
    if (!property) return LineByKind(type, member);
    auto* section = LastSection(type, property->LineNr);
    // The usual search is tried only if it has a section above the property to work with.
    // Otherwise it could pick or create one further down, and it edits the source while doing so.
    const bool hasSectionAbove = member.Visibility == scDefault || std::ranges::any_of(type.Children, [&](auto& child) {
                                     return child->Kind == ckVisibility && child->Visibility == member.Visibility &&
                                            child->LineNr >= 0 && child->LineNr < property->LineNr;
                                 });
    if (hasSectionAbove)
        if (const int line = LineByKind(type, member); line <= property->LineNr) return line;
    // If the property's own section fits, the member goes right above it. Otherwise a new heading
    // is put above that section: for a private field named by a property under "public", with
    // "private" only further down, a second "private" appears above "public".
    if (!section || section->Visibility == member.Visibility) return SplitBefore(*property);
    auto& own = type.Add<TVisibilityItem>();
    own.Visibility = member.Visibility;
    own.Indention = EntityIndent(*section);
    return InsertItemDeclaration(own, SplitBefore(*section)) + 1;
}

// Implementations

// Where a class is compiled only sometimes, its methods are, too: -1 when there's no such place beside this one.
static int LineInBranchOf(const TClassItem& type, const TCodeItem& method, bool below,
                          const TConditionals& conditionals) {
    // Compares the nested conditionals around the class with those around the neighbouring method,
    // by directive text and branch number, since the two are different directives in the source.
    // With the class in A and the method in B within A, one level is shared, and the result is the
    // line outside B but still within A. A class outside of any conditional gives -1.
    const auto own = conditionals.BranchesAt(type.LineNr);
    const int line = below ? method.GetEndLine() + 1 : method.GetFirstLine();
    const auto there = conditionals.BranchesAt(line);
    size_t common = 0;
    while (common < std::min(own.size(), there.size()) && own[common].Number == there[common].Number &&
           SameText(own[common].Of->Text, there[common].Of->Text))
        common++;
    if (common == 0) return -1;
    if (common == there.size()) return line;
    return below ? there[common].Of->Last() + 1 : there[common].Of->First();
}

int TOrvelEditor::GetMethodImplInsertLine(const TClassItem* type, const TMethodItem& method) {
    auto& module = GetModule();
    TItemList items;
    for (auto& child : module.Children)
        if (child->Kind != ckModuleSection && !child->BadFormat && child->LineNr >= std::max(module.ImplLineNr, 0))
            items.push_back(child.get());
    SortByPosition(items);

    auto* info = dynamic_cast<const TMethodInfoItem*>(&method);
    auto mode = Options.AppendMembers() ? imAppend : imSorted;
    if (info) mode = info->InsertionMode;
    auto isOfClass = [&](auto& item) {
        // For a routine without a class, type is null and nothing matches. The routine then goes
        // behind the last item, and the later uses of *type aren't reached.
        auto* body = dynamic_cast<const TMethodImplItem*>(&item);
        return body && type && SameText(body->RefBaseClass, type->GetFullArityName());
    };
    auto inOrder = [&](auto& item) {
        return CompareMethodOrder(method.MethodKind, method.Name, static_cast<const TMethodItem&>(item));
    };
    auto place = FindNeighbour(items, isOfClass, inOrder, mode != imSorted);
    // A method that was pointed out overrides the order by name, but only if it belongs to the
    // same class.
    if (info && mode >= imAfter && info->CurrentMethod && isOfClass(*info->CurrentMethod))
        place = {info->CurrentMethod, mode == imAfter};
    if (!place.Item && !items.empty()) place = {items.back(), true};

    // Has to come before the line is computed, since it can move the neighbour.
    if (place.Item) GiveOwnLines(*place.Item);
    int line = ImplementationStart();
    if (place.Item) line = place.IsBefore ? LineBelow(*place.Item) : LineAbove(*place.Item);
    if (place.Item && isOfClass(*place.Item)) {
        const int beside = LineInBranchOf(*type, *place.Item, place.IsBefore, Conditionals());
        if (beside >= 0) line = beside;
    }
    // Keeps the body below the "implementation" line and the design info: with ImplLineNr 40, a
    // line of 38 becomes at least 41. The upper limit is applied last and wins, so nothing is
    // placed behind the module's final "end".
    return std::min(std::max({line, GetDesignInfoLine() + 1, module.ImplLineNr + 1}), FinalEndLine());
}

// Types

static const TCodeItem* FirstDescendant(const TModuleItem& module, const TCodeItem& type) {
    const TCodeItem* first = nullptr;
    for (auto& child : module.Children) {
        auto* other = dynamic_cast<const TClassItem*>(child.get());
        const bool descends = other && other->Kind == type.Kind && other->LineNr >= 0 && other->HasAncestor(type.Name);
        if (descends && (!first || other->LineNr < first->LineNr)) first = other;
    }
    return first;
}

int TOrvelEditor::GetTypeInsertLine(const TCodeItem& type) const {
    auto& module = GetModule();
    // An ancestor has to be declared before its descendants, which outweighs any grouping by kind.
    if (auto* descendant = FirstDescendant(module, type)) return LineAbove(*descendant);
    const auto side = SideOf(type);
    const TCodeItem* above = FindLastChild(module, type.Kind, side);
    if (!above) above = FindLastChild(module, ClassKinds, side);
    // Routines matter only if the module has no class on this side. Procedural types and the uses
    // clause are the last resort, before the fixed places below.
    const TCodeItem* below = above ? nullptr : FindFirstChild(module, {ckProcedure, ckMethodImpl}, side);
    if (!above && !below) above = FindLastChild(module, DelegateKinds + ckUses, side);

    int line = ImplementationStart();
    if (above)
        line = DelegateKinds.Has(above->Kind) || above->Kind == ckUses ? BelowPlainTypes(LineBelow(*above))
                                                                       : LineBelow(*above);
    else if (below)
        line = LineAbove(*below);
    else if (type.IsPublic() && module.ModuleType == mtUnit && module.ImplLineNr >= 0)
        line = module.ImplLineNr;
    if (!type.IsPublic()) line = std::max(line, GetDesignInfoLine() + 1);
    return std::min(line, FinalEndLine());
}

// Above the first type that stands in one section with this one
int TOrvelEditor::GetTypeSectionLine(const TClassItem& type) const {
    // Climbs from type to type until something else comes between: another kind of item, or the
    // word "type" in a line in between, which opens a new section. For A, B and C under one
    // "type", starting at C leads to B, then A, and the line above A is returned. Each round moves
    // up, so the loop ends.
    const TCodeItem* first = &type;
    for (;;) {
        const TCodeItem* above = nullptr;
        for (auto& child : GetModule().Children) {
            const bool isAbove = child->LineNr >= 0 && child->GetEndLine() < first->GetFirstLine();
            if (isAbove && (!above || child->GetEndLine() > above->GetEndLine())) above = child.get();
        }
        if (!above || !TypeKinds.Has(above->Kind)) return LineAbove(*first);
        TCodeReader between(Lines(), lanPascal, {above->GetEndLine(), above->EndPos}, NoCode);
        while (between.Next() != tkEnd && between.Start().Line < first->LineNr)
            if (between.IsWord(L"type")) return LineAbove(*first);
        first = above;
    }
}

int TOrvelEditor::GetForwardDeclarationLine() const {
    auto& module = GetModule();
    constexpr TCodeItems others = DelegateKinds + TCodeItems{ckUses, ckUnhandledType, ckProcedure};
    // Classes are tried before other items, and public ones before the rest. A uses clause has to
    // stay on top, so the line below it is taken. With none of these the result is -1.
    for (auto kinds : {ClassKinds, others})
        for (TVisibilities visibilities : {TVisibilities(scPublic), Language().GetVisibilities()})
            if (auto* first = FindFirstChild(module, kinds, visibilities))
                return first->Kind == ckUses ? LineBelow(*first) : LineAbove(*first);
    return -1;
}
