#include "options/DelayBar.h"
#include "options/OptionsForm.h"

// A row's option as the text that its control stands for.
template <class G, class S>
static void Bind(TOptionsForm& page, const TOptionRow& row, TControl& control, G get, S set) {
    page.Know(row, control);
    page.Publish({row.Option, get, set});
}

static TLines CaptionsOf(std::span<const TChoice> choices) {
    TLines captions;
    for (auto& choice : choices)
        captions.push_back(choice.Caption);
    return captions;
}

// A value that isn't offered is shown as the first one.
static int IndexOf(std::span<const TChoice> choices, std::wstring_view value) {
    const auto found = std::ranges::find_if(choices, [&](auto& choice) { return SameText(choice.Value, value); });
    return found == choices.end() ? 0 : int(found - choices.begin());
}

static void MakeBox(TOptionsForm& page, const TOptionRow& row, bool whenChecked) {
    auto& box = page.Make<TCheckBox>(row.Caption);
    page.Add(box);
    page.Know(row, box);
    if (*row.Range.Element) return page.PublishFlag(row, box, whenChecked);
    page.Publish(
        {row.Option, [&box, whenChecked] { return ToText(box.Checked == whenChecked); },
         [&box, whenChecked](std::wstring_view text) { box.Checked = SameText(text, L"True") == whenChecked; }});
}

// What the entries themselves say is the value, and one that the user had before is kept.
static void BindNames(TOptionsForm& page, const TOptionRow& row, TComboBox& list) {
    Bind(
        page, row, list, [&list] { return *list.Text; },
        [&list](std::wstring_view name) {
            const auto found = std::ranges::find(*list.Items, name);
            const int index = int(found - list.Items->begin());
            if (found == list.Items->end()) list.Items.Edit([&](TLines& names) { names.emplace_back(name); });
            list.ItemIndex = index;
        });
}

static TComboBox& MakeList(TOptionsForm& page, const TOptionRow& row, const wchar_t* label) {
    const auto choices = row.Range.Choices;
    auto& list = page.Make<TComboBox>(label, CaptionsOf(choices));
    if (choices.empty())
        BindNames(page, row, list);
    else
        Bind(
            page, row, list,
            [&list, choices] { return std::wstring(choices[size_t(std::max<int>(list.ItemIndex, 0))].Value); },
            [&list, choices](std::wstring_view value) { list.ItemIndex = IndexOf(choices, value); });
    return list;
}

void option_rows::NextColumn(TOptionsForm& page, const TOptionRow&) { page.NextColumn(); }
void option_rows::Group(TOptionsForm& page, const TOptionRow& row) { page.BeginGroup(row.Caption); }
void option_rows::Check(TOptionsForm& page, const TOptionRow& row) { MakeBox(page, row, true); }
void option_rows::Uncheck(TOptionsForm& page, const TOptionRow& row) { MakeBox(page, row, false); }

void option_rows::Number(TOptionsForm& page, const TOptionRow& row) {
    auto& edit = page.Make<TSpinEdit>(row.Caption, row.Range.Min, row.Range.Max);
    edit.Increment = row.Range.Step;
    if (*row.Caption)
        page.Add(edit);
    else
        page.AddBesideLast(edit);
    Bind(
        page, row, edit, [&edit] { return std::to_wstring(edit.Value()); },
        [&edit](std::wstring_view number) { edit.SetValue(IntegerOf<int>(number)); });
}

void option_rows::Delay(TOptionsForm& page, const TOptionRow& row) {
    auto& bar = page.Make<TDelayBar>(row.Caption, row.Range.Min, row.Range.Max, row.Range.Step);
    page.Add(bar);
    Bind(
        page, row, bar, [&bar] { return std::to_wstring(bar.Delay()); },
        [&bar](std::wstring_view number) { bar.SetDelay(IntegerOf<int>(number)); });
}

static void BindText(TOptionsForm& page, const TOptionRow& row, TTextControl& edit) {
    Bind(
        page, row, edit, [&edit] { return *edit.Text; },
        [&edit](std::wstring_view text) { edit.Text = std::wstring(text); });
}

void option_rows::Text(TOptionsForm& page, const TOptionRow& row) {
    auto& edit = page.Make<TEdit>(row.Caption);
    edit.Chars = 16;
    page.Add(edit);
    BindText(page, row, edit);
}

void option_rows::Suggest(TOptionsForm& page, const TOptionRow& row) {
    auto& edit = page.Make<TEditCombo>(row.Caption, CaptionsOf(row.Range.Choices));
    edit.Chars = 12;
    page.Add(edit);
    BindText(page, row, edit);
}

void option_rows::List(TOptionsForm& page, const TOptionRow& row) { page.Add(MakeList(page, row, row.Caption)); }

static void AddBelow(TOptionsForm& page, const TOptionRow& row, TControl& control) {
    auto& caption = page.Make<TLabel>(row.Caption, &control);
    caption.Hint = row.Hint;
    page.Add(caption);
    page.Add(control);
}

void option_rows::TextBelow(TOptionsForm& page, const TOptionRow& row) {
    auto& edit = page.Make<TEdit>(L"");
    BindText(page, row, edit);
    AddBelow(page, row, edit);
}

void option_rows::ListBelow(TOptionsForm& page, const TOptionRow& row) {
    AddBelow(page, row, MakeList(page, row, L""));
}

void option_rows::Radio(TOptionsForm& page, const TOptionRow& row) {
    const auto choices = row.Range.Choices;
    auto& group = page.Make<TRadioGroup>(row.Caption, CaptionsOf(choices));
    page.Add(group);
    Bind(
        page, row, group,
        [&group, choices] { return std::wstring(choices[size_t(std::max<int>(group.ItemIndex, 0))].Value); },
        [&group, choices](std::wstring_view value) { group.ItemIndex = IndexOf(choices, value); });
}

void option_rows::Note(TOptionsForm& page, const TOptionRow& row) {
    auto& note = page.Make<TLabel>(row.Caption);
    page.Add(note);
    if (*row.Option) page.Know(row, note);   // its text changes
}

void option_rows::Explain(TOptionsForm& page, const TOptionRow& row) {
    auto& panel = page.Make<THintPanel>();
    auto& text = page.MakeIn<TLabel>(panel, row.Caption);
    text.Chars = 80;
    panel.Layout = Column(text);
    page.Add(panel);
    if (*row.Option) page.Know(row, panel);   // it is not always seen
}
