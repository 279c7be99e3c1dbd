#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"

// Something that the mystery shop may have.
struct MySteryShopInfo {
    int productid = 0;
    int itemid = 0;
    int itemnum = 0;
    int needdiamond = 0;  // prices before the discount; 0 isn't sold for these
    int needcoin = 0;
    int randomweight = 0;
    int positionindex = 0;
    std::string discounts;  // percent: "20,30,50"
    std::string discountweight;
    int istips = 0;         // 1 is marked while it is new
    int conditiontype = 0;  // 1 level, 2 the next friend, 3 the statue's level
    int conditioncanshu = 0;
    int desctype = 0;       // 1 the item's own page, 2 the text below
    int descid = 0;
    RECORD(MySteryShopInfo, productid, itemid, itemnum, needdiamond, needcoin, randomweight, positionindex, discounts,
           discountweight, istips, conditiontype, conditioncanshu, desctype, descid);

    bool FitsPlayer() const;
    int CountDiscount() const;
};

// What it has now, for coins or for gems.
struct MySteryShopItemInfo {
    int productid = 0;
    int buydiamond = 0;
    int itemId = 0;
    int itemnum = 0;
    int buycoin = 0;
    int discount = 0;
    bool isbuy = false;
    int istips = 0;
    int desctyp = 0;
    int desccontent = 0;
    int positionindex = 0;
    RECORD(MySteryShopItemInfo, productid, buydiamond, itemId, itemnum, buycoin, discount, isbuy, istips, desctyp,
           desccontent, positionindex);
};

struct MySteryShopData {
    std::vector<Rec<MySteryShopItemInfo>> mySteryShopItemInfos;
    int64_t freshTime = 0;
    bool isOpen = false;
    bool firstopen = false;  // nobody has seen these goods yet
    RECORD(MySteryShopData, mySteryShopItemInfos, freshTime, isOpen, firstopen);
};

// Ten surprising goods at a time, for three hours. What was drawn is kept: neither a restart nor a look changes it.
class MySteryShop {
public:
    static constexpr int kStay = 3 * 3600;  // of the same goods

    static MySteryShop& Instance();

    Saved<Rec<MySteryShopData>> data{"mysteryshopdata", WhenMissing::CreateEmpty, {58, "mySteryShopData"}};

    // Opens when the player has come far enough, and has new goods when the old ones have been there long enough.
    bool IsOpen();
    int64_t FreshAt() const;
    void FreshShopData();
    // Something new is worth a look.
    bool HaseReadPoint() const;

private:
    void SellOut();
};
