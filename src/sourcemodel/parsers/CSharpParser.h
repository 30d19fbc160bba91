#pragma once
#include "sourcemodel/parsers/CSharpDeclarationReader.h"
#include "sourcemodel/parsers/MissingEnd.h"
#include "sourcemodel/services/Preferences.h"
#include <set>

// Reads the declarations of a C# module; statements are passed over.
//
// The open scopes are the current item and those around it. After an error, the word that didn't fit begins the next
// declaration; if that can't belong to the current item, scopes are closed or opened again until it can.
class TCSharpParser : TCSharpDeclarationReader {
public:
    using TCSharpDeclarationReader::HasDoubtfulComment;
    using TCSharpDeclarationReader::TCSharpDeclarationReader;
    bool Parse();                                                // false: braces don't match
    bool ParseWithoutDoubtfulComments();                         // the same, as if somebody were typing them
    void ParseByLayout(std::optional<TMissingEnd> missingEnd);   // which then shows where bodies end

private:
    // What is known of a declaration before its item is made.
    struct TDraft {
        int Line, Column, PrologLine;
        TModifiers Modifiers;
        std::wstring Words;   // modifiers that the model has no field for
        std::wstring Type, Name;
        bool Partial = false;
        int Indent = 0;
    };
    void BeginDraft() {
        Draft = {Start.Line - 1, Start.Column(), PrologLine()};
        if (ByLayout) Draft.Indent = IndentOf(Start);
    }
    template <class T, class... A> T& Make(A... arguments);   // the item, as a child of the current one
    void SetTypeParams(TCodeItem& item);
    static void SetEnd(TCodeItem& item, const TCursor& behind) { item.SetEndAt(behind.Line - 1, behind.Column() - 1); }

    bool ReadAll(std::optional<TMissingEnd> missingEnd);
    void Declaration();
    void NextDeclaration(const TCodeItem& owner);
    void ReadOn(const wchar_t* from);   // after an error in the declaration that began there
    void ReadLineAgain();
    void PassBody(const wchar_t* heading);   // of a member whose heading can't be read
    bool BeginsAnother(TModifier modifier) const;
    void PassStatement();
    void Attributes();
    void Modifiers();
    bool IsStatement() const;
    bool IsCall();
    bool AtPartial();
    void Construct(TCSharpKeywordKind kind);

    void Namespace();
    void Using();
    void Class(TClassKind kind);
    void PassRestOfHead(TClassItem& item);
    void BaseTypes(TClassItem& item);
    bool IsInterfaceName(std::wstring_view type) const;
    void Enum();
    void EnumValue();
    void Delegate();

    void Member();   // behind its type
    void Const();
    void Event();
    template <class T> void Variables(TFieldKind kind, const wchar_t* combined);   // a = 1, b;
    void Method(TMethodKind kind);
    void Operator();
    void Property();
    void Accessors(TPropertyItem& property);
    void Accessor(TPropertyItem& property);
    void AccessorAttributes();
    void Body(TMethodItem& method);
    TCursor BodyEnd(TMethodItem& method);   // by the layout
    bool IsTooFarLeft();
    bool FitsBehindBody(int indent);

    void Open(TCodeItem& item, bool enter = true);   // at its "{"
    void Close();                                    // at its "}"
    void ForceClose();
    void CloseAt(const TMissingEnd& end);
    void FindParent(TCodeItems kinds, const wchar_t* message);
    void FindMemberParent();
    void CloseAll();

    TDraft Draft;
    TCodeItem* Made = nullptr;   // by the current declaration
    bool FixesLayout = false;    // its attributes do
    int BracketLine = 0;         // where the last attribute of this declaration begins; 0: it has none
    bool ByLayout = false;
    bool HasSpareBrace = false;   // a "}" that nothing has opened
    bool LacksEnd = false;        // an item, as what follows can't belong to it
    std::set<std::wstring, TNoCase> ClassNames, InterfaceNames;
    const std::wstring InterfacePrefix = PreferencesOf(lanCSharp).InterfacePrefix();
};

class TCSharpModuleExplorer : public TModuleExplorer {
public:
    TCSharpModuleExplorer() : TModuleExplorer(lanCSharp) {}

private:
    void DoExplore(const std::wstring& text, bool) override;
};
