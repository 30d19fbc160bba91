#include "refactoring/pascal/order/MemberPlacement.h"
#include "refactoring/pascal/order/TypePlacement.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/PascalCodeItemSort.h"

static const TCodeItem* LastOf(const TItemList& items, const std::function<bool(const TCodeItem&)>& fits) {
    auto found = std::find_if(items.rbegin(), items.rend(), [&](auto* item) { return fits(*item); });
    return found == items.rend() ? nullptr : *found;
}

static const TCodeItem* LastOf(const TItemList& items, TCodeItems kinds) {
    return LastOf(items, [=](auto& item) { return kinds.Has(item.Kind); });
}

static const TCodeItem* FirstOf(const TItemList& items, TCodeItems kinds) {
    return LastOf({items.rbegin(), items.rend()}, kinds);
}

// In the last run of items that fit, behind the last one that doesn't come after the new one.
TNeighbour FindNeighbour(const TItemList& items, const std::function<bool(const TCodeItem&)>& fits,
                         const std::function<int(const TCodeItem&)>& compare, bool append) {
    auto item = std::find_if(items.rbegin(), items.rend(), [&](auto* each) { return fits(*each); });
    TNeighbour neighbour;
    for (; item != items.rend() && fits(**item) && !neighbour.IsBefore; ++item)
        neighbour = {*item, append || compare(**item) >= 0};
    return neighbour;
}

// Those of one visibility; a nested type has that of its section. Delphi has two words for some: new members go to a section
// with the plain one if there is any.
static TItemList MembersOf(const TClassItem& type, TVisibility visibility) {
    TItemList all, plain, others;
    for (auto& child : type.Children)
        if (child->LineNr >= 0) all.push_back(child.get());
    SortByPosition(all);
    bool isPlain = true;
    TVisibility section = scDefault;
    for (auto* item : all) {
        if (item->Kind == ckVisibility) {
            isPlain = item->Name.empty();
            section = item->Visibility;
        }
        const bool isType = TOrvelEditor::TypeKinds.Has(item->Kind);
        if ((isType ? section : item->Visibility) == visibility) (isPlain ? plain : others).push_back(item);
    }
    return plain.empty() ? others : plain;
}

void TMemberPlacement::RefuseVariantPart(TVisibility section) const {
    if (Type.HasVariantPart())
        throw EZERavuvException(Format(L"%s has a variant part: add the section \"%s\" above it first", Type.Name,
                                       std::wstring(Type.GetLanguage().VisibilityToText(section))));
}

int TMemberPlacement::AddSection(int line, TVisibility visibility, const TCodeItem& indentedLike) {
    auto& section = Type.Add<TVisibilityItem>();
    section.Visibility = visibility;
    section.Indention = Editor.EntityIndent(indentedLike);
    return Editor.InsertItemDeclaration(section, line) + 1;
}

const TCodeItem* TMemberPlacement::SectionBehind(TVisibility visibility) const {
    TVisibilities greater;
    for (int v = visibility + 1; v <= scAutomated; v++)
        greater = greater + TVisibility(v);
    return TOrvelEditor::FindFirstChild(Type, ckVisibility, greater);
}

int TMemberPlacement::AddVisibilitySection(TVisibility visibility) {
    if (visibility == scDefault || !Type.Classifier().Visibilities.Has(visibility)) return -1;
    auto* next = SectionBehind(visibility);
    if (!next) RefuseVariantPart(visibility);
    const int line = next ? Editor.SplitBefore(*next) : Editor.ClosingWord(Type).Line;
    return AddSection(line, visibility, next ? *next : Type);
}

int TMemberPlacement::AddCodeSection(int line, TVisibility visibility, TCodeSectionKind kind) {
    auto& section = Type.Add<TCodeSectionItem>(kind);
    section.Visibility = visibility;
    section.Indention = Editor.EntityIndent(Type);
    return Editor.InsertItemDeclaration(section, line) + 1;
}

int TMemberPlacement::SectionStart(const TItemList& members, TVisibility visibility) {
    if (auto* section = LastOf(members, ckVisibility)) return Editor.SplitAfter(*section);
    const int line = AddVisibilitySection(visibility);
    return line >= 0 ? line : Editor.SplitBehind(Editor.BodyStart(Type));
}

static bool IsSection(const TCodeItem& item, TSet<TCodeSectionKind> kinds) {
    auto* section = dynamic_cast<const TCodeSectionItem*>(&item);
    return section && kinds.Has(section->SectionKind);
}
static constexpr TSet<TCodeSectionKind> FieldSections{cskVar, cskClassVar, cskConst};

static bool IsField(const TCodeItem& item, TFieldKind kind) {
    auto* field = dynamic_cast<const TFieldItem*>(&item);
    return field && field->FieldKind == kind;
}

// What a declaration in this line would be
static TCodeSectionKind SectionAt(const TClassItem& type, int line) {
    const TCodeItem* last = nullptr;
    for (auto& child : type.Children)
        if (TCodeItems{ckVisibility, ckCodeSection}.Has(child->Kind) && child->LineNr >= 0 && child->LineNr < line &&
            (!last || last->LineNr < child->LineNr))
            last = child.get();
    auto* section = dynamic_cast<const TCodeSectionItem*>(last);
    return section ? section->SectionKind : cskVar;
}

int TMemberPlacement::LineOfField(const TFieldItem& field) {
    const auto members = MembersOf(Type, field.Visibility);
    auto isLike = [&](auto& item) { return IsField(item, field.FieldKind); };
    auto byName = [&](auto& item) { return CompareText(field.Name, item.Name); };
    if (auto found = FindNeighbour(members, isLike, byName, Editor.Options.AppendMembers()); found.Item)
        return LineAt(found);

    const auto section = FieldKindToSectionKind(field.FieldKind);
    if (auto* own = LastOf(members, [=](auto& item) { return IsSection(item, section); }))
        return Editor.SplitAfter(*own);
    auto* last = LastOf(members, ckField);
    if (!last) last = LastOf(members, [](auto& item) { return IsSection(item, FieldSections); });
    auto* next = last ? nullptr : FirstOf(members, {ckMethod, ckProperty, ckEvent, ckResClause});
    if (!last && !next) last = LastOf(members, TOrvelEditor::TypeKinds + ckCodeSection);
    if (last) return AddCodeSection(Editor.SplitAfter(*last), field.Visibility, section);
    const int line = next ? Editor.SplitBefore(*next) : SectionStart(members, field.Visibility);
    return SectionAt(Type, line) == section ? line : AddCodeSection(line, field.Visibility, section);
}

int CompareMethodOrder(const TMethodItem& method, const TMethodItem& other) {
    const int kinds = ProcedureMethodKind(method.MethodKind) - ProcedureMethodKind(other.MethodKind);
    return kinds ? kinds : CompareText(method.Name, other.Name);
}

TNeighbour TMemberPlacement::NeighbourOf(const TMethodItem& method) const {
    const auto members = MembersOf(Type, method.Visibility);
    auto isMethod = [](auto& item) { return item.Kind == ckMethod; };
    auto inOrder = [&](auto& item) { return CompareMethodOrder(method, static_cast<const TMethodItem&>(item)); };
    if (auto found = FindNeighbour(members, isMethod, inOrder, Editor.Options.AppendMembers()); found.Item)
        return found;
    if (auto* next = FirstOf(members, {ckProperty, ckEvent})) return {next, false};
    if (auto* last = LastOf(members, TOrvelEditor::TypeKinds + TCodeItems{ckField, ckResClause})) return {last, true};
    if (auto* last = LastOf(members, [](auto& item) { return IsSection(item, FieldSections); })) return {last, true};
    return {LastOf(members, ckVisibility), true};
}

int TMemberPlacement::LineOfMethod(const TMethodItem& method) {
    const auto neighbour = NeighbourOf(method);
    return neighbour.Item ? LineAt(neighbour) : SectionStart({}, method.Visibility);
}

int TMemberPlacement::LineOfProperty(const TCodeItem& property) {
    const auto kind = property.Kind;
    const auto members = MembersOf(Type, property.Visibility);
    auto isLike = [=](auto& item) { return item.Kind == kind; };
    auto byName = [&](auto& item) { return CompareText(property.Name, item.Name); };
    if (auto found = FindNeighbour(members, isLike, byName, Editor.Options.AppendMembers()); found.Item)
        return LineAt(found);
    auto* event = kind == ckProperty ? FirstOf(members, ckEvent) : nullptr;
    if (event) return Editor.SplitBefore(*event);
    constexpr TCodeItems earlier{ckVisibility, ckField, ckMethod, ckProperty, ckEvent, ckResClause};
    if (auto* last = LastOf(members, TOrvelEditor::TypeKinds + earlier)) return Editor.SplitAfter(*last);
    if (auto* last = LastOf(members, [](auto& item) { return IsSection(item, FieldSections); }))
        return Editor.SplitAfter(*last);
    return SectionStart(members, property.Visibility);
}

int TMemberPlacement::LineOfResClause(TVisibility visibility) {
    const auto members = MembersOf(Type, visibility);
    if (auto* last = LastOf(members, ckResClause)) return Editor.SplitAfter(*last);
    if (auto* last = LastOf(members, ckField)) return Editor.SplitAfter(*last);
    if (auto* next = FirstOf(members, {ckCodeSection, ckMethod, ckProperty, ckEvent})) return Editor.SplitBefore(*next);
    return SectionStart(members, visibility);
}

int TMemberPlacement::LineAt(const TNeighbour& neighbour) {
    return neighbour.IsBefore ? Editor.SplitAfter(*neighbour.Item) : Editor.SplitBefore(*neighbour.Item);
}

int TMemberPlacement::LineByKind(const TCodeItem& member) {
    if (auto* field = dynamic_cast<const TFieldItem*>(&member)) return LineOfField(*field);
    if (auto* method = dynamic_cast<const TMethodItem*>(&member)) return LineOfMethod(*method);
    if (member.Kind == ckResClause) return LineOfResClause(member.Visibility);
    if (member.Kind == ckVariantSection) return Editor.ClosingWord(Type).Line;
    return LineOfProperty(member);
}

static const TCodeItem* LastSection(const TClassItem& type, int line) {
    const TCodeItem* last = nullptr;
    for (auto& child : type.Children)
        if (child->Kind == ckVisibility && child->LineNr >= 0 && child->LineNr < line &&
            (!last || last->LineNr < child->LineNr))
            last = child.get();
    return last;
}

TVisibility TMemberPlacement::VisibilityAt(int line) const {
    auto* section = LastSection(Type, line);
    return section ? section->Visibility : scDefault;
}

static const TCodeItem* FirstPropertyNaming(const TClassItem& type, const TCodeItem& member) {
    const TCodeItem* first = nullptr;
    for (auto& child : type.Children) {
        auto* property = dynamic_cast<const TPropertyItem*>(child.get());
        if (property && property->LineNr >= 0 && NamesMember(*property, member) &&
            (!first || property->LineNr < first->LineNr))
            first = property;
    }
    return first;
}

bool TMemberPlacement::StandsBelow(int typeLine, const TMethodItem& method) const {
    if (auto* neighbour = NeighbourOf(method).Item) return neighbour->GetEndLine() > typeLine;
    if (method.Visibility == scDefault) return false;
    auto* next = SectionBehind(method.Visibility);
    return !next || next->LineNr > typeLine;
}

int TMemberPlacement::LineBelowType(int typeLine, TVisibility visibility) {
    const TCodeItem* next = nullptr;   // section
    for (auto& child : Type.Children)
        if (child->Kind == ckVisibility && child->LineNr > typeLine && (!next || child->LineNr < next->LineNr))
            next = child.get();
    if (!next) RefuseVariantPart(visibility);
    const int line = next ? Editor.SplitBefore(*next) : Editor.ClosingWord(Type).Line;
    return VisibilityAt(typeLine) == visibility ? line : AddSection(line, visibility, next ? *next : Type);
}

// Delphi wants a property below the members that it names, and a method below the types that it names.
int TMemberPlacement::LineOf(const TCodeItem& member) {
    auto* property = Editor.IsDelphi() ? FirstPropertyNaming(Type, member) : nullptr;
    auto* method = Editor.IsDelphi() && !property ? dynamic_cast<const TMethodItem*>(&member) : nullptr;
    if (method) {
        const auto names = UsedIdentifiers(method->GetDeclaration(), lanPascal);
        const int type = LineOfLastDeclared(names, Editor.Lines(), Type.LineNr + 1, Type.GetEndLine());
        const bool canStandBelow = method->Visibility != scDefault || VisibilityAt(type) == scDefault;
        if (type >= 0 && canStandBelow && !StandsBelow(type, *method)) return LineBelowType(type, method->Visibility);
    }
    if (!property) return LineByKind(member);
    auto* section = LastSection(Type, property->LineNr);
    const bool hasSectionAbove = member.Visibility == scDefault || std::ranges::any_of(Type.Children, [&](auto& child) {
                                     return child->Kind == ckVisibility && child->Visibility == member.Visibility &&
                                            child->LineNr >= 0 && child->LineNr < property->LineNr;
                                 });
    if (hasSectionAbove)
        if (const int line = LineByKind(member); line <= property->LineNr) return line;
    if (!section || section->Visibility == member.Visibility) return Editor.SplitBefore(*property);
    return AddSection(Editor.SplitBefore(*section), member.Visibility, *section);
}

int TMemberPlacement::LineBelowAccessors(TPropertyItem& property, int line) {
    const bool isAbove = std::ranges::any_of(Type.Children, [&](auto& child) {
        return child->LineNr >= line && !child->Name.empty() &&   // a section has none
               (SameText(child->Name, property.ReadSpec) || SameText(child->Name, property.WriteSpec));
    });
    if (!isAbove) return line;
    if (Type.IsInterface()) return Editor.ClosingWord(Type).Line;   // which has no sections
    if (property.Visibility == scDefault) property.Visibility = scPublic;
    RefuseVariantPart(property.Visibility);
    const int end = Editor.ClosingWord(Type).Line;
    return VisibilityAt(end) == property.Visibility ? end : AddSection(end, property.Visibility, Type);
}
