#pragma once
#include "rtl/settings/Registry.h"
#include "rtl/system/Observers.h"
#include "rtl/system/Services.h"
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

// The user's favourite type names. Those of Pascal also say how the simple types are spelled wherever the product writes
// them: "integer".
class TTypePresetStore : public TService<TTypePresetStore> {
public:
    TTypePresetStore();
    ~TTypePresetStore();

    const TLines& GetPresets(TSourceLanguageKind language) const { return language == lanCSharp ? CSharp : Pascal; }
    void SetPresets(TSourceLanguageKind, TLines);
    static TLines DefaultPresets(TSourceLanguageKind);
    static void Normalize(TLines&);   // without what is no type, or stands there already

    // Where all products of the maker keep them
    std::unique_ptr<TStore> Store = std::make_unique<TRegistryStore>(L"Software\\Loomwright\\Shared\\PredefinedTypes");
    void LoadPresets();
    void SavePresets();   // what has changed here: others may have saved theirs meanwhile

private:
    std::wstring PascalSpelling(std::wstring_view typeName) const;

    TLines Pascal = DefaultPresets(lanPascal), CSharp = DefaultPresets(lanCSharp);
    std::map<TSourceLanguageKind, TLines> Kept;   // as they were read or saved last
    std::function<std::wstring(int, std::wstring_view)> FormerTranslator;
};
inline TTypePresetStore& TypePresets() { return TTypePresetStore::Get(); }

// What may be typed where a type's name is asked for: the presets, what was typed before, and the types of all parsed
// modules. It is gathered anew each time.
TLines GetTypeNames(TSourceLanguageKind);
