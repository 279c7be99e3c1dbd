#include "game/core/Weighted.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"

std::string Weighted::PickEntry(std::string_view entries) {
    struct Entry {
        std::string id;
        int weight;
    };
    std::vector<Entry> sorted;
    int sum = 0;
    for (const std::string& entry : Split(entries, ';')) {
        auto parts = Split(entry, ',');
        if (parts.size() < 2)
            continue;
        sorted.push_back({parts[0], ToInt(parts[1])});
        sum += sorted.back().weight;
    }
    std::stable_sort(sorted.begin(), sorted.end(), [](const Entry& a, const Entry& b) { return a.weight < b.weight; });
    int draw = Random::Range(0, sum), total = 0;
    for (const Entry& entry : sorted)
        if ((total += entry.weight) >= draw)
            return entry.id;
    return {};
}

int Weighted::PickPlace(const std::vector<int>& weights) {
    int sum = 0;
    for (int weight : weights)
        sum += weight;
    int draw = Random::Range(0, sum), total = 0;
    for (size_t i = 0; i < weights.size(); ++i)
        if ((total += weights[i]) > draw)
            return int(i);
    return 0;
}
