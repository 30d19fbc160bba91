#include "shared/files/DefaultFiles.h"
#include "rtl/settings/IniFile.h"
#include "shared/files/FileUtil.h"
#include <utility>

// The build makes this table (cmake/DefaultFiles.cmake).
extern const std::pair<std::wstring_view, std::string_view> DefaultFiles[];

std::wstring DefaultFile(std::wstring_view name) {
    auto* file = DefaultFiles;
    while (!file->first.empty() && file->first != name)
        file++;
    if (file->first.empty()) throw EFOpenError(L"Cannot open file \"" + std::wstring(name) + L"\"");
    return JoinLines(SplitLines(Wide(file->second)));
}

TLines ReadUserSection(const std::wstring& path, const std::wstring& section, const TNameSpelling& rename) {
    TUtf8IniFile file(path);
    auto lines = file.ReadSectionValues(section);
    if (!lines.empty()) return lines;
    auto defaults = TUtf8IniFile::OfText(DefaultFile(ExtractFileName(path)));
    for (auto& name : defaults.ReadSection(section))
        file.WriteString(section, rename ? rename(name) : name, defaults.ReadString(section, name));
    file.UpdateFileIfPossible();
    return file.ReadSectionValues(section);
}
