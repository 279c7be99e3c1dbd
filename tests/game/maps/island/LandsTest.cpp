/*
 * Holds the islands to what a player would notice: that pictures, names and items exist, that the
 * layout hides nothing important, and that a visit can be played, saved and ended. LandsTest
 * mostly reads the tables: SetUp collects the island ids, and its tests walk over cells, sights
 * and item rows without a visit. The tests on IslandPlayer and its children first put somebody on
 * an island and then let frames and the clock run. Both kinds work on the same state, held by
 * IsolaDataCtl and the open cells of isolaMapCtl.
 */
#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "IslandPlayer.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "game/board/FellingItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/SeeThrough.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/OwnItems.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardCell.h"

// Every island that the calendar or the rotation may choose.
namespace {
class LandsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The ids from 291 to 799 are tried, and one counts as an island as soon as it has any
        // cells. One with an id of 800 or more would be left out by the tests that walk over this
        // list.
        for (int island = 291; island < 800; ++island)
            if (!IsolaMapData::Of(island).empty())
                islands.push_back(island);
    }
    void TearDown() override {
        // These two outlive a test, so what is left in them would be met by the next one in the
        // same process.
        IsolaDataCtl::Instance().isolaStateInfo.Clear();
        GlobalManager::isolaMapCtl().m_openDic.Clear();
        GameTest::TearDown();
    }
    std::vector<int> islands;
};
}

TEST_F(LandsTest, EachHasItsLandItsItemsAndItsStars) {
    // A new island has to raise this number. Without it an empty list would let the loop below
    // pass with nothing looked at.
    EXPECT_EQ(islands.size(), 78u);
    auto& tables = GameModelManager::Instance();
    for (int island : islands) {
        // A set, so that an item which lies on many cells is looked up once, and so that its size
        // counts different items, not cells.
        std::set<std::string> lying;
        for (const auto& [part, cells] : IsolaMapData::Of(island))
            for (const auto& cell : cells) {
                // The name of the picture is put together: an icon "x" needs "world/x0". Both
                // icons of each cell must have theirs, whichever of them is shown at first.
                for (const std::string& ground : {cell->openIcon, cell->limitIcon})
                    EXPECT_TRUE(Pictures::Find("world/" + ground + "0")) << island << ": " << ground;
                if (!cell->itemId.empty())
                    lying.insert(cell->itemId);
            }
        // At least 16 different items. It has to be asked before those of the book are added, or
        // these would count as lying there.
        EXPECT_GT(lying.size(), 15u) << island;
        // Here at() throws if an island has no such area, which ends the test at once instead of
        // counting on an empty list.
        const auto& beach = IsolaMapData::Of(island).at(IsolaMapCreateCtl::firstArea);
        EXPECT_GE(std::ranges::count_if(beach, [](const auto& cell) { return cell->itemId.empty(); }), 18) << "no room to merge on " << island;
        // What is in the book need not lie on the land at the beginning, but it needs a row, a
        // picture and a name just the same.
        for (const auto& row : IslandFinds::GetTuJianList(island))
            lying.insert(row->itemId);
        for (const std::string& id : lying) {
            // An ASSERT, as the row is dereferenced two lines below. It leaves the whole test, so
            // the islands that follow are not looked at until this one is mended.
            ASSERT_TRUE(tables.GetItemInfoById(id)) << island << " has no item " << id;
            EXPECT_TRUE(Pictures::Find(tables.IconOf(id))) << island << ": " << tables.IconOf(id);
            EXPECT_FALSE(Texts::Of(ToInt(tables.GetItemInfoById(id)->itemName)).empty()) << id;
        }
        for (const auto& sight : IsolaMapData::SightsOf(island))
            EXPECT_TRUE(Pictures::Find("land/" + sight.picture)) << island << ": " << sight.picture;
        EXPECT_TRUE(Pictures::Find(IsolaMapData::LookOf(island).sea)) << island;
        EXPECT_EQ(IslandRows::GetLandStarLevelList(island).size(), 12u) << island;
        EXPECT_TRUE(IslandRows::GetLandActivityConfig(island)) << island;
        // The speaker's id is the island's with a 1 behind it: 701 needs speaker 7011.
        EXPECT_TRUE(tables.GetSpeaker(island * 10 + 1)) << "nobody speaks for " << island;
    }
}

// The characters that each picture shows large, by the picture's name; or only those that are all there is to see
static std::map<std::string, std::set<std::string>> Motifs(bool alone = false) {
    // A part begins where the search begins or after "+ ". The first group takes its four or five
    // leading hex digits, the second one matches only if a size below 0.5 follows. In "1f333 +
    // 1f3e0(s=0.35)" the first part has no second group and counts as large, the other one has
    // "0.3" there and is left out. With "(s=0.5" the group stays empty, so that part is large,
    // too.
    const std::regex part("(?:^|\\+ )([0-9a-f]{4,5})[-0-9a-f]*(?:\\(s=(0\\.[0-4]))?");
    std::map<std::string, std::set<std::string>> motifs;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/pictures")) {
        std::string text;
        if (!file.is_regular_file() || !ReadFile(file.path().string(), text))
            continue;
        for (const std::string& line : Split(text, '\n')) {
            // Points behind the comma. For "a/b,1f333" it is 4, so the search begins at the first
            // digit and the name is the first 3 characters. Without a comma npos + 1 wraps to 0,
            // and the whole line is searched.
            const size_t comma = line.find(',') + 1;
            // A line with " + " is made of several parts, so none of them is all there is to see.
            if (alone && line.find(" + ") != std::string::npos)
                continue;
            for (std::sregex_iterator found(line.begin() + std::ptrdiff_t(comma), line.end(), part), end; found != end; ++found)
                if (!(*found)[2].matched)  // small ones only adorn it
                    motifs[line.substr(0, comma - 1)].insert((*found)[1]);
        }
    }
    return motifs;
}

// The motifs of what an island's people may want, with the picture of each
static std::map<std::string, std::string> WantedOn(int island, const std::map<std::string, std::set<std::string>>& motifs) {
    // Turned round, from motif to picture, so that a scenery's motif can be looked up directly. If
    // two wanted things share a motif, the later one stays, which changes only the name in the
    // message.
    std::map<std::string, std::string> wanted;
    // Offset 0 is left out, and so is mostWanted itself. An item whose picture has no line of its
    // own in the motifs adds nothing.
    for (int item = 1; item < OwnItems::mostWanted; ++item) {
        std::string icon = ItemRows::IconOf(ToText(OwnItems::FirstOf(island) + item));
        if (auto shown = motifs.find(icon); shown != motifs.end())
            for (const std::string& motif : shown->second)
                wanted[motif] = icon;
    }
    return wanted;
}

// For each island, the large motifs of its low scenery are looked up among those of the wanted
// things. One motif in common is enough to fail.
TEST_F(LandsTest, NothingThatPeopleWantIsSceneryToo) {
    constexpr float kAsTallAsAThing = 100;
    const auto motifs = Motifs();
    int sights = 0;
    for (int island : islands) {
        auto wanted = WantedOn(island, motifs);
        std::set<std::string> seen;
        for (const auto& sight : IsolaMapData::SightsOf(island)) {
            auto shown = motifs.find("land/" + sight.picture);
            // The order matters: a picture is marked as seen only after its height has been
            // checked. If it stands there once 120 tall and once 60, the tall one is passed over
            // without a mark and the low one is still compared.
            if (sight.height >= kAsTallAsAThing || shown == motifs.end() || !seen.insert(sight.picture).second ||
                sight.picture.starts_with("emblem"))
                continue;
            ++sights;
            for (const std::string& motif : shown->second)
                EXPECT_FALSE(wanted.contains(motif)) << island << ": " << sight.picture << " looks like " << wanted[motif];
        }
    }
    // Keeps the test from passing on nothing: if no motifs could be read, each sight would be
    // skipped and no comparison made.
    EXPECT_GT(sights, 300);
}

// A house in a tree can be told from the tree, a cupcake that grows there from the one that is wanted can't.
TEST_F(LandsTest, NothingThatPeopleWantIsFelled) {
    // The wanted side takes only pictures made of a single part, the felled side all large parts.
    // A tree with a cupcake on it is thus compared by both, while a wanted picture of two parts is
    // not compared at all.
    const auto motifs = Motifs(), things = Motifs(true);
    int felled = 0;
    for (int island : islands) {
        auto wanted = WantedOn(island, things);
        std::set<std::string> seen;
        for (const auto& [part, cells] : IsolaMapData::Of(island))
            for (const auto& cell : cells) {
                auto info = cell->itemId.empty() ? nullptr : ItemRows::GetItemInfoById(cell->itemId);
                // The mark is set last, after the kind is known, so each felled item is counted
                // once per island, however many cells it lies on.
                if (!info || info->kindType != ItemInfo::Felling || !seen.insert(cell->itemId).second)
                    continue;
                ++felled;
                const std::string icon = ItemRows::IconOf(cell->itemId);
                // The picture may have no line in the motifs, and at() would throw then, hence
                // contains() before it.
                for (const auto& [motif, thing] : wanted)
                    EXPECT_FALSE(motifs.contains(icon) && motifs.at(icon).contains(motif)) << island << ": " << icon << " looks like " << thing;
            }
    }
    EXPECT_GT(felled, 300);
}

// Nothing as tall as a tree stands right before those who ask for something on the beach, nor the spring with its bubble, and no
// tower a little further on. Nor do their wishes hide more than one of the things that can be felled.
TEST_F(LandsTest, WhomOneShallHelpIsSeenOnArrival) {
    // Limits for the height of a sight: what is 100 tall counts as a tree, and what is 170 tall as
    // a tower.
    constexpr float kTree = 100, kTower = 170;
    constexpr const char* kSpring = "9200";
    const std::set<std::string> kPeople{"2006", "2007", "2008", "2010", "2019"};  // and a statue that waits for its pieces
    int people = 0;
    for (int island : islands) {
        const auto& beach = IsolaMapData::Of(island).at(IsolaMapCreateCtl::firstArea);
        // One height per cell. Where two sights share a cell, the later one in the list counts.
        std::map<Cell, float> tall;
        for (const auto& sight : IsolaMapData::SightsOf(island))
            tall[sight.cell] = sight.height;
        std::set<Cell> felled;
        for (const auto& row : beach) {
            // The spring is an item and no sight, so it is entered by hand as 100 tall. That
            // forbids it one and two steps before somebody, but not three, where 100 is still less
            // than 170.
            if (row->itemId == kSpring)
                tall[Cell::Of(row->localPos)] = kTree;
            if (auto info = ItemRows::GetItemInfoById(row->itemId); info && info->kindType == ItemInfo::Felling)
                felled.insert(Cell::Of(row->localPos));
        }
        for (const auto& row : beach) {
            auto info = row->itemId.empty() ? nullptr : ItemRows::GetItemInfoById(row->itemId);
            if (!info || !kPeople.contains(info->itemType))
                continue;
            ++people;
            const Cell at = Cell::Of(row->localPos);
            // The four cells right behind, where the wish hangs. Each count is 0 or 1, so a sum
            // below 2 allows one thing to be felled among them. For somebody at (5, 5) they are
            // (6, 6), (7, 7), (6, 7) and (7, 6).
            EXPECT_LT(felled.count(at + Cell{1, 1}) + felled.count(at + Cell{2, 2}) + felled.count(at + Cell{1, 2}) + felled.count(at + Cell{2, 1}), 2u)
                << row->itemId << " on " << island;
            // Straight towards the viewer both coordinates fall. For somebody at (5, 5) the cells
            // (4, 4) and (3, 3) must hold less than 100, and (2, 2) less than 170. Cells without a
            // sight pass.
            for (int steps = 1; steps <= 3; ++steps)
                if (auto before = tall.find(at + Cell{-steps, -steps}); before != tall.end()) {
                    EXPECT_LT(before->second, steps < 3 ? kTree : kTower) << row->itemId << " on " << island << " at " << row->localPos;
                }
        }
    }
    EXPECT_GT(people, 50);
}

// No wish hangs before it, nor does anything rise over more than its foot.
TEST_F(LandsTest, TheFirstChestIsSeenOnArrival) {
    constexpr const char* kChest = "2003";
    constexpr float kStep = 26, kFoot = 45;
    // Compared with the sum of both steps: (-2, -2) makes -4 and is still hidden by a wish, (-2,
    // -3) makes -5 and is not. The last two cells of the list are therefore checked for height
    // only.
    constexpr int kWish = -4;  // how far behind those who ask it hides things
    const std::set<std::string> kAsk{"2006", "2007", "2008"};  // the statue and those who trade
    int chests = 0;
    for (int island : islands) {
        const auto& beach = IsolaMapData::Of(island).at(IsolaMapCreateCtl::firstArea);
        std::map<Cell, float> tall;
        // What swims is left out, so it is free to be of any height.
        for (const auto& sight : IsolaMapData::SightsOf(island))
            if (!sight.swims)
                tall[sight.cell] = sight.height;
        // Gives an empty type for an empty cell or an unknown item, which is neither in kAsk nor
        // equal to kChest, so the loops below need no checks of their own.
        auto typeOf = [](const auto& row) {
            auto info = row->itemId.empty() ? nullptr : ItemRows::GetItemInfoById(row->itemId);
            return info ? info->itemType : "";
        };
        // Gathered in a round of its own, since somebody who asks may come after the chest in the
        // list.
        std::set<Cell> asking;
        for (const auto& row : beach)
            if (kAsk.contains(typeOf(row)))
                asking.insert(Cell::Of(row->localPos));
        for (const auto& row : beach) {
            if (typeOf(row) != kChest)
                continue;
            ++chests;
            for (Cell way : {Cell{-1, -1}, Cell{-1, -2}, Cell{-2, -1}, Cell{-2, -2}, Cell{-2, -3}, Cell{-3, -2}}) {
                const Cell before = Cell::Of(row->localPos) + way;
                EXPECT_FALSE(asking.contains(before) && way.x + way.y >= kWish) << island << " at " << row->localPos;
                // The further before the chest, the taller a thing may be, 26 more for each step:
                // 97 at (-1, -1), 149 at (-2, -2), 175 at (-2, -3). A cell without a sight gets
                // the height 0 from the map and passes.
                EXPECT_LT(tall[before], kFoot - kStep * float(way.x + way.y)) << island << " at " << row->localPos;
            }
        }
    }
    // Counted over all islands together, so that the checks above have had something to look at.
    EXPECT_GE(chests, int(islands.size()));
}

namespace {
// LOOK=FOLDER leaves pictures of an island on three screens and from above.
class IslandViews : public IslandPlayer {
protected:
    // Does nothing unless a folder for pictures is given, so tests may call it at any moment
    // without slowing an ordinary run.
    void Show(const std::string& moment) {
        if (!LookFolder())
            return;
        // Answers until nothing is left to answer, then waits 60 frames, four times over, because
        // closing one dialog may bring up the next a little later and it would cover the picture.
        for (int i = 0; i < 4; ++i, Frames(60))
            while (Answer())
                continue;
        std::string name = ToText(data.Island()->activityId) + "-" + moment;
        Vec3 place = View::Main()->Owner().Position();
        if (HasStars(1))  // who is new here sees the beach
            View::Main()->Owner().SetPosition({0, 0, place.z});
        // The moment "1" on island 701 gives "701-1-1624" and so on. The window keeps the last
        // size, which is also that of the picture from above.
        for (Vec2 size : {Vec2{1624, 750}, {1000, 750}, {1334, 750}}) {
            Window::Resize(int(size.x), int(size.y));
            Frames(30);
            TakePicture(name + "-" + ToText(int(size.x)));
        }
        // Twice the size of view shows the land from above. Place and size are put back
        // afterwards, as the test plays on with the same camera; that also undoes the move to the
        // middle.
        float height = View::Main()->Size();
        View::Main()->Owner().SetPosition({0, 0, place.z});
        View::Main()->SetSize(2 * height);
        TakePicture(name + "-above");
        View::Main()->Owner().SetPosition(place);
        View::Main()->SetSize(height);
    }
    bool HasStars(int level) const { return data.isolaStateInfo->starLevel >= level; }
};

// Those that players come to first, and 704, which has tasks of its own, as one sees them on arrival, when half of their stars
// are won and at their end
class FirstIslands : public IslandViews, public testing::WithParamInterface<std::pair<int, int>> {};
}

// For whoever draws one: LOOK=FOLDER ONLY="608 703" shows them on arrival and with all their parts open.
TEST_F(IslandViews, AreMadeOfThoseThatAreAskedFor) {
    // Skipped in an ordinary run: both the folder and the list of islands must be given.
    const char* only = std::getenv("ONLY");
    if (!LookFolder() || !only)
        GTEST_SKIP();
    for (const std::string& island : Split(only, ' ')) {
        // The kind follows from the hundreds: 703 is visited as kind 5, 608 as 4, 501 as 3, and
        // all below 500, such as 402, as 0.
        Visit({ToInt(island), ToInt(island) >= 700 ? 5 : ToInt(island) >= 600 ? 4 : ToInt(island) >= 500 ? 3 : 0});
        Show("1");
        // Only closed parts above 0 are opened; the 180 frames below give them time to appear
        // before the picture is taken.
        for (const auto& [part, cells] : IsolaMapData::Of(ToInt(island)))
            if (part > 0 && !IslandCells::MaptypeIsOpen(part))
                Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
        Frames(180);
        Show("all");
    }
}

// Plays hour by hour: as many acts as are possible, 400 at most, then an hour passes. It ends with
// the last star or when the island is no longer open, and only the former is a success.
TEST_P(FirstIslands, ReachTheLastStarInTime) {
    Visit({GetParam().first, GetParam().second});
    Show("1");
    int hour = 0;
    for (bool isHalf = false; data.State() == LandActivityState::OPEN && !HasStars(IsolaStateInfo::kLastLevel); ++hour) {
        // Looks at the stars after each act, not after each hour, so the picture shows the moment
        // when half of them are reached. isHalf keeps it from being taken again.
        for (int i = 0; i < 400 && Act(); ++i)
            if (!isHalf && HasStars(IsolaStateInfo::kLastLevel / 2)) {
                Show("2");
                isHalf = true;
            }
        Clock::Shift(3600);
        Frames(70);
    }
    EXPECT_TRUE(HasStars(IsolaStateInfo::kLastLevel));
    // Goes into the test's report, so that the pace of the islands can be compared without a
    // failure.
    RecordProperty("hours", hour);
    Show("3");
}

// Pairs of island and kind, as Visit takes them. The last argument names each run, such as
// "Island701"; gtest wants these names to be unique and of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Lands, FirstIslands,
                         testing::Values(std::pair{701, 5}, std::pair{300, 0}, std::pair{702, 5}, std::pair{501, 3}, std::pair{402, 0}, std::pair{703, 5}, std::pair{502, 3},
                                         std::pair{607, 4}, std::pair{707, 5}, std::pair{503, 3}, std::pair{604, 4}, std::pair{705, 5},
                                         std::pair{504, 3}, std::pair{706, 5}, std::pair{704, 5}),
                         [](const auto& run) { return "Island" + ToText(run.param.first); });

// What a bridge opens begins beside it, and somebody who goes there finds something.
TEST_F(LandsTest, EachBridgeLeadsToAnIslet) {
    constexpr int kBridge = 65, kWide = 700;
    for (const auto& config : IsolaExcelData::landConfigList.Rows()) {
        const int island = config->activityId;
        // Only islands from 700 on whose bridge has a row among the things to mend are meant; the
        // others are passed over.
        if (island < kWide || !IslandRows::GetFixInfo(ToText(OwnItems::FirstOf(island) + kBridge)))
            continue;
        SCOPED_TRACE(island);
        const auto& parts = IsolaMapData::Of(island);
        // The bridge is looked for in part 3 and what it opens in part 8, so a new layout has to
        // keep these two numbers.
        auto bridge = First(parts.at(3), [=](const auto& row) { return row->itemId == ToText(OwnItems::FirstOf(island) + kBridge); });
        ASSERT_TRUE(bridge);
        const Cell at = Cell::Of(bridge->localPos);
        EXPECT_TRUE(std::ranges::any_of(parts.at(8), [=](const auto& row) {
            const Cell cell = Cell::Of(row->localPos);
            // The distances along both axes add up to 1 only for cells that share an edge: beside
            // (5, 5) that is (5, 6), while (6, 6) makes 2 and does not count.
            return std::abs(cell.x - at.x) + std::abs(cell.y - at.y) == 1;
        }));
        EXPECT_GE(std::ranges::count_if(parts.at(8), [](const auto& row) { return !row->itemId.empty(); }), 6);
    }
}

TEST_F(IslandPlayer, SeesOnTheFirstPageWhatGivesTheThingsThere) {
    for (const auto& config : IsolaExcelData::landConfigList.Rows()) {
        const int island = config->activityId;
        if (island < 500)
            continue;
        SCOPED_TRACE(island);
        // Nobody visits the island here. A fresh state with just its id and kind is set up for
        // each round before the dialog opens, so nothing is carried over from the island before.
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        Info().landActivityInfo = std::make_shared<LandActivityInfo>();
        Info().landActivityInfo->activityId = island;
        Info().landActivityInfo->typindex = LandActivityInfo::Costumes;
        DialogManager::Call("OpenLandDesc");
        Frames(1);
        const std::string shown = Scene::Find("LandTypeCDesc/view/pages/list/content")->ChildAt(0)->At<Image>("tree").PictureName();
        // Takes the first entry of the book and splits its list of givers at the semicolons. The
        // picture on the page must belong to one of these givers which also lies somewhere on this
        // island.
        const auto gives = Split(ItemRows::GetItemInfoById(IslandFinds::GetTuJianList(island).front()->itemId)->dorpparent, ';');
        auto isShown = [&](const auto& cell) { return Holds(gives, cell->itemId) && ItemRows::IconOf(cell->itemId) == shown; };
        EXPECT_TRUE(std::ranges::any_of(IsolaMapData::Of(island), [&](const auto& part) { return std::ranges::any_of(part.second, isShown); }));
        // The old dialog has to be gone before the next round, or Find might return it with the
        // picture of the island before.
        Scene::Find("LandTypeCDesc")->Destroy();
        Frames(1);
    }
}

// Neither a trader nor a wish stands before it.
TEST_F(IslandPlayer, IsFirstShownSomethingToFellThatTakesATap) {
    constexpr int kEntered = 1;
    for (int island : {501, 504, 509, 510, 606, 607}) {
        SCOPED_TRACE(island);
        Visit({island, island < 600 ? LandActivityInfo::Costumes : LandActivityInfo::Trades});
        // Set after the visit and before the dialog, so that closing the dialog is followed by
        // what newcomers are shown.
        Info().firstEnter = kEntered;
        DialogManager::Call("OpenLandDesc");
        Frames(40);
        Scene::Find("LandTypeCDesc")->Send("ClickClose");
        Frames(60);
        // Whatever has a child "jianTou" counts as pointed at. Two are expected on each of these
        // islands.
        auto pointedAt = [] { return Free([](const MapTileInfo& tile, const ItemInfo&) { return Board().GetItemByLocal(tile.localPos)->Find("jianTou"); }); };
        const auto trees = pointedAt();
        EXPECT_EQ(trees.size(), 2u);
        // The uppermost collider a little above its foot must be its own, or a tap there would go
        // to whatever lies over it.
        for (Object* tree : trees)
            EXPECT_EQ(Collider::Topmost(tree->Position() + Vec3(0, 0.25f)), tree->Get<Collider>().Get()) << tree->Get<BaseItem>()->Tile()->localPos;
    }
}

TEST_F(IslandPlayer, SeesChestsAndWhatHasComeByPlaneThroughWhatStandsBeforeThem) {
    Visit({306, LandActivityInfo::Stars});
    // Waits 120 frames first, so that fading has come to its end, and then counts the sprites
    // whose alpha is below 140. Each call therefore also moves the game on.
    auto seenThrough = [] {
        Frames(120);
        return std::ranges::count_if(Scene::FindAll<SeeThrough>(), [](const auto* sight) { return sight->Owner().template Get<Sprite>()->Tint().a < 140; });
    };
    EXPECT_EQ(seenThrough(), 0);
    // Looks for a free cell among those that something hides. If there were none, the steps below
    // would show nothing, hence the ASSERT.
    auto behind = First(GlobalManager::isolaMapCtl().idleList, [hidden = SeeThrough::AllHidden()](const auto& cell) { return hidden.contains(cell->localPos); });
    ASSERT_TRUE(behind);
    Board().CreateItemByIdLocal("306041", behind->localPos);
    EXPECT_GT(seenThrough(), 0);
    // The same cell now holds another item, and nothing may be seen through. Only when this very
    // object is reported as dropped must it show again, so the way it came decides, not the place.
    Object* thing = Board().ChangeItem(Board().GetItemByLocal(behind->localPos), "306001");
    EXPECT_EQ(seenThrough(), 0) << "whoever puts it there knows";
    Board().HasCome(thing, Came::Dropped);
    EXPECT_GT(seenThrough(), 0);
}

// With no stars the gift of level 1 is shown. Exactly as many as that level needs are added, and
// after 60 frames it must be the gift of level 2.
TEST_F(IslandPlayer, SeesWhereTheyAreAndWhatTheNextStarsBring) {
    Visit({701, 5});
    EXPECT_EQ(Scene::Find("ui/place")->Get<Label>()->GetText(), Texts::Of(100701));
    auto next = [] { return Scene::Find("ui/star/next")->Get<RewardCell>()->Reward().itemId; };
    EXPECT_EQ(next(), IslandStars::StarGift(*IslandRows::GetLandStarLevelInfo(1, 701), false).itemId);
    IslandStars::AddStarNum(IslandRows::GetLandStarLevelInfo(1, 701)->needStar);
    Frames(60);
    EXPECT_EQ(next(), IslandStars::StarGift(*IslandRows::GetLandStarLevelInfo(2, 701), false).itemId);
}

// Everything that has happened is on the disk when the game ends, wherever that is.
TEST_F(IslandPlayer, LosesNothingWhenTheGameEndsInTheMiddleOfAnything) {
    auto& cells = GlobalManager::isolaMapCtl().m_openDic;
    // Turns the state and all open cells into one text, so that a single comparison covers every
    // field that is written out.
    auto remembered = [&] {
        std::string all = ToJson(*data.isolaStateInfo);
        // Reading and writing again fills in what was missing, and four rounds let the text
        // settle. Otherwise a field that is absent before and empty after would look like a loss.
        for (int i = 0; i < 4; ++i) {  // what is missing is read as something empty
            auto info = FromJson<IsolaStateInfo>(all);
            info->buyTiLiList.clear();  // the shop's clock runs on
            if (info->tiLiNum >= info->GetIsolaMaxTili())
                info->recoverTiLiTime = 0;  // and so does that of stamina which is full
            all = ToJson(*info);
        }
        for (const auto& [key, cell] : cells)
            all += "\n" + ToJson(*cell);
        return all;
    };
    for (Run run : kOfEachKind) {
        Visit(run);
        for (int end = 0; end < 12; ++end) {
            SCOPED_TRACE(ToText(run.island) + ", " + ToText(end));
            // At least one act is tried, then up to some 40 frames pass, so the end falls at a
            // different point of movements and rewards each time.
            for (int i = Random::Range(0, 12); i >= 0 && Act(); --i)
                continue;
            Frames(Random::Range(0, 40));
            std::string before = remembered();
            // Replaces what is in memory with what was saved, as a new start would. Anything
            // changed but not yet written shows up as a difference.
            data.isolaStateInfo.Read();
            cells.Read();
            EXPECT_EQ(remembered(), before);
            // The scene still holds objects made from the data before, so it is loaded anew before
            // play goes on.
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
        // Each round starts from nothing: the cells of the island before would otherwise be taken
        // for those of the next one.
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
        // Item ids are the island's times 1000 plus a number: on 402 the egg is 402001, and the
        // items made below are 402002 and 402003.
        std::string egg = ToText(island * 1000 + 1);
        int eggs = board.GetItemNumById(egg);
        EXPECT_GE(eggs, 3) << island;
        for (int i = 0; i < 3; ++i)
            board.CreateItemByPosition(ToText(island * 1000 + 2), {});
        board.CreateItemByPosition(ToText(island * 1000 + 3), {});
        EXPECT_TRUE(IslandCells::ItemIsInOpenMap(island * 1000 + 3));
        TakePicture("island" + ToText(island));
    }
}

// These have been laid out anew. Whoever was in the middle of one then can still mend all that is broken there: what should be
// felled first has gone, or has never stood on their land.
TEST_F(IslandPlayer, MendsEverythingOnIslandsThatHaveChangedMeanwhile) {
    // Each island is tried twice: once with the blocking cells emptied, once with them removed
    // altogether, as if they had never been saved.
    for (int island : {716, 719, 720, 722, 725})
        for (bool known : {true, false}) {
            SCOPED_TRACE(ToText(island) + (known ? " gone" : " never there"));
            Visit({island, LandActivityInfo::Wide});
            // All parts are opened first, so that whatever is broken on the island has its cell
            // and is looked at.
            for (const auto& [part, cells] : IsolaMapData::Of(island))
                if (part > 0 && !IslandCells::MaptypeIsOpen(part))
                    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
            Frames(120);
            int broken = 0;
            for (const auto& [key, tile] : Cells()) {
                auto info = ItemRows::GetItemInfoById(tile->itemId);
                if (!info || info->itemType != "2011" || !tile->limit)
                    continue;
                ++broken;
                // Cells are emptied in place here, which leaves the dictionary as it is, so
                // walking over it meanwhile does no harm.
                for (const std::string& block : IslandCells::BlocksOf(*tile))
                    if (auto before = Cells().Get(block))
                        before->ResetToEmpty();
            }
            if (!known)
                for (const auto& [key, tile] : std::vector<std::pair<std::string, Rec<MapTileInfo>>>(Cells().begin(), Cells().end())) {
                    auto info = ItemRows::GetItemInfoById(tile->itemId);
                    if (info && info->itemType == "2011")
                        for (const std::string& block : IslandCells::BlocksOf(*tile))
                            Cells().Remove(block);
                }
            // Saving and clearing the idle cells come before landing, so that the island is built
            // from the changed cells.
            Cells().Save();
            GlobalManager::isolaMapCtl().ClearIdleList();
            Land();
            Frames(60);
            // Whatever is still locked must have at least one block on which something to fell
            // stands. With none left nobody could ever unlock it. What has been unlocked on
            // landing is fine.
            for (const auto& [key, tile] : Cells())
                if (auto info = ItemRows::GetItemInfoById(tile->itemId); info && info->itemType == "2011" && tile->limit) {
                    EXPECT_TRUE(std::ranges::any_of(IslandCells::BlocksOf(*tile), [](const std::string& block) {
                        return PartOf<FellingItem>(Board().GetItemByLocal(block));
                    })) << tile->itemId << " at " << key << " waits for nothing that stands there";
                }
            // Without anything broken at the start the loop above would have nothing to prove.
            EXPECT_GT(broken, 0);
        }
}

// Its gifts would keep all other islands shut.
TEST_F(IslandPlayer, LeavesHomeportWithAllItsGifts) {
    Visit({701, LandActivityInfo::Wide});
    // Moves the island from one place to the other in one step and leaves the first one empty, so
    // it is never in both.
    Info().fixedLandInfo = std::exchange(Info().landActivityInfo, nullptr);
    data.Island()->gameTime = 0;
    Info().starLevel = IsolaStateInfo::kLastLevel;
    data.SaveIsolaStateInfo();
    CommondInfo::NameScene = "MainScene";
    Scene::Load("MainScene");
    std::vector<std::string> shown;
    // Waits 60 rounds of 40 frames at most, so an island that never closes fails below instead of
    // hanging.
    for (int i = 0; i < 60 && !Info().fixedLandInfo->isColse; ++i) {
        for (const char* dialog : {"LandActivityDlg", "LandActivityEnd"})
            if (auto open = Scene::Find(dialog); open && (shown.empty() || shown.back() != dialog))
                shown.push_back(dialog);
        if (auto track = Scene::Find("LandActivityDlg"))
            track->Send("ClickClose");
        else
            Answer();
        Frames(40);
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"LandActivityDlg", "LandActivityEnd"}));
    EXPECT_TRUE(Info().fixedLandInfo->isColse) << "the next one may come";
}

// Three of a kind that the last stars bring make what is missing in the book, and this island comes only once.
TEST_F(IslandPlayer, FillsTheBookOfHomeportBeforeItLeaves) {
    Visit({701, LandActivityInfo::Wide});
    Info().fixedLandInfo = std::exchange(Info().landActivityInfo, nullptr);
    data.Island()->gameTime = 0;
    Info().starLevel = IsolaStateInfo::kLastLevel;
    // The gift of level 9 must be something of the islands, or it would be of no use for the book.
    const auto gift = IslandStars::StarGift(*IslandRows::GetLandStarLevelInfo(9, 701), false);
    EXPECT_TRUE(IslandRows::IsOfIslands(ToText(gift.itemId))) << "it helps there";
    // All rewards are taken, yet the book is not full: the island has to go on although its time
    // is 0.
    for (int level = 1; level <= IsolaStateInfo::kLastLevel; ++level)
        IslandStars::AddGetNormalReward(level);
    Frames(130);
    EXPECT_FALSE(Scene::Find("LandActivityEnd"));
    EXPECT_TRUE(data.GoesOn());
    DialogManager::Call("OpenJumpPanel");
    Frames(60);
    Scene::Find("ZooJumpPanel/view/maps/content/main")->Find("go")->Get<Button>()->Click();
    Frames(40);
    ASSERT_TRUE(Scene::Find("QuestionDlg")) << "it ends for whoever only wants to look after something at home";
    // Refusing must leave everything as it is, so no loading screen may appear.
    Scene::Find("QuestionDlg")->Send("ClickNo");
    Frames(40);
    EXPECT_FALSE(Scene::Find("prefab_loading"));
    for (const auto& entry : IslandFinds::GetTuJianList(701))
        IslandFinds::AddItemActivity(ToInt(entry->itemId), {});
    // With the book full only the main tasks can hold the island back, so it leaves just when none
    // are left. They are then cleared to see the other case, whichever it was before.
    EXPECT_EQ(data.IsLeaving(), data.Island()->mainTaskIds.empty());
    data.Island()->mainTaskIds.clear();
    EXPECT_TRUE(data.IsLeaving());
}
