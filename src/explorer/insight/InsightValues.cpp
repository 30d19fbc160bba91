#include "explorer/insight/InsightValues.h"
#include "controls/KindPictures.h"
#include "engine/EditorOptions.h"
#include "engine/text/CodeWrap.h"
#include "rtl/text/Format.h"

namespace {

// The selection, as the rules of the attributes see it.
struct TSelection {
    explicit TSelection(const TItemList& items) : Items(items), First(*items.front()) {
        for (auto* item : items)
            Kinds = Kinds + item->Kind;
    }
    bool IsWithin(TCodeItems kinds) const { return !(Kinds - kinds); }
    template <class F> bool Agree(F value) const {
        return std::ranges::all_of(Items, [&](auto* item) { return value(*item) == value(First); });
    }
    const TClassifierKind& Container() const;

    const TItemList& Items;
    TCodeItem& First;
    TCodeItems Kinds;
};

TCodeItemKind ContainerKindOf(const TCodeItem& item) {
    for (auto* parent = item.GetOwnerItem(); parent; parent = parent->GetOwnerItem())
        if (ContainerKinds.Has(parent->Kind)) return parent->Kind;
    return ckCustom;
}

// Entities of different containers have no common rules.
const TClassifierKind& TSelection::Container() const {
    const auto kind = ContainerKindOf(First);
    return First.GetLanguage().ClassifierOfItemKind(Agree(ContainerKindOf) ? kind : ckCustom);
}

constexpr TCodeItems MemberKinds{ckProcedure, ckField, ckMethod, ckProperty, ckEvent, ckResClause};
constexpr TCodeItems TypedKinds = DelegateKinds + TCodeItems{ckProcedure, ckField, ckMethod, ckProperty, ckEvent};
constexpr TCodeItems NamedKinds = TypedKinds + ClassKinds + TCodeItems{ckUnhandledType};
constexpr TCodeItems RoutineKinds{ckProcedure, ckMethod};

std::wstring TypeOf(const TCodeItem& item) {
    if (auto* property = dynamic_cast<TPropertyItem*>(item.Parent); property && item.Name == L"get")
        return TypeOf(*property);
    std::wstring type;
    if (auto* member = dynamic_cast<const TMemberItem*>(&item)) type = member->GetDataName();
    if (auto* delegate = dynamic_cast<const TDelegateItem*>(&item)) type = delegate->GetDataName();
    return type.empty() ? L"void" : type;
}

std::wstring ParametersOf(const TCodeItem& item) {
    if (auto* routine = dynamic_cast<const TProcItem*>(&item)) return routine->Parameters;
    auto* delegate = dynamic_cast<const TDelegateItem*>(&item);
    return delegate ? delegate->Parameters : std::wstring();
}

bool CanRename(const TSelection& at) {
    if (at.Items.size() != 1 || !at.IsWithin(NamedKinds)) return false;
    return at.First.CanRename() && !(at.First.IsCSharp() && dynamic_cast<TPropertyItem*>(at.First.Parent));
}

// Its button is always there.
TInsightAttribute NoVisibility() {
    return {.Hint = L"@Change visibility|Change visibility for selected entities",
            .Picture = TPicture::DefaultVisibility,
            .Visible = true};
}

TInsightAttribute VisibilityOf(const TSelection& at) {
    auto attribute = NoVisibility();
    auto& container = at.Container();
    if (!at.IsWithin(MemberKinds) || !container.HasMemberVisibility) return attribute;
    auto& language = at.First.GetLanguage();
    const auto allowed = container.Visibilities * language.GetVisibilities();
    for (int value = scDefault; value <= scAutomated; value++) {
        const auto visibility = TVisibility(value);
        if (!allowed.Has(visibility)) continue;
        attribute.Choices.push_back({std::wstring(language.VisibilityToText(visibility)), VisibilityPicture(visibility),
                                     at.First.Visibility == visibility,
                                     [=](auto& editor, auto& items) { editor.ChangeVisibility(items, visibility); }});
    }
    attribute.Enabled = true;
    attribute.Picture = VisibilityPicture(at.First.Visibility);
    attribute.Uniform = at.Agree([](auto& item) { return item.Visibility; });
    return attribute;
}

// Binding

struct TBindingChoice {
    const wchar_t* Caption;
    TPicture Picture;
};

TInsightAttribute CSharpBindingOf(const TSelection& at) {
    static constexpr TBindingChoice choices[] = {
        {L"Non Virtual", TPicture::NonVirtual}, {L"Virtual", TPicture::Virtual},
        {L"Override", TPicture::Override},      {L"Static", TPicture::Static},
        {L"Abstract", TPicture::Abstract},      {L"Override Abstract", TPicture::Abstract},
        {L"Override Sealed", TPicture::Sealed}};
    static constexpr TModifiers mask{mdAbstract, mdOverride, mdSealed, mdStatic, mdVirtual};
    TInsightAttribute attribute{.Hint = L"@Change binding|Change binding for selected methods and properties"};
    attribute.Visible = attribute.Enabled = at.IsWithin({ckMethod, ckProperty, ckEvent});
    if (!attribute.Visible) return attribute;
    const auto bindingOf = [](auto& item) { return ModifiersToCSharpBinding(item.GetModifiers()); };
    const auto current = bindingOf(at.First);
    int binding = cbNonVirtual;
    for (auto& [caption, picture] : choices) {
        const auto values = CSharpBindingToModifiers(TCSharpBinding(binding));
        const bool checked = binding == current;
        if (checked) attribute.Picture = picture;
        attribute.Choices.push_back(
            {caption, picture, checked, [=](auto& editor, auto& items) { editor.SetModifiers(items, values, mask); }});
        binding++;
    }
    attribute.Uniform = at.Agree(bindingOf);
    return attribute;
}

constexpr TMethodDirectives BindingDirectives{pdVirtual, pdDynamic, pdAbstract, pdMessage, pdOverride};

TInsightAttribute PascalBindingOf(const TSelection& at) {
    static constexpr struct {
        TBindingChoice Shown;
        TMethodDirectives Directives;
        TBindingKinds Needs;
    } choices[] = {
        {{L"Non Virtual", TPicture::NonVirtual}, {}, {}},
        {{L"Virtual", TPicture::Virtual}, pdVirtual, bkVirtual},
        {{L"Dynamic", TPicture::Dynamic}, pdDynamic, bkDynamic},
        {{L"Override", TPicture::Override}, pdOverride, bkOverride},
        {{L"Virtual Abstract", TPicture::Abstract}, {pdVirtual, pdAbstract}, bkAbstract},
        {{L"Dynamic Abstract", TPicture::Abstract}, {pdDynamic, pdAbstract}, {bkAbstract, bkDynamic}},
        {{L"Override Abstract", TPicture::Abstract}, {pdAbstract, pdOverride}, {bkAbstract, bkOverride}},
    };
    TInsightAttribute attribute{.Hint = L"@Change method binding|Change binding for selected methods"};
    attribute.Visible = at.Kinds == TCodeItems(ckMethod);
    if (!attribute.Visible) return attribute;

    const auto directivesOf = [](auto& item) { return static_cast<TMethodItem&>(item).Directives * BindingDirectives; };
    const auto current = directivesOf(at.First);
    const auto possible = at.Container().BindingKinds;
    const bool onlyOperators = std::ranges::all_of(
        at.Items, [](auto* item) { return static_cast<TMethodItem*>(item)->MethodKind == mkOperator; });
    attribute.Picture = current.Has(pdMessage) ? TPicture::Message : TPicture::NonVirtual;
    for (auto& [shown, directives, needs] : choices) {
        if (directives == current) attribute.Picture = shown.Picture;
        if (needs - possible || (onlyOperators && directives)) continue;
        attribute.Choices.push_back(
            {shown.Caption, shown.Picture, directives == current, [values = directives](auto& editor, auto& items) {
                 editor.SetMethodDirectives(items, values, BindingDirectives);
             }});
    }
    attribute.Enabled = attribute.Choices.size() > 1;
    attribute.Uniform = at.Agree(directivesOf);
    return attribute;
}

TInsightAttribute CallConventionOf(const TSelection& at) {
    TInsightAttribute attribute{.Hint = L"@Change calling convention|Change calling convention for selected methods",
                                .Picture = TPicture::CallConvention};
    attribute.Visible = attribute.Enabled = !at.First.IsCSharp() && at.IsWithin(RoutineKinds);
    if (!attribute.Visible) return attribute;
    const auto conventionOf = [](auto& item) { return static_cast<TProcItem&>(item).CallConvention; };
    for (int value = ccDefault; value <= ccFar; value++) {
        const auto convention = TCallConvention(value);
        attribute.Choices.push_back({std::wstring(CallConventionToText(convention)), attribute.Picture,
                                     conventionOf(at.First) == convention,
                                     [=](auto& editor, auto& items) { editor.SetCallConvention(items, convention); }});
    }
    attribute.Uniform = at.Agree(conventionOf);
    return attribute;
}

TInsightAttribute FieldKindOf(const TSelection& at) {
    static constexpr std::pair<TFieldKind, TPicture> kinds[] = {{fkInstance, TPicture::Field},
                                                                {fkStatic, TPicture::Static}};
    TInsightAttribute attribute{.Hint = L"@Change field type|Change field type for selected fields",
                                .Picture = TPicture::Field};
    const bool onlyFields = at.Kinds == TCodeItems(ckField);
    attribute.Visible = attribute.Enabled = onlyFields && at.Container().FieldKinds.Has(fkStatic);
    if (!attribute.Visible) return attribute;
    const auto kindOf = [](auto& item) { return static_cast<TFieldItem&>(item).FieldKind; };
    for (auto& [kind, picture] : kinds) {
        if (kindOf(at.First) == kind) attribute.Picture = picture;
        attribute.Choices.push_back({std::wstring(FieldKindToText(kind)), picture, kindOf(at.First) == kind,
                                     [kind = kind](auto& editor, auto& items) { editor.SetFieldKind(items, kind); }});
    }
    if (kindOf(at.First) == fkConst) attribute.Picture = TPicture::Constant;
    attribute.Uniform = at.Agree(kindOf);
    return attribute;
}

// Its only choice turns it over; entities that differ all become like the first one.
TInsightAttribute ModifierOf(const TSelection& at, TModifier modifier, const wchar_t* hint, TPicture picture) {
    TInsightAttribute attribute{.Hint = hint, .Picture = picture};
    attribute.Visible = attribute.Enabled = at.First.IsCSharp();
    const auto has = [=](auto& item) { return item.GetModifiers().Has(modifier); };
    attribute.Uniform = at.Agree(has);
    const bool wanted = has(at.First) != attribute.Uniform;
    attribute.Choices.push_back({L"", {}, has(at.First), [=](auto& editor, auto& items) {
                                     editor.SetModifiers(items, wanted ? TModifiers(modifier) : TModifiers(), modifier);
                                 }});
    return attribute;
}

TInsightAttribute SnippetOf(const TSelection& at) {
    TInsightAttribute attribute{.Hint = L"@Add code snippet|Add implementation code snippet to selected methods",
                                .Picture = TPicture::AddSnippet};
    attribute.Visible = at.Kinds == TCodeItems(ckMethod);
    attribute.Enabled = attribute.Visible && std::ranges::any_of(at.Items, [](auto* item) {
                            return static_cast<TMethodItem*>(item)->RequiresBody();
                        });
    return attribute;
}

// As much of the declaration as a hint can show.
std::wstring SummaryOf(const TCodeItem& item) {
    static constexpr size_t most = 8;
    auto& options = TModuleEditorOptions::ForLanguage(item.GetLanguageKind());
    TLines lines;
    for (auto& line : SplitLines(item.GetDeclaration()))
        for (auto& piece :
             WrapCode(line, item.GetLanguageKind(), options.WrapMargin, options.BlockIndention, options.IndentWidth()))
            lines.push_back(piece);
    if (const auto* type = item.GetOwnerClass()) lines.push_back(L"in " + type->GetClassQualifiedName());
    if (lines.size() > most) {
        lines[most - 1] = Format(L"... [truncated %d lines]", int(lines.size() - most + 1));
        lines.resize(most);
    }
    return JoinStrings(lines, L"\r\n");
}

std::wstring IdentityOf(const TCodeItem& item) {
    return Format(L"%d %s %s", int(item.Kind), item.GetFullArityName(), item.OverloadSignature());
}

}

TEntityInsight::TEntityInsight(const TItemList& items) {
    KindPicture = ::KindPicture(ckCustom);   // without one its button would read as text, and push the others away
    Summary = L"Entity declaration indicator - no entity selected";
    Visibility = NoVisibility();
    if (items.empty()) return;
    const TSelection at(items);
    for (auto* item : items)
        Entities.push_back(IdentityOf(*item));
    Language = at.First.GetLanguageKind();
    KindPicture = ::KindPicture(at.Agree([](auto& item) { return item.Kind; }) ? at.First.Kind : ckCustom);
    Summary = items.size() == 1 ? SummaryOf(at.First) : L"Entity declaration indicator - multiple entities selected";
    Summary += L"\r\n\r\nClick to locate " + at.First.Name;

    CanRename = ::CanRename(at);
    if (CanRename) {
        Name = at.First.Name;
        QualifiedName = at.First.GetClassQualifiedName();
    }
    HasType = at.IsWithin(TypedKinds);
    if (HasType) {
        Type = TypeOf(at.First);
        SameType = at.Agree(TypeOf);
    }
    HasParameters = at.IsWithin(RoutineKinds + TCodeItems{ckDelegate});
    if (HasParameters) {
        Parameters = ParametersOf(at.First);
        SameParameters = at.Agree(ParametersOf);
    }
    Visibility = VisibilityOf(at);
    Binding = Language == lanCSharp ? CSharpBindingOf(at) : PascalBindingOf(at);
    CallConvention = CallConventionOf(at);
    FieldKind = FieldKindOf(at);
    New = ModifierOf(at, mdNew, L"@Toggle new modifier|Toggle new modifier for selected entities", TPicture::New);
    Unsafe = ModifierOf(at, mdUnsafe, L"@Toggle unsafe modifier|Toggle unsafe modifier for selected entities",
                        TPicture::Unsafe);
    Snippet = SnippetOf(at);
}
