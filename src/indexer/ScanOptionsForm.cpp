#include "indexer/ScanOptionsForm.h"
#include "indexer/DelimitedListForm.h"
#include "shared/settings/InputHistories.h"

static TEvent<> EditsList(THistoryCombo& field, const wchar_t* caption, const wchar_t* listCaption, bool ofFolders) {
    return [=, &field] {
        std::wstring text = field.Text;
        if (EditDelimitedList(caption, listCaption, text, ofFolders)) field.Type(text);
    };
}

TSourceIndexerOptionsForm::TSourceIndexerOptionsForm(TSourceIndexerScanOptions& options)
    : TDialog(L"Source Indexer Scan Options"),
      SearchPathHint(*this, L"@Root paths|A semi-colon separated list of directories to scan."),
      ExcludedPathHint(*this, L"@Exclude paths|A semi-colon separated list of directories to skip, by their path or "
                              L"a part of it. Nested sub-directories are skipped, too."),
      FileTypeHint(*this,
                   L"@File types|A semi-colon separated list of extensions, such as *.pas;*.cs. The wildcard *.* "
                   L"is not supported."),
      LanguageModeHint(*this, L"@Scan mode|Plain text also scans strings and comments. Pascal or C# mode skips them."),
      AutoScanHint(*this, L"@Automatic rebuild|Builds the index the given number of seconds after the indexer is "
                          L"initialised."),
      Options(options) {
    Name = L"SourceIndexerOptionsForm";
    Layout = Column(Row(SearchPath, EditSearchPath, SearchPathHint), IncludeSubDirs,
                    Row(ExcludedPath, EditExcludedPath, ExcludedPathHint), Row(FileType, EditFileType, FileTypeHint),
                    Row(LanguageMode, LanguageModeHint), CaseSensitive, Row(AutoScan, AutoScanHint, Space), ScanDelay);
    if (auto& types = HistoryManager().GetHistory(FileType.HistoryKey); types.empty())
        types = {L"*.pas;*.inc;*.int", L"*.cs"};
    LoadHistories(*this);
    EditSearchPath.OnClick = EditsList(SearchPath, L"Indexer Root search directories", L"&Directories", true);
    EditExcludedPath.OnClick = EditsList(ExcludedPath, L"Indexer Excluded directories", L"&Directories", true);
    EditFileType.OnClick = EditsList(FileType, L"Indexed File types", L"&Extensions", false);

    SearchPath.Text = options.SearchPath;
    IncludeSubDirs.Checked = options.IncludeSubDirs;
    ExcludedPath.Text = options.ExcludedPath;
    FileType.Text = options.FileType;
    LanguageMode.ItemIndex = options.LanguageMode;
    CaseSensitive.Checked = options.CaseSensitive;
    AutoScan.Checked = options.AutoScan;
    ScanDelay.SetValue(options.ScanDelay);
}

void TSourceIndexerOptionsForm::Accept() {
    Options.SearchPath = SearchPath.Text;
    Options.IncludeSubDirs = IncludeSubDirs.Checked;
    Options.ExcludedPath = ExcludedPath.Text;
    Options.FileType = FileType.Text;
    Options.LanguageMode = TSourceLanguageKind(*LanguageMode.ItemIndex);
    Options.CaseSensitive = CaseSensitive.Checked;
    Options.AutoScan = AutoScan.Checked;
    Options.ScanDelay = ScanDelay.Value();
    AddToHistories(*this);
}
