#include "product/Product.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "sourcemodel/services/HungarianTypes.h"
#include "support/OwnFolders.h"
#include <gtest/gtest.h>
#include <thread>

// A host whose front editor shows a module that is kept in memory.
class Product : public testing::Test {
protected:
    struct TBuffer : TEditorInterface {
        TTextPos Caret;
        std::optional<TTextPos> GetCursorPos() override { return Caret; }
        void SetCursorPos(TTextPos pos) override { Caret = pos; }
    };
    struct TTexts : TModuleTexts {
        TLines Lines;
        bool IsOpenInHost(const std::wstring&) override { return true; }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override { return JoinLines(Lines); }
    } Texts;
    TOwnFolders OwnFolders;
    struct TErrors : TPrompts {
        TLines Shown;
        void ShowError(const std::wstring& text) override { Shown.push_back(text); }
        TAnswer Ask(const TQuestion&) override { return TAnswer::Yes; }
    } Errors;
    TBuffer* Buffer = nullptr;

    ~Product() override {
        for (int version : {2, 3})
            TRegistryStore(ProductRegistryKeyOfVersion(version)).EraseSection(L"");
    }

    std::unique_ptr<TProduct> Start() {
        return std::make_unique<TProduct>(TProductHost{
            .Kind = hkVS2008,
            .MakeModuleLink =
                [this](TModuleEditors editors) {
                    auto buffer = std::make_unique<TBuffer>();
                    Buffer = buffer.get();
                    return std::make_unique<TLWQModuleLink>(
                        std::move(buffer), std::make_unique<TStringsSynchronizer>(Texts.Lines), std::move(editors));
                },
            .MakeCommands = [] { return std::make_unique<TEditorToolsDataModule>(); },
        });
    }
};

TEST_F(Product, RunsCommandsAndStartsAgain) {
    constexpr long moveDown = 4;
    const TLines lines = {L"class A", L"{", L"    void F() {}", L"", L"    void G() {}", L"", L"}"};
    const TLines moved = {L"class A", L"{", L"    void G() {}", L"", L"    void F() {}", L"", L"}"};
    for (int run = 0; run < 2; run++) {
        Texts.Lines = lines;
        auto product = Start();
        MainOptions().FontSize = run ? *MainOptions().FontSize : 13;
        EXPECT_EQ(MainOptions().FontSize, 13);
        auto& getter = *CodeSnippets(lanCSharp).FindSnippetType(GetterSnippets)->Snippets()[0];
        if (run) {
            EXPECT_EQ(Templates().GetSnippetCode(lanCSharp, GetterSnippets, getter.Name), L"Mine;");
        }
        getter.Code = L"Mine;";
        getter.SetOverridden(true);

        FrontModule().AttachToFile(L"A.cs");
        Buffer->Caret = {2, 9};
        EditorToolsDataModule().ExecuteCommand(moveDown);
        EXPECT_EQ(Texts.Lines, moved);

        product.reset();
        MainOptions().FontSize = 8;   // the next start reads it again
    }
    EXPECT_EQ(Errors.Shown, TLines());
}

TEST_F(Product, KnowsTheUsersFavoritesAgain) {
    constexpr long toggleFavorite = 64;
    Texts.Lines = {L"class A", L"{", L"    void F() {}", L"    void G() {}", L"}"};
    for (bool marked : {true, false}) {   // the second time it takes the mark away
        auto product = Start();
        FrontModule().AttachToFile(L"A.cs");
        FrontModule().EnsureModuleCurrent();
        MainThread().Run();
        auto& method = *FrontModule().GetModuleItem().FindItemByName(L"A", ckClass)->FindChild(L"G", ckMethod);
        EXPECT_EQ(method.IsFavorite, !marked);
        Buffer->Caret = {3, 9};
        EditorToolsDataModule().ExecuteCommand(toggleFavorite);
        EXPECT_EQ(method.IsFavorite, marked);
        product.reset();
        EXPECT_EQ(FileExists(TLWQFavoritesStore::GetFileName()), marked);
    }
}

TEST_F(Product, WorksWhereNothingCanBeWritten) {
    MakeFolders(OwnFolders.Root);
    for (auto folder : {"roaming", "local", "shared"})
        SaveBytes(OwnFolders.Root / folder, "");
    auto product = Start();
    EXPECT_EQ(Errors.Shown.size(), 2u);   // of the folders, and nothing of each file that isn't there
    CodeSnippets(lanCSharp).FindSnippetType(GetterSnippets)->Snippets()[0]->SetOverridden(true);
    EXPECT_FALSE(product->SaveAllSettings().empty());
    Errors.Shown.clear();
    for (int i = 0; i < 2; i++)
        product->Save();
    EXPECT_EQ(Errors.Shown.size(), 1u);   // once is enough
}

struct TTime : TClock {
    std::chrono::milliseconds Passed{};
    std::chrono::milliseconds Ticks() override { return Passed; }
};

TEST_F(Product, SavesWhileTheHostIsIdle) {
    TTime time;
    auto product = Start();
    MainOptions().FontSize = 17;
    const TRegistryStore settings(ProductRegistryKeyOfVersion(3));
    for (auto saved : {L"", L"17"}) {
        product->SaveInIdleTime();
        EXPECT_EQ(settings.ReadString(L"Options", L"FontSize"), saved);
        time.Passed += std::chrono::minutes(10);
    }
    product.reset();
    MainOptions().FontSize = 8;
}

TEST_F(Product, SavesNoKnownModulesWhileTheUserMayType) {
    TTime time;
    Texts.Lines = {L"class A { }"};
    auto product = Start();
    const auto file = ModuleCache().KnownModules.KnownModulesFileName();
    const auto meets = [](const wchar_t* module) {
        FrontModule().AttachToFile(module);
        FrontModule().EnsureModuleCurrent();
    };
    meets(L"A.cs");
    for (int i = 0; i < 1000 && !FileExists(file); i++) {   // those of the last run are still being read
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        MainThread().Run();
        product->Save();
    }
    ASSERT_TRUE(FileExists(file));
    meets(L"B.cs");
    time.Passed += std::chrono::minutes(10);
    product->SaveInIdleTime();
    EXPECT_EQ(LoadBytes(file).find("B.cs"), std::string::npos);
    product->Save();
    EXPECT_NE(LoadBytes(file).find("B.cs"), std::string::npos);
}

// Run alone it plays the very first start of a process.
TEST_F(Product, BeginsWithWhatTheUserHasAlready) {
    const auto former = LocalAppDataVersionFolder(2);
    MakeFolders(former);
    SaveBytes(former + L"\\Kept.xml", "x");
    TRegistryStore(ProductRegistryKeyOfVersion(2)).WriteString(L"Options", L"FontSize", L"17");
    MakeFolders(SharedDataDir());
    SaveBytes(SharedDataDir() + L"HungarianTypeLookup.txt", "[Object Pascal]\r\nsz=PChar\r\n");
    auto product = Start();
    EXPECT_TRUE(FileExists(LocalAppDataVersionFolder(3) + L"\\Kept.xml"));
    EXPECT_EQ(MainOptions().FontSize, 17);
    std::wstring type;
    EXPECT_TRUE(HungarianTypeOf(lanPascal, L"szName", type));
    EXPECT_EQ(type, L"PChar");

    const auto& csharp = TModuleEditorOptions::ForLanguage(lanCSharp);
    EXPECT_EQ(csharp.ImplementInterfaceVisibility, scPublic);
    product.reset();
    TRegistryStore settings(ProductRegistryKeyOfVersion(3));
    EXPECT_EQ(settings.ReadString(L"C#\\Editing\\VS2008", L"CompactBlocks"), L"True");
    EXPECT_EQ(settings.ReadString(L"C#\\RippleRename\\VS2008", L"RenameEvent"), L"rrsClassifier");
    MainOptions().FontSize = 8;
}
