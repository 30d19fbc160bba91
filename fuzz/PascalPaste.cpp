#include "../tests/support/ParsedModule.h"
#include "Checks.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/Engine.h"
#include "engine/pascal/PascalEditor.h"

// Whatever the clipboard holds: pasting it changes no line of the module, or nothing at all.
namespace {
struct TNoUses : TPascalModuleEditor {   // the clause is rewritten, so its lines may change
    using TPascalModuleEditor::TPascalModuleEditor;
    int AddUnitsToUses(bool, const std::wstring&, bool) override { return -1; }
};

bool HasLinesInOrder(const TLines& text, const TLines& lines) {
    auto at = lines.begin();
    for (auto& line : text)
        if (at != lines.end() && line == *at) ++at;
    return at == lines.end();
}
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    RegisterEngine();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    static const wchar_t module[] =
        L"unit A;\r\n\r\ninterface\r\n\r\nprocedure P;\r\n\r\nimplementation\r\n\r\nprocedure P;\r\nbegin\r\n"
        L"end;\r\n\r\nend.\r\n";
    if (!size) return 0;
    const auto choice = static_cast<unsigned char>(data[0]);
    TParsedModule<TNoUses> parsed(lanPascal, module);
    auto& [host, model, editor] = parsed;

    auto lines = SplitLines(Wide({data + 1, size - 1}));
    if (choice & 8) lines.insert(lines.begin(), WriteCopyBufferHeader({TCopyKind(choice % 6), lanPascal}));
    auto* target = choice & 16 ? model->FindChild(L"P", ckProcedure) : nullptr;
    try {
        PasteLines(editor, target, model.get(), lines);
    } catch (const EError&) {
        Check(host.Text() == module, "a refused paste changes nothing");
    }
    Check(HasLinesInOrder(SplitLines(host.Text()), SplitLines(module)), "the module's own lines are all there");
    return 0;
}
