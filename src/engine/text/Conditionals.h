#pragma once
#include "engine/text/CodeReader.h"

// The conditionals of a source: #if ... #else ... #endif, {$IFDEF ...} ... {$ENDIF}. A comment of several lines counts as
// one, too: its lines belong together as well.
class TConditionals {
public:
    TConditionals(const TLines&, TSourceLanguageKind);

    struct TConditional {
        std::wstring Text;             // of the directive that opens it
        std::vector<int> Directives;   // their lines, from the one that opens it to the one that closes it
        int First() const { return Directives.front(); }
        int Last() const { return Directives.back(); }
        bool IsComment() const;
    };
    bool AreMatched = true;            // every directive has its partner; otherwise the items are comments only
    std::vector<TConditional> Items;   // in the order of their beginnings

    struct TBranch {
        const TConditional* Of;
        int Number;   // from 1
        bool operator==(const TBranch&) const = default;
    };
    // Lines have been replaced. False: nobody can say what that means for the conditionals; read them anew.
    bool Follow(int line, int removed, const TLines& added);

    std::vector<TBranch> BranchesAt(int line) const;   // in which this line begins, the outermost first
    // The outermost conditional of which these lines have a part only; null: they are whole
    const TConditional* CutBy(int first, int end) const;

    int LineCount() const { return int(Lines.size()) - 1; }
    bool HasCode(int first, int end) const;   // and not only comments and directives
    bool HasOnlyTypeWord(int line) const;     // of Pascal, which declares nothing alone
    int CommentAbove(int line) const;         // where the comments directly above it begin; none: the line itself

private:
    enum TContent : uint8_t { ctNothing, ctComment, ctDirective, ctTypeWord, ctCode };
    struct TLine {
        TContent Content = ctNothing;
        int Innermost = -1;   // of the conditionals in which it begins
    };
    void Read(const TLines&, bool withDirectives);

    const TSourceLanguageKind Language;
    bool HasInvalid = false;    // a comment that never ends, say
    std::vector<TLine> Lines;   // and the end of the text
    std::vector<int> Parents;   // of the items: the next conditional around each; -1: none
};

[[noreturn]] void RefuseLostDirectives();   // a change would part them
