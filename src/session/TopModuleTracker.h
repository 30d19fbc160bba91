#pragma once
#include "session/MainOptions.h"
#include "session/ModuleLink.h"

// Follows the module in the host's front editor. While the user flicks through the tabs nothing is read: the link moves once
// he has stayed with a file for a moment.
class TTopModuleTracker : public TService<TTopModuleTracker> {
public:
    TTopModuleTracker();   // of no host
    explicit TTopModuleTracker(std::unique_ptr<TLWQModuleLink>);
    virtual ~TTopModuleTracker() = default;

    TLWQModuleLink& Link() const { return *FrontModule; }
    void SetTopModule(const std::wstring& fileName);   // what the host reports; empty: none
    void Attach();                                     // at once: the user does something with the module
    TSourceLanguageKind GetLanguageKind() const { return Link().GetLanguage().Kind; }

private:
    const std::unique_ptr<TLWQModuleLink> FrontModule;
    std::wstring Waiting;   // for the timer
    TOneShotTimer Timer{[this] { Attach(); }};
    TLWQModuleLink::TObserver LinkObserver;
    TORVELOptionsObserver OptionsObserver;
};
inline TTopModuleTracker& TopModuleTracker() { return TTopModuleTracker::Get(); }
inline TLWQModuleLink& FrontModule() { return TopModuleTracker().Link(); }

// In the usage log: for the language of the front module, or for none.
void CountUse(std::wstring_view command);
