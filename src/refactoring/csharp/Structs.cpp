#include "refactoring/csharp/Structs.h"

static bool HasSorted(const TLines& sorted, const std::wstring& name) {
    return std::ranges::binary_search(sorted, name);
}

static bool IsOfFramework(const std::wstring& name) {
    static const TLines names = SplitDelimited(
        L"Enumerator Message Padding Point PointF Rect Rectangle RectangleF Size SizeF Thickness Vector", L' ');
    return HasSorted(names, name);
}

TClassItem* TCSharpStructs::Find(const std::wstring& name) const {
    return dynamic_cast<TClassItem*>(Editor.GetModule().FindItemByName(name, ckRecord));
}

// Whether the method sets fields, or calls what may do so.
bool TCSharpStructs::ChangesItself(const std::wstring& name, const std::wstring& method) const {
    static const TLines ofObjects{L"Equals", L"GetHashCode", L"GetType", L"ToString"};
    auto* type = Find(name);
    if (!type) return !HasSorted(ofObjects, method);
    auto changes = [&](const TCSharpUse& use) {
        if (use.Name == L"this") return use.Kind != TCSharpUse::Reads;   // this = new Order();
        auto* member = dynamic_cast<TMemberItem*>(type->FindChildByScopedName(use.Name));
        if (!member) return false;
        if (member->Kind == ckMethod) return true;
        const auto typeName = Editor.Language().Validator().UnqualifiedName(member->GetDataName());
        return use.Kind == TCSharpUse::Changes ||
               (use.Kind != TCSharpUse::Reads && (IsOfFramework(typeName) || Find(typeName)));
    };
    return std::ranges::any_of(type->Children, [&](auto& child) {
        if (child->Kind != ckMethod || child->Name != method || !child->BlockPos) return false;
        const TTextPos body{child->BlockPos->OpenLine, child->BlockPos->OpenColumn - 1};
        return std::ranges::any_of(TCSharpUses(Editor.Lines(), body).All, changes);
    });
}

bool TCSharpStructs::Changes(const TCSharpUse& use, const std::wstring& typeName) const {
    static const TLines changing = SplitDelimited(
        L"Inflate Intersect MoveNext Negate Normalize Offset Scale Transform Union", L' ');
    if (use.Kind == TCSharpUse::Changes || use.Kind == TCSharpUse::Reads) return use.Kind == TCSharpUse::Changes;
    const auto name = Editor.Language().Validator().UnqualifiedName(typeName);
    const bool isInModule = Find(name);
    if (!isInModule && IsOfFramework(name))
        return use.Kind == TCSharpUse::ChangesPart || HasSorted(changing, use.Called);
    std::wstring module;
    if (!isInModule && !Editor.FindType(name, ckRecord, module)) return false;
    return use.Kind == TCSharpUse::ChangesPart || ChangesItself(name, use.Called);
}
