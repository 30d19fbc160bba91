#pragma once
#include "sourcemodel/model/Messages.h"

// The hints about the front module, in a group for each category, as the explorer's tree shows them.
void CollectLiveMetrics(TMessagesItem&);
