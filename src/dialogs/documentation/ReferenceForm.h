#pragma once
#include "controls/FilterBars.h"
#include "ui/Forms.h"

class TCodeItem;

// Asks for an entity of any module that the product knows: a link in documentation leads there.
class TLWReferenceForm : public TDialog {
public:
    explicit TLWReferenceForm(TSourceLanguageKind);                    // whose visibilities can be chosen
    void Select(const std::wstring& moduleName, const TLines& path);   // as much of the path as exists
    TLines SelectedPath() const;                                       // in its module; empty: the module itself
    void Accept() override;
    bool Key(TKey) override;

    TTreeView TreeView{*this};
    TButton NewBtn{*this, L"Import..."};
    TLabel FiltersLabel{*this, L"Filters"};
    TCodeItemFilter TypeFilter, MemberFilter;
    TScopeFilter VisFilter{*this};

private:
    void Fill();
    void AddEntities(TTreeNode&, const TCodeItem& container);
    bool IsShown(const TCodeItem&) const;
    void Expand(TTreeNode&);
    void Import();
};

// The chosen entity's names: Shop.Order.Total. Raises EAbort when the user changed his mind.
std::wstring SelectEntityLink(TSourceLanguageKind, const std::wstring& moduleName, const TLines& path);
