#include "game/core/Models.h"

#include <map>
#include <utility>

static std::multimap<int, std::function<void()>>& Makers() {
    static std::multimap<int, std::function<void()>> makers;
    return makers;
}

bool Models::Register(int order, std::function<void()> make) {
    Makers().emplace(order, std::move(make));
    return true;
}

void Models::Make() {
    for (const auto& [order, make] : std::exchange(Makers(), {}))
        make();
}
