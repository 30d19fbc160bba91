#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/tokens/CodeText.h"

static std::wstring Word(std::wstring_view word, bool present = true) {
    return present && !word.empty() ? std::wstring(word) + L" " : L"";
}

static std::wstring Between(const wchar_t* before, const std::wstring& text, const wchar_t* after) {
    return text.empty() ? L"" : before + text + after;
}

template <class E> struct TDirectiveText {
    E Directive;
    const wchar_t* Text;
};
template <class E, size_t N> static std::wstring Words(TSet<E> directives, const TDirectiveText<E> (&table)[N]) {
    std::wstring text;
    for (auto& [directive, word] : table)
        if (directives.Has(directive)) text += word;
    return text;
}

static std::wstring WordsAfter(const TCodeItem& item) { return Between(L" ", item.WordsAfter, L""); }

static std::wstring TypeHead(const TCodeItem& type) {
    const bool hasVisibility = type.Visibility > scStrictPrivate && !type.GetLanguage().IsDelphi();
    return type.Name + L" = " + Word(ChromeVisibilityToText(type.Visibility), hasVisibility);
}

// Delphi writes default values with "=".
static std::wstring WithDelphiDefaults(const std::wstring& parameters) {
    if (parameters.find(L":=") == parameters.npos) return parameters;
    std::wstring text;
    size_t start = 0;
    for (auto tokens = CreateCodeTokenizer(parameters, lanPascal); tokens->NextToken() != tkEnd;) {
        if (!tokens->TokenIsSymbol(L":=")) continue;
        const size_t end = tokens->GetTextOffset();
        text += parameters.substr(start, end - 2 - start) + L"=";
        start = end;
    }
    return text + parameters.substr(start);
}

template <class T> static std::wstring ParamsAndResult(const T& item) {
    const std::wstring& parameters = item.Parameters;
    const bool isDelphi = item.GetLanguage().IsDelphi();
    return Between(L"(", isDelphi ? WithDelphiDefaults(parameters) : parameters, L")") +
           Between(L": ", item.GetDataName(), L"");
}

// Only Chrome has finalizers, and methods that are neither procedures nor functions.
template <class T> static std::wstring_view KindWord(const T& item) {
    if (!item.GetLanguage().IsDelphi()) return ChromeMethodKindToText(item.MethodKind);
    if (item.MethodKind != mkMethod) return MethodKindToText(item.MethodKind);
    return MethodKindToText(item.GetDataName().empty() ? mkProcedure : mkFunction);
}

std::wstring TChromeLanguage::GetClassDeclaration(const TClassItem& item) const {
    auto& classifier = GetClassifier(item.ClassKind());
    std::wstring text = TypeHead(item);
    std::wstring style;
    if (classifier.AllowsStyle) {
        style = Word(ClassAbstractSealedText(item.Directives));
        style += Word(L"partial", item.Directives.Has(cldPartial)) + Word(L"static", item.Directives.Has(cldStatic));
    }
    if (!IsDelphi()) text += style;
    text += Word(L"packed", classifier.AllowsPacking && item.Directives.Has(cldPacked)) + Word(item.WordsBefore);
    text += classifier.KindText;
    if (IsDelphi()) text += Between(L" ", Trim(style), L"");
    text += WordsAfter(item) + Between(L"(", item.AncestorText(), L")");
    if (item.ClassKind() == clHelper || item.ClassKind() == clRecordHelper)
        text += Between(L" for ", item.TypeText, L"");
    return text + Between(L" ", item.TypeConstraints, L";");
}

std::wstring TChromeLanguage::GetDelegateDeclaration(const TDelegateItem& item) const {
    return TypeHead(item) + Word(item.WordsBefore) + std::wstring(KindWord(item)) + ParamsAndResult(item) +
           (item.OfObject ? L" of object;" : L";") + WordsAfter(item);
}

std::wstring TChromeLanguage::GetEnumDeclaration(const TEnumItem& item) const { return item.Name; }
std::wstring TChromeLanguage::GetEnumValueDeclaration(const TEnumValueItem& item) const { return item.Name + L","; }

std::wstring TChromeLanguage::GetEventDeclaration(const TEventItem& item) const {
    const bool isProperty = IsDelphi() && !item.UsesAddRemove && !item.ReadSpec.empty();   // as its events are
    std::wstring text = Word(L"class", item.IsStatic()) + (isProperty ? L"property " : L"event ") + item.Name + L": " +
                        item.GetDataName();
    if (isProperty)
        text += L" read " + item.ReadSpec + L" write " + item.WriteSpec;
    else if (item.UsesAddRemove)
        text += L" add " + item.ReadSpec + L" remove " + item.WriteSpec;
    else
        text += Between(L" delegate ", item.ReadSpec, L"");
    return text + L";" + BindingDirectivesText(item.Directives) + WordsAfter(item);
}

static bool IsHint(std::wstring_view word) {
    for (auto hint : {hdDeprecated, hdPlatform, hdLibrary, hdExperimental})
        if (SameText(HintDirectiveToText(hint), word)) return true;
    return false;
}

// The words behind a field, whose hints stand before its ";": "FA: Integer deprecated 'why'; pinned;".
static std::wstring FieldEnd(const std::wstring& words, bool isReadOnly) {
    std::wstring hints, others = isReadOnly ? L" readonly;" : L"";
    size_t start = 0;
    bool isHint = false, isFirst = true;
    const auto tokens = CreateCodeTokenizer(words, lanPascal);
    while (tokens->NextToken() != tkEnd) {
        if (isFirst) isHint = IsHint(tokens->TokenText());
        isFirst = tokens->Is(';');
        if (!isFirst) continue;
        const size_t end = tokens->GetTextOffset();
        (isHint ? hints : others) += L" " + Trim(words.substr(start, end - start - isHint));
        start = end;
    }
    return hints + L";" + others;
}

std::wstring TChromeLanguage::GetFieldDeclaration(const TFieldItem& item) const {
    std::wstring text = item.Name;
    if (TFieldKinds{fkConst, fkResourceString}.Has(item.FieldKind))
        text += Between(L": ", item.GetDataName(), L"") + L" = " + item.Initializer;
    else
        text += L": " + item.GetDataName() + Between(L" := ", item.Initializer, L"");
    return text + FieldEnd(item.WordsAfter, item.Directives.Has(foReadOnly));
}

static std::wstring ExternalText(const TProcItem& item) {
    return item.HasDirective(pdExternal) ? L" external" + Between(L" ", item.ExternalSpec, L"") + L";" : L"";
}

// "dynamic" stands among the words behind, and Delphi wants "abstract" to follow it.
static std::wstring WithAbstract(const std::wstring& words) {
    const auto tokens = CreateCodeTokenizer(words, lanPascal);
    bool isDynamic = false;
    while (tokens->NextToken() != tkEnd) {
        isDynamic |= SameText(tokens->TokenText(), L"dynamic");
        if (!isDynamic || !tokens->Is(';')) continue;
        const size_t end = tokens->GetTextOffset();
        return L" " + words.substr(0, end) + L" abstract;" + words.substr(end);
    }
    return L" abstract;" + Between(L" ", words, L"");
}

std::wstring TChromeLanguage::GetMethodDeclaration(const TMethodItem& item) const {
    std::wstring text = Word(L"class", item.IsClassMethod()) + Word(KindWord(item));
    auto* implementation = dynamic_cast<const TMethodImplItem*>(&item);
    if (implementation) text += implementation->BaseClass + (item.Name.empty() ? L"" : L".");
    text += item.Name + ParamsAndResult(item) + L";";
    if (implementation) return text;

    static constexpr TDirectiveText<TMethodDirective> binding[] = {{pdReintroduce, L" reintroduce;"},
                                                                   {pdVirtual, L" virtual;"},
                                                                   {pdOverride, L" override;"},
                                                                   {pdAbstract, L" abstract;"}};
    static constexpr TDirectiveText<TMethodDirective> words[] = {{pdSealed, L" final;"},
                                                                 {pdUnsafe, L" unsafe;"},
                                                                 {pdAsync, L" async;"},
                                                                 {pdLocked, L" locked;"},
                                                                 {pdEmpty, L" empty;"}};
    auto directives = item.Directives;
    if (directives.Has(pdVirtual)) directives = directives - pdOverride;
    const bool isDynamic = directives.Has(pdAbstract) && directives.Has(pdDynamic);
    if (isDynamic) directives = directives - pdAbstract;
    return text + Words(directives, binding) + ExternalText(item) + Words(directives, words) +
           (isDynamic ? WithAbstract(item.WordsAfter) : WordsAfter(item));
}

std::wstring TChromeLanguage::GetProcDeclaration(const TProcData& item) const {
    static constexpr TDirectiveText<TMethodDirective> before[] = {{pdUnsafe, L" unsafe;"}, {pdForward, L" forward;"}};
    static constexpr TDirectiveText<TMethodDirective> behind[] = {{pdAsync, L" async;"}, {pdLocked, L" locked;"}};
    return Word(item.WordsBefore) + Word(KindWord(item)) + item.Name + ParamsAndResult(item) + L";" +
           Words(item.Directives, before) + ExternalText(item) + Words(item.Directives, behind) + WordsAfter(item);
}

// "read" alone is a whole accessor; any other text follows the word.
static std::wstring Accessor(const std::wstring& word, const std::wstring& spec) {
    return spec == word ? L" " + word : Between((L" " + word + L" ").c_str(), spec, L"");
}

std::wstring TChromeLanguage::GetPropertyDeclaration(const TPropertyItem& item) const {
    std::wstring text = Word(L"class", item.IsStatic()) + L"property " + item.Name;
    if (item.HasDirective(prArray)) text += L"[" + item.ArrayStr + L"]";
    text += Between(L": ", item.GetDataName(), L"") + Between(L" index ", item.IndexStr, L"");
    text += Accessor(item.UsesAddRemove ? L"add" : L"read", item.ReadSpec);
    text += Accessor(item.UsesAddRemove ? L"remove" : L"write", item.WriteSpec) + Between(L" ", item.WordsBefore, L"") +
            L";";
    text += BindingDirectivesText(item.Directives);
    if (item.HasDirective(prNotify)) text += L" notify" + Between(L" ", item.NotifyStr, L"") + L";";
    text += Between(L" implements ", item.ImplementsStr, L";");
    return text + (item.HasDirective(prDefaultArray) ? L" default;" : L"") + WordsAfter(item);
}

std::wstring TChromeLanguage::GetUsesDeclaration(const TUsesClause& item) const {
    return L"uses " + item.UsesList + L";";
}

std::wstring TChromeLanguage::BindingDirectivesText(TPropertyDirectives directives) {
    static constexpr TDirectiveText<TPropertyDirective> words[] = {{prReintroduce, L" reintroduce;"},
                                                                   {prVirtual, L" virtual;"},
                                                                   {prAbstract, L" abstract;"},
                                                                   {prOverride, L" override;"},
                                                                   {prSealed, L" final;"}};
    return Words(directives - (directives.Has(prVirtual) ? prOverride : prAbstract), words);
}
