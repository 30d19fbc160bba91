#pragma once
#include "sourcemodel/model/CodeItem.h"

class TModuleDesignInfo;

// The part of a module between two region directives. The outermost one stands for the whole module.
class TSourceRegion {
public:
    explicit TSourceRegion(TSourceRegion* parent = nullptr) : Parent(parent) {}
    TSourceRegion(const TSourceRegion&) = delete;

    TSourceRegion& Add(std::wstring name, int beginLine);
    int LastLine() const { return std::max(BeginLine, EndLine); }
    bool Contains(int firstLine, int lastLine) const { return BeginLine <= firstLine && lastLine <= LastLine(); }

    std::wstring Name;
    int BeginLine = -1, EndLine = 0;
    TSourceRegion* Parent;
    // The module, type or member in which it begins, and in which it ends
    TCodeItem *FirstItem = nullptr, *LastItem = nullptr;
    std::vector<std::unique_ptr<TSourceRegion>> Regions;
};

enum TModuleType : uint8_t { mtNone, mtUnknown, mtProgram, mtUnit, mtLibrary, mtPackage };

// The root of a parsed source file.
class TModuleItem : public TCodeItem {
public:
    TModuleItem();
    ~TModuleItem() override;

    std::wstring FileName;
    TModuleType ModuleType = mtNone;
    int IntfLineNr = -1, ImplLineNr = -1;   // of the words "interface" and "implementation"

    void ResetHeader();   // before it is parsed anew
    void ClearChildren() override;
    // Takes an item out of the tree. It lives as long as this model: lists show it until they hear of the next one.
    void Retire(TCodeItem&);
    TEditorKind EditorKind() const override { return ekModule; }

    const std::vector<TCodeItem*>& AllItems() const { return Types; }   // every type in it, as they were made
    void CollectTypes(std::vector<TCodeItem*>& list, TCodeItems kinds) const;
    TCodeItem* FindItemByName(std::wstring_view name, TCodeItems kinds) const;
    TCodeItem* FindItemByArityName(std::wstring_view name, TCodeItems kinds) const;

    TSourceRegion RootRegion;
    void LinkItemsAndRegions();                              // after it was parsed
    const TSourceRegion* FindRegionAtLine(int line) const;   // the innermost one
    bool IsInRegion(const TCodeItem& item) const;

    std::vector<std::unique_ptr<TDocItem>> DocItems;   // all documentation comments; items point to theirs

    TModuleDesignInfo* DesignInfo() const { return Design.get(); }
    void SetDesignInfo(std::unique_ptr<TModuleDesignInfo> info);

protected:
    void ShiftLines(const TCodeItem* except, int fromLine, int delta) override;

private:
    friend class TTypeItem;
    std::vector<TCodeItem*> Types;
    std::vector<std::unique_ptr<TCodeItem>> Retired;
    std::unique_ptr<TModuleDesignInfo> Design;
};

// What a visual designer knows of a module.
class TModuleDesignInfo {
public:
    explicit TModuleDesignInfo(TModuleItem& module) : Module(module) {}
    virtual ~TModuleDesignInfo() = default;
    const TSourceLanguage& GetLanguage() const { return Module.GetLanguage(); }
    bool IsDesignedClass(std::wstring_view name) const;

    std::wstring DesignedClassName;
    TModuleItem& Module;
};

enum TModuleSectionKind : uint8_t { msInterface, msImplementation, msInitialization, msFinalization };
std::wstring_view ModuleSectionToText(TModuleSectionKind);

class TModuleSectionItem : public TCodeItem {
public:
    explicit TModuleSectionItem(TModuleSectionKind section = msInterface) : TCodeItem(ckModuleSection) {
        SetSection(section);
    }
    TModuleSectionKind Section;
    void SetSection(TModuleSectionKind section);
    std::wstring GetSignature() const override { return std::wstring(ModuleSectionToText(Section)); }
    void AssignData(const TCodeItem& source) override;
};

enum TCodeSectionKind : uint8_t {
    cskUndefined,
    cskVar,
    cskClassVar,
    cskConst,
    cskResourceString,
    cskType,
    cskLabel,
    cskThreadVar
};
std::wstring_view CodeSectionKindToText(TCodeSectionKind);
TCodeSectionKind FieldKindToSectionKind(TFieldKind);

// var, const, type and the like, with what they declare.
class TCodeSectionItem : public TSectionItem {
public:
    explicit TCodeSectionItem(TCodeSectionKind kind = cskVar) : TSectionItem(ckCodeSection) { SetSectionKind(kind); }
    TCodeSectionKind SectionKind;
    void SetSectionKind(TCodeSectionKind kind);
    std::wstring GetDeclaration() const override { return std::wstring(CodeSectionKindToText(SectionKind)); }
};

class TNameSpaceItem : public TCodeItem {
public:
    TNameSpaceItem() : TCodeItem(ckNameSpace) { Visibility = scPublic; }
    std::wstring GetDeclaration() const override;
    void ValidateRename(const std::wstring& oldName, const std::wstring& newName) const override;
    void CheckNameClash(const std::wstring& oldName, const std::wstring& newName) const override;
};

// A uses clause, or a using directive, whose name is its alias.
class TUsesClause : public TCodeItem {
public:
    TUsesClause() : TCodeItem(ckUses) { Visibility = scPublic; }

    struct TUnit {
        std::wstring Name, Path;   // the path that follows "in"
        bool operator==(const TUnit&) const = default;
    };
    std::vector<TUnit> Units;
    std::wstring UsesList;   // as written; in C# the namespace
    bool ExternAlias = false;
    bool HasDirective = false;   // a compiler directive stands in it

    int IndexOfUnit(std::wstring_view name) const;   // -1: not there
    bool ContainsUnit(std::wstring_view name) const { return IndexOfUnit(name) >= 0; }
    void RemoveUnit(std::wstring_view name);

    void ClearChildren() override;
    std::wstring GetDeclaration() const override;
    std::wstring GetSignature() const override;
    bool CanMoveTo(const TCodeItem* newOwner) const override;
    void AssignData(const TCodeItem& source) override;
    void WriteProperties(TDictionary& properties) const override;
};

// A tag comment; its name is the comment's text.
class TLWTagData : public TCodeItem {
public:
    TLWTagData() : TCodeItem(ckLWTag) {}
};
