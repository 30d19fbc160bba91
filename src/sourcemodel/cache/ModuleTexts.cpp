#include "sourcemodel/cache/ModuleTexts.h"
#include "rtl/text/TextFile.h"

std::wstring TModuleTexts::LoadFileText(const std::wstring& fileName) {
    auto text = ReadTextFromHost(fileName);
    return text ? *text : TTextFile::Load(fileName).Text;
}

bool TModuleTexts::ChangeModuleText(const std::wstring& fileName, const TChange& change) {
    auto file = TTextFile::Load(fileName);
    const auto former = std::exchange(file.Text, change(file.Text));
    if (file.Text == former) return false;
    file.Save(fileName);
    return true;
}
