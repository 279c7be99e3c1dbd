/*
 * Gives a test empty folders, fresh tables, an emptied store and seeded random numbers, and puts
 * the folders and the player's view back afterwards. Tests write their csv files with List or
 * ZooList and then ask tables() about them.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "game/core/GameModelManager.h"
#include "game/core/PlayerView.h"
#include "tests/TempFolder.h"

// Tables of a test's own, in a folder of its own, and a player of whom nothing is known.
class LookupFixture : public testing::Test {
protected:
    void SetUp() override {
        for (const char* inside : {"/tables/ItemExcel", "/tables/ZoomExcel", "/texts"})
            std::filesystem::create_directories(folder + inside);
        // Noted before SetFolders replaces them, as TearDown has to hand the former paths back.
        content = ContentFolder();
        assets = AssetFolder();
        SetFolders(folder, folder);
        GameModelManager::Reset();
        view = PlayerView::Now();
        PlayerView::Now() = {};
        Store::DeleteAll();
        Random::Seed(1);
    }
    void TearDown() override {
        SetFolders(content, assets);
        GameModelManager::Reset();
        PlayerView::Now() = view;
        Clock::Reset();
    }
    // A failed ASSERT leaves only Write; the test that called it goes on.
    void Write(const std::string& file, const std::string& text) { ASSERT_TRUE(WriteFile(folder + "/" + file, text)); }
    void List(const std::string& list, const std::string& text) { Write("tables/ItemExcel/" + list + ".csv", text); }
    void ZooList(const std::string& list, const std::string& text) { Write("tables/ZoomExcel/" + list + ".csv", text); }
    GameModelManager& tables() { return GameModelManager::Instance(); }

    // Has to stay above folder: members are initialized in the order of their declaration, and
    // folder copies own.path.
    TempFolder own;
    std::string folder = own.path, content, assets;
    PlayerView view;
};
