#pragma once

#include <map>

#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "game/board/GameMapInfoManager.h"
#include "game/shop/goods/ShopModel.h"
#include "tests/game/GameTest.h"

// A player on the main map whose lessons are over, and who is no longer surprised by magic, chests, building sites, islands and
// what is on sale at any time.
class MapTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        Store::SetInt("GuideId", 100);
        Store::SetInt("isBuyGrowthFund", 0);
        Store::SetInt("weekendFunTime", -1);
        Store::SetText("SunShineTime", std::to_string(Clock::Now()));  // no sun gets between the finger and the map
        Enter();
        player().storyList = {31, 32, 33, 2390, 120200};
        player().firstImPage = {1, 1, 1};
        GameData::Instance().playInfo.Save();
    }
    // As after a kill: nothing but what has been saved is there.
    static void Enter() {
        ReadPlayer();
        GameData::Instance().initGameData();
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        Frames(20);
    }
    static void Tap(Vec3 place) {
        Frames(31);  // a finger doesn't press the same thing twice at once
        TapAgain(place);
    }
    static void TapAgain(Vec3 place) {
        Input::Press(0, View::ToScreen(place));
        Frames(2);
        Input::Release(0);
        Frames(2);
    }
    static PlayInfo& player() { return *GameData::Instance().playInfo; }
    // All that rewards can bring: what the profile counts, and what planes carry.
    using Ledger = std::map<std::string, int>;
    static Ledger Owned() {
        Ledger owned{{"2015", player().gold}, {"2075", player().zuanShi}, {"2078", player().tiLi}};
        for (const auto& plane : ShopModel::Instance().shopStateInfo->feiJiList)
            for (const std::string& item : plane->itemList)
                ++owned[item];
        std::erase_if(owned, [](const auto& entry) { return entry.second == 0; });
        return owned;
    }
};
