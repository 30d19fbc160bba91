#pragma once
#include "ui/Forms.h"

// A field for a name. What is typed is completed, and a list of all names that begin so opens below it. The focus stays
// here: the field hands the list its keys. A second button suggests a name.
class TDropDownEdit : public TEdit {
public:
    TDropDownEdit(TControl& owner, std::wstring label, std::wstring wizardHint);
    ~TDropDownEdit();
    bool AutoDropDown = true;   // the list opens while the user types
    bool Completes = true;      // what is typed, in the field itself
    bool ByName = true;         // the list has the order of the names, not that in which they come
    int DropDownCount = 12;     // so many names can be seen in it
    TEvent<> OnAccept;          // a name was taken from the list
    TEvent<> OnWizard;          // one was suggested
    void SetWizardButton(bool visible);
    void RunWizard();

    void DropDown();
    void CloseDropDown();
    bool DroppedDown() const;
    virtual void AcceptText(const std::wstring& label);   // as if the user had chosen it in the list

    bool Char(wchar_t) override;
    bool Key(TKey) override;
    void Update() override;
    void Changed(TAspect) override;

protected:
    virtual const TLines& Names() = 0;   // of those that begin as the text does, the first one completes it
    virtual const TLines* Labels() { return nullptr; }   // what the list shows for them, where that is more than a name
    virtual std::wstring Suggestion() = 0;
    void OnTyped() override { UpdateDropDown(); }

private:
    class TFieldButton;
    class TNameList;
    void PrepareCompletion() { Completions = Completes ? &Names() : nullptr; }
    void UpdateDropDown();
    void TakeText();
    std::unique_ptr<TFieldButton> Arrow, Wizard;
    std::unique_ptr<TNameList> List;
};
