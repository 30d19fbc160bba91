#pragma once
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "sourcemodel/parsers/ModuleExplorer.h"

// Pasted text as a module of its own. The commands of the C# editor prepare it there: they give it the names and the form
// that its target needs. The text of the user's module changes only afterwards.
//
// After each command its items are gone, unless a bracket is open around it.
class TCSharpImportEditor : public TCSharpModuleEditor {
public:
    TCSharpImportEditor(TLines text, TCSharpModuleEditor& owner);

    TClassItem& FirstType() const;                 // refuses when there is none
    const TDelegateItem* SingleDelegate() const;   // when there is nothing else
    TCodeItem* FirstDeclaration() const;           // of a type of any kind; null: there is none

    // The pasted type with the name and the kind of its target. An interface is implemented by the target instead.
    TClassItem& ImportType(TClassItem& target);
    bool HasImplementedInterface = false;
    std::wstring SourceName;                  // of the type that the members have left
    void SetTopLevelVisibility(TCodeItem&);   // of a nested type that goes into a namespace

    TRippleRenameOptions& GetRenameOptions() const override { return OwnRenameOptions; }

private:
    void Parse();
    void PartMembers();
    void LeaveOutWhatNoInterfaceHolds();
    void BecomePartOf(const TClassItem& target);
    void FitMember(TMemberItem&, TClassKind target, bool isImplementation);

    TCSharpModuleEditor& Owner;
    TLines Text, ParsedText;
    std::unique_ptr<TModuleExplorer> Explorer;
    TStringsSynchronizer Writer{Text};
    TStringsEditorInterface Buffer{Text};
    mutable TCSharpRippleRenameOptions OwnRenameOptions;
};
