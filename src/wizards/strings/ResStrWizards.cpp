#include "wizards/strings/ResStrWizards.h"
#include "engine/csharp/CSharpEditor.h"
#include "engine/csharp/LocalVariables.h"
#include "engine/editor/PrologEditor.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/services/DataTypes.h"
#include "sourcemodel/tokens/CSharpTokenizer.h"
#include "wizards/strings/ResStrScopeForm.h"
#include "wizards/strings/StringDeclarations.h"

static std::wstring NameFor(const TLines& source, const TTextRange& token, const std::wstring& name) {
    const auto line = source[size_t(token.Start.Line)].substr(0, size_t(token.Start.Column)) +
                      source[size_t(token.End.Line)].substr(size_t(token.End.Column));
    return SeparatedName(line, size_t(token.Start.Column), size_t(token.Start.Column), name);
}

// Pascal

// While a dialog is open the module may be parsed anew, so nothing here keeps an item across it.
class TPascalStringConverter {
public:
    TPascalStringConverter(TPascalModuleEditor& editor, TSectionType type)
        : Editor(editor), Source(ReadSource(editor, emChange)) {
        Data.SectionType = type;
    }

    void Execute() {
        Data.Token = StringTokenAtCursor(Editor, Source, Data.SectionType);
        Data.UsedNames.Add(Source, lanPascal);
        Data.Identifier = Data.UsedNames.Unique(
            ResStrOptions().MakeIdentifier(Data.Token.Text, Data.SectionType, Editor.GetModule().Name),
            Data.Token.Text);
        Data.AllowedScopes = AllowedScopes();
        if (!EditResStrScope(Data)) return;

        if (!IsModuleAs(Editor, Source)) throw EZERavuvException(ChangedMeanwhile(Editor) + L" Please try again");
        if (Data.Scope == risFile && IsModuleOf(Editor, Data.FileName)) Data.Scope = risModuleInterface;
        const TStringConstants constant{{Data.Identifier, Data.Token.Text}};
        if (Data.Scope == risFile)
            TStringUnit(Data.FileName, Data.SectionType).DeclareFor(Editor, constant, smNone, [&] { ReplaceToken(); });
        else
            Convert(StringDeclarations(constant, Editor.Options.BlockIndention));
    }

private:
    const TTextPos& Start() const { return Data.Token.Range.Start; }

    TSet<TIdentifierScope> AllowedScopes() const {
        auto& module = Editor.GetModule();
        const bool isUnit = module.ModuleType == mtUnit;
        if (isUnit && Start().Line < module.ImplLineNr) return risModuleInterface;
        TSet<TIdentifierScope> scopes{risModuleImplementation, risFile};
        scopes.Set(risModuleInterface, isUnit);
        scopes.Set(risLocal, RoutineAround() != nullptr);
        return scopes;
    }

    // The routine whose statements have the token.
    TProcItem* RoutineAround() const {
        for (auto* item = Editor.GetModule().FindItemAt(Start().Line, Start().Column); item; item = item->Parent) {
            auto* routine = dynamic_cast<TProcItem*>(item);
            if (!routine) continue;
            const bool isInBody = !routine->ImplRef && routine->BeginPos > 0 && Start().Line >= routine->GetBeginLine();
            return isInBody ? routine : nullptr;
        }
        return nullptr;
    }

    void Convert(const TLines& declaration) {
        std::optional<TDeclarationPlace> place;
        if (Data.Scope != risLocal)
            place = FindDeclarationPlace(Source, Data.SectionType,
                                         Data.Scope == risModuleInterface ? mpInterface : mpImplementation, Start());
        TEditBracket edit(Editor);
        if (place)
            InsertDeclarations(Editor, *place, Data.SectionType, declaration);
        else if (auto* routine = RoutineAround())
            Editor.InsertLocalDeclaration(*routine, Data.SectionType == stConst ? cskConst : cskResourceString,
                                          Unindented(declaration));
        ReplaceToken();
    }

    // The engine indents local declarations itself.
    TLines Unindented(TLines lines) const {
        OutdentLines(lines, Editor.Options.BlockIndention, Editor.Options.IndentWidth());
        return lines;
    }

    // All that was inserted stands before the token: it is as far from the end as ever.
    void ReplaceToken() {
        auto now = [&](TTextPos pos) {
            const int line = pos.Line + Editor.LineCount() - int(Source.size());
            const auto length = Source[size_t(pos.Line)].size();
            return TTextPos{line, pos.Column + int(Editor.GetSourceLine(line).size()) - int(length)};
        };
        auto& [start, end] = Data.Token.Range;
        Editor.ReplaceTextRange({now(start), now(end)}, NameFor(Source, Data.Token.Range, Data.Identifier));
    }

    TPascalModuleEditor& Editor;
    const TLines Source;
    TResStrScopeData Data;
};

static void ConvertPascalString(TModuleEditor& editor, TSectionType type) {
    TPascalStringConverter(dynamic_cast<TPascalModuleEditor&>(editor), type).Execute();
}

void TCurTokenResStrWizard::Execute() { ConvertPascalString(Editor, stResourceString); }

// C#

// An expression has the type of its widest value.
static std::wstring CSharpTypeOf(const std::wstring& expression) {
    static constexpr const wchar_t* types[] = {L"char",  L"int",    L"uint",    L"long",  L"ulong",
                                               L"float", L"double", L"decimal", L"string"};
    enum { Char, Int, UInt, Long, ULong, Float, Double, Decimal, String };
    static constexpr int ofNumbers[] = {Int, Int, Long, UInt, ULong, Double, Float, Decimal};   // by TCSharpNumberType
    std::optional<int> widest;
    TCodeReader reader(SplitLines(expression), lanCSharp);
    while (reader.Next() != tkEnd) {
        const auto token = reader.Token();
        if (reader->TokenKind == tkString)
            widest = std::max<int>(widest.value_or(0), token[0] == L'\'' ? Char : String);
        if (reader->TokenKind == tkNumber) widest = std::max(widest.value_or(0), ofNumbers[CSharpNumberType(token)]);
    }
    return types[widest.value_or(Int)];
}

// The class whose members can be used where the token stands.
static TClassItem& ClassAround(const TModuleEditor& editor, const TTextPos& pos) {
    for (auto* item = editor.GetModule().FindItemAt(pos.Line, pos.Column); item; item = item->Parent) {
        const bool isInside = item->Kind == ckClass && item->BlockPos &&
                              TTextPos{item->BlockPos->OpenLine, item->BlockPos->OpenColumn} < pos;
        if (isInside) return static_cast<TClassItem&>(*item);
    }
    throw EError(L"No containing class found to insert const into.");
}

// The engine moves lines, but no columns: the braces of types may stand behind the token in its line.
static void MoveBraces(TCodeItem* type, const TTextRange& token, const std::wstring& name) {
    const int delta = token.Start.Column + int(name.size()) - token.End.Column;
    for (; type && type->BlockPos; type = type->Parent) {
        auto& block = *type->BlockPos;
        if (block.CloseLine == token.End.Line) block.CloseColumn += delta;
        if (type->EndLineValue == token.End.Line) type->EndPos += delta;
    }
}

// A parameter or variable of its name would hide the constant.
static std::wstring NameAt(const TModuleEditor& editor, TTextPos pos, const TFieldItem& constant) {
    for (auto* item = editor.GetModule().FindItemAt(pos.Line, pos.Column); item; item = item->Parent) {
        auto* method = dynamic_cast<const TProcItem*>(item);
        if (!method) continue;
        const auto names = CSharpNamesAt(editor.Lines(), *method, pos);
        const bool isHidden = std::ranges::find(names, constant.Name) != names.end();
        return isHidden ? constant.GetOwnerItemName() + L"." + constant.Name : constant.Name;
    }
    return constant.Name;
}

static void ConvertCSharpConst(TCustomCSModuleEditor& editor) {
    TEditBracket edit(editor);
    const auto token = StringTokenAtCursor(editor, editor.Lines(), stConst);
    editor.CheckNotDesigned(FindChildItemAt(editor.GetModule(), token.Range.Start.Line, token.Range.Start.Column));
    auto& type = ClassAround(editor, token.Range.Start);
    TUsedNames used;
    used.Add(editor.Lines(), lanCSharp);

    TFieldItem field;
    field.DetachedOwner = &type;
    field.Name = ResStrOptions().MakeIdentifier(token.Text, stConst, editor.GetModule().Name);
    if (!CSharp().Validator().IsValidName(ckField, field.Name)) field.Name = L"defaultName";
    field.Name = used.Unique(field.Name, token.Text);
    field.FieldKind = fkConst;
    field.Visibility = scPublic;
    field.SetDataName(CSharpTypeOf(token.Text));
    field.Initializer = token.Text;
    TLWQPrologEditor prolog(editor, field);
    if (!field.Edit()) return;

    prolog.Reformat(0);
    const auto name = NameFor(editor.Lines(), token.Range, NameAt(editor, token.Range.Start, field));
    MoveBraces(&type, token.Range, name);
    editor.ReplaceTextRange(token.Range, name);
    editor.AddMethodFromInfo(type, field, prolog.GetPrologLines());
}

void TConvertConstWizard::Execute() {
    if (auto* csharp = dynamic_cast<TCustomCSModuleEditor*>(&Editor))
        ConvertCSharpConst(*csharp);
    else
        ConvertPascalString(Editor, stConst);
}
