// The stamina shop of the islands: packs, what is left over of one's coins, and videos.

#include "engine/core/Scene.h"
#include "game/core/Hooks.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaMapUI.h"
#include "game/shop/TiLiShop.h"

// The list is built on first use and afterwards returned as it is. It is a reference into the
// island's state, so changes made by the shop are what the save callback writes.
static std::vector<Rec<BuyTiLiInfo>>& Cells() {
    IsolaDataCtl& data = IsolaDataCtl::Instance();
    auto& cells = data.isolaStateInfo->buyTiLiList;
    if (!cells.empty())
        return cells;
    auto island = data.Island();
    // The pack starts with buyTime 0 on the permanent island and 1 elsewhere; the leftover coins
    // start closed.
    bool free = island && island->activityId == LandActivityInfo::kPermanent;  // its first pack
    for (int type : {BuyTiLiInfo::Pack, BuyTiLiInfo::LeftCoins, BuyTiLiInfo::Video})
        cells.push_back(std::make_shared<BuyTiLiInfo>(BuyTiLiInfo{
            .type = type, .isOpen = type != BuyTiLiInfo::LeftCoins, .buyTime = type == BuyTiLiInfo::Pack && !free ? 1 : 0,
            .getState = BuyTiLiInfo::Ready, .isfreeTime = type == BuyTiLiInfo::Video}));
    return cells;
}

static const bool s_shop = TiLiShop::Add({
    .isHere = [] { return Scene::Find<IsolaMapUI>() != nullptr; },
    .cells = Cells,
    .save = [] { IsolaDataCtl::Instance().SaveIsolaStateInfo(); },
    .give = IsolaMapUI::AddTiLiNum,
    .packPause = 43200});

// A new day sets only the videos' count back, leaving packs and coins as they were. An empty list
// needs nothing, since Cells starts videos at 0 anyway.
static const bool s_days = [] {
    Hooks::newDay.Add(30, [] {
        auto& state = IsolaDataCtl::Instance().isolaStateInfo;
        if (state->buyTiLiList.empty())
            return;
        for (const auto& cell : state->buyTiLiList)
            if (cell->type == BuyTiLiInfo::Video)
                cell->buyTime = 0;
        state.Save();
    });
    return true;
}();
