#include "wizards/templates/TemplateStore.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "rtl/text/StrUtils.h"
#include "rtl/text/Words.h"
#include "shared/files/DefaultFiles.h"
#include "shared/files/Paths.h"
#include "shared/settings/InputHistories.h"
#include "shared/xml/XmlFiles.h"
#include <algorithm>

// The tree

static auto PlaceOf(const TEmbraceSnippetNode::TChildren& nodes, const TEmbraceSnippetNode& child) {
    return std::find_if(nodes.begin(), nodes.end(), [&](auto& node) { return node.get() == &child; });
}

size_t TEmbraceSnippetNode::Index() const { return size_t(PlaceOf(Owner->Nodes, *this) - Owner->Nodes.begin()); }

bool TEmbraceSnippetNode::Holds(const TEmbraceSnippetNode& node) const {
    return &node == this || (node.Owner && Holds(*node.Owner));
}

std::wstring TEmbraceSnippetNode::GetFullName() const {
    return Owner && Owner->Owner ? Owner->GetFullName() + L'.' + Name : Name;
}

bool TEmbraceSnippetNode::Serves(TSourceLanguageKind language) const {
    return std::any_of(Nodes.begin(), Nodes.end(), [&](auto& node) { return node->Serves(language); });
}

TEmbraceSnippetNode& TEmbraceSnippetNode::Insert(std::unique_ptr<TEmbraceSnippetNode> child, size_t index) {
    child->Owner = this;
    return **Nodes.insert(Nodes.begin() + std::ptrdiff_t(std::min(index, Nodes.size())), std::move(child));
}

std::unique_ptr<TEmbraceSnippetNode> TEmbraceSnippetNode::Remove(TEmbraceSnippetNode& child) {
    auto at = Nodes.begin() + std::ptrdiff_t(child.Index());
    auto removed = std::move(*at);
    Nodes.erase(at);
    removed->Owner = nullptr;
    return removed;
}

// The file

static constexpr std::wstring_view DocumentType = L"embrace_snippets", RootElement = L"snippets",
                                   FolderElement = L"node", TemplateElement = L"snippet";
static constexpr std::wstring_view Languages[] = {L"", L"pascal", L"C#"};

static TSourceLanguageKind LanguageOf(std::wstring_view text) {
    for (auto language : {lanPascal, lanCSharp})
        if (SameText(text, Languages[language])) return language;
    return lanUndefined;
}

static std::unique_ptr<TEmbraceSnippet> ReadTemplate(const TDictionary& attributes) {
    auto snippet = std::make_unique<TEmbraceSnippet>(attributes.Value(L"name"));
    snippet->Language = LanguageOf(attributes.Value(L"language"));
    auto& data = snippet->Data;
    data.Prefix = DecodeLineBreaks(attributes.Value(L"prefix"));
    data.Postfix = DecodeLineBreaks(attributes.Value(L"postfix"));
    data.Indent = attributes.ValueAsIntDef(L"indent", 1);
    if (attributes.Contains(L"style"))
        FromText(attributes.Value(L"style"), data.Style);
    else if (attributes.ValueAsBoolDef(L"singleline", false))
        data.Style = stsSingleLine;
    data.WordSelect = attributes.ValueAsBoolDef(L"wordselect", true);
    data.SelectEntity = attributes.ValueAsBoolDef(L"selectentity", false);
    data.CorrectQuotes = attributes.ValueAsBoolDef(L"correctquotes", false);
    return snippet;
}

static void ReadNodes(const TXMLElement& element, TEmbraceSnippetNode& node) {
    for (auto& child : element.Children()) {
        auto name = child->Attributes.Value(L"name");
        if (name.empty()) continue;
        if (child->IsElement(FolderElement)) ReadNodes(*child, node.Add(std::make_unique<TEmbraceSnippetNode>(name)));
        if (child->IsElement(TemplateElement)) node.Add(ReadTemplate(child->Attributes));
    }
}

static void WriteTemplate(const TEmbraceSnippet& snippet, TDictionary& attributes) {
    auto& data = snippet.Data;
    attributes.AddIfNotEmpty(L"name", snippet.Name);
    attributes.AddIfNotEmpty(L"language", Languages[snippet.Language]);
    attributes.AddInt(L"indent", data.Indent);
    attributes.AddIfNotEmpty(L"prefix", EncodeLineBreaks(data.Prefix));
    attributes.AddIfNotEmpty(L"postfix", EncodeLineBreaks(data.Postfix));
    attributes.Add(L"style", ToText(data.Style));
    attributes.AddBool(L"singleline", data.Style == stsSingleLine);
    attributes.AddBool(L"wordselect", data.WordSelect);
    if (data.SelectEntity) attributes.AddBool(L"selectentity", true);
    attributes.AddBool(L"correctquotes", data.CorrectQuotes);
}

static void WriteNodes(const TEmbraceSnippetNode& node, TXMLElement& element) {
    for (auto& child : node.Children()) {
        if (auto* snippet = dynamic_cast<const TEmbraceSnippet*>(child.get())) {
            WriteTemplate(*snippet, element.AddChild(TemplateElement).Attributes);
        } else {
            auto& folder = element.AddChild(FolderElement);
            folder.Attributes.AddIfNotEmpty(L"name", child->Name);
            WriteNodes(*child, folder);
        }
    }
}

// The stores

static constexpr struct {
    const wchar_t *DisplayName, *HistoryKey, *FileName;
} Stores[] = {{L"Surround templates", L"Surrounds", L"EmbraceTemplates.xml"},
              {L"Documentation templates", L"DocTools", L"DocToolsTemplates.xml"},
              {L"Attribute presets", L"Attributes", L"AttributePresets.xml"}};

std::wstring TEmbraceSnippetsStore::FileName(TTemplateStore kind) { return SharedDataDir() + Stores[kind].FileName; }
std::wstring TEmbraceSnippetsStore::DisplayName() const { return Stores[Kind].DisplayName; }
TLines& TEmbraceSnippetsStore::History() const { return HistoryManager().GetHistory(Stores[Kind].HistoryKey); }

TLines TEmbraceSnippetsStore::MacroNames() const {
    TLines names{L"token", L"clipboard", L"classname", L"membername"};
    if (Kind == tsDocumentation)
        for (auto name : {L"modulename", L"location", L"visibility", L"parameters", L"typename", L"date", L"time",
                          L"_select_entity_", L"_parameter_list_"})
            names.emplace_back(name);
    return names;
}

TEmbraceSnippetsStore::TEmbraceSnippetsStore(TTemplateStore kind) : Kind(kind) {
    TXMLDocument document;
    if (FileExists(FileName())) {
        TXMLFiler::LoadFromFile(FileName(), document);
    } else {
        auto defaults = DefaultFile(Stores[Kind].FileName);
        TXMLFiler::LoadFromText(defaults, document);
        Guard([&] { SaveBytes(FileName(), Utf8(defaults)); });   // for the user to change
    }
    auto* root = document.GetRootElement(DocumentType, RootElement);
    if (!root) throw EZERavuvException(Format(L"\"%s\" is not a valid Surround Templates file", FileName()));
    ReadNodes(*root, Root);
}

void TEmbraceSnippetsStore::Save() const {
    TXMLDocument document(DocumentType);
    WriteNodes(Root, document.AddChild(RootElement));
    TXMLFiler::SaveToFile(FileName(), document);
}

static const TEmbraceSnippet* Find(const TEmbraceSnippetNode& node, std::wstring_view name,
                                   TSourceLanguageKind language) {
    for (auto& child : node.Children()) {
        auto* snippet = dynamic_cast<const TEmbraceSnippet*>(child.get());
        if (snippet && snippet->Serves(language) && SameText(snippet->GetFullName(), name)) return snippet;
        if (auto* found = Find(*child, name, language)) return found;
    }
    return nullptr;
}

const TEmbraceSnippet* TEmbraceSnippetsStore::FindTemplate(std::wstring_view fullName,
                                                           TSourceLanguageKind language) const {
    return Find(Root, fullName, language);
}
