#include "dialogs/members/MethodBodyGroup.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"

std::wstring MethodTitle(const TMethodInfoItem& item) {
    static constexpr const wchar_t* titles[] = {L"Add %s method", L"Edit %s method", L"Extract %s method"};
    return Format(titles[item.DialogMode], item.GetOwnerItemName());
}

static TLines InsertionModes(const TMethodInfoItem& item) {
    TLines modes{L"Inserted sorted", L"Append"};
    if (!item.CurrentMethod) return modes;
    const auto kind = item.IsCSharp() ? KindCaption(item.CurrentMethod->Kind, lanCSharp) : L"method";
    for (auto* place : {L"After", L"Before"})
        modes.push_back(Format(L"%s %s: %s", std::wstring(place), kind, item.CurrentMethod->Name));
    return modes;
}

TMethodBodyGroup::TMethodBodyGroup(TForm& form, const TMethodInfoItem& item, TLines extractModes)
    : TGroupBox(form, L"&Implementation", true),
      ImplementationCombo(*this, L"Add code", item.GetLanguageKind(), MethodSnippets),
      ExtractMethodCombo(*this, {}, std::move(extractModes), item.ExtractMode), Mode(item.DialogMode),
      IsCSharp(item.IsCSharp()), HasBody(item.ImplRef), NeededBody(item.RequiresBody()) {
    Name = L"Implementation";
    ImplementationCombo.SelectSnippet(item.ImplementationSnippet);
    AddTodoItemBox.Checked = item.AddToDoItem;
    InsertionModeCombo.Items = InsertionModes(item);
    InsertionModeCombo.ItemIndex = item.InsertionMode < InsertionModeCombo.Items->size() ? item.InsertionMode : 0;

    const bool extracts = Mode == mdExtract;
    ImplementationCombo.Visible = AddTodoItemBox.Visible = !extracts;
    ExtractMethodLbl.Visible = ExtractMethodCombo.Visible = extracts;
    Layout = Column(Row(ImplementationCombo, AddTodoItemBox), Row(ExtractMethodLbl, ExtractMethodCombo),
                    InsertionModeCombo);
}

void TMethodBodyGroup::Update() {
    // One that is no longer abstract, for example, gets its first body.
    const bool isFirst = NeedsBody && !NeededBody && !HasBody && Mode != mdExtract && !IsCSharp;
    if (isFirst && ImplementationCombo.GetSnippetName().empty())
        ImplementationCombo.SelectSnippet(L"Default method body");
    NeededBody = NeedsBody;
    ImplementationCombo.Enabled = AddTodoItemBox.Enabled = NeedsBody && Mode != mdExtract;
    InsertionModeCombo.Enabled = (NeedsBody || IsCSharp) && Mode != mdEdit;   // there declarations have a place, too
    TGroupBox::Update();
}

void TMethodBodyGroup::StoreToItem(TMethodInfoItem& item) const {
    item.ImplementationSnippet = ImplementationCombo.Enabled ? ImplementationCombo.GetSnippetName() : std::wstring();
    item.AddToDoItem = AddTodoItemBox.Checked && AddTodoItemBox.Enabled;
    item.ExtractMode = TExtractMethodMode(*ExtractMethodCombo.ItemIndex);
    item.InsertionMode = TInsertionMode(*InsertionModeCombo.ItemIndex);
}
