#include "options/pages/FontRows.h"
#include "options/pages/Pages.h"
#include "rtl/text/Format.h"
#include "session/DocumentationOptions.h"
#include "shared/settings/FormStates.h"

using namespace option_rows;

static constexpr TChoice OneLinerPanes[] = {
    {L"dolAuto", L"Auto visibility"}, {L"dolDisabled", L"Force Invisible"}, {L"dolEnabled", L"Force Visible"}};
static constexpr TChoice OneLinerModes[] = {{L"olmDisabled", L"Disabled"},
                                            {L"olmBeforeDoc", L"One Liner before Documentation"},
                                            {L"olmAfterDoc", L"One Liner after Documentation"}};
static constexpr TChoice CharSets[] = {
    {L"1", L"DEFAULT_CHARSET"},   {L"0", L"ANSI_CHARSET"},       {L"2", L"SYMBOL_CHARSET"},
    {L"77", L"MAC_CHARSET"},      {L"128", L"SHIFTJIS_CHARSET"}, {L"129", L"HANGEUL_CHARSET"},
    {L"130", L"JOHAB_CHARSET"},   {L"134", L"GB2312_CHARSET"},   {L"136", L"CHINESEBIG5_CHARSET"},
    {L"161", L"GREEK_CHARSET"},   {L"162", L"TURKISH_CHARSET"},  {L"163", L"VIETNAMESE_CHARSET"},
    {L"177", L"HEBREW_CHARSET"},  {L"178", L"ARABIC_CHARSET"},   {L"186", L"BALTIC_CHARSET"},
    {L"204", L"RUSSIAN_CHARSET"}, {L"222", L"THAI_CHARSET"},     {L"238", L"EASTEUROPE_CHARSET"},
    {L"255", L"OEM_CHARSET"}};

static constexpr TOptionRow Rows[] = {
    {Group, L"Documentation Pane"},
    {Check,
     L"&Show Documentation Pane",
     L"ShowDocPane",
     {},
     L"The explorer shows the comment above the selected entity, where you can edit it."},
    {List, L"Doc &Pane One Liner", L"DocPaneOneLinerMode", OneLinerPanes,
     L"When the field for the summary is seen above the documentation."},
    {Group, L"Documentation Editors"},
    {Check, L"Wo&rd Wrap Documentation Editors", L"WordWrap", {}, L"Long lines are broken where the editor ends."},
    {Check, L"&Load documentation fully unwrapped", L"Unwrap", {}, L"Each paragraph is one line while you edit it."},
    {Check,
     L"&Generate word wrapped",
     L"ApplyWrapped",
     {},
     L"Long lines are broken when they are written into the source."},
    {Number,
     L"Net &Wrap Width",
     L"WrapWidth",
     {20, 1024, 4},
     L"How many characters fit on a line of the comment, without its signs."},

    {NextColumn},
};
static constexpr TOptionRow FontRows[] = {
    {Group, L"Font"},
    {Uncheck,
     L"Use Custom &Font",
     L"DefaultFont",
     {},
     L"Documentation is edited in this font, not in that of dialogs."},
    {List, L"&Name", L"FontName", {}, L"The font of documentation."},
    {Suggest, L"Si&ze", L"FontSize", FontSizes, L"The size of that font in points."},
    {List, L"C&har set", L"FontCharSet", CharSets, L"The characters for which the font is made."},
};

static constexpr TOptionRow ProfileRows[] = {
    {Suggest, L"&Documentation signature", L"DocSignature", {}, L"Comments that begin like this are documentation."},
    {Check,
     L"Generate compact comment",
     L"CompactDocumentation",
     {},
     L"The signs of the comment stand on the lines of its text, not on lines of their own."},
    {List, L"One Liner mode", L"OneLinerMode", OneLinerModes,
     L"Whether a summary in a line of its own stands with the documentation, and where."},
    {Suggest, L"&One Liner signature", L"OneLinerSignature", {}, L"Comments that begin like this are such a summary."},
    {Check,
     L"Generate compact comment",
     L"CompactOneLiner",
     {},
     L"The signs of the comment stand on the line of its text, not on lines of their own."},
    {Check,
     L"Pick up any style comments as documentation",
     L"PickupAnyComment",
     {},
     L"A comment above an entity is its documentation, however it begins."},
};

namespace {
// How the documentation comments of one language look.
class TLWQDocProfileFrame : public TOptionsForm {
public:
    TLWQDocProfileFrame(TPageControl& owner, const wchar_t* caption, TSourceLanguageKind language)
        : TOptionsForm(owner, {caption, caption}, ProfileRows), Language(language) {
        const bool isPascal = language == lanPascal;
        Signature().Items = isPascal ? TLines{L"///", L"{{", L"{:"} : TLines{L"///", L"/*:", L"/**"};
        OneLiner().Items = isPascal ? TLines{L"//1", L"{1"} : TLines{L"//1"};
    }

    void Update() override {
        Enable(L"CompactDocumentation", !IsLineComment(Signature()));
        OneLiner().Enabled = HasOneLiners();
        Enable(L"CompactOneLiner", HasOneLiners() && !IsLineComment(OneLiner()));
    }

    void Accept() override {
        for (auto* edit : {&Signature(), &OneLiner()})
            edit->Text = Trim(*edit->Text);
        CheckOpener(Signature());
        if (!HasOneLiners()) return;
        CheckOpener(OneLiner());
        if (Signature().Text->starts_with(*OneLiner().Text))
            OneLiner().Refuse(L"One Liner signature cannot be (partly) identical to documentation signature");
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&DocumentationOptions().GetProfile(Language)}; }

private:
    static bool IsLineComment(const TControl& edit) { return edit.Text->starts_with(L"//"); }
    TEditCombo& Signature() const { return Of<TEditCombo>(L"DocSignature"); }
    TEditCombo& OneLiner() const { return Of<TEditCombo>(L"OneLinerSignature"); }
    bool HasOneLiners() const { return Chosen(L"OneLinerMode") != olmDisabled; }

    void CheckOpener(TControl& edit) const {
        const auto openers = Language == lanPascal ? TLines{L"//", L"{", L"(*"} : TLines{L"//", L"/*"};
        const bool valid = std::ranges::any_of(openers, [&](auto& opener) { return edit.Text->starts_with(opener); });
        if (!valid) edit.Refuse(Format(L"Invalid (documentation) comment signature \"%s\"", *edit.Text));
    }
    const TSourceLanguageKind Language;
};

class TLWQDocOptionsForm : public TOptionsForm {
public:
    explicit TLWQDocOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"Documentation", L"Documentation", L"General"}, Rows) {
        Add(Profiles);
        AddRows(FontRows);
        OfferFonts(*this);
        Profiles.PageIndex = std::clamp(IntegerDef(KeptState().Value(ActiveTab), 0), 0, 1);
    }

    void Update() override {
        EnableFonts(*this);
        Enable(L"FontCharSet", IsChecked(L"DefaultFont"));
    }

    void LoadOptions() override {
        TOptionsForm::LoadOptions();
        MendFontSize(*this);
        for (auto* profile : Both)
            profile->LoadOptions();
    }
    void Accept() override {
        CheckFontSize(*this);
        for (int i = 0; i < 2; i++) {
            try {
                Both[i]->Accept();
            } catch (...) {
                Profiles.PageIndex = i;
                throw;
            }
        }
    }
    void ApplyChanges() override {
        TOptionsForm::ApplyChanges();
        for (auto* profile : Both)
            profile->ApplyChanges();
        KeptState().SetValue(ActiveTab, std::to_wstring(Profiles.PageIndex));
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&DocumentationOptions()}; }

private:
    static constexpr wchar_t ActiveTab[] = L"CustomFormState";
    static TDictionary& KeptState() { return FormStateStore().CustomState(L"TLWQDocOptionsForm"); }

    TPageControl Profiles{*this};
    TLWQDocProfileFrame Pascal{Profiles, L"Pascal profile", lanPascal}, CSharp{Profiles, L"C# profile", lanCSharp};
    TLWQDocProfileFrame* const Both[2] = {&Pascal, &CSharp};
};
}

void AddDocumentationPage(TOptionPages& pages) { pages.Add<TLWQDocOptionsForm>(); }
