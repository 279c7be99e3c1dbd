/*
 * Checks event parts on two small events declared here: one turns spent stamina into pieces and
 * pays for merged items, the other gives rewards by levels. The fixture announces the first, and
 * the tests then drive it from outside, through the stamina hook, arriving items and shifts of the
 * clock, and read back its gauge, counts and points. Others take a guide through its steps, or see
 * that two figures stand apart.
 */
#include "engine/assets/Layouts.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/board/BaseItem.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Guide.h"
#include "tests/game/calendar/EventTest.h"

namespace {

struct PicnicInfo {
    int openTime = 0, jifenSum = 0;
    std::vector<int> getRewardList;
    int useTili = 0, forks = 0;
    int64_t lastFree = 0;
    std::vector<std::string> made;
    RECORD(PicnicInfo, openTime, jifenSum, getRewardList, useTili, forks, lastFree, made);
};

constexpr int kPicnic = 902;

class Picnic : public TrackEvent<PicnicInfo> {
public:
    Picnic() : TrackEvent({.order = 902, .ids = {kPicnic}, .length = 86400, .window = 86400}, "picnicInfo", {991, "picnicInfo"}) {}
    std::vector<Gift> OwnGifts() const override { return {{50, {{1720, 1}}}}; }

    // Declared before forks, so it has its value before the lambda there can read it.
    bool wantsForks = true;
    // The purse is built anew at each call from the current run and wantsForks, so a change of the
    // flag counts from the next call on. The lambda holds this, so a Picnic must not be copied or
    // moved.
    StaminaPieces forks{*this, {.price = 50, .onLand = 1.5f, .onIslands = 0, .most = 3, .daily = 2, .icon = "foodActicon"},
                        [this] { return StaminaPieces::Purse{run->useTili, run->forks, &run->lastFree, 0, !wantsForks}; }};
    // 320 and 330 belong to the chain but pay nothing; points begin with 340.
    MergeChain fruit{*this, &PicnicInfo::made, {.first = {320}, .paysFrom = 340, .icon = "candyIcon"}};
};

struct StallInfo {
    int openTime = 0, jifenSum = 0, curLevel = 0;
    std::vector<int> getRewardList;
    RECORD(StallInfo, openTime, jifenSum, curLevel, getRewardList);

    PassTrack::Fields Track() { return {jifenSum, curLevel, getRewardList}; }
};

// Levels without a golden row; the last gives a frame for the avatar, and something with it.
class Stall : public PassEvent<StallInfo> {
public:
    Stall() : PassEvent({.order = 903, .ids = {903}, .length = 86400, .window = 86400}, "stallInfo", {992, "stallInfo"}) {}
    const std::vector<Rec<PassLevel>>& Levels() const override {
        // Static because a reference to it is returned.
        static const std::vector<Rec<PassLevel>> levels{
            std::make_shared<PassLevel>(PassLevel{.id = 1, .needJf = 10, .rewardList = {"2015,5;2075,2"}}),
            std::make_shared<PassLevel>(PassLevel{.id = 2, .needJf = 10, .rewardList = {"2078,5;1,1"}})};
        return levels;
    }
    int Frame() const override { return 60; }
};

class PiecesTest : public EventTest {
protected:
    // The picnic is a member and so exists before the announcement. If it doesn't open, the failed
    // assertion keeps the test body from running.
    void SetUp() override {
        EventTest::SetUp();
        Announce(kPicnic);
        ASSERT_TRUE(picnic.IsOpen());
    }
    void Spend(int stamina, MapKind map = MapKind::Main) { Hooks::tiLiSpent(map, stamina); }

    Picnic picnic;
};

}

TEST_F(PiecesTest, StaminaBecomesPiecesAsFarAsTheRulesSay) {
    Spend(33);
    // 33 * 1.5 is 49.5, of which 49 count: one short of a piece.
    EXPECT_EQ(picnic.forks.Gauge(), std::pair(49, 50)) << "a half more on the land";
    Spend(100, MapKind::Island);
    EXPECT_EQ(picnic.forks.Gauge().first, 49) << "not on islands";
    // 35 * 1.5 gives 52, again without its half. With the 49 that makes 101: two pieces for 50
    // each, and 1 is left. Had the halves been kept, 2 would be left.
    Spend(35);
    EXPECT_EQ(picnic.forks.Held(), 2);
    EXPECT_EQ(picnic.forks.Gauge().first, 1);
    picnic.wantsForks = false;
    Spend(100);
    EXPECT_EQ(picnic.forks.Held(), 2) << "switched off";
    picnic.wantsForks = true;
    Spend(100);
    // The count is read, not assumed; what matters is that the next spending adds nothing to it.
    int most = picnic.forks.Held();
    Spend(100);
    EXPECT_EQ(picnic.forks.Held(), most) << "who has enough gathers none";
    Enter();
    EXPECT_EQ(picnic.forks.Held(), most);
    EXPECT_TRUE(picnic.forks.Use(most));
    EXPECT_FALSE(picnic.forks.Use());
    // The shift is as long as the run. Use has emptied the purse before, so 0 means that this last
    // spending added nothing.
    Clock::Shift(86400);
    Spend(100);
    EXPECT_EQ(picnic.forks.Held(), 0) << "the run is over";
}

TEST_F(PiecesTest, FreePiecesComeOnceADay) {
    ASSERT_TRUE(picnic.forks.HasFree());
    picnic.forks.TakeFree();
    // The second call must add nothing: 2 is the daily amount, not twice that.
    picnic.forks.TakeFree();
    EXPECT_EQ(picnic.forks.Held(), 2);
    // The next day may lie beyond the end of the run, so a closed event is accepted too.
    Clock::Shift(CommonUtils::GetDayFreshLeft() + 1);
    EXPECT_TRUE(picnic.forks.HasFree() || !picnic.IsOpen());
}

TEST_F(PiecesTest, WhatDropsIsRememberedAndWhatIsMergedPays) {
    auto info = [](const char* id) { return *ItemRows::GetItemInfoById(id); };
    Object* fruit = ItemCreateManager::Instance()->CreateItemByPosition("350", {});
    // The created item is noted as made within these frames, but pays no points.
    Frames(2);
    EXPECT_TRUE(picnic.fruit.IsMade("350"));
    EXPECT_EQ(picnic.Points(), 0);
    ItemCreateManager::arrived(Came::Made, info("330"), fruit);
    EXPECT_EQ(picnic.Points(), 0) << "the first are worth nothing yet";
    ItemCreateManager::arrived(Came::Made, info("350"), fruit);
    EXPECT_EQ(picnic.Points(), info("350").eatExp);
    // Ids stand in the order in which they were first seen, and 350, seen twice, stands there
    // once.
    EXPECT_EQ(picnic.run->made, (std::vector<std::string>{"350", "330"}));
    EXPECT_EQ(picnic.fruit.Items(), (std::vector<std::string>{"320", "330", "340", "350", "360", "370", "380"}));
    // 60 is not in the chain, so the list keeps its two ids.
    ItemCreateManager::arrived(Came::Made, info("60"), fruit);
    EXPECT_EQ(picnic.run->made.size(), 2u);
}

TEST_F(PiecesTest, WhatCountsRisesAsANumber) {
    Object* fruit = ItemCreateManager::Instance()->CreateItemByPosition("350", {});
    // Joins picture and text of each number on show, such as "itemIcon/foodActicon+30" for 20
    // stamina at 1.5.
    auto rising = [] {
        std::vector<std::string> numbers;
        for (Object* part : ItemCreateManager::Instance()->Owner().Children())
            if (part->Name() == "addItemNum")
                numbers.push_back(part->At<Image>("body/icon").PictureName() + part->At<Label>("body/Text").GetText());
        return numbers;
    };
    ItemCreateManager::arrived(Came::Made, *fruit->Get<BaseItem>()->Info(), fruit);
    fruit->Get<BaseItem>()->UserTiLiScore(20);
    EXPECT_EQ(rising(), (std::vector<std::string>{"itemIcon/candyIcon+" + ToText(picnic.Points()), "itemIcon/foodActicon+30"}));
    // Gives the first numbers time to vanish, or they would be found again below.
    Play(3);
    picnic.wantsForks = false;
    fruit->Get<BaseItem>()->UserTiLiScore(20);
    EXPECT_TRUE(rising().empty()) << "nor for what counts nothing";
}

TEST_F(PiecesTest, AGuideWaitsForItsThingAndIsPickedUpAtItsLastMark) {
    // Static like the guide, whose functions read and write it.
    static int mark = 0;
    auto button = [] { return Scene::Find("PrefabmainPanel/btns/SetBtn"); };
    static Guide guide({[] { return mark; }, [](int now) { mark = now; }}, [] { return true; },
                {{.mark = 1, .find = button, .text = 99900, .ends = Guide::AnyTouch},
                 {.target = "SettingDlg/view", .ends = Guide::AnyTouch},
                 {.mark = 2, .find = button, .ends = Guide::Told}});
    Quiet();
    guide.Begin();
    Play(0.5f);
    ASSERT_TRUE(Scene::Find("Canvas/guideMask"));
    Tap({});
    EXPECT_TRUE(guide.IsAt(1));
    Play(0.5f);
    EXPECT_FALSE(Scene::Find("Canvas/guideMask")) << "its dialog isn't there";
    DialogManager::Open("SettingDlg");
    Play(1);
    EXPECT_TRUE(Scene::Find("Canvas/SettingDlg/guideMask"));
    Close("SettingDlg");
    Play(3);
    EXPECT_TRUE(guide.IsAt(0)) << "whoever leaves begins again from the map";
    // The stored mark moves to 2, that of the last step, and then to 3, past all steps, so Begin
    // has nothing to start again.
    guide.Done(1);
    EXPECT_EQ(mark, 2);
    guide.Done(2);
    EXPECT_EQ(mark, 3);
    Play(0.2f);
    EXPECT_FALSE(Scene::Find("Canvas/guideMask"));
    guide.Begin();
    EXPECT_FALSE(guide.IsAt(0)) << "once";
}

TEST_F(PiecesTest, WhatAGuideHasPointedOutTwiceIsTold) {
    static int mark = 0;
    auto button = [] { return Scene::Find("PrefabmainPanel/btns/SetBtn"); };
    static Guide guide({[] { return mark; }, [](int now) { mark = now; }}, [] { return true; },
                {{.mark = 1, .find = button, .ends = Guide::AnyTouch},
                 {.target = "SettingDlg/view", .ends = Guide::AnyTouch},
                 {.mark = 2, .target = "nowhere", .ends = Guide::Told}});
    Quiet();
    guide.Begin();
    // Counts how often the dialog was left: after the first time the guide returns to its first
    // step, after the second it doesn't.
    for (int left : {1, 2}) {
        Play(1);
        ASSERT_TRUE(Scene::Find("Canvas/guideMask")) << left;
        Tap({});
        DialogManager::Open("SettingDlg");
        Play(1);
        Close("SettingDlg");
        Play(2);
        EXPECT_EQ(guide.IsAt(0), left == 1);
    }
    Play(3);
    EXPECT_FALSE(Scene::Find("Canvas/guideMask"));
    // Done is not called here, yet the stored mark has passed the last step.
    EXPECT_EQ(mark, 3) << "also after a restart";
}

TEST_F(PiecesTest, ALevelGivesAllItsThingsAtOnceAndFramesOfTheirTable) {
    Stall stall;
    Announce(903);
    ASSERT_TRUE(stall.IsOpen());
    EXPECT_FALSE(stall.SellsPass());
    EXPECT_TRUE(stall.GiftOf(0, true).empty());
    // Only the difference counts, whatever the player owned before.
    Ledger before = Owned();
    stall.AddPoints(10);
    // 20 points are enough for both levels. 2075 is the second gift of the first level, and frame
    // 60 comes with the last.
    stall.AddPoints(10);
    EXPECT_TRUE(stall.HasReward());
    stall.PayAll();
    EXPECT_FALSE(stall.HasReward());
    EXPECT_EQ(Owned()["2075"] - before["2075"], 2);
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(60));
}

TEST_F(PiecesTest, NobodyOfAnEventStandsInAnothersPlace) {
    Object* first = Layouts::Create("isolaActNpc", &ItemCreateManager::Instance()->Owner());
    // The first figure has its place before the second is created.
    Frames(2);
    Object* second = Layouts::Create("isolaGradeNpc", &ItemCreateManager::Instance()->Owner());
    Frames(2);
    EXPECT_GT((first->Position() - second->Position()).Length(), 1);
}
