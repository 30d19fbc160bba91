#include "engine/editor/ModuleEditor.h"
#include "engine/editor/EntityLines.h"
#include "engine/editor/ModelCheck.h"
#include "engine/text/CodeWrap.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "shared/MessageServer.h"
#include "sourcemodel/services/Preferences.h"

namespace {
// Of an editor that has no text yet.
class TNoSynchronizer : public TEditSynchronizer {
public:
    const TLines& BeginUpdate(TEditMode) override { throw EAbort(); }
    void EndUpdate() override {}
    void CancelUpdate() override {}
    void RevertUpdate() override {}
    bool IsUpdating() const override { return false; }
    const TLines& GetLines() const override { return None; }
    void DeleteLines(int, int) override { throw EAbort(); }
    void InsertLines(int, const TLines&) override { throw EAbort(); }
    void InsertText(int, int, const std::wstring&) override { throw EAbort(); }
    void ReplaceCode(const std::wstring&) override { throw EAbort(); }

private:
    TLines None;
};

template <class T> T* Plain() {
    static T object;
    return &object;
}
}

TModuleEditor::TModuleEditor(TModuleItem* module, TEditSynchronizer* synchronizer, TSourceLanguageKind language)
    : EditorInterface(Plain<TEditorInterface>()), Designer(Plain<TDesignerInterface>()),
      Options(TModuleEditorOptions::ForLanguage(language)), LanguageKind(language), Module(module),
      Writer(synchronizer ? synchronizer : Plain<TNoSynchronizer>()) {}

TModuleEditor::~TModuleEditor() = default;

TModuleItem& TModuleEditor::GetModule() const {
    if (auto* module = FindModule()) return *module;
    throw EAbort();
}

const TSourceLanguage& TModuleEditor::Language() const {
    auto* module = FindModule();
    return module ? module->GetLanguage() : LanguageOfKind(LanguageKind);
}
TPreferences& TModuleEditor::GetPreferences() const { return PreferencesOf(LanguageKind); }

void TModuleEditor::SetSynchronizer(TEditSynchronizer& synchronizer) {
    if (&synchronizer == Writer) return;
    if (IsEditing()) CancelEdit();
    Writer = &synchronizer;
}

// The bracket

void TModuleEditor::BeginEdit(TEditMode mode) {
    if (mode == emChange) CheckIsSource();
    bool wasEditing = IsEditing();
    Writer->BeginUpdate(mode);
    if (wasEditing) return;
    SetPascalAtHand(Language());
    Mode = mode;
    AgreedNames.clear();
    ChangedInStrings.clear();
    StringsAreAgreed = false;
    ChangedInDoubt.clear();
    AgreedHandlers.clear();
    FormerLines = mode != emReadOnly && Designer->HasDesigner() ? Lines() : TLines();
    KnownConditionals.reset();
    try {
        WereMatched = mode == emChange && Conditionals().AreMatched;
        PrepareEdit();
    } catch (...) {
        CancelEdit();
        throw;
    }
}

void TModuleEditor::PrepareEdit() {
    if (auto* module = FindModule()) module->FileName = EditorInterface->GetModuleFileName();
    if (!Options.CanAutoIDESync || !Options.AutoIDESync) return;
    TEditorInterfaceOptions host{Options.BlockIndention, Options.WrapMargin, Options.UseTabs};
    if (!EditorInterface->GetEditorOptions(LanguageKind, host)) return;
    Options.BlockIndention = host.IndentSize;
    Options.WrapMargin = host.WrapMargin;
    Options.UseTabs = host.InsertTabs;
}

TEditBracket::TEditBracket(TModuleEditor& editor, TEditMode mode)
    : Editor(editor), IsOutermost(!editor.IsEditing()), Exceptions(std::uncaught_exceptions()) {
    editor.BeginEdit(mode);
}

template <class F> static void Quietly(F f) {   // another exception is under way, and that one is to be told
    try {
        f();
    } catch (...) {}
}

TEditBracket::~TEditBracket() noexcept(false) {
    auto& synchronizer = Editor.Synchronizer();
    if (std::uncaught_exceptions() > Exceptions) {
        if (IsOutermost)
            Revert();
        else
            Quietly([&] { synchronizer.EndUpdate(); });
        return;
    }
    try {
        if (IsOutermost) Editor.CheckChange();
    } catch (...) {
        Revert();
        throw;
    }
    synchronizer.EndUpdate();
    if (IsOutermost) Editor.TellOfRenaming();
}

// Of what compiles as before, but may do something else: other programs may know a string, and nobody sees it change.
void TModuleEditor::TellOfRenaming() {
    const auto names = std::exchange(ChangedInStrings, {});
    if (!names.empty())
        LWQMsgSrv().AddMessageEx(GetModule().FileName,
                                 L"Renamed in strings, too: " + JoinStrings(TLines(names.begin(), names.end()), L", "));
    std::set<int> lines;
    for (auto& marker : std::exchange(ChangedInDoubt, {}))
        lines.insert(marker.Line + 1);
    if (lines.empty()) return;
    TLines numbers;
    for (int line : lines)
        numbers.push_back(std::to_wstring(line));
    LWQMsgSrv().AddMessageEx(
        GetModule().FileName,
        Format(L"Renamed below \"with\", too, though its object may have a member of that name: %s %s",
               numbers.size() == 1 ? L"line" : L"lines", JoinStrings(numbers, L", ")));
}

void TEditBracket::Revert() {
    auto& synchronizer = Editor.Synchronizer();
    Editor.EditResult.Clear();
    Quietly([&] { synchronizer.RevertUpdate(); });
    Quietly([&] { synchronizer.EndUpdate(); });
    Quietly([&] { synchronizer.CancelUpdate(); });   // when it did not end
}

void TModuleEditor::CheckChange() const {
    if (WereMatched && !TConditionals(Lines(), LanguageKind).AreMatched) RefuseLostDirectives();
    if (!FormerLines.empty() && FormerLines != Lines()) Designer->CheckChange(FormerLines, Lines(), AgreedHandlers);
}

void TModuleEditor::FollowConditionals(int line, int removed, const TLines& added) {
    if (KnownConditionals && !KnownConditionals->Follow(line, removed, added)) KnownConditionals.reset();
}

// Lines

std::wstring TModuleEditor::GetSourceLine(int line) const {
    return line >= 0 && line < LineCount() ? Lines()[size_t(line)] : std::wstring();
}

bool TModuleEditor::IsBlankLine(int line) const {
    return line >= 0 && line < LineCount() &&
           LeadingWhiteSpaceCount(Lines()[size_t(line)]) == Lines()[size_t(line)].size();
}

TLines TModuleEditor::CopyLines(int first, int end) const {
    int count = LineCount();
    first = std::clamp(first, 0, count);
    return {Lines().begin() + first, Lines().begin() + std::clamp(end, first, count)};
}

const TConditionals& TModuleEditor::Conditionals() const {
    if (!KnownConditionals || !IsEditing()) KnownConditionals = std::make_unique<TConditionals>(Lines(), LanguageKind);
    return *KnownConditionals;
}

int TModuleEditor::LineIndent(int line) const { return IndentColumns(GetSourceLine(line), Options.IndentWidth()); }
int TModuleEditor::EntityIndent(const TCodeItem& item) const { return LineIndent(item.LineNr); }

void TModuleEditor::UpdateItemIndention(TCodeItem& item) const {
    if (item.LineNr >= 0) item.Indention = EntityIndent(item);
}

const TCodeItem* TModuleEditor::NoModelShift() { return Plain<TCustomCodeItem>(); }

void TModuleEditor::MoveLines(int line, int count, const TCodeItem* except) {
    if (auto* module = FindModule(); module && except != NoModelShift()) {
        if (count > 0)
            module->ShiftLinesDown(except, line, count);
        else
            module->ShiftLinesUp(except, line, -count);
    }
    for (auto* marker : LineMarkers)
        if (marker->Line >= line) marker->Line += count;
    EditResult.LinesInserted(line, count);
#ifndef NDEBUG
    if (auto* module = FindModule();
        module && Mode == emChange && except != NoModelShift() && LanguageKind != lanUndefined)
        CheckShiftedLines(*module, Lines(), except);
#endif
}

static bool HasBreak(std::wstring_view line) { return line.find_first_of(L"\r\n") != line.npos; }

// Where a caret stands in a line that was written anew: still before the same text, if that is there.
static int ColumnIn(std::wstring_view line, std::wstring_view former, int column) {
    column = std::clamp(column, 0, int(former.size()));
    const auto same = std::ranges::mismatch(line, former).in2 - former.begin();
    if (column <= same) return column;
    const int moved = column + int(line.size()) - int(former.size());
    const bool isSameBehind = moved >= same && line.substr(size_t(moved)) == former.substr(size_t(column));
    return isSameBehind ? moved : std::min(column, int(line.size()));
}

void TModuleEditor::ReplaceLines(int line, int count, TLines lines, TRetab retab, const TCodeItem* except) {
    // What the user enters as a name may be several lines. Taken for one, all below it would be looked for in the wrong place.
    if (std::ranges::any_of(lines, HasBreak)) lines = SplitLines(JoinLines(lines));
    if (retab == rtConvert) ConvertIndentLines(lines, Options.IndentWidth(), Options.UseTabs);
    auto caret = EditorInterface->GetCursorPos();
    bool hadCaret = caret && caret->Line >= line && caret->Line < line + count;
    const auto lineOfCaret = hadCaret ? GetSourceLine(caret->Line) : std::wstring();
    int added = int(lines.size());
    count = std::clamp(count, 0, std::max(LineCount() - line, 0));

    // What stays the same is left alone, and with it the user's bookmarks there.
    auto at = [&](int i) -> auto& { return Lines()[size_t(line + i)]; };
    int head = 0, tail = 0, common = std::min(count, added);
    while (head < common && lines[size_t(head)] == at(head))
        head++;
    while (tail < common - head && lines[size_t(added - tail - 1)] == at(count - tail - 1))
        tail++;
    const TLines fresh(lines.begin() + head, lines.end() - tail);
    FollowConditionals(line + head, count - head - tail, fresh);
    if (count > head + tail) Writer->DeleteLines(line + head, count - head - tail);
    if (!fresh.empty()) Writer->InsertLines(line + head, fresh);

    if (hadCaret) {
        caret->Line = std::clamp(caret->Line, line, line + added);
        caret->Column = ColumnIn(GetSourceLine(caret->Line), lineOfCaret, caret->Column);
        EditorInterface->SetCursorPos(*caret);
    }
    if (added > count) MoveLines(line + count, added - count, except);
    if (added < count) MoveLines(line + added, added - count, except);
}

void TModuleEditor::DeleteSourceLines(int line, int count, const TCodeItem* except) {
    if (count <= 0) return;
    FollowConditionals(line, count, {});
    Writer->DeleteLines(line, count);
    MoveLines(line, -count, except);
}

static std::wstring Before(const std::wstring& line, int column) { return line.substr(0, size_t(std::max(column, 0))); }
static std::wstring From(const std::wstring& line, int column) {
    return line.substr(std::min(line.size(), size_t(std::max(column, 0))));
}

std::wstring TModuleEditor::TextIn(const TTextRange& range) const {
    std::wstring text;
    for (int line = range.Start.Line; line <= range.End.Line; line++) {
        auto part = line == range.End.Line ? Before(GetSourceLine(line), range.End.Column)
                                           : GetSourceLine(line) + L"\r\n";
        text += line == range.Start.Line ? From(part, range.Start.Column) : part;
    }
    return text;
}

void TModuleEditor::ReplaceTextRange(const TTextRange& range, const std::wstring& text, TTail tail,
                                     const TCodeItem* except) {
    auto last = GetSourceLine(range.End.Line);
    auto code = Before(GetSourceLine(range.Start.Line), range.Start.Column) + text;
    if (tail == tlOwnLine) code += L'\n' + last.substr(0, LeadingWhiteSpaceCount(last));
    auto lines = SplitLines(code + From(last, range.End.Column));
    if (range.End.Line > range.Start.Line)
        TrimBlankLines(lines);
    else if (lines.empty())
        lines.emplace_back();
    ReplaceLines(range.Start.Line, range.End.Line - range.Start.Line + 1, lines, rtKeep, except);
}

void TModuleEditor::DeleteTextRange(const TTextRange& range, TRetab retab, const TCodeItem* except) {
    auto rest = Before(GetSourceLine(range.Start.Line), range.Start.Column) +
                From(GetSourceLine(range.End.Line), range.End.Column);
    int count = range.End.Line - range.Start.Line + 1;
    ReplaceLines(range.Start.Line, count, IsBlank(rest) ? TLines{} : TLines{rest}, retab, except);
}

// Entities

TTextRange TModuleEditor::EntityLines(const TCodeItem& item) const {
    auto lines = OwnLines(item, Conditionals());
    if (IsBlankLine(lines.End.Line)) lines.End.Line++;
    return lines;
}

void TModuleEditor::CheckOwnLines(const TItemList& items) {
    for (auto* item : items) {
        std::wstring names;
        for (auto* neighbour : FindOverlappingEntities(*item))
            if (!Contains(items, neighbour)) names += (names.empty() ? L"" : L", ") + neighbour->Name;
        if (!names.empty())
            throw EZERavuvException(
                Format(L"Cannot delete entity %s: it overlaps with other entities: %s", item->Name, names));
    }
}

// The blank line at their end parts the neighbours, which would stick together.
static bool EndInGap(const TModuleEditor& editor, int first, int end) {
    if (first == 0 || !editor.IsBlankLine(end - 1) || IsBlank(editor.GetSourceLine(end))) return false;
    const auto above = Trim(editor.GetSourceLine(first - 1)), below = Trim(editor.GetSourceLine(end));
    return (above.ends_with(L';') || above.ends_with(L'}')) && !below.starts_with(L'}');
}

// Those that would hold nothing any more. The first mark stands for "before the text".
static void MarkEmptyConditionals(const TModuleEditor& editor, std::vector<bool>& marked) {
    auto conditionals = editor.Conditionals().Items;
    std::erase_if(conditionals, [](auto& each) { return each.IsComment(); });
    std::vector<bool> isDirective(marked.size());
    for (auto& each : conditionals)
        for (int line : each.Directives)
            isDirective[size_t(line) + 1] = !editor.Conditionals().HasCode(line, line + 1);
    for (auto& each : conditionals) {
        const auto first = size_t(each.First()) + 1, end = size_t(each.Last()) + 2;
        bool losesLines = false, keepsLines = false;
        for (size_t i = first; i < end && !keepsLines; i++) {
            losesLines |= marked[i];
            keepsLines = !marked[i] && !isDirective[i] && !editor.IsBlankLine(int(i) - 1);
        }
        if (!losesLines || keepsLines) continue;
        std::fill(marked.begin() + ptrdiff_t(first), marked.begin() + ptrdiff_t(end), true);
        if (editor.IsBlankLine(each.Last() + 1)) marked[end] = true;
    }
}

void TModuleEditor::DeleteEntityList(TItemList items, TDeletion deletion) {
    if (deletion == dlWithoutStructure) RemoveStructuralItems(items);
    std::erase_if(items, [](auto* item) { return item->LineNr < 0; });
    if (!LineCount() || items.empty()) return;
    CheckOwnLines(items);
    std::vector<bool> marked(size_t(LineCount()) + 1);   // the first one stands for "before the text"
    for (auto* item : items) {
        auto lines = EntityLines(*item);
        std::fill(marked.begin() + lines.Start.Line + 1, marked.begin() + lines.End.Line + 1, true);
    }
    if (deletion == dlWithConditionals) MarkEmptyConditionals(*this, marked);
    for (auto* item : items)
        LeaveSource(*item);
    // Upwards, so that the lines still to be deleted keep their numbers.
    for (size_t end = marked.size(); --end;) {
        if (!marked[end]) continue;
        size_t start = end;
        while (marked[start - 1])
            start--;
        const int first = int(start) - 1, below = int(end);
        DeleteSourceLines(first, below - first - EndInGap(*this, first, below));
        EntitiesDeleted(first);
        end = start;
    }
}

void TModuleEditor::ReplaceProlog(TCodeItem& item, const TLines& prolog) {
    if (item.LineNr < 0) throw EZERavuvException(L"Unable to update virtual item (no line number).");
    TEditBracket edit(*this);
    const auto former = CopyLines(item.GetFirstLine(), item.LineNr);
    const auto declaration = GetSourceLine(item.LineNr);
    const auto indent = declaration.substr(0, LeadingWhiteSpaceCount(declaration)),
               columns = Spaces(EntityIndent(item));
    auto lines = prolog;
    for (auto& line : lines) {
        const bool isNew = std::ranges::find(former, line) == former.end();
        if (isNew && line.starts_with(columns)) line.replace(0, columns.size(), indent);
    }
    ReplaceLines(item.GetFirstLine(), int(former.size()), lines, rtKeep);
    item.PrologLine = prolog.empty() ? -1 : item.LineNr - int(prolog.size());
}

TLines TModuleEditor::GetDeclarationLines(const TCodeItem& item) const {
    int margin = Options.WrapMargin, indent = std::min<int>(Options.WrapIndention, margin / 2);
    TLines lines;
    for (auto& line : SplitLines(item.GetDeclaration()))
        for (auto& piece : WrapCode(line, item.GetLanguageKind(), margin, indent, Options.IndentWidth()))
            lines.push_back(piece);
    IndentLines(lines, item.Indention);
    return lines;
}
