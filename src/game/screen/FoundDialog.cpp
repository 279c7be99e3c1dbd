/*
 * Compares the progress on the device with the one in the cloud after a sign-in, and lets the
 * player choose. GetServerGameData fetches the cloud's document and opens the dialog if there is
 * one; otherwise the caller goes on directly. ClickOverrideBtn asks again before a choice that
 * loses ground, and Choose carries it out. Taking the cloud's progress only leaves it in
 * CommondInfo and loads LoadingScene, which puts it in place.
 */
#include "game/screen/FoundDialog.h"

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/screen/QuestionDlg.h"
#include "game/ui/DialogManager.h"

COMPONENT(FoundDialog, BaseDialog, ClickOverrideBtn);

// Looking

void LoadingCanvas::RememberChecked() {
    // LoadingScene skips its own look at the cloud once this text is no longer empty.
    Store::SetText("loginStatus", "loginin");
    CommondInfo::isLoginFoundOpen = true;
}

// With no connection, unreachable runs in place of callback if it was given. When a document is
// found, callback is left to the dialog; in the other cases it runs at once.
void LoadingCanvas::GetServerGameData(const Rec<LoginInfo>& loginInfo, std::function<void()> callback,
                                      std::function<void()> unreachable) {
    NetManager::KeepLogin(loginInfo);
    CommondInfo::isLoginFoundOpen = false;
    NetManager::GetServerDate([=](NetResult result, const Rec<GameServerData>& document) {
        Platfrom::HideTopMask();
        if (result == NetResult::Unreachable && unreachable)
            return unreachable();
        if (result == NetResult::Good) {
            Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
            if (!loginInfo->nickname.empty())
                player->playerName = loginInfo->nickname;
            player.Save();
            AdManager::LoginBackCallNative();
            if (document)
                return FoundDialog::Open(document, callback);
            // Only an account without a cloud document counts as checked here. With one, the mark
            // waits for the player's choice.
            RememberChecked();
        }
        if (callback)
            callback();
    });
}

// Choosing

void FoundDialog::Open(const Rec<GameServerData>& data, std::function<void()> callback) {
    auto* dialog = DialogManager::Open<FoundDialog>("FoundDialog", "popup_open");
    dialog->LoginCallBack = std::move(callback);
    dialog->UpdateView(data);
}

void FoundDialog::UpdateView(const Rec<GameServerData>& data) {
    constexpr int kLevelText = 1610;
    m_serverData = data;
    auto fill = [this](const std::string& card, const PlayInfo& profile) {
        auto write = [&](const char* name, const std::string& text) {
            Ref<Text> label = Child("view/" + card + "/" + name);
            label->SetText(text);
        };
        write("LvTf", CommonUtils::SetLanguageText(kLevelText) + ToText(profile.playerLevel));
        write("ExpTf", ToText(profile.curExp));
        write("ZuanShiTf", ToText(profile.zuanShi));
        write("GoldTf", ToText(profile.gold));
    };
    fill("pre", *GameData::Instance().playInfo);
    fill("aft", *data->playInfo);
}

// The level decides and experience only breaks a tie: level 12 with 5 points is further than level
// 11 with 900. Equal progress is further on neither side.
static bool Further(const PlayInfo& one, const PlayInfo& other) {
    return std::pair(one.playerLevel, one.curExp) > std::pair(other.playerLevel, other.curExp);
}

// Type 1 keeps the device's progress, any other takes the cloud's. A choice that gives up nothing
// goes through without a question: with level 8 here and level 10 in the cloud, only type 1 asks.
void FoundDialog::ClickOverrideBtn(int type) {
    const PlayInfo &here = *GameData::Instance().playInfo, &cloud = *m_serverData->playInfo;
    constexpr int kDamagedText = 90058;
    // Keeping progress from a damaged store is questioned even when it is the further one.
    bool damaged = type == 1 && Store::Damaged();
    if (!damaged && !(type == 1 ? Further(cloud, here) : Further(here, cloud)))
        return Choose(type);
    std::string question = CommonUtils::SetLanguageText(type == 1 ? 1928 : 1925);
    if (damaged)
        question = CommonUtils::SetLanguageText(kDamagedText) + " " + question;
    // The dialog may be gone when the answer comes, so it is held by a Ref and checked.
    QuestionDlg::Ask(1924, question, 1927, 1926, [self = Ref<FoundDialog>(this), type] {
        if (self)
            self->Choose(type);
    });
}

void FoundDialog::Choose(int type) {
    if (type == 1) {
        LoadingCanvas::RememberChecked();
        return CloseAction(LoginCallBack);
    }
    CommondInfo::serverData = m_serverData;
    CommondInfo::isLoginCover = true;
    CloseAction([] { Scene::Load("LoadingScene"); });
}
