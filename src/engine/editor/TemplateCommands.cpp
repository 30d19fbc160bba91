#include "engine/editor/TemplateCommands.h"
#include "engine/editor/EditorTools.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "engine/text/Conditionals.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Words.h"

namespace {
std::wstring OnOneLine(const std::wstring& text) {
    std::wstring line;
    for (auto& part : SplitLines(text))
        line += (line.empty() ? L"" : L" ") + part;
    return line;
}

std::wstring Quoted(const std::wstring& text, TSourceLanguageKind language) {
    if (language == lanCSharp) return EscapeCStyle(text);
    std::wstring code;
    for (wchar_t c : text)
        code.append(c == L'\'' ? 2 : 1, c);
    return code;
}

struct TSurrounded {   // the lines with what surrounds them, and where the caret goes in them
    TLines Lines;
    int Above = 0;   // of them are new ones before the surrounded lines
    TTextPos Caret;
    void Add(std::wstring line);   // which may have the caret's mark
};
}

static constexpr std::wstring_view CaretMark = L">|<";

void TSurrounded::Add(std::wstring line) {
    if (size_t at = line.find(CaretMark); at != line.npos) {
        line.erase(at, CaretMark.size());
        Caret = {int(Lines.size()), int(at)};
    }
    Lines.push_back(std::move(line));
}

// Where lines around a range begin: as its first line does, or when that is blank, as the caret or the code above it.
static int BaseIndent(const TLines& source, const TTextRange& range, int tabWidth) {
    auto indentAt = [&](int line) {
        return line < int(source.size()) ? IndentColumns(source[size_t(line)], tabWidth) : 0;
    };
    auto isBlank = [&](int line) { return line >= int(source.size()) || Trim(source[size_t(line)]).empty(); };
    int line = range.Start.Line;
    if (!isBlank(line) || indentAt(line)) return indentAt(line);
    if (range.Start.Line == range.End.Line && range.Start.Column > 0) return range.Start.Column;
    while (line > 0 && isBlank(line))
        line--;
    return indentAt(line);
}

static TSurrounded SurroundBlock(const TModuleEditor& editor, int first, const TLines& lines,
                                 const TSurroundTemplateData& data, int baseIndent) {
    int step = editor.Options.IndentWidth();
    int outer = std::max(baseIndent + std::min(data.Indent, 0) * step, 0);
    int inner = std::max(data.Indent, 0) * step;
    auto indented = [&](const std::wstring& line, int columns) {
        return ConvertIndent(Spaces(columns) + ExpandLeadingTabs(line, step), step, editor.Options.UseTabs);
    };
    TSurrounded result;
    result.Caret = {0, int(indented({}, outer).size())};
    auto addAround = [&](const std::wstring& text) {
        for (auto& line : SplitLines(text))
            result.Add(indented(line, outer));
    };
    addAround(data.Prefix);
    result.Above = int(result.Lines.size());
    const auto inString = LinesInStrings(editor.Lines(), editor.LanguageId());
    for (size_t i = 0, line = size_t(first); i < lines.size(); i++, line++) {
        const bool moves = inner && !IsBlank(lines[i]) && !inString[line];
        result.Lines.push_back(moves ? indented(lines[i], inner) : lines[i]);
    }
    if (data.CaretInBody) {
        const auto& line = result.Lines[size_t(result.Above)];
        const size_t column = IsBlank(line) ? indented({}, baseIndent + inner).size() : LeadingWhiteSpaceCount(line);
        result.Caret = {result.Above, int(column)};
    }
    addAround(data.Postfix);   // a mark there has the last word
    return result;
}

static TSurrounded SurroundText(TLines lines, const TSurroundTemplateData& data, const TTextRange& range) {
    auto insert = [](std::wstring& line, int column, const std::wstring& text) {
        if (line.size() < size_t(column)) line.resize(size_t(column), L' ');
        line.insert(size_t(column), text);
    };
    insert(lines.back(), range.End.Column, OnOneLine(data.Postfix));
    insert(lines.front(), range.Start.Column, OnOneLine(data.Prefix));
    TSurrounded result;
    result.Caret = {0, range.Start.Column};
    for (auto& line : lines)
        result.Add(line);
    return result;
}

static TSurrounded SurroundEachLine(const TLines& lines, const TSurroundTemplateData& data,
                                    TSourceLanguageKind language) {
    TSurrounded result;
    for (auto& line : lines) {
        size_t indent = LeadingWhiteSpaceCount(line);
        auto text = data.CorrectQuotes ? Quoted(line.substr(indent), language) : line.substr(indent);
        result.Add(line.substr(0, indent) + OnOneLine(data.Prefix) + text + OnOneLine(data.Postfix));
    }
    result.Caret = {int(lines.size()) - 1, int(result.Lines.back().size())};
    return result;
}

static void AddSurroundMacros(TModuleEditor& editor, TDictionary& macros, TTextPos start) {
    if (macros.empty()) {
        auto [member, container] = FindEntityAt(editor.GetModule(), start.Line, start.Column);
        if (container && ClassKinds.Has(container->Kind)) macros.Add(L"classname", container->Name);
        if (member && member != container) macros.Add(L"membername", member->Name);
    }
    macros.SetValue(L"token", editor.GetSelectedWord());
}

// "if ... then" and the like: a statement follows, and no list of them.
static bool ExpectsStatement(const TModuleEditor& editor, int line) {
    TCodeReader reader(editor.Lines(), editor.LanguageId(), {}, {tkComment, tkDirective});
    bool expects = false;
    while (reader.Next() != tkEnd && reader.Start().Line < line) {
        const bool isHead = editor.LanguageId() == lanCSharp ? reader.Is(L")")
                                                             : reader.IsWord(L"then") || reader.Is(L":");
        expects = isHead || reader.IsWord(L"else") || reader.IsWord(L"do");
    }
    return expects;
}

int BlockIndentStep(const TModuleEditor& editor, const TTextRange& range) {
    int line = range.Start.Line, above = line - 1;
    while (line < range.LastLine() && editor.IsBlankLine(line))
        line++;
    while (above >= 0 && editor.IsBlankLine(above))
        above--;
    const bool isBranch = !editor.IsBlankLine(line) && editor.LineIndent(line) != editor.LineIndent(above) &&
                          ExpectsStatement(editor, line);
    return isBranch ? -1 : 1;
}

// The last of these words that is still open: "begin", "case", "except" ...
static std::wstring InnermostBlock(const TLines& words) {
    auto isOneOf = [](auto& word, std::initializer_list<std::wstring_view> list) {
        return std::ranges::any_of(list, [&](auto each) { return SameText(each, word); });
    };
    int closed = 0;
    for (auto word = words.rbegin(); word != words.rend(); ++word) {
        const bool opens = isOneOf(*word, {L"begin", L"try", L"case", L"repeat", L"record", L"asm"});
        if (!closed && (opens || isOneOf(*word, {L"except", L"finally"}))) return *word;
        if (opens) closed--;
        if (isOneOf(*word, {L"end", L"until"})) closed++;
    }
    return {};
}

// "else" follows, and belongs to an "if" around the range. In Pascal "case" and "except" can have one behind a ";", and
// elsewhere that is what has to get into a block.
static bool IsBeforeElse(const TModuleEditor& editor, const TTextRange& range) {
    TCodeReader reader(editor.Lines(), editor.LanguageId(), {}, {tkComment, tkDirective});
    bool afterSemicolon = false;
    TLines words;
    while (reader.Next() != tkEnd && reader.Start().Line <= range.LastLine()) {
        afterSemicolon = reader.Is(L";");
        if (reader->TokenKind == tkWord) words.emplace_back(reader.Token());
    }
    if (!reader.IsWord(L"else")) return false;
    if (editor.LanguageId() == lanCSharp || !afterSemicolon) return true;
    const auto block = InnermostBlock(words);
    return !SameText(block, L"case") && !SameText(block, L"except");
}

namespace {
struct TTemplateStatements {
    bool HasOpenIf = false;    // which takes an "else" that follows
    bool AreSeveral = false;   // of which a branch has only the first
};
}

static TTemplateStatements StatementsOf(const TSurroundTemplateData& data, TSourceLanguageKind language) {
    auto code = data.Prefix + L"\r\nx\r\n" + data.Postfix;
    for (size_t at; (at = code.find(CaretMark)) != code.npos;)
        code.erase(at, CaretMark.size());
    TCodeReader reader(SplitLines(code), language, {}, {tkComment, tkDirective});
    auto isOneOf = [&](std::initializer_list<std::wstring_view> tokens) {
        return std::ranges::any_of(tokens, [&](auto token) { return SameText(token, reader.Token()); });
    };
    const bool isCSharp = language == lanCSharp;
    TTemplateStatements found;
    int depth = 0;
    bool hasEnded = false;
    while (reader.Next() != tkEnd) {
        if (std::exchange(hasEnded, false) && !reader.IsWord(L"else")) found.AreSeveral = true;
        if (isCSharp ? isOneOf({L"{", L"("}) : isOneOf({L"begin", L"try", L"case", L"repeat", L"asm"})) depth++;
        if (isCSharp ? isOneOf({L"}", L")"}) : isOneOf({L"end", L"until"})) depth--;
        if (depth) continue;
        if (reader.IsWord(L"if")) found.HasOpenIf = true;
        if (reader.IsWord(L"else")) found.HasOpenIf = false;
        hasEnded = reader.Is(L";");
    }
    return found;
}

// Documentation: no apostrophe begins a string there, and no colon a branch.
static bool IsPlainText(const TModuleEditor& editor) { return editor.LanguageId() == lanUndefined; }

static void Surround(TModuleEditor& editor, TTextRange range, TSurroundTemplateData data);

// The branch of an "if" is one statement, and in Pascal no ";" follows it before "else".
static void FitToBranch(TModuleEditor& editor, TTextRange& range, TSurroundTemplateData& data) {
    const bool isBeforeElse = IsBeforeElse(editor, range);
    const auto statements = StatementsOf(data, editor.LanguageId());
    if ((isBeforeElse && statements.HasOpenIf) ||
        (statements.AreSeveral && ExpectsStatement(editor, range.Start.Line))) {
        TSurroundTemplateData block;
        editor.RunLanguageBlockWizard(L"BlockWizard", {}, block, range);
        Surround(editor, range, block);
        range.Start.Line++;
        range.End.Line++;
        return;
    }
    const size_t last = data.Postfix.find_last_not_of(L" \t\r\n>|<");   // but for the caret's mark
    if (isBeforeElse && editor.LanguageId() != lanCSharp && last != std::wstring::npos && data.Postfix[last] == L';')
        data.Postfix.erase(last, 1);
}

static void Surround(TModuleEditor& editor, TTextRange range, TSurroundTemplateData data) {
    if (data.Style == stsDefault && !IsPlainText(editor)) FitToBranch(editor, range, data);
    int first = range.Start.Line, last = range.LastLine();
    auto lines = editor.CopyLines(first, last + 1);
    if (lines.empty()) lines.emplace_back();
    if (last < range.End.Line) range.End = {last, int(lines.back().size())};
    TSurrounded result;
    switch (data.Style) {
    case stsDefault:
        result = SurroundBlock(editor, first, lines, data,
                               BaseIndent(editor.Lines(), range, editor.Options.IndentWidth()));
        break;
    case stsSingleLine: result = SurroundText(lines, data, range); break;
    case stsMultiLine: result = SurroundEachLine(lines, data, editor.LanguageId()); break;
    }
    int count = last - first + 1;
    auto body = result.Lines.begin() + result.Above;
    editor.ReplaceLines(first, count, {body, body + int(lines.size())}, rtKeep);
    editor.InsertLines(first + count, {body + int(lines.size()), result.Lines.end()}, rtKeep);
    editor.InsertLines(first, {result.Lines.begin(), body}, rtKeep);   // apart, so that entities move with their lines
    editor.EditorInterface->SetCursorPos({first + result.Caret.Line, result.Caret.Column});
}

// In columns that the line has to get first
static bool IsCursorPastLineEnd(const TModuleEditor& editor) {
    const auto caret = editor.EditorInterface->GetVirtualCursorPos();
    if (!caret || editor.EditorInterface->HasSelection()) return false;
    const auto line = ExpandLeadingTabs(editor.GetSourceLine(caret->Line), editor.Options.IndentWidth());
    return caret->Column > int(line.size());
}

// The word in which the caret stands or which ends there, or in code the number or string; without one the caret.
static TTextRange WordAtCaret(const TModuleEditor& editor, TTextPos caret) {
    const auto holdsCaret = [&](const TTextRange& range) { return range.Start <= caret && caret <= range.End; };
    const auto nearest = GetTokenAt(editor, caret, false);
    const auto word = nearest && holdsCaret(*nearest) ? *nearest : TTextRange{caret, caret};
    if (IsPlainText(editor)) return word;
    TCodeReader reader(editor.Lines(), editor.LanguageId());
    while (reader.Next() != tkEnd && reader.Start() <= caret)
        if (TTokenKinds{tkWord, tkNumber, tkString}.Has(reader->TokenKind) && holdsCaret(reader.Range()))
            return reader.Range();
    return word;   // in a comment, say
}

// Comments and strings of which it has only a part are surrounded as a whole, unless it lies within one. But a string of
// several lines is whole between other lines.
static TTextRange WholeSelection(const TModuleEditor& editor, const TTextRange& range, TSurroundTemplateStyle style) {
    const TTokenKinds texts = style == stsDefault ? TTokenKinds{tkComment} : TTokenKinds{tkComment, tkString};
    auto whole = range;
    TCodeReader reader(editor.Lines(), editor.LanguageId());
    while (reader.Next() != tkEnd && reader.Start() < range.End) {
        if (!TTokenKinds{tkComment, tkString, tkDirective}.Has(reader->TokenKind) || reader.End() <= range.Start)
            continue;
        const bool isWithin = reader.Start() <= range.Start && range.End <= reader.End();
        if (isWithin && texts.Has(reader->TokenKind)) return range;
        whole = {std::min(whole.Start, reader.Start()), std::max(whole.End, reader.End())};
    }
    if (auto* cut = editor.Conditionals().CutBy(whole.Start.Line, whole.LastLine() + 1))
        throw EZERavuvException(L"The selection has only a part of: " + cut->Text);
    return whole;
}

// Not on the heading of a routine, nor among declarations. The main block of a program belongs to no routine.
static bool IsAmongStatements(const TModuleEditor& editor, int line) {
    auto* item = FindChildItemAtLine(editor.GetModule(), line);
    if (!item || item->BadFormat) return true;
    if (ContainerKinds.Has(item->Kind)) return false;
    auto* routine = dynamic_cast<const TProcItem*>(item);
    if (!routine) return line > item->LineNr;   // the code of a lambda, say
    if (editor.LanguageId() == lanCSharp) return routine->BlockPos && line > routine->BlockPos->OpenLine;
    return routine->BeginPos > 0 && line > routine->BeginLineValue;
}

void SurroundWithTemplate(TModuleEditor& editor, const std::wstring& name, TDictionary macros) {
    editor.Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(editor);
    // It may select
    if (SameText(name, L"ParenthesesWizard") && !editor.EditorInterface->HasSelection()) editor.RunParenthesesWizard();
    bool selected = editor.EditorInterface->HasSelection();
    auto range = SelectedRange(editor, IsCursorPastLineEnd(editor) ? clVirtual : clPlain);
    if (!range) throw EAbort();
    if (SameText(name, L"TryFinallyWizard") && !IsAmongStatements(editor, range->Start.Line))
        throw EZERavuvException(L"Cannot expand template: no method body at cursor position");
    AddSurroundMacros(editor, macros, range->Start);

    TSurroundTemplateData data;
    if (!editor.RunLanguageBlockWizard(name, macros, data, *range)) {
        TTemplateRequest request{tsSurround, editor.GetModule().GetLanguageKind(), macros,
                                 editor.EditorInterface->GetCaretScreenPos()};
        if (!Templates().SelectTemplate(request, data)) return;
    }
    if (!selected && data.Style == stsSingleLine && data.WordSelect) range = WordAtCaret(editor, range->Start);
    if (!selected && data.Style == stsDefault && data.SelectEntity) {
        range = editor.GetMethodBodyRange();
        if (!range) throw EZERavuvException(L"Cannot expand template: no method body at cursor position");
    }
    if (selected && data.Style != stsMultiLine && !IsPlainText(editor))
        range = WholeSelection(editor, *range, data.Style);   // that one takes any text
    Surround(editor, *range, data);
}

// Attributes, class templates and snippets

void RunAttributesWizard(TModuleEditor& editor) {
    TEditBracket edit(editor);
    auto* entity = editor.EntityAtCursor(true);
    if (!entity) throw EZERavuvException(L"No entity available at this position");
    auto* owner = ClassKinds.Has(entity->Kind) ? entity : entity->GetOwnerClass();
    TTemplateRequest request{tsAttributes,
                             editor.GetModule().GetLanguageKind(),
                             {},
                             editor.EditorInterface->GetCaretScreenPos()};
    if (owner) request.Macros.Add(L"classname", owner->Name);
    TSurroundTemplateData data;
    if (Templates().SelectTemplate(request, data)) InsertAttributeLines(editor, {entity}, data.Prefix);
}

void InsertAttributeLines(TModuleEditor& editor, TItemList items, const std::wstring& text) {
    TEditBracket edit(editor);
    SortByPosition(items);
    std::reverse(items.begin(), items.end());   // upwards: lines still to come keep their numbers
    for (auto* item : items) {
        if (item->LineNr < 0) continue;
        auto lines = SplitLines(text);
        IndentLines(lines, editor.EntityIndent(*item));
        int line = item->LineNr;
        editor.InsertLines(line, lines);
        editor.EditResult.AddEntityLine(line);
    }
}

// The constructor of Foo<T> is Foo().
static void NameConstructors(TLines& lines, const std::wstring& className) {
    const auto typeParameters = className.find(L'<');
    if (typeParameters == className.npos) return;
    for (auto& line : lines)
        for (size_t at = 0; (at = line.find(className + L"(", at)) != line.npos; at++) {
            const bool creates = TrimRight(line.substr(0, at)).ends_with(L"new");
            if (!creates) line.erase(at + typeParameters, className.size() - typeParameters);
        }
}

void InsertClassTemplate(TModuleEditor& editor, TClassItem* item, const std::wstring& templateName,
                         const TDictionary& macros) {
    TEditBracket edit(editor);
    TDictionary className{{L"ClassName", item ? item->Name : std::wstring()}};
    auto lines = Templates().ExpandClassTemplate(templateName, macros.empty() ? className : macros);
    if (item && item->IsCSharp()) NameConstructors(lines, item->Name);
    struct TInserting {
        bool& Flag;
        ~TInserting() { Flag = false; }
    } inserting{editor.InsertingTemplate};
    editor.InsertingTemplate = true;
    editor.PasteMembersIntoClass(item, lines, DefaultPasteSettings());
}

void InsertClassTemplateAtCursor(TModuleEditor& editor, const std::wstring& templateName) {
    InsertClassTemplate(editor, &editor.ClassAtCursor(), templateName);
}

TLines ExpandCodeSnippet(const TModuleEditor& editor, const std::wstring& category, const std::wstring& name,
                         const TDictionary* macros) {
    if (name.empty()) return {};
    auto code = Templates().GetSnippetCode(editor.LanguageId(), category, name);
    if (macros) code = Templates().ExpandMacros(code, *macros);
    auto lines = SplitLines(code);
    ConvertIndentLines(lines, editor.Options.IndentWidth(), false);
    return lines;
}

// "// To do" or "throw new NotImplementedException();", and not "To be done by Anna"
static bool IsCode(const std::wstring& text, TSourceLanguageKind language) {
    auto tokens = CreateCodeTokenizer(text, language);
    if (tokens->NextToken() == tkComment) return true;
    static constexpr std::wstring_view statements[] = {L"raise", L"throw", L"return", L"inherited"};
    if (std::ranges::any_of(statements, [&](auto word) { return SameText(word, tokens->TokenText()); })) return true;
    const size_t call = text.find(L'(');
    const bool isCall = call != text.npos && call > 0 && IsIdentChar(text[call - 1]);
    return isCall || text.find(L';') != text.npos || text.find(L":=") != text.npos;
}

std::wstring GetToDoText(const TModuleEditor& editor, const std::wstring& location) {
    const auto text = DecodeLineBreaks(
        TrimRight(Templates().ExpandMacros(editor.Options.ToDoText, {{L"Location", location}})));
    if (IsCode(text, editor.LanguageId())) return text;
    auto lines = SplitLines(text);
    for (auto& line : lines)
        line = CommentTitle(editor, line);
    return JoinStrings(lines, L"\r\n");
}

// Wizards

void RunWizard(TModuleEditor& editor, const std::wstring& className) {
    auto* wizard = FindWizardClass(className);
    if (!wizard) return;
    if (!wizard->SupportedLanguages.Has(editor.GetModule().GetLanguageKind()))
        throw EZERavuvException(Format(L"Wizard %s does not support this source language", wizard->Name));
    editor.Synchronizer().EnsureModuleCurrent();
    wizard->Create(editor)->Execute();
}

void RunCreationalWizard(TModuleEditor& editor, TClassItem* item, const TItemList& members) {
    auto allows = [&] {
        auto& kind = item->Classifier();
        return kind.MembersRequireBodies && kind.ChildKinds.Has(ckMethod) &&
               (kind.MethodKinds.Has(mkConstructor) || kind.MethodKinds.Has(mkDestructor));
    };
    if (!item || !allows()) throw EZERavuvException(L"Cannot invoke creational wizard on this classifier");
    TEditBracket edit(editor);   // the class and its members stay valid while the user thinks
    TCreationalWizardData data(item, *editor.Designer);
    data.ChosenItems = members;
    if (data.Edit()) editor.GenerateCreationalCode(data);
}

void RunCreationalWizardAtCursor(TModuleEditor& editor) {
    auto [member, container] = editor.GetCursorItems();
    auto* item = dynamic_cast<TClassItem*>(container);
    if (!item) throw EZERavuvException(L"Operation not allowed on this classifier type");
    RunCreationalWizard(editor, item, member && member != container ? TItemList{member} : TItemList{});
}

void RunParamWizard(TModuleEditor& editor, TParamWizardMode mode, TCodeItems routineKinds, TCodeItem* item) {
    if (!item) item = editor.EntityAtCursor(true);
    auto* routine = dynamic_cast<TProcItem*>(item);
    const bool isAccessor = routine && dynamic_cast<TPropertyItem*>(routine->Parent);
    if (!routine || !routineKinds.Has(routine->Kind) || isAccessor)
        throw EZERavuvException(L"Operation only allowed on method implementations");
    TEditBracket edit(editor);
    auto word = editor.GetSelectedWord();
    if (routine->SameName(word) || !editor.Language().Validator().IsValidIdentifier(word)) word.clear();
    TParamWizardData data(routine->Parameters, editor.LanguageId());
    data.Mode = mode;
    data.ParamName = word;
    if (mode == pwAdd) {
        editor.GuessNewParamType(data);
        data.HasName = !word.empty();
    }
    if (!data.Edit()) return;
    editor.ApplyParamChange(data, *routine);
}

void ChangeParameters(TModuleEditor& editor, TItemList items, TParamWizardData& data) {
    TEditBracket edit(editor);
    editor.FilterDesignerItems(items, TModuleEditor::dgWiredHandlers);
    for (auto* item : items)
        if (auto* routine = dynamic_cast<TProcItem*>(item)) editor.ApplyParamChange(data, *routine);
}
