/*
 * Fills the welcome from the player's saved profile and the login info, after noting the login
 * state in the store.
 */
#include "game/player/settings/LoginSucess.h"

#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/player/settings/SettingDlg.h"

COMPONENT(LoginSucess, BaseDialog);

void LoginSucess::InitUI() {
    Store::SetInt("loginState", 2);
    // Has to precede the label, as an empty playerName is filled in here.
    SettingDlg::NamePlayer();
    At<Label>("view/nickName").SetPlainText(GameData::Instance().playInfo->playerName);
    // Without an avatar the layout's own picture stays.
    if (const auto& info = CommondInfo::loginInfo; info && !info->avatar.empty())
        NetManager::LoadServerHead(Owner().Find("view/face/Image")->Get<Image>(), info->avatar);
    NetManager::LoginJudgeFirst();
    AdManager::GameBuryingPoint("965");
}
