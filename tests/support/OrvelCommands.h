/*
 * Lists the Pascal commands for types and members in the table form of TEditingCommand, with
 * helpers that turn a code item into what a command needs. ClassOf, MemberOf and RoutineOf check
 * the item before a command gets it and throw EAbort where it doesn't fit, so a tool can run the
 * whole table on items of different kinds. Names that a user would type are fixed ones, such as
 * Fresh and TFresh. The effect beside a command says what may happen to the text.
 */
#pragma once
#include "EditingCommands.h"
#include "refactoring/pascal/order/PascalSorter.h"
#include "refactoring/pascal/OrvelEditor.h"

// The commands on types and members of Pascal, for tools that run them all on sources of any kind.

inline TClassItem& ClassOf(TCodeItem& item) {
    // The item itself if it is a type, otherwise the class that owns it. If there is neither, or
    // the LineNr of the type is below 0, the command aborts.
    auto* type = dynamic_cast<TClassItem*>(&item);
    if (!type) type = item.GetOwnerClass();
    if (!type || type->LineNr < 0) throw EAbort();
    return *type;
}

// The kind is a template argument so that each instance is a plain function, which fits into the
// table without a lambda.
template <TCodeItemKind Kind> void AddOne(TOrvelEditor& editor, TCodeItem& item) {
    editor.AddMemberToClass(ClassOf(item), Kind, L"Fresh");
}

inline TMemberItem& MemberOf(TCodeItem& item) {
    // The cast below isn't checked at run time, so this test of the kind is what it relies on.
    if (!TCodeItems{ckField, ckMethod, ckProperty, ckEvent}.Has(item.Kind)) throw EAbort();
    return static_cast<TMemberItem&>(item);
}

inline TProcItem& RoutineOf(TCodeItem& item) {
    auto* routine = dynamic_cast<TProcItem*>(&item);
    // Gives EAbort both for an item that is no routine and for a routine whose LineNr is below 0.
    return routine && routine->LineNr >= 0 ? *routine : throw EAbort();
}

template <class F> void ExtractMiddleLine(TOrvelEditor& editor, TCodeItem& item, F extract) {
    auto& routine = RoutineOf(item);
    // The lines read next are those of a body, so a routine with ImplRef set or a BeginPos below 1
    // goes no further.
    if (routine.ImplRef || routine.BeginPos < 1) throw EAbort();
    const int line = (routine.BeginLineValue + routine.BodyEndLineValue) / 2;
    editor.EditorInterface->SetSelRect({{line, 0}, {line + 1, 0}});
    extract(editor);
}

// Sorts by name, whatever the user's options say.
inline bool ByName(TCodeItem&, TItemList& members, TItemList&, TSet<TRearrangePart>& parts) {
    // Stable, so members that compare equal, such as overloads, keep their order.
    std::stable_sort(members.begin(), members.end(),
                     [](auto* a, auto* b) { return CompareText(a->Name, b->Name) < 0; });
    parts = rpMembers;
    return true;
}

inline const TEditingCommand<TOrvelEditor> OrvelCommands[] = {
    {"AddField", efAdds, AddOne<ckField>},
    {"AddMethod", efAdds, AddOne<ckMethod>},
    {"AddProperty", efAdds, AddOne<ckProperty>},
    {"AddEvent", efAdds, AddOne<ckEvent>},
    {"AddType", efAdds, [](auto& editor, auto&) { editor.AddType(nullptr, clClass); }},
    {"DeleteMember", efRemoves, [](auto& editor, auto& item) { editor.DeleteItem(item); }},
    {"EditMember", efMoves,
     [](auto& editor, auto& item) {
         if (item.Kind == ckProcedure || item.Kind == ckMethodImpl) throw EAbort();
         // Accepting the dialog must leave the text alone. That is checked here, because efMoves
         // by itself would let code change its place.
         const auto text = editor.EditorInterface->GetModuleCode();
         editor.EditEntity(item);
         if (editor.EditorInterface->GetModuleCode() != text) throw std::logic_error("nobody has changed anything");
     }},
    {"ChangeVisibility", efRewrites,
     [](auto& editor, auto& item) {
         // The new visibility differs from the present one in both cases, so there is something to
         // change.
         editor.ChangeVisibility({&MemberOf(item)}, item.Visibility == scPublic ? scStrictProtected : scPublic);
     }},
    {"ChangeType", efRewrites, [](auto& editor, auto& item) { editor.ChangeType({&MemberOf(item)}, L"TFresh"); }},
    {"SetFieldKind", efRewrites, [](auto& editor, auto& item) { editor.SetFieldKind({&MemberOf(item)}, fkStatic); }},
    {"RenameMember", efRewrites,
     [](auto& editor, auto& item) {
         const auto name = item.Name;
         // Borrows AddNumber to build the new name, then puts the old one back, as RenameEntity is
         // given both: Run yields Run and Run2. AddNumber throws before it changes anything, so
         // after an abort the item still has its name.
         AddNumber(item);
         const auto newName = std::exchange(item.Name, name);
         editor.RenameEntity(item, name, newName);
     }},
    {"ConvertToProperty", efReplaces,
     [](auto& editor, auto& item) { editor.ConvertMember(ClassOf(item), MemberOf(item), ckProperty); }},
    {"ConvertToField", efReplaces,
     [](auto& editor, auto& item) { editor.ConvertMember(ClassOf(item), MemberOf(item), ckField); }},
    {"ConvertToMethod", efReplaces,
     [](auto& editor, auto& item) { editor.ConvertMember(ClassOf(item), MemberOf(item), ckMethod); }},
    {"PasteMember", efAdds,
     [](auto& editor, auto& item) {
         // The member is pasted into its own class, which then has it twice.
         auto& type = ClassOf(item);
         PasteLines(editor, &type, &type, CopyToStrings(editor, {copyMembers, &type, {&MemberOf(item)}}));
     }},
    {"PasteType", efAdds,
     [](auto& editor, auto& item) {
         if (!ClassKinds.Has(item.Kind)) throw EAbort();
         auto& module = editor.GetModule();
         PasteLines(editor, &module, &module, CopyToStrings(editor, {copyClass, &item, {&item}}));
     }},
    {"MethodToObject", efAdds,
     [](auto& editor, auto& item) {
         // The static_cast below relies on this test.
         if (item.Kind != ckMethod) throw EAbort();
         editor.ReplaceMethodWithMethodObject(static_cast<TMethodItem&>(item));
     }},
    {"NormalizeLocals", efRewrites, [](auto& editor, auto& item) { editor.NormalizeLocalVarsOfSelection({&item}); }},
    {"SortClass", efRewrites,
     [](auto& editor, auto& item) {
         // Other kinds leave the text as it is and don't abort. ByName decides the order, so the
         // result doesn't hang on settings.
         if (ClassKinds.Has(item.Kind)) editor.RearrangeMembers(&item, ByName);
     }},
    {"ExtractLine", efRewrites,
     [](auto& editor, auto& item) { ExtractMiddleLine(editor, item, [](auto& it) { it.ExtractMethod(); }); }},
    {"ExtractProperty", efRewrites,
     [](auto& editor, auto& item) { ExtractMiddleLine(editor, item, [](auto& it) { it.ExtractProperty(); }); }},
    {"AddIndexer", efAdds, [](auto& editor, auto& item) { editor.AddIndexer(ClassOf(item)); }},
    {"AddFactoryMethod", efAdds, [](auto& editor, auto& item) { editor.AddFactoryMethod(&ClassOf(item)); }},
    {"AddDescendant", efAdds, [](auto& editor, auto&) { editor.AddDescendantAtCursor(); }},
    {"DelegateFromMethod", efAdds, [](auto& editor, auto&) { editor.DelegateFromMethodAtCursor(); }},
    {"MethodSnippet", efAdds,
     [](auto& editor, auto& item) { editor.ApplyMethodSnippet({&item}, L"Call inherited / base method"); }},
    {"ParameterObject", efRewrites,
     [](auto& editor, auto& item) { editor.IntroduceParameterObject(&RoutineOf(item)); }},
    {"ChangeAncestor", efRewrites, [](auto& editor, auto& item) { editor.ChangeAncestor(ClassOf(item), L"TFresh"); }},
    {"CommentMembers", efComments, [](auto& editor, auto& item) { editor.CommentMembers({&item}); }},
    {"SetVirtual", efRewrites,
     [](auto& editor, auto& item) { editor.SetMethodDirectives({&MemberOf(item)}, pdVirtual, pdVirtual); }},
    {"SetClassMethod", efRewrites,
     [](auto& editor, auto& item) { editor.SetMethodDirectives({&MemberOf(item)}, pdClassMethod, pdClassMethod); }},
    {"SetHint", efRewrites, [](auto& editor, auto& item) { editor.SetHintDirectives({&MemberOf(item)}, hdPlatform); }},
    {"SetCallConvention", efRewrites,
     [](auto& editor, auto& item) { editor.SetCallConvention({&RoutineOf(item)}, ccStdCall); }},
    {"ConvertToProcedure", efReplaces,
     [](auto& editor, auto& item) { editor.ConvertMember(ClassOf(item), MemberOf(item), ckProcedure); }},
    {"BreakupProperty", efRemoves,
     [](auto& editor, auto& item) {
         // Items of other kinds are passed over without EAbort, so a tool sees a command that did
         // nothing.
         if (item.Kind == ckProperty) editor.BreakupProperty(static_cast<TPropertyItem&>(item));
     }},
    {"Unwrap", efMoves, [](auto& editor, auto& item) { editor.UnwrapDeclarations({&item}); }},
    {"SortInUsersOrder", efRewrites, [](auto& editor, auto& item) { editor.SortClasses({&ClassOf(item)}); }},
    {"PasteInterface", efRewrites,
     [](auto& editor, auto& item) {
         auto& type = ClassOf(item);
         // Makes up a copied text: a header that says members of Pascal, then a unit with one
         // interface, whose lines are cut without regard to its declarations.
         const TLines text{WriteCopyBufferHeader({copyMembers, lanPascal}),
                           L"unit Fresh; interface type IFresh = interface procedure Run(X: Integer);",
                           L"property Size: Integer read write; end; implementation end."};
         PasteLines(editor, &type, &type, text);
     }},
};
