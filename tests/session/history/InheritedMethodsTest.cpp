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
