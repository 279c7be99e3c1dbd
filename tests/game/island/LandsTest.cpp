/*
 * Checks the data of the islands and plays on them without a person. LandsTest gathers the islands
 * that have map data and looks up their pictures, items, texts and stars. IslandPlayer sets up a
 * fresh island through Visit() and then offers small moves, each of which returns whether it has
 * changed something, so that tests chain them with || until nothing is left to do. FirstIslands
 * plays that way hour by hour until the last star. All of it works on the singletons for island
 * state and open cells, which Visit() has to replace before the scene is loaded and TearDown()
 * empties again.
 */
#include <algorithm>
#include <set>

#include "../GameTest.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameData.h"
#include "game/island/IsolaDataCtl.h"
#include "game/board/FellingItem.h"
#include "game/island/IsolaItemCreateCtl.h"
#include "game/island/IsolaMapCreateCtl.h"
#include "game/island/IsolaMapData.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BaseStoryDialog.h"

// Every island that the calendar or the rotation may choose.
namespace {
class LandsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GameData::Instance().ReadLocalData();
        // Numbers without map data are passed over, so a new island between 291 and 799 is picked
        // up by itself. The count of 78 in the first test then has to be raised with it.
        for (int island = 291; island < 800; ++island)
            if (!IsolaMapData::Of(island).empty())
                islands.push_back(island);
    }
    void TearDown() override {
        // The island state and the cells belong to singletons that outlive a test. What stays in
        // them would be found by the next one.
        IsolaDataCtl::Instance().isolaStateInfo.Clear();
        GlobalManager::isolaMapCtl().m_openDic.Clear();
        GameTest::TearDown();
    }
    std::vector<int> islands;
};
}

TEST_F(LandsTest, EachHasItsLandItsItemsAndItsStars) {
    EXPECT_EQ(islands.size(), 78u);
    auto& tables = GameModelManager::Instance();
    for (int island : islands) {
        // Collects the ids from the cells and, further down, from the island's collection list.
        // Being a set, it has each id looked up just once, however many cells hold it.
        std::set<std::string> lying;
        for (const auto& [part, cells] : IsolaMapData::Of(island))
            for (const auto& cell : cells) {
                // The tables name a ground without its last digit: a ground called x has to have
                // the picture world/x0.
                for (const std::string& ground : {cell->openIcon, cell->limitIcon})
                    EXPECT_TRUE(Pictures::Find("world/" + ground + "0")) << island << ": " << ground;
                if (!cell->itemId.empty())
                    lying.insert(cell->itemId);
            }
        EXPECT_GT(lying.size(), 15u) << island;
        const auto& beach = IsolaMapData::Of(island).at(IsolaMapCreateCtl::firstArea);
        // Counts the cells of the first area that have nothing on them. Under 18, a player would
        // have too little room for the first merges.
        EXPECT_GE(std::ranges::count_if(beach, [](const auto& cell) { return cell->itemId.empty(); }), 18) << "no room to merge on " << island;
        for (const auto& row : IsolaDataCtl::Instance().GetTuJianList(island))
            lying.insert(row->itemId);
        for (const std::string& id : lying) {
            // This has to stop the test when it fails, since the lines after it read fields of the
            // row.
            ASSERT_TRUE(tables.GetItemInfoById(id)) << island << " has no item " << id;
            EXPECT_TRUE(Pictures::Find(tables.IconOf(id))) << island << ": " << tables.IconOf(id);
            EXPECT_FALSE(CommonUtils::SetLanguageText(ToInt(tables.GetItemInfoById(id)->itemName)).empty()) << id;
        }
        for (const auto& sight : IsolaMapData::SightsOf(island))
            EXPECT_TRUE(Pictures::Find("land/" + sight.picture)) << island << ": " << sight.picture;
        EXPECT_TRUE(Pictures::Find(IsolaMapData::LookOf(island).sea)) << island;
        EXPECT_EQ(IsolaDataCtl::GetLandStarLevelList(island).size(), 12u) << island;
        EXPECT_TRUE(IsolaDataCtl::GetLandActivityConfig(island)) << island;
        // The speaker's number is made from the island's: 402 asks for 4021.
        EXPECT_TRUE(tables.GetSpeaker(island * 10 + 1)) << "nobody speaks for " << island;
    }
}

namespace {
// A player who merges whatever is there to merge, opens what is closed, and looks in once an hour for as long as there is
// stamina.
class IslandPlayer : public LandsTest {
protected:
    void Visit(int island, int kind) {
        // Everything of the island before is dropped: the state, the list of free cells and the
        // cells themselves. Dict::Clear is named outright, so the base's version runs and not one
        // that the dictionary's own type may have.
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        GlobalManager::isolaMapCtl().ClearIdleList();
        GlobalManager::isolaMapCtl().m_openDic.Dict::Clear();
        auto run = std::make_shared<LandActivityInfo>();
        run->activityId = island;
        run->typindex = kind;
        run->openTime = Clock::Now();
        // Nine days leave room for the longest game here, which shifts the clock by 72 hours.
        run->gameTime = 9 * 86400;
        data.isolaStateInfo->landActivityInfo = run;
        data.isolaStateInfo->firstEnter = 2;
        data.isolaStateInfo->tiLiNum = 75;
        // The name of the scene is worked out from the run, and the scene finds its state in the
        // singletons, so loading comes after all of the settings above.
        Scene::Load(IsolaDataCtl::SceneOf(*run));
        Frames(30);
    }
    static IsolaItemCreateCtl& Board() { return *Scene::Find<IsolaItemCreateCtl>(); }
    static std::vector<Object*> Of(const std::string& id) {
        // Locked cells are left out, because what lies on them can't be used for a merge.
        return Board().Where([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == id && !tile.limit; });
    }
    static bool Merge() {
        // Merges one group and tells whether there was any. Locked cells are counted here too, so
        // the number is only a first guess; Of() then gives the things that are free, and the
        // group is skipped if they are too few.
        std::map<std::string, int> counts;
        for (const auto& [key, tile] : GlobalManager::isolaMapCtl().m_openDic)
            ++counts[tile->itemId];
        for (const auto& [id, count] : counts) {
            auto info = GameModelManager::Instance().GetItemInfoById(id);
            auto next = info ? GameModelManager::Instance().GetItemInfoById(info->composeId) : nullptr;
            if (!next || count < 3)
                continue;
            // Five are taken where there are five, as they make two. Of 7 alike, 5 go and 2 stay;
            // of 4, 3 go and 1 stays.
            int together = count >= 5 ? 5 : 3;
            std::vector<std::string> cells;
            for (Object* item : Of(id))
                if (int(cells.size()) < together)
                    cells.push_back(item->Get<BaseItem>()->Tile()->localPos);
            if (int(cells.size()) < together)
                continue;
            // The old things leave first, so their cells are free for what the merge creates.
            for (const std::string& cell : cells)
                Board().GetItemByLocal(cell)->Send("DestroyItem");
            Board().CreateComposeEvent(info, next, cells, together == 5 ? 2 : 1, 0);
            return true;
        }
        return false;
    }
    bool OpenClouds() {
        // An area is tried only if it is still closed, the one it depends on is open and the item
        // it asks for lies on open land.
        for (const auto& area : IsolaExcelData::isolaMapUnlockList.Rows())
            if (area->activityId == data.Island()->activityId && !data.MaptypeIsOpen(area->mapType) &&
                data.MaptypeIsOpen(area->needUnLockType) && data.ItemIsInOpenMap(area->needItem)) {
                Scene::Find<IsolaMapCreateCtl>()->ClickClearFogEvent(area->mapType);
                // The click may be refused, so success is read from the map and not assumed. One
                // opened area is enough for a call; the caller comes back for the next.
                if (data.MaptypeIsOpen(area->mapType))
                    return true;
            }
        return false;
    }
    bool Take() {
        // Taps things that give something until one of them has an effect. The list is made before
        // the first tap, and the method returns at the first change, so it never goes on with a
        // list that a successful tap has outdated.
        for (Object* item : Board().Where([](const MapTileInfo& tile, const ItemInfo& info) {
                 return !tile.limit && (info.itemType == "2003" || info.itemType == "2013" || tile.itemId == "9200" ||
                                        (tile.itemId >= "2071" && tile.itemId <= "2074"));
             })) {
            // A tap has worked if the number of things or the stamina is different afterwards.
            // Windows that open in between are answered first. A thing that changes neither is
            // passed over, or the caller would tap it again and again.
            int before = Board().Count(), stamina = data.isolaStateInfo->tiLiNum;
            item->Send("ClickPrefaItem");
            Frames(40);
            if (Object* open = Scene::Find("OpenBoxDlgNew"))
                open->Send("ClickOpenEvent");
            if (Object* question = Scene::Find("CollectTips"))
                question->Send("ClickOkBtn");
            Frames(60);
            if (Board().Count() != before || data.isolaStateInfo->tiLiNum != stamina)
                return true;
        }
        return false;
    }
    bool Fell() {
        // As long as a thing of type 2020 lies on the board, those of type 2022 are left alone.
        bool hasBomb = !Board().Where([](const MapTileInfo&, const ItemInfo& info) { return info.itemType == "2020"; }).empty();
        for (Object* item : Board().Where([=](const MapTileInfo& tile, const ItemInfo& info) {
                 return !tile.limit && info.kindType == 22 && !(hasBomb && info.itemType == "2022");
             })) {
            auto* tree = item->Get<FellingItem>();
            int stamina = data.isolaStateInfo->tiLiNum;
            // What is finished is collected before any new work is begun, and that needs no
            // stamina.
            if (*tree->Work().state == FellingItem::Progress::Done) {
                item->Send("ClickPrefaItem");
                Frames(5);
                return true;
            }
            // Work is begun only with 12 stamina or more, and it counts only if stamina has gone
            // down. A refused order would otherwise be reported as a move for ever.
            if (*tree->Work().state == FellingItem::Progress::Idle && stamina >= 12) {
                item->Send("ClickCaiJi");
                Frames(30);
                if (data.isolaStateInfo->tiLiNum < stamina)
                    return true;
            }
        }
        return false;
    }
    // Takes one step with whatever covers the map: a story moves on by a tap, otherwise the first
    // dialog that isn't closing yet is sent away. It returns after one, as closing a dialog can
    // bring up others.
    static bool Close() {
        if (auto* story = Scene::Find<BaseStoryDialog>()) {
            story->OnClickStep();
            Frames(40);
            return true;
        }
        for (BaseDialog* dialog : Scene::FindAll<BaseDialog>())
            if (!dialog->Closing()) {
                // Dialogs don't share one name for closing, so both are sent.
                for (const char* way : {"ClickClose", "CickBtnCloseEvent"})
                    dialog->Owner().Send(way);
                Frames(40);
                return true;
            }
        return false;
    }
    bool HasStars(int level) const { return data.isolaStateInfo->starLevel >= level; }
    // On three screens and from above
    void Show(const std::string& moment) {
        if (!LookFolder())
            return;
        // Four rounds with a pause between them, because a closed dialog may be followed by
        // another only some frames later.
        for (int i = 0; i < 4; ++i, Frames(60))
            while (Close())
                continue;
        std::string name = ToText(data.Island()->activityId) + "-" + moment;
        // The place and the height of the view are kept and put back at the end, so that taking
        // pictures doesn't change the game that goes on.
        Vec3 place = View::Main()->Owner().Position();
        if (HasStars(1))  // who is new here sees the beach
            View::Main()->Owner().SetPosition({0, 0, place.z});
        // The order matters: 1334 by 750 comes last and is the size that the window keeps.
        for (Vec2 size : {Vec2{1624, 750}, {1000, 750}, {1334, 750}}) {
            Window::Resize(int(size.x), int(size.y));
            Frames(30);
            TakePicture(name + "-" + ToText(int(size.x)));
        }
        float height = View::Main()->Size();
        View::Main()->Owner().SetPosition({0, 0, place.z});
        View::Main()->SetSize(2 * height);
        TakePicture(name + "-above");
        View::Main()->Owner().SetPosition(place);
        View::Main()->SetSize(height);
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};
}

// For whoever draws one: LOOK=FOLDER ONLY="608 703" shows them on arrival and with all their parts open.
TEST_F(IslandPlayer, LooksAtThoseThatAreAskedFor) {
    const char* only = std::getenv("ONLY");
    if (!LookFolder() || !only)
        GTEST_SKIP();
    for (const std::string& island : Split(only, ' ')) {
        // The kind follows from the hundreds: 703 gives 5, 608 gives 4, 501 gives 3, and anything
        // below 500 gives 0.
        Visit(ToInt(island), ToInt(island) >= 700 ? 5 : ToInt(island) >= 600 ? 4 : ToInt(island) >= 500 ? 3 : 0);
        Show("1");
        // Parts are opened directly, without the items that a player would need for them.
        for (const auto& [part, cells] : IsolaMapData::Of(ToInt(island)))
            if (part > 0 && !data.MaptypeIsOpen(part))
                Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
        Frames(180);
        Show("all");
    }
}

namespace {
struct Run {
    int island, kind;
};

// Those that players come to first: LOOK=FOLDER leaves pictures of each as one sees it on arrival, when half of its stars are
// won and at its end, on three screens and from above.
class FirstIslands : public IslandPlayer, public testing::WithParamInterface<Run> {};
}

// A timed island stays for three days.
TEST_P(FirstIslands, ReachTheLastStarInTime) {
    GameData::Instance().playInfo->isOverShowCollectTili = true;
    Visit(GetParam().island, GetParam().kind);
    Show("1");
    int hour = 0;
    // The loop ends at the last star or after 72 hours, and only the stars decide whether the test
    // passes.
    for (bool isHalf = false; hour < 72 && !HasStars(IsolaStateInfo::kLastLevel); ++hour) {
        // The order is the player's priority: windows are closed first since they cover the map,
        // then merging, opening, taking and felling follow. Each move starts again from the left,
        // and 400 of them are the limit for one visit.
        for (int i = 0; i < 400 && (Close() || Merge() || OpenClouds() || Take() || Fell()); ++i)
            if (!isHalf && HasStars(IsolaStateInfo::kLastLevel / 2)) {
                Show("2");
                isHalf = true;
            }
        Clock::Shift(3600);
        // The game needs some frames to notice that an hour has gone by before the next visit
        // begins.
        Frames(70);
    }
    EXPECT_TRUE(HasStars(IsolaStateInfo::kLastLevel));
    RecordProperty("hours", hour);
    Show("3");
}

INSTANTIATE_TEST_SUITE_P(Lands, FirstIslands,
                         testing::Values(Run{701, 5}, Run{300, 0}, Run{702, 5}, Run{501, 3}, Run{402, 0}, Run{703, 5}, Run{502, 3},
                                         Run{607, 4}, Run{704, 5}, Run{503, 3}, Run{604, 4}, Run{705, 5}, Run{504, 3}, Run{706, 5}),
                         [](const auto& run) { return "Island" + ToText(run.param.island); });

// Everything that has happened is on the disk when the game ends, wherever that is.
TEST_F(IslandPlayer, LosesNothingWhenTheGameEndsInTheMiddleOfAnything) {
    GameData::Instance().playInfo->isOverShowCollectTili = true;
    auto& cells = GlobalManager::isolaMapCtl().m_openDic;
    // Turns the whole state into one text: first the island's info, then every cell. Two such
    // texts can be compared as they are, and a difference shows where it lies.
    auto remembered = [&] {
        std::string all = ToJson(*data.isolaStateInfo);
        // Each round writes and reads once more, so gaps that are filled while reading are filled
        // in the text, too. Without that, the state in memory and the one from the disk could
        // differ in form alone.
        for (int i = 0; i < 4; ++i) {  // what is missing is read as something empty
            auto info = FromJson<IsolaStateInfo>(all);
            info->buyTiLiList.clear();  // the shop's clock runs on
            all = ToJson(*info);
        }
        for (const auto& [key, cell] : cells)
            all += "\n" + ToJson(*cell);
        return all;
    };
    for (auto [island, kind] : {std::pair{402, 0}, {501, 3}, {608, 4}, {703, 5}}) {
        Visit(island, kind);
        for (int end = 0; end < 12; ++end) {
            SCOPED_TRACE(ToText(island) + ", " + ToText(end));
            // The random number counts down to zero inclusive, so there is at least one attempt.
            // It stops early when no move is left.
            for (int i = Random::Range(0, 12); i >= 0 && (Close() || Merge() || OpenClouds() || Take() || Fell()); --i)
                continue;
            Frames(Random::Range(0, 40));
            std::string before = remembered();
            // Nothing is saved here on purpose. What was in memory is thrown away and read from
            // the disk, so anything that a move forgot to store is missing in the second text.
            data.isolaStateInfo.Read();
            GlobalManager::isolaMapCtl().ClearIdleList();
            cells.Read();
            EXPECT_EQ(remembered(), before);
            // The scene is loaded again because its objects still belong to the state from before
            // the reading.
            Scene::Load(IsolaDataCtl::SceneOf(*data.Island()));
            Frames(30);
            Clock::Shift(1800);
        }
    }
}

TEST_F(LandsTest, OneOfEachKindCanBeVisited) {
    IsolaDataCtl& data = IsolaDataCtl::Instance();
    for (auto [island, kind] : {std::pair{402, 0}, {501, 3}, {608, 4}, {703, 5}}) {
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        GlobalManager::isolaMapCtl().ClearIdleList();
        GlobalManager::isolaMapCtl().m_openDic.Dict::Clear();
        auto run = std::make_shared<LandActivityInfo>();
        run->activityId = island;
        run->typindex = kind;
        run->openTime = Clock::Now();
        run->gameTime = 3 * 86400;
        data.isolaStateInfo->landActivityInfo = run;
        data.isolaStateInfo->firstEnter = 2;
        Scene::Load(IsolaDataCtl::SceneOf(*run));
        Frames(30);
        auto& board = *Scene::Find<IsolaItemCreateCtl>();
        // An island's own items are numbered from its number: for 402 the first is 402001, the
        // next 402002 and 402003.
        std::string egg = ToText(island * 1000 + 1);
        int eggs = board.GetItemNumById(egg);
        EXPECT_GE(eggs, 3) << island;
        for (int i = 0; i < 3; ++i)
            board.CreateItemByPosition(ToText(island * 1000 + 2), {});
        board.CreateItemByPosition(ToText(island * 1000 + 3), {});
        EXPECT_TRUE(data.ItemIsInOpenMap(island * 1000 + 3));
        TakePicture("island" + ToText(island));
    }
}
