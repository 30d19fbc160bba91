#include "engine/Engine.h"
#include "engine/EveryCommand.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "support/CSharpEditorCommands.h"

static const wchar_t Module[] = LR"(using System;
// An order
class Order
{
	private int total;   // in cents
	public int Total
	{
		get { return total; }
	}
	int Sum(int more)
	{
		return total + more;
	}
}
)";

TEST(EveryCSharpCommand, ChangesItsModuleCompletelyOrNotAtAll) {
    RegisterEngine();
    const TAgreeingUser user;
    const TSnippetTemplates templates;
    TEveryCommand<TCSharpModuleEditor> every(lanCSharp, Module);
    for (auto& command : CSharpEditorCommands)
        every.Run(command.Name, command.Run);
    EXPECT_GT(every.Changes, 100);
}
