#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "engine/app/App.h"
#include "engine/draw/Window.h"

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
