#pragma once
#include "controls/TypeNameEdit.h"
#include "engine/pascal/uses/UsesPresets.h"
#include "refactoring/dialogs/RefactoringDialogs.h"

void RegisterDialogs();   // at start-up: those that the editor factory knows by their kind

struct TEntityDialogs : TRefactoringDialogs {
    bool EditLocalVarData(TLocalVarData&) override;
    bool RenameLocal(TLWQRenameLocalData&) override;
};

struct TUsesDialog : TUsesClauseServer {
    bool AskUnits(std::wstring& units, bool& interfaceSide) override;
};

// All that are known, gathered when a dialog opens.
class TKnownTypeNames : public TTypeNames {
public:
    const TLines& GetTypeNames(TSourceLanguageKind) override;
    void Invalidate(TSourceLanguageKind language) override { Names.erase(language); }

private:
    std::map<TSourceLanguageKind, TLines> Names;
};
