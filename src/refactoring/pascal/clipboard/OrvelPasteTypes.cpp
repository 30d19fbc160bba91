#include "engine/editor/ClipboardCommands.h"
#include "engine/pascal/EntityCopier.h"
#include "engine/text/CodeReader.h"
#include "refactoring/DropOptions.h"
#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "refactoring/pascal/order/MemberPlacement.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/services/CodeItemSort.h"

// Pasting types into the module, and routines into a class.

// A routine can have a body in each branch of a conditional.
static bool HasOtherBranch(const TModuleEditor& editor, const TCodeItem& routine) {
    return std::ranges::any_of(editor.GetModule().Children, [&](auto& known) {
        const bool isNamesake = known->Kind == ckProcedure && SameText(known->Name, routine.Name);
        return isNamesake && known->LineNr >= 0 && !editor.Conditionals().BranchesAt(known->LineNr).empty();
    });
}

// Those that the module has already get a number.
static TDictionary NewNames(const TModuleEditor& editor, const TModuleItem& pasted, TCodeItems kinds) {
    auto& module = editor.GetModule();
    TDictionary renames;
    for (auto& child : pasted.Children) {
        if (!kinds.Has(child->Kind) || child->CanMoveTo(&module) || HasOtherBranch(editor, *child)) continue;
        auto& validator = module.GetLanguage().Validator();
        auto [name, generic, count] = validator.SplitGenericName(child->Name);
        if (renames.Contains(name)) continue;   // a routine and its declaration
        const auto base = SplitTrailingNumber(name).Number >= 0 ? SplitTrailingNumber(name).Base : name;
        for (int number = 1;; number++) {
            const auto free = base + std::to_wstring(number);
            if (module.FindChildByScopedName(free + generic) || pasted.FindChildByScopedName(free + generic)) continue;
            renames.Add(name, free);
            break;
        }
    }
    return renames;
}

struct TTypeBlock {   // types that are pasted into one part of the unit
    struct TPart {
        int First, Declaration;   // lines of the block, without those of its conditions
        TSharedConditions::TDirectives Conditions;
    };
    TLines Lines;
    TLines ReferencedTypes;
    TItemList Types;
    std::vector<TPart> Parts;   // one for each type
};

// Those of one line stay together; an empty line stands between the others.
static void AddTypeText(TTypeBlock& block, TCodeItem& type, const TPascalImportEditor& source,
                        const TSharedConditions& conditions, const TModuleEditorOptions& options) {
    TEntityText text(type, source.Lines(), source.Conditionals(), options.IndentWidth());
    text.SetIndent(options.BlockIndention);
    text.Conditions = conditions.Around(type, source.Lines());
    const auto lines = text.WithConditions();
    const bool isShort = lines.size() == 1;
    if (!isShort && !block.Lines.empty() && !block.Lines.back().empty()) block.Lines.emplace_back();
    const int first = int(block.Lines.size() + text.Conditions.Above.size());
    block.Parts.push_back({first, first + text.Declaration, text.Conditions});
    block.Lines.insert(block.Lines.end(), lines.begin(), lines.end());
    if (!isShort) block.Lines.emplace_back();
    block.Types.push_back(&type);
    auto add = [&](const TCodeItem& item) {
        const auto names = TPascalModuleEditor::CollectReferencedTypeNames(item);
        block.ReferencedTypes.insert(block.ReferencedTypes.end(), names.begin(), names.end());
    };
    add(type);
    for (auto& child : type.Children)
        add(*child);
}

// The type of routine that is pasted alone; null: there is more, or something else.
static TDelegateItem* SingleDelegate(const TModuleItem& pasted) {
    TDelegateItem* single = nullptr;
    for (auto& child : pasted.Children) {
        if (!(TOrvelEditor::TypeKinds + TCodeItems{ckUses, ckProcedure}).Has(child->Kind)) continue;
        if (single || !DelegateKinds.Has(child->Kind)) return nullptr;
        single = dynamic_cast<TDelegateItem*>(child.get());
    }
    return single;
}

bool TOrvelEditor::DropFunctionPointer(const TModuleItem& pasted) {
    auto* type = SingleDelegate(pasted);
    if (!type || type->OfObject) return false;
    enum { AsFunction, AsType };
    const auto choice = ChooseDropOption(
        {{L"Create function from function pointer", AsFunction}, {L"Insert function pointer type", AsType}});
    if (choice == AsType) return false;
    LeftOut.push_back(type->Name);   // who moves it keeps it
    if (choice == AsFunction) AddProcedure(nullptr, type);
    return true;
}

bool TOrvelEditor::DropDelegate(TClassItem& target, const TModuleItem& pasted) {
    auto* type = SingleDelegate(pasted);
    if (!type) return false;
    enum { AsEvent, AsHandler };
    const auto choice = ChooseDropOption(
        {{L"Create Event property", AsEvent}, {L"Create Event Handler method", AsHandler}});
    LeftOut.push_back(type->Name);
    if (choice == AsEvent) AddEvent(target, {}, type);
    if (choice == AsHandler) AddMethod(target, {}, type);
    return true;
}

static bool HasHeadline(const TModuleEditor& editor, const std::wstring& className) {
    const auto& lines = editor.Lines();
    return std::any_of(lines.begin() + std::max(editor.GetModule().ImplLineNr, 0), lines.end(),
                       [&](auto& line) { return IsHeadlineOf(className, line); });
}

static std::vector<TPascalModuleEditor::TPiece> ImplementationsIn(const TPascalImportEditor& source,
                                                                  const TModuleEditor& target) {
    std::vector<TProcItem*> bodies;
    for (auto& child : source.Module().Children) {
        auto* type = dynamic_cast<TClassItem*>(child.get());
        if (!type || type->LineNr < 0) continue;
        const size_t first = bodies.size();
        type->CollectMethodImpls(bodies);
        if (HasHeadline(target, type->Name)) continue;
        for (size_t i = first; i < bodies.size(); i++)
            TakeHeadline(*bodies[i], source.Lines());
    }
    TItemList sorted(bodies.begin(), bodies.end());
    SortByPosition(sorted);
    std::erase_if(sorted, [](auto* body) { return body->LineNr < 0; });
    const TSharedConditions conditions(sorted, source.Conditionals());
    std::vector<TPascalModuleEditor::TPiece> pieces;
    for (auto* body : sorted)
        if (!conditions.GoesAlong(*body))
            pieces.push_back({TPascalModuleEditor::PieceOf(*body, source.Lines(), conditions).Lines});
    return pieces;
}

void TOrvelEditor::PasteTypes(TLines lines, bool asPrivate) {
    if (asPrivate) return TPascalModuleEditor::PasteTypes(std::move(lines), true);
    TEditBracket edit(*this);
    TPascalImportEditor source(Language(), std::move(lines));
    if (DropFunctionPointer(source.Module())) return;
    source.Rename(NewNames(*this, source.Module(), TypeKinds + ckProcedure));
    auto& pasted = source.Module();
    auto has = [&](TCodeItems kinds) {
        return std::any_of(pasted.Children.begin(), pasted.Children.end(),
                           [=](auto& child) { return kinds.Has(child->Kind); });
    };
    if (has({ckUses, ckProcedure})) TPascalModuleEditor::PasteTypes(source.Lines(), false);
    if (!has(TypeKinds)) {
        if (!has({ckUses, ckProcedure})) throw EZERavuvException(L"Nothing found to insert");
        return;
    }
    EditResult.SelectModule();
    // First, as their place is found by what the model knows: the new types would be code between two of its items.
    InsertPieces(GetMethodImplInsertLine(nullptr, TMethodItem()), ImplementationsIn(source, *this));
    TItemList types;
    for (auto& child : pasted.Children)
        if (TypeKinds.Has(child->Kind) && child->LineNr >= 0) types.push_back(child.get());
    const TSharedConditions conditions(types, source.Conditionals());
    for (bool isPublic : {false, true}) {
        TTypeBlock block;
        for (auto* type : types)
            if (type->IsPublic() == isPublic) AddTypeText(block, *type, source, conditions, Options);
        if (!block.Types.empty()) InsertTypeBlock(block);
        // The module doesn't know the new ones yet.
        std::erase_if(block.ReferencedTypes, [&](auto& name) { return pasted.FindItemByName(name, TypeKinds); });
        CompleteUsesClause(block.ReferencedTypes, isPublic);
    }
}

// Another declaration follows, which may complete one that stands above.
static bool GoesOn(const TPascalModuleEditor& editor, int line) {
    TCodeReader reader(editor.Lines(), lanPascal, {line, 0}, {tkComment, tkDirective});
    return reader.Next() == tkWord && !editor.Language().IsReservedWord(reader.Token());
}

// A section that holds nothing doesn't compile: when each type depends on conditions, it has a word of its own in them.
static void AddTypeWord(TTypeBlock& block) {
    auto addAt = [&](int line) {
        block.Lines.emplace(block.Lines.begin() + line, L"type");
        for (auto& part : block.Parts) {
            if (part.First < line) continue;
            part.First++;
            part.Declaration++;
        }
    };
    if (std::ranges::any_of(block.Parts, [](auto& part) { return part.Conditions.Above.empty(); })) return addAt(0);
    for (auto& part : block.Parts)
        addAt(part.First);
}

void TOrvelEditor::InsertTypeBlock(TTypeBlock block) {
    auto& first = *block.Types[0];
    if (first.IsPublic()) first.Visibility = scPublic;   // it goes into the interface part, whether it says so or not
    const bool hasClass = std::ranges::any_of(block.Types, [](auto* type) { return ClassKinds.Has(type->Kind); });
    const auto place = PlaceAmongUsers(*this, block.Types, block.Lines);
    int line = place.Line;
    for (size_t i = 0; i < block.Types.size(); i++) {
        auto* type = block.Types[i];
        if (!Contains(place.Forward, type)) continue;
        const auto forward = block.Parts[i].Conditions.Around({ForwardDeclaration(static_cast<TClassItem&>(*type))});
        InsertLines(place.ForwardLine, forward);
        line += int(forward.size());
    }
    TClassItem locator(clDispInterface);   // behind all classes
    locator.Visibility = first.Visibility;
    if (place.Line < 0) line = hasClass ? GetTypeInsertLine(locator, block.Lines) : FindRoutineInsertLine(first);
    if (place.Forward.empty()) line = LineAboveOtherUsers(*this, line, block.Types);

    const bool beginsSection = PascalOptions().PasteClassInsertsType && place.Line < 0 && !GoesOn(*this, line);
    const bool needsWord = beginsSection || !IsInTypeSection(line);
    const bool isBelowWord = line > 0 && SameText(Trim(GetSourceLine(line - 1)), L"type");
    auto& lines = block.Lines;
    const bool hasGap = NeedsGap(line - 1) && !isBelowWord && (needsWord || lines.size() > 1);
    if (needsWord) AddTypeWord(block);
    if (lines.back().empty() && !NeedsGap(line)) lines.pop_back();
    if (!lines.back().empty() && NeedsGap(line) && needsWord) lines.emplace_back();
    if (hasGap) lines.emplace(lines.begin());
    InsertLines(line, lines);
    for (auto& part : block.Parts)
        EditResult.AddEntityLine(line + hasGap + part.Declaration);
}

// Routines as methods

void TOrvelEditor::PasteProceduresAsMethods(TClassItem& type, TLines lines, bool procedureCopy) {
    if (!type.Classifier().ChildKinds.Has(ckMethod))
        throw EZERavuvException(L"Cannot paste procedures in this classifier");
    TEditBracket edit(*this);
    const TPascalImportEditor source(Language(), std::move(lines), procedureCopy);
    if (DropDelegate(type, source.Module())) return;
    TItemList routines;
    for (auto* item : CollectUnitRoutines(source.Module()))
        AddOnce(routines, &static_cast<TProcItem&>(*item).DeclOrSelf());
    for (auto& child : source.Module().Children)
        if ((TypeKinds + ckUses).Has(child->Kind)) LeftOut.push_back(child->Name);
    if (routines.empty()) throw EZERavuvException(L"No procedures found to convert to methods.");
    for (auto* item : routines)
        if (static_cast<TProcItem*>(item)->Bodies().size() > 1)
            throw EZERavuvException(item->Name + L" has more than one implementation and can't become a method");
    SortItems(routines, CompareVisibilityKindName);
    EnsureClassBlock(type);
    for (auto* item : routines) {
        auto& routine = static_cast<TProcItem&>(*item);
        auto& method = static_cast<TMethodItem&>(type.AddChild(std::make_unique<TMethodItem>()));
        method.AssignData(routine);
        method.SetLanguage(nullptr);
        SetDirectives(method, method.Directives - TMethodDirectives{pdForward, pdExternal});
        method.Name = {};
        method.Name = type.UniqueChildName(routine.Name);
        method.Visibility = Adjusted(type, routine.Visibility);
        FitMethod(type, method, DefaultPasteSettings());
        TEntityText text(routine, source.Lines(), source.Conditionals(), Options.IndentWidth());
        text.SetIndent(GetMemberIndention(type));
        if (routine.BeginPos > 0)
            WriteMember(type, method, text.TakeProlog());
        else {   // a declaration with the comments in it and behind it
            text.SetDeclaration(method.GetDeclaration());
            EditResult.AddEntityLine(InsertEntityText(method, TMemberPlacement(*this, type).LineOf(method), text));
        }
        if (!method.RequiresBody()) continue;
        auto& body = routine.ImplOrSelf();
        if (body.BeginPos > 0)
            PasteImplementation(type, method, body, source.Lines(), {{}, source.Conditionals()});
        else
            InsertMethodBody(type, method, GetNewMethodBody(method));
    }
    EditResult.SetEntityLine(type.LineNr);
}

void TOrvelEditor::PastePrototype() {
    const auto [entity, container] = GetCursorItems();
    if (!container) throw EAbort();
    TEditBracket edit(*this);
    TPastePrototypeSettings settings(lanPascal);
    if (settings.Edit()) PasteFromClipboard(*this, entity ? entity : container, container, settings);
}
