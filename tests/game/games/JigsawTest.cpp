/*
 * Checks the bookkeeping of jigsaw pieces without a screen. JigsawPieces works on a shared
 * FindFaultInfo record, where a piece is laid (findIndex), in the tray (poolIndex) or loose
 * (waitPieces). The tests change that record, through JigsawPieces or directly, and ExpectAll then
 * counts the pieces in all three places.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "game/games/jigsaw/JigsawPieces.h"

namespace {
class JigsawTest : public testing::Test {
protected:
    // Every piece is somewhere, and none in two places.
    void ExpectAll() {
        std::vector<int> all = info->findIndex;
        all.insert(all.end(), info->poolIndex.begin(), info->poolIndex.end());
        for (const auto& loose : info->waitPieces)
            all.push_back(loose->name);
        // Sorted, a lost piece or one held twice makes the list differ from 0, 1, 2 and so on.
        std::ranges::sort(all);
        std::vector<int> pieces;
        for (int piece = 0; piece < grid.Count(); ++piece)
            pieces.push_back(piece);
        EXPECT_EQ(all, pieces);
    }
    void Lay(int piece, Vec2 off) {
        state.Lift(piece, {});
        state.Move(piece, grid.HomeOf(piece) + off);
    }
    static Rec<PieceInfo> Loose(int name, std::vector<int> group) {
        auto piece = std::make_shared<PieceInfo>();
        piece->name = name;
        piece->trage = std::move(group);
        return piece;
    }
    Rec<FindFaultInfo> info = std::make_shared<FindFaultInfo>();
    JigsawGrid grid = JigsawGrid::For(12);
    // Declared last, because members are built in this order and it takes the other two.
    JigsawPieces state{info, grid};
};
}

TEST_F(JigsawTest, NeighboursHoldOnToEachOther) {
    state.Deal();
    ExpectAll();
    Lay(0, {300, -200});
    Lay(1, {309, -191});
    EXPECT_TRUE(state.Join(1));
    EXPECT_EQ(state.PlaceOf(1) - grid.HomeOf(1), Vec2(300, -200)) << "it comes to the one that lies";
    Lay(5, {320, -200});
    EXPECT_FALSE(state.Join(5)) << "too far away";
    Lay(2, {300, -200});
    Lay(4, {300, -200});
    state.Join(2);
    state.Join(4);
    auto group = state.GroupOf(4);
    std::ranges::sort(group);
    EXPECT_EQ(group, (std::vector{0, 1, 2, 4}));
    Lay(8, {300, 200});
    EXPECT_FALSE(state.Join(8)) << "beside another row";

    // The reach is measured on each axis: (17, 17) is about 24 away and still home, (19, 0) isn't.
    state.Move(2, grid.HomeOf(2) + Vec2(17, 17));
    EXPECT_TRUE(state.IsHome(0)) << "the group moved with it";
    state.Move(2, grid.HomeOf(2) + Vec2(19, 0));
    EXPECT_FALSE(state.IsHome(0));
    // 99 is far past the end of the tray, and the piece must still arrive there.
    state.PutBack(8, 99);
    ExpectAll();
}

TEST_F(JigsawTest, NoRecordLosesAPiece) {
    struct Case {
        std::vector<int> placed, waiting;
        std::vector<Rec<PieceInfo>> loose;
    };
    for (const Case& row : {Case{}, Case{{0, 0, 3, 99, -1}, {3, 4, 4, 5}, {}},
                            Case{{1}, {2, 3}, {Loose(1, {1}), Loose(2, {2, 3}), Loose(2, {2}), Loose(5, {}), Loose(40, {40})}},
                            Case{{}, {}, {Loose(6, {6, 7}), Loose(7, {7}), Loose(8, {9, 8}), Loose(9, {8, 9})}}}) {
        info->findIndex = row.placed;
        info->poolIndex = row.waiting;
        info->waitPieces = row.loose;
        state.Repair();
        ExpectAll();
        for (const auto& piece : info->waitPieces)
            for (int other : piece->trage)
                EXPECT_TRUE(state.IsLoose(other) && std::ranges::count(state.GroupOf(other), piece->name) == 1);
    }
    // These read the last row: 8 and 9 name each other, while 6 names 7 but 7 doesn't name 6.
    EXPECT_EQ(state.GroupOf(8).size(), 2u) << "a sound group stays together";
    EXPECT_EQ(state.GroupOf(6), std::vector{6});
}
