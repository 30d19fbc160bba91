#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/PropertyItems.h"
#include "sourcemodel/model/Types.h"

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
    return type.Name + L" = " + Word(ChromeVisibilityToText(type.Visibility), type.Visibility > scStrictPrivate);
}

static std::wstring ParamsAndResult(const std::wstring& parameters, const std::wstring& result) {
    return Between(L"(", parameters, L")") + Between(L": ", result, L"");
}

std::wstring TChromeLanguage::GetClassDeclaration(const TClassItem& item) const {
    auto& classifier = GetClassifier(item.ClassKind());
    std::wstring text = TypeHead(item);
    if (classifier.AllowsStyle) {
        text += Word(ClassAbstractSealedText(item.Directives));
        text += Word(L"partial", item.Directives.Has(cldPartial)) + Word(L"static", item.Directives.Has(cldStatic));
    }
    text += Word(L"packed", classifier.AllowsPacking && item.Directives.Has(cldPacked)) + Word(item.WordsBefore);
    text.append(classifier.KindText) += WordsAfter(item) + Between(L"(", item.AncestorText(), L")");
    if (item.ClassKind() == clHelper || item.ClassKind() == clRecordHelper)
        text += Between(L" for ", item.TypeText, L"");
    return text + Between(L" ", item.TypeConstraints, L";");
}

std::wstring TChromeLanguage::GetDelegateDeclaration(const TDelegateItem& item) const {
    auto kind = std::wstring(ChromeMethodKindToText(item.MethodKind));
    return TypeHead(item) + Word(item.WordsBefore) + kind + ParamsAndResult(item.Parameters, item.GetDataName()) +
           (item.OfObject ? L" of object;" : L";") + WordsAfter(item);
}

std::wstring TChromeLanguage::GetEnumDeclaration(const TEnumItem& item) const { return item.Name; }
std::wstring TChromeLanguage::GetEnumValueDeclaration(const TEnumValueItem& item) const { return item.Name + L","; }

std::wstring TChromeLanguage::GetEventDeclaration(const TEventItem& item) const {
    std::wstring text = Word(L"class", item.IsStatic()) + L"event " + item.Name + L": " + item.GetDataName();
    if (item.UsesAddRemove)
        text += L" add " + item.ReadSpec + L" remove " + item.WriteSpec;
    else
        text += Between(L" delegate ", item.ReadSpec, L"");
    return text + L";" + BindingDirectivesText(item.Directives) + WordsAfter(item);
}

std::wstring TChromeLanguage::GetFieldDeclaration(const TFieldItem& item) const {
    std::wstring text = item.Name;
    if (TFieldKinds{fkConst, fkResourceString}.Has(item.FieldKind))
        text += Between(L": ", item.GetDataName(), L"") + L" = " + item.Initializer;
    else
        text += L": " + item.GetDataName() + Between(L" := ", item.Initializer, L"");
    return text + L";" + (item.Directives.Has(foReadOnly) ? L" readonly;" : L"") + WordsAfter(item);
}

// Chrome's finalizers have no name of their own, Delphi's destructors have.
static std::wstring_view MethodWord(const TMethodItem& item) {
    bool isDestructor = item.MethodKind == mkDestructor && !SameText(item.Name, L"Finalize");
    return isDestructor ? MethodKindToText(mkDestructor) : ChromeMethodKindToText(item.MethodKind);
}

static std::wstring ExternalText(const TProcItem& item) {
    return item.HasDirective(pdExternal) ? L" external" + Between(L" ", item.ExternalSpec, L"") + L";" : L"";
}

std::wstring TChromeLanguage::GetMethodDeclaration(const TMethodItem& item) const {
    std::wstring text = Word(L"class", item.IsClassMethod()) + Word(MethodWord(item));
    auto* implementation = dynamic_cast<const TMethodImplItem*>(&item);
    if (implementation) text += implementation->BaseClass + (item.Name.empty() ? L"" : L".");
    text += item.Name + ParamsAndResult(item.Parameters, item.GetDataName()) + L";";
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
    return text + Words(directives, binding) + ExternalText(item) + Words(directives, words) + WordsAfter(item);
}

std::wstring TChromeLanguage::GetProcDeclaration(const TProcData& item) const {
    static constexpr TDirectiveText<TMethodDirective> before[] = {{pdUnsafe, L" unsafe;"}, {pdForward, L" forward;"}};
    static constexpr TDirectiveText<TMethodDirective> behind[] = {{pdAsync, L" async;"}, {pdLocked, L" locked;"}};
    return Word(item.WordsBefore) + Word(ChromeMethodKindToText(item.MethodKind)) + item.Name +
           ParamsAndResult(item.Parameters, item.GetDataName()) + L";" + Words(item.Directives, before) +
           ExternalText(item) + Words(item.Directives, behind) + WordsAfter(item);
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
