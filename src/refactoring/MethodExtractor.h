#pragma once
#include "engine/editor/EditorTools.h"

// The selected statements or expression of a routine, which a call will stand for. Both languages extract with it.
class TMethodExtractorBase : public TModuleEditorTool {
public:
    explicit TMethodExtractorBase(TModuleEditor& editor);

protected:
    virtual void ReadSelection();         // refuses when nothing is selected
    virtual bool EndsStatement() const;   // the selection does
    void EndSelectionAt(TTextPos);        // the rest of it was selected by the way
    [[noreturn]] static void RefuseJump(const std::wstring& word);
    // The parameters as they were proposed and as the user wants them, and which he is known to have renamed. The call goes
    // on with the former names.
    void ReadNewNames(const std::wstring& proposed, const std::wstring& chosen, const TDictionary& renamed = {});
    std::wstring GetCallText(const TProcItem&) const;
    std::wstring GetPropertyAccessText(const TPropertyItem&) const;
    // In the way of the extract mode. Gives the line behind all that stands in its place.
    void ReplaceSelection(const std::wstring& call);

    TExtractMethodMode Mode;
    TTextRange Selection;        // without blanks at its ends
    std::wstring SelectedText;   // with its first line indented as it stands there
    TDictionary NewNames;        // which the new code has to use for its parameters

private:
    void CheckSelection() const;                                // that it cuts no comment and no conditional directive
    std::wstring EnsureStatementEnd(std::wstring text) const;   // only when the selection has one
    std::wstring ArgumentsFor(const std::wstring& parameters) const;
    TLines CommentedSelection(const std::wstring& call) const;
    TLines SelectionInLineComments(const std::wstring& title, const std::wstring& call) const;
};
