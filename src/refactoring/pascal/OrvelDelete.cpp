#include "engine/editor/EntityCommands.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/EntityCopier.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "session/MainOptions.h"

// Deleting, and what a form designer allows of it.

static bool IsType(const TCodeItem& item) { return ClassKinds.Has(item.Kind); }

bool TOrvelEditor::ConfirmDelete(TCodeItem& member) {
    auto* field = dynamic_cast<TFieldItem*>(&member);
    if (field && Designer->IsComponentField(*field)) {
        if (!Designer->GetCapabilities().Has(dcDeleteComponents)) throw EZERavuvException(L"Cannot delete components");
        if (MainOptions().DesignerRestrictions->Has(drDeleteComponent))
            throw EZERavuvException(L"Deleting Components is blocked");
    }
    auto* method = dynamic_cast<TMethodItem*>(&member);
    if (!method || !Designer->IsEventHandler(*method)) return TPascalModuleEditor::ConfirmDelete(member);
    const TQuestion question{Format(L"Delete Event Handler %s?", method->Name), {TAnswer::Ok, TAnswer::Cancel}};
    return Prompts().Ask(question) == TAnswer::Ok;
}

void TOrvelEditor::DeleteItem(TCodeItem& item) {
    CheckCanDelete(&item);
    if (IsType(item) && Designer->IsDesignClass(item.Name))
        throw EZERavuvException(Format(L"Cannot delete designer class %s", item.Name));
    TEditBracket edit(*this);   // the items stay valid while the user thinks
    if (!ConfirmDelete(item)) return;
    if (auto* type = dynamic_cast<TClassItem*>(&item)) return DeleteClass(*type);
    if (item.Kind == ckProcedure || item.Kind == ckUses || item.Kind == ckVariantSection)
        return TPascalModuleEditor::DeleteItem(item);
    TItemList items{&item};
    if (auto* method = dynamic_cast<TMethodItem*>(&item); method && Designer->IsEventHandler(*method)) {
        if (HandlerGuard() == dgEventHandlers) throw EZERavuvException(L"Deleting Event Handlers is blocked");
        ClearWiredEventHandlers(items);
    }
    if (!items.empty()) DeleteMembers(*this, items);
}

// Event handlers

void TOrvelEditor::ClearWiredEventHandlers(TItemList& items) {
    for (auto* item : TItemList(items.rbegin(), items.rend())) {
        auto* method = dynamic_cast<TMethodItem*>(item);
        if (!method || !Contains(items, item)) continue;
        auto& declaration = static_cast<TMethodItem&>(method->DeclOrSelf());
        if (!Designer->IsWiredEventHandler(declaration)) continue;
        auto* implementation = declaration.ImplRef;
        std::erase_if(items, [&](auto* each) { return each == &declaration || each == implementation; });
        if (implementation) ClearEventHandler(*implementation);
    }
}

void TOrvelEditor::ClearEventHandler(TProcItem& implementation) {
    TEditBracket edit(*this);
    const TTextPos headerEnd{implementation.GetHeaderEndLine(), implementation.HeaderEndPos};
    const auto indent = Spaces(EntityIndent(implementation));
    for (auto& child : implementation.Children)
        LeaveSource(*child);
    ReplaceTextRange({headerEnd, {implementation.GetEndLine(), implementation.EndPos}},
                     L"\r\n" + indent + L"begin\r\n" + indent + L"end;");
    implementation.BeginLineValue = headerEnd.Line + 1;
    implementation.BodyEndLineValue = implementation.EndLineValue = headerEnd.Line + 2;
    implementation.BeginPos = implementation.BodyEndPos = int(indent.size()) + 1;
    implementation.EndPos = int(GetSourceLine(implementation.EndLineValue).size());
    if (!Options.WarnClearEventHandler) return;
    bool isKnown = false;
    TQuestion message{Format(L"The IDE does not support deleting Event Handlers.\r\n"
                             L"LWQ cleared %s.%s implementation instead.\r\nSave will let the IDE remove it.",
                             implementation.GetContainerName(), implementation.Name),
                      TAnswer::Ok};
    message.DontAskAgain = &isKnown;
    message.Kind = mtInformation;
    Prompts().Ask(message);
    if (isKnown) Options.WarnClearEventHandler = false;
}

// Types

// "TFoo = class;" is no item. Empty: there's none.
static TTextRange ForwardDeclarationOf(const TClassItem& type, const TLines& source) {
    const std::wstring_view parts[] = {type.Name, L"=", type.Classifier().KindText, L";"};
    TCodeReader reader(source, lanPascal, {}, {tkComment, tkDirective});
    TTextPos start;
    size_t found = 0;
    while (found < std::size(parts) && reader.Next() != tkEnd && reader.Start().Line < type.LineNr) {
        if (!SameText(reader.Token(), parts[found])) found = 0;
        if (!SameText(reader.Token(), parts[found])) continue;
        if (!found++) start = reader.Start();
    }
    return found == std::size(parts) ? TTextRange{start, reader.End()} : TTextRange{};
}

void TOrvelEditor::DeleteForwardDeclaration(const TClassItem& type) {
    const auto range = ForwardDeclarationOf(type, Lines());
    if (range.IsEmpty()) return;
    DeleteTextRange(range);
    if (IsBlankLine(range.Start.Line)) DeleteSourceLines(range.Start.Line, 1);
    EntitiesDeleted(range.Start.Line);
}

void TOrvelEditor::DeleteClass(TClassItem& type) {
    TEditBracket edit(*this);
    if (type.Parent == &GetModule()) DeleteForwardDeclaration(type);
    auto& module = GetModule();
    const TCodeItem* next = module.FindItemByName(type.Ancestor, type.Kind);
    if (!next) next = module.FindItemByArityName(Language().Validator().UnqualifiedArityName(type.Ancestor), type.Kind);
    DeleteMembers(*this, {&type});
    if (!next || next->LineNr < 0) next = FindFirstChild(module, ClassKinds, Language().GetVisibilities());
    if (next)
        EditResult.SetEntityLine(next->LineNr);
    else
        EditResult.SelectModule();
}

// "const Max = 100;" or "type TFoo = class"
void TOrvelEditor::PartFromSections(const TItemList& items) {
    for (auto* item : items) {
        if (item->LineNr < 0) continue;
        auto* section = item->GetPrevSibling();
        const bool isSection = section && TCodeItems{ckCodeSection, ckVisibility}.Has(section->Kind);
        const bool standsBehind = isSection && section->GetEndLine() == item->LineNr;
        if (standsBehind || IsBehindTypeWord(*item, Lines())) SplitBefore(*item);
    }
}

// What a property has for itself

static bool IsIn(const TItemList& items, int line) {
    return std::ranges::any_of(items, [=](auto* item) { return item->LineNr <= line && line <= item->GetEndLine(); });
}

// A member in other classes of the module, whose name says nothing
static bool IsSharedName(const TModuleItem& module, const TCodeItem& member) {
    return std::ranges::any_of(module.AllItems(), [&](auto* type) {
        return type != member.Parent && type->FindChildByScopedName(member.Name);
    });
}

bool TOrvelEditor::IsUsedOutside(const TCodeItem& member, const TItemList& leaving) const {
    auto gone = leaving;
    for (auto* item : leaving)
        if (auto* method = dynamic_cast<TMethodItem*>(item))
            for (auto* body : method->Bodies())
                gone.push_back(body);
    TItemList own{member.Parent};   // where the name alone means it
    for (auto* item : GetModule().AllItems()) {
        auto* type = dynamic_cast<TClassItem*>(item);
        if (!type || (type != member.Parent && !type->HasAncestor(member.Parent->Name))) continue;
        std::vector<TProcItem*> bodies;
        type->CollectMethodImpls(bodies);
        own.insert(own.end(), bodies.begin(), bodies.end());
    }
    const bool isShared = IsSharedName(GetModule(), member);
    TLines names;   // "A, B: Integer" has two
    Language().Validator().SplitNameList(member.Name, names);
    TCodeReader reader(Lines(), lanPascal, {}, {tkComment, tkDirective});
    for (bool afterDot = false; reader.Next() != tkEnd; afterDot = reader.Is(L".")) {
        if (!IsUsed(names, reader.Token()) || IsIn(gone, reader.Start().Line)) continue;
        if (IsIn(own, reader.Start().Line) || (afterDot && !isShared)) return true;
    }
    return false;
}

// One that stays may need others.
void TOrvelEditor::SpareUsedMembers(TItemList& items, const TItemList& chosen) const {
    for (size_t count = 0; count != items.size();) {
        count = items.size();
        const auto leaving = items;
        std::erase_if(items, [&](auto* item) { return !Contains(chosen, item) && IsUsedOutside(*item, leaving); });
    }
}

// The implementations of a type go with it, and what only a property uses goes with that.
void TOrvelEditor::ValidateDeleteMembers(TItemList& items) {
    for (auto* item : TItemList(items)) {
        std::vector<TProcItem*> methods;
        if (auto* type = dynamic_cast<TClassItem*>(item)) type->CollectMethodImpls(methods);
        for (auto* method : methods) {
            TakeHeadline(*method, Lines());
            AddOnce(items, method);
        }
    }
    TPascalModuleEditor::ValidateDeleteMembers(items);
    const auto chosen = items;
    AddAccessMembers(items, true);
    SpareUsedMembers(items, chosen);
    FilterDesignerItems(items, HandlerGuard());
    ClearWiredEventHandlers(items);
    PartFromSections(items);
}

TModuleEditor::TDesignerGuard TOrvelEditor::HandlerGuard() const {
    const bool isBlocked = Designer->HasDesigner() && MainOptions().DesignerRestrictions->Has(drDeleteMethod);
    return isBlocked ? dgEventHandlers : dgAskForWiredHandlers;
}

void TOrvelEditor::DeleteAccessMethod(TMethodItem& method) {
    auto& body = method.ImplOrSelf();
    if (method.ImplRef && BodyHasCode(body)) {
        auto& mode = Options.AccessMethodDelMode;
        if (mode == dmLeave) return;
        bool remember = false;
        TQuestion question{Format(L"Property access method %s still contains code.\r\nDelete method?", method.Name),
                           {TAnswer::Yes, TAnswer::No}};
        question.DontAskAgain = &remember;
        const bool deletes = mode == dmDelete || Prompts().Ask(question) == TAnswer::Yes;
        if (remember) mode = deletes ? dmDelete : dmLeave;
        if (!deletes) return;
    }
    TItemList halves{&method};
    AddOnce(halves, method.ImplRef);
    DeleteEntityList(halves);
    EditResult.MarkDeletion();
}
