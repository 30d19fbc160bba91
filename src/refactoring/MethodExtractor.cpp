#include "refactoring/MethodExtractor.h"
#include "engine/text/Conditionals.h"
#include "engine/text/SelectedCode.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "session/MainOptions.h"
#include "sourcemodel/services/ParamLists.h"

TMethodExtractorBase::TMethodExtractorBase(TModuleEditor& editor)
    : TModuleEditorTool(editor), Mode(editor.Options.ExtractMethodMode) {}

void TMethodExtractorBase::ReadSelection() {
    const auto range = Editor.EditorInterface->GetSelRect();
    if (!range || !HasCode(Editor.TextIn(*range), Editor.LanguageId()))
        throw EZERavuvException(L"No text selected to extract");
    Selection = *range;
    const auto text = Editor.TextIn(Selection);
    const std::wstring_view blanks(text.data(), text.find_first_not_of(L" \t\r\n"));
    Selection.Start.Line += int(std::count(blanks.begin(), blanks.end(), L'\n'));
    const size_t lastBreak = blanks.rfind(L'\n');
    Selection.Start.Column = lastBreak == blanks.npos ? Selection.Start.Column + int(blanks.size())
                                                      : int(blanks.size() - lastBreak) - 1;
    while (IsBlank(Editor.GetSourceLine(Selection.End.Line).substr(0, size_t(Selection.End.Column)))) {
        Selection.End.Line--;
        Selection.End.Column = int(Editor.GetSourceLine(Selection.End.Line).size());
    }
    const auto last = Editor.GetSourceLine(Selection.End.Line).substr(0, size_t(Selection.End.Column));
    Selection.End.Column = int(TrimRightView(last).size());

    CheckSelection();

    const auto before = Editor.GetSourceLine(Selection.Start.Line).substr(0, size_t(Selection.Start.Column));
    const int column = IndentColumns(before + L'x', Editor.Options.IndentWidth());
    SelectedText = Spaces(IsBlank(before) ? column : Editor.LineIndent(Selection.Start.Line)) +
                   Editor.TextIn(Selection);
}

void TMethodExtractorBase::EndSelectionAt(TTextPos end) {
    SelectedText.resize(SelectedText.size() - Editor.TextIn({end, Selection.End}).size());
    Selection.End = end;
}

void TMethodExtractorBase::CheckSelection() const {
    RefuseCutWord(Editor.Lines(), Selection, Editor.LanguageId());
    if (auto* cut = Editor.Conditionals().CutBy(Selection.Start.Line, Selection.End.Line + 1))
        throw EZERavuvException(L"The selection has only a part of: " + cut->Text);
}

void TMethodExtractorBase::RefuseJump(const std::wstring& word) {
    throw EZERavuvException(
        Format(L"\"%s\" leads out of the selection, and cannot do so from a method of its own", word));
}

// Without its own ";" the code stands before "else", or is part of an expression.
std::wstring TMethodExtractorBase::EnsureStatementEnd(std::wstring text) const {
    return EndsStatement() && !text.ends_with(L';') ? text + L";" : text;
}

bool TMethodExtractorBase::EndsStatement() const {
    TCodeReader reader(SplitLines(SelectedText), Editor.LanguageId(), {}, {tkComment, tkDirective});
    bool ends = false;
    while (reader.Next() != tkEnd)
        ends = reader.Is(L";") || (Editor.LanguageId() == lanCSharp && reader.Is(L"}"));
    return ends;
}

static std::vector<TParam> MissingIn(const TParamList& other, const TParamList& params) {
    auto missing = params.Items;
    std::erase_if(missing, [&](auto& param) { return other.IndexOf(param.Name) >= 0; });
    return missing;
}

// Of a list that was typed nobody knows them: new names stand for the missing ones of their kind, in their order, and a
// parameter that was added comes last.
void TMethodExtractorBase::ReadNewNames(const std::wstring& proposed, const std::wstring& chosen,
                                        const TDictionary& renamed) {
    for (auto& [former, name] : renamed)
        if (!Editor.Language().SameIdentifier(former, name)) NewNames.Add(former, name);
    if (!NewNames.empty()) return;
    const TParamList before(proposed, Editor.LanguageId()), after(chosen, Editor.LanguageId());
    const auto missing = MissingIn(after, before);
    auto added = MissingIn(before, after);
    if (missing.size() > added.size()) return;   // some were deleted, and nobody knows which
    for (auto& param : missing) {
        auto name = std::ranges::find_if(
            added, [&](auto& each) { return each.Modifier == param.Modifier && each.TypeName == param.TypeName; });
        if (name == added.end()) name = added.begin();
        NewNames.Add(param.Name, name->Name);
        added.erase(name);
    }
}

std::wstring TMethodExtractorBase::ArgumentsFor(const std::wstring& parameters) const {
    if (NewNames.empty()) return ArgumentListOf(parameters, Editor.LanguageId());
    TParamList params(parameters, Editor.LanguageId());
    for (auto& [former, name] : NewNames)
        params.Items[size_t(params.IndexOf(name))].Name = former;
    return params.GetArgumentList();
}

std::wstring TMethodExtractorBase::GetCallText(const TProcItem& routine) const {
    const auto arguments = ArgumentsFor(routine.Parameters);
    const bool hasBrackets = !arguments.empty() || Editor.LanguageId() == lanCSharp;
    return EnsureStatementEnd(hasBrackets ? Format(L"%s(%s)", routine.Name, arguments) : routine.Name);
}

std::wstring TMethodExtractorBase::GetPropertyAccessText(const TPropertyItem& property) const {
    const bool isArray = property.HasDirective(prArray);
    return EnsureStatementEnd(isArray ? Format(L"%s[%s]", property.Name, ArgumentsFor(property.ArrayStr))
                                      : property.Name);
}

// The lines of the selection with the old code in a comment, and the call behind it.
TLines TMethodExtractorBase::CommentedSelection(const std::wstring& call) const {
    const bool isCSharp = Editor.LanguageId() == lanCSharp;
    const std::wstring open = isCSharp ? L"/*" : L"(*", close = isCSharp ? L"*/" : L"*)";
    const std::wstring title = Mode == exmTODOComment ? L"TODO: extracted code" : L"";
    const auto first = Editor.GetSourceLine(Selection.Start.Line), last = Editor.GetSourceLine(Selection.End.Line);
    const auto before = first.substr(0, size_t(Selection.Start.Column)),
               behind = last.substr(size_t(Selection.End.Column));
    const auto indent = first.substr(0, LeadingWhiteSpaceCount(first));
    const auto code = Editor.TextIn(Selection);
    if (code.find(close) != code.npos) return SelectionInLineComments(title, call);

    const std::wstring lineEnd = L"\r\n";
    std::wstring text = before + open + title + (title.empty() ? L"" : L" // ") + code;
    if (IsBlank(before)) text = indent + open + title + lineEnd + before + code;
    if (IsBlank(behind))
        text += lineEnd + indent + close + lineEnd + indent + call;
    else
        text += close + call + behind;
    return SplitLines(text);
}

// Of code that holds the end of a comment
TLines TMethodExtractorBase::SelectionInLineComments(const std::wstring& title, const std::wstring& call) const {
    const auto first = Editor.GetSourceLine(Selection.Start.Line), last = Editor.GetSourceLine(Selection.End.Line);
    const auto before = first.substr(0, size_t(Selection.Start.Column));
    const auto indent = first.substr(0, LeadingWhiteSpaceCount(first));
    TLines lines;
    if (!IsBlank(before)) lines.push_back(TrimRight(before));
    if (!title.empty()) lines.push_back(indent + L"// " + title);
    for (auto& line : SplitLines((IsBlank(before) ? before : indent) + Editor.TextIn(Selection)))
        lines.push_back(IsBlank(line) ? indent + L"//"
                                      : line.insert(std::min(LeadingWhiteSpaceCount(line), indent.size()), L"// "));
    lines.push_back(indent + call + last.substr(size_t(Selection.End.Column)));
    return lines;
}

void TMethodExtractorBase::ReplaceSelection(const std::wstring& call) {
    const int first = Selection.Start.Line, count = Selection.End.Line - first + 1;
    const auto& bookmarks = MainOptions();
    const bool replaces = Mode == exmRemove ||
                          (Mode == exmLeave && !EndsStatement());   // nothing can follow an expression
    if (Mode == exmLeave && !replaces) {
        const int indent = Editor.LineIndent(first);
        Editor.InsertLines(first + count, {Spaces(indent) + call});
        return Editor.EditorInterface->DropBookmark({first + count, 0}, bookmarks.ExtractMethodBookmark);
    }
    if (replaces)
        Editor.ReplaceTextRange(Selection, call);
    else
        Editor.ReplaceLines(first, count, CommentedSelection(call), rtKeep);
    Editor.EditorInterface->DropBookmark(Selection.Start, bookmarks.ExtractMethodBookmark);
}
