/*
 * Checks what pets change on an island: how fast stamina returns, how much of it there is room
 * for, what felling costs, and what stars bring while an album is on. Help puts one pet to work,
 * and the tests then read the state that the game itself keeps. Clock::Shift lets hours pass, but
 * the frames after it are needed before the game acts on them.
 */
#include "IslandVisit.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"

namespace {
class IslandPetsTest : public IslandVisit {
protected:
    void SetUp() override {
        IslandVisit::SetUp();
        Pets().OpenPetSystem();
        Arrive(LandActivityInfo::Wide);
    }
    static PetSystemCtl& Pets() { return PetSystemCtl::Instance(); }
    // Empties the first place and resets the count of helpers, so that one test can call this for
    // several pets in turn. A failed ASSERT leaves just this function, and the test goes on.
    static void Help(int id) {
        Pets().data->petBuffGridDatas[0]->petid = 0;
        Pets().data->buffactivitynum = 1;
        Pets().AddPet(id)->level = 4;
        ASSERT_TRUE(Pets().ActivityPetBuff(*Pets().data->GetPetDataById(id)));
        Frames(2);
    }
    // Starts a new interval with stamina well below the limit, so the answer is the whole
    // interval. Callers may also use it just to reset the clock.
    int SecondsToNext() {
        data.isolaStateInfo->tiLiNum = 10;
        data.isolaStateInfo->recoverTiLiTime = Clock::Now();
        return IsolaDataCtl::Instance().UpdateRecoverTiLi();
    }
};
}

TEST_F(IslandPetsTest, WindBringsStaminaAndOneSeesWhoHelps) {
    EXPECT_EQ(SecondsToNext(), 180);
    Help(12023);
    EXPECT_EQ(SecondsToNext(), 138);
    EXPECT_FALSE(Scene::Find("petBuffbtn12028"));
    Help(12028);
    EXPECT_TRUE(Scene::Find("petBuffbtn12028"));
    EXPECT_FALSE(Scene::Find("petBuffbtn12026"));
    TakePicture("islandpets");
    Clock::Shift(5 * 3600);
    Frames(130);
    EXPECT_FALSE(Scene::Find("petBuffbtn12028")) << "its lantern is out";
    EXPECT_EQ(data.isolaStateInfo->GetIsolaMaxTili(), 75);
}

TEST_F(IslandPetsTest, RoomForMoreStaminaIsFilledFromThenOnUntilItGoes) {
    data.isolaStateInfo->tiLiNum = 75;
    // A full day of waiting lies behind, with stamina at the old limit. It must not be paid out at
    // once when the limit rises.
    data.isolaStateInfo->recoverTiLiTime = Clock::Now() - Clock::kDay;
    Help(12028);
    const int most = data.isolaStateInfo->GetIsolaMaxTili();
    ASSERT_GT(most, 75);
    Frames(70);
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, 75);
    SecondsToNext();
    data.isolaStateInfo->tiLiNum = 70;
    data.SaveIsolaStateInfo();
    Clock::Shift(30 * 3600);
    Enter();
    Frames(70);
    EXPECT_EQ(data.isolaStateInfo->GetIsolaMaxTili(), 75);
    // The helper has gone and the limit is 75 again, yet what was filled while there was room is
    // kept.
    EXPECT_EQ(data.isolaStateInfo->tiLiNum, most);
}

// One time in five, half of what it cost and one more
TEST_F(IslandPetsTest, ManyHandsCatchStamina) {
    constexpr int kTimes = 150;
    std::string kind = Board().GetItemListByKindType(ItemInfo::Felling).front()->Get<BaseItem>()->Info()->itemId;
    auto cheaper = [&](int cost) {
        int times = 0;
        for (int i = 0; i < kTimes; ++i) {
            Object* tree = Make(kind);
            data.isolaStateInfo->tiLiNum = 1000;
            tree->Send("ClickCaiJi");
            int spent = 1000 - data.isolaStateInfo->tiLiNum;
            // For a cost of 10 the cheaper price is 10 - 5 - 1 = 4, and for 5 it is 5 - 2 - 1 = 2.
            EXPECT_TRUE(spent == cost || spent == cost - cost / 2 - 1) << spent;
            times += spent < cost;
            tree->Send("DestroyItem");
            Frames(1);
        }
        return times;
    };
    data.isolaStateInfo->tiLiNum = 1000;
    Make(kind)->Send("ClickCaiJi");
    int cost = 1000 - data.isolaStateInfo->tiLiNum;
    ASSERT_GT(cost, 0);
    Random::Seed(3);
    EXPECT_EQ(cheaper(cost), 0);
    Help(12026);
    // 150 / 5 = 30, so anything from 15 to 45 passes. The seed above makes the count repeatable.
    EXPECT_NEAR(cheaper(cost), kTimes / 5, 15);
}

TEST_F(IslandPetsTest, StarsBringPacksWhileAnAlbumIsOn) {
    auto second = IslandRows::GetLandStarLevelInfo(2, data.IslandId());
    EXPECT_EQ(IslandStars::StarGift(*second, false).itemId, 2015);
    Living cards;
    PetSystemCtl::petOfAlbum.Add(&cards, [] { return 12022; });
    EXPECT_EQ(IslandStars::StarGift(*second, false).itemId, 12012);
    EXPECT_EQ(IslandStars::StarGift(*second, true).itemId, 2075) << "the golden row has its own levels";
}
