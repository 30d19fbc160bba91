#include "engine/pascal/PascalEditor.h"
#include "engine/editor/NewParameters.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/parsers/ChromeExplorers.h"

IPascalModuleEditor& PascalEditorOf(TModuleEditor* editor) {
    static IPascalModuleEditor none;
    auto* pascal = dynamic_cast<TPascalModuleEditor*>(editor);
    return pascal ? *pascal : none;
}

// Routines

bool TPascalModuleEditor::BodyHasCode(const TProcItem& routine) const {
    TCodeReader reader(Lines(), lanPascal, {routine.GetHeaderEndLine(), routine.HeaderEndPos});
    reader.Next();
    if (!reader.IsWord(L"begin")) return true;
    reader.Next();
    return !reader.IsWord(L"end");
}

bool TPascalModuleEditor::HasCodeBehind(TTextPos pos) const {
    TCodeReader reader({GetSourceLine(pos.Line)}, lanPascal, {0, pos.Column}, {tkComment, tkDirective});
    const auto kind = reader.Next();
    const bool beginsComment = kind == tkInvalid &&
                               (reader.Token().starts_with(L'{') || reader.Token().starts_with(L"(*"));
    return kind != tkEnd && !beginsComment;
}

std::unique_ptr<TProcItem> TPascalModuleEditor::ParseRoutineCopy(const TProcItem& routine,
                                                                 const TProcItem* inner) const {
    auto& source = routine.ImplRef ? *routine.ImplRef : routine;
    std::unique_ptr<TProcItem> copy;
    if (source.Kind == ckProcedure)
        copy = std::make_unique<TProcData>();
    else
        copy = std::make_unique<TMethodImplItem>();
    copy->Assign(source);
    copy->DetachedOwner = source.GetOwnerItem();
    if (inner && source.BeginPos > 0 && inner->LineNr > source.BodyEndLineValue) {   // it belongs to the next body
        copy->HeaderEndLineValue = source.BodyEndLineValue;
        copy->HeaderEndPos = source.BodyEndPos;
    }
    TChromeModuleExplorer().ParseProcBody(copy.get(), JoinLines(Lines()));
    return copy;
}

TItemList TPascalModuleEditor::CollectUnitRoutines(const TCodeItem& container) {
    TItemList routines;
    for (auto& child : container.Children)
        if (child->Kind == ckProcedure && child->LineNr >= 0) routines.push_back(child.get());
    return routines;
}

std::unique_ptr<TBasePrologEditor> TPascalModuleEditor::CreatePrologEditor(TCodeItem& item) {
    return std::make_unique<TBasePrologEditor>(*this, item);
}

std::optional<TTextRange> TPascalModuleEditor::GetMethodBodyRange() {
    if (!Synchronizer().EnsureModuleCurrent()) return {};
    auto* item = dynamic_cast<TProcItem*>(EntityAtCursor(false));
    if (!item) return {};
    auto& routine = item->ImplOrSelf();
    TTextRange body{{routine.GetBeginLine() + 1, 0}, {routine.GetBodyEndLine(), 0}};
    return body.Start < body.End ? std::optional(body) : std::nullopt;
}

void TPascalModuleEditor::ApplyParamChange(TParamWizardData& data, TProcItem& routine) {
    TEditBracket edit(*this);
    CheckNewParameters(*this, routine, data.ParamText, data.ParamName);
    if (!data.Renames.empty()) RenameParameterUses(routine, data.Renames, true);
    for (auto* item : {routine.ImplRef, &routine}) {
        if (!item) continue;
        item->Parameters = data.ParamText;
        if (item->LineNr >= 0) RewriteDeclaration(*item);
    }
}

// Moving

TCodeItems TPascalModuleEditor::FixedItemKinds() const {
    return TModuleEditor::FixedItemKinds() + TCodeItems{ckUses, ckNameSpace, ckEnumValue};
}

void TPascalModuleEditor::ValidateMove(const TCodeItem* item, const TCodeItem* neighbour) const {
    TModuleEditor::ValidateMove(item, neighbour);
    const bool areTypes = TypeKinds.Has(item->Kind) && TypeKinds.Has(neighbour->Kind);
    if ((item->Kind != neighbour->Kind && !areTypes) || item->Visibility != neighbour->Visibility ||
        item->Parent != neighbour->Parent)
        throw EZERavuvException(L"Cannot move beyond type, visibility or parent");

    auto* method = dynamic_cast<const TMethodImplItem*>(item);
    auto* other = dynamic_cast<const TMethodImplItem*>(neighbour);
    if (method && other && !SameText(method->RefBaseClass, other->RefBaseClass))
        AskToGoOn(Format(L"This will move method %s.%s into the implementation\r\nof class %s. Continue?",
                         method->BaseClass, method->Name, other->BaseClass));
}

// Wizards

void TPascalModuleEditor::SortSelectedMembers(const TItemList&) {
    Prompts().ShowMessage(L"Sorting selected members is only available for C#");
}

bool TPascalModuleEditor::RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros,
                                                 TSurroundTemplateData& data, const TTextRange& range) {
    if (SameText(name, L"TryFinallyWizard")) {
        CodeWizards().FillTryFinally(*this, range, data);
        return true;
    }
    if (!SameText(name, L"BlockWizard")) return TModuleEditor::RunLanguageBlockWizard(name, macros, data, range);
    data = {L"begin", L"end;", BlockIndentStep(*this, range)};
    data.CaretInBody = true;
    return true;
}

void TPascalModuleEditor::AddParameter() { RunParamWizard(*this, pwAdd, RoutineKinds); }
void TPascalModuleEditor::RenameParameter(TCodeItem* routine) {
    RunParamWizard(*this, pwRename, RoutineKinds, routine);
}
