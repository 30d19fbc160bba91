#include "engine/text/CodeChange.h"
#include <gtest/gtest.h>

TEST(CodeChange, LeavesWhatStaysTheSameAsItIsWritten) {
    struct {
        const wchar_t *Written, *Wanted, *Result;
    } cases[] = {
        {L"procedure  A(B: Integer ) ;", L"procedure A(B: Integer);", L"procedure  A(B: Integer ) ;"},
        {L"procedure  A(B: Integer ) ;", L"procedure X(B: Integer);", L"procedure  X(B: Integer ) ;"},
        {L"procedure A(B: Boolean = False);", L"procedure A(B: Boolean);", L"procedure A(B: Boolean);"},
        {L"procedure A(B: Integer; C: string);", L"procedure A(C: string);", L"procedure A(C: string);"},
        {L"procedure A;", L"procedure A(B: Integer); overload;", L"procedure A(B: Integer); overload;"},
        {L"procedure A; stdcall; external B;", L"procedure A; external B; overload; stdcall;",
         L"procedure A; stdcall; external B; overload;"},
        {L"PROCEDURE a {x}(b: Integer);", L"procedure a;", L"PROCEDURE a {x};"},
        {L"A = function(B: Word): Word of object;", L"A = procedure(B: Word) of object;",
         L"A = procedure(B: Word) of object;"},
    };
    for (auto& [written, wanted, result] : cases)
        EXPECT_EQ(ChangeCode(written, wanted, lanPascal), result);
    EXPECT_EQ(ChangeCode(L"static public int A()", L"public static sealed int B()", lanCSharp),
              L"static public sealed int B()");
}
