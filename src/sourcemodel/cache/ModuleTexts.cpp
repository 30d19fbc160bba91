#include "sourcemodel/cache/ModuleTexts.h"
#include "rtl/text/TextFile.h"

std::wstring TModuleTexts::LoadFileText(const std::wstring& fileName) {
    auto text = ReadTextFromHost(fileName);
    return text ? *text : TTextFile::Load(fileName).Text;
}

static std::wstring WithLineEnds(std::wstring_view text, const std::wstring& lineEnd) {
    std::wstring result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] != '\r' && text[i] != '\n')
            result += text[i];
        else {
            result += lineEnd;
            if (text.substr(i, 2) == L"\r\n") i++;
        }
    }
    return result;
}

void TModuleTexts::WriteModuleText(const std::wstring& fileName, const std::wstring& text) {
    if (WriteTextToHost(fileName, text)) return;
    auto file = FileExists(fileName) ? TTextFile::Load(fileName) : TTextFile::New();
    bool mixed = WithLineEnds(file.Text, file.LineEnd) != file.Text;   // then those of the text are as good as any
    file.Text = mixed || file.Text.empty() ? text : WithLineEnds(text, file.LineEnd);
    file.Save(fileName);
}
