#pragma once
#include "engine/Capabilities.h"
#include "engine/csharp/CSharpEditor.h"
#include "engine/csharp/CSharpOptions.h"
#include "engine/editor/PropertyLinks.h"

class TCSharpImportEditor;
class TSharedConditions;

// Of a new property whose accessors are code that was there before, where no snippet is chosen.
class TCSharpCodeLinks : public TCSharpPropertyEditLinks {
public:
    using TCSharpPropertyEditLinks::TCSharpPropertyEditLinks;
    TLines Getter, Setter;
};

// The editor of C# modules: adds, changes, converts, moves and deletes types and their members.
//
// New entities are written as text, and the model gets what the parser finds in that text. So all that follows in the same
// command meets them like any other, and names and places that are still free are right.
//
// Its sources are split by subject, as the parts of this declaration are.
class TCSharpModuleEditor : public TCustomCSModuleEditor,
                            public IClassModuleEditor,
                            public IRefactoringModuleEditor,
                            public IEntityInsightEditor,
                            public ICSharpModuleEditor {
public:
    using TCustomCSModuleEditor::TCustomCSModuleEditor;
    bool IsNull() const override { return false; }

    // Adding types and members (CSharpAdding.cpp)
    int AddType(TCodeItem* near, TClassKind, const TLines& members = {}, const std::wstring& ancestor = {}) override;
    void AddTypeAtCursor(TClassKind) override;
    void AddDescendantAtCursor() override;
    void AddDelegate(TCodeItem* near) override;
    void AddDelegateAtCursor() override;
    void DelegateFromMethod(TCodeItem* near, TProcItem&) override;
    void DelegateFromMethodAtCursor() override;
    void ChangeAncestor(TClassItem&, const std::wstring& name) override;
    void AddMemberToClass(TClassItem&, TCodeItemKind, const std::wstring& name) override;
    void AddField(TClassItem&, const std::wstring& name);
    void AddMethod(TClassItem&, const std::wstring& name, const TDelegateItem* signature = nullptr);
    void AddFactoryMethod(TClassItem*) override;
    void AddMethodFromInfo(TCodeItem& container, TMemberItem&, const TLines& prolog) override;
    void AddParameter() override;
    void ApplyMethodSnippet(const TItemList&, const std::wstring& snippet) override;
    void GenerateCreationalCode(TCreationalWizardData&) override;

    // Properties and events (CSharpProperties.cpp)
    void AddProperty(TClassItem&, const std::wstring& name);
    void AddIndexer(TClassItem&) override;
    void AddEvent(TClassItem&, const std::wstring& name, const TDelegateItem* type = nullptr);
    void BreakupProperty(TPropertyItem&) override;

    // Deleting (CSharpDeleting.cpp)
    void CheckCanDelete(const TCodeItem*) const override;
    bool ConfirmDelete(TCodeItem&) override;
    void DeleteItem(TCodeItem&) override;
    void ValidateDeleteMembers(TItemList&) override;
    void EntitiesDeleted(int line) override;
    void CommentMembers(const TItemList&) override;

    // Copying, cutting and pasting (CSharpClipboard.cpp)
    void CopyEntity() override;
    void CutEntity() override;
    void ValidateCut(TEntityCopy&) override;
    void DeleteCutEntities(const TEntityCopy&) override;
    TLines WriteCopyText(const TEntityCopy&) override;
    void PasteEntities(TCodeItem* target, TCodeItem* container, TLines, const TPasteSettings&) override;
    void PasteMembersIntoClass(TClassItem*, TLines, const TPasteSettings&) override;
    void AddInterface(TClassItem&, const std::wstring& name);   // unless it has it

    // Several entities at once (CSharpModifying.cpp)
    void SetModifiers(const TItemList&, TModifiers values, TModifiers mask) override;
    void SetFieldKind(const TItemList&, TFieldKind) override;
    void ChangeModifiers(const TItemList&) override;
    void ChangeMemberVisibility(TCodeItem* container, const TItemList&, TVisibility) override;
    void ChangeVisibility(const TItemList&, TVisibility) override;
    void ChangeType(const TItemList&, const std::wstring& typeName) override;

    void SetCallConvention(const TItemList&, TCallConvention) override { NotImplemented(); }
    void SetHintDirectives(const TItemList&, THintDirectives) override { NotImplemented(); }
    void SetMethodDirectives(const TItemList&, TMethodDirectives, TMethodDirectives) override { NotImplemented(); }

    // Members that become others (CSharpConverting.cpp)
    TConversionKinds GetConversionKinds() const override;
    void ConvertMember(TClassItem&, TCodeItem& member, TCodeItemKind target) override;
    void ConvertMembers(TCodeItem& container, const TItemList&, TCodeItemKind target) override;

    // Editing in dialogs (CSharpEditing.cpp)
    void EditEntity(TCodeItem&) override;
    bool IsRenameOnly(const TCodeItem&) const override;
    std::optional<TTextRange> GetMethodBodyRange() override;
    TLines GetRefTypeAsCode(const std::wstring& moduleName, const std::wstring& typeName, TCodeItems) override;

    // Bodies that come or go with a change (CSharpBodies.cpp). Code in them becomes a comment unless it is forced out.
    void RegenerateMethodBody(TMethodItem&, const TMethodItem& wanted, bool force = false);
    void RegenerateAccessors(TPropertyItem&, TPropertyItem& wanted, bool force = false);
    void RemoveConstraints(TMethodItem&);
    void RemoveAccessorCode(TPropertyItem&);        // for an interface
    void FitAccessorVisibilities(TPropertyItem&);   // "private set" needs a "get", and a property that others see
    void RegenerateEventAccessors(TEventItem&, const TEventItem& wanted, bool force = false);

    // Sorting (CSharpSorting.cpp)
    void RearrangeMembers(TCodeItem* container, const TMemberArrangement&) override;
    void SortClassAtCursor() override;
    void SortAllClasses(bool andModule) override;
    void SortClasses(const TItemList&) override;
    void SortSelectedMembers(const TItemList&) override;
    void MoveUp() override;
    void MoveDown() override;

    // Extracting (CSharpExtractors.cpp)
    void ExtractMethod() override;
    void ExtractProperty() override;

    // Method objects and using directives (CSharpObjects.cpp)
    void ReplaceMethodWithMethodObject(TMethodItem&) override;
    void IntroduceParameterObject(TProcItem*) override { NotImplemented(); }
    void InsertComponentName() override { NotImplemented(); }
    void UseNamespace(const std::wstring& name);
    void UseUnit() override;

    // Renaming (CSharpRenaming.cpp)
    bool CanRenameInPlace(const TCodeItem&) const override;
    void Rename(TCodeItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenameEntity(TCodeItem&, const std::wstring& oldName, const std::wstring& newName) override;
    void RenameLocal() override;
    void RenameParameter(TProcItem*) override;
    void ApplyParamChange(TParamWizardData&, TProcItem&) override;

protected:
    friend class TCSharpExtractor;
    bool HoldsPart = false;   // its text is a part of a file, and is read as one
    TCSharpEditorOptions& CSharpOptions() const { return static_cast<TCSharpEditorOptions&>(Options); }
    TCSharpRippleRenameOptions& RenameOptions() const;
    static void RefuseBadFormat(const TCodeItem&);   // of which only a part could be read
    void ShowNotImplemented(const std::wstring& what) const override;

    // Where new entities go (CSharpWriting.cpp)
    void ExpandOneLineBlock(TCodeItem&) override;
    TCodeItem& TypeContainer(TCodeItem* near);   // the namespace around it, else the first one, else the module
    void PrepareContainer(TCodeItem&);           // so that its block has lines for new members
    int NewMemberLine(const TCodeItem& container, const TCodeItem& description) const;
    int MemberIndent(const TCodeItem& container) const;
    const TClassifierKind& ClassifierOf(const TCodeItem& container) const;
    static bool IsStatic(const TCodeItem& type) { return type.GetModifiers().Has(mdStatic); }   // so are its members
    TVisibility FittingVisibility(TVisibility wanted, const TCodeItem& container) const;
    std::wstring NewMemberName(std::wstring name, const TCodeItem& container, const std::wstring& defaultName);

    // What new code looks like. All lines begin in column 0.
    TLines HeadingLines(const TCodeItem& description) const;
    void AddBlock(TLines& lines, TLines body) const;   // behind or below a heading, as the user has it
    TLines TypeLines(const TClassItem&) const;
    TLines MethodLines(const TMethodItem&, const TLines& body) const;
    TLines PropertyLines(TPropertyItem&) const;
    TLines AccessorLines(TPropertyItem&) const;
    TLines GetterLines(TPropertyItem&) const;
    TLines SetterLines(TPropertyItem&) const;
    TLines AccessorBody(TPropertyItem&, const wchar_t* category, std::wstring TCSharpPropertyEditLinks::*snippet,
                        TLines TCSharpCodeLinks::*code) const;
    TLines OneAccessor(const wchar_t* keyword, const TLines& body) const;
    std::wstring AccessorsText(TPropertyItem&) const;   // { get; set; }
    TLines EventLines(const TEventItem&) const;
    TLines EventAccessorLines() const;

    // What its bodies hold
    TLines MethodBody(const TMethodItem&) const;   // a snippet, the call of the base method, what is still to do
    TLines ToDoLines(const TMethodItem&) const;
    TLines SnippetLines(const std::wstring& category, const std::wstring& name, const TDictionary& macros) const;
    TDictionary MethodMacros(const TMethodItem&) const;
    TDictionary PropertyMacros(const TPropertyItem&) const;

    // What is there already, without its indentation
    TLines BlockBody(const TCodeItem&) const;
    TLines PrologOf(const TCodeItem&) const;
    TLines CommentsAround(const TCodeItem&) const;

    // Writing new entities. The answer is the entity in the model.
    enum TGap : uint8_t { gpNone, gpAbove, gpAround };   // blank lines, where there are none yet
    bool IsClosed(int line) const;
    TCodeItem& InsertEntity(TCodeItem& container, int line, TLines lines, TGap);
    TCodeItem& InsertType(TCodeItem& container, TCodeItem& description, const TLines& prolog, const TLines& lines);
    TFieldItem& InsertField(TCodeItem& container, TFieldItem& description, const TLines& prolog);
    TMethodItem& InsertMethod(TCodeItem& container, TMethodItem& description, const TLines& prolog, const TLines& body);
    TPropertyItem& InsertProperty(TCodeItem& container, TPropertyItem& description, const TLines& prolog);
    void GiveBracesOwnLines(TCodeItem&);
    void GiveClosingBraceOwnLine(TCodeItem&);
    void InsertIntoBlock(TCodeItem&, TLines lines, bool atEnd);   // of a method or property that exists
    void Select(const TCodeItem& member);                         // in the explorer, with its container
    // A dialog edits the description. The answer is its documentation; none: the user changed his mind.
    std::optional<TLines> EditNew(TCodeItem& description);

    // Properties and events
    void InitPropertyLinks(TPropertyItem&, const TCodeItem& container) const;   // as the user's preferences have it
    void CreateStateField(TCodeItem& container, TPropertyItem&);
    void UpdateStateField(TFieldItem&, const TPropertyItem&);
    void PrepareDispatch(TEventInfoItem&, const TCodeItem& container) const;
    bool CreateDispatchMethod(TCodeItem& container, const TEventInfoItem&);   // false: none is wanted

    // Entities that change
    void WriteChange(TCodeItem&, const TCodeItem& wanted);   // its declaration
    // "isKnown": who uses the new name means this item already
    void RenamePropagate(TCodeItem&, const std::wstring& oldName, const std::wstring& newName, bool isKnown = false);
    static void RefuseClash(const TCodeItem&, const std::wstring& newName);
    void BatchModify(const TItemList&, TModifiers values, TModifiers mask);

private:
    static const TClassItem* GenericSource(const TCSharpImportEditor&, const TClassItem& description);
    int AddTypeTo(TCodeItem& container, TClassItem& description, const TLines& members);
    const TCodeItem* Replaced = nullptr;        // a member whose place others take
    const TCodeItem* ExtractedFrom = nullptr;   // a member whose code becomes another one
    struct TMarked {                            // is one of these for a while
        TMarked(const TCodeItem*& mark, const TCodeItem& member) : Mark(mark) { mark = &member; }
        TMarked(const TMarked&) = delete;
        ~TMarked() { Mark = nullptr; }
        const TCodeItem*& Mark;
    };
    int SortedLine(const TCodeItem& container, const TCodeItem& description) const;
    int LineForValue(const TCodeItem& container, const TCodeItem& description, int line) const;
    int EndOfContent(const TCodeItem& container) const;
    TCodeItem& Adopt(TCodeItem& container, int line, const TLines& lines);
    static TCodeItem& Checked(TCodeItem& added, const TCodeItem& description);   // it is of that kind
    void AddNewDelegate(TCodeItem& container, TDelegateItem&);
    void CreateAccessMethod(TClassItem&, const TPropertyItem&, const TPropertyAccess&, const TLines& prolog);

    bool IsUsedOutside(const TCodeItem& member, const TItemList& leaving) const;
    bool IsUsedInOtherFiles(const TCodeItem& member) const;
    void AddMembersBehindProperties(TItemList&) const;
    void RememberFieldsThatStay(const TItemList& leaving) const;
    void ExcludeOverlapping(TItemList&) const;
    void DeleteType(TClassItem&);
    void DeleteField(TFieldItem&);
    void DeleteMethod(TMethodItem&);
    TEntityCopy CopyAtCursor();

    TLines CopyText(const TEntityCopy&) const;
    TLines EntityText(const TCodeItem&) const;
    TLines EntityText(const TCodeItem&, const TSharedConditions&) const;   // with these, and all that they hold
    TLines TextOfEntities(TItemList) const;
    void PasteClassMembers(TCSharpImportEditor&, TCodeItem& target);
    void PasteTypes(TCSharpImportEditor&, TCodeItem& target);
    void PasteNamespace(TCSharpImportEditor&, TCodeItem& target);
    void PasteModuleEntities(TCSharpImportEditor&, TCodeItem& target);
    int ChooseEntityPlace(const TCSharpImportEditor&, TCodeItem& target);
    static bool IsAccepted(const TCodeItem&, const TCodeItem& target);
    void RenameDuplicate(TCSharpImportEditor&, TCodeItem&, const TCodeItem& target);
    std::optional<int> LineInLayout(const TCodeItem& target) const;
    void InsertImported(TCodeItem& target, TCSharpImportEditor&, TCodeItem& source);

    static bool HasDirective(const TCodeItem& container, const TCodeItem& directive);
    void MoveValue(TCodeItem&, TCodeItem& neighbour);   // of an enumeration
    void SortLines(TCodeItem& container, const TItemList& members, int first, int end);
    TLines MethodObjectText(const TMethodItem&, const std::wstring& name) const;

    void FitBodies(TCodeItem&, TModifiers);
    void WriteModifiers(const TCodeItem&, const TCSharpEditInfo&, TModifiers);

    void CheckConversion(const TCodeItem& container, TCodeItem& member, TCodeItemKind target) const;
    TFieldItem* FieldBehind(const TPropertyItem&) const;
    void AskToDropCode(TMemberItem&, const TFieldItem* field) const;
    void ConvertToField(TClassItem&, TMemberItem&);
    void ConvertToMethod(TClassItem&, TMemberItem&);
    void ConvertToProperty(TClassItem&, TMethodItem&);
    void ReplaceMember(TCodeItem& former, const TCodeItem& added);
    void CheckDeclaredAlone(const TCodeItem& field) const;
    void UseFieldItself(const TCodeItem& container, const TFieldItem&, const std::wstring& propertyName,
                        bool hasSetter);
    void EncapsulateField(TCodeItem& container, TFieldItem&, const TFieldToPropertyOptions&);
    void EncapsulateFields(TClassItem&, TItemList);

    bool EditCopy(TCodeItem&, TCodeItem& copy);   // false: the user changed his mind
    void WriteAndPropagate(TCodeItem&, const TCodeItem& wanted);
    void EditType(TClassItem&);
    void EditDelegate(TDelegateItem&);
    void EditField(TFieldItem&);
    void EditMethod(TMethodItem&);
    void EditEvent(TEventItem&);
    void EditProperty(TPropertyItem&);
    void ProposeAccessors(TPropertyItem& copy, const TPropertyItem&);

    void WarnOfTypeParameters();
    void RenameCore(TCodeItem&, const std::wstring& newName);
    void RenameProperty(TPropertyItem&, const std::wstring& newName);
    bool RenameInDesigner(TCodeItem&, const std::wstring& oldName, const std::wstring& newName);
    std::wstring IdentifierAtCursor() const;
    bool IsLocalAt(TTextPos, const std::wstring& name) const;
    void RenameParameters(TProcItem&, const TDictionary& names, bool askForStrings = false);
    TItemList PartsOf(TCodeItem&) const;
    void WriteParameters(const TItemList& parts, const std::wstring& parameters);

    bool CallsBaseConstructor(const TMethodItem&, const std::wstring& snippet) const;
    void InsertConstruction(TMethodItem& constructor, TLines);                // the statements of the wizard
    void CallBaseConstructor(TMethodItem&, const std::wstring& parameters);   // in its heading

    struct THeadingEnd {
        TTextPos Behind;   // the last word of the heading
        TTextRange Next;   // the ";" or "{" that follows
    };
    THeadingEnd HeadingEnd(const TCodeItem&) const;
    bool HoldsSomething(const TCodeItem&) const;   // its block
    void RewriteLines(TCodeItem&, int line, int count, const TLines&);
    void DeleteConstructorCall(TMethodItem&);
    void Reread(TCodeItem&);        // where it and its children stand, after its text has changed
    void UpdateBlock(TCodeItem&);   // the same, when the heading in the line of the block has changed
    void ReplaceWithBlock(TCodeItem&, const TTextRange&, const TLines& body);
    void ReplaceBlock(TCodeItem&, const std::wstring& text, bool force);
    std::wstring AccessorPrefix(const TMethodItem*) const;
    TLines AccessorCode(const TMethodItem* written, bool isKept, TLines fresh) const;
};
