#include "commands/CommandTable.h"
#include "commands/EditorToolsDataModule.h"
#include "commands/ToolServices.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/editor/TextCommands.h"
#include "session/FrontEditors.h"

using namespace command_rules;
using namespace front_editors;

// Where commands are carried out

static TExplorerWindow& Explorer() { return EditorToolsDataModule().GetExplorer(); }

// Commands of more than one step

static void PopupHistory() {
    auto& buffer = FrontModule().EditorInterface();
    NavigationHistory().PopupHistory(buffer.IsEditorFocused() ? buffer.GetCaretScreenPos() : std::nullopt);
}

static void RearrangeWith(const TOrderCallback& order) {
    TEditBracket edit(Editor());
    if (FrontModule().GetPascalEditor().IsNull()) Editor().NotImplemented();
    Pascal().RearrangeMembers(&Editor().ClassAtCursor(), order);
}

static void RearrangeMembers() {
    if (auto& csharp = FrontModule().GetCSharpEditor(); !csharp.IsNull()) {
        TItemList none;
        TSet<TRearrangePart> parts;
        return csharp.RearrangeMembers(&Editor().ClassAtCursor(), [&](auto& container, auto& members) {
            return CommandDialogs().Rearrange(container, members, none, parts);
        });
    }
    RearrangeWith([](auto&&... lists) { return CommandDialogs().Rearrange(lists...); });
}
static void OrderImplementations() { RearrangeWith(ImplementationsInDeclarationOrder); }

static void ImportAssembly() {
    auto language = FrontModule().GetLanguage().Kind == lanCSharp ? lanCSharp : lanPascal;
    auto fileName = CommandDialogs().ImportAssembly(language);
    if (!fileName.empty()) FrontModule().EditorInterface().OpenModule(fileName);
}

// A row stays in one piece; the formatter would give each column a line.
// clang-format off
static constexpr TEditorCommand Commands[] = {
    // The toolbar itself, and the explorer
    {L"ShowORVELExplorerAction", {}, 100, Always, [] { Explorer(); },
     {0, L"Loomwright Source Atlas", L"Show Loomwright Source Atlas"}, {cfUncounted}},
    {L"SyncOrvelExplorerAction", {0}, 100, Always, [] { Explorer().LocateEditorPos(); }, {1}},
    {L"LWQMemberSearchBarAction", {68}, 150, Always, [] { Explorer().FocusMemberSearch(false); },
     {58, L"Member Search Bar", L"Finds a member of the selected class while you type its name."}},
    {L"LWQModuleSearchAction", {73}, 150, Always, [] { Explorer().FocusMemberSearch(true); },
     {58, L"Module Search", L"Finds a member of any class in the module while you type its name."}},
    {L"LWQPopupmenuAction", {}, 95, Always, [] {}, {-1, L"LWQ Popup Menu", L"Shows the menu of editor commands at the cursor."}},
    {L"LWQEditEntityAction", {10}, 0, OnEntity, [] { EditEntityAtCursor(Editor()); },
     {21, L"Edit Entity...", L"Edits the entity at the cursor in a dialog."}},
    {L"LWQDeleteEntityAction", {11}, 0, OnEntity, [] { DeleteEntityAtCursor(Editor()); },
     {22, L"Delete Entity...", L"Deletes the entity at the cursor, with its implementation and its comments."}},
    {L"LWQUndoLastAction", {6}, 0, CanUndo, [] { Editor().UndoLast(); }, {66}, {cfQuiet}},
    {L"LWQSyncDeclImplAction", {90}, 0, OnPascalRoutine, [] { Pascal().SyncDeclarationImplementation(); },
     {33, L"Sync Declaration/Implementation",
      L"Writes the declaration of the routine at the cursor like its implementation, or the other way round."}, {cfPascalOnly}},
    {L"LWQExtractMethodAction", {51}, 0, InType, [] { Refactoring().ExtractMethod(); },
     {34, L"Extract Method...", L"Makes a method of the selected statements and calls it in their place."}},
    {L"LWQExtractPropertyAction", {54}, 0, Takes<ckProperty>, [] { Refactoring().ExtractProperty(); },
     {35, L"Extract Property", L"Makes a property of the selected expression."}},
    {L"LWQApplyClassTemplateAction", {}, 0, InClass, [] {}, {49}, {cfOpensMenu}},
    {L"LWQRenameLocalAction", {53}, 0, Always, [] { Editor().RenameLocal(); },
     {25, L"Rename in Scope...", L"Renames the identifier at the cursor within a method, a class or the selection."}},
    {L"LWQRenameParamAction", {59}, 0, OnRoutine, [] { Refactoring().RenameParameterAtCursor(); }, {36}},
    {L"LWQPropertiesAction", {5}, 0, Always, [] { CommandDialogs().ShowOptions(); },
     {23, L"Properties...", L"Shows all options."}},

    // Source Indexer
    {L"LWQSourceIndexerAction", {}, 200, Always, [] { GetIndexerInterface().Activate(true); }, {59}},
    {L"LWQShowSourceIndexerAction", {}, 200, Always, [] { GetIndexerInterface().Activate(false); },
     {59, L"Show Source Indexer", L"Shows the window of the Source Indexer."}},
    {L"LWQFindInFileAction", {}, 200, Always, [] { GetIndexerInterface().FindInFile(); }, {60}},
    {L"LWQNextIndexerMatchAction", {}, 210, Always, [] { GetIndexerInterface().NextMatch(true); },
     {-1, L"Next Indexer Match", L"Goes to the next match of the Source Indexer."}, {}, kCtrl + kAlt + kF8},
    {L"LWQPrevIndexerMatchAction", {}, 200, Always, [] { GetIndexerInterface().NextMatch(false); },
     {-1, L"Previous Indexer Match", L"Goes to the previous match of the Source Indexer."}},

    // Add
    {L"LWQAddClassAction", {30}, 300, Always, [] { Types().AddTypeAtCursor(clClass); },
     {2, L"Add Class", L"Adds a class to the module."}},
    {L"LWQAddInterfaceAction", {31}, 300, Always, [] { Types().AddTypeAtCursor(clInterface); },
     {3, L"Add Interface", L"Adds an interface to the module."}},
    {L"LWQAddStructAction", {32}, 300, Always, [] { Types().AddTypeAtCursor(clRecord); },
     {4, L"Add Record", L"Adds a record or struct to the module."}},
    {L"LWQAddDescendantAction", {}, 300, InInheritable, [] { Types().AddDescendantAtCursor(); },
     {5, L"Add Descendant", L"Adds a class that descends from the one at the cursor."}},
    {L"LWQAddFieldAction", {40}, 310, Takes<ckField>, [] { AddMember(Editor(), ckField); },
     {7, L"Add Field", L"Adds a field to the class at the cursor."}},
    {L"LWQAddMethodAction", {41}, 300, Takes<ckMethod>, [] { AddMember(Editor(), ckMethod); },
     {8, L"Add Method", L"Adds a method to the class at the cursor."}},
    {L"LWQAddPropertyAction", {42}, 300, Takes<ckProperty>, [] { AddMember(Editor(), ckProperty); }, {9}},
    {L"LWQAddIndexerAction", {46}, 300, Takes<ckProperty>, [] { AddIndexerAtCursor(Editor()); }, {10}},
    {L"LWQAddEventAction", {43}, 300, Takes<ckEvent>, [] { AddMember(Editor(), ckEvent); }, {11}},
    {L"LWQAddOperatorsAction", {}, 300, TakesOperators, [] { AddOperatorsAtCursor(Editor()); }, {12}, {cfPascalOnly}},
    {L"LWQAddProcedureAction", {}, 300, InPascal, [] { Pascal().AddProcedureAtCursor(); },
     {16, L"Add Procedure", L"Adds a procedure or function to the unit."}, {cfPascalOnly}},
    {L"LWQAddDelegateAction", {34, 44}, 350, Always, [] { Types().AddDelegateAtCursor(); }, {14}},
    {L"LWQDelegateFromMethodAction", {45}, 300, OnRoutine, [] { Types().DelegateFromMethodAtCursor(); }, {15}},
    {L"LWQAddLocalVarAction", {55}, 360, InRoutineCode, [] { Editor().AddLocalVariable(); },
     {18, L"Add Local Var...", L"Add a local variable using the current identifier and line as context."}},
    {L"LWQAddExplainingVarAction", {50}, 300, InRoutineCode, [] { Editor().AddExplainingVariable(); },
     {19, L"Add Explaining Var...", L"Gives the selected expression a name: a local variable takes its place."}},
    {L"LWQAddParamAction", {56}, 300, OnRoutine, [] { Editor().AddParameter(); },
     {20, L"Add Parameter", L"Adds a parameter to the routine at the cursor."}},

    // Clipboard
    {L"LWQCutEntityAction", {12}, 400, OnEntity, [] { Editor().CutEntity(); },
     {29, L"Cut Entity", L"Cuts the entity at the cursor, with its implementation and its comments."}},
    {L"LWQCopyEntityAction", {13}, 400, OnEntity, [] { Editor().CopyEntity(); },
     {30, L"Copy Entity", L"Copies the entity at the cursor, with its implementation and its comments."}},
    {L"LWQPasteEntityAction", {14}, 400, Always, [] { Editor().PasteEntity(); },
     {31, L"Paste Entity", L"Pastes entities: declarations and implementations go where they belong."}},
    {L"LWQPastePrototypeAction", {}, 400, Always, [] { Editor().PastePrototype(); }, {32}, {cfPascalOnly}},
    {L"LWQSelectCutAction", {20}, 410, Always, [] { SelectCut(Editor()); },
     {-1, L"Select Token and Cut", L"Selects the word at cursor if nothing is selected."}},
    {L"LWQSelectCopyAction", {21}, 400, Always, [] { SelectCopy(Editor()); },
     {-1, L"Select Token and Copy", L"Selects the word at cursor if nothing is selected."}},
    {L"LWQSelectPasteAction", {22}, 400, Always, [] { SelectPaste(Editor()); },
     {-1, L"Select Token and Paste", L"Replaces the word at cursor if nothing is selected."}},

    // Navigate and Move
    {L"LWQNavigateUpAction", {}, 500, Always, [] { Editor().NavigateEntity(false); },
     {-1, L"Navigate Up", L"Goes up to a related place: from a routine's implementation to its declaration, say."}},
    {L"LWQNavigateDownAction", {}, 500, Always, [] { Editor().NavigateEntity(true); },
     {-1, L"Navigate Down", L"Goes down to a related place: from a routine's declaration to its implementation, say."}},
    {L"LWQPreviousEntityAction", {2}, 510, OnEntity, [] { GotoPreviousEntity(Editor()); },
     {50, L"Previous Entity", L"Goes to the entity before the one at the cursor."}},
    {L"LWQNextEntityAction", {1}, 500, OnEntity, [] { GotoNextEntity(Editor()); },
     {51, L"Next Entity", L"Goes to the entity behind the one at the cursor."}},
    {L"LWQMoveUpAction", {3}, 520, OnEntity, [] { Editor().MoveUp(); }, {53}},
    {L"LWQMoveDownAction", {4}, 500, OnEntity, [] { Editor().MoveDown(); }, {54}},
    {L"LWQMoveSelectionUpAction", {7}, 530, Always, [] { MoveSelectionUp(Editor()); },
     {-1, L"Move selection up", L"Moves the selected lines up by one line."}},
    {L"LWQMoveSelectionDownAction", {8}, 500, Always, [] { MoveSelectionDown(Editor()); },
     {-1, L"Move selection down", L"Moves the selected lines down by one line."}},
    {L"LWQFindIdentNextAction", {75}, 540, Always, [] { FindIdentOccurrence(Editor(), sdNext); },
     {56, L"Find next occurrence", L"Goes to the next occurrence of the identifier at the cursor."}},
    {L"LWQFindIdentPrevAction", {76}, 500, Always, [] { FindIdentOccurrence(Editor(), sdPrevious); },
     {55, L"Find previous occurrence", L"Goes to the previous occurrence of the identifier at the cursor."}},
    {L"LWQCustomIdentSearchAction", {77}, 500, Always, [] { CustomIdentSearch(Editor()); },
     {57, L"Custom identifier search", L"Asks how to search the identifier at the cursor."}},
    {L"LWQRelatedClassesAction", {}, 550, InClass, nullptr, {109}},
    {L"LWQToggleFavoriteAction", {64}, 570, OnNamed, [] { ToggleFavoriteAtCursor(Editor()); }, {65}},
    {L"LWQAddToHistoryAction", {65}, 500, OnNamed, [] { NavigationHistory().CaptureCurrent(); }, {63}},
    {L"LWQGlobalHistoryAction", {67}, 500, Always, [] { PopupHistory(); }, {62}},
    {L"LWQHistoryBackAction", {}, 500, Always, [] { NavigationHistory().GoBack(); },
     {64, L"Go to previous History Entry", L"Goes back to where you were before."}},
    {L"LWQBackToEditPositionAction", {66}, 500, Always, [] { NavigationHistory().GoToLastEditPosition(); }, {67}},

    // Surround with
    {L"LWQEmbraceWithTemplateAction", {23}, 600, Always, [] { SurroundWithTemplate(Editor()); },
     {68, L"Surround With Template", L"Puts the selected lines between those of a template."}},
    {L"LWQTryFinallyWizardAction", {24}, 600, Always, [] { SurroundWithTemplate(Editor(), L"TryFinallyWizard"); },
     {69, L"try..finally Wizard", L"Puts the selected lines into try..finally and completes what the line before them needs."}},
    {L"LWQDefaultBlockWizardAction", {25}, 600, Always, [] { SurroundWithTemplate(Editor(), L"BlockWizard"); },
     {70, L"Surround with Default Block", L"Puts the selected lines into a block."}},
    {L"LWQMultiLineSurroundAction", {}, 600, Always, [] { SurroundWithTemplate(Editor(), L"MultiLineWizard"); },
     {105, L"Multi line surround wizard...", L"Puts the same text before and behind each of the selected lines."}},
    {L"LWQSurroundWidthParenthesesAction", {26}, 600, Always, [] { SurroundWithTemplate(Editor(), L"ParenthesesWizard"); },
     {80, L"Surround with Parentheses", L"Puts the selection, or the expression at the cursor, in parentheses."}},

    // Conversion
    {L"LWQConvertToFieldAction", {79}, 700, ConvertsTo<ckField>, [] { ConvertMemberAtCursor(Editor(), ckField); },
     {46, L"Convert to Field",
      L"Convert method or property to field.\\N\\L\\N\\L"
      L"Note: should be invoked on declaration of entity."}},
    {L"LWQConvertToMethodAction", {80}, 700, ConvertsTo<ckMethod>, [] { ConvertMemberAtCursor(Editor(), ckMethod); },
     {47, L"Convert to Method",
      L"Convert field or property to method.\\N\\L\\N\\L"
      L"Note: should be invoked on declaration of entity."}},
    {L"LWQConvertToPropertyAction", {78}, 700, ConvertsTo<ckProperty>, [] { ConvertMemberAtCursor(Editor(), ckProperty); },
     {48, L"Convert to Property",
      L"Convert field or method to property.\\N\\L\\N\\L"
      L"Note: should be invoked on declaration of entity."}},
    {L"LWQConvertConstAction", {58}, 720, Always, [] { RunWizard(Editor(), L"TConvertConstWizard"); }, {45}},

    // Sorting
    {L"LWQDefaultSortClassAction", {69}, 800, InClass, [] { Editor().SortClassAtCursor(); }, {71}},
    {L"LWQDefaultSortMembersAction", {72}, 800, InCSharpType, [] { Editor().SortSelectedMembers({}); },
     {71, L"Default Sort selected Members", L"Sorts selected Members (in code) according\\N\\Lto the default scheme. C# only."}},
    {L"LWQDefaultSortAllClassesAction", {}, 800, Always, [] { Editor().SortAllClasses(false); },
     {-1, L"Default Sort All Classes", L"Sorts all classes of the module according to the default scheme."}},
    {L"LWQRearrangeMembersAction", {82}, 800, InClass, [] { RearrangeMembers(); }, {72}},
    {L"LWQSortImplementationLikeInterfaceAction", {}, 800, InPascalBodies, [] { OrderImplementations(); }, {ctOrderImplementations}},
    {L"LWQNormalizeLocalsAction", {}, 810, OnPascalRoutine, [] { Pascal().NormalizeLocalVarsAtCursor(); }, {103}, {cfPascalOnly}},
    {L"LWQNormalizeLocalsModuleAction", {}, 800, InPascal, [] { Pascal().NormalizeLocalVarsInUnit(); }, {104}, {cfPascalOnly}},
    {L"LWQNormalizeUsesAction", {}, 820, Always, [] { Pascal().NormalizeUsesAtCursor(false); }, {107}, {cfPascalOnly}},
    {L"LWQNormalizeUsesAlternateAction", {}, 800, Always, [] { Pascal().NormalizeUsesAtCursor(true); }, {ctFormatUsesAlternate}, {cfPascalOnly}},
    {L"LWQSortTextAction", {83}, 830, Always, [] { SortText(Editor()); }, {73, L"Sort text", L"Sorts the selected lines."}},

    // Tools
    {L"LWQUseUnitAction", {60, 96}, 900, Always, [] { Editor().UseUnit(); },
     {37, L"Use...",
      L"@Use unit...|Adds (multiple) units to a uses clause.\\N\\L"
      L"The cursor position presets the default clause\\N\\L"
      L"(interface | implementation)"}},
    {L"LWQOpenUnitAction", {}, 900, Always, [] { CommandDialogs().OpenUnits(); },
     {38, L"Open Unit...", L"Opens units in the editor."}, {cfUncounted}},
    {L"LWQAttributesWizardAction", {74}, 920, OnEntity, [] { RunAttributesWizard(Editor()); }, {75}},
    {L"LWQCreationalWizardAction", {70}, 900, InType, [] { RunCreationalWizardAtCursor(Editor()); }, {74}},
    {L"LWQShowEventHandlersAction", {62}, 900, Always, [] { CommandDialogs().ShowEventInfoView(); }, {61}},
    {L"LWQImportAssemblyAction", {61}, 900, Always, [] { ImportAssembly(); },
     {91, L"Extract Class definitions from Assembly", L"Writes the public classes of an assembly as source code."}},

    // Text Tools
    {L"LWQCommentEntityAction", {63}, 1000, OnEntity, [] { CommentEntityAtCursor(Editor()); }, {76}},
    {L"LWQCommentSelectionAction", {84}, 1000, Always, [] { Editor().CommentSelection(); },
     {77, L"Toggle Comment Selection", L"Makes comments of the selected lines, or code of comments."}},
    {L"LWQSelectMethodBodyAction", {}, 1020, Always, nullptr,
     {-1, L"Select Method Body", L"Selects all statements of the method at the cursor."}},
    {L"LWQReverseAssignmentAction", {71}, 1000, Always, [] { ReverseAssignment(Editor()); },
     {79, L"Reverse Assignment", L"Exchanges the sides of the selected assignments."}},
    {L"LWQDuplicateLinesAction", {85}, 1000, Always, [] { DuplicateLines(Editor()); },
     {78, L"Duplicate Lines", L"Copies the selected lines, or the one at the cursor, below themselves."}},
    {L"LWQCodeAlignmentAction", {}, 1000, Always, nullptr,
     {108, L"Align Code", L"Aligns the selected lines at their operators."}},
    {L"LWQFmtResWordsAction", {}, 1040, Always, [] { RunWizard(Editor(), L"TFormatReservedWordsWizard"); },
     {-1, L"Format Reserved Words", L"Writes all reserved words of the module in the same case."}},
    {L"LWQExpandTabsAction", {}, 1000, Always, [] { RunWizard(Editor(), L"TExpandTabsWizard"); },
     {-1, L"Untabify", L"Replaces tabs by blanks."}},
    {L"LWQOptimalFillTabsAction", {}, 1000, Always, [] { RunWizard(Editor(), L"TOptimalFillTabsWizard"); },
     {-1, L"Tabify", L"Replaces blanks by tabs where these fit."}},
    {L"LWQWhiteSpaceWizardAction", {}, 1000, Always, [] { RunWizard(Editor(), L"TTrimWhiteSpaceWizard"); },
     {-1, L"Trim white space", L"Removes blanks and tabs at the ends of lines."}},
    {L"LWQCodeToStringWizardAction", {}, 1000, Always, [] { RunWizard(Editor(), L"TCodeToStringWizard"); },
     {-1, L"Convert Code To String", L"Makes string literals of the selected lines."}},
};
// clang-format on

std::span<const TEditorCommand> EditorCommandTable() { return Commands; }

static constexpr TCommandGroup Groups[] = {
    {L"LWQ Commands", -1},      {L"Source Atlas", 0},   {L"Source Indexer", 59}, {L"Add", 6},      {L"Clipboard", 28},
    {L"Navigate and Move", 52}, {L"Surround with", 68}, {L"Conversion", 44},     {L"Sorting", 71}, {L"Tools", 27},
    {L"Text Tools", 110},
};
std::span<const TCommandGroup> CommandGroups() { return Groups; }
