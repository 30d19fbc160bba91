#include "explorer/commands/ExplorerCommands.h"
#include "rtl/text/Words.h"
#include "shared/settings/CommandTexts.h"

// Each subject has a table of its own.
std::span<const TExplorerCommand> FormCommands();
std::span<const TExplorerCommand> ContentsCommands();
std::span<const TExplorerCommand> MemberCommands();
std::span<const TExplorerCommand> HintCommands(TExplorerPart);
std::span<const TExplorerCommand> TemplateCommands();
std::span<const TExplorerCommand> DocumentationCommands();

static std::vector<TExplorerCommand> Joined(std::initializer_list<std::span<const TExplorerCommand>> tables) {
    std::vector<TExplorerCommand> all;
    for (auto& table : tables)
        all.insert(all.end(), table.begin(), table.end());
    return all;
}

std::span<const TExplorerCommand> ExplorerCommands(TExplorerPart part) {
    static const std::vector<TExplorerCommand> commands[] = {
        Joined({FormCommands()}), Joined({ContentsCommands(), HintCommands(epContents)}),
        Joined({MemberCommands(), HintCommands(epMembers), TemplateCommands()}), Joined({DocumentationCommands()})};
    return commands[part];
}

std::wstring HintOf(const TExplorerCommand& command) {
    if (command.Hint) return command.Hint;
    auto* text = FindCommandText(std::wstring_view(command.Caption));
    return text ? DecodeLineBreaks(text->Hint) : std::wstring();
}

int PictureNumberOf(const TExplorerCommand& command) {
    auto* text = FindCommandText(std::wstring_view(command.Caption));
    return text ? std::max(-1, text->Number) : -1;
}
