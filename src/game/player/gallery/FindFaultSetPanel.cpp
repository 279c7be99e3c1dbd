/*
 * Runs the pause panel of a picture game: it switches music and effects, starts the level over or
 * leads back to its chapter. Open fills in the level and a callback; starting over empties the
 * saved progress, saves, closes the panel and then calls that callback.
 */
#include "game/player/gallery/FindFaultSetPanel.h"

#include "game/core/GameData.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/GalleryScreen.h"
#include "game/ui/QuestionDlg.h"

COMPONENT(FindFaultSetPanel, BaseDialog, SetMusic, SetEffect, ClickReset, ClickBack);

FindFaultSetPanel* FindFaultSetPanel::Open(int type, int chapter, int level, std::function<void()> clickResetBack) {
    auto panel = DialogManager::Open<FindFaultSetPanel>("SetPanel");
    // These are set after the dialog has been opened, so InitUI must not count on them.
    panel->type = type;
    panel->chapter = chapter;
    panel->level = level;
    panel->clickResetBack = std::move(clickResetBack);
    return panel;
}

void FindFaultSetPanel::ShowSwitches() {
    // The mark shows that the sound is off, which here means a volume of exactly 0.
    At<Object>("view/musicBtn/xian").SetActive(GameData::Instance().musicVolume == 0);
    At<Object>("view/effectBtn/xian").SetActive(GameData::Instance().effectVolume == 0);
}

void FindFaultSetPanel::SetMusic() {
    SoundManager::TurnMusic();
    ShowSwitches();
}

void FindFaultSetPanel::SetEffect() {
    SoundManager::TurnEffects();
    ShowSwitches();
}

void FindFaultSetPanel::ClickReset() {
    constexpr int kAllIsGone = 99127, kStartOver = 19764;
    if (!Lasts())
        return;
    auto& model = FindFaultDataCtl::Instance();
    const FindFaultInfo& info = *model.GetFindFualtInfo(type, chapter, level, true);
    const bool hasBegun = !info.findIndex.empty() || !info.waitPieces.empty();
    // It asks only if there is something to lose. With nothing begun, or with 5 of 5 found, it
    // starts over at once; with 4 of 5 it asks first.
    if (!hasBegun || int(info.findIndex.size()) >= model.GetLevelInfo(type, chapter, level)->threeStarNeed)
        return StartOver();
    auto startOver = [self = Ref<FindFaultSetPanel>(this)] {
        // The question stays open for as long as the player likes, so both the panel's existence
        // and Lasts() are tested again when the answer comes.
        if (self && self->Lasts())
            self->StartOver();
    };
    QuestionDlg::Warn(Texts::areYouSure, Texts::Of(kAllIsGone), Texts::back, kStartOver, startOver);
}

void FindFaultSetPanel::StartOver() {
    auto& model = FindFaultDataCtl::Instance();
    auto info = model.GetFindFualtInfo(type, chapter, level, true);
    // Only the finds and the pieces go. starNum is not touched, so stars already won remain.
    info->findIndex.clear();
    info->poolIndex.clear();
    info->waitPieces.clear();
    model.UpdateFindFaultInfo();
    CloseAction();
    // Called last, when the emptied record is saved and the level can be built anew from it. Open
    // has to be given a real callback, since calling an empty std::function throws.
    clickResetBack();
}

void FindFaultSetPanel::ClickBack() {
    CloseAction();
    GalleryScreen::ShowChapter(type, chapter);
}
