#pragma once
#include "engine/editor/ModuleEditor.h"

// The comment lines above an entity, while a dialog edits what they document.
class TBasePrologEditor {
public:
    TBasePrologEditor(const TModuleEditor&, TCodeItem&);
    virtual ~TBasePrologEditor() = default;

    const TLines& GetPrologLines() const { return Lines; }
    static constexpr int LineIndent = -2, ItemIndent = -1;   // as its line is indented; as the item itself says
    virtual void Reformat(int /*indent*/) {}
    virtual bool IsModified() const { return false; }

protected:
    TLines Lines;
};

// Comments above the line of an entity are its own. Those above a second entity in that line would document the first.
bool CanHaveProlog(const TCodeItem&, std::wstring_view line);

// Writes the documentation as the user's documentation profile lays it out.
class TLWQPrologEditor : public TBasePrologEditor {
public:
    TLWQPrologEditor(const TModuleEditor&, TCodeItem&);   // the item gets its documentation, when it can have one
    void Reformat(int indent) override;
    bool IsModified() const override { return Parser->IsModified(); }

private:
    const TModuleEditor& Editor;
    TCodeItem& Item;
    std::unique_ptr<TDocParser> Parser;
};
