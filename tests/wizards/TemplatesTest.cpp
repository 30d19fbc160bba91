#include "rtl/text/TextFile.h"
#include "session/MainOptions.h"
#include "shared/files/Paths.h"
#include "shared/settings/InputHistories.h"
#include "shared/xml/XmlFiles.h"
#include "wizards/templates/TemplateStore.h"
#include "wizards/WizardFixture.h"

class Templates : public TWizardFixture {
protected:
    // The user takes what dialogs propose.
    Templates() {
        Clipboard().SetText(L"Items");
        Menus.User = [](TForm& form) { form.Close(mrOk); };
    }
    ~Templates() override { HistoryManager().Clear(); }

    static void WriteFile(const std::wstring& content) {
        TTextFile file;
        file.Text = L"<?xml version=\"1.0\"?>\r\n<!DOCTYPE embrace_snippets>\r\n<snippets>" + content +
                    L"</snippets>\r\n";
        file.Save(SharedDataDir() + L"EmbraceTemplates.xml");
    }
    template <class F> static void ForEach(const TEmbraceSnippetNode& folder, const TLines& path, const F& visit) {
        for (auto& child : folder.Children()) {
            auto inner = path;
            inner.push_back(child->Name);
            if (auto* snippet = dynamic_cast<const TEmbraceSnippet*>(child.get()))
                visit(*snippet, inner);
            else
                ForEach(*child, inner, visit);
        }
    }

    // Applies each one in each of its languages, by the menu.
    template <class F>
    void ApplyAll(TTemplateStore kind, const std::wstring& pascal, const std::wstring& csharp, const F& command) {
        MainOptions().SurroundMRUSize = 0;
        const TEmbraceSnippetsStore store(kind);
        ForEach(store.Root, {}, [&](auto& snippet, auto& path) {
            Menus.Path = path;
            const auto apply = [&](auto& module, const std::wstring& text) {
                const auto changed = After(module, text, command);
                EXPECT_NE(changed, text) << Utf8(snippet.GetFullName());
                EXPECT_EQ(changed.find(L"<!"), changed.npos) << Utf8(changed);
            };
            if (snippet.Serves(lanPascal)) apply(Pascal, pascal);
            const bool isOfTypes = snippet.Name == L"namespace";
            if (snippet.Serves(lanCSharp)) apply(CSharp, isOfTypes ? L"«class A\r\n{\r\n}\r\n»" : csharp);
        });
        EXPECT_TRUE(User.Errors.empty()) << Utf8(JoinLines(User.Errors));
        MainOptions().SurroundMRUSize = 3;
    }
};

TEST_F(Templates, OfTheProductSurroundCodeOfTheirLanguage) {
    ApplyAll(tsSurround,
             L"unit A;\r\ninterface\r\nimplementation\r\nprocedure P;\r\nbegin\r\n«  if a then b»\r\nend;\r\n"
             L"procedure Q;\r\nbegin\r\nend;\r\nend.\r\n",
             L"class A\r\n{\r\n  void P()\r\n  {\r\n«    if (a) b();»\r\n  }\r\n  void Q() { }\r\n}\r\n",
             [](auto& editor) { SurroundWithTemplate(editor); });
}

TEST_F(Templates, OfTheProductGiveAttributesToEntities) {
    ApplyAll(
        tsAttributes,
        L"unit A;\r\ninterface\r\ntype\r\n  T¦A = class\r\n    B: Integer;\r\n  end;\r\nimplementation\r\nend.\r\n",
        L"class ¦A\r\n{\r\n  int b;\r\n}\r\n", [](auto& editor) { RunAttributesWizard(editor); });
}

TEST_F(Templates, OfTheProductDocumentInGoodXml) {
    TTemplateRequest request{tsDocumentation, lanPascal};
    request.OnGetMacroValue = [](auto& name) { return std::optional(name == L"classname" ? L"TList<T>" : name); };
    const TEmbraceSnippetsStore store(tsDocumentation);
    int count = 0;
    ForEach(store.Root, {}, [&](auto& snippet, auto&) {
        if (snippet.Name == L"Parameter_Format") return;
        TSurroundTemplateData data;
        EXPECT_TRUE(CodeTemplates.ApplyTemplate(snippet.GetFullName(), request, data));
        auto text = data.Prefix + data.Postfix;
        EXPECT_EQ(text.find(L"<!"), text.npos);
        const size_t caret = text.find(L">|<");
        if (caret != text.npos) text.erase(caret, 3);
        TXMLDocument document;
        EXPECT_NO_THROW(TXMLFiler::LoadFromText(L"<doc>" + text + L"</doc>", document)) << Utf8(text);
        count++;
    });
    EXPECT_EQ(count, 25);
    EXPECT_EQ(CodeTemplates.FindTemplate(tsDocumentation, L"System.Default_Template.Method.void", lanCSharp)->Prefix,
              L"<summary><!location!> >|<\r\n</summary>\r\n<!_parameter_list_!>");
    EXPECT_FALSE(CodeTemplates.FindTemplate(tsDocumentation, L"system.Default_Template.Procedure", lanCSharp));
}

TEST_F(Templates, AreWrittenAsTheyWereRead) {
    for (auto kind : {tsSurround, tsDocumentation, tsAttributes}) {
        const TEmbraceSnippetsStore store(kind);
        const auto load = [&] { return TTextFile::Load(store.FileName()).Text; };
        store.Save();
        const auto written = load();
        const TEmbraceSnippetsStore again(kind);
        again.Save();
        EXPECT_EQ(load(), written);
        ForEach(store.Root, {}, [&](auto& snippet, auto&) {
            auto* found = again.FindTemplate(snippet.GetFullName(), snippet.Language);
            ASSERT_TRUE(found);
            EXPECT_EQ(found->Data.Prefix, snippet.Data.Prefix);
            EXPECT_EQ(found->Data.Postfix, snippet.Data.Postfix);
        });
    }
    WriteFile(L"<snippet name='old' prefix='a' singleline='True'/><snippet prefix='unnamed'/>"
              L"<node><snippet name='lost'/></node>");
    const TEmbraceSnippetsStore old(tsSurround);
    ASSERT_EQ(old.Root.Children().size(), 1u);
    EXPECT_EQ(old.FindTemplate(L"OLD", lanPascal)->Data.Style, stsSingleLine);
    EXPECT_TRUE(old.FindTemplate(L"old", lanPascal)->Data.WordSelect);
    EXPECT_EQ(old.FindTemplate(L"old", lanPascal)->Data.Indent, 1);

    SaveBytes(old.FileName(), "<?xml version=\"1.0\"?><!DOCTYPE other><snippets/>");
    const auto text = CSharp.Host.MarkedText();
    Guard([&] { SurroundWithTemplate(CSharp.Editor); });
    EXPECT_EQ(User.Errors, TLines{L"\"" + old.FileName() + L"\" is not a valid Surround Templates file"});

    SaveBytes(old.FileName(), "<snippets>\n<snippet>");
    Guard([&] { SurroundWithTemplate(CSharp.Editor); });
    EXPECT_EQ(User.Errors.back(), old.FileName() + L": Error Unexpected end of document in line 2 col 10");
    EXPECT_EQ(Menus.Seen, L"View Templates File");
}

TEST_F(Templates, AreOfferedForTheirLanguage) {
    CSharp.Open(L"class A\r\n{\r\n  void P()\r\n  {\r\n    ¦Run();\r\n  }\r\n}\r\n");
    SurroundWithTemplate(CSharp.Editor);
    EXPECT_EQ(Menus.Seen, L"-, try (try catch, try catch finally), blocks ({ } block, { } block 0 indent), "
                          L"Format string, ( ), if (if { }, if else), // class separator, Directives (if, region), "
                          L"namespace, -, Edit Surround templates, View Templates File");
    Menus.Path = {L"( )"};
    SurroundWithTemplate(CSharp.Editor);
    Menus.Path = {L"try", L"try catch"};
    SurroundWithTemplate(CSharp.Editor);
    Menus.Path = {};
    SurroundWithTemplate(CSharp.Editor);
    EXPECT_TRUE(Menus.Seen.starts_with(L"try catch, ( ), -, try (")) << Utf8(Menus.Seen);
    SurroundWithTemplate(Pascal.Editor);
    EXPECT_TRUE(Menus.Seen.starts_with(L"( ), -, try (")) << Utf8(Menus.Seen);
}

TEST_F(Templates, AreEditedFromTheirMenu) {
    struct TStarted : TPrograms {
        TPath Program;
        std::wstring Parameters;
        bool Run(const TPath& program, const std::wstring& parameters) override {
            Program = program;
            Parameters = parameters;
            return true;
        }
    } started;
    Menus.Path = {L"View Templates File"};
    CSharp.Open(L"class ¦A { }\r\n");
    RunAttributesWizard(CSharp.Editor);
    EXPECT_TRUE(started.Program.has_parent_path());   // a bare name may be somebody else's program
    EXPECT_EQ(started.Parameters, L'"' + TEmbraceSnippetsStore(tsAttributes).FileName() + L'"');

    std::wstring shown;
    Menus.User = [&](TForm& form) {
        shown = form.Text;
        form.Close(mrCancel);
    };
    Menus.Path = {L"Edit Attribute presets"};
    RunAttributesWizard(CSharp.Editor);
    EXPECT_EQ(shown, L"Edit Attribute presets");
}

TEST_F(Templates, AskOnlyForMacrosThatNobodyKnows) {
    WriteFile(L"<snippet name='mine' indent='0' postfix='&lt;!ClassName!&gt; &lt;!membername!&gt; &lt;!Clipboard!&gt; "
              L"&lt;!First!&gt; &lt;! second !&gt; &lt;!Third(x)!&gt; &lt;!first!&gt;'/>");
    TTemplateRequest request{tsSurround, lanPascal, {{L"classname", L"TList<T>"}}};
    request.OnGetMacroValue = [](auto& name) {
        return name == L"membername" ? std::optional<std::wstring>(L"Add<U>") : std::nullopt;
    };
    TSurroundTemplateData data;
    Menus.User = [](TForm& form) {
        auto& list = dynamic_cast<TListView&>(*form.Focused->Parent());
        EXPECT_EQ(list.Reading(), L"First | First\r\nsecond | second\r\n");
        form.Focused->Text = L"1";
        form.Key(kEnter);
        EXPECT_EQ(form.ModalResult, mrNone);
        form.Key(kEnter);
    };
    ASSERT_TRUE(CodeTemplates.ApplyTemplate(L"mine", request, data));
    EXPECT_EQ(data.Postfix, L"TList Add Items 1 second <!Third(x)!> 1\r\n");
    Clipboard().SetText(L"//LWWIN:MEMBERSCOPY\r\nFCount: Integer;\r\n");   // it would become code there
    ASSERT_TRUE(CodeTemplates.ApplyTemplate(L"mine", request, data));
    EXPECT_EQ(data.Postfix, L"TList Add  1 second <!Third(x)!> 1\r\n");
    Menus.User = [](TForm& form) { form.Close(mrCancel); };
    EXPECT_FALSE(CodeTemplates.ApplyTemplate(L"mine", request, data));
    EXPECT_FALSE(CodeTemplates.ApplyTemplate(L"nobody's", request, data));
}
