/*
 * Checks the player's profile and the data around it: stamina, coins, gems, workers, statues, bag,
 * orders and offers. The fixture loads GameData from an emptied store and two small tables, then
 * writes each listed event and hooked task into one text. A test changes something through the
 * profile or its controller and compares both the fields and that text, so the order of the
 * messages counts as well. GameData is one shared instance, which is why SetUp and TearDown read
 * it anew from the store.
 */
#include "game/core/PlayInfo.h"

#include "TableFolder.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/Coins.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"

namespace {
// Writes down what the profile tells the rest of the game.
class PlayInfoTest : public testing::Test, public Living {
protected:
    // SetUp and TearDown both go through this list, so an event added here is also taken off
    // again. The expected texts hold the numbers of the enum values, and these shift when a value
    // is put in before them.
    static constexpr EventType kEvents[] = {EventType::UPDATEPLAYLEVELEXP, EventType::OPENFUNEVENT,
                                            EventType::OPENTILISHOP, EventType::OPENDIAMONDSHOP,
                                            EventType::OPENGOLDBUYDLG, EventType::UPDATEBAGEINFO,
                                            EventType::ACTIVITYITEMEVENT, EventType::UPDATEATLASREWARDEVENT};

    void SetUp() override {
        Store::Open("");
        Store::DeleteAll();
        Clock::SetNow(1000000);
        // Written before ReadLocalData, because reading a profile already asks for the experience
        // its level needs. Level 2 is the last one here, with a cap of 82 and a need of 1000.
        tables.List("levelList", "level,maxTiLi,needExp\n1,80,20\n2,82,1000\n");
        tables.List("zsDikuaiList", "index,post,needZs\n");
        data.ReadLocalData();
        data.initGameData();
        // Listening starts only now, so that nothing sent while the data is loaded gets into the
        // first text a test looks at.
        for (EventType type : kEvents)
            EventManager::addEventListener(type, {this, &PlayInfoTest::Hear});
        Hooks::dailyTask.Add(this, [this](int id, int num) { Note("daily", id, num); });
        Hooks::weeklyTask.Add(this, [this](int id, int num) { Note("weekly", id, num); });
        Hooks::monthlyPassTask.Add(this, [this](int kind, int num) { Note("pass", kind, num); });
        // Answers for the one buff a test has chosen through buffId and buff, and with 0 for any
        // other id.
        Hooks::petBuff.Add(this, [this](int id) { return id == buffId ? buff : 0; });
        Hooks::showTip.Add(this, [this](int text) { Note("tip", text, 0); });
    }
    void TearDown() override {
        for (EventType type : kEvents)
            EventManager::removeEventListener(type, {this, &PlayInfoTest::Hear});
        // These belong to the shared instance and would otherwise shorten the times in the next
        // test.
        data.isOpenReduceBuild = data.isOpenSpeedupTili = 0;
        Clock::Reset();
        Store::DeleteAll();
        data.ReadLocalData();
    }

    void Hear(const EventData& event) {
        // Data that is not an int counts as 0, and Note leaves a 0 out: "event 3; " may mean no
        // number, a zero or some other type.
        Note("event", int(event.type), event.data.Is<int>() ? event.data.To<int>() : 0);
    }
    void Note(const std::string& what, int id, int num) {
        heard += what + " " + ToText(id) + (num ? " " + ToText(num) : "") + "; ";
    }
    // Hands the text over and empties it, so a check sees only what came since the last call;
    // called alone, it throws away what came before.
    std::string Heard() { return std::exchange(heard, ""); }

    TableFolder tables;
    GameData& data = GameData::Instance();
    // A function, so that each use goes to the profile data.playInfo holds at that moment, also
    // after ReadLocalData.
    PlayInfo& player() { return *data.playInfo; }
    PlayInfoCtl& ctl = data.playInfoCtl;
    std::string heard;
    int buffId = 0;
    float buff = 0;
};
}

TEST_F(PlayInfoTest, FunctionsOpenWithTheLevelWhenAProfileIsRead) {
    struct Case {
        int level;
        std::vector<int> functions;
    };
    for (const Case& c : {Case{4, {}}, Case{5, {3, 8}}, Case{6, {4, 7, 10, 3, 8}}, Case{7, {4, 7, 10, 3, 8, 13}},
                          Case{8, {4, 7, 10, 3, 8, 13, 12, 14, 16, 17}},
                          Case{12, {4, 7, 10, 3, 8, 13, 12, 14, 16, 17, 6}}}) {
        PlayInfo saved;
        saved.playerLevel = c.level;
        // Functions are opened as the profile is read. Those of level 6 come before those of level
        // 5, so the lists are not in the order of levels.
        auto once = FromJson<PlayInfo>(ToJson(saved));
        EXPECT_EQ(once->openFunList, c.functions) << c.level;
        // Reading a profile that already has its functions must not add them a second time.
        EXPECT_EQ(FromJson<PlayInfo>(ToJson(*once))->openFunList, c.functions) << c.level;
    }
}

TEST_F(PlayInfoTest, TheBarKeepsItsPartWhenALevelAsksForAnotherNumber) {
    struct Case {
        int knows, exp, kept;
    };
    // The level needs 1000. With 400 known, 100 becomes 100 * 1000 / 400 = 250. Without a known
    // number the experience stays as it is. A full bar keeps its surplus unscaled: 303 of 3 is 300
    // too many, so 1000 + 300 = 1300.
    for (const Case& c : {Case{0, 500, 500}, Case{400, 100, 250}, Case{400, 400, 1000}, Case{1000, 123, 123},
                          Case{3, 303, 1300}}) {
        player().playerLevel = 2;
        player().curExp = c.exp;
        player().levelNeed = c.knows;
        // The second start must find the need already brought up to date; scaling again would turn
        // 250 into something else.
        for (int start = 0; start < 2; ++start) {
            data.playInfo.Save();
            data.ReadLocalData();
            EXPECT_EQ(player().curExp, c.kept) << c.knows << " at start " << start;
        }
    }
}

TEST_F(PlayInfoTest, ShortMoneyOpensItsShop) {
    struct Case {
        int gems, cost;
        bool enough;
        std::string heard;
    };
    // A million gems still pays, but one more is refused with tip 113 even at a cost of 1. Being
    // short sends the missing number along: 6 - 5 = 1.
    for (const Case& c : {Case{1000000, 1000000, true, ""}, Case{1000001, 1, false, "tip 113; "},
                          Case{5, 6, false, "event 48 1; "}, Case{5, 5, true, ""}}) {
        player().zuanShi = c.gems;
        EXPECT_EQ(player().MoneyIsEngough(c.cost), c.enough);
        EXPECT_EQ(Heard(), c.heard);
    }
    struct Shop : Living {
        void Sell(const EventData& event) {
            auto order = event.data.To<OpenGoldDlgData>();
            // needMoney is what is lacking, 100 - 30 = 70, so the purse ends at exactly 100.
            // Asking whether the coins suffice does not spend them.
            GameData::Instance().playInfo->gold += order.needMoney;
            order.callBack();
        }
    } shop;
    player().gold = 30;
    EXPECT_FALSE(player().CoinIsEngough(100));
    EventManager::addEventListener(EventType::OPENGOLDBUYDLG, {&shop, &Shop::Sell});
    bool called = false;
    // The listener sells during the call itself, so the answer can already be true when the call
    // returns.
    EXPECT_TRUE(player().CoinIsEngough(100, [&] { called = true; })) << "asked again after the shop";
    EXPECT_TRUE(called);
    EXPECT_EQ(player().gold, 100);
}

TEST_F(PlayInfoTest, StaminaIsFullByNowWhenTheStepsSuffice) {
    struct Case {
        int below, leftTime, elapsed;
        bool full;
    };
    // The first step takes leftTime and each further one 180 seconds. Ten steps with 100 left need
    // 100 + 9 * 180 = 1720, too many for 1700; with 50 left they need 1670. The last case has a
    // clock behind the saved time, which fills nothing.
    for (const Case& c : {Case{10, 100, 1700, false}, Case{10, 50, 1700, true}, Case{9, 100, 1700, true},
                          Case{0, 180, 0, true}, Case{1, 100, -500, false}}) {
        player().tiLi = player().GetLimitMaxTiLi() - c.below;
        player().leftTime = c.leftTime;
        player().curTime = Clock::Now() - c.elapsed;
        EXPECT_EQ(player().CountTiLiEnough(), c.full) << c.below << " " << c.leftTime << " " << c.elapsed;
    }
    buffId = 12025;
    buff = 5.9f;
    player().addextramaxtli = 2;
    player().playerLevel = 9;
    // Of the buff's 5.9 only the whole 5 counts.
    EXPECT_EQ(player().GetLimitMaxTiLi(), 82 + 2 + 5) << "levels beyond the table have its last cap";
}

TEST_F(PlayInfoTest, SpentStaminaFeedsTasksAndEventsInTheirOrder) {
    // The number decides the order, not the time of adding: -1 is added last and heard first. The
    // listener that throws must keep neither the others nor CostTiLi from finishing.
    Hooks::tiLiSpent.Add(1, this, MapKind::Main, [this](int value) { Note("street", value, 0); });
    Hooks::tiLiSpent.Add(this, MapKind::Main, [](int) { throw std::runtime_error("broken event"); });
    Hooks::tiLiSpent.Add(-1, this, MapKind::Main, [this](int value) { Note("first", value, 0); });
    player().tiLi = data.UIInfo.tiLi = 30;
    ctl.CostTiLi(5);
    EXPECT_EQ(player().tiLi, 25);
    EXPECT_EQ(data.UIInfo.tiLi, 25);
    EXPECT_EQ(FromJson<PlayInfo>(Store::Text("playInfo"))->tiLi, 25);
    EXPECT_EQ(Heard(), "event 3; weekly 19 5; daily 14 5; pass 3 5; first 5; street 5; ");

    // A second grant lengthens the period and leaves its start alone: 300 + 300 from 1000000, so
    // the 10 seconds already gone stay gone.
    player().SetInfiniteTiliTime(300);
    Clock::Shift(10);
    player().SetInfiniteTiliTime(300);
    EXPECT_EQ(player().infiniteTiliTime, 600);
    EXPECT_EQ(player().infTiliStartTime, 1000000);
    ctl.CostTiLi(5);
    EXPECT_EQ(player().tiLi, 25) << "endless";
    // Endless stamina is not taken and sends no event 3, yet the tasks still count the 5.
    EXPECT_EQ(Heard(), "weekly 19 5; daily 14 5; pass 3 5; first 5; street 5; ");
    EXPECT_TRUE(ctl.GetTiLiIsEnough(1000));
    player().infiniteTiliTime = 0;
    // 25 are held, so 26 is one too many.
    EXPECT_FALSE(ctl.GetTiLiIsEnough(26));
    EXPECT_EQ(Heard(), "event 12 6; event 15; ") << "the stamina shop's button opens with the first need";
    EXPECT_FALSE(ctl.GetTiLiIsEnough(26));
    EXPECT_EQ(Heard(), "event 15; ");
}

TEST_F(PlayInfoTest, ShownCountersFeedTheTasksAndLeaveTheSavedOnes) {
    // AddCoin moves only the counter on the screen, which may fall below zero. Spending feeds the
    // tasks here, while earning feeds them in Coins::Earn, so the same 20 coins are not counted
    // twice.
    ctl.AddCoin(-50);
    EXPECT_EQ(Heard(), "daily 10 50; weekly 7 50; pass 2 50; event 3; ");
    ctl.AddCoin(20);
    EXPECT_EQ(Heard(), "event 3; ");
    EXPECT_EQ(data.UIInfo.gold, -30);
    EXPECT_EQ(player().gold, 0);
    Coins::Earn(20);
    EXPECT_EQ(Heard(), "daily 5 20; weekly 20 20; ") << "when they are the player's, not when they are seen";
    EXPECT_EQ(player().gold, 20);
    ctl.AddPlayInfoDiamond(100);
    // Gems differ from coins: the profile's own number changes at once, and useZuanshi adds up
    // only what was spent.
    ctl.AddPlayInfoDiamond(-30);
    EXPECT_EQ(player().zuanShi, 70);
    EXPECT_EQ(player().useZuanshi, 30);
    EXPECT_EQ(Heard(), "pass 1 30; ");
}

TEST_F(PlayInfoTest, WorkersComeAndGo) {
    ctl.AddExtraWorker(259200);
    EXPECT_EQ(player().workers.size(), 3u) << "bought before this progress has begun";
    ctl.RemoveExtraWorker();
    // The second removal finds no extra worker and must leave the two regular ones.
    ctl.RemoveExtraWorker();
    EXPECT_EQ(player().workers.size(), 2u);
    ctl.AddExtraWorker(259200);
    ctl.AddExtraWorker(100);
    // Time bought while the first period runs is added to it: 259200 + 100.
    EXPECT_EQ(player().extraWorkerTime, 259300);
    // 300000 seconds are more than the 259300 bought, so the next purchase starts from now with
    // its own length only.
    Clock::Shift(300000);
    ctl.AddExtraWorker(604800);
    EXPECT_EQ(player().extraWorkerTime, 604800) << "the last week was over before this one arrived";
    EXPECT_EQ(player().extraWorkerStartTime, Clock::Now());
    EXPECT_EQ(player().workers[2]->workerItemId, "2122");
    Heard();
    // Setting the state is enough to count for both tasks; no call to the controller is needed.
    ctl.GetFreeTimeWorker()->state = 1;
    EXPECT_EQ(Heard(), "daily 8 1; weekly 15 1; ");
    player().workers[0]->position = "1,1,0";
    player().workers[0]->leftTime = 9;
    player().workers[1]->position = "2,2,0";
    player().workers[1]->leftTime = 4;
    // As little time left as the second worker, but no position set here; the answer has to be the
    // second one's.
    player().workers[2]->leftTime = 4;
    EXPECT_EQ(ctl.GetWorkPostByLeftTime(), "2,2,0");
    EXPECT_EQ(ctl.GetFreeWorkNum(), 2);
    ctl.ResetWorkerState(0);
    EXPECT_EQ(ctl.GetFreeWorkNum(), 3);

    for (int seconds : {60, 3600, 900})
        ctl.AddRedWorkerId(std::make_shared<RedWorkerInfo>(RedWorkerInfo{ToText(seconds), seconds}));
    // The longest one is taken although 900 would also cover 100 seconds. Once it is working, the
    // next longest follows.
    EXPECT_EQ(ctl.GetRedWorkByTime(100)->localPos, "3600");
    ctl.GetRedWorkByTime(100)->inworking = true;
    EXPECT_EQ(ctl.GetRedWorkLongTime()->localPos, "900");
}

TEST_F(PlayInfoTest, StatuesAndSkinsFollowTheirRoles) {
    player().roleLevel = 3;
    ctl.JihuoDiaoXiang("390");
    ctl.JihuoDiaoXiang("590");
    // The answer is a statue still to be activated: 490 was passed over between 390 and 590. When
    // nothing is left for the role level, the id is empty.
    EXPECT_EQ(ctl.GetCurrentJiHuoStatueId(), "490");
    ctl.JihuoDiaoXiang("490");
    EXPECT_EQ(ctl.GetCurrentJiHuoStatueId(), "");
    player().roleLevel = 99;
    for (const std::string& id : GameData::statueIds)
        ctl.JihuoDiaoXiang(id);
    EXPECT_EQ(ctl.GetCurrentJiHuoStatueId(), "");

    auto skin = std::make_shared<AoxianDecorateInfo>(AoxianDecorateInfo{"3", "3_2", 1, 0});
    ctl.AddAoxianItem(skin);
    ctl.AddAoxianItem(skin);
    // Adding the same skin twice keeps one of it; the second entry is 3_0, which is in use until
    // SaveAoxianUse names another.
    EXPECT_EQ(player().aoxianList.size(), 2u) << "the default one came along";
    EXPECT_EQ(ctl.GetAoxianImg("3"), "3_0");
    ctl.SaveAoxianUse("3_2", 3);
    EXPECT_EQ(ctl.GetAoxianImg("3"), "3_2");
    // The list shares this object, so the change reaches the player's skin; asking for 3_2 sets
    // the type again to the 3 its id begins with.
    skin->type = "7";
    EXPECT_EQ(ctl.GetAoxianIsGet("3_2"), 1);
    EXPECT_EQ(skin->type, "3") << "a wrong type is put right";
}

TEST_F(PlayInfoTest, OffersPassesAndPetsMakeThingsQuicker) {
    EXPECT_EQ(data.GetBuildTime(100), 100);
    // Already shorter with nothing active, so a result is not simply the time multiplied by the
    // cuts.
    EXPECT_EQ(data.GetBuildTime(7), 5);
    EXPECT_EQ(data.GetTiliLeftTime(), 180);
    data.isOpenReduceBuild = data.isOpenSpeedupTili = 1;
    EXPECT_EQ(data.GetBuildTime(100), 80);
    // A fifth off 180 is 144.
    EXPECT_EQ(data.GetTiliLeftTime(), 144);
    Hooks::passCutsBuildTime.Add(this, [] { return true; });
    EXPECT_EQ(data.GetBuildTime(100), 60);
    buffId = 12021;
    buff = 0.5f;
    // The buff halves what the other cuts have left, 60, and does not take half of the full 100,
    // which would leave 10.
    EXPECT_EQ(data.GetBuildTime(100), 30);
    EXPECT_EQ(player().GetExtraMergeExp(7), 7);
    player().addextraexp = 20;
    // 7 and 20 percent more is 8.4, of which 8 counts.
    EXPECT_EQ(player().GetExtraMergeExp(7), 8);
}

TEST_F(PlayInfoTest, BagAndPictureBookTellTheirChanges) {
    data.AddToBagDic("2012", 3);
    data.RemoveFromDic("2012", 2);
    EXPECT_EQ(data.bagDic["2012"], 1);
    // Taking 5 where 1 is left removes the entry and leaves no negative count. Taking an id the
    // bag does not hold still sends an event, hence four of them.
    data.RemoveFromDic("2012", 5);
    data.RemoveFromDic("10", 1);
    EXPECT_TRUE(data.bagDic.Empty());
    EXPECT_EQ(Heard(), "event 0; event 0; event 0; event 0; ");

    data.updateTuJianReward("60", 1, {});
    // A new entry sends both events, a repeated state none, and a higher state only the second.
    EXPECT_EQ(Heard(), "event 27; event 26; ");
    data.updateTuJianReward("60", 1, {});
    EXPECT_EQ(Heard(), "");
    data.updateTuJianReward("60", 2, {});
    EXPECT_EQ(Heard(), "event 26; ");
    data.updateTuJianReward("60", 1, {});
    EXPECT_EQ(data.GetTuJianRewardInfo("60")->state, 2) << "a taken reward stays taken";
    EXPECT_EQ(data.GetTujianIdList(), std::vector<int>{60});
}

TEST_F(PlayInfoTest, OrdersCountUntilTheyRest) {
    player().roleLevel = 2;
    Rec<OrderInfo> order = std::make_shared<OrderInfo>(OrderInfo{7});
    order->roleId = "10";
    data.UpdateOrderInfoList(order, "10");
    // An empty order for a role adds nothing to the count.
    data.UpdateOrderInfoList(nullptr, "20");
    EXPECT_EQ(data.GetOrderLen(), 1);
    auto next = Clone(order);
    next->state = OrderInfo::incd;
    // The role's id finds the place, so the clone replaces the first order and is not put beside
    // it. It stays in the list but no longer counts.
    data.UpdateOrderInfoList(next, "10");
    EXPECT_EQ(data.orderInfoList.size(), 1u);
    EXPECT_EQ(data.GetOrderLen(), 0);
    data.RemoveFromOrderList(next);
    EXPECT_FALSE(data.GetOrderByRoleId("10"));
}

TEST_F(PlayInfoTest, TheSeasonsLookFollowsTheStoredCloseTimes) {
    struct Case {
        int christmas, halloween, look;
    };
    // Has to equal the time SetUp gives the clock, as the close times are set 9 seconds to either
    // side of it.
    constexpr int kNow = 1000000;
    // Where both are still open, halloween's 2 wins over 1; a time of 0 or in the past counts as
    // closed.
    for (const Case& c : {Case{0, 0, 0}, Case{kNow + 9, 0, 1}, Case{kNow + 9, kNow + 9, 2}, Case{kNow - 9, kNow - 9, 0},
                          Case{kNow + 9, kNow - 9, 1}}) {
        Store::SetInt("christmasClosetime", c.christmas);
        Store::SetInt("halloweenClosetime", c.halloween);
        // The look is worked out here, so the times must be in the store before this call.
        data.initGameData();
        EXPECT_EQ(data.isChristmas, c.look) << c.christmas << " " << c.halloween;
    }
}

TEST_F(PlayInfoTest, TheMagnetIsFreeOnceAnHour) {
    auto magnet = data.magnetInfo = std::make_shared<MagnetInfo>();
    magnet->isfree = true;
    magnet->type = 1;
    player().playerLevel = 9;
    EXPECT_FALSE(data.AutoPopMagnetBuy());
    player().playerLevel = 10;
    EXPECT_TRUE(data.AutoPopMagnetBuy());
    EXPECT_FALSE(data.AutoPopMagnetBuy()) << "not twice within three days";
    magnet->UseMagnet();
    EXPECT_EQ(magnet->GetCDTime(), 3600);
    magnet->PayForSenvenDay(100);
    magnet->UseMagnet();
    // With the clock 5000 seconds back, a plain difference would give 5100; no more than the 100
    // paid for may remain.
    Clock::Shift(-5000);
    EXPECT_EQ(magnet->GetLeftDuration(), 100) << "a paid period is neither used up nor lengthened";
    Clock::Shift(100);
    // The paid seconds are over by the clock as it now runs, and a full hour's wait follows, not
    // one stretched by the 5000.
    EXPECT_EQ(magnet->GetCDTime(), 3600);
    Clock::Shift(3600);
    EXPECT_EQ(magnet->GetCDTime(), 0);
    // Read from the store and not from magnet, so this also checks that the change was saved.
    EXPECT_TRUE(FromJson<MagnetInfo>(Store::Text("magentinfokey"))->isfree);
}
