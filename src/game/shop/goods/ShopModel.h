#pragma once

#include <vector>

#include "game/core/FeiJiInfo.h"
#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/shop/goods/BuyTiLiInfo.h"

struct ShopInfo;

struct ShopStateInfo {
    static constexpr int kPeriod = 6 * 3600;

    int freshTime = kPeriod;  // length of the period in which each row can be bought so many times
    std::vector<Rec<BuyTiLiInfo>> tiliList;
    std::vector<int> guaguacaiList = std::vector<int>(12);  // the day's cards, each with the stamina that it gave
    std::vector<std::string> buyTimeKeyList;                // what was bought in this period,
    std::vector<int> buyTimeValueList;                      // and how often
    int noTiLiTime = 0;                                     // how often the shops of gems and of stamina were opened
    int64_t curTime = 0;                                    // when the period began
    std::vector<Rec<FeiJiInfo>> feiJiList;  // deliveries that still hold something, in the order in which they came
    RECORD(ShopStateInfo, freshTime, tiliList, guaguacaiList, buyTimeKeyList, buyTimeValueList, noTiLiTime, curTime,
           feiJiList);

    ShopStateInfo() { AfterLoad(); }
    void AfterLoad();
};

// What the main map has got from outside, bought, won or sent; and what its shop still has.
class ShopModel {
public:
    using Rows = std::vector<Rec<ShopInfo>>;

    static ShopModel& Instance();

    Saved<Rec<ShopStateInfo>> shopStateInfo{
        "ShopStateInfo", WhenMissing::CreateEmpty, {13, "shopStateInfo", "", WhenAbsent::Clear}};

    // Keeps a delivery, once, with all that is on board now.
    void AddFeiJiList(const Rec<FeiJiInfo>& info);
    void RemoveFeiJiInList(const Rec<FeiJiInfo>& info);
    bool InFeiJiList(const Rec<FeiJiInfo>& info) const;

    // Rows, in table order
    static Rows GetShowListByType(int type);
    static Rows GetJianCaiList(const std::string& statueId);
    static Rows GetOtherList();
    // The first that can be collected now, or none.
    Rec<ShopInfo> GetFreeInfo() const;

    // What has been bought since the period began. Rows that sell the same for the same currency share one count.
    int GetCaiLiaoBuyTime(const ShopInfo& row) const;
    void AddBuyTime(const ShopInfo& row);
    int64_t GetFreshLeft();
    // Begins a new period when this one is over, or at once for whoever pays for that.
    void FreshTime();
    void ResetFreshTime();
    // A period begins: the zoo has new goods, too. One that ended by itself also brings some to the islands.
    static inline Hook<void()> newGoods, newPeriod;

    Rec<BuyTiLiInfo> GetTiliInfoByType(int type) const;
};
