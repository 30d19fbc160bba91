#include "OrvelFixture.h"
#include "refactoring/UsedIdentifiers.h"
#include "rtl/text/Format.h"
#include "sourcemodel/model/CodeItemModel.h"

class Extract : public TOrvelFixture {
protected:
    // The implementation part after a command on the selection in it
    template <class F> std::wstring BodiesAfter(const std::wstring& bodies, F command) {
        const std::wstring types =
            L"  TA = class\r\n    FSum: Integer;\r\n    procedure Run(Max: Integer; const Name: string);\r\n  end;\r\n"
            L"  TText = record\r\n    Size: Integer;\r\n    Place: TPoint;\r\n    function Next: Char;\r\n  end;\r\n";
        const auto text = After(Unit(types, bodies), command);
        return text.substr(text.find(L"implementation") + 18);
    }
    static std::wstring Run(const std::wstring& body) {
        return L"procedure TA.Run(Max: Integer; const Name: string);\r\n" + body + L"\r\n";
    }
};

TEST(UsedIdentifiers, KnowDottedNamesAndTheirFirstParts) {
    EXPECT_EQ(UsedIdentifiers(L"Self.FList.Count + a b.c; 'd' { e } f^.g h..i", lanPascal),
              (TLines{L"Self.FList.Count", L"Self", L"a", L"b.c", L"b", L"f", L"h", L"i"}));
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
        {L"FSum := «Max + 1;»", L"FSum := (*TODO: extracted code // Max + 1*)NewMethod(Max);"},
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

TEST_F(Extract, LocalRoutinesShareVariables) {
    Editor.Options.ExtractMethodMode = exmRemove;
    auto heading = [&](const std::wstring& inner, const std::wstring& body) {
        const auto text = BodiesAfter(Run(L"var\r\n  N: Integer;\r\n\r\n  procedure Add(I: Integer);\r\n  var\r\n"
                                          L"    K: Integer;\r\n  begin\r\n    " +
                                          inner + L"\r\n  end;\r\n\r\nbegin\r\n  " + body + L"\r\nend;\r\n"),
                                      [&] { Editor.ExtractMethod(); });
        return text.substr(0, text.find(L"\r\n"));
    };
    EXPECT_EQ(heading(L"K := I; «Inc(N, K);»", L"Go(N);"), L"procedure TA.NewMethod(var K, N: Integer);");
    EXPECT_EQ(heading(L"Inc(N);", L"«N := 3;» Add(1);"), L"procedure TA.NewMethod(var N: Integer);");
    EXPECT_EQ(heading(L"K := I;", L"«N := 3; Go(N);»"), L"procedure TA.NewMethod;");
    const auto ofOtherBranch = BodiesAfter(
        L"procedure Run;\r\n{$IFDEF X}\r\nvar\r\n  N: string;\r\nbegin\r\nend;\r\n"
        L"{$ELSE}\r\nvar\r\n  N: Integer;\r\n\r\n  procedure Add;\r\n  begin\r\n    «N := 3;»\r\n  end;\r\n\r\n"
        L"begin\r\n  Add;\r\n  Go(N);\r\nend;\r\n{$ENDIF}\r\n",
        [&] { Editor.ExtractMethod(); });
    EXPECT_TRUE(ofOtherBranch.starts_with(L"procedure NewMethod(var N: Integer);\r\n")) << Utf8(ofOtherBranch);
}

TEST_F(Extract, AVariableKeepsItsValueInALoop) {
    Editor.Options.ExtractMethodMode = exmRemove;
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"while Go do begin «Use(N); N := 1;» end;", L"(var N: Integer);"},
        {L"while Go do begin «if Go then N := 1; Use(N);» end;", L"(var N: Integer);"},
        {L"while Go do begin «N := N + 1;» end;", L"(var N: Integer);"},
        {L"while Go do begin «N := 1; Use(N);» end;", L";"},
        {L"«Use(N); N := 1;»", L";"},
    };
    for (auto& [code, heading] : cases) {
        const auto text = BodiesAfter(
            Run(std::wstring(L"var\r\n  N: Integer;\r\nbegin\r\n  ") + code + L"\r\nend;\r\n"),
            [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(std::wstring(L"procedure TA.NewMethod") + heading), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, ALoopsVariableKeepsItsValueOrTheUserIsAsked) {
    Editor.Options.ExtractMethodMode = exmRemove;
    struct {
        const wchar_t *Code, *Heading;   // none: there is a question
    } cases[] = {
        {L"«for I := 0 to 3 do if Go then Break;» FSum := I;", L""},
        {L"«for I := 0 to 3 do if Go then Break;» if Go then for I := 0 to 1 do Use(I); Use(I);", L""},
        {L"«for I := 0 to 3 do if Go then Break;» I := I + 1;", L""},
        {L"while I < 3 do begin «for I := 0 to 3 do if Go then Break;» end;", L""},
        {L"while Go do begin Use(I); «for I := 0 to 3 do Use(I);» end;", L""},
        {L"while Go do begin I := 0; Use(I); «for I := 0 to 3 do Use(I);» I := 1; Use(I); end;", L";"},
        {L"«for I := 0 to 3 do Use(I);» if Go then begin for I := 0 to 3 do Use(I); Use(I); end;", L";"},
        {L"«for I := 0 to 3 do Use(I);» begin I := 1; end; repeat Use(I) until I = 3;", L";"},
        {L"I := 5; «Use(I); for I := 0 to 1 do Use(I);»", L"(I: Integer);"},
        {L"«for Max := 0 to 1 do Use(Max);»", L"(Max: Integer);"},
    };
    for (auto& [code, heading] : cases) {
        const bool isAsked = !*heading;
        if (isAsked) User.Answers = {TAnswer::Cancel};
        std::wstring text;
        try {
            text = BodiesAfter(Run(std::wstring(L"var\r\n  I: Integer;\r\nbegin\r\n  ") + code + L"\r\nend;\r\n"),
                               [&] { Editor.ExtractMethod(); });
        } catch (const EAbort&) {}
        EXPECT_TRUE(User.Answers.empty()) << Utf8(code);
        EXPECT_EQ(text.find(std::wstring(L"procedure TA.NewMethod") + heading) != text.npos, !isAsked)
            << Utf8(code) << Utf8(text);
    }
}

TEST_F(Extract, TheInheritedMethodKeepsItsName) {
    Editor.Options.ExtractMethodMode = exmRemove;
    const auto text = BodiesAfter(
        Run(L"begin\r\n  «inherited; inherited Loop; try Go; except raise; end;»\r\nend;\r\n"),
        [&] { Editor.ExtractMethod(); });
    EXPECT_NE(text.find(L"(Max: Integer; const Name: string);\r\nbegin\r\n"
                        L"  inherited Run(Max, Name); inherited Loop; try Go; except raise; end;\r\n"),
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
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"if «Include(Max, 1)» then Exit;", L"The code changes Max, which a property cannot do"},
        {L"N := 1; if «TryStrToInt(Name, N)» then Use(N);", L"The code changes N, which a property cannot do"},
        {L"if «Find(Name, N)» then Use(N);", L"The code changes N, which a property cannot do"},
        {L"N := 1; if «InRange(N, 1, Max)» then Use(N);", L""},
        {L"while Go do begin if «Differs(N, Max)» then Use(N); N := Max; end;", L""},
    };
    for (auto& [code, error] : cases) {
        const auto body = Format(L"var\r\n  N: Integer;\r\nbegin\r\n  %s\r\nend;\r\n", code);
        EXPECT_EQ(ErrorOf([&] { BodiesAfter(Run(body), [&] { Editor.ExtractProperty(); }); }), error);
    }
}

TEST_F(Extract, NoPropertySetsTheResultOfAFunction) {
    const std::wstring heading = L"function TA.Sum(const Name: string; out Rest: string): Integer;\r\nbegin\r\n  ";
    for (auto* variable : {L"Result", L"Rest"}) {
        const auto body = Format(L"if «Find(Name, %s)» then Use(%s);\r\nend;\r\n", variable, variable);
        EXPECT_EQ(ErrorOf([&] { BodiesAfter(heading + body, [&] { Editor.ExtractProperty(); }); }),
                  Format(L"The code changes %s, which a property cannot do", variable));
    }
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
    const auto byName = After(Unit(L"  TA = class\r\n    function Sum: Integer;\r\n  end;\r\n",
                                   L"function TA.Sum: Integer;\r\nbegin\r\n  «Sum := Sum + 1;»\r\nend;\r\n\r\n"),
                              [&] { Editor.ExtractMethod(); });
    EXPECT_NE(byName.find(L"(var Result: Integer);\r\nbegin\r\n  Result := Sum + 1;\r\nend;\r\n"), byName.npos)
        << Utf8(byName);
    static const std::pair<const wchar_t*, const wchar_t*> inLocalProcedure[] = {
        {L"begin «Result := 1;»", L"(var Result: Integer);\r\nbegin\r\n  Result := 1;"},
        {L"begin «Sum := 1;»", L"(var Result: Integer);\r\nbegin\r\n  Result := 1;"},
        {L"var Result: Char; begin «Result := 'a';»", L"NewMethod;\r\nvar\r\n  Result: Char;"},
        {L"var Sum: Char; begin «Sum := 'a';»", L"NewMethod;\r\nvar\r\n  Sum: Char;"}};
    for (auto& [code, piece] : inLocalProcedure) {
        const auto text = BodiesAfter(std::wstring(L"function Sum: Integer;\r\n  procedure Add;\r\n  ") + code +
                                          L" end;\r\nbegin\r\nend;\r\n",
                                      [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(piece), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, ARecursiveRoutineIsDeclaredAboveTheNewOne) {
    Editor.Options.ExtractMethodMode = exmRemove;
    auto extract = [&] { Editor.ExtractMethod(); };
    const std::wstring heading = L"procedure Count(Max: Integer);", before = heading + L"\r\nbegin\r\n  ",
                       added = L"procedure NewMethod(Max: Integer);\r\nbegin\r\n  Count(Max - 1);\r\nend;\r\n\r\n",
                       after = added + before + L"NewMethod(Max);\r\nend;\r\n\r\nend.\r\n";
    const auto code = before + L"«Count(Max - 1);»\r\nend;\r\n\r\n", declaration = heading + L" forward;\r\n\r\n";
    EXPECT_EQ(BodiesAfter(code, extract), declaration + after);
    EXPECT_EQ(BodiesAfter(declaration + code, extract), declaration + after);
}

TEST_F(Extract, AnExpressionReadsTheResultOfItsFunction) {
    Editor.Options.ExtractMethodMode = exmRemove;
    const std::wstring function = L"function TA.Sum(AResult: Integer): Integer;\r\n",
                       procedure = L"procedure TA.Add(var Result: Integer);\r\n",
                       other = L"procedure TA.Go;\r\nvar\r\n  Result: Integer;\r\n";
    struct {
        std::wstring Heading;
        const wchar_t *Code, *Parameters, *Body, *Call;
    } cases[] = {
        {function, L"Result > 3", L"AResult: Integer", L"AResult > 3", L"NewMethod(Result)"},
        {function, L"Go(1, Result) > 3", L"var AResult: Integer", L"Go(1, AResult) > 3", L"NewMethod(Result)"},
        {function, L"AResult > 3", L"AResult: Integer", L"AResult > 3", L"NewMethod(AResult)"},
        {function, L"Result > AResult", L"AResult, FormerResult: Integer", L"FormerResult > AResult",
         L"NewMethod(AResult, Result)"},
        {procedure, L"Result > 3", L"var AResult: Integer", L"AResult > 3", L"NewMethod(Result)"},
        {other, L"Result > 3", L"var AResult: Integer", L"AResult > 3", L"NewMethod(Result)"},
    };
    for (auto& [heading, code, parameters, body, call] : cases) {
        const auto text = After(
            Unit(L"  TA = class\r\n    function Sum(AResult: Integer): Integer;\r\n"
                 L"    procedure Add(var Result: Integer);\r\n    procedure Go;\r\n  end;\r\n",
                 heading +
                     Format(L"begin\r\n  Result := 1;\r\n  if «%s» then\r\n    Result := 3;\r\nend;\r\n\r\n", code)),
            [&] { Editor.ExtractMethod(); });
        const auto method = Format(L"function TA.NewMethod(%s): Boolean;\r\nbegin\r\n  Result := %s;\r\n", parameters,
                                   body);
        EXPECT_NE(text.find(method), text.npos) << Utf8(text);
        EXPECT_NE(text.find(Format(L"  if %s then", call)), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, ParametersThatGetOtherNamesInTheDialogAreStillThoseOfTheCall) {
    Editor.Options.ExtractMethodMode = exmRemove;
    struct {
        const wchar_t *Code, *Proposed, *Chosen, *Call, *Body;
    } cases[] = {
        {L"«Sum := Sum + Max;» FSum := Sum;", L"var Sum: Integer; Max: Integer", L"var ASum: Integer; AMax: Integer",
         L"NewMethod(Sum, Max);", L"begin\r\n  ASum := ASum + AMax;\r\nend;"},
        {L"«Sum := Sum + Max;» FSum := Sum;", L"var Sum: Integer; Max: Integer",
         L"Max: Integer; var Total: Integer; Step: Integer = 1", L"NewMethod(Max, Sum, Step);",
         L"begin\r\n  Total := Total + Max;\r\nend;"},
        {L"«Result := Max;»", L"Max: Integer; var Result: Integer", L"Max: Integer; var ASum: Integer",
         L"NewMethod(Max, Result);", L"begin\r\n  ASum := Max;\r\nend;"},
        {L"FSum := «Max + 1»;", L"Max: Integer", L"", L"NewMethod;", L"begin\r\n  Result := Max + 1;\r\nend;"},
    };
    for (auto& each : cases) {
        Dialog = [&](TEditable& item) {
            auto& method = dynamic_cast<TMethodInfoItem&>(item);
            EXPECT_EQ(Utf8(method.Parameters), Utf8(each.Proposed));
            method.Parameters = each.Chosen;
        };
        const auto text = After(
            Unit(L"  TA = class\r\n    FSum: Integer;\r\n    function Run(Max: Integer): Integer;\r\n"
                 L"  end;\r\n",
                 L"function TA.Run(Max: Integer): Integer;\r\nvar\r\n  Sum: Integer;\r\nbegin\r\n  " +
                     std::wstring(each.Code) + L"\r\nend;\r\n"),
            [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(each.Call), text.npos) << Utf8(text);
        EXPECT_NE(text.find(each.Body), text.npos) << Utf8(text);
    }
    Dialog = [](TEditable& item) {
        auto& method = dynamic_cast<TMethodInfoItem&>(item);
        method.Parameters = L"Step, Sum: Integer";
        method.ParamRenames = {{L"A", L"Sum"}, {L"B", L"Step"}};
    };
    const auto moved = BodiesAfter(Run(L"var\r\n  A, B: Integer;\r\nbegin\r\n  «A := A + B;» Use(A, B);\r\nend;\r\n"),
                                   [&] { Editor.ExtractMethod(); });
    EXPECT_NE(moved.find(L"Sum := Sum + Step;"), moved.npos) << Utf8(moved);
    EXPECT_NE(moved.find(L"NewMethod(B, A);"), moved.npos) << Utf8(moved);

    Dialog = [](TEditable& item) { dynamic_cast<TPropertyItem&>(item).ArrayStr = L"Most: Integer"; };
    const auto property = BodiesAfter(Run(L"begin\r\n  if «FSum > Max» then Exit;\r\nend;\r\n"),
                                      [&] { Editor.ExtractProperty(); });
    EXPECT_NE(property.find(L"if NewProperty[Max] then"), property.npos) << Utf8(property);
    EXPECT_NE(property.find(L"Result := FSum > Most;"), property.npos) << Utf8(property);

    Dialog = [](TEditable& item) { dynamic_cast<TMethodInfoItem&>(item).Parameters = L"FSum: Integer"; };
    User.Answers = {TAnswer::Cancel};   // the field FSum would be meant no more
    EXPECT_THROW(BodiesAfter(Run(L"begin\r\n  «FSum := Max;»\r\nend;\r\n"), [&] { Editor.ExtractMethod(); }), EAbort);
    EXPECT_TRUE(User.Answers.empty());
}

TEST_F(Extract, WhatCodeDoesToItsVariablesDecidesHowItGetsThem) {
    Editor.Options.ExtractMethodMode = exmRemove;
    struct {
        const wchar_t *Variable, *Code, *Heading;
    } cases[] = {
        {L"P: Pointer", L"«Fill(@P);» Use(P);", L"(var P: Pointer)"},
        {L"P: Pointer", L"«Use(P^);» Use(P);", L"(const P: Pointer)"},
        {L"P: Pointer", L"«New(P);» Use(P);", L"(var P: Pointer)"},
        {L"Old: Pointer", L"«Old := nil;» Use(Old);", L"(var Old: Pointer)"},
        {L"R: TRect", L"«R.Left := 1;» Use(R);", L"(var R: TRect)"},
        {L"R: TRect", L"«GetBounds(R);» Use(R);", L"(var R: TRect)"},
        {L"R: TRect", L"«with R do Left := 1;» Use(R);", L"(var R: TRect)"},
        {L"R: TRect", L"«WriteLn(R.Left + 1);» Use(R);", L"(const R: TRect)"},
        {L"R: TRect", L"«R.Offset(1, 1);» Use(R);", L"(var R: TRect)"},
        {L"R: TRect", L"if Go then «R.NormalizeRect» else Use(R);", L"(var R: TRect)"},
        {L"R: TRect", L"case Max of 1: «R.NormalizeRect» end; Use(R);", L"(var R: TRect);"},
        {L"R: TRect", L"WriteLn(«R.Left»); Use(R);", L"(const R: TRect)"},
        {L"T: TText", L"«while T.Next <> '.' do Go;» Use(T);", L"(var T: TText)"},
        {L"T: TText", L"«if 3 < T.Place.Distance(A) then Go;» Use(T);", L"(var T: TText)"},
        {L"T: TText", L"«FSum := T.Size;» Use(T);", L"(const T: TText)"},
        {L"L: TStringList", L"«L.Add('x'); L.Clear;» Use(L);", L"(const L: TStringList)"},
        {L"A: TA", L"«Use(A); A.FSum := 1;» Use(A);", L"(const A: TA)"},
        {L"A: TA", L"«A := nil;» Use(A);", L"(var A: TA)"},
        {L"I: Integer", L"for I := 0 to 3 do begin «Use(I);» Use(I); end;", L"(I: Integer)"},
    };
    for (auto& [variable, code, heading] : cases) {
        const auto text = BodiesAfter(
            Run(std::wstring(L"var\r\n  ") + variable + L";\r\nbegin\r\n  " + code + L"\r\nend;\r\n"),
            [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(std::wstring(L" TA.NewMethod") + heading), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, GivesBackWhatACalledRoutineDoesToAParameter) {
    struct : TCodeItemModel {
        TLines CollectUsedRoutines(const TModuleItem&, std::wstring_view name) override {
            return name == L"SkipBlanks" ? TLines{L"var Place: Integer"} : TLines();
        }
    } otherUnits;
    Editor.Options.ExtractMethodMode = exmRemove;
    const std::wstring types =
        L"  TSkipEvent = procedure(Sender: TObject; var Place: Integer) of object;\r\n"
        L"  TBase = class\r\n    procedure Skip(var Place: Integer);\r\n    procedure Find(Place: Integer);\r\n"
        L"  end;\r\n"
        L"  TReader = class(TBase)\r\n    FOnSkip: TSkipEvent;\r\n"
        L"    procedure Take(var Place: Integer); overload;\r\n"
        L"    procedure Take(Place, Count: Integer); overload;\r\n"
        L"    procedure Find(var Place: Integer);\r\n"
        L"    procedure Run(P: Integer; D: Double; Base: TBase);\r\n  end;\r\n";
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"Skip(P)", L"var P: Integer"},
        {L"inherited Skip(P)", L"var P: Integer"},
        {L"(Go as TBase).Skip(P)", L"var P: Integer"},
        {L"with Go do Add(Skip(P))", L"var P: Integer"},
        {L"Self.Find(P)", L"var P: Integer"},
        {L"Base.Find(P)", L"P: Integer; Base: TBase"},
        {L"FOnSkip(Self, P)", L"var P: Integer"},
        {L"Take(P)", L"var P: Integer"},
        {L"Take(P, 1)", L"P: Integer"},
        {L"Twice(P)", L"var P: Integer"},
        {L"Twice(P + 1)", L"P: Integer"},
        {L"Twice(D)", L"D: Double"},
        {L"SkipBlanks(P)", L"var P: Integer"},
        {L"U.Twice(P)", L"var P: Integer"},
        {L"SysUtils.FreeAndNil(P)", L"var P: Integer"},
        {L"Include(P, 1)", L"var P: Integer"},
        {L"System.Delete(P, 1, 2)", L"var P: Integer"},
        {L"Delete(P)", L"P: Integer"},   // an inherited one
        {L"case Go of 1: P := 2 end", L"var P: Integer"},
        {L"Inc(Byte(P), 2)", L"var P: Integer"},
        {L"Skip(Word(P))", L"var P: Integer"},
        {L"Word(P) := 2", L"var P: Integer"},
        {L"Inc(PByte(P)^, Price(P))", L"P: Integer"},
        {L"Twice(Half(P))", L"P: Integer"},
    };
    for (auto& [code, parameters] : cases) {
        const auto text = After(
            Unit(types, L"uses SysUtils;\r\n\r\n"
                        L"procedure Twice(var Value: Integer); overload;\r\nbegin\r\nend;\r\n\r\n"
                        L"procedure Twice(Value: Double); overload;\r\nbegin\r\nend;\r\n\r\n"
                        L"procedure TReader.Run(P: Integer; D: Double; Base: TBase);\r\nbegin\r\n  «" +
                            std::wstring(code) + L";» Use(P, D);\r\nend;\r\n\r\n"),
            [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(Format(L"TReader.NewMethod(%s);", parameters)), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, RefusesWhatOnlyTheOldRoutineKnows) {
    auto refusal = [&](const std::wstring& declarations, const std::wstring& code) {
        return ErrorOf([&] {
            BodiesAfter(Run(declarations + L"\r\nbegin\r\n  " + code + L"\r\nend;\r\n"),
                        [&] { Editor.ExtractMethod(); });
        });
    };
    EXPECT_EQ(refusal(L"const\r\n  Two = 2;", L"«Use(Two);»"),
              L"Two is declared in Run, and nothing outside can use it");
    EXPECT_EQ(refusal(L"  procedure Use;\r\n  begin\r\n  end;", L"«Use;»"),
              L"Use is declared in Run, and nothing outside can use it");
    for (auto* type : {L"array[0..9] of Byte", L"string[7]", L"(One, Two)"})
        EXPECT_EQ(refusal(std::wstring(L"var\r\n  V: ") + type + L";", L"«Use(V);» Use(V);"),
                  std::wstring(L"V would have to be a parameter, and no parameter can have the type \"") + type +
                      L"\"");
    const std::wstring node = L"type\r\n  PNode = ^TNode;\r\n  TNode = record\r\n  end;\r\n\r\n";
    for (const std::wstring declarations :
         {L"var\r\n  V: PNode;\r\nbegin\r\n  «Use(V);» Use(V);\r\nend;\r\n",
          L"  procedure Walk(V: PNode);\r\n  begin\r\n    «Use(V);»\r\n  end;\r\nbegin\r\nend;\r\n"})
        EXPECT_EQ(ErrorOf([&] { BodiesAfter(node + Run(declarations), [&] { Editor.ExtractMethod(); }); }),
                  L"V would have to be a parameter, and the interface part doesn't know its type PNode");
}

TEST_F(Extract, AsksWhenTheOldCodeWouldGoOn) {
    Editor.Options.ExtractMethodMode = exmRemove;
    auto extract = [&](const std::wstring& code) {
        try {
            BodiesAfter(Run(L"begin\r\n  " + code + L"\r\nend;\r\n"), [&] { Editor.ExtractMethod(); });
        } catch (const EAbort&) {}
    };
    for (auto* code : {L"«if Max < 0 then Exit;» Go;", L"while Go do «if Max < 0 then Exit;»",
                       L"try «Exit;» finally Go; end; Go;"}) {
        User.Answers = {TAnswer::Cancel};
        extract(code);
        EXPECT_TRUE(User.Answers.empty()) << Utf8(code);
    }
    for (auto* code : {L"«if Max < 0 then Exit; Go;»", L"if Max < 0 then begin «Exit;» end else Go;",
                       L"«while Go do if Max < 0 then Break;» Go;", L"try «Exit;» finally Go; end;"}) {
        extract(code);
        EXPECT_NE(M.Host.Text().find(L"NewMethod"), std::wstring::npos) << Utf8(code);
    }
}

TEST_F(Extract, AVariableExplainsNothingThatACallChanges) {
    auto explain = [&](const std::wstring& code) {
        const auto body = L"procedure Fill(var Sum: Integer; Max: Integer);\r\nbegin\r\nend;\r\n\r\n" +
                          Run(L"begin\r\n  " + code + L"\r\nend;\r\n");
        return ErrorOf([&] { BodiesAfter(body, [&] { Editor.AddExplainingVariable(); }); });
    };
    for (auto* code : {L"Inc(«FSum»);", L"if FSum > 1 then SetLength(«FList[1]», 2);", L"Fill(«FSum», 1);"})
        EXPECT_EQ(explain(code), L"The selection is no value") << Utf8(code);
    for (auto* code : {L"SetLength(FList, «Max»);", L"Fill(FSum, «FSum»);", L"Inc(«FBox».Size);"})
        EXPECT_EQ(explain(code), L"") << Utf8(code);
}

TEST_F(Extract, RefusesWhatAMethodOfItsOwnCannotDo) {
    struct {
        const wchar_t *Code, *Refusal;
    } cases[] = {
        {L"while Go do begin «if Max < 0 then Break;» end;", L"\"Break\" leads out of the selection, and cannot do so"},
        {L"while Go do begin «Exit; Continue;» end;", L"\"Continue\" leads out of the selection"},
        {L"«if Max < 0 then goto Done;» Done: Go;", L"\"goto\" leads out of the selection"},
        {L"try Go; except «Use(1); raise;» end;", L"\"raise\" leads out of the selection"},
        {L"with Self do «Go;»", L"The selection stands below \"with\""},
    };
    for (auto& [code, refusal] : cases) {
        const auto body = Run(std::wstring(L"begin\r\n  ") + code + L"\r\nend;\r\n");
        const auto error = ErrorOf([&] { BodiesAfter(body, [&] { Editor.ExtractMethod(); }); });
        EXPECT_TRUE(error.starts_with(refusal)) << Utf8(code) << ": " << Utf8(error);
    }
    for (const std::wstring code : {L"«Low := 1;» Use(Whole);", L"«Whole := 1;» Use(Low);"}) {
        const auto body = Run(L"var\r\n  Whole: Word;\r\n  Low: Byte absolute Whole;\r\nbegin\r\n  " + code +
                              L"\r\nend;");
        EXPECT_EQ(ErrorOf([&] { BodiesAfter(body, [&] { Editor.ExtractMethod(); }); }),
                  L"Low is declared \"absolute Whole\", and would no longer be that variable");
    }
}

TEST_F(Extract, KnowsTheVariablesThatStatementsDeclare) {
    Editor.Options.ExtractMethodMode = exmRemove;
    struct {
        const wchar_t *Code, *Heading;
    } cases[] = {
        {L"«var lList := new List<String>; lList.Clear;»", L"NewMethod;"},
        {L"var lList := new List<String>(3); «lList.Clear;»", L"NewMethod(const lList: List<String>);"},
        {L"var lCount: Int32 := 1; «lCount := Max;»", L"NewMethod(var lCount: Int32; Max: Int32);"},
        {L"begin var lCount: Int32 := 1; end; «Go(lCount);»", L"NewMethod;"},   // another one
        {L"var lBill := Bills.Next; «lBill.Print;» lBill.Close;", L"NewMethod(const lBill: var);"},
        {L"var lStep := -1; «Go(lStep);»", L"NewMethod(var lStep: Integer);"},
        {L"«Go(out Max);» Use(Max);", L"NewMethod(var Max: Int32);"},
        {L"for each lName: String in Names do «Go(lName);»", L"NewMethod(lName: String);"},
        {L"try Go; except on E: Exception do begin «Go(E.Message);» end; end;", L"NewMethod(E: Exception);"},
    };
    for (auto& [code, heading] : cases) {
        const auto text = After(L"namespace N;\r\ninterface\r\ntype\r\n  TA = public class\r\n"
                                L"    method Run(Max: Int32);\r\n  end;\r\nimplementation\r\n"
                                L"method TA.Run(Max: Int32);\r\nbegin\r\n  " +
                                    std::wstring(code) + L"\r\nend;\r\nend.\r\n",
                                [&] { Editor.ExtractMethod(); });
        EXPECT_NE(text.find(std::wstring(L"procedure TA.") + heading), text.npos) << Utf8(text);
    }
}

TEST_F(Extract, HandsBackWhatTheSelectionDeclares) {
    Editor.Options.ExtractMethodMode = exmRemove;
    auto extract = [&](const std::wstring& code) {
        const auto text = After(L"namespace N;\r\ninterface\r\ntype\r\n  TA = public class\r\n"
                                L"    method Run(Max: Int32);\r\n  end;\r\nimplementation\r\n"
                                L"method TA.Run(Max: Int32);\r\nbegin\r\n  " +
                                    code + L"\r\nend;\r\nend.\r\n",
                                [&] { Editor.ExtractMethod(); });
        return text.substr(text.find(L"implementation") + 18);
    };
    EXPECT_EQ(extract(L"«var lSum: Int32 := Max; lSum := lSum + 1;» Go(lSum);"),
              L"function TA.NewMethod(Max: Int32): Int32;\r\nbegin\r\n  var lSum: Int32 := Max; lSum := lSum + 1;\r\n"
              L"  Result := lSum;\r\nend;\r\n\r\nmethod TA.Run(Max: Int32);\r\nbegin\r\n"
              L"  var lSum := NewMethod(Max); Go(lSum);\r\nend;\r\nend.\r\n");
    EXPECT_NE(extract(L"«var lBill := Bills.Next;» if Go then lBill.Print;").find(L"NewMethod: var;"),
              std::wstring::npos);
    for (auto* code : {L"«var lSum := Max; Go(lSum);» Go(Max.lSum);",
                       L"begin «var lSum := Max; Go(lSum);» end; begin var lSum := 1; Go(lSum); end;",
                       L"«for each lSum in Go do Go(lSum);» for each lSum in Go do Go(lSum);"})
        EXPECT_TRUE(extract(code).starts_with(L"procedure TA.NewMethod")) << Utf8(code);
    User.Answers = {TAnswer::Ok};
    extract(L"«var lSum := Max; var lStep := 1;» Go(lSum, lStep);");
    EXPECT_TRUE(User.Answers.empty());
}
