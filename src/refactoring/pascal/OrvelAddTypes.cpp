#include "refactoring/pascal/clipboard/PascalImportEditor.h"
#include "refactoring/pascal/OrvelEditor.h"
#include "refactoring/TypeParameters.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/services/Preferences.h"

// Adding types and delegates.

static constexpr wchar_t OnlySignatures[] = L"Only procedure and method signatures can be used to create delegates";

static std::wstring NewTypeName(const TOrvelEditor& editor, const TClassItem& type) {
    auto& module = editor.GetModule();
    const auto word = Trim(editor.GetSelectedWord());
    return module.UniqueChildName(editor.IsFreeWord(word) ? word : type.GetTypePrefix() + L"Default");
}

// What the user wants new interfaces to descend from, unless the command knows better.
static std::wstring AncestorOfNew(TClassKind kind, const std::wstring& proposed) {
    if (kind != clInterface || !proposed.empty()) return proposed;
    return std::wstring(InterfaceRootToText(PreferencesOf(lanPascal).InterfaceRoot));
}

int TOrvelEditor::AddType(TCodeItem*, TClassKind kind, const TLines& members, const std::wstring& ancestor) {
    return AddType(kind, members, ancestor, nullptr);
}

// Copied members may use those of the class that they come from.
static void TakeTypeParametersOfMembers(TClassItem& type, const TLines& members) {
    if (members.empty()) return;
    const TPascalImportEditor source(type.GetLanguage(), members);
    for (auto& from : source.Module().Children) {
        if (!ClassKinds.Has(from->Kind)) continue;
        std::wstring declarations;
        for (auto& member : from->Children)
            declarations += member->GetDeclaration() + L" ";
        return TakeTypeParameters(type, *from, declarations);
    }
}

int TOrvelEditor::AddType(TClassKind kind, const TLines& members, const std::wstring& ancestor, const TCodeItem* user) {
    if (kind == clUndefined) return -1;
    Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(*this);
    TClassItem type(kind);
    type.DetachedOwner = &GetModule();
    type.Name = NewTypeName(*this, type);
    if (IsDelphi()) type.Visibility = scDefault;   // it has no word for it
    type.Ancestor = AncestorOfNew(kind, ancestor);
    auto* known = dynamic_cast<TClassItem*>(GetModule().FindItemByName(ancestor, type.Kind));
    if (known && type.SupportsInterfaces()) type.Interfaces = known->Interfaces;
    if (known && !known->IsPublic()) type.Visibility = known->Visibility;   // nobody can inherit from it elsewhere

    auto prolog = CreatePrologEditor(type);
    if (!type.Edit()) return -1;
    if (known) TakeTypeParameters(type, *known, type.AncestorText());
    TakeTypeParametersOfMembers(type, members);
    type.Indention = Options.BlockIndention;
    prolog->Reformat(TBasePrologEditor::ItemIndent);
    return InsertNewType(type, members, prolog->GetPrologLines(), user);
}

// Between empty lines, in a section of types.
static void WriteTypeBlock(TOrvelEditor& editor, TClassItem& type, int line, const TLines& prolog) {
    TLines lines;
    const bool isInSection = editor.IsInTypeSection(line);
    const bool beginsSection = isInSection && SameText(Trim(editor.GetSourceLine(line - 1)), L"type");
    if (line > 0 && !editor.IsBlankLine(line - 1) && !beginsSection) lines.emplace_back();
    if (!isInSection) lines.emplace_back(L"type");
    lines.insert(lines.end(), prolog.begin(), prolog.end());
    const int first = line + int(lines.size());
    const auto declaration = editor.GetDeclarationLines(type);
    lines.insert(lines.end(), declaration.begin(), declaration.end());
    lines.push_back(Spaces(type.Indention) + L"end;");
    const int end = line + int(lines.size()) - 1;
    if (line < editor.LineCount() && !editor.IsBlankLine(line)) lines.emplace_back();
    editor.InsertLines(line, lines, rtConvert, &type);

    type.LineNr = first;
    type.PrologLine = prolog.empty() ? -1 : first - int(prolog.size());
    type.ItemStartPos = int(LeadingWhiteSpaceCount(editor.GetSourceLine(first))) + 1;
    type.HeaderEndLineValue = first + int(declaration.size()) - 1;
    type.HeaderEndPos = int(editor.GetSourceLine(type.HeaderEndLineValue).size());
    type.EndLineValue = end;
    type.EndPos = int(editor.GetSourceLine(end).size());
    type.Normalized = true;
}

int TOrvelEditor::InsertNewType(const TClassItem& description, const TLines& members, const TLines& prolog,
                                const TCodeItem* user) {
    const int line = user ? LineAbove(*user) : GetTypeInsertLine(description, {description.GetDeclaration()});
    auto& type = GetModule().Add<TClassItem>();
    type.AssignData(description);
    type.Indention = description.Indention;
    TLineMarker forward(*this, GetForwardDeclarationLine());
    WriteTypeBlock(*this, type, line, prolog);
    if (!members.empty()) PasteMembersIntoClass(&type, members, DefaultPasteSettings());
    EditResult.AddEntityLine(type.LineNr);
    EditResult.SetEntityLine(type.LineNr);
    EditResult.SetCursor(type.LineNr, type.LineNr, -1);
    if (description.ForwardDecl) InsertForwardDeclaration(type, forward.Line < 0 ? type.GetFirstLine() : forward.Line);
    CompleteUsesForItem(type, type.IsPublic());
    return type.LineNr;
}

std::wstring TOrvelEditor::ForwardDeclaration(const TClassItem& type) const {
    return Spaces(Options.BlockIndention) + type.Name + L" = " + std::wstring(type.Classifier().KindText) + L";";
}

void TOrvelEditor::InsertForwardDeclaration(const TClassItem& type, int line) {
    line = std::max(line, GetTypeSectionLine(type));   // the compiler looks for the type in the same section
    TLines lines{ForwardDeclaration(type)};
    if (!IsInTypeSection(line)) lines.insert(lines.begin(), L"type");
    InsertLines(line, lines);
}

void TOrvelEditor::AddTypeAtCursor(TClassKind kind) {
    Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(*this);   // the ancestor depends on the lines
    AddType(nullptr, kind, {}, DefaultAncestor(kind));
}

void TOrvelEditor::AddDescendantAtCursor() {
    auto& ancestor = ClassAtCursor({ckClass, ckInterface});
    AddType(nullptr, ancestor.ClassKind(), {}, std::wstring(ancestor.Name));
}

// Delegates

// Below the types that it names
static int LineBehindTypesOf(const TDelegateItem& item, const TOrvelEditor& editor, int line) {
    for (auto& name : TPascalModuleEditor::CollectReferencedTypeNames(item)) {
        auto* type = editor.GetModule().FindItemByName(name, ClassKinds);
        if (type && type->IsPublic() == item.IsPublic())
            line = std::max(line, LineBelowComments(editor.Lines(), lanPascal, {type->GetEndLine(), type->EndPos}));
    }
    return line;
}

void TOrvelEditor::WriteDelegate(TDelegateItem& item) {
    if (IsDelphi()) item.Visibility = scDefault;
    auto prolog = CreatePrologEditor(item);
    if (!item.Edit()) return;
    item.Indention = Options.BlockIndention;
    prolog->Reformat(TBasePrologEditor::ItemIndent);
    const int place = LineBehindTypesOf(item, *this, FindRoutineInsertLine(item));
    const int line = InsertItemDeclaration(item, place, prolog->GetPrologLines());
    EditResult.SelectModule();
    EditResult.AddEntityLine(line);
    EditResult.SetCursor(line, line, -1);
    CompleteUsesForItem(item, item.IsPublic());
}

void TOrvelEditor::AddDelegate(TCodeItem*) {
    Synchronizer().EnsureModuleCurrent();
    TEditBracket edit(*this);
    TDelegateItem item;
    item.DetachedOwner = &GetModule();
    item.Name = GetModule().UniqueChildName(L"TNewEvent");
    item.Parameters = IsDelphi() ? L"Sender: TObject" : L"Sender: System.object; E: EventArgs";
    item.MethodKind = IsDelphi() ? mkProcedure : mkMethod;
    WriteDelegate(item);
}

void TOrvelEditor::DelegateFromMethod(TCodeItem*, TProcItem& routine) {
    TEditBracket edit(*this);
    const auto [name, generic, count] = Language().Validator().SplitGenericName(routine.Name);
    TDelegateItem item;
    item.DetachedOwner = &GetModule();
    item.Name = GetModule().UniqueChildName(Format(L"T%sEvent%s", name, generic));
    item.Parameters = routine.Parameters;
    item.CallConvention = routine.CallConvention;
    item.MethodKind = routine.HasResult() ? mkFunction : mkProcedure;
    if (routine.HasResult()) item.SetDataName(routine.GetDataName());
    if (routine.HasResult() && item.GetDataName().empty()) item.MethodKind = mkProcedure;   // a method without a result
    if (auto* owner = routine.GetOwnerClass())
        TakeTypeParameters(item, *owner, item.Parameters + L" " + item.GetDataName());
    if (routine.Kind == ckProcedure) {
        item.SetDelegateKind(ckFunctionPointer);
        item.OfObject = false;
    }
    WriteDelegate(item);
}

void TOrvelEditor::DelegateFromMethodAtCursor() {
    auto* routine = dynamic_cast<TProcItem*>(EntityAtCursor(true));
    if (!routine) throw EZERavuvException(OnlySignatures);
    DelegateFromMethod(nullptr, *routine);
}
