/*
 * Turns the comment lines above an entity into editable texts and puts the edited ones back. The
 * scanner gathers comments that stand alone on their lines into groups by signature, and Read
 * loads the matching groups into the two items together with their line ranges. The items then
 * compare what the user typed with what was loaded. Write replaces the ranges of changed items in
 * a copy of the lines that Read kept, so Read has to come first.
 */
#include "dialogs/documentation/DocParser.h"
#include "engine/text/CodeReader.h"
#include "rtl/text/Format.h"
#include "rtl/text/Indents.h"
#include "sourcemodel/model/CodeItem.h"
#include <algorithm>

// Comments

static std::wstring_view CloserOf(std::wstring_view opener) {
    // An empty closer is how the callers tell a line comment from a block.
    if (opener.starts_with(L"//")) return {};
    if (opener.starts_with(L"(")) return L"*)";
    return opener.starts_with(L"/") ? L"*/" : L"}";
}

// Signs with which people mark comments: "//!", "(**", "//-----"
static bool IsMark(wchar_t c) {
    // The range up to "@" takes in digits and "<" as well as punctuation. Letters and blanks are
    // no marks, so counting stops at the first word.
    return (c > L' ' && c <= L'@') || std::wstring_view(L"[\\]{|").find(c) != std::wstring_view::npos;
}
static size_t CountMarks(std::wstring_view text) {
    return size_t(std::find_if_not(text.begin(), text.end(), IsMark) - text.begin());
}

namespace {
enum TCommentKind : uint8_t { cmPlain, cmDocumentation, cmOneLiner };

// Comments of one signature that follow each other.
struct TCommentGroup {
    TCommentKind Kind = cmPlain;
    std::wstring Signature;
    int FirstLine = 0, EndLine = 0;
    TLines Text;
};

// Keeps a reference to the lines, so they must outlive the scanner.
class TCommentScanner {
public:
    TCommentScanner(const TLines& prolog, TSourceLanguageKind language)
        : Prolog(prolog), Profile(DocumentationOptions().GetProfile(language)), Reader(prolog, language) {}
    // Good for one call: it reads to the end and moves the groups out.
    std::vector<TCommentGroup> Scan();

private:
    bool StandsAlone() const;                                              // the current comment, on its lines
    bool FindSignature(std::wstring_view comment, TCommentGroup&) const;   // false: it is a mere line between others
    void AddComment();

    const TLines& Prolog;
    const TLWQDocProfile& Profile;
    TCodeReader Reader;
    std::vector<TCommentGroup> Groups;
    // Starts as true because there is no last group yet, and AddComment would otherwise take the
    // back of an empty list.
    bool Ended = true;   // the last group
};
}

std::vector<TCommentGroup> TCommentScanner::Scan() {
    int depth = 0;   // in the brackets of attributes
    for (auto kind = Reader.Next(); kind != tkEnd; kind = Reader.Next()) {
        if (kind == tkComment && depth == 0 && StandsAlone()) {
            AddComment();
            continue;
        }
        // Whatever else stands between two comments parts them: "/// a", "[Obsolete]", "/// b"
        // give two groups. A comment inside the brackets or beside code ends the group too.
        Ended = true;
        if (Reader.Is(L"[")) depth++;
        if (Reader.Is(L"]")) depth--;
    }
    return std::move(Groups);
}

bool TCommentScanner::StandsAlone() const {
    const auto [start, end] = Reader.Range();
    const std::wstring_view first = Prolog[size_t(start.Line)], last = Prolog[size_t(end.Line)];
    // The end column is the one after the comment's last character, so what remains of that line
    // must be blank.
    return IsBlank(first.substr(0, size_t(start.Column))) && IsBlank(last.substr(size_t(end.Column)));
}

bool TCommentScanner::FindSignature(std::wstring_view comment, TCommentGroup& found) const {
    // After the signature "///", a rest of "-----" is nothing but marks and is refused as a
    // separator. A bare "///" is accepted, as an empty line of the text.
    auto take = [&](TCommentKind kind, const std::wstring& signature) {
        found.Kind = kind;
        found.Signature = signature;
        const auto rest = comment.substr(signature.size());
        return rest.empty() || CountMarks(rest) < rest.size();
    };
    auto has = [&](const std::wstring& signature) {
        const std::wstring_view putAway = L"////";   // code with its documentation, and no compiler reads that
        return comment.starts_with(signature) && (!comment.starts_with(putAway) || signature.starts_with(putAway));
    };
    // Tested before the documentation, so a comment that begins with both signatures counts as a
    // one-liner.
    if (Profile.OneLinersEnabled() && has(Profile.OneLinerSignature))
        return take(cmOneLiner, Profile.OneLinerSignature);
    if (has(Profile.DocSignature)) return take(cmDocumentation, Profile.DocSignature);

    const size_t opener = comment.starts_with(L'{') ? 1 : 2;
    const size_t marked = opener + CountMarks(comment.substr(opener));
    // Nothing but marks: "//-----" is a separator, while a bare "//" is an empty line of its
    // group. The signature needs no setting for the latter, as AddComment has filled in the whole
    // comment, which is just the opener here.
    if (marked == comment.size()) return marked == opener;
    found.Kind = cmPlain;
    // Marks belong to the signature only if a blank follows them: "//! text" gives "//!", but
    // "//(see below)" gives "//" and keeps its bracket as text.
    found.Signature = comment.substr(0, comment[marked] <= L' ' ? marked : opener);
    return true;
}

void TCommentScanner::AddComment() {
    const auto [start, end] = Reader.Range();
    auto comment = Reader.Token();
    // Without its closer a block is left with opener and text, so the closer never gets into what
    // the user edits.
    comment.remove_suffix(CloserOf(comment).size());
    TCommentGroup found{cmPlain, std::wstring(comment), start.Line, end.Line + 1, {}};
    if (!FindSignature(comment, found)) {
        Ended = true;
        return;
    }
    // Blanks take the place of the signature, so the first line keeps its columns and Read can
    // find an indent common to all lines: "  /// text" becomes six blanks and "text".
    const auto before = Prolog[size_t(start.Line)].substr(0, size_t(start.Column));
    const int length = int(found.Signature.size());
    found.Text = SplitLines(before + Spaces(length) + std::wstring(comment.substr(found.Signature.size())));
    // A group has at least one line, since Read takes the front one.
    if (found.Text.empty()) found.Text.emplace_back();

    auto* last = Ended ? nullptr : &Groups.back();
    // Plain comments must be on adjacent lines to belong together. Documentation and one-liners go
    // on across empty lines, as long as no other token or separator comes between.
    const bool isNext = last && last->Signature == found.Signature && last->Kind == found.Kind &&
                        (last->EndLine == found.FirstLine || found.Kind != cmPlain);
    Ended = false;
    if (!isNext) {
        Groups.push_back(std::move(found));
        return;
    }
    last->Text.resize(last->Text.size() + size_t(found.FirstLine - last->EndLine));   // empty lines between them
    last->Text.insert(last->Text.end(), found.Text.begin(), found.Text.end());
    last->EndLine = found.EndLine;
}

// The items

static TLines Tidy(TLines lines) {
    // Loaded and typed text both pass through here, so the white space it removes never counts as
    // a change.
    TrimRightLines(lines);
    TrimBlankLines(lines);
    return lines;
}

// The empty range makes the item new, and PlaceNewComments moves it to its place later.
void TLWQDocItem::LoadNew(TSourceLanguageKind language) {
    Load(language, DocumentationOptions().GetProfile(language).GetSignature(IsOneLiner), 0, 0, {});
}

void TLWQDocItem::Load(TSourceLanguageKind language, std::wstring signature, int firstLine, int endLine,
                       const TLines& text) {
    Language = language;
    Signature = std::move(signature);
    FirstLine = firstLine;
    EndLine = endLine;
    Loaded.clear();
    Lines.clear();
    const auto source = Tidy(text);
    // A one-liner spread over several lines is edited as one, but keeps its source lines, so that
    // it can be written back as it was.
    if (IsOneLiner && !source.empty())
        Loaded = {{JoinStrings(source, L" ", true), source}};
    else if (DocumentationOptions().Unwrap)
        Loaded = LoadDocText(source, DocumentationOptions().WrapWidth);
    else
        for (auto& line : source)
            Loaded.push_back({line, {line}});
    // The edited lines start out equal to the loaded ones, so an item is unmodified right after
    // loading.
    for (auto& line : Loaded)
        Lines.push_back(line.Text);
}

std::wstring TLWQDocItem::GetText() const { return JoinStrings(Lines, L"\r\n"); }

void TLWQDocItem::SetText(std::wstring_view text) {
    std::wstring plain(text);
    // Once they are line feeds, the text is split there and each part gets a signature of its own.
    // Otherwise the part behind such a character would end up as code.
    for (wchar_t lineBreak : {L'\x85', L'\x2028', L'\x2029'})   // they end a line comment of C#
        std::ranges::replace(plain, lineBreak, L'\n');
    Lines = Tidy(SplitLines(plain));
}

// Compares texts instead of keeping a flag, so typing the old text again makes the item
// unmodified.
bool TLWQDocItem::IsModified() const { return !std::ranges::equal(Lines, Loaded, {}, {}, &TDocLine::Text); }

TLines TLWQDocItem::CommentLines(const TLines& text) const {
    const auto closer = CloserOf(Signature);
    TLines lines;
    // Each line of a line comment needs the signature again.
    if (closer.empty()) {
        for (auto& line : text)
            lines.push_back(Signature + L" " + TrimRight(line));
        return lines;
    }
    if (!DocumentationOptions().GetProfile(Language).GetCompact(IsOneLiner)) {
        lines = text;
        lines.insert(lines.begin(), Signature);
        lines.emplace_back(closer);
        return lines;
    }
    // The first line shares its line with the opener and the others are aligned below it, by three
    // blanks for "(*". There must be at least one line, as the closer goes behind the last; both
    // callers return early on empty text.
    for (auto& line : text)
        lines.push_back((lines.empty() ? Signature + L" " : Spaces(int(Signature.size()) + 1)) + line);
    TrimRightLines(lines);
    lines.back() += L" " + std::wstring(closer);
    return lines;
}

void TLWQDocItem::CheckText(std::wstring_view text) const {
    // Tries the text on a copy, so the item itself stays as it is whether the text passes or not.
    TLWQDocItem typed(*this);
    typed.SetText(text);
    // Text that is empty or as it was loaded is accepted without a look at the signature.
    if (typed.Lines.empty() || !typed.IsModified()) return;
    const auto closer = CloserOf(Signature);
    if (!closer.empty() && text.find(closer) != text.npos)
        throw EZERavuvException(Format(L"Documentation cannot contain \"%s\": it ends the comment", closer));
    // Reads the finished comment as the language would. A token other than a comment before the
    // end means that the signature opens none there, as "{" in C#.
    const auto lines = typed.CommentLines(typed.Lines);
    TCodeReader reader(lines, Language);
    while (reader.Next() == tkComment) {}
    if (reader->TokenKind != tkEnd)
        throw EZERavuvException(
            Format(L"\"%s\" does not begin a comment in this language. Check Properties | Documentation", Signature));
}

TLines TLWQDocItem::WriteComment(int indent) const {
    // No lines make Write delete the old comment.
    if (Lines.empty()) return {};
    CheckText(GetText());
    auto& options = DocumentationOptions();
    const bool wraps = !IsOneLiner && options.ApplyWrapped;
    // Lines the user left alone come back with their source lines, and width 0 keeps the others
    // unwrapped. Indenting comes last, so it is not part of the wrap width.
    auto lines = CommentLines(LayOutDocText(Lines, Loaded, wraps ? options.WrapWidth : 0));
    IndentLines(lines, indent);
    return lines;
}

// The comments of an entity

// "{ TFoo }", which some editors write above each class. It goes where its class goes, but says nothing about it.
static bool IsHeadlineOf(const TCodeItem& item, const TCommentGroup& group) {
    if (group.Kind != cmPlain || group.Text.size() != 1 || item.Name.empty()) return false;
    // Type parameters don't count: "{ TFoo }" is the headline of TFoo<T> too.
    return TrimView(group.Text.front()) == item.Name.substr(0, item.Name.find('<'));
}

void TLWQDocParser::Read(TCodeItem& item, const TLines& prolog, int indentWidth) {
    const auto language = item.GetLanguageKind();
    auto& profile = DocumentationOptions().GetProfile(language);
    // The line numbers of both items count in this copy.
    Prolog = prolog;
    Documentation.LoadNew(language);
    OneLiner.LoadNew(language);
    auto load = [&](TLWQDocItem& doc, const TCommentGroup& group) {
        auto text = group.Text;
        RemoveCommonIndent(text, indentWidth);
        const bool isBlock = !CloserOf(group.Signature).empty();
        if (isBlock) text.front() = Trim(text.front());   // what is left there comes from the opener
        doc.Load(language, group.Signature, group.FirstLine, group.EndLine, text);
    };
    const auto groups = TCommentScanner(Prolog, language).Scan();
    const TCommentGroup* plain = nullptr;
    int top = 0;   // for new comments
    for (auto& group : groups) {
        if (IsHeadlineOf(item, group)) {
            top = group.EndLine;
            while (top < int(Prolog.size()) && IsBlank(Prolog[size_t(top)]))
                top++;
            continue;
        }
        // Of several groups of the same kind the last one wins, being nearest to the entity.
        if (group.Kind == cmDocumentation) load(Documentation, group);
        if (group.Kind == cmOneLiner) load(OneLiner, group);
        // The longest plain comment is the candidate, and the first one among equals.
        if (group.Kind == cmPlain && (!plain || group.Text.size() > plain->Text.size())) plain = &group;
    }
    // Has to wait until all groups are seen, for real documentation may follow the plain comment.
    // The comment keeps its own signature when it is written back.
    if (Documentation.IsNew() && plain && profile.PickupAnyComment) load(Documentation, *plain);
    PlaceNewComments(profile.OneLinerMode, top);
    // The entity points into this parser, which therefore must live as long as these pointers are
    // used.
    item.DocComment = &Documentation;
    item.OneLiner = profile.OneLinersEnabled() ? &OneLiner : nullptr;
}

// Beside the other one, or at the top.
void TLWQDocParser::PlaceNewComments(TOneLinerMode mode, int top) {
    const bool isBefore = mode == olmBeforeDoc;
    for (auto* doc : {&Documentation, &OneLiner})
        if (doc->IsNew()) doc->FirstLine = doc->EndLine = top;
    if (OneLiner.IsNew() && !Documentation.IsNew())
        OneLiner.FirstLine = OneLiner.EndLine = isBefore ? Documentation.FirstLine : Documentation.EndLine;
    if (Documentation.IsNew() && !OneLiner.IsNew())
        Documentation.FirstLine = Documentation.EndLine = isBefore ? OneLiner.EndLine : OneLiner.FirstLine;
}

void TLWQDocParser::Write(TCodeItem& item, TLines& prolog, int indent, int) {
    if (!IsModified()) return;
    const bool isBefore = DocumentationOptions().GetProfile(item.GetLanguageKind()).OneLinerMode == olmBeforeDoc;
    // Two items may begin on the same line, as when both are new. The stable sort then keeps the
    // order given here, which is that of the mode.
    std::vector<const TLWQDocItem*> items{&Documentation, &OneLiner};
    if (isBefore) std::swap(items[0], items[1]);
    std::ranges::stable_sort(items, {}, &TLWQDocItem::FirstLine);
    prolog = Prolog;
    for (auto doc = items.rbegin(); doc != items.rend(); ++doc) {   // upwards: lines still to come keep their numbers
        if (!(*doc)->IsModified()) continue;
        const auto lines = (*doc)->WriteComment(indent);
        // A new item has an empty range, so nothing is erased and its lines are just inserted.
        const auto at = prolog.erase(prolog.begin() + (*doc)->FirstLine, prolog.begin() + (*doc)->EndLine);
        prolog.insert(at, lines.begin(), lines.end());
    }
}
