#include "engine/pascal/PascalEditor.h"
#include "rtl/Format.h"
#include "rtl/Indents.h"
#include "sourcemodel/Languages.h"

// Commands on whole routines: their declaration and their implementation.

static constexpr wchar_t PrologLeft[] = L"Declaration(s) removed. Left Comments or Attributes in interface";

TPascalModuleEditor::TRoutinePair TPascalModuleEditor::GetDeclarationAndImplementation(TProcItem& routine) {
    if (IsInterfaceProc(&routine)) return {&routine, routine.ImplRef};
    if (IsImplementationOnlyProc(&routine)) return {routine.DeclRef, &routine};
    return {};
}

// Adding

bool TPascalModuleEditor::AddProcedureAtCursor() {
    Synchronizer().EnsureModuleCurrent();
    return AddProcedure(nullptr);
}

// TClickEvent gives Click.
static std::wstring HandlerName(std::wstring name) {
    constexpr std::wstring_view suffix = L"Event";
    if (name.size() >= suffix.size() && SameText(std::wstring_view(name).substr(name.size() - suffix.size()), suffix))
        name.resize(name.size() - suffix.size());
    if (name.starts_with(L'T') || name.starts_with(L't')) name.erase(0, 1);
    return name;
}

static void TakeSignature(TProcData& routine, const TDelegateItem& delegate) {
    routine.Name = HandlerName(delegate.Name);
    routine.Parameters = delegate.Parameters;
    routine.MethodKind = delegate.MethodKind;
    routine.SetDataName(delegate.GetDataName());
    routine.CallConvention = delegate.CallConvention;
}

static void WriteNewRoutine(TPascalModuleEditor& editor, const TProcData& item, const TCodeItem& owner, const TLines& prolog) {
    const bool isDeclared = IsInterfaceProc(&item);
    TProcData copy;
    copy.DetachedOwner = item.DetachedOwner;
    copy.Assign(item);
    int line = editor.FindImplementationInsertLine(owner), declarationLine = line;
    if (isDeclared) {
        editor.CopyDeclarationToImplementation(item, copy);
        declarationLine = std::min(line, editor.FindDeclarationInsertLine(owner, !item.HasDirective(pdForward)));
    }
    line = editor.InsertImplementation(copy, line, isDeclared ? TLines{} : prolog, editor.DefaultRoutineBody(copy));
    editor.DropMethodBookmark(line);
    copy.AssignData(item);
    if (isDeclared) {
        copy.SetDirective(pdExternal, false);
        line = editor.InsertItemDeclaration(copy, declarationLine, prolog);
    }
    editor.EditResult.AddEntityLine(line);
    editor.CompleteUsesForItem(copy, copy.IsPublic());
}

bool TPascalModuleEditor::AddProcedure(TCodeItem* parent, TDelegateItem* delegate) {
    TEditBracket edit(*this);
    auto* outer = dynamic_cast<TProcItem*>(parent);
    if (outer) outer = &outer->ImplOrSelf();
    TCodeItem& owner = outer ? *outer : static_cast<TCodeItem&>(GetModule());

    TProcData item;
    item.DetachedOwner = &owner;
    if (outer) item.Indention = EntityIndent(*outer) + Options.BlockIndention;
    item.ShowPublic = !outer && GetModule().ModuleType == mtUnit;
    item.SetIsPublic(item.ShowPublic);
    if (delegate) TakeSignature(item, *delegate);
    else {
        item.Name = GetSelectedWord();
        GuessRoutineSignature(item);
    }
    if (!Language().Validator().IsValidName(ckProcedure, item.Name)) item.Name = L"NewProcedure";
    item.Name = owner.UniqueChildName(item.Name);

    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return false;
    prolog->Reformat(TBasePrologEditor::ItemIndent);
    if (outer) GiveBodyItsOwnLine(*outer);
    WriteNewRoutine(*this, item, owner, prolog->GetPrologLines());
    return true;
}

// Editing

namespace {
class TRoutineEdit {
public:
    TRoutineEdit(TPascalModuleEditor& editor, const TPascalModuleEditor::TRoutinePair& pair)
        : Editor(editor), Declaration(pair.Declaration), Implementation(pair.Implementation),
          Edited(Declaration ? *Declaration : *Implementation), Owner(*Edited.Parent) {}
    void Execute();
    TLines Notes;   // for the user, when all is done

private:
    void Describe();
    void RenameParameters();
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
    const std::wstring formerName = Item.Name;
    auto prolog = Editor.CreatePrologEditor(Item);
    if (!Item.Edit()) return;
    if (Item.IsPublic()) Item.SetDirective(pdForward, false);   // no interface has it
    prolog->Reformat(TBasePrologEditor::ItemIndent);
    if (prolog->IsModified()) Editor.ReplaceProlog(Edited, prolog->GetPrologLines());
    if (Editor.ConfirmParamRename(Item.ParamRenames)) RenameParameters();

    NeedsDeclaration = IsInterfaceProc(&Item);
    if (Implementation) UpdateImplementation();
    else if (!NeedsDeclaration || (Item.IsPublic() && !Item.HasDirective(pdExternal))) AddImplementation();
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

void TRoutineEdit::RenameParameters() {
    TRename renames;
    renames.Names = Item.ParamRenames;
    renames.PlainText = Editor.Options.GetRippleRenameOptions().PlainText;
    if (Implementation) Editor.RenameInRoutineBody(*Implementation, renames);
    Editor.RenameInProlog(Edited, Item.ParamRenames);
}

void TRoutineEdit::UpdateImplementation() {
    auto& routine = *Implementation;
    const bool wasExternal = routine.HasDirective(pdExternal), isExternal = Item.HasDirective(pdExternal);
    const auto words = routine.WordsAfter;
    routine.AssignData(Item);
    routine.Visibility = scStrictPrivate;
    if (NeedsDeclaration) {
        routine.WordsAfter = words;
        Editor.CopyDeclarationToImplementation(Item, routine);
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
    auto lines = SplitLines(Editor.DefaultRoutineBody(routine));
    IndentLines(lines, Editor.Options.BlockIndention);
    lines.emplace(lines.begin(), L"begin");
    lines.emplace_back(L"end;");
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
        if (Declaration->HasProlog()) Notes.emplace_back(PrologLeft);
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

static void ShowNotes(const TLines& notes) {
    for (auto& note : notes) Prompts().ShowMessage(note);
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
    ShowNotes(notes);
}

// Deleting

void TPascalModuleEditor::DeleteItem(TCodeItem& item) {
    if (item.Kind == ckUses || item.Kind == ckVariantSection) return DeleteEntity(item);
    auto* routine = dynamic_cast<TProcData*>(&item);
    if (!routine) return TModuleEditor::DeleteItem(item);
    auto [declaration, implementation] = GetDeclarationAndImplementation(*routine);
    if (!declaration && !implementation) throw EZERavuvException(L"Cannot delete bad formatted procedure");
    TItemList halves;
    AddOnce(halves, declaration);
    AddOnce(halves, implementation);
    SortByPosition(halves);
    if (halves.size() == 2 && halves[0]->GetEndLine() >= halves[1]->LineNr)
        throw EZERavuvException(L"Cannot delete internally redefined procedure");
    TEditBracket edit(*this);
    DeleteEntityList(halves);
    EditResult.MarkDeletion();
}

// Moving between the interface and the implementation

void TPascalModuleEditor::ChangeMemberVisibility(TCodeItem* container, const TItemList& items, TVisibility visibility) {
    if (!container || ClassKinds.Has(container->Kind)) NotImplemented();
    auto& module = GetModule();
    if (module.ModuleType != mtUnit) return;
    const bool toInterface = visibility != scStrictPrivate;
    std::vector<TProcData*> routines;
    for (auto* item : items) {
        auto* routine = dynamic_cast<TProcData*>(item);
        if (routine && routine->DeclRef) routine = dynamic_cast<TProcData*>(routine->DeclRef);
        if (!routine || routine->LineNr < 0 || routine->IsNestedProc()) continue;
        if ((routine->LineNr >= module.ImplLineNr) != toInterface) continue;   // it is there
        if (std::find(routines.begin(), routines.end(), routine) == routines.end()) routines.push_back(routine);
    }
    if (routines.empty()) return;
    bool leavesProlog = false;
    {
        TEditBracket edit(*this);
        if (toInterface) DeclareInInterface(routines);
        else leavesProlog = MoveToImplementation(routines);
    }
    if (leavesProlog) Prompts().ShowMessage(PrologLeft);
}

void TPascalModuleEditor::DeclareInInterface(const TRoutines& routines) {
    std::vector<TPiece> declarations;
    TItemList forwards;
    for (auto* routine : routines) {
        UpdateItemIndention(*routine);
        TProcData declaration;
        declaration.Assign(*routine);
        declaration.Directives = declaration.Directives * TMethodDirectives{pdOverload, pdUnsafe, pdInline};
        declarations.push_back({GetDeclarationLines(declaration), 0});
        if (routine->ImplRef) forwards.push_back(routine);
    }
    InsertPieces(FindDeclarationInsertLine(GetModule(), true), declarations);
    DeleteEntityList(forwards);
}

bool TPascalModuleEditor::MoveToImplementation(const TRoutines& routines) {
    std::vector<TPiece> whole;
    TItemList implementations;
    bool leavesProlog = false;
    for (auto* routine : routines) {
        if (!routine->ImplRef) {
            whole.push_back(PieceOf(*routine, Lines()));
            continue;
        }
        implementations.push_back(routine->ImplRef);
        leavesProlog = leavesProlog || routine->HasProlog();
        routine->PrologLine = -1;   // which so stays where it is
    }
    InsertPieces(FindImplementationInsertLine(GetModule()), whole);
    DeleteEntityList({routines.begin(), routines.end()});

    SortByPosition(implementations);
    for (auto item = implementations.rbegin(); item != implementations.rend(); ++item) {
        auto& implementation = static_cast<TProcItem&>(**item);
        auto& declaration = *implementation.DeclRef;
        CopyDeclarationToImplementation(declaration, implementation);
        // Nobody else says now that it is an overload, or how it is called.
        implementation.SetDirective(pdUnsafe, declaration.HasDirective(pdUnsafe));
        if (!declaration.WordsAfter.empty()) implementation.WordsAfter = declaration.WordsAfter;
        RewriteDeclaration(implementation);
        EditResult.AddEntityLine(implementation.LineNr);
    }
    return leavesProlog;
}

// Declaration and implementation say the same

static void TakeFromImplementation(TProcItem& declaration, const TProcItem& implementation) {
    declaration.MethodKind = implementation.MethodKind;
    declaration.Parameters = implementation.Parameters;
    auto* method = dynamic_cast<TMethodItem*>(&declaration);
    if (!method || method->GetBindingKind() != bkMessage) declaration.SetDataName(implementation.GetDataName());
    const auto hints = implementation.HintDirectives - declaration.HintDirectives;
    if (!hints) return;
    declaration.HintDirectives = declaration.HintDirectives + hints;
    declaration.WordsAfter += (declaration.WordsAfter.empty() ? L"" : L" ") + HintDirectivesToText(hints, L"; ") + L";";
}

void TPascalModuleEditor::SyncDeclarationImplementation() {
    auto* item = EntityAtCursor(false);
    const int line = EditorInterface->GetCursorPos().value_or(TTextPos{}).Line + 1;
    if (!item) throw EZERavuvException(Format(L"No entity found to synchronize at line %d", line));
    auto* routine = dynamic_cast<TProcItem*>(item);
    if (!routine) throw EZERavuvException(Format(L"Entity %s cannot be synchronized (line %d)", item->Name, line));
    if (!routine->DeclRef && !routine->ImplRef)
        throw EZERavuvException(Format(L"No declaration/implementation associated with %s (line %d)", item->Name, line));
    TEditBracket edit(*this);
    if (routine->DeclRef) TakeFromImplementation(*routine->DeclRef, *routine);
    else CopyDeclarationToImplementation(*routine, *routine->ImplRef);
    RewriteDeclaration(routine->DeclRef ? *routine->DeclRef : *routine->ImplRef);
}
