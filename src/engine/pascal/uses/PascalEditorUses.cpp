#include "engine/pascal/uses/UsesClauses.h"
#include "engine/pascal/uses/UsesPresets.h"
#include "engine/text/CodeWrap.h"
#include "engine/text/Conditionals.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "rtl/text/Letters.h"
#include "shared/MessageServer.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "sourcemodel/parsers/PascalWords.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/ParamLists.h"
#include <set>

// Uses clauses.

using TNames = std::set<std::wstring, TNoCase>;

// A program has one clause, which is on either side.
TUsesClause* TPascalModuleEditor::FindUsesClause(bool interfaceSide) const {
    const auto& module = GetModule();
    for (auto& child : module.Children)
        if (child->Kind == ckUses && child->LineNr >= 0 &&
            (module.ModuleType != mtUnit || child->IsPublic() == interfaceSide))
            return static_cast<TUsesClause*>(child.get());
    return nullptr;
}

// Behind "program A;".
static TTextPos HeadingEnd(const TModuleItem& module, const TLines& source) {
    TCodeReader reader(source, lanPascal, {module.LineNr, module.ItemStartPos - 1}, {tkComment, tkDirective});
    TTextPos end{module.GetHeaderEndLine(), module.HeaderEndPos};
    while (reader.Next() != tkEnd && !IsReserved(PascalWordOf(reader.Token()))) {   // the ";" may be missing
        end = reader.End();
        if (reader.Is(L";")) break;
    }
    return end;
}

// What a uses clause has to follow; none: it goes to the top.
static std::optional<TTextPos> UsesPlace(const TModuleItem& module, const TLines& source, bool interfaceSide) {
    if (module.ModuleType == mtUnit)
        for (auto& child : module.Children) {
            auto* section = dynamic_cast<TModuleSectionItem*>(child.get());
            if (section && section->Section == (interfaceSide ? msInterface : msImplementation))
                return TTextPos{section->GetHeaderEndLine(), section->HeaderEndPos};
        }
    if (module.LineNr < 0 || module.ModuleType == mtUnknown) return {};
    return HeadingEnd(module, source);
}

int TPascalModuleEditor::FindUsesInsertLine(bool interfaceSide) const {
    auto place = UsesPlace(GetModule(), Lines(), interfaceSide);
    return place ? place->Line + 1 : 0;
}

// Adding units

static TLines TextsOf(const std::vector<TUsedUnit>& units) {
    TLines texts;
    for (auto& unit : units)
        texts.push_back(unit.Text);
    return texts;
}

static TUsesClause& AddUsesClause(TPascalModuleEditor& editor, bool interfaceSide, const TLines& units) {
    auto& module = editor.GetModule();
    auto place = UsesPlace(module, editor.Lines(), interfaceSide);
    if (place && editor.HasCodeBehind(*place)) editor.SplitLine(*place);
    const int line = editor.FindUsesInsertLine(interfaceSide);
    auto& clause = module.Add<TUsesClause>();
    clause.SetIsPublic(interfaceSide || module.ModuleType != mtUnit);
    clause.UsesList = JoinStrings(units, L", ");
    editor.InsertItemDeclaration(clause, line);
    return clause;
}

// A unit's clause goes on in its last line.
static TLines ExtendLine(const TModuleEditor& editor, const std::wstring& line, bool isContinued) {
    auto& options = editor.Options;
    const int width = IndentColumns(line, options.IndentWidth()) + int(Trim(line).size());
    if (width <= options.WrapMargin) return {line};
    auto lines = WrapCode(line, lanPascal, options.WrapMargin, isContinued ? 0 : *options.BlockIndention,
                          options.IndentWidth());
    ConvertIndentLines(lines, options.IndentWidth(), editor.Options.UseTabs);
    return lines;
}

static void ExtendUsesClause(TPascalModuleEditor& editor, const TUsesClause& clause, const TLines& units) {
    const auto parts = ReadUsesClause(editor.Lines(), clause);
    if (parts.back().Kind != upEnd)
        throw EZERavuvException(Format(L"Cannot perform operation on bad formatted item %s", clause.GetSignature()));
    const auto [end, behindEnd] = parts.back().Range;
    const auto line = editor.GetSourceLine(end.Line);
    const auto before = line.substr(0, size_t(end.Column)), behind = line.substr(size_t(behindEnd.Column));
    const bool isEmpty = std::none_of(parts.begin(), parts.end(), [](auto& part) { return part.Kind == upUnit; });
    const auto type = editor.GetModule().ModuleType;

    TLines lines;
    if (type == mtUnit || type == mtUnknown || isEmpty) {
        auto text = before + (isEmpty ? L" " : L", ") + JoinStrings(units, L", ") + L";" + behind;
        lines = ExtendLine(editor, text, end.Line > clause.LineNr);
    } else {   // each has a line, and a comment belongs to the unit before it
        const bool hasCode = editor.HasCodeBehind(behindEnd);
        lines = {before + L"," + (hasCode ? L"" : behind)};
        const auto indent = line.substr(0, LeadingWhiteSpaceCount(line));
        for (auto& unit : units)
            lines.push_back(indent + unit + L",");
        lines.back().back() = L';';
        if (hasCode) lines.back() += behind;
    }
    editor.ReplaceLines(end.Line, 1, lines, rtKeep);
}

// Those of one side of a unit: each branch of a conditional may have its own.
static std::vector<TUsesClause*> ClausesBeside(const TModuleItem& module, const TUsesClause& clause) {
    std::vector<TUsesClause*> clauses;
    for (auto& child : module.Children)
        if (child->Kind == ckUses && child->LineNr >= 0 && child->IsPublic() == clause.IsPublic())
            clauses.push_back(static_cast<TUsesClause*>(child.get()));
    return clauses;
}

// Where the compiler reads a clause only sometimes, the branches without one get theirs.
static void AddClausesToOtherBranches(TPascalModuleEditor& editor, const TUsesClause& clause, const TLines& units) {
    const auto place = UsesPlace(editor.GetModule(), editor.Lines(), clause.IsPublic());
    const size_t outer = place ? editor.Conditionals().BranchesAt(place->Line).size() : 0;
    const auto own = editor.Conditionals().BranchesAt(clause.LineNr);
    if (own.size() <= outer || own[outer].Of->First() == clause.LineNr) return;
    const auto conditional = *own[outer].Of;   // edits read them anew
    std::set<size_t> branches;
    for (auto* each : ClausesBeside(editor.GetModule(), clause)) {
        const auto around = editor.Conditionals().BranchesAt(each->LineNr);
        if (around.size() > outer) branches.insert(size_t(around[outer].Number));
    }
    const TLines lines{L"uses " + JoinStrings(units, L", ") + L";"};
    auto isElse = [&](int line) {
        const auto text = LowerLetters(Trim(editor.GetSourceLine(line)));
        return text.starts_with(L"{$else") && !text.starts_with(L"{$elseif");
    };
    const auto& directives = conditional.Directives;
    if (!isElse(directives[directives.size() - 2])) editor.InsertLines(conditional.Last(), {L"{$ELSE}", lines[0]});
    for (size_t branch = directives.size() - 1; branch > 0; branch--)
        if (!branches.contains(branch)) editor.InsertLines(directives[branch], lines);
}

int TPascalModuleEditor::AddUnitsToUses(bool interfaceSide, const std::wstring& unitsCommaText, bool select) {
    auto& module = GetModule();
    if (module.ModuleType != mtUnit)
        interfaceSide = false;
    else if (module.ImplLineNr < 0)
        interfaceSide = true;
    auto units = ParseUnitList(unitsCommaText);
    auto* clause = FindUsesClause(interfaceSide);
    const auto clauses = clause ? ClausesBeside(module, *clause) : std::vector<TUsesClause*>();
    const auto* known = module.ModuleType == mtUnit && !interfaceSide ? FindUsesClause(true) : nullptr;
    std::erase_if(units, [&](auto& unit) {
        auto names = [&](auto* each) { return each->ContainsUnit(unit.Name); };
        const bool isUsed = clause && std::ranges::all_of(clauses, names);
        return isUsed || (known && std::ranges::all_of(ClausesBeside(module, *known), names)) ||
               module.SameName(unit.Name);
    });
    if (units.empty()) return -1;

    TEditBracket edit(*this);
    for (auto each = clauses.rbegin(); each != clauses.rend(); ++each) {
        auto missing = units;
        std::erase_if(missing, [=](auto& unit) { return (*each)->ContainsUnit(unit.Name); });
        if (!missing.empty()) ExtendUsesClause(*this, **each, TextsOf(missing));
        UpdateUsesClause(**each, Lines());
    }
    if (clause) {
        AddClausesToOtherBranches(*this, *clause, TextsOf(units));
    } else {
        clause = &AddUsesClause(*this, interfaceSide, TextsOf(units));
        UpdateUsesClause(*clause, Lines());
    }
    if (select) {
        EditResult.SelectModule();
        EditResult.AddEntityLine(clause->LineNr);
        EditResult.SetCursor(clause->LineNr, clause->LineNr, -1);
    }
    if (interfaceSide) {
        TLines names;
        for (auto& unit : units)
            names.push_back(unit.Name);
        RemoveUnitsFromImplementationUses(names);
    }
    return clause->GetEndLine();
}

static void Tell(const TModuleItem& module, const std::wstring& text) {
    LWQMsgSrv().AddMessageEx(module.FileName, text);
    LWQMsgSrv().ShowMessages();
}

void TPascalModuleEditor::UseUnit() {
    Synchronizer().EnsureModuleCurrent();
    CheckIsSource();
    auto caret = EditorInterface->GetCursorPos();
    if (!caret) return;
    bool interfaceSide = GetModule().ModuleType == mtUnit && caret->Line < GetModule().ImplLineNr;
    std::wstring units;
    if (!UsesClauseServer().AskUnits(units, interfaceSide)) return;
    Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(*this);
    const auto former = Lines();
    for (auto& unit : ParseUnitList(units))
        if (auto* clause = FindUsesClause(interfaceSide)) UseInAllBranches(*this, *clause, unit.Name);
    AddUnitsToUses(interfaceSide, units, false);
    if (Lines() == former) Tell(GetModule(), L"Nothing to add, the module can use this already: " + units);
}

// Units that the interface uses now

static bool ConfirmRemoveUnits(TPascalEditorOptions& options, const TLines& units) {
    auto& mode = options.RemoveModuleFromImplUses;
    if (mode != afmConfirm) return mode == afmEnabled;
    bool remember = false;
    TQuestion question{L"Remove module(s) from implementation uses clause?\r\n\r\n" + JoinDelimited(units),
                       {TAnswer::Yes, TAnswer::No}};
    question.DontAskAgain = &remember;
    const auto answer = Prompts().Ask(question);
    if (remember && answer == TAnswer::Yes) mode = afmEnabled;
    if (remember && answer == TAnswer::No) mode = afmDisabled;
    return answer == TAnswer::Yes;
}

void TPascalModuleEditor::RemoveUnitsFromImplementationUses(const TLines& units) {
    auto* clause = GetModule().ModuleType == mtUnit ? FindUsesClause(false) : nullptr;
    if (!clause || clause->BadFormat || clause->HasDirective) return;
    auto leaving = units;
    std::erase_if(leaving, [=](auto& unit) { return !clause->ContainsUnit(unit); });
    if (leaving.empty()) return;
    const bool isSilent = PascalOptions().RemoveModuleFromImplUses == afmEnabled;
    if (!ConfirmRemoveUnits(PascalOptions(), leaving)) return;
    TEditBracket edit(*this);
    for (auto& unit : leaving)
        if (auto* rest = FindUsesClause(false)) TUsesClauseMover(*this).RemoveUnit(*rest, unit);
    if (isSilent)
        Tell(GetModule(),
             L"Auto removed modules from implementation uses clause: " + JoinStrings(leaving, L"\r\n", true));
}

// Units that declare the types of a new declaration

static std::wstring UnitOfType(const std::wstring& typeName, TCodeItems kinds, const TNames& used) {
    auto locations = CodeItemModel().FindTypes(lanPascal, typeName, kinds, tsByName);
    locations.RemoveDuplicateModules(true);
    locations.RemoveModule(L"System");
    locations.RemoveModule(L"SysInit");
    for (auto& location : locations)
        if (used.contains(location.FileName)) return {};
    std::erase_if(locations, [](auto& location) { return !Chrome().Validator().IsValidDottedName(location.FileName); });
    return locations.empty() ? std::wstring() : locations[0].FileName;
}

void TPascalModuleEditor::CompleteUsesClause(const TLines& typeNames, bool interfaceSide) {
    if (!Options.AutoCompleteUsedUnits) return;
    if (auto* clause = FindUsesClause(interfaceSide); clause && (clause->BadFormat || clause->HasDirective)) return;
    TNames used, missing;
    for (bool side : {true, false})
        if (auto* clause = FindUsesClause(side))
            for (auto& unit : clause->Units)
                used.insert(unit.Name);
    for (auto& name : typeNames)
        if (DataTypeOfName(lanPascal, name) == dtUserDefined && !GetModule().FindItemByName(name, TypeKinds))
            if (auto unit = UnitOfType(name, TypeKinds, used); !unit.empty()) missing.insert(unit);
    const TLines units(missing.begin(), missing.end());
    if (units.empty() || AddUnitsToUses(interfaceSide, JoinStrings(units, L","), false) < 0) return;
    Tell(GetModule(), L"Auto Completed uses clause. Added: " + JoinStrings(units, L", "));
}

void TPascalModuleEditor::CompleteUsesForItem(const TCodeItem& item, bool interfaceSide) {
    if (Options.AutoCompleteUsedUnits) CompleteUsesClause(CollectReferencedTypeNames(item), interfaceSide);
}

static void AddNames(TNames& names, const TLines& more) { names.insert(more.begin(), more.end()); }

static void AddParamTypes(TNames& names, const std::wstring& parameters) {
    try {
        for (auto& param : TParamList(parameters, lanPascal).Items)
            names.insert(param.TypeName);
    } catch (const EError&) {}   // somebody is still typing them
}

TLines TPascalModuleEditor::CollectReferencedTypeNames(const TCodeItem& item) {
    TNames names;
    if (auto* type = dynamic_cast<const TClassItem*>(&item)) {
        auto& classifier = type->Classifier();
        if (classifier.SupportsInheritance) names.insert(type->Ancestor);
        if (classifier.MultipleAncestors) AddNames(names, type->GetAdditionalAncestorList());
        if (classifier.SupportsInterfaces) AddNames(names, type->GetInterfaceList());
    } else if (auto* delegate = dynamic_cast<const TDelegateItem*>(&item)) {
        AddParamTypes(names, delegate->Parameters);
        if (delegate->HasResult()) names.insert(delegate->GetDataName());
    } else if (auto* routine = dynamic_cast<const TProcItem*>(&item)) {
        AddParamTypes(names, routine->Parameters);
        if (routine->HasResult()) names.insert(routine->GetDataName());
    } else if (auto* member = dynamic_cast<const TMemberItem*>(&item)) {
        if (auto* property = dynamic_cast<const TPropertyItem*>(member)) AddParamTypes(names, property->ArrayStr);
        names.insert(member->GetDataName());
    }
    names.erase(L"");
    return {names.begin(), names.end()};
}

// Laying clauses out, and moving units between them

void TPascalModuleEditor::NormalizeUsesAtCursor(bool invert) {
    auto* clause = dynamic_cast<TUsesClause*>(EntityAtCursor(false));
    if (!clause) throw EZERavuvException(L"No uses clause at cursor position");
    NormalizeUsesClause({clause}, invert);
}

void TPascalModuleEditor::NormalizeUsesClause(const TItemList& clauses, bool invert) {
    TUsesClauseFormatter(*this, invert).Format(clauses);
}

void TPascalModuleEditor::MoveUp() {
    auto* clause = dynamic_cast<TUsesClause*>(EntityAtCursor(false));
    if (clause)
        TUsesClauseMover(*this).MoveUnitAtCursor(*clause);
    else
        TModuleEditor::MoveUp();
}

void TPascalModuleEditor::MoveDown() {
    auto* clause = dynamic_cast<TUsesClause*>(EntityAtCursor(false));
    if (clause)
        TUsesClauseMover(*this).MoveUnitAtCursor(*clause);
    else
        TModuleEditor::MoveDown();
}
