#include "shared/files/Paths.h"
#include "sourcemodel/cache/CacheTest.h"

struct KnownTypes : TCacheTest {
    TPath File = ProductLocalAppDataDir() + Name + L"_known_modules.xml";
    void TearDown() override {
        TCacheTest::TearDown();
        RemoveFile(File);
        RemoveFile(TPath(File) += ".bad");
    }

    // A cache in one run of the host.
    struct TRun : TModuleCache {
        explicit TRun(const KnownTypes& test) {
            KnownModules.CacheName = test.Name;
            PersistentModuleInfo = true;
            KnownModules.Load();
        }
    };

    std::wstring Find(std::wstring_view name, TTypeSearch search = tsByName, TSourceLanguageKind language = lanCSharp) {
        std::wstring found;
        for (auto& type : Model.FindTypes(language, name, ClassKinds, search))
            found += type.Name + L"@" + TPath(type.FileName).filename().wstring() + L" ";
        return found;
    }
};

TEST_F(KnownTypes, AreFoundInTheNextRun) {
    auto a = Write("A.cs", "interface IA { } class Base<T> { } class A : Base<int>, IA, IB { class Inner { } }");
    auto u = Write("U.pas", "unit U; interface type TFoo = class(TBar) end; implementation end.");
    {
        TRun cache(*this);
        for (auto& file : {a, u})
            cache.EnsureModuleCurrent(*cache.FindOrAdd(file));
        EXPECT_EQ(Find(L"A"), L"A@A.cs ");
    }
    {
        TRun cache(*this);
        EXPECT_EQ(Find(L"A") + Find(L"a") + Find(L"Base<>") + Find(L"Inner"), L"A@A.cs Base<>@A.cs Inner@A.cs ");
        EXPECT_EQ(Find(L"IB", tsByInterface), L"A@A.cs ");
        EXPECT_EQ(Find(L"tbar", tsByAncestor, lanPascal), L"TFoo@U.pas ");
        EXPECT_EQ(Model.FindDeclaringModule(lanPascal, L"TFOO", ckClass, true), L"U");
        EXPECT_EQ(Model.CollectTypeNames(ckInterface, lanCSharp), TLines{L"IA"});

        Host.Buffers[a] = L"class A { }";   // who has the module itself knows more
        cache.EnsureModuleCurrent(*cache.FindOrAdd(a));
        EXPECT_EQ(Find(L"A"), L"A@A.cs ");
        cache.KnownModules.Modules(lanPascal).begin()->second.SetDisabled(true);
        cache.KnownModules.ExcludedPackages.Add(L"Vcl");
    }
    RemoveFile(a);
    RemoveFile(u);
    {
        TRun cache(*this);
        EXPECT_EQ(Find(L"A") + Find(L"TFoo", tsByName, lanPascal), L"");
        ASSERT_EQ(cache.KnownModules.Modules(lanPascal).size(), 1u);   // the user's choice stays
        EXPECT_TRUE(cache.KnownModules.Modules(lanPascal).begin()->second.Disabled);
        EXPECT_EQ(cache.KnownModules.ExcludedPackages, TLines{L"Vcl"});
        cache.KnownModules.Clear();
    }
    EXPECT_EQ(LoadBytes(File).find("name="), std::string::npos);   // saved also when nothing is left
}

TEST_F(KnownTypes, ComeWithTheRoutinesOfUsedUnits) {
    TModuleCache cache;
    auto open = [&](const std::string& name, const std::string& text) -> const TModuleItem& {
        return cache.GetParsedModule(*cache.FindOrAdd(Write(name + ".pas", "unit " + name + text)));
    };
    open("Other", "; interface procedure Skip;\nimplementation end.");
    open("Scan", "; interface procedure Skip(var P: Integer);\nimplementation procedure Hidden; begin end; end.");
    auto& user = open("U", "; interface\nimplementation uses SCAN; procedure Skip(A: Byte); begin end; end.");
    EXPECT_EQ(Model.CollectUsedRoutines(user, L"skip"), TLines{L"var P: Integer"});
    EXPECT_EQ(Model.CollectUsedRoutines(user, L"Hidden"), TLines());
}

TEST_F(KnownTypes, AreReadWhileTheHostGoesOn) {
    auto a = Write("A.cs", "class A { }");
    {
        TRun cache(*this);
        cache.EnsureModuleCurrent(*cache.FindOrAdd(a));
    }
    {
        TModuleCache cache;
        cache.KnownModules.CacheName = Name;
        cache.KnownModules.LoadInBackground();
        EXPECT_EQ(Find(L"A"), L"");
        EXPECT_TRUE(Pump([&] { return Find(L"A") == L"A@A.cs "; }));
    }
    TKnownModulesCache goesAtOnce;
    goesAtOnce.CacheName = Name;
    goesAtOnce.LoadInBackground();
}

TEST_F(KnownTypes, OfTwoHostsStay) {
    const auto a = Write("A.cs", "class A { }"), b = Write("B.cs", "class B { }");
    {
        auto first = std::make_unique<TRun>(*this);
        first->EnsureModuleCurrent(*first->FindOrAdd(a));
        TKnownModulesCache second;
        second.CacheName = Name;
        second.Load();
        first.reset();
        TKnownModule other{TCachedTypeList(true)};
        other.Types.Assign({{L"B", ckClass}});
        second.Modules(lanCSharp).emplace(b, other);
        second.SaveIfAny();
    }
    TRun next(*this);
    EXPECT_EQ(Find(L"A") + Find(L"B"), L"A@A.cs B@B.cs ");
}

TEST_F(KnownTypes, SetADamagedFileAside) {
    for (auto* bytes : {"no xml", "<?xml version=\"1.0\"?><!DOCTYPE presets><presets/>"}) {
        SaveBytes(File, bytes);
        { TRun cache(*this); }
        EXPECT_EQ(Prompts.Errors.size(), 1u);
        Prompts.Errors.clear();
        EXPECT_EQ(LoadBytes(TPath(File) += ".bad"), bytes);
        { TRun cache(*this); }
        EXPECT_TRUE(Prompts.Errors.empty());
    }
}

TEST_F(KnownTypes, BringInheritedMethods) {
    TModuleCache cache;
    TLines files{
        Write("A.cs", "class A : N.B { void M() { } A(int a) { } }"),
        Write("B.cs", "namespace N { class B : C<N.Some> { B(int b) { } void Other() { } } delegate void D(int a); }"),
        Write("C.cs", "class C<T> : A { void M(int c) { } void M(string c) { } }")};
    for (auto& file : files)
        cache.EnsureModuleCurrent(*cache.FindOrAdd(file));
    auto& a = static_cast<TClassItem&>(*cache.FindOrAdd(files[0])->ModuleItem().AllItems()[0]);
    // So each look parses
    for (auto& file : files)
        cache.MarkModuleModified(*cache.FindOrAdd(file));

    auto inherited = [&](int child) {
        TCustomCodeItem target;
        target.SetLanguage(&CSharp());
        Model.CollectInheritedMethods(a, static_cast<TMethodItem&>(*a.Children[size_t(child)]), target);
        std::wstring found;
        for (auto& item : target.Children)
            found += item->Name + L"(" + static_cast<TMethodItem&>(*item).Parameters + L")";
        return found;
    };
    EXPECT_EQ(inherited(0), L"M(int c)M(string c)");
    EXPECT_EQ(inherited(1), L"B(int b)");
    EXPECT_EQ(Model.FindGlobalDelegate(L"d", lanCSharp)->Parameters, L"int a");
    EXPECT_FALSE(Model.FindGlobalDelegate(L"D", lanPascal));
    EXPECT_EQ(Model.CollectGlobalDelegateNames(lanCSharp), TLines{L"D"});
}
