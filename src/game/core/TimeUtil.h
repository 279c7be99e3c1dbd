#pragma once

#include <cstdint>
#include <string>

// Countdowns and dates as texts.
class TimeUtil {
public:
    static std::string FormatTime(int seconds);             // 01:02:05
    static std::string FormatTimeToDay(int seconds);        // 1h 2m
    static std::string FormaTimeToEntrance(int seconds) { return FormatTimeToDay(seconds); }
    static std::string FormaTimeToDlg(int seconds);         // 1h 2m 5s
    static std::string FormaTimeToZhenShu(int seconds);     // 1h
    static std::string FormaTimeToKuang(int seconds);       // 1h, 02:05
    static std::string TimeToStr(int64_t time);             // 2026-12-22
    // To the next Monday.
    static int GetFreshTime();
    static bool IsSameWeek(int64_t time1, int64_t time2);
};
