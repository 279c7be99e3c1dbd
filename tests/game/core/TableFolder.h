#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/data/Files.h"
#include "game/core/GameModelManager.h"
#include "tests/TempFolder.h"

// Design tables of a test's own, in a folder that goes with it.
class TableFolder {
public:
    TableFolder() : m_before(ContentFolder()) {
        std::filesystem::create_directories(m_folder + "/tables/ItemExcel");
        SetFolders(m_folder, AssetFolder());
        GameModelManager::Reset();
    }
    ~TableFolder() {
        SetFolders(m_before, AssetFolder());
        GameModelManager::Reset();
    }
    void List(const std::string& list, const std::string& text) {
        ASSERT_TRUE(WriteFile(m_folder + "/tables/ItemExcel/" + list + ".csv", text));
    }

private:
    TempFolder m_own;
    std::string m_folder = m_own.path, m_before;
};
