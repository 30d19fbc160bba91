#include "wizards/strings/ModuleResStrWizard.h"
#include "rtl/text/Format.h"
#include "wizards/strings/IdentEditForm.h"
#include "wizards/strings/StringDeclarations.h"
#include "wizards/text/TextTools.h"

class TModuleStringConverter {
public:
    explicit TModuleStringConverter(TPascalModuleEditor& editor) : Editor(editor), Source(ReadSource(editor)) {
        UsedNames.Add(Source, lanPascal);
    }

    void Execute() {
        for (auto answer = TStringAnswer::Rescan; answer == TStringAnswer::Rescan;) {
            CheckScope();
            List = ScanModuleStrings(Source, FirstLine());
            if (!List.empty() && !Unit) FindPlace();   // a refusal must not come after the user's work
            const auto moduleName = Editor.GetModule().Name;
            MakeIdentifiers(List, UsedNames, moduleName);
            answer = EditStringTokens(List, UsedNames, moduleName, *Editor.EditorInterface);
            if (answer == TStringAnswer::Cancel) return;
        }
        if (List.empty()) return;
        Editor.Synchronizer().EnsureModuleCurrent();
        if (ReadSource(Editor) != Source) throw EAbort();

        const auto converted = ConvertStrings(List, Source);
        if (Unit)
            WriteWithUnit(converted.Lines);
        else
            Write(converted.Lines);
        Prompts().ShowMessage(Format(L"%d strings were converted\r\n%d lines were marked (custom or not localized)",
                                     converted.Converted, converted.Marked));
    }

private:
    static TIdentifierScope Scope() { return ResStrOptions().DefaultStringScope; }
    static TSectionMarks Marks() { return ResStrOptions().MarkSection ? smComments : smNone; }
    bool IsUnit() const { return Editor.GetModule().ModuleType == mtUnit; }

    // The options can change with each scan.
    void CheckScope() {
        Unit.reset();
        if (Scope() == risModuleInterface && !IsUnit())
            throw EZERavuvException(
                L"This module has no interface part for the strings. The options name other places.");
        if (Scope() != risFile) return;
        const std::wstring file = ResStrOptions().DefaultStringFile;
        if (!FileExists(file)) throw EZERavuvException(Format(L"File \"%s\" not found", file));
        Unit.emplace(file);
        UsedNames.Add(Unit->Lines(), lanPascal);
    }

    // The interface part can't use what the implementation declares.
    int FirstLine() const { return IsUnit() && Scope() != risModuleInterface ? Editor.GetModule().ImplLineNr : 0; }

    TLines Declarations() const {
        TLines lines;
        for (auto& token : List)
            if (token.Conversion == stConst)
                for (auto& line : StringDeclaration(token.Identifier, token.TokenText, Editor.Options.BlockIndention))
                    lines.push_back(line);
        return lines;
    }

    TDeclarationPlace FindPlace() const {
        TTextPos firstUse{int(Source.size()), 0};
        for (auto& token : List)
            if (token.Conversion == stConst) firstUse = std::min(firstUse, token.Places.front());
        const auto part = Scope() == risModuleInterface ? mpInterface : mpImplementation;
        return FindDeclarationPlace(Source, stConst, part, firstUse);
    }

    void Write(const TLines& lines) {
        const auto declarations = Declarations();
        std::optional<TDeclarationPlace> place;
        if (!declarations.empty()) place = FindPlace();
        TEditBracket edit(Editor);
        WriteChangedLines(Editor, lines);
        if (place) InsertDeclarations(Editor, *place, stConst, declarations, Marks());
    }

    void WriteWithUnit(const TLines& lines) {
        const auto declarations = Declarations();
        if (!declarations.empty()) Unit->Declare(stConst, declarations, Marks());
        Unit->WriteBefore([&] {
            TEditBracket edit(Editor);
            WriteChangedLines(Editor, lines);
            if (!declarations.empty()) Editor.AddUnitsToUses(false, Unit->UnitName(), false);
        });
    }

    TPascalModuleEditor& Editor;
    const TLines Source;
    TUsedNames UsedNames;
    TStringTokenList List;
    std::optional<TStringUnit> Unit;   // that takes the declarations
};

void TModuleResStrWizard::Execute() { TModuleStringConverter(dynamic_cast<TPascalModuleEditor&>(Editor)).Execute(); }
