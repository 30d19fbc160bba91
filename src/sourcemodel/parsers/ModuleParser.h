#pragma once
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "sourcemodel/tokens/TokenizerHelper.h"

struct EBadFormat : ETokenError {   // the declaration can't be read on, and a message says so
    EBadFormat() : ETokenError(L"Bad format") {}
};
struct EParseAborted {};

constexpr int MaxNesting = 1000;       // of items and regions: the stack is finite
constexpr size_t MaxMessages = 5000;   // nobody reads more, and some texts are no sources
constexpr int MaxUnclosed = 8;         // comments and strings: each is looked for to the end of the text

// What the parsers of both languages do with every token: comments and attributes are kept for the declaration that
// follows them, regions are opened and closed. One parser reads one text.
template <class THelper> class TModuleParser : protected THelper {
public:
    TModuleParser(TModuleExplorer& explorer, const std::wstring& text);

protected:
    TTokenKind NextToken() override;   // also handles the kinds that it skips: comments, in C# directives too

    // Of the declaration that begins with the current token: the first line of its comments and attributes, from 0;
    // -1 without any.
    int PrologLine() const;
    void ClearProlog() {
        CommentLine = AttributeLine = -1;
        Condition = {};
    }
    bool InBrackets() const { return AttributeDepth; }
    // Comments in here may be about the whole C# file.
    bool IsInFileHead() const {
        return THelper::Language == lanCSharp && Module.Children.empty() && !Explorer.ReadsPart;
    }

    // Lines and columns count from 1. The text of a message also says where, except of a plain one.
    void AddMessage(TMessageKind kind, const std::wstring& text, int line, int column);
    void AddMessage(TMessageKind kind, const std::wstring& text, const TCursor& at) {
        AddMessage(kind, text, at.Line, at.Column());
    }
    void AddPlainMessage(TMessageKind kind, std::wstring text, int line, int column);

    TClassItem* CurrentClass() const;       // the current item, when it is a type with members
    void NoteIrregularMetaData(int line);   // a comment or attribute in it that no member can take along
    void AddMetaDataHints();                // at the end, unless the user wants one for each

    bool RegionDirective(std::wstring_view text);   // "region X" or "endregion"; false: it is another directive
    void CloseRegions();                            // at the end of the text

    // Answers to what the helper reads
    [[noreturn]] void SyntaxError(std::wstring_view message = {}) override;
    void Warning(std::wstring_view text) override { AddMessage(msgWarning, std::wstring(text), this->Before); }
    std::wstring CompressText(std::wstring_view code) override;

    // For the loop over declarations. Each must take a token in the end, or the host would hang on a mistake in here.
    bool IsStuck() {
        RoundsHere = this->Start.At == LastRound ? RoundsHere + 1 : 0;
        LastRound = this->Start.At;
        return RoundsHere > MaxNesting;
    }

    static int IndentOf(const TCursor&);                // as an editor shows it
    static bool IsLayoutAttribute(std::wstring_view);   // others know the members of the type below it by their order

    virtual void Directive() {}   // the current token is one
    virtual std::wstring RegionName(std::wstring_view text) { return Trim(text); }
    virtual bool IsHeadline(std::wstring_view) { return false; }   // of a comment: it documents no single entity

    TModuleExplorer& Explorer;
    const TExplorerSettings& Settings = Explorer.Settings;
    TModuleItem& Module = *Explorer.ModuleItem;
    TCodeItem* CurrentItem = &Module;   // new declarations belong to it
    TProcItem* CurrentBody = nullptr;   // the routine whose statements are being read
    TSourceRegion* CurrentRegion = &Module.RootRegion;

private:
    void Comment();
    void DirectiveInProlog();
    void FollowCondition(int step);
    void Symbol();
    void Invalid();
    void TellMetrics();

    TExplorerMetricsHandler& Metrics = *Explorer.MetricsHandler;
    TCommentAssociationMode CommentMode = Settings.CommentSignature.empty() &&
                                                  Settings.CommentAssociationMode != camDisabled
                                              ? camEnabled
                                              : Settings.CommentAssociationMode;
    int CommentLine = -1, AttributeLine = -1;   // from 0; -1: none
    struct TCondition {
        int Depth = 0, Line = -1, CommentLine = -1;   // that of the comment above it
    } Condition;                                      // the outermost one since the last declaration
    int HeadlineEnd = -1;                             // the last line of the last headline
    int AttributeDepth = 0;                           // of brackets
    int RegionDepth = 0;
    const wchar_t* LastRegionDirective = nullptr;
    int UnclosedCount = 0;
    int RoundsHere = 0;
    const wchar_t* LastRound = nullptr;
    unsigned TokenCount = 0;
};
