#include "engine/editor/EntityCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/text/CodeReader.h"
#include "engine/text/Conditionals.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/ParamLists.h"

// Commands on whole routines: their declaration and their implementation.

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

std::wstring HandlerNameOf(std::wstring name) {
    constexpr std::wstring_view suffix = L"Event";
    if (name.size() > suffix.size() && SameText(std::wstring_view(name).substr(name.size() - suffix.size()), suffix))
        name.resize(name.size() - suffix.size());
    const bool hasPrefix = name.size() > 1 && UpperCase(name[0]) == L'T' && UpperCase(name[1]) == name[1];   // no Timer
    return hasPrefix ? name.substr(1) : name;
}

void TakeSignature(TProcItem& routine, const TDelegateItem& delegate) {
    routine.Parameters = delegate.Parameters;
    routine.MethodKind = delegate.MethodKind;
    routine.SetDataName(delegate.GetDataName());
    routine.CallConvention = delegate.CallConvention;
}

static void WriteNewRoutine(TPascalModuleEditor& editor, const TProcData& item, const TCodeItem& owner,
                            const TLines& prolog) {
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
    if (delegate) {
        item.Name = HandlerNameOf(delegate->Name);
        TakeSignature(item, *delegate);
    } else {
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

// Deleting

void TPascalModuleEditor::DeleteItem(TCodeItem& item) {
    if (item.Kind == ckUses || item.Kind == ckVariantSection) return DeleteEntity(*this, item);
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
    const int line = EntityLines(*halves[0]).Start.Line;
    const bool isLocal = routine->IsNestedProc();
    DeleteEntityList(halves);
    // Between local declarations and "begin" it had an empty line above it, too.
    TCodeReader behind(Lines(), lanPascal, {line, 0}, {tkComment, tkDirective});
    behind.Next();
    if (isLocal && behind.IsWord(L"begin") && behind.Start().Line == line && IsBlankLine(line - 1))
        DeleteSourceLines(line - 1, 1);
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
    for (auto* routine : routines)
        if (toInterface || routine->ImplRef) CheckNotBadFormat(*routine);   // its heading is written anew
    bool leavesProlog = false;
    {
        TEditBracket edit(*this);
        if (toInterface)
            DeclareInInterface(routines);
        else
            leavesProlog = MoveToImplementation(routines);
    }
    if (leavesProlog) Prompts().ShowMessage(PrologLeftMessage);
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
        if (!routine->ImplRef) continue;
        forwards.push_back(routine);   // whose comments go to the interface
        auto& [lines, selected] = declarations.back();
        const auto last = GetSourceLine(routine->GetEndLine());
        const auto prolog = PrologLines(*routine, Lines());
        lines.back() += TrimRight(last.substr(std::min(last.size(), size_t(routine->EndPos))));
        lines.insert(lines.begin(), prolog.begin(), prolog.end());
        selected = int(prolog.size());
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
            whole.push_back(PieceOf(*routine, Lines(), Conditionals()));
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

// Default values may stand in the declaration alone.
static std::wstring ParametersWithDefaults(const TProcItem& declaration, const TProcItem& implementation) {
    try {
        const TParamList declared(declaration.Parameters, lanPascal);
        TParamList params(implementation.Parameters, lanPascal);
        bool kept = false;
        for (size_t i = params.Items.size(); i--;) {   // those behind one that has a default have theirs
            auto& param = params.Items[i];
            const int at = declared.IndexOf(param.Name);
            if (at < 0 || !param.DefaultValue.empty()) break;
            auto& known = declared.Items[size_t(at)];
            if (known.DefaultValue.empty()) break;
            param.DefaultValue = known.DefaultValue;
            param.EqualSign = known.EqualSign;
            kept = true;
        }
        if (kept && !params.HasAttributes) return params.GetDeclaration();
    } catch (const EError&) {}   // somebody is still typing them
    return implementation.Parameters;
}

static void TakeFromImplementation(TProcItem& declaration, const TProcItem& implementation) {
    declaration.MethodKind = implementation.MethodKind;
    declaration.Parameters = ParametersWithDefaults(declaration, implementation);
    auto* method = dynamic_cast<TMethodItem*>(&declaration);
    if (!method || method->GetBindingKind() != bkMessage) declaration.SetDataName(implementation.GetDataName());
    const auto hints = implementation.HintDirectives - declaration.HintDirectives;
    if (!hints) return;
    declaration.HintDirectives = declaration.HintDirectives + hints;
    declaration.WordsAfter += (declaration.WordsAfter.empty() ? L"" : L" ") + HintDirectivesToText(hints, L"; ") + L";";
}

// It is half typed, or the short one of a body, which leaves all to the declaration.
static bool LacksResult(const TProcItem& heading) {
    return heading.MethodKind == mkFunction && heading.GetDataName().empty();
}

// The heading of a body may leave its parameters to the declaration. When there are statements, and none of them needs one,
// the user has removed them.
static bool MayLeaveParameters(const TProcItem& body, const TLines& source) try {
    const TParamList declared = body.DeclRef->NewParamList();
    const TTextPos heading{body.GetHeaderEndLine(), body.HeaderEndPos}, end{body.GetEndLine(), body.EndPos};
    bool isEmpty = true;
    for (TCodeReader reader(source, lanPascal, heading, NoCode); reader.Next() != tkEnd && reader.Start() < end;) {
        if (reader->TokenKind != tkWord || reader.IsWord(L"begin") || reader.IsWord(L"end")) continue;
        if (declared.IndexOf(reader.Token()) >= 0) return true;
        isEmpty = false;
    }
    return isEmpty;
} catch (const EError&) {
    return true;   // they can't be read
}

void TPascalModuleEditor::SyncDeclarationImplementation() {
    auto* item = EntityAtCursor(false);
    const int line = EditorInterface->GetCursorPos().value_or(TTextPos{}).Line + 1;
    if (!item) throw EZERavuvException(Format(L"No entity found to synchronize at line %d", line));
    auto* routine = dynamic_cast<TProcItem*>(item);
    if (!routine || LacksResult(*routine))
        throw EZERavuvException(Format(L"Entity %s cannot be synchronized (line %d)", item->Name, line));
    if (!routine->DeclRef && !routine->ImplRef)
        throw EZERavuvException(
            Format(L"No declaration/implementation associated with %s (line %d)", item->Name, line));
    CheckNotBadFormat(*routine);   // the other half would lose what could not be read
    TEditBracket edit(*this);
    const bool losesAll = routine->DeclRef && !routine->DeclRef->Parameters.empty() && routine->Parameters.empty();
    if (losesAll && !routine->HasResult() && MayLeaveParameters(*routine, Lines()))
        AskToGoOn(Format(L"Remove the parameters of %s from its declaration?", item->Name));
    if (routine->DeclRef)
        TakeFromImplementation(*routine->DeclRef, *routine);
    else
        CopyDeclarationToImplementation(*routine, *routine->ImplRef);
    RewriteDeclaration(routine->DeclRef ? *routine->DeclRef : *routine->ImplRef);
}
