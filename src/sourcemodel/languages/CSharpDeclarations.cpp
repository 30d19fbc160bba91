#include "sourcemodel/languages/CSharpKinds.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/tokens/CodeText.h"

static std::wstring Modifiers(const TCodeItem& item) {
    auto modifiers = item.GetModifiers();
    // What is abstract mustn't say that it is virtual
    if (modifiers.Has(mdAbstract)) modifiers = modifiers - mdVirtual;
    if (ImplementsExplicitly(item)) modifiers = modifiers - VisibilityModifiers;
    return CSharp().ModifiersToText(modifiers) + (item.WordsBefore.empty() ? L"" : item.WordsBefore + L" ");
}

static std::wstring Initializer(const std::wstring& text) { return text.empty() ? L"" : L" = " + text; }
static std::wstring Ancestors(const std::wstring& text) { return text.empty() ? L"" : L": " + text; }

std::wstring ConstraintsOf(const TCodeItem& item) {
    return item.TypeConstraints.empty() ? std::wstring() : L" " + OneLine(item.TypeConstraints, lanCSharp);
}

std::wstring TCSharpLanguage::GetClassDeclaration(const TClassItem& item) const {
    bool partial = item.Directives.Has(cldPartial) && LanguageMode() > clmCSharp1;
    std::wstring text = Modifiers(item) + (partial ? L"partial " : L"");
    return text.append(ClassKindToText(item.ClassKind(), lanCSharp)) + L" " + item.Name +
           Ancestors(item.AncestorText());
}

std::wstring TCSharpLanguage::GetDelegateDeclaration(const TDelegateItem& item) const {
    return Modifiers(item) + L"delegate " + item.GetDataName() + L" " + item.Name + L"(" + item.Parameters + L")" +
           ConstraintsOf(item) + L";";
}

std::wstring TCSharpLanguage::GetEnumDeclaration(const TEnumItem& item) const {
    return Modifiers(item) + L"enum " + item.Name + Ancestors(item.BaseType);
}

std::wstring TCSharpLanguage::GetEnumValueDeclaration(const TEnumValueItem& item) const {
    return item.Name + Initializer(item.Initializer);
}

std::wstring TCSharpLanguage::GetEventDeclaration(const TEventItem& item) const {
    return Modifiers(item) + L"event " + item.GetDataName() + L" " + item.Name + Initializer(item.Initializer) +
           (item.RequiresAccessorBodies() ? L"" : L";");
}

std::wstring TCSharpLanguage::GetFieldDeclaration(const TFieldItem& item) const {
    return Modifiers(item) + (item.FieldKind == fkConst ? L"const " : L"") + item.GetDataName() + L" " + item.Name +
           item.WordsAfter + Initializer(item.Initializer) + L";";
}

std::wstring TCSharpLanguage::GetMethodHead(const TMethodItem& item) const {
    std::wstring text = Modifiers(item);
    if (item.MethodKind == mkConstructor) return text + item.Name;
    if (item.MethodKind == mkDestructor) return text + L"~" + item.Name;
    if (item.MethodKind == mkOperator) {
        bool conversion = item.Name == L"implicit" || item.Name == L"explicit";
        return text + (conversion ? item.Name + L" operator " + item.GetDataName()
                                  : item.GetDataName() + L" operator " + item.Name);
    }
    if (item.HasDirective(pdPartial) && LanguageMode() >= clmCSharp3) text += L"partial ";
    return text + item.GetDataName() + L" " + item.Name;
}

std::wstring TCSharpLanguage::GetMethodDeclaration(const TMethodItem& item) const {
    bool staticConstructor = item.MethodKind == mkConstructor && item.HasDirective(pdStatic);
    bool hasParameters = item.MethodKind != mkDestructor && !staticConstructor;
    return GetMethodHead(item) + L"(" + (hasParameters ? item.Parameters : L"") + L")";
}

std::wstring TCSharpLanguage::GetPropertyDeclaration(const TPropertyItem& item) const {
    return Modifiers(item) + item.GetDataName() + L" " + item.Name +
           (item.HasDirective(prArray) ? L"[" + item.ArrayStr + L"]" : L"");
}

std::wstring TCSharpLanguage::GetUsesDeclaration(const TUsesClause& item) const {
    if (item.ExternAlias) return L"extern alias " + item.Name + L";";
    return L"using " + (item.Name.empty() ? L"" : item.Name + L" = ") + item.UsesList + L";";
}
