#include "controls/spelling/SpellingForm.h"
#include "controls/spelling/SpellingOptionsForm.h"
#include "rtl/text/Format.h"

// The line

// As much of it as can be seen, with the word in it
void TMistakeView::Show(std::wstring_view text, const TLWQSpellChecker::TMistake& mistake) {
    const size_t most = 30;                                                             // characters on each side
    const size_t lineStart = text.substr(0, mistake.Start).find_last_of(L"\r\n") + 1;   // 0: the first line
    const size_t lineEnd = std::min(text.find_first_of(L"\r\n", mistake.End), text.size());
    size_t start = lineStart;
    if (mistake.Start - lineStart > most)
        start = std::min(text.find(L' ', mistake.Start - most), mistake.Start - 1) + 1;
    Before = text.substr(start, mistake.Start - start);
    Word = text.substr(mistake.Start, mistake.End - mistake.Start);
    After = text.substr(mistake.End, lineEnd - mistake.End);
    Text = Before + Word + After;
}

void TMistakeView::Paint(TCanvas& canvas) const {
    const TColor red = 0xFF0000;
    canvas.Frame({0, 0, Area.Width, Area.Height}, Color(TShade::Line), Color(TShade::Window));
    TFont bold = Font;
    bold.Bold = true;
    int left = Gap();
    auto write = [&](const std::wstring& text, const TFont& font, TColor color) {
        canvas.Text({left, 0, Area.Width - Gap() - left, Area.Height}, text, font, color);
        left += Desktop->Measure(text, font).Width;
    };
    write(Before, Font, Color(TShade::Text));
    write(Word, bold, red);
    write(After, Font, Color(TShade::Text));
}

TNeed TMistakeView::Need() const { return {60 * Desktop->Measure(L"x", Font).Width, FieldHeight() + Gap(), true}; }

// The form

TLWQSpellingForm::TLWQSpellingForm(std::vector<TTextControl*> edits) : TForm(L"Spelling"), Edits(std::move(edits)) {
    Name = L"LWQSpellingForm";
    Suggestions.HasHeader = false;
    Suggestions.Lines = 6;
    Suggestions.OnChange = [this] {
        if (Suggestions.ItemIndex >= 0) ChangeTo.Text = Suggestions.LabelOf(Suggestions.ItemIndex);
    };
    Suggestions.OnActivate = [this] { Change.Click(); };
    Change.IsDefault = true;

    Ignore.OnClick = [this] {
        Keep();
        Skip();
    };
    IgnoreAll.OnClick = [this] {
        SpellChecker().IgnoreAll(Word());
        GoOn();
    };
    Add.OnClick = [this] {
        SpellChecker().Add(Word());
        GoOn();
    };
    Change.OnClick = [this] {
        Keep();
        const bool isBest = Suggestions.RowCount() && ChangeTo.Text == Suggestions.LabelOf(0);
        if (!isBest && !Found.IsRepeated) SpellChecker().Learn(Word(), ChangeTo.Text);
        Replace(ChangeTo.Text);
        GoOn();
    };
    ChangeAll.OnClick = [this] {
        Keep();
        Changes[Word()] = ChangeTo.Text;
        GoOn();
    };
    AutoCorrect.OnClick = [this] {
        Keep();
        SpellChecker().AutoCorrect(Word(), ChangeTo.Text);
        Changes[Word()] = ChangeTo.Text;
        GoOn();
    };
    Undo.OnClick = [this] { TakeBack(); };
    Options.OnClick = [this] {
        ShowSpellingOptions();
        SpellChecker().Load();
        GoOn();
    };
    Layout = Column(
        Context, ChangeTo,
        Row(Suggestions, Column(Ignore, IgnoreAll, Add, Space), Column(Change, ChangeAll, AutoCorrect, Space)),
        Row(Options, Undo, Space, Cancel));
}

void TLWQSpellingForm::Update() {
    const bool isNew = !IsBlank(ChangeTo.Text) && ChangeTo.Text != Word();
    Change.Text = Found.IsRepeated ? L"&Delete" : L"&Change";
    Change.Enabled = Found.IsRepeated || isNew;
    ChangeTo.Enabled = Add.Enabled = !Found.IsRepeated;
    ChangeAll.Enabled = AutoCorrect.Enabled = isNew && !Found.IsRepeated;
    Undo.Enabled = !Steps.empty();
    TForm::Update();
}

std::wstring TLWQSpellingForm::Word() const {
    return Edit < Edits.size() ? Edits[Edit]->Text->substr(Found.Start, Found.End - Found.Start) : std::wstring();
}

bool TLWQSpellingForm::FindNext() {
    for (; Edit < Edits.size(); Edit++, From = 0) {
        for (;;) {
            const std::wstring& text = Edits[Edit]->Text;
            const auto mistakes = SpellChecker().FindMistakes(text, From, text.size());
            const auto next = std::ranges::find_if(mistakes, [this](auto& mistake) { return mistake.Start >= From; });
            if (next == mistakes.end()) break;
            Found = *next;
            const auto change = Changes.find(Word());
            if (change == Changes.end() || Found.IsRepeated) {
                Context.Show(text, Found);
                return true;
            }
            Replace(change->second);
        }
    }
    return false;
}

bool TLWQSpellingForm::GoOn() {
    if (!FindNext()) {
        Close(mrOk);
        return false;
    }
    std::vector<TListView::TRow> rows;
    if (!Found.IsRepeated)
        for (auto& word : SpellChecker().Suggestions(Word()))
            rows.push_back({word});
    ChangeTo.Text = rows.empty() ? Word() : rows[0][0];
    if (Found.IsRepeated) ChangeTo.Text = L"";
    Suggestions.Rows = std::move(rows);
    Suggestions.ItemIndex = Suggestions.RowCount() ? 0 : -1;
    return true;
}

void TLWQSpellingForm::Skip() {
    From = Found.End;
    GoOn();
}

void TLWQSpellingForm::Replace(const std::wstring& by) {
    auto& edit = *Edits[Edit];
    std::wstring text = edit.Text;
    const size_t start = Found.CorrectedFrom(text);
    text.replace(start, Found.End - start, by);
    From = start + by.size();
    edit.Type(text);
}

void TLWQSpellingForm::Keep() {
    TLines texts;
    for (auto* edit : Edits)
        texts.push_back(edit->Text);
    Steps.push_back({Edit, Found.Start, texts, Changes});
}

void TLWQSpellingForm::TakeBack() {
    const auto step = Steps.back();
    Steps.pop_back();
    Edit = step.Edit;
    From = step.From;
    Changes = step.Changes;
    for (size_t i = 0; i < Edits.size(); i++)
        if (Edits[i]->Text != step.Texts[i]) Edits[i]->Type(step.Texts[i]);
    GoOn();
}

void CheckSpelling(const std::vector<TTextControl*>& edits) {
    if (!SpellChecker().Load())
        throw EError(Format(L"There is no dictionary to check with: %s", TLWQSpellChecker::AmericanEnglish()));
    TLWQSpellingForm form(edits);
    if (form.GoOn() && form.ShowModal() == mrCancel) return;
    Prompts().ShowMessage(L"The spelling check is complete.");
}
