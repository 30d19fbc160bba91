// The commands for C# sources.
#include "dialogs/commands/LocalVarForm.h"
#include "dialogs/commands/RenameLocalForm.h"
#include "dialogs/creational/CreationalWizardForm.h"
#include "dialogs/members/CSMethodForm.h"
#include "dialogs/members/CSPropertyForm.h"
#include "dialogs/members/EventForm.h"
#include "dialogs/members/FieldForm.h"
#include "dialogs/members/IndexerForm.h"
#include "dialogs/parameters/ParamWizardForm.h"
#include "dialogs/types/ClassForm.h"
#include "dialogs/types/DelegateForm.h"
#include "engine/csharp/CSharpOptions.h"
#include "engine/editor/EntityCommands.h"
#include "Operations.h"
#include "support/KeptOptions.h"
#include <regex>

static std::wstring TypeWanted;   // of the selected code

// "Fresh" is a name that no source has.
static void AnswerAsUsual(TForm& form) {
    const auto type = TypeWanted.empty() ? L"int" : TypeWanted;
    if (auto* field = dynamic_cast<TLWFieldEditorForm*>(&form)) {
        Enter(field->NameEdit, L"fresh");
        Enter(field->TypeEdit, type);
    } else if (auto* method = dynamic_cast<TLWCSMethodEditorForm*>(&form)) {
        Enter(method->NameEdit, L"Fresh");
        if (!TypeWanted.empty() || method->TypeEdit.Text->empty())
            Enter(method->TypeEdit, TypeWanted.empty() ? L"void" : TypeWanted);
    } else if (auto* property = dynamic_cast<TLWCSPropertyEditorForm*>(&form)) {
        if (!property->ArrayBox.Checked) Enter(property->NameEdit, L"Fresh");
        Enter(property->TypeEdit, type);
    } else if (auto* event = dynamic_cast<TLWEventEditorForm*>(&form)) {
        Enter(event->NameEdit, L"OnFresh");
        Enter(event->DataNameCombo,
              CountWord(Host.Text(), L"using System;") ? L"EventHandler" : L"System.EventHandler");
    } else if (auto* indexer = dynamic_cast<TLWQIndexerForm*>(&form)) {
        Enter(indexer->TypeEdit, type);
        Enter(indexer->ArrayEdit, L"System.Guid index");
    } else if (auto* added = dynamic_cast<TLWClassEditorForm*>(&form))
        Enter(added->NameEdit, L"FreshType");
    else if (auto* delegate = dynamic_cast<TLWDelegateEditorForm*>(&form))
        Enter(delegate->EventNameEdit, L"FreshDelegate");
    else if (auto* variable = dynamic_cast<TLWLocalVarEditorForm*>(&form)) {
        Enter(variable->NameEdit, L"fresh");
        Enter(variable->TypeEdit, type);
    } else if (auto* local = dynamic_cast<TLWQRenameLocalForm*>(&form))
        Enter(local->ReplaceCombo, *local->TextEdit.Text + L"Fresh");
}

// Places
static bool Matches(const std::wstring& text, const wchar_t* pattern) {
    return std::regex_search(text, std::wregex(pattern));
}

// The lines with blanks for comments and directives, and x for what stands in strings
static TLines Code() {
    auto text = Host.Text();
    auto fill = [&](size_t first, size_t end, wchar_t filler) {
        end = std::min(end, text.size());
        for (size_t i = first; i < end; i++)
            if (text[i] != L'\r' && text[i] != L'\n') text[i] = filler;
        return end;
    };
    for (size_t i = 0; i < text.size(); i++) {
        const auto start = text.substr(i, 2);
        if (start == L"//" || start[0] == L'#')
            i = fill(i, text.find(L'\n', i), L' ');
        else if (start == L"/*")
            i = fill(i, text.find(L"*/", i) + 2, L' ');
        else if (start == L"@\"" || start[0] == L'"' || start[0] == L'\'') {
            const bool isVerbatim = start[0] == L'@';
            const size_t first = i + 1 + isVerbatim;
            const wchar_t quote = text[first - 1], escape = isVerbatim ? quote : L'\\';
            size_t end = first;
            while (end < text.size() && (text[end] != quote || text.substr(end, 2) == std::wstring{escape, quote}))
                end += text[end] == escape ? 2 : 1;
            i = fill(first, end, L'x');
        }
    }
    return SplitLines(text);
}

static TMethodItem& SomeBody() {   // of a method or an accessor
    return static_cast<TMethodItem&>(PickItem({ckMethod}, [](auto& item) {
        return item.BlockPos && item.BlockPos->CloseLine > item.BlockPos->OpenLine + 1;
    }));
}
static void InBody() {
    auto& body = SomeBody();
    const int line = body.BlockPos->OpenLine + 1 + Rand(size_t(body.BlockPos->CloseLine - body.BlockPos->OpenLine - 1));
    const TTextPos pos{line, IndentOf(SplitLines(Host.Text())[size_t(line)])};
    At(body, {pos, pos});
}

static std::wstring ParametersOf(TMethodItem& body) {
    auto* property = dynamic_cast<TPropertyItem*>(body.Parent);
    return property ? property->ArrayStr : body.Parameters;
}
static std::wstring ResultOf(TMethodItem& body) {
    auto* property = dynamic_cast<TPropertyItem*>(body.Parent);
    return property ? property->GetDataName() : body.GetDataName();
}
struct TLocal {
    std::wstring Type, Name;
};
static std::vector<TLocal> Locals(const std::wstring& code) {
    static const std::wregex declared(
        LR"(\b([A-Za-z_][\w.]*(?:<[^=;()]*>)?(?:\[[,\s]*\])*[?*]?)\s+([A-Za-z_]\w*)\s*(?==[^=]|;|,|\bin\b|\)|$))");
    std::vector<TLocal> locals;
    for (std::wsregex_iterator match(code.begin(), code.end(), declared), end; match != end; ++match)
        if (!Matches((*match)[1], L"^(return|new|throw|else|in|as|is|case|goto|out|ref|using|yield|const)$"))
            locals.push_back({(*match)[1], (*match)[2]});
    return locals;
}
static std::wstring Join(const TLines& code, int first, int last) {
    return JoinLines({code.begin() + first, code.begin() + last + 1});
}
// Whether the code can stand in a method of its own, and the types of what it needs can be read
static bool CanMove(const std::wstring& code, const std::wstring& before, const std::wstring& behind) {
    if (Matches(code, L"\\bbase\\b")) return false;
    const auto own = Locals(code);
    const auto usedBehind = std::ranges::count_if(own, [&](auto& local) { return CountWord(behind, local.Name) > 0; });
    if (usedBehind > 1) return false;   // it can return one of them
    for (auto& local : own)
        if (local.Type == L"var" && CountWord(behind, local.Name)) return false;
    return std::ranges::none_of(Locals(before),
                                [&](auto& local) { return local.Type == L"var" && CountWord(code, local.Name); });
}

static void SelectSome(bool toMove) {   // whole statements, up to four
    auto& body = SomeBody();
    const auto code = Code();
    const int open = body.BlockPos->OpenLine, close = body.BlockPos->CloseLine;
    auto line = [&](int i) { return Trim(code[size_t(i)]); };
    auto fits = [&](int first, int last) {
        return !toMove || CanMove(Join(code, first, last), Join(code, open, first - 1), Join(code, last + 1, close));
    };
    if (IsMarked) {
        fits(Host.Selection->Start.Line, Host.Selection->LastLine());
        return At(body, {});
    }
    std::vector<TTextRange> found;
    for (int first = open + 1; first < close; first++) {
        if (!Matches(line(first - 1), L"[;{}]$") ||
            !Matches(line(first), L"^(?!else\\b|catch\\b|finally\\b|case\\b|default\\b)\\w.*[^:]$"))
            continue;
        int depth = 0;
        size_t count = 0;
        for (int last = first; last < close && count < 4; last++) {
            const auto text = line(last);
            if (!depth && Matches(text, L"^(\\}|case\\b|default\\b)")) break;
            for (auto c : text)
                depth += c == L'(' || c == L'{' ? 1 : c == L')' || c == L'}' ? -1 : 0;
            if (depth < 0) break;
            if (depth || !Matches(text, L"[;}]$") || Matches(line(last + 1), L"^(else|catch|finally|while)\\b"))
                continue;
            count++;
            found.push_back(
                {{first, Rand(2) ? IndentOf(code[size_t(first)]) : 0}, {last, int(code[size_t(last)].size())}});
        }
    }
    std::erase_if(found, [&](auto& range) { return !fits(range.Start.Line, range.End.Line); });
    const auto range = Pick(found);
    fits(range.Start.Line, range.End.Line);   // passes what these need
    At(body, range);
}
static void SelectStatements() { SelectSome(false); }
static void SelectBranch() {   // a single statement before an "else"
    auto& body = SomeBody();
    if (IsMarked) return At(body, {});
    const auto code = Code();
    auto line = [&](int i) { return Trim(code[size_t(i)]); };
    std::vector<TTextRange> found;
    for (int i = body.BlockPos->OpenLine + 2; i < body.BlockPos->CloseLine; i++)
        if (Matches(line(i - 1), L"^(else )?if\\b.*\\)$") && line(i).ends_with(L';') &&
            Matches(line(i + 1), L"^else\\b"))
            found.push_back({{i, IndentOf(code[size_t(i)])}, {i, int(code[size_t(i)].size())}});
    At(body, Pick(found));
}
static void SelectMovable() { SelectSome(true); }

// An expression whose type is known: what is assigned or returned, or a condition
static void SelectOne(bool toMove) {
    auto& body = SomeBody();
    const auto code = Code();
    static const std::wregex assignment(LR"(^\s*([\w.]+(?:<[^=;()]*>)?(?:\[\])?\??)\s+\w+\s*=\s*([^=;{].*?)\s*;\s*$)");
    static const std::wregex result(LR"(^\s*(return)\s+(.+?)\s*;\s*$)");
    static const std::wregex condition(LR"(^\s*(?:else )?(if|while)\s*\((.+)\)\s*\{?\s*$)");
    struct TFound {
        TTextRange Range;
        std::wstring Type;
    };
    std::vector<TFound> found;
    for (int i = body.BlockPos->OpenLine + 1; i < body.BlockPos->CloseLine; i++) {
        const auto& line = code[size_t(i)];
        std::wsmatch match;
        std::wstring type;
        if (std::regex_search(line, match, result))
            type = ResultOf(body);
        else if (std::regex_search(line, match, condition))
            type = L"bool";
        else if (std::regex_search(line, match, assignment))
            type = match[1];
        if (type.empty() || type == L"var" || type == L"void" ||
            std::ranges::count(line, L'(') != std::ranges::count(line, L')'))
            continue;
        const TTextRange range{{i, int(match.position(2))}, {i, int(match.position(2) + match.length(2))}};
        if (IsMarked && !Contains(range, *Host.Selection)) continue;
        if (toMove && !CanMove(match[2], Join(code, body.BlockPos->OpenLine, i - 1), L"")) continue;
        found.push_back({range, type});
    }
    if (IsMarked && found.empty()) return At(body, {});
    const auto& expression = Pick(found);
    TypeWanted = expression.Type;
    At(body, expression.Range);
}
static void SelectExpression() { SelectOne(false); }
static void SelectMovableExpression() { SelectOne(true); }

// At a place in a body that the pattern finds; its first group is where the caret goes.
static void AtCode(const wchar_t* pattern,
                   const std::function<bool(const std::wsmatch&, TMethodItem&, const std::wstring& code)>& fits = {}) {
    auto& body = SomeBody();
    const auto code = Code();
    const auto all = Join(code, body.BlockPos->OpenLine, body.BlockPos->CloseLine);
    const std::wregex wanted(pattern);
    std::vector<TTextPos> found;
    for (int i = body.BlockPos->OpenLine + 1; i < body.BlockPos->CloseLine; i++)
        for (std::wsregex_iterator match(code[size_t(i)].begin(), code[size_t(i)].end(), wanted), end; match != end;
             ++match)
            if (!fits || fits(*match, body, all)) found.push_back({i, int(match->position(1))});
    if (IsMarked) found = {*Host.Caret};
    const auto pos = Pick(found);
    At(body, {pos, pos});
}
// Of a local or a parameter
static std::wstring TypeOf(const std::wstring& name, TMethodItem& body, const std::wstring& code) {
    for (auto& local : Locals(ParametersOf(body) + L";" + code))
        if (local.Name == name) return local.Type;
    return {};
}

static void AtLocal() {   // where a local or a parameter is used
    AtCode(L"(?:^|[^\\w.])([A-Za-z_]\\w*)",
           [](auto& match, auto& body, auto& code) { return !TypeOf(match[1], body, code).empty(); });
}
static void AtCopy() {   // at the assignment of one local to another of the same type
    AtCode(L"^\\s*(\\w+)\\s*=\\s*(\\w+)\\s*;\\s*$", [](auto& match, auto& body, auto& code) {
        const auto type = TypeOf(match[1], body, code);
        return !type.empty() && type == TypeOf(match[2], body, code);
    });
}

// Members that can change without others knowing: no override, no implementation, and no other file has the word
static std::map<std::wstring, int> Files;   // in how many files a word stands
void CountFilesWithWords(const std::vector<std::string>& files) {
    for (auto& file : files) {
        std::set<std::wstring> words;
        std::wstring word;
        for (wchar_t c : TTextFile::Load(file).Text + L" ")
            if (IsWordChar(c))
                word += c;
            else
                words.insert(std::exchange(word, {}));
        for (auto& each : words)
            Files[each]++;
    }
}
static bool IsFree(TCodeItem& item) {
    if (Files[item.Name] > 1 || item.Name.find_first_of(L".<") != item.Name.npos) return false;
    if (item.GetModifiers().Has(mdOverride) || item.GetModifiers().Has(mdAbstract) || item.GetModifiers().Has(mdExtern))
        return false;
    if (IsType(&item)) return true;
    auto* property = dynamic_cast<TPropertyItem*>(&item);
    auto* method = dynamic_cast<TMethodItem*>(&item);
    return !static_cast<TClassItem*>(item.Parent)->IsInterface() && !(property && property->IsIndexer()) &&
           !(method && method->MethodKind != mkMethod);
}
static bool IsUnused(TCodeItem& member) { return IsFree(member) && CountWord(Host.Text(), member.Name) <= 1; }
static bool IsInObject(TCodeItem& member) {
    return member.Parent->Kind == ckClass && !member.Parent->GetModifiers().Has(mdStatic);
}
static bool CanBeVirtual(TCodeItem& member) {
    return IsFree(member) && IsInObject(member) && member.Visibility != scDefault &&
           member.Visibility != scStrictPrivate && !member.GetModifiers().Has(mdStatic) &&
           !member.Parent->GetModifiers().Has(mdSealed);
}
static bool CanHaveDescendant(TCodeItem& type) {
    return !type.GetModifiers().Has(mdSealed) && !type.GetModifiers().Has(mdStatic);
}
static bool CanBeCreated(TCodeItem& type) {
    return !type.GetModifiers().Has(mdAbstract) && !type.GetModifiers().Has(mdStatic);
}
static bool HasParameters(TCodeItem& method) { return !static_cast<TMethodItem&>(method).Parameters.empty(); }
static bool CanHaveMore(TCodeItem& method) {
    return IsFree(method) && !CountWord(static_cast<TMethodItem&>(method).Parameters, L"params");
}
static bool HasBody(TCodeItem& method) {
    return method.BlockPos && static_cast<TMethodItem&>(method).MethodKind == mkMethod;
}
static bool IsConvertible(TCodeItem& member) {
    auto* method = dynamic_cast<TMethodItem*>(&member);
    return IsFree(member) && (!method || (method->Parameters.empty() && method->GetDataName() != L"void"));
}

// Operations with several steps
static void RenameInModule() {
    auto& options = FrontModule().GetModuleEditor().Options.GetRippleRenameOptions();
    auto& scopes = static_cast<TCSharpRippleRenameOptions&>(options);
    const TKeptOptions kept(scopes);
    scopes.RenameMethod = scopes.RenameProperty = scopes.RenameField = scopes.RenameEvent = rrsModule;
    Rename();
}
static void ImplementInterface() {   // one of this file
    const auto name = Item->Name;
    Type({ckClass})();
    InsertInterfaceMembers(FrontModule().GetModuleEditor(), static_cast<TClassItem&>(*Item), name);
}
template <TModifier Modifier> void SetModifier() {
    FrontModule().GetEntityInsightEditor().SetModifiers({Item}, Modifier, Modifier);
}

static const std::vector<TOperation> Operations = {
    {"AddField", Member(), L"LWQAddFieldAction"},
    {"AddMethod", Member(), L"LWQAddMethodAction"},
    {"AddConstructor", Member(AllMembers, IsInObject), L"LWQAddMethodAction", In<TLWCSMethodEditorForm>([](auto& form) {
         form.MethodKindGroup.ItemIndex = 0;
         form.MethodKindGroup.OnChange();
         Enter(form.Parameters.ParametersEdit, L"int fresh, byte[][] more");
     })},
    {"AddProperty", Member(), L"LWQAddPropertyAction"},
    {"AddAutoProperty", Member(), L"LWQAddPropertyAction", In<TLWCSPropertyEditorForm>([](auto& form) {
         AnswerAsUsual(form);
         form.AutoImplementedBox.Click();
     })},
    {"AddIndexer", Member(AllMembers, IsInObject), L"LWQAddIndexerAction"},
    {"AddEvent", Member(), L"LWQAddEventAction"},
    {"AddEventDispatch", Member(), L"LWQAddEventAction", In<TLWEventEditorForm>([](auto& form) {
         AnswerAsUsual(form);
         if (!form.HasDispatchBox.Checked) form.HasDispatchBox.Click();
     })},
    {"AddClass", Type(), L"LWQAddClassAction"},
    {"AddInterface", Type(), L"LWQAddInterfaceAction"},
    {"AddStruct", Type(), L"LWQAddStructAction"},
    {"AddDescendant", Type({ckClass}, CanHaveDescendant), L"LWQAddDescendantAction"},
    {"AddDelegate", Type(), L"LWQAddDelegateAction"},
    {"DelegateFromMethod", Member({ckMethod}), L"LWQDelegateFromMethodAction", ConfirmOnly},
    {"AddLocalVar", InBody, L"LWQAddLocalVarAction"},
    {"ExplainingVar", SelectExpression, L"LWQAddExplainingVarAction"},
    {"AddParam", Member({ckMethod}, IsFree), L"LWQAddParamAction", In<TLWParamWizardForm>([](auto& form) {
         Enter(form.Wizard.NameEdit, L"fresh");
         Enter(form.Wizard.TypeEdit, L"int");
         Enter(form.Wizard.DefaultEdit, L"0");
     })},
    {"RenameParam", Member({ckMethod}, HasParameters), L"LWQRenameParamAction",
     In<TLWParamWizardForm>([](auto& form) { Enter(form.Wizard.NameEdit, *form.Wizard.NameEdit.Text + L"Fresh"); })},
    {"RenameLocal", AtLocal, L"LWQRenameLocalAction"},
    {"ExtractMethod", SelectMovable, L"LWQExtractMethodAction"},
    {"ExtractExpression", SelectMovableExpression, L"LWQExtractMethodAction"},
    {"ExtractProperty", SelectMovableExpression, L"LWQExtractPropertyAction"},
    {"EditName", Member(AllMembers, IsFree), L"LWQEditEntityAction", EnterOtherName},
    {"EditClassName", Type({ckClass}, IsFree), L"LWQEditEntityAction", EnterOtherName},
    {"EditParams", Member({ckMethod}, CanHaveMore), L"LWQEditEntityAction", In<TLWCSMethodEditorForm>([](auto& form) {
         const auto former = form.Parameters.GetParameters();
         Enter(form.Parameters.ParametersEdit, former + (former.empty() ? L"" : L", ") + L"int fresh = 0");
     })},
    {"EditVirtual", Member({ckMethod}, CanBeVirtual), L"LWQEditEntityAction",
     In<TLWCSMethodEditorForm>([](auto& form) { form.ModifiersFrame.SetBinding(cbVirtual); })},
    {"EditSetter", Member({ckProperty}, IsFree), L"LWQEditEntityAction",   // adds or removes it
     In<TLWCSPropertyEditorForm>([](auto& form) { form.SetBox.Click(); })},
    {"EditEventAccessors", Member({ckEvent}, IsFree), L"LWQEditEntityAction",
     In<TLWEventEditorForm>([](auto& form) { form.MulticastBox.Click(); })},
    {"RenameField", Member({ckField}, IsFree), RenameInModule},
    {"RenameMethod", Member({ckMethod}, IsFree), RenameInModule},
    {"RenameProperty", Member({ckProperty}, IsFree), RenameInModule},
    {"RenameEvent", Member({ckEvent}, IsFree), RenameInModule},
    {"RenameClass", Type({ckClass}, IsFree), Rename},
    {"DeleteUnused", Member(AllMembers, IsUnused), L"LWQDeleteEntityAction"},
    {"CommentUnused", Member(AllMembers, IsUnused), L"LWQCommentEntityAction"},
    {"CutPaste", Member(), CutAndPasteElsewhere},
    {"CutPasteBack", Member(), CutAndPaste},
    {"CutPasteClass", Type(), CutAndPaste},
    {"CopyPaste", Member(AllMembers, IsFree), CopyAndPaste, EnterOtherName},
    {"CopyPasteClass", Type(), CopyAndPaste, EnterOtherName},
    {"MoveUp", Member(), L"LWQMoveUpAction"},
    {"MoveDown", Member(), L"LWQMoveDownAction"},
    {"SurroundBlock", SelectStatements, L"LWQDefaultBlockWizardAction"},
    {"SurroundBranch", SelectBranch, L"LWQDefaultBlockWizardAction"},
    {"TryFinally", SelectStatements, L"LWQTryFinallyWizardAction"},
    {"Template", SelectStatements, L"LWQEmbraceWithTemplateAction"},
    {"TemplateBranch", SelectBranch, L"LWQEmbraceWithTemplateAction"},
    {"Parentheses", SelectExpression, L"LWQSurroundWidthParenthesesAction"},
    {"ToField", Member({ckMethod, ckProperty}, IsConvertible), L"LWQConvertToFieldAction"},
    {"ToMethod", Member({ckField, ckProperty}, IsConvertible), L"LWQConvertToMethodAction"},
    {"ToProperty", Member({ckField, ckMethod}, IsConvertible), L"LWQConvertToPropertyAction"},
    {"ToConst", [] { AtCode(L"\"(x)"); }, L"LWQConvertConstAction", ConfirmOnly},
    {"SortClass", Type(), L"LWQDefaultSortClassAction"},
    {"SortAll", Type(), L"LWQDefaultSortAllClassesAction"},
    {"Rearrange", Type(), L"LWQRearrangeMembersAction"},
    {"Creational", Type({ckClass}), L"LWQCreationalWizardAction", In<TLWQCreationalWizardForm>([](auto& form) {
         const int rows = form.ListView.RowCount();
         if (!rows) throw ENoPlace();
         form.ListView.Mark({Rand(size_t(rows))}, 0);
         form.UpdateAll();
         (Rand(2) ? form.AllDefaultValuesAction : form.OwnedAction).Execute();
     })},
    {"CommentTwice", SelectStatements, CommentTwice},
    {"ReverseAssignment", AtCopy, L"LWQReverseAssignmentAction"},
    {"Untabify", InBody, L"LWQExpandTabsAction"},
    {"Tabify", InBody, L"LWQOptimalFillTabsAction"},
    {"Trim", InBody, L"LWQWhiteSpaceWizardAction"},
    {"MakePublic", Member(AllMembers, IsFree), MakeVisible<scPublic>},
    {"MakeProtected", Member(AllMembers, IsFree), MakeVisible<scProtected>},
    {"MakePrivate", Member(AllMembers, IsUnused), MakeVisible<scStrictPrivate>},
    {"SetVirtual", Member({ckMethod, ckProperty}, CanBeVirtual), SetModifier<mdVirtual>},
    {"SetReadOnly", Member({ckField}, IsUnused), SetModifier<mdReadOnly>},
    {"SetNew", Member(AllMembers, IsFree), SetModifier<mdNew>},
    {"SetStaticField", Member({ckField}, IsUnused),
     [] { FrontModule().GetEntityInsightEditor().SetFieldKind({Item}, fkStatic); }},
    {"ChangeType", Member(AllMembers, IsUnused),
     [] {
         ChangeType({L"byte[]", L"int", L"string", L"int?", L"System.Guid", L"Dictionary<string, int[,]>", L"void"});
     }},
    {"BreakupProperty", Member({ckProperty}, IsFree), BreakupProperty},
    {"ExtractClass", Member({ckMethod, ckProperty}), L"ExtractClassAction"},
    {"ExtractInterface", Member({ckMethod, ckProperty}), L"ExtractInterfaceAction"},
    {"ExtractStruct", Member({ckMethod, ckProperty}), L"ExtractRecordAction"},
    {"CopyTo", Member(), L"CopyMembersToAction", SelectOtherClass},
    {"MoveTo", Member(), L"MoveMembersToAction", SelectOtherClass},
    {"FactoryMethod", Type({ckClass}, CanBeCreated), L"FactoryMethodAction", ConfirmOnly},
    {"MethodObject", Member({ckMethod}, HasBody), L"MethodObjectAction", ConfirmOnly},
    {"ImplementInterface", Type({ckInterface}), ImplementInterface},
};

// What is left to the user by the nature of these commands
static constexpr char OfMeaning[] = "error CS(0(?!10[02]|111)|10(59|61)|150[123]|1[67])";
static const std::vector<TAllowed> Unfinished = {
    // bodies without a value
    {"Add.*|Edit.*|To.*|ImplementInterface", "CS0161"},
    // who implements an interface lacks its new members
    {"Add.*", "CS0535"},
    // ancestors whose constructors want arguments
    {"Add(Constructor|Descendant)|FactoryMethod", "CS1729"},
    // uses of what has become something else, or is called otherwise
    {"To(Field|Method|Property)|BreakupProperty|EditName", OfMeaning},
    // what a type needs of the namespace that it has left
    {"(Copy|Cut)PasteClass", OfMeaning},
    // a declaration in the new block, and its uses behind it
    {"SurroundBlock|TryFinally", "CS0103"},
    // uses of what has another type now, and what a template leaves for its user to fill in
    {"ChangeType|Template(Branch)?", "error CS"},
    // what members need of the type that they have left
    {"Extract(Class|Interface|Struct)|CopyTo|MoveTo|MethodObject", OfMeaning},
    // meant to change what the program does
    {"ReverseAssignment|SetStaticField|ToField", "^the program prints"},
};

const TLanguageTable& CSharpTable() {
    static const TLanguageTable table{Operations, AnswerAsUsual, Unfinished, KnownCSharpFaults};
    return table;
}
