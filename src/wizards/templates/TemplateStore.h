#pragma once
#include "engine/EngineServices.h"

// Texts that go around code or before it, in folders that the user arranges. There are three such trees: for surrounding
// code, for documentation and for attributes.

class TEmbraceSnippetNode {
public:
    explicit TEmbraceSnippetNode(std::wstring name) : Name(std::move(name)) {}
    virtual ~TEmbraceSnippetNode() = default;
    TEmbraceSnippetNode(const TEmbraceSnippetNode&) = delete;

    std::wstring Name;

    using TChildren = std::vector<std::unique_ptr<TEmbraceSnippetNode>>;
    const TChildren& Children() const { return Nodes; }
    TEmbraceSnippetNode* Parent() const { return Owner; }
    size_t Index() const;                             // in its parent
    bool Holds(const TEmbraceSnippetNode&) const;     // anywhere below, or is it
    std::wstring GetFullName() const;                 // "try.try finally Free"; the root has no part in it
    virtual bool Serves(TSourceLanguageKind) const;   // a folder does when one of its templates does

    TEmbraceSnippetNode& Insert(std::unique_ptr<TEmbraceSnippetNode>, size_t index);
    TEmbraceSnippetNode& Add(std::unique_ptr<TEmbraceSnippetNode> child) {
        return Insert(std::move(child), Nodes.size());
    }
    std::unique_ptr<TEmbraceSnippetNode> Remove(TEmbraceSnippetNode&);

private:
    TEmbraceSnippetNode* Owner = nullptr;
    TChildren Nodes;
};

class TEmbraceSnippet : public TEmbraceSnippetNode {
public:
    using TEmbraceSnippetNode::TEmbraceSnippetNode;
    TSourceLanguageKind Language = lanUndefined;   // any
    TSurroundTemplateData Data{.Indent = 1};       // with macros still in its texts
    bool Serves(TSourceLanguageKind language) const override { return !Language || Language == language; }
};

// The templates of one kind, and the file in which the user keeps them.
class TEmbraceSnippetsStore {
public:
    explicit TEmbraceSnippetsStore(TTemplateStore kind);   // raises an error for a file that holds no templates
    void Save() const;

    const TTemplateStore Kind;
    TEmbraceSnippetNode Root{L"snippets root"};
    const TEmbraceSnippet* FindTemplate(std::wstring_view fullName, TSourceLanguageKind) const;   // nullptr: not there

    static std::wstring FileName(TTemplateStore);
    std::wstring FileName() const { return FileName(Kind); }
    std::wstring DisplayName() const;   // Surround templates
    TLines& History() const;            // the full names of those used last
    TLines MacroNames() const;          // the macros whose values are known, and never asked from the user
};
