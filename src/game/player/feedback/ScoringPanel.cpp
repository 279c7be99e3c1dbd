/*
 * Notes the time as soon as the dialog opens, so the question counts as asked even without an
 * answer, then acts on the button: rate, write to support, or just close.
 */
#include "game/player/feedback/ScoringPanel.h"

#include "engine/core/Clock.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"

COMPONENT(ScoringPanel, BaseDialog, ClickBtnEvent, ClickCloseEvent);

static const bool s_opener = DialogManager::Add("OpenScoringDlg", {
    .layout = "ScoringPanel", .again = DialogManager::Again::Nothing, .sound = "popup_open"});

void ScoringPanel::InitUI() {
    Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
    player->scroingtime = Clock::Now();
    player.Save();
}

void ScoringPanel::ClickBtnEvent(int type) {
    constexpr int kRate = 1, kWrite = 2;
    // A second tap while the dialog closes would otherwise rate or open the letter dialog again.
    if (Closing())
        return;
    Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
    if (type == kRate) {
        AdManager::RateToScoreingPanel();
        player->alreadyscored = true;
        player.Save();
    } else if (type == kWrite) {
        DialogManager::Call("OpenFeedbackDlg");
    }
    CloseAction();
}
