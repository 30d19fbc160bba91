#include "engine/editor/EntityLines.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/pascal/EntityCopier.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/text/CodeChange.h"
#include "engine/text/CodeWrap.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/tokens/GenericParams.h"

// Writing declarations and whole routines.

static void Append(TLines& lines, const TLines& more) { lines.insert(lines.end(), more.begin(), more.end()); }

static void SetDeclarationPlace(TCodeItem& item, int line, const TLines& declaration, const TLines& prolog) {
    item.LineNr = line;
    item.PrologLine = prolog.empty() ? -1 : line - int(prolog.size());
    item.ItemStartPos = declaration.empty() ? 1 : int(LeadingWhiteSpaceCount(declaration.front())) + 1;
    item.SetEndAt(line + int(declaration.size()) - 1, declaration.empty() ? 0 : int(declaration.back().size()));
}

int TPascalModuleEditor::InsertItemDeclaration(TCodeItem& item, int line, const TLines& prolog) {
    TEditBracket edit(*this);
    const bool isType = DelegateKinds.Has(item.Kind), isClass = ClassKinds.Has(item.Kind);
    const bool isRoutine = item.Kind == ckUses || item.Kind == ckProcedure || item.Kind == ckMethodImpl;
    auto declaration = GetDeclarationLines(item);
    ConvertIndentLines(declaration, Options.IndentWidth(), Options.UseTabs);

    TLines lines;
    if (isClass && !SameText(Trim(GetSourceLine(line - 1)), L"type")) lines.emplace_back();
    if (isType && !IsInTypeSection(line)) lines.emplace_back(L"type");
    if ((isRoutine || (isType && !lines.empty())) && NeedsGap(line - 1)) lines.emplace(lines.begin());
    Append(lines, prolog);
    const int declarationLine = line + int(lines.size());
    Append(lines, declaration);
    if ((isRoutine || isType) && NeedsGap(line)) lines.emplace_back();
    InsertLines(line, lines, rtConvert, &item);

    if (auto* routine = dynamic_cast<TProcItem*>(&item))
        for (int* bodyLine : {&routine->BeginLineValue, &routine->BodyEndLineValue})
            if (*bodyLine > 0) *bodyLine += declarationLine - item.LineNr;
    SetDeclarationPlace(item, declarationLine, declaration, prolog);
    return declarationLine;
}

static bool HasOwnBody(const TProcItem& routine) {
    return !(routine.Directives * TMethodDirectives{pdForward, pdExternal});
}

TLines TPascalModuleEditor::BodyBlock(const std::wstring& body) const {
    auto block = SplitLines(body);
    if (block.empty()) block.emplace_back();
    IndentLines(block, Options.BlockIndention);
    block.emplace(block.begin(), L"begin");
    block.emplace_back(L"end;");
    return block;
}

int TPascalModuleEditor::InsertImplementation(TProcItem& routine, int line, const TLines& prolog,
                                              const std::wstring& body) {
    return InsertRoutine(routine, line, prolog, HasOwnBody(routine) ? BodyBlock(body) : TLines{});
}

// Where the user goes on to write: at the value that a new function lacks, or at the "TODO". Or else in the first line of the
// body: behind what is inherited, but destructors end with that.
static TTextPos PlaceToWrite(const TPascalModuleEditor& editor, const TProcItem& routine) {
    static constexpr std::wstring_view missing = L"Result := ;";
    TTextPos place{std::min(routine.BeginLineValue + 1, routine.EndLineValue), -1};
    const auto first = editor.GetSourceLine(place.Line);
    const bool inherits = first.find(L"inherited") != std::wstring::npos;
    if (inherits && routine.MethodKind != mkDestructor) place.Column = int(first.size());
    for (int line = routine.BeginLineValue; line < routine.EndLineValue; line++) {
        const auto code = editor.GetSourceLine(line);
        const size_t found = code.find(missing);
        if (found != std::wstring::npos) return {line, int(found + missing.size()) - 1};
        if (editor.Options.IsToDoLine(code)) place = {line, -1};
    }
    return place;
}

int TPascalModuleEditor::InsertRoutine(TProcItem& routine, int line, const TLines& prolog, const TLines& block) {
    TEditBracket edit(*this);
    auto declaration = GetDeclarationLines(routine);
    ConvertIndentLines(declaration, Options.IndentWidth(), Options.UseTabs);
    TLines lines, body;
    if (NeedsGap(line - 1)) lines.emplace_back();
    Append(lines, prolog);
    const int declarationLine = line + int(lines.size());
    Append(lines, declaration);
    if (HasOwnBody(routine)) {
        body = block;
        IndentLines(body, routine.Indention);
        Append(lines, body);
        if (NeedsGap(line)) lines.emplace_back();
    }
    InsertLines(line, lines, rtConvert, &routine);

    SetDeclarationPlace(routine, declarationLine, declaration, prolog);
    const int behind = declarationLine + int(declaration.size());
    routine.BeginLineValue = body.empty() ? behind - 1 : behind;
    routine.EndLineValue = behind + int(body.size()) - 1;
    const auto caret = PlaceToWrite(*this, routine);
    EditResult.SetCursor(declarationLine, caret.Line, caret.Column);
    return declarationLine;
}

std::wstring TPascalModuleEditor::DefaultRoutineBody(const TProcItem& routine) const {
    const std::wstring body = routine.MethodKind == mkFunction || routine.MethodKind == mkOperator ? L"Result := ;"
                                                                                                   : L"";
    if (!Options.AddToDoItem) return body;
    return GetToDoText(*this, routine.Name) + (body.empty() ? L"" : L"\r" + body);
}

// TFoo<T: class> is TFoo<T> where it is implemented.
static std::wstring NameWithoutConstraints(const TProcItem& routine) {
    auto [name, generic, count] = routine.GetLanguage().Validator().SplitGenericName(routine.Name);
    if (generic.empty()) return routine.Name;
    TGenericParamList params;
    params.Parse(generic);
    return name + params.GetText();
}

void TPascalModuleEditor::CopyDeclarationToImplementation(const TProcItem& declaration, TProcItem& implementation) {
    const bool isExternal = implementation.HasDirective(pdExternal);
    const auto externalSpec = implementation.ExternalSpec, words = implementation.WordsAfter;
    implementation.AssignData(declaration);
    implementation.Name = NameWithoutConstraints(declaration);
    implementation.Visibility = scStrictPrivate;
    implementation.CallConvention = ccDefault;
    implementation.Directives = implementation.Directives -
                                TMethodDirectives{pdForward, pdOverload, pdUnsafe, pdInline};
    implementation.HintDirectives = {};
    implementation.WordsAfter = words;
    if (!isExternal) return;
    implementation.SetDirective(pdExternal, true);
    implementation.ExternalSpec = externalSpec;
}

TPascalModuleEditor::TPiece TPascalModuleEditor::PieceOf(const TCodeItem& item, const TLines& source,
                                                         const TConditionals& conditionals) {
    return {SourceOfEntity(item, source, conditionals), item.LineNr - OwnLines(item, conditionals).Start.Line};
}

TPascalModuleEditor::TPiece TPascalModuleEditor::PieceOf(const TCodeItem& item, const TLines& source,
                                                         const TSharedConditions& conditions) {
    return {SourceOfEntity(item, source, conditions), item.LineNr - conditions.LinesOf(item).Start.Line};
}

int TPascalModuleEditor::InsertPieces(int line, const std::vector<TPiece>& pieces) {
    if (pieces.empty()) return line;
    TLines lines;
    std::vector<int> selected;
    if (NeedsGap(line - 1)) lines.emplace_back();
    const int first = line + int(lines.size());
    for (auto& piece : pieces) {
        if (piece.Selected >= 0) selected.push_back(line + int(lines.size()) + piece.Selected);
        Append(lines, piece.Lines);
        lines.emplace_back();
    }
    if (!NeedsGap(line)) lines.pop_back();
    InsertLines(line, lines, rtKeep);
    for (int at : selected)
        EditResult.AddEntityLine(at);
    return first;
}

// Changing what is there

void TPascalModuleEditor::SplitLine(TTextPos pos, std::optional<int> columns) {
    const auto text = GetSourceLine(pos.Line);
    auto indent = text.substr(0, LeadingWhiteSpaceCount(text));
    if (columns) indent = ConvertIndent(Spaces(*columns), Options.IndentWidth(), Options.UseTabs);
    pos.Column += int(LeadingWhiteSpaceCount(std::wstring_view(text).substr(size_t(pos.Column))));
    ReplaceLines(pos.Line, 1, {TrimRight(text.substr(0, size_t(pos.Column))), indent + text.substr(size_t(pos.Column))},
                 rtKeep, NoModelShift());
    auto& module = GetModule();
    module.ShiftLinesDown(nullptr, pos.Line + 1, 1);
    MoveColumns(module, pos, pos.Column + 1, {pos.Line + 1, int(indent.size())});
}

void TPascalModuleEditor::GiveOwnLines(const TCodeItem& item) {
    const TTextPos end{item.GetEndLine(), item.EndPos};
    if (HasCodeBehind(end)) SplitLine(end);
    TCodeReader reader({GetSourceLine(item.LineNr)}, lanPascal, {}, {tkComment, tkDirective});
    reader.Next();
    const TTextPos start{item.LineNr, item.ItemStartPos - 1};
    if (reader.Start().Column < start.Column) SplitLine(start);
}

void TPascalModuleEditor::GiveBodyItsOwnLine(TProcItem& routine) {
    if (routine.BeginPos < 1) RaiseBadFormat(&routine);
    const TTextPos begin{routine.BeginLineValue, routine.BeginPos - 1};
    if (!IsBlank(GetSourceLine(begin.Line).substr(0, size_t(begin.Column)))) SplitLine(begin);
}

// The words behind the heading of an implementation are the source's own.
std::wstring TPascalModuleEditor::DeclarationCode(const TCodeItem& item) {
    auto* field = dynamic_cast<const TFieldItem*>(&item);
    if (field && field->FieldKind != fkConst && field->FieldKind != fkResourceString && field->GetDataName().empty())
        return {};   // a macro, or a word of another compiler
    auto* type = dynamic_cast<const TClassItem*>(&item);
    if (type && !type->Normalized) return item.GetDeclaration() + L";";   // it has no "end"
    return item.GetDeclaration() +
           (item.Kind == ckMethodImpl && !item.WordsAfter.empty() ? L" " + item.WordsAfter : L"");
}

// What names a constructor in its declaration: "TFoo.Create". None: it is no constructor.
static std::optional<std::pair<size_t, size_t>> CreationalName(const std::wstring& code) {
    auto tokenizer = CreateCodeTokenizer(code, lanPascal);
    tokenizer->SkipKinds = {tkComment, tkDirective};
    while (!SameText(tokenizer->TokenText(), L"constructor"))
        if (tokenizer->NextToken() == tkEnd) return {};
    const size_t start = tokenizer->GetTextOffset();
    size_t end = start;
    while (tokenizer->NextToken() != tkEnd && !tokenizer->IsAny(L"(;:"))
        end = tokenizer->GetTextOffset();
    return {{start, end}};
}

// Chrome's constructors may have no name: "constructor;" and "constructor TFoo;".
static std::wstring WithoutImpliedName(const std::wstring& wanted, const std::wstring& written, const TCodeItem& item) {
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    if (!method || method->MethodKind != mkConstructor || !SameText(item.Name, L"Create")) return wanted;
    const auto former = CreationalName(written);
    if (!former) return wanted;
    const auto [start, end] = *CreationalName(wanted);
    const auto [from, to] = *former;
    const auto owner = written.substr(from, to - from);   // or the whole name
    const auto name = IsBlank(owner) ? item.Name : owner + L"." + item.Name;
    if (!SameCode(name, wanted.substr(start, end - start), lanPascal)) return wanted;
    return wanted.substr(0, start) + owner + wanted.substr(end);
}

void TPascalModuleEditor::RewriteDeclaration(TCodeItem& item) {
    if (item.LineNr < 0) RaiseBadFormat(&item);
    TEditBracket edit(*this);
    UpdateItemIndention(item);
    const TTextPos start{item.LineNr, item.ItemStartPos - 1}, end{item.GetHeaderEndLine(), item.HeaderEndPos};
    if (end.Line >= LineCount()) RaiseBadFormat(&item);   // it never ends
    const auto before = GetSourceLine(start.Line).substr(0, size_t(start.Column));
    const auto behind = GetSourceLine(end.Line).substr(size_t(end.Column));
    auto former = CopyLines(start.Line, end.Line + 1);
    former.back().resize(size_t(end.Column));
    former.front().erase(0, size_t(start.Column));
    const auto written = JoinStrings(former, L"\r\n");
    const auto declaration = DeclarationCode(item);
    if (declaration.empty()) RaiseBadFormat(&item);   // the variant part of a record: nobody can write it
    const auto wanted = WithoutImpliedName(declaration, written, item);
    // The parser may stop where a conditional begins: "procedure P{$IFDEF X}(A: Byte){$ENDIF};"
    if (wanted.ends_with(L';') && !written.ends_with(L';')) {
        TCodeReader rest(Lines(), lanPascal, end, tkComment);
        if (rest.Next() == tkDirective) RefuseDirectives(rest.Token());
        if (std::count(written.begin(), written.end(), L'(') > std::count(written.begin(), written.end(), L')'))
            RaiseBadFormat(&item);
    }
    const auto code = ChangeCode(written, wanted, lanPascal);
    if (code == written) return;
    auto* type = dynamic_cast<const TClassItem*>(&item);
    const bool isWhole = !item.BadFormat && !(type && type->Warnings.Has(cwHeading));
    if (!isWhole) RaiseBadFormat(&item);   // what could not be read would be lost
    auto lines = SplitLines(before + code + behind);
    const bool wasWide = int(GetSourceLine(start.Line).size()) > Options.WrapMargin;
    if (!wasWide && !HasCodeBehind(end)) WrapDeclaration(lines);

    const int added = int(lines.size()) - (end.Line - start.Line + 1);
    const int column = int(lines.back().size() - (lines.back().ends_with(behind) ? behind : TrimRight(behind)).size());
    MoveColumns(GetModule(), end, end.Column, {end.Line, column});
    ReplaceLines(start.Line, end.Line - start.Line + 1, lines, rtKeep);
    if (added <= 0) return;
    for (int* line : {&item.HeaderEndLineValue, &item.EndLineValue})   // which stood in a line that has become several
        if (*line == end.Line) *line += added;
}

void TPascalModuleEditor::WrapDeclaration(TLines& lines) const {
    const int margin = Options.WrapMargin, indent = std::min<int>(Options.WrapIndention, margin / 2);
    TLines wrapped;
    for (auto& line : lines) {
        if (int(line.size()) <= margin)
            wrapped.push_back(line);
        else
            Append(wrapped, WrapCode(line, lanPascal, margin, indent, Options.IndentWidth()));
    }
    lines = wrapped;
}
