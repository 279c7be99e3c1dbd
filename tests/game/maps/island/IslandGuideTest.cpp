// How an island helps those who play it: arrows, tips, parcels, and land that opens by itself.

#include "IslandVisit.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/FellingItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/Parachute.h"
#include "game/land/ParachutePanel.h"
#include "game/land/SunItem.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandTaskDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/MapSigns.h"
#include "game/ui/PopupQueue.h"

namespace {

// Puts the player on an island of the Wide kind before each test. Its helpers work off whatever
// stands on a cell and tell whether an object bears an arrow.
class IslandGuideTest : public IslandVisit {
protected:
    void SetUp() override {
        IslandVisit::SetUp();
        Arrive(LandActivityInfo::Wide);
    }
    // Works it off at once.
    static void Clear(const std::string& cell) {
        // Each turn starts the work, lets an hour pass, waits until the game has noticed and takes
        // what fell. It ends when the cell is empty, after four turns at most.
        for (int step = 0; step < 4 && Board().GetItemByLocal(cell); ++step) {
            auto tree = Board().GetItemByLocal(cell)->Get<FellingItem>();
            // A fresh tree is at step 0 on the first turn. Step 0 on a later turn means that a new
            // one has grown there, and going on would fell that too.
            bool isNew = *tree->Work().step == 0;
            if (step && isNew)
                return;
            tree->ClickCaiJi();
            Clock::Shift(3600);
            Frames(70);
            tree->ClickPrefaItem();
            Frames(5);
        }
    }
    // A missing object counts as one without an arrow, so callers may pass the result of a search
    // as it is.
    static bool HasArrow(Object* item) { return item && item->Find("jianTou"); }
};

}

TEST_F(IslandGuideTest, WhoeverWantsFruitTellsWhereItGrows) {
    Object* bush = Make("5670");
    Object* sailor = Make("5684");
    Frames(60);
    sailor->Send("ClickTips");
    Frames(30);
    ASSERT_TRUE(Scene::Find("IsolaTipDlg"));
    TakePicture("tip");
    Scene::Find("IsolaTipDlg")->Send("ClickCloseEvent");
    Frames(60);
    EXPECT_FALSE(Scene::Find("IsolaTipDlg"));
    EXPECT_TRUE(HasArrow(bush));
    // With no bush left in the open, the second question must move the view to one that is still
    // hidden.
    Board().RemoveAllItemById("5670");
    sailor->Send("ClickTips");
    Frames(90);
    EXPECT_TRUE(View::ShownNow().Holds(Grid::Centre(Cell::Of(IslandCells::UnderClouds("5670")->localPos)).XY())) << "the next one grows under clouds";
}

TEST_F(IslandGuideTest, FindLeadsToATreeAtWhichNobodyWorks) {
    Board().RemoveAllItemById("5653");
    Make("5653", 2);
    // The first work on a fresh tree is over at once, so it is gathered and begun again; only the
    // second leaves time on the clock and makes the tree busy.
    auto tree = IslandSources::Of("5621")->Get<FellingItem>();
    tree->ClickCaiJi();  // takes no time
    Frames(70);
    tree->ClickPrefaItem();
    Frames(5);
    tree->ClickCaiJi();
    ASSERT_GT(tree->Work().Left(), 0);
    auto other = IslandSources::Of("5621")->Get<FellingItem>();
    EXPECT_NE(other, tree);
    EXPECT_EQ(other->Info()->itemId, "5653");
}

// The middle one of three merges with nothing.
TEST_F(IslandGuideTest, FindLeadsToOneThatMergesWithTheOthers) {
    constexpr const char *kPiece = "5621", *kMadeOfThree = "5622";
    Board().RemoveAllItemById(kPiece);
    Make(kPiece, 3);
    const auto likes = Board().GetItemListById(kPiece);
    // Tells whether the thing would merge if it were put on the cell of one of the others.
    const auto merges = [&](const Object* thing) {
        return std::ranges::any_of(likes, [=](const Object* other) {
            return other != thing && !thing->Get<BaseMoveCtl>()->MergesWith(Cell::Of(other->Get<BaseItem>()->Tile()->localPos)).empty();
        });
    };
    // The test rests on this layout: two of the three can merge by a move and one cannot, so a
    // wrong choice is possible.
    ASSERT_EQ(std::ranges::count_if(likes, merges), 2);
    EXPECT_TRUE(merges(IslandSources::Of(kMadeOfThree)));
    std::set<Object*> shown;
    // Asks twice and notes who bears the arrow. The long wait lets the first arrow go, as the
    // search by name would otherwise find it again.
    for (int asked = 0; asked < 2; ++asked) {
        IslandSources::LeadTo(kMadeOfThree);
        Frames(2);
        EXPECT_EQ(Scene::Find("ui/itemInfo/hint")->Get<Label>()->GetText(), Texts::WithSprites(90271, kMadeOfThree));
        shown.insert(Scene::Find("jianTou")->Parent());
        Frames(240);
    }
    EXPECT_EQ(shown.size(), 2u) << "who asks again is shown the next one";
    EXPECT_TRUE(std::ranges::all_of(shown, merges));
}

// Five sources are tried in order of cost. A tree with the wanted thing ready comes first, then an
// idle one, then one holding something else, then an item to open, and last a tree at work. Each
// step below takes away the best choice left, until the end brings back a ripe one.
TEST_F(IslandGuideTest, FindLeadsToTheTreeOnWhichItIsReady) {
    Board().RemoveAllItemById("5651");
    Object* trees[] = {Make("5651"), Make("5651"), Make("5652")};
    // Writes straight into the tree's work, so it stands finished with exactly one drop and no
    // time has to pass.
    auto ripen = [](Object* tree, const char* drop) {
        const auto& work = tree->Get<FellingItem>()->Work();
        *work.state = FellingItem::Progress::Done;
        *work.drops = {drop};
    };
    ripen(trees[0], "2071");
    EXPECT_EQ(IslandSources::Of("5601"), trees[1]) << "something else has to be taken there first";
    auto begin = [](Object* tree) {
        const auto& work = tree->Get<FellingItem>()->Work();
        *work.state = FellingItem::Progress::Working;
        *work.began = Clock::Now();
        *work.seconds = 60;
    };
    // Only the second tree is busy now. The first still holds 2071, and emptying it is preferred
    // to the idle 5652.
    begin(trees[1]);
    EXPECT_EQ(IslandSources::Of("5601"), trees[0]) << "which costs nothing";
    begin(trees[0]);
    EXPECT_EQ(IslandSources::Of("5601"), Board().GetItemByItemId("5641")) << "which can be opened meanwhile";
    Board().RemoveAllItemById("5641");
    EXPECT_EQ(IslandSources::Of("5601")->Get<BaseItem>()->Info()->itemId, "5651") << "another tree costs more than to wait";
    // Even the dearer kind wins once the wanted thing lies ready on it.
    ripen(trees[2], "5601");
    EXPECT_EQ(IslandSources::Of("5601"), trees[2]);
}

TEST_F(IslandGuideTest, TheStarTrackShowsWhereItGoesOn) {
    auto show = [] {
        DialogManager::Call("OpenLandStarDlg");
        Frames(60);
        TakePicture("track");
        Scene::Find("LandActivityDlg/view/showBtn")->Get<Button>()->Click();
        Frames(60);
        TakePicture("place");
        EXPECT_FALSE(PopupQueue::MapHidden());
    };
    // The bridge 5665 stands on this part, so it has to be open before the task can point there.
    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(3);
    data.Island()->mainTaskIds = {std::make_shared<LandMainTaskState>(LandMainTaskState{59, 1, 0, LandMainTaskState::Place, 5665})};
    show();
    EXPECT_TRUE(HasArrow(Board().GetItemByItemId("5665"))) << "what the task is about";
    // The first arrow must have gone by the second look, which accepts an arrow on any item and
    // would be content with the old one.
    Frames(200);
    data.Island()->mainTaskIds.clear();
    show();
    EXPECT_FALSE(Board().Where([](const MapTileInfo& tile, const ItemInfo&) { return HasArrow(Board().GetItemByLocal(tile.localPos)); }).empty())
        << "something that brings stars";
}

// What merges brings stars for nothing, a tree costs energy.
TEST_F(IslandGuideTest, TheWayOnLeadsToThreeThatLieApartBeforeATree) {
    data.Island()->mainTaskIds.clear();
    // Everything that could merge is cleared away, so the three pieces set out below are the only
    // ones to lead to.
    for (Object* item : Board().GetMergeable())
        item->Send("DestroyItem");
    Frames(2);
    constexpr const char* kPiece = "5621";
    std::vector<Cell> cells;
    // The loop runs over a copy, because a cell that is filled leaves the idle list.
    for (const auto& tile : std::vector(Map().idleList)) {
        const Cell cell = Cell::Of(tile->localPos);
        // Counts steps along both axes: (3,4) and (4,4) are 1 apart and too near, while (3,4) and
        // (4,5) are 2 apart and will do.
        const auto isNear = [=](Cell other) { return std::abs(cell.x - other.x) + std::abs(cell.y - other.y) < 2; };
        if (cells.size() < 3 && std::ranges::none_of(cells, isNear)) {
            cells.push_back(cell);
            // The tile gets its item first, then the map is told, and the object is made last from
            // a tile that already names it.
            tile->itemId = kPiece;
            Map().UpdateOpenMapDic(tile);
            Board().CreateSceneItem(ItemRows::GetItemInfoById(kPiece), tile, tile->Stand(), Came::Opened);
        }
    }
    Frames(2);
    const auto pieces = Board().GetItemListById(kPiece);
    ASSERT_EQ(pieces.size(), 3);
    // No piece may be able to merge where it lies, or the test would not show that scattered ones
    // are found.
    ASSERT_TRUE(std::ranges::none_of(pieces, [](const Object* item) { return item->Get<BaseMoveCtl>()->CheckCanCompose(); }));
    EXPECT_TRUE(LandTaskDialog::LeadOn());
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(pieces, HasArrow));
}

TEST_F(IslandGuideTest, ArrowsRunToWhatOneIsSentTo) {
    Rec<MapTileInfo> tile = Map().idleList.front();
    tile->itemId = "5665";
    // The limit marks the bridge as not yet usable, the state in which it sends arrows.
    tile->limit = true;
    Map().UpdateOpenMapDic(tile);
    Object* bridge = Board().CreateSceneItem(ItemRows::GetItemInfoById(tile->itemId), tile, tile->Stand(), Came::Opened);
    bridge->Send("ShowArrowPaths");
    Frames(20);
    ASSERT_TRUE(Scene::Find("arrows"));
    // The bridge's own arrow is awaited with the view on it, for up to 20 times 30 frames. The
    // counter then tells an arrow that came from a wait that ran out.
    View::Main()->Owner().SetPosition(Vec3(bridge->Position().XY()));
    int wait = 0;
    for (; wait < 20 && !HasArrow(bridge); ++wait)
        Frames(30);
    EXPECT_LT(wait, 20);
    EXPECT_GT(Scene::Find("arrows")->ChildCount(), 0);
    TakePicture("arrows");
    // The trail is still there when the bridge gets its arrow and has to clear itself away
    // afterwards.
    Frames(130);
    EXPECT_FALSE(Scene::Find("arrows"));
}

// What stands before it is felled, and the task to reach it is done.
TEST_F(IslandGuideTest, ABrokenBridgeHasToBeReached) {
    data.isolaStateInfo->tiLiNum = 500;
    auto task = std::make_shared<LandMainTaskState>(LandMainTaskState{59, 1, 0, LandMainTaskState::Place, 5665});
    data.Island()->mainTaskIds.push_back(task);
    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(3);
    Object* bridge = Board().GetItemByItemId("5665");
    ASSERT_TRUE(bridge);
    auto blocks = IslandCells::BlocksOf(*bridge->Get<BaseItem>()->Tile());
    // Exactly one cell may block the bridge, since only that one is worked off below.
    ASSERT_EQ(blocks.size(), 1u);
    Enter();
    // Entering builds the board anew, so the pointer from before is dead and the bridge has to be
    // looked up again.
    bridge = Board().GetItemByItemId("5665");
    EXPECT_TRUE(bridge->Get<BaseItem>()->Tile()->limit);
    bridge->Send("ShowArrowPaths");
    Frames(2);
    EXPECT_TRUE(Scene::Find("arrows"));
    View::Main()->Owner().SetPosition(Vec3(bridge->Position().XY()));
    Frames(200);
    TakePicture("reach");
    // Felling the last block must lift the limit and finish the task at once, without a new
    // arrival.
    Clear(blocks[0]);
    EXPECT_FALSE(Board().GetItemByItemId("5665")->Get<BaseItem>()->Tile()->limit);
    EXPECT_TRUE(data.Island()->mainTaskIds.back()->Done());
}

// The island was laid out anew since, and what should be felled has never stood on this player's.
TEST_F(IslandGuideTest, ABridgeWaitsForNothingThatIsNotThere) {
    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(3);
    auto blocks = IslandCells::BlocksOf(*Board().GetItemByItemId("5665")->Get<BaseItem>()->Tile());
    // The block is destroyed and not felled, so nothing tells the bridge and its limit stays. Only
    // the next arrival finds that there is nothing to wait for.
    Board().GetItemByLocal(blocks[0])->Send("DestroyItem");
    ASSERT_TRUE(Board().GetItemByItemId("5665")->Get<BaseItem>()->Tile()->limit);
    Enter();
    EXPECT_FALSE(Board().GetItemByItemId("5665")->Get<BaseItem>()->Tile()->limit);
}

TEST_F(IslandGuideTest, AnArrowShowsTwiceThatTreesGrowBack) {
    Board().RemoveAllItemById("5653");
    data.isolaStateInfo->openMapTypeList = {1, 2, 3, 4, 5, 6, 7, 8};
    data.isolaStateInfo->tiLiNum = 2000;
    // The cell is kept and not the object, because each felling replaces the tree that stands
    // there.
    std::string cell = Make("5653")->Get<BaseItem>()->Tile()->localPos;
    for (int time = 1; time <= 3; ++time) {
        Clear(cell);
        Object* tree = Board().GetItemByLocal(cell);
        ASSERT_TRUE(tree) << time;
        // The arrow comes with the first and second regrowth and stays away at the third.
        EXPECT_EQ(HasArrow(tree), time <= 2) << time;
    }
}

TEST_F(IslandGuideTest, ArrowsShowWhereToBeginUntilOneHas) {
    auto trees = Board().GetItemListByKindType(ItemInfo::Felling);
    ASSERT_GE(trees.size(), 2u);
    trees[0]->Send("ShowGuidArrowUI");
    trees[1]->Send("ShowGuidArrowUI");
    // A long wait with no touch: these arrows must not run out by themselves.
    Frames(600);
    EXPECT_TRUE(HasArrow(trees[0]) && HasArrow(trees[1]));
    // Only the second tree is touched, yet both arrows have to go.
    trees[1]->Send("ClickPrefaItem");
    Frames(2);
    EXPECT_FALSE(HasArrow(trees[0]) || HasArrow(trees[1]));
    trees[0]->Send("ShowGuidArrowUI");
    IslandSources::Show(Make("5670"));
    EXPECT_FALSE(HasArrow(trees[0])) << "something else is told of";
}

// What the clouds ask for can be read on arrival, and the first suns fly when the help has been read, clear of the tasks.
TEST_F(IslandGuideTest, NothingIsMissedOnArrival) {
    // Only the first part is open, and this is saved before Enter so that the arrival starts from
    // it.
    data.isolaStateInfo->openMapTypeList = {1};
    data.SaveIsolaStateInfo();
    Enter();
    Frames(60);
    // Gives a place as a share of the view, so the limits below hold for any screen size.
    auto place = [](const Object& thing) { return View::Main()->WorldToView(thing.Position()); };
    auto land = Scene::Find("Grid");
    int signs = 0;
    for (Object* sign : land->Children())
        if (sign->Name().starts_with("yun")) {
            ++signs;
            EXPECT_LT(place(*sign).y, 0.88f) << sign->Name() << " lies under the counters";
            EXPECT_GT(place(*sign).x, 0.15f) << sign->Name();
            EXPECT_LT(place(*sign).x, 0.9f) << sign->Name();
        }
    EXPECT_EQ(signs, 3);

    data.Island()->suntime = 0;
    data.SaveIsolaStateInfo();
    Enter();
    Object* help = DialogManager::Call("OpenLandDesc");
    ASSERT_TRUE(help);
    // Suns would be due by now, so none may show as long as the help is open.
    Frames(180);
    EXPECT_TRUE(Scene::FindAll<SunItem>().empty()) << "nobody can tap them";
    help->Destroy();
    Frames(120);
    auto suns = Scene::FindAll<SunItem>();
    ASSERT_GE(suns.size(), 2u);
    // The first one is still near the right edge, so the player has its whole flight to tap it.
    EXPECT_GT(place(suns.front()->Owner()).x, 0.8f);
    Frames(90 * 60);  // up to five, one behind the other
    EXPECT_TRUE(Scene::FindAll<SunItem>().empty()) << "they have flown past";
}

TEST_F(IslandGuideTest, WhatWasMadeDriftsByOnceMore) {
    auto& player = GameData::Instance().playInfo;
    player->zuanShi = 100;
    data.isolaStateInfo->starLevel = IsolaStateInfo::kLastLevel;  // no new level gets in between
    auto& tables = GameModelManager::Instance();
    // The positions are noted before anything is made, as the idle list changes with each new
    // item.
    std::vector<std::string> cells;
    for (int i = 0; i < 3; ++i)
        cells.push_back(Map().idleList.at(size_t(i))->localPos);
    // This first product is too low to bring a parcel; the next one up, 5605, does.
    Board().CreateComposeEvent(tables.GetItemInfoById("5603"), tables.GetItemInfoById("5604"), {cells[0]}, 1, 0);
    EXPECT_FALSE(Scene::Find<Parachute>());
    Board().CreateComposeEvent(tables.GetItemInfoById("5604"), tables.GetItemInfoById("5605"), {cells[1]}, 1, 0);
    auto parcel = Scene::Find<Parachute>();
    ASSERT_TRUE(parcel);
    Frames(140);
    // The parcel drifts, so the view is set on it right before the press and the finger lands
    // where it is now.
    View::Main()->Owner().SetPosition(Vec3(parcel->Owner().Position().XY()));
    Frames(1);
    Input::Press(0, View::ToScreen(parcel->Owner().Position()));
    Frames(2);
    Input::Release(0);
    Frames(40);
    auto offer = Scene::Find<ParachutePanel>();
    ASSERT_TRUE(offer);
    TakePicture("parcel");
    int before = Board().GetItemNumById("5605");
    offer->onClickedBuyBtn();
    offer->onClickedBuyBtn();
    EXPECT_EQ(Board().GetItemNumById("5605"), before + 1);
    // The price is 6 or 3. A rest of 94 could also mean two purchases at 3, which the item count
    // above rules out.
    EXPECT_TRUE(player->zuanShi == 94 || player->zuanShi == 97) << player->zuanShi;
}

// Clouds that ask for nothing part as soon as something beside them is cleared.
TEST_F(IslandGuideTest, LandOpensBesideWhatWasCleared) {
    // Takes the first cell of a part and goes one step along y, to stand for a place that was just
    // cleared.
    auto beside = [](int part) { return Cell::Of(IsolaMapData::Of(701).at(part).front()->localPos) + Cell{0, 1}; };
    auto land = Scene::Find<IsolaMapCreateCtl>();
    // Part 2 has a demand of its own, so clearing something beside it must leave it shut.
    land->OpenBeside(beside(2));
    EXPECT_FALSE(IslandCells::MaptypeIsOpen(2));
    int items = Board().Count();
    land->OpenBeside(beside(8));
    EXPECT_TRUE(IslandCells::MaptypeIsOpen(8));
    EXPECT_GT(Board().Count(), items);
    items = Board().Count();
    Enter();
    // The part was saved as open together with its items, so a new arrival neither loses them nor
    // lays them out twice.
    EXPECT_EQ(Board().Count(), items);
}

TEST_F(IslandGuideTest, FruitGrowsWhereSomebodyAsksForIt) {
    Object* fruit = Board().CreateItemByPosition("5631", {});
    EXPECT_EQ(fruit->Get<BaseItem>()->Info()->itemId, "5631");
    // The same request on an island of the Stars kind yields 5601 instead, so the kind of run
    // decides and not the caller.
    data.Island()->typindex = LandActivityInfo::Stars;
    EXPECT_EQ(Board().CreateItemByPosition("5631", {})->Get<BaseItem>()->Info()->itemId, "5601");
}

TEST_F(IslandGuideTest, AnArrowAtTheUpperEdgeIsSeenBelowTheCounters) {
    constexpr float kHigh = 2.3f;  // over a bubble
    Vec3 highest;
    for (const auto& [part, rows] : IsolaMapData::Of(701))
        for (const auto& row : rows)
            if (Vec3 place = Grid::Centre(Cell::Of(row->localPos)); place.y > highest.y)
                highest = place;
    auto& camera = *Scene::Find<GameCameraCtl>();
    // Tried at the nearest, usual and widest zoom, because the arrow's height is fixed on the map
    // while the counters take a share of the view.
    for (float size : {camera.leastSize, View::normalSize, camera.mostSize}) {
        View::Main()->SetSize(size);
        camera.ShowPlace(highest);
        const Rect seen = View::ShownNow();
        // Say the view starts at 0, is 10 high and the counters take 0.2 of it: the edge is at 8,
        // and the place itself must then lie below 5.7.
        EXPECT_LT(highest.y + kHigh, seen.y + seen.h * (1 - MapSigns::counters)) << size;
    }
}

// However a finger pushes, the island stays before the player's eyes.
TEST_F(IslandGuideTest, NobodyGetsLostAtSea) {
    for (Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1), Vec2(1, 1)}) {
        // Thirty pushes of 250 along an axis would carry the view 7500 away if nothing held it.
        // Each way starts where the one before ended.
        for (int push = 0; push < 30; ++push) {
            Input::Press(0, Vec2(667, 375));
            Frames(1);
            Input::Move(0, Vec2(667, 375) + way * 250);
            Frames(1);
            Input::Release(0);
            Frames(1);
        }
        Rect shown = View::ShownNow();
        int cells = 0;
        // Counts the island's cells whose centre is in view, over all parts, whether open or still
        // under clouds.
        for (const auto& [part, rows] : IsolaMapData::Of(701))
            cells += int(std::ranges::count_if(rows, [&](const auto& row) { return shown.Holds(Grid::Centre(Cell::Of(row->localPos)).XY()); }));
        EXPECT_GT(cells, 60) << way.x << ", " << way.y;
        TakePicture("sea" + ToText(int(way.x)) + ToText(int(way.y)));
    }
}
