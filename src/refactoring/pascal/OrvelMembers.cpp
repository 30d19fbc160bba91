#include "engine/editor/PropertyLinks.h"
#include "engine/text/CodeReader.h"
#include "refactoring/InheritedCode.h"
#include "refactoring/pascal/order/MemberPlacement.h"
#include "refactoring/templates/CodeSnippets.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/services/Preferences.h"

// Writing members: declarations, implementations, and the accessors and fields behind properties.

// A static class has no instances.
static void FitStaticClass(const TClassItem& type, TMemberItem& item) {
    if (!type.Directives.Has(cldStatic)) return;
    auto* field = dynamic_cast<TFieldItem*>(&item);
    if (field && field->FieldKind == fkInstance) field->FieldKind = fkStatic;
    if (auto* method = dynamic_cast<TMethodItem*>(&item)) method->SetClassMethod(true);
    if (auto* property = dynamic_cast<TPropertyItem*>(&item)) property->SetStatic(true);
}

int TOrvelEditor::LineFor(TClassItem& type, TMemberItem& member) {
    TMemberPlacement placement(*this, type);
    const size_t count = type.Children.size();
    const int line = placement.LineOf(member);
    auto* property = dynamic_cast<TPropertyItem*>(&member);
    if (!property) return line;
    TCodeItem* section = nullptr;   // that was made for it
    if (type.Children.size() > count)
        for (auto& child : type.Children)
            if (child->Kind == ckVisibility && child->LineNr == line - 1) section = child.get();
    TLineMarker below(*this, placement.LineBelowAccessors(*property, line));
    if (section && below.Line != line) DeleteEntityLines(*section);
    return below.Line;
}

int TOrvelEditor::WriteMember(TClassItem& type, TMemberItem& item, const TLines& prolog) {
    EnsureClassBlock(type);
    FitStaticClass(type, item);
    item.Indention = GetMemberIndention(type, item.Kind);
    const int line = InsertItemDeclaration(item, LineFor(type, item), prolog);
    EditResult.AddEntityLine(line);
    return line;
}

int TOrvelEditor::WriteMember(TClassItem& type, TMemberItem& item, TBasePrologEditor& prolog) {
    EnsureClassBlock(type);
    item.Indention = GetMemberIndention(type, item.Kind);
    prolog.Reformat(TBasePrologEditor::ItemIndent);
    return WriteMember(type, item, prolog.GetPrologLines());
}

// Implementations

int TOrvelEditor::InsertMethodImplementation(const TClassItem& type, TMethodItem& method, const TLines& prolog,
                                             const TLines& block) {
    const int line = GetMethodImplInsertLine(&type, method);
    auto& implementation = GetModule().Add<TMethodImplItem>();
    CopyDeclarationToImplementation(method, implementation);
    implementation.BaseClass = type.GetFullName();
    implementation.RefBaseClass = type.GetFullArityName();
    if (method.Parent) {   // it is no description, but lives as long as its implementation
        method.ImplRef = &implementation;
        implementation.DeclRef = &method;
    }
    return InsertRoutine(implementation, line, prolog, block);
}

void TOrvelEditor::SyncImplementations(TMethodItem& method) {
    for (auto* body : method.Bodies()) {   // one for each branch of a conditional
        CopyDeclarationToImplementation(method, *body);
        RewriteDeclaration(*body);
    }
}

// A bare "inherited" wants an ancestor with the same parameters.
std::wstring TOrvelEditor::ConstructorCall(const TMethodItem& method) const {
    auto* owner = dynamic_cast<const TClassItem*>(method.GetOwnerItem());
    if (owner && owner->ClassKind() == clRecord) return {};   // it has no ancestor
    return method.GetBindingKind() == bkOverride || !IsDelphi() ? L"inherited;" : L"inherited Create;";
}

std::wstring TOrvelEditor::GetDefaultMethodBody(const TMethodItem& method) const {
    if (method.MethodKind == mkConstructor) return ConstructorCall(method);
    const bool hasResult = method.HasResult() && !method.GetDataName().empty();
    const auto binding = method.GetBindingKind();
    const bool overrides = (binding == bkOverride && InheritsCode(method)) || binding == bkMessage;
    if (method.MethodKind == mkDestructor || overrides) {
        if (!hasResult) return L"inherited;";
        return Format(L"Result := inherited %s%s;", method.Name, method.GetParenthesizedParams());
    }
    return hasResult ? L"Result := ;" : L"";
}

std::wstring TOrvelEditor::GetNewMethodBody(const TMethodItem& method) const {
    if (auto* info = dynamic_cast<const TMethodInfoItem*>(&method)) return GenerateMethodImplementation(*info);
    const auto body = GetDefaultMethodBody(method);
    if (!Options.AddToDoItem) return body;
    const auto toDo = GetToDoText(*this, method.GetOwnerItem()->GetFullName() + L"." + method.Name);
    if (body.empty() || method.MethodKind == mkOperator) return toDo;
    const bool beginsInherited = body.find(L"inherited") != std::wstring::npos && method.MethodKind != mkDestructor;
    return beginsInherited ? body + L"\r\n" + toDo : toDo + L"\r\n" + body;
}

std::wstring TOrvelEditor::GenerateMethodImplementation(const TMethodInfoItem& method) const {
    TLines lines;
    if (!method.ImplementationSnippet.empty()) {
        auto macros = GetClassNameMacros(method);
        const auto arguments = method.GetParenthesizedParams();
        const bool hasResult = method.HasResult() && !method.GetDataName().empty();
        macros.Add(L"MemberName", method.Name);
        macros.Add(L"ReturnType", method.GetDataName());
        macros.Add(L"CallParams", arguments);
        macros.Add(L"CallInheritedMethod",
                   Format(L"%sinherited %s%s;", hasResult ? L"Result := " : L"", method.Name, arguments));
        macros.Add(L"DefaultMethodBody", GetDefaultMethodBody(method));
        lines = ExpandCodeSnippet(*this, MethodSnippets, method.ImplementationSnippet, &macros);
        TrimBlankLines(lines);
    }
    if (method.AddToDoItem) {   // where the user goes on, and destructors end with what is inherited
        const auto place = method.MethodKind == mkDestructor ? lines.begin() : lines.end();
        lines.insert(place, GetToDoText(*this, method.GetOwnerItem()->GetFullName() + L"." + method.Name));
    }
    return TrimRight(JoinLines(lines));
}

// Words that only Delphi needs

std::wstring TOrvelEditor::DefaultAncestor(TClassKind kind) const {
    return std::wstring(Language().GetClassifier(kind).DefaultAncestor);
}

// A record without sections: all of it is public.
bool TOrvelEditor::IsPlainRecord(const TClassItem& type) {
    return type.ClassKind() == clRecord && std::none_of(type.Children.begin(), type.Children.end(),
                                                        [](auto& child) { return child->Kind == ckVisibility; });
}

TVisibility TOrvelEditor::Adjusted(const TClassItem& type, TVisibility wanted) const {
    // Behind the variant part of a record there can be no section.
    if (IsPlainRecord(type) && (wanted == scPublic || type.HasVariantPart())) return scDefault;
    return Language().ValidVisibility(wanted, type.Classifier().Visibilities);
}

bool TOrvelEditor::IsFreeWord(const std::wstring& word) const {
    static constexpr std::wstring_view others[] = {L"file",    L"finalization", L"initialization", L"library",
                                                   L"package", L"program",      L"string"};
    return Language().Validator().IsValidIdentifier(word) && !Language().IsReservedWord(word) &&
           std::none_of(std::begin(others), std::end(others), [&](auto other) { return SameText(other, word); });
}

// "deprecated 'Use B'" is the word "deprecated".
static bool IsPhraseOf(std::wstring_view phrase, std::wstring_view word) {
    phrase = TrimView(phrase);
    return SameText(phrase.substr(0, phrase.find(L' ')), word);
}

void TOrvelEditor::SetWordAfter(TCodeItem& item, const std::wstring& word, bool present) {
    const auto phrases = SplitWords(item.WordsAfter, L";");
    const bool isThere = std::any_of(phrases.begin(), phrases.end(), [&](auto text) { return IsPhraseOf(text, word); });
    if (isThere == present) return;
    TLines words;
    for (auto phrase : phrases)
        if (!IsPhraseOf(phrase, word)) words.push_back(Trim(phrase) + L";");
    if (present) words.push_back(word + L";");
    item.WordsAfter = JoinStrings(words, L" ");
}

void TOrvelEditor::MakeOverloads(const TItemList& routines) {
    for (auto* item : routines) {
        auto* routine = dynamic_cast<TProcItem*>(item);
        if (!routine || routine->IsOverload()) continue;
        routine->SetOverload(true);
        if (!IsDelphi()) continue;
        SetWordAfter(*routine, L"overload", true);
        if (routine->LineNr >= 0) RewriteDeclaration(*routine);
    }
}

static TItemList OthersOfName(const TMethodItem& method) {
    TItemList others;
    auto* owner = method.GetOwnerItem();
    if (owner) owner->CollectItemsNamed(method.Name, others, ckMethod, false);
    std::erase(others, &method);
    return others;
}

void TOrvelEditor::MakeOverloadSiblings(const TMethodItem& method) { MakeOverloads(OthersOfName(method)); }

// Accessors

static std::wstring AccessorName(const TPropertyItem& property, TAccessor accessor) {
    return accessor == acRead ? property.GetReadMethodName() : property.GetWriteMethodName();
}

static TPascalPropertyEditLinks* EditLinksOf(TPropertyItem& property) {
    return dynamic_cast<TPascalPropertyEditLinks*>(&property.GetLinks());
}

static std::wstring WriterParams(TPropertyItem& property) {
    auto& links = static_cast<TPascalPropertyLinks&>(property.GetLinks());
    return PropertyWriterParams(property, links.SetterValueIsConst, links.SetterValueName);
}

static TCodeItem* FindAccessor(const TClassItem& type, TPropertyItem& property, TAccessor accessor) {
    const auto name = AccessorName(property, accessor);
    if (!property.IsIndexer()) return type.FindChildByScopedName(name);
    bool unique = true;
    return type.FindMethodOverload(name, accessor == acRead ? PropertyReaderParams(property) : WriterParams(property),
                                   unique);
}

static TVisibility AccessorVisibility(const TClassItem& type, TPropertyItem& property, TAccessor accessor) {
    auto& preferences = PreferencesOf(lanPascal);
    auto& language = type.GetLanguage();
    if (type.ClassKind() == clHelper || type.ClassKind() == clRecordHelper) return property.Visibility;
    if (property.UsesAddRemove && preferences.MulticastUsesEventVisibility) return property.Visibility;
    if (property.UsesAddRemove) return language.FromPreferences(preferences.MulticastMethodVisibility);
    auto* links = EditLinksOf(property);
    if (!links) return language.FromPreferences(preferences.AccessVisibility());
    return accessor == acRead ? links->ReadVisibility : links->WriteVisibility;
}

static void SetClassMethod(TMethodItem& method, bool isStatic, bool isDelphi) {
    method.SetClassMethod(isStatic);
    method.SetDirective(pdStatic, isStatic);
    if (isStatic) method.SetBindingKind(bkStatic);
    TOrvelEditor::SetWordAfter(method, L"static", isStatic && isDelphi);
}

void TOrvelEditor::AssignWriterSignature(TPropertyItem& property, TMethodItem& method) {
    method.MethodKind = mkProcedure;
    method.SetDataName({});
    SetClassMethod(method, property.IsStatic(), IsDelphi());
    if (!property.GetDataName().empty()) method.Parameters = WriterParams(property);
}

void TOrvelEditor::AssignAccessorFromProperty(TPropertyItem& property, TMethodItem& method, TAccessor accessor) {
    method.Name = AccessorName(property, accessor);
    if (accessor == acWrite || property.UsesAddRemove)
        AssignWriterSignature(property, method);
    else {
        method.MethodKind = mkFunction;
        if (!property.GetDataName().empty()) method.SetDataName(property.GetDataName());
        method.Parameters = PropertyReaderParams(property);
        SetClassMethod(method, property.IsStatic(), IsDelphi());
    }
    if (property.IsIndexer() && !OthersOfName(method).empty()) {
        MakeOverloadSiblings(method);
        MakeOverloads({&method});
    }
    if (auto* links = EditLinksOf(property)) {
        const auto binding = accessor == acRead ? links->ReadBinding : links->WriteBinding;
        method.SetBindingKind(binding);
        method.SetAbstract(binding == bkAbstract);
    }
    for (auto* body : method.Bodies())
        CopyDeclarationToImplementation(method, *body);
}

TDictionary TOrvelEditor::GetAccessorMacros(TPropertyItem& property) const {
    auto macros = GetClassNameMacros(property);
    macros.Add(L"PropertyName", property.Name);
    macros.Add(L"PropertyType", property.GetDataName());
    macros.Add(L"FieldName", property.GetStateFieldName());
    macros.Add(L"GetterName", property.GetReadMethodName());
    macros.Add(L"SetterName", property.GetWriteMethodName());
    macros.Add(L"WriteParam", static_cast<TPascalPropertyLinks&>(property.GetLinks()).SetterValueName);
    if (!property.HasDirective(prArray)) return macros;
    macros.Add(L"PropIndexCallParams", ArgumentListOf(property.ArrayStr, lanPascal));
    macros.Add(L"PropIndexType", TypeListOf(property.ArrayStr, lanPascal));
    return macros;
}

static std::wstring MulticastCode(TPropertyItem& property, TAccessor accessor) {
    const auto& handler = static_cast<TPascalPropertyLinks&>(property.GetLinks()).SetterValueName;
    return (accessor == acRead ? MulticastAddCode : MulticastRemoveCode)(property.GetStateFieldName(),
                                                                         property.GetDataName(), handler);
}

TMethodItem* TOrvelEditor::AddAccessor(TClassItem& type, TPropertyItem& property, TAccessor accessor,
                                       const TLines* block) {
    if (FindAccessor(type, property, accessor)) return nullptr;
    auto& method = type.Add<TMethodItem>();
    method.Visibility = Adjusted(type, AccessorVisibility(type, property, accessor));
    AssignAccessorFromProperty(property, method, accessor);
    WriteMember(type, method);
    if (!method.RequiresBody()) return &method;
    if (block) {
        InsertMethodImplementation(type, method, {}, *block);
        return &method;
    }

    std::wstring body;
    auto* links = EditLinksOf(property);
    if (property.UsesAddRemove)
        body = MulticastCode(property, accessor);
    else if (links) {
        const auto macros = GetAccessorMacros(property);
        const bool reads = accessor == acRead;
        body = JoinLines(ExpandCodeSnippet(*this, reads ? GetterSnippets : SetterSnippets,
                                           reads ? links->GetterSnippet : links->SetterSnippet, &macros));
    }
    InsertMethodBody(type, method, IsBlank(body) ? GetNewMethodBody(method) : TrimRight(body));
    return &method;
}

void TOrvelEditor::RewriteAccessor(TMethodItem& method) {
    for (auto* body : method.Bodies())
        RewriteDeclaration(*body);
    if (method.LineNr >= 0) RewriteDeclaration(method);
}

// By their places. Who is in both lists stays himself.
void TOrvelEditor::RenameParametersInBody(TMethodItem& method, const TParamList& before) {
    TRename renames;
    renames.OfLocal = true;
    const auto now = method.NewParamList();
    auto has = [](const TParamList& list, const std::wstring& name) {
        return std::any_of(list.Items.begin(), list.Items.end(), [&](auto& each) { return SameText(each.Name, name); });
    };
    for (size_t i = 0; i < std::min(now.Items.size(), before.Items.size()); i++) {
        const auto &from = before.Items[i].Name, &to = now.Items[i].Name;
        if (!has(now, from) && !has(before, to)) renames.Names.Add(from, to);
    }
    if (!renames.Names.empty()) RenameInRoutineBody(method, renames);
}

// State fields

void TOrvelEditor::AssignStateFieldFromProperty(const TPropertyItem& property, TFieldItem& field) const {
    if (!SameText(field.Name, property.GetStateFieldName())) field.Name = property.GetStateFieldName();
    field.FieldKind = property.IsStatic() ? fkStatic : fkInstance;
    if (!property.GetDataName().empty()) field.SetDataName(property.GetDataName());
}

void TOrvelEditor::AddStateField(TClassItem& type, TPropertyItem& property) {
    if (HasChildNamed(type, property.GetStateFieldName())) return;
    auto& field = type.Add<TFieldItem>();
    AssignStateFieldFromProperty(property, field);
    field.Visibility = Preferred(type, GetPreferences().StateFieldVisibility());
    WriteMember(type, field);
}

void TOrvelEditor::AddAccessors(TClassItem& type, TPropertyItem& property) {
    const auto& links = static_cast<const TPropertyLinks&>(property.GetLinks());
    if (links.Read.Kind == rwMethod) AddAccessor(type, property, acRead);
    if (links.Write.Kind == rwMethod) AddAccessor(type, property, acWrite);
    if (links.HasStateField || links.Read.Kind == rwField || links.Write.Kind == rwField) AddStateField(type, property);
}

void TOrvelEditor::InitPropertyLinks(const TClassItem& type, TPascalPropertyEditLinks& links) const {
    auto& preferences = GetPreferences();
    const bool canChoose = type.ClassKind() == clClass || type.ClassKind() == clRecord;
    links.SetterValueIsConst = preferences.PropConstWriteParam;
    links.SetterValueName = preferences.SetterParam();
    links.Read.Kind = canChoose ? preferences.DefaultReadAccess : rwMethod;
    links.Write.Kind = canChoose ? preferences.DefaultWriteAccess : rwMethod;
    if (canChoose) {
        links.GetterSnippet = preferences.PropReadSnippet;
        links.SetterSnippet = preferences.PropWriteSnippet;
    }
    links.HasStateField = preferences.PropStateField && type.Classifier().ChildKinds.Has(ckField);
    links.ReadVisibility = links.WriteVisibility = Preferred(type, preferences.AccessVisibility());
}
