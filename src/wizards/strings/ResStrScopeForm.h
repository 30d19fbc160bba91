#pragma once
#include "sourcemodel/tokens/Tokenizers.h"
#include "ui/Forms.h"
#include "wizards/strings/StringTokens.h"

// A declaration that is about to be made: what the dialog proposes, and its answers.
struct TResStrScopeData {
    TSectionType SectionType = stConst;
    TStringToken Token;
    std::wstring Identifier;
    std::wstring FileName = ResStrOptions().DefaultStringFile;
    TIdentifierScope Scope = ResStrOptions().DefaultStringScope;
    TSet<TIdentifierScope> AllowedScopes;
    TUsedNames UsedNames;   // of the module
};
TIdentifierScope PickAllowedScope(TIdentifierScope, TSet<TIdentifierScope> allowed);

// Asks for the name of a constant or resource string, and where it is declared.
class TLWResStrScopeForm : public TDialog {
public:
    explicit TLWResStrScopeForm(TResStrScopeData&);

    TEdit TokenEdit;
    TEdit IdentifierEdit{*this, L"&Identifier"};
    TRadioGroup ScopeGroup{
        *this, L"Scope", {L"&Module Interface", L"Module Im&plementation", L"&Local", L"&External File"}};
    THistoryCombo FileCombo{ScopeGroup, L"", L"ResStrExternalFile"};
    TButton BrowseButton{ScopeGroup, L"..."};

    void Accept() override;
    void Update() override;

private:
    void Browse();
    TResStrScopeData& Data;
};
bool EditResStrScope(TResStrScopeData&);   // false: the user changed his mind
