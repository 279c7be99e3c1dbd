// What the rest of the game asks of the zoo.

#include "game/core/Deliveries.h"
#include "game/core/Hooks.h"
#include "game/core/PlayerView.h"
#include "game/maps/zoo/RoleData.h"
#include "game/player/rankings/RankingListDataCtl.h"

static RoleData& Zoo() { return RoleData::Instance(); }

// What the zoo has for the main map goes there by plane.
static void SendHome() {
    auto items = std::exchange(Zoo().toMainScenesList, {});
    for (const std::string& itemId : items)
        Deliveries::Main().Await(itemId);
    if (!items.empty())
        RoleData::SaveRoleData();
}

static const bool s_serves = [] {
    Hooks::toZoo.Add([](const std::string& itemId, int count) {
        Zoo().mainSceneItems.insert(Zoo().mainSceneItems.end(), size_t(std::max(0, count)), itemId);
        RoleData::SaveRoleData();
    });
    Hooks::saveZooMagnet.Add(RoleData::SaveRoleData);
    Hooks::gameReady.Add(SendHome);
    PlayerView::Now().zooAnimals = [] { return Zoo().activeAnimalList; };
    RankingListDataCtl::counted.Add([](int type) {
        return type == RankingListDataCtl::ZooLevel   ? Zoo().ShownLevel()
               : type == RankingListDataCtl::Habitats ? int(Zoo().zooRoomList.size())
                                                      : 0;
    });
    return true;
}();
