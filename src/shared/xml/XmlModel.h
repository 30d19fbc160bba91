#pragma once
#include "shared/text/Dictionary.h"
#include <memory>

enum class TXMLNodeKind : uint8_t { Document, Element, Text };

// A node of an XML tree. It owns its children, and an address stays valid as long as its node lives.
class TXMLElement {
public:
    using TChildren = std::vector<std::unique_ptr<TXMLElement>>;

    explicit TXMLElement(std::wstring_view name, TXMLNodeKind kind = TXMLNodeKind::Element) : Name(name), Kind(kind) {}
    virtual ~TXMLElement() = default;
    TXMLElement(const TXMLElement&) = delete;

    std::wstring Name;
    std::wstring Text;   // of a text node
    TDictionary Attributes;

    bool IsElement() const { return Kind == TXMLNodeKind::Element; }
    bool IsElement(std::wstring_view name) const { return IsElement() && SameText(Name, name); }

    TXMLElement* Parent() const { return Owner; }
    const TChildren& Children() const { return Nodes; }
    TXMLElement* FindChild(std::wstring_view name) const;   // nullptr: not there
    TXMLElement* FindPath(std::initializer_list<std::wstring_view> names);
    std::wstring InnerText() const;   // of its text nodes

    TXMLElement& AddChild(std::wstring_view name);
    TXMLElement& AddText(std::wstring_view text);
    std::unique_ptr<TXMLElement> RemoveChild(TXMLElement&);
    void MoveTo(TXMLElement& parent);   // becomes its last child
    virtual void Clear();

private:
    TXMLElement& Add(std::unique_ptr<TXMLElement>);

    TXMLNodeKind Kind;
    TXMLElement* Owner = nullptr;
    TChildren Nodes;
};

// The root of a tree. Its name is the document type, by which each kind of settings file is known.
class TXMLDocument : public TXMLElement {
public:
    explicit TXMLDocument(std::wstring_view documentType = L"Document")
        : TXMLElement(documentType, TXMLNodeKind::Document) {}

    std::wstring Version = L"1.0";
    std::wstring Encoding;     // as declared; empty: not declared
    std::wstring Standalone;   // as declared; empty: not declared
    bool Indent = true;
    bool PreserveNameCase = false;   // else element names are written in lower case

    TXMLElement* GetRootElement() const;   // nullptr: an empty document
    // nullptr: another kind of file
    TXMLElement* GetRootElement(std::wstring_view documentType, std::wstring_view name) const;
    void Clear() override;
};
