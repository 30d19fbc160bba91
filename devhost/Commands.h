#pragma once

// What the host offers in its menus: each item performs a verb, as a line of a transcript does.
struct TMenuItem {
    const wchar_t *Menu, *Text, *Key, *Line;
};
inline constexpr TMenuItem MenuItems[] = {
    {L"&File", L"&Open...", L"Ctrl+O", L"open"},
    {L"&File", L"&Save", L"Ctrl+S", L"save"},
    {L"&File", L"&Close", L"Ctrl+F4", L"close"},
    {L"&Edit", L"&Undo", L"Ctrl+Z", L"undo"},
    {L"&Edit", L"&Read-only", L"", L"readonly"},
    {L"&View", L"&Explorer", L"Ctrl+1", L"show explorer"},
    {L"&View", L"&Second explorer", L"Ctrl+2", L"show second"},
    {L"&View", L"Source &indexer", L"Ctrl+3", L"show indexer"},
    {L"&View", L"Editor &toolbars", L"Ctrl+4", L"show tools"},
    {L"&View", L"&Hide tool windows when they are left", L"", L"autohide"},
    {L"&View", L"&Next pane", L"F6", L"next"},
    {L"&View", L"&Previous pane", L"Shift+F6", L"next back"},
    {L"LW&Q", L"&Locate editor position", L"Ctrl+L", L"command 0"},
    {L"LW&Q", L"&Member search", L"Ctrl+M", L"command 68"},
    {L"LW&Q", L"&Edit entity...", L"Ctrl+E", L"command 10"},
    {L"LW&Q", L"&Delete entity...", L"", L"command 11"},
    {L"LW&Q", L"&Undo last operation", L"", L"command 6"},
    {L"LW&Q", L"&Rename in scope...", L"Ctrl+R", L"command 53"},
    {L"LW&Q", L"&Properties...", L"", L"command 5"},
    {L"&Add", L"&Class...", L"", L"command 30"},
    {L"&Add", L"&Interface...", L"", L"command 31"},
    {L"&Add", L"&Struct or record...", L"", L"command 32"},
    {L"&Add", L"&Field...", L"", L"command 40"},
    {L"&Add", L"&Method...", L"", L"command 41"},
    {L"&Add", L"&Property...", L"", L"command 42"},
    {L"&Add", L"&Event...", L"", L"command 43"},
    {L"&Add", L"&Delegate...", L"", L"command 44"},
    {L"&Add", L"&Local variable...", L"", L"command 55"},
    {L"&Refactor", L"Extract &method...", L"", L"command 51"},
    {L"&Refactor", L"Extract &property", L"", L"command 54"},
    {L"&Refactor", L"Convert to &field", L"", L"command 79"},
    {L"&Refactor", L"Convert to m&ethod", L"", L"command 80"},
    {L"&Refactor", L"Convert to p&roperty", L"", L"command 78"},
    {L"&Refactor", L"&Rearrange members...", L"", L"command 82"},
    {L"&Refactor", L"&Surround with template", L"", L"command 23"},
    {L"&Refactor", L"&Toggle comment", L"", L"command 84"},
};
