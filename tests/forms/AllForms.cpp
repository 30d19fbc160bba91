#include "forms/AllForms.h"
#include "controls/CallConventions.h"
#include "controls/FilterBars.h"
#include "controls/spelling/SpellingForm.h"
#include "controls/spelling/SpellingOptionsForm.h"
#include "controls/TypeNameEdit.h"
#include "controls/Visibilities.h"
#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/commands/RearrangeForms.h"
#include "dialogs/commands/RenameLocalForm.h"
#include "dialogs/commands/UseUnitsForm.h"
#include "dialogs/creational/CreationalWizardForm.h"
#include "dialogs/Described.h"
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
#include "engine/IDEServices.h"
#include "explorer/views/SelectTargetForm.h"
#include "indexer/DelimitedListForm.h"
#include "indexer/IndexerForm.h"
#include "indexer/occurrences/FindIdentifierForm.h"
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
#include "rtl/text/Format.h"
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
#include <list>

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

// Entities that the owner has already, with the names and types of everyday.
static const wchar_t PascalSource[] =
    L"unit Warehouse;\r\ninterface\r\ntype\r\n"
    L"  TStockLevelChangedEvent = procedure(Sender: TObject; const ArticleNumber: string; Count: Integer) of "
    L"object;\r\n"
    L"  TReplenishmentOrder = class(TPersistentBusinessObject, IDisposable, ISupplierNotification)\r\n"
    L"  protected\r\n"
    L"    FExpectedDeliveries: Dictionary<String, List<DateTime>> := new Dictionary<String, List<DateTime>>();\r\n"
    L"    procedure ISupplierNotification.OrderConfirmed = HandleOrderConfirmedBySupplier;\r\n"
    L"    procedure HandleOrderConfirmedBySupplier(Sender: TObject);\r\n"
    L"    method FindOpenOrdersOfSupplier(const SupplierName, ArticleNumber: string;\r\n"
    L"      IncludePartlyDelivered: Boolean = True): List<TReplenishmentOrder>; virtual;\r\n"
    L"    FMinimumStockLevel: Integer;\r\n"
    L"    procedure SetMinimumStockLevel(const Value: Integer);\r\n"
    L"  public\r\n"
    L"    property ExpectedDeliveryDates[const ArticleNumber: string]: DateTime read GetExpectedDeliveryDate"
    L" write SetExpectedDeliveryDate; default;\r\n"
    L"    property MinimumStockLevel: Integer read FMinimumStockLevel write SetMinimumStockLevel;\r\n"
    L"    event OnStockBelowMinimum: TStockLevelChangedEvent;\r\n"
    L"  end;\r\n"
    L"function FindSupplierByName(const SupplierName: string; OnlyActive: Boolean): TSupplier; stdcall;\r\n"
    L"implementation\r\n"
    L"function FindSupplierByName(const SupplierName: string; OnlyActive: Boolean): TSupplier;\r\nbegin\r\nend;\r\n"
    L"procedure TReplenishmentOrder.HandleOrderConfirmedBySupplier(Sender: TObject);\r\nbegin\r\nend;\r\n"
    L"end.\r\n";
static const wchar_t CSharpSource[] =
    L"namespace Shop.Warehouse {\r\n"
    L"  public delegate void StockLevelChangedHandler(object sender, string articleNumber, int count);\r\n"
    L"  public partial class ReplenishmentOrder : PersistentBusinessObject, IDisposable, ISupplierNotification {\r\n"
    L"    private readonly Dictionary<string, List<DateTime>> expectedDeliveries ="
    L" new Dictionary<string, List<DateTime>>();\r\n"
    L"    protected internal virtual List<ReplenishmentOrder> FindOpenOrdersOfSupplier(string supplierName,"
    L" string articleNumber, params int[] warehouses) { return null; }\r\n"
    L"    public int MinimumStockLevel { get { return minimumStockLevel; } set { minimumStockLevel = value; } }\r\n"
    L"    public event StockLevelChangedHandler StockBelowMinimum;\r\n"
    L"  }\r\n}\r\n";

static TModuleItem& SampleModule(TSourceLanguageKind language) {
    static std::map<TSourceLanguageKind, std::unique_ptr<TModuleItem>> modules;
    auto& module = modules[language];
    if (module) return *module;
    auto explorer = NewExplorer(language);
    explorer->Explore(language == lanCSharp ? CSharpSource : PascalSource);
    module = std::move(explorer->ModuleItem);
    return *module;
}

static TCodeItem& SampleEntity(TSourceLanguageKind language, std::wstring_view name) {
    TItemList items;
    SampleModule(language).CollectItems(items, EntityKinds + TCodeItems{ckMethodImpl}, true);
    return **std::ranges::find(items, name, &TCodeItem::Name);
}

// As its command shows it, with a page for its documentation.
template <class TEntityForm, class TItem> static std::unique_ptr<TForm> Editing(TSourceLanguageKind language,
                                                                                std::wstring_view name,
                                                                                TMethodDialogMode mode = mdEdit) {
    static TDesignerInterface designer;
    struct TEdited {
        std::unique_ptr<TCodeItem> Item;
        TLWQDocParser Documentation;
    };
    static std::list<TEdited> all;   // while their forms are open
    auto& edited = all.emplace_back();
    edited.Item = Described(SampleEntity(language, name), designer);
    if (auto* method = dynamic_cast<TMethodInfoItem*>(edited.Item.get())) method->DialogMode = mode;
    if (edited.Item->Kind != ckResClause)
        edited.Documentation.Read(*edited.Item, {L"//1 Orders of one supplier.", L"/// By all or some of his nmaes."},
                                  2);
    return std::make_unique<TDocumentedForm<TEntityForm>>(dynamic_cast<TItem&>(*edited.Item));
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
    data.Item = &SampleEntity(lanPascal, L"FindOpenOrdersOfSupplier");
    data.Text = L"ArticleNumber";
    return std::make_unique<TLWQRenameLocalForm>(data);
}

static constexpr TCodeItems SortedMembers{ckField, ckMethod, ckProperty, ckEvent, ckResClause};

static std::unique_ptr<TForm> Rearrange() {
    auto& type = SampleEntity(lanPascal, L"TReplenishmentOrder");
    TItemList members, bodies;
    type.CollectChildren(members, SortedMembers);
    SampleModule(lanPascal).CollectItems(bodies, ckMethodImpl, true);
    return std::make_unique<TLWRearrangeForm>(type, members, bodies);
}

static std::unique_ptr<TForm> RearrangeCSharp() {
    auto& type = SampleEntity(lanCSharp, L"ReplenishmentOrder");
    TItemList members;
    type.CollectChildren(members, SortedMembers);
    return std::make_unique<TLWQCSRearrangeForm>(type, members);
}

template <TLWQUseUnitsForm::TUse Use> static std::unique_ptr<TForm> Units(int columns = 1) {
    static struct : TUseUnitsServices {
        TLines GetProjectFiles() override {
            TLines files;
            for (auto* folder :
                 {L"Orders", L"Customers", L"Warehouse", L"Suppliers", L"Invoices", L"ReplenishmentOrders"})
                for (auto* unit : {L"", L"Dialogs", L"Editor", L"Report", L"DatabaseConnections", L"Tests"})
                    files.push_back(Format(L"C:\\Sources\\%s\\%s%s.pas", folder, folder, unit));
            return files;
        }
    } host;
    auto form = std::make_unique<TLWQUseUnitsForm>(Use);
    form->ListBox.Across = columns;
    if (columns > 1) form->Name.clear();   // the others are not to remember them
    return form;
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

static void LoadDictionary() {
    const TShippedFolder shipped(Folders().ThisModule());
    SpellChecker().Load();
}

// Where the user writes it.
static std::unique_ptr<TForm> Documentation() {
    LoadDictionary();
    auto form = Editing<TLWMethodEditorForm, TMethodInfoItem>(lanPascal, L"FindOpenOrdersOfSupplier");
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
    static TIndexerTemplateInfo item(&dynamic_cast<TClassItem&>(SampleEntity(lanPascal, L"TReplenishmentOrder")),
                                     designer);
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
        {"Class", [] { return Editing<TLWClassEditorForm, TClassItem>(lanPascal, L"TReplenishmentOrder"); }},
        {"ClassCSharp", [] { return Editing<TLWClassEditorForm, TClassItem>(lanCSharp, L"ReplenishmentOrder"); }},
        {"ClassTemplate", ClassTemplate},
        {"Controls", Make<TControlsForm>},
        {"ConvertStrings", ConvertStrings},
        {"ConvertToConst", ConvertToConst},
        {"CreationalWizard", CreationalWizard},
        {"Delegate",
         [] { return Editing<TLWDelegateEditorForm, TDelegateItem>(lanPascal, L"TStockLevelChangedEvent"); }},
        {"DelegateCSharp",
         [] { return Editing<TLWDelegateEditorForm, TDelegateItem>(lanCSharp, L"StockLevelChangedHandler"); }},
        {"DelimitedList", DelimitedList},
        {"Explorer", [] { return std::unique_ptr<TForm>(std::make_unique<TExplorer>(SampleProject())); }},
        {"Documentation", Documentation},
        {"FieldToProperty", FieldToProperty},
        {"Event", [] { return Editing<TLWEventEditorForm, TEventInfoItem>(lanPascal, L"OnStockBelowMinimum"); }},
        {"EventCSharp", [] { return Editing<TLWEventEditorForm, TEventInfoItem>(lanCSharp, L"StockBelowMinimum"); }},
        {"Field", [] { return Editing<TLWFieldEditorForm, TFieldItem>(lanPascal, L"FExpectedDeliveries"); }},
        {"FieldCSharp", [] { return Editing<TLWFieldEditorForm, TFieldItem>(lanCSharp, L"expectedDeliveries"); }},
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
        {"OpenUnit", [] { return Units<TLWQUseUnitsForm::TUse::ToOpen>(); }},
        {"CodeSnippet", CodeSnippet},
        {"CodeSnippetType", CodeSnippetType},
        {"KnownModules", KnownModules},
        {"Options", Options},
        {"ParamWizard", ParamWizard},
        {"HintDirectives", [] { return std::unique_ptr<TForm>(std::make_unique<TLWHintDirsForm>(hdDeprecated)); }},
        {"Method",
         [] { return Editing<TLWMethodEditorForm, TMethodInfoItem>(lanPascal, L"FindOpenOrdersOfSupplier"); }},
        {"MethodCSharp",
         [] { return Editing<TLWCSMethodEditorForm, TMethodInfoItem>(lanCSharp, L"FindOpenOrdersOfSupplier"); }},
        {"MethodExtracted",
         [] {
             return Editing<TLWMethodEditorForm, TMethodInfoItem>(lanPascal, L"FindOpenOrdersOfSupplier", mdExtract);
         }},
        {"Modifiers", [] { return std::unique_ptr<TForm>(std::make_unique<TLWQCSModifiersForm>(TModifiersData())); }},
        {"Operators", Make<TDelphiOperatorsForm>},
        {"PastePrototype", PastePrototype},
        {"Pickers", Make<TPickersForm>},
        {"PrintSettings", [] { return std::unique_ptr<TForm>(std::make_unique<TPrintSettingsForm>(Report())); }},
        {"RenameScope", RenameScope},
        {"Procedure", [] { return Editing<TLWProcedureEditorForm, TProcData>(lanPascal, L"FindSupplierByName"); }},
        {"Property", [] { return Editing<TLWPropertyEditorForm, TPropertyItem>(lanPascal, L"MinimumStockLevel"); }},
        {"PropertyArray",
         [] { return Editing<TLWPropertyEditorForm, TPropertyItem>(lanPascal, L"ExpectedDeliveryDates"); }},
        {"PropertyCSharp",
         [] { return Editing<TLWCSPropertyEditorForm, TPropertyItem>(lanCSharp, L"MinimumStockLevel"); }},
        {"Rearrange", Rearrange},
        {"RearrangeCSharp", RearrangeCSharp},
        {"ReservedWords",
         [] { return std::unique_ptr<TForm>(std::make_unique<TReservedWordStyleForm>(ResWordFmtOptions())); }},
        {"ResClause",
         [] {
             return Editing<TLWResClauseEditorForm, TResClauseItem>(lanPascal, L"ISupplierNotification.OrderConfirmed");
         }},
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
        {"UseUnits", [] { return Units<TLWQUseUnitsForm::TUse::InClause>(); }},
        {"UseUnitsColumns", [] { return Units<TLWQUseUnitsForm::TUse::InClause>(3); }},
        {"TextPreview",
         [] { return std::unique_ptr<TForm>(std::make_unique<TTextPreviewForm>(L"Header", L"Report")); }},
    };
    return forms;
}
