#pragma once
#include "engine/editor/EntityLines.h"
#include "engine/pascal/PascalEditor.h"
#include "engine/text/Conditionals.h"
#include "sourcemodel/parsers/ChromeExplorers.h"

// Pasted text, which is adapted to its new surroundings before it gets there.
class TPascalImportEditor {
public:
    TPascalImportEditor(const TSourceLanguage& language, TLines lines, bool asPrivate = false);
    const TLines& Lines() const { return Text; }
    TModuleItem& Module() const { return *Explorer->ModuleItem; }
    const TConditionals& Conditionals() const { return *KnownConditionals; }
    // All at once, in comments too; the model is another one then. "List.Count" keeps its name, unless that is a member and
    // stands behind its owner.
    void Rename(const TDictionary& names, const std::wstring& ownerOfMembers = {});
    bool IsTemplate = false;

private:
    void Reparse();
    const TSourceLanguage& Language;
    TLines Text;
    const bool AsPrivate;
    std::unique_ptr<TChromeModuleExplorer> Explorer;
    std::unique_ptr<TConditionals> KnownConditionals;
};

// An entity as lines that can stand elsewhere: the comments above it, its declaration, and what follows in its lines.
struct TEntityText {
    TEntityText(const TCodeItem&, const TLines& source, const TConditionals&, int tabWidth);
    void SetDeclaration(const std::wstring&);   // it says this now; the rest stays as it is written
    void SetIndent(int columns);                // of its declaration; the other lines move with it
    TLines TakeProlog();                        // the lines above the declaration are no part of it any more
    TLines WithConditions() const { return Conditions.Around(Lines); }

    TSharedConditions::TDirectives Conditions;   // that go with it; none, unless somebody sets them
    TLines Lines;
    int Declaration;   // the first line of it
    int HeaderEnd;     // and its last one
    int Behind;        // so many characters follow it there

private:
    const int TabWidth;
    int Start;   // the column in which it begins
};
