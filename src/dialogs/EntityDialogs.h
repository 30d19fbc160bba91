#pragma once
#include "controls/TypeNameEdit.h"
#include "dialogs/documentation/DocFrame.h"
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/model/Members.h"
#include "ui/Forms.h"

// What the dialogs of entities have in common. Each is a form that is made for one item: its constructor shows the item,
// Accept checks what the user has changed, and StoreToItem writes that into the item. So an item whose dialog was
// confirmed without a change is as it was before.
template <class TEntityForm, class TItem> bool EditInForm(TEditable& object) {
    auto& item = dynamic_cast<TItem&>(object);
    TDocumentedForm<TEntityForm> form(item);
    if (form.ShowModal() != mrOk) return false;
    form.StoreToItem(item);
    AddToHistories(form);
    return true;
}

// Who adds an entity should give it a better name than "NewMethod1".
void MarkDefaultName(const TCodeItem&, TEdit& name);

TLines SortedNames(TLines names);   // for a list to choose from: each of them once

// What the kind of type allows to which a member belongs.
const TClassifierKind& OwnerClassifier(const TCodeItem&);

// A choice that can't show every value says "no change" by the one that it was loaded with.
template <class T> void TakeIfChanged(T& value, const T& loaded, const T& chosen) {
    if (chosen != loaded) value = chosen;
}

// What the user's other choices rule out is no longer checked. What was loaded like that stays as it is.
void Allow(TCheckBox&, bool may);

// A type or a value that the user has changed stands inside of the declaration, and may not end it.
void CheckCode(TTextControl& field, const std::wstring& loaded, TSourceLanguageKind);
void CheckResultType(TTypeNameEdit& field, const std::wstring& loaded, TSourceLanguageKind);   // or none

void TakeOutBlanks(TTextControl& name);   // "IList<A, B>" keeps those between its arguments

// Checks the name of an item that may have changed; the item has all else already by which it is told from others.
void CheckNewName(const TCodeItem& item, TEdit& name);
// A property is told from others by the parameters of an indexer, too, which are checked as well.
void CheckNewProperty(const TPropertyItem&, TEdit& name, THistoryCombo& parameters, bool isIndexer);

// Code for accessors can name the state field, which then has to be there.
bool NeedsStateField(TSourceLanguageKind, std::wstring_view snippetType, const std::wstring& snippet);
