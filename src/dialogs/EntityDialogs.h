#pragma once
#include "sourcemodel/model/Members.h"
#include "ui/Forms.h"

// What the dialogs of entities have in common. Each is a form that is made for one item: its constructor shows the item,
// Accept checks what the user has changed, and StoreToItem writes that into the item. So an item whose dialog was
// confirmed without a change is as it was before.
template <class TEntityForm, class TItem> bool EditInForm(TEditable& object) {
    auto& item = dynamic_cast<TItem&>(object);
    TEntityForm form(item);
    if (form.ShowModal() != mrOk) return false;
    form.StoreToItem(item);
    AddToHistories(form);
    return true;
}

// Who adds an entity should give it a better name than "NewMethod1".
void MarkDefaultName(const TCodeItem&, TLabel&);

// Checks the name of an item that may have changed; the item has all else already by which it is told from others.
void CheckNewName(const TCodeItem& item, TEdit& name);
