#include "options/pages/Pages.h"
#include "session/MetricsOptions.h"
#include "sourcemodel/cache/ModuleCache.h"

using namespace option_rows;

static constexpr const wchar_t Option[] = L"DisabledMetrics";
static constexpr TRange Thresholds{1, 99999};
static constexpr const wchar_t RefactorHint[] =
    L"Such methods are hard to read, and commands such as Extract Method can part them.";

static constexpr TOptionRow Rows[] = {
    {Group, L"Live Metrics hints"},
    {Note, L"Changing the metrics below are effective after reparsing a module"},
    {Uncheck, L"Emit hints for methods having more lines than", Option, L"mtLongMethods", RefactorHint},
    {Number, L"", L"LongMethod", Thresholds, L"How many lines a method may have without a hint."},
    {Uncheck, L"Emit hints for methods having more parameters than", Option, L"mtLongParams", RefactorHint},
    {Number, L"", L"LongParams", Thresholds, L"How many parameters a method may have without a hint."},
    {Uncheck, L"Emit hints for methods having more nested procedures than", Option, L"mtNestedProcs", RefactorHint},
    {Number, L"", L"NestedProcs", Thresholds, L"How many nested procedures a method may have without a hint."},
    {Uncheck, L"Emit hints for lines longer than", Option, L"mtLongLines",
     L"Such lines end beyond the edge of many editors."},
    {Number, L"", L"LongLine", {1, 99999, 8}, L"How many characters a line may have without a hint."},
    {Uncheck, L"Emit hints for magic numbers in methods ", Option, L"mtMagicNumbers",
     L"Numbers in the code other than 0 and 1: a constant could say what they mean."},
    {Group, L"More hints"},
    {Uncheck, L"Emit hints for hard coded strings in methods ", Option, L"mtHardCodedStrings",
     L"Strings that the filter of the string scanner lets through."},
    {Uncheck, L"Emit hints for &TODO items in code", Option, L"mtTODOItems", L"Comments that begin with TODO."},
    {Uncheck, L"Emit hints for wrapped &Declarations", Option, L"mtWrappedDeclaration",
     L"Declarations that take several lines."},
    {Uncheck, L"Emit hints for void class interface sections", Option, L"mtClassInterface",
     L"Visibilities and fields under which nothing stands."},
    {Uncheck, L"Emit hints for \"with\" statement use", Option, L"mtWithStatements", L"In Pascal."},
    {Uncheck, L"Emit hints for anon&ymous methods", Option, L"mtAnonymousMethods", L"In Pascal."},
    {Note, L"Live Metrics sorting hints are controlled on [Language] | Sorting Options."},
    {Group, L"Live Metrics options"},
    {Check,
     L"Live Metrics node always visible",
     L"ForceVisible",
     {},
     L"The explorer has it also when there are no hints."},
};

namespace {
class TLWQMetricsOptionsForm : public TOptionsForm {
public:
    explicit TLWQMetricsOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Live Metrics", L"LiveMetrics", L"General"}, Rows),
          Reparse(Make<TCheckBox>(L"&Force all modules to be reparsed")) {
        Reparse.Hint = L"All files are read again, so that they have the hints that you want now.";
        Add(Reparse);
    }

    void LoadOptions() override {
        TOptionsForm::LoadOptions();
        Reparse.Checked = false;
    }
    void ApplyChanges() override {
        LiveMetricsOptions().Update([this] { TOptionsForm::ApplyChanges(); });
        if (Reparse.Checked) ModuleCache().MarkAllModified();
        Reparse.Checked = false;
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&LiveMetricsOptions()}; }

private:
    TCheckBox& Reparse;
};
}

void AddMetricsPage(TOptionPages& pages) { pages.Add<TLWQMetricsOptionsForm>(); }
