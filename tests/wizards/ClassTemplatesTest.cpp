#include "wizards/templates/ClassTemplates.h"
#include "rtl/text/TextFile.h"
#include "shared/files/Paths.h"
#include "ui/FileDialogs.h"
#include "wizards/WizardFixture.h"

class ClassTemplates : public TWizardFixture {
protected:
    struct TFileUser : TFileDialogs {
        std::wstring File;
        std::optional<std::wstring> Save(const TFileQuestion& question) override {
            File = question.Folder + L"/Mine." + question.Extension;
            return File;
        }
        std::optional<std::wstring> Open(const TFileQuestion&) override { return File; }
    } Files;
    struct TAnswers : TPrompts {
        TLines Seen;
        TAnswer Answer = TAnswer::Ok;
        void ShowMessage(const std::wstring& text) override { Seen.push_back(text.substr(0, text.find(L'\r'))); }
        TAnswer Ask(const TQuestion& question) override {
            ShowMessage(question.Text);
            return Answer;
        }
    } Answers;

    ClassTemplates() {
        Menus.User = [](TForm& form) { form.Close(mrOk); };
    }
    ~ClassTemplates() override {
        for (auto& known : TCodeTemplateRegistry::GetTemplates())
            TCodeTemplateRegistry::UnregisterTemplate(known.Name);
    }
    static std::wstring MenuOf(TSourceLanguageKind language) {
        return TMenuUser::Text(ApplyTemplateMenu(language, [](auto&) {}));
    }
};

TEST_F(ClassTemplates, StandInMenusByTheirPages) {
    TCodeTemplateRegistry::RegisterTemplate({L"", L"C:\\T\\List.pas", L" "});
    TCodeTemplateRegistry::RegisterTemplate({L"Singleton", L"C:\\T\\One, two.CS", L"Templates"});
    EXPECT_EQ(MenuOf(lanPascal), L"Apply List template");
    EXPECT_EQ(MenuOf(lanCSharp), L"Apply Singleton template");
    TCodeTemplateRegistry::RegisterTemplate({L"Map", L"C:\\T\\Map.int", L"Mine"});
    EXPECT_EQ(MenuOf(lanUndefined), L"Templates (Apply List template), Mine (Apply Map template)");
    EXPECT_EQ(TCodeTemplateRegistry::GetTemplate(L"Singleton")->FileName, L"C:\\T\\One, two.CS");

    Answers.Seen.clear();
    Answers.Answer = TAnswer::Cancel;
    EXPECT_THROW(TCodeTemplateRegistry::RegisterTemplate({L"map ", L"C:\\Other.pas", L""}), EAbort);
    EXPECT_EQ(Answers.Seen, TLines{L"A template named map already exists. Replace?"});
    EXPECT_EQ(TCodeTemplateRegistry::GetTemplate(L"Map")->FileName, L"C:\\T\\Map.int");
    UnregisterTemplateMenu(lanPascal)[0].Action->Execute();
    EXPECT_EQ(MenuOf(lanPascal), L"Apply Map template");
}

TEST_F(ClassTemplates, GiveTheMembersOfAClassToOthers) {
    const auto check = [&](auto& module, const std::wstring& text, const std::wstring& other) {
        module.Open(text);
        auto& type = dynamic_cast<TClassItem&>(module.Item(L"TOne"));
        TItemList members;
        for (auto* child : {&module.Item(L"Total"), &module.Item(L"Pay")})
            members.push_back(child);
        CreateClassTemplate(module.Editor, type, members);
        EXPECT_EQ(Answers.Seen.back(), L"Template Mine has been added to the palette");
        module.Open(other);
        auto apply = [&](auto& fileName) { InsertClassTemplateAtCursor(module.Editor, fileName); };
        ApplyTemplateMenu(module.Editor.LanguageId(), apply).at(0).Action->Execute();
        return module.Host.Text();
    };
    EXPECT_EQ(
        check(CSharp, L"class TOne\r\n{\r\n  int Total;\r\n  void Pay() { }\r\n}\r\n", L"class TTwo¦\r\n{\r\n}\r\n"),
        L"class TTwo\r\n{\r\n  int Total;\r\n\r\n  void Pay() { }\r\n}\r\n");
    EXPECT_EQ(
        check(Pascal,
              L"unit A;\r\ninterface\r\ntype\r\n  TOne = class\r\n  public\r\n    Total: Integer;\r\n"
              L"    procedure Pay;\r\n  end;\r\nimplementation\r\nprocedure TOne.Pay;\r\nbegin\r\nend;\r\nend.\r\n",
              L"unit B;\r\ninterface\r\ntype\r\n  TTwo¦ = class\r\n  end;\r\nimplementation\r\nend.\r\n"),
        L"unit B;\r\ninterface\r\ntype\r\n  TTwo = class\r\n  public\r\n    Total: Integer;\r\n"
        L"    procedure Pay;\r\n  end;\r\nimplementation\r\n\r\nprocedure TTwo.Pay;\r\nbegin\r\nend;\r\n\r\nend.\r\n");
}

// Also files that the user has written himself.
TEST_F(ClassTemplates, AskForTheMacrosThatTheyDeclare) {
    Menus.User = [](TForm& form) { form.Key(kEnter); };   // the only value is done with one key
    const auto apply = [&](auto& module, const std::wstring& file, const std::string& code, const std::wstring& text) {
        const auto path = SharedTemplatesDir() + file;
        SaveBytes(path, "//DEFINEMACRO:Name=Name of the field\n//DEFINEMACRO:Gone=x\n//DEFINEMACRO:Gone=\n" + code);
        module.Open(text);
        InsertClassTemplateAtCursor(module.Editor, path);
        return module.Host.Text();
    };
    EXPECT_EQ(apply(CSharp, L"/Asks.cs", "class T\n{\n  int <!Name!>; // of <!ClassName!><!Unknown!>\n}\n",
                    L"class A¦\r\n{\r\n}\r\n"),
              L"class A\r\n{\r\n  int Name; // of A\r\n}\r\n");
    EXPECT_EQ(apply(CSharp, L"/One.cs", "class T\n{\n  private <!ClassName!>() { one = new <!ClassName!>(); }\n}\n",
                    L"class A<K>¦\r\n{\r\n}\r\n"),
              L"class A<K>\r\n{\r\n  private A() { one = new A<K>(); }\r\n}\r\n");
    EXPECT_EQ(
        apply(Pascal, L"/Asks.pas",
              "unit T;\ninterface\ntype\n  T = class\n    // sets it\n    [Test]\n"
              "    procedure Set<!Name!>;   // with it\n  end;\nimplementation\n"
              "procedure T.Set<!Name!>;\nbegin\n  // of <!ClassName!>\nend;\nend.\n",
              L"unit U;\r\ninterface\r\ntype\r\n  TTwo¦ = class\r\n  end;\r\nimplementation\r\nend.\r\n"),
        L"unit U;\r\ninterface\r\ntype\r\n  TTwo = class\r\n    // sets it\r\n    [Test]\r\n    procedure SetName;   "
        L"// with it\r\n"
        L"  end;\r\nimplementation\r\n\r\nprocedure TTwo.SetName;\r\nbegin\r\n  // of TTwo\r\nend;\r\n\r\nend.\r\n");
    Answers.Seen.clear();   // nobody is asked whether it may name its class
    const auto named = apply(
        Pascal, L"/Named.pas",
        "unit T;\ninterface\ntype\n  T = class\n    procedure Run;\n  end;\nimplementation\n"
        "procedure T.Run;\nbegin\n  <!ClassName!>.Create;\nend;\nend.\n",
        L"unit U;\r\ninterface\r\ntype\r\n  TTwo¦ = class\r\n  end;\r\nimplementation\r\nend.\r\n");
    EXPECT_NE(named.find(L"procedure TTwo.Run;\r\nbegin\r\n  TTwo.Create;\r\n"), named.npos) << Utf8(named);
    apply(CSharp, L"/Named.cs", "class T\n{\n  void Run() { new <!ClassName!>(); }\n}\n", L"class A¦\r\n{\r\n}\r\n");
    EXPECT_EQ(Answers.Seen, TLines());
    Menus.User = [](TForm& form) { form.Close(mrCancel); };
    EXPECT_THROW(CodeTemplates.ExpandClassTemplate(SharedTemplatesDir() + L"/Asks.cs", {}), EAbort);
}
