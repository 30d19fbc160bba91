#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/Conditionals.h"
#include "refactoring/csharp/CSharpImportEditor.h"
#include "refactoring/DropOptions.h"
#include "rtl/text/Format.h"
#include "shared/MessageServer.h"
#include "sourcemodel/languages/CSharpKinds.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "sourcemodel/services/SortingOpts.h"

static std::wstring CaptionOf(const TCodeItem& item) {
    return Format(L"%s %s", KindCaption(item.Kind, lanCSharp), item.Name);
}

// Copying and cutting

static std::optional<TCopyKind> CopyKindOf(TCodeItemKind kind) {
    if (ClassKinds.Has(kind)) return copyClass;
    if (TCodeItems{ckField, ckMethod, ckProperty, ckEvent, ckResClause}.Has(kind)) return copyMembers;
    if (TCodeItems{ckUses, ckDelegate, ckLWTag}.Has(kind)) return copyModule;
    if (kind == ckNameSpace) return copyNamespace;
    if (kind == ckEnum) return copyEnum;
    return {};
}

TEntityCopy TCSharpModuleEditor::CopyAtCursor() {
    auto [entity, container] = GetCursorItems();
    const auto kind = entity ? CopyKindOf(entity->Kind) : std::nullopt;
    if (!kind) throw EAbort();
    const bool isListed = *kind == copyMembers || *kind == copyModule;
    return {*kind, isListed ? container : entity, isListed ? TItemList{entity} : TItemList{}};
}

void TCSharpModuleEditor::CopyEntity() { CopyToClipboard(*this, CopyAtCursor()); }
void TCSharpModuleEditor::CutEntity() { CutToClipboard(*this, CopyAtCursor()); }

// Its lines. Of lines that it shares with others only its own text.
TLines TCSharpModuleEditor::EntityText(const TCodeItem& item) const {
    TLines lines;
    if (FindOverlappingEntities(item).empty()) {
        const auto own = OwnLines(item, Conditionals());
        lines = CopyLines(own.Start.Line, own.End.Line);
    } else {
        lines = CopyTextBlock(Lines(), size_t(item.LineNr), size_t(std::max(item.ItemStartPos - 1, 0)),
                              size_t(item.GetEndLine()), size_t(std::max(item.EndPos, 0)));
    }
    RemoveCodeIndent(lines, lanCSharp, Options.IndentWidth());
    return lines;
}

TLines TCSharpModuleEditor::EntityText(const TCodeItem& item, const TSharedConditions& conditions) const {
    if (conditions.Of(item).empty()) return EntityText(item);
    const auto own = conditions.LinesOf(item);
    auto lines = CopyLines(own.Start.Line, own.End.Line);
    RemoveCodeIndent(lines, lanCSharp, Options.IndentWidth());
    return lines;
}

TLines TCSharpModuleEditor::TextOfEntities(TItemList items) const {
    SortByPosition(items);
    const TSharedConditions conditions(items, Conditionals());
    conditions.CheckBranches();
    TLines lines;
    for (auto* item : items) {
        CheckNotBadFormat(*item);
        if (conditions.GoesAlong(*item)) continue;
        const auto text = EntityText(*item, conditions);
        lines.insert(lines.end(), text.begin(), text.end());
    }
    return lines;
}

TLines TCSharpModuleEditor::WriteCopyText(const TEntityCopy& copy) {
    TLines lines;
    {
        TEditBracket edit(*this, emReadOnly);   // its end may fail, so it comes before the answer
        lines = CopyText(copy);
    }
    return lines;
}

// Types of other kinds have a header of their own, and so have members that can stand outside a class.
static TCopyKind CopyKindFor(const TEntityCopy& copy, const TItemList& items) {
    constexpr TCodeItems memberKinds{ckField, ckMethod, ckProperty, ckEvent, ckResClause};
    if (copy.CopyKind == copyClass && copy.Container->Kind == ckNameSpace) return copyNamespace;
    if (copy.CopyKind == copyClass && copy.Container->Kind == ckEnum) return copyEnum;
    const bool hasMembers = std::any_of(items.begin(), items.end(),
                                        [&](auto* item) { return memberKinds.Has(item->Kind); });
    return copy.CopyKind == copyMembers && copy.Container->Kind != ckEnum && !hasMembers ? copyModule : copy.CopyKind;
}

TLines TCSharpModuleEditor::CopyText(const TEntityCopy& copy) const {
    auto items = copy.Items;
    auto& container = *copy.Container;
    if (!items.empty()) {
        AddAccessMembers(items, false);
        std::erase_if(items, [](auto* item) { return dynamic_cast<TPropertyItem*>(item->Parent); });
        if (items.empty()) throw EZERavuvException(L"Copying accessor methods is not supported");
        RemoveRepeatedItems(items);
        RemoveContainedItems(items);
    }
    const auto kind = CopyKindFor(copy, items);
    if (kind == copyMembers && container.Kind == ckEnum) NotImplemented(L"Copying Enum Values");
    if (kind == copyProcedure || (kind == copyMembers && !ClassKinds.Has(container.Kind))) NotImplemented();

    TLines lines{WriteCopyBufferHeader({kind, lanCSharp}), L""};
    const bool isListed = kind == copyMembers || kind == copyModule;
    const auto text = isListed ? TextOfEntities(items) : TextOfEntities({&container});
    if (kind == copyMembers) lines.insert(lines.end(), {container.GetDeclaration() + ConstraintsOf(container), L"{"});
    lines.insert(lines.end(), text.begin(), text.end());
    if (kind == copyMembers) lines.emplace_back(L"}");
    return lines;
}

// Fields that stayed when their properties were cut: Order.total
static TLines StayingFields;

// The text of a property has its field with it.
void TCSharpModuleEditor::RememberFieldsThatStay(const TItemList& leaving) const {
    StayingFields.clear();
    auto copied = leaving;
    AddAccessMembers(copied, false);
    for (auto* member : copied)
        if (member->Kind == ckField && !Contains(leaving, member))
            StayingFields.push_back(member->Parent->Name + L"." + member->Name);
}

static void WarnOfSeparateField(const std::wstring& typeName, const TCodeItem& field) {
    if (std::ranges::find(StayingFields, typeName + L"." + field.Name) == StayingFields.end()) return;
    LWQMsgSrv().AddMessageFmt(L"Warning: The field %s stays, and its property takes a copy along. From now on "
                              L"each has a value of its own.",
                              field.Name);
}

void TCSharpModuleEditor::ValidateCut(TEntityCopy& copy) {
    if (copy.CopyKind == copyClass && copy.Container && Designer->IsDesignClass(copy.Container->Name))
        throw EZERavuvException(Format(L"Cannot delete designer class %s", copy.Container->Name));
    if (copy.Items.empty()) return CheckOwnLines({copy.Container});
    AddMembersBehindProperties(copy.Items);
    RememberFieldsThatStay(copy.Items);
    TCustomCSModuleEditor::ValidateCut(copy);
    if (copy.CopyKind == copyMembers || copy.CopyKind == copyModule)
        FilterDesignerItems(copy.Items, dgAskForWiredHandlers);
    ExcludeOverlapping(copy.Items);
}

void TCSharpModuleEditor::DeleteCutEntities(const TEntityCopy& copy) {
    DeleteEntityList(copy.Items.empty() ? TItemList{copy.Container} : copy.Items, dlWithConditionals);
}

// Pasting

// A template that the user has written himself has no header: it is a file with a type, whose members are meant.
void TCSharpModuleEditor::PasteMembersIntoClass(TClassItem* type, TLines lines, const TPasteSettings& settings) {
    auto code = lines;
    if (InsertingTemplate && !ReadCopyBufferHeader(code))
        lines.insert(lines.begin(), WriteCopyBufferHeader({copyMembers, lanCSharp}));
    PasteEntities(type, type, std::move(lines), settings);
}

void TCSharpModuleEditor::PasteEntities(TCodeItem* target, TCodeItem* container, TLines lines, const TPasteSettings&) {
    if (!container) return;
    if (!ContainerKinds.Has(container->Kind)) NotImplemented(L"Pasting into this content");
    const auto kind = CheckPasteBuffer(*this, lines);
    TEditBracket edit(*this);
    TCSharpImportEditor import(std::move(lines), *this);
    const bool wholeType = target == container || container->Kind == ckModule || container->Kind == ckNameSpace;
    switch (kind) {
    case copyClass: return wholeType ? PasteTypes(import, *container) : PasteClassMembers(import, *container);
    case copyMembers: return PasteClassMembers(import, *container);
    case copyModule: return PasteModuleEntities(import, *container);
    case copyNamespace: return PasteNamespace(import, *container);
    case copyEnum: return PasteTypes(import, *container);
    default: NotImplemented();
    }
}

void TCSharpModuleEditor::PasteClassMembers(TCSharpImportEditor& import, TCodeItem& target) {
    if (auto* type = dynamic_cast<TClassItem*>(&target))
        return InsertImported(target, import, import.ImportType(*type));
    auto& container = target.Kind == ckEnum ? TypeContainer(&target) : target;
    InsertImported(container, import, import.FirstType());
}

enum TPasteTarget : int { ptNested, ptNamespace, ptModule, ptOuterNamespace, ptEntities, ptEvent, ptHandler };

static int Choose(const std::vector<TDropOption>& options) {
    const auto choice = ChooseDropOption(options);
    if (!choice) throw EAbort();
    return *choice;
}

void TCSharpModuleEditor::PasteTypes(TCSharpImportEditor& import, TCodeItem& target) {
    auto* type = import.FirstDeclaration();
    if (!type) throw EZERavuvException(L"Operation cancelled: No type found to copy");
    const auto caption = CaptionOf(*type);
    auto& outer = TypeContainer(&target);
    std::vector<TDropOption> options;
    if (TCodeItems{ckClass, ckRecord}.Has(target.Kind))
        options.push_back({Format(L"Add %s as nested type to %s", caption, CaptionOf(target)), ptNested});
    if (outer.Kind != ckModule)
        options.push_back({Format(L"Add %s to namespace %s", caption, outer.Name), ptNamespace});
    if (target.Kind != ckNameSpace) options.push_back({Format(L"Add %s to Module", caption), ptModule});
    TCodeItem* places[] = {&target, &outer, &GetModule()};
    InsertImported(*places[Choose(options)], import, import.GetModule());
}

void TCSharpModuleEditor::PasteNamespace(TCSharpImportEditor& import, TCodeItem& target) {
    auto& source = import.TypeContainer(nullptr);
    if (source.Kind != ckNameSpace) throw EZERavuvException(L"No namespace found on clipboard");
    auto& space = TypeContainer(&target);
    auto& outer = space.Parent && space.Parent->Kind == ckNameSpace ? *space.Parent : GetModule();
    std::vector<TDropOption> options;
    if (space.Kind != ckModule) {
        options.push_back({Format(L"Add as nested namespace to namespace %s", space.Name), ptNamespace});
        options.push_back({Format(L"Add entities to namespace %s", space.Name), ptEntities});
        if (outer.Kind == ckNameSpace)
            options.push_back({Format(L"Add as nested namespace to namespace %s", outer.Name), ptOuterNamespace});
    }
    if (TCodeItems{ckClass, ckRecord}.Has(target.Kind) && import.FirstDeclaration())
        options.push_back({Format(L"Add types to %s", CaptionOf(target)), ptNested});
    options.push_back({Format(L"Add namespace %s to Module", source.Name), ptModule});
    switch (Choose(options)) {
    case ptEntities: return InsertImported(space, import, source);
    case ptNamespace: return InsertImported(space, import, import.GetModule());
    case ptOuterNamespace: return InsertImported(outer, import, import.GetModule());
    case ptNested: return InsertImported(target, import, source);
    default: InsertImported(GetModule(), import, import.GetModule());
    }
}

// A dropped entity goes where it was dropped; a pasted one can have several places.
int TCSharpModuleEditor::ChooseEntityPlace(const TCSharpImportEditor& import, TCodeItem& target) {
    auto* type = dynamic_cast<TClassItem*>(&target);
    if (target.Kind == ckModule) return ptModule;
    if (target.Kind == ckNameSpace) return ptNamespace;
    if (DropMode && type) return ptNested;
    std::vector<TDropOption> options;
    if (type && import.SingleDelegate())
        options = {{L"Create Event", ptEvent}, {L"Create Event Handler method", ptHandler}, {}};
    if (TCodeItems{ckClass, ckRecord}.Has(target.Kind) && import.FirstDeclaration())
        options.push_back({Format(L"Add types to %s", CaptionOf(target)), ptNested});
    auto& space = TypeContainer(&target);
    if (space.Kind != ckModule) options.push_back({Format(L"Add entities to namespace %s", space.Name), ptNamespace});
    options.push_back({L"Add entities to Module", ptModule});
    return Choose(options);
}

void TCSharpModuleEditor::PasteModuleEntities(TCSharpImportEditor& import, TCodeItem& target) {
    auto* type = import.FirstDeclaration();
    const int place = ChooseEntityPlace(import, target);
    if (place == ptEvent || place == ptHandler) LeftOut.push_back(import.SingleDelegate()->Name);   // it stays a type
    switch (place) {
    case ptModule: return InsertImported(GetModule(), import, import.GetModule());
    case ptNamespace: return InsertImported(TypeContainer(&target), import, import.GetModule());
    case ptNested: return InsertImported(target, import, type ? *type->Parent : import.GetModule());
    case ptEvent: return AddEvent(static_cast<TClassItem&>(target), {}, import.SingleDelegate());
    case ptHandler: return AddMethod(static_cast<TClassItem&>(target), {}, import.SingleDelegate());
    }
}

// What the target takes

bool TCSharpModuleEditor::IsAccepted(const TCodeItem& item, const TCodeItem& target) {
    if (item.BadFormat || item.LineNr < 0) return false;
    if (!target.GetLanguage().ClassifierOfItemKind(target.Kind).ChildKinds.Has(item.Kind)) return false;
    if (item.Kind == ckUses) return !HasDirective(target, item);
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    return !method || target.Kind != ckInterface || method->MethodKind == mkMethod;
}

// Members can't be called as their type is.
static bool HasNameOf(const std::wstring& name, const TCodeItem& type) {
    auto& names = CSharp().Validator();
    return ClassKinds.Has(type.Kind) && names.RemoveGenericSuffix(name) == names.RemoveGenericSuffix(type.Name);
}

// A name that neither the target nor the pasted text has.
static std::wstring FreeName(const TCodeItem& item, const TCodeItem& target) {
    auto name = target.UniqueChildName(item.Name);
    const auto parts = item.GetLanguage().Validator().SplitGenericName(item.Name);
    for (int number = 2; HasChildNamed(*item.Parent, name) || HasNameOf(name, target); number++)
        name = target.UniqueChildName(parts.Name + std::to_wstring(number) + parts.GenericPart);
    return name;
}

// #if A   int size;   #else   long size;   #endif
static bool IsAlternative(const TCodeItem& item, const TCodeItem& target, const TConditionals& conditionals) {
    return std::ranges::all_of(target.Children, [&](auto& known) {
        if (known->Name != item.Name) return true;
        const bool isInBranch = known->LineNr >= 0 && !conditionals.BranchesAt(known->LineNr).empty();
        return isInBranch && known->GetDeclaration() != item.GetDeclaration();
    });
}

void TCSharpModuleEditor::RenameDuplicate(TCSharpImportEditor& import, TCodeItem& item, const TCodeItem& target) {
    const bool hasTargetsName = ClassKinds.Has(item.Kind) && HasNameOf(item.Name, target);
    if (item.Kind == ckUses || (item.CanMoveTo(&target) && !hasTargetsName)) return;
    const auto caption = KindCaption(item.Kind, lanCSharp);
    const bool keepsName = !item.CanRename() || (!hasTargetsName && IsAlternative(item, target, Conditionals()));
    if (keepsName) return LWQMsgSrv().AddMessageFmt(L"Warning: Duplicate %s %s inserted.", caption, item.Name);
    const auto oldName = item.Name, newName = FreeName(item, target);
    LWQMsgSrv().AddMessageFmt(L"Warning: Renamed duplicate %s %s to %s.", caption, oldName, newName);
    import.RenameEntity(item, oldName, newName);
    if (item.GetModifiers().Has(mdOverride)) import.BatchModify({&item}, {}, {mdOverride, mdSealed});
}

// Others know the members by their order: one that was cut goes back to the caret, which is where it stood.
std::optional<int> TCSharpModuleEditor::LineInLayout(const TCodeItem& target) const {
    auto* type = dynamic_cast<const TClassItem*>(&target);
    const auto caret = EditorInterface->GetCursorPos();
    if (!type || !type->Warnings.Has(cwLayout) || !type->BlockPos || !caret) return {};
    if (caret->Line <= type->BlockPos->OpenLine || caret->Line > type->BlockPos->CloseLine) return {};
    int line = caret->Line;
    for (auto& child : type->Children)
        if (child->GetFirstLine() < line && line <= child->GetEndLine()) line = child->GetFirstLine();
    return LineOutside(line, drUp, target, Conditionals());
}

// When a property is cut, its field stays if others use it.
static bool HasStayed(const TCodeItem& field, const TCodeItem& target) {
    auto* known = target.FindChild(field.Name, ckField);
    if (field.Kind != ckField || !known || known->GetDeclaration() != field.GetDeclaration()) return false;
    return std::ranges::any_of(field.Parent->Children, [&](auto& child) {
        auto* property = dynamic_cast<TPropertyItem*>(child.get());
        auto* links = property ? dynamic_cast<TPropertyLinks*>(&property->GetLinks()) : nullptr;
        auto* original = links ? target.FindChild(property->Name, ckProperty) : nullptr;
        return links && links->StateField == &field && (!original || original->LineNr < 0);
    });
}

void TCSharpModuleEditor::InsertImported(TCodeItem& target, TCSharpImportEditor& import, TCodeItem& source) {
    TEditBracket importing(import);   // its items stay
    PrepareContainer(target);
    TItemList items;
    for (auto& child : source.Children) {
        if (child->BadFormat) LWQMsgSrv().AddMessageFmt(L"Not inserted: %s could not be read", CaptionOf(*child));
        if (import.SourceName == target.Name && HasStayed(*child, target)) continue;
        if (child->Kind == ckField && import.SourceName != target.Name) WarnOfSeparateField(import.SourceName, *child);
        if (IsAccepted(*child, target))
            items.push_back(child.get());
        else if (child->Kind != ckUses || !HasDirective(target, *child))
            LeftOut.push_back(child->Name);
    }
    if (items.empty() && import.HasImplementedInterface) return;
    if (items.empty()) {
        LWQMsgSrv().AddMessage(L"Nothing inserted: no entities accepted");
        throw EAbort();
    }
    for (size_t i = items.size(); i--;) {
        RenameDuplicate(import, *items[i], target);
        if (!ClassKinds.Has(target.Kind)) import.SetTopLevelVisibility(*items[i]);
    }
    SortCSMembers(items, CSharpSortingOptions().SortMode);
    if (target.Kind == ckModule)
        EditResult.SelectModule();
    else
        EditResult.SetEntityLine(target.LineNr);
    const TSharedConditions conditions(items, import.Conditionals());
    const auto inLayout = LineInLayout(target);
    TLineMarker place(*this, inLayout.value_or(0));
    for (auto* item : items) {
        if (conditions.GoesAlong(*item)) continue;
        const auto gap = TCodeItems{ckUses, ckField}.Has(item->Kind) ? gpNone : gpAbove;
        const bool isInLayout = inLayout && (item->Kind == ckField || target.Kind == ckInterface);
        const int line = isInLayout ? place.Line : NewMemberLine(target, *item);
        auto& added = InsertEntity(target, line, import.EntityText(*item, conditions), gap);
        EditResult.AddEntityLine(added.LineNr);
    }
}

void TCSharpModuleEditor::AddInterface(TClassItem& type, const std::wstring& name) {
    if (type.BadFormat || type.Ancestor == name || type.ImplementsInterface(name)) return;
    auto names = type.GetInterfaceList();
    names.push_back(name);
    type.SetInterfaceList(names);
    RewriteDeclaration(type);
    UpdateBlock(type);
}
