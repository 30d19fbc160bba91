#include "refactoring/csharp/CSharpExtractors.h"
#include "engine/csharp/LocalVariables.h"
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

static constexpr TTokenKinds NoCode{tkComment, tkDirective};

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
    IsPartOfStatement = CSharpStatementAt(Source, BodyStart(), Selection.Start) != Selection.Start &&
                        !HasToken(SelectedText, {L";"});
    if (IsExpression() && IsPartOfCSharpExpression(Source, BodyStart(), Selection))
        throw EZERavuvException(L"The selection has only a part of an expression");
    Jumps = CSharpJumpsOutOf(Source, BodyStart(), Selection);
    if (!Jumps.Impossible.empty()) RefuseJump(Jumps.Impossible);
    if (Jumps.LosesReturn) Editor.AskForLostJump(L"return");
    if (Method->MethodKind == mkConstructor) CheckReadOnlyFields();
}

TTextPos TCSharpExtractor::BodyStart() const { return {Method->BlockPos->OpenLine, Method->BlockPos->OpenColumn - 1}; }

// A part of a statement is a value also when it has braces: new int[] { 1, 2 }
bool TCSharpExtractor::IsExpression() const {
    static const TLines statementWords = SplitDelimited(L"break case catch continue default do else finally for "
                                                        L"foreach goto if lock return switch throw try using while",
                                                        L' ');
    if (HasToken(SelectedText, statementWords)) return false;
    return IsPartOfStatement || !HasToken(SelectedText, {L"=", L"{", L"}"});
}

bool TCSharpExtractor::EndsStatement() const { return !IsPartOfStatement && TMethodExtractorBase::EndsStatement(); }

// Of what is returned it is known; else the user tells it.
std::wstring TCSharpExtractor::ResultType() const {
    const auto statement = CSharpExpressionAt(Source, BodyStart(), Selection.Start).Statement.Start;
    const bool isResult = Jumps.ReturnsValue || Trim(Editor.TextIn({statement, Selection.Start})) == L"return";
    if (!isResult || Jumps.IsInFunction) return {};
    auto* property = dynamic_cast<TPropertyItem*>(Method->Parent);
    return property ? property->GetDataName() : Method->GetDataName();
}

std::wstring TCSharpExtractor::ReplacingCode(const std::wstring& call, const std::wstring& type) const {
    return Jumps.ReturnsValue && type != L"void" ? L"return " + call : call;
}

TLines TCSharpExtractor::BodyLines(bool returnsValue) const {
    const auto text = TrimRight(SelectedText);
    auto lines = SplitLines(EndsStatement() ? text : WithSemicolon(text, lanCSharp));
    RemoveCodeIndent(lines, lanCSharp, Editor.Options.IndentWidth());
    if (!returnsValue || Jumps.ReturnsValue) return lines;
    if (IsExpression())
        lines[0] = L"return " + Trim(lines[0]);
    else
        lines.emplace_back(L"return ; // TODO:");
    return lines;
}

namespace {
struct TChangedNames {
    TLines Whole;     // x = 1, x += 1, x++, --x, Read(out x)
    TLines Parts;     // x.Y = 1
    TLines Members;   // this.x = 1
};
}

static TChangedNames ChangedNames(const std::wstring& code) {
    TChangedNames names;
    std::wstring name;   // with which an expression begins
    auto* list = &names.Whole;
    bool changesNext = false;
    TCodeReader reader(SplitLines(code), lanCSharp, {}, NoCode);
    for (std::wstring last; reader.Next() != tkEnd; last = reader.Token()) {
        const auto token = reader.Token();
        if (reader.Is(L".")) continue;
        const bool isWord = reader->TokenKind == tkWord;
        if (isWord && last == L"." && name != L"this") {
            list = &names.Parts;
            continue;
        }
        const bool isCounter = token == L"++" || token == L"--";
        const bool assigns = token.size() <= 3 && token.ends_with(L'=') && token != L"==" && token != L"!=" &&
                             token != L"<=" && token != L">=";
        if (!name.empty() && !isWord && (assigns || isCounter || changesNext)) list->push_back(name);
        changesNext = isCounter || token == L"out" || token == L"ref" || (changesNext && isWord);
        list = last == L"." ? &names.Members : &names.Whole;
        name = isWord && (token == L"this" || !CSharp().IsReservedWord(token)) ? token : L"";
    }
    return names;
}

// Only constructors can set those.
void TCSharpExtractor::CheckReadOnlyFields() const {
    const auto changed = ChangedNames(SelectedText);
    for (auto& child : Type->Children) {
        auto* field = dynamic_cast<const TFieldItem*>(child.get());
        const bool isSet = field && field->Directives.Has(foReadOnly) &&
                           (Has(changed.Members, field->Name) ||
                            (Has(changed.Whole, field->Name) &&
                             TParamList(Method->Parameters, lanCSharp).IndexOf(field->Name) < 0));
        if (isSet) throw EZERavuvException(Format(L"Only constructors can set the readonly field %s", field->Name));
    }
}

// Accessors have those of their property, and what is assigned.
std::wstring TCSharpExtractor::ParametersInScope() const {
    auto* property = dynamic_cast<TPropertyItem*>(Method->Parent);
    if (!property) return Method->Parameters;
    const auto value = Method->Name == L"get" ? L"" : property->GetDataName() + L" value";
    return property->ArrayStr + (property->ArrayStr.empty() || value.empty() ? L"" : L", ") + value;
}

// Of the variables declared above it. One without a value gets it from the code.
std::vector<TParam> TCSharpExtractor::UsedLocals() const {
    const auto used = UsedIdentifiers(SelectedText, lanCSharp);
    std::vector<TParam> params;
    for (auto& local : CSharpLocalsAt(Source, BodyStart(), Selection.Start))
        if (Has(used, local.Name)) params.push_back({local.MayLackValue ? pmOut : pmNone, local.Name, local.Type, {}});
    return params;
}

// One whose parts can be changed
bool TCSharpExtractor::IsStruct(const std::wstring& typeName) const {
    static const TLines ofFramework = SplitDelimited(L"Message Padding Point PointF Rect Rectangle RectangleF Size "
                                                     L"SizeF Thickness Vector",
                                                     L' ');
    const auto name = CSharp.Language().Validator().UnqualifiedName(typeName);
    std::wstring module;
    return std::ranges::binary_search(ofFramework, name) || Editor.GetModule().FindItemByName(name, ckRecord) ||
           CSharp.FindType(name, ckRecord, module);
}

// What the code changes has to come back.
std::wstring TCSharpExtractor::UsedParameters(bool byReference) const {
    TParamList list(FilterUsedParameters(SelectedText, ParametersInScope(), lanCSharp), lanCSharp);
    const auto before = UsedIdentifiers(Editor.TextIn({BodyStart(), Selection.Start}), lanCSharp);
    for (auto& param : list.Items)
        if (param.Modifier == pmOut && Has(before, param.Name)) param.Modifier = pmRef;   // it has a value already
    const auto locals = UsedLocals();
    list.Items.insert(list.Items.end(), locals.begin(), locals.end());
    const auto changed = ChangedNames(SelectedText);
    for (auto& param : list.Items) {
        const bool changes = Has(changed.Whole, param.Name) ||
                             (Has(changed.Parts, param.Name) && IsStruct(param.TypeName));
        if (param.Modifier == pmThis || param.Modifier == pmParams) param.Modifier = pmNone;
        if (byReference && changes && param.Modifier == pmNone) param.Modifier = pmRef;
        if (!byReference && param.Modifier == pmOut) param.Modifier = pmNone;
        param.DefaultValue.clear();
    }
    return list.GetDeclaration();
}

void TCSharpExtractor::ShowResult(int topLine) const {
    Editor.EditorInterface->DropBookmark({topLine + 1, 0}, MainOptions().ResultPositionBookmark);
    Editor.EditResult.SetCursor(topLine, topLine + 1, -1);
    Editor.EditorInterface->FocusEditor();
}

void TCSharpExtractor::ExtractMethod() {
    Editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(Editor);
    ReadSelection();
    TMethodInfoItem method(Editor.Options.AppendMembers() ? imAppend : imSorted, mdExtract);
    method.DetachedOwner = Type;
    method.MethodKind = mkMethod;
    method.CurrentMethod = Method;
    method.ExtractMode = Mode;
    method.Visibility = CSharp.FittingVisibility(scStrictPrivate, *Type);
    method.SetDirective(pdStatic, Method->HasDirective(pdStatic));
    method.Name = Type->UniqueChildName(L"NewMethod");
    method.Parameters = UsedParameters(true);
    method.SetDataName(ResultType());
    const auto prolog = CSharp.EditNew(method);
    if (!prolog) return;
    const TCSharpModuleEditor::TMarked marked(CSharp.ExtractedFrom, *Method);
    Mode = method.ExtractMode;
    TakeTypeParameters(method, *Method, SelectedText + L" " + method.GetDeclaration());
    ReplaceSelection(ReplacingCode(GetCallText(method), method.GetDataName()));
    ShowResult(CSharp.InsertMethod(*Type, method, *prolog, BodyLines(method.GetDataName() != L"void")).LineNr);
}

void TCSharpExtractor::ExtractProperty() {
    Editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(Editor);
    ReadSelection();
    TPropertyItem property;
    property.DetachedOwner = Type;
    property.Visibility = CSharp.FittingVisibility(scPublic, *Type);
    property.SetStatic(Method->HasDirective(pdStatic));
    property.Name = Type->UniqueChildName(L"NewProperty");
    property.SetDataName(DataTypeName(lanCSharp, dtBoolean));
    property.ArrayStr = UsedParameters(false);
    if (UsesTypeParametersOf(*Method, SelectedText + L" " + property.ArrayStr))
        throw EZERavuvException(L"A property cannot have the type parameters that the code uses");
    property.SetDirective(prArray, !property.ArrayStr.empty());
    if (property.IsIndexer()) property.Name = L"this";
    if (property.IsIndexer() && property.IsStatic())
        throw EZERavuvException(L"A static property cannot have the parameters that the code uses");
    const auto body = BodyLines(true);
    const TBackgroundSnippet snippet(lanCSharp, GetterSnippets, L"Extracted Code", JoinLines(body));
    auto& links = property.GetLinksAs<TCSharpCodeLinks>();
    links.Getter = body;
    links.EditMode = pdExtract;
    links.Read.Kind = rwMethod;
    links.GetterSnippet = snippet.GetName();
    const auto prolog = CSharp.EditNew(property);
    if (!prolog) return;
    if (links.GetterSnippet == snippet.GetName()) links.GetterSnippet.clear();   // macros in it are none of ours
    ReplaceSelection(ReplacingCode(GetPropertyAccessText(property), property.GetDataName()));
    const TCSharpModuleEditor::TMarked marked(CSharp.ExtractedFrom, *Method);
    const int line = CSharp.InsertProperty(*Type, property, *prolog).LineNr;
    if (links.Read.Kind != rwNone) ShowResult(line + 1);   // its getter
}

void TCSharpModuleEditor::ExtractMethod() { TCSharpExtractor(*this).ExtractMethod(); }
void TCSharpModuleEditor::ExtractProperty() { TCSharpExtractor(*this).ExtractProperty(); }
