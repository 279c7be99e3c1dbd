#include "server/Calendar.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/core/Strings.h"

constexpr double kDay = 86400;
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
    auto start = [&](double run) { return born + std::llround((first + run * every) * kDay); };
    if (every <= 0)
        return {start(0)};
    double last = std::max(0.0, std::floor((double(now - born) / kDay - first) / every));
    std::vector<int64_t> starts;
    for (int i = 0; i <= kComing; ++i)
        starts.push_back(start(last + i));
    return starts;
}
