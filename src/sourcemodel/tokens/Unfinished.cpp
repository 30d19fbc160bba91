#include "sourcemodel/tokens/Unfinished.h"

bool HoldsOpener(std::wstring_view comment) {
    size_t lines = 0;   // with text in them, below the first one
    for (size_t at = comment.find_first_of(L"\r\n"); at != comment.npos; at = comment.find_first_of(L"\r\n", at)) {
        at = comment.find_first_not_of(L" \t\r\n", at);
        if (at == comment.npos) return false;
        if (lines++ && comment.substr(at).starts_with(L"/*")) return true;
    }
    return false;
}

bool LeavesStringOpen(const wchar_t* behind) {
    wchar_t quote = 0;
    for (auto* at = behind; *at && *at != '\r' && *at != '\n'; at++) {
        if (!quote && at[0] == '/' && (at[1] == '/' || at[1] == '*')) return false;
        if (!quote && at[0] == '@' && at[1] == '"') return false;   // it may have several lines, too
        if (quote && *at == '\\' && at[1])
            at++;
        else if (quote && *at == quote)
            quote = 0;
        else if (!quote && (*at == '"' || *at == '\''))
            quote = *at;
    }
    return quote == '"';
}
