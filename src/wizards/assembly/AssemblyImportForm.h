#pragma once
#include "ui/Forms.h"
#include "wizards/assembly/AssemblyImport.h"
#include "wizards/assembly/DotNetVersions.h"

// Asks for an assembly and for the source file that shall declare its types.
class TAssemblyImportForm : public TDialog {
public:
    TAssemblyImportForm(TAssemblyImportOptions&, TDotNetFrameworkVersions = {});

    TEdit AssemblyEdit{*this, L"&Assembly File"}, SourceEdit{*this, L"&Target Source File"};
    TButton AssemblyButton{*this, L"&Browse ..."}, SourceButton{*this, L"B&rowse"};
    TGroupBox OptionsGroup{*this, L"Options"};
    TComboBox FrameworkCombo{
        OptionsGroup, L"&Framework", {L".NET Framework version 1.1", L".NET Framework version 2.0"}};
    TComboBox LanguageCombo{OptionsGroup, L"&Language", {L"Object Pascal", L"C#"}};
    TCheckBox PublicClassesBox{OptionsGroup, L"&Public Classes Only"};

    void Accept() override;

private:
    void ChooseAssembly();
    void ChooseSource();
    TAssemblyImportOptions& Options;
    const TDotNetFrameworkVersions Frameworks;
};
bool EditAssemblyImport(TAssemblyImportOptions&);   // false: the user changed his mind
