/*
 * Times how long the caret stays in one routine, starting anew when the path changes or the caret
 * leaves routines.
 */
#include "session/history/MethodSampler.h"
#include "session/history/HistoryManager.h"
#include "session/history/HistoryOptions.h"

void TMethodSampler::Sample(const TCurrentEntityInfo& entity) {
    if (entity.State == esUnknown) return;
    auto* routine = dynamic_cast<TProcItem*>(entity.Item);
    if (!routine) return Path.clear();
    const auto now = Clock().Ticks();
    if (auto path = entity.FileName + L"|" + entity.LocationPath; path != Path) {
        Path = std::move(path);
        Since = now;
        Added = false;
        return;
    }
    auto& options = HistoryOptions();
    // With a threshold of 5, a routine entered at second 10 is added by the first evaluation from
    // second 15 on.
    if (Added || !options.AddSampledMethods || now - Since < std::chrono::seconds(options.SamplingThreshold)) return;
    Added = true;
    NavigationHistory().AddCaptured(&routine->ImplOrSelf(), entity.Cursor);
}
