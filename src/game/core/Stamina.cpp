#include "game/core/Stamina.h"

#include <algorithm>

#include "engine/core/Clock.h"

int Stamina::Recover() { return Recover(Clock::Now()); }

int Stamina::Recover(int64_t until) {
    if (IsFull()) {
        since = std::max(since, until);  // should there be room for more, it grows from then on
        return 0;
    }
    const int64_t grown = std::max<int64_t>(0, Clock::Since(since) - (Clock::Now() - until));
    int points = int(std::min<int64_t>(most - amount, grown / seconds));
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

// What forgets one may ask for stamina itself, so each time they are asked anew.
void Stamina::EndHelp() {
    for (std::vector<Help> ended;; ended.clear()) {
        helpEnded(ended);
        if (ended.empty())
            return;
        const Help first = *std::ranges::min_element(ended, {}, &Help::end);
        looksBack = true;
        comesBack(first.end);
        looksBack = false;
        first.forget();
    }
}
