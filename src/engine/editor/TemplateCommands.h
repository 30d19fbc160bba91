#pragma once
#include "engine/editor/ModuleEditor.h"

// What templates, snippets and wizards put into the text.

void SurroundWithTemplate(TModuleEditor&, const std::wstring& name = {}, TDictionary macros = {});
// 1: lines that get a block around them move into it; -1: they are in it
int BlockIndentStep(const TModuleEditor&, const TTextRange&);

void RunAttributesWizard(TModuleEditor&);
void InsertAttributeLines(TModuleEditor&, TItemList, const std::wstring& text);
void InsertClassTemplate(TModuleEditor&, TClassItem*, const std::wstring& templateName, const TDictionary& macros = {});
void InsertClassTemplateAtCursor(TModuleEditor&, const std::wstring& templateName);
TLines ExpandCodeSnippet(const TModuleEditor&, const std::wstring& category, const std::wstring& name,
                         const TDictionary* macros = nullptr);
std::wstring GetToDoText(const TModuleEditor&, const std::wstring& location);

void RunWizard(TModuleEditor&, const std::wstring& className);
void RunCreationalWizard(TModuleEditor&, TClassItem*, const TItemList& members);
void RunCreationalWizardAtCursor(TModuleEditor&);
// null: the routine at the caret
void RunParamWizard(TModuleEditor&, TParamWizardMode, TCodeItems routineKinds, TCodeItem* routine = nullptr);
void ChangeParameters(TModuleEditor&, TItemList, TParamWizardData&);
