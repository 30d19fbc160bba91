#include "engine/editor/TypeGuesses.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/pascal/code/SelectedExpressions.h"
#include "engine/pascal/code/Statements.h"
#include "engine/text/Conditionals.h"
#include "engine/text/EvaluationOrder.h"
#include "engine/text/OneBranch.h"
#include "engine/text/SelectedCode.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/model/SharedDeclarations.h"

// Local variables, and what the code around the caret says of new names and types.

static constexpr wchar_t OnlyInRoutines[] = L"Operation only allowed on procedure and method implementations";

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
    for (auto child = copy->Children.rbegin(); child != copy->Children.rend(); ++child) {
        if (!belongs(**child)) continue;
        const TTextPos end{(*child)->GetEndLine(), (*child)->EndPos};
        if (HasCodeBehind(end)) break;   // below that line, a declaration would belong to what begins there
        return {LineBelowComments(Lines(), lanPascal, end), false};
    }
    const int begin = copy->GetBeginLine();
    const TTextPos heading{copy->GetHeaderEndLine(), copy->HeaderEndPos};
    const bool isFirst = kind == cskConst && !HasCodeBehind(heading);
    return {isFirst ? std::min(LineBelowComments(Lines(), lanPascal, heading), begin) : begin, true};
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
        const auto detector = CreateParamDetector(GetCursorItems().Container, *routine);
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

bool TPascalModuleEditor::DeclaresLocal(const TProcItem& routine, const std::wstring& name) const {
    TLines names;
    IfPossible([&] {
        for (auto& param : routine.NewParamList().Items)
            names.push_back(param.Name);
    });
    const auto copy = ParseRoutineCopy(routine);
    for (auto& child : copy->Children)
        if (child->Kind == ckField) Language().Validator().SplitNameList(child->Name, names);
    return std::any_of(names.begin(), names.end(), [&](auto& taken) { return SameText(taken, name); });
}

static bool AskLocalVariable(const TPascalModuleEditor& editor, const TProcItem& routine, TLocalVarData& data) {
    while (EngineDialogs().EditLocalVarData(data)) {
        if (!editor.DeclaresLocal(routine, data.Name)) return true;
        TQuestion question{
            Format(L"A variable or parameter named %s already exists.\r\nAdd new var %0:s anyway?", data.Name)};
        question.Kind = mtWarning;
        const auto answer = Prompts().Ask(question);
        if (answer != TAnswer::No) return answer == TAnswer::Yes;
    }
    return false;
}

// The target of an assignment, when nobody has declared it yet.
static bool IsNewName(const std::wstring& name, const TPascalParamDetector& detector, const TCodeItem* container) {
    return !(container && HasChildNamed(*container, name)) && !detector.IsKnownName(name) &&
           LanguageOfKind(lanPascal).Validator().IsValidName(ckField, name);
}

static void GuessLocalVariable(TPascalModuleEditor& editor, TProcItem& routine, TTextPos caret, TLocalVarData& data) {
    auto* container = editor.GetCursorItems().Container;
    const auto detector = editor.CreateParamDetector(container, routine);
    TPascalAssignmentAnalyzer statement(editor.Lines());
    statement.Analyze(caret.Line);
    if (!editor.EditorInterface->HasSelection() && statement.HasAssignment &&
        IsNewName(statement.Target, *detector, container)) {
        data.Name = statement.Target;
        caret = statement.Statement.Start;
    }
    if (auto word = Trim(editor.GetSelectedWord());
        data.Name.empty() && LanguageOfKind(lanPascal).Validator().IsValidName(ckField, word))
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
    AskForHiddenMember(*routine, data.Name);

    InsertLocalVariable(*this, *routine, data);
    if (data.CanInitialize && !data.InitText.empty()) {
        const TTextPos begin = BeginOf(*routine), first = FirstStatement(Lines(), begin);
        const int line = first.Line > begin.Line ? begin.Line + 1 : GiveStatementItsOwnLine(*this, first);
        InsertLines(line, {Spaces(EntityIndent(*routine) + Options.BlockIndention) + data.InitText});
    }
    CompleteUsesForType(data.TypeName, false);
}

// Explaining variables

namespace {
// The place before a selected expression where a variable can get its value.
struct TExplainingPlace {
    TTextPos Start;            // of the statement, or of "until": each round has its condition
    bool NeedsBlock = false;   // the statement belongs to "then", "do" and the like
};
}

static TExplainingPlace PlaceBefore(const TLines& source, TTextPos begin, TTextPos pos) {
    TStatementReader reader(source, begin);
    while (reader.Next() && reader.Token().End() <= pos) {}
    if (reader.Around().empty()) throw EZERavuvException(OnlyInRoutines);
    const auto& statement = reader.Around().back();
    if (statement.Part == TStatementReader::spLabels)
        throw EZERavuvException(L"A label needs a constant, and no variable");
    if (statement.Part != TStatementReader::spHead) return {statement.Start, statement.IsBranch};
    if (statement.Is(L"while"))
        throw EZERavuvException(
            L"\"while\" evaluates its condition in each round, and a variable would keep its value");
    if (statement.Is(L"repeat")) return {statement.Condition};
    return {statement.Start, statement.IsBranch};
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

// Behind the statement, with the ";" that follows it.
static TTextPos EndOfStatement(const TLines& source, TTextPos begin, TTextPos start) {
    TStatementReader reader(source, begin);
    while (reader.Next() && reader.Token().Start() < start) {}
    const size_t depth = reader.Around().size();
    while (reader.Next() && reader.Around().size() >= depth && reader.Around()[depth - 1].Start == start) {}
    return reader.Token().Is(L";") ? reader.Token().End() : reader.FormerEnd();
}

// Puts "begin" and "end" around the one statement of a branch. Gives its line.
static int GiveStatementItsBlock(TPascalModuleEditor& editor, TTextPos begin, TTextPos start) {
    const int step = editor.Options.BlockIndention;
    const bool sharesLine = !IsBlank(editor.GetSourceLine(start.Line).substr(0, size_t(start.Column)));
    const int indent = editor.LineIndent(start.Line);
    int above = start.Line - 1;
    while (above > begin.Line && editor.IsBlankLine(above))
        above--;
    const int outer = sharesLine ? indent : std::min(indent, editor.LineIndent(above));
    if (sharesLine) {
        editor.SplitLine(start);
        start = {start.Line + 1, int(LeadingWhiteSpaceCount(editor.GetSourceLine(start.Line + 1)))};
    }
    TTextPos end = EndOfStatement(OneBranchOfEach(editor.Lines(), editor.Conditionals(), start), begin, start);
    if (editor.Conditionals().BranchesAt(start.Line) != editor.Conditionals().BranchesAt(end.Line))
        throw EZERavuvException(L"The statement begins or ends inside a compiler directive");
    const bool isClosed = editor.GetSourceLine(end.Line).substr(0, size_t(end.Column)).ends_with(L';');
    if (editor.HasCodeBehind(end)) editor.SplitLine(end, outer);
    if (!isClosed) {
        auto last = editor.GetSourceLine(end.Line);
        editor.ReplaceLine(end.Line, last.insert(size_t(end.Column), L";"));
    }
    for (int line = start.Line; line <= end.Line; line++) {
        const auto text = editor.GetSourceLine(line);
        const int columns = editor.LineIndent(line) + outer + step - indent;
        if (!IsBlank(text))
            editor.ReplaceLine(line, Spaces(columns) + text.substr(LeadingWhiteSpaceCount(text)), rtConvert);
    }
    editor.InsertLines(end.Line + 1, {Spaces(outer) + (isClosed ? L"end;" : L"end")});
    editor.InsertLines(start.Line, {Spaces(outer) + L"begin"});
    return start.Line + 1;
}

static void CheckExpression(const TPascalModuleEditor& editor, const TProcItem& routine, const TTextRange& range,
                            TTextPos statement) {
    const auto begin = BeginOf(routine);
    const auto code = editor.TextIn(range);
    TCodeReader behind(editor.Lines(), lanPascal, range.End, NoCode);
    behind.Next();
    if (IsPartOfBlock(code) || IsPartOfStatement(code))
        throw EZERavuvException(L"The selection has only a part of a statement");
    const bool isStatement = range.IsEmpty() || (range.Start == statement && EndsStatement(behind));
    if (isStatement || !IsExpression(code) || behind.Is(L":=") || editor.IsChangedByCall(routine, range))
        throw EZERavuvException(L"The selection is no value");
    if (IsPartOfExpression(editor.Lines(), begin, range))
        throw EZERavuvException(L"The selection has only a part of an expression");
}

void TPascalModuleEditor::AddExplainingVariable() {
    auto* routine = dynamic_cast<TProcItem*>(EntityAtCursor(false));
    if (!routine || routine->ImplRef || routine->BeginPos < 1) throw EZERavuvException(OnlyInRoutines);
    const auto selection = EditorInterface->GetSelRect();
    if (!selection || IsBlank(EditorInterface->GetSelText())) throw EZERavuvException(L"No text selected to extract");
    const auto begin = BeginOf(*routine);
    if (selection->Start <= begin) throw EZERavuvException(OnlyInRoutines);
    if (routine->IsPureAsmProc) throw EZERavuvException(L"Operation not allowed on assembler routines");

    TEditBracket edit(*this);
    RefuseNoCode(Lines(), begin, *selection, lanPascal);
    const auto range = ExpressionIn(Lines(), begin, *selection);
    const auto expression = TextIn(range);
    const auto source = OneBranchOfEach(Lines(), Conditionals(), range.Start);
    const auto place = PlaceBefore(source, begin, range.Start);
    CheckExpression(*this, *routine, range, place.Start);
    if (const auto guard = GuardOf(source, place.Start, range.Start); !guard.empty()) AskForEarlyValue(guard);
    const TNameKinds names{
        [&](auto& name) {
            return DeclaresLocal(*routine, name) || FindInModule(GetModule(), name, {ckField, ckProperty});
        },
        [&](auto& name) {
            return FindInModule(GetModule(), name, {ckMethod, ckProcedure}) != nullptr;
        }};
    if (DependsOnOrder(source, lanPascal, place.Start, range, names)) AskForOtherOrder();

    const bool isInWith = std::ranges::any_of(StatementsAround(source, begin, range.Start), [](auto& each) {
        return each.Is(L"with") && each.Part != TStatementReader::spHead;
    });
    TLocalVarData data{.Name = isInWith ? L"LocalValue" : L"Value",   // its object may have a Value
                       .TypeName = SimpleType(L"Integer"),
                       .Mode = lvExplaining};
    if (CursorInRoutineBody()) {
        const auto detector = CreateParamDetector(GetCursorItems().Container, *routine);
        data.TypeName = detector->GetExpressionType(expression);
        if (detector->GetKnownType(expression).empty()) RefineTypeGuess(data.Name, data.TypeName);
    }
    if (!AskLocalVariable(*this, *routine, data)) return;
    AskForNewName(*routine, data.Name);

    ReplaceTextRange(range, data.Name);
    const int line = place.NeedsBlock ? GiveStatementItsBlock(*this, begin, place.Start)
                                      : GiveStatementItsOwnLine(*this, place.Start);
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
