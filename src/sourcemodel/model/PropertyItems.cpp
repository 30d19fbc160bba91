#include "sourcemodel/model/PropertyItems.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/services/ParamLists.h"
#include "sourcemodel/services/Preferences.h"

// Links

TClassItem* TPropLinksData::OwnerClass() const {
    auto* owner = Property.GetOwnerItem();
    return owner ? &dynamic_cast<TClassItem&>(*owner) : nullptr;
}

// Until the engine brings its own kinds, a property has links that find nothing.
template <TSourceLanguageKind Language> class TNoLinks : public TPropLinksData {
public:
    using TPropLinksData::TPropLinksData;
    TSourceLanguageKind LanguageKind() const override { return Language; }
};
template <class T> static std::unique_ptr<TPropLinksData> Make(TPropertyItem& property) {
    return std::make_unique<T>(property);
}

static TPropLinksData::TMake LinksMakers[] = {Make<TNoLinks<lanPascal>>, Make<TNoLinks<lanPascal>>,
                                              Make<TNoLinks<lanCSharp>>};

void TPropLinksData::Register(TSourceLanguageKind language, TMake make) { LinksMakers[language] = make; }

TPropLinksData& TPropertyItem::GetLinks() {
    auto language = GetLanguageKind();
    if (!Links || Links->LanguageKind() != language) {
        Links = LinksMakers[language](*this);
        Links->Update();
    }
    return *Links;
}

// Properties

TPropertyItem::~TPropertyItem() = default;

bool TPropertyItem::IsIndexer() const { return HasDirective(prArray) && (IsCSharp() || HasDirective(prDefaultArray)); }

bool TPropertyItem::RequiresAccessorBodies() const {
    if (Directives * TPropertyDirectives{prAbstract, prExternal, prAutoImplemented}) return false;
    auto* owner = dynamic_cast<TClassItem*>(GetOwnerItem());
    return !owner || owner->Classifier().MembersRequireBodies;
}

std::wstring TPropertyItem::GetArraySignature() const { return ParamSignature(ArrayStr, GetLanguageKind()); }
std::wstring TPropertyItem::GetArrayParamsText() const { return ArgumentListOf(ArrayStr, GetLanguageKind()); }

// Members can't share a name, so without a prefix they get the usual one.
static std::wstring AccessorName(const std::wstring TPreferences::*prefix, const std::wstring& name) {
    static const TPreferences usual(lanPascal);
    auto& wanted = PreferencesOf(lanPascal).*prefix;
    return WithPrefix(wanted.empty() ? usual.*prefix : wanted, name);
}

std::wstring TPropertyItem::MakeReadMethodName(bool usesAddRemove, const std::wstring& name) {
    return AccessorName(usesAddRemove ? &TPreferences::MulticastAddPrefix : &TPreferences::ReadMethodPrefix, name);
}

std::wstring TPropertyItem::MakeWriteMethodName(bool usesAddRemove, const std::wstring& name) {
    return AccessorName(usesAddRemove ? &TPreferences::MulticastRemovePrefix : &TPreferences::WriteMethodPrefix, name);
}

std::wstring TPropertyItem::GetStateFieldName() const { return PreferencesOf(GetLanguageKind()).StateFieldName(Name); }

TPropertyDuplicate TPropertyItem::DuplicateCode(const TCodeItem* owner, const std::wstring& newName) const {
    if (!owner) return pdupNone;
    auto& language = GetLanguage();
    bool indexer = IsIndexer();
    if (IsCSharp() && !indexer) return HasChildNamed(*owner, newName) ? pdupOtherItem : pdupNone;

    auto signature = GetArraySignature();
    auto result = pdupNone;
    for (auto& child : owner->Children) {
        auto* other = dynamic_cast<TPropertyItem*>(child.get());
        bool bothIndexers = indexer && other && other->IsIndexer();
        bool identical = bothIndexers && language.SameIdentifier(other->GetArraySignature(), signature);
        if (IsCSharp()) {   // all are named "this", so only the parameters count
            if (identical && other != this) return pdupIdenticalIndexer;
            continue;
        }
        if (!DeclaresName(*child, newName)) continue;
        if (!bothIndexers) return pdupOtherItem;
        result = std::max(result, identical ? pdupIdenticalIndexer : pdupIndexer);
    }
    return result;
}

void TPropertyItem::CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const {
    if (GetLanguage().SameIdentifier(oldName, newName)) return;
    switch (DuplicateCode(GetOwnerItem(), newName)) {
    case pdupNone: return;
    case pdupIndexer: return AskWarning(Format(L"An indexer property named %s already exists. Continue?", newName));
    case pdupIdenticalIndexer:
        return AskWarning(
            Format(L"An indexer property named %s with identical signature already exists. Continue?", newName));
    case pdupOtherItem: throw EZERavuvException(Format(L"\"%s\" already exists", newName));
    }
}

void TPropertyItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    auto& names = GetLanguage().Validator();
    if (!IsCSharp() || !IsIndexer())
        names.ValidateName(Kind, newName);
    else if (names.UnqualifiedName(newName) != L"this")
        throw EZERavuvException(L"Invalid indexer name");
    CheckNameClash(oldName, newName);
}

bool TPropertyItem::CanRename() const { return !IsCSharp() || !IsIndexer(); }
bool TPropertyItem::CanMoveTo(const TCodeItem* newOwner) const { return DuplicateCode(newOwner, Name) <= pdupIndexer; }

TCodeItem* TPropertyItem::FindItemAtLine(int line) {
    auto* found = TMemberItem::FindItemAtLine(line);
    return found && IsCSharp() && !RequiresAccessorBodies() ? this : found;
}

std::wstring TPropertyItem::GetDeclaration() const { return GetLanguage().GetPropertyDeclaration(*this); }

std::wstring TPropertyItem::GetSignature() const {
    if (!IsCSharp() && HasDirective(prOverride)) return Name + L" override";
    auto text = Name + (HasDirective(prArray) ? L"[" + ArrayStr + L"] " : L"") + L": " + GetDataName();
    return text + (HasDirective(prIndex) ? L" index " + IndexStr : L"");
}

void TPropertyItem::AssignData(const TCodeItem& source) {
    TMemberItem::AssignData(source);
    CopyFields<&TPropertyItem::Directives, &TPropertyItem::DefaultSpec, &TPropertyItem::ArrayStr,
               &TPropertyItem::ReadSpec, &TPropertyItem::WriteSpec, &TPropertyItem::UsesAddRemove,
               &TPropertyItem::DefaultStr, &TPropertyItem::ImplementsStr, &TPropertyItem::IndexStr,
               &TPropertyItem::NotifyStr, &TPropertyItem::StorageStr>(*this, source);
}

std::vector<TPublished> TPropertyItem::Published() {
    return Publish<&TPropertyItem::ArrayStr, &TPropertyItem::DefaultSpec, &TPropertyItem::DefaultStr,
                   &TPropertyItem::Directives, &TPropertyItem::ImplementsStr, &TPropertyItem::IndexStr,
                   &TPropertyItem::NotifyStr, &TPropertyItem::ReadSpec, &TPropertyItem::StorageStr,
                   &TPropertyItem::WriteSpec>(this, TMemberItem::Published());
}

std::wstring PropertyReaderParams(const TPropertyItem& property) {
    auto text = property.HasDirective(prArray) ? property.ArrayStr : L"";
    if (!property.HasDirective(prIndex)) return text;
    return text + (text.empty() ? L"Index: Integer" : L"; Index: Integer");
}

std::wstring PropertyWriterParams(const TPropertyItem& property, bool isConst, const std::wstring& valueName) {
    auto text = PropertyReaderParams(property);
    return text + (text.empty() ? L"" : L"; ") + (isConst ? L"const " : L"") + valueName + L": " +
           property.GetDataName();
}

// Events

bool TEventItem::RequiresAccessorBodies() const {
    // In C# one like a field has none
    return (!IsCSharp() || UsesAddRemove) && TPropertyItem::RequiresAccessorBodies();
}

std::wstring TEventItem::GetDeclaration() const { return GetLanguage().GetEventDeclaration(*this); }

void TEventItem::AssignData(const TCodeItem& source) {
    TPropertyItem::AssignData(source);
    CopyFields<&TEventItem::Initializer>(*this, source);
}

std::vector<TPublished> TEventItem::Published() {
    return Publish<&TEventItem::Initializer>(this, TPropertyItem::Published());
}

static std::wstring MulticastCode(const wchar_t* operation, const std::wstring& field, const std::wstring& delegateType,
                                  const std::wstring& handler) {
    return Format(L"%0:s := %1:s(System.Delegate.%2:s(System.Delegate(@%0:s), System.Delegate(@%3:s)));", field,
                  delegateType, operation, handler);
}

std::wstring MulticastAddCode(const std::wstring& field, const std::wstring& delegateType,
                              const std::wstring& handler) {
    return MulticastCode(L"Combine", field, delegateType, handler);
}

std::wstring MulticastRemoveCode(const std::wstring& field, const std::wstring& delegateType,
                                 const std::wstring& handler) {
    return MulticastCode(L"Remove", field, delegateType, handler);
}

// Fields

std::wstring_view FieldKindToText(TFieldKind kind) {
    static constexpr std::wstring_view words[] = {L"Instance Field", L"Static Field", L"Constant", L"resourcestring"};
    static_assert(HasEach<TFieldKind>(words));
    return words[kind];
}

std::wstring TFieldItem::GetDeclaration() const { return GetLanguage().GetFieldDeclaration(*this); }

std::wstring TFieldItem::GetSignature() const {
    if (!IsCSharp()) return GetDeclaration();
    return Name + L": " + GetDataName() + (Initializer.empty() ? L"" : L" = " + Initializer) + L";";
}

void TFieldItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    if (GetLanguage().SameIdentifier(oldName, newName)) return;
    bool named = false;
    for (size_t begin = 0, end; begin <= newName.size(); begin = end + 1) {
        end = std::min(newName.find(',', begin), newName.size());
        if (begin == end) continue;
        auto name = Trim(std::wstring_view(newName).substr(begin, end - begin));
        GetLanguage().Validator().ValidateName(ckField, name);
        CheckNameClash(oldName, name);
        named = true;
    }
    if (!named) throw EZERavuvException(Format(L"\"%s\" is not a valid field name identifier", newName));
}

void TFieldItem::AssignData(const TCodeItem& source) {
    TMemberItem::AssignData(source);
    CopyFields<&TFieldItem::FieldKind, &TFieldItem::Initializer, &TFieldItem::Directives>(*this, source);
}

std::vector<TPublished> TFieldItem::Published() {
    return Publish<&TFieldItem::Directives, &TFieldItem::FieldKind, &TFieldItem::Initializer>(this,
                                                                                              TMemberItem::Published());
}
