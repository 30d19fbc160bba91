#include "engine/editor/EntityLines.h"
#include "engine/editor/PrologEditor.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/CodeReader.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/csharp/FileHead.h"
#include "refactoring/InheritedCode.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "shared/Maker.h"
#include "sourcemodel/languages/CSharpKinds.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/services/CSCodeItemSort.h"
#include "sourcemodel/services/CSKeptOrder.h"
#include "sourcemodel/services/SortingOpts.h"

// Where new entities go

static TItemList ChildrenInSource(const TCodeItem& container) {
    TItemList children;
    for (auto& child : container.Children)
        if (child->LineNr >= 0) children.push_back(child.get());
    SortByPosition(children);
    return children;
}

TCodeItem& TCSharpModuleEditor::TypeContainer(TCodeItem* near) {
    for (; near; near = near->Parent)
        if (near->Kind == ckNameSpace) return *near;
    for (auto* child : ChildrenInSource(GetModule()))
        if (child->Kind == ckNameSpace) return *child;
    return GetModule();
}

void TCSharpModuleEditor::PrepareContainer(TCodeItem& container) {
    if (auto* type = dynamic_cast<TClassItem*>(&container))
        EnsureExpandedBlock(*type);
    else
        ExpandOneLineBlock(container);
    if (container.BlockPos) GiveClosingBraceOwnLine(container);
}

// struct Point { public int X, Y; }
void TCSharpModuleEditor::ExpandOneLineBlock(TCodeItem& item) {
    const bool isFullLine = item.BlockPos && !item.BadFormat && !HasMultiLineBlock(item) && !item.Children.empty() &&
                            FindOverlappingEntities(item).empty();
    if (!isFullLine) return TCustomCSModuleEditor::ExpandOneLineBlock(item);
    const auto block = BlockRange(item);
    const int line = block.Start.Line;
    const auto text = GetSourceLine(line);
    const size_t open = size_t(block.Start.Column) + 1, close = size_t(block.End.Column) - 1;
    const int indent = LineIndent(line);
    TLines lines{text.substr(0, open), Spaces(indent + Options.BlockIndention) + Trim(text.substr(open, close - open)),
                 Spaces(indent) + text.substr(close)};
    ConvertCodeIndent(lines, lanCSharp, Options.IndentWidth(), Options.UseTabs);
    lines[0] = text.substr(0, open);
    for (auto& child : item.Children)
        LeaveSource(*child);
    ReplaceLines(line, 1, lines, rtKeep, &item);
    Reread(item);
}

int TCSharpModuleEditor::EndOfContent(const TCodeItem& container) const {
    return container.BlockPos ? container.BlockPos->CloseLine : LineCount();
}

int TCSharpModuleEditor::SortedLine(const TCodeItem& container, const TCodeItem& description) const {
    const TMemberOrder order = CSharpSortingOptions().SortMode;
    if (order == moCode) return EndOfContent(container);
    const auto children = ChildrenInSource(container);
    for (size_t i = children.size(); i--;) {
        // The host shows a form only when it is the first class of its file.
        const bool isForm = children[i]->Kind == ckClass && Designer->IsDesignClass(children[i]->Name);
        if (isForm || CompareCSMembers(*children[i], description, order) <= 0) return children[i]->GetEndLine() + 1;
    }
    if (container.BlockPos) return container.BlockPos->OpenLine + 1;
    const int below = LineBelowFileHead(Lines());
    return children.empty() ? below : std::max(below, children.front()->GetFirstLine());
}

// A static field stands below those that its value needs, and above those that need it.
int TCSharpModuleEditor::LineForValue(const TCodeItem& container, const TCodeItem& description, int line) const {
    const auto children = ChildrenInSource(container);
    const auto wanted = size_t(
        std::ranges::count_if(children, [=](auto* child) { return child->GetFirstLine() < line; }));
    const size_t place = CSPlaceForValue(container, children, description, wanted);
    if (place == wanted) return line;
    return place < wanted ? children[place]->GetFirstLine() : children[place - 1]->GetEndLine() + 1;
}

int TCSharpModuleEditor::NewMemberLine(const TCodeItem& container, const TCodeItem& description) const {
    if (Replaced && Replaced->LineNr >= 0) {   // what takes its place stays in its #if
        const int there = OwnLines(*Replaced, Conditionals()).Start.Line;
        if (LineOutside(there, drUp, container, Conditionals()) != there) return there;
    }
    const TCodeItem* origin = ExtractedFrom;
    while (origin && origin->Parent != &container)
        origin = origin->Parent;
    if (origin) {
        const int below = origin->GetEndLine() + 1;
        const bool isInBranch = LineOutside(below, drDown, container, Conditionals()) != below;
        if (isInBranch) return below;   // what the code uses may be known only there
    }
    auto* method = dynamic_cast<const TMethodInfoItem*>(&description);
    auto mode = Options.AppendMembers() ? imAppend : imSorted;
    if (method) mode = method->InsertionMode;
    const TCodeItem* anchor = method ? method->CurrentMethod : nullptr;
    if (anchor && anchor->Parent != &container) anchor = nullptr;
    int line = 0;
    if (mode == imSorted)
        line = SortedLine(container, description);
    else if (mode == imAfter && anchor)
        line = anchor->GetEndLine() + 1;
    else if (mode == imBefore && anchor)
        line = anchor->GetFirstLine();
    else
        line = EndOfContent(container);
    line = LineForValue(container, description, line);
    for (auto* child : ChildrenInSource(container))   // one may begin where another ends
        if (child->GetFirstLine() < line && line <= child->GetEndLine()) line = child->GetEndLine() + 1;
    line = LineOutside(line, mode == imBefore ? drUp : drDown, container, Conditionals());
    if (line > EndOfContent(container)) RaiseBadFormat(&container);
    return line;
}

int TCSharpModuleEditor::MemberIndent(const TCodeItem& container) const {
    if (container.Kind == ckModule) return 0;
    for (auto* child : ChildrenInSource(container))
        if (child->LineNr > container.BlockPos->OpenLine && !FixedItemKinds().Has(child->Kind))
            return EntityIndent(*child);
    return EntityIndent(container) + Options.BlockIndention;
}

const TClassifierKind& TCSharpModuleEditor::ClassifierOf(const TCodeItem& container) const {
    auto* type = dynamic_cast<const TClassItem*>(&container);
    return type ? type->Classifier() : Language().ClassifierOfItemKind(container.Kind);
}

TVisibility TCSharpModuleEditor::FittingVisibility(TVisibility wanted, const TCodeItem& container) const {
    return Language().ValidVisibility(wanted, ClassifierOf(container).Visibilities);
}

std::wstring TCSharpModuleEditor::NewMemberName(std::wstring name, const TCodeItem& container,
                                                const std::wstring& defaultName) {
    if (name.empty()) name = GetSelectedWord();
    if (SameText(name, container.Name) || !Language().Validator().IsValidIdentifier(name)) name = defaultName;
    return container.UniqueChildName(name);
}

// What they look like

TLines TCSharpModuleEditor::HeadingLines(const TCodeItem& description) const {
    auto lines = GetDeclarationLines(description);
    if (!lines.empty() && description.Kind != ckDelegate) lines.back() += ConstraintsOf(description);
    return lines;
}

static void Append(TLines& lines, const TLines& more) { lines.insert(lines.end(), more.begin(), more.end()); }

void TCSharpModuleEditor::AddBlock(TLines& lines, TLines body) const {
    if (CSharpOptions().CompactBlocks && !lines.empty())
        lines.back() += L" {";
    else
        lines.emplace_back(L"{");
    IndentCode(body, lanCSharp, Options.BlockIndention);
    Append(lines, body);
    lines.emplace_back(L"}");
}

TLines TCSharpModuleEditor::TypeLines(const TClassItem& type) const {
    auto lines = HeadingLines(type);
    AddBlock(lines, {L""});
    return lines;
}

bool TCSharpModuleEditor::CallsBaseConstructor(const TMethodItem& method, const std::wstring& snippet) const {
    auto* type = dynamic_cast<TClassItem*>(method.GetOwnerItem());
    const bool hasAncestor = type && (!type->Ancestor.empty() || type->Directives.Has(cldPartial));
    const bool isOfObject = method.MethodKind == mkConstructor && !method.HasDirective(pdStatic);
    return isOfObject && hasAncestor && type->Kind == ckClass && !snippet.empty() &&
           Templates().GetSnippetCode(lanCSharp, MethodSnippets, snippet).find(L"<!CallInheritedMethod!>") !=
               std::wstring::npos;
}

static std::wstring BaseConstructorCall(const std::wstring& parameters) {
    return Format(L" : base(%s)", ArgumentListOf(parameters, lanCSharp));
}

void TCSharpModuleEditor::CallBaseConstructor(TMethodItem& method, const std::wstring& parameters) {
    if (GetEditInfo(method).Initializer) return;   // it calls one already
    const auto end = HeadingEnd(method).Behind;
    ReplaceTextRange({end, end}, BaseConstructorCall(parameters), tlJoin, &method);
    Reread(method);
}

TLines TCSharpModuleEditor::MethodLines(const TMethodItem& method, const TLines& body) const {
    auto lines = HeadingLines(method);
    auto* info = dynamic_cast<const TMethodInfoItem*>(&method);
    if (info && CallsBaseConstructor(method, info->ImplementationSnippet))
        lines.back() += BaseConstructorCall(method.Parameters);
    if (method.RequiresBody())
        AddBlock(lines, body.empty() ? TLines{L""} : body);
    else
        lines.back() += L";";
    return lines;
}

// What their bodies hold

// A "{" that ends a line gets one of its own.
static TLines WithBlocksOnNewLines(const TLines& code) {
    std::vector<size_t> braces(code.size());   // the column of each; 0: the line ends with something else
    TCodeReader reader(code, lanCSharp, {}, {tkComment});
    while (reader.Next() != tkEnd)
        braces[size_t(reader.End().Line)] = reader.Is(L"{") ? size_t(reader.Start().Column) : 0;
    TLines lines;
    for (size_t i = 0; i < code.size(); i++) {
        const auto head = TrimRight(code[i].substr(0, braces[i]));
        if (!head.empty()) lines.push_back(head);
        lines.push_back(head.empty() ? code[i]
                                     : code[i].substr(0, LeadingWhiteSpaceCount(code[i])) + code[i].substr(braces[i]));
    }
    return lines;
}

TLines TCSharpModuleEditor::SnippetLines(const std::wstring& category, const std::wstring& name,
                                         const TDictionary& macros) const {
    auto lines = ExpandCodeSnippet(*this, category, name, &macros);
    TrimBlankLines(lines);
    return CSharpOptions().CompactBlocks ? lines : WithBlocksOnNewLines(lines);
}

// What has no inherited method to call gets none; constructors call theirs in their heading.
static std::wstring BaseCall(const TMethodItem& method) {
    const bool isPlain = method.MethodKind == mkMethod && !method.HasDirective(pdStatic);
    if (!isPlain || ImplementsExplicitly(method)) return {};
    return Format(method.GetDataName() == L"void" ? L"base.%s(%s);" : L"return base.%s(%s);", method.Name,
                  ArgumentListOf(method.Parameters, lanCSharp));
}

static std::wstring DefaultBody(const TMethodItem& method) {
    return method.GetBindingKind() == bkOverride && InheritsCode(method) ? BaseCall(method) : std::wstring();
}

TDictionary TCSharpModuleEditor::MethodMacros(const TMethodItem& method) const {
    auto macros = GetClassNameMacros(method);
    macros.Add(L"MemberName", method.Name);
    macros.Add(L"ReturnType", method.GetDataName());
    macros.Add(L"CallParams", L"(" + ArgumentListOf(method.Parameters, lanCSharp) + L")");
    macros.Add(L"CallInheritedMethod", BaseCall(method));
    macros.Add(L"DefaultMethodBody", DefaultBody(method));
    return macros;
}

TLines TCSharpModuleEditor::ToDoLines(const TMethodItem& method) const {
    return SplitLines(GetToDoText(*this, Format(L"%s.%s", method.GetOwnerItemName(), method.Name)));
}

TLines TCSharpModuleEditor::MethodBody(const TMethodItem& method) const {
    auto* info = dynamic_cast<const TMethodInfoItem*>(&method);
    auto lines = info ? SnippetLines(MethodSnippets, info->ImplementationSnippet, MethodMacros(method))
                      : SplitLines(DefaultBody(method));
    if (info ? info->AddToDoItem : Options.AddToDoItem) {   // where the user goes on, before a value is returned
        const bool returns = !lines.empty() && lines.back().starts_with(L"return ");
        const auto toDo = ToDoLines(method);
        lines.insert(returns ? lines.end() - 1 : lines.end(), toDo.begin(), toDo.end());
    }
    return lines;
}

TLines TCSharpModuleEditor::BlockBody(const TCodeItem& item) const {
    const auto block = BlockRange(item);
    auto lines = CopyTextBlock(Lines(), size_t(block.Start.Line), size_t(block.Start.Column) + 1,
                               size_t(block.End.Line), size_t(block.End.Column) - 1);
    TrimBlankLines(lines);
    RemoveCodeIndent(lines, lanCSharp, Options.IndentWidth());
    return lines;
}

// Writing them

// The end of a block, or of a member that has one
bool TCSharpModuleEditor::IsClosed(int line) const { return Trim(GetSourceLine(line)).starts_with(L'}'); }

TCodeItem& TCSharpModuleEditor::InsertEntity(TCodeItem& container, int line, TLines lines, TGap gap) {
    IndentCode(lines, lanCSharp, MemberIndent(container));
    ConvertCodeIndent(lines, lanCSharp, Options.IndentWidth(), Options.UseTabs);
    const int opened = container.BlockPos ? container.BlockPos->OpenLine : -1;
    const bool isEmpty = container.BlockPos && container.BlockPos->CloseLine == opened + 2 && IsBlankLine(opened + 1);
    if (isEmpty) DeleteSourceLines(line = opened + 1, 1);
    const bool isFirst = line - 1 == opened, isLast = line == LineCount() || IsClosed(line);
    const bool hasBlock = lines.size() > 1 && Trim(lines.back()).starts_with(L'}');
    const bool wantsAbove = gap != gpNone || IsClosed(line - 1), wantsBelow = gap == gpAround || hasBlock;
    const bool above = wantsAbove && !isFirst && !IsBlankLine(line - 1);
    const bool below = wantsBelow && !isLast && !IsBlankLine(line);
    if (above) lines.emplace(lines.begin());
    if (below) lines.emplace_back();
    InsertLines(line, lines, rtKeep);
    return Adopt(container, line, lines);
}

// Text that a parser reads in the place of the container has the same meaning as there.
TCodeItem& TCSharpModuleEditor::Adopt(TCodeItem& container, int line, const TLines& lines) {
    auto text = lines;
    const bool inType = ClassKinds.Has(container.Kind);
    if (inType) {
        text.insert(text.begin(), container.GetDeclaration() + L" {");
        text.emplace_back(L"}");
    }
    auto explorer = NewExplorer(lanCSharp);
    const auto all = ChildrenInSource(GetModule());
    explorer->ReadsPart = !all.empty() && all.front()->LineNr < line;
    explorer->Explore(JoinLines(text));
    TCodeItem* source = explorer->ModuleItem.get();
    if (inType) source = source->GetFirstChild();
    if (!source || source->Children.empty()) throw EZERavuvException(L"The new code has no declaration in it");
    TCodeItem* first = nullptr;
    while (auto* child = source->GetFirstChild()) {
        auto& added = container.AddChild(source->RemoveChild(*child));
        added.ShiftLinesDown(nullptr, 0, line - inType);
        if (!first) first = &added;
    }
    container.SortChildren([](auto& a, auto& b) { return CompareItemPositions(a, b) < 0; });
    GetModule().LinkItemsAndRegions();
    return *first;
}

// Attributes that somebody is still typing make something else of what stands below them.
TCodeItem& TCSharpModuleEditor::Checked(TCodeItem& added, const TCodeItem& description) {
    if (added.Kind != description.Kind) RaiseBadFormat(&description);
    return added;
}

void TCSharpModuleEditor::Select(const TCodeItem& member) {
    if (member.Parent->Kind == ckModule)
        EditResult.SelectModule();
    else
        EditResult.SetEntityLine(member.Parent->LineNr);
    EditResult.AddEntityLine(member.LineNr);
}

TCodeItem& TCSharpModuleEditor::InsertType(TCodeItem& container, TCodeItem& description, const TLines& prolog,
                                           const TLines& lines) {
    PrepareContainer(container);
    auto all = prolog;
    Append(all, lines);
    return Checked(InsertEntity(container, NewMemberLine(container, description), all, gpAround), description);
}

TFieldItem& TCSharpModuleEditor::InsertField(TCodeItem& container, TFieldItem& description, const TLines& prolog) {
    if (!Language().ClassifierOfItemKind(container.Kind).FieldKinds.Has(description.FieldKind)) throw EAbort();
    PrepareContainer(container);
    description.Visibility = FittingVisibility(description.Visibility, container);
    auto lines = prolog;
    Append(lines, SplitLines(description.GetDeclaration()));   // its value may be a string of several lines
    auto& field = InsertEntity(container, NewMemberLine(container, description), lines, gpNone);
    EditResult.AddEntityLine(field.LineNr);
    return static_cast<TFieldItem&>(Checked(field, description));
}

TMethodItem& TCSharpModuleEditor::InsertMethod(TCodeItem& container, TMethodItem& description, const TLines& prolog,
                                               const TLines& body) {
    PrepareContainer(container);
    description.Visibility = FittingVisibility(description.Visibility, container);
    auto lines = prolog;
    Append(lines, MethodLines(description, body));
    const auto gap = Language().ClassifierOfItemKind(container.Kind).IsInterfaceKind() ? gpNone : gpAround;
    auto& method = InsertEntity(container, NewMemberLine(container, description), lines, gap);
    Select(method);
    return static_cast<TMethodItem&>(Checked(method, description));
}

// Statements may share the lines of the braces.
void TCSharpModuleEditor::GiveBracesOwnLines(TCodeItem& item) {
    ExpandOneLineBlock(item);
    const auto block = BlockRange(item);
    TCodeReader reader(Lines(), lanCSharp, {block.Start.Line, block.Start.Column + 1}, tkComment);
    reader.Next();
    if (reader.Start().Line == block.Start.Line) RaiseBadFormat(&item);
    GiveClosingBraceOwnLine(item);
}

void TCSharpModuleEditor::GiveClosingBraceOwnLine(TCodeItem& item) {
    const auto block = BlockRange(item);
    const auto line = GetSourceLine(block.End.Line);
    const size_t brace = size_t(block.End.Column) - 1;
    if (IsBlank(std::wstring_view(line).substr(0, brace))) return;
    const auto indent = ConvertIndent(Spaces(EntityIndent(item)), Options.IndentWidth(), Options.UseTabs);
    ReplaceLines(block.End.Line, 1, {TrimRight(line.substr(0, brace)), indent + line.substr(brace)}, rtKeep, &item);
    item.BlockPos->CloseLine++;
    item.BlockPos->CloseColumn = int(indent.size()) + 2;
    item.EndLineValue++;
}

void TCSharpModuleEditor::InsertIntoBlock(TCodeItem& item, TLines lines, bool atEnd) {
    if (lines.empty()) return;
    GiveBracesOwnLines(item);
    IndentCode(lines, lanCSharp, EntityIndent(item) + Options.BlockIndention);
    ConvertCodeIndent(lines, lanCSharp, Options.IndentWidth(), Options.UseTabs);
    InsertLines(atEnd ? item.BlockPos->CloseLine : item.BlockPos->OpenLine + 1, lines, rtKeep);
}

std::optional<TLines> TCSharpModuleEditor::EditNew(TCodeItem& description) {
    TLWQPrologEditor prolog(*this, description);
    if (!description.Edit()) return {};
    prolog.Reformat(0);
    return prolog.GetPrologLines();
}

void TCSharpModuleEditor::ShowNotImplemented(const std::wstring& what) const {
    Prompts().Ask({(what.empty() ? what : what + L"\r\n") + L"This C# operation is not supported in this version.\r\n"
                                                            L"C# refactoring support is being added continuously,\r\n"
                                                            L"Please check the Loomwright Tools web-site\r\n"
                                                            L"for the latest version available",
                   TAnswer::Ok, L"Not Implemented", nullptr, mtInformation, HomePage});
    throw EAbort();
}

void TCSharpModuleEditor::RefuseBadFormat(const TCodeItem& item) {
    if (item.BadFormat) throw EZERavuvException(Format(L"Cannot edit bad or irregular formatted entity %s", item.Name));
}
