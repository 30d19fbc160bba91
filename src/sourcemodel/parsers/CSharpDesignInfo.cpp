#include "sourcemodel/parsers/CSharpDesignInfo.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/CSharpTokenizer.h"

// The method that the designer writes; null: there is none, or several.
static TMethodItem* InitializerOf(const TClassItem& type) {
    TMethodItem* found = nullptr;
    for (auto& child : type.Children) {
        auto* method = dynamic_cast<TMethodItem*>(child.get());
        if (!method || method->Name != InitializerName) continue;
        if (found) return nullptr;
        found = method;
    }
    return found && found->Visibility == scStrictPrivate && found->LineNr >= 0 && found->BlockPos ? found : nullptr;
}

static bool HasComponents(const TClassItem& type) {
    auto* field = dynamic_cast<TFieldItem*>(type.FindChild(L"components", ckField));
    if (!field || field->Visibility != scStrictPrivate) return false;
    const auto name = field->GetDataName();
    return name == L"System.ComponentModel.IContainer" || name == L"System.ComponentModel.Container";
}

static TClassItem* FindDesignedClass(const TCodeItem& parent, const TModuleItem& module) {
    for (auto& child : parent.Children) {
        auto* type = dynamic_cast<TClassItem*>(child.get());
        if (type && type->Kind == ckClass && module.IsInRegion(*type) && HasComponents(*type) && InitializerOf(*type))
            return type;
        if (child->Kind != ckNameSpace) continue;
        if (auto* inner = FindDesignedClass(*child, module)) return inner;
    }
    return nullptr;
}

namespace {
// Reads the statements of that method. What it doesn't understand it leaves out.
class TInitializerReader {
public:
    TInitializerReader(const std::wstring& text, const TClassItem& type, TDotNetDesignInfo& info)
        : Type(type), Info(info), Tokens(text) {
        Tokens.SkipKinds = {tkComment, tkDirective};
        Tokens.AllowInvalid = true;
    }
    void Read(const TBlockPos& block) {
        Tokens.GotoLine(block.OpenLine + 1, block.OpenColumn);
        if (!Tokens.NextIsSymbol(L"{")) return;
        while (Tokens.TokenKind != tkEnd && Tokens.GetLineNr() <= block.CloseLine) {
            ReadStatement();
            while (Tokens.TokenKind != tkEnd && !Tokens.Is(L';'))
                Tokens.NextToken();
        }
    }

private:
    TLines ReadNames() {
        std::wstring name;
        return Tokens.ReadDottedName(name) ? SplitDelimited(name, L'.') : TLines();
    }

    void ReadStatement() {
        const auto names = ReadNames();
        if (names.size() < 2 || names[0] != L"this") return;
        if (names.size() == 2 && Tokens.Is(L'=')) return ReadCreation(names[1]);
        const bool adds = names.back() == L"Add" || names.back() == L"AddRange";
        if (adds && names[names.size() - 2] == L"Controls") return ReadControls();
        if (names.size() > 3 || !Tokens.TokenIsSymbol(L"+=")) return;
        ReadEvent(names.size() == 2 ? Type.Name : names[1], names.back());
    }

    void ReadCreation(const std::wstring& field) {
        if (Tokens.NextIsIdent() && Tokens.TokenText() == L"new" && Type.FindChild(field, ckField))
            Info.Components.insert(field);
    }

    // To the form, or to what stands on it: one with its place, or several at once
    void ReadControls() {
        while (Tokens.TokenKind != tkEnd && !Tokens.Is(L';')) {
            const auto names = ReadNames();
            if (names.size() == 2 && names[0] == L"this") Info.Controls.insert(names[1]);
        }
    }

    void ReadEvent(const std::wstring& component, const std::wstring& event) {
        if (!Tokens.NextIsIdent() || Tokens.TokenText() != L"new" || ReadNames().empty() || !Tokens.Is(L'(')) return;
        const auto names = ReadNames();
        if (names.size() != 2 || names[0] != L"this" || !Tokens.Is(L')')) return;
        Info.Events.push_back({component, event, names[1]});
        Info.Handlers.insert(names[1]);
    }

    const TClassItem& Type;
    TDotNetDesignInfo& Info;
    TCSharpTokenizer Tokens;
};
}

void ReadDesignInfo(TModuleItem& module, const std::wstring& text) {
    module.SetDesignInfo(nullptr);
    if (module.RootRegion.Regions.empty()) return;
    auto* type = FindDesignedClass(module, module);
    if (!type) return;
    auto info = std::make_unique<TDotNetDesignInfo>(module);
    info->DesignedClassName = type->Name;
    info->Components = {L"components"};
    info->Handlers = {L"Dispose", std::wstring(InitializerName)};
    TInitializerReader(text, *type, *info).Read(*InitializerOf(*type)->BlockPos);
    module.SetDesignInfo(std::move(info));
}

// What a designer relies on

static std::wstring TextOf(const TCodeItem& item, const TLines& source) {
    const auto line = size_t(item.LineNr), column = size_t(std::max(item.ItemStartPos - 1, 0));
    return JoinLines(CopyTextBlock(source, line, column, size_t(item.GetEndLine()), size_t(std::max(item.EndPos, 0))));
}

// An event calls it: who may call it besides, and what its parameters are named, makes no difference.
static std::wstring HeadingOf(const TMethodItem& handler) {
    return (handler.GetModifiers().Has(mdStatic) ? L"static " : L"") + handler.GetDataName() + L" " +
           handler.GetParamSignature();
}

TDesignedParts DesignedParts(const TModuleItem& module, const std::wstring& text, const TDotNetDesignInfo& info) {
    TDesignedParts parts;
    const auto source = SplitLines(text);
    bool isFirst = true;
    for (auto* type : module.AllItems()) {
        if (type->Kind != ckClass) continue;
        const bool wasFirst = std::exchange(isFirst, false);
        if (!info.IsDesignedClass(type->Name)) continue;
        if (wasFirst) parts.emplace(type->Name + L" as the first class", L"");   // the host shows no other
        const bool isPart = static_cast<TClassItem*>(type)->Directives.Has(cldPartial);
        parts.emplace(type->Name, isPart ? type->GetFullName() : L"");   // the other part stands in the same namespace
        for (auto& child : type->Children) {
            auto* method = dynamic_cast<TMethodItem*>(child.get());
            if (child->Kind == ckField && info.Components.contains(child->Name))
                parts.emplace(child->Name, NormalizeCode(TextOf(*child, source), lanCSharp));
            else if (method && method->Name == InitializerName)
                parts.emplace(child->Name, NormalizeCode(TextOf(*child, source), lanCSharp));
            else if (method && info.Handlers.contains(method->Name))
                parts.emplace(child->Name, HeadingOf(*method));
        }
    }
    return parts;
}
