#include "options/pages/Pages.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/parsers/ExplorerOptions.h"

using namespace option_rows;

static constexpr TChoice Associations[] = {
    {L"camEnabled", L"&Associate all preceding comments with entities"},
    {L"camDisabled", L"Do &not associate comments with entities"},
    {L"camSignOnly", L"Associate preceding comments with defined signature &only"},
    {L"camSignUnassociate", L"Associate preceding comments e&xcept with defined signature"}};
static constexpr TChoice Signatures[] = {{L"--", L"--"}, {L"==", L"=="}, {L"/", L"/"}};
static constexpr TChoice PascalFiles[] = {{L"", L"pas;dpr;dpk;inc"}};
static constexpr TChoice CSharpFiles[] = {{L"", L"cs"}};
static constexpr TChoice CSharpVersions[] = {{L"clmCSharp1", L"C# version 1"},
                                             {L"clmCSharp2", L"C# version 2"},
                                             {L"clmCSharp3", L"C# version 3"},
                                             {L"clmCSharp4", L"C# version 4"},
                                             {L"clmCSharp5", L"C# version 5"}};

static constexpr TOptionRow CommonRows[] = {
    {Group, L"Associate Comments"},
    {Radio, L"", L"CommentAssociationMode", Associations,
     L"Comments that belong to a member are moved, copied and deleted with it."},
    {Suggest, L"&Signature", L"CommentSignature", Signatures, L"What stands right behind the start of such a comment."},
    {Note, L"Defines comments:", L"Signed"},
    {Check,
     L"Empty &Lines unassociate comments",
     L"EmptyLineUnassociatesComment",
     {},
     L"A comment does not belong to a member when there is an empty line between them."},
    {Check,
     L"&Emit detailed Hints for irregular comments and attributes",
     L"DetailedMetaDataHints",
     {},
     L"The explorer lists comments that could belong to one member or another."},
    {Group, L"Parsing"},
    {Check,
     L"&Compress Parameter lists (remove duplicate spaces)",
     L"CompressParams",
     {},
     L"Parameters that stand on several lines are shown on one."},
};
static constexpr const wchar_t ExtensionsHint[] =
    L"Files with these extensions are read. They are separated by semicolons.";
static constexpr TOptionRow PascalRows[] = {
    {Suggest, L"Object Pascal Source Module t&ypes", L"FileExtensions", PascalFiles, ExtensionsHint},
};
static constexpr TOptionRow CSharpRows[] = {
    {Suggest, L"C# Source Module t&ypes", L"FileExtensions", CSharpFiles, ExtensionsHint},
    {List, L"C# Language &Mode", L"LanguageMode", CSharpVersions,
     L"The words and declarations of later versions are not understood."},
    {Check,
     L"Fix Ancestor, Interface Support based on name prefixes",
     L"FixAncestors",
     {},
     L"An unknown type behind the colon is an interface when it is named like one."},
};

namespace {
class TLWQLanguageOptionsForm : public TOptionsForm {
public:
    TLWQLanguageOptionsForm(TPageControl& owner, TAbout about, TSourceLanguageKind language,
                            std::span<const TOptionRow> rows)
        : TOptionsForm(owner, about, CommonRows), Language(language) {
        AddRows(rows);
    }

    void Update() override {
        Enable(L"CommentSignature", NeedsSignature());
        const bool isPascal = Language == lanPascal;
        Of(L"Signed").Text = Literal(Format(
            isPascal ? L"Defines comments:  {%s   (*%0:s   //%0:s" : L"Defines comments:  //%s   /*%0:s", Signature()));
    }

    void Accept() override {
        if (NeedsSignature() && Signature().empty())
            Of(L"CommentSignature").Refuse(L"Comment Signature cannot be empty string or white space only");
    }

    // What was read by other rules is read again.
    void ApplyChanges() override {
        Of(L"CommentSignature").Text = Signature();
        const auto before = Values();
        TOptionsForm::ApplyChanges();
        if (Values() != before) ModuleCache().MarkAllModified();
    }

protected:
    std::vector<TPersistent*> Objects() override { return {&ExplorerOptions(Language)}; }

private:
    std::wstring Signature() const { return Trim(*Of(L"CommentSignature").Text); }
    bool NeedsSignature() const { return Of<TRadioGroup>(L"CommentAssociationMode").ItemIndex >= camSignOnly; }
    TLines Values() const {
        TLines values;
        for (auto& property : ExplorerOptions(Language).Published())
            values.push_back(property.Get());
        return values;
    }
    const TSourceLanguageKind Language;
};

class TLWQPascalOptionsForm : public TLWQLanguageOptionsForm {
public:
    explicit TLWQPascalOptionsForm(TPageControl& owner)
        : TLWQLanguageOptionsForm(owner, {L"Parsing", L"PascalLanguage", L"Pascal"}, lanPascal, PascalRows) {}
};

class TLWQCSharpOptionsForm : public TLWQLanguageOptionsForm {
public:
    explicit TLWQCSharpOptionsForm(TPageControl& owner)
        : TLWQLanguageOptionsForm(owner, {L"Parsing", L"C#Language", L"C#"}, lanCSharp, CSharpRows) {}
};
}

void AddParsingPages(TOptionPages& pages) {
    pages.Add<TLWQPascalOptionsForm>();
    pages.Add<TLWQCSharpOptionsForm>();
}
