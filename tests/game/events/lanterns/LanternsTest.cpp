/*
 * Tests the evening of lanterns from its rules up to its page. An Evening runs the bare Lanterns
 * to measure chances and prizes; LanternsTest uses the event itself, first by drawing without a
 * page, then by taps in the scene. A draw takes a ticket, removes a lantern from the pool and pays
 * at once, while the page shows it afterwards. Many expected numbers rest on the one ticket with
 * which the fixture's run begins.
 */
#include <algorithm>
#include <iostream>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "game/events/lanterns/LotteryDrawEvent.h"
#include "game/ui/BaseDialog.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/Lawn.h"

namespace {
// The state that Lanterns works on, without an event around it. lanterns comes last because it is
// bound to the fields above it; a route changed later is seen by it as well.
struct Evening {
    int set = 0, route = 0;
    LotteryDrawQuanInfo row;
    std::vector<int> left;
    Lanterns lanterns{{set, row, left, route}};
};

class LanternRulesTest : public GameTest {};

class LanternsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Store::SetInt("lotterydrawguid", 2);
        Announce(57);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    LotteryDrawEvent& event = LotteryDrawEvent::Instance();
};
}

// With 5, 4, 3, 2 and 1 left
TEST_F(LanternRulesTest, TheBigOneWaitsUntilMostHaveFlown) {
    constexpr int kTries = 20000;
    // Indexed by how many have flown. These are chances for a draw in which the big one still
    // hangs, not shares of all evenings: about 0.9 * 0.85 * 0.8 * 0.75 = 46 % of them get to the
    // last lantern, where it is certain.
    const int kChances[] = {0, 0, 0, 0, 10, 15, 20, 25, 100};
    int asked[Lanterns::kCount] = {}, came[Lanterns::kCount] = {};
    for (int i = 0; i < kTries; ++i) {
        Evening evening;
        evening.lanterns.HangNew();
        for (int drawn = 0; Holds(evening.left, Lanterns::kBig); ++drawn) {
            ++asked[drawn];
            came[drawn] += evening.lanterns.Free() == Lanterns::kBig;
        }
        // Free hangs no new lanterns by itself, so this comes to an end; it is the event's Draw
        // that fills the pool again.
        while (!evening.left.empty())
            evening.lanterns.Free();
    }
    for (int drawn = 0; drawn < Lanterns::kCount; ++drawn)
        EXPECT_NEAR(100. * came[drawn] / asked[drawn], kChances[drawn], 1.5) << drawn;
}

TEST_F(LanternRulesTest, EachSetHasNinePrizesAndTheDragonsNightItsOwnWishes) {
    for (int route : {0, 1}) {
        Evening evening;
        evening.route = route;
        // Without this the check on the wishes could pass because none had ever come up.
        bool wishes = false;
        for (int set = 0; set < 12; ++set) {
            evening.lanterns.HangNew();
            for (int lantern = 0; lantern < Lanterns::kCount; ++lantern) {
                ItemReawrdInfo prize = evening.lanterns.PrizeOf(lantern);
                ASSERT_TRUE(prize.itemId > 0 && prize.itemNum > 0) << set << " " << lantern;
                if (prize.itemId >= 12502 && prize.itemId <= 12507) {
                    wishes = true;
                    // Route 0 may bring 12502 to 12504 only, route 1 only 12505 to 12507.
                    EXPECT_EQ(prize.itemId >= 12505, route == 1);
                }
            }
        }
        EXPECT_TRUE(wishes);
    }
}

// The table tells designers what tickets bring.
TEST_F(LanternsTest, AThousandEveningsPayEachFlowerOnce) {
    // 63 tickets are seven full sets of nine lanterns.
    constexpr int kRuns = 1000, kTickets = 63;
    Ledger all;
    for (int run = 0; run < kRuns; ++run) {
        // The runs share one event, so what a run has used and won is set back by hand before new
        // lanterns are hung.
        event.run->usedQuan = event.run->level = 0;
        event.run->getRewardList.clear();
        event.run->quanNum = kTickets;
        event.Hanging().HangNew();
        for (int i = 0; i < kTickets; ++i)
            for (const ItemReawrdInfo& prize : event.Draw().prize)
                all[ToText(prize.itemId)] += prize.itemNum;
        ASSERT_EQ(event.run->getRewardList.size(), LotteryDrawEvent::Flowers().size());
        // The tickets are used up by now, and a draw without one is answered with lantern -1.
        ASSERT_EQ(event.Draw().lantern, -1) << "no ticket, no match";
        ShopModel::Instance().shopStateInfo->feiJiList.clear();
    }
    for (const auto& [item, count] : all)
        std::cout << item << ": " << float(count) / kRuns << " in " << kTickets << " tickets\n";
}

// The flowers are for those who stay up all night, the track for everybody.
TEST_F(LanternsTest, HasGiftsForEverybodyUntilItsEnd) {
    auto play = [this](Crowd& crowd, int) {
        Lawn lawn;
        int tickets = 0, nights = 0;
        crowd.Play([&] {
            lawn = {};
            lawn.things[12501] = 1;
            // Adds up the evening that is just ending, before its run is replaced. The last
            // evening has none after it, so its tickets are added when the average is printed.
            tickets += event.run ? event.run->usedQuan : 0;
            ++nights;
            event.run = std::make_shared<LotteryDrawData>();
            event.run->openTime = Clock::Now();
            event.run->quanNum = 1;
            event.Hanging().HangNew();
            ShopModel::Instance().shopStateInfo->feiJiList.clear();
        }, [&](int& gifts) {
            // Wishes are worked off before lanterns; 0 means that none of them is left on the
            // lawn.
            int step = lawn.WorkOff(12502, 12507);
            if (step == 0)
                step = lawn.WorkOff(12501, 12501);
            lawn.Merge(12511, 12514);
            // Takes out all finished tickets and leaves 0, so that none is counted again in the
            // next step.
            event.AddQuanNum(std::exchange(lawn.things[12514], 0));
            // Prizes and flowers go back to the lawn, where later steps work them off or merge
            // them.
            while (event.run->quanNum > 0) {
                LotteryDrawEvent::Drawn drawn = event.Draw();
                lawn.Keep(drawn.prize);
                lawn.Keep(drawn.flower);
            }
            event.AddPoints(lawn.Merge(12521, 12528));
            gifts = event.run->rewardLevel;
            return step;
        });
        std::cout << "with " << (tickets + event.run->usedQuan) / nights << " tickets\n";
    };
    ExpectGiftsForAll(int(event.Levels().size()), 1, play);
}

TEST_F(LanternsTest, WhatWasDrawnIsThePlayersBeforeAnythingFlies) {
    event.AddQuanNum(2);
    auto before = Owned();
    LotteryDrawEvent::Drawn drawn = event.Draw();
    EXPECT_EQ(Owned()[ToText(drawn.prize[0].itemId)] - before[ToText(drawn.prize[0].itemId)], drawn.prize[0].itemNum);
    event.run.Read();
    // One ticket from the start and two added, less the one drawn. Reading the run back first
    // shows that the draw was stored, not just done in memory.
    EXPECT_EQ(event.run->quanNum, 2);
    EXPECT_EQ(event.run->usedQuan, 1);
    EXPECT_FALSE(Holds(event.run->rewardPool, drawn.lantern));
    event.AddQuanNum(8);
    // With the draw above these make nine, a whole set, so a full pool means that a new one was
    // hung.
    for (int i = 0; i < 8; ++i)
        event.Draw();
    EXPECT_EQ(event.run->rewardPool.size(), 9u) << "new ones hang as soon as the last has flown";
}

TEST_F(LanternsTest, AFingerDrawsAndOneLanternFlies) {
    event.AddQuanNum(3);
    event.Open();
    Play(1);
    TakePicture("night");
    const size_t shown = Scene::Find("Canvas")->Children().size();
    TapOn("LotteryDraw/view/strings/4/icon");
    Play(0.5f);
    TakePicture("prize");
    EXPECT_GT(Scene::Find("Canvas")->Children().size(), shown) << "a tap on a prize tells what it is";
    // Removes whatever the tap has put on the canvas, newest first. The frames let each one go
    // before the children are counted again.
    while (Scene::Find("Canvas")->Children().size() > shown)
        Scene::Find("Canvas")->Children().back()->Destroy(), Frames(2);
    TapOn("LotteryDraw/view/act");
    TapOn("LotteryDraw/view/act");
    // 1 + 3 tickets less one: the second tap hurries the first lantern along and does not pay for
    // another.
    EXPECT_EQ(event.run->quanNum, 3) << "one after another";
    Play(1.1f);
    TakePicture("flies");
    EXPECT_EQ(std::ranges::count_if(Scene::Find("LotteryDraw/view/strings")->Children(), [](Object* lantern) { return lantern->Active(); }), 8)
        << "the second tap is in a hurry";
    Play(4);
    EXPECT_EQ(Scene::Find("LotteryDraw/view/strings")->ChildCount(), 9);
    TapOn("LotteryDraw/view/state/points");
    Play(1);
    TakePicture("tale");
}

TEST_F(LanternsTest, WhoHasNoTicketsIsLedToMoreAndToTheStallLast) {
    const auto leave = [this] {
        event.Open();
        Play(1);
        Scene::Find("LotteryDraw")->Get<BaseDialog>()->CloseAction();
    };
    event.run->quanNum = 0;
    LeadsTo(leave);  // the stall comes down from the sky
    EXPECT_EQ(LeadsTo(leave), LotteryDrawEvent::kStall);
    // With every worker busy there is nobody to send, so leaving leads nowhere.
    for (const auto& worker : player().workers)
        worker->state = 1;
    EXPECT_EQ(LeadsTo(leave), "");
    EXPECT_FALSE(Scene::Find("Canvas/PrefabUITips")) << "nobody has asked who is free";
    for (const auto& worker : player().workers)
        worker->ResetState();
    // Nothing is taken away between rounds, so each thing has to win against those before it: the
    // list runs from the weakest call to the strongest.
    for (const auto& [thing, count] : {std::pair("12513", 3), {LotteryDrawEvent::kLantern, 1}, {"12515", 1}, {"12502", 1}}) {
        for (int i = 0; i < count; ++i)
            ItemCreateManager::Instance()->CreateItemByPosition(thing, {});
        EXPECT_EQ(LeadsTo(leave), thing) << "before all that came earlier";
    }
    event.run->quanNum = 1;
    // The other things still lie there, so it is the ticket alone that keeps the page from leading
    // to them.
    ItemCreateManager::Instance()->RemoveAllItemById("12502");
    EXPECT_EQ(LeadsTo(leave), "") << "who has one needs no other";
    // The ticket is still in hand here, and yet the wish given while the page was open takes
    // precedence.
    EXPECT_EQ(LeadsTo([this] {
        event.Open();
        Play(1);
        auto page = Scene::Find("LotteryDraw")->Get<BaseDialog>();
        page->Give({12502, 1}, {});
        page->CloseAction();
    }), "12502") << "a wish that has just come true flies there first";
}

TEST_F(LanternsTest, DamagedLanternsAreHungAnew) {
    // Three kinds of damage: nearly everything missing, a negative level with a null row, and a
    // pool with a lantern twice and one numbered 77 where there are nine. Each must end up as a
    // full first set.
    for (const char* damage : {R"({"openTime":4000000000})", R"({"openTime":5,"level":-7,"quanInfo":null,"rewardPool":[4]})",
                               R"({"openTime":5,"level":1,"rewardPool":[3,3,77]})"}) {
        Store::SetText("lotterydrawdata", damage);
        event.run.Read();
        EXPECT_EQ(event.run->level, 1) << damage;
        EXPECT_EQ(event.run->rewardPool.size(), 9u) << damage;
        EXPECT_TRUE(event.Hanging().IsWhole()) << damage;
    }
}
