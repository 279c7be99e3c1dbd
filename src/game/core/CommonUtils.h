#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "engine/draw/Label.h"
#include "game/core/GameModelManager.h"

// Small operations that the whole game shares: texts in the player's language, the clock and its days, prices, and a few
// rules about items and roles.
class CommonUtils {
public:
    // The text behind a number; "1" when there is none.
    static std::string SetLanguageText(int id);
    static void SetTextString(const std::string& str, Label* widget);
    static std::string GetSysLanguage();

    // Unix seconds of the device
    static int64_t GetNowTime();
    static int64_t GetServerDtTime() { return GetNowTime(); }
    // Remembers a moment as that of the last daily reset.
    static void ConverDateTimeToLong(int64_t time);
    static bool isSameDay();
    static bool IsSameWeek();
    static bool IsToday(int64_t time);
    static int GetDayFreshLeft();
    static int RecycleOpenTime();

    static std::string GetPriceText(const std::string& price);
    static std::string GetShopPriceText(const std::string& price);
    // Gems that finish a wait at once.
    static int GetCostByTime(int seconds);
    static std::string ChangNumToString(int num);
    static int GetReduceSeasonTime(int seconds);
    static bool IsNumeric(const std::string& number);

    static std::string GetRoleItemIdByRoleLv(int level);
    // A reward's items that the player can use, each as often as it counts, the first to be placed first.
    static std::vector<std::string> AddCreateItemToList(const GameModelManager::Drops& drops);

    // The local market's prices; nothing switches it on.
    static inline bool IsChinese = false;
};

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

// Shuffling in which every entry leaves its place.
class ListExtend {
public:
    template <class T>
    static std::vector<T>& SortRandom(std::vector<T>& list) {
        for (int i = int(list.size()) - 1; i > 0; --i)
            std::swap(list[size_t(i)], list[size_t(Random::Range(0, i))]);
        return list;
    }
    template <class T>
    static std::vector<T> GetRandomChilds(std::vector<T> list, int count) {
        SortRandom(list).resize(std::min(list.size(), size_t(std::max(0, count))));
        return list;
    }
};
