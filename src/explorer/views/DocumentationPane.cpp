#include "explorer/views/DocumentationPane.h"
#include "commands/ToolServices.h"
#include "engine/editor/PrologEditor.h"
#include "explorer/ExplorerForm.h"
#include "rtl/text/Format.h"
#include "shared/MessageServer.h"

// What they do is the pane's business.
std::span<const TExplorerCommand> DocumentationCommands() {
    static constexpr TExplorerCommand commands[] = {
        {L"EditAction", L"Edit"},
        {L"CommitAction", L"Save Changes", kCtrl | kAlt | 'S'},
        {L"CancelAction", L"Cancel", kShift | kBack},
        {L"CopyAction", L"Copy", kCtrl | 'C'},
        {L"CutAction", L"Cut", kCtrl | 'X'},
        {L"PasteAction", L"Paste", kCtrl | 'V'},
        {L"UndoAction", L"U&ndo", kCtrl | 'Z'},
        {L"SelectAllAction", L"Select All", kCtrl | 'A'},
        {L"UnwrapAction", L"Fully unwrap"},
        {L"PropertiesAction", L"Properties"},
        {L"SpellCheckAction", L"Check Spelling"},
        {L"SpellingOptionsAction", L"Spelling Options..."},
        {L"DocTemplatesAction", L"Edit Documentation Templates"},
        {L"DefaultTemplateAction", L"Default template", kCtrl | kAlt | 'D'},
        {L"ParamListAction", L"Parameter List", kCtrl | kAlt | 'P'},
        {L"ToolsAction", L"Surround with Template"},
        {L"MenuToolsAction", L"Tools", kCtrl | kShift | kAlt | 'A'},
    };
    return commands;
}

void TDocumentationPane::TakeShortcuts() {
    for (auto& command : ExplorerCommands(epDocumentation)) {
        const auto found = std::ranges::find(Components, command.Name, &TComponent::Name);
        auto& action = dynamic_cast<TAction&>(**found);
        action.Text = command.Caption;
        action.ShortCut = ExplorerShortcuts().Of(command);
    }
}

static TItem Hidden(TAction& action) {
    TItem item(action);
    item.Hidden = true;
    return item;
}

TDocumentationPane::TDocumentationPane(TLWExplorerForm& form)
    : TPanel(static_cast<TControl&>(form)),
      EditAction(
          *this, L"", 0, [this] { BeginEditing(); }, TPicture::Edit,
          L"@Edit|Set the Documentation Pane in Edit Mode.\r\nThe pane remains locked until you either\r\nsave or "
          L"cancel changes. This allows\r\nnavigating to other entities in source or\r\nusing the LWQ Members "
          L"view."),
      CommitAction(
          *this, L"", 0, [this] { Save(); }, TPicture::SaveChanges,
          L"@Save Changes|Saves changes. \r\nFor documentation formatting options, \r\ncheck Properties | "
          L"Documentation"),
      CancelAction(
          *this, L"", 0, [this] { Cancel(); }, TPicture::CancelChanges),
      UnwrapAction(
          *this, L"", 0, [this] { Unwrap(); }, TPicture::Unwrap,
          L"@Fully unwrap text|Removes line breaks. Used in combination with options\r\nWord Wrap in editors "
          L"and Generate Word Wrapped.\r\n\r\nNote: empty lines and <tags> at the beginning of a line \r\nstart "
          L"new lines."),
      TemplatesAction(*this, L"", 0, [] { Templates().EditTemplateStore(tsDocumentation); }),
      PropertiesAction(
          *this, L"", 0, [] { CommandDialogs().ShowOptions(L"Documentation"); }, TPicture::Options),
      Toolbar(*this, {Hidden(EditAction), CommitAction, CancelAction, Line, Edits.DefaultTemplateAction,
                      Hidden(Edits.ParamListAction), Hidden(Edits.ToolsAction), Line, Edits.SpellCheckAction}) {
    EditAction.Name = L"EditAction";
    CommitAction.Name = L"CommitAction";
    CancelAction.Name = L"CancelAction";
    UnwrapAction.Name = L"UnwrapAction";
    TemplatesAction.Name = L"DocTemplatesAction";
    PropertiesAction.Name = L"PropertiesAction";
    TakeShortcuts();
    Toolbar.Register(0, L"LiveDocEditor.Toolbar");
    Toolbar.TakesAll = false;
    form.GiveToolbarMenu(Toolbar, mtDocTools);
    Edits.Bar = &Toolbar;

    Edits.DefaultTemplateAction.Hint =
        L"@Default template|Inserts the default documentation template.\r\n\r\nThe default template can be customized "
        L"per "
        L"entity type \r\nand/or per source language. Check Pop up menu | \r\nEdit Documentation Templates. Custom "
        L"templates may \r\nbe defined for Class, Field, Method, Property, Event, \r\nDelegate, Procedure.";
    Edits.ParamListAction.Hint = L"@Parameter List|Expands the parameter list template.\r\nYou can customize the "
                                 L"parameter list\r\nand parameter "
                                 L"format templates:\r\nsystem.Parameter_List and system.Parameter_Format\r\nCheck "
                                 L"Popup menu | Edit Documentation "
                                 L"Templates";
    Edits.DocMemo.TextMenu = Edits.OneLinerEdit.Menu = TextMenu();
    Edits.DocMemo.OnChange = Edits.OneLinerEdit.OnChange = [this] { BeginEditing(); };

    Edits.DocMemo.OnEnter = Edits.OneLinerEdit.OnEnter = [this] {
        if (Entity || !FrontModule().IsModuleOutOfDate()) return;
        FrontModule().EnsureModuleCurrent();   // who wants to type need not wait until it is read
        CurrentEntityTracker().ForceUpdate();
    };
    Edits.DocMemo.Lines = 3;

    EntityLbl.Cut = TLabel::TCut::End;
    Layout = Column(Row(Toolbar, EntityLbl), Edits.OneLinerEdit, Edits.DocMemo);
    OptionsChanged({mcDocPane, mcToolbars});
    ShowEntity(nullptr);
    Follow(CurrentEntityTracker().Current());
    if (auto unsaved = UnsavedDocumentation().Take()) Resume(std::move(*unsaved));
}

// Nobody can be asked now, and the file may not even be open.
TDocumentationPane::~TDocumentationPane() { KeepUnsaved(); }

void TDocumentationPane::KeepUnsaved() {
    if (std::exchange(Editing, false) && IsChanged())
        UnsavedDocumentation().Keep({*Entity, Macros.Language, Loaded.Documentation.GetText(),
                                     Loaded.OneLiner.GetText(), Edits.DocMemo.Text, Edits.OneLinerEdit.Text});
}

// As if the explorer had never been closed.
void TDocumentationPane::Resume(TUnsavedDocumentation unsaved) {
    Entity = std::move(unsaved.Entity);
    Macros.Language = unsaved.Language;
    OptionsChanged({mcDocPane});
    EntityLbl.Text = Entity->GetDisplayText();
    Loaded.Documentation.LoadNew(Macros.Language);
    Loaded.Documentation.SetText(unsaved.FormerText);
    Loaded.OneLiner.LoadNew(Macros.Language);
    Loaded.OneLiner.SetText(unsaved.FormerOneLiner);
    Edits.Show(&Loaded.Documentation, &Loaded.OneLiner);
    if (unsaved.Text != unsaved.FormerText) Edits.DocMemo.Type(unsaved.Text);
    if (unsaved.OneLiner != unsaved.FormerOneLiner) Edits.OneLinerEdit.Type(unsaved.OneLiner);
    BeginEditing();
}

TMenu TDocumentationPane::TextMenu() {
    auto menu = Edits.TextMenu({UnwrapAction, Line});
    menu.insert(menu.begin(), {EditAction, CommitAction, CancelAction, Line});
    menu.insert(menu.end(), {TemplatesAction, PropertiesAction});
    return menu;
}

void TDocumentationPane::OptionsChanged(TORVELOptions::TChanges changes) {
    if (changes.Has(mcToolbars)) {
        Toolbar.Visible = !MainOptions().HiddenToolbars->Has(mtDocTools);
        Toolbar.Wraps = MainOptions().WrappedToolbars->Has(mtDocTools);
    }
    if (changes.Has(mcFont) || changes.Has(mcDocPane)) Edits.UseFont(UserFont());
    if (!changes.Has(mcDocPane)) return;
    auto& options = DocumentationOptions();
    const bool isUsed = options.GetProfile(Macros.Language).OneLinersEnabled();
    Edits.OneLinerEdit.Visible = options.DocPaneOneLinerMode == dolAuto ? isUsed
                                                                        : options.DocPaneOneLinerMode == dolEnabled;
    const bool isUsual = options.DocPaneColor == WindowColor;
    Edits.DocMemo.Back = Edits.OneLinerEdit.Back = isUsual ? -1 : ColorOf(options.DocPaneColor);
}

// Following the caret

void TDocumentationPane::Changed(TAspect aspect) {
    TPanel::Changed(aspect);
    if (aspect == TAspect::Visible && Visible && !Editing) CurrentEntityTracker().ForceUpdate();
}

void TDocumentationPane::Follow(const TCurrentEntityInfo& info) {
    if (Editing || !Visible) return;
    if (info.State != esUnknown) return ShowEntity(info.Item);
    Entity.reset();   // for the moment; the text stays, so that nothing flickers while the user types
    EntityLbl.Text = L"";
    Edits.DocMemo.ReadOnly = Edits.OneLinerEdit.ReadOnly = true;
}

// The declaration, where people document a routine. One inside another has no documentation.
static TCodeItem* DocumentedEntity(TCodeItem* item) {
    for (auto* each = item; each; each = each->Parent)
        if (dynamic_cast<TProcItem*>(each) && dynamic_cast<TProcItem*>(each->Parent)) return nullptr;
    auto* entity = FindEntityItem(item);
    auto* routine = dynamic_cast<TProcItem*>(entity);
    if (!routine) return entity;
    if (routine->DeclRef && routine->DeclRef->LineNr >= 0) return routine->DeclRef;
    return entity;
}

// The lines above an entity and its own. They are read wherever the caret goes: a host that fails shows no error each time.
static TLines LinesOf(const TCodeItem& entity) {
    if (entity.LineNr < 0) return {};
    try {
        return SplitLines(FrontModule().EditorInterface().GetCodeLines(entity.GetFirstLine(), entity.LineNr));
    } catch (const EError&) {
        return {};
    }
}

void TDocumentationPane::ShowEntity(TCodeItem* item) {
    auto* entity = item ? DocumentedEntity(item) : nullptr;
    auto lines = entity ? LinesOf(*entity) : TLines();
    Entity.reset();
    if (!lines.empty() && CanHaveProlog(*entity, lines.back())) Entity = CreateHistoryBookmark(entity);
    if (!Entity) {
        EntityLbl.Text = L"";
        Edits.Show(nullptr, nullptr);
        return;
    }
    Entity->FileName = FrontModule().GetFileName();
    const auto language = std::exchange(Macros, TDocMacros(*entity)).Language;
    if (Macros.Language != language) OptionsChanged({mcDocPane});
    lines.pop_back();
    TCustomCodeItem comments;
    comments.SetLanguage(&entity->GetLanguage());
    comments.Name = entity->Name;
    Loaded.Read(comments, lines, FrontModule().GetModuleEditor().Options.IndentWidth());
    EntityLbl.Text = Entity->GetDisplayText();
    Edits.Show(comments.DocComment, comments.OneLiner);
}

// Editing

void TDocumentationPane::Update() {
    EditAction.Enabled = Entity && !Editing;
    CommitAction.Enabled = Editing && Edits.IsModified();
    CancelAction.Enabled = Editing;
    UnwrapAction.Enabled = Edits.DocMemo.Types();
    EntityLbl.Enabled = Editing;
    Edits.Update();
    TPanel::Update();
}

bool TDocumentationPane::IsChanged() const {
    const auto isChanged = [](const TTextControl& edit, const TLWQDocItem& loaded) {
        return edit.Modified && *edit.Text != loaded.GetText();
    };
    return isChanged(Edits.DocMemo, Loaded.Documentation) || isChanged(Edits.OneLinerEdit, Loaded.OneLiner);
}

void TDocumentationPane::EndEditing() {
    Editing = false;
    CurrentEntityTracker().ForceUpdate();
}

void TDocumentationPane::Cancel() {
    if (IsChanged()) {
        TQuestion question{Format(L"Discard the changes to the documentation of %s?", Entity->GetDisplayText()),
                           {TAnswer::Yes, TAnswer::No}};
        question.Kind = mtWarning;
        if (Prompts().Ask(question) != TAnswer::Yes) return;
    }
    Edits.Show(nullptr, nullptr);
    EndEditing();
}

void TDocumentationPane::Unwrap() {
    Edits.DocMemo.Type(JoinStrings(FullyUnwrapped(SplitLines(*Edits.DocMemo.Text)), L"\r\n"));
}

void TDocumentationPane::Save() {
    auto& module = FrontModule();
    module.EnsureModuleCurrent();
    if (!SameText(module.GetFileName(), Entity->FileName))
        throw EZERavuvException(Format(L"Unable to save documentation: Original module %s changed.", Entity->FileName));
    Edits.Check();
    {
        auto& editor = module.GetModuleEditor();
        TEditBracket edit(editor);
        auto known = *Entity;
        auto* entity = DocumentedEntity(known.Locate(editor.GetModule()));
        if (!entity || !CanHaveProlog(*entity, editor.GetSourceLine(entity->LineNr)))
            throw EZERavuvException(
                Format(L"Unable to save documentation: Original entity %s not found.", Entity->GetDisplayText()));
        const bool hasItsName = entity->GetLanguage().SameIdentifier(known.Name, Entity->Name);
        if (!hasItsName && known.Signature != Entity->Signature)
            AskToGoOn(Format(L"%s is no longer there, and %s stands in its place.\r\nWrite the documentation there?",
                             Entity->GetDisplayText(), known.GetDisplayText()));
        WriteComments(editor, *entity);
    }
    EndEditing();
}

// Where somebody has changed a comment meanwhile, his stays, and the new one comes before it.
void TDocumentationPane::WriteComments(TModuleEditor& editor, TCodeItem& entity) {
    auto prolog = TBasePrologEditor(editor, entity).GetPrologLines();
    const int width = editor.Options.IndentWidth();
    TCustomCodeItem comments;
    comments.SetLanguage(&entity.GetLanguage());
    comments.Name = entity.Name;
    TLWQDocParser parser;
    parser.Read(comments, prolog, width);
    bool isLeft = false;
    auto take = [&](const TEdit& edit, const TLWQDocItem& loaded, TLWQDocItem& now) {
        if (!edit.Modified) return;
        if (now.GetText() != loaded.GetText()) {
            isLeft |= !now.IsNew();
            now.LoadNew(entity.GetLanguageKind());
        }
        now.SetText(*edit.Text);
    };
    take(Edits.DocMemo, Loaded.Documentation, parser.Documentation);
    take(Edits.OneLinerEdit, Loaded.OneLiner, parser.OneLiner);
    if (isLeft) {
        LWQMsgSrv().AddMessage(
            L"WARNING: Entity comment was changed while editing documentation. Existing comments left in code");
        LWQMsgSrv().ShowMessages();
    }
    parser.Write(comments, prolog, editor.EntityIndent(entity), width);
    editor.ReplaceProlog(entity, prolog);
}
