/*
 * Checks how closed land behaves on the map: what its clouds, markers and tips say, when it can be
 * paid for, where a player short of energy is led, and how lands and islands open and stay open.
 * The fixture takes land 7 and brings the player exactly up to its demands, so a test can lower
 * one value and see what changes. Tests write player or table values directly, dispatch the
 * matching event so that the markers catch up, let frames pass, and then read scene objects, the
 * camera or the board. Where something has to outlast a restart, Enter() starts the game again in
 * the middle of the test. Many steps lean on the state that the step before left behind, so their
 * order matters.
 */
#include <set>

#include "MapTest.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Window.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/BuyLandDiaLog.h"
#include "game/land/GridManager.h"
#include "game/land/HelpDropSaveInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/land/LimitItemModel.h"
#include "game/land/MapOpen.h"
#include "game/land/NextMagic.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/producers/NengliangShow.h"
#include "game/life/tasks/Ways.h"
#include "game/player/display/MainUI.h"
#include "game/story/Stories.h"
#include "game/ui/BackKey.h"
#include "game/ui/DialogManager.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/SideButtons.h"
#include "game/ui/SideColumn.h"

namespace {
// Notes the ids of stories in the order in which they are dispatched. It has to exist before the
// action under test, since it hears nothing from before its construction.
struct StoriesHeard : Living {
    StoriesHeard() { EventManager::addEventListener(EventType::PLAYSTORY, {this, &StoriesHeard::Story}); }
    void Story(const EventData& event) { stories.push_back(event.data.To<int>()); }
    std::vector<int> stories;
};
// The clouds over closed land, before a player who has got as far as one land that asks for everything.
class LandTest : public MapTest {
protected:
    // Leaves land 7 as the next one to open: level and friends match its row, and the lands of
    // lower levels are open. Both needRole and needMagic must be above zero, or a test that takes
    // one away would ask for an impossible value. Energy is left for the tests to set.
    void SetUp() override {
        MapTest::SetUp();
        area = LandRows::GetMainUnLock(7);
        ASSERT_TRUE(area && area->needRole > 0 && area->needMagic > 0);
        player().playerLevel = area->needLevel;
        player().roleLevel = area->needRole;
        player().isOpenExtraWorkerFirst = true;  // whose gift would come first
        for (const auto& other : LandRows::mainUnLockList())
            if (other->needLevel < area->needLevel)
                player().openMapTypeList.push_back(other->mapType);
    }
    // On the clouds, beside their marker
    Vec3 LookAtClouds() {
        // The event brings the markers up to date with whatever the test has just written into the
        // player.
        EventManager::dispatchEvent(EventType::UPDATELEVELUP);
        Vec3 place = GridManager::MiddleOf(area->mapType);
        // There is no break, so the last cell in table order that lies more than 3 units from the
        // middle wins. That keeps the tap off the marker, which hangs at the middle; the middle
        // itself remains if no cell is that far away.
        for (const auto& row : LandRows::MainMapTypeTileDic().at(area->mapType))
            if (Vec3 cell = Grid::Centre(Cell::Of(row->localPos)); (cell - GridManager::MiddleOf(area->mapType)).Length() > 3)
                place = cell;
        View::Main()->Owner().SetPosition(Vec3(place.XY()));
        return place;
    }
    // Returns what a tip says then.
    std::string TapClouds() {
        // Returns an empty string when no tip came up, so a test can tell silence from a message.
        const Vec3 clouds = LookAtClouds();
        Frames(31);
        // Silences what played before, so that a later Sounds::Playing speaks of this tap.
        Sounds::StopEffects();
        Tap(clouds);
        auto tip = Scene::Find("PrefabUITips/Text");
        std::string text = tip ? tip->Get<Label>()->GetText() : "";
        // The text was copied above. With the old tip out of the scene, the next call can't read
        // it by mistake.
        if (tip)
            tip->Parent()->Destroy();
        return text;
    }
    // Shares the row with the game's tables: what a test writes through it, such as another
    // needMagic, is what the game then reads.
    Rec<MapUnLockInfo> area;
};
}

// The second friend is led here by item 130.
TEST_F(LandTest, WhoHasComeIsNeitherAnnouncedNorPromisedAgain) {
    constexpr int kAnnounces = 41;
    auto cell = DialogManager::Open("DialogBoxDesc")->GetDown<RewardCell>();
    // With one friend the cell shows item 130 itself. With two, the friend it would lead to has
    // come, and the cell shows 1970 in its place.
    for (int friends : {1, 2}) {
        player().roleLevel = friends;
        cell->Show({130, 1});
        EXPECT_EQ(cell->Reward().itemId, friends < 2 ? 130 : 1970) << "one sees what will come";
    }
    Scene::Find("DialogBoxDesc")->Destroy();
    // Two friends come first, because that case must leave no MergeRole in the scene. The other
    // order would find the dialog left by the case with one friend.
    for (int friends : {2, 1}) {
        player().roleLevel = friends;
        Scene::Find<PopupQueue>()->AddDlgToList({kAnnounces, kAnnounces});
        Frames(120);
        EXPECT_EQ(bool(Scene::Find("MergeRole")), friends < 2);
    }
}

// Starts with a land that lacks just energy, then takes away one demand at a time and puts it
// back, so each tip can be traced to a single cause. LOCKE still answers and names what is
// missing; CLOSE says nothing.
TEST_F(LandTest, CloudsTellWhatTheyWaitFor) {
    using enum MapLockItem::LevelState;
    EXPECT_EQ(MapOpen::StateOf(*area), LOCKOPEN);
    // Gives the arrow a target: the board needs some energy for the tap to lead to.
    ItemCreateManager::Instance()->CreateItemByPosition("1900", {});
    for (int level : {area->needLevel, 12}) {
        player().playerLevel = level;
        EXPECT_NE(TapClouds().find(ToText(area->needMagic)), std::string::npos) << "how much lifts them";
        EXPECT_TRUE(Sounds::Playing("gold_shortage"));
        Frames(90);
        EXPECT_NE(Scene::Find("item1900/jianTou"), nullptr) << "energy is missing at level " << level << ", and this brings some";
        Frames(200);
    }
    player().playerLevel = area->needLevel;

    // One friend too few turns LOCKOPEN into LOCKE, and the clouds answer with the MergeRole
    // dialog rather than with the price.
    player().roleLevel = area->needRole - 1;
    EXPECT_EQ(MapOpen::StateOf(*area), LOCKE);
    TapClouds();
    ASSERT_NE(Scene::Find("MergeRole"), nullptr) << "who knows the way, and how to meet them";
    Scene::Find("MergeRole")->Destroy();
    Frames(2);
    player().roleLevel = area->needRole;

    // The last land in the open list becomes closed again, so it is the one that has to open
    // before land 7. Its number is kept to look for the arrow on its marker and to put it back
    // afterwards.
    int neighbour = player().openMapTypeList.back();
    player().openMapTypeList.pop_back();
    EXPECT_EQ(MapOpen::StateOf(*area), LOCKE);
    EXPECT_EQ(TapClouds(), Texts::Of(299)) << "the land before";
    EXPECT_TRUE(Sounds::Playing("xiaoyouxi_weijiesuo"));
    EXPECT_TRUE(Scene::Find("Grid/level7/need/row/before")->Active());
    EXPECT_NE(Scene::Find("Grid/level" + ToText(neighbour) + "/jianTou"), nullptr) << "and leads there";
    Frames(60);
    EXPECT_EQ(Scene::Find("Grid/level" + ToText(neighbour) + "/jianTou/image")->Alpha(), 1) << "below the counters";
    EXPECT_NE(Scene::Find("Grid/level7"), nullptr) << "whose time has come says what it asks for";
    player().openMapTypeList.push_back(neighbour);

    // One level short is still near enough for an answer, and the tip names the level.
    player().playerLevel = area->needLevel - 1;
    EXPECT_EQ(MapOpen::StateOf(*area), LOCKE);
    EXPECT_NE(TapClouds().find(ToText(area->needLevel)), std::string::npos) << "the level";

    // Two levels short and with the neighbour closed as well, the land is CLOSE: no tip, no sound
    // and no marker.
    player().playerLevel = area->needLevel - 2;
    player().openMapTypeList.pop_back();
    EXPECT_EQ(MapOpen::StateOf(*area), CLOSE);
    EXPECT_EQ(TapClouds(), "") << "far away";
    EXPECT_FALSE(Sounds::Playing());
    EXPECT_EQ(Scene::Find("Grid/level7"), nullptr);
}

// Checks two answers of the same tap: the sentence in the tip and the item that the arrow points
// to. They follow different rules, so a case names both.
TEST_F(LandTest, TheFogSpeaksOfTheMagicThatLiesOnTheLand) {
    constexpr int kMissing = 200, kLieThere = 90282, kMerge = 2870;
    auto& board = *ItemCreateManager::Instance();
    // The player is 200 short. The amounts in the cases are to be read against that: 24 is a small
    // part of it, while 241 would cover it.
    player().nengLiang = area->needMagic - kMissing;
    // Puts the amount and the energy sprite into the sentence about what lies on the land, so the
    // tip can be compared as a whole.
    auto lie = [](const char* magic) { return Replace(Texts::Of(kLieThere), "|param1|", magic + (" " + Texts::Sprite(ItemIds::energy))); };
    const std::string lifts = Replace(Texts::Of(619), "|param1|", ToText(area->needMagic));
    constexpr const char *kSoup = "2160", *kSmallChest = "1720", *kGrandChest = "1740";
    struct Case {
        const char* name;
        std::vector<const char*> things;
        std::string says;
        // An item id without its prefix. The arrow hangs as a child of the item, so its parent
        // must be called "item" followed by this id.
        const char* led;
    };
    // Chests and meals change where the arrow goes but not the sentence, which stays the price.
    // Loose orbs change the sentence: 1900 with 1920 is told as 24, and three 1910 with a 1940 as
    // 241. When three equal orbs can be merged, the advice to merge replaces the amount, and the
    // arrow goes to 1910 although there are three 1920 too.
    for (const Case& c : {Case{"hardly any", {"1910", "1900"}, lifts, "1910"},
                          {"a chest that holds little", {kSmallChest, "1900"}, lifts, "1900"},
                          {"a chest that holds a tenth", {kSmallChest, kGrandChest, "1900"}, lifts, kGrandChest},
                          {"a meal", {kGrandChest, kSoup, "1900"}, lifts, kSoup},
                          {"a tenth", {"1900", "1920"}, lie("24"), "1920"},
                          {"enough", {"1910", "1910", "1910", "1940"}, lie("241"), "1940"},
                          {"a merge brings more", {"1930", "1910", "1910", "1910", "1920", "1920", "1920"}, Texts::Of(kMerge), "1910"}}) {
        SCOPED_TRACE(c.name);
        // The board is kept from case to case, so whatever an earlier case may have put there has
        // to go first.
        for (const char* thing : {"1900", "1910", "1920", "1930", "1940", kSoup, kSmallChest, kGrandChest})
            board.RemoveAllItemById(thing);
        for (const char* thing : c.things)
            board.CreateItemByPosition(thing, {});
        Frames(60);
        EXPECT_EQ(TapClouds(), c.says);
        Frames(90);
        // Looks for an arrow anywhere in the scene, so one on the wrong item is found as well and
        // then fails by its parent's name.
        auto arrow = Scene::Find("jianTou");
        ASSERT_TRUE(arrow);
        EXPECT_EQ(arrow->Parent()->Name(), std::string("item") + c.led);
        EXPECT_TRUE(LooksOn()) << "nothing that comes by itself takes the map away";
        Frames(200);
    }
}

// Three trees stand on an otherwise cleared board, and their states are raised step by step. Each
// new state must win over the ones before it, which stay as they were.
TEST_F(LandTest, WhoNeedsMagicIsLedToWhatIsFullThenToWhatIsBegunAndThenToWhatGivesMostForItsStamina) {
    constexpr const char *kOak = "1250", *kYoungAppleTree = "1310", *kPearTree = "1320";
    auto& board = *ItemCreateManager::Instance();
    // Takes away whatever stands on tiles without a limit, so that nothing but the three trees can
    // draw the arrow.
    for (Object* thing : board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
        thing->Send("DestroyItem");
    Frames(2);
    // Places a tree and returns its state record, looked up by the cell where the tree really
    // landed. NextMagic reads the same record, so a test can write a step or a state into it
    // directly.
    const auto plant = [&](const char* tree) {
        return KanFaModel::Instance().GetKanFaStateInfo(board.CreateItemByPosition(tree, {})->Get<BaseMoveCtl>()->Tile()->localPos);
    };
    const auto oak = plant(kOak), apples = plant(kYoungAppleTree);
    plant(kPearTree);
    player().tiLi = 100;
    // Clears old arrows before it asks, so the one found belongs to this call. The loop ends
    // because a destroyed arrow is no longer found. An empty result means that there was no arrow.
    const auto led = [] {
        while (auto arrow = Scene::Find("jianTou"))
            arrow->Destroy();
        NextMagic::Lead();
        const auto arrow = Scene::Find("jianTou");
        return arrow ? arrow->Parent()->Get<BaseMoveCtl>()->Info()->itemId : "";
    };
    // Nothing has been begun or is full yet, so the choice falls to the pear tree by what it gives
    // for its stamina.
    EXPECT_EQ(led(), kPearTree);
    // A begun young apple tree now beats the pear tree. It stays begun below, so the oak that is
    // Done has to beat it in turn.
    apples->step = 1;
    EXPECT_EQ(led(), kYoungAppleTree);
    oak->state = KanFaStateInfo::Done;
    EXPECT_EQ(led(), kOak);
}

TEST_F(LandTest, AnIslandsKeeperAnswersAtAnyLevel) {
    constexpr int kHoney = 26;
    const Rec<MapUnLockInfo> isle = LandRows::GetMainUnLock(kHoney);
    // The player has to be below the island's level. From that level on the keeper opens the shop
    // instead of a tip that names the level.
    ASSERT_LT(player().playerLevel, isle->needLevel);
    const Vec3 cat = Scene::Find("isle" + ToText(kHoney) + "/keeper")->Position();
    View::Main()->Owner().SetPosition(Vec3(cat.XY()));
    Frames(2);
    Tap(cat + Vec3(0, 0.3f));
    ASSERT_TRUE(Scene::Find("PrefabUITips/Text"));
    EXPECT_NE(Scene::Find("PrefabUITips/Text")->Get<Label>()->GetText().find(ToText(isle->needLevel)), std::string::npos);
}

TEST_F(LandTest, WhoPutsAPanelAwayAsksTheCloudsNothing) {
    // One level short is a state in which the clouds do answer a tap. Without that, the missing
    // tip below would prove nothing.
    player().playerLevel = area->needLevel - 1;
    const Vec3 clouds = LookAtClouds();
    Object* thing = ItemCreateManager::Instance()->CreateItemByPosition("60", clouds);
    View::Main()->SetSize(20);
    Frames(60);
    ASSERT_TRUE(ItemPanel::Toggle("MagnetUI", thing));
    Frames(40);
    ASSERT_TRUE(ItemPanel::IsOpen(thing));
    // The same spot is tapped twice. The first tap is used up by closing the panel and must not
    // reach the clouds; the second one must.
    Tap(clouds);
    EXPECT_FALSE(ItemPanel::IsOpen(thing));
    EXPECT_FALSE(Scene::Find("PrefabUITips/Text"));
    Tap(clouds);
    EXPECT_TRUE(Scene::Find("PrefabUITips/Text")) << "the next tap does";
}

// Land must be judged by its place in the row of lands and not by how many levels lie between, so
// a gap is put into the table first.
TEST_F(LandTest, LevelsThatBringNoLandHideNoneAndPassNoneOver) {
    using enum MapLockItem::LevelState;
    constexpr int kGap = 10;
    // Moves the lands above this one up by ten levels. A land that asked for level 9, say, now
    // asks for 19, and the levels between bring nothing.
    for (const auto& other : LandRows::mainUnLockList())
        if (other->needLevel > area->needLevel)
            other->needLevel += kGap;
    Rec<MapUnLockInfo> next = LandRows::GetMainUnLock(8), later = LandRows::GetMainUnLock(11);
    player().playerLevel = later->needLevel;
    // Land 7 is closed although the player's level would do for land 11. Both later lands must
    // name it, and not merely the one directly behind it.
    EXPECT_EQ(MapOpen::ComesBefore(*next), area);
    EXPECT_EQ(MapOpen::ComesBefore(*later), area) << "the first of all that are closed";
    player().openMapTypeList.push_back(area->mapType);
    EXPECT_EQ(MapOpen::StateOf(*next), LOCKOPEN);
    // Back at the lower level, land 8 still answers with LOCKE over the whole gap, because the
    // land before it is open. Land 11 has a closed land before it and is CLOSE.
    player().playerLevel = area->needLevel;
    EXPECT_EQ(MapOpen::StateOf(*next), LOCKE) << "it says which level it waits for";
    EXPECT_EQ(MapOpen::StateOf(*later), CLOSE);
}

// An offer hung over the friends next door.
TEST_F(LandTest, OnlyASignThatOpensLandKeepsClearOfTheDisplay) {
    // Without energy the sign shows a price and keeps its place; with enough it offers to open the
    // land and moves out from behind the display.
    for (bool enough : {false, true}) {
        SCOPED_TRACE(enough);
        player().nengLiang = enough ? area->needMagic : 0;
        EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
        Frames(60);
        const auto sign = Scene::Find("Grid/level" + ToText(area->mapType));
        ASSERT_TRUE(sign);
        const Vec3 home = GridManager::MiddleOf(area->mapType);
        const Rect seen = View::ShownNow();
        // Puts the camera at the land's middle plus an offset and lets the sign settle. True means
        // that the sign still hangs within 0.01 units of the middle.
        const auto staysWhenSeenFrom = [&](Vec3 way) {
            View::Main()->Owner().SetPosition(Vec3(home.XY()) + way);
            Frames(30);
            return (sign->Position() - home).Length() < 0.01f;
        };
        auto offer = sign->Find("pay");
        // Shown by hand for the case without energy, so its scale can be followed: 1 while the
        // sign is in plain view, 0 once the price is hidden.
        offer->SetActive(!enough);
        EXPECT_TRUE(staysWhenSeenFrom({}));
        EXPECT_TRUE(enough || offer->LocalScale().x == 1);
        // Moves the camera to the right until the land's middle is one unit inside the left edge.
        // With a view 20 wide the camera goes 9 to the right, and the middle lies 9 left of the
        // centre, where the edge is at 10.
        EXPECT_EQ(staysWhenSeenFrom({seen.w / 2 - 1, 0}), !enough) << "it lies behind the cards on the left";
        // The same idea upwards: the camera goes down by half the view less one, so the middle is
        // one unit below the top edge.
        EXPECT_EQ(staysWhenSeenFrom({0, 1 - seen.h / 2}), !enough) << "behind the counters";
        EXPECT_TRUE(enough || offer->LocalScale().x == 0) << "it goes with the price";
    }
}

TEST_F(LandTest, APriceGivesWayToABubbleOnlyWhereItTouchesIt) {
    // One unit of energy too few keeps the sign a price, the kind that stays at home unless
    // something pushes it.
    player().nengLiang = area->needMagic - 1;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    const auto sign = Scene::Find("Grid/level" + ToText(area->mapType));
    ASSERT_TRUE(sign);
    const Vec3 home = GridManager::MiddleOf(area->mapType);
    Object* bubble = Object::Create("bubble", sign->Parent()->Parent());
    bubble->Add<MapSign>();
    Object* picture = Object::Create("picture", bubble);
    // The size is given in canvas units and turned into world units, like the heights below.
    picture->SetSize(Vec2(50, 50) * View::unit);
    // At 115 the bubble touches the price and the sign must rise. At 130 it hangs clear above, and
    // at 5 the sign must stay where it is too.
    for (float above : {130.f, 115.f, 5.f}) {  // canvas units from the land's middle
        bubble->SetPosition(home + Vec3(0, above * View::unit));
        // Gives each pass a slightly different camera position, 0.13, 0.115 and 0.005 units above
        // the middle, so the view has moved before the sign is measured.
        View::Main()->Owner().SetPosition(Vec3(home.XY()) + Vec3(0, above / 1000));
        Frames(2);
        EXPECT_EQ(sign->Position().y > home.y + 0.01f, above == 115) << above;
    }
}

TEST_F(LandTest, APriceAnswersWhereverItHangsAndHoldsNoFingerBack) {
    player().nengLiang = area->needMagic - 1;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    auto sign = Scene::Find("Grid/level" + ToText(area->mapType));
    ASSERT_TRUE(sign);
    Object& camera = View::Main()->Owner();
    camera.SetPosition(Vec3(GridManager::MiddleOf(area->mapType).XY()));
    Frames(2);
    // From here an answer can come from the sign alone: the clouds that would give the same tip no
    // longer lie beneath the finger.
    sign->SetPosition(sign->Position() + Vec3(0, 3));  // off its own clouds
    const Vec3 price = sign->Find("energy")->Position();
    // Alpha 0 stands for a price hidden behind the display. It must not answer a tap that the
    // player can't connect with anything visible.
    sign->Find("energy")->SetAlpha(0);
    Tap(price);
    EXPECT_FALSE(Scene::Find("PrefabUITips/Text")) << "the display has no room for it";
    sign->Find("energy")->SetAlpha(1);
    Tap(price);
    auto tip = Scene::Find("PrefabUITips/Text");
    ASSERT_TRUE(tip);
    EXPECT_NE(tip->Get<Label>()->GetText().find(ToText(area->needMagic)), std::string::npos);
    const Vec3 before = camera.Position();
    const Vec2 finger = View::ToScreen(price);
    // A finger that goes down on the price and then moves is dragging the map. Moving it 150
    // pixels to the right has to take the camera left by more than half a unit, so the sign may
    // not keep the touch for itself.
    Input::Press(0, finger);
    Frames(2);
    Input::Move(0, finger + Vec2(150, 0));
    Frames(2);
    Input::Release(0);
    EXPECT_LT(camera.Position().x, before.x - 0.5f);
}

TEST_F(LandTest, TheLineThatLeadsNextDoorHidesNeitherThePriceThereNorItsArrow) {
    // Half the arrow's height in world units, since Position() gives its middle.
    constexpr float kHalfArrow = 31 * View::unit;
    player().playerLevel = area->needLevel;
    player().roleLevel = area->needRole;
    const std::string neighbour = "Grid/level" + ToText(player().openMapTypeList.back());
    // With the neighbour closed again, the tap on land 7 leads there, and the arrow hangs under
    // the neighbour's marker.
    player().openMapTypeList.pop_back();
    Tap(LookAtClouds());
    Frames(80);
    const Object &arrow = *Scene::Find(neighbour + "/jianTou"), &tip = *Scene::Find("PrefabUITips");
    const Rect seen = View::ShownNow();
    // The tip is placed in canvas units from the middle of the screen, the arrow in world units.
    // With a tip at 300 that is 100 high, its foot is at 250; for a design height of 1000 and a
    // view 10 high that makes 2.5 units above the view's centre.
    const float tipsFoot = (tip.LocalPosition().y - tip.Size().y / 2) * seen.h / Canvas::designSize.y;
    // The arrow's upper end must stay below the tip's foot, so the text covers neither the arrow
    // nor the price under it.
    EXPECT_LT(arrow.Position().y + kHalfArrow, seen.Centre().y + tipsFoot);

    // The second request comes some 200 frames after the first, and the arrow is looked for
    // another 200 later. What was left of the first showing must not shorten the second.
    Frames(120);
    Tap(LookAtClouds());
    Frames(200);
    EXPECT_NE(Scene::Find(neighbour + "/jianTou"), nullptr) << "who asks again is shown the way as long as before";
}

TEST_F(LandTest, WhatAnAreaCostsDoesntLookOutFromBehindTheCounters) {
    player().nengLiang = area->needMagic - 1;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    const auto sign = Scene::Find("Grid/level" + ToText(area->mapType));
    ASSERT_TRUE(sign);
    // The last pass returns to the open view, so a price that hides but never comes back would be
    // noticed.
    for (bool behind : {false, true, false}) {
        const Vec3 home = GridManager::MiddleOf(area->mapType);
        const Rect seen = View::ShownNow();
        // Lowering the camera by half the view less one brings the land's middle to one unit below
        // the top edge, where the counters are.
        View::Main()->Owner().SetPosition(Vec3(home.XY()) - Vec3(0, behind ? seen.h / 2 - 1 : 0));
        // The alpha is compared exactly with 0 or 1, so any change has to be over by then.
        Frames(90);
        EXPECT_EQ(sign->Find("energy")->Alpha(), behind ? 0 : 1);
    }
}

TEST_F(LandTest, NorDoesTheButtonOfAnAreaBeyondThem) {
    player().nengLiang = area->needMagic;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    Frames(60);
    const auto sign = Scene::Find("Grid/level" + ToText(area->mapType));
    ASSERT_TRUE(sign);
    // Here the land's middle lies 0.01 units above the upper edge, just out of sight. A sign that
    // opens land steps clear of the display while its land is in view, but must not be pulled in
    // from outside.
    View::Main()->Owner().SetPosition(Vec3(GridManager::MiddleOf(area->mapType).XY()) - Vec3(0, View::ShownNow().h / 2 + 0.01f));
    Frames(2);
    Vec3 corners[4];
    sign->Find("open")->Corners(corners);
    // The button's corner has to be at or above the upper edge of the view, so no strip of it
    // hangs into the picture.
    EXPECT_GE(corners[0].y, View::ShownNow().y + View::ShownNow().h);
}

TEST_F(LandTest, ANewLevelPromisesOnlyLandThatIsStillClosed) {
    for (bool open : {false, true}) {
        player().playerLevel = area->needLevel - 1;
        Object* dialog = DialogManager::Open("LevelDialog", "");
        Frames(2);
        EXPECT_EQ(dialog->Find("view/land")->Active(), !open);
        dialog->Destroy();
        Frames(2);
        // Opens the land for the second pass, which builds the same dialog at the same level and
        // must leave the promise out.
        player().openMapTypeList.push_back(area->mapType);
    }
}

TEST_F(LandTest, PromisedLandIsShownOnceWhateverItCosts) {
    // Compares x and y alone, as the camera's depth has nothing to do with where it looks.
    auto shown = [&] { return (View::Main()->Owner().Position() - GridManager::MiddleOf(area->mapType)).XY().Length() < 0.1f; };
    // One short of the price: the view must go there even though the land can't be paid for yet.
    player().nengLiang = area->needMagic - 1;
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    EXPECT_TRUE(PopupQueue::MapCovered()) << "nothing comes by itself while they look there";
    Frames(40);
    EXPECT_TRUE(shown());
    // With the camera moved away, a change of energy must not fetch it back to land that has been
    // shown once.
    View::Main()->Owner().SetPosition({});
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    Frames(40);
    EXPECT_FALSE(shown());
}

TEST_F(LandTest, AFirstOrderLeavesTheViewWithLandThatWaits) {
    ItemCreateManager::Instance()->CreateItemByPosition(ItemIds::littleRed, {});
    Frames(60);
    // The friend's greeting may have several parts. The loop ends when 60 frames pass without
    // another one, so none of them moves the view later on.
    while (auto hello = Scene::Find("StroyDialogNew")) {
        hello->Destroy();
        Frames(60);
    }
    // Without energy the lesson may take the camera away. With enough for the land it must leave
    // the view where it is.
    for (const bool waits : {false, true}) {
        player().nengLiang = waits ? area->needMagic : 0;
        const Vec3 land = GridManager::MiddleOf(area->mapType);
        View::Main()->Owner().SetPosition(land);
        // Set anew in each pass, so the lesson begins from the same state both times.
        GameData::Instance().guidId = OrderLesson::Over;
        OrderLesson::Begin();
        Frames(60);
        EXPECT_EQ((View::Main()->Owner().Position() - land).XY().Length() < 0.1f, waits);
    }
}

// Builds up the board step by step and asks again after each change: a locked orb, a free one,
// three equal ones, and then too few to merge. The last part does the same for orders.
TEST_F(LandTest, WhoNeedsEnergyIsShownSomeToMerge) {
    auto& board = *ItemCreateManager::Instance();
    auto put = [&](const char* orb) { return board.CreateItemByPosition(orb, {}); };
    // Goes the player's way: opens the energy dialog and presses its third button.
    auto merge = [] { DialogManager::Open<NengliangShow>("NengliangShow")->ClickBtnThree(); };
    Object* hidden = put("1900");
    // A limit on its tile puts the orb out of reach, so it must neither be pointed at nor counted
    // for a merge.
    hidden->Get<BaseMoveCtl>()->Tile()->limit = true;
    merge();
    EXPECT_FALSE(hidden->Find("jianTou")) << "it can't be had yet";
    Object* free = put("1910");
    merge();
    EXPECT_TRUE(free->Find("jianTou"));
    Object *three[]{put("1900"), put("1900"), put("1900")}, *large = put("1930");
    merge();
    // Which of the three gets the arrow is left open; it must be one of them and not the larger
    // 1930.
    EXPECT_TRUE(std::ranges::any_of(three, [](const Object* orb) { return bool(orb->Find("jianTou")); }));
    EXPECT_EQ(Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText(), Texts::WithSprites(90271, "1910"));
    // Two free 1900 remain beside the one on the limited tile. That one doesn't count as the
    // third, so nothing merges and the arrow goes to 1930.
    three[0]->Send("DestroyItem");
    merge();
    EXPECT_TRUE(large->Find("jianTou")) << "the largest, where none merge";

    player().openFunList.push_back(PlayInfo::Orders);
    SideButtons::Update();
    auto& orders = GameData::Instance().orderInfoList;
    orders = {std::make_shared<OrderInfo>()};
    // An order leads to its button while it lacks something or is ready. While it is being cooked
    // there is nothing to do, so no arrow may appear.
    for (auto [state, isLed] : {std::pair(OrderInfo::materialNotEnough, true), {OrderInfo::complete, true}, {OrderInfo::inproduction, false}}) {
        orders.front()->state = state;
        // The case that expects no arrow comes last, so the one from the case before must be gone.
        if (auto arrow = Scene::Find("buttonArrow"))
            arrow->Destroy();
        Frames(2);
        Scene::Find<MainUI>()->ShowJianTou();
        EXPECT_EQ(bool(Scene::Find("buttonArrow")), isLed) << state;
    }
}

// Their card leads to the fog each time, and that to the orbs: they saw the same one for ever.
TEST_F(LandTest, WhoAsksForMagicAgainIsShownAnotherOrb) {
    auto& board = *ItemCreateManager::Instance();
    const std::vector<Object*> orbs{board.CreateItemByPosition("1900", {}), board.CreateItemByPosition("1900", {}),
                                    board.CreateItemByPosition("1900", {})};
    LookAtClouds();
    std::set<const Object*> shown;
    for (int times = 0; times < 2; ++times) {
        EXPECT_TRUE(Ways({Way::NextLand()}).Lead());
        EXPECT_TRUE(Scene::Find("Grid/level7")->Find("jianTou"));
        EXPECT_TRUE(NextMagic::LeadToOrbs());
        // Finds out which orb was chosen and removes its arrow, so the second round can't count it
        // again.
        for (Object* orb : orbs)
            if (auto arrow = orb->Find("jianTou")) {
                shown.insert(orb);
                arrow->Destroy();
            }
        Frames(2);
    }
    // A set keeps equal entries once. Had both rounds chosen the same orb, its size would be 1.
    EXPECT_EQ(shown.size(), 2u);
}

// Walks down the order in which help is offered, on one board that changes as it goes. Each
// expectation rests on what was added, removed or set above it, so steps can't be moved or dropped
// singly.
TEST_F(LandTest, WhoLacksMagicIsLedToWhereSomeCanBeHadNow) {
    constexpr const char *kOrders = "orders", *kOak = "item1250", *kOrb = "item1900";
    auto& board = *ItemCreateManager::Instance();
    player().playerLevel = 12;  // from 11 on there is a button for orders
    player().openFunList.push_back(PlayInfo::Orders);
    SideButtons::Update();
    // Removes the other trees that could give magic, so the oak created next is the one that can
    // be chosen.
    for (int kind : {ItemInfo::Felling, ItemInfo::RichTree})
        board.RemoveItemByKindType(kind);
    board.CreateItemByPosition("1250", {});
    // Placing the oak has just added its record at the end of the list. It is kept here to change
    // the oak's state further down.
    const Rec<KanFaStateInfo> oak = KanFaModel::Instance().kanFaList.back();
    board.CreateItemByPosition("1900", {});
    const auto order = std::make_shared<OrderInfo>();
    GameData::Instance().orderInfoList = {order};
    // Asks for help once and says where the arrow went: "orders" for the side button, the item's
    // object name on the board, or an empty string for nowhere. It removes that arrow again, so
    // the next question starts clean.
    const auto isLedTo = []() -> std::string {
        Frames(2);
        while (auto old = Scene::Find("jianTou"))  // as a first order has
            old->Destroy();
        NextMagic::Lead();
        const auto button = Scene::Find("buttonArrow"), arrow = button ? button : Scene::Find("jianTou");
        if (!arrow)
            return "";
        arrow->Destroy();
        return button ? kOrders : arrow->Parent()->Name();
    };
    order->state = OrderInfo::complete;
    EXPECT_EQ(isLedTo(), kOrders) << "a meal is done";
    for (const char* meal : {"2190", "2200"})
        board.CreateItemByPosition(meal, {});
    // Either meal may be chosen first, so the test takes what it gets and expects the other one
    // after covering it.
    const std::string first = isLedTo(), other = first == "item2190" ? "item2200" : "item2190";
    // The clock belongs to the oak but is placed over the chosen meal. An item hidden by it must
    // lose its turn to one that can be seen.
    Object* clock = Layouts::Create("CountTime", board.GetItemByItemId("1250"));
    clock->SetPosition(board.Owner().Find(first)->Position() + Vec3(0, 0.25f));
    EXPECT_EQ(isLedTo(), other) << "a neighbour's clock hangs before the first meal";
    clock->Destroy();
    for (const char* meal : {"2190", "2200"})
        board.RemoveAllItemById(meal);
    // Ties the order to the friend who is item 20. At level 5, where there is no button for
    // orders, the arrow has to go to that friend and not to item 10.
    order->roleId = "20";
    for (const char* one : {"10", "20"})
        board.CreateItemByPosition(one, {});
    player().playerLevel = 5;
    EXPECT_EQ(isLedTo(), "item20") << "to whoever has it, before there is a button";
    player().playerLevel = 12;
    order->state = OrderInfo::materialEnough;
    EXPECT_EQ(isLedTo(), kOrders) << "one can be cooked";
    // The order can give nothing now, so the loose orb is next in line.
    order->state = OrderInfo::materialNotEnough;
    EXPECT_EQ(isLedTo(), kOrb);
    // With the one already there this makes three 1900. Being ready to merge, they win over the
    // single, larger 1920.
    for (const char* orb : {"1900", "1900", "1920"})
        board.CreateItemByPosition(orb, {});
    EXPECT_EQ(isLedTo(), kOrb) << "three make more of it";
    for (const char* orb : {"1900", "1920"})
        board.RemoveAllItemById(orb);
    board.CreateItemByPosition("2485", {});
    // The record of the item just placed is the last in its list. Seven changes mark it as one
    // that has no presents left to give.
    LimitItemModel::Instance().limitItemInfos.back()->changTimes = 7;
    EXPECT_EQ(isLedTo(), "item2485") << "it has given all its presents, and is traded for an orb";
    for (int level : {5, 12}) {
        player().playerLevel = level;
        EXPECT_EQ(isLedTo(), kOak) << "somebody can begin, at level " << level;
    }
    // Without stamina nobody can begin on the oak, and the orders are what remains.
    player().tiLi = 0;
    EXPECT_EQ(isLedTo(), kOrders) << "that takes stamina";
    // Collecting from a full oak needs no stamina, so it is chosen again with none left.
    oak->state = KanFaStateInfo::Done;
    EXPECT_EQ(isLedTo(), kOak) << "it is full";
    player().tiLi = 100;
    oak->state = KanFaStateInfo::Working;
    EXPECT_EQ(isLedTo(), kOrders) << "somebody is there already";
    // Both the oak and the order now have something to give, so the one thing in the way is the
    // missing room.
    oak->state = KanFaStateInfo::Done;
    order->state = OrderInfo::complete;
    // Fills the board: creating returns null when no cell is left, and that ends the loop.
    while (board.CreateItemByPosition("320", {}))
        ;
    player().fufeidaoGuid = 1;  // an island was offered today
    // The answer isn't used, as the arrow looked for is the one that stands in the scene a frame
    // later.
    isLedTo();
    Frames(1);
    ASSERT_TRUE(Scene::Find("jianTou"));
    EXPECT_EQ(Scene::Find("jianTou")->Parent()->Name(), "item320") << "nothing else would find any room";
    EXPECT_TRUE(Scene::Find("Canvas/PrefabUITips")) << "and they are told why";
}

TEST_F(LandTest, ANewFriendIsSeenBeforeTheLandThatTheyOpen) {
    player().nengLiang = area->needMagic;
    // There is energy enough but one friend too few, so the land can't call before the friend
    // comes.
    player().roleLevel = area->needRole - 1;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    Vec3 friends = View::Main()->Owner().Position();
    ++player().roleLevel;
    EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, ItemRows::GetItemInfoById("20"));
    // The view stays with the friend for the 300 frames while the dialog is open, and for 30 more
    // after it has closed. In the 240 that follow it has to leave for the land.
    Frames(300);
    EXPECT_EQ(View::Main()->Owner().Position(), friends);
    Scene::Find("OpenRoleDialog")->Destroy();
    Frames(30);
    EXPECT_EQ(View::Main()->Owner().Position(), friends);
    Frames(240);
    EXPECT_NE(View::Main()->Owner().Position(), friends) << "then the land calls";
}

// Who waits for the last coin of the reward
TEST_F(LandTest, TheNextLandCallsWhenTheNewFriendsStoryHasBeenTold) {
    constexpr int kWakeAlice = 2140;
    player().nengLiang = area->needMagic;
    player().roleLevel = area->needRole - 1;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    // The task is marked as done by hand, so that the event below can complete it together with
    // the friend's arrival and bring its reward and story.
    TaskModel::Instance().CreateTaskInfo(kWakeAlice);
    TaskModel::Instance().taskStateDic.Get(kWakeAlice)->completeTime = 1;
    const Vec3 friends = View::Main()->Owner().Position();
    ++player().roleLevel;
    EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, ItemRows::GetItemInfoById("20"));
    EventManager::dispatchEvent(EventType::COMPLETETASK, int{kWakeAlice});
    Frames(300);
    Scene::Find("OpenRoleDialog")->Send("ClickBtnEvent");
    int frames = 0;
    // Checks the camera in each frame until the story opens, so even a short trip to the land and
    // back would be caught. The wait is limited to 600 frames.
    for (; frames < 600 && !Scene::Find("StroyDialogNew"); ++frames) {
        Frames(1);
        ASSERT_EQ(View::Main()->Owner().Position(), friends) << frames;
    }
    EXPECT_GT(frames, 60);
    // Taps through the story to its end, since the land may call only after that.
    while (auto story = Scene::Find("StroyDialogNew")) {
        Tap(story->Position());
        Frames(30);
    }
    Frames(240);
    EXPECT_NE(View::Main()->Owner().Position(), friends);
}

TEST_F(LandTest, CloudsBesideOpenLandHideNothingOnIt) {
    auto fog = Scene::Find("Grid/fog")->Get<TileMap>();
    // For each open cell, works out how much light passes the clouds drawn over the spot where a
    // thing would stand.
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
        const Cell cell = Cell::Of(key);
        float seen = 1;
        for (const auto& [of, cloud] : fog->CloudsAround({cell})) {
            const Picture& picture = *Pictures::Find(cloud.picture);
            // The cloud's place is meant for the whole picture, but its empty margins have been
            // trimmed. The drawn part therefore has to be scaled by the same factor as the whole.
            const Vec2 stretch{cloud.place.w / picture.size.x, cloud.place.h / picture.size.y}, size = picture.drawn * stretch;
            // trimTop counts from the top while y grows upwards. For a place from 0 to 2 and a
            // picture 100 high the factor is 0.02; with 10 trimmed above and 80 drawn, the lower
            // edge is 2 - 0.2 - 1.6 = 0.2.
            const Vec2 corner{cloud.place.x + picture.trimLeft * stretch.x,
                              cloud.place.y + cloud.place.h - picture.trimTop * stretch.y - size.y};
            const Rect drawn{corner.x, corner.y, size.x, size.y};
            // Clouds over one another multiply. Two with alpha 51 let 0.8 * 0.8 = 0.64 through,
            // which passes; four leave about 0.41, which fails.
            if (drawn.Grown(-0.05f * size.x, 0).Holds(Grid::Stand(cell).XY()))  // its sides are round
                seen *= 1 - float(cloud.color.a) / 255;
        }
        EXPECT_GT(seen, 0.5f) << key;
    }
}

TEST_F(LandTest, TheSightsOfALandLieUnderItsClouds) {
    auto fog = Scene::Find("Grid/fog")->Get<TileMap>();
    std::vector<Cell> sights;
    // These tiles are listed under land 0 and name the land they belong to in tileSubType, so they
    // are easily missed when clouds are laid by mapType alone.
    for (const auto& row : LandRows::MainMapTypeTileDic().at(0))
        if (row->tileSubType == area->mapType)
            sights.push_back(Cell::Of(row->localPos));
    // With an empty list the loops below would check nothing and pass.
    ASSERT_FALSE(sights.empty());
    for (Cell cell : sights)
        EXPECT_TRUE(fog->Has(cell));
    Scene::Find("Grid")->Get<GridManager>()->OpenMapByType(area->mapType);
    for (Cell cell : sights)
        EXPECT_FALSE(fog->Has(cell));
}

TEST_F(LandTest, AnOpenedLandIsPaidOnceAndItsStoryIsToldWhateverHappens) {
    // Enough to pay twice with 5 left over. Paid once it leaves needMagic + 5; a second payment
    // would leave 5 and be noticed.
    player().nengLiang = 2 * area->needMagic + 5;
    int exp = player().curExp;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    Ref<Object> marker = Scene::Find("level7");
    ASSERT_TRUE(marker);
    // Asks three times for the same land, twice through the marker and once through the event,
    // before any frame has passed.
    marker->Send("OnClickEvent");
    marker->Send("OnClickEvent");
    EventManager::dispatchEvent(EventType::OPENMAPTYPE, area);
    EXPECT_EQ(player().nengLiang, area->needMagic + 5);
    EXPECT_EQ(player().curExp, exp + area->addExp);
    EXPECT_TRUE(GridManager::IsOpen(7));
    Frames(2);

    Enter();  // the game was closed before the clouds had gone
    EXPECT_EQ(player().nengLiang, area->needMagic + 5);
    EXPECT_TRUE(GridManager::IsOpen(7));
    // Finds the story that belongs to the opening of land 7 in the table, so the test doesn't
    // depend on its id.
    int story = 0;
    for (const auto& line : StoryRows::listStory())
        if (line->apperaType == "3" && line->apperaCanshu == "7")
            story = line->id;
    ASSERT_NE(story, 0);
    // The restart came before the story could be told, so it has to be waiting in the queue again.
    EXPECT_TRUE(Scene::Find<PopupQueue>()->IsInDlg(MainUI::kStory, story));
}

TEST_F(LandTest, WhereNoPriceCanBeReadTheLandStaysShut) {
    player().nengLiang = 100000;
    const int price = area->needMagic;
    // A price of -1 stands for one that couldn't be read: no marker, and no opening however much
    // energy there is. A price of 0 is a real one, and the land opens for nothing.
    for (bool isKnown : {false, true}) {
        SCOPED_TRACE(isKnown);
        area->needMagic = isKnown ? 0 : -1;
        std::erase(player().openMapTypeList, 7);
        EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
        Frames(2);
        EXPECT_EQ(bool(Scene::Find("Grid/level7")), isKnown);
        // Goes straight to the grid, because without a marker there is nothing to click. The
        // refusal has to come from the opening itself.
        Scene::Find("Grid")->Send("ClickOpenEvent", area);
        EXPECT_EQ(GridManager::IsOpen(7), isKnown) << "what is free opens";
    }
    // Puts the price back, as the row belongs to the tables and not to this test.
    area->needMagic = price;
}

TEST_F(LandTest, ATapTooManyAfterAStoryOpensNone) {
    player().nengLiang = area->needMagic;
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
    Frames(120);
    const Vec3 sign = Scene::Find("Grid/level7/open")->Position();
    Object* story = Object::Create("story", Scene::Find("Canvas"));
    story->SetSize({4000, 4000});
    story->Add<Image>();
    // The story closes at the first tap, so the second one falls on the open button beneath it.
    // Made so soon, it must not buy the land.
    story->Add<Button>().clicked.Listen(story->Get<Image>(), [story] { story->Destroy(); });
    Frames(1);
    Tap(sign);
    Tap(sign);
    EXPECT_FALSE(GridManager::IsOpen(7));
    Frames(60);
    Tap(sign);
    EXPECT_TRUE(GridManager::IsOpen(7)) << "whoever means it";

    auto bar = Scene::Find("PrefabmainPanel")->Find("itemInfo");
    // Puts a thing where the sign was. A further quick tap there was still meant for the sign and
    // may not select what has just appeared.
    ItemCreateManager::Instance()->CreateItemByPosition("60", sign);
    TapAgain(sign);
    EXPECT_FALSE(bar->Active()) << "nothing there could be seen yet";
    Tap(sign);
    EXPECT_TRUE(bar->Active()) << "the next tap means it";
}

// Two wait on the beach until the display has a counter for them.
TEST_F(LandTest, TheFirstWorkersGoToWork) {
    auto waiting = [] { return ItemCreateManager::Instance()->GetItemNumById("2120") + ItemCreateManager::Instance()->GetItemNumById("2121"); };
    // Closes land 2 first, so that opening it brings its two workers to the beach.
    std::erase(player().openMapTypeList, 2);
    Scene::Find("Grid")->Get<GridManager>()->OpenMapByType(2);
    EXPECT_EQ(waiting(), 2);
    // The function is opened without the scene hearing of it, as if the game had ended right then.
    // The next start has to send the workers off.
    GameData::Instance().playInfoCtl.AddOpenFun(5);
    Enter();
    EXPECT_EQ(waiting(), 0) << "also when the game was closed at that moment";
}

TEST_F(LandTest, AStatuesWishWaitsUntilItsLandIsOpen) {
    constexpr int kLand = 13, kShip = 30800;
    StoriesHeard heard;
    GameData::Instance().updateTuJianReward("790", 1, {});
    // The statue has been made while its land is closed, so its story must be held back, also when
    // a different land opens.
    Stories::ItemMade("790");
    Stories::LandOpened(kLand - 1);
    EXPECT_EQ(std::ranges::count(heard.stories, kShip), 0);
    // The land goes into the open list before LandOpened is called, which asks for what has been
    // waiting for it.
    player().openMapTypeList.push_back(kLand);
    Stories::LandOpened(kLand);
    EXPECT_EQ(std::ranges::count(heard.stories, kShip), 1);
    EXPECT_NE(heard.stories.back(), kShip) << "the land's own is told first, and the queue begins with its last";
}

TEST_F(LandTest, AnOpenedLandTellsOfWhatLiesOnIt) {
    constexpr int kOpenLand = 7010;
    TaskModel::Instance().CreateTaskInfo(kOpenLand);
    StoriesHeard heard;
    player().nengLiang = area->needMagic;
    std::string chest;
    // Puts a chest into the table's row of the first tile that holds nothing and where isMove
    // isn't 1. Opening the land then lays it out like any other thing.
    for (const auto& row : LandRows::MainMapTypeTileDic().at(area->mapType))
        if (row->isMove != 1 && row->itemId.empty() && chest.empty()) {
            row->itemId = "1720";
            chest = row->localPos;
        }
    ASSERT_FALSE(chest.empty());
    bool mayPraise = true;
    // Looks at the moment when the task's hook is called: the map has to count as covered already,
    // or praise would come up over the new land.
    Hooks::newbieTask.Add(&heard, [&](int, int) { mayPraise = !PopupQueue::MapCovered(); });
    Scene::Find<MapOpen>()->ClickOpenEvent(area);
    EXPECT_FALSE(mayPraise) << "whatever the player has done with it is told later";
    EXPECT_EQ(TaskModel::Instance().taskStateDic[kOpenLand]->completeTime, 1) << "it was asked for";
    // Still silent after 140 frames; the chest's story must have come once by 200.
    Frames(140);
    EXPECT_TRUE(heard.stories.empty()) << "the player has a look first";
    Frames(60);
    EXPECT_EQ(std::ranges::count(heard.stories, 32), 1) << "of the chest";
}

TEST_F(LandTest, TheNextAreaCallsWhenTheNewOneHasBeenSeen) {
    auto called = [](int type) { return (View::Main()->Owner().Position() - GridManager::MiddleOf(type)).Length() < 3; };
    // Goes back to the start of the game with one land open. The energy would pay for land 3 as
    // well, so only the waiting can hold its call back.
    player().openMapTypeList = {1};
    player().storyList = {30, 31, 32, 33, 34};
    player().playerLevel = 4;
    player().nengLiang = 10000;
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    GameData::Instance().openYunNum = 0;
    View::Main()->Owner().SetPosition(Vec3(GridManager::MiddleOf(2).XY()));
    Scene::Find<MapOpen>()->ClickOpenEvent(LandRows::GetMainUnLock(2));
    // Within 60 frames the view must still be on land 2, and land 3 may not show its button yet.
    Frames(60);
    EXPECT_TRUE(called(2));
    EXPECT_FALSE(Scene::Find("Grid/level3/open"));
}

TEST_F(LandTest, TheLessonAboutTreesFollowsTheFirstFogAlsoWhileTheFirstOrbLies) {
    constexpr int kFirstOrb = 1, kFirstTrees = 3;  // the lessons' numbers
    player().openMapTypeList = {1};
    player().playerLevel = 2;
    // The first orb's lesson is still running when the land opens. It has to give way to the
    // lesson about trees and not hold it up.
    GameData::Instance().guidId = kFirstOrb;
    Scene::Find<MapOpen>()->ClickOpenEvent(LandRows::GetMainUnLock(2));
    EXPECT_EQ(GameData::Instance().guidId, kFirstTrees);
}

TEST_F(LandTest, WhatOneLandHasCostIsMissingForTheOthersAtOnce) {
    player().openMapTypeList.push_back(area->mapType);
    player().playerLevel = 8;
    // 300 is enough for either land alone. Land 9 takes 250 of it, and the 50 left are too few for
    // land 8, which costs 100.
    player().nengLiang = 300;
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    auto other = Scene::Find("Grid/level8");
    ASSERT_TRUE(other && other->Find("open")->Active());
    Scene::Find<MapOpen>()->ClickOpenEvent(LandRows::GetMainUnLock(9));
    // No frame passes between opening and checking, so the other marker must be updated by the
    // opening itself.
    EXPECT_FALSE(other->Find("open")->Active()) << "it would not answer";
    EXPECT_EQ(other->At<Label>("energy/bar/text").GetText(), "50/100");
}

TEST_F(LandTest, MarkersOfNeighboursNeverCoverEachOther) {
    // Little energy and a high level bring several neighbouring markers up at once, each with its
    // price.
    player().playerLevel = 9;
    player().roleLevel = 9;
    player().nengLiang = 10;
    for (const auto& other : LandRows::mainUnLockList())
        if (other->needLevel < 9)
            player().openMapTypeList.push_back(other->mapType);
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    std::vector<Object*> markers;
    for (const auto& land : LandRows::mainUnLockList())
        if (auto marker = Scene::Find("Grid/level" + ToText(land->mapType)))
            markers.push_back(marker);
    // With fewer than two markers there would be no pair to compare.
    ASSERT_GE(markers.size(), 2u);
    // A marker is called "level" and its land's number, so cutting off five letters turns "level8"
    // into 8.
    Vec3 home = GridManager::MiddleOf(ToInt(markers[0]->Name().substr(5)));
    // Looks from 13 by 9 places around the first marker, because markers move with the view and
    // may meet at some of them.
    for (float x = -9; x <= 9; x += 1.5f)
        for (float y = -6; y <= 6; y += 1.5f) {
            View::Main()->Owner().SetPosition(home + Vec3(x, y));
            Frames(1);
            for (size_t i = 0; i < markers.size(); ++i)
                for (size_t j = 0; j < i; ++j) {
                    // In canvas units, two markers are clear of each other when they are more than
                    // 190 apart sideways or 60 up and down. A pair 100 and 70 apart passes, one
                    // 100 and 50 apart fails.
                    Vec3 apart = (markers[i]->Position() - markers[j]->Position()) * (1 / View::unit);
                    EXPECT_TRUE(std::abs(apart.x) > 190 || std::abs(apart.y) > 60) << x << " " << y << markers[i]->Name() << markers[j]->Name();
                }
        }
}

TEST_F(LandTest, AnIslandIsPaidOnceAndStaysThePlayers) {
    constexpr int kClover = 25, kLantern = 27;
    auto keeper = [](int type) { return Scene::Find("isle" + ToText(type)); };
    auto& tables = GameModelManager::Instance();
    Rec<MapUnLockInfo> isle = tables.GetMainUnLock(kClover);
    // One level short, the keeper may not open the shop; at the level itself he does.
    player().playerLevel = isle->needLevel - 1;
    auto gate = keeper(kClover);
    ASSERT_TRUE(gate);
    gate->Send("OnMouseClickEvent");
    EXPECT_EQ(Scene::Find("BuyLandDialog"), nullptr) << "not yet";
    player().playerLevel = isle->needLevel;
    gate->Send("OnMouseClickEvent");
    auto dialog = Scene::Find<BuyLandDiaLog>();
    ASSERT_NE(dialog, nullptr);
    // One gem too few must leave the island closed, and the dialog stays for the next try.
    player().zuanShi = isle->needGem - 1;
    dialog->ClickBuyBtn();
    EXPECT_FALSE(GridManager::IsOpen(kClover));
    // One purchase leaves needGem + 1. The click 15 frames after the confirmation would bring that
    // down to 1 if it were charged as well.
    player().zuanShi = 2 * isle->needGem + 1;
    dialog->ClickBuyBtn();
    Scene::Find<CostDiamond>()->ClickBuyBtn();
    Frames(15);
    dialog->ClickBuyBtn();
    EXPECT_EQ(player().zuanShi, isle->needGem + 1) << "it is on its way, and paid";
    EXPECT_FALSE(GridManager::IsOpen(kClover)) << "its clouds lift when one sees it";
    Frames(60);
    EXPECT_TRUE(GridManager::IsOpen(kClover));
    player().playerLevel = 5;  // they have a button now
    SideButtons::Update();
    auto marksSettings = [] { return SideButtons::Of("SetBtn")->Find("redPoint")->Active(); };
    EXPECT_TRUE(marksSettings()) << "there is something new to choose";
    DialogManager::Open("HelpDropDlg");
    Frames(2);
    EXPECT_FALSE(marksSettings()) << "seen";
    Frames(1);
    Enter();
    EXPECT_TRUE(GridManager::IsOpen(kClover));
    EXPECT_EQ(keeper(kClover), nullptr);
    // After the restart, the island's tiles must hold the things that the table lists for them.
    for (const auto& row : tables.MainMapTypeTileDic().at(kClover))
        EXPECT_EQ(GlobalManager::mainMapCtl().GetMapTileInfoByLocal(row->localPos)->itemId, row->itemId);

    // Bought elsewhere, or before the game was closed: it opens as soon as the map is there.
    GameData::Instance().playInfoCtl.AddBuyLandType(kLantern);
    Frames(1);
    Enter();
    EXPECT_TRUE(GridManager::IsOpen(kLantern));
    // The keeper of an island that opens by itself stays for a moment, so he is looked for after a
    // while and not at once.
    Frames(150);
    EXPECT_EQ(keeper(kLantern), nullptr) << "he has been glad, and is gone";
}

TEST_F(LandTest, AnIslandIsSoldOnlyForThePriceThatPlayersRead) {
    constexpr int kLantern = 27;
    // Works on a copy, so the changed price below doesn't reach the table.
    auto isle = std::make_shared<MapUnLockInfo>(*GameModelManager::Instance().GetMainUnLock(kLantern));
    auto isSold = [&] {
        auto dialog = DialogManager::Open<BuyLandDiaLog>("BuyLandDialog");
        dialog->OpenUpDateDlg(isle);
        return dialog->Owner().Find("view/shore/board/moneyBtn")->Active();
    };
    EXPECT_TRUE(isSold());
    // This differs from the price that players are shown, so the button for buying must not
    // appear.
    isle->needMoney = 1.99f;
    EXPECT_FALSE(isSold());
}

TEST_F(LandTest, ThingsLandOnTheIslandThatThePlayerChooses) {
    constexpr int kClover = 25, kCoins = 2;
    GameData::Instance().playInfoCtl.AddBuyLandType(kClover);
    Frames(1);
    Enter();
    // Drops coins at the origin, notes the tile they took, and removes them again so the next call
    // finds the same room. The result is the island's number if that tile is on it, and 0
    // otherwise.
    auto whereCoinsLand = [] {
        Object* coins = ItemCreateManager::Instance()->CreateItemByPosition("1970", Grid::Centre({0, 0}));
        std::string cell = coins->Get<BaseMoveCtl>()->Tile()->localPos;
        coins->Send("DestroyItem");
        return LandRows::GetMapTileInfoByTypePos(kClover, cell) ? kClover : 0;
    };
    EXPECT_EQ(whereCoinsLand(), 0);
    Object* dialog = DialogManager::Open("HelpDropDlg");
    Frames(60);
    // Passes over the middle of the window and lets frames run between the moves, so the dialog
    // sees a real drag and not a jump.
    auto drag = [&](const std::string& from, const std::string& to) {
        Input::Press(0, View::ToScreen(dialog->Find("view/" + from)->Position()));
        Frames(2);
        Input::Move(0, Window::Size() / 2);
        Frames(2);
        Input::Move(0, View::ToScreen(dialog->Find("view/" + to)->Position()));
        Frames(2);
        Input::Release(0);
        Frames(20);
    };
    Tap(dialog->Find("view/groups/5")->Position());
    auto told = dialog->Find("view/rewardTips");
    EXPECT_TRUE(told->Active());
    // Measures how far the tip reaches to the left of the dialog's middle. A tip 300 wide at -200
    // reaches 350, which fits into a dialog 800 wide with its 400 on either side.
    EXPECT_LT(told->Size().x / 2 - told->LocalPosition().x, told->Parent()->Size().x / 2) << "within the dialog";
    drag("groups/" + ToText(kCoins), "1_2");
    // The place "1_2" is the second of the first row, and index 1 in the saved list.
    EXPECT_EQ(HelpDropSaveInfo::Load().At(1), kCoins);
    EXPECT_EQ(whereCoinsLand(), kClover);
    drag("groups/3", "1_1");
    // The list was {3, 2, 0} before. Dropping one filled place on another swaps them, so neither
    // group is lost.
    drag("1_2", "1_1");
    EXPECT_EQ(HelpDropSaveInfo::Load().typeList1, (std::vector<int>{kCoins, 3, 0})) << "they change places";
    // Dropping it back among the groups empties the place and leaves {0, 3, 0}, the state from
    // which the two fingers start below.
    drag("1_1", "groups/5");
    EXPECT_EQ(whereCoinsLand(), 0) << "taken back";

    // The other thumb lets go first.
    for (auto [finger, group] : {std::pair(0, "groups/2"), {1, "groups/4"}}) {
        // Both fingers are down at once, finger 0 on group 2 and finger 1 on group 4. Finger 1
        // lets go first, over 1_1, and must put nothing there; finger 0 still holds the coins and
        // puts them into 1_3.
        Input::Press(finger, View::ToScreen(dialog->Find("view/" + std::string(group))->Position()));
        Frames(2);
        Input::Move(finger, Window::Size() / 2);
        Frames(2);
    }
    for (auto [finger, place] : {std::pair(1, "1_1"), {0, "1_3"}}) {
        Input::Move(finger, View::ToScreen(dialog->Find("view/" + std::string(place))->Position()));
        Frames(2);
        Input::Release(finger);
        Frames(20);
    }
    EXPECT_EQ(HelpDropSaveInfo::Load().typeList1, (std::vector<int>{0, 3, kCoins})) << "a group has one place";
    // The unknown group 99 is read as an empty place, the known 3 keeps its position, and the
    // short list is filled up to three places.
    Store::SetText("HelpDropSaveInfo", R"({"typeList1":[99,3]})");
    EXPECT_EQ(HelpDropSaveInfo::Load().typeList1, (std::vector<int>{0, 3, 0})) << "a group that there isn't any more";
}

TEST_F(LandTest, OpenLandGetsTheBuildingsThatAnUpdateAdds) {
    constexpr const char *kStatue = "390", *kPlace = "7,-3,0", *kOther = "1960";
    GameData::Instance().playInfo.Save();
    Enter();
    Frames(60);
    auto& map = GlobalManager::mainMapCtl();
    auto& board = *ItemCreateManager::Instance();
    ASSERT_TRUE(map.GetMapTileInfoByLocal(kPlace));
    ASSERT_EQ(map.GetMapTileInfoByLocal(kPlace)->itemId, kStatue);
    // Makes the map look as if it came from before the statue existed: the statue goes, and the
    // tiles of its square are emptied and handed back to the map.
    board.GetItemByItemId(kStatue)->Send("DestroyItem");
    for (Cell cell : BaseMoveCtl::Square(Cell::Of(kPlace))) {
        auto tile = map.GetMapTileInfoByLocal(cell.Key());
        tile->ResetToEmpty();
        map.UpdateMapInfo(tile);
    }
    size_t others = board.GetItemListByItemId(kOther).size();
    // Something else now lies where the statue belongs. It has to be moved aside and not lost.
    board.CreateItemByIdLocal(kOther, kPlace);
    Frames(60);
    // The first start has to add the statue. The second has to find it there, without adding
    // another or moving the other thing again.
    for (int start = 0; start < 2; ++start) {
        Enter();
        Frames(60);
        EXPECT_EQ(map.GetMapTileInfoByLocal(kPlace)->itemId, kStatue);
        // A large building holds its whole square, so each of those tiles must carry its id, not
        // just the one it stands on.
        for (Cell cell : BaseMoveCtl::Square(Cell::Of(kPlace)))
            EXPECT_EQ(map.GetMapTileInfoByLocal(cell.Key())->flagItemId, kStatue);
        EXPECT_EQ(ItemCreateManager::Instance()->GetItemListByItemId(kStatue).size(), 1u);
        EXPECT_EQ(ItemCreateManager::Instance()->GetItemListByItemId(kOther).size(), others + 1) << "what lay there has moved";
    }
}

TEST_F(LandTest, AFieldThatHasBeenClearedAwayStaysAway) {
    GameData::Instance().playInfo.Save();
    // Starts the game anew before it looks, so the answer comes from the saved state.
    auto field = [] {
        Enter();
        Frames(60);
        return ItemCreateManager::Instance()->GetItemByItemId("850");
    };
    ASSERT_TRUE(field());
    // The player's own clearing must hold after a restart, unlike a building that the map has
    // never had.
    ItemCreateManager::Instance()->RemoveItemById("850");
    Frames(10);
    EXPECT_FALSE(field());
}

TEST_F(LandTest, TheBackKeyClosesWhatIsOnTop) {
    // Nothing has been opened yet, and the key has to put up with that.
    BackKey::Press();
    Object* thing = ItemCreateManager::Instance()->CreateItemByPosition("60", {});
    ASSERT_TRUE(ItemPanel::Toggle("MagnetUI", thing));
    Object* below = DialogManager::Open("SettingDlg");
    ASSERT_NE(below, nullptr);
    Frames(60);
    // The dialog was opened over the panel, so it goes first and the panel stays until the next
    // press.
    BackKey::Press();
    Frames(60);
    EXPECT_FALSE(DialogManager::IsOpen("SettingDlg"));
    EXPECT_TRUE(ItemPanel::IsOpen(thing));
    BackKey::Press();
    EXPECT_FALSE(ItemPanel::IsOpen(thing));
    DialogManager::Call("OpenFindFaultDlg", 1);
    Frames(60);
    ASSERT_TRUE(Scene::Find("FindFaultDlg"));
    BackKey::Press();
    Frames(60);
    EXPECT_FALSE(Scene::Find("FindFaultDlg")) << "the gallery's hall has a way home";
    auto drawer = Scene::Find<SideColumn>();
    ASSERT_TRUE(drawer);
    // Enough functions fill the column beyond its places, and then the drawer can be opened and
    // has something for the key to close.
    for (int function = 1; function <= 19; ++function)  // more than there are places
        GameData::Instance().playInfoCtl.AddOpenFun(function);
    Frames(120);
    drawer->Toggle();
    ASSERT_TRUE(drawer->IsOpen());
    BackKey::Press();
    EXPECT_FALSE(drawer->IsOpen());
}
