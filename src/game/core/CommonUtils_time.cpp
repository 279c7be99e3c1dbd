/*
 * Answers questions about local days and weeks and writes durations as text. Date arithmetic goes
 * through Local, which splits a timestamp, and HourOf, which joins it again; Midnight and Monday
 * build on these. Durations are split once by Parts, and each format picks its units from there.
 * The stored "lastDay" links ConverDateTimeToLong with isSameDay and IsSameWeek. Weeks begin on
 * Monday here, except in RecycleOpenTime.
 */
#include <cmath>
#include <ctime>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/LocalTime.h"
#include "game/core/Texts.h"

static std::tm Local(int64_t time) {
    std::time_t stamp = time;
    std::tm date{};
    // The _r form fills the caller's own struct, so two dates can be held side by side, as
    // SameDate does.
    localtime_r(&stamp, &date);
    return date;
}

// That hour so many days after a date. Some days are longer or shorter than others.
static int64_t HourOf(std::tm date, int days, int hour) {
    // The day may run past the end of the month or below 1; mktime carries it over, so January 31
    // plus one day becomes February 1.
    date.tm_mday += days;
    date.tm_hour = hour;
    date.tm_min = date.tm_sec = 0;
    // Lets mktime work out summer time for the new date. The flag copied from the old date could
    // shift the result by an hour.
    date.tm_isdst = -1;
    return std::mktime(&date);
}

static int64_t Midnight(const std::tm& date, int days) { return HourOf(date, days, 0); }

static bool SameDate(int64_t a, int64_t b) {
    std::tm x = Local(a), y = Local(b);
    // The day of the year repeats each year, so the year must match too.
    return x.tm_year == y.tm_year && x.tm_yday == y.tm_yday;
}

// Local midnight before the Monday that comes so many weeks after that of a date
static int64_t Monday(const std::tm& date, int weeks) { return Midnight(date, 7 * weeks - (date.tm_wday + 6) % 7); }

int64_t CommonUtils::GetNowTime() { return Clock::Now(); }

std::tm CommonUtils::ConvertLongToDateTime(int64_t timeStamp) { return Local(timeStamp); }

void CommonUtils::ConverDateTimeToLong(int64_t time) { Store::SetInt("lastDay", time); }

// Before any reset has been stored the answer is no, so the day counts as a new one.
bool CommonUtils::isSameDay() { return Store::Has("lastDay") && SameDate(GetNowTime(), Store::Int64("lastDay")); }

bool CommonUtils::IsSameWeek() {
    return Store::Has("lastDay") && TimeUtil::IsSameWeek(GetNowTime(), Store::Int64("lastDay"));
}

bool CommonUtils::IsToday(int64_t time) { return SameDate(time, GetNowTime()); }

bool CommonUtils::IsPutBack(int64_t moment, int64_t within) {
    int64_t ahead = moment - Clock::Now();
    // Both ends are excluded: a moment that is just now, or exactly `within` ahead, isn't put
    // back.
    return ahead > 0 && ahead < within;
}

int CommonUtils::GetDayFreshLeft() { return int(Midnight(Local(GetNowTime()), 1) - GetNowTime()); }

int64_t CommonUtils::RecycleOpenTime() {
    std::tm today = Local(GetNowTime());
    // Sunday is 0, so the offset is 2 on Sunday, 0 on Tuesday and -4 on Saturday: the result may
    // lie in the past.
    return Midnight(today, 2 - today.tm_wday);
}

namespace {
struct Parts {
    int days, hours, minutes, seconds;

    explicit Parts(int count) {
        // A wait that is already over shows as zero. 7384 seconds split into 2 hours, 3 minutes
        // and 4 seconds.
        count = std::max(0, count);
        days = count / Clock::kDay;
        hours = count / 3600 % 24;
        minutes = count / 60 % 60;
        seconds = count % 60;
    }
};
}

static std::string Two(int number) { return (number < 10 ? "0" : "") + ToText(number); }

static std::string Day(int n) { return ToText(n) + Texts::Of(491); }
static std::string Hour(int n) { return ToText(n) + Texts::Of(492); }
static std::string Minute(int n) { return ToText(n) + Texts::Of(493); }
static std::string Second(int n) { return ToText(n) + Texts::Of(494); }

std::string TimeUtil::FormatTime(int seconds) {
    Parts t(seconds);
    // Days are folded back into hours, so the hours may pass 24. They are left out at zero: 65
    // seconds read "01:05".
    int hours = t.days * 24 + t.hours;
    return (hours ? Two(hours) + ":" : "") + Two(t.minutes) + ":" + Two(t.seconds);
}

std::string TimeUtil::FormatTimeToDay(int seconds) {
    Parts t(seconds);
    // Shows the largest unit with the next one below it, even when that one is 0.
    if (t.days)
        return Day(t.days) + " " + Hour(t.hours);
    return t.hours ? Hour(t.hours) + " " + Minute(t.minutes) : Minute(t.minutes) + " " + Second(t.seconds);
}

std::string TimeUtil::FormaTimeToDlg(int seconds) {
    Parts t(seconds);
    if (t.days)
        return Day(t.days) + " " + Hour(t.hours) + " " + Minute(t.minutes);
    return (t.hours ? Hour(t.hours) + " " : "") + Minute(t.minutes) + " " + Second(t.seconds);
}

std::string TimeUtil::FormaTimeToZhenShu(int seconds) {
    Parts t(seconds);
    // Only the largest unit that isn't zero is shown and the rest is cut: 7384 seconds read as 2
    // hours.
    return t.days ? Day(t.days) : t.hours ? Hour(t.hours) : t.minutes ? Minute(t.minutes) : Second(t.seconds);
}

std::string TimeUtil::FormaTimeToKuang(int seconds) {
    Parts t(seconds);
    return t.days ? Day(t.days) : t.hours ? Hour(t.hours) : Two(t.minutes) + ":" + Two(t.seconds);
}

std::string TimeUtil::TimeToStr(int64_t time) {
    std::tm date = Local(time);
    // tm counts years from 1900 and months from 0.
    return ToText(date.tm_year + 1900) + "-" + Two(date.tm_mon + 1) + "-" + Two(date.tm_mday);
}

// On a Monday this leads to the next one, not to the midnight just past.
int TimeUtil::GetFreshTime() { return int(Monday(Local(Clock::Now()), 1) - Clock::Now()); }

// Comparing the Mondays also holds across New Year, where week numbers would start again.
bool TimeUtil::IsSameWeek(int64_t time1, int64_t time2) { return Monday(Local(time1), 0) == Monday(Local(time2), 0); }

// Hours from 24 on fall on later days: 30 means 6 o'clock tomorrow.
int64_t LocalTime::AtHour(int hour) { return HourOf(Local(Clock::Now()), hour / 24, hour % 24); }

int LocalTime::DaysSince(int64_t moment) {
    // Two midnights may lie 23 or 25 hours apart. Rounding still makes that one day, where plain
    // division would turn 23 hours into 0.
    return int(std::lround(double(Midnight(Local(Clock::Now()), 0) - Midnight(Local(moment), 0)) / Clock::kDay));
}
