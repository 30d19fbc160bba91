#pragma once
#include "ui/Forms.h"
#include "wizards/templates/TemplateStore.h"

// Edits the templates of one kind. The user's file changes when the dialog is confirmed.
class TLWSnippetEditorForm : public TDialog {
public:
    explicit TLWSnippetEditorForm(TTemplateStore);

    TEmbraceSnippetsStore Store;
    TListView List{*this, {{L"template", 34}, {L"language", 20}}};
    TSpinEdit RecentlyUsed;

    // Of the selected template
    TMemo Prefix{*this, {}}, Postfix{*this, {}};
    TLabel PrefixLabel{*this, L"&Prefix Code", &Prefix}, PostfixLabel{*this, L"Suffi&x Code", &Postfix};
    TComboBox Language{*this, L"&Language", {L"All languages", L"Pascal", L"C#"}};
    TComboBox Style{*this, L"Template &style", {L"Default", L"Single Line", L"Multi Line"}};
    TComboBox Indent{*this, L"&Indent", {L"unindent templates", L"0", L"1", L"2", L"3", L"4", L"5"}};
    TCheckBox WordSelect{*this, L"Auto Select &Token"}, CorrectQuotes{*this, L"&Convert source to string"},
        SelectEntity{*this, L"Select method &body"};

    TAction AddSnippet{*this, L"&Add",       0, [this] { Add(std::make_unique<TEmbraceSnippet>(L"New template")); },
                       {},    L"Add Snippet"};
    TAction AddFolder{*this, L"Add &Folder", 0, [this] { Add(std::make_unique<TEmbraceSnippetNode>(L"New node")); },
                      {},    L"Add Folder"};
    TAction Rename{*this, L"&Rename", kF2, [this] { List.EditLabel(); }, {}, L"Rename Snippet"};
    TAction Delete{*this, L"&Delete", 0, [this] { DeleteSelected(); }, {}, L"Delete Snippet"};
    TAction MoveUp{*this, L"Move &Up", 0, [this] { MoveSelected(-1); }, {}, L"Move Up"};
    TAction MoveDown{*this, L"&Move Down", 0, [this] { MoveSelected(1); }, {}, L"Move Down"};

    TAction InsertCursor{*this, L"Insert Cursor >|<", 0, [this] { Insert(L">|<"); }, {}, L"Insert cursor position tag"};
    TAction InsertMacro{*this, L"Insert Macro <! !>", 0, [this] { Insert(L"<! !>"); }, {}, L"Insert Macro"};
    TToolBar InsertBar;   // the memo keeps the focus while it is used

    void Update() override;
    void Accept() override;

private:
    TEmbraceSnippet* SelectedSnippet() const { return dynamic_cast<TEmbraceSnippet*>(Selected); }
    int RowOf(const TEmbraceSnippetNode&) const;
    std::wstring LanguageOf(const TEmbraceSnippet& snippet) const { return Language.Items->at(snippet.Language); }
    void AddRows(TEmbraceSnippetNode&, int depth);
    void FillList(const TEmbraceSnippetNode& selected);

    void Show(TEmbraceSnippetNode&);
    TSurroundTemplateData Entered() const;
    void StoreEntered();   // or an error
    void SelectionChanged();

    void Add(std::unique_ptr<TEmbraceSnippetNode>);
    void DeleteSelected();
    void MoveSelected(int step);
    void MoveTo(TEmbraceSnippetNode& parent, size_t index);
    void Drop(TEmbraceSnippetNode& target);

    TMenu MacroMenu();
    void Insert(const std::wstring&);
    void InsertCustomMacro();

    std::vector<std::unique_ptr<TButton>> Buttons;
    std::vector<TEmbraceSnippetNode*> Nodes;   // of the rows
    TEmbraceSnippetNode* Selected = nullptr;   // its fields are shown
    bool Modified = false;                     // by the user, since then
};

bool EditTemplates(TTemplateStore);   // false: the user changed his mind
