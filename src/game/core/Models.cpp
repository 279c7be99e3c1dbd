/*
 * Keeps the makers that models register and runs them once.
 */
#include "game/core/Models.h"

#include <utility>
#include <vector>

static std::vector<std::function<void()>>& Makers() {
    static std::vector<std::function<void()>> makers;
    return makers;
}

bool Models::Register(std::function<void()> make) {
    Makers().push_back(std::move(make));
    return true;
}

void Models::Make() {
    // The list is emptied first, so a maker may register another without disturbing the loop.
    for (const auto& make : std::exchange(Makers(), {}))
        make();
}
