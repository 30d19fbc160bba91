#include "engine/csharp/CSharpEditor.h"
#include "engine/csharp/CSharpOptions.h"
#include "engine/csharp/LocalVariables.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/editor/TypeGuesses.h"
#include "engine/text/CodeChange.h"
#include "engine/text/EvaluationOrder.h"
#include "engine/text/OneBranch.h"
#include "engine/text/SelectedCode.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/services/CSKeptOrder.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/ParamLists.h"
#include "sourcemodel/tokens/CSharpTokenizer.h"

ICSharpModuleEditor& CSharpEditorOf(TModuleEditor* editor) {
    static ICSharpModuleEditor none;
    auto* capable = dynamic_cast<ICSharpModuleEditor*>(editor);
    return capable ? *capable : none;
}

TCustomCSModuleEditor::TCustomCSModuleEditor(TModuleItem* module, TEditSynchronizer* synchronizer)
    : TModuleEditor(module, synchronizer, lanCSharp) {}

void TCustomCSModuleEditor::PrepareEdit() {
    TModuleEditor::PrepareEdit();
    GetModule().LinkItemsAndRegions();
}

// Blocks

TTextRange TCustomCSModuleEditor::BlockRange(const TCodeItem& item) {
    auto& block = *item.BlockPos;
    return {{block.OpenLine, block.OpenColumn - 1}, {block.CloseLine, block.CloseColumn - 1}};
}

bool TCustomCSModuleEditor::HasMultiLineBlock(const TCodeItem& item) const {
    return item.BlockPos && item.BlockPos->OpenLine < item.BlockPos->CloseLine;
}

void TCustomCSModuleEditor::ExpandOneLineBlock(TCodeItem& item) {
    if (item.Kind == ckModule) return;
    if (item.LineNr < 0 || !item.BlockPos || item.BadFormat) RaiseBadFormat(&item);
    if (HasMultiLineBlock(item)) return;
    if (!item.Children.empty()) RaiseBadFormat(&item);

    auto block = BlockRange(item);
    int line = block.Start.Line;
    auto text = GetSourceLine(line);
    auto indent = text.substr(0, LeadingWhiteSpaceCount(text));
    size_t open = size_t(block.Start.Column), close = size_t(block.End.Column) - 1;
    TLines lines{text.substr(0, open + 1)};
    if (auto content = Trim(std::wstring_view(text).substr(open + 1, close - open - 1)); !content.empty())
        lines.push_back(ConvertIndent(Spaces(LineIndent(line) + Options.BlockIndention) + content,
                                      Options.IndentWidth(), Options.UseTabs));
    lines.push_back(indent + text.substr(close));
    int added = int(lines.size()) - 1;
    ReplaceLines(line, 1, lines, rtKeep, &item);

    item.BlockPos->CloseLine += added;
    item.BlockPos->CloseColumn += int(indent.size()) - int(close);
    if (item.EndLineValue != line) return;
    item.EndLineValue += added;
    item.EndPos += int(indent.size()) - int(close);
}

void TCustomCSModuleEditor::EnsureExpandedBlock(TClassItem& item) {
    if (item.Normalized) return;
    if (item.Stub()) RaiseBadFormat(&item);
    ExpandOneLineBlock(item);
    item.Normalized = true;
}

void TCustomCSModuleEditor::RenameInItem(TCodeItem& item, const TDictionary& names) {
    auto& options = GetRenameOptions();
    TRename rename;
    rename.Names = names;
    rename.PlainText = options.PlainText;
    TEditBracket edit(*this);
    if (options.IncludeProlog && item.HasProlog()) ReplaceIdentifiersInLines(item.PrologLine, item.LineNr, rename);
    if (item.Kind == ckModule)
        ReplaceIdentifiersInLines(0, LineCount(), rename);
    else if (item.BlockPos)
        ReplaceIdentifiers(BlockRange(item), rename);
    else
        ReplaceIdentifiers({{item.LineNr, std::max(item.ItemStartPos - 1, 0)}, {item.GetEndLine(), item.EndPos}},
                           rename);
}

// Commas part enumeration values, and nothing may stand above "using".
void TCustomCSModuleEditor::ValidateMove(const TCodeItem* item, const TCodeItem* neighbour) const {
    TModuleEditor::ValidateMove(item, neighbour);
    constexpr TCodeItems fixed{ckUses, ckEnumValue};
    if (fixed.Has(item->Kind) || fixed.Has(neighbour->Kind))
        throw EZERavuvException(L"Cannot move this type of entity");
}

void TCustomCSModuleEditor::ValidateOrder(const TCodeItem& container, const TItemList& members) const {
    const auto broken = CSBrokenPairs(container, members);
    if (broken.empty()) return;
    AskToGoOn(Format(L"%s gets its value from above: %s may have none yet when it stands below.\r\nMove it anyway?",
                     broken[0].second->Name, broken[0].first->Name));
}

// Local variables

TMethodItem& TCustomCSModuleEditor::MethodAtCursor() {
    auto* method = dynamic_cast<TMethodItem*>(EntityAtCursor(false));
    if (!method || !method->BlockPos) throw EZERavuvException(L"Operation only allowed on method implementations");
    return *method;
}

// The rest of List<string> or int[4], from behind its name on
static std::wstring TypeArguments(TCodeReader& reader) {
    std::wstring text;
    ptrdiff_t depth = 0;
    for (; reader->TokenKind != tkEnd && (depth > 0 || reader.Is(L"<")); reader.Next()) {
        const auto token = reader.Token();
        depth += std::count(token.begin(), token.end(), L'<') - std::count(token.begin(), token.end(), L'>');
        text.append(token).append(token == L"," ? L" " : L"");
    }
    if (depth > 0) return {};   // it goes on in the next line
    return text + (reader.Is(L"[") ? L"[]" : L"");
}

static const wchar_t* TypeOfNumber(std::wstring_view number) {
    static constexpr const wchar_t* names[] = {L"int",   L"int",    L"long",  L"uint",
                                               L"ulong", L"double", L"float", L"decimal"};
    return names[CSharpNumberType(number)];
}

std::wstring GuessCSharpValueType(const std::wstring& text) {
    TCodeReader reader({text}, lanCSharp, {}, NoCode);
    while (!reader.Is(L"="))
        if (reader.Next() == tkEnd) return {};
    reader.Next();
    if (reader->TokenKind == tkString) return L"string";
    if (reader.Token() == L"true" || reader.Token() == L"false") return L"bool";
    const bool isPlainInt = reader->TokenKind == tkNumber && CSharpNumberType(reader.Token()) == ntInt;
    if (reader->TokenKind == tkNumber && !isPlainInt) return TypeOfNumber(reader.Token());   // an int fits all
    while (reader->TokenKind != tkEnd && reader.Token() != L"as" && reader.Token() != L"new")
        reader.Next();
    std::wstring name;
    if (reader->TokenKind == tkEnd || !reader->ReadDottedName(name)) return {};
    return name + TypeArguments(reader);
}

std::wstring TCustomCSModuleEditor::GuessType(const std::wstring& statement, const std::wstring& name) const {
    auto type = GuessCSharpValueType(statement);
    return type.empty() ? TypeOfVariableName(name, lanCSharp) : type;
}

// The caret may stand behind the end of its line.
static std::wstring TextBehind(const TModuleEditor& editor, TTextPos caret) {
    const auto line = editor.GetSourceLine(caret.Line);
    return line.substr(std::min(line.size(), size_t(caret.Column)));
}

void TCustomCSModuleEditor::GuessNewParamType(TParamWizardData& data) {
    if (auto caret = EditorInterface->GetCursorPos())
        data.ParamType = GuessType(TextBehind(*this, *caret), data.ParamName);
}

static bool HasValueParameter(const TMethodItem& method) {
    return dynamic_cast<TPropertyItem*>(method.Parent) && method.Name != L"get";
}

void TCustomCSModuleEditor::AddLocalVariable() {
    Synchronizer().EnsureModuleCurrent();
    auto caret = EditorInterface->GetCursorPos();
    if (!caret) return;
    auto& method = MethodAtCursor();
    TEditBracket edit(*this);
    TLocalVarData data{.Language = lanCSharp, .HasName = true, .CanInitialize = true};
    const auto word = Trim(GetSelectedWord());
    if (Language().Validator().IsValidIdentifier(word) && !Language().IsReservedWord(word)) data.Name = word;
    TCodeReader reader({GetSourceLine(caret->Line)}, lanCSharp, {}, NoCode);
    reader.Next();
    if (!EditorInterface->HasSelection() && reader->TokenKind == tkWord) {   // count = ...
        std::wstring target(reader.Token());
        auto start = reader.Start();
        reader.Next();
        if (reader.Is(L"=")) {
            data.Name = target;
            caret->Column = start.Column;
        }
    }
    if (data.Name == L"value" && HasValueParameter(method)) data.Name.clear();
    data.TypeName = GuessType(TextBehind(*this, *caret), data.Name);
    if (data.TypeName.empty()) data.TypeName = DataTypeName(lanCSharp, dtInteger);
    if (!EngineDialogs().EditLocalVarData(data)) return;
    AskForHiddenMember(method, data.Name);

    ExpandOneLineBlock(method);
    TLines lines{data.TypeName + L" " + data.Name + L";"};
    if (!data.InitText.empty()) lines.push_back(data.InitText);
    const TTextPos top{method.BlockPos->OpenLine, method.BlockPos->OpenColumn};
    TCodeReader code(Lines(), lanCSharp, top, NoCode);
    code.Next();
    if (code.Start().Line == top.Line) return ReplaceTextRange({top, top}, L" " + JoinStrings(lines, L" "));
    IndentLines(lines, EntityIndent(method) + Options.BlockIndention);
    InsertLines(top.Line + 1, lines);
}

static void RefuseOtherTimes(const TCSharpExpressionPlace& place) {
    switch (place.Evaluation) {
    case TCSharpExpressionPlace::Once: return;
    case TCSharpExpressionPlace::InElseIf:
        throw EZERavuvException(L"\"else if\" evaluates its condition after those above it, and a variable would get "
                                L"its value before them");
    case TCSharpExpressionPlace::InLoop:
        throw EZERavuvException(L"A loop evaluates this in each round, and a variable would keep its value");
    case TCSharpExpressionPlace::InFunction:
        throw EZERavuvException(L"This is evaluated when its function is called, and a variable would get its value "
                                L"before");
    }
}

// An object, or a struct; no number or string
bool TCustomCSModuleEditor::CanMethodsChange(const TMethodItem& method, TTextPos pos, const std::wstring& name) const {
    static const TLines fixed{L"DateTime", L"Decimal", L"Guid", L"String", L"TimeSpan", L"Type"};
    std::wstring type;
    auto* property = dynamic_cast<TPropertyItem*>(method.Parent);
    const TParamList parameters(property ? property->ArrayStr : method.Parameters, lanCSharp);
    for (auto& local : CSharpLocalsAt(Lines(), BlockRange(method).Start, pos))
        if (local.Name == name) type = local.Type;
    if (const int index = parameters.IndexOf(name); index >= 0) type = parameters.Items[size_t(index)].TypeName;
    auto* member = dynamic_cast<TMemberItem*>(FindInModule(GetModule(), name, {ckField, ckProperty}));
    if (type.empty() && member) type = member->GetDataName();
    return !type.empty() && DataTypeOfName(lanCSharp, type) == dtUserDefined &&
           !std::ranges::binary_search(fixed, type);
}

// A statement, or what the code around it sets: total += 1, i++, Read(out i)
static bool IsNoValue(const TLines& source, TTextPos body, const TTextRange& range, const TTextRange& statement) {
    std::wstring before;
    TCodeReader reader(source, lanCSharp, body, NoCode);
    while (reader.Next() != tkEnd && reader.Start() < range.Start)
        before = reader.Token();
    while (reader.Start() < range.End && reader.Next() != tkEnd) {}
    const bool isStatement = range.Start == statement.Start && (reader.Is(L";") || reader.Start() >= statement.End);
    const bool isCompared = reader.Is(L"==") || reader.Is(L"!=") || reader.Is(L"<=") || reader.Is(L">=");
    const bool isAssigned = reader->TokenKind == tkSymbol && reader.Token().ends_with(L'=') && !isCompared;
    static const TLines setting{L"++", L"--", L"out", L"ref"};
    const auto sets = [](const std::wstring& token) { return std::ranges::binary_search(setting, token); };
    return range.IsEmpty() || isStatement || isAssigned || sets(before) || sets(std::wstring(reader.Token()));
}

void TCustomCSModuleEditor::AddExplainingVariable() {
    Synchronizer().EnsureModuleCurrent();
    auto& method = MethodAtCursor();
    const auto selection = EditorInterface->GetSelRect();
    if (!selection || IsBlank(EditorInterface->GetSelText())) throw EZERavuvException(L"No text selected to extract");
    if (method.BlockPos->OpenLine >= selection->Start.Line)
        throw EZERavuvException(L"Selection must be inside normalized method block");
    TEditBracket edit(*this);
    RefuseNoCode(Lines(), BlockRange(method).Start, *selection, lanCSharp);
    const auto range = RangeOfValue(Lines(), *selection, lanCSharp);
    const auto source = OneBranchOfEach(Lines(), Conditionals(), range.Start);
    RefuseCutWord(Lines(), range, lanCSharp);
    if (HasPartOfCSharpBlock(source, BlockRange(method).Start, range))
        throw EZERavuvException(L"The selection has only a part of a block");
    const auto place = CSharpExpressionAt(source, BlockRange(method).Start, range.Start);
    RefuseOtherTimes(place);
    if (IsPartOfCSharpExpression(source, BlockRange(method).Start, range))
        throw EZERavuvException(L"The selection has only a part of an expression");
    if (IsNoValue(source, BlockRange(method).Start, range, place.Statement))
        throw EZERavuvException(L"The selection is no value");
    if (!place.Guard.empty()) AskForEarlyValue(place.Guard);
    const TNameKinds names{[&](auto& name) { return CanMethodsChange(method, range.Start, name); },
                           [&](auto& name) { return FindInModule(GetModule(), name, ckMethod) != nullptr; }};
    if (DependsOnOrder(source, lanCSharp, place.Statement.Start, range, names)) AskForOtherOrder();
    TLocalVarData data{.Name = HasValueParameter(method) ? L"newValue" : L"value",
                       .TypeName = DataTypeName(lanCSharp, dtInteger),
                       .Language = lanCSharp,
                       .Mode = lvExplaining};
    if (!EngineDialogs().EditLocalVarData(data)) return;
    AskForNewName(method, data.Name);

    const auto declaration = data.TypeName + L" " + data.Name + L" = " + WithSemicolon(TextIn(range), lanCSharp);
    const auto statement = place.Statement.Start;
    const bool sharesLine = !IsBlank(GetSourceLine(statement.Line).substr(0, size_t(statement.Column)));
    if (place.IsEmbedded) CloseBlockBehind(place, sharesLine);
    ReplaceTextRange(range, data.Name);
    if (sharesLine) {   // if (a) { Call(b + c); }
        ReplaceTextRange({statement, statement}, (place.IsEmbedded ? L"{ " : L"") + declaration + L" ");
        EditorInterface->SetCursorPos(statement);
        return;
    }
    const int indent = LineIndent(statement.Line);
    const auto lines = SplitLines(Spaces(indent) + declaration);
    InsertLines(statement.Line, lines);
    EditorInterface->SetVirtualCursorPos({statement.Line + int(lines.size()), indent});
    if (place.IsEmbedded) OpenBlockBehind(place.HeadEnd);
}

// A "}" on the line of the statement, or below it.
void TCustomCSModuleEditor::CloseBlockBehind(const TCSharpExpressionPlace& place, bool inLine) {
    const auto end = place.Statement.End;
    TCodeReader reader({GetSourceLine(end.Line).substr(size_t(end.Column))}, lanCSharp, {}, NoCode);
    if (inLine || reader.Next() != tkEnd) return ReplaceTextRange({end, end}, L" }");
    InsertLines(end.Line + 1, {Spaces(LineIndent(place.HeadEnd.Line)) + L"}"});
}

void TCustomCSModuleEditor::OpenBlockBehind(TTextPos head) {
    auto* options = dynamic_cast<TCSharpEditorOptions*>(&Options);
    if (!options || options->CompactBlocks) return ReplaceTextRange({head, head}, L" {");
    InsertLines(head.Line + 1, {Spaces(LineIndent(head.Line)) + L"{"});
}

// Declarations

TCSharpEditInfo TCustomCSModuleEditor::GetEditInfo(const TCodeItem& item) const {
    TCSharpEditInfo info;
    const int first = std::max(item.LineNr, 0), end = std::max(item.GetEndLine(), first) + 1;
    const bool isKnown = ExtractCSharpEditInfo(info, item, JoinLines(CopyLines(first, end)), first) ||
                         ExtractCSharpEditInfo(info, item, JoinLines(Lines()));   // a comma may follow elsewhere
    if (!isKnown) throw EZERavuvException(L"Cannot extract editing information");
    return info;
}

void TCustomCSModuleEditor::ReplaceDeclaration(const TCodeItem& item, const TTextRange& range) {
    auto written = TextIn(range), wanted = item.GetDeclaration();
    if (wanted.ends_with(L';') && !written.ends_with(L';')) wanted.pop_back();   // a block follows, or more names
    ReplaceTextRange(range, ChangeCode(written, wanted, lanCSharp));
}

void TCustomCSModuleEditor::RewriteDeclaration(const TCodeItem& item) {
    TEditBracket edit(*this);
    if (auto range = GetEditInfo(item).Declaration) ReplaceDeclaration(item, *range);
}

void TCustomCSModuleEditor::ReplacePart(const TCodeItem& item, std::optional<TTextRange> TCSharpEditInfo::*part,
                                        const std::wstring& text) {
    TEditBracket edit(*this);
    auto info = GetEditInfo(item);
    if (info.*part)
        ReplaceTextRange(*(info.*part), text);
    else if (info.Declaration)
        ReplaceDeclaration(item, *info.Declaration);
}

void TCustomCSModuleEditor::RewriteNameOrDeclaration(const TCodeItem& item) {
    // The name of a conversion stands before "operator", that of others behind it.
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    if (method && method->MethodKind == mkOperator) return RewriteDeclaration(item);
    ReplacePart(item, &TCSharpEditInfo::Name, item.Name);
}

// Wizards

bool TCustomCSModuleEditor::RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros,
                                                   TSurroundTemplateData& data, const TTextRange& range) {
    if (SameText(name, L"TryFinallyWizard")) {
        CodeWizards().FillTryFinally(*this, range, data);
        return true;
    }
    if (!SameText(name, L"BlockWizard")) return TModuleEditor::RunLanguageBlockWizard(name, macros, data, range);
    data = {L"{", L"}", BlockIndentStep(*this, range)};
    data.CaretInBody = true;
    return true;
}
