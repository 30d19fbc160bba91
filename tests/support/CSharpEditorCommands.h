#pragma once
#include "EditingCommands.h"
#include "refactoring/csharp/CSharpModuleEditor.h"

// The commands on types and members of C#, for tools that run them all on sources of any kind.

inline TClassItem& TypeAround(TCodeItem& item) {
    auto* type = dynamic_cast<TClassItem*>(&item);
    if (!type) type = item.GetOwnerClass();
    return type ? *type : throw EAbort();
}

template <TCodeItemKind Kind> void AddFresh(TCSharpModuleEditor& editor, TCodeItem& item) {
    editor.AddMemberToClass(TypeAround(item), Kind, L"fresh");
}
template <TCodeItemKind Kind> void ConvertTo(TCSharpModuleEditor& editor, TCodeItem& item) {
    editor.ConvertMembers(*item.Parent, {&item}, Kind);
}

inline std::wstring TextOf(const TModuleEditor& editor) { return editor.EditorInterface->GetModuleCode(); }

inline void CheckUnchanged(TModuleEditor& editor, const std::function<void()>& command) {
    const auto text = TextOf(editor);
    command();
    if (TextOf(editor) != text) throw std::logic_error("the text has changed");
}

inline void CopyMember(TCSharpModuleEditor& editor, TCodeItem& item) {
    auto& type = TypeAround(item);
    if (&type == &item || item.Parent != &type) throw EAbort();
    DropEntities(editor, type, type, {&item}, false, 1);
}

inline TLines SortedLines(const TModuleEditor& editor) {
    auto lines = SplitLines(TextOf(editor));
    RemoveEmptyLines(lines);   // and trims the others
    std::sort(lines.begin(), lines.end());
    return lines;
}

// To a type of its own, which is gone afterwards
inline void MoveThereAndBack(TCSharpModuleEditor& editor, TCodeItem& item) {
    auto& type = TypeAround(item);
    if (type.Kind != ckClass || item.Parent != &type) throw EAbort();
    if (item.Kind == ckProperty) throw EAbort();   // its field gets a copy when others use it
    const auto before = SortedLines(editor);
    {
        TEditBracket edit(editor);
        const int line = editor.AddType(&type, clClass);
        auto* other = dynamic_cast<TClassItem*>(FindChildItemAtLine(editor.GetModule(), line));
        if (!other) throw EAbort();
        for (auto& text : editor.CopyLines(item.GetFirstLine(), item.GetEndLine() + 1))   // its name would be renamed
            if (text.find(other->Name) != text.npos) throw EAbort();
        const auto kind = item.Kind;
        DropEntities(editor, type, *other, {&item}, true, 1);
        TItemList gone, members;
        for (auto& child : type.Children)
            if (child->LineNr < 0) gone.push_back(child.get());
        for (auto* child : gone)
            type.RemoveChild(*child);   // as the next parse will
        for (auto& child : other->Children)
            if (child->Kind == kind) members.push_back(child.get());
        DropEntities(editor, *other, type, members, true, 1);
        editor.DeleteEntityLines(*other);
    }
    if (SortedLines(editor) != before) throw std::logic_error("lines have changed on the way there and back");
}

inline const TEditingCommand<TCSharpModuleEditor> CSharpEditorCommands[] = {
    {"MoveThereAndBack", efReplaces, MoveThereAndBack},
    {"DeleteItem", efRemoves, [](auto& editor, auto& item) { editor.DeleteItem(item); }},
    {"DeleteMembers", efRemoves, [](auto& editor, auto& item) { DeleteMembers(editor, {&item}); }},
    {"CutEntity", efRemoves, [](auto& editor, auto&) { editor.CutEntity(); }},
    {"CommentMembers", efComments, [](auto& editor, auto& item) { editor.CommentMembers({&item}); }},
    {"MoveUp", efMoves, [](auto& editor, auto&) { editor.MoveUp(); }},
    {"MoveDown", efMoves, [](auto& editor, auto&) { editor.MoveDown(); }},
    {"EditEntity", efMoves, [](auto& editor, auto& item) { CheckUnchanged(editor, [&] { editor.EditEntity(item); }); }},
    {"AddLocalVariable", efAdds, [](auto& editor, auto&) { editor.AddLocalVariable(); }},
    {"AddField", efAdds, AddFresh<ckField>},
    {"AddMethod", efAdds, AddFresh<ckMethod>},
    {"AddProperty", efAdds, AddFresh<ckProperty>},
    {"AddEvent", efAdds, AddFresh<ckEvent>},
    {"AddIndexer", efAdds, [](auto& editor, auto& item) { editor.AddIndexer(TypeAround(item)); }},
    {"AddFactoryMethod", efAdds, [](auto& editor, auto& item) { editor.AddFactoryMethod(&TypeAround(item)); }},
    {"AddType", efAdds, [](auto& editor, auto&) { editor.AddTypeAtCursor(clClass); }},
    {"AddDelegate", efAdds, [](auto& editor, auto&) { editor.AddDelegateAtCursor(); }},
    {"DelegateFromMethod", efAdds, [](auto& editor, auto&) { editor.DelegateFromMethodAtCursor(); }},
    {"MethodSnippet", efAdds,
     [](auto& editor, auto& item) { editor.ApplyMethodSnippet({&item}, L"Call inherited / base method"); }},
    {"UseNamespace", efAdds, [](auto& editor, auto&) { editor.UseNamespace(L"Fresh.Names"); }},
    {"MethodObject", efAdds,
     [](auto& editor, auto& item) {
         auto* method = dynamic_cast<TMethodItem*>(&item);
         if (method) editor.ReplaceMethodWithMethodObject(*method);
     }},
    {"CopyAndPaste", efAdds,
     [](auto& editor, auto&) {
         editor.CopyEntity();
         editor.PasteEntity();
     }},
    {"CopyMember", efAdds, CopyMember},
    {"PasteInterface", efRewrites,
     [](auto& editor, auto& item) {
         auto& type = TypeAround(item);
         const TLines text{WriteCopyBufferHeader({copyMembers, lanCSharp}),
                           L"interface IFresh { void Run(int x); int Size { get; set; } event EventHandler Done; }"};
         PasteLines(editor, &type, &type, text);
     }},
    {"ConvertToField", efReplaces, ConvertTo<ckField>},
    {"ConvertToMethod", efReplaces, ConvertTo<ckMethod>},
    {"ConvertToProperty", efReplaces, ConvertTo<ckProperty>},
    {"BreakupProperty", efReplaces,
     [](auto& editor, auto& item) {
         if (item.Kind == ckProperty) editor.BreakupProperty(static_cast<TPropertyItem&>(item));
     }},
    {"ChangeVisibility", efRewrites, [](auto& editor, auto& item) { editor.ChangeVisibility({&item}, scPrivate); }},
    {"SetStatic", efRewrites, [](auto& editor, auto& item) { editor.SetModifiers({&item}, mdStatic, mdStatic); }},
    {"ChangeType", efRewrites, [](auto& editor, auto& item) { editor.ChangeType({&item}, L"Fresh"); }},
    {"ChangeAncestor", efRewrites,
     [](auto& editor, auto& item) { editor.ChangeAncestor(TypeAround(item), L"FreshBase"); }},
    {"Rename", efRewrites,
     [](auto& editor, auto& item) {
         const auto name = item.Name;
         AddNumber(item);
         const auto newName = std::exchange(item.Name, name);
         editor.Rename(item, name, newName);
     }},
    {"SortClass", efMoves, [](auto& editor, auto& item) { editor.SortClasses({&TypeAround(item)}); }},
    {"ExtractMethod", efReplaces,
     [](auto& editor, auto& item) {
         if (!item.BlockPos || item.BlockPos->CloseLine <= item.BlockPos->OpenLine + 1) return;
         editor.EditorInterface->SelectLines(item.BlockPos->OpenLine + 1, item.BlockPos->CloseLine - 1);
         editor.ExtractMethod();
     }},
};
