#include "refactoring/pascal/order/TypePlacement.h"
#include "engine/editor/EntityLines.h"
#include "engine/text/CodeReader.h"
#include "refactoring/UsedIdentifiers.h"
#include <set>

using TNames = std::set<std::wstring, TNoCase>;

namespace {
struct TDeclaredType {   // also one without an item: TNodes = array of TNode;
    std::wstring Name;
    TTextPos FormerEnd;   // of the code above it
    TTextPos Start, End;
    bool IsForward = false;   // TNode = class;
    bool IsPointer = false;   // ^TNode or class of TNode, which may stand above TNode
    TNames Names;             // those that it uses
};

class TTypeReader {
public:
    TTypeReader(const TPascalModuleEditor& editor, int line)
        : Editor(editor), Reader(editor.Lines(), lanPascal, {line, 0}, NoCode) {}
    std::vector<TDeclaredType> ReadUpTo(int line);

private:
    TDeclaredType ReadType();
    TTextPos EndOfItemAt(TTextPos start) const;

    const TPascalModuleEditor& Editor;
    TCodeReader Reader;
    TTextPos FormerEnd;   // of the code that has been read
};
}

std::vector<TDeclaredType> TTypeReader::ReadUpTo(int line) {
    std::vector<TDeclaredType> types;
    bool inTypes = false;
    while (Reader.Next() != tkEnd && Reader.Start().Line < line) {
        auto* routine = dynamic_cast<const TProcItem*>(FindChildItemAtLine(Editor.GetModule(), Reader.Start().Line));
        if (routine) {
            inTypes = false;
            const TTextPos end{routine->GetEndLine(), routine->EndPos};
            while (Reader.End() < end && Reader.Next() != tkEnd) {}
        } else if (Editor.Language().IsReservedWord(Reader.Token()))
            inTypes = Reader.IsWord(L"type");
        else if (inTypes && Reader->TokenKind == tkWord)
            types.push_back(ReadType());
        FormerEnd = Reader.End();
    }
    return types;
}

// The ";" of its members doesn't end a class.
TTextPos TTypeReader::EndOfItemAt(TTextPos start) const {
    for (auto& child : Editor.GetModule().Children)
        if (child->LineNr == start.Line && child->ItemStartPos - 1 == start.Column)
            return {child->GetEndLine(), child->EndPos};
    return start;
}

TDeclaredType TTypeReader::ReadType() {
    TDeclaredType type;
    type.FormerEnd = FormerEnd;
    type.Start = Reader.Start();
    const auto end = EndOfItemAt(type.Start);
    type.Name = Reader.Token();
    std::wstring heading;
    for (int depth = 0, count = 0; Reader.Next() != tkEnd; count++) {
        if (count < 3) heading += std::wstring(Reader.Token()) + L" ";
        if (Reader->TokenKind == tkWord) type.Names.emplace(Reader.Token());
        if (Reader.Is(L"(")) depth++;
        if (Reader.Is(L")")) depth--;
        if (Reader.Is(L";") && depth <= 0 && Reader.End() >= end) break;
    }
    type.IsForward = SameText(heading, L"= class ; ") || SameText(heading, L"= interface ; ");
    type.IsPointer = StartsText(L"= ^", heading) || SameText(heading, L"= class of ");
    type.End = Reader.End();
    return type;
}

static std::vector<TDeclaredType> DeclaredTypes(const TPascalModuleEditor& editor, bool inInterface) {
    const int implementation = editor.GetModule().ImplLineNr;
    if (implementation <= 0) return TTypeReader(editor, 0).ReadUpTo(editor.LineCount());
    return inInterface ? TTypeReader(editor, 0).ReadUpTo(implementation)
                       : TTypeReader(editor, implementation).ReadUpTo(editor.LineCount());
}

static int FirstLineOf(const TDeclaredType& type, const TPascalModuleEditor& editor) {   // with the comments above it
    int first = std::min(LineBelowComments(editor.Lines(), lanPascal, type.FormerEnd), type.Start.Line);
    while (editor.IsBlankLine(first))
        first++;
    return LineOutside(first, drUp, editor.GetModule(), editor.Conditionals());
}

static int LineBehind(const TDeclaredType& type, const TPascalModuleEditor& editor) {
    const int line = LineBelowComments(editor.Lines(), lanPascal, type.End);
    return LineOutside(line, drDown, editor.GetModule(), editor.Conditionals());
}

bool DeclaresInImplementation(const TPascalModuleEditor& editor, const TLines& names) {
    return std::ranges::any_of(DeclaredTypes(editor, false), [&](auto& type) { return IsUsed(names, type.Name); });
}

template <class F> static void ReadDeclarations(const TLines& source, int first, int end, F found) {
    std::wstring name, former = L";";
    for (TCodeReader reader(source, lanPascal, {first, 0}, NoCode); reader.Next() != tkEnd;) {
        if (reader.Start().Line >= end) break;
        const bool begins = former == L";" || former == L"]" || SameText(former, L"type") || SameText(former, L"const");
        const bool isGeneric = reader->IsAny(L"<,>") || former == L"<" || former == L",";
        if (reader.Is(L"=") && !name.empty()) found(name, reader.Start().Line);
        if (begins)
            name = reader.Token();
        else if (!isGeneric)
            name.clear();
        former = reader.Token();
    }
}

TLines NamesDeclaredIn(const TLines& source, int first, int end) {
    TLines names;
    ReadDeclarations(source, first, end, [&](auto& name, int) { names.push_back(name); });
    return names;
}

int LineOfLastDeclared(const TLines& names, const TLines& source, int first, int end) {
    int last = -1;
    ReadDeclarations(source, first, end, [&](auto& name, int line) {
        if (IsUsed(names, name)) last = line;
    });
    return last;
}

static TNames NamesIn(const TLines& text) {
    TNames names;
    TCodeReader reader(text, lanPascal, {}, NoCode);
    while (reader.Next() != tkEnd)
        if (reader->TokenKind == tkWord) names.emplace(reader.Token());
    return names;
}

// Above the first type that names them. When they need one that stands below it, they follow that, and what is named above them
// gets a forward declaration.
TTypePlace PlaceAmongUsers(const TPascalModuleEditor& editor, const TItemList& pasted, const TLines& text) {
    const auto declared = DeclaredTypes(editor, pasted[0]->IsPublic());
    auto uses = [&](const TDeclaredType& type, const TCodeItem& item) {   // TBox<T> as TBox<Integer>
        return type.Names.contains(editor.Language().Validator().RemoveGenericSuffix(item.Name));
    };
    const auto user = std::ranges::find_if(declared, [&](auto& type) {
        return std::ranges::any_of(pasted, [&](auto* item) { return uses(type, *item); });
    });
    if (user == declared.end()) return {};

    TLines headings;   // their ancestors have to be known in full
    for (auto* item : pasted)
        if (ClassKinds.Has(item->Kind)) headings.push_back(item->GetDeclaration());
    const auto names = NamesIn(text), inHeadings = NamesIn(headings);
    auto isNeeded = [&](const TDeclaredType& type) {
        const bool hasForward = std::ranges::any_of(
            declared, [&](auto& other) { return other.IsForward && SameText(other.Name, type.Name); });
        return !type.IsForward && (hasForward ? inHeadings : names).contains(type.Name);
    };
    const auto behindNeeded = std::find_if(declared.rbegin(), declared.rend(), isNeeded).base();
    if (behindNeeded <= user) return {FirstLineOf(*user, editor)};

    TTypePlace place{LineBehind(*std::prev(behindNeeded), editor), FirstLineOf(*user, editor)};
    for (auto* item : pasted) {
        const bool isNamedAbove = std::any_of(user, behindNeeded,
                                              [&](auto& type) { return !type.IsPointer && uses(type, *item); });
        if (isNamedAbove && TCodeItems{ckClass, ckInterface}.Has(item->Kind)) place.Forward.push_back(item);
    }
    return place;
}

int LineBelowNeeded(const TPascalModuleEditor& editor, int line, bool besideOthers, const TCodeItem& type,
                    const TLines& text) {
    const auto names = NamesIn(text);
    int below = line;
    TCodeReader reader(editor.Lines(), lanPascal, {line, 0}, tkComment);
    reader.Next();
    for (auto& next : DeclaredTypes(editor, type.IsPublic())) {
        if (next.Start.Line < line) continue;
        if (reader.IsWord(L"type")) reader.Next();
        const bool isOfSection = reader.Start() == next.Start;   // behind no constants, say, and in no conditional
        if ((besideOthers && !isOfSection) || next.Names.contains(type.Name)) break;
        if (names.contains(next.Name)) below = LineBehind(next, editor);
        while (reader.Start() < next.End && reader.Next() != tkEnd) {}
    }
    return below;
}

// Of the module, and not of a class
static bool BeginsSection(const TCodeReader& reader, const TPascalModuleEditor& editor) {
    static constexpr std::wstring_view words[] = {L"type",           L"const",     L"var",     L"threadvar",
                                                  L"resourcestring", L"procedure", L"function"};
    if (std::ranges::none_of(words, [&](auto word) { return reader.IsWord(word); })) return false;
    return std::ranges::none_of(editor.GetModule().Children, [line = reader.Start().Line](auto& child) {
        return ClassKinds.Has(child->Kind) && child->LineNr <= line && line <= child->GetEndLine();
    });
}

int LineAboveOtherUsers(const TPascalModuleEditor& editor, int line, const TItemList& pasted) {
    auto& module = editor.GetModule();
    const int first = pasted[0]->IsPublic() ? module.IntfLineNr : module.ImplLineNr;
    if (first < 0) return line;
    TLines names;
    for (auto* item : pasted)
        names.push_back(editor.Language().Validator().RemoveGenericSuffix(item->Name));
    std::optional<TDeclaredType> section;   // of constants, say
    TTextPos formerEnd, endOfRoutine;
    bool isFirst = false;   // word of a declaration
    int depth = 0;          // in parameters
    for (TCodeReader reader(editor.Lines(), lanPascal, {first, 0}, NoCode); reader.Next() != tkEnd;) {
        if (reader.Start().Line >= line) break;
        if (isFirst && depth == 0 && reader.Start() >= endOfRoutine && BeginsSection(reader, editor)) {
            section.reset();
            if (!reader.IsWord(L"type")) section = {.FormerEnd = formerEnd, .Start = reader.Start()};
            auto* routine = dynamic_cast<const TProcItem*>(FindChildItemAtLine(module, reader.Start().Line));
            if (routine) endOfRoutine = {routine->GetEndLine(), routine->EndPos};
        }
        if (section && IsUsed(names, reader.Token())) return FirstLineOf(*section, editor);
        if (reader.Is(L"(")) depth++;
        if (reader.Is(L")")) depth--;
        isFirst = reader.Is(L";") || reader.IsWord(L"interface") || reader.IsWord(L"implementation");
        formerEnd = reader.End();
    }
    return line;
}
