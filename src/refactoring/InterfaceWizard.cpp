#include "refactoring/InterfaceWizard.h"
#include "refactoring/MethodMatch.h"
#include "shared/MessageServer.h"

std::vector<TPublished> TLWQInterfaceWizardOptions::Published() {
    constexpr std::pair<std::wstring_view, std::wstring_view> names[] = {
        {L"ExplicitlyImplementInterfaces", L"ImplementExplicit"},
        {L"InterfaceWizardStyle", L"InterfaceWizardStyle"},
        {L"ImplementInterfaceVisibility", L"MemberVisibility"}};
    std::vector<TPublished> published;
    for (auto& option : Wizard.Options().Published())
        for (auto& [optionName, name] : names)
            if (option.Name == optionName) published.push_back({std::wstring(name), option.Get, option.Set});
    return published;
}

void TLWQInterfaceWizard::Report(const TMemberItem& member, const std::wstring& message) const {
    LWQMsgSrv().AddMessageFmt(L"%s.%s: %s", member.GetContainerName(), member.Name, message);
}

// The map

static std::vector<TMethodKey> KeysOf(const TCodeItem& container, TCodeItemKind kind) {
    std::vector<TMethodKey> keys;
    for (auto& child : container.Children)
        if (child->Kind == kind) keys.push_back(MethodKeyOf(static_cast<TMemberItem&>(*child)));
    return keys;
}

void TLWQInterfaceWizard::MapMembers(TCodeItemKind kind) {
    auto wanted = KeysOf(Interface, kind), known = KeysOf(Type, kind);
    std::vector<TMethodKey> mapped;
    for (auto& [member, name] : ExplicitMembers(kind)) {
        mapped.push_back(MethodKeyOf(*member));
        mapped.back().Name = name;
        std::erase_if(known, [member = member](auto& key) { return key.Item == member; });
    }
    const auto language = Editor.LanguageId();
    for (auto& [classMember, interfaceMember] : MatchMethods(mapped, wanted, language)) {
        if (!classMember || !interfaceMember) continue;
        Items.push_back({classMember, interfaceMember, maNone, mmByMapping});
        std::erase_if(wanted, [member = interfaceMember](auto& key) { return key.Item == member; });
    }
    for (auto& [classMember, interfaceMember] : MatchMethods(known, wanted, language))
        if (interfaceMember) Items.push_back({classMember, interfaceMember, maNone, classMember ? mmByName : mmNone});
}

void TLWQInterfaceWizard::Decide(TMemberMapItem& item) const {
    if (!item.ClassMember)
        item.Action = ActionForNew(*item.InterfaceMember);
    else if (item.ClassMember->Kind == item.InterfaceMember->Kind && !Serves(*item.ClassMember, *item.InterfaceMember))
        item.Action = ActionForKnown(item);
}

void TLWQInterfaceWizard::BuildMaps() {
    Items.clear();
    for (auto kind : {ckMethod, ckProperty, ckEvent})
        MapMembers(kind);
    for (auto& item : Items)
        Decide(item);
}

// The work

bool TLWQInterfaceWizard::NeedsDialog() const {
    if (Options().InterfaceWizardStyle != idsShowNonTrivials) return Options().InterfaceWizardStyle == idsShowAlways;
    return std::any_of(Items.begin(), Items.end(),
                       [](auto& item) { return item.Action > maThroughAccessors && item.Match != mmNone; });
}

void TLWQInterfaceWizard::GenerateMembers() {
    BuildMaps();
    TLWQInterfaceWizardOptions options(*this);
    if (NeedsDialog() && !options.Edit()) throw EAbort();
    TItemList done;
    for (auto& item : Items) {
        bool stays = item.Action > maCorrect;
        if (item.Action == maCorrect) Correct(item);
        if (item.Action == maConflict) Report(*item.InterfaceMember, L"Unable to implement interface member");
        if (item.Action == maImplementExplicitly) stays = ImplementExplicitly(*item.InterfaceMember);
        if (!stays) done.push_back(item.InterfaceMember);
    }
    RemoveFromCopy(done);
}
