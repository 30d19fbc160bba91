#include "shared/settings/CommandTexts.h"

static const TCommandText Commands[] = {
    {ctFormatUsesAlternate, L"Format Uses - Alternate",
     L"@Format Uses Alternate |Formats selected Uses Clause in the mode opposite\\N\\L"
     L"to one defined on Properties | Pascal | Sorting."},
    {ctOrderImplementations, L"Order implementations like interface",
     L"@Order implementation like interface|Rearranges the class method implementations\\N\\L"
     L"to match the class interface order."},
    {1, L"Locate Editor Position",
     L"@Locate Editor Position|Locates the entity at editor cursor position.\\N\\L"
     L"Unlike \"auto locate entity\" this command\\N\\L"
     L"adjusts filters to ensure the entity is visible."},
    {9, L"Add Property",
     L"@Add property|Add a property, access methods and\\N\\L"
     L"an additional state field.\\N\\L\\N\\L"
     L"Defaults for accessors may be defined \\N\\L"
     L"on [Language] | New Entities."},
    {10, L"Add Indexer",
     L"@Add Indexer|Add a fully implemented indexer/array property.\\N\\L"
     L"Indexer implementations are based on indexer code \\N\\L"
     L"templates and extendable and customizable.\\N\\L\\N\\L"
     L"Additional methods and properties may be included \\N\\L"
     L"in an indexer template. Code may be added to \\N\\L"
     L"constructor and or destructor.\\N\\L\\N\\L"
     L"A template is a source file in the folder \"Indexers\" of the \\N\\L"
     L"shared folder. Its first comments say what is written:\\N\\L"
     L"//LW#:getter=Result := FItems[Index];\\N\\L"
     L"In the same way setter, ctor, dtor and description."},
    {11, L"Add Event",
     L"@Add Event|Adds an event and optionally an Event \\N\\L"
     L"Dispatch method. Event dispatch methods\\N\\L"
     L"are commonly used to fire events."},
    {12, L"Add Operators",
     L"@Add operators|Add multiple operators using the\\N\\L"
     L"Operator wizard."},
    {14, L"Add Delegate", L"@Add Delegate|Add a delegate (event type) to the module"},
    {15, L"Delegate from Method",
     L"@Add Delegate from Method|Create a delegate (event type) in the current module\\N\\L"
     L"based on the selected method's signature: return type\\N\\L"
     L"parameter list and name."},
    {32, L"Paste Prototype",
     L"@Paste Prototype|Paste Prototype gives you additional options\\N\\L"
     L"when pasting members: redefine visibility, clear \\N\\L"
     L"method implementation, insert inherited calls\\N\\L"
     L"or make properties override."},
    {36, L"Parameter Wizard...",
     L"@Parameter Wizard...|The Parameter wizard allows structured editing\\N\\L"
     L"of parameter lists. It supports rearranging, renaming\\N\\L"
     L"and multiple selection Copy/Paste of parameters.\\N\\L"
     L"Lookup lists remember previously created parameters."},
    {39, L"String to resourcestring",
     L"@String to resourcestring|Convert String to resourcestring\\N\\L\\N\\L"
     L"In Properties | String conversion you may define string conversion options."},
    {40, L"Module String Wizard...",
     L"@Module String conversion Wizard...|Scans the entire module for hard coded strings. \\N\\L"
     L"Strings are converted to resourcestring, const or\\N\\L"
     L"marked as not-localized.\\N\\L\\N\\L"
     L"In Properties | String scanner you may define a string \\N\\L"
     L"scan filter to skip certain strings."},
    {41, L"Multi File String Wizard...",
     L"@Multi File String Wizard|Scans entire directories or file lists \\N\\L"
     L"for hard coded strings. The Module\\N\\L"
     L"String Conversion Wizard is used to\\N\\L"
     L"actually convert strings."},
    {42, L"Unit Dependencies...",
     L"@Analyze Unit Dependencies...|The Module Dependency Analyzer is used to \\N\\L"
     L"analyze uses and used relations between units."},
    {43, L"Linked Module Analyzer...",
     L"@Linked Module Analyzer...|Shows which modules and resources are linked\\N\\L"
     L"into a project based on .map files\\N\\L"
     L"Allows reporting resourcenames (form names), full \\N\\L"
     L"file paths etc.\\N\\L\\N\\L"
     L"Additionally the resources linked into an executable or\\N\\L"
     L"dll are displayed. \\N\\L\\N\\L"
     L"Requires a project compiled with .map file."},
    {45, L"Convert to const",
     L"@Convert to const|Convert string or number to const.\\N\\L\\N\\L"
     L"In Properties | String conversion you may define conversion options."},
    {49, L"Apply Class Template",
     L"@Apply Class Template| Inserts template members in the selected class.\\N\\L"
     L"To create new templates, select members in members view and\\N\\L"
     L"use the Members view popup Create Class Template... command.\\N\\L\\N\\L"
     L"Macros can be used to customize Templates. A line\\N\\L"
     L"//DEFINEMACRO:Name=Name of the field\\N\\L"
     L"in the template asks for a value, which replaces <!Name!>."},
    {53, L"Move Entity Up",
     L"@Move Entity Up|Moves the selected member in source.\\N\\L"
     L"Comments and attributes are moved with the entity."},
    {54, L"Move Entity Down",
     L"@Move Entity Down|Moves the selected member in source.\\N\\L"
     L"Comments and attributes are moved with the entity."},
    {59, L"Search Identifier", L"@Search identifier|Search identifier with the Source Indexer"},
    {60, L"Search in File",
     L"@Search in File|Creates a new tab in the Source Indexer window showing \\N\\L"
     L"all occurrences of the identifier in the current file only."},
    {61, L"Event handler view",
     L"@Event handler view|Show Event handler analysis view, displaying eventhandlers\\N\\L"
     L"and the components and events they are connected to.\\N\\L"
     L"Create text based reports."},
    {62, L"History",
     L"@History|The Navigation History helps you retracing your steps \\N\\L"
     L"when navigating through source. Methods are added \\N\\L"
     L"on a sampling base, but you can also manually add \\N\\L"
     L"members to the history."},
    {63, L"Add to History",
     L"@Add to History|Manually add the selected entity to the global \\N\\L"
     L"navigation history. By default, only methods are \\N\\L"
     L"added automatically on a sampling base."},
    {65, L"Toggle Favorite",
     L"@Toggle Favorite|A member marked as Favorite is displayed\\N\\L"
     L"with a special icon and color optionally \\N\\L"
     L"displayed first in the members list. This \\N\\L"
     L"helps quickly locating often visited members.\\N\\L\\N\\L"
     L"Favorite state is persistent between sessions."},
    {66, L"Undo last operation",
     L"@Undo last LWQ operation|Restores source, IDE editor position and selection.\\N\\L\\N\\L"
     L"Available only immediately after LWQ operation.\\N\\L"
     L"Manually modifying the source or switching to \\N\\L"
     L"a different module disables this command."},
    {67, L"Back to Editing Position",
     L"@Back to Editing Position|Locates the module and source position\\N\\L"
     L"that was last changed. Used to return to a method\\N\\L"
     L"you were editing after tracing into other files."},
    {71, L"Default sort class",
     L"@Default sort class|Sort the selected class or module according \\N\\L"
     L"to the default sorting scheme as defined in \\N\\L"
     L"[Language] | Sorting."},
    {72, L"Rearrange Members...",
     L"@Rearrange Members|Custom Sort and Rearrange members.\\N\\L"
     L"Multiple predefined sorting schemes are available."},
    {74, L"Creational Wizard...",
     L"@Run Creational Wizard...|The creational wizard is used to create a constructor\\N\\L"
     L"and / or destructor and initialize fields or properties.\\N\\L\\N\\L"
     L"Owned fields / properties are created and destroyed\\N\\L"
     L"with customizable templates.\\N\\L\\N\\L"
     L"Reference type fields or properties can be initialized\\N\\L"
     L"by adding constructor parameters."},
    {75, L"Insert Attributes...",
     L"@Insert Attributes...|Insert .NET attributes for the selected entity.\\N\\L"
     L"Attributes can be picked from and added to favorites."},
    {76, L"Comment Member(s)",
     L"@Comment Member(s)|Comments the selected members with a \\N\\L"
     L"//-style comment. \\N\\L\\N\\L"
     L"Optionally a marker comment is inserted before the\\N\\L"
     L"entity declaration (and implementation). \\N\\L"
     L"Check Properties | [Language] | Editing\\N\\L\\N\\L"
     L"Note: Source Atlas does not recognize members\\N\\L"
     L"after commenting."},
    {103, L"Normalize local vars",
     L"@Normalize local vars|Normalizes and/or Sorts local vars in the selected method(s)\\N\\L"
     L"as defined on Properties | Pascal | Sorting.\\N\\L"
     L"Vars can be sorted on name or sorted on type name.\\N\\L"
     L"Normalization splits combined var declarations like so:\\N\\L"
     L"var\\N\\L"
     L"  I, J: Integer;\\N\\L"
     L"var\\N\\L"
     L"  I: Integer;\\N\\L"
     L"  J: Integer;\\N\\N"
     L"Optionally normalization does the reverse and combines\\N"
     L"split vars into a single declaration"},
    {104, L"Normalize local vars in module",
     L"@Normalize local vars in module|Normalizes and/or Sorts local vars in all procedures and methods in the "
     L"module\\N\\L"
     L"as defined on Properties | Pascal | Sorting.\\N\\L"
     L"Vars can be sorted on name or sorted on type name.\\N\\L"
     L"Normalization splits combined var declarations like so:\\N\\L"
     L"var\\N\\L"
     L"  I, J: Integer;\\N\\L"
     L"var\\N\\L"
     L"  I: Integer;\\N\\L"
     L"  J: Integer;\\N\\N"
     L"Optionally normalization does the reverse and combines\\N"
     L"split vars into a single declaration"},
    {107, L"Format Uses Clause",
     L"@Format Uses Clause|Formats selected Uses Clause(s)\\N\\L"
     L"as defined on Properties | Pascal | Sorting."},
    {109, L"Show Related Classes",
     L"@Show Related Classes|Shows classes related to the selected class in a popup window.\\N\\L"
     L"Related classes include: ancestor, supported interfaces, descendants,\\N\\L"
     L"siblings (classes descending from the same ancestor) and \\N\\L"
     L"classes realizing (implementing) an interface. \\N\\L\\N\\L"
     L"Used to navigate (across modules) between \\N\\L"
     L"o  a class and its descendants, \\N\\L"
     L"o  a class and other classes derived from the same ancestor, \\N\\L"
     L"o  an interface and classes implementing the interface."},
    {111, L"Convert with statement",
     L"@with statement|Convert with statement at cursor position using with converter."},
};

const TCommandText* FindCommandText(std::wstring_view caption) {
    for (auto& command : Commands)
        if (command.Caption == caption) return &command;
    return nullptr;
}

const TCommandText* FindCommandText(int number) {
    for (auto& command : Commands)
        if (command.Number == number) return &command;
    return nullptr;
}
