/*
 * Shows a project's types in a tree, grouped by namespace or kind, with the members of the chosen
 * type in a list below. Project holds the data; Fill rebuilds the tree from it and FillMembers the
 * list. Rows keep the index of their type or member as Item, so filtering and grouping do not
 * disturb the way back. Renaming, dropping and deleting change Project first and then refill the
 * rows, because until then the old indexes may no longer fit.
 */
#include "samples/Explorer.h"
#include "samples/AddField.h"

// As in the box with the kinds.
static const TPicture KindOrder[] = {TPicture::None, TPicture::Class, TPicture::Interface, TPicture::Structure,
                                     TPicture::Enumeration};

// Ignores case on both sides. An empty piece is found at the start of a text, so an empty search
// box lets through each name that has at least one character.
static bool Contains(const std::wstring& text, const std::wstring& piece) {
    auto same = [](wchar_t a, wchar_t b) { return UpperCase(a) == UpperCase(b); };
    return std::search(text.begin(), text.end(), piece.begin(), piece.end(), same) != text.end();
}

static void CheckName(const std::wstring& name) {
    if (!IsIdentifier(name)) throw EError(L"\"" + name + L"\" cannot be a name.");
}

TExplorer::TExplorer(std::vector<TType> project) : TForm(L"Explorer"), Project(std::move(project)) {
    Name = L"Explorer";
    PublicOnly.Name = L"PublicOnly";
    Split.Name = L"Split";
    Members.Name = L"Members";
    Layout = Column(Tools, Search, Types, Split, Members);
    ByNamespace.Checked = true;
    Search.Cue = L"Search types and members";
    Search.OnChange = Kinds.OnChange = [this] { Fill(); };

    Types.Lines = Members.Lines = 4;
    Types.MultiSelect = Members.MultiSelect = true;
    Types.Menu = {Rename, Remove, Line, CollapseAll, {Group, {ByNamespace, ByKind}}};
    Members.Menu = {Rename, Remove, Line, PublicOnly};
    Types.OnChange = [this] {
        // The old row number belongs to the members of the type chosen before, so it is dropped
        // before the list gets others.
        Members.ItemIndex = -1;
        FillMembers();
    };
    Types.OnEdit = [this](bool& may) { may = Chosen(); };
    Types.OnRename = [this](const std::wstring& name) {
        CheckName(name);
        Chosen()->Name = name;
        Fill();
    };
    Types.CanDrag = true;
    Types.OnDragOver = [this](TDrag& drag) {
        // A target is a row directly below the root, and only while these rows stand for
        // namespaces, since the drop takes the row's text as the new namespace.
        drag.May = ByNamespace.Checked && drag.Row >= 0 && Types.NodeAt(drag.Row).Parent == &Types.Root;
    };
    Types.OnDrop = [this](TDrag& drag) {
        for (auto* node : Types.SelectedNodes())
            if (node->Item >= 0) Project[node->Item].Namespace = Types.NodeAt(drag.Row).Text;
        Fill();
    };
    Members.OnRename = [this](const std::wstring& name) {
        CheckName(name);
        ChosenMember().Name = name;
        FillMembers();
    };
    Members.OnActivate = [this] { OnOpen(*Chosen(), ChosenMember().Line); };
    Fill();
    Focused = &Types;
    Bounds = {0, 0, 20 * Desktop->PictureSize(), 28 * Desktop->PictureSize()};
}

TRect TExplorer::Inside() const {
    int margin = Gap() / 2;   // it stands in a frame of the host's
    return {margin, margin, Bounds->Width - 2 * margin, Bounds->Height - 2 * margin};
}

void TExplorer::SetState(const std::wstring& state) {
    TForm::SetState(state);
    Fill();
}

void TExplorer::Update() {
    bool any = Focused == &Members ? !Members.Marked().empty() : Chosen() != nullptr;
    Rename.Enabled = Remove.Enabled = any;
}

TRowView& TExplorer::Rows() {
    if (Focused == &Members) return Members;
    return Types;
}

TType* TExplorer::Chosen() {
    auto* node = *Types.Selected;
    return node && node->Item >= 0 ? &Project[node->Item] : nullptr;
}

// Needs a chosen type and a valid row. The row's Item leads to the member, because filters shift
// the rows: with member 0 hidden, row 0 stands for member 1.
TMember& TExplorer::ChosenMember() { return Chosen()->Members[Members.Rows->at(Members.ItemIndex).Item]; }

bool TExplorer::Shows(const TType& type) const {
    if (Kinds.ItemIndex > 0 && type.Kind != KindOrder[Kinds.ItemIndex]) return false;
    return Contains(type.Name, Search.Text) ||
           std::any_of(type.Members.begin(), type.Members.end(),
                       [&](const TMember& member) { return Contains(member.Name, Search.Text); });
}

std::wstring TExplorer::GroupOf(const TType& type) const {
    if (ByNamespace.Checked) return type.Namespace;
    // The position in KindOrder is also the position in the box: a Structure is found at 3, which
    // gives the heading Structures.
    return Kinds.Items->at(std::find(KindOrder, std::end(KindOrder), type.Kind) - KindOrder);
}

// Keeps the chosen type chosen while it is shown.
void TExplorer::Fill() {
    auto* chosen = Chosen();
    std::map<std::wstring, std::vector<TType*>> groups;
    for (auto& type : Project)
        if (Shows(type)) groups[GroupOf(type)].push_back(&type);

    TTreeNode* select = nullptr;
    Types.Refill([&] {
        for (auto& [name, types] : groups) {
            auto& group = Types.Root.Add(name, {.Picture = ByKind.Checked ? types[0]->Kind : TPicture::Namespace});
            group.Expanded = true;
            for (auto* type : types) {
                auto& node = group.Add(type->Name,
                                       {.Picture = type->Kind, .Bold = type->Open, .Item = int(type - Project.data())});
                // The first type shown is the fallback; the chosen one replaces it when the loop
                // gets there, and no later type does.
                if (!select || type == chosen) select = &node;
            }
        }
    });
    Types.Selected = select;
    FillMembers();
}

void TExplorer::FillMembers() {
    std::vector<TListView::TRow> rows;
    if (auto* type = Chosen())
        for (auto& member : type->Members) {
            if (PublicOnly.Checked && !member.Public) continue;
            // If the type itself matches, the search hides none of its members; otherwise they
            // have to match by their own names.
            if (!Contains(type->Name, Search.Text) && !Contains(member.Name, Search.Text)) continue;
            auto& row = rows.emplace_back(TListView::TRow{member.Name, member.Type, std::to_wstring(member.Line)});
            row.Picture = member.Kind;
            row.Item = int(&member - type->Members.data());
            if (!member.Public) row.Color = Faint();
        }
    Members.Rows = std::move(rows);
}

void TExplorer::GroupBy(TAction& action) {
    ByNamespace.Checked = &action == &ByNamespace;
    ByKind.Checked = &action == &ByKind;
    Fill();
}

void TExplorer::Collapse() {
    for (auto& group : Types.Root.Nodes)
        Types.Expand(group, false);
}

template <class T> static void Erase(std::vector<T>& from, std::vector<int> items) {
    // Goes from the highest index down, so that an erasure does not shift those still to come: of
    // 1 and 3, 3 goes first. Negative ones stand for no element and are skipped.
    std::sort(items.rbegin(), items.rend());
    for (int item : items)
        if (item >= 0) from.erase(from.begin() + item);
}

void TExplorer::RemoveSelected() {
    std::vector<int> items;
    if (Focused == &Members) {
        for (int row : Members.Marked())
            items.push_back(Members.Rows->at(row).Item);
        Erase(Chosen()->Members, items);
        Members.ItemIndex = -1;
    } else {
        for (auto* node : Types.SelectedNodes())
            items.push_back(node->Item);
        // Has to go before the erasure: Fill asks Chosen for the type to keep, and an old index
        // could then lead to another type or past the end.
        Types.Selected = nullptr;
        Erase(Project, items);
    }
    Fill();
}
