/*
 * Opens scenes and loads pictures in tasks that are spread over frames, so callers get their
 * answer through a callback. An opened scene is noted in loadedScenes; one built beside the shown
 * scene is noted with its objects, because no scene change would take them away. Preloading notes
 * a scene's pictures first, lets Preload work on them for a short time in each frame, and then
 * enters them in m_loaded, from which the load status is counted.
 */
#include "engine/assets/AdvancedSceneLoader.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/assets/Preload.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

COMPONENT(AdvancedSceneLoader, Component, Cleanup);

void AdvancedSceneLoader::LoadSceneAsync(const std::string& scene, LoadSceneMode mode, std::function<void()> loaded) {
    Start(Load(scene, mode, std::move(loaded)));
}

// BuildScene doesn't hand back what it made, so the root's children are compared with a copy of
// the list taken before.
static std::vector<Ref<Object>> BuildBeside(const std::string& scene) {
    std::vector<Object*> before = Scene::Root().Children();
    Layouts::BuildScene(scene);
    std::vector<Ref<Object>> fresh;
    for (Object* object : Scene::Root().Children())
        if (!Holds(before, object))
            fresh.emplace_back(object);
    return fresh;
}

Task AdvancedSceneLoader::Load(std::string scene, LoadSceneMode mode, std::function<void()> loaded) {
    double start = Clock::Time();
    LogInfo("Starting to load scene: %s", scene.c_str());
    if (config.showLoadingScreen)
        LogInfo("Showing loading screen");
    if (mode == LoadSceneMode::Single) {
        if (config.releasePreviousSceneAssets)
            ReleasePreviousSceneAssets();
        // This task runs on the loader's own object, which must survive the change of scene to
        // finish the rest.
        Scene::Keep(Owner());
        Scene::Load(scene);
        co_await Until([] { return !Scene::Loading(); });
        loadedScenes[scene] = {};  // the next one takes its objects away
    } else {
        loadedScenes[scene] = BuildBeside(scene);
    }
    LogInfo("Successfully loaded scene: %s", scene.c_str());
    // Only what is left of the time is waited: after a load of 0.5 s with a minimum of 2 s, 1.5 s
    // more.
    co_await Seconds(float(start + config.minLoadingTime - Clock::Time()));
    if (loaded)
        loaded();
    if (config.showLoadingScreen)
        LogInfo("Hiding loading screen");
}

void AdvancedSceneLoader::PreloadSceneDependencies(const std::string& scene, std::function<void(float)> progress) {
    // The list is noted before loading begins, so the status can be asked for at once.
    auto& pictures = sceneDependencies[scene] = Layouts::PicturesOf(scene);
    Start(LoadPictures(pictures, std::move(progress), {}));
}

void AdvancedSceneLoader::PreloadGlobalAssets(const std::vector<std::string>& pictures, std::function<void()> loaded) {
    std::vector<std::string> missing;
    for (const std::string& picture : pictures)
        if (!Holds(globalDependencies, picture))
            missing.push_back(picture);
    globalDependencies.insert(globalDependencies.end(), missing.begin(), missing.end());
    Start(LoadPictures(missing, {}, std::move(loaded)));
}

Task AdvancedSceneLoader::LoadPictures(std::vector<std::string> pictures, std::function<void(float)> progress,
                                       std::function<void()> loaded) {
    constexpr float kSecondsAFrame = 0.004f;
    auto tell = [&](float part) {
        if (progress)
            progress(part);
    };
    for (Preload::Start(pictures); !Preload::Done(); co_await NextFrame()) {
        // With half of the pictures loaded this tells 0.1 + 0.7 * 0.5 = 0.45.
        tell(0.1f + 0.7f * Preload::Progress());
        Preload::Step(kSecondsAFrame);
    }
    m_loaded.insert(pictures.begin(), pictures.end());
    tell(0.8f);
    if (loaded)
        loaded();
}

std::pair<int, int> AdvancedSceneLoader::GetDependencyLoadStatus(const std::string& scene) const {
    auto at = sceneDependencies.find(scene);
    if (at == sceneDependencies.end())
        return {0, 0};
    const auto& pictures = at->second;
    auto ready = [this](const std::string& picture) { return m_loaded.contains(picture); };
    // Three pictures with two of them in m_loaded give {3, 2}.
    return {int(pictures.size()), int(std::count_if(pictures.begin(), pictures.end(), ready))};
}

// Textures that nobody draws any more are given up by themselves.
void AdvancedSceneLoader::ReleasePreviousSceneAssets() {
    // The record is emptied before the first Destroy, so nothing that runs meanwhile finds a half
    // released list. References to objects that are already gone are passed over.
    for (const auto& [scene, objects] : std::exchange(loadedScenes, {})) {
        sceneDependencies.erase(scene);
        for (Object* object : objects)
            if (object)
                object->Destroy();
    }
}

void AdvancedSceneLoader::Cleanup() {
    ReleasePreviousSceneAssets();
    sceneDependencies.clear();
    globalDependencies.clear();
}
