#include "engine/editor/EntityCommands.h"
#include "engine/text/CodeReader.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "shared/MessageServer.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/services/NamedTypes.h"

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
    if (isDesigned) return true;   // those have questions of their own
    TItemList all{&item};
    AddMembersBehindProperties(all);
    if (all.size() < 2) return TCustomCSModuleEditor::ConfirmDelete(item);
    TLines others;
    for (size_t i = 1; i < all.size(); i++)
        others.push_back(std::wstring(KindCaption(all[i]->Kind, lanCSharp)) + L" " + all[i]->Name);
    const auto text = Format(L"Delete %s %s and its %s?", std::wstring(KindCaption(item.Kind, lanCSharp)), item.Name,
                             JoinStrings(others, L", "));
    return Prompts().Ask({text, {TAnswer::Ok, TAnswer::Cancel}}) == TAnswer::Ok;
}

static bool Covers(const TCodeItem& item, TTextPos pos) {
    const TTextPos first = item.HasProlog() ? TTextPos{item.PrologLine, 0}
                                            : TTextPos{item.LineNr, std::max(item.ItemStartPos - 1, 0)};
    return first <= pos && pos < TTextPos{item.GetEndLine(), item.EndPos};
}

static bool HasWord(TCodeReader& reader, TTextPos end, const std::wstring& word,
                    const std::function<bool(TTextPos)>& isExcepted = {}) {
    while (reader.Next() != tkEnd && reader.Start() < end)
        if (reader->TokenKind == tkWord && reader.Token() == word && (!isExcepted || !isExcepted(reader.Start())))
            return true;
    return false;
}

// Those with other parts of its type
bool TCSharpModuleEditor::IsUsedInOtherFiles(const TCodeItem& member) const {
    auto* type = dynamic_cast<const TClassItem*>(member.Parent);
    if (!type || !type->Directives.Has(cldPartial)) return false;
    for (auto& place : FindNamedTypeElsewhere(GetModule(), type->GetArityName(), type->Kind)) {
        try {
            const auto lines = SplitLines(ModuleTexts().LoadFileText(place.FileName));
            TCodeReader reader(lines, lanCSharp, {}, {tkComment, tkDirective});
            if (HasWord(reader, {int(lines.size()), 0}, member.Name)) return true;
        } catch (const EError&) {   // it was there once
        }
    }
    return false;
}

// A state field can serve more than its property. Others know it when it isn't private.
bool TCSharpModuleEditor::IsUsedOutside(const TCodeItem& member, const TItemList& leaving) const {
    if (!member.Parent->BlockPos) return false;
    auto leaves = [&](TTextPos pos) {
        return std::ranges::any_of(leaving, [=](auto* item) { return Covers(*item, pos); });
    };
    auto isUsedIn = [&](const TTextRange& range) {
        TCodeReader reader(Lines(), lanCSharp, range.Start, {tkComment, tkDirective});
        return HasWord(reader, range.End, member.Name, leaves);
    };
    const bool isPrivate = !member.GetModifiers().Has(mdPublic) && !member.GetModifiers().Has(mdProtected) &&
                           !member.GetModifiers().Has(mdInternal);
    if (!isPrivate) return isUsedIn({{}, {LineCount(), 0}}) || IsUsedInOtherFiles(member);
    const auto owner = member.Parent->GetFullArityName();
    return std::ranges::any_of(GetModule().AllItems(),
                               [&](auto* type) {
                                   return type->BlockPos && type->GetFullArityName() == owner &&
                                          isUsedIn(BlockRange(*type));
                               }) ||
           IsUsedInOtherFiles(member);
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
    DeleteEntityList({&type}, dlWithConditionals);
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
        AskWarning(Format(L"Warning: Deleting wired event handlers can cause designer problems.\r\n"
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
