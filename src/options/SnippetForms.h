#pragma once
#include "refactoring/templates/CodeSnippets.h"
#include "ui/Forms.h"

// Snippets in a tree, below their types. What the user changes here is changed at once.
class TLWCodeSnippetsFrame : public TPanel {
public:
    explicit TLWCodeSnippetsFrame(TControl& owner);
    void ShowStore(TSourceLanguageKind);
    void ShowSnippetType(TSourceLanguageKind,
                         std::wstring_view typeName);   // alone; an unknown one leaves the tree empty

    TTreeView Tree{*this};
    TAction Add{Tree, L"Add Snippet", kInsert, [this] { Added(Chosen().Type->AddSnippet()); }, TPicture::AddSnippet};
    TAction Edit{Tree, L"Edit", kCtrl + 'E', [this] { EditChosen(); }, TPicture::Edit};
    TAction Rename{Tree, L"Rename", kF2, [this] { Tree.EditLabel(); }, TPicture::Rename};
    TAction Duplicate{Tree, L"Duplicate", kCtrl + 'D', [this] { Added(Chosen().Type->CopySnippet(*Chosen().Snippet)); },
                      TPicture::Copy};
    TAction Delete{Tree, L"Delete", kDelete, [this] { DeleteChosen(); }, TPicture::Remove};
    TAction MoveUp{Tree, L"Move Up", kCtrl + kUp, [this] { MoveChosen(-1); }, TPicture::MoveUp};
    TAction MoveDown{Tree, L"Move Down", kCtrl + kDown, [this] { MoveChosen(1); }, TPicture::MoveDown};
    TToolBar Tools{*this, {Add, Edit, Rename, Duplicate, Delete, Line, MoveUp, MoveDown}};

    void Update() override;

private:
    struct TChosen {
        TCodeSnippetType* Type = nullptr;   // null: nothing is selected
        TCodeSnippet* Snippet = nullptr;    // null: the type itself is
        size_t Index = 0;                   // of the snippet in its type
    };
    TChosen Chosen() const;
    void Fill(const TCodeSnippet* selected = nullptr);
    void Added(const TCodeSnippet*);   // null: the user changed his mind
    void EditChosen();
    void DeleteChosen();
    void MoveChosen(int by);

    std::vector<TCodeSnippetType*> Types;
};

class TLWCodeSnippetTypeForm : public TForm {
public:
    explicit TLWCodeSnippetTypeForm(const TCodeSnippetType&);
    TLWCodeSnippetsFrame Frame{*this};
    TLabel Note{*this, L"Changes are immediate and cannot be undone"};
    TButton CloseButton{*this, L"Close", mrCancel};
};

class TLWCodeSnippetForm : public TDialog {
public:
    explicit TLWCodeSnippetForm(TCodeSnippet&);

    TEdit SnippetType{*this, L"Snippet type"}, SnippetName{*this, L"&Name"};
    TMemo Code{*this, L"&Code"};
    TCheckBox Override{*this, L"Override predefined snippet"};
    TLabel MacroLabel{*this, L"Insert available macro: "};
    TButton Macros{*this, L"Available Macros"};
    TLabel TabNote{*this, L"Use TABs to indent code. Tabs are expanded where required."};

    void Update() override;
    void Accept() override;
    void Store() const;   // into the snippet

private:
    TSnippetState ChosenState() const;
    TCodeSnippet& Snippet;
};

void RegisterSnippetDialogs();   // at start-up
