#include "engine/Engine.h"
#include "engine/EveryCommand.h"
#include "refactoring/templates/SnippetTemplates.h"
#include "support/CSharpEditorCommands.h"
#include "ui/Actions.h"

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

// Nobody chooses in the menus of pasted entities.
struct TNoMenus : TDesktop {
    TNoMenus() : Former(std::exchange(Desktop, this)) {}
    ~TNoMenus() override { Desktop = Former; }
    TAction* PopupOnScreen(std::optional<TPoint>, const TMenu&) override { return nullptr; }
    TDesktop* Former;
};

TEST(EveryCSharpCommand, ChangesItsModuleCompletelyOrNotAtAll) {
    RegisterEngine();
    const TAgreeingUser user;
    const TNoMenus menus;
    const TSnippetTemplates templates;
    TEveryCommand<TCSharpModuleEditor> every(lanCSharp, Module);
    for (auto& command : CSharpEditorCommands)
        every.Run(command.Name, command.Run);
    EXPECT_GT(every.Changes, 100);
}
