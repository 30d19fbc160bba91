#include "indexer/occurrences/MatchWindow.h"
#include "commands/ToolServices.h"
#include "rtl/text/Format.h"
#include "session/SearchOptions.h"
#include "session/TopModuleTracker.h"

static constexpr TColor TitleColor = 0xA6CAF0, PaperColor = 0xFFFBF0;

// A title, by which the user drags the window, and below it what is searched and which match this is.
class TIdentFindMatchForm::TSummary : public TPaintedControl {
public:
    explicit TSummary(TControl& owner) : TPaintedControl(owner) {}

    void Tell(const TSearchStep& step) {
        auto& options = IdentifierSearchOptions();
        const auto& [identifier, matches, match] = step;
        const bool atEnd = match.Boundary != mbInside, isHint = options.FeedbackStyle == sfsHint;
        const auto number = Format(L"%d of %d", match.Index + 1, matches.size());
        Back = PaperColor;
        if (isHint) Back = atEnd ? ColorOf(options.HintEOFColor) : Color(TShade::Info);
        Title = isHint ? Back : TitleColor;
        Strong = atEnd && !isHint ? ColorOf(options.WindowEOFColor) : -1;
        Lines = {{isHint ? L"Find identifier" : L"Find Identifier", L""}, {L"Search", identifier}};
        if (isHint || !atEnd) Lines.push_back({isHint ? L"Occurrence" : L"Match", number});
        const auto end = matches.empty() ? L"No matches found" : EndOfMatches(match.Boundary);
        if (atEnd) Lines.push_back({isHint ? L"" : L"Match", end});
        Changed(TAspect::Items);
    }

    void Paint(TCanvas& canvas) const override {
        canvas.Fill({0, 0, Area.Width, Area.Height}, Back);
        canvas.Fill({0, 0, Area.Width, RowHeight()}, Title);
        canvas.PictureIn(OptionsPlace(), TPicture::Options);
        TRect row{Gap(), 0, Area.Width, RowHeight()};
        for (auto& [label, text] : Lines) {
            const bool isTitle = &label == &Lines[0].first;
            canvas.Text(row, label, {.Bold = isTitle}, ReadableOn(isTitle ? Title : Back));
            const bool isLast = &label == &Lines.back().first;
            canvas.Text({LabelWidth(), row.Top, Area.Width - LabelWidth(), row.Height}, text, {.Bold = true},
                        isLast && Strong >= 0 ? Strong : ReadableOn(Back));
            row.Top += RowHeight();
        }
    }
    TNeed Need() const override {
        int widest = Desktop->Measure(Lines.empty() ? L"" : Lines[0].first, {.Bold = true}).Width + 2 * RowHeight();
        for (auto& [label, text] : Lines)
            widest = std::max(widest, LabelWidth() + Desktop->Measure(text, {.Bold = true}).Width);
        return {widest + Gap(), int(Lines.size()) * RowHeight(), true};
    }
    std::wstring Reading() const override {
        std::wstring text;
        for (auto& [label, value] : Lines)
            text += Trim(label + L" " + value) + L"\r\n";
        return text;
    }

    void Press(TPoint p, TKey) override {
        PressedAt = p;
        if (!OptionsPlace().Holds(p)) return;
        PopupMenu({OptionsPlace().Left, RowHeight()});
        Form().Hide();
    }
    void Move(TPoint p, bool pressed) override {
        auto& form = Form();
        if (!pressed || PressedAt.Y > RowHeight() || p == PressedAt || !form.At) return;
        form.ShowAt({form.At->X + p.X - PressedAt.X, form.At->Y + p.Y - PressedAt.Y});
    }
    TMouseCursor CursorAt(TPoint p) const override {
        return p.Y < RowHeight() && !OptionsPlace().Holds(p) ? TMouseCursor::Move : TMouseCursor::Arrow;
    }
    THint HintAt(TPoint p) const override {
        return OptionsPlace().Holds(p) ? ParsedHint(L"Options...", OptionsPlace()) : THint();
    }

private:
    int RowHeight() const { return std::max(Desktop->PictureSize(), Desktop->Measure(L"X", {}).Height) + 4; }
    int LabelWidth() const { return Desktop->Measure(L"Occurrence", {}).Width + 2 * Gap(); }
    TRect OptionsPlace() const { return {Area.Width - RowHeight(), 0, RowHeight(), RowHeight()}; }

    std::vector<std::pair<std::wstring, std::wstring>> Lines;
    TColor Title = -1, Back = -1, Strong = -1;
    TPoint PressedAt;
};

TIdentFindMatchForm::TIdentFindMatchForm() : TForm(L"Find identifier"), Summary(std::make_unique<TSummary>(*this)) {
    Name = L"IdentFindMatchForm";
    ShowContext.Name = L"ShowContext";
    ShowHeaders.Name = L"ShowContextHeaders";
    ShowContext.Checked = true;
    Context.SortsByClick = false;
    Context.OnClick = [this] {
        if (Context.ItemIndex < 0) return;
        SelectMatch(FrontModule().EditorInterface(), Places[size_t(*Context.ItemIndex)], Length);
        Hide();
    };
    Layout = Column(*Summary, Context);
    OnShow = [this] { FitSize(); };   // it knows what the user has chosen
    Summary->OnMenu = Context.OnMenu = [this] { MakeMenu(); };
}
TIdentFindMatchForm::~TIdentFindMatchForm() = default;

std::wstring TIdentFindMatchForm::Reading() const { return Summary->Reading(); }

void TIdentFindMatchForm::ShowStep(const TSearchStep& step, std::optional<TScreenPoint> caret) {
    auto& options = IdentifierSearchOptions();
    Summary->Tell(step);
    FillContext(step);
    Opacity = options.FeedbackOpacity;
    HideTimer.SetInterval(options.AutoHideTime);
    HideTimer.SetEnabled(options.FeedbackStyle == sfsHint);
    if (IsOpen()) FitSize();
    ShowAt(PlaceFor(caret));
}

TPoint TIdentFindMatchForm::PlaceFor(std::optional<TScreenPoint> caret) const {
    if (!IdentifierSearchOptions().AutoPositionWindow && At) return *At;
    constexpr int beside = 16;   // so that the match can be seen
    const TPoint place = caret ? TPoint{caret->X, caret->Y} : Desktop->Mouse();
    return {place.X + beside, place.Y + beside};
}

void TIdentFindMatchForm::FillContext(const TSearchStep& step) {
    const int onEachSide = IdentifierSearchOptions().ContextSize, count = int(step.Matches.size());
    const auto [first, last] = MatchesAround(step.Match.Index, count, onEachSide);
    std::vector<TListView::TRow> rows;
    Places.clear();
    for (int i = first; i <= last; i++) {
        auto& match = step.Matches[size_t(i)];
        auto& row = rows.emplace_back(
            TListView::TRow{std::to_wstring(i + 1), std::to_wstring(match.Pos.Line + 1), Trim(match.InLine)});
        row.Places = 1;
        if (i == step.Match.Index) row.Picture = TPicture::Closed;
        Places.push_back(match.Pos);
    }
    Length = int(step.Identifier.size());
    Context.Lines = std::max(1, int(rows.size()));
    Context.Rows = std::move(rows);
    Context.ItemIndex = step.Match.Index - first;
}

// As large as what it shows: the corner that the user has chosen stays in its place.
void TIdentFindMatchForm::FitSize() {
    auto& options = IdentifierSearchOptions();
    Context.HasHeader = ShowHeaders.Checked;
    Context.Visible = ShowContext.Checked && options.ContextSize > 0 && options.FeedbackStyle == sfsContext &&
                      !Places.empty();
    const TRect before = Bounds;
    FitContents();
    const auto anchor = *options.FeedbackAnchor;
    const bool keepsRight = anchor == wapTopRight || anchor == wapBottomRight;
    const bool keepsBottom = anchor == wapBottomLeft || anchor == wapBottomRight;
    if (At && keepsRight) At->X += before.Width - Bounds->Width;
    if (At && keepsBottom) At->Y += before.Height - Bounds->Height;
}

TNeed TIdentFindMatchForm::Need() const {
    TNeed need = TForm::Need();
    need.GrowsX = need.GrowsY = false;   // by the user
    return need;
}

void TIdentFindMatchForm::Toggle(TAction& action) {
    action.Checked ^= true;
    FitSize();
    if (At) ShowAt(*At);
}

void TIdentFindMatchForm::MakeMenu() {
    auto& options = IdentifierSearchOptions();
    TItem cased(L"Case sensitive search", [&options] { options.CaseSensitive = !options.CaseSensitive; });
    TItem plain(L"Plain text search", [&options] { options.PlainText = !options.PlainText; });
    cased.Action->Checked = options.CaseSensitive;
    plain.Action->Checked = options.PlainText;
    ShowContext.Enabled = options.ContextSize > 0;
    const TItem more(L"Advanced Options...", [this] {
        Hide();
        CommandDialogs().ShowOptions(L"Searching");
    });
    const TItem close(L"Close window", [this] { Hide(); });
    Summary->Menu = Context.Menu = {ShowContext, ShowHeaders, Line, cased, plain, more, Line, close};
}
