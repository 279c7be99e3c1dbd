/*
 * Prepares a game in which nearly everything is unlocked, in steps that build on each other. The
 * player's record is changed and saved before Enter, the lands are opened through the GridManager
 * found in the scene after it, and the island is visited before the main scene is loaded again.
 * The planned events are announced after that, with no time gone by since their start, and then
 * each save slot is written.
 */
#pragma once

#include "EventTest.h"
#include "PlannedCalendar.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"
#include "game/maps/island/IslandRuns.h"
#include "game/net/NetManager.h"

// A player who has everything: all functions and lands, an island, and every event that is planned.
class RichPlayer : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        NetManager::SetServer("https://localhost:1", "", "");
        player().playerLevel = 30;
        player().openMapTypeList.push_back(8);
        player().storyList.push_back(190);
        GameData::Instance().playInfo.Save();
        for (int function = 1; function < 20; ++function)
            GameData::Instance().playInfoCtl.AddOpenFun(function);
        Enter();
        for (const auto& area : LandRows::mainUnLockList())
            Scene::Find<GridManager>()->OpenMapByType(area->mapType);
        Frames(30);
        GameData::Instance().initGameData();
        IslandRuns::InitFixLandInfo();
        VisitIsland();
        Scene::Load("MainScene");
        Frames(30);
        for (const auto& plan : PlannedCalendar().events)
            Announce(plan->activity_number, 0, plan->activity_param);
        Quiet();
        for (SaveSlot* slot : SaveSlot::All())
            slot->Save();
    }
    static void VisitIsland() {
        GlobalManager::isolaMapCtl().ClearIdleList();
        Scene::Load("LandActivity701Scene");
        Frames(30);
    }
};
