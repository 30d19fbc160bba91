#pragma once
#include "rtl/system/Services.h"
#include <functional>

// The texts of modules: from the host's editor when it has them open, else from their files. This one knows no host.
struct TModuleTexts : TService<TModuleTexts> {
    using TChange = std::function<std::wstring(const std::wstring& text)>;
    virtual ~TModuleTexts() = default;
    virtual bool IsOpenInHost(const std::wstring& /*fileName*/) { return false; }
    virtual std::optional<std::wstring> ReadTextFromHost(const std::wstring& /*fileName*/) { return {}; }

    // Both raise an EError when the file can't be read or written.
    std::wstring LoadFileText(const std::wstring& fileName);
    // Changes the text that the module has by now, as others may have written since it was read. A file keeps its encoding.
    // false: the text is the same
    virtual bool ChangeModuleText(const std::wstring& fileName, const TChange&);
};
inline TModuleTexts& ModuleTexts() { return TModuleTexts::Get(); }
