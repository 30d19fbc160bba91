#include "product/CommandDialogs.h"
#include "dialogs/commands/RearrangeForms.h"
#include "dialogs/commands/UseUnitsForm.h"
#include "wizards/assembly/AssemblyImport.h"
#include "wizards/templates/ClassTemplates.h"

void TProductCommandDialogs::ShowEventInfoView() {
    if (!EventInfoView) EventInfoView = std::make_unique<TLWEventInfoForm>();
    EventInfoView->ShowView();
}
void TProductCommandDialogs::ShowOptions(const std::wstring& page) { ShowOptionsDialog(page, Save); }
void TProductCommandDialogs::OpenUnits() { ExecuteOpenUnitDialog(); }
std::wstring TProductCommandDialogs::ImportAssembly(TSourceLanguageKind language) {
    return ::ImportAssembly(language, FrameworkVersion);
}
TMenu TProductCommandDialogs::ClassTemplates(TSourceLanguageKind language,
                                             std::function<void(const std::wstring& name)> apply) {
    return ApplyTemplateMenu(language, apply);
}
bool TProductCommandDialogs::Rearrange(TCodeItem& container, TItemList& members, TItemList& implementations,
                                       TSet<TRearrangePart>& parts) {
    return EditOrder(container, members, implementations, parts);
}
