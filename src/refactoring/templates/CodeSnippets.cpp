#include "refactoring/templates/CodeSnippets.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"
#include "rtl/text/TextFile.h"
#include "rtl/text/Words.h"
#include "shared/files/Paths.h"
#include "shared/xml/XmlMerge.h"
#include <algorithm>
#include <map>

void TCodeSnippet::CheckName(std::wstring_view name) const {
    if (IsBlank(name)) throw EZERavuvException(L"Unnamed code snippet not allowed");
    auto* other = Type.FindSnippet(name);
    if (other && other != this) throw EZERavuvException(Format(L"A code snippet named \"%s\" already exists", name));
}

void TCodeSnippet::SetOverridden(bool overridden) {
    if (State != ssCustom) State = overridden ? ssOverride : ssPredefined;
}

// Types

static auto Named(std::wstring_view name) {
    return [name](auto& object) { return SameText(object->Name, name); };
}

static auto* FindNamed(auto& objects, std::wstring_view name) {
    auto at = std::find_if(objects.begin(), objects.end(), Named(name));
    return at == objects.end() ? nullptr : at->get();
}

TCodeSnippet* TCodeSnippetType::FindSnippet(std::wstring_view name) const { return FindNamed(All, name); }

TLines TCodeSnippetType::GetSnippetNames() const {
    TLines names;
    for (auto& snippet : All)
        names.push_back(snippet->Name);
    return names;
}

TCodeSnippet& TCodeSnippetType::Add(std::unique_ptr<TCodeSnippet> snippet) {
    auto& added = *All.emplace_back(std::move(snippet));
    OnChange.Notify();
    return added;
}

TCodeSnippet& TCodeSnippetType::AddPredefinedSnippet(std::wstring name, std::wstring code) {
    return Add(std::make_unique<TCodeSnippet>(*this, std::move(name), std::move(code), ssPredefined));
}

TCodeSnippet* TCodeSnippetType::AddEdited(const std::wstring& code) {
    auto snippet = std::make_unique<TCodeSnippet>(*this, L"", code, ssCustom);
    return snippet->Edit() ? &Add(std::move(snippet)) : nullptr;
}

bool TCodeSnippetType::EditSnippet(TCodeSnippet& snippet) {
    bool edited = snippet.Edit();
    if (edited) OnChange.Notify();
    return edited;
}

void TCodeSnippetType::RenameSnippet(TCodeSnippet& snippet, const std::wstring& name) {
    snippet.CheckName(name);
    snippet.Name = name;
    OnChange.Notify();
}

void TCodeSnippetType::DeleteSnippet(const TCodeSnippet& snippet) {
    std::erase_if(All, [&](auto& other) { return other.get() == &snippet; });
    OnChange.Notify();
}

void TCodeSnippetType::MoveSnippet(size_t from, size_t to) {
    auto snippet = std::move(All.at(from));
    All.erase(All.begin() + std::ptrdiff_t(from));
    All.insert(All.begin() + std::ptrdiff_t(std::min(to, All.size())), std::move(snippet));
    OnChange.Notify();
}

// The file

static constexpr std::wstring_view DocumentType = L"LW-code-snippets", RootName = L"code-snippets",
                                   TypeElement = L"snippet-type", SnippetElement = L"code-snippet";
static constexpr std::wstring_view StateNames[] = {L"custom", L"override", L"predefined"};
static_assert(HasEach<TSnippetState>(StateNames));

static TSnippetState StateOf(std::wstring_view name) {
    for (auto state : {ssCustom, ssOverride})
        if (SameText(StateNames[state], name)) return state;
    return ssPredefined;
}

void TCodeSnippetType::LoadFrom(const TXMLElement& element) {
    std::map<const TCodeSnippet*, size_t> places;   // built-in ones that the file doesn't know come first
    for (size_t i = 0; i < element.Children().size(); i++) {
        auto& child = *element.Children()[i];
        if (!child.IsElement(SnippetElement)) continue;
        auto name = child.Attributes.Value(L"name"), code = DecodeLineBreaks(child.Attributes.Value(L"code"));
        auto state = StateOf(child.Attributes.Value(L"state"));
        auto* snippet = FindSnippet(name);
        if (!snippet && state == ssCustom && !IsBlank(name)) {
            snippet = All.emplace_back(std::make_unique<TCodeSnippet>(*this, name, code, ssCustom)).get();
        } else if (snippet && state == ssOverride && snippet->State != ssCustom) {
            snippet->Code = code;
            snippet->State = ssOverride;
        }
        if (snippet) places[snippet] = i;
    }
    std::stable_sort(All.begin(), All.end(), [&](auto& a, auto& b) { return places[a.get()] < places[b.get()]; });
    OnChange.Notify();
}

void TCodeSnippetType::SaveTo(TXMLElement& element) const {
    element.Attributes.AddIfNotEmpty(L"name", Name);
    for (auto& snippet : All) {
        auto& attributes = element.AddChild(SnippetElement).Attributes;
        attributes.AddIfNotEmpty(L"name", snippet->Name);
        attributes.AddIfNotEmpty(L"code", EncodeLineBreaks(snippet->Code));
        attributes.Add(L"state", StateNames[snippet->State]);
    }
}

// Stores

TCodeSnippetType& TCodeSnippetStore::AddSnippetType(std::wstring name, TLines macroNames) {
    return *Types.emplace_back(std::make_unique<TCodeSnippetType>(Language, std::move(name), std::move(macroNames)));
}

TCodeSnippetType* TCodeSnippetStore::FindSnippetType(std::wstring_view name) const { return FindNamed(Types, name); }

const std::wstring& TCodeSnippetStore::GetSnippetCode(std::wstring_view typeName, std::wstring_view name) const {
    auto* type = FindSnippetType(typeName);
    auto* snippet = type ? type->FindSnippet(name) : nullptr;
    if (!snippet) throw EZERavuvException(Format(L"Code snippet %s :: %s not found", typeName, name));
    return snippet->Code;
}

std::wstring TCodeSnippetStore::FileName() const {
    return ProductAppDataDir() + (Language == lanCSharp ? L"CSharp" : L"Pascal") + L"CodeSnippets.xml";
}

void TCodeSnippetStore::Load() {
    auto fileName = FileName();
    if (!FileExists(fileName)) {
        Saved = Text();
        return;
    }
    try {
        TXMLDocument document;
        TXMLFiler::LoadFromText(TTextFile::Load(fileName).Text, document);
        auto* root = document.GetRootElement(DocumentType, RootName);
        if (!root) throw EZERavuvException(Format(L"Invalid Custom Code Snippet Definitions in file %s", fileName));
        for (auto& child : root->Children()) {
            auto* type = child->IsElement(TypeElement) ? FindSnippetType(child->Attributes.Value(L"name")) : nullptr;
            if (type) type->LoadFrom(*child);
        }
        Saved = Text();
    } catch (const EInOutError&) {
        throw;   // it may be a good file that another program holds: nothing must be saved over it
    } catch (const EError& error) {
        SetAside(fileName);
        Prompts().ShowError(Format(L"Error loading code snippets from %s\r\n%s\r\nIt is kept as %s.bad", fileName,
                                   error.Message(), fileName));
    }
}

void TCodeSnippetStore::SaveTo(TXMLElement& document) const {
    auto& root = document.AddChild(RootName);
    root.Attributes.Add(L"language", Language == lanCSharp ? L"CSharp" : L"Pascal");
    for (auto& type : Types)
        type->SaveTo(root.AddChild(TypeElement));
}

std::wstring TCodeSnippetStore::Text() const {
    TXMLDocument document(DocumentType);
    SaveTo(document);
    return TXMLFiler::SaveToText(document);
}

void TCodeSnippetStore::Save() {
    auto text = Text();
    if (text == Saved) return;
    TXMLDocument document(DocumentType);
    SaveTo(document);
    SaveMerged(FileName(), document, Saved);
    Saved = text;
}

TCodeSnippetStores::TCodeSnippetStores() {
    const TLines csharpAccessor{L"Classname", L"TrimmedClassName", L"PropertyName", L"FieldName", L"PropertyType"};
    TLines pascalAccessor = csharpAccessor;
    for (auto name : {L"GetterName", L"SetterName", L"WriteParam"})
        pascalAccessor.emplace_back(name);
    const TLines method{L"Classname",  L"TrimmedClassName",    L"MemberName",       L"CallParams",
                        L"ReturnType", L"CallInheritedMethod", L"DefaultMethodBody"};

    auto& csharpGetter = CSharp.AddSnippetType(GetterSnippets, csharpAccessor);
    csharpGetter.AddPredefinedSnippet(L"Read Code", L"return <!FieldName!>;");
    auto& csharpSetter = CSharp.AddSnippetType(SetterSnippets, csharpAccessor);
    csharpSetter.AddPredefinedSnippet(L"Write Code", L"<!FieldName!> = value;");
    csharpSetter.AddPredefinedSnippet(L"Ext. Write Code",
                                      L"if (<!FieldName!> != value) {\r\n\t<!FieldName!> = value;\r\n}");
    auto& pascalGetter = Pascal.AddSnippetType(GetterSnippets, pascalAccessor);
    pascalGetter.AddPredefinedSnippet(L"Read Code", L"Result := <!FieldName!>;");
    auto& pascalSetter = Pascal.AddSnippetType(SetterSnippets, pascalAccessor);
    pascalSetter.AddPredefinedSnippet(L"Write Code", L"<!FieldName!> := <!WriteParam!>;");
    pascalSetter.AddPredefinedSnippet(
        L"Ext. Write Code",
        L"if <!FieldName!> <> <!WriteParam!> then\r\nbegin\r\n\t<!FieldName!> := <!WriteParam!>;\r\nend;");
    for (auto* store : {&CSharp, &Pascal}) {
        auto& type = store->AddSnippetType(MethodSnippets, method);
        type.AddPredefinedSnippet(L"Default method body", L"<!DefaultMethodBody!>");
        type.AddPredefinedSnippet(L"Call inherited / base method", L"<!CallInheritedMethod!>");
    }
}

static TCodeSnippet& AddBackground(TCodeSnippetStore& store, std::wstring_view typeName, const std::wstring& baseName) {
    auto* known = store.FindSnippetType(typeName);
    auto& type = known ? *known : store.AddSnippetType(std::wstring(typeName));
    auto name = baseName;
    for (int i = 1; type.FindSnippet(name); i++)
        name = Format(L"%s (%d)", baseName, i);
    return type.AddPredefinedSnippet(name, L"");
}

TBackgroundSnippet::TBackgroundSnippet(TSourceLanguageKind language, std::wstring_view typeName,
                                       const std::wstring& baseName, std::wstring_view code)
    : Snippet(AddBackground(CodeSnippets(language), typeName, baseName)) {
    SetCode(code);
}

TBackgroundSnippet::~TBackgroundSnippet() { Snippet.Type.DeleteSnippet(Snippet); }

void TBackgroundSnippet::SetCode(std::wstring_view code) { Snippet.Code = TrimRight(code); }
