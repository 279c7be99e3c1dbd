#include "server/Calendar.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/core/Strings.h"

constexpr double kDay = 86400, kWeek = 7, kMonth = 28;  // seconds, and days
constexpr int kComing = 3;

namespace chrono = std::chrono;

static int64_t OnDay(chrono::year year, const std::string& day) {
    size_t dash = day.find('-');
    chrono::month_day date{chrono::month(unsigned(ToInt(day.substr(0, dash)))),
                           chrono::day(unsigned(ToInt(day.substr(dash + 1))))};
    return chrono::sys_seconds(chrono::sys_days(year / date)).time_since_epoch().count();
}

std::vector<int64_t> PlannedEvent::Starts(int64_t born, int64_t now) const {
    if (!yearly.empty()) {
        chrono::year year =
            chrono::year_month_day(chrono::floor<chrono::days>(chrono::sys_seconds(chrono::seconds(now)))).year();
        return {OnDay(year - chrono::years(1), yearly), OnDay(year, yearly), OnDay(year + chrono::years(1), yearly)};
    }
    auto start = [&](int run) { return born + std::llround(DayOf(run) * kDay); };
    if (every <= 0)
        return {start(0)};
    int last = std::max(0, int(std::floor((double(now - born) / kDay - first) / every)));
    while (last > 0 && start(last) > now)
        --last;
    std::vector<int64_t> starts;
    for (int i = 0; i <= kComing; ++i)
        starts.push_back(start(last + i));
    return starts;
}

// Where players compare themselves, all days are planned together. What lasts for whole months follows the last one without a pause.
bool PlannedEvent::MovesOn() const {
    return !together && every > 0 && std::fmod(every, kWeek) == 0 && !(days > 0 && std::fmod(days, kMonth) == 0);
}

// All that moves keeps its distance so. A run of a day can't be joined in its last hours: it moves by the others.
double PlannedEvent::DayOf(int run) const {
    constexpr double kMovesBy = 21 / 24.;
    const double planned = first + run * every;
    return planned + (MovesOn() ? kMovesBy * std::floor(planned / kMonth) : 0);
}
