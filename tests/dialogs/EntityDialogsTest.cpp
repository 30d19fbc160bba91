#include "dialogs/Described.h"
#include "dialogs/Dialogs.h"
#include "dialogs/members/CSMethodForm.h"
#include "dialogs/members/CSPropertyForm.h"
#include "dialogs/members/EventForm.h"
#include "dialogs/members/FieldForm.h"
#include "dialogs/members/IndexerForm.h"
#include "dialogs/members/MethodForm.h"
#include "dialogs/members/ModifiersForm.h"
#include "dialogs/members/PropertyForm.h"
#include "dialogs/members/ResClauseForm.h"
#include "dialogs/types/ClassForm.h"
#include "dialogs/types/DelegateForm.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/IndexerTemplates.h"
#include "shared/files/Paths.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/services/Preferences.h"
#include "support/OwnFolders.h"
#include "support/User.h"
#include <gtest/gtest.h>

class EntityDialogs : public testing::Test {
protected:
    static void SetUpTestSuite() {
        RegisterPropertyLinks();
        RegisterDialogs();
    }
    // The entity of that name, edited by the script and confirmed.
    std::wstring Edited(
        TSourceLanguageKind language, const std::wstring& source, const std::wstring& name,
        std::function<void(TForm&)> script = [](auto&) {}) {
        Explorer = NewExplorer(language);
        Explorer->Explore(source);
        std::vector<TCodeItem*> items;
        Explorer->ModuleItem->CollectItems(items, EntityKinds, true);
        auto found = std::ranges::find(items, name, &TCodeItem::Name);
        if (found == items.end()) return L"no such entity";
        Item = Described(**found, Designer);
        Desktop->User = [&](TForm& form) {
            script(form);
            User.Click(dynamic_cast<TDialog&>(form).Ok);
            if (!form.ModalResult) form.ModalResult = mrCancel;
        };
        if (!Item->Edit()) return L"refused: " + (User.Errors.empty() ? std::wstring() : User.Errors.back());
        return Item->GetDeclaration();
    }
    std::wstring InClass(const std::wstring& member) {
        return L"unit U;\r\ninterface\r\ntype\r\n  TA = class(TObject)\r\n  protected\r\n    " + member +
               L"\r\n  end;\r\nimplementation\r\nend.\r\n";
    }
    std::wstring InChromeClass(const std::wstring& member) { return L"namespace" + InClass(member).substr(4); }
    TUser User;
    TCodeSnippetStores Snippets;
    TDesignerInterface Designer;
    std::unique_ptr<TModuleExplorer> Explorer;
    std::unique_ptr<TCodeItem> Item;
};

TEST_F(EntityDialogs, LeaveEverydaySourceAsItIs) {
    struct {
        std::wstring Name, Declaration;
    } pascal[] = {
        {L"CreateNew", L"constructor CreateNew(AOwner: TComponent; Dummy: Integer = 0); override;"},
        {L"Destroy", L"destructor Destroy; override;"},
        {L"Changed", L"procedure Changed(var Message: TMessage); message CM_CHANGED;"},
        {L"Go", L"procedure Go;"},
        {L"Size", L"property Size: Integer read getSize write FSize stored False default 1;"},
        {L"Items", L"property Items[Index: Integer]: string read GetItem; default;"},
        {L"OnOpen", L"property OnOpen: TNotifyEvent read FOnOpen write FOnOpen;"},
        {L"IFoo.Run", L"procedure IFoo.Run = DoRun;"},
        {L"Most", L"const Most = 5;"},
        {L"A, B", L"A, B: TList<Integer>;"},
        {L"Old", L"Old: Integer platform deprecated 'use New';"},
    };
    for (auto& [name, declaration] : pascal) {
        SCOPED_TRACE(Utf8(declaration));
        const auto after = Edited(lanPascal, InClass(declaration), name);
        auto plain = declaration;
        if (name == L"Most") plain.erase(0, 6);   // the section's word
        EXPECT_EQ(after, plain);
    }
    EXPECT_EQ(Edited(lanPascal, InClass(L"X: Integer;"), L"TA"), L"TA = class(TObject)");
    EXPECT_EQ(Edited(lanPascal, InChromeClass(L"method Go;"), L"Go"), L"method Go;");
    EXPECT_EQ(Edited(lanPascal, InChromeClass(L"event E: T;"), L"E"), L"event E: T;");

    const std::wstring csharp =
        L"namespace N {\r\n  public partial class A<T> : List<int>, IFoo {\r\n"
        L"    private sealed class Inner { }\r\n"
        L"    internal protected virtual int Get(int x = 1, params int[] more) { return 1; }\r\n"
        L"    public static readonly int Count = 3;\r\n"
        L"    protected int Size { get; private set; }\r\n"
        L"    public int this[int i] { get { return 1; } }\r\n"
        L"    static A() { }\r\n"
        L"    public event EventHandler Done;\r\n  }\r\n"
        L"  public delegate void Handler(object sender);\r\n}\r\n";
    for (auto* name : {L"A<T>", L"Inner", L"Get", L"Count", L"Size", L"this", L"Done", L"Handler"}) {
        SCOPED_TRACE(Utf8(name));
        const auto after = Edited(lanCSharp, csharp, name);
        std::vector<TCodeItem*> items;
        Explorer->ModuleItem->CollectItems(items, EntityKinds, true);
        EXPECT_EQ(after, (*std::ranges::find(items, std::wstring(name), &TCodeItem::Name))->GetDeclaration());
    }
}

TEST_F(EntityDialogs, WriteWhatTheUserChose) {
    auto method = [&](auto script) {
        return Edited(lanPascal, InClass(L"procedure Run(a: Integer); dynamic;"), L"Run",
                      [=](TForm& form) { script(dynamic_cast<TLWMethodEditorForm&>(form)); });
    };
    EXPECT_EQ(method([&](auto& form) { User.Click(*form.BindingGroup.Buttons[1]); }),
              L"procedure Run(a: Integer); virtual;");
    EXPECT_EQ(method([&](auto& form) { User.Type(form.TypeEdit, L"string"); }),
              L"function Run(a: Integer): string; dynamic;");
    EXPECT_EQ(Edited(lanPascal, InClass(L"function Size: Integer;"), L"Size",
                     [&](TForm& form) { User.Type(dynamic_cast<TLWMethodEditorForm&>(form).TypeEdit, L"void"); }),
              L"procedure Size;");
    EXPECT_EQ(method([&](auto& form) { User.Click(*form.MethodKindGroup.Buttons[mkConstructor]); }),
              L"constructor Create(a: Integer); dynamic;");

    EXPECT_EQ(Edited(lanPascal, InClass(L"FSize: Integer;"), L"FSize",
                     [&](TForm& form) {
                         auto& field = dynamic_cast<TLWFieldEditorForm&>(form);
                         User.Type(field.NameEdit, L"FOrders:");
                         User.Click(*field.FieldKindGroup.Buttons[fkStatic]);
                     }),
              L"FOrders: TOrders;");
    EXPECT_EQ(static_cast<TFieldItem&>(*Item).FieldKind, fkStatic);

    EXPECT_EQ(Edited(lanPascal, InClass(L"property Size: Integer read FSize;"), L"Size",
                     [&](TForm& form) {
                         auto& property = dynamic_cast<TLWPropertyEditorForm&>(form);
                         User.Click(*property.Read.AccessGroup.Buttons[rwMethod]);
                         User.Type(property.NameEdit, L"Width");
                     }),
              L"property Width: Integer read GetWidth;");

    EXPECT_EQ(Edited(lanCSharp, L"class Money { void Run() { } }", L"Run",
                     [&](TForm& form) {
                         auto& method = dynamic_cast<TLWCSMethodEditorForm&>(form);
                         User.Select(method.OpPresetCombo, 15);
                         User.Type(method.TypeEdit, L"bool");
                     }),
              L"public static bool operator ==(Money left, Money right)");
    EXPECT_EQ(Edited(lanCSharp, L"class Money { Money Add(Money other) { } }", L"Add",
                     [&](TForm& form) {
                         User.Click(*dynamic_cast<TLWCSMethodEditorForm&>(form).MethodKindGroup.Buttons[2]);
                     }),
              L"refused: \"Add\" is not a valid operator");
    const std::wstring askForType =
        L"refused: The type of order can't be read in the code: please enter it in place of "
        L"\"var\"";
    EXPECT_EQ(Edited(lanCSharp, L"class A { void Run(int a, var order) { } }", L"Run"), askForType);
    EXPECT_EQ(Edited(lanPascal, InClass(L"procedure Run(a: Integer; const order: var);"), L"Run"), askForType);
    EXPECT_EQ(Edited(lanPascal, InClass(L"function order: Byte;"), L"order",
                     [&](TForm& form) { User.Type(dynamic_cast<TLWMethodEditorForm&>(form).TypeEdit, L"var"); }),
              askForType);
    EXPECT_EQ(Edited(lanCSharp, L"class A { int this[var order] { get { return 1; } } }", L"this"), askForType);
    EXPECT_EQ(Edited(lanCSharp, L"class A { int Size { get; set; } }", L"Size",
                     [&](TForm& form) { User.Click(dynamic_cast<TLWCSPropertyEditorForm&>(form).ArrayBox); }),
              L"int this[int Index]");
}

TEST_F(EntityDialogs, TakeBackWhatOtherChoicesRuleOut) {
    Edited(lanCSharp, L"class A { int Size { get { return 1; } } }", L"Size", [&](TForm& form) {
        auto& property = dynamic_cast<TLWCSPropertyEditorForm&>(form);
        User.Click(property.StateFieldBox);
        User.Click(*property.ModifiersFrame.BindingGroup.Buttons[cbAbstract - 1]);
        EXPECT_FALSE(property.StateFieldBox.Checked);
    });
    Edited(lanPascal, InClass(L"property Size: Integer read GetSize write SetSize;"), L"Size", [&](TForm& form) {
        auto& property = dynamic_cast<TLWPropertyEditorForm&>(form);
        User.Click(*property.Write.AccessGroup.Buttons[rwNone]);
        EXPECT_EQ(*property.WriteParEdit.Text, L"");
        EXPECT_FALSE(property.ConstParBox.Checked);
        User.Click(*property.Read.AccessGroup.Buttons[rwField]);
        User.Click(*property.Read.AccessGroup.Buttons[rwCustom]);
        EXPECT_EQ(*property.Read.SpecEdit.Text, L"GetSize");
    });
}

TEST_F(EntityDialogs, ChangeNothingByAStepForthAndBack) {
    const std::wstring source = L"unit U;\r\ninterface\r\ntype\r\n  TA = class(TObject)\r\n    procedure Run;\r\n"
                                L"    constructor CreateWith(A: Integer);\r\n  end;\r\nimplementation\r\n"
                                L"procedure TA.Run;\r\nbegin\r\n  Go;\r\nend;\r\nend.\r\n";
    Edited(lanPascal, source, L"Run", [&](TForm& form) {
        auto& method = dynamic_cast<TLWMethodEditorForm&>(form);
        for (auto* box : {&method.ExternalBox, &method.AbstractBox}) {
            User.Click(*box);
            User.Click(*box);
        }
    });
    EXPECT_EQ(dynamic_cast<TMethodInfoItem&>(*Item).ImplementationSnippet, L"");   // it has its code
    EXPECT_EQ(Edited(lanPascal, source, L"CreateWith",
                     [&](TForm& form) {
                         auto& kinds = dynamic_cast<TLWMethodEditorForm&>(form).MethodKindGroup;
                         User.Click(*kinds.Buttons[size_t(*kinds.ItemIndex)]);
                     }),
              L"constructor CreateWith(A: Integer);");
}

TEST_F(EntityDialogs, OfferADelphiUnitWhatItHas) {
    auto method = [&](auto script) {
        return Edited(lanPascal, InClass(L"procedure Run;"), L"Run",
                      [=](TForm& form) { script(dynamic_cast<TLWMethodEditorForm&>(form)); });
    };
    EXPECT_EQ(method([&](auto& form) { User.Click(*form.MethodKindGroup.Buttons[1]); }),
              L"destructor Destroy; override;");
    EXPECT_EQ(method([&](auto& form) {
                  User.Click(*form.MethodKindGroup.Buttons[1]);
                  User.Click(*form.MethodKindGroup.Buttons[3]);
              }),
              L"procedure Destroy;");
    method([&](auto& form) {
        for (auto* box : {&form.AsyncBox, &form.LockedBox, &form.EmptyBox})
            EXPECT_FALSE(box->Usable());
        EXPECT_TRUE(form.ExternalBox.Usable());
    });
    auto field = [&](const std::wstring& source, const wchar_t* name, bool isOffered) {
        Edited(lanPascal, source, name, [&](TForm& form) {
            auto& field = dynamic_cast<TLWFieldEditorForm&>(form);
            EXPECT_EQ(field.InitializerEdit.Usable(), isOffered) << Utf8(name);
        });
    };
    field(InClass(L"X: Integer;"), L"X", false);
    field(InChromeClass(L"X: Integer;"), L"X", true);
    field(InClass(L"const Most = 5;"), L"Most", true);
    for (auto& [source, isOffered] : {std::pair{InClass(L"X: Integer;"), false}, {InChromeClass(L"X: Integer;"), true}})
        Edited(lanPascal, source, L"TA", [&, offered = isOffered](TForm& form) {
            auto& type = dynamic_cast<TLWClassEditorForm&>(form);
            EXPECT_EQ(type.PartialBox.Usable(), offered);
            EXPECT_EQ(type.StaticBox.Usable(), offered);
        });
}

TEST_F(EntityDialogs, RefuseModifiersThatExcludeEachOther) {
    EXPECT_EQ(Edited(lanCSharp, L"class A { static readonly int X = 1; }", L"X",
                     [&](TForm& form) {
                         User.Click(*dynamic_cast<TLWFieldEditorForm&>(form).FieldKindGroup.Buttons[fkConst]);
                     }),
              L"const int X = 1;");
    EXPECT_EQ(Edited(lanCSharp, L"class A { readonly int X; }", L"X",
                     [&](TForm& form) { User.Click(dynamic_cast<TLWFieldEditorForm&>(form).VolatileBox); }),
              L"volatile int X;");
    const auto makeVirtual = [&](TForm& form) {
        User.Click(*dynamic_cast<TLWCSPropertyEditorForm&>(form).ModifiersFrame.BindingGroup.Buttons[cbVirtual - 1]);
    };
    EXPECT_EQ(Edited(lanCSharp, L"class A { private int X { get { return 1; } } }", L"X", makeVirtual),
              L"refused: Private properties cannot be virtual, override or abstract");
    EXPECT_EQ(Edited(lanCSharp, L"class A { public int X { get { return 1; } } }", L"X", makeVirtual),
              L"public virtual int X");

    const std::wstring sum = L"class A { public static A operator +(A a, A b) { return a; } }";
    EXPECT_EQ(Edited(lanCSharp, sum, L"+",
                     [&](TForm& form) { User.Type(dynamic_cast<TLWCSMethodEditorForm&>(form).NameEdit, L"Xy"); }),
              L"refused: \"Xy\" is not a valid operator");
    EXPECT_EQ(Edited(lanCSharp, sum, L"+",
                     [&](TForm& form) {
                         User.Click(*dynamic_cast<TLWCSMethodEditorForm&>(form).MethodKindGroup.Buttons[3]);
                     }),
              L"refused: \"+\" is not a valid identifier");
}

TEST_F(EntityDialogs, DropWhatADeclarationCanNoLongerSay) {
    auto changed = [&](auto script) {
        return Edited(lanPascal, InClass(L"property Size: Integer index 3 read GetSize stored False default 1;"),
                      L"Size", [=](TForm& form) { script(dynamic_cast<TLWPropertyEditorForm&>(form)); });
    };
    EXPECT_EQ(changed([&](auto& form) { User.Click(form.ArrayBox); }),
              L"property Size[Index: Integer]: Integer index 3 read GetSize;");
    EXPECT_EQ(changed([&](auto& form) { User.Click(*form.Read.AccessGroup.Buttons[rwField]); }),
              L"property Size: Integer read FSize stored False default 1;");
    EXPECT_EQ(changed([&](auto& form) { User.Type(form.TypeEdit, L"string"); }),
              L"property Size: string index 3 read GetSize stored False;");
}

TEST_F(EntityDialogs, WriteOtherEntitiesToo) {
    const std::wstring types = L"unit U;\r\ninterface\r\ntype\r\n  TE = function(a: Integer): Integer of object;\r\n"
                               L"implementation\r\nend.\r\n";
    auto delegate = [&](auto script, const wchar_t* keyword = L"unit") {
        return Edited(lanPascal, keyword + types.substr(4), L"TE",
                      [=](TForm& form) { script(dynamic_cast<TLWDelegateEditorForm&>(form)); });
    };
    EXPECT_EQ(delegate([&](auto& form) { User.Select(form.DelegateKindCombo, 1); }),
              L"TE = function(a: Integer): Integer;");
    EXPECT_EQ(delegate([&](auto& form) { User.Type(form.TypeEdit, L"void"); }),
              L"TE = procedure(a: Integer) of object;");
    EXPECT_EQ(delegate([&](auto& form) { User.Click(*form.MethodKindGroup.Buttons[2]); }, L"namespace"),
              L"TE = method(a: Integer): Integer of object;");

    EXPECT_EQ(Edited(lanPascal, InClass(L"procedure IFoo.Run = DoRun;"), L"IFoo.Run",
                     [&](TForm& form) {
                         User.Type(dynamic_cast<TLWResClauseEditorForm&>(form).ImpMethodEdit, L" Run Now ");
                     }),
              L"procedure IFoo.Run = RunNow;");

    const auto visibilities = [](size_t count) {
        return [=](TForm& form) {
            EXPECT_EQ(dynamic_cast<TLWClassEditorForm&>(form).VisibilityCombo.Items->size(), count);
        };
    };
    Edited(lanCSharp, L"class A { class B { } }", L"A", visibilities(3));   // none, internal and public
    Edited(lanCSharp, L"class A { class B { } }", L"B", visibilities(6));

    EXPECT_EQ(Edited(lanCSharp, L"class A { public event EventHandler Done; }", L"Done",
                     [&](TForm& form) {
                         auto& event = dynamic_cast<TLWEventEditorForm&>(form);
                         EXPECT_EQ(event.DispatchBindingBox.Items->size(), 2u);
                         User.Type(event.DataNameCombo, L"void");
                     }),
              L"refused: Void events are not allowed");
    EXPECT_EQ(
        Edited(lanCSharp, L"class A { public event EventHandler Done; }", L"Done",
               [&](TForm& form) { User.Click(dynamic_cast<TLWEventEditorForm&>(form).ModifiersFrame.UnsafeBox); }),
        L"public unsafe event EventHandler Done;");
}

TEST_F(EntityDialogs, AddAnIndexerWithOrWithoutATemplate) {
    const TOwnFolders folders;
    MakeFolders(IndexersFolder());
    SaveBytes(TPath(IndexersFolder()) / "List.pas", "//LW#:description=List\n//LW#:getter=Result := FItems[Index];\n");
    TClassItem type;
    type.SetLanguage(&Chrome());
    struct {
        int Template;
        TRWAccessEx Write;
        const wchar_t* Getter;
    } cases[] = {{0, rwMethod, L""}, {1, rwNone, L"Result := FItems[Index];"}};
    for (auto& expected : cases) {
        TIndexerTemplateInfo item(&type, Designer);
        item.Name = L"Items";
        item.Directives = {prArray, prDefaultArray};
        item.SetDataName(L"string");
        auto& links = item.GetLinksAs<TPascalPropertyEditLinks>();
        Desktop->User = [&](TForm& form) {
            auto& dialog = dynamic_cast<TLWQIndexerForm&>(form);
            User.Click(dialog.Ok);
            EXPECT_EQ(User.Errors.back(), L"Indexer requires array parameters.");
            User.Type(dialog.ArrayEdit, L"Name: string");
            User.Select(dialog.ImplementationCombo, expected.Template);
            EXPECT_EQ(dialog.Setter.BindingCombo.Usable(), expected.Write == rwMethod);
            User.Click(dialog.Ok);
            if (!form.ModalResult) form.ModalResult = mrCancel;
        };
        ASSERT_TRUE(item.Edit());
        EXPECT_EQ(item.GetDeclaration(), L"property Items[Name: string]: string; default;");
        EXPECT_EQ(links.Read.Kind, rwMethod);
        EXPECT_EQ(links.Write.Kind, expected.Write);
        EXPECT_EQ(item.Implementation.GetterCode, expected.Getter);
    }
}

TEST_F(EntityDialogs, LeaveExtractedCodeInItsGetter) {
    TClassItem type;
    type.SetLanguage(&Chrome());
    TPropertyEditInfo item(&type, Designer);
    item.Name = L"Size";
    item.SetDataName(L"Integer");
    const auto code = PreferencesOf(lanPascal).PropReadSnippet;
    auto& links = item.GetLinksAs<TPascalPropertyEditLinks>();
    links.EditMode = pdExtract;
    links.Read.Kind = rwMethod;
    links.HasStateField = true;   // that the usual code works on
    links.GetterSnippet = code;
    Desktop->User = [&](TForm& form) {
        EXPECT_FALSE(dynamic_cast<TLWPropertyEditorForm&>(form).Read.AccessGroup.Buttons[rwField]->Usable());
        User.Click(dynamic_cast<TDialog&>(form).Ok);
        if (!form.ModalResult) form.ModalResult = mrCancel;
    };
    ASSERT_TRUE(item.Edit());
    EXPECT_FALSE(code.empty());
    EXPECT_EQ(links.GetterSnippet, code);
}

TEST_F(EntityDialogs, TellWhichParametersOfExtractedCodeWereRenamed) {
    for (auto& [language, parameters] :
         {std::pair{lanPascal, L"Width, Height: Integer"}, {lanCSharp, L"int Width, int Height"}}) {
        Explorer = NewExplorer(language);
        Explorer->Explore(language == lanCSharp ? L"class TA { }" : InClass(L"procedure Go;"));
        TMethodInfoItem method(imSorted, mdExtract);
        method.DetachedOwner = Explorer->ModuleItem->FindItemByName(L"TA", ckClass);
        method.Name = L"NewMethod";
        method.Parameters = parameters;
        Desktop->User = [&](TForm& form) {
            auto* pascal = dynamic_cast<TLWMethodEditorForm*>(&form);
            auto& wizard =
                (pascal ? pascal->Parameters : dynamic_cast<TLWCSMethodEditorForm&>(form).Parameters).ParamWizard;
            User.Type(wizard.NameEdit, L"X");
            User.Select(wizard.ListView, 1);
            User.Type(wizard.NameEdit, L"Y");
            wizard.MoveUpAction.Execute();
            User.Click(dynamic_cast<TDialog&>(form).Ok);
        };
        EXPECT_TRUE(method.Edit());
        EXPECT_EQ(method.ParamRenames, (TDictionary{{L"Height", L"Y"}, {L"Width", L"X"}}));
    }
}

// An indexer has none.
TEST_F(EntityDialogs, ProposeNoCodeWithoutItsStateField) {
    auto becomeIndexer = [&](TSourceLanguage& language, auto& links, TPropertyEditInfo& item) {
        item.Name = L"Size";
        item.SetDataName(language.Kind == lanCSharp ? L"int" : L"Integer");
        auto& preferences = PreferencesOf(language.Kind);
        links.Read.Kind = links.Write.Kind = rwMethod;
        links.HasStateField = true;
        links.GetterSnippet = preferences.PropReadSnippet;
        links.SetterSnippet = preferences.PropWriteSnippet;
        EXPECT_FALSE(links.SetterSnippet.empty());
        Desktop->User = [&](TForm& form) {
            for (auto* control : form.All())
                if (Plain(*control->Text) == L"Indexer" || Plain(*control->Text) == L"array property")
                    User.Click(*control);
            User.Click(dynamic_cast<TDialog&>(form).Ok);
            if (!form.ModalResult) form.ModalResult = mrCancel;
        };
        EXPECT_TRUE(item.Edit());
        EXPECT_EQ(links.GetterSnippet + links.SetterSnippet, L"");
    };
    TClassItem pascal, csharp;
    pascal.SetLanguage(&Chrome());
    csharp.SetLanguage(&CSharp());
    TPropertyEditInfo items[] = {{&pascal, Designer}, {&csharp, Designer}};
    becomeIndexer(Chrome(), items[0].GetLinksAs<TPascalPropertyEditLinks>(), items[0]);
    becomeIndexer(CSharp(), items[1].GetLinksAs<TCSharpPropertyEditLinks>(), items[1]);
}

TEST_F(EntityDialogs, RefuseWhatIsWrong) {
    auto type = [&](TSourceLanguageKind language, const std::wstring& source, auto script) {
        return Edited(language, source, L"TA", [=](TForm& form) { script(dynamic_cast<TLWClassEditorForm&>(form)); });
    };
    const auto pascal = InClass(L"X: Integer;");
    EXPECT_EQ(type(lanPascal, pascal, [&](auto& form) { User.Type(form.AncestorBox, L"TB, TC"); }),
              L"refused: Invalid ancestor specification");
    EXPECT_EQ(type(lanPascal, pascal, [&](auto& form) { User.Type(form.InfoEdit, L"IFoo<Integer>, ifoo<integer>"); }),
              L"refused: Duplicate interface defined");
    EXPECT_EQ(type(lanCSharp, L"class TA : B { }", [&](auto& form) { User.Click(form.StaticBox); }),
              L"refused: Static classes cannot specify ancestor or interface support");
    EXPECT_EQ(
        type(lanCSharp, L"class A { private class TA { } }", [&](auto& form) { User.Select(form.DirectiveCombo, 2); }),
        L"private sealed class TA");
    EXPECT_EQ(type(lanCSharp, L"class TA { }", [&](auto& form) { User.Type(form.AncestorBox, L"List<int>"); }),
              L"class TA: List<int>");

    auto typed = [&](const std::wstring& text) {
        return Edited(lanPascal, pascal, L"X",
                      [&](TForm& form) { User.Type(dynamic_cast<TLWFieldEditorForm&>(form).TypeEdit, text); });
    };
    EXPECT_EQ(typed(L"Word;"), L"X: Word;");
    EXPECT_EQ(typed(L"procedure(A: Word; B: Byte)"), L"X: procedure(A: Word; B: Byte);");
    EXPECT_EQ(typed(L"record A: Word; end"), L"X: record A: Word; end;");
    EXPECT_EQ(typed(L"void"), L"refused: Void fields are not allowed");
    EXPECT_EQ(typed(L"Word; static"), L"refused: \"Word; static\" would end the declaration at its \";\"");
    EXPECT_EQ(typed(L"array[0..3 of Word"), L"refused: \"array[0..3 of Word\" is not complete");
}

TEST_F(EntityDialogs, AddAnInterfaceToOthers) {
    const auto source = L"class TA : B, IDisposable { }";
    EXPECT_EQ(Edited(lanCSharp, source, L"TA",
                     [&](TForm& form) {
                         auto& interfaces = dynamic_cast<TLWClassEditorForm&>(form).InfoEdit;
                         interfaces.Items = TLines{L"IRun", L"IStop"};
                         User.Type(interfaces, L"IDisposable, ");
                         User.Select(interfaces, 1);
                     }),
              L"class TA: B, IDisposable, IStop");
}

TEST_F(EntityDialogs, RefuseParametersWhereTheyCanBeSeen) {
    auto repeat = [&](TForm& form) {
        auto& method = dynamic_cast<TLWMethodEditorForm&>(form);
        User.Type(method.Parameters.ParamWizard.NameEdit, L"B");
        User.Click(method.Parameters.ToggleBar, method.Parameters.ToggleAction);
        User.Click(method.Ok);
        EXPECT_EQ(form.Focused, &method.Parameters.ParametersEdit);
    };
    EXPECT_EQ(Edited(lanPascal, InClass(L"procedure Run(A, B: Integer);"), L"Run", repeat),
              L"refused: Duplicate parameter name B not allowed");
    auto typed = [&](const wchar_t* parameters) {
        return Edited(lanPascal, InClass(L"procedure Run(A, B: Integer);"), L"Run", [=, this](TForm& form) {
            auto& method = dynamic_cast<TLWMethodEditorForm&>(form);
            if (method.Parameters.ToggleAction.Checked)
                User.Click(method.Parameters.ToggleBar, method.Parameters.ToggleAction);
            User.Type(method.Parameters.ParametersEdit, parameters);
        });
    };
    EXPECT_EQ(typed(L"var A: Integer = 5"), L"refused: Optional parameters cannot have \"var\" modifier");
    EXPECT_EQ(typed(L"A"), L"refused: A needs a type: only \"const\", \"var\" and \"out\" can do without");
    EXPECT_EQ(typed(L"var A"), L"procedure Run(var A);");
}

TEST_F(EntityDialogs, ChangeModifiersOfSeveralMembers) {
    auto edited = [&](std::function<void(TLWQCSModifiersForm&)> script) {
        TModifiersData data;
        Desktop->User = [&](TForm& form) {
            script(dynamic_cast<TLWQCSModifiersForm&>(form));
            User.Key(form, kEnter);
        };
        EXPECT_TRUE(data.Edit());
        return std::pair(data.Mask, data.Values * data.Mask);
    };
    using TChange = std::pair<TModifiers, TModifiers>;
    EXPECT_EQ(edited([](auto&) {}), TChange());
    EXPECT_EQ(edited([&](auto& form) { User.Click(*form.ModifiersFrame.BindingGroup.Buttons[6]); }),
              TChange({mdAbstract, mdOverride, mdSealed, mdStatic, mdVirtual}, {mdOverride, mdSealed}));
    EXPECT_EQ(edited([&](auto& form) {
                  User.Select(form.VisibilityCombo, int(form.VisibilityCombo.Items->size()) - 1);
                  User.Click(form.ReadonlyBox);
              }),
              TChange(VisibilityModifiers + mdReadOnly, {mdPublic, mdReadOnly}));
}

TEST_F(EntityDialogs, ApplyPresets) {
    const TOwnFolders folders;
    auto choose = [&](TPresetsButton& button, size_t entry) {
        button.OnDropDown();
        button.DropDown.at(entry).Action->Execute();
    };
    EXPECT_EQ(Edited(lanPascal, InClass(L"function Run(a: Integer): string;"), L"Run",
                     [&](TForm& form) { choose(dynamic_cast<TLWMethodEditorForm&>(form).PresetsBtn, 0); }),
              L"procedure Run(Sender: TObject);");

    // One that the user makes himself
    std::function<void(TForm&)> script = Desktop->User;
    auto create = [&](TForm& form) {
        auto& method = dynamic_cast<TLWMethodEditorForm&>(form);
        method.PresetsBtn.OnDropDown();
        auto& menu = method.PresetsBtn.DropDown;
        Desktop->User = [&](TForm& box) { User.Key(box, kEnter); };
        menu.at(menu.size() - 2).Action->Execute();
    };
    Edited(lanPascal, InClass(L"procedure WMPaint(var Message: TMessage); message WM_PAINT;"), L"WMPaint", create);
    EXPECT_EQ(Edited(lanPascal, InClass(L"function CMExit: Integer; virtual; deprecated;"), L"CMExit",
                     [&](TForm& form) { choose(dynamic_cast<TLWMethodEditorForm&>(form).PresetsBtn, 1); }),
              L"procedure CMExit(var Message: TMessage); message CM_EXIT; deprecated;");

    SaveBytes(SharedDataDir() + L"DialogPresets.xml", "<presets");
    Edited(lanPascal, InClass(L"procedure Run;"), L"Run", [&](TForm& form) {
        auto& button = dynamic_cast<TLWMethodEditorForm&>(form).PresetsBtn;
        button.OnDropDown();
        ASSERT_EQ(button.DropDown.size(), 1u);
        EXPECT_EQ(button.DropDown[0].Action->Text, L"Edit Presets File");
        EXPECT_NE(User.Errors.back().find(L"DialogPresets.xml: Error"), std::wstring::npos);
        User.Errors.clear();
    });
}
