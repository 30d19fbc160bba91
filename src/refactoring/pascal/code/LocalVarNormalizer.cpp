#include "refactoring/pascal/code/LocalVarNormalizer.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/SortingOpts.h"

namespace {
struct TVariable {
    std::wstring Names, TypeName;
    TLines Lines;      // with its comments
    int Declaration;   // the line of it in them
    bool IsPlain;      // it has neither comments nor a first value
};
}

static int CompareVariables(const std::wstring& name, const std::wstring& type, const std::wstring& otherName,
                            const std::wstring& otherType) {
    const int types = PascalSortingOptions().VarSortMode == vsmTypeName ? CompareText(type, otherType) : 0;
    return types ? types : CompareText(name, otherName);
}

// "A: Byte absolute B" stands below B, and alone.
static bool IsAbsolute(const std::wstring& type) { return !AbsoluteTarget(type).empty(); }

bool TLocalVarNormalizer::IsActive() {
    return PascalSortingOptions().VarNormalizeMode != vnmUnchangedVars ||
           PascalSortingOptions().VarSortMode != vsmUnsorted;
}

void TLocalVarNormalizer::NormalizeRoutines(const TItemList& items) {
    if (!IsActive()) return;
    TItemList routines;
    for (auto* item : items)
        if (auto* routine = dynamic_cast<TProcItem*>(item); routine && routine->ImplOrSelf().LineNr >= 0)
            AddOnce(routines, &routine->ImplOrSelf());
    if (routines.empty()) throw EZERavuvException(L"No methods selected to normalize local vars");
    TEditBracket edit(Editor);
    SortByPosition(routines);
    for (auto* routine : routines)
        NormalizeRoutine(static_cast<TProcItem&>(*routine));
}

// Splits its line before or behind a variable. false: it has it for itself
static bool SplitAt(TOrvelEditor& editor, const TCodeItem& variable, int indent) {
    const TTextPos start{variable.LineNr, variable.ItemStartPos - 1}, end{variable.GetEndLine(), variable.EndPos};
    if (!editor.StartsItsLine(start))
        editor.SplitLine(start, indent + editor.Options.BlockIndention);
    else if (editor.HasCodeBehind(end))
        editor.SplitLine(end, indent);
    else
        return false;
    return true;
}

void TLocalVarNormalizer::GiveEachItsLine(TProcItem& routine) {
    for (bool isDone = false; !isDone;) {
        isDone = true;
        const auto copy = Editor.ParseRoutineCopy(routine);
        for (auto& child : copy->Children) {
            if (child->Kind != ckField || !SplitAt(Editor, *child, Editor.EntityIndent(routine))) continue;
            isDone = false;
            break;
        }
    }
}

void TLocalVarNormalizer::NormalizeRoutine(TProcItem& routine) {
    if (routine.BeginPos < 1) return;
    Editor.GiveBodyItsOwnLine(routine);
    GiveEachItsLine(routine);
    const auto copy = Editor.ParseRoutineCopy(routine);
    std::vector<const TFieldItem*> fields;
    for (auto child = copy->Children.rbegin(); child != copy->Children.rend(); ++child) {
        auto* section = dynamic_cast<const TCodeSectionItem*>(child->get());
        if (auto* field = dynamic_cast<const TFieldItem*>(child->get()))
            fields.insert(fields.begin(), field);
        else {
            if (section && section->SectionKind == cskVar && !fields.empty()) NormalizeSection(*section, fields);
            fields.clear();
        }
    }
}

static bool HasDirective(const TLines& source, TTextPos first, TTextPos end) {
    TCodeReader reader(source, lanPascal, first);
    while (reader.Next() != tkEnd && reader.Start() < end)
        if (reader->TokenKind == tkDirective) return true;
    return false;
}

static TLines WithoutDirectives(const TLines& lines) {
    const auto text = JoinLines(lines);
    std::wstring kept;
    size_t from = 0;
    for (auto tokenizer = CreateCodeTokenizer(text, lanPascal); tokenizer->NextToken() != tkEnd;) {
        if (tokenizer->TokenKind != tkDirective) continue;
        const size_t end = tokenizer->GetTextOffset();
        kept.append(text, from, end - tokenizer->TokenText().size() - from);
        from = end;
    }
    auto rest = SplitLines(kept.append(text, from));
    std::erase_if(rest, [](auto& line) { return IsBlank(line); });
    return rest;
}

static bool ConfirmsErasing(const TLines& newLines) {
    TQuestion question{L"var section contains compiler defines.\rNormalize section and erase defines?\r\r" +
                       JoinLines(newLines)};
    question.Kind = mtWarning;
    const auto answer = Prompts().Ask(question);
    if (answer == TAnswer::Cancel) throw EAbort();
    return answer == TAnswer::Yes;
}

static bool HasComment(const std::wstring& line) {
    TCodeReader reader({line}, lanPascal);
    while (reader.Next() != tkEnd)
        if (reader->TokenKind == tkComment) return true;
    return false;
}

// First,   // where it begins
// Last: Integer;
static bool HasCommentsBetweenNames(const TFieldItem& field, const TLines& source) {
    TCodeReader reader(source, lanPascal, {field.LineNr, field.ItemStartPos - 1});
    while (reader.Next() != tkEnd && !reader.Is(L":"))
        if (reader->TokenKind == tkComment) return true;
    return false;
}

// The first name keeps the line and its comments.
static void AddVariables(std::vector<TVariable>& variables, const TFieldItem& field, const TOrvelEditor& editor,
                         int indent) {
    TEntityText text(field, editor.Lines(), editor.Conditionals(), editor.Options.IndentWidth());
    TLines names{field.Name};
    if (PascalSortingOptions().VarNormalizeMode != vnmUnchangedVars &&
        !HasCommentsBetweenNames(field, editor.Lines())) {
        names.clear();
        editor.Language().Validator().SplitNameList(field.Name, names);
    }
    const bool isPlain = text.Lines.size() == 1 && text.Behind == 0 && !HasComment(text.Lines[0]) &&
                         field.Initializer.empty() && !IsAbsolute(field.GetDataName());
    TFieldItem first;
    first.AssignData(field);
    first.Name = names.at(0);
    if (names.size() > 1) text.SetDeclaration(first.GetDeclaration());
    text.SetIndent(indent);
    variables.push_back({names[0], field.GetDataName(), text.Lines, text.Declaration, isPlain});
    for (size_t i = 1; i < names.size(); i++)
        variables.push_back(
            {names[i], field.GetDataName(), {Spaces(indent) + names[i] + L": " + field.GetDataName() + L";"}, 0, true});
}

static void Combine(std::vector<TVariable>& variables, int indent) {
    for (size_t i = 0; i < variables.size(); i++) {
        auto& variable = variables[i];
        if (!variable.IsPlain) continue;
        TLines names{variable.Names};
        for (size_t other = variables.size(); --other > i;) {
            if (!variables[other].IsPlain || !SameText(variables[other].TypeName, variable.TypeName)) continue;
            names.push_back(variables[other].Names);
            variables.erase(variables.begin() + std::ptrdiff_t(other));
        }
        std::sort(names.begin(), names.end(), TNoCase());
        variable.Names = JoinStrings(names, L", ");
        variable.Lines = {Spaces(indent) + variable.Names + L": " + variable.TypeName + L";"};
    }
}

static void Align(std::vector<TVariable>& variables, int indent) {
    auto isInLine = [=](const TVariable& variable) {   // with all its names
        return variable.Lines[size_t(variable.Declaration)].starts_with(Spaces(indent) + variable.Names);
    };
    size_t width = 0;
    for (auto& variable : variables)
        if (isInLine(variable)) width = std::max(width, variable.Names.size());
    for (auto& variable : variables) {
        if (!isInLine(variable)) continue;
        auto& line = variable.Lines[size_t(variable.Declaration)];
        const size_t end = size_t(indent) + variable.Names.size(), type = line.find_first_not_of(L' ', end);
        line.replace(end, type - end, width - variable.Names.size(), L' ');
    }
}

void TLocalVarNormalizer::NormalizeSection(const TCodeItem& section, const std::vector<const TFieldItem*>& fields) {
    const int first = section.GetHeaderEndLine() + 1, end = fields.back()->GetEndLine() + 1;
    const bool isConditional = std::ranges::any_of(fields, [&](auto* field) {   // of one declaration
        return HasDirective(Editor.Lines(), {field->LineNr, field->ItemStartPos - 1},
                            {field->GetEndLine(), field->EndPos});
    });
    const auto leave = [&](const wchar_t* why) {
        LWQMsgSrv().AddMessageEx(Editor.GetModule().FileName,
                                 Format(L"Local variables in line %d stay as they are: %s", first + 1, why));
    };
    if (isConditional || Editor.Conditionals().CutBy(first, end))
        return leave(L"they contain a part of compiler directives");
    if (std::ranges::any_of(fields, &TFieldItem::BadFormat)) return leave(L"one of them could not be read");
    const auto& options = PascalSortingOptions();
    const int indent = Editor.LineIndent(section.LineNr) + Editor.Options.BlockIndention;
    std::vector<TVariable> variables;
    int behind = first;
    TLines lines;   // those that belong to no variable stand above all
    for (auto* field : fields) {
        const auto between = Editor.CopyLines(behind, field->GetFirstLine());
        lines.insert(lines.end(), between.begin(), between.end());
        AddVariables(variables, *field, Editor, indent);
        behind = field->GetEndLine() + 1;
    }
    std::erase_if(lines, [](auto& line) { return IsBlank(line); });
    if (options.VarNormalizeMode == vnmCombineVars) Combine(variables, indent);
    if (options.VarSortMode != vsmUnsorted) {
        const auto end = std::stable_partition(variables.begin(), variables.end(),
                                               [](auto& variable) { return !IsAbsolute(variable.TypeName); });
        std::stable_sort(variables.begin(), end, [](auto& a, auto& b) {
            return CompareVariables(a.Names, a.TypeName, b.Names, b.TypeName) < 0;
        });
    }
    if (options.AlignVarsInColumns) Align(variables, indent);
    for (auto& variable : variables)
        lines.insert(lines.end(), variable.Lines.begin(), variable.Lines.end());
    if (HasDirective(Editor.Lines(), {first, 0}, {end, 0})) {
        lines = WithoutDirectives(lines);
        if (!ConfirmsErasing(lines)) return;
    }
    Editor.ReplaceLines(first, end - first, lines);
}

int TLocalVarNormalizer::FindLocalVarInsertLine(TProcItem& routine, const std::wstring& name,
                                                const std::wstring& typeName, int line) const {
    if (PascalSortingOptions().VarSortMode == vsmUnsorted) return line;
    const auto copy = Editor.ParseRoutineCopy(routine);
    auto child = copy->Children.rbegin();
    while (child != copy->Children.rend() && (*child)->GetEndLine() + 1 != line)
        ++child;
    for (; child != copy->Children.rend(); ++child) {
        auto* field = dynamic_cast<const TFieldItem*>(child->get());
        if (!field || !Editor.StartsItsLine({field->LineNr, field->ItemStartPos - 1})) return line;
        if (CompareVariables(name, typeName, field->Name, field->GetDataName()) >= 0) return line;
        line = field->GetFirstLine();
    }
    return line;
}

// The editor's commands

void TOrvelEditor::NormalizeLocalVarsOfSelection(const TItemList& routines) {
    TLocalVarNormalizer(*this).NormalizeRoutines(routines);
}

static void AddRoutines(const TCodeItem& container, TItemList& routines) {
    for (auto& child : container.Children) {
        auto* routine = dynamic_cast<TProcItem*>(child.get());
        if (!routine || routine->BeginPos < 1) continue;
        routines.push_back(routine);
        AddRoutines(*routine, routines);
    }
}

void TOrvelEditor::NormalizeLocalVarsInUnit() {
    AskToGoOn(L"Normalize local vars in entire unit?");
    TItemList routines;
    AddRoutines(GetModule(), routines);
    NormalizeLocalVarsOfSelection(routines);
}

TPascalModuleEditor::TLocalSection TOrvelEditor::DeclareLocalVariable(TProcItem& routine, const std::wstring& name,
                                                                      const std::wstring& typeName) {
    auto place = TPascalModuleEditor::DeclareLocalVariable(routine, name, typeName);
    if (!place.NeedsHeader)
        place.Line = TLocalVarNormalizer(*this).FindLocalVarInsertLine(routine, name, typeName, place.Line);
    return place;
}
