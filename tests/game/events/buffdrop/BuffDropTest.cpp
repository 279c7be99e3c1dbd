/*
 * Drives the shared BuffDropEvent: stamina spent through CostTiLi fills a cloud, a full cloud
 * rains for a while, and during the rain Better replaces dropped items by their next step.
 * Announce has to come first, with a list that admits the player, and Quiet clears away what pops
 * up before a dialog is opened. Some tests spend stamina to reach a state, others write it into
 * run. Time is moved with Clock::Shift, and Play then lets the game notice.
 */
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/input/Collider.h"
#include "game/events/buffdrop/BuffDropEvent.h"
#include "game/land/ItemCreateManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class BuffDropTest : public EventTest {
protected:
    void TearDown() override {
        // The event outlives the test, so its run is emptied before the base tears down the rest;
        // otherwise the next test would begin with this one's cloud.
        event.run.Clear();
        EventTest::TearDown();
    }
    BuffDropEvent& event = BuffDropEvent::Instance();
};
}

TEST_F(BuffDropTest, IsForThePlayersThatTheServerNames) {
    Announce(43, 0, "1,2");
    EXPECT_FALSE(event.IsOpen());
    Announce(43, 0, "");
    EXPECT_FALSE(event.IsOpen());
    // The list needs a 0 in it for the player of these tests; 1 and 2 alone leave the event
    // closed.
    Announce(43, 0, "0,1");
    EXPECT_TRUE(event.IsOpen());
}

TEST_F(BuffDropTest, AFullCloudRainsAndBettersWhatDrops) {
    Announce(43, 0, "0");
    std::vector<std::string> drops{"320", "320", "1900", "2115"};
    event.Better(drops);
    EXPECT_EQ(drops[0] + drops[1], "320320") << "not yet";
    GameData::Instance().playInfoCtl.CostTiLi(25);
    // The first level takes 20 stamina: of the 25 spent, 5 stay in the cloud for the next one.
    EXPECT_EQ(event.run->tiliSum, 5);
    EXPECT_EQ(event.GetBuffLeftTime(), 300);
    drops = {"320", "2115"};
    event.Better(drops);
    EXPECT_EQ(drops[0], "330");
    EXPECT_EQ(drops[1], "2115") << "has no next step";
    GameData::Instance().playInfoCtl.CostTiLi(30);
    // The second level's 480 seconds are added to the 300 still running instead of replacing them,
    // so the rain ends after 780.
    EXPECT_EQ(event.GetBuffLeftTime(), 300 + 480) << "more rain lasts longer";
    Clock::Shift(780);
    EXPECT_EQ(event.GetBuffLeftTime(), 0);
}

TEST_F(BuffDropTest, WhatItBettersLandsAsItWas) {
    Announce(43, 0, "0");
    Quiet();
    GameData::Instance().playInfoCtl.CostTiLi(25);
    Quiet();
    std::vector<std::string> drops{"320"};
    event.Better(drops);
    ASSERT_EQ(drops[0], "330");
    // Made from the answer of Better, the item cannot be touched until the rain has finished with
    // it, about two seconds later.
    Object* item = ItemCreateManager::Instance()->CreateItemByPosition(drops[0], {});
    EXPECT_FALSE(item->Get<Collider>()->Enabled()) << "the rain still works on it";
    Play(1);
    TakePicture("rain-works");
    Play(1);
    TakePicture("rain-worked");
    EXPECT_TRUE(item->Get<Collider>()->Enabled());
}

TEST_F(BuffDropTest, ALevelShowsWhatItDoes) {
    Announce(43, 0, "0");
    Quiet();
    GameData::Instance().playInfoCtl.CostTiLi(70);
    Quiet();
    Object* dialog = event.Open();
    Play(1);
    TakePicture("rain");
    dialog->Send("ClickLevel", 6);
    Play(1.2f);
    TakePicture("rain-preview");
    auto slots = dialog->Find("view/showPanel/slots")->Children();
    EXPECT_GE(std::ranges::count_if(slots, [](Object* slot) { return slot->Find("light")->Active(); }), 3);
    // A picture name that cannot be found would leave a blank slot, so each icon is looked up.
    for (Object* slot : slots)
        EXPECT_TRUE(Pictures::Find(slot->At<Image>("icon").PictureName())) << "an empty place";
    TapOn("Canvas/BuffDropDlg/view/showPanel");
    Play(1);
    EXPECT_FALSE(dialog->Find("view/showPanel")->Active());
}

TEST_F(BuffDropTest, TheGardenShowsWhoHasHadTheirRain) {
    Announce(43, 0, "0");
    Quiet();
    for (int taken : {0, 4, 7}) {
        SCOPED_TRACE(taken);
        // Writes the state directly: levels 1 to taken are done, and the rain has 500 seconds left
        // unless none was taken.
        event.run->getLevelList.clear();
        for (int level = 1; level <= taken; ++level)
            event.run->getLevelList.push_back(level);
        event.run->tiliSum = 12;
        event.run->buffStartTime = Clock::Now();
        event.run->buffTime = taken ? 500 : 0;
        Object& dialog = *event.Open();
        Play(2);
        auto shown = [&](const char* part) { return dialog.Find(part)->Shown(); };
        auto roots = dialog.Find("view/ground/levels")->Children();
        EXPECT_EQ(std::ranges::count_if(roots, [](Object* root) { return root->Find("gou")->Shown(); }), taken);
        // The comparison gives 1 or 0: one plant carries the wish while a level is left, and none
        // after the seventh.
        EXPECT_EQ(std::ranges::count_if(roots, [](Object* root) { return root->Find("plant/wish")->Shown(); }), taken < 7) << "the next one";
        EXPECT_EQ(shown("view/nextLevel"), taken < 7);
        EXPECT_EQ(shown("view/weather/rain"), taken > 0);
        TakePicture("rain-" + ToText(taken));
        // Destroyed and given two frames to go, so that the next round does not meet the old
        // dialog.
        dialog.Destroy();
        Frames(2);
    }
}

// Its player looks on when time runs out.
TEST_F(BuffDropTest, WhatIsOverPromisesNoFurtherRain) {
    Announce(43, 0, "0");
    Quiet();
    Object& dialog = *event.Open();
    Play(1);
    Clock::Shift(event.LeftTime() + 1);
    Play(2);
    // The run outlasts its time while the dialog is open, so the checks below look at a finished
    // event and not at a missing one.
    ASSERT_TRUE(event.HasRun());
    for (const char* part : {"view/act", "view/about", "view/nextLevel"})
        EXPECT_FALSE(dialog.Find(part)->Shown()) << part;
}

TEST_F(BuffDropTest, AnIdleCloudDriesUp) {
    Announce(43, 0, "0");
    GameData::Instance().playInfoCtl.CostTiLi(10);
    // One point dries up every 300 seconds: 910 seconds take 3 of the 10, and the last 10 seconds
    // do not count yet.
    Clock::Shift(3 * 300 + 10);
    TimedEvent::EachSecond();
    Play(1.1f);
    EXPECT_EQ(event.run->tiliSum, 7);
    // Enough time for 120 points, yet the sum stops at zero.
    Clock::Shift(36000);
    Play(1.1f);
    EXPECT_EQ(event.run->tiliSum, 0);
}

TEST_F(BuffDropTest, WhoseCloudWasOftenFullIsOfferedAPackOnce) {
    Announce(43, 0, "0");
    // Searches anew at each call, since the offer comes and goes during the test.
    auto pack = [] { return Scene::Find("Canvas/BuffDropPay"); };
    auto look = [&] {
        event.Open()->Send("ClickClose");
        Play(2);
    };
    Quiet();
    look();
    EXPECT_FALSE(pack());
    while (!event.BuffDropIsMaxLevel())
        GameData::Instance().playInfoCtl.CostTiLi(100);
    Quiet();
    // The top level alone does not bring the offer. It takes a new greeting and then a dialog that
    // is closed, as look() does.
    EXPECT_FALSE(pack());
    PopupQueue::GreetAgain();
    look();
    EXPECT_TRUE(pack());
    EXPECT_TRUE(Scene::Find("Canvas/PrefabmainPanel/activitynode/buffDropBuy"));
    Close("Canvas/BuffDropPay");
    look();
    EXPECT_FALSE(pack());
}
