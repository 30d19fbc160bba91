#include "engine/editor/EntityCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/order/MemberPlacement.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/CodeItemSort.h"
#include "sourcemodel/services/NamedTypes.h"

// Where implementations and types go, and lines of their own for all that is new.

// Lines of their own

bool TOrvelEditor::StartsItsLine(TTextPos start) const {
    TCodeReader reader(Lines(), lanPascal, {start.Line, 0}, NoCode);
    reader.Next();
    return reader.Start() >= start;
}

int TOrvelEditor::SplitBefore(const TCodeItem& item) {
    const TTextPos start{item.LineNr, std::max(item.ItemStartPos - 1, 0)};
    if (!StartsItsLine(start)) SplitLine(start);
    return LineOutside(item.GetFirstLine(), drUp, *item.Parent, Conditionals());
}

// Declarations that the model doesn't know, such as pointer types, stay with what they follow.
int TOrvelEditor::SplitAfter(const TCodeItem& item) {
    TTextPos end{item.GetEndLine(), item.EndPos};
    const TCodeItem* next = nullptr;
    for (auto& sibling : item.Parent->Children) {
        const bool follows = TTextPos{sibling->LineNr, sibling->ItemStartPos} > end && sibling->LineNr >= 0;
        if (follows && (!next || CompareItemPositions(*sibling, *next) < 0)) next = sibling.get();
    }
    TCodeReader reader(Lines(), lanPascal, end, NoCode);
    reader.Next();
    if (reader.Is(L";")) {   // procedure Run; {$IFDEF X}cdecl{$ELSE}stdcall{$ENDIF};
        end = reader.End();
        reader.Next();
    }
    auto* type = dynamic_cast<const TClassItem*>(item.Parent);
    const auto behind = next ? TTextPos{next->LineNr, next->ItemStartPos - 1} : type ? ClosingWord(*type) : TTextPos{};
    if (reader.Start() < behind && !reader.IsWord(L"end")) return next ? SplitBefore(*next) : behind.Line;
    const int line = SplitBehind(end);   // which changes what Conditionals() refers to
    return LineOutside(line, drDown, *item.Parent, Conditionals());
}

bool TOrvelEditor::LacksSemicolon(const TCodeItem& item, const TLines& lines) {
    if (item.Kind != ckField || item.LineNr < 0) return false;
    const TTextPos end{item.GetEndLine(), item.EndPos};
    if (end.Column < 1 || end.Column > int(lines[size_t(end.Line)].size())) return false;
    if (lines[size_t(end.Line)][size_t(end.Column) - 1] == ';') return false;
    TCodeReader reader(lines, lanPascal, end, NoCode);
    return reader.Next() != tkEnd && reader.IsWord(L"end");
}

// Comments in the line belong to what stands before them, and so do words between directives: {$IFDEF X} inline; {$ENDIF}
int TOrvelEditor::SplitBehind(TTextPos end, std::optional<int> indent) {
    end.Column = std::min(end.Column, int(GetSourceLine(end.Line).size()));
    auto& all = Conditionals().Items;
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
    const TTextPos behind{type.GetEndLine(), type.EndPos};
    TTextPos word = behind;
    TCodeReader reader(Lines(), lanPascal, {type.GetHeaderEndLine(), type.HeaderEndPos}, NoCode);
    while (reader.Next() != tkEnd && reader.End() <= behind)
        if (reader.IsWord(L"end")) word = reader.Start();
    return word;
}

void TOrvelEditor::CloseLastField(const TCodeItem& type) {
    for (auto& child : type.Children)
        if (LacksSemicolon(*child, Lines())) {
            const int line = child->GetEndLine();
            ReplaceLine(line, GetSourceLine(line).insert(size_t(child->EndPos), L";"));
            child->SetEndAt(line, child->EndPos + 1);
        }
}

void TOrvelEditor::EnsureClassBlock(TClassItem& type) {
    const bool isEndless = type.EndPos > int(GetSourceLine(type.GetEndLine()).size());
    if (type.Stub() || type.LineNr < 0 || type.BadFormat || isEndless) RaiseBadFormat(&type);
    UpdateItemIndention(type);
    if (!type.Normalized) return AddClassEnd(type);
    CloseLastField(type);
    if (const auto end = ClosingWord(type); !StartsItsLine(end)) SplitLine(end, type.Indention);
    SplitBehind(BodyStart(type), type.Indention + Options.BlockIndention);
}

void TOrvelEditor::GiveSectionsOwnLines(TClassItem& type) {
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

int TOrvelEditor::GetMemberIndention(const TClassItem& type, TCodeItems like) const {
    for (auto kinds : {like, TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}}) {
        auto* member = FindFirstChild(type, kinds, Language().GetVisibilities());
        if (member && StartsItsLine({member->LineNr, member->ItemStartPos - 1})) return EntityIndent(*member);
    }
    return EntityIndent(type) + Options.BlockIndention;
}

// Implementations

// Where a class is compiled only sometimes, its methods are, too: -1 when there's no such place beside this one.
static int LineInBranchOf(const TClassItem& type, const TCodeItem& method, bool below,
                          const TConditionals& conditionals) {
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
        auto* body = dynamic_cast<const TMethodImplItem*>(&item);
        return body && type && SameText(body->RefBaseClass, type->GetFullArityName());
    };
    auto inOrder = [&](auto& item) { return CompareMethodOrder(method, static_cast<const TMethodItem&>(item)); };
    auto place = FindNeighbour(items, isOfClass, inOrder, mode != imSorted);
    if (info && mode >= imAfter && info->CurrentMethod && isOfClass(*info->CurrentMethod))
        place = {info->CurrentMethod, mode == imAfter};
    if (!place.Item && !items.empty()) place = {items.back(), true};

    if (place.Item) GiveOwnLines(*place.Item);
    int line = ImplementationStart();
    if (place.Item) line = place.IsBefore ? LineBelow(*place.Item) : LineAbove(*place.Item);
    if (!type || !dynamic_cast<const TProcItem*>(place.Item)) line = BelowDeclarations(line);
    if (place.Item && isOfClass(*place.Item)) {
        const int beside = LineInBranchOf(*type, *place.Item, place.IsBefore, Conditionals());
        if (beside >= 0) line = beside;
    }
    return std::min(std::max({line, GetResourceLine() + 1, module.ImplLineNr + 1}), FinalEndLine());
}

// Types

static const TCodeItem* FirstDescendant(const TModuleItem& module, const TCodeItem& type) {
    const TCodeItem* first = nullptr;
    for (auto& child : module.Children) {
        auto* other = dynamic_cast<const TClassItem*>(child.get());
        const bool descends = other && (other->HasAncestor(type.Name) || other->ImplementsInterface(type.Name));
        if (descends && other->LineNr >= 0 && (!first || other->LineNr < first->LineNr)) first = other;
    }
    return first;
}

int TOrvelEditor::GetTypeInsertLine(const TCodeItem& type, const TLines& text) const {
    auto& module = GetModule();
    if (auto* descendant = FirstDescendant(module, type)) return LineAbove(*descendant);
    const auto side = SideOf(type);
    const TCodeItem* above = FindLastChild(module, type.Kind, side);
    if (!above) above = FindLastChild(module, ClassKinds, side);
    const TCodeItem* below = above ? nullptr : FirstRoutineFor(type);
    if (!above && !below) above = FindLastChild(module, DelegateKinds + ckUses, side);

    int line = ImplementationStart();
    if (above)
        line = DelegateKinds.Has(above->Kind) || above->Kind == ckUses ? BelowPlainTypes(LineBelow(*above))
                                                                       : LineBelow(*above);
    else if (below)
        line = LineAbove(*below);
    else if (type.IsPublic() && module.ModuleType == mtUnit && module.ImplLineNr >= 0)
        line = module.ImplLineNr;
    if (!type.IsPublic()) line = std::max(line, GetResourceLine() + 1);
    return LineBelowNeeded(*this, std::min(line, FinalEndLine()), above != nullptr, type, text);
}

void TOrvelEditor::PlaceInterfaceAbove(TClassItem& type, const std::wstring& name) {
    auto* interface = FindNamedType(GetModule(), name, ckInterface);
    if (!interface || interface->LineNr < type.LineNr || interface->Parent != type.Parent) return;
    const int first = type.GetFirstLine(), end = interface->GetFirstLine();
    const auto used = UsedIdentifiers(JoinLines(CopyLines(end, interface->GetEndLine() + 1)), lanPascal),
               above = NamesDeclaredIn(Lines(), 0, first), between = NamesDeclaredIn(Lines(), first, end);
    const auto needed = std::ranges::find_if(between,
                                             [&](auto& each) { return IsUsed(used, each) && !IsUsed(above, each); });
    if (needed == between.end() && interface->Visibility == type.Visibility)
        return MoveEntities(*this, {interface}, &type);
    const auto reason = needed == between.end() ? std::wstring() : Format(L", as it needs %s", *needed);
    LWQMsgSrv().AddMessageEx(GetModule().FileName, Format(L"%s stays below %s%s, but has to stand above it",
                                                          interface->Name, type.Name, reason));
}

// Above the first type that stands in one section with this one
int TOrvelEditor::GetTypeSectionLine(const TClassItem& type) const {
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
    for (auto kinds : {ClassKinds, others})
        for (TVisibilities visibilities : {TVisibilities(scPublic), Language().GetVisibilities()})
            if (auto* first = FindFirstChild(module, kinds, visibilities))
                return first->Kind == ckUses ? LineBelow(*first) : LineAbove(*first);
    return -1;
}
