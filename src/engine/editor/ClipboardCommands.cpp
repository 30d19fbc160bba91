#include "engine/editor/ClipboardCommands.h"
#include "engine/text/CodeIndent.h"
#include "engine/text/Conditionals.h"
#include "rtl/text/TextFile.h"
#include "shared/MessageServer.h"

TLines CopyToStrings(TModuleEditor& editor, const TEntityCopy& copy) {
    auto lines = editor.WriteCopyText(copy);
    ConvertCodeIndent(lines, editor.LanguageId(), editor.Options.IndentWidth(), editor.Options.UseTabs);
    return lines;
}

void CopyToClipboard(TModuleEditor& editor, const TEntityCopy& copy) {
    Clipboard().SetText(JoinLines(CopyToStrings(editor, copy)));
}

void CopyToFile(TModuleEditor& editor, const TEntityCopy& copy, const std::wstring& fileName) {
    TTextFile file;
    file.Text = JoinLines(CopyToStrings(editor, copy));
    file.Encoding = teAnsi;
    file.Mark = false;
    file.Save(fileName);
}

// Paste would refuse to put it back, so it stays.
static void RefuseLoss(const TModuleEditor& editor, const TEntityCopy& copy, const TLines& text) {
    auto* owner = copy.CopyKind == copyMembers ? copy.Container : nullptr;
    const bool isEndless = owner && owner->EndPos > int(editor.GetSourceLine(owner->GetEndLine()).size());
    if (owner && (owner->BadFormat || isEndless)) TModuleEditor::RaiseBadFormat(owner);
    if (!TConditionals(text, editor.LanguageId()).AreMatched) RefuseLostDirectives();
}

static void Cut(TModuleEditor& editor, TEntityCopy copy, const std::function<void(const TLines&)>& keep) {
    TEditBracket edit(editor);
    editor.ValidateCut(copy);
    const auto text = CopyToStrings(editor, copy);
    RefuseLoss(editor, copy, text);
    keep(text);   // before anything is deleted: the clipboard may refuse it
    editor.DeleteCutEntities(copy);
    editor.EditResult.MarkDeletion();
}

TLines CutToStrings(TModuleEditor& editor, const TEntityCopy& copy) {
    TLines lines;
    Cut(editor, copy, [&](const TLines& text) { lines = text; });
    return lines;
}

void CutToClipboard(TModuleEditor& editor, const TEntityCopy& copy) {
    Cut(editor, copy, [](const TLines& text) { Clipboard().SetText(JoinLines(text)); });
}

void PasteFromClipboard(TModuleEditor& editor, TCodeItem* target, TCodeItem* container,
                        const TPasteSettings& settings) {
    PasteLines(editor, target, container, SplitLines(Clipboard().Text().value_or(L"")), settings);
}

void PasteLines(TModuleEditor& editor, TCodeItem* target, TCodeItem* container, TLines lines,
                const TPasteSettings& settings) {
    ConvertCodeIndent(lines, editor.LanguageId(), editor.Options.IndentWidth(), editor.Options.UseTabs);
    editor.PasteEntities(target, container, lines, settings);
}

TCopyKind CheckPasteBuffer(const TModuleEditor& editor, TLines& lines) {
    auto header = ReadCopyBufferHeader(lines);
    if (!header) throw EZERavuvException(L"Cannot paste: copy buffer signature not found.");
    if (header->Language == lanUndefined || header->Language != editor.GetModule().GetLanguageKind())
        throw EZERavuvException(L"Cannot mix source languages in paste operations");
    return header->CopyKind;
}

// What the target didn't take stays where it is.
static void DeleteDropped(TModuleEditor& editor, TEntityCopy& copy) {
    auto isLeftOut = [&](auto* item) {
        return std::any_of(editor.LeftOut.begin(), editor.LeftOut.end(),
                           [=](auto& name) { return item->SameName(name); });
    };
    std::erase_if(copy.Items, isLeftOut);
    if (!editor.LeftOut.empty())
        LWQMsgSrv().AddMessageEx(editor.GetModule().FileName, L"Not moved: " + JoinStrings(editor.LeftOut, L", "));
    if (copy.Items.empty()) return;
    editor.DeleteCutEntities(copy);
    editor.EditResult.MarkDeletion();
}

// Its members don't move there: the class gets its own, and the interface stays whole.
static bool ImplementsInterface(const TCodeItem& source, const TCodeItem* target) {
    auto* interface = dynamic_cast<const TClassItem*>(&source);
    auto* type = dynamic_cast<const TClassItem*>(target);
    return interface && interface->IsInterface() && type && type->SupportsInterfaces();
}

void DropEntities(TModuleEditor& editor, TCodeItem& source, TCodeItem& target, const TItemList& items, bool move,
                  int dropMode, const TPasteSettings& settings) {
    if (source.Kind == ckEnum || target.Kind == ckEnum) editor.NotImplemented();
    if (items.empty()) return;
    TEditBracket edit(editor);
    TEntityCopy copy{source.Kind == ckModule || source.Kind == ckNameSpace ? copyModule : copyMembers, &source, items};
    auto* container = &target;
    while (container && !ContainerKinds.Has(container->Kind))
        container = container->Parent;
    const bool moves = move && &source != &target && !ImplementsInterface(source, container);
    if (moves) editor.ValidateCut(copy);
    auto lines = CopyToStrings(editor, copy);
    struct TDropping {
        int& Mode;
        ~TDropping() { Mode = 0; }
    } dropping{editor.DropMode};
    editor.DropMode = dropMode;
    editor.LeftOut.clear();
    PasteLines(editor, &target, container, lines, settings);
    if (!moves) return;
    DeleteDropped(editor, copy);
    const int line = editor.EditResult.FirstEntityLine();
    if (line >= 0) editor.EditResult.SetCursor(line, line, -1);
}
