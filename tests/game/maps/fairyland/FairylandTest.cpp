#include "game/maps/fairyland/Fairyland.h"

#include <set>

#include "engine/core/Strings.h"
#include "engine/draw/Pictures.h"
#include "game/core/EventManager.h"
#include "game/core/GameServerData.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "tests/game/play/MapTest.h"

namespace {
class FairylandTest : public MapTest, public Living {
protected:
    void SetUp() override {
        MapTest::SetUp();
        EventManager::addEventListener(EventType::ACTIVITYFAIRYLANDPOSITION, {this, &FairylandTest::OnLevel});
    }
    void OnLevel(const EventData&) { ++woken; }
    static FairylandInfo& Land() { return *Fairyland::Instance().fairylandInfo; }
    int woken = 0;
};
}

TEST_F(FairylandTest, TreasuresOnTheLandWakeItOnceAllFriendsAreThere) {
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("2441", {}));
    Frames(60);
    EXPECT_EQ(woken, 0) << "somebody is still missing";
    player().roleLevel = 14;
    GameData::Instance().playInfo.Save();
    Enter();
    EXPECT_EQ(woken, 1) << "it lies there already";
    EXPECT_EQ(Land().activityLevels, std::vector{1});
    EXPECT_TRUE(Land().ActivityPartIsOpen(1));
    EXPECT_TRUE(Land().IsHadDecoration(Land().decorations[0]));
    EXPECT_TRUE(Land().HasNoGetReward());
    Land().AddGetRewards(1);
    EXPECT_FALSE(Land().HasNoGetReward());
    Fairyland::Instance().ActivityLevel(2441);
    EXPECT_EQ(woken, 1);

    int friends = RankingListDataCtl::counted(RankingListDataCtl::Friends);
    for (int treasure = 2442; treasure <= 2454; ++treasure)
        Fairyland::Instance().ActivityLevel(treasure);
    EXPECT_TRUE(Land().IsAllLevelActivity());
    EXPECT_EQ(RankingListDataCtl::counted(RankingListDataCtl::Friends), friends + 1);
    EXPECT_EQ(std::set(Land().decorations.begin(), Land().decorations.end()).size(), size_t(FairylandInfo::kParts));
}

TEST_F(FairylandTest, EachLevelHasATreasureOfItsOwnAndGifts) {
    auto& tables = GameModelManager::Instance();
    std::set<int> treasures;
    for (const auto& level : Fairyland::Levels()) {
        SCOPED_TRACE(level->level);
        EXPECT_TRUE(treasures.insert(level->needItemId).second);
        EXPECT_EQ(level->level, int(treasures.size()));
        EXPECT_TRUE(tables.GetItemInfoById(std::to_string(level->needItemId)));
        for (const std::string& reward : Split(level->rewards, ';'))
            EXPECT_TRUE(tables.GetItemInfoById(Split(reward, ',')[0])) << reward;
        EXPECT_TRUE(Pictures::Find("UIIcon/" + level->rewardIcon)) << level->rewardIcon;
    }
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        EXPECT_TRUE(tables.GetItemInfoById(std::to_string(Fairyland::DefaultDecoration(part)))) << part;
}

TEST_F(FairylandTest, ItTravelsWithItsPlayerAndStaysWithNobodyElse) {
    player().roleLevel = 14;
    Fairyland::Instance().ActivityLevel(2444);
    auto document = GameServerData::FromText(GameData::Instance().SetGameServerData());
    ASSERT_TRUE(document);
    GameData::Instance().ClearData();
    EXPECT_TRUE(Land().activityLevels.empty());
    EXPECT_FALSE(Store::Text("fairylandInfo").empty()) << "a new one is saved";
    GameData::Instance().ParseServerData(*document);
    EXPECT_EQ(Land().activityLevels, std::vector{4});
    GameData::Instance().ReadLocalData();
    EXPECT_EQ(Land().activityLevels, std::vector{4});
}
