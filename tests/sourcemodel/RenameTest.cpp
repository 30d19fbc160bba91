#include "rtl/system/Services.h"
#include "sourcemodel/model/CodeItems.h"
#include <gtest/gtest.h>

// A user who gives one answer to all questions.
struct TUser : TPrompts {
    TAnswer Answer = TAnswer::Ok;
    std::wstring Question;
    TAnswer Ask(const TQuestion& question) override {
        EXPECT_EQ(question.Kind, mtWarning);
        Question = question.Text;
        return Answer;
    }
};

// What renaming an item says: an error, a question, or nothing.
static std::string Rename(const TCodeItem& item, const std::wstring& newName) {
    TUser user;
    try {
        item.ValidateRename(item.Name, newName);
    } catch (const EZERavuvException& e) {
        return Utf8(e.Message());
    }
    if (user.Question.empty()) return "";
    user.Answer = TAnswer::Cancel;
    EXPECT_THROW(item.ValidateRename(item.Name, newName), EAbort);
    return Utf8(user.Question);
}

template <class T> static T& Named(T& item, std::wstring name) {
    item.Name = std::move(name);
    return item;
}

static TMethodItem& Method(TCodeItem& owner, std::wstring name, std::wstring parameters = {},
                           TMethodKind kind = mkMethod) {
    auto& method = Named(owner.Add<TMethodItem>(), std::move(name));
    method.Parameters = std::move(parameters);
    method.MethodKind = kind;
    return method;
}

TEST(Rename, InPascal) {
    TClassItem type;
    type.SetLanguage(&Chrome());
    auto& field = Named(type.Add<TFieldItem>(), L"Count");
    auto& run = Method(type, L"Run", L"a: Integer", mkFunction);
    Method(type, L"Go", L"b: Integer", mkProcedure);
    Method(type, L"Stop", L"a: string", mkProcedure);
    auto& clause = Named(type.Add<TResClauseItem>(), L"IFoo.Go");
    const struct {
        const TCodeItem& Item;
        const wchar_t* Name;
        const char* Result;
    } cases[] = {
        {run, L"RUN", ""},
        {run, L"count", "\"count\" already exists"},
        {run, L"begin", "\"begin\" is not a valid identifier"},
        {run, L"&begin", ""},
        {run, L"Go", "A method named Go with identical parameter signature already exists. Continue?"},
        {run, L"Stop", "A method named Stop with a different signature already exists. Continue?"},
        {run, L"Run<T>", ""},
        {run, L"Run<T", "\"Run<T\" is not a valid identifier"},
        {type, L"TMap<K; V: class>", ""},
        {clause, L"IFoo<T>.Run", ""},
        {clause, L"IFoo.", "\"\" is not a valid identifier"},
        {field, L"Sum, Run", "\"Run\" already exists"},
        {field, L"Sum, Count", ""},
        {field, L",,", "\",,\" is not a valid field name identifier"},
    };
    for (auto& c : cases)
        EXPECT_EQ(Rename(c.Item, c.Name), c.Result);
    EXPECT_TRUE(run.CanMoveTo(nullptr));
    EXPECT_FALSE(run.CanMoveTo(&type));
}

TEST(Rename, PascalIndexers) {
    TClassItem type;
    auto add = [&](const wchar_t* name, const wchar_t* parameters) -> TPropertyItem& {
        auto& property = Named(type.Add<TPropertyItem>(), name);
        property.ArrayStr = parameters;
        property.Directives = {prArray, prDefaultArray};
        return property;
    };
    add(L"Items", L"Index: Integer");
    add(L"Items", L"Name: string");
    EXPECT_EQ(Rename(add(L"A", L"c: Char"), L"Items"), "An indexer property named Items already exists. Continue?");
    EXPECT_EQ(Rename(add(L"B", L"i: Integer"), L"Items"),
              "An indexer property named Items with identical signature already exists. Continue?");
}

TEST(Rename, InCSharp) {
    TModuleItem module;
    module.SetLanguage(&CSharp());
    auto& space = Named(module.Add<TNameSpaceItem>(), L"A");
    Named(module.Add<TNameSpaceItem>(), L"B.C");
    auto& type = Named(space.Add<TClassItem>(), L"Foo");
    auto& run = Method(type, L"Run");
    auto& plus = Method(type, L"+", L"Foo a, Foo b", mkOperator);
    auto& indexer = Named(type.Add<TPropertyItem>(), L"this");
    indexer.SetDirective(prArray, true);
    auto& first = Method(type, L"Foo", L"", mkConstructor);
    first.SetDirective(pdStatic, true);
    const struct {
        const TCodeItem& Item;
        const wchar_t* Name;
        const char* Result;
    } cases[] = {
        {space, L"B.C", "namespace B.C already exists. Accept anyway?"},
        {space, L"B..C", "\"B..C\" is not a valid identifier"},
        {type, L"Map<K, V>", ""},
        {type, L"N.Map", "\"N.Map\" is not a valid identifier"},
        {run, L"run", ""},
        {run, L"IDo<int>.Run<T>", ""},
        {run, L"class", "\"class\" is not a valid identifier"},
        {plus, L"++", ""},
        {plus, L"+++", "\"+++\" is not a valid operator"},
        {indexer, L"IList<T>.this", ""},
        {indexer, L"Items", "Invalid indexer name"},
    };
    for (auto& c : cases)
        EXPECT_EQ(Rename(c.Item, c.Name), c.Result);
    EXPECT_FALSE(indexer.CanRename());
    EXPECT_FALSE(plus.CanRename());

    auto& second = Method(type, L"Other", L"int a", mkConstructor);
    EXPECT_EQ(Rename(second, L"Foo"), "") << "a static constructor is no overload";
    second.SetDirective(pdStatic, true);
    EXPECT_EQ(Rename(second, L"Foo"), "A static constructor already exists");
}
