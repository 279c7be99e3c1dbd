/*
 * Opens the app headless once for a suite and reads a new player both before and after each test,
 * so that what one test grants or spends doesn't carry over.
 */
#pragma once

#include "tests/engine/Screen.h"
#include "tests/game/Player.h"

// A new player before an empty display.
class PlayerTest : public ScreenTest {
protected:
    static void SetUpTestSuite() {
        ASSERT_TRUE(App::Open({.assets = ASSETS, .headless = true, .plain = true, .blind = true}));
    }
    void SetUp() override {
        ScreenTest::SetUp();
        ReadNewPlayer();
    }
    void TearDown() override {
        ScreenTest::TearDown();
        ReadNewPlayer();
    }
    GameData& game = GameData::Instance();
};
