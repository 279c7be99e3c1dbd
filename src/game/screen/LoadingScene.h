#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameServerData.h"

// Brings the player from the first picture to their map: language, local progress, who they are, the cloud's progress,
// the server's time. Every step that fails says so, offers to try again, and never stands in the way of the progress on
// this device.
class LoadingScene : public Component {
public:
    void OnFirstFrame() override { StartGame(); }
    void OnHide() override;

    // Buttons of the panel that a failure shows
    void ClickRetry();
    void ClickOffline();
    // Buttons of the found progress: which one to play on with
    void ClickKeep();
    void ClickTake();

private:
    void StartGame();
    void AskIdentity();
    void SignIn();
    void SignInToServer();
    void CheckCloud();
    void OfferCloud(const Rec<GameServerData>& document);
    void AskTime();
    void EnterToNextScene();
    void Show(float progress, int text);
    // After so many seconds without an answer the same panel comes.
    void Expect(std::function<void()> step, float seconds);
    void Trouble(std::function<void()> again);

    Ref<Slider> m_bar = Child("view/bar");
    Ref<Text> m_text = Child("view/text");
    Ref<Object> m_trouble = Child("trouble");
    Ref<Object> m_found = Child("found");
    std::function<void()> m_again;
    TaskRef m_waiting;
    int m_troubles = 0;  // in a row: each lets the next try wait longer
};
