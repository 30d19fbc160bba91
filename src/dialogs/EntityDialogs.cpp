#include "dialogs/EntityDialogs.h"
#include "dialogs/parameters/ParamWizard.h"
#include "engine/editor/ModuleEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>

void MarkDefaultName(const TCodeItem& item, TEdit& name) {
    auto* owner = item.GetOwnerItem();
    if (!owner || !TModuleEditor::HasDefaultName(*owner, item)) return;
    auto& label = *name.Label;
    const TColor red = 0xFF0000;
    label.Color = red;
    label.Font = TFont{.Bold = true};
    label.Hint = L"Duplicate default name. Usually this should be changed";
    name.OnChange = [&label, changed = name.OnChange] {   // he gives it another one
        label.Color = -1;
        label.Font = TFont();
        label.Hint = L"";
        if (changed) changed();
    };
}

TLines SortedNames(TLines names) {
    std::sort(names.begin(), names.end(), TNoCase());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

const TClassifierKind& OwnerClassifier(const TCodeItem& item) {
    auto* type = dynamic_cast<const TClassItem*>(item.GetOwnerItem());
    return type ? type->Classifier() : item.GetLanguage().GetClassifier(clClass);
}

void Allow(TCheckBox& box, bool may) {
    const bool isLoading = !box.Form().Bounds->Height;   // the form gets its size once the rules have run
    if (box.Enabled && !may && !isLoading) box.Checked = false;
    box.Enabled = may;
}

void CheckCode(TTextControl& field, const std::wstring& loaded, TSourceLanguageKind language) {
    if (*field.Text == loaded) return;
    auto text = OneLine(*field.Text, language);
    while (text.ends_with(L';'))   // typed by habit
        text = TrimRight(text.substr(0, text.size() - 1));
    field.Text = text;
    if (const auto fault = FaultInDeclaration(text, language); !fault.empty()) field.Refuse(fault);
}

void CheckResultType(TTypeNameEdit& field, const std::wstring& loaded, TSourceLanguageKind language) {
    CheckCode(field, loaded, language);
    const bool isVoid = *field.Text != loaded && field.GetDataType() == dtVoid;
    if (isVoid) field.SetDataType(dtVoid);   // Pascal has no word for it
}

void TakeOutBlanks(TTextControl& name) {
    const bool hasTypeArguments = name.Text->find(L'<') != std::wstring::npos;
    name.Text = hasTypeArguments ? Trim(*name.Text) : RemoveWhiteSpace(*name.Text);
}

void CheckNewName(const TCodeItem& item, TEdit& name) {
    name.SetFocus();   // there the user goes on when it is refused
    name.Text = Trim(*name.Text);
    if (*name.Text != item.Name) item.ValidateRename(item.Name, name.Text);
}

void CheckNewProperty(const TPropertyItem& item, TEdit& name, THistoryCombo& parameters, bool isIndexer) {
    std::wstring text = Trim(*parameters.Text);
    if (text != item.ArrayStr) {
        parameters.SetFocus();
        CheckParamListText(text, item.GetLanguageKind());
    }
    parameters.Text = text;
    CheckTypesAreKnown(parameters, item.GetLanguageKind());
    TPropertyItem changed;
    changed.DetachedOwner = item.GetOwnerItem();
    changed.Assign(item);
    changed.SetDirective(prArray, isIndexer);
    changed.ArrayStr = text;
    TakeOutBlanks(name);
    CheckNewName(changed, name);
}

bool NeedsStateField(TSourceLanguageKind language, std::wstring_view snippetType, const std::wstring& name) {
    auto* type = CodeSnippets(language).FindSnippetType(snippetType);
    auto* snippet = type ? type->FindSnippet(name) : nullptr;
    return snippet && FindText(L"<!FieldName!>", snippet->Code) != std::wstring::npos;
}
