/*
 * Holds the tips in one list, with the index of the one shown. The constructor fills the list from
 * the product's text, and the tips of commands are appended later, so the index saved last time
 * may lie beyond the end until enough of them have come.
 */
#include "shared/settings/Tips.h"
#include "rtl/text/Words.h"
#include "shared/files/DefaultFiles.h"
#include "shared/text/Dictionary.h"

TTipsStore& TipsStore() {
    static TTipsStore store;
    return store;
}

TTipsStore::TTipsStore() { LoadFromText(DefaultFile(L"Tips.txt")); }

void TTipsStore::SetCurrent(int index) { Shown = index <= 0 ? 0 : std::min(index, int(All.size()) - 1); }

// The cast turns a negative index into a huge one, so a single comparison covers both ends and the
// empty list.
std::wstring TTipsStore::GetCurrentTip() const { return size_t(Shown) < All.size() ? All[size_t(Shown)].Text : L""; }

int TTipsStore::Step(int step) {
    int count = int(All.size());
    // Adding the count keeps the sum from going negative: with 5 tips, a step back from 0 gives (0
    // - 1 + 5) % 5 = 4.
    Shown = count ? (Shown + step + count) % count : 0;
    return Shown;
}
int TTipsStore::NextTip() { return Step(1); }
int TTipsStore::PrevTip() { return Step(-1); }

static TTipDetails TipOf(std::wstring_view text) {
    TTipDetails tip;
    size_t end = text.find(L']');
    if (text.starts_with(L'[') && end != text.npos) {
        TDictionary options;
        // The commas become line breaks, because the dictionary reads one "Name=Value" from each
        // line.
        options.SetText(JoinLines(SplitDelimited(text.substr(1, end - 1))));
        tip.ImageIndex = options.ValueAsIntDef(L"IMG", -1);
        tip.ModelImage = SameText(options.Value(L"IMAGES"), L"MODEL");
        text.remove_prefix(end + 1);
    }
    tip.Text = DecodeLineBreaks(text);
    return tip;
}

void TTipsStore::LoadFromText(std::wstring_view text) {
    All.clear();
    TDictionary lines;
    lines.SetText(text);
    for (auto& line : lines)
        if (auto value = Trim(line.Value); !value.empty() && !Trim(line.Name).starts_with(L';'))
            All.emplace_back(TipOf(value)).Name = Trim(line.Name);
}

void TTipsStore::AddActionTip(std::wstring_view hint, int imageIndex) {
    if (!hint.starts_with(L'@')) return;
    std::wstring text = L"Feature: " + DecodeLineBreaks(hint.substr(1));
    // "@Open|Opens a file" becomes "Feature: Open." with the body on the next line; a title that
    // ends in "..." gets no further period.
    if (size_t end = text.find(L'|'); end != text.npos)
        text.replace(end, 1, text.substr(0, end).ends_with(L"...") ? L"\r\n" : L".\r\n");
    All.push_back({.Text = text, .ImageIndex = imageIndex});
    // With 12 saved, this takes effect when the 13th tip arrives.
    if (Shown < Saved && Saved < int(All.size())) Shown = Saved;
}

std::vector<TPublished> TTipsStore::Published() {
    auto current = [this] { return Shown; };
    // Both indexes are written from Shown, but on reading, Current is limited to the tips present
    // while SaveCurrent is kept as it is.
    return {
        Property(L"Current", current, [this](int index) { SetCurrent(index); }),
        Property(L"MessageTip", MessageTip),
        Property(L"SaveCurrent", current, [this](int index) { Saved = index; }),
        Property(L"TipsAtStartup", TipsAtStartup),
    };
}
