#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/player/start/NetConnectFaile.h"

// The loading display, and the only way from one map to another: it makes sure that the server's time is known, brings
// the pictures of the next map into memory and opens it. BaseDialog::ChangToScene shows it. Whoever leaves a map has
// their progress in the cloud.
class LoadingUI : public Component {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnUpdate() override;
    void OnResize() override;

    // The start of the game shows the display before anything is known of the player, and starts it itself.
    bool isFirstIn = false;
    void StarGameLoad();

    // 0 to 1; the bar never goes back.
    void SetLoadingPercentage(float value);
    // A language text in place of the tip.
    void Say(int text);

    // Islands that look alike share a scene.
    static std::string GetSceneName();
    // The group of pictures that a scene needs at once; some have none.
    static std::string LabelOf(const std::string& scene);

private:
    void Animate();
    void AskServerTime();
    void EnterToScene();
    void ShowTips();
    Task BringPictures();
    Task Load(std::string scene);
    Task Dots();

    Ref<Image> barImg = Child("bar/barImg");
    Ref<Label> loadingtxt = Child("loadingtxt");
    Ref<Label> m_percent = Child("pro");
    float m_shown = 0;
    bool m_asks = false;  // a dialog lies over it
    TaskRef m_dots;
    Attempts m_attempts;
};
