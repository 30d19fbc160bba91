#include "sourcemodel/languages/Languages.h"
#include "rtl/text/Words.h"
#include "sourcemodel/model/CodeItem.h"
#include <atomic>

bool ShowFullParameters = true;

TSourceLanguage::TSourceLanguage(TSourceLanguageKind kind, bool caseSensitive, const wchar_t* reservedWords)
    : Kind(kind), CaseSensitive(caseSensitive), ReservedWords(SplitWords(reservedWords)) {}

bool TSourceLanguage::IsReservedWord(std::wstring_view word) const {
    auto before = [&](std::wstring_view a, std::wstring_view b) { return CompareIdentifiers(a, b) < 0; };
    return std::binary_search(ReservedWords.begin(), ReservedWords.end(), word, before);
}

const TClassifierKind& TSourceLanguage::ClassifierOfItemKind(TCodeItemKind kind) const {
    if (kind == ckNameSpace) return NameSpaceClassifier(Kind);
    return kind == ckEnum ? EnumClassifier() : GetClassifier(ItemKindToClassKind(kind));
}

const TClassifierKind& TSourceLanguage::ClassifierOfText(std::wstring_view keyword) const {
    if (SameIdentifier(keyword, L"enum")) return EnumClassifier();
    if (SameIdentifier(keyword, L"namespace")) return NameSpaceClassifier(Kind);
    return GetClassifier(TextToClassKind(keyword, Kind));
}

// The first visibility that is allowed on the way down to private, then on the way up to public.
static TVisibility NearestVisibility(int wanted, TVisibilities allowed) {
    for (int v = wanted - 1; v >= scStrictPrivate; v--)
        if (allowed.Has(TVisibility(v))) return TVisibility(v);
    for (int v = std::min<int>(wanted, scStrictPrivate) + 1; v <= scPublic; v++)
        if (allowed.Has(TVisibility(v))) return TVisibility(v);
    return scDefault;
}

// Pascal

TChromeLanguage::TChromeLanguage()
    : TSourceLanguage(
          lanPascal, false,
          L"abstract and array as assembly async begin break case class const constructor continue delegate div do "
          L"downto else end ensure enum event except exit false finalizer finally flags for forward function if "
          L"implementation in inherited interface invariants is locking loop method mod module namespace new nil not "
          L"of old on operator or out partial private procedure property protected public raise readonly record "
          L"repeat require result sealed self set shl shr then to true try type unit until uses using var while with "
          L"xor") {}

TVisibilities TChromeLanguage::GetVisibilities() const {
    return {scDefault, scStrictPrivate, scPrivate, scStrictProtected, scProtected, scPublic, scPublished};
}

TVisibility TChromeLanguage::ValidVisibility(TVisibility wanted, TVisibilities allowed) const {
    if (allowed.Has(wanted)) return wanted;
    if (wanted == scPublished) wanted = scProtected;
    if (wanted == scProtected)
        for (auto v : {scProtected, scStrictProtected, scPrivate})
            if (allowed.Has(v)) return v;
    return NearestVisibility(wanted, allowed);
}

// Delphi

TDelphiLanguage::TDelphiLanguage()
    : TChromeLanguage(
          lanPascal, false,
          L"and array as asm begin break case class const constructor continue destructor dispinterface div do downto "
          L"else end except exit exports false finalization finally for function goto if implementation in inherited "
          L"initialization inline interface is label library mod nil not object of on or packed private procedure "
          L"program property protected public raise record repeat resourcestring result self set shl shr then "
          L"threadvar to true try type unit until uses var while with xor") {}

// Each one has the place of what Chrome calls the same, and those that only Delphi knows the places that are left.
std::wstring_view TDelphiLanguage::VisibilityToText(TVisibility visibility) const {
    static constexpr std::wstring_view words[] = {L"default",          L"private", L"strict private", L"protected",
                                                  L"strict protected", L"public",  L"published",      L"automated"};
    return words[visibility];
}

TVisibility TDelphiLanguage::FromPreferences(TVisibility visibility) const {
    switch (visibility) {
    case scPrivate: return scStrictPrivate;
    case scProtected: return scStrictProtected;
    case scPublished: return scPublic;
    default: return visibility;
    }
}

// C#

static constexpr std::array<TModifier, ModifierCount> DefaultModifiersOrder{
    mdInternal, mdProtected, mdPrivate, mdPublic, mdAsync,    mdStatic,   mdVirtual, mdAbstract,
    mdOverride, mdSealed,    mdNew,     mdExtern, mdReadOnly, mdVolatile, mdUnsafe};
static constexpr bool HasEachModifier() {   // a second one stands in the place of one that was forgotten
    TModifiers named;
    for (auto modifier : DefaultModifiersOrder) {
        if (named.Has(modifier)) return false;
        named = named + modifier;
    }
    return true;
}
static_assert(HasEachModifier());

TCSharpLanguage::TCSharpLanguage()
    : TSourceLanguage(
          lanCSharp, true,
          L"abstract as base bool break byte case catch char checked class const continue decimal default delegate do "
          L"double else enum event explicit extern false finally fixed float for foreach goto if implicit in int "
          L"interface internal is lock long namespace new null operator out override params private protected public "
          L"readonly ref return sbyte sealed short sizeof stackalloc static string struct switch this throw true try "
          L"typeof uint ulong unchecked unsafe ushort using virtual void volatile while"),
      ModifiersOrder(DefaultModifiersOrder) {}

const TIdentifierValidator& TCSharpLanguage::Validator() const {
    return LanguageMode() == clmCSharp1 ? Names1 : static_cast<const TIdentifierValidator&>(Names2);
}

TVisibilities TCSharpLanguage::GetVisibilities() const {
    return {scDefault, scStrictPrivate, scPrivate, scStrictProtected, scProtected, scPublic};
}

TVisibility TCSharpLanguage::ValidVisibility(TVisibility wanted, TVisibilities allowed) const {
    if (allowed.Has(wanted)) return wanted;
    if (wanted < scPublic) {
        if (wanted == scProtected && allowed.Has(scPrivate)) return scPrivate;
        return NearestVisibility(wanted, allowed);
    }
    if (wanted > scPublic && allowed.Has(scPublished)) return scPublished;
    return allowed.Has(scPublic) ? scPublic : scDefault;
}

void TCSharpLanguage::SetLanguageMode(TCSharpLanguageMode mode) {
    if (mode == LanguageMode()) return;
    {
        std::lock_guard lock(ParsingLock());
        SetCSharpLanguageMode(mode);
    }
    Notify();
}

std::wstring TCSharpLanguage::ModifiersToText(TModifiers modifiers) const {
    std::wstring text;
    for (auto modifier : ModifiersOrder)
        if (modifiers.Has(modifier) && (modifier != mdAsync || LanguageMode() >= clmCSharp5)) {
            text += ModifierToText(modifier);
            text += L' ';
        }
    return text;
}

std::wstring TCSharpLanguage::GetModifiersOrder() const {
    TModifiers all;
    for (auto modifier : ModifiersOrder)
        all = all + modifier;
    return Trim(ModifiersToText(all));
}

void TCSharpLanguage::SetModifiersOrder(std::wstring_view text) {
    TModifiers named;
    auto next = ModifiersOrder.begin();
    auto add = [&](TModifier modifier) {
        if (named.Has(modifier)) return;
        named = named + modifier;
        *next = modifier;
        ++next;
    };
    for (auto word : SplitWords(text, L" ,;"))
        if (TModifier modifier; IsModifierName(word, modifier)) add(modifier);
    bool asyncNamed = named.Has(mdAsync);
    for (auto modifier : DefaultModifiersOrder)
        add(modifier);

    // Older versions of the language don't list "async", so a text made by them says nothing of its place.
    auto async = std::find(ModifiersOrder.begin(), ModifiersOrder.end(), mdAsync);
    if (!asyncNamed) std::rotate(ModifiersOrder.begin(), async, async + 1);
}

bool TCSharpLanguage::IsModifierName(std::wstring_view text, TModifier& modifier) {
    for (int i = 0; i < ModifierCount; i++) {
        if (text != ModifierToText(TModifier(i))) continue;
        modifier = TModifier(i);
        return true;
    }
    return false;
}

TChromeLanguage& Chrome() {
    static TChromeLanguage language;
    return language;
}

TDelphiLanguage& Delphi() {
    static TDelphiLanguage language;
    return language;
}

TCSharpLanguage& CSharp() {
    static TCSharpLanguage language;
    return language;
}

static std::atomic<bool> IsDelphiAtHand = false;   // the parser's thread asks, too

TSourceLanguage& LanguageOfKind(TSourceLanguageKind kind) {
    if (kind == lanCSharp) return CSharp();
    return IsDelphiAtHand ? static_cast<TSourceLanguage&>(Delphi()) : Chrome();
}

void SetPascalAtHand(const TSourceLanguage& language) {
    if (language.Kind != lanCSharp) IsDelphiAtHand = language.IsDelphi();
}

TSourceLanguage& LanguageOf(const TCodeItem& item) {
    if (item.IsCSharp()) return CSharp();
    return item.GetLanguage().IsDelphi() ? static_cast<TSourceLanguage&>(Delphi()) : Chrome();
}

std::wstring HintDirectivesToText(THintDirectives hints, std::wstring_view separator) {
    std::wstring text;
    for (auto hint : {hdDeprecated, hdPlatform, hdLibrary, hdExperimental})
        if (hints.Has(hint)) text.append(text.empty() ? L"" : separator).append(HintDirectiveToText(hint));
    return text;
}

std::wstring HintDirectivesSuffix(THintDirectives hints, std::wstring_view separator) {
    return hints ? L" " + HintDirectivesToText(hints, separator) : L"";
}
