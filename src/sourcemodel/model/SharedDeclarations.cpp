#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/languages/Languages.h"

bool IsAmongNames(std::wstring_view names, std::wstring_view name, const TSourceLanguage& language) {
    if (language.SameIdentifier(names, name)) return true;
    if (names.find(L',') == names.npos) return false;
    TLines each;
    language.Validator().SplitNameList(names, each);
    return std::ranges::any_of(each, [&](auto& one) { return language.SameIdentifier(one, name); });
}

bool DeclaresName(const TCodeItem& item, std::wstring_view name) {
    return item.Kind == ckField ? IsAmongNames(item.Name, name, item.GetLanguage()) : item.SameName(name);
}

bool HasChildNamed(const TCodeItem& owner, std::wstring_view name) {
    return owner.FindChildByScopedName(name) || std::ranges::any_of(owner.Children, [&](auto& child) {
               return child->Kind == ckField && DeclaresName(*child, name);
           });
}
