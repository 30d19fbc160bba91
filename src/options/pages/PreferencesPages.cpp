#include "controls/Visibilities.h"
#include "options/pages/Pages.h"
#include "refactoring/templates/SnippetCombo.h"
#include "rtl/text/Format.h"
#include "sourcemodel/services/HungarianTypes.h"
#include "sourcemodel/services/Preferences.h"

using namespace option_rows;

// Rows of these pages alone

template <TSourceLanguageKind Language> static void Visibility(TOptionsForm& page, const TOptionRow& row) {
    auto& list = page.Make<TVisibilityCombo>(row.Caption);
    if (Language == lanCSharp) list.SetLanguage(CSharp());   // Pascal's are kept in Chrome's words, also for Delphi
    page.Add(list);
    page.Know(row, list);
    page.Publish(Property(
        row.Option, [&list] { return list.GetVisibility(); },
        [&list](TVisibility visibility) { list.SetVisibility(visibility); }));
}

template <TSourceLanguageKind Language, const wchar_t* Type>
static void Snippet(TOptionsForm& page, const TOptionRow& row) {
    auto& list = page.Make<TSnippetCombo>(row.Caption, Language, Type);
    page.Add(list);
    page.Know(row, list);
    page.Publish(Property(
        row.Option, [&list] { return list.GetSnippetName(); },
        [&list](const std::wstring& name) { list.SelectSnippet(name); }));
}

// In C# a property is read and written by methods or not at all.
static void Accessor(TOptionsForm& page, const TOptionRow& row) {
    auto& box = page.Make<TCheckBox>(row.Caption);
    page.Add(box);
    page.Know(row, box);
    page.Publish(Property(
        row.Option, [&box] { return box.Checked ? rwMethod : rwNone; },
        [&box](TRWAccess access) { box.Checked = access != rwNone; }));
}

// Pages

static constexpr TChoice Accesses[] = {{L"rwNone", L"None"}, {L"rwField", L"Field"}, {L"rwMethod", L"Method"}};
static constexpr TChoice WriteParams[] = {{L"Value", L"Value"}};
static constexpr TChoice InterfaceRoots[] = {
    {L"irIInterface", L"IInterface"}, {L"irIUnknown", L"IUnknown"}, {L"irUnspecified", L"<none, unspecified>"}};
static constexpr TChoice EventVisibilities[] = {{L"True", L"Methods use &event visibility"},
                                                {L"False", L"&Methods use defined visibility"}};
static constexpr TChoice PascalBindings[] = {
    {L"bkStatic", L"Static"}, {L"bkVirtual", L"Virtual"}, {L"bkDynamic", L"Dynamic"}};
static constexpr TChoice CSharpBindings[] = {{L"bkStatic", L"Non virtual"}, {L"bkVirtual", L"Virtual"}};
static constexpr TChoice FieldCases[] = {{L"sfcUnchanged", L"Unchanged"},
                                         {L"sfcCamelCase", L"camelCase"},
                                         {L"sfcLowerCase", L"lowercase"},
                                         {L"sfcUpperCase", L"UPPERCASE"}};
static constexpr TChoice UsingPlaces[] = {{L"False", L"Insert in nearest namespace"},
                                          {L"True", L"Insert at module level"}};

static constexpr const wchar_t HungarianHint[] = L"@Hungarian Type prefixes|The type of a new local variable is "
                                                 L"guessed from how its name begins. The prefixes stand in "
                                                 L"HungarianTypeLookup.txt, which has a section for each language.";
static constexpr const wchar_t StateFieldHint[] = L"What the name of the field behind a new property begins with.";
static constexpr const wchar_t GetterHint[] = L"The code that new properties are read by.";
static constexpr const wchar_t SetterHint[] = L"The code that new properties are written by.";
static constexpr const wchar_t BindingHint[] = L"Whether descendants can override the method that raises a new event.";
static constexpr const wchar_t DispatchHint[] = L"What the name of the method that raises a new event begins with.";
static constexpr const wchar_t DispatchScopeHint[] = L"Who may call the method that raises a new event.";

static constexpr TOptionRow PascalRows[] = {
    {Group, L"Properties"},
    {Text, L"Property &state field prefix", L"StateFieldPrefix", {}, StateFieldHint},
    {Text,
     L"&Read method prefix",
     L"ReadMethodPrefix",
     {},
     L"What the name of the method that reads a new property begins with."},
    {Text,
     L"&Write method prefix",
     L"WriteMethodPrefix",
     {},
     L"What the name of the method that writes a new property begins with."},
    {List, L"Default read access", L"DefaultReadAccess", Accesses, L"What new properties are read by."},
    {List, L"Default write access", L"DefaultWriteAccess", Accesses, L"What new properties are written by."},
    {Visibility<lanPascal>,
     L"State field visibilit&y",
     L"StateFieldVisibility",
     {},
     L"Who may use the field behind a new property."},
    {Visibility<lanPascal>,
     L"&Access method visibility",
     L"AccessVisibility",
     {},
     L"Who may call the methods behind a new property."},
    {Check,
     L"Default State &Field",
     L"PropStateField",
     {},
     L"New properties get a field also when methods read and write them."},
    {Suggest, L"Default write parameter", L"PropWriteParam", WriteParams,
     L"The name of the new value where a property is written."},
    {Check,
     L"Defaul&t \"&const\" Write Parameter",
     L"PropConstWriteParam",
     {},
     L"That parameter can't be changed in the method."},
    {Note, L"Default property accessor code"},
    {Snippet<lanPascal, GetterSnippets>, L"&getter code", L"PropReadSnippet", {}, GetterHint},
    {Snippet<lanPascal, SetterSnippets>, L"se&tter code", L"PropWriteSnippet", {}, SetterHint},

    {NextColumn},
    {Group, L"New classes and interfaces"},
    {Text, L"&Class prefix", L"ClassPrefix", {}, L"What the name of a new class begins with."},
    {Text, L"&Interface prefix", L"InterfacePrefix", {}, L"What the name of a new interface begins with."},
    {List, L"&Default Interface ancestor", L"InterfaceRoot", InterfaceRoots, L"What new interfaces descend from."},
    {Text, L"Record prefix", L"StructPrefix", {}, L"What the name of a new record begins with."},
    {Group, L"Multicast Events"},
    {Text,
     L"Add method prefi&x",
     L"MulticastAddPrefix",
     {},
     L"What the name of the method that adds a handler to an event begins with."},
    {Text,
     L"Rem&ove method prefix",
     L"MulticastRemovePrefix",
     {},
     L"What the name of the method that removes a handler from an event begins with."},
    {Radio, L"", L"MulticastUsesEventVisibility", EventVisibilities, L"Who may call these two methods."},
    {Visibility<lanPascal>, L"", L"MulticastMethodVisibility", {}, L"Who may call these two methods."},
    {Group, L"Event dispatch methods"},
    {List, L"&Binding", L"EventDispatchBinding", PascalBindings, BindingHint},
    {Text, L"&Prefix", L"EventDispatchPrefix", {}, DispatchHint},
    {Visibility<lanPascal>, L"&Visibility", L"EventDispatchVisibility", {}, DispatchScopeHint},
    {Button<EditHungarianTypePrefixes>, L"&Hungarian Type name prefixes...", L"", {}, HungarianHint},
};

static constexpr TOptionRow CSharpRows[] = {
    {Group, L"Properties"},
    {Text, L"State Field prefi&x", L"StateFieldPrefix", {}, StateFieldHint},
    {Visibility<lanCSharp>,
     L"St&ate Field visibility",
     L"StateFieldVisibility",
     {},
     L"Who may use the field behind a new property."},
    {List, L"State Field name case", L"StateFieldCase", FieldCases, L"How that field spells the name of its property."},
    {Check, L"Default State &Field", L"PropStateField", {}, L"New properties get a field."},
    {Accessor, L"Default &get method (read access)", L"DefaultReadAccess", {}, L"New properties can be read."},
    {Accessor, L"Default &set method (write access)", L"DefaultWriteAccess", {}, L"New properties can be written."},
    {Note, L"Default property accessor code"},
    {Snippet<lanCSharp, GetterSnippets>, L"g&etter code", L"PropReadSnippet", {}, GetterHint},
    {Snippet<lanCSharp, SetterSnippets>, L"se&tter code", L"PropWriteSnippet", {}, SetterHint},

    {NextColumn},
    {Group, L"New classes and interfaces"},
    {Text, L"&Class prefix", L"ClassPrefix", {}, L"What the name of a new class begins with."},
    {Text, L"&Interface prefix", L"InterfacePrefix", {}, L"What the name of a new interface begins with."},
    {Text, L"Str&uct prefix", L"StructPrefix", {}, L"What the name of a new struct begins with."},
    {Group, L"Event dispatch methods"},
    {List, L"&Binding", L"EventDispatchBinding", CSharpBindings, BindingHint},
    {Text, L"&Prefix", L"EventDispatchPrefix", {}, DispatchHint},
    {Visibility<lanCSharp>, L"&Visibility", L"EventDispatchVisibility", {}, DispatchScopeHint},
    {Group, L"Source"},
    {Text,
     L"C# &Modifiers Order",
     L"ModifiersOrder",
     {},
     L"@Modifiers order|In this order modifiers appear in declarations."},
    {List, L"using statements", L"UsingInModule", UsingPlaces, L"Where the namespaces of new types are added."},
    {Button<EditHungarianTypePrefixes>, L"&Hungarian Type name prefixes...", L"", {}, HungarianHint},
};

namespace {
class TLWQPreferencesForm : public TOptionsForm {
public:
    TLWQPreferencesForm(TPageControl& owner, TAbout about, TSourceLanguageKind language,
                        std::span<const TOptionRow> rows)
        : TOptionsForm(owner, about, rows), Language(language) {}

protected:
    std::vector<TPersistent*> Objects() override { return {&PreferencesOf(Language)}; }

    // Names that begin like this have to be names.
    void CheckPrefix(std::wstring_view option, bool mayBeEmpty) const {
        auto& edit = Of(option);
        const std::wstring prefix = edit.Text;
        if (prefix.empty() && mayBeEmpty) return;
        if (prefix.empty()) edit.Refuse(L"Empty identifier prefix not allowed");
        if (!LanguageOfKind(Language).Validator().IsValidIdentifier(prefix + L"abc"))
            edit.Refuse(Format(L"\"%s\" is not a valid member name prefix", prefix));
    }

private:
    const TSourceLanguageKind Language;
};

class TLWQPascalPrefsForm : public TLWQPreferencesForm {
public:
    explicit TLWQPascalPrefsForm(TPageControl& owner)
        : TLWQPreferencesForm(owner, {L"New Entities", L"PascalPreferences", L"Pascal"}, lanPascal, PascalRows) {}

    void Update() override {
        Enable(L"MulticastMethodVisibility", Of<TRadioGroup>(L"MulticastUsesEventVisibility").ItemIndex == 1);
    }

    void Accept() override {
        for (auto option : {L"ClassPrefix", L"InterfacePrefix", L"StructPrefix"})
            CheckPrefix(option, true);
        for (auto option : {L"StateFieldPrefix", L"ReadMethodPrefix", L"WriteMethodPrefix", L"MulticastAddPrefix",
                            L"MulticastRemovePrefix"})
            CheckPrefix(option, false);
        CheckUnique(L"StateFieldPrefix", L"ReadMethodPrefix");
        CheckUnique(L"StateFieldPrefix", L"WriteMethodPrefix");
        CheckUnique(L"ReadMethodPrefix", L"WriteMethodPrefix");
        CheckUnique(L"MulticastAddPrefix", L"MulticastRemovePrefix");

        auto& param = Of(L"PropWriteParam");
        param.Text = Trim(*param.Text);
        if (!Chrome().Validator().IsValidName(ckVar, param.Text))
            param.Refuse(Format(L"\"%s\" is not a valid Property write parameter", *param.Text));
        CheckPrefix(L"EventDispatchPrefix", true);
    }

private:
    void CheckUnique(const wchar_t* first, const wchar_t* second) const {
        const std::wstring prefix = Of(first).Text;
        if (SameText(prefix, Of(second).Text))
            Of(second).Refuse(Format(L"Property Access member prefixes must have unique values (%s)", prefix));
    }
};

class TLWQCSharpPrefsForm : public TLWQPreferencesForm {
public:
    explicit TLWQCSharpPrefsForm(TPageControl& owner)
        : TLWQPreferencesForm(owner, {L"New Entities", L"C#Preferences", L"C#"}, lanCSharp, CSharpRows) {
        Of(L"StateFieldCase").OnChange = [this] {
            if (HasPropertysName()) Of(L"StateFieldPrefix").Text = L"_";
        };
    }

    void Accept() override {
        for (auto option :
             {L"ClassPrefix", L"InterfacePrefix", L"StructPrefix", L"StateFieldPrefix", L"EventDispatchPrefix"})
            CheckPrefix(option, true);
        if (HasPropertysName())
            Of(L"StateFieldPrefix").Refuse(L"Unchanged state field case requires state field prefix");
    }

private:
    bool HasPropertysName() const {   // the field, which can't be then
        return Chosen(L"StateFieldCase") == sfcUnchanged && Trim(*Of(L"StateFieldPrefix").Text).empty();
    }
};
}

void AddPreferencesPages(TOptionPages& pages) {
    pages.Add<TLWQPascalPrefsForm>();
    pages.Add<TLWQCSharpPrefsForm>();
}
