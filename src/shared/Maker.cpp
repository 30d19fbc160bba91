#include "shared/Maker.h"
#include "rtl/system/Services.h"
#include "shared/files/VersionRes.h"

void OpenProductWebPage(const std::wstring& page) {
    if (!Programs().Open(HomePage + page))
        throw EZERavuvException(L"Unable to reach web.\r\nUse your web-browser to reach Loomwright Tools");
}

std::wstring ProductTitle() {
    try {
        return TVersionRes(Folders().ThisModule()).GetFileDescription();
    } catch (const ENoVersionResource&) {
        return L"Loomwright Source Atlas";
    }
}

std::wstring ProductVersionText() {
    try {
        return TVersionRes(Folders().ThisModule()).GetVersionText();
    } catch (const ENoVersionResource&) {
        return {};
    }
}
