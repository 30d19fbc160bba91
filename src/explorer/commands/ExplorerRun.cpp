#include "engine/editor/TemplateCommands.h"
#include "explorer/ExplorerForm.h"

// Commands on what is selected in the explorer

TExplorerSelection TLWExplorerForm::Selection() const {
    TExplorerSelection at;
    at.Language = FrontModule().GetLanguage().Kind;
    at.HasModule = FrontModule().GetModuleItem().ModuleType != mtNone;
    at.CanUndo = FrontModule().Synchronizer().CanUndo();
    at.Mode = Mode;
    at.Node = Chosen();
    if (at.Node) at.NodeText = Contents.Selected->Text;
    at.Item = ChosenItem();

    at.Members = Members.SelectedItems();
    at.Messages = Members.SelectedMessages();
    at.HasRows = Members.RowCount() > 0;
    auto* focused = Members.Focused();
    const bool meant = at.Members.empty() || Contains(at.Members, focused);
    at.Member = meant ? focused : at.Members.front();
    return at;
}

void TLWExplorerForm::Update() {
    const auto at = Selection();
    Actions.Update(at);
    auto* type = dynamic_cast<TClassItem*>(at.Item);
    Filters.Update(at.IsModuleSearch() || at.Classifier().Visibilities,
                   type ? FrontModule().Designer().DesignClassKind(type->Name) : dkNone);
}

// A parse replaces what is selected, so it comes first.
void TLWExplorerForm::Run(const TExplorerCommand& command) {
    EnsureCurrent();
    const auto at = Selection();
    if (!command.Run || !command.Shown(at) || !command.Enabled(at)) return;
    if (command.Counted) CountUse(command.Name);
    command.Run(*this, at);
}

void TLWExplorerForm::ChangeVisibility(TVisibility visibility) {
    EnsureCurrent();
    auto group = Selection().OneType();
    if (!group.Container || !ContainerKinds.Has(group.Container->Kind)) return;
    CountUse(L"Change Visibility");
    FrontModule().GetModuleEditor().ChangeMemberVisibility(group.Container, group.Members, visibility);
}

void TLWExplorerForm::ConvertMembers(TCodeItemKind target) {
    EnsureCurrent();
    const auto at = Selection();
    auto* type = at.Class();
    if (!type || !at.Member) return;
    CountUse(L"Convert Member");
    auto& editor = FrontModule().GetRefactoringEditor();
    if (FrontModule().GetModuleEditor().GetConversionKinds().SeveralAtOnce)
        editor.ConvertMembers(*type, at.Members, target);
    else
        editor.ConvertMember(*type, *at.Member, target);
}

void TLWExplorerForm::BreakupProperty() {
    EnsureCurrent();
    auto* property = dynamic_cast<TPropertyItem*>(Selection().Member);
    if (property) FrontModule().GetModuleEditor().BreakupProperty(*property);
}

void ChooseAttributes(const TItemList& items) {
    if (items.empty()) return;
    auto& editor = FrontModule().GetModuleEditor();
    TEditBracket edit(editor);
    TTemplateRequest request{tsAttributes, FrontModule().GetLanguage().Kind, {}, {}};
    auto* type = ClassKinds.Has(items.front()->Kind) ? items.front() : items.front()->GetOwnerClass();
    if (type) request.Macros.Add(L"classname", type->Name);
    TSurroundTemplateData data;
    if (Templates().SelectTemplate(request, data)) InsertAttributeLines(editor, items, data.Prefix);
}

void TLWExplorerForm::CopyMessages(bool selectedOnly) const {
    TLines lines;
    for (auto& message : selectedOnly ? Members.SelectedMessages() : Members.AllMessages())
        lines.push_back(L"[" + std::wstring(MessageKindToText(message.Kind)) + L"]: " + message.Text);
    Clipboard().SetText(JoinLines(lines));
}

void TLWExplorerForm::SetRearrangeMode(TRearrangeMode mode) {
    if (mode == Mode) return;
    Mode = mode;
    if (Mode != rmOff) Search.Text = L"";   // nothing would stand beside what a member is moved past
    FillMembers();
}

TCodeItem* TLWExplorerForm::ActiveEntity() const {
    if (Focused != &Contents) return Members.Focused();
    auto* item = ChosenItem();
    return item && ContainerKinds.Has(item->Kind) ? item : &FrontModule().GetModuleItem();
}

std::wstring TLWExplorerForm::ActiveName() const {
    auto* entity = Focused == &Contents ? ChosenItem() : Members.Focused();
    return entity ? entity->Name : std::wstring();
}
