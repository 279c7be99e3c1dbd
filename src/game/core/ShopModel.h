#pragma once

#include <vector>

#include "game/core/FeiJiInfo.h"
#include "game/core/SaveSlot.h"

struct ShopStateInfo {
    std::vector<Rec<FeiJiInfo>> feiJiList;  // deliveries that still hold something, in the order in which they came
    RECORD(ShopStateInfo, feiJiList);
};

// What the main map has got from outside: bought, won or sent.
class ShopModel {
public:
    static ShopModel& Instance();

    Saved<Rec<ShopStateInfo>> shopStateInfo{
        "ShopStateInfo", WhenMissing::CreateEmpty, {13, "shopStateInfo", "", WhenAbsent::Clear}};

    // Keeps a delivery, once, with all that is on board now.
    void AddFeiJiList(const Rec<FeiJiInfo>& info);
    void RemoveFeiJiInList(const Rec<FeiJiInfo>& info);
    bool InFeiJiList(const Rec<FeiJiInfo>& info) const;
};
