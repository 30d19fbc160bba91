/*
 * Compares shifted lines with a fresh parse. For a C# and a Pascal source, two empty lines are
 * inserted at one line after another; the model is told through ShiftLinesDown, the longer text is
 * parsed anew, and both must list the same places. ShiftLinesUp then has to bring back the
 * original list, so that one model serves all the rounds. Places turns the positions of items and
 * regions into text.
 */
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <gtest/gtest.h>

// The texts start right after the opening bracket, so their first line has no break before it.
// They mix regions, comments, headers over several lines and nested blocks, as these have places
// of their own to shift.
static const std::pair<TSourceLanguageKind, std::wstring> Modules[] = {{lanCSharp, LR"(using System;
using System.Text;

namespace Shop {
    #region Customers
    /// <summary>Buys.</summary>
    [Serializable]
    public class Customer: IBuyer {
        private int a, b = 2;
        public event EventHandler Paid;

        public Customer(string name)
            : base(name) {
            if (a > b) {
                Pay();
            }
        }

        public string Name {
            get { return name; }
            set {
                name = value;
            }
        }
        public int this[int i] { get { return i; } }
    }
    #endregion

    enum Colour {
        Red,
        Green = 3
    }
    delegate void Done(object sender);
}
)"},
                                                                       {lanPascal, LR"(unit Shop;

interface

uses
  SysUtils, Classes;

type
  // Buys.
  TCustomer = class(TObject, IBuyer)
  private
    a, b: Integer;
  public
    constructor Create(const Name: string);
    function Pay(Amount: Integer;
      Late: Boolean): Boolean; virtual;
    property Count: Integer read a write b;
  end;

implementation

{$REGION 'Customers'}
constructor TCustomer.Create(const Name: string);
begin
  inherited Create;
end;

function TCustomer.Pay(Amount: Integer; Late: Boolean): Boolean;
var
  i: Integer;
begin
  Result := True;
end;
{$ENDREGION}

end.
)"}};

// Returns the explorer and not its module, so the caller can keep it for as long as it uses
// ModuleItem.
static std::unique_ptr<TModuleExplorer> Parse(const std::wstring& text, TSourceLanguageKind language) {
    auto explorer = NewExplorer(language);
    explorer->Explore(text);
    return explorer;
}

static void ListRegions(const TSourceRegion& region, std::wstring& list) {
    list += Format(L"region %s %d-%d\n", region.Name, region.BeginLine, region.LastLine());
    for (auto& part : region.Regions)
        ListRegions(*part, list);
}

// Every place that the model knows, an item a line.
static void ListPlaces(const TCodeItem& item, std::wstring& list) {
    // Reads the end lines through the getters, so values that are worked out are compared as well
    // as stored ones.
    list += Format(L"%s %d-%d, head to %d", item.Name, item.LineNr, item.GetEndLine(), item.GetHeaderEndLine());
    if (item.BlockPos) list += Format(L", block %d-%d", item.BlockPos->OpenLine, item.BlockPos->CloseLine);
    if (auto* routine = dynamic_cast<const TProcItem*>(&item))
        list += Format(L", body %d-%d", routine->GetBeginLine(), routine->GetBodyEndLine());
    list += L"\n";
    for (auto& child : item.Children)
        ListPlaces(*child, list);
}

static std::string Places(const TModuleItem& module) {
    std::wstring list = Format(L"interface %d, implementation %d\n", module.IntfLineNr, module.ImplLineNr);
    ListPlaces(module, list);
    ListRegions(module.RootRegion, list);
    return Utf8(list);
}

TEST(LineShift, GivesWhatParsingAgainWould) {
    for (auto& [language, text] : Modules) {
        auto explorer = Parse(text, language);
        auto& module = *explorer->ModuleItem;
        const auto before = Places(module);
        // Guards against a parse that finds next to nothing, since two nearly empty lists would
        // agree at any line.
        EXPECT_GT(std::count(before.begin(), before.end(), '\n'), 12);
        size_t at = 0;
        for (int line = 1, last = int(std::count(text.begin(), text.end(), L'\n')); line < last; line++) {
            // Moves to the start of the next line. After the first round this is the line with the
            // zero-based number 1, the same number that the shift gets.
            at = text.find(L'\n', at) + 1;
            module.ShiftLinesDown(nullptr, line, 2);
            auto longer = text;
            ASSERT_EQ(Places(module), Places(*Parse(longer.insert(at, L"\n\n"), language)->ModuleItem))
                << "line " << line;
            // Undoes the shift before the next round, which starts from the unchanged text again.
            module.ShiftLinesUp(nullptr, line, 2);
            ASSERT_EQ(Places(module), before);
        }
    }
}
