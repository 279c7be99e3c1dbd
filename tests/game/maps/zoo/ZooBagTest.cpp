/*
 * Carries animals and decorations between the board, the bag, the store and the airships, with
 * simulated fingers and through the panels, and checks that each ends up in the right place.
 * ZooBagTest prepares a zoo whose buttons are shown and turns cells and widgets into points on the
 * screen for Drag. ZooFingersTest adds a known stock of things and counts them wherever they can
 * be, so that long random runs can be compared with the start. Many checks are repeated after
 * Enter, which stands for a kill and a restart, since memory and save have to agree.
 */
#include "ZooVisit.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/world/Grid.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooDropButton.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZooSidePanel.h"
#include "tests/game/play/Readable.h"

namespace {
// With a finger, the bag's and the decorations' panels, and a player who may be killed
class ZooBagTest : public ZooVisit {
protected:
    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
        // The level and the room are set before the event is sent, because the buttons appear in
        // answer to it.
        Zoo()._level = 9;
        Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig("4015"));
        EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);  // the buttons come
        Look();
    }
    void Look() const {
        // Points on the screen depend on the camera. It has to stand still over the cells before
        // On works out where a finger goes.
        Scene::Find<GameCameraCtl>()->ShowPlace(Grid::Centre(place));
        Frames(30);
    }
    static Object& Panel(const char* name) { return *Scene::Find(name); }
    static Object* Open(const char* name) {
        Object* panel = BasePanel::Open(name);
        Frames(60);
        return panel;
    }
    static auto List(const char* panel) { return Panel(panel).At<ScrollView>("view/list").Content()->Children(); }
    static std::vector<std::string> Shown(const char* panel, const char* part) {
        std::vector<std::string> texts;
        for (Object* cell : List(panel))
            texts.push_back(cell->At<Label>(part).GetText());
        return texts;
    }
    static void Tap(Object* button) {
        button->Get<Button>()->Click();
        Frames(2);
    }
    static Vec2 On(Cell cell) { return View::ToScreen(Grid::Centre(cell)); }
    static Vec2 On(const Object& widget) { return View::ToScreen(widget.Position()); }
    static void Drag(Vec2 from, Vec2 to) {
        Input::Press(0, from);
        Frames(3);
        // The finger moves in four equal steps with frames between them, so the game sees a drag
        // and not a jump. The 60 frames after the release let whatever flies arrive.
        for (int step = 1; step <= 4; ++step) {
            Input::Move(0, from + (to - from) * (float(step) / 4));
            Frames(2);
        }
        Input::Release(0);
        Frames(60);
    }
    const Cell place{-3, -5}, other{-5, -5}, third{-4, -5};
};
}

TEST_F(ZooBagTest, AnAirshipShowsWhatIsStillOnBoard) {
    constexpr int kFountain = 5280;
    // The ship is sent before Enter, so the new scene finds it among the saved cargo. The board is
    // then filled to the last cell, which leaves no room for the animal on board.
    ZooCargo::Send({4011, kFountain, kFountain}, {-1, -1.5f}, true);
    Enter();
    Settle(4);
    while (Map().hasIdleTile())
        Board().CreateItemByItemId("5283", Cell{-3, -3}.Key(), {});
    const Object& ship = Scene::Find<FeiJIItem>()->Owner();
    Scene::Find<GameCameraCtl>()->ShowPlace(ship.Position());
    Frames(30);
    EXPECT_TRUE(ship.Find("view/count")->Active());
    Input::Press(0, View::ToScreen(ship.Position() + Vec3(0, 0.5f)));
    Frames(2);
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(Zoo()._airList.begin()->second, std::vector{4011}) << "the fountains need no room";
    EXPECT_FALSE(ship.Find("view/count")->Active());
}

// Whoever else is out there, as far away as can be
TEST_F(ZooBagTest, TheLessonAboutTheBagEndsWithSomebodyInIt) {
    constexpr const char* kLesson = "zooBagGuide";
    constexpr int kPutsBack = 2;
    // The lesson starts at its second step, the one in which somebody is put into the bag.
    Store::SetInt(kLesson, kPutsBack);
    auto away = [this](const auto& tile) { return (Grid::Centre(Cell::Of(tile->localPos)) - Grid::Centre(place)).Length(); };
    // One animal goes to the free cell farthest from the place in view, the other stands in view
    // and is the one to be carried.
    Put("4411", Cell::Of(std::ranges::max(Map().idleList, {}, away)->localPos));
    Put("4411", place);
    ZooBagButton::comes();
    Frames(60);
    ASSERT_TRUE(Scene::Find("guideMask"));
    TakePicture("baglesson");
    // Carrying the animal to another cell must leave both the step and the mask as they are; only
    // the drag onto the button ends the lesson.
    Drag(On(place), On(other));
    Frames(30);
    EXPECT_EQ(Store::Int(kLesson), kPutsBack);
    auto mask = Scene::Find("guideMask");
    ASSERT_TRUE(mask) << "to carry somebody about isn't enough";
    EXPECT_EQ(mask->Alpha(), 1);
    Drag(On(other), On(*Scene::Find("bagBtn")));
    EXPECT_EQ(Zoo()._bagList, std::vector{4411});
    EXPECT_GT(Store::Int(kLesson), kPutsBack);
    EXPECT_FALSE(Scene::Find("guideMask"));
}

TEST_F(ZooBagTest, TheHandPointsToTheOneCellThatIsFree) {
    while (Map().ManyCellsLeft() > 0)
        ASSERT_TRUE(Board().CreateItemByItemId("3480", place.Key(), {}));
    // The board is full at this point, and taking one item away leaves exactly one free cell.
    Board().GetItemByLoacl(other)->Send("DestroyItem");
    Frames(30);
    Zoo()._bagList = {4411};
    Store::SetInt("zooBagGuide", 1);
    ZooBagButton::comes();
    Frames(60);
    Tap(Scene::Find("ui/bagBtn"));
    Frames(60);
    Tap(List("ZooWarehousePanel")[0]);
    // The hand moves, so its closest approach over 240 frames counts. The start value of 100 makes
    // the check fail if no hand is ever seen.
    float nearest = 100;
    for (int frame = 0; frame < 240; ++frame) {
        Frames(1);
        if (auto hand = Scene::Find("guideMask/hand"); hand && hand->Active())
            nearest = std::min(nearest, (hand->Position() - Grid::Centre(other)).XY().Length());
    }
    EXPECT_LT(nearest, 0.1f);
}

TEST_F(ZooBagTest, AnimalsAreDroppedOntoTheButton) {
    Put("4013", place);
    Put("5281", other);
    const Object& bag = *Scene::Find("bagBtn");
    Drag(On(other), On(bag));
    EXPECT_EQ(At(other), "5281") << "only animals";
    // The bag is filled up to its capacity, whatever that is at this level, so the next animal has
    // to return to its cell.
    Zoo()._bagList.assign(size_t(Zoo().CountBagCapacity()), 4011);
    Drag(On(place), On(bag));
    EXPECT_EQ(At(place), "4013") << "the bag is full";
    Zoo()._bagList.clear();
    Drag(On(place), On(bag));
    Drag(On(other), On(*Scene::Find("decorateBtn")));
    // The first round checks what is in memory, the second what came back from the save.
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(Zoo()._bagList, std::vector{4013});
        EXPECT_EQ(Zoo()._decorateList.Get(5281), 1);
        EXPECT_EQ(At(place) + At(other), "");
        Enter();
    }
}

TEST_F(ZooBagTest, ThePanelShowsFamiliesAndLetsAnimalsOutAndIn) {
    Zoo()._bagList = {4011, 4813, 4013, 4021, 4011, 4022};
    Open("ZooWarehousePanel");
    using Texts = std::vector<std::string>;
    // The first cell counts all six animals. The families follow: 4011, 4011 and 4013 make three,
    // 4021 and 4022 make two, and 4813 is alone.
    EXPECT_EQ(Shown("ZooWarehousePanel", "num"), (Texts{"×6", "×3", "×2", "×1"})) << "as the levels bring them";
    Panel("ZooWarehousePanel").Send("ChooseOrder", 1);
    EXPECT_EQ(Shown("ZooWarehousePanel", "num"), (Texts{"×6", "×1", "×3", "×2"})) << "the rarest first";
    EXPECT_EQ(Zoo()._bagOrderType, 1);
    TakePicture("zoobag-families");

    Tap(List("ZooWarehousePanel")[2]);
    ASSERT_EQ(List("ZooWarehousePanel").size(), 3u);
    TakePicture("zoobag-rabbits");
    Put("4012", other);
    // The first cell of this family holds 4013, although a 4011 came into the bag before it. The
    // cell is looked up on each call, as the list changes.
    auto oldest = [] { return On(*List("ZooWarehousePanel")[0]->Find("icon")); };
    Drag(oldest(), On(other));
    EXPECT_EQ(Zoo()._bagList.size(), 6u) << "that cell is taken";
    Put("4021", third);
    Input::Press(0, oldest());
    Frames(3);
    Input::Move(0, On(place));
    Frames(3);
    // While the first finger still holds the animal, a second one taps another animal on the
    // board. The list must keep its three cells.
    Input::Press(1, On(third));
    Frames(3);
    Input::Release(1);
    Frames(3);
    EXPECT_EQ(List("ZooWarehousePanel").size(), 3u) << "the other hand turns no page meanwhile";
    Input::Release(0);
    Frames(60);
    EXPECT_EQ(At(place), "4013");
    EXPECT_EQ(Zoo()._bagList, (std::vector{4011, 4813, 4021, 4011, 4022}));
    // An animal dropped on the open panel goes into the bag. It joins the end of the saved list,
    // and the family shown is back to three.
    Drag(On(other), On(*Panel("ZooWarehousePanel").Find("view")));
    EXPECT_EQ(At(other), "");
    EXPECT_EQ(List("ZooWarehousePanel").size(), 3u);
    Enter();
    EXPECT_EQ(Zoo()._bagList, (std::vector{4011, 4813, 4021, 4011, 4022, 4012}));
    EXPECT_EQ(At(place), "4013");
}

TEST_F(ZooBagTest, MoreRoomCostsALittleMoreEachFourthTime) {
    auto& profile = *GameData::Instance().playInfo;
    profile.zuanShi = 1100;
    int before = Zoo().CountBagCapacity();
    // Four purchases at 200 take 1100 down to 300, and the fifth costs 250, which leaves 50. The
    // five together add 20 places.
    for (int left : {900, 700, 500, 300, 50}) {
        Object* panel = Open("ZooBagPlacePanel");
        Tap(panel->Find("view/buyBtn"));
        Frames(60);
        Tap(Scene::Find("CostDiamond/view/goldbtn"));
        Frames(60);
        EXPECT_EQ(profile.zuanShi, left);
    }
    EXPECT_EQ(Zoo().CountBagCapacity(), before + 20);
    Zoo()._buyBagCapacity = 300;
    EXPECT_FALSE(BasePanel::Open("ZooBagPlacePanel")) << "it can't grow any further";
}

TEST_F(ZooBagTest, SmallDecorationsFlyAndLargeOnesTakeTheirPlace) {
    Zoo()._decorateList[5281] = 2;
    Zoo()._decorateList[5301] = 1;
    Open("ZooDecoratePanel");
    TakePicture("zoodecorations");
    Object* panel = &Panel("ZooDecoratePanel");
    auto choose = [&](const char* id) { Tap(panel->At<ScrollView>("view/list").Content()->Find(id)); };
    choose("5281");
    // Two are in store, so the third tap finds none. It may neither take the number below zero nor
    // send another one off, which the sum of the cargo below confirms.
    for (int left : {1, 0, 0}) {
        Tap(panel->Find("view/message/buttons/deployBtn"));
        EXPECT_EQ(Zoo()._decorateList.Get(5281), left);
    }
    size_t onTheWay = 0;
    for (const auto& [key, cargo] : Zoo()._airList)
        onTheWay += cargo.size();
    EXPECT_EQ(onTheWay, 2u);

    const Cell bed{-4, -1};
    ASSERT_EQ(At(bed), "5280");
    // The same swap is refused first and accepted afterwards. The refusal must leave the new bed
    // in store, or there would be nothing to choose in the second round.
    for (const char* answer : {"no", "yes"}) {
        if (!panel || !Scene::Find("ZooDecoratePanel"))
            panel = Open("ZooDecoratePanel");
        panel->Send("ChooseType", 1);
        Frames(2);
        choose("5301");
        Tap(panel->Find("view/message/buttons/deployBtn"));
        Frames(60);
        ASSERT_TRUE(ZooSidePanel::IsShown());
        TakePicture(std::string("zoostoreroom-") + answer);
        EXPECT_EQ(At(bed), "5280") << "one only sees how it would look";
        Tap(Panel("ZooStoragePanel").Find(std::string("swap/") + answer));
        Frames(60);
        EXPECT_FALSE(ZooSidePanel::IsShown());
    }
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(At(bed), "5301");
        // The bed covers more than the cell it was found at, and this other cell must carry the
        // new id, too.
        EXPECT_EQ(Map().GetMapTileInfoByLocal(Cell{-5, -2}.Key())->flagItemId, "5301");
        EXPECT_EQ(Zoo()._decorateList.Get(5301), 0);
        // The old bed isn't lost in the swap but goes into the store.
        EXPECT_EQ(Zoo()._decorateList.Get(5280), 1);
        Enter();
    }
}

TEST_F(ZooBagTest, EveryLanguageHasRoomOnEveryScreen) {
    Zoo()._bagList = {4011, 4813, 4013, 4021, 4011, 4022, 4433, 4063, 4073};
    Zoo()._decorateList[5281] = 2;
    Zoo()._decorateList[5301] = 1;
    Zoo()._shopGoods = {{}, {}};
    Zoo()._shopGoods[0][5281] = 0;
    auto bed = Ref(Board().GetItemByItemId("5280")->Get<ZooPrefabItem>());
    // Three widths, ten languages and four panels give 120 combinations, and SCOPED_TRACE names
    // the one that fails.
    for (int width : {1000, 1334, 1624}) {
        Window::Resize(width, 750);
        Frames(2);
        for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
            Speak(language);
            struct { const char* name; Value data; } panels[] = {{"ZooWarehousePanel", {}}, {"ZooBagPlacePanel", {}}, {"ZooDecoratePanel", {}},
                                                                 {"ZooStoragePanel", std::pair(bed, std::string("5301"))}};
            for (const auto& panel : panels) {
                SCOPED_TRACE(std::string(language) + " " + panel.name + " " + ToText(width));
                Object* shown = BasePanel::Open(panel.name, panel.data);
                Frames(60);
                LooksRight(*shown);
                TakePicture(std::string(panel.name) + language + ToText(width));
                shown->Destroy();
                Frames(2);
            }
        }
    }
    // The language and the window are shared by the whole program, so they are set back for the
    // tests that follow.
    Speak("en");
    Window::Resize(1334, 750);
}

namespace {
class ZooFingersTest : public ZooBagTest {
protected:
    using Things = std::map<std::string, int>;

    void SetUp() override {
        ZooBagTest::SetUp();
        auto& tables = GameModelManager::Instance();
        for (const auto& area : tables.GetZooMapUnLockList())
            Zoo().SetHandbookInfo(ToText(area->unLocalAnimal), 1);
        for (const auto& level : tables.ZooLevelInfo())
            Zoo().AddActiveAnimalType(level->unlock);  // nobody new is introduced meanwhile, and no land opens
        Enter();
        // Destroying an item changes m_openDic, so the loop runs over a copy of it.
        for (const auto& [cell, tile] : std::map(Map().m_openDic.begin(), Map().m_openDic.end()))
            if (tables.ZooZooInfo().Has(ToInt(tile->itemId)))
                Board().GetItemByLocal(cell)->Send("DestroyItem");
        // These are the cells that are free in a square of six by six, after the animals have
        // gone. Fingers use the same list later on.
        for (int x = -6; x <= -1; ++x)
            for (int y = -5; y <= 0; ++y)
                if (Map().IsInIdleList(Cell{x, y}.Key()) >= 0)
                    cells.push_back({x, y});
        // Seven kinds, two of each, take the first 14 cells of the list.
        size_t free = 0;
        for (const char* kind : {"4011", "4012", "4013", "4411", "4813", "5281", "5290"})
            for (int i = 0; i < 2; ++i)
                Put(kind, cells[free++]);
        Zoo().SetDecorateList(5301, 1);
    }
    // On the board, in the bag, in store and on their way
    static Things Count() {
        // A thing may be in one of five places, and moving it from one to another leaves the sums
        // the same. A new place where things can wait has to be added here.
        auto& tables = GameModelManager::Instance();
        Things things;
        for (const auto& [cell, tile] : Map().m_openDic)
            if (int id = ToInt(tile->itemId); tile->IsOpen() && (tables.ZooZooInfo().Has(id) || tables.ZooDecorateList().Has(id)))
                ++things[tile->itemId];
        for (int id : Zoo()._bagList)
            ++things[ToText(id)];
        // An entry of zero is left out. It would add a key to the map, which would then differ
        // from one without that key although nothing was lost.
        for (const auto& [id, stored] : Zoo()._decorateList)
            if (stored > 0)
                things[ToText(id)] += stored;
        for (const auto& [key, cargo] : Zoo()._airList)
            for (int id : cargo)
                ++things[ToText(id)];
        for (const std::string& id : Zoo().mainSceneItems)
            ++things[id];
        return things;
    }
    // The list must not be empty, as there would be nothing to pick.
    template <class T>
    static T Any(const std::vector<T>& list) { return list[size_t(Random::Range(0, int(list.size())))]; }
    // Somewhere to begin or to end: mostly a cell
    Vec2 Anywhere() const {
        // One random cell is entered six times to give it weight. With all three widgets and a
        // filled list on the screen there are 6 + 3 + 4 = 13 entries, and the cell comes up in 6
        // of 13 cases.
        std::vector<Vec2> places(6, On(Any(cells)));
        for (const char* widget : {"ui/bagBtn", "ui/decorateBtn", "ZooWarehousePanel/view"})
            if (auto shown = Scene::Find(widget))
                places.push_back(On(*shown));
        if (Scene::Find("ZooWarehousePanel") && !List("ZooWarehousePanel").empty())
            places.insert(places.end(), 4, On(*Any(List("ZooWarehousePanel"))));
        return Any(places);
    }
    static void UsePanels() {
        // An open side panel is dealt with before another one is opened: the swap is accepted if
        // there is one to accept, otherwise the panel is closed.
        if (auto panel = Scene::Find<ZooSidePanel>()) {
            auto yes = Scene::Find("ZooStoragePanel/swap/yes");
            return yes ? yes->Get<Button>()->Click() : panel->ClickClose();
        }
        auto bed = Ref(Board().GetItemByLocal(Cell{-4, -1}.Key())->Get<ZooPrefabItem>());
        // Two times out of three it opens the bag, otherwise it offers to swap the bed for the
        // other kind, so both kinds come and go in a long run.
        if (Random::Range(0, 3) > 0)
            BasePanel::Open("ZooWarehousePanel");
        else
            BasePanel::Open("ZooStoragePanel", std::pair(bed, std::string(At({-4, -1}) == "5280" ? "5301" : "5280")));
    }
    std::vector<Cell> cells;
};
}

// Whatever is carried wherever, dropped, interrupted or killed: two of each kind stay two.
TEST_F(ZooFingersTest, FingersAndKillsLoseNothing) {
    // The same SEED repeats the same sequence of random choices, which helps to find the step that
    // failed.
    if (const char* seed = std::getenv("SEED"))
        Random::Seed(uint64_t(std::atoi(seed)));
    const Things before = Count();
    std::set<size_t> inTheBag;
    std::set<std::string> beds;
    for (int step = 0; step < 600; ++step) {
        if (Random::Range(0, 12) == 0)
            UsePanels();
        // The camera is put back on each step, as a drag or a restart may have moved it and the
        // points on the screen depend on it.
        Look();
        Input::Press(0, Anywhere());
        Frames(Random::Range(1, 4));
        Input::Move(0, Anywhere());
        Frames(Random::Range(1, 4));
        if (Random::Range(0, 60) == 0)
            Enter();  // killed with something in hand
        // The release that follows reaches a scene that never saw the press, and that must not
        // cost anything either.
        Input::Release(0);
        Frames(Random::Range(1, 40));
        ASSERT_EQ(Count(), before) << step;
        inTheBag.insert(Zoo()._bagList.size());
        beds.insert(At({-4, -1}));
    }
    // The counts would also match if no drag had done anything. Several sizes of the bag and both
    // beds must therefore have been seen.
    EXPECT_GT(inTheBag.size(), 2u);
    EXPECT_EQ(beds.size(), 2u);
}

// Bag and board are full, and airships hang over one another, some of which came in the same second.
TEST_F(ZooFingersTest, AFullZooLosesNothing) {
    constexpr int kBench = 5282, kBed = 5303, kShips = 14;
    // One of each animal goes in until the bag is full. The assertion below makes sure that there
    // were enough of them.
    for (const auto& [animal, row] : GameModelManager::Instance().ZooZooInfo())
        if (Zoo().BagHasRoom())
            Zoo().SetBagList(animal);
    for (int ship = 0; ship < kShips; ++ship)
        ZooCargo::Send({kBench, kBench, kBed}, {-1, -1.5f}, ship % 2 == 0);
    Enter();
    while (Map().hasIdleTile())
        Board().CreateItemByItemId("5283", Cell{-3, -3}.Key(), {});
    const Things before = Count();
    ASSERT_FALSE(Zoo().BagHasRoom());
    size_t mostFree = 0;
    for (int step = 0; step < 300; ++step) {
        auto ships = Scene::FindAll<FeiJIItem>();
        // Every third step taps a ship, as long as there are any; the others press somewhere at
        // random.
        if (step % 3 == 0 && !ships.empty())
            Input::Press(0, View::ToScreen(Any(ships)->Owner().Position() + Vec3(0, 0.5f)));
        else
            Input::Press(0, Anywhere());
        Frames(2);
        if (step % 5 == 0)
            Input::Move(0, Anywhere());
        if (Random::Range(0, 40) == 0)
            Enter();
        Input::Release(0);
        Frames(Random::Range(1, 30));
        // One of the items that fill the board is moved into the store. This frees a cell without
        // changing the sums, so a ship has somewhere to unload.
        if (step % 20 == 0)  // there is room for one more
            Scene::Find("ui/decorateBtn") ? Scene::Find<ZooDecorateButton>()->TakeIn(*Board().GetItemByItemId("5283")->Get<BaseMoveCtl>()) : void();
        ASSERT_EQ(Count(), before) << step;
        // This is the largest number of the 14 ships that were gone at any one step.
        mostFree = std::max(mostFree, size_t(kShips) - Zoo()._airList.Count());
    }
    EXPECT_GT(mostFree, 2u) << "some have been unloaded";
}
