/*
 * Measures what tweens cost per frame in two cases: 800 endless ones stepped by a sixtieth of a
 * second, and a single one started and killed among 800 waiting timers. Both fill the global
 * tweens and scene, and clear them at the end so that the next benchmark starts empty.
 */
#include <benchmark/benchmark.h>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"

// A busy map: every fourth object bobs, turns, breathes or fades without end.
static void RunningTweens(benchmark::State& state) {
    Object* map = Object::Create("map");
    for (int i = 0; i < state.range(0); ++i) {
        Object* item = Object::Create("item", map);
        switch (i % 4) {
        case 0: MoveLocalY(item, 5, 1.5f).SetLoops(-1, Loop::BackAndForth); break;
        case 1: RotateTo(item, 180, 20).SetLoops(-1, Loop::AddUp); break;
        case 2: ScaleTo(item, 1.1f, 0.5f).SetLoops(-1, Loop::BackAndForth); break;
        case 3: MoveTo(item, {3, 4}, 1).SetLoops(-1); break;
        }
    }
    for (auto _ : state) {
        Clock::Step(1 / 60.f);
        Tweens::Step(Clock::Delta());
    }
    Tweens::Clear();
    Scene::Clear();
}
BENCHMARK(RunningTweens)->Arg(800)->Unit(benchmark::kMicrosecond);

static void StartAndStopTweens(benchmark::State& state) {
    Object* item = Object::Create("item");
    // These wait a million seconds, and Step(0) lets no time pass, so all 800 stay in place
    // throughout the measurement.
    for (int i = 0; i < 800; ++i)
        After(nullptr, 1e6f, nullptr);
    for (auto _ : state) {
        MoveTo(item, {3, 4}, 1);
        Tweens::Kill(item);
        Tweens::Step(0);
    }
    Tweens::Clear();
    Scene::Clear();
}
BENCHMARK(StartAndStopTweens)->Unit(benchmark::kMicrosecond);
