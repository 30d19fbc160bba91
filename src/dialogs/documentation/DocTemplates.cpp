/*
 * Fills documentation templates with the names and types of an entity and writes them into a memo.
 * TDocMacros collects the values and answers the macros by name, each value between two marks.
 * TDocToolsEditor lends the memo's lines to the general command that surrounds a selection with a
 * template. When that command asks for the template, the marks are removed, and the values are
 * escaped if the template has tags. The memo gets the result only after that, so a cancelled
 * choice leaves its text alone.
 */
#include "dialogs/documentation/DocTemplates.h"
#include "dialogs/documentation/ReferenceForm.h"
#include "engine/editor/ModuleEditor.h"
#include "engine/editor/TemplateCommands.h"
#include "engine/text/MemoEditor.h"
#include "rtl/system/DateText.h"
#include "rtl/text/Chars.h"
#include "rtl/text/Format.h"
#include "shared/xml/XmlEntities.h"
#include "sourcemodel/languages/KindCaptions.h"
#include "sourcemodel/languages/Languages.h"
#include "sourcemodel/model/Types.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/services/ParamLists.h"

// Values

static std::wstring ParametersOf(const TCodeItem& item) {
    // Properties give their index parameters. An entity of none of these types gives an empty
    // text.
    if (auto* property = dynamic_cast<const TPropertyItem*>(&item)) return property->ArrayStr;
    if (auto* delegate = dynamic_cast<const TDelegateItem*>(&item)) return delegate->Parameters;
    auto* routine = dynamic_cast<const TProcItem*>(&item);
    return routine ? std::wstring(routine->Parameters) : std::wstring();
}

TDocMacros::TDocMacros(const TCodeItem& item)
    : Kind(item.Kind), Language(item.GetLanguageKind()), ModuleName(item.GetModuleFileName()),
      Visibility(item.GetLanguage().VisibilityToText(item.Visibility)), MemberName(item.Name),
      Parameters(ParametersOf(item)) {
    // A type stands for itself, a member for its owner. If the owner is no type either, as for a
    // global routine, ClassName stays empty, and "location" relies on that.
    const auto* type = ClassKinds.Has(item.Kind) ? &item : item.GetOwnerItem();
    if (type && ClassKinds.Has(type->Kind)) ClassName = type->Name;
    auto* member = dynamic_cast<const TMemberItem*>(&item);
    auto* method = dynamic_cast<const TMethodItem*>(&item);
    // For a message handler TypeName stays empty.
    if (member && !(method && method->GetBindingKind() == bkMessage)) TypeName = member->GetDataName();
    // Walks outwards and inserts at the front, so the outermost name comes first: TOuter, TInner,
    // Run. The module is left out, and so are owners that are no name scope, but the entity's own
    // name is always in.
    for (auto* around = &item; around && around->Kind != ckModule; around = around->GetOwnerItem())
        if (NameScopeKinds.Has(around->Kind) || around == &item) Path.insert(Path.begin(), around->Name);
}

void TDocMacros::SetName(const std::wstring& name) {
    // A type is its own class, so both names have to change together.
    MemberName = name;
    if (ClassKinds.Has(Kind)) ClassName = name;
}

// Around each value, until it is known what it stands in.
static constexpr wchar_t ValueStart = 0xE000, ValueEnd = 0xE001;
// The marks are private use characters of Unicode, which ordinary names don't contain.
// WithoutMarks must take them out before the text reaches the memo.
static std::wstring Marked(const std::wstring& value) { return ValueStart + value + ValueEnd; }

// In a text with tags "List<int>" would be one more tag, and compilers reject the comment.
static bool HasTags(std::wstring_view text) {
    bool inValue = false;
    // Stops one short of the end, since a tag needs a character after its "<".
    for (size_t i = 0; i + 1 < text.size(); i++) {
        if (text[i] == ValueStart || text[i] == ValueEnd) inValue = text[i] == ValueStart;
        // ">|<" marks the caret in a template, so the "<" in ">|<Name" opens no tag. In "a < b"
        // there is none either, because a blank follows.
        const bool isCaret = text.substr(i > 1 ? i - 2 : 0).starts_with(L">|<");
        if (!inValue && text[i] == L'<' && !isCaret && (IsIdentStart(text[i + 1]) || text[i + 1] == L'/')) return true;
    }
    return false;
}

// Only what stands between marks is escaped; the template's own tags pass unchanged.
static std::wstring WithoutMarks(std::wstring_view text, bool escapes) {
    std::wstring plain;
    while (!text.empty()) {
        const size_t start = std::min(text.find(ValueStart), text.size());
        plain += text.substr(0, start);
        text.remove_prefix(start);
        if (text.empty()) break;
        // Without an end mark the value reaches to the end of the text.
        const size_t end = std::min(text.find(ValueEnd), text.size());
        const auto value = text.substr(1, end - 1);
        plain += escapes ? XmlEscape(value, false) : std::wstring(value);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return plain;
}

// Macros

static std::wstring ParameterList(const TDocMacros& entity) {
    static constexpr const wchar_t* format = L"system.Parameter_Format";
    const auto each = Templates().FindTemplate(tsDocumentation, format, entity.Language);
    // The format is itself a template, applied once for each parameter. Its absence is an error,
    // unlike parameters that can't be parsed, which give an empty list.
    if (!each) throw EZERavuvException(Format(L"Missing template: %s", format));
    TParamList list(entity.Language);
    try {
        list.Parse(entity.Parameters);
    } catch (const EError&) {   // the user has not finished them
        return {};
    }
    TLines lines;
    // Names and types are marked one by one, not the list as a whole, so that tags in the format
    // still count as tags.
    for (auto& param : list.Items)
        lines.push_back(TrimRight(Templates().ExpandMacros(
            each->Prefix, {{L"param_name", Marked(param.Name)}, {L"param_type", Marked(param.TypeName)}})));
    return JoinStrings(lines, L"\r\n");
}

std::optional<std::wstring> TDocMacros::Resolve(std::wstring_view name) const {
    // Pointers to the fields, so the values are those of the moment of the call, including what
    // the dialog has set since construction.
    const std::pair<const wchar_t*, const std::wstring*> values[] = {
        {L"modulename", &ModuleName}, {L"visibility", &Visibility}, {L"classname", &ClassName},
        {L"membername", &MemberName}, {L"parameters", &Parameters}, {L"typename", &TypeName},
    };
    for (auto& [macro, value] : values)
        if (SameText(name, macro)) return Marked(*value);
    // Its values are marked already.
    if (SameText(name, L"_parameter_list_")) return ParameterList(*this);
    if (SameText(name, L"_select_entity_")) return Marked(SelectEntityLink(Language, ModuleName, Path));
    // Gives "TFoo.Run" for a member, "TFoo" for the type itself and "Run" where there is no type
    // around.
    if (SameText(name, L"location")) {
        if (ClassName.empty()) return Marked(MemberName);
        return Marked(ClassKinds.Has(Kind) ? ClassName : ClassName + L"." + MemberName);
    }
    if (SameText(name, L"date")) return ShortDate(Clock().Now());
    if (SameText(name, L"time")) return ShortTime(Clock().Now());
    return {};
}

std::wstring TDocMacros::DefaultTemplate() const {
    const std::wstring general = L"system.Default_Template";
    auto exists = [this](const std::wstring& name) {
        return Templates().FindTemplate(tsDocumentation, name, Language).has_value();
    };
    // All kinds of types share the template of classes, and the implementation of a method uses
    // that of its declaration.
    auto kind = Kind;
    if (ClassKinds.Has(Kind)) kind = ckClass;
    if (Kind == ckMethodImpl) kind = ckMethod;
    if (kind == ckNone) return general;
    // The Pascal caption serves every language, so the name of a template doesn't depend on the
    // language, only the search for it does.
    auto caption = std::wstring(KindCaption(kind, lanPascal));
    std::erase_if(caption, [](wchar_t c) { return c <= L' '; });
    const auto own = general + L"." + caption;
    // From the most special to the most general: the kind's ".void" template for a routine without
    // a result, then that of the kind, then the general one, which is returned without a check
    // that it exists.
    const bool isVoid = (kind == ckProcedure || kind == ckMethod) && DataTypeOfName(Language, TypeName) == dtVoid;
    if (isVoid && exists(own + L".void")) return own + L".void";
    return exists(own) ? own : general;
}

// Writing them

namespace {
// The caret moves in lines that the memo hasn't got yet.
class TMemoCaret : public TMemoEditorInterface {
public:
    using TMemoEditorInterface::TMemoEditorInterface;
    // Stays empty until the command moves the caret, and until then the memo's own position
    // counts.
    std::optional<TTextPos> Caret;
    std::optional<TTextPos> GetCursorPos() override { return Caret ? Caret : TMemoEditorInterface::GetCursorPos(); }
    void SetCursorPos(TTextPos at) override { Caret = at; }
};

class TDocToolsEditor : public TModuleEditor {
public:
    // The base receives addresses of members that are constructed after it, so its constructor may
    // store them but not use them.
    TDocToolsEditor(TMemo& memo, const TDocMacros& macros, std::optional<TScreenPoint> point)
        : TModuleEditor(&Text, &Writer), Memo(memo), Macros(macros), Point(point), Caret(memo) {
        Text.ModuleType = mtUnknown;
        Text.SetLanguage(&LanguageOfKind(macros.Language));
        EditorInterface = &Caret;
        Source = SplitLines(*memo.Text);
        // An empty memo, or one that ends with a line break, has a last empty line where the caret
        // can stand: "a" and a break give two lines.
        if (Source.empty() || memo.Text->ends_with(L'\n')) Source.emplace_back();
    }
    void Insert(const std::wstring& name) {
        SurroundWithTemplate(*this, name, {});
        Memo.Type(JoinStrings(Source, L"\r\n"));
        // Only now, as the position may lie in lines that the memo has just received.
        if (Caret.Caret) Memo.SetCaretPos(*Caret.Caret);
    }
    bool RunLanguageBlockWizard(const std::wstring& name, const TDictionary& macros, TSurroundTemplateData& data,
                                const TTextRange&) override {
        TTemplateRequest request{tsDocumentation, Macros.Language, macros, Point,
                                 [this](auto& macro) { return Macros.Resolve(macro); }};
        // Without a name the user chooses, at the given point.
        const bool isChosen = name.empty() ? Templates().SelectTemplate(request, data)
                                           : Templates().ApplyTemplate(name, request, data);
        // Leaves Insert before it types anything.
        if (!isChosen) throw EAbort();
        // Both halves are examined together: a tag that opens in the prefix calls for escaping in
        // the postfix too.
        const bool escapes = HasTags(data.Prefix + data.Postfix);
        data.Prefix = WithoutMarks(data.Prefix, escapes);
        data.Postfix = WithoutMarks(data.Postfix, escapes);
        return true;
    }

private:
    TMemo& Memo;
    const TDocMacros& Macros;
    const std::optional<TScreenPoint> Point;
    TMemoCaret Caret;
    TModuleItem Text;
    TLines Source;
    // Works on Source by reference, so it has to be declared after it.
    TStringsSynchronizer Writer{Source};
};
}

void InsertDocTemplate(TMemo& memo, const TDocMacros& macros, const std::wstring& name,
                       std::optional<TScreenPoint> point) {
    // If the user cancels, the exception also skips the focus.
    TDocToolsEditor(memo, macros, point).Insert(name);
    memo.SetFocus();
}

TScreenPoint CaretOnScreen(const TMemo& memo) {
    const auto caret = memo.CaretPos();
    // The last of these lines is the part of the caret's line before the caret, and its width
    // gives the horizontal place.
    const auto before = SplitLines(memo.Text->substr(0, size_t(memo.Selection->End)));
    const auto size = Desktop->Measure(before.empty() ? L"" : before.back(), memo.Font);
    const auto bottom = Desktop->Below(memo);
    const int height = memo.Bounds->Height, top = bottom.Y - height;
    // Kept within the memo: the third line at 16 per line ends 48 below the top, but in a memo 40
    // high the point is at 40.
    return {bottom.X + std::min(size.Width, memo.Bounds->Width),
            top + std::min((caret.Line + 1) * size.Height, height)};
}
