// The cloud's copy of the progress.

#include <algorithm>

#include "engine/data/Digest.h"
#include "engine/data/JsonChanges.h"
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

// Uploads

namespace {
struct ProgressUpload {
    int userid = 0;
    int module_id = 1;
    std::string scene;
    std::string base, sum;  // with changes only: digests of what they belong to, and of what comes out
    RECORD(ProgressUpload, userid, module_id, scene, base, sum);
};

// What the cloud is known to hold since the player has signed in.
struct Confirmed {
    std::string token, document, digest;
};
}
static Confirmed s_confirmed;

static void Upload(const std::string& document, const NetManager::Stored& stored) {
    std::string token = CommondInfo::loginInfo->accesstoken, digest = Md5(document);
    ProgressUpload body{CommondInfo::loginInfo->userid};
    if (s_confirmed.token == token)
        body.scene = JsonChanges(s_confirmed.document, document);
    bool partly = !body.scene.empty();
    if (partly)
        body.base = s_confirmed.digest, body.sum = digest;
    else
        body.scene = document;
    auto answered = [=](NetResult result, const std::string&) {
        s_confirmed = result == NetResult::Good ? Confirmed{token, document, digest} : Confirmed();
        // The cloud holds something else by now: it needs all of it, unless its player has left or has a choice to make.
        bool stays = NetManager::IsSignedIn() && NetManager::Login()->userid == body.userid && CommondInfo::isLoginFoundOpen;
        if (result == NetResult::Refused && partly && stays)
            return Upload(document, stored);
        stored(result == NetResult::Good);
    };
    NetManager::Send("v1/UserGameProgress/add", ToJson(body), NetHeaders::Token, answered);
}

// One at a time: a slow one must not arrive after a newer one and replace it.
void NetManager::UpGameDataToServer(const Stored& stored) {
    s_nextUpload.push_back(stored);
    if (s_uploading)
        return;
    bool asked = std::any_of(s_nextUpload.begin(), s_nextUpload.end(), [](const Stored& call) { return bool(call); });
    auto tell = [waiting = std::exchange(s_nextUpload, {})](bool arrived) {
        for (const Stored& call : waiting)
            if (call)
                call(arrived);
    };
    if (CommondInfo::offline && !IsSignedIn())
        SignInAgain();
    if (!CommondInfo::isLoginFoundOpen || !IsSignedIn())
        return tell(false);
    std::string document = GameData::Instance().SetGameServerData();
    if (!asked && document == s_confirmed.document)
        return;
    s_uploading = true;
    Upload(document, [tell](bool arrived) {
        s_uploading = false;
        tell(arrived);
        if (!s_nextUpload.empty())
            UpGameDataToServer();
    });
}
