#include "engine/csharp/LocalVariables.h"
#include "engine/editor/NewParameters.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/editor/TextCommands.h"
#include "engine/text/CodeReader.h"
#include "engine/text/OneBranch.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/services/Preferences.h"

// How far a name is followed

TCSharpRippleRenameOptions& TCSharpModuleEditor::RenameOptions() const {
    return static_cast<TCSharpRippleRenameOptions&>(GetRenameOptions());
}

static TCSRippleRenameScope ScopeOf(TCSharpRippleRenameOptions& options, TCodeItemKind kind) {
    if (ClassKinds.Has(kind)) return options.RenameClassifier;
    switch (kind) {
    case ckDelegate: return options.RenameDelegate;
    case ckEnum: return options.RenameEnum;
    case ckEnumValue: return options.RenameEnumValue;
    case ckEvent: return options.RenameEvent;
    case ckField: return options.RenameField;
    case ckMethod: return options.RenameMethod;
    case ckProperty: return options.RenameProperty;
    default: return rrsDisabled;
    }
}

static TCodeItems KindsOf(TCSRippleRenameScope scope) {
    if (scope == rrsClassifier) return ClassKinds;
    return scope == rrsNameSpace ? ckNameSpace : ckModule;
}

static TCodeItem* Around(TCodeItem& item, TCSRippleRenameScope scope) {
    if (scope == rrsDisabled) return nullptr;
    const auto kinds = KindsOf(scope);
    for (auto* owner = &item; owner; owner = owner->Parent)
        if (kinds.Has(owner->Kind)) return owner;
    return scope == rrsNameSpace ? item.GetModule() : nullptr;
}

void TCSharpModuleEditor::WarnOfTypeParameters() {
    auto& options = RenameOptions();
    if (!options.WarnTypeParamRename) return;
    bool remember = false;
    TQuestion question{L"Modified Type parameters are not propagated in code.\r\n"
                       L"Use \"Rename in Scope\" to rename type parameter identifiers",
                       TAnswer::Ok};
    question.DontAskAgain = &remember;
    question.Kind = mtWarning;
    if (Prompts().Ask(question) == TAnswer::Ok) options.WarnTypeParamRename = !remember;
}

// void Resize(int size) { if (Size != size) ... }: both would have one name.
static void AskForHidden(TCSharpModuleEditor& editor, const std::wstring& oldName, const std::wstring& newName) {
    TCodeReader reader(editor.Lines(), lanCSharp, {}, {tkComment, tkDirective});
    for (bool isMember = false; reader.Next() != tkEnd; isMember = reader.Is(L".")) {
        if (isMember || reader.Token() != newName) continue;
        const auto pos = reader.Start();
        auto* method = dynamic_cast<TMethodItem*>(FindChildItemAt(editor.GetModule(), pos.Line, pos.Column));
        if (!method) continue;
        const auto names = CSharpNamesAt(editor.Lines(), *method, pos);
        if (std::ranges::find(names, oldName) != names.end()) editor.AskForNewName(*method, newName);
    }
}

void TCSharpModuleEditor::RenamePropagate(TCodeItem& item, const std::wstring& oldName, const std::wstring& newName,
                                          bool isKnown) {
    const auto from = Language().Validator().SplitGenericName(oldName);
    const auto to = Language().Validator().SplitGenericName(newName);
    if (from.GenericPart != to.GenericPart) WarnOfTypeParameters();
    if (from.Name == to.Name) return;
    TDictionary names{{from.Name, to.Name}};
    auto* scope = Around(item, ScopeOf(RenameOptions(), item.Kind));
    if (!scope) return;
    if (isKnown) {
        names.Add(to.Name, to.Name);
        AskForHidden(*this, from.Name, to.Name);
    }
    RenameInItem(*scope, names);
}

// Renaming entities

bool TCSharpModuleEditor::CanRenameInPlace(const TCodeItem& item) const {
    if (dynamic_cast<TPropertyItem*>(item.Parent)) return false;
    if (item.Kind == ckClass) return !Designer->IsDesignClass(item.Name);
    return item.CanRename();
}

void TCSharpModuleEditor::RefuseClash(const TCodeItem& item, const std::wstring& newName) {
    if (item.Name == newName) return;
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    auto* owner = item.GetOwnerItem();
    const bool clashes = method ? method->DuplicateCode(owner, newName) > mdupIdentical
                                : owner && HasChildNamed(*owner, newName);
    if (clashes) throw EZERavuvException(Format(L"\"%s\" already exists", newName));
}

static TFieldItem* StateFieldOf(TPropertyItem& property) {
    auto* links = dynamic_cast<TPropertyLinks*>(&property.GetLinks());
    return links ? links->StateField : nullptr;
}

void TCSharpModuleEditor::RenameCore(TCodeItem& item, const std::wstring& newName) {
    RefuseClash(item, newName);
    TEditBracket edit(*this);
    const auto parts = PartsOf(item);
    const auto oldName = item.Name;
    for (auto* part : parts) {
        part->Name = newName;
        RewriteNameOrDeclaration(*part);
    }
    UpdateBlock(item);
    if (ContainerKinds.Has(item.Kind))
        EditResult.SetEntityLine(item.LineNr);
    else
        Select(item);
    RenamePropagate(item, oldName, newName);
}

void TCSharpModuleEditor::RenameProperty(TPropertyItem& property, const std::wstring& newName) {
    auto* field = StateFieldOf(property);
    const auto newFieldName = GetPreferences().StateFieldName(newName);
    if (field && RenameOptions().RenameStateField) RefuseClash(*field, newFieldName);   // before anything is written
    TEditBracket edit(*this);
    RenameCore(property, newName);
    if (field) UpdateStateField(*field, property);
}

// The designer renames what is its own, and hears of it before the text changes.
bool TCSharpModuleEditor::RenameInDesigner(TCodeItem& item, const std::wstring& oldName, const std::wstring& newName) {
    Designer->CheckRename(item);
    const auto className = item.GetOwnerItemName();
    auto* field = dynamic_cast<TFieldItem*>(&item);
    auto* method = dynamic_cast<TMethodItem*>(&item);
    if (item.Kind == ckClass && Designer->IsDesignClass(oldName)) {
        Designer->ComponentRenaming(oldName, newName);
    } else if (field && Designer->IsComponentField(*field)) {
        Designer->ComponentFieldRenaming(className, oldName, newName);
    } else if (method && Designer->IsEventHandler(*method)) {
        Designer->EventHandlerRenaming(className, oldName, newName);
    } else {
        return false;
    }
    return true;
}

void TCSharpModuleEditor::RenameEntity(TCodeItem& item, const std::wstring& oldName, const std::wstring& newName) {
    CheckNotBadFormat(item);
    if (!TCodeItems{ckDelegate, ckNameSpace, ckEnum, ckEnumValue, ckEvent, ckField, ckMethod, ckProperty}.Has(
            item.Kind) &&
        !ClassKinds.Has(item.Kind))
        return TCustomCSModuleEditor::RenameEntity(item, oldName, newName);
    if (dynamic_cast<TPropertyItem*>(item.Parent))
        throw EZERavuvException(Format(L"Cannot rename property access method %s", oldName));
    TEditBracket edit(*this);
    if (RenameInDesigner(item, oldName, newName)) {
        RenamePropagate(item, oldName, newName);
        EditResult.SetEntityLine(item.LineNr);
    } else if (item.Kind == ckProperty) {
        RenameProperty(static_cast<TPropertyItem&>(item), newName);
    } else {
        RenameCore(item, newName);
    }
}

void TCSharpModuleEditor::Rename(TCodeItem& item, const std::wstring& oldName, const std::wstring& newName) {
    auto* method = dynamic_cast<TMethodItem*>(&item);
    if (method && (method->MethodKind == mkConstructor || method->MethodKind == mkDestructor))
        throw EZERavuvException(L"Cannot rename constructors and destructors");
    if (dynamic_cast<TPropertyItem*>(item.Parent)) throw EZERavuvException(L"Cannot rename property access methods");
    RenameEntity(item, oldName, newName);
}

// Renaming in a scope

std::wstring TCSharpModuleEditor::IdentifierAtCursor() const {
    const auto text = GetSelectedWord();
    auto& names = Language().Validator();
    if (!EditorInterface->HasSelection()) {
        if (!Language().IsReservedWord(text)) names.ValidateIdentifier(text);
        return text;
    }
    TCodeReader reader({text}, lanCSharp, {}, {tkComment, tkDirective});
    const std::wstring word(reader.Next() == tkWord ? reader.Token() : L"");
    return Language().IsReservedWord(word) || names.IsValidIdentifier(word) ? word : L"";
}

// A function's parameters are known there: (x, y) =>   delegate (int x) {
static TTextPos BehindHeading(const TLines& source, TTextPos parameter) {
    TCodeReader reader(source, lanCSharp, parameter, {tkComment, tkDirective});
    std::wstring last;
    while (reader.Next() != tkEnd && !reader->IsAny(L"{;}") && !(last == L"=" && reader.Is(L">")))
        last = reader.Token();
    return reader.End();
}

// Whose parameter it is, for both accessors
static TPropertyItem* IndexerWith(TCodeItem& item, const std::wstring& parameter) {
    auto* property = dynamic_cast<TPropertyItem*>(item.Kind == ckMethod ? item.Parent : &item);
    return property && TParamList(property->ArrayStr, lanCSharp).IndexOf(parameter) >= 0 ? property : nullptr;
}

// A variable or parameter of the member there; "this.size" names none.
bool TCSharpModuleEditor::IsLocalAt(TTextPos pos, const std::wstring& name) const {
    auto* item = FindChildItemAt(GetModule(), pos.Line, pos.Column);
    const auto identifier = GetTokenAt(*this, pos, false);
    const auto word = identifier ? GetTokenAt(*this, identifier->Start, true) : std::nullopt;
    if (!item || !word || Trim(TextIn({{pos.Line, 0}, word->Start})).ends_with(L'.')) return false;
    if (IndexerWith(*item, name)) return true;
    auto* method = dynamic_cast<TMethodItem*>(item);
    if (!method) return false;
    if (TParamList(method->Parameters, lanCSharp).IndexOf(name) >= 0) return true;
    if (!method->BlockPos) return false;
    const auto source = OneBranchOfEach(Lines(), Conditionals(), pos);
    const auto body = BlockRange(*method).Start;
    const auto locals = CSharpLocalsAt(source, body, word->End);
    if (std::ranges::find(locals, name, &TLocalVariable::Name) != locals.end()) return true;
    const auto declared = CSharpLocalsAt(source, body, BehindHeading(source, word->End));
    return std::ranges::find(declared, word->Start, &TLocalVariable::Declared) != declared.end();
}

void TCSharpModuleEditor::RenameLocal() {
    auto* entity = EntityAtCursor(true);
    auto& item = entity ? *entity : GetModule();
    auto& options = RenameOptions();
    TEditBracket edit(*this);
    TLWQRenameLocalData data;
    data.Item = &item;
    data.DefaultScope = &RenameScopeContainer(item);
    data.Text = IdentifierAtCursor();
    auto* indexer = IndexerWith(item, data.Text);
    if (indexer && data.DefaultScope == &item) data.DefaultScope = indexer;
    const auto caret = EditorInterface->GetCursorPos();
    const bool isLocal = caret && IsLocalAt(*caret, data.Text);
    data.PlainText = options.PlainText;
    data.IncludeProlog = options.IncludeProlog;
    data.SelectionScope = SelectionScope(*this);
    if (!EngineDialogs().RenameLocal(data) || !data.Scope) throw EAbort();

    TRename rename(data.Text, data.NewName, data.PlainText);
    rename.OfLocal = isLocal;
    if (auto* method = dynamic_cast<TMethodItem*>(entity);
        isLocal && method && TParamList(method->Parameters, lanCSharp).IndexOf(data.Text) >= 0)
        rename.ParameterOf = method->Name;
    if (data.Scope == data.SelectionScope.get()) {
        ReplaceIdentifiers(data.SelectionScope->Range, rename);
    } else if (auto& scope = *data.Scope; scope.Kind == ckModule) {
        ReplaceIdentifiersInLines(0, LineCount(), rename);
    } else {
        const bool withProlog = data.IncludeProlog && scope.HasProlog();
        const TTextPos start = withProlog ? TTextPos{scope.PrologLine, 0}
                                          : TTextPos{scope.LineNr, std::max(scope.ItemStartPos - 1, 0)};
        ReplaceIdentifiers({start, {scope.GetEndLine(), scope.EndPos}}, rename);
    }
}

void TCSharpModuleEditor::RenameParameter(TProcItem* method) { RunParamWizard(*this, pwRename, ckMethod, method); }

// Also those that constructors hand on before their bodies begin
void TCSharpModuleEditor::RenameParameters(TProcItem& method, const TDictionary& names, bool askForStrings) {
    const auto heading = GetEditInfo(method).Declaration;
    if (names.empty() || !heading) return;
    TEditBracket edit(*this);
    TRename rename;
    rename.Names = names;
    rename.PlainText = RenameOptions().PlainText;
    rename.AskForStrings = askForStrings;
    rename.OfLocal = true;
    rename.ParameterOf = method.Name;
    if (RenameOptions().IncludeProlog && method.HasProlog())
        ReplaceIdentifiersInLines(method.PrologLine, method.LineNr, rename);
    if (method.BlockPos) ReplaceIdentifiers({heading->End, BlockRange(method).End}, rename);
}

static bool IsOtherHalf(const TMethodItem& method, const TCodeItem& item) {
    auto* other = dynamic_cast<const TMethodItem*>(&item);
    return other && other != &method && other->HasDirective(pdPartial) && other->Name == method.Name &&
           SameParamLists(other->Parameters, method.Parameters, lanCSharp);
}

// Itself, and the other half of a partial method
TItemList TCSharpModuleEditor::PartsOf(TCodeItem& item) const {
    TItemList parts{&item};
    auto* method = dynamic_cast<TMethodItem*>(&item);
    if (!method || !method->HasDirective(pdPartial)) return parts;
    const auto owner = method->Parent->GetFullArityName();
    for (auto* type : GetModule().AllItems())
        if (type->GetFullArityName() == owner)
            for (auto& child : type->Children)
                if (IsOtherHalf(*method, *child)) parts.push_back(child.get());
    return parts;
}

void TCSharpModuleEditor::WriteParameters(const TItemList& parts, const std::wstring& parameters) {
    for (auto* part : parts) {
        static_cast<TProcItem*>(part)->Parameters = parameters;
        RewriteDeclaration(*part);
    }
}

void TCSharpModuleEditor::ApplyParamChange(TParamWizardData& data, TProcItem& method) {
    TEditBracket edit(*this);
    CheckNewParameters(*this, method, data.ParamText, data.ParamName);
    const auto parts = PartsOf(method);
    for (auto* part : parts)
        RenameParameters(static_cast<TProcItem&>(*part), data.Renames, true);
    WriteParameters(parts, data.ParamText);
    Select(method);
}
