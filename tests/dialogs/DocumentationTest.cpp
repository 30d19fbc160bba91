#include "dialogs/Dialogs.h"
#include "dialogs/documentation/DocParser.h"
#include "dialogs/documentation/DocTemplates.h"
#include "dialogs/documentation/ReferenceForm.h"
#include "engine/Engine.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/templates/CodeSnippets.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/ParsedModule.h"
#include "support/User.h"
#include "wizards/templates/CodeTemplates.h"
#include <gtest/gtest.h>

namespace {
// The lines above an entity, read and written by a parser.
class TDocumented {
public:
    TDocumented(TSourceLanguageKind language, TLines prolog) : Prolog(std::move(prolog)) {
        Item.SetLanguage(&LanguageOfKind(language));
        Parser.Read(Item, Prolog, 2);
    }
    std::wstring Text() const { return Parser.Documentation.GetText(); }
    std::wstring OneLiner() const { return Parser.OneLiner.GetText(); }
    TLines With(const std::wstring& text) {
        Parser.Documentation.SetText(text);
        return Written();
    }
    TLines Written() {
        Parser.Write(Item, Prolog, 2, 2);
        return Prolog;
    }
    std::wstring Refusal(const std::wstring& text) const {
        try {
            Parser.Documentation.CheckText(text);
        } catch (const EZERavuvException& e) {
            return e.Message();
        }
        return {};
    }
    TCustomCodeItem Item;
    TLines Prolog;
    TLWQDocParser Parser;
};

class Documentation : public testing::Test {
protected:
    Documentation() { DocumentationOptions().SaveTo(Defaults, L""); }
    ~Documentation() { DocumentationOptions().LoadFrom(Defaults, L""); }

private:
    TMemoryStore Defaults;
};
}

TEST_F(Documentation, IsFoundBySignature) {
    struct {
        TSourceLanguageKind Language;
        TLines Prolog;
        std::wstring Text, OneLiner;
    } cases[] = {
        {lanCSharp, {}, L"", L""},
        {lanCSharp, {L"  /// a", L"  ///   b"}, L"a\r\n  b", L""},
        {lanCSharp, {L"\t/// a", L"\t[Obsolete] // no", L"\t[Foo(", L"\t// nor this", L"\t)]"}, L"a", L""},
        {lanCSharp, {L"// of the file", L"#if A", L"// mine", L"#endif"}, L"of the file", L""},
        {lanCSharp, {L"//-------", L"/*------*/", L"//// <summary>old</summary>"}, L"<summary>old</summary>", L""},
        {lanCSharp, {L"//-------"}, L"", L""},
        {lanCSharp, {L"/* a", L"   b */"}, L"a\r\nb", L""},
        {lanPascal, {L"//1 short", L"/// long", L"/// text"}, L"long\r\ntext", L"short"},
        {lanPascal, {L"{ one", L"two }", L"(*** three *)"}, L"one\r\ntwo", L""},
    };
    for (auto& [language, prolog, text, oneLiner] : cases) {
        SCOPED_TRACE(Utf8(JoinStrings(prolog, L"|")));
        TDocumented documented(language, prolog);
        EXPECT_EQ(documented.Text(), text);
        EXPECT_EQ(documented.OneLiner(), oneLiner);
        EXPECT_EQ(documented.Written(), prolog);   // nothing was changed
    }
}

TEST_F(Documentation, ChangesTheLinesOfItsCommentAlone) {
    EXPECT_EQ(TDocumented(lanCSharp, {L"\t/// a", L"\t[Obsolete] // note"}).With(L"b\r\nc"),
              (TLines{L"  /// b", L"  /// c", L"\t[Obsolete] // note"}));
    EXPECT_EQ(TDocumented(lanCSharp, {L"  //----", L"  // a", L"  //----"}).With(L"b"),
              (TLines{L"  //----", L"  // b", L"  //----"}));
    EXPECT_EQ(TDocumented(lanCSharp, {L"  [A]", L"  // a", L"#if B", L"  // c", L"#endif"}).With(L""),
              (TLines{L"  [A]", L"#if B", L"  // c", L"#endif"}));
    EXPECT_EQ(TDocumented(lanCSharp, {L"[A]"}).With(L"b"), (TLines{L"  /// b", L"[A]"}));
    EXPECT_EQ(TDocumented(lanPascal, {L"  [A]", L"  { a }"}).With(L"b"), (TLines{L"  [A]", L"  {", L"  b", L"  }"}));
    DocumentationOptions().GetProfile(lanPascal).CompactDocumentation = true;
    EXPECT_EQ(TDocumented(lanPascal, {L"  { a }"}).With(L"b\r\nc"), (TLines{L"  { b", L"    c }"}));

    TDocumented both(lanPascal, {L"  [A]", L"  /// long"});
    both.Parser.OneLiner.SetText(L"short");
    EXPECT_EQ(both.Written(), (TLines{L"  [A]", L"  //1 short", L"  /// long"}));
    EXPECT_EQ(both.With(L""), (TLines{L"  [A]", L"  //1 short"}));
}

TEST_F(Documentation, IsNotTheNameAboveAClass) {
    auto explorer = NewExplorer(lanPascal);
    explorer->Explore(L"unit A; interface type TMain = class end; implementation end.");
    auto& type = *explorer->ModuleItem->FindItemByName(L"TMain", ckClass);
    TLines prolog{L"  { TMain }", L"", L"  [Serializable]"};
    TLWQDocParser parser;
    parser.Read(type, prolog, 2);
    EXPECT_EQ(parser.Documentation.GetText(), L"");
    parser.Documentation.SetText(L"The window");
    parser.Write(type, prolog, 2, 2);
    EXPECT_EQ(prolog, (TLines{L"  { TMain }", L"", L"  /// The window", L"  [Serializable]"}));

    parser.Read(type, {L"  { TMain }", L"", L"  { The window }"}, 2);
    EXPECT_EQ(parser.Documentation.GetText(), L"The window");
}

TEST_F(Documentation, NeverBecomesCode) {
    EXPECT_EQ(TDocumented(lanPascal, {L"{ a }"}).Refusal(L"a } Exit;"),
              L"Documentation cannot contain \"}\": it ends the comment");
    EXPECT_NE(TDocumented(lanCSharp, {L"/* a */"}).Refusal(L"b */ Exit();"), L"");
    EXPECT_EQ(TDocumented(lanCSharp, {L"/// a"}).Refusal(L"b */ } c"), L"");
    EXPECT_EQ(TDocumented(lanCSharp, {})
                  .With(L"a\x2028"
                        L"Exit();"),
              (TLines{L"  /// a", L"  /// Exit();"}));
    DocumentationOptions().GetProfile(lanCSharp).DocSignature = L"--";
    EXPECT_EQ(TDocumented(lanCSharp, {}).Refusal(L"b"),
              L"\"--\" does not begin a comment in this language. Check Properties | Documentation");
}

TEST_F(Documentation, ComesBackAsItWasTyped) {
    DocumentationOptions().WrapWidth = 60;
    const std::wstring words =
        L"Nobody parts System.Collections.Generic or <see cref=\"A\"/> at places where there is no ";
    for (const std::wstring& text : {
             words + words + L"blank",
             std::wstring(L"Returns:\r\n  0 - good\r\n  1 - bad\r\n\r\n") + words,
             L"<summary>\r\n" + words + L"end\r\n</summary>\r\n<code>\r\n  " + words + L"b;\r\nint  a;\r\n</code>",
             std::wstring(200, L'x') + L" " + std::wstring(200, L'y'),
         }) {
        TDocumented typed(lanCSharp, {});
        const auto lines = typed.With(TrimRight(text));
        EXPECT_EQ(TDocumented(lanCSharp, lines).Text(), TrimRight(text));
    }
    // Who changes a paragraph changes no other
    const TLines wide{L"  /// " + words + words + L"a", L"  /// " + words + words + L"b", L"  /// ", L"  /// c"};
    TDocumented documented(lanCSharp, wide);
    auto changed = documented.With(documented.Text() + L" d");
    EXPECT_EQ(changed.back(), L"  /// c d");
    changed.back() = wide.back();
    EXPECT_EQ(changed, wide);
    EXPECT_EQ(FullyUnwrapped({L"a", L" b", L"", L"c", L"<d>", L"<code>", L"e", L" f", L"</code>", L"g"}),
              (TLines{L"a b", L"", L"c", L"<d>", L"<code>", L"e", L" f", L"</code>", L"g"}));
}

// In the dialog of each kind of entity, by what a user does.
template <class TEditor> static std::wstring EditedText(TSourceLanguageKind language, const std::wstring& source,
                                                        const std::wstring& name, const std::wstring& text) {
    TUser user;
    TCodeSnippetStores snippets;
    TDocParsers parsers;
    RegisterEngine();
    RegisterDialogs();
    TParsedModule<TEditor> module(language, source);
    Desktop->User = [&](TForm& form) {
        while (form.MoveFocus(1) && !dynamic_cast<TPageControl*>(form.Focused)) {}
        TMemo* memo = nullptr;
        for (auto* control : form.All())
            if (auto* found = dynamic_cast<TMemo*>(control); found && found->Rich) memo = found;
        for (int page = 0; page < 3 && memo && !memo->Usable(); page++)
            user.Key(form, kRight);
        if (memo) user.Type(*memo, text);
        user.Click(dynamic_cast<TDialog&>(form).Ok);
        if (!form.ModalResult) form.ModalResult = mrCancel;
    };
    {
        TEditBracket edit(module.Editor);
        module.Editor.EditEntity(module.Item(name));
    }
    return user.Errors.empty() ? module.Host.Text() : user.Errors.back();
}

TEST_F(Documentation, IsEditedInEveryDialog) {
    const std::wstring csharp = L"class A {\r\n"
                                L"  [X]\r\n  void M() { }\r\n"
                                L"  int F;\r\n"
                                L"  int P { get { return 1; } }\r\n"
                                L"  event E V;\r\n"
                                L"\tdelegate void D();\r\n"
                                L"}\r\n";
    const std::wstring pascal = L"unit U;\r\ninterface\r\ntype\r\n"
                                L"  TA = class(TObject)\r\n"
                                L"    F: Integer;\r\n"
                                L"    procedure M;\r\n"
                                L"    property P: Integer read F;\r\n"
                                L"    event V: TNotifyEvent;\r\n"
                                L"  end;\r\n"
                                L"  TD = procedure(A: Integer);\r\n"
                                L"procedure G;\r\n"
                                L"implementation\r\n"
                                L"procedure TA.M;\r\nbegin\r\nend;\r\n"
                                L"procedure G;\r\nbegin\r\nend;\r\nend.\r\n";
    auto check = [](const std::wstring& source, const std::wstring& after, const wchar_t* line) {
        auto expected = source;
        const size_t start = source.find(line);
        const size_t lineStart = source.rfind(L'\n', start) + 1;
        const auto indent = source.substr(lineStart, start - lineStart);
        expected.insert(lineStart, indent + L"/// New\r\n");
        EXPECT_EQ(after, expected);
    };
    for (auto [name, line] : std::initializer_list<std::pair<const wchar_t*, const wchar_t*>>{{L"A", L"class A"},
                                                                                              {L"M", L"[X]"},
                                                                                              {L"F", L"int F"},
                                                                                              {L"P", L"int P"},
                                                                                              {L"V", L"event"},
                                                                                              {L"D", L"dele"}})
        check(csharp, EditedText<TCSharpModuleEditor>(lanCSharp, csharp, name, L"New"), line);
    for (auto [name, line] : std::initializer_list<std::pair<const wchar_t*, const wchar_t*>>{{L"TA", L"TA ="},
                                                                                              {L"M", L"procedure M"},
                                                                                              {L"F", L"F:"},
                                                                                              {L"P", L"property"},
                                                                                              {L"V", L"event"},
                                                                                              {L"TD", L"TD ="},
                                                                                              {L"G", L"procedure G"}})
        check(pascal, EditedText<TOrvelEditor>(lanPascal, pascal, name, L"New"), line);
    EXPECT_EQ(EditedText<TOrvelEditor>(lanPascal,
                                       L"unit U;\r\ninterface\r\n{ a }\r\nprocedure G;\r\nimplementation\r\nend.", L"G",
                                       L"b } c"),
              L"Documentation cannot contain \"}\": it ends the comment");
}

TEST_F(Documentation, TakesTemplates) {
    TCodeTemplates templates;
    TForm form(L"");
    TMemo memo(form, {});
    TClassItem type;
    type.SetLanguage(&CSharp());
    type.Name = L"Map<K>";
    TMethodItem method;
    method.DetachedOwner = &type;
    method.Name = L"Find";
    method.SetDataName(L"List<int>");
    method.Parameters = L"Map<K> from, int count";

    TDocMacros macros(method);
    EXPECT_EQ(macros.DefaultTemplate(), L"system.Default_Template.Method");
    InsertDocTemplate(memo, macros, macros.DefaultTemplate());
    EXPECT_EQ(*memo.Text, L"<summary>Map&lt;K&gt;.Find \r\n</summary>\r\n<returns> List&lt;int&gt;\r\n</returns>\r\n"
                          L"<param name=\"from\"> (Map&lt;K&gt;) </param>\r\n"
                          L"<param name=\"count\"> (int) </param>\r\n");
    EXPECT_EQ(memo.CaretPos(), (TTextPos{0, 27}));
    EXPECT_TRUE(memo.Modified);

    method.SetDataName(L"void");
    EXPECT_EQ(TDocMacros(method).DefaultTemplate(), L"system.Default_Template.Method.void");
    EXPECT_EQ(TDocMacros(type).DefaultTemplate(), L"system.Default_Template.class");
    EXPECT_EQ(TDocMacros(TFieldItem()).DefaultTemplate(), L"system.Default_Template");

    memo.Type(L"see Find there");
    memo.Selection = {4, 8};
    InsertDocTemplate(memo, macros, L"formatting.c");
    EXPECT_EQ(*memo.Text, L"see <c>Find</c> there");

    // No apostrophe begins a string there, and no colon a branch.
    struct {
        const wchar_t* Text;
        TMemo::TSelection Selection;
        const wchar_t *Template, *Result;
    } const cases[] = {
        {L"Don't use it.", {8, 8}, L"formatting.c", L"Don't <c>use</c> it."},
        {L"A user's and John's", {2, 8}, L"formatting.c", L"A <c>user's</c> and John's"},
        {L"Note:\r\n", {7, 7}, L"system.Default_Template.class", L"Note:\r\n<summary>Map&lt;K&gt; \r\n</summary>\r\n"},
    };
    for (auto& test : cases) {
        memo.Type(test.Text);
        memo.Selection = test.Selection;
        InsertDocTemplate(memo, macros, test.Template);
        EXPECT_EQ(*memo.Text, test.Result);
    }

    TClassItem list;
    list.SetLanguage(&LanguageOfKind(lanPascal));
    list.Name = L"TList<T>";
    TMemo ofList(form, {});
    InsertDocTemplate(ofList, TDocMacros(list), L"system.Default_Template.class");
    EXPECT_EQ(*ofList.Text, L"<summary>TList \r\n</summary>\r\n");
}

// A link leads to what the user selects in any module that the product knows.
TEST_F(Documentation, LinksToEntities) {
    struct TTexts : TModuleTexts {
        bool IsOpenInHost(const std::wstring&) override { return true; }
        std::optional<std::wstring> ReadTextFromHost(const std::wstring&) override {
            return L"namespace Shop { class Order { int Size; void Pack() { } } class Line { } }";
        }
    } texts;
    TModuleCache cache;
    TUser user;
    Desktop->User = [&](TForm& form) {
        auto& links = dynamic_cast<TLWReferenceForm&>(form);
        EXPECT_EQ(links.SelectedPath(), (TLines{L"Shop", L"Order"}));   // "Gone" is there no more
        links.TreeView.Selected = &links.TreeView.Root.Nodes.front();
        user.Click(links.Ok);
        EXPECT_EQ(user.Errors, TLines{L"No entity selected"});
        links.Select(L"A.cs", {L"Shop", L"Order", L"Pack"});
        links.TreeView.SetFocus();
        user.Key(links, kSpace);
    };
    EXPECT_EQ(SelectEntityLink(lanCSharp, L"A.cs", {L"Shop", L"Order", L"Gone"}), L"Shop.Order.Pack");
}
