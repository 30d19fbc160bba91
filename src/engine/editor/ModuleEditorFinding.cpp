#include "engine/editor/ModuleEditor.h"
#include "engine/editor/NameUses.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/CodeReader.h"
#include "sourcemodel/services/NamedTypes.h"
#include <set>

// Finding entities and names.

TCodeItem* TModuleEditor::EntityAtCursor(bool implementationToDeclaration) {
    Writer->EnsureModuleCurrent();
    auto caret = EditorInterface->GetCursorPos();
    if (!caret) throw EAbort();
    auto* item = FindChildItemAt(GetModule(), caret->Line, caret->Column);
    if (!item || item->Kind <= ckModule) return nullptr;
    auto* routine = dynamic_cast<TProcItem*>(item);
    return routine && implementationToDeclaration ? &routine->DeclOrSelf() : item;
}

TEntityAt TModuleEditor::GetCursorItems() {
    Writer->EnsureModuleCurrent();
    auto caret = EditorInterface->GetCursorPos();
    if (!caret) throw EAbort();
    return FindEntityAt(GetModule(), caret->Line, caret->Column);
}

TClassItem& TModuleEditor::ClassAtCursor(TCodeItems kinds) {
    auto* container = dynamic_cast<TClassItem*>(GetCursorItems().Container);
    if (!container || !kinds.Has(container->Kind)) throw EZERavuvException(WrongClassifier);
    return *container;
}

TClassItem& TModuleEditor::ClassAtCursorFor(TCodeItemKind memberKind) {
    auto& item = ClassAtCursor();
    if (!item.Classifier().ChildKinds.Has(memberKind)) throw EZERavuvException(WrongClassifier);
    return item;
}

static TItemList ChildrenInOrder(const TCodeItem& container, TCodeItems kinds, TVisibilities visibilities) {
    TItemList items;
    for (auto& child : container.Children)
        if (child->LineNr >= 0 && kinds.Has(child->Kind) && visibilities.Has(child->Visibility))
            items.push_back(child.get());
    SortByPosition(items);
    return items;
}

TCodeItem* TModuleEditor::FindFirstChild(const TCodeItem& container, TCodeItems kinds, TVisibilities visibilities) {
    auto items = ChildrenInOrder(container, kinds, visibilities);
    return items.empty() ? nullptr : items.front();
}

TCodeItem* TModuleEditor::FindLastChild(const TCodeItem& container, TCodeItems kinds, TVisibilities visibilities) {
    auto items = ChildrenInOrder(container, kinds, visibilities);
    return items.empty() ? nullptr : items.back();
}

TCodeItem& TModuleEditor::RenameScopeContainer(TCodeItem& item) const {
    static const TCodeItems kinds[] = {ckMethod, ClassKinds + ckEnum, ckModule};
    for (auto* scope = &item; scope; scope = scope->Parent)
        if (kinds[Options.DefaultRenameScope].Has(scope->Kind)) return *scope;
    return item;
}

bool TModuleEditor::FindType(const std::wstring& name, TCodeItems kinds, std::wstring& moduleName) const {
    const auto places = FindNamedTypeElsewhere(GetModule(), name, kinds);
    moduleName = places.empty() ? L"" : places.front().FileName;
    return !places.empty();
}

// The host takes "class" for the word in "@class".
std::wstring TModuleEditor::GetSelectedWord() const {
    const auto word = EditorInterface->GetSelText();
    const auto caret = Language().IsReservedWord(word) ? EditorInterface->GetCursorPos() : std::nullopt;
    const auto place = caret ? GetTokenAt(*this, *caret, false) : std::nullopt;
    const auto token = place ? GetTokenAt(*this, place->Start, true) : std::nullopt;
    if (!token) return word;
    const auto line = EditorInterface->GetCodeLines(token->Start.Line, token->Start.Line);   // no edit may have begun
    const auto name = line.substr(size_t(token->Start.Column), size_t(token->End.Column - token->Start.Column));
    return name.ends_with(word) && Language().Validator().IsValidIdentifier(name) ? name : word;
}

TLines TModuleEditor::CollectIdentifiers(const TTextRange& range) const {
    auto& language = Language();
    auto before = [&](const std::wstring& a, const std::wstring& b) { return language.CompareIdentifiers(a, b) < 0; };
    std::set<std::wstring, decltype(before)> words(before);
    TCodeReader reader(Lines(), TCodeReader::PlainText, range.Start);
    TWordContext context(Lines(), language.Kind, range.Start);
    while (reader.Next() != tkEnd && reader.Start() < range.End) {
        const auto word = reader->TokenKind == tkWord ? context.NameAt(reader).Text : std::wstring_view();
        if (!word.empty() && !language.IsReservedWord(word)) words.emplace(word);
    }
    return {words.begin(), words.end()};
}

TDictionary TModuleEditor::GetClassNameMacros(const TCodeItem& member) const {
    auto* owner = member.GetOwnerClass();
    if (!owner) return {};
    return {{L"Classname", owner->Name}, {L"TrimmedClassName", owner->GetNameWithoutPrefix(false)}};
}
