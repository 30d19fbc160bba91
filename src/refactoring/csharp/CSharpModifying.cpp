#include "engine/text/CodeChange.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/csharp/ModifiersData.h"
#include "rtl/text/Format.h"
#include "shared/MessageServer.h"
#include "sourcemodel/languages/CSharpKinds.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/services/DataTypes.h"

// Several entities at once. They are changed from the last one upwards, so that places above stay right.

static TItemList FromLastToFirst(TItemList items) {
    SortByPosition(items);
    std::reverse(items.begin(), items.end());
    return items;
}

// What is abstract doesn't say that it is virtual.
static std::wstring TextOf(TModifiers modifiers) {
    return CSharp().ModifiersToText(modifiers.Has(mdAbstract) ? modifiers - mdVirtual : modifiers);
}

void TCSharpModuleEditor::WriteModifiers(const TCodeItem& item, const TCSharpEditInfo& info, TModifiers modifiers) {
    const auto text = TextOf(modifiers);
    if (!info.Modifiers) return ReplaceTextRange({info.Declaration->Start, info.Declaration->Start}, text);
    auto range = *info.Modifiers;
    if (text.empty()) {   // the blank behind them goes, too
        const auto line = GetSourceLine(range.End.Line);
        while (size_t(range.End.Column) < line.size() && line[size_t(range.End.Column)] <= L' ')
            range.End.Column++;
        return ReplaceTextRange(range, {}, tlJoin, &item);
    }
    ReplaceTextRange(range, ChangeCode(TextIn(range), TrimRight(text), lanCSharp));
}

// What becomes abstract loses its code, and gets some when it no longer is.
void TCSharpModuleEditor::FitBodies(TCodeItem& item, TModifiers modifiers) {
    if (auto* method = dynamic_cast<TMethodItem*>(&item)) {
        TMethodItem wanted;
        wanted.DetachedOwner = method->Parent;
        wanted.Assign(*method);
        wanted.SetModifiers(modifiers);
        if (wanted.RequiresBody() != method->RequiresBody()) RegenerateMethodBody(*method, wanted);
    } else if (auto* property = dynamic_cast<TPropertyItem*>(&item); property && property->BlockPos) {
        TPropertyItem wanted;
        wanted.DetachedOwner = property->Parent;
        wanted.Assign(*property);
        wanted.SetModifiers(modifiers);
        if (wanted.RequiresAccessorBodies() == property->RequiresAccessorBodies()) return;
        wanted.GetLinksAs<TCSharpPropertyLinks>().AssignMatching(
            &dynamic_cast<TCSharpPropertyLinks&>(property->GetLinks()));
        RegenerateAccessors(*property, wanted);
    }
}

static void TellSkipped(const TCodeItem& item) {
    LWQMsgSrv().AddMessageFmt(L"%s %s skipped because it could not unambiguously be modified",
                              KindCaption(item.Kind, lanCSharp), item.Name);
}

// None for "int x, y;", for example: the user hears that it stays as it is.
static std::optional<TCSharpEditInfo> EditInfoOf(const TCodeItem& item, const TLines& source) {
    TCSharpEditInfo info;
    if (ExtractCSharpEditInfo(info, item, JoinLines(source)) && info.Declaration) return info;
    TellSkipped(item);
    return {};
}

// A member of a class is also private when it doesn't say so.
static bool IsPrivate(const TCodeItem& item, TModifiers modifiers) {
    auto* type = dynamic_cast<const TClassItem*>(item.Parent);
    const bool hasBinding = TCodeItems{ckMethod, ckProperty, ckEvent}.Has(item.Kind) && !ImplementsExplicitly(item);
    if (!type || type->IsInterface() || !hasBinding) return false;
    return modifiers.Has(mdPrivate) || !(modifiers * VisibilityModifiers);
}

static constexpr TModifiers Overridable{mdAbstract, mdVirtual};

static bool IsTooPrivate(const TCodeItem& item, TModifiers wanted, TModifiers chosen) {
    if (!IsPrivate(item, wanted) || !(chosen * (Overridable + mdOverride))) return false;
    LWQMsgSrv().AddMessageFmt(L"%s %s skipped because it is private, and can't be virtual, abstract or an override",
                              KindCaption(item.Kind, lanCSharp), item.Name);
    return true;
}

// Calls through the base class wouldn't reach it any more.
static bool LosesOverride(const TCodeItem& item, TModifiers wanted, TModifiers mask) {
    if (!item.GetModifiers().Has(mdOverride) || !IsPrivate(item, wanted) || mask.Has(mdOverride)) return false;
    LWQMsgSrv().AddMessageFmt(L"%s %s skipped because an override can't be private", KindCaption(item.Kind, lanCSharp),
                              item.Name);
    return true;
}

void TCSharpModuleEditor::BatchModify(const TItemList& items, TModifiers values, TModifiers mask) {
    TEditBracket edit(*this);
    TItemList skipped;
    for (auto* item : FromLastToFirst(items)) {
        const auto info = EditInfoOf(*item, Lines());
        if (!info) {
            skipped.push_back(item);
            continue;
        }
        const auto current = item->GetModifiers();
        auto wanted = current - mask + values * mask;
        if (IsTooPrivate(*item, wanted, values * mask)) continue;
        if (IsPrivate(*item, wanted) && (mask * VisibilityModifiers)) wanted = wanted - Overridable;
        item->FilterModifiers(wanted);
        if (wanted == current || LosesOverride(*item, wanted, mask)) continue;
        FitBodies(*item, wanted);
        WriteModifiers(*item, *info, wanted);
        item->SetModifiers(wanted);
        UpdateBlock(*item);
    }
    for (auto* item : items)   // also those that had them already: the user goes on with what he has selected
        if (item->LineNr >= 0 && !Contains(skipped, item)) EditResult.AddEntityLine(item->LineNr);
}

void TCSharpModuleEditor::SetModifiers(const TItemList& items, TModifiers values, TModifiers mask) {
    TEditBracket edit(*this);
    BatchModify(items, values, mask);
    for (auto* item : items)
        if (auto* property = dynamic_cast<TPropertyItem*>(item)) FitAccessorVisibilities(*property);
}

void TCSharpModuleEditor::SetFieldKind(const TItemList& items, TFieldKind kind) {
    if (kind == fkInstance || kind == fkStatic)
        BatchModify(items, kind == fkStatic ? TModifiers(mdStatic) : TModifiers(), mdStatic);
}

void TCSharpModuleEditor::ChangeMemberVisibility(TCodeItem*, const TItemList& items, TVisibility visibility) {
    for (auto* item : items) {
        auto* type = dynamic_cast<const TClassItem*>(item->Parent);
        if (type && visibility != scDefault && !type->Classifier().Visibilities.Has(visibility))
            throw EZERavuvException(L"This visibility is not allowed for this classifier");
    }
    SetModifiers(items, VisibilityToModifiers(visibility), VisibilityModifiers);
}

void TCSharpModuleEditor::ChangeVisibility(const TItemList& items, TVisibility visibility) {
    ChangeMemberVisibility(nullptr, items, visibility);
}

void TCSharpModuleEditor::ChangeModifiers(const TItemList& items) {
    TEditBracket edit(*this);   // the items stay valid while the user thinks
    auto* owner = items.empty() ? nullptr : items[0]->GetOwnerItem();
    TModifiersData data;
    data.OwnerKind = owner ? owner->Kind : ckClass;
    if (data.Edit()) SetModifiers(items, data.Values, data.Mask);
}

// Types of members

static void CheckCanHaveType(const TCodeItem& item, const std::wstring& typeName) {
    if (typeName == L"void" && TCodeItems{ckField, ckProperty, ckEvent}.Has(item.Kind))
        throw EZERavuvException(Format(L"Unable to assign void type to %s", KindCaption(item.Kind, lanCSharp)));
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    if (method && (method->MethodKind == mkConstructor || method->MethodKind == mkDestructor))
        throw EZERavuvException(L"Unable to change the return type of constructors and destructors");
}

void TCSharpModuleEditor::ChangeType(const TItemList& chosen, const std::wstring& wanted) {
    if (chosen.empty()) return;
    auto items = chosen;
    for (auto*& item : items)   // "get" has the type of its property
        if (item->Name == L"get" && dynamic_cast<TPropertyItem*>(item->Parent)) item = item->Parent;
    const auto typeName = IsBlank(wanted) || DataTypeOfName(lanCSharp, wanted) == dtVoid ? L"void" : wanted;
    for (auto* item : items)
        CheckCanHaveType(*item, typeName);
    TEditBracket edit(*this);
    AddAccessMembers(items, false);
    RemoveRepeatedItems(items);
    std::erase_if(items, [](auto* item) {
        const bool isAccessor = dynamic_cast<TPropertyItem*>(item->Parent);
        return isAccessor || item->LineNr < 0 ||
               !TCodeItems{ckDelegate, ckField, ckMethod, ckProperty, ckEvent}.Has(item->Kind);
    });
    FilterDesignerItems(items, dgWiredHandlers);
    for (auto* item : FromLastToFirst(items)) {
        if (item->BadFormat) {
            TellSkipped(*item);
            continue;
        }
        if (!EditInfoOf(*item, Lines())) continue;
        if (auto* type = dynamic_cast<TDelegateItem*>(item))
            type->SetDataName(typeName);
        else if (auto* member = static_cast<TMemberItem*>(item); member->GetDataName() != typeName)
            member->SetDataName(typeName);
        else
            continue;
        RewriteDeclaration(*item);
    }
}
