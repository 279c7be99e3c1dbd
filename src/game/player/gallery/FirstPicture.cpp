#include "game/core/GameData.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/TestCtl.h"

constexpr int kStory = 7210;

// A story that leads newcomers into the first picture, or on to the second. They begin on the land today, so testers tell it.
static const bool s_sequel = Stories::AddSequel(kStory, [] {
    constexpr int kFirstDone = 3;
    int level = FindFaultDataCtl::Instance().findFaultData->differentguidindex == kFirstDone ? 2 : 1;
    DialogManager::Call("OpenFindDifferentDlg", FindFaultDataCtl::Key(Differences, 1, level));
});

static const bool s_row = TestCtl::Add(25, {"gallery/palette", "161001", [](const std::string&) {
    std::erase(GameData::Instance().playInfo->storyList, kStory);
    Stories::Play(kStory);
    return true;
}});
