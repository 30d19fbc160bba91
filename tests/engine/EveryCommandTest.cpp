#include "EveryCommand.h"
#include "engine/csharp/CSharpEditor.h"
#include "engine/editor/EntityCommands.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/editor/TextCommands.h"

static const wchar_t Module[] = LR"(using System;
using System.Collections.Generic;   // lists

namespace Shapes
{
	/// <summary>What all shapes have in common.</summary>
	public abstract class Shape : IComparable<Shape>
	{
		private string name = "shape";  int id, order;
		public event EventHandler Changed;

		protected Shape(string name) { this.name = name; }

		#region Properties
		public string Name
		{
			get { return name; }
			set
			{
				name = value;
				if (Changed != null) Changed(this, EventArgs.Empty);
			}
		}
		#endregion

		public abstract double Area();
		// sorts by size
		[Obsolete] public int CompareTo(Shape other)
		{
			double mine = Area(), its = other.Area();   /* both */

			return mine < its ? -1 : 1;
		}
	}

	enum Kind { Round, Square }
	class Circle : Shape { double r; public Circle() : base("circle") { }
		public override double Area() { return r * r * 3.14; }
	}
}
// end)";

TEST(EveryCommand, ChangesCSharpCompletelyOrNotAtAll) {
    struct TUser : TEngineDialogs {
        bool EditLocalVarData(TLocalVarData& data) override {
            data.Name = L"fresh";
            data.TypeName = L"int";
            data.InitText = L"fresh = 1;";
            return true;
        }
    } user;
    struct TAccept : TPrompts {
        TAnswer Ask(const TQuestion&) override { return TAnswer::Ok; }
    } accept;
    TEveryCommand<TCustomCSModuleEditor> every(lanCSharp, Module);
    using TEditor = TCustomCSModuleEditor;

    every.Run("MoveUp", [](TEditor& e, TCodeItem&) { e.MoveUp(); });
    every.Run("MoveDown", [](TEditor& e, TCodeItem&) { e.MoveDown(); });
    every.Run("DeleteSelectedMembers", [](TEditor& e, TCodeItem& item) { DeleteSelectedMembers(e, {&item}); });
    every.Run("CommentOutItem", [](TEditor& e, TCodeItem& item) { CommentOutItem(e, item); });
    every.Run("ReplaceProlog", [](TEditor& e, TCodeItem& item) { e.ReplaceProlog(item, {L"// new", L"// lines"}); });
    every.Run("InsertAttributeLines",
              [](TEditor& e, TCodeItem& item) { InsertAttributeLines(e, {&item}, L"[A]\r\n[B]"); });
    every.Run("CommentSelection", [](TEditor& e, TCodeItem&) { e.CommentSelection(); });
    every.Run("DuplicateLines", [](TEditor& e, TCodeItem&) { DuplicateLines(e); });
    every.Run("MoveSelectionUp", [](TEditor& e, TCodeItem&) { MoveSelectionUp(e); });
    every.Run("BlockWizard", [](TEditor& e, TCodeItem&) { SurroundWithTemplate(e, L"BlockWizard"); });
    every.Run("RenameInItem", [](TEditor& e, TCodeItem& item) {
        e.RenameInItem(item, {{L"name", L"title"}, {L"Area", L"name"}, {item.Name, L"Renamed"}});
    });
    every.Run("RewriteDeclaration", [](TEditor& e, TCodeItem& item) {
        item.Name += L"2";
        e.RewriteDeclaration(item);
    });
    every.Run("AddLocalVariable", [](TEditor& e, TCodeItem&) { e.AddLocalVariable(); });
    every.Run("AddExplainingVariable", [](TEditor& e, TCodeItem& item) {
        e.EditorInterface->SetSelRect({{item.GetEndLine() - 1, 3}, {item.GetEndLine() - 1, 6}});
        e.AddExplainingVariable();
    });
    EXPECT_GT(every.Changes, 150);
}
