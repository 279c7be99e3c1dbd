#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/shop/goods/BuyTiLiInfo.h"

// The stamina shop of a map: the ways to stamina that it has, and what it gives. Each map with stamina of its own adds one:
//     static const bool s_shop = TiLiShop::Add({.isHere = [] { return Scene::Name() == "Garden"; }, …});
struct TiLiShop {
    std::function<bool()> isHere;  // this map is shown
    std::function<std::vector<Rec<BuyTiLiInfo>>&()> cells;
    std::function<void()> save;
    std::function<void(int stamina, Vec3 from)> give;
    std::string icon = "itemIcon/2078";
    int packPause = 86400;     // seconds until packs cost as little as at first
    bool countsTasks = false;  // buying here is shopping of the day

    static bool Add(TiLiShop shop);
    // That of the map which is shown, or none.
    static const TiLiShop* Here();
    // The shops of gems or of stamina were opened: by and by the main map's stamina shop has more to offer.
    static void AddOpenTimes();

    Rec<BuyTiLiInfo> Cell(int type) const;
    int PackPrice() const;
    // For what is left over when no pack can be paid any more: ten coins a point.
    int LeftCoinsGive() const;
    // A new day: its first videos give the most again.
    static void BeginDay(const std::vector<Rec<BuyTiLiInfo>>& cells);
    // Once a second
    void UpdateBuyTiLiList() const;
};
