#include "shared/files/DirectoryScanner.h"
#include "rtl/text/Letters.h"
#include "shared/files/FileUtil.h"

void TDirectoryScanner::Scan(const std::wstring& folder, bool inLink) const {
    for (auto& entry : ListFolder(folder)) {
        auto path = EnsureTrailingBackslash(folder) + entry.Name;
        if (!entry.IsFolder) {
            bool wanted = Extension.empty() || SameLetters(ExtractFileExt(entry.Name), Extension);
            if (wanted && OnFile && !OnFile(path)) return;
            continue;
        }
        if (!Recursive || entry.Name.starts_with('.')) continue;
        if (entry.IsLink && inLink) continue;   // links may lead in circles
        if (OnFolder && !OnFolder(path)) return;
        if (!OnSkipFolder || !OnSkipFolder(path)) Scan(path, inLink || entry.IsLink);
    }
}
