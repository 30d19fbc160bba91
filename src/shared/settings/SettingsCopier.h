#pragma once

// Takes over what the previous major version kept in the registry and in its folders, when the user wants it. Runs once the
// product starts, before anything asks for its folders: those that exist are left alone.
struct TLWQVSSettingsCopier {
    static void Execute();
};
