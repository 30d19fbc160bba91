#include "engine/editor/TypeGuesses.h"
#include "engine/pascal/ParamDetection.h"
#include "engine/text/SelectedCode.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"

// Local variables, and what the code around the caret says of new names and types.

static constexpr wchar_t OnlyInRoutines[] = L"Operation only allowed on procedure and method implementations";
static constexpr TTokenKinds NoCode{tkComment, tkDirective};

static TTextPos BeginOf(const TProcItem& routine) { return {routine.BeginLineValue, routine.BeginPos - 1}; }

TProcItem* TPascalModuleEditor::CursorInRoutineBody() {
    auto* routine = dynamic_cast<TProcItem*>(EntityAtCursor(false));
    if (!routine || routine->ImplRef || routine->BeginPos < 1) return nullptr;
    const int line = EditorInterface->GetCursorPos().value_or(TTextPos{-1}).Line;
    return line >= routine->GetBeginLine() && line <= routine->GetBodyEndLine() ? routine : nullptr;
}

// Where local declarations go

static TFieldKind FieldKindOf(TCodeSectionKind section) {
    switch (section) {
    case cskVar: return fkInstance;
    case cskConst: return fkConst;
    case cskResourceString: return fkResourceString;
    default: return fkStatic;
    }
}

TPascalModuleEditor::TLocalSection TPascalModuleEditor::FindLocalSectionInsertLine(TProcItem& routine,
                                                                                   TCodeSectionKind kind) const {
    const auto copy = ParseRoutineCopy(routine);
    auto belongs = [=](const TCodeItem& item) {
        auto* field = dynamic_cast<const TFieldItem*>(&item);
        auto* section = dynamic_cast<const TCodeSectionItem*>(&item);
        return field ? field->FieldKind == FieldKindOf(kind) : section && section->SectionKind == kind;
    };
    // Below a line on which something else begins, a declaration would belong to that.
    auto endsLine = [this](int line, int pos) { return !HasCodeBehind({line, pos}); };
    for (auto child = copy->Children.rbegin(); child != copy->Children.rend(); ++child) {
        if (!belongs(**child)) continue;
        if (!endsLine((*child)->GetEndLine(), (*child)->EndPos)) break;
        return {(*child)->GetEndLine() + 1, false};
    }
    const int begin = copy->GetBeginLine();
    const bool isFirst = kind == cskConst && endsLine(copy->GetHeaderEndLine(), copy->HeaderEndPos);
    return {isFirst ? std::min(copy->GetHeaderEndLine() + 1, begin) : begin, true};
}

TPascalModuleEditor::TLocalSection TPascalModuleEditor::DeclareLocalVariable(TProcItem& routine, const std::wstring&,
                                                                             const std::wstring&) {
    return FindLocalSectionInsertLine(routine, cskVar);
}

static void InsertLocal(TPascalModuleEditor& editor, const TProcItem& routine, TPascalModuleEditor::TLocalSection place,
                        TCodeSectionKind kind, TLines lines) {
    const int indent = editor.EntityIndent(routine);
    IndentLines(lines, indent + editor.Options.BlockIndention);
    if (place.NeedsHeader) lines.insert(lines.begin(), Spaces(indent) + std::wstring(CodeSectionKindToText(kind)));
    editor.InsertLines(place.Line, lines);
}

void TPascalModuleEditor::InsertLocalDeclaration(TProcItem& routine, TCodeSectionKind kind, const TLines& text) {
    TEditBracket edit(*this);
    auto& implementation = routine.ImplOrSelf();
    GiveBodyItsOwnLine(implementation);
    InsertLocal(*this, implementation, FindLocalSectionInsertLine(implementation, kind), kind, text);
}

static void InsertLocalVariable(TPascalModuleEditor& editor, TProcItem& routine, const TLocalVarData& data) {
    editor.GiveBodyItsOwnLine(routine);
    auto place = editor.DeclareLocalVariable(routine, data.Name, data.TypeName);
    InsertLocal(editor, routine, place, cskVar, {data.Name + L": " + data.TypeName + L";"});
}

// Statements

static TTextPos FirstStatement(const TLines& source, TTextPos begin) {   // or the "end" of a body that has none
    TCodeReader reader(source, lanPascal, begin, NoCode);
    reader.Next();
    reader.Next();
    return reader.Start();
}

void TPascalModuleEditor::EndLastStatement(TTextPos begin, TTextPos end) {
    TCodeReader reader(Lines(), lanPascal, begin, NoCode);
    TTextPos behind;
    bool needsSemicolon = false;
    while (reader.Next() != tkEnd && reader.Start() < end) {
        behind = reader.End();
        needsSemicolon = !reader.Is(L";") && !reader.IsWord(L"begin") && !reader.IsWord(L"repeat");
    }
    if (!needsSemicolon) return;
    auto line = GetSourceLine(behind.Line);
    ReplaceLine(behind.Line, line.insert(size_t(behind.Column), L";"));
}

// The "end" in a line of the block that was open before it.
static std::optional<TTextPos> BlockEndIn(const TLines& source, int line) {
    TCodeReader reader(source, lanPascal, {line, 0}, NoCode);
    int depth = 0;
    while (reader.Next() != tkEnd && reader.Start().Line == line) {
        if (reader.IsWord(L"begin") || reader.IsWord(L"try") || reader.IsWord(L"case")) depth++;
        if (!reader.IsWord(L"end")) continue;
        if (!depth) return reader.Start();
        depth--;
    }
    return {};
}

// What stands at a place begins a line, so that a statement can be inserted before it. Gives the line.
static int GiveStatementItsOwnLine(TPascalModuleEditor& editor, TTextPos pos) {
    const auto before = Trim(editor.GetSourceLine(pos.Line).substr(0, size_t(pos.Column)));
    if (before.empty()) return pos.Line;
    const int indent = editor.LineIndent(pos.Line) + (before.ends_with(L';') ? 0 : *editor.Options.BlockIndention);
    editor.SplitLine(pos);
    const int line = pos.Line + 1;
    if (auto end = BlockEndIn(editor.Lines(), line)) {
        if (IsBlank(editor.GetSourceLine(line).substr(0, size_t(end->Column)))) return line;
        editor.SplitLine(*end);
    }
    editor.ReplaceLine(line, Spaces(indent) + Trim(editor.GetSourceLine(line)), rtConvert);
    return line;
}

// Guesses

static void RefineTypeGuess(const std::wstring& name, std::wstring& typeName) {
    if (!IsWeakTypeGuess(typeName)) return;
    if (auto known = TypeOfVariableName(name, lanPascal); !known.empty()) typeName = known;
}

template <class F> static void IfPossible(F guess) {
    try {
        guess();
    } catch (const EError&) {}   // the user says it himself
}

static std::wstring TypeAround(const TPascalParamDetector& detector, const TPascalAssignmentAnalyzer& statement,
                               TTextPos pos) {
    return detector.GetExpressionType(statement.IsBeforeAssignment(pos) ? statement.Value : statement.Target);
}

void TPascalModuleEditor::GuessNewParamType(TParamWizardData& data) {
    IfPossible([&] {
        auto* routine = CursorInRoutineBody();
        if (!routine) return;
        const auto caret = *EditorInterface->GetCursorPos();
        TPascalAssignmentAnalyzer statement(Lines());
        statement.Analyze(caret.Line);
        if (!statement.HasAssignment || statement.HasFor) return;
        data.ParamType = TypeAround(*CreateParamDetector(GetCursorItems().Container, *routine), statement, caret);
    });
    RefineTypeGuess(data.ParamName, data.ParamType);
}

void TPascalModuleEditor::GuessRoutineSignature(TProcItem& newRoutine) {
    try {
        auto* routine = CursorInRoutineBody();
        if (!routine) return;
        const auto caret = *EditorInterface->GetCursorPos();
        const auto detector = CreateParamDetector(newRoutine.GetOwnerItem(), *routine);
        newRoutine.Parameters = detector->BuildParams(CallArguments(Lines(), caret)).GetDeclaration();
        TPascalAssignmentAnalyzer statement(Lines());
        statement.Analyze(caret.Line);
        if (!statement.IsInValue(caret)) return;
        newRoutine.MethodKind = mkFunction;
        newRoutine.SetDataName(detector->GetExpressionType(statement.Target));
    } catch (const EError&) {
        const auto name = GetSelectedWord();
        if (Language().Validator().IsValidName(ckMethod, name)) newRoutine.Name = name;
    }
}

// Adding variables

static bool IsNameTaken(const TPascalModuleEditor& editor, const TProcItem& routine, const std::wstring& name) {
    TLines names;
    IfPossible([&] {
        for (auto& param : routine.NewParamList().Items)
            names.push_back(param.Name);
    });
    const auto copy = editor.ParseRoutineCopy(routine);
    for (auto& child : copy->Children)
        if (child->Kind == ckField) editor.Language().Validator().SplitNameList(child->Name, names);
    return std::any_of(names.begin(), names.end(), [&](auto& taken) { return SameText(taken, name); });
}

static bool AskLocalVariable(const TPascalModuleEditor& editor, const TProcItem& routine, TLocalVarData& data) {
    while (EngineDialogs().EditLocalVarData(data)) {
        if (!IsNameTaken(editor, routine, data.Name)) return true;
        TQuestion question{
            Format(L"A variable or parameter named %s already exists.\r\nAdd new var %0:s anyway?", data.Name)};
        question.Kind = mtWarning;
        const auto answer = Prompts().Ask(question);
        if (answer != TAnswer::No) return answer == TAnswer::Yes;
    }
    return false;
}

// The target of an assignment, when nobody has declared it yet.
static bool IsNewName(const std::wstring& name, const TPascalParamDetector& detector, const TProcItem& routine,
                      const TCodeItem* container) {
    return !(container && container->FindChildByScopedName(name)) && !detector.IsKnownName(name) &&
           !(routine.HasResult() && SameText(name, L"Result")) && Chrome().Validator().IsValidName(ckField, name);
}

static void GuessLocalVariable(TPascalModuleEditor& editor, TProcItem& routine, TTextPos caret, TLocalVarData& data) {
    auto* container = editor.GetCursorItems().Container;
    const auto detector = editor.CreateParamDetector(container, routine);
    TPascalAssignmentAnalyzer statement(editor.Lines());
    statement.Analyze(caret.Line);
    if (!editor.EditorInterface->HasSelection() && statement.HasAssignment &&
        IsNewName(statement.Target, *detector, routine, container)) {
        data.Name = statement.Target;
        caret = statement.Statement.Start;
    }
    if (auto word = Trim(editor.GetSelectedWord());
        data.Name.empty() && Chrome().Validator().IsValidName(ckField, word))
        data.Name = word;
    data.TypeName = TypeAround(*detector, statement, caret);
    RefineTypeGuess(data.Name, data.TypeName);
}

void TPascalModuleEditor::AddLocalVariable() {
    if (!Synchronizer().EnsureModuleCurrent()) return;
    auto* routine = CursorInRoutineBody();
    if (!routine) throw EZERavuvException(OnlyInRoutines);
    TEditBracket edit(*this);
    TLocalVarData data{.HasName = true, .CanInitialize = !routine->IsPureAsmProc};
    IfPossible([&] { GuessLocalVariable(*this, *routine, *EditorInterface->GetCursorPos(), data); });
    if (data.Name.empty()) {
        data.Name = L"I";
        data.TypeName = SimpleType(L"Integer");
    }
    if (!AskLocalVariable(*this, *routine, data)) return;

    InsertLocalVariable(*this, *routine, data);
    if (data.CanInitialize && !data.InitText.empty()) {
        const TTextPos begin = BeginOf(*routine), first = FirstStatement(Lines(), begin);
        const int line = first.Line > begin.Line ? begin.Line + 1 : GiveStatementItsOwnLine(*this, first);
        InsertLines(line, {Spaces(EntityIndent(*routine) + Options.BlockIndention) + data.InitText});
    }
    CompleteUsesForType(data.TypeName, false);
}

// Explaining variables

// The statement around a place in a body, before which another one can stand.
static TTextPos StatementAt(const TLines& source, TTextPos begin, TTextPos pos) {
    struct TBlock {
        TTextPos Start;
        bool HasStatements;   // rather than the branches of a "case", or handlers
    };
    std::vector<TBlock> blocks;
    TTextPos start = begin;
    bool begins = false;   // a statement, with the next token
    TCodeReader reader(source, lanPascal, begin, NoCode);
    while (reader.Next() != tkEnd && reader.Start() <= pos) {
        const bool isFirst = std::exchange(begins, false);
        if (isFirst) start = reader.Start();
        const bool isCase = reader.IsWord(L"case");
        if (isCase || reader.IsWord(L"begin") || reader.IsWord(L"try") || reader.IsWord(L"repeat")) {
            blocks.push_back({start, !isCase});
            begins = !isCase;
        } else if (blocks.empty())
            continue;
        else if (reader.Is(L";"))
            begins = blocks.back().HasStatements;
        else if (reader.IsWord(L"finally") || reader.IsWord(L"except"))
            begins = true;
        else if (reader.IsWord(L"end") || reader.IsWord(L"until")) {
            start = reader.IsWord(L"until") ? reader.Start() : blocks.back().Start;   // each round has its condition
            blocks.pop_back();
        } else if (isFirst && reader.IsWord(L"on")) {
            start = blocks.back().Start;
            blocks.back().HasStatements = false;
        }
    }
    return start;
}

// "(a + b)", and not "(a) + (b)".
static bool IsInParentheses(const std::wstring& text) {
    auto tokenizer = CreateCodeTokenizer(text, lanPascal);
    int depth = 0;
    do {
        tokenizer->NextToken();
        if (tokenizer->Is('(')) depth++;
        if (tokenizer->Is(')')) depth--;
    } while (depth > 0 && tokenizer->TokenKind != tkEnd);
    return text.starts_with(L'(') && !depth && tokenizer->GetTextOffset() == text.size();
}

static TLines AssignmentLines(const std::wstring& name, std::wstring value) {
    value = Trim(value);
    if (IsInParentheses(value)) value = Trim(value.substr(1, value.size() - 2));
    return SplitLines(name + L" := " + WithSemicolon(value, lanPascal));
}

// Gives its indentation. Before "until" it is the last one of the loop.
static int PrepareStatementBefore(TPascalModuleEditor& editor, const TProcItem& routine, int line) {
    TCodeReader reader(editor.Lines(), lanPascal, {line, 0}, NoCode);
    reader.Next();
    if (!reader.IsWord(L"until")) return editor.LineIndent(line);
    editor.EndLastStatement(BeginOf(routine), {line, 0});
    return editor.LineIndent(line) + editor.Options.BlockIndention;
}

void TPascalModuleEditor::AddExplainingVariable() {
    auto* routine = dynamic_cast<TProcItem*>(EntityAtCursor(false));
    if (!routine || routine->ImplRef || routine->BeginPos < 1) throw EZERavuvException(OnlyInRoutines);
    const auto selection = EditorInterface->GetSelRect();
    const auto expression = EditorInterface->GetSelText();
    if (!selection || IsBlank(expression)) throw EZERavuvException(L"No text selected to extract");
    if (selection->Start <= BeginOf(*routine)) throw EZERavuvException(OnlyInRoutines);
    if (routine->IsPureAsmProc) throw EZERavuvException(L"Operation not allowed on assembler routines");

    TEditBracket edit(*this);
    TLocalVarData data{.Name = L"Value", .TypeName = SimpleType(L"Integer"), .Mode = lvExplaining};
    if (CursorInRoutineBody()) {
        data.TypeName = CreateParamDetector(GetCursorItems().Container, *routine)->GetExpressionType(expression);
        RefineTypeGuess(data.Name, data.TypeName);
    }
    if (!AskLocalVariable(*this, *routine, data)) return;

    const auto range = TrimmedRange(Lines(), *selection, lanPascal);
    const auto statement = StatementAt(Lines(), BeginOf(*routine), range.Start);
    ReplaceTextRange(range, data.Name);
    const int line = GiveStatementItsOwnLine(*this, statement);
    auto lines = AssignmentLines(data.Name, expression);
    lines[0].insert(0, Spaces(PrepareStatementBefore(*this, *routine, line)));
    InsertLines(line, lines);
    TLineMarker assignment(*this, line);
    InsertLocalVariable(*this, *routine, data);
    EditorInterface->SetCursorPos({assignment.Line, int(LeadingWhiteSpaceCount(GetSourceLine(assignment.Line)))});
    CompleteUsesForType(data.TypeName, false);
}

void TPascalModuleEditor::NormalizeLocalVarsAtCursor() {
    auto* routine = dynamic_cast<TProcItem*>(EntityAtCursor(false));
    if (!routine) throw EZERavuvException(L"No method or procedure at cursor position");
    NormalizeLocalVarsOfSelection({routine});
}
