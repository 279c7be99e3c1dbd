/*
 * Draws one of several weighted entries by adding up weights until the running total meets a
 * random draw. PickEntry and PickInOrder read "ID,WEIGHT" texts and share PickAtLeast; PickPlace
 * works on bare weights and gives an index.
 */
#include "game/core/Weighted.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"

namespace {
struct Entry {
    std::string id;
    int weight;
};
}

static std::vector<Entry> Read(const std::vector<std::string>& texts) {
    std::vector<Entry> entries;
    // Entries without a weight are skipped, and parts after the second are ignored.
    for (const std::string& text : texts)
        if (auto parts = Split(text, ','); parts.size() > 1)
            entries.push_back({parts[0], ToInt(parts[1])});
    return entries;
}

static std::string PickAtLeast(const std::vector<Entry>& entries) {
    int sum = 0, total = 0;
    for (const Entry& entry : entries)
        sum += entry.weight;
    int draw = Random::Range(0, sum);
    // With weights 1 and 3, a draw of 1 takes the first and 2 the second.
    for (const Entry& entry : entries)
        if ((total += entry.weight) >= draw)
            return entry.id;
    return {};
}

std::string Weighted::PickEntry(std::string_view entries) {
    std::vector<Entry> sorted = Read(Split(entries, ';'));
    // Lighter entries come first; those of equal weight keep their order.
    std::stable_sort(sorted.begin(), sorted.end(), [](const Entry& a, const Entry& b) { return a.weight < b.weight; });
    return PickAtLeast(sorted);
}

std::string Weighted::PickInOrder(const std::vector<std::string>& entries) { return PickAtLeast(Read(entries)); }

int Weighted::PickPlace(const std::vector<int>& weights) {
    // The total has to exceed the draw here: with weights 2 and 3, a draw of 1 gives place 0 and 2
    // gives place 1. An empty list gives 0, too.
    int draw = Random::Range(0, std::accumulate(weights.begin(), weights.end(), 0)), total = 0;
    for (size_t i = 0; i < weights.size(); ++i)
        if ((total += weights[i]) > draw)
            return int(i);
    return 0;
}
