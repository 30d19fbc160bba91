#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "engine/editor/EntityLines.h"
#include "engine/pascal/EntityCopier.h"
#include "engine/text/CodeChange.h"
#include "rtl/text/Indents.h"

TPascalImportEditor::TPascalImportEditor(const TSourceLanguage& language, TLines lines, bool asPrivate)
    : Language(language), Text(std::move(lines)), AsPrivate(asPrivate) {
    Reparse();
}

void TPascalImportEditor::Reparse() {
    Explorer = std::make_unique<TChromeModuleExplorer>(Language);
    Explorer->SetPrivateModuleScope(AsPrivate);
    Explorer->Explore(JoinLines(Text));
    KnownConditionals = std::make_unique<TConditionals>(Text, lanPascal);
}

void TPascalImportEditor::Rename(const TDictionary& names, const std::wstring& ownerOfMembers) {
    if (names.empty()) return;
    TRename rename;
    rename.Names = names;
    rename.PlainText = rename.OfClass = true;
    rename.OwnerName = ownerOfMembers;
    rename.OfLocal = ownerOfMembers.empty();
    {
        TStringsSynchronizer synchronizer(Text);
        TPascalModuleEditor editor(&Module(), &synchronizer);
        editor.InsertingTemplate = IsTemplate;
        editor.ReplaceIdentifiersInLines(0, int(Text.size()), rename);
    }
    Reparse();
}

TEntityText::TEntityText(const TCodeItem& item, const TLines& source, const TConditionals& conditionals, int tabWidth)
    : Lines(SourceOfEntity(item, source, conditionals)),
      Declaration(item.LineNr - OwnLines(item, conditionals).Start.Line),
      HeaderEnd(Declaration + item.GetHeaderEndLine() - item.LineNr), TabWidth(tabWidth), Start(item.ItemStartPos - 1) {
    int end = item.HeaderEndPos;
    if (!FindOverlappingEntities(item).empty()) {   // what precedes it in its line has been left out
        const int indent = int(LeadingWhiteSpaceCount(Lines[size_t(Declaration)]));
        if (HeaderEnd == Declaration) end -= Start - indent;
        Start = indent;
    }
    Behind = std::max(int(Lines[size_t(HeaderEnd)].size()) - end, 0);
}

void TEntityText::SetDeclaration(const std::wstring& declaration) {
    const auto first = Lines.begin() + Declaration, last = Lines.begin() + HeaderEnd;
    const auto before = first->substr(0, size_t(Start)), behind = last->substr(last->size() - size_t(Behind));
    TLines header(first, last + 1);
    header.back().resize(header.back().size() - behind.size());
    header.front().erase(0, before.size());
    const auto changed = SplitLines(before + ChangeCode(JoinStrings(header, L"\r\n"), declaration, lanPascal) + behind);
    const auto place = Lines.erase(first, last + 1);
    Lines.insert(place, changed.begin(), changed.end());
    HeaderEnd = Declaration + int(changed.size()) - 1;
}

void TEntityText::SetIndent(int columns) {
    ConvertIndentLines(Lines, TabWidth, false);
    const int now = int(LeadingWhiteSpaceCount(Lines[size_t(Declaration)]));
    if (columns > now)
        IndentLines(Lines, columns - now);
    else
        OutdentLines(Lines, now - columns, TabWidth);
    Start = columns;
}

TLines TEntityText::TakeProlog() {
    const TLines prolog(Lines.begin(), Lines.begin() + Declaration);
    Lines.erase(Lines.begin(), Lines.begin() + Declaration);
    HeaderEnd -= Declaration;
    Declaration = 0;
    return prolog;
}
