/*
 * Plays a small garden board through touches, frames and a shifted clock, then checks what lies on
 * its cells and what its own saved record holds. One area of land is open at first; a second lies
 * under clouds until it is opened. Enter stands for a new start after a kill, so what is checked
 * after it must have been saved. Stars serve the tests as a counter for what has been paid or
 * taken in.
 */
#include "Garden.h"
#include "engine/draw/Image.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/sound/Sounds.h"
#include "game/board/DragOut.h"
#include "game/board/DropTarget.h"

COMPONENT(Stump, FellingItem);
COMPONENT(Well, BaseItem);
static const bool s_classes =
    Garden::items.OfKind(ItemInfo::Felling, Use<Stump>) && Garden::items.OfIds({"1720"}, Use<Well>);

TEST(ItemClassesTest, TwoClassesForTheSameItemsEndTheStart) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    ItemClasses classes;
    classes.OfFamily("99", Use<Well>);
    classes.OfIds({"99"}, Use<Well>);
    // The pattern names the places of both OfFamily calls in this source, so it has to change
    // whenever something above shifts them. The OfIds call between them is no clash, as ids and
    // families are kept apart.
    EXPECT_DEATH(classes.OfFamily("99", Use<BaseItem>), "family 99 .*GardenTest.cpp:17 .*GardenTest.cpp:19");
}

TEST_F(GardenTest, ItsMergesArePaidAndSavedInItsOwnRecord) {
    int merges = 0;
    Living listener;
    // Called once for the whole merge, not once for each result: five things give a single call
    // with made == 2. The event is shared by all boards, hence the check of which one is passed
    // in.
    BaseMoveCtl::merged.Add(&listener, MapKind::Other, [&](const BaseMoveCtl::Merge& merge, ItemCreateFactory& board) {
        ++merges;
        EXPECT_EQ(merge.made, 2);
        EXPECT_EQ(&board, &Board());
    });
    for (int x = 0; x < 4; ++x)
        Put("320", {x, 0});
    Put("320", {4, 4});
    // Taken after the things are laid and before the drag, so that a later difference could only
    // come from the merge.
    const std::string profile = Store::Text("playInfo");
    Drag({4, 4}, {1, 0});
    EXPECT_EQ(merges, 1) << "one merge with two results";
    EXPECT_EQ(Board().GetItemNumById("330"), 2);
    EXPECT_EQ(TheGarden()->stars, 2);
    EXPECT_EQ(Store::Text("playInfo"), profile);
    EXPECT_FALSE(GlobalManager::mainMapCtl().m_openDic.Has(Cell{1, 0}.Key()));
    Enter();
    EXPECT_EQ(Board().GetItemNumById("330"), 2);
    EXPECT_EQ(TheGarden()->stars, 2);
}

TEST_F(GardenTest, AnAreaIsSeenBeforeItOpensAndStaysOpen) {
    auto& land = *Scene::Find<GardenLand>();
    EXPECT_EQ(At({6, 2}), "no land");
    land.ShowWaitOpenMap(2);
    land.ShowWaitOpenMap(2);
    EXPECT_EQ(Board().GetItemByItemId("320"), nullptr) << "it can only be seen";
    auto seen = Scene::Find("waiting320");
    ASSERT_NE(seen, nullptr);
    Drag({6, 2}, {2, 2});
    EXPECT_EQ(At({2, 2}), "");
    land.OpenMapByType(2);
    Frames(60);
    EXPECT_EQ(Board().GetItemListById("320").size(), 1u);
    Drag({6, 2}, {2, 2});
    EXPECT_EQ(At({2, 2}), "320");
    Enter();
    EXPECT_EQ(At({2, 2}), "320");
    EXPECT_EQ(Board().GetItemListById("320").size(), 1u);
    EXPECT_EQ(TheGarden()->areas, (std::vector{1, 2}));
    EXPECT_TRUE(GameData::Instance().playInfo->openMapTypeList.empty());
}

TEST_F(GardenTest, LandOpensCellByCell) {
    // Static, because the function left in GardenLand::waits may outlive this test's locals; set
    // back below, as it keeps its value when the test is repeated.
    static int spring;
    spring = 0;
    GardenLand::waits = [](const MapTileInfo& row) {
        // Answers by column. With spring at 0, column 6 gets 2 and is drawn as mist, column 9 gets
        // -1 and is drawn as fog. With spring at 7, column 6 gets 4 and Refresh opens it, while
        // column 7 still gets 2 and stays closed.
        int x = Cell::Of(row.localPos).x;
        return row.tileType == 1 || x < spring ? 4 : x < 8 ? 2 : x == 8 ? 3 : -1;
    };
    Enter();
    auto& land = *Scene::Find<GardenLand>();
    auto& fog = *Scene::Find("Grid/fog")->Get<TileMap>();
    EXPECT_EQ(*fog.Tile({6, 2}), "mist");
    EXPECT_EQ(*fog.Tile({9, 2}), "fog");
    EXPECT_NE(Scene::Find("waiting320"), nullptr) << "one sees what waits there";
    spring = 7;
    land.Refresh(2);
    Frames(60);
    EXPECT_EQ(At({6, 2}), "320");
    EXPECT_EQ(At({7, 2}), "no land");
    land.OpenCells({RowAt({9, 4})});
    TheGarden()->areas.push_back(2);  // the area is the player's, not all of its cells
    TheGarden().Save();
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(At({9, 4}), "");
        EXPECT_EQ(At({8, 4}), "no land");
        // 25 cells of the first area, columns 5 and 6 with five cells each, and the single cell
        // (9, 4): 36, before and after a new start.
        EXPECT_EQ(Map().m_openDic.Count(), 25u + 2 * 5 + 1);
        EXPECT_EQ(Board().GetItemListById("320").size(), 1u);
        Enter();
    }
}

TEST_F(GardenTest, CloudsCloseAndThingsHopWhereTheyPart) {
    constexpr int kMist = 115;  // of 255, everywhere alike
    for (bool isThin : {false, true}) {
        SetUp();
        auto& land = *Scene::Find<GardenLand>();
        if (isThin) {
            land.ShowWaitOpenMap(2);
            const Ref<Object> former = Scene::Find("Grid/fog/former clouds");
            ASSERT_TRUE(former) << "they don't grow thin within a frame";
            // The clouds seen before fade as an object of their own: partly gone after 9 frames,
            // destroyed by frame 24, when the Ref turns false.
            Frames(9);
            EXPECT_NEAR(former->Alpha(), 0.5f, 0.3f);
            Frames(15);
            EXPECT_FALSE(former);
        }
        land.OpenMapByType(2);
        const Object* drop = Board().GetItemByItemId("320");
        EXPECT_EQ(drop->Alpha(), 0) << "nothing rises out of the clouds";
        int clouds = 0;
        for (const Object* part : land.Owner().Children())
            if (part->Name() == "cloud") {
                ++clouds;
                // This checks both ways: clouds over thin mist must begin within one step of 115,
                // and those over thick clouds must not.
                EXPECT_EQ(std::abs(part->Get<Sprite>()->Tint().a - kMist) <= 1, isThin) << "each begins as it was seen";
            }
        EXPECT_GT(clouds, 0);
        Frames(17);
        for (const Object* part : land.Owner().Children())
            if (part->Name() == "cloud") {
                EXPECT_EQ(part->Get<Sprite>()->Tint().a, 255) << "they have closed";
            }
        EXPECT_EQ(drop->Alpha(), 0);
        float most = 0;
        // The comma expression samples the scale after each frame, so most ends as the largest
        // size of the hop.
        for (int frame = 0; frame < 120; ++frame, most = std::max(most, drop->LocalScale().x))
            Frames(1);
        EXPECT_GT(most, 1.05f) << "it hops";
        EXPECT_EQ(drop->Alpha(), 1);
        EXPECT_EQ(drop->LocalScale().x, 1);
        EXPECT_EQ(land.Owner().Find("cloud"), nullptr);
    }
}

namespace {
// Takes in drops of water, of which it holds two.
class Bucket : public Component, public DropTarget {
public:
    // Stars tell how full it is: at 0 and 1 a drop is welcome, at 2 it is refused, and TakeIn
    // counts up in between.
    bool TakesIn(const BaseMoveCtl& item) const override { return item.Info()->itemId == "320" && TheGarden()->stars < 2; }
    void TakeIn(BaseMoveCtl& item) override {
        ++TheGarden()->stars;
        TheGarden().Save();
        item.DestroyItem();
    }
    void Refused(const BaseMoveCtl&) override { ++refused; }
    // Null means that nothing is held over it any more; the pointer becomes a bool here.
    void HeldOver(const BaseMoveCtl* item) override { held = item; }
    int refused = 0;
    bool held = false;
};

// Puts a button with a Bucket over cell (2, 2), so that one point on the screen belongs to both.
// The garden's SetUp has to come first, since the button hangs on that scene's Canvas.
class PanelTest : public GardenTest {
protected:
    // A bucket on the screen, over the middle of the land
    void SetUp() override {
        GardenTest::SetUp();
        Object* widget = Object::Create("bucket", Scene::Find("Canvas"));
        widget->SetSize({100, 100});
        widget->SetPosition(Grid::Centre({2, 2}));
        widget->Add<Image>();
        bucket = &widget->Add<Bucket>();
        Frames(2);
    }
    Ref<Bucket> bucket;
};
}
COMPONENT(Bucket, Component);

TEST_F(PanelTest, WhatIsDroppedOntoAButtonIsPutAway) {
    Put("320", {2, 2});
    for (int x = 0; x < 4; ++x)
        Put("320", {x, 0});
    // Five drops lie here. Two are taken in, the third is refused and goes home, so three remain.
    // The bucket's held is read before the release, while the finger is still down.
    for (int x = 0; x < 3; ++x) {
        Press({x, 0});
        Input::Move(0, View::ToScreen(Grid::Centre({2, 2})));
        Frames(2);
        EXPECT_TRUE(bucket->held);
        Input::Release(0);
        Frames(30);
        EXPECT_FALSE(bucket->held);
    }
    EXPECT_EQ(TheGarden()->stars, 2);
    EXPECT_EQ(bucket->refused, 1);
    EXPECT_EQ(At({0, 0}) + At({1, 0}), "");
    EXPECT_EQ(At({2, 0}), "320") << "the bucket is full";
    EXPECT_EQ(Board().GetItemNumById("320"), 3) << "what lies below the button doesn't merge";
}

TEST_F(PanelTest, ATapBesideAButtonPutsNothingAway) {
    constexpr float kBeside = 58;  // canvas units from the thing to the bucket's middle
    Input::slips = 0;              // as a mouse
    const Vec2 start = View::ToScreen(Grid::Centre({0, 0}));
    // The bucket is 100 wide, so its edge is 58 - 50 = 8 units from the finger. A slide of 9 or 17
    // brings the finger over it, and yet both have to count as taps.
    bucket->Owner().SetPosition(View::ToWorld(start + Vec2(kBeside, 0) * Window::Scale()));
    for (float way : {9.f, 17.f}) {
        SCOPED_TRACE(way);
        Put("320", {0, 0});
        Frames(30);
        Input::Press(0, start);
        Frames(2);
        Input::Move(0, start + Vec2(way, 0) * Window::Scale());
        Frames(3);
        Input::Release(0);
        Frames(1);
        EXPECT_FALSE(Sounds::Playing("object_release")) << "it has been tapped, not put down";
        Frames(30);
        EXPECT_EQ(At({0, 0}), "320");
        Board().RemoveAllItemById("320");
    }
}

TEST_F(PanelTest, APictureInAPanelIsDraggedOntoAFreeCell) {
    auto& drop = bucket->Owner().Add<DragOut>();
    drop.itemId = "320";
    TheGarden()->stars = 1;
    // Asks and pays in one: at 1 it answers true and leaves 0, at 0 it answers false but still
    // counts down. It may therefore be called only once the cell is known to be free, or the drops
    // on (0, 0) and (7, 7) would cost the star.
    drop.giveAway = [] { return TheGarden()->stars-- > 0; };
    Put("330", {0, 0});
    Vec2 start = View::ToScreen(Grid::Centre({2, 2}));
    auto drag = [&](Cell to) {
        Input::Press(0, start);
        Frames(1);
        Input::Move(0, View::ToScreen(Grid::Centre(to)));
        Frames(2);
        if (auto carried = Board().Owner().Find("carried")) {
            EXPECT_LE(carried->Size().y, Board().GetItemByItemId("330")->Size().y) << "it hides no more than the things there";
        }
        Input::Release(0);
        Frames(30);
    };
    drag({0, 0});
    EXPECT_EQ(At({0, 0}), "330");
    drag({7, 7});
    EXPECT_EQ(TheGarden()->stars, 1) << "a cell that isn't free takes nothing";
    drag({4, 0});
    EXPECT_EQ(At({4, 0}), "320");
    EXPECT_EQ(TheGarden()->stars, 0);
    drag({4, 1});
    EXPECT_EQ(At({4, 1}), "") << "it was the last one";
    EXPECT_TRUE(GameCameraCtl::canmove());
}

TEST_F(GardenTest, ABoardMayAnswerTapsOnClosedLand) {
    static int taps;
    taps = 0;
    static const bool s_tap = Garden::taps.OfIds({"320"}, [](BaseItem& item) {
        taps += !item.Tile()->IsOpen();
        return true;
    });
    (void)s_tap;
    Garden::answersUnderClouds = true;
    Scene::Find<GardenLand>()->ShowWaitOpenMap(2);
    Tap({6, 2});
    EXPECT_EQ(taps, 1);
    Drag({6, 2}, {2, 2});
    EXPECT_EQ(At({2, 2}), "") << "but nobody carries it away";
    EXPECT_EQ(Board().GetItemByItemId("320"), nullptr);
}

TEST_F(GardenTest, AThingTakesInWhatIsDroppedOnAnyOfItsCells) {
    Put("1720", {2, 2});
    // The cell (3, 2) holds no thing of its own but names the Well in flagItemId; by that, a drop
    // let go there has to reach the Well at (2, 2).
    auto covered = Map().GetMapTileInfoByLocal(Cell{3, 2}.Key());
    covered->flagItemId = "1720";
    Map().UpdateOpenMapDic(covered);
    for (Cell target : {Cell{2, 2}, Cell{3, 2}}) {
        Put("320", {0, 0});
        Drag({0, 0}, target);
        EXPECT_EQ(At({0, 0}), "");
    }
    EXPECT_EQ(TheGarden()->stars, 2);
    Put("330", {0, 0});
    Drag({0, 0}, {3, 2});
    EXPECT_EQ(At({0, 0}), "330") << "anything else goes home";
    EXPECT_EQ(TheGarden()->stars, 2);
}

TEST_F(GardenTest, ATapIsAnsweredByItsOwnBoard) {
    static int taps;
    taps = 0;
    static const bool s_tap = Garden::taps.OfFamily("22", [](BaseItem& item) {
        ++taps;
        ItemCreateFactory& board = item.Board();
        // Works on the board of the tapped item, not on a global one, and adds a star for each of
        // the three things collected.
        board.CollectAll(&item.Owner(), board.GetItemListByItemType("22"),
                         [](const ItemInfo&, Vec3) { ++TheGarden()->stars; }, [](const ItemInfo&, Vec3) {});
        return true;
    });
    (void)s_tap;
    for (int x = 0; x < 3; ++x)
        Put("1960", {x, 1});
    Put("320", {3, 1});
    Tap({3, 1});
    EXPECT_EQ(taps, 0);
    Tap({1, 1});
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(TheGarden()->stars, 3) << "all are paid for in the same frame";
    EXPECT_EQ(Board().GetItemByItemType("22"), nullptr);
}

TEST_F(GardenTest, AStumpCostsItsStaminaAndNobodysTime) {
    const Cell place{0, 4};
    // A tap brings up the panel, and the message sent up from it starts a round of work. A failing
    // ASSERT_NE leaves only this lambda; the test itself goes on.
    auto begin = [&] {
        Tap(place);
        auto panel = Board().GetItemByLoacl(place)->Find("CaiJiTips");
        ASSERT_NE(panel, nullptr);
        panel->SendUp("ClickCaiJi");
        Frames(2);
    };
    EXPECT_TRUE(Map().GetMapTileInfoByLocal(Cell{1, 4}.Key())->limit);
    begin();
    EXPECT_EQ(TheGarden()->stamina, 17);
    Enter();
    EXPECT_EQ(TheGarden()->stumps.at(0)->phase, FellingItem::Progress::Working) << "a kill doesn't end the work";
    // Moves the clock past the end of the work. The two things it yields wait in the record until
    // a tap puts them on the board.
    Clock::Shift(61);
    Frames(60);
    Enter();
    EXPECT_EQ(TheGarden()->stumps.at(0)->inside.size(), 2u);
    Tap(place);
    EXPECT_EQ(Board().GetItemNumById("1960"), 2);
    begin();
    EXPECT_EQ(TheGarden()->stamina, 13);
    // The last round takes stamina from 17 to 13 and needs no shifted clock; the tap after it
    // removes the record.
    Frames(30);
    Tap(place);
    EXPECT_EQ(At(place), "330") << "it has left something";
    EXPECT_TRUE(TheGarden()->stumps.empty());
    EXPECT_FALSE(Map().GetMapTileInfoByLocal(Cell{1, 4}.Key())->limit) << "and what lay behind it is free";
}

TEST_F(GardenTest, ASiteIsBuiltWithoutWorkers) {
    for (int x = 0; x < 2; ++x)
        Put("240", {x, 0});
    Put("240", {4, 4});
    // The third 240 makes a site, not yet a finished thing. Its stars come only after it has been
    // started and the clock has moved on by 31.
    Drag({4, 4}, {1, 0});
    ASSERT_EQ(TheGarden()->sites.size(), 1u);
    EXPECT_EQ(TheGarden()->stars, 0) << "it is paid for when it stands";
    Board().GetNoBuildItem()->Send("StartJianZao");
    Enter();
    EXPECT_EQ(TheGarden()->sites.at(0)->state, BuildInfo::Running);
    Clock::Shift(31);
    Frames(60);
    EXPECT_TRUE(TheGarden()->sites.empty());
    EXPECT_EQ(TheGarden()->stars, 12);
}
