#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/core/CommondInfo.h"
#include "game/player/start/LoadingUI.h"
#include "game/ui/BaseDialog.h"

namespace {
// Tells that a map can't be opened. Closing it brings the player back to where they are, or to the main map when the
// game has just begun.
class LoadAssetFaile : public BaseDialog {
public:
    void ClickCloseEvent();
};
}
COMPONENT(LoadAssetFaile, BaseDialog, ClickCloseEvent);

void LoadAssetFaile::ClickCloseEvent() {
    CloseAction([] {
        if (auto display = Scene::Find<LoadingUI>())
            display->Owner().Destroy();
        bool starting = Scene::Name() == "LoadingScene";
        CommondInfo::NameScene = starting ? "MainScene" : Scene::Name();
        if (starting)
            BaseDialog::ChangToScene(CommondInfo::NameScene);
    });
}
