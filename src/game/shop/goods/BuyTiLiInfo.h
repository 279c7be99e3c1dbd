#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/Record.h"

// A way to stamina in the shop of a map: what it offers now, and when there is more.
struct BuyTiLiInfo {
    enum Type { ScratchCard = 1, Pack = 2, LeftCoins = 3, Video = 4 };
    enum State { Closed, Ready, Taken };  // of cards and videos

    int type = 0;
    bool isOpen = false;
    int freshTime = 0;   // seconds until a pack costs as little as at first
    int lingquTime = 0;
    int buyTime = 0;     // packs since then, the first of all being free; or the day's videos
    int getState = Closed;
    int64_t curTime = 0;      // when the seconds were counted last
    bool freshState = false;  // packs have become dearer before
    bool isfreeTime = false;  // the first card or video waits at any hour
    int64_t lastfreshTime = 0;
    std::vector<int> buyList = {350, 700, 1050};
    void AfterLoad() { buyList.resize(3, 1050); }
    RECORD(BuyTiLiInfo, type, isOpen, freshTime, lingquTime, buyTime, getState, curTime, freshState, isfreeTime,
           lastfreshTime, buyList);

    void UpdateLeftTime();
    void SetTiLiState(int value);
    // Cards and videos come anew some times a day; videos after a pause instead, where one is given. True when something has
    // changed.
    bool FreshGuaguaCaiTime();
    bool FreshVideoTime(int pause);
    int64_t GetNextFreshTime() const;
    // What the next pack costs, in coins
    int GetCostBuyTime() const;
    // What the next video gives
    int GetVideoTiLi() const;
};
