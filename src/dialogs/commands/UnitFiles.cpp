#include "dialogs/commands/UnitFiles.h"
#include "engine/IDEServices.h"
#include "rtl/system/Files.h"
#include "shared/files/FileUtil.h"
#include "shared/settings/InputHistories.h"
#include <algorithm>

static constexpr wchar_t Source[] = L".pas", Compiled[] = L".dcu", Included[] = L".inc";

static bool IsA(const std::wstring& file, const wchar_t* extension) {
    return SameText(ExtractFileExt(file), extension);
}

// All files of the projects and search paths that have one of these extensions.
template <class F> static void EachFile(const wchar_t* otherExtension, F visit) {
    for (auto& file : UseUnitsServices().GetProjectFiles())
        if (IsA(file, Source)) visit(file);
    for (auto& folder : UseUnitsServices().GetSearchPaths())
        for (auto& entry : ListFolder(folder)) {
            const bool isWanted = IsA(entry.Name, Source) || IsA(entry.Name, otherExtension);
            if (!entry.IsFolder && isWanted) visit(EnsureTrailingBackslash(folder) + entry.Name);
        }
}

TUnitFiles FindUnits() {
    TUnitFiles units;
    EachFile(Compiled, [&](const std::wstring& file) {
        auto [unit, isNew] = units.try_emplace(ExtractFileNameOnly(file), file);
        if (!isNew && IsA(unit->second, Compiled) && IsA(file, Source)) unit->second = file;
    });
    for (auto& name : UsedUnitsHistory())
        units.try_emplace(name);
    return units;
}

TUnitFiles FindFilesToOpen() {
    TUnitFiles files;
    EachFile(Included, [&](const std::wstring& file) { files.try_emplace(ExtractFileName(file), file); });
    return files;
}

TLines& UsedUnitsHistory() { return HistoryManager().GetHistory(L"UsedUnits"); }
