#include "dialogs/DialogPresets.h"
#include "rtl/system/SharedFiles.h"
#include "rtl/text/Format.h"
#include "rtl/text/TextFile.h"
#include "shared/files/DefaultFiles.h"
#include "shared/files/Paths.h"
#include "shared/files/TextEditor.h"
#include "shared/xml/XmlFiles.h"
#include "sourcemodel/languages/Languages.h"
#include "ui/InputBox.h"

// The file has the presets of all dialogs. It is read at each click, so that the user sees at once what he changed there.
static constexpr wchar_t DocumentType[] = L"lw-dialog-presets", RootName[] = L"presets",
                         TargetName[] = L"preset-target", PresetName[] = L"preset", Description[] = L"description",
                         Language[] = L"pascal";

static std::wstring FileName() { return SharedDataDir() + L"DialogPresets.xml"; }

static TXMLElement& LoadPresets(TXMLDocument& document) {
    const auto fileName = FileName();
    if (!FileExists(fileName))
        Guard([&] { TTextFile{DefaultFile(L"DialogPresets.xml"), teAnsi, false}.Save(fileName); });
    TXMLFiler::LoadFromFile(fileName, document);
    if (auto* root = document.GetRootElement(DocumentType, RootName)) return *root;
    throw EZERavuvException(Format(L"\"%s\" is not a valid presets file", fileName));
}

static TXMLElement* FindDialog(const TXMLElement& root, std::wstring_view type) {
    for (auto& child : root.Children())
        if (child->IsElement(TargetName) && SameText(child->Attributes.Value(L"type"), type) &&
            SameText(child->Attributes.Value(L"language"), Language))
            return child.get();
    return nullptr;
}

TPresetsButton::TPresetsButton(TControl& owner, std::wstring dialogType)
    : TButton(owner, L"&Presets"), DialogType(std::move(dialogType)) {
    OnDropDown = [this] { DropDown = Presets(); };
}

TMenu TPresetsButton::Presets() const {
    TMenu menu;
    auto add = [&](const std::wstring& text, const std::wstring& hint, TEvent<> execute) {
        menu.emplace_back(text, std::move(execute));
        menu.back().Action->Hint = hint;
    };
    const TItem editFile(L"Edit Presets File", [] { EditAsText(FileName()); });
    editFile.Action->Hint = L"@View presets file|Open presets file in notepad for editing";

    TXMLDocument document;
    const TXMLElement* root = nullptr;
    Guard([&] { root = &LoadPresets(document); });
    if (!root) return {editFile};   // the user can mend it
    static const TXMLElement none(TargetName);
    auto* dialog = FindDialog(*root, DialogType);
    for (auto& child : (dialog ? *dialog : none).Children()) {
        if (!child->IsElement(PresetName)) continue;
        auto values = child->Attributes;
        const auto description = values.Value(Description);
        values.Remove(Description);
        add(description.empty() ? L"unnamed preset" : Literal(description), L"@Attributes|" + TrimRight(values.Text()),
            [this, values] { Apply(values); });
    }
    if (!menu.empty()) menu.push_back(Line);
    add(L"Create preset...",
        L"@Create Preset|Create new preset using the current settings.\r\n\r\n" + TrimRight(Current().Text()),
        [this] { Create(); });
    menu.push_back(editFile);
    return menu;
}

void TPresetsButton::Create() const {
    std::wstring name = L"new";
    if (!InputQuery(L"New preset", L"&Name", name)) return;
    const TSharedFilesLock alone;
    TXMLDocument document;
    auto& root = LoadPresets(document);
    auto* dialog = FindDialog(root, DialogType);
    if (!dialog) {
        dialog = &root.AddChild(TargetName);
        dialog->Attributes = {{L"type", DialogType}, {L"language", Language}};
    }
    auto& preset = dialog->AddChild(PresetName);
    preset.Attributes.AddIfNotEmpty(Description, name);
    for (auto& [setting, value] : Current())
        preset.Attributes.Add(setting, value);
    TXMLFiler::SaveToFile(FileName(), document);
}

std::optional<TVisibility> VisibilityNamed(std::wstring_view word) {
    if (IsBlank(word)) return scDefault;
    for (const TSourceLanguage* language :
         {static_cast<TSourceLanguage*>(&Chrome()), static_cast<TSourceLanguage*>(&Delphi())})
        for (int visibility = scStrictPrivate; visibility <= scAutomated; visibility++)
            if (SameText(language->VisibilityToText(TVisibility(visibility)), word)) return TVisibility(visibility);
    return {};
}
