/*
 * Checks that LoadTipsModel gives the tips that fit level and scene in rounds, each once before
 * one comes again, and keeps what was shown in the store.
 */
#include "game/player/start/LoadTipsModel.h"

#include <set>

#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "tests/game/Player.h"
#include "tests/game/core/TableFolder.h"

TEST(LoadTipsTest, TipsComeInRounds) {
    Store::Open("");
    ReadNewPlayer();
    TableFolder tables;
    // At level 1 the ranges 1-6, 1-1 and 1-9 fit and 2-9 doesn't; tip 5 belongs to scene 4, so a
    // round has three tips.
    tables.List("loadTipsList", "id,level,scene,type,value\n1,\"1,6\",1,1,9\n2,\"2,9\",1,1,9\n3,\"1,1\",1,1,9\n"
                                "4,\"1,9\",1,1,9\n5,\"1,9\",4,1,9\n");
    LoadTipsModel& tips = LoadTipsModel::Instance();
    CommondInfo::NameScene = "MainScene";
    for (int round = 0; round < 3; ++round) {
        std::set<int> shown;
        for (int i = 0; i < 3; ++i)
            shown.insert(tips.GetInfo()->id);
        EXPECT_EQ(shown, (std::set{1, 3, 4})) << round;
    }
    CommondInfo::NameScene = "ExploreLand_800";
    EXPECT_EQ(tips.GetInfo()->id, 5);
    EXPECT_EQ(tips.loadTipsData->list4, std::vector<int>{5});
    // Outside each range nothing is given, and list4 keeps its one entry.
    GameData::Instance().playInfo->playerLevel = 99;
    EXPECT_FALSE(tips.GetInfo());
    EXPECT_EQ(FromJson<LoadTipsData>(Store::Text("loadtipsdata"))->list4.size(), 1u);
    CommondInfo::NameScene = "";
    ReadNewPlayer();
}
