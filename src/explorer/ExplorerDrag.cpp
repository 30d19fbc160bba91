#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/ExplorerForm.h"
#include "session/FrontEditors.h"
#include "shared/EditorFactory.h"

// What is dragged in the explorer changes the source: types to other places, interfaces to classes that support them,
// classes to their ancestors, members to other types or places.

using namespace front_editors;

const TContentsNode* TLWExplorerForm::NodeAt(int row) const {
    return row < 0 ? nullptr : &Nodes[size_t(Contents.NodeAt(row).Item)];
}

static const TClassifierKind& ClassifierOf(const TContentsNode& node) {
    const auto kind = node.Kind == nkItem ? node.Item->Kind : ClassKindToItemKind(node.ReferredKind);
    return FrontModule().GetLanguage().ClassifierOfItemKind(kind);
}

static bool IsInterfaceName(const TContentsNode& node) {
    return node.Kind == nkInterface || (node.Kind == nkAncestor && node.ReferredKind == clInterface);
}

static void MoveDragged(const TItemList& items, TCodeItem* target) {
    TEditBracket edit(Editor());
    MoveEntities(Editor(), items, target);
    FollowEntities();
}

// Whether it is the type or descends from it. Each part of a partial type has a row of its own.
static bool IsOrDescendsFrom(const TCodeItem& item, const TCodeItem& type) {
    std::vector<std::wstring> names{type.GetFullName()};
    std::vector<TCodeItem*> others;
    type.GetModule()->CollectTypes(others, type.Kind);
    for (size_t i = 0; i < names.size(); i++) {
        if (item.GetFullName() == names[i]) return true;
        const auto name = names[i].substr(names[i].rfind(L'.') + 1);
        for (auto* other : others)
            if (static_cast<TClassItem*>(other)->HasAncestor(name) &&
                std::ranges::find(names, other->GetFullName()) == names.end())
                names.push_back(other->GetFullName());
    }
    return false;
}

// Types dragged onto others, or onto the name of an ancestor
TLWExplorerForm::TDropAction TLWExplorerForm::DropOfType(const TContentsNode& dragged, int row) const {
    const auto* target = NodeAt(row);
    if (!target || target == &dragged || !FrontModule().HasCurrentModule()) return daNone;
    const bool ontoType = target->Kind == nkItem && NameScopeKinds.Has(target->Item->Kind) && target->Item->LineNr >= 0;
    const bool ontoAncestor = target->Kind == nkAncestor;
    const bool isType = dragged.Kind == nkItem && NameScopeKinds.Has(dragged.Item->Kind);
    if ((!ontoType && !ontoAncestor) || (!isType && !IsInterfaceName(dragged))) return daNone;

    const auto& node = Contents.NodeAt(row);
    const bool ontoItself = node.IsInside(**Contents.Selected);
    const auto mode = *MainOptions().ContentsDisplayMode;
    if (mode == dmCode) return isType && ontoType && !ontoItself ? daMove : daNone;

    const auto &source = ClassifierOf(dragged), &other = ClassifierOf(*target);
    const bool isParent = Contents.Selected->Parent == &node;
    if (mode == dmHierarchy && isType && !ontoItself && !isParent && source.ClassKind == other.ClassKind &&
        source.SupportsInheritance && !(ontoType && IsOrDescendsFrom(*target->Item, *dragged.Item)))
        return daDescend;
    return ontoType && source.IsInterfaceKind() && other.SupportsInterfaces ? daImplement : daNone;
}

void TLWExplorerForm::DragOverContents(TDrag& drag) const {
    if (&drag.From == &Members) {
        const auto* target = NodeAt(drag.Row);
        drag.May = target && target->Kind == nkItem && ContainerKinds.Has(target->Item->Kind) && Chosen() &&
                   FrontModule().HasCurrentModule();
        const bool moves = MovesDragged() && target != Chosen();
        drag.Cursor = moves ? TMouseCursor::Drop : TMouseCursor::DropCopy;
        return;
    }
    const auto action = Chosen() ? DropOfType(*Chosen(), drag.Row) : daNone;
    drag.May = action != daNone;
    if (action == daMove) drag.Cursor = TMouseCursor::SizeDown;
    if (action == daImplement) drag.Cursor = TMouseCursor::AddInterface;
}

bool TLWExplorerForm::MovesDragged() { return (Desktop->Held() & (kShift | kCtrl)) == kShift; }

void TLWExplorerForm::DropOnContents(TDrag& drag) {
    CountUse(L"Drag Drop Classes");
    const auto target = *NodeAt(drag.Row);
    if (&drag.From == &Members) return DropMembers(*target.Item);

    const auto dragged = *Chosen();
    const std::wstring name = Contents.Selected->Text, ancestor = Contents.NodeAt(drag.Row).Text;
    auto* type = dynamic_cast<TClassItem*>(dragged.Item);
    switch (DropOfType(dragged, drag.Row)) {
    case daMove: return MoveDragged({dragged.Item}, target.Item);
    case daDescend:
        if (type) Types().ChangeAncestor(*type, target.Kind == nkItem ? target.Item->Name : ancestor);
        return;
    case daImplement: {
        CountUse(L"Interface Wizard");
        auto& implementer = static_cast<TClassItem&>(*target.Item);
        if (dragged.Kind == nkItem) return InsertItems(Editor(), implementer, *dragged.Item);
        return InsertInterfaceMembers(Editor(), implementer, name);
    }
    case daNone: return;
    }
}

// Members dragged onto a type. With Shift they move; with Alt in Pascal they become prototypes there.
void TLWExplorerForm::DropMembers(TCodeItem& target) {
    const auto group = Selection().OneType();
    if (!group.Container || group.Members.empty()) return;
    const bool asPrototypes = Desktop->Held() & kAlt && !MovesDragged() && !target.IsCSharp();
    TPastePrototypeSettings settings(lanPascal);
    if (asPrototypes && !EditorFactory().Edit(settings)) return;
    TEditBracket edit(Editor());
    if (asPrototypes)
        DropEntities(Editor(), *group.Container, target, group.Members, false, 0, settings);
    else
        DropEntities(Editor(), *group.Container, target, group.Members, MovesDragged());
    FollowEntities();
}

// Members dragged among themselves, in one of the rearrange modes

void TLWExplorerForm::DragOverMembers(TDrag& drag) const {
    drag.May = &drag.From == &Members && Members.Mode != rmOff && drag.Row >= 0 && Members.Focused() &&
               FrontModule().HasCurrentModule();
    drag.Cursor = TMouseCursor::Drop;
}

void TLWExplorerForm::DropOnMembers(TDrag& drag) {
    CountUse(L"Drag Drop Members");
    auto moved = [this](TCodeItem* item) {
        auto* routine = dynamic_cast<TProcItem*>(item);
        return routine && Mode == rmImplementations ? &routine->ImplOrSelf() : item;
    };
    auto* target = moved(Members.Cache().Rows[size_t(drag.Row)].Item);
    TItemList members;
    for (auto* item : Members.SelectedItems())
        if (moved(item) != target) members.push_back(moved(item));
    if (!members.empty()) MoveDragged(members, target);
}
