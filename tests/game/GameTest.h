#pragma once

#include "Look.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "game/core/CommonUtils.h"

inline void Frames(int count) {
    for (int i = 0; i < count; ++i)
        App::Frame(1 / 60.f);
}

// The whole game without a window, at noon, with the frame loop at the test's hand. Nothing has been saved yet.
class GameTest : public testing::Test {
protected:
    void SetUp() override {
        GameModelManager::Reset();
        Clock::Reset();
        Clock::SetNow(kNoon);
        Random::Seed(5);
        ASSERT_TRUE(App::Open({.assets = ASSETS, .width = width, .height = height, .headless = true, .plain = !LookFolder(),
                               .blind = true}));
        Layouts::SetTexts(CommonUtils::SetLanguageText);
    }
    void TearDown() override {
        Input::Reset();
        App::Close();
        Clock::Reset();
        GameModelManager::Reset();
    }

    static constexpr int64_t kNoon = 1700000000 / 86400 * 86400 + 43200;
    int width = 1334, height = 750;
};
