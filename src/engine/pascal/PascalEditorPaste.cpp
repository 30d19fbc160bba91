#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/EntityLines.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/pascal/EntityCopier.h"
#include "engine/pascal/PascalEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/parsers/ChromeExplorers.h"

// Cutting, copying and pasting at the level of a module and its routines.

// Copying

static bool IsNested(const TCodeItem* item) {
    auto* routine = dynamic_cast<const TProcData*>(item);
    return routine && routine->IsNestedProc();
}

static bool IsInSelectedRoutine(const TCodeItem& item, const TItemList& items) {
    for (auto* parent = item.Parent; parent; parent = parent->Parent) {
        auto* routine = dynamic_cast<TProcItem*>(parent);
        if (Contains(items, parent) || (routine && routine->DeclRef && Contains(items, routine->DeclRef))) return true;
    }
    return false;
}

// Local routines are copied as such when nothing else is selected; else the routines around them are copied.
static void CheckRoutineSelection(TEntityCopy& copy) {
    if (copy.CopyKind == copyClass) return;
    const auto selected = copy.Items;
    if (std::all_of(selected.begin(), selected.end(), IsNested)) {
        copy.CopyKind = copyProcedure;
        std::erase_if(copy.Items, [&](auto* item) { return IsInSelectedRoutine(*item, selected); });
        return;
    }
    std::erase_if(copy.Items, IsNested);
    for (auto* item : selected) {
        if (!IsNested(item)) continue;
        while (IsNested(item))
            item = item->Parent;
        auto* routine = dynamic_cast<TProcItem*>(item);
        if (routine && routine->DeclRef && !Contains(copy.Items, item)) AddOnce(copy.Items, routine->DeclRef);
    }
}

TLines TPascalModuleEditor::WriteCopyText(const TEntityCopy& wanted) {
    if (wanted.CopyKind == copyMembers) NotImplemented();
    auto copy = wanted;
    if (copy.Items.empty() && copy.Container)
        copy.Items = copy.CopyKind == copyClass ? TItemList{copy.Container} : CollectUnitRoutines(*copy.Container);
    if (copy.Items.empty()) throw EAbort();   // the clipboard keeps what it has
    CheckRoutineSelection(copy);
    TLines text;
    {
        TEditBracket edit(*this, emReadOnly);
        text = CopyPascalEntities(copy.Items, copy.CopyKind, Lines());
    }
    return text;
}

// What is not copied is not deleted either. Local routines stay when routines of the module are cut with them.
void TPascalModuleEditor::ValidateCut(TEntityCopy& copy) {
    if (copy.Items.empty()) return;
    TModuleEditor::ValidateCut(copy);
    if (copy.CopyKind != copyMembers)
        std::erase_if(copy.Items, [](auto* item) { return !IsCopiedPascalEntity(*item); });
    if (!std::all_of(copy.Items.begin(), copy.Items.end(), IsNested)) std::erase_if(copy.Items, IsNested);
    if (copy.Items.empty()) throw EAbort();
}

void TPascalModuleEditor::DeleteCutEntities(const TEntityCopy& copy) {
    if (copy.CopyKind == copyClass) return;
    DeleteMembers(*this, copy.Items.empty() && copy.Container ? CollectUnitRoutines(*copy.Container) : copy.Items);
}

TLines TPascalModuleEditor::GetRefTypeAsCode(const std::wstring& moduleName, const std::wstring& typeName,
                                             TCodeItems kinds) {
    const auto text = ModuleTexts().LoadFileText(moduleName);
    TChromeModuleExplorer explorer;
    explorer.Explore(text);
    auto* type = explorer.ModuleItem->FindItemByArityName(typeName, kinds);
    if (!type) throw EAbort();
    return CopyPascalEntities({type}, copyMembers, SplitLines(text));
}

// Pasting

void TPascalModuleEditor::PasteEntities(TCodeItem* target, TCodeItem* container, TLines lines,
                                        const TPasteSettings& settings) {
    const TCopyKind kind = CheckPasteBuffer(*this, lines);
    TEditBracket edit(*this);
    auto *module = dynamic_cast<TModuleItem*>(container), *targetModule = dynamic_cast<TModuleItem*>(target);
    auto *type = dynamic_cast<TClassItem*>(container), *targetType = dynamic_cast<TClassItem*>(target);
    if (!module && !type) NotImplemented(L"Pasting into this content");
    if (targetType) type = targetType;
    if (targetModule) module = targetModule;

    switch (kind) {
    case copyClass:
        if (!type || targetModule || targetType) return PasteTypes(lines, false);
        return PasteMembersIntoClass(type, lines, settings);
    case copyMembers:
        if (type) return PasteMembersIntoClass(type, lines, settings);
        return PasteMethodsAsProcedures(*module, lines);
    case copyModule:
        if (type) return PasteProceduresAsMethods(*type, lines, false);
        return PasteTypes(lines, false);
    case copyProcedure:
        if (auto* routine = dynamic_cast<TProcItem*>(target)) return PasteLocalProcedures(*container, *routine, lines);
        if (type) return PasteProceduresAsMethods(*type, lines, true);
        return PasteTypes(lines, true);
    default: NotImplemented();
    }
}

void TPascalModuleEditor::PasteTypes(TLines lines, bool asPrivate) {
    TEditBracket edit(*this);
    TChromeModuleExplorer explorer(Language());
    explorer.SetPrivateModuleScope(asPrivate);
    explorer.Explore(JoinLines(lines));
    auto& pasted = *explorer.ModuleItem;
    auto canBePasted = [](auto& child) { return child->Kind == ckUses || child->Kind == ckProcedure; };
    if (std::none_of(pasted.Children.begin(), pasted.Children.end(), canBePasted))
        throw EZERavuvException(L"Nothing found to insert");
    EditResult.SelectModule();

    const bool isUnit = GetModule().ModuleType == mtUnit;
    const auto routines = CollectUnitRoutines(pasted);
    const TConditionals conditionals(lines, lanPascal);
    const TSharedConditions conditions(routines, conditionals);
    std::vector<TPiece> declarations, implementations;
    for (auto* item : routines) {
        auto& routine = static_cast<TProcItem&>(*item);
        const bool isDeclaration = routine.IsPublic() && !asPrivate;
        if (isDeclaration && !isUnit && routine.ImplRef) continue;   // nobody needs it there
        if (conditions.GoesAlong(routine)) continue;
        auto piece = PieceOf(routine, lines, conditions);
        if (routine.DeclRef && isUnit) piece.Selected = -1;   // the declaration is selected
        (isDeclaration && isUnit ? declarations : implementations).push_back(piece);
    }
    for (bool interfaceSide : {true, false}) {
        auto& pieces = interfaceSide ? declarations : implementations;
        if (pieces.empty()) continue;
        auto& module = GetModule();
        int line = InsertPieces(
            interfaceSide ? FindDeclarationInsertLine(module, true) : FindImplementationInsertLine(module), pieces);
        EditResult.SetCursor(line, line, -1);
    }
    for (auto& child : pasted.Children) {
        auto* clause = dynamic_cast<TUsesClause*>(child.get());
        if (!clause) continue;
        TLines units;
        for (auto& unit : clause->Units)
            units.push_back(unit.Name + (unit.Path.empty() ? L"" : L" in '" + unit.Path + L"'"));
        AddUnitsToUses(clause->IsPublic(), JoinStrings(units, L", "), true);
    }
}

// Methods as routines of the module

// "message WM_PAINT; overload;" without what only methods have
static std::wstring WithoutMethodWords(std::wstring_view words) {
    static constexpr std::wstring_view ofMethods[] = {L"dynamic", L"message", L"static", L"dispid", L"implements"};
    std::wstring kept;
    for (size_t from = 0, end; (end = words.find(L';', from)) != words.npos; from = end + 1) {
        auto word = Trim(words.substr(from, end - from));
        auto first = std::wstring_view(word).substr(0, word.find(L' '));
        if (std::any_of(std::begin(ofMethods), std::end(ofMethods), [=](auto other) { return SameText(first, other); }))
            continue;
        kept += (kept.empty() ? L"" : L" ") + word + L";";
    }
    return kept;
}

static void TakeMethod(TProcData& routine, const TProcItem& method, const std::wstring& name) {
    routine.AssignData(method);
    routine.Name = name;
    const bool isFunction = method.HasResult() && (method.MethodKind != mkMethod || !method.GetDataName().empty());
    routine.MethodKind = isFunction ? mkFunction : mkProcedure;
    routine.Directives = routine.Directives * TMethodDirectives{pdForward, pdExternal, pdOverload, pdUnsafe,
                                                                pdInline,  pdDelayed,  pdAsync,    pdLocked};
    routine.WordsAfter = WithoutMethodWords(routine.WordsAfter);
    routine.Indention = 0;
}

static TClassItem* FirstClass(const TModuleItem& module) {
    for (auto* type : module.AllItems())
        if (auto* item = dynamic_cast<TClassItem*>(type)) return item;
    return nullptr;
}

// With the comments above the method
static TPascalModuleEditor::TPiece WithProlog(TLines lines, const TCodeItem& method, const TLines& source) {
    auto prolog = PrologLines(method, source);
    RemoveCommonIndent(prolog, 1);
    lines.insert(lines.begin(), prolog.begin(), prolog.end());
    return {lines, int(prolog.size())};
}

// The routine as its heading says, and behind that what stands behind the method's.
TPascalModuleEditor::TPiece TPascalModuleEditor::ProcedureOf(const TProcData& routine, const TProcItem* body,
                                                             const TLines& source) const {
    auto lines = GetDeclarationLines(routine);
    if (!body) {
        const auto block = BodyBlock(GetToDoText(*this, routine.Name));
        lines.insert(lines.end(), block.begin(), block.end());
        return {lines, 0};
    }
    const size_t headerEnd = size_t(body->GetHeaderEndLine());
    if (body->BadFormat || headerEnd >= source.size()) RaiseBadFormat(body);   // a comment in it never ends
    lines.back() += source[headerEnd].substr(size_t(body->HeaderEndPos));
    const size_t end = std::min(size_t(body->GetEndLine()) + 1, source.size());
    lines.insert(lines.end(), source.begin() + ptrdiff_t(headerEnd) + 1, source.begin() + ptrdiff_t(end));
    return WithProlog(lines, *body, source);
}

// A property stays in its class, and what it names stays with it.
static bool IsNamedByProperty(const TMethodItem& method) {
    return std::any_of(method.Parent->Children.begin(), method.Parent->Children.end(), [&](auto& child) {
        auto* property = dynamic_cast<const TPropertyItem*>(child.get());
        return property && (SameText(property->ReadSpec, method.Name) || SameText(property->WriteSpec, method.Name));
    });
}

void TPascalModuleEditor::PasteMethodsAsProcedures(TModuleItem& module, TLines lines) {
    TChromeModuleExplorer explorer(Language());
    explorer.Explore(JoinLines(lines));
    std::vector<std::pair<std::wstring, std::pair<TPiece, TPiece>>> routines;   // declaration and implementation
    auto* source = FirstClass(*explorer.ModuleItem);
    for (size_t i = 0; source && i < source->Children.size(); i++) {
        auto* method = dynamic_cast<TMethodItem*>(source->Children[i].get());
        if (!method || IsNamedByProperty(*method)) {
            if (!StructuralKinds.Has(source->Children[i]->Kind)) LeftOut.push_back(source->Children[i]->Name);
            continue;
        }
        const auto name = module.UniqueChildName(Language().Validator().RemoveGenericSuffix(method->Name));
        TProcData declaration, implementation;
        TakeMethod(declaration, *method, name);
        TakeMethod(implementation, method->ImplOrSelf(), name);
        if (!method->ImplRef) implementation.WordsAfter.clear();
        auto heading = GetDeclarationLines(declaration);
        for (auto& comment : CommentsBehind(*method, lines))
            heading.back() += L" " + comment;
        routines.push_back(
            {name, {WithProlog(heading, *method, lines), ProcedureOf(implementation, method->ImplRef, lines)}});
    }
    if (routines.empty()) throw EZERavuvException(L"No methods found to convert to procedures");
    std::stable_sort(routines.begin(), routines.end(),
                     [](auto& a, auto& b) { return CompareText(a.first, b.first) < 0; });

    TEditBracket edit(*this);
    const bool isUnit = module.ModuleType == mtUnit;
    std::vector<TPiece> declarations, implementations;
    for (auto& [name, pieces] : routines) {
        declarations.push_back(pieces.first);
        implementations.push_back(pieces.second);
        if (isUnit) implementations.back().Selected = -1;
    }
    int line = InsertPieces(FindImplementationInsertLine(module), implementations);
    EditResult.SetCursor(line, line, -1);
    if (isUnit) InsertPieces(FindDeclarationInsertLine(module, true), declarations);
    EditResult.SelectModule();
}

// Local routines

void TPascalModuleEditor::PasteLocalProcedures(TCodeItem& container, TProcItem& target, TLines lines) {
    auto& routine = target.ImplOrSelf();
    const bool hasBody = routine.Kind != ckMethod &&
                         !(routine.Directives * TMethodDirectives{pdForward, pdExternal, pdAbstract});
    if (!hasBody || !Language().ClassifierOfItemKind(container.Kind).MembersRequireBodies)
        throw EZERavuvException(Format(L"Cannot paste local procedures in %s", target.Name));
    TEditBracket edit(*this);
    GiveBodyItsOwnLine(routine);
    const int line = routine.GetBeginLine();
    InsertLines(line, lines, rtKeep);
    EditResult.SetCursor(routine.LineNr, line, -1);
    EditResult.MarkDeletion();
}
