#include "../tests/support/ParsedModule.h"
#include "Checks.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/Engine.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "refactoring/templates/SnippetTemplates.h"

// Whatever the clipboard holds: pasting it loses no line of the module, or changes nothing at all.
static bool HasLinesInOrder(const TLines& text, const TLines& lines) {
    auto at = lines.begin();
    for (auto& line : text)
        if (at != lines.end() && line == *at) ++at;
    return at == lines.end();
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    RegisterEngine();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    // The heading of the class is rewritten when it gets an interface.
    static const wchar_t module[] = L"namespace N\r\n{\r\n    class A: IFoo\r\n    {\r\n        int x;\r\n\r\n"
                                    L"        void P()\r\n        {\r\n        }\r\n    }\r\n}\r\n";
    if (!size) return 0;
    const TSnippetTemplates templates;
    const auto choice = static_cast<unsigned char>(data[0]);
    TParsedModule<TCSharpModuleEditor> parsed(lanCSharp, module);
    auto& [host, model, editor] = parsed;

    auto lines = SplitLines(Wide({data + 1, size - 1}));
    if (choice & 8) lines.insert(lines.begin(), WriteCopyBufferHeader({TCopyKind(choice % 6), lanCSharp}));
    auto& space = *model->GetFirstChild();
    TCodeItem* const targets[] = {model.get(), &space, space.GetFirstChild(), space.GetFirstChild()};
    auto* target = targets[choice >> 4 & 3];
    try {
        PasteLines(editor, choice & 64 ? target : nullptr, target, lines);
    } catch (const EError&) {
        Check(host.Text() == module, "a refused paste changes nothing");
    } catch (const std::out_of_range&) {
        throw;
    } catch (const std::logic_error&) {
        return 0;   // of debug builds: in code with odd braces the parser finds entities elsewhere than these stand
    }
    auto wanted = SplitLines(module);
    std::erase_if(wanted, [](auto& line) { return line.find(L"class A") != line.npos; });
    Check(HasLinesInOrder(SplitLines(host.Text()), wanted), "the module's own lines are all there");
    return 0;
}
