#include "engine/pascal/uses/UsesClauses.h"
#include "engine/text/CodeReader.h"
#include "engine/text/Conditionals.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/parsers/PascalWords.h"
#include "sourcemodel/services/SortingOpts.h"

// Reading

static bool IsName(const TCodeReader& reader) {
    return reader->TokenKind == tkWord && !Chrome().IsReservedWord(reader.Token());
}

// The unit that begins with the current token; then the current one is the first behind it. None: it stays.
static std::optional<TUsesPart> ReadUnit(TCodeReader& reader) {
    if (!IsName(reader)) return {};
    const TTokenPlace start = *reader.operator->();
    TUsesPart part{upUnit, reader.Range(), {}};
    auto& unit = part.Unit;
    auto take = [&](std::wstring_view before = {}) {
        (unit.Text += before) += reader.Token();
        part.Range.End = reader.End();
        reader.Next();
    };
    auto fail = [&] {
        reader->GoBack(start);
        return std::nullopt;
    };
    take();
    while (reader.Is(L".")) {
        take();
        if (reader->TokenKind != tkWord && !reader.Is(L"*")) return fail();
        take();
    }
    unit.Name = unit.Text;
    if (reader.IsWord(L"in")) {
        if (reader.Next() != tkString) return fail();
        unit.Path = reader.Token().substr(1, reader.Token().size() - 2);
        take(L" in ");
    }
    if (reader.IsWord(L"as")) {
        reader.Next();
        if (!IsName(reader)) return fail();
        take(L" as ");
    }
    return part;
}

std::vector<TUsedUnit> ParseUnitList(const std::wstring& text) {
    std::vector<TUsedUnit> units;
    TCodeReader reader(SplitLines(text), lanPascal);
    reader.Next();
    while (reader->TokenKind != tkEnd) {
        if (reader.Is(L",") || reader.Token() == L"\"") {
            reader.Next();
            continue;
        }
        auto part = ReadUnit(reader);
        if (!part) throw EZERavuvException(Format(L"\"%s\" is not a valid identifier", std::wstring(reader.Token())));
        auto isSame = [&](auto& unit) { return SameText(unit.Name, part->Unit.Name); };
        if (std::none_of(units.begin(), units.end(), isSame)) units.push_back(std::move(part->Unit));
    }
    return units;
}

std::vector<TUsesPart> ReadUsesClause(const TLines& source, const TUsesClause& clause) {
    TCodeReader reader(source, lanPascal, {clause.LineNr, clause.ItemStartPos - 1});
    reader.Next();
    std::vector<TUsesPart> parts;
    auto take = [&](TUsesPartKind kind) {
        parts.push_back({kind, reader.Range(), {{}, std::wstring(reader.Token())}});
        reader.Next();
    };
    take(upWord);
    while (!reader.Is(L";")) {
        // Without a ";" it ends where the next declaration begins.
        const bool isUnfinished = reader->TokenKind == tkEnd || IsReserved(PascalWordOf(reader.Token()));
        if (auto unit = ReadUnit(reader))
            parts.push_back(std::move(*unit));
        else if (reader.Is(L","))
            take(upComma);
        else
            take(reader->TokenKind == tkComment ? upComment : upOther);
        if (isUnfinished) return parts;
    }
    take(upEnd);
    return parts;
}

void UpdateUsesClause(TUsesClause& clause, const TLines& source) {
    auto parts = ReadUsesClause(source, clause);
    TLines texts;
    clause.Units.clear();
    for (auto& part : parts) {
        if (part.Kind != upUnit) continue;
        texts.push_back(part.Unit.Text);
        clause.Units.push_back(part.Unit);
    }
    clause.UsesList = JoinStrings(texts, L", ");
    const auto end = parts.back().Range.End;
    clause.SetEndAt(end.Line, end.Column);
}

namespace {
struct TUsesBranch {
    TTextPos End;   // behind its last unit or comma
    bool HasUnit;
};

struct TUsesConditional {
    std::vector<TUsesBranch> Branches;   // empty: the unit stands in none, or before or behind it, too
    bool HasElse = false;
    bool EndsWithComma = false;   // {$IFDEF X} A, {$ENDIF} rather than {$IFDEF X}, A{$ENDIF}
};
}

static TUsesConditional ConditionalOf(const std::vector<TUsesPart>& parts, const std::wstring& unit) {
    TUsesConditional found;
    bool hasUnit = false;
    int depth = 0;
    TTextPos last;
    for (size_t i = 0; i < parts.size(); i++) {
        auto& part = parts[i];
        if (part.Kind == upUnit && SameText(part.Unit.Name, unit)) {
            if (depth == 0) return {};
            hasUnit = true;
            found.EndsWithComma = parts[i + 1].Kind == upComma;
        }
        const size_t start = part.Kind == upOther ? part.Unit.Text.find(L'$') : std::wstring::npos;
        if (start != std::wstring::npos) {
            const auto word = std::wstring_view(part.Unit.Text).substr(start + 1);
            const bool closes = StartsText(L"endif", word) || StartsText(L"ifend", word);
            const bool opens = StartsText(L"if", word) && !closes;
            if (depth == 1 && !opens) found.Branches.push_back({last, std::exchange(hasUnit, false)});
            if (depth == 1 && StartsText(L"else", word) && !StartsText(L"elseif", word)) found.HasElse = true;
            depth += int(opens) - int(closes);
            if (closes && depth == 0) {
                if (std::ranges::any_of(found.Branches, &TUsesBranch::HasUnit)) return found;
                found = {};
            }
        }
        if (part.Kind != upComment) last = part.Range.End;
    }
    return {};
}

void UseInAllBranches(TPascalModuleEditor& editor, TUsesClause& clause, const std::wstring& unit) {
    const auto found = ConditionalOf(ReadUsesClause(editor.Lines(), clause), unit);
    const auto code = found.EndsWithComma ? L" " + unit + L"," : L", " + unit;
    auto insert = [&](TTextPos place, const std::wstring& text) { editor.ReplaceTextRange({place, place}, text); };
    if (!found.Branches.empty() && !found.HasElse) insert(found.Branches.back().End, L"{$ELSE}" + code);
    for (auto branch = found.Branches.rbegin(); branch != found.Branches.rend(); ++branch)
        if (!branch->HasUnit) insert(branch->End, code);
    if (!found.Branches.empty()) UpdateUsesClause(clause, editor.Lines());
}

// Moving

[[noreturn]] static void RaiseUnableToMove() { throw EZERavuvException(L"Unable to move module"); }

// The first unit that does not end before the caret.
static size_t UnitAt(const std::vector<TUsesPart>& parts, TTextPos caret) {
    auto found = std::find_if(parts.begin(), parts.end(),
                              [=](auto& part) { return part.Kind == upUnit && part.Range.End >= caret; });
    if (caret <= parts[0].Range.End || found == parts.end()) RaiseUnableToMove();
    return size_t(found - parts.begin());
}

// Elsewhere it would be used always.
static bool IsConditional(const std::vector<TUsesPart>& parts, size_t unit) {
    int depth = 0;
    for (auto& part : std::span(parts).first(unit)) {
        if (part.Kind != upOther) continue;
        const auto directive = TrimView(std::wstring_view(part.Unit.Text).substr(1));
        depth += StartsText(L"$if", directive) && !StartsText(L"$ifend", directive);
        depth -= StartsText(L"$endif", directive) || StartsText(L"$ifend", directive);
    }
    return depth > 0;
}

void TUsesClauseMover::MoveUnitAtCursor(TUsesClause& clause) {
    auto& module = Editor.GetModule();
    if (module.ModuleType != mtUnit || module.ImplLineNr < 0) RaiseUnableToMove();
    auto caret = Editor.EditorInterface->GetCursorPos();
    if (!caret) throw EAbort();
    TEditBracket edit(Editor);
    const bool toInterface = !clause.IsPublic();
    const auto parts = ReadUsesClause(Editor.Lines(), clause);
    const size_t unit = UnitAt(parts, *caret);
    if (IsConditional(parts, unit) || !Editor.Conditionals().BranchesAt(clause.LineNr).empty())
        throw EZERavuvException(Format(L"Cannot move %s out of its compiler directives", parts[unit].Unit.Name));
    TakeOut(clause, parts, unit);
    Pascal().AddUnitsToUses(toInterface, parts[unit].Unit.Text, false);
    if (caret->Line >= Editor.LineCount()) return;
    caret->Column = std::min(caret->Column, int(Editor.GetSourceLine(caret->Line).size()));
    Editor.EditorInterface->SetCursorPos(*caret);
}

void TUsesClauseMover::RemoveUnit(TUsesClause& clause, const std::wstring& unit) {
    if (Editor.GetModule().ModuleType != mtUnit) RaiseUnableToMove();
    TEditBracket edit(Editor);
    auto parts = ReadUsesClause(Editor.Lines(), clause);
    auto found = std::find_if(parts.begin(), parts.end(),
                              [&](auto& part) { return part.Kind == upUnit && SameText(part.Unit.Name, unit); });
    if (found == parts.end()) RaiseUnableToMove();
    TakeOut(clause, parts, size_t(found - parts.begin()));
}

void TUsesClauseMover::TakeOut(TUsesClause& clause, const TParts& parts, size_t unit) {
    if (parts.back().Kind != upEnd) RaiseUnableToMove();
    size_t before = unit - 1, behind = unit + 1;
    while (parts[before].Kind == upComment)
        before--;
    while (parts[behind].Kind == upComment)
        behind++;

    auto isUnit = [](auto& part) { return part.Kind == upUnit; };
    std::vector<size_t> leaving;
    if (parts[behind].Kind == upComma)
        leaving = {unit, behind};
    else if (parts[before].Kind == upComma)
        leaving = {before, unit};
    else if (std::count_if(parts.begin(), parts.end(), isUnit) == 1)
        leaving = {0, unit, parts.size() - 1};
    else {
        RaiseUnableToMove();   // a compiler directive decides whether there is a comma
    }

    if (leaving.size() == 3 && parts.size() == 3)
        return DeleteClause(clause, {parts[0].Range.Start, parts[2].Range.End});
    // What stands between them, such as a comment, stays. Blanks behind go, unless those before the last unit do.
    const bool withBlanksBehind = parts[leaving[0]].Kind != upComma;
    for (size_t last = leaving.size(); last > 0;) {
        size_t first = last - 1;
        while (first > 0 && leaving[first - 1] + 1 == leaving[first])
            first--;
        DeleteParts({parts[leaving[first]].Range.Start, parts[leaving[last - 1]].Range.End}, withBlanksBehind);
        last = first;
    }
    if (leaving.size() == 3)
        Editor.GetModule().Retire(clause);
    else
        UpdateUsesClause(clause, Editor.Lines());
}

void TUsesClauseMover::DeleteParts(TTextRange range, bool withBlanksBehind) {
    const auto first = Editor.GetSourceLine(range.Start.Line), last = Editor.GetSourceLine(range.End.Line);
    const auto behind = std::wstring_view(last).substr(size_t(range.End.Column));
    if (IsBlank(behind))   // blanks at the end of a line would be left
        while (range.Start.Column > 0 && first[size_t(range.Start.Column) - 1] <= L' ')
            range.Start.Column--;
    else if (withBlanksBehind)
        range.End.Column += int(LeadingWhiteSpaceCount(behind));
    Editor.DeleteTextRange(range);
}

// One blank line behind the clause leaves with it.
void TUsesClauseMover::DeleteClause(TUsesClause& clause, TTextRange range) {
    const bool hasOwnLines = IsBlank(Editor.GetSourceLine(range.Start.Line).substr(0, size_t(range.Start.Column))) &&
                             IsBlank(Editor.GetSourceLine(range.End.Line).substr(size_t(range.End.Column)));
    Editor.GetModule().Retire(clause);
    if (hasOwnLines && Editor.IsBlankLine(range.End.Line + 1))
        range.End = {range.End.Line + 1, int(Editor.GetSourceLine(range.End.Line + 1).size())};
    DeleteParts(range, true);
}

// Formatting

void TUsesClauseFormatter::Format(TItemList clauses) {
    TLines notes;
    {
        TEditBracket edit(Editor);
        SortByPosition(clauses);
        for (auto item = clauses.rbegin(); item != clauses.rend(); ++item) {
            auto* clause = dynamic_cast<TUsesClause*>(*item);
            if (!clause || clause->LineNr < 0) continue;
            if (auto note = FormatClause(*clause); !note.empty()) notes.push_back(clause->GetSignature() + note);
        }
    }
    for (auto& note : notes)
        Prompts().ShowMessage(note);
}

std::wstring TUsesClauseFormatter::FormatClause(TUsesClause& clause) {
    if (clause.HasDirective) return L" contains compiler directive(s) and cannot be normalized.";
    const auto parts = ReadUsesClause(Editor.Lines(), clause);
    TLines units;
    for (size_t i = 1; i < parts.size(); i++) {
        const auto behindUnit = i + 1 < parts.size() ? upComma : upEnd;
        const auto wanted = i % 2 ? upUnit : behindUnit;
        if (parts[i].Kind != wanted) return L" cannot be normalized: Unsupported token \"" + parts[i].Unit.Text + L"\"";
        if (wanted == upUnit) units.push_back(parts[i].Unit.Text + (i + 2 < parts.size() ? L"," : L";"));
    }
    Editor.ReplaceTextRange({parts[0].Range.Start, parts.back().Range.End}, JoinStrings(Layout(units), L"\n"));
    UpdateUsesClause(clause, Editor.Lines());
    Editor.EditResult.AddEntityLine(clause.LineNr);
    Editor.EditResult.SetCursor(clause.LineNr, clause.LineNr, -1);
    return {};
}

TLines TUsesClauseFormatter::Layout(const TLines& units) const {
    auto& options = PascalSortingOptions();
    const bool isUnit = Editor.GetModule().ModuleType == mtUnit || Editor.GetModule().ModuleType == mtUnknown;
    const bool onePerLine = !isUnit || options.ForceSingleLineUses != Invert;
    const size_t width = size_t(options.CustomUsesWrapWidth ? *options.UsesWrapWidth : *Editor.Options.WrapMargin);
    const size_t indent = size_t(*Editor.Options.BlockIndention);

    TLines lines{L"uses"};
    for (auto& unit : units) {   // blanks behind a line count, too
        if (onePerLine || lines.size() == 1 || indent + lines.back().size() + 1 + unit.size() >= width)
            lines.push_back(unit);
        else
            lines.back() += L" " + unit;
    }
    const auto rest = std::span(lines).subspan(1);
    IndentLines(rest, int(indent));
    ConvertIndentLines(rest, Editor.Options.IndentWidth(), Editor.Options.UseTabs);
    return lines;
}
