/*
 * Builds small trees of code items by hand and checks what the model derives from them: shifted
 * lines, lookup by position, names taken from the surroundings, a module's list of types, sorting,
 * copying, regions, message groups and units of a uses clause. Place gives an item its range, and
 * TSampleModule puts several such items into a module from which the first two tests start. The
 * tests share no objects, so they can run in any order.
 */
#include "sourcemodel/model/CodeItems.h"
#include "rtl/system/Services.h"
#include "shared/text/Dictionary.h"
#include <gtest/gtest.h>

// Makes the header as long as the first line alone and leaves PrologLine and BlockPos as they
// were. Returns the item it got, so a call can wrap Add and still yield the concrete type.
template <class T> static T& Place(T& item, std::wstring name, int firstLine, int lastLine, int column = 1) {
    item.Name = std::move(name);
    item.LineNr = firstLine;
    item.HeaderEndLineValue = firstLine;
    item.EndLineValue = lastLine;
    item.SetStartPos(column);
    return item;
}

// Walks the tree depth first and reads the raw fields, so unset values are compared too. Block and
// routine lines are added only where they exist, so a block that got lost changes the length of
// the list as well as its contents.
static void ListLines(const TCodeItem& item, std::vector<int>& lines) {
    lines.insert(lines.end(), {item.LineNr, item.PrologLine, item.HeaderEndLineValue, item.EndLineValue});
    if (item.BlockPos) lines.insert(lines.end(), {item.BlockPos->OpenLine, item.BlockPos->CloseLine});
    if (auto* routine = dynamic_cast<const TProcItem*>(&item))
        lines.insert(lines.end(), {routine->BeginLineValue, routine->BodyEndLineValue});
    for (auto& child : item.Children)
        ListLines(*child, lines);
}

struct TSampleModule : TModuleItem {
    // Members are initialized in the order they are declared, so Class has to stay above the
    // methods that are added to it. The references point to items which the tree owns.
    TClassItem& Class = Place(Add<TClassItem>(), L"TFoo", 5, 20);
    TMethodItem& Above = Place(Class.Add<TMethodItem>(), L"Above", 7, 7);
    TMethodItem& Run = Place(Class.Add<TMethodItem>(), L"Run", 10, 12);
    TMethodItem& Stop = Place(Class.Add<TMethodItem>(), L"Stop", 13, 18);
    TSampleModule() {
        EndLineValue = 30;
        IntfLineNr = 1;
        ImplLineNr = 22;
        RootRegion.BeginLine = 0;
        RootRegion.EndLine = 30;
        RootRegion.Add(L"a", 10).EndLine = 20;
        Stop.BlockPos = TBlockPos{14, 1, 18, 1};
        Stop.BeginLineValue = 14;
        Stop.BodyEndLineValue = 18;
    }
    std::vector<int> Lines() const {
        std::vector<int> lines{IntfLineNr, ImplLineNr, RootRegion.Regions[0]->BeginLine,
                               RootRegion.Regions[0]->EndLine};
        ListLines(*this, lines);
        return lines;
    }
};

TEST(CodeItem, FollowsItsLines) {
    TSampleModule module;
    const auto before = module.Lines();
    module.ShiftLinesDown(nullptr, 8, 2);
    EXPECT_EQ(module.Above.LineNr, 7);
    EXPECT_EQ(module.Stop.BlockPos->OpenLine, 16);
    EXPECT_EQ(module.ImplLineNr, 24);
    EXPECT_EQ(module.RootRegion.Regions[0]->BeginLine, 12);
    // The same arguments in the other direction must restore each listed number.
    module.ShiftLinesUp(nullptr, 8, 2);
    EXPECT_EQ(module.Lines(), before);

    // When an item is passed, its own end line stays at 30, but lines inside it still move, such
    // as the interface from 1 to 3.
    module.ShiftLinesDown(&module, 0, 2);   // a longer comment above it
    EXPECT_EQ(module.EndLineValue, 30);
    EXPECT_EQ(module.IntfLineNr, 3);
    module.ShiftLinesUp(&module, 0, 2);
    EXPECT_EQ(module.Lines(), before);

    // The given line itself is affected: Run starts at 10 and goes to 7, even though that is above
    // the given line. Stop goes from 13 to 10.
    module.ShiftLinesUp(&module.Class, 10, 3);
    EXPECT_EQ(module.Class.EndLineValue, 20) << "its own lines are the caller's";
    EXPECT_EQ(module.Run.LineNr, 7) << "not clamped";
    EXPECT_EQ(module.Stop.LineNr, 10);
    // An unset line stays -1 and does not become -4.
    EXPECT_EQ(module.Stop.PrologLine, -1);
}

TEST(CodeItem, IsFoundByItsPlace) {
    TSampleModule module;
    module.Stop.HeaderEndPos = 10;
    auto& local = Place(module.Stop.Add<TFieldItem>(), L"a", 14, 14, 5);
    auto& second = Place(module.Stop.Add<TFieldItem>(), L"b", 14, 14, 8);
    EXPECT_EQ(module.FindItemAt(14, 9), &second);
    EXPECT_EQ(module.FindItemAt(14, 3), &local);
    EXPECT_EQ(module.FindItemAt(14, 0), &module.Stop) << "before its body";
    EXPECT_EQ(module.FindItemAt(8, 0), &module.Class);
    EXPECT_EQ(module.FindItemAt(31, 0), nullptr);
    EXPECT_EQ(module.FindItemAtLine(14), &local);
    // Only children count here, so a line that is inside the module alone gives null.
    EXPECT_EQ(FindChildItemAtLine(module, 25), nullptr);
    EXPECT_EQ(FindEntityItem(&local), &module.Stop);

    // The body is a direct child of the module. DeclRef leads from it to the declaration, whose
    // class then becomes the container.
    auto& body = Place(module.Add<TMethodImplItem>(), L"Run", 24, 26);
    body.DeclRef = &module.Run;
    auto at = FindEntityAt(module, 25, 0);
    EXPECT_EQ(at.Entity, &module.Run);
    EXPECT_EQ(at.Container, &module.Class);
}

TEST(CodeItem, HasNamesInItsSurroundings) {
    TModuleItem module;
    module.SetLanguage(&CSharp());
    auto& space = Place(module.Add<TNameSpaceItem>(), L"A.B", 0, 9);
    auto& outer = Place(space.Add<TClassItem>(), L"Map<K, V>", 0, 9);
    // The arity name keeps the number of type parameters but not their names, so two of them give
    // Map<,>.
    outer.SetArityName(L"Map", 2);
    auto& inner = Place(outer.Add<TClassItem>(), L"Node", 0, 9);
    EXPECT_EQ(inner.GetFullName(), L"A.B.Map<K, V>.Node");
    EXPECT_EQ(inner.GetFullArityName(), L"A.B.Map<,>.Node");
    EXPECT_EQ(inner.GetClassQualifiedName(), L"Map<K, V>.Node");
    EXPECT_EQ(inner.GetOwnerClass(), &outer);

    TMethodItem dialogs;   // not in the tree, but as good as there
    // Language and module are found through DetachedOwner, but the container name stays empty.
    dialogs.DetachedOwner = &inner;
    EXPECT_TRUE(dialogs.IsCSharp());
    EXPECT_EQ(dialogs.GetModule(), &module);
    EXPECT_EQ(dialogs.GetContainerName(), L"");

    for (auto name : {L"Form1", L"Form2", L"List<T>"})
        inner.Add<TClassItem>().Name = name;
    // The number at the end is counted up past the taken Form2. Names differ by case in C#, so
    // form1 is free, and for a generic name the number goes before the type parameters.
    EXPECT_EQ(inner.UniqueChildName(L"Form1"), L"Form3");
    EXPECT_EQ(inner.UniqueChildName(L"form1"), L"form1");
    EXPECT_EQ(inner.UniqueChildName(L"List<T>"), L"List1<T>");
}

TEST(CodeItem, ModulesListTheirTypesWhileTheyLive) {
    TModuleItem module, other;
    auto type = std::make_unique<TClassItem>();
    auto& inner = type->Add<TEnumItem>();
    // Types enter the list when their tree joins a module, nested ones included, in tree order.
    EXPECT_TRUE(module.AllItems().empty());
    auto& outer = module.AddChild(std::move(type));
    auto& last = module.Add<TDelegateItem>();
    EXPECT_EQ(module.AllItems(), (std::vector<TCodeItem*>{&outer, &inner, &last}));

    outer.SetParent(other);
    EXPECT_EQ(module.AllItems(), std::vector<TCodeItem*>{&last});
    EXPECT_EQ(other.AllItems().size(), 2u);
    // RemoveChild hands the item to the caller, so here it is destroyed after it has left the
    // module and the list must not hold it any more.
    auto kept = other.RemoveChild(outer);
    other.ClearChildren();
    kept.reset();
    EXPECT_TRUE(other.AllItems().empty());
}

TEST(CodeItem, SortsOverloadsAmongOthersOfTheirName) {
    TClassItem type;
    type.Add<TMethodItem>().Parameters = L"b: string";
    type.Add<TFieldItem>();
    type.Add<TMethodItem>().Parameters = L"a: Integer";
    // With equal names the order has to come from the rest: the field goes first, then the methods
    // by their parameters, which were added in reverse.
    for (auto& child : type.Children)
        child->Name = L"A";
    type.SortChildren([](auto& a, auto& b) { return a.CompareName(b) < 0; });
    EXPECT_EQ(type.GetFirstChild()->Kind, ckField);
    EXPECT_EQ(static_cast<TMethodItem*>(type.GetLastChild())->Parameters, L"b: string");
}

TEST(CodeItem, CopiesAndDescribesItself) {
    TModuleItem module;
    auto& method = Place(module.Add<TMethodItem>(), L"Run", 3, 9);
    auto& body = module.Add<TMethodImplItem>();
    method.ImplRef = &body;
    method.Parameters = L"a: Integer";
    method.Visibility = scPublic;
    // Hint and documentation are set on the body only. The method finds them through ImplRef, and
    // the copy gets the hint as its own.
    body.HintDirectives = hdDeprecated;
    body.DocLines = {L"runs"};
    EXPECT_EQ(method.GetDocLines(), TLines{L"runs"});

    TMethodItem copy;
    copy.Assign(method);
    EXPECT_EQ(copy.LineNr, 3);
    EXPECT_EQ(copy.HintDirectives, THintDirectives(hdDeprecated));

    TDictionary properties;
    method.WriteProperties(properties);
    EXPECT_EQ(properties.Value(L"Declaration"), L"procedure Run(a: Integer);");
    EXPECT_EQ(properties.Value(L"Visibility"), L"scPublic");
    EXPECT_EQ(properties.Value(L"EndLine"), L"9");
    // A reference is written as a key with an empty value, hence the second check that the key
    // exists.
    EXPECT_EQ(properties.Value(L"ImplRef"), L"");
    EXPECT_TRUE(properties.Contains(L"ImplRef"));
}

TEST(Regions, AreFoundByLinesAndItems) {
    TModuleItem module;
    module.RootRegion.EndLine = 40;
    auto& outer = module.RootRegion.Add(L"outer", 10);
    auto& inner = outer.Add(L"inner", 12);
    outer.EndLine = 20;
    inner.EndLine = 15;
    auto& inInner = Place(module.Add<TProcData>(), L"a", 13, 14);
    auto& halfOut = Place(module.Add<TProcData>(), L"c", 19, 22);
    auto& declaration = Place(module.Add<TProcData>(), L"d", 30, 30);
    module.LinkItemsAndRegions();
    // The module counts as the first item of both regions, and halfOut as the last of outer
    // because it starts at 19, although it ends at 22.
    EXPECT_EQ(outer.FirstItem, &module);
    EXPECT_EQ(outer.LastItem, &halfOut);
    EXPECT_EQ(inner.FirstItem, &module);
    // The end line still belongs to a region: 15 is in inner, 16 only in outer.
    EXPECT_EQ(module.FindRegionAtLine(15), &inner);
    EXPECT_EQ(module.FindRegionAtLine(16), &outer);
    EXPECT_EQ(module.FindRegionAtLine(21), &module.RootRegion);
    EXPECT_EQ(module.FindRegionAtLine(41), nullptr);

    EXPECT_TRUE(module.IsInRegion(halfOut));
    EXPECT_FALSE(module.IsInRegion(declaration));
    declaration.ImplRef = &inInner;
    EXPECT_TRUE(module.IsInRegion(declaration));
}

TEST(Messages, AreGroupedAsOftenAsWanted) {
    TMessagesItem messages;
    EXPECT_EQ(messages.HighestSeverity(), msgInformation);
    auto add = [&](const wchar_t* category, const wchar_t* text) {
        messages.AddMessage(text, 1, msgWarning).Category = category;
    };
    add(L"b", L"1");
    add(L"A", L"2");
    add(L"B", L"3");
    add(L"", L"4");
    messages.GroupByCategory();
    // Added after the first grouping, this message must join the existing group b instead of
    // opening another. Groups ignore case, so b and B share one, and the message without a
    // category stays at the top.
    add(L"b", L"5");
    messages.GroupByCategory();
    EXPECT_EQ(messages.GetMessagesText(), L"4\r\n");
    ASSERT_EQ(messages.GetChildCount(), 2);
    EXPECT_EQ(static_cast<TMessagesItem*>(messages.GetFirstChild())->Category, L"A");
    EXPECT_EQ(static_cast<TMessagesItem*>(messages.GetLastChild())->GetMessagesText(), L"1\r\n3\r\n5\r\n");
    EXPECT_EQ(messages.AddMessageAt(L"What", 3, msgError, 7).Text, L"What in line 3 col 7");
}

TEST(UsesClause, ListsUnits) {
    TUsesClause clause;
    clause.Units = {{L"A", L"a.pas"}, {L"B", L""}, {L"C", L"c.pas"}};
    // Units are removed regardless of case, and an unknown name changes nothing.
    clause.RemoveUnit(L"b");
    clause.RemoveUnit(L"x");
    EXPECT_EQ(clause.Units, (std::vector<TUsesClause::TUnit>{{L"A", L"a.pas"}, {L"C", L"c.pas"}}));
    TDictionary properties;
    clause.WriteProperties(properties);
    EXPECT_EQ(properties.Value(L"Units"), L"A\\N\\LC\\N\\L");
}
