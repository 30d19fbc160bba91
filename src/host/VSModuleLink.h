#pragma once
#include "session/ModuleLink.h"

// The link to the module in the front editor of the host.
class TVSModuleLink : public TLWQModuleLink {
public:
    explicit TVSModuleLink(TModuleEditors = {});
    bool EnsureModuleCurrent() override;
};

// What the host reports of its editors
void ModuleWasModified(const std::wstring& fileName);
void ModuleWasOpened(const std::wstring& fileName);
void ModuleWasClosed(const std::wstring& fileName);
