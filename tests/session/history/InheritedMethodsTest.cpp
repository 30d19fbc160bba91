#include "session/history/InheritedMethods.h"
#include "HistoryHost.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"

class InheritedMethods : public HistoryHost {
protected:
    InheritedMethods() {
        Write(L"Base.cs",
              L"class Base {\n  Base(int x) { }\n  virtual void Run() { }\n  virtual void Run(int x) { }\n}\n");
        Write(L"A.cs", L"class A : Base {\n  A() { }\n  override void Run(int x) { }\n  void Own() { }\n}\n"
                       L"class B : A {\n}\nclass C : B {\n  void Own() { }\n  override void Run(int x) { }\n}\n"
                       L"class D : E { void Run() { } }\nclass E : D { }\nclass F : None { void Run() { } }\n");
        Go(L"Base.cs");
        Go(L"A.cs");
    }
    // "File line" of what the method in that line inherits, or why it has none.
    std::wstring InheritedAt(int line) {
        auto* method = dynamic_cast<TMethodItem*>(FindChildItemAtLine(Link.GetModuleItem(), line));
        try {
            auto found = LocateInheritedMethod(*method);
            return found.FileName + L" " + std::to_wstring(found.Line);
        } catch (const EZERavuvException& error) {
            return error.Message();
        }
    }
    TModCacheCodeItemModel Model;
};

TEST_F(InheritedMethods, AreFoundInTheNearestAncestor) {
    const std::pair<int, const wchar_t*> cases[] = {
        {8, L"A.cs 3"},   // past a class without it
        {9, L"A.cs 2"},
        {2, L"Base.cs 3"},   // the one with the same parameters
        {1, L"Base.cs 1"},   // a constructor has another name
        {11, L"Recursion in inheritance chain locating D"},
        {13, L"Cannot locate ancestor \"None\""},
    };
    for (auto& [line, found] : cases)
        EXPECT_EQ(InheritedAt(line), found) << line;
}

// Between them stands another method of that name.
TEST_F(InheritedMethods, AreThoseThatTheMethodOverrides) {
    Write(L"A.cs", L"class A {\n  virtual void Run() { }\n  virtual int Size {\n    get { return 1; }\n  }\n}\n"
                   L"class B : A {\n  new void Run(int x) { }\n}\n"
                   L"class C : B {\n  override void Run() { }\n  override int Size {\n    get { return 2; }\n  }\n"
                   L"  override void Run(string x) { }\n}\n");
    Go(L"A.cs");
    EXPECT_EQ(InheritedAt(10), L"A.cs 1");
    EXPECT_EQ(InheritedAt(12), L"A.cs 2");   // an accessor leads to its property
    EXPECT_EQ(InheritedAt(14), L"A.cs 7");   // none has its parameters
}

// Two files have a type of that name, and the one opened last is another one than the code means.
TEST_F(InheritedMethods, AreThoseOfTheTypeThatTheCodeMeans) {
    const std::pair<const wchar_t*, const wchar_t*> files[] = {
        {L"N1.cs", L"namespace N.One { class Box<T> { void Run() { } } }"},
        {L"N2.cs", L"\nnamespace N.Two { class Box<T> { void Run() { } } }"},
        {L"U1.pas", L"unit U1; interface type\nTBox<T> = class\nprocedure Run;\nend; implementation end."},
        {L"U2.pas", L"unit U2; interface type TBox<T> = class\nprocedure Run;\nend; implementation end."},
    };
    const std::tuple<const wchar_t*, const wchar_t*, const wchar_t*> cases[] = {
        {L"C.cs", L"using N.One;\nclass C : Box<int> { void Run() { } }", L"N1.cs 0"},
        {L"C.cs", L"using N.Two;\nclass C : Box<int> { void Run() { } }", L"N2.cs 1"},
        {L"C.cs", L"using N.Two;\nclass C : One.Box<int> { void Run() { } }", L"N1.cs 0"},
        {L"C.cs", L"using T = N.Two; using N.One;\nclass C : T.Box<int> { void Run() { } }", L"N2.cs 1"},
        {L"U.pas", L"unit U; interface uses U1; type TC = class(TBox<Byte>)\nprocedure Run; end; implementation end.",
         L"U1.pas 2"},
        {L"U.pas",
         L"unit U; interface uses U1, U2; type TC = class(TBox<Byte>)\nprocedure Run; end; implementation end.",
         L"U2.pas 1"},
    };
    for (auto& [user, text, found] : cases)
        for (bool backwards : {false, true}) {
            Cache.ClearModules();
            for (int i = 0; i < 4; i++) {
                auto& [file, code] = files[backwards ? 3 - i : i];
                Write(file, code);
                Go(file);
            }
            Write(user, text);
            Go(user);
            EXPECT_EQ(InheritedAt(1), found) << Utf8(text);
        }

    Write(L"N2.cs", L"class Other { }");   // the only one that the user's file uses has lost it
    Write(L"C.cs", L"using N.Two;\nclass C : Box<int> { void Run() { } }");
    Go(L"C.cs");
    EXPECT_EQ(InheritedAt(1), L"N1.cs 0");
}
