#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "refactoring/pascal/order/MemberPlacement.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"

// Members that go elsewhere in their class, with their comments.

// Directly above the line ends a conditional that begins as the entity's does: it can take the entity, too.
static bool JoinsConditional(const TOrvelEditor& editor, int line, TSharedConditions::TDirectives& directives) {
    if (directives.Below.size() != 1) return false;
    for (auto& known : editor.Conditionals().Items) {
        const auto begins = std::span(known.Directives).first(known.Directives.size() - 1);
        const bool isSame = known.Last() == line - 1 &&
                            std::ranges::mismatch(begins, directives.Above, [&](int at, auto& directive) {
                                return SameText(Trim(editor.GetSourceLine(at)), Trim(directive));
                            }).in1 == begins.end();
        if (!isSame) continue;
        directives.Above.erase(directives.Above.begin(), directives.Above.begin() + ptrdiff_t(begins.size()));
        directives.Below.clear();
        return true;
    }
    return false;
}

int TOrvelEditor::InsertEntityText(TCodeItem& item, int line, TEntityText text) {
    if (JoinsConditional(*this, line, text.Conditions)) line--;
    InsertLines(line, text.WithConditions(), rtConvert, &item);
    line += int(text.Conditions.Above.size());
    item.LineNr = line + text.Declaration;
    item.PrologLine = text.Declaration > 0 ? line : -1;
    item.SetStartPos(int(LeadingWhiteSpaceCount(GetSourceLine(item.LineNr))) + 1);
    item.HeaderEndLineValue = line + text.HeaderEnd;
    item.HeaderEndPos = int(GetSourceLine(item.HeaderEndLineValue).size()) - text.Behind;
    item.EndLineValue = line + int(text.Lines.size()) - 1;
    item.EndPos = item.EndLineValue == item.HeaderEndLineValue ? item.HeaderEndPos
                                                               : int(GetSourceLine(item.EndLineValue).size());
    return item.LineNr;
}

void TOrvelEditor::PrepareMove(const TCodeItem& neighbour) {
    if (auto* type = dynamic_cast<const TClassItem*>(neighbour.Parent)) CloseLastField(*type);
}

void TOrvelEditor::MoveMember(TClassItem& type, TMemberItem& member) {
    CheckNotBadFormat(member);   // nobody could write it back
    EnsureClassBlock(type);
    SplitBefore(member);   // these two give it lines of its own
    SplitAfter(member);
    TEntityText text(member, Lines(), Conditionals(), Options.IndentWidth());
    text.SetDeclaration(member.GetDeclaration());
    const auto [first, end] = EntityLines(member);
    const int count = end.Line - first.Line;
    const auto branches = Conditionals().BranchesAt(first.Line).size();
    TLineMarker old(*this, first.Line);
    LeaveSource(member);   // it is no neighbour of its own
    const int line = LineFor(type, member);
    if (TMemberPlacement(*this, type).VisibilityAt(line) != member.Visibility)
        throw EZERavuvException(Format(L"%s has to stand above the property that names it", member.Name));
    if (Conditionals().BranchesAt(line).size() < branches)
        throw EZERavuvException(Format(L"Cannot move %s out of its compiler directives", member.Name));
    InsertEntityText(member, line, text);   // first, so that nothing is lost when the host stops here
    const int gap = old.Line;
    DeleteSourceLines(gap, count);
    EntitiesDeleted(gap);   // a section may have lost its last member
    EntitiesDeleted(member.GetFirstLine() - 1);
    EditResult.AddEntityLine(member.LineNr);
}

// A method that has only an implementation gets its declaration.
void TOrvelEditor::DeclareMethod(TMethodItem& method, TVisibility visibility) {
    auto& type = *method.GetOwnerClass();
    method.SetStub(false);
    method.Visibility = Adjusted(type, visibility);
    WriteMember(type, method);
}

void TOrvelEditor::ChangeMemberVisibility(TCodeItem* container, const TItemList& items, TVisibility visibility) {
    auto* type = dynamic_cast<TClassItem*>(container);
    if (!type || GetModule().ModuleType != mtUnit)
        return TPascalModuleEditor::ChangeMemberVisibility(container, items, visibility);
    if (!type->Classifier().Visibilities.Has(visibility))
        throw EZERavuvException(L"This visibility is not allowed for this classifier");
    constexpr TCodeItems movable{ckField, ckResClause, ckMethod, ckProperty, ckEvent};
    auto members = items, others = items;   // these are there
    std::erase_if(members, [=](auto* item) { return !movable.Has(item->Kind) || item->Visibility == visibility; });
    std::erase_if(others, [=](auto* item) { return item->Visibility != visibility || item->LineNr < 0; });
    if (!Designer->IsDotNetDesign()) FilterDesignerItems(members, dgWiredHandlers);
    if (members.empty()) throw EZERavuvException(L"No members left to change visibility");

    TEditBracket edit(*this);
    const bool hasCaret = EntityAtCursor(true) == members.front();
    auto order = [](auto* item) { return item->Kind == ckResClause ? ckField : item->Kind; };   // behind the fields
    std::stable_sort(members.begin(), members.end(), [=](auto* a, auto* b) { return order(a) < order(b); });
    for (auto* item : others)
        EditResult.AddEntityLine(item->LineNr);
    for (auto* item : members) {
        auto& member = static_cast<TMemberItem&>(*item);
        member.Visibility = visibility;
        if (member.LineNr < 0)
            DeclareMethod(static_cast<TMethodItem&>(member), visibility);
        else
            MoveMember(*type, member);
        if (hasCaret && item == members.front())
            EditResult.SetCursor(std::max(member.LineNr - 3, 0), member.LineNr, -1);
    }
}

void TOrvelEditor::ChangeVisibility(const TItemList& members, TVisibility visibility) {
    if (!members.empty())
        ChangeMemberVisibility(&OwnerOf(members, L"Cannot change visibility across multiple classifiers"), members,
                               visibility);
}

TClassItem& TOrvelEditor::OwnerOf(const TItemList& members, const wchar_t* refusal) {
    auto* type = members[0]->GetOwnerClass();
    const bool isSame = std::all_of(members.begin(), members.end(), [=](auto* item) { return item->Parent == type; });
    if (!type || !isSame) throw EZERavuvException(refusal);
    return *type;
}

// Declarations that were broken into lines

// In one line "//" would make a comment of all that follows.
static TLines WithBlockComments(TLines lines) {
    TCodeReader reader(lines, lanPascal);
    std::vector<std::pair<TTextPos, std::wstring>> comments;
    while (reader.Next() != tkEnd)
        if (reader.Token().starts_with(L"//")) comments.emplace_back(reader.Start(), Trim(reader.Token().substr(2)));
    for (auto& [start, text] : comments) {
        if (text.find(L'}') != text.npos) throw EZERavuvException(L"Cannot unwrap the comment: " + text);
        lines[size_t(start.Line)].replace(size_t(start.Column), std::wstring::npos, L"{ " + text + L" }");
    }
    return lines;
}

void TOrvelEditor::UnwrapDeclarations(const TItemList& items) {
    TEditBracket edit(*this);
    auto sorted = items;
    SortByPosition(sorted);
    for (auto item = sorted.rbegin(); item != sorted.rend(); ++item) {
        const int first = (*item)->LineNr, last = (*item)->GetHeaderEndLine();
        if (first < 0 || last <= first) continue;
        CheckNotBadFormat(**item);   // nobody knows where it ends
        auto* type = dynamic_cast<const TClassItem*>(*item);
        if (type && type->Warnings.Has(cwHeading)) RaiseBadFormat(type);   // its directives need their lines
        auto parts = WithBlockComments(CopyLines(first, last));
        parts.push_back(GetSourceLine(last));
        std::wstring line = TrimRight(parts[0]);
        for (auto& part : std::span(parts).subspan(1)) {
            const auto next = Trim(part);
            if (next.empty()) continue;
            line += (line.ends_with(L'(') || next.starts_with(L')') ? L"" : L" ") + next;
        }
        ReplaceLines(first, last - first + 1, {line}, rtKeep);
    }
}

// Sections that hold nothing

void TOrvelEditor::DeleteVoidSections(const TItemList& sections) {
    TEditBracket edit(*this);
    DeleteEntityList(sections, dlAll);
    EditResult.MarkDeletion();
}
