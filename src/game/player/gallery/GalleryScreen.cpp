/*
 * Closes the open picture before another screen is called up, and swaps the background music while
 * the gallery is there. PlayTune keeps what was playing in a static that all gallery screens
 * share, and the last of them to go gives it back.
 */
#include "game/player/gallery/GalleryScreen.h"

#include <algorithm>
#include <utility>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/core/SoundManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(GalleryScreen, Component);

constexpr const char* kTune = "bgm_0_1_5";

static std::string s_before;  // while the gallery's plays

static const bool s_covers = PopupQueue::covers.Add([](const Object& part) { return part.Get<GalleryScreen>() != nullptr; });

void GalleryScreen::PlayTune() {
    // Without this check a second screen would remember the gallery's own tune, and the map's
    // would be lost.
    if (Sounds::Music() == kTune)
        return;
    s_before = Sounds::Music();
    SoundManager::ChangeBgMusic(kTune);
}

void GalleryScreen::OnResize() {
    auto wall = Owner().Find("bg");
    const Vec2 screen = Owner().Size(), size = wall->Size();
    // Never smaller than it is: a wall of 1000 by 500 on a screen of 1200 by 500 grows by 1.2 both
    // ways.
    wall->SetLocalScale(std::max({1.f, screen.x / size.x, screen.y / size.y}));
}

void GalleryScreen::OnDestroy() {
    if (!Scene::Find<GalleryScreen>() && Sounds::Music() == kTune)
        SoundManager::ChangeBgMusic(std::exchange(s_before, ""));
}

void GalleryScreen::CloseAll() {
    for (const char* screen : {"FindDifferent", "FindGoods", "Puzzle"})
        if (auto open = Scene::Find(screen))
            open->Destroy();
}

void GalleryScreen::ShowLevel(int type, int chapter, int level) {
    static const char* kOpeners[] = {"OpenFindDifferentDlg", "OpenFindGoodsDlg", "OpenPuzzleDlg"};
    CloseAll();
    // Types count from 1, the openers from 0.
    DialogManager::Call(kOpeners[type - 1], FindFaultDataCtl::Key(type, chapter, level));
}

void GalleryScreen::ShowChapter(int type, int chapter) {
    CloseAll();
    DialogManager::Call("OpenFindFaultLevelDlg", FindFaultDataCtl::Key(type, chapter));
}
