#include "sourcemodel/model/Messages.h"
#include "rtl/settings/EnumTables.h"
#include "rtl/text/Format.h"
#include "shared/text/Dictionary.h"

std::wstring_view MessageKindToText(TMessageKind kind) {
    static constexpr std::wstring_view words[] = {L"Error", L"Warning", L"Information"};
    static_assert(HasEach<TMessageKind>(words));
    return words[kind];
}

TMessageDetails& TMessagesItem::AddMessage(std::wstring text, int line, TMessageKind kind, int column) {
    return Messages.emplace_back(TMessageDetails{std::move(text), line, column, kind, {}});
}

TMessageDetails& TMessagesItem::AddMessageAt(const std::wstring& text, int line, TMessageKind kind, int column) {
    return AddMessage(Format(L"%s in line %d col %d", text, line, column), line, kind, column);
}

void TMessagesItem::ClearMessages() {
    Messages.clear();
    ClearChildren();
}

TMessageKind TMessagesItem::HighestSeverity() const {
    TMessageKind highest = msgInformation;
    for (auto& message : Messages)
        highest = std::min(highest, message.Kind);
    return highest;
}

std::wstring TMessagesItem::GetMessagesText() const {
    std::wstring text;
    for (auto& message : Messages)
        text += message.Text + L"\r\n";
    return text;
}

TMessagesItem& TMessagesItem::Group(std::wstring_view category) {
    for (auto& child : Children)
        if (auto& group = static_cast<TMessagesItem&>(*child); SameText(group.Category, category)) return group;
    return Add<TMessagesItem>(std::wstring(category));
}

void TMessagesItem::GroupByCategory() {
    for (auto& message : Messages)
        if (!message.Category.empty()) Group(message.Category).Messages.push_back(message);
    std::erase_if(Messages, [](auto& message) { return !message.Category.empty(); });
    SortChildren([](auto& a, auto& b) {
        return CompareText(static_cast<const TMessagesItem&>(a).Category,
                           static_cast<const TMessagesItem&>(b).Category) < 0;
    });
}

void TMessagesItem::Assign(const TCodeItem& source) {
    auto* messages = dynamic_cast<const TMessagesItem*>(&source);
    if (!messages) return TCodeItem::Assign(source);
    Messages = messages->Messages;
    Category = messages->Category;
}

void TMessagesItem::WriteProperties(TDictionary& properties) const {
    TCodeItem::WriteProperties(properties);
    WriteText(properties, L"Messages", GetMessagesText());
}
