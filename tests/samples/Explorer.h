/*
 * Describes a project as plain types with their members, and declares the form that shows, filters
 * and edits them. The actions, the box and the toolbar are members with initial values, so their
 * order counts: what Tools lists is declared above it. The actions call private methods, which
 * work on Project and on the list that has the focus.
 */
#pragma once
#include "ui/Forms.h"

struct TMember {
    TPicture Kind;
    std::wstring Name, Type;
    int Line;
    bool Public = true;
};
struct TType {
    TPicture Kind;
    std::wstring Namespace, Name;
    std::vector<TMember> Members;
    bool Open = false;   // in the editor
};

// The types of a project, and below them the members of the chosen one.
class TExplorer : public TForm {
public:
    explicit TExplorer(std::vector<TType> project);
    // The rows keep indexes into this vector, so after a change to its length or order they need a
    // Refresh before they are used again.
    std::vector<TType> Project;
    TEvent<const TType&, int> OnOpen;   // the user wants to see this line

    TAction Refresh{*this,
                    L"&Refresh",
                    kF5,
                    [this] { Fill(); },
                    TPicture::Refresh,
                    L"Reads again what was changed outside of the editor."};
    TAction Rename{*this,
                   L"Re&name",
                   kF2,
                   [this] { Rows().EditLabel(); },
                   TPicture::Rename,
                   L"Changes the name here and wherever it is used."};
    TAction Remove{*this,
                   L"&Delete",
                   kDelete,
                   [this] { RemoveSelected(); },
                   TPicture::Remove,
                   L"Deletes the selected types or members."};
    TAction PublicOnly{*this,
                       L"&Public members only",
                       0,
                       [this] {
                           // The check mark is turned before Fill, because FillMembers reads it.
                           PublicOnly.Checked = !PublicOnly.Checked;
                           Fill();
                       },
                       TPicture::Public,
                       L"@Public members only|Hides what other types cannot use."};
    TAction ByNamespace{*this, L"By &namespace", 0, [this] { GroupBy(ByNamespace); }, TPicture::Namespace};
    TAction ByKind{*this, L"By &kind", 0, [this] { GroupBy(ByKind); }, TPicture::Class};
    TAction Group{*this, L"&Group", 0, {}, TPicture::Group, L"@Group types|Shows them by namespace or by kind."};
    TAction CollapseAll{*this, L"&Collapse all", 0, [this] { Collapse(); }, TPicture::Collapse};

    // The order is that of KindOrder, and the texts also serve as headings when the types are
    // grouped by kind.
    TComboBox Kinds{*this, L"", {L"All types", L"Classes", L"Interfaces", L"Structures", L"Enumerations"}};
    TToolBar Tools{
        *this,
        {Refresh, Line, Rename, Remove, Line, PublicOnly, {Group, {ByNamespace, ByKind}}, CollapseAll, Line, Kinds}};
    TEdit Search{*this, L""};
    TTreeView Types{*this};
    TSplitter Split{*this};
    TListView Members{*this, {{L"Name", 24}, {L"Type", 18}, {L"Line", 7}}};

    void Update() override;
    TRect Inside() const override;
    void SetState(const std::wstring&) override;

private:
    TRowView& Rows();   // where the user is
    // Null when nothing is selected or a group heading is. The pointer leads into Project and does
    // not outlast an erasure there.
    TType* Chosen();
    TMember& ChosenMember();
    bool Shows(const TType&) const;
    std::wstring GroupOf(const TType&) const;
    void Fill();
    void FillMembers();
    void GroupBy(TAction&);
    void Collapse();
    void RemoveSelected();
};

std::vector<TType> SampleProject();
