#include "engine/Engine.h"
#include "engine/EveryCommand.h"
#include "refactoring/MemberSorters.h"
#include "refactoring/templates/CodeSnippets.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "support/OrvelCommands.h"

static const wchar_t OrdersUnit[] = LR"(unit Orders;
interface
type
  // An order
  TOrder = class(TObject)
  private
    FTotal: Integer;   // in cents
    function GetTotal: Integer;
  public
    property Total: Integer read GetTotal;
  end;
implementation
function TOrder.GetTotal: Integer;
begin
  Result := FTotal;
end;
end.
)";

TEST(EveryOrvelCommand, ChangesItsModuleCompletelyOrNotAtAll) {
    RegisterEngine();
    const TAgreeingUser user;
    const TCodeSnippetStores snippets;
    const TSnippetTemplates templates;
    const TMemberSorters sorters;
    TEveryCommand<TOrvelEditor> every(lanPascal, OrdersUnit);
    for (auto& command : OrvelCommands)
        every.Run(command.Name, command.Run);
    EXPECT_GT(every.Changes, 50);
}
