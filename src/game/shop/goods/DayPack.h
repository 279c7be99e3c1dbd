#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "game/core/ItemReawrdInfo.h"

// A pack of the gem shop. Number 100 is that of beginners; each of the others may be the day's.
struct BuyDiamondAcivityInfo {
    int id = 0;
    std::string levels;         // of the players to whom it is offered: "5,14"
    std::string icons;          // its picture
    float needdoolar = 0;
    std::string rewards;        // "2075,150;1720,1"
    std::string seasonrewards;  // one more, for each season
    std::string productsIdAn;   // the price key
    RECORD(BuyDiamondAcivityInfo, id, levels, icons, needdoolar, rewards, seasonrewards, productsIdAn);

    std::vector<ItemReawrdInfo> Goods() const;
};

// The gem pack of the day: another one each day, and one a day.
class DayPack {
public:
    static constexpr const char* goods = "dayPack";
    static constexpr int kStarter = 100;

    static std::vector<Rec<BuyDiamondAcivityInfo>>& Rows();
    static Rec<BuyDiamondAcivityInfo> Find(int id);
    // None when it was bought.
    static Rec<BuyDiamondAcivityInfo> OfToday();
    static void Pick();
};
