#pragma once

// What the benchmarks that play the game have in common.
#include <SDL.h>
#include <sys/mman.h>
#include <sys/resource.h>

#include <algorithm>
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

inline double Clocked(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

inline long Pages() {
    rusage usage{};
    getrusage(RUSAGE_THREAD, &usage);
    return usage.ru_minflt;
}

// The system takes this long to hand out a page of memory: a hundred times longer in some virtual machines than on others.
inline double SecondsAPage() {
    static const double s_seconds = [] {
        constexpr size_t kBytes = 32 << 20, kPage = 4096;
        void* memory = mmap(nullptr, kBytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
        const double start = Clocked(CLOCK_THREAD_CPUTIME_ID);
        for (size_t at = 0; at < kBytes; at += kPage)
            static_cast<volatile char*>(memory)[at] = 1;
        const double took = Clocked(CLOCK_THREAD_CPUTIME_ID) - start;
        munmap(memory, kBytes);
        return took / (double(kBytes) / double(kPage));
    }();
    return s_seconds;
}

// Only an unseen window waits for what is drawn, and the library that draws it makes its code in that time.
inline double s_waited = 0;

// Of the game's own thread by default, so that neither drawing in software nor other programs count. Such waits don't either, nor
// the pages that it was handed: a phone's textures lie elsewhere.
inline double Seconds(const std::function<void()>& work, clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
    const bool isOwn = clock == CLOCK_THREAD_CPUTIME_ID;
    const double aPage = isOwn ? SecondsAPage() : 0, waited = s_waited;
    const long pages = Pages();
    const double start = Clocked(clock);
    work();
    return std::max(0., Clocked(clock) - start - double(Pages() - pages) * aPage - (isOwn ? s_waited - waited : 0));
}

extern "C" int __real_SDL_RenderReadPixels(SDL_Renderer*, const SDL_Rect*, Uint32, void*, int);
extern "C" [[gnu::used]] inline int __wrap_SDL_RenderReadPixels(SDL_Renderer* renderer, const SDL_Rect* part, Uint32 form, void* pixels,
                                                                int pitch) {
    int result = 0;
    s_waited += Seconds([&] { result = __real_SDL_RenderReadPixels(renderer, part, form, pixels, pitch); });
    return result;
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
