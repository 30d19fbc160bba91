// How the results look: the matches stand in boxes.
#include "indexer/IndexerViewer.h"
#include "shared/files/FileUtil.h"

// Of a text as it stands: an "&" marks no mnemonic there.
static int WidthOf(std::wstring_view text, const TFont& font) {
    std::wstring literal;
    for (wchar_t c : text)
        literal.append(c == L'&' ? 2 : 1, c);
    return Desktop->Measure(literal, font).Width;
}

static TRect Behind(TRect r, int width) { return {r.Left + width, r.Top, r.Width - width, r.Height}; }

// The code begins below each other, however long the numbers are.
int TSourceIndexerViewer::FullWidth() const { return TTreeView::FullWidth() + WidthOf(L"0000", Font); }

void TSourceIndexerViewer::PaintNode(TCanvas& canvas, const TTreeNode& node, TRect place) {
    TEntry entry = node;
    entry.Back = BackOf(node.Row);
    const TColor text = TextColor(entry);
    if (auto* line = LineOf(node))
        PaintLine(canvas, *line, place, text, node.Marked && Form().HasFocus && IsFocused());
    else
        PaintFile(canvas, FileOf(node), place, text);
}

void TSourceIndexerViewer::PaintFile(TCanvas& canvas, const TFile& file, TRect r, TColor text) const {
    const auto name = ExtractFileName(file.Name);
    canvas.TextAsMeasured(r, name, Font, text);
    canvas.Text(Behind(r, WidthOf(name, Font)), L" in " + file.Name, Font, Mix(text, Color(TShade::Window), 60));
}

void TSourceIndexerViewer::PaintLine(TCanvas& canvas, const TMatchingLine& line, TRect r, TColor text,
                                     bool isCurrent) const {
    const auto number = LineNumberOf(line);
    canvas.Text(r, number, Font, Mix(text, Color(TShade::Window), 60));
    TRect rest = Behind(r, std::max(WidthOf(number, Font), WidthOf(L"00000", Font)) + WidthOf(L" ", Font));
    auto paint = [&](std::wstring_view piece, TColor color) {
        canvas.TextAsMeasured(rest, piece, Font, color);
        rest = Behind(rest, WidthOf(piece, Font));
    };

    const std::wstring_view code = line.Text;
    const size_t length = Search.Text.size();
    const TColor inside = ColorOf(isCurrent ? Settings.SelMatchHighlightColor : Settings.MatchHighlightColor);
    const TColor border = isCurrent ? inside : ColorOf(Settings.MatchHighlightPenColor);
    const int height = Desktop->Measure(L"X", Font).Height + 2;
    size_t painted = 0;
    for (const int column : line.Columns) {
        const auto match = code.substr(size_t(column), length);
        paint(code.substr(painted, size_t(column) - painted), text);
        canvas.Frame({rest.Left - 1, rest.Top + (rest.Height - height) / 2, WidthOf(match, Font) + 1, height}, border,
                     inside);
        paint(match, ReadableOn(inside));
        painted = size_t(column) + length;
    }
    paint(code.substr(painted), text);
}
