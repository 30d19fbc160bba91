#include "engine/editor/ClipboardCommands.h"
#include "EveryCommand.h"
#include "PascalFixture.h"

static const wchar_t SweepUnit[] = LR"(unit Sweep;

interface

uses
  System;

type
  TShape = class
  public
    constructor Create(aName: string);   // names it
    procedure Draw; virtual;
  end;

  TColours = set of (red, green);

// Adds.
function Sum(a, b: Integer): Integer; overload;
function Sum(a, b: Double): Double; overload;
procedure Beep; external 'user32.dll';

implementation

uses Utils;

procedure Later; forward;

constructor TShape.Create(aName: string);
begin
end;

procedure TShape.Draw; begin Later end;

function Sum(a, b: Integer): Integer;
  procedure Check;
  begin
  end;
begin
  Result := a + b;
end;

function Sum(a, b: Double): Double; begin Result := a + b; end;

procedure Later;
begin
end;

procedure One; begin end; procedure Two; begin end;

end.
)";

class EveryPascalCommand : public TPascalFixture {};

TEST_F(EveryPascalCommand, ChangesPascalCompletelyOrNotAtAll) {
    Dialog = [](TProcData& item) {
        item.Name += L"X";
        item.Parameters = L"c: Integer";
        if (item.ShowPublic) item.SetIsPublic(!item.IsPublic());
    };
    using TEditor = TPascalModuleEditor;
    TEveryCommand<TEditor> every(lanPascal, SweepUnit);
    auto copyOf = [](TEditor& e, TCodeItem& item) { return TEntityCopy{copyModule, &e.GetModule(), {&item}}; };

    every.Run("DeleteItem", [](TEditor& e, TCodeItem& item) { e.DeleteItem(item); });
    every.Run("EditEntity", [](TEditor& e, TCodeItem& item) { e.EditEntity(item); });
    every.Run("AddProcedure", [](TEditor& e, TCodeItem& item) { e.AddProcedure(&item); });
    every.Run("MoveToImplementation",
              [](TEditor& e, TCodeItem& item) { e.ChangeMemberVisibility(&e.GetModule(), {&item}, scStrictPrivate); });
    every.Run("MoveToInterface",
              [](TEditor& e, TCodeItem& item) { e.ChangeMemberVisibility(&e.GetModule(), {&item}, scPublic); });
    every.Run("SyncDeclarationImplementation", [](TEditor& e, TCodeItem&) { e.SyncDeclarationImplementation(); });
    every.Run("RearrangeMembers", [](TEditor& e, TCodeItem&) {
        e.RearrangeMembers(&e.GetModule(), [](auto&, auto& members, auto& implementations, auto& parts) {
            std::reverse(members.begin(), members.end());
            std::reverse(implementations.begin(), implementations.end());
            parts = {rpMembers, rpImplementations};
            return true;
        });
    });
    every.Run("Cut", [=](TEditor& e, TCodeItem& item) { CutToStrings(e, copyOf(e, item)); });
    every.Run("Paste", [=](TEditor& e, TCodeItem& item) {
        PasteLines(e, &item, &e.GetModule(), CopyToStrings(e, copyOf(e, item)));
    });
    every.Run("MoveUp", [](TEditor& e, TCodeItem&) { e.MoveUp(); });
    every.Run("MoveDown", [](TEditor& e, TCodeItem&) { e.MoveDown(); });
    every.Run("RewriteDeclaration", [](TEditor& e, TCodeItem& item) {
        item.Name += L"2";
        e.RewriteDeclaration(item);
    });
    EXPECT_GT(every.Changes, 80);
}
