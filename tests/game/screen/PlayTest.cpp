/*
 * Plays the main map by touch: cells are turned into screen points, pressed, moved and released,
 * with frames run in between so that the game can react. Counts compares the tiles of the board's
 * model with the objects on the map and returns totals by id, which the tests hold against each
 * other before and after a drag or a restart. Enter stands for the restart: it reads the local
 * data again and loads the scene, so that unsaved changes show up as a difference. The state lies
 * in singletons, hence the resets around App::Open and App::Close.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemCreateManager.h"
#include "game/board/MergeRule.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

// The main map as a player has it, played by a finger that never tires.
class PlayTest : public testing::Test {
protected:
    void SetUp() override {
        GameModelManager::Reset();
        Clock::Reset();
        // The picks of the long random test come from this generator too, so a fixed seed lets a
        // failure be met again.
        Random::Seed(11);
        ASSERT_TRUE(App::Open({.content = "content", .assets = ASSETS, .headless = true, .plain = true, .blind = true}));
        Enter();
    }
    void TearDown() override {
        App::Close();
        GameModelManager::Reset();
    }
    void Enter() {
        // Counts expects the idle list to agree with the tiles cell by cell, so entries of the
        // last map go before the scene builds a new one.
        GlobalManager::mainMapCtl().ClearIdleList();
        GameData::Instance().ReadLocalData();
        GameData::Instance().initGameData();
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        Frames(20);
        View::Main()->SetSize(9);
    }
    static void Frames(int count) {
        for (int i = 0; i < count; ++i)
            App::Frame(1 / 60.f);
    }
    // Levels come while one plays.
    static void Celebrate() {
        // One merge may bring more than one level, so this goes on until no dialog is found. The
        // 60 frames after the release give a closed dialog time to go, or its button would be
        // found and pressed again.
        while (Object* button = Scene::Find("LevelDialog/view/okBtn")) {
            Frames(60);
            Input::Press(0, View::ToScreen(button->Position()));
            Frames(2);
            Input::Release(0);
            Frames(60);
        }
    }
    static void Drag(Cell from, Cell to) {
        // An open level dialog would stand between the finger and the board, so it is dealt with
        // before the press.
        Celebrate();
        Frames(30);  // a finger doesn't press twice at once
        Input::Press(0, View::ToScreen(Grid::Centre(from)));
        Frames(2);
        // A stop halfway makes this a movement with frames of its own instead of a jump from one
        // cell to the other.
        Input::Move(0, View::ToScreen((Grid::Centre(from) + Grid::Centre(to)) * 0.5f));
        Frames(1);
        Input::Move(0, View::ToScreen(Grid::Centre(to)));
        Frames(2);
        Input::Release(0);
        Frames(2);
    }
    // Items by id, as the saved board has them; each must stand on the screen once, on its own cell.
    static std::map<std::string, int> Counts() {
        std::map<std::string, int> counts;
        int shown = 0;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            EXPECT_EQ(key, tile->localPos);
            // The index is negative for a cell that isn't in the list. A cell belongs there
            // exactly when it is empty and has no limit, so both a missing and a surplus entry
            // fail.
            bool free = GlobalManager::mainMapCtl().IsInIdleList(key) >= 0;
            EXPECT_EQ(free, tile->Empty() && !tile->limit) << key;
            Object* item = ItemCreateManager::Instance()->GetItemByLocal(key);
            EXPECT_EQ(bool(item), !tile->itemId.empty()) << key;
            if (!item)
                continue;
            EXPECT_EQ(item->Get<BaseMoveCtl>()->Tile()->itemId, tile->itemId);
            ++counts[tile->itemId];
            ++shown;
        }
        // The loop finds objects only by way of their tiles. Comparing the totals also catches an
        // object that belongs to no open tile.
        EXPECT_EQ(shown, ItemCreateManager::Instance()->Count());
        return counts;
    }
};

TEST_F(PlayTest, ThreeMergesBringTheFirstFriendAndARestartKeepsThem) {
    // Each drag takes up the item where the last one was dropped, {-2, -2} and then {-3, -3}, so
    // the result of one merge goes into the next.
    Drag({-3, -1}, {-2, -2});
    Drag({-2, -2}, {-3, -3});
    Drag({-3, -3}, {-1, -3});
    const auto counts = Counts();
    EXPECT_EQ(counts.at("10"), 1);
    for (const char* merged : {"60", "70", "80"})
        EXPECT_FALSE(counts.contains(merged)) << merged;
    EXPECT_EQ(GameData::Instance().playInfo->roleLevel, 1);
    int gold = GameData::Instance().playInfo->gold;
    EXPECT_GT(gold, 0);
    // playInfo has the gold at once, while UIInfo holds the amount on display, which follows as
    // the icons land. After 120 frames, two seconds, both agree.
    EXPECT_LT(GameData::Instance().UIInfo.gold, gold) << "icons are on their way";
    Frames(120);
    EXPECT_EQ(GameData::Instance().UIInfo.gold, gold);
    Enter();
    EXPECT_EQ(Counts(), counts);
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold);
}

// Whatever the finger does, items come and go only as merges say.
TEST_F(PlayTest, NothingIsLostOrDoubled) {
    std::vector<Cell> cells;
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        cells.push_back(Cell::Of(key));
    // An index equal to the size would lie outside the vector, so this relies on Range leaving out
    // its upper bound.
    auto pick = [&] { return cells[size_t(Random::Range(0, int(cells.size())))]; };
    int warnings = WarningCount();
    for (int i = 0; i < 10000; ++i) {
        if (i % 1000 == 999)
            Enter();
        // Supplies new items to merge. It happens before the first count, or the gift would look
        // like something a drag had made.
        if (i % 50 == 0)
            ItemCreateManager::Instance()->CreateItemByPosition("320", Grid::Centre(pick()));
        Celebrate();
        auto before = Counts();
        Cell from = pick(), to = pick();
        if (from == to)
            continue;
        Drag(from, to);
        auto after = Counts();
        // Must come before the lookups below: operator[] adds a zero for an unknown id, and equal
        // maps would then differ.
        if (before == after)
            continue;
        // One kind became fewer, its next more, by the rule.
        std::string old, made;
        for (const auto& [id, count] : before)
            if (after[id] < count)
                old = id;
        made = GameModelManager::Instance().GetItemInfoById(old)->composeId;
        // A wildcard stands in for an item of the kind, so the sums below wouldn't add up for such
        // a merge.
        bool wild = after[MergeRule::wildcard] < before[MergeRule::wildcard];
        if (wild)
            continue;
        int joined = before[old] - after[old];
        bool fits = false;
        // The size of the group isn't known here, only how many went and how many came. So sizes
        // from 3 to 29 are tried: if three went, a group of 4 fits only when LeftOf(4) is 1 and
        // MadeOf(4) is what came.
        for (int count = 3; count < 30; ++count)
            fits |= count - MergeRule::LeftOf(count) == joined && MergeRule::MadeOf(count) == after[made] - before[made];
        EXPECT_TRUE(fits) << joined << " of " << old << " gave " << after[made] - before[made] << " of " << made;
    }
    EXPECT_EQ(WarningCount(), warnings);
    EXPECT_GT(GameData::Instance().playInfo->playerLevel, 3) << "there was something to merge all the time";
}

TEST_F(PlayTest, ANewLevelPaysOnceAndOpensLand) {
    auto& game = GameData::Instance();
    game.playInfo->curExp = 25;
    game.playInfo->roleLevel = 1;
    // 25 and 25 make 50. Level 2 is reached with 5 left over, so the step took 45.
    game.playInfoCtl.AddExp(25);
    Frames(30);
    ASSERT_NE(Scene::Find("LevelDialog"), nullptr);
    // Read while the dialog is still open: the 75 coins come when its button is pressed, and only
    // once.
    int gold = game.playInfo->gold;
    Celebrate();
    EXPECT_EQ(game.playInfo->playerLevel, 2);
    EXPECT_EQ(game.playInfo->curExp, 5);
    EXPECT_EQ(game.playInfo->gold, gold + 75);
    Frames(60);
    Object* open = Scene::Find("level2/open");
    ASSERT_NE(open, nullptr);
    size_t cells = GlobalManager::mainMapCtl().m_openDic.Count();
    Input::Press(0, View::ToScreen(open->Position()));
    Frames(2);
    Input::Release(0);
    Frames(30);
    EXPECT_GT(GlobalManager::mainMapCtl().m_openDic.Count(), cells);
    EXPECT_EQ(Scene::Find("level2"), nullptr);
    Counts();
}
