#pragma once
#include "dialogs/documentation/DocEdits.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/CodeItem.h"

// The documentation page of an entity's dialog. An entity that can't be documented has none.
class TLWQDocFrame : public TPage {
public:
    TLWQDocFrame(TPageControl&, const TCodeItem&, std::function<TDocMacros()> describe);
    TDocEdits Edits;

    void Update() override;

private:
    TToolBar Toolbar;
    TAction GoToOneLiner{*this, L"One liner", kCtrl | kAlt | '1', [this] { Edits.OneLinerEdit.Enter(); }};
};

// The pages of a dialog that may have none: all that is in it goes to the first page then.
class TDialogPages {
public:
    TDialogPages(TDialog&, const std::wstring& caption);
    ~TDialogPages();
    TPageControl PageControl;

private:
    TDialog& Dialog;
    TPage First;
};

// The dialog of an entity with its documentation.
template <class TEntityForm> class TDocumentedForm : public TEntityForm {
public:
    template <class TItem> explicit TDocumentedForm(TItem& item) : TEntityForm(item) {
        if (!item.DocComment) return;
        auto describe = [this, &item] { return Describe(item); };
        if constexpr (requires { this->PageControl; }) {
            DocFrame.emplace(this->PageControl, item, describe);
            auto& pages = this->PageControl.Pages;
            std::rotate(pages.begin() + 1, pages.end() - 1, pages.end());   // it follows the entity's own page
        } else {
            std::wstring caption(KindCaption(item.Kind, item.GetLanguageKind()));
            if constexpr (requires { TEntityForm::PageCaption; }) caption = TEntityForm::PageCaption;
            Pages.emplace(*this, caption);
            DocFrame.emplace(Pages->PageControl, item, describe);
        }
    }
    void Accept() override {
        TEntityForm::Accept();
        if (DocFrame) DocFrame->Edits.Check();
    }
    template <class TItem> void StoreToItem(TItem& item) {
        TEntityForm::StoreToItem(item);
        if (DocFrame) DocFrame->Edits.Store();
    }

private:
    // As the user has described it by now, where the dialog has a field for that.
    TDocMacros Describe(const TCodeItem& item) const {
        TDocMacros macros(item);
        if constexpr (requires { this->NameEdit; }) macros.SetName(*this->NameEdit.Text);
        if constexpr (requires { this->EventNameEdit; }) macros.SetName(*this->EventNameEdit.Text);
        if constexpr (requires { this->TypeEdit; }) macros.TypeName = *this->TypeEdit.Text;
        if constexpr (requires { this->DataNameCombo; }) macros.TypeName = *this->DataNameCombo.Text;
        auto setVisibility = [&](auto& picker) {
            macros.Visibility = item.GetLanguage().VisibilityToText(picker.GetVisibility());
        };
        if constexpr (requires { this->VisibilitySelector; }) setVisibility(this->VisibilitySelector);
        if constexpr (requires { this->VisibilityCombo; }) setVisibility(this->VisibilityCombo);
        if constexpr (requires { this->Parameters.GetParameters(); })
            macros.Parameters = this->Parameters.GetParameters();
        if constexpr (requires { this->ArrayEdit; }) macros.Parameters = *this->ArrayEdit.Text;
        return macros;
    }

    std::optional<TDialogPages> Pages;
    std::optional<TLWQDocFrame> DocFrame;
};
