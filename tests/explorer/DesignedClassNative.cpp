#include "explorer/views/EventHandlerView.h"
#include "ExplorerFixture.h"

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
