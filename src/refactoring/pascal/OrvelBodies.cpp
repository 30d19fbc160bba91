#include "engine/editor/NewParameters.h"
#include "engine/pascal/code/Statements.h"
#include "engine/text/Conditionals.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"

// Statements that are added to the bodies of methods.

// "begin" and "end" of a body get lines of their own. Gives the lines between them.
TTextRange TOrvelEditor::OpenBody(TProcItem& routine) {
    const bool isEndless = routine.BodyEndPos > int(GetSourceLine(routine.BodyEndLineValue).size());
    if (routine.BeginPos < 1 || isEndless || routine.IsPureAsmProc) RaiseBadFormat(&routine);
    UpdateItemIndention(routine);
    constexpr int beginLength = 5;
    if (const TTextPos end{routine.BodyEndLineValue, routine.BodyEndPos - 1}; !StartsItsLine(end))
        SplitLine(end, routine.Indention);
    const int first = SplitBehind({routine.BeginLineValue, routine.BeginPos - 1 + beginLength},
                                  routine.Indention + Options.BlockIndention);
    return {{first, 0}, {routine.BodyEndLineValue, 0}};
}

static TLines StatementLines(const TOrvelEditor& editor, const TProcItem& routine, const std::wstring& text) {
    auto lines = SplitLines(TrimRight(text));
    IndentLines(lines, routine.Indention + editor.Options.BlockIndention);
    return lines;
}

void TOrvelEditor::InsertStatements(TProcItem& routine, const std::wstring& text, TBodyPart part) {
    if (IsBlank(text)) return;
    const auto [first, end] = OpenBody(routine);
    if (part == bpEnd) EndLastStatement({routine.BeginLineValue, routine.BeginPos - 1}, end);
    InsertLines(part == bpEnd ? end.Line : first.Line, StatementLines(*this, routine, text));
}

// The statement of the body with its first "Exit"
static std::optional<TTextPos> FirstToLeave(const TLines& source, TTextPos begin) {
    TStatementReader reader(source, begin);
    while (reader.Next())
        if (reader.Token().IsWord(L"Exit") && reader.Around().size() > 1) return reader.Around()[1].Start;
    return {};
}

// Above what may end the method before
static void InsertConstruction(TOrvelEditor& editor, TProcItem& routine, const std::wstring& text) {
    const auto leaves = FirstToLeave(editor.Lines(), {routine.BeginLineValue, routine.BeginPos - 1});
    if (!leaves || IsBlank(text)) return editor.InsertStatements(routine, text, TOrvelEditor::bpEnd);
    int line = leaves->Line;
    if (editor.StartsItsLine(*leaves)) {
        line = editor.Conditionals().CommentAbove(line);
    } else {
        editor.SplitLine(*leaves, routine.Indention + editor.Options.BlockIndention);
        line++;
    }
    editor.InsertLines(line, StatementLines(editor, routine, text));
}

void TOrvelEditor::ReplaceStatements(TProcItem& routine, const std::wstring& text) {
    const auto [first, end] = OpenBody(routine);
    ReplaceLines(first.Line, end.Line - first.Line, StatementLines(*this, routine, text));
}

// Constructors and destructors

static TMethodItem& AddFromTemplate(TClassItem& type, const TMethodItem& source, TVisibility visibility) {
    auto& method = type.Add<TMethodItem>();
    method.AssignData(source);
    method.Visibility = visibility;
    if (method.GetBindingKind() != bkStatic) method.SetBindingKind(bkOverride);
    return method;
}

void TOrvelEditor::GenerateCreationalCode(TCreationalWizardData& data) {
    auto* type = data.GetClassItem();
    if (!type || (!data.Constructor && !data.Destructor)) return;
    TEditBracket edit(*this);
    if (data.IsNewConstructor()) {
        auto& method = AddFromTemplate(*type, *data.Constructor, Adjusted(*type, data.Constructor->Visibility));
        const auto arguments = method.GetParenthesizedParams();
        const bool hasAncestor = type->ClassKind() != clRecord;
        const auto call = hasAncestor ? Format(L"inherited %s%s;\r\n", method.Name, arguments) : std::wstring();
        data.AddConstructorParams(method);
        TItemList overloads;
        type->CollectItemsNamed(method.Name, overloads, ckMethod, false);
        if (overloads.size() > 1) MakeOverloads(overloads);
        WriteMember(*type, method);
        if (method.RequiresBody()) InsertMethodBody(*type, method, TrimRight(call + data.GetConstructionCode()));
    } else if (data.Constructor) {
        auto& method = *data.Constructor;
        CheckNewParameters(*this, method, data);
        if (!method.ImplRef) InsertMethodBody(*type, method, GetDefaultMethodBody(method));
        InsertConstruction(*this, *method.ImplRef, data.GetConstructionCode());
        const auto parameters = method.Parameters;
        data.AddConstructorParams(method);
        if (method.Parameters != parameters) {
            method.ImplRef->Parameters = method.Parameters;
            RewriteAccessor(method);
        }
    }
    if (data.IsNewDestructor()) {
        auto& method = AddFromTemplate(*type, *data.Destructor, Adjusted(*type, scPublic));
        WriteMember(*type, method);
        if (method.RequiresBody())
            InsertMethodBody(*type, method, data.GetDestructionCode() + Format(L"inherited %s;", method.Name));
    } else if (data.Destructor && data.Destructor->ImplRef)
        InsertStatements(*data.Destructor->ImplRef, data.GetDestructionCode(), bpBegin);
}

std::unique_ptr<TBasePrologEditor> TOrvelEditor::CreatePrologEditor(TCodeItem& item) {
    return std::make_unique<TLWQPrologEditor>(*this, item);
}
