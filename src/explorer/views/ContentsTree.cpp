#include "explorer/views/ContentsTree.h"
#include "controls/KindPictures.h"
#include "rtl/text/Format.h"
#include "rtl/text/Letters.h"
#include <algorithm>

static constexpr TCodeItems NodeKinds = ClassKinds + TCodeItems{ckModule, ckNameSpace, ckEnum};

TClassTreeBuilder::TClassTreeBuilder(TTreeNode& root, std::vector<TContentsNode>& nodes, TModuleItem& module,
                                     TDesignerInterface& designer, TContentsView view)
    : Root(root), Nodes(nodes), Module(module), Designer(designer), View(view) {}

TTreeNode& TClassTreeBuilder::Add(TTreeNode& parent, const std::wstring& text, TPicture picture, TContentsNode node) {
    const bool bold = node.Kind == nkItem && node.Item->BadFormat;
    auto& added = parent.Add(text, {.Picture = picture, .Bold = bold, .Item = int(Nodes.size())});
    added.Expanded = true;
    Nodes.push_back(node);
    return added;
}

void TClassTreeBuilder::Build() {
    if (View.Mode == dmHierarchy) return BuildHierarchy();
    if (Module.IsCSharp()) return AddItemTree(Root, Module, NodeKinds);
    AddItemTree(Root, Module, NodeKinds - TCodeItems{ckModule});
    AddModuleNode();
}

// In the order of the source

static std::vector<TCodeItem*> ChildrenOf(const TCodeItem& item, TCodeItems kinds, bool sorted) {
    std::vector<TCodeItem*> children;
    for (auto& child : item.Children)
        if (kinds.Has(child->Kind)) children.push_back(child.get());
    if (sorted) SortItems(children, CompareItemNames);
    return children;
}

void TClassTreeBuilder::AddItemTree(TTreeNode& parent, TCodeItem& item, TCodeItems kinds) {
    auto* node = &parent;
    if (auto* type = dynamic_cast<TClassItem*>(&item)) {
        node = &AddClass(parent, *type);
    } else if (kinds.Has(item.Kind)) {
        const std::wstring text = item.Kind == ckModule ? L"Module" : item.Name;
        node = &Add(parent, text, KindPicture(item.Kind), {.Item = &item});
        if (View.Regions) AddRegions(*node, Module.RootRegion, item);
    }
    for (auto* child : ChildrenOf(item, kinds, View.Mode == dmSorted))
        AddItemTree(*node, *child, kinds);
}

TTreeNode& TClassTreeBuilder::AddClass(TTreeNode& parent, TClassItem& item) {
    const bool designed = item.Kind == ckClass && Designer.IsDesignClass(item.Name);
    const auto picture = designed ? TPicture::OtherType : KindPicture(item.Kind);
    auto& node = Add(parent, ClassText(item), picture, {.Item = &item});
    if (View.Interfaces) {
        for (auto& name : item.GetInterfaceList())
            Add(node, name, TPicture::SupportedInterface, {.Kind = nkInterface, .ReferredKind = clInterface});
    }
    if (View.Regions) AddRegions(node, Module.RootRegion, item);
    return node;
}

std::wstring TClassTreeBuilder::ClassText(const TClassItem& item) const {
    const bool qualified = View.Mode == dmHierarchy && View.QualifyNestedClasses;
    return qualified ? item.GetClassQualifiedName() : item.Name;
}

// The regions that stand directly in an item, with those in them.
void TClassTreeBuilder::AddRegions(TTreeNode& parent, const TSourceRegion& within, const TCodeItem& owner) {
    for (auto& region : within.Regions) {
        if (region->FirstItem != &owner) {
            AddRegions(parent, *region, owner);
            continue;
        }
        auto& node = Add(parent, region->Name, TPicture::Region, {.Kind = nkRegion, .Region = region.get()});
        AddRegions(node, *region, owner);
    }
}

void TClassTreeBuilder::AddModuleNode() {
    auto& node = Add(Root, L"Module", TPicture::Module, {.Item = &Module});
    if (View.Regions) AddRegions(node, Module.RootRegion, Module);
    if (Module.IsCSharp()) return;
    for (auto* child : ChildrenOf(Module, View.ModuleSubItems, false)) {
        const auto picture = child->IsPublic() ? TPicture::Public : TPicture::Private;
        Add(node, child->GetSignature(), picture, {.Item = child});
    }
}

// By inheritance

void TClassTreeBuilder::BuildHierarchy() {
    std::vector<TCodeItem*> types;
    Module.CollectTypes(types, ClassKinds);
    std::vector<TClassItem*> classes;
    for (auto* type : types)
        classes.push_back(static_cast<TClassItem*>(type));
    std::ranges::stable_sort(classes, [](auto* a, auto* b) { return a->CompareName(*b) < 0; });

    auto key = [&](const std::wstring& name) { return Module.GetLanguage().CaseSensitive ? name : LowerLetters(name); };
    for (auto* item : classes)
        ClassesByName.emplace(key(item->GetArityName()), item);

    const auto ancestorOf = [this](const TClassItem& item) {
        return View.Ancestors ? Module.GetLanguage().Validator().UnqualifiedName(item.Ancestor) : std::wstring();
    };
    std::map<std::wstring, std::vector<TClassItem*>> roots;   // by their ancestor elsewhere; empty: they have none
    std::map<std::wstring, std::wstring> rootNames;
    for (auto* item : classes) {
        if (auto* ancestor = AncestorInModule(*item)) {
            Descendants[ancestor].push_back(item);
            continue;
        }
        const auto name = ancestorOf(*item);
        rootNames.emplace(key(name), name);
        roots[key(name)].push_back(item);
    }
    const auto below = [this](const std::wstring& ancestor, const TClassItem& first) -> TTreeNode& {
        if (ancestor.empty()) return Root;
        return Add(Root, ancestor, TPicture::Ancestor, {.Kind = nkAncestor, .ReferredKind = first.ClassKind()});
    };
    for (auto& [ancestor, descendants] : roots) {
        auto& parent = below(rootNames[ancestor], *descendants.front());
        for (auto* item : descendants)
            AddWithDescendants(parent, *item);
    }

    // What is left inherits from itself.
    for (auto* item : classes) {
        if (Placed.contains(item)) continue;
        Recursion = true;
        AddClass(below(ancestorOf(*item), *item), *item);
    }
    if (Module.IsCSharp())
        AddItemTree(Root, Module, NodeKinds - ClassKinds);
    else
        AddModuleNode();
}

// "class Stack : Collections.Stack" has its ancestor elsewhere, unless a type of the module has that whole name.
TClassItem* TClassTreeBuilder::AncestorInModule(const TClassItem& item) const {
    if (item.Ancestor.empty()) return nullptr;
    auto& language = Module.GetLanguage();
    auto& names = language.Validator();
    const auto name = names.UnqualifiedArityName(item.Ancestor);
    const auto qualifier = names.SplitQualifiedName(item.Ancestor).Qualifier;
    auto [first, last] = ClassesByName.equal_range(language.CaseSensitive ? name : LowerLetters(name));
    for (auto candidate = first; candidate != last; ++candidate) {
        if (candidate->second == &item) continue;
        if (qualifier.empty()) return candidate->second;
        const auto full = L"." + candidate->second->GetFullArityName();
        const auto wanted = L"." + qualifier + L"." + name;
        if (full.size() >= wanted.size() && language.SameIdentifier(full.substr(full.size() - wanted.size()), wanted))
            return candidate->second;
    }
    return nullptr;
}

void TClassTreeBuilder::AddWithDescendants(TTreeNode& parent, TClassItem& item) {
    if (!Placed.insert(&item).second) return;
    auto& node = AddClass(parent, item);
    for (auto* inner : ChildrenOf(item, ckEnum, false))
        Add(node, inner->Name, TPicture::Enumeration, {.Item = inner});
    for (auto* descendant : Descendants[&item])
        AddWithDescendants(node, *descendant);
}

// What is no entity

TTreeNode* TClassTreeBuilder::AddMessages(TMessagesItem& messages) { return AddMessagesTo(Root, messages); }

TTreeNode* TClassTreeBuilder::AddMessagesTo(TTreeNode& parent, TMessagesItem& messages) {
    if (messages.Messages.empty() && messages.Children.empty()) return nullptr;
    static constexpr TPicture pictures[] = {TPicture::Error, TPicture::Warning, TPicture::Info};
    auto text = messages.Category;
    if (messages.Children.empty()) text = Format(L"%s (%d)", text, int(messages.Messages.size()));
    auto& node = Add(parent, text, pictures[messages.HighestSeverity()], {.Kind = nkMessages, .Item = &messages});
    node.Key = messages.Category;   // the count changes while the user types
    for (auto& group : messages.Children)
        AddMessagesTo(node, static_cast<TMessagesItem&>(*group));
    return &node;
}

void TClassTreeBuilder::AddModuleSearch() {
    Add(Root, L"Module Search", TPicture::ModuleSearch, {.Kind = nkModuleSearch});
}
