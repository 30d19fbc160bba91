#include "options/KnownModulesForm.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleCache.h"

enum : size_t { NameColumn, PathColumn };

static TListView::TRow PackageRow(const std::wstring& name) {
    TListView::TRow row{name, L"package module"};
    row.Picture = TPicture::Object;
    row.Check = TCheck::Off;
    return row;
}

TLWQKnownModulesForm::TLWQKnownModulesForm(TKnownModulesCache& cache) : TDialog(L"Known modules"), Cache(cache) {
    Name = L"TLWQKnownModulesForm";
    List.Name = L"Modules";
    List.Lines = 16;
    List.MultiSelect = List.OwnerSorts = true;
    List.SortBy = NameColumn + 1;
    List.OnColumnClick = [this] { Sort(); };
    List.OnEdit = [this](bool& may) { may = IsPackage(List.ItemIndex); };
    List.OnRename = [this](const std::wstring& name) {
        List.Rows.Edit([&](auto& rows) { rows[size_t(*List.ItemIndex)][NameColumn] = name; });
    };
    List.Menu = {Enable, Disable, Line, Exclude, Rename, Remove};
    EnableButton.Action = &Enable;
    DisableButton.Action = &Disable;
    Packages.DropDown = {Exclude, Rename, Remove};
    Layout = Column(List, Row(EnableButton, DisableButton, Packages));

    std::vector<TListView::TRow> rows;
    for (auto language : {lanUndefined, lanPascal, lanCSharp})
        for (auto& [file, module] : cache.Modules(language)) {
            TListView::TRow row{ExtractFileName(file), ExtractFilePath(file)};
            row.Picture = TPicture::Module;
            row.Check = module.Disabled ? TCheck::Off : TCheck::On;
            row.Item = int(Known.size());
            Known.push_back({language, file});
            rows.push_back(std::move(row));
        }
    for (auto& name : cache.ExcludedPackages)
        rows.push_back(PackageRow(name));
    List.Rows = std::move(rows);
    OnShow = [this] { Sort(); };   // as it was sorted last time
}

void TLWQKnownModulesForm::Update() {
    const bool isPackage = IsPackage(List.ItemIndex);
    Rename.Enabled = Remove.Enabled = isPackage;
    TDialog::Update();
}

// Known modules stand above packages, also when the order is reversed.
void TLWQKnownModulesForm::Sort() {
    const bool backwards = List.SortBy < 0;
    const size_t first = abs(List.SortBy) == PathColumn + 1 ? PathColumn : NameColumn;
    const size_t second = first == PathColumn ? NameColumn : PathColumn;
    List.Rows.Edit([=](auto& rows) {
        std::ranges::stable_sort(rows, [=](auto& a, auto& b) {
            const bool ofPackage = a.Item < 0;
            if (ofPackage != (b.Item < 0)) return !ofPackage;
            int order = CompareText(a[first], b[first]);
            if (!order) order = CompareText(a[second], b[second]);
            return backwards ? order > 0 : order < 0;
        });
    });
    List.Mark({}, -1);
}

void TLWQKnownModulesForm::CheckSelected(TCheck check) {
    List.Rows.Edit([&](auto& rows) {
        for (int row : List.Marked())
            rows[size_t(row)].Check = check;
    });
}

void TLWQKnownModulesForm::ExcludePackage() {
    List.Rows.Edit([](auto& rows) { rows.push_back(PackageRow(L"module")); });
    List.Select(List.RowCount() - 1);
    List.EditLabel();
}

void TLWQKnownModulesForm::RemovePackage() {
    List.Rows.Edit([this](auto& rows) { rows.erase(rows.begin() + List.ItemIndex); });
}

// Other modules may have become known meanwhile, and some may be gone.
void TLWQKnownModulesForm::Apply() {
    TLines packages;
    for (auto& row : *List.Rows) {
        const bool checked = row.Check == TCheck::On;
        if (row.Item < 0) {
            if (!checked) packages.push_back(row[NameColumn]);
            continue;
        }
        auto& [language, file] = Known[size_t(row.Item)];
        auto& modules = Cache.Modules(language);
        if (auto module = modules.find(file); module != modules.end() && module->second.Disabled == checked)
            module->second.SetDisabled(!checked);
    }
    Cache.ExcludedPackages.Assign(packages);
}

void ShowKnownModulesDialog() {
    auto& cache = ModuleCache().KnownModules;
    TLWQKnownModulesForm form(cache);
    if (form.ShowModal() == mrOk) form.Apply();
}
