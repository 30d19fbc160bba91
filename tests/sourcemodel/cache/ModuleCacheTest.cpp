#include "rtl/settings/Registry.h"
#include "sourcemodel/cache/CacheTest.h"

struct ModuleCaches : TCacheTest {
    TModuleCache Cache;

    bool PumpUntilParsed(TModuleInfo& module) {
        return Pump([&] { return module.State() == msParsed; });
    }
    static std::wstring FirstType(const TModuleInfo& module) {
        auto& types = module.ModuleItem().AllItems();
        return types.empty() ? L"" : types[0]->Name;
    }
};

TEST_F(ModuleCaches, FollowTheFile) {
    Cache.StartThread();
    auto module = Cache.FindOrAdd(Write("A.cs", "class A { int x; }"));
    ASSERT_TRUE(module);
    EXPECT_EQ(module->State(), msReadText);
    ASSERT_TRUE(PumpUntilParsed(*module));
    EXPECT_EQ(FirstType(*module), L"");
    Cache.ApplyPendingResults();
    EXPECT_EQ(module->State(), msCurrent);
    ASSERT_EQ(FirstType(*module), L"A");
    EXPECT_TRUE(module->ModuleItem().AllItems()[0]->FindChild(L"x", ckField));
    EXPECT_EQ(module->ModuleItem().FileName, module->FileName);

    Write("A.cs", "class B { }");
    Cache.CheckAllModules();
    ASSERT_TRUE(PumpUntilParsed(*module));
    Cache.ApplyPendingResults();
    EXPECT_EQ(FirstType(*module), L"B");

    int link = 0, other = 0;
    module->LockForEdit(&link);
    module->LockForEdit(&link);
    EXPECT_THROW(module->LockForEdit(&other), EAbort);
    EXPECT_THROW(module->UnlockForEdit(&other), EAbort);
    Cache.MarkModuleModified(*module);
    auto* item = &module->ModuleItem();
    EXPECT_FALSE(Cache.EnsureModuleCurrent(*module));
    EXPECT_EQ(&Cache.GetParsedModule(*module), item);
    module->UnlockForEdit(&link);
    EXPECT_FALSE(Cache.EnsureModuleCurrent(*module));
    module->UnlockForEdit(&link);
    EXPECT_TRUE(Cache.EnsureModuleCurrent(*module));
}

TEST_F(ModuleCaches, ParseTheEditorsTextWhenTheUserPauses) {
    Cache.StartThread();
    auto file = Write("A.cs", "class OnDisk { }");
    Host.Buffers[file] = L"class A { }";
    auto module = Cache.FindOrAdd(file);
    EXPECT_EQ((Cache.GetParsedModule(*module), FirstType(*module)), L"A");
    Write("A.cs", "class ChangedOnDisk { }");
    Cache.CheckAllModules();
    EXPECT_TRUE(module->IsCurrent());

    for (auto* text : {L"class B", L"class Bc", L"class Bcd { }"}) {
        Host.Buffers[file] = text;
        Cache.MarkModuleModified(*module);
        Wait(Cache.ModifiedSyncDelay - 200);
        Queue.Run();
        EXPECT_EQ(module->State(), msModified);
    }
    Wait(400);
    ASSERT_TRUE(PumpUntilParsed(*module));

    // A result waits while the module is edited or something is dragged, and is worth nothing when the text has changed again.
    module->LockForEdit(this);
    Cache.ApplyPendingResults();
    module->ResetEditLock(this);
    Queue.Dragging = true;
    Cache.ApplyPendingResults();
    EXPECT_EQ(module->State(), msParsed);
    Queue.Dragging = false;
    Cache.ApplyPendingResults();
    EXPECT_EQ(FirstType(*module), L"Bcd");
    Cache.MarkModuleModified(*module);
    Wait(Cache.ModifiedSyncDelay + 200);
    ASSERT_TRUE(PumpUntilParsed(*module));
    Cache.MarkModuleModified(*module);
    Cache.ApplyPendingResults();
    EXPECT_EQ(module->State(), msModified);

    Host.Buffers.clear();   // closed in the host
    Cache.EnsureModuleCurrent(*module);
    EXPECT_EQ(FirstType(*module), L"ChangedOnDisk");
}

TEST_F(ModuleCaches, KeepAModelUntilObserversHaveHeardOfTheNext) {
    auto module = Cache.FindOrAdd(Write("A.cs", "class A { }"));
    auto* known = &module->ModuleItem();
    std::wstring seen, lists;
    TSubject<TModuleInfo&>::TObserver states(Cache.OnModuleStateChange, [&](TModuleInfo& changed) {
        seen += (known->AllItems().empty() ? L"-" : known->AllItems()[0]->Name) + std::to_wstring(changed.State());
        known = &changed.ModuleItem();
    });
    TSubject<TModuleListChange, int>::TObserver list(Cache.OnModuleListChange, [&](TModuleListChange change, int id) {
        lists += change == mlcAdded ? L"+" : L"0";
        EXPECT_EQ(id, change == mlcAdded ? module->ModuleId : 0);
        if (change == mlcCleared) {
            EXPECT_EQ(known->AllItems()[0]->Name, L"A");
        }
    });
    for (int i = 0; i < 3; i++) {
        Cache.EnsureModuleCurrent(*module);
        if (i == 1) Queue.Run();
        Cache.MarkModuleModified(*module);
    }
    Cache.EnsureModuleCurrent(*module);
    Queue.Run();
    EXPECT_EQ(seen, L"-5A5");
    Cache.MoveToFront(*module);
    int id = module->ModuleId;
    std::weak_ptr<TModuleInfo> removed = module;
    Cache.ClearModules();
    Cache.MarkModuleModified(*module);
    EXPECT_EQ(module->State(), msRemoved);
    EXPECT_FALSE(Cache.EnsureModuleCurrent(*module));
    Queue.Run();
    EXPECT_EQ(lists, L"++0");
    EXPECT_NE(Cache.FindOrAdd(module->FileName)->ModuleId, id);
    module.reset();
    EXPECT_TRUE(removed.expired());
}

TEST_F(ModuleCaches, KeepAModelWhenAnObserverFails) {
    auto module = Cache.FindOrAdd(Write("A.cs", "class A { }"));
    Cache.EnsureModuleCurrent(*module);
    Queue.Run();
    const auto* known = &module->ModuleItem();
    bool fails = true;
    TSubject<TModuleInfo&>::TObserver first(Cache.OnModuleStateChange, [&](TModuleInfo&) {
        if (fails) throw EError(L"The host is busy");
    });
    TSubject<TModuleInfo&>::TObserver second(Cache.OnModuleStateChange,
                                             [&](TModuleInfo& changed) { known = &changed.ModuleItem(); });
    for (; known != &module->ModuleItem() || fails; fails = false) {
        Cache.MarkModuleModified(*module);
        Cache.EnsureModuleCurrent(*module);
        try {
            Queue.Run();
        } catch (const EError&) {}
        EXPECT_EQ(known->AllItems()[0]->Name, L"A");
    }
}

TEST_F(ModuleCaches, LookAtFilesOfASlowServerInSteps) {
    std::vector<TModulePtr> modules;
    for (auto* name : {"A.cs", "B.cs", "C.cs", "D.cs"}) {
        modules.push_back(Cache.FindOrAdd(Write(name, "class A { }")));
        ASSERT_TRUE(Cache.EnsureModuleCurrent(*modules.back()));
        Write(name, "class Changed { }");
    }
    struct : TModuleTexts {
        std::chrono::milliseconds* Time;
        bool IsOpenInHost(const std::wstring&) override {
            *Time += std::chrono::milliseconds(15);
            return false;
        }
    } server;
    server.Time = &Time.Time;
    const auto isSeen = [](auto& module) { return module->State() == msReadText; };
    Cache.CheckAllModules();
    EXPECT_EQ(std::ranges::count_if(modules, isSeen), 2);
    Wait(200);
    EXPECT_EQ(std::ranges::count_if(modules, isSeen), 4);
}

TEST_F(ModuleCaches, GiveUpAfterTwoFailures) {
    static std::atomic<int> parses;
    parses = 0;
    struct : TParseServices {
        std::unique_ptr<TExplorerMetricsHandler> NewMetricsHandler(TSourceLanguageKind) override {
            parses++;
            throw EError(L"Out of luck");
        }
    } services;
    Cache.StartThread();
    auto module = Cache.FindOrAdd(Write("A.cs", "class A { }"));
    EXPECT_TRUE(Pump([&] { return module->State() == msNoText; }));
    EXPECT_EQ(parses, 2);
    ASSERT_EQ(module->Messages().Messages.size(), 1u);
    EXPECT_EQ(module->Messages().Messages[0].Text, L"Out of luck");
    Cache.CheckAllModules();
    EXPECT_FALSE(Cache.EnsureModuleCurrent(*module));
    EXPECT_EQ(parses, 2);
    Write("A.cs", "class B { }");
    Cache.CheckAllModules();
    EXPECT_TRUE(Pump([&] { return parses == 4; }));
}

TEST_F(ModuleCaches, TakeOnlyFilesThatCanBeParsed) {
    EXPECT_FALSE(Cache.FindOrAdd(Write("A.txt", "")));
    EXPECT_FALSE(Cache.FindOrAdd((Folder / "Missing.cs").wstring()));
    Host.Buffers[L"Unsaved.cs"] = L"";
    EXPECT_TRUE(Cache.FindOrAdd(L"Unsaved.cs"));

    auto module = Cache.FindOrAdd(Write("Strange.cs", std::string("\xFE\xFF\0c", 4)));
    EXPECT_TRUE(Cache.EnsureModuleCurrent(*module));
    ASSERT_EQ(module->Messages().Messages.size(), 1u);
    EXPECT_EQ(module->Messages().Messages[0].Text, L"Unsupported text encoding");
    EXPECT_EQ(module->ModuleItem().ModuleType, mtNone);   // so nobody edits it

    TRegistryStore store(L"Software\\Loomwright\\CacheTest\\ExcludedModules");
    store.EraseSection(L"");
    for (std::wstring ident : {L"0", L"2", L"7", L"x"})
        store.WriteString(L"", ident, L"Unit" + ident);
    store.WriteString(L"", L"Count", L"2000000000");
    Cache.ExcludedModules.ExcludedKey = L"Software\\Loomwright\\CacheTest\\ExcludedModules";
    Cache.ExcludedModules.LoadExcludedModules();
    EXPECT_EQ(Cache.ExcludedModules.Names, (TLines{L"Unit0", L"Unit2", L"Unit7"}));
    EXPECT_FALSE(Cache.ExcludedModules.ExcludeModule(L"unit2"));
    auto excluded = Write("Own.pas", "");
    EXPECT_TRUE(Cache.ExcludedModules.ExcludeModule(excluded));
    for (auto& name : {excluded, Write("UNIT7.pas", "")})
        EXPECT_FALSE(Cache.FindOrAdd(name));
    EXPECT_EQ(store.ReadString(L"", L"3"), excluded);
    Cache.ExcludedModules.Names = TLines{L"\xE4rger"};
    EXPECT_TRUE(Cache.ExcludedModules.IsExcluded(L"C:\\\xC4rger.cs"));
    store.EraseSection(L"");
}

TEST_F(ModuleCaches, WriteFilesAsTheyWere) {
    std::string bytes = "\xEF\xBB\xBF// \xC3\x84\nclass B { }\n";
    auto file = Write("A.cs", bytes);
    ModuleTexts().ChangeModuleText(file, [](auto& text) { return text + L"class \u00D6 { }\n"; });
    EXPECT_EQ(LoadBytes(file), bytes + "class \xC3\x96 { }\n");
}

// What happens in a day, in a moment: it is the thread sanitizer that looks on. STRESS_SECONDS makes the moment longer.
TEST_F(ModuleCaches, StayWholeWhileTheParserWorks) {
    Cache.StartThread();
    TLines files;
    for (int i = 0; i < 20; i++) {
        std::string text;
        for (int j = 0; j < 20 * i; j++)
            text += "class A" + std::to_string(j) + " : B { void M(int a) { if (a) M(a - 1); } }\n";
        files.push_back(Write(std::to_string(i) + ".cs", text));
    }
    unsigned random = 1, applied = 0;
    TSubject<TModuleInfo&>::TObserver observer(Cache.OnModuleStateChange, [&](auto& module) {
        if (module.IsCurrent()) applied++;
    });
    const char* seconds = getenv("STRESS_SECONDS");
    auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(seconds ? atoi(seconds) * 1000 : 300);
    for (int i = 0; std::chrono::steady_clock::now() < end; i++) {
        random = random * 1103515245 + 12345;
        auto module = Cache.FindOrAdd(files[(random >> 16) % files.size()]);
        switch ((random >> 8) % 16) {
        case 0: Cache.EnsureModuleCurrent(*module); break;
        case 1: module->LockForEdit(this); break;
        case 2: Cache.MoveToFront(*module); break;
        case 3: Host.Buffers[module->FileName] += L"class New { } "; break;
        case 4: Host.Buffers.erase(module->FileName); break;
        case 5: Model.FindTypes(lanCSharp, L"B", ckClass, tsByAncestor); break;
        case 6: CSharp().SetLanguageMode(TCSharpLanguageMode(i % 5)); break;
        case 7: i % 50 ? Cache.CheckAllModules() : Cache.ClearModules(); break;
        case 8: ExplorerOptions(lanCSharp).SetFileExtensions(L"cs"); break;
        case 9: Wait(i % 10 ? 100 : 6000); break;
        case 10: std::this_thread::sleep_for(std::chrono::milliseconds(1)); break;
        case 11: module->ResetEditLock(this); break;
        default: Cache.MarkModuleModified(*module); Queue.Run();
        }
        if (i % 8 == 0) Cache.ApplyPendingResults();
    }
    EXPECT_GT(applied, 0u);
}

TEST_F(TCacheTest, EndsInTheMiddleOfALongParse) {
    auto cache = std::make_unique<TModuleCache>();
    cache->StartThread();
    auto& text = Host.Buffers[L"Long.cs"] = L"class A {\n";
    while (text.size() < 20'000'000)
        text += L"  void M(int a) { for (;;) { if (a > 1) { M(a - 1); } else return; } }\n";
    auto module = cache->FindOrAdd(L"Long.cs");
    Queue.Run();
    ASSERT_EQ(module->State(), msParsing);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    auto start = std::chrono::steady_clock::now();
    cache.reset();
    std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    EXPECT_LT(took.count(), 5);   // all of the parse takes much longer under the sanitizers
}
