#include "explorer/commands/ExplorerActions.h"
#include "commands/ToolServices.h"
#include "controls/KindPictures.h"
#include "engine/IDEServices.h"
#include "explorer/ExplorerForm.h"
#include "explorer/ExplorerTips.h"
#include "session/history/HistoryManager.h"
#include "shared/settings/UsageLog.h"

void RegisterExplorerCommands() {
    static constexpr const wchar_t* categories[] = {L"Explorer Main", L"Contents View", L"Members View"};
    for (auto part : {epForm, epContents, epMembers})
        for (auto& command : ExplorerCommands(part))
            UsageLogger().RegisterEntry(categories[part], command.Name, command.Caption);
    for (auto name : {L"Drag Drop Classes", L"Interface Wizard"})
        UsageLogger().RegisterEntry(categories[epContents], name, name);
    RegisterExplorerTips();
    for (auto name : {L"Change Visibility", L"Convert Member", L"Drag Drop Members"})
        UsageLogger().RegisterEntry(categories[epMembers], name, name);
}

TExplorerActions::TExplorerAction::TExplorerAction(TControl& owner, TLWExplorerForm& form, TExplorerPart part,
                                                   const TExplorerCommand& command)
    : TAction(owner, command.Caption, ExplorerShortcuts().Of(command), {}, command.Picture, HintOf(command)),
      Part(part), Command(command) {
    Name = command.Name;
    if (command.Run) OnExecute = [&form, &command] { form.Run(command); };
}

TExplorerActions::TExplorerActions(TLWExplorerForm& form, TControl& contents, TControl& members)
    : Form(form), KeysObserver(ExplorerShortcuts().OnChange, [this] {
          for (auto& action : All)
              action.ShortCut = ExplorerShortcuts().Of(action.Command);
      }) {
    TControl* const owners[] = {&form, &contents, &members};
    for (auto part : {epForm, epContents, epMembers})
        for (auto& command : ExplorerCommands(part))
            All.emplace_back(*owners[part], form, part, command);
}

TAction& TExplorerActions::Find(std::wstring_view name) {
    auto found = std::ranges::find(All, name, &TExplorerAction::Name);
    if (found == All.end()) throw std::logic_error("no such command of the explorer");
    return *found;
}

void TExplorerActions::Update(const TExplorerSelection& at) {
    for (auto& action : All) {
        action.Visible = action.Command.Shown(at);
        action.Enabled = action.Visible && action.Command.Enabled(at);
        const bool otherWord = at.Language == lanCSharp && action.Command.CSharpCaption;
        action.Text = otherWord ? action.Command.CSharpCaption : action.Command.Caption;
    }
    Find(L"RearrangeModeAction").Checked = at.Mode == rmDeclarations;
    Find(L"RearrangeImplModeAction").Checked = at.Mode == rmImplementations;
}

// Menus

TMenu TExplorerActions::List(std::initializer_list<const wchar_t*> names) {
    TMenu menu;
    for (auto* name : names)
        menu.push_back(*name ? TItem(Find(name)) : Line);
    return menu;
}

static TItem SubMenu(const wchar_t* text, TMenu menu) { return TItem(text, {}, std::move(menu)); }

void TExplorerActions::AddTools(TMenu& menu) {
    if (IDEServices().AvailableServices())
        menu.push_back(SubMenu(L"IDE", List({L"IDEFindAction", L"IDEFindInFilesAction", L"IDEFindReferencesAction",
                                             L"IDEFindLocalRefsAction", L"IDERenameAction"})));
    auto indexer = SubMenu(L"Source Indexer", List({L"IndexerSearchAction", L"IndexerSearchInFileAction"}));
    indexer.OnOpen = [&action = *indexer.Action](TMenu&) { action.Visible = !GetIndexerInterface().IsNull(); };
    menu.push_back(std::move(indexer));
    menu.push_back(Line);
    menu.push_back(Find(L"UndoLastAction"));
    menu.push_back(Find(L"LayoutAction"));
    menu.push_back(Find(L"TipWindowAction"));
    menu.push_back(Find(L"PropertiesAction"));
}

TMenu TExplorerActions::ContentsMenu() {
    auto menu = List({L"LocateClassAction", L"EditClassAction", L"RenameClassAction", L"DeleteClassAction", L""});
    menu.push_back(SubMenu(L"&Add", List({L"AddClassAction", L"AddInterfaceAction", L"AddRecordAction",
                                          L"AddObjectAction", L"AddDescendantAction"})));
    menu.push_back(
        SubMenu(L"&Refactor", List({L"CreationalWizardAction", L"ClassAttributeWizardAction",
                                    L"ModuleResStrWizardAction", L"FactoryMethodAction", L"AddDelegateAction"})));
    menu.push_back(SubMenu(L"&Sort", List({L"SortCurrentAction", L"SortAllClassesAction", L"SortClassesAndModuleAction",
                                           L"SortUnsortedClassesAction", L"CheckSortingAction", L"", L"RearrangeAction",
                                           L"ImplementationLikeInterfaceAction"})));
    menu.push_back(Line);
    for (auto& item : List({L"CutClassAction", L"CopyClassAction", L"PasteClassAction", L"CopyClassNameAction", L"",
                            L"GotoAncestorAction", L"SelectClassCodeAction", L"SelectModuleAction",
                            L"ShowEventInfoAction", L"", L"AddClassToHistoryAction", L"LastEditPositionAction"}))
        menu.push_back(item);
    menu.push_back(HistoryMenu(false));
    menu.push_back(Line);
    menu.push_back(Form.ViewMenu(epContents));
    menu.push_back(SubMenu(L"&Module", List({L"RefreshAction", L"ExcludeModuleAction", L"CloseModuleAction"})));
    AddTools(menu);
    return menu;
}

TMenu TExplorerActions::MembersMenu() {
    auto menu = List({L"ExploreContainerAction", L"LocateImplAction", L"LocateDeclAction", L"EditMemberAction",
                      L"RenameMemberAction", L"DeleteMembersAction", L""});
    for (auto& item :
         List({L"SortingHintsAction", L"UnwrapDeclarationAction", L"ClassInterfaceHintsAction", L"ResourceStringAction",
               L"StringToConstAction", L"MarkUnlocalizedAction", L"RepairLineBreaksAction", L""}))
        menu.push_back(item);
    menu.push_back(
        SubMenu(L"&Add", List({L"AddProcAction", L"AddFieldAction", L"AddMethodAction", L"AddPropertyAction",
                               L"AddIndexerAction", L"AddEventAction", L"AddResClauseAction", L"AddOperatorsAction",
                               L"AddLocalProcAction", L"", L"AddDelegateAction", L"AddDelegateFromMethodAction"})));
    menu.push_back(VisibilityMenu());
    menu.push_back(ConversionMenu());
    menu.push_back(Find(L"ChangeModifiersAction"));
    menu.push_back(
        SubMenu(L"&Refactor", List({L"RenameParamAction", L"ParamObjectAction", L"MethodObjectAction", L"",
                                    L"CopyMembersToAction", L"MoveMembersToAction", L"ExtractClassAction",
                                    L"ExtractInterfaceAction", L"ExtractRecordAction", L"", L"AttributeWizardAction",
                                    L"CommentMembersAction", L"NormalizeLocalsAction", L"NormalizeUsesClauseAction"})));
    menu.push_back(
        SubMenu(L"&Sort", List({L"RearrangeAction", L"ImplementationLikeInterfaceAction", L"", L"RearrangeModeAction",
                                L"RearrangeImplModeAction", L"MoveUpAction", L"MoveDownAction"})));
    menu.push_back(SubMenu(L"Class &Templates", TemplatesMenu()));
    menu.push_back(Line);
    for (auto& item : List({L"CutMembersAction", L"CopyMembersAction", L"PasteMembersAction", L"PastePrototypeAction",
                            L"CopyMemberNameAction", L"CopyFullMemberNameAction", L"SelectAllAction", L"",
                            L"GotoReadMemberAction", L"GotoWriteMemberAction", L"GotoInheritedMethodAction",
                            L"SelectCodeAction", L"", L"ToggleFavoriteAction", L"AddToHistoryAction"}))
        menu.push_back(item);
    menu.push_back(HistoryMenu(true));
    menu.push_back(SubMenu(L"Favorites", List({L"EraseModuleFavoritesAction", L"EraseAllFavoritesAction"})));
    menu.push_back(Line);
    menu.push_back(Form.ViewMenu(epMembers));
    AddTools(menu);
    return menu;
}

TMenu TExplorerActions::TemplatesMenu() {
    return ClassTemplatesMenu(Form, Find(L"CreateClassTemplateAction"), Find(L"RegisterClassTemplateAction"),
                              Find(L"ApplyClassTemplateAction"));
}

TItem TExplorerActions::HistoryMenu(bool ofClass) {
    TItem item(Find(ofClass ? L"ClassHistoryAction" : L"GlobalHistoryAction"));
    item.OnOpen = [this, ofClass](TMenu& menu) {
        menu = ofClass ? NavigationHistory().ClassHistoryMenu(Form.Selection().Item)
                       : NavigationHistory().HistoryMenu();
    };
    return item;
}

// What depends on the selected members is made when the menu opens.

static bool HaveOwnVisibility(const TExplorerSelection& at) {
    if (FrontModule().GetModuleItem().ModuleType != mtUnit) return false;
    static constexpr TCodeItems inPascal{ckProcedure, ckField, ckMethod, ckProperty, ckEvent, ckResClause};
    return std::ranges::any_of(at.Members,
                               [&](auto* member) { return member->IsCSharp() || inPascal.Has(member->Kind); });
}

TItem TExplorerActions::VisibilityMenu() {
    TItem item(L"Change &visibility", {});
    item.OnOpen = [this, &submenu = *item.Action](TMenu& menu) {
        menu.clear();
        const auto at = Form.Selection();
        const auto offered = at.Classifier().Visibilities;
        const bool canChange = HaveOwnVisibility(at);
        submenu.Hint = at.Language == lanCSharp
                           ? L""
                           : L"@Change visibility|Changes the visibility for the selected members\r\n"
                             L"Pascal: visibility for (nested) types cannot be changed.";
        for (int i = scDefault; i <= scAutomated; i++) {
            const auto visibility = TVisibility(i);
            if (!FrontModule().GetLanguage().GetVisibilities().Has(visibility)) continue;
            TItem entry(std::wstring(FrontModule().GetLanguage().VisibilityToText(visibility)),
                        [this, visibility] { Form.ChangeVisibility(visibility); });
            entry.Action->Picture = VisibilityPicture(visibility);
            entry.Action->Enabled = canChange && (at.IsModuleSearch() || offered.Has(visibility));
            menu.push_back(std::move(entry));
        }
    };
    return item;
}

// The kind that all selected members share, if they can become others together; else ckNone.
static TCodeItemKind CommonKind(const TExplorerSelection& at, const TConversionKinds& kinds) {
    if (!at.Member) return ckNone;
    const auto kind = at.Member->Kind;
    const bool differ = std::ranges::any_of(at.Members, [&](auto* member) { return member->Kind != kind; });
    if (differ || (at.Members.size() > 1 && !kinds.SeveralAtOnce)) return ckNone;
    return kinds.FromKinds.Has(kind) ? kind : ckNone;
}

TItem TExplorerActions::ConversionMenu() {
    TItem item(L"&Convert to", {});
    item.OnOpen = [this](TMenu& menu) {
        static constexpr struct {
            const wchar_t* Caption;
            TCodeItemKind Target;
            TCodeItems From;
            TPicture Picture;
        } conversions[] = {
            {L"Field", ckField, {ckMethod, ckProperty, ckEvent}, TPicture::ToField},
            {L"Method", ckMethod, {ckProcedure, ckField, ckProperty, ckEvent}, TPicture::ToMethod},
            {L"Property", ckProperty, {ckField, ckMethod}, TPicture::ToProperty},
            {L"Module Procedure", ckProcedure, {ckProcedure, ckMethod}, TPicture::Procedure},
        };
        menu.clear();
        const auto at = Form.Selection();
        const auto kinds = FrontModule().GetModuleEditor().GetConversionKinds();
        const auto kind = CommonKind(at, kinds);
        for (auto& conversion : conversions) {
            if (!kinds.ToKinds.Has(conversion.Target)) continue;
            const auto target = conversion.Target;
            TItem entry(conversion.Caption, [this, target] { Form.ConvertMembers(target); });
            const bool fits = target == ckProcedure ? ClassKinds.Has(at.NodeKind()) : at.Takes(target);
            entry.Action->Enabled = fits && conversion.From.Has(kind);
            entry.Action->Picture = conversion.Picture;
            menu.push_back(std::move(entry));
        }
        TItem breakUp(L"Break up Property", [this] { Form.BreakupProperty(); });
        breakUp.Action->Enabled = kind == ckProperty || kind == ckEvent;
        menu.push_back(Line);
        menu.push_back(std::move(breakUp));
    };
    return item;
}

// Toolbars

// A command that does nothing by itself opens a menu.
TItem TExplorerActions::ButtonOf(TExplorerAction& action) {
    if (action.Name == L"GlobalHistoryAction") return HistoryMenu(false);
    if (action.Name == L"ClassHistoryAction") return HistoryMenu(true);
    if (action.Name == L"ApplyClassTemplateAction") return TemplatesMenu().front();
    return action;
}

TMenu TExplorerActions::Hidden(TMenu shown, TExplorerPart part) {
    const TMenu first = shown;
    for (auto& action : All) {
        if (action.Part != part || Holds(first, action)) continue;
        TItem item = ButtonOf(action);
        item.Hidden = true;
        shown.push_back(std::move(item));
    }
    return shown;
}

TMenu TExplorerActions::ContentsTools() {
    auto tools = List({L"LocateEditorPosAction", L"RefreshAction", L"", L"AddClassAction", L"EditClassAction",
                       L"DeleteClassAction", L"", L"UndoLastAction", L"PropertiesAction"});
    return Hidden(Hidden(std::move(tools), epContents), epForm);
}

TMenu TExplorerActions::MembersTools() {
    auto tools = List({L"AddFieldAction", L"AddMethodAction", L"AddPropertyAction", L"AddEventAction", L"AddProcAction",
                       L"", L"EditMemberAction", L"DeleteMembersAction", L"", L"MoveUpAction", L"MoveDownAction", L""});
    tools.push_back(Form.OrderMembersBy());
    return Hidden(std::move(tools), epMembers);
}
