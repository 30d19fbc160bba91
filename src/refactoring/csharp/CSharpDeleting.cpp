#include "engine/editor/EntityCommands.h"
#include "engine/text/CodeReader.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "shared/MessageServer.h"

// Guards

void TCSharpModuleEditor::CheckCanDelete(const TCodeItem* item) const {
    TCustomCSModuleEditor::CheckCanDelete(item);
    if (item->Parent && item->Parent->Kind == ckEvent)
        throw EZERavuvException(L"Cannot delete event add or remove accessors");
    if (item->Parent && item->Parent->Kind == ckProperty && item->Parent->GetChildCount() == 1)
        throw EZERavuvException(Format(L"%s can't be deleted, as %s has no other accessor: delete %s itself",
                                       item->Name, item->Parent->Name, item->Parent->Name));
}

bool TCSharpModuleEditor::ConfirmDelete(TCodeItem& item) {
    CheckCanDelete(&item);
    auto* field = dynamic_cast<TFieldItem*>(&item);
    auto* method = dynamic_cast<TMethodItem*>(&item);
    const bool isDesigned = (item.Kind == ckClass && Designer->IsDesignClass(item.Name)) ||
                            (field && Designer->IsComponentField(*field)) ||
                            (method && Designer->IsEventHandler(*method));
    return isDesigned || TCustomCSModuleEditor::ConfirmDelete(item);   // those have questions of their own
}

static bool Covers(const TCodeItem& item, TTextPos pos) {
    const TTextPos first = item.HasProlog() ? TTextPos{item.PrologLine, 0}
                                            : TTextPos{item.LineNr, std::max(item.ItemStartPos - 1, 0)};
    return first <= pos && pos < TTextPos{item.GetEndLine(), item.EndPos};
}

// A state field can serve more than its property.
bool TCSharpModuleEditor::IsUsedOutside(const TCodeItem& member, const TItemList& leaving) const {
    if (!member.Parent->BlockPos) return false;
    const auto block = BlockRange(*member.Parent);
    TCodeReader reader(Lines(), lanCSharp, block.Start, {tkComment, tkDirective});
    while (reader.Next() != tkEnd && reader.Start() < block.End) {
        if (reader->TokenKind != tkWord || reader.Token() != member.Name) continue;
        auto leaves = [at = reader.Start()](auto* item) { return Covers(*item, at); };
        if (std::none_of(leaving.begin(), leaving.end(), leaves)) return true;
    }
    return false;
}

void TCSharpModuleEditor::AddMembersBehindProperties(TItemList& items) const {
    const auto chosen = items;
    AddAccessMembers(items, true);
    std::erase_if(items, [&](auto* item) { return !Contains(chosen, item) && IsUsedOutside(*item, items); });
}

void TCSharpModuleEditor::ExcludeOverlapping(TItemList& items) const {
    for (size_t count = 0; count != items.size();) {
        count = items.size();
        std::erase_if(items, [&](auto* item) {
            const auto neighbours = FindOverlappingEntities(*item);
            const bool fits = std::all_of(neighbours.begin(), neighbours.end(),
                                          [&](auto* neighbour) { return Contains(items, neighbour); });
            if (!fits) LWQMsgSrv().AddMessageFmt(L"Excluded overlapping entity %s from selection", item->Name);
            return !fits;
        });
    }
    if (items.empty()) throw EZERavuvException(L"Selection empty after excluding overlapping entities");
}

void TCSharpModuleEditor::ValidateDeleteMembers(TItemList& items) {
    if (items.empty()) return;
    AddMembersBehindProperties(items);
    TCustomCSModuleEditor::ValidateDeleteMembers(items);
    FilterDesignerItems(items, dgAskForWiredHandlers);
    ExcludeOverlapping(items);
}

// Deleting

void TCSharpModuleEditor::DeleteType(TClassItem& type) {
    if (Designer->IsDesignClass(type.Name))
        throw EZERavuvException(Format(L"Cannot delete designer class %s", type.Name));
    DeleteEntityLines(type);
    auto& module = GetModule();
    auto isThere = [](const TCodeItem* item) { return item && item->LineNr >= 0; };
    const TCodeItem* next = module.FindItemByName(type.Ancestor, type.Kind);
    if (!isThere(next))
        next = module.FindItemByArityName(Language().Validator().UnqualifiedArityName(type.Ancestor), type.Kind);
    for (auto* other : module.AllItems())   // without an ancestor the first type
        if (!isThere(next) && ClassKinds.Has(other->Kind)) next = other;
    if (isThere(next))
        EditResult.SetEntityLine(next->LineNr);
    else
        EditResult.SelectModule();
}

void TCSharpModuleEditor::DeleteField(TFieldItem& field) {
    if (!Designer->IsComponentField(field)) return DeleteEntity(*this, field);
    if (!Designer->GetCapabilities().Has(dcDeleteComponents)) throw EZERavuvException(L"Cannot delete components");
    if (MainOptions().DesignerRestrictions->Has(drDeleteComponent))
        throw EZERavuvException(L"Deleting Components is blocked\r\nCheck Editing options for designer restrictions.");
    EditResult.MarkDeletion();   // the designer takes its field away
}

void TCSharpModuleEditor::DeleteMethod(TMethodItem& method) {
    CheckNotDesigned(&method);
    if (Designer->IsEventHandler(method)) {
        AskToGoOn(Format(L"Warning: Deleting wired event handlers can cause designer problems.\r\n"
                         L"Delete event handler %s anyway?",
                         method.Name));
        AgreedHandlers.push_back(method.Name);
    }
    DeleteEntity(*this, method);
}

void TCSharpModuleEditor::DeleteItem(TCodeItem& item) {
    CheckCanDelete(&item);
    CheckOwnLines({&item});
    TEditBracket edit(*this);
    if (!ConfirmDelete(item)) return;
    if (auto* type = dynamic_cast<TClassItem*>(&item)) return DeleteType(*type);
    switch (item.Kind) {
    case ckField: return DeleteField(static_cast<TFieldItem&>(item));
    case ckMethod: return DeleteMethod(static_cast<TMethodItem&>(item));
    case ckProperty: return DeleteMembers(*this, {&item});
    case ckUses:
    case ckDelegate:
    case ckNameSpace:
    case ckEnum:
    case ckEnumValue:
    case ckEvent: return DeleteEntity(*this, item);
    default: TCustomCSModuleEditor::DeleteItem(item);
    }
}

// The last one takes the blank line above it along.
void TCSharpModuleEditor::EntitiesDeleted(int line) {
    if (line > 0 && IsBlankLine(line - 1) && IsClosed(line)) DeleteSourceLines(line - 1, 1);
}

void TCSharpModuleEditor::CommentMembers(const TItemList& members) {
    TEditBracket edit(*this);
    auto items = members;
    ValidateDeleteMembers(items);
    for (auto* item : items)
        CommentOutItem(*this, *item);
    EditResult.Clear();
}
