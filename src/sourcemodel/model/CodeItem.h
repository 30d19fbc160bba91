#pragma once
#include "rtl/text/RareText.h"
#include "rtl/text/Strings.h"
#include "shared/Editable.h"
#include "shared/EngineDefs.h"
#include "sourcemodel/languages/CSharpModifiers.h"
#include <functional>
#include <memory>
#include <optional>

class TClassItem;
class TDictionary;
class TDocItem;
class TModuleItem;
class TSourceLanguage;

// Where the braces around a C# body stand: 0-based lines and columns.
struct TBlockPos {
    int OpenLine = 0, OpenColumn = 0, CloseLine = 0, CloseColumn = 0;
};

// A node of the code model: a module, a type, a member or whatever else structures a source text.
//
// Lines count from 0, and -1 is no place in the source. Start columns count from 1.
// An item owns its children. One that a dialog builds stands outside the tree and only names its future owner;
// what asks for the surroundings of an item (its language, module, full name, name clashes) therefore goes by
// GetOwnerItem, and what asks for its place in the tree by Parent.
class TCodeItem : public TEditable {
public:
    explicit TCodeItem(TCodeItemKind kind = ckCustom) : Kind(kind) {}
    TCodeItem(const TCodeItem&) = delete;
    ~TCodeItem() override;

    // The declaration
    TCodeItemKind Kind;   // set by the item's class alone
    TVisibility Visibility = scDefault;
    bool IsFavorite = false;
    bool BadFormat = false;   // the parser could not read all of it
    std::wstring Name;        // as written in the source
    TRareText TypeConstraints;
    THintDirectives HintDirectives;
    TRareText AuxText;
    TLines DocLines;   // the comment lines that document it

    // Words that have no field of their own, for the declaration to be written back whole: those before the keyword of
    // a type ("packed") or behind the modifiers of C#, and those behind the declaration's ";" ("pinned;").
    TRareText WordsBefore, WordsAfter;

    // Its place in the source
    int LineNr = -1;
    int PrologLine = -1;   // where the comments and attributes before it begin
    int HeaderEndLineValue = 0, HeaderEndPos = 0;
    int EndLineValue = 0, EndPos = 0;
    int ItemStartPos = 0, Indention = 0;
    std::optional<TBlockPos> BlockPos;   // in Pascal its presence says that a routine's body has been parsed
    static constexpr int NoHeaderEnd = int(0xFF000001);   // for HeaderEndLineValue

    void SetStartPos(int column) {
        ItemStartPos = column;
        Indention = column - 1;
    }
    void SetEndAt(int line, int pos);   // a declaration of one line
    int GetFirstLine() const { return PrologLine >= 0 ? std::min(PrologLine, LineNr) : LineNr; }
    bool HasProlog() const { return PrologLine >= 0 && PrologLine < LineNr; }
    int GetHeaderEndLine() const;
    virtual int GetEndLine() const;
    virtual bool HasPositions() const;

    // Every line from fromLine on moves, but those of one item that the caller rewrites itself.
    void ShiftLinesUp(const TCodeItem* except, int fromLine, int count) { ShiftLines(except, fromLine, -count); }
    void ShiftLinesDown(const TCodeItem* except, int fromLine, int count) { ShiftLines(except, fromLine, count); }

    // The tree
    TCodeItem* Parent = nullptr;
    TCodeItem* DetachedOwner = nullptr;                 // of an item outside the tree
    std::vector<std::unique_ptr<TCodeItem>> Children;   // changed by the functions below alone

    TCodeItem& AddChild(std::unique_ptr<TCodeItem> child);
    template <class T, class... A> T& Add(A&&... arguments) {
        return static_cast<T&>(AddChild(std::make_unique<T>(std::forward<A>(arguments)...)));
    }
    std::unique_ptr<TCodeItem> RemoveChild(TCodeItem& child);
    virtual void ClearChildren();
    void SetParent(TCodeItem& newParent);
    void MoveToLast();
    void SortChildren(const std::function<bool(const TCodeItem&, const TCodeItem&)>& before);
    int GetChildCount() const { return int(Children.size()); }
    TCodeItem* GetFirstChild() const { return Children.empty() ? nullptr : Children.front().get(); }
    TCodeItem* GetLastChild() const { return Children.empty() ? nullptr : Children.back().get(); }
    int IndexOfChild(const TCodeItem& child) const;
    int GetIndex() const { return Parent ? Parent->IndexOfChild(*this) : -1; }
    TCodeItem* GetNextSibling() const { return GetSibling(1); }
    TCodeItem* GetPrevSibling() const { return GetSibling(-1); }

    // Its surroundings
    TCodeItem* GetOwnerItem() const { return DetachedOwner ? DetachedOwner : Parent; }
    std::wstring GetOwnerItemName() const;
    virtual std::wstring GetContainerName() const;
    const TSourceLanguage& GetLanguage() const;
    void SetLanguage(const TSourceLanguage* language) { Language = language; }   // null: as its owner
    TSourceLanguageKind GetLanguageKind() const;
    bool IsCSharp() const { return GetLanguageKind() == lanCSharp; }
    TModuleItem* GetModule() const;   // also a module itself
    std::wstring GetModuleFileName() const;
    TClassItem* GetOwnerClass() const;

    // Names
    bool SameName(std::wstring_view name) const;
    std::wstring GetFullName() const;             // with namespaces and types around it
    std::wstring GetClassQualifiedName() const;   // with types only
    const std::wstring& GetArityName() const { return ArityName.empty() ? Name : ArityName.Get(); }   // Map<,>
    std::wstring GetFullArityName() const;
    static std::wstring MakeArityName(std::wstring_view baseName, int paramCount);
    void SetArityName(std::wstring_view baseName, int paramCount) { ArityName = MakeArityName(baseName, paramCount); }
    virtual std::wstring GetScopedName() const { return Name; }   // tells it from its siblings
    std::wstring UniqueChildName(const std::wstring& name) const;
    virtual std::wstring OverloadSignature() const { return {}; }   // tells it from others of its name
    int CompareName(const TCodeItem& item) const;                   // and those of one name by their signatures

    // Renaming and moving: an answer that is no raises EZERavuvException, a doubtful one asks the user.
    virtual bool CanRename() const { return true; }
    virtual void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const;
    virtual void CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const;
    virtual bool CanMoveTo(const TCodeItem* newOwner) const;

    // Finding
    TCodeItem* FindChild(std::wstring_view name, TCodeItems kinds) const;
    TCodeItem* FindChildByScopedName(std::wstring_view name) const;
    void CollectChildren(std::vector<TCodeItem*>& list, TCodeItems kinds) const;
    void CollectItems(std::vector<TCodeItem*>& list, TCodeItems kinds, bool nested) const;
    void CollectItemsNamed(std::wstring_view name, std::vector<TCodeItem*>& list, TCodeItems kinds, bool nested) const;
    TCodeItem* FindItemAt(int line, int column);   // the column counts from 0
    virtual TCodeItem* FindItemAtLine(int line);

    // Texts
    virtual std::wstring GetDeclaration() const { return Name; }             // one line of source
    virtual std::wstring GetSignature() const { return GetDeclaration(); }   // for lists and hints
    virtual TLines GetDocLines() const { return DocLines; }
    virtual std::wstring GetAuxText() const { return AuxText; }
    virtual THintDirectives GetHintDirectives() const { return HintDirectives; }
    TDocItem *DocComment = nullptr, *OneLiner = nullptr;   // the module's

    bool IsPublic() const { return Visibility != scStrictPrivate; }
    void SetIsPublic(bool value);

    // The declaration in terms of C# modifiers
    virtual TModifiers GetModifiers() const;
    virtual void SetModifiers(TModifiers modifiers);
    virtual void FilterModifiers(TModifiers& modifiers) const { modifiers = {}; }   // leaves what the item may have

    // Copies everything but the kind and the place in the tree.
    virtual void Assign(const TCodeItem& source);
    virtual void AssignData(const TCodeItem& source);   // the declaration alone

    std::vector<TPublished> Published() override;
    virtual void WriteProperties(TDictionary& properties) const;   // all that is known of it, as text

protected:
    // Copies fields from an item of the same class; another has none to give.
    template <auto... Fields, class T> static void CopyFields(T& item, const TCodeItem& source) {
        if (auto* same = dynamic_cast<const T*>(&source)) ((item.*Fields = same->*Fields), ...);
    }

    virtual void ShiftLines(const TCodeItem* except, int fromLine, int delta);
    virtual void ShiftOwnLines(int fromLine, int delta);   // all but those of its children
    virtual void EnterModule(TModuleItem& module);         // it, or an item around it, has joined a module's tree
    static void WriteText(TDictionary& properties, std::wstring_view name, std::wstring_view text);   // as one line

    static void ShiftLine(int& line, int fromLine, int delta) {
        if (line >= fromLine) line += delta;
    }

private:
    TCodeItem* GetSibling(int step) const;
    std::wstring QualifiedName(TCodeItems through, bool arity) const;

    const TSourceLanguage* Language = nullptr;
    TRareText ArityName;
};

// The words that begin a part of a type or module.
class TSectionItem : public TCodeItem {
public:
    using TCodeItem::TCodeItem;
    bool HoldsMore = false;   // than items: a type that is no class, an include file and the like follow the words
};

// An item that others build beside the parsed ones.
class TCustomCodeItem : public TCodeItem {
public:
    TCustomCodeItem() : TCodeItem(ckCustom) {}
};

// One documentation comment of a module.
class TDocItem {
public:
    virtual ~TDocItem() = default;
    TLines Lines;
};

void AskToGoOn(const std::wstring& question);    // ends the command unless the user agrees
void AskWarning(const std::wstring& question);   // the same, shown as a warning

// The entity that an item belongs to, itself included; null for what belongs to none.
TCodeItem* FindEntityItem(TCodeItem* item);

// What stands at a place: the entity, found by its declaration also from inside its implementation, and its container.
struct TEntityAt {
    TCodeItem *Entity, *Container;
};
TEntityAt FindEntityAt(TCodeItem& root, int line, int column);
TCodeItem* FindChildItemAt(TCodeItem& item, int line, int column);   // null for the item itself
TCodeItem* FindChildItemAtLine(TCodeItem& item, int line);
