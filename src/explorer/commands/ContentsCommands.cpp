#include "commands/ToolServices.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/IDEServices.h"
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/ExplorerForm.h"
#include "explorer/hints/MetricsNode.h"
#include "session/FrontEditors.h"
#include "session/history/HistoryManager.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/services/CSKeptOrder.h"
#include "sourcemodel/services/PascalCodeItemSort.h"

using namespace explorer_rules;
using namespace front_editors;
using TExplorer = TLWExplorerForm&;

// Rules

static bool OnPlace(TAt at) { return at.IsModuleSearch() || (at.NodeKind() != ckNone && at.NodeKind() != ckCustom); }
static bool InModule(TAt at) { return at.Node && at.HasModule; }
static bool OnType(TAt at) { return TypeKinds.Has(at.NodeKind()); }
static bool OnRenamable(TAt at) { return OnType(at) && TLWExplorerForm::CanRename(*at.Item); }
static bool OnTypeOrMessages(TAt at) { return OnType(at) || at.NodeKind() == ckError; }
static bool OnTypeOrReference(TAt at) { return OnType(at) || (at.NodeKind() == ckCustom && !at.IsModuleSearch()); }
static bool OnEntity(TAt at) { return at.NodeKind() >= ckCustom && !at.IsModuleSearch(); }
static bool OnAncestor(TAt at) { return at.Node && at.Node->Kind == nkAncestor; }
static bool OnCode(TAt at) { return OnType(at) || (at.Node && at.Node->Kind == nkRegion); }
static bool OnDesignedClass(TAt at) { return at.NodeKind() == ckClass && FrontModule().Designer().HasDesigner(); }
static bool CanUndo(TAt at) { return at.CanUndo; }
static bool OnRemembered(TAt at) { return EntityKinds.Has(at.NodeKind()); }
static bool HasEditPosition(TAt) { return NavigationHistory().HasLastEditPosition(); }
static bool CanHaveDescendants(TAt at) { return Inheritable(at) || OnAncestor(at); }
static bool InPascalModule(TAt at) { return InModule(at) && InPascal(at); }

template <TIDEService Service> static bool HostHas(TAt) { return IDEServices().AvailableServices().Has(Service); }
static bool HasIndexer(TAt) { return !GetIndexerInterface().IsNull(); }
static bool HasStringWizard(TAt at) {
    const auto* wizard = FindWizardClass(L"TModuleResStrWizard");
    return wizard && wizard->SupportedLanguages.Has(at.Language);
}

// The window and the module

static void Refresh(TExplorer, TAt) {
    if (FrontModule().HasCurrentModule())
        FrontModule().RefreshModule();
    else
        FrontModule().EnsureModuleCurrent();
}

static std::wstring OptionsPageFor(TAt at) {
    if (at.IsModuleSearch()) return L"Searching";
    if (at.NodeKind() == ckModuleSection) return L"Display";
    if (at.NodeKind() != ckError) return {};
    if (IsOfLiveMetrics(*at.Node->Item)) return L"LiveMetrics";
    return InCSharp(at) ? L"C#Language" : L"PascalLanguage";
}

static void ExcludeModule(TExplorer, TAt) {
    auto& state = ExplorerFormState();
    const auto file = FrontModule().GetFileName();
    if (state.WarnExcludeModule) {
        bool dontAskAgain = false;
        const auto answer = Prompts().Ask(
            {L"Exclude module \"" + file +
                 L"\" from exploring?\r\n"
                 L"Typically used to improve navigation for (very) large modules.\r\n"
                 L"Define excluded modules on the Properties|Excluded tab.\r\n"
                 L"Use the full path or just the module name identifier to exclude a module.",
             {TAnswer::Yes, TAnswer::No},
             {},
             &dontAskAgain});
        if (answer != TAnswer::Yes) return;
        state.WarnExcludeModule = !dontAskAgain;
    }
    ModuleCache().ExcludedModules.ExcludeModule(file);
    TopModuleTracker().SetTopModule(file);   // which has no model any longer
}

static void ToggleLayout(TExplorer, TAt) {
    const bool isAbove = MainOptions().Layout == TORVELOptions::elContentsAbove;
    MainOptions().Layout = isAbove ? TORVELOptions::elContentsBeside : TORVELOptions::elContentsAbove;
}

template <TIDEService Service> static void RunHostTool(TExplorer form, TAt) {
    IDEServices().Run(Service, form.ActiveEntity(), FrontModule().EditorInterface());
}

static void SearchIdentifier(TExplorer form, TAt) { GetIndexerInterface().Search(form.ActiveName()); }
static void SearchInFile(TExplorer form, TAt) { GetIndexerInterface().SearchInFile(form.ActiveName()); }

// Types

template <TClassKind Kind> static void AddType(TExplorer, TAt at) {
    const auto& type = FrontModule().GetLanguage().ClassifierOfItemKind(ClassKindToItemKind(Kind));
    Types().AddType(&at.ContainerForNew(), Kind, {}, std::wstring(type.DefaultAncestor));
}

static void AddDescendant(TExplorer, TAt at) {
    if (auto* type = at.Class())
        Types().AddType(type->GetOwnerItem(), type->ClassKind(), {}, type->Name);
    else if (OnAncestor(at))
        Types().AddType(&at.ContainerForNew(), at.Node->ReferredKind, {}, at.NodeText);
}

static void EditType(TExplorer form, TAt at) {
    if (!OnType(at)) return form.GoToChosen(TLWExplorerForm::TFocus::ToEditor);
    if (Editor().IsRenameOnly(*at.Item)) return form.RenameChosen();
    Editor().EditEntity(*at.Item);
}

static void SelectTypeCode(TExplorer, TAt at) {
    auto& editor = FrontModule().EditorInterface();
    if (at.Node->Kind == nkRegion)
        editor.SelectLines(at.Node->Region->BeginLine, at.Node->Region->LastLine());
    else if (at.Item->LineNr >= 0)
        editor.SelectLines(at.Item->GetFirstLine(), at.Item->GetEndLine());
}

// The clipboard

static TEntityCopy CopyOfType(TAt at) { return {at.Item->Kind == ckModule ? copyModule : copyClass, at.Item, {}}; }

static void CutType(TExplorer, TAt at) { CutToClipboard(Editor(), CopyOfType(at)); }
static void CopyType(TExplorer form, TAt at) {
    if (at.NodeKind() == ckError) return form.CopyMessages(false);
    CopyToClipboard(Editor(), CopyOfType(at));
}
static void PasteIntoType(TExplorer, TAt at) { PasteHere(at.Item, InCSharp(at) ? at.Item : at.Item->GetModule()); }

// Order

static bool InCSharpOrder(TCodeItem& type, TItemList& members) {
    SortMembersOf(type, members, CSharpSortingOptions().SortMode);
    return true;
}

static void UndoLast(TExplorer form, TAt) {
    Editor().UndoLast();
    const bool isElsewhere = form.Selection().Members.empty();   // what was selected has gone back to another type
    if (isElsewhere) form.LocateEditorPos(TLWExplorerForm::TLocate::Auto);
}

static void SortType(TExplorer, TAt at) {
    if (InCSharp(at)) return FrontModule().GetCSharpEditor().RearrangeMembers(at.Item, InCSharpOrder);
    TEditBracket edit(Editor());
    FrontModule().GetPascalEditor().RearrangeMembers(
        at.Item, [](TCodeItem& container, TItemList& members, TItemList& implementations, TSet<TRearrangePart>& parts) {
            const auto sorted = PascalSortOrder(container, members, implementations);
            if (sorted.Declarations) parts = parts + rpMembers;
            if (sorted.Implementations) parts = parts + rpImplementations;
            return bool(parts);
        });
}

static void InsertAttributes(TExplorer, TAt at) { ChooseAttributes({at.Item}); }

// A row stays in one piece; the formatter would give each column a line.
// clang-format off
static constexpr TExplorerCommand OfForm[] = {
    {L"SelectModuleAction", L"Goto module", 0, TPicture::Module, OnPlace, [](TExplorer form, TAt) { form.SelectModule(); }},
    {L"RefreshAction", L"Refresh", kF5, TPicture::Refresh, Always, Refresh},
    {L"PropertiesAction", L"Properties", 0, TPicture::Options, Always,
     [](TExplorer, TAt at) { CommandDialogs().ShowOptions(OptionsPageFor(at)); }},
    {L"LocateEditorPosAction", L"Locate Editor Position", 0, TPicture::LocatePosition, OnPlace,
     [](TExplorer form, TAt) { form.LocateEditorPos(TLWExplorerForm::TLocate::Command); }},
    {L"CloseModuleAction", L"Close Module", kCtrl + kF4, TPicture::Close, OnPlace,
     [](TExplorer, TAt) { FrontModule().EditorInterface().CloseCurModule(); }},
    {L"LayoutAction", L"Toggle Layout", 0, TPicture::Group, Always, ToggleLayout},
    {L"FocusSearchBarAction", L"Focus Member Search Bar", kCtrl + '1', TPicture::MemberSearch, Always,
     [](TExplorer form, TAt) { form.FocusMemberSearch(false); }},
    {L"IDEFindAction", L"IDE Find", kCtrl + 'F', TPicture::None, OnPlace, RunHostTool<isFind>, HostHas<isFind>},
    {L"IDEFindInFilesAction", L"IDE Find In Files...", kCtrl + kShift + 'F', TPicture::None, OnPlace,
     RunHostTool<isFindInFiles>, HostHas<isFindInFiles>},
    {L"IDEFindReferencesAction", L"IDE Find References", 0, TPicture::None, OnPlace, RunHostTool<isFindReferences>,
     HostHas<isFindReferences>},
    {L"IDEFindLocalRefsAction", L"IDE Find Local References", 0, TPicture::None, OnPlace,
     RunHostTool<isFindLocalReferences>, HostHas<isFindLocalReferences>},
    {L"IDERenameAction", L"IDE Rename...", 0, TPicture::None, OnPlace, RunHostTool<isRename>, HostHas<isRename>},
    {L"IndexerSearchAction", L"Search Identifier", kCtrl + kShift + kAlt + 'S', TPicture::Indexer, Always, SearchIdentifier, HasIndexer},
    {L"IndexerSearchInFileAction", L"Search in File", kCtrl + kShift + kAlt + 'F', TPicture::SearchInFile, Always, SearchInFile, HasIndexer},
    {L"TipWindowAction", L"Tip of the day", 0, TPicture::Info, Always, [](TExplorer form, TAt) { form.ShowNextTip(); }},
};

static constexpr TExplorerCommand OfContents[] = {
    {L"AddDescendantAction", L"Add Descendant", kInsert, TPicture::AddDescendant, CanHaveDescendants, AddDescendant},
    {L"AddClassAction", L"Add Class", 0, TPicture::AddClass, InModule, AddType<clClass>},
    {L"AddInterfaceAction", L"Add Interface", 0, TPicture::AddInterface, InModule, AddType<clInterface>},
    {L"AddRecordAction", L"Add Record", 0, TPicture::AddStructure, InModule, AddType<clRecord>, Always, L"Add Struct"},
    {L"AddObjectAction", L"Add Object", 0, TPicture::Object, InModule, AddType<clObject>, InPascal},
    {L"RenameClassAction", L"Rename", kF2, TPicture::Rename, OnRenamable, [](TExplorer form, TAt) { form.RenameChosen(); },
     Always, nullptr, nullptr, false},
    {L"EditClassAction", L"Edit", kCtrl + 'E', TPicture::Edit, OnTypeOrReference, EditType},
    {L"DeleteClassAction", L"Delete", kDelete, TPicture::Remove, OnType, [](TExplorer, TAt at) { Editor().DeleteItem(*at.Item); }},
    {L"LocateClassAction", L"Locate declaration", kEnter, TPicture::None, OnEntity,
     [](TExplorer form, TAt) { form.GoToChosen(TLWExplorerForm::TFocus::ToEditor); }},
    {L"SelectClassCodeAction", L"Select Declaration Code", kCtrl + kAlt + kEnter, TPicture::None, OnCode, SelectTypeCode},
    {L"CutClassAction", L"Cut", kCtrl + 'X', TPicture::Cut, OnType, CutType},
    {L"CopyClassAction", L"Copy", kCtrl + 'C', TPicture::Copy, OnTypeOrMessages, CopyType},
    {L"PasteClassAction", L"Paste", kCtrl + 'V', TPicture::Paste, InContainer, PasteIntoType},
    {L"CopyClassNameAction", L"Copy Name", kCtrl + 'N', TPicture::None, OnTypeOrReference,
     [](TExplorer, TAt at) { Clipboard().SetText(at.NodeText); }},
    {L"ExcludeModuleAction", L"Exclude Module", 0, TPicture::None, InModule, ExcludeModule, Always, nullptr,
     L"@Exclude Module|The explorer doesn't read this file any more."},
    {L"SortCurrentAction", L"Default sort class", 0, TPicture::Sort, Arrangeable, SortType, Always, nullptr,
     L"@Default sort class|Sorts the members in the source, as the options say."},
    {L"SortAllClassesAction", L"Default sort all Classes", 0, TPicture::None, InPascalModule,
     [](TExplorer, TAt) { Editor().SortAllClasses(false); }, InPascal},
    {L"SortClassesAndModuleAction", L"Default sort all Classes and Module", 0, TPicture::None, InPascalModule,
     [](TExplorer, TAt) { Editor().SortAllClasses(true); }, InPascal},
    {L"CreationalWizardAction", L"Creational Wizard...", 0, TPicture::Creational, InClass,
     [](TExplorer, TAt at) { RunCreationalWizard(Editor(), at.Class(), at.Members); }},
    {L"ModuleResStrWizardAction", L"Module String Wizard...", 0, TPicture::ModuleStrings, InModule,
     [](TExplorer, TAt) { RunWizard(Editor(), L"TModuleResStrWizard"); }, HasStringWizard},
    {L"ClassAttributeWizardAction", L"Insert Attributes...", 0, TPicture::Attributes, InClass, InsertAttributes},
    {L"ShowEventInfoAction", L"Event handler view", 0, TPicture::EventHandlers, OnDesignedClass,
     [](TExplorer, TAt) { CommandDialogs().ShowEventInfoView(); }},
    {L"GlobalHistoryAction", L"History", 0, TPicture::HistoryBack, Always, nullptr},
    {L"AddClassToHistoryAction", L"Add to History", kCtrl + 'H', TPicture::AddToHistory, OnRemembered,
     [](TExplorer, TAt at) { NavigationHistory().AddCaptured(at.Item); }},
    {L"LastEditPositionAction", L"Back to Editing Position", 0, TPicture::LastEditPosition, HasEditPosition,
     [](TExplorer, TAt) { NavigationHistory().GoToLastEditPosition(); }},
    {L"UndoLastAction", L"Undo last operation", 0, TPicture::Undo, CanUndo, UndoLast},
};
// clang-format on

std::span<const TExplorerCommand> FormCommands() { return OfForm; }
std::span<const TExplorerCommand> ContentsCommands() { return OfContents; }
