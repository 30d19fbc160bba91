#include "refactoring/csharp/CSharpExtractors.h"
#include "engine/csharp/LocalVariables.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "engine/text/SelectedCode.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/UsedIdentifiers.h"
#include "session/MainOptions.h"
#include "sourcemodel/services/DataTypes.h"

static constexpr TTokenKinds NoCode{tkComment, tkDirective};

void TCSharpExtractor::ReadSelection() {
    TMethodExtractorBase::ReadSelection();
    auto* item = FindChildItemAt(Editor.GetModule(), Selection.Start.Line, Selection.Start.Column);
    Method = dynamic_cast<TMethodItem*>(item);
    const bool isInBody = Method && Method->BlockPos &&
                          Selection.Start >= TTextPos{Method->BlockPos->OpenLine, Method->BlockPos->OpenColumn} &&
                          Selection.End < TTextPos{Method->BlockPos->CloseLine, Method->BlockPos->CloseColumn - 1};
    if (!isInBody) throw EZERavuvException(L"No method implementation selected");
    Type = Method->GetOwnerClass();
    if (!Type || !Type->Classifier().MembersRequireBodies || !Type->Classifier().ChildKinds.Has(ckMethod))
        throw EZERavuvException(L"Cannot extract method for this type");
}

bool TCSharpExtractor::IsExpression() const {
    static const TLines statementWords = SplitDelimited(L"break case catch continue default do else finally for "
                                                        L"foreach goto if lock return switch throw try using while",
                                                        L' ');
    TCodeReader reader(SplitLines(SelectedText), lanCSharp, {}, NoCode);
    while (reader.Next() != tkEnd) {
        const std::wstring word(reader.Token());
        if (reader.Is(L"=") || reader.Is(L"{") || reader.Is(L"}")) return false;
        if (reader->TokenKind == tkWord && std::binary_search(statementWords.begin(), statementWords.end(), word))
            return false;
    }
    return true;
}

// Of an expression that is returned it is known; else the user tells it.
std::wstring TCSharpExtractor::ResultType() const {
    const auto before = Editor.GetSourceLine(Selection.Start.Line).substr(0, size_t(Selection.Start.Column));
    return Trim(before) == L"return" ? Method->GetDataName() : std::wstring();
}

TLines TCSharpExtractor::BodyLines(bool returnsValue) const {
    const auto text = TrimRight(SelectedText);
    auto lines = SplitLines(EndsStatement() ? text : WithSemicolon(text, lanCSharp));
    RemoveCodeIndent(lines, lanCSharp, Editor.Options.IndentWidth());
    if (returnsValue && IsExpression())
        lines[0] = L"return " + Trim(lines[0]);
    else if (returnsValue)
        lines.emplace_back(L"return ; // TODO:");
    return lines;
}

// x = 1, x += 1, x++ and --x
static TLines AssignedNames(const std::wstring& code) {
    TLines names;
    std::wstring last;
    bool counts = false;   // "++" or "--" stands before the name
    TCodeReader reader(SplitLines(code), lanCSharp, {}, NoCode);
    while (reader.Next() != tkEnd) {
        const auto token = reader.Token();
        const bool isCounter = token == L"++" || token == L"--";
        const bool assigns = token.size() <= 3 && token.ends_with(L'=') && token != L"==" && token != L"!=" &&
                             token != L"<=" && token != L">=";
        if (reader->TokenKind == tkWord) {
            if (counts) names.emplace_back(token);
            last = token;
        } else {
            if ((assigns || isCounter) && !last.empty()) names.push_back(last);
            last.clear();
        }
        counts = isCounter;
    }
    return names;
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
    for (auto& local : CSharpLocalsAt(Editor.Lines(), {Method->BlockPos->OpenLine, Method->BlockPos->OpenColumn - 1},
                                      Selection.Start))
        if (std::find(used.begin(), used.end(), local.Name) != used.end())
            params.push_back({local.MayLackValue ? pmOut : pmNone, local.Name, local.Type, {}});
    return params;
}

// What the code changes has to come back.
std::wstring TCSharpExtractor::UsedParameters(bool byReference) const {
    TParamList list(FilterUsedParameters(SelectedText, ParametersInScope(), lanCSharp), lanCSharp);
    const auto locals = UsedLocals();
    list.Items.insert(list.Items.end(), locals.begin(), locals.end());
    const auto assigned = AssignedNames(SelectedText);
    for (auto& param : list.Items) {
        const bool changes = std::find(assigned.begin(), assigned.end(), param.Name) != assigned.end();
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
    Mode = method.ExtractMode;
    ReplaceSelection(GetCallText(method));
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
    property.SetDataName(DataTypeName(lanCSharp, 9));
    property.ArrayStr = UsedParameters(false);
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
    ReplaceSelection(GetPropertyAccessText(property));
    const int line = CSharp.InsertProperty(*Type, property, *prolog).LineNr;
    if (links.Read.Kind != rwNone) ShowResult(line + 1);   // its getter
}

void TCSharpModuleEditor::ExtractMethod() { TCSharpExtractor(*this).ExtractMethod(); }
void TCSharpModuleEditor::ExtractProperty() { TCSharpExtractor(*this).ExtractProperty(); }
