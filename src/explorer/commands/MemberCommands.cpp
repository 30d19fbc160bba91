#include "commands/ToolServices.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/PropertyLinks.h"
#include "engine/editor/TemplateCommands.h"
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/ExplorerForm.h"
#include "explorer/views/SelectTargetForm.h"
#include "rtl/text/Format.h"
#include "session/favorites/FavoriteMarks.h"
#include "session/FrontEditors.h"
#include "session/history/HistoryManager.h"
#include "session/history/InheritedMethods.h"
#include "shared/EditorFactory.h"

using namespace explorer_rules;
using namespace front_editors;
using TExplorer = TLWExplorerForm&;
using TFocus = TLWExplorerForm::TFocus;

// Rules

static bool OnMember(TAt at) { return at.Member != nullptr; }
static bool OnRenamableMember(TAt at) {   // or on what says why it isn't
    if (!at.Member) return false;
    return TLWExplorerForm::CanRename(*at.Member) || !FrontModule().Designer().WhyItKeepsItsName(*at.Member).empty();
}
static bool OnRow(TAt at) { return at.Member || !at.Messages.empty(); }
static bool HasRows(TAt at) { return at.HasRows; }
static bool OnPascalMembers(TAt at) { return OnMembers(at) && InPascal(at); }
static bool OnUses(TAt at) { return OnPascalMembers(at) && at.Members.front()->Kind == ckUses; }

// Enumeration values are no members that could go elsewhere.
static bool CanCopy(TAt at) { return !at.Messages.empty() || (OnMembers(at) && at.NodeKind() != ckEnum); }
static bool CanCut(TAt at) { return OnMembers(at) && at.NodeKind() != ckEnum; }
static bool CanPaste(TAt at) { return bool(at.Classifier().ChildKinds) && at.Item; }
static bool CanPastePrototype(TAt at) { return CanPaste(at) && InClass(at) && InPascal(at); }

static bool OnRoutine(TAt at) { return at.Routine() != nullptr; }
static bool OnMethod(TAt at) { return dynamic_cast<TMethodItem*>(at.Member) && at.Member->LineNr >= 0; }
static bool OnMethodWithBody(TAt at) {
    return OnMethod(at) && at.Member->GetOwnerClass() && at.Member->GetOwnerClass()->Classifier().MembersRequireBodies;
}
static bool OnRoutineWithBody(TAt at) {
    auto* routine = at.Routine();
    return routine && InPascal(at) && routine->ImplOrSelf().GetBeginLine() > routine->ImplOrSelf().LineNr;
}
static bool OnInheritedMethod(TAt at) {   // of a search, too
    return OnMethod(at) && at.Member->GetOwnerClass() && at.Member->GetOwnerClass()->Classifier().SupportsInheritance;
}
static bool TakesOperators(TAt at) {
    return at.Takes(ckMethod) && at.Classifier().MethodKinds.Has(mkOperator) && InPascal(at);
}
static bool TakesIndexers(TAt at) { return at.Takes(ckProperty) && at.Classifier().MembersRequireBodies; }
static bool TakesDelegates(TAt at) { return InContainer(at) || (InPascal(at) && at.NodeKind() == ckCustom); }
static bool DelegateFromRoutine(TAt at) { return OnRoutine(at) && TakesDelegates(at); }
template <bool Write> static const std::wstring& AccessName(const TPropertyItem& property) {
    return Write ? property.WriteSpec : property.ReadSpec;
}
template <bool Write> static bool HasAccessor(TAt at) {
    auto* property = dynamic_cast<TPropertyItem*>(at.Member);
    return property && InPascal(at) && !AccessName<Write>(*property).empty();
}
static bool OnContainer(TAt at) {
    return at.Member && at.Member->Kind != ckEnum && ContainerKinds.Has(at.Member->Kind);
}
static bool OnPlainClass(TAt at) { return at.NodeKind() == ckClass; }
static bool Rearranging(TAt at) { return at.Mode != rmOff; }
static bool CanMove(TAt at) { return Rearranging(at) && OnMember(at) && InContainer(at); }
static bool InPascalClass(TAt at) { return InClass(at) && InPascal(at); }

// Adding

template <TCodeItemKind Kind> static void AddMember(TExplorer, TAt at) {
    if (auto* type = at.Class()) Editor().AddMemberToClass(*type, Kind, {});
}
static void AddIndexer(TExplorer, TAt at) {
    if (auto* type = at.Class()) Types().AddIndexer(*type);
}
static void AddOperators(TExplorer, TAt at) {
    if (auto* type = at.Class()) Editor().AddOperators(*type);
}
static void AddProcedure(TExplorer, TAt) { Pascal().AddProcedure(nullptr); }
static void AddLocalProcedure(TExplorer, TAt at) { Pascal().AddProcedure(at.Routine()); }

template <TClassKind Kind> static void ExtractType(TExplorer, TAt at) {
    const auto copy = at.Copy();
    if (copy.Container->Kind == ckEnum) Editor().NotImplemented();
    auto& module = FrontModule().GetModuleItem();
    const auto& type = module.GetLanguage().ClassifierOfItemKind(ClassKindToItemKind(Kind));
    Types().AddType(&module, Kind, CopyToStrings(Editor(), copy), std::wstring(type.DefaultAncestor));
}

// Changing

static void EditMember(TExplorer form, TAt at) {
    static constexpr TCodeItems fixed{ckModule, ckModuleSection, ckUses};
    if (fixed.Has(at.Member->Kind)) return;
    if (ClassKinds.Has(at.Member->Kind) || at.Member->Kind == ckNameSpace) return form.Explore(*at.Member);
    if (Editor().IsRenameOnly(*at.Member)) return form.RenameMember();
    Editor().EditEntity(*at.Member);
}

static void DeleteMembers(TExplorer, TAt at) {
    if (at.Members.size() > 1) return DeleteSelectedMembers(Editor(), at.Members);
    Editor().DeleteItem(*at.Member);
}

void FollowEntities() {
    const int line = Editor().EditResult.FirstEntityLine();
    if (line >= 0) Editor().EditResult.SetCursor(line, line, -1);
}

void PasteHere(TCodeItem* target, TCodeItem* container, const TPasteSettings& settings) {
    TEditBracket edit(Editor());
    PasteFromClipboard(Editor(), target, container, settings);
    FollowEntities();
}

static void PasteMembers(TExplorer, TAt at) { PasteHere(at.Member, at.Item); }
static void PastePrototype(TExplorer, TAt at) {
    TPastePrototypeSettings settings(at.Language);
    if (EditorFactory().Edit(settings)) PasteHere(at.Member, at.Item, settings);
}

template <TMemberTransfer Transfer> static void SendMembers(TExplorer, TAt at) {
    const auto group = at.OneType();
    if (!group.Container || !ContainerKinds.Has(group.Container->Kind)) return;
    TEditBracket edit(Editor());
    auto* target = SelectTarget(Transfer, *group.Container, FrontModule().GetModuleItem(), FrontModule().Designer());
    if (!target) return;
    DropEntities(Editor(), *group.Container, *target, group.Members, Transfer == TMemberTransfer::Move);
    FollowEntities();
}

static void InsertMemberAttributes(TExplorer, TAt at) { ChooseAttributes(at.Members); }

static void NormalizeLocals(TExplorer, TAt at) {
    TItemList routines = at.Members;
    std::erase_if(routines, [](auto* item) { return !dynamic_cast<TProcItem*>(item); });
    Pascal().NormalizeLocalVarsOfSelection(routines);
}

static void FormatUses(TExplorer, TAt at) {
    TItemList clauses = at.Members;
    std::erase_if(clauses, [](auto* item) { return item->Kind != ckUses; });
    Pascal().NormalizeUsesClause(clauses, false);
}

// Order

static bool AskForCSharpOrder(TCodeItem& container, TItemList& members) {
    TItemList implementations;
    TSet<TRearrangePart> parts;
    return CommandDialogs().Rearrange(container, members, implementations, parts);
}

static void Rearrange(TExplorer, TAt at) {
    if (InCSharp(at)) return FrontModule().GetCSharpEditor().RearrangeMembers(at.Item, AskForCSharpOrder);
    TEditBracket edit(Editor());
    Pascal().RearrangeMembers(at.Item, [](auto&&... lists) { return CommandDialogs().Rearrange(lists...); });
}
static void OrderImplementations(TExplorer, TAt at) {
    TEditBracket edit(Editor());
    Pascal().RearrangeMembers(at.Item, ImplementationsInDeclarationOrder);
}

template <TRearrangeMode Mode> static void ToggleMode(TExplorer form, TAt at) {
    form.SetRearrangeMode(at.Mode == Mode ? rmOff : Mode);
}

static TCodeItem* MovedItem(TAt at) {
    auto* routine = at.Routine();
    return routine && at.Mode == rmImplementations ? &routine->ImplOrSelf() : at.Member;
}

template <void (*Move)(TModuleEditor&, TCodeItem*)> static void MoveMember(TExplorer, TAt at) {
    Move(Editor(), MovedItem(at));
}

// The clipboard

static void CopyMembers(TExplorer form, TAt at) {
    if (!at.Messages.empty()) return form.CopyMessages(true);
    CopyToClipboard(Editor(), at.Copy());
}

static std::wstring PrefixOf(const TCodeItem& member) {
    auto* owner = member.GetOwnerItem();
    if (!owner) return {};
    if (owner->Kind != ckModule) return owner->GetFullName() + L".";
    return member.IsCSharp() ? L"" : owner->Name + L".";
}

template <bool Full> static void CopyNames(TExplorer, TAt at) {
    TLines names;
    for (auto* member : at.Members)
        names.push_back((Full ? PrefixOf(*member) : std::wstring()) + member->Name);
    Clipboard().SetText(JoinStrings(names, L"\r\n"));
}

// To other places

static void GotoAncestor(TExplorer form, TAt at) {
    auto* type = at.Class();
    if (!type) return;
    const std::wstring ancestor = type->Ancestor.empty() ? std::wstring(type->Classifier().DefaultAncestor)
                                                         : type->Ancestor;
    if (ancestor.empty()) throw EZERavuvException(L"Cannot go to ancestor: no default ancestor defined");
    NavigationHistory().AddCodeItem(type);
    form.LocateClass(ancestor, type->Kind, at.Member ? at.Member->Name : std::wstring());
}

static void SelectCode(TExplorer, TAt at) {
    auto* routine = at.Routine();
    auto& item = routine ? routine->ImplOrSelf() : *at.Member;
    if (item.LineNr >= 0) FrontModule().EditorInterface().SelectLines(item.GetFirstLine(), item.GetEndLine());
}

template <bool Write> static void GoToAccessor(TExplorer form, TAt at) {
    auto& property = static_cast<TPropertyItem&>(*at.Member);
    auto& links = property.GetLinksAs<TPascalPropertyLinks>();
    auto* member = Write ? links.Write.Item : links.Read.Item;
    if (!member)
        throw EZERavuvException(
            Format(L"Access member \"%s\" for property %s not found", AccessName<Write>(property), property.Name));
    form.GoTo(*member);
}

// A row stays in one piece; the formatter would give each column a line.
// clang-format off
static constexpr TExplorerCommand OfMembers[] = {
    {L"AddProcAction", L"Add Procedure", 0, TPicture::AddProcedure, Takes<ckProcedure>, AddProcedure, Takes<ckProcedure>},
    {L"AddFieldAction", L"Add Field", 0, TPicture::AddField, Takes<ckField>, AddMember<ckField>, Takes<ckField>},
    {L"AddMethodAction", L"Add Method", kCtrl + 'M', TPicture::AddMethod, Takes<ckMethod>, AddMember<ckMethod>, Takes<ckMethod>},
    {L"AddPropertyAction", L"Add Property", kCtrl + 'P', TPicture::AddProperty, Takes<ckProperty>, AddMember<ckProperty>, Takes<ckProperty>},
    {L"AddIndexerAction", L"Add Indexer", kCtrl + 'I', TPicture::AddIndexer, Takes<ckProperty>, AddIndexer, TakesIndexers},
    {L"AddEventAction", L"Add Event", 0, TPicture::AddEvent, Takes<ckEvent>, AddMember<ckEvent>, Takes<ckEvent>},
    {L"AddResClauseAction", L"Add Method Res. clause", 0, TPicture::AddResClause, Takes<ckResClause>, AddMember<ckResClause>, Takes<ckResClause>},
    {L"AddLocalProcAction", L"Add Local Procedure", kCtrl + 'L', TPicture::AddLocalProcedure, OnRoutineWithBody, AddLocalProcedure, InPascal},
    {L"AddOperatorsAction", L"Add Operators", 0, TPicture::AddOperators, TakesOperators, AddOperators, TakesOperators},
    {L"AddDelegateAction", L"Add Delegate", 0, TPicture::AddDelegate, TakesDelegates,
     [](TExplorer, TAt at) { Types().AddDelegate(at.Item); }},
    {L"AddDelegateFromMethodAction", L"Delegate from Method", 0, TPicture::DelegateFromMethod, DelegateFromRoutine,
     [](TExplorer, TAt at) { Types().DelegateFromMethod(at.Item, *at.Routine()); }},

    {L"EditMemberAction", L"Edit", kCtrl + 'E', TPicture::Edit, OnMember, EditMember},
    {L"RenameMemberAction", L"Rename", kF2, TPicture::Rename, OnRenamableMember,
     [](TExplorer form, TAt) { form.RenameMember(); }, Always, nullptr, nullptr, false},
    {L"DeleteMembersAction", L"Delete", kDelete, TPicture::Remove, OnMember, DeleteMembers},
    {L"LocateImplAction", L"Locate implementation", kEnter, TPicture::None, OnRow,
     [](TExplorer form, TAt) { form.GoToMember(true, TFocus::ToEditor); }, InPascal},
    {L"LocateDeclAction", L"Locate declaration", kAlt + kEnter, TPicture::None, OnRow,
     [](TExplorer form, TAt) { form.GoToMember(false, TFocus::ToEditor); }},

    {L"CutMembersAction", L"Cut", kCtrl + 'X', TPicture::Cut, CanCut, [](TExplorer, TAt at) { CutToClipboard(Editor(), at.Copy()); }},
    {L"CopyMembersAction", L"Copy", kCtrl + 'C', TPicture::Copy, CanCopy, CopyMembers},
    {L"PasteMembersAction", L"Paste", kCtrl + 'V', TPicture::Paste, CanPaste, PasteMembers},
    {L"PastePrototypeAction", L"Paste Prototype", kCtrl + kAlt + 'V', TPicture::PastePrototype, CanPastePrototype, PastePrototype, InPascal},
    {L"CopyMemberNameAction", L"Copy Name", kCtrl + 'N', TPicture::None, OnMembers, CopyNames<false>},
    {L"CopyFullMemberNameAction", L"Copy Full Name", kCtrl + kAlt + 'N', TPicture::None, OnMembers, CopyNames<true>},
    {L"SelectAllAction", L"Select All", kCtrl + 'A', TPicture::None, HasRows, [](TExplorer form, TAt) { form.SelectAllMembers(); }},
    {L"SelectCodeAction", L"Select Code", kCtrl + kAlt + kEnter, TPicture::None, OnMember, SelectCode},

    {L"RearrangeAction", L"Rearrange Members...", 0, TPicture::Rearrange, Arrangeable, Rearrange},
    {L"ImplementationLikeInterfaceAction", L"Order implementations like interface", 0, TPicture::None, InPascalClass, OrderImplementations, InPascal},
    {L"RearrangeModeAction", L"Rearrange Mode", kCtrl + kAlt + 'R', TPicture::None, Always, ToggleMode<rmDeclarations>, Always, nullptr,
     L"@Rearrange Mode|Members stand as in the source; drag them to other places, or move them by key."},
    {L"RearrangeImplModeAction", L"Rearrange Implementation Mode", kCtrl + kAlt + 'I', TPicture::None, InPascal, ToggleMode<rmImplementations>, InPascal},
    {L"MoveUpAction", L"Move Entity Up", kCtrl + kShift + kAlt + kUp, TPicture::MoveUp, CanMove, MoveMember<MoveItemUp>, Rearranging},
    {L"MoveDownAction", L"Move Entity Down", kCtrl + kShift + kAlt + kDown, TPicture::MoveDown, CanMove, MoveMember<MoveItemDown>, Rearranging},

    {L"ExtractClassAction", L"Extract Class...", 0, TPicture::None, OnMembersOfClass, ExtractType<clClass>},
    {L"ExtractInterfaceAction", L"Extract Interface...", 0, TPicture::None, OnMembersOfClass, ExtractType<clInterface>},
    {L"ExtractRecordAction", L"Extract Record", 0, TPicture::None, OnMembersOfClass, ExtractType<clRecord>, Always, L"Extract Struct"},
    {L"FactoryMethodAction", L"Add Factory Method", 0, TPicture::None, OnPlainClass,
     [](TExplorer, TAt at) { Refactoring().AddFactoryMethod(at.Class()); }},
    {L"ParamObjectAction", L"Introduce Parameter Object...", 0, TPicture::None, OnRoutine,
     [](TExplorer, TAt at) { Refactoring().IntroduceParameterObject(at.Routine()); }, InPascal},
    {L"MethodObjectAction", L"Replace Method with Method Object", 0, TPicture::None, OnMethodWithBody,
     [](TExplorer, TAt at) { Refactoring().ReplaceMethodWithMethodObject(static_cast<TMethodItem&>(*at.Member)); }},
    {L"RenameParamAction", L"Parameter Wizard...", 0, TPicture::ParameterWizard, OnRoutine,
     [](TExplorer, TAt at) { Refactoring().RenameParameter(at.Routine()); }},
    {L"AttributeWizardAction", L"Insert Attributes...", 0, TPicture::Attributes, OnMembers, InsertMemberAttributes},
    {L"ChangeModifiersAction", L"Change Modifiers...", 0, TPicture::None, OnMembers,
     [](TExplorer, TAt at) { FrontModule().GetCSharpEditor().ChangeModifiers(at.OneType().Members); }, InCSharp},
    {L"CommentMembersAction", L"Comment Member(s)", 0, TPicture::Comment, OnMembers, [](TExplorer, TAt at) { Editor().CommentMembers(at.Members); }},
    {L"NormalizeLocalsAction", L"Normalize local vars", 0, TPicture::NormalizeLocals, OnPascalMembers, NormalizeLocals, InPascal},
    {L"NormalizeUsesClauseAction", L"Format Uses Clause", kCtrl + kAlt + 'U', TPicture::FormatUses, OnUses, FormatUses, InPascal},

    {L"GotoAncestorAction", L"Goto Ancestor", kBack, TPicture::None, Inheritable, GotoAncestor},
    {L"GotoInheritedMethodAction", L"Go to inherited method", kAlt + kBack, TPicture::None, OnInheritedMethod,
     [](TExplorer form, TAt at) {
         NavigationHistory().AddCodeItem(at.Member);
         NavigationHistory().NavigateTo(LocateInheritedMethod(static_cast<TMethodItem&>(*at.Member)));
         form.LocateEditorPos(TLWExplorerForm::TLocate::Auto);
     }},
    {L"GotoReadMemberAction", L"Goto Read member", kCtrl + kShift + 'R', TPicture::None, HasAccessor<false>, GoToAccessor<false>, InPascal},
    {L"GotoWriteMemberAction", L"Goto Write member", kCtrl + kShift + 'W', TPicture::None, HasAccessor<true>, GoToAccessor<true>, InPascal},
    {L"ExploreContainerAction", L"Explore", 0, TPicture::None, OnContainer, [](TExplorer form, TAt at) { form.Explore(*at.Member); }, OnContainer},
    {L"CopyMembersToAction", L"Copy To...", 0, TPicture::None, OnMembers, SendMembers<TMemberTransfer::Copy>},
    {L"MoveMembersToAction", L"Move To...", 0, TPicture::None, OnMembers, SendMembers<TMemberTransfer::Move>},
    {L"ClassHistoryAction", L"Class History", 0, TPicture::HistoryBack, Always, nullptr},
    {L"AddToHistoryAction", L"Add to History", kCtrl + 'H', TPicture::AddToHistory, OnMembers,
     [](TExplorer, TAt at) { NavigationHistory().AddCaptured(at.Member); }},
    {L"ToggleFavoriteAction", L"Toggle Favorite", kCtrl + kShift + kAlt + 'F', TPicture::ToggleFavorite, OnMembers,
     [](TExplorer, TAt at) { ToggleFavorites(Editor(), at.Members); }},
    {L"EraseModuleFavoritesAction", L"Clear current module favorites", 0, TPicture::None, Always,
     [](TExplorer, TAt) { EraseModuleFavorites(); }},
    {L"EraseAllFavoritesAction", L"Clear all favorites", 0, TPicture::None, Always,
     [](TExplorer, TAt) { EraseAllFavorites(); }},
};
// clang-format on

std::span<const TExplorerCommand> MemberCommands() { return OfMembers; }
