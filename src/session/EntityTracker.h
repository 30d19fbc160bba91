#pragma once
#include "session/TopModuleTracker.h"

enum TEntityState : uint8_t {
    esNone,      // no module, or no entity at the caret
    esUnknown,   // the module is being parsed or edited, or the host doesn't tell where the caret is
    esFound
};

struct TCurrentEntityInfo {
    TEntityState State = esNone;
    std::wstring FileName;
    TTextPos Cursor;
    TCodeItem* Item = nullptr;   // the innermost one; gone with the next parse
    std::wstring DisplayPath;    // Run>>TFoo
    std::wstring LocationPath;   // tells entities apart, overloads too
};
// Of a module's item: both paths.
void DescribeEntity(TCodeItem&, TCurrentEntityInfo&);

// Knows in which entity of the front module the caret is.
class TCurrentEntityTracker : public TService<TCurrentEntityTracker> {
public:
    TCurrentEntityTracker();
    virtual ~TCurrentEntityTracker() = default;

    TSubject<const TCurrentEntityInfo&> OnEntityChanged;     // another entity, or another state
    TSubject<const TCurrentEntityInfo&> OnEntityEvaluated;   // every time it was looked for
    const TCurrentEntityInfo& Current() const { return Info; }

    void Update();
    void ForceUpdate();   // tells of the entity even when it is the same

private:
    TCurrentEntityInfo Evaluate() const;
    void ModuleEvent(TModuleEvent);

    TLWQModuleLink& Link = FrontModule();
    TCurrentEntityInfo Info;
    std::wstring ReportedPath;
    bool Forced = false;
    TIntervalTimer Timer{[this] { Update(); }};
    TLWQModuleLink::TObserver LinkObserver{Link, [this](TModuleEvent event) { ModuleEvent(event); }};
    TORVELOptionsObserver OptionsObserver{MainOptions(), [this](TORVELOptions::TChanges changes) {
                                              if (changes.Has(mcSynchronization))
                                                  Timer.SetInterval(MainOptions().EntityTrackInterval);
                                          }};
};
inline TCurrentEntityTracker& CurrentEntityTracker() { return TCurrentEntityTracker::Get(); }
