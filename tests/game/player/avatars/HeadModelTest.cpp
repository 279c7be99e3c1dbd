/*
 * Checks how HeadModel unlocks avatars and grants frames, against small tables that the fixture
 * writes itself. SetUp empties the store, writes the tables and reads the player; a test then
 * changes the player or the model and looks at stateInfo and at the signals that the hooks have
 * noted. The model is one shared instance, so headGuid is reset before a test and a new player is
 * read after it.
 */
#include "game/player/avatars/HeadModel.h"

#include <set>

#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "tests/game/Player.h"
#include "tests/game/core/TableFolder.h"

namespace {
class HeadModelTest : public testing::Test, public Living {
protected:
    // With the game's own frames, which are rewards until the process ends
    static void SetUpTestSuite() { Models::Make(); }
    void SetUp() override {
        Store::Open("");
        Store::DeleteAll();
        // Avatar 20 opens at playerLevel 3, 30 and 40 once roleLevel and loginDay are 2, and 120
        // stays locked throughout. The quotes keep 2,5 together as one field.
        tables.List("headInfoList", "id,type,canshu,icon,name,desc\n10,5,1,first,71,72\n20,5,3,second,73,74\n"
                                    "30,3,\"2,5\",third,0,0\n40,4,2,days,0,0\n120,9,0,never,0,0\n");
        tables.List("headKuangInfoList", "id,pic\n5,gold\n");
        ReadPlayer();
        model.headGuid = 0;
        Hooks::headRedPoint.Add(this, [this] { ++redPoints; });
        Hooks::rankingChanged.Add(this, [this](int kind) { rankings.insert(kind); });
    }
    void TearDown() override {
        ReadNewPlayer();
    }
    std::set<int> Unlocked() {
        std::set<int> ids;
        for (const auto& info : model.stateInfo->m_headInfoList)
            if (info->state == 2)
                ids.insert(info->id);
        return ids;
    }
    TableFolder tables;
    HeadModel& model = HeadModel::Instance();
    PlayInfo& player() { return *GameData::Instance().playInfo; }
    int redPoints = 0;
    std::set<int> rankings;
};
}

TEST_F(HeadModelTest, AvatarsUnlockByTheirRules) {
    model.initInfoList();
    EXPECT_EQ(Unlocked(), (std::set{10}));
    EXPECT_FALSE(model.stateInfo->HasRedPoint()) << "the first is everybody's, not new";
    // Whatever the first listing signalled is dropped, to see that an update without news is
    // silent.
    redPoints = 0;
    model.UpdateInfoState();
    EXPECT_EQ(redPoints, 0);
    player().playerLevel = 3;
    model.UpdateInfoState();
    EXPECT_EQ(Unlocked(), (std::set{10, 20}));
    EXPECT_EQ(redPoints, 1);
    EXPECT_TRUE(model.stateInfo->HasRedPoint());
    player().roleLevel = 2;
    Store::SetInt("loginDay", 2);
    model.UpdateInfoState();
    EXPECT_EQ(Unlocked(), (std::set{10, 20, 30, 40}));
    ReadPlayer();
    EXPECT_EQ(Unlocked().size(), 4u) << "saved at once";
    // Row 1 is avatar 20, by now unlocked for the player: the state is kept in a copy and not in
    // the table's row.
    EXPECT_EQ(HeadStateInfo::Rows()[1]->state, 0) << "the table stays as it was";
}

TEST_F(HeadModelTest, GrantsCountOnce) {
    model.AddInfoToList("touxiang_qiandao");
    model.AddInfoToList("touxiang_qiandao");
    auto granted = model.stateInfo->m_headInfoList.back();
    // Five rows come from the table, so two grants of the same avatar add one.
    EXPECT_EQ(model.stateInfo->m_headInfoList.size(), 6u);
    EXPECT_EQ(granted->id, 130);
    EXPECT_EQ(granted->name, 5124);
    EXPECT_EQ(granted->desc, 412);
    EXPECT_EQ(model.stateInfo->Find(130), granted);
    EXPECT_EQ(model.GetCurrentIcon(), "touxiang_baby") << "the first one, until another is chosen";
    model.stateInfo->usedId = 130;
    EXPECT_EQ(model.GetCurrentIcon(), "touxiang_qiandao");

    model.AddHeadKuangToList(5);
    EXPECT_EQ(model.headGuid, 10);
    // A value other than 10 shows whether the second grant of the same frame touches the guide.
    model.headGuid = 1;
    model.AddHeadKuangToList(5);
    EXPECT_EQ(model.stateInfo->m_getHeadKuangList, std::vector<int>{5});
    EXPECT_EQ(model.headGuid, 1);
    EXPECT_EQ(rankings, (std::set{5, 6}));
    struct Case {
        const char *rewardTypeB, *rewardTypeC;
        bool won;
    };
    // The frame is the number before the first semicolon, so 5;gold;9 asks for 5. An avatar in
    // rewardTypeB decides alone: touxiang401 isn't won although frame 5 is.
    for (const Case& c : {Case{"", "5;gold;9", true}, Case{"", "6;gold", false}, Case{"touxiang_qiandao", "6", true},
                          Case{"touxiang401;5", "5", false}, Case{"", "", false}})
        EXPECT_EQ(model.ActivityHeadIsGet(c.rewardTypeB, c.rewardTypeC), c.won) << c.rewardTypeB << c.rewardTypeC;
}
