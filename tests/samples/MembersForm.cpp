/*
 * Fills a list with sample members that it paints from its own vector, and sets it beside a tree
 * and a second list on a form. The rows are drawn from what RowCount, LabelOf and EntryOf return,
 * so a change to Members is followed by Changed. Dragging selected rows reorders the vector itself
 * through Take.
 */
#include "samples/MembersForm.h"

TSampleMembers::TSampleMembers(TControl& owner) : TRowList(owner) {
    using enum TPicture;
    // After the texts come Level and Favorite, where they differ from 0 and false: Matches is one
    // level deeper, Find is a favorite.
    Members = {
        {Field, Private, None, L"Count", L"int Count"},
        {Constructor, Public, None, L"Customers", L"Customers(Database source)"},
        {Method, Public, Static, L"Find", L"static Customer Find(string name, bool exact)", 0, true},
        {LocalProcedure, None, None, L"Matches", L"bool Matches(Customer one)", 1},
        {Property, Protected, None, L"Current", L"Customer Current"},
        {Method, Protected, None, L"GetCurrent", L"Customer GetCurrent()", 1},
        {Event, Public, None, L"Changed", L"event EventHandler Changed"},
    };
    for (int i = 1; i <= 5000; i++) {
        std::wstring name = L"Step" + std::to_wstring(i);
        Members.push_back({Method, Public, None, name, L"void " + name + L"()"});
    }
    Changed(TAspect::Items);
    MultiSelect = CanDrag = DropsBetween = true;
    OnDragOver = [this](TDrag& drag) {
        // Rows of another list are refused, since Take moves only what is marked in this one.
        drag.May = &drag.From == this;
        drag.Cursor = TMouseCursor::Move;
    };
    OnDrop = [this](TDrag& drag) { Take(drag.Row); };
}

TEntry TSampleMembers::EntryOf(int row) const {
    auto& member = Members[size_t(row)];
    // Each level adds one place: 3 for Find, 4 for Matches at level 1.
    TEntry entry{.Picture = member.Kind, .More = {member.Visibility, member.Info}, .Places = 3 + member.Level};
    if (!member.Favorite) return entry;
    entry.Badge = TPicture::Favorite;
    entry.Bold = true;
    entry.Back = Mix(0xFFC000, Color(TShade::Window), 20);
    return entry;
}

void TSampleMembers::Take(int gap) {
    auto rows = MoveRows(Members, Marked(), gap);
    Changed(TAspect::Items);
    // The moved rows have new numbers, so the marks are set anew from what MoveRows returned.
    Mark(rows, rows.front());
}

TMembersForm::TMembersForm() : TForm(L"Members") {
    Layout = Row(Column(Members), Column(Types, Uses));
    Types.MultiSelect = true;
    Types.EmptyText = L"no source file";
    for (const wchar_t* name : {L"Customers", L"Orders"}) {
        auto& node = Types.Root.Add(name, {.Picture = TPicture::Class});
        node.Expanded = true;
        node.Add(L"IDisposable", {.Picture = TPicture::Interface});
    }
    Types.Selected = &Types.Root.Nodes.back();
    Uses.Rows = std::vector<TListView::TRow>{{L"Orders.cs", L"17"}, {L"Main.cs", L"204"}};
    Uses.OwnerSorts = true;
    Uses.SortBy = -2;
    Members.Mark({1, 2, 3}, 2);
    Focused = &Members;
}
