#include "engine/csharp/CSharpLayout.h"
#include "sourcemodel/model/Module.h"

namespace {
struct TVotes {
    int Compact = 0, Others = 0;
    void Add(bool isCompact) { (isCompact ? Compact : Others)++; }
    bool Result(bool otherwise) const { return Compact == Others ? otherwise : Compact > Others; }
};
}

static void Ask(const TCodeItem& parent, TVotes& blocks, TVotes& accessors) {
    for (auto& child : parent.Children) {
        if (const auto& block = child->BlockPos) {
            const int lines = block->CloseLine - block->OpenLine;
            if (lines > 0) blocks.Add(block->OpenLine == child->GetHeaderEndLine());
            const bool hasOneStatement = lines == 0 || lines == 2;
            if (parent.Kind == ckProperty && hasOneStatement) accessors.Add(lines == 0);
        }
        Ask(*child, blocks, accessors);
    }
}

TCSharpLayout LayoutOf(const TModuleItem& module, const TCSharpEditorOptions& options) {
    TVotes blocks, accessors;
    Ask(module, blocks, accessors);
    return {blocks.Result(options.CompactBlocks), accessors.Result(options.CompactProperties)};
}

std::wstring WithBlankBeforeColon(std::wstring code, const TCodeItem& type) {
    const size_t name = ClassKinds.Has(type.Kind) ? code.find(type.Name + L": ") : code.npos;
    if (name != code.npos) code.insert(name + type.Name.size(), 1, L' ');
    return code;
}
