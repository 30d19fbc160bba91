#include "options/OptionsForm.h"

TOptionsForm::TOptionsForm(TPageControl& owner, TAbout about, std::span<const TOptionRow> rows)
    : TPage(owner, about.Caption), About(about) {
    AddRows(rows);
}

void TOptionsForm::AddRows(std::span<const TOptionRow> rows) {
    for (auto& row : rows)
        row.Control(*this, row);
}

TOptionsForm::~TOptionsForm() {   // groups go after what stands in them
    while (!Controls.empty())
        Controls.pop_back();
}

void TOptionsForm::LoadOptions() {
    for (auto* object : Objects())
        CopyProperties(*object, *this);
}

void TOptionsForm::ApplyChanges() {
    for (auto* object : Objects())
        CopyProperties(*this, *object);
}

void TOptionsForm::NextColumn() {
    Columns.push_back(Column());
    CurrentGroup = nullptr;
}

void TOptionsForm::BeginGroup(const wchar_t* caption) {
    CurrentGroup = nullptr;   // groups stand side by side, not in each other
    auto& group = Make<TGroupBox>(caption);
    group.Layout = Column();
    Add(group);
    CurrentGroup = &group;
}

TBox& TOptionsForm::CurrentColumn() { return CurrentGroup ? CurrentGroup->Layout : Columns.back(); }
void TOptionsForm::Add(const TBox& box) { CurrentColumn().Add(box); }
void TOptionsForm::AddBesideLast(const TBox& box) { CurrentColumn().AddBesideLast(box); }

TNeed TOptionsForm::Need() const {
    if (Visible || !Needed.Width) Needed = TPage::Need();
    return Needed;
}

void TOptionsForm::Place(TRect room) {
    if (Visible) TPage::Place(room);
}

void TOptionsForm::Know(const TOptionRow& row, TControl& control) {
    Known[row.Key()] = &control;
    control.Hint = row.Hint;
    if (control.Label) control.Label->Hint = row.Hint;
}

void TOptionsForm::PublishFlag(const TOptionRow& row, TCheckBox& box, bool whenChecked) {
    auto& flags = Sets[row.Option];
    if (flags.Boxes.empty())
        Publish({row.Option, [&flags] { return SetOf(flags); },
                 [&flags](std::wstring_view elements) { ShowSet(flags, elements); }});
    flags.Boxes.push_back({row.Range.Element, box, whenChecked});
}

std::wstring TOptionsForm::SetOf(const TFlags& flags) {
    TLines elements = flags.Others;
    for (auto& flag : flags.Boxes)
        if (flag.Box.Checked == flag.WhenChecked) elements.push_back(flag.Element);
    return L"[" + JoinStrings(elements, L",") + L"]";
}

void TOptionsForm::ShowSet(TFlags& flags, std::wstring_view elements) {
    const auto words = SplitWords(elements, L" ,[]");
    flags.Others.assign(words.begin(), words.end());
    for (auto& flag : flags.Boxes) {
        const bool isIn = std::erase(flags.Others, flag.Element) > 0;
        flag.Box.Checked = isIn == flag.WhenChecked;
    }
}
