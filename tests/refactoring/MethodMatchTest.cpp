#include "refactoring/MethodMatch.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <gtest/gtest.h>

static std::vector<TMethodKey> KeysOf(const TModuleItem& module, const wchar_t* type) {
    std::vector<TMethodKey> keys;
    for (auto& child : module.FindItemByName(type, ClassKinds)->Children)
        keys.push_back(MethodKeyOf(dynamic_cast<TMemberItem&>(*child)));
    return keys;
}

// "Run(int)=Run(int)", a line for each pair
static std::wstring Matched(const std::wstring& members, const std::wstring& wanted, TLines* errors = nullptr) {
    auto explorer = NewExplorer(lanCSharp);
    explorer->Explore(L"class A { " + members + L" } interface B { " + wanted + L" }");
    auto textOf = [](const TMemberItem* item) {
        auto* method = dynamic_cast<const TMethodItem*>(item);
        return method ? method->Name + L"(" + method->Parameters + L")" : item ? item->Name : L"-";
    };
    TLines pairs;
    for (auto& [left, right] : MatchMethods(KeysOf(*explorer->ModuleItem, L"A"), KeysOf(*explorer->ModuleItem, L"B"),
                                            lanCSharp, [&](auto&message, auto&) {
                                                if (errors) errors->push_back(message);
                                            }))
        pairs.push_back(textOf(left) + L"=" + textOf(right));
    std::sort(pairs.begin(), pairs.end());
    return JoinStrings(pairs, L"; ");
}

TEST(MethodMatch, PairsMembersByNameParametersAndResult) {
    EXPECT_EQ(Matched(L"void F(int a) { } void F(string b) { }", L"void F(string x);"),
              L"F(int a)=-; F(string b)=F(string x)");
    EXPECT_EQ(Matched(L"void F(int a) { } void f() { }", L"void F(string x); void G();"),
              L"-=G(); F(int a)=F(string x); f()=-");
    EXPECT_EQ(Matched(L"int F(int a) { } string F(long a) { }", L"string F(char x); int F(byte x);"),
              L"F(int a)=F(byte x); F(long a)=F(char x)");
    TLines errors;
    EXPECT_EQ(Matched(L"void F(int a) { } void F(long a) { }", L"void F(char x); void F(byte x);", &errors),
              L"F(int a)=F(char x); F(long a)=F(byte x)");
    EXPECT_EQ(errors, TLines{L"Cannot unambiguously match overloaded methods"});
}
