#include "game/screen/FoundDialog.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/ui/DialogManager.h"

COMPONENT(FoundDialog, BaseDialog, ClickOverrideBtn);

// Looking

void LoadingCanvas::RememberChecked() {
    Store::SetText("loginStatus", "loginin");
    CommondInfo::isLoginFoundOpen = true;
}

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
    m_serverData = data;
    auto fill = [this](const std::string& card, const PlayInfo& profile) {
        auto write = [&](const char* name, const std::string& text) {
            Ref<Text> label = Child("view/" + card + "/" + name);
            label->SetText(text);
        };
        write("LvTf", "Level " + ToText(profile.playerLevel));
        write("ExpTf", ToText(profile.curExp));
        write("ZuanShiTf", ToText(profile.zuanShi));
        write("GoldTf", ToText(profile.gold));
    };
    fill("pre", *GameData::Instance().playInfo);
    fill("aft", *data->playInfo);
}

void FoundDialog::ClickOverrideBtn(int type) {
    if (type == 1) {
        LoadingCanvas::RememberChecked();
        return CloseAction(LoginCallBack);
    }
    CommondInfo::serverData = m_serverData;
    CommondInfo::isLoginCover = true;
    CloseAction([] { Scene::Load("LoadingScene"); });
}
