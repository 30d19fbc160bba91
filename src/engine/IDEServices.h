#pragma once
#include "engine/text/EditorInterface.h"
#include "rtl/system/Services.h"

class TCodeItem;

enum TIDEService : uint8_t { isFind, isFindInFiles, isFindReferences, isFindLocalReferences, isRename };

// The host's own tools for an entity. The plain one has none.
class TLWQIDEServices : public TService<TLWQIDEServices> {
public:
    virtual ~TLWQIDEServices() = default;
    virtual bool IsHostService() const { return false; }
    virtual TSet<TIDEService> AvailableServices() const { return {}; }
    virtual void Run(TIDEService, TCodeItem*, TEditorInterface&);

protected:
    // The host's tools take the identifier under the caret.
    static void SelectEntityName(TCodeItem*, TEditorInterface&);
};
inline TLWQIDEServices& IDEServices() { return TLWQIDEServices::Get(); }

// The host's projects, for the user who looks for a unit.
struct TUseUnitsServices : TService<TUseUnitsServices> {
    virtual ~TUseUnitsServices() = default;
    virtual TLines GetProjectFiles() { return {}; }
    virtual TLines GetSearchPaths() { return {}; }
    virtual void OpenFile(const std::wstring&) {}
};
inline TUseUnitsServices& UseUnitsServices() { return TUseUnitsServices::Get(); }
