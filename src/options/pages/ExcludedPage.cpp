#include "options/pages/Pages.h"
#include "session/TopModuleTracker.h"
#include "sourcemodel/cache/ModuleCache.h"

static constexpr TOptionRow Rows[] = {
    {option_rows::Explain, L"Exclude very large modules to improve navigation.\r\nEither define a full file path or "
                           L"just the module (identifier) name "
                           L"to exclude all files with that module name."},
};

namespace {
class TLWQExcludedModulesForm : public TOptionsForm {
public:
    explicit TLWQExcludedModulesForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Excluded", L"ExcludedModules"}), Names(Make<TMemo>(L"")) {
        Names.Lines = 16;
        Names.WordWrap = false;
        Add(Names);
        AddRows(Rows);
    }

    void LoadOptions() override {
        Excluded().LoadExcludedModules();   // another host may have changed them
        Names.Text = Excluded().Names.Text();
    }
    void ApplyChanges() override {
        auto names = SplitLines(*Names.Text);
        RemoveEmptyLines(names);
        if (Excluded().Names == names) return;
        Excluded().Names.Assign(names);
        Excluded().SaveExcludedModules();
        const std::wstring front = FrontModule().GetFileName();
        if (Excluded().IsExcluded(front)) TopModuleTracker().SetTopModule(front);   // it has no model any longer
    }

private:
    static TExcludedModules& Excluded() { return ModuleCache().ExcludedModules; }
    TMemo& Names;
};
}

void AddExcludedPage(TOptionPages& pages) { pages.Add<TLWQExcludedModulesForm>(); }
