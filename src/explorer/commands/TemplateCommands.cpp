#include "engine/editor/TemplateCommands.h"
#include "explorer/commands/ExplorerCommands.h"
#include "explorer/ExplorerForm.h"
#include "wizards/templates/ClassTemplates.h"

// Members that become a template for other classes.

using namespace explorer_rules;
using TExplorer = TLWExplorerForm&;

static void CreateTemplate(TExplorer, TAt at) {
    const auto group = at.OneType();
    if (auto* type = dynamic_cast<TClassItem*>(group.Container))
        CreateClassTemplate(FrontModule().GetModuleEditor(), *type, group.Members);
}

static void ApplyTemplate(TLWExplorerForm& form, const std::wstring& file) {
    form.EnsureCurrent();
    auto* type = form.Selection().Class();
    if (type) InsertClassTemplate(FrontModule().GetModuleEditor(), type, file);
}

static constexpr TExplorerCommand OfTemplates[] = {
    {L"CreateClassTemplateAction", L"Create Class Template...", 0, TPicture::ClassTemplate, OnMembersOfClass,
     CreateTemplate},
    {L"RegisterClassTemplateAction", L"Register Class Template...", 0, TPicture::None, Always,
     [](TExplorer, TAt at) { RegisterTemplateFile(at.Language); }},
    {L"ApplyClassTemplateAction", L"Apply Class Template", 0, TPicture::None, InClass, nullptr},
};
std::span<const TExplorerCommand> TemplateCommands() { return OfTemplates; }

TMenu ClassTemplatesMenu(TLWExplorerForm& form, TAction& create, TAction& addFile, TAction& applyFile) {
    TItem apply(applyFile), open(L"Open Class Template file", {}), unregister(L"Unregister Class Template", {});
    apply.OnOpen = [&form](TMenu& menu) {
        menu = ApplyTemplateMenu(FrontModule().GetLanguage().Kind, [&form](auto& file) { ApplyTemplate(form, file); });
    };
    open.OnOpen = [](TMenu& menu) {
        menu = OpenTemplateMenu(FrontModule().GetLanguage().Kind,
                                [](auto& file) { FrontModule().EditorInterface().OpenModule(file); });
    };
    unregister.OnOpen = [](TMenu& menu) { menu = UnregisterTemplateMenu(FrontModule().GetLanguage().Kind); };
    return {apply, create, Line, addFile, unregister, open};
}
