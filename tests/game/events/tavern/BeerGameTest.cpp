/*
 * Plays the tavern event from the first guest to the settlement after its end. Spent stamina calls
 * a guest, work then brings mugs, and each mug served from the run's beerNum pays one tip until
 * the order is complete and the next guest takes the seat. Some tests call the event directly to
 * check these rules; others tap its page, where guests come and go more slowly than the run
 * changes. Most begin with CallGuest, because without a guest no mugs are brewed.
 */
#include "game/events/tavern/BeerGameEvent.h"

#include "engine/core/Clock.h"
#include "engine/draw/Image.h"
#include "game/board/Goods.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/PassTrack.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class BeerGameTest : public EventTest {
protected:
    static BeerGameEvent& Inn() { return BeerGameEvent::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        Announce(BeerGameEvent::kId);
        Quiet();
    }
    // Spends on the main map just the stamina that calls a guest.
    static void CallGuest() {
        Hooks::tiLiSpent(MapKind::Main, BeerGameEvent::kPrice);
        Quiet();
    }
    // Only counts the mugs that this much stamina would bring among the goods; it doesn't put them
    // into the run, so a test that wants to serve them sets beerNum itself.
    static size_t Brewed(int stamina) {
        Goods::List goods;
        Goods::AskEvents(goods, stamina);
        return size_t(std::ranges::count(goods, BeerGameEvent::kMug));
    }
};
}

TEST_F(BeerGameTest, StaminaCallsAGuestAndThenWorkBrewsMugs) {
    // Stamina adds up over several calls: 19 isn't enough, and one more makes the 20 that call a
    // guest.
    Hooks::tiLiSpent(MapKind::Main, 19);
    EXPECT_FALSE(Inn().HasGuest());
    EXPECT_EQ(Brewed(40), 0u) << "for nobody";
    Hooks::tiLiSpent(MapKind::Main, 1);
    EXPECT_TRUE(Inn().HasGuest());
    Play(2);
    EXPECT_TRUE(Scene::Find("Canvas/BeerGameOpen"));
    // This fits one mug for 20 stamina with the rest carried over: 45 gives two and leaves 5, and
    // 5 + 15 gives the third.
    EXPECT_EQ(Brewed(45), 2u);
    EXPECT_EQ(Brewed(15), 1u);
    EXPECT_EQ(Inn().run->useTili, 0);
}

TEST_F(BeerGameTest, EachMugIsPaidForAndGuestsTakeTurns) {
    CallGuest();
    TakePicture("tavern_door");
    EXPECT_FALSE(Inn().CanServe());
    Inn().run->beerNum = 40;
    for (int guests = 0, mugs = 0; guests < 10; ++guests) {
        int before = Inn().run->roleId;
        // The tips are fixed before the first mug, one for each mug of the order. They are read
        // ahead because the last mug already puts the next guest in place.
        auto tips = Inn().Tips();
        ASSERT_EQ(int(tips.size()), Inn().run->orderInfo->needNum);
        for (const auto& tip : tips) {
            // The guest may change only with the last mug of the order, so before each mug it must
            // still be the same one.
            EXPECT_EQ(Inn().run->roleId, before);
            EXPECT_EQ(Inn().Serve().itemId, tip.itemId);
            EXPECT_EQ(Inn().run->beerNum, 40 - ++mugs);
        }
        EXPECT_NE(Inn().run->roleId, before);
    }
}

TEST_F(BeerGameTest, TheBarServesAndPaysOnce) {
    CallGuest();
    Inn().run->beerNum = 2;
    Inn().Open();
    Play(2);
    Ledger before = Owned();
    // Read before the tap, since serving moves on to the next tip.
    ItemReawrdInfo tip = Inn().Tips().front();
    TakePicture("tavern");
    TapOn("BeerGameDlg/view/act");
    Play(1);
    EXPECT_EQ(Inn().run->beerNum, 1);
    EXPECT_EQ(Owned()[ToText(tip.itemId)] - before[ToText(tip.itemId)], tip.itemNum);
    TapOn("BeerGameDlg/view/act");
    Play(4);
    TakePicture("tavern_helps");
    ASSERT_TRUE(Scene::Find("Canvas/BeerGameHelp"));
    EXPECT_EQ(Inn().hour.Left(), 0) << "it begins when the player has read it";
    TapOn("BeerGameHelp/view/button");
    Play(2);
    TakePicture("tavern_hour");
    // The hour starts with the button. After the two seconds played here more than 3500 of its
    // 3600 seconds must be left, and a shift of 3600 uses them up.
    EXPECT_GT(Inn().hour.Left(), 3500);
    Clock::Shift(3600);
    EXPECT_EQ(Inn().hour.Left(), 0);
}

// Nobody has to wait for a goodbye, and a page on which somebody serves stays.
TEST_F(BeerGameTest, AQuickHandServesAndCallsEachGuestOnce) {
    CallGuest();
    Inn().run->beerNum = 60;
    // The restart at the first tap reads the stored run, so the 60 mugs have to be in it.
    Inn().run.Save();
    Ledger expected = Owned();
    bool leaves = false;
    for (int taps = 0; taps < 60; ++taps) {
        if (taps % 20 == 0) {
            Enter();  // killed after each evening
            Quiet();
            Inn().Open();
            Play(2);
            // On a page that has just been opened nobody is on the way out, whatever the last tap
            // before the restart did.
            leaves = false;
        }
        // A copy, not a reference: the tap changes the run, and both states are compared
        // afterwards.
        const BeerGameData before = *Inn().run;
        // completeTime tells how many mugs of this order have been served, so it is also the index
        // of the next tip.
        const ItemReawrdInfo tip = Inn().Tips().at(size_t(before.completeTime));
        TapQuicklyOn("Canvas/BeerGameDlg/view/act");
        // While a guest is leaving, the tap uses up no mug but calls the next one in; every other
        // tap serves exactly one.
        ASSERT_EQ(before.beerNum - Inn().run->beerNum, leaves ? 0 : 1) << taps;
        if (!leaves)
            expected[ToText(tip.itemId)] += tip.itemNum;
        // True only after a tap that served the last mug of an order. The tap that follows calls
        // the next guest and clears it again.
        leaves = !leaves && Inn().run->roleId != before.roleId;
        // The run names the new guest as soon as the order is done, but the page still shows the
        // old one until the next tap.
        const std::string sits = ToText(leaves ? before.roleId : Inn().run->roleId);
        ASSERT_EQ(Scene::Find("Canvas/BeerGameDlg/view/guest/host/picture/who")->Get<Image>()->PictureName(), "tavern/guest" + sits) << taps;
        ASSERT_FALSE(Scene::Find("Canvas/BeerGameDlg/view/queue/" + sits)) << "nobody is inside and outside";
    }
    EXPECT_EQ(Owned(), expected);
    Play(3);
    if (auto page = Scene::Find("Canvas/BeerGameDlg"))
        page->Get<BaseDialog>()->CloseAction();
    Play(2);
    EXPECT_TRUE(Scene::Find("Canvas/BeerGameHelp")) << "when the hand rests";
}

TEST_F(BeerGameTest, NobodyLendsAHandWhenTheInnHasClosedMeanwhile) {
    CallGuest();
    Inn().run->beerNum = int(Inn().Tips().size());
    Inn().Open();
    Play(2);
    // The number of taps is worked out once, before beerNum begins to fall: one for each mug of
    // the first order, and one more.
    for (int taps = Inn().run->beerNum + 1; taps > 0; --taps)  // the last one calls the second guest
        TapQuicklyOn("Canvas/BeerGameDlg/view/act");
    Clock::Shift(int(Inn().LeftTime()) + 1);
    Play(3);
    Scene::Find("Canvas/BeerGameDlg")->Get<BaseDialog>()->CloseAction();
    Play(2);
    EXPECT_FALSE(Scene::Find("Canvas/BeerGameHelp"));
}

TEST_F(BeerGameTest, NoGuestGreetsAnybodyInAnInnThatHasClosed) {
    CallGuest();
    Inn().Open();
    Play(1);
    // The event ends while the page is open, and the guest's bubble must stay invisible from then
    // on.
    Clock::Shift(int(Inn().LeftTime()) + 1);
    Play(2);
    auto bubble = Scene::Find("Canvas/BeerGameDlg/view/guest/host/said");
    ASSERT_TRUE(bubble);
    EXPECT_EQ(bubble->Alpha(), 0);
}

// Behind an empty bar
TEST_F(BeerGameTest, WhoHasNoMugIsLedToAFullOneOnTheLandOrToWork) {
    CallGuest();
    for (bool hasMug : {false, true}) {
        // With a full mug on the land the player is led to it, otherwise to something that gives
        // work.
        const Object* helps = hasMug ? ItemCreateManager::Instance()->CreateItemByPosition(BeerGameEvent::kMug, {}) : EventItems::Work();
        Quiet();
        // Moves the view first, so that the thing isn't in sight merely because the view was there
        // already.
        View::Main()->Owner().SetPosition({8, 8});
        Inn().Open();
        Play(2);
        TapOn("BeerGameDlg/view/act");
        Play(2);
        EXPECT_FALSE(Scene::Find("Canvas/BeerGameDlg"));
        // The view is made smaller before the check, so the thing has to lie well inside it and
        // not just at its edge.
        EXPECT_TRUE(View::ShownNow().Grown(-2, -2).Holds(helps->Position().XY()));
    }
}

TEST_F(BeerGameTest, APlaneKeepsClearOfTheGuestAndTheirWish) {
    CallGuest();
    const Object& guest = *Scene::Find("itemParent/beerGameNpc");
    const Vec3 wish = guest.Find("tips")->Position();
    View::Main()->Owner().SetPosition(wish);
    Rewards::Grant({{60, 1}});
    Hooks::planesCome({});
    Play(4);
    TakePicture("tavern_plane");
    auto plane = Scene::Find<FeiJIItem>();
    ASSERT_TRUE(plane);
    for (Vec3 told : {guest.Position(), wish - Vec3(0, 0.4f)}) {
        const Vec3 away = told - plane->Owner().Position();
        // The distance is measured from the plane. A point is clear when it lies more than 1 to
        // the side, more than 1.5 above or more than 1 below; the guest and a spot just under the
        // wish both have to be.
        EXPECT_TRUE(std::abs(away.x) > 1 || away.y > 1.5f || away.y < -1) << away.x << " " << away.y;
    }
}

TEST_F(BeerGameTest, TheFirstWholeInnShowsHowItHasGrown) {
    for (bool first : {true, false}) {
        // The arrival is reported by hand as a made inn. The second round does the same and must
        // not show the page again.
        ItemCreateManager::arrived(Came::Made, *ItemRows::GetItemInfoById(BeerGameEvent::kInn),
                                   ItemCreateManager::Instance()->CreateItemByPosition(BeerGameEvent::kInn, {}));
        Play(2);
        EXPECT_EQ(bool(Scene::Find("Canvas/BeerGameComplete")), first);
        if (first) {
            Play(8);
            TakePicture("inn_grown");
            Close("Canvas/BeerGameComplete");
            Play(1);
            Close("Canvas/BeerGameDlg");  // its points have brought gifts, too
            Play(2);
            TakePicture("inn_story");
            EXPECT_TRUE(Scene::Find("Canvas/StroyDialogNew"));
        }
        Quiet();
    }
    // With the mark set back, the inn that already stands on the land is enough to bring the page
    // up at the next start.
    Store::SetInt("beergameguid", 0);  // a kill before it could be shown
    Enter();
    Play(2);
    EXPECT_TRUE(Scene::Find("Canvas/BeerGameComplete"));
}

// The game is closed after each guest.
TEST_F(BeerGameTest, TwoDaysBringGuestsToEverybody) {
    CallGuest();
    for (auto [stamina, guests] : {std::pair(180, 4), {720, 15}}) {
        int served = 0;
        // Two days' stamina is turned into mugs at once, 360 in the first round and 1440 in the
        // second.
        Inn().run->beerNum = int(Brewed(2 * stamina));
        while (Inn().CanServe()) {
            Inn().Serve();
            // completeTime falls back to 0 when an order is complete, so this counts guests and
            // not mugs.
            if (Inn().run->completeTime == 0) {
                ++served;
                // Reads the run from the store again, so progress that Serve hadn't saved would be
                // lost here and the count would fall short.
                Inn().run.Read();
            }
        }
        EXPECT_GE(served, guests) << stamina << " a day";
        // The second round has to begin with orders of the same level as the first.
        Inn().run->orderLevel = 0;
    }
}

TEST_F(BeerGameTest, AnEndUnderTheOpenDialogPaysOnce) {
    CallGuest();
    // Just enough points for the first gift, whose reward is then expected once at the end.
    Inn().AddPoints(Inn().Gifts().front().needed);
    EndUnderOpenDialog(Inn(), Inn().Gifts().front().rewards.front());
}

TEST_F(BeerGameTest, OneSeesBeforehandWhatTheInnWillGive) {
    constexpr int kSevenDays = 8101;
    // The panel is opened by the inn's item id alone; no inn has been placed on the land.
    Object* panel = DialogManager::Call("OpenLandHourRewardPanel", ToInt(BeerGameEvent::kInn));
    Play(1);
    TakePicture("inn_gives");
    EXPECT_EQ(panel->At<Label>("view/proTf").GetText(), Texts::Of(kSevenDays));
    EXPECT_EQ(panel->Find("view/content")->ChildCount(), 4);
}

TEST_F(BeerGameTest, MugsThatAreLeftBecomeCoins) {
    CallGuest();
    Inn().run->beerNum = 7;
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Quiet();
    EXPECT_FALSE(Inn().HasRun());
    // Each of the 7 mugs left over brings 5 coins once the run has ended.
    EXPECT_EQ(Owned()["2015"] - before["2015"], 35);
}

TEST_F(BeerGameTest, TheLastGiftIsAFrameThatThePlayerLacks) {
    // A frame is given as an item id: kFrames plus the frame's number.
    EXPECT_EQ(Inn().Gifts().back().rewards.front().itemId, PassTrack::kFrames + 90);
    Inn().AddPoints(Inn().Gifts().back().needed);
    Inn().PayAll();
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(90));
    Clock::Shift(2 * 86400);
    Quiet();
    Announce(BeerGameEvent::kId);
    // Frame 90 is owned now, so the next run's last gift has to be another one, 100.
    EXPECT_EQ(Inn().Gifts().back().rewards.front().itemId, PassTrack::kFrames + 100);
}
