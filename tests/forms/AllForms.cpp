#include "forms/AllForms.h"
#include "controls/CallConventions.h"
#include "controls/FilterBars.h"
#include "controls/spelling/SpellingForm.h"
#include "controls/TypeNameEdit.h"
#include "controls/Visibilities.h"
#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/commands/RearrangeForms.h"
#include "dialogs/commands/RenameLocalForm.h"
#include "dialogs/commands/UseUnitsForm.h"
#include "dialogs/creational/CreationalWizardForm.h"
#include "dialogs/documentation/DocParser.h"
#include "dialogs/members/CSMethodForm.h"
#include "dialogs/members/CSPropertyForm.h"
#include "dialogs/members/EventForm.h"
#include "dialogs/members/FieldForm.h"
#include "dialogs/members/IndexerForm.h"
#include "dialogs/members/MethodForm.h"
#include "dialogs/members/ModifiersForm.h"
#include "dialogs/members/ProcedureForm.h"
#include "dialogs/members/PropertyForm.h"
#include "dialogs/members/ResClauseForm.h"
#include "dialogs/parameters/ParamWizardForm.h"
#include "dialogs/types/ClassForm.h"
#include "dialogs/types/DelegateForm.h"
#include "engine/Engine.h"
#include "explorer/SelectTargetForm.h"
#include "indexer/DelimitedListForm.h"
#include "indexer/FindIdentifierForm.h"
#include "indexer/IndexerForm.h"
#include "indexer/ScanOptionsForm.h"
#include "options/KnownModulesForm.h"
#include "options/SnippetForms.h"
#include "options/TreeOptionsForm.h"
#include "refactoring/csharp/CSharpImportEditor.h"
#include "refactoring/csharp/CSharpInterfaceWizard.h"
#include "refactoring/dialogs/FieldToPropertyForm.h"
#include "refactoring/dialogs/InterfaceWizardForm.h"
#include "refactoring/dialogs/PastePrototypeForm.h"
#include "refactoring/dialogs/RenameScopeForm.h"
#include "refactoring/pascal/Operators.h"
#include "refactoring/templates/MethodCombo.h"
#include "refactoring/templates/SnippetCombo.h"
#include "refactoring/templates/TypeNames.h"
#include "refactoring/templates/TypePresetsForm.h"
#include "samples/AddField.h"
#include "samples/ControlsForm.h"
#include "samples/Explorer.h"
#include "samples/MembersForm.h"
#include "samples/TabsForm.h"
#include "samples/ToolbarsForm.h"
#include "support/OwnFolders.h"
#include "support/ShippedFolder.h"
#include "ui/InputBox.h"
#include "ui/MessageDialog.h"
#include "ui/report/ReportForms.h"
#include "ui/toolbars/CustomizeToolbar.h"
#include "wizards/assembly/AssemblyImportForm.h"
#include "wizards/strings/IdentEditForm.h"
#include "wizards/strings/ResStrScopeForm.h"
#include "wizards/templates/CreateTemplateForm.h"
#include "wizards/templates/MultiLineSurroundForm.h"
#include "wizards/templates/TemplateEditorForm.h"
#include "wizards/templates/TemplateParamsForm.h"
#include "wizards/text/CodeAlignment.h"
#include "wizards/text/ReservedWordStyleForm.h"

template <class T> std::unique_ptr<TForm> Make() { return std::make_unique<T>(); }

static TTextOutDialog& Report() {
    static TTextOutDialog report;
    return report;
}

// What knows languages.
class TPickersForm : public TDialog {
public:
    TPickersForm() : TDialog(L"Pickers") {
        CSharpSelector.SetLanguage(CSharp());
        CSharpSelector.EnableVisibilities({scDefault, scStrictPrivate, scPublic});
        Combo.SetVisibility(scProtected);
        Info.Layout = Column(Explained);
        Layout = Column(Selector, CSharpSelector, Type, Combo, Changes, Conventions, Row(Kinds, Scopes), Info);
    }

private:
    TVisibilitySelector Selector{*this, L"&Visibility"}, CSharpSelector{*this, L"Visi&bility in C#"};
    TTypeNameEdit Type{*this, L"&Type:"};
    TVisibilityCombo Combo{*this, L"V&isibility:"}, Changes{*this, L"C&hange to:", L"unchanged"};
    TCallConventionSelector Conventions{*this, L"&Calling convention:"};
    TCodeItemFilter Kinds{*this};
    TScopeFilter Scopes{*this};
    THintPanel Info{*this};
    TLabel Explained{Info, L"Only applicable modifiers are applied.\r\nGrayed options are not applied."};
};

// What creational code and snippets are chosen with.
class TSnippetsForm : public TDialog {
public:
    TSnippetsForm() : TDialog(L"Snippets") {
        Constructor.SetChoices({{L"none", nullptr}, {L"new Create()", nullptr}});
        Layout = Column(Getter, Constructor);
    }

private:
    TSnippetCombo Getter{*this, L"&Getter code:", lanPascal, GetterSnippets};
    TMethodCombo Constructor{*this, L"&Constructor:"};
};

static std::unique_ptr<TForm> TypePresetsForm() {
    return std::make_unique<TLWTypePresetsForm>(lanPascal, TTypePresetStore::DefaultPresets(lanPascal));
}

static std::unique_ptr<TForm> Message() {
    return std::make_unique<TMessageDialog>(
        L"Remove module(s) from implementation uses clause?\r\n\r\nOrders, Customers", mtConfirmation,
        std::vector<int>{mrYes, mrNo});
}

static TToolbarsForm& Toolbars() {
    static TToolbarsForm form;
    return form;
}

static std::unique_ptr<TForm> DelimitedList() {
    return std::make_unique<TLWCommaTextForm>(L"Indexer Root search directories", L"&Directories",
                                              L"C:\\Sources\\Billing;C:\\Sources\\Common", true);
}

static std::unique_ptr<TForm> FindIdentifier() {
    return std::make_unique<TFindIdentifierForm>(TLines{L"Invoice", L"Customer", L"Order"});
}

static std::unique_ptr<TForm> ScanOptions() {
    static TSourceIndexerScanOptions options;
    return std::make_unique<TSourceIndexerOptionsForm>(options);
}

static std::unique_ptr<TForm> RenameScope() {
    static TRenameScopeData data;
    data.MemberKind = ckMethod;
    data.BaseClass = L"TInvoice";
    data.FormerName = L"Total";
    data.NewName = L"Amount";
    return std::make_unique<TLWQPascalRRScopeForm>(data);
}

static std::unique_ptr<TForm> PastePrototype() {
    static TPastePrototypeSettings settings;
    return std::make_unique<TLWQPastePrototypeForm>(settings);
}

static std::unique_ptr<TForm> InterfaceWizard() {
    static TCSharpModuleEditor owner(nullptr, nullptr);
    static TCSharpImportEditor text(
        {L"class Order { public void Pay(int sum) { } }", L"interface IPayable { void Pay(); int Total { get; } }"},
        owner);
    auto& interface = dynamic_cast<TClassItem&>(*text.GetModule().FindItemByName(L"IPayable", ckInterface));
    static TCSharpInterfaceWizard wizard(text, owner, text.FirstType(), interface);
    wizard.BuildMaps();
    return std::make_unique<TLWQInterfaceWizardForm>(wizard);
}

static std::unique_ptr<TForm> FieldToProperty() {
    static TFieldToPropertyOptions options;
    return std::make_unique<TFieldToPropertyOptionsForm>(options);
}

static std::unique_ptr<TForm> LocalVar() {
    const TLocalVarData data{.Name = L"Customer", .TypeName = L"TCustomer", .CanInitialize = true};
    return std::make_unique<TLWLocalVarEditorForm>(data);
}

static std::unique_ptr<TForm> ParamWizard() {
    TParamWizardData data(L"Sender: TObject; const Name: string; Count: Integer := 1", lanPascal);
    data.ParamName = L"Customer";
    data.ParamType = L"TCustomer";
    return std::make_unique<TLWParamWizardForm>(data);
}

static std::unique_ptr<TForm> ConvertStrings() {
    static TEditorInterface editor;
    TStringTokenList list{{L"'Order %d was not found'", {{41, 10}}, stConst, L"SOrderWasNotFound"},
                          {L"'Customer'", {{7, 4}}, stUnlocalized, L"SCustomer"},
                          {L"'Please, pay'", {{120, 4}}, stCustomMark, L"SPleasePay"}};
    return std::make_unique<TLWIdentEditForm>(list, TUsedNames(), L"Orders", editor);
}

static std::unique_ptr<TForm> ImportAssemblyForm() {
    static TAssemblyImportOptions options;
    return std::make_unique<TAssemblyImportForm>(options);
}

static std::unique_ptr<TForm> AlignCode() {
    return std::make_unique<TCodeAlignmentForm>(std::vector<std::wstring_view>{L":="});
}

static std::unique_ptr<TForm> ConvertToConst() {
    static TResStrScopeData data;
    data.Token = {{}, tkString, L"'Order %d was not found'"};
    data.Identifier = L"SOrderWasNotFound";
    data.AllowedScopes = {risModuleImplementation, risLocal, risFile};
    return std::make_unique<TLWResStrScopeForm>(data);
}

static TProcData& SampleRoutine() {
    static TProcData item;
    item.Name = L"FindCustomer";
    item.Parameters = L"const Name: string; Active: Boolean";
    item.MethodKind = mkFunction;
    item.SetDataName(L"TCustomer");
    item.ShowPublic = true;
    return item;
}

static std::unique_ptr<TForm> KnownModules() {
    static TKnownModulesCache cache;
    static TModuleItem module;
    for (auto file : {L"C:\\Sources\\Stock.pas", L"C:\\Sources\\Orders.pas"})
        cache.UpdateModule(file, module);
    cache.ExcludedPackages.Assign({L"SysUtils"});
    return std::make_unique<TLWQKnownModulesForm>(cache);
}

static std::unique_ptr<TForm> CodeSnippet() {
    return std::make_unique<TLWCodeSnippetForm>(*CodeSnippets(lanPascal).SnippetTypes().front()->Snippets().front());
}

static std::unique_ptr<TForm> CodeSnippetType() {
    return std::make_unique<TLWCodeSnippetTypeForm>(*CodeSnippets(lanPascal).SnippetTypes().front());
}

static std::unique_ptr<TForm> Options() {
    auto form = std::make_unique<TTreeOptionsForm>([] { return TLines(); });
    form->LoadOptions();
    return form;
}

static std::unique_ptr<TForm> RenameLocal() {
    static TLWQRenameLocalData data;
    data.Item = &SampleRoutine();
    data.Text = L"Name";
    return std::make_unique<TLWQRenameLocalForm>(data);
}

static std::unique_ptr<TForm> Rearrange() {
    static TModuleItem module;
    return std::make_unique<TLWRearrangeForm>(module, TItemList{&SampleRoutine()}, TItemList{&SampleRoutine()});
}

static std::unique_ptr<TForm> SelectTarget() {
    static const auto module = [] {
        auto explorer = NewExplorer(lanCSharp);
        explorer->Explore(L"namespace Shop { class Order { class Line { } } class Customer { } enum State { Open } }");
        return std::move(explorer->ModuleItem);
    }();
    static TDesignerInterface designer;
    return std::make_unique<TLWSelectTargetForm>(TMemberTransfer::Move, *module, *module, designer);
}

// The dialogs of entities, for one that the owner has already.
static TClassItem& SampleClass(const TSourceLanguage& language) {
    static TClassItem pascal, csharp;
    auto& type = language.Kind == lanCSharp ? csharp : pascal;
    type.SetLanguage(&language);
    type.Name = language.Kind == lanCSharp ? L"Customer" : L"TCustomer";
    type.Interfaces = L"IDisposable";
    return type;
}

template <class TItem> static TItem& Prepared(TItem& item, const TSourceLanguage& language) {
    item.DetachedOwner = &SampleClass(language);
    item.SetLanguage(&language);
    item.Name = L"FindCustomer1";
    return item;
}

template <class TEntityForm, class TItem, int Language> static std::unique_ptr<TForm> ForItem() {
    static TItem item;
    return std::make_unique<TEntityForm>(Prepared(item, LanguageOfKind(TSourceLanguageKind(Language))));
}

template <class TEntityForm, int Language> static std::unique_ptr<TForm> ForMethod() {
    static TMethodInfoItem item(imSorted);
    Prepared(item, LanguageOfKind(TSourceLanguageKind(Language)));
    item.MethodKind = mkMethod;
    item.SetDataName(L"string");
    item.Parameters = Language == lanCSharp ? L"string name, int count" : L"const Name: string; Count: Integer";
    return std::make_unique<TEntityForm>(item);
}

template <class TEntityForm, int Language> static std::unique_ptr<TForm> ForMember() {
    static TDesignerInterface designer;
    auto& type = SampleClass(LanguageOfKind(TSourceLanguageKind(Language)));
    if constexpr (std::is_same_v<TEntityForm, TLWFieldEditorForm>) {
        static TFieldEditInfo field(&type, designer);
        field.Name = L"FNames";
        return std::make_unique<TEntityForm>(field);
    } else {
        static TPropertyEditInfo property(&type, designer);
        property.Name = L"Names";
        if (Language == lanCSharp)
            property.GetLinksAs<TCSharpPropertyEditLinks>();
        else
            property.GetLinksAs<TPascalPropertyEditLinks>();
        return std::make_unique<TEntityForm>(property);
    }
}

static void LoadDictionary() {
    const TShippedFolder shipped(Folders().ThisModule());
    SpellChecker().Load();
}

static std::unique_ptr<TForm> Documentation() {
    LoadDictionary();
    static TMethodInfoItem item(imSorted);
    static TLWQDocParser parser;
    parser.Read(Prepared(item, Chrome()), {L"//1 Finds a customer.", L"/// By all or some of his nmaes."}, 2);
    auto form = std::make_unique<TDocumentedForm<TLWMethodEditorForm>>(item);
    for (auto* control : form->All())
        if (auto* memo = dynamic_cast<TMemo*>(control)) memo->SetFocus();
    return form;
}

static std::unique_ptr<TForm> Spelling() {
    static TForm owner{L""};
    static TEdit text{owner, {}};
    text.Text = L"Finds a custommer by all or some of his names.";
    LoadDictionary();
    auto form = std::make_unique<TLWQSpellingForm>(std::vector<TTextControl*>{&text});
    form->GoOn();
    return form;
}

static std::unique_ptr<TForm> Indexer() {
    static TDesignerInterface designer;
    static TIndexerTemplateInfo item(&SampleClass(Chrome()), designer);
    item.Name = L"Items";
    item.ArrayStr = L"Index: Integer";
    item.GetLinksAs<TPascalPropertyEditLinks>();
    return std::make_unique<TLWQIndexerForm>(item);
}

template <TTemplateStore Kind> static std::unique_ptr<TForm> TemplateEditor() {
    const TOwnFolders folders;   // where the defaults are written
    auto form = std::make_unique<TLWSnippetEditorForm>(Kind);
    form->List.Select(5);
    return form;
}

static std::unique_ptr<TForm> TemplateParams() {
    return std::make_unique<TLWTemplateMacroForm>(
        TDictionary{{L"FieldName", L"Name of the field"}, {L"Type", L"Type"}});
}

static std::unique_ptr<TForm> ClassTemplate() {
    return std::make_unique<TCreateTemplateForm>(L"C:\\Templates\\Singleton.cs");
}

static std::unique_ptr<TForm> CreationalWizard() {
    static const auto module = [] {
        auto explorer = NewExplorer(lanPascal);
        explorer->Explore(L"unit Shop;\r\ninterface\r\ntype\r\n  TOrder = class(TObject)\r\n"
                          L"    FLines: TList;\r\n    FCustomer: TCustomer;\r\n"
                          L"    property Size: Integer read FSize default 5;\r\n  end;\r\nimplementation\r\nend.\r\n");
        return std::move(explorer->ModuleItem);
    }();
    static TDesignerInterface designer;
    static TCreationalWizardData data(&dynamic_cast<TClassItem&>(*module->FindItemByName(L"TOrder", ckClass)),
                                      designer);
    data.Members.clear();
    auto form = std::make_unique<TLWQCreationalWizardForm>(data);
    form->CompositionAction.Execute();
    return form;
}

const std::vector<TFormEntry>& AllForms() {
    [[maybe_unused]] static const bool hasOptions = [] {   // of both languages
        RegisterEngine();
        return true;
    }();
    static const std::vector<TFormEntry> forms{
        {"AddField", Make<TAddFieldDialog>},
        {"AlignCode", AlignCode},
        {"AssemblyImport", ImportAssemblyForm},
        {"AttributePresets", TemplateEditor<tsAttributes>},
        {"Class", [] { return std::unique_ptr<TForm>(std::make_unique<TLWClassEditorForm>(SampleClass(Chrome()))); }},
        {"ClassCSharp",
         [] { return std::unique_ptr<TForm>(std::make_unique<TLWClassEditorForm>(SampleClass(CSharp()))); }},
        {"ClassTemplate", ClassTemplate},
        {"Controls", Make<TControlsForm>},
        {"ConvertStrings", ConvertStrings},
        {"ConvertToConst", ConvertToConst},
        {"CreationalWizard", CreationalWizard},
        {"Delegate", ForItem<TLWDelegateEditorForm, TDelegateItem, lanPascal>},
        {"DelegateCSharp", ForItem<TLWDelegateEditorForm, TDelegateItem, lanCSharp>},
        {"DelimitedList", DelimitedList},
        {"Explorer", [] { return std::unique_ptr<TForm>(std::make_unique<TExplorer>(SampleProject())); }},
        {"Documentation", Documentation},
        {"FieldToProperty", FieldToProperty},
        {"Event", ForItem<TLWEventEditorForm, TEventInfoItem, lanPascal>},
        {"EventCSharp", ForItem<TLWEventEditorForm, TEventInfoItem, lanCSharp>},
        {"Field", ForMember<TLWFieldEditorForm, lanPascal>},
        {"FieldCSharp", ForItem<TLWFieldEditorForm, TFieldItem, lanCSharp>},
        {"FindIdentifier", FindIdentifier},
        {"Indexer", Make<TSourceIndexerForm>},
        {"IndexerProperty", Indexer},
        {"InputBox",
         [] { return std::unique_ptr<TForm>(std::make_unique<TInputBox>(L"Add Uses clause", L"&Modules to use")); }},
        {"LocalVar", LocalVar},
        {"Members", Make<TMembersForm>},
        {"Message", Message},
        {"MultiLineSurround", Make<TLWMultiLineSurroundTemplateForm>},
        {"InterfaceWizard", InterfaceWizard},
        {"OpenUnit",
         [] { return std::unique_ptr<TForm>(std::make_unique<TLWQUseUnitsForm>(TLWQUseUnitsForm::TUse::ToOpen)); }},
        {"CodeSnippet", CodeSnippet},
        {"CodeSnippetType", CodeSnippetType},
        {"KnownModules", KnownModules},
        {"Options", Options},
        {"ParamWizard", ParamWizard},
        {"Method", ForMethod<TLWMethodEditorForm, lanPascal>},
        {"MethodCSharp", ForMethod<TLWCSMethodEditorForm, lanCSharp>},
        {"Modifiers", [] { return std::unique_ptr<TForm>(std::make_unique<TLWQCSModifiersForm>(TModifiersData())); }},
        {"Operators", Make<TDelphiOperatorsForm>},
        {"PastePrototype", PastePrototype},
        {"Pickers", Make<TPickersForm>},
        {"PrintSettings", [] { return std::unique_ptr<TForm>(std::make_unique<TPrintSettingsForm>(Report())); }},
        {"RenameScope", RenameScope},
        {"Procedure", [] { return std::unique_ptr<TForm>(std::make_unique<TLWProcedureEditorForm>(SampleRoutine())); }},
        {"Property", ForMember<TLWPropertyEditorForm, lanPascal>},
        {"PropertyCSharp", ForMember<TLWCSPropertyEditorForm, lanCSharp>},
        {"Rearrange", Rearrange},
        {"ReservedWords",
         [] { return std::unique_ptr<TForm>(std::make_unique<TReservedWordStyleForm>(ResWordFmtOptions())); }},
        {"ResClause", ForItem<TLWResClauseEditorForm, TResClauseItem, lanPascal>},
        {"RenameLocal", RenameLocal},
        {"ScanOptions", ScanOptions},
        {"SelectTarget", SelectTarget},
        {"Snippets", Make<TSnippetsForm>},
        {"Spelling", Spelling},
        {"SpellingOptions", Make<TLWQSpellingOptionsForm>},
        {"TabsBottom", [] { return std::unique_ptr<TForm>(std::make_unique<TTabsForm>()); }},
        {"TabsLeft", [] { return std::unique_ptr<TForm>(std::make_unique<TTabsForm>(TTabSide::Left)); }},
        {"TabsRight", [] { return std::unique_ptr<TForm>(std::make_unique<TTabsForm>(TTabSide::Right)); }},
        {"TemplateEditor", TemplateEditor<tsSurround>},
        {"TemplateParams", TemplateParams},
        {"TextDestination", [] { return std::unique_ptr<TForm>(std::make_unique<TTextDestinationForm>(Report())); }},
        {"ToolbarEdit", [] { return std::unique_ptr<TForm>(std::make_unique<TToolbarEditForm>(Toolbars().Main)); }},
        {"Toolbars", Make<TToolbarsForm>},
        {"TypePresets", TypePresetsForm},
        {"UseUnits",
         [] { return std::unique_ptr<TForm>(std::make_unique<TLWQUseUnitsForm>(TLWQUseUnitsForm::TUse::InClause)); }},
        {"TextPreview",
         [] { return std::unique_ptr<TForm>(std::make_unique<TTextPreviewForm>(L"Header", L"Report")); }},
    };
    return forms;
}
