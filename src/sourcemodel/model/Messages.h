#pragma once
#include "sourcemodel/model/CodeItem.h"

enum TMessageKind : uint8_t { msgError, msgWarning, msgInformation };
std::wstring_view MessageKindToText(TMessageKind);

struct TMessageDetails {
    std::wstring Text;
    int Line = 0, Column = 0;   // from 1
    TMessageKind Kind = msgError;
    std::wstring_view Category;   // a fixed text: a module can have thousands of messages
};

// What a parser had to say about a module.
class TMessagesItem : public TCodeItem {
public:
    explicit TMessagesItem(std::wstring category = {}) : TCodeItem(ckError), Category(std::move(category)) {
        LineNr = 0;
    }

    std::wstring Category;
    std::vector<TMessageDetails> Messages;

    TMessageDetails& AddMessage(std::wstring text, int line, TMessageKind kind, int column = 0);
    // The text says where
    TMessageDetails& AddMessageAt(const std::wstring& text, int line, TMessageKind kind, int column);
    void ClearMessages();                   // also those in groups
    TMessageKind HighestSeverity() const;   // msgInformation without messages
    std::wstring GetMessagesText() const;
    void GroupByCategory();   // moves messages with a category into the child of that category, behind those it has

    void Assign(const TCodeItem& source) override;
    void WriteProperties(TDictionary& properties) const override;

private:
    TMessagesItem& Group(std::wstring_view category);
};
