#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "game/core/Hook.h"
#include "game/player/start/NetConnectFaile.h"

class LoadingUI;

// The start of the game: brings the player from the first picture to their map. Each step asks the device or the server
// something and goes on with the answer. A step that fails is tried again, and then says so; the progress on this
// device can always be played. Log-outs and a progress taken from the cloud load the scene anew, with a mark in
// CommondInfo.
class LoadingScene : public Component {
public:
    void OnFirstFrame() override;
    void OnHide() override;

    // The map to begin on where the device doesn't know on which one its player was; the main map, if nobody answers.
    static inline Hook<std::string()> begins;

    // For testers: the game begins anew with the progress in a file. False when that is none.
    static bool UserTestData(const std::string& file);

private:
    // Another game may hold the progress: it has to end first.
    Task AwaitProgress();

    // The steps, in their order
    void StartGame();
    void SetLandguageBack();
    void AskIdentity();
    void VekIsLogin();
    void LoginToServer();
    void EndAccount();
    void CheckCloud();
    void EnterToScene();
    void OtherLandguageLogin();
    void LoadComplete();

    // Begins a step. What it gives back holds as long as its answer is waited for.
    using Step = void (LoadingScene::*)();
    std::function<bool()> Begin(Step step, float progress);
    // The same for whoever is signed in. When an answer finds nobody, since they are changing their account, they sign in again.
    std::function<bool()> BeginFor(Step step, float progress);
    void End();
    void Failed();
    Task Patience();

    Ref<LoadingUI> loadUiItem;
    Step m_step = nullptr;
    int m_number = 0;  // of the step that runs
    TaskRef m_patience;
    Attempts m_attempts;
    bool m_isDamaged = false;  // something of the progress couldn't be read
};
