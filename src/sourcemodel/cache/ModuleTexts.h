#pragma once
#include "rtl/system/Services.h"

// The texts of modules: from the host's editor when it has them open, else from their files. This one knows no host.
struct TModuleTexts : TService<TModuleTexts> {
    virtual ~TModuleTexts() = default;
    virtual bool IsOpenInHost(const std::wstring& /*fileName*/) { return false; }
    virtual std::optional<std::wstring> ReadTextFromHost(const std::wstring& /*fileName*/) { return {}; }
    virtual bool WriteTextToHost(const std::wstring& /*fileName*/, const std::wstring& /*text*/) { return false; }

    // Both raise an EError when the file can't be read or written.
    std::wstring LoadFileText(const std::wstring& fileName);
    // A file keeps its encoding
    void WriteModuleText(const std::wstring& fileName, const std::wstring& text);
};
inline TModuleTexts& ModuleTexts() { return TModuleTexts::Get(); }
