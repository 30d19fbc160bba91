#pragma once
#include "engine/EngineServices.h"

// Writes classes in the order in which the user wants their members. Whoever brings other wizards derives from this.
struct TMemberSorters : TCodeWizards {
    TLines SortClass(TModuleEditor&, TClassItem&, const TItemList& members, bool reformat) override;
};
