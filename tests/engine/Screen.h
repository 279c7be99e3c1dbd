#pragma once

#include <gtest/gtest.h>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/sound/Sounds.h"

// An unseen window with a camera and a canvas, and the frame loop at the test's hand.
class ScreenTest : public testing::Test {
protected:
    static void SetUpTestSuite() { ASSERT_TRUE(App::Open({.title = "test", .assets = ASSETS, .headless = true, .plain = true})); }
    static void TearDownTestSuite() { App::Close(); }
    void SetUp() override {
        Clock::Reset();
        Window::Resize(1334, 750);
        Object::Create("MainCamera")->Add<View>();
        canvas = Object::Create("Canvas");
        canvas->Add<Canvas>().onScreen = true;
        Frames(20);  // a new map hears nothing at first
    }
    void TearDown() override {
        Input::Reset();
        Scene::Clear();
        Sounds::Close();  // those of this test's time would still be heard in the next one's
    }
    static void Frames(int count) {
        for (int i = 0; i < count; ++i)
            App::Frame(1 / 60.f);
    }
    // In canvas units from the canvas's middle.
    static Vec2 Pixel(float x, float y) { return Window::Size() / 2 + Vec2(x, y) * Window::Scale(); }
    static void Press(float x, float y) {
        Input::Press(0, Pixel(x, y));
        Frames(1);
    }
    static void MoveTo(float x, float y) {
        Input::Move(0, Pixel(x, y));
        Frames(1);
    }
    static void Release() {
        Input::Release(0);
        Frames(1);
    }
    static void Tap(float x, float y) {
        Press(x, y);
        Release();
    }
    Object* canvas = nullptr;
};
