// The main map with every land open and 2,000 items on it: what it costs while nothing moves, while a merge is made, and
// when the game starts there.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Task.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "game/board/GridManager.h"
#include "game/board/ItemCreateManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

static constexpr int kItems = 2000;

static double Milliseconds(const std::function<void()>& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

static void Frames(int count) {
    for (int i = 0; i < count; ++i)
        App::Frame(1 / 60.f);
}

static void EnterMap() {
    GlobalManager::mainMapCtl().ClearIdleList();
    GameData::Instance().ReadLocalData();
    GameData::Instance().initGameData();
    CommondInfo::NameScene = "MainScene";
    Scene::Load("MainScene");
}

static void FillMap() {
    Store::SetInt("GuideId", 100);
    EnterMap();
    Frames(20);
    auto& grid = *Scene::Find("Grid")->Get<GridManager>();
    for (const auto& area : GameModelManager::Instance().mainUnLockList())
        grid.OpenMapByType(area->mapType);
    auto& board = *ItemCreateManager::Instance();
    static const char* const kChains[] = {"320", "420", "520", "620", "710", "801", "811"};
    for (int i = 0; board.Count() < kItems && GlobalManager::mainMapCtl().ManyCellsLeft() > 3; ++i)
        board.CreateItemByPosition(kChains[i % std::size(kChains)], {});
    Frames(240);
}

static void UpdateIdle(benchmark::State& state) {
    for (auto _ : state) {
        Clock::Step(1 / 60.f);
        Scene::RunFirstFrames();
        Scene::RunUpdates();
        Tasks::Step();
        Tweens::Step(1 / 60.f);
        Scene::RunLateUpdates();
        Canvas::FollowAll();
        Scene::RunRemovals();
    }
    state.counters["items"] = ItemCreateManager::Instance()->Count();
}
BENCHMARK(UpdateIdle)->Unit(benchmark::kMicrosecond);

// A drop or a merge's result: cell, save, object and the frame's end with its write.
static void PlaceAnItem(benchmark::State& state) {
    auto& board = *ItemCreateManager::Instance();
    for (auto _ : state) {
        Object* item = board.CreateItemByPosition("320", {});
        App::Frame(1 / 60.f);
        state.PauseTiming();
        item->Send("DestroyItem");
        App::Frame(1 / 60.f);
        state.ResumeTiming();
    }
}
BENCHMARK(PlaceAnItem)->Unit(benchmark::kMillisecond)->Iterations(200);

// From the finger's release to the end of the frame in which five items have become two.
static void ReleaseAMerge(benchmark::State& state) {
    auto& board = *ItemCreateManager::Instance();
    const Cell cells[] = {{0, 0}, {0, 1}, {0, 2}, {1, 1}, {1, 0}};
    auto clear = [&] {
        for (Cell cell : cells)
            if (Object* item = board.GetItemByLoacl(cell))
                item->Send("DestroyItem");
    };
    auto at = [](Cell cell) { return View::ToScreen(Grid::Centre(cell)); };
    View::Main()->Owner().SetPosition(Grid::Centre(cells[0]));
    for (auto _ : state) {
        state.PauseTiming();
        clear();
        GameData::Instance().playInfo->curExp = 0;  // a new level would cover the map
        for (Cell cell : cells)
            board.CreateItemByIdLocal("60", cell.Key());
        Frames(31);
        Input::Press(0, at(cells[4]));
        Frames(2);
        Input::Move(0, at(cells[0]));
        Frames(2);
        state.ResumeTiming();
        Input::Release(0);
        App::Frame(1 / 60.f);
        if (GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cells[0].Key())->itemId != "70")
            return state.SkipWithError("nothing was merged");
    }
    clear();
}
BENCHMARK(ReleaseAMerge)->Unit(benchmark::kMillisecond)->Iterations(50);

static void StartOnTheMap(benchmark::State& state) {
    double longest = 0;
    for (auto _ : state) {
        EnterMap();
        for (int frame = 0; frame < 30; ++frame)
            longest = std::max(longest, Milliseconds([] { App::Frame(1 / 60.f); }));
    }
    state.counters["longest frame, ms"] = longest;
}
BENCHMARK(StartOnTheMap)->Unit(benchmark::kMillisecond)->Iterations(3);

int main(int count, char** arguments) {
    if (!App::Open({.content = CONTENT, .assets = ASSETS, .headless = true, .blind = true}))
        return 1;
    FillMap();
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    App::Close();
}
