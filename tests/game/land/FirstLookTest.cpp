/*
 * Tests the lifetime of things placed on the land: the half hour counts only once the player has
 * had a thing in view or worked on it. Most tests create an item, move the camera onto or off it,
 * shift the clock and check whether the item manager still finds it. Clock, camera and items are
 * shared within a test, so the loops clear away what one round leaves before the next. The last
 * two tests check the time shown and the layout of the signs.
 */
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "tests/game/play/MapTest.h"

namespace {
// Something comes that stays for half an hour.
class FirstLookTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        auto& wood = WhackMoleEvent::Instance().run;  // whose things these are
        // The reference makes this replace the run held by the singleton, so each test starts with
        // an event opened just now.
        wood = std::make_shared<WhackMoleData>();
        wood->openTime = Clock::Now();
        wood.Save();
    }
    // Looked up afresh on each call, so a thing that has gone gives null. The tests rely on item
    // 12401 being of type 267.
    static Object* Thing() { return ItemCreateManager::Instance()->GetItemByItemType("267"); }
    static void Play(float seconds) { Frames(int(seconds * 60)); }
    static void Later(int64_t seconds) {
        // The shift alone runs no frame; the 72 frames after it let the game act on the new time.
        Clock::Shift(seconds);
        Play(1.2f);
    }
    // Its place on the screen, from 0 to 1
    static void SeeIt(Vec2 at) {
        const Rect seen = View::ShownNow();
        // Moves the camera, not the thing. For kAway the camera goes two screen widths to the
        // left, which leaves the thing off to the right.
        View::Main()->Owner().SetPosition(Thing()->Position() + Vec3((0.5f - at.x) * seen.w, (0.5f - at.y) * seen.h));
        Frames(2);
    }
    static constexpr Vec2 kMiddle{0.5f, 0.5f}, kAway{2.5f, 0.5f};
    static constexpr int kStays = 1800;
};
}

TEST_F(FirstLookTest, WhatNobodyHasSeenStaysAndASignLeadsThere) {
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("12401", {}));
    SeeIt(kAway);
    Play(1.5f);
    EXPECT_EQ(Scene::Find("waysign"), nullptr);
    Later(2 * kStays);
    Enter();
    ASSERT_NE(Thing(), nullptr) << "nobody has seen it";
    SeeIt(kAway);
    Later(2 * kStays);
    Play(3);
    ASSERT_NE(Thing(), nullptr);
    auto sign = Scene::Find("waysign");
    ASSERT_NE(sign, nullptr);
    EXPECT_GT(sign->Position().x, View::ShownNow().Centre().x) << "on its side";
    TakePicture("waysign");
    Tap(sign->Position());
    Play(1);
    EXPECT_EQ(Scene::Find("waysign"), nullptr);
    EXPECT_TRUE(View::ShownNow().Holds(Thing()->Position().XY()));
    Play(5);
    // 1740 seconds and then 60 more, with the frames between, just pass 1800, so entering again
    // must not restart the count.
    Later(kStays - 60);
    Enter();
    EXPECT_NE(Thing(), nullptr);
    SeeIt(kAway);
    Later(60);
    EXPECT_EQ(Thing(), nullptr) << "its time has gone on since the player has seen it";
}

TEST_F(FirstLookTest, ItsTimeBeginsWithNothingBeforeIt) {
    struct { Vec2 at; bool underPage; bool seen; } const kCases[] = {
        {kMiddle, false, true}, {kMiddle, true, false}, {{0.5f, 0.93f}, false, false}, {{0.94f, 0.5f}, false, true}, {{1, 0.5f}, false, false}};
    for (const auto& c : kCases) {
        ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("12401", {}));
        Play(1);
        SeeIt(c.at);
        auto page = c.underPage ? DialogManager::Open<BaseDialog>("WuxianTili") : nullptr;
        Play(5);
        // The page goes and the camera leaves with no frame between, so the uncovered thing is
        // never looked at.
        if (page)
            page->Owner().Destroy();
        SeeIt(kAway);
        Later(kStays);
        EXPECT_EQ(Thing() == nullptr, c.seen) << c.at.x << " " << c.at.y << " " << c.underPage;
        if (Thing())
            Thing()->Send("DestroyItem");
        Frames(2);
    }
}

TEST_F(FirstLookTest, WhoeverWorksThereHasSeenIt) {
    ItemCreateManager::Instance()->CreateItemByPosition("12401", {});
    SeeIt(kAway);
    Thing()->Send("ClickCaiJi");
    Later(kStays);
    Play(5);
    // The half hour is over, yet the thing must still be here until its yield is taken.
    Thing()->Send("ClickPrefaItem");  // what it has given waits
    Play(2);
    EXPECT_EQ(Thing(), nullptr);
}

// No event needs a line of its own for it.
TEST_F(FirstLookTest, AllThatStaysForAWhileWaitsToBeSeen) {
    auto& board = *ItemCreateManager::Instance();
    const Vec3 home = View::Main()->Owner().Position();
    const std::vector<std::string> kThings{"10334", "10721", "10724", "10861", "10911", "11101", "11131", "11201",
                                           "11301", "11401", "11701", "11015", "11901", "12401", "12502", "12601"};
    for (const std::string& thing : kThings) {
        ASSERT_TRUE(board.CreateItemByPosition(thing, {})) << thing;
        View::Main()->Owner().SetPosition(home + Vec3(40, 0));
        Play(4);
        Later(2 * kStays);
        EXPECT_TRUE(board.GetItemByItemId(thing)) << thing;
        View::Main()->Owner().SetPosition(home);
        Play(5);
        Later(kStays);
        EXPECT_FALSE(board.GetItemByItemId(thing)) << thing;
    }
}

// A thing that stays for half an hour promises no time that its event doesn't have.
TEST_F(FirstLookTest, TheSoonerOfTwoEndsIsTold) {
    auto& event = WhackMoleEvent::Instance();
    for (const auto& [left, told] : {std::pair(480, "07:"), {4 * kStays, "29:"}}) {
        // Measured from the time left now, so rounds don't add up.
        event.run->openTime += left - event.LeftTime();
        ItemCreateManager::Instance()->CreateItemByPosition("12401", {});
        // After six seconds 480 has become about 7:54; with two hours left to the event, the
        // thing's own 1800 ends sooner and shows about 29:54.
        Play(6);
        const std::string time = Thing()->At<Label>("LimitTime/view/text").GetText();
        EXPECT_EQ(time.substr(0, 3), told) << left;
        Thing()->Send("DestroyItem");
        Frames(2);
    }
}

// How far it is worked off, how long it stays, and that it costs nothing
TEST_F(FirstLookTest, WhatAThingSaysHangsOneBelowTheOther) {
    Object* figure = ItemCreateManager::Instance()->CreateItemByPosition("10721", {});
    figure->Send("ClickCaiJi");
    Play(15);
    figure->Send("ClickPrefaItem");
    Play(2);
    TakePicture("foot");
    float above = figure->Position().y;
    // Listed from top to bottom, since each is measured against the one before.
    for (const char* sign : {"FellingProgress/bar", "LimitTime/view", "ItemBadge/plate"}) {
        ASSERT_TRUE(figure->Find(sign)->Shown()) << sign;
        const float place = figure->Find(sign)->Position().y;
        EXPECT_LT(place, above - 0.3f) << sign;
        above = place;
    }
}
