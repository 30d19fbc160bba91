#pragma once
#include "engine/Capabilities.h"
#include "sourcemodel/model/CodeItems.h"
#include "ui/Actions.h"

using TInsightChange = std::function<void(IEntityInsightEditor&, const TItemList&)>;

// An attribute with a few possible values.
struct TInsightAttribute {
    struct TChoice {
        std::wstring Caption;
        TPicture Picture;
        bool Checked;   // the first entity has it
        TInsightChange Apply;
    };
    const wchar_t* Hint = L"";
    TPicture Picture = {};
    bool Visible = false, Enabled = false;
    bool Uniform = true;   // all entities have the same value
    std::vector<TChoice> Choices;
};

// What the selected entities have in common, and what of that can be changed for all of them at once. It holds none of them:
// they are gone with the next parse.
struct TEntityInsight {
    TEntityInsight() = default;
    explicit TEntityInsight(const TItemList&);

    TLines Entities;   // tell them from all others, also after a parse
    TSourceLanguageKind Language = lanPascal;
    TPicture KindPicture = {};
    std::wstring Summary;   // in words; of a single one, its declaration

    bool CanRename = false;
    std::wstring Name, QualifiedName;
    bool HasType = false, SameType = true;
    std::wstring Type;   // "void" when there is none
    bool HasParameters = false, SameParameters = true;
    std::wstring Parameters;
    TInsightAttribute Visibility, Binding, CallConvention, FieldKind, New, Unsafe, Snippet;
};
