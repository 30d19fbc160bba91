#include "wizards/templates/CodeTemplates.h"
#include "engine/editor/CopyBuffer.h"
#include "refactoring/templates/Macros.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "session/MainOptions.h"
#include "shared/files/TextEditor.h"
#include "shared/settings/InputHistories.h"
#include "ui/Actions.h"
#include "wizards/templates/ClassTemplateFile.h"
#include "wizards/templates/MultiLineSurroundForm.h"
#include "wizards/templates/TemplateEditorForm.h"
#include "wizards/templates/TemplateParamsForm.h"
#include "wizards/templates/TemplateStore.h"

// The menu

static TMenu TemplatesIn(const TEmbraceSnippetNode& folder, TSourceLanguageKind language,
                         const TEmbraceSnippet*& chosen) {
    TMenu menu;
    for (auto& child : folder.Children()) {
        if (!child->Serves(language)) continue;
        if (auto* snippet = dynamic_cast<const TEmbraceSnippet*>(child.get()))
            menu.emplace_back(Literal(child->Name), [&chosen, snippet] { chosen = snippet; });
        else
            menu.emplace_back(Literal(child->Name), TEvent<>(), TemplatesIn(*child, language, chosen));
    }
    return menu;
}

static TMenu RecentlyUsed(const TEmbraceSnippetsStore& store, TSourceLanguageKind language,
                          const TEmbraceSnippet*& chosen) {
    TMenu menu;
    for (auto& name : store.History()) {
        if (int(menu.size()) == MainOptions().SurroundMRUSize) break;
        if (auto* snippet = store.FindTemplate(name, language))
            menu.emplace_back(Literal(snippet->Name), [&chosen, snippet] { chosen = snippet; });
    }
    return menu;
}

static TItem ViewFile(const std::wstring& fileName) {
    return {L"View Templates File", [=] { EditAsText(fileName); }};
}

static void Choose(const TMenu& menu, const TTemplateRequest& request) {
    std::optional<TPoint> place;
    if (request.Point) place = TPoint{request.Point->X, request.Point->Y};
    if (auto* action = Desktop->PopupOnScreen(place, menu)) action->Execute();
}

static const TEmbraceSnippet* ChooseTemplate(const TEmbraceSnippetsStore& store, const TTemplateRequest& request) {
    const auto language = request.Language == lanUndefined ? lanPascal : request.Language;
    const TEmbraceSnippet* chosen = nullptr;
    TMenu menu = RecentlyUsed(store, language, chosen);
    menu.push_back(Line);
    for (auto& item : TemplatesIn(store.Root, language, chosen))
        menu.push_back(item);
    menu.push_back(Line);
    menu.emplace_back(Format(L"Edit %s", store.DisplayName()), [&] { EditTemplates(store.Kind); });
    menu.push_back(ViewFile(store.FileName()));
    Choose(menu, request);
    return chosen;
}

// The values of the macros

static void CollectMacroNames(std::wstring_view text, TLines& names) {
    static constexpr std::wstring_view startTag = L"<!", endTag = L"!>";
    for (size_t at; (at = text.find(startTag)) != text.npos;) {
        text.remove_prefix(at + startTag.size());
        const size_t end = text.find(endTag);
        if (end == text.npos) return;
        const auto name = Trim(text.substr(0, end));
        if (IsValidMacroName(name) && IndexOfText(names, name) < 0) names.push_back(name);
        text.remove_prefix(end + endTag.size());
    }
}

// "TList<T>" is written "TList" in most places of a template. What its caller has put around a value stays.
static void RemoveTypeParameters(TDictionary& values) {
    for (auto& [name, value] : values) {
        if (!SameText(name, L"classname") && !SameText(name, L"membername")) continue;
        const size_t open = value.find(L'<'), close = value.rfind(L'>');
        if (open < close && close != value.npos) value.erase(open, close + 1 - open);
    }
}

// A name that was copied. Whole lines and entities would become code in the midst of the template.
static std::wstring CopiedName() {
    auto lines = SplitLines(Trim(Clipboard().Text().value_or(L"")));
    return lines.size() == 1 && !ReadCopyBufferHeader(lines) ? lines[0] : std::wstring();
}

// False: the user was asked for some, and changed his mind.
static bool CollectValues(const TEmbraceSnippet& snippet, const TLines& knownNames, const TTemplateRequest& request,
                          TDictionary& values) {
    TLines names;
    CollectMacroNames(snippet.Data.Prefix, names);
    CollectMacroNames(snippet.Data.Postfix, names);
    TDictionary asked;
    for (auto& name : names) {
        const bool isKnown = IndexOfText(knownNames, name) >= 0;
        std::optional<std::wstring> value;
        if (isKnown) value = SameText(name, L"clipboard") ? CopiedName() : request.Macros.Value(name);
        if ((!value || value->empty()) && request.OnGetMacroValue) value = request.OnGetMacroValue(name);
        if (value || isKnown)
            values.Add(name, value.value_or(L""));
        else
            asked.Add(name, name);
    }
    if (!asked.empty() && !AskTemplateParams(asked)) return false;
    values.insert(values.end(), asked.begin(), asked.end());
    if (request.Language == lanPascal) RemoveTypeParameters(values);
    return true;
}

// Attributes go above entities, and the caret stays where it is.
static void RemoveCaretMark(std::wstring& text) {
    static constexpr std::wstring_view mark = L">|<";
    for (size_t at; (at = text.find(mark)) != text.npos;)
        text.erase(at, mark.size());
}

static bool Expand(const TEmbraceSnippetsStore& store, const TEmbraceSnippet& snippet, const TTemplateRequest& request,
                   TSurroundTemplateData& data) {
    TDictionary values;
    if (!CollectValues(snippet, store.MacroNames(), request, values)) return false;
    data = snippet.Data;
    data.Prefix = ExpandMacros(data.Prefix, values);
    data.Postfix = ExpandMacros(data.Postfix, values);
    if (store.Kind == tsAttributes) RemoveCaretMark(data.Prefix);
    return true;
}

// The service

bool TCodeTemplates::SelectTemplate(const TTemplateRequest& request, TSurroundTemplateData& data) {
    std::optional<TEmbraceSnippetsStore> store;
    Guard([&] { store.emplace(request.Store); });
    if (!store) {   // the user can mend the file
        Choose({ViewFile(TEmbraceSnippetsStore::FileName(request.Store))}, request);
        return false;
    }
    auto* snippet = ChooseTemplate(*store, request);
    if (!snippet || !Expand(*store, *snippet, request, data)) return false;
    const int shown = MainOptions().SurroundMRUSize;
    if (shown > 0) AddHistoryEntry(snippet->GetFullName(), store->History(), 2 * shown + 5);
    return true;
}

bool TCodeTemplates::ApplyTemplate(const std::wstring& fullName, const TTemplateRequest& request,
                                   TSurroundTemplateData& data) {
    const TEmbraceSnippetsStore store(request.Store);
    auto* snippet = store.FindTemplate(fullName, request.Language);
    return snippet && Expand(store, *snippet, request, data);
}

std::optional<TSurroundTemplateData> TCodeTemplates::FindTemplate(TTemplateStore kind, const std::wstring& fullName,
                                                                  TSourceLanguageKind language) {
    const TEmbraceSnippetsStore store(kind);
    auto* snippet = store.FindTemplate(fullName, language);
    return snippet ? std::optional(snippet->Data) : std::nullopt;
}

bool TCodeTemplates::EditTemplateStore(TTemplateStore kind) { return EditTemplates(kind); }
bool TCodeTemplates::EditMultiLineTemplate(TSurroundTemplateData& data) { return AskMultiLineSurround(data); }
TLines TCodeTemplates::ExpandClassTemplate(const std::wstring& fileName, const TDictionary& macros) {
    return ExpandTemplateFile(fileName, macros);
}
