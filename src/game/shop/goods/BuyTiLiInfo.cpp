/*
 * Holds the rules for when stamina can be had again and what it costs or gives. Cards and videos
 * become Ready once in each part of the day, judged by the hour and by lastfreshTime; packs and
 * videos get their price or amount from buyTime. A change of state is announced as an event with
 * the type.
 */
#include "game/shop/goods/BuyTiLiInfo.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/LocalTime.h"

void BuyTiLiInfo::UpdateLeftTime() {
    int64_t elapsed = Clock::Since(curTime);
    // The seconds stop at -1, however long the player was away.
    freshTime = int(std::max<int64_t>(-1, freshTime - elapsed));
    lingquTime = int(std::max<int64_t>(-1, lingquTime - elapsed));
}

void BuyTiLiInfo::SetTiLiState(int value) {
    // An unchanged state sends no event, so listeners don't redraw for nothing.
    if (value == getState)
        return;
    getState = value;
    EventManager::dispatchEvent(EventType::FRESHSHOPTILIITEM, type);
}

static int HourOf(int64_t moment) { return CommonUtils::ConvertLongToDateTime(moment).tm_hour; }

// The parts of the day: from eight, noon, five and nine o'clock on. Before eight there is none.
static int PartOfDay(int64_t moment) {
    constexpr int kBegin[] = {8, 12, 17, 21};
    // Counts the beginnings that have passed: 13 o'clock gives 2, for eight and noon, and 7
    // o'clock gives 0.
    return int(std::ranges::count_if(kBegin, [hour = HourOf(moment)](int begin) { return hour >= begin; }));
}

static bool IsOfThisPart(int64_t moment) {
    // The day is compared too, as nine o'clock yesterday and today are both part 1.
    bool same = CommonUtils::IsToday(moment) && PartOfDay(moment) == PartOfDay(Clock::Now());
    return same || CommonUtils::IsPutBack(moment);
}

bool BuyTiLiInfo::FreshGuaguaCaiTime() {
    if (isfreeTime || PartOfDay(Clock::Now()) == 0 || IsOfThisPart(lastfreshTime))
        return false;
    SetTiLiState(Ready);
    lastfreshTime = Clock::Now();
    return true;
}

bool BuyTiLiInfo::FreshVideoTime(int pause) {
    constexpr int kTeaTime = 16;  // an hour without videos
    if (isfreeTime)
        return false;
    int hour = HourOf(Clock::Now());
    // A pause replaces the hours altogether: with one, videos come at night and at 16 o'clock too.
    if (pause == 0 && (hour < 8 || hour == kTeaTime)) {
        if (getState == Taken)
            return false;
        SetTiLiState(Taken);
        lastfreshTime = 0;  // nobody has watched it: it is there again with the next hour of videos, or a server that knows of none
        return true;
    }
    if (pause ? Clock::Since(lastfreshTime) < pause : IsOfThisPart(lastfreshTime))
        return false;
    SetTiLiState(Ready);
    lastfreshTime = Clock::Now();
    return true;
}

int64_t BuyTiLiInfo::GetNextFreshTime() const {
    struct Row { int until, card, other, taken; };  // hours after eight o'clock
    constexpr Row kRows[] = {{8, 0, 0, 0}, {12, 2, 4, 4}, {17, 6, 8, 9}, {21, 11, 13, 13}, {24, 15, 17, 24}};
    // The last row ends at 24, so every hour finds one. At 13 o'clock after a card was taken it is
    // the third: 8 + 9 = 17, the next part of the day. At 22 it is 8 + 24 = 32, past midnight.
    const Row* row = std::ranges::find_if(kRows, [now = HourOf(Clock::Now())](const Row& one) { return now < one.until; });
    int hours = getState != Ready ? row->taken : type == ScratchCard ? row->card : row->other;
    return LocalTime::AtHour(8 + hours);
}

int BuyTiLiInfo::GetCostBuyTime() const {
    // Packs bought 0 times cost nothing, 1 to 3 times the first price, 4 to 7 the second, then the
    // third. AfterLoad sees to it that a loaded list has three entries.
    return buyTime == 0 ? 0 : buyTime < 4 ? buyList.at(0) : buyTime < 8 ? buyList.at(1) : buyList.at(2);
}

int BuyTiLiInfo::GetVideoTiLi() const { return buyTime <= 10 ? 30 : buyTime <= 20 ? 20 : buyTime <= 30 ? 10 : 5; }
