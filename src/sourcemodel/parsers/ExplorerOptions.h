#pragma once
#include "rtl/settings/Properties.h"
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"
#include "sourcemodel/tokens/LanguageMode.h"

// Which comments before a declaration belong to it: all, none, those that begin with the signature, or all the others.
enum TCommentAssociationMode : uint8_t { camEnabled, camDisabled, camSignOnly, camSignUnassociate };

struct TExplorerSettings {
    TCommentAssociationMode CommentAssociationMode = camEnabled;
    std::wstring CommentSignature;
    bool CompressParams = true;
    bool DetailedMetaDataHints = true;
    bool EmptyLineUnassociatesComment = false;
    TLines FileExtensions;      // without dots
    bool FixAncestors = true;   // C#: an unknown ancestor that is named like an interface is one
};

// The parser options of a language. The parser's thread reads them too, so they are only handed out as copies.
class TModuleExplorerOptions : public TPersistent {
public:
    explicit TModuleExplorerOptions(std::wstring_view extensions) { SetFileExtensions(extensions); }
    TExplorerSettings Get() const;
    void Set(TExplorerSettings);
    bool HasExtension(std::wstring_view extension) const;
    std::wstring GetFileExtensions() const;                 // pas;inc
    void SetFileExtensions(std::wstring_view extensions);   // also as "*.pas, .inc"
    std::vector<TPublished> Published() override;

protected:
    template <class T> TPublished Option(std::wstring name, T TExplorerSettings::*field);

private:
    TExplorerSettings Settings;
};

TModuleExplorerOptions& ExplorerOptions(TSourceLanguageKind);   // Pascal when undefined

TSourceLanguageKind LanguageOfFile(std::wstring_view fileName);   // by its extension
inline bool IsSupportedFile(std::wstring_view fileName) { return LanguageOfFile(fileName) != lanUndefined; }
