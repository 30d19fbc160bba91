#include "sourcemodel/services/PascalRecords.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/NamedTypes.h"
#include <algorithm>

// Of Delphi's units and of .NET, whose source may be on another machine
static bool IsOfLibrary(std::wstring_view name) {
    static constexpr std::wstring_view names[] = {
        L"Point",     L"PointF",      L"Rect",        L"Rectangle",  L"RectangleF", L"Size",  L"SizeF",
        L"TFileTime", L"TGUID",       L"TMessage",    L"TMethod",    L"TPoint",     L"TRect", L"TSearchRec",
        L"TSize",     L"TSmallPoint", L"TSystemTime", L"TTimeStamp", L"Vector"};
    return std::ranges::any_of(names, [&](auto each) { return SameText(each, name); });
}

bool IsPascalRecord(const TModuleItem& module, std::wstring_view typeName) {
    static constexpr TCodeItems types = ClassKinds + DelegateKinds + TCodeItems{ckEnum}, records{ckRecord, ckObject};
    if (auto* type = FindNamedType(module, typeName, types)) return records.Has(type->Kind);
    if (IsOfLibrary(module.GetLanguage().Validator().UnqualifiedName(typeName))) return true;
    const auto places = FindNamedTypeElsewhere(module, typeName, types);
    return !places.empty() && records.Has(places.front().Kind);
}
