#include "engine/pascal/code/Navigator.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/text/CodeReader.h"

void TPascalModuleEditor::NavigateEntity(bool down) { TPascalNavigator(*this).Navigate(down); }

// The item that follows another one in the source, and the first one after the last. Null: there is no cycle.
static TCodeItem* NextInCycle(TItemList items, const TCodeItem& current) {
    std::erase_if(items, [](auto* item) { return !item || item->LineNr < 0; });
    RemoveRepeatedItems(items);
    SortByPosition(items);
    auto at = std::find(items.begin(), items.end(), &current);
    if (at == items.end() || items.size() < 2) return nullptr;
    ++at;
    return at == items.end() ? items.front() : *at;
}

void TPascalNavigator::Navigate(bool down) {
    auto caret = Editor.EditorInterface->GetCursorPos();
    if (!caret || !Editor.Synchronizer().EnsureModuleCurrent()) return;
    Caret = *caret;
    auto* item = FindChildItemAt(Editor.GetModule(), Caret.Line, Caret.Column);
    if (!item) return;
    Editor.EditResult.Clear();   // the explorer has nothing to select
    auto* method = dynamic_cast<TMethodItem*>(item);
    auto* property = dynamic_cast<TPropertyItem*>(item);
    const bool isImplementation = item->Kind == ckMethodImpl;

    if (item->Kind == ckModuleSection)
        GotoSection(*item, down);
    else if (item->Kind == ckUses) {
        if (auto* other = Pascal().FindUsesClause(!item->IsPublic()); other && other != item) GotoItem(*other);
    } else if (property)
        GotoAccessor(*property, *property, down);
    // Towards the other half it goes there; away from it, it stays among its like.
    else if (method && down == isImplementation) {
        if (isImplementation && !method->DeclRef) return;
        if (!GotoRelated(*method)) GotoOtherHalf(*item);
    } else
        GotoOtherHalf(*item);
}

void TPascalNavigator::GotoSection(TCodeItem& section, bool down) {
    TItemList sections;
    for (auto& child : Editor.GetModule().Children)
        if (child->Kind == ckModuleSection) sections.push_back(child.get());
    SortByPosition(sections);
    const size_t count = sections.size(),
                 index = size_t(std::find(sections.begin(), sections.end(), &section) - sections.begin());
    GotoItem(*sections[(index + (down ? 1 : count - 1)) % count]);
}

// Constructors and destructors, then the property that a method belongs to, then its overloads.
bool TPascalNavigator::GotoRelated(TMethodItem& method) {
    const bool implementations = method.Kind == ckMethodImpl;
    auto& declaration = static_cast<TMethodItem&>(method.DeclOrSelf());
    auto* owner = declaration.GetOwnerClass();
    if (!owner) return false;
    const auto createHandler = Editor.Designer->GetCreateHandlerName(),
               destroyHandler = Editor.Designer->GetDestroyHandlerName();
    TItemList makers, overloads;
    for (auto& child : owner->Children) {
        auto* other = dynamic_cast<TMethodItem*>(child.get());
        if (!other) continue;
        auto* half = implementations ? other->ImplRef : other;
        const bool isHandler = !other->Name.empty() &&
                               (other->SameName(createHandler) || other->SameName(destroyHandler));
        if (other->MethodKind == mkConstructor || other->MethodKind == mkDestructor || isHandler)
            makers.push_back(half);
        if (other->SameName(declaration.Name)) overloads.push_back(half);
    }
    auto go = [&](const TCodeItem* next) {
        if (!next) return false;
        auto& routine = static_cast<const TProcItem&>(*next);
        if (method.ImplRef)
            GotoBody(routine);
        else
            GotoName(routine);
        return true;
    };
    if (go(NextInCycle(makers, method))) return true;
    owner->EnsurePropertyLinks();
    if (declaration.PropRef && GotoAccessor(*declaration.PropRef, method, implementations)) return true;
    return go(NextInCycle(overloads, method));
}

bool TPascalNavigator::GotoAccessor(TPropertyItem& property, TCodeItem& current, bool implementations) {
    if (auto* owner = property.GetOwnerClass()) owner->EnsurePropertyLinks();
    auto* links = dynamic_cast<TPropertyLinks*>(&property.GetLinks());
    if (!links) return false;
    TItemList items{&property};
    for (auto* method : {links->Read.Method, links->Write.Method})
        if (method) items.push_back(implementations ? method->ImplRef : method);
    auto* next = NextInCycle(items, current);
    auto* method = dynamic_cast<TProcItem*>(next);
    if (!next) return false;
    if (!method)
        GotoItem(*next);
    else if (implementations)
        GotoBody(*method);
    else
        GotoName(*method);
    return true;
}

void TPascalNavigator::GotoOtherHalf(TCodeItem& item) {
    auto* routine = dynamic_cast<TProcItem*>(&item);
    if (!routine) return;
    if (routine->DeclRef) return GotoName(*routine->DeclRef);
    if (routine->ImplRef) return GotoBody(*routine->ImplRef);
    const int begin = routine->GetBeginLine();
    const bool hasBody = begin < routine->GetEndLine() || routine->GetHeaderEndLine() < begin;
    if (!hasBody) return;
    if (Caret.Line < begin)
        GotoBody(*routine);
    else
        GotoName(*routine);
}

void TPascalNavigator::GotoItem(const TCodeItem& item) { Goto(item, {item.LineNr, 0}); }

void TPascalNavigator::GotoName(const TProcItem& routine) {
    const auto source = SplitLines(Editor.EditorInterface->GetCodeLines(routine.LineNr, routine.GetHeaderEndLine()));
    TCodeReader reader(source, lanPascal, {0, std::max(routine.ItemStartPos - 1, 0)}, {tkComment, tkDirective});
    reader.Next();
    if (reader.IsWord(L"class")) reader.Next();
    const bool hasName = reader.Next() == tkWord;   // behind "procedure"
    Goto(routine,
         hasName ? TTextPos{routine.LineNr + reader.Start().Line, reader.Start().Column} : TTextPos{routine.LineNr, 0});
}

void TPascalNavigator::GotoBody(const TProcItem& routine) {
    const int first = std::min(routine.GetBeginLine() + 1, routine.GetEndLine() - 1);
    Goto(routine, {std::max(routine.LineNr, first), 0});
}
