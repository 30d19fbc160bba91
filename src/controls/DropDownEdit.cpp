#include "controls/DropDownEdit.h"
#include "ui/toolbars/ThemePaint.h"

class TDropDownEdit::TFieldButton : public TPaintedControl {
public:
    TFieldButton(TDropDownEdit& edit, TPicture picture, std::wstring hint) : TPaintedControl(edit), Picture(picture) {
        Hint = std::move(hint);
    }
    void Paint(TCanvas& canvas) const override {
        TRect all{0, 0, Area.Width, Area.Height};
        canvas.Fill(all, Color(IsEnabled() ? TShade::Window : TShade::Face));
        if (Hot) PaintToolButton(canvas, all, blHot);
        canvas.PictureIn(all, Picture, IsEnabled());
    }
    void Press(TPoint, TKey) override { Click(); }
    void Move(TPoint, bool) override { SetHot(true); }
    void Leave() override { SetHot(false); }
    TNeed Need() const override { return {Desktop->PictureSize() + 1, 0, false, true}; }

private:
    void SetHot(bool hot) {
        if (hot == Hot) return;
        Hot = hot;
        Changed(TAspect::Items);
    }
    const TPicture Picture;
    bool Hot = false;
};

// Shows the names that begin with the typed text.
class TDropDownEdit::TNameList : public TForm {
public:
    explicit TNameList(TDropDownEdit& edit) : TForm(L""), Edit(edit) { Layout = Column(Rows); }

    void Fill(const TLines& names, const TLines* labels, bool caseSensitive) {
        Cased = caseSensitive;
        Matches.clear();
        Known.clear();
        for (size_t i = 0; i < names.size(); i++)
            Known.push_back({names[i], labels ? labels->at(i) : std::wstring()});
        if (Edit.ByName) Sort();
        Rows.ItemIndex = -1;
    }

    void Show(std::wstring_view begin, const std::wstring& text) {
        if (begin == Begin && text == Text && Rows.ItemIndex >= 0) return;
        Begin = begin;
        Text = text;
        Matches.clear();
        for (auto& each : Known)
            if (Compare(std::wstring_view(each.Name).substr(0, begin.size()), begin) == 0) Matches.push_back(&each);
        Rows.Changed(TAspect::Items);
        Rows.ItemIndex = Matches.empty() ? -1 : NearestTo(text);
        Rows.Reveal(std::max(0, *Rows.ItemIndex));
        IsChosen = false;
        int lines = std::clamp(Rows.RowCount(), 1, Edit.DropDownCount);
        Bounds = {0, 0, Edit.Bounds->Width, lines * Rows.RowHeight()};
    }

    struct TRows : TRowList {
        explicit TRows(TNameList& list) : TRowList(list), List(list) {
            EmptyText = L"no matches";
            Lines = 1;
            Chars = 1;
        }
        int RowCount() const override { return int(List.Matches.size()); }
        const std::wstring& LabelOf(int row) const override { return List.Matches[size_t(row)]->Shown(); }
        TEntry EntryOf(int) const override { return {}; }
        bool HasBorder() const override { return false; }   // the form has one
        bool HasKeys() const override { return List.IsChosen; }
        void Release(TPoint p) override {
            if (int row = RowAt(p); row >= 0) List.Edit.AcceptText(std::wstring(LabelOf(row)));
        }
        TNameList& List;
    };
    TRows Rows{*this};
    void Choose() {
        IsChosen = Rows.ItemIndex >= 0;
        Rows.Changed(TAspect::Color);
    }
    bool IsChosen = false;   // by the user, with a key: Enter and Space take that row

private:
    struct TName {
        std::wstring Name, Label;   // no label: the name itself is shown
        const std::wstring& Shown() const { return Label.empty() ? Name : Label; }
    };
    int Compare(std::wstring_view a, std::wstring_view b) const { return Cased ? a.compare(b) : CompareText(a, b); }

    void Sort() {
        std::stable_sort(Known.begin(), Known.end(), [this](auto& a, auto& b) { return Compare(a.Name, b.Name) < 0; });
        auto same = [this](auto& a, auto& b) { return Compare(a.Name, b.Name) == 0 && a.Label == b.Label; };
        Known.erase(std::unique(Known.begin(), Known.end(), same), Known.end());
    }

    // The name itself, else the one before its place in the order, else the first one.
    int NearestTo(std::wstring_view text) const {
        auto isText = [&](auto* each) { return Compare(each->Name, text) == 0; };
        auto upToText = [&](auto* each) { return Compare(each->Name, text) <= 0; };
        if (const auto found = std::ranges::find_if(Matches, isText); found != Matches.end())
            return int(found - Matches.begin());
        if (!Edit.ByName) return 0;
        return std::max(0, int(std::ranges::partition_point(Matches, upToText) - Matches.begin()) - 1);
    }

    TDropDownEdit& Edit;
    bool Cased = false;
    std::vector<TName> Known;
    std::vector<const TName*> Matches;
    std::wstring Begin, Text;   // that are shown now
};

TDropDownEdit::TDropDownEdit(TControl& owner, std::wstring label, std::wstring wizardHint)
    : TEdit(owner, std::move(label)), Arrow(std::make_unique<TFieldButton>(*this, TPicture::Drop, L"")),
      Wizard(std::make_unique<TFieldButton>(*this, TPicture::Creational, std::move(wizardHint))) {
    Arrow->OnClick = [this] {
        bool wasOpen = DroppedDown();
        SetFocus();
        if (wasOpen)
            CloseDropDown();
        else
            DropDown();
    };
    Wizard->OnClick = [this] { RunWizard(); };
    Layout = Row(*Arrow, *Wizard);
}
TDropDownEdit::~TDropDownEdit() = default;

void TDropDownEdit::SetWizardButton(bool visible) { Wizard->Visible = visible; }

void TDropDownEdit::RunWizard() {
    CloseDropDown();
    SetFocus();
    Type(Suggestion());
    SelectAll();
    Happened(OnWizard);
}

bool TDropDownEdit::DroppedDown() const { return List && List->IsOpen(); }

void TDropDownEdit::CloseDropDown() {
    if (List) List->Hide();
}

void TDropDownEdit::DropDown() {
    if (DroppedDown() || !Types() || !Usable()) return;
    if (!List) List = std::make_unique<TNameList>(*this);
    const TLines& names = Names();
    List->Fill(names, Labels(), CaseSensitive);
    List->ShowBelow(*this);
    UpdateDropDown();
}

// What a completion has added is selected, and is not what the user looks for.
void TDropDownEdit::UpdateDropDown() {
    if (!DroppedDown()) return;
    auto [start, end] = *Selection;
    bool isCompleted = end == int(Text->size());
    List->Show(std::wstring_view(*Text).substr(0, isCompleted ? size_t(start) : Text->npos), Text);
}

void TDropDownEdit::AcceptText(const std::wstring& name) {
    CloseDropDown();
    Type(name);
    Selection = {int(name.size()), int(name.size())};
    Happened(OnAccept);
}

// The row that the user has moved to, or else the name that the text completes to.
void TDropDownEdit::TakeText() {
    if (List->IsChosen) return AcceptText(std::wstring(List->Rows.LabelOf(List->Rows.ItemIndex)));
    CloseDropDown();
    if (!Completes) return;
    auto& names = Names();
    auto begins = [this](auto& name) { return StartsWith(*Text, name, CaseSensitive); };
    auto found = std::find_if(names.begin(), names.end(), begins);
    if (found != names.end() && !Text->empty()) Type(std::wstring(*found));
    Selection = {int(Text->size()), int(Text->size())};
}

bool TDropDownEdit::Char(wchar_t typed) {
    PrepareCompletion();
    if (AutoDropDown && typed >= L' ') DropDown();
    return TEdit::Char(typed);
}

bool TDropDownEdit::Key(TKey key) {
    static const TKey opening[] = {kDown, kAlt | kDown, kCtrl | kDown, kCtrl | kEnd, kF4};
    static const TKey moving[] = {kDown, kUp, kPageDown, kPageUp, kCtrl | kDown, kCtrl | kEnd};
    auto isOneOf = [key](auto& keys) { return std::count(std::begin(keys), std::end(keys), key) > 0; };
    PrepareCompletion();
    if (!DroppedDown()) {
        if (!isOneOf(opening)) return TEdit::Key(key);
        DropDown();
        if (!DroppedDown()) return true;
        List->Choose();
        if (key != (kCtrl | kDown)) return true;   // that one goes on to the last row
    }
    const bool takes = key == kEnter || (key == kSpace && List->IsChosen);
    if (takes) TakeText();
    if (key == kEscape) CloseDropDown();
    if (takes || key == kEscape) return true;
    if (!isOneOf(moving)) return TEdit::Key(key);
    List->Rows.Key(key & kCtrl ? kEnd : key);
    List->Choose();
    return true;
}

void TDropDownEdit::Update() {
    TEdit::Update();
    if (!IsFocused()) CloseDropDown();
}

void TDropDownEdit::Changed(TAspect aspect) {
    TEdit::Changed(aspect);
    if (aspect == TAspect::Selection) UpdateDropDown();
}
