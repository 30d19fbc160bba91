#pragma once
#include "engine/editor/EditorTools.h"
#include "ui/Forms.h"

// Lines up what the user chooses, such as all ":=" of the selected lines, by blanks before it.
class TCodeAlignmentWizard : public TModuleEditorWizard {
public:
    using TModuleEditorWizard::TModuleEditorWizard;
    void Execute() override;
};

inline constexpr std::wstring_view AlignmentTokens[] = {L":",  L":=", L"=", L"//",   L"{",
                                                        L"(*", L"+",  L"-", L"read", L"write"};
// Each token to the rightmost place that it has in one of the lines. Those that continue a string stay as they are.
void AlignTokens(TLines&, const std::vector<bool>& inString, TSourceLanguageKind,
                 std::vector<std::wstring_view> tokens);

class TCodeAlignmentForm : public TDialog {
public:
    explicit TCodeAlignmentForm(const std::vector<std::wstring_view>& tokens);
    std::vector<std::wstring_view> Tokens() const;

    std::vector<std::unique_ptr<TCheckBox>> Boxes;   // one for each token
    void Accept() override;
};
