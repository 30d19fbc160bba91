#pragma once
#include "rtl/system/Observers.h"
#include "rtl/system/Services.h"
#include "rtl/text/Strings.h"
#include "shared/Editable.h"
#include "shared/EngineDefs.h"

// Pieces of code that commands write, "property-getter" for example: some are built in, the user changes these and adds
// his own. Macros in them stand for what a command knows.

class TCodeSnippetType;
class TXMLElement;

// The built-in types
inline constexpr wchar_t GetterSnippets[] = L"property-getter", SetterSnippets[] = L"property-setter",
                         MethodSnippets[] = L"method-implementation";

enum TSnippetState : uint8_t {
    ssCustom,      // the user's own
    ssOverride,    // built in, with code of the user's
    ssPredefined   // built in, or there only for a while
};

class TCodeSnippet : public TEditable {
public:
    TCodeSnippet(TCodeSnippetType& type, std::wstring name, std::wstring code, TSnippetState state)
        : Type(type), Name(std::move(name)), Code(std::move(code)), State(state) {}
    TEditorKind EditorKind() const override { return ekCodeSnippet; }
    std::vector<TPublished> Published() override { return {}; }

    TCodeSnippetType& Type;
    std::wstring Name, Code;
    TSnippetState State;

    void CheckName(std::wstring_view name) const;   // raises EZERavuvException for one that it can't get
    bool IsOverridden() const { return State == ssOverride; }
    void SetOverridden(bool);   // custom snippets stay what they are
};

// The snippets that may stand for each other, in the order in which they are offered.
class TCodeSnippetType : public TEditable {
public:
    TCodeSnippetType(TSourceLanguageKind language, std::wstring name, TLines macroNames)
        : Language(language), Name(std::move(name)), MacroNames(std::move(macroNames)) {}
    TEditorKind EditorKind() const override { return ekCodeSnippetType; }
    std::vector<TPublished> Published() override { return {}; }

    const TSourceLanguageKind Language;
    const std::wstring Name;
    const TLines MacroNames;   // that its snippets may use

    const std::vector<std::unique_ptr<TCodeSnippet>>& Snippets() const { return All; }
    TCodeSnippet* FindSnippet(std::wstring_view name) const;   // nullptr: not there
    TLines GetSnippetNames() const;

    TCodeSnippet& AddPredefinedSnippet(std::wstring name, std::wstring code);
    // These two open the dialog of a new snippet; nullptr: the user changed his mind.
    TCodeSnippet* AddSnippet() { return AddEdited({}); }
    TCodeSnippet* CopySnippet(const TCodeSnippet& snippet) { return AddEdited(snippet.Code); }
    bool EditSnippet(TCodeSnippet&);
    void RenameSnippet(TCodeSnippet&, const std::wstring& name);
    void DeleteSnippet(const TCodeSnippet&);
    void MoveSnippet(size_t from, size_t to);

    TSubject<> OnChange;

    void LoadFrom(const TXMLElement&);
    void SaveTo(TXMLElement&) const;

private:
    TCodeSnippet& Add(std::unique_ptr<TCodeSnippet>);
    TCodeSnippet* AddEdited(const std::wstring& code);

    std::vector<std::unique_ptr<TCodeSnippet>> All;
};

// The snippets of a language, and the file in which the user's part of them is kept.
class TCodeSnippetStore {
public:
    explicit TCodeSnippetStore(TSourceLanguageKind language) : Language(language) {}

    const std::vector<std::unique_ptr<TCodeSnippetType>>& SnippetTypes() const { return Types; }
    TCodeSnippetType& AddSnippetType(std::wstring name, TLines macroNames = {});
    TCodeSnippetType* FindSnippetType(std::wstring_view name) const;   // nullptr: not there
    const std::wstring& GetSnippetCode(std::wstring_view typeName, std::wstring_view name) const;   // or an error

    void Load();   // after all types have been added: the file only refines them
    void Save();   // only what has changed since: another host may have saved meanwhile

private:
    std::wstring FileName() const;
    void SaveTo(TXMLElement& document) const;
    std::wstring Text() const;   // of the file

    const TSourceLanguageKind Language;
    std::vector<std::unique_ptr<TCodeSnippetType>> Types;
    std::wstring Saved;
};

// The stores of all languages, with what is built in.
class TCodeSnippetStores : public TService<TCodeSnippetStores> {
public:
    TCodeSnippetStores();
    TCodeSnippetStore& GetStore(TSourceLanguageKind language) { return language == lanCSharp ? CSharp : Pascal; }

private:
    TCodeSnippetStore Pascal{lanPascal}, CSharp{lanCSharp};
};
inline TCodeSnippetStore& CodeSnippets(TSourceLanguageKind language) {
    return TCodeSnippetStores::Get().GetStore(language);
}

// Code that a command has made, offered among the snippets of a type for as long as this lives.
class TBackgroundSnippet {
public:
    TBackgroundSnippet(TSourceLanguageKind, std::wstring_view typeName, const std::wstring& baseName,
                       std::wstring_view code);
    ~TBackgroundSnippet();
    TBackgroundSnippet(const TBackgroundSnippet&) = delete;

    const std::wstring& GetName() const { return Snippet.Name; }   // it has a number when the name was taken
    void SetCode(std::wstring_view code);

private:
    TCodeSnippet& Snippet;
};
