#include "indexer/index/WordTable.h"
#include <utility>

static uint32_t HashOf(std::wstring_view word) {
    uint32_t hash = 0;
    for (wchar_t c : word)
        hash = (hash ^ uint32_t(c)) * 0x9E3779B1u;
    return hash;
}

void TWordTable::AppendNumbers(const std::vector<std::wstring_view>& words, std::vector<uint32_t>& numbers) {
    Calls++;
    // Most slots are in no cache. So the memory is asked for all of them before the first one is read.
    std::vector<uint32_t> hashes;
    hashes.reserve(words.size());
    for (auto word : words) {
        hashes.push_back(HashOf(word));
        __builtin_prefetch(&Slots[FirstSlot(hashes.back())]);
    }
    for (size_t i = 0; i < words.size(); i++) {
        TSlot& slot = SlotOf(words[i], hashes[i]);
        if (std::exchange(slot.LastCall, Calls) != Calls) numbers.push_back(slot.Number);
    }
}

TWordTable::TSlot& TWordTable::SlotOf(std::wstring_view word, uint32_t hash) {
    size_t i = FirstSlot(hash);
    for (; Slots[i].Start; i = NextSlot(i))
        if (Slots[i].Hash == hash && IsAt(Slots[i].Start, word)) return Slots[i];
    if (Count() > Slots.size() / 4 * 3) {
        Grow();
        return SlotOf(word, hash);
    }
    // Any of these may find no memory: the slot comes last, and the letters of a word that has none are overwritten.
    const uint32_t start = Starts.back(), number = Count();
    Letters.resize(start);
    Letters.append(word).push_back('\0');
    Starts.push_back(uint32_t(Letters.size()));
    Slots[i] = {hash, start, number, 0};
    return Slots[i];
}

bool TWordTable::IsAt(uint32_t start, std::wstring_view word) const {
    return Letters.compare(start, word.size(), word) == 0 && !Letters[start + word.size()];
}

void TWordTable::Grow() {
    const auto smaller = std::exchange(Slots, std::vector<TSlot>(Slots.size() * 2));
    for (auto& slot : smaller) {
        if (!slot.Start) continue;
        size_t i = FirstSlot(slot.Hash);
        while (Slots[i].Start)
            i = NextSlot(i);
        Slots[i] = slot;
    }
}
