#include "product/CommandDialogs.h"
#include "dialogs/commands/RearrangeForms.h"
#include "dialogs/commands/UseUnitsForm.h"

void TProductCommandDialogs::OpenUnits() { ExecuteOpenUnitDialog(); }
bool TProductCommandDialogs::Rearrange(TCodeItem& container, TItemList& members, TItemList& implementations,
                                       TSet<TRearrangePart>& parts) {
    return EditOrder(container, members, implementations, parts);
}
