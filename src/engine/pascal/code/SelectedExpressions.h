#pragma once
#include "engine/text/CodeReader.h"

// What somebody has selected in the body of a Pascal routine. "begin" is the place of its first word.

bool IsPartOfBlock(const std::wstring& code);
bool IsPartOfStatement(
    const std::wstring& code);   // "if A then" and "+ B": what belongs to it stands around the selection
bool IsExpression(const std::wstring& code);
bool IsPartOfExpression(const TLines& source, TTextPos begin, const TTextRange&);   // "A + B" of "A + B * C"
bool IsInParentheses(const std::wstring& code);                                     // "(A + B)", and not "(A) + (B)"

// Without the parentheses around the arguments of a call
TTextRange ExpressionIn(const TLines& source, TTextPos begin, const TTextRange& selection);
// The "and" or "or" that decides whether the expression at "pos" is evaluated at all; empty: there is none
std::wstring GuardOf(const TLines& source, TTextPos statement, TTextPos pos);
