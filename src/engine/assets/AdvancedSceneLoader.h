#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

enum class LoadSceneMode { Single, Additive };

struct SceneLoadConfig {
    bool showLoadingScreen = true;
    float minLoadingTime = 2;  // seconds from the call to its answer
    bool releasePreviousSceneAssets = true;
};

// Opens scenes in place of the shown one or beside it, and brings their pictures into memory before. The game's maps
// open behind the loading display; this is for tools, and for scenes that do without one. All answers come in a later
// frame; the loader's object outlives the scenes that it opens.
class AdvancedSceneLoader : public Component {
public:
    void LoadSceneAsync(const std::string& scene, LoadSceneMode mode, std::function<void()> loaded = {});
    // Tells how far it is, from 0 to 0.8: the rest is the scene itself.
    void PreloadSceneDependencies(const std::string& scene, std::function<void(float)> progress = {});
    void PreloadGlobalAssets(const std::vector<std::string>& pictures, std::function<void()> loaded = {});
    // The pictures of a preloaded scene, and how many of them are ready.
    std::pair<int, int> GetDependencyLoadStatus(const std::string& scene) const;
    void ReleasePreviousSceneAssets();
    void Cleanup();

    SceneLoadConfig config;

private:
    Task Load(std::string scene, LoadSceneMode mode, std::function<void()> loaded);
    Task LoadPictures(std::vector<std::string> pictures, std::function<void(float)> progress,
                      std::function<void()> loaded);

    std::map<std::string, std::vector<Ref<Object>>> loadedScenes;
    std::map<std::string, std::vector<std::string>> sceneDependencies;
    std::vector<std::string> globalDependencies;
    std::set<std::string> m_loaded;  // pictures that have been brought into memory
};
