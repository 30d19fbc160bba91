#include "sourcemodel/services/CSCodeItemSort.h"
#include "rtl/settings/IniFile.h"
#include "rtl/settings/Values.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "shared/files/Paths.h"
#include "sourcemodel/model/PropertyItems.h"

static constexpr TCSSortOrder DefaultOrder{
    // in the order of TCSItemKind
    {0, 1, 2, 2, 2, 2, 2, 6, 7, 8, 3, 4, 5, 9, 10, 11, 11, 12, 13},
    {csikInstanceField, csikStaticField, csikMethod, csikOperator, csikProperty, csikEvent},
    {5, 4, 3, 2, 1, 0, 0, 0}};

static TCSSortOrder& Order() {
    static TCSSortOrder order = DefaultOrder;
    return order;
}

const TCSSortOrder& CSSortOrder() { return Order(); }

// Kinds

static TCSItemKind FieldKindOf(const TFieldItem& field) {
    if (field.FieldKind == fkConst) return csikConstant;
    return field.FieldKind == fkStatic ? csikStaticField : csikInstanceField;
}

static TCSItemKind MethodKindOf(const TMethodItem& method) {
    switch (method.MethodKind) {
    case mkConstructor: return method.HasDirective(pdStatic) ? csikStaticConstructor : csikConstructor;
    case mkDestructor: return csikDestructor;
    case mkOperator: return csikOperator;
    default: return csikMethod;
    }
}

TCSItemKind CSItemKindOf(const TCodeItem& item) {
    switch (item.Kind) {
    case ckUses: return csikUsing;
    case ckNameSpace: return csikNameSpace;
    case ckDelegate:
    case ckFunctionPointer:
    case ckMethodReference: return csikDelegate;
    case ckEnum: return csikEnum;
    case ckClass: return csikClass;
    case ckInterface: return csikInterface;
    case ckRecord: return csikStruct;
    case ckField: return FieldKindOf(static_cast<const TFieldItem&>(item));
    case ckMethod: return MethodKindOf(static_cast<const TMethodItem&>(item));
    case ckProperty: return static_cast<const TPropertyItem&>(item).IsIndexer() ? csikIndexer : csikProperty;
    case ckEvent: return csikEvent;
    default: return csikUndefined;
    }
}

std::wstring CSItemKindName(TCSItemKind kind) {
    constexpr size_t prefix = std::wstring_view(L"csik").size();
    return ValueNames<TCSItemKind>()[kind].substr(prefix);
}

// Comparing

static int CompareKindRanks(TCSItemKind a, TCSItemKind b) {
    return CompareValues(Order().KindRanks[a], Order().KindRanks[b]);
}

// In orders that begin with the visibility, using directives stay at the top all the same.
static int CompareVisibilityRanks(const TCodeItem& a, const TCodeItem& b) {
    if (a.Kind == ckUses || b.Kind == ckUses) return CompareValues(a.Kind != ckUses, b.Kind != ckUses);
    return CompareValues(Order().VisibilityRanks[a.Visibility], Order().VisibilityRanks[b.Visibility]);
}

static int CompareRanks(const TCodeItem& a, const TCodeItem& b, TMemberOrder order) {
    const int kinds = CompareKindRanks(CSItemKindOf(a), CSItemKindOf(b));
    const int visibilities = CompareVisibilityRanks(a, b);
    switch (order) {
    case moVisibility: return visibilities;
    case moKind: return kinds;
    case moVisibilityKind: return visibilities ? visibilities : kinds;
    case moKindVisibility: return kinds ? kinds : visibilities;
    default: return 0;
    }
}

int CompareCSMembers(const TCodeItem& a, const TCodeItem& b, TMemberOrder order) {
    if (order == moCode) return CompareItemPositions(a, b);
    if (order == moName) return CompareItemNames(a, b);
    if (const int ranks = CompareRanks(a, b, order)) return ranks;
    const bool aByName = Order().AlphaKinds.Has(CSItemKindOf(a));
    const bool bByName = Order().AlphaKinds.Has(CSItemKindOf(b));
    if (aByName && bByName) return CompareItemNames(a, b);
    return CompareValues(bByName, aByName);
}

void SortCSMembers(std::vector<TCodeItem*>& members, TMemberOrder order) {
    SortItems(members, [=](auto& a, auto& b) { return CompareCSMembers(a, b, order); });
}

// The user's file

static constexpr const wchar_t* KindSection = L"C#.KindOrder";
static constexpr const wchar_t* VisibilitySection = L"C#.VisibilityOrder";
static constexpr int MissingRank = 1234;

TPath SortingOrderFileName() { return SharedDataDir() + L"SortingOrder.txt"; }

static TCSItemKind KindAt(size_t index) { return TCSItemKind(index); }

static std::optional<int> RankOf(std::wstring_view text) {
    const std::optional<int64_t> rank = TryIntegerOf(Trim(text));
    if (!rank || !std::in_range<int>(*rank)) return {};
    return int(*rank);
}

// Whether to take an order that lacks some lines.
static bool IsAccepted(const wchar_t* what, const TPath& file, const TLines& missing) {
    if (missing.empty()) return true;
    const std::wstring text = Format(L"Error reading %s from\r\n%s\r\nThe following entities are missing:\r\n%s\r\n"
                                     L"Apply order anyway? Cancel to restore setting.",
                                     what, file.wstring(), JoinStrings(missing, L"\r\n"));
    return Prompts().Ask({.Text = text, .Answers = {TAnswer::Ok, TAnswer::Cancel}, .Kind = mtError}) == TAnswer::Ok;
}

static void LoadKindOrder(const TUtf8IniFile& ini, const TPath& file) {
    TCSSortOrder order = Order();
    TLines missing;
    for (size_t i = 0; i < CSItemKindCount; i++) {
        const std::wstring name = CSItemKindName(KindAt(i));
        TLines parts = SplitDelimited(ini.ReadString(KindSection, name));
        if (parts.empty()) {
            missing.push_back(name);
            parts = {L"", L"Alpha"};
        }
        order.KindRanks[i] = RankOf(parts[0]).value_or(MissingRank);
        order.AlphaKinds.Set(KindAt(i), parts.size() > 1 && SameText(parts[1], L"Alpha"));
    }
    if (IsAccepted(L"C# sorting order definition", file, missing)) Order() = order;
}

static void LoadVisibilityOrder(const TUtf8IniFile& ini, const TPath& file) {
    TCSSortOrder order = Order();
    TLines missing;
    for (int i = scDefault; i <= scPublic; i++) {
        const std::wstring name(CSharpVisibilityToText(TVisibility(i)));
        const std::optional<int> rank = RankOf(ini.ReadString(VisibilitySection, name));
        order.VisibilityRanks[i] = rank.value_or(DefaultOrder.VisibilityRanks[i]);
        if (!rank) missing.push_back(name);
    }
    if (IsAccepted(L"C# visibility sorting order definition", file, missing)) Order() = order;
}

void LoadSortingOrder(const TPath& file) {
    if (FileExists(file)) {
        const TUtf8IniFile ini(file);
        LoadKindOrder(ini, file);
        LoadVisibilityOrder(ini, file);
    }
    try {
        SaveSortingOrder(file);   // for the user to change
    } catch (const EError&) {}    // it holds without the file
}

void SaveSortingOrder(const TPath& file) {
    TUtf8IniFile ini(file);
    bool isChanged = false;
    auto write = [&](const wchar_t* section, const std::wstring& name, const std::wstring& value) {
        if (ini.Find(section, name) == value) return;
        ini.WriteString(section, name, value);
        isChanged = true;
    };
    for (size_t i = 0; i < CSItemKindCount; i++) {
        const wchar_t* way = Order().AlphaKinds.Has(KindAt(i)) ? L",Alpha" : L",NonAlpha";
        write(KindSection, CSItemKindName(KindAt(i)), std::to_wstring(Order().KindRanks[i]) + way);
    }
    for (int i = scDefault; i <= scPublic; i++)
        write(VisibilitySection, std::wstring(CSharpVisibilityToText(TVisibility(i))),
              std::to_wstring(Order().VisibilityRanks[i]));
    if (isChanged) ini.UpdateFile();
}

void SetSortOrder(const TCSSortOrder& order) {
    Order() = order;
    SaveSortingOrder();
}
