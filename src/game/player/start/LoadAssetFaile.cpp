#include "game/player/start/LoadAssetFaile.h"

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/core/CommondInfo.h"
#include "game/player/start/LoadingUI.h"
#include "game/ui/DialogManager.h"

COMPONENT(LoadAssetFaile, BaseDialog, ClickCloseEvent);

void LoadAssetFaile::Open() {
    LogWarn("there is no map %s", CommondInfo::NameScene.c_str());
    DialogManager::Open("LoadAssetFaile");
}

void LoadAssetFaile::ClickCloseEvent() {
    CloseAction([] {
        if (LoadingUI* display = Scene::Find<LoadingUI>())
            display->Owner().Destroy();
        bool starting = Scene::Name() == "LoadingScene";
        CommondInfo::NameScene = starting ? "MainScene" : Scene::Name();
        if (starting)
            BaseDialog::ChangToScene(CommondInfo::NameScene);
    });
}
