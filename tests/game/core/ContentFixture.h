#pragma once

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "game/core/GameModelManager.h"

// The lists that designers write, as the game reads them.
class ContentFixture : public testing::Test {
protected:
    void SetUp() override {
        SetFolders("content", AssetFolder());
        GameModelManager::Reset();
    }
    void TearDown() override { GameModelManager::Reset(); }
    static GameModelManager& tables() { return GameModelManager::Instance(); }
};
