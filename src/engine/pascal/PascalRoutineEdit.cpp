#include "engine/editor/NewParameters.h"
#include "engine/pascal/PascalEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"

namespace {
// Changes both halves of a routine, or adds and removes one, as the user's description of it wants it.
class TRoutineEdit {
public:
    TRoutineEdit(TPascalModuleEditor& editor, const TPascalModuleEditor::TRoutinePair& pair)
        : Editor(editor), Declaration(pair.Declaration), Implementation(pair.Implementation),
          Edited(Declaration ? *Declaration : *Implementation), Owner(*Edited.Parent) {}
    void Execute();
    TLines Notes;   // for the user, when all is done

private:
    void Describe();
    void UpdateImplementation();
    void AddImplementation();
    void DeleteBody();
    void InsertBody();
    void UpdateDeclaration();
    void WriteDeclaration(TProcItem& item, const TLines& prolog);

    TPascalModuleEditor& Editor;
    TProcItem *const Declaration, *const Implementation;
    TProcItem& Edited;
    TCodeItem& Owner;
    TProcedureInfoItem Item;
    bool WasPublic = false, NeedsDeclaration = false;
};
}

void TRoutineEdit::Execute() {
    Describe();
    const std::wstring formerName = Item.Name, formerDeclaration = Item.GetDeclaration();
    auto prolog = Editor.CreatePrologEditor(Item);
    if (!Item.Edit()) return;
    if (Item.IsPublic()) Item.SetDirective(pdForward, false);   // no interface has it
    prolog->Reformat(TBasePrologEditor::ItemIndent);
    if (prolog->IsModified()) Editor.ReplaceProlog(Edited, prolog->GetPrologLines());
    if (Item.GetDeclaration() == formerDeclaration && Item.IsPublic() == WasPublic)
        return Editor.EditResult.AddEntityLine(Edited.LineNr);
    CheckNewParameters(Editor, Edited, Item.Parameters);
    if (Editor.ConfirmParamRename(Item.ParamRenames)) Editor.RenameParameterUses(Edited, Item.ParamRenames);

    Editor.RenameLocalRoutine(Edited, Item.Name);

    NeedsDeclaration = IsInterfaceProc(&Item);
    if (Implementation)
        UpdateImplementation();
    else if (!NeedsDeclaration || (Item.IsPublic() && !Item.HasDirective(pdExternal)))
        AddImplementation();
    UpdateDeclaration();
    Editor.CompleteUsesForItem(Edited, Edited.IsPublic());
    Editor.RenamePropagation(Edited, formerName, Edited.Name);
}

void TRoutineEdit::Describe() {
    auto& module = Editor.GetModule();
    for (auto* half : {Declaration, Implementation})
        if (half) Editor.UpdateItemIndention(*half);
    Item.DetachedOwner = &Owner;
    Item.Assign(Edited);
    if (Implementation && Implementation->HasDirective(pdExternal)) {
        Item.SetDirective(pdExternal, true);
        Item.ExternalSpec = Implementation->ExternalSpec;
    }
    Item.ShowPublic = Owner.Kind == ckModule && module.ModuleType == mtUnit;
    WasPublic = Item.ShowPublic && Declaration && Declaration->LineNr < module.ImplLineNr;
    Item.SetIsPublic(WasPublic);
}

void TRoutineEdit::UpdateImplementation() {
    auto& routine = *Implementation;
    const bool wasExternal = routine.HasDirective(pdExternal), isExternal = Item.HasDirective(pdExternal);
    const auto words = routine.WordsAfter;
    const auto parameters = routine.Parameters;
    const bool hasNewParameters = Item.Parameters != Edited.Parameters;
    routine.AssignData(Item);
    routine.Visibility = scStrictPrivate;
    if (NeedsDeclaration) {
        routine.WordsAfter = words;
        Editor.CopyDeclarationToImplementation(Item, routine);
        if (!hasNewParameters) routine.Parameters = parameters;   // without default values, say
    }
    const bool leavesCode = isExternal && !wasExternal && Editor.BodyHasCode(routine);
    if (isExternal && !wasExternal && !leavesCode) DeleteBody();
    Editor.RewriteDeclaration(routine);
    if (wasExternal && !isExternal) InsertBody();
    if (leavesCode) {
        Notes.push_back(Format(L"Left code in external declared procedure %s", routine.Name));
        Editor.EditResult.SetCursor(routine.LineNr, routine.LineNr, -1);
    }
    if (!NeedsDeclaration) Editor.EditResult.AddEntityLine(routine.LineNr);
}

void TRoutineEdit::DeleteBody() {
    auto& routine = *Implementation;
    Editor.DeleteTextRange({{routine.BeginLineValue, routine.BeginPos - 1}, {routine.GetEndLine(), routine.EndPos}});
    routine.BeginLineValue = routine.BeginPos = routine.BodyEndLineValue = routine.BodyEndPos = 0;
    routine.SetEndAt(routine.GetHeaderEndLine(), routine.HeaderEndPos);
}

void TRoutineEdit::InsertBody() {
    auto& routine = *Implementation;
    const TTextPos end{routine.GetHeaderEndLine(), routine.HeaderEndPos};
    if (Editor.HasCodeBehind(end)) Editor.SplitLine(end);
    auto lines = Editor.BodyBlock(Editor.DefaultRoutineBody(routine));
    IndentLines(lines, routine.Indention);
    Editor.InsertLines(end.Line + 1, lines);
    routine.EndLineValue = end.Line + int(lines.size());
}

void TRoutineEdit::AddImplementation() {
    TProcData copy;
    copy.DetachedOwner = &Owner;
    copy.Assign(Item);
    if (NeedsDeclaration) {
        copy.WordsAfter.clear();   // the declaration has them
        Editor.CopyDeclarationToImplementation(Item, copy);
    }
    if (auto* outer = dynamic_cast<TProcItem*>(&Owner)) Editor.GiveBodyItsOwnLine(*outer);
    int line = Editor.FindImplementationInsertLine(Owner);
    Editor.EditResult.AddEntityLine(Editor.InsertImplementation(copy, line, {}, Editor.DefaultRoutineBody(copy)));
}

void TRoutineEdit::WriteDeclaration(TProcItem& item, const TLines& prolog) {
    int line = Editor.FindDeclarationInsertLine(Owner, Item.IsPublic());
    Editor.EditResult.AddEntityLine(Editor.InsertItemDeclaration(item, line, prolog));
}

void TRoutineEdit::UpdateDeclaration() {
    if (!Declaration && !NeedsDeclaration) return;
    if (!Declaration) {
        TProcData copy;
        copy.DetachedOwner = &Owner;
        copy.Assign(Item);
        copy.SetDirective(pdExternal, false);
        return WriteDeclaration(copy, {});
    }
    Declaration->AssignData(Item);
    if (Implementation) Declaration->SetDirective(pdExternal, false);
    if (!NeedsDeclaration) {
        if (Declaration->HasProlog()) Notes.emplace_back(TPascalModuleEditor::PrologLeftMessage);
        Declaration->PrologLine = -1;   // which so stays where it is
        return Editor.DeleteEntityLines(*Declaration);
    }
    if (Item.IsPublic() == WasPublic) {
        Editor.RewriteDeclaration(*Declaration);
        return Editor.EditResult.AddEntityLine(Declaration->LineNr);
    }
    const auto prolog = PrologLines(*Declaration, Editor.Lines());
    Editor.DeleteEntityLines(*Declaration);
    WriteDeclaration(*Declaration, prolog);
}

void TPascalModuleEditor::EditEntity(TCodeItem& item) {
    auto* routine = dynamic_cast<TProcData*>(&item);
    if (!routine) return TModuleEditor::EditEntity(item);
    auto pair = GetDeclarationAndImplementation(*routine);
    if (!pair) throw EZERavuvException(L"Cannot edit bad formatted procedure");
    TLines notes;
    {
        TEditBracket edit(*this);
        TRoutineEdit command(*this, pair);
        command.Execute();
        notes = command.Notes;
    }
    for (auto& note : notes)
        Prompts().ShowMessage(note);
}
