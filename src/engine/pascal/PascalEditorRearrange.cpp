#include "engine/editor/EntityCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/pascal/PascalEditor.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/PascalCodeItemSort.h"
#include "sourcemodel/tokens/CodeText.h"

// The members of a class or the routines of a module in another order.

static void CheckMembersCanMove(const TClassItem& item) {
    if (item.HasVariantPart()) throw EZERavuvException(L"Variant Records cannot be rearranged");
    if (ContainsTypeDeclarations(item))
        throw EZERavuvException(L"Cannot sort/rearrange class containing nested types.");
}

static void CollectMembers(const TClassItem& item, TItemList& members, TItemList& implementations) {
    std::vector<TProcItem*> bodies;
    item.CollectMethodImpls(bodies);
    implementations.assign(bodies.begin(), bodies.end());
    for (auto& child : item.Children)
        if (TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}.Has(child->Kind))
            members.push_back(child.get());
}

static void CollectRoutines(const TModuleItem& module, TItemList& members, TItemList& implementations) {
    for (auto* routine : TPascalModuleEditor::CollectUnitRoutines(module))
        if (!static_cast<TProcItem*>(routine)->HasDirective(pdForward))
            (routine->IsPublic() ? members : implementations).push_back(routine);
}

void TPascalModuleEditor::RearrangeMembers(TCodeItem* container, const TOrderCallback& order) {
    if (!container) return;
    auto* type = dynamic_cast<TClassItem*>(container);
    if (container->Kind != ckModule && (!type || type->Stub())) return;
    if (type) CheckMembersCanMove(*type);

    TEditBracket edit(*this);
    TItemList members, implementations;
    if (type)
        CollectMembers(*type, members, implementations);
    else
        CollectRoutines(GetModule(), members, implementations);
    if (members.empty() && implementations.empty()) throw ENothingToArrange(L"Nothing to rearrange");
    SortByPosition(implementations);
    TSet<TRearrangePart> parts;
    if (!order(*container, members, implementations, parts)) return;
    if (!(parts * TSet<TRearrangePart>{rpMembers, rpImplementations}) || (members.empty() && implementations.empty()))
        return;

    const bool rewrite = parts.Has(rpRewrite);
    if (rewrite && type && type->HasRegionOrDirectiveWarning())
        AskToGoOn(Format(L"Class %s contains compiler directives.\r\nSorting will erase these. Continue anyway?",
                         type->Name));
    KeepCursorEntity(*this);
    GetModule().LinkItemsAndRegions();
    if (parts.Has(rpImplementations)) RearrangeRuns(implementations, false);
    if (parts.Has(rpMembers) && type)
        RewriteClassBody(*type, members, rewrite);
    else if (parts.Has(rpMembers))
        RearrangeRuns(members, rewrite);
    EditResult.MarkDeletion();
}

void TPascalModuleEditor::RewriteClassBody(TClassItem& item, const TItemList& members, bool rewrite) {
    UpdateItemIndention(item);
    const auto body = CodeWizards().SortClass(*this, item, members, rewrite);
    if (body.empty() && !members.empty()) NotImplemented();   // nobody is there to write them
    const int first = BodyStart(item).Line + 1;
    if (body == CopyLines(first, item.GetEndLine())) return;   // the model still fits
    for (auto& child : item.Children)
        child->LineNr = child->PrologLine = -1;
    ReplaceLines(first, item.GetEndLine() - first, body);
}

// Forward declarations stay ahead of the bodies.
static void AddForwards(TItemList& routines, int firstLine) {
    TItemList forwards;
    for (auto* item : routines) {
        auto* declaration = static_cast<TProcItem*>(item)->DeclRef;
        if (declaration && declaration->HasDirective(pdForward) && declaration->LineNr >= firstLine)
            AddOnce(forwards, declaration);
    }
    routines.insert(routines.begin(), forwards.begin(), forwards.end());
}

void TPascalModuleEditor::RearrangeRuns(const TItemList& routines, bool rewrite) {
    for (auto* routine : routines)
        GiveOwnLines(*routine);
    for (auto& run : TRoutineRuns(GetModule()).Of(routines))
        RearrangeRoutines(run, rewrite);
}

static bool StandInThisOrder(const TModuleItem& module, const TItemList& routines) {
    auto position = [](const TCodeItem* item) { return item->LineNr; };
    if (!std::ranges::is_sorted(routines, {}, position)) return false;
    return std::ranges::none_of(module.Children, [&](auto& child) {
        return child->LineNr > routines.front()->LineNr && child->LineNr < routines.back()->LineNr &&
               !Contains(routines, child.get());
    });
}

// Only the layout changes: what the model doesn't know of a declaration stays.
void TPascalModuleEditor::Reformat(TPiece& piece, TCodeItem& item) {
    UpdateItemIndention(item);
    const auto prolog = PrologLines(item, Lines());
    auto lines = GetDeclarationLines(item);
    lines.insert(lines.begin(), prolog.begin(), prolog.end());
    if (SameCode(JoinStrings(lines, L"\r\n"), JoinStrings(piece.Lines, L"\r\n"), lanPascal)) piece.Lines = lines;
}

// Routines in a region or a conditional of the source stay there.
void TPascalModuleEditor::RearrangeRoutines(TItemList routines, bool rewrite) {
    std::erase_if(routines, [&](auto* item) {
        const int first = item->GetFirstLine();
        return GetModule().IsInRegion(*item) || Conditionals().CutBy(first, item->GetEndLine() + 1) ||
               LineOutside(first, drUp, GetModule(), Conditionals()) != first;
    });
    if (routines.empty() || (!rewrite && StandInThisOrder(GetModule(), routines))) return;
    auto firstLine = [](auto* a, auto* b) { return a->GetFirstLine() < b->GetFirstLine(); };
    const int line = (*std::min_element(routines.begin(), routines.end(), firstLine))->GetFirstLine();
    AddForwards(routines, line);
    std::vector<TPiece> pieces;
    for (auto* item : routines) {
        pieces.push_back(PieceOf(*item, Lines(), Conditionals()));
        if (rewrite) Reformat(pieces.back(), *item);
    }
    for (auto& piece : pieces)
        piece.Selected = -1;
    DeleteEntityList(routines);
    InsertPieces(line, pieces);
}

bool ImplementationsInDeclarationOrder(TCodeItem&, TItemList&, TItemList& implementations,
                                       TSet<TRearrangePart>& parts) {
    parts = rpImplementations;
    std::erase_if(implementations, [](auto* item) {
        auto* routine = dynamic_cast<TProcItem*>(item);
        return !routine || !routine->DeclRef;
    });
    auto place = [](auto* item) { return static_cast<TProcItem*>(item)->DeclRef->LineNr; };
    std::stable_sort(implementations.begin(), implementations.end(), [&](auto* a, auto* b) {
        return place(a) != place(b) ? place(a) < place(b) : CompareItemNames(*a, *b) < 0;
    });
    return true;
}
