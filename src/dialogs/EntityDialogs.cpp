#include "dialogs/EntityDialogs.h"
#include "engine/editor/ModuleEditor.h"

void MarkDefaultName(const TCodeItem& item, TLabel& label) {
    auto* owner = item.GetOwnerItem();
    if (!owner || !TModuleEditor::HasDefaultName(*owner, item)) return;
    const TColor red = 0xFF0000;
    label.Color = red;
    label.Font = TFont{.Bold = true};
    label.Hint = L"Duplicate default name. Usually this should be changed";
}

void CheckNewName(const TCodeItem& item, TEdit& name) {
    name.SetFocus();   // there the user goes on when it is refused
    name.Text = Trim(*name.Text);
    if (*name.Text != item.Name) item.ValidateRename(item.Name, name.Text);
}
