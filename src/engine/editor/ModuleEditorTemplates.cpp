#include "engine/editor/EditorTools.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Words.h"

// What templates, snippets and wizards put into the text.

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
}

void TModuleEditor::TSurrounded::Add(std::wstring line) {
    static constexpr std::wstring_view mark = L">|<";
    if (size_t at = line.find(mark); at != line.npos) {
        line.erase(at, mark.size());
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

TModuleEditor::TSurrounded TModuleEditor::SurroundBlock(const TLines& lines, const TSurroundTemplateData& data,
                                                        int baseIndent) const {
    int step = Options.IndentWidth();
    int outer = std::max(baseIndent + std::min(data.Indent, 0) * step, 0);
    int inner = std::max(data.Indent, 0) * step;
    auto indented = [&](const std::wstring& line, int columns) {
        return ConvertIndent(Spaces(columns) + ExpandLeadingTabs(line, step), step, Options.UseTabs);
    };
    TSurrounded result;
    auto addAround = [&](const std::wstring& text) {
        for (auto& line : SplitLines(text))
            result.Add(indented(line, outer));
    };
    addAround(data.Prefix);
    result.Above = int(result.Lines.size());
    TTextPos body{result.Above, int(indented({}, outer + inner).size())};
    for (auto& line : lines)
        result.Lines.push_back(inner && !Trim(line).empty() ? indented(line, inner) : line);
    addAround(data.Postfix);
    if (data.CaretInBody) result.Caret = body;
    return result;
}

static TModuleEditor::TSurrounded SurroundText(TLines lines, const TSurroundTemplateData& data,
                                               const TTextRange& range) {
    auto insert = [](std::wstring& line, int column, const std::wstring& text) {
        if (line.size() < size_t(column)) line.resize(size_t(column), L' ');
        line.insert(size_t(column), text);
    };
    insert(lines.back(), range.End.Column, OnOneLine(data.Postfix));
    insert(lines.front(), range.Start.Column, OnOneLine(data.Prefix));
    TModuleEditor::TSurrounded result;
    result.Caret = {0, range.Start.Column};
    for (auto& line : lines)
        result.Add(line);
    return result;
}

static TModuleEditor::TSurrounded SurroundEachLine(const TLines& lines, const TSurroundTemplateData& data,
                                                   TSourceLanguageKind language) {
    TModuleEditor::TSurrounded result;
    for (auto& line : lines) {
        size_t indent = LeadingWhiteSpaceCount(line);
        auto text = data.CorrectQuotes ? Quoted(line.substr(indent), language) : line.substr(indent);
        result.Add(line.substr(0, indent) + OnOneLine(data.Prefix) + text + OnOneLine(data.Postfix));
    }
    result.Caret = {int(lines.size()) - 1, int(result.Lines.back().size())};
    return result;
}

void TModuleEditor::AddSurroundMacros(TDictionary& macros, TTextPos start) {
    if (macros.empty()) {
        auto [member, container] = FindEntityAt(GetModule(), start.Line, start.Column);
        if (container && ClassKinds.Has(container->Kind)) macros.Add(L"classname", container->Name);
        if (member && member != container) macros.Add(L"membername", member->Name);
    }
    macros.SetValue(L"token", GetSelectedWord());
}

void TModuleEditor::SurroundWithTemplate(const std::wstring& name, TDictionary macros) {
    Writer->EnsureModuleCurrent();
    TEditBracket edit(*this);
    // It may select
    if (SameText(name, L"ParenthesesWizard") && !EditorInterface->HasSelection()) RunParenthesesWizard();
    bool selected = EditorInterface->HasSelection();
    // A caret behind the end of its line stands in columns that the line has to get first.
    auto range = SelectedRange(EditorInterface->IsCursorPastLineEnd() ? clVirtual : clPlain);
    if (!range) throw EAbort();
    AddSurroundMacros(macros, range->Start);

    TSurroundTemplateData data;
    if (!RunLanguageBlockWizard(name, macros, data, *range)) {
        TTemplateRequest request{tsSurround, GetModule().GetLanguageKind(), macros,
                                 EditorInterface->GetCaretScreenPos()};
        if (!Templates().SelectTemplate(request, data)) return;
    }
    if (!selected && data.Style == stsSingleLine && data.WordSelect)
        range = GetTokenAt(range->Start, true).value_or(*range);
    if (!selected && data.Style == stsDefault && data.SelectEntity) {
        range = GetMethodBodyRange();
        if (!range) throw EZERavuvException(L"Cannot expand template: no method body at cursor position");
    }
    Surround(*range, data);
}

void TModuleEditor::Surround(TTextRange range, const TSurroundTemplateData& data) {
    int first = range.Start.Line, last = range.LastLine();
    auto lines = CopyLines(first, last + 1);
    if (lines.empty()) lines.emplace_back();
    if (last < range.End.Line) range.End = {last, int(lines.back().size())};
    TSurrounded result;
    switch (data.Style) {
    case stsDefault: result = SurroundBlock(lines, data, BaseIndent(Lines(), range, Options.IndentWidth())); break;
    case stsSingleLine: result = SurroundText(lines, data, range); break;
    case stsMultiLine: result = SurroundEachLine(lines, data, LanguageId()); break;
    }
    int count = last - first + 1;
    auto body = result.Lines.begin() + result.Above;
    ReplaceLines(first, count, {body, body + int(lines.size())}, rtKeep);
    InsertLines(first + count, {body + int(lines.size()), result.Lines.end()}, rtKeep);
    InsertLines(first, {result.Lines.begin(), body}, rtKeep);   // apart, so that entities move with their lines
    EditorInterface->SetCursorPos({first + result.Caret.Line, result.Caret.Column});
}

bool TModuleEditor::RunLanguageBlockWizard(const std::wstring& name, const TDictionary&, TSurroundTemplateData& data,
                                           const TTextRange&) {
    if (SameText(name, L"ParenthesesWizard")) {
        data = {L"(", L")>|<", 0, stsSingleLine};
        data.CaretInBody = true;
        return true;
    }
    if (!SameText(name, L"MultiLineWizard")) return false;
    data.Style = stsMultiLine;
    if (!Templates().EditMultiLineTemplate(data)) throw EAbort();
    return true;
}

// Attributes, class templates and snippets

void TModuleEditor::RunAttributesWizard() {
    TEditBracket edit(*this);
    auto* entity = EntityAtCursor(true);
    if (!entity) throw EZERavuvException(L"No entity available at this position");
    auto* owner = ClassKinds.Has(entity->Kind) ? entity : entity->GetOwnerClass();
    TTemplateRequest request{tsAttributes, GetModule().GetLanguageKind(), {}, EditorInterface->GetCaretScreenPos()};
    if (owner) request.Macros.Add(L"classname", owner->Name);
    TSurroundTemplateData data;
    if (Templates().SelectTemplate(request, data)) InsertAttributeLines({entity}, data.Prefix);
}

void TModuleEditor::InsertAttributeLines(TItemList items, const std::wstring& text) {
    TEditBracket edit(*this);
    SortByPosition(items);
    std::reverse(items.begin(), items.end());   // upwards: lines still to come keep their numbers
    for (auto* item : items) {
        if (item->LineNr < 0) continue;
        auto lines = SplitLines(text);
        IndentLines(lines, EntityIndent(*item));
        int line = item->LineNr;
        InsertLines(line, lines);
        EditResult.AddEntityLine(line);
    }
}

void TModuleEditor::InsertClassTemplate(TClassItem* item, const std::wstring& templateName, const TDictionary& macros) {
    TEditBracket edit(*this);
    TDictionary className{{L"ClassName", item ? item->Name : std::wstring()}};
    auto lines = Templates().ExpandClassTemplate(templateName, macros.empty() ? className : macros);
    struct TInserting {
        bool& Flag;
        ~TInserting() { Flag = false; }
    } inserting{InsertingTemplate};
    InsertingTemplate = true;
    PasteMembersIntoClass(item, lines, DefaultPasteSettings());
}

TLines TModuleEditor::ExpandCodeSnippet(const std::wstring& category, const std::wstring& name,
                                        const TDictionary* macros) const {
    if (name.empty()) return {};
    auto code = Templates().GetSnippetCode(LanguageId(), category, name);
    if (macros) code = Templates().ExpandMacros(code, *macros);
    auto lines = SplitLines(code);
    ConvertIndentLines(lines, Options.IndentWidth(), false);
    return lines;
}

std::wstring TModuleEditor::GetToDoText(const std::wstring& location) const {
    auto text = Templates().ExpandMacros(Options.ToDoText, {{L"Location", location}});
    while (!text.empty() && text.back() <= L' ')
        text.pop_back();
    return DecodeLineBreaks(text);
}

// Wizards

void TModuleEditor::RunWizard(const std::wstring& className) {
    auto* wizard = FindWizardClass(className);
    if (!wizard) return;
    if (!wizard->SupportedLanguages.Has(GetModule().GetLanguageKind()))
        throw EZERavuvException(Format(L"Wizard %s does not support this source language", wizard->Name));
    Writer->EnsureModuleCurrent();
    wizard->Create(*this)->Execute();
}

void TModuleEditor::RunCreationalWizard(TClassItem* item, const TItemList& members) {
    auto allows = [&] {
        auto& kind = item->Classifier();
        return kind.MembersRequireBodies && kind.ChildKinds.Has(ckMethod) &&
               (kind.MethodKinds.Has(mkConstructor) || kind.MethodKinds.Has(mkDestructor));
    };
    if (!item || !allows()) throw EZERavuvException(L"Cannot invoke creational wizard on this classifier");
    TCreationalWizardData data(item, *Designer);
    data.Members = members;
    if (data.Edit()) GenerateCreationalCode(data);
}

void TModuleEditor::RunCreationalWizardAtCursor() {
    auto [member, container] = GetCursorItems();
    auto* item = dynamic_cast<TClassItem*>(container);
    if (!item) throw EZERavuvException(L"Operation not allowed on this classifier type");
    RunCreationalWizard(item, member && member != container ? TItemList{member} : TItemList{});
}

void TModuleEditor::RunParamWizard(TParamWizardMode mode, TCodeItems routineKinds, TCodeItem* item) {
    if (!item) item = EntityAtCursor(true);
    auto* routine = dynamic_cast<TProcItem*>(item);
    if (!routine || !routineKinds.Has(routine->Kind))
        throw EZERavuvException(L"Operation only allowed on method implementations");
    TEditBracket edit(*this);
    auto word = GetSelectedWord();
    if (routine->SameName(word) || !Language().Validator().IsValidIdentifier(word)) word.clear();
    TParamWizardData data(routine->Parameters, LanguageId());
    data.Mode = mode;
    data.ParamName = word;
    if (mode == pwAdd) {
        GuessNewParamType(data);
        data.HasName = !word.empty();
    }
    if (!data.Edit()) return;
    routine->Parameters = data.ParamText;
    ApplyParamChange(data, *routine);
}

void TModuleEditor::ChangeParameters(TItemList items, TParamWizardData& data) {
    TEditBracket edit(*this);
    FilterDesignerItems(items, dgWiredHandlers);
    for (auto* item : items)
        if (auto* routine = dynamic_cast<TProcItem*>(item)) ApplyParamChange(data, *routine);
}
