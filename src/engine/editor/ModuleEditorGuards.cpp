#include "engine/editor/ModuleEditor.h"
#include "engine/editor/PropertyLinks.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/services/Preferences.h"

// Checks before a command, and questions to the user.

static const TSet<TAnswer> OkCancel{TAnswer::Ok, TAnswer::Cancel};
static const TSet<TAnswer> YesNoCancel{TAnswer::Yes, TAnswer::No, TAnswer::Cancel};

void TModuleEditor::NotImplemented(const std::wstring& what) const {
    ShowNotImplemented(what);
    throw EZERavuvException(Format(L"%s is not implemented", what.empty() ? std::wstring(L"This function") : what));
}

void TModuleEditor::CheckIsSource() const {
    if (GetModule().ModuleType == mtNone) throw EZERavuvException(L"Cannot modify source for unknown module type");
}

void TModuleEditor::CheckNotBadFormat(const TCodeItem& item) {
    if (item.BadFormat)
        throw EZERavuvException(Format(L"Operation not allowed on bad formatted or combined entity %s", item.Name));
}

void TModuleEditor::RaiseBadFormat(const TCodeItem* item) {
    throw EZERavuvException(
        Format(L"Cannot perform operation on bad formatted item %s", item ? item->Name : std::wstring(L"none")));
}

void TModuleEditor::CheckCanDelete(const TCodeItem* item) const {
    if (!item) throw EAbort();
    CheckNotBadFormat(*item);
    if (StructuralKinds.Has(item->Kind)) throw EZERavuvException(L"Cannot delete this entity");
}

TCodeItems TModuleEditor::FixedItemKinds() const {
    return StructuralKinds + TCodeItems{ckNone, ckLWTag, ckVariantSection};
}

void TModuleEditor::ValidateMove(const TCodeItem* item, const TCodeItem* neighbour) const {
    if (!item) throw EZERavuvException(L"Nothing selected to move");
    if (!neighbour) throw EZERavuvException(L"No entity found in this direction");
    if (FixedItemKinds().Has(item->Kind)) throw EZERavuvException(L"Cannot move this type of entity");
    for (auto* one : {item, neighbour})
        if (one->BadFormat || one->LineNr < 0)
            throw EZERavuvException(L"Cannot move bad formatted or overlapping entities");
}

bool TModuleEditor::ConfirmDelete(TCodeItem& item) {
    CheckCanDelete(&item);
    auto text = Format(L"Delete %s %s?", std::wstring(KindCaption(item.Kind, item.GetLanguageKind())), item.Name);
    return Prompts().Ask({text, OkCancel}) == TAnswer::Ok;
}

bool TModuleEditor::IsRenameOnly(const TCodeItem& item) const {
    return item.Kind == ckClass && Designer->IsDesignClass(item.Name) &&
           Designer->GetCapabilities().Has(dcRenameClassesOnly);
}

void TModuleEditor::ValidateDeleteMembers(TItemList& items) {
    RemoveStructuralItems(items);
    RemoveRepeatedItems(items);
    RemoveContainedItems(items);
}

void TModuleEditor::ValidateCut(TEntityCopy& copy) { TModuleEditor::ValidateDeleteMembers(copy.Items); }

static bool IsNamedByOthers(const TCodeItem& member, const TItemList& leaving) {
    for (auto& sibling : member.Parent->Children) {
        auto* property = dynamic_cast<TPropertyItem*>(sibling.get());
        if (property && !Contains(leaving, property) &&
            (member.SameName(property->ReadSpec) || member.SameName(property->WriteSpec)))
            return true;
    }
    return false;
}

void TModuleEditor::AddAccessMembers(TItemList& items, bool onlyWhenDeleting) const {
    if (onlyWhenDeleting && !Options.DeleteAccessMembers) return;
    for (auto* item : TItemList(items)) {
        auto* property = dynamic_cast<TPropertyItem*>(item);
        auto* links = property ? dynamic_cast<TPropertyLinks*>(&property->GetLinks()) : nullptr;
        if (!links) continue;
        for (TCodeItem* member :
             {static_cast<TCodeItem*>(links->Read.Method), static_cast<TCodeItem*>(links->Write.Method),
              static_cast<TCodeItem*>(links->StateField)})
            if (member && !Contains(items, member->Parent) && !IsNamedByOthers(*member, items)) AddOnce(items, member);
    }
}

namespace {
class TDesignerQuery {
public:
    explicit TDesignerQuery(TDesignerInterface& designer) : Designer(designer) { Designer.BeginQuery(); }
    ~TDesignerQuery() { Designer.EndQuery(); }

private:
    TDesignerInterface& Designer;
};
}

// A class, a component, or the method that makes the components
static bool IsDesigned(TDesignerInterface& designer, const TCodeItem& item) {
    auto* field = dynamic_cast<const TFieldItem*>(&item);
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    return (field && designer.IsComponentField(*field)) || (method && designer.WritesMethod(*method)) ||
           (item.Kind == ckClass && designer.IsDesignClass(item.Name));
}

void TModuleEditor::CheckNotDesigned(const TCodeItem* item) const {
    if (item && item->Kind != ckClass && IsDesigned(*Designer, *item))
        throw EZERavuvException(Format(L"%s belongs to the form designer", item->Name));
}

void TModuleEditor::FilterDesignerItems(TItemList& items, TDesignerGuard guard) {
    if (items.empty()) return;
    std::optional<bool> deleteHandlers;   // the user's answer
    auto mayDelete = [&](const TMethodItem& handler) {
        if (!deleteHandlers)
            deleteHandlers = Prompts().Ask({L"Warning: Selection includes wired event handlers.\r\n"
                                            L"Deleting wired event handlers can cause designer problems.\r\n"
                                            L"Delete selected event handlers anyway?",
                                            OkCancel,
                                            {},
                                            nullptr,
                                            mtWarning}) == TAnswer::Ok;
        if (*deleteHandlers) AgreedHandlers.push_back(handler.Name);
        return *deleteHandlers;
    };
    bool blocked = false;
    auto isProtected = [&](TCodeItem* item) {
        if (IsDesigned(*Designer, *item)) {
            blocked = true;
            return true;
        }
        auto* method = dynamic_cast<TMethodItem*>(item);
        if (!method || guard == dgComponents) return false;
        if (guard == dgEventHandlers) return Designer->IsEventHandler(*method);
        return Designer->IsWiredEventHandler(*method) && (guard == dgWiredHandlers || !mayDelete(*method));
    };
    size_t count = items.size();
    {
        TDesignerQuery query(*Designer);
        std::erase_if(items, isProtected);
    }
    std::wstring what = guard == dgComponents ? L"Components" : L"Components and/or Event Handlers";
    if (items.empty()) {
        if (guard == dgAskForWiredHandlers && !blocked) throw EAbort();
        throw EZERavuvException(Format(L"Operation is blocked for %s", what));
    }
    if (items.size() < count && guard != dgAskForWiredHandlers)
        Prompts().ShowMessage(Format(L"Removed %s from selection", what));
}

void TModuleEditor::AskForEarlyValue(const std::wstring& guard) {
    AskToGoOn(Format(L"The selection stands behind \"%s\", and so far it is evaluated only when it has to be.\r\n"
                     L"The new variable always gets its value. Add it anyway?",
                     guard));
}

void TModuleEditor::AskForOtherOrder() {
    AskToGoOn(L"What stands to the left of the selection is evaluated before it, and may change its value.\r\n"
              L"The new variable gets its value first. Add it anyway?");
}

void TModuleEditor::AskForLostJump(const std::wstring& word) {
    AskToGoOn(Format(L"\"%s\" will end the extracted code only, and not the code around the selection.\r\n"
                     L"Extract it anyway?",
                     word));
}

void TModuleEditor::AskForLostValue(const std::wstring& counter) {
    AskToGoOn(Format(L"Other code uses the value that \"%s\" has behind its loop.\r\n"
                     L"The extracted code will count with a variable of its own. Extract it anyway?",
                     counter));
}

void TModuleEditor::AskForLostVariables(const TLines& names) {
    AskToGoOn(Format(L"The code behind the selection uses what it declares, and will no longer know it: %s.\r\n"
                     L"Extract it anyway?",
                     JoinStrings(names, L", ")));
}

bool TModuleEditor::ConfirmPropertyCompletion(const std::wstring& propertyName) {
    auto& mode = Options.PropertyCompletionMode;
    if (mode != pcmConfirmation) return mode == pcmEnabled;
    bool remember = false;
    TQuestion question{Format(L"Property Completion: Suggest accessor defaults for %s?", propertyName), YesNoCancel};
    question.DontAskAgain = &remember;
    auto answer = Prompts().Ask(question);
    if (answer == TAnswer::Cancel) throw EAbort();
    if (remember) mode = answer == TAnswer::Yes ? pcmEnabled : pcmDisabled;
    return answer == TAnswer::Yes;
}

bool TModuleEditor::ConfirmParamRename(const TDictionary& renames) {
    auto& mode = Options.GetRippleRenameOptions().ParamRenameMode;
    if (renames.empty()) return false;
    if (mode != prmAsk) return mode == prmEnabled;
    std::wstring text = L"Rename Parameters:";
    for (auto& [oldName, newName] : renames)
        text += L"\r\n" + oldName + L" => " + newName;
    if (Options.GetRippleRenameOptions().PlainText) text += L"\r\nStrings and comments change, too.";
    bool remember = false;
    TQuestion question{text, YesNoCancel};
    question.DontAskAgain = &remember;
    auto answer = Prompts().Ask(question);
    if (remember && answer != TAnswer::Cancel) mode = answer == TAnswer::Yes ? prmEnabled : prmDisabled;
    return answer == TAnswer::Yes;
}

std::optional<TFieldToPropertyOptions> TModuleEditor::AskFieldToPropertyOptions(TClassKind classKind) {
    auto& classifier = Language().GetClassifier(classKind);
    auto nearest = [&](TVisibility wanted) { return Language().ValidVisibility(wanted, classifier.Visibilities); };
    TFieldToPropertyOptions options;
    options.Language = LanguageId();
    options.ReadAccess = LanguageId() == lanCSharp ? rwMethod : rwField;
    options.ClassKind = classKind;
    options.FieldVisibility = nearest(Language().FromPreferences(GetPreferences().StateFieldVisibility()));
    options.PropertyVisibility = nearest(scPublic);
    return EngineDialogs().FieldToProperty(options) ? std::optional(options) : std::nullopt;
}

bool TModuleEditor::HasDefaultName(const TCodeItem& container, const TCodeItem& item) {
    return !item.Name.empty() && item.Name.back() >= L'0' && item.Name.back() <= L'9' &&
           !container.FindChild(item.Name, item.Kind);
}
