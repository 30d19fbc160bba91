#include "refactoring/csharp/CSharpExtractors.h"
#include "engine/csharp/FirstValues.h"
#include "engine/csharp/Statements.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "engine/text/OneBranch.h"
#include "engine/text/SelectedCode.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/TypeParameters.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "sourcemodel/services/DataTypes.h"

static bool Has(const TLines& names, const std::wstring& name) { return std::ranges::find(names, name) != names.end(); }

static bool HasToken(const std::wstring& code, const TLines& tokens) {
    TCodeReader reader(SplitLines(code), lanCSharp, {}, NoCode);
    while (reader.Next() != tkEnd)
        if (Has(tokens, std::wstring(reader.Token()))) return true;
    return false;
}

void TCSharpExtractor::ReadSelection() {
    TMethodExtractorBase::ReadSelection();
    auto* item = FindChildItemAt(Editor.GetModule(), Selection.Start.Line, Selection.Start.Column);
    Method = dynamic_cast<TMethodItem*>(item);
    Type = Method ? Method->GetOwnerClass() : nullptr;
    const bool takesBodies = Type && Type->Classifier().MembersRequireBodies;
    if (Method && (!takesBodies || !Type->Classifier().ChildKinds.Has(ckMethod)))
        throw EZERavuvException(L"Cannot extract method for this type");
    const bool isInBody = Method && Method->BlockPos &&
                          Selection.Start >= TTextPos{Method->BlockPos->OpenLine, Method->BlockPos->OpenColumn} &&
                          Selection.End < TTextPos{Method->BlockPos->CloseLine, Method->BlockPos->CloseColumn - 1};
    if (!isInBody) throw EZERavuvException(L"No method implementation selected");
    RefuseNoCode(Editor.Lines(), BodyStart(), Selection, lanCSharp);
    Source = OneBranchOfEach(Editor.Lines(), Editor.Conditionals(), Selection.Start);
    LeaveOutSemicolon();
    if (HasPartOfCSharpBlock(Source, BodyStart(), Selection))
        throw EZERavuvException(L"The selection has only a part of a block");
    Uses.emplace(Source, BodyStart());
    IsPartOfStatement = CSharpStatementAt(Source, BodyStart(), Selection.Start) != Selection.Start &&
                        !HasOwnToken({L";"});
    if (IsExpression() && IsPartOfCSharpExpression(Source, BodyStart(), Selection))
        throw EZERavuvException(L"The selection has only a part of an expression");
    Jumps = CSharpJumpsOutOf(Source, BodyStart(), Selection);
    if (!Jumps.Impossible.empty()) RefuseJump(Jumps.Impossible);
    if (Jumps.LosesReturn) Editor.AskForLostJump(L"return");
    if (Method->MethodKind == mkConstructor) CheckReadOnlyFields();
    ReadShared();
    ReadDeclared();
}

// int sum = «a + b;»   It was selected with the rest of the line.
void TCSharpExtractor::LeaveOutSemicolon() {
    if (CSharpExpressionAt(Source, BodyStart(), Selection.Start).Statement.Start >= Selection.Start) return;
    EndSelectionAt(RangeOfValue(Source, Selection, lanCSharp).End);
}

TTextPos TCSharpExtractor::BodyStart() const { return {Method->BlockPos->OpenLine, Method->BlockPos->OpenColumn - 1}; }

static bool Contains(const TTextRange& range, TTextPos pos) { return range.Start <= pos && pos < range.End; }

bool TCSharpExtractor::IsOnlyAround(const TCSharpFunction& function, TTextPos pos) const {
    return Contains(function, pos) && !Contains(function, Selection.Start);
}

bool TCSharpExtractor::IsInFunction(TTextPos pos) const {
    return std::ranges::any_of(Uses->Functions, [&](auto& function) { return IsOnlyAround(function, pos); });
}

bool TCSharpExtractor::IsInKeptFunction(TTextPos pos) const {
    return std::ranges::any_of(Uses->Functions,
                               [&](auto& function) { return IsOnlyAround(function, pos) && !function.RunsAtOnce; });
}

bool TCSharpExtractor::HasOwnToken(const TLines& tokens) const {
    TCodeReader reader(Source, lanCSharp, Selection.Start, NoCode);
    while (reader.Next() != tkEnd && reader.Start() < Selection.End)
        if (Has(tokens, std::wstring(reader.Token())) && !IsInFunction(reader.Start())) return true;
    return false;
}

// A part of a statement is a value also when it has braces: new int[] { 1, 2 }
bool TCSharpExtractor::IsExpression() const {
    static const TLines statementWords = SplitDelimited(L"break case catch continue default do else finally for "
                                                        L"foreach goto if lock return switch throw try using while",
                                                        L' ');
    if (HasOwnToken(statementWords)) return false;
    return IsPartOfStatement || !HasToken(SelectedText, {L"=", L"{", L"}"});
}

bool TCSharpExtractor::EndsStatement() const { return !IsPartOfStatement && TMethodExtractorBase::EndsStatement(); }

// most = «a + b»;   int most = «a + b»;   this.most = «a + b»;
std::wstring TCSharpExtractor::TypeOfTarget(const std::wstring& name) const {
    const auto next = std::ranges::lower_bound(Uses->All, Selection.Start, {}, &TCSharpUse::Pos);
    if (next == Uses->All.begin()) return {};
    auto& target = next[-1];
    if (target.Name != name || target.Kind != TCSharpUse::Changes) return {};   // of another object
    if (!target.IsOfThis) {
        for (auto& local : CSharpLocalsAt(Source, BodyStart(), Selection.End))
            if (local.Name == name) return local.Type == L"var" ? L"" : local.Type;
        const TParamList parameters(ParametersInScope(), lanCSharp);
        if (const int i = parameters.IndexOf(name); i >= 0) return parameters.Items[size_t(i)].TypeName;
    }
    auto* member = dynamic_cast<TMemberItem*>(Type->FindChild(name, {ckField, ckProperty}));
    return member ? member->GetDataName() : L"";
}

// Of the routine
std::wstring TCSharpExtractor::TypeOfReturn() const {
    if (Jumps.IsInFunction) return {};
    auto* property = dynamic_cast<TPropertyItem*>(Method->Parent);
    return property ? property->GetDataName() : Method->GetDataName();
}

// if («a > b»)   for (; «a > b»; i++)   return «a > b» && c;   x = «a > b» ? c : d;
static bool IsCondition(const std::wstring& heading, const std::wstring& before, const std::wstring& behind) {
    static const TLines operators{L"!", L"&&", L"?", L"||"};
    static const TLines opening{L"!", L"&&", L"(", L";", L"=", L"return", L"||"};
    static const TLines closing{L"&&", L")", L";", L"?", L"||"};
    const bool isOfStatement = before == L"(" && (heading == L"if" || heading == L"while");
    const bool isOfFor = before == L";" && behind == L";";
    return (isOfStatement || isOfFor || Has(operators, before) || Has(operators, behind)) && Has(opening, before) &&
           Has(closing, behind);
}

// The code around the selection tells it, or else the user.
std::wstring TCSharpExtractor::ResultType() const {
    if (Result) return Result->Type == L"var" ? L"" : Result->Type;
    if (Jumps.ReturnsValue) return TypeOfReturn();
    const auto statement = CSharpExpressionAt(Source, BodyStart(), Selection.Start).Statement.Start;
    std::wstring heading, before;   // the last tokens of the statement before the selection
    TCodeReader reader(Source, lanCSharp, statement, NoCode);
    while (reader.Next() != tkEnd && reader.Start() < Selection.Start)
        heading = std::exchange(before, reader.Token());
    while (reader.Start() < Selection.End && reader.Next() != tkEnd) {}
    const std::wstring behind(reader.Token());
    if (IsCondition(heading, before, behind)) return L"bool";
    const bool isReturned = before == L"return" && heading != L"yield";
    const auto type = isReturned ? TypeOfReturn() : before == L"=" ? TypeOfTarget(heading) : L"";
    const bool isWhole = behind == L";" || behind == L"," || behind == L")";
    const bool isOwner = behind == L"." || behind == L"[";   // int first = «items»[0];
    // double share = «part * 100» / count;   With a wider type than its own a part would be divided otherwise.
    const bool isTypeOfParts = type == L"int" || type == L"string";
    if (!type.empty() && (isWhole || (isTypeOfParts && !isOwner))) return type;
    return IsPartOfStatement && IsExpression() && IsCSharpCondition(Source, Selection) ? L"bool" : L"";
}

std::wstring TCSharpExtractor::ReplacingCode(const std::wstring& call, const std::wstring& type) const {
    if (Result && Mode == exmLeave) return Result->Name + L" = " + call;   // it stays declared
    if (Result) return Result->Type + L" " + Result->Name + L" = " + call;
    return Jumps.ReturnsValue && type != L"void" ? L"return " + call : call;
}

TLines TCSharpExtractor::BodyLines(bool returnsValue) const {
    const auto text = TrimRight(SelectedText);
    auto code = SplitLines(EndsStatement() ? text : WithSemicolon(text, lanCSharp));
    RemoveCodeIndent(code, lanCSharp, Editor.Options.IndentWidth());
    TLines lines;
    for (auto& own : OwnVariables)
        lines.push_back(own.Type + L" " + own.Name + L";");
    lines.insert(lines.end(), code.begin(), code.end());
    if (!returnsValue || Jumps.ReturnsValue) return lines;
    if (Result)
        lines.push_back(L"return " + Result->Name + L";");
    else if (IsExpression())
        lines[OwnVariables.size()] = L"return " + Trim(lines[OwnVariables.size()]);
    else
        lines.emplace_back(L"return ; // TODO:");
    return lines;
}

// Only constructors can set those.
void TCSharpExtractor::CheckReadOnlyFields() const {
    for (auto& use : Uses->All) {
        if (use.Kind != TCSharpUse::Changes || !Contains(Selection, use.Pos)) continue;
        auto* field = dynamic_cast<const TFieldItem*>(Type->FindChild(use.Name, ckField));
        if (!field || !field->Directives.Has(foReadOnly)) continue;
        const TTextPos inName{use.Pos.Line, use.Pos.Column + 1};   // int size = 0 declares it already there
        const bool isLocal = !use.IsOfThis && Has(CSharpNamesAt(Source, *Method, inName), use.Name);
        if (!isLocal) throw EZERavuvException(Format(L"Only constructors can set the readonly field %s", field->Name));
    }
}

// What the selection shares

// Accessors have those of their property, and what is assigned.
std::wstring TCSharpExtractor::ParametersInScope() const {
    auto* property = dynamic_cast<TPropertyItem*>(Method->Parent);
    if (!property) return Method->Parameters;
    const auto value = Method->Name == L"get" ? L"" : property->GetDataName() + L" value";
    return property->ArrayStr + (property->ArrayStr.empty() || value.empty() ? L"" : L", ") + value;
}

// int n; «if (text != null && int.TryParse(text, out n)) Add(n);»   Nobody gets a value from it, so "out" can't hand it over.
bool TCSharpExtractor::IsOwn(const TLocalVariable& local) const {
    const bool isUsedElsewhere = std::ranges::any_of(Uses->All, [&](auto& use) {
        return use.Name == local.Name && !use.IsOfThis && use.Pos != local.Declared && !Contains(Selection, use.Pos);
    });
    return local.MayLackValue && !isUsedElsewhere && !CSharpSetsFirst(Source, Selection, local.Name, *Uses);
}

// In a loop or function around it, within the life of a variable
bool TCSharpExtractor::RunsAgain(TTextPos declared) const {
    return std::ranges::any_of(Uses->Loops, [&](auto& loop) {
        return loop.Start > declared && loop.Start < Selection.Start && Contains(loop, Selection.Start);
    });
}

// foreach (...) «if (int.TryParse(text, out n)) actions.Add(() => Show(n));»   All actions show the last n.
bool TCSharpExtractor::IsSharedByRounds(const TLocalVariable& own) const {
    const bool isKept = std::ranges::any_of(
        Uses->All, [&](auto& use) { return use.Name == own.Name && !use.IsOfThis && IsInKeptFunction(use.Pos); });
    return isKept && RunsAgain(own.Declared);
}

// Of the routine, and the variables declared above. One without a value gets it from the code.
std::vector<TCSharpExtractor::TShared> TCSharpExtractor::UsedParameters() {
    std::vector<TShared> shared;
    const TTextRange body{BodyStart(), Uses->EndOfBlockAt(BodyStart())};
    const TParamList parameters(FilterUsedParameters(SelectedText, ParametersInScope(), lanCSharp), lanCSharp);
    const auto before = UsedIdentifiers(Editor.TextIn({BodyStart(), Selection.Start}), lanCSharp);
    auto setsFirst = [&](auto& name) { return CSharpSetsFirst(Source, Selection, name, *Uses); };
    for (auto& param : parameters.Items) {
        auto& added = shared.emplace_back(TShared{param, false, body});
        const bool hasValue = param.Modifier == pmOut && Has(before, param.Name) && !setsFirst(param.Name);
        if (hasValue) added.Modifier = pmRef;
        if (param.Modifier == pmThis || param.Modifier == pmParams) added.Modifier = pmNone;
        added.DefaultValue.clear();
    }
    const auto used = UsedIdentifiers(SelectedText, lanCSharp);
    for (auto& local : CSharpLocalsAt(Source, BodyStart(), Selection.Start)) {
        if (!Has(used, local.Name)) continue;
        if (IsOwn(local)) {
            OwnVariables.push_back(local);
            continue;
        }
        const bool isOut = local.MayLackValue || (!local.HasFirstValue && setsFirst(local.Name));
        const auto scopeEnd = local.IsOfStatement ? body.End : Uses->EndOfBlockAt(local.Declared);
        shared.push_back(
            {{isOut ? pmOut : pmNone, local.Name, local.Type, {}}, local.IsFixed, {local.Declared, scopeEnd}});
    }
    return shared;
}

// Another block may have a variable of the same name.
bool TCSharpExtractor::IsOf(const TShared& shared, const TCSharpUse& use) {
    return use.Name == shared.Name && !use.IsOfThis && Contains(shared.Scope, use.Pos);
}

bool TCSharpExtractor::IsChangedIn(const TShared& shared, const TTextRange& code) const {
    return std::ranges::any_of(Uses->All, [&](auto& use) {
        return Contains(code, use.Pos) && IsOf(shared, use) && Structs.Changes(use, shared.TypeName);
    });
}

// From a place on, which a loop can reach again
bool TCSharpExtractor::IsChangedLater(const TShared& shared, TTextPos from) const {
    for (auto& loop : Uses->Loops)
        if (loop.Start > shared.Scope.Start && Contains(loop, from)) from = loop.Start;
    return IsChangedIn(shared, {from, shared.Scope.End});
}

// By a function around that place. For one that runs at once a copy is as good, unless the variable changes meanwhile.
bool TCSharpExtractor::IsCopiedAt(const TShared& shared, TTextPos pos) const {
    return std::ranges::any_of(Uses->Functions, [&](auto& function) {
        if (!IsOnlyAround(function, pos)) return false;
        const bool isAsGood = function.RunsAtOnce && !shared.IsChanged && !IsChangedIn(shared, function.Loop);
        return !isAsGood && IsChangedLater(shared, function.Start);
    });
}

void TCSharpExtractor::ReadShared() {
    Shared = UsedParameters();
    for (auto& shared : Shared) {
        shared.IsChanged = std::ranges::any_of(Uses->All, [&](auto& use) {
            return IsOf(shared, use) && (Contains(Selection, use.Pos) || IsInKeptFunction(use.Pos)) &&
                   Structs.Changes(use, shared.TypeName);
        });
        shared.IsCopied = !IsForFunctionsAlone(shared) && std::ranges::any_of(Uses->All, [&](auto& use) {
            return IsOf(shared, use) && Contains(Selection, use.Pos) && IsCopiedAt(shared, use.Pos);
        });
    }
}

void TCSharpExtractor::AskForCopies() const {
    TLines names;
    for (auto& own : OwnVariables)
        if (IsSharedByRounds(own)) names.push_back(own.Name);
    for (auto& shared : Shared)
        if (shared.IsCopied) names.push_back(shared.Name);
    if (Result && IsResultCopied()) names.push_back(Result->Name);
    if (!names.empty())
        AskToGoOn(Format(L"A function within the selection shares %s with the code around it, and would get a copy "
                         L"that no longer changes with it.\r\nExtract it anyway?",
                         JoinStrings(names, L", ")));
}

// «name = name.Trim(); Show(items.Find(x => x == name));»   Functions can't use "ref name", and nobody needs it.
bool TCSharpExtractor::IsForFunctionsAlone(const TShared& shared) const {
    bool isInFunction = false, isUsedElsewhere = RunsAgain(shared.Scope.Start);
    for (auto& use : Uses->All) {
        if (!IsOf(shared, use)) continue;
        const bool isSelected = Contains(Selection, use.Pos);
        isInFunction |= isSelected && IsInFunction(use.Pos);
        isUsedElsewhere |= !isSelected && (use.Pos > Selection.Start || IsInFunction(use.Pos));
    }
    return isInFunction && !isUsedElsewhere;
}

// What the code changes has to come back.
std::wstring TCSharpExtractor::Parameters(bool byReference) const {
    TParamList list(lanCSharp);
    for (auto& shared : Shared) {
        auto& param = list.Items.emplace_back(shared);
        if (!byReference || shared.IsCopied)
            param.Modifier = pmNone;   // functions can't use others
        else if (shared.IsChanged && !shared.IsFixed && param.Modifier == pmNone && !IsForFunctionsAlone(shared))
            param.Modifier = pmRef;
    }
    return list.GetDeclaration();
}

// What the selection declares

void TCSharpExtractor::ReadDeclared() {
    if (IsPartOfStatement || Jumps.ReturnsValue) return;
    const TTextRange behind{Selection.End, Uses->EndOfBlockAt(Selection.End)};
    for (auto& local : CSharpLocalsAt(Source, BodyStart(), Selection.End)) {
        const bool isUsed = std::ranges::any_of(
            Uses->All, [&](auto& use) { return use.Name == local.Name && !use.IsOfThis && Contains(behind, use.Pos); });
        if (local.Declared >= Selection.Start && !local.IsOfStatement && isUsed) Declared.push_back(local);
    }
    if (Declared.size() == 1 && !Declared[0].MayLackValue) Result = Declared[0];
    if (Result && Jumps.LosesReturn) RefuseJump(L"return");
}

// A function in the selection goes on with the variable itself, and the code behind it with its value.
bool TCSharpExtractor::IsResultCopied() const {
    const TTextRange scope{Result->Declared, Uses->EndOfBlockAt(Selection.End)};
    bool isKept = false, isChanged = false;
    for (auto& use : Uses->All) {
        if (use.Name != Result->Name || use.IsOfThis || !Contains(scope, use.Pos)) continue;
        const bool isSelected = Contains(Selection, use.Pos);
        isKept |= isSelected && IsInKeptFunction(use.Pos);
        isChanged |= (!isSelected || IsInKeptFunction(use.Pos)) && Structs.Changes(use, Result->Type);
    }
    return isKept && isChanged;
}

void TCSharpExtractor::AskForDeclared() const {
    TLines names;
    for (auto& local : Declared)
        names.push_back(local.Name);
    Editor.AskForLostVariables(names);
}

// The user may have chosen another type.
void TCSharpExtractor::ChooseResult(const std::wstring& type) {
    if (!Result || type == Result->Type || (Result->Type == L"var" && type != L"void")) return;
    AskForDeclared();
    Result.reset();
}

void TCSharpExtractor::AskForOverflow() const {
    static const TLines arithmetic{L"*", L"*=", L"+", L"++", L"+=", L"-", L"--", L"-="};
    const bool isChecked = std::ranges::any_of(Uses->Checked,
                                               [&](auto& range) { return Contains(range, Selection.Start); });
    if (isChecked && HasToken(SelectedText, arithmetic))
        AskToGoOn(L"The selection stands within \"checked\", and nobody would notice an overflow any more.\r\n"
                  L"Extract it anyway?");
}

void TCSharpExtractor::ShowResult(int topLine) const {
    Editor.EditorInterface->DropBookmark({topLine + 1, 0}, MainOptions().ResultPositionBookmark);
    Editor.EditResult.SetCursor(topLine, topLine + 1, -1);
    Editor.EditorInterface->FocusEditor();
}

void TCSharpExtractor::UseNewNamesIn(const TCodeItem& added) {
    if (NewNames.empty() || !added.BlockPos) return;
    TRename rename;
    rename.Names = NewNames;
    rename.OfLocal = true;
    Editor.ReplaceIdentifiers(CSharp.BlockRange(added), rename);
}

void TCSharpExtractor::ExtractMethod() {
    Editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(Editor);
    ReadSelection();
    AskForCopies();
    if (!Declared.empty() && !Result) AskForDeclared();
    AskForOverflow();
    TMethodInfoItem method(Editor.Options.AppendMembers() ? imAppend : imSorted, mdExtract);
    method.DetachedOwner = Type;
    method.MethodKind = mkMethod;
    method.CurrentMethod = Method;
    method.ExtractMode = Mode;
    method.Visibility = CSharp.FittingVisibility(scStrictPrivate, *Type);
    method.SetDirective(pdStatic, Method->HasDirective(pdStatic));
    method.Name = Type->UniqueChildName(L"NewMethod");
    method.Parameters = Parameters(true);
    if (method.Parameters.find(L'*') != std::wstring::npos) method.SetDirective(pdUnsafe, true);
    method.SetDataName(ResultType());
    const auto proposed = method.Parameters;
    const auto prolog = CSharp.EditNew(method);
    if (!prolog) return;
    ReadNewNames(proposed, method.Parameters, method.ParamRenames);
    const TCSharpModuleEditor::TMarked marked(CSharp.ExtractedFrom, *Method);
    Mode = method.ExtractMode;
    ChooseResult(method.GetDataName());
    TakeTypeParameters(method, *Method, SelectedText + L" " + method.GetDeclaration());
    ReplaceSelection(ReplacingCode(GetCallText(method), method.GetDataName()));
    auto& added = CSharp.InsertMethod(*Type, method, *prolog, BodyLines(method.GetDataName() != L"void"));
    UseNewNamesIn(added);
    ShowResult(added.LineNr);
}

// It has only a result to hand back.
void TCSharpExtractor::CheckChangesNothing() const {
    for (auto& shared : Shared)
        if (shared.IsChanged || shared.Modifier == pmOut)
            throw EZERavuvException(Format(L"The code changes %s, which a property cannot do", shared.Name));
    if (!Declared.empty())
        throw EZERavuvException(
            Format(L"The code behind the selection uses %s, which a property cannot declare", Declared[0].Name));
}

void TCSharpExtractor::CheckNewIndexer(const TPropertyItem& property) const {
    if (property.IsIndexer() && property.DuplicateCode(Type, property.Name) == pdupIdenticalIndexer)
        throw EZERavuvException(Format(L"%s has an indexer with these parameters already", Type->Name));
}

// names["A"] takes this[string] rather than this[object].
static bool FitsCloser(const std::wstring& type, const std::wstring& other) {
    static const TLines numbers{L"byte", L"char", L"short", L"int", L"long", L"float", L"double"};
    if (other == L"object") return true;
    const auto wider = std::ranges::find(numbers, other);
    return wider != numbers.end() && std::find(numbers.begin(), wider, type) != wider;
}

void TCSharpExtractor::AskForOtherIndexer(const TPropertyItem& property) const {
    auto typesOf = [](auto& indexer) { return SplitDelimited(TypeListOf(indexer.ArrayStr, lanCSharp), L','); };
    const bool takesOthers = std::ranges::any_of(Type->Children, [&](auto& child) {
        auto* other = dynamic_cast<const TPropertyItem*>(child.get());
        return other && other->Name == property.Name &&
               std::ranges::equal(typesOf(property), typesOf(*other),
                                  [](auto& a, auto& b) { return a == b || FitsCloser(a, b); });
    });
    if (takesOthers)
        AskToGoOn(Format(L"%s has an indexer already, and code that uses it may take the new one instead.\r\n"
                         L"Extract it anyway?",
                         Type->Name));
}

void TCSharpExtractor::ExtractProperty() {
    Editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(Editor);
    ReadSelection();
    CheckChangesNothing();
    AskForCopies();
    AskForOverflow();
    TPropertyItem property;
    property.DetachedOwner = Type;
    property.Visibility = CSharp.FittingVisibility(scPublic, *Type);
    property.SetStatic(Method->HasDirective(pdStatic));
    property.Name = Type->UniqueChildName(L"NewProperty");
    property.SetDataName(DataTypeName(lanCSharp, dtBoolean));
    property.ArrayStr = Parameters(false);
    if (UsesTypeParametersOf(*Method, SelectedText + L" " + property.ArrayStr))
        throw EZERavuvException(L"A property cannot have the type parameters that the code uses");
    property.SetDirective(prArray, !property.ArrayStr.empty());
    if (property.IsIndexer()) property.Name = L"this";
    if (property.IsIndexer() && property.IsStatic())
        throw EZERavuvException(L"A static property cannot have the parameters that the code uses");
    CheckNewIndexer(property);
    AskForOtherIndexer(property);
    const auto body = BodyLines(true);
    const TBackgroundSnippet snippet(lanCSharp, GetterSnippets, L"Extracted Code", JoinLines(body));
    auto& links = property.GetLinksAs<TCSharpCodeLinks>();
    links.Getter = body;
    links.EditMode = pdExtract;
    links.Read.Kind = rwMethod;
    links.GetterSnippet = snippet.GetName();
    const auto proposed = property.ArrayStr;
    const auto prolog = CSharp.EditNew(property);
    if (!prolog) return;
    ReadNewNames(proposed, property.ArrayStr);
    CheckNewIndexer(property);
    if (links.GetterSnippet == snippet.GetName()) links.GetterSnippet.clear();   // macros in it are none of ours
    ReplaceSelection(ReplacingCode(GetPropertyAccessText(property), property.GetDataName()));
    const TCSharpModuleEditor::TMarked marked(CSharp.ExtractedFrom, *Method);
    auto& added = CSharp.InsertProperty(*Type, property, *prolog);
    UseNewNamesIn(added);
    if (links.Read.Kind != rwNone) ShowResult(added.LineNr + 1);   // its getter
}

void TCSharpModuleEditor::ExtractMethod() { TCSharpExtractor(*this).ExtractMethod(); }
void TCSharpModuleEditor::ExtractProperty() { TCSharpExtractor(*this).ExtractProperty(); }
