/*
 * Lets the player choose between the present progress and an older one from the server. Both
 * buttons ask for confirmation first, and Reload or Decline then acts on the offer in GameData.
 * Reload hands the older progress to CommondInfo and loads the game anew, while Decline sends a
 * receipt and drops the offer.
 */
#include "game/player/letters/ReloadDlg.h"

#include "engine/core/Scene.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameServerData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/net/NetManager.h"
#include "game/net/ServiceRecords.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/SideButtons.h"

COMPONENT(ReloadDlg, BaseDialog, ClickReloadEevnt, ClickNoReloadEvent);

void ReloadDlg::ClickReloadEevnt() {
    constexpr int kMineIsGone = 99125, kLoad = 1360;
    // The answer may come when this dialog is already gone, so the callback holds a Ref and tests
    // it.
    if (!Closing())
        QuestionDlg::Warn(Texts::areYouSure, Texts::Of(kMineIsGone), Texts::back, kLoad, [self = Ref<ReloadDlg>(this)] {
            if (self)
                self->Reload();
        });
}

void ReloadDlg::ClickNoReloadEvent() {
    constexpr int kOtherIsGone = 99126, kKeep = 1361;
    if (!Closing())
        QuestionDlg::Warn(Texts::areYouSure, Texts::Of(kOtherIsGone), Texts::back, kKeep, [self = Ref<ReloadDlg>(this)] {
            if (self)
                self->Decline();
        });
}

// The offer stands until its progress has taken the place of this one: whoever leaves the game on the way is asked again.
void ReloadDlg::Reload() {
    constexpr int kUnreadable = 92811;
    Rec<EmailRewardInfo> offer = GameData::Instance().reloadInfo;
    if (Closing() || !offer)
        return;
    // Read before anything is replaced: a text that can't be read leaves the present progress as
    // it is.
    Rec<GameServerData> progress = GameServerData::FromText(offer->scene);
    if (!progress) {
        Hooks::showTip(kUnreadable);
        return CloseAction();
    }
    CommondInfo::serverData = progress;
    CommondInfo::isLoginCover = true;
    CloseAction([] { Scene::Load("LoadingScene"); });
}

void ReloadDlg::Decline() {
    Rec<EmailRewardInfo> offer = GameData::Instance().reloadInfo;
    if (Closing() || !offer)
        return;
    NetManager::SendReciveEmail(offer->receive_code);
    // Dropped before the side buttons are updated, as theirs shows while an offer is there.
    GameData::Instance().reloadInfo = nullptr;
    SideButtons::Update();
    CloseAction();
}
