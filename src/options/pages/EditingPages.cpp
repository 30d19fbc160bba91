#include "engine/EditorOptions.h"
#include "options/KnownModulesForm.h"
#include "options/pages/Pages.h"
#include "refactoring/templates/TypeNames.h"
#include "refactoring/templates/TypePresetsForm.h"
#include "wizards/blocks/FinallyCode.h"

using namespace option_rows;

static constexpr TChoice RenameScopes[] = {
    {L"rsMethod", L"Method / Member"}, {L"rsClass", L"Class"}, {L"rsModule", L"Module"}};
static constexpr TChoice WizardStyles[] = {{L"idsShowAlways", L"Always"},
                                           {L"idsShowNonTrivials", L"When modifying existing members"},
                                           {L"idsShowNever", L"Never"}};
static constexpr TChoice Insertions[] = {{L"True", L"&Insert new members sorted"}, {L"False", L"&Append new members"}};
static constexpr TChoice PascalExtractions[] = {{L"exmLeave", L"Leave"},
                                                {L"exmComment", L"Comment with (* *)"},
                                                {L"exmTODOComment", L"Comment with (*TODO: *)"},
                                                {L"exmRemove", L"Remove"}};
static constexpr TChoice CSharpExtractions[] = {{L"exmLeave", L"Leave"},
                                                {L"exmComment", L"Comment with /* */"},
                                                {L"exmTODOComment", L"Comment with /*TODO: */"},
                                                {L"exmRemove", L"Remove"}};
static constexpr TChoice AccessorDeletions[] = {
    {L"dmAsk", L"Ask me"}, {L"dmLeave", L"Leave (do not Delete)"}, {L"dmDelete", L"Delete"}};

static constexpr const wchar_t ExtractCaption[] =
    L"&How should Extract Method treat extracted code in original method.";
static constexpr const wchar_t ExtractHint[] =
    L"What is left of the selected code where the call of the new method stands now.";

template <TSourceLanguageKind Language> static void EditTypes() {
    auto names = TypePresets().GetPresets(Language);
    if (EditTypePresets(names, Language)) TypePresets().SetPresets(Language, names);
}

static constexpr TOptionRow LayoutRows[] = {
    {Group, L"Code lay out"},
    {Check, L"Use IDE settings", L"AutoIDESync", {}, L"New code is indented as the editor of Visual Studio does it."},
    {Number, L"&Block Indention", L"BlockIndention", {1, 12}, L"How many columns the code in a block is indented."},
    {Check,
     L"Use Tabs",
     L"UseTabs",
     {},
     L"New code is indented by tabs, not by spaces, unless the file has its own way."},
    {Number,
     L"Wrap &margin",
     L"WrapMargin",
     {40, 1024},
     L"Declarations that are longer than this go on in the next line."},
    {Number,
     L"&Wrap indention",
     L"WrapIndention",
     {0, 20},
     L"How many columns the following lines of such a declaration are indented."},
};
static constexpr TOptionRow CSharpLayoutRows[] = {
    {Note, L"Formatting"},
    {Uncheck,
     L"&Start blocks on new line",
     L"CompactBlocks",
     {},
     L"The opening brace stands below the heading, not behind it."},
    {Check,
     L"&Compact property accessor methods",
     L"CompactProperties",
     {},
     L"An accessor with one statement takes one line."},
    {Check,
     L"&Empty line before property setters",
     L"EmptyLineBeforeSetter",
     {},
     L"There is an empty line between the two accessors of a property."},
};
static constexpr TOptionRow CommentRows[] = {
    {Group, L"Insert text when commenting"},
    {TextBelow,
     L"Text to insert when commenting selection",
     L"CommentText",
     {},
     L"Stands above lines that you comment out."},
    {TextBelow,
     L"Text to insert when commenting entity",
     L"CommentEntityText",
     {},
     L"Stands above a member that you comment out. <!Location!> becomes its name."},
    {Check,
     L"Add &TODO item to new methods",
     L"AddToDoItem",
     {},
     L"New methods remind you that their code is to be written."},
    {Text, L"", L"ToDoText", {}, L"Stands in new methods. <!Location!> becomes the name of the method."},
    {NextColumn},
    {Group, L"Options"},
    {Radio, L"", L"InsertMembersSorted", Insertions, L"Where a new member goes among those that its type has."},
};
static constexpr TOptionRow PascalRows[] = {
    {Check,
     L"&Delete associated property access members when a property is deleted.",
     L"DeleteAccessMembers",
     {},
     L"The methods and the field behind the property go with it."},
    {ListBelow, L"What should be done with &property access methods that are no longer needed.", L"AccessMethodDelMode",
     AccessorDeletions, L"When you edit a property so that it is read or written in another way."},
    {ListBelow, ExtractCaption, L"ExtractMethodMode", PascalExtractions, ExtractHint},
    {Check,
     L"Auto Complete &Used Units",
     L"AutoCompleteUsedUnits",
     {},
     L"The units of the types in new declarations are added to the uses clause."},
    {Check,
     L"Insert \"type\" keyword when pasting class",
     L"PasteClassInsertsType",
     {},
     L"The word stands above pasted types also where other types precede them."},
};
static constexpr TOptionRow CSharpRows[] = {
    {Check,
     L"&Delete associated property state field when a property is deleted.",
     L"DeleteAccessMembers",
     {},
     L"The field behind the property goes with it."},
    {ListBelow, ExtractCaption, L"ExtractMethodMode", CSharpExtractions, ExtractHint},
};
static constexpr TOptionRow CommonRows[] = {
    {List, L"Default &Scope of \"Rename in Scope\"", L"DefaultRenameScope", RenameScopes,
     L"Where the command replaces a name, unless you choose another scope in its dialog."},
    {List, L"&Show Interface Wizard dialog", L"InterfaceWizardStyle", WizardStyles,
     L"When you are asked how the members of an interface are implemented."},
    {Check,
     L"Select + Cut/Copy/Paste uses &Language token",
     L"SelectLanguageToken",
     {},
     L"Without a selection these commands take the word at the cursor with all signs that belong to it."},
    {Button<EditTryFinallyPairs>,
     L"Configure try..&finally wizard...",
     L"",
     {},
     L"What stands in a \"finally\" part to end what a statement has begun."},
};
static constexpr const wchar_t TypesCaption[] = L"Edit predefined Types...";
static constexpr const wchar_t TypesHint[] = L"The types that dialogs offer first.";
static constexpr TOptionRow PascalButtons[] = {
    {Button<EditTypes<lanPascal>>, TypesCaption, L"", {}, TypesHint},
    {Button<ShowKnownModulesDialog>,
     L"Edit modules...",
     L"",
     {},
     L"Which known modules are searched for the units of types."},
};
static constexpr TOptionRow CSharpButtons[] = {
    {Button<EditTypes<lanCSharp>>, TypesCaption, L"", {}, TypesHint},
};

namespace {
class TLWQEditingOptionsForm : public TOptionsForm {
public:
    TLWQEditingOptionsForm(TPageControl& owner, TAbout about, TSourceLanguageKind language)
        : TOptionsForm(owner, about, LayoutRows), Language(language) {
        if (language == lanCSharp) AddRows(CSharpLayoutRows);
        AddRows(CommentRows);
        if (language == lanPascal)
            AddRows(PascalRows);
        else
            AddRows(CSharpRows);
        AddRows(CommonRows);
        if (language == lanPascal)
            AddRows(PascalButtons);
        else
            AddRows(CSharpButtons);
    }

    void Update() override {
        const bool hostCanDecide = TModuleEditorOptions::ForLanguage(Language).CanAutoIDESync;
        Enable(L"AutoIDESync", hostCanDecide);
        if (!hostCanDecide) Of<TCheckBox>(L"AutoIDESync").Checked = false;
        const bool hostDecides = IsChecked(L"AutoIDESync");
        Enable(L"BlockIndention", !hostDecides);
        Enable(L"UseTabs", !hostDecides);
        Enable(L"ToDoText", IsChecked(L"AddToDoItem"));
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&TModuleEditorOptions::ForLanguage(Language)}; }

private:
    const TSourceLanguageKind Language;
};

class TLWQPascalEditingOptionsForm : public TLWQEditingOptionsForm {
public:
    explicit TLWQPascalEditingOptionsForm(TPageControl& owner)
        : TLWQEditingOptionsForm(owner, {L"Editing", L"PascalEditing", L"Pascal"}, lanPascal) {}
};

class TLWQCSharpEditingOptionsForm : public TLWQEditingOptionsForm {
public:
    explicit TLWQCSharpEditingOptionsForm(TPageControl& owner)
        : TLWQEditingOptionsForm(owner, {L"Editing", L"C#Editing", L"C#"}, lanCSharp) {}
};
}

void AddEditingPages(TOptionPages& pages) {
    pages.Add<TLWQPascalEditingOptionsForm>();
    pages.Add<TLWQCSharpEditingOptionsForm>();
}
