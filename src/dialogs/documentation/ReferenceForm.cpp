#include "dialogs/documentation/ReferenceForm.h"
#include "controls/KindPictures.h"
#include "shared/files/FileUtil.h"
#include "sourcemodel/cache/ModuleCache.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Members.h"
#include "sourcemodel/parsers/ExplorerOptions.h"
#include "ui/FileDialogs.h"

static constexpr TCodeItems TypeKinds = ClassKinds + TCodeItems{ckEnum};
static constexpr TCodeItems LinkedMembers{ckDelegate, ckFunctionPointer, ckMethodReference, ckProcedure,
                                          ckField,    ckMethod,          ckProperty,        ckEvent};

TLWReferenceForm::TLWReferenceForm(TSourceLanguageKind language)
    : TDialog(L"Select link"), TypeFilter(*this, TypeKinds), MemberFilter(*this, LinkedMembers) {
    Name = L"LWReferenceForm";
    TreeView.Lines = 18;
    TreeView.Chars = 50;
    for (TFilterBar* bar : std::initializer_list<TFilterBar*>{&TypeFilter, &MemberFilter, &VisFilter})
        bar->Vertical = true;
    TypeFilter.SetEnabledKinds(TypeKinds);
    MemberFilter.SetEnabledKinds(LinkedMembers);
    TypeFilter.SetKinds(TypeKinds - TCodeItems{ckObject, ckDispInterface});
    MemberFilter.SetKinds(LinkedMembers);
    const auto visibilities = LanguageOfKind(language).GetVisibilities();
    VisFilter.SetVisibleScopes(visibilities);
    VisFilter.SetEnabledScopes(visibilities);
    VisFilter.SetScopes(visibilities + TVisibilities{scDefault});
    Layout = Row(TreeView, Column(NewBtn, FiltersLabel, Row(TypeFilter, MemberFilter, VisFilter), Space));

    TreeView.OnExpand = [this](TTreeNode& node) { Expand(node); };
    TreeView.OnActivate = [this] { Close(mrOk); };
    TypeFilter.OnChange = MemberFilter.OnChange = VisFilter.OnChange = [this] { Fill(); };
    NewBtn.OnClick = [this] { Import(); };
    Fill();
}

void TLWReferenceForm::Fill() {
    TreeView.Refill([this] {
        auto& modules = TreeView.Root.Add(L"parsed source modules", {.Picture = TPicture::Module, .Bold = true});
        modules.Expanded = true;
        std::vector<TModulePtr> sorted;
        for (auto& [place, module] : ModuleCache().All())
            sorted.push_back(module);
        std::ranges::stable_sort(sorted, TNoCase(), [](auto& module) { return ExtractFileName(module->FileName); });
        for (auto& module : sorted) {
            auto& node = modules.Add(ExtractFileName(module->FileName),
                                     {.Picture = TPicture::Namespace, .Item = module->ModuleId});
            node.Key = module->FileName;
            node.MayHaveNodes = true;
        }
    });
}

void TLWReferenceForm::Expand(TTreeNode& node) {
    auto module = node.Item > 0 ? ModuleCache().FindById(node.Item) : nullptr;
    if (!module || !node.Nodes.empty()) return;
    AddEntities(node, ModuleCache().GetParsedModule(*module));
    node.MayHaveNodes = false;
}

bool TLWReferenceForm::IsShown(const TCodeItem& item) const {
    if (item.Kind == ckNameSpace) return true;
    if (!(TypeFilter.Kinds() + MemberFilter.Kinds()).Has(item.Kind)) return false;
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    if (routine && routine->DeclRef) return false;   // the declaration is there
    return TypeKinds.Has(item.Kind) || item.Visibility == scAutomated || ShowsVisibilityOf(item, VisFilter.Scopes());
}

void TLWReferenceForm::AddEntities(TTreeNode& node, const TCodeItem& container) {
    for (auto& child : container.Children) {
        if (!IsShown(*child)) continue;
        auto& added = node.Add(child->Name, {.Picture = KindPicture(child->Kind)});
        if (child->Kind == ckNameSpace || ClassKinds.Has(child->Kind)) AddEntities(added, *child);
    }
}

static TTreeNode* FindNamed(TTreeNode& parent, std::wstring_view name) {
    for (auto& node : parent.Nodes)
        if (SameText(node.KnownAs(), name)) return &node;
    return nullptr;
}

void TLWReferenceForm::Select(const std::wstring& moduleName, const TLines& path) {
    auto module = ModuleCache().FindOrAdd(moduleName);
    if (!module) return;
    Fill();
    auto* node = FindNamed(TreeView.Root.Nodes.front(), module->FileName);
    for (auto& name : path) {
        TreeView.Expand(*node, true);
        auto* inner = FindNamed(*node, name);
        if (!inner) break;
        node = inner;
    }
    TreeView.Selected = node;
}

TLines TLWReferenceForm::SelectedPath() const {
    TLines path;
    for (const TTreeNode* node = TreeView.Selected; node && node->Item < 0; node = node->Parent)
        path.insert(path.begin(), node->Text);
    return path;
}

void TLWReferenceForm::Accept() {
    const TTreeNode* node = TreeView.Selected;
    if (!node || node->Parent == &TreeView.Root) TreeView.Refuse(L"No entity selected");
}

bool TLWReferenceForm::Key(TKey key) {
    if (key != kSpace || KeyControl() != &TreeView) return TDialog::Key(key);
    Close(mrOk);
    return true;
}

void TLWReferenceForm::Import() {
    static int filter = 1;   // who has chosen a language goes on with it
    TFileQuestion question{.Title = L"Import", .FilterIndex = &filter};
    for (auto language : {lanPascal, lanCSharp}) {
        std::wstring patterns;
        for (auto& extension : ExplorerOptions(language).Get().FileExtensions)
            patterns += (patterns.empty() ? L"*." : L";*.") + extension;
        question.Filter.push_back(language == lanCSharp ? L"C# source files" : L"Pascal source files");
        question.Filter.push_back(patterns);
    }
    question.Filter.insert(question.Filter.end(), {L"All Files", L"*.*"});
    if (auto file = FileDialogs().Open(question)) Select(*file, {});
}

std::wstring SelectEntityLink(TSourceLanguageKind language, const std::wstring& moduleName, const TLines& path) {
    TLWReferenceForm form(language);
    form.Select(moduleName, path);
    if (form.ShowModal() != mrOk) throw EAbort();
    return JoinStrings(form.SelectedPath(), L".");
}
