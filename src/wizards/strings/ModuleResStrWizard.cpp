#include "wizards/strings/ModuleResStrWizard.h"
#include "rtl/text/Format.h"
#include "wizards/strings/IdentEditForm.h"
#include "wizards/strings/StringDeclarations.h"
#include "wizards/text/TextTools.h"

class TModuleStringConverter {
public:
    explicit TModuleStringConverter(TPascalModuleEditor& editor) : Editor(editor) { Scan(); }

    // Whatever hinders the conversion, the user finds his work again.
    void Execute() {
        for (;;) {
            const auto answer = EditStringTokens(List, UsedNames, Editor.GetModule().Name, *Editor.EditorInterface);
            if (answer == TStringAnswer::Cancel) return;
            if (answer == TStringAnswer::Rescan)
                Scan();
            else if (List.empty() || TryConvert())
                return;
        }
    }

private:
    static TSectionMarks Marks() { return ResStrOptions().MarkSection ? smComments : smNone; }
    bool IsUnit() const { return Editor.GetModule().ModuleType == mtUnit; }

    // The options can change with each scan.
    void Scan() {
        Source = ReadSource(Editor, emChange);   // a refusal must not come after the user's work
        UsedNames = {};
        UsedNames.Add(Source, lanPascal);
        FindScope();
        if (Unit) Unit->AddNamesTo(UsedNames);
        List = ScanModuleStrings(Source, FirstLine());
        if (!List.empty() && !Unit) FindPlace();
        MakeIdentifiers(List, UsedNames, Editor.GetModule().Name);
    }

    void FindScope() {
        Unit.reset();
        Scope = ResStrOptions().DefaultStringScope;
        const std::wstring file = ResStrOptions().DefaultStringFile;
        if (Scope == risFile && IsModuleOf(Editor, file)) Scope = risModuleInterface;
        if (Scope == risModuleInterface && !IsUnit())
            throw EZERavuvException(
                L"This module has no interface part for the strings. The options name other places.");
        if (Scope != risFile) return;
        if (!FileExists(file)) throw EZERavuvException(Format(L"File \"%s\" not found", file));
        Unit.emplace(file, stConst);
        Unit->CheckPlace();
    }

    // The interface part can't use what the implementation declares.
    int FirstLine() const { return IsUnit() && Scope != risModuleInterface ? Editor.GetModule().ImplLineNr : 0; }

    TTextPos FirstUse() const {
        TTextPos first{int(Source.size()), 0};
        for (auto& token : List)
            if (token.Conversion == stConst) first = std::min(first, token.Places.front());
        return first;
    }

    TDeclarationPlace FindPlace() const {
        const auto part = Scope == risModuleInterface ? mpInterface : mpImplementation;
        return FindDeclarationPlace(Source, stConst, part, FirstUse());
    }

    // From the dialog the user gets to the options.
    void FindOtherScope() {
        FindScope();
        if (FirstUse().Line < FirstLine())
            throw EZERavuvException(L"The list has strings of the interface part, which needs its constants there. "
                                    L"Please exclude them, or choose the interface in the options");
    }

    // False: the user goes on with his list.
    bool TryConvert() {
        if (!IsModuleAs(Editor, Source)) {
            Prompts().ShowError(ChangedMeanwhile(Editor) + L" Its strings are listed anew");
            Scan();
            return false;
        }
        const auto converted = ConvertStrings(List, Source);
        try {
            FindOtherScope();
            Write(converted.Lines);
        } catch (const EAbort&) {
            Prompts().ShowError(Format(L"%s cannot be changed.", Editor.EditorInterface->GetModuleFileName()));
            return false;
        } catch (const EError& error) {
            Prompts().ShowError(error.Message());
            return false;
        }
        Prompts().ShowMessage(Format(L"%d strings were converted\r\n%d lines were marked (custom or not localized)",
                                     converted.Converted, converted.Marked));
        return true;
    }

    void Write(const TLines& lines) {
        TStringConstants constants;
        for (auto& token : List)
            if (token.Conversion == stConst) constants.push_back({token.Identifier, token.TokenText});
        if (Unit && !constants.empty())
            return Unit->DeclareFor(Editor, constants, Marks(), [&] { WriteChangedLines(Editor, lines); });

        std::optional<TDeclarationPlace> place;
        if (!constants.empty()) place = FindPlace();
        TEditBracket edit(Editor);
        WriteChangedLines(Editor, lines);
        if (place)
            InsertDeclarations(Editor, *place, stConst, StringDeclarations(constants, Editor.Options.BlockIndention),
                               Marks());
    }

    TPascalModuleEditor& Editor;
    TLines Source;
    TUsedNames UsedNames;
    TStringTokenList List;
    TIdentifierScope Scope = risModuleImplementation;
    std::optional<TStringUnit> Unit;   // that takes the declarations
};

void TModuleResStrWizard::Execute() { TModuleStringConverter(dynamic_cast<TPascalModuleEditor&>(Editor)).Execute(); }
