#pragma once

#include <array>
#include <functional>

#include "game/core/Hooks.h"
#include "game/core/Saved.h"
#include "game/net/ServiceRecords.h"

// What players are ranked by. The server reads it in their progress.
struct RankingListData {
    int playerLevel = 0, roleNum = 0, zoomLevel = 0, zoomQxdNum = 0, handbookNum = 0, headNum = 0, headkNum = 0;
    int minigameStarNum = 0, fairytownBuildNum = 0, roleDressNum = 0, petNum = 0;
    RECORD(RankingListData, playerLevel, roleNum, zoomLevel, zoomQxdNum, handbookNum, headNum, headkNum,
           minigameStarNum, fairytownBuildNum, roleDressNum, petNum);
};

// The player's own numbers in the rankings, and the rankings as the server has sent them last. Each ranking has a
// number: its tab in the dialog, and its place in the record.
class RankingListDataCtl {
public:
    static constexpr int kTypes = 11;
    enum Type { Level, Friends, ZooLevel, Habitats, PictureBook, Avatars, Frames, Stars, TownHouses, Dresses, Pets };

    static RankingListDataCtl& Instance();

    Saved<Rec<RankingListData>> rankingListData{
        "rankinglistdata", WhenMissing::ReadAgain, {82, "rankingListInfo"}};

    // Counts everything anew: at each start, and when numbers begin to follow what the player does. Newcomers have none.
    void InitData();
    // One of the numbers has changed.
    void UpdataRankingListInfo(int type);
    // The number as the record has it; newcomers' is counted.
    int ValueOf(int type) const;

    // The parts of the game that come later count what is theirs.
    static inline Hook<int(int type)> counted;

    // The callback gets 0, or why there is no list.
    void GetRankingList(int type, std::function<void(int reason)> callback = {});
    Rec<RankingListServerInfo> GetRankingListInfo(int type) const { return m_lists.at(size_t(type)); }
    void ForgetLists() { m_lists = {}; }

private:
    RankingListDataCtl();
    static int Count(int type);

    std::array<Rec<RankingListServerInfo>, kTypes> m_lists;
};
