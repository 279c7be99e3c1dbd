#pragma once

#include <gtest/gtest.h>

#include "Look.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

// A player on the main map whose lessons are over, and who is no longer surprised by magic, chests and building sites.
class MapTest : public testing::Test {
protected:
    void SetUp() override {
        GameModelManager::Reset();
        Clock::Reset();
        Clock::SetNow(kNoon);
        Random::Seed(5);
        ASSERT_TRUE(App::Open({.content = "content", .assets = ASSETS, .width = width, .headless = true, .plain = !LookFolder(), .blind = true}));
        Layouts::SetTexts(CommonUtils::SetLanguageText);
        Store::SetInt("GuideId", 100);
        Enter();
        player().storyList = {31, 32, 33};
        GameData::Instance().playInfo.Save();
    }
    void TearDown() override {
        App::Close();
        Clock::Reset();
        GameModelManager::Reset();
    }
    // As after a kill: nothing but what has been saved is there.
    static void Enter() {
        GlobalManager::mainMapCtl().ClearIdleList();
        GameData::Instance().ReadLocalData();
        GameData::Instance().initGameData();
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        Frames(20);
    }
    static void Frames(int count) {
        for (int i = 0; i < count; ++i)
            App::Frame(1 / 60.f);
    }
    static void Tap(Vec3 place) {
        Frames(31);  // a finger doesn't press the same thing twice at once
        Input::Press(0, View::ToScreen(place));
        Frames(2);
        Input::Release(0);
        Frames(2);
    }
    static PlayInfo& player() { return *GameData::Instance().playInfo; }

    static constexpr int64_t kNoon = 1700000000 / 86400 * 86400 + 43200;
    int width = 1334;
};
