#include "sourcemodel/cache/ModuleInfo.h"
#include "rtl/text/SameLines.h"

static int NextModuleId() {
    static int last = 0;
    return ++last;
}

TModuleInfo::TModuleInfo(std::wstring fileName) : ModuleId(NextModuleId()), FileName(std::move(fileName)) {
    Item->SetLanguage(&LanguageOfKind(LanguageOfFile(FileName)));
    Item->FileName = FileName;
}

bool TModuleInfo::IsParsedFrom(std::wstring_view text) const { return LinesHash == HashOfLines(text); }

void TModuleInfo::LockForEdit(const void* link) {
    if (EditLockCount && link != EditLockOwner) throw EAbort();
    EditLockCount++;
    EditLockOwner = link;
}

void TModuleInfo::UnlockForEdit(const void* link) {
    if (!EditLockCount || link != EditLockOwner) throw EAbort();
    EditLockCount--;
    if (!EditLockCount) EditLockOwner = nullptr;
}

void TModuleInfo::ResetEditLock(const void* link) {
    if (link != EditLockOwner) return;
    EditLockCount = 0;
    EditLockOwner = nullptr;
}
