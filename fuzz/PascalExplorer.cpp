/*
 * Explores the input as Pascal twice, once to check the model and once to parse the bodies of up
 * to ten routines.
 */
#include "Checks.h"
#include "sourcemodel/parsers/ChromeExplorers.h"

// The local declarations of each routine, too.
static void CheckBodies(const std::wstring& text) {
    TChromeModuleExplorer explorer;
    explorer.Explore(text);
    // Kept here until the end, because routines holds plain pointers into the module.
    auto module = std::move(explorer.ModuleItem);
    std::vector<TCodeItem*> routines;
    module->CollectItems(routines, {ckProcedure, ckMethodImpl}, false);
    for (size_t i = 0; i < routines.size() && i < 10; i++)
        explorer.ParseProcBody(static_cast<TProcItem*>(routines[i]), text);
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
    std::wstring text = Wide({data, size});
    CheckExplorer(text, lanPascal);
    CheckBodies(text);
    return 0;
}
