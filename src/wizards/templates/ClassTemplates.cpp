#include "wizards/templates/ClassTemplates.h"
#include "engine/editor/ClipboardCommands.h"
#include "rtl/settings/Registry.h"
#include "rtl/settings/Values.h"
#include "rtl/text/Format.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "ui/FileDialogs.h"
#include "ui/pictures/ImageLists.h"
#include "wizards/templates/CreateTemplateForm.h"

// The registry

static TRegistryStore Registered() { return TRegistryStore(L"Software\\Loomwright\\Shared\\Templates"); }

static bool BelongsTo(const TClassTemplate& classTemplate, TSourceLanguageKind language) {
    const bool isCSharp = SameText(ExtractFileExt(classTemplate.FileName), L".cs");
    return isCSharp == (language == lanCSharp);
}

std::optional<TClassTemplate> TCodeTemplateRegistry::GetTemplate(const std::wstring& name) {
    const auto parts = SplitDelimited(Registered().ReadString(L"", name));
    if (parts.empty() || IsBlank(parts[0])) return {};
    return TClassTemplate{name, Trim(parts[0]), parts.size() > 1 ? Trim(parts[1]) : L""};
}

std::vector<TClassTemplate> TCodeTemplateRegistry::GetTemplates() {
    std::vector<TClassTemplate> templates;
    for (auto& name : Registered().ReadSection(L""))
        if (auto known = GetTemplate(name)) templates.push_back(std::move(*known));
    return templates;
}

std::vector<TClassTemplate> TCodeTemplateRegistry::GetTemplates(TSourceLanguageKind language) {
    auto templates = GetTemplates();
    std::erase_if(templates, [=](auto& other) { return !BelongsTo(other, language); });
    return templates;
}

TLines TCodeTemplateRegistry::GetPages() {
    TLines pages;
    for (auto& classTemplate : GetTemplates())
        if (IndexOfText(pages, classTemplate.Page) < 0) pages.push_back(classTemplate.Page);
    return pages;
}

static std::wstring PictureFile(const TClassTemplate& known) {
    return TPath(known.FileName).replace_extension(L".bmp").wstring();
}

static void TellRegistered(const TClassTemplate& added) {
    auto text = Format(L"Template %s has been added to the palette", added.Name);
    const auto picture = PictureFile(added);
    if (!FileExists(picture)) text += L"\r\nTo replace the default image, create bitmap\r\n" + picture;
    Prompts().ShowMessage(text);
}

void TCodeTemplateRegistry::RegisterTemplate(TClassTemplate added) {
    added.Name = Trim(added.Name);
    if (added.Name.empty()) added.Name = ExtractFileNameOnly(added.FileName);
    if (added.Name.empty()) throw EZERavuvException(L"Undefined Template is not registered");
    auto registered = Registered();
    if (registered.Find(L"", added.Name)) {
        const auto question = Format(L"A template named %s already exists. Replace?", added.Name);
        if (Prompts().Ask({question, {TAnswer::Ok, TAnswer::Cancel}}) != TAnswer::Ok) throw EAbort();
    }
    registered.WriteString(L"", added.Name, JoinDelimited({added.FileName, added.Page}));
    TellRegistered(added);
}

void TCodeTemplateRegistry::UnregisterTemplate(const std::wstring& name) { Registered().DeleteKey(L"", name); }

// Menus

// An empty menu would not open, and nobody would know why.
static TMenu NeverEmpty(TMenu menu) {
    if (menu.empty()) menu.emplace_back(L"no class templates registered", TEvent<>()).Action->Enabled = false;
    return menu;
}

static TMenu& PageNamed(const std::wstring& caption, TMenu& pages) {
    for (auto& page : pages)
        if (SameText(page.Action->Text, caption)) return page.Menu;
    return pages.emplace_back(caption, TEvent<>()).Menu;
}

TMenu ApplyTemplateMenu(TSourceLanguageKind language, const TOnTemplateFile& apply) {
    TMenu pages;
    for (auto& known : TCodeTemplateRegistry::GetTemplates(language)) {
        auto& page = PageNamed(Literal(known.Page.empty() ? L"Templates" : known.Page), pages);
        const auto text = Format(L"Apply %s template", known.Name);
        auto& action = *page.emplace_back(Literal(text), [=] { apply(known.FileName); }).Action;
        action.Hint = text;
        const auto picture = PictureFile(known);
        action.Picture = FileExists(picture) ? FilePicture(picture) : TPicture::ClassTemplate;
    }
    return pages.size() == 1 ? pages[0].Menu : NeverEmpty(std::move(pages));
}

TMenu OpenTemplateMenu(TSourceLanguageKind language, const TOnTemplateFile& open) {
    TMenu menu;
    for (auto& known : TCodeTemplateRegistry::GetTemplates(language))
        menu.emplace_back(Literal(known.Name), [=] { open(known.FileName); });
    return NeverEmpty(std::move(menu));
}

TMenu UnregisterTemplateMenu(TSourceLanguageKind language) {
    TMenu menu;
    for (auto& known : TCodeTemplateRegistry::GetTemplates(language))
        menu.emplace_back(Literal(known.Name), [=] { TCodeTemplateRegistry::UnregisterTemplate(known.Name); });
    return NeverEmpty(std::move(menu));
}

// Files of templates

static TFileQuestion QuestionFor(TSourceLanguageKind language) {
    TFileQuestion question{L"Class Template"};
    question.Folder = SharedTemplatesDir();
    if (language == lanCSharp) {
        question.Extension = L"cs";
        question.Filter = {L"C# Source files (*.cs)", L"*.cs", L"All files (*.*)", L"*.*"};
    } else {
        question.Extension = L"pas";
        question.Filter = {
            L"Pascal Source files (*.pas)", L"*.pas", L"Interface files (*.int)", L"*.int", L"All files (*.*)", L"*.*"};
    }
    return question;
}

void CreateClassTemplate(TModuleEditor& editor, TClassItem& type, const TItemList& members) {
    TEditBracket edit(editor, emReadOnly);   // the members stay what they are while the user thinks
    const auto fileName = FileDialogs().Save(QuestionFor(editor.LanguageId()));
    if (!fileName) return;
    TCreateTemplateForm form(*fileName);
    if (form.ShowModal() != mrOk) return;
    CopyToFile(editor, {copyMembers, &type, members}, *fileName);
    if (form.Install.Checked) TCodeTemplateRegistry::RegisterTemplate(form.Template());
}

void RegisterTemplateFile(TSourceLanguageKind language) {
    const auto fileName = FileDialogs().Open(QuestionFor(language));
    if (!fileName) return;
    TCreateTemplateForm form(*fileName);
    if (form.ShowModal() == mrOk && form.Install.Checked) TCodeTemplateRegistry::RegisterTemplate(form.Template());
}
