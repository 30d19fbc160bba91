/*
 * Renames types and members in the model, rewrites their declarations and then replaces the old
 * name in the places that use it. RenameEntity picks the method for the kind of item and keeps the
 * whole change in one edit bracket. Renaming a property can also rename its access methods and its
 * field. How far a name is carried depends on the ripple options: the declaring class, its
 * descendants in this module or the whole source. The model has the new name by the time members
 * are propagated, so the old one is passed along as an argument.
 */
#include "engine/editor/PropertyLinks.h"
#include "engine/text/CodeReader.h"
#include "refactoring/pascal/code/OtherObjects.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "rtl/text/Format.h"
#include "rtl/text/StrUtils.h"
#include "sourcemodel/services/NamedTypes.h"
#include "sourcemodel/services/Preferences.h"

// Renaming types and members, and carrying the new name to where the old one is used.

void TOrvelEditor::RenameEntity(TCodeItem& item, const std::wstring& oldName, const std::wstring& newName) {
    // The comparison respects case, so changing "size" to "Size" is a rename. CheckRename is asked
    // before the bracket opens, while nothing has been changed.
    if (oldName == newName) return;
    Designer->CheckRename(item);
    TEditBracket edit(*this);
    if (auto* field = dynamic_cast<TFieldItem*>(&item))
        RenameField(*field, oldName, newName);
    else if (auto* property = dynamic_cast<TPropertyItem*>(&item))
        RenameProperty(*property, oldName, newName);
    else if (auto* type = dynamic_cast<TClassItem*>(&item))
        RenameClass(*type, oldName, newName);
    else if (item.Kind == ckMethod || item.Kind == ckMethodImpl)
        RenameMethod(static_cast<TMethodItem&>(static_cast<TProcItem&>(item).DeclOrSelf()), oldName, newName);
    else if (item.Kind == ckResClause || DelegateKinds.Has(item.Kind)) {
        item.Name = newName;
        RewriteDeclaration(item);
        if (item.Kind != ckResClause) RippleRenameType(oldName, newName);
    } else
        return TPascalModuleEditor::RenameEntity(item, oldName, newName);
    // Reached by the branches handled in this class. The base class's branch returns before it.
    EditResult.AddEntityLine(item.LineNr);
}

// Members

void TOrvelEditor::RenameField(TFieldItem& field, const std::wstring& oldName, const std::wstring& newName) {
    field.Name = newName;
    RewriteDeclaration(field);
    RippleRenameField(field, oldName, newName);
}

void TOrvelEditor::RenameMethod(TMethodItem& method, const std::wstring& oldName, const std::wstring& newName) {
    // The name is set first, because the declaration is copied from the model to each body. Calls
    // are replaced last.
    method.Name = newName;
    for (auto* body : method.Bodies())
        CopyDeclarationToImplementation(method, *body);
    RewriteAccessor(method);
    RippleRenameMember(method, oldName, GetRippleRenameOptions().MethodRenameScope, newName);
}

namespace {
// A member that gets its name from its property's.
struct TFollower {
    // OldName is a copy, as the member's own name is overwritten while the list is still in use.
    TMemberItem* Member;
    std::wstring OldName, NewName;
};
}

static std::vector<TFollower> FollowersOf(TPropertyItem& property, const std::wstring& newName) {
    auto& links = static_cast<TPropertyLinks&>(property.GetLinks());
    // The links are refreshed first, so that the methods and the field are the current ones.
    // Missing members are left out, and so are those that already have the right name, which makes
    // the list empty if nothing has to follow.
    links.Update();
    std::vector<TFollower> followers;
    auto add = [&](TMemberItem* member, const std::wstring& name) {
        if (member && member->Name != name) followers.push_back({member, member->Name, name});
    };
    add(links.Read.Method, property.ReadMethodNameFor(newName));
    add(links.Write.Method, property.WriteMethodNameFor(newName));
    add(links.StateField, PreferencesOf(lanPascal).StateFieldName(newName));
    return followers;
}

// What several properties of a class can read or write
void TOrvelEditor::RenameInSpecs(TClassItem& type, const std::wstring& from, const std::wstring& to) {
    // An accessor or field can serve more than one property, and one property can name it for both
    // reading and writing. Both specs are changed before the declaration is rewritten once. Names
    // are compared without regard to case, as in Pascal.
    for (auto& child : type.Children) {
        auto* property = dynamic_cast<TPropertyItem*>(child.get());
        if (!property || (!SameText(property->ReadSpec, from) && !SameText(property->WriteSpec, from))) continue;
        for (auto* spec : {&property->ReadSpec, &property->WriteSpec})
            if (SameText(*spec, from)) *spec = to;
        if (property->LineNr >= 0) RewriteDeclaration(*property);
    }
}

void TOrvelEditor::RenameProperty(TPropertyItem& property, const std::wstring& oldName, const std::wstring& newName) {
    const auto& links = static_cast<TPropertyLinks&>(property.GetLinks());
    const auto followers = FollowersOf(property, newName);
    // All clashes are looked for in a pass of their own. Checked one by one during the renaming, a
    // clash at the second follower would come when the first was already written.
    for (auto& [member, from, to] : followers)   // before anything is written
        member->CheckNameClash(from, to);
    property.Name = newName;
    // If Size becomes Width, followers might be GetSize to GetWidth and FSize to FWidth. The specs
    // of all properties that use them are changed first, then the members themselves, and the uses
    // of the property last.
    for (auto& [member, from, to] : followers)
        RenameInSpecs(*property.GetOwnerClass(), from, to);
    RewriteDeclaration(property);
    for (auto& [member, from, to] : followers)
        if (auto* field = dynamic_cast<TFieldItem*>(member)) {
            RenameField(*field, from, to);
            RenameInAccessors(links, {from, to, GetRippleRenameOptions().PlainText});
        } else
            RenameMethod(static_cast<TMethodItem&>(*member), from, to);
    RippleRenameMember(property, oldName, GetRippleRenameOptions().PropertyRenameScope, newName);
}

// Where RenameFieldInMethods does not carry a field's name, this may.
void TOrvelEditor::RenameInAccessors(const TPropertyLinks& links, const TRename& rename) {
    const auto& options = GetRippleRenameOptions();
    if (options.RenameFieldInMethods || !options.RenameFieldInPropAccess) return;
    // Either accessor can be missing, for instance when the property reads its field directly.
    for (auto* method : {links.Read.Method, links.Write.Method}) {
        if (!method) continue;
        RenameInRoutineBody(*method, rename);
        RenameInProlog(*method, rename.Names);
    }
}

// Types

void TOrvelEditor::RenameClass(TClassItem& type, const std::wstring& oldName, const std::wstring& newName) {
    auto& names = Language().Validator();
    // A generic name is handled in two parts, because source identifiers are matched without their
    // type parameters.
    const auto from = names.SplitGenericName(oldName), to = names.SplitGenericName(newName);
    const TRename rename(from.Name, to.Name);
    if (GetRippleRenameOptions().RenameClassInUnit)
        RippleRenameType(oldName, newName);
    else {
        // Limited to the name in the heading: with ItemStartPos 3 and "TFoo" it's columns 2 up to,
        // but not including, 6. The headings of other types and the method bodies are then done
        // separately, and other uses keep the old name.
        const TTextPos start{type.LineNr, type.ItemStartPos - 1};
        ReplaceIdentifiers({start, {start.Line, start.Column + int(from.Name.size())}}, rename);
        RenameAncestorReferences(type, rename);
        RenameClassInImplementations(type, newName);
    }
    type.Name = newName;
    EditResult.SetEntityLine(type.LineNr);
    // Replacing identifiers can't change type parameters. If they differ, the heading is written
    // anew from the model, for which the type needs a proper body, and so are the headings of its
    // methods. Name has to be set by then.
    if (from.GenericPart == to.GenericPart) return;
    EnsureClassBlock(type);
    RewriteDeclaration(type);
    RenameClassInImplementations(type, newName);
}

void TOrvelEditor::RippleRenameType(const std::wstring& oldName, const std::wstring& newName) {
    auto& names = Language().Validator();
    // Type parameters are cut off because only the identifier is looked for. The option is tested
    // here as well, since RenameEntity calls this for procedural types without asking.
    const TRename rename(names.RemoveGenericSuffix(oldName), names.RemoveGenericSuffix(newName),
                         GetRippleRenameOptions().PlainText);
    if (GetRippleRenameOptions().RenameClassInUnit) ReplaceIdentifiersInLines(0, LineCount(), rename);
}

void TOrvelEditor::RenameClassInImplementations(const TClassItem& type, const std::wstring& newName) {
    std::vector<TProcItem*> methods;
    type.CollectMethodImpls(methods);
    for (auto* item : methods) {
        auto* method = dynamic_cast<TMethodImplItem*>(item);
        if (!method || method->LineNr < 0 || method->DeclRef->Parent != &type) continue;   // those of nested types
        // The outer part of a nested class's name is kept: "TOuter.TInner" renamed to TNew gives
        // "TOuter.TNew".
        auto qualifier = Language().Validator().SplitQualifiedName(method->BaseClass).Qualifier;
        method->BaseClass = qualifier.empty() ? newName : qualifier + L"." + newName;
        RewriteDeclaration(*method);
    }
}

// In the headings of other types
void TOrvelEditor::RenameAncestorReferences(const TClassItem& type, const TRename& rename) {
    for (auto* item : GetModule().AllItems())
        if (ClassKinds.Has(item->Kind) && item != &type && item->LineNr >= 0)
            ReplaceIdentifiers({{item->LineNr, item->ItemStartPos - 1 + int(item->Name.size())},
                                {item->GetHeaderEndLine(), item->HeaderEndPos}},
                               rename);
}

// Propagation

void TOrvelEditor::RenameInClass(const TClassItem& type, const TRename& rename) {
    if (type.LineNr >= 0)
        ReplaceIdentifiersInLines(rename.IncludeProlog ? type.GetFirstLine() : type.LineNr, type.GetEndLine() + 1,
                                  rename);
    RenameInMethodsOfClass(type, rename);
}

// Of this module, where each stands below its ancestor.
static std::vector<TClassItem*> DescendantsOf(const TModuleItem& module, const TClassItem& type) {
    std::vector<TClassItem*> descendants;
    // One pass is enough if ancestors come first: for TA, TB(TA) and TC(TB), TB is already in the
    // list when TC is looked at.
    for (auto* item : module.AllItems()) {
        auto* other = dynamic_cast<TClassItem*>(item);
        const auto* ancestor = other ? AncestorOf(*other) : nullptr;
        const bool descends = ancestor == &type || std::ranges::find(descendants, ancestor) != descendants.end();
        if (ancestor && descends && other != &type) descendants.push_back(other);
    }
    return descendants;
}

// Whether a descendant, or a class between the two, has a member of its own that is called so
static bool HidesField(const TClassItem& descendant, const TClassItem& type, const std::wstring& name,
                       TVisibility onlyInClass) {
    // The class has to descend from the given type, or the walk would never meet it; DescendantsOf
    // ensures that. A member of the descendant itself always hides the field. One of a class in
    // between does so only if it's visible further down: a member of TB restricted to its class
    // leaves the field of TA reachable in TC.
    for (auto* each = &descendant; each != &type; each = AncestorOf(*each)) {
        const auto* member = TOrvelEditor::FindMember(*each, name);
        if (member && (each == &descendant || member->Visibility != onlyInClass)) return true;
    }
    return false;
}

// "Self.Size" in a routine that has a Size of its own
static std::vector<TTextRange> UsesBehindDots(const TProcItem& routine, const TLines& source,
                                              const std::wstring& name) {
    // In this order the ranges can be replaced one after the other. A new name of another length
    // shifts only what stands behind it, and that has been done by then.
    std::vector<TTextRange> uses;   // the last one first
    TCodeReader reader(source, lanPascal, {routine.GetHeaderEndLine(), routine.HeaderEndPos}, {tkComment, tkDirective});
    const TTextPos end{routine.GetEndLine(), routine.EndPos};
    for (bool afterDot = false; reader.Next() != tkEnd && reader.Start() < end; afterDot = reader.Is(L"."))
        if (afterDot && reader.IsWord(name)) uses.insert(uses.begin(), reader.Range());
    return uses;
}

// A field that the class inherits
void TOrvelEditor::RenameInheritedField(const TClassItem& type, const TRename& rename) {
    std::vector<TProcItem*> methods;
    type.CollectMethodImpls(methods);
    for (auto* method : methods) {
        if (method->LineNr < 0) continue;
        // Each method starts with all names again, because a local declaration hides a field in
        // that method alone.
        auto known = rename;
        std::erase_if(known.Names, [&](auto& each) { return DeclaresLocal(*method, each.Name); });
        // For a hidden name only uses behind a dot can mean the field. If Size becomes Width and
        // the routine has a local Size, "Self.Size := Size" turns into "Self.Width := Size". Names
        // without such a local are replaced in the whole body further down.
        for (auto& each : rename.Names) {
            if (known.Names.Contains(each.Name)) continue;
            for (auto& use : UsesBehindDots(*method, Lines(), each.Name))
                ReplaceIdentifiers(use, {each.Name, each.Value});
        }
        if (known.Names.empty()) continue;
        RenameInRoutineBody(*method, known);
        RenameInProlog(*method, known.Names);
    }
}

// Fields that are declared together have their names in one list.
void TOrvelEditor::RippleRenameField(const TFieldItem& field, const std::wstring& oldName,
                                     const std::wstring& newName) {
    const auto& options = GetRippleRenameOptions();
    TLines from, to;
    Language().Validator().SplitNameList(oldName, from);
    Language().Validator().SplitNameList(newName, to);
    // The lists are matched by position, so with different counts there's no telling which name
    // became which.
    if (!options.RenameFieldInMethods || from.size() != to.size()) return;
    // The object is made for its options. Its names are cleared and then filled with the pairs
    // that differ: "A, B" to "A, C" leaves only B to C.
    TRename rename({}, {}, options.PlainText, options.IncludeProlog);
    rename.Names.clear();
    for (size_t i = 0; i < from.size(); i++)
        if (from[i] != to[i]) rename.Names.Add(from[i], to[i]);
    if (rename.Names.empty()) return;
    const auto& type = *field.GetOwnerClass();
    for (auto& each : rename.Names)
        SpareOtherObjects(*this, type, each.Name, true, rename);
    RenameInClass(type, rename);
    const auto onlyInClass = IsDelphi() ? scPrivate : scStrictPrivate;   // "strict private" there, here "private"
    // A field that descendants can't reach is done at this point. For the others, each descendant
    // gets its own copy of the names, less those that are hidden there.
    if (field.Visibility == onlyInClass) return;
    for (auto* descendant : DescendantsOf(GetModule(), type)) {
        auto known = rename;
        std::erase_if(known.Names, [&](auto& each) { return HidesField(*descendant, type, each.Name, onlyInClass); });
        RenameInheritedField(*descendant, known);
    }
}

void TOrvelEditor::RippleRenameMember(const TMemberItem& member, const std::wstring& oldName,
                                      TPascalMemberRenameScope scope, const std::wstring& newName) {
    auto& names = Language().Validator();
    // A change in the type parameters alone ends here, since the names are then equal.
    const auto from = names.RemoveGenericSuffix(oldName), to = names.RemoveGenericSuffix(newName);
    // A name with a trailing number, such as "Button1", counts as a default name and isn't carried
    // on unless the option asks for it.
    const bool isDefault = SplitTrailingNumber(from).Number >= 0 && !GetRippleRenameOptions().RenameDefaultNames;
    if (scope != mrsNone && from != to && !isDefault)
        RenameWithScope(*member.GetOwnerClass(), member.Kind, scope, to, from);
}

// Takes the new name before the former one, the other way round than the other methods here.
void TOrvelEditor::RenameWithScope(const TClassItem& type, TCodeItemKind kind, TPascalMemberRenameScope scope,
                                   const std::wstring& newName, const std::wstring& formerName) {
    TEditBracket edit(*this);
    // The declaration has the new name by now, so if the former one no longer occurs, there's
    // nothing to ask or replace.
    if (!IdentifierOccurs(formerName)) return;
    TRenameScopeData data;
    data.MemberKind = kind;
    data.RenameScope = scope;
    data.BaseClass = type.Name;
    data.FormerName = formerName;
    data.NewName = newName;
    data.PlainText = GetRippleRenameOptions().PlainText;
    data.IncludeProlog = GetRippleRenameOptions().IncludeProlog;
    if (!data.Edit()) return;
    // The values come from data, not from the options, because Edit() may have changed them. That
    // goes for the scope, too: with one other than class or module nothing is replaced.
    TRename rename(formerName, newName, data.PlainText, data.IncludeProlog);
    rename.OfClass = data.RenameScope == mrsClass;
    rename.DeclaredIn = type.Name;
    // OfClass and DeclaredIn are filled in first, as the object is handed over here, before any
    // text is replaced.
    SpareOtherObjects(*this, type, formerName, rename.OfClass, rename);
    if (data.RenameScope == mrsClass) RenameInClass(type, rename);
    if (data.RenameScope == mrsModule) ReplaceIdentifiersInLines(0, LineCount(), rename);
}
