#pragma once

#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "tests/engine/Screen.h"

// A new player before an empty display.
class PlayerTest : public ScreenTest {
protected:
    static void SetUpTestSuite() {
        ASSERT_TRUE(App::Open({.assets = ASSETS, .headless = true, .plain = true, .blind = true}));
    }
    void SetUp() override {
        ScreenTest::SetUp();
        BeginAnew();
    }
    void TearDown() override {
        ScreenTest::TearDown();
        BeginAnew();
    }
    GameData& game = GameData::Instance();

private:
    void BeginAnew() {
        Store::DeleteAll();
        game.ReadLocalData();
    }
};
