#include "sourcemodel/model/CodeItem.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "shared/text/Dictionary.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Module.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/model/Types.h"

TCodeItem::~TCodeItem() = default;

// Its place in the source

void TCodeItem::SetEndAt(int line, int pos) {
    HeaderEndLineValue = EndLineValue = line;
    HeaderEndPos = EndPos = pos;
}

int TCodeItem::GetHeaderEndLine() const {
    return HeaderEndLineValue == NoHeaderEnd ? -1 : std::max(HeaderEndLineValue, LineNr);
}

int TCodeItem::GetEndLine() const { return std::max(EndLineValue, GetHeaderEndLine()); }

bool TCodeItem::HasPositions() const { return ItemStartPos >= 1 && HeaderEndPos >= 1 && EndPos >= 1; }

void TCodeItem::ShiftLines(const TCodeItem* except, int fromLine, int delta) {
    if (this != except) ShiftOwnLines(fromLine, delta);
    for (auto& child : Children)
        child->ShiftLines(except, fromLine, delta);
}

void TCodeItem::ShiftOwnLines(int fromLine, int delta) {
    for (int* line : {&LineNr, &PrologLine, &HeaderEndLineValue, &EndLineValue})
        ShiftLine(*line, fromLine, delta);
    if (!BlockPos) return;
    ShiftLine(BlockPos->OpenLine, fromLine, delta);
    ShiftLine(BlockPos->CloseLine, fromLine, delta);
}

// The tree

TCodeItem& TCodeItem::AddChild(std::unique_ptr<TCodeItem> child) {
    TCodeItem& item = *child;
    item.Parent = this;
    if (!item.Language) item.Language = Language;
    Children.push_back(std::move(child));

    const TCodeItem* root = this;
    while (root->Parent)
        root = root->Parent;
    if (root->Kind == ckModule) item.EnterModule(*root->GetModule());
    return item;
}

void TCodeItem::EnterModule(TModuleItem& module) {
    for (auto& child : Children)
        child->EnterModule(module);
}

std::unique_ptr<TCodeItem> TCodeItem::RemoveChild(TCodeItem& child) {
    int index = IndexOfChild(child);
    if (index < 0) return nullptr;
    auto item = std::move(Children[size_t(index)]);
    Children.erase(Children.begin() + index);
    item->Parent = nullptr;
    return item;
}

void TCodeItem::ClearChildren() { Children.clear(); }

void TCodeItem::SetParent(TCodeItem& newParent) {
    if (Parent && Parent != &newParent) newParent.AddChild(Parent->RemoveChild(*this));
}

void TCodeItem::MoveToLast() {
    if (!Parent) return;
    auto& siblings = Parent->Children;
    auto at = siblings.begin() + GetIndex();
    std::rotate(at, at + 1, siblings.end());
}

void TCodeItem::SortChildren(const std::function<bool(const TCodeItem&, const TCodeItem&)>& before) {
    std::stable_sort(Children.begin(), Children.end(), [&](auto& a, auto& b) { return before(*a, *b); });
}

int TCodeItem::IndexOfChild(const TCodeItem& child) const {
    auto at = std::find_if(Children.begin(), Children.end(), [&](auto& c) { return c.get() == &child; });
    return at == Children.end() ? -1 : int(at - Children.begin());
}

TCodeItem* TCodeItem::GetSibling(int step) const {
    if (!Parent) return nullptr;
    int index = GetIndex() + step;
    return index >= 0 && index < Parent->GetChildCount() ? Parent->Children[size_t(index)].get() : nullptr;
}

// Its surroundings

std::wstring TCodeItem::GetOwnerItemName() const { return GetOwnerItem() ? GetOwnerItem()->Name : std::wstring(); }
std::wstring TCodeItem::GetContainerName() const { return Parent ? Parent->Name : std::wstring(); }

const TSourceLanguage& TCodeItem::GetLanguage() const {
    for (auto* item = this; item; item = item->GetOwnerItem())
        if (item->Language) return *item->Language;
    return Chrome();
}

TSourceLanguageKind TCodeItem::GetLanguageKind() const { return GetLanguage().Kind; }

TModuleItem* TCodeItem::GetModule() const {
    auto* item = const_cast<TCodeItem*>(this);
    while (item && item->Kind != ckModule)
        item = item->GetOwnerItem();
    return static_cast<TModuleItem*>(item);
}

std::wstring TCodeItem::GetModuleFileName() const {
    auto* module = GetModule();
    return module ? module->FileName : std::wstring();
}

TClassItem* TCodeItem::GetOwnerClass() const {
    auto* item = GetOwnerItem();
    while (item && !ClassKinds.Has(item->Kind))
        item = item->GetOwnerItem();
    return static_cast<TClassItem*>(item);
}

// Names

bool TCodeItem::SameName(std::wstring_view name) const { return GetLanguage().SameIdentifier(Name, name); }

std::wstring TCodeItem::QualifiedName(TCodeItems through, bool arity) const {
    auto nameOf = [&](const TCodeItem& item) -> const std::wstring& { return arity ? item.GetArityName() : item.Name; };
    std::wstring name = nameOf(*this);
    for (auto* owner = GetOwnerItem(); owner && through.Has(owner->Kind); owner = owner->GetOwnerItem())
        name = nameOf(*owner) + L"." + name;
    return name;
}

std::wstring TCodeItem::GetFullName() const { return QualifiedName(NameScopeKinds, false); }
std::wstring TCodeItem::GetClassQualifiedName() const { return QualifiedName(ClassKinds, false); }
std::wstring TCodeItem::GetFullArityName() const { return QualifiedName(NameScopeKinds, true); }

std::wstring TCodeItem::MakeArityName(std::wstring_view baseName, int paramCount) {
    std::wstring name(baseName);
    return paramCount > 0 ? name + L"<" + std::wstring(size_t(paramCount - 1), ',') + L">" : name;
}

std::wstring TCodeItem::UniqueChildName(const std::wstring& name) const {
    if (!HasChildNamed(*this, name)) return name;
    auto [base, generic, count] = GetLanguage().Validator().SplitGenericName(name);
    base.erase(base.find_last_not_of(L"0123456789") + 1);
    for (int number = 1;; number++) {
        auto free = base + std::to_wstring(number) + generic;
        if (!HasChildNamed(*this, free)) return free;
    }
}

int TCodeItem::CompareName(const TCodeItem& item) const {
    if (int order = GetLanguage().CompareIdentifiers(Name, item.Name)) return order;
    return &item == this ? 0 : GetLanguage().CompareIdentifiers(OverloadSignature(), item.OverloadSignature());
}

// Renaming and moving

void TCodeItem::ValidateRename(const std::wstring& oldName, const std::wstring& newName) const {
    GetLanguage().Validator().ValidateIdentifier(newName);
    CheckNameClash(oldName, newName);
}

void TCodeItem::CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const {
    auto* owner = GetOwnerItem();
    if (!IsAmongNames(oldName, newName, GetLanguage()) && owner && HasChildNamed(*owner, newName))
        throw EZERavuvException(Format(L"\"%s\" already exists", newName));
}

bool TCodeItem::CanMoveTo(const TCodeItem* newOwner) const {
    return !newOwner || !newOwner->FindChildByScopedName(Name);
}

static void Ask(const std::wstring& question, TMsgDlgType kind) {
    if (Prompts().Ask({.Text = question, .Answers = {TAnswer::Ok, TAnswer::Cancel}, .Kind = kind}) != TAnswer::Ok)
        throw EAbort();
}

void AskToGoOn(const std::wstring& question) { Ask(question, mtConfirmation); }
void AskWarning(const std::wstring& question) { Ask(question, mtWarning); }

// Finding

TCodeItem* TCodeItem::FindChild(std::wstring_view name, TCodeItems kinds) const {
    for (auto& child : Children)
        if (kinds.Has(child->Kind) && child->SameName(name)) return child.get();
    return nullptr;
}

TCodeItem* TCodeItem::FindChildByScopedName(std::wstring_view name) const {
    auto& language = GetLanguage();
    for (auto& child : Children)
        if (language.SameIdentifier(child->GetScopedName(), name)) return child.get();
    return nullptr;
}

void TCodeItem::CollectChildren(std::vector<TCodeItem*>& list, TCodeItems kinds) const {
    CollectItems(list, kinds, true);
}

template <class F>
static void Collect(const TCodeItem& item, std::vector<TCodeItem*>& list, bool nested, const F& fits) {
    for (auto& child : item.Children) {
        if (fits(*child)) list.push_back(child.get());
        if (nested && ContainerKinds.Has(child->Kind)) Collect(*child, list, nested, fits);
    }
}

void TCodeItem::CollectItems(std::vector<TCodeItem*>& list, TCodeItems kinds, bool nested) const {
    Collect(*this, list, nested, [&](auto& item) { return kinds.Has(item.Kind); });
}

void TCodeItem::CollectItemsNamed(std::wstring_view name, std::vector<TCodeItem*>& list, TCodeItems kinds,
                                  bool nested) const {
    Collect(*this, list, nested, [&](auto& item) { return kinds.Has(item.Kind) && item.SameName(name); });
}

TCodeItem* TCodeItem::FindItemAt(int line, int column) {
    if (LineNr < 0 || line < GetFirstLine() || line > GetEndLine()) return nullptr;
    std::pair bodyBegin(GetHeaderEndLine(), HeaderEndPos);
    if (BlockPos) bodyBegin = {BlockPos->OpenLine, BlockPos->OpenColumn};
    if (std::pair(line, column) < bodyBegin) return this;

    // Several declarations can share a line: the last one that has begun there wins.
    TCodeItem *first = nullptr, *begun = nullptr;
    for (auto& child : Children) {
        auto* found = child->FindItemAt(line, column);
        if (!found) continue;
        if (!first) first = found;
        if (found->ItemStartPos - 1 <= column) begun = found;
    }
    if (begun) return begun;
    return first ? first : this;
}

TCodeItem* TCodeItem::FindItemAtLine(int line) {
    if (LineNr < 0 || line < GetFirstLine() || line > GetEndLine()) return nullptr;
    for (auto& child : Children)
        if (auto* found = child->FindItemAtLine(line)) return found;
    return this;
}

TCodeItem* FindChildItemAt(TCodeItem& item, int line, int column) {
    auto* found = item.FindItemAt(line, column);
    return found == &item ? nullptr : found;
}

TCodeItem* FindChildItemAtLine(TCodeItem& item, int line) {
    auto* found = item.FindItemAtLine(line);
    return found == &item ? nullptr : found;
}

TCodeItem* FindEntityItem(TCodeItem* item) {
    if (!item || item->LineNr < 0) return nullptr;
    while (item->Parent && !ContainerKinds.Has(item->Parent->Kind))
        item = item->Parent;
    return EntityKinds.Has(item->Kind) ? item : nullptr;
}

TEntityAt FindEntityAt(TCodeItem& root, int line, int column) {
    auto* item = FindChildItemAt(root, line, column);
    if (!item) item = &root;
    auto* entity = item;
    for (; item && !ContainerKinds.Has(item->Kind); item = item->Parent) {
        if (auto* routine = dynamic_cast<TProcItem*>(item)) item = &routine->DeclOrSelf();
        entity = item;
    }
    return {entity, item};
}

// The declaration

void TCodeItem::SetIsPublic(bool value) { Visibility = value ? scPublic : GetLanguage().GetPrivateVisibility(); }

TModifiers TCodeItem::GetModifiers() const { return VisibilityToModifiers(Visibility); }
void TCodeItem::SetModifiers(TModifiers modifiers) { Visibility = ModifiersToVisibility(modifiers); }

void TCodeItem::AssignData(const TCodeItem& source) {
    Name = source.Name;
    Visibility = source.Visibility;
    HintDirectives = source.GetHintDirectives();
    Language = source.Language;
    TypeConstraints = source.TypeConstraints;
    ArityName = source.ArityName;
    WordsBefore = source.WordsBefore;
    WordsAfter = source.WordsAfter;
}

void TCodeItem::Assign(const TCodeItem& source) {
    AssignData(source);
    AuxText = source.GetAuxText();
    DocLines = source.DocLines;
    IsFavorite = source.IsFavorite;
    BadFormat = source.BadFormat;

    LineNr = source.LineNr;
    PrologLine = source.PrologLine;
    HeaderEndLineValue = source.HeaderEndLineValue;
    HeaderEndPos = source.HeaderEndPos;
    EndLineValue = source.EndLineValue;
    EndPos = source.EndPos;
    ItemStartPos = source.ItemStartPos;
    Indention = source.Indention;
    BlockPos = source.BlockPos;
}

std::vector<TPublished> TCodeItem::Published() {
    auto list = Publish<&TCodeItem::BadFormat, &TCodeItem::EndLineValue, &TCodeItem::EndPos,
                        &TCodeItem::HeaderEndLineValue, &TCodeItem::HeaderEndPos, &TCodeItem::Indention,
                        &TCodeItem::LineNr, &TCodeItem::Name, &TCodeItem::TypeConstraints, &TCodeItem::Visibility>(
        this);
    list.push_back({L"ChildCount", [this] { return ToText(GetChildCount()); }});
    list.push_back({L"Declaration", [this] { return GetDeclaration(); }});
    list.push_back({L"Kind", [this] { return ToText(Kind); }});
    list.push_back(Property(
        L"HintDirectives", [this] { return GetHintDirectives(); },
        [this](THintDirectives hints) { HintDirectives = hints; }));
    list.push_back(Property(
        L"IsPublic", [this] { return IsPublic(); }, [this](bool value) { SetIsPublic(value); }));
    list.push_back(Property(
        L"ItemStartPos", [this] { return ItemStartPos; }, [this](int column) { SetStartPos(column); }));
    list.push_back(Property(
        L"PrologLine", [this] { return PrologLine; }, [this](int line) { PrologLine = std::max(line, -1); }));
    return list;
}

void TCodeItem::WriteProperties(TDictionary& properties) const {
    for (auto& property : PropertiesOf(const_cast<TCodeItem&>(*this)))
        properties.Add(property.Name, property.Get());
    properties.AddInt(L"EndLine", EndLineValue);
    properties.AddInt(L"HeaderEndLine", HeaderEndLineValue);
}

void TCodeItem::WriteText(TDictionary& properties, std::wstring_view name, std::wstring_view text) {
    std::wstring line;
    for (wchar_t c : text) {
        if (c == '\n')
            line += L"\\L";
        else if (c == '\r')
            line += L"\\N";
        else
            line.append(c == '\\' ? 2 : 1, c);
    }
    properties.Add(name, line);
}
