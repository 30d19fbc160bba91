#pragma once
#include "shared/EngineDefs.h"
#include <string>

// Which assembly becomes source, and how.
struct TAssemblyImportOptions {
    std::wstring AssemblyName, SourceFile;
    int FrameworkVersion = 1;   // 1: .NET 1.x, 2: .NET 2.0; each has its own importer
    TSourceLanguageKind Language = lanPascal;
    bool PublicClassesOnly = true;
};

// The importers come with the library and write the source file. Raises an EError with what went wrong.
void RunAssemblyImporter(const TAssemblyImportOptions&);

// Asks, and imports. The file that was written; empty: the user changed his mind.
std::wstring ImportAssembly(TSourceLanguageKind, int frameworkVersion);
