#include "engine/CreationalData.h"
#include "engine/editor/TemplateCommands.h"
#include "shared/EditorFactory.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "support/ParsedModule.h"
#include <gtest/gtest.h>

// Every class inherits a virtual constructor, and one like that of TObject.
struct TInheritedConstructors : TCodeItemModel {
    void CollectInheritedMethods(const TClassItem&, const TMethodItem&, TCodeItem& target) override {
        for (auto* parameters : {L"AOwner: TComponent", L""}) {
            auto& method = target.Add<TMethodItem>();
            method.Name = L"Create";
            method.MethodKind = mkConstructor;
            method.Parameters = parameters;
            if (*parameters) method.SetBindingKind(bkVirtual);
        }
    }
};

static TLines Texts(const TCreationalWizardData::TChoices& choices) {
    TLines texts;
    for (auto& choice : choices)
        texts.push_back(choice.Text);
    return texts;
}

TEST(CreationalData, OffersConstructorsAndDestructors) {
    TInheritedConstructors inherited;
    TDesignerInterface designer;
    TParsedModule<TModuleEditor> pascal(lanPascal,
                                        L"unit U;\r\ninterface\r\ntype\r\n"
                                        L"  TA = class\r\n    constructor Make(a: string; b, c: Integer);\r\n"
                                        L"  end;\r\n"
                                        L"  TB = class\r\n    destructor Destroy; override;\r\n  end;\r\n"
                                        L"  IC = interface\r\n  end;\r\nimplementation\r\nend.");
    TCreationalWizardData a(dynamic_cast<TClassItem*>(&pascal.Item(L"TA")), designer);
    for (int i = 0; i < 2; i++) {
        auto choices = a.ConstructorChoices();
        EXPECT_EQ(Texts(choices), (TLines{L"none", L"Make(string, Integer, Integer)",
                                          L"new (override) Create(TComponent)", L"new Create()"}));
        a.Constructor = choices[1].Method;
        EXPECT_FALSE(a.IsNewConstructor());
        a.Constructor = choices[2].Method;
        EXPECT_TRUE(a.IsNewConstructor());
    }
    EXPECT_EQ(Texts(a.DestructorChoices()), (TLines{L"none", L"new destructor"}));
    TCreationalWizardData b(dynamic_cast<TClassItem*>(&pascal.Item(L"TB")), designer);
    EXPECT_EQ(Texts(b.DestructorChoices()), (TLines{L"none", L"(override) Destroy()"}));
    TCreationalWizardData c(dynamic_cast<TClassItem*>(&pascal.Item(L"IC")), designer);
    EXPECT_EQ(Texts(c.ConstructorChoices()), TLines{L"none"});

    TParsedModule<TModuleEditor> csharp(lanCSharp, L"struct S\r\n{\r\n    S(int a) {}\r\n}");
    TCreationalWizardData s(dynamic_cast<TClassItem*>(&csharp.Item(L"S")), designer);
    EXPECT_EQ(Texts(s.ConstructorChoices()).at(1), L"S(int)");
    EXPECT_EQ(Texts(s.DestructorChoices()), TLines{L"none"});
}

TEST(CreationalData, KnowsWhatConstructorsSet) {
    TDesignerInterface designer;
    TParsedModule<TModuleEditor> module(lanCSharp,
                                        L"static class A\r\n{\r\n    const int B = 1; static readonly int C;\r\n"
                                        L"    static int D { get { return 1; } }\r\n    static int e;\r\n"
                                        L"    int IList.Count { get; set; }\r\n    static A() { }\r\n}");
    TCreationalWizardData data(dynamic_cast<TClassItem*>(&module.Item(L"A")), designer);
    data.AddMembers({ckField, ckProperty});
    ASSERT_EQ(data.Members.size(), 1u);
    EXPECT_EQ(data.Members[0].GetName(), L"e");
    EXPECT_EQ(Texts(data.ConstructorChoices()), (TLines{L"none", L"A()", L"new A()"}));
}

TEST(CreationalData, HandlesMembersInTheirOrder) {
    TDesignerInterface designer;
    TParsedModule<TModuleEditor> module(
        lanCSharp, L"class A\r\n{\r\n    int a, b;\r\n    static int all;\r\n    string C { get; set; }\r\n"
                   L"    A(int x, params int[] more) {}\r\n}");
    TCreationalWizardData data(dynamic_cast<TClassItem*>(&module.Item(L"A")), designer);
    data.AddMembers({ckField, ckProperty});
    ASSERT_EQ(data.Members.size(), 3u);
    for (auto& member : data.Members) {
        member.ConstructionCode = member.GetName() + L" = 1;";
        member.DestructionCode = member.GetName() + L" = 0;";
    }
    data.Members[1].ConstructionCode.clear();
    EXPECT_EQ(data.GetConstructionCode(), L"a = 1;\r\nC = 1;\r\n");
    EXPECT_EQ(data.GetDestructionCode(), L"C = 0;\r\nb = 0;\r\na = 0;\r\n");

    auto& constructor = *data.ConstructorChoices().at(1).Method;
    data.AddConstructorParams(constructor);
    EXPECT_EQ(constructor.Parameters, L"int x, params int[] more");
    data.Members[0].ParamName = L"first";
    data.Members[2].ParamName = L"third";
    data.Members[2].ParamModifier = pmRef;
    data.AddConstructorParams(constructor);
    data.AddConstructorParams(constructor);   // which has them now
    EXPECT_EQ(constructor.Parameters, L"int x, int first, ref string third, params int[] more");
}

// What the user chooses there belongs to the class as it was when the wizard opened.
TEST(CreationalWizard, KeepsTheTextOpenWhileTheUserThinks) {
    TDesignerInterface designer;
    TParsedModule<TModuleEditor> module(lanCSharp, L"class A\r\n{\r\n    int a;\r\n}");
    module.Editor.Designer = &designer;
    bool isOpen = false;
    EditorFactory().RegisterEditor(ekCreationalWizard, [&](TEditable&) {
        isOpen = module.Editor.IsEditing();
        return false;
    });
    RunCreationalWizard(module.Editor, dynamic_cast<TClassItem*>(&module.Item(L"A")), {});
    EditorFactory().UnregisterEditor(ekCreationalWizard);
    EXPECT_TRUE(isOpen);
}
