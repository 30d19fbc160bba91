#include "engine/pascal/EntityCopier.h"
#include "engine/editor/EntityLines.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/parsers/PascalWords.h"

static constexpr TCodeItems TypeKinds = ClassKinds + DelegateKinds + TCodeItems{ckEnum, ckUnhandledType};

bool IsCopiedPascalEntity(const TCodeItem& item) {
    return (TypeKinds + TCodeItems{ckUses, ckProcedure}).Has(item.Kind);
}

static void AddWithLine(TItemList& entities, TCodeItem* item) {
    if (item && item->LineNr >= 0) AddOnce(entities, item);
}

// Routines come with their declaration, and with their bodies in all branches of a conditional.
static TItemList CollectEntities(const TItemList& items) {
    TItemList entities;
    for (auto* item : items) {
        if (auto* routine = dynamic_cast<TProcData*>(item)) {
            AddWithLine(entities, routine->DeclRef);
            for (auto* body : routine->DeclOrSelf().Bodies())
                AddWithLine(entities, body);
        }
        if (IsCopiedPascalEntity(*item)) AddWithLine(entities, item);
    }
    SortByPosition(entities);
    return entities;
}

static TItemList CollectMethodBodies(const TItemList& entities) {
    std::vector<TProcItem*> methods;
    for (auto* entity : entities)
        if (auto* type = dynamic_cast<TClassItem*>(entity)) type->CollectMethodImpls(methods);
    TItemList bodies;
    for (auto* method : methods)
        AddWithLine(bodies, method);
    SortByPosition(bodies);
    return bodies;
}

bool IsBehindTypeWord(const TCodeItem& item, const TLines& source) {
    const auto& line = source[size_t(item.LineNr)];
    return TypeKinds.Has(item.Kind) &&
           SameText(Trim(line.substr(0, size_t(std::max(item.ItemStartPos - 1, 0)))), L"type");
}

TLines SourceOfEntity(const TCodeItem& item, const TLines& source, const TConditionals& conditionals) {
    const auto own = OwnLines(item, conditionals);
    TLines lines(source.begin() + own.Start.Line, source.begin() + own.End.Line);
    const bool sharesLine = !FindOverlappingEntities(item).empty();
    if (!sharesLine && !IsBehindTypeWord(item, source)) return lines;
    if (sharesLine && own.End.Line == item.GetEndLine() + 1)
        lines.back().resize(std::min(lines.back().size(), size_t(item.EndPos)));
    auto& line = lines[size_t(item.LineNr - own.Start.Line)];
    line.erase(LeadingWhiteSpaceCount(line), size_t(item.ItemStartPos) - 1 - LeadingWhiteSpaceCount(line));
    return lines;
}

TLines SourceOfEntity(const TCodeItem& item, const TLines& source, const TSharedConditions& conditions) {
    if (conditions.Of(item).empty()) return SourceOfEntity(item, source, conditions.Conditionals);
    const auto lines = conditions.LinesOf(item);
    return {source.begin() + lines.Start.Line, source.begin() + lines.End.Line};
}

TLines CommentsBehind(const TCodeItem& item, const TLines& source) {
    TLines comments;
    TCodeReader reader(source, lanPascal, {item.GetEndLine(), item.EndPos});
    while (reader.Next() == tkComment && reader.Start().Line == item.GetEndLine())
        comments.emplace_back(reader.Token());
    return comments;
}

bool IsHeadlineOf(std::wstring_view className, const std::wstring& line) {
    const auto text = Trim(line);
    if (text.empty() || std::wstring_view(L"{(/").find(text[0]) == std::wstring_view::npos) return false;
    TCodeReader reader({text}, lanPascal);
    if (reader.Next() != tkComment || reader.Token() != text) return false;
    const auto words = FirstWords(text), name = FirstWords(className);   // neither has type parameters
    return words.size() == 1 && name.size() == 1 && SameText(words[0], name[0]);
}

int HeadlineAbove(const TCodeItem& method, const TLines& source) {
    auto* body = dynamic_cast<const TMethodImplItem*>(&method);
    int line = method.GetFirstLine() - 1;
    while (line > 0 && IsBlank(source[size_t(line)]))
        line--;
    return body && line >= 0 && IsHeadlineOf(body->BaseClass, source[size_t(line)]) ? line : -1;
}

void TakeHeadline(TCodeItem& method, const TLines& source) {
    if (const int line = HeadlineAbove(method, source); line >= 0) method.PrologLine = line;
}

// All of the class goes, and with it the conditions in it. Its bodies have to keep theirs.
static void CheckConditionsOfBodies(const TClassItem& type, const TSharedConditions& ofBodies) {
    for (auto& child : type.Children) {
        if (auto* nested = dynamic_cast<const TClassItem*>(child.get())) CheckConditionsOfBodies(*nested, ofBodies);
        auto* method = dynamic_cast<const TMethodItem*>(child.get());
        if (!method || !method->ImplRef || method->LineNr < 0) continue;
        for (auto& branch : ofBodies.Conditionals.BranchesAt(method->LineNr))
            if (branch.Of->First() > type.LineNr) ofBodies.CheckKeeps(*method->ImplRef, branch.Of->Text);
    }
}

// The bodies of a class, or the class of a body
static TItemList OtherHalves(const TCodeItem& item) {
    std::vector<TProcItem*> bodies;
    if (auto* type = dynamic_cast<const TClassItem*>(&item)) type->CollectMethodImpls(bodies);
    TItemList halves(bodies.begin(), bodies.end());
    auto* body = dynamic_cast<const TMethodImplItem*>(&item);
    if (body && body->DeclRef) AddOnce(halves, body->DeclRef->GetOwnerClass());
    return halves;
}

// One half without the other doesn't compile: when its own conditional stays with other code, it gets that of the other half.
static TLines WithLostConditions(const TCodeItem& item, const TLines& lines, const TLines& source,
                                 const TSharedConditions& conditions) {
    for (auto* half : OtherHalves(item)) {
        const auto branches = conditions.Of(*half);
        const bool areLost = std::ranges::all_of(branches,
                                                 [&](auto& branch) { return conditions.Loses(item, branch.Of->Text); });
        if (!branches.empty() && areLost) return conditions.Around(*half, source).Around(lines);
    }
    return lines;
}

namespace {
class TWriter {
public:
    TWriter(const TLines& source, const TSharedConditions& conditions) : Source(source), Conditions(conditions) {}
    void Add(std::initializer_list<const wchar_t*> lines) { Lines.insert(Lines.end(), lines.begin(), lines.end()); }
    void AddEntities(const TItemList& entities, TVisibilities side);
    void AddBodies(const TItemList& methods) {
        for (auto* method : methods)
            AddEntity(*method);
    }
    TLines Lines;

private:
    void AddEntity(const TCodeItem& item) {
        if (Conditions.GoesAlong(item)) return;
        auto lines = SourceOfEntity(item, Source, Conditions);
        const int headline = HeadlineAbove(item, Source), first = Conditions.LinesOf(item).Start.Line;
        if (headline >= 0 && headline < first) lines.insert(lines.begin(), {Source[size_t(headline)], L""});
        lines = WithLostConditions(item, lines, Source, Conditions);
        Lines.insert(Lines.end(), lines.begin(), lines.end());
        Lines.emplace_back();
    }
    const TLines& Source;
    const TSharedConditions& Conditions;
};

void TWriter::AddEntities(const TItemList& entities, TVisibilities side) {
    bool inTypes = false;
    for (auto* entity : entities) {
        if (!side.Has(entity->Visibility)) continue;
        bool isType = TypeKinds.Has(entity->Kind);
        if (isType && !inTypes) Lines.emplace_back(L"type");
        inTypes = isType;
        AddEntity(*entity);
    }
}
}

TLines CopyPascalEntities(const TItemList& items, TCopyKind kind, const TLines& source) {
    if (kind == copyNamespace || kind == copyEnum) throw EZERavuvException(L"NotImplemented:");
    constexpr TVisibilities hidden = scStrictPrivate, visible{scDefault, scPrivate,   scStrictProtected, scProtected,
                                                              scPublic,  scPublished, scAutomated};
    const auto entities = CollectEntities(items), bodies = CollectMethodBodies(entities);
    auto all = entities;
    all.insert(all.end(), bodies.begin(), bodies.end());
    const TConditionals conditionals(source, lanPascal);
    const TSharedConditions conditions(all, conditionals);
    conditions.CheckBranches();
    for (auto* entity : entities)
        if (auto* type = dynamic_cast<const TClassItem*>(entity)) CheckConditionsOfBodies(*type, conditions);
    TWriter writer(source, conditions);
    writer.Lines.push_back(WriteCopyBufferHeader({kind, lanPascal}));
    if (kind == copyProcedure) {
        writer.AddEntities(entities, hidden + visible);
        return writer.Lines;
    }
    writer.Add({L"unit _LW_Copy_Buffer_;", L"", L"interface", L""});
    writer.AddEntities(entities, visible);
    writer.Add({L"", L"implementation", L""});
    writer.AddEntities(entities, hidden);
    writer.Add({L""});
    writer.AddBodies(bodies);
    writer.Add({L"end."});
    return writer.Lines;
}
