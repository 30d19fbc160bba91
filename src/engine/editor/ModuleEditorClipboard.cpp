#include "engine/editor/ModuleEditor.h"
#include "rtl/text/Indents.h"
#include "rtl/text/TextFile.h"

// Entities that travel as text.

TLines TModuleEditor::CopyToStrings(const TEntityCopy& copy) {
    auto lines = WriteCopyText(copy);
    ConvertIndentLines(lines, Options.IndentWidth(), Options.UseTabs);
    return lines;
}

void TModuleEditor::CopyToClipboard(const TEntityCopy& copy) { Clipboard().SetText(JoinLines(CopyToStrings(copy))); }

void TModuleEditor::CopyToFile(const TEntityCopy& copy, const std::wstring& fileName) {
    TTextFile file;
    file.Text = JoinLines(CopyToStrings(copy));
    file.Encoding = teAnsi;
    file.Mark = false;
    file.Save(fileName);
}

void TModuleEditor::Cut(TEntityCopy copy, const std::function<void(const TLines&)>& keep) {
    TEditBracket edit(*this);
    ValidateCut(copy);
    keep(CopyToStrings(copy));   // before anything is deleted: the clipboard may refuse it
    DeleteCutEntities(copy);
    EditResult.MarkDeletion();
}

TLines TModuleEditor::CutToStrings(const TEntityCopy& copy) {
    TLines lines;
    Cut(copy, [&](const TLines& text) { lines = text; });
    return lines;
}

void TModuleEditor::CutToClipboard(const TEntityCopy& copy) {
    Cut(copy, [](const TLines& text) { Clipboard().SetText(JoinLines(text)); });
}

void TModuleEditor::PasteFromClipboard(TCodeItem* target, TCodeItem* container, const TPasteSettings& settings) {
    PasteLines(target, container, SplitLines(Clipboard().Text().value_or(L"")), settings);
}

void TModuleEditor::PasteLines(TCodeItem* target, TCodeItem* container, TLines lines, const TPasteSettings& settings) {
    ConvertIndentLines(lines, Options.IndentWidth(), Options.UseTabs);
    PasteEntities(target, container, lines, settings);
}

void TModuleEditor::PasteEntity() {
    if (auto [member, container] = GetCursorItems(); container) PasteFromClipboard(member, container);
}

TCopyKind TModuleEditor::CheckPasteBuffer(TLines& lines) const {
    auto header = ReadCopyBufferHeader(lines);
    if (!header) throw EZERavuvException(L"Cannot paste: copy buffer signature not found.");
    if (header->Language == lanUndefined || header->Language != GetModule().GetLanguageKind())
        throw EZERavuvException(L"Cannot mix source languages in paste operations");
    return header->CopyKind;
}

void TModuleEditor::DropEntities(TCodeItem& source, TCodeItem& target, const TItemList& items, bool move, int dropMode,
                                 const TPasteSettings& settings) {
    if (source.Kind == ckEnum || target.Kind == ckEnum) NotImplemented();
    if (items.empty()) return;
    TEditBracket edit(*this);
    TEntityCopy copy{source.Kind == ckModule || source.Kind == ckNameSpace ? copyModule : copyMembers, &source, items};
    auto lines = move && &source != &target ? CutToStrings(copy) : CopyToStrings(copy);
    auto* container = &target;
    while (container && !ContainerKinds.Has(container->Kind))
        container = container->Parent;
    struct TDropping {
        int& Mode;
        ~TDropping() { Mode = 0; }
    } dropping{DropMode};
    DropMode = dropMode;
    PasteLines(&target, container, lines, settings);
}
