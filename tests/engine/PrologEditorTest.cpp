#include "engine/editor/PrologEditor.h"
#include "ScriptedUser.h"

TEST(PrologEditor, RewritesTheCommentsAboveAnEntity) {
    struct TParser : TDocParser {   // keeps the text of the last line
        std::wstring Words;
        void Read(TCodeItem& item, const TLines& prolog, int) override {
            item.AuxText = Words = prolog.empty() ? L"" : Trim(prolog.back());
        }
        void Write(TCodeItem& item, TLines& prolog, int indent, int) override {
            prolog = {std::wstring(size_t(indent), L' ') + item.AuxText};
            Words = item.AuxText;
        }
    };
    struct TDocumentation : TExplorerServices {
        std::unique_ptr<TDocParser> CreateDocParser() override { return std::make_unique<TParser>(); }
    } documentation;

    TParsedModule<TModuleEditor> m(lanCSharp, L"class A {\r\n\t// one\r\n\t// two\r\n\tvoid M() { }\r\n}\r\n");
    TEditBracket edit(m.Editor);
    auto& method = m.Item(L"M");
    TLWQPrologEditor prolog(m.Editor, method);
    EXPECT_EQ(prolog.GetPrologLines(), (TLines{L"\t// one", L"\t// two"}));
    EXPECT_EQ(method.AuxText, L"// two");
    method.AuxText = L"// new";
    method.Indention = 5;
    prolog.Reformat(TBasePrologEditor::LineIndent);
    EXPECT_EQ(prolog.GetPrologLines(), TLines{L"  // new"});
    prolog.Reformat(TBasePrologEditor::ItemIndent);
    EXPECT_EQ(prolog.GetPrologLines(), TLines{L"     // new"});
    EXPECT_TRUE(TLWQPrologEditor(m.Editor, m.Item(L"A")).GetPrologLines().empty());
}
