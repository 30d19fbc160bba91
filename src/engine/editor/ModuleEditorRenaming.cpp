#include "engine/editor/EntityLines.h"
#include "engine/editor/ModuleEditor.h"
#include "engine/editor/NameUses.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/SharedDeclarations.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/ParamLists.h"
#include <map>
#include <set>

// Names in the text of a module.

// "List.Count" and "TList<T>.Count", but neither "Self.Count" nor "TOwner.Count"
static bool IsOfAnother(const std::wstring& line, int column, const std::wstring& owner) {
    auto before = TrimRightView(std::wstring_view(line).substr(0, size_t(column)));
    if (!before.ends_with(L'.') || before.ends_with(L"..")) return false;
    before.remove_suffix(1);
    if (before.ends_with(L'>')) before = before.substr(0, before.find_last_of(L'<'));
    const auto start = std::find_if_not(before.rbegin(), before.rend(), IsIdentChar).base();
    const std::wstring_view name(start, before.end());
    return !SameText(name, L"Self") && !SameText(name, owner);
}

// Where "inherited Run" is that of an ancestor
static bool IsInMethodOf(TModuleItem& module, TTextPos pos, const std::wstring& owner) {
    auto* method = dynamic_cast<TMethodItem*>(FindChildItemAt(module, pos.Line, pos.Column));
    return method && !owner.empty() && SameText(method->DeclOrSelf().GetOwnerItemName(), owner);
}

// Whether the name belongs to something else, though it is the same word
static bool NamesAnother(const TWordContext& context, TWordContext::TRole role, const TRename& rename) {
    switch (role) {
    case TWordContext::roArgument: return rename.ParameterOf.empty() || context.Called() != rename.ParameterOf;
    case TWordContext::roOfUnnamed: return true;
    case TWordContext::roInitialized: return rename.OfLocal;
    default: return false;
    }
}

static bool HasParameter(const TProcItem& routine, std::wstring_view name) try {
    return routine.NewParamList().IndexOf(name) >= 0;
} catch (const EError&) {
    return false;   // they can't be read
}

// new Box(size: 3): whoever renames a member "size" renames the parameters that are called so, and then also in calls.
static bool NamesRenamedParameter(const TWordContext& context, std::wstring_view name, const TModuleItem& module,
                                  const TTextRange& range) {
    const auto called = context.Called();
    const bool isConstructor = called == L"this" || called == L"base";
    TItemList methods;
    module.CollectChildren(methods, ckMethod);
    return std::ranges::any_of(methods, [&](auto* item) {
        auto& method = static_cast<const TMethodItem&>(*item);
        const bool isCalled = isConstructor ? method.MethodKind == mkConstructor : method.Name == called;
        return isCalled && method.LineNr >= range.Start.Line && method.LineNr <= range.End.Line &&
               HasParameter(method, name);
    });
}

namespace {
struct TReplacement {
    TTextPos Start;
    size_t Length;   // 0: the text is inserted before what stands there
    std::wstring Text;
};
}

static void ReplaceAll(TModuleEditor& editor, std::vector<TReplacement> replacements) {
    std::ranges::sort(replacements, {}, [](auto& each) { return std::pair(each.Start, each.Length); });
    std::map<int, std::wstring> changed;
    std::vector<TTextRange> moved;   // from where to where what stands behind each of them has moved
    for (auto& [start, length, replacing] : replacements) {
        const auto line = editor.GetSourceLine(start.Line);
        auto& text = changed.try_emplace(start.Line, line).first->second;
        const size_t at = size_t(start.Column) + text.size() - line.size();   // those before it may have made it longer
        text.replace(at, length, replacing);
        moved.push_back({{start.Line, int(at + length)}, {start.Line, int(at + replacing.size())}});
    }
    for (auto& [line, text] : changed)
        editor.ReplaceLine(line, text);
    for (auto& [from, to] : moved)
        MoveColumns(editor.GetModule(), from, from.Column, to);
}

// The word in "@class" and "&Type"
static std::wstring_view WordOf(std::wstring_view name) {
    return name.substr(name.starts_with(L'@') || name.starts_with(L'&'));
}

// "@size" is another way to write "size", but "class" is no name.
static bool SameName(const TSourceLanguage& language, std::wstring_view a, std::wstring_view b) {
    if (language.SameIdentifier(a, b)) return true;
    return a.size() != b.size() && language.SameIdentifier(WordOf(a), WordOf(b)) && !language.IsReservedWord(WordOf(a));
}

void TModuleEditor::AskForStrings(std::wstring_view name) {
    if (StringsAreAgreed) return;
    AskToGoOn(Format(L"Strings that hold %s change, too, as the options for renaming want it. Go on?", name));
    StringsAreAgreed = true;
}

bool TModuleEditor::ReplaceIdentifiers(const TTextRange& range, const TRename& rename) {
    auto& language = GetModule().GetLanguage();
    auto newName = [&](std::wstring_view word) -> const std::wstring* {
        for (auto& [name, value] : rename.Names)
            if (SameName(language, name, word) && word != value) return &value;
        return nullptr;
    };
    TEditBracket edit(*this);
    TTextPos from{range.Start.Line, 0};   // a word that begins before the range is none of its words
    auto reader = rename.PlainText ? std::make_unique<TCodeReader>(Lines(), TCodeReader::PlainText, from)
                                   : std::make_unique<TCodeReader>(Lines(), language.Kind, from);
    std::vector<TReplacement> replacements;
    std::vector<TTextRange> inCode;
    TNameUses uses(GetModule(), Lines());
    TWordContext context(Lines(), language.Kind, from);
    bool isInherited = false;
    while (reader->Next() != tkEnd && reader->End() <= range.End) {
        const bool isName = uses.IsName(*reader);
        const bool isOthers = std::exchange(isInherited, reader->IsWord(L"inherited")) &&
                              (rename.OfClass || IsInMethodOf(GetModule(), reader->Start(), rename.DeclaredIn));
        if (!isName || isOthers || reader->Start() < range.Start) continue;
        const auto [start, word] = context.NameAt(*reader);
        auto* name = newName(word);
        if (!name || rename.Others.contains(start)) continue;
        context.MoveTo(start);
        if (context.IsFixed(start) || (rename.OfLocal && context.IsMember(start))) continue;
        if (!rename.OwnerName.empty() && IsOfAnother(GetSourceLine(start.Line), start.Column, rename.OwnerName))
            continue;
        const auto role = context.Role();
        const bool isRenamedToo = role == TWordContext::roArgument && !rename.OfLocal &&
                                  NamesRenamedParameter(context, word, GetModule(), range);
        if (!isRenamedToo && NamesAnother(context, role, rename)) continue;
        if (context.IsCode()) inCode.push_back({start, reader->End()});
        if (context.IsText()) {
            if (rename.AskForStrings && !context.IsThrown()) AskForStrings(word);
            ChangedInStrings.emplace(word);
        }
        if (rename.Doubts.contains(start)) ChangedInDoubt.emplace_back(*this, start.Line);
        if (role == TWordContext::roNamesItself)   // new { id = number }
            replacements.push_back({context.StartOfPart(), 0, std::wstring(word) + L" = "});
        replacements.push_back({start, word.size(), std::wstring(context.IsCode() ? *name : WordOf(*name))});
    }
    AskForNewNames(rename, inCode);
    ReplaceAll(*this, replacements);
    return !replacements.empty();
}

// Names that routines use already

// With its local declarations; empty: it has no body.
static TTextRange BodyOf(const TProcItem& routine) {
    if (auto& block = routine.BlockPos)
        return {{block->OpenLine, block->OpenColumn - 1}, {block->CloseLine, block->CloseColumn - 1}};
    if (routine.BeginPos <= 0) return {};
    return {{routine.GetHeaderEndLine(), routine.HeaderEndPos}, {routine.GetBodyEndLine(), routine.BodyEndPos - 1}};
}

// For each word that can mean a variable, or a member of the class around it.
template <class F> static void ForEachName(const TModuleEditor& editor, const TTextRange& range, F use) {
    TCodeReader reader(editor.Lines(), editor.LanguageId(), range.Start, {tkComment, tkDirective});
    for (bool isMember = false; reader.Next() != tkEnd && reader.Start() < range.End; isMember = reader.Is(L"."))
        if (!isMember && reader->TokenKind == tkWord) use(reader);
}

static bool UsesName(const TModuleEditor& editor, const TProcItem& routine, const std::wstring& name) {
    bool isUsed = false;
    ForEachName(editor, BodyOf(routine),
                [&](auto& reader) { isUsed |= editor.Language().SameIdentifier(reader.Token(), name); });
    return isUsed;
}

void TModuleEditor::AskForNewName(const TProcItem& routine, const std::wstring& name) {
    auto isSame = [&](auto& agreed) { return Language().SameIdentifier(agreed, name); };
    if (std::ranges::any_of(AgreedNames, isSame) || !UsesName(*this, routine, name)) return;
    AskToGoOn(Format(L"%s uses the name %s already, and it would mean something else there.\r\nUse it anyway?",
                     routine.Name, name));
    AgreedNames.push_back(name);
}

// Its own, or that of an ancestor in the module
static bool HasMember(const TClassItem* type, const std::wstring& name) {
    std::set<const TClassItem*> seen;
    while (type && seen.insert(type).second) {
        if (HasChildNamed(*type, name)) return true;
        type = dynamic_cast<const TClassItem*>(FindNamedType(*type->GetModule(), type->Ancestor, ClassKinds));
    }
    return false;
}

void TModuleEditor::AskForHiddenMember(TProcItem& routine, const std::wstring& name) {
    auto* outer = &routine;
    while (auto* parent = dynamic_cast<TProcItem*>(outer->Parent))
        outer = parent;
    if (HasMember(outer->DeclOrSelf().GetOwnerClass(), name)) AskForNewName(routine, name);
}

static const TProcItem* RoutineAt(TModuleItem& module, TTextPos pos) {
    const TProcItem* routine = nullptr;
    for (auto* item = FindChildItemAt(module, pos.Line, pos.Column); item; item = item->Parent)
        if (auto* outer = dynamic_cast<const TProcItem*>(item); outer && !BodyOf(*outer).IsEmpty()) routine = outer;
    return routine;
}

void TModuleEditor::AskForNewNames(const TRename& rename, const std::vector<TTextRange>& places) {
    if (InsertingTemplate) return;   // whose code is written for its new names
    std::set<const TProcItem*> routines;
    for (auto& place : places)
        if (auto* routine = RoutineAt(GetModule(), place.Start)) routines.insert(routine);
    TLines names;
    for (auto& renamed : rename.Names) {
        const auto& name = renamed.Value;
        auto isRenamed = [&](auto& each) { return Language().SameIdentifier(each.Name, name); };
        if (std::ranges::none_of(rename.Names, isRenamed)) names.push_back(name);   // else what has it gets another one
    }
    if (routines.empty() || names.empty()) return;
    auto code = BodyOf(**routines.begin());
    for (auto* routine : routines) {
        code.Start = std::min(code.Start, BodyOf(*routine).Start);
        code.End = std::max(code.End, BodyOf(*routine).End);
    }
    ForEachName(*this, code, [&](auto& reader) {   // all at once, however many routines there are
        for (auto& name : names) {
            if (!Language().SameIdentifier(reader.Token(), name)) continue;
            auto* routine = RoutineAt(GetModule(), reader.Start());
            if (routines.contains(routine)) AskForNewName(*routine, name);
        }
    });
}
