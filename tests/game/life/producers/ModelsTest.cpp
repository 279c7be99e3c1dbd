// What producers do, without a screen.
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/Goods.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"
#include "game/life/producers/CastleModel.h"
#include "game/life/producers/CreatureUpgradesDialog.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/GiftFan.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/NengliangModel.h"
#include "game/life/producers/StatueLevelUpGiftPanel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/producers/StatueUpGradeDialog.h"
#include "game/net/NetManager.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"

namespace {
class ProducerModelsTest : public MapTest {
protected:
    void TearDown() override {
        // The frame has to come before the base class tears the map down.
        Frames(1);  // what has changed is written
        MapTest::TearDown();
    }
    static StatueModel& statues() { return StatueModel::Instance(); }
    // Stands for a player who collects what a producer has made. The list must hold something, so
    // each call also checks that the step before it produced goods. The list is emptied in place,
    // and the model's Harvested is called after it where the test goes on.
    static void TakeAll(std::vector<std::string>& goods) {
        EXPECT_FALSE(goods.empty());
        goods.clear();
    }
};
}

using Statue = StatueStateInfo;

TEST_F(ProducerModelsTest, FoodBringsOneStarAtATimeAndThenTreats) {
    struct Case {
        const char* name;
        int stars, experience;
        const char* food;
        bool newStar;
        int starsThen, experienceThen, treats;
    };
    // The rows fit a food 380 that is worth 300, with 100 needed for the second star and 1000 for
    // a treat. From one star and 0, 300 - 100 leaves 200 and no third star is tried. From five
    // stars and 2900, 3200 gives three treats and leaves 200.
    const Case kCases[]{
        {"too little", 1, 0, "350", false, 1, 20, 0},
        {"just enough", 1, 50, "360", true, 2, 0, 0},
        {"enough for two", 1, 0, "380", true, 2, 200, 0},
        {"a shining star feeds all", 2, 0, "2014", true, 3, 50, 0},
        {"the last star", 4, 700, "360", true, 5, 0, 0},
        {"beyond it", 5, 900, "380", false, 5, 200, 1},
        {"far beyond it", 5, 2900, "380", false, 5, 200, 3},
    };
    auto statue = statues().GetStateInfoByType("390");
    statue->state = Statue::CREATECOMPLETE;
    for (const Case& c : kCases) {
        SCOPED_TRACE(c.name);
        // The rows share one statue, so its stars, experience and treats are set afresh before
        // each feeding.
        statue->curStar = c.stars, statue->curExp = c.experience, statue->rewardNum = 0;
        EXPECT_EQ(statues().Feed(statue, c.food), c.newStar);
        EXPECT_EQ(statue->curStar, c.starsThen);
        EXPECT_EQ(statue->curExp, c.experienceThen);
        EXPECT_EQ(statue->rewardNum, c.treats);
    }
}

// The last ones stand, and parts of them lie about, on lands that open long before.
TEST_F(ProducerModelsTest, AMonumentChestHoldsWhatIsOfUse) {
    constexpr int kChest = 2321;
    constexpr size_t kCoins = 2, kLeast = 3;
    for (const auto& land : LandRows::mainUnLockList()) {
        // The level is raised with max and lands stay open, so each roll is made by a player who
        // has at least what the last one had. Every chest must then hold 2 + 3 = 5 things or more.
        player().playerLevel = std::max(player().playerLevel, land->needLevel);
        Scene::Find<GridManager>()->OpenMapByType(land->mapType);
        EXPECT_GE(Goods::Roll(kChest).size(), kCoins + kLeast) << "with land " << land->mapType;
    }
}

TEST_F(ProducerModelsTest, StatuesTellHowFarThePlayerHasCome) {
    EXPECT_EQ(statues().GetActiveLevel(), 0);
    statues().GetStateInfoByType("390")->state = Statue::INCD;
    statues().GetStateInfoByType("490")->state = Statue::WAITCREATE;
    statues().GetStateInfoByType("590")->state = Statue::WAITOPEN;
    EXPECT_EQ(statues().GetActiveLevel(), 2);
    EXPECT_EQ(statues().GetCurActivityStatueId(), 590);
    EXPECT_EQ(statues().GetHasJianZaoStataue(), 2);
    // A statue that rests has been built and counts as complete. One in WAITCREATE has yet to be
    // built and does not.
    EXPECT_TRUE(statues().StatueHasComplete("390"));
    EXPECT_FALSE(statues().StatueHasComplete("490"));
    for (const auto& statue : statues().statueList)
        statue->state = Statue::INCD;
    EXPECT_EQ(statues().GetActiveLevel(), 13);

    // A save that lacks one, and knows another's part by an old id.
    std::erase_if(statues().statueList, [](const auto& statue) { return statue->itemId == "868"; });
    // The part's id is spoiled and saved, with a frame to write it, before Enter loads it.
    // Afterwards the statue must be found by "380" again and still be in INCD, so mending restores
    // the id without losing the state. The missing 868 comes back as NOOPEN.
    statues().GetStateInfoByPreItemId("380")->preItemId = "old";
    statues().Save();
    Frames(1);
    Enter();
    EXPECT_EQ(statues().GetStateInfoByType("868")->state, Statue::NOOPEN);
    EXPECT_EQ(statues().GetStateInfoByPreItemId("380")->state, Statue::INCD);
}

// Saved when something was half done, or by a game that knew less.
TEST_F(ProducerModelsTest, DamagedSavesAreMended) {
    // The statue has four parts but a state that lags behind them, and seven stars where five are
    // the most. Loading moves it on to WAITCREATE and cuts the stars to five. The castle's entry
    // has no item id, yet it must be found as 1510 with the row of its second star.
    Store::SetText("statueList", R"({"traget":[{"statueType":1,"itemId":"390","state":1,"curItemNum":4,"curStar":7}]})");
    Store::SetText("CastleList", R"({"traget":[{"localplace":"-4,8,0","castleStarLevel":2}]})");
    // Farm 1120 has its four parts and must come out as Assembled. Farm 1230 has two of its stalls
    // saved, one at the impossible position 9. After loading there are four, the one from position
    // 2 sits at index 2, and the first empty one is at 0.
    Store::SetText("liveFarmsStateList", R"({"traget":[{"itemId":"1120","state":1,"curItemNum":4,"preItemId":"1110"},
        {"itemId":"1230","state":4,"preItemId":"1220","liveFarmsList":[{"itemId":"1150","position":9},{"position":2,"state":3}]}]})");
    Enter();
    auto statue = statues().GetStateInfoByType("390");
    EXPECT_EQ(statue->state, Statue::WAITCREATE);
    EXPECT_EQ(statue->curStar, 5);
    EXPECT_EQ(CastleModel::Instance().At("1510", "-4,8,0")->castleInfo->tili, 9);
    auto& farms = LivesFarmsModel::Instance();
    EXPECT_EQ(farms.GetLiveFarmSateInfoByItemId("1120")->state, LivesFarmsStateInfo::Assembled);
    auto coop = farms.GetLiveFarmSateInfoByItemId("1230");
    ASSERT_EQ(coop->liveFarmsList.size(), 4u);
    EXPECT_EQ(coop->liveFarmsList[2]->state, LivesFramsInfo::Spent);
    EXPECT_EQ(coop->GetEmptyFarmInfo()->position, 0);
}

TEST_F(ProducerModelsTest, RestEndsInItsTimeWhateverTheClockSays) {
    auto statue = statues().GetStateInfoByType("390");
    Job rest = Statue::JobOf(statue);
    rest.Begin(8 * 3600);
    // The number of videos goes with the length of the job: three for eight hours, one for a
    // single hour further down.
    EXPECT_EQ(*rest.videos, 3);
    Clock::Shift(3600);
    EXPECT_EQ(rest.Left(), 7 * 3600);
    statue->state = Statue::INCD;
    EXPECT_EQ(NetManager::GetNoticeData().fourth_time, Clock::Now() + 7 * 3600) << "whoever is away is reminded";
    // Seven hours were left. With the clock 30 days back, a plain difference would give 30 days
    // more, but Left answers the full eight hours. It counts on from the new time too, since eight
    // hours later the rest is over.
    Clock::Shift(-30 * 86400);  // the player puts the clock back
    EXPECT_EQ(rest.Left(), 8 * 3600);
    Clock::Shift(8 * 3600);
    EXPECT_EQ(rest.Left(), 0);
    rest.Begin(3600);
    EXPECT_EQ(*rest.videos, 1);
    // Hurrying by 5000 s takes more than the 3600 s that are left, and the rest stops at 0 instead
    // of going below it.
    rest.Hurry(5000);
    EXPECT_EQ(rest.Left(), 0);
}

TEST_F(ProducerModelsTest, APresentIsFreeOnceThenCostsStamina) {
    auto statue = statues().GetStateInfoByType("390");
    statue->state = Statue::CREATECOMPLETE;
    // Nine is one less than a present costs, so the first one can succeed just because it is free.
    // The second call fails for another reason: the first present has not been taken yet.
    player().tiLi = 9;
    ASSERT_TRUE(statues().Produce(statue));
    EXPECT_FALSE(statues().Produce(statue)) << "one after another";
    EXPECT_EQ(player().tiLi, 9);
    EXPECT_FALSE(statue->animalList.empty());
    size_t animals = statue->animalList.size();
    TakeAll(statue->rewardList);
    // Harvested and then Rested bring the statue back to where it can produce. The next refusal is
    // therefore about stamina alone: 9 is too little, while 10 is enough and leaves 0.
    statues().Harvested(statue);
    statues().Rested(statue);
    EXPECT_FALSE(statues().Produce(statue));
    EXPECT_EQ(statue->state, Statue::CREATECOMPLETE) << "nothing is spent";
    player().tiLi = 10;
    ASSERT_TRUE(statues().Produce(statue));
    EXPECT_EQ(player().tiLi, 0);
    EXPECT_GT(statue->animalList.size(), animals) << "those that still wait stay";
}

TEST_F(ProducerModelsTest, AFactoryIsRebuiltAndGetsItsStars) {
    using enum CastleStateInfo::StateType;
    auto& factories = CastleModel::Instance();
    EXPECT_EQ(factories.Create("1540", "1,1,0")->state, NEEDJIANZAO) << "a ruin";
    auto mill = factories.Create("1510", "2,2,0");
    // Plenty of stamina, so that no Produce in the loops fails for lack of it.
    player().tiLi = 100000;
    for (int star = 1; star <= 3; ++star) {
        // The row is copied, because castleInfo may point to the next star's row once the last
        // rebuilding of this star is complete. The loop limits must not change under way.
        const CastleInfo row = *mill->castleInfo;
        ASSERT_EQ(row.starLevel, star);
        // A star takes levelUpNum rebuildings. The max lets the loop run once even if the last
        // star's row has 0 there, which shows that rebuilding then adds no star.
        for (int rebuilt = 0; rebuilt < std::max(1, row.levelUpNum); ++rebuilt) {
            // A mill gives chanChuNum harvests between two rebuildings. After each but the last it
            // can produce again; after the last it needs building and Produce refuses.
            for (int i = 1; i <= row.chanChuNum; ++i) {
                int stamina = player().tiLi;
                ASSERT_TRUE(factories.Produce(mill));
                EXPECT_EQ(player().tiLi, stamina - row.tili);
                TakeAll(mill->createItemList);
                factories.Harvested(mill);
                EXPECT_EQ(mill->state, i < row.chanChuNum ? CANSHENGCHAN : NEEDJIANZAO);
            }
            EXPECT_FALSE(factories.Produce(mill));
            factories.Build(mill);
            EXPECT_GT(CastleStateInfo::JobOf(mill).Left(), 0);
            // Stopping a building that has begun puts the mill back to NEEDJIANZAO, so it has to
            // be begun again before Complete.
            factories.Stop(mill);
            EXPECT_EQ(mill->state, NEEDJIANZAO);
            factories.Build(mill);
            factories.Complete(mill);
        }
    }
    EXPECT_EQ(mill->castleStarLevel, 3) << "there is no fourth";
}

TEST_F(ProducerModelsTest, AFieldGrowsAnewUntilItWithers) {
    auto& farms = FarmModel::Instance();
    auto field = farms.Create("850", "1,1,0");
    // A field gives six harvests. The first five are each followed by 60 s of growing, which Ripen
    // ends here without waiting; the sixth leaves it withered.
    for (int i = 1; i <= 6; ++i) {
        EXPECT_EQ(field->state, FarmStateInfo::Ripe);
        TakeAll(field->itemList);
        farms.Harvested(field);
        if (i == 6)
            break;
        EXPECT_EQ(FarmStateInfo::JobOf(field).Left(), 60);
        farms.Ripen(field);
    }
    EXPECT_EQ(field->state, FarmStateInfo::Withered);
    // One stamina less than the row asks for must be refused. The exact amount is accepted and
    // leaves 0.
    player().tiLi = field->Row()->needTiLi - 1;
    EXPECT_FALSE(farms.Clear(field));
    player().tiLi = field->Row()->needTiLi;
    EXPECT_TRUE(farms.Clear(field));
    EXPECT_EQ(player().tiLi, 0);
    // Clearing pays as well: after Cleared the item list has to hold something again.
    farms.Cleared(field);
    TakeAll(field->itemList);
}

TEST_F(ProducerModelsTest, AnimalsWaitForAStall) {
    auto& farms = LivesFarmsModel::Instance();
    auto shed = farms.GetLiveFarmSateInfoByItemId(ItemIds::cowShed);
    EXPECT_FALSE(farms.AddPart(shed)) << "nobody has made one yet";
    shed->state = LivesFarmsStateInfo::Collecting;
    for (int i = 0; i < 4; ++i)
        EXPECT_TRUE(farms.AddPart(shed));
    EXPECT_FALSE(farms.AddPart(shed)) << "it has all four";
    farms.Build(shed);
    farms.Complete(shed);
    // Five animals come to four stalls, so one is left over and is counted in leftItemNum.
    for (int i = 0; i < 5; ++i)
        farms.TakeIn(shed);
    EXPECT_EQ(shed->leftItemNum, 1);

    auto stall = shed->liveFarmsList[2];
    // The stall gives Row()->num harvests. These return 0, since the experience in addExp2 comes
    // with the harvest after clearing. Grown is called just when the stall is growing, because the
    // last harvest leaves it Spent.
    for (int i = 1; i <= stall->Row()->num; ++i) {
        ASSERT_EQ(stall->state, LivesFramsInfo::Ready);
        TakeAll(stall->RewardList);
        EXPECT_EQ(farms.Harvested(shed, stall), 0);
        if (stall->state == LivesFramsInfo::Growing)
            farms.Grown(stall);
    }
    ASSERT_EQ(stall->state, LivesFramsInfo::Spent);
    ASSERT_TRUE(farms.Clear(stall));
    TakeAll(stall->RewardList);
    EXPECT_EQ(farms.Harvested(shed, stall), stall->Row()->addExp2);
    EXPECT_EQ(stall->state, LivesFramsInfo::Ready) << "the one that waited has moved in";
    EXPECT_EQ(shed->leftItemNum, 0);

    // AfterLoad is called directly on a state such as a save could hold. A ready stall without
    // goods gets some, and a clearing that was under way counts as finished.
    stall->RewardList.clear();
    shed->liveFarmsList[1]->state = LivesFramsInfo::Clearing;
    shed->AfterLoad();
    EXPECT_FALSE(stall->RewardList.empty()) << "a save may lack what it has ready";
    EXPECT_EQ(shed->liveFarmsList[1]->state, LivesFramsInfo::Cleared);
}

TEST_F(ProducerModelsTest, AStatuesGiftsAreOfferedAtMostEveryHalfHour) {
    constexpr int kOffer = 5010, kStatue = 800;
    statues().GetStateInfoByType("800")->state = Statue::CREATECOMPLETE;
    // Reports the progress number times and notes whether the offer is queued before any frame
    // runs. Then the panel gets time to open, is closed, and gets time to go, so that the next
    // call starts without one.
    auto offers = [&](int itemId, int number) {
        PopupQueue::GreetAgain();
        while (number-- > 0)
            StatueGifts::Instance().UpdateStatueLevelGiftProgress(itemId);
        bool offered = Scene::Find<PopupQueue>()->IsInDlg(kOffer, kStatue);
        Frames(240);
        if (auto dialog = Scene::Find<StatueLevelUpGiftPanel>())
            dialog->CloseAction();
        Frames(120);
        return offered;
    };
    EXPECT_FALSE(Scene::Find("statuelevel"));
    EXPECT_TRUE(offers(730, 20));
    EXPECT_TRUE(Scene::Find("statuelevel")) << "the way back to them";
    // Another statue's progress comes too soon after the first offer. With the clock 1801 s on,
    // one second more than half an hour, a third one is offered.
    EXPECT_FALSE(offers(760, 10));
    Clock::Shift(1801);
    EXPECT_TRUE(offers(770, 6));
    StatueGifts::Instance().Buy(kStatue);
    Clock::Shift(31 * Clock::kDay);
    Frames(120);
    EXPECT_EQ(StatueGifts::Instance().GetGiftStatueState(kStatue)->openState, StatueGiftStateInfo::Open) << "paid for";
}

TEST_F(ProducerModelsTest, TheEnergyStallHasItsPacksAgainTheNextDay) {
    auto& stall = NengliangModel::Instance();
    stall.initInfoList();
    const Rec<NengliangInfo> pack = stall.m_nlStateInfo->m_nengliangList.front();
    int sold = 0;
    // Buys until the stall refuses, so sold ends as the day's limit. EndDay answers false on the
    // same day and true once a day has passed, and after that the pack can be bought again.
    while (stall.Buy(*pack))
        ++sold;
    EXPECT_EQ(sold, pack->limitNum);
    EXPECT_FALSE(stall.EndDay());
    Clock::Shift(Clock::kDay);
    EXPECT_TRUE(stall.EndDay());
    EXPECT_TRUE(stall.Buy(*pack));
}

TEST_F(ProducerModelsTest, EachStarSaysWhatItAdds) {
    struct Case {
        int star;
        std::string news;
    };
    // News is compared as text: an item id, then "+n" if the star gives n more of it, then a
    // space. So "4011+1" is one more of 4011, and a bare "350" has no such number. The first two
    // stars have no news.
    for (const Case& c : {Case{1, ""}, {2, ""}, {3, "350 4011+1 4411 "}, {5, "360 4411+1 "}}) {
        std::string news;
        for (const auto& gift : GiftFan::News(1, c.star))
            news += gift.itemId + (gift.more > 0 ? "+" + ToText(gift.more) : "") + " ";
        EXPECT_EQ(news, c.news) << c.star;
    }
    auto statue = statues().GetStateInfoByType("390");
    // With two stars, gift 4411 is still to come and its click opens no dialog. Gift 4011 opens
    // the one that compares the stars, and it begins at the third.
    statue->curStar = 2;
    Statue::JobOf(statue).Begin(9000);
    auto dialog = DialogManager::Open<StatueUpGradeDialog>("DialogStatueReward");
    dialog->UpdateState(statue);
    Frames(30);
    dialog->ClickGift("4411");
    EXPECT_FALSE(Scene::Find("CreatureUpgradesDlg")) << "a hint says that it comes with the third star";
    dialog->ClickGift("4011");
    auto stars = Scene::Find<CreatureUpgradesDialog>();
    ASSERT_TRUE(stars);
    // Counts the star pictures that are active, which tells which star the dialog shows.
    auto shown = [stars] {
        int count = 0;
        for (const Object* star : stars->Owner().Find("view/after/plate/stars")->Children())
            count += star->Active();
        return count;
    };
    EXPECT_EQ(shown(), 3);
    // Five clicks are more than there are steps either way. Forward it must stop at 5 and back at
    // 2, the stars that the statue has.
    for (int i = 0; i < 5; ++i)
        stars->ClickNext();
    EXPECT_EQ(shown(), 5);
    for (int i = 0; i < 5; ++i)
        stars->ClickBack();
    EXPECT_EQ(shown(), 2);
    statue->rewardNum = 3;
    dialog->Owner().Send("ClickRewardItem");
    EXPECT_EQ(Owned()["2014"], 3) << "treats";
}
