/*
 * Makes a set of editor commands known under their names, each with the languages it is registered
 * for and a function that builds it. No wizard object exists until that function is called with an
 * editor.
 */
#include "wizards/Wizards.h"
#include "wizards/strings/ModuleResStrWizard.h"
#include "wizards/strings/ResStrWizards.h"
#include "wizards/text/AssignmentReverser.h"
#include "wizards/text/CodeAlignment.h"
#include "wizards/text/TextTools.h"

template <class T> static void Register(const wchar_t* name, TSet<TSourceLanguageKind> languages) {
    // T is fixed by the template argument, so the lambda captures nothing. Each call makes a new
    // wizard, which the caller owns.
    auto create = [](TModuleEditor& editor) -> std::unique_ptr<TModuleEditorWizard> {
        return std::make_unique<T>(editor);
    };
    RegisterModuleEditorWizard({name, languages, create});
}

void RegisterWizards() {
    Register<TConvertConstWizard>(L"TConvertConstWizard", {lanPascal, lanCSharp});
    Register<TCurTokenResStrWizard>(L"TCurTokenResStrWizard", lanPascal);
    Register<TModuleResStrWizard>(L"TModuleResStrWizard", lanPascal);

    // lanUndefined counts as a language of its own here, so it has to be listed.
    const TSet<TSourceLanguageKind> all{lanUndefined, lanPascal, lanCSharp};
    Register<TFormatReservedWordsWizard>(L"TFormatReservedWordsWizard", lanPascal);
    Register<TAssignmentReverser>(L"TAssignmentReverser", {lanPascal, lanCSharp});
    Register<TExpandTabsWizard>(L"TExpandTabsWizard", all);
    Register<TOptimalFillTabsWizard>(L"TOptimalFillTabsWizard", all);
    Register<TTrimWhiteSpaceWizard>(L"TTrimWhiteSpaceWizard", all);
    Register<TCodeToStringWizard>(L"TCodeToStringWizard", all);
    Register<TCodeAlignmentWizard>(L"TCodeAlignmentWizard", all);
}
