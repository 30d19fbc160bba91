#pragma once
#include <string>

// The product's folders, with a backslash at the end. Each is made on first use; a failure is told once, and what needs the
// folder then fails by itself.
std::wstring ProductAppDataDir();        // roams with the user
std::wstring ProductLocalAppDataDir();   // stays on this machine
std::wstring SharedDataDir();            // for all products of the maker; the user may have moved it
std::wstring SharedTemplatesDir();       // in the last one, without a backslash at the end

// Where a major version keeps its files, without a backslash at the end. The folder need not exist.
std::wstring AppDataVersionFolder(int majorVersion);
std::wstring LocalAppDataVersionFolder(int majorVersion);
