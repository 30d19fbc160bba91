#include "engine/editor/TemplateCommands.h"
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/ExplorerForm.h"
#include "explorer/hints/MetricsHandler.h"
#include "explorer/hints/SortingHints.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "session/FrontEditors.h"
#include "wizards/strings/ResStrOptions.h"
#include <set>

// What can be done about hints. Each command belongs to the hints of one category.

using namespace explorer_rules;
using namespace front_editors;
using TExplorer = TLWExplorerForm&;

static constexpr wchar_t ResourceStringWizard[] = L"TCurTokenResStrWizard";
static constexpr wchar_t ConstWizard[] = L"TConvertConstWizard";

// Rules

template <const wchar_t* Category> static bool In(TAt at) { return SameText(at.MessageCategory(), Category); }
template <TLWQMetric Metric> static bool Shows(TAt at) { return SameText(at.MessageCategory(), CategoryOf(Metric)); }
template <TLWQMetric Metric> static bool InPascals(TAt at) { return Shows<Metric>(at) && InPascal(at); }
static bool OnHints(TAt at) { return !at.Messages.empty(); }
static bool OnOneHint(TAt at) { return at.Messages.size() == 1; }
static bool OffersResourceString(TAt at) {
    return InPascals<mtHardCodedStrings>(at) && FindWizardClass(ResourceStringWizard);
}
static bool OffersConst(TAt at) {
    return (Shows<mtHardCodedStrings>(at) || Shows<mtMagicNumbers>(at)) && FindWizardClass(ConstWizard);
}

// What the hints are about

static TItemList ItemsAt(const std::vector<TMessageDetails>& hints, TCodeItems kinds) {
    TItemList items;
    for (auto& hint : hints) {
        auto* item = FindChildItemAt(FrontModule().GetModuleItem(), hint.Line - 1, std::max(0, hint.Column - 1));
        if (item && kinds.Has(item->Kind) && !Contains(items, item)) items.push_back(item);
    }
    return items;
}

static void SortTypesAt(const std::vector<TMessageDetails>& hints) {
    const auto types = ItemsAt(hints, ClassKinds);
    if (!types.empty()) Editor().SortClasses(types);
}
static void SortSelected(TExplorer, TAt at) { SortTypesAt(at.Messages); }
static void SortUnsorted(TExplorer, TAt at) { SortTypesAt(static_cast<TMessagesItem*>(at.Node->Item)->Messages); }

static void CheckSorting(TExplorer, TAt) {
    TMessagesItem hints;
    AddSortingHints(hints, FrontModule().GetModuleItem(), FrontModule().Designer(), TSortingCheck::All);
    Prompts().ShowMessage(hints.Messages.empty() ? L"All checked classes in module are according to sorting scheme"
                                                 : TrimRight(hints.GetMessagesText()));
}

static void Unwrap(TExplorer, TAt at) {
    TItemList items;
    for (auto& hint : at.Messages)
        if (auto* item = FindChildItemAtLine(FrontModule().GetModuleItem(), hint.Line - 1)) items.push_back(item);
    if (!items.empty()) Editor().UnwrapDeclarations(items);
}

static void RemoveSections(TExplorer, TAt at) {
    const auto sections = ItemsAt(at.Messages, {ckCodeSection, ckVisibility});
    auto* editor = dynamic_cast<TOrvelEditor*>(&Editor());
    if (editor && !sections.empty()) editor->DeleteVoidSections(sections);
}

// Wizards take what is at the caret.
template <const wchar_t* Wizard> static void RunAtHint(TExplorer, TAt at) {
    auto& hint = at.Messages.front();
    FrontModule().EditorInterface().SetCursorPos({hint.Line - 1, hint.Column});
    RunWizard(Editor(), Wizard);
}

static void MarkUnlocalized(TExplorer, TAt at) {
    std::set<int> lines;   // a line may hold several strings
    for (auto& hint : at.Messages)
        lines.insert(hint.Line - 1);
    const std::wstring comment = ResStrOptions().UnlocalizedComment;
    TEditBracket edit(Editor());
    for (const int line : lines)
        Editor().ReplaceLine(line, TrimRight(Editor().GetSourceLine(line)) + comment);
}

static std::wstring WithRegularLineBreaks(std::wstring_view text) {
    std::wstring regular;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] != L'\r' && text[i] != L'\n') {
            regular += text[i];
            continue;
        }
        regular += L"\r\n";
        if (text.substr(i).starts_with(L"\r\n")) i++;
    }
    return regular;
}

static void RepairLineBreaks(TExplorer, TAt) {
    auto& buffer = FrontModule().EditorInterface();
    const auto text = buffer.GetModuleCode(), repaired = WithRegularLineBreaks(text);
    if (repaired == text) return;
    const auto caret = buffer.GetCursorPos();
    {
        TEditBracket edit(Editor());
        Editor().Synchronizer().ReplaceCode(repaired);
    }
    if (caret) buffer.SetCursorPos(*caret);
}

// A row stays in one piece; the formatter would give each column a line.
// clang-format off
static constexpr TExplorerCommand TypeCommands[] = {
    {L"CheckSortingAction", L"Check Sorted status for all classes", 0, TPicture::None, [](TAt at) { return at.Node && at.HasModule; }, CheckSorting},
    {L"SortUnsortedClassesAction", L"Default Sort unsorted classes", 0, TPicture::Sort, In<UnsortedClasses>, SortUnsorted, In<UnsortedClasses>},
};
static constexpr TExplorerCommand MessageCommands[] = {
    {L"SortingHintsAction", L"Default Sort Selected Classes", 0, TPicture::Sort, OnHints, SortSelected, In<UnsortedClasses>},
    {L"UnwrapDeclarationAction", L"Unwrap Declaration", 0, TPicture::None, OnHints, Unwrap, InPascals<mtWrappedDeclaration>},
    {L"ClassInterfaceHintsAction", L"Remove selected sections", 0, TPicture::None, OnHints, RemoveSections, InPascals<mtClassInterface>},
    {L"ResourceStringAction", L"String to resourcestring", 0, TPicture::None, OnOneHint, RunAtHint<ResourceStringWizard>, OffersResourceString},
    {L"StringToConstAction", L"Convert to const", 0, TPicture::None, OnOneHint, RunAtHint<ConstWizard>, OffersConst},
    {L"MarkUnlocalizedAction", L"Mark as Unlocalized", 0, TPicture::None, OnHints, MarkUnlocalized, InPascals<mtHardCodedStrings>},
    {L"RepairLineBreaksAction", L"Repair Line breaks", 0, TPicture::None, Always, RepairLineBreaks, In<IrregularLineBreaks>, nullptr,
     L"@Repair Line breaks|Ends every line with CR LF."},
};
// clang-format on

std::span<const TExplorerCommand> HintCommands(TExplorerPart part) {
    if (part == epContents) return TypeCommands;
    return MessageCommands;
}
