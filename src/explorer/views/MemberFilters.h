#pragma once
#include "engine/DesignerInterface.h"
#include "explorer/ExplorerFormState.h"
#include "ui/toolbars/ActionGroups.h"
#include <deque>

// Which members are seen: an action for each kind and each visibility, and for whatever else can be hidden. The toolbar and
// the menus show the same ones.
class TMemberFilters {
public:
    explicit TMemberFilters(TControl& owner);
    // As the options have them, in the words of the front module's language.
    // The members that are shown may have no visibility, or belong to a form.
    void Update(bool haveVisibilities = true, TDesignClassKind = dkNone);

    TMenu Tools();   // some are hidden on a toolbar until the user wants them there
    TMenu Types() { return Menu({fgKinds, fgOthers}); }
    TMenu Visibilities() { return Menu({fgVisibilities}); }

private:
    enum TGroup : uint8_t { fgKinds, fgVisibilities, fgOthers };
    enum TPlace : uint8_t { fpAlways, fpPascal, fpRegions, fpForm, fpControls };
    struct TFilter {
        explicit TFilter(TControl& owner) : Action(owner, L"", 0, {}) {}
        TAction Action;
        TGroup Group = fgOthers;
        TPlace Place = fpAlways;
        std::function<bool()> IsOn;
        std::function<void(bool)> Turn;
    };
    void AddKinds(), AddVisibilities(), AddOthers();
    void Add(const std::wstring& name, const std::wstring& caption, TPicture, TGroup, TPlace,
             std::function<bool()> isOn, std::function<void(bool)> turn);
    void Choose(TFilter&);
    void Apply(const TActionGroup&);
    TActionGroup ActionsOf(TGroup);
    TMenu Menu(std::initializer_list<TGroup>);

    TControl& Owner;
    std::deque<TFilter> All;
    TAction ShowAll;
    const TSourceLanguage* Words = nullptr;   // the language of the captions
};
