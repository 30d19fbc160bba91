#pragma once
#include "engine/editor/TemplateCommands.h"
#include "engine/pascal/PascalEditor.h"

class TPascalPropertyEditLinks;
class TPropertyLinks;
struct TEntityText;
struct TTypeBlock;

enum TAccessor : uint8_t { acRead, acWrite };

// The complete editor of Pascal modules: adds, edits, converts, moves, renames and deletes types and their members, with
// all that belongs to a member: its implementation, its accessors, its comments, the names used elsewhere.
//
// One command makes all its edits against one parse. A new item joins the model when later steps have to see it.
//
// Its sources are split by subject: folder "order" has where things go and stand, "clipboard" copying and pasting, "code"
// what changes the bodies of routines.
class TOrvelEditor : public TPascalModuleEditor,
                     public IClassModuleEditor,
                     public IRefactoringModuleEditor,
                     public IEntityInsightEditor {
public:
    explicit TOrvelEditor(TModuleItem* module = nullptr, TEditSynchronizer* synchronizer = nullptr)
        : TPascalModuleEditor(module, synchronizer) {}
    bool IsNull() const override { return false; }
    virtual TLWQRippleRenameOptions& GetRippleRenameOptions() const { return PascalOptions().GetRippleRenameOptions(); }

    // Where something new goes (OrvelPlacement.cpp). Members have a class of their own (MemberPlacement.h).
    int GetMethodImplInsertLine(const TClassItem*, const TMethodItem&);   // null: of any class
    int GetTypeInsertLine(const TCodeItem&, const TLines& text) const;
    // Of a class that lists it. When it can't go there, the user gets to know why
    void PlaceInterfaceAbove(TClassItem&, const std::wstring& name);
    int GetForwardDeclarationLine() const;   // -1: the module has nothing that it could precede
    int GetTypeSectionLine(const TClassItem&) const;
    void EnsureClassBlock(TClassItem&);       // its heading and its "end;" have lines of their own
    void GiveSectionsOwnLines(TClassItem&);   // "private A: Integer;"
    int GetMemberIndention(const TClassItem&, TCodeItems like = {}) const;   // other members, if it has none of these

    // Writing members (OrvelMembers.cpp, OrvelBodies.cpp). Those that give a line give that of the declaration.
    int WriteMember(TClassItem&, TMemberItem&, const TLines& prolog = {});
    int WriteMember(TClassItem&, TMemberItem&, TBasePrologEditor&);   // as a dialog has left them
    int InsertMethodImplementation(const TClassItem&, TMethodItem&, const TLines& prolog, const TLines& block);
    int InsertMethodBody(const TClassItem& type, TMethodItem& method, const std::wstring& body) {
        return InsertMethodImplementation(type, method, {}, BodyBlock(body));
    }
    enum TBodyPart : uint8_t { bpBegin, bpEnd };
    void InsertStatements(TProcItem& implementation, const std::wstring& text, TBodyPart);
    void ReplaceStatements(TProcItem& implementation, const std::wstring& text);
    void EnsureAccessorBody(TMethodItem&);     // an implementation comes or goes, as the method needs it
    void RemoveImplementation(TMethodItem&);   // asks when it has code
    void SyncImplementations(TMethodItem&);    // their headings say what the declaration does
    std::wstring GetNewMethodBody(const TMethodItem&) const;
    std::wstring GetDefaultMethodBody(const TMethodItem&) const;
    std::wstring GenerateMethodImplementation(const TMethodInfoItem&) const;   // from its snippet; empty: it has none
    void MakeOverloads(const TItemList&);                                      // of routines; those that are stay
    void MakeOverloadSiblings(const TMethodItem&);                             // all others of its name
    // Of a word that follows a declaration: "overload;"
    static void SetWordAfter(TCodeItem&, const std::wstring& word, bool present);
    static bool LacksSemicolon(const TCodeItem&, const TLines&);   // the last field: A: Integer end;
    void CloseLastField(const TCodeItem& type);                    // which may soon stand before another
    static bool IsPlainRecord(const TClassItem&);
    std::wstring DefaultAncestor(TClassKind) const;
    bool IsDelphi() const { return Language().IsDelphi(); }   // which has other words than Chrome for some things
    TVisibility Adjusted(const TClassItem&, TVisibility wanted) const;   // the nearest one that its members can have
    TVisibility Preferred(const TClassItem& type, TVisibility setting) const {   // the same for one of the preferences
        return Adjusted(type, Language().FromPreferences(setting));
    }
    bool IsFreeWord(const std::wstring&) const;   // that can be a name

    // Accessors and state fields (OrvelMembers.cpp)
    // Null: it is there. Without a block its snippet gives the statements.
    TMethodItem* AddAccessor(TClassItem&, TPropertyItem&, TAccessor, const TLines* block = nullptr);
    void AddStateField(TClassItem&, TPropertyItem&);   // unless it is there
    void AddAccessors(TClassItem&, TPropertyItem&);    // all that its links ask for
    void AssignAccessorFromProperty(TPropertyItem&, TMethodItem&, TAccessor);
    void AssignWriterSignature(TPropertyItem&, TMethodItem&);
    void AssignStateFieldFromProperty(const TPropertyItem&, TFieldItem&) const;
    void RewriteAccessor(TMethodItem&);                                    // and the heading of its implementation
    void RenameParametersInBody(TMethodItem&, const TParamList& before);   // as they are called now
    TDictionary GetAccessorMacros(TPropertyItem&) const;
    static TCodeItem* FindMember(const TClassItem&, const std::wstring& name);   // or those declared together with it
    void AddNamedMembers(TItemList&) const;                                      // all that its properties need
    void InitPropertyLinks(const TClassItem&, TPascalPropertyEditLinks&) const;
    static void NameAccessors(TPropertyItem&);   // the property names what its links ask for

    // Adding (OrvelAddMembers.cpp, OrvelAddTypes.cpp)
    std::wstring ProposeMemberName(const std::wstring& name, const TCodeItem& container,
                                   const std::wstring& defaultName) const;   // empty: what is selected
    TVisibility VisibilityAtCursor(const TClassItem&, TVisibility other) const;
    void AddEvent(TClassItem&, const std::wstring& name, const TDelegateItem* = nullptr);
    void AddField(TClassItem&, const std::wstring& name);
    void AddMethod(TClassItem&, const std::wstring& name, const TDelegateItem* = nullptr);
    void AddProperty(TClassItem&, const std::wstring& name);
    void AddResolutionClause(TClassItem&);
    void EnsureResClauseTarget(TClassItem&, const TResClauseItem&);
    // Above the type that uses it, if that is given
    int InsertNewType(const TClassItem&, const TLines& members, const TLines& prolog, const TCodeItem* user = nullptr);
    void InsertForwardDeclaration(const TClassItem&, int line);
    std::wstring ForwardDeclaration(const TClassItem&) const;   // TFoo = class;

    // Changing members that are there (OrvelMove.cpp; several at once OrvelBatch.cpp, in dialogs OrvelEdit.cpp)
    void MoveMember(TClassItem&, TMemberItem&);   // to where it belongs now, with its comments
    void DeclareMethod(TMethodItem&, TVisibility);
    void TakeChanges(TMemberItem&, const TMemberItem& copy, TBasePrologEditor*);
    void RewriteMemberDeclarations(TItemList);
    void SetDirectives(TProcItem&, TMethodDirectives);

    // Members as text (OrvelClipboard.cpp, OrvelPaste.cpp), in a class of this name or of their own
    TLines CopyMembers(const TClassItem&, TItemList members, const std::wstring& className = {}) const;
    int InsertEntityText(TCodeItem&, int line, TEntityText);   // gives the line of the declaration
    void FitMethod(const TClassItem& target, TMethodItem&, const TPasteSettings&);
    void PasteImplementation(const TClassItem&, TMethodItem&, const TProcItem& source, const TLines& lines,
                             const TSharedConditions&);

    // Deleting (OrvelDelete.cpp)
    void DeleteVoidSections(const TItemList&);
    void DeleteClass(TClassItem&);   // and what implements it
    // By other code than that of members that go with it
    bool IsUsedOutside(const TCodeItem& member, const TItemList& leaving) const;
    void SpareUsedMembers(TItemList&, const TItemList& chosen) const;   // what others need stays, unless it was chosen
    void DeleteForwardDeclaration(const TClassItem&);
    void DeleteAccessMethod(TMethodItem&);   // that no property uses any more; asks when it has code
    // The form needs those that its events call: they lose their bodies, and leave the list.
    void ClearWiredEventHandlers(TItemList&);

    // Renaming (OrvelRename.cpp). "Ripple" carries a new name to where the old one is used, as far as the options want.
    void RippleRenameField(const TFieldItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenameInheritedField(const TClassItem& descendant, const TRename&);
    void RippleRenameType(const std::wstring& oldName, const std::wstring& newName);
    void RippleRenameMember(const TMemberItem&, const std::wstring& oldName, TPascalMemberRenameScope,
                            const std::wstring& newName);
    virtual void RenameWithScope(const TClassItem&, TCodeItemKind memberKind, TPascalMemberRenameScope,
                                 const std::wstring& newName, const std::wstring& formerName);   // asks where
    void RenameInClass(const TClassItem&, const TRename&);   // in its declaration and its methods
    void RenameInAccessors(const TPropertyLinks&, const TRename&);
    void RenameInSpecs(TClassItem&, const std::wstring& from, const std::wstring& to);

    // IClassModuleEditor
    int AddType(TCodeItem* container, TClassKind, const TLines& members = {},
                const std::wstring& ancestor = {}) override;
    void AddTypeAtCursor(TClassKind) override;
    void AddDelegate(TCodeItem* container) override;
    void AddDelegateAtCursor() override { AddDelegate(nullptr); }
    void DelegateFromMethod(TCodeItem* container, TProcItem&) override;
    void DelegateFromMethodAtCursor() override;
    void AddDescendantAtCursor() override;
    void AddIndexer(TClassItem&) override;
    void ChangeAncestor(TClassItem&, const std::wstring& name) override;

    // IRefactoringModuleEditor (OrvelConvert.cpp, OrvelObjects.cpp, PascalExtractors.cpp)
    void AddFactoryMethod(TClassItem*) override;
    void ConvertMember(TClassItem&, TCodeItem& member, TCodeItemKind target) override;
    void ConvertMembers(TCodeItem& container, const TItemList&, TCodeItemKind target) override;
    void ExtractMethod() override;
    void ExtractProperty() override;
    void InsertComponentName() override;
    void IntroduceParameterObject(TProcItem*) override;
    void ReplaceMethodWithMethodObject(TMethodItem&) override;
    void RenameParameter(TProcItem* routine) override { TPascalModuleEditor::RenameParameter(routine); }

    // IEntityInsightEditor
    void ApplyMethodSnippet(const TItemList&, const std::wstring& snippet) override;
    void SetCallConvention(const TItemList&, TCallConvention) override;
    void SetModifiers(const TItemList&, TModifiers, TModifiers) override { NotImplemented(); }
    void SetFieldKind(const TItemList&, TFieldKind) override;
    void SetHintDirectives(const TItemList&, THintDirectives) override;
    void SetMethodDirectives(const TItemList&, TMethodDirectives values, TMethodDirectives mask) override;
    void ChangeType(const TItemList&, const std::wstring& typeName) override;
    void ChangeVisibility(const TItemList&, TVisibility) override;

    // TPascalModuleEditor
    std::unique_ptr<TBasePrologEditor> CreatePrologEditor(TCodeItem&) override;
    void DropMethodBookmark(int line) override;
    TPascalMemberRenameScope GetMethodRenameScope() const override {   // of routines, which have no class
        return GetRippleRenameOptions().MethodRenameScope == mrsNone ? mrsNone : mrsModule;
    }
    void PasteTypes(TLines, bool asPrivate) override;
    TLocalSection DeclareLocalVariable(TProcItem&, const std::wstring& name, const std::wstring& typeName) override;
    bool IsChangedByCall(const TProcItem& caller, const TTextRange& argument) const override;
    void SpareMembersInWith(const TProcItem&, TRename&) const override;
    void NormalizeLocalVarsOfSelection(const TItemList& routines) override;
    void NormalizeLocalVarsInUnit() override;
    void PasteProceduresAsMethods(TClassItem&, TLines, bool procedureCopy) override;

    // TModuleEditor
    void AddMemberToClass(TClassItem&, TCodeItemKind, const std::wstring& name) override;
    void BreakupProperty(TPropertyItem&) override;
    void ChangeMemberVisibility(TCodeItem* container, const TItemList&, TVisibility) override;
    void CommentMembers(const TItemList&) override;
    TConversionKinds GetConversionKinds() const override;
    bool IsRenameOnly(const TCodeItem&) const override;
    void EditEntity(TCodeItem&) override;
    bool ConfirmDelete(TCodeItem&) override;
    void DeleteItem(TCodeItem&) override;
    void ValidateDeleteMembers(TItemList&) override;
    void RenameEntity(TCodeItem&, const std::wstring& oldName, const std::wstring& newName) override;
    TLines WriteCopyText(const TEntityCopy&) override;
    void PasteMembersIntoClass(TClassItem*, TLines, const TPasteSettings&) override;
    void UnwrapDeclarations(const TItemList&) override;
    void AddOperators(TClassItem&) override;
    void PrepareMove(const TCodeItem& neighbour) override;
    void SortClassAtCursor() override;
    void SortClasses(const TItemList&) override;
    void SortAllClasses(bool andModule) override;
    void PastePrototype() override;
    void CopyEntity() override;
    void CutEntity() override;
    void ValidateCut(TEntityCopy&) override;
    void DeleteCutEntities(const TEntityCopy&) override;
    void GenerateCreationalCode(TCreationalWizardData&) override;

    // Lines for what comes before or after something. They are split where it shares them with other code.
    int SplitBefore(const TCodeItem&);
    int SplitAfter(const TCodeItem&);
    int SplitBehind(TTextPos end, std::optional<int> indent = {});
    TTextPos ClosingWord(const TClassItem&) const;
    bool StartsItsLine(TTextPos) const;   // but for comments

private:
    int LineFor(TClassItem&, TMemberItem&);   // a property stands below what it names
    void AddClassEnd(TClassItem&);
    int AddType(TClassKind, const TLines& members, const std::wstring& ancestor, const TCodeItem* user);
    void WriteDelegate(TDelegateItem&);
    void AddEventDispatchMethod(TClassItem&, const TEventInfoItem&);
    void WriteNewMethod(TClassItem&, TMethodInfoItem&, TBasePrologEditor&);
    void WriteNewProperty(TClassItem&, TPropertyItem&, TBasePrologEditor&);
    void GuessField(TFieldItem&, const std::wstring& name);
    void GuessProperty(TPropertyItem&);
    TDesignerGuard HandlerGuard() const;
    void ClearEventHandler(TProcItem& implementation);
    void CommentVoidSections(const TItemList& comments);      // that members have become
    void PartFromSections(const TItemList& members);          // whose words stand in the same line
    std::wstring ConstructorCall(const TMethodItem&) const;   // with which a new one begins
    static void CheckNestedClassCopy(const TCodeItem&);
    static void CheckCopyMixture(TEntityCopy&);
    static TClassItem& OwnerOf(const TItemList& members, const wchar_t* refusal);   // of several classes
    TTextRange OpenBody(TProcItem&);
    TClassItem& AddMethodObject(const TClassItem& description, const TLines& prolog, TMethodItem&);
    void SortContainer(TCodeItem&);
    bool DropFunctionPointer(const TModuleItem& pasted);                // false: it is pasted as what it is
    bool DropDelegate(TClassItem& target, const TModuleItem& pasted);   // false: there is more than one
    void InsertTypeBlock(TTypeBlock);
    void CheckConversion(const TClassItem&, const TCodeItem& member, TCodeItemKind target) const;
    void ConvertFieldsToProperties(TClassItem&, const TItemList& fields);
    void AskForCopies(const TFieldItem&, const TFieldToPropertyOptions&) const;
    void ConvertFieldToProperty(TClassItem&, TFieldItem&, const TFieldToPropertyOptions&);
    void ConvertFieldToMethod(TClassItem&, TFieldItem&);
    void ConvertMethodToField(TClassItem&, TMethodItem&);
    void ConvertMethodToProperty(TClassItem&, TMethodItem&);
    void ConvertPropertyToField(TClassItem&, TPropertyItem&);
    void ConvertPropertyToMethod(TClassItem&, TPropertyItem&);
    void ReplaceMember(TClassItem&, TMemberItem& old, TMemberItem& member);
    void EditClass(TClassItem&);
    bool NamesInterface(const std::wstring&) const;
    void PartInterfaces(TClassItem&) const;   // in class(IDisposable), where an ancestor would take its place
    void EditDelegate(TDelegateItem&);
    void EditField(TFieldItem&);
    void EditMethod(TMethodItem&);
    void EditProperty(TPropertyItem&);
    void EditResClause(TResClauseItem&);
    void RenameField(TFieldItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenameMethod(TMethodItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenameProperty(TPropertyItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenameClass(TClassItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenameClassInImplementations(const TClassItem&, const std::wstring& newName);
    void RenameAncestorReferences(const TClassItem&, const TRename&);

    TVisibility LastEventVisibility = scPublic;   // of the next new event
};
