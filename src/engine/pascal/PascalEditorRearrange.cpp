#include "engine/editor/EntityCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/pascal/PascalEditor.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/CodeItemSort.h"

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

    KeepCursorEntity(*this);
    GetModule().LinkItemsAndRegions();
    const bool rewrite = parts.Has(rpRewrite);
    if (parts.Has(rpImplementations)) RearrangeRoutines(implementations, false);
    if (parts.Has(rpMembers) && type)
        RewriteClassBody(*type, members, rewrite);
    else if (parts.Has(rpMembers))
        RearrangeRoutines(members, rewrite);
    EditResult.MarkDeletion();
}

void TPascalModuleEditor::RewriteClassBody(TClassItem& item, const TItemList& members, bool rewrite) {
    UpdateItemIndention(item);
    const auto body = CodeWizards().SortClass(*this, item, members, rewrite);
    if (body.empty() && !members.empty()) NotImplemented();   // nobody is there to write them
    // It stands elsewhere now
    for (auto& child : item.Children)
        child->LineNr = child->PrologLine = -1;
    const int first = item.GetHeaderEndLine() + 1;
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

// Routines in a region or a conditional of the source stay there.
void TPascalModuleEditor::RearrangeRoutines(TItemList routines, bool rewrite) {
    std::erase_if(routines, [&](auto* item) {
        const int first = item->GetFirstLine();
        return GetModule().IsInRegion(*item) || Conditionals().CutBy(first, item->GetEndLine() + 1) ||
               LineOutside(first, drUp, GetModule(), Conditionals()) != first;
    });
    if (routines.empty()) return;
    auto firstLine = [](auto* a, auto* b) { return a->GetFirstLine() < b->GetFirstLine(); };
    const int line = (*std::min_element(routines.begin(), routines.end(), firstLine))->GetFirstLine();
    AddForwards(routines, line);
    std::vector<TPiece> pieces;
    for (auto* item : routines) {
        pieces.push_back(PieceOf(*item, Lines(), Conditionals()));
        if (!rewrite) continue;
        UpdateItemIndention(*item);
        auto lines = PrologLines(*item, Lines()), declaration = GetDeclarationLines(*item);
        lines.insert(lines.end(), declaration.begin(), declaration.end());
        pieces.back().Lines = lines;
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
