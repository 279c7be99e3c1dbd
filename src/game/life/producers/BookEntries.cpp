// Statues and farms are in the picture book when they are built. In earlier games they came with their land: what isn't
// built yet goes out again.

#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"

static bool WaitsForBuilder(const std::string& itemId) {
    if (itemId == ItemIds::cowShed || itemId == ItemIds::coop)
        return LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(itemId)->state != LivesFarmsStateInfo::Built;
    auto statue = StatueModel::Instance().GetStateInfoByType(itemId);
    return statue && !statue->Built();
}

static const bool s_tidies = [] {
    Hooks::gameReady.Add([] {
        auto& book = GameData::Instance().tujianRewardList;
        if (std::erase_if(book, [](const auto& entry) { return WaitsForBuilder(entry->itemId); }))
            book.Save();
    });
    return true;
}();
