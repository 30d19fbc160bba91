#include "engine/EditorOptions.h"
#include "options/pages/Pages.h"

using namespace option_rows;

static constexpr TChoice MemberScopes[] = {
    {L"mrsNone", L"Disabled"}, {L"mrsClass", L"Rename in Class"}, {L"mrsModule", L"Rename in Module"}};
static constexpr TChoice ParamModes[] = {
    {L"prmAsk", L"Ask me"}, {L"prmDisabled", L"Disabled"}, {L"prmEnabled", L"Enabled"}};
static constexpr TChoice Scopes[] = {{L"rrsDisabled", L"none"},
                                     {L"rrsClassifier", L"class"},
                                     {L"rrsNameSpace", L"namespace"},
                                     {L"rrsModule", L"module"}};
static constexpr const wchar_t ScopeHint[] =
    L"Where uses of the old name are replaced when the declaration gets a new one.";
static constexpr const wchar_t MemberScopeHint[] =
    L"Where uses of the old name are replaced. The dialog of the command lets you "
    L"choose another scope.";
static constexpr const wchar_t ParamHint[] = L"Whether the code of the method gets the new name of a parameter, too.";

static constexpr const wchar_t Purpose[] =
    L"RippleRename silently replaces identifiers in code. These options define triggers "
    L"and scope for the replace actions.";

static constexpr TOptionRow PascalRows[] = {
    {Explain, Purpose},
    {Group, L"RippleRename triggers"},
    {Check,
     L"Rename property &State Field propagates to property access methods",
     L"RenameFieldInPropAccess",
     {},
     L"The methods that read and write the property get the new name of its field."},
    {Check,
     L"Rename &Field propagates to all methods in same class",
     L"RenameFieldInMethods",
     {},
     L"All methods of the class get the new name of a field."},
    {Check,
     L"Rename &Class propagates to code in same module",
     L"RenameClassInUnit",
     {},
     L"All code of the module gets the new name of a class."},
    {List, L"Default RippleRename scope for Rename &Method", L"MethodRenameScope", MemberScopes, MemberScopeHint},
    {List, L"Default RippleRename scope for Rename &Property", L"PropertyRenameScope", MemberScopes, MemberScopeHint},
    {List, L"Rename &Parameter propagates in method code", L"ParamRenameMode", ParamModes, ParamHint},
};
static constexpr TOptionRow CSharpRows[] = {
    {Explain, Purpose},
    {Group, L"RippleRename triggers"},
    {List, L"Rename &Classifier propagates in", L"RenameClassifier", Scopes, ScopeHint},
    {List, L"Rename &Field propagates in", L"RenameField", Scopes, ScopeHint},
    {Check,
     L"Rename Property &State Field propagates in access methods",
     L"RenameStateField",
     {},
     L"The accessors of the property get the new name of its field."},
    {List, L"Rename &Event propagates in", L"RenameEvent", Scopes, ScopeHint},
    {List, L"Rename &Property propagates in", L"RenameProperty", Scopes, ScopeHint},
    {List, L"Rename &Method propagates in", L"RenameMethod", Scopes, ScopeHint},
    {List, L"Rename &Parameter propagates in method code", L"ParamRenameMode", ParamModes, ParamHint},
    {List, L"Rename E&num propagates in", L"RenameEnum", Scopes, ScopeHint},
    {List, L"Rename Enum &Value propagates in", L"RenameEnumValue", Scopes, ScopeHint},
    {List, L"Rename &Delegate propagates in", L"RenameDelegate", Scopes, ScopeHint},
};
static constexpr TOptionRow CommonRows[] = {
    {Group, L"Replace Options"},
    {Check,
     L"Include associated Comments and Attributes",
     L"IncludeProlog",
     {},
     L"The name is also replaced in what stands above the entities."},
    {Check,
     L"Include text in Strings, Comments and Directives.",
     L"PlainText",
     {},
     L"The name is also replaced where it is no code."},
};

namespace {
class TRenamePage : public TOptionsForm {
public:
    TRenamePage(TPageControl& owner, TAbout about, TSourceLanguageKind language, std::span<const TOptionRow> rows)
        : TOptionsForm(owner, about, rows), Language(language) {
        AddRows(CommonRows);
    }

protected:
    std::vector<TPersistent*> Objects() override {
        return {&TModuleEditorOptions::ForLanguage(Language).GetRippleRenameOptions()};
    }

private:
    const TSourceLanguageKind Language;
};

class TLWQRippleRenameOptionsForm : public TRenamePage {
public:
    explicit TLWQRippleRenameOptionsForm(TPageControl& owner)
        : TRenamePage(owner, {L"RippleRename", L"PascalRippleRename", L"Pascal"}, lanPascal, PascalRows) {}
};

class TCSRippleRenameForm : public TRenamePage {
public:
    explicit TCSRippleRenameForm(TPageControl& owner)
        : TRenamePage(owner, {L"RippleRename", L"C#RippleRename", L"C#"}, lanCSharp, CSharpRows) {}
    void Update() override { Enable(L"RenameStateField", Chosen(L"RenameField") == 0); }   // else all is renamed
};
}

void AddRenamePages(TOptionPages& pages) {
    pages.Add<TLWQRippleRenameOptionsForm>();
    pages.Add<TCSRippleRenameForm>();
}
