/*
 * Puts a castle on the main board and reports its arrival twice, to show that one that came back
 * brings the zoo nothing and one that was built brings a single keepsake.
 */
#include "game/land/ItemCreateManager.h"
#include "game/maps/zoo/RoleData.h"
#include "tests/game/play/MapTest.h"

using SeasonKeepsakes = MapTest;

TEST_F(SeasonKeepsakes, WhatASeasonIsCrownedWithBringsOneForTheZoo) {
    auto& board = *ItemCreateManager::Instance();
    Object* castle = board.CreateItemByPosition("2331", {});
    ASSERT_TRUE(castle);
    board.HasCome(castle, Came::Back);
    EXPECT_TRUE(RoleData::Instance().mainSceneItems.empty()) << "it stood there before";
    board.HasCome(castle, Came::Built);
    EXPECT_EQ(RoleData::Instance().mainSceneItems, std::vector<std::string>{"5303"});
}
