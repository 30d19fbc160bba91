#include "shared/xml/XmlModel.h"
#include "rtl/text/Strings.h"
#include <algorithm>

TXMLElement* TXMLElement::FindChild(std::wstring_view name) const {
    auto at = std::find_if(Nodes.begin(), Nodes.end(), [&](auto& node) { return SameText(node->Name, name); });
    return at == Nodes.end() ? nullptr : at->get();
}

TXMLElement* TXMLElement::FindPath(std::initializer_list<std::wstring_view> names) {
    auto node = this;
    for (auto name : names)
        if (node) node = node->FindChild(name);
    return node;
}

std::wstring TXMLElement::InnerText() const {
    std::wstring text;
    for (auto& node : Nodes)
        text += node->Text;
    return text;
}

TXMLElement& TXMLElement::Add(std::unique_ptr<TXMLElement> child) {
    child->Owner = this;
    return *Nodes.emplace_back(std::move(child));
}

TXMLElement& TXMLElement::AddChild(std::wstring_view name) { return Add(std::make_unique<TXMLElement>(name)); }

TXMLElement& TXMLElement::AddText(std::wstring_view text) {
    auto& node = Add(std::make_unique<TXMLElement>(L"", TXMLNodeKind::Text));
    node.Text = text;
    return node;
}

std::unique_ptr<TXMLElement> TXMLElement::RemoveChild(TXMLElement& child) {
    auto at = std::find_if(Nodes.begin(), Nodes.end(), [&](auto& node) { return node.get() == &child; });
    if (at == Nodes.end()) return nullptr;
    auto removed = std::move(*at);
    Nodes.erase(at);
    removed->Owner = nullptr;
    return removed;
}

void TXMLElement::MoveTo(TXMLElement& parent) {
    for (auto node = &parent; node; node = node->Owner)
        if (node == this) throw EError(L"Recursion detected");
    if (Owner && Owner != &parent) parent.Add(Owner->RemoveChild(*this));
}

void TXMLElement::Clear() {
    Nodes.clear();
    Attributes.clear();
    Name.clear();
    Text.clear();
}

TXMLElement* TXMLDocument::GetRootElement() const {
    auto at = std::find_if(Children().begin(), Children().end(), [](auto& node) { return node->IsElement(); });
    return at == Children().end() ? nullptr : at->get();
}

TXMLElement* TXMLDocument::GetRootElement(std::wstring_view documentType, std::wstring_view name) const {
    auto root = GetRootElement();
    return root && SameText(Name, documentType) && root->IsElement(name) ? root : nullptr;
}

void TXMLDocument::Clear() {
    TXMLElement::Clear();
    Name = L"Document";
    Version = L"1.0";
    Encoding.clear();
    Standalone.clear();
}
