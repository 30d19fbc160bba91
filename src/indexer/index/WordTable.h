#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Gives each word a number, from 0 on. Another spelling is another word.
class TWordTable {
public:
    // Room for a large project: to move to a larger place means new memory, which costs more than the words do. What
    // isn't used costs nothing.
    TWordTable() { Letters.reserve(Slots.size() * 10); }
    void AppendNumbers(const std::vector<std::wstring_view>& words, std::vector<uint32_t>& numbers);   // each once
    uint32_t Count() const { return uint32_t(Starts.size()) - 1; }
    size_t Length() const { return Letters.size(); }   // of all words, each with one letter more
    std::wstring_view Word(uint32_t number) const {
        return std::wstring_view(Letters).substr(Starts[number], Starts[number + 1] - Starts[number] - 1);
    }

private:
    struct TSlot {
        uint32_t Hash, Start;   // of the word in Letters; 0: the slot is empty
        uint32_t Number, LastCall;
    };
    TSlot& SlotOf(std::wstring_view word, uint32_t hash);
    bool IsAt(uint32_t start, std::wstring_view word) const;
    void Grow();

    // The word is in the slot to which its hash leads, or in one of the next.
    size_t FirstSlot(uint32_t hash) const { return size_t(uint64_t(hash) * Slots.size() >> 32); }
    size_t NextSlot(size_t slot) const { return (slot + 1) & (Slots.size() - 1); }

    std::vector<TSlot> Slots = std::vector<TSlot>(1 << 17);
    std::wstring Letters = std::wstring(1, L'\0');   // a zero, then all words, each with a zero behind it
    std::vector<uint32_t> Starts = {1};              // of each word, and of the next one
    uint32_t Calls = 0;
};
