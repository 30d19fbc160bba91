/*
 * Fills single items with properties and compares the declaration text they produce in Pascal and
 * in C#. Declaration creates the item, gives it a language and a name, lets a lambda set the rest
 * and returns the text; Pascal and CSharpText fix the language. Many cases set more than the text
 * may show, to check what is left out and in which order the rest is written. The last test covers
 * the short forms used in lists.
 */
#include "sourcemodel/model/CodeItems.h"
#include <gtest/gtest.h>

template <class T, class F>
static std::string Declaration(const TSourceLanguage& language, const wchar_t* name, F set) {
    // The item has no parent from which it could take a language, so it gets one directly. The
    // lambda runs last and can override what was set before.
    T item;
    item.SetLanguage(&language);
    item.Name = name;
    set(item);
    return Utf8(item.GetDeclaration());
}
// The item type comes first among the template parameters because callers name it, while the type
// of the lambda is deduced.
template <class T, class F> static std::string Pascal(const wchar_t* name, F set) {
    return Declaration<T>(Chrome(), name, set);
}
template <class T, class F> static std::string CSharpText(const wchar_t* name, F set) {
    return Declaration<T>(CSharp(), name, set);
}

TEST(Declarations, OfPascalTypes) {
    EXPECT_EQ(Pascal<TClassItem>(L"TFoo",
                                 [](auto& type) {
                                     // Abstract wins over sealed, and packed is not written for a
                                     // class. The visibility is not set here, so the public in the
                                     // result is the default.
                                     type.Directives = {cldAbstract, cldSealed, cldPartial, cldPacked};
                                     type.Ancestor = L"TBar";
                                     // Additional ancestors do not appear in a Pascal class,
                                     // unlike in the C# interface further down.
                                     type.AdditionalAncestors = L"TNever";
                                     type.Interfaces = L"IBar, IBaz";
                                 }),
              "TFoo = public abstract partial class(TBar, IBar, IBaz)");
    EXPECT_EQ(Pascal<TClassItem>(L"TRec",
                                 [](auto& type) {
                                     type.SetClassKind(clRecord);
                                     // The default visibility writes no word. For a record packed
                                     // is written and abstract is not, the reverse of the class
                                     // above.
                                     type.Visibility = scDefault;
                                     type.Directives = {cldPacked, cldAbstract};
                                     type.WordsBefore = L"partial";
                                 }),
              "TRec = packed partial record");
    // Strict private has no word in front of a Pascal type, so the declaration starts with the
    // kind.
    EXPECT_EQ(Pascal<TClassItem>(L"THelp",
                                 [](auto& type) { type.SetClassKind(clHelper), type.Visibility = scStrictPrivate; }),
              "THelp = class helper");
    EXPECT_EQ(Pascal<TDelegateItem>(L"TNotify",
                                    [](auto& type) {
                                        // Private is written as assembly for a type. The result
                                        // type follows the parameters because the kind is a
                                        // function.
                                        type.Visibility = scPrivate;
                                        type.MethodKind = mkFunction;
                                        type.Parameters = L"Sender: TObject";
                                        type.SetDataName(L"Integer");
                                    }),
              "TNotify = assembly function(Sender: TObject): Integer of object;");
}

TEST(Declarations, OfPascalMembers) {
    EXPECT_EQ(Pascal<TMethodItem>(L"Run",
                                  [](auto& method) {
                                      // The order of the directives is that of the writer, not of
                                      // the set: virtual comes before abstract. Override is left
                                      // out beside them, and the class method becomes a word in
                                      // front.
                                      method.Directives = {pdAbstract, pdVirtual, pdOverride, pdClassMethod, pdEmpty};
                                      method.MethodKind = mkMethod;
                                      method.SetDataName(L"Integer");
                                      // Extra words go to the very end as they stand, with their
                                      // own semicolon.
                                      method.WordsAfter = L"implements IFoo.Run;";
                                  }),
              "class method Run: Integer; virtual; abstract; empty; implements IFoo.Run;");
    EXPECT_EQ(Pascal<TMethodImplItem>(L"Run",
                                      [](auto& method) {
                                          // The class is put before the name with its type
                                          // parameters. Virtual belongs to the declaration and is
                                          // not repeated at the implementation.
                                          method.BaseClass = L"TFoo<T>";
                                          method.Parameters = L"a: T";
                                          method.Directives = pdVirtual;
                                      }),
              "procedure TFoo<T>.Run(a: T);");
    EXPECT_EQ(Pascal<TPropertyItem>(L"Items",
                                    [](auto& property) {
                                        // The array parameters go in brackets after the name and
                                        // default comes last, after implements. Abstract is not
                                        // written here.
                                        property.Directives = {prArray, prDefaultArray, prNotify, prAbstract};
                                        property.ArrayStr = L"i: Integer";
                                        property.SetDataName(L"T");
                                        // A specifier that is just the keyword is not doubled, so
                                        // this gives read and not read read, whereas FValue gets
                                        // its write in front.
                                        property.ReadSpec = L"read";
                                        property.WriteSpec = L"FValue";
                                        property.ImplementsStr = L"IFoo";
                                    }),
              "property Items[i: Integer]: T read write FValue; notify; implements IFoo; default;");
    EXPECT_EQ(Pascal<TEventItem>(L"Done",
                                 [](auto& event) {
                                     // A static event starts with class, and its ReadSpec follows
                                     // the word delegate instead of read.
                                     event.SetStatic(true);
                                     event.SetDataName(L"TNotify");
                                     event.ReadSpec = L"FDone";
                                 }),
              "class event Done: TNotify delegate FDone;");
    // One item can stand for several names, which are written as they are, followed by the shared
    // type and initializer.
    EXPECT_EQ(Pascal<TFieldItem>(L"a, b",
                                 [](auto& field) {
                                     field.SetDataName(L"Integer");
                                     field.Initializer = L"1";
                                     field.Directives = foReadOnly;
                                     field.WordsAfter = L"pinned;";
                                 }),
              "a, b: Integer := 1; readonly; pinned;");
    EXPECT_EQ(Pascal<TProcData>(L"Beep",
                                [](auto& routine) {
                                    // With both directives set, forward is written and overload is
                                    // not.
                                    routine.Directives = {pdForward, pdOverload};
                                }),
              "procedure Beep; forward;");
}

TEST(Declarations, OfCSharpTypes) {
    // Ancestor comes first in the list, followed by the additional ancestors.
    EXPECT_EQ(CSharpText<TClassItem>(L"IA",
                                     [](auto& type) {
                                         type.SetClassKind(clInterface);
                                         type.Directives = cldPartial;
                                         type.Ancestor = L"IC";
                                         type.AdditionalAncestors = L"IB";
                                     }),
              "public partial interface IA: IC, IB");
    // No result type is set, so the delegate returns void.
    EXPECT_EQ(CSharpText<TDelegateItem>(L"D", [](auto& type) { type.Parameters = L"int a"; }),
              "public delegate void D(int a);");
    EXPECT_EQ(CSharpText<TEnumItem>(L"E", [](auto& type) { type.BaseType = L"byte"; }), "public enum E: byte");
    // A name together with a list makes an alias.
    EXPECT_EQ(CSharpText<TUsesClause>(L"W", [](auto& clause) { clause.UsesList = L"System.Web"; }),
              "using W = System.Web;");
}

TEST(Declarations, OfCSharpMembers) {
    auto method = [](TMethodKind kind, TMethodDirectives directives, const wchar_t* result = L"") {
        // The inner lambda captures by value because it is called after the outer one has
        // returned.
        return [=](TMethodItem& item) {
            item.MethodKind = kind;
            item.Directives = directives;
            item.SetDataName(result);
            item.Parameters = L"int a";
        };
    };
    // Destructors and static constructors take no parameters in C#, so the int a that each case
    // sets is left out.
    EXPECT_EQ(CSharpText<TMethodItem>(L"Foo", method(mkDestructor, {})), "~Foo()");
    EXPECT_EQ(CSharpText<TMethodItem>(L"Foo", method(mkConstructor, pdStatic)), "static Foo()");
    EXPECT_EQ(CSharpText<TMethodItem>(L"+", method(mkOperator, pdStatic, L"int")), "static int operator +(int a)");
    // A conversion operator names its target type after the word operator, where other operators
    // have their result type in front.
    EXPECT_EQ(CSharpText<TMethodItem>(L"implicit", method(mkOperator, pdStatic, L"int")),
              "static implicit operator int(int a)");
    EXPECT_EQ(CSharpText<TMethodItem>(L"Foo", method(mkMethod, pdPartial)), "partial void Foo(int a)");

    EXPECT_EQ(CSharpText<TFieldItem>(L"Max",
                                     [](auto& field) {
                                         // Protected is written as internal protected in C#.
                                         field.Visibility = scProtected;
                                         field.FieldKind = fkConst;
                                         field.SetDataName(L"int");
                                         field.Initializer = L"3";
                                     }),
              "internal protected const int Max = 3;");
    auto event = [](bool addRemove) {
        return [=](TEventItem& item) {
            item.SetDataName(L"EventHandler");
            // An event with its own accessors is followed by a block, so its declaration has no
            // semicolon.
            item.UsesAddRemove = addRemove;
        };
    };
    EXPECT_EQ(CSharpText<TEventItem>(L"Done", event(false)), "event EventHandler Done;");
    EXPECT_EQ(CSharpText<TEventItem>(L"Done", event(true)), "event EventHandler Done");
}

TEST(Declarations, InLists) {
    TMethodItem method;
    method.Name = L"Foo";
    method.MethodKind = mkFunction;
    method.SetDataName(L"Integer");
    // Without parameters the list form still shows the brackets, with a blank between them.
    EXPECT_EQ(method.GetSignature(), L"Foo( ): Integer;");
    method.Parameters = L"a: T";
    // This switch is shared by the whole program, so it has to be set back before the test ends.
    ShowFullParameters = false;
    EXPECT_EQ(method.GetSignature(), L"Foo(...): Integer;");
    ShowFullParameters = true;
    EXPECT_EQ(method.GetSignature(), L"Foo(a: T): Integer;");
    EXPECT_EQ(method.GetParenthesizedParams(), L"(a)");
    // Deprecated comes first whatever the order in the set. The separator goes only between the
    // hints, after a leading blank.
    EXPECT_EQ(HintDirectivesSuffix({hdPlatform, hdDeprecated}, L"; "), L" deprecated; platform");
}
