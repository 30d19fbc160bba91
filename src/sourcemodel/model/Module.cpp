#include "sourcemodel/model/Module.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"
#include "shared/text/Dictionary.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Types.h"

// Regions

TSourceRegion& TSourceRegion::Add(std::wstring name, int beginLine) {
    auto& region = *Regions.emplace_back(std::make_unique<TSourceRegion>(this));
    region.Name = std::move(name);
    region.BeginLine = beginLine;
    return region;
}

template <class F> static void ForEachRegion(TSourceRegion& region, const F& work) {
    work(region);
    for (auto& part : region.Regions)
        ForEachRegion(*part, work);
}

// Of several the last one.
static const TSourceRegion* InnermostRegion(const TSourceRegion& region, int line) {
    if (!region.Contains(line, line)) return nullptr;
    for (auto part = region.Regions.rbegin(); part != region.Regions.rend(); ++part)
        if (auto* inner = InnermostRegion(**part, line)) return inner;
    return &region;
}

const TSourceRegion* TModuleItem::FindRegionAtLine(int line) const { return InnermostRegion(RootRegion, line); }

namespace {
// The types and members at some lines, found in one walk: a source can have very many regions.
class TItemsAtLines {
public:
    TItemsAtLines(TCodeItem& module, std::vector<int> lines) : Lines(std::move(lines)) {
        std::ranges::sort(Lines);
        Lines.erase(std::unique(Lines.begin(), Lines.end()), Lines.end());
        Items.resize(Lines.size());
        Fill(module, 0, Lines.size());
    }
    TCodeItem* At(int line) const { return Items[IndexOf(line)]; }

private:
    size_t IndexOf(int line) const { return size_t(std::ranges::lower_bound(Lines, line) - Lines.begin()); }
    void Fill(TCodeItem& item, size_t first, size_t end) {
        std::fill(Items.begin() + first, Items.begin() + end, &item);
        if (!ContainerKinds.Has(item.Kind)) return;
        // Backwards, so that of several on a line the first one stays
        for (auto child = item.Children.rbegin(); child != item.Children.rend(); ++child) {
            if ((*child)->LineNr < 0) continue;
            const size_t childFirst = std::max(IndexOf((*child)->GetFirstLine()), first);
            const size_t childEnd = std::min(IndexOf((*child)->GetEndLine() + 1), end);
            if (childFirst < childEnd) Fill(**child, childFirst, childEnd);
        }
    }

    std::vector<int> Lines;
    std::vector<TCodeItem*> Items;
};
}

void TModuleItem::LinkItemsAndRegions() {
    std::vector<int> lines;
    ForEachRegion(RootRegion, [&](TSourceRegion& region) {
        lines.push_back(region.BeginLine);
        lines.push_back(region.LastLine());
    });
    const TItemsAtLines items(*this, std::move(lines));
    ForEachRegion(RootRegion, [&](TSourceRegion& region) {
        region.FirstItem = items.At(region.BeginLine);
        region.LastItem = items.At(region.LastLine());
    });
}

static bool Overlaps(const TSourceRegion& root, const TCodeItem& item) {
    return item.LineNr >= 0 && std::any_of(root.Regions.begin(), root.Regions.end(), [&](auto& region) {
               return region->BeginLine <= item.GetEndLine() && item.LineNr <= region->LastLine();
           });
}

bool TModuleItem::IsInRegion(const TCodeItem& item) const {
    if (Overlaps(RootRegion, item)) return true;
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    if (!routine) return false;
    auto* counterpart = routine->ImplRef ? routine->ImplRef : routine->DeclRef;
    return counterpart && Overlaps(RootRegion, *counterpart);
}

// The module

TModuleItem::TModuleItem() : TCodeItem(ckModule) {
    LineNr = 0;
    RootRegion.FirstItem = RootRegion.LastItem = this;
}

TModuleItem::~TModuleItem() { TModuleItem::ClearChildren(); }

void TModuleItem::ResetHeader() {
    BadFormat = false;
    DocLines.clear();
    WordsBefore.clear();
    WordsAfter.clear();
    AuxText.clear();
    HintDirectives = {};
    Name.clear();
    Visibility = scPublic;
    ModuleType = mtNone;

    SetEndAt(0, 0);
    ItemStartPos = Indention = LineNr = 0;
    PrologLine = IntfLineNr = ImplLineNr = -1;
    RootRegion.BeginLine = RootRegion.EndLine = 0;
    RootRegion.Name.clear();
}

void TModuleItem::ClearChildren() {
    for (auto* type : Types)
        static_cast<TTypeItem*>(type)->ListedIn = nullptr;
    Types.clear();
    TCodeItem::ClearChildren();
    Retired.clear();
    FileName.clear();
    Design.reset();
    RootRegion.Regions.clear();
    RootRegion.FirstItem = RootRegion.LastItem = this;
}

void TModuleItem::Retire(TCodeItem& item) {
    auto* parent = item.Parent;
    Retired.push_back(parent->RemoveChild(item));
    item.Parent = parent;   // who still shows it may ask for its surroundings
}

void TModuleItem::CollectTypes(std::vector<TCodeItem*>& list, TCodeItems kinds) const {
    std::copy_if(Types.begin(), Types.end(), std::back_inserter(list),
                 [&](auto* type) { return kinds.Has(type->Kind); });
}

template <class F> static TCodeItem* FindType(const std::vector<TCodeItem*>& types, TCodeItems kinds, const F& fits) {
    auto type = std::find_if(types.begin(), types.end(), [&](auto* t) { return kinds.Has(t->Kind) && fits(*t); });
    return type == types.end() ? nullptr : *type;
}

TCodeItem* TModuleItem::FindItemByName(std::wstring_view name, TCodeItems kinds) const {
    return FindType(Types, kinds, [&](auto& type) { return type.SameName(name); });
}

TCodeItem* TModuleItem::FindItemByArityName(std::wstring_view name, TCodeItems kinds) const {
    return FindType(Types, kinds,
                    [&](auto& type) { return type.GetLanguage().SameIdentifier(type.GetArityName(), name); });
}

void TModuleItem::SetDesignInfo(std::unique_ptr<TModuleDesignInfo> info) { Design = std::move(info); }

// Sections and regions move also when the caller rewrites the head of the module itself.
void TModuleItem::ShiftLines(const TCodeItem* except, int fromLine, int delta) {
    TCodeItem::ShiftLines(except, fromLine, delta);
    ShiftLine(IntfLineNr, fromLine, delta);
    ShiftLine(ImplLineNr, fromLine, delta);
    ForEachRegion(RootRegion, [=](TSourceRegion& region) {
        ShiftLine(region.BeginLine, fromLine, delta);
        ShiftLine(region.EndLine, fromLine, delta);
    });
}

bool TModuleDesignInfo::IsDesignedClass(std::wstring_view name) const {
    return GetLanguage().SameIdentifier(name, DesignedClassName);
}

// Sections

std::wstring_view ModuleSectionToText(TModuleSectionKind section) {
    static constexpr std::wstring_view words[] = {L"interface", L"implementation", L"initialization", L"finalization"};
    static_assert(HasEach<TModuleSectionKind>(words));
    return words[section];
}

void TModuleSectionItem::SetSection(TModuleSectionKind section) {
    Section = section;
    SetIsPublic(section == msInterface);
    Name = ModuleSectionToText(section);
}

void TModuleSectionItem::AssignData(const TCodeItem& source) {
    TCodeItem::AssignData(source);
    if (auto* other = dynamic_cast<const TModuleSectionItem*>(&source)) SetSection(other->Section);
}

std::wstring_view CodeSectionKindToText(TCodeSectionKind kind) {
    static constexpr std::wstring_view words[] = {L"",     L"var",   L"class var", L"const", L"resourcestring",
                                                  L"type", L"label", L"threadvar"};
    static_assert(HasEach<TCodeSectionKind>(words));
    return words[kind];
}

TCodeSectionKind FieldKindToSectionKind(TFieldKind kind) {
    static constexpr TCodeSectionKind sections[] = {cskVar, cskClassVar, cskConst, cskResourceString};
    static_assert(HasEach<TFieldKind>(sections));
    return sections[kind];
}

void TCodeSectionItem::SetSectionKind(TCodeSectionKind kind) {
    SectionKind = kind;
    Name = CodeSectionKindToText(kind);
}

// Namespaces

std::wstring TNameSpaceItem::GetDeclaration() const { return L"namespace " + Name + L";"; }

void TNameSpaceItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    GetLanguage().Validator().ValidateDottedName(newName);
    CheckNameClash(oldName, newName);
}

// A namespace may be opened several times.
void TNameSpaceItem::CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const {
    auto* owner = GetOwnerItem();
    if (!GetLanguage().SameIdentifier(oldName, newName) && owner && owner->FindChildByScopedName(newName))
        AskWarning(Format(L"namespace %s already exists. Accept anyway?", newName));
}

// Uses clauses

int TUsesClause::IndexOfUnit(std::wstring_view name) const {
    auto& language = GetLanguage();
    auto unit = std::find_if(Units.begin(), Units.end(),
                             [&](auto& u) { return language.SameIdentifier(u.Name, name); });
    return unit == Units.end() ? -1 : int(unit - Units.begin());
}

void TUsesClause::RemoveUnit(std::wstring_view name) {
    if (int index = IndexOfUnit(name); index >= 0) Units.erase(Units.begin() + index);
}

void TUsesClause::ClearChildren() {
    TCodeItem::ClearChildren();
    Units.clear();
    UsesList.clear();
    HasDirective = false;
}

std::wstring TUsesClause::GetDeclaration() const { return GetLanguage().GetUsesDeclaration(*this); }

std::wstring TUsesClause::GetSignature() const {
    if (IsCSharp()) return GetDeclaration();
    return IsPublic() ? L"interface uses clause" : L"implementation uses clause";
}

bool TUsesClause::CanMoveTo(const TCodeItem* newOwner) const { return IsCSharp() || TCodeItem::CanMoveTo(newOwner); }

void TUsesClause::AssignData(const TCodeItem& source) {
    TCodeItem::AssignData(source);
    CopyFields<&TUsesClause::Units, &TUsesClause::UsesList, &TUsesClause::HasDirective, &TUsesClause::ExternAlias>(
        *this, source);
}

void TUsesClause::WriteProperties(TDictionary& properties) const {
    TCodeItem::WriteProperties(properties);
    TLines names, paths;
    for (auto& unit : Units) {
        names.push_back(unit.Name);
        paths.push_back(unit.Path);
    }
    WriteText(properties, L"Units", JoinLines(names));
    WriteText(properties, L"UsesList", UsesList);
    WriteText(properties, L"ModulePaths", JoinLines(paths));
}
