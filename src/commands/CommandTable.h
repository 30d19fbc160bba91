#pragma once
#include "commands/CommandContext.h"
#include "shared/settings/CommandTexts.h"
#include "ui/Control.h"
#include <span>

enum TCommandFlag : uint8_t {
    cfPascalOnly,   // hidden in modules of other languages
    cfUncounted,    // its use is not logged
    cfQuiet,        // does nothing without a word while it is disabled
    cfOpensMenu     // its button does: there the user chooses what to run the command with
};

// A command of the editor, as toolbars, menus, keys and hosts know it.
struct TEditorCommand {
    const wchar_t* Name;   // in settings and in the usage log
    struct {
        int First = -1, Second = -1;
        bool Has(long id) const { return id >= 0 && (id == First || id == Second); }
    } Ids;     // for hosts
    int Tag;   // 100 times its group; a line stands before the command where the rest grows
    bool (*IsEnabled)(const TCommandContext&);
    void (*Run)();       // null: other hosts than ours have it
    TCommandText Text;   // only a number: the texts are those that the command has everywhere
    TSet<TCommandFlag> Flags = {};
    TKey ShortCut = 0;

    int Group() const { return Tag / 100; }
};
std::span<const TEditorCommand> EditorCommandTable();

struct TCommandGroup {
    const wchar_t* Caption;
    int Picture;   // the number of a command that has it
};
std::span<const TCommandGroup> CommandGroups();   // the first one holds the commands that belong to none
