#include "engine/editor/ModelCheck.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include <map>
#include <stdexcept>

namespace {
using TItemsByPath = std::multimap<std::wstring, const TCodeItem*>;
}

static void AddItems(const TCodeItem& parent, const std::wstring& path, TItemsByPath& items) {
    for (auto& child : parent.Children) {
        auto name = path + L"/" + std::to_wstring(child->Kind) + L" " + child->GetScopedName();
        items.emplace(name, child.get());
        AddItems(*child, name, items);
    }
}

void CheckShiftedLines(const TModuleItem& model, const TLines& text, const TCodeItem* except) {
    auto explorer = NewExplorer(model.GetLanguageKind());
    explorer->Explore(JoinLines(text));
    TItemsByPath known, fresh;
    AddItems(model, {}, known);
    AddItems(*explorer->ModuleItem, {}, fresh);
    for (auto& [path, item] : known) {
        if (item == except || item->LineNr < 0 || known.count(path) != 1 || fresh.count(path) != 1) continue;
        int line = fresh.find(path)->second->LineNr;
        if (line >= 0 && line != item->LineNr)   // -1: only its implementation is left
            throw std::logic_error("the model has " + Utf8(path) + " in line " + std::to_string(item->LineNr) +
                                   ", the text in " + std::to_string(line));
    }
}
