#include "engine/text/Conditionals.h"

namespace {
enum TDirectiveKind : uint8_t { dkOther, dkIf, dkElse, dkEndIf };

TDirectiveKind KindOf(std::wstring_view directive) {
    directive.remove_prefix(std::min(directive.find_first_not_of(L"#{(*$ \t"), directive.size()));
    auto begins = [&](std::wstring_view word) { return SameText(directive.substr(0, word.size()), word); };
    if (begins(L"endif") || begins(L"ifend")) return dkEndIf;
    if (begins(L"if")) return dkIf;
    return begins(L"el") ? dkElse : dkOther;
}
}

static constexpr wchar_t LongComment[] = L"a comment";

bool TConditionals::TConditional::IsComment() const { return Text == LongComment; }

TConditionals::TConditionals(const TLines& lines, TSourceLanguageKind language) : Language(language) {
    Read(lines, true);
    if (!AreMatched) Read(lines, false);   // nobody can say which directives belong together
}

void TConditionals::Read(const TLines& lines, bool withDirectives) {
    Items.clear();
    Parents.clear();
    Lines.assign(lines.size() + 1, {});
    if (Language == lanUndefined) return;
    constexpr int maxUnclosed = 8;   // the end of each is looked for in the whole text
    int innermost = -1, reached = 0, unclosed = 0;
    auto reach = [&](int line) {   // the lines up to this one begin where we are
        for (; reached <= line; reached++)
            Lines[size_t(reached)].Innermost = innermost;
    };
    auto open = [&](std::wstring text, int line) {
        Items.push_back({std::move(text), {line}});
        Parents.push_back(innermost);
        innermost = int(Items.size()) - 1;
    };
    auto close = [&](int line) {
        Items[size_t(innermost)].Directives.push_back(line);
        innermost = Parents[size_t(innermost)];
    };
    TCodeReader reader(lines, Language);
    while (reader.Next() != tkEnd) {
        const auto token = reader->TokenKind;
        HasInvalid = HasInvalid || token == tkInvalid;
        const int line = reader.Start().Line;
        int last = reader.End().Line;
        if (token == tkInvalid && last > line && unclosed++ < maxUnclosed) {   // somebody is typing its beginning
            last = line;
            reader->GotoLine(line + 2);   // the next one; there they count from 1
        }
        auto content = ctCode;
        if (token == tkComment) content = ctComment;
        if (token == tkDirective) content = ctDirective;
        if (Language == lanPascal && reader.IsWord(L"type")) content = ctTypeWord;
        for (int i = line; i <= last; i++)
            Lines[size_t(i)].Content = std::max(Lines[size_t(i)].Content, content);

        reach(line);
        if (token == tkComment && last > line) {
            open(LongComment, line);
            reach(last);
            close(last);
        }
        const auto kind = token == tkDirective && withDirectives ? KindOf(reader.Token()) : dkOther;
        if (kind == dkOther) continue;
        if (kind == dkIf)
            open(std::wstring(reader.Token()), line);
        else if (innermost < 0)
            AreMatched = false;
        else if (kind == dkElse)
            Items[size_t(innermost)].Directives.push_back(line);
        else
            close(line);
    }
    if (innermost >= 0) AreMatched = false;
    reach(LineCount());
}

bool TConditionals::Follow(int line, int removed, const TLines& added) {
    if (line < 0 || removed < 0 || line + removed > LineCount()) return false;
    const TConditionals fresh(added, Language);
    if (HasInvalid || fresh.HasInvalid || !fresh.AreMatched || !fresh.Items.empty()) return false;
    const auto first = Lines.begin() + line, end = first + removed;
    const int innermost = first->Innermost;
    auto isSame = [=](auto& each) { return each.Innermost == innermost; };
    if (!std::all_of(first, end + 1, isSame)) return false;
    if (std::any_of(first, end, [](auto& each) { return each.Content == ctDirective; })) return false;
    if (innermost >= 0 && Items[size_t(innermost)].IsComment()) return false;

    Lines.erase(first, end);
    Lines.insert(Lines.begin() + line, fresh.Lines.begin(), fresh.Lines.end() - 1);
    for (size_t i = 0; i < added.size(); i++)
        Lines[size_t(line) + i].Innermost = innermost;
    for (auto& item : Items)
        for (int& directive : item.Directives)
            if (directive >= line) directive += int(added.size()) - removed;
    return true;
}

std::vector<TConditionals::TBranch> TConditionals::BranchesAt(int line) const {
    std::vector<TBranch> branches;
    line = std::clamp(line, 0, LineCount());
    for (int i = Lines[size_t(line)].Innermost; i >= 0; i = Parents[size_t(i)]) {
        auto& directives = Items[size_t(i)].Directives;
        const auto next = std::lower_bound(directives.begin(), directives.end(), line);
        branches.push_back({&Items[size_t(i)], int(next - directives.begin())});
    }
    std::reverse(branches.begin(), branches.end());
    return branches;
}

const TConditionals::TConditional* TConditionals::CutBy(int first, int end) const {
    const auto atFirst = BranchesAt(first), atEnd = BranchesAt(end);
    const auto [one, other] = std::mismatch(atFirst.begin(), atFirst.end(), atEnd.begin(), atEnd.end());
    if (one != atFirst.end()) return one->Of;
    return other != atEnd.end() ? other->Of : nullptr;
}

bool TConditionals::HasCode(int first, int end) const {
    first = std::clamp(first, 0, LineCount());
    end = std::clamp(end, first, LineCount());
    return std::any_of(Lines.begin() + first, Lines.begin() + end,
                       [](auto& line) { return line.Content >= ctTypeWord; });
}

bool TConditionals::HasOnlyTypeWord(int line) const { return Lines[size_t(line)].Content == ctTypeWord; }

int TConditionals::CommentAbove(int line) const {
    while (line > 0 && Lines[size_t(line) - 1].Content == ctComment) {
        auto* longComment = CutBy(line - 1, line);
        const int first = longComment ? longComment->First() : line - 1;
        if (HasCode(first, line)) break;
        line = first;
    }
    return line;
}

void RefuseLostDirectives() {
    throw EZERavuvException(L"Nothing was changed: a compiler directive would have lost its partner");
}
