#pragma once
#include "rtl/settings/Options.h"
#include "shared/EngineDefs.h"

enum TAccessMethodDelMode : uint8_t { dmAsk, dmLeave, dmDelete };
enum TDefaultRenameScope : uint8_t { rsMethod, rsClass, rsModule };
enum TExtractMethodMode : uint8_t { exmLeave, exmComment, exmTODOComment, exmRemove };
enum TInterfaceWizardDialogStyle : uint8_t { idsShowAlways, idsShowNonTrivials, idsShowNever };
enum TPropertyCompletionMode : uint8_t { pcmConfirmation, pcmEnabled, pcmDisabled };
enum TParamRenameMode : uint8_t { prmAsk, prmDisabled, prmEnabled };
enum TPascalMemberRenameScope : uint8_t { mrsNone, mrsClass, mrsModule };
enum TFeatureConfirmationMode : uint8_t { afmConfirm, afmEnabled, afmDisabled };

enum TEditingChange : uint8_t { egEditing };

// Where else a name changes when an entity is renamed.
class TRippleRenameOptions : public TOptionSet<TEditingChange> {
public:
    OPTION(bool, IncludeProlog, true);
    OPTION(TParamRenameMode, ParamRenameMode, prmAsk);
    OPTION(bool, PlainText, true);   // in comments and strings too
    OPTION(bool, RenameDefaultNames, true);
};

// How a language's module editor writes code. Languages add to it and register their own.
class TModuleEditorOptions : public TOptionSet<TEditingChange> {
public:
    explicit TModuleEditorOptions(TSourceLanguageKind language = lanUndefined);
    const TSourceLanguageKind Language;

    // The layout of what it writes
    OPTION(int, BlockIndention, 2, Between(1, 12));
    OPTION(bool, UseTabs, false);
    OPTION(int, WrapIndention, 4, Between(0, 20));   // of what continues a wrapped declaration
    OPTION(int, WrapMargin, 80, Between(40, 1024));
    int IndentWidth() const { return BlockIndention; }

    // The host's settings replace those above.
    OPTION(bool, AutoIDESync, false, [this](bool value) { return value && CanAutoIDESync; });
    bool CanAutoIDESync = false;
    void EnableAutoIDESync();

    // Texts; "\N\L" in them is a line break
    OPTION(std::wstring, CommentEntityText, L"// TODO: <!Location!>");   // above an entity that is commented out
    OPTION(std::wstring, CommentText, L"");                              // above lines that are commented out
    OPTION(std::wstring, ToDoText, L"// TODO -cLW: <!Location!> default body inserted");
    OPTION(bool, AddToDoItem, true);
    bool IsToDoLine(std::wstring_view) const;   // as ToDoText writes it, for whatever routine

    // New members
    OPTION(TVisibility, AddMethodVisibility, scPublic);
    OPTION(TVisibility, AddPropertyVisibility, scPublic);
    OPTION(TVisibility, ImplementInterfaceVisibility, scStrictPrivate);
    OPTION(bool, ExplicitlyImplementInterfaces, false);
    OPTION(bool, InsertMembersSorted, true);
    bool AppendMembers() const { return !InsertMembersSorted; }
    OPTION(bool, AutoCompleteUsedUnits, true);
    OPTION(TInterfaceWizardDialogStyle, InterfaceWizardStyle, idsShowAlways);
    OPTION(TPropertyCompletionMode, PropertyCompletionMode, pcmConfirmation);

    // Deleting, renaming, extracting
    OPTION(TAccessMethodDelMode, AccessMethodDelMode, dmAsk);
    OPTION(bool, DeleteAccessMembers, true);
    OPTION(bool, WarnClearEventHandler, true);
    OPTION(TDefaultRenameScope, DefaultRenameScope, rsMethod);
    OPTION(TExtractMethodMode, ExtractMethodMode, exmTODOComment);
    OPTION(bool, SelectLanguageToken, false);
    virtual TRippleRenameOptions& GetRippleRenameOptions() { return RippleRename; }

    std::vector<TPublished> Published() override;

    // The options of a language; there is one object for each, made when first asked for.
    static TModuleEditorOptions& ForLanguage(TSourceLanguageKind);
    using TMake = std::unique_ptr<TModuleEditorOptions> (*)();
    static void Register(TSourceLanguageKind, TMake);   // at start-up, before there are editors

private:
    TRippleRenameOptions RippleRename;
};
