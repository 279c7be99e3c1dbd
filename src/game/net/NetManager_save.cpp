// The cloud's copy of the progress.

#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"

void NetManager::GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback) {
    GetUseInfo body{Login() ? Login()->userid : 0};
    auto answered = [callback = std::move(callback)](NetResult result, const Rec<UpLoadListInfo>& found) {
        callback(result, found && !found->list.empty() ? found->list.front()->scene : nullptr);
    };
    Ask<UpLoadListInfo>("v1/UserGameProgress/index", ToJson(body), NetHeaders::Token, answered, 10);
}

// "loginin" once the cloud was looked into.
constexpr const char* kStatusKey = "loginStatus";
constexpr const char* kLost = "lost";

bool NetManager::CloudIsKnown() {
    std::string status = Store::Text(kStatusKey);
    bool guest = CommondInfo::vekUserInfo && CommondInfo::vekUserInfo->isGuest;
    return status != kLost && (guest || !status.empty());
}

void NetManager::AskCloudAgain() { Store::SetText(kStatusKey, kLost); }

// One at a time: a slow one must not arrive after a newer one and replace it.
void NetManager::UpGameDataToServer() {
    if (!CommondInfo::isLoginFoundOpen)
        return;
    const Rec<LoginInfo>& player = CommondInfo::loginInfo;
    if (!player || player->accesstoken.empty())
        return SignInAgain();
    if (s_uploading) {
        s_uploadAgain = true;
        return;
    }
    s_uploading = true;
    GetUseInfo body{player->userid, 1, GameData::Instance().SetGameServerData()};
    Send("v1/UserGameProgress/add", ToJson(body), NetHeaders::Token, [](NetResult, const std::string&) {
        s_uploading = false;
        if (std::exchange(s_uploadAgain, false))
            UpGameDataToServer();
    });
}
