#pragma once
#include "engine/editor/EditorTools.h"

// Tools for the text of a module. Each writes only the lines that it changes, and leaves the inside of strings alone.

// What stands in the same line as before and is equal keeps its bookmarks.
void WriteChangedLines(TModuleEditor&, const TLines&);

enum TReservedWordStyle : uint8_t { rwsLower, rwsUpper, rwsFirstCapital };
struct TResWordFmtOptions : TPersistent {
    bool DontAskMeAgain = false;
    TReservedWordStyle ReservedWordStyle = rwsLower;
    std::vector<TPublished> Published() override {
        return Publish<&TResWordFmtOptions::DontAskMeAgain, &TResWordFmtOptions::ReservedWordStyle>(this);
    }
};
TResWordFmtOptions& ResWordFmtOptions();

std::wstring FormatReservedWords(const std::wstring& text, TReservedWordStyle, const TSourceLanguage&);

struct TFormatReservedWordsWizard : TModuleEditorWizard {   // asks for their style
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};

struct TExpandTabsWizard : TModuleEditorWizard {   // in the indentation of each line
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};

struct TOptimalFillTabsWizard : TModuleEditorWizard {   // the other way round
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};

struct TTrimWhiteSpaceWizard : TModuleEditorWizard {
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};

struct TCodeToStringWizard : TModuleEditorWizard {   // the selected lines become string literals
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};
