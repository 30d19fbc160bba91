/*
 * Finds an entity again in a newer parse of its module. Capture writes down its name, container,
 * signature, line and what stood beside it. Find weighs these against the new model, and Locate
 * captures the match at once, so each success becomes the basis for the next search. Name and
 * container are tried first, then an entity on the old line that may have been renamed, or a sole
 * namesake elsewhere when the container is gone.
 */
#include "session/history/BookMarks.h"
#include "rtl/text/Format.h"
#include "sourcemodel/cache/ModuleInfo.h"

// The comparison is strict: a highest severity of msgError itself does not pass, nor does a model
// that is no longer current.
bool IsWhole(const TModuleInfo& module) { return module.IsCurrent() && module.Messages().HighestSeverity() > msgError; }

static std::wstring NameOf(const TCodeItem& item) {
    auto name = item.Name;
    if (name.find(L'.') != name.npos) name = item.GetLanguage().Validator().UnqualifiedName(name);
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    bool isFinalizer = method && method->MethodKind == mkDestructor && item.IsCSharp();
    return isFinalizer ? L"~" + name : name;   // a constructor has the same name
}

static bool IsNamed(const TCodeItem& item, std::wstring_view name, const TSourceLanguage& language) {
    // A cheap test on the raw name comes first, without the ~ (substr starts at 1 or 0 here):
    // "~TFoo" is compared as "TFoo". A dotted name can't be judged this way and is left to NameOf.
    const auto bare = name.substr(name.starts_with(L'~'));
    const bool mayBe = language.SameIdentifier(item.Name, bare) || item.Name.find(L'.') != item.Name.npos;
    return mayBe && language.SameIdentifier(NameOf(item), name);   // which takes longer
}

// Of the declaration: the implementation may leave the parameters out.
static std::wstring SignatureOf(TCodeItem& item) {
    if (auto* routine = dynamic_cast<TProcItem*>(&item)) return routine->DeclOrSelf().GetParamSignature();
    auto* property = dynamic_cast<TPropertyItem*>(&item);
    return property && property->HasDirective(prArray) ? property->GetArraySignature() : std::wstring();
}

static std::wstring ParamsOf(TCodeItem& item) {
    if (auto* property = dynamic_cast<TPropertyItem*>(&item))
        return property->HasDirective(prArray) ? L"[" + property->GetArrayParamsText() + L"]" : L"";
    auto* routine = dynamic_cast<TProcItem*>(&item);
    if (!routine) return {};
    auto& declaration = routine->DeclOrSelf();
    auto params = declaration.GetParamsText();
    if (routine->IsCSharp() || declaration.IsOverload()) return L"(" + params + L")";
    return params.empty() ? L"( )" : L"(...)";
}

// Some stand in the model alone: a declaration that an implementation lacks.
static bool IsInSource(const TCodeItem& item) { return item.LineNr >= 0; }

// The item itself is among those counted. Without a parent the answer is -1, which the bookmark
// keeps as "not known".
template <class F> static int CountSiblings(const TCodeItem& item, const F& counts) {
    if (!item.Parent) return -1;
    return int(std::ranges::count_if(item.Parent->Children, [&](auto& other) {
        return other->Kind == item.Kind && IsInSource(*other) && counts(*other);
    }));
}

static size_t HashOfName(const TCodeItem& item) { return std::hash<std::wstring>()(NameOf(item)); }

static std::vector<size_t> NamesOfSiblings(const TCodeItem& item) {
    std::vector<size_t> names;
    // Called for its side effect, the count is dropped. Without a parent the list stays empty, and
    // MayBeRenamed then has nothing to compare.
    CountSiblings(item, [&](auto& other) {
        names.push_back(HashOfName(other));
        return true;
    });
    return names;
}

std::wstring TLWQCodeItemBookMark::GetDisplayText() const {
    return (Container.empty() ? L"" : Container + L"::") + Name + Params;
}

std::wstring TLWQCodeItemBookMark::PathOf(const TCodeItem& container) {
    // The module ends the recursion and adds no name: a type directly in it has the path "TOuter",
    // one inside that "TOuter:TInner".
    if (container.Kind == ckModule) return {};
    auto outer = container.Parent ? PathOf(*container.Parent) : std::wstring();
    return (outer.empty() ? L"" : outer + L":") + NameOf(container);
}

static std::wstring ContainerPathOf(const TCodeItem& item) {
    auto* body = dynamic_cast<const TMethodImplItem*>(&item);
    // Without a declaration to lead to the container, the last part of BaseClass has to do.
    if (body && !body->DeclRef) return body->GetLanguage().Validator().UnqualifiedName(body->BaseClass);
    auto* container = body ? body->DeclRef->Parent : item.Parent;
    return container ? TLWQCodeItemBookMark::PathOf(*container) : std::wstring();
}

static int CountNamesakes(const TCodeItem& item, int beforeLine = std::numeric_limits<int>::max()) {
    return CountSiblings(item, [&, name = NameOf(item), &language = item.GetLanguage()](auto& other) {
        return other.LineNr < beforeLine && IsNamed(other, name, language) &&
               ContainerPathOf(item) == ContainerPathOf(other);
    });
}

TCodeItem* TLWQCodeItemBookMark::Capture(TCodeItem* item) {
    auto* entity = FindEntityItem(item);
    if (!entity) return nullptr;
    auto* routine = dynamic_cast<TProcItem*>(entity);
    Kind = entity->Kind;
    Name = NameOf(*entity);
    Container = ContainerPathOf(*entity);
    Signature = SignatureOf(*entity);
    Params = ParamsOf(*entity);
    Line = entity->LineNr;
    HasImplementation = routine && routine->ImplRef;
    Siblings = NamesOfSiblings(*entity);
    Namesakes = CountNamesakes(*entity);
    Earlier = CountNamesakes(*entity, entity->LineNr);
    return entity;
}

// Calls the function for each item of these kinds in the module's types and namespaces.
template <class F> static void ForItems(TCodeItem& container, TCodeItems kinds, const F& take) {
    for (auto& child : container.Children) {
        if (kinds.Has(child->Kind) && IsInSource(*child)) take(*child);
        // A scope is entered even when it is not of the wanted kinds or not in the source itself.
        if (NameScopeKinds.Has(child->Kind)) ForItems(*child, kinds, take);
    }
}

static bool HasContainer(TCodeItem& root, const std::wstring& path) {
    bool found = path.empty();
    ForItems(root, NameScopeKinds, [&](auto& item) {
        found = found || root.GetLanguage().SameIdentifier(TLWQCodeItemBookMark::PathOf(item), path);
    });
    return found;
}

TCodeItem* TLWQCodeItemBookMark::Locate(TCodeItem& root) {
    auto* found = Find(root);
    return found ? Capture(found) : nullptr;
}

TCodeItem* TLWQCodeItemBookMark::Find(TCodeItem& root) const {
    auto& language = root.GetLanguage();
    // An implementation may come back as a ckMethod, and Capture then takes over that kind. The
    // reverse is not tried.
    const TCodeItems kinds = Kind == ckMethodImpl ? TCodeItems{ckMethodImpl, ckMethod} : TCodeItems{Kind};
    std::vector<TCodeItem*> named, here;
    ForItems(root, kinds, [&](auto& item) {
        if (!IsNamed(item, Name, language)) return;
        named.push_back(&item);
        if (language.SameIdentifier(ContainerPathOf(item), Container)) here.push_back(&item);
    });
    // A changed signature is accepted while there are no fewer namesakes than before. Of two
    // overloads one was edited: there are still 2, so the best match is taken. One was deleted: 1
    // is less than 2, and the other must not pass for it.
    if (auto* best = here.empty() ? nullptr : Best(here))
        if (SignatureOf(*best) == Signature || CountNamesakes(*best) >= Namesakes)
            return best;   // else an overload is gone
    if (HasContainer(root, Container)) return FindRenamed(root);
    return named.size() == 1 ? named.front() : nullptr;   // what is around it has another name now
}

TCodeItem* TLWQCodeItemBookMark::Best(const std::vector<TCodeItem*>& candidates) const {
    auto fitness = [this](TCodeItem* item) {
        auto* routine = dynamic_cast<TProcItem*>(item);
        // Both halves of a routine can share name and signature. With HasImplementation set, a
        // half that has a DeclRef is the wrong one; otherwise a half that has an ImplRef is.
        bool isThatHalf = !routine || !(HasImplementation ? routine->DeclRef : routine->ImplRef);
        bool isThatOne = Earlier < 0 ? item->LineNr == Line : CountNamesakes(*item, item->LineNr) == Earlier;
        return std::tuple(isThatHalf, SignatureOf(*item) == Signature, isThatOne);
    };
    if (candidates.size() == 1) return candidates.front();
    // Tuples compare from left to right: the right half outweighs the signature, and that
    // outweighs the position. The first candidate wins a tie. The list must not be empty.
    return *std::ranges::max_element(candidates, {}, fitness);
}

// Their number is the same, and its name is a new one. Else another one has only come to its place.
bool TLWQCodeItemBookMark::MayBeRenamed(const TCodeItem& item) const {
    if (Siblings.empty()) return true;
    const auto now = NamesOfSiblings(item);
    const auto name = HashOfName(item);
    // From A, B, C to A, X, C the number stays 3 and X is counted once instead of never: renamed.
    // If B was deleted and C moved up to its line, there are only 2, so C is not taken for B.
    return now.size() == Siblings.size() && std::ranges::count(now, name) > std::ranges::count(Siblings, name);
}

TCodeItem* TLWQCodeItemBookMark::FindRenamed(TCodeItem& root) const {
    TCodeItem* found = nullptr;
    ForItems(root, Kind, [&](auto& item) {
        // Only the line of the last capture counts, so a rename is recognized as long as the
        // entity has not moved since then.
        if (item.LineNr == Line && MayBeRenamed(item)) found = &item;
    });
    return found && root.GetLanguage().SameIdentifier(ContainerPathOf(*found), Container) ? found : nullptr;
}
