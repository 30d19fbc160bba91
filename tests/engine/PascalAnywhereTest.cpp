#include "engine/editor/PropertyLinks.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/pascal/uses/UsesPresets.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Format.h"
#include "ScriptedUser.h"
#include "shared/EditorFactory.h"
#include <set>

// Commands wherever the caret may stand, in code as people leave it. None loses a token, and one that fails changes nothing.

static const wchar_t ShopUnit[] = LR"(unit Shop; // s

interface

uses {all} SysUtils,
  Classes, // c
	Forms in 'f.pas';

type
  TShop = class(TObject)
    a, b: Integer;
    constructor Create(const a: string); function Sum(x, y: Integer): Integer; virtual;
    property Count: Integer read GetCount write b;
    function GetCount: Integer;
  end;

procedure Run(X: Integer); overload;
implementation
uses Windows; {$R *.dfm}

constructor TShop.Create(const a: string); begin b := Length(a); end;
function TShop.Sum(x, y: Integer): Integer;
const c = 1; var s, t: Integer; // st
  procedure Add(v: Integer);
  begin s := s + v end;
begin { sum }
  if x > (y + 1) then begin Add(x); Add(y) end else
    s := x; case s of 1: t := 2; else t := (3) end;
  try Run(x); except on E: Exception do Add(Length(E.Message)); end;
	repeat Inc(s) until s > x + y; // u
  Result := s
end;

function TShop.GetCount: Integer;
begin
  Result := a;
end;

procedure Run(X: Integer);
var
  R: record A: Integer; end;
begin
end;

initialization
  Run(1);
end.
)";

class PascalAnywhere : public testing::Test, public TEngineDialogs, public TUsesClauseServer, public TPrompts {
protected:
    PascalAnywhere() {
        RegisterPascalOptions();
        RegisterPropertyLinks();
        EditorFactory().RegisterEditor(ekRenameScope, [](TEditable&) { return true; });
    }
    ~PascalAnywhere() override { EditorFactory().UnregisterEditor(ekRenameScope); }
    bool EditLocalVarData(TLocalVarData& data) override {
        data.Name = L"NewName";
        if (data.CanInitialize) data.InitText = L"NewName := 0;";
        return true;
    }
    bool RenameLocal(TLWQRenameLocalData& data) override {
        data.Scope = data.DefaultScope;
        for (wchar_t c : data.Text)
            data.NewName += UpperCase(c);
        return true;
    }
    bool AskUnits(std::wstring& units, bool&) override {
        units = L"NewUnit";
        return true;
    }
    TAnswer Ask(const TQuestion&) override { return TAnswer::Yes; }

    using TTokens = std::multiset<std::wstring, TNoCase>;
    static TTokens TokensOf(const std::wstring& text) {
        TTokens tokens;
        TCodeReader reader(SplitLines(text), lanPascal);
        while (reader.Next() != tkEnd)
            tokens.emplace(reader.Token());
        // Those may come and go
        for (auto* free : {L",", L";", L"(", L")", L"uses"})
            tokens.erase(free);
        return tokens;
    }
};

TEST_F(PascalAnywhere, NothingIsLost) {
    TParsedModule<TPascalModuleEditor> M{lanPascal, ShopUnit};
    const std::pair<const char*, std::function<void(TPascalModuleEditor&)>> commands[] = {
        {"AddLocalVariable", [](auto& editor) { editor.AddLocalVariable(); }},
        {"AddExplainingVariable", [](auto& editor) { editor.AddExplainingVariable(); }},
        {"MoveUnit",
         [](auto& editor) {
             if (dynamic_cast<TUsesClause*>(editor.EntityAtCursor(false))) editor.MoveUp();
         }},
        {"UseUnit", [](auto& editor) { editor.UseUnit(); }},
        {"NormalizeUses", [](auto& editor) { editor.NormalizeUsesAtCursor(true); }},
        {"RenameLocal", [](auto& editor) { editor.RenameLocal(); }},
        {"NavigateUp", [](auto& editor) { editor.NavigateEntity(false); }},
        {"NavigateDown", [](auto& editor) { editor.NavigateEntity(true); }},
    };
    const auto tokens = TokensOf(ShopUnit);
    std::vector<TTextRange> places;   // of words and numbers
    TCodeReader reader(SplitLines(ShopUnit), lanPascal);
    while (reader.Next() != tkEnd)
        if (reader->TokenKind != tkSymbol) places.push_back(reader.Range());

    // The text after a command; the host fails with one of its calls.
    auto after = [&](auto& command, TTextRange range, int failsAt) {
        M.Open(ShopUnit);
        M.Host.SetSelRect(range);
        int calls = 0;
        M.Host.OnCall = [&](const char*) {
            if (calls++ == failsAt) throw std::runtime_error("host");
        };
        try {
            command(M.Editor);
        } catch (const EError&) {
        } catch (const std::runtime_error& e) {
            EXPECT_STREQ(e.what(), "host");
        }
        M.Host.OnCall = nullptr;
        return M.Host.Text();
    };
    int changed = 0, run = 0;
    for (size_t i = 0; i < places.size(); i++)
        for (size_t length : {0, 2}) {
            auto& [name, command] = commands[size_t(run++) % std::size(commands)];
            const auto start = places[i].Start;
            const TTextRange range{start, length ? places[std::min(i + length, places.size()) - 1].End : start};
            SCOPED_TRACE(Utf8(Format(L"%d:%d, %d: ", start.Line, start.Column, int(length))) + name);
            const auto text = after(command, range, -1);
            const auto now = TokensOf(text);
            EXPECT_TRUE(std::includes(now.begin(), now.end(), tokens.begin(), tokens.end(), TNoCase())) << Utf8(text);
            if (text != ShopUnit) changed++;
            const auto failed = after(command, range, run % 40);
            EXPECT_TRUE(failed == ShopUnit || failed == text) << Utf8(failed);
        }
    EXPECT_GT(changed, 50);
}
