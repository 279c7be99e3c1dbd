#include "game/core/Models.h"

#include "engine/core/Registry.h"

static Registry<int, std::function<void()>>& Makers() {
    static Registry<int, std::function<void()>> makers("the models' place");
    return makers;
}

bool Models::Register(int order, std::function<void()> make, CodePlace code) {
    return Makers().Add(order, std::move(make), code);
}

void Models::Make() {
    Makers().Each([](int, const auto& make) { make(); });
}
