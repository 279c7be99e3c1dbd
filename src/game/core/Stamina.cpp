#include "game/core/Stamina.h"

#include <algorithm>

#include "engine/core/Clock.h"

int Stamina::Recover() {
    if (IsFull())
        return 0;
    int points = int(std::min<int64_t>(most - amount, Clock::Since(since) / seconds));
    amount += points;
    since += int64_t(points) * seconds;
    return points;
}

int Stamina::Next() const { return IsFull() ? 0 : int(seconds - Clock::Since(since) % seconds); }

int64_t Stamina::UntilFull() const {
    return IsFull() ? 0 : std::max<int64_t>(0, int64_t(most - amount) * seconds - Clock::Since(since));
}

void Stamina::Add(int points) {
    if (IsFull())
        since = Clock::Now();
    amount = std::max(0, amount + points);
}
