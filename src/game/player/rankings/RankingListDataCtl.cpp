/*
 * Keeps the player's own values for the rankings, and the lists that the server sends. Count works
 * out a value from the game's data, and kValues says in which field of the record it belongs.
 * InitData fills the whole record, and UpdataRankingListInfo renews one value when a hook reports
 * a change. Both save it, and ValueOf reads from it.
 */
#include "game/player/rankings/RankingListDataCtl.h"

#include <algorithm>

#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/net/NetManager.h"
#include "game/player/avatars/HeadModel.h"

static const bool s_model = Models::Add<RankingListDataCtl>();

// In the order of their numbers
static constexpr int RankingListData::*kValues[] = {
    &RankingListData::playerLevel,     &RankingListData::roleNum,           &RankingListData::zoomLevel,
    &RankingListData::zoomQxdNum,      &RankingListData::handbookNum,       &RankingListData::headNum,
    &RankingListData::headkNum,        &RankingListData::minigameStarNum,   &RankingListData::fairytownBuildNum,
    &RankingListData::roleDressNum,    &RankingListData::petNum};

RankingListDataCtl& RankingListDataCtl::Instance() {
    static RankingListDataCtl controller;
    return controller;
}

RankingListDataCtl::RankingListDataCtl() {
    Hooks::gameReady.Add([this] { InitData(); });
    Hooks::rankingChanged.Add([this](int type) { UpdataRankingListInfo(type); });
}

// Without a record the value is counted on the spot. The type is used as an index unchecked, so it
// must lie from 0 to below kTypes.
int RankingListDataCtl::ValueOf(int type) const {
    return rankingListData ? (*rankingListData).*kValues[type] : Count(type);
}

static int OwnDresses() {
    constexpr int kFirstGiven = 1080, kLastGiven = 1210;  // everybody has these
    const auto& dresses = GameData::Instance().playInfo->dressIdList;
    // Both ends belong to the given ones: 1080 and 1210 don't count, 1079 and 1211 do.
    return int(std::ranges::count_if(dresses, [](int id) { return id < kFirstGiven || id > kLastGiven; }));
}

int RankingListDataCtl::Count(int type) {
    constexpr int kWon = 2;
    const PlayInfo& player = *GameData::Instance().playInfo;
    const HeadStateInfo& pictures = *HeadModel::Instance().stateInfo;
    // What other parts of the game report for this type. Friends adds it to the role level, types
    // without a case of their own use it alone, and the rest ignore it.
    int others = counted(type);
    switch (type) {
        case Level: return player.playerLevel;
        case Friends: return player.roleLevel + others;
        case PictureBook: return 0;
        case Avatars:
            return int(std::ranges::count_if(pictures.m_headInfoList, [](const auto& one) { return one->state == kWon; }));
        case Frames: return int(pictures.m_getHeadKuangList.size());
        case Dresses: return OwnDresses();
        case Pets: return PetSystemCtl::Instance().CountPets();
        default: return others;
    }
}

void RankingListDataCtl::InitData() {
    constexpr int kFirstLevel = 2;
    if (GameData::Instance().playInfo->playerLevel < kFirstLevel)
        return;
    if (!rankingListData)
        rankingListData = std::make_shared<RankingListData>();
    for (int type = 0; type < kTypes; ++type)
        (*rankingListData).*kValues[type] = Count(type);
    rankingListData.Save();
}

void RankingListDataCtl::UpdataRankingListInfo(int type) {
    constexpr int kFirstLevel = 7;
    // Below level 7 single changes aren't written, so reaching 7 counts everything afresh to make
    // up for them.
    if (!rankingListData || (type == Level && GameData::Instance().playInfo->playerLevel == kFirstLevel))
        InitData();
    // Has to stand before the record is used: at level 1 InitData returns without making one. It
    // also keeps a wrong type away from kValues.
    if (GameData::Instance().playInfo->playerLevel < kFirstLevel || type < 0 || type >= kTypes)
        return;
    (*rankingListData).*kValues[type] = Count(type);
    rankingListData.Save();
}

void RankingListDataCtl::GetRankingList(int type, std::function<void(int reason)> callback) {
    NetManager::GetRankingList(type, [=, this](Rec<RankingListServerInfo> list, int reason) {
        // A failed request leaves the last list in place. The callback gets its reason either way,
        // and finds a new list already stored.
        if (list)
            m_lists.at(size_t(type)) = std::move(list);
        if (callback)
            callback(reason);
    });
}
