/*
 * Tests that requests in text form bring the editor to a place in a file. A request goes in
 * through Receive, waits, and is carried out by HandleNext, which ends at the fake editor TBuffer.
 * That editor writes down the last scroll position as text, and the cases compare this text. Two
 * real files in a temporary folder give the requests something to open and parse.
 */
#include "session/CommEndPoint.h"
#include "rtl/text/Format.h"
#include "session/TopModuleTracker.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/CachedCodeItemModel.h"
#include <gtest/gtest.h>

// Two files that the host can open, of which the first one is in front.
class CommEndPoint : public testing::Test {
protected:
    struct TBuffer : TEditorInterface {
        bool CanOpen = true;
        std::wstring Shown;
        std::wstring GetModuleFileName() override { return FrontModule().GetFileName(); }
        bool OpenModule(const std::wstring& fileName) override {
            if (CanOpen) FrontModule().ModuleOpened(fileName);
            return CanOpen;
        }
        void SetScrollPos(int topLine, TTextPos caret) override {
            Shown = Format(L"%s %d: %d,%d", ExtractFileName(GetModuleFileName()), topLine, caret.Line, caret.Column);
        }
    };

    CommEndPoint() {
        MakeFolders(Folder);
        SaveBytes(Folder / "A.cs", "class Order {\n  int x;\n}\n");
        SaveBytes(Folder / "My unit.pas",
                  "unit U;\ninterface\ntype\n  TOrder = class\n    procedure Run;\n  end;\nimplementation\n\n// Runs\n"
                  "procedure TOrder.Run;\nbegin\nend;\nend.");
        FrontModule().AttachToFile(PathOf(L"A.cs"));
        FrontModule().EnsureModuleCurrent();
    }
    ~CommEndPoint() override { std::filesystem::remove_all(Folder); }
    std::wstring PathOf(const wchar_t* name) const { return (Folder / name).wstring(); }

    std::wstring Ask(const std::wstring& request) {
        // Emptied first, so that an empty answer means that this request moved nothing.
        Buffer->Shown.clear();
        EXPECT_TRUE(EndPoint.Receive(request)) << Utf8(request);
        while (EndPoint.IsWaiting())
            EndPoint.HandleNext();
        return Buffer->Shown;
    }

    const TPath Folder = std::filesystem::temp_directory_path() / "requests";
    TModuleCache Cache;
    TModCacheCodeItemModel Model;
    TLines Text;
    // Tracker owns it through the link; this pointer is for looking at it while Tracker lives.
    TBuffer* Buffer = new TBuffer;
    TTopModuleTracker Tracker{std::make_unique<TLWQModuleLink>(std::unique_ptr<TEditorInterface>(Buffer),
                                                               std::make_unique<TStringsSynchronizer>(Text))};
    TLWQCommEndPoint EndPoint;
};

TEST_F(CommEndPoint, ShowsPlacesAndEntities) {
    const auto unit = L"\"" + PathOf(L"My unit.pas") + L"\"", source = PathOf(L"A.cs");
    // Lines count from 0. For a place, the view starts three lines above the one asked for, but
    // not before 0: 10 gives 7, 2 gives 0. A column of -1 becomes 0. A member that is not found
    // falls back to its class, as None does to TOrder.
    const std::pair<std::wstring, const wchar_t*> cases[] = {
        {L"@01026 " + unit + L",10,2", L"My unit.pas 7: 10,2"},
        {L"@01026 " + source + L",2,-1", L"A.cs 0: 2,0"},
        {L"@01026 " + PathOf(L"None.cs") + L",2,1", L""},
        {L"@01027 " + unit + L",TOrder,Run", L"My unit.pas 8: 9,0"},   // the implementation, with its comment
        {L"@01027 .CS,Order,x", L"A.cs 1: 1,2"},
        {L"@01027 .pas,torder,None", L"My unit.pas 3: 3,2"},
        {L"@01027 .pas,Order,", L""},   // that is a class of C#
        {L"@01099 anything", L""},
        {L"@-1026 " + source + L",2,1", L""},
    };
    for (auto& [request, shown] : cases)
        EXPECT_EQ(Ask(request), shown) << Utf8(request);

    Buffer->CanOpen = false;   // then the caret stays where it is
    FrontModule().AttachToFile(source);
    EXPECT_EQ(Ask(L"@01026 " + unit + L",10,2"), L"");

    EXPECT_FALSE(EndPoint.Receive(L"@0102"));
    EXPECT_FALSE(EndPoint.Receive(L"LWQ_COMM_ENDPOINT"));
    // A request without parameters is accepted and fails when it is handled; it must not stay in
    // the queue after that.
    EXPECT_TRUE(EndPoint.Receive(L"@01026"));
    EXPECT_THROW(EndPoint.HandleNext(), EConvertError);
    EXPECT_FALSE(EndPoint.IsWaiting());
}
