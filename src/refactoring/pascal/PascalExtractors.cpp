#include "refactoring/pascal/PascalExtractors.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/ParamDetection.h"
#include "engine/text/CodeReader.h"
#include "engine/text/SelectedCode.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "session/MainOptions.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/Preferences.h"

static constexpr TTokenKinds NoCode{tkComment, tkDirective};

// The selection

static bool IsBalanced(const std::wstring& code) {
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    int depth = 0;
    while (reader.Next() != tkEnd && depth >= 0) {
        for (auto* word : {L"begin", L"case", L"try", L"asm", L"repeat"})
            depth += reader.IsWord(word);
        depth -= reader.IsWord(L"end") || reader.IsWord(L"until");
    }
    return depth == 0;
}

// "if A then" and "+ B": what belongs to it stands around the selection.
static bool IsPartOfStatement(const std::wstring& code) {
    static constexpr std::wstring_view needBefore[] = {L"then", L"else", L"do",  L"of",  L"to",  L"downto",
                                                       L"and",  L"or",   L"xor", L"div", L"mod", L"shl",
                                                       L"shr",  L"in",   L"is",  L"as"};
    static constexpr std::wstring_view needBehind[] = {L"if", L"while", L"for", L"with", L"not"};
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    auto isOneOf = [&](auto& words) {
        return std::any_of(std::begin(words), std::end(words), [&](auto word) { return reader.IsWord(word); });
    };
    bool isFirst = true, goesOn = false;
    int depth = 0;
    while (reader.Next() != tkEnd && depth >= 0) {
        const bool isOperator = reader.Is(L":=") || reader.Is(L"<>") || reader.Is(L"<=") || reader.Is(L">=") ||
                                reader->IsAny(L"*/=<>.,:");
        if (std::exchange(isFirst, false) && (isOperator || isOneOf(needBefore))) return true;
        goesOn = isOperator || isOneOf(needBefore) || isOneOf(needBehind) || reader->IsAny(L"+-@");
        if (reader->IsAny(L"([")) depth++;
        if (reader->IsAny(L")]")) depth--;
    }
    return goesOn || depth != 0;
}

void TPascalMethodExtractorBase::ReadSelection() {
    TMethodExtractorBase::ReadSelection();
    auto* item = FindChildItemAt(Editor.GetModule(), Selection.Start.Line, Selection.Start.Column);
    Innermost = Enclosing = dynamic_cast<TProcItem*>(item);
    while (Enclosing && dynamic_cast<TProcItem*>(Enclosing->Parent))
        Enclosing = static_cast<TProcItem*>(Enclosing->Parent);
    const bool isInBody = Innermost && !Innermost->ImplRef && Innermost->BeginPos > 0 &&
                          Selection.Start > TTextPos{Innermost->BeginLineValue, Innermost->BeginPos - 1} &&
                          Selection.End <= TTextPos{Innermost->BodyEndLineValue, Innermost->BodyEndPos - 1};
    if (!isInBody) throw EZERavuvException(L"No method implementation selected");
    if (!IsBalanced(SelectedText)) throw EZERavuvException(L"The selection has only a part of a block");
    if (IsPartOfStatement(SelectedText)) throw EZERavuvException(L"The selection has only a part of a statement");
    Target = dynamic_cast<TClassItem*>(Enclosing->DeclOrSelf().Parent);
    if (Target && !Target->Classifier().ChildKinds.Has(ckMethod))
        throw EZERavuvException(L"Cannot extract method for this type");
    CollectLocals();
}

bool TPascalMethodExtractorBase::IsExpression() const {
    static const TLines statementWords = SplitDelimited(
        L"array asm begin case const do downto else end except finally for goto if raise repeat then to try until var "
        L"while",
        L' ');
    TCodeReader reader(SplitLines(SelectedText), lanPascal, {}, NoCode);
    while (reader.Next() != tkEnd) {
        if (reader.Is(L":=") || reader.Is(L";")) return false;
        if (reader->TokenKind == tkWord &&
            std::binary_search(statementWords.begin(), statementWords.end(), std::wstring(reader.Token()), TNoCase()))
            return false;
    }
    return true;
}

// A call alone may be either; what is used as a value has code around it.
std::wstring TPascalMethodExtractorBase::ExpressionType() const {
    if (!IsExpression()) return {};
    TCodeReader before(Editor.Lines(), lanPascal, {Innermost->BeginLineValue, Innermost->BeginPos - 1}, NoCode);
    bool beginsStatement = true;
    while (before.Next() != tkEnd && before.Start() < Selection.Start)
        beginsStatement = before.Is(L";") || before.IsWord(L"begin") || before.IsWord(L"then") ||
                          before.IsWord(L"else") || before.IsWord(L"do") || before.IsWord(L"try") ||
                          before.IsWord(L"repeat") || before.IsWord(L"finally") || before.IsWord(L"except");
    if (beginsStatement) return {};
    return TPascalParamDetector(Pascal, *Innermost, Target).GetExpressionType(Trim(SelectedText));
}

// What it uses

void TPascalMethodExtractorBase::CollectLocals() {
    const auto used = UsedIdentifiers(SelectedText, lanPascal);
    for (auto* routine = Innermost; routine; routine = dynamic_cast<TProcItem*>(routine->Parent)) {
        const auto copy = Pascal.ParseRoutineCopy(*routine);
        for (auto& child : copy->Children) {
            auto* field = dynamic_cast<const TFieldItem*>(child.get());
            TLines names;
            if (field && field->FieldKind == fkInstance)
                Editor.Language().Validator().SplitNameList(field->Name, names);
            for (auto& name : names)
                if (IsUsed(used, name) && !Locals.Contains(name)) Locals.Add(name, field->GetDataName());
        }
    }
}

// Names that may have another value behind the selection.
TLines TPascalMethodExtractorBase::AssignedNames() const {
    static const TLines changing = {L"Dec",    L"Delete",    L"Exclude", L"FillChar", L"Inc",  L"Include",
                                    L"Insert", L"New",       L"Read",    L"ReadLn",   L"Val",  L"FreeAndNil",
                                    L"Str",    L"SetLength", L"Move",    L"GetMem",   L"Swap", L"SetString"};
    TLines assigned;
    TCodeReader reader(SplitLines(SelectedText), lanPascal, {}, NoCode);
    std::wstring name;   // with which the current expression begins
    bool afterName = false;
    int changingDepth = 0, depth = 0;
    while (reader.Next() != tkEnd) {
        const bool isWord = reader->TokenKind == tkWord && !Editor.Language().IsReservedWord(reader.Token());
        if (reader.Is(L"(") || reader.Is(L"[")) depth++;
        if (reader.Is(L"(") && afterName && IsUsed(changing, name) && !changingDepth) changingDepth = depth;
        if (reader.Is(L")") || reader.Is(L"]")) depth--;
        if (depth < changingDepth) changingDepth = 0;
        if (isWord && changingDepth) assigned.emplace_back(reader.Token());
        if (reader.Is(L":=") && !name.empty()) assigned.push_back(name);
        const bool goesOn = reader.Is(L".") || reader.Is(L"^") || reader.Is(L"[") || reader.Is(L"]") || depth > 0;
        if (isWord && name.empty())
            name = reader.Token();
        else if (!isWord && !goesOn)
            name.clear();
        afterName = isWord;
    }
    return assigned;
}

std::wstring TPascalMethodExtractorBase::CodeAround() const {
    const TTextPos begin{Enclosing->BeginLineValue, Enclosing->BeginPos - 1};
    const TTextPos end{Enclosing->BodyEndLineValue, Enclosing->BodyEndPos - 1};
    return Editor.TextIn({begin, Selection.Start}) + L" ; " + Editor.TextIn({Selection.End, end});
}

// "for I := ..."
static TLines LoopVariables(const std::wstring& code) {
    TLines names;
    TCodeReader reader(SplitLines(code), lanPascal, {}, NoCode);
    for (bool isNext = false; reader.Next() != tkEnd; isNext = reader.IsWord(L"for"))
        if (isNext) names.emplace_back(reader.Token());
    return names;
}

TParamList TPascalMethodExtractorBase::UsedParameters(TParamModifier ofSimpleTypes) const {
    const auto around = CodeAround();
    const auto used = UsedIdentifiers(SelectedText, lanPascal), others = UsedIdentifiers(around, lanPascal);
    const auto assigned = AssignedNames(), loopsHere = LoopVariables(SelectedText), loopsAround = LoopVariables(around);
    TParamList params(lanPascal);
    for (auto& [name, type] : Locals) {
        if (!IsUsed(others, name) || IsUsed(loopsHere, name)) continue;   // a loop needs a variable of its own
        const bool isSimple = DataTypeOfName(lanPascal, type) < dtPointer;
        const auto modifier = IsUsed(loopsAround, name) ? pmNone : ofSimpleTypes;   // which nobody else may change
        params.Items.push_back({isSimple ? modifier : pmConst, name, type, {}});
    }
    for (auto* routine = Innermost; routine; routine = dynamic_cast<TProcItem*>(routine->Parent))
        for (auto& param : routine->DeclOrSelf().NewParamList().Items)
            if (IsUsed(used, param.Name) && params.IndexOf(param.Name) < 0) {
                params.Items.push_back(param);
                params.Items.back().DefaultValue.clear();
            }
    const auto& function = Innermost->DeclOrSelf();
    if (function.HasResult() && IsUsed(used, L"Result") && !IsExpression() && Pascal.IsDelphi())
        params.Items.push_back({pmVar, L"Result", function.GetDataName(), {}});   // a procedure has none of its own
    for (auto& param : params.Items)
        if (IsUsed(assigned, param.Name) || param.Modifier == pmOut) param.Modifier = pmVar;
    return params;
}

void TPascalMethodExtractorBase::ForgetParameters(const TParamList& params) {
    std::erase_if(Locals, [&](auto& local) { return params.IndexOf(local.Name) >= 0; });
}

TLines TPascalMethodExtractorBase::BuildBody(const std::wstring& resultType) const {
    const auto code = TrimRight(SelectedText);
    auto lines = SplitLines(EndsStatement() ? code : WithSemicolon(code, lanPascal));
    const int step = Editor.Options.BlockIndention;
    RemoveCommonIndent(lines, Editor.Options.IndentWidth());
    if (!resultType.empty() && IsExpression())
        lines[0] = L"Result := " + Trim(lines[0]);
    else if (!resultType.empty())
        lines.emplace_back(L"Result := ; // TODO:");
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
    Target ? ExtractMethod() : ExtractProcedure();
    Editor.EditorInterface->FocusEditor();
}

void TPascalMethodExtractor::Describe(TProcItem& item) const {
    item.DetachedOwner = Target ? static_cast<TCodeItem*>(Target) : &Editor.GetModule();
    item.Name = item.DetachedOwner->UniqueChildName(L"NewMethod");
    item.Parameters = UsedParameters(pmVar).GetDeclaration();
    const auto type = ExpressionType();
    item.MethodKind = type.empty() ? mkProcedure : mkFunction;
    item.SetDataName(type);
}

static std::wstring ResultTypeOf(const TProcItem& routine) { return routine.HasResult() ? routine.GetDataName() : L""; }

void TPascalMethodExtractor::ExtractProcedure() {
    TProcData item;
    Describe(item);
    auto prolog = Pascal.CreatePrologEditor(item);
    if (!item.Edit()) return;
    ForgetParameters(item.NewParamList());
    item.SetIsPublic(false);
    ReplaceSelection(GetCallText(item));
    const int line = Pascal.InsertRoutine(item, Enclosing->GetFirstLine(), prolog->GetPrologLines(),
                                          BuildBody(ResultTypeOf(item)));
    Editor.EditorInterface->DropBookmark({line + 2, 0}, MainOptions().ResultPositionBookmark);
}

void TPascalMethodExtractor::ExtractMethod() {
    TMethodInfoItem item(Editor.Options.AppendMembers() ? imAppend : imSorted, mdExtract);
    Describe(item);
    item.CurrentMethod = Enclosing;
    item.ExtractMode = Mode;
    Pascal.SetDirectives(item, Enclosing->DeclOrSelf().Directives * TMethodDirectives{pdClassMethod, pdStatic});
    item.Visibility = Editor.Language().ValidVisibility(scStrictPrivate, Target->Classifier().Visibilities);
    auto prolog = Pascal.CreatePrologEditor(item);
    if (!item.Edit()) return;
    ForgetParameters(item.NewParamList());
    Mode = item.ExtractMode;
    ReplaceSelection(GetCallText(item));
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
    TPropertyItem item;
    item.DetachedOwner = Target;
    item.Name = Target->UniqueChildName(L"NewProperty");
    item.SetDataName(L"Boolean");
    item.Visibility = Editor.Language().ValidVisibility(scPublic, Target->Classifier().Visibilities);
    item.ArrayStr = UsedParameters(pmNone).GetDeclaration();
    item.SetDirective(prArray, !item.ArrayStr.empty());

    auto& preferences = Editor.GetPreferences();
    TBackgroundSnippet snippet(lanPascal, GetterSnippets, L"Extracted Code", JoinLines(BuildBody(item.GetDataName())));
    auto& links = item.GetLinksAs<TPascalPropertyEditLinks>();
    links.EditMode = pdExtract;
    links.SetterValueIsConst = preferences.PropConstWriteParam;
    links.SetterValueName = preferences.PropWriteParam;
    links.Read.Kind = rwMethod;
    links.GetterSnippet = snippet.GetName();
    links.ReadVisibility = links.WriteVisibility = Editor.Language().ValidVisibility(preferences.AccessVisibility(),
                                                                                     Target->Classifier().Visibilities);
    auto prolog = Pascal.CreatePrologEditor(item);
    if (!item.Edit()) return;
    ForgetParameters({item.ArrayStr, lanPascal});
    ReplaceSelection(GetPropertyAccessText(item));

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
