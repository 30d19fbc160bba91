#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/PascalEditor.h"
#include "rtl/text/Format.h"
#include "ScriptedUser.h"
#include "shared/EditorFactory.h"

// Renaming, and moving between places that belong together.
class PascalRenames : public testing::Test {
protected:
    struct TDialog : TEngineDialogs {
        std::function<void(TLWQRenameLocalData&)> Chooses;   // none: the user changed his mind
        bool RenameLocal(TLWQRenameLocalData& data) override {
            if (Chooses) Chooses(data);
            return bool(Chooses);
        }
    } Dialog;
    PascalRenames() {
        RegisterPropertyLinks();
        EditorFactory().RegisterEditor(ekRenameScope, [this](TEditable& item) {
            auto& data = static_cast<TRenameScopeData&>(item);
            Asked.push_back(data.FormerName + L" " + data.NewName);
            return AcceptsScope;
        });
    }
    ~PascalRenames() override { EditorFactory().UnregisterEditor(ekRenameScope); }

    TScriptedUser User;
    TLines Asked;
    bool AcceptsScope = true;
    TParsedModule<TPascalModuleEditor> M{lanPascal, L""};
    TPascalModuleEditor& Editor = M.Editor;
};

TEST_F(PascalRenames, RenamesARoutineAndWhatCallsIt) {
    const std::wstring text =
        L"unit A;\r\ninterface\r\nprocedure Foo( a:Integer ); overload; // x\r\nimplementation\r\n"
        L"procedure Foo( a:Integer ); begin foo(1); end;\r\nprocedure Edit1; begin end;\r\nend.\r\n";
    M.Open(text);
    AcceptsScope = false;
    Editor.RenameEntity(M.Item(L"Foo"), L"Foo", L"Bar");
    EXPECT_EQ(M.Host.Text(),
              L"unit A;\r\ninterface\r\nprocedure Bar( a:Integer ); overload; // x\r\nimplementation\r\n"
              L"procedure Bar( a:Integer ); begin foo(1); end;\r\nprocedure Edit1; begin end;\r\nend.\r\n");
    EXPECT_EQ(Editor.EditResult.EntityLines, std::vector{2});
    AcceptsScope = true;
    M.Open(text);
    Editor.RenameEntity(M.Item(L"Foo"), L"Foo", L"Bar");
    EXPECT_NE(M.Host.Text().find(L"begin Bar(1); end;"), std::wstring::npos);
    EXPECT_EQ(Asked, (TLines{L"Foo Bar", L"Foo Bar"}));
    Editor.RenameEntity(M.Item(L"Edit1"), L"Edit1", L"Edit");
    EXPECT_EQ(Asked.size(), 2u);
    EXPECT_EQ(ErrorOf([&] { Editor.RenameEntity(*M.Module, L"A", L"B"); }), L"Renaming this type is not implemented");
}

TEST_F(PascalRenames, RenamesTheBodyInEachBranchOfAConditional) {
    M.Open(L"unit A;\r\ninterface\r\nprocedure Foo;\r\nimplementation\r\n{$IFDEF X}\r\nprocedure Foo; begin end;\r\n"
           L"{$ELSE}\r\nprocedure Foo; begin a; end;\r\n{$ENDIF}\r\nend.\r\n");
    Editor.RenameEntity(M.Item(L"Foo"), L"Foo", L"Bar");
    EXPECT_EQ(M.Host.Text(),
              L"unit A;\r\ninterface\r\nprocedure Bar;\r\nimplementation\r\n{$IFDEF X}\r\nprocedure Bar; begin end;\r\n"
              L"{$ELSE}\r\nprocedure Bar; begin a; end;\r\n{$ENDIF}\r\nend.\r\n");
}

TEST_F(PascalRenames, RenamesInTheChosenScope) {
    static const wchar_t text[] =
        L"unit A;\r\ninterface\r\ntype T = class\r\n  // X\r\n  procedure P(X: X; Y: Integer);\r\n  end; var X: "
        L"T;\r\nimplementation\r\n"
        L"// X\r\nprocedure T.P(X: X; Y: Integer); begin X; end; var Z: X;\r\nprocedure Q; begin X; end;\r\nend.\r\n";
    auto after = [&](std::wstring_view scope, bool withProlog) {
        M.Open(text);
        Dialog.Chooses = [&, withProlog](auto& data) {
            data.NewName = L"N";
            data.Scope = scope.empty() ? M.Module.get() : &M.Item(scope);
            data.IncludeProlog = withProlog;
        };
        Editor.RenameInScope(&M.Item(L"P"), L"x");
        auto result = M.Host.Text();
        return result.substr(result.find(L"type"));
    };
    EXPECT_EQ(
        after(L"P", false),
        L"type T = class\r\n  // X\r\n  procedure P(N: X; Y: Integer);\r\n  end; var X: T;\r\nimplementation\r\n"
        L"// X\r\nprocedure T.P(N: X; Y: Integer); begin N; end; var Z: X;\r\nprocedure Q; begin X; end;\r\nend.\r\n");
    EXPECT_EQ(
        after(L"P", true),
        L"type T = class\r\n  // N\r\n  procedure P(N: X; Y: Integer);\r\n  end; var X: T;\r\nimplementation\r\n"
        L"// N\r\nprocedure T.P(N: X; Y: Integer); begin N; end; var Z: X;\r\nprocedure Q; begin X; end;\r\nend.\r\n");
    EXPECT_EQ(
        after(L"T", false),
        L"type T = class\r\n  // N\r\n  procedure P(N: N; Y: Integer);\r\n  end; var X: T;\r\nimplementation\r\n"
        L"// X\r\nprocedure T.P(N: N; Y: Integer); begin N; end; var Z: X;\r\nprocedure Q; begin X; end;\r\nend.\r\n");
    EXPECT_EQ(after(L"Q", false),
              std::wstring(text)
                  .substr(std::wstring(text).find(L"type"))
                  .replace(std::wstring(text).find(L"begin X; end;\r\nend.") - std::wstring(text).find(L"type"), 7,
                           L"begin N"));
    EXPECT_EQ(after(L"", false).find(L'X'), std::wstring::npos);
}

TEST_F(PascalRenames, ALocalNameIsNobodysMember) {
    auto renamed = [&](const std::wstring& code, bool plainText) {
        M.Open(L"unit A;\r\nimplementation\r\nprocedure P(Count: Integer);\r\nbegin\r\n  " + code +
               L"\r\nend;\r\nend.\r\n");
        Dialog.Chooses = [=](auto& data) {
            data.NewName = L"N";
            data.PlainText = plainText;
            data.Scope = data.DefaultScope;
        };
        Editor.RenameInScope(&M.Item(L"P"), L"Count");
        const auto text = M.Host.Text();
        const auto begin = text.find(L"begin\r\n") + 9;
        return text.substr(begin, text.find(L"\r\nend;") - begin);
    };
    EXPECT_EQ(renamed(L"Go(Count, L.Count, 'Count'); { Count }", false), L"Go(N, L.Count, 'Count'); { Count }");
    EXPECT_EQ(renamed(L"Go(Count, L.Count, 'Count'); { Count, L.Count }", true),
              L"Go(N, L.Count, 'N'); { N, L.Count }");
    EXPECT_EQ(renamed(L"{$IFDEF Count} {$R Count.res} {$ENDIF} Go(Count);", true),
              L"{$IFDEF N} {$R Count.res} {$ENDIF} Go(N);");
    EXPECT_EQ(renamed(L"Go(new Row(Count := Count), Count := Count);", false), L"Go(new Row(Count := N), Count := N);");

    User.Answers = {TAnswer::Cancel, TAnswer::Ok};
    EXPECT_THROW(renamed(L"N := Count;", false), EAbort);
    EXPECT_EQ(renamed(L"N := Count + Count;", false), L"N := N + N;");
    EXPECT_EQ(User.Seen,
              TLines(2, L"P uses the name N already, and it would mean something else there.\r\nUse it anyway?"));
    EXPECT_EQ(renamed(L"L.N := Count;", false), L"L.N := N;");
}

TEST_F(PascalRenames, DirectivesAndExportsKeepTheirWords) {
    M.Open(
        L"{$MODE Delphi}\r\nlibrary A;\r\nprocedure Mode;\r\nbegin\r\nend;\r\nexports Mode name 'Mode';\r\nend.\r\n");
    {
        TEditBracket edit(Editor);
        Editor.ReplaceIdentifiersInLines(0, Editor.LineCount(), {L"Mode", L"Kind", true});
    }
    EXPECT_EQ(
        M.Host.Text(),
        L"{$MODE Delphi}\r\nlibrary A;\r\nprocedure Kind;\r\nbegin\r\nend;\r\nexports Kind name 'Mode';\r\nend.\r\n");
}

TEST_F(PascalRenames, ALetterOfATextIsNoVariable) {
    static const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"s", L"Go(%0:s, 'a s, %%s %%-8s: c:\\s \"s'); { %0:s }"},
        {L"a", L"Go(%0:s); { Adds a number to %0:s. A number }"},
    };
    for (auto& [letter, statements] : cases) {
        const auto code = L"unit U;\r\nimplementation\r\nprocedure P(%0:s: string);\r\nbegin\r\n  " +
                          std::wstring(statements) + L"\r\nend;\r\nend.\r\n";
        M.Open(Format(code, letter));
        {
            TEditBracket edit(Editor);
            Editor.ReplaceIdentifiersInLines(0, Editor.LineCount(), {letter, L"Text", true});
        }
        EXPECT_EQ(M.Host.Text(), Format(code, L"Text"));
    }
}

TEST_F(PascalRenames, ALocalRoutineIsCalledByItsNewName) {
    static const wchar_t text[] = L"unit A;\r\nimplementation\r\nprocedure P;\r\n  procedure Inner;\r\n  begin\r\n"
                                  L"    if X.Inner then Inner;\r\n  end;\r\nbegin\r\n  Inner;\r\nend;\r\n"
                                  L"procedure Q;\r\nbegin\r\n  Inner;\r\nend;\r\nend.\r\n";
    const auto renamed = L"unit A;\r\nimplementation\r\nprocedure P;\r\n  procedure N;\r\n  begin\r\n"
                         L"    if X.Inner then N;\r\n  end;\r\nbegin\r\n  N;\r\nend;\r\n"
                         L"procedure Q;\r\nbegin\r\n  Inner;\r\nend;\r\nend.\r\n";
    M.Open(text);
    Editor.RenameEntity(M.Item(L"Inner"), L"Inner", L"N");
    EXPECT_EQ(M.Host.Text(), renamed);
    M.Open(text);
    Dialog.Chooses = [](auto& data) { data.NewName = L"N", data.Scope = data.Item; };
    Editor.RenameInScope(&M.Item(L"Inner"), L"Inner");
    EXPECT_EQ(M.Host.Text(), renamed);
}

TEST_F(PascalRenames, OffersWhatTheCaretMeans) {
    struct {
        const wchar_t *Code, *Identifier, *Words, *Result;
    } cases[] = {
        {L"begin Co¦unt := 1; end", L"Count", nullptr, L"begin N := 1; end"},
        {L"begin «Count» := 1; end", L"Count", nullptr, L"begin N := 1; end"},
        {L"begin &Ty¦pe := 1; end", L"&Type", nullptr, L"begin N := 1; end"},
        {L"begin A; «A := B;» A; end", L"A", L"A,B", L"begin A; N := B; A; end"},
        {L"begin A; «1 + A» end", L"", L"A", L"begin A; 1 + A end"},
        {L"begin A; P«(A, B)» end", L"", L"A,B", L"begin A; P(A, B) end"},
    };
    for (auto& test : cases) {
        M.Open(L"unit A;\r\nimplementation\r\nprocedure P; " + std::wstring(test.Code) + L";\r\nend.\r\n");
        Dialog.Chooses = [&](auto& data) {
            EXPECT_EQ(data.Text, test.Identifier);
            EXPECT_EQ(data.DefaultScope->Name, L"P");
            EXPECT_EQ(bool(data.SelectionScope), bool(test.Words));
            if (test.Words) {
                EXPECT_EQ(JoinStrings(data.SelectionScope->Words, L","), test.Words);
            }
            data.Scope = test.Words ? data.SelectionScope.get() : data.DefaultScope;
            data.NewName = L"N";
        };
        Editor.RenameLocal();
        EXPECT_EQ(M.Host.Text(),
                  L"unit A;\r\nimplementation\r\nprocedure P; " + std::wstring(test.Result) + L";\r\nend.\r\n");
    }
    Dialog.Chooses = [](auto& data) { EXPECT_EQ(data.Item->Name, L"T"); };
    M.Open(L"unit A;\r\ninterface\r\ntype T = class\r\n  F¦: Integer;\r\nend;\r\nimplementation\r\nend.\r\n");
    Editor.RenameLocal();
}

class PascalNavigator : public PascalRenames {
protected:
    // Where the caret stands after each of some steps: lines from 0, and the identifier there.
    std::wstring Walk(const std::wstring& text, std::wstring_view steps) {
        M.Open(text);
        std::wstring places;
        for (wchar_t step : steps) {
            Editor.NavigateEntity(step == L'd');
            places += std::to_wstring(M.Host.Caret->Line) + (M.Host.Caret->Column ? L":" + M.Host.GetSelText() : L"") +
                      L" ";
        }
        return places;
    }
};

TEST_F(PascalNavigator, GoesAroundWhatBelongsTogether) {
    // A mark stands in the constructor, the getter, an overload or the word "implementation".
    auto marked = [](const wchar_t* a, const wchar_t* b, const wchar_t* c, const wchar_t* d) {
        std::wstring text = L"unit A;\r\ninterface\r\nuses B;\r\ntype T = class\r\n  constructor Cre";
        text += a;
        text += L"ate;\r\n  destructor Destroy;\r\n  function Get";
        text += b;
        text += L"V: Integer;\r\n  procedure SetV(Value: Integer);\r\n";
        text += L"  property V: Integer read GetV write SetV;\r\n  procedure O";
        text += c;
        text += L"(a: Integer); overload;\r\n  procedure O; overload;\r\nend;\r\nimplement";
        text += d;
        text += L"ation\r\nuses C;\r\nconstructor T.Create;\r\nbegin\r\n  x;\r\nend;\r\n";
        text += L"procedure T.O;\r\nbegin\r\nend;\r\ninitialization\r\nend.\r\n";
        return text;
    };
    EXPECT_EQ(Walk(marked(L"¦", L"", L"", L""), L"uu"), L"5 4:Create ");
    EXPECT_EQ(Walk(marked(L"¦", L"", L"", L""), L"du"), L"16 4:Create ");
    EXPECT_EQ(Walk(marked(L"", L"¦", L"", L""), L"uuu"), L"7:SetV 8 6:GetV ");
    EXPECT_EQ(Walk(marked(L"", L"", L"¦", L""), L"uud"), L"10:O 9 9 ");
    EXPECT_EQ(Walk(marked(L"", L"", L"", L"¦"), L"dduu"), L"21 1 21 12 ");
    EXPECT_EQ(Walk(L"unit A;\r\ninterface\r\nu¦ses B;\r\nimplementation\r\nuses C;\r\nend.\r\n", L"dd"), L"4 2 ");
    EXPECT_EQ(
        Walk(L"unit A;\r\nimplementation\r\nprocedure ¦P;\r\nvar i: Integer;\r\nbegin\r\n  x;\r\nend;\r\nend.\r\n",
             L"ddd"),
        L"5 2:P 5 ");
    EXPECT_EQ(Walk(L"unit A;\r\nimplementation\r\n  procedure P; begin ¦end;\r\nend.\r\n", L"d"), L"2:end ");
    EXPECT_TRUE(M.Host.Text().starts_with(L"unit A;"));
}
