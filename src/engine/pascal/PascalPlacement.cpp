#include "engine/editor/EntityLines.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/text/CodeReader.h"

// Where new declarations and routines go.

static bool IsSectionWord(const TCodeReader& reader) {
    static constexpr std::wstring_view words[] = {L"type", L"const", L"var", L"threadvar", L"resourcestring"};
    return std::any_of(std::begin(words), std::end(words), [&](auto word) { return reader.IsWord(word); });
}

int TPascalModuleEditor::LineAbove(const TCodeItem& item) const {
    bool startsLine = IsBlank(GetSourceLine(item.LineNr).substr(0, size_t(std::max(item.ItemStartPos - 1, 0))));
    return startsLine ? LineOutside(item.GetFirstLine(), drUp, *item.Parent, Conditionals()) : LineBelow(item);
}

// Types without an item of their own (aliases, sets, enumerations) may follow one that has. What is no type would end their
// section too early.
int TPascalModuleEditor::LineBelow(const TCodeItem& item) const {
    TTextPos end{item.GetEndLine(), item.EndPos};
    TCodeReader reader(Lines(), lanPascal, {LineBelowComments(Lines(), lanPascal, end), 0}, {tkComment, tkDirective});
    const auto beginsItem = [&] {
        return std::ranges::any_of(item.Parent->Children,
                                   [&](auto& each) { return each->LineNr == reader.Start().Line; });
    };
    while (TypeKinds.Has(item.Kind) && reader.Next() == tkWord && !Language().IsReservedWord(reader.Token())) {
        if (beginsItem()) break;
        reader.Next();
        if (!reader.Is(L"=") && !reader.Is(L"<")) break;
        for (int depth = 0; reader.Next() != tkEnd && (depth > 0 || !reader.Is(L";"));) {
            if (reader.Is(L"(") || reader.IsWord(L"record")) depth++;
            if (reader.Is(L")") || reader.IsWord(L"end")) depth--;
        }
        end = reader.End();
    }
    return LineOutside(LineBelowComments(Lines(), lanPascal, end), drDown, *item.Parent, Conditionals());
}

int TPascalModuleEditor::BelowPlainTypes(int line) const {
    TCodeReader reader(Lines(), lanPascal, {line, 0}, {tkComment, tkDirective});
    bool inTypes = IsInTypeSection(line), isOpen = false;   // a declaration
    std::optional<TTextPos> end;                            // of the last type
    for (int depth = 0; reader.Next() != tkEnd;) {
        if (!isOpen && IsSectionWord(reader))
            inTypes = reader.IsWord(L"type");
        else if (!isOpen && Language().IsReservedWord(reader.Token()))
            break;
        if (reader.Is(L"=") || reader.Is(L":")) isOpen = true;
        if (reader.Is(L"(") || reader.IsWord(L"record")) depth++;
        if (reader.Is(L")") || reader.IsWord(L"end")) depth--;
        if (!reader.Is(L";") || depth > 0) continue;
        isOpen = false;
        if (inTypes) end = reader.End();
    }
    if (!end) return line;
    return LineOutside(LineBelowComments(Lines(), lanPascal, *end), drDown, GetModule(), Conditionals());
}

// By the words between the line and what stands before it.
bool TPascalModuleEditor::IsInTypeSection(int line) const {
    const TCodeItem* last = nullptr;
    for (auto& child : GetModule().Children)
        if (child->LineNr >= 0 && child->GetEndLine() < line && (!last || child->GetEndLine() >= last->GetEndLine()))
            last = child.get();
    bool isOpen = last && TypeKinds.Has(last->Kind), isValue = false;   // what follows "=" begins no section
    int opener = last ? last->LineNr : -1;
    TCodeReader reader(Lines(), lanPascal, last ? TTextPos{last->GetEndLine(), last->EndPos} : TTextPos{},
                       {tkComment, tkDirective});
    while (reader.Next() != tkEnd && reader.Start().Line < line) {
        const bool ends = reader.IsWord(L"uses") || reader.IsWord(L"interface") || reader.IsWord(L"implementation");
        if (!isValue && (ends || IsSectionWord(reader))) {
            isOpen = reader.IsWord(L"type");
            opener = reader.Start().Line;
        }
        isValue = reader.Is(L"=");
    }
    if (!isOpen || opener < 0) return isOpen;
    const auto around = Conditionals().BranchesAt(line), own = Conditionals().BranchesAt(opener);
    return std::all_of(own.begin(), own.end(), [&](auto& branch) {   // or else its "type" may have stood there, too
        return std::find(around.begin(), around.end(), branch) != around.end();
    });
}

// A section that has lost its last declaration doesn't compile.
void TPascalModuleEditor::EntitiesDeleted(int line) {
    TCodeReader reader(Lines(), lanPascal, {}, {tkComment, tkDirective});
    TTextRange section;   // its word, when that is the last one before the line
    bool afterClass = false, afterEqual = false;
    bool inHeading = false;   // of a type: that "class" is none of "class var"
    while (reader.Next() != tkEnd && reader.Start().Line < line) {
        const bool isSection = !afterEqual && IsSectionWord(reader), isClass = reader.IsWord(L"class");
        section = {isSection && afterClass ? section.Start : reader.Start(), reader.End()};
        afterClass = isClass && !inHeading;
        if (!isSection && !afterClass) section = {};
        afterEqual = reader.Is(L"=");
        const bool isKind = isClass || reader.IsWord(L"record") || reader.IsWord(L"object");
        inHeading = afterEqual || (inHeading && !isKind && reader->TokenKind == tkWord);
    }
    if (section.IsEmpty() || afterClass) return;
    const bool isName = reader->TokenKind == tkWord;
    reader.Next();
    if (isName && reader->IsAny(L"=:,<")) return;
    auto* item = FindChildItemAtLine(GetModule(), section.Start.Line);
    if (item && item->Kind == ckCodeSection) LeaveSource(*item);
    DeleteTextRange(section);
    DeleteEmptyConditional(section.Start.Line);
}

void TPascalModuleEditor::DeleteEmptyConditional(int line) {
    const auto around = Conditionals().BranchesAt(line);
    if (around.empty()) return;
    const auto directives = around.back().Of->Directives;
    const int first = directives.front(), end = directives.back() + 1;
    auto isDirective = [&](int each) { return std::ranges::find(directives, each) != directives.end(); };
    for (int i = first; i < end; i++)
        if (!IsBlankLine(i) && (!isDirective(i) || Conditionals().HasCode(i, i + 1))) return;
    DeleteSourceLines(first, end - first + IsBlankLine(end));
}

TTextPos TPascalModuleEditor::BodyStart(const TClassItem& type) const {
    const TTextPos heading{type.GetHeaderEndLine(), type.HeaderEndPos};
    if (!type.IsInterface() || type.TypeText.empty()) return heading;
    TCodeReader reader(Lines(), lanPascal, heading, {tkComment, tkDirective});
    reader.Next();
    if (!reader.Is(L"[")) return heading;
    while (!reader.Is(L"]"))
        if (reader.Next() == tkEnd) return heading;
    return reader.End();
}

// The line of the "end." behind which nothing may stand.
int TPascalModuleEditor::FinalEndLine() const {
    int line = GetModule().GetEndLine();
    TCodeReader reader(Lines(), lanPascal, {line, 0}, {tkComment, tkDirective});
    reader.Next();
    return reader.IsWord(L"end") && reader.Start().Line == line ? line : LineCount();
}

int TPascalModuleEditor::ImplementationStart() const {
    auto& module = GetModule();
    if (module.ModuleType == mtUnknown) return 0;
    if (module.ModuleType != mtUnit) return module.GetHeaderEndLine() + 1;
    return module.ImplLineNr < 0 ? FinalEndLine() : module.ImplLineNr + 1;
}

TVisibilities TPascalModuleEditor::SideOf(const TCodeItem& item) {
    if (!item.IsPublic()) return scStrictPrivate;
    return {scDefault, scPrivate, scStrictProtected, scProtected, scPublic, scPublished};
}

// Where all classes are hidden, a new one joins them, unless it says that it is public.
TCodeItem* TPascalModuleEditor::FirstRoutineFor(const TCodeItem& item) const {
    const bool inInterface = item.Visibility == scPublic && GetModule().ModuleType == mtUnit;
    return FindFirstChild(GetModule(), inInterface ? ckProcedure : TCodeItems{ckProcedure, ckMethodImpl}, SideOf(item));
}

int TPascalModuleEditor::FindRoutineInsertLine(const TCodeItem& item) const {
    auto& module = GetModule();
    const TVisibilities side = SideOf(item);
    auto* found = FindLastChild(module, item.Kind, side);
    if (!found) found = FindLastChild(module, DelegateKinds + ckUnhandledType, side);
    if (!found) found = FindLastChild(module, TypeKinds, side);
    if (!found) found = FirstRoutineFor(item);
    if (!found) found = FindFirstChild(module, ckUses, side);

    int line = ImplementationStart();
    if (found && (DelegateKinds + TCodeItems{ckUses, ckUnhandledType}).Has(found->Kind))
        line = LineOutside(LineBelowComments(Lines(), lanPascal, {found->GetEndLine(), found->EndPos}), drDown, module,
                           Conditionals());
    else if (found)
        line = LineAbove(*found);
    else if (item.IsPublic() && module.ModuleType == mtUnit && module.ImplLineNr >= 0)
        line = module.ImplLineNr;
    if (!item.IsPublic()) line = std::max(line, GetResourceLine() + 1);
    return std::clamp(line, 0, LineCount());
}

// The children of one side of the module, in their order, without the sections themselves.
static TItemList ChildrenOf(const TModuleItem& module, bool interfaceSide) {
    TItemList items;
    for (auto& child : module.Children)
        if (child->LineNr >= 0 && child->Kind != ckModuleSection &&
            (child->LineNr < module.ImplLineNr) == interfaceSide)
            items.push_back(child.get());
    SortByPosition(items);
    return items;
}

static TCodeItem* FirstOf(const TItemList& items, TCodeItems kinds) {
    auto found = std::find_if(items.begin(), items.end(), [=](auto* item) { return kinds.Has(item->Kind); });
    return found == items.end() ? nullptr : *found;
}

static TCodeItem* LastOf(const TItemList& items, TCodeItems kinds) {
    return FirstOf({items.rbegin(), items.rend()}, kinds);
}

// Behind the declarations, where no routine stands before it
static bool BeginsCode(const TCodeReader& reader) {
    return reader.IsWord(L"begin") || reader.IsWord(L"initialization") || reader.IsWord(L"finalization");
}

int TPascalModuleEditor::GetResourceLine() const {
    auto* routine = FirstOf(ChildrenOf(GetModule(), false), {ckProcedure, ckMethodImpl});
    const int end = routine ? routine->LineNr : FinalEndLine();
    int line = -1;
    for (TCodeReader reader(Lines(), lanPascal, {ImplementationStart(), 0}, {tkComment}); reader.Next() != tkEnd;) {
        if (BeginsCode(reader) || reader.Start().Line >= end) break;
        if (reader->TokenKind != tkDirective || !StartsText(L"{$R ", reader.Token())) continue;   // {$R-} is none
        const int below = LineOutside(reader.End().Line + 1, drDown, GetModule(), Conditionals());
        if (below <= end) line = below - 1;
    }
    return line;
}

int TPascalModuleEditor::FindDeclarationInsertLine(const TCodeItem& container, bool interfaceSide) const {
    auto& module = GetModule();
    if (module.ModuleType == mtUnknown) return 0;
    if (auto* routine = dynamic_cast<const TProcItem*>(&container)) return routine->GetHeaderEndLine() + 1;

    if (module.ModuleType == mtUnit && module.ImplLineNr < 0) return FinalEndLine();
    auto implementation = ChildrenOf(module, false);
    if (interfaceSide && module.ModuleType == mtUnit) {
        auto declared = ChildrenOf(module, true);
        return declared.empty() || implementation.empty() ? module.ImplLineNr : LineBelow(*declared.back());
    }
    int line = ImplementationStart();
    if (auto* routine = FirstOf(implementation, {ckProcedure, ckMethodImpl}))
        line = LineAbove(*routine);
    else if (auto* last = LastOf(implementation, TypeKinds + ckUses))
        line = LineBelow(*last);
    return std::min(std::max(line, GetResourceLine() + 1), LineCount());
}

int TPascalModuleEditor::BelowDeclarations(int line) const {
    int last = FinalEndLine();
    for (auto* item : ChildrenOf(GetModule(), false))
        if (item->LineNr >= line && TCodeItems{ckProcedure, ckMethodImpl}.Has(item->Kind))
            last = std::min(last, item->LineNr);
    std::optional<TTextPos> end;
    std::optional<int> attribute;   // the first one of what follows: [STAThread] begin
    bool isFirst = true;            // of a declaration
    for (TCodeReader reader(Lines(), lanPascal, {line, 0}, {tkComment, tkDirective}); reader.Next() != tkEnd;) {
        if (BeginsCode(reader) || reader.Start().Line >= last) break;
        if (reader.Is(L"[") && isFirst && !attribute) attribute = reader.Start().Line;
        if (reader.Is(L";") || reader.IsWord(L"assembly")) attribute.reset();
        isFirst = reader.Is(L";") || reader.Is(L"]");
        end = reader.End();
    }
    if (attribute) return LineOutside(Conditionals().CommentAbove(*attribute), drUp, GetModule(), Conditionals());
    return LineOutside(end ? LineBelowComments(Lines(), lanPascal, *end) : line, drDown, GetModule(), Conditionals());
}

int TPascalModuleEditor::FindImplementationInsertLine(const TCodeItem& container) {
    if (auto* routine = dynamic_cast<const TProcItem*>(&container)) return routine->GetBeginLine();
    auto& module = GetModule();
    if (module.ModuleType == mtUnit && module.ImplLineNr < 0) return FinalEndLine();
    auto items = ChildrenOf(module, false);
    if (auto* routine = LastOf(items, ckProcedure)) {
        GiveOwnLines(*routine);
        return std::min(LineBelow(*routine), LineCount());
    }
    int line = ImplementationStart();
    for (auto* item : items) {
        if (item->Kind == ckMethodImpl) break;
        line = LineBelow(*item);
    }
    return std::min(std::max(BelowDeclarations(line), GetResourceLine() + 1), LineCount());
}
