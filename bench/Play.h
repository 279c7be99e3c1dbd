#pragma once

// What the benchmarks that play the game have in common.
#include <ctime>
#include <functional>

#include "engine/app/App.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/net/Http.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"

// Of the game's own thread by default, so that neither drawing in software nor other programs count
inline double Seconds(const std::function<void()>& work, clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
    auto now = [clock] {
        timespec time;
        clock_gettime(clock, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    };
    double start = now();
    work();
    return now() - start;
}

inline void Frames(int count) {
    for (int i = 0; i < count; ++i)
        App::Frame(1 / 60.f);
}

inline void EnterMap() {
    Http::Send({.url = "https://[::1]:1/"}, {});  // players have heard from their server by now
    Store::SetInt("GuideId", 100);
    GlobalManager::mainMapCtl().ClearIdleList();
    GameData::Instance().ReadLocalData();
    GameData::Instance().initGameData();
    App::SetBlind(false);
    Scene::Load("LoadingScene");  // textures that last are made there, and no frame on the map pays for them
    Frames(30);
    App::SetBlind(true);
    CommondInfo::NameScene = "MainScene";
    Scene::Load("MainScene");
}

inline void OpenEveryLand() {
    auto& grid = *Scene::Find("Grid")->Get<GridManager>();
    for (const auto& area : LandRows::mainUnLockList())
        grid.OpenMapByType(area->mapType);
}
