/*
 * Tells whether a type name, as seen from a module, stands for a record or an old-style object,
 * asking the nearest source of knowledge first.
 */
#include "sourcemodel/services/PascalRecords.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/services/NamedTypes.h"
#include <algorithm>

// Of Delphi's units and of .NET, whose source may be on another machine
static bool IsOfLibrary(std::wstring_view name) {
    static const TLines names = SplitDelimited(
        L"Point PointF Rect Rectangle RectangleF Size SizeF TFileTime TGUID TMessage TMethod TPoint TRect TSearchRec "
        L"TSize TSmallPoint TSystemTime TTimeStamp Vector",
        L' ');
    return std::ranges::any_of(names, [&](auto& each) { return SameText(each, name); });
}

// The search takes in classes, delegates and enums too, so that a module's own class named TPoint
// answers false before the library names are asked. Elsewhere the first place found decides; none
// means false.
bool IsPascalRecord(const TModuleItem& module, std::wstring_view typeName) {
    static constexpr TCodeItems types = ClassKinds + DelegateKinds + TCodeItems{ckEnum}, records{ckRecord, ckObject};
    if (auto* type = FindNamedType(module, typeName, types)) return records.Has(type->Kind);
    if (IsOfLibrary(module.GetLanguage().Validator().UnqualifiedName(typeName))) return true;
    const auto places = FindNamedTypeElsewhere(module, typeName, types);
    return !places.empty() && records.Has(places.front().Kind);
}
