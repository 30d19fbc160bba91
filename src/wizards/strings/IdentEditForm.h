#pragma once
#include "engine/text/EditorInterface.h"
#include "ui/Forms.h"
#include "wizards/strings/ModuleStrings.h"

// Opens the options dialog. It fills this service itself; until then nobody is offered the page.
struct TStringOptionsPage : TService<TStringOptionsPage> {
    virtual ~TStringOptionsPage() = default;
    virtual bool Exists() { return false; }
    virtual void Show(const std::wstring& /*pageName*/) {}
};

// The literals of a module: the user decides what becomes of each, and how constants are called.
class TLWIdentEditForm : public TDialog {
public:
    TLWIdentEditForm(const TStringTokenList&, const TUsedNames&, std::wstring moduleName, TEditorInterface&);
    TStringTokenList Chosen() const;   // without those that were excluded

    TAction MakeConstAction, UnlocalizeAction, CustomMarkAction, RenameAction, ExcludeAction, SelectAllAction,
        ScrollUpAction, ScrollDownAction;
    TToolBar ToolBar{*this,
                     {MakeConstAction, UnlocalizeAction, CustomMarkAction, Line, RenameAction, ExcludeAction, Line,
                      ScrollUpAction, ScrollDownAction}};
    TListView List{*this, {{L"Identifier", 32}, {L"String value", 48}, {L"Line", 12, TListView::TAlign::Right}}};
    TLabel ScopeLabel{*this, L""};
    TButton OptionsButton{*this, L"&Options..."};
    TBox Body() const override { return Column(Layout, Row(OptionsButton, Space, Ok, Cancel)); }

    void Accept() override;
    void Update() override;

private:
    void ShowRows();
    void SetConversion(TSectionType);
    void Rename(const std::wstring&);
    void Exclude();
    void ShowLine(int scrolledBy);
    void EditOptions();
    void ShowScope();
    TStringTokenData& TokenOf(int row) { return Tokens[size_t(List.EntryOf(row).Item)]; }

    TStringTokenList Tokens;
    const TUsedNames UsedNames;
    const std::wstring ModuleName;
    TEditorInterface& Editor;
    int TopLine = 0;   // of the editor, since a literal was shown there
    TOneShotTimer ShowTimer{[this] { ShowLine(0); }};
};

enum class TStringAnswer : uint8_t { Cancel, Convert, Rescan };
TStringAnswer EditStringTokens(TStringTokenList&, const TUsedNames&, const std::wstring& moduleName, TEditorInterface&);
