#include "explorer/hints/MetricsHandler.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/parsers/ModuleParser.h"
#include "sourcemodel/tokens/CodeText.h"
#include "sourcemodel/tokens/PascalTokenizer.h"

std::wstring_view CategoryOf(TLWQMetric metric) {
    static constexpr std::wstring_view categories[] = {L"Long methods",
                                                       L"Long param lists",
                                                       L"Many nested procedures",
                                                       L"Long lines",
                                                       L"Magic numbers",
                                                       L"Hard coded strings",
                                                       L"TODO",
                                                       L"Wrapped declarations",
                                                       L"Void class sections",
                                                       L"Unused event handlers",
                                                       L"with statements",
                                                       L"Anonymous methods"};
    static_assert(HasEach<TLWQMetric>(categories));
    return categories[metric];
}

bool TLWQMetricsHandler::Wants(TLWQMetric metric) const {
    return !Settings.Disabled.Has(metric) && Messages.Messages.size() < MaxMessages;
}

void TLWQMetricsHandler::Add(TLWQMetric metric, std::wstring&& text, int line, int column) {
    if (!Wants(metric)) return;
    if (Messages.Messages.empty()) Messages.Messages.reserve(64);   // who has one mostly has many
    Messages.AddMessage(std::move(text), line, msgInformation, column).Category = CategoryOf(metric);
}

void TLWQMetricsHandler::Add(TLWQMetric metric, std::wstring&& text, const TLWBaseTokenizer& at) {
    Add(metric, std::move(text), at.GetLineNr(), at.GetTokenPos());
}

void TLWQMetricsHandler::Add(TLWQMetric metric, std::wstring&& text, const TCodeItem& at) {
    Add(metric, std::move(text), at.LineNr + 1, at.ItemStartPos);
}

void TLWQMetricsHandler::ClearMessages() {
    TExplorerMetricsHandler::ClearMessages();
    LastRoutine = nullptr;
    LastLine = nullptr;
    Nameless.clear();
}

// TStack.Push.Grow. While the module is being parsed, an implementation knows the name of its class, not yet the class.
static std::wstring PathOf(const TCodeItem& item) {
    std::wstring location = item.GetScopedName();
    for (auto* parent = item.Parent; parent; parent = parent->Parent) {
        if (parent->Kind == ckModule || parent->Kind == ckNameSpace) break;
        if (!parent->Name.empty()) location = parent->GetScopedName() + L"." + location;
    }
    return location;
}

const std::wstring& TLWQMetricsHandler::LocationOf(const TProcItem& routine) {
    if (std::exchange(LastRoutine, &routine) != &routine) LastLocation = PathOf(routine);
    return LastLocation;
}

// Tokens

static std::wstring_view WithoutSigns(std::wstring_view comment) {
    const size_t signs = comment[0] == '{' ? 1 : 2;
    const bool untilLineEnd = comment[1] == '/';
    comment.remove_prefix(signs);
    if (!untilLineEnd) comment.remove_suffix(signs);
    return comment.substr(std::ranges::find_if(comment, [](wchar_t c) { return c > ' '; }) - comment.begin());
}

void TLWQMetricsHandler::ScanComment(const TLWBaseTokenizer& at) {
    if (!Wants(mtTODOItems)) return;
    static constexpr std::wstring_view todo = L"TODO";
    const auto comment = WithoutSigns(at.TokenText());
    if (!StartsText(todo, comment)) return;
    const wchar_t next = comment.size() > todo.size() ? comment[todo.size()] : L' ';
    if (next > ' ' && next != '-' && next != ':') return;
    std::wstring text = TrimRight(comment);
    std::ranges::replace_if(
        text, [](wchar_t c) { return c < ' '; }, L' ');
    Nameless.push_back(Messages.Messages.size());
    Add(mtTODOItems, std::move(text), at);
}

// "with Canvas, Font" of "with Canvas, Font do begin"
static std::wstring WithStatement(std::wstring_view line) {
    const std::wstring text(line);
    TPascalTokenizer tokens(text);
    tokens.AllowInvalid = true;
    while (tokens.NextToken() != tkEnd)
        if (tokens.TokenKind == tkWord && SameText(tokens.TokenText(), L"do"))
            return Trim(TextBetween({.At = text.data()}, tokens.Start));
    return Trim(text);
}

// Else a body has swallowed the next routine: the branches of a conditional had a "begin" each.
static bool IsOperand(const TLWBaseTokenizer& at) {
    const wchar_t before = at.Before.At[-1];
    return before == '=' || before == '(' || before == ',';
}

// Every word in a body is asked, so the first letter decides about nearly all of them.
static bool IsWord(std::wstring_view word, std::wstring_view wanted) {
    return word.size() == wanted.size() && (word[0] | 0x20) == wanted[0] && SameText(word, wanted);
}

void TLWQMetricsHandler::ScanIdentifier(const TProcItem& routine, const TLWBaseTokenizer& at) {
    static constexpr std::wstring_view with = L"with", procedure = L"procedure", function = L"function";
    const auto word = at.TokenText();
    if (InAssembler)
        InAssembler = !IsWord(word, L"end");
    else if (IsWord(word, L"asm"))
        InAssembler = true;
    else if (IsWord(word, with))
        AddWithStatement(routine, at);
    else if (IsWord(word, procedure) || IsWord(word, function))
        AddAnonymousMethod(at);
}

void TLWQMetricsHandler::AddWithStatement(const TProcItem& routine, const TLWBaseTokenizer& at) {
    if (!Wants(mtWithStatements)) return;
    const auto statement = WithStatement(at.CurrentLine().substr(size_t(at.GetTokenPos() - 1)));
    Add(mtWithStatements, Format(L"%s (%s)", statement, LocationOf(routine)), at);
}

void TLWQMetricsHandler::AddAnonymousMethod(const TLWBaseTokenizer& at) {
    if (Wants(mtAnonymousMethods) && IsOperand(at)) Add(mtAnonymousMethods, L"Anonymous method", at);
}

static bool IsPlainInteger(std::wstring_view number) {
    return std::ranges::all_of(number, [](wchar_t c) { return c >= '0' && c <= '9'; });
}

// Everybody knows what 0 and 1 stand for.
static bool IsMagic(std::wstring_view number, TSourceLanguageKind language) {
    if (IsPlainInteger(number)) return number.size() > 1 || number[0] > '1';
    if (language == lanCSharp) return true;
    if (number.starts_with(L'$')) {
        const auto digits = number.substr(std::min(number.size(), number.find_first_not_of(L"$0")));
        return !digits.empty() && digits != L"1";
    }
    const auto mantissa = number.substr(0, number.find_first_of(L"eE"));
    return mantissa.find_first_not_of(L"0.") != mantissa.npos;
}

void TLWQMetricsHandler::AddToken(TLWQMetric metric, const TProcItem& routine, const TLWBaseTokenizer& at) {
    if (InAssembler || routine.IsPureAsmProc) return;   // nothing there can become a constant
    static constexpr std::wstring_view in = L" in ";
    auto& location = LocationOf(routine);
    std::wstring text;
    text.reserve(at.TokenText().size() + in.size() + location.size());   // there are many
    text.append(at.TokenText()).append(in).append(location);
    Add(metric, std::move(text), at);
}

void TLWQMetricsHandler::ScanNumber(const TProcItem& routine, const TLWBaseTokenizer& at) {
    if (Wants(mtMagicNumbers) && IsMagic(at.TokenText(), Language)) AddToken(mtMagicNumbers, routine, at);
}

bool TLWQMetricsHandler::IsLineExcluded(const TLWBaseTokenizer& at) {
    if (std::exchange(LastLine, at.Start.LineStart) != at.Start.LineStart)
        LastLineExcluded = Strings.LineRejected(at.CurrentLine());
    return LastLineExcluded;
}

void TLWQMetricsHandler::ScanString(const TProcItem& routine, const TLWBaseTokenizer& at) {
    if (!Wants(mtHardCodedStrings) || Strings.StringRejected(at.TokenText()) || IsLineExcluded(at)) return;
    AddToken(mtHardCodedStrings, routine, at);
}

// The whole module

void TLWQMetricsHandler::AnalyzeModule(TModuleItem& module, const std::wstring& text) {
    if (Language != lanCSharp && Wants(mtClassInterface)) {
        for (auto* type : module.AllItems())
            if (ClassKinds.Has(type->Kind)) CheckSections(static_cast<TClassItem&>(*type));
    }
    CheckItem(module);
    CheckLines(text);
    NameEntities(module);
}

// A section is void when nothing of its own follows it, also nothing that has no item.
void TLWQMetricsHandler::CheckSections(const TClassItem& type) {
    static constexpr TCodeItems types = ClassKinds + DelegateKinds + TCodeItems{ckEnum, ckUnhandledType};
    TCodeItemKind following = ckNone;
    for (auto child = type.Children.rbegin(); child != type.Children.rend(); ++child) {
        auto& item = **child;
        if (item.Kind == ckVisibility) {
            if (following == ckNone && !static_cast<TVisibilityItem&>(item).HoldsMore)
                Add(mtClassInterface, Format(L"void %s visibility", item.GetDeclaration()), item);
            following = ckNone;
        } else if (item.Kind == ckCodeSection) {
            auto& section = static_cast<TCodeSectionItem&>(item);
            const bool ofTypes = section.SectionKind == cskType;
            if (section.HoldsMore || (ofTypes ? types.Has(following) : following == ckField))
                following = ckCodeSection;
            else
                Add(mtClassInterface, Format(L"void %s section", item.GetDeclaration()), item);
        } else
            following = item.Kind;
    }
}

// nullptr: it is none, or implements one. By its kind, since every item is asked.
static TProcItem* AsRoutine(TCodeItem& item) {
    static constexpr TCodeItems routines{ckProcedure, ckMethod, ckMethodImpl};
    if (!routines.Has(item.Kind)) return nullptr;
    auto& routine = static_cast<TProcItem&>(item);
    return routine.DeclRef ? nullptr : &routine;
}

void TLWQMetricsHandler::CheckItem(TCodeItem& item) {
    static constexpr TCodeItems mayWrap = ClassKinds + TCodeItems{ckUses, ckUnhandledType, ckVariantSection};
    if (auto* routine = AsRoutine(item)) CheckRoutine(*routine);
    const bool wrapped = item.LineNr >= 0 && item.LineNr < item.GetHeaderEndLine() && !mayWrap.Has(item.Kind);
    if (wrapped && Wants(mtWrappedDeclaration))
        Add(mtWrappedDeclaration, Format(L"Wrapped: %s %s", KindCaption(item.Kind, Language), item.Name), item);
    for (auto& child : item.Children)
        CheckItem(*child);
}

static int LineCount(const TProcItem& body) {
    if (body.IsCSharp() && body.BlockPos) return body.BlockPos->CloseLine - body.BlockPos->OpenLine + 1;
    return body.GetBodyEndLine() - body.LineNr + 1;
}

static bool PartsParameters(wchar_t c) { return c == ',' || c == ';'; }

// Commas inside brackets part none: Map<int, string> names. Nor do those in comments and strings.
static int ParamCount(const std::wstring& parameters, TSourceLanguageKind language) {
    auto tokens = CreateCodeTokenizer(parameters, language);
    tokens->SkipKinds = {tkComment, tkDirective};
    if (tokens->NextToken() == tkEnd) return 0;
    int count = 1, depth = 0;
    for (; tokens->TokenKind != tkEnd; tokens->NextToken()) {
        if (tokens->TokenKind != tkSymbol) continue;
        for (wchar_t c : tokens->TokenText()) {
            if (c == '<' || c == '(' || c == '[') depth++;
            if (c == '>' || c == ')' || c == ']') depth--;
            if (depth == 0 && PartsParameters(c)) count++;
        }
    }
    return count;
}

void TLWQMetricsHandler::CheckRoutine(TProcItem& routine) {
    auto& body = routine.ImplOrSelf();
    const auto report = [&](TLWQMetric metric, const wchar_t* format, int count) {
        if (Wants(metric)) Add(metric, Format(format, count, LocationOf(routine)), routine);
    };
    const int lines = LineCount(body);
    if (lines >= Settings.LongMethod) report(mtLongMethods, L"%d lines: %s", lines);

    const bool isForward = routine.HasDirective(pdForward);
    const std::wstring& parameters = isForward ? body.Parameters : routine.Parameters;
    if (std::ranges::count_if(parameters, PartsParameters) + 1 >= Settings.LongParams) {   // most have fewer
        const int params = ParamCount(parameters, Language);
        if (params >= Settings.LongParams) report(mtLongParams, L"%d params in %s", params);
    }

    if (Language == lanCSharp) return;
    const auto nested = std::ranges::count_if(body.Children, [](auto& child) { return AsRoutine(*child); });
    if (nested > Settings.NestedProcs) report(mtNestedProcs, L"%d nested procedures in %s", int(nested));
}

static bool IsBreak(wchar_t c) { return c == '\n' || c == '\r'; }

namespace {
struct TBreaks {
    int Count = 0;   // a CR LF is one
    int Lone = 0;    // a CR without its LF, or an LF without its CR

    // From the second character on. Each break is seen at its LF, a lone CR at the character behind it: after the last
    // one stands a zero. Without branches, since this reads all of the text.
    void Add(const std::wstring& text, size_t from, size_t to) {
        int count = 0, lone = 0;
        for (size_t i = from; i < to; i++) {
            const int isLf = text[i] == '\n', isAfterCr = text[i - 1] == '\r';
            count += isLf | isAfterCr;
            lone += isLf ^ isAfterCr;
        }
        Count += count;
        Lone += lone;
    }
};
}

// A line that is too long fills at least one block, and few blocks are without a break. Only those are looked at.
void TLWQMetricsHandler::CheckLines(const std::wstring& text) {
    const auto width = size_t(Settings.LongLine);
    const size_t block = (width + 1) / 2;
    const int first = text.starts_with(L'\n');
    TBreaks breaks{first, first};
    size_t at = 1;
    while (at + block <= text.size()) {
        const size_t next = at + block;
        const int line = breaks.Count + 1;
        breaks.Add(text, at, next);
        if (breaks.Count >= line) {
            at = next;
            continue;
        }
        size_t start = at;
        while (start > 0 && !IsBreak(text[start - 1]))
            start--;
        const auto end = size_t(std::find_if(text.begin() + next - 1, text.end(), IsBreak) - text.begin());
        if (end - start > width) AddLongLine(line, int(end - start));
        at = end + size_t(text[end] == '\r');
    }
    breaks.Add(text, at, text.size() + 1);
    if (!breaks.Lone) return;
    for (auto warning : {L"Irregular line breaks detected", L"Use pop up menu | \"Repair\" to normalize line breaks"})
        Messages.AddMessage(warning, 0, msgWarning).Category = IrregularLineBreaks;
}

void TLWQMetricsHandler::AddLongLine(int line, int length) {
    if (!Wants(mtLongLines)) return;
    Nameless.push_back(Messages.Messages.size());
    Add(mtLongLines, Format(L"%d columns", length), line, length);
}

void TLWQMetricsHandler::NameEntities(TModuleItem& module) {
    for (const size_t i : Nameless) {
        if (i == Messages.Messages.size()) return;   // there were too many
        auto& message = Messages.Messages[i];
        auto* entity = FindChildItemAt(module, message.Line - 1, message.Column - 1);
        if (entity && !entity->Name.empty()) message.Text += L" (" + entity->Name + L")";
    }
}
