#include "engine/EditData.h"

std::vector<TPublished> TRenameScopeData::Published() {
    using T = TRenameScopeData;
    return Publish<&T::BaseClass, &T::FormerName, &T::IncludeProlog, &T::MemberKind, &T::NewName, &T::PlainText,
                   &T::RenameScope>(this);
}

const TPastePrototypeSettings& DefaultPasteSettings() {
    static const TPastePrototypeSettings settings;
    return settings;
}

std::vector<TPublished> TIndexerImplementation::Published() {
    using T = TIndexerImplementation;
    return Publish<&T::CtorCode, &T::Description, &T::DtorCode, &T::FileName, &T::GetterCode, &T::SetterCode>(this);
}

// A member that is being described belongs to its future class.
static void Describe(TMemberItem& item, TCodeItem* owner, TCreationalWizardData& data) {
    item.DetachedOwner = owner;
    if (owner) item.SetLanguage(&owner->GetLanguage());
    data.Members.emplace_back(item);
    data.OnGetClassItem = [&item] { return dynamic_cast<TClassItem*>(item.GetOwnerItem()); };
}

TFieldEditInfo::TFieldEditInfo(TCodeItem* owner, TDesignerInterface& designer) : Creational(nullptr, designer) {
    Describe(*this, owner, Creational);
}

TPropertyEditInfo::TPropertyEditInfo(TCodeItem* owner, TDesignerInterface& designer) : Creational(nullptr, designer) {
    Describe(*this, owner, Creational);
}
