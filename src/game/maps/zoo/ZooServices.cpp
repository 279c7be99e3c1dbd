// What the rest of the game asks of the zoo.

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ZooDropInfo.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/ui/BoxContents.h"

static RoleData& Zoo() { return RoleData::Instance(); }

// What the zoo has for the main map goes there by plane.
static void SendHome() {
    auto items = std::exchange(Zoo().toMainScenesList, {});
    for (const std::string& itemId : items)
        Deliveries::Main().Await(itemId);
    if (!items.empty())
        RoleData::SaveRoleData();
}

// The first of its levels that brings somebody who comes out of a chest. 0 when it has somebody, or when things are in it.
static int FirstLevelFor(const ItemInfo& chest) {
    const auto drop = ZooRows::GetZooDropInfo(chest.dropId);
    if (!drop || !drop->fixedDrop.empty() || !drop->randomDrop.empty())
        return 0;
    const auto comesOut = [&](int family) {
        const auto young = [=](int quality) { return bool(ZooRows::GetZooZooInfoByQuality(1, quality, family)); };
        return (!drop->greenDrop.empty() && young(1)) || (!drop->blueDrop.empty() && young(2)) || (!drop->redDrop.empty() && young(3));
    };
    const auto& levels = ZooRows::ZooLevelInfo();
    const auto first = std::ranges::find_if(levels, comesOut, &ZooLevelInfo::unlock);
    return std::ranges::any_of(Zoo().activeAnimalList, comesOut) ? 0 : int(first - levels.begin()) + 1;
}

// On its way there, it also waits for the place where airships land. Whoever has no zoo yet hears when it comes, too.
static std::string WhatItSays(const ItemInfo& thing) {
    constexpr int kOpensAtLevel = 95247, kZooComesFirst = 95248, kZooOpens = 9;
    const bool isThere = Scene::Name() == "ZoomScene", hasZoo = isThere || GameData::Instance().playInfo->playerLevel >= kZooOpens;
    const int level = std::max(FirstLevelFor(thing), isThere || ZooCargo::LandingPlaceIsSwept() ? 0 : ZooCargo::kLandsFrom);
    return level ? Replace(Texts::Of(hasZoo ? kOpensAtLevel : kZooComesFirst), "|level|", ToText(level)) : "";
}

static const bool s_serves = [] {
    Hooks::toZoo.Add([](const std::string& itemId, int count) {
        Zoo().mainSceneItems.insert(Zoo().mainSceneItems.end(), size_t(std::max(0, count)), itemId);
        RoleData::SaveRoleData();
    });
    Hooks::saveZooMagnet.Add(RoleData::SaveRoleData);
    Hooks::gameReady.Add(SendHome);
    ForTheZoo::whyClosed.Add(WhatItSays);
    PlayerView::Now().zooAnimals = [] { return Zoo().activeAnimalList; };
    RankingListDataCtl::counted.Add([](int type) {
        return type == RankingListDataCtl::ZooLevel   ? Zoo().ShownLevel()
               : type == RankingListDataCtl::Habitats ? int(Zoo().zooRoomList.size())
                                                      : 0;
    });
    return true;
}();
