/*
 * Plays two rescue events, one for a dragon and one for whales, on a real board, mostly with the
 * same steps for both. Begin() announces an event and hands back its controller; things put on the
 * board then complete its tasks, and claiming those gives points. Beside the tasks runs a wish,
 * held in the run as curTaskItem, which can be swapped for a treasure. Tests often set that wish
 * by hand to make the outcome certain. Dialogs, arrows and flights are checked after Play(), since
 * they come with a delay.
 */
#include "engine/core/Lists.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/KanFaItem.h"
#include "game/land/NextMagic.h"
#include "game/land/Pickups.h"
#include "game/life/tasks/Ways.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class RescueTest : public EventTest {
protected:
    // The controllers are shared through Of(), so both runs are emptied, whichever of the two a
    // test used.
    void TearDown() override {
        for (int id : {RescueEvent::kDragon, RescueEvent::kWhales})
            RescueEvent::Of(id).run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // Doesn't check that the event really began. A test that depends on it must ask IsOpen() or
    // HasRun() itself.
    static RescueEvent& Begin(int id) {
        Announce(id);
        Quiet();
        return RescueEvent::Of(id);
    }
};
}

TEST_F(RescueTest, WhatIsMergedHelpsStepByStep) {
    for (int id : {RescueEvent::kDragon, RescueEvent::kWhales}) {
        SCOPED_TRACE(id);
        RescueEvent& event = Begin(id);
        const auto& kind = event.GetKind();
        ASSERT_TRUE(event.IsOpen());
        EXPECT_EQ(event.Tasks().size(), kind.points.size());
        // A task whose text is missing would show up here with at most one character.
        for (const auto& task : event.Tasks())
            EXPECT_GT(Texts::Of(task->desc).size(), 1u) << "it has no words: " << task->desc;
        EXPECT_NE(Scene::Find(std::string("itemParent/") + kind.figure), nullptr);
        std::string next;
        // Fills next with what takes the place of the used-up source. Getting the same id back
        // means that the source never runs out during the event.
        KanFaItem::usedUp(*Board().GetItemByItemId(kind.source)->Get<KanFaItem>(), next);
        EXPECT_EQ(next, kind.source) << "it comes again";
        // The second thing is made before the first, to show that the state counts finished tasks
        // and doesn't depend on their order.
        Board().CreateItemByPosition(ToText(kind.firstThing + 1), {});
        EXPECT_EQ(event.TaskCompState(), 1) << "whichever it is";
        Board().CreateItemByPosition(ToText(kind.firstThing), {});
        EXPECT_EQ(event.TaskCompState(), 2);
        EXPECT_TRUE(std::string(kind.wanted).ends_with("/wanted")) << "nobody is invited to merge what they wait for";
        Quiet();
        TakePicture(kind.figure);
        Enter();
        event.ClaimTask(*event.Tasks()[0]);
        // Claimed twice on purpose: the points must stay at those of the first task.
        event.ClaimTask(*event.Tasks()[0]);
        EXPECT_EQ(event.Points(), kind.points[0]) << "once";
        Stories::Ended(kind.helps);
        EXPECT_NE(Scene::Find(kind.layout), nullptr) << "the first help is told, then paid";
        Close(kind.layout);
        // This dictionary is static and would carry the dragon's entry into the round for the
        // whales.
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(RescueTest, OnAFullLandNobodyIsLedToSpendTheLastOneThatTheyWaitFor) {
    constexpr const char *kOrb = "1910", *kCoin = "1960", *kRubble = "2110";
    constexpr int kMagic = 7;  // in the orb
    RescueEvent& whales = Begin(RescueEvent::kWhales);
    player().fufeidaoGuid = 1;  // an island was offered today
    // Ends when the board returns null, that is, when no tile is left for another piece.
    const auto fill = [] {
        while (Board().CreateItemByPosition(kRubble, {}))
            ;
    };
    // Clears all tiles that aren't locked, so that the number of wished things is known exactly.
    // The frames after it let the destruction finish before the land is filled.
    for (Object* thing : Board().Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
        thing->Send("DestroyItem");
    Frames(2);
    fill();
    // Who asks, what they ask for, and the call that would lead the player there. The three about
    // the orb and the one about coins must all respect the same wish.
    const std::tuple<const char*, const char*, std::function<void()>> kAskers[]{
        {"their own wish", kOrb, [&] { whales.FindWished(); }},
        {"where magic comes from", kOrb, [] { DialogManager::Open("NengliangShow")->Send("ClickBtnThree"); }},
        {"the fog", kOrb, [] { NextMagic::Lead(); }},
        {"an errand about coins", kCoin, Way::Pickup(FamilyIds::coins).lead}};
    for (const auto& [who, wish, ask] : kAskers) {
        SCOPED_TRACE(who);
        whales.run->curTaskItem = wish;
        // With two pieces there is one to spare and the player is led to it; with one, that last
        // piece is kept for the wish and nobody is led.
        for (int there : {2, 1}) {
            Board().RemoveAllItemById(wish);
            // Makes room for up to two wished pieces. What stays empty is filled again below, so
            // the land is full when the question is asked.
            for (int i = 0; i < 2; ++i)
                Board().GetItemByItemId(kRubble)->Send("DestroyItem");
            Frames(2);
            for (int i = 0; i < there; ++i)
                Board().CreateItemByPosition(wish, {});
            fill();
            EXPECT_EQ(LeadsTo(ask), there > 1 ? wish : "");
            // One orb is held back from the count: two give (2 - 1) * 7 = 7, one gives 0. In the
            // round about coins no orb lies there, so it is 0 as well.
            EXPECT_EQ(LiesFree(ItemIds::energy), wish == kOrb ? (there - 1) * kMagic : 0) << "nor does the fog count it";
        }
        Board().RemoveAllItemById(wish);
        Frames(2);
        fill();
    }
}

TEST_F(RescueTest, ATapOnWhatTheyWishForLeadsToThem) {
    for (int id : {RescueEvent::kDragon, RescueEvent::kWhales}) {
        RescueEvent& event = Begin(id);
        const Object& card = *Scene::Find(std::string(event.GetKind().figure) + "/tips");
        // Brings the card to the middle of the view, as a tap outside the view would miss it.
        View::Main()->Owner().SetPosition(Vec3(card.Position().XY()));
        Tap(card.Position());
        EXPECT_NE(Scene::Find(event.GetKind().layout), nullptr) << id;
        Close(event.GetKind().layout);
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(RescueTest, OneTapOnFindLeadsToTheNextRemedy) {
    for (int id : {RescueEvent::kDragon, RescueEvent::kWhales}) {
        RescueEvent& event = Begin(id);
        event.Open();
        Play(1);
        TapOn(std::string(event.GetKind().layout) + "/view/cares/1");
        Play(1);
        // The dialog has to close by itself, or it would cover the place to which the player is
        // led.
        EXPECT_FALSE(Scene::Find(event.GetKind().layout)) << id;
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(RescueTest, NobodyAsksForHelpWhileHousesBurn) {
    Announce(TimedEvent::kFire);
    ASSERT_TRUE(TimedEvent::Of(TimedEvent::kFire)->IsOpen());
    for (int id : {RescueEvent::kDragon, RescueEvent::kWhales}) {
        Announce(id);
        EXPECT_FALSE(RescueEvent::Of(id).HasRun()) << id;
    }
    // One second past the end of the fire; the tick then closes it. The dragon is announced anew,
    // because its first announcement was turned down.
    Clock::Shift(TimedEvent::Of(TimedEvent::kFire)->LeftTime() + 1);
    TimedEvent::EachSecond();
    Announce(RescueEvent::kDragon);
    EXPECT_TRUE(RescueEvent::Of(RescueEvent::kDragon).IsOpen());
}

TEST_F(RescueTest, TheDragonSwapsUntilItIsSaved) {
    RescueEvent& event = Begin(RescueEvent::kDragon);
    EXPECT_FALSE(event.Swap());
    // Both are copied before the swap, which moves the run on to its next step.
    std::string wish = event.run->curTaskItem, treasure = event.run->curTaskReward;
    int before = Board().GetItemNumById(treasure);
    Board().CreateItemByPosition(wish, {});
    int held = event.Held();
    ASSERT_TRUE(event.Swap());
    EXPECT_EQ(Board().GetItemNumById(wish), held - 1);
    EXPECT_EQ(Board().GetItemNumById(treasure), before + 1);
    EXPECT_EQ(event.run->curTaskIndex, 1);
    // Only the last task is marked, which is enough to end the swapping: it stands for the rescue
    // itself.
    event.Tasks().back()->state = SaveDragonRewardInfo::Done;
    EXPECT_FALSE(event.Swaps());
}

TEST_F(RescueTest, WhatTheySwapLandsBeforeTheirNextWishShowsItself) {
    RescueEvent& event = Begin(RescueEvent::kDragon);
    event.run->curTaskItem = "1930";
    Board().CreateItemByPosition("1930", {});
    Play(2);
    ASSERT_TRUE(Scene::Find("SaveDragon"));
    for (const auto& wish : {"1720", "1730"})
        Board().CreateItemByPosition(wish, {});
    Scene::Find("SaveDragon")->Send("ClickChangeBtn");
    // Set after the click, when the old wish has been met. As the new one can be met at once,
    // nothing but the landing of the treasure can hold the dialog back.
    event.run->curTaskItem = "1720";  // it lies there already
    // The dialog must still be away after 2.6 and back by 4.1, counted from the click.
    Play(2.6f);
    EXPECT_FALSE(Scene::Find("SaveDragon"));
    Play(1.5f);
    EXPECT_TRUE(Scene::Find("SaveDragon"));
}

TEST_F(RescueTest, TheRescueIsTheEndAndLeavesAKeepsakeUntilTheNext) {
    for (int id : {RescueEvent::kDragon, RescueEvent::kWhales}) {
        SCOPED_TRACE(id);
        RescueEvent& event = Begin(id);
        // Copied now, because the run and its tasks are gone by the time the keepsake is looked
        // for.
        const std::string keepsake = event.Tasks().back()->icon;
        for (const auto& task : event.Tasks()) {
            // Called before each step to show that paying early doesn't end the event while a task
            // is still unclaimed.
            event.PayAll();
            EXPECT_FALSE(event.IsOver()) << "it isn't saved yet";
            Board().CreateItemByPosition(task->icon, {});
            event.ClaimTask(*task);
        }
        event.PayAll();
        Quiet();  // its story is told
        EXPECT_FALSE(event.HasRun());
        EXPECT_FALSE(Board().GetItemByItemId(event.GetKind().source));
        EXPECT_TRUE(Board().GetItemByItemId(keepsake));
        Clock::Shift(2 * 86400);
        // The next run takes the old keepsake away and puts a 1930 on the board.
        Begin(id);
        ASSERT_TRUE(event.HasRun());
        EXPECT_FALSE(Board().GetItemByItemId(keepsake));
        EXPECT_TRUE(Board().GetItemByItemId("1930"));
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(RescueTest, TheSavedDragonFliesAwayAndTheLastHelpIsThereToBeClaimed) {
    RescueEvent& event = Begin(RescueEvent::kDragon);
    // Leaves just the last task open. Writing i + 1 < size() avoids the wrap-around that size() -
    // 1 would have on an empty list.
    for (size_t i = 0; i + 1 < event.Tasks().size(); ++i)
        event.Tasks()[i]->state = SaveDragonRewardInfo::Claimed;
    Object* last = Board().CreateItemByPosition(event.Tasks().back()->icon, {});
    // Reports the last thing as built, which makes the story of the rescue due at once, before any
    // frame has run.
    Board().HasCome(last, Came::Built);
    EXPECT_TRUE(Holds(Stories::Due(), event.GetKind().saved)) << "it is told also when the game is closed now";
    Play(1.5f);
    TakePicture("dragon-glad");
    Play(1.5f);
    Quiet();
    auto dragon = Scene::Find("itemParent/huolong/role");
    ASSERT_TRUE(dragon);
    Stories::Ended(event.GetKind().saved);
    Play(2.5f);
    // The dragon shrinks as it flies off, so its scale shows that the flight is under way. The
    // dialog with the last help follows after it.
    EXPECT_LT(dragon->LocalScale().x, 0.7f);
    Play(2);
    EXPECT_NE(Scene::Find("SaveDragon"), nullptr);
}

TEST_F(RescueTest, TheDialogComesOnceForEachWishThatCanBeMet) {
    RescueEvent& event = Begin(RescueEvent::kDragon);
    EXPECT_FALSE(event.Calls());
    event.run->curTaskItem = "1930";
    Board().CreateItemByPosition("1930", {});
    EXPECT_TRUE(event.Calls());
    Play(2);
    ASSERT_NE(Scene::Find("SaveDragon"), nullptr);
    Close("SaveDragon");
    // A second piece for the same wish must not bring the dialog back once it has been closed.
    Board().CreateItemByPosition("1930", {});
    Play(2);
    EXPECT_EQ(Scene::Find("SaveDragon"), nullptr);
}

TEST_F(RescueTest, HelpThatNobodyClaimedCountsAtTheEnd) {
    RescueEvent& event = Begin(RescueEvent::kDragon);
    // Done but not claimed, and saved like this before the day passes. This single task must yield
    // three of 2090 at the end.
    event.Tasks()[0]->state = SaveDragonRewardInfo::Done;
    event.run.Save();
    Ledger before = Owned();
    Clock::Shift(86400);
    Play(3);
    ASSERT_NE(Scene::Find("SaveDragon"), nullptr);
    Close("SaveDragon");
    EXPECT_EQ(Owned()["2090"] - before["2090"], 3);
    EXPECT_FALSE(event.HasRun());
    EXPECT_EQ(Scene::Find("itemParent/huolong"), nullptr);
}

TEST_F(RescueTest, HintsComeOnceInARun) {
    RescueEvent& event = Begin(RescueEvent::kDragon);
    // Gives the item time to receive its arrow, then tells whether it has one. The second item of
    // the same kind must get none.
    auto points = [](Object* item) {
        Play(1);
        return item->Find("jianTou") != nullptr;
    };
    EXPECT_TRUE(points(Board().CreateItemByPosition("10216", {})));
    EXPECT_FALSE(points(Board().CreateItemByPosition("10216", {})));
    event.Tasks()[0]->state = SaveDragonRewardInfo::Done;
    // The loop value is also the expected result: the arrow appears on the first opening and not
    // on the second.
    for (bool first : {true, false}) {
        event.Open();
        Play(1.5f);
        EXPECT_EQ(Scene::Find("Canvas/buttonArrow") != nullptr, first);
        if (first)
            TakePicture("hint");
        Quiet();
    }
}
