#include "engine/editor/PrologEditor.h"
#include "engine/editor/EditorTools.h"

TBasePrologEditor::TBasePrologEditor(const TModuleEditor& editor, TCodeItem& item)
    : Lines(PrologLines(item, editor.Lines())) {}

bool CanHaveProlog(const TCodeItem& item, std::wstring_view line) {
    return IsBlank(line.substr(0, size_t(std::max(item.ItemStartPos - 1, 0))));
}

TLWQPrologEditor::TLWQPrologEditor(const TModuleEditor& editor, TCodeItem& item)
    : TBasePrologEditor(editor, item), Editor(editor), Item(item), Parser(ExplorerServices().CreateDocParser()) {
    if (CanHaveProlog(item, editor.GetSourceLine(item.LineNr))) Parser->Read(item, Lines, editor.Options.IndentWidth());
}

void TLWQPrologEditor::Reformat(int indent) {
    if (indent == LineIndent)
        indent = Editor.EntityIndent(Item);
    else if (indent == ItemIndent)
        indent = Item.Indention;
    Parser->Write(Item, Lines, indent, Editor.Options.IndentWidth());
}
