/*
 * Tests the bookkeeping of a board without a scene or frames: which cells are free, how a saved
 * board is mended, the searches for near cells, the opening of locks, and the groups that merge.
 * Draw turns lines of text into tiles and hands them to the manager, which the tests then ask
 * directly or through MergeRule. What the board saves lies in Store under names that begin with
 * "Test", and is deleted after each test.
 */
#include "tests/game/core/TableFolder.h"

#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/MergeRule.h"

namespace {
// Boards are drawn: "." a free cell, "#" a locked one, "t" a tree, "T" a locked tree, "a" and "b" items that merge,
// "m" the end of a chain, " " nothing. The first line is the upper one, its first cell (0, lines - 1).
class BoardTest : public testing::Test, public Living {
protected:
    BoardTest() {
        // Items 1, 2 and 3 are a chain: composeId names what an item merges into, and 3 has none.
        tables.List("itemList", "itemId,itemType,composeId,kindType\n1,1001,2,0\n2,1001,3,0\n3,1001,,0\n9,2009,,22\n2110,2110,,0\n6,1006,7,6\n");
        Random::Seed(3);
    }
    ~BoardTest() override { Store::DeleteAll(); }
    void Draw(std::vector<std::string> lines) {
        static const std::map<char, const char*> kItems{{'t', "9"}, {'T', "9"}, {'a', "1"}, {'b', "2"}, {'m', "3"}, {'x', "6"}};
        for (size_t row = 0; row < lines.size(); ++row)
            for (size_t x = 0; x < lines[row].size(); ++x) {
                char c = lines[row][x];
                if (c == ' ')
                    continue;
                auto tile = std::make_shared<MapTileInfo>();
                // Text runs downwards but y grows upwards, so rows are turned over: in {"..",
                // "a#"} the "a" is in row 1 and gets y = 2 - 1 - 1 = 0, the key "0,0,0".
                tile->localPos = Cell{int(x), int(lines.size() - 1 - row)}.Key();
                tile->limit = c == '#' || c == 'T';
                if (kItems.contains(c))
                    tile->itemId = kItems.at(c);
                board.UpdateMapInfo(tile);
            }
    }
    static std::string Keys(const std::vector<GameMapInfoManager::Tile>& tiles) {
        std::string keys;
        for (const auto& tile : tiles)
            keys += tile->localPos + " ";
        return keys;
    }
    TableFolder tables;
    GameMapInfoManager board{"Test", {}};
};
}

TEST_F(BoardTest, FreeCellsFollowEveryChangeAndSurviveARestart) {
    Draw({"..", "a#"});
    EXPECT_EQ(board.ManyCellsLeft(), 2);
    auto tile = board.GetMapTileInfoByLocal("0,0,0");
    // Emptying the tile isn't all: the manager is told of the change through UpdateOpenMapDic.
    tile->ResetToEmpty();
    board.UpdateOpenMapDic(tile);
    EXPECT_EQ(board.ManyCellsLeft(), 3);
    EXPECT_FALSE(Store::Has("TestOpenMapDic")) << "written once, at the frame's end";
    Store::Flush();

    board.m_openDic.Read();
    // Called twice on purpose: a list that was added to instead of built anew would now count 6.
    board.initIdleLise();
    board.initIdleLise();
    EXPECT_EQ(board.ManyCellsLeft(), 3) << "locked cells are never free, and no other counts twice";
    EXPECT_EQ(board.GetMapTileInfoByLocal("1,0,0")->limit, true);
}

TEST_F(BoardTest, ASavedBoardIsMended) {
    // Keys and values are matched by position. "here", "0,0,7" and the empty key are no cells and
    // go, whatever their values; "1,0,0" lacks its localPos and gets it from the key.
    Store::SetText("TestOpenMapDic", R"({"keys": ["0,0,0", "1,0,0", "here", "0,0,7", ""],
        "values": [{"localPos": "0,0,0"}, {"itemId": "1"}, null, {"localPos": "0,0,7"}, {}]})");
    board.m_openDic.Read();
    // A cell without a tile must be dropped too, and not followed.
    board.m_openDic["2,0,0"] = nullptr;
    board.initIdleLise();
    EXPECT_EQ(Keys(board.idleList), "0,0,0 ");
    EXPECT_EQ(board.m_openDic.Count(), 2u) << "what is no cell is left out";
    auto tile = board.GetMapTileInfoByLocal("1,0,0");
    EXPECT_EQ(tile->itemId, "1");
    EXPECT_EQ(tile->localPos, "1,0,0");
    EXPECT_EQ(tile->GetWorldVec3(), Grid::ToWorld({1, 0}));
}

TEST_F(BoardTest, SearchesFindTheNearestThatWillDo) {
    Draw({"...", ".a.", "..."});
    // The middle cell holds an item, but it is named as the one being left, so it is the nearest
    // of all.
    EXPECT_EQ(Keys(board.GetNearTile({1, 1}, 1, "1,1,0")), "1,1,0 ") << "a cell about to be left counts";
    // The starting point may lie outside the board.
    EXPECT_EQ(board.GetDropTitle({9, 1})->localPos, "2,1,0");
    EXPECT_EQ(board.GetNearTileInfo({0, 0}, {}, {"0,0,0", "0,1,0"}), (Cell{1, 0}));
    // Nine cells less the one with an item leave eight, however many are asked for.
    EXPECT_EQ(board.ChooseTiles(100).size(), 8u);
    EXPECT_EQ(board.ChooseTiles(0).size(), 0u);
    std::set<std::string> chosen;
    // With two of eight chosen evenly, a cell is passed over three times in four; over 200 rounds
    // that it never comes up is as good as impossible.
    for (int i = 0; i < 200; ++i)
        for (const auto& tile : board.ChooseTiles(2))
            chosen.insert(tile->localPos);
    EXPECT_EQ(chosen.size(), 8u) << "every cell has its chance";
    // The starting cell isn't counted itself, so a 3 by 3 board never gives more than eight.
    EXPECT_EQ(Keys(board.GetRoundsItems({0, 0}, 3)), "0,1,0 1,0,0 1,1,0 ") << "ring by ring, with items or without";
    EXPECT_EQ(board.GetRoundsItems({1, 1}, 500).size(), 8u);
}

// There it would lie behind whoever gives it, and behind their wish.
TEST_F(BoardTest, WhatDropsFallsStraightBehindItsGiverLast) {
    // Free are (1,1) and (2,0). The first is nearer but straight above the giver on the screen, so
    // the second wins.
    Draw({"aaa", "a.a", "aa."});
    EXPECT_EQ(board.GetDropTitle({0, 0})->localPos, "2,0,0");
}

TEST_F(BoardTest, AConnectedSearchWalksOverItemsOnly) {
    // From (0,1) the gap at (1,1) bars the direct way; the search goes down, along the lower row
    // and up through (2,1) to the free cell (3,1).
    Draw({"a a.", "aaa "});
    EXPECT_EQ(board.GetNearTile({0, 1}, {}, std::vector<std::string>{}), (Cell{3, 1}));
}

TEST_F(BoardTest, ClearingACellOpensLocksUpToTheNextObstacle) {
    // From the tree at (0,1) the opening spreads over (1,1) to (2,1) and (1,0). The locked tree at
    // (3,1) opens as well but lets nothing through, so (4,1) stays locked.
    Draw({"t##T#", " #   "});
    EXPECT_EQ(board.GetNeedOpenTile({1, 1}, 1)->localPos, "0,1,0");
    board.OpenAllNear("0,1,0");
    std::string open;
    for (const auto& [key, tile] : board.m_openDic)
        if (!tile->limit)
            open += key + " ";
    EXPECT_EQ(open, "0,1,0 1,1,0 2,1,0 3,1,0 1,0,0 ");
    EXPECT_TRUE(board.CheckAroundIsOpen("1,0,0"));
    EXPECT_FALSE(board.CheckAroundIsOpen("4,1,0")) << "a tree isn't a way";
}

TEST_F(BoardTest, GroupsJoinEdgeToEdge) {
    // From the upper left the group is (0,3), (1,3) and (1,2); below that is a free cell, and the
    // "a" at (0,1) is cut off by a locked one.
    Draw({"aab", "#am", "a.a", "xxx"});
    // Takes the cell dropped on, the item in the hand and the cell it came from; "9,9,0" is off
    // the board, so that nothing is treated as left.
    auto group = [&](const char* start, const char* inHand, const char* left) {
        return MergeRule::Group(board, start, inHand, left).size();
    };
    EXPECT_EQ(group("0,3,0", "1", "9,9,0"), 3u) << "corners don't join, nor do other items";
    EXPECT_EQ(group("0,3,0", "1", "1,3,0"), 1u) << "the cell that the hand has left is empty";
    EXPECT_EQ(group("0,3,0", "2", "9,9,0"), 0u);
    EXPECT_EQ(group("0,3,0", "2110", "9,9,0"), 3u) << "the wildcard goes with them";
    EXPECT_EQ(group("0,0,0", "2110", "9,9,0"), 0u) << "but not with everything";
    EXPECT_EQ(group("2,2,0", "3", "9,9,0"), 0u) << "the end of a chain merges no further";
}

TEST(MergeRuleTest, CountsAsPlayersKnowIt) {
    struct Case { int joined, made, left; };
    // Fives make two and threes make one: 8 is 5 + 3 and makes 3, 13 is 5 + 5 + 3 and makes 5,
    // while 7 is 5 with 2 left over.
    for (const Case& c : {Case{3, 1, 0}, {4, 1, 1}, {5, 2, 0}, {6, 2, 1}, {7, 2, 2}, {8, 3, 0}, {9, 3, 1}, {10, 4, 0}, {13, 5, 0}}) {
        EXPECT_EQ(MergeRule::MadeOf(c.joined), c.made) << c.joined;
        EXPECT_EQ(MergeRule::LeftOf(c.joined), c.left) << c.joined;
    }
}
