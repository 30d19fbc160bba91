// The commands for Pascal units.
#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/commands/RearrangeForms.h"
#include "dialogs/commands/RenameLocalForm.h"
#include "dialogs/members/EventForm.h"
#include "dialogs/members/FieldForm.h"
#include "dialogs/members/IndexerForm.h"
#include "dialogs/members/MethodForm.h"
#include "dialogs/members/ProcedureForm.h"
#include "dialogs/members/PropertyForm.h"
#include "dialogs/parameters/ParamWizardForm.h"
#include "dialogs/types/ClassForm.h"
#include "dialogs/types/DelegateForm.h"
#include "engine/editor/EntityCommands.h"
#include "Operations.h"
#include "refactoring/dialogs/FieldToPropertyForm.h"
#include "refactoring/dialogs/RenameScopeForm.h"
#include <regex>

// SelectExpression sets it before the dialog opens, and AnswerAsUsual reads it there. Empty means
// that no expression with a known type was chosen. Nothing resets it, which does no harm as long
// as a process tries a single operation.
static std::wstring TypeWanted;   // of the selected code

// "Fresh" is a name that no source has.
static void AnswerAsUsual(TForm& form) {
    // The first cast that succeeds decides. A dialog that is none of these keeps the values with
    // which it has opened.
    if (auto* field = dynamic_cast<TLWFieldEditorForm*>(&form)) {
        Enter(field->NameEdit, L"FFresh");
        Enter(field->TypeEdit, L"Integer");
    } else if (auto* method = dynamic_cast<TLWMethodEditorForm*>(&form)) {
        Enter(method->NameEdit, L"Fresh");
        Enter(method->TypeEdit, TypeWanted);
    } else if (auto* procedure = dynamic_cast<TLWProcedureEditorForm*>(&form)) {
        Enter(procedure->NameEdit, L"Fresh");
        Enter(procedure->TypeEdit, TypeWanted);
    } else if (auto* property = dynamic_cast<TLWPropertyEditorForm*>(&form)) {
        Enter(property->NameEdit, L"Fresh");
        // A method may do without a result, so its type can stay empty above, but a property needs
        // one: Integer, unless an expression was selected.
        Enter(property->TypeEdit, TypeWanted.empty() ? L"Integer" : TypeWanted);
    } else if (auto* event = dynamic_cast<TLWEventEditorForm*>(&form)) {
        Enter(event->NameEdit, L"OnFresh");
        Enter(event->DataNameCombo, L"TNotifyEvent");
    } else if (auto* indexer = dynamic_cast<TLWQIndexerForm*>(&form)) {
        Enter(indexer->NameEdit, L"FreshItems");
        Enter(indexer->TypeEdit, L"Integer");
        Enter(indexer->ArrayEdit, L"Index: Integer");
        // A class may have a default array property already, and a second one under another name
        // could be refused.
        indexer->DefaultArrayBox.Checked = false;
    } else if (auto* type = dynamic_cast<TLWClassEditorForm*>(&form))
        Enter(type->NameEdit, L"TFresh");
    else if (auto* delegate = dynamic_cast<TLWDelegateEditorForm*>(&form))
        Enter(delegate->EventNameEdit, L"TFreshEvent");
    else if (auto* variable = dynamic_cast<TLWLocalVarEditorForm*>(&form)) {
        Enter(variable->NameEdit, L"Fresh");
        Enter(variable->TypeEdit, TypeWanted.empty() ? L"Integer" : TypeWanted);
    } else if (auto* local = dynamic_cast<TLWQRenameLocalForm*>(&form))
        Enter(local->ReplaceCombo, *local->TextEdit.Text + L"Fresh");
}
// Leaves other dialogs alone, so it can be called for each dialog that a command opens, also after
// another answer as in EditName.
static void RenameInModule(TForm& form) {
    if (auto* scope = dynamic_cast<TLWQPascalRRScopeForm*>(&form)) scope->Scope.ItemIndex = 1;
}

// Places
static std::wstring Lower(std::wstring text) {
    for (auto& c : text)
        c = wchar_t(towlower(wint_t(c)));
    return text;
}
// Finds the pattern anywhere in the text, so patterns need their own ^ and $ to cover all of it.
// Case is ignored, as Pascal does.
static bool Matches(const std::wstring& text, const wchar_t* pattern) {
    return std::regex_search(text, std::wregex(pattern, std::regex::icase));
}
// Counts in the whole source, with comments and strings. A name that is merely mentioned there
// counts as used, which costs a place to try but doesn't break a user.
static int Uses(const std::wstring& name) { return CountWord(Lower(Host.Text()), Lower(name)); }

// The lines with x for what stands in strings, and without comments behind "//"
static TLines Code() {
    // Each character in a string becomes one x, so a column found here is the same column in the
    // source. A doubled quote switches "quoted" off and on again: "S := 'it''s'; // old" becomes
    // "S := 'xx''x'; ". Comments in braces stay, and the selections of statements, branches and
    // expressions below avoid lines with braces.
    auto lines = SplitLines(Host.Text());
    for (auto& line : lines) {
        bool quoted = false;
        for (size_t i = 0; i < line.size(); i++)
            if (line[i] == L'\'')
                quoted = !quoted;
            else if (quoted)
                line[i] = L'x';
            else if (line.compare(i, 2, L"//") == 0)
                line.resize(i);
    }
    return lines;
}

// Only items that are bodies themselves fit, not declarations with ImplRef, and at least one line
// must lie between "begin" and "end". InBody relies on that, as it needs a line to choose from.
// The filter has tried the cast already, so the static one holds.
static TProcItem& SomeBody() {
    return static_cast<TProcItem&>(PickItem({ckProcedure, ckMethodImpl}, [](auto& item) {
        auto* body = dynamic_cast<TProcItem*>(&item);
        return body && !body->ImplRef && body->BeginPos > 0 && body->BodyEndLineValue > body->BeginLineValue + 1;
    }));
}
static void AtBody() { At(SomeBody()); }
static void InBody() {
    auto& body = SomeBody();
    const int line = body.BeginLineValue + 1 + Rand(size_t(body.BodyEndLineValue - body.BeginLineValue - 1));
    const TTextPos pos{line, IndentOf(Code()[size_t(line)])};
    At(body, {pos, pos});
}
// At a place in a body that the pattern finds; its first group is where the caret goes.
static void AtCode(const std::wstring& pattern, bool (*fits)(const std::wsmatch&, TProcItem&) = {}) {
    // The pattern needs a first group that takes part in every match, because its position becomes
    // the caret's column. The filter "fits" can ask more than a pattern can tell, such as whether
    // a name is a local. Without it all matches count.
    auto& body = SomeBody();
    const auto code = Code();
    const std::wregex wanted(pattern, std::regex::icase);
    std::vector<TTextPos> found;
    for (int i = body.BeginLineValue + 1; i < body.BodyEndLineValue; i++)
        for (std::wsregex_iterator match(code[size_t(i)].begin(), code[size_t(i)].end(), wanted), end; match != end;
             ++match)
            if (!fits || fits(*match, body)) found.push_back({i, int(match->position(1))});
    // On a marked source the mark counts even where the pattern finds nothing, and Pick then takes
    // this single entry.
    if (IsMarked) found = {*Host.Caret};
    const auto pos = Pick(found);
    At(body, {pos, pos});
}
static std::wstring TypeOf(const std::wstring& name, TProcItem& body) {   // of a local or a parameter
    // Result is declared nowhere, so its type is that of the function.
    if (Lower(name) == L"result") return body.GetDataName();
    const auto code = Code();
    // Other names may stand between the name and its colon: in "A, B: Integer;" both A and B give
    // Integer. A type must be a single word, with dots at most, before ";", "=" or ")", so "A:
    // array of Byte;" gives nothing. The name goes into the pattern as it is and must be a plain
    // identifier.
    const std::wregex declared(L"\\b" + name + L"\\b\\s*(,[\\s\\w,]*)?:\\s*([\\w.]+)\\s*[;=)]", std::regex::icase);
    std::wsmatch match;
    // Upwards from "begin" to the heading, so that a local is met before a parameter. Callers take
    // an empty result for an unknown type and drop the place.
    for (int i = body.BeginLineValue; i >= body.LineNr; i--)
        if (std::regex_search(code[size_t(i)], match, declared)) return match[2];
    return {};
}
static void AtLocal() {   // where a local or a parameter is used
    // A name behind a dot belongs to something else and is passed over: in "List.Count" only List
    // is looked up. Result is left out, since it can't be renamed.
    AtCode(L"(?:^|[^\\w.])([a-z_]\\w*)",
           [](auto& match, auto& body) { return Lower(match[1]) != L"result" && !TypeOf(match[1], body).empty(); });
}
static void AtCopy() {   // at the assignment of one local to another of the same type
    // The assignment must fill its line. Types are compared as they are written, so two spellings
    // of one type don't count as the same.
    AtCode(L"^\\s*(\\w+)\\s*:=\\s*(\\w+)\\s*;\\s*$", [](auto& match, auto& body) {
        const auto type = TypeOf(match[1], body);
        return !type.empty() && type == TypeOf(match[2], body);
    });
}

// By how much a line opens more than it closes: "if Ready(A) then begin" gives 1 - 1 + 1 = 1,
// "end;" gives -1. It needs a line from Code(), where words in strings can't be mistaken for
// keywords.
static int Nesting(const std::wstring& code) {
    static const std::wregex word(L"\\b(begin|case|try|repeat|asm|end|until)\\b|[(\\[]|[)\\]]", std::regex::icase);
    int depth = 0;
    for (std::wsregex_iterator match(code.begin(), code.end(), word), end; match != end; ++match)
        depth += Matches(match->str(), L"^(end|until|[)\\]])$") ? -1 : 1;
    return depth;
}
static void SelectStatements() {   // whole ones, up to four
    auto& body = SomeBody();
    // The mark itself is the selection. At ignores the range while IsMarked is set, so an empty
    // one will do.
    if (IsMarked) return At(body, {});
    const auto code = Code();
    auto line = [&](int i) { return Trim(code[size_t(i)]); };
    std::vector<TTextRange> found;
    for (int first = body.BeginLineValue + 1; first < body.BodyEndLineValue; first++) {
        // A selection may start only behind a finished statement or the opening of a block;
        // otherwise the line could be the rest of a statement. Lines with a label are skipped,
        // too: "1, 2: Run;" has a colon without "=", while "X := 2;" passes.
        if (!Matches(line(first - 1), L";$|\\b(begin|try|repeat|finally)$") ||
            Matches(line(first), L"^[^:(]*:([^=]|$)"))
            continue;
        // Each first line yields up to four ranges, of one to four statements. For "if A then
        // begin", "B;", "end;" the depth runs 1, 1, 0, so the range ends at the third line and
        // counts as one statement.
        int depth = 0;
        size_t count = 0;
        for (int last = first; last < body.BodyEndLineValue && count < 4; last++) {
            const auto text = line(last);
            if (text.find_first_of(L"{}") != text.npos) break;
            // At depth 0 these words belong to the block around the selection, so the run of
            // statements ends before them. Inside a nested block they are part of the statement.
            if (!depth && Matches(text, L"^(end|until|except|finally|else|on)\\b|^$|^[(][*]")) break;
            depth += Nesting(text);
            // Below zero the line closes something that was opened before the selection.
            if (depth < 0) break;
            // A statement is complete only at depth 0 and with its ";". "if A then" alone goes on
            // to the next line.
            if (depth || !text.ends_with(L";")) continue;
            count++;
            // Half of the selections start at the first word, the others at column 0, since users
            // select both ways.
            found.push_back(
                {{first, Rand(2) ? IndentOf(code[size_t(first)]) : 0}, {last, int(code[size_t(last)].size())}});
        }
    }
    At(body, Pick(found));
}
static void SelectBranch() {   // a single statement before an "else"
    auto& body = SomeBody();
    if (IsMarked) return At(body, {});
    const auto code = Code();
    auto line = [&](int i) { return Trim(code[size_t(i)]); };
    std::vector<TTextRange> found;
    // Neither a compound statement nor one behind a label, and no braces, so that the line is a
    // statement of its own.
    const auto statement = L"^(?!(end|begin|if|for|while|with)\\b|[^:(]*:([^=]|$))\\w[^{}]*$";
    // Pascal allows no ";" before the "else" of an "if", so a command that wraps this line must
    // not end its result with one. Reading line i + 1 stays in range, because i is before the line
    // of the body's end.
    for (int i = body.BeginLineValue + 1; i < body.BodyEndLineValue; i++)
        if (Matches(line(i - 1), L"(\\bthen|;|:)$") && Matches(line(i), statement) && Matches(line(i + 1), L"^else\\b"))
            found.push_back({{i, IndentOf(code[size_t(i)])}, {i, int(code[size_t(i)].size())}});
    At(body, Pick(found));
}
// An expression whose type is known: what is assigned to a variable, or a condition
static void SelectExpression() {
    auto& body = SomeBody();
    const auto code = Code();
    struct TFound {
        TTextRange Range;
        std::wstring Type;
    };
    std::vector<TFound> found;
    // The type comes from the variable on the left, so that must be a plain name: "Items[I] := 3;"
    // doesn't match. A call with "inherited" is no expression to extract.
    static const std::wregex assignment(L"^\\s*(\\w+)\\s*:=\\s*(?!inherited)(.+?)\\s*;\\s*$", std::regex::icase);
    // What stands between "if" and "then", or "while" and "do", is Boolean whatever it contains,
    // so nothing has to be looked up.
    static const std::wregex condition(L"^\\s*(if|while)\\s+(.+?)\\s+(then|do)\\b", std::regex::icase);
    for (int i = body.BeginLineValue + 1; i < body.BodyEndLineValue; i++) {
        const auto& line = code[size_t(i)];
        std::wsmatch match;
        std::wstring type;
        if (line.find_first_of(L"{}") != line.npos) continue;
        if (std::regex_search(line, match, assignment))
            type = TypeOf(match[1], body);
        else if (std::regex_search(line, match, condition))
            type = L"Boolean";
        if (type.empty()) continue;
        // The second group is the expression in both patterns. In "  Total := A + B;" it starts at
        // column 11 and is 5 long, so the range ends at 16.
        const TTextRange range{{i, int(match.position(2))}, {i, int(match.position(2) + match.length(2))}};
        // On a marked source only expressions around the mark count, and Pick takes the first of
        // them, which also tells the type.
        if (!IsMarked || Contains(range, *Host.Selection)) found.push_back({range, type});
    }
    // Nothing with a known type is at the mark: the marked selection is used as it is, and
    // TypeWanted stays empty.
    if (IsMarked && found.empty()) return At(body, {});
    const auto& expression = Pick(found);
    TypeWanted = expression.Type;
    At(body, expression.Range);
}

// Members that can change without others knowing
static bool IsFree(TCodeItem& member) {
    // What belongs to no type is free. Members of interfaces aren't, as implementing classes must
    // match them, nor is a property without a type of its own, which redeclares an inherited one.
    // A method is bound by an override, a message, or an interface that its class implements, and
    // constructors and destructors are left out as well.
    auto* type = dynamic_cast<TClassItem*>(member.Parent);
    if (!type) return true;
    if (type->IsInterface()) return false;
    if (auto* property = dynamic_cast<TPropertyItem*>(&member)) return !property->GetDataName().empty();
    auto* method = dynamic_cast<TMethodItem*>(&member);
    if (!method) return true;
    return !method->HasDirective(pdOverride) && type->Interfaces.empty() && method->GetBindingKind() != bkMessage &&
           (method->MethodKind == mkProcedure || method->MethodKind == mkFunction);
}
// The cast is unchecked, so this is a filter for members alone.
static bool IsNoAccessor(TCodeItem& member) { return IsFree(member) && !static_cast<TMemberItem&>(member).PropRef; }
static bool IsUnused(TCodeItem& member) {
    // A method is named twice without being used, in its class and in the heading of its body;
    // other members once. For a field "FLeft, FTop" each name is counted by itself, and one that
    // is used keeps the whole declaration.
    std::wstringstream names(member.Name);   // a field may have several
    for (std::wstring name; std::getline(names, name, L',');)
        if (Uses(Trim(name)) > (member.Kind == ckMethod ? 2 : 1)) return false;
    return IsNoAccessor(member);
}
static bool IsOfClass(TCodeItem& member) { return member.Parent->Kind == ckClass; }
static bool HasBody(TCodeItem& method) { return static_cast<TProcItem&>(method).ImplRef; }
static bool IsVirtual(TCodeItem& method) { return static_cast<TMethodItem&>(method).HasDirective(pdVirtual); }
static bool CanBeVirtual(TCodeItem& method) { return IsFree(method) && !IsVirtual(method); }
static bool HasFreeParameters(TCodeItem& method) {
    return IsUnused(method) && !static_cast<TMethodItem&>(method).Parameters.empty();
}
// For SyncChangedBody, which writes a first parameter list into the body's heading: there must be
// a body, no parameters yet, and no caller or overload that the new list would upset.
static bool HasFreeHeading(TCodeItem& item) {
    auto& method = static_cast<TMethodItem&>(item);
    return HasBody(item) && IsUnused(item) && !method.IsOverload() && method.Parameters.empty();
}
static TGo Procedure(TFilter fits = Any) {
    return [=] {
        // Only procedures that stand directly in the module or one of its sections; those nested
        // in another procedure are left out.
        At(PickItem({ckProcedure}, [&](auto& item) {
            return (item.Parent->Kind == ckModule || item.Parent->Kind == ckModuleSection) && fits(item);
        }));
    };
}
static bool IsNotCalled(TCodeItem& item) {
    auto& procedure = static_cast<TProcItem&>(item);
    // Two mentions are its own when declaration and body stand apart, otherwise one. A call of
    // itself counts as a use.
    return Uses(item.Name) <= (procedure.ImplRef || procedure.DeclRef ? 2 : 1);
}
static void AtUses() { At(PickItem({ckUses}, Any)); }
static void AtParameters() {
    auto& body = SomeBody();
    // The body is picked before its parameters are known, so this gives up on the source although
    // another body might have some. TryFiles then goes on to the next file.
    if (body.Parameters.empty()) throw ENoPlace();
    At(body);
}
static bool IsConvertible(TCodeItem& member) {
    auto* method = dynamic_cast<TMethodItem*>(&member);
    // A method can stand for a value only when it takes nothing and returns something.
    return IsFree(member) && (!method || (method->Parameters.empty() && method->HasResult()));
}

// Operations with several steps
static void ImplementFreshInterface() {
    auto& type = static_cast<TClassItem&>(*Item);
    if (!type.Interfaces.empty() || type.Parent->Kind != ckModule) throw ENoPlace();
    // Copied because Item points into the model of the old text. After the edit the class is
    // looked up again by its name.
    const auto name = type.Name;
    auto lines = SplitLines(Host.Text());
    // A CORBA interface in Free Pascal doesn't descend from IUnknown, so the class needs no
    // methods for reference counting. The interface goes directly before the class, within the
    // same type section.
    const TLines added = {L"  {$interfaces corba}",
                          L"  IFresh = interface",
                          L"    function GetTotal: Integer;",
                          L"    procedure SetTotal(Value: Integer);",
                          L"    procedure RunFresh(const AName: string; out AFound: Boolean);",
                          L"    property Total: Integer read GetTotal write SetTotal;",
                          L"  end;"};
    lines.insert(lines.begin() + type.GetFirstLine(), added.begin(), added.end());
    Host.UserSets(JoinLines(lines));
    NextStep();
    auto& module = FrontModule().GetModuleItem();
    auto* implementer = dynamic_cast<TClassItem*>(module.FindItemByArityName(name, ckClass));
    InsertItems(FrontModule().GetModuleEditor(), *implementer, *module.FindItemByArityName(L"IFresh", ckInterface));
}
static void OverrideInDescendant() {
    // Read before Type(...) runs, as that moves Item to the descendant. The descendant must name
    // this class as its ancestor in the same source and lack the method, or else there is no
    // place.
    const auto name = Item->Name, type = Item->Parent->Name;
    Command(L"CopyMembersAction");
    Type({ckClass}, [&](auto& item) {
        return static_cast<TClassItem&>(item).Ancestor == type && !item.FindChild(name, {ckMethod});
    })();
    Command(L"PastePrototypeAction");
}
static void SyncChangedBody() {   // somebody has typed parameters into the body's heading
    const auto& body = static_cast<TProcItem*>(Item)->ImplOrSelf();
    // Kept from before the edit, which stays on the same line and behind this column, so the
    // position still holds afterwards.
    const TTextPos pos{body.LineNr, body.ItemStartPos};
    auto lines = SplitLines(Host.Text());
    auto& heading = lines[size_t(pos.Line)];
    // The list belongs before the result type or the closing semicolon: "function TFoo.Total:
    // Integer;" becomes "function TFoo.Total(A: Integer; const B: string): Integer;". A heading
    // with a parenthesis, or without either sign on this line, is no place.
    const auto end = heading.find_first_of(L";:", size_t(pos.Column));
    if (end == heading.npos || heading.find(L'(') != heading.npos) throw ENoPlace();
    heading.insert(end, L"(A: Integer; const B: string)");
    Host.UserSets(JoinLines(lines));
    NextStep();
    Host.SetCursorPos(pos);
    Command(L"LWQSyncDeclImplAction");
}

// Name, place, steps and, where the usual ones don't do, answers. The name also selects the
// operation in --only, in the patterns of Unfinished and in the names of marked files, which are
// cut at the first "-", so it must not contain one.
static const std::vector<TOperation> Operations = {
    {"AddField", Member(), L"LWQAddFieldAction"},
    {"AddMethod", Member(), L"LWQAddMethodAction"},
    {"AddFunction", Member(), L"LWQAddMethodAction", In<TLWMethodEditorForm>([](auto& form) {
         Enter(form.NameEdit, L"Fresh");
         Enter(form.TypeEdit, L"Integer");
         Enter(form.Parameters.ParametersEdit, L"A: Integer; const B: string");
     })},
    {"AddConstructor", Member(AllMembers, IsOfClass), L"LWQAddMethodAction", In<TLWMethodEditorForm>([](auto& form) {
         // The kind comes first, so that whatever OnChange does to the form happens before the
         // name and the parameters are entered.
         form.MethodKindGroup.ItemIndex = 0;
         form.MethodKindGroup.OnChange();
         Enter(form.NameEdit, L"Create");
         Enter(form.Parameters.ParametersEdit, L"AFresh: Integer");
     })},
    {"AddProperty", Member(), L"LWQAddPropertyAction"},
    {"AddPropertyMethods", Member(), L"LWQAddPropertyAction", In<TLWPropertyEditorForm>([](auto& form) {
         Enter(form.NameEdit, L"Fresh");
         Enter(form.TypeEdit, L"Integer");
         for (auto* access : {&form.Read, &form.Write}) {
             access->AccessGroup.ItemIndex = 2;
             access->AccessGroup.OnChange();
         }
     })},
    {"AddIndexer", Member(), L"LWQAddIndexerAction"},
    {"AddEvent", Member(), L"LWQAddEventAction"},
    {"AddClass", Type(), L"LWQAddClassAction"},
    {"AddInterface", Type(), L"LWQAddInterfaceAction"},
    {"AddRecord", Type(), L"LWQAddStructAction"},
    {"AddDescendant", Type({ckClass, ckInterface}), L"LWQAddDescendantAction"},
    {"AddDelegate", Type(), L"LWQAddDelegateAction"},
    {"DelegateFromMethod", Member({ckMethod}), L"LWQDelegateFromMethodAction", ConfirmOnly},
    {"AddProcedure", InBody, L"LWQAddProcedureAction"},
    {"AddLocalProcedure", Member({ckMethod}, HasBody), L"AddLocalProcAction"},
    {"AddLocalVar", InBody, L"LWQAddLocalVarAction"},
    {"ExplainingVar", SelectExpression, L"LWQAddExplainingVarAction"},
    {"AddParam", Member({ckMethod}, IsNoAccessor), L"LWQAddParamAction", In<TLWParamWizardForm>([](auto& form) {
         Enter(form.Wizard.NameEdit, L"AFresh");
         Enter(form.Wizard.TypeEdit, L"Integer");
         Enter(form.Wizard.DefaultEdit, L"0");
     })},
    {"RenameParam", AtParameters, L"LWQRenameParamAction",
     In<TLWParamWizardForm>([](auto& form) { Enter(form.Wizard.NameEdit, *form.Wizard.NameEdit.Text + L"Fresh"); })},
    {"RenameLocal", AtLocal, L"LWQRenameLocalAction"},
    {"ExtractMethod", SelectStatements, L"LWQExtractMethodAction"},
    {"ExtractExpression", SelectExpression, L"LWQExtractMethodAction"},
    {"ExtractProperty", SelectExpression, L"LWQExtractPropertyAction"},
    {"EditName", Member(AllMembers, IsFree), L"LWQEditEntityAction",
     [](TForm& form) {
         EnterOtherName(form);
         RenameInModule(form);
     }},
    {"EditProcedureName", Procedure(), L"LWQEditEntityAction", EnterOtherName},
    {"EditClassName", Type(), L"LWQEditEntityAction", EnterOtherName},
    {"EditParams", Member({ckMethod}, IsNoAccessor), L"LWQEditEntityAction", In<TLWMethodEditorForm>([](auto& form) {
         // Appended with a default value, so that calls which don't pass it can still compile: "A:
         // string" becomes "A: string; AFresh: Integer = 0". Pascal wants parameters with defaults
         // at the end.
         const auto former = form.Parameters.GetParameters();
         Enter(form.Parameters.ParametersEdit, former + (former.empty() ? L"" : L"; ") + L"AFresh: Integer = 0");
     })},
    {"RenameField", Member({ckField}, IsFree), Rename},
    {"RenameMethod", Member({ckMethod}, IsFree), Rename},
    {"RenameMethodInModule", Member({ckMethod}, IsFree), Rename, RenameInModule},
    {"RenameProperty", Member({ckProperty}, IsFree), Rename},
    {"RenamePropertyInModule", Member({ckProperty}, IsFree), Rename, RenameInModule},
    {"RenameClass", Type(), Rename},
    {"DeleteUnused", Member(AllMembers, IsUnused), L"LWQDeleteEntityAction"},
    {"DeleteProcedure", Procedure(IsNotCalled), L"LWQDeleteEntityAction"},
    {"CommentUnused", Member(AllMembers, IsUnused), L"LWQCommentEntityAction"},
    {"CutPaste", Member(), CutAndPasteElsewhere},
    {"CutPasteBack", Member(), CutAndPaste},
    {"CutPasteProcedure", Procedure(), CutAndPaste},
    {"CutPasteClass", Type(), CutAndPaste},
    {"CopyPaste", Member(), CopyAndPaste, EnterOtherName},
    {"CopyPasteClass", Type(), CopyAndPaste, EnterOtherName},
    {"MoveUp", Member(), L"LWQMoveUpAction"},
    {"MoveDown", Member(), L"LWQMoveDownAction"},
    {"MoveBodyUp", AtBody, L"LWQMoveUpAction"},
    {"MoveBodyDown", AtBody, L"LWQMoveDownAction"},
    {"SurroundBlock", SelectStatements, L"LWQDefaultBlockWizardAction"},
    {"SurroundBranch", SelectBranch, L"LWQDefaultBlockWizardAction"},
    {"TryFinally", SelectStatements, L"LWQTryFinallyWizardAction"},
    {"Template", SelectStatements, L"LWQEmbraceWithTemplateAction"},
    {"TemplateBranch", SelectBranch, L"LWQEmbraceWithTemplateAction"},
    {"Parentheses", SelectExpression, L"LWQSurroundWidthParenthesesAction"},
    {"ToField", Member({ckMethod, ckProperty}, IsConvertible), L"LWQConvertToFieldAction"},
    {"ToMethod", Member({ckField, ckProperty}, IsConvertible), L"LWQConvertToMethodAction"},
    {"ToProperty", Member({ckField, ckMethod}, IsConvertible), L"LWQConvertToPropertyAction",
     In<TFieldToPropertyOptionsForm>([](auto& form) {
         // Index 1 or 2 by chance for each access, never 0.
         form.ReadAccess.ItemIndex = 1 + Rand(2);
         form.WriteAccess.ItemIndex = 1 + Rand(2);
         form.RippleRename.Checked = true;
     })},
    {"ToConst", [] { AtCode(L"'(x)"); }, L"LWQConvertConstAction"},
    {"SortClass", Type({ckClass}), L"LWQDefaultSortClassAction"},
    {"SortAll", Type(), L"LWQDefaultSortAllClassesAction"},
    {"Rearrange", Type({ckClass}), L"LWQRearrangeMembersAction", In<TLWRearrangeForm>([](auto& form) {
         // The button comes first, so that the boxes set below have the last word.
         form.DefaultBtn.Click();
         form.InterfaceBox.Checked = form.ImplementationBox.Checked = true;
         form.ReformatBox.Checked = Rand(2);
     })},
    {"OrderImplementations", Type({ckClass}), L"LWQSortImplementationLikeInterfaceAction"},
    {"NormalizeLocals", AtBody, L"LWQNormalizeLocalsAction"},
    {"NormalizeAllLocals", AtBody, L"LWQNormalizeLocalsModuleAction"},
    {"FormatUses", AtUses, L"LWQNormalizeUsesAction"},
    {"FormatUsesAlternate", AtUses, L"LWQNormalizeUsesAlternateAction"},
    {"CommentTwice", SelectStatements, CommentTwice},
    {"ReverseAssignment", AtCopy, L"LWQReverseAssignmentAction"},
    {"ReservedWords", InBody, L"LWQFmtResWordsAction"},
    {"Untabify", InBody, L"LWQExpandTabsAction"},
    {"Tabify", InBody, L"LWQOptimalFillTabsAction"},
    {"Trim", InBody, L"LWQWhiteSpaceWizardAction"},
    {"SyncDeclaration", Member({ckMethod}, HasFreeHeading), SyncChangedBody},
    {"MakePublic", Member(), MakeVisible<scPublic>},
    {"MakePrivate", Member(), MakeVisible<scPrivate>},
    {"MakeProtected", Member(), MakeVisible<scProtected>},
    {"ChangeType", Member(AllMembers, IsUnused),
     [] {
         // Not all of these are Pascal types, "void" for one. The compiler's errors about them are
         // accepted by the entry for ChangeType in Unfinished.
         ChangeType({L"Integer", L"string", L"array of Byte", L"TObject", L"System.Object", L"void"});
     }},
    {"BreakupProperty", Member({ckProperty}), BreakupProperty},
    {"ExtractClass", Member({ckMethod, ckProperty}), L"ExtractClassAction"},
    {"ExtractInterface", Member({ckMethod, ckProperty}), L"ExtractInterfaceAction"},
    {"CopyTo", Member(), L"CopyMembersToAction", SelectOtherClass},
    {"MoveTo", Member(), L"MoveMembersToAction", SelectOtherClass},
    {"FactoryMethod", Type({ckClass}), L"FactoryMethodAction", ConfirmOnly},
    {"Creational", Type({ckClass}), L"LWQCreationalWizardAction"},
    {"ParamObject", Member({ckMethod}, HasFreeParameters), L"ParamObjectAction"},
    {"MethodObject", Member({ckMethod}, HasBody), L"MethodObjectAction", ConfirmOnly},
    {"ImplementInterface", Type({ckClass}), ImplementFreshInterface},
    {"OverridePrototype", Member({ckMethod}, IsVirtual), OverrideInDescendant,
     [](TForm& form) {
         for (auto* control : form.All())
             if (auto* box = dynamic_cast<TCheckBox*>(control); box && Matches(*box->Text, L"override|inherited"))
                 box->Click();
     }},
    {"SetVirtual", Member({ckMethod}, CanBeVirtual),
     [] { FrontModule().GetEntityInsightEditor().SetMethodDirectives({Item}, pdVirtual, pdVirtual); }},
    {"SetDeprecated", Member({ckMethod, ckField, ckProperty}),
     [] { FrontModule().GetEntityInsightEditor().SetHintDirectives({Item}, hdDeprecated); }},
    {"SetStaticField", Member({ckField}, IsNoAccessor),
     [] { FrontModule().GetEntityInsightEditor().SetFieldKind({Item}, fkStatic); }},
};

// What is left to the user by the nature of these commands
static constexpr char OfMeaning[] = R"(\) Error: (?!Fields cannot))";
// An operation's name must match its pattern as a whole, while errors are searched for theirs.
// OfMeaning accepts "Fresh.pas(12,5) Error: Identifier not found", but neither "Fatal: Syntax
// error" nor an error that begins with "Fields cannot", so a command that damages the syntax or
// the order of members still counts as broken. Errors that no entry accepts remain, and a single
// one is enough for that.
static const std::vector<TAllowed> Unfinished = {
    // ancestors and users of constructors that want arguments
    {"Add(Constructor|Descendant)|FactoryMethod", "specified for call to \"Create\"|constructor Create"},
    // overriding methods in descendants
    {"AddParam", "no method in an ancestor class"},
    // uses of what has become something else, or is called otherwise in its class only
    {"To(Field|Method|Property)|BreakupProperty|EditName|Rename(Field|Method|Property)", OfMeaning},
    // those who override what has got another parameter, or call it without "()" before a "."
    {"AddParam|EditParams", "no method in an ancestor class to be overridden|Illegal qualifier"},
    // those who use it from outside
    {"MakePrivate", OfMeaning},
    // what members need of the class that they have left
    {"Extract(Class|Interface)|CopyTo|MoveTo|MethodObject", OfMeaning},
    // uses of what has another type now, and what a template leaves for its user to fill in
    {"ChangeType|Template(Branch)?", "Error:|Fatal:"},
    // the statement above isn't always one that wants an end
    {"TryFinally", OfMeaning},
    // pasted above what they use, or below their users
    {"CutPasteProcedure|CopyPasteClass", OfMeaning},
    // meant to change what the program does, or with methods that are still to be written
    {"ReverseAssignment|SetStaticField|ToField|CopyTo|MoveTo", "^the program prints"},
};

const TLanguageTable& PascalTable() {
    // Built at the first call and not at start-up, because KnownPascalFaults is defined in another
    // source file and might not be initialized before this one. It lives until the program ends,
    // so callers may keep the reference.
    static const TLanguageTable table{Operations, AnswerAsUsual, Unfinished, KnownPascalFaults};
    return table;
}
