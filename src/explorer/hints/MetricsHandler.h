#pragma once
#include "session/MetricsOptions.h"
#include "sourcemodel/parsers/ModuleExplorer.h"
#include "wizards/strings/ResStrOptions.h"

// Below which text the explorer shows the hints of a kind.
std::wstring_view CategoryOf(TLWQMetric);
inline constexpr wchar_t IrregularLineBreaks[] = L"Irregular line breaks";   // not to be switched off

// Has hints about a module while it is parsed: what has grown too large, and what readers stumble over. It works on the
// thread that parses.
class TLWQMetricsHandler : public TExplorerMetricsHandler {
public:
    explicit TLWQMetricsHandler(TSourceLanguageKind language) : Language(language) {}

    void ScanComment(const TLWBaseTokenizer&) override;
    void ScanIdentifier(const TProcItem&, const TLWBaseTokenizer&) override;
    void ScanNumber(const TProcItem&, const TLWBaseTokenizer&) override;
    void ScanString(const TProcItem&, const TLWBaseTokenizer&) override;
    void ClearMessages() override;
    void AnalyzeModule(TModuleItem&, const std::wstring& text) override;

private:
    bool Wants(TLWQMetric) const;
    void Add(TLWQMetric, std::wstring&& text, int line, int column);
    void Add(TLWQMetric, std::wstring&& text, const TLWBaseTokenizer& at);
    void Add(TLWQMetric, std::wstring&& text, const TCodeItem& at);
    bool IsLineExcluded(const TLWBaseTokenizer&);
    void AddToken(TLWQMetric, const TProcItem&, const TLWBaseTokenizer&);
    void AddWithStatement(const TProcItem&, const TLWBaseTokenizer&);
    void AddAnonymousMethod(const TLWBaseTokenizer&);
    const std::wstring& LocationOf(const TProcItem&);

    // The whole module, after the parse
    void CheckSections(const TClassItem&);
    void CheckItem(TCodeItem&);
    void CheckRoutine(TProcItem&);
    void CheckLines(const std::wstring& text);
    void AddLongLine(int line, int length);
    void NameEntities(TModuleItem&);

    const TSourceLanguageKind Language;
    const TProcItem* LastRoutine = nullptr;   // in which something was found
    std::wstring LastLocation;
    const wchar_t* LastLine = nullptr;   // which had a literal
    bool LastLineExcluded = false;
    bool InAssembler = false;       // between "asm" and "end"
    std::vector<size_t> Nameless;   // messages that will name their entity when it is known

    // The user's, as they were when the parse began
    const TMetricsSettings Settings = LiveMetricsOptions().Settings();
    const TStringExclusions Strings = ResStrOptions().ScanFilter.Exclusions();
};

// Gives every parse its handler.
struct TLiveMetrics : TParseServices {
    std::unique_ptr<TExplorerMetricsHandler> NewMetricsHandler(TSourceLanguageKind language) override {
        return std::make_unique<TLWQMetricsHandler>(language);
    }
};
