/*
 * Tries what turns up in the zoo by itself: the director on her walk, the sun that comes now and
 * then, the balloon with a refused offer, and grown animals at play with young ones. The tests
 * start from the settled zoo that SetUp leaves, change its data, let frames run or shift the
 * clock, and then look in the scene for what has come or gone. Touches go straight to the thing
 * through Tap, so it doesn't matter what the view shows.
 */
#include "ZooVisit.h"

#include "device/DesktopDevice.h"
#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/data/Store.h"
#include "game/core/EventManager.h"
#include "game/land/SunItem.h"
#include "game/land/SunShineDialog.h"
#include "game/maps/zoo/SheepRoleMoveCtl.h"
#include "game/maps/zoo/ZooAnimalItem.h"
#include "game/maps/zoo/ZooOffers.h"
#include "game/net/AdManager.h"

#include <set>

namespace {
// Who and what moves over the zoo besides its animals
class ZooGuestsTest : public ZooVisit {
protected:
    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
    }
    // One Touch serves for press and release with no frame between them, so it can't pass for a
    // long press. The 30 frames afterwards are for what it opens.
    static void Tap(Touchable& thing) {
        Touch finger;
        finger.phase = Phase::Began;
        finger.since = Clock::Time();
        thing.OnPress(finger);
        finger.phase = Phase::Ended;
        thing.OnRelease(finger);
        Frames(30);
    }
    static auto Suns() { return Scene::FindAll<SunItem>(); }
};
}

TEST_F(ZooGuestsTest, TheDirectorComesOutAndWalksOnOpenLand) {
    auto director = Scene::Find<SheepRoleMoveCtl>();
    EXPECT_FALSE(director->Owner().Get<Figure>()) << "only her notices are seen";
    Zoo()._sheepIsOpen = true;
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    ASSERT_TRUE(director->Owner().Get<Figure>());
    std::set<std::string> clips;
    // The test doesn't know when a clip will come, so it runs at least 600 rounds of 15 frames,
    // and up to 3000 while fewer than 8 have been seen.
    for (int i = 0; i < 600 || (clips.size() < 8 && i < 3000); ++i) {
        auto body = director->Owner().Get<Figure>();
        // insert tells whether this pair of figure and clip is new, so each pair gets one picture.
        if (clips.insert(body->DataName() + " " + body->Playing()).second)
            TakePicture("agnes_" + ToText(int(clips.size())));
        Frames(15);
        Cell cell = Grid::At(director->Owner().Position());
        EXPECT_NE(At(cell), "no land") << cell.Key();
    }
    EXPECT_EQ(clips.size(), 8u) << "walks and jumps, to us and away from us, and rests in four ways";
    Tap(*director);
    EXPECT_TRUE(Scene::Find("ZooMysticlePanel"));
}

TEST_F(ZooGuestsTest, OneSunAtATimeFromLevelFiveOn) {
    constexpr int kLongest = 720, kShortest = 600;
    // Even the longest wait brings nothing yet, so below level five it isn't a matter of time.
    Clock::Shift(kLongest);
    Frames(90);
    EXPECT_TRUE(Suns().empty());
    Zoo()._level = 5;
    RoleData::SaveRoleData();
    Frames(90);
    ASSERT_EQ(Suns().size(), 1u);
    Enter();  // it isn't sent anew
    Settle(3);
    // Since the first sun 600 - 60 = 540 seconds have gone by, which is too few. The next shift
    // adds 720 - 600 + 60 = 180 and makes it 720, by when one must have come.
    Clock::Shift(kShortest - 60);
    Frames(90);
    EXPECT_TRUE(Suns().empty());
    Clock::Shift(kLongest - kShortest + 60);
    Settle(2);  // an offer may come first
    ASSERT_EQ(Suns().size(), 1u);
    Tap(*Suns()[0]);
    auto offer = Scene::Find<SunShineDialog>();
    ASSERT_TRUE(offer);
    Device::Use(std::make_unique<DesktopDevice>(DesktopSettings{}));
    AdManager::Listen();
    AdManager::noAdsPass();
    const int before = Board().Count();
    Suns()[0]->WatchTv("1980", 2);
    for (int i = 0; i < 300; ++i) {
        // The device has a step of its own, so it is moved on by hand along with each frame.
        Device::Current()->Step();
        Frames(1);
    }
    EXPECT_EQ(Board().Count(), before + 2) << "what a video brings lies where one watched it";
    Device::Use(nullptr);
}

TEST_F(ZooGuestsTest, ABalloonKeepsAnOfferUntilItIsBought) {
    constexpr int kGrown = 4416;
    auto offer = std::make_shared<SellAnimalCDInfo>(SellAnimalCDInfo{.itemId = kGrown, .time = Clock::Now()});
    Zoo().AddSellCdList(offer);
    // The offer is on the list before its refusal is told. The balloon lives no longer than that
    // entry: clearing the list further down makes it vanish.
    ZooOffers::declined(kGrown, Grid::Centre({-3, -3}));
    auto balloon = Scene::Find("zooBallnoon");
    ASSERT_TRUE(balloon);
    Vec3 start = balloon->Position();
    Frames(60 * 60);
    EXPECT_LT((balloon->Position() - start).Length(), 9) << "it stays in sight";
    Tap(*balloon->Get<Touchable>());
    ASSERT_TRUE(Scene::Find("ZooSellAnimalPanel"));
    // Destroyed and not closed, since closing it would count as one more refusal.
    Scene::Find("ZooSellAnimalPanel")->Destroy();
    Frames(2);
    Zoo().sellCdList.clear();
    Frames(60 * 5);
    EXPECT_FALSE(Scene::Find("zooBallnoon"));
}

TEST_F(ZooGuestsTest, GrownAnimalsPlayWithTheYoungOnesBesideThem) {
    auto grown = Put("4014", {-3, -1})->Get<ZooAnimalItem>();
    Object* young = Put("4411", {-3, -2});
    Frames(90);
    EXPECT_FALSE(grown->PlayWithYoung()) << "that one is a monkey";
    young->Send("DestroyItem");
    // Lets the monkey leave its cell before another animal is put there.
    Frames(2);
    young = Put("4011", {-3, -2});
    bool plays = false;
    for (int i = 0; i < 100 && !plays; ++i) {  // one of them may be busy
        Frames(10);
        // Asking also starts the game, so the loop stops at the first yes.
        plays = grown->PlayWithYoung();
    }
    ASSERT_TRUE(plays);
    Frames(50);
    EXPECT_TRUE(Tweens::Running(young)) << "it jumps back";
}
