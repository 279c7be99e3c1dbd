#include "game/player/start/FoundDialog.h"

#include <tuple>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/player/start/QuestionDlg.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(FoundDialog, BaseDialog, ClickOverrideBtn);

// Looking

// After a full disk, for example. What the player would read on both sides is the same.
static bool IsNoChoice(const PlayInfo& here, const PlayInfo& cloud) {
    auto shown = [](const PlayInfo& player) { return std::tuple(player.playerLevel, player.curExp, player.zuanShi, player.gold); };
    return !Store::Damaged() && shown(here) == shown(cloud);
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
            if (document && !IsNoChoice(*player, *document->playInfo))
                return void(FoundDialog::Open(document, callback));
            NetManager::SettleCloud();
        }
        if (callback)
            callback();
    });
}

// Choosing

Object* FoundDialog::Open(const Rec<GameServerData>& data, std::function<void()> callback) {
    auto* dialog = DialogManager::Open<FoundDialog>("FoundDialog", "popup_open");
    dialog->LoginCallBack = std::move(callback);
    dialog->UpdateView(data);
    return &dialog->Owner();
}

// What another device has saved is found while the player is on the map: they are asked when nothing else is shown.
static Rec<GameServerData> s_ahead;
static std::string s_whose;  // by their sign-in

static std::string SignIn() { return NetManager::Login() ? NetManager::Login()->accesstoken : ""; }

static Object* Ask() {
    Rec<GameServerData> cloud = std::exchange(s_ahead, nullptr);
    if (!cloud || s_whose != SignIn())
        return nullptr;
    CommondInfo::isLoginFoundOpen = false;
    return FoundDialog::Open(cloud, {});
}

// Who leaves this map before is asked on the next one. So is who has seen enough: they would play on with the wrong one.
static void AskInTime() {
    if (s_ahead)
        PopupQueue::OpenDiaogByName("FoundDialog", 0, Ask);
}

static void OfferCloud(const Rec<GameServerData>& cloud) {
    if (!cloud) {
        CommondInfo::isLoginFoundOpen = false;
        NetManager::AskCloudAgain();
        return Hooks::showTip(LoadingCanvas::kUnreadable);
    }
    if (DialogManager::IsOpen("FoundDialog"))
        return;
    s_ahead = cloud;
    s_whose = SignIn();
    AskInTime();
}

bool FoundDialog::AskNow() { return Ask(); }

static const bool s_offers = [] {
    NetManager::cloudIsAhead.Add(OfferCloud);
    Hooks::eachSecondAnywhere.Add(AskInTime);
    return true;
}();

void FoundDialog::UpdateView(const Rec<GameServerData>& data) {
    constexpr int kLevelText = 1610;
    m_serverData = data;
    auto fill = [this](const std::string& card, const PlayInfo& profile) {
        auto write = [&](const char* name, const std::string& text) {
            Ref<Text> label = Child("view/" + card + "/" + name);
            label->SetText(text);
        };
        write("LvTf", Texts::Of(kLevelText) + ToText(profile.playerLevel));
        write("ExpTf", ToText(profile.curExp));
        write("ZuanShiTf", ToText(profile.zuanShi));
        write("GoldTf", ToText(profile.gold));
    };
    fill("pre", *GameData::Instance().playInfo);
    fill("aft", *data->playInfo);
}

void FoundDialog::ClickOverrideBtn(int type) {
    const PlayInfo &here = *GameData::Instance().playInfo, &cloud = *m_serverData->playInfo;
    constexpr int kDamagedText = 90058;
    bool damaged = type == 1 && Store::Damaged();
    if (!damaged && !(type == 1 ? NetManager::IsFurther(cloud, here) : NetManager::IsFurther(here, cloud)))
        return Choose(type);
    std::string question = Texts::Of(type == 1 ? 1928 : 1925);
    if (damaged)
        question = Texts::Of(kDamagedText) + " " + question;
    QuestionDlg::Ask(1924, question, 1927, 1926, [self = Ref<FoundDialog>(this), type] {
        if (self)
            self->Choose(type);
    });
}

void FoundDialog::Choose(int type) {
    if (type == 1) {
        NetManager::SettleCloud();
        if (Scene::Name() != "LoadingScene")
            NetManager::UpGameDataToServer();  // or the next start would ask again
        return CloseAction(LoginCallBack);
    }
    CommondInfo::serverData = m_serverData;
    CommondInfo::isLoginCover = true;
    CloseAction([] { Scene::Load("LoadingScene"); });
}
