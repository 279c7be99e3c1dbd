#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "game/core/CommonUtils.h"
#include "tests/TimeZone.h"
#include "tests/game/Player.h"

// With LOOK=FOLDER in the environment a test leaves pictures of what it shows there. Only those frames are drawn.
inline const char* LookFolder() { return std::getenv("LOOK"); }

inline void TakePicture(const std::string& name) {
    if (!LookFolder())
        return;
    App::SetBlind(false);
    for (int i = 0; i < 3; ++i)
        App::Frame(0);
    EXPECT_TRUE(Window::Screenshot(std::string(LookFolder()) + "/" + name + ".png"));
    App::SetBlind(true);
}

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
        Input::slips = Input::kPerson;
        ASSERT_TRUE(App::Open({.content = content, .assets = ASSETS, .width = width, .height = height, .headless = true, .plain = !LookFolder(),
                               .blind = true}));
        Layouts::SetTexts(CommonUtils::SetLanguageText);
        ReadNewPlayer();
    }
    void TearDown() override {
        Input::Reset();
        App::Frame(0);  // what is to be saved soon belongs to this test
        App::Close();
        Clock::Reset();
        GameModelManager::Reset();
    }

    static constexpr int64_t kNoon = 1700000000 / 86400 * 86400 + 43200;
    const TimeZone zone{"UTC"};  // where it is noon then
    int width = 1334, height = 750;
    std::string content = "content";
};
