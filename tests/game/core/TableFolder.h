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
        // What is shown meanwhile has its layout, and is known by it afterwards.
        std::filesystem::create_directory_symlink(std::filesystem::absolute("content/layouts"), m_folder + "/layouts");
        Turn(m_folder);
    }
    ~TableFolder() { Turn(m_before); }
    void List(const std::string& list, const std::string& text) {
        ASSERT_TRUE(WriteFile(m_folder + "/tables/ItemExcel/" + list + ".csv", text));
    }

private:
    static void Turn(const std::string& content) {
        SetFolders(content, AssetFolder());
        GameModelManager::Reset();
    }

    TempFolder m_own;
    std::string m_folder = m_own.path, m_before;
};
