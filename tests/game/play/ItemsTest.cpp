/*
 * Plays the game the way a player would and checks what single items on the board do in return.
 * The tests place items by id, press, move and release fingers at screen positions, let frames
 * pass and shift the clock, then read the player's purse, the scene tree, the sounds or the saved
 * records. Most of them build on a fixture that sets the player's level and offers Put and Tap; a
 * second fixture adds a building site whose work has begun. State sits in shared managers that
 * hold records by cell, so a record and its item must be made for the same cell. Frame counts are
 * part of the checks: animations, panels and delays need the frames given to them before the next
 * line looks.
 */
#include <ranges>
#include <set>

#include "MapTest.h"
#include "Readable.h"
#include "Shovel.h"
#include "device/DesktopDevice.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/CollectUI.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemShowTips.h"
#include "game/board/ItemSprite.h"
#include "game/board/ThreeAlike.h"
#include "game/calendar/EventItems.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"
#include "game/land/HourLimitItem.h"
#include "game/land/InSight.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/KanFaItem.h"
#include "game/land/LimitItemModel.h"
#include "game/land/MapLockItem.h"
#include "game/land/PointAt.h"
#include "game/land/RedWorkerItem.h"
#include "game/land/SpentItem.h"
#include "game/life/people/LastFrogModel.h"
#include "game/life/people/Orders.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/Ways.h"
#include "game/maps/zoo/RoleData.h"
#include "game/net/AdManager.h"
#include "game/ui/BaoshiTips.h"
#include "game/ui/OpenBoxDlgNew.h"

namespace {
// Single items on the main map, and what a finger does to them.
class ItemsTest : public MapTest {
protected:
    // Level 8 lies beyond the beginners' levels: in the pickup test a tap at level 5 pays at once,
    // while at level 6 the player is first asked. Tests that want the simple way set the level
    // back to 5 themselves.
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 8;
    }
    // Asks for the same spot on every call, so tests that put down several things read the place
    // from the item. The 60 frames let it arrive before anything touches it. The pointer is a
    // plain one: a test that expects the item to vanish keeps it in a Ref, which turns false then.
    static Object* Put(const std::string& itemId) {
        Object* item = ItemCreateManager::Instance()->CreateItemByPosition(itemId, Grid::Centre({0, 0}));
        Frames(60);
        return item;
    }
    // Brings the camera over board items first, so that the finger finds them on the screen.
    // Buttons and panels are no BaseItem and are tapped where the view shows them. The ASSERT ends
    // this helper alone; the test goes on with the failure noted.
    static void Tap(const Ref<Object>& object) {
        ASSERT_TRUE(object);
        if (object->Get<BaseItem>())
            View::Main()->Owner().SetPosition(Vec3(object->Position().XY()));
        // The class name is needed, because this Tap hides the one of the base, which takes a
        // place instead of an object.
        MapTest::Tap(object->Position());
        Frames(28);
    }
};
}

TEST_F(ItemsTest, APickupPaysWhatItsPanelShows) {
    // Follows the purse through five pickups of 10 each: one at level 5, one by the panel's
    // button, one by a second tap, one by the answer "at once" and a last one by a single tap.
    player().playerLevel = 5;
    int gold = player().gold;
    Tap(Put("1960"));
    // The sum is raised within the check, so from here on the local gold includes the first
    // pickup, and the later +10, +20 and +40 count from there.
    EXPECT_EQ(player().gold, gold += 10) << "new players are not asked";
    player().playerLevel = 6;
    Ref<Object> coins = Put("1960");
    Tap(coins);
    ASSERT_NE(Scene::Find("CollectTips"), nullptr) << "the first time they say how they like it";
    Scene::Find("CollectTips")->Send("ClickAsk");
    EXPECT_EQ(player().gold, gold);
    Frames(60);
    // The button is looked up after the answer and 60 frames, when the panel has opened, and
    // turned into screen coordinates, as fingers live on the screen.
    Vec2 button = View::ToScreen(coins->Find("CollectUI/view/collbtn")->Position());
    // Both fingers are down before either is lifted. If each release paid, the purse would show 20
    // more instead of 10.
    for (int finger : {0, 1})
        Input::Press(finger, button);
    Frames(2);
    for (int finger : {0, 1})
        Input::Release(finger);
    Frames(30);
    EXPECT_EQ(player().gold, gold + 10) << "once, however many fingers are on the button";
    EXPECT_FALSE(coins);
    coins = Put("1960");
    Tap(coins);
    EXPECT_EQ(Scene::Find("CollectTips"), nullptr);
    Tap(coins);
    EXPECT_EQ(player().gold, gold + 20) << "a second tap on the thing needs no button";
    // Clearing the flag makes the question come again, so that its other answer can be tried.
    // Tapping and choosing it pays 10, and the next single tap pays 10 more, which makes 40.
    player().isOverShowCollectTips = false;
    Tap(Put("1960"));
    Scene::Find("CollectTips")->Send("ClickAtOnce");
    Frames(60);
    Tap(Put("1960"));
    EXPECT_EQ(player().gold, gold + 40) << "one tap from then on";
}

TEST_F(ItemsTest, WhatAnEventLeftBehindDropsAsSomethingOfUse) {
    struct Case { const char* item; bool changes; };
    // The item is compared right after Put: the first two ids must have turned into something else
    // by then, and the other three must still be what was asked for.
    for (Case c : {Case{"10511", true}, {"10841", true}, {"10528", false}, {"10849", false}, {"10811", false}}) {
        Object* item = Put(c.item);
        EXPECT_EQ(item->Get<BaseItem>()->Info()->itemId != c.item, c.changes) << c.item;
        item->Send("DestroyItem");
    }
}

// When a tap ends, when a thing begins to be carried, or when its family is shown.
TEST_F(ItemsTest, ATouchIsHeardOnce) {
    // The way is an offset on the screen and the time is how long the finger stays down. The last
    // two fields hold the sounds expected while it is down and after it has gone. A slip of 8
    // still counts as a tap and sounds at the release; a way of 100 carries the item, which sounds
    // when taken up and again when let go; a long press sounds while it lasts and leaves the
    // release silent.
    struct Case { const char* item; Vec2 way; float seconds; std::string touched, lifted; };
    const Vec2 slip{8, 0}, cell{0, 100};
    for (const Case& c : {Case{"60", {}, 0.15f, "", "object_tap"}, {"1720", {}, 0.15f, "", "popup_open"}, {"1250", {}, 0.15f, "", "object_tap"},
                          {"60", slip, 0.15f, "", "object_tap"}, {"60", cell, 0.15f, "object_tap", "object_release"},
                          {"60", {}, 0.7f, "object_tap", ""}}) {
        // Joins the names of the sounds playing now in a fixed order and then stops them, so that
        // the next call reports just what has begun since this one.
        auto heard = [] {
            std::string all;
            for (const char* name : {"object_tap", "object_release", "popup_open"})
                if (Sounds::Playing(name))
                    all += name;
            Sounds::StopEffects();
            return all;
        };
        Object* item = Put(c.item);
        View::Main()->Owner().SetPosition(Vec3(item->Position().XY()));
        Frames(31);
        // Throws away what putting the item down may have sounded, or it would be counted as the
        // touch.
        heard();
        const Vec2 finger = View::ToScreen(item->Position());
        Input::Press(0, finger);
        Frames(2);
        Input::Move(0, finger + c.way);
        // Seconds become frames at sixty a second: 0.15 gives 9 frames, a short touch, and 0.7
        // gives 42, a long one.
        Frames(int(c.seconds * 60));
        EXPECT_EQ(heard(), c.touched) << c.item << " " << c.way.Length() << " " << c.seconds;
        Input::Release(0);
        Frames(2);
        EXPECT_EQ(heard(), c.lifted) << c.item << " " << c.way.Length() << " " << c.seconds;
        // The chest's case opens this dialog, which must be gone before the next case presses on
        // the board.
        if (auto dialog = Scene::Find("OpenBoxDlgNew"))
            dialog->Destroy();
        item->Send("DestroyItem");
        Frames(2);
    }
}

TEST_F(ItemsTest, AChestIsHeardWhenItsLidFliesOff) {
    Tap(Put("1720"));
    Scene::Find("OpenBoxDlgNew")->Send("ClickOpenEvent");
    // No frame runs between the click and this check, so a sound that waits for the lid's
    // animation would fail here.
    EXPECT_TRUE(Sounds::Playing("chest_open")) << "in the frame of the tap";
    // Stopping it by hand lets the 15 frames after it show whether it is started a second time.
    Sounds::Stop("chest_open");
    Frames(15);
    EXPECT_FALSE(Sounds::Playing("chest_open")) << "once";
    EXPECT_FALSE(Sounds::Playing("button_click")) << "nor has the dialog a sound of its own then";

    Put("2139")->Get<OrdinaryItem>()->ClickBoxEvent();
    Scene::Find("Canvas")->GetDown<OpenBoxDlgNew>()->ClickCallBack(1940, 2);
    EXPECT_TRUE(Sounds::Playing("chest_open")) << "what was chosen falls out at once";
}

TEST_F(ItemsTest, WhatIsChosenFromAChestGoesWhereItBelongs) {
    // Opens a fresh chest without a tap, answers its dialog directly with an item and a number,
    // and removes the dialog. After 60 frames the chest has to be used up, which the Ref tells.
    auto choose = [](int itemId, int count) {
        Ref<Object> chest = Put("2139");
        chest->Get<OrdinaryItem>()->ClickBoxEvent();
        auto dialog = Scene::Find<OpenBoxDlgNew>();
        dialog->ClickCallBack(itemId, count);
        dialog->Owner().Destroy();
        Frames(60);
        EXPECT_FALSE(chest);
    };
    int experience = player().curExp;
    choose(2076, 1000);
    EXPECT_EQ(player().curExp, experience + 1000);
    // Three animals become three entries in the list of the zoo, and the board must hold none of
    // them. The chest after this one gives an ordinary item, which does have to lie on the board.
    choose(3230, 3);
    EXPECT_EQ(RoleData::Instance().mainSceneItems, std::vector<std::string>(3, "3230")) << "animals live in the zoo";
    EXPECT_FALSE(ItemCreateManager::Instance()->GetItemByItemId("3230"));
    choose(1940, 2);
    EXPECT_TRUE(ItemCreateManager::Instance()->GetItemByItemId("1940"));

    Put("2139")->Get<OrdinaryItem>()->ClickBoxEvent();
    Frames(60);
    // The index counts from zero, so 1 is the second card. This goes through the card and its OK
    // button instead of the callback, and its three animals join the three from above: 3 + 3 = 6.
    Scene::Find<OpenBoxDlgNew>()->ClickSelectEvent(1);
    Scene::Find<SelectBoxConfig>()->ClickOkBtn();
    EXPECT_EQ(RoleData::Instance().mainSceneItems.size(), 6u) << "the second card has three animals, too";
}

TEST_F(ItemsTest, ADrinkRefreshes) {
    // The stamina is read before the drink is there, so the 30 are counted from the player's real
    // state. One tap both uses the drink up and pays, without a question in between.
    int stamina = player().tiLi;
    Ref<Object> drink = Put("2093");
    Tap(drink);
    EXPECT_EQ(player().tiLi, stamina + 30);
    EXPECT_FALSE(drink);
}

TEST_F(ItemsTest, AQuestionMarkExplainsTheWildcard) {
    Object* crystal = Put("2110");
    Tap(crystal);
    // The first tap hangs a button on the crystal, the second goes to that button. Opening the
    // explanation has to take the button away again.
    Tap(crystal->Find("ItemButton/view"));
    EXPECT_NE(Scene::Find<BaoshiTips>(), nullptr);
    EXPECT_EQ(crystal->Find("ItemButton"), nullptr);
}

// Later parts of the game answer for their own kinds.
TEST_F(ItemsTest, TheMostParticularAnswerComesFirst) {
    // Static, because the handlers below write to it and remain registered after this test has
    // returned. A local string would be gone by then.
    static std::string heard;
    auto answer = [](const char* name, bool takes) {
        return [=](BaseItem&) {
            heard += name;
            return takes;
        };
    };
    // A static initialiser runs once in the process, so a repeated run doesn't register the
    // handlers twice. The chain goes on only while each registration returns true.
    static const bool s_once = ItemCreateManager::taps.OfKind(0, answer("kind ", true)) && ItemCreateManager::taps.OfFamily("265", answer("family ", false)) &&
                               ItemCreateManager::taps.OfIds({"60"}, answer("id ", true));
    (void)s_once;
    struct Case { const char *item, *heard; };
    // The names are gathered in the order in which the handlers are asked. "60" fits both its own
    // id and the kind, yet only "id " is heard, as that handler takes the tap and ends the search.
    // "70" has no handler of its own and falls through to its kind.
    for (Case expected : {Case{"60", "id "}, {"70", "kind "}}) {
        heard.clear();
        Tap(Put(expected.item));
        EXPECT_EQ(heard, expected.heard) << expected.item;
    }
}

// Building

// Two can't build two hundred things.
TEST_F(ItemsTest, AsManySitesCallAsWorkersAreFree) {
    std::vector<Object*> sites;
    for (int i = 0; i < 5; ++i) {
        // The first idle cell is read anew each time round, because the item just made has taken
        // the last one. The record comes before the item and names the same cell.
        const std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
        BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("859"), cell);
        sites.push_back(ItemCreateManager::Instance()->CreateItemByIdLocal("859", cell));
    }
    // A site calls when its bubble has a picture behind the mark. The mark itself stays in either
    // case, which is checked separately below.
    auto calls = [](const Object* site) { return !site->At<Image>("ItemSceneTips/bubble").PictureName().empty(); };
    // Looks from the first and from the last site with two, one and no workers free, six rounds in
    // all. The number of calling sites must match the free workers, and the one under the camera
    // must be among them as long as there is a free one.
    for (const Object* middle : {sites.front(), sites.back()})
        for (int free : {2, 1, 0}) {
            // State 0 is a free worker and 1 a busy one: with free = 1 the first is set to 0 and
            // the second to 1.
            for (int i = 0; i < 2; ++i)
                player().workers[size_t(i)]->state = i < free ? 0 : 1;
            View::Main()->Owner().SetPosition(middle->Position());
            Frames(70);
            EXPECT_EQ(std::ranges::count_if(sites, calls), free);
            EXPECT_EQ(calls(middle), free > 0) << "the nearest";
            for (const Object* site : sites)
                EXPECT_TRUE(site->Find("ItemSceneTips/bubble/icon")->Shown()) << "each keeps its mark";
        }
}

namespace {
// Gives its tests a site whose work has just begun, with one of the two workers on it and 1800
// seconds to go. The record, the item and the cell are kept, and Dialog opens the page on which
// the wait can be cut short or given up.
class SiteTest : public ItemsTest {
protected:
    void SetUp() override {
        ItemsTest::SetUp();
        // Some ways out of a wait play a video, which needs a device. It has to be in place before
        // the ads begin to listen.
        Device::Use(std::make_unique<DesktopDevice>(DesktopSettings{}));
        AdManager::Listen();
        AdManager::noAdsPass();  // the pass has been offered: now videos play
        auto& map = GlobalManager::mainMapCtl();
        auto row = ItemRows::GetItemInfoById("859");
        cell = map.idleList[0]->localPos;
        info = BuildModel::Instance().CreateBuildInfo(*row, cell);
        site = ItemCreateManager::Instance()->CreateItemByIdLocal("859", cell);
        Frames(60);
        // Work is begun as a player does it, by the site's panel and its button. If the state
        // isn't Running afterwards, the fatal check in SetUp keeps the test's body from running at
        // all.
        Tap(site);
        Tap(site->Find("JianZaoUi/view/btn"));
        ASSERT_EQ(info->state, BuildInfo::Running);
    }
    void TearDown() override {
        // The device and the flag for paying with coins live outside the fixture and would reach
        // into the next test. They are put back before the base takes down its part.
        Device::Use(nullptr);
        GameData::Instance().isOpenGoldAct = 0;
        ItemsTest::TearDown();
    }
    Object* Dialog() {
        // Taps the site just when the page isn't open yet, so it can be called again in the middle
        // of a test. The 40 frames let the page come up before its buttons are tapped; if it
        // hasn't come, the result is null.
        if (!Scene::Find("CdDialog"))
            Tap(site);
        Frames(40);
        return Scene::Find("CdDialog/view").Get();
    }
    // And looks there
    Object* PutSomethingBeforeIt(const char* id = "60") {
        auto& map = GlobalManager::mainMapCtl();
        // Finds the idle cell one step down in both coordinates, or null: for a tile at (3, 3)
        // that is (2, 2).
        auto before = [&](const Rec<MapTileInfo>& tile) { return First(map.idleList, [&](const auto& other) {
            return Cell::Of(other->localPos) == Cell::Of(tile->localPos) + Cell{-1, -1};
        }); };
        // Takes the first idle tile that also has an idle one before it, and notes both before the
        // site moves, since the move changes the list that is being searched. The map must have
        // such a pair.
        Rec<MapTileInfo> place = First(map.idleList, [&](const auto& tile) { return before(tile) != nullptr; }), front = before(place);
        site->Get<BaseMoveCtl>()->moveToEmpty(place);
        Object* thing = ItemCreateManager::Instance()->CreateItemByIdLocal(id, front->localPos);
        View::Main()->Owner().SetPosition(thing->Position());
        Frames(60);
        return thing;
    }
    std::string cell;
    Rec<BuildInfo> info;
    Ref<Object> site;
};
}

TEST_F(SiteTest, AVideoShortensTheWorkAlsoWhenTheMapIsLeftMeanwhile) {
    Object* dialog = Dialog();
    ASSERT_TRUE(dialog && dialog->Find("ways/videoBtn")->Active());
    Tap(dialog->Find("ways/videoBtn"));
    // Enters the map again while the video is still running, so the reward has to find the site by
    // its record and not by the objects that were there at the start.
    Enter();
    // Device and game are stepped in turn, as the video moves on with the one and its reward is
    // seen in the other.
    for (int i = 0; i < 200; ++i) {
        Device::Current()->Step();
        Frames(1);
    }
    // A video takes 20 minutes off: 1800 - 1200 = 600.
    EXPECT_EQ(info->leftTime, 600);
    EXPECT_EQ(info->watchTvTime, 0);
    EXPECT_FALSE(player().IsCanPlayBuildVideo()) << "the next one comes after a pause";
}

TEST_F(SiteTest, GemsEndTheWaitAtOnce) {
    // Without gems the button leads to the shop and the work goes on. The shop has to be closed
    // before the site's page can be used for the second try.
    player().zuanShi = 0;
    Tap(Dialog()->Find("ways/payBtn"));
    EXPECT_EQ(info->state, BuildInfo::Running) << "not without money";
    Frames(40);
    Tap(Scene::Find("DiamondShopDialog/view/close"));
    Frames(40);
    player().zuanShi = 1000;
    Tap(Dialog()->Find("ways/payBtn"));
    // The price falls in steps and not with each second, as 5401 and 5400 seconds cost the same
    // further below. So 1790 can stand for the few seconds that have passed since the start of
    // 1800.
    EXPECT_EQ(player().zuanShi, 1000 - CommonUtils::GetCostByTime(1790));
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 2);
}

TEST_F(SiteTest, OnSomeDaysCoinsDoTheSame) {
    GameData::Instance().isOpenGoldAct = 1;
    player().gold = 1000;
    Tap(Dialog()->Find("ways/payBtn"));
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
    // Coins cost five times as many as gems would. The finished thing also brings coins of its
    // own, which have to be added to the expected sum.
    EXPECT_EQ(player().gold, 1000 - 5 * CommonUtils::GetCostByTime(1790) + site->Get<BaseItem>()->Info()->addCoin);
}

TEST_F(SiteTest, ItsClockLeavesWhatStandsBeforeItToTheFinger) {
    const Ref<Object> thing = PutSomethingBeforeIt();
    // Nine touches spread over the thing, all without moving the camera. If the clock of the site
    // behind it took any of them, the page would open.
    for (float x : {-0.3f, 0.f, 0.3f})
        for (float y : {-0.2f, 0.f, 0.1f}) {
            MapTest::Tap(thing->Position() + Vec3(x, y));
            EXPECT_EQ(Scene::Find("CdDialog"), nullptr) << x << " " << y;
        }
    const Vec3 clock = site->Find("CountTime/view")->Position();
    Frames(40);
    // Takes hold of the thing 0.4 above its foot, higher than the taps before, and pulls it up by
    // 3. That it ends more than 1 above the clock shows that the thing was taken and not the
    // clock.
    Input::Press(0, View::ToScreen(thing->Position() + Vec3(0, 0.4f)));
    Frames(2);
    Input::Move(0, View::ToScreen(thing->Position() + Vec3(0, 3)));
    Frames(10);
    EXPECT_GT(thing->Position().y, clock.y + 1) << "it follows";
    // Cancel ends the touch without a release, so it can't count as a tap. With the thing
    // destroyed afterwards, the same clock must answer.
    Input::Cancel(0);
    Frames(60);
    thing->Send("DestroyItem");
    Frames(2);
    MapTest::Tap(clock);
    EXPECT_NE(Scene::Find("CdDialog"), nullptr) << "where nothing stands";
}

// Coins and gems would be gone with a tap that was meant for the clock.
TEST_F(SiteTest, ATapOnItsClockTakesNothingFromBehindIt) {
    for (const char* id : {"1900", "2070"}) {
        const Ref<Object> thing = PutSomethingBeforeIt(id);
        const Vec3 clock = site->Find("CountTime/view")->Position();
        // The thing is set right onto the clock, so the finger meets both at one place. The Ref
        // shows that the tap didn't collect it, and the page shows that the clock had the tap.
        thing->SetPosition(clock);
        MapTest::Tap(clock);
        EXPECT_TRUE(thing) << id;
        ASSERT_TRUE(Scene::Find("CdDialog")) << id;
        Scene::Find("CdDialog")->Destroy();
        thing->Send("DestroyItem");
        Frames(2);
    }
}

TEST_F(SiteTest, FreeIsItsOwnWhateverIsDraggedFromBelowIt) {
    const Ref<Object> thing = PutSomethingBeforeIt();
    // Leaves 28 seconds, which is within the last 30 that cost nothing, so the pill appears. The
    // touches below take some 230 frames, less than four seconds at sixty a second, so the work
    // doesn't end by itself meanwhile.
    Clock::Shift(info->Left() - 28);
    Frames(60);
    auto pill = site->Find("CountTime/view/free");
    ASSERT_TRUE(pill->Shown());
    const Vec3 free = pill->Position(), home = thing->Position();
    // The test means something only if both the pill and the thing could claim this point.
    ASSERT_TRUE(thing->Get<Collider>()->Holds(free));
    Frames(31);
    Input::Press(0, View::ToScreen(free));
    Frames(2);
    Input::Move(0, View::ToScreen(free + Vec3(0, 2)));
    Frames(10);
    EXPECT_GT(thing->Position().y, home.y + 1) << "it follows";
    // The finger returns to where it began before it is lifted. Only its way tells this from a
    // tap, and a touch that has dragged something must not finish the work.
    Input::Move(0, View::ToScreen(free));
    Frames(2);
    Input::Release(0);
    Frames(60);
    EXPECT_FALSE(BuildModel::Instance().m_buildList.empty()) << "a finger that comes back has tapped nothing";
    // A finger that stays in place for 60 frames finishes nothing while it is down, but its
    // release still counts.
    Input::Press(0, View::ToScreen(free));
    Frames(60);
    EXPECT_FALSE(BuildModel::Instance().m_buildList.empty());
    Input::Release(0);
    Frames(2);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty()) << "a slow one has";
    EXPECT_TRUE(thing);
}

TEST_F(SiteTest, ItsPriceAsksButLeavesTheMiddleOfSmallThings) {
    const Ref<Object> thing = PutSomethingBeforeIt();
    const Vec3 price = site->Find("CountTime/cost")->Position();
    // The way from the thing's position to the middle of its box, in world units. Taking it from
    // the price's place puts the box's middle exactly there; taking another 0.3 off leaves the
    // price over the upper part of the thing.
    const Vec3 middle = thing->ToWorld(thing->Box().Centre()) - thing->Position();
    // The covered case comes first, as it must find no page open, and the second one leaves a page
    // behind.
    for (bool covered : {true, false}) {
        SCOPED_TRACE(covered);
        thing->SetPosition(price - middle - Vec3(0, covered ? 0 : 0.3f));
        ASSERT_TRUE(thing->Get<Collider>()->Holds(price));
        MapTest::Tap(price);
        EXPECT_EQ(bool(Scene::Find("CdDialog")), !covered);
    }
}

TEST_F(SiteTest, GivenUpWorkStartsOver) {
    // Ten minutes in, 1200 seconds would be left. After giving up it must be the whole 1800 again,
    // and the worker must be free.
    Clock::Shift(600);
    Tap(Dialog()->Find("ways/stopBtn"));
    Frames(60);
    // The button alone changes nothing, even after 60 frames: the question has to be answered
    // first.
    EXPECT_EQ(info->state, BuildInfo::Running) << "not by a slip";
    Tap(Scene::Find("QuestionDlg/view/okBtn"));
    EXPECT_EQ(info->state, BuildInfo::Waiting);
    EXPECT_EQ(info->leftTime, 1800);
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 2);
}

TEST_F(SiteTest, WhoPutsTheClockBackDoesntWaitForIt) {
    // Measured against the old start, a clock a day behind would leave 1800 + 86400 seconds. The
    // wait is held to its full length instead and runs on from the new time, so 1801 seconds later
    // it is over.
    Clock::Shift(-86400);
    EXPECT_EQ(info->Left(), 1800);
    Clock::Shift(1801);
    Frames(60);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
}

TEST_F(SiteTest, ARedWorkerHelpsWhenAllOthersAreBusy) {
    // The site has to wait for a worker again before the red one can be chosen, so the work from
    // SetUp is given up first.
    Tap(Dialog()->Find("ways/stopBtn"));
    Frames(60);
    Tap(Scene::Find("QuestionDlg/view/okBtn"));
    Frames(60);
    Put("2115");
    auto sign = site->Find("ItemSceneTips/bubble/icon")->Get<Image>();
    std::string usual = sign->PictureName();
    for (const auto& worker : player().workers)
        worker->state = 1;
    // The workers' states were written directly, which tells nobody. The event makes the sign look
    // again, and its picture must differ at once, with no frame in between.
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    EXPECT_NE(sign->PictureName(), usual);
    Tap(site);
    EXPECT_FALSE(site->Find("JianZaoUi/view/btn")->Active());
    Tap(site->Find("JianZaoUi/view/redBtn"));
    Frames(60);
    // Half an hour of work, 1800 seconds, is taken from the red worker's hour, so it is finished
    // as soon as he has been there.
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty()) << "he has an hour, and it takes half of one";
}

TEST_F(SiteTest, AnOpenPanelFollowsWhatChangesButNeverUnderAFinger) {
    Tap(Dialog()->Find("ways/stopBtn"));
    Frames(60);
    Tap(Scene::Find("QuestionDlg/view/okBtn"));
    Frames(60);
    Put("2115");
    auto setBusy = [](bool busy) {
        for (const auto& worker : player().workers)
            worker->state = busy;
    };
    setBusy(true);
    // With this on, the panel shows a shorter time. It is read as the panel opens and compared
    // after the flag has gone, so the line with the time must follow as well as the buttons.
    GameData::Instance().isOpenReduceBuild = 1;
    Tap(site);
    auto green = site->Find("JianZaoUi/view/btn"), red = site->Find("JianZaoUi/view/redBtn");
    const Label& time = site->At<Label>("JianZaoUi/view/times/time");
    const std::string quick = time.GetText();
    EXPECT_TRUE(red->Active());
    setBusy(false);
    GameData::Instance().isOpenReduceBuild = 0;
    Frames(40);
    EXPECT_TRUE(green->Active() && !red->Active()) << "they have come home";
    EXPECT_NE(time.GetText(), quick);
    setBusy(true);
    Frames(40);
    // While the finger rests on the red button the others come home, which would swap the buttons
    // as it did before. The swap has to wait, or the release would meet a button that the player
    // never chose.
    Input::Press(0, View::ToScreen(red->Position()));
    setBusy(false);
    Frames(40);
    EXPECT_TRUE(red->Active());
    Input::Release(0);
    Frames(60);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty()) << "he comes who stood there";
}

TEST_F(SiteTest, TheSiteMayBeMovedWhileARedWorkerHelps) {
    // The helper is sent directly, without the panel. Two frames later he is on his way, and the
    // site moves to another cell: the work must be finished there, and he must come back into
    // sight.
    Object* helper = Put("2115");
    site->Get<ItemPrefaScript>()->UseRedWorker(helper->Get<RedWorkerItem>()->Record());
    Frames(2);
    site->Get<BaseMoveCtl>()->moveToEmpty(GlobalManager::mainMapCtl().idleList[0]);
    Frames(90);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
    EXPECT_TRUE(helper->Shown()) << "he has time left";
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 2);
}

TEST_F(SiteTest, TheSiteMayBeFinishedWhileARedWorkerHelps) {
    Object* helper = Put("2115");
    site->Get<ItemPrefaScript>()->UseRedWorker(helper->Get<RedWorkerItem>()->Record());
    Frames(2);
    // The work ends by another way while the helper is busy with it. His own end then finds
    // nothing left to do, and still has to make him visible again.
    site->Get<OrdinaryItem>()->buildSuccess();
    Frames(90);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
    EXPECT_TRUE(helper->Shown());
}

TEST_F(SiteTest, WorkersStayWithTheirWorkWhenThingsChangePlaces) {
    // Puts the other thing on an idle cell, with a record of its own if it is a site, and lets the
    // two change places. The worker's position must then be the cell on which the site stands now.
    auto swapWith = [this](const char* itemId, bool isSite) {
        std::string free = GlobalManager::mainMapCtl().idleList[0]->localPos;
        if (isSite)
            BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(itemId), free);
        Object* other = ItemCreateManager::Instance()->CreateItemByIdLocal(itemId, free);
        auto& carried = *site->Get<BaseMoveCtl>();
        carried.SwitchItem(carried, *other->Get<BaseMoveCtl>());
        EXPECT_EQ(player().workers[0]->position, site->Get<BaseItem>()->Tile()->localPos) << itemId;
    };
    // Between two sites, two building records have to change cells; with the second thing, just
    // one. After both swaps the work must still end and free its worker.
    swapWith("859", true);
    swapWith("1754", false);
    info->leftTime = 0;
    Frames(60);
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 2);
}

TEST_F(SiteTest, WhatAPlayerDoesCountsForNewcomersTasks) {
    std::map<int, int> counted;
    // Declared after the map, so it is destroyed before it. The listener writes into the map by
    // reference.
    Living ear;
    Hooks::newbieTask.Add(&ear, [&](int id, int times) { counted[id] += times; });
    info->leftTime = 0;
    Frames(60);
    Tap(Put("2140"));
    Scene::Find("OpenBoxDlgNew")->Send("ClickOpenEvent");
    Frames(60);
    Ref<Object> mine = Put("1754");
    // Four rounds, each of which starts the work, sets its time to zero, lets the game notice that
    // as after a pause, and takes what has come out. They account for the two tasks that are
    // counted four times.
    for (int step = 0; step < 4; ++step) {
        mine->Send("ClickCaiJi");
        KanFaModel::Instance().GetKanFaStateInfo(mine->Get<BaseItem>()->Tile()->localPos)->leftTime = 0;
        App::resumed();
        mine->Send("ClickPrefaItem");
        Frames(1);
    }
    // A task that was not reported reads as 0 here, since looking it up adds it, and the check
    // fails with its number.
    for (auto [id, times] : std::map<int, int>{{15, 1}, {8, 1}, {19, 1}, {9, 4}, {23, 4}, {5, 1}})
        EXPECT_EQ(counted[id], times) << id;
}

// A kill may have come between the board's save and the list's.
TEST_F(ItemsTest, OnlyWhatStandsThereIsHalfFelled) {
    // Adds a record of half-done felling to a cell, whether or not anything stands there.
    auto fell = [](const std::string& cell) {
        auto record = std::make_shared<KanFaStateInfo>();
        record->localplace = cell;
        record->step = 2;
        KanFaModel::Instance().AddKanFaState(record);
    };
    auto& board = *ItemCreateManager::Instance();
    const std::string free = board.Map().GetNearTile({}, 1).front()->localPos;
    const auto tree = board.CreateItemByItemId("1754", board.Map().GetNearTile({}, 2).back()->localPos, {})->Get<BaseItem>()->Tile();
    KanFaModel::Instance().GetKanFaStateInfo(tree->localPos)->step = 1;
    fell(free);
    // The list is saved with both records, the true one at step 1 and the one for the empty cell
    // at step 2. Entering again must drop the second and leave the step of the first alone.
    KanFaModel::Instance().kanFaList.Save();
    Enter();
    EXPECT_FALSE(KanFaModel::Instance().GetKanFaStateInfo(free));
    ASSERT_TRUE(KanFaModel::Instance().GetKanFaStateInfo(tree->localPos));
    EXPECT_EQ(KanFaModel::Instance().GetKanFaStateInfo(tree->localPos)->step, 1);
}

TEST_F(ItemsTest, OnlyWhatStandsThereIsASite) {
    auto& board = *ItemCreateManager::Instance();
    BuildModel& sites = BuildModel::Instance();
    const auto cells = board.Map().GetNearTile({}, 2);
    const std::string site = cells.front()->localPos, free = cells.back()->localPos;
    const Rec<ItemInfo> trident = ItemRows::GetItemInfoById("312");
    // A real merge makes the first site, so its cell holds both a record and a thing. The second
    // cell gets a record alone, and that is the one to be dropped on entering.
    board.CreateComposeEvent(ItemRows::GetItemInfoById("310"), trident, {site}, 1, 0);
    sites.CreateBuildInfo(*trident, free);
    Enter();
    EXPECT_TRUE(sites.GetBuildinfoByLocalPos(site));
    EXPECT_FALSE(sites.GetBuildinfoByLocalPos(free));
}

TEST_F(ItemsTest, WaysOutOfAWait) {
    struct Case { int left, pack; bool offersPack, offersVideo; const char* price; };
    // The cases sit on both sides of each limit. A pack is offered above 5400 seconds, if there is
    // one, and takes the video's place; the video is offered down to 120; at 30 the price becomes
    // Free.
    for (Case wait : {Case{5401, 7, true, false, "46"}, {5401, 0, false, true, "46"}, {5400, 7, false, true, "46"},
                      {120, 0, false, true, "2"}, {119, 0, false, false, "1"}, {31, 0, false, false, "1"}, {30, 0, false, false, "Free"}}) {
        SCOPED_TRACE(wait.left);
        auto dialog = DialogManager::Open<CdDialog>("CdDialog");
        dialog->SetFinishId(wait.pack);
        Frames(2);
        dialog->UpdateLeftTime(wait.left, true);
        auto view = dialog->Owner().Find("view");
        EXPECT_EQ(view->Find("ways/finishnowBtn")->Active(), wait.offersPack);
        EXPECT_EQ(view->Find("ways/videoBtn")->Active(), wait.offersVideo);
        EXPECT_EQ(view->At<Label>("ways/payBtn/row/text").GetText(), wait.price);
        // A video is worth 1200 seconds. With less than that left it ends the wait, and its button
        // says so instead of naming the minutes.
        EXPECT_EQ(view->At<Label>("ways/videoBtn/row/text").GetText(), wait.left < 1200 ? "Finish now" : "-20m");
        dialog->Owner().Destroy();
        Frames(1);
    }
}

// A site becomes another thing when its event ends, and the finest frog finishes the smaller ones.
TEST_F(ItemsTest, NobodySellsAWaitThatIsOver) {
    auto& board = *ItemCreateManager::Instance();
    // The wait ends in two ways: the site is changed into another thing, or the arrival of 1029
    // finishes it. The open page must close in both, as it would otherwise still take payment.
    for (bool finished : {false, true}) {
        SCOPED_TRACE(finished);
        std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
        BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("1027"), cell);
        Ref<Object> site = board.CreateItemByIdLocal("1027", cell);
        site->Get<ItemPrefaScript>()->StartJianZao();
        site->Get<ItemPrefaScript>()->ShowCdUI();
        Frames(60);
        Ref<CdDialog> dialog = Scene::Find<CdDialog>();
        ASSERT_TRUE(dialog);
        if (finished)
            board.CreateItemByPosition("1029", {});
        else
            board.ChangeItem(site, "2091");
        Frames(90);
        EXPECT_FALSE(dialog);
        // Asks the board what stands in the cell now, since the change may have put a new object
        // there.
        EXPECT_FALSE(board.GetItemByLocal(cell)->Find("CountTime"));
    }
}

TEST_F(ItemsTest, AQuickFingerLeavesTheSitesPanel) {
    // With 6 and 20 frames the tap comes before the panel and has to open it. With 45 the panel
    // has been open for some 9 frames, and a tap meant to open it must not close it again.
    for (int frames : {6, 20, 45}) {  // after the merge; the panel opens by itself after 36
        SCOPED_TRACE(frames);
        std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
        BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("250"), cell);
        Object* site = ItemCreateManager::Instance()->CreateItemByIdLocal("250", cell);
        site->Get<ItemPrefaScript>()->DelayShowCdUI();
        Frames(frames);
        site->Send("ClickPrefaItem");
        Frames(60);
        EXPECT_TRUE(site->Find("JianZaoUi"));
        site->Send("ClickPrefaItem");
        Frames(1);
        EXPECT_FALSE(site->Find("JianZaoUi")) << "another tap closes it";
    }
}

// What players do after a merge, and what comes of it
TEST_F(ItemsTest, ANewSiteAsksForAWorkerInARestAndPullsTheMapFromNoHand) {
    struct Case {
        const char* they;
        Vec2 away;      // the map's middle from the site
        int touches;    // of the ground, each a third of a second after the last
        const char* page;
        int comesAfter; // frames, or 0
        bool mapMoves;
    };
    const Case cases[]{
        {"look", {}, 0, "", 36, false},
        {"look, and it has no room", {0, -3.5f}, 0, "", 36, true},
        {"touch once more", {}, 1, "", 81, false},
        {"touch once more, and it has no room", {0, -3.5f}, 1, "", 0, false},
        {"go on for a while", {}, 5, "", 161, false},
        {"go on and on", {}, 9, "", 0, false},
        {"open a page", {}, 0, "SettingDlg", 0, false}};
    auto& board = *ItemCreateManager::Instance();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.they);
        std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
        BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("250"), cell);
        Object* site = board.CreateItemByIdLocal("250", cell);
        Object& camera = View::Main()->Owner();
        camera.SetPosition(Vec3(site->Position().XY() + c.away));
        Frames(60);
        // The camera's place before anything happens. The touches are aimed from it, and at the
        // end it shows whether the map has moved.
        const Vec2 eyes = camera.Position().XY();
        site->Send("DelayShowCdUI");
        if (*c.page)
            DialogManager::Open(c.page);
        int after = 0;
        for (int frame = 1; frame < 300; ++frame) {
            const int turn = frame / 20;
            // Presses at frames 20, 40 and so on until the touches are used up. The ground is
            // touched beside the site, so the site itself isn't tapped.
            if (frame % 20 == 0 && turn <= c.touches)
                Input::Press(0, View::ToScreen(Vec3(eyes + Vec2(2.5f, 1))));
            Frames(1);
            Input::Release(0);
            // Keeps the first frame in which the panel is there; 0 means that it hasn't come in
            // 299 frames.
            if (!after && site->Find("JianZaoUi"))
                after = frame;
        }
        EXPECT_NEAR(after, c.comesAfter, 2);
        EXPECT_EQ((camera.Position().XY() - eyes).Length() > 0.01f, c.mapMoves);
        if (*c.page)
            Scene::Find(c.page)->Destroy();
        site->Send("DestroyItem");
        Frames(60);
    }
}

TEST_F(ItemsTest, ASlowFingerCollectsWhatAnArrowPointsAtOrWhatItPressesAgain) {
    player().playerLevel = 5;
    struct Case { const char* name; bool pointed; int pause; std::vector<int> gold; };
    // The numbers are the gold after each long press, counted from the start of the case. Under an
    // arrow the first press collects. Without one the first press just looks, and a second after
    // 91 frames collects, but after 431 frames it counts as a first look again.
    for (const Case& c : {Case{"under an arrow", true, 0, {10}}, {"again", false, 60, {0, 10}}, {"looks twice", false, 400, {0, 0}}}) {
        SCOPED_TRACE(c.name);
        const Ref<Object> coins = Put("1960");
        if (c.pointed)
            coins->Send("ShowJianTou", 1.f);  // it is gone before the finger
        View::Main()->Owner().SetPosition(Vec3(coins->Position().XY()));
        const int gold = player().gold;
        for (int more : c.gold) {
            Frames(31 + c.pause);
            Input::Press(0, View::ToScreen(coins->Position()));
            // Fifty frames are long enough for the panel that explains the item, which goes when
            // the finger does.
            Frames(50);
            EXPECT_TRUE(Scene::Find<ItemShowTips>());
            Input::Release(0);
            Frames(2);
            EXPECT_FALSE(Scene::Find<ItemShowTips>());
            EXPECT_EQ(player().gold, gold + more);
        }
        if (coins)
            coins->Send("DestroyItem");
    }
}

TEST_F(ItemsTest, ASlowFingerOpensAChestUnderItsArrow) {
    Object* chest = Put("1720");
    View::Main()->Owner().SetPosition(Vec3(chest->Position().XY()));
    // The first long press looks and leaves an arrow on the chest; the second, with that arrow
    // there, opens it.
    for (bool opens : {false, true}) {
        Frames(31);
        Input::Press(0, View::ToScreen(chest->Position()));
        Frames(50);
        EXPECT_TRUE(Scene::Find<ItemShowTips>());
        Input::Release(0);
        Frames(2);
        EXPECT_EQ(bool(Scene::Find("OpenBoxDlgNew")), opens);
        EXPECT_TRUE(chest->Find("jianTou"));
    }
}

TEST_F(ItemsTest, ASlowFingerIsShownWhatATapWouldGive) {
    GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::Orders);
    struct Case { const char *name, *item; bool shown; };
    for (const Case& c : {Case{"a chest", "1720", true}, {"a mill", "1510", true}, {"a worn-out field", "920", true},
                          {"coins", "1960", false}, {"the last orb", "1950", false}, {"what merges", "60", false}}) {
        SCOPED_TRACE(c.name);
        const Ref<Object> thing = Put(c.item);
        // A field is harvested until it is withered, because the case is about one that is worn
        // out. Items without a field have no such record and skip this.
        if (const auto field = FarmModel::Instance().GetFarmStateInfo(thing->Get<BaseMoveCtl>()->Tile()->localPos))
            while (field->state < FarmStateInfo::Withered)
                FarmModel::Instance().Harvested(field);
        View::Main()->Owner().SetPosition(Vec3(thing->Position().XY()));
        Frames(31);
        const Vec3 place = thing->Position() + Vec3(0, thing->Get<BaseMoveCtl>()->dragType ? 0.3f : 0);  // nothing stands before its house
        // Makes sure that the finger meets the thing itself and not a neighbour, or a missing
        // arrow would say nothing.
        ASSERT_EQ(Collider::Topmost(place), thing->Get<Collider>().Get());
        Input::Press(0, View::ToScreen(place));
        Frames(50);
        EXPECT_TRUE(Scene::Find<ItemShowTips>());
        Input::Release(0);
        Frames(2);
        ASSERT_TRUE(thing);
        EXPECT_EQ(bool(thing->Find("jianTou")), c.shown);
        thing->Send("DestroyItem");
        Frames(2);
    }
}

TEST_F(ItemsTest, ASlowFingerServesAFriend) {
    Store::SetInt(Orders::kServed, Orders::KnowsMeals);
    Object* guest = Put("10");
    Frames(200);
    // The guest's arrival opens this story page, which would lie over the board when the finger
    // comes.
    Scene::Find("StroyDialogNew")->Destroy();
    GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::Orders);
    Orders::Step("10");
    Rec<OrderInfo> order = GameData::Instance().GetOrderByRoleId("10");
    ASSERT_TRUE(order);
    // The order is marked complete by hand, so nothing needs to be cooked. The first long press
    // must leave it so, and the second must serve it.
    order->state = OrderInfo::complete;
    Frames(2);
    View::Main()->Owner().SetPosition(Vec3(guest->Position().XY()));
    for (bool served : {false, true}) {
        Frames(31);
        Input::Press(0, View::ToScreen(guest->Position()));
        Frames(50);
        Input::Release(0);
        Frames(2);
        EXPECT_EQ(order->state != OrderInfo::complete, served);
    }
}

TEST_F(ItemsTest, TheMinutesOfAStopwatchAnswerForItAlsoOverAnotherThing) {
    const Vec3 minutes = Put("2081")->Find("ItemBadge/plate")->Position();
    Object* thing = Put("60");
    // Moves the thing so that the middle of its box lies 0.3 below the badge. Its collider still
    // holds the badge's place, so both could answer the tap.
    thing->SetPosition(minutes - thing->ToWorld(thing->Box().Centre()) + thing->Position() - Vec3(0, 0.3f));
    View::Main()->Owner().SetPosition(Vec3(minutes.XY()));
    ASSERT_TRUE(thing->Get<Collider>()->Holds(minutes));
    MapTest::Tap(minutes);
    EXPECT_TRUE(Scene::Find("WuxianTili"));
}

TEST_F(ItemsTest, LargeFamiliesAreShownWhole) {
    for (const char* id : {"2150", "2441", "320"})
        for (Vec2 at : {Vec2{0.5f, 0.5f}, Vec2{0.1f, 0.6f}, Vec2{0.9f, 0.1f}}) {
            SCOPED_TRACE(std::string(id) + " at " + std::to_string(at.x));
            Vec3 item = View::Main()->ViewToWorld(at);
            Ref<Object> panel = ItemShowTips::Open(id, item, ItemCreateManager::Instance());
            Frames(30);
            Vec2 place = panel->LocalPosition().XY(), half = panel->Size() * 0.5f, screen = panel->Parent()->Size() * 0.5f;
            // Measured from the parent's middle: the panel's offset and half its size must fit
            // into half the screen, with 1 to spare for rounding.
            EXPECT_LE(std::abs(place.x) + half.x, screen.x + 1);
            EXPECT_LE(std::abs(place.y) + half.y, screen.y + 1);
            // The place asked about, seen from the panel's middle. It lies outside the panel as
            // soon as one of its two distances is greater than half the size.
            Vec2 finger = panel->Parent()->ToLocal(item) - place;
            EXPECT_TRUE(std::abs(finger.x) > half.x || std::abs(finger.y) > half.y) << "it covers what one asks about";
            TakePicture(std::string("family") + id);
            panel->Destroy();
            Frames(2);
        }
}

TEST_F(ItemsTest, SignsShowPartsThatComeOutForThisPlayer) {
    constexpr const char *kOak = "1250", *kBoulder = "1270", *kWonderMine = "2261", *kNoPart = "1900";
    struct Case { const char* item; int friends, statues; const char* part; };
    // The first sign shows 430 from three friends on, if at least one statue stands, and 330
    // otherwise. The other two depend on less: 2261 shows the same part in both cases, and 1250
    // changes between four and six friends.
    for (Case c : {Case{kBoulder, 0, 0, "330"}, {kBoulder, 3, 0, "330"}, {kBoulder, 3, 1, "430"}, {kBoulder, 1, 1, "330"},
                   {kBoulder, 3, 2, "430"}, {kWonderMine, 1, 1, "420"}, {kWonderMine, 3, 2, "420"},
                   {kOak, 4, 0, "280"}, {kOak, 6, 0, kNoPart}}) {
        player().roleLevel = c.friends;
        // The first so many statues count as standing and the rest as waiting to be opened, so
        // each case sets both and takes over nothing from the one before.
        for (int i : {0, 1})
            StatueModel::Instance().GetStateInfoByType(GameData::statueIds[size_t(i)])->state =
                i < c.statues ? StatueStateInfo::INCD : StatueStateInfo::WAITOPEN;
        Object* boulder = Put(c.item);
        boulder->Send("ClickPrefaItem");
        EXPECT_EQ(boulder->Find("CaiJiTips/view/content")->ChildAt(0)->Get<Image>()->PictureName(), ItemRows::IconOf(c.part))
            << c.item << ", " << c.friends << " friends, " << c.statues << " statues";
        boulder->Send("DestroyItem");
        Frames(2);
    }
    // A task that leads here for another statue's
    constexpr int kSecondStatue = 30490;
    // Three friends and no statue gave 330 in the table. With this task open the same sign must
    // show 430.
    player().roleLevel = 3;
    TaskModel::Instance().CreateTaskInfo(kSecondStatue);
    StatueModel::Instance().GetStateInfoByType(GameData::statueIds[0])->state = StatueStateInfo::WAITOPEN;
    Object* boulder = Put(kBoulder);
    boulder->Send("ClickPrefaItem");
    EXPECT_EQ(boulder->Find("CaiJiTips/view/content")->ChildAt(0)->Get<Image>()->PictureName(), ItemRows::IconOf("430"));
}

// Looks

TEST_F(ItemsTest, ItemsShowWhatThePlayerIsAbout) {
    // The look that the item has by itself, and the one it takes while the removing tool is out.
    struct Case { const char* item; Look own, underTheTool; };
    for (Case expected : {Case{"60", Look::Normal, Look::Blink}, {"1990", Look::Sheen, Look::Blink}, {"10", Look::Normal, Look::SeeThrough}}) {
        SCOPED_TRACE(expected.item);
        auto sprite = Put(expected.item)->Get<ItemSprite>();
        EXPECT_EQ(sprite->GetLook(), expected.own);
        EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, 1);
        EXPECT_EQ(sprite->GetLook(), expected.underTheTool);
        EventManager::dispatchEvent(EventType::REMOVEITEMEVENT, 0);
        EventManager::dispatchEvent(EventType::SEABOARDPREVIEWEVENT, 1);
        EXPECT_EQ(sprite->GetLook(), Look::SeeThrough);
        EXPECT_EQ(sprite->GetLayer(), Layer::feiji);
        EventManager::dispatchEvent(EventType::SEABOARDPREVIEWEVENT, 0);
        EXPECT_EQ(sprite->GetLayer(), Layer::Default);
        // The id with a 1 lights up its family, and with a 2 ends that. Afterwards the item must
        // be back at its own look and not at a plain one, as "1990" has a sheen.
        EventManager::dispatchEvent(EventType::CLICKITEMLONGTIME, std::pair(std::string(expected.item), 1));
        EXPECT_EQ(sprite->GetLook(), Look::Glow);
        EventManager::dispatchEvent(EventType::CLICKITEMLONGTIME, std::pair(std::string(expected.item), 2));
        EXPECT_EQ(sprite->GetLook(), expected.own);
    }
}

TEST_F(ItemsTest, ALineBelowTellsAboutTheItemInHand) {
    auto bar = Scene::Find("PrefabmainPanel")->Find("itemInfo");
    auto text = [&](const char* part) { return bar->At<Label>(part).GetText(); };
    Ref<Object> chest = Put("1720"), oak = ItemCreateManager::Instance()->GetItemByItemId("1250");
    Tap(oak);
    EXPECT_TRUE(bar->Active());
    // The hint before anybody works at the tree. The next tap sends somebody, and the text has to
    // change with that.
    std::string idle = text("hint");
    Tap(oak->Find("CaiJiTips/view/btn"));
    EXPECT_NE(text("hint"), idle) << "somebody works there now";
    Tap(chest);
    EXPECT_EQ(text("place"), "1/3");
    EXPECT_NE(text("hint").find("1730"), std::string::npos) << "what three of them make";
    Frames(30);
    EXPECT_FALSE(bar->Active()) << "the chest covers the map";
    Scene::Find("OpenBoxDlgNew")->Send("CickBtnCloseEvent");
    chest->Send("DestroyItem");
    Frames(30);
    EXPECT_FALSE(bar->Active());
    Tap(oak);
    EXPECT_TRUE(bar->Active());
    const std::string touched = text("name");
    Put("320");
    // Leading to an item makes the line tell about it, though nobody has touched it. Leading to a
    // button of the screen clears the line, as no item is meant.
    Ways({Way::Item("320")}).Lead();
    Frames(30);
    EXPECT_TRUE(bar->Active());
    EXPECT_NE(text("name"), touched) << "an arrow points at something else";
    Ways({Way::Button("goals/dailyTask")}).Lead();
    Frames(30);
    EXPECT_FALSE(bar->Active()) << "the player looks for a button now";
}

// Who does to the letter what it says merges them.
TEST_F(ItemsTest, TheLineBelowTellsHowThreeMerge) {
    constexpr int kOntoTwo = 90271, kFirstTwo = 90283, kTheThird = 90284, kThreeMake = 90281;
    constexpr const char *kPail = "330", *kMadeOfPails = "340";
    auto& board = *ItemCreateManager::Instance();
    const auto says = [&](Object* thing) {
        ItemInfoBar::Tell(thing->Get<BaseItem>());
        return Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText();
    };
    std::vector<Cell> free;
    for (const auto& tile : GlobalManager::mainMapCtl().idleList)
        free.push_back(Cell::Of(tile->localPos));
    // Looks for an idle cell with four more idle ones after it in a row, which gives places 0 to 4
    // for the cases.
    const auto start = std::ranges::find_if(free, [&](Cell cell) {
        return std::ranges::all_of(std::views::iota(1, 5), [&](int x) { return Holds(free, cell + Cell{x, 0}); });
    });
    ASSERT_NE(start, free.end());
    struct Case {
        std::vector<int> lie, says;
    };
    // The advice depends on where the other two lie. With 0, 1 and 3 taken, the one at 3 can be
    // dropped onto the pair 0 and 1; the ones at 0 and 1 already touch and need the third. With 0,
    // 2 and 4 no two touch, so two must come together first. With two in all, the line just says
    // what three make.
    for (const Case& one : std::initializer_list<Case>{{{0, 1, 2}, {kOntoTwo, kTheThird, kOntoTwo}},
                                                       {{0, 1, 3}, {kTheThird, kTheThird, kOntoTwo}},
                                                       {{0, 2, 4}, {kFirstTwo, kFirstTwo, kFirstTwo}},
                                                       {{0, 1}, {kThreeMake, kThreeMake}}}) {
        board.RemoveAllItemById(kPail);
        Frames(2);
        for (int x : one.lie)
            board.CreateItemByIdLocal(kPail, (*start + Cell{x, 0}).Key());
        for (size_t i = 0; i < one.lie.size(); ++i)
            EXPECT_EQ(says(board.GetItemByLoacl(*start + Cell{one.lie[i], 0})), Texts::WithSprites(one.says[i], kMadeOfPails))
                << one.lie.size() << " to " << one.lie.back() << ", the one at " << one.lie[i];
    }
    // Goes on from the last case, with two lying at 0 and 1 and the line telling of the one at 1.
    // Nobody calls Tell again: the line must notice the third by itself.
    board.CreateItemByIdLocal(kPail, (*start + Cell{3, 0}).Key());
    Frames(2);
    EXPECT_EQ(Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText(), Texts::WithSprites(kTheThird, kMadeOfPails)) << "a third has come";

    // Finds the thing one step before the given friend in its merge chain, clears the board of it
    // and puts down a single one. The friend must be in the chain and not its first member. The
    // text that goes with it says what three of them make.
    const auto putPieceOf = [](int friendsLevel) {
        const std::string id = CommonUtils::GetRoleItemIdByRoleLv(friendsLevel);
        const auto family = ItemRows::GetComposeChain(id);
        const std::string piece = *(std::ranges::find(family, id) - 1);
        ItemCreateManager::Instance()->RemoveAllItemById(piece);
        Frames(2);
        return std::pair(Put(piece.c_str()), Texts::WithSprites(kThreeMake, id));
    };
    player().roleLevel = 1;
    // At friends' level 1 the friend of level 2 comes next, so the line also counts the pieces,
    // one of three. Level 3 is a step further and gets the plain text.
    const auto [next, makesNext] = putPieceOf(2);
    EXPECT_EQ(says(next), "Make more: 1/3  ·  " + makesNext);
    const auto [later, makesLater] = putPieceOf(3);
    EXPECT_EQ(says(later), makesLater) << "their turn hasn't come";
}

TEST_F(ItemsTest, WhoIsLedToAMergeSeesWhatItMergesWith) {
    constexpr const char* kPail = "330";
    constexpr float kApart = 3;
    ItemCreateManager::Instance()->RemoveAllItemById(kPail);
    Put(kPail);
    Object *first = Put(kPail), *bubble = Layouts::Create("ItemSceneTips", Put("1250"));
    const auto& free = GlobalManager::mainMapCtl().idleList;
    // The second pail must stand well away from the first, so that the bubble laid over it is
    // clear of the one in hand.
    const auto far = std::ranges::find_if(free, [&](const auto& tile) { return (tile->Stand() - first->Position()).Length() > kApart; });
    ASSERT_NE(far, free.end());
    Object* other = ItemCreateManager::Instance()->CreateItemByIdLocal(kPail, (*far)->localPos);
    Frames(30);
    // Shifts the bubble by the distance between its picture and the other pail, so that the
    // picture covers the pail.
    bubble->SetPosition(bubble->Position() + other->Position() - bubble->ChildAt(0)->Position());
    const auto isThere = [&] { return bubble->LocalScale().x != 0; };
    // Telling about a pail leaves the bubble alone; pointing at it shrinks to nothing what covers
    // its partner. Nine seconds later the bubble must have its size again.
    ItemInfoBar::Tell(first->Get<BaseItem>());
    EXPECT_TRUE(isThere()) << "nobody looks for it";
    PointAt(*first);
    EXPECT_FALSE(isThere());
    Frames(9 * 60);
    EXPECT_TRUE(isThere()) << "the line has gone";
}

// "Drop onto two side by side", and nobody saw any.
TEST_F(ItemsTest, WhoIsLedToAMergeSeesWhereItGoesOrIsToldToPutTwoTogether) {
    constexpr int kOntoTwo = 90271, kFirstTwo = 90283, kTheThird = 90284;
    constexpr const char *kPail = "330", *kMadeOfPails = "340";
    auto& board = *ItemCreateManager::Instance();
    const GameMapInfoManager& map = GlobalManager::mainMapCtl();
    for (int land : {2, 3, 4})
        Scene::Find<GridManager>()->OpenMapByType(land);
    Frames(60);
    board.RemoveAllItemById(kPail);
    const auto isFree = [&](Cell cell) { return map.IsInIdleList(cell.Key()) >= 0; };
    const auto pair = std::ranges::find_if(map.idleList, [&](const auto& tile) { return isFree(Cell::Of(tile->localPos) + Cell{1, 0}); });
    ASSERT_NE(pair, map.idleList.end());
    // The cells and the place are copied out here, because putting items down changes the idle
    // list and the iterators into it can't be used afterwards.
    const Cell one = Cell::Of((*pair)->localPos), other = one + Cell{1, 0};
    const Vec3 place = (*pair)->Stand();
    // The idle cell farthest to the side of the pair, so that a narrow view can't show all three
    // at once.
    const auto farthest = std::ranges::max_element(map.idleList, {}, [&](const auto& tile) { return std::abs(tile->Stand().x - place.x); });
    const std::string far = (*farthest)->localPos;
    for (const std::string& cell : {one.Key(), other.Key(), far})
        board.CreateItemByIdLocal(kPail, cell);
    Frames(60);
    const auto sees = [&](const std::string& cell) { return InSight::OnScreen(board.GetItemByLocal(cell)->Position()); };
    const auto says = [] { return Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText(); };
    // Sets the size of the view, points at the three from the far one, checks the line, and
    // returns where the camera has come to rest.
    const auto lead = [&](float viewSize, int text) {
        View::Main()->SetSize(viewSize);
        PointAt(ThreeAlike::Like(*board.GetItemByLocal(far)->Get<BaseItem>()));
        Frames(60);
        EXPECT_EQ(says(), Texts::WithSprites(text, kMadeOfPails));
        return View::Main()->Owner().Position();
    };
    const Vec3 before = lead(7, kOntoTwo);
    EXPECT_TRUE(sees(one.Key()) && sees(other.Key()) && sees(far));
    EXPECT_LT((lead(7, kTheThird) - before).Length(), 0.01f) << "to where it goes, and all are seen already";
    // With the view at 3.4 the far one and the pair don't fit together. The far one is shown, and
    // as the pair is out of sight the line asks for two to be put together instead of naming a
    // pair.
    lead(3.4f, kFirstTwo);
    EXPECT_TRUE(sees(far)) << "one view can't hold them";
    // With the camera at the pair, the same far pail gets the other advice again: the text goes by
    // what is in sight and not by the pail alone.
    View::Main()->Owner().SetPosition(Vec3(place.XY()));
    ItemInfoBar::Tell(board.GetItemByLocal(far)->Get<BaseItem>());
    EXPECT_EQ(says(), Texts::WithSprites(kOntoTwo, kMadeOfPails)) << "whoever has come there with it";
}

// The map would go away below the finger that drops something there.
TEST_F(ItemsTest, WhoIsLedToAMergeFindsNoneOfItAtTheScreensEdge) {
    constexpr const char* kPail = "330";
    ItemCreateManager::Instance()->RemoveAllItemById(kPail);
    std::vector<Vec3> places;
    for (int i = 0; i < 3; ++i)
        places.push_back(Put(kPail)->Position());
    Frames(30);
    const auto lowest = std::ranges::min_element(places, {}, &Vec3::y);
    const Rect seen = View::ShownNow();
    constexpr Vec2 kBesideTheLine{0.3f, -0.45f};
    // Puts the lowest pail 0.3 of the view's width to the right of the middle and 0.45 of its
    // height below it. Half the height is 0.5, so it is in sight, but just 0.05 from the bottom
    // edge.
    View::Main()->Owner().SetPosition(*lowest - Vec3(kBesideTheLine.x * seen.w, kBesideTheLine.y * seen.h));
    // The filter gives 0 for a pail and -1 for everything else, so the three pails alone count as
    // alike.
    PointAt(ThreeAlike(GlobalManager::mainMapCtl(), [=](const ItemInfo& item) { return item.itemId == kPail ? 0 : -1; }));
    Frames(60);
    EXPECT_GE(View::ToScreen(*lowest).y, GameCameraCtl::edge);
}

TEST_F(ItemsTest, TheLineBelowTellsOfWhatTheDiscLeadsTo) {
    Object *item = Put("320"), *below = Put("60");
    View::Main()->Owner().SetPosition(Vec3(item->Position().XY()));
    // Sends the item 40 to the right, far out of view, so that the disc appears which stands for
    // it at the edge.
    item->Get<BaseItem>()->FlyToEndPos(item->Position() + Vec3(40, 0));
    ItemInfoBar::Tell(below->Get<BaseItem>());  // which was pressed with the disc
    Scene::Find("itemParent/ItemWent/plate")->Get<Button>()->Click();
    EXPECT_EQ(Scene::Find<ItemInfoBar>()->Item(), item->Get<BaseItem>().Get());
}

// It is lifted at once, and what lies behind it shows itself.
TEST_F(ItemsTest, TheLineBelowTellsOfWhatWasPressed) {
    Object* item = Put("320");
    ItemCreateManager::Instance()->CreateItemByPosition("60", item->Position());
    View::Main()->Owner().SetPosition(Vec3(item->Position().XY()));
    Frames(60);
    auto name = Scene::Find("PrefabmainPanel")->Find("itemInfo/name");
    std::string expected;
    int points = 0;
    // Tries a grid of points over the item, three across and some forty up, and presses those
    // where the item itself is on top.
    for (float height = 0; height < 0.8f; height += 0.02f)
        for (float side : {-0.2f, 0.f, 0.2f}) {
            const Vec3 place = item->Position() + Vec3(side, height);
            if (Collider* hit = Collider::Topmost(place); !hit || &hit->Owner() != item)
                continue;
            Input::Press(0, View::ToScreen(place));
            Frames(2);
            // The first press sets the name that all others must show, so no text has to be
            // written down here.
            if (expected.empty())
                expected = name->Get<Label>()->GetText();
            EXPECT_EQ(name->Get<Label>()->GetText(), expected) << side << ' ' << height;
            // Cancelled and not released, so that no press opens or collects anything and the item
            // is the same for the next point.
            Input::Cancel(0);
            Frames(31);
            ++points;
        }
    // Without this the test would pass with every point skipped.
    EXPECT_GT(points, 10);
}

TEST_F(ItemsTest, ATreesStaminaAnswersWhereverTheTreeStands) {
    auto camera = View::Main()->Owner().Get<GameCameraCtl>();
    Ref<Object> oak = ItemCreateManager::Instance()->GetItemByItemId("1250");
    // Wide bounds let the camera go wherever a place asks for; at the edge of the map it would
    // stop short, and the tree would stand elsewhere on the screen.
    camera->bounds = {-100, -100, 200, 200};
    for (float zoom : {camera->leastSize, camera->mostSize})
        for (Vec2 place : {Vec2(0, 0), {-0.8f, 0.5f}, {0.8f, 0.5f}, {-0.8f, -0.5f}, {0.8f, -0.5f}, {0, 0.6f}, {0, -0.6f}}) {
            SCOPED_TRACE(ToText(int(zoom)) + " " + ToText(int(place.x * 10)) + "," + ToText(int(place.y * 10)));
            camera->SetCamersize(zoom);
            // Places are parts of the zoom, so the tree stands in the same part of the view at
            // both sizes. Seven places at two sizes make 14 rounds.
            camera->ShowPlace(oak->Position() - Vec3(place * zoom));
            Frames(60);
            TapAgain(oak->Position());
            Frames(20);
            auto button = oak->Find("CaiJiTips/view/btn");
            ASSERT_TRUE(button);
            bool isHeard = false;
            // Without a message to send, the click sends nobody to work, while the listener below
            // still hears it.
            button->Get<Button>()->click = "";  // the tree stays as it is
            button->Get<Button>()->clicked.Listen(oak.Get(), [&] { isHeard = true; });
            TapAgain(button->Position());
            EXPECT_TRUE(isHeard);
            ItemPanel::CloseAny();
        }
}

// Where one is to send somebody there, or has to wait, and to bring three together, too
TEST_F(ItemsTest, TheLongestLinesCanBeReadInEachLanguage) {
    constexpr const char *kOre = "1340", *kTownChest = "20001", *kStoryChest = "1750";
    player().roleLevel = 6;  // whose next friend's things need level 13
    player().playerLevel = 12;
    // Four items in ten languages. The line is told again after each change, so that its text is
    // made in the new language before its size is judged.
    for (const char* item : {kOre, kTownChest, kStoryChest, ItemIds::wildcard}) {
        const auto thing = Put(item)->Get<BaseItem>();
        for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
            Speak(language);
            ItemInfoBar::Tell(thing);
            const Label& hint = *Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>();
            EXPECT_TRUE(IsReadable(hint)) << language << ": " << hint.GetText();
        }
    }
}

TEST_F(ItemsTest, TheNewestArrowAloneShowsTheNextStep) {
    Object *tree = Put("60"), *first = Put("70"), *second = Put("80");
    // An arrow that has to step back stays on its item with an alpha of 0, so being there isn't
    // enough.
    auto points = [](Object* item) {
        auto arrow = item->Find("jianTou");
        return arrow && arrow->Alpha() > 0;
    };
    // Lasts for the whole test, so the tree's arrow can come back when the short ones of one
    // second have ended.
    tree->Get<BaseItem>()->ShowJianTou(1e9f);
    Frames(2);
    EXPECT_TRUE(points(tree));
    // Both ask before a frame runs. The first of them gets its turn; the second has to stay
    // unseen, as does the tree's.
    for (Object* goal : {first, second})
        goal->Get<BaseItem>()->ShowJianTou(1);
    Frames(2);
    EXPECT_TRUE(points(first));
    EXPECT_FALSE(points(second)) << "one thing at a time";
    EXPECT_FALSE(points(tree));
    Frames(70);
    EXPECT_TRUE(points(tree)) << "it still waits";

    Object* sun = Layouts::Create("prefab_sun", tree->Parent());
    sun->SetPosition(tree->Position());
    sun->Find("jiantou")->SetActive(true);
    Frames(2);
    EXPECT_TRUE(points(tree)) << "it comes before what flies by";
    // The sun's own arrow stays active and is just made invisible, because the tree's has the
    // right to be seen.
    EXPECT_EQ(sun->Find("jiantou")->Alpha(), 0);
}

TEST_F(ItemsTest, AnArrowBehindThePanelIsSeenWhenThatHasGone) {
    constexpr Vec3 kAbove{0, 0.8f};
    ItemPanel::Toggle("CollectUI", Put("1960"));
    Frames(60);
    // Looks for an idle cell whose arrow would lie behind the open panel; the arrow is taken to
    // stand 0.8 above the cell.
    const Rec<MapTileInfo> behind = First(GlobalManager::mainMapCtl().idleList, [&](const auto& cell) {
        return ItemPanel::Covered().Holds((cell->Stand() + kAbove).XY());
    });
    ASSERT_TRUE(behind);
    Object* hidden = ItemCreateManager::Instance()->CreateItemByIdLocal("60", behind->localPos);
    hidden->Get<BaseItem>()->ShowJianTou(1);
    // The arrow has one second, or 60 frames, and after 90 it must still be there: its time
    // doesn't run while the panel covers it. From the closing on it does, so it is there after 50
    // frames and gone after 70.
    Frames(90);
    EXPECT_TRUE(hidden->Find("jianTou"));
    ItemPanel::CloseAny();
    Frames(50);
    EXPECT_TRUE(hidden->Find("jianTou"));
    Frames(20);
    EXPECT_FALSE(hidden->Find("jianTou"));
}

// Counts the rows in use; those that are left over stay children of the line, but inactive.
static int Rows(Object* line) { return int(std::ranges::count_if(line->Children(), [](Object* row) { return row->Active(); })); }

TEST_F(ItemsTest, ThePanelShowsFamiliesAndWhatBagsHold) {
    ItemCreateFactory* board = ItemCreateManager::Instance();
    auto open = [&](const char* id) {
        Object* panel = ItemShowTips::Open(id, {}, board);
        Frames(2);
        return panel;
    };
    Object* shed = open("1100");
    EXPECT_EQ(Rows(shed->Find("content")), 3);
    EXPECT_EQ(Rows(shed->Find("content2")), 4);
    EXPECT_EQ(Rows(shed->Find("compItem")), 1) << "both families end in the cowshed";
    shed->Destroy();

    Object* coins = open("1960");
    EXPECT_EQ(Rows(coins->Find("content")), 7);
    EXPECT_EQ(coins->Find("content")->ChildAt(1)->At<Label>("nengliang/nengliangTf").GetText(), "x32");
    EXPECT_FALSE(coins->Find("compItem")->Active());
    coins->Destroy();

    Object* dialog = DialogManager::Open("SettingDlg");
    Frames(60);
    Object* row = dialog->Find("view")->ChildAt(0);
    // Opens the panel beside a row of a dialog. One frame after that row has moved by 0.5, the
    // panel must have closed, or it would point at something else.
    dialog->Get<BaseDialog>()->ClickDescPage(ItemRows::GetItemInfoById("60"), row);
    Frames(30);
    EXPECT_NE(Scene::Find("ItemTips"), nullptr);
    row->SetPosition(row->Position() + Vec3(0, 0.5f));
    Frames(1);
    EXPECT_EQ(Scene::Find("ItemTips"), nullptr) << "its row was scrolled away";
}

TEST_F(ItemsTest, ThePanelsArrowsLeadToWhatThingsBecome) {
    struct Case { const char *item, *content, *arrows; };
    // One character for each row, in order: a > where its arrow leads on to the next thing and a
    // blank where nothing follows. So "> " means two rows, of which the first becomes the second.
    for (Case c : {Case{"320", "content", ">>>>> > "},  // a statue's parts, in two lines, and the statue
                   {"850", "content", "> "}, {"1030", "content2", ">>> "},  // a field's crop, a cow's milk
                   {"2091", "content", "> >   "}, {"2130", "content", "  "}, {"1510", "content", "   "}}) {
        Object* panel = ItemShowTips::Open(c.item, {}, ItemCreateManager::Instance());
        Frames(2);
        std::string arrows;
        for (Object* row : panel->Find(c.content)->Children())
            arrows += row->Find("jiantou")->Active() ? '>' : ' ';
        EXPECT_EQ(arrows, c.arrows) << c.item;
        panel->Destroy();
    }
}

TEST_F(ItemsTest, TheShovelDigsOutWhatThePlayerAgreesTo) {
    GameData::Instance().playInfoCtl.AddOpenFun(8);
    Frames(60);
    Ref<Object> shroom = Put("60"), tree = ItemCreateManager::Instance()->GetItemByItemId("1250");
    EXPECT_EQ(Dig(tree), nullptr) << "it is part of the land";
    // A reference into the tile, so the lock is set and lifted in the game's own state.
    bool& isLocked = shroom->Get<BaseMoveCtl>()->Tile()->limit;
    isLocked = true;
    EXPECT_EQ(Dig(shroom), nullptr);
    isLocked = false;
    RemoveItemDlg* question = Dig(shroom);
    ASSERT_NE(question, nullptr);
    // The answer No: the mushroom must be there after two seconds and able to merge as before.
    question->ClickNode();
    Frames(120);
    ASSERT_TRUE(shroom);
    EXPECT_TRUE(shroom->Get<BaseMoveCtl>()->IscanCompos);
    question = Dig(shroom);
    ASSERT_NE(question, nullptr);
    // The free cells are counted before the answer. Two clicks on Yes may clear one cell and no
    // more, so the count rises by exactly one.
    int free = GlobalManager::mainMapCtl().ManyCellsLeft();
    question->ClickYes();
    question->ClickYes();
    Frames(120);
    EXPECT_FALSE(shroom);
    EXPECT_EQ(GlobalManager::mainMapCtl().ManyCellsLeft(), free + 1);
    EXPECT_EQ(Scene::Find("itemParent/removeMark"), nullptr);

    // Those that wait behind one stay in its place, also when others stand elsewhere.
    Ref<Object> hill = Put("12401");
    Put("12403");
    const std::string cell = hill->Get<BaseMoveCtl>()->Tile()->localPos;
    // Puts 12402 behind the hill. When the hill is dug out, that one has to appear in the same
    // cell, though 12403 stands elsewhere on the board.
    hill->Get<KanFaItem>()->AddOverIds("12402");
    question = Dig(hill);
    ASSERT_NE(question, nullptr);
    question->ClickYes();
    Frames(120);
    EXPECT_FALSE(hill);
    Object* next = ItemCreateManager::Instance()->GetItemByLocal(cell);
    ASSERT_NE(next, nullptr);
    EXPECT_EQ(next->Get<BaseItem>()->Info()->itemId, "12402");

    auto display = Scene::Find("PrefabmainPanel"), shovel = display->Find("btns/cahzi");
    // Places measured from the middle of the display: the shovel's own, one half a unit above it,
    // and that of another button. Letting go at any of them must ask nothing.
    const Vec2 itsPlace = shovel->Position().XY() - display->Position().XY(), itsEdge = itsPlace + Vec2(0, 0.5f);
    for (Vec2 place : {itsPlace, itsEdge, display->Find("btns/SetBtn")->Position().XY() - display->Position().XY()})
        EXPECT_EQ(Dig(next, place), nullptr) << "it is put back, or what lies there isn't seen";

    // It makes room for another button while a finger carries it.
    Input::Press(0, View::ToScreen(shovel->Position()));
    Frames(2);
    for (float way : {-60.f, -200.f}) {
        Input::Move(0, View::ToScreen(shovel->Position()) + Vec2(way, 0));
        Frames(2);
    }
    EXPECT_EQ(tree->Get<Sprite>()->GetLook(), Look::SeeThrough);
    // The button is hidden in the middle of the carrying. After the release the tree must look
    // normal again and the shovel must be fully visible, or the tool would stay half in use.
    shovel->SetActive(false);
    Frames(40);
    Input::Release(0);
    EXPECT_EQ(tree->Get<Sprite>()->GetLook(), Look::Normal);
    EXPECT_EQ(shovel->Alpha(), 1);
}

TEST_F(ItemsTest, TheFinestThingsOfEventsGivePresents) {
    Table<HourLimiInfo> presents("hourLimiinfos");
    // Goes through the table itself, so a row added later is tested without a change here. The id
    // is a number there and becomes the text that Put takes.
    for (const auto& row : presents.Rows()) {
        Object* thing = Put(ToText(row->itemId));
        EXPECT_TRUE(thing->Get<HourLimitItem>()) << row->itemId;
        thing->Send("DestroyItem");
    }
}

TEST_F(ItemsTest, ADailyPresentWaitsUntilItIsTaken) {
    Scene::Find("SunManager")->SetActive(false);  // one might drift before the finger
    Ref<Object> genie = Put("2481");
    auto count = [] { return ItemCreateManager::Instance()->Count(); };
    // A reference to the list itself, so it shows what is there after the map has been entered
    // anew.
    auto& records = LimitItemModel::Instance().limitItemInfos;
    ASSERT_EQ(records.size(), 1u);
    // Each day the first tap brings one item and the second none. The second opens a page instead:
    // one about the next present on the first six days, and the offer to trade on the seventh.
    for (int day = 0; day < 7; ++day) {
        std::string today = records[0]->changeId;
        EXPECT_FALSE(today.empty()) << day;
        int before = count();
        Tap(genie);
        EXPECT_EQ(count(), before + 1) << day;
        Tap(genie);
        EXPECT_EQ(count(), before + 1) << "one a day";
        auto answer = Scene::Find(day < 6 ? "LandHourRewardPanel" : "BalloonChangeItem");
        ASSERT_NE(answer, nullptr) << "in the end it can be traded";
        if (day == 6) {
            answer->Send("ClickHelp");
            auto help = Scene::Find("DialogDec");
            ASSERT_NE(help, nullptr) << "and tells for what";
            help->Send("CickBtnCloseEvent");
            Frames(60);
        }
        answer->Send("CickBtnCloseEvent");
        Frames(60);
        // A day passes, and the frames after it let the clock's change be noticed, so that the
        // next present is there when the loop looks.
        Clock::Shift(86400);
        Frames(70);
    }
    EXPECT_TRUE(records[0]->changeId.empty()) << "it has given all that it had";
    // The record has to follow the move to another cell. It is the same one after entering again,
    // with seven presents counted, and goes when the thing is destroyed.
    genie->Get<BaseMoveCtl>()->moveToEmpty(GlobalManager::mainMapCtl().idleList[0]);
    std::string cell = genie->Get<BaseItem>()->Tile()->localPos;
    Frames(1);
    Enter();
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(records[0]->changTimes, 7);
    ItemCreateManager::Instance()->GetItemByLocal(cell)->Send("DestroyItem");
    EXPECT_TRUE(records.empty());
}

TEST_F(ItemsTest, AnOpenPanelStaysInSightWhenTheGameMovesTheMap) {
    Object* thing = Put("1960");
    const Vec3 home = thing->Position();
    View::Main()->Owner().SetPosition(Vec3(home.XY()));
    ItemPanel::Toggle("CollectUI", thing);
    Frames(60);
    const Object& card = *thing->Find("CollectUI/view");
    // The game moves the map by 5.6 while the panel hangs on the coins. The map has to give way
    // until the card is clear of the left edge and of what lies along the top.
    EventManager::dispatchEvent(EventType::MOVECAMERA, home + Vec3(5.6f, -1));  // which leaves it below the portrait
    Frames(120);
    ASSERT_TRUE(ItemPanel::IsOpen(thing));
    const Rect clear = MapLockItem::ClearOf(View::ShownNow());
    const Vec2 half = card.Size() * card.WorldScale() / 2;
    EXPECT_GE(card.Position().x - half.x, View::ShownNow().x + 0.9f);
    EXPECT_LE(card.Position().y + half.y, clear.y + clear.h + 0.3f);
    // At 16 away the card can't be shown together with the new place, so it closes.
    EventManager::dispatchEvent(EventType::MOVECAMERA, home + Vec3(16, 0));
    Frames(120);
    EXPECT_FALSE(ItemPanel::IsOpen(thing)) << "it is about something else now";
}

// On a shore the map can't come to the middle of what it is led to.
TEST_F(ItemsTest, AnOpenPanelDoesntCallTheMapBackFromWhatItWasLedTo) {
    Object* thing = Put("1960");
    Object& camera = View::Main()->Owner();
    const Vec3 home = thing->Position();
    const Rect shown = View::ShownNow();
    camera.SetPosition(Vec3(home.XY()));
    ItemPanel::Toggle("CollectUI", thing);
    Frames(60);
    // The panel would be cut by the right edge, and the place stands beside the buttons on the left.
    const float there = home.x - shown.w / 2 + 0.5f;
    camera.Get<GameCameraCtl>()->shore = Shore({{there, home.y - 40}, {there, home.y + 40}});
    // A place 110 units inside the left edge of that view. The camera has to stay on the shore,
    // and the panel must close instead of pulling it over to the coins.
    const Vec3 place{there - shown.w / 2 + 110 * View::unit, home.y};
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    Frames(120);
    EXPECT_FALSE(ItemPanel::IsOpen(thing));
    EXPECT_NEAR(camera.Position().x, there, 0.01f);
}

TEST_F(ItemsTest, APanelComesIntoViewWithItsHelpThoughTheTapHasSquashedWhatItHangsOn) {
    Object* thing = Put("1960");
    const Rect shown = View::ShownNow();
    // Puts the coins 1 from the right edge and 2 from the top, so the panel doesn't fit without
    // moving the map.
    View::Main()->Owner().SetPosition(thing->Position() - Vec3(shown.w / 2 - 1, shown.h / 2 - 2));
    // Wider and flatter, as in the middle of a tap. If the panel were measured at this scale, the
    // map would stop at the wrong place once the coins have their shape again.
    thing->SetLocalScale({1.07f, 0.9f, 1});
    thing->Get<BaseItem>()->ClickAni();
    Object* panel = ItemPanel::Toggle("CollectUI", thing);
    panel->Get<CollectUI>()->OfferHelp([] {});
    Frames(60);
    Vec3 corners[4];
    panel->Find("view/help")->Corners(corners);
    const Rect now = View::ShownNow();
    // The third corner is the upper right one. It must end 96 units from the right edge and 116
    // from the top.
    EXPECT_NEAR(corners[2].x, now.x + now.w - 96 * View::unit, 0.02f) << "the magnet's button would lie over it";
    EXPECT_NEAR(corners[2].y, now.y + now.h - 116 * View::unit, 0.02f);
}

TEST_F(ItemsTest, WhatAPanelBelongsToIsSeenAboveTheLineAtTheBottom) {
    constexpr float kLine = 92, kClock = 0.85f;  // with "Free" below it
    Object* thing = Put("1960");
    const Rect shown = View::ShownNow();
    // Leaves the coins 0.5 above the lower edge of the view, where the line at the bottom would
    // hide them.
    View::Main()->Owner().SetPosition(Vec3(thing->Position().XY()) + Vec3(0, shown.h / 2 - 0.5f));
    ItemPanel::Toggle("CollectUI", thing);
    Frames(60);
    // The line's 92 are design units; times the view's height over the design height they become
    // world units. The clock reaches 0.85 below the coins and has to be above the line, too.
    EXPECT_GT(thing->Position().y - kClock, View::ShownNow().y + kLine * shown.h / Canvas::designSize.y);
}

// The shore holds the camera back, but not from a panel. As long as a finger rests on the map, that rests, too.
TEST_F(ItemsTest, WhereTheLandEndsAPanelIsSeenAndTheMapComesBackAfterIt) {
    Object* thing = Put("1960");
    Object& camera = View::Main()->Owner();
    const Vec2 middle = thing->Position().XY() - Vec2(0, 4);
    // The shore runs level, 4 below the coins, and the camera starts on it. Opening the panel has
    // to lift the camera off the shore.
    camera.Get<GameCameraCtl>()->shore = Shore({middle - Vec2(40, 0), middle + Vec2(40, 0)});
    camera.SetPosition(middle);
    // The first round ends with the finger's release and opens the panel anew at once, before the
    // map has come back. The second waits and watches it return.
    for (int time = 0; time < 2; ++time) {
        Object* panel = ItemPanel::Toggle("CollectUI", thing);
        Frames(45);
        const Vec2 rests = camera.Position().XY();
        Vec3 corners[4];
        panel->Find("view")->Corners(corners);
        const Rect shown = View::ShownNow();
        EXPECT_LT(corners[2].y, shown.y + shown.h - 114 * View::unit);
        // Four more seconds with the panel open: the shore must not pull the map back bit by bit.
        Frames(240);
        EXPECT_EQ(camera.Position().XY(), rests);
        EXPECT_TRUE(ItemPanel::IsOpen(thing));
        // Touching the ground closes the panel, but for these 40 frames the finger is down and the
        // map must not slide beneath it.
        Input::Press(0, View::ToScreen(Vec3(rests - Vec2(0, 2))));
        Frames(40);
        EXPECT_FALSE(ItemPanel::IsOpen(thing));
        EXPECT_EQ(camera.Position().XY(), rests);
        Input::Release(0);
        if (time == 0)
            continue;  // the next one opens at once
        Frames(10);
        // After 10 frames the camera is still on its way, and after 50 it is back on the shore. A
        // jump would fail the first check.
        EXPECT_GT(camera.Position().y, middle.y + 0.1f) << "softly";
        Frames(40);
        EXPECT_NEAR(camera.Position().y, middle.y, 0.01f);
    }
}

TEST_F(ItemsTest, APushRollsOutAlsoWhereTheMapLeans) {
    Object* thing = Put("1960");
    Object& camera = View::Main()->Owner();
    const Vec2 middle = thing->Position().XY() - Vec2(0, 4), finger = Window::Size() / 2;
    camera.Get<GameCameraCtl>()->shore = Shore({middle - Vec2(40, 0), middle + Vec2(40, 0)});
    camera.SetPosition(middle);
    ItemPanel::Toggle("CollectUI", thing);
    Frames(45);
    ASSERT_GT(camera.Position().y, middle.y + 1);
    Input::Press(0, finger);
    // Five steps of 60 to the right in as many frames; the first move stays in place. The speed at
    // the release is what the map rolls on with.
    for (int step = 0; step <= 5; ++step) {
        Input::Move(0, finger + Vec2(60, 0) * float(step));
        Frames(1);
    }
    Input::Release(0);
    const float released = camera.Position().x;
    Frames(90);
    // The camera goes against the finger, so a push to the right takes it to the left. It must
    // roll on by more than 2, and in the same time come back down to the shore.
    EXPECT_LT(camera.Position().x, released - 2);
    EXPECT_NEAR(camera.Position().y, middle.y, 0.1f);
}

TEST_F(ItemsTest, AnOpenPanelGivesWayToWhatTheGamePointsAt) {
    Object *thing = Put("1960"), *wanted = Put("60");
    ItemPanel::Toggle("CollectUI", thing);
    Frames(30);
    // The game leads to another thing while the panel is open. If the panel stayed, both would
    // claim the camera.
    EventItems::LeadTo(wanted);
    Frames(60);
    EXPECT_FALSE(ItemPanel::IsOpen(thing)) << "it would call the map back to itself";
}

TEST_F(ItemsTest, WhatIsTappedAsItLandsKeepsItsShape) {
    // Tries a tap at eleven moments around the landing, from 12 to 32 frames. Both the landing and
    // the tap change the item's scale, and one that takes a half-squashed shape for the normal one
    // would leave it so.
    for (int frames = 12; frames < 34; frames += 2) {
        Object* thing = Put("60");
        thing->Get<BaseItem>()->FlyToEndPos(thing->Position());
        Frames(frames);
        thing->Get<BaseItem>()->ClickAni();
        Frames(60);
        EXPECT_EQ(thing->LocalScale(), Vec3(1, 1, 1)) << "tapped after " << frames << " frames";
        thing->Send("DestroyItem");
    }
}

TEST_F(ItemsTest, SmallFrogsRestWhenTheFinestIsThere) {
    auto& board = *ItemCreateManager::Instance();
    Object* small = board.CreateItemByPosition("1022", {});
    Frames(60);
    EXPECT_TRUE(small->Get<BaseItem>()->CanMerge());
    // A site that waits for a worker, with its panel open, when the finest frog comes. Its work is
    // finished by that, so the panel must go.
    std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("1026"), cell);
    Object* site = board.CreateItemByIdLocal("1026", cell);
    Tap(site);
    EXPECT_TRUE(ItemPanel::IsOpen(site));
    board.CreateItemByPosition("1029", {});
    Frames(60);
    EXPECT_FALSE(ItemPanel::IsOpen(site)) << "what is finished needs no worker";
    EXPECT_FALSE(small->Get<BaseItem>()->CanMerge());
    EXPECT_TRUE(small->Get<BaseItem>()->HasItemTips());
    // The small frog can't merge any more; a tap turns it into 1032, so it doesn't stay behind
    // without a use.
    Tap(small);
    EXPECT_EQ(board.GetItemNumById("1022"), 0);
    EXPECT_EQ(board.GetItemNumById("1032"), 1) << "a snail begins where the frog has ended";
}

TEST_F(ItemsTest, AFrogHasAMealADayForAWeekAndIsTradedThen) {
    Scene::Find("SunManager")->SetActive(false);
    std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("1029"), cell);
    Object* frog = ItemCreateManager::Instance()->CreateItemByIdLocal("1029", cell);
    auto& records = LastFrogModel::Instance().lastFrogList;
    EXPECT_TRUE(records.empty()) << "his pond is still being built";
    std::set<std::string> served;
    // The record of his meals is made when the building ends and not with the site, which is why
    // the list was empty until now.
    frog->Get<ItemPrefaScript>()->buildSuccess();
    for (int day = 1; day <= 7; ++day) {
        ASSERT_EQ(records.size(), 1u);
        std::string meal = records[0]->GetChangeId();
        EXPECT_NE(meal, "2156") << "the finest is the snail's";
        served.insert(meal);
        int meals = ItemCreateManager::Instance()->GetItemNumById(meal);
        // The first tap of the day serves the meal and counts it; the second opens a page instead,
        // and no longer does on the seventh day.
        Tap(frog);
        EXPECT_EQ(ItemCreateManager::Instance()->GetItemNumById(meal), meals + 1);
        EXPECT_EQ(records[0]->changTimes, day);
        Tap(frog);
        ASSERT_EQ(bool(Scene::Find("MagicFrog")), day < 7) << "not twice a day";
        // Leaves before the clock moves on, so the trade below takes place on the day of the last
        // meal.
        if (day == 7)
            break;
        Scene::Find("MagicFrog")->Destroy();
        Clock::SetNow(Clock::Now() + 86400);
        // Entering builds the board anew, so the old pointer is of no use and the frog is taken
        // from his cell. The list behind the reference stays the same.
        Enter();
        frog = ItemCreateManager::Instance()->GetItemByLocal(cell);
    }
    EXPECT_GT(served.size(), 1u) << "not the same each day";
    EXPECT_EQ(frog->At<Image>("ItemSceneTips/bubble/icon").PictureName(), ItemRows::IconOf("1930")) << "what he can be traded for";
    Tap(frog->Find("BalloonChangeItem/view/collbtn"));
    Frames(30);
    Scene::Find("BalloonChange")->Send("ClickOkBtn");
    Frames(2);
    // The trade puts the new thing into the frog's own cell and drops his record with him.
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemByLocal(cell)->Get<BaseItem>()->Info()->itemId, "1930");
    EXPECT_TRUE(records.empty());
}

TEST_F(ItemsTest, WhatHasGivenAllBringsCoinsToWhoHasTheWholeLand) {
    EXPECT_STREQ(SpentItem::GivesWay(ItemIds::frog), "1930");
    // Opens every area that the table knows. While some are closed, the spent frog gives way to
    // 1930; with nothing left to open, it is 1990.
    for (const auto& [area, row] : LandRows::mainUnLockDic())
        player().openMapTypeList.push_back(area);
    EXPECT_STREQ(SpentItem::GivesWay(ItemIds::frog), "1990");
}

using LimitedTest = MapTest;

TEST_F(LimitedTest, WhatIsLeavingWhenItsTimeEndsLeavesOnce) {
    constexpr const char* kPond = "10334";
    Object* pond = ItemCreateManager::Instance()->CreateItemByPosition(kPond, {});
    ASSERT_NE(pond, nullptr);
    Frames(90);
    // Sends the message by which the pond leaves, then gives its clock 90 frames to find the time
    // over again. If both replaced it, there would be two; one or none is right.
    pond->Send("GoBackWork");
    Frames(90);  // its clock looks again
    EXPECT_LE(ItemCreateManager::Instance()->GetItemNumById(kPond), 1);
}
