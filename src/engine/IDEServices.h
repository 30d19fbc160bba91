#pragma once
#include "engine/EditorInterface.h"
#include "rtl/Services.h"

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
