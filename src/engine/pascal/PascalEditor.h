#pragma once
#include "engine/editor/EditorTools.h"
#include "engine/editor/PrologEditor.h"
#include "engine/pascal/PascalOptions.h"

class TPascalParamDetector;
class TSharedConditions;

// Reorders both lists and says what to write; false changes nothing.
enum TRearrangePart : uint8_t {
    rpMembers,           // of a unit: the routines of its interface
    rpImplementations,   // of a unit: the routines of its implementation
    rpRewrite            // declarations are written anew from the model
};
using TOrderCallback =
    std::function<bool(TCodeItem& container, TItemList& members, TItemList& implementations, TSet<TRearrangePart>&)>;

struct ENothingToArrange : EZERavuvException {
    using EZERavuvException::EZERavuvException;
};

// What only editors of Pascal can do.
class IPascalModuleEditor : public IModuleEditor {
public:
    // Null: a routine of the module, named after what is selected. False: the user changed his mind.
    virtual bool AddProcedure(TCodeItem* /*parent*/, TDelegateItem* = nullptr) { Missing(); }
    virtual bool AddProcedureAtCursor() { Missing(); }
    // Gives the last line of the uses clause, -1 when there was nothing to add.
    virtual int AddUnitsToUses(bool /*interfaceSide*/, const std::wstring& /*unitsCommaText*/, bool /*select*/) {
        Missing();
    }
    virtual void NormalizeLocalVarsOfSelection(const TItemList& /*routines*/) { Missing(); }
    virtual void NormalizeLocalVarsAtCursor() { Missing(); }
    virtual void NormalizeLocalVarsInUnit() { Missing(); }
    virtual void NormalizeUsesAtCursor(bool /*invert*/) { Missing(); }
    virtual void NormalizeUsesClause(const TItemList& /*clauses*/, bool /*invert*/) { Missing(); }
    virtual void RearrangeMembers(TCodeItem* /*container*/, const TOrderCallback&) { Missing(); }
    virtual void SyncDeclarationImplementation() { Missing(); }   // of the routine at the caret
};
IPascalModuleEditor& PascalEditorOf(TModuleEditor*);

// The Pascal part of the module editor, as far as it concerns units and their routines: routines that are declared in one
// place and implemented in another, local declarations, uses clauses. Editors of classes derive from it.
//
// What is not public to other units (scStrictPrivate) stands in the implementation part.
class TPascalModuleEditor : public TModuleEditor, public IPascalModuleEditor {
public:
    TPascalModuleEditor(TModuleItem* module, TEditSynchronizer* synchronizer)
        : TModuleEditor(module, synchronizer, lanPascal) {}
    bool IsNull() const override { return false; }
    static constexpr TCodeItems TypeKinds = ClassKinds + DelegateKinds + TCodeItems{ckEnum, ckUnhandledType};

    // Where something new goes
    int FindRoutineInsertLine(const TCodeItem&) const;   // a type or routine of this kind and visibility
    int FindDeclarationInsertLine(const TCodeItem& container, bool interfaceSide) const;
    int FindImplementationInsertLine(const TCodeItem& container);   // this one may split a line
    int FindUsesInsertLine(bool interfaceSide) const;
    TTextPos BodyStart(const TClassItem&) const;   // behind its heading, and the GUID of an interface
    int GetResourceLine() const;                   // {$R *.dfm}; -1: none; the implementation's code stands below it
    bool IsInTypeSection(int line) const;          // a type can be declared there without "type" before it
    struct TLocalSection {
        int Line;
        bool NeedsHeader;   // "var" has to be written first
    };
    TLocalSection FindLocalSectionInsertLine(TProcItem&, TCodeSectionKind) const;

    // Writing declarations and routines. Those that give a line give that of the declaration.
    int InsertItemDeclaration(TCodeItem&, int line, const TLines& prolog = {});   // the item gets its lines
    int InsertImplementation(TProcItem&, int line, const TLines& prolog, const std::wstring& body);
    TLines BodyBlock(const std::wstring& body) const;   // with its begin and end
    // "block" has its own begin and end
    int InsertRoutine(TProcItem&, int line, const TLines& prolog, const TLines& block);
    struct TPiece {
        TLines Lines;
        int Selected = -1;   // the line of it that stands for its entity after the command; -1: none
    };
    // With an empty line around each; gives the first one's line
    int InsertPieces(int line, const std::vector<TPiece>&);
    static TPiece PieceOf(const TCodeItem&, const TLines& source, const TConditionals&);
    static TPiece PieceOf(const TCodeItem&, const TLines& source, const TSharedConditions&);   // with these
    void InsertLocalDeclaration(TProcItem&, TCodeSectionKind, const TLines& text);
    void RewriteDeclaration(TCodeItem&);   // from the model; what else stands on its lines stays
    // What stands behind gets a line of its own; the model follows. It is indented as the line before, or by so many columns.
    void SplitLine(TTextPos, std::optional<int> indent = {});
    void GiveOwnLines(const TCodeItem&);                   // what stands before or behind it gets others
    void GiveBodyItsOwnLine(TProcItem&);                   // so that local declarations can stand above "begin"
    void EndLastStatement(TTextPos begin, TTextPos end);   // it may lack the ";" that it needs before another one
    std::wstring DefaultRoutineBody(const TProcItem&) const;
    static std::wstring DeclarationCode(const TCodeItem&);   // with the words that follow it
    static void CopyDeclarationToImplementation(const TProcItem& declaration, TProcItem& implementation);

    // Routines
    struct TRoutinePair {
        TProcItem *Declaration = nullptr, *Implementation = nullptr;
        explicit operator bool() const { return Declaration || Implementation; }
    };
    static TRoutinePair GetDeclarationAndImplementation(TProcItem&);   // neither: badly formatted
    bool BodyHasCode(const TProcItem&) const;
    bool HasCodeBehind(TTextPos) const;   // in its line
    static constexpr wchar_t PrologLeftMessage[] = L"Declaration(s) removed. Left Comments or Attributes in interface";
    // With its local declarations as children; if it has a body in each branch, with those that "inner" knows.
    std::unique_ptr<TProcItem> ParseRoutineCopy(const TProcItem&, const TProcItem* inner = nullptr) const;
    TProcItem* CursorInRoutineBody();   // the implementation around the caret
    static TItemList CollectUnitRoutines(const TCodeItem& container);
    void GuessRoutineSignature(TProcItem& newRoutine);   // from the call at the caret
    virtual std::unique_ptr<TBasePrologEditor> CreatePrologEditor(TCodeItem&);
    virtual void DropMethodBookmark(int /*line*/) {}
    virtual std::unique_ptr<TPascalParamDetector> CreateParamDetector(TCodeItem* container, TProcItem& routine);
    virtual TLocalSection DeclareLocalVariable(TProcItem&, const std::wstring& name, const std::wstring& typeName);
    virtual bool IsChangedByCall(const TProcItem& /*caller*/, const TTextRange& /*argument*/) const { return false; }

    // Uses clauses
    TUsesClause* FindUsesClause(bool interfaceSide) const;
    void RemoveUnitsFromImplementationUses(const TLines& units);
    void CompleteUsesClause(const TLines& typeNames, bool interfaceSide);   // with the units that declare them
    void CompleteUsesForItem(const TCodeItem&, bool interfaceSide);
    void CompleteUsesForType(const std::wstring& typeName, bool interfaceSide) {
        CompleteUsesClause({typeName}, interfaceSide);
    }
    static TLines CollectReferencedTypeNames(const TCodeItem&);

    // Renaming
    void RenameRoutine(TProcItem&, const std::wstring& oldName, const std::wstring& newName);
    void RenamePropagation(const TCodeItem&, const std::wstring& oldName, const std::wstring& newName);   // asks
    virtual void RenameInScope(TCodeItem* scope, const std::wstring& identifier);
    void RenameParameterAt(TProcItem&, int index, const TRename&);   // its declarations, too
    void RenameInRoutineBody(TProcItem&, const TRename&);
    virtual void SpareMembersInWith(const TProcItem&, TRename&) const {}      // which are called like its variables
    void RenameLocalRoutine(const TProcItem&, const std::wstring& newName);   // and its calls, if it is one
    void RenameInBodies(TProcItem&, const TRename&);                          // in all branches
    void RenameParameterUses(TProcItem&, const TDictionary&, bool askForStrings = false);   // as the options want it
    bool DeclaresLocal(const TProcItem& body, const std::wstring& name) const;              // or has such a parameter
    void RenameInProlog(TCodeItem&, const TDictionary& names);                              // as the options want it
    void RenameInPrologChain(TCodeItem&, const TRename&);   // and that of its implementation
    void RenameInMethodsOfClass(const TClassItem&, const TRename&);
    bool IdentifierOccurs(const std::wstring& name) const;
    virtual TPascalMemberRenameScope GetMethodRenameScope() const { return mrsModule; }

    // Pasting
    virtual void PasteTypes(TLines, bool asPrivate);   // routines and uses clauses at the level of the module
    virtual void PasteProceduresAsMethods(TClassItem&, TLines, bool /*procedureCopy*/) { NotImplemented(); }
    void PasteMethodsAsProcedures(TModuleItem&, TLines);
    void PasteLocalProcedures(TCodeItem& container, TProcItem& routine, TLines);

    // IPascalModuleEditor
    bool AddProcedure(TCodeItem* parent, TDelegateItem* = nullptr) override;
    bool AddProcedureAtCursor() override;
    int AddUnitsToUses(bool interfaceSide, const std::wstring& unitsCommaText, bool select) override;
    void NormalizeLocalVarsOfSelection(const TItemList&) override { NotImplemented(L"Normalizing local vars"); }
    void NormalizeLocalVarsAtCursor() override;
    void NormalizeLocalVarsInUnit() override { NotImplemented(L"Normalize Local Vars In Module"); }
    void NormalizeUsesAtCursor(bool invert) override;
    void NormalizeUsesClause(const TItemList&, bool invert) override;
    void RearrangeMembers(TCodeItem* container, const TOrderCallback&) override;
    void SyncDeclarationImplementation() override;

    // TModuleEditor
    std::optional<TTextRange> GetMethodBodyRange() override;
    void AddLocalVariable() override;
    void AddExplainingVariable() override;
    void AddParameter() override;
    void RenameParameter(TCodeItem* routine);
    void UseUnit() override;
    void EditEntity(TCodeItem&) override;
    void DeleteItem(TCodeItem&) override;
    void ChangeMemberVisibility(TCodeItem* container, const TItemList&, TVisibility) override;
    bool CanRenameInPlace(const TCodeItem& item) const override {
        return item.Kind != ckEnum && item.Kind != ckEnumValue;
    }
    void RenameEntity(TCodeItem&, const std::wstring& oldName, const std::wstring& newName) override;
    void RenameLocal() override;
    void ValidateMove(const TCodeItem* item, const TCodeItem* neighbour) const override;
    TCodeItems FixedItemKinds() const override;
    void MoveUp() override;
    void MoveDown() override;
    void NavigateEntity(bool down) override;
    void SortSelectedMembers(const TItemList&) override;
    void ValidateCut(TEntityCopy&) override;
    TLines WriteCopyText(const TEntityCopy&) override;
    void DeleteCutEntities(const TEntityCopy&) override;
    void PasteEntities(TCodeItem* target, TCodeItem* container, TLines, const TPasteSettings&) override;
    TLines GetRefTypeAsCode(const std::wstring& moduleName, const std::wstring& typeName, TCodeItems) override;
    void ApplyParamChange(TParamWizardData&, TProcItem&) override;
    void GuessNewParamType(TParamWizardData&) override;
    void RunParenthesesWizard() override { CodeWizards().RunParenthesesWizard(*this); }
    bool RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros, TSurroundTemplateData&,
                                const TTextRange&) override;

protected:
    void EntitiesDeleted(int line) override;
    void DeleteEmptyConditional(int line);   // around this line
    static constexpr TCodeItems RoutineKinds{ckProcedure, ckMethod, ckMethodImpl};
    TPascalEditorOptions& PascalOptions() const { return static_cast<TPascalEditorOptions&>(Options); }

    // Of what the module itself holds
    int LineAbove(const TCodeItem&) const;
    int LineBelow(const TCodeItem&) const;
    int BelowPlainTypes(int line) const;     // aliases, sets and the like that follow it, up to the first routine
    int BelowDeclarations(int line) const;   // constants and the like, which the first routine may use
    int ImplementationStart() const;
    int FinalEndLine() const;
    static TVisibilities SideOf(const TCodeItem&);   // the visibilities of all that stands in the same part of the unit
    TCodeItem* FirstRoutineFor(const TCodeItem&) const;   // above which it can stand
    bool NeedsGap(int line) const { return line >= 0 && line < LineCount() && !IsBlankLine(line); }

private:
    void WrapDeclaration(TLines&) const;
    using TRoutines = std::vector<TProcData*>;
    void DeclareInInterface(const TRoutines&);
    bool MoveToImplementation(const TRoutines&);   // true: comments of declarations stay behind
    TPiece ProcedureOf(const TProcData&, const TProcItem* body, const TLines& source) const;
    void RewriteClassBody(TClassItem&, const TItemList& members, bool rewrite);
    void RearrangeRuns(const TItemList& routines, bool rewrite);
    void RearrangeRoutines(TItemList, bool rewrite);
    void Reformat(TPiece&, TCodeItem&);
};

std::wstring HandlerNameOf(std::wstring delegateName);   // TClickEvent gives Click
void TakeSignature(TProcItem&, const TDelegateItem&);    // all but the name

// The routines of a unit's implementation as its interface declares them.
bool ImplementationsInDeclarationOrder(TCodeItem& container, TItemList& members, TItemList& implementations,
                                       TSet<TRearrangePart>&);
