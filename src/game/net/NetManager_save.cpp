// The cloud's copy of the progress.

#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"

void NetManager::GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback) {
    GetUseInfo body{Login() ? Login()->userid : 0};
    auto answered = [callback = std::move(callback)](NetResult result, const Rec<UpLoadListInfo>& found) {
        bool stored = found && !found->list.empty();
        Rec<GameServerData> document = stored ? found->list.front()->scene : nullptr;
        callback(stored && !document ? NetResult::Refused : result, document);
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
void NetManager::UpGameDataToServer(const Stored& stored) {
    s_nextUpload.push_back(stored ? stored : [](bool) {});
    if (s_uploading)
        return;
    auto tell = [waiting = std::exchange(s_nextUpload, {})](bool arrived) {
        for (const Stored& call : waiting)
            call(arrived);
    };
    if (CommondInfo::offline && !IsSignedIn())
        SignInAgain();
    if (!CommondInfo::isLoginFoundOpen || !IsSignedIn())
        return tell(false);
    s_uploading = true;
    GetUseInfo body{CommondInfo::loginInfo->userid, 1, GameData::Instance().SetGameServerData()};
    Send("v1/UserGameProgress/add", ToJson(body), NetHeaders::Token, [tell](NetResult result, const std::string&) {
        s_uploading = false;
        tell(result == NetResult::Good);
        if (!s_nextUpload.empty())
            UpGameDataToServer();
    });
}
