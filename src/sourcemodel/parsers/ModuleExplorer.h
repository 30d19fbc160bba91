#pragma once
#include "rtl/system/Services.h"
#include "sourcemodel/model/CodeItems.h"
#include "sourcemodel/parsers/ExplorerOptions.h"
#include "sourcemodel/tokens/Tokenizers.h"

class TModuleExplorer;

// Looks at the tokens of a module while it is parsed, and writes hints about its code into Messages.
// This one looks at nothing.
class TExplorerMetricsHandler {
public:
    virtual ~TExplorerMetricsHandler() = default;
    TMessagesItem Messages;

    virtual void ClearMessages() { Messages.ClearMessages(); }
    virtual void PrepareTokenizer(TLWBaseTokenizer&) {}   // before the first token
    virtual void ScanComment(const TLWBaseTokenizer&) {}
    virtual void ScanIdentifier(const TProcItem&, const TLWBaseTokenizer&) {}   // these in the body of a routine
    virtual void ScanNumber(const TProcItem&, const TLWBaseTokenizer&) {}
    virtual void ScanString(const TProcItem&, const TLWBaseTokenizer&) {}
    virtual void AnalyzeModule(TModuleItem&, const std::wstring& /*text*/) {}   // after the parse
};

// What others add to every parse. It is set at start-up: the parser's thread asks it too.
struct TParseServices : TService<TParseServices> {
    virtual ~TParseServices() = default;
    virtual std::unique_ptr<TExplorerMetricsHandler> NewMetricsHandler(TSourceLanguageKind) {
        return std::make_unique<TExplorerMetricsHandler>();
    }
};

// The parser of a language: turns the text of a module into its code model and messages. It never gives up on a text.
// An explorer parses one module, or one after the other, on any thread.
class TModuleExplorer {
public:
    virtual ~TModuleExplorer() = default;
    const TSourceLanguageKind Language;
    const TExplorerSettings Settings;   // as they were when the explorer was made
    bool ReadsPart = false;             // of a C# file: then its first comment isn't about the whole file

    // false: aborted, and the model is not complete. A fragment holds members of a class, without the class.
    bool Explore(const std::wstring& text, bool fragment = false);

    std::unique_ptr<TModuleItem> ModuleItem =
        std::make_unique<TModuleItem>();   // made anew by each parse; whoever wants to keep it takes it
    TMessagesItem Messages;
    const std::unique_ptr<TExplorerMetricsHandler> MetricsHandler;
    std::function<bool(int line)> OnQueryAbort;   // asked every few thousand tokens; true ends the parse

protected:
    explicit TModuleExplorer(TSourceLanguageKind language);
    virtual void DoExplore(const std::wstring& text, bool fragment) = 0;   // fills ModuleItem and Messages
    void Begin();                                                          // with an empty module
};

// The explorer of a language; raises EAbort for lanUndefined.
std::unique_ptr<TModuleExplorer> NewExplorer(TSourceLanguageKind);
inline std::unique_ptr<TModuleExplorer> NewExplorerForFile(std::wstring_view fileName) {
    return NewExplorer(LanguageOfFile(fileName));
}
