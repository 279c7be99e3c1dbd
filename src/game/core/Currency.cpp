/*
 * Ties each counted item id to its profile field, its display method and its sound, so that
 * callers can handle any of the five through one table. Of searches All and returns a pointer into
 * it.
 */
#include "game/core/Currency.h"

#include <algorithm>

#include "game/core/ItemIds.h"

const std::vector<Currency>& Currency::All() {
    // Built once at the first call and constant from then on, so pointers from Of stay valid while
    // the game runs.
    static const std::vector<Currency> all{
        {ItemIds::kEnergy, &PlayInfo::nengLiang, &PlayInfoCtl::AddMagic, ""},
        {ItemIds::kCoins, &PlayInfo::gold, &PlayInfoCtl::AddCoin, "get_soft_cur"},
        {ItemIds::kGems, &PlayInfo::zuanShi, &PlayInfoCtl::AddDiamond, "add_gem"},
        {ItemIds::kExperience, &PlayInfo::curExp, &PlayInfoCtl::AddExp, "get_xp"},
        {ItemIds::kStamina, &PlayInfo::tiLi, &PlayInfoCtl::AddTiLiNum, "get_energy"}};
    return all;
}

const Currency* Currency::Of(int itemId) {
    auto found = std::ranges::find(All(), itemId, &Currency::itemId);
    return found == All().end() ? nullptr : &*found;
}
