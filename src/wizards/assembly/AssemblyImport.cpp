/*
 * Turns a .NET assembly into a source file by running an external importer program. ImportAssembly
 * prepares the options, lets the user edit them in a dialog and passes them to
 * RunAssemblyImporter, which picks the program by framework version and waits for it. Failures
 * leave as exceptions, so a file name comes back only after exit code 0.
 */
#include "wizards/assembly/AssemblyImport.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "shared/files/FileUtil.h"
#include "ui/Desktop.h"
#include "wizards/assembly/AssemblyImportForm.h"

void RunAssemblyImporter(const TAssemblyImportOptions& options) {
    if (options.FrameworkVersion != 1 && options.FrameworkVersion != 2)
        throw EZERavuvException(
            Format(L".NET Assembly importer: Unsupported framework version (%d)", options.FrameworkVersion));
    const auto importer = ExtractFilePath(Folders().ThisModule()) +
                          Format(L"LWAssemblyImporter%d.exe", options.FrameworkVersion);
    if (!FileExists(importer))
        throw EZERavuvException(Format(L"Unable to locate .NET Assembly importer:\r\n%s", importer));

    std::wstring switches;
    if (options.PublicClassesOnly) switches += L" -publicclasses";
    if (options.Language == lanPascal) switches += L" -pascal";
    const auto parameters = Format(L"\"%s\" \"%s\" %s", options.AssemblyName, options.SourceFile, switches);

    const TBusy busy;
    constexpr auto time = std::chrono::minutes(1);
    const auto start = Clock().Ticks();
    const auto exitCode = Programs().RunAndWait(importer, parameters, time);
    // Without an exit code the elapsed time tells two failures apart: after 2 seconds the program
    // counts as not run, after a full minute as not ended in time.
    if (!exitCode && Clock().Ticks() - start < time)
        throw EError(Format(L"Error running importer utility: %s", importer));
    if (!exitCode) throw EError(L"Error waiting for importer utility to terminate\r\n" + importer);
    if (*exitCode) throw EError(Format(L"Importer utility process returned error exit code (%d)", *exitCode));
}

std::wstring ImportAssembly(TSourceLanguageKind language, int frameworkVersion) {
    // The initializer runs on the first call only; later calls start from the version last
    // accepted in the dialog.
    static TAssemblyImportOptions options{.FrameworkVersion = frameworkVersion};   // the last answers are offered again
    options.Language = language;
    options.PublicClassesOnly = true;
    if (!EditAssemblyImport(options)) return {};
    RunAssemblyImporter(options);
    return options.SourceFile;
}
