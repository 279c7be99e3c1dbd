// What the rest of the game asks of the zoo.

#include <vector>

#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/PlayerView.h"
#include "game/maps/zoo/RoleData.h"
#include "game/player/rankings/RankingListDataCtl.h"

static RoleData& Zoo() { return RoleData::Instance(); }

// Earlier they waited among the materials.
static void FetchFromBag() {
    auto& bag = GameData::Instance().bagDic;
    std::vector<std::string> animals;
    for (const auto& [itemId, count] : bag)
        if (auto item = GameModelManager::Instance().GetItemInfoById(itemId); item && item->isZoo)
            animals.push_back(itemId);
    for (const std::string& itemId : animals) {
        Hooks::toZoo(itemId, bag.Get(itemId));
        bag.Remove(itemId);
    }
    if (!animals.empty())
        bag.Save();
}

// And the zoo kept what it had for the main map.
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
    Hooks::gameReady.Add(FetchFromBag);
    Hooks::gameReady.Add(SendHome);
    PlayerView::Now().zooAnimals = [] { return Zoo().activeAnimalList; };
    RankingListDataCtl::counted.Add([](int type) {
        return type == RankingListDataCtl::ZooLevel   ? Zoo().ShownLevel()
               : type == RankingListDataCtl::Habitats ? int(Zoo().zooRoomList.size())
                                                      : 0;
    });
    return true;
}();
