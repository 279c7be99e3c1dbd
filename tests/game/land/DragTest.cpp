/*
 * Drives the board through simulated fingers and checks what lies where afterwards. DragTest
 * builds a small scene with a camera, a canvas and a board, writes 81 cells to the store and loads
 * them through Enter(), which also serves as the restart after a killed game. Tests put things
 * down by item id and cell, move fingers with Press, Carry and Release and let frames pass
 * between, since moves, hints and flights take time. They compare two sides: the records of the
 * cells, through At() and Counts(), and the objects that the board shows. The player's data, the
 * map and the build records are shared singletons, so steps of a test see what earlier ones left.
 */
#include <map>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/sound/Sounds.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Veil.h"
#include "game/board/BaseItem.h"
#include "game/board/Floating.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GroundTap.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/Likes.h"
#include "game/board/OrdinaryItem.h"
#include "game/board/SignTap.h"
#include "game/board/UseBaoshi.h"
#include "game/core/BuildModel.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/DragCtl.h"
#include "game/land/IdleHint.h"
#include "game/land/KanFaModel.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/MapSigns.h"
#include "tests/game/GameTest.h"

namespace {
// A finger on a small meadow: nine cells by nine, all free but for what a test puts there.
class DragTest : public GameTest {
protected:
    using Cells = std::vector<Cell>;

    // The order counts: the builder must be known before a scene is loaded, and the cells must be
    // stored before Enter() reads them.
    void SetUp() override {
        GameTest::SetUp();
        // Stands in for the real scenes whatever name is loaded, with only the objects that the
        // board and the camera look for.
        Scene::SetBuilder([](const std::string&) {
            Object* camera = Object::Create("MainCamera");
            camera->Add<View>().SetSize(7);
            camera->Add<GameCameraCtl>().bounds = {-9, -9, 18, 18};
            Object::Create("Canvas")->Add<Canvas>().onScreen = true;
            Object::Create("itemParent")->Add<ItemCreateManager>();
            Object::Create("ParachuteParent");
        });
        GameData::Instance().guidId = 100;
        GameData::Instance().playInfo->initWorker();
        // From -4 to 4 in both directions makes 81 cells. A cell outside has no record, which some
        // tests use as the edge of the world.
        for (int x = -4; x <= 4; ++x)
            for (int y = -4; y <= 4; ++y) {
                auto tile = std::make_shared<MapTileInfo>();
                tile->localPos = Cell{x, y}.Key();
                tile->wordpPos = Grid::Write(Grid::ToWorld({x, y}));
                Map().UpdateMapInfo(tile);
            }
        // Enter() replaces the cells in memory by the stored ones, so without this it would find
        // no meadow.
        Map().SaveOpenMapDic();
        Enter();
    }

    static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // What a killed game finds when it starts again.
    static void Enter() {
        // Fingers that are still down belong to the old scene and are lifted first. The free cells
        // are worked out from the cells just read, and the things are created last, once the new
        // scene has had its first frames.
        Input::Reset();
        Map().m_openDic.Read();
        Map().initIdleLise();
        Scene::Load("MainScene");
        Frames(2);
        Board().InitCreateItem();
        Frames(2);
    }
    static Object* Put(const std::string& itemId, Cell cell) { return Board().CreateItemByIdLocal(itemId, cell.Key()); }
    static void Put(const std::string& itemId, const Cells& cells) {
        for (Cell cell : cells)
            Put(itemId, cell);
    }
    // Reads the record of the cell and not the picture, so it is right while the thing is still
    // flying. A cell without a thing gives an empty text.
    static std::string At(Cell cell) { return Map().GetMapTileInfoByLocal(cell.Key())->itemId; }
    static std::map<std::string, int> Counts() {
        std::map<std::string, int> counts;
        for (const auto& [key, tile] : Map().m_openDic)
            if (!tile->itemId.empty()) {
                // Each count is also a check that every recorded thing has its object on the
                // board. A test that only compares counts proves this, too.
                EXPECT_NE(Board().GetItemByLocal(key), nullptr) << key;
                ++counts[tile->itemId];
            }
        return counts;
    }

    static bool HandComes() {
        // Returns as soon as the hand is there, so the caller knows the moment and can count
        // frames from it.
        for (int frame = 0; frame < 700; ++frame, Frames(1))
            if (Scene::Find("ItemHand"))
                return true;
        return false;
    }

    // When the map is let be
    static std::set<Object*> Hopped() {
        constexpr int kUntilOneHint = 640;
        std::set<Object*> hopped;
        // Looks at every frame, because a hop is short. Whoever stretches above 1.2 of its height
        // at least once is kept; being lifted or breathing a little isn't enough.
        for (int frame = 0; frame < kUntilOneHint; ++frame, Frames(1))
            for (Object* item : Board().Where([](const MapTileInfo&, const ItemInfo&) { return true; }))
                if (item->LocalScale().y > 1.2f)
                    hopped.insert(item);
        return hopped;
    }

    static void Press(Cell cell, int finger = 0) {
        Frames(31);  // a finger doesn't press the same thing twice at once
        // The place on the screen is worked out after the wait. If the map was still moving, the
        // finger comes down where the cell is now.
        Input::Press(finger, View::ToScreen(Grid::Centre(cell)));
        Frames(1);
    }
    static void Carry(Cell to, int finger = 0) {
        // The finger jumps there in one step. Two frames let the thing follow and the marks and
        // the glow be set.
        Input::Move(finger, View::ToScreen(Grid::Centre(to)));
        Frames(2);
    }
    static void Release(int finger = 0) {
        Input::Release(finger);
        Frames(1);
    }
    static void Drag(Cell from, Cell to) {
        Press(from);
        Carry(to);
        Release();
    }
};
}

namespace {
// Something that floats above the map and does nothing when touched, so that tests see only who
// gets the finger.
struct Balloon : Floating {
    void Clicked() override {}
};
}
COMPONENT(Balloon, Floating);

TEST_F(DragTest, WhatFloatsOverALessonLeavesTheFingerToIt) {
    Balloon& balloon = Object::Create("balloon")->Add<Balloon>();
    balloon.Owner().Add<Collider>().SetBox({-0.5f, -0.5f, 1, 1});
    // True if a touch at the origin would go to the balloon. Nothing is pressed, so the question
    // can be asked again after each change.
    auto takes = [&] { return Collider::Topmost({}) == balloon.Owner().Get<Collider>().Get(); };
    Veil& veil = Object::Create("veil")->Add<Veil>();
    const float unit = View::unit;
    veil.Owner().SetLocalScale(unit);
    struct Case {
        const char* name;
        Vec2 hole;
        bool takes;
    };
    // The hole of 130 by 130 fits the balloon, so the lesson means it. The one of 400 by 260 shows
    // something larger behind it, and there the balloon must let the finger through though it lies
    // in the hole as well.
    for (const Case& c : {Case{"three things to merge", {400, 260}, false}, {"the balloon itself", {130, 130}, true}}) {
        SCOPED_TRACE(c.name);
        veil.SetHole(Veil::Hole{Veil::Shape::Circle, {}, c.hole});
        EXPECT_EQ(takes(), c.takes);
    }
    veil.Owner().Destroy();
    // The veil has to be gone before the last check, which takes a frame.
    Frames(1);
    EXPECT_TRUE(takes());
}

TEST_F(DragTest, WhatFloatsBeforeAnArrowsThingLeavesTheFingerToIt) {
    Object* thing = Put("60", {0, 0});
    Balloon& balloon = Object::Create("balloon")->Add<Balloon>();
    // Exactly over the thing, so both lie under the same point and only their order decides.
    balloon.Owner().SetPosition(thing->Position());
    balloon.Owner().Add<Image>().SetPicture("skin/plus");
    balloon.Owner().Add<Collider>().SetBox({-0.5f, -0.5f, 1, 1});
    const auto topmost = [&] { return &Collider::Topmost(thing->Position())->Owner(); };
    EXPECT_EQ(topmost(), &balloon.Owner());
    thing->Get<BaseItem>()->ShowJianTou(2);
    EXPECT_EQ(topmost(), thing);
    Frames(2);
    // The newer arrow is shown for 0.5, the older one for 2. After 60 more frames the newer one is
    // over and the older counts again; another 90 later that has ended, too, and the balloon is on
    // top as in the beginning.
    Put("60", {2, 0})->Get<BaseItem>()->ShowJianTou(0.5f);
    Frames(2);
    EXPECT_EQ(topmost(), &balloon.Owner()) << "only the newest arrow is seen";
    Frames(60);
    EXPECT_EQ(topmost(), thing);
    Frames(90);
    EXPECT_EQ(topmost(), &balloon.Owner());
}

TEST_F(DragTest, WhatFliesOutOfSightTellsWhere) {
    auto item = Put("60", {0, 0})->Get<BaseItem>();
    // Two cells' width away is still in view, so no sign is needed. At 40 it is far outside, and
    // the sign has to stay within the view on the side where the thing went.
    item->FlyToEndPos({2, 0});
    EXPECT_EQ(Scene::Find("ItemWent"), nullptr) << "one sees it land";
    item->FlyToEndPos({40, 0});
    auto sign = Scene::Find("ItemWent");
    ASSERT_NE(sign, nullptr);
    EXPECT_TRUE(View::ShownNow().Holds(sign->Position().XY()));
    EXPECT_GT(sign->Position().x, 3);
    EXPECT_NEAR(sign->Find("way")->LocalRotation(), 90, 1) << "to the right";
    Frames(250);
    EXPECT_EQ(Scene::Find("ItemWent"), nullptr);
    const Rect seen = View::ShownNow();
    item->Owner().SetPosition({});
    // At 95 percent of the height the goal is in the view, but the sign still comes. Then the
    // camera goes up by a quarter of the height, which brings the goal down to 70 percent, and the
    // sign must leave by itself.
    item->FlyToEndPos({0, seen.y + seen.h * 0.95f});
    EXPECT_NE(Scene::Find("ItemWent"), nullptr) << "behind the counters";
    View::Main()->Owner().SetPosition({0, seen.h / 4});
    Frames(20);
    EXPECT_EQ(Scene::Find("ItemWent"), nullptr) << "one sees the thing itself";
}

TEST_F(DragTest, TheSignOfWhatHasFlownAwayHidesNoBubble) {
    // Sends a thing to the same far place and returns where its sign stood. Sign and thing are
    // removed afterwards, so that the second call differs from the first only by the bubble.
    auto place = [] {
        auto item = Put("60", {0, 0})->Get<BaseItem>();
        item->FlyToEndPos({40, 0});
        Frames(30);
        const Vec3 sign = Scene::Find("ItemWent")->Position();
        Scene::Find("ItemWent")->Destroy();
        item->Owner().Send("DestroyItem");
        Frames(30);
        return sign;
    };
    const Vec3 usual = place();
    Object* bubble = Object::Create("bubble", &Board().Owner());
    // The bubble is put just where the sign was. Being a MapSign, it has to be avoided, so the
    // second sign must stand more than 1 away.
    bubble->SetPosition(usual);
    Object::Create("picture", bubble)->SetSize({1, 1});
    bubble->Add<MapSign>();
    EXPECT_GT((place() - usual).Length(), 1);
}

TEST_F(DragTest, ACardHidesNoSignOfWhatFliesBehindIt) {
    Object* display = Object::Create("display", Scene::Find("Canvas"));
    display->SetSize({1334, 750});
    display->Add<MapSigns>();
    Object* card = Object::Create("card", display);
    card->SetSize({300, 300});
    // The card reaches from -650 to -350. The sign has to stand to the right of -350, but not
    // beyond -200.
    card->SetLocalPosition({-500, 0});
    card->Add<Button>();
    Frames(1);
    auto item = Put("60", {0, 0})->Get<BaseItem>();
    item->FlyToEndPos({-40, 0});
    auto sign = Scene::Find("ItemWent");
    ASSERT_TRUE(sign);
    const Rect seen = View::ShownNow();
    // Turns a place on the map into canvas units, in which the card is measured: the distance from
    // the middle of the view, divided by its height, times 750.
    const float left = (sign->Position().x - seen.Centre().x) / seen.h * 750;
    EXPECT_GT(left, -350);
    EXPECT_LT(left, -200) << "no further than it must";
    sign->Destroy();
    Object* line = Object::Create("itemInfo", display);
    line->SetSize({430, 72});
    // The line is 72 high around -330, so it ends at -294. The middle of the sign has to be above
    // -268, which leaves room for its lower half.
    line->SetLocalPosition({0, -330});
    item->FlyToEndPos({0, -40});
    const float low = (Scene::Find("ItemWent")->Position().y - seen.Centre().y) / seen.h * 750;
    EXPECT_GT(low, -300 + 32) << "above the line about what was touched";
}

TEST_F(DragTest, BeforeTheFirstCloudsPartAHandShowsAMerge) {
    Board().Owner().Add<IdleHint>();
    struct Case {
        const char* name;
        std::vector<Cell> cells;
        Cell goal;
    };
    // Where two lie side by side, the third is led to them: the goal is 0. Where none touch, the
    // picture ends at 3, beside the one that lies at 2. Only x is compared.
    for (const Case& c : {Case{"two are neighbours", {{0, 0}, {1, 0}, {3, 0}}, {0, 0}}, {"none are", {{0, 0}, {2, 0}, {-3, 0}}, {3, 0}}}) {
        SCOPED_TRACE(c.name);
        Put("60", c.cells);
        ASSERT_TRUE(HandComes());
        // The hand hangs on the thing that it seems to carry, so its parent is what moves.
        const Object* carried = Scene::Find("ItemHand")->Parent();
        Frames(52);
        EXPECT_NEAR(carried->Position().x, Grid::Centre(c.goal).x, 0.05f);
        for (Cell cell : c.cells)
            Board().GetItemByLoacl(cell)->Send("DestroyItem");
        Frames(60);
    }
    // With the second land open this kind of hint is over, though the three lie as in the first
    // case.
    GameData::Instance().playInfo->openMapTypeList = {1, 2};
    Put("60", {{0, 0}, {1, 0}, {3, 0}});
    EXPECT_FALSE(HandComes());
}

TEST_F(DragTest, OnAFullBoardThingsAreSeenToChangePlaces) {
    GameData::Instance().playInfo->openMapTypeList = {1, 2};
    for (int x = -4; x <= 4; ++x)
        for (int y = -4; y <= 4; ++y)
            if (x != 4 || y != 4)
                Put((x + y) % 2 ? "60" : "100", Cell{x, y});
    Board().Owner().Add<IdleHint>();
    EXPECT_FALSE(HandComes()) << "there is still a free cell";
    Put("60", Cell{4, 4});
    const auto before = Counts();
    EXPECT_TRUE(HandComes());
    Frames(120);
    EXPECT_EQ(Scene::Find("ItemHand"), nullptr);
    // The hand has shown a move and is gone, and the records are as before. A hint that changed
    // them would play for the player.
    EXPECT_EQ(Counts(), before) << "only pictures have moved";
}

TEST_F(DragTest, TheHandShowsWhereTwoAlikeComeTogether) {
    GameData::Instance().playInfo->openMapTypeList = {1, 2};
    // The three are far from each other, and all other cells are filled. So the only way to bring
    // two together is to change places with something that lies beside one of them.
    const Cells likes{{-2, 0}, {2, 0}, {0, 3}};
    Put("80", likes);
    while (Map().hasIdleTile())
        Put("2110", Cell::Of(Map().idleList.front()->localPos));
    Board().Owner().Add<IdleHint>();
    ASSERT_TRUE(HandComes());
    const Object* carried = Scene::Find("ItemHand")->Parent();
    // Finds the cell that a picture stands on: the offset for standing is taken away and half a
    // cell's height added, which leads back to the middle of the cell.
    const auto cell = [&] { return Grid::At(carried->Position() - Grid::stand + Vec3(0, Grid::height / 2)); };
    const Cell from = cell();
    Frames(52);
    const Cell to = cell();
    // A neighbour shares a side: the steps in x and y add up to 1.
    const auto isNear = [=](Cell like) { return std::abs(like.x - to.x) + std::abs(like.y - to.y) == 1; };
    Frames(60);
    // The player does what the hand has shown, but drops the thing on its like. It has to end
    // where the hand ended, and the filler from there goes to the cell that was left.
    Drag(from, *std::ranges::find_if(likes, isNear));
    EXPECT_EQ(At(to), "80");
    EXPECT_EQ(At(from), "2110");
}

TEST_F(DragTest, NobodyIsInvitedToMergeWhatSomebodyWaitsFor) {
    IdleHint& hint = Board().Owner().Add<IdleHint>();
    std::string mark;
    // Held by reference, so the mark that the loop sets later is the one that is asked for.
    BaseItem::marks.Add(&hint, MapKind::Main, [&](const BaseItem& item, std::vector<std::string>& marks) {
        if (item.Info()->itemId == "60")
            marks.push_back(mark);
    });
    Put("60", {{0, 0}, {1, 0}, {2, 0}});  // nearer to each other than
    Put("100", {{-3, 3}, {0, 3}, {3, 3}});
    // With the first mark the 60s are spoken for, and the 100s hop although they lie further
    // apart. With the other mark the 60s are free again, and being nearer they come first.
    for (const auto& [shown, hops] : {std::pair("drinks/wanted", "100"), {"itemIcon/2075", "60"}}) {
        mark = shown;
        std::set<std::string> hopped;
        for (const Object* item : Hopped())
            hopped.insert(item->Get<BaseItem>()->Info()->itemId);
        EXPECT_EQ(hopped, std::set<std::string>{hops}) << shown;
    }
}

TEST_F(DragTest, TheLastOrbThatSomebodyWaitsForDoesntHopNorAClockOfEndlessStamina) {
    constexpr const char *kOrb = "1910", *kClock = "2081";
    GameData::Instance().playInfo->openMapTypeList = {1, 2};
    IdleHint& hint = Board().Owner().Add<IdleHint>();
    BaseItem::marks.Add(&hint, MapKind::Main, [](const BaseItem& item, std::vector<std::string>& marks) {
        if (item.Info()->itemId == kOrb)
            marks.emplace_back("whale/wanted");
    });
    Put(kOrb, {0, 0});
    Put(kClock, {2, 2});
    // The same has to hold with free cells and without any, since a full board has hints of its
    // own.
    for (const bool isFull : {false, true}) {
        SCOPED_TRACE(isFull);
        while (isFull && Map().hasIdleTile())
            Put("2110", Cell::Of(Map().idleList.front()->localPos));
        EXPECT_TRUE(Hopped().empty());
        // On the full board the cell holds a filler, which must make room for the second orb.
        if (isFull)
            Board().GetItemByLoacl({-2, -2})->Send("DestroyItem");
        Put(kOrb, {-2, -2});
        // Of two orbs one can be spared, so exactly one hops and not both.
        EXPECT_EQ(Hopped().size(), 1) << "there is another one for them";
        Board().GetItemByLoacl({-2, -2})->Send("DestroyItem");
    }
}

TEST_F(DragTest, WhereAWorkerIsBusyNothingHops) {
    Put("1250", {{0, 0}, {2, 0}});
    GameData::Instance().playInfo->initWorker();
    GameData::Instance().playInfo->tiLi = 100;
    // Sets the first tree's record to Working without sending anybody. Of two trees alike, only
    // the idle one may then invite a tap.
    KanFaModel::Instance().GetKanFaStateInfo("0,0,0")->state = KanFaStateInfo::Working;
    Board().Owner().Add<IdleHint>();
    EXPECT_EQ(Hopped(), std::set{Board().GetItemByLoacl({2, 0})});
}

TEST_F(DragTest, FiveHopWhereTheyMakeTwo) {
    struct Case {
        const char* name;
        std::vector<int> lands;
        int friends;
        std::map<std::string, Cells> things;
        std::multiset<std::string> hop;
    };
    const Cells near{{0, 0}, {1, 0}, {2, 0}}, apart{{-3, 3}, {0, 3}, {3, 3}, {-3, -2}, {3, -2}};
    // Five of a kind win over three that lie closer, but not while only the first land is open.
    // Friends with level 0 merge by three, so of five alike only three hop. A multiset keeps the
    // number of those that hopped, where a set would only tell the kind.
    for (const Case& c : {Case{"five before three", {1, 2}, 1, {{"60", near}, {"100", apart}}, {"100", "100", "100", "100", "100"}},
                          {"on the first land", {1}, 1, {{"60", near}, {"100", apart}}, {"60", "60", "60"}},
                          {"friends come alone", {1, 2}, 0, {{"80", apart}}, {"80", "80", "80"}}}) {
        SCOPED_TRACE(c.name);
        GameData::Instance().playInfo->openMapTypeList = c.lands;
        GameData::Instance().playInfo->roleLevel = c.friends;
        for (const auto& [id, cells] : c.things)
            Put(id, cells);
        Board().Owner().Add<IdleHint>();
        std::multiset<std::string> ids;
        for (const Object* item : Hopped())
            ids.insert(item->Get<BaseItem>()->Info()->itemId);
        EXPECT_EQ(ids, c.hop);
        for (Object* item : Board().GetMergeable())
            item->Send("DestroyItem");
        // The hint was added to the board of this scene. A new scene gives the next case a fresh
        // one, and not two side by side.
        Enter();
    }
}

TEST_F(DragTest, OnlyAChestThatOpensHops) {
    constexpr int kCinderella = 6, kHerLevel = 13;
    GameData::Instance().playInfo->roleLevel = kCinderella;
    Board().Owner().Add<IdleHint>();
    Put("1750", {0, 0});
    // One level short of 13 it must keep still, at 13 it hops. The thing on the board is the same
    // in both rounds.
    for (int level : {kHerLevel - 1, kHerLevel}) {
        GameData::Instance().playInfo->playerLevel = level;
        EXPECT_EQ(Hopped().size(), level == kHerLevel ? 1 : 0) << level;
    }
}

TEST_F(DragTest, OnAFullMapASiteHopsWhoseMergeMakesRoom) {
    constexpr const char *kChest = "1720", *kMeal = "2150", *kFewReady = "252", *kMostReady = "312";
    GameData::Instance().playInfo->openMapTypeList = {1, 2};
    GameData::Instance().playInfo->initWorker();
    Put(kChest, {0, 1});
    Put(kMeal, {1, 1});
    // Of kind 252 there is one ready and one site, two in all, which is no merge. Of kind 312
    // there are two ready and a site, which makes three. Only the latter can give a cell back.
    for (const auto& [kind, ready, site] : {std::tuple(kFewReady, Cells{{-4, -4}}, Cell{2, 0}), {kMostReady, Cells{{-4, 4}, {4, -4}}, Cell{0, 0}}}) {
        Put(kind, ready);
        // The build record has to exist before the thing is put there, for that is what makes it a
        // site.
        Board().Sites().CreateBuildInfo(*ItemRows::GetItemInfoById(kind), site.Key());
        Put(kind, site);
    }
    Board().Owner().Add<IdleHint>();
    // With free cells the chest comes first; only when all are filled does the site take over.
    EXPECT_EQ(Hopped(), std::set{Board().GetItemByLoacl({0, 1})}) << "there is still room";
    while (Map().hasIdleTile())
        Put("2110", Cell::Of(Map().idleList.front()->localPos));
    EXPECT_EQ(Hopped(), std::set{Board().GetItemByLoacl({0, 0})});
    for (const char* taken : {"1900", "2091", "860"}) {  // an orb, a drink and wheat
        // A cell is cleared and filled again at once, so the board stays full while the thing
        // changes. What can be taken away by a tap goes before the merge.
        Board().GetItemByLoacl({-2, -2})->Send("DestroyItem");
        Put(taken, {-2, -2});
        EXPECT_EQ(Hopped(), std::set{Board().GetItemByLoacl({-2, -2})}) << taken;
    }
}

TEST_F(DragTest, FiveIntoTwoIsReadWhereverItHappens) {
    const Rect shown = View::ShownNow();
    // The middle and three edges, half a unit inside the view. The sign would stick out there if
    // it were simply centred on its place.
    for (Vec2 place : {Vec2(0, 0), Vec2(0, shown.y + shown.h - 0.5f), Vec2(shown.x + 0.5f, 0), Vec2(shown.x + shown.w - 0.5f, 0)}) {
        Board().ShowFiveToTwo(place);
        Frames(36);
        auto sign = Scene::Find("FiveToTwo");
        ASSERT_TRUE(sign);
        Vec3 corners[4];
        sign->Corners(corners);
        const Rect screen = shown.Grown(0.01f, 0.01f);
        // Two opposite corners inside mean the whole sign is inside. The little growth keeps
        // rounding from failing the test.
        EXPECT_TRUE(screen.Holds(corners[0].XY()) && screen.Holds(corners[2].XY())) << place.x << ' ' << place.y;
        sign->Destroy();
    }
}

TEST_F(DragTest, FiveIntoTwoLiesBehindAPageThatComes) {
    Board().ShowFiveToTwo({});
    Frames(5);
    auto sheet = Scene::Find("FiveToTwo")->Get<Canvas>();
    // Its layer is that of the panels as long as none is open, and drops once a dialog comes, so
    // it can't cover the page.
    EXPECT_EQ(sheet->GetLayer(), Layer::panel);
    DialogManager::Open("SettingDlg");
    Frames(2);
    EXPECT_LT(sheet->GetLayer(), Layer::panel);
}

TEST_F(DragTest, ChainsOfTheirOwnMergeByTheirOwnCounts) {
    struct Case {
        const char* name;
        std::string item;
        int joined, roleLevel;
        std::map<std::string, int> made;
    };
    const Case cases[] = {
        {"five give two", "320", 5, 1, {{"330", 2}}},
        {"one is over", "320", 4, 1, {{"330", 1}, {"320", 1}}},
        {"friends come one at a time", "80", 5, 0, {{"10", 1}}},
        {"and don't come again", "80", 3, 1, {{"80", 3}}},
        {"frogs keep what is over", "1028", 6, 1, {{"1029", 1}, {"1028", 3}}},
        {"before the second friend", "120", 3, 1, {{"130", 1}}},
        {"and after", "120", 3, 2, {{"1980", 1}}},
    };
    for (const Case& c : cases) {
        GameData::Instance().playInfo->roleLevel = c.roleLevel;
        // All but one lie in a row that goes left from the middle, and the last is dropped on its
        // end. With six joined the row reaches -4, the edge of the meadow, so no larger case fits.
        for (int i = 0; i < c.joined - 1; ++i)
            Put(c.item, {-i, 0});
        Put(c.item, {0, 3});
        Drag({0, 3}, {0, 0});
        EXPECT_EQ(Counts(), c.made) << c.name;
        // Making a 10 raises the friends' level by one, and nothing else here does. That is why
        // five 80s give only one, and why the level is set anew for each case.
        EXPECT_EQ(GameData::Instance().playInfo->roleLevel, c.roleLevel + int(c.made.contains("10"))) << c.name;
        auto sign = Scene::Find("FiveToTwo");
        // Five joined are not enough for the sign: the 80s are five as well but make just one.
        EXPECT_EQ(sign != nullptr, c.joined == 5 && c.made.contains("330")) << c.name;
        if (sign)
            sign->Destroy();
        // Everything made is removed by kind until none is left, so that the next case counts only
        // its own things.
        for (const auto& [item, count] : c.made)
            while (Object* left = Board().GetItemByItemId(item))
                left->Send("DestroyItem");
    }
    // The level is still 2 from the last case, so this friend has come already. Three that touch
    // must then not be offered as a merge.
    for (int i = 0; i < 3; ++i)
        Put("80", {-i, 0});
    EXPECT_TRUE(Board().GetMergeable().empty()) << "nobody is shown what nobody can merge";
}

// Whoever listens names the ways that are meant; what a merge leaves is nothing new.
TEST_F(DragTest, EachThingTellsHowItHasCome) {
    static const std::pair<Came, const char*> kWays[] = {{Came::Back, "back"}, {Came::Dropped, "dropped"}, {Came::Put, "put"},
                                                         {Came::Made, "made"}, {Came::Begun, "begun"},     {Came::Built, "built"},
                                                         {Came::Left, "left"}};
    std::string heard;
    Living ear;
    // One listener for each way, all writing to the same text, so the order of events can be read
    // as well.
    for (const auto& [way, name] : kWays)
        ItemCreateManager::arrived.Add(&ear, way, [&heard, name = name](const ItemInfo& info, Object*) {
            heard += std::string(name) + " " + info.itemId + ", ";
        });
    // Hands over what was heard and empties it. Calls whose result isn't used throw away what the
    // preparations caused.
    auto told = [&] { return std::exchange(heard, ""); };
    Put("320", {{-2, 0}, {-1, 0}, {0, 0}});
    told();
    Board().CreateItemByPosition("320", Grid::Centre({0, 3}));
    EXPECT_EQ(told(), "dropped 320, ");
    // The dropped thing is the last of its kind in the list. With it four 320s come together:
    // three make a 330, and the one over is reported as left.
    Drag(Cell::Of(Board().GetItemListByItemId("320").back()->Get<BaseMoveCtl>()->Tile()->localPos), {0, 0});
    EXPECT_EQ(told(), "made 330, left 320, ");
    Enter();
    const std::string back = told();  // in the order of their cells, of which the second is any
    EXPECT_TRUE(back == "back 330, back 320, " || back == "back 320, back 330, ") << back;
    Put("1025", {{-2, 3}, {-1, 3}, {0, 3}});
    told();
    // This kind has to be built first. The merge only begins it, and a second message comes when
    // the building is finished.
    Drag({-2, 3}, {0, 3});
    EXPECT_EQ(told(), "begun 1026, ");
    Board().GetItemByItemId("1026")->Get<OrdinaryItem>()->buildSuccess();
    EXPECT_EQ(told(), "built 1026, ");
}

TEST_F(DragTest, EveryTouchIsAnsweredWithinAFrame) {
    Object* held = Put("320", {0, 3});
    Object* target = Put("320", {0, 0});
    Object* neighbour = Put("320", {1, 0});
    Frames(60);
    const Vec3 home = neighbour->Position();
    // The distance between the waiting neighbour and the target. It has to shrink while the held
    // thing hovers and be exactly as before afterwards.
    auto away = [&] { return (neighbour->Position() - target->Position()).Length(); };
    const float distance = away();
    Press({0, 3});
    EXPECT_GT(held->LocalScale().x, 1) << "it is lifted";
    Input::Move(0, View::ToScreen(Grid::Centre({0, 0})));
    // One frame is all that the glow may take, so Carry(), which waits for two, isn't used here.
    Frames(1);
    EXPECT_EQ(neighbour->Get<Sprite>()->GetLook(), Look::Glow);
    Frames(12);
    EXPECT_LT(away(), distance - 0.03f) << "it leans towards the target";
    Carry({3, -3});
    EXPECT_EQ(neighbour->Position(), home) << "and back when the hand moves on";
    EXPECT_EQ(neighbour->Get<Sprite>()->GetLook(), Look::Normal);

    Carry({0, 0});
    Release();
    // The record must be right at once, since the game can end during the flight. The pictures are
    // looked at only afterwards.
    EXPECT_EQ(At({0, 0}), "330") << "done before anything flies";
    Frames(8);
    Object* made = Board().GetItemByItemId("330");
    EXPECT_NE(Scene::Find("itemParent/ItemPops"), nullptr);
    EXPECT_GT(made->LocalScale().x, 0);
    Frames(40);
    EXPECT_EQ(made->LocalScale(), Vec3(1, 1, 1));
    // The pop has to end at the exact size and place; a rest of either would add up over many
    // merges.
    EXPECT_EQ(made->Position(), made->Get<DragCtl>()->Home());

    Object* tree = Put("1250", {-3, 0});
    Frames(60);
    Press({-3, 0});
    EXPECT_LT(tree->LocalScale().y, 1) << "what stands firm gives way a little";
    Carry({-4, 4});
    Frames(30);
    EXPECT_EQ(tree->LocalScale(), Vec3(1, 1, 1)) << "the finger moves the map";
}

TEST_F(DragTest, WhatLiesInTheWayMakesRoomOrDoesNot) {
    Object* item = Put("330", {0, 0});
    // A refusal has three signs: the sound, the record of the old cell and the thing standing
    // exactly at home again. The sound is asked for before the frames pass, as it is short.
    auto refuses = [&](Cell to) {
        Drag({0, 0}, to);
        bool told = Sounds::Playing("gold_shortage");
        Frames(40);
        return told && At({0, 0}) == "330" && item->Position() == item->Get<DragCtl>()->Home();
    };
    Put("60", {3, 0});
    Drag({0, 0}, {3, 0});
    EXPECT_EQ(At({3, 0}), "330");
    Cell pushed = Cell::Of(Board().GetItemByItemId("60")->Get<DragCtl>()->Tile()->localPos);
    // Steps in x and y from (3, 0) add up to 1, so it has moved to a direct neighbour and not just
    // somewhere.
    EXPECT_EQ(std::abs(pushed.x - 3) + std::abs(pushed.y), 1) << "it goes to a free cell beside its own";

    Drag({3, 0}, {0, 0});
    Put("1250", {-2, 0});
    EXPECT_TRUE(refuses({-2, 0})) << "a tree";
    Put("80", {{-3, -3}, {-3, 3}});
    // Two different reasons for a closed cell, each with its own field. Both have to refuse though
    // the things on them are small ones that would otherwise make way.
    Map().GetMapTileInfoByLocal("-3,-3,0")->limit = true;
    Map().GetMapTileInfoByLocal("-3,3,0")->openType = 2;
    EXPECT_TRUE(refuses({-3, -3})) << "locked";
    EXPECT_TRUE(refuses({-3, 3})) << "not open yet";

    // On a full board they change places.
    std::vector<std::string> many(size_t(Map().ManyCellsLeft()), "2110");
    Board().CreateItemByList(many, "0,0,0", {});
    Frames(60);
    // The 60 was pushed to some free cell before, so its place has to be looked up.
    Cell other = Cell::Of(Board().GetItemByItemId("60")->Get<DragCtl>()->Tile()->localPos);
    Drag({0, 0}, other);
    EXPECT_EQ(At(other), "330");
    EXPECT_EQ(At({0, 0}), "60");
}

// Whoever drops each onto its like wakes the friend, and sees before where the thing will lie.
TEST_F(DragTest, ThreeInThreeCornersOfAFullBoardMerge) {
    const Cells corners{{-4, -4}, {4, -4}, {-4, 4}};
    Put("80", corners);
    for (int x = -4; x <= 4; ++x)
        for (int y = -4; y <= 4; ++y)
            if (At({x, y}).empty())
                Put((x + y) % 2 ? "60" : "100", Cell{x, y});
    Press(corners[0]);
    Carry(corners[1]);
    Frames(10);
    // The first mark shows where the thing would lie if it were let go now. It is read before the
    // release and compared with the record after it, so the preview can't promise another cell.
    const Vec3 mark = Scene::Find("dragMarks")->ChildAt(0)->Position();
    Release();
    Frames(40);
    EXPECT_EQ(At(Grid::At(mark)), "80");
    Drag(corners[2], corners[1]);
    EXPECT_EQ(Counts()["10"], 1);
}

TEST_F(DragTest, WhatIsDroppedOnAButtonDoesntLieUnderIt) {
    Object* display = Object::Create("display", Scene::Find("Canvas"));
    display->SetSize({1334, 750});
    display->Add<MapSigns>();
    Object* sheet = Object::Create("sheet", &Board().Owner());
    sheet->Add<Canvas>();
    sheet->SetLocalScale(View::unit);
    const Cell home{-4, 4}, goal{4, -4};
    struct Case {
        const char* name;
        Object* parent;
        float alpha, comesAlong;  // the map
        bool goesHome;
        float above = 0;        // the finger
        bool hasOther = false;  // beside it, where the thing would lie
    };
    // The columns are the button's parent, the display's alpha, how far the map moves along,
    // whether the thing must return, the height of the button over the finger's cell, and whether
    // a second button stands beside it.
    for (const Case& c : {Case{"one of the display", display, 1, 0, true}, {"the display has faded away", display, 0, 0, false},
                          {"at its upper edge, where one sees what lies there", display, 1, 0, false, -0.7f},
                          {"there, but another one hides that", display, 1, 0, true, -0.7f, true},
                          {"at its lower edge, where one doesn't", display, 1, 0, true, 0.7f},
                          {"one over a thing of the map", sheet, 1, 0, false},
                          {"it lay at the edge, half in sight", display, 1, 7.5f, true},
                          {"the map has come along, and its own cell is out of sight", display, 1, 12, false}}) {
        SCOPED_TRACE(c.name);
        // Two wait at the goal and the third is carried to them. So a drop that counts leaves one
        // 70 and no 60, and one that goes home leaves three 60s.
        Put("60", {home, goal, goal + Cell{0, 1}});
        Object* button = Object::Create("button", c.parent);
        button->SetSize({90, 90});
        button->Add<Image>();
        button->Add<Button>();
        if (c.hasOther)
            button->Copy(button)->SetLocalPosition({0, 104});
        display->SetAlpha(c.alpha);
        Press(home);
        Carry(goal + Cell{-2, 2});
        // The map moves while the thing is in the hand. The button is placed after that, for it
        // has to lie over the goal as it is seen then.
        View::Main()->Owner().SetPosition(Vec2(c.comesAlong, 0));
        Frames(1);
        button->SetPosition(Grid::Centre(goal) + Vec3(0, c.above));
        Carry(goal);
        // Makes sure that the finger really is over the button, as each case depends on it.
        EXPECT_TRUE(Touches::OverWidget(Touches::At(0)));
        Frames(10);
        // The marks must already tell before the release whether the thing goes home.
        EXPECT_EQ(Scene::Find("dragMarks")->ChildAt(0)->Position() == Grid::Centre(home), c.goesHome);
        Release();
        Frames(40);
        EXPECT_EQ(At(home), c.goesHome ? "60" : "");
        EXPECT_EQ(Counts()["70"], c.goesHome ? 0 : 1);
        button->Destroy();
        View::Main()->Owner().SetPosition({});
        for (const char* left : {"60", "70"})
            Board().RemoveAllItemById(left);
    }
}

TEST_F(DragTest, OnAFullBoardASiteLeavesItsPlaceToWhatMeetsItsLikeThere) {
    constexpr const char* kHouse = "250";
    const Cell from{-3, 0}, site{1, 0}, beside{2, 0}, apart{2, 3};
    for (Cell twin : {beside, apart}) {
        SCOPED_TRACE(twin == beside ? "a finished one stands beside the site" : "none does");
        Put(kHouse, {from, site, twin});
        while (Map().hasIdleTile())
            Put("2110", Cell::Of(Map().idleList.front()->localPos));
        const Object* carried = Board().GetItemByLoacl(from);
        // Turns the middle one into an unfinished site. It is the same item by id, but it can't
        // take part in a merge yet.
        Board().GetItemByLoacl(site)->Get<DragCtl>()->updateComposeState(false);
        Drag(from, site);
        // With a finished twin beside the site the carried thing takes its cell, and the site goes
        // to the cell that was left. Without one the carried thing settles elsewhere near by, and
        // a filler changes places with it. Ids are the same for all three, so the object is
        // compared.
        EXPECT_EQ(Board().GetItemByLoacl(site) == carried, twin == beside);
        EXPECT_EQ(At(from), twin == beside ? kHouse : "2110") << "the site has changed places, or has got company";
        Board().RemoveAllItemById(kHouse);
    }
}

TEST_F(DragTest, TheWildcardIsOnlyUsedUpWhenThePlayerAgrees) {
    Put("320", {{0, 0}, {1, 0}, {2, 0}});
    Put("2110", {0, 3});
    // Three 320s merge without help, so the wildcard would be over anyway. It must neither ask nor
    // be used up.
    Drag({0, 3}, {1, 0});
    EXPECT_EQ(Scene::Find("UseBaoshi"), nullptr) << "it would stay";
    EXPECT_EQ(Counts(), (std::map<std::string, int>{{"330", 1}, {"2110", 1}}));

    Board().GetItemByItemId("330")->Send("DestroyItem");
    Put("320", {{-3, -3}, {-3, -2}});
    const auto before = Counts();
    // Looks up the wildcard first, since it may lie elsewhere after a refused attempt.
    auto ask = [] {
        Cell wildcard = Cell::Of(Board().GetItemByItemId("2110")->Get<DragCtl>()->Tile()->localPos);
        Drag(wildcard, {-3, -3});
        return Scene::Find<UseBaoshi>();
    };
    auto question = ask();
    ASSERT_NE(question, nullptr);
    question->ClickNoBtn();
    // After a no everything is as it was, and the same drop must ask again.
    Frames(60);
    EXPECT_EQ(Counts(), before);
    question = ask();
    ASSERT_NE(question, nullptr) << "it can be tried again";
    // The dialog is still there while it closes. A no after the yes must not take the merge back
    // or carry it out twice.
    question->ClickYesBtn();
    question->ClickNoBtn();
    Frames(60);
    EXPECT_EQ(Counts(), (std::map<std::string, int>{{"330", 1}}));

    // Whatever is over, the others do without it.
    struct Case {
        std::string item;
        int joined;
        std::map<std::string, int> made;
    };
    // The wildcard stays in all of them. Six 320s use five for two 330s and leave one, which the
    // wildcard can't improve. Five 1028s use three and leave two.
    const Case cases[] = {
        {"80", 3, {{"10", 1}, {"2110", 1}}},
        {"320", 6, {{"330", 2}, {"320", 1}, {"2110", 1}}},
        {"1028", 5, {{"1029", 1}, {"1028", 2}, {"2110", 1}}},
    };
    for (const Case& c : cases) {
        while (Object* item = Board().GetItemByKindType(0))
            item->Send("DestroyItem");
        Board().RemoveAllItemById("2110");
        Board().RemoveAllItemById("10");
        // The row goes left from 2, and with three things it ends at 0, where the wildcard is
        // dropped. So that cell is filled in each case.
        for (int i = 0; i < c.joined; ++i)
            Put(c.item, {2 - i, 0});
        Put("2110", {0, 3});
        Drag({0, 3}, {0, 0});
        EXPECT_EQ(Scene::Find("UseBaoshi"), nullptr) << c.item;
        EXPECT_EQ(Counts(), c.made) << c.item;
        EXPECT_EQ(At({0, 3}), "2110") << "it goes back";
    }
}

TEST_F(DragTest, NobodyHoldsWhatIsGone) {
    Object* item = Put("320", {0, 3});
    Press({0, 3});
    Carry({2, 2});
    EXPECT_TRUE(GameData::Instance().SelectItemInfo);
    item->Send("DestroyItem");
    Frames(2);
    // The selection points to the thing in the hand, and nothing but its removal can clear it
    // here, as the finger is still down.
    EXPECT_FALSE(GameData::Instance().SelectItemInfo);

    Release();
    Put("320", {{0, 0}, {1, 0}});
    item = Put("320", {0, 3});
    Press({0, 3});
    Carry({0, 0});
    // The target goes away after the hand has found it and before it lets go. With only one like
    // left there is no merge, and the thing must not stay hanging where it was dropped.
    Board().GetItemByLoacl({0, 0})->Send("DestroyItem");
    Frames(2);
    Release();
    Frames(40);
    EXPECT_EQ(item->Position(), item->Get<DragCtl>()->Home()) << "what it would have merged with has left";
    EXPECT_FALSE(GameData::Instance().SelectItemInfo);
}

TEST_F(DragTest, WhatIsCaughtInFlightStopsSparkling) {
    Put("320", {4, 4});
    Object* thrown = Board().CreateItemByPosition("320", Grid::Centre({-3, -3}));  // to its like
    Frames(8);
    // Pressed at the object's own position, since after 8 frames it is somewhere between the two
    // corners.
    Input::Press(0, View::ToScreen(thrown->Position()));
    Frames(1);
    EXPECT_NE(Scene::Find("itemParent/ItemTrail"), nullptr);
    Carry({0, 0});
    Release();
    Frames(90);
    EXPECT_EQ(At({0, 0}), "320");
    // The trail belonged to the flight that was cut short. It has to end though the flight never
    // arrived.
    EXPECT_EQ(Scene::Find("itemParent/ItemTrail"), nullptr);
}

TEST_F(DragTest, AKillAtAnyMomentLeavesEveryItemOnce) {
    Put("320", {{0, 0}, {1, 0}, {0, 3}});
    Put("2110", {3, 3});
    const auto before = Counts();
    Press({3, 3});
    // No release comes before Enter(), so nothing can be saved at the last moment: the stored
    // records must be right at each point.
    Enter();
    EXPECT_EQ(Counts(), before) << "in the hand";
    Press({0, 3});
    Carry({-4, -4});
    Enter();
    EXPECT_EQ(Counts(), before) << "on its way";
    EXPECT_EQ(At({0, 3}), "320");
    Drag({3, 3}, {0, 0});
    ASSERT_NE(Scene::Find<UseBaoshi>(), nullptr);
    Enter();
    EXPECT_EQ(Counts(), before) << "while it is asked";
    // The wildcard takes the cell of the lone 320, which has to move. Both new places must be
    // stored before the flight is over.
    Drag({3, 3}, {0, 3});
    Enter();
    EXPECT_EQ(Counts(), before) << "while one makes way";
    EXPECT_EQ(At({0, 3}), "2110");
    Cell third = Cell::Of(Board().GetItemByItemId("320")->Get<DragCtl>()->Tile()->localPos);
    // Where the pushed one went isn't fixed, so the third 320 is the one that lies in neither of
    // the two known cells.
    for (const auto& [key, tile] : Map().m_openDic)
        if (tile->itemId == "320" && Cell::Of(key) != Cell{0, 0} && Cell::Of(key) != Cell{1, 0})
            third = Cell::Of(key);
    Drag(third, {0, 0});
    Enter();
    EXPECT_EQ(Counts(), (std::map<std::string, int>{{"330", 1}, {"2110", 1}})) << "while they fly together";
    Board().CreateItemByPosition("60", {3, 3});
    Frames(1);
    Enter();
    // A created thing owns its cell from the start, even while it is still on its way there.
    EXPECT_EQ(Counts(), (std::map<std::string, int>{{"330", 1}, {"2110", 1}, {"60", 1}})) << "on its way from its source";
}

TEST_F(DragTest, ALargeItemPushesSmallOnesAsideOrStaysHome) {
    // Four cells: its own one, and those one step back in x, in y and in both. The checks below
    // move this shape about.
    const Cells own{{0, 0}, {0, -1}, {-1, -1}, {-1, 0}};
    Object* large = Put("250", {0, 0});
    large->Get<DragCtl>()->dragType = 1;
    for (Cell cell : own) {
        // The cells are marked by hand with the id of the thing that covers them, which is what
        // the board goes by when such a thing is moved.
        auto tile = Map().GetMapTileInfoByLocal(cell.Key());
        tile->flagItemId = "250";
        Map().UpdateMapInfo(tile);
    }
    auto covered = [] {
        std::string cells;
        for (const auto& [key, tile] : Map().m_openDic)
            if (!tile->flagItemId.empty())
                cells += key + " ";
        return cells;
    };
    const std::string home = covered();
    Put("320", {1, 0});
    Put("330", {1, -1});
    Put("1250", {4, 4});  // a tree
    auto locked = Map().GetMapTileInfoByLocal("-4,4,0");
    locked->limit = true;
    Map().UpdateMapInfo(locked);
    // Each fails for its own reason: at (4, 4) stands a tree, (-3, 4) would cover the locked (-4,
    // 4), (-4, 0) would reach x = -5 where there is no cell, and (0, 0) is where it lies already.
    for (Cell refused : {Cell{4, 4}, Cell{-3, 4}, Cell{-4, 0}, Cell{0, 0}}) {
        Drag({0, 0}, refused);
        EXPECT_EQ(covered(), home) << refused.Key();
        EXPECT_EQ(At({0, 0}), "250") << refused.Key();
    }

    Drag({0, 0}, {1, 0});
    // From (1, 0) it covers (0, 0), (0, -1) and (1, -1) as well, so the 320 and the 330 have to go
    // elsewhere. The counts further down prove that neither was lost.
    EXPECT_EQ(covered(), "0,-1,0 0,0,0 1,-1,0 1,0,0 ");
    EXPECT_EQ(At({1, 0}), "250");
    EXPECT_FALSE(large->Get<DragCtl>()->CarryTo({0, 0}));
    EXPECT_EQ(covered(), home) << "whoever does it for the player puts it down as a finger does";
    EXPECT_EQ(Counts(), (std::map<std::string, int>{{"250", 1}, {"320", 1}, {"330", 1}, {"1250", 1}}));
    // The pushed things and the new place must also be what the store holds.
    Enter();
    EXPECT_EQ(Counts(), (std::map<std::string, int>{{"250", 1}, {"320", 1}, {"330", 1}, {"1250", 1}}));
}

TEST_F(DragTest, TheMagnetGathersWhatIsAlike) {
    // Four alike lie far apart. The single 90 and the two 60s side by side are there for the
    // magnet to refuse.
    Put("320", Cells{{0, 0}, {4, 4}, {-4, -4}, {3, -3}});
    Put("90", {1, 0});
    Put("1250", {-1, 0});  // a tree stays where it is
    Put("60", Cells{{-4, 4}, {-4, 3}});
    Object* caller = Put("100", {-3, 0});
    caller->Get<BaseItem>()->ShowItemTips("60");
    GameData::Instance().magnetInfo = std::make_shared<MagnetInfo>(MagnetInfo{.isfree = true, .type = 1});
    Board().UseMagnetEvent();
    EXPECT_FALSE(caller->Find("ItemSceneTips")->Shown()) << "it would hide what shines";
    // Taps a cell and returns the button that offers to gather, or nothing when the thing has no
    // likes to bring.
    auto tap = [](Cell cell) {
        Press(cell);
        Release();
        Frames(20);
        return Board().GetItemByLoacl(cell)->Find("MagnetUI/view/collbtn");
    };
    EXPECT_FALSE(tap({1, 0})) << "it is alone";
    EXPECT_FALSE(tap({-4, 4})) << "they lie together";
    auto before = Counts();
    auto gather = tap({0, 0});
    ASSERT_TRUE(gather);
    gather->Get<Button>()->OnClick({});
    Frames(60);
    EXPECT_FALSE(tap({0, 0})) << "all have come";
    auto shine = [](Layer layer) {
        return std::ranges::all_of(Board().GetItemListById("320"), [=](Object* item) { return item->Get<Sprite>()->GetLayer() == layer; });
    };
    // Looked at before the magnet is put away: things that have just moved must not fall back
    // below the veil.
    EXPECT_TRUE(shine(Layer::feiji)) << "what has moved still lies above the veil";
    Board().EndUseMagnetEvent();
    EXPECT_TRUE(caller->Find("ItemSceneTips")->Shown());
    EXPECT_TRUE(shine(Layer::Default));
    EXPECT_EQ(Counts(), before);
    EXPECT_EQ(At({-1, 0}), "1250");
    for (Object* item : Board().GetItemListById("320")) {
        Cell cell = Cell::Of(item->Get<BaseItem>()->Tile()->localPos);
        // Four fit around the middle, so none may lie more than one cell away in either direction.
        // The tree at (-1, 0) has kept its cell meanwhile.
        EXPECT_LE(std::max(std::abs(cell.x), std::abs(cell.y)), 1) << cell.Key();
        EXPECT_LT((item->Position() - Grid::Stand(cell)).Length(), 0.1f);
    }
    // The use that was free has been spent.
    EXPECT_FALSE(GameData::Instance().magnetInfo->isfree);
}

TEST_F(DragTest, WhoTapsOnAfterGatheringMeansNothingThatLiesThere) {
    Object* heap = Put("320", {0, 0});
    Object* chest = Put("1720", {3, 3});
    // A little above the middle of the chest, and worked out once: the finger stays at this point
    // of the screen all the time.
    const Vec2 finger = View::ToScreen(chest->Position() + Vec3(0, 0.3f));
    auto tap = [&] {
        Input::Press(0, finger);
        Frames(4);
        Input::Release(0);
        Frames(1);
        return DialogManager::IsOpen("OpenBoxDlgNew");
    };
    Input::Press(0, finger);
    Frames(1);
    Likes::Gather(*heap->Get<BaseItem>());
    Input::Cancel(0);
    // Each round takes 12 frames and the 5 of the tap, so the taps come down after 12, 29 and 46
    // frames. All of them must be ignored; 40 frames after the last the chest has to open again.
    for (int i = 0; i < 3; ++i) {
        Frames(12);
        EXPECT_FALSE(tap()) << i;
    }
    Frames(40);
    EXPECT_TRUE(tap());
}

TEST_F(DragTest, FingersOnTheMapMoveItUnlessTheyCarrySomething) {
    View* view = View::Main();
    Object& camera = view->Owner();
    Put("320", {0, 0});
    auto slide = [](Vec2 from, Vec2 to) {
        Input::Press(0, from);
        Frames(2);
        Input::Move(0, to);
        Frames(2);
        Input::Release(0);
        Frames(2);
    };
    Vec2 middle = Window::Size() / 2, free = View::ToScreen(Grid::Centre({-3, 3}));

    // A press on a widget stays with it, wherever it goes; a pan doesn't stop under one.
    Object* button = Object::Create("button", Scene::Find("Canvas"));
    button->SetSize({100, 100});
    button->SetPosition(Grid::Centre({3, -3}));
    button->Add<Image>();
    Vec2 widget = View::ToScreen(button->Position());
    // Begins on the widget and ends on free ground, so the map must stay. The next slide is the
    // same way backwards and has to move it.
    slide(widget, free);
    EXPECT_EQ(camera.Position(), Vec3());
    slide(free, widget);
    EXPECT_LT(camera.Position().x, -1);
    Frames(120);  // it rolls out
    // The camera is put back only after the roll has ended, or it would drift on from the new
    // place.
    camera.SetPosition({});
    Frames(1);

    // The wheel zooms, but for lists under it.
    float zoom = view->Size();
    Input::Move(0, widget);
    Input::Wheel(1);
    Frames(1);
    // The finger only hovers here, and the wheel belongs to the widget under it. Over free ground
    // a smaller size means a closer view.
    EXPECT_EQ(view->Size(), zoom);
    Input::Move(0, free);
    Input::Wheel(1);
    Frames(1);
    EXPECT_LT(view->Size(), zoom);

    // Carried to the edge, it takes the map along.
    Press({0, 0});
    Input::Move(0, {middle.x, 5});
    Frames(30);
    EXPECT_LT(camera.Position().y, -2);
    Input::Move(0, middle);
    Frames(1);
    Vec3 there = camera.Position();
    // The order to go elsewhere comes while the thing is held near the middle. It has to wait and
    // not be lost, for after the release the camera must arrive at (5, 5).
    EventManager::dispatchEvent(EventType::MOVECAMERA, Vec3(5, 5));
    Frames(60);
    EXPECT_EQ(camera.Position(), there) << "who holds something isn't led away";
    Release();
    Frames(60);
    EXPECT_EQ(camera.Position().XY(), Vec2(5, 5)) << "but as soon as it is put down";

    // Nor does the land slide away below what is picked up; the map goes on when it is put down.
    const Vec3 thing = Board().GetItemByItemId("320")->Position();
    // The thing is brought to the middle of the view so that the camera's way can begin there. Ten
    // frames later the finger takes hold in mid-movement, and the camera has to stop until it lets
    // go.
    camera.SetPosition(thing);
    EventManager::dispatchEvent(EventType::MOVECAMERA, thing + Vec3(2, 2));
    Frames(10);
    Input::Press(0, View::ToScreen(thing));
    Frames(2);
    there = camera.Position();
    Frames(20);
    EXPECT_EQ(camera.Position(), there);
    Release();
    Frames(60);
    EXPECT_NEAR(camera.Position().x, thing.x + 2, 0.01f);

    // Two fingers zoom, though the first lies on an item.
    Cell cell = Cell::Of(Board().GetItemByItemId("320")->Get<DragCtl>()->Tile()->localPos);
    camera.SetPosition(Grid::Centre(cell));
    Press(cell);
    // The first finger is in the middle, the second goes from 100 to 200 beside it. The distance
    // doubles, so the view must come clearly closer, while the thing under the first finger stays
    // in its cell.
    Input::Press(1, middle + Vec2(100, 0));
    Frames(2);
    Input::Move(1, middle + Vec2(200, 0));
    Frames(2);
    float size = view->Size();
    EXPECT_LT(size, 5);
    EXPECT_EQ(At(cell), "320");
    Enter();
    EXPECT_FLOAT_EQ(View::Main()->Size(), size) << "the map keeps its zoom";
}

// The hand goes on while it lets go.
TEST_F(DragTest, TheLandStaysWhereAThingWasPutDown) {
    const Vec3 before = View::Main()->Owner().Position();
    Put("320", {0, 0});
    Frames(31);
    const Vec2 from = View::ToScreen(Grid::Centre({0, 0}));
    Input::Press(0, from);
    // Moves 12 units a frame up to 132, and lets go without a pause. That speed belongs to the
    // thing in the hand and must not be passed on to the map as a roll.
    for (int frame = 0; frame < 12; ++frame) {
        Frames(1);
        Input::Move(0, from + Vec2(float(frame) * 12, 0) * Window::Scale());
    }
    Release();
    Frames(30);
    EXPECT_EQ(At({0, 0}), "") << "it was carried";
    EXPECT_EQ(View::Main()->Owner().Position(), before);
}

TEST_F(DragTest, OnlyAFingerThatHasStrayedMovesTheMap) {
    Object& camera = View::Main()->Owner();
    const Vec2 free = View::ToScreen(Grid::Centre({-3, 3}));
    struct Case {
        const char* name;
        std::vector<float> steps;
        bool moves;
    };
    // Steps of up to 18 units in a moment are still a tap. Reaching 40 is a push.
    for (const Case& c : {Case{"a tap that slips", {2, 5, 8}, false}, {"a quick one that slips further", {9, 18}, false},
                          {"a push", {6, 20, 40}, true}}) {
        SCOPED_TRACE(c.name);
        // The camera is sent to (2, 2) before the finger comes. A tap must not stop it, so it
        // arrives exactly there; a push takes over and leaves it somewhere else.
        EventManager::dispatchEvent(EventType::MOVECAMERA, Vec3(2, 2));
        Input::Press(0, free);
        Frames(2);
        for (float step : c.steps) {
            Input::Move(0, free + Vec2(step, 0) * Window::Scale());
            Frames(1);
        }
        Release();
        Frames(60);
        EXPECT_EQ((camera.Position() - Vec3(2, 2)).XY().Length() > 0.01f, c.moves) << "it was on its way";
        camera.SetPosition({});
        Frames(1);
    }
}

TEST_F(DragTest, ASignTakesTheTapsThatCameDownOnIt) {
    Object* tree = Put("1250", {0, 0});
    Object* sign = Object::Create("sign");
    sign->SetLocalScale(View::unit);
    sign->SetSize({100, 40});
    sign->Add<Image>().SetLayer(Layer::panel);
    const Vec3 rim = Grid::Centre({0, 0}) + Vec3(0, 0.3f);
    // The sign is 40 high and its middle is 20 above the rim, so its lower edge lies just on the
    // rim, with the tree below.
    sign->SetPosition(rim + Vec3(0, 20 * View::unit));
    int taken = 0;
    SignTap::taken.Add(&sign->Add<SignTap>(), [&](const Object&) { ++taken; });
    for (float side : {-1.f, 1.f}) {  // below the rim, and above
        SCOPED_TRACE(side);
        taken = 0;
        Frames(31);
        const Vec2 from = View::ToScreen(rim + Vec3(0, side * 3 * View::unit));
        Input::Press(0, from);
        Frames(2);
        // Starts 3 units on one side of the rim and ends 3 on the other. The place where it came
        // down decides, so starting above means the sign and starting below means the tree.
        Input::Move(0, from - Vec2(0, side * 6) * Window::Scale());
        Frames(2);
        Release();
        EXPECT_EQ(taken, side > 0);
        EXPECT_EQ(ItemPanel::IsOpen(tree), side < 0);
        ItemPanel::CloseAny();
    }
}

TEST_F(DragTest, WhoTapsAnArrowMeansWhatItPointsAt) {
    Object* tree = Put("1250", {0, 0});
    // First the ground behind the arrow is empty. The second tree is put there at the end of the
    // first round, so in the second one the arrow must win over it.
    for (const char* behind : {"free ground", "another tree"}) {
        SCOPED_TRACE(behind);
        tree->Send("ShowJianTou", 9.f);
        Frames(31);
        Input::Press(0, View::ToScreen(tree->Find("jianTou")->ChildAt(0)->Position()));
        Frames(2);
        Release();
        EXPECT_TRUE(ItemPanel::IsOpen(tree));
        ItemPanel::CloseAny();
        Put("1250", {1, 1});
        Frames(31);
    }
}

TEST_F(DragTest, AMagnetMeansThingsAndNoArrowOverFreeGround) {
    Object* thing = Put("60", {0, 0});
    Put("60", {-3, 0});
    thing->Send("ShowJianTou", 9.f);
    Frames(31);
    // A global flag that the game sets while the magnet is in use. It is taken back right after
    // the tap, as the following tests would find it otherwise.
    CommondInfo::usemagent = true;
    Input::Press(0, View::ToScreen(thing->Find("jianTou")->ChildAt(0)->Position()));
    Frames(2);
    Release();
    CommondInfo::usemagent = false;
    EXPECT_FALSE(ItemPanel::IsOpen(thing));
}

// It catches no finger.
TEST_F(DragTest, WhoPullsAtAnArrowOverFreeGroundMovesTheMap) {
    Object* tree = Put("1250", {0, 0});
    tree->Send("ShowJianTou", 9.f);
    Frames(31);
    const Vec3 before = View::Main()->Owner().Position();
    const Vec2 from = View::ToScreen(tree->Find("jianTou")->ChildAt(0)->Position());
    Input::Press(0, from);
    Frames(2);
    for (int step = 1; step <= 5; ++step) {
        // Five steps of 30 lead well beyond what a tap allows. Then the arrow must behave as if it
        // weren't there.
        Input::Move(0, from + Vec2(30, 0) * float(step));
        Frames(1);
    }
    EXPECT_GT((View::Main()->Owner().Position() - before).XY().Length(), 0.5f);
    Release();
    EXPECT_FALSE(ItemPanel::IsOpen(tree));
}

TEST_F(DragTest, ATapCountsBesideAFingerThatRests) {
    Object* tree = Put("1250", {0, 0});
    Object* rested = Put("1250", {-3, 3});
    Object* counter = Object::Create("counter", Scene::Find("Canvas"));
    counter->SetSize({100, 100});
    counter->SetPosition(Grid::Centre({3, -3}));
    counter->Add<Image>();
    // The resting finger lies on free ground, on another tree and on a widget. In none of them may
    // it swallow the other one's taps, and its own late release must open nothing.
    for (Cell thumb : {Cell{-3, 0}, Cell{-3, 3}, Cell{3, -3}}) {
        SCOPED_TRACE(thumb.Key());
        Press(thumb);
        for (const char* time : {"the first tap", "the next"}) {
            Press({0, 0}, 1);
            Release(1);
            EXPECT_TRUE(ItemPanel::IsOpen(tree)) << time;
            ItemPanel::CloseAny();
        }
        Release();
        EXPECT_FALSE(ItemPanel::IsOpen(rested));
    }

    // Two thumbs in turn
    Press({0, 0});
    // The second comes down before the first goes up, and the releases follow each other. Each
    // must open the panel of its own tree.
    Input::Press(1, View::ToScreen(Grid::Centre({-3, 3})));
    Frames(4);
    Release(0);
    EXPECT_TRUE(ItemPanel::IsOpen(tree));
    Release(1);
    EXPECT_TRUE(ItemPanel::IsOpen(rested));
    ItemPanel::CloseAny();

    // Two on the same thing are one tap.
    Press({0, 0});
    Input::Press(1, View::ToScreen(Grid::Centre({0, 0})));
    Frames(2);
    Release(1);
    Release(0);
    EXPECT_TRUE(ItemPanel::IsOpen(tree));
    ItemPanel::CloseAny();

    // The other hand is full.
    Put("320", {0, 3});
    Press({0, 3});
    Carry({2, 2});
    // A tap beside a full hand opens nothing, since a panel would cover what is being carried.
    Press({0, 0}, 1);
    Release(1);
    EXPECT_FALSE(ItemPanel::IsOpen(tree));
    Balloon& balloon = Object::Create("balloon")->Add<Balloon>();
    balloon.Owner().SetPosition(Grid::Centre({-3, -3}));
    balloon.Owner().Add<Collider>().SetBox({-0.3f, -0.3f, 0.6f, 0.6f});
    Press({-3, -3}, 1);
    Release(1);
    // The balloon's click is over, but the first finger still holds the 320. The map must stay
    // locked until that one lets go.
    EXPECT_FALSE(GameCameraCtl::canmove()) << "something is still carried";
    Carry({3, 3});
    Release();
    EXPECT_EQ(At({3, 3}), "320");
}

// So many units to the right, within a moment
static void Slide(Vec2 from, float units) {
    Input::Press(0, from);
    Frames(2);
    Input::Move(0, from + Vec2(units, 0) * Window::Scale());
    Frames(2);
    Input::Release(0);
    Frames(1);
}

TEST_F(DragTest, WhoTapsTheSignOfWhatHasFlownAwayIsLedThere) {
    // A close view, so that a flight of 8 already ends out of sight.
    View::Main()->SetSize(2);
    for (bool isCovered : {false, true}) {  // a thing lies below the sign
        SCOPED_TRACE(isCovered);
        auto item = Put("60", {0, 0})->Get<BaseItem>();
        item->FlyToEndPos({8, 0});
        Frames(30);
        const Vec3 sign = Scene::Find("ItemWent")->Position();
        // The thing is put into the cell behind the sign. The tap has to go to the sign all the
        // same.
        if (isCovered)
            Put("320", Grid::At(sign));
        Slide(View::ToScreen(sign), 0);
        Frames(90);
        EXPECT_TRUE(View::ShownNow().Holds({8, 0}));
        EXPECT_FALSE(Scene::Find("ItemWent"));
        View::Main()->Owner().SetPosition({});
        item->Owner().Send("DestroyItem");
        Frames(60);
    }
}

TEST_F(DragTest, AQuickHandCarriesOnWhatItHasJustTouched) {
    // One cell's width in canvas units. Straight to the right leads from (0, 0) to (1, -1), and
    // twice as far to (2, -2).
    constexpr float kACell = 92;
    struct Case {
        const char* name;
        float first;    // how far the thing was carried just before, in canvas units; 0 is a tap
        int later;      // frames
        float then;
        Cell there;
        bool opens;
    };
    // Time and distance decide together. A second pull of 92 carries on after 12 or 15 frames. One
    // of 22 after 9 frames is a slip that does nothing. A touch without movement is a bounce after
    // 4 frames, and a real tap after 15.
    for (const Case& c : {Case{"put down, and on", kACell, 15, kACell, {2, -2}, false}, {"tapped, and away", 0, 12, kACell, {1, -1}, false},
                          {"a second tap that slips", 0, 9, 22, {0, 0}, false}, {"a finger that bounces", kACell, 4, 0, {1, -1}, false},
                          {"put down and opened", kACell, 15, 0, {1, -1}, true}}) {
        SCOPED_TRACE(c.name);
        View::Main()->SetSize(View::normalSize);
        View::Main()->Owner().SetPosition({});
        Put("1720", {0, 0});
        Frames(40);
        const Vec2 place = View::ToScreen(Grid::Centre({0, 0}));
        Slide(place, c.first);
        // A first tap may already have opened the chest. That dialog is removed, so that only the
        // second touch can be the one that opens it.
        if (auto dialog = Scene::Find("OpenBoxDlgNew"))
            dialog->Destroy();
        Frames(c.later);
        // The second touch comes down where the first one let go, that is, on the thing if it was
        // carried.
        Slide(place + Vec2(c.first, 0) * Window::Scale(), c.then);
        EXPECT_EQ(At(c.there), "1720");
        EXPECT_EQ(DialogManager::IsOpen("OpenBoxDlgNew"), c.opens);
        if (auto dialog = Scene::Find("OpenBoxDlgNew"))
            dialog->Destroy();
        Board().RemoveAllItemById("1720");
        Frames(40);
    }
}

TEST_F(DragTest, WhatTheOtherThumbTakesHoldOfComesAsSoonAsTheFirstIsPutDown) {
    Put("320", {0, 0});
    Object* next = Put("330", {-3, 3});
    Press({0, 0});
    Carry({1, 1});
    Press({-3, 3}, 1);
    Carry({-3, 0}, 1);
    // The second finger has moved, but its thing waits at home because only one can be carried.
    EXPECT_EQ(next->Position(), next->Get<DragCtl>()->Home()) << "one at a time";
    Carry({3, 0});
    Release();
    EXPECT_EQ(At({3, 0}), "320") << "the first goes on meanwhile";
    Frames(20);
    // No new press comes for the second finger. After the first release its thing has to come to
    // where that finger is now.
    EXPECT_LT((next->Position() - Grid::Centre({-3, 0})).Length(), 0.5f);
    EXPECT_FALSE(GameCameraCtl::canmove());
    Carry({-3, -3}, 1);
    Release(1);
    EXPECT_EQ(At({-3, -3}), "330");
    EXPECT_TRUE(GameCameraCtl::canmove());
}

// It began at the edge of its cell, and ends on the next one. From afar the same slip leads further.
TEST_F(DragTest, ATapThatSlipsCarriesNothing) {
    // Seen from 7.5 away, 19 units of the canvas cover more of the map. The limit for a slip
    // therefore has to be measured on the screen and not in cells.
    for (float size : {View::normalSize, 7.5f}) {
        SCOPED_TRACE(size);
        View::Main()->SetSize(size);
        Put("1720", {0, 0});
        Frames(40);
        const Vec2 top = View::ToScreen(Grid::Centre({0, 0}) + Vec3(0, 0.4f));
        Input::Press(0, top);
        Frames(4);
        Input::Move(0, top + Vec2(0, 19) * Window::Scale());
        Frames(4);
        Release();
        EXPECT_EQ(At({0, 0}), "1720");
        EXPECT_TRUE(DialogManager::IsOpen("OpenBoxDlgNew"));
        Scene::Find("OpenBoxDlgNew")->Destroy();
        Board().RemoveAllItemById("1720");
        Frames(40);
    }
}

TEST_F(DragTest, WhoseSlowTapSlipsIsShownWhatATapOpens) {
    const Object* clock = Put("2081", {0, 0});
    Frames(40);
    const Vec2 finger = View::ToScreen(Grid::Centre({0, 0}));
    Input::Press(0, finger);
    // Too long for a quick tap, and the 8 units are a small slip. Nothing is used up; the arrow
    // shows what the tap would have been for.
    Frames(50);
    Input::Move(0, finger + Vec2(0, 8) * Window::Scale());
    Frames(2);
    Release();
    EXPECT_TRUE(clock->Find("jianTou"));
}

TEST_F(DragTest, FromTheFarthestZoomThingsAreCarriedToTheNextCell) {
    // One cell is only a short way on the screen from here, and must not be taken for a slip.
    View::Main()->SetSize(7.5f);
    Put("60", {0, 0});
    Frames(40);
    Press({0, 0});
    Frames(20);
    Carry({1, 0});
    Release();
    EXPECT_EQ(At({1, 0}), "60");
}

// As on its island, where it belongs to the place.
TEST_F(DragTest, AStatueThatHasComeHomeIsCarriedAndMakesWay) {
    Put("5661", {0, 0});
    Drag({0, 0}, {2, 0});
    EXPECT_EQ(At({2, 0}), "5661");
    // The other way round: now the statue lies there and a small thing wants its cell.
    Put("60", {0, 0});
    Drag({0, 0}, {2, 0});
    EXPECT_EQ(At({2, 0}), "60");
}

TEST_F(DragTest, WhatDropsLiesBesideItsLikeUnlessThatIsLocked) {
    for (bool locked : {true, false}) {
        auto tile = Map().GetMapTileInfoByLocal(locked ? "4,4,0" : "-4,-4,0");
        tile->limit = locked;
        Put("60", tile->GetLocalVector3Int());
    }
    // Asked for near the locked one at (4, 4), it still has to go to the far corner. The only
    // neighbours of (-4, -4) on the meadow are (-3, -4) and (-4, -3), and both add up to -7.
    Object* dropped = Board().CreateItemByItemId("60", Cell{3, 3}.Key(), {});
    const Cell cell = Cell::Of(dropped->Get<DragCtl>()->Tile()->localPos);
    EXPECT_EQ(cell.x + cell.y, -7) << "beside the one that can be reached";
}

TEST_F(DragTest, WhatTheOtherThumbHoldsMayMergeOrMakeWayMeanwhile) {
    for (bool merges : {true, false}) {
        SCOPED_TRACE(merges);
        // Either way the first finger drops a 320 at (0, 0), where the second one has just taken
        // hold of something. If that is a 320, three come together and it is merged away out of
        // the hand. If it is a 330, only its cell is taken.
        Put(merges ? "320" : "330", {0, 0});
        Put("320", Cells{{-3, 3}, {1, 0}});
        Press({-3, 3});
        Carry({0, 1});
        Press({0, 0}, 1);
        Carry({2, -2}, 1);
        Carry({0, 0});
        Release();
        Frames(2);
        Carry({3, -3}, 1);
        // With its thing gone, the second finger holds nothing, so the map is free and no marks
        // are left. Otherwise it goes on carrying and puts the 330 down at (3, -3).
        EXPECT_EQ(GameCameraCtl::canmove(), merges);
        EXPECT_EQ(bool(Scene::Find("dragMarks")), !merges);
        Release(1);
        EXPECT_EQ(Counts(), (merges ? std::map<std::string, int>{{"330", 1}} : std::map<std::string, int>{{"320", 2}, {"330", 1}}));
        EXPECT_EQ(At({3, -3}), merges ? "" : "330");
        for (const char* id : {"320", "330"})
            Board().RemoveAllItemById(id);
        Frames(40);
    }
}

// On a thing each. The first one trembles, or has begun to pull, when the second one comes.
TEST_F(DragTest, TwoFingersMeanTheMapUnlessOneRestsOrCarries) {
    enum Means { Zoom, FirstCarries, SecondCarries };
    struct Case {
        const char* name;
        int late;     // frames until the second finger comes
        float first;  // canvas units that the first one has moved by then,
        bool goesOn;  // and whether it moves along with the second one
        Means means;
    };
    // A first finger that has gone only 8 units by the time the second comes still joins a zoom,
    // even after 60 frames. After 64 units it carries when it came 60 frames earlier, but not
    // after 8. After 320 frames of rest it is ignored.
    for (const Case& c : {Case{"at once", 0, 0, true, Zoom}, {"soon", 8, 64, true, Zoom}, {"slowly", 60, 8, true, Zoom},
                          {"only the second one moves", 60, 8, false, Zoom}, {"a hand that carries something", 60, 64, false, FirstCarries},
                          {"a palm", 320, 8, false, SecondCarries}}) {
        SCOPED_TRACE(c.name);
        View::Main()->SetSize(7);
        View::Main()->Owner().SetPosition({});
        Put("320", {-2, 2});
        Put("330", {2, -2});
        Frames(40);
        const Vec2 left = View::ToScreen(Grid::Centre({-2, 2})), right = View::ToScreen(Grid::Centre({2, -2}));
        auto move = [](int finger, Vec2 from, float units) { Input::Move(finger, from + Vec2(units, 0) * Window::Scale()); };
        Input::Press(0, left);
        for (int frame = 1; frame <= c.late; ++frame) {
            Frames(1);
            // Moves 8 units a frame until the case's distance is reached: 64 takes eight frames,
            // after which it keeps still.
            move(0, left, -std::min(c.first, float(frame) * 8));
        }
        Input::Press(1, right);
        for (int frame = 0; frame < 20; ++frame) {
            Frames(1);
            // The left one goes on to the left and the right one to the right, so for a zoom the
            // distance grows and the view comes closer. A single carried thing leaves the size at
            // 7.
            move(0, left, -c.first - (c.goesOn ? float(frame) * 6 : 0));
            move(1, right, float(frame) * 6);
        }
        Release(1);
        Release(0);
        EXPECT_EQ(View::Main()->Size() < 7, c.means == Zoom);
        EXPECT_EQ(At({-2, 2}) != "320", c.means == FirstCarries);
        EXPECT_EQ(At({2, -2}) != "330", c.means == SecondCarries);
        Board().RemoveAllItemById("320");
        Board().RemoveAllItemById("330");
    }
}

TEST_F(DragTest, ASecondTapMeansNothingThatTheMapHasBroughtThere) {
    Put("1250", {0, 0});
    Put("1720", {3, -3});
    const Vec2 finger = View::ToScreen(Grid::Centre({0, 0}));
    for (bool later : {false, true}) {
        View::Main()->Owner().SetPosition({});
        Frames(60);
        Slide(finger, 0);
        // The map moves by just the way between the two cells, so the chest is now under the
        // unmoved finger.
        View::Main()->Owner().SetPosition(Grid::Centre({3, -3}) - Grid::Centre({0, 0}));  // it makes room for a panel
        // After 12 frames the second tap still means the tree that was there before. After 25 the
        // player has seen the chest and means it.
        Frames(later ? 25 : 12);
        Slide(finger, 0);
        EXPECT_EQ(DialogManager::IsOpen("OpenBoxDlgNew"), later);
    }
}

TEST_F(DragTest, ANewMapIsSeenBeforeItHearsATap) {
    for (int frames : {0, 30}) {
        Put("1720", {0, 0});
        Enter();
        Frames(frames);
        // The tap comes at once in the first round and 30 frames later in the second. Only the
        // later one may open the chest.
        Slide(View::ToScreen(Grid::Centre({0, 0})), 0);
        EXPECT_EQ(DialogManager::IsOpen("OpenBoxDlgNew"), frames > 0);
    }
}

TEST_F(DragTest, AQuickTapThatSlipsMeansWhatItCameDownOn) {
    Object* tree = Put("1250", {0, 0});
    Frames(40);
    const Vec3 middle = Grid::Centre({0, 0});
    // Goes outwards from the middle, one canvas unit at a time, until nothing is hit. So the test
    // keeps working when the tree's collider changes its size.
    auto edge = [&](Vec3 way) {  // where the ground beside it begins
        Vec3 place = middle;
        while (Collider::Topmost(place))
            place = place + way * View::unit;
        return View::ToScreen(place);
    };
    const Vec2 side = edge({1, 0}), top = edge({0, 1});
    // Off its side, and on its rim, which gives way under the finger
    for (auto [finger, slip] : {std::pair(side - Vec2(4, 0) * Window::Scale(), 18.f), {top - Vec2(0, 1) * Window::Scale(), 0.f}}) {
        Slide(finger, slip);
        EXPECT_TRUE(ItemPanel::IsOpen(tree)) << slip;
        EXPECT_FALSE(GroundTap()) << "clouds there would answer, too: " << slip;
        ItemPanel::CloseAny();
        Frames(40);
    }
    // Begins 60 units outside, so here the ground itself is meant. It proves that the check above
    // isn't false for every touch.
    Slide(side + Vec2(60, 0) * Window::Scale(), 18);
    EXPECT_TRUE(GroundTap());
}

TEST_F(DragTest, AFingerThatTremblesTaps) {
    Object* tree = Put("1250", {0, 0});
    Put("1720", {2, 2});
    auto press = [](Cell cell, float units) {
        Frames(31);
        const Vec2 top = View::ToScreen(Grid::Centre(cell) + Vec3(0, 0.4f));  // over the cell behind it
        Input::Press(0, top);
        Frames(1);
        Input::Move(0, top + Vec2(0, units) * Window::Scale());
        Frames(20);
        Release();
    };
    // At 8 units it is a tap, at 14 a pull. The tree can't be carried, so for it the longer way
    // just opens nothing, while the chest leaves its cell.
    for (const auto& [units, taps] : std::map<float, bool>{{8, true}, {14, false}}) {
        SCOPED_TRACE(units);
        press({0, 0}, units);
        EXPECT_EQ(ItemPanel::IsOpen(tree), taps);
        ItemPanel::CloseAny();
        press({2, 2}, units);
        EXPECT_EQ(DialogManager::IsOpen("OpenBoxDlgNew"), taps);
        EXPECT_EQ(At({2, 2}) == "1720", taps) << "what is carried goes where the finger is";
        if (auto dialog = Scene::Find("OpenBoxDlgNew"))
            dialog->Destroy();
    }
}

namespace {
// Counts its clicks, so that a test can tell a single ring from two or none.
struct Bell : Component, Touchable {
    void OnClick(const Touch&) override { ++rung; }
    int rung = 0;
};
}
COMPONENT(Bell, Component);

TEST_F(DragTest, FingersThatZoomTapNothing) {
    Object* tree = Put("1250", {0, 0});
    Object* tower = Object::Create("tower");
    tower->SetPosition(Grid::Centre({-3, 3}));
    tower->Add<Collider>().SetBox({-0.3f, -0.3f, 0.6f, 0.6f});
    Bell& bell = tower->Add<Bell>();
    // Zooms with one steady finger on the thing and one that goes away from it. The flags choose
    // which of them comes and leaves first, as a steady finger looks most like a tap when it is
    // the first down or the last up.
    auto spread = [](Cell steady, bool steadyFirst, bool steadyLeavesFirst) {
        const float before = View::Main()->Size();
        const Vec2 from = View::ToScreen(Grid::Centre({3, -3}));
        Frames(31);
        if (steadyFirst)
            Input::Press(1, View::ToScreen(Grid::Centre(steady)));
        Input::Press(0, from);
        Frames(2);
        if (!steadyFirst)
            Input::Press(1, View::ToScreen(Grid::Centre(steady)));
        Frames(2);
        for (float step : {15.f, 30.f, 45.f}) {
            Input::Move(0, from + Vec2(step, -step));
            Frames(1);
        }
        Release(steadyLeavesFirst ? 1 : 0);
        Release(steadyLeavesFirst ? 0 : 1);
        EXPECT_LT(View::Main()->Size(), before);
        // The map may still move after the zoom. It is let run out before size and place are put
        // back for the next round.
        Frames(60);
        View::Main()->SetSize(7);
        View::Main()->Owner().SetPosition({});
        Frames(1);
    };
    for (bool first : {true, false})
        for (bool leaves : {true, false}) {
            spread({0, 0}, first, leaves);
            EXPECT_FALSE(ItemPanel::IsOpen(tree)) << first << leaves;
            spread({-3, 3}, first, leaves);
            EXPECT_EQ(bell.rung, 0) << first << leaves;
        }
    // A plain tap rings once, so the zeros above weren't due to a bell that can't be reached.
    Press({-3, 3});
    Release();
    EXPECT_EQ(bell.rung, 1);
    Press({-3, 3});
    Frames(150);
    Release();
    EXPECT_EQ(bell.rung, 1) << "a thumb that only rests";

    // A third finger that leaves doesn't pull the map together.
    const Vec2 middle = Window::Size() / 2;
    for (int finger : {0, 1, 2}) {
        // They lie 0, 60 and 240 right of the middle. When the first leaves, the remaining pair is
        // 180 apart instead of 60. That jump must become the new starting distance and not be read
        // as a zoom.
        Input::Press(finger, middle + Vec2(float(finger * finger) * 60, 0));
        Frames(2);
    }
    const float size = View::Main()->Size();
    Release(0);
    Frames(2);
    EXPECT_EQ(View::Main()->Size(), size);
}

TEST_F(DragTest, ABubbleIsPartOfItsItemAndRedOnAFullBoard) {
    Object* item = Put("330", {0, 0});
    item->Get<BaseItem>()->ShowItemTips("2015");
    auto bubble = item->Find("ItemSceneTips/bubble")->Get<Image>();
    Color white = bubble->Tint();
    // As many things as there are free cells, so not one is left.
    std::vector<std::string> many(size_t(Map().ManyCellsLeft()), "60");
    Board().CreateItemByList(many, "0,0,0", {});
    EXPECT_NE(bubble->Tint(), white);
    item->At<ItemSceneTips>("ItemSceneTips").SetType(ItemSceneTips::Busy);
    // Only a bubble that offers something needs a free cell. The type changes back and forth on
    // the same full board, so the colour has to follow the type, too, and not just the number of
    // free cells.
    EXPECT_EQ(bubble->Tint(), white) << "an hourglass needs no room";
    EXPECT_FALSE(item->Find("ItemSceneTips/bubble/icon")->Active());
    item->At<ItemSceneTips>("ItemSceneTips").SetType(ItemSceneTips::Gift);
    EXPECT_NE(bubble->Tint(), white);
    // One freed cell must change the colour at once, with no frame in between.
    Board().GetItemByItemId("60")->Send("DestroyItem");
    EXPECT_EQ(bubble->Tint(), white);

    Frames(60);
    Input::Press(0, View::ToScreen(bubble->Owner().Position()));
    Frames(2);
    // The finger is on the bubble, and the item under it is lifted, so the bubble passes the touch
    // on to its owner.
    EXPECT_GT(item->LocalScale().x, 1) << "the item answers";
}

TEST_F(DragTest, ABubbleComesSoftlyButNotInAnothersPlace) {
    Object* item = Put("330", {0, 0});
    auto seen = [=] { return item->Find("ItemSceneTips/bubble")->Alpha(); };
    // Both are shown in the same frame, so the first was never visible. The second must therefore
    // fade in as if it were the first.
    for (const char* id : {"2015", "60"}) {
        item->Get<BaseItem>()->HideItemTips();
        item->Get<BaseItem>()->ShowItemTips(id);
        EXPECT_EQ(seen(), 0) << "nobody has seen another one yet";
    }
    Frames(20);
    item->Get<BaseItem>()->HideItemTips();
    // After 20 frames the old bubble is fully seen, and the new one takes over at full strength.
    // Switching it off and on keeps that, but 20 frames without any bubble make the next one fade
    // in again.
    item->Get<BaseItem>()->ShowItemTips("60");
    EXPECT_EQ(seen(), 1);
    item->Find("ItemSceneTips")->SetActive(false);
    item->Find("ItemSceneTips")->SetActive(true);
    EXPECT_EQ(seen(), 1);
    item->Get<BaseItem>()->HideItemTips();
    Frames(20);
    item->Get<BaseItem>()->ShowItemTips("60");
    EXPECT_EQ(seen(), 0);
}

TEST_F(DragTest, TheMagnetAsksOnlyForWhatCanBecomeSomething) {
    const std::string kWildcard = "2110", kSite = "10020";
    for (const std::string& id : {std::string("60"), kWildcard, kSite}) {
        SCOPED_TRACE(id);
        // Only the one at (0, 0) gets a build record, which makes it a site. The record has to be
        // there before the thing is created.
        if (id == kSite)
            BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(id), Cell{0, 0}.Key());
        Object* item = Put(id, {0, 0});
        Put(id, {4, 4});
        // Lifted and lowered at once: only the list of those that would shine is wanted. It has to
        // agree with what can be asked, or something would shine that doesn't answer.
        auto lifted = Likes::Lift(Board());
        Likes::Lower(lifted);
        Likes::Ask(*item->Get<BaseItem>());
        auto question = item->Find("MagnetUI");
        EXPECT_EQ(bool(question), id == "60");
        EXPECT_EQ(std::ranges::any_of(lifted, [=](const auto& thing) { return &thing->Owner() == item; }), bool(question)) << "what shines answers";
        if (question) {
            EXPECT_EQ(question->At<Image>("view/icon").PictureName(), ItemRows::IconOf(id));
        }
        item->Send("DestroyItem");
    }
}

TEST_F(DragTest, ATreeThatIsWorkedAtOrHasSomethingReadyDoesNotMerge) {
    PlayInfo& player = *GameData::Instance().playInfo;
    player.initWorker();
    player.tiLi = 100;
    Put("1310", {{0, 0}, {1, 0}, {2, 0}});
    // Asks the tree at (0, 0), while it is the one at (1, 0) that works. One busy member has to
    // spoil the merge for all three.
    auto merges = [] { return Board().GetItemByLoacl({0, 0})->Get<BaseMoveCtl>()->CheckCanCompose(); };
    auto& tree = *Board().GetItemByLoacl({1, 0})->Get<KanFaItem>();
    EXPECT_TRUE(merges());
    tree.ClickCaiJi();
    EXPECT_FALSE(merges());
    Clock::Shift(60);
    Frames(300);
    // The work is over, but its yield still lies in the tree and would be lost in a merge. Only
    // after the tap has taken it may the three come together.
    ASSERT_FALSE(tree.Work().drops->empty());
    EXPECT_FALSE(merges());
    tree.ClickPrefaItem();
    EXPECT_TRUE(merges());
}

TEST_F(DragTest, WhatNeighboursPayCanBeRead) {
    for (Cell at : {Cell{0, 0}, {1, 0}, {-1, -1}, {2, -1}, {-2, 1}, {1, 2}}) {
        // Four in a square and the fifth from the corner make one merge of five with as many
        // neighbours as possible. The places are chosen so that the numbers would pile up
        // differently.
        Put("320", {at, at + Cell{1, 0}, at + Cell{0, 1}, at + Cell{1, 1}, {-4, -4}});
        Drag({-4, -4}, at);
        std::vector<Rect> numbers;
        for (Object* part : Board().Owner().Children())
            if (part->Name() == "addItemNum") {
                auto body = part->Find("body");
                const Vec2 size = body->Size() * body->LocalScale().x * View::unit;
                // Position() is the middle, so half of the size is taken off to get the corner.
                // The rectangle shrinks by 0.01, so that numbers which only share an edge don't
                // count as lying on each other.
                numbers.push_back(Rect{part->Position().x - size.x / 2, part->Position().y - size.y / 2, size.x, size.y}.Grown(-0.01f, -0.01f));
            }
        ASSERT_GE(numbers.size(), 2u);
        for (size_t i = 0; i < numbers.size(); ++i)
            for (size_t k = 0; k < i; ++k)
                EXPECT_FALSE(numbers[i].Touches(numbers[k])) << i << " lies on " << k << " at " << at.Key();
        Frames(120);
        for (Object* item : Board().Where([](const MapTileInfo&, const ItemInfo&) { return true; }))
            item->Send("DestroyItem");
    }
}

TEST_F(DragTest, TheTutorialPointsAtWhatItWaitsFor) {
    struct Case {
        int lesson;
        const char* item;
        bool shown;
    };
    // The same thing is pointed at in one lesson and not in another, and an item that the lesson
    // doesn't wait for gets no arrow.
    for (const Case& c : {Case{1, "1900", true}, {1, "320", false}, {3, "1250", true}, {5, "10", true}, {100, "1900", false}}) {
        GameData::Instance().guidId = c.lesson;
        Object* item = Put(c.item, {0, 0});
        EXPECT_EQ(bool(item->Find("jianTou")), c.shown) << c.lesson << " " << c.item;
        item->Send("HideJianTou");
        EXPECT_EQ(item->Find("jianTou"), nullptr);
        item->Send("DestroyItem");
    }
}

// Fingers, taps, time and restarts in any order
TEST_F(DragTest, CellsThingsAndRecordsAgreeWhateverHappens) {
    // The 320 is named three times, so it comes up three times as often as the others and merges
    // do happen.
    static const std::vector<std::string> kThings{"859", "1250", "1310", "1720", "1027", "320",  "320",
                                                  "320", "330",  "1900", "1970", "2110", "2115"};
    constexpr int kSteps = 1200, kRoom = 3;
    auto any = [] { return Cell{Random::Range(-4, 5), Random::Range(-4, 5)}; };
    auto tap = [](Vec3 place) {
        Frames(31);
        Input::Press(0, View::ToScreen(place));
        Frames(2);
        Input::Release(0);
        Frames(2);
    };
    GameData::Instance().playInfo->tiLi = 100000;
    auto& sites = BuildModel::Instance().List();
    // Collects every disagreement of a step as text. The loop ends at the first step that has any,
    // so the message shows the state right after the step that caused it.
    std::string wrong;
    for (int step = 0; step < kSteps && wrong.empty(); ++step) {
        const int what = Random::Range(0, 20);
        const Cell from = any(), to = any();
        // Of 20 numbers, 0 to 5 put something down, 6 to 12 drag, 13 to 17 tap, 18 lets time pass
        // and 19 restarts. If the cell is taken or only three are left, the first group drags
        // instead, so the board never fills up from here alone.
        if (what < 6 && Map().IsInIdleList(from.Key()) >= 0 && Map().ManyCellsLeft() > kRoom) {
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(kThings[size_t(Random::Range(0, int(kThings.size())))]);
            // What takes time to build needs its record before it is put down. Otherwise it would
            // lie there as a finished thing, and the last check would not cover it.
            if (item->needTime > 0)
                BuildModel::Instance().CreateBuildInfo(*item, from.Key());
            Put(item->itemId, from);
        } else if (what < 13) {
            Drag(from, to);
        } else if (what < 18) {
            tap(Grid::Stand(from));
            // A tap may bring up a button, which is then tapped as well, so that orders and
            // dialogs are also reached.
            if (auto button = Scene::Find<Button>(); button && button->Owner().Shown())
                tap(button->Owner().Position());
        } else if (what == 18) {
            Clock::Shift(Random::Range(0, 4000));
        } else {
            Enter();
        }
        Frames(3);
        // Two rules for each cell: the object on it shows the recorded id, or there is neither.
        // And the cell is in the list of free ones exactly when it is empty and not locked.
        for (const auto& [key, tile] : Map().m_openDic) {
            Object* item = Board().GetItemByLocal(key);
            const std::string shown = item ? item->Get<BaseItem>()->Info()->itemId : "";
            if (shown != tile->itemId || (Map().IsInIdleList(key) >= 0) != (tile->Empty() && !tile->limit))
                wrong += key + " has " + tile->itemId + " and shows " + shown + "\n";
        }
        // A build record must not outlive its thing or stay behind when that moves: its cell has
        // to hold the item it names.
        for (const auto& site : sites)
            if (At(Cell::Of(site->localPos)) != site->itemId)
                wrong += site->localPos + " isn't the site of " + site->itemId + "\n";
    }
    EXPECT_EQ(wrong, "");
}
