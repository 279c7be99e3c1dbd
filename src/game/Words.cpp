#include "game/Words.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <map>

#include "engine/app/App.h"
#include "engine/app/Script.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/ui/DialogManager.h"
#include "server/ApiServer.h"

using Words = std::vector<std::string>;

static bool Break(ApiServer& server, const std::string& path, const std::string& how) {
    static const std::map<std::string, ApiServer::Fault> kFaults{
        {"down", {.status = 503}}, {"slow", {.delay = 20}}, {"nonsense", {.body = "<html>"}}, {"mended", {.times = 0}}};
    auto fault = kFaults.find(how);
    if (fault != kFaults.end())
        server.Break(path, fault->second);
    return fault != kFaults.end();
}

static const auto s_began = std::chrono::steady_clock::now();

static bool Race(const std::string& path) {
    constexpr float kLost = 30;
    auto seconds = [] { return std::chrono::duration<float>(std::chrono::steady_clock::now() - s_began).count(); };
    bool blind = App::SetBlind(false);  // players wait for the drawing too
    float now = seconds();
    while (!Scene::Find(path) && now < kLost) {
        float before = std::exchange(now, seconds());
        App::Frame(now - before);
    }
    App::SetBlind(blind);
    std::printf("%s after %.3f s\n", path.c_str(), now);
    return now < kLost;
}

void AddGameWords(ApiServer& server) {
    Script::AddWord("open", [](const Words& words) {
        return bool(words.size() > 1 ? DialogManager::Call(words[0], ToInt(words[1])) : DialogManager::Open(words.at(0)));
    });
    Script::AddWord("store", [](const Words& words) {
        Store::SetInt(words.at(0), ToInt(words.at(1)));
        return true;
    });
    Script::AddWord("server", [&server](const Words& words) { return Break(server, words.at(0), words.at(1)); });
    Script::AddWord("race", [](const Words& words) { return Race(words.at(0)); });
    Script::AddWord("kill", [](const Words&) { return std::raise(SIGKILL) == 0; });
}
