#pragma once
#include "indexer/index/ScanOptions.h"
#include "ui/Forms.h"
#include "ui/toolbars/Panels.h"

// Asks what is to be indexed, and how.
class TSourceIndexerOptionsForm : public TDialog {
public:
    explicit TSourceIndexerOptionsForm(TSourceIndexerScanOptions&);

    THistoryCombo SearchPath{*this, L"&Root paths", L"IndexerPath"};
    TButton EditSearchPath{*this, L"..."};
    THintImage SearchPathHint;
    TCheckBox IncludeSubDirs{*this, L"&Include subdirectories"};
    THistoryCombo ExcludedPath{*this, L"&Exclude paths", L"IndexerExcluded"};
    TButton EditExcludedPath{*this, L"..."};
    THintImage ExcludedPathHint;
    THistoryCombo FileType{*this, L"&File types", L"IndexerFileType"};
    TButton EditFileType{*this, L"..."};
    THintImage FileTypeHint;
    TComboBox LanguageMode{*this,
                           L"&Scan mode",
                           {L"Plain text (include comments and strings)",
                            L"Pascal Identifiers (skip comments and strings)",
                            L"C# Identifiers (skip comments and strings)"}};
    THintImage LanguageModeHint;
    TCheckBox CaseSensitive{*this, L"&Case sensitive"};
    TCheckBox AutoScan{*this, L"Rebuild index &at startup using current options"};
    THintImage AutoScanHint;
    TSpinEdit ScanDelay{*this, L"Auto rebuild &delay (seconds)", 0, 999};

    void Update() override { ScanDelay.Enabled = AutoScan.Checked; }
    void Accept() override;

private:
    TSourceIndexerScanOptions& Options;
};
