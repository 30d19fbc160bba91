#include "sourcemodel/parsers/ModuleParser.h"
#include "sourcemodel/tokens/CodeText.h"
#include <algorithm>

template <class T> TModuleParser<T>::TModuleParser(TModuleExplorer& explorer, const std::wstring& text)
    : T(text), Explorer(explorer) {
    this->SkipKinds = {tkComment};
    if (T::Language == lanCSharp) this->SkipKinds = {tkComment, tkDirective};
    this->SeparateNumbers = this->AllowInvalid = true;
    Metrics.PrepareTokenizer(*this);
}

template <class T> TTokenKind TModuleParser<T>::NextToken() {
    if (this->TokenKind == tkWord && !AttributeDepth) ClearProlog();
    TokenCount++;
    if (TokenCount % 2048 == 0 && Explorer.OnQueryAbort && Explorer.OnQueryAbort(this->Here.Line))
        throw EParseAborted();
    this->Before = this->Here;
    do {
        int lastLine = this->Here.Line;
        this->ReadToken();
        // What stands above the first entity of a C# file with a blank line between them is about the file.
        const bool partsComment = Settings.EmptyLineUnassociatesComment || IsInFileHead();
        if (partsComment && this->Start.Line > lastLine + 1) CommentLine = -1;
        switch (this->TokenKind) {
        case tkWord: break;
        case tkSymbol: Symbol(); break;
        case tkComment: Comment(); break;
        case tkDirective: DirectiveInProlog(); break;
        case tkInvalid: Invalid(); [[fallthrough]];
        case tkEnd: ClearProlog(); break;
        default:
            if (!AttributeDepth) ClearProlog();
        }
    } while (this->SkipKinds.Has(this->TokenKind));
    if (CurrentBody) TellMetrics();
    return this->TokenKind;
}

template <class T> void TModuleParser<T>::DirectiveInProlog() {
    const auto text = T::Language == lanCSharp ? Trim(this->TokenText().substr(1)) : std::wstring();
    FollowCondition(text.starts_with(L"if") - text.starts_with(L"endif"));
    const wchar_t* end = this->Here.At;
    Directive();
    if (this->Here.At != end) FollowCondition(-1);   // it has passed over the other branches
}

// Attributes may depend on a condition. That belongs to the declaration as they do, and so does the comment above it.
template <class T> void TModuleParser<T>::FollowCondition(int step) {
    if (step > 0 && AttributeLine < 0 && !Condition.Depth) Condition = {0, this->Start.Line - 1, CommentLine};
    if (AttributeLine < 0) CommentLine = -1;
    if (Condition.Line < 0) return;
    Condition.Depth += step;
    if (Condition.Depth) return;
    if (AttributeLine > Condition.Line) {
        AttributeLine = Condition.Line;
        CommentLine = Condition.CommentLine;
    }
    Condition = {};
}

template <class T> void TModuleParser<T>::Symbol() {
    if (this->Is('[')) {
        if (!AttributeDepth && AttributeLine < 0) AttributeLine = this->Start.Line - 1;
        AttributeDepth++;
    } else if (this->Is(']')) {
        if (AttributeDepth) AttributeDepth--;
    } else if (this->Is(';')) {   // it ends any attribute, also one that lacks its "]"
        AttributeDepth = 0;
        ClearProlog();
    } else {
        const bool destructor = T::Language == lanCSharp && this->Is('~');
        if (!AttributeDepth && !destructor) ClearProlog();
    }
}

// A comment that nothing closes would hide all that follows, while the user only wants to write one.
template <class T> void TModuleParser<T>::Invalid() {
    AddMessage(msgError, L"Invalid token", this->Start);
    if (this->Here.Line == this->Start.Line || UnclosedCount == MaxUnclosed) return;
    UnclosedCount++;
    this->Here = this->Start;
    this->TakeLine(tkInvalid);
}

template <class T> void TModuleParser<T>::Comment() {
    const bool isRuler = std::ranges::none_of(this->TokenText(), IsIdentChar);   // below the name: //=======
    if (IsHeadline(this->TokenText()) || (isRuler && HeadlineEnd == this->Start.Line - 1)) {
        HeadlineEnd = this->Here.Line;
        CommentLine = -1;
        return Metrics.ScanComment(*this);
    }
    bool isSigned = this->TokenText().substr(*this->Start.At == '{' ? 1 : 2).starts_with(Settings.CommentSignature);
    bool belongs = CommentMode == camEnabled ||
                   (CommentMode != camDisabled && isSigned == (CommentMode == camSignOnly));
    if (CommentMode == camSignUnassociate && isSigned) CommentLine = -1;
    if (belongs && this->Start.FirstOnLine()) {
        if (CommentLine < 0) CommentLine = this->Start.Line - 1;
    } else if (CommentMode != camDisabled)
        NoteIrregularMetaData(this->Start.Line);
    Metrics.ScanComment(*this);
}

template <class T> void TModuleParser<T>::TellMetrics() {
    if (this->TokenKind == tkNumber)
        Metrics.ScanNumber(*CurrentBody, *this);
    else if (T::Language == lanCSharp)
        return;
    else if (this->TokenKind == tkWord)
        Metrics.ScanIdentifier(*CurrentBody, *this);
    else if (this->TokenKind == tkString)
        Metrics.ScanString(*CurrentBody, *this);
}

template <class T>
void TModuleParser<T>::AddMessage(TMessageKind kind, const std::wstring& text, int line, int column) {
    auto& messages = Explorer.Messages;
    if (messages.Messages.size() < MaxMessages) messages.AddMessageAt(text, line, kind, column);
}

template <class T> void TModuleParser<T>::AddPlainMessage(TMessageKind kind, std::wstring text, int line, int column) {
    auto& messages = Explorer.Messages;
    if (messages.Messages.size() < MaxMessages) messages.AddMessage(std::move(text), line, kind, column);
}

template <class T> int TModuleParser<T>::PrologLine() const {
    if (CommentLine < 0 || AttributeLine < 0) return std::max(CommentLine, AttributeLine);
    return std::min(CommentLine, AttributeLine);
}

template <class T> TClassItem* TModuleParser<T>::CurrentClass() const {
    return ClassKinds.Has(CurrentItem->Kind) ? static_cast<TClassItem*>(CurrentItem) : nullptr;
}

template <class T> void TModuleParser<T>::NoteIrregularMetaData(int line) {
    TClassItem* item = CurrentClass();
    if (!item) return;
    item->SetWarning(cwIrregularMetaData, true);
    if (!Settings.DetailedMetaDataHints) return;
    std::wstring text = L"Irregular Comment or Attribute in " + item->Name + L" in line " + std::to_wstring(line);
    AddPlainMessage(msgInformation, std::move(text), line, 1);
}

template <class T> void TModuleParser<T>::AddMetaDataHints() {
    if (Settings.DetailedMetaDataHints) return;
    for (auto& child : Module.Children) {
        if (!ClassKinds.Has(child->Kind) || !static_cast<TClassItem&>(*child).Warnings.Has(cwIrregularMetaData))
            continue;
        AddMessage(msgInformation, L"Irregular Comment or Attribute in " + child->Name, child->LineNr + 1,
                   child->ItemStartPos);
    }
}

template <class T> int TModuleParser<T>::IndentOf(const TCursor& cursor) {
    constexpr int tabWidth = 4;   // whatever it is there, sources mix tabs and blanks as if it were this
    int indent = 0;
    for (auto* at = cursor.LineStart; at < cursor.At; at++)
        indent += *at == '\t' ? tabWidth - indent % tabWidth : 1;
    return indent;
}

template <class T> bool TModuleParser<T>::IsLayoutAttribute(std::wstring_view attribute) {
    static constexpr std::wstring_view names[] = {L"StructLayout", L"ComImport", L"InterfaceType"};
    return std::ranges::any_of(names, [=](auto name) { return FindText(name, attribute) != attribute.npos; });
}

template <class T> bool TModuleParser<T>::RegionDirective(std::wstring_view text) {
    bool ends = SameText(text.substr(0, 9), L"ENDREGION");
    if (!ends && !SameText(text.substr(0, 6), L"REGION")) return false;
    if (TClassItem* item = CurrentClass()) item->SetWarning(cwRegion, true);
    if (LastRegionDirective && this->Start.At <= LastRegionDirective) return true;   // its line is read again
    LastRegionDirective = this->Start.At;
    if (!ends) {
        if (RegionDepth == MaxNesting) return true;
        RegionDepth++;
        CurrentRegion = &CurrentRegion->Add(RegionName(text.substr(6)), this->Start.Line - 1);
    } else if (CurrentRegion->Parent) {
        RegionDepth--;
        CurrentRegion->EndLine = this->Start.Line - 1;
        CurrentRegion = CurrentRegion->Parent;
    } else
        AddMessage(msgError, T::Language == lanCSharp ? L"Unmatched #endregion" : L"Unmatched $ENDREGION", this->Start);
    return true;
}

template <class T> void TModuleParser<T>::CloseRegions() {
    for (;; CurrentRegion = CurrentRegion->Parent) {
        CurrentRegion->EndLine = Module.GetEndLine();
        if (!CurrentRegion->Parent) return;
        AddMessage(msgError, T::Language == lanCSharp ? L"Unmatched #region" : L"Unmatched $REGION",
                   CurrentRegion->BeginLine + 1, 0);
    }
}

template <class T> void TModuleParser<T>::SyntaxError(std::wstring_view message) {
    std::wstring text(message), token(this->TokenText().substr(0, 200));
    AddMessage(msgError, text.empty() ? L"Unexpected token \"" + token + L"\"" : text, this->Start);
    throw EBadFormat();
}

template <class T> std::wstring TModuleParser<T>::CompressText(std::wstring_view code) {
    return Settings.CompressParams ? ::CompressText(code, T::Language) : OneLine(code, T::Language);
}

template class TModuleParser<TCSharpTokenizerHelper>;
template class TModuleParser<TPascalTokenizerHelper>;
