#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "explorer/views/EventHandlerView.h"
#include "ExplorerFixture.h"
#include "sourcemodel/parsers/CSharpDesignInfo.h"

// A form whose layout the host's designer has written as code.
class DesignedClassTest : public ExplorerTest {
protected:
    const TLines Form = {L"class Form1 : System.Windows.Forms.Form",
                         L"{",
                         L"    private System.ComponentModel.IContainer components = null;",
                         L"    private System.Windows.Forms.Button button1;",
                         L"    private System.Windows.Forms.Timer timer1;",
                         L"    private int count;",
                         L"    #region Windows Form Designer generated code",
                         L"    private void InitializeComponent()",
                         L"    {",
                         L"        this.components = new System.ComponentModel.Container();",
                         L"        this.button1 = new System.Windows.Forms.Button();",
                         L"        this.timer1 = new System.Windows.Forms.Timer(this.components);",
                         L"        // button1",
                         L"        this.button1.Text = \"Go; now\";",
                         L"        this.button1.Click += new System.EventHandler(this.button1_Click);",
                         L"        this.button1.Leave += button1_Leave;",
                         L"        this.Controls.Add(this.button1);",
                         L"        this.Load += new System.EventHandler(this.Form1_Load);",
                         L"    }",
                         L"    #endregion",
                         L"    private void button1_Click(object sender, System.EventArgs e) { }",
                         L"    private void button1_Leave(object sender, System.EventArgs e) { }",
                         L"    private void Form1_Load(object sender, System.EventArgs e) { }",
                         L"}"};
};

TEST_F(DesignedClassTest, TellsWhatTheDesignerKeeps) {
    Open(L"Form1.cs", Form);
    auto& designer = FrontModule().Designer();
    EXPECT_EQ(designer.DesignClassKind(L"Form1"), dkDotNetDesigned);
    auto& type = *FrontModule().GetModuleItem().FindItemByName(L"Form1", ckClass);
    std::wstring components;
    for (auto& child : type.Children)
        if (auto* field = dynamic_cast<TFieldItem*>(child.get()); field && designer.IsComponentField(*field))
            components += field->Name + L" ";
    EXPECT_EQ(components, L"components button1 timer1 ");
    std::wstring events;
    for (auto& link : designer.GetEventLinks({}, L"Form1"))
        events += link.Component + L"." + link.Event + L"=" + link.Handler + L" ";
    EXPECT_EQ(events, L"button1.Click=button1_Click Form1.Load=Form1_Load ");

    auto text = Form;
    text[2] = L"    private IContainer components = null;";
    UserTypes(text);
    EXPECT_FALSE(designer.HasDesigner());
}

TEST_F(DesignedClassTest, ControlsMayStandOnOthers) {
    Open(L"Form1.cs", Form);
    auto text = Form;
    auto& line = *std::ranges::find(text, L"        this.Controls.Add(this.button1);");
    for (auto* statement : {L"this.Controls.Add(this.button1);", L"this.table1.Controls.Add(this.button1, 0, 1);",
                            L"this.split1.Panel1.Controls.AddRange(new Control[] { this.button1 });"}) {
        line = statement;
        UserTypes(text);
        auto& info = dynamic_cast<TDotNetDesignInfo&>(*FrontModule().GetModuleItem().DesignInfo());
        EXPECT_EQ(info.Controls, std::set<std::wstring>{L"button1"}) << Utf8(statement);
    }
}

TEST_F(DesignedClassTest, EventHandlersLeadToTheirBodies) {
    TUser user;
    Open(L"Form1.cs", Form);
    TLWEventInfoForm view;
    view.ShowView();
    EXPECT_EQ(*view.Status.Text, L"Designer class: Form1 in Form1.cs");
    EXPECT_EQ(view.List.Reading(),
              L"button1 | Click | button1_Click\r\nForm1 | Load | Form1_Load\r\nInitializeComponent\r\n");
    view.List.Pick(2);
    EXPECT_EQ(Buffer->Caret.Line, 9);
    Texts.Lines.insert(Texts.Lines.begin(), L"using System;");   // nobody has read that yet
    FrontModule().MarkModified();
    view.List.Pick(1);
    EXPECT_EQ(Buffer->Caret.Line, 23);
    EXPECT_EQ(view.List.ItemIndex, 1);
    auto quiet = Form;
    std::erase_if(quiet, [](auto& line) { return line.find(L"+=") != line.npos; });
    UserTypes(quiet);
    EXPECT_EQ(*view.Status.Text, L"Designer class: Form1 in Form1.cs");
    UserTypes({L"class A { }"});
    EXPECT_EQ(*view.Status.Text, L"No designer module or no designer information available");
    EXPECT_EQ(view.List.RowCount(), 0);
}

// A form in two files, as newer hosts make them
class FormInTwoFiles : public DesignedClassTest {
protected:
    const TLines Code = {L"namespace Shop",
                         L"{",
                         L"    public partial class Form1 : System.Windows.Forms.Form",
                         L"    {",
                         L"        private int count;",
                         L"        public Form1() { InitializeComponent(); }",
                         L"        private void button1_Click(object sender, System.EventArgs e)",
                         L"        {",
                         L"            count++;",
                         L"        }",
                         L"        private void Other(object sender) { }",
                         L"    }",
                         L"    class Free { }",
                         L"}"};
    const TLines Design = {L"namespace Shop",
                           L"{",
                           L"    partial class Form1",
                           L"    {",
                           L"        private System.ComponentModel.IContainer components = null;",
                           L"        protected override void Dispose(bool disposing) { }",
                           L"        #region Windows Form Designer generated code",
                           L"        private void InitializeComponent()",
                           L"        {",
                           L"            this.button1 = new System.Windows.Forms.Button();",
                           L"            this.button1.Text = \"Go\";",
                           L"            this.button1.Click += new System.EventHandler(this.button1_Click);",
                           L"        }",
                           L"        #endregion",
                           L"        private System.Windows.Forms.Button button1;",
                           L"    }",
                           L"}"};
    const std::wstring CodeFile = L"Form1.cs", DesignFile = L"Form1.Designer.cs";

    void Show(const std::wstring& file) {
        Texts.Others = {{CodeFile, Code}, {DesignFile, Design}};
        const auto lines = Texts.Others[file];
        Texts.Others.erase(file);
        Cache.ClearModules();
        Open(file.c_str(), lines);
    }

    struct TCommand {
        const wchar_t *Name, *Item;
        std::function<void(TCSharpModuleEditor&, TCodeItem&)> Run;
    };
    // Runs it for somebody who says no. The names of those that went on without a word
    std::wstring Unnoticed(const std::vector<TCommand>& commands) {
        struct TSaysNo : TPrompts {
            bool Asked = false;
            TAnswer Ask(const TQuestion&) override {
                Asked = true;
                return TAnswer::Cancel;
            }
        } user;
        std::wstring unnoticed;
        const auto text = Texts.Lines;
        for (auto& [name, itemName, run] : commands) {
            user.Asked = false;
            TCodeItem* item = nullptr;
            for (auto* type : FrontModule().GetModuleItem().AllItems())
                if (!item) item = type->Name == itemName ? type : type->FindChild(itemName, EntityKinds);
            if (!item && FrontModule().GetModuleItem().Children[0]->Name == itemName)
                item = FrontModule().GetModuleItem().Children[0].get();
            if (!item) continue;   // it stands in the other file
            bool isRefused = false;
            try {
                run(static_cast<TCSharpModuleEditor&>(FrontModule().GetModuleEditor()), *item);
            } catch (const EZERavuvException&) {
                isRefused = true;
            } catch (const EAbort&) {}
            if ((!isRefused && !user.Asked) || Texts.Lines != text)
                unnoticed += std::wstring(name) + L" " + itemName + L"|";
            UserTypes(text);
        }
        return unnoticed;
    }
    void PutCaret(int line, int column) { Buffer->Caret = {line, column}; }
};

TEST_F(FormInTwoFiles, TheDesignerHasWhatItNeedsInBoth) {
    const auto rename = [](auto& editor, auto& item) { editor.RenameEntity(item, item.Name, L"Renamed"); };
    const auto remove = [](auto& editor, auto& item) { DeleteMembers(editor, {&item}); };
    const auto setPublic = [](auto& editor, auto& item) { editor.ChangeVisibility({&item}, scPublic); };
    const auto cut = [](auto& editor, auto& item) { CutToStrings(editor, {copyMembers, item.Parent, {&item}}); };
    const std::vector<TCommand> commands = {
        {L"rename", L"Form1", rename},
        {L"rename", L"Shop", rename},   // the other half stays in the former namespace
        {L"rename", L"button1", rename},
        {L"rename", L"button1_Click", rename},
        {L"rename", L"InitializeComponent", rename},
        {L"delete", L"Form1", [](auto& editor, auto& item) { editor.DeleteItem(item); }},
        {L"delete", L"button1", remove},
        {L"delete", L"button1_Click", remove},
        {L"delete", L"button1_Click", [](auto& editor, auto& item) { editor.DeleteItem(item); }},
        {L"delete", L"InitializeComponent", [](auto& editor, auto& item) { editor.DeleteItem(item); }},
        {L"move down", L"Form1",   // only the first class of a file has a designer
         [](auto& editor, auto& item) { MoveItemDown(editor, &item); }},
        {L"edit", L"Form1", [](auto& editor, auto& item) { editor.EditEntity(item); }},
        {L"edit", L"button1", [](auto& editor, auto& item) { editor.EditEntity(item); }},
        {L"edit", L"button1_Click", [](auto& editor, auto& item) { editor.EditEntity(item); }},
        {L"show", L"components", setPublic},
        {L"show", L"button1", setPublic},
        {L"show", L"InitializeComponent", setPublic},
        {L"make static", L"button1_Click",
         [](auto& editor, auto& item) { editor.SetModifiers({&item}, mdStatic, mdStatic); }},
        {L"cut", L"button1", cut},
        {L"cut", L"button1_Click", cut},
        {L"comment out", L"button1_Click", [](auto& editor, auto& item) { editor.CommentMembers({&item}); }},
        {L"convert", L"button1_Click",
         [](auto& editor, auto& item) { editor.ConvertMember(*item.GetOwnerClass(), item, ckProperty); }},
        {L"give a type", L"button1_Click", [](auto& editor, auto& item) { editor.ChangeType({&item}, L"int"); }},
        {L"move", L"button1_Click",
         [](auto& editor, auto& item) {
             auto& module = editor.GetModule();
             DropEntities(editor, *item.Parent, *module.FindItemByName(L"Free", ckClass), {&item}, true);
         }},
        {L"comment out code of", L"InitializeComponent",
         [](auto& editor, auto& item) {
             TEditBracket edit(editor, emTextOnly);
             editor.ReplaceLine(item.LineNr + 2, L"//" + editor.GetSourceLine(item.LineNr + 2));
         }},
    };
    for (auto& file : {CodeFile, DesignFile}) {
        Show(file);
        EXPECT_EQ(Unnoticed(commands), L"") << Utf8(file);
    }

    // What it doesn't need is the user's.
    Show(CodeFile);
    const std::vector<TCommand> others = {
        {L"rename", L"count", rename},
        {L"show", L"button1_Click", setPublic},
        {L"delete", L"Free", [](auto& editor, auto& item) { DeleteEntity(editor, item); }}};
    EXPECT_EQ(Unnoticed(others), L"rename count|show button1_Click|delete Free|");
}

TEST_F(FormInTwoFiles, EventHandlersAreFoundFromBoth) {
    for (auto& file : {CodeFile, DesignFile}) {
        Show(file);
        TLWEventInfoForm view;
        view.ShowView();
        EXPECT_EQ(view.List.Reading().substr(0, 33), L"button1 | Click | button1_Click\r\n") << Utf8(file);
    }
}
