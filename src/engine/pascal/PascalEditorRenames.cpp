#include "engine/editor/TextCommands.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/services/ParamLists.h"

// Renaming.

// An item's own code, and nothing that shares its lines.
static TTextRange CodeOf(const TCodeItem& item, bool withProlog) {
    const TTextPos end{item.GetEndLine(), item.EndPos};
    if (withProlog && item.HasProlog()) return {{item.GetFirstLine(), 0}, end};
    return {{item.LineNr, std::max(item.ItemStartPos - 1, 0)}, end};
}

bool TPascalModuleEditor::IdentifierOccurs(const std::wstring& name) const {
    TCodeReader reader(Lines(), TCodeReader::PlainText);
    while (reader.Next() != tkEnd)
        if (reader->TokenKind == tkWord && Language().SameIdentifier(reader.Token(), name)) return true;
    return false;
}

// Pieces of an entity

void TPascalModuleEditor::RenameInRoutineBody(TProcItem& routine, const TRename& rename) {
    auto& implementation = routine.ImplOrSelf();
    if (implementation.BadFormat || implementation.LineNr < 0) return;
    auto spared = rename;
    if (rename.OfLocal) SpareMembersInWith(implementation, spared);
    ReplaceIdentifiers(
        {{implementation.GetHeaderEndLine(), implementation.HeaderEndPos}, CodeOf(implementation, false).End}, spared);
}

void TPascalModuleEditor::RenameInBodies(TProcItem& routine, const TRename& rename) {
    auto& declaration = routine.DeclOrSelf();
    const auto bodies = declaration.Bodies();
    if (bodies.empty()) RenameInRoutineBody(declaration, rename);
    for (auto* body : bodies)
        RenameInRoutineBody(*body, rename);
}

void TPascalModuleEditor::RenameParameterUses(TProcItem& routine, const TDictionary& names, bool askForStrings) {
    TRename rename;
    rename.Names = names;
    rename.PlainText = Options.GetRippleRenameOptions().PlainText;
    rename.AskForStrings = askForStrings;
    rename.OfLocal = true;
    RenameInBodies(routine, rename);
    RenameInProlog(routine, names);
}

void TPascalModuleEditor::RenameInPrologChain(TCodeItem& item, const TRename& rename) {
    auto* routine = dynamic_cast<TProcItem*>(&item);
    for (auto* half : {&item, routine ? static_cast<TCodeItem*>(routine->ImplRef) : nullptr})
        if (half && half->LineNr >= 0 && half->HasProlog())
            ReplaceIdentifiersInLines(half->PrologLine, half->LineNr, rename);
}

void TPascalModuleEditor::RenameInProlog(TCodeItem& item, const TDictionary& names) {
    const auto& options = Options.GetRippleRenameOptions();
    if (!options.IncludeProlog) return;
    TRename rename;
    rename.Names = names;
    rename.PlainText = options.PlainText;
    RenameInPrologChain(item, rename);
}

void TPascalModuleEditor::RenameInMethodsOfClass(const TClassItem& item, const TRename& rename) {
    std::vector<TProcItem*> methods;
    item.CollectMethodImpls(methods);
    for (auto* method : methods)
        if (method->LineNr >= 0) ReplaceIdentifiers(CodeOf(*method, rename.IncludeProlog), rename);
}

// Routines

void TPascalModuleEditor::RenameEntity(TCodeItem& item, const std::wstring& oldName, const std::wstring& newName) {
    auto* routine = dynamic_cast<TProcData*>(&item);
    if (routine)
        RenameRoutine(*routine, oldName, newName);
    else
        TModuleEditor::RenameEntity(item, oldName, newName);
}

// Only the routine around it knows it.
void TPascalModuleEditor::RenameLocalRoutine(const TProcItem& routine, const std::wstring& newName) {
    auto* outer = dynamic_cast<TProcItem*>(routine.Parent);
    if (!outer || routine.Name == newName) return;
    TRename rename(routine.Name, newName, Options.GetRippleRenameOptions().PlainText);
    rename.OfLocal = true;
    RenameInRoutineBody(*outer, rename);
}

void TPascalModuleEditor::RenameRoutine(TProcItem& routine, const std::wstring& oldName, const std::wstring& newName) {
    TEditBracket edit(*this);
    auto& declaration = routine.DeclOrSelf();
    RenameLocalRoutine(declaration, newName);
    declaration.Name = newName;
    RewriteDeclaration(declaration);
    EditResult.AddEntityLine(declaration.LineNr);
    for (auto* implementation : declaration.Bodies()) {
        CopyDeclarationToImplementation(declaration, *implementation);
        RewriteDeclaration(*implementation);
    }
    RenamePropagation(declaration, oldName, newName);
}

void TPascalModuleEditor::RenamePropagation(const TCodeItem& item, const std::wstring& oldName,
                                            const std::wstring& newName) {
    if (oldName == newName || GetMethodRenameScope() == mrsNone || SplitTrailingNumber(oldName).Number >= 0) return;
    if (dynamic_cast<const TProcItem*>(item.Parent)) return;
    TEditBracket edit(*this);
    if (!IdentifierOccurs(oldName)) return;
    TRenameScopeData data;
    data.MemberKind = item.Kind;
    data.RenameScope = GetMethodRenameScope();
    data.FormerName = oldName;
    data.NewName = newName;
    data.PlainText = Options.GetRippleRenameOptions().PlainText;
    if (data.Edit() && data.RenameScope == mrsModule)
        ReplaceIdentifiersInLines(0, LineCount(), {oldName, newName, data.PlainText});
}

// Parameters

// The text with one parameter renamed: a type may have the same name.
static std::wstring RenameParam(const std::wstring& text, const TRename& rename) {
    std::wstring result;
    size_t from = 0;
    bool isName = true;
    for (auto tokenizer = CreateCodeTokenizer(text, lanPascal); tokenizer->NextToken() != tkEnd;) {
        if (tokenizer->Is(';'))
            isName = true;
        else if (tokenizer->TokenKind == tkSymbol && !tokenizer->Is(','))
            isName = false;
        const int name = isName && tokenizer->TokenKind == tkWord ? rename.Names.IndexOf(tokenizer->TokenText()) : -1;
        if (name < 0) continue;
        const size_t end = tokenizer->GetTextOffset();
        result.append(text, from, end - tokenizer->TokenText().size() - from) += rename.Names[size_t(name)].Value;
        from = end;
    }
    return result.append(text, from);
}

void TPascalModuleEditor::RenameParameterAt(TProcItem& routine, int index, const TRename& rename) {
    auto& declaration = routine.DeclOrSelf();
    const auto params = declaration.NewParamList();
    params.CheckNoAttributes();
    if (index < 0 || index >= int(params.Items.size())) return;
    TEditBracket edit(*this);
    RenameInBodies(declaration, rename);
    if (rename.IncludeProlog) RenameInPrologChain(declaration, rename);
    std::vector<TProcItem*> parts = declaration.Bodies();
    parts.push_back(&declaration);
    for (auto* half : parts) {
        if (half->LineNr < 0) continue;
        half->Parameters = RenameParam(half->Parameters, rename);
        RewriteDeclaration(*half);
    }
}

static int ParameterIndex(const TProcItem& routine, const std::wstring& name) {
    if (routine.BadFormat) throw EZERavuvException(L"Cannot refactor bad formatted method");
    const auto params = routine.NewParamList();
    return params.HasAttributes ? -1 : params.IndexOf(name);
}

// Renaming in a scope

static std::wstring IdentifierToRename(const TModuleEditor& editor) {
    auto& language = editor.Language();
    const auto text = Trim(editor.GetSelectedWord());
    if (!editor.EditorInterface->HasSelection()) {
        if (!language.IsReservedWord(text)) language.Validator().ValidateName(ckField, text);
        return text;
    }
    const auto word = text.substr(0, text.find_first_of(L" \t\r\n"));
    return language.IsReservedWord(word) || language.Validator().IsValidIdentifier(word) ? word : std::wstring();
}

void TPascalModuleEditor::RenameLocal() {
    auto* item = EntityAtCursor(true);
    const auto identifier = IdentifierToRename(*this);
    if (item && TCodeItems{ckLWTag, ckField, ckProperty, ckEvent, ckResClause}.Has(item->Kind)) item = item->Parent;
    RenameInScope(item, identifier);
}

void TPascalModuleEditor::RenameInScope(TCodeItem* item, const std::wstring& identifier) {
    TEditBracket edit(*this);
    if (!item) item = &GetModule();
    const auto& options = Options.GetRippleRenameOptions();
    TLWQRenameLocalData data;
    data.Item = item;
    data.DefaultScope = &RenameScopeContainer(*item);
    data.Text = identifier;
    data.PlainText = options.PlainText;
    data.IncludeProlog = options.IncludeProlog;
    data.SelectionScope = SelectionScope(*this);
    if (!EngineDialogs().RenameLocal(data) || !data.Scope) return;

    auto& scope = *data.Scope;
    TRename rename(data.Text, data.NewName, data.PlainText, data.IncludeProlog);
    if (&scope == data.SelectionScope.get()) return void(ReplaceIdentifiers(data.SelectionScope->Range, rename));
    if (scope.Kind == ckModule) return void(ReplaceIdentifiersInLines(0, LineCount(), rename));
    auto* routine = dynamic_cast<TProcItem*>(&scope);
    if (!routine) {
        ReplaceIdentifiers(CodeOf(scope, rename.IncludeProlog), rename);
        if (auto* type = dynamic_cast<TClassItem*>(&scope)) RenameInMethodsOfClass(*type, rename);
        return;
    }
    for (auto* inner = dynamic_cast<TProcItem*>(item); inner; inner = dynamic_cast<TProcItem*>(inner->Parent))
        rename.OfLocal |= DeclaresLocal(inner->ImplOrSelf(), data.Text);
    if (auto* outer = dynamic_cast<TProcItem*>(routine->Parent); outer && SameText(routine->Name, data.Text)) {
        rename.OfLocal = true;
        routine = outer;   // which calls it
    }
    if (int index = ParameterIndex(*routine, data.Text); index >= 0) return RenameParameterAt(*routine, index, rename);
    RenameInRoutineBody(*routine, rename);
    if (rename.IncludeProlog) RenameInPrologChain(dynamic_cast<TProcItem*>(item) ? *item : *routine, rename);
}
