#pragma once
#include "dialogs/documentation/DocText.h"
#include "engine/EngineServices.h"
#include "session/DocumentationOptions.h"

// One of the two comments that document an entity: the documentation, or the short one-liner beside it.
class TLWQDocItem : public TDocItem {
public:
    explicit TLWQDocItem(bool oneLiner) : IsOneLiner(oneLiner) {}
    const bool IsOneLiner;

    std::wstring GetText() const;
    void SetText(std::wstring_view text);           // the user's
    void CheckText(std::wstring_view text) const;   // refuses what would not stay in its comment
    bool IsModified() const;
    bool IsNew() const { return EndLine == FirstLine; }

    // Among the lines above the entity. A new one is written with the signature of the user's profile.
    void Load(TSourceLanguageKind, std::wstring signature, int firstLine, int endLine, const TLines& text);
    void LoadNew(TSourceLanguageKind);
    int FirstLine = 0, EndLine = 0;
    TLines WriteComment(int indent) const;

private:
    TLines CommentLines(const TLines& text) const;

    TSourceLanguageKind Language = lanUndefined;
    std::wstring Signature;   // what the comment begins with: "///"
    std::vector<TDocLine> Loaded;
};

// Finds these comments above an entity by their signatures, and writes them back. Only a comment that stands alone on its
// lines can be edited, and no other line changes.
class TLWQDocParser : public TDocParser {
public:
    void Read(TCodeItem&, const TLines& prolog, int indentWidth) override;
    void Write(TCodeItem&, TLines& prolog, int indent, int indentWidth) override;
    bool IsModified() const override { return Documentation.IsModified() || OneLiner.IsModified(); }

    TLWQDocItem Documentation{false}, OneLiner{true};

private:
    void PlaceNewComments(TOneLinerMode, int top);

    TLines Prolog;   // as it was read
};

struct TDocParsers : TExplorerServices {
    std::unique_ptr<TDocParser> CreateDocParser() override { return std::make_unique<TLWQDocParser>(); }
};
