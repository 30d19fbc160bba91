#include "sourcemodel/cache/ModuleTexts.h"
#include "rtl/text/TextFile.h"

std::wstring TModuleTexts::LoadFileText(const std::wstring& fileName) {
    auto text = ReadTextFromHost(fileName);
    return text ? *text : TTextFile::Load(fileName).Text;
}

void TModuleTexts::WriteModuleText(const std::wstring& fileName, const std::wstring& text) {
    if (WriteTextToHost(fileName, text)) return;
    auto file = FileExists(fileName) ? TTextFile::Load(fileName) : TTextFile::New();
    file.Text = text;
    file.Save(fileName);
}
