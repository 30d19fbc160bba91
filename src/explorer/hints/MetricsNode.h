#pragma once
#include "sourcemodel/model/Messages.h"

inline constexpr wchar_t LiveMetrics[] = L"Live Metrics";   // the category above all others

// The hints about the front module, in a group for each category, as the explorer's tree shows them.
void CollectLiveMetrics(TMessagesItem&);
bool IsOfLiveMetrics(const TCodeItem& messages);   // or of one of these groups
