/*
 * Holds the zoo's one saved record and connects it to the rest of the game in its constructor.
 * Items sent through toZoo are added to mainSceneItems and saved. FetchFromBag moves zoo items out
 * of the bag through that same hook, so toZoo has to be connected before gameReady calls it.
 */
#include "game/maps/zoo/ZooData.h"

#include <vector>

#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/player/rankings/RankingListDataCtl.h"

static const bool s_model = Models::Add<ZooData>(32);

ZooData& ZooData::Instance() {
    static ZooData data;
    return data;
}

ZooData::ZooData() {
    Hooks::toZoo.Add([this](const std::string& itemId, int count) {
        // One entry for each piece, so a count of 3 adds the id three times. A negative count is
        // raised to 0 first, as it would become a huge number in size_t.
        roleData->mainSceneItems.insert(roleData->mainSceneItems.end(), size_t(std::max(0, count)), itemId);
        roleData.Save();
    });
    Hooks::saveZooMagnet.Add([this] { roleData.Save(); });
    Hooks::gameReady.Add(10, [this] { FetchFromBag(); });
    PlayerView::Now().zooAnimals = [this] { return roleData->activeAnimalList; };
    RankingListDataCtl::counted.Add([this](int type) {
        return type == RankingListDataCtl::ZooLevel   ? roleData->ShownLevel()
               : type == RankingListDataCtl::Habitats ? int(roleData->zooRoomList.size())
                                                      : 0;
    });
}

// Earlier they waited among the materials.
void ZooData::FetchFromBag() {
    auto& bag = GameData::Instance().bagDic;
    std::vector<std::string> animals;
    for (const auto& [itemId, count] : bag)
        if (auto item = GameModelManager::Instance().GetItemInfoById(itemId); item && item->isZoo)
            animals.push_back(itemId);
    // Removing while going through the bag would upset that loop, so the ids are gathered first.
    // The count is read before its entry goes.
    for (const std::string& itemId : animals) {
        Hooks::toZoo(itemId, bag.Get(itemId));
        bag.Remove(itemId);
    }
    if (!animals.empty())
        bag.Save();
}
