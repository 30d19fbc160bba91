#include "options/pages/Pages.h"
#include "rtl/text/Format.h"
#include "rtl/text/TextFile.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/languages/Languages.h"
#include "ui/FileDialogs.h"
#include "wizards/strings/ResStrOptions.h"

using namespace option_rows;

static constexpr TChoice Cases[] = {
    {L"icMixedcase", L"MixedCase"}, {L"icUppercase", L"UPPERCASE"}, {L"icLowercase", L"lowercase"}};
static constexpr TChoice Scopes[] = {{L"risModuleInterface", L"Mo&dule Interface"},
                                     {L"risModuleImplementation", L"Module Impleme&ntation"},
                                     {L"risFile", L"&External Module"}};
static constexpr TChoice Conversions[] = {{L"stResourceString", L"resourcestring"},
                                          {L"stConst", L"constant"},
                                          {L"stUnlocalized", L"do not localize"},
                                          {L"stCustomMark", L"custom mark"}};

static constexpr TOptionRow ConversionRows[] = {
    {Group, L"Identifier rules"},
    {Text, L"&String identifier Prefix", L"IdentPrefix", {}, L"What the name of a new resource string begins with."},
    {Text, L"&Const identifier Prefix", L"ConstPrefix", {}, L"What the name of a new constant begins with."},
    {Check, L"&Prefix Module Name", L"PrefixModuleName", {}, L"The name of the module follows in it."},
    {Text,
     L"M&odule concatenation string",
     L"ModuleConcatStr",
     {},
     L"Stands between the module's name and the words of the string."},
    {Text, L"&Word concatenation string", L"WordConcatStr", {}, L"Stands between the words of the string."},
    {Number,
     L"Maximum identifier length",
     L"MaxIdentLength",
     {12, 512},
     L"Longer names are cut off. The prefix does not count."},
    {List, L"&Identifier case", L"IdentCase", Cases, L"How the names are spelled."},
    {Number,
     L"String Wrap &Length (Pascal)",
     L"WrapWidth",
     {24, 1024, 2},
     L"Longer strings go on in the next line of their declaration."},
};
static constexpr TOptionRow ExtractionRows[] = {
    {NextColumn},
    {Group, L"Pascal Extraction Options"},
    {Check,
     L"&Mark declarations with comments",
     L"MarkSection",
     {},
     L"Comments tell where the declarations of strings begin and end."},
    {Radio, L"Default location for declarations", L"DefaultStringScope", Scopes,
     L"Where the declarations of strings go."},
};
static constexpr TOptionRow ScannerRows[] = {
    {Group, L"Module String Scanner and Conversion Wizard (pascal only)"},
    {Number,
     L"&Minimum string length, skip strings shorter than",
     L"MinStringLength",
     {1, 9},
     L"Only letters and digits are counted."},
    {Check,
     L"&Case Sensitive expressions",
     L"CaseSensitive",
     {},
     L"The expressions below tell capital letters from small ones."},
};
static constexpr TOptionRow MarkRows[] = {
    {TextBelow,
     L"When marking strings (lines) as unlocalized, use this &Unlocalized comment tag",
     L"UnlocalizedComment",
     {},
     L"Stands at the end of lines that are not to be translated."},
    {TextBelow,
     L"&When marking strings (lines) for further inspection, use this Custom Mark comment tag",
     L"CustomMarkComment",
     {},
     L"Stands at the end of lines to which you want to come back."},
    {List, L"&Default Conversion type", L"DefaultConversion", Conversions,
     L"What the list of strings suggests for each of them."},
    {Number,
     L"IDE Editor Scroll &Offset",
     L"ScrollOffset",
     {0, 20},
     L"How many lines the editor shows above a string that you select in the list."},
};

namespace {
class TResStrOptionsForm : public TOptionsForm {
public:
    explicit TResStrOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"String conversion", L"ResourceStringWizard"}, ConversionRows),
          Preview(Make<TEdit>(L"Preview")), EditMap(Make<TButton>(L"Edit Character Map...")),
          ReloadMap(Make<TButton>(L"Reload Character Map...")) {
        Preview.ReadOnly = true;
        Preview.Hint = L"The name of 'Hello world'.";
        Preview.Chars = 20;
        EditMap.Hint = L"What names have in place of characters that can't be in them.";
        EditMap.OnClick = [] { ResStrOptions().EditCharMap(); };
        ReloadMap.Hint = L"Reads the map again, after you have saved it.";
        ReloadMap.OnClick = [] { ResStrOptions().LoadCharMap(); };
        Add(Preview);
        Add(Row(EditMap, ReloadMap));

        AddRows(ExtractionRows);
        File = &Make<THistoryCombo>(L"", L"ResStrExternalFile");
        Browse = &Make<TButton>(L"...");
        Browse->Hint = L"Browse...";
        Browse->OnClick = [this] { ChooseFile(); };
        Add(Row(*File, *Browse));
        Publish(Property(
            L"DefaultStringFile", [this] { return *File->Text; },
            [this](const std::wstring& name) { File->Text = name; }));
    }

    void Update() override { Preview.Text = Example(); }

    void LoadOptions() override {
        File->LoadHistory();
        TOptionsForm::LoadOptions();
    }

    void Accept() override {
        CheckPart(L"IdentPrefix", L"", L"%s is not a valid identifier prefix");
        CheckPart(L"ModuleConcatStr", L"a", L"%s is not a valid module concatenation string");
        CheckPart(L"WordConcatStr", L"a", L"\"%s\" is not a valid word concatenation string");
        if (UsesFile()) CheckFile();
    }

    void ApplyChanges() override {
        TOptionsForm::ApplyChanges();
        if (UsesFile()) File->AddTextToHistory();
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&ResStrOptions()}; }

private:
    TRadioGroup& Scope() const { return Of<TRadioGroup>(L"DefaultStringScope"); }
    bool UsesFile() const { return Scope().ItemIndex == int(std::size(Scopes)) - 1; }

    std::wstring Example() {
        TResStrOptions options;
        CopyProperties(*this, options);
        return options.MakeIdentifier(L"'Hello world'", stResourceString, L"ModuleName");
    }

    void CheckPart(const wchar_t* option, const wchar_t* before, const wchar_t* refusal) const {
        auto& edit = Of(option);
        if (!edit.Text->empty() && !Chrome().Validator().IsValidIdentifier(before + *edit.Text))
            edit.Refuse(Format(refusal, *edit.Text));
    }

    // One that doesn't exist yet begins as an empty unit.
    void CheckFile() const {
        const auto name = Trim(*File->Text);
        if (name.empty()) File->Refuse(L"No external file defined");
        if (FileExists(TPath(name))) return;
        const auto question = Format(L"External string File %s not found\r\nCreate now?", name);
        if (Prompts().Ask({question, {TAnswer::Ok, TAnswer::Cancel}}) != TAnswer::Ok) throw EAbort();
        const TLines unit{L"unit " + ExtractFileNameOnly(name) + L";",
                          L"",
                          L"interface",
                          L"",
                          L"uses",
                          L"  SysUtils, Classes;",
                          L"",
                          L"implementation",
                          L"",
                          L"end."};
        auto file = TTextFile::New();
        file.Text = JoinLines(unit);
        file.Save(name);
    }

    void ChooseFile() {
        const auto now = *File->Text;
        const auto chosen = FileDialogs().Open(
            {L"", now, L"pas", {L"Source Files", L"*.pas", L"All Files", L"*.*"}, ExtractFilePath(now)});
        if (!chosen) return;
        File->Text = *chosen;
        Scope().ItemIndex = int(std::size(Scopes)) - 1;
    }

    TEdit& Preview;
    TButton &EditMap, &ReloadMap;
    THistoryCombo* File;
    TButton* Browse;
};

class TLWStringScanOptionsForm : public TOptionsForm {
public:
    explicit TLWStringScanOptionsForm(TPageControl& owner)
        : TOptionsForm(owner, {L"String scanner", L"StringScanFilterOptions", L"ResourceStringWizard"}, ScannerRows),
          Lines(AddExpression(L"Skip &Lines matching this multiline regular expression")),
          Strings(AddExpression(L"Skip &Strings matching this multiline regular expression")),
          Syntax(Make<TLinkLabel>(L"Regular Expression syntax")) {
        Syntax.OnClick = [] {
            if (!Programs().Open(ExtractFilePath(Folders().ThisModule()) + L"lw_regexp_syntax.htm"))
                throw EZERavuvException(L"Cannot open syntax document");
        };
        Add(Syntax);
        AddRows(MarkRows);
    }

    void LoadOptions() override {
        auto& filter = ResStrOptions().ScanFilter;
        TOptionsForm::LoadOptions();
        Lines.Text = filter.UseLineFilter ? *filter.LineFilter : L"";
        Strings.Text = filter.UseStringFilter ? *filter.StringFilter : L"";
    }

    void Accept() override {
        for (auto* expression : {&Lines, &Strings})
            CheckExpression(*expression);
        CheckComment(L"UnlocalizedComment", L"Invalid unlocalized comment tag");
        CheckComment(L"CustomMarkComment", L"Invalid custom mark comment tag");
    }

    void ApplyChanges() override {
        auto& filter = ResStrOptions().ScanFilter;
        filter.Update([&] {
            TOptionsForm::ApplyChanges();
            filter.UseLineFilter = !Lines.Text->empty();
            filter.LineFilter = Lines.Text;
            filter.UseStringFilter = !Strings.Text->empty();
            filter.StringFilter = Strings.Text;
        });
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&ResStrOptions()}; }

private:
    TMemo& AddExpression(const wchar_t* caption) {
        auto& memo = Make<TMemo>(L"");
        memo.Lines = 4;
        memo.Chars = 60;
        memo.Hint = L"Strings that it finds are not listed. Blanks don't count, and \"#\" begins a comment.";
        Add(Make<TLabel>(caption, &memo));
        Add(memo);
        return memo;
    }

    void CheckExpression(TMemo& memo) const {
        if (IsBlank(*memo.Text)) memo.Text = L"";
        if (memo.Text->empty()) return;
        try {
            TRegularExpression(memo.Text, IsChecked(L"CaseSensitive")).FoundIn(L"abc");
        } catch (const EZERavuvException& error) {
            memo.Refuse(error.Message());
        }
    }

    void CheckComment(const wchar_t* option, const wchar_t* refusal) const {
        if (!Trim(*Of(option).Text).starts_with(L"//")) Of(option).Refuse(refusal);
    }

    TMemo &Lines, &Strings;
    TLinkLabel& Syntax;
};
}

void AddStringPages(TOptionPages& pages) {
    pages.Add<TResStrOptionsForm>();
    pages.Add<TLWStringScanOptionsForm>();
}
