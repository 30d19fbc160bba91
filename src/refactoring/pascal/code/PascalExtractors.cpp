#include "refactoring/pascal/code/PascalExtractors.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/code/ParamDetection.h"
#include "engine/pascal/code/SelectedExpressions.h"
#include "engine/pascal/code/Statements.h"
#include "engine/text/CodeReader.h"
#include "engine/text/OneBranch.h"
#include "engine/text/SelectedCode.h"
#include "refactoring/pascal/code/CalledRoutines.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "session/MainOptions.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/PascalRecords.h"
#include "sourcemodel/services/Preferences.h"

static constexpr wchar_t UnknownType[] = L"var";   // for which the dialog asks

enum TRenamedWords : uint8_t { rwAll, rwAssigned };

static std::wstring RenameWord(const std::wstring& code, std::wstring_view from, const std::wstring& to,
                               TRenamedWords which = rwAll) {
    std::wstring text;
    size_t copied = 0;
    bool afterDot = false;
    for (auto tokenizer = CreateCodeTokenizer(code, lanPascal); tokenizer->NextToken() != tkEnd;) {
        const bool isName = tokenizer->TokenKind == tkWord && !afterDot && SameText(tokenizer->TokenText(), from);
        afterDot = tokenizer->Is('.');
        if (!isName) continue;
        const size_t end = tokenizer->GetTextOffset();
        if (which == rwAssigned && !TrimView(std::wstring_view(code).substr(end)).starts_with(L":=")) continue;
        text.append(code, copied, end - from.size() - copied) += to;
        copied = end;
    }
    return text.append(code, copied);
}

// "inherited;" calls the method of its own name with its own parameters.
static std::wstring NameInherited(const std::wstring& code, const std::wstring& call, const TSourceLanguage& language) {
    std::wstring text;
    size_t copied = 0, behind = 0;   // the word; 0: another one came last
    auto tokenizer = CreateCodeTokenizer(code, lanPascal);
    do {
        tokenizer->NextToken();
        if (tokenizer->TokenKind == tkComment) continue;
        const bool isNamed = tokenizer->TokenKind == tkWord && !language.IsReservedWord(tokenizer->TokenText());
        if (behind && !isNamed) {
            text.append(code, copied, behind - copied) += L" " + call;
            copied = behind;
        }
        const bool isInherited = tokenizer->TokenKind == tkWord && SameText(tokenizer->TokenText(), L"inherited");
        behind = isInherited ? size_t(tokenizer->GetTextOffset()) : 0;
    } while (tokenizer->TokenKind != tkEnd);
    return text.append(code, copied);
}

// The selection

static TLines SourceAround(const TModuleEditor& editor, const TTextRange& selection) {
    return OneBranchOfEach(editor.Lines(), editor.Conditionals(), selection.Start);
}

void TPascalMethodExtractorBase::ReadSelection() {
    TMethodExtractorBase::ReadSelection();
    auto* item = FindChildItemAt(Editor.GetModule(), Selection.Start.Line, Selection.Start.Column);
    Innermost = Enclosing = dynamic_cast<TProcItem*>(item);
    while (Enclosing && dynamic_cast<TProcItem*>(Enclosing->Parent))
        Enclosing = static_cast<TProcItem*>(Enclosing->Parent);
    const bool isInBody = Innermost && !Innermost->ImplRef && Innermost->BeginPos > 0 &&
                          Selection.Start > BeginOfBody() &&
                          Selection.End <= TTextPos{Innermost->BodyEndLineValue, Innermost->BodyEndPos - 1};
    if (!isInBody) throw EZERavuvException(L"No method implementation selected");
    if (!BeginsStatement()) LeaveOutSemicolon();
    const auto& function = OwnerOfResult();
    if (function.HasResult() && !Pascal.DeclaresLocal(*Innermost, function.Name))   // Sum := 1
        SelectedText = RenameWord(SelectedText, function.Name, L"Result", rwAssigned);
    SelectedText = NameInherited(SelectedText, Innermost->Name + Innermost->GetParenthesizedParams(),
                                 Editor.Language());
    if (IsPartOfBlock(SelectedText)) throw EZERavuvException(L"The selection has only a part of a block");
    if (IsPartOfStatement(SelectedText)) throw EZERavuvException(L"The selection has only a part of a statement");
    if (IsExpression(SelectedText) && IsPartOfExpression(Editor.Lines(), BeginOfBody(), Selection))
        throw EZERavuvException(L"The selection has only a part of an expression");
    Target = dynamic_cast<TClassItem*>(Enclosing->DeclOrSelf().Parent);
    if (Target && !Target->Classifier().ChildKinds.Has(ckMethod))
        throw EZERavuvException(L"Cannot extract method for this type");
    CheckStatementsAround();
    CollectLocals();
    ReadDeclared();
    AskForCounters();
}

TTextPos TPascalMethodExtractorBase::BeginOfBody() const {
    return {Innermost->BeginLineValue, Innermost->BeginPos - 1};
}

void TPascalMethodExtractorBase::CheckStatementsAround() const {
    const auto source = SourceAround(Editor, Selection);
    for (auto& statement : StatementsAround(source, BeginOfBody(), Selection.Start))
        if (statement.Is(L"with") && statement.Part == TStatementReader::spBranch)
            throw EZERavuvException(
                L"The selection stands below \"with\", whose members a method of its own doesn't know");
    const auto jumps = JumpsOutOf(source, BeginOfBody(), Selection);
    if (!jumps.Impossible.empty()) RefuseJump(jumps.Impossible);
    if (!jumps.Lost.empty()) Editor.AskForLostJump(jumps.Lost);
}

bool TPascalMethodExtractorBase::BeginsStatement() const {
    TStatementReader reader(SourceAround(Editor, Selection), BeginOfBody());
    while (reader.Next() && reader.Token().Start() < Selection.Start) {}
    return !reader.Around().empty() && reader.Around().back().Start == reader.Token().Start();
}

// Total := «Price * Count;»   It was selected with the rest of the line.
void TPascalMethodExtractorBase::LeaveOutSemicolon() {
    const auto value = RangeOfValue(Editor.Lines(), Selection, lanPascal);
    if (IsExpression(Editor.TextIn(value))) EndSelectionAt(value.End);
}

// A call alone may be either; what is used as a value has code around it.
std::wstring TPascalMethodExtractorBase::ExpressionType() const {
    if (!IsExpression(SelectedText) || BeginsStatement()) return {};
    return TPascalParamDetector(Pascal, *Innermost, Target).GetExpressionType(Trim(SelectedText));
}

// What it uses

static std::wstring TypeOf(const TInlineVariable& variable, const TPascalParamDetector& detector) {
    if (!variable.Type.empty()) return variable.Type;
    const auto type = detector.GetKnownType(variable.Value.empty() ? variable.Name : variable.Value);
    return type.empty() ? UnknownType : type;
}

void TPascalMethodExtractorBase::CollectLocals() {
    const auto used = UsedIdentifiers(SelectedText, lanPascal);
    TLines needed = used;   // with what the types of its variables need
    std::vector<std::unique_ptr<TProcItem>> copies;
    const TProcItem* inner = nullptr;
    for (auto* routine = Innermost; routine; routine = dynamic_cast<TProcItem*>(routine->Parent)) {
        copies.push_back(Pascal.ParseRoutineCopy(*routine, std::exchange(inner, routine)));
        for (auto& child : copies.back()->Children) {
            auto* field = dynamic_cast<const TFieldItem*>(child.get());
            TLines names;
            if (field && field->FieldKind == fkInstance)
                Editor.Language().Validator().SplitNameList(field->Name, names);
            for (auto& name : names) {
                if (!IsUsed(used, name) || Locals.Contains(name)) continue;
                Locals.Add(name, field->GetDataName());
                std::ranges::copy(UsedIdentifiers(field->GetDataName(), lanPascal), std::back_inserter(needed));
            }
        }
    }
    for (auto& copy : copies)
        CheckDeclarations(*copy, needed);

    const TPascalParamDetector detector(Pascal, *Innermost, Target);
    for (auto& variable : InlineVariablesAt(SourceAround(Editor, Selection), BeginOfBody(), Selection.Start))
        if (IsUsed(used, variable.Name)) Locals.SetValue(variable.Name, TypeOf(variable, detector));
}

void TPascalMethodExtractorBase::ReadDeclared() {
    const auto source = SourceAround(Editor, Selection);
    for (auto& variable : InlineVariablesAt(source, BeginOfBody(), Selection.End)) {
        const bool isDeclaredHere = variable.Statement >= Selection.Start;
        if (!isDeclaredHere || !IsUsedBehind(source, BeginOfBody(), Selection.End, variable)) continue;
        variable.Type = TypeOf(variable, {Pascal, *Innermost, Target});
        Declared.push_back(variable);
    }
}

void TPascalMethodExtractorBase::AskForDeclared() const {
    TLines names;
    for (auto& variable : Declared)
        names.push_back(variable.Name);
    Editor.AskForLostVariables(names);
}

// Two names of the same memory can't be parted.
static void CheckAbsolute(const TFieldItem& variable, const TLines& used) {
    const auto target = AbsoluteTarget(variable.GetDataName());
    if (!target.empty() && (IsUsed(used, variable.Name) || IsUsed(used, target)))
        throw EZERavuvException(
            Format(L"%s is declared \"absolute %s\", and would no longer be that variable", variable.Name, target));
}

// The constants, types and routines of a routine stay where they are.
void TPascalMethodExtractorBase::CheckDeclarations(const TProcItem& routine, const TLines& used) const {
    auto check = [&](const TCodeItem& item) {
        if (IsUsed(used, item.Name) && !Locals.Contains(item.Name))
            throw EZERavuvException(
                Format(L"%s is declared in %s, and nothing outside can use it", item.Name, routine.Name));
    };
    for (auto& child : routine.Children) {
        auto* field = dynamic_cast<const TFieldItem*>(child.get());
        if (field && field->FieldKind == fkInstance) {
            CheckAbsolute(*field, used);
            continue;
        }
        check(*child);
        if (child->Kind != ckEnum) continue;
        for (auto& value : child->Children)
            check(*value);
    }
}

static bool Holds(const TProcItem& outer, const TCodeItem* item) {
    while (item && item != &outer)
        item = item->Parent;
    return item;
}

static std::vector<const TProcItem*> WithLocalRoutines(const TProcItem& outer) {
    std::vector<const TProcItem*> routines{&outer};
    for (size_t i = 0; i < routines.size(); i++)
        for (auto& child : routines[i]->Children)
            if (auto* local = dynamic_cast<const TProcItem*>(child.get())) routines.push_back(local);
    return routines;
}

// The locals that code around the selection uses, also that of local routines. These may have others of the same name.
TLines TPascalMethodExtractorBase::SharedLocals() const {
    TLines names;
    for (auto* each : WithLocalRoutines(*Enclosing)) {
        auto& routine = *each;
        const TTextPos begin{routine.BeginLineValue, routine.BeginPos - 1},
            end{routine.BodyEndLineValue, routine.BodyEndPos - 1};
        if (routine.BeginPos < 1) continue;
        const auto code = &routine == Innermost
                              ? Editor.TextIn({begin, Selection.Start}) + L" ; " + Editor.TextIn({Selection.End, end})
                              : Editor.TextIn({begin, {routine.GetEndLine() + 1, 0}});   // and bodies in other branches
        const auto used = UsedIdentifiers(code, lanPascal);
        for (auto& [name, type] : Locals)
            if (IsUsed(used, name) && (Holds(routine, Innermost) || !Pascal.DeclaresLocal(routine, name)))
                names.push_back(name);
    }
    return names;
}

// "for I := ...", "for each I in ..."
static std::wstring LoopVariable(TCodeReader& behindFor) {
    do
        behindFor.Next();
    while (behindFor.IsWord(L"each") || behindFor.IsWord(L"var"));
    return std::wstring(behindFor.Token());
}

static TLines LoopVariables(const std::wstring& code) {
    TLines names;
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    while (reader.Next() != tkEnd)
        if (reader.IsWord(L"for")) names.push_back(LoopVariable(reader));
    return names;
}

// A loop counts with no "var" parameter, so what follows doesn't get the value that it leaves behind.
void TPascalMethodExtractorBase::AskForCounters() const {
    const auto source = SourceAround(Editor, Selection);
    for (auto& name : LoopVariables(SelectedText)) {
        if (!Pascal.DeclaresLocal(*Innermost, name)) continue;
        auto isReadIn = [&](const TProcItem* routine) {
            if (routine == Innermost) return IsReadBehind(source, BeginOfBody(), Selection, name);
            const TTextPos begin{routine->BeginLineValue, routine->BeginPos - 1},
                end{routine->BodyEndLineValue, routine->BodyEndPos - 1};
            return !Pascal.DeclaresLocal(*routine, name) && IsReadFirst(source, begin, {begin, end}, name);
        };
        if (std::ranges::any_of(WithLocalRoutines(*Innermost), isReadIn)) Editor.AskForLostValue(name);
    }
}

// Those of the loops and exception handlers around the selection, which nobody changes.
TLines TPascalMethodExtractorBase::RunningVariables() const {
    TLines names;
    for (auto& statement : StatementsAround(SourceAround(Editor, Selection), BeginOfBody(), Selection.Start)) {
        const bool hasOne = statement.Is(L"for") || statement.Is(L"on");
        if (!hasOne || statement.Part != TStatementReader::spBranch) continue;
        TCodeReader reader(Editor.Lines(), lanPascal, statement.Start, NoCode);
        reader.Next();
        names.push_back(LoopVariable(reader));
    }
    return names;
}

// "TFoo.TBar<T>" and "array of Byte", but not "array[0..9] of Byte" or "(One, Two)".
static bool CanBeParameterType(const std::wstring& type, TVariableUse use) {
    if (type == UnknownType) return true;
    TCodeReader reader(SplitLines(type), lanPascal, {}, NoCode);
    reader.Next();
    if (reader.IsWord(L"array")) {   // which takes arrays of any size, and can't give them another one
        reader.Next();
        return reader.IsWord(L"of") && use != vuAssigned;
    }
    const bool hasName = reader.IsWord(L"string") || reader.IsWord(L"file") ||
                         (reader->TokenKind == tkWord && !Chrome().IsReservedWord(reader.Token()));
    if (!hasName) return false;
    reader.Next();
    return reader->TokenKind == tkEnd || reader.Is(L".") || reader.Is(L"<");
}

void TPascalMethodExtractorBase::CheckParameter(const TParam& param, TVariableUse use) const {
    if (!CanBeParameterType(param.TypeName, use))
        throw EZERavuvException(Format(L"%s would have to be a parameter, and no parameter can have the type \"%s\"",
                                       param.Name, param.TypeName));
    CheckTypeIsKnown(param);
}

void TPascalMethodExtractorBase::CheckTypeIsKnown(const TParam& param) const {
    const bool isInInterface = Target && Target->LineNr < Editor.GetModule().ImplLineNr;
    if (isInInterface && DeclaresInImplementation(Pascal, UsedIdentifiers(param.TypeName, lanPascal)))
        throw EZERavuvException(
            Format(L"%s would have to be a parameter, and the interface part doesn't know its type %s", param.Name,
                   param.TypeName));
}

// A class or an interface, of which only the reference is passed
bool TPascalMethodExtractorBase::IsReference(const std::wstring& typeName) const {
    static constexpr TCodeItems references{ckClass, ckInterface};
    if (auto* type = Editor.GetModule().FindItemByArityName(typeName, TPascalModuleEditor::TypeKinds))
        return references.Has(type->Kind);
    std::wstring moduleName;
    return Editor.FindType(typeName, references, moduleName);
}

// A method of a record may change it. A function without arguments may lack its brackets.
bool TPascalMethodExtractorBase::MayChangeItself(const std::wstring& name, const std::wstring& typeName,
                                                 const TVariableUses& uses) const {
    auto& module = Editor.GetModule();
    if (!IsPascalRecord(module, typeName)) return false;
    if (uses.RunsMethodOf(name)) return true;
    auto* record = FindNamedType(module, typeName, ClassKinds);
    const auto used = UsedIdentifiers(SelectedText, lanPascal);
    return record && std::ranges::any_of(record->Children, [&](auto& member) {
               return member->Kind == ckMethod && IsUsed(used, name + L"." + member->Name);
           });
}

TParamModifier TPascalMethodExtractorBase::ModifierOf(const std::wstring& typeName, TVariableUse use) const {
    const bool isSimple = DataTypeOfName(lanPascal, typeName) < dtPointer;
    return isSimple || use == vuAssigned || (use != vuRead && !IsReference(typeName)) ? pmVar : pmConst;
}

bool TPascalMethodExtractorBase::NeedsValue(const std::wstring& name) const {
    return IsReadFirst(SourceAround(Editor, Selection), BeginOfBody(), Selection, name);
}

// From one round of a loop to the next, or from one call of a local routine to the next
bool TPascalMethodExtractorBase::KeepsValue(const std::wstring& name, const std::wstring& type) const {
    const auto source = SourceAround(Editor, Selection);
    const bool runsAgain = Innermost != Enclosing ||
                           std::ranges::any_of(StatementsAround(source, BeginOfBody(), Selection.Start),
                                               [](auto& each) { return each.IsLoop(); });
    return runsAgain && CanBeParameterType(type, vuAssigned) && NeedsValue(name);
}

// An object stays the same value when its fields change.
bool TPascalMethodExtractorBase::ChangesValue(TVariableUse use, const std::wstring& typeName) const {
    return use == vuAssigned || (use == vuFilled && !IsReference(typeName));
}

TVariableUses TPascalMethodExtractorBase::ReadUses() const {
    const bool isStatement = ExpressionType().empty();
    TVariableUses uses(isStatement ? WithSemicolon(SelectedText, lanPascal) : SelectedText, Editor.Language());
    const TCalledRoutines routines(Pascal, *Innermost, Target);
    for (auto& argument : uses.Arguments)
        uses.Add(argument.Variable, routines.UseOf(argument));
    return uses;
}

TVariableUse TPascalMethodExtractorBase::UseOf(const std::wstring& name, const std::wstring& typeName,
                                               const TVariableUses& uses) const {
    return MayChangeItself(name, typeName, uses) ? std::max(vuFilled, uses[name]) : uses[name];
}

// Whose "Result" the selection means. A local procedure has none, but may declare one.
const TProcItem& TPascalMethodExtractorBase::OwnerOfResult() const {
    auto* routine = Innermost;
    while (auto* outer = dynamic_cast<TProcItem*>(routine->Parent)) {
        if (routine->DeclOrSelf().HasResult() || Pascal.DeclaresLocal(*routine, L"Result")) break;
        routine = outer;
    }
    return routine->DeclOrSelf();
}

TParam TPascalMethodExtractorBase::ResultParameter(const TVariableUses& uses) const {
    const std::wstring name = L"Result", type = OwnerOfResult().GetDataName();
    const auto use = UseOf(name, type, uses);
    const bool isPassed = use != vuRead && ModifierOf(type, use) == pmVar;   // TryStrToInt(S, Result)
    return {isPassed || !IsExpression(SelectedText) ? pmVar : pmNone, name, type, {}};
}

TParamList TPascalMethodExtractorBase::UsedParameters(bool canChange) const {
    const auto used = UsedIdentifiers(SelectedText, lanPascal), shared = SharedLocals();
    const auto counters = LoopVariables(SelectedText), running = RunningVariables();
    auto isCounter = [&](auto& name) { return IsUsed(counters, name) || IsUsed(running, name); };
    const auto uses = ReadUses();
    TParamList params(lanPascal);
    for (auto& [name, type] : Locals) {
        const bool isShared = IsUsed(shared, name) && (!IsUsed(counters, name) || NeedsValue(name));
        if (!isShared && !KeepsValue(name, type)) continue;
        const auto use = UseOf(name, type, uses);
        params.Items.push_back({isCounter(name) ? pmNone : ModifierOf(type, use), name, type, {}});
        CheckParameter(params.Items.back(), use);
    }
    for (auto* routine = Innermost; routine; routine = dynamic_cast<TProcItem*>(routine->Parent))
        for (auto& param : routine->DeclOrSelf().NewParamList().Items) {
            if (!IsUsed(used, param.Name) || params.IndexOf(param.Name) >= 0) continue;
            CheckTypeIsKnown(param);
            params.Items.push_back(param);
            auto& [modifier, name, type, value, equalSign] = params.Items.back();
            value.clear();
            const bool changes = ChangesValue(UseOf(name, type, uses), type);
            if (modifier == pmOut || (modifier == pmNone && changes && !isCounter(name))) modifier = pmVar;
        }
    if (OwnerOfResult().HasResult() && IsUsed(used, L"Result")) params.Items.push_back(ResultParameter(uses));
    for (auto& param : params.Items)
        param.Name = ParameterFor(param.Name);
    if (!canChange)
        for (auto& param : params.Items)
            if (param.Modifier == pmVar) param.Modifier = pmNone;
    return params;
}

// Before the selection. A local routine may have set it.
bool TPascalMethodExtractorBase::LacksValue(const std::wstring& name) const {
    const auto params = Innermost->DeclOrSelf().NewParamList();
    const int index = params.IndexOf(name);
    const bool isOut = index >= 0 && params.Items[size_t(index)].Modifier == pmOut;
    const bool beginsWithout = Locals.Contains(name) || SameText(name, L"Result") || isOut;
    return beginsWithout && WithLocalRoutines(*Enclosing).size() == 1 &&
           !MayBeSetBefore(SourceAround(Editor, Selection), BeginOfBody(), Selection.Start, name);
}

// A property has only a result to hand back. A variable without a value gets it from the call: TryStrToInt(S, N)
void TPascalMethodExtractorBase::CheckCallsChangeNone(const TParamList& params) const {
    const auto uses = ReadUses();
    for (auto& argument : uses.Arguments) {
        const int index = params.IndexOf(ParameterFor(argument.Variable));
        if (index < 0) continue;
        const auto use = uses[argument.Variable];
        const bool getsValue = use != vuRead && LacksValue(argument.Variable);
        if (getsValue || ChangesValue(use, params.Items[size_t(index)].TypeName))
            throw EZERavuvException(Format(L"The code changes %s, which a property cannot do", argument.Variable));
    }
}

// What the selection calls "Result". A function has its own, and so has everything in Chrome.
std::wstring TPascalMethodExtractorBase::ResultName() const {
    if (!IsExpression(SelectedText) && Pascal.IsDelphi() && !ReturnsDeclared()) return L"Result";
    return IsUsed(UsedIdentifiers(SelectedText, lanPascal), L"AResult") ? L"FormerResult" : L"AResult";
}

// Also where a procedure has declared that name
std::wstring TPascalMethodExtractorBase::ParameterFor(const std::wstring& variable) const {
    return SameText(variable, L"Result") ? ResultName() : variable;
}

std::wstring TPascalMethodExtractorBase::WithResult(const std::wstring& call) const {
    return RenameWord(call, ResultName(), L"Result");
}

void TPascalMethodExtractorBase::TakeParameters(const std::wstring& proposed, const std::wstring& chosen,
                                                const TDictionary& renamed) {
    ReadNewNames(proposed, chosen, renamed);
    const TParamList params(chosen, lanPascal);
    std::erase_if(Locals, [&](auto& local) {
        const auto name = ParameterFor(local.Name);
        return params.IndexOf(name) >= 0 || NewNames.Contains(name);
    });
    const auto used = UsedIdentifiers(SelectedText, lanPascal);
    for (auto& each : NewNames)
        if (IsUsed(used, each.Value))
            AskToGoOn(Format(L"The selection uses the name %s already, and it would mean something else there.\r\n"
                             L"Use it anyway?",
                             each.Value));
}

TLines TPascalMethodExtractorBase::BuildBody(const std::wstring& resultType) const {
    auto code = RenameWord(TrimRight(SelectedText), L"Result", ResultName());
    for (auto& [former, name] : NewNames)
        code = RenameWord(code, former, name);
    auto lines = SplitLines(EndsStatement() ? code : WithSemicolon(code, lanPascal));
    const int step = Editor.Options.BlockIndention;
    RemoveCommonIndent(lines, Editor.Options.IndentWidth());
    if (!resultType.empty() && IsExpression(SelectedText))
        lines[0] = L"Result := " + Trim(lines[0]);
    else if (!resultType.empty())
        lines.push_back(ReturnsDeclared() ? L"Result := " + Declared[0].Name + L";" : L"Result := ; // TODO:");
    IndentLines(lines, step);
    lines.insert(lines.begin(), L"begin");
    lines.emplace_back(L"end;");
    TLines declarations;
    for (auto& [name, type] : Locals)
        declarations.push_back(Spaces(step) + name + L": " + type + L";");
    if (!declarations.empty()) declarations.insert(declarations.begin(), L"var");
    lines.insert(lines.begin(), declarations.begin(), declarations.end());
    return lines;
}

// Methods and procedures

void TPascalMethodExtractor::Execute() {
    Editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(Editor);
    ReadSelection();
    if (!Declared.empty() && !ReturnsDeclared()) AskForDeclared();
    Target ? ExtractMethod() : ExtractProcedure();
    Editor.EditorInterface->FocusEditor();
}

void TPascalMethodExtractor::Describe(TProcItem& item) const {
    item.DetachedOwner = Target ? static_cast<TCodeItem*>(Target) : &Editor.GetModule();
    item.Name = item.DetachedOwner->UniqueChildName(L"NewMethod");
    item.Parameters = UsedParameters(true).GetDeclaration();
    const auto type = ReturnsDeclared() ? Declared[0].Type : ExpressionType();
    item.MethodKind = type.empty() ? mkProcedure : mkFunction;
    item.SetDataName(type);
}

static std::wstring ResultTypeOf(const TProcItem& routine) { return routine.HasResult() ? routine.GetDataName() : L""; }

// "var Total := NewMethod(A);" where the selection declares Total for the code behind it
std::wstring TPascalMethodExtractor::ReplacingCode(const TProcItem& item) const {
    const auto call = WithResult(GetCallText(item));
    if (!ReturnsDeclared()) return call;
    if (!item.HasResult()) {   // the user wants it so
        AskForDeclared();
        return call;
    }
    const bool staysDeclared = Mode == exmLeave;
    return (staysDeclared ? L"" : L"var ") + Declared[0].Name + L" := " + call;
}

// Code of a recursive routine calls it from above.
void TPascalMethodExtractor::DeclareEnclosing() {
    const bool isCalled = IsUsed(UsedIdentifiers(SelectedText, lanPascal), Enclosing->Name);
    if (!isCalled || Enclosing->DeclRef || !Pascal.IsDelphi()) return;
    auto declaration = Editor.GetDeclarationLines(*Enclosing);
    declaration.back() += L" forward;";
    Pascal.InsertPieces(Enclosing->GetFirstLine(), {{declaration}});
}

void TPascalMethodExtractor::ExtractProcedure() {
    TProcedureInfoItem item;
    Describe(item);
    auto prolog = Pascal.CreatePrologEditor(item);
    const auto proposed = item.Parameters;
    if (!item.Edit()) return;
    TakeParameters(proposed, item.Parameters, item.ParamRenames);
    item.SetIsPublic(false);
    ReplaceSelection(ReplacingCode(item));
    DeclareEnclosing();
    const int line = Pascal.InsertRoutine(item, Enclosing->GetFirstLine(), prolog->GetPrologLines(),
                                          BuildBody(ResultTypeOf(item)));
    Editor.EditorInterface->DropBookmark({line + 2, 0}, MainOptions().ResultPositionBookmark);
}

void TPascalMethodExtractor::ExtractMethod() {
    TMethodInfoItem item(Editor.Options.AppendMembers() ? imAppend : imSorted, mdExtract);
    Describe(item);
    item.CurrentMethod = Enclosing;
    item.ExtractMode = Mode;
    auto directives = Enclosing->DeclOrSelf().Directives * TMethodDirectives{pdClassMethod, pdStatic};
    if (Enclosing->DeclOrSelf().MethodKind == mkOperator && Pascal.IsDelphi()) directives = directives + pdStatic;
    Pascal.SetDirectives(item, directives);
    item.Visibility = Editor.Language().ValidVisibility(scStrictPrivate, Target->Classifier().Visibilities);
    auto prolog = Pascal.CreatePrologEditor(item);
    const auto proposed = item.Parameters;
    if (!item.Edit()) return;
    TakeParameters(proposed, item.Parameters, item.ParamRenames);
    Mode = item.ExtractMode;
    ReplaceSelection(ReplacingCode(item));
    if (item.MarkOverload) {
        Pascal.MakeOverloadSiblings(item);
        Pascal.MakeOverloads({&item});
    }
    int line = Pascal.WriteMember(*Target, item, *prolog);
    if (item.RequiresBody()) line = Pascal.InsertMethodImplementation(*Target, item, {}, BuildBody(ResultTypeOf(item)));
    Editor.EditorInterface->DropBookmark({line + 2, 0}, MainOptions().ResultPositionBookmark);
}

// Properties

void TPascalPropertyExtractor::Execute() {
    Editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(Editor);
    ReadSelection();
    if (!Target || !Target->Classifier().ChildKinds.Has(ckProperty))
        throw EZERavuvException(L"Cannot extract method for this type");
    if (!Declared.empty())
        throw EZERavuvException(
            Format(L"The code behind the selection uses %s, which a property cannot declare", Declared[0].Name));
    TPropertyItem item;
    item.DetachedOwner = Target;
    item.Name = Target->UniqueChildName(L"NewProperty");
    item.SetDataName(L"Boolean");
    item.Visibility = Editor.Language().ValidVisibility(scPublic, Target->Classifier().Visibilities);
    const auto params = UsedParameters(false);
    CheckCallsChangeNone(params);
    item.ArrayStr = params.GetDeclaration();
    item.SetDirective(prArray, !item.ArrayStr.empty());
    item.SetStatic(Enclosing->DeclOrSelf().HasDirective(pdClassMethod));

    auto& preferences = Editor.GetPreferences();
    TBackgroundSnippet snippet(lanPascal, GetterSnippets, L"Extracted Code", JoinLines(BuildBody(item.GetDataName())));
    auto& links = item.GetLinksAs<TPascalPropertyEditLinks>();
    links.EditMode = pdExtract;
    links.SetterValueIsConst = preferences.PropConstWriteParam;
    links.SetterValueName = preferences.SetterParam();
    links.Read.Kind = rwMethod;
    links.GetterSnippet = snippet.GetName();
    links.ReadVisibility = links.WriteVisibility = Editor.Language().ValidVisibility(
        Editor.Language().FromPreferences(preferences.AccessVisibility()), Target->Classifier().Visibilities);
    auto prolog = Pascal.CreatePrologEditor(item);
    const auto proposed = item.ArrayStr;
    if (!item.Edit()) return;
    TakeParameters(proposed, item.ArrayStr);
    ReplaceSelection(WithResult(GetPropertyAccessText(item)));

    TOrvelEditor::NameAccessors(item);
    const auto body = BuildBody(item.GetDataName());
    const bool isExtracted = links.GetterSnippet == snippet.GetName();
    TMethodItem* getter = nullptr;
    if (links.Read.Kind == rwMethod) getter = Pascal.AddAccessor(*Target, item, acRead, isExtracted ? &body : nullptr);
    if (getter && getter->ImplRef)
        Editor.EditorInterface->DropBookmark({getter->ImplRef->GetHeaderEndLine() + 2, 0},
                                             MainOptions().ResultPositionBookmark);
    Pascal.AddAccessors(*Target, item);   // the others
    Pascal.WriteMember(*Target, item, *prolog);
    Pascal.CompleteUsesForItem(item, Target->IsPublic());
    Editor.EditorInterface->FocusEditor();
}

void TOrvelEditor::ExtractMethod() { TPascalMethodExtractor(*this).Execute(); }
void TOrvelEditor::ExtractProperty() { TPascalPropertyExtractor(*this).Execute(); }
