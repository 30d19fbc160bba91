#include "OrvelFixture.h"
#include "refactoring/UsedIdentifiers.h"

class Extract : public TOrvelFixture {
protected:
    // The implementation part after a command on the selection in it
    template <class F> std::wstring BodiesAfter(const std::wstring& bodies, F command) {
        const std::wstring types =
            L"  TA = class\r\n    FSum: Integer;\r\n    procedure Run(Max: Integer; const Name: string);\r\n  end;\r\n";
        const auto text = After(Unit(types, bodies), command);
        return text.substr(text.find(L"implementation") + 18);
    }
    static std::wstring Run(const std::wstring& body) {
        return L"procedure TA.Run(Max: Integer; const Name: string);\r\n" + body + L"\r\n";
    }
};

TEST(UsedIdentifiers, KnowDottedNamesAndTheirFirstParts) {
    EXPECT_EQ(UsedIdentifiers(L"Self.FList.Count + a b.c; 'd' { e }", lanPascal),
              (TLines{L"Self.FList.Count", L"Self", L"a", L"b.c", L"b"}));
    EXPECT_EQ(FilterUsedParameters(L"FList.Add(AItem)", L"AItem: TObject; AIndex: Integer", lanPascal),
              L"AItem: TObject");
    EXPECT_EQ(FilterUsedParameters(L"x", L" ", lanPascal), L"");
}

TEST_F(Extract, AMethodGetsWhatItUses) {
    Editor.Options.ExtractMethodMode = exmRemove;
    auto extract = [&] { Editor.ExtractMethod(); };
    EXPECT_EQ(BodiesAfter(Run(L"var\r\n  I, N: Integer;\r\nbegin\r\n"
                              L"  «N := 0;\r\n  for I := 1 to Max do\r\n    N := N + I;»\r\n  FSum := N;\r\nend;\r\n"),
                          extract),
              L"procedure TA.NewMethod(var N: Integer; Max: Integer);\r\nvar\r\n  I: Integer;\r\nbegin\r\n  N := 0;\r\n"
              L"  for I := 1 to Max do\r\n    N := N + I;\r\nend;\r\n\r\n" +
                  Run(L"var\r\n  I, N: Integer;\r\nbegin\r\n  NewMethod(N, Max);\r\n  FSum := N;\r\nend;\r\n") +
                  L"end.\r\n");
    EXPECT_EQ(BodiesAfter(Run(L"begin\r\n  if «Max + 1» > 2 then Exit;\r\nend;\r\n"), extract).substr(0, 47),
              L"function TA.NewMethod(Max: Integer): Integer;\r\n");
    for (auto* body : {L"begin\r\nend;\r\n", L"begin\r\n  «// a»\r\n  Go;\r\nend;\r\n"})
        EXPECT_EQ(ErrorOf([&] { BodiesAfter(Run(body), extract); }), L"No text selected to extract");
    EXPECT_EQ(ErrorOf([&] { BodiesAfter(Run(L"begin\r\n  «Go; { a\r\n» b }\r\nend;\r\n"), extract); }),
              L"The selection has only a part of: { a");
    EXPECT_EQ(
        ErrorOf([&] { BodiesAfter(Run(L"begin\r\n  try\r\n    «Go;\r\n  finally\r\n  end;»\r\nend;\r\n"), extract); }),
        L"The selection has only a part of a block");
    for (auto* code : {L"«if Max > 1 then»\r\n    Go", L"FSum := «Max +» 1", L"FSum «:= Max»", L"«Go(Max»)",
                       L"if Max > 1 then Go «else Exit»"})
        EXPECT_EQ(ErrorOf([&] { BodiesAfter(Run(std::wstring(L"begin\r\n  ") + code + L";\r\nend;\r\n"), extract); }),
                  L"The selection has only a part of a statement")
            << Utf8(code);
}

TEST_F(Extract, TheOldCodeBecomesAComment) {
    const auto body = Run(L"begin\r\n  if Max > 1 then\r\n    «FSum := 1»\r\n  else\r\n    FSum := 2;\r\nend;\r\n");
    struct TCase {
        TExtractMethodMode Mode;
        const wchar_t* Lines;
    };
    static const TCase cases[] = {
        {exmComment, L"    (*\r\n    FSum := 1\r\n    *)\r\n    NewMethod\r\n  else"},
        {exmTODOComment, L"    (*TODO: extracted code\r\n    FSum := 1\r\n    *)\r\n    NewMethod\r\n  else"},
        {exmRemove, L"    NewMethod\r\n  else"},
    };
    for (auto& c : cases) {
        Editor.Options.ExtractMethodMode = c.Mode;
        const auto text = BodiesAfter(body, [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(c.Lines), text.npos) << Utf8(text);
    }
    Editor.Options.ExtractMethodMode = exmTODOComment;
    static const std::pair<const wchar_t*, const wchar_t*> others[] = {
        {L"FSum := «Max + 1»;", L"FSum := (*TODO: extracted code // Max + 1*)NewMethod(Max);"},
        {L"«FSum := (* a *) 1;»", L"// TODO: extracted code\r\n  // FSum := (* a *) 1;\r\n  NewMethod;"}};
    for (auto& [code, result] : others) {
        const auto text = BodiesAfter(Run(std::wstring(L"begin\r\n  ") + code + L"\r\nend;\r\n"),
                                      [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(std::wstring(L"begin\r\n  ") + result + L"\r\nend;"), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, WhatOthersUseBecomesAParameter) {
    Editor.Options.ExtractMethodMode = exmRemove;
    const auto text = BodiesAfter(Run(L"var\r\n  I, N, Sum: Integer;\r\n  List: TList;\r\nbegin\r\n"
                                      L"  for N := 1 to Sum do\r\n    «for I := 1 to Sum do List.Add(N);»\r\n"
                                      L"  for I := 1 to 2 do List.Clear;\r\nend;\r\n"),
                                  [&] { Editor.ExtractMethod(); });
    EXPECT_NE(
        text.find(L"procedure TA.NewMethod(N: Integer; var Sum: Integer; const List: TList);\r\nvar\r\n  I: Integer;"),
        text.npos)
        << Utf8(text);
}

TEST_F(Extract, AProperty) {
    Editor.Options.ExtractMethodMode = exmRemove;
    const auto text = BodiesAfter(Run(L"begin\r\n  if «FSum > Max» then Exit;\r\nend;\r\n"),
                                  [&] { Editor.ExtractProperty(); });
    EXPECT_NE(text.find(L"if NewProperty[Max] then Exit;"), text.npos);
    EXPECT_NE(
        text.find(L"function TA.GetNewProperty(Max: Integer): Boolean;\r\nbegin\r\n  Result := FSum > Max;\r\nend;"),
        text.npos)
        << Utf8(text);
}

TEST_F(Extract, TheResultGoesAlong) {
    Editor.Options.ExtractMethodMode = exmRemove;
    const auto text = After(Unit(L"  TA = class\r\n    function Sum: Integer;\r\n  end;\r\n",
                                 L"function TA.Sum: Integer;\r\nbegin\r\n  «Result := 1; // one»\r\nend;\r\n\r\n"),
                            [&] { Editor.ExtractMethod(); });
    EXPECT_NE(text.find(L"procedure TA.NewMethod(var Result: Integer);\r\nbegin\r\n  Result := 1; // one\r\nend;\r\n"),
              text.npos)
        << Utf8(text);
    EXPECT_NE(text.find(L"begin\r\n  NewMethod(Result);\r\nend;\r\n"), text.npos) << Utf8(text);
}
